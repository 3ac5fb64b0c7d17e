/*
 * Carries the options of this installation between the places that keep them and a panel. A single
 * list of links serves both ways: loading gives it the panel's options to fill, storing gives it
 * the wanted ones beside the saved ones. Printers and texts are kept elsewhere, so each has its
 * own pair for loading and storing. Between the two, grey keeps fields that depend on each other
 * in step, and check refuses what can't be kept and splits a typed port from its address, which
 * store relies on.
 */
#include "norvo/upkeep/program_settings.h"

#include "common/errors.h"
#include "common/network.h"
#include "common/upkeep.h"
#include "database/client.h"
#include "database/network/meeting.h"
#include "kt4/platform/desktop.h"
#include "kt4/platform/program_fonts.h"
#include "norvo/prints/job.h"
#include "norvo/prints/page_styles.h"
#include "norvo/prints/printers.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/program_options.h"
#include "norvo/upkeep/option_link.h"
#include "panels/XAZI.h"

#include <charconv>
#include <cstdio>
#include <filesystem>
#include <optional>

namespace norvo {

using Options = XPRO::Options;
using Link = OptionLink<Options>;

// ---- An address on the network: four numbers, the first in the highest byte. None is 0.

static std::string address_text(std::uint32_t address)
{
    return address ? database::address_text(address) : "";
}

static std::optional<std::uint32_t> address_of(const std::string& text)
{
    unsigned parts[4] {};
    // Numbers that the text lacks stay 0 from the initialisation, so the result of sscanf needn't
    // be looked at: the comparison below finds them.
    std::sscanf(text.c_str(), "%3u.%3u.%3u.%3u", &parts[0], &parts[1], &parts[2], &parts[3]);
    const std::uint32_t address = parts[0] << 24 | parts[1] << 16 | parts[2] << 8 | parts[3];
    return address_text(address) == text ? std::optional(address) : std::nullopt;
}

// "192.168.1.10:1133" is what the server shows to who asks for its address: its port has a field of its own.
static void take_port_apart(Options& options)
{
    // This is a reference to the option itself, so the text may be cut only when nothing more has
    // to be read from it.
    const std::string& typed = options.server_address;
    const std::size_t colon = typed.find(':');
    int port = 0;
    const char* const end = typed.data() + typed.size();
    if (colon == typed.npos || !address_of(typed.substr(0, colon))
        || std::from_chars(&typed[colon] + 1, end, port) != std::from_chars_result {end, {}})
        return;
    options.server_port = port;
    options.server_address.resize(colon);
}

// ---- Where each option is kept

static constexpr Setting fixed_font {{0, 1426, 2, item_type::integer}};
// A word of four bytes that holds several yes-or-no options; uses_modem is its bit 0x200.
static constexpr Setting till_options {{0, 324, 4, item_type::integer}};
static constexpr ProgramOption uses_modem {till_options, 0x200};

// Support knows them by their codes; most are only handed on to the archive and its clients.
namespace {

// The place of one number in the configuration, offset and length in bytes. The panel holds each
// as 32 bits, even where two bytes are kept: nrck takes 94 and 95, and tmfv begins at 96.
struct SupportValue {
    std::int32_t Options::*option;
    std::uint16_t offset;
    std::uint16_t length;
};

// Both link_general and grey walk this table, so a number added here is loaded, stored and hidden
// from ordinary users without another line.
constexpr SupportValue support_values[] = {{&Options::nrck, 94, 2}, {&Options::tmfv, 96, 2},
    {&Options::tmbd, 98, 2}, {&Options::tmst, 100, 2}, {&Options::mxse, 102, 2}, {&Options::mxco, 104, 2},
    {&Options::mchc, 106, 2}, {&Options::xjmd, 110, 2}, {&Options::variants, 112, 2},
    {&Options::tocn, 120, 2}, {&Options::rtcn, 122, 2}, {&Options::ntsk, 130, 4}, {&Options::posz, 134, 4},
    {&Options::nrpo, 138, 2}, {&Options::crsz, 140, 4}, {&Options::mxlk, 144, 4}, {&Options::mxlg, 148, 4},
    {&Options::rqde, 152, 2}, {&Options::mnkb, 156, 4}, {&Options::nrdt, 160, 2}, {&Options::rqtf, 162, 2},
    {&Options::alle, 180, 4}, {&Options::ctmo, 188, 2}, {&Options::pade, 196, 4},
    {&Options::more_variants, 1428, 4}};

}

// The whole words come first: some of their bits have a check box too.
static void link_general(const Link& link)
{
    using namespace configuration;
    // Stored after the check boxes, a whole word would put back the old state of a bit that a box
    // had just changed.
    for (const auto& [option, offset, length] : support_values)
        link(option, Field {0, offset, length, item_type::integer});
    link(&Options::ledger_menu, program_option::ledger_menu);
    link(&Options::trade_menus, program_option::trade_menus);
    link(&Options::forget_places, program_option::forget_places);
    link(&Options::list_follows_card, program_option::list_follows_card);
    link(&Options::lists_begin_at_last, program_option::lists_begin_at_last);
    link(&Options::reminds_of_backup, reminds_of_backup);
    link(&Options::reminder_days, reminder_days);
    link(&Options::invoices_unprinted, invoices_unprinted);
    link(&Options::style_for_each_orientation, style_for_each_orientation);
    link(&Options::label_printer, label_printer, {1, 2, 3});
    link(&Options::label_port, label_port);
    link(&Options::fixed_font, fixed_font, {2, 1, 4});
    // People know the port that the service listens on; it is kept as the one before it.
    const std::int32_t port_before = configured(server_port);
    // A kept 1132 is shown as 1133, and a typed 1133 is kept as 1132 again. 0 stands for no port
    // on both sides: it is shown without adding one, and max keeps it from becoming -1.
    link.by_hand(&Options::server_port, port_before > 0 ? port_before + 1 : 0,
        [](std::int32_t port) { configure(server_port, std::max(0, port - 1)); });
    link(&Options::open_to_network, open_to_network);
    link(&Options::most_clients, most_clients);
    link(&Options::connecting_seconds, connecting_seconds);
    link(&Options::silent_seconds, silent_seconds);
    link(&Options::status_seconds, status_seconds);
    link.by_hand(&Options::server_address,
        address_text(static_cast<std::uint32_t>(configured(server_address))), [](const std::string& text) {
            configure(server_address, static_cast<std::int32_t>(address_of(text).value_or(0)));
        });
}

// Called by load and by store alike, which keeps the two from drifting apart: an option linked
// here is read from the same place that it is written to.
static void link_all(const Link& link)
{
    using namespace program_option;
    link_general(link);
    link(&Options::row_prices_with_vat, row_prices_with_vat);
    link(&Options::area_rows, area_rows);
    link(&Options::offers_alternatives, offers_alternatives);
    link(&Options::free_goods_keep_amounts, free_goods_keep_amounts);
    link(&Options::evaded_rows_stay_editable, evaded_rows_stay_editable);
    link(&Options::extra_command_key, extra_command_key);
    link(&Options::receipts_move_goods, receipts_move_goods);
    link(&Options::older_electronic_invoice, older_electronic_invoice);
    link(&Options::catalogue_prices_with_vat, catalogue_prices_with_vat);
    link(&Options::sale_prices_with_vat, sale_prices_with_vat);
    link(&Options::statistics_with_vat, statistics_with_vat);
    link(&Options::asks_for_layouts, asks_for_layouts);
    link(&Options::cancels_rest_of_document, cancels_rest_of_document);
    link(&Options::bold_references, bold_references);
    link(&Options::upright_registers, upright_registers);
    link(&Options::register_totals, register_totals);
    link(&Options::numbers_statutory_pages, numbers_statutory_pages);
    link(&Options::whole_lire, whole_lire);
    link(&Options::uses_modem, uses_modem);
}

// ---- Texts, which are kept beside the record

static constexpr std::pair<std::string Options::*, Code> kept_texts[]
    = {{&Options::data_folder, id("path")}, {&Options::font_name, id("ffon")},
        {&Options::modem_number, id("nrte")}, {&Options::modem_start, id("inim")}};

// A font that the program knows is named by itself.
static void name_font(Options& options)
{
    // As grey calls this too, a name typed under `other` is overwritten as soon as a known font is
    // chosen, and it doesn't return with `other`.
    if (options.fixed_font != XPRO::FixedFont::other)
        options.font_name = options.fixed_font == XPRO::FixedFont::tresolo ? "Tresolo" : "Monaco";
}

static void load_texts(Options& options)
{
    for (const auto& [option, key] : kept_texts)
        options.*option = get_ctring_from_prefs(key);
    // This choice isn't kept itself: it follows from the folder. That is why grey empties the
    // folder for `own`; a path left there would bring `other` back at the next loading.
    options.archives = options.data_folder.empty() ? XPRO::Archives::own : XPRO::Archives::other;
    name_font(options);
}

// Writes the texts that differ, in the order of the table, and stops at the first failure: those
// before it are kept by then, those after it are not.
static Result store_texts(const Options& wanted, const Options& saved)
{
    for (const auto& [option, key] : kept_texts)
        if (wanted.*option != saved.*option)
            if (const Result kept = keep_text_in_prefs(key, wanted.*option); !kept.ok())
                return kept;
    return 0;
}

// ---- The four printers

namespace {

// Names the four fields of one printer as members of Options, so that one loop can serve all
// printers. Through in() they become a tuple, which is compared as a whole and taken apart again.
struct PrinterOptions {
    std::int32_t Options::*model;  // the page printer, then the character printers
    std::int32_t Options::*port;
    std::int32_t Options::*lines;
    bool Options::*wide;

    auto in(const Options& all) const { return std::tuple(all.*model, all.*port, all.*lines, all.*wide); }
};

// The first line in the list of models. A character printer with offset n in its own list is
// therefore choice n + 1 here.
constexpr int page_printer = 1;
constexpr int most_ports = 64;
constexpr PrinterOptions printers[printer_entries] = {
    {&Options::model1, &Options::port1, &Options::lines1, &Options::wide1},
    {&Options::model2, &Options::port2, &Options::lines2, &Options::wide2},
    {&Options::model3, &Options::port3, &Options::lines3, &Options::wide3},
    {&Options::model4, &Options::port4, &Options::lines4, &Options::wide4},
};

}

void ProgramSettings::load_printers()
{
    open_printer_lists();
    std::vector<std::string> models = common_list(id("lprd"));
    // The page printer goes in front of the models, which moves each of them down by one; the sums
    // with page_printer here and in store_printers rest on this.
    models.insert(models.begin(), def_desc_prntrtype({}));
    for (int choice = 1; const auto& [model, port, lines, wide] : printers) {
        const PrinterEntry entry = printer_entry(choice++);
        // A page printer gives 1, a direct printer with offset 3 gives 4. An offset below 1 is
        // raised to 1, so that a direct printer can't be taken for the page printer.
        options.*model = page_printer
            + (entry.is_page_printer ? 0 : std::max(1, get_offset_from_printerid(entry.direct_printer)));
        options.*port = std::max(1, entry.port);
        // An entry without a form length shows the usual number of lines instead of 0, which check
        // would refuse.
        options.*lines = entry.form_length ? decode_hmon(entry.form_length) : usual_form_lines;
        options.*wide = entry.is_wide;
        offer(options.*model, models);
        // One that is unplugged today stays chosen.
        std::vector<std::string> ports = common_list(id("lprp"));
        // With two ports in the list and port 5 kept, names for 3, 4 and 5 are added. The bound of
        // 64 keeps a senseless kept number from growing the list without end.
        while (std::ssize(ports) < std::min(options.*port, most_ports))
            ports.push_back(MGetString(id("PRpu"), {std::to_string(ports.size() + 1)}));
        offer(options.*port, std::move(ports));
    }
}

static void store_printers(const Options& wanted, const Options& saved)
{
    for (int choice = 1; choice <= printer_entries; ++choice) {
        const PrinterOptions& printer = printers[choice - 1];
        // An entry is written as a whole, so a difference in one of its four fields is enough to
        // write it, and without one it isn't touched.
        if (printer.in(wanted) == printer.in(saved))
            continue;
        const auto [model, port, lines, wide] = printer.in(wanted);
        set_printer_entry(choice,
            {model == page_printer, port, form_length_of(lines), wide,
                get_printerid_from_offset(model - page_printer)});
    }
}

// ---- The panel

// Without a company there is no user to ask a right of.
std::int32_t ProgramSettings::may_open()
{
    return !company_is_open() || permitted_from_id(Options::code, right::create) ? 0
                                                                                 : database::code::cancelled;
}

void ProgramSettings::load()
{
    // The links come before the texts: load_texts needs the fixed font that they bring in to name
    // it.
    link_all(Link(conf_pgm, options));
    load_printers();
    load_texts(options);
}

void ProgramSettings::grey()
{
    enable(options.reminder_days, options.reminds_of_backup);
    enable(options.label_port, options.label_printer != XPRO::LabelPrinter::pages);
    enable(options.data_folder, options.archives == XPRO::Archives::other);
    // The folder is asked for when the choice has changed, not at each pass through here. Whoever
    // gives no folder leaves the field empty, and check then refuses it as no folder.
    if (options.archives == XPRO::Archives::own)
        options.data_folder.clear();
    else if (changed(options.archives))
        options.data_folder = platform::ask_folder("Scegli il percorso:", program_folder()).value_or("");
    enable(options.font_name, options.fixed_font == XPRO::FixedFont::other);
    name_font(options);
    for (const SupportValue& value : support_values)
        show(options.*value.option, unlocked());
    // The same rule as for the numbers above; OptionPlace lets check boxes and texts stand in one
    // list.
    for (const OptionPlace& option : {OptionPlace(options.whole_lire), OptionPlace(options.uses_modem),
             OptionPlace(options.modem_number), OptionPlace(options.modem_start)})
        show(option, unlocked());
    enable({options.modem_number, options.modem_start}, options.uses_modem);
    // A port can be chosen for a character printer alone.
    for (const PrinterOptions& printer : printers)
        enable(options.*printer.port, options.*printer.model != page_printer);
}

// Answers with the first objection it meets, so the order counts: the port is taken apart before
// the address is judged and before the port's limits are tried.
Refusal ProgramSettings::check()
{
    // Refused when the last menu is being taken away; an installation that had neither before can
    // still save its other options.
    if (!options.ledger_menu && !options.trade_menus && (saved.ledger_menu || saved.trade_menus))
        return {refusal::no_menu_left, options.trade_menus};
    const bool is_other_folder
        = options.archives != saved.archives || options.data_folder != saved.data_folder;
    std::error_code unreadable;
    // A folder that hasn't changed isn't looked up, so one that is out of reach today doesn't
    // block the other options. With the error code the call doesn't throw: a path that can't be
    // read counts as no folder.
    if (options.archives == XPRO::Archives::other && is_other_folder
        && !std::filesystem::is_directory(options.data_folder, unreadable))
        return {refusal::no_such_folder, options.data_folder};
    if (options.font_name != saved.font_name && options.fixed_font == XPRO::FixedFont::other
        && !options.font_name.empty() && !WPU_font_name_exists(options.font_name))
        return {refusal::font_missing, options.font_name};
    take_port_apart(options);
    if (!address_of(options.server_address))
        return {refusal::no_address, options.server_address};
    static constexpr struct {
        std::int32_t Options::*option;
        int least;
        int most;
    } limits[] = {{&Options::reminder_days, 1, 365}, {&Options::label_port, 1, 99},
        {&Options::server_port, 0, 65535}, {&Options::most_clients, 1, 128},
        {&Options::status_seconds, 1, 30000}, {&Options::connecting_seconds, 1, 30000},
        {&Options::silent_seconds, 10, 30000}};
    for (const auto& [option, least, most] : limits)
        if (is_outside(option, least, most))
            return {refusal::outside_limits, options.*option};
    for (const PrinterOptions& printer : printers)
        if (is_outside(printer.lines, 1, 255))
            return {refusal::outside_limits, options.*printer.lines};
    // The warning stands last, as returning it earlier would hide a refusal. It is given when the
    // network is being opened, not at each later saving.
    if (options.open_to_network && !saved.open_to_network
        && (!company_is_open() || ZRTNeedsUserName() == passwords_off))
        return {warning::open_without_passwords, options.open_to_network};
    return {};
}

// Whoever begins to keep his accounts here misses his invoices in them.
static Result offer_to_post_documents()
{
    // The question is the last condition, so it is put only when posting is off and the user has
    // the right to turn it on. A no is a success, not a failure.
    if (!company_is_open() || company_status()[SYST::posts_to_accounts]
        || !get_permission(XAZI::Options::code, right::create)
        || !agreed(
            MGetString(text_id::SSPD, {company_record()[TBUT::UTDE]}), "&Falli passare", "&Lascia com'è"))
        return 0;
    // The status is read again before its flag is set, because it is written back from the
    // session's copy, which may have aged while the question stood open.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    company_status().set(SYST::posts_to_accounts);
    return ZRTWrite_Systatus(zrt_udp.status);
}

// What can't be saved is in force for this run all the same.
Result ProgramSettings::store(const Options& wanted)
{
    link_all(Link(conf_pgm, wanted, saved));
    store_printers(wanted, saved);
    velto_sa_validate_conf_pgm();
    Result kept = store_texts(wanted, saved);
    if (kept.ok() && !wanted.style_for_each_orientation && saved.style_for_each_orientation)
        kept = change_preferences(forget_styles_of_orientations);
    // Runs even when the texts couldn't be kept. Without a function to call, this counts as a
    // success.
    const Result applied = apply_configuration ? apply_configuration() : Result(0);
    if (wanted.most_clients != saved.most_clients)
        say_outcome(MGetString(id("SSRS")));
    // The earlier failure is the one reported; that of applying shows only if keeping went well.
    if (kept.ok())
        kept = applied;
    // The offer is made when the ledger menu has just been turned on and nothing failed, and its
    // own result then becomes the answer.
    return kept.ok() && wanted.ledger_menu && !saved.ledger_menu ? offer_to_post_documents() : kept;
}

}
