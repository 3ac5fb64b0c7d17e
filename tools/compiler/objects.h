// The pieces that all windows are put together from: a foot with its buttons, texts, choices.
#pragma once

#include "kt4/forms/definitions.h"
#include "tools/compiler/source.h"

#include <string>
#include <vector>

namespace compiler {

forms::WindowObject make_object(Code id, forms::LayoutRect place);
forms::WindowObject make_text(Code id, forms::LayoutRect place, std::string text, forms::TextRole role);
forms::WindowObject make_foot(int height);  // the ground at the window's lower end

// "Salva default", "Elimina danger", "Annulla cancel", "Nuova ctrl+N": the title, then what is special about
// it. The buttons tell the window's procedure their number; who lays them out gives them their places.
forms::ButtonsData read_buttons(const Node& at);
forms::WindowObject make_buttons(Code id, forms::LayoutRect place, forms::ButtonsData data);
forms::WindowObject make_button(Code id, forms::LayoutRect place, const std::string& title);
int button_width(const std::string& title);

// Place a button beside others and answer where the next one goes.
int place_from_left(forms::Button& button, int left);
int place_from_right(forms::Button& button, int right);
// A row that ends at the right edge of its object: what leaves first, what goes on last.
void place_at_right(forms::ButtonsData& buttons);

// One window of the program, with all resources that it needs.
struct BuiltWindow {
    Node at;
    int number = 0;  // 'WCDA' and 'WMDE'
    forms::WindowData data;
    forms::WindowDescriptor descriptor;
    std::vector<std::pair<int, forms::Form>> forms;
    std::vector<std::pair<int, forms::CommandList>> commands;
    std::vector<std::pair<int, forms::StoredMenu>> menus;  // of its pop-ups
    std::vector<forms::Member> members;
};

void check_objects(const BuiltWindow& window);
std::string window_title(const std::string& menu_line);  // without the dots, which only the menu needs

}
