// The pieces that all windows are put together from: a foot with its buttons, texts, choices.
#pragma once

#include "kt4/forms/definitions.h"
#include "tools/compiler/source.h"

#include <set>
#include <string>
#include <vector>

namespace compiler {

namespace metric {
inline constexpr int margin = 28;  // of dialogs
inline constexpr int foot = 56;
inline constexpr int button = 28;
inline constexpr int gap = 8;
}

forms::WindowObject make_object(Code id, forms::LayoutRect place, int father = -1);
forms::WindowObject make_text(Code id, forms::LayoutRect place, std::string text, forms::TextRole role);

// "Salva default", "Elimina danger", "Annulla cancel", "Nuova ctrl+N": the title, then what is special about
// it.
struct ButtonSource {
    std::string title;
    forms::ButtonLook look = forms::ButtonLook::plain;
    std::uint16_t key = 0;
    bool is_cancel = false;
};
std::vector<ButtonSource> read_buttons(const Node& at);
int button_width(const std::string& title);

// Push buttons that tell the window's procedure their number. Places are added by who lays them out.
forms::ButtonsData make_buttons(const std::vector<ButtonSource>& sources);
// A row that ends at the right edge of its object: what leaves first, what goes on last.
void place_at_right(forms::ButtonsData& buttons, const std::vector<ButtonSource>& sources);

// One window of the program, with all resources that it needs.
struct BuiltWindow {
    Node at;
    int number = 0;  // 'WCDA' and 'WMDE'
    forms::WindowData data;
    forms::WindowDescriptor descriptor;
    std::vector<std::pair<int, forms::Form>> forms;
    std::vector<std::pair<int, forms::CommandList>> commands;
    std::vector<forms::Member> members;
};

// Marks a letter of each title that Alt presses it with: no letter twice in a window, and while others are
// left none that opens a menu.
void give_access_letters(BuiltWindow& window, const std::set<char>& of_menus = {});
// The same for one title: its first letter that isn't taken yet.
void give_access_letter(std::string& title, std::set<char>& taken);

void check_objects(const BuiltWindow& window);

}
