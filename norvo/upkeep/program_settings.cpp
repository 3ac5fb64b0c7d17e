#include "norvo/upkeep/program_settings.h"

#include "common/upkeep.h"
#include "database/client.h"
#include "norvo/prints/job.h"
#include "norvo/session/program_options.h"
#include "norvo/upkeep/option_link.h"

#include <cstdio>
#include <optional>

namespace norvo {

using Options = XPRO::Options;
using Link = OptionLink<Options>;

// ---- An address on the network: four numbers, the first in the highest byte. None is 0.

static std::string address_text(std::uint32_t address)
{
    std::string text;
    for (int shift = 24; address && shift >= 0; shift -= 8)
        text += std::to_string(address >> shift & 0xFF) + (shift ? "." : "");
    return text;
}

static std::optional<std::uint32_t> address_of(const std::string& text)
{
    unsigned parts[4] {};
    std::sscanf(text.c_str(), "%3u.%3u.%3u.%3u", &parts[0], &parts[1], &parts[2], &parts[3]);
    const std::uint32_t address = parts[0] << 24 | parts[1] << 16 | parts[2] << 8 | parts[3];
    return address_text(address) == text ? std::optional(address) : std::nullopt;
}

// ---- Where each option is kept

// The whole words come first: some of their bits have a check box too.
static void link_general(const Link& link)
{
    using namespace configuration;
    link(&Options::variants, variants);
    link(&Options::more_variants, more_variants);
    link(&Options::ledger_menu, ProgramOption {menu_mask, module_bit::ledger});
    link(&Options::trade_menus, ProgramOption {menu_mask, module_bit::trade});
    link(&Options::forget_places, ProgramOption {lists, list_option::forget_places});
    link(&Options::lists_begin_at_last, ProgramOption {lists, list_option::lists_begin_at_last});
    link(&Options::reminds_of_backup, reminds_of_backup);
    link(&Options::reminder_days, reminder_days);
    link(&Options::invoices_unprinted, invoices_unprinted);
    link(&Options::style_for_each_orientation, style_for_each_orientation);
    link(&Options::label_printer, label_printer, {1, 2, 3});
    link(&Options::label_port, label_port);
    link(&Options::server_port, server_port);
    link(&Options::most_clients, most_clients);
    link(&Options::status_seconds, status_seconds);
    link.by_hand(&Options::server_address,
        address_text(static_cast<std::uint32_t>(configured(server_address))), [](const std::string& text) {
            configure(server_address, static_cast<std::int32_t>(address_of(text).value_or(0)));
        });
}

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
    link_all(Link(conf_pgm, options));
}

void ProgramSettings::grey()
{
    enable(options.reminder_days, options.reminds_of_backup);
    enable(options.label_port, options.label_printer != XPRO::LabelPrinter::pages);
    enable({options.variants, options.more_variants}, unlocked());
}

Refusal ProgramSettings::check()
{
    if (!options.ledger_menu && !options.trade_menus && (saved.ledger_menu || saved.trade_menus))
        return {refusal::no_menu_left, options.trade_menus};
    if (!address_of(options.server_address))
        return {refusal::no_address, options.server_address};
    static constexpr struct {
        std::int32_t Options::*option;
        int least;
        int most;
    } limits[] = {{&Options::reminder_days, 1, 365}, {&Options::label_port, 1, 99},
        {&Options::server_port, 0, 65534}, {&Options::most_clients, 1, 128},
        {&Options::status_seconds, 1, 30000}};
    for (const auto& [option, least, most] : limits)
        if (is_outside(option, least, most))
            return {refusal::outside_limits, options.*option};
    return {};
}

// What can't be saved is in force for this run all the same.
Result ProgramSettings::store(const Options& wanted)
{
    link_all(Link(conf_pgm, wanted, saved));
    const Result applied = apply_configuration ? apply_configuration() : Result(0);
    if (wanted.most_clients != saved.most_clients)
        say_outcome(MGetString(id("SSRS")));
    return applied;
}

}
