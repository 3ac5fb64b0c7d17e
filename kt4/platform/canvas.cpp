/*
 * Shows a window's content from a kept picture and turns Qt's key, input method and mouse
 * callbacks into events for the program's queue. Painting only copies that picture; a changed
 * screen scale also queues an event that asks for a new drawing. Keys take two steps: event()
 * claims Alt letters ahead of Qt's shortcuts, then keyPressEvent() settles what kind of event they
 * become.
 */
#include "kt4/platform/colours.h"
#include "kt4/platform/events.h"
#include "kt4/platform/keys.h"
#include "kt4/platform/menus.h"
#include "kt4/platform/painter.h"
#include "kt4/platform/window_frame.h"

#include <QInputMethodEvent>
#include <QPaintEvent>

#include <cmath>

namespace platform {

Canvas::Canvas(QWidget* parent, DeskWindow& owner)
    : QWidget(parent)
    , owner_(owner)
{
    // Qt then erases nothing before paintEvent(), which has to cover the whole widget itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_InputMethodEnabled);
    setMouseTracking(true);
    scale_ = devicePixelRatioF();
}

QImage& Canvas::picture()
{
    const double scale = devicePixelRatioF();
    // Rounded up so that a partly covered last pixel has its place: a width of 101 at scale 1.25
    // is 126.25, so 127.
    const QSize size(
        static_cast<int>(std::ceil(width() * scale)), static_cast<int>(std::ceil(height() * scale)));
    if (picture_.size() == size)
        return picture_;
    // The old picture stays in its corner until the program has drawn anew; else the window would flash.
    QImage next(size.expandedTo({1, 1}), QImage::Format_RGB32);
    // A new QImage has undefined pixels, and the old picture may cover only part of it.
    next.fill(QColor::fromRgba(colours.window));
    if (!picture_.isNull())
        QPainter(&next).drawImage(0, 0, picture_);
    picture_ = std::move(next);
    return picture_;
}

// scale_ takes the new ratio in the same step that compares the old one, so a change queues one
// event, not one for every repaint.
void Canvas::paintEvent(QPaintEvent*)
{
    // On another screen the program draws anew in its scale.
    if (std::exchange(scale_, devicePixelRatioF()) != devicePixelRatioF())
        enqueue({.kind = EventKind::window_resized, .window = &owner_});
    const QImage& kept = picture();
    QPainter painter(this);
    const ScreenPainter screen(painter, {0, 0, height(), width()});
    painter.drawImage(screen.on_screen({0, 0, height(), width()}).topLeft(), kept);
}

bool Canvas::event(QEvent* event)
{
    // The window's own letters come before those of the menu bar, which opens no menu for nothing.
    if (event->type() == QEvent::ShortcutOverride) {
        // Accepting the override makes Qt deliver the letter as a normal key press instead of a
        // shortcut. Alt must be the only modifier held.
        const Event key = from_toolkit(static_cast<const QKeyEvent&>(*event));
        if (key.modifiers == modifier::option && (owner_.wants(key.letter) || opens_grey_menu(key.letter))) {
            event->accept();
            return true;
        }
    }
    return QWidget::event(event);
}

void Canvas::keyPressEvent(QKeyEvent* key)
{
    Event event = from_toolkit(*key);
    if (event.key == Key::none) {
        key->ignore();
        return;
    }
    event.window = &owner_;
    if (event.modifiers == modifier::option && owner_.wants(event.letter))
        event.kind = EventKind::access_key;
    if (event.modifiers == modifier::command && event.letter == U'W' && owner_.has(window_flag::closable))
        event.kind = EventKind::close_window;
    enqueue(std::move(event));
}

// Accents that a dead key composes, and all that other input methods write.
void Canvas::inputMethodEvent(QInputMethodEvent* input)
{
    // UCS-4 keeps a character outside the BMP whole; UTF-16 units would give two events with half
    // a character each.
    const auto letters = input->commitString().toUcs4();
    for (const uint letter : letters) {
        const char32_t character = letter;
        enqueue({.kind = EventKind::key,
            .window = &owner_,
            .key = Key::character,
            .text = QString::fromUcs4(&character, 1).toStdString(),
            .letter = QChar::toUpper(letter)});
    }
    input->accept();
}

QVariant Canvas::inputMethodQuery(Qt::InputMethodQuery query) const
{
    if (query != Qt::ImCursorRectangle)
        return QWidget::inputMethodQuery(query);
    const Rect caret = owner_.caret();
    return QRect(caret.left, caret.top, caret.width(), caret.height());
}

static Event from_mouse(EventKind kind, DeskWindow& window, const QSinglePointEvent& mouse)
{
    Event event;
    event.kind = kind;
    event.window = &window;
    // Rounded down, not towards zero: a drag at x = -0.5 gives -1, outside the content, where a
    // plain cast would give 0.
    event.at = {static_cast<int>(std::floor(mouse.position().x())),
        static_cast<int>(std::floor(mouse.position().y()))};
    event.modifiers = from_toolkit(mouse.modifiers());
    return event;
}

void Canvas::press(const QMouseEvent& mouse, int clicks)
{
    if (mouse.button() != Qt::LeftButton || refuse_click(&owner_))
        return;
    owner_.click_to_front();
    Event event = from_mouse(EventKind::mouse_down, owner_, mouse);
    event.clicks = clicks;
    enqueue(std::move(event));
}

void Canvas::mousePressEvent(QMouseEvent* mouse)
{
    press(*mouse, 1);
}
void Canvas::mouseDoubleClickEvent(QMouseEvent* mouse)
{
    // Qt sends this in place of the second press, so a double click arrives as a mouse_down with 1
    // click, then one with 2.
    press(*mouse, 2);
}

void Canvas::mouseReleaseEvent(QMouseEvent* mouse)
{
    if (mouse->button() == Qt::LeftButton)
        enqueue(from_mouse(EventKind::mouse_up, owner_, *mouse));
}

void Canvas::mouseMoveEvent(QMouseEvent* mouse)
{
    if (!is_blocked(&owner_))
        enqueue(from_mouse(EventKind::mouse_move, owner_, *mouse));
}

void Canvas::wheelEvent(QWheelEvent* wheel)
{
    static constexpr int one_line = 40;  // three lines for each notch of 120
    if (is_blocked(&owner_))
        return;
    // Small steps add up: three deltas of 15 give 0, 0 and then 1 line with 5 left over. Division
    // truncates towards zero, so -50 gives -1 and leaves -10.
    wheel_rest_ += wheel->angleDelta().y();
    const int lines = wheel_rest_ / one_line;
    wheel_rest_ -= lines * one_line;
    if (!lines)
        return;
    Event event = from_mouse(EventKind::wheel, owner_, *wheel);
    event.value = lines;
    enqueue(std::move(event));
}

}
