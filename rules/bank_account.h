// Italian bank coordinates: CIN, ABI, CAB and account make the BBAN; with country and check digits before it,
// the IBAN.
#pragma once

#include "records/DBBA.h"

#include <string>
#include <string_view>

namespace rules {

// The account in 12 characters, filled with zeros on the left, as the coordinates want it; a longer one keeps
// its beginning, and none stays blank.
std::string full_account(std::string_view account);
// An ABI or CAB in its five digits: 3069 is 03069.
std::string full_branch_number(std::string_view number);

// An Italian IBAN and its parts. Joined, each part keeps its place: blanks stand for what is missing.
struct Iban {
    std::string country;       // 2 characters
    std::string check_digits;  // 2
    std::string cin;           // 1
    std::string abi;           // 5
    std::string cab;           // 5
    std::string account;       // 12
};
inline constexpr std::size_t iban_length = 27;
Iban split_iban(std::string_view iban);
std::string joined(const Iban& parts);
// Its CIN and its check digits agree with the rest.
bool is_good_iban(std::string_view iban);
// Those that agree with the other parts; none where these are wrong.
std::string check_digits_of(Iban parts);
// With the CIN that its bank's numbers give. Check digits that are there follow as well: those of before
// would make a wrong IBAN.
Iban account_at(RecordView<DBBA::Stored> bank, const std::string& number, const std::string& digits);

// 22 characters: ABI, CAB, account. A shorter text gives a blank.
char calc_cin(std::string_view coordinates);
// 0 when the CIN agrees with the rest, else -1. The IBAN's country and check digits aren't looked at.
int check_bban(std::string_view bban);
int check_iban(std::string_view iban);

}
