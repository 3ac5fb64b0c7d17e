// The switches of the program's configuration that people set in its panel, by name.
#pragma once

#include "norvo/session/configuration.h"
#include "rules/record.h"

namespace norvo {

struct Configuration;
using ProgramOption = Bit<Configuration>;

inline bool is_on(const ProgramOption& option)
{
    return static_cast<std::uint32_t>(configured(option.word)) & option.mask;
}

namespace configuration {
inline constexpr Field print_options {0, 52, 2, item_type::integer};
inline constexpr Field accounting_prints {0, 64, 2, item_type::integer};
inline constexpr Field article_prices {0, 66, 2, item_type::integer};
inline constexpr Field statistics {0, 68, 2, item_type::integer};
inline constexpr Field invoices_unprinted {0, 70, 2, item_type::integer};  // transport documents
inline constexpr Field documents {0, 72, 2, item_type::integer};
inline constexpr Field label_printer {0, 74, 2, item_type::integer};  // 1 of pages, 2 EZPL, 3 EPL2
inline constexpr Field label_port {0, 76, 2, item_type::integer};
inline constexpr Field style_for_each_orientation {0, 86, 2, item_type::integer};
inline constexpr Field most_clients {0, 92, 2, item_type::integer};
inline constexpr Field most_servers {0, 102, 2, item_type::integer};  // that a search lists
inline constexpr Field connecting_seconds {0, 124, 2, item_type::integer};
inline constexpr Field pool_size {0, 134, 4, item_type::integer};
inline constexpr Field most_locks {0, 144, 4, item_type::integer};  // of one client
inline constexpr Field silent_seconds_in_transaction {0, 152, 2, item_type::integer};
inline constexpr Field silent_seconds {0, 154, 2, item_type::integer};
inline constexpr Field open_to_network {0, 178, 2, item_type::integer};
inline constexpr Field server_address {0, 114, 4, item_type::integer};  // 0 = it is looked for
inline constexpr Field server_port {0, 184, 4, item_type::integer};     // 0 = the usual one
inline constexpr Field row_options {0, 190, 2, item_type::integer};
}

namespace program_option {
inline constexpr ProgramOption asks_for_layouts {configuration::print_options, 0x8000};
inline constexpr ProgramOption upright_registers {configuration::accounting_prints, 0x2};
inline constexpr ProgramOption whole_lire {configuration::accounting_prints, 0x4};
inline constexpr ProgramOption register_totals {configuration::accounting_prints, 0x8};
inline constexpr ProgramOption numbers_statutory_pages {configuration::accounting_prints, 0x10};
inline constexpr ProgramOption catalogue_prices_with_vat {configuration::article_prices, 0x1};
inline constexpr ProgramOption sale_prices_with_vat {configuration::article_prices, 0x2};
inline constexpr ProgramOption statistics_with_vat {configuration::statistics, 0x1};
inline constexpr ProgramOption cancels_rest_of_document {configuration::documents, 0x1};
inline constexpr ProgramOption bold_references {configuration::documents, 0x2};
inline constexpr ProgramOption free_goods_keep_amounts {configuration::documents, 0x4};
inline constexpr ProgramOption row_prices_with_vat {configuration::documents, 0x8};
inline constexpr ProgramOption older_electronic_invoice {configuration::documents, 0x10};
inline constexpr ProgramOption offers_alternatives {configuration::row_options, 0x1};
inline constexpr ProgramOption area_rows {configuration::variants, 0x40};
inline constexpr ProgramOption evaded_rows_stay_editable {configuration::variants, 0x200};
inline constexpr ProgramOption extra_command_key {configuration::variants, 0x4000};
}

// The shell stores the configuration and lets the menus follow it.
inline Result (*apply_configuration)() = nullptr;

}
