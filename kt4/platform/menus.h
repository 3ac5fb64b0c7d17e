// What the main window needs of the menus.
#pragma once

#include <QString>

namespace platform {

QString menu_style();
void forget_menus();
bool opens_grey_menu(char32_t letter);  // with Alt: one without a line that can be chosen now

}
