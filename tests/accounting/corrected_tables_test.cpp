// Tables and settings that are corrected after entries rest on them, and companies that share what is
// corrected.
#include "common/corrections.h"
#include "common/errors-warehouse.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/upkeep/company_settings.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBAI.h"
#include "records/TBMA.h"
#include "records/TBRV.h"
#include "records/TBUT.h"
#include "tests/accounting/journal_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

// Writes journal entries first, then corrects a rate, a reason, a fixed code or a company setting
// beneath them, and compares balances, registers and mirrored entries with what stood before. The
// first fixture corrects words through the entry sheet and rewrites the fixed codes; the second
// builds another company on top, which shares customers and articles until a test parts them.
// Company, warehouse and codes in use are session state in zrt_udp, so a test calls work_in before
// it writes or reads for a company. Expected totals rest on VAT at 22 per cent: 1000 becomes
// 1220.00 on the party's account.
class CorrectedTables : public JournalCards {
protected:
    explicit CorrectedTables(const std::string& seed = "emilia")
        : JournalCards(seed)
    {
    }

    // Words are corrected in an entry that stands, and in its first row.
    void correct_words(std::int32_t entry)
    {
        // The entry goes through the same edit, check and save as a real correction, so anything
        // recalculated on the way would show in its postings. The callback answers yes to whatever
        // is asked.
        sheet.edit(entry);
        type(card().rows()[1], DBRN::description, "Corretto");
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        EXPECT_GT(sheet.card.save(), 0);
    }
    static void fix(const auto& code, std::string_view account)
    {
        // The record is built from the session's copy and that copy is updated after the write, so
        // a second fix keeps the field that the first one set.
        Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
        ASSERT_GE(ZRTPutRecordFromRecID(TBXF::code, 1, codes.set(code, account)), 0);
        ASSERT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
    }
    static std::int32_t entries()
    {
        // Headers are counted, and a mirrored entry has a header of its own: a purchase with its
        // mirror counts as two.
        std::int32_t count = 0;
        for ([[maybe_unused]] const auto& entry : scan(DBPN::by_number()))
            ++count;
        return count;
    }
};

class TwoCompanies : public CorrectedTables {
protected:
    TwoCompanies()
    {
        // The registers are read while the first company is still current, since the same scan
        // after work_in(2) would look in the second company's books.
        std::vector<Record<TBRV::Stored>> books;
        for (const auto& book : scan(TBRV::by_code()))
            books.push_back(book);
        // Status, fixed codes and company card get a second record each, copied from the first
        // company's. They must exist before work_in(2) loads that company.
        EXPECT_GT(store_record(Record<SYST::Stored>(company_status().bytes()), 0), 0);
        EXPECT_GT(store_record(Record<TBXF::Stored>(zrt_udp.fixed_codes), 0), 0);
        EXPECT_GT(
            store_record(Record<TBUT::Stored>(record_by_id<TBUT::Stored>(1)).set(TBUT::UTCO, "2"), 0), 0);
        EXPECT_GE(ZRTWrite_CmmnData(common_data().set(CMMN::companies, 2).bytes()), 0);
        work_in(2);
        EXPECT_GT(
            store_record(Record<TBMA::Stored>().set(TBMA::MACD, "B1").set(TBMA::MADE, "Bergamo"), 0), 0);
        for (const auto& book : books)
            EXPECT_GT(store_record(book, 0), 0);
    }
    static void work_in(int company)
    {
        // The session counts companies from 0 and the archive call counts them from 1, so
        // work_in(2) stores 1 here and passes 2 below.
        zrt_udp.company = static_cast<std::int16_t>(company - 1);
        ASSERT_GE(ZRTClientSetCurrentAzienda(company), 0);
        ASSERT_GE(refresh_company(), 0);
        // Calculation settings come last because they have to follow the company that was just
        // loaded.
        set_calculation_settings();
    }
    static std::int32_t add_cups()
    {
        Record<DBMG::Stored> cups;
        cups.set(DBMG::MGCD, "CUPS").set(DBMG::description, "Tazze").set(DBMG::kind, DBMG::normal);
        // The code of a successful add is the new card's id, which callers use to read the article
        // again.
        const Result added = add_card(cups.set(DBMG::unit, "PZ").set(DBMG::kept_in_stock, true));
        EXPECT_GT(added, 0);
        return added.code;
    }
    // Into the second company's warehouse, which its shared reason doesn't know.
    static void load_cups()
    {
        WholeCard<DBMV::Stored, DBRM::Stored> load;
        load.head.set(DBMV::causal, "ACQ").set(DBMV::date, march(15)).set(DBMV::to_deposit, "01");
        // The session's warehouse has to be set before one is proposed: the reason brings a
        // warehouse from the shared table, and the check below wants B1 in its place.
        zrt_udp.warehouse = get_magaref_from_code("B1");
        load.head.set(
            DBMV::to_warehouse, proposed_warehouse(find_record(TBCM::by_code("ACQ"))[TBCM::to_warehouse]));
        EXPECT_EQ(load.head[DBMV::to_warehouse], "B1");
        load.rows.emplace_back()
            .set(DBRM::article, "CUPS")
            .set(DBRM::quantity, rules::RowQuantity(rules::Dec(10)))
            .set(DBRM::fiscal_quantity, 10);
        EXPECT_GT(add_card(load), 0);
    }
    static Result separate(std::initializer_list<Bit<SYST::Stored>> groups, bool apart)
    {
        // A refused write may leave the changed bits in the session's copy. Reading the company
        // again first keeps them from being written along with the next request.
        EXPECT_GE(refresh_company(), 0);
        for (const auto& group : groups)
            company_status().set(group, apart);
        // The result is handed back unchecked, because some callers expect a refusal.
        return ZRTWrite_Systatus(zrt_udp.status);
    }
};

}

TEST_F(CorrectedTables, the_registers_of_an_activity_follow_its_code)
{
    auto company = record_by_id<TBUT::Stored>(1);
    // Two activity codes are needed: one is changed later, and the other shows that registers of a
    // different activity are left alone.
    ASSERT_GE(store_record(company.set(TBUT::UTC[0], "47.11").set(TBUT::UTC[1], "56.10"), 1), 0);
    std::vector<std::int32_t> books;
    for (const auto& book : scan(TBRV::by_code()))
        books.push_back(book.id);
    ASSERT_GE(books.size(), 2);
    for (std::size_t i = 0; i < 2; ++i) {
        auto book = record_by_id<TBRV::Stored>(books[i]);
        ASSERT_GE(store_record(book.set(TBRV::RVCA, company[TBUT::UTC[i]]), book.id), 0);
    }
    // Just the first code changes, from 47.11 to 47.19. The register that carried 47.11 must
    // follow, and the one with 56.10 must not.
    ASSERT_GE(store_record(company.set(TBUT::UTC[0], "47.19"), 1), 0);
    EXPECT_EQ(record_by_id<TBRV::Stored>(books[0])[TBRV::RVCA], "47.19");
    EXPECT_EQ(record_by_id<TBRV::Stored>(books[1])[TBRV::RVCA], "56.10");
}

TEST_F(CorrectedTables, a_word_corrected_in_an_old_purchase_leaves_its_figures)
{
    const JournalEntry partly = written(invoice("FA", "F00005", "88", {line("31.02.005", "200", "22D4")}));
    // This one is written without the sheet and so gets no mirror, unlike the entry saved through
    // the sheet below. Correcting its words later mustn't create one either.
    const JournalEntry reversed = written(
        invoice("FARM", supplier, "7", {line(purchases, "1000", "22R"), line(purchases, "100", "22")}));
    begin(DBPN::invoice, "FARM", supplier, "8");
    add_line(purchases, "500", "22R");
    const std::int32_t mirrored = save();
    const std::int32_t before = entries();
    // The postings are kept as text before the rates change, as the reference for what a
    // correction of words has to leave in place.
    const std::string deducted = posted(partly.number());
    const std::string owed = posted(reversed.number());
    // From here both rates would give other figures if an entry were worked out again: one loses
    // its undeductible part, the other its reverse charge.
    change(TBAI::by_code("22D4"), [](auto& rate) { rate.set(TBAI::undeductible, {}); });
    change(TBAI::by_code("22R"), [](auto& rate) { rate.set(TBAI::reverse_charge, false); });
    for (const std::int32_t entry : {partly.number(), reversed.number(), mirrored})
        correct_words(entry);
    EXPECT_EQ(posted(partly.number()), deducted);
    EXPECT_EQ(posted(reversed.number()), owed);
    EXPECT_EQ(entries(), before) << "its mirror stays, and is the only one";

    sheet.edit(partly.number());
    // A newly typed amount does use the table as it is now: 300 at 22 per cent makes 366.00 for
    // the supplier, and the cost account gets 300.00 with no undeductible VAT on top.
    EXPECT_EQ(type(card().rows()[1], DBRN::taxable, euro("300")), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(posted(partly.number()).substr(0, 22), "C F00005 366.00, D 31.") << "typed again";
    EXPECT_EQ(balance("31.02.005"), "300.00");
}

TEST_F(TwoCompanies, a_customer_with_another_summary_account_takes_his_balance_along_in_both)
{
    // The two companies get different amounts, 1220.00 and 122.00, so a balance read from the
    // wrong books can't pass for the right one.
    work_in(2);
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    work_in(1);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    change(DBCF::by_code(customer), [](auto&) {});
    Sheet party(archive(DBCF::code));
    party.edit(find_record(DBCF::by_code(customer)).id);
    // The card is corrected while the first company is current. The second company's balance has
    // to move too, though nobody works in it at that moment.
    ASSERT_EQ(party.choose(DBCF::summary, 2), 0);
    ASSERT_EQ(party.card.check([](std::int32_t) { return true; }), 0);
    ASSERT_GT(party.card.save(), 0);
    EXPECT_EQ(balance("11.01.001") + " " + balance("11.01.002"), "0.00 122.00");
    work_in(2);
    EXPECT_EQ(balance("11.01.001") + " " + balance("11.01.002"), "0.00 1220.00");
}

TEST_F(TwoCompanies, a_customer_who_owes_the_other_one_is_asked_about_too)
{
    work_in(2);
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    work_in(1);
    // The hook is asked directly, so the answer is seen and no card is deleted.
    const auto answer = [](std::string_view party) {
        return get_extra_proc(DBCF::code)->may_delete(find_record(DBCF::by_code(party)).id);
    };
    // The debt of 1220.00 is in the second company's books and the question is put in the first,
    // so the hook has to look into both.
    EXPECT_EQ(answer(customer), warning::party_owes);
    EXPECT_EQ(answer("C00003"), 0);
    // Had the hook left the session in the second company, this balance would read 1220.00.
    EXPECT_EQ(balance(customer), "0.00") << "the session is at home again";
}

TEST_F(CorrectedTables, money_and_deferred_vat_stay_on_the_accounts_that_they_were_posted_to)
{
    // Paid at once through the reason CONT, so 700 plus 154 of VAT lands on the receipts account
    // as 854.00.
    JournalEntry cash = invoice("FV", customer, "1", {line(sales, "700", "22")});
    cash.head.set(DBPN::collection_reason, "CONT");
    cash = written(cash);
    EXPECT_EQ(balance("14.02.001"), "854.00");
    written(invoice("FVC", customer, "2", {line(sales, "700", "22")}));
    written(invoice("FAC", supplier, "3", {line(purchases, "500", "22")}));
    const JournalEntry collected = written(transfer("INCC", bank, customer, "262", "427"));
    const JournalEntry paid = written(transfer("PAGC", supplier, bank, "263", "305"));
    const std::string waiting = balance("24.01.003");
    // Half of each invoice is settled. The sale deferred 154 and releases 77, the purchase
    // deferred 110 and releases 55, which leaves -77 and 55, together -22.00.
    EXPECT_EQ(waiting, "-22.00") << "77 of the sale, 55 of the purchase";

    fix(TBXF::receipts_account, bank);
    fix(TBXF::deferred_vat, "24.01.004");
    // Writing the entries again under the new codes must find the accounts they were first posted
    // to.
    for (const JournalEntry& entry : {cash, collected, paid})
        written(entry);
    EXPECT_EQ(balance("14.02.001"), "854.00");
    EXPECT_EQ(balance("24.01.003") + " " + balance("24.01.004"), waiting + " 0.00");
    // The second half of the sale releases its other 77, taking -22.00 to 55.00 on the old
    // account. The new one stays at zero because the invoice never used it.
    written(transfer("INCC", bank, customer, "262", "427"));
    EXPECT_EQ(balance("24.01.003") + " " + balance("24.01.004"), "55.00 0.00")
        << "it leaves where it was put";
}

TEST_F(CorrectedTables, a_purchase_keeps_its_mirror_and_its_vat_under_other_fixed_codes)
{
    const Printed printed;
    begin(DBPN::invoice, "FARC", supplier, "7");
    add_line(purchases, "800", "22");
    const std::int32_t number = save();
    // Sums the March register VI and returns the reverse charge taxable at rate 22, which comes
    // from the mirrored entry.
    const auto reversed = [] {
        RegisterSums sums;
        PleaseWait wait("", 0);
        EXPECT_TRUE(sum_register(find_record(TBRV::by_code("VI")), {march(1), march(31)}, sums, wait).ok());
        return shown(sums.ordinary["22"].reverse_charge_by_reason.taxable);
    };
    // The first round names another mirror reason and the second names none. The taxable amount
    // goes from 800 to 900, then to 950.
    for (const char* reason : {"FV", ""}) {
        fix(TBXF::reverse_charge_reason, reason);
        fix(TBXF::reverse_charge_customer, customer);
        EXPECT_EQ(reversed(), *reason ? "800.00" : "900.00") << reason;
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        type(card().rows()[1], DBRN::taxable, euro(*reason ? "900" : "950"));
        ASSERT_EQ(save(), number);
        // The mirror has the number after the purchase and still names CINV: 900 gives 1098.00 and
        // 950 gives 1159.00, although the codes now point to another customer.
        EXPECT_EQ(posted(number + 1).substr(0, 14), *reason ? "D CINV 1098.00" : "D CINV 1159.00");
        EXPECT_EQ(balance("CINV") + " " + balance(customer), "0.00 0.00");
        EXPECT_EQ(entries(), 2);
    }
    ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
    add_line(purchases, "100", "22");
    ASSERT_EQ(save(), number);
    EXPECT_EQ(balance("CINV") + " " + balance(customer), "0.00 0.00") << "with one row more";
    EXPECT_EQ(reversed(), "1050.00");
    // The card's hooks are called by hand around the deletion of the purchase alone. The count
    // must fall from two to none, so the mirror goes with it.
    card().before_delete(number);
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, number), 0);
    card().after_delete();
    EXPECT_EQ(entries(), 0);
}

TEST_F(CorrectedTables, a_customer_who_stands_for_the_firm_in_purchases_owes_his_own_invoices)
{
    change(TBCC::by_code("INRC"), [](auto& reason) { reason.set(TBCC::open_items, lcap::opens); });
    const auto owed = [] { return shown(find_record(DBCF::by_code(customer))[DBCF::open_items].euro); };
    const JournalEntry sold = written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // The customer now also stands for the firm in mirrored purchases, so his real invoices have
    // to be told apart from those entries.
    fix(TBXF::reverse_charge_customer, customer);
    correct_words(sold.number());
    EXPECT_EQ(owed(), "122.00");
    written(invoice("FV", customer, "2", {line(sales, "200", "22")}));
    EXPECT_EQ(owed(), "366.00");
    // The mirror is made explicitly because written() doesn't add it. Counting its 976.00 would
    // bring what he owes from 366.00 to 1342.00.
    ASSERT_GT(update_mirror({}, written(invoice("FARC", supplier, "3", {line(purchases, "800", "22")}))), 0);
    EXPECT_EQ(owed(), "366.00") << "nobody collects what mirrors a purchase";
    const Printed printed;
    check_primanota_paperte();
    EXPECT_TRUE(printed.has_line({"Nessuna anomalia: ogni registrazione ha le sue partite."}))
        << printed.text();
}

TEST_F(CorrectedTables, an_entry_stays_in_its_register_when_its_date_is_corrected)
{
    const JournalEntry sold = written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    change(TBCC::by_code("FV"), [](auto& reason) { reason.set(TBCC::vat_register, "VI"); });
    sheet.edit(sold.number());
    EXPECT_EQ(type(DBPN::date, march(14)), 0);
    ASSERT_GT(sheet.card.save(), 0);
    const auto stored = record_by_id<DBPN::Stored>(sold.number());
    // Register V1 followed by protocol 1 gives V11. The reason now names VI, but the entry keeps
    // the place it was numbered in.
    EXPECT_EQ(stored[DBPN::vat_register] + std::to_string(stored[DBPN::protocol]), "V11");
}

TEST_F(CorrectedTables, a_purchase_that_leaves_with_its_year_keeps_its_deferred_vat)
{
    const JournalEntry bought = written(invoice("FAC", supplier, "1", {line(purchases, "500", "22")}));
    fix(TBXF::deferred_vat, "24.01.004");
    // The purchase is removed with its period after the deferred account was changed. Its 110.00,
    // 22 per cent of 500, must still be found and carried over.
    ASSERT_GE(outlive({{bought.number()}, {march(1), march(31)}}, [] { return true; }), 0);
    EXPECT_EQ(shown(find_record(DBFD::by_number(1))[DBFD::vat].euro), "110.00");
}

TEST_F(TwoCompanies, an_article_in_the_stock_of_one_keeps_its_unit_in_both)
{
    add_cups();
    const auto corrected = [](const auto& field, const auto& value) {
        // The comma drops what set returns, so the callback reports 0 and the change goes on to be
        // stored.
        const auto set = [&](auto& article) { return article.set(field, value), 0; };
        return change_card<DBMG::Stored>(find_record(DBMG::by_code("CUPS")).id, set).code;
    };
    EXPECT_GE(corrected(DBMG::unit, "NR"), 0) << "nobody has any yet";
    work_in(2);
    load_cups();
    // The stock is in the second company alone. The refusal in the first shows that the other
    // company's warehouse is looked at as well.
    for (const int company : {2, 1}) {
        work_in(company);
        EXPECT_EQ(corrected(DBMG::unit, "SC"), refusal::unit_in_use) << company;
        EXPECT_EQ(corrected(DBMG::kept_in_stock, false), refusal::stock_left) << company;
    }
    // A field that no quantity depends on can still be corrected while there is stock.
    EXPECT_GE(corrected(DBMG::description, "Tazzine"), 0);
}

TEST_F(CorrectedTables, another_summary_account_takes_over_the_balances)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "10", "22")}));
    EXPECT_EQ(balance("11.01.001"), "122.00");
    Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
    // Unlike fix, this makes no separate update of the session's copy. The old balance of 122.00
    // moves on the write, and the 22 collected next comes off the new account, leaving 100.00.
    ASSERT_GE(ZRTPutRecordFromRecID(TBXF::code, 1, codes.set(TBXF::FXC1, "11.02.004")), 0);
    written(transfer("INC", bank, customer, "261", "22"));
    EXPECT_EQ(balance("11.01.001") + " " + balance("11.02.004"), "0.00 100.00");
    EXPECT_EQ(balance("23.01.001"), "-12.20");
}

TEST_F(TwoCompanies, a_company_goes_back_to_the_shared_archives_only_while_it_loses_nothing)
{
    work_in(2);
    ASSERT_GE(separate({SYST::own_customers, SYST::own_articles}, true), 0);
    EXPECT_GE(separate({SYST::own_customers, SYST::own_articles}, false), 0) << "nothing was done meanwhile";
    ASSERT_GE(separate({SYST::own_articles}, true), 0);
    const std::int32_t cups = add_cups();
    load_cups();
    EXPECT_EQ(separate({SYST::own_articles}, false), refusal::own_cards_exist);
    // Read from warehouse B1 after the refusal, to show that the stock of 10 wasn't lost in the
    // attempt.
    const auto there = record_by_id<DBMG::Stored>(cups, get_magaref_from_code("B1"));
    EXPECT_EQ(giacenza(rules::stock_on_hand(there)), 10);
    ASSERT_GE(separate({SYST::own_customers}, true), 0);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    EXPECT_EQ(separate({SYST::own_customers}, false), refusal::own_cards_exist);
    EXPECT_EQ(balance(customer), "122.00");
}

TEST_F(TwoCompanies, a_company_that_parts_again_has_the_cards_added_since_it_came_back)
{
    work_in(2);
    ASSERT_GE(separate({SYST::own_articles}, true), 0);
    ASSERT_GE(separate({SYST::own_articles}, false), 0);
    const std::int32_t cups = add_cups();
    ASSERT_GE(separate({SYST::own_articles}, true), 0);
    // The card was added to the shared archive after the first return, so parting again has to
    // copy the archive afresh, with the same id.
    EXPECT_EQ(find_record(DBMG::by_code("CUPS")).id, cups);
    load_cups();
    EXPECT_EQ(separate({SYST::own_articles}, false), refusal::own_cards_exist) << "only its stock differs";
}

TEST_F(CorrectedTables, the_currency_of_books_with_entries_stays)
{
    const auto turn_to_lire = [] {
        // Settings are prepared anew and just asked for their refusal, never stored, so the first
        // call leaves the currency as it was for the second.
        CompanySettings settings;
        settings.prepare();
        settings.options.currency = XAZI::Currency::lire;
        return settings.refusal().code;
    };
    EXPECT_EQ(turn_to_lire(), 0);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    EXPECT_EQ(turn_to_lire(), refusal::currency_in_use);
}
