// The program's configuration: what is switched on, how often it looks, how much it shows. One record, stored
// with the settings; the program's dictionary holds the one that everybody begins with.
#pragma once

#include "kt4/base/field.h"
#include "kt4/base/record.h"
#include "kt4/files/store.h"

#include <array>
#include <cstdint>
#include <vector>

namespace norvo {

inline constexpr std::size_t configuration_length = 1432;
extern std::array<std::byte, configuration_length> conf_pgm;

namespace configuration {
inline constexpr Field version {0, 0, 4, item_type::integer};
inline constexpr Field reminds_of_backup {0, 54, 2, item_type::integer};
inline constexpr Field reminder_days {0, 56, 2, item_type::integer};
inline constexpr Field menu_mask {0, 58, 2, item_type::integer};
inline constexpr Field modules {0, 88, 2, item_type::integer};  // that this installation has
inline constexpr Field currency_options {0, 64, 2, item_type::integer};
inline constexpr Field sales_options {0, 72, 2, item_type::integer};
inline constexpr Field article_options {0, 190, 2, item_type::integer};
inline constexpr Field variants {id("FLGS"), 112, 2, item_type::integer};
inline constexpr Field status_seconds {0, 118, 2, item_type::integer};
inline constexpr Field lists {0, 202, 2, item_type::integer};
inline constexpr Field more_variants {id("FLG2"), 1428, 4, item_type::integer};
}

std::int32_t configured(const Field& setting);
void configure(const Field& setting, std::int32_t value);

namespace module_bit {  // of configuration::menu_mask
inline constexpr std::int32_t ledger = 1;
inline constexpr std::int32_t trade = 2;
inline constexpr std::int32_t lots = 0x800;
}

namespace list_option {  // of configuration::lists
inline constexpr std::int32_t forget_places = 1;
inline constexpr std::int32_t lists_begin_at_last = 4;
}

void init_confpgm();
void velto_sa_validate_conf_pgm();  // what lies out of its range becomes what it was at first
Result save_confpgm(SRResFile& settings);
// Answers below 0 when nothing usable is stored there; the record then stays as it was.
Result restore_confpgm(const SRResFile& settings);

// What the database's client and server know of it.
std::vector<std::byte> convert_CPGMtoCLCP();
std::vector<std::byte> convert_CPGMtoSRCP();

}
