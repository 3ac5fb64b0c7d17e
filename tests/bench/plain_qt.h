// What our windows are measured against: the same done with the toolkit's own widgets, painted each time.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace plain {

// A program whose window has a line of text; it ends when that has answered a key.
int answer_a_key(int argc, char** argv);

// The rest needs an open desktop.
std::function<void()> type_and_erase(int fields);  // a letter, in a window of so many fields
std::function<void()> page_down(int rows);
std::function<void()> open_window(int fields);

struct Text {
    int x = 0;  // points
    int y = 0;
    std::string words;
};
void write_pdf(const std::string& path, const std::vector<std::vector<Text>>& pages);

}
