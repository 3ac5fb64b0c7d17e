// Whatever two sessions save, change, copy and delete, the books add up.
#include "ledger_fixture.h"

#include "database/protocol.h"
#include "kt4/base/text.h"
#include "records/TBRV.h"

#include <random>

namespace norvo {

class Books : public Ledger {
protected:
    std::size_t below(std::size_t limit) { return dice() % limit; }
    std::string one_of(std::initializer_list<const char*> all) { return all.begin()[below(all.size())]; }
    std::string amount() { return std::to_string(below(2000)) + ',' + std::to_string(10 + below(90)); }

    JournalEntry any_invoice()
    {
        const bool sale = below(2);
        const std::string reason = sale ? one_of({"FV", "FVSP", "FVD", "NCV", "NCSP"})
                                        : one_of({"FA", "FAUE", "FARC", "FARM", "FAAU", "FAC", "NCA"});
        JournalEntry entry
            = invoice(reason, sale ? one_of({"C00001", "C00002"}) : one_of({"F00004", "F00005"}),
                std::to_string(below(200)), {}, reason == "FAUE" ? DBPN::intra_eu : DBPN::invoice);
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
        const auto item = record_by_id<DBPA::Stored>(1 + static_cast<int>(below(60)));
        if (!item)
            return transfer("GIRO", bank, sales, "", amount());
        const std::string reference = item[DBPA::year] + item[DBPA::document];
        return below(2) ? transfer("INC", bank, item[DBPA::party], reference, amount())
                        : transfer("PAG", item[DBPA::party], bank, reference, amount());
    }

    // Answers whether the books took it.
    bool do_anything()
    {
        const auto number = static_cast<std::int32_t>(1 + below(static_cast<std::size_t>(last) + 1));
        JournalEntry entry;
        const std::size_t deed = read_entry(number, entry).ok() ? below(5) : 0;
        if (deed == 4)
            return ZRTDeleteArc(DBPN::code, number).ok();
        if (deed == 3) {
            entry.head.set(DBPN::number, 0).set(DBPN::document, std::to_string(below(200)));
        } else {
            const bool general = deed == 2 ? entry.head[DBPN::type] == DBPN::general : below(2);
            entry = general ? any_payment() : any_invoice();
            entry.head.set(DBPN::number, deed == 2 ? number : 0);
        }
        const Result checked = check_entry(entry);
        const Result stored = write_entry(entry);
        EXPECT_EQ(std::min(checked.code, 0), std::min(stored.code, 0));
        last = std::max(last, stored.code);
        return stored.ok();
    }

    static void expect_balances_of_rows()
    {
        std::map<std::pair<std::string, std::size_t>, rules::Dec> sums;
        rules::Dec imbalance;
        for (const auto& row : scan(DBRN::by_entry())) {
            const std::size_t year
                = row[DBRN::previous_year] ? database::previous_totals : database::current_totals;
            const auto count = [&](const std::string& account, const rules::Dec& amount) {
                const char* summary = account[0] == 'F' ? "23.01.001"
                    : is_digit(account[1])              ? "11.01.001"
                                                        : "11.01.005";
                for (const std::string& code :
                    {account, std::string(database::is_party(account) ? summary : "#")})
                    sums[{code, year}] = sums[{code, year}] + amount;
                imbalance = imbalance + amount;
            };
            count(row[DBRN::debit_account], row[DBRN::debit]);
            count(row[DBRN::credit_account], -row[DBRN::credit]);
        }
        EXPECT_EQ(shown(imbalance), "0.00");
        for (const std::size_t year : {database::current_totals, database::previous_totals}) {
            for (const auto& account : scan(DBSK::by_code()))
                EXPECT_EQ(balance(account[DBSK::PCCD], year), shown(sums[{account[DBSK::PCCD], year}]));
            for (const auto& party : scan(DBCF::by_code()))
                EXPECT_EQ(balance(party[DBCF::CFCD], year), shown(sums[{party[DBCF::CFCD], year}]));
        }
    }

    static void expect_items_of_balances()
    {
        for (const char* code : {"C00001", "C00002", "F00004", "F00005"}) {
            rules::Dec open;
            for (const auto& item : scan(DBPA::by_document(code)))
                open = open + item[DBPA::balance].euro;
            const auto party = find_record(DBCF::by_code(code));
            const rules::Dec owed = party[DBCF::totals[database::current_totals]][DBCF::Totals::balance]
                + party[DBCF::totals[database::previous_totals]][DBCF::Totals::balance];
            EXPECT_EQ(shown(open), shown(code[0] == 'C' ? owed : -owed)) << code;
            EXPECT_EQ(shown(open), shown(party[DBCF::open_items].euro)) << code;
        }
    }

    static void expect_protocols_once()
    {
        for (const auto& vat_register : scan(TBRV::by_code())) {
            std::set<std::int32_t> given;
            for (const auto& entry : scan(DBPN::by_register(vat_register[TBRV::RVCD]))) {
                EXPECT_TRUE(given.insert(entry[DBPN::protocol]).second);
                EXPECT_LE(entry[DBPN::protocol], vat_register[TBRV::last_protocol]);
            }
        }
    }

    std::mt19937 dice {7};
    std::int32_t last = 0;
};

TEST_F(Books, always_add_up_and_end_at_zero)
{
    const std::int32_t sessions[] = {database::client_session(), ZRTInternalLogin(0)};
    int taken = 0;
    for (int step = 1; step <= 600; ++step) {
        database::use_client_session(sessions[below(2)]);
        taken += do_anything();
        if (step % 200 != 0)
            continue;
        expect_balances_of_rows();
        expect_items_of_balances();
        expect_protocols_once();
    }
    EXPECT_GT(taken, 400);
    for (int round = 0; round < 2; ++round)
        for (const auto& entry : scan(DBPN::by_number()))
            ignore(ZRTDeleteArc(DBPN::code, entry.id), "an invoice goes after its payments");
    EXPECT_FALSE(
        has_record(DBPN::by_number()) || has_record(DBPA::by_number()) || has_record(DBFD::by_number()));
    expect_balances_of_rows();
    expect_items_of_balances();
}

}
