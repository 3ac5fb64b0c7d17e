// The windows of the program: their order, places, keyboard and lists of shown things.
#include "kt4/platform/colours.h"
#include "kt4/platform/events.h"
#include "kt4/platform/main_window.h"
#include "kt4/platform/painter.h"
#include "kt4/platform/port.h"
#include "kt4/platform/readers.h"
#include "kt4/platform/window_frame.h"

#include <QGuiApplication>
#include <QInputMethod>

#include <algorithm>

namespace platform {

static constexpr int grip = 5;  // beside the border, where the size can be dragged

// Holds the windows from the constructor until the destructor, sorted by height_in_stack() with
// the greatest first. Searches run from the front, so the first match is the one nearest the user.
static std::vector<DeskWindow*> stack;  // from front to back, hidden ones too
static DeskWindow* keyboard = nullptr;

// Parts of the desk lie under all other documents.
static int height_in_stack(const DeskWindow& window)
{
    // Doubling the layer leaves a half step inside each: with a document layer of value d, a
    // window without a title bar gets 2d and lies under the framed documents at 2d + 1, yet over
    // everything in lower layers.
    return 2 * static_cast<int>(window.layer()) + (window.framed() || window.layer() != Layer::document);
}

static DeskWindow* waiting_modal()
{
    const auto found = std::ranges::find_if(
        stack, [](const DeskWindow* window) { return window->visible() && window->layer() == Layer::modal; });
    return found == stack.end() ? nullptr : *found;
}

// Lies under the modal window that waits, and dims all that must wait with it.
static void place_veil(QWidget* modal)
{
    // The desk owns the veil as its child. When the desk is deleted the pointer turns null, and
    // the next modal window gets a new veil instead of a dangling one.
    static QPointer<QWidget> veil;
    if (modal && !veil) {
        veil = new QWidget(desk_widget());
        // Clicks pass through to the widgets below, so the dimmed windows still receive them and
        // can answer with refuse_click().
        veil->setAttribute(Qt::WA_TransparentForMouseEvents);
        veil->setAutoFillBackground(true);
        QPalette ground;
        ground.setColor(QPalette::Window, QColor::fromRgba(colours.veil));
        veil->setPalette(ground);
        // Large enough to cover the desk without having to follow changes of its size.
        veil->resize(32000, 32000);
    }
    if (veil && modal)
        veil->stackUnder(modal);
    if (veil)
        veil->setVisible(modal);
}

void DeskWindow::dim_behind_modal()
{
    const DeskWindow* modal = waiting_modal();
    // The shadow is the lowest widget of a window that has one. With the veil under the frame
    // instead, the modal window's own shadow would be dimmed too.
    place_veil(!modal ? nullptr : modal->shadow_ ? static_cast<QWidget*>(modal->shadow_) : modal->frame_);
}

bool is_blocked(const DeskWindow* window)
{
    const DeskWindow* modal = waiting_modal();
    // Null stands for the desk and differs from every modal window, so the desk is blocked
    // whenever one waits.
    return modal && modal != window;
}

bool refuse_click(const DeskWindow* window)
{
    if (!is_blocked(window))
        return false;
    beep();
    // Can't be null here, as is_blocked() has just found a modal window.
    waiting_modal()->to_front();
    return true;
}

static void give_keyboard(DeskWindow* window)
{
    // The change comes before the repainting, so that active() already gives the new answer for
    // both windows. If the window has the keyboard already, its canvas still gets the focus again.
    DeskWindow* before = std::exchange(keyboard, window);
    if (before && before != window)
        before->repaint_frame();
    if (window)
        window->take_keyboard();
    else if (desk_widget())
        desk_widget()->setFocus();
}

// Palettes get the keyboard only when nothing else is there.
static DeskWindow* next_for_keyboard()
{
    if (DeskWindow* modal = waiting_modal())
        return modal;
    // Two passes through the stack: first the visible windows that are no palettes, from front to
    // back, then the palettes.
    for (const bool palettes : {false, true})
        for (DeskWindow* window : stack)
            if (window->visible() && (window->layer() == Layer::palette) == palettes)
                return window;
    return nullptr;
}

std::unique_ptr<Window> Window::open(std::string title, Rect content, Layer layer, unsigned flags)
{
    return std::make_unique<DeskWindow>(std::move(title), content, layer, flags);
}

// framed() reads flags_, so flags_ must stay declared before shadow_ in the class. The window
// starts hidden; its widgets get their order among the others when it is first shown.
DeskWindow::DeskWindow(std::string title, Rect content, Layer layer, unsigned flags)
    : title_(std::move(title))
    , layer_(layer)
    , flags_(flags)
    , shadow_(framed() ? new Shadow(desk_widget(), *this) : nullptr)
    , frame_(new Frame(desk_widget(), *this))
    , canvas_(new Canvas(frame_, *this))
{
    set_content(content);
    const auto place = std::ranges::find_if(
        stack, [this](const DeskWindow* other) { return height_in_stack(*other) <= height_in_stack(*this); });
    stack.insert(place, this);
}

DeskWindow::~DeskWindow()
{
    // Hiding comes first, while everything still exists: it hands the keyboard to another window
    // and takes the veil away. The canvas is a child of the frame and is deleted with it; if the
    // desk was deleted earlier, these pointers are null and deleting them does nothing.
    show(false);
    std::erase(stack, this);
    forget(this);
    forget_port(this);
    delete frame_;
    delete shadow_;
}

Rect DeskWindow::outside() const
{
    if (!framed())
        return content_;
    return {content_.top - title_height, content_.left - 1, content_.bottom + 1, content_.right + 1};
}

static int shift_inside(int from, int to, int room)
{
    // Gives the distance to move by. With a room of 100, the span 90 to 130 moves by -30 and the
    // span -20 to 10 by 20. A span longer than the room is put at 0, so its beginning stays in
    // sight.
    return from < 0 || to - from > room ? -from : std::min(0, room - to);
}

void DeskWindow::set_content(Rect place)
{
    content_ = place;
    if (framed()) {
        const Size desk = desk_size();
        const Rect frame = outside();
        // The frame is measured but the content is moved, by the same distance, so title bar and
        // border end up on the desk too. Unlike drag_to(), this enqueues no event.
        content_ = content_.moved(shift_inside(frame.left, frame.right, desk.width),
            shift_inside(frame.top, frame.bottom, desk.height));
    }
    place_widgets();
}

void DeskWindow::drag_to(Rect place)
{
    // Enough of the title bar stays on the desk to drag the window back by it.
    const Size desk = desk_size();
    const int reachable = 80;
    // With a desk 1000 wide and a content 300 wide, left may run from -220 to 920, which leaves 80
    // in sight on either side. The min and max with 0 keep the lower bound from passing the upper
    // one, which std::clamp doesn't allow.
    const int left
        = std::clamp(place.left, std::min(0, reachable - place.width()), std::max(0, desk.width - reachable));
    const int top = std::clamp(place.top, title_height, std::max(title_height, desk.height));
    place = place.moved(left - place.left, top - place.top);
    // Compared before content_ is overwritten. A drag that changes nothing ends below without an
    // event.
    const bool resized = place.width() != content_.width() || place.height() != content_.height();
    if (place == content_)
        return;
    content_ = place;
    place_widgets();
    enqueue({.kind = resized ? EventKind::window_resized : EventKind::window_moved, .window = this});
}

void DeskWindow::drag_edges(Rect place, Point way, bool left, bool top, bool right, bool bottom)
{
    // The way is added to the size of the given place, not to that of content_. Dragging a left or
    // top edge towards the start makes the window larger, hence the minus sign.
    const int width = std::clamp(place.width()
            + (right       ? way.x
                    : left ? -way.x
                           : 0),
        smallest_.width, largest_.width);
    int height = std::clamp(place.height()
            + (bottom     ? way.y
                    : top ? -way.y
                          : 0),
        smallest_.height, largest_.height);
    // The top edge stops where the title bar meets the top of the desk: with the bottom at 400 the
    // height is at most 370. Otherwise drag_to() would push the whole window down and the bottom
    // edge would wander.
    if (top)
        height = std::min(height, std::max(smallest_.height, place.bottom - title_height));
    // The opposite edge stays where it is, so the new left follows from the limited width. When a
    // limit is reached the window stops growing instead of sliding.
    if (left)
        place.left = place.right - width;
    if (top)
        place.top = place.bottom - height;
    drag_to({place.top, place.left, place.top + height, place.left + width});
}

void DeskWindow::click_to_front()
{
    if (active())
        return;
    to_front();
    enqueue({.kind = EventKind::window_to_front, .window = this});
}

void DeskWindow::place_widgets()
{
    if (!frame_)
        return;
    const Rect frame = outside();
    const int margin = has(window_flag::resizable) && framed() ? grip : 0;
    // A negative inset grows the rectangle. For a resizable framed window with its content at 100,
    // 100 the frame begins at 99, 70 and the widget at 94, 65, so the canvas lies at 6, 35 inside
    // it.
    const Rect around = frame.inset(-margin, -margin);
    frame_->setGeometry(around.left, around.top, around.width(), around.height());
    canvas_->setGeometry(
        content_.left - around.left, content_.top - around.top, content_.width(), content_.height());
    if (shadow_) {
        const Rect soft = frame.inset(-16, -16);
        shadow_->setGeometry(soft.left, soft.top, soft.width(), soft.height());
    }
}

void DeskWindow::set_title(std::string title)
{
    title_ = std::move(title);
    repaint_frame();
}

void DeskWindow::set_size_limits(Size smallest, Size largest)
{
    smallest_ = smallest;
    // The largest size is raised to the smallest where needed, because drag_edges() clamps between
    // the two.
    largest_ = {std::max(smallest.width, largest.width), std::max(smallest.height, largest.height)};
}

void DeskWindow::show(bool visible)
{
    if (visible == visible_ || !frame_)
        return;
    // Set before all that follows: windows(), waiting_modal() and next_for_keyboard() go by it, so
    // a window being hidden can't be picked again.
    visible_ = visible;
    if (shadow_)
        shadow_->setVisible(visible);
    frame_->setVisible(visible);
    // True when the first window has just appeared or the last one has gone.
    if (windows().size() == (visible ? 1 : 0))
        desk_widget()->update();  // it greets only while it is empty
    if (!visible) {
        if (keyboard == this)
            give_keyboard(next_for_keyboard());
        dim_behind_modal();
    } else if (layer_ == Layer::palette && keyboard) {
        // A palette that appears while some window has the keyboard comes forward without taking
        // it.
        raise_in_layer();
    } else {
        to_front();
    }
}

void DeskWindow::to_front()
{
    raise_in_layer();
    // A hidden window changes its place in the stack but gets no keyboard.
    if (!visible_)
        return;
    DeskWindow* modal = waiting_modal();
    // While a modal window waits it keeps the keyboard, even if another window was the one brought
    // forward.
    give_keyboard(modal ? modal : this);
    dim_behind_modal();
}

void DeskWindow::raise_in_layer()
{
    std::erase(stack, this);
    // Goes before the first window that is no higher than itself, so it becomes the front one
    // among its equals and stays behind higher ones.
    const auto place = std::ranges::find_if(
        stack, [this](const DeskWindow* other) { return height_in_stack(*other) <= height_in_stack(*this); });
    const auto now = stack.insert(place, this);
    if (!frame_)
        return;
    if (now == stack.begin()) {
        if (shadow_)
            shadow_->raise();
        // Raised after the shadow, so that the frame ends up above it.
        frame_->raise();
        return;
    }
    const DeskWindow& above = **(now - 1);
    // Goes under the lowest widget of the next window in front, which is its shadow if it has one.
    // This keeps the order of the widgets equal to that of the stack.
    frame_->stackUnder(above.shadow_ ? static_cast<QWidget*>(above.shadow_) : above.frame_);
    if (shadow_)
        shadow_->stackUnder(frame_);
}

bool DeskWindow::active() const
{
    return keyboard == this;
}

void DeskWindow::take_keyboard()
{
    repaint_frame();
    if (canvas_)
        canvas_->setFocus();
}

void DeskWindow::repaint_frame()
{
    if (!frame_)
        return;
    frame_->update();
    if (shadow_)
        shadow_->update();
}

bool DeskWindow::paint_picture(
    Rect clip, const std::function<void(Painter&)>& paint, std::vector<Shown>& told)
{
    if (!canvas_ || clip.empty())
        return false;
    QPainter toolkit(&canvas_->picture());
    ScreenPainter painter(toolkit, canvas_->devicePixelRatioF(), clip);
    paint(painter);
    told = painter.take_told();
    // This asks for a later painting of the canvas. Painting at once would read the picture while
    // the painter above is still at work on it.
    canvas_->update(clip.left, clip.top, clip.width(), clip.height());
    return true;
}

void DeskWindow::draw(Rect clip, const std::function<void(Painter&)>& paint)
{
    std::vector<Shown> told;
    // Clips are in the content's own coordinates, which begin at 0, 0.
    clip = clip.common({0, 0, content_.height(), content_.width()});
    if (!paint_picture(clip, paint, told))
        return;
    merge_shown(clip, std::move(told));
    tell_readers_of_focus(*canvas_);
}

void DeskWindow::draw_over(Rect clip, const std::function<void(Painter&)>& paint)
{
    std::vector<Shown> told;
    if (!paint_picture(clip.common({0, 0, content_.height(), content_.width()}), paint, told))
        return;
    for (Shown& thing : told) {
        // Replaces just the things of the same kind at the same place. Others under the clip stay
        // listed, whereas draw() drops those that weren't told again.
        std::erase_if(shown_,
            [&thing](const Shown& old) { return old.kind == thing.kind && old.place == thing.place; });
        shown_.push_back(std::move(thing));
    }
}

// Things told again keep their place in the order, so that painting a part gives the list of painting all.
void DeskWindow::merge_shown(Rect clip, std::vector<Shown> told)
{
    const auto renewed = [&clip](const Shown& thing) { return thing.place.touches(clip); };
    // A painter may tell of things outside the clip; their old entries are still good and are kept
    // instead.
    std::erase_if(told, [&](const Shown& thing) { return !renewed(thing); });
    if (std::ranges::all_of(shown_, renewed)) {
        shown_ = std::move(told);
        return;
    }
    std::vector<Shown> merged;
    merged.reserve(shown_.size() + told.size());
    auto next = told.begin();
    for (Shown& old : shown_) {
        if (!renewed(old)) {
            merged.push_back(std::move(old));
            continue;
        }
        // The search goes on from the last match. With A, B, C listed, the clip on B, and X, B
        // told, the list becomes A, X, B, C. If just Y is told, B is dropped and Y goes to the
        // end.
        const auto again = std::find_if(next, told.end(),
            [&old](const Shown& thing) { return thing.kind == old.kind && thing.place == old.place; });
        if (again == told.end())
            continue;
        std::move(next, again + 1, std::back_inserter(merged));
        next = again + 1;
    }
    std::move(next, told.end(), std::back_inserter(merged));
    shown_ = std::move(merged);
}

bool DeskWindow::cut_off_or_covered(const Shown& thing) const
{
    const Rect inside = thing.place.common({0, 0, content_.height(), content_.width()});
    const bool whole_counts = thing.kind != Shown::Kind::list;  // a list is there while any part of it is
    // Anything but a list counts as hidden as soon as a part of it is cut off.
    if (!visible_ || (whole_counts ? inside != thing.place : inside.empty()))
        return true;
    const Rect on_desk = inside.moved(content_.left, content_.top);
    for (const DeskWindow* above : stack) {
        if (above == this)
            return false;
        const Rect cover = above->outside();
        // Anything but a list is covered by the slightest touch. A list must lie wholly under one
        // window; two that cover it together don't count.
        if (above->visible() && (whole_counts ? cover.touches(on_desk) : cover.common(on_desk) == on_desk))
            return true;
    }
    return false;
}

const std::vector<Shown>& DeskWindow::shown() const
{
    // Worked out anew at each call, because other windows may have moved, appeared or gone without
    // this one being drawn.
    for (Shown& thing : shown_)
        thing.hidden = cut_off_or_covered(thing);
    return shown_;
}

bool DeskWindow::wants(char32_t letter) const
{
    // The test for 0 keeps a missing letter from matching a thing whose own letter is 0. Case
    // doesn't matter, and disabled things don't answer.
    return letter && std::ranges::any_of(shown_, [letter](const Shown& thing) {
        return thing.enabled && QChar::toUpper(thing.access) == QChar::toUpper(letter);
    });
}

void DeskWindow::flush()
{
    // Paints before returning, where update() would wait for the event loop.
    if (canvas_)
        canvas_->repaint();
}

void DeskWindow::set_caret(Rect place)
{
    caret_ = place;
    if (!canvas_)
        return;
    // An empty place means that there is no caret, and so nothing to type into with an input
    // method.
    canvas_->setAttribute(Qt::WA_InputMethodEnabled, !place.empty());
    if (canvas_->hasFocus())
        QGuiApplication::inputMethod()->update(Qt::ImQueryInput);
}

void DeskWindow::set_cursor(bool text)
{
    if (canvas_)
        canvas_->setCursor(text ? Qt::IBeamCursor : Qt::ArrowCursor);
}

std::vector<Window*> windows()
{
    std::vector<Window*> result;
    std::ranges::copy_if(stack, std::back_inserter(result), &DeskWindow::visible);
    return result;
}

Window* front_window()
{
    const auto found = std::ranges::find_if(stack, &DeskWindow::visible);
    return found == stack.end() ? nullptr : *found;
}

}

Region WPU_GetVisibleRgn(const Window& window)
{
    using platform::DeskWindow;
    // Starts from the content on the desk and takes away the visible windows in front, with their
    // title bars and borders. The last step moves the rest into the window's own coordinates. A
    // hidden window gives an empty region.
    Region seen = window.visible() ? Region(window.content()) : Region();
    for (const DeskWindow* above : platform::stack) {
        if (above == &window)
            break;
        if (above->visible())
            seen = seen.without(above->outside());
    }
    return seen.moved(-window.content().left, -window.content().top);
}
