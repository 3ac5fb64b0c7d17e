/*
 * Feeds keys and clicks into Qt for a player installed in the user's place, and saves pictures of
 * the main window. ask_player lets the player act, and the result of idle decides whether the
 * process goes on. play_key and play_click leave their modifiers in played_modifiers, which
 * held_modifiers reports instead of the real keyboard while a player is installed.
 */
#include "kt4/platform/player.h"

#include "kt4/platform/keys.h"
#include "kt4/platform/main_window.h"
#include "kt4/platform/toolkit_text.h"

#include <QApplication>
#include <QMenu>
#include <QPainter>
#include <QPixmap>
#include <QWindow>

#include <cstdlib>

// The toolkit's own entries for tests: keys and clicks take the whole way of real ones.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow* window, QEvent::Type type, int key,
    Qt::KeyboardModifiers modifiers, const QString& text, bool repeated, ushort count);
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
    Qt::MouseButtons state, Qt::MouseButton button, QEvent::Type type, Qt::KeyboardModifiers modifiers,
    int timestamp);
QT_END_NAMESPACE

namespace platform {

static Player* installed = nullptr;
static unsigned played_modifiers = 0;

void install_player(Player* player)
{
    installed = player;
}
Player* player()
{
    return installed;
}

// A player must be installed, as the pointer is used without a check.
void ask_player()
{
    if (!installed->idle())
        std::_Exit(0);  // like a cut cable: nothing is closed, nothing is saved
}

unsigned held_modifiers()
{
    return installed ? played_modifiers : from_toolkit(QGuiApplication::queryKeyboardModifiers());
}

void play_key(Key key, std::string_view text, unsigned modifiers)
{
    // Set before the press, so that code run by the event already finds these modifiers. They stay
    // until the next key or click.
    played_modifiers = modifiers;
    QWindow* target
        = QGuiApplication::focusWindow() ? QGuiApplication::focusWindow() : main_window()->windowHandle();
    const int code = to_toolkit(key, text);
    const QString typed = to_toolkit(text);
    qt_handleKeyEvent(target, QEvent::KeyPress, code, to_toolkit(modifiers), typed, false, 1);
    // The press may have closed the window that it went to.
    target = QGuiApplication::focusWindow() ? QGuiApplication::focusWindow() : main_window()->windowHandle();
    qt_handleKeyEvent(target, QEvent::KeyRelease, code, to_toolkit(modifiers), typed, false, 1);
}

void play_click(Window& window, Point at, int clicks)
{
    // Lasts across calls. A first call with two clicks stamps 5020, 5040, 5060 and 5080, close
    // enough for a double click; the next call starts at 10100.
    static int moment = 0;
    moment += 5000;  // else two clicks in a row would make a double one
    played_modifiers = 0;
    const Rect content = window.content();
    const QPoint on_desk(content.left + at.x, content.top + at.y);
    // The content lies in desk places, while the event wants the point within the main window, its
    // target, and on the screen.
    const QPointF local = desk_widget()->mapTo(main_window(), on_desk);
    const QPointF global = desk_widget()->mapToGlobal(on_desk);
    QWindow* target = main_window()->windowHandle();
    for (int click = 0; click < clicks; ++click) {
        qt_handleMouseEvent(target, local, global, Qt::LeftButton, Qt::LeftButton, QEvent::MouseButtonPress,
            Qt::NoModifier, moment += 20);
        // At a release the state names the buttons still held, so none.
        qt_handleMouseEvent(target, local, global, Qt::NoButton, Qt::LeftButton, QEvent::MouseButtonRelease,
            Qt::NoModifier, moment += 20);
    }
}

void save_picture(const std::string& png)
{
    QPixmap picture = main_window()->grab();
    QPainter painter(&picture);
    for (QWidget* other : QApplication::topLevelWidgets())  // open menus lie over the main window
        if (other->isVisible() && qobject_cast<QMenu*>(other))
            other->render(&painter, main_window()->mapFromGlobal(other->mapToGlobal(QPoint())));
    painter.end();
    picture.save(QString::fromStdString(png), "PNG");
}

}
