/*
 * Draws the frame and the shadow of a window on the desk, and turns the mouse on the frame into
 * moving, resizing, zooming and closing. Both widgets read the place, title and state from their
 * DeskWindow whenever they need them. A press stores the grip, the mouse position and the window's
 * content; later moves hand the owner the whole way since that press, and the release ends it.
 * grip_at() decides what lies under the mouse for the cursor, the highlight and the clicks alike.
 */
#include "kt4/platform/colours.h"
#include "kt4/platform/events.h"
#include "kt4/platform/painter.h"
#include "kt4/platform/window_frame.h"

#include <QMouseEvent>
#include <QPainterPath>

#include <cmath>
#include <map>

namespace platform {

// In desk units, like the side of the close box; painting multiplies it by the screen's scale.
static constexpr int corner = 6;
static constexpr int close_side = 24;

Frame::Frame(QWidget* desk, DeskWindow& owner)
    : QWidget(desk)
    , owner_(owner)
{
    hide();
    // Moves must arrive with no button down too, or neither the cursor nor the highlight would
    // change.
    setMouseTracking(true);
}

// The frame's own area in this widget, without the margin for the grips.
static Rect frame_area(const QWidget& widget, const DeskWindow& owner)
{
    // The owner's area is in desk coordinates; taking away the widget's position makes it local.
    return owner.outside().moved(-widget.x(), -widget.y());
}

// Without a frame or a close button the box is empty and contains no point, so painting and
// grip_at() need no test of their own. With the area's right at 200 and top at 0, it starts at
// 172, 4.
QRect Frame::close_box() const
{
    if (!owner_.framed() || !owner_.has(window_flag::closable))
        return {};
    const Rect area = frame_area(*this, owner_);
    return {area.right - close_side - 4, area.top + 4, close_side, close_side};
}

void Frame::paintEvent(QPaintEvent*)
{
    if (!owner_.framed())
        return;
    const bool active = owner_.active();
    const Rect area = frame_area(*this, owner_);
    QPainter toolkit(this);
    // A Rect is written top, left, bottom, right.
    ScreenPainter painter(toolkit, {0, 0, height(), width()});
    const double scale = devicePixelRatioF();
    const QRectF whole = painter.on_screen(area);
    // The border's width in whole screen pixels: 1 at scales 1 and 1.5, 2 from 1.75 on.
    const double thin = std::max(1.0, std::floor(scale + 0.25));

    // Round at the top; at the bottom the canvas is square and only the border's corner is softened.
    const auto outline = [&](double inset) {
        const QRectF place = whole.adjusted(inset, inset, -inset, -inset);
        // The radius shrinks with the inset, so both outlines curve around the same centre and the
        // border stays evenly thick. At scale 1 that is 6 outside and 5 inside. The small radius
        // at the bottom stops at zero.
        const double round = corner * scale - inset;
        const double soft = std::max(0.0, 2 * scale - inset);
        QPainterPath path;
        path.moveTo(place.left(), place.bottom() - soft);
        path.lineTo(place.left(), place.top() + round);
        path.arcTo(place.left(), place.top(), 2 * round, 2 * round, 180, -90);
        path.lineTo(place.right() - round, place.top());
        path.arcTo(place.right() - 2 * round, place.top(), 2 * round, 2 * round, 90, -90);
        path.lineTo(place.right(), place.bottom() - soft);
        path.arcTo(place.right() - 2 * soft, place.bottom() - 2 * soft, 2 * soft, 2 * soft, 0, -90);
        path.lineTo(place.left() + soft, place.bottom());
        path.arcTo(place.left(), place.bottom() - 2 * soft, 2 * soft, 2 * soft, 270, -90);
        return path;
    };
    const QColor border = QColor::fromRgba(active ? colours.border : colours.back_border);
    toolkit.setRenderHint(QPainter::Antialiasing, true);
    // The border isn't stroked: the whole shape is filled in its colour, then a smaller one covers
    // the inside.
    toolkit.fillPath(outline(0), border);
    toolkit.fillPath(outline(thin), QColor::fromRgba(active ? colours.window : colours.back_title));
    if (active) {
        toolkit.save();
        // The full outline is filled again but clipped to a strip at the top, 3 pixels at scale 1
        // and 5 at scale 2, so the accent follows the round corners. Restoring removes the clip
        // before the title is drawn.
        toolkit.setClipRect(QRectF(whole.left(), whole.top(), whole.width(), std::round(2.5 * scale)));
        toolkit.fillPath(outline(0), QColor::fromRgba(colours.accent));
        toolkit.restore();
    }
    toolkit.setRenderHint(QPainter::Antialiasing, false);

    const QRect box = close_box();
    // Leaves 12 on either side, and the close box if there is one: a closable frame 200 wide has
    // 152 for its title.
    const int room = area.width() - 24 - (box.isValid() ? close_side : 0);
    painter.text(area.left + 12, area.top + 20, owner_.title(), {13, true},
        active ? colours.text : colours.muted, std::max(1, room));
    if (box.isValid()) {
        const Rect place {box.top(), box.left(), box.top() + close_side, box.left() + close_side};
        if (hovered_ == close)
            painter.fill(place, colours.accent_soft, 4);
        painter.icon(Icon::close, place.inset(4, 4), active ? colours.label : colours.muted);
    }
}

// Returns none, title, close or a combination of edge bits. The close box comes first because it
// lies within the title's height.
int Frame::grip_at(QPoint at) const
{
    if (close_box().contains(at))
        return close;
    const Rect area = frame_area(*this, owner_);
    if (!owner_.has(window_flag::resizable))
        return at.y() < area.top + title_height ? title : none;
    // Along one edge, the neighbouring edge reaches 12 further. With the area from 0, 0 to 200,
    // 100, the point 0, 5 is on the left side and within 13 of the top, so it gives left and top;
    // 0, 50 gives left alone.
    const int reach = 12;  // corners are easier to hit than edges
    const bool at_side = at.x() <= area.left || at.x() >= area.right - 1;
    const bool at_end = at.y() <= area.top + 1 || at.y() >= area.bottom - 1;
    if (!at_side && !at_end)
        return at.y() < area.top + title_height ? title : none;
    int result = none;
    if (at.x() <= area.left + (at_end ? reach : 0))
        result |= left;
    if (at.x() >= area.right - 1 - (at_end ? reach : 0))
        result |= right;
    if (at.y() <= area.top + 1 + (at_side ? reach : 0))
        result |= top;
    if (at.y() >= area.bottom - 1 - (at_side ? reach : 0))
        result |= bottom;
    return result;
}

void Frame::show_cursor(int grip)
{
    // Opposite corners share a diagonal. Title, close box and none get the arrow.
    switch (grip) {
    case left:
    case right:
        setCursor(Qt::SizeHorCursor);
        break;
    case top:
    case bottom:
        setCursor(Qt::SizeVerCursor);
        break;
    case left | top:
    case right | bottom:
        setCursor(Qt::SizeFDiagCursor);
        break;
    case right | top:
    case left | bottom:
        setCursor(Qt::SizeBDiagCursor);
        break;
    default:
        setCursor(Qt::ArrowCursor);
    }
}

void Frame::mousePressEvent(QMouseEvent* mouse)
{
    // When the click is refused, dragged_ stays none and later moves are mere hovering.
    if (mouse->button() != Qt::LeftButton || refuse_click(&owner_))
        return;
    dragged_ = grip_at(mouse->pos());
    // A press on the close box leaves the window where it is in the order.
    if (dragged_ != close)
        owner_.click_to_front();
    // Global, because the frame itself moves under the mouse during a drag.
    drag_from_ = mouse->globalPosition().toPoint();
    drag_content_ = owner_.content();
}

// On the title: as large as the desk, and back.
void Frame::mouseDoubleClickEvent(QMouseEvent* mouse)
{
    // The toolkit sends a double click in place of the second press, so where it doesn't zoom it
    // has to act as a press.
    if (grip_at(mouse->pos()) != title || !owner_.has(window_flag::resizable) || is_blocked(&owner_))
        return mousePressEvent(mouse);
    const Size desk = desk_size();
    // Room for the title above and one for the border on the other sides.
    const Rect whole {title_height, 1, desk.height - 1, desk.width - 1};
    // If the window was moved or resized since, its content no longer equals the whole desk and it
    // is zoomed again.
    const bool is_zoomed = owner_.content() == whole && !before_zoom_.empty();
    owner_.drag_to(is_zoomed ? before_zoom_ : whole);
    // drag_content_ still holds the place stored by the first press of the pair. After going back,
    // the empty Rect means that nothing is remembered.
    before_zoom_ = is_zoomed ? Rect {} : drag_content_;
}

void Frame::mouseMoveEvent(QMouseEvent* mouse)
{
    if (dragged_ == none || dragged_ == close) {
        const int grip = grip_at(mouse->pos());
        show_cursor(grip);
        // Repaints when the grip changes, and then just the close box, the one part that shows
        // hovering.
        if (std::exchange(hovered_, grip) != grip)
            update(close_box());
        return;
    }
    // Measured from the press, not from the last move, so small errors don't add up along the way.
    const QPoint way = mouse->globalPosition().toPoint() - drag_from_;
    if (dragged_ == title)
        owner_.drag_to(drag_content_.moved(way.x(), way.y()));
    else
        owner_.drag_edges(drag_content_, {way.x(), way.y()}, dragged_ & left, dragged_ & top,
            dragged_ & right, dragged_ & bottom);
}

void Frame::mouseReleaseEvent(QMouseEvent* mouse)
{
    // The drag ends whatever button or place the release has. Closing needs both press and release
    // on the box, so sliding off cancels it.
    const int pressed = std::exchange(dragged_, none);
    if (pressed != close || grip_at(mouse->pos()) != close)
        return;
    // Queued instead of closed here: the program acts when it takes the event, after this handler
    // has returned.
    enqueue({.kind = EventKind::close_window, .window = &owner_});
}

void Frame::leaveEvent(QEvent*)
{
    hovered_ = none;
    update(close_box());
}

Shadow::Shadow(QWidget* desk, const DeskWindow& owner)
    : QWidget(desk)
    , owner_(owner)
{
    hide();
    // Clicks on the shadow go to whatever lies beneath it.
    setAttribute(Qt::WA_TransparentForMouseEvents);
}

// A small shadow of a small box. Its corners and one line of each edge serve for windows of every size.
static const QImage& shadow_tile(int reach, int radius)
{
    static std::map<std::pair<int, int>, QImage> tiles;
    // A new key gets a null image, which is filled below and kept. Active and inactive windows
    // differ in reach, so a scale normally needs two tiles.
    QImage& tile = tiles[{reach, radius}];
    if (!tile.isNull())
        return tile;
    // Odd, so there is one exact middle pixel to stretch: reach 12 and radius 6 give a side of 37.
    const int side = 2 * (reach + radius) + 1;
    const double middle = side / 2.0;
    tile = QImage(side, side, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const double dx = std::abs(x + 0.5 - middle), dy = std::abs(y + 0.5 - middle);
            // Zero up to the radius, one at the outer end. The opacity falls with the square: 56
            // at the box, 14 halfway, 0 outside.
            const double away = std::clamp((std::hypot(dx, dy) - radius) / reach, 0.0, 1.0);
            const int alpha = static_cast<int>(std::lround(56 * (1 - away) * (1 - away)));
            // The image format holds premultiplied colours, so the pixel must be converted first.
            tile.setPixel(x, y, qPremultiply(qRgba(27, 38, 49, alpha)));
        }
    }
    return tile;
}

void Shadow::paintEvent(QPaintEvent*)
{
    const bool active = owner_.active();
    QPainter toolkit(this);
    const ScreenPainter painter(toolkit, {0, 0, height(), width()});
    const double scale = devicePixelRatioF();
    // An active window casts a wider and lower shadow. The values are rounded to whole pixels, so
    // the tile is copied without blurring.
    const int reach = static_cast<int>(std::lround((active ? 12 : 7) * scale));
    const int radius = static_cast<int>(std::lround(corner * scale));
    const int down = static_cast<int>(std::lround((active ? 3 : 1) * scale));
    const QImage& tile = shadow_tile(reach, radius);
    const QRect box = painter.on_screen(frame_area(*this, owner_)).translated(0, down);
    const QRect all = box.adjusted(-reach, -reach, reach, reach);

    // Cuts the tile into nine: with reach 12 and radius 6, corners of 18 pixels around a single
    // middle line.
    const int end = reach + radius;
    const int from[] = {0, end, end + 1};
    const int length[] = {end, 1, end};
    const int x[] = {all.left(), all.left() + end, all.left() + all.width() - end};
    const int y[] = {all.top(), all.top() + end, all.top() + all.height() - end};
    // Corners keep their size and the middle line is stretched: a box 200 wide gives 224 with the
    // reach, of which 188 are stretched.
    const int wide[] = {end, all.width() - 2 * end, end};
    const int high[] = {end, all.height() - 2 * end, end};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (row != 1 || column != 1)  // the window itself lies over the middle
                toolkit.drawImage(QRect(x[column], y[row], wide[column], high[row]), tile,
                    QRect(from[column], from[row], length[column], length[row]));
}

}
