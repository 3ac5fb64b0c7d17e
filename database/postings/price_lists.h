// The price lists that are made of another price follow it, whoever writes that: an article's card, a sheet,
// a job, another installation. What was typed in them stays: see rules/price_lists.h.
#pragma once

#include "database/keys.h"

namespace database {

struct Call;

// Before somebody writes a listed price: one that he changes is his own, until he leaves it blank.
void tell_typed_price(ConstBytes before, std::span<std::byte> now);
// After the write of any record. A new one has nothing before.
void follow_price_lists(const Call& call, ConstBytes before, ConstBytes now);

}
