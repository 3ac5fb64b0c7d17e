// The main window: the menu bar, the status text at its right, and the desk on which the windows lie.
#pragma once

#include "kt4/platform/desktop.h"

class QMenuBar;
class QWidget;

namespace platform {

QWidget* main_window();  // none before start() and after end()
QWidget* desk_widget();
QMenuBar* menu_bar();

}
