// What the program's configuration says about documents and orders.
#pragma once

#include "norvo/session/configuration.h"

namespace norvo {

// A switch is a word of the configuration and the mask of its bit there. The constants below hold
// only these two, so making one reads nothing and they can be constexpr.
struct TradeOption {
    Field word;
    std::int32_t mask;

    // Looks the word up when it is asked, so no answer is stored here. One bit is enough: with a
    // mask of 0x6, either 0x2 or 0x4 in the word would turn it on.
    bool is_on() const { return (configured(word) & mask) != 0; }
};

namespace trade_option {
inline constexpr TradeOption whole_lire {configuration::currency_options, 0x4};
inline constexpr TradeOption gifts_keep_amounts {configuration::sales_options, 0x4};
inline constexpr TradeOption prices_typed_with_vat {configuration::sales_options, 0x8};
inline constexpr TradeOption alternative_articles {configuration::article_options, 0x1};

// Variants that single firms asked for
inline constexpr TradeOption area_rows {configuration::variants, 0x40};
inline constexpr TradeOption reseller {configuration::variants, 0x100};
inline constexpr TradeOption confirmed_stays_editable {configuration::variants, 0x200};
inline constexpr TradeOption unlocks_cost {configuration::variants, 0x4000};
inline constexpr TradeOption expenses_at_old_rate {configuration::more_variants, 0x20};
inline constexpr TradeOption price_updates_class {configuration::more_variants, 0x400};
inline constexpr TradeOption kit_priced_as_one {configuration::more_variants, 0x800};
inline constexpr TradeOption agent_required {configuration::more_variants, 0x4000};
inline constexpr TradeOption last_prices {configuration::more_variants, 0x100000};
}

}
