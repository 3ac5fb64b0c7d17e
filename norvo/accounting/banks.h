// Banks: the directory of their branches, and the accounts that the company has at them.
#pragma once

#include "norvo/cards/card.h"
#include "records/DBBA.h"
#include "rules/bank_account.h"

#include <optional>

namespace norvo {

// What coordinates need to know of a branch.
struct Branch {
    std::string code;
    std::string name;
    std::string country;
    std::string abi;
    std::string cab;
};

std::optional<Branch> find_branch(std::string_view code);
std::optional<Branch> look_for_banca_from_iban(std::string_view iban);  // the one with its numbers
// The first code from this one on that no branch has; none when the last characters are used up.
std::optional<std::string> get_first_good_bacd(std::string code);
// For the party's own bank, when the directory doesn't have it: C00012 proposes B00012.
std::string bank_code_for(std::string party);
Result add_branch(const Branch& branch);

void branch_rules(CardLogic&, Rules&);
// Files for the bank and an IBAN have five digits of an Italian branch's numbers: 3069 is typed, 03069 stands
// there, on its card or in its record. False: it has them.
template <class Bank> bool fill_coordinates(Bank& bank)
{
    bool is_filled = false;
    for (const auto& part : {DBBA::BAAB, DBBA::BACA}) {
        const std::string typed = bank[part];
        const std::string full = rules::full_branch_number(typed);
        if (bank[DBBA::BAPI] != "IT" || typed.size() >= full.size())
            continue;
        bank.set(part, full);
        is_filled = true;
    }
    return is_filled;
}
std::unique_ptr<CardLogic> new_company_bank();

}
