// The prints of what a company has once, and of a card's notes.
#pragma once

#include <string_view>

namespace norvo {

void printcodicifissi(int page);  // of their window, from 1
void printstatoarchivi();
void print_one_note(std::string_view archive, std::string_view card, std::string_view text);  // UTF-8

}
