// The program's configuration: what is switched on, how often it looks, how much it shows. One record, stored
// with the settings; the program's dictionary holds the one that everybody begins with.
#pragma once

#include "kt4/base/record.h"
#include "kt4/files/store.h"
#include "rules/record.h"

#include <array>
#include <cstdint>
#include <vector>

namespace norvo {

inline constexpr std::size_t configuration_length = 1432;
extern std::array<std::byte, configuration_length> conf_pgm;

struct Configuration;
using Setting = TypedField<Configuration, std::int32_t>;

// Its numbers. The switches in them are named in program_options.h.
namespace configuration {
inline constexpr Setting version {{0, 0, 4, item_type::integer}};
inline constexpr Setting print_options {{0, 52, 2, item_type::integer}};
inline constexpr Setting reminds_of_backup {{0, 54, 2, item_type::integer}};
inline constexpr Setting reminder_days {{0, 56, 2, item_type::integer}};
inline constexpr Setting menu_mask {{0, 58, 2, item_type::integer}};
inline constexpr Setting accounting_prints {{0, 64, 2, item_type::integer}};
inline constexpr Setting article_prices {{0, 66, 2, item_type::integer}};
inline constexpr Setting statistics {{0, 68, 2, item_type::integer}};
inline constexpr Setting invoices_unprinted {{0, 70, 2, item_type::integer}};  // transport documents
inline constexpr Setting documents {{0, 72, 2, item_type::integer}};
inline constexpr Setting label_printer {{0, 74, 2, item_type::integer}};  // 1 of pages, 2 EZPL, 3 EPL2
inline constexpr Setting label_port {{0, 76, 2, item_type::integer}};
inline constexpr Setting till {{0, 80, 2, item_type::integer}};
inline constexpr Setting style_for_each_orientation {{0, 86, 2, item_type::integer}};
inline constexpr Setting modules {{0, 88, 2, item_type::integer}};  // that this installation has
inline constexpr Setting most_clients {{0, 92, 2, item_type::integer}};
inline constexpr Setting most_servers {{0, 102, 2, item_type::integer}};  // that a search lists
inline constexpr Setting variants {{id("FLGS"), 112, 2, item_type::integer}};
inline constexpr Setting server_address {{0, 114, 4, item_type::integer}};  // 0 = it is looked for
inline constexpr Setting status_seconds {{0, 118, 2, item_type::integer}};
inline constexpr Setting connecting_seconds {{0, 124, 2, item_type::integer}};
inline constexpr Setting pool_size {{0, 134, 4, item_type::integer}};
inline constexpr Setting most_locks {{0, 144, 4, item_type::integer}};  // of one client
inline constexpr Setting silent_seconds {{0, 154, 2, item_type::integer}};
inline constexpr Setting open_to_network {{0, 178, 2, item_type::integer}};
inline constexpr Setting server_port {{0, 184, 4, item_type::integer}};  // 0 = the usual one
inline constexpr Setting row_options {{0, 190, 2, item_type::integer}};
inline constexpr Setting lists {{0, 202, 2, item_type::integer}};
inline constexpr Setting more_variants {{id("FLG2"), 1428, 4, item_type::integer}};
}

std::int32_t configured(const Setting& setting);
void configure(const Setting& setting, std::int32_t value);

namespace module_bit {  // of configuration::menu_mask and configuration::modules
inline constexpr std::int32_t ledger = 1;
inline constexpr std::int32_t trade = 2;
inline constexpr std::int32_t lots = 0x800;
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
