// What the loop asks of the menus.
#pragma once

#include "kt4/windows/window.h"

namespace windows {

MenuChoice menu_choice(int command);
bool is_edit_command(Code item);  // it works in dialogs too

}
