// What else a button can do: stand for several commands, or be the one to press next.
#pragma once

#include "kt4/platform/desktop.h"
#include "kt4/windows/window.h"

// Opens the menu under that button of a group, from 1, and waits. Answers the command; 0 = none was chosen.
int WMButtonMenu(WMRecord* record, Code object, int number, const std::vector<platform::MenuItem>& items);
// It keeps its title.
void WMSetButtonLook(WMRecord* record, Code object, int number, forms::ButtonLook look);
