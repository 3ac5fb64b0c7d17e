// What must hold in the ledger at any time, worked out from its rows and not by the program.
#pragma once

#include "database/postings/ledger.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "records/TBRV.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <vector>

namespace norvo {

// A closed year's totals stay beside those of the next one, its entries don't.
using Years = std::vector<std::size_t>;
// The values are indices into the totals of each account and party, and also tell apart the sums
// worked out below.
inline const Years both_years {database::current_totals, database::previous_totals};
inline const Years year_after_closing {database::current_totals};

// Adds up all rows once, by account and year, then compares the sums with the balances kept on the
// accounts and parties. An account without rows must have a balance of zero.
inline void expect_balances_of_rows(const Years& years = both_years)
{
    std::map<std::pair<std::string, std::size_t>, rules::Dec> sums;
    rules::Dec imbalance;
    for (const auto& row : scan(DBRN::by_entry())) {
        const std::size_t year
            = row[DBRN::previous_year] ? database::previous_totals : database::current_totals;
        const auto count = [&](const std::string& account, const rules::Dec& amount) {
            // A party's amount also goes to a summary account: "F7" counts in 23.01.001, "C12" in
            // 11.01.001, and a customer without a digit in second place in 11.01.005. For other
            // accounts "#" takes the second amount, which keeps the loop free of a special case.
            const char* summary = account[0] == 'F' ? "23.01.001"
                : is_digit(account[1])              ? "11.01.001"
                                                    : "11.01.005";
            for (const std::string& code :
                {account, std::string(database::is_party(account) ? summary : "#")})
                sums[{code, year}] = sums[{code, year}] + amount;
            // Once for each side of a row and not for each code, or a party's amounts would count
            // double.
            imbalance = imbalance + amount;
        };
        count(row[DBRN::debit_account], row[DBRN::debit]);
        // Credit counts as negative, so a row with 100 on both sides leaves the imbalance at zero.
        count(row[DBRN::credit_account], -row[DBRN::credit]);
    }
    EXPECT_EQ(imbalance.sign(), 0);
    for (const std::size_t year : years) {
        const auto expect = [&](const std::string& code, const rules::Dec& kept) {
            EXPECT_EQ((kept - sums[{code, year}]).at(2).text(), "0,00") << code << " of year " << year;
        };
        for (const auto& account : scan(DBSK::by_code()))
            expect(account[DBSK::PCCD], account[DBSK::totals[year]][DBSK::Totals::balance]);
        for (const auto& party : scan(DBCF::by_code()))
            expect(party[DBCF::CFCD], party[DBCF::totals[year]][DBCF::Totals::balance]);
    }
}

// Of the parties with a number: the fixed customers' mirror entries open no items.
inline void expect_items_of_balances(const Years& years = both_years)
{
    for (const auto& party : scan(DBCF::by_code())) {
        const std::string code = party[DBCF::CFCD];
        // "C12" is checked, a code with a letter in second place is not.
        if (!is_digit(code[1]))
            continue;
        rules::Dec open;
        for (const auto& item : scan(DBPA::by_document(code)))
            open = open + item[DBPA::balance].euro;
        rules::Dec owed;
        for (const std::size_t year : years)
            owed = owed + party[DBCF::totals[year]][DBCF::Totals::balance];
        // Balances are debit less credit: a supplier owed 100 stands at -100 but has open items of
        // 100, so the sign is turned for all but customers.
        EXPECT_EQ(open.at(2).text(), (code[0] == 'C' ? owed : -owed).at(2).text()) << code;
        // The total kept on the party's card must agree with its items too.
        EXPECT_EQ(open.at(2).text(), party[DBCF::open_items].euro.at(2).text()) << code;
    }
}

// Within a register no protocol number may occur twice or lie above the last one noted there. Gaps
// are not looked for.
inline void expect_protocols_once()
{
    for (const auto& vat_register : scan(TBRV::by_code())) {
        // New for each register, since two registers may use the same number.
        std::set<std::int32_t> given;
        for (const auto& entry : scan(DBPN::by_register(vat_register[TBRV::RVCD]))) {
            EXPECT_TRUE(given.insert(entry[DBPN::protocol]).second);
            EXPECT_LE(entry[DBPN::protocol], vat_register[TBRV::last_protocol]);
        }
    }
}

}
