// Every key, page and window must feel like the toolkit's own.
#include "kt4/forms/form.h"
#include "kt4/forms/list.h"
#include "kt4/platform/desktop.h"
#include "tests/bench/bench.h"
#include "tests/bench/plain_qt.h"
#include "tests/drive/session.h"

#include <algorithm>

namespace bench {

static constexpr Rect place {0, 0, 600, 760};
static constexpr int fields = 100;
static constexpr int rows = 100'000;
using platform::Key;

static platform::Event key_event(Key key, std::string text = "")
{
    platform::Event event;
    event.kind = platform::EventKind::key;
    event.key = key;
    event.text = std::move(text);
    return event;
}

namespace {

// As the program's loop does.
struct Desk {
    std::unique_ptr<platform::Window> window
        = platform::Window::open("Scheda", place, platform::Layer::document, 0);
    // Starts as the whole window, so the first paint covers everything.
    Rect changed = place;

    auto collect()
    {
        // An empty area means that nothing waits to be painted, so the new one replaces it instead
        // of being joined to it. The closure keeps `this`: the Desk must stay where it is as long
        // as a form or list may call it.
        return [this](const Rect& more) { changed = changed.empty() ? more : changed.both(more); };
    }
    void paint(const std::function<void(platform::Painter&)>& all)
    {
        // `changed` is emptied before the drawing starts, so an area reported while painting waits
        // for the next paint and isn't lost.
        window->draw(std::exchange(changed, {}), all);
        platform::Event event;
        // Empties the event queue after each paint, as press on the Qt side does with
        // processEvents.
        while (platform::next_event(event, 0)) { }
    }
};

}

static forms::Form form_of_fields()
{
    constexpr int columns = 5;
    forms::Form form;
    for (int i = 0; i < fields; ++i) {
        constexpr int width = 6;
        // record_length is still the sum of the fields before this one and so gives its offset:
        // the item for i = 3 starts at 18, after which the length becomes 24. Adding the width
        // first would shift every field.
        form.items.push_back({id("FLD0") + static_cast<Code>(i), item_type::text, width,
            static_cast<std::uint16_t>(form.record_length), 1});
        form.record_length += width;
        form.display.push_back(width);
        forms::FormField field;
        field.label = "Campo";
        field.label_column = i % columns * 16;
        field.column = field.label_column + 7;
        field.line = i / columns;
        field.edit_length = field.width = width;
        form.fields.push_back(field);
    }
    form.flags = forms::form_flag::selects_all;
    return form;
}

namespace {

// The window belongs to the base, which is built first and destroyed last, so it outlives the form
// opened in it.
struct Card : Desk {
    FormHandle form;

    explicit Card(const forms::Form& definition)
        : form(FMOpen(*window, definition, place, {}))
    {
        // Set before the form gets its first values, so that the areas they change are collected
        // for paint_form.
        FMSetRedraw(*form, collect());
        window->show(true);
        FMAccept(*form, 0);
        paint_form();
    }
    void press(const platform::Event& event)
    {
        FMKey(*form, event);
        paint_form();
    }
    void paint_form()
    {
        paint([this](platform::Painter& painter) { FMPaint(*form, painter); });
    }
};

}

static ListHandle open_list(platform::Window& window)
{
    ListHandle list = LBOpen(window, place, 24, 28);
    ListSource source;
    source.columns = {{"Codice", 10}, {"Ragione sociale", 30}, {"Località", 20}};
    // Rows are made when asked for; the list itself is only told how many there are.
    source.row = [](int row) {
        return ListRow {{std::to_string(row), "Ferramenta Bianchi", "Ferramenta Bianchi"}};
    };
    LBSetDisplayProc(*list, std::move(source));
    LBNewMax(*list, rows);
    LBSelect(*list, 1);
    window.show(true);
    return list;
}

void measure_windows(Table& table)
{
    const Toolkit toolkit;
    FMInit({});

    const forms::Form definition = form_of_fields();
    {
        Card card(definition);
        // Makes sure that the form shows all 100 fields; with fewer, the comparison would set less
        // work against the full Qt window.
        const auto painted = std::ranges::count_if(card.window->shown(), [](const platform::Shown& thing) {
            return thing.kind == platform::Shown::Kind::field && !thing.hidden;
        });
        if (painted != fields)
            throw drive::StepFailed {"only " + std::to_string(painted) + " fields are painted"};
        const platform::Event letter = key_event(Key::character, "a"), erase = key_event(Key::backspace);
        table.compare(
            "a letter typed and erased",
            [&] {
                card.press(letter);
                card.press(erase);
            },
            "line edit", plain::type_and_erase(fields), 1);
    }
    // The Card is a temporary, so closing is timed along with opening, as in plain::open_window.
    table.compare(
        "a window with 100 fields opens", [&] { Card {definition}; }, "line edits in a grid",
        plain::open_window(fields), 1);
    {
        Desk desk;
        // Declared after the desk, so the list goes before the window it was opened in.
        const ListHandle list = open_list(*desk.window);
        // What open_list changed earlier needs no report, since `changed` still covers the whole
        // place.
        LBSetRedraw(*list, desk.collect());
        table.compare(
            "a page down in 100,000 rows",
            [&] {
                // Rows count from 1 here, so the last one is `rows` itself. From there a page down
                // would have nothing left to do, hence the other key.
                LBKey(*list, key_event(LBWhich(*list) == rows ? Key::home : Key::page_down));
                desk.paint([&list](platform::Painter& painter) { LBPaint(*list, painter, true); });
            },
            "table view", plain::page_down(rows), 1);
    }
}

}
