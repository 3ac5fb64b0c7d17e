// What the loop asks of the menus, and which of their lines there are.
#pragma once

#include "kt4/windows/window.h"

#include <optional>
#include <string>

// The lines that it declines are left out of every bar that is made from now on.
void DMShowItems(std::function<bool(Code item)> shows);
// All lines in one go, as after a change that concerns many; none: it stays as it is.
void DMEnableItems(const std::function<std::optional<bool>(Code item)>& enabled);
// As the bar has it, without its access letter and dots. Empty where it has no such line.
std::string DMItemString(Code item);

namespace windows {

MenuChoice menu_choice(int command);
// Editing and help work in dialogs too; everything else waits for their answer.
bool stays_in_dialogs(Code item);

}
