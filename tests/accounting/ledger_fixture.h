// Emilia Forniture's books, and short ways to write entries into them and to read what they posted.
#pragma once

#include "database/postings/ledger.h"
#include "database/records.h"
#include "norvo/accounting/journal_entry.h"
#include "rules/money.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {

inline rules::Dec euro(std::string_view amount)
{
    return rules::Dec::typed(amount);
}

inline DayNumber march(int day)
{
    return Kt2ToDate(2026, 3, day);
}

// The builders invoice, transfer and deposit_taken_off fill a JournalEntry in memory, and nothing
// is posted until written stores it. The functions posted, balance and item_balance read the
// database each time, so they show what was stored and not what the test holds.
class Ledger : public Cards {
protected:
    static constexpr const char* customer = "C00002";
    static constexpr const char* supplier = "F00004";
    static constexpr const char* bank = "14.01.001";
    static constexpr const char* purchases = "30.01.001";
    static constexpr const char* sales = "40.01.001";

    explicit Ledger(const std::string& seed = "emilia")
        : Cards(seed)
    {
    }

    // The rate comes from the first two characters of the code: "22D4" counts as 22, and 5000
    // gives 1100.00 of VAT. The rest of the code plays no part in that amount.
    static VatRow line(std::string account, std::string_view taxable, std::string code)
    {
        const rules::Dec rate = euro(code.substr(0, 2));
        return {account, euro(taxable), code, rules::vat_on(rate, euro(taxable), rules::Currency::euro)};
    }
    static JournalEntry invoice(std::string_view reason, std::string party, std::string_view document,
        std::vector<VatRow> rows, int type = DBPN::invoice)
    {
        JournalEntry entry = new_entry(type, reason, march(15));
        entry.head.set(DBPN::document, document);
        entry.party = party;
        entry.vat_rows = rows;
        return entry;
    }
    // A single row carries both accounts and the same amount on either side, so a test that
    // changes the amount has to change debit and credit together.
    static JournalEntry transfer(std::string_view reason, std::string debited, std::string credited,
        std::string item, std::string_view amount)
    {
        JournalEntry entry = new_entry(DBPN::general, reason, march(20));
        entry.rows = {{debited, credited, item, euro(amount), euro(amount)}};
        return entry;
    }
    // By hand: what stands on his account pays the item.
    static JournalEntry deposit_taken_off(
        const std::string& party, const std::string& item, std::string_view amount)
    {
        // Each row has the party on one side and "#" on the other. For F00004 and item 2612 the
        // debit names the item and the credit names none; for a customer the item goes with the
        // credit instead.
        JournalEntry entry = new_entry(DBPN::general, "COMP", march(20));
        const bool sells = party.starts_with('C');
        entry.rows = {{party, "#", sells ? "" : item, euro(amount), {}, {}},
            {"#", party, sells ? item : "", {}, euro(amount), {}}};
        return entry;
    }
    // Works on a copy, so the caller must take the returned entry to have what writing filled in,
    // such as the number that later corrections and deletions rely on.
    static JournalEntry written(JournalEntry entry)
    {
        EXPECT_GT(write_entry(entry).code, 0);
        return entry;
    }
    // Rows go before their head, since they are found by the number that the head holds.
    static void remove_all_entries()  // as the closing of their year does
    {
        for (const auto& entry : scan(DBPN::by_number())) {
            for (const auto& row : scan(DBRN::by_entry(entry[DBPN::number])))
                ASSERT_TRUE(ZRTKillArchFromRecID(DBRN::code, row.id).ok());
            ASSERT_TRUE(ZRTKillArchFromRecID(DBPN::code, entry.id).ok());
        }
    }

    // Fixes two decimals and puts a point for the decimal comma, so that expectations read
    // "850.00".
    static std::string shown(const rules::Dec& amount)
    {
        std::string text = amount.at(2).text();
        std::ranges::replace(text, ',', '.');
        return text;
    }
    // Its stored rows, a side each: "D 30.01.001 100.00, C F00004 100.00".
    static std::string posted(std::int32_t entry)
    {
        std::string sides;
        for (const auto& row : scan(DBRN::by_entry(entry))) {
            if (row[DBRN::debit_account] != database::other_rows)
                sides += ", D " + row[DBRN::debit_account] + ' ' + shown(row[DBRN::debit]);
            if (row[DBRN::credit_account] != database::other_rows)
                sides += ", C " + row[DBRN::credit_account] + ' ' + shown(row[DBRN::credit]);
        }
        // Each side was added with ", " before it, so the first two characters are dropped. The
        // min keeps the start within an empty text, where substr would otherwise throw.
        return sides.substr(std::min<std::size_t>(2, sides.size()));
    }
    static std::string balance(std::string_view code, std::size_t totals = database::current_totals)
    {
        return shown(database::is_party(code)
                ? find_record(DBCF::by_code(code))[DBCF::totals[totals]][DBCF::Totals::balance]
                : find_record(DBSK::by_code(code))[DBSK::totals[totals]][DBSK::Totals::balance]);
    }
    // The answer "none" tells a missing item from one that is there with a balance of 0.00.
    static std::string item_balance(std::string_view party, std::string_view reference)
    {
        const auto item = find_record(database::item_key(party, reference));
        return item ? shown(item[DBPA::balance].euro) : "none";
    }
};

}
