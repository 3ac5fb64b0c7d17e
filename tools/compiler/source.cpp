/*
 * Reads YAML sources strictly and turns whatever doesn't fit into a Refusal with file and line.
 * read_source() loads a file and gives its root as a Node; list(), pairs() and find() lead down
 * from there, and the Nodes they find share the root's file name. The values are checked when they
 * are asked for, so a mistake that no caller reads or rules out with allow() goes unnoticed.
 */
#include "tools/compiler/source.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

namespace compiler {

Node::Node(YAML::Node written, std::shared_ptr<const std::string> from)
    : node(std::move(written))
    , file(std::move(from))
{
}

Node& Node::operator=(const Node& other)
{
    // yaml-cpp's own assignment would write the other value into the tree that this node belongs
    // to, and so change the source for everyone who holds it. reset() changes just this handle.
    node.reset(other.node);
    file = other.file;
    return *this;
}

std::string Node::place() const
{
    return *file + ":" + std::to_string(std::max(node.Mark().line, 0) + 1);
}

std::string Node::file_stem() const
{
    return std::filesystem::path(*file).stem();
}

void Node::refuse(const std::string& message) const
{
    throw Refusal {place() + ": " + message};
}

std::string Node::text() const
{
    // A key with nothing after it holds null, which is no scalar, and is refused too.
    if (!node.IsScalar())
        refuse("a single text or number belongs here");
    return node.Scalar();
}

int Node::number() const
{
    const std::string written = text();
    int value = 0;
    const bool hexadecimal = written.starts_with("0x");
    const char* const end = written.data() + written.size();
    // from_chars takes no blanks and no plus sign, and reports numbers beyond an int. "-5" and
    // "0x1F" (31) are fine, "010" is 10, and "12a" is refused because the reading stops before the
    // end.
    const auto read
        = std::from_chars(written.data() + (hexadecimal ? 2 : 0), end, value, hexadecimal ? 16 : 10);
    if (read.ec != std::errc() || read.ptr != end)
        refuse("'" + written + "' is no whole number");
    return value;
}

bool Node::yes() const
{
    const std::string written = text();
    if (written != "yes" && written != "no")
        refuse("write yes or no instead of '" + written + "'");
    return written == "yes";
}

Code Node::code() const
{
    const std::string written = text();
    // Counts bytes of UTF-8, so a letter outside ASCII takes more than one of the four.
    if (written.size() != 4)
        refuse("the code '" + written + "' needs exactly four characters");
    return to_code(written);
}

std::vector<std::string> Node::words() const
{
    std::vector<std::string> result;
    const std::string written = text();
    for (std::size_t at = 0; at < written.size();) {
        // Without a further blank the word runs to the end. Blanks in a row give no empty words:
        // "a  b" has end equal to at at its second blank and yields a and b.
        const std::size_t end = std::min(written.find(' ', at), written.size());
        if (end > at)
            result.push_back(written.substr(at, end - at));
        at = end + 1;
    }
    return result;
}

std::vector<Node> Node::list() const
{
    if (!node.IsSequence())
        refuse("a list in [ ] belongs here");
    std::vector<Node> result;
    for (const YAML::Node& entry : node)
        result.emplace_back(entry, file);
    return result;
}

std::vector<std::pair<Node, Node>> Node::pairs() const
{
    if (!node.IsMap())
        refuse("lines of the form 'name: value' belong here");
    std::vector<std::pair<Node, Node>> result;
    for (const auto& entry : node) {
        Node key(entry.first, file);
        const std::string name = key.text();
        // Keys are compared by their text, so a quoted key and the same one without quotes are
        // duplicates. The refusal points at the second.
        if (std::ranges::any_of(result, [&](const auto& other) { return other.first.text() == name; }))
            key.refuse("'" + name + "' stands twice; remove or rename one of them");
        result.emplace_back(key, Node(entry.second, file));
    }
    return result;
}

Node Node::find(std::string_view key) const
{
    if (!node.IsMap())
        refuse("lines of the form 'name: value' belong here");
    // A key with nothing after it is found and exists; just its value is null. Duplicates aren't
    // noticed here but in pairs(), where the first one would have been taken.
    for (const auto& entry : node)
        if (entry.first.IsScalar() && entry.first.Scalar() == key)
            return {entry.second, file};
    return {};
}

Node Node::operator[](std::string_view key) const
{
    Node value = find(key);
    if (!value)
        refuse("'" + std::string(key) + ":' is missing here");
    return value;
}

void Node::allow(std::initializer_list<std::string_view> keys) const
{
    // Going through pairs() also refuses duplicate keys and anything that is no map.
    for (const auto& [key, value] : pairs()) {
        if (std::ranges::find(keys, key.text()) != keys.end())
            continue;
        std::string known;
        for (const std::string_view name : keys)
            add_to_list(known, name);
        key.refuse("'" + key.text() + "' means nothing here; known are " + known);
    }
}

Node read_source(const std::string& sources, const std::string& file)
{
    const std::string shown_as = std::filesystem::path("data/" + file).lexically_normal();
    try {
        return {YAML::LoadFile(sources + "/" + file), std::make_shared<const std::string>(shown_as)};
    } catch (const YAML::BadFile&) {
        throw Refusal {shown_as + ": the file can't be read"};
    } catch (const YAML::ParserException& error) {
        throw Refusal {shown_as + ":" + std::to_string(error.mark.line + 1) + ": " + error.msg
            + "; check brackets, quotes and the blanks at the start of the line"};
    }
}

std::vector<std::string> source_files(const std::string& sources, const std::string& folder)
{
    std::vector<std::string> files;
    std::error_code none;
    // With the error code, a folder that doesn't exist gives an empty list instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(sources + "/" + folder, none))
        if (entry.path().extension() == ".yaml")
            files.push_back(folder + "/" + entry.path().filename().string());
    // The order in which a folder is listed isn't specified; sorting makes it the same everywhere.
    std::ranges::sort(files);
    return files;
}

Code to_code(std::string_view text)
{
    Code code = 0;
    // The first letter ends in the highest byte: "DBCF" becomes 0x44424346. The cast keeps a
    // letter above 0x7F from being extended with its sign over the letters before it.
    for (const char letter : text)
        code = code << 8 | static_cast<unsigned char>(letter);
    return code;
}

}
