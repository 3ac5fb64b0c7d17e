// The options of a panel as its source names them, and the header in which code finds them.
#pragma once

#include "tools/compiler/field.h"

#include <string>
#include <vector>

namespace compiler {

struct Option {
    enum class Shape { value, range, choice, check, checks };

    Node at;
    std::string name;
    std::string title;
    Shape shape = Shape::value;
    std::vector<Field> fields;                 // two of a range, one for each of several checks
    std::vector<std::pair<Node, Node>> items;  // of a choice or of checks: name and words
    Node start;
    bool beside = false;   // in the line of the option before
    bool instead = false;  // in its place: the rules show one of them
};

struct OptionGroup {
    std::string title;
    bool tab = false;  // begins a page
    std::vector<Option> options;
};

struct PanelOptions {
    Node at;
    Code code = 0;
    std::string name;
    std::vector<OptionGroup> groups;
    std::vector<Code> conditions;  // the archives that further conditions can be set on
    struct Writes {
        Node at;
        Code archive = 0;
        std::vector<std::string> changes;  // adds, rewrites, removes
    };
    std::vector<Writes> writes;  // what its work stores, besides what that posts

    std::vector<Field> fields() const;  // in the order of the form
};

// Fields and lists need ids that nothing else in the program has; nobody has to know them.
class OptionIds {
public:
    Code field() { return next("@", fields); }
    Code list() { return next("l@", lists); }
    int form() { return ++forms; }

private:
    static Code next(std::string prefix, int& count);
    int fields = 0;
    int lists = 0;
    int forms = 31000;
};

bool has_options(const Node& panel_source);
PanelOptions read_panel_options(const Node& source, OptionIds& ids);
std::string options_header(const PanelOptions& panel);  // panels/XXXX.h

}
