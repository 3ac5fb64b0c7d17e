// A card is edited, checked, saved, or left.
#include "common/cards.h"
#include "common/errors.h"
#include "database/clients.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/handed_over.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

namespace norvo {

bool CardWindow::arch_modified() const
{
    // Values kept from a change of type count as typed, though no form is marked for them. A card
    // that isn't open is never modified.
    bool modified = has_kept_values;
    card.forms().each_form([&](const FMDesc& form) { modified |= FMModified(form); });
    return is_open && (modified || card.changed_outside_form());
}

void CardWindow::stop_typing()
{
    // Afterwards arch_modified can be true only through changes outside the forms. The notes in
    // typed are gone too, so whoever needs them copies them first.
    card.forms().each_form([](FMDesc& form) {
        FMEndaccept(form, -1);
        FMClearModified(form);
    });
    WMSetModified(record, 0);
    typed.clear();
    has_kept_values = false;
}

bool CardWindow::may_leave()
{
    // Waiting news is told before the question, as the card may be gone after it.
    show_message();
    if (arch_modified() && !may_drop_changes(view.name()))
        return false;
    view.set_template_mode(false);
    stop_typing();
    // stop_typing doesn't undo changes made outside the forms, so such a card is left as well,
    // even if it is new.
    if (card.state() == CardState::editing || card.changed_outside_form())
        card.leave();
    return true;
}

static void tell_holder(std::int32_t number)
{
    const std::string holder = database::name_of_client(number);
    // The name may be unknown; then the general refusal is told.
    if (holder.empty())
        formalert(refusal::card_in_use);
    else
        GenericAlert(MGetString(id("LOCK"), {to_utf8(holder)}), 1, id("fmbt"));
}

int CardWindow::row_seen_last() const
{
    const CardForms::Part* part = card.forms().part_with(view.seen_last());
    // Fields outside the rows count as row 1.
    return part && part->rows ? part->rows->current().number() : 1;
}

// The caret stays in the field and the row that were looked at.
bool CardWindow::edit()
{
    // True if the card is already being edited or is new, so the answer means that it can be typed
    // in.
    if (!is_open || card.state() != CardState::viewing)
        return is_open && card.state() != CardState::empty;
    if (!permitted_on_member(archive.definition->card_member, right::modify))
        return false;
    // Read before stop_typing and accept, to put the caret back at the end.
    const int row = row_seen_last();
    const Code seen = view.seen_last();
    stop_typing();
    std::int32_t holder = 0;
    view.tell({});
    const auto take = [&] {  // he may have to log in first, and do so under another name
        return get_permission(archive.code, right::modify) != 0 ? card.edit(&holder)
                                                                : Result(refusal::not_permitted);
    };
    const Result taken = write_to_server(take);
    if (taken == database::code::held_elsewhere)
        tell_holder(holder);
    else if (!taken.ok())
        formalert(taken);
    else if (card.logic->lock_reason)
        view.tell(refusal_in_words(card.logic->lock_reason));
    // Runs after a refusal too, because stop_typing has ended the input in every form.
    accept();
    view.go_to(seen, row);
    // The state decides, not the result: a card can be taken without an error and still be locked
    // for a reason.
    return card.state() == CardState::editing;
}

// What was posted with a reason keeps what the reason said then.
static bool has_postings(Code table)
{
    // One posting is enough, and tables other than these two never ask.
    return (table == id("TBCC") && numinfile_from_status(id("DBPN")) > 0)
        || (table == id("TBCM") && numinfile_from_status(id("DBMV")) > 0);
}

static bool tell_if_not_saved(Result saved)
{
    // True means that the save failed and the user knows it.
    return !tell_failure(
        saved, "La scheda non è stata salvata. Quello che hai scritto è ancora nella finestra.")
                .ok();
}

static std::vector<int> rows_with(std::int32_t warning, const Rows& table)
{
    std::vector<int> found;
    for (Row& row : table) {
        bool is_warned = false;
        Code wrong = 0;
        // The answer true stands for agreement, so the check goes on past each warning instead of
        // ending at the first. The wrong field goes into a local variable, and the one in the
        // card's logic stays.
        table.rules.check(
            row, [&](std::int32_t answer) { return is_warned |= answer == warning, true; }, wrong);
        if (is_warned)
            found.push_back(row.number());
    }
    return found;
}

// A warning is asked about once, for all its rows: "Riga 2 · Tazzine", or "Righe 2, 5 e 9".
std::string CardWindow::rows_asked_about(std::int32_t warning) const
{
    const CardLogic& logic = *card.logic;
    const CardForms::Part* const part = card.forms().part_with(logic.wrong_field);
    const std::vector<int> rows = part && part->rows ? rows_with(warning, *part->rows) : std::vector<int>();
    if (rows.size() > 1)
        return rows_in_words(rows);
    const std::string row = rows_in_words({logic.wrong_row});
    // wrong_row is an index into the card's own rows, so a row of another table can't be described
    // by about.
    const bool is_own = part && part->rows && part->rows == card.forms().rows();
    const std::string named = is_own ? card.logic->about(logic.rows()[logic.wrong_row]) : "";
    // The description is used only if it begins with the row itself: "Riga 2 · Tazzine" begins
    // with "Riga 2". Otherwise the plain "Riga 2" is shown.
    return named.starts_with(row) ? named : row;
}

// A refusal stands at the field that it is about; a warning has been asked about already.
bool CardWindow::passes_checks()
{
    const CardView::Caret before = view.caret();
    if (!view.leave_field())
        return false;
    const auto agrees = [this](std::int32_t warning) {
        // Row 0 means that the warning is about the card and not about a row.
        if (card.logic->wrong_row == 0)
            return alert_at_field(warning) <= 0;
        const std::string question = rows_asked_about(warning) + '\n' + form_error_text(warning);
        view.go_to(card.logic->wrong_field, card.logic->wrong_row);  // it is seen behind the question
        return card.logic->is_usual(warning) ? confirmed(question, "&Continua")
                                             : agreed(question, "&Continua");
    };
    std::int32_t refusal = card.check(agrees);
    // The check starts over from the beginning, so a warning that was agreed to can be asked about
    // again.
    if (is_loss_of_connection(refusal) && returns_to_server())  // nothing is stored yet
        refusal = card.check(agrees);
    if (refusal && card.logic->wrong_field)
        view.go_to(card.logic->wrong_field, card.logic->wrong_row);
    view.return_to(before);
    // A warning that is left here was declined by the user. The save ends without another message.
    if (!refusal || warns(refusal))
        return !refusal;
    if (refusal_in_words(refusal).empty())  // the disk or the archive failed: no field is to blame
        return !tell_if_not_saved(refusal);
    FMDesc* form = view.form_with_caret();
    // Without a form that has the caret there is no field to mark, so the refusal comes as an
    // alert.
    form ? FMRefuse(*form, refusal) : formalert(refusal);
    return false;
}

bool CardWindow::save()
{
    // A template never stays, since saving it closes the window.
    return save(card.logic->stays && !view.is_template() ? AfterSave::stay : AfterSave::as_usual);
}

bool CardWindow::save_and_stay()
{
    if (card.state() == CardState::viewing)
        return true;
    return save(AfterSave::stay);
}

bool CardWindow::save(AfterSave then)
{
    if (view.is_template())
        return then == AfterSave::as_usual && save_template();
    // The checks come last in the condition, so that no question is asked about a card that has
    // nothing to save.
    if (!is_open || card.state() == CardState::viewing || card.state() == CardState::empty
        || !passes_checks())
        return false;
    // Read now, because saving changes the state.
    const bool was_new = card.state() == CardState::adding;
    if (!was_new && has_postings(archive.code)
        && !agreed(view.name() + "\n" + MGetString(id("MDTB")), "&Salva"))
        return false;
    // Taken before the save and compared with the same call after it; a difference is told at the
    // end. A new card hasn't left yet, so it has nothing to compare.
    const std::string elsewhere = was_new ? "" : as_it_left(archive, card.id());
    const auto store = [this] {
        platform::set_busy(true);
        const Result stored = card.save();
        platform::set_busy(false);
        return stored;
    };
    Result saved = store();
    if (is_loss_of_connection(saved) && returns_to_server()) {  // it came back while a question stood open
        // Time has passed since the first checks, so they are made again before the second
        // attempt.
        if (!passes_checks())
            return false;
        saved = store();
    }
    if (tell_if_not_saved(saved)) {
        if (card.logic->wrong_field)  // a colleague was quicker than the check
            view.go_to(card.logic->wrong_field, card.logic->wrong_row);
        return false;
    }
    // Only after a successful save; until here a failure leaves everything as it was typed.
    stop_typing();
    last = saved;
    const Field key = key_field(archive);
    const bool has_code = key.type == item_type::text;
    // Title and code are read before display or display_new puts another card in place. A text key
    // gives its code as the name; otherwise the title is used, or "n. 12" if that is empty.
    const std::string title = card.logic->heading().name;
    const std::string name = has_code ? card.logic->text(key)
        : title.empty()               ? "n. " + std::to_string(card.known_number())
                                      : title;
    table_changed(archive.code);
    if (was_new) {
        // The current selection of the list might leave the new card out.
        list->view.select_all();
        // A field elsewhere was waiting for this card: it takes the code, and the window closes
        // without showing anything more.
        if (has_code && follow_new_card(archive.code, name)) {
            card.leave();
            set_close_request(record, -1);
            return true;
        }
    }
    list->view.refresh();
    left_for_new = 0;
    // A new card is followed by an empty one for the next entry, unless the caller wants to stay
    // with it.
    if (was_new && then == AfterSave::as_usual)
        display_new();
    else
        display(card.id());
    // Told once the next card is displayed, as the heading belongs to that one by then.
    view.tell_outcome((has_code ? "Salvato " : "Salvato: ") + name);
    if (!elsewhere.empty() && as_it_left(archive, last) != elsewhere)
        tell(MGetString(text_id::CHel));
    if (card.state() == CardState::viewing)
        view.tell_saved();
    view.refresh();  // a print may cover it at once
    return true;
}

void CardWindow::cancel()
{
    // Worked out before may_leave, which can change the state. Editing goes back to the same card,
    // a new card to the one that stood here before; 0 closes the window.
    const std::int32_t before = card.state() == CardState::editing ? card.id()
        : card.state() == CardState::adding                        ? left_for_new
                                                                   : 0;
    if (!may_leave())
        return;
    if (before)
        display(before);
    else
        set_close_request(record, -1);
}

}
