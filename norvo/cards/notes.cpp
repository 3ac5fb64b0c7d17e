/*
 * Lets a person read and write a card's notes in a dialog, print them or send them to colleagues.
 * What is typed goes to the card alone, which writes it when it is saved itself. Storing first
 * puts the card under edit and then compares its notes with those that the window began with, so
 * that a colleague's words are joined and not overwritten. Printing waits until the dialog has
 * closed.
 */
#include "norvo/cards/notes.h"

#include "kt4/base/text.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/text_area.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/dialog.h"
#include "norvo/session/alerts.h"
#include "panels/NOTE.h"

#include <algorithm>

namespace norvo {

static constexpr Code text_object = id("DATA");
// From this number on a button needs some text. 2 closes without storing; the others, apart from
// sending, store before they close.
static constexpr int print_button = 3;
static constexpr int send_button = 4;

static NotesPrint print_notes
    = [](std::string_view, std::string_view, std::string_view) { platform::beep(); };

void install_notes_print(NotesPrint print)
{
    print_notes = print;
}

// Entries and movements that are locked aren't saved any more: a note would be lost.
static bool is_closed(const OpenCard& card)
{
    static constexpr Code refused_whole[] = {id("DBPN"), id("DBMV"), id("DBMC"), id("DBFD")};
    return card.logic->lock_reason != 0 && std::ranges::count(refused_whole, card.archive.code) > 0;
}

// Just a viewed card is asked for the right to modify, since store() would have to begin an edit
// of it.
static bool may_write(const CardWindow& card)
{
    return !is_closed(card.card)
        && (card.card.state() != CardState::viewing
            || get_permission(card.card.archive.code, right::modify) != 0);
}

namespace {

class Notes final : public Dialog {
public:
    explicit Notes(CardWindow& card)
        : card(card)
    {
    }

    std::string to_print;  // once the dialog has closed: the print would open behind it

private:
    void opened() override
    {
        const Heading heading = card.card.logic->heading();
        WMSetText(record, id("HEAD"), heading.name + (heading.line.empty() ? "" : " · " + heading.line));
        show_stored();
        // Printing still works here: with nothing typed, store() finds no change and returns true
        // before it asks for the card.
        if (!may_write(card)) {
            WMLockArea(record, text_object);
            WMEnableSome(record, id("buts"), 1, false);
        }
        WM_Focus(window, record, text_object);
    }

    // Compared with `shown`, which has gone through typed() as well: trailing blanks in the stored
    // text would otherwise look like a change.
    bool may_close() override { return typed() == shown || may_drop_changes(); }

    void pressed(Code, int button, bool) override
    {
        if (button >= print_button && typed().empty())
            GenericAlert("Non c'è ancora nessuna nota.", 0, id("cont"));
        else if (button == send_button)
            send_to_all();
        else if (button == 2 ? may_close() : store())
            close(button);
    }

    void close(int button)
    {
        if (button == print_button)
            to_print = typed();
        set_close_request(record, button == 2 ? -1 : 1);
    }

    std::string typed() const
    {
        std::string text = WMGetAreaText(record, text_object);
        // "Ciao \n\n" becomes "Ciao". In a text of blanks alone nothing is found, and npos + 1 is
        // 0, so all of it goes.
        return text.erase(text.find_last_not_of("\n ") + 1);
    }

    void send_to_all() const
    {
        constexpr std::int32_t all = -1;
        // Above 0 somebody has got it; 0 means that nobody else is there. Sending stores nothing
        // and leaves the dialog open.
        const Result reached = ZRTSendMessage(all, from_utf8(typed()));
        if (reached == database::code::request_too_large)
            GenericAlert("La nota è troppo lunga: si possono inviare 1000 lettere.", 1, id("cont"));
        else if (tell_failure(reached, "La nota non è stata inviata.").ok())
            GenericAlert(reached > 0 ? "La nota compare ora a chi altro lavora in questo archivio."
                                     : "Nessun altro lavora in questo archivio.",
                0, id("cont"));
    }

    void show_stored()
    {
        stored = card.card.notes();
        WMSetAreaText(record, text_object, stored);
        shown = typed();
    }

    // What a colleague has added until this one took the card goes below his words.
    bool joins_others()
    {
        if (card.card.notes() == stored)
            return false;
        // Both are taken before show_stored() overwrites them.
        const std::string own = typed(), before = shown;
        show_stored();
        std::string added = shown;
        // From "Chiamare" this person made "Chiamare lunedì" and the colleague "Chiamare\nPagato":
        // "Pagato" is left, and the window gets "Chiamare lunedì\nPagato".
        if (added.starts_with(before))  // both went on from the same words
            added.erase(0, added.find_first_not_of("\n ", before.size()));
        const bool has_both = !own.empty() && !added.empty();
        WMSetAreaText(record, text_object, own + (has_both ? "\n" : "") + added);
        // False when nothing of the colleague's is left to show, as after he has emptied the
        // notes; the own words are then stored at once.
        return !added.empty();
    }

    // Notes are part of the card and change under its lock.
    bool store()
    {
        if (typed() == shown)
            return true;
        if (!card.edit())
            return false;
        if (joins_others()) {
            GenericAlert(
                "Un collega ha scritto intanto in queste note: le sue parole stanno ora sotto le tue.", 0,
                id("cont"));
            // The window stays open with both texts. `stored` is the colleague's by now, so the
            // next press stores them unless he has written again.
            return false;
        }
        card.card.set_notes(typed());
        return true;
    }

    CardWindow& card;
    std::string stored;
    std::string shown;  // the same as the window has it
};

}

void edit_notes(CardWindow& card)
{
    const std::string name(card.card.archive.definition->name);
    Notes notes(card);
    notes.run(NOTE::window, "Note – " + name + (may_write(card) ? "" : " (sola lettura)"));
    if (!notes.to_print.empty())
        print_notes(name, card.card.logic->heading().name, notes.to_print);
}

}
