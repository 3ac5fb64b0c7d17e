// Turns the toolkit's keys into ours and back.
#pragma once

#include "kt4/platform/desktop.h"

#include <QKeyEvent>

namespace platform {

unsigned from_toolkit(Qt::KeyboardModifiers modifiers);
Qt::KeyboardModifiers to_toolkit(unsigned modifiers);

// Key::none: this key types nothing and means nothing to the program, like Shift or a dead accent. The letter
// of the keypad's decimal key is the comma, whatever sign it types: a field of numbers goes by that.
Event from_toolkit(const QKeyEvent& key);

// The toolkit's number for a key; for a character that of its capital letter.
int to_toolkit(Key key, std::string_view text);

}
