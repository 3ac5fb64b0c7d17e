// For who reads many articles and nothing of their stock: in place of a warehouse it saves half of the reads.
//
//     for (const auto& article : scan(DBMG::by_code(), database::without_stock))
#pragma once

#include <cstdint>

namespace database {

inline constexpr std::int32_t without_stock = -1;

}
