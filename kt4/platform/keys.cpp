/*
 * Translates key presses and modifiers between Qt and the program. One table pairs the special
 * keys and is searched in both directions; a key that it doesn't list is treated as a character,
 * by its text and by the number that Qt gives it. The search comes first and returns at once, so a
 * special key carries neither letter nor text.
 */
#include "kt4/platform/keys.h"

#include "kt4/platform/toolkit_text.h"

namespace platform {

// A pair added here works in both directions. Each Key stands here once, so the way back to Qt has
// a single answer.
static constexpr struct {
    int toolkit;
    Key key;
} special_keys[] = {
    {Qt::Key_Tab, Key::tab},
    {Qt::Key_Backtab, Key::back_tab},
    {Qt::Key_Return, Key::enter},
    {Qt::Key_Enter, Key::keypad_enter},
    {Qt::Key_Escape, Key::escape},
    {Qt::Key_Backspace, Key::backspace},
    {Qt::Key_Delete, Key::remove},
    {Qt::Key_Insert, Key::insert},
    {Qt::Key_Left, Key::left},
    {Qt::Key_Right, Key::right},
    {Qt::Key_Up, Key::up},
    {Qt::Key_Down, Key::down},
    {Qt::Key_Home, Key::home},
    {Qt::Key_End, Key::end},
    {Qt::Key_PageUp, Key::page_up},
    {Qt::Key_PageDown, Key::page_down},
    {Qt::Key_F1, Key::f1},
    {Qt::Key_F2, Key::f2},
    {Qt::Key_F3, Key::f3},
    {Qt::Key_F4, Key::f4},
    {Qt::Key_F5, Key::f5},
    {Qt::Key_F6, Key::f6},
    {Qt::Key_F7, Key::f7},
    {Qt::Key_F8, Key::f8},
    {Qt::Key_F9, Key::f9},
    {Qt::Key_F10, Key::f10},
    {Qt::Key_F11, Key::f11},
    {Qt::Key_F12, Key::f12},
};

// Other modifiers, such as Meta or the mark of the keypad, are dropped here;
// is_decimal_of_keypad() therefore asks the toolkit's event itself.
unsigned from_toolkit(Qt::KeyboardModifiers modifiers)
{
    return (modifiers & Qt::ShiftModifier ? modifier::shift : 0)
        | (modifiers & Qt::ControlModifier ? modifier::command : 0)
        | (modifiers & Qt::AltModifier ? modifier::option : 0);
}

Qt::KeyboardModifiers to_toolkit(unsigned modifiers)
{
    Qt::KeyboardModifiers result;
    result.setFlag(Qt::ShiftModifier, modifiers & modifier::shift);
    result.setFlag(Qt::ControlModifier, modifiers & modifier::command);
    result.setFlag(Qt::AltModifier, modifiers & modifier::option);
    return result;
}

// Some layouts send the sign of the main keys for it: then only its place tells.
static bool is_decimal_of_keypad(const QKeyEvent& key)
{
    constexpr quint32 place = 91;  // on X11 and Wayland
    return (key.key() == Qt::Key_Period || key.key() == Qt::Key_Comma)
        && (key.modifiers() & Qt::KeypadModifier || key.nativeScanCode() == place);
}

Event from_toolkit(const QKeyEvent& key)
{
    Event event;
    event.kind = EventKind::key;
    event.modifiers = from_toolkit(key.modifiers());
    event.repeated = key.isAutoRepeat();
    for (const auto& special : special_keys) {
        if (special.toolkit == key.key()) {
            // Shift+Tab can also arrive as Tab with Shift held. Both forms become back_tab.
            const bool back = special.key == Key::tab && event.modifiers & modifier::shift;
            event.key = back ? Key::back_tab : special.key;
            return event;
        }
    }
    // Qt numbers its special keys from Key_Escape upwards and characters below that by their
    // Unicode value, letters as capitals: the key a gives 'A'.
    const bool is_letter = key.key() >= Qt::Key_Space && key.key() < Qt::Key_Escape;
    if (is_letter)
        event.letter = is_decimal_of_keypad(key) ? U',' : static_cast<char32_t>(key.key());
    // With Ctrl or Alt held the key is a command and must not type. Alt+F has the printable text
    // "f", yet only its letter is passed on; Ctrl+C has a control character as text and counts as
    // a character through its letter.
    const bool held = event.modifiers & (modifier::command | modifier::option);
    const bool types = !key.text().isEmpty() && key.text().at(0).isPrint();
    if (types && !held)
        event.text = key.text().toStdString();
    if (types || (held && is_letter))
        event.key = Key::character;
    return event;
}

int to_toolkit(Key key, std::string_view text)
{
    for (const auto& special : special_keys)
        if (special.key == key)
            return special.toolkit;
    // Only the first character counts: "a" gives 65, which is Qt::Key_A. An empty text gives
    // Key_unknown.
    const auto letters = to_toolkit(text).toUpper().toUcs4();
    return letters.isEmpty() ? int {Qt::Key_unknown} : static_cast<int>(letters.front());
}

}
