/*
 * Draws the desk for the open archive, or for none, and runs the window in which the user changes
 * company or warehouse. What the desk says is built from the session and the company's record; a
 * tuple of the facts behind it is kept, so that follow_company_on_desk can be called often and
 * redraws only after a change. The window works on list places, which open_desk compares with
 * those from before and hands on to go_to_company or go_to_warehouse.
 */
#include "norvo/shell/desk.h"

#include "database/client.h"
#include "database/engine.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/files/keys.h"
#include "kt4/platform/desk_links.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/window.h"
#include "norvo/cards/form_values.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/field_text.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/shell/company.h"
#include "norvo/shell/login.h"
#include "norvo/shell/menus.h"

namespace norvo {

namespace {

struct Place {  // places in the two lists, from 1
    int company = 1;
    int warehouse = 1;
};

// Turns a place in the list into the company's number, which is the reference of its TBUT record;
// 0 when there is no such key.
int company_at(int place)
{
    KeyEntry entry;
    return ZRTGetKey(id("TBUT"), 1, key_nth, place, entry) < 0 ? 0 : BTGetReference(entry);
}

// Walks both lists until the session's own entry turns up. The last place isn't compared: with
// three companies and no match the answer is 3, and with an empty list it stays 1.
Place present_place()
{
    Place place;
    const auto companies = static_cast<int>(common_list(id("lazi")).size());
    // The session counts companies from 0, their references count from 1: company 0 is found at
    // the place whose reference is 1.
    while (place.company < companies && company_at(place.company) != zrt_udp.company + 1)
        ++place.company;
    const auto warehouses = static_cast<int>(common_list(id("lmag")).size());
    while (place.warehouse < warehouses && get_maga_ref(place.warehouse) != zrt_udp.warehouse)
        ++place.warehouse;
    return place;
}

}

// The last day itself still belongs to the year, and a company without a closing date is never
// over. The current year counts even while the session works on the previous one.
static bool year_is_over()
{
    const DayNumber last_day = company_record()[TBUT::UTFC];
    return last_day != 0 && today() > last_day;
}

// What the words of the desk and of the menus are made of.
static auto desk_facts()
{
    // A fact that newly enters the words must be added here too, or the desk keeps the old words
    // until something else in the tuple changes.
    return std::tuple(zrt_udp.company_record, zrt_udp.warehouse, zrt_udp.previous_year,
        common_list(id("lmag")), company_status()[SYST::previous_year_open], year_is_over());
}

static decltype(desk_facts()) facts_shown;

void follow_company_on_desk()
{
    // While no company is open nothing is compared, so closing has to be shown by calling
    // show_company_on_desk directly.
    if (!company_is_open() || facts_shown == desk_facts())
        return;
    show_company_on_desk();
    adaptmenus2fase();
}

// The command is captured by value because the link is chosen long after this call has returned;
// it then runs as if picked from the menu.
static platform::DeskLink link_to(std::string words, Code command)
{
    return {std::move(words), [command] { Prog_MenuExec({.item = command}); }};
}

// The archives in which this person works, in the order in which a firm begins.
static std::vector<platform::DeskLink> first_archives()
{
    // With both options on and all rights, DBCF, DBMG, DBDF, DBOR and DBPN fill the five. The
    // later ones move up only when an earlier one is missing or not permitted.
    constexpr std::size_t most = 5;
    std::vector<Code> codes {id("DBCF")};
    if (is_on(program_option::trade_menus))
        codes.insert(codes.end(), {id("DBMG"), id("DBDF"), id("DBOR")});
    if (is_on(program_option::ledger_menu))
        codes.push_back(id("DBPN"));
    // Asked a second time so that the ledger's archive comes before these three.
    if (is_on(program_option::trade_menus))
        codes.insert(codes.end(), {id("DBMV"), id("DBOF"), id("DBAQ")});
    std::vector<platform::DeskLink> links;
    for (const Code code : codes)
        if (const archinfo* archive = getnamedarchinfo(code);
            links.size() < most && archive && get_permission(code, right::any))
            links.push_back(link_to(std::string(archive->definition->name), archive->definition->menu));
    return links;
}

// What is typed before the new year is open counts in the old one.
static void greet_before_new_year(const std::string& name)
{
    const std::string year = std::to_string(calendar_date(company_record()[TBUT::UTFC]).year);
    const std::string way
        = company_status()[SYST::previous_year_open] ? "Chiudi prima quello precedente" : "Aprilo adesso";
    // Without this right the greeting still names the year, but neither the advice nor a link is
    // given.
    const bool may_open = get_permission(id("PNES"), right::any) != 0;
    platform::set_desk_greeting(name, MGetString(id("DSKE"), {year}) + (may_open ? ' ' + way : ""));
    platform::set_desk_links(
        may_open ? std::vector {link_to(way, id("PNES"))} : std::vector<platform::DeskLink>());
}

void show_company_on_desk()
{
    if (!company_is_open()) {
        // This branch leaves facts_shown as it was. If the same company is opened again with equal
        // facts, follow_company_on_desk sees no difference, so opening too needs a direct call.
        const bool holds = holds_the_archive();
        platform::set_desk_title("Norvo");
        platform::set_desk_status({}, {});
        platform::set_desk_greeting("Norvo", MGetString(holds ? id("DSK0") : id("DSKC")));
        platform::set_desk_links(holds ? std::vector {link_to("Apri un archivio", id("APRI")),
                                     link_to("Configurazione guidata", id("CRAR"))}
                                       : std::vector {link_to("Collegati al server", id("APRI"))});
        return;
    }
    // Taken before the early return for a year that is over, so that this greeting isn't drawn
    // anew at each call.
    facts_shown = desk_facts();
    std::string name = company_record()[TBUT::UTDE];
    if (name.empty())
        name = zrt_udp.archive_name;
    const DayNumber year_end = company_record()[zrt_udp.previous_year ? TBUT::UTFP : TBUT::UTFC];
    const std::vector<std::string> warehouses = common_list(id("lmag"));
    const std::string user = user_name();
    const bool is_copy = holds_the_archive() && database::open_archive_keeps_a_year();
    std::string facts
        = year_end ? "Esercizio " + std::to_string(calendar_date(year_end).year) : std::string();
    if (is_copy)
        add_to_list(facts, "Copia di un esercizio", "  ·  ");
    // A single warehouse goes without saying. With several, present_place stays between 1 and
    // their count, so the index is in range.
    if (warehouses.size() > 1)
        add_to_list(facts, warehouses[static_cast<std::size_t>(present_place().warehouse) - 1], "  ·  ");
    // The comparison gives 0 or 1, which drops one leading star: "*abc" is shown as "abc".
    add_to_list(facts, user.substr(user.starts_with('*')), "  ·  ");
    platform::set_desk_title(zrt_udp.archive_name + " – Norvo");
    platform::set_desk_status(name, facts);
    // A copy of a past year is over by nature, and its user isn't urged to open a new one.
    if (!is_copy && year_is_over())
        return greet_before_new_year(name);
    auto links = is_copy ? std::vector<platform::DeskLink>() : first_archives();
    std::string names;
    for (const platform::DeskLink& link : links)
        add_to_list(names, link.words, " · ");
    const std::string line = is_copy ? MGetString(id("DSKY"), {zrt_udp.archive_name})
        : links.empty()              ? MGetString(id("DSKL"))
                                     : MGetString(id("DSK1"), {names});
    platform::set_desk_greeting(name, line);
    // Moved only here, since the names and the line above are still read from the links.
    platform::set_desk_links(std::move(links));
}

// ---- The window that asks

namespace {

constexpr int desk_window = 1001;
constexpr Code desk_form = id("FM01");

// The fiscal year in words, and its days.
void refresh_esercizio(FormValues& shown)
{
    const bool previous = zrt_udp.previous_year;
    shown.set_text(id("ESER"), MGetString(previous ? id("PREC") : id("CORR")));
    shown.set_number(id("DINI"), company_record()[previous ? TBUT::UTIP : TBUT::UTIC]);
    shown.set_number(id("DFIN"), company_record()[previous ? TBUT::UTFP : TBUT::UTFC]);
}

// The warehouses in the list, and the year, are those of the company that is open.
void follow_chosen_company(FMDesc& form)
{
    FormValues shown(FMKt2Image(form), &form);
    const Place present = present_place();
    // The lists at hand belong to the open company. For another one the warehouse becomes 0, its
    // field is locked and the year is cleared; choosing the present company again brings them
    // back.
    const bool stays = shown.number(id("AZIE")) == present.company;
    shown.set_number(id("MAGA"), stays ? present.warehouse : 0);
    if (stays)
        refresh_esercizio(shown);
    else
        for (const Code field : {id("ESER"), id("DINI"), id("DFIN")})
            shown.clear(field);
    ignore(FMSetOpt(form, id("MAGA"), forms::field_flag::not_editable, !stays), "it is in the form");
}

std::int32_t DeskWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // The owner is the address of the local Place in open_desk, which outlives the window because
    // run_modal returns only after it has closed.
    Place& place = *reinterpret_cast<Place*>(record_owner(record));
    const FormHandle form = object_form(record, desk_form);
    FormValues values(form ? FMKt2Image(*form) : Kt2Image {});
    if (message == WMMessage::open_layout) {
        WMSetField(record, desk_form, [](FMDesc& changed, Code field, int phase, std::span<std::byte>) {
            if (phase > 0 && field == id("AZIE"))
                follow_chosen_company(changed);
            return 0;
        });
    } else if (message == WMMessage::set && form) {
        values.set_number(id("AZIE"), place.company);
        values.set_number(id("MAGA"), place.warehouse);
        refresh_esercizio(values);
        // Where company_limit isn't 0 the company can't be changed, and the focus goes to field 2
        // instead of 1.
        const bool has_choice = company_limit() == 0;
        ignore(
            FMSetOpt(*form, id("AZIE"), forms::field_flag::not_editable, !has_choice), "it is in the form");
        FMPrepareDisplay(*form);
        WM_Focus(window, record, desk_form, has_choice ? 1 : 2);
    } else if (message == WMMessage::action && object == id("butt")) {
        if (data == 2) {
            set_close_request(record, -1);
        } else if (form && WMGetWindow(window, record) <= 0) {
            // Written only once the window's values were accepted, so cancelling leaves the
            // caller's places untouched.
            place
                = {static_cast<int>(values.number(id("AZIE"))), static_cast<int>(values.number(id("MAGA")))};
            set_close_request(record, 1);
        }
    }
    return 0;
}

}

void open_desk()
{
    const Place before = present_place();
    Place place = before;
    int answer = 0;
    {
        // The block ends the modal menus before a company or warehouse is changed.
        const ModalMenus menus;
        answer = run_modal(open_modal({.descriptor = desk_window, .title = MGetString(id("DESK"))}, DeskWProc,
            reinterpret_cast<std::intptr_t>(&place)));
    }
    if (answer != 1)
        return;
    if (const int company = company_at(place.company); place.company != before.company && company > 0) {
        go_to_company(company);
        // A window may have refused to close, so the session is asked whether the change took
        // place. The second round starts from the new company's places and ends when no other
        // company is chosen.
        if (zrt_udp.company + 1 == company && common_list(id("lmag")).size() > 1)
            open_desk();  // now that its warehouses are known
    } else if (place.warehouse != before.warehouse) {
        // Takes the place as it is, whereas a company's place first had to become its number.
        go_to_warehouse(place.warehouse);
    }
}

}
