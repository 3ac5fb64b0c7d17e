// The program's dictionary: texts, errors, lists, and what it must know of stored fields.
#pragma once

#include "kt4/files/store.h"
#include "tools/compiler/archive.h"
#include "tools/compiler/options.h"

#include <map>
#include <span>

namespace compiler {

// A store that takes the place of the old one when it is published, and vanishes when it isn't.
class StoreWriter {
public:
    StoreWriter(std::string path, Code creator, Code type);
    ~StoreWriter();
    StoreWriter(const StoreWriter&) = delete;
    StoreWriter& operator=(const StoreWriter&) = delete;
    void add(Code type, std::int32_t id, std::span<const std::byte> data);
    void publish();

private:
    void check(Result result, const std::string& what) const;
    const std::string path;
    const std::string draft;
    SRResFile file;
};

// What the files of data/common say, each under its own heading and all together.
class Dictionary {
public:
    void read(const Node& source);        // the sections texts, errors, warnings, actions, lists, settings
    void add(const PanelOptions& panel);  // its choices, the words of its fields, and its right
    void add_help(const std::vector<Field>& of_window);
    void write(StoreWriter& store, std::span<const Archive> archives) const;
    bool has_list(Code list) const { return lists.contains(list); }
    int longest_entry(Code list) const;                     // in letters
    int place_in_list(Code list, const Node& entry) const;  // refuses a text that the list lacks

private:
    std::map<Code, Node> texts;
    std::map<Code, Node> contexts;  // what an error means at the place that reports it
    std::vector<std::pair<Code, Node>> actions;
    std::map<int, Node> errors;
    std::map<int, Node> warnings;
    std::map<Code, std::map<int, Node>> lists;
    std::vector<Node> settings;
    std::vector<Field> panel_fields;
};

}
