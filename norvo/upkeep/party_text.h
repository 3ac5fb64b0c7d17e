// Customers and suppliers as other programs list them: with their account as an IBAN, which the card keeps in
// parts, and with names in one line. Texts are in the program's characters.
#pragma once

#include "database/records.h"
#include "norvo/cards/card_record.h"
#include "records/DBCF.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// The account that the text names, without its blanks; empty when it is none or only a number at a bank.
std::string iban_in(std::string_view text);

// Its parts go to their fields. A bank that the directory doesn't have is added to it. Answers a warning, and
// then the account stays out, or 0.
std::int32_t take_iban(RecordRef<DBCF::Stored> party, const std::string& iban, Writing pass);

// A name that is longer than its field goes on in the `second` one, unless that has a text of its own, here
// or in the stored card. Answers a warning when some of it is lost, or 0.
std::int32_t take_long_name(std::span<std::byte> record, ConstBytes stored, const Field& first,
    const Field& second, std::string_view name);

}
