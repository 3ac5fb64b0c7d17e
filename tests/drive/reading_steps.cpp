// Steps that read the front window and its list.
#include "tests/drive/shown.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <algorithm>
#include <sstream>

namespace drive {

using platform::Key;

void Story::expect_field(const std::string& field, const std::string& value)
{
    const Look look = running().look();
    const Shown* found = field_named(front(look), field);
    if (!found)
        throw StepFailed {"no field \"" + field + "\" in: " + all_text(front(look))};
    // A check box is compared by its state, as "Sì" or "No"; other fields by their value.
    const std::string held = found->kind != Shown::Kind::check ? found->value : found->pressed ? "Sì" : "No";
    if (held != value)
        throw StepFailed {"\"" + field + "\" holds \"" + held + "\", not \"" + value + '"'};
}

void Story::expect_focus(const std::string& field)
{
    const Look look = running().look();
    const Shown* found = field_named(front(look), field);
    if (found && found->focused)
        return;
    const auto& things = front(look).things;
    // Only for the message: names what has the focus instead.
    const auto focused = std::ranges::find_if(things, &Shown::focused);
    throw StepFailed {
        "the caret stands in \"" + (focused == things.end() ? "nothing" : focused->label) + '"'};
}

void Story::expect_text(const std::string& text, bool there)
{
    const Look look = running().look();
    const std::string shown = all_text(front(look));
    // Fails when found and wanted differ: text present with there false, or missing with there
    // true.
    if ((shown.find(text) != std::string::npos) != there)
        throw StepFailed {(there ? "\"" + text + "\" isn't in: " : "\"" + text + "\" is in: ") + shown};
}

// Each word must begin after the end of the one before. In "Rossi Mario 120,00" the texts "Rossi
// 120" are found at 0 and 12; "120 Rossi" fails, since the search for "Rossi" starts at 15. Words
// may match inside longer ones, and no texts match every row.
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

// The result points into the window, so the Look it came from must outlive it. Hidden rows don't
// count, which is why expect_row has to scroll.
static const Shown* row_in(const ShownWindow& window, int row)
{
    const auto found = std::ranges::find_if(window.things, [row](const Shown& thing) {
        return thing.kind == Shown::Kind::row && thing.row == row && !thing.hidden;
    });
    return found == window.things.end() ? nullptr : &*found;
}

// Moves through the list when the row isn't in view, so the selection may have changed afterwards.
void Story::expect_row(int row, const std::string& texts)
{
    Look look = running().look();
    const Shown* found = row_in(front(look), row);
    std::string last_seen;
    // Home goes to the top, then Page Down moves on until the row appears. When a page reads
    // exactly like the one before, the end is reached and the row doesn't exist. The first round
    // has nothing to compare with.
    for (bool first = true; !found; first = false) {
        session->key(first ? Key::home : Key::page_down);
        look = session->look();
        const std::string seen = all_text(front(look));
        if (!first && seen == last_seen)
            throw StepFailed {"there is no row " + std::to_string(row) + " in: " + seen};
        last_seen = seen;
        // The new look has replaced the things that found pointed to, so it must be looked up
        // again.
        found = row_in(front(look), row);
    }
    if (!in_order(found->value, texts))
        throw StepFailed {"row " + std::to_string(row) + " reads: " + found->value};
}

// A row carries the total of its list, so the first one is enough. A window that shows no row
// counts as 0.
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

// Walks down from the top with the keys and tests only the selected row, since Enter opens that
// one and not simply a row that is visible.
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
        // Ends the walk one look after the last row: with 3 rows the fourth look fails, with an
        // empty list the first.
        if (row > rows_in(front(look)))
            throw StepFailed {"no row holds \"" + text + '"'};
        session->key(Key::down);
    }
}

static void expect_opened(Story& story, const std::string& address)
{
    // A part of the address is enough.
    if (const std::string opened = story.running().last_opened(); opened.find(address) == std::string::npos)
        throw StepFailed {"what was opened last is \"" + opened + '"'};
}

static const Steps steps {
    {"field", [](Story& story, const Line& line) { story.expect_field(line.label, line.value); }},
    {"focus", [](Story& story, const Line& line) { story.expect_focus(line.rest); }},
    {"see", [](Story& story, const Line& line) { story.expect_text(line.rest, true); }},
    {"not see", [](Story& story, const Line& line) { story.expect_text(line.rest, false); }},
    {"row",
        [](Story& story, const Line& line) { story.expect_row(std::atoi(line.label.c_str()), line.value); }},
    {"rows", [](Story& story, const Line& line) { story.expect_rows(std::atoi(line.rest.c_str())); }},
    {"open", [](Story& story, const Line& line) { story.open_row(line.rest); }},
    {"opened", [](Story& story, const Line& line) { expect_opened(story, line.rest); }},
    {"picture", [](Story& story, const Line& line) { story.running().picture(line.rest + ".png"); }},
};

}
