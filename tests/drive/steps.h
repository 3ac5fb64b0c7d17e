// The steps of stories. Each subject has a file of its own, which names them in a table:
//
//   static const Steps steps {
//       {"cell", [](Story& story, const Line& line) { fill_cell(story, line.label, line.value); }},
//   };
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace drive {

class Story;

// What follows a step's name: in "fill Nome: Rossi" the rest is "Nome: Rossi", its label and its value.
struct Line {
    explicit Line(std::string text);

    std::string rest;
    std::string label;
    std::string value;
};

struct Step {
    std::string_view name;  // one word or several; a line means the longest name that it begins with
    void (*action)(Story&, const Line&);
};

struct Steps {
    Steps(std::initializer_list<Step> steps);
};

bool run_step(Story& story, const std::string& line);  // false: there is no such step

}
