// A source file of data/ as it was written: strict reading, and refusals that name file and line.
#pragma once

#include "kt4/base/code.h"

#include <yaml-cpp/yaml.h>

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace compiler {

// "data/archives/DBCF.yaml:12: the field CFCD stands twice; remove one". Caught for each file by the
// compiler.
struct Refusal {
    std::string message;
};

// One value of a source and the place where it stands.
class Node {
public:
    Node() = default;
    Node(YAML::Node node, std::shared_ptr<const std::string> file);
    Node(const Node&) = default;
    Node& operator=(const Node& other);  // names another value; the one named before stays as it was

    bool exists() const { return file != nullptr; }
    explicit operator bool() const { return exists(); }
    bool is_list() const { return node.IsSequence(); }
    bool is_map() const { return node.IsMap(); }
    bool is_quoted() const { return node.IsScalar() && node.Tag() == "!"; }
    bool is_text() const { return node.IsScalar(); }

    std::string text() const;  // UTF-8
    int number() const;
    bool yes() const;                        // yes or no
    Code code() const;                       // exactly four characters
    std::vector<std::string> words() const;  // of a text, at its blanks

    std::vector<Node> list() const;
    std::vector<std::pair<Node, Node>> pairs() const;                // in the order written, each key once
    Node operator[](std::string_view key) const;                     // refuses a map without it
    Node find(std::string_view key) const;                           // doesn't exist when it isn't there
    void allow(std::initializer_list<std::string_view> keys) const;  // refuses any other key

    [[noreturn]] void refuse(const std::string& message) const;
    std::string place() const;      // "file:line"
    std::string file_stem() const;  // "DBCF"

private:
    YAML::Node node;
    std::shared_ptr<const std::string> file;
};

// A file below the folder of all sources, such as "archives/DBCF.yaml".
Node read_source(const std::string& sources, const std::string& file);
std::vector<std::string> source_files(const std::string& sources, const std::string& folder);  // by name

Code to_code(std::string_view text);  // of four characters
// The program's one-byte characters; refused when one of them doesn't exist there or the text is too long.
std::string stored_text(const Node& at, std::string_view text, std::size_t room);

}
