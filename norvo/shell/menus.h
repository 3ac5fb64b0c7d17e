// The menu bar: built from the program's resources, greyed and worded by what is open, and what its commands
// do.
#pragma once

#include "kt4/windows/window.h"

namespace norvo {

// What the bar offers.
enum class MenuPhase { none = -1, no_company = 0, company = 1 };

void Prog_SetUpMenus();
void rebuild_menubar();
Result follow_configuration();           // after it has changed: it is stored too
void choose_modules(std::int32_t mask);  // of module_bit: the menus of the others go; it is remembered
void MenuFase(MenuPhase phase);
void adaptmenus2fase();              // the items whose words and sense follow the session
void adapt_menus_to_front_window();  // at idle: those that need one
void set_tbpu_mode_menu();           // its line turns passwords on or off, and says which

std::int32_t Prog_MenuExec(const MenuChoice& choice);

// Menus rest while a dialog waits.
class ModalMenus {
public:
    ModalMenus();
    ~ModalMenus();
    ModalMenus(const ModalMenus&) = delete;
    ModalMenus& operator=(const ModalMenus&) = delete;
};

}
