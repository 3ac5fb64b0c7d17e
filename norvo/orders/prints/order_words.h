// Words that the orders' prints share.
#pragma once

#include "norvo/trade/trade_fields.h"

namespace norvo {

std::string titled(std::string_view title, const std::string& value);  // nothing without a value
std::string order_in_words(std::int32_t internal_number, TradeHead order);
std::string terms_in_words(TradeHead order);  // payment, discount, currency and who transports

}
