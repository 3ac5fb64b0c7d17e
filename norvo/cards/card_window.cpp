/*
 * Keeps one CardWindow per member and turns window messages into work on its card. VisXXWProc
 * creates the object on open_layout, hands it keys, clicks and idle turns, and destroys it on
 * closed; DnorFormWMBProc passes requests to show a card to one that already exists. What is typed
 * reaches judge, which notes it and has the server check it, while clicks go through used to
 * press, command or choose_type. An idle turn tells waiting news, takes over what others have
 * written and sets the buttons anew. Until opened has attached the card, is_open is false and the
 * forms are left alone.
 */
#include "norvo/cards/card_window.h"

#include "database/archive.h"
#include "database/client.h"
#include "database/network/traffic.h"
#include "kt4/base/memory.h"
#include "kt4/forms/form_notes.h"
#include "kt4/windows/button_menu.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_files.h"
#include "norvo/cards/find.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/cards/notes.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/procedures.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/connection.h"
#include "norvo/session/registry.h"
#include "norvo/session/session.h"

#include <map>

namespace norvo {

static constexpr Code buttons_object = id("buts");
static constexpr Code notes_object = id("NOTE");
static constexpr Code types_object = id("TIPO");
static constexpr Code sending_object = id("send");

static std::map<int, std::unique_ptr<CardWindow>> card_windows;  // by member

static CardWindow* card_window_of(int member)
{
    // An unknown member gives null; find is used because operator[] would leave an empty entry in
    // the map.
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
    // The front window has had its own idle turn just before this call, so it is passed over.
    for (const auto& [member, window] : card_windows)
        if (window && MBMemberPtr(member)->window != front)
            window->follow_behind();
    follow_lists_behind(front);
}

// Another value: others have written cards of this archive, or rows alone, as a delivery does to its order.
static std::int32_t writings(const archinfo& archive)
{
    const database::Archive* const known = database::find_archive(archive.code);
    const StatusEntry* const rows = known ? status_of(known->rows) : nullptr;
    // Two counters in one number, of which only a difference counts: 4 rereads and 7 changes of
    // rows give 11, and one more row written by a delivery gives 12. An archive that isn't found
    // counts its rereads alone.
    return archive.rereads + (rows ? rows->changes : 0);
}

// The list has to be there before last, which is read from its current row. Starting with the
// present count of writings keeps the first idle turn from taking older ones for news.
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
    // The forms of all types are registered at once, so a change of type needs nothing here. The
    // procedures hold this, so the object must stay at its address, as it does behind the map's
    // unique_ptr; the object's code is copied, because the loop variable is gone when they run.
    for (const CardType& type : archive.definition->types)
        for (const CardForm& form : type.forms)
            WMSetField(record, form.object,
                FMUserProc([this, object = form.object](FMDesc&, Code field, int phase,
                               std::span<std::byte>) { return judge(object, field, phase); }));
}

// The whole card is judged when it is saved, not whenever the caret leaves a form.
std::int32_t CardWindow::judge(Code object, Code field, int phase)
{
    // Messages can come before opened has attached the card, and from forms that are no part of
    // it. Zero lets them pass.
    const CardForms::Part* part = is_open ? card.forms().part_in(object) : nullptr;
    if (!part)
        return 0;
    view.changed();
    if (phase == form_phase::entered)
        view.entered(*part, field);
    if (phase <= 0)
        return 0;
    // Noted before the check, so that a refused value is kept as well. A field in a table of rows
    // is noted without a value.
    typed.note(field, part->rows ? std::span<std::byte>() : card.logic->value(field));
    const std::int32_t answer = ask_server(  // after a failure the field is judged again
        [&] { return part->rows ? part->rows->field_changed(field) : card.field_changed(field); });
    // Whether a new card has a partner is worked out from its typed head, so each field of the
    // head can make the button come or go. Rows play no part in it.
    if (!part->rows && card.state() == CardState::adding)
        show_sending();
    return answer;
}

void CardWindow::opened()
{
    card.attach(*this, window, record);
    // Without a form the window counts as closed to typing: judge, edit, save and arch_modified
    // all test this.
    is_open = card.logic->form != nullptr;
}

// In place of a code, whose field has no room for it. What it means depends on the card's type.
static std::string name_in_field(const CardView& view)
{
    const FMDesc* const form = view.form_with_caret();
    Kt2DataItem field;
    if (!form || FMKt2DataItem(*form, 0, field) < 0 || field.type != item_type::text)
        return {};
    const std::string typed = FMTypedText(*form);
    // Only text that is longer than the field counts: with a length of 4, "Tazzine" is returned
    // and "TAZ" gives an empty string, as does a field that isn't text.
    return typed.size() > field.length ? typed : "";
}

void CardWindow::begin(int type)
{
    stop_typing();
    display_new(type);
}

// A stored card keeps its type. A new one keeps what was typed into fields that both types have.
void CardWindow::choose_type(int type)
{
    const auto types = archive.definition->types;
    // Types count from 1, so in an archive with three of them a typed 4 ends here and never
    // becomes an index.
    bool changes = is_open && card.state() == CardState::adding && type != card.logic->type()
        && type <= std::ssize(types) && card.logic->offers_type(type);
    bool all_stays = false;
    std::string name;
    if (changes) {
        const CardView::Caret before = view.caret();
        name = name_in_field(view);
        // The name has to be read first. When there is one, leave_field isn't called at all, since
        // the field would have to take a text that is too long for it.
        const bool is_refused = name.empty() && !view.leave_field();  // another type may accept it
        typed.follow(card, is_refused ? view.seen_last() : 0);
        view.return_to(before);
        // Nothing gets lost if every typed value fits the new type and nothing was changed outside
        // the forms. Type 2 is at index 1.
        all_stays = !view.is_template() && !card.changed_outside_form()
            && typed.fit(types[static_cast<std::size_t>(type) - 1], record);
        // The question comes only when something typed would be lost.
        changes = all_stays || !arch_modified() || agreed(MGetString(id("CHRE")), "&Cambia tipo");
    }
    if (!changes) {
        // The control may already show the type that was clicked, so it is put back to the card's
        // own.
        WMSetValue(record, types_object, card.logic->type());
        return;
    }
    // A copy, because stop_typing empties typed; the field seen last is read here too, before
    // another card is displayed.
    const TypedFields before_change = typed;
    const Code seen = view.seen_last();
    stop_typing();
    display_new(type);
    if (view.is_template())
        return display_template();
    typed = before_change.type_again(card);
    // stop_typing has cleared the marks of the forms. This flag keeps arch_modified true, so the
    // values that were taken along can be saved and aren't dropped without a question.
    has_kept_values = !typed.empty();
    if (all_stays)
        view.go_to(seen, 1);
    // The long name goes back only if the caret stands in the same field as before; in another one
    // it would be out of place.
    if (FMDesc* const form = view.form_with_caret(); form && !name.empty() && view.seen_last() == seen)
        ignore(FMStringToField(*form, name), "the field takes text");
}

// ---- Buttons and keys

enum Button {
    // These numbers arrive in press and choose the bits in buttons, so their order must match the
    // window's buttons object.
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
    // A new card can stand behind the last row: with 12 rows, row 13 isn't stored. At row 12 there
    // is a previous card but no next one.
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
    // The count is taken over even while the card is being changed, so those writings don't cause
    // a reread later by themselves.
    if (std::exchange(rereads, now) == now || card.state() != CardState::viewing)
        return;
    if (list->view.outdated() && !list->view.sorted_column()) {
        const int place = list->row;
        list->view.refresh();
        list->row = list->view.row_of(card.id());
        if (list->row == 0) {  // a colleague has deleted it: one goes on from the card before it
            // If the card in row 5 is gone, last becomes the record now in row 4, and the list
            // goes there. After that last differs from card.id(), so later turns don't move it up
            // again.
            if (last == card.id() && place > 1)
                last = list->view.record_id(place - 1);
            list->row = list->view.row_of(last);
        }
        follow_list(archive);
    }
    // Read into a card of its own and compared, so that a writing to some other card leaves page
    // and caret alone. A deleted card stays on the screen, with a line that says so.
    Card stored(archive);
    const Result read = DBXReadFiles(stored, card.id());
    if (read == database::code::key_not_found)
        view.tell(failure_in_words(read.code));
    if (!read.ok() || holds_the_same(stored, *card.logic->card))
        return;
    // Row and field are read before the card is shown again, which starts from its first page and
    // field.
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

void CardWindow::tell(std::string_view news)
{
    // News that fits also drops an older message that was still waiting.
    message = view.tell(news) ? "" : news;
}

void CardWindow::tell_at_cell(const Row& row, FieldId column, std::string notice)
{
    const CardForms::Part* const part = card.forms().part_with(column);
    if (part && part->form)
        FMTellAtCell(*part->form, row.number(), column, std::move(notice));
}

void CardWindow::show_message()
{
    // The message is emptied before the alert opens, so it can't be shown a second time from
    // within it. While a question waits it is kept for a later turn.
    if (!message.empty() && !question_waits())
        GenericAlert(std::exchange(message, {}), 1, id("cont"));
}

void CardWindow::idle()
{
    show_message();
    if (is_open) {
        follow_others();
        card.settle();
        view.refresh();
    }
    // Set after the card has been followed and settled, since both can change what the buttons
    // depend on.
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
    // This is called in each idle turn, so the window is touched only when the choice changes. The
    // old button becomes plain first, and the edit button is filled when the archive names none.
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
    // to_card writes into whatever card the logic points to. It gets the copy for this one call
    // and its own card back straight after, so the real card stays as it was.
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
    // A stored card is judged by its own bytes, and id 0 means there is none. A new one has only
    // its typed head to go by.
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
    // A card that is only looked at passes at once, without being stored. Bytes and number are
    // read afterwards, as a save may have changed them.
    if (!save_and_stay())
        return;
    send_card(archive.code, card.logic->card->bytes(), card.logic->card->number());
    show_again();
}

bool CardWindow::key(const platform::Event& event)
{
    using platform::Key;
    view.changed();
    // The archive's own keys come first and can take the place of the common ones below.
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
    // What is being typed is taken in before the currency changes; a refused field stops the
    // switch.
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
    // If the count is the same after the command, say 3 and 3, no failure has been told meanwhile
    // and the watched answers are looked at. If it has grown, a second message would only repeat
    // the first.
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
        // The right is asked for again here, although buttons has already looked at it to enable
        // the button.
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
    // Has to come before the lookup, which finds nothing until the object is made.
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
        // Object 0 stands for the window as a whole; set messages for single objects are ignored.
        if (object == 0)
            card.opened();
        return 0;
    case WMMessage::may_close:
        // The answer is turned round: nonzero keeps the window open.
        return !card.may_leave();
    case WMMessage::closed:
        card.closed();
        // This destroys the object that card refers to, so nothing may use it afterwards.
        card_windows.erase(member);
        return 0;
    case WMMessage::activate:
        // A window that is still the top document keeps the currency it shows.
        if (!data && TopDocument() != window)
            card.went_behind();
        return 0;
    case WMMessage::idle:
        card.idle();
        follow_others_behind(window);
        return 0;
    case WMMessage::key:
    case WMMessage::auto_key:
        // For keys data is a pointer to the event, for clicks below it is the number of the button
        // or row.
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
    // May be null while no window is open. The show messages then do nothing, and the others still
    // reach the default procedure.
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
