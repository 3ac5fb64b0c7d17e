// The program's dictionary: texts, errors, lists, and what it must know of stored fields.
#pragma once

#include "kt4/files/store.h"
#include "tools/compiler/archive.h"

#include <map>
#include <span>

namespace compiler {

// A store that is written whole, or not at all.
class StoreWriter {
public:
    StoreWriter(std::string path, Code creator, Code type);
    void add(Code type, std::int32_t id, std::span<const std::byte> data);
    void close();

private:
    void check(Result result, const std::string& what) const;
    const std::string path;
    SRResFile file;
};

// What the files of data/common say, each under its own heading and all together.
class Dictionary {
public:
    void read(const Node& source);  // the sections texts, errors, warnings, actions, lists, settings
    void write(StoreWriter& store, std::span<const Archive> archives) const;
    bool has_list(Code list) const { return lists.contains(list); }

private:
    void read_texts(const Node& section, std::map<Code, Node>& into);
    void read_numbered(const Node& section, std::map<int, Node>& into);

    std::map<Code, Node> texts;
    std::vector<std::pair<Code, Node>> actions;
    std::map<int, Node> errors;
    std::map<int, Node> warnings;
    std::map<Code, std::map<int, Node>> lists;
    std::vector<Node> settings;
};

}
