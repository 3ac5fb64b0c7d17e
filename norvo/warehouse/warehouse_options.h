// What the program's configuration says about articles and movements, beside the options of documents.
#pragma once

#include "norvo/trade/trade_options.h"

namespace norvo::trade_option {

inline constexpr Field typed_prices {0, 66, 2, item_type::integer};
inline constexpr Field printed_values {0, 68, 2, item_type::integer};

inline constexpr TradeOption retail {configuration::menu_mask, 0x80};
inline constexpr TradeOption catalogue_prices_with_vat {typed_prices, 0x1};
inline constexpr TradeOption sale_prices_with_vat {typed_prices, 0x2};
inline constexpr TradeOption prints_values_with_vat {printed_values, 0x1};
inline constexpr TradeOption codes_by_producer {configuration::variants, 0x1000};
inline constexpr TradeOption service_codes {configuration::more_variants, 0x10};

}
