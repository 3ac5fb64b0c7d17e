// The switches of the program's configuration, by name.
#pragma once

#include "norvo/session/configuration.h"

namespace norvo {

using ProgramOption = Bit<Configuration>;

// The option itself carries both the field and the mask, so a caller passes just the name.
bool is_on(const ProgramOption& option);
void turn(const ProgramOption& option, bool on);

namespace program_option {

// Menus and windows
inline constexpr ProgramOption ledger_menu {configuration::menu_mask, module_bit::ledger};
// This mask and the one before come from module_bit, while the next two are plain numbers in the
// same field. A change to module_bit must therefore stay clear of 0x80 and 0x400.
inline constexpr ProgramOption trade_menus {configuration::menu_mask, module_bit::trade};
inline constexpr ProgramOption retail {configuration::menu_mask, 0x80};
inline constexpr ProgramOption supplier_link {configuration::menu_mask, 0x400};
// Options of one field are separate bits and can be on together: this one with lists_begin_at_last
// gives 0x1 + 0x4 = 0x5.
inline constexpr ProgramOption forget_places {configuration::lists, 0x1};
inline constexpr ProgramOption list_follows_card {configuration::lists, 0x2};
inline constexpr ProgramOption lists_begin_at_last {configuration::lists, 0x4};

// Prints
inline constexpr ProgramOption asks_for_layouts {configuration::print_options, 0x8000};
// The names for this field begin at 0x2. That 0x1 has no name here doesn't show that it is free.
inline constexpr ProgramOption upright_registers {configuration::accounting_prints, 0x2};
inline constexpr ProgramOption whole_lire {configuration::accounting_prints, 0x4};
inline constexpr ProgramOption register_totals {configuration::accounting_prints, 0x8};
inline constexpr ProgramOption numbers_statutory_pages {configuration::accounting_prints, 0x10};
inline constexpr ProgramOption statistics_with_vat {configuration::statistics, 0x1};

// Articles and documents
inline constexpr ProgramOption catalogue_prices_with_vat {configuration::article_prices, 0x1};
// Has its own bit beside catalogue_prices_with_vat, so either can be on without the other; both
// give 0x3.
inline constexpr ProgramOption sale_prices_with_vat {configuration::article_prices, 0x2};
inline constexpr ProgramOption cancels_rest_of_document {configuration::documents, 0x1};
inline constexpr ProgramOption bold_references {configuration::documents, 0x2};
inline constexpr ProgramOption free_goods_keep_amounts {configuration::documents, 0x4};
inline constexpr ProgramOption row_prices_with_vat {configuration::documents, 0x8};
// A value of 0x15 in this field is 0x1 + 0x4 + 0x10: cancels_rest_of_document,
// free_goods_keep_amounts and this one.
inline constexpr ProgramOption older_electronic_invoice {configuration::documents, 0x10};
inline constexpr ProgramOption offers_alternatives {configuration::row_options, 0x1};

inline constexpr ProgramOption receipts_move_goods {configuration::till, 0x2};

// Variants that single firms asked for
inline constexpr ProgramOption area_rows {configuration::variants, 0x40};
inline constexpr ProgramOption reseller {configuration::variants, 0x100};
inline constexpr ProgramOption evaded_rows_stay_editable {configuration::variants, 0x200};
inline constexpr ProgramOption codes_by_producer {configuration::variants, 0x1000};
inline constexpr ProgramOption extra_command_key {configuration::variants, 0x4000};
// A second field, in which the same numbers mean other options than in variants: 0x100 is reseller
// there but reports_to_distributor here, and 0x1000 is codes_by_producer there but nightly_books
// here. A mask is worth nothing without its field.
inline constexpr ProgramOption reorders_by_deposit {configuration::more_variants, 0x8};
inline constexpr ProgramOption supplier_service {configuration::more_variants, 0x10};
inline constexpr ProgramOption expenses_at_old_rate {configuration::more_variants, 0x20};
inline constexpr ProgramOption reports_to_distributor {configuration::more_variants, 0x100};
// Stands out of numeric order, below the 0x100 before it. Look through the whole list before
// giving a new option a mask, as two options with one mask would switch each other.
inline constexpr ProgramOption amounts_typed_with_vat {configuration::more_variants, 0x80};
inline constexpr ProgramOption price_updates_class {configuration::more_variants, 0x400};
inline constexpr ProgramOption kit_priced_as_one {configuration::more_variants, 0x800};
inline constexpr ProgramOption nightly_books {configuration::more_variants, 0x1000};
inline constexpr ProgramOption agent_required {configuration::more_variants, 0x4000};
inline constexpr ProgramOption finds_anywhere {configuration::more_variants, 0x8000};
// From here on the masks need more than 16 bits: 0x20000 is bit 17. Copying the field into a
// 16-bit word would lose this option, picks_by_location and last_prices.
inline constexpr ProgramOption dates_from_purchases {configuration::more_variants, 0x20000};
inline constexpr ProgramOption picks_by_location {configuration::more_variants, 0x80000};
inline constexpr ProgramOption last_prices {configuration::more_variants, 0x100000};

}

// The shell stores the configuration and lets the menus follow it.
inline Result (*apply_configuration)() = nullptr;

}
