// Steps that work the menus, buttons and fields, by keys as far as these reach.
#include "tests/drive/shown.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <algorithm>
#include <map>
#include <span>
#include <sstream>

namespace drive {

using platform::Key;
using platform::MenuItem;

// Bounds the search by Tab, so that a thing the keyboard never reaches fails the step instead of
// looping for ever.
static constexpr int most_tabs = 400;
static constexpr unsigned shift = platform::modifier::shift;
static constexpr unsigned command = platform::modifier::command;
static constexpr unsigned option = platform::modifier::option;

static std::string without_mark(std::string title)
{
    std::erase(title, '&');
    return title;
}

// The letter after the mark, "F" for "&File", or 0 when there is no mark or nothing follows it.
// The cast keeps a byte above 127 from turning negative.
static char32_t access_letter(const std::string& title)
{
    const std::size_t mark = title.find('&');
    return mark == std::string::npos || mark + 1 == title.size()
        ? 0
        : static_cast<unsigned char>(title[mark + 1]);
}

// ---- Menus

static int steps_down(const std::vector<MenuItem>& items, const MenuItem& target)
{
    // Counts how often Down must be pressed from the first line that can be chosen. Separators,
    // which have no title, and grey lines are passed over by the marking and don't count: with
    // New, a separator, a grey Open and Save, Save is 1 step down. The target is known by its
    // address, so it must be an element of this very list.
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
    // The way works as a stack: an item is pushed before its submenu is searched and popped when
    // that leads nowhere. On success it holds each item down to the target, also the submenus that
    // the names left out.
    for (const MenuItem& item : items) {
        way.push_back(&item);
        const bool named = without_mark(item.title) == names.front();
        if (named && names.size() == 1 && item.items.empty())
            return true;
        // A name is used up only when this item bears it, otherwise the same names go down a
        // level. So "C" is found under B although B wasn't named. The last name must belong to an
        // item without a submenu.
        if (!item.items.empty()
            && find_way(item.items, named && names.size() > 1 ? names.subspan(1) : names, way))
            return true;
        way.pop_back();
    }
    return false;
}

// Points into the look it was made from, so that look must outlive it.
struct MenuWay {
    const MenuItem* top;
    std::vector<const MenuItem*> below;

    // One grey submenu on the way is enough to make the target unreachable.
    bool enabled() const { return std::ranges::all_of(below, &MenuItem::enabled); }
};

static MenuWay way_to(const Look& look, const std::string& path)
{
    std::vector<std::string> names;
    // "File > Save" is cut at 4, goes on at 7 and ends with "Save"; past the last name the
    // position lies beyond the end, which stops the loop.
    for (std::size_t from = 0; from <= path.size();) {
        const std::size_t end = std::min(path.find(" > ", from), path.size());
        names.push_back(path.substr(from, end - from));
        from = end + 3;
    }
    const auto top = std::ranges::find_if(
        look.menus, [&](const MenuItem& menu) { return without_mark(menu.title) == names.front(); });
    if (top == look.menus.end())
        throw StepFailed {"there is no menu \"" + names.front() + '"'};
    if (names.size() == 1)
        throw StepFailed {"\"" + path + "\" is a menu: which line of it?"};
    MenuWay way {&*top, {}};
    if (!find_way(top->items, std::span(names).subspan(1), way.below))
        throw StepFailed {"\"" + path + "\" isn't in the menus"};
    return way;
}

// Checks the whole way before the first key, so that a missing or grey line leaves no menu open.
// Then Alt with the access letter opens the menu, and at each level Down goes to the item, Right
// opens its submenu and Return chooses the last one.
void Story::choose(const std::string& path)
{
    const Look look = running().look();
    const MenuWay way = way_to(look, path);
    if (!way.enabled())
        throw StepFailed {"\"" + path + "\" is grey"};
    session->letter(access_letter(way.top->title), option);
    const std::vector<MenuItem>* level = &way.top->items;
    for (const MenuItem* item : way.below) {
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

// Tries the shortest way first: the access letter, then Space if the button has the focus, and
// otherwise Tab and another try. It looks anew on each round, since Tab moves the focus. Tabs of a
// window count as buttons.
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

static void expect_grey(Story& story, const Line& line)
{
    const Look look = story.running().look();
    // A path means a line of a menu. One that doesn't exist throws in way_to, so it can't pass for
    // grey.
    if (line.rest.find(" > ") != std::string::npos) {
        if (way_to(look, line.rest).enabled())
            throw StepFailed {"\"" + line.rest + "\" can be chosen"};
        return;
    }
    const auto is_it = [&](const Shown& thing) { return is_button(thing, line.rest) && !thing.enabled; };
    const Shown* const field = field_named(front(look), line.rest);
    // A locked field is as good as a grey button here. One grey thing of that name is enough, even
    // if another can be pressed.
    if (!(field && field->locked) && std::ranges::none_of(front(look).things, is_it))
        throw StepFailed {"no grey button or field \"" + line.rest + "\" in: " + all_text(front(look))};
}

// What holds the keyboard, told apart from all else in its window.
static std::string focused_thing(const ShownWindow& window)
{
    // The group is part of the name, so that fields with the same label in two groups stay apart.
    // Empty when nothing has the focus.
    const auto focused = std::ranges::find_if(window.things, &Shown::focused);
    return focused == window.things.end() ? std::string() : focused->group + '/' + focused->label;
}

// By Tab, also to a field on another page; once round the window is enough.
void Story::go_to(const std::string& field)
{
    // What had the focus at first. When it comes round again and the field still hasn't been seen,
    // no page has it. If nothing had the focus at first, only the limit on tabs ends the search.
    std::string begin;
    for (int tabs = 0; tabs < most_tabs; ++tabs) {
        const Look look = running().look();
        const ShownWindow& window = front(look);
        const Shown* found = field_named(window, field);
        if (found && found->focused)
            return;
        // Found but closed to input, so further tabs are pointless. A field that already has the
        // focus never gets this far.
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
    // Sends whole characters, not bytes: in UTF-8 the bytes after the first have 10 as their top
    // bits. "sì" is three bytes but two keys.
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
    // Selects the old content, so that the first typed character replaces it. An empty value types
    // nothing, so Backspace has to clear the field.
    session->letter('A', command);
    if (value.empty())
        session->key(Key::backspace);
    type(value);
    // Leaves the field, as a person would after filling it.
    session->key(Key::tab);
}

void Story::pick(const std::string& field, const std::string& value)
{
    go_to(field);
    // A new look, because the kind and the state of the field decide what to press.
    const Look look = running().look();
    const Shown* found = field_named(front(look), field);
    if (!found)
        throw StepFailed {"the field \"" + field + "\" has gone"};
    if (found->kind == Shown::Kind::check || found->kind == Shown::Kind::radio) {
        // "sì" asks for a mark, any other value for none. Space turns the mark over, so it is
        // pressed only when the present state differs.
        if (found->pressed != (value == "sì" || value == "Sì"))
            session->key(Key::character, " ");
        return;
    }
    // Space opens the list and Home goes to its first row; from there the rows are tried one by
    // one downwards.
    session->key(Key::character, " ");
    session->key(Key::home);
    std::string last;
    for (;;) {
        const Look list = session->look();
        const auto& things = front(list).things;
        // Sought from the end, so of several marked rows the last one counts.
        const auto marked = std::ranges::find_if(things.rbegin(), things.rend(),
            [](const Shown& thing) { return thing.kind == Shown::Kind::row && thing.pressed; });
        if (marked != things.rend() && marked->value == value)
            return session->key(Key::enter);
        // When Down no longer changes the marked text, the list is at its end. Two neighbouring
        // rows with the same text would look like that too.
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
        {"F3", Key::f3}, {"F4", Key::f4}, {"F5", Key::f5}, {"F6", Key::f6}, {"F7", Key::f7}, {"F8", Key::f8},
        {"F9", Key::f9}, {"F11", Key::f11}};
    std::istringstream words(names);
    for (std::string word; words >> word;) {
        unsigned modifiers = 0;
        // The prefixes are taken off in this order, so "Shift+Ctrl+A" is understood, but
        // "Ctrl+Shift+A" leaves "Shift+A", which is no key.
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

// One key right after the other, while the program still works on the first.
static void hurry(Story& story, const Line& line)
{
    std::istringstream words(line.rest);
    std::string next;
    words >> next;
    // Each key but the last is announced as having a follower: "Down Down Return" queues twice,
    // and Return then lets the program run. The failed read at the end leaves the last word in
    // place, and a single word skips the loop.
    for (std::string key = next; words >> next; key = next) {
        story.running().queue_next_key();
        story.keys(key);
    }
    story.keys(next);
}

// Steps with a field and a value take the line's two parts, the others take the rest of the line
// whole.
static const Steps steps {
    {"choose", [](Story& story, const Line& line) { story.choose(line.rest); }},
    {"walk", [](Story& story, const Line& line) { story.walk(line.rest); }},
    {"press", [](Story& story, const Line& line) { story.press(line.rest); }},
    {"grey", expect_grey},
    {"fill", [](Story& story, const Line& line) { story.fill(line.label, line.value); }},
    {"pick", [](Story& story, const Line& line) { story.pick(line.label, line.value); }},
    {"type", [](Story& story, const Line& line) { story.type(line.rest); }},
    {"keys", [](Story& story, const Line& line) { story.keys(line.rest); }},
    {"hurry", hurry},
    {"close", [](Story& story, const Line&) { story.running().letter('W', command); }},
    {"click", [](Story& story, const Line& line) { story.running().click(line.rest); }},
    {"file",
        [](Story& story, const Line& line) {
            std::vector<std::string> answers;
            // Several answers are parted by " | ", one for each dialog. The last has no separator
            // behind it, hence the limit on what is removed.
            for (std::string_view rest = line.rest; !rest.empty();) {
                const std::string path(rest.substr(0, rest.find(" | ")));
                // A name with "*" is looked up now, so the file must have been written before this
                // step. In "~/a" the slash is kept and follows the home folder.
                answers.push_back(path.find('*') != path.npos ? written_file(story, path)
                        : path.starts_with("~/")              ? story.home + path.substr(1)
                                                              : path);
                rest.remove_prefix(std::min(path.size() + 3, rest.size()));
            }
            story.running().answer_file_dialogs(answers);
        }},
};

}
