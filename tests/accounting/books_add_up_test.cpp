// Whatever entries of any reason two sessions save, change, copy and delete, the ledger adds up.
#include "ledger_fixture.h"

#include "database/protocol.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "tests/firm/ledger_audit.h"
#include "tests/prints/printed.h"

#include <random>

namespace norvo {

// Makes entries by chance and throws them at the books one at a time. Many may be refused; what
// counts is that the ledger agrees with itself after those that were taken.
class Books : public Ledger {
protected:
    // From 0 up to limit - 1. The limit must not be 0, as it divides.
    std::size_t below(std::size_t limit) { return dice() % limit; }
    std::string one_of(std::initializer_list<const char*> all) { return all.begin()[below(all.size())]; }
    // The cents run from 10 to 99, so they have two digits without padding and the amount is at
    // least 0,10.
    std::string amount() { return std::to_string(below(2000)) + ',' + std::to_string(10 + below(90)); }

    JournalEntry any_invoice()
    {
        // The reason and the party are drawn from the same side, so a sale has a customer and a
        // purchase a supplier.
        const bool sale = below(2);
        const std::string reason = sale ? one_of({"FV", "FVSP", "FVD", "NCV", "NCSP"})
                                        : one_of({"FA", "FAUE", "FARC", "FARM", "FAAU", "FAC", "NCA"});
        JournalEntry entry
            = invoice(reason, sale ? one_of({"C00001", "C00002"}) : one_of({"F00004", "F00005"}),
                std::to_string(below(200)), {}, reason == "FAUE" ? DBPN::intra_eu : DBPN::invoice);
        // One to three rows, whose VAT codes may differ within one invoice.
        for (std::size_t rows = 1 + below(3); rows > 0; --rows)
            entry.vat_rows.push_back(
                line(sale ? sales : purchases, amount(), one_of({"22", "10", "22D4", "22R"})));
        entry.head.set(DBPN::date, march(1 + static_cast<int>(below(30))))
            .set(DBPN::previous_year, below(5) == 0)
            .set(DBPN::collection_reason, below(6) == 0 ? "CONT" : "");
        return entry;
    }

    JournalEntry any_payment()
    {
        // The number may belong to no item, for instance while the books are still empty. Then a
        // plain transfer between bank and sales is made instead.
        const auto item = record_by_id<DBPA::Stored>(1 + static_cast<int>(below(60)));
        if (!item)
            return transfer("GIRO", bank, sales, "", amount());
        // An item is referred to by its year and document together: 26 and 1 give "261".
        const std::string reference = item[DBPA::year] + item[DBPA::document];
        return below(2) ? transfer("INC", bank, item[DBPA::party], reference, amount())
                        : transfer("PAG", item[DBPA::party], bank, reference, amount());
    }

    // Answers whether the books took it.
    bool do_anything()
    {
        // From 1 to last + 1, so there may be no such entry. On the first step it is 1, nothing
        // can be read, and deed 0 makes a new one.
        const auto number = static_cast<std::int32_t>(1 + below(static_cast<std::size_t>(last) + 1));
        JournalEntry entry;
        // 0 and 1 write a new entry, 2 overwrites the one that was read, 3 copies it and 4 deletes
        // it.
        const std::size_t deed = read_entry(number, entry).ok() ? below(5) : 0;
        if (deed == 4)
            return ZRTDeleteArc(DBPN::code, number).ok();
        // Number 0 has it stored as a new entry. All but the document's number is kept from the
        // one that was read.
        if (deed == 3) {
            entry.head.set(DBPN::number, 0).set(DBPN::document, std::to_string(below(200)));
        } else {
            // An entry that is overwritten stays of its sort: a general one becomes a payment or
            // transfer, another one an invoice.
            const bool general = deed == 2 ? entry.head[DBPN::type] == DBPN::general : below(2);
            entry = general ? any_payment() : any_invoice();
            entry.head.set(DBPN::number, deed == 2 ? number : 0);
        }
        const Result checked = check_entry(entry);
        const Result stored = write_entry(entry);
        // Codes above 0 are cut to 0, since a write answers the entry's number. What has to match
        // is the refusal: the check must foretell what the write does.
        EXPECT_EQ(std::min(checked.code, 0), std::min(stored.code, 0));
        // A refusal is negative and leaves last as it is.
        last = std::max(last, stored.code);
        return stored.ok();
    }

    static void expect_items_of_entries()
    {
        // Must stand before the check, whose print it catches. "non trovata" is Italian for "not
        // found".
        const Printed printed;
        check_primanota_paperte();
        EXPECT_EQ(printed.text().find("non trovata"), std::string::npos) << printed.text();
    }

    // A fixed seed, so that a failure comes back when the test is run again.
    std::mt19937 dice {7};
    std::int32_t last = 0;
};

TEST_F(Books, always_add_up_and_end_at_zero)
{
    // Each step picks one of the two sessions by chance, so one of them often changes what the
    // other wrote.
    const std::int32_t sessions[] = {database::client_session(), ZRTInternalLogin(0)};
    int taken = 0;
    for (int step = 1; step <= 600; ++step) {
        database::use_client_session(sessions[below(2)]);
        taken += do_anything();
        if (step % 200 != 0)
            continue;
        // Done after steps 200, 400 and 600, and so also on the final state.
        expect_balances_of_rows();
        expect_items_of_balances();
        expect_protocols_once();
        expect_items_of_entries();
    }
    // Were most entries refused, the sums above would hold without proving much.
    EXPECT_GT(taken, 400);
    // An invoice that is refused in the first round, because its payments come later in the scan,
    // can go in the second.
    for (int round = 0; round < 2; ++round)
        for (const auto& entry : scan(DBPN::by_number()))
            ignore(ZRTDeleteArc(DBPN::code, entry.id), "an invoice goes after its payments");
    EXPECT_FALSE(
        has_record(DBPN::by_number()) || has_record(DBPA::by_number()) || has_record(DBFD::by_number()));
    expect_balances_of_rows();
    expect_items_of_balances();
}

}
