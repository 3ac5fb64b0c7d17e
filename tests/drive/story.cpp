#include "tests/drive/story.h"

#include "norvo/session/paths.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <span>
#include <sstream>
#include <unistd.h>

namespace drive {

using platform::Key;
using platform::MenuItem;
using platform::Shown;

static constexpr int most_tabs = 400;
static constexpr unsigned shift = platform::modifier::shift;
static constexpr unsigned command = platform::modifier::command;
static constexpr unsigned option = platform::modifier::option;

static std::string without_mark(std::string title)
{
    std::erase(title, '&');
    return title;
}

static char32_t access_letter(const std::string& title)
{
    const std::size_t mark = title.find('&');
    return mark == std::string::npos || mark + 1 == title.size()
        ? 0
        : static_cast<unsigned char>(title[mark + 1]);
}

static const ShownWindow& front(const Look& look)
{
    if (look.windows.empty())
        throw StepFailed {"no window is open"};
    return look.windows.front();
}

static bool is_input(const Shown& thing)
{
    return thing.kind == Shown::Kind::field || thing.kind == Shown::Kind::list
        || thing.kind == Shown::Kind::check || thing.kind == Shown::Kind::radio;
}

// Everything that can be read in a window, for messages and for "see".
static std::string all_text(const ShownWindow& window)
{
    std::string text = window.title;
    for (const Shown& thing : window.things) {
        if (!thing.hidden)
            text += " | " + thing.label + (thing.value.empty() ? "" : ": " + thing.value);
    }
    return text;
}

// ---- Naming a field: "Saldo", "Contabilità/Saldo", "Saldo 2"

namespace {

struct FieldName {
    std::string group;
    std::string label;

    explicit FieldName(std::string name)
    {
        if (const std::size_t slash = name.find('/'); slash != std::string::npos) {
            group = name.substr(0, slash);
            name.erase(0, slash + 1);
        }
        label = name;
    }

    const Shown* in(const ShownWindow& window) const
    {
        if (const Shown* exact = find(window, label, 1))
            return exact;
        const std::size_t blank = label.rfind(' ');
        const int number = blank == std::string::npos ? 0 : std::atoi(label.c_str() + blank + 1);
        return number > 0 ? find(window, label.substr(0, blank), number) : nullptr;
    }

private:
    const Shown* find(const ShownWindow& window, const std::string& text, int count) const
    {
        for (const Shown& thing : window.things) {
            if (is_input(thing) && thing.label == text && (group.empty() || thing.group == group)
                && --count == 0)
                return &thing;
        }
        return nullptr;
    }
};

}

Story::Story(std::string home_folder)
    : home(std::move(home_folder))
    , archives(home)
{
}

Session& Story::running()
{
    if (!session)
        throw StepFailed {"Norvo isn't running"};
    return *session;
}

void Story::start(const std::vector<std::string>& arguments, bool with_empty_home)
{
    if (session)
        throw StepFailed {"Norvo is running already"};
    if (with_empty_home)
        std::filesystem::remove_all(home);
    std::filesystem::create_directories(home);
    std::filesystem::permissions(home, std::filesystem::perms::owner_all);  // programs meet in it
    session = std::make_unique<Session>(home, today, arguments);
    session->look();
}

// Another start while the program runs: it hands its archive over, if it has one, and ends.
void Story::start_beside(const std::vector<std::string>& arguments)
{
    running();
    if (const int code = Session(home, today, arguments).wait_for_end(); code != 0)
        throw StepFailed {"the other Norvo ended with exit code " + std::to_string(code)};
    session->turn();
}

// A copy of the program that lacks one of its files.
void Story::start_without(const std::string& file)
{
    namespace fs = std::filesystem;
    const fs::path folder = fs::path(home) / "program";
    const fs::path data = folder / "share" / "norvo";
    fs::create_directories(data);
    fs::copy_file("/proc/self/exe", folder / "norvo", fs::copy_options::overwrite_existing);
    for (const char* own : {"norvo.res", "NorvoDic.vdic"}) {
        if (own != file)
            fs::copy_file(norvo::resource_file(own), data / own, fs::copy_options::overwrite_existing);
    }
    session = std::make_unique<Session>(home, today, std::vector<std::string> {}, folder / "norvo");
    session->look();
}

void Story::expect_end(int code)
{
    if (const int ended = running().wait_for_end(); ended != code)
        throw StepFailed {"Norvo ended with exit code " + std::to_string(ended)};
    session.reset();
}

// Ctrl+Q; a question on the way is the story's to answer before.
void Story::quit()
{
    running().letter('Q', command);
    try {
        const Look left = session->look();
        throw StepFailed {"Norvo didn't quit, it shows: "
            + (left.windows.empty() ? "nothing" : all_text(left.windows.front()))};
    } catch (const StepFailed& ended) {
        if (ended.why != "the program has ended")
            throw;
    }
    const int code = session->wait_for_end();
    session.reset();
    if (code != 0)
        throw StepFailed {"Norvo ended with exit code " + std::to_string(code)};
}

// ---- Menus

static int steps_down(const std::vector<MenuItem>& items, const MenuItem& target)
{
    int steps = 0;
    for (const MenuItem& item : items) {
        if (&item == &target)
            return steps;
        steps += !item.title.empty() && item.enabled;
    }
    return steps;
}

// The way to an item: the submenus between may be left out.
static bool find_way(
    const std::vector<MenuItem>& items, std::span<const std::string> names, std::vector<const MenuItem*>& way)
{
    for (const MenuItem& item : items) {
        way.push_back(&item);
        const bool named = without_mark(item.title) == names.front();
        if (named && names.size() == 1 && item.items.empty())
            return true;
        if (!item.items.empty()
            && find_way(item.items, named && names.size() > 1 ? names.subspan(1) : names, way))
            return true;
        way.pop_back();
    }
    return false;
}

void Story::choose(const std::string& path)
{
    std::vector<std::string> names;
    for (std::size_t from = 0; from <= path.size();) {
        const std::size_t end = std::min(path.find(" > ", from), path.size());
        names.push_back(path.substr(from, end - from));
        from = end + 3;
    }
    const Look look = running().look();
    const auto top = std::ranges::find_if(
        look.menus, [&](const MenuItem& menu) { return without_mark(menu.title) == names.front(); });
    if (top == look.menus.end())
        throw StepFailed {"there is no menu \"" + names.front() + '"'};
    std::vector<const MenuItem*> way;
    if (!find_way(top->items, std::span(names).subspan(1), way))
        throw StepFailed {"\"" + path + "\" isn't in the menus"};
    if (!std::ranges::all_of(way, &MenuItem::enabled))
        throw StepFailed {"\"" + path + "\" is grey"};
    session->letter(access_letter(top->title), option);
    const std::vector<MenuItem>* level = &top->items;
    for (const MenuItem* item : way) {
        for (int steps = steps_down(*level, *item); steps > 0; --steps)
            session->key(Key::down);
        session->key(item->items.empty() ? Key::enter : Key::right);
        level = &item->items;
    }
}

// ---- Buttons and fields

static bool is_button(const Shown& thing, const std::string& text)
{
    return (thing.kind == Shown::Kind::button || thing.kind == Shown::Kind::tab) && thing.label == text;
}

void Story::press(const std::string& button)
{
    for (int tabs = 0; tabs < most_tabs; ++tabs) {
        const Look look = running().look();
        const ShownWindow& window = front(look);
        const auto found = std::ranges::find_if(
            window.things, [&](const Shown& thing) { return is_button(thing, button); });
        if (found == window.things.end())
            throw StepFailed {"no button \"" + button + "\" in: " + all_text(window)};
        if (!found->enabled)
            throw StepFailed {"the button \"" + button + "\" is grey"};
        if (found->access)
            return session->letter(found->access, option);
        if (found->focused)
            return session->key(Key::character, " ");
        session->key(Key::tab);
    }
    throw StepFailed {"no key reaches the button \"" + button + '"'};
}

// What holds the keyboard, told apart from all else in its window.
static std::string focused_thing(const ShownWindow& window)
{
    const auto focused = std::ranges::find_if(window.things, &Shown::focused);
    return focused == window.things.end() ? std::string() : focused->group + '/' + focused->label;
}

// By Tab, also to a field on another page; once round the window is enough.
void Story::go_to(const std::string& field)
{
    const FieldName name(field);
    std::string begin;
    for (int tabs = 0; tabs < most_tabs; ++tabs) {
        const Look look = running().look();
        const ShownWindow& window = front(look);
        const Shown* found = name.in(window);
        if (found && found->focused)
            return;
        if (found && (found->locked || !found->enabled))
            throw StepFailed {"the field \"" + field + "\" is locked"};
        const std::string now = focused_thing(window);
        if (tabs == 0)
            begin = now;
        else if (!found && !now.empty() && now == begin)
            throw StepFailed {"no field \"" + field + "\" in: " + all_text(window)};
        session->key(Key::tab);
    }
    throw StepFailed {"no key reaches the field \"" + field + '"'};
}

void Story::type(const std::string& text)
{
    for (std::size_t i = 0; i < text.size();) {
        std::size_t length = 1;
        while (i + length < text.size() && (text[i + length] & 0xC0) == 0x80)
            ++length;
        running().key(Key::character, std::string_view(text).substr(i, length));
        i += length;
    }
}

void Story::fill(const std::string& field, const std::string& value)
{
    go_to(field);
    session->letter('A', command);
    if (value.empty())
        session->key(Key::backspace);
    type(value);
    session->key(Key::tab);
}

void Story::pick(const std::string& field, const std::string& value)
{
    go_to(field);
    const Look look = running().look();
    const Shown* found = FieldName(field).in(front(look));
    if (!found)
        throw StepFailed {"the field \"" + field + "\" has gone"};
    if (found->kind == Shown::Kind::check || found->kind == Shown::Kind::radio) {
        if (found->pressed != (value == "sì"))
            session->key(Key::character, " ");
        return;
    }
    session->key(Key::character, " ");
    session->key(Key::home);
    std::string last;
    for (;;) {
        const Look list = session->look();
        const auto& things = front(list).things;
        const auto marked = std::ranges::find_if(things.rbegin(), things.rend(),
            [](const Shown& thing) { return thing.kind == Shown::Kind::row && thing.pressed; });
        if (marked != things.rend() && marked->value == value)
            return session->key(Key::enter);
        if (marked == things.rend() || marked->value == last)
            throw StepFailed {"\"" + value + "\" isn't offered by \"" + field + '"'};
        last = marked->value;
        session->key(Key::down);
    }
}

void Story::keys(const std::string& names)
{
    static const std::map<std::string, Key> known = {{"Tab", Key::tab}, {"Return", Key::enter},
        {"Escape", Key::escape}, {"Backspace", Key::backspace}, {"Delete", Key::remove}, {"Left", Key::left},
        {"Right", Key::right}, {"Up", Key::up}, {"Down", Key::down}, {"Home", Key::home}, {"End", Key::end},
        {"PageUp", Key::page_up}, {"PageDown", Key::page_down}, {"F1", Key::f1}, {"F2", Key::f2},
        {"F3", Key::f3}, {"F4", Key::f4}, {"F5", Key::f5}};
    std::istringstream words(names);
    for (std::string word; words >> word;) {
        unsigned modifiers = 0;
        for (const auto& [prefix, bit] :
            {std::pair {"Shift+", shift}, {"Ctrl+", command}, {"Alt+", option}}) {
            if (word.starts_with(prefix)) {
                modifiers |= bit;
                word.erase(0, std::string_view(prefix).size());
            }
        }
        if (word == "Space")
            running().key(Key::character, " ", modifiers);
        else if (const auto key = known.find(word); key != known.end())
            running().key(
                key->second == Key::tab && modifiers & shift ? Key::back_tab : key->second, {}, modifiers);
        else if (word.size() == 1)
            running().letter(static_cast<unsigned char>(word[0]), modifiers);
        else
            throw StepFailed {"there is no key " + word};
    }
}

// ---- Expectations

void Story::expect_field(const std::string& field, const std::string& value)
{
    const Look look = running().look();
    const Shown* found = FieldName(field).in(front(look));
    if (!found)
        throw StepFailed {"no field \"" + field + "\" in: " + all_text(front(look))};
    if (found->value != value)
        throw StepFailed {"\"" + field + "\" holds \"" + found->value + "\", not \"" + value + '"'};
}

void Story::expect_focus(const std::string& field)
{
    const Look look = running().look();
    const Shown* found = FieldName(field).in(front(look));
    if (found && found->focused)
        return;
    const auto& things = front(look).things;
    const auto focused = std::ranges::find_if(things, &Shown::focused);
    throw StepFailed {
        "the caret stands in \"" + (focused == things.end() ? "nothing" : focused->label) + '"'};
}

void Story::expect_text(const std::string& text, bool there)
{
    const Look look = running().look();
    const std::string shown = all_text(front(look));
    if ((shown.find(text) != std::string::npos) != there)
        throw StepFailed {(there ? "\"" + text + "\" isn't in: " : "\"" + text + "\" is in: ") + shown};
}

static bool in_order(const std::string& row, const std::string& texts)
{
    std::istringstream words(texts);
    std::size_t from = 0;
    for (std::string word; words >> word;) {
        const std::size_t place = row.find(word, from);
        if (place == std::string::npos)
            return false;
        from = place + word.size();
    }
    return true;
}

static const Shown* row_in(const ShownWindow& window, int row)
{
    const auto found = std::ranges::find_if(window.things, [row](const Shown& thing) {
        return thing.kind == Shown::Kind::row && thing.row == row && !thing.hidden;
    });
    return found == window.things.end() ? nullptr : &*found;
}

void Story::expect_row(int row, const std::string& texts)
{
    Look look = running().look();
    const Shown* found = row_in(front(look), row);
    std::string last_seen;
    for (bool first = true; !found; first = false) {
        session->key(first ? Key::home : Key::page_down);
        look = session->look();
        const std::string seen = all_text(front(look));
        if (!first && seen == last_seen)
            throw StepFailed {"there is no row " + std::to_string(row) + " in: " + seen};
        last_seen = seen;
        found = row_in(front(look), row);
    }
    if (!in_order(found->value, texts))
        throw StepFailed {"row " + std::to_string(row) + " reads: " + found->value};
}

static int rows_in(const ShownWindow& window)
{
    for (const Shown& thing : window.things) {
        if (thing.kind == Shown::Kind::row)
            return thing.rows;
    }
    return 0;
}

void Story::expect_rows(int count)
{
    const Look look = running().look();
    if (const int rows = rows_in(front(look)); rows != count)
        throw StepFailed {"the list has " + std::to_string(rows) + " rows"};
}

void Story::open_row(const std::string& text)
{
    running().key(Key::home);
    for (int row = 1;; ++row) {
        const Look look = session->look();
        for (const Shown& thing : front(look).things) {
            if (thing.kind == Shown::Kind::row && thing.pressed
                && thing.value.find(text) != std::string::npos)
                return session->key(Key::enter);
        }
        if (row > rows_in(front(look)))
            throw StepFailed {"no row holds \"" + text + '"'};
        session->key(Key::down);
    }
}

// ---- Steps

void Story::step(const std::string& line)
{
    const std::size_t blank = std::min(line.find(' '), line.size());
    const std::string verb = line.substr(0, blank);
    const std::string rest = blank < line.size() ? line.substr(blank + 1) : "";
    const std::size_t colon = std::min(rest.find(": "), rest.size());
    const std::string label = rest.ends_with(':') && colon == rest.size() ? rest.substr(0, rest.size() - 1)
                                                                          : rest.substr(0, colon);
    const std::string value = colon < rest.size() ? rest.substr(colon + 2) : "";

    if (verb == "today") {
        today = rest;
    } else if (verb == "start") {
        std::istringstream words(rest);
        std::vector<std::string> arguments {std::istream_iterator<std::string>(words), {}};
        const bool again = !arguments.empty() && arguments.front() == "again";
        if (again)
            arguments.erase(arguments.begin());
        start(arguments, !again);
    } else if (verb == "start-without") {
        start_without(rest);
    } else if (verb == "ended") {
        expect_end(std::atoi(rest.c_str()));
    } else if (verb == "choose") {
        choose(rest);
    } else if (verb == "walk") {
        walk(rest);
    } else if (verb == "press") {
        press(rest);
    } else if (verb == "grey") {
        const Look look = running().look();
        if (std::ranges::none_of(front(look).things,
                [&](const Shown& thing) { return is_button(thing, rest) && !thing.enabled; }))
            throw StepFailed {"no grey button \"" + rest + "\" in: " + all_text(front(look))};
    } else if (verb == "fill") {
        fill(label, value);
    } else if (verb == "pick") {
        pick(label, value);
    } else if (verb == "type") {
        type(rest);
    } else if (verb == "keys") {
        keys(rest);
    } else if (verb == "field") {
        expect_field(label, value);
    } else if (verb == "focus") {
        expect_focus(rest);
    } else if (verb == "see") {
        expect_text(rest, true);
    } else if (verb == "not" && rest.starts_with("see ")) {
        expect_text(rest.substr(4), false);
    } else if (verb == "row") {
        expect_row(std::atoi(label.c_str()), value);
    } else if (verb == "rows") {
        expect_rows(std::atoi(rest.c_str()));
    } else if (verb == "open") {
        open_row(rest);
    } else if (verb == "close") {
        running().letter('W', command);
    } else if (verb == "click") {
        running().click(rest);
    } else if (verb == "opened") {
        if (const std::string opened = running().last_opened(); opened.find(rest) == std::string::npos)
            throw StepFailed {"what was opened last is \"" + opened + '"'};
    } else if (verb == "file") {
        running().answer_file_dialog(rest);
    } else if (verb == "picture") {
        running().picture(rest + ".png");
    } else if (verb == "hold") {
        archives.hold(rest);
    } else if (verb == "release") {
        archives.release();
    } else if (verb == "damage") {
        archives.damage(rest);
    } else if (line.starts_with("second company in ")) {
        archives.add_company(label.substr(label.rfind(' ') + 1), value);
    } else if (line.starts_with("second warehouse in ")) {
        archives.add_warehouse(label.substr(label.rfind(' ') + 1), value);
    } else if (line.starts_with("previous year open in ")) {
        archives.open_previous_year(line.substr(line.rfind(' ') + 1));
    } else if (line == "also start") {
        start_beside({});
    } else if (line.starts_with("also start ")) {
        start_beside({line.substr(line.rfind(' ') + 1)});
    } else if (verb == "quit") {
        quit();
    } else if (verb == "leave") {
        running().leave();
    } else if (verb == "kill") {
        running().kill();
        session.reset();
    } else {
        throw StepFailed {"there is no step \"" + verb + '"'};
    }
}

void Story::picture_of_failure(const std::string& path)
{
    if (session)
        session->picture(path);
}

bool play(const std::string& file)
{
    std::ifstream lines(file);
    if (!lines) {
        std::cerr << file << ": no such story\n";
        return false;
    }
    const std::string name = std::filesystem::path(file).stem();
    const std::string home
        = std::filesystem::temp_directory_path() / ("norvo-story-" + name + '-' + std::to_string(::getpid()));
    Story story(home);
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        const std::size_t begin = line.find_first_not_of(' ');
        if (begin == std::string::npos || line[begin] == '#')
            continue;
        try {
            story.step(line.substr(begin));
        } catch (const StepFailed& failure) {
            const std::string picture = name + ".png";
            std::cerr << file << ':' << number << ": " << line.substr(begin) << "\n  " << failure.why << '\n';
            try {
                story.picture_of_failure(picture);
                std::cerr << "  the desk: " << std::filesystem::absolute(picture).string() << '\n';
            } catch (const StepFailed&) {
                std::cerr << "  the program has ended\n";
            }
            return false;
        }
    }
    std::filesystem::remove_all(home);
    return true;
}

}
