#include "norvo/cards/card_window.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/find.h"
#include "norvo/cards/help.h"
#include "norvo/cards/notes.h"
#include "norvo/session/field_text.h"

#include <algorithm>
#include <map>

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code buttons_object = id("buts");
static constexpr Code notes_object = id("NOTE");
static constexpr Code foot_object = id("STAT");
static constexpr Code help_object = id("HELP");

static constexpr std::int32_t held_by_another = -2020;
static constexpr std::int32_t cannot_be_duplicated = -2193;

static std::map<int, std::unique_ptr<CardWindow>> card_windows;  // by member

static CardWindow* card_window_of(int member)
{
    const auto found = card_windows.find(member);
    return found == card_windows.end() ? nullptr : found->second.get();
}

CardWindow* open_card_window(const archinfo& archive)
{
    return card_window_of(archive.definition->card_member);
}

CardWindow::CardWindow(archinfo& archive, Window* window, WMRecord* record)
    : card(archive)
    , archive(archive)
    , window(window)
    , record(record)
    , list(shared_list(archive))
    , last(list->view.record_id(list->row))
{
    window->set_title(archive_title(archive));
    install_rules();
}

void CardWindow::install_rules()
{
    const FMUserProc rules = [this](FMDesc&, Code field, int phase, std::span<std::byte> value) {
        return judge(field, phase, value);
    };
    WMSetField(record, form_object, rules);
}

// The whole card is judged when it is saved, not whenever the caret leaves the form.
std::int32_t CardWindow::judge(Code field, int phase, std::span<std::byte> value)
{
    if (!form)
        return 0;
    switch (phase) {
    case form_phase::shown:
        ignore(card.logic->table.run(*card.logic, Rules::Moment::shown), "showing refuses nothing");
        return 0;
    case form_phase::accept_ends:
    case form_phase::whole:
        return saving ? judge_all(value) : 0;
    case form_phase::entered:
        WMSetText(record, help_object,
            card.state() == CardState::viewing ? "" : field_help(form_definition(*form), field));
        return 0;
    default:
        return card.field_changed(field);
    }
}

// `item` takes the place of the field that is wrong.
std::int32_t CardWindow::judge_all(std::span<std::byte> item)
{
    const std::int32_t refusal = card.check();
    const auto& items = form_definition(*form).items;
    const auto wrong = std::ranges::find(items, card.logic->wrong_field, &Kt2DataItem::id);
    if (refusal && wrong != items.end() && item.size() >= 4)
        store_little<std::int32_t>(item.data(), static_cast<std::int32_t>(wrong - items.begin()));
    return refusal;
}

void CardWindow::opened()
{
    form = object_form(record, form_object);
    if (!form)
        return;
    card.attach(form_definition(*form), FMKt2Image(*form), form.get(), window, record);
    for (const FieldOption& option : archive.field_options)
        ignore(FMSetOpt(*form, option.field, forms::field_flag::not_editable, true),
            "an option of a field that the form no longer has");
}

// ---- What is shown

void CardWindow::accept()
{
    FMLock(*form, card.state() == CardState::viewing ? only_viewed : card.logic->lock_reason);
    FMClearModified(*form);
    named.clear();  // tables change too
    WMSendMsg(window, record, 0, WMMessage::clear_modified);
    const bool notes = card.state() != CardState::adding && !card.logic->keeps_notes();
    WMSendMsg(window, record, notes_object, WMMessage::hilite, 0, notes);
    WM_Focus(window, record, form_object);
}

void CardWindow::closed()
{
    if (list->row > list->view.rows())
        list->row = std::max(list->view.row_of(last), std::min(1, list->view.rows()));
    show_list(archive);
}

void CardWindow::display(std::int32_t wanted)
{
    if (const Result shown = card.show(wanted); !shown.ok()) {
        Kt2Err(shown, id("FILE"), archive.definition->name, 0);
        return;
    }
    tell({});
    last = wanted;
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

void CardWindow::display_new()
{
    card.start_new();
    tell({});
    show_behind_last();
}

void CardWindow::show_new()
{
    if (form && may_leave())
        display_new();
}

void CardWindow::show_row()
{
    if (!form || !may_leave())
        return;
    if (const std::int32_t wanted = list->view.record_id(list->row))
        display(wanted);
    else
        display_new();
}

void CardWindow::show_record(std::int32_t wanted)
{
    if (form && may_leave())
        wanted ? display(wanted) : display_new();
}

void CardWindow::duplicate()
{
    if (archive.has_fixed_cards()) {
        formalert(cannot_be_duplicated);
        return;
    }
    if (!form || !permitted_on_member(archive.definition->card_member, right::create) || !may_leave())
        return;
    card.start_copy();
    show_behind_last();
}

void CardWindow::step(int rows)
{
    const int wanted = list->row + rows;
    const int needed = wanted > list->view.rows() ? right::create : right::open;
    if (!permitted_on_member(archive.definition->card_member, needed) || !may_leave())
        return;
    list->row = wanted;
    show_row();
}

void CardWindow::tell(std::string_view text)
{
    WMSetText(record, foot_object, text);
}

// Whoever filled a field: the person, a rule, another card.
void CardWindow::name_codes()
{
    for (const auto& [field, archives] : card.code_fields()) {
        const std::string_view code = stored_text(card.logic->value(field));
        if (auto& known = named[field]; known != code) {
            known = code;
            std::string name;
            ignore(dbdecode(archives, card.logic->value(field), name), "an unknown code has no name");
            FMSetNote(*form, field, std::move(name));
        }
    }
}

// ---- Work on the card

bool CardWindow::arch_modified() const
{
    return form && (FMModified(*form) || card.changed_outside_form());
}

bool CardWindow::may_leave()
{
    if (arch_modified() && !confirmed(id("ULMO"), archive))
        return false;
    if (form) {
        FMEndaccept(*form, -1);
        FMClearModified(*form);
    }
    if (card.state() == CardState::editing || card.changed_outside_form())
        card.leave();
    return true;
}

// The name of a client of the database, as its list has it.
static std::string client_name(std::int32_t client)
{
    std::array<std::byte, client_record_length> entry {};
    for (int n = ZRTClientNum(); n > 0; --n)
        if (ZRTClientDataFromNum(entry, n, 0).ok() && load_little<std::int32_t>(&entry[18]) == client)
            return to_utf8(reinterpret_cast<const char*>(&entry[90]));
    return {};
}

static void tell_holder(std::int32_t client)
{
    if (const std::string name = client_name(client); name.empty())
        formalert(held_by_another);
    else
        GenericAlert(MGetString(id("LOCK"), {name}), 1, id("fmbt"));
}

void CardWindow::edit()
{
    if (!form || card.state() != CardState::viewing
        || !permitted_on_member(archive.definition->card_member, right::modify))
        return;
    FMEndaccept(*form, -1);
    std::int32_t holder = 0;
    if (const Result taken = card.edit(&holder); taken == database::code::held_elsewhere)
        tell_holder(holder);
    else if (!taken.ok())
        formalert(taken);
    accept();
}

// A form error has its own words; anything else is a fault of the database or the disk.
static void report(Result refused, const archinfo& archive)
{
    if (refused <= -2001 && refused >= -5999)
        formalert(refused);
    else
        Kt2Err(refused, id("PUTR"), archive.definition->name, 0);
}

// What was posted with a reason keeps what the reason said then.
static bool has_postings(Code table)
{
    return (table == id("TBCC") && numinfile_from_status(id("DBPN")) > 0)
        || (table == id("TBCM") && numinfile_from_status(id("DBMV")) > 0);
}

bool CardWindow::save()
{
    if (!form || card.state() == CardState::viewing || card.state() == CardState::empty)
        return false;
    saving = true;
    const std::int32_t refused = WMGetWindow(window, record);
    saving = false;
    if (refused > 0)
        return false;
    const bool was_new = card.state() == CardState::adding;
    if (!was_new && has_postings(archive.code) && !confirmed(id("MDTB"), archive))
        return false;
    platform::set_busy(true);
    const Result saved = card.save();
    platform::set_busy(false);
    if (!saved.ok()) {
        report(saved, archive);
        WM_Focus(window, record, form_object);
        return false;
    }
    FMClearModified(*form);
    last = saved;
    const std::string code = card.logic->text(key_field(archive));
    table_changed(archive.code);
    if (was_new)
        list->view.select_all();
    list->view.refresh();
    if (was_new)
        display_new();
    else
        display(card.id());
    tell("Salvato " + code);
    return true;
}

void CardWindow::cancel()
{
    const bool was_editing = card.state() == CardState::editing;
    const std::int32_t shown = card.id();
    if (!may_leave())
        return;
    if (was_editing)
        display(shown);
    else
        set_close_request(record, -1);
}

// ---- Buttons and keys

std::uint32_t CardWindow::buttons()
{
    constexpr std::uint32_t save = 1, cancel = 2, previous = 4, next = 8, modify = 16, find = 32, create = 64;
    const bool stored = list->row <= list->view.rows() && card.state() != CardState::adding;
    const bool fixed = archive.has_fixed_cards();
    std::uint32_t mask = cancel | find;
    if (arch_modified())
        mask |= save;
    if (list->row > 1)
        mask |= previous;
    if (stored && !(fixed && list->row == list->view.rows()))
        mask |= next;
    if (stored && !fixed)
        mask |= create;
    if (card.state() == CardState::viewing)
        mask |= modify;
    return mask;
}

void CardWindow::idle()
{
    if (form)
        name_codes();
    WMSendMsg(window, record, buttons_object, WMMessage::hilite, 0, buttons());
    card.logic->idle();
}

bool CardWindow::key(const platform::Event& event)
{
    if (card.logic->key(event))
        return true;
    if (event.key != platform::Key::escape)
        return false;
    cancel();
    return true;
}

// What is being typed counts, and the caret comes back to it unless the archive has put it elsewhere.
void CardWindow::command(Code object, int number)
{
    const int field = form ? FMActiveField(*form) : 0;
    if (field && FMEndaccept(*form, 0) > 0)
        return;
    card.logic->command(object, number);
    if (field && !FMActiveField(*form))
        WM_Focus(window, record, form_object, field);
}

bool CardWindow::used(Code object, int number)
{
    if (object == notes_object) {
        edit_notes(*this);
        return true;
    }
    if (object != buttons_object) {
        command(object, number);
        return true;
    }
    switch (number) {
    case 1:
        save();
        break;
    case 2:
        cancel();
        break;
    case 3:
        step(-1);
        break;
    case 4:
        step(1);
        break;
    case 5:
        edit();
        break;
    case 6:
        open_find(archive);
        break;
    case 7:
        if (permitted_on_member(archive.definition->card_member, right::create))
            show_new();
        break;
    default:
        break;
    }
    return true;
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
    case WMMessage::idle:
        card.idle();
        return 0;
    case WMMessage::key:
    case WMMessage::auto_key:
        return card.key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::duplicate:
        card.duplicate();
        return 1;
    case WMMessage::action:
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
    case MBMessage::show_record:
        if (card)
            card->show_record(static_cast<std::int32_t>(parameter));
        return 0;
    default:
        return MBDefaultClassProc(member, message, parameter, data);
    }
}

}
