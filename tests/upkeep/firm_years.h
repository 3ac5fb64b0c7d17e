// A firm's books from year to year, with sums of their own beside the program's.
#pragma once

#include "common/ledger.h"
#include "common/year-books.h"
#include "norvo/accounting/prints/balance_sheet.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/year_change.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/prints/printed.h"

#include <map>
#include <set>

namespace norvo {

// Every posting is made twice: by the program through written, and by plain addition in the maps
// below. expect_balances then compares the two. Tests have to post through move, sell and buy and
// change years through open_year, or their own sums fall behind.
class FirmYears : public Ledger {
protected:
    using Dec = rules::Dec;
    static constexpr const char* capital = "20.01.001";
    static constexpr const char* profit = "20.02.001";
    static constexpr const char* loss = "20.02.002";
    static constexpr const char* difference = "90.01.001";
    static constexpr const char* profit_and_loss = "90.01.002";
    static constexpr const char* guarantees = "50.01.001";
    static constexpr const char* guaranteed = "50.01.002";

    explicit FirmYears(const std::string& seed = "emilia")
        : Ledger(seed)
    {
        // The destructor unsets the variable again, so that later tests aren't led to this test's
        // scratch folder.
        setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
        zrt_udp.archive_name = "Prova";
        for (const auto& [code, level] : {std::pair("50", 1), {"50.01", 2}, {guarantees, 3}, {guaranteed, 3}})
            EXPECT_GT(store_record(Record<DBSK::Stored>()
                                       .set(DBSK::code_of_account, code)
                                       .set(DBSK::description, "Garanzie")
                                       .set(DBSK::level, level)
                                       .set(DBSK::kind, level == 1 ? lskt::memorandum : 0),
                          0)
                          .code,
                0);
    }
    ~FirmYears() override { unsetenv("XDG_DATA_HOME"); }

    // ---- What is typed

    static DayNumber day_of_year(int day) { return company_record()[TBUT::UTIC] + day - 1; }

    void move(const std::string& debited, const std::string& credited, const Dec& amount, DayNumber day,
        const std::string& item = {}, std::string_view reason = "GIRO")
    {
        JournalEntry entry = new_entry(DBPN::general, reason, day);
        entry.rows = {{debited, credited, item, amount, amount}};
        written(entry);
        count(debited, amount);
        count(credited, -amount);
        for (const std::string& party : {debited, credited})
            if (!item.empty() && database::is_party(party))
                items[{party, item}] = items[{party, item}] - amount;
    }
    std::string sell(const Dec& taxable, DayNumber day) { return invoice_to(customer, "FV", taxable, day); }
    void sell_in_old_year(const Dec& taxable, DayNumber day)
    {
        // The switch is on just for this posting, so that whatever follows works on the current
        // year again.
        work_on_previous_year(true);
        sell(taxable, day);
        work_on_previous_year(false);
    }
    std::string buy(const Dec& taxable, DayNumber day) { return invoice_to(supplier, "FA", taxable, day); }

    static void change_status(const auto& how)
    {
        // The status is written back whole, so it is read afresh before it is changed. Otherwise
        // older values from the session could overwrite newer ones.
        EXPECT_TRUE(ZRTUpdate_Local_Systatus(zrt_udp.status).ok());
        how(company_status());
        EXPECT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
    }
    // As the definitive prints leave them.
    static void print_books(DayNumber to)
    {
        change_status([&](auto status) {
            // A journal printed to 31 December 2025 gives 2026 as the year for VAT.
            status.set(SYST::journal_printed_to, to).set(SYST::vat_year, calendar_date(to).year + 1);
        });
        EXPECT_TRUE(unlink_open_items({1, to}).ok());
    }

    // ---- The two runs

    void open_year()
    {
        // Opening and closing run the same function of the program. The own sums move to the new
        // year here, and close_year expects them to stay as they are.
        ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back();
        Dec result;
        for (auto& [code, balance] : balances)
            if (is_of_result(code)) {
                // What was posted for the new year stays on its account, and the rest goes into
                // the result. With -1000 on sales, of which -300 is early, the balance becomes
                // -300 and the result takes -700. Clearing early keeps the next opening from
                // counting it again.
                const Dec goes_along = std::exchange(early[code], {});
                result = result + std::exchange(balance, goes_along) - goes_along;
            }
        if (result.sign() != 0)
            count(result.sign() < 0 ? profit : loss, result);
        last_result = result;
    }
    void close_year() { ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back(); }

    // ---- What must hold

    void expect_balances()
    {
        // Goes through the cards and not through the own sums, so an account that no test has
        // posted to must stand at zero.
        for (const auto& account : scan(DBSK::by_code()))
            expect_balance(account[DBSK::PCCD], account[DBSK::totals[0]][DBSK::Totals::balance]);
        for (const auto& party : scan(DBCF::by_code()))
            expect_balance(party[DBCF::CFCD], party[DBCF::totals[0]][DBCF::Totals::balance]);
        for (const auto& [item, rest] : items)
            EXPECT_EQ(item_balance(item.first, item.second), shown(rest)) << item.first << ' ' << item.second;
    }
    static void expect_one_year()
    {
        for (const auto& entry : scan(DBPN::by_number()))
            EXPECT_FALSE(entry[DBPN::previous_year]) << entry.id;
        // Rows are checked apart from their entries, because an entry that went with its year
        // could leave rows behind that nothing points to.
        for (const auto& row : scan(DBRN::by_entry()))
            EXPECT_TRUE(has_record(DBPN::by_number(row[DBRN::entry]))) << row[DBRN::entry];
    }

    // The ledger of the company that is open.
    static std::map<std::string, std::vector<std::byte>> ledger_of_company()
    {
        std::map<std::string, std::vector<std::byte>> all;
        // The argument serves to name the type of record and its value isn't used. The records
        // come in the order of their keys, so equal contents give equal bytes.
        const auto add = [&]<class Of>(const Of&) {
            constexpr std::size_t stamps = 26;  // of whoever wrote last, also for another company
            // Just these two archives lose their first bytes. In the others the stamps are
            // compared too, so a record that was merely written again shows when its stamps have
            // changed.
            const bool is_shared = Of::code == DBCF::code || Of::code == DBSK::code;
            for (const auto& record : scan(KeyValue<Of>()))
                std::ranges::copy(std::span(record.bytes()).subspan(is_shared ? stamps : 0),
                    std::back_inserter(all[code_text(Of::code)]));
        };
        add(DBCF::Stored()), add(DBSK::Stored()), add(DBPN::Stored()), add(DBRN::Stored());
        add(DBPA::Stored()), add(DBRP::Stored()), add(DBFD::Stored()), add(DBRD::Stored());
        // Read into a record of its own, so that taking the picture leaves the status of the
        // session alone.
        Record<SYST::Stored> status;
        EXPECT_TRUE(ZRTUpdate_Local_Systatus(status).ok());
        std::ranges::copy(status.bytes(), std::back_inserter(all["SYST"]));
        return all;
    }
    static void expect_same(
        const std::map<std::string, std::vector<std::byte>>& before, const std::string& when)
    {
        for (const auto& [archive, records] : ledger_of_company()) {
            // An archive without records has no key, so one that has since got its first record
            // fails as well.
            const auto was = before.find(archive);
            EXPECT_TRUE(was != before.end() && was->second == records) << archive << ' ' << when;
        }
    }

    struct Sheet {
        std::map<std::string, Dec> current;
        std::map<std::string, Dec> previous;
    };
    // Of the year that the session works on. It balances, or says that it doesn't.
    static Sheet balance_sheet(const STCE::Options& wanted = {.exact = true})
    {
        Printed printed;
        const auto statement = print_balance_sheet(wanted);
        Sheet sheet;
        EXPECT_TRUE(statement && printed.desk.said.empty()) << testing::PrintToString(printed.desk.said);
        if (statement)
            for (const auto& line : statement->lines)
                if (line.kind != rules::SheetLine::heading) {
                    add_shown(sheet.current, line.code, line.amounts.current);
                    add_shown(sheet.previous, line.code, line.amounts.previous);
                }
        return sheet;
    }
    static void work_on_previous_year(bool on)
    {
        zrt_udp.previous_year = on;
        set_calculation_settings();
    }

    Unattended desk;
    std::map<std::string, Dec> balances;  // of this year: debit less credit
    std::map<std::pair<std::string, std::string>, Dec> items;
    Dec last_result;

private:
    static bool is_of_result(const std::string& code)
    {
        // Accounts in 3 and 4 and the profit and loss account are emptied into the result. The
        // others, the guarantees in 50 among them, carry their balance over.
        return code[0] == '3' || code[0] == '4' || code == profit_and_loss;
    }
    static void add_shown(std::map<std::string, Dec>& amounts, const std::string& code, const Dec& amount)
    {
        // Zeros get no key, so two sheets are equal whether an account at zero was printed or left
        // out.
        if (amount.sign() != 0)
            amounts[code] = amount.at(2);
    }
    void count(const std::string& code, const Dec& amount)
    {
        balances[code] = balances[code] + amount;
        // A party's amount also goes to the account that collects its kind, 11.01.001 for
        // customers and 23.01.001 for suppliers. That account is no party, so the recursion ends
        // after one step.
        if (database::is_party(code))
            count(code[0] == 'C' ? "11.01.001" : "23.01.001", amount);
    }
    std::string invoice_to(const char* party, std::string_view reason, const Dec& taxable, DayNumber day)
    {
        const bool sale = party[0] == 'C';
        // The number runs on over both kinds of invoice, so two invoices in a test don't share an
        // item.
        const std::string document = std::to_string(++documents);
        const Dec vat = rules::vat_on(22, taxable, rules::Currency::euro);
        JournalEntry entry = new_entry(DBPN::invoice, reason, day);
        entry.head.set(DBPN::document, document);
        entry.party = party;
        entry.vat_rows = {{sale ? sales : purchases, taxable, "22", vat}};
        written(entry);
        // A sale of 100 with 22 of VAT counts 122 on the customer, -100 on sales and -22 on VAT,
        // which adds up to 0. A purchase has the signs reversed.
        const Dec sign = sale ? 1 : -1;
        count(party, (taxable + vat).times(sign, 2));
        count(sale ? sales : purchases, taxable.times(-sign, 2));
        if (day > company_record()[TBUT::UTFC])
            early[sale ? sales : purchases] = early[sale ? sales : purchases] - taxable.times(sign, 2);
        count(sale ? "24.01.001" : "12.01.001", vat.times(-sign, 2));
        const std::string item = database::item_reference(day, document);
        // Positive for customers and suppliers alike, unlike the balances, since it is what
        // remains to be paid.
        items[{party, item}] = taxable + vat;
        return item;
    }
    void expect_balance(const std::string& code, const Dec& kept)
    {
        const auto own = balances.find(code);
        EXPECT_EQ(shown(kept), shown(own == balances.end() ? Dec() : own->second)) << code;
    }

    std::map<std::string, Dec> early;  // part of the balances: of the next year, which isn't open yet
    int documents = 0;
};

}
