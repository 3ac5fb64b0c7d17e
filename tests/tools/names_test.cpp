// The code speaks to windows, texts, lists and archives by four characters. What it names must exist there.
#include "kt4/forms/definitions.h"
#include "tests/tools/scratch_sources.h"

#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

using Names = std::set<std::string>;

static const fs::path data = DATA_FOLDER;
static const fs::path program = data.parent_path() / "norvo";

// Collects the first capture group of each match, so a pattern needs its wanted part in the first
// parentheses. The result is a set: a name used ten times in a text comes back once. With
// multiline, ^ and $ hold at each line, which the patterns for YAML need.
static Names names_in(const std::string& text, const char* pattern)
{
    Names names;
    const std::regex expression(pattern, std::regex::multiline);
    for (std::sregex_iterator at(text.begin(), text.end(), expression), end; at != end; ++at)
        names.insert((*at)[1]);
    return names;
}

// Its objects, and the fields of their forms
static Names names_of_window(int number)
{
    Names names;
    forms::WindowDescriptor window;
    // ASSERT macros need a function that returns void, so a window that won't load is noted as a
    // failure and the walk goes on.
    EXPECT_GE(forms::load(id("WMDE"), number, forms::read_descriptor, window), 0) << number;
    for (const forms::WindowObject& object : window.objects) {
        names.insert(code_text(object.id));
        const auto* shown = std::get_if<forms::FormData>(&object.data);
        forms::Form form;
        if (shown && forms::load(id("FORM"), shown->form, forms::read_form, form) >= 0)
            for (const Kt2DataItem& item : form.items)
                names.insert(code_text(item.id));
    }
    return names;
}

static std::map<int, Names> names_of_windows(const SRResFile& resources)
{
    std::map<int, Names> windows;
    // The lambda captures nothing; the map reaches it through the user pointer, and the cast must
    // name exactly the type of what is passed below.
    const auto add = [](const SRResHeader& header, std::span<const std::byte>, void* user) -> std::int32_t {
        (*static_cast<std::map<int, Names>*>(user))[header.id] = names_of_window(header.id);
        return 0;
    };
    EXPECT_GE(SRWalkThru(resources, id("WMDE"), store_flag::any, add, &windows), 0);
    return windows;
}

static Names texts_of_dictionary()
{
    Names names;
    for (const auto& entry : fs::directory_iterator(data / "archives"))
        names.insert(entry.path().stem());
    // Takes keys of four characters indented by exactly two spaces, quoted or not. Deeper keys
    // don't match, since a third space is no \S.
    for (const auto& entry : fs::directory_iterator(data / "common"))
        names.merge(names_in(contents_of(entry.path()), R"(^  ['"]?(\S{4})['"]?:)"));
    return names;
}

// Fields, keys, refusals and texts have generated names; this is for what is still named by its letters.
TEST(Names, that_the_code_uses_exist_where_it_looks)
{
    ScratchSources scratch;
    ASSERT_EQ(compiler::build({data, scratch.shared(), scratch.shared()}), std::vector<std::string>());
    SRResFile resources;
    ASSERT_GE(SROpenResFile(resources, scratch.shared() + "/norvo.res", store_flag::read), 0);
    // forms::load is given no file, so the built one must be installed before any window is read,
    // and taken out again before the local object ends.
    forms::install_resources(&resources);
    Names objects;
    for (auto& [number, names] : names_of_windows(resources))
        objects.merge(names);
    // The second pattern skips plain arguments before the id: press(window, id("buts")) yields
    // buts. An argument that has parentheses of its own ends the match, and such a call goes
    // unchecked.
    const std::pair<const char*, Names> uses[] = {
        {R"re(\bMGetString\(\s*id\("(....)"\))re", texts_of_dictionary()},
        {R"re(\b(?:WM\w+|press)\((?:[\w>.*-]+,\s*)*id\("(....)"\))re", objects},
    };
    int checked = 0;
    for (const auto& entry : fs::recursive_directory_iterator(program)) {
        const std::string code = entry.path().extension() == ".cpp" ? contents_of(entry.path()) : "";
        for (const auto& [pattern, known] : uses)
            for (const std::string& name : names_in(code, pattern)) {
                EXPECT_TRUE(known.contains(name))
                    << entry.path() << " names " << name << ", which data/ lacks";
                ++checked;
            }
    }
    // Loops over nothing pass silently, so a floor shows when a pattern or a folder no longer
    // matches.
    EXPECT_GT(checked, 20);
    forms::install_resources(nullptr);
}

// Stored windows name their procedure by its place in the program's table.
TEST(Names, window_procedures_stand_at_the_place_that_the_sources_say)
{
    const std::string table = contents_of(program / "shell" / "program.cpp");
    const std::string sources = contents_of(data / "common" / "windows.yaml");
    const Names lines = names_in(sources, R"(^  (\w+WProc: \d+)$)");
    EXPECT_GT(lines.size(), 5u);
    for (const std::string& line : lines) {
        const auto colon = line.find(": ");
        // "  AbcWProc: 12" in the sources becomes "{12, AbcWProc}", which the table must hold in
        // just this spelling, spaces included.
        const std::string entry = "{" + line.substr(colon + 2) + ", " + line.substr(0, colon) + "}";
        EXPECT_NE(table.find(entry), std::string::npos) << entry << " isn't in norvo/shell/program.cpp";
    }
}
