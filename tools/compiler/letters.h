// Which letter or digit Alt presses each button, turns to each page and opens each menu with.
#pragma once

#include "tools/compiler/objects.h"

#include <map>
#include <set>
#include <string>

namespace compiler {

// Marks the first letter of the title that isn't taken yet, unless its source has marked one.
void give_access_letter(std::string& title, std::set<char>& taken);

class AccessLetters {
public:
    // 'letters:' of windows.yaml, and the menus of the bar.
    AccessLetters(const Node& words, const std::vector<forms::StoredMenu::Item>& menus);

    // None twice in a window, none that opens a menu, and for one word the same everywhere: what a window
    // ends with chooses first. Letters are scarce: pages get digits, and so do the buttons whose letters are
    // all taken.
    void give(BuiltWindow& window) const;

private:
    std::map<std::string, std::string> marked_words, numbered_words;
    std::set<char> reserved;
};

}
