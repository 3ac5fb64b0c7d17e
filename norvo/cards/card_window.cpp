#include "norvo/cards/card_window.h"

#include "common/errors.h"
#include "database/archive.h"
#include "database/clients.h"
#include "database/network/traffic.h"
#include "database/network/watched.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/windows/button_menu.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_files.h"
#include "norvo/cards/card_template.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/find.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/cards/notes.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/procedures.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/connection.h"
#include "norvo/session/program_options.h"
#include "norvo/session/registry.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <map>

namespace norvo {

static constexpr Code buttons_object = id("buts");
static constexpr Code notes_object = id("NOTE");
static constexpr Code types_object = id("TIPO");
static constexpr Code sending_object = id("send");

static std::map<int, std::unique_ptr<CardWindow>> card_windows;  // by member

static CardWindow* card_window_of(int member)
{
    const auto found = card_windows.find(member);
    return found == card_windows.end() ? nullptr : found->second.get();
}

void lock_cards_again()
{
    for (const auto& [member, window] : card_windows)
        if (window)
            window->card.lock_again();
}

CardWindow* open_card_window(const archinfo& archive)
{
    return card_window_of(archive.definition->card_member);
}

// What a question interrupts isn't shown anew.
void follow_others_behind(const Window* front)
{
    if (question_waits())
        return;
    for (const auto& [member, window] : card_windows)
        if (window && MBMemberPtr(member)->window != front)
            window->follow_behind();
}

// Another value: others have written cards of this archive, or rows alone, as a delivery does to its order.
static std::int32_t writings(const archinfo& archive)
{
    const database::Archive* const known = database::find_archive(archive.code);
    const StatusEntry* const rows = known ? status_of(known->rows) : nullptr;
    return archive.rereads + (rows ? rows->changes : 0);
}

CardWindow::CardWindow(archinfo& archive, Window* window, WMRecord* record)
    : card(archive)
    , archive(archive)
    , window(window)
    , record(record)
    , view(card, window, record)
    , list(shared_list(archive))
    , last(list->view.record_id(list->row))
    , rereads(writings(archive))
{
    for (const CardType& type : archive.definition->types)
        for (const CardForm& form : type.forms)
            WMSetField(record, form.object,
                FMUserProc([this, object = form.object](FMDesc&, Code field, int phase,
                               std::span<std::byte>) { return judge(object, field, phase); }));
}

// The whole card is judged when it is saved, not whenever the caret leaves a form.
std::int32_t CardWindow::judge(Code object, Code field, int phase)
{
    const CardForms::Part* part = is_open ? card.forms().part_in(object) : nullptr;
    if (!part)
        return 0;
    view.changed();
    if (phase == form_phase::entered)
        view.entered(*part, field);
    if (phase <= 0)
        return 0;
    typed.note(field, part->rows ? std::span<std::byte>() : card.logic->value(field));
    const auto ask = [&] {
        return database::watched(  // after a failure the field is judged again
            [&] { return part->rows ? part->rows->field_changed(field) : card.field_changed(field); });
    };
    std::int32_t answer = ask();
    if (is_loss_of_connection(answer) && returns_to_server())
        answer = ask();
    if (!part->rows && card.state() == CardState::adding)
        show_sending();
    return answer;
}

void CardWindow::opened()
{
    card.attach(*this, window, record);
    is_open = card.logic->form != nullptr;
}

// ---- What is shown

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
    const std::int32_t shown = card.state() == CardState::adding ? left_for_new : card.id();
    if (!is_open || !may_leave())
        return;
    display_new();
    left_for_new = shown;
}

void CardWindow::show_row()
{
    const std::int32_t wanted = list->view.record_id(list->row);
    if (!is_open || (card.state() == CardState::editing && wanted == card.id()))
        return;
    if (!may_leave()) {
        list->row = card.state() == CardState::adding ? list->view.rows() + 1 : list->view.row_of(last);
        show_list(archive);
        MBExec(archive.definition->card_member, MBMessage::select);
        return;
    }
    if (wanted)
        display(wanted);
    else
        display_new();
    if (platform::front_window() != window)
        idle();  // behind its list it has no turns of its own
}

void CardWindow::show_record(std::int32_t wanted)
{
    if (is_open && may_leave())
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
    const bool drops_changes = arch_modified();
    const bool is_stored = card.state() != CardState::adding;
    if (!may_leave())
        return;
    if (drops_changes) {  // which no copy takes along
        if (!is_stored)
            return display_new();
        display(card.id());
    }
    const std::int32_t shown = is_stored ? card.id() : left_for_new;
    card.start_copy();
    view.tell({});
    left_for_new = shown;
    show_behind_last();
}

void CardWindow::step(int rows)
{
    const int wanted = list->row + rows;
    const int needed = wanted > list->view.rows() ? right::create : right::open;
    if (!permitted_on_member(archive.definition->card_member, needed) || !may_leave())
        return;
    list->row = wanted;
    const Code seen = view.seen_last();
    show_row();
    if (card.state() == CardState::viewing)
        view.go_to(seen, 1);  // the same page of each card, when one goes through them
}

// In place of a code, whose field has no room for it. What it means depends on the card's type.
static std::string name_in_field(const CardView& view)
{
    const FMDesc* const form = view.form_with_caret();
    Kt2DataItem field;
    if (!form || FMKt2DataItem(*form, 0, field) < 0 || field.type != item_type::text)
        return {};
    const std::string typed = FMTypedText(*form);
    return typed.size() > field.length ? typed : "";
}

// A stored card keeps its type. A new one keeps what was typed into fields that both types have.
void CardWindow::choose_type(int type)
{
    const auto types = archive.definition->types;
    bool changes = is_open && card.state() == CardState::adding && type != card.logic->type()
        && type <= std::ssize(types) && card.logic->offers_type(type);
    bool all_stays = false;
    std::string name;
    if (changes) {
        const CardView::Caret before = view.caret();
        name = name_in_field(view);
        const bool is_refused = name.empty() && !view.leave_field();  // another type may accept it
        typed.follow(card, is_refused ? view.seen_last() : 0);
        view.return_to(before);
        all_stays = !view.is_template() && !card.changed_outside_form()
            && typed.fit(types[static_cast<std::size_t>(type) - 1], record);
        changes = all_stays || !arch_modified() || agreed(MGetString(id("CHRE")), "&Cambia tipo");
    }
    if (!changes) {
        WMSetValue(record, types_object, card.logic->type());
        return;
    }
    const TypedFields before_change = typed;
    const Code seen = view.seen_last();
    stop_typing();
    display_new(type);
    if (view.is_template())
        return display_template();
    typed = before_change.type_again(card);
    has_kept_values = !typed.empty();
    if (all_stays)
        view.go_to(seen, 1);
    if (FMDesc* const form = view.form_with_caret(); form && !name.empty() && view.seen_last() == seen)
        ignore(FMStringToField(*form, name), "the field takes text");
}

// ---- Templates

void CardWindow::display_template()
{
    stop_typing();
    DBXTemplate2Form(card);
    accept();
}

void CardWindow::show_template()
{
    if (!is_open || !may_leave())
        return;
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
    else if (may_leave())
        display_template();
}

bool CardWindow::save_template()
{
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
    list->view.refresh();
    display(card.id());
    view.refresh();  // a print may lie over it
}

// ---- Work on the card

bool CardWindow::arch_modified() const
{
    bool modified = has_kept_values;
    card.forms().each_form([&](const FMDesc& form) { modified |= FMModified(form); });
    return is_open && (modified || card.changed_outside_form());
}

void CardWindow::stop_typing()
{
    card.forms().each_form([](FMDesc& form) {
        FMEndaccept(form, -1);
        FMClearModified(form);
    });
    typed.clear();
    has_kept_values = false;
}

bool CardWindow::may_leave()
{
    if (arch_modified() && !may_drop_changes(view.name()))
        return false;
    view.set_template_mode(false);
    stop_typing();
    if (card.state() == CardState::editing || card.changed_outside_form())
        card.leave();
    return true;
}

static void tell_holder(std::int32_t number)
{
    const std::string holder = database::name_of_client(number);
    if (holder.empty())
        formalert(refusal::card_in_use);
    else
        GenericAlert(MGetString(id("LOCK"), {to_utf8(holder)}), 1, id("fmbt"));
}

int CardWindow::row_seen_last() const
{
    const CardForms::Part* part = card.forms().part_with(view.seen_last());
    return part && part->rows ? part->rows->current().number() : 1;
}

// The caret stays in the field and the row that were looked at.
bool CardWindow::edit()
{
    if (!is_open || card.state() != CardState::viewing)
        return is_open && card.state() != CardState::empty;
    if (!permitted_on_member(archive.definition->card_member, right::modify))
        return false;
    const int row = row_seen_last();
    const Code seen = view.seen_last();
    stop_typing();
    std::int32_t holder = 0;
    view.tell({});
    if (const Result taken = card.edit(&holder); taken == database::code::held_elsewhere)
        tell_holder(holder);
    else if (!taken.ok())
        formalert(taken);
    else if (card.logic->lock_reason)
        view.tell(refusal_in_words(card.logic->lock_reason));
    accept();
    view.go_to(seen, row);
    return card.state() == CardState::editing;
}

// What was posted with a reason keeps what the reason said then.
static bool has_postings(Code table)
{
    return (table == id("TBCC") && numinfile_from_status(id("DBPN")) > 0)
        || (table == id("TBCM") && numinfile_from_status(id("DBMV")) > 0);
}

static bool tell_if_not_saved(Result saved)
{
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
    if (rows.size() > 1) {
        std::string words = "Righe " + std::to_string(rows.front());
        for (std::size_t i = 1; i < rows.size(); ++i)
            words += (i + 1 < rows.size() ? ", " : " e ") + std::to_string(rows[i]);
        return words;
    }
    const std::string row = "Riga " + std::to_string(logic.wrong_row);
    const bool is_own = part && part->rows && part->rows == card.forms().rows();
    const std::string named = is_own ? card.logic->about(logic.rows()[logic.wrong_row]) : "";
    return named.starts_with(row) ? named : row;
}

// A refusal stands at the field that it is about; a warning has been asked about already.
bool CardWindow::passes_checks()
{
    const CardView::Caret before = view.caret();
    if (!view.leave_field())
        return false;
    const auto agrees = [this](std::int32_t warning) {
        if (card.logic->wrong_row == 0)
            return formalert(warning) <= 0;
        const std::string question = rows_asked_about(warning) + '\n' + form_error_text(warning);
        view.go_to(card.logic->wrong_field, card.logic->wrong_row);  // it is seen behind the question
        return GenericAlert(question, 1, id("fmwa")) == 0;
    };
    std::int32_t refusal = card.check(agrees);
    if (is_loss_of_connection(refusal) && returns_to_server())  // nothing is stored yet
        refusal = card.check(agrees);
    if (refusal && card.logic->wrong_field)
        view.go_to(card.logic->wrong_field, card.logic->wrong_row);
    view.return_to(before);
    if (!refusal || warns(refusal))
        return !refusal;
    if (refusal_in_words(refusal).empty())  // the disk or the archive failed: no field is to blame
        return !tell_if_not_saved(refusal);
    FMDesc* form = view.form_with_caret();
    form ? FMRefuse(*form, refusal) : formalert(refusal);
    return false;
}

bool CardWindow::save()
{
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
    if (!is_open || card.state() == CardState::viewing || card.state() == CardState::empty
        || !passes_checks())
        return false;
    const bool was_new = card.state() == CardState::adding;
    if (!was_new && has_postings(archive.code)
        && !agreed(view.name() + "\n" + MGetString(id("MDTB")), "&Salva"))
        return false;
    const auto store = [this] {
        platform::set_busy(true);
        const Result stored = card.save();
        platform::set_busy(false);
        return stored;
    };
    Result saved = store();
    if (is_loss_of_connection(saved) && returns_to_server()) {  // it came back while a question stood open
        if (!passes_checks())
            return false;
        saved = store();
    }
    if (tell_if_not_saved(saved))
        return false;
    stop_typing();
    last = saved;
    const Field key = key_field(archive);
    const bool has_code = key.type == item_type::text;
    const std::string title = card.logic->heading().name;
    const std::string name = has_code ? card.logic->text(key)
        : title.empty()               ? "n. " + std::to_string(card.known_number())
                                      : title;
    table_changed(archive.code);
    if (was_new) {
        list->view.select_all();
        if (has_code && follow_new_card(archive.code, name)) {
            card.leave();
            set_close_request(record, -1);
            return true;
        }
    }
    list->view.refresh();
    left_for_new = 0;
    if (was_new && then == AfterSave::as_usual)
        display_new();
    else
        display(card.id());
    view.tell((has_code ? "Salvato " : "Salvato: ") + name);
    if (card.state() == CardState::viewing)
        view.tell_saved();
    view.refresh();  // a print may cover it at once
    return true;
}

void CardWindow::cancel()
{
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

// ---- Buttons and keys

enum Button {
    save_button = 1,
    leave_button,
    previous_button,
    next_button,
    edit_button,
    find_button,
    new_button
};

std::uint32_t CardWindow::buttons()
{
    const bool stored = list->row <= list->view.rows() && card.state() != CardState::adding;
    const bool fixed = archive.has_fixed_cards();
    if (view.is_template())
        return button_bit(save_button) | button_bit(leave_button);
    if (is_awaited(archive.code))
        return button_bit(leave_button) | button_bit(save_button, arch_modified());
    return button_bit(leave_button) | button_bit(save_button, arch_modified())
        | button_bit(find_button, !question_waits())  // its list has no place before one
        | button_bit(previous_button, list->row > 1)
        | button_bit(next_button, stored && list->row < list->view.rows())
        | button_bit(new_button, stored && !fixed && get_permission(archive.code, right::create))
        | button_bit(
            edit_button, card.state() == CardState::viewing && get_permission(archive.code, right::modify));
}

// A card that is only looked at shows what others write to it, and the list beside it follows. One that is
// sorted by its values waits until it comes forward.
void CardWindow::follow_others()
{
    const std::int32_t now = writings(archive);
    if (std::exchange(rereads, now) == now || card.state() != CardState::viewing)
        return;
    if (list->view.outdated() && !list->view.sorted_column()) {
        list->view.refresh();
        list->row = list->view.row_of(card.id());
        show_list(archive);
    }
    Card stored(archive);
    if (!DBXReadFiles(stored, card.id()).ok() || holds_the_same(stored, *card.logic->card))
        return;
    const int row = row_seen_last();
    const Code seen = view.seen_last();
    show_again();
    view.go_to(seen, row);
}

void CardWindow::follow_behind()
{
    if (is_open && rereads != writings(archive))
        idle();
}

void CardWindow::idle()
{
    if (is_open) {
        follow_others();
        card.settle();
        view.refresh();
    }
    WMEnableButtons(record, buttons_object, buttons());
    card.logic->idle();
}

// One button is filled: to save while the card is typed in, else what comes next.
void CardWindow::show_next_step(CardButton next)
{
    if (card.state() != CardState::viewing)
        next = {};
    const auto look
        = [](bool filled) { return filled ? forms::ButtonLook::primary : forms::ButtonLook::plain; };
    if (next.object != filled.object || next.number != filled.number) {
        if (filled.object)
            WMSetButtonLook(record, filled.object, filled.number, look(false));
        if (next.object)
            WMSetButtonLook(record, next.object, next.number, look(true));
        WMSetButtonLook(record, buttons_object, edit_button, look(!next.object));
        filled = next;
    }
}

// What a save would store of the head of a new card now.
static std::vector<std::byte> typed_head(CardLogic& logic)
{
    Card typed = *logic.card;
    typed.clear();
    CopyKt2Image(logic.values, typed.image());
    Card* const own = std::exchange(logic.card, &typed);
    logic.to_card();
    logic.card = own;
    return {typed.bytes().begin(), typed.bytes().end()};
}

// A new card is saved before it leaves. One that a field waits for goes there instead.
bool CardWindow::has_partner()
{
    if (!has_card_files(archive.code))
        return false;
    if (card.state() != CardState::adding)
        return card.id() != 0 && leaves_as_file(archive.code, card.logic->card->bytes());
    return !view.is_template() && !is_awaited(archive.code)
        && leaves_as_file(archive.code, typed_head(*card.logic));
}

void CardWindow::show_sending()
{
    WMShowIf(record, sending_object, has_partner());
}

void CardWindow::send()
{
    if (!save_and_stay())
        return;
    send_card(archive.code, card.logic->card->bytes(), card.logic->card->number());
    show_again();
}

bool CardWindow::key(const platform::Event& event)
{
    using platform::Key;
    view.changed();
    if (card.logic->key(event))
        return true;
    const bool with_command = event.modifiers & platform::modifier::command;
    const bool has_types = archive.definition->types.size() > 1;
    if (event.key == Key::escape)
        cancel();
    else if (with_command && (event.key == Key::page_up || event.key == Key::page_down))
        view.turn_by(event.key == Key::page_up ? -1 : 1);
    else if (with_command && event.letter == U'=')
        fill_from_template();
    else if (with_command && event.letter == U'L')
        switch_currency();
    else if (with_command && has_types && event.letter >= U'1' && event.letter <= U'9')
        choose_type(static_cast<int>(event.letter - U'0'));
    else
        return false;
    return true;
}

// Amounts that are kept in both are shown and typed in the other one.
void CardWindow::switch_currency()
{
    const CardView::Caret before = view.caret();
    if (!view.leave_field())
        return;
    view.switch_currency();
    card.logic->currency_changed();
    view.return_to(before);
}

// What is being typed counts, and the caret comes back to it unless the archive has put it elsewhere. What
// the button has brought to the card may lack what couldn't be read.
void CardWindow::command(Code object, int number)
{
    const CardView::Caret before = view.caret();
    if (!view.leave_field())
        return;
    const database::AnswerWatch answers;
    const int told = failures_told();
    card.logic->command(object, number);
    card.settle();
    if (card.state() != CardState::viewing && failures_told() == told)
        ignore(tell_failure(
                   answers.result(), "Qualcosa non si è potuto leggere: la scheda può essere incompleta."),
            "it is told");
    view.return_to(before);
}

bool CardWindow::used(Code object, int number)
{
    view.changed();
    if (object == buttons_object)
        press(number);
    else if (object == notes_object)
        edit_notes(*this);
    else if (object == types_object)
        choose_type(number);
    else if (object == sending_object)
        send();
    else if (view.is_pages(object))
        view.turn_to(number);
    else if (card.forms().part_in(object))  // a row that is only read was clicked: what is typed goes on
        card.logic->command(object, number);
    else
        command(object, number);
    return true;
}

void CardWindow::press(int button)
{
    switch (button) {
    case save_button:
        save();
        break;
    case leave_button:
        cancel();
        break;
    case previous_button:
        step(-1);
        break;
    case next_button:
        step(1);
        break;
    case edit_button:
        edit();
        break;
    case find_button:
        open_find(archive);
        break;
    case new_button:
        if (permitted_on_member(archive.definition->card_member, right::create))
            show_new();
        break;
    default:
        break;
    }
}

// ---- For the program's table of procedures

std::int32_t VisXXWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t /* parameter */, std::intptr_t data)
{
    const int member = static_cast<int>(record_owner(record));
    archinfo* archive = archive_of_member(member);
    if (!archive)
        return 0;
    if (message == WMMessage::open_layout) {
        card_windows[member] = std::make_unique<CardWindow>(*archive, window, record);
        return 0;
    }
    CardWindow* const found = card_window_of(member);
    if (!found)
        return 0;
    CardWindow& card = *found;
    switch (message) {
    case WMMessage::set:
        if (object == 0)
            card.opened();
        return 0;
    case WMMessage::may_close:
        return !card.may_leave();
    case WMMessage::closed:
        card.closed();
        card_windows.erase(member);
        return 0;
    case WMMessage::activate:
        if (!data && TopDocument() != window)
            card.went_behind();
        return 0;
    case WMMessage::idle:
        card.idle();
        follow_others_behind(window);
        return 0;
    case WMMessage::key:
    case WMMessage::auto_key:
        return card.key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::duplicate:
        card.duplicate();
        return 1;
    case WMMessage::action:
    case WMMessage::select:
        return card.used(object, static_cast<int>(data));
    default:
        return 0;
    }
}

std::int32_t DnorFormWMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    CardWindow* const card = card_window_of(member);
    switch (message) {
    case MBMessage::show_new:
        if (card)
            card->show_new();
        return 0;
    case MBMessage::show_row:
        if (card)
            card->show_row();
        return 0;
    case MBMessage::show_template:
        if (card)
            card->show_template();
        return 0;
    case MBMessage::show_record:
        if (card)
            card->show_record(static_cast<std::int32_t>(parameter));
        return 0;
    default:
        return MBDefaultClassProc(member, message, parameter, data);
    }
}

}
