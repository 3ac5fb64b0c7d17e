// Which card the window shows: from its list, a new one, a copy, or the template.
#include "common/errors.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_template.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

// The display paths end here once the card and its list row are set. A viewed card locks its forms
// with `only_viewed` if the user may modify this archive, else with `not_permitted`; in other
// states the lock is whatever the card's logic gives. The modified mark is cleared because filling
// the forms is no change by the user.
void CardWindow::accept()
{
    const bool is_viewed = card.state() == CardState::viewing;
    const std::int32_t viewed
        = get_permission(archive.code, right::modify) ? only_viewed : refusal::not_permitted;
    card.forms().each_form([&](FMDesc& form) { FMLock(form, is_viewed ? viewed : card.logic->lock_reason); });
    WMClearModified(record);
    show_sending();
    view.show_card();
}

void CardWindow::closed()
{
    // A new card stands one row past the list's end, a row that goes away with it. The selection
    // then returns to the card shown last, at least to row 1, or to 0 when the list is empty.
    forget_new_card(archive.code);
    view.use_books_currency();
    if (list->row > list->view.rows())
        list->row = std::max(list->view.row_of(last), std::min(1, list->view.rows()));
    show_list(archive);
    if (is_on(program_option::list_follows_card) && TopDocument() == window)  // not from before another card
        MBExec(archive.definition->list_member, MBMessage::select);
}

void CardWindow::display(std::int32_t wanted)
{
    // A card that can't be shown is reported before `last` and the list's row are touched, so both
    // still point to the card from before.
    if (const Result shown = card.show(wanted); !shown.ok()) {
        Kt2Err(shown, id("FILE"), archive.definition->name, 0);
        return;
    }
    view.tell({});
    last = wanted;
    left_for_new = 0;
    list->row = list->view.row_of(wanted);
    show_list(archive);
    accept();
}

void CardWindow::show_behind_last()
{
    // The place of a card that isn't stored yet: with 5 rows in the list it is row 6. `stay()` and
    // `closed()` count on this.
    list->row = list->view.rows() + 1;
    show_list(archive);
    accept();
}

void CardWindow::display_new(int type)
{
    card.start_new(type);
    view.tell({});
    show_behind_last();
}

// Who leaves the new card goes back to the one from before.
void CardWindow::show_new()
{
    // Read before `display_new()` starts another card. Asking for a new card twice from card 12
    // keeps 12 as the one to go back to, not the first new card.
    const std::int32_t shown = card.state() == CardState::adding ? left_for_new : card.id();
    if (!is_open || !may_leave())
        return;
    display_new();
    left_for_new = shown;
}

// Undoes a selection in the list when the card may not be left: the row goes back to the card that
// is still shown, and its window is selected again.
void CardWindow::stay()
{
    list->row = card.state() == CardState::adding ? list->view.rows() + 1 : list->view.row_of(last);
    show_list(archive);
    MBExec(archive.definition->card_member, MBMessage::select);
}

void CardWindow::show_row()
{
    const std::int32_t wanted = list->view.record_id(list->row);
    // The card that is being edited isn't read again when its own row is chosen; one that is only
    // viewed is.
    if (!is_open || (card.state() == CardState::editing && wanted == card.id()))
        return;
    if (!may_leave())
        return stay();
    if (wanted)
        display(wanted);
    else
        display_new();
    if (platform::front_window() != window)
        idle();  // behind its list it has no turns of its own
}

void CardWindow::show_record(std::int32_t wanted)
{
    if (!is_open)
        return;
    if (!may_leave())
        return stay();
    // An id of 0 asks for a new card, as a row without a record does in `show_row()`.
    wanted ? display(wanted) : display_new();
}

void CardWindow::duplicate()
{
    if (archive.has_fixed_cards()) {
        formalert(refusal::cannot_duplicate);
        return;
    }
    if (!is_open || !permitted_on_member(archive.definition->card_member, right::create))
        return;
    // Both are noted before `may_leave()`, after which the modified mark and the state may tell
    // something else.
    const bool drops_changes = arch_modified();
    const bool is_stored = card.state() != CardState::adding;
    if (!may_leave())
        return;
    // A stored card is read again, so that the copy starts from what is stored. A new card whose
    // changes are gone has nothing to copy and becomes an empty one.
    if (drops_changes) {  // which no copy takes along
        if (!is_stored)
            return display_new();
        display(card.id());
    }
    // `display()` sets `left_for_new` to 0, so a stored card gives its own id here. A copy of a
    // new card passes on the id that this one had kept.
    const std::int32_t shown = is_stored ? card.id() : left_for_new;
    view.tell({});
    card.start_copy();
    left_for_new = shown;
    show_behind_last();
}

void CardWindow::step(int rows)
{
    const int wanted = list->row + rows;
    // A step past the last row leads to a new card and needs the right to create: from row 5 of 5,
    // one step asks for `create`, while from row 2 it asks for `open`.
    const int needed = wanted > list->view.rows() ? right::create : right::open;
    if (!permitted_on_member(archive.definition->card_member, needed) || !may_leave())
        return;
    // The row moves after the checks, so a refusal leaves the selection where it was.
    list->row = wanted;
    const Code seen = view.seen_last();
    show_row();
    if (card.state() == CardState::viewing)
        view.go_to(seen, 1);  // the same page of each card, when one goes through them
}

// ---- Templates

void CardWindow::display_template()
{
    // Typing ends before the template's values go into the forms. `accept()` comes last and clears
    // the modified mark that filling them may leave.
    stop_typing();
    DBXTemplate2Form(card);
    accept();
}

void CardWindow::show_template()
{
    if (!is_open || !may_leave())
        return;
    // The template is laid over a new card, so that no stored card takes its values.
    display_new();
    view.set_template_mode(true);
    display_template();
}

void CardWindow::fill_from_template()
{
    if (!is_open || card.state() != CardState::adding || view.is_template())
        return;
    if (!has_template(card))
        view.show_hint(MGetString(id("TMNO")));
    else if (may_leave()) {
        display_template();
        const Rows* rows = card.forms().rows();
        // Set after `display_template()`, whose `accept()` has cleared the window's own mark. A
        // template without rows leaves the card unchanged.
        card.logic->changed = rows && !rows->empty();  // there may be nothing left to type before the save
    }
}

bool CardWindow::save_template()
{
    // The field with the caret is left first, so that its text is part of what is stored. If
    // either step fails, the window stays open with the template in it.
    if (!view.leave_field()
        || !tell_failure(arch_get_template(card), "La scheda modello non è stata salvata.").ok())
        return false;
    stop_typing();
    card.leave();
    set_close_request(record, -1);
    return true;
}

void CardWindow::show_again()
{
    if (!card.id())
        return;
    stop_typing();
    // The list is refreshed before `display()`, which looks up the card's row in it.
    list->view.refresh();
    display(card.id());
    view.refresh();  // a print may lie over it
}

}
