// What the main window needs of the menus.
#pragma once

#include <QString>

namespace platform {

QString menu_style();
void forget_menus();

}
