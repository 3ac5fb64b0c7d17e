/*
 * Makes an archive look as old programs left it, lets check_data_up_to_date bring it up to date,
 * and looks at the records, the marks of what is done and the questions asked. The fixture first
 * builds two companies with present-day code and then takes back what the upgrades give; a test
 * adds its own old data before the call. The marks lie in the common record, of which the program
 * has a copy in zrt_udp, so that copy is read again after the stored one was changed. Writes are
 * counted, and copies of the file taken between them show what a kill would leave.
 */
#include "norvo/upkeep/upgrades/upgrades.h"

#include "database/records.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/tables/user_rights.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBAQ.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBNO.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRF.h"
#include "records/DBSK.h"
#include "records/TBDE.h"
#include "records/TBMA.h"
#include "records/TBPU.h"
#include "records/TBTC.h"
#include "rules/price_lists.h"
#include "tests/database/failing_write.h"
#include "tests/norvo/card_fixture.h"
#include "tests/orders/orders_fixture.h"

namespace norvo {
namespace {

// Two companies with the customers in common, as a program of years ago left them.
class Upgrades : protected FailingWrite, public Cards {
protected:
    // The order matters: the sale is written by present-day code, which fills the new fields, so
    // make_old comes after it to empty them again. Company 1 is current when a test begins, and
    // the second company has to be upgraded from there.
    Upgrades()
        : Cards("centred")
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        constexpr int second = 2;
        // Storing with id 0 adds a record and returns its id. SYST and TBUT must both get 2, since
        // a company's records are found by its number.
        EXPECT_EQ(store_record(Record<SYST::Stored>(record_by_id<SYST::Stored>(1)), 0).code, second);
        Record<TBUT::Stored> company = record_by_id<TBUT::Stored>(1);
        EXPECT_EQ(store_record(company.set(TBUT::UTCO, "00000002"), 0).code, second);
        JournalEntry sale = new_entry(DBPN::invoice, "FV", Kt2ToDate(2026, 3, 31));
        sale.head.set(DBPN::document, "1");
        sale.party = "C00001";
        sale.vat_rows = {{"40.01.001", 100, "22", 22}};
        EXPECT_GT(write_entry(sale).code, 0);
        EXPECT_GT(store_record(Record<DBRB::Stored>(), 0).code, 0);
        EXPECT_EQ(ZRTClientSetCurrentAzienda(second), 0);
        EXPECT_GT(store_record(Record<DBPN::Stored>().set(DBPN::of_earlier_years, true), 0).code, 0);
        EXPECT_EQ(ZRTClientSetCurrentAzienda(1), 0);
        make_old();
        // Cuts five characters such as "x.7.1" out of a question and notes them with a space
        // behind. A question without such a number would make substr throw, and so fail the test.
        desk.decides = [this](std::string_view question) {
            asked += question.substr(question.find("x.7."), 5);
            asked += ' ';
            return question.find(refused) == question.npos;
        };
    }

    // Undoes in the stored records what the upgrades are to do again: marks, table rows and fields
    // of customers, banks, entries and articles. It works on the current company, so the second
    // one has only what the constructor gave it.
    static void make_old()
    {
        auto common = record_by_id<CMMN::Stored>(1);
        // Leaves one mark standing, 0x40, which is also part of all_done; the others have to come
        // from the upgrades.
        common.set(CMMN::upgrades_done, 0x40).set(CMMN::later_upgrades_done, 0).set(CMMN::companies, 2);
        EXPECT_TRUE(store_record(common).ok());
        for (auto& terms : scan(TBTC::by_code()))
            EXPECT_TRUE(remove_record(terms).ok());
        EXPECT_TRUE(remove_record(find_record(TBCM::by_code("RIT"))).ok());
        for (int i = 11; i <= 30; ++i)
            EXPECT_TRUE(remove_record(find_record(TBDE::by_code(std::to_string(i)))).ok());
        customer("C00001",
            [](auto& card) { card.set(DBCF::carriage, 2).set(DBCF::CFPF, true).set(DBCF::CFPI, ""); });
        customer("C00002",
            [](auto& card) { card.set(DBCF::CFPF, true).set(DBCF::CFCI, 14).set(DBCF::CFNS, "Z110"); });
        for (auto& bank : scan(DBBA::by_code()))
            EXPECT_TRUE((bank.set(DBBA::BAPI, ""), store_record(bank)).ok());
        for (auto& row : scan(DBRF::by_aggregation()))
            EXPECT_TRUE((row.set(DBRF::RFPC, 0), store_record(row)).ok());
        for (auto& entry : scan(DBPN::by_number()))
            EXPECT_TRUE((entry.set(DBPN::reason_kind, 0).set(DBPN::vat_date, 1), store_record(entry)).ok());
        Record<DBMG::Stored> article;
        // The sale offer gets a first day but no last one, the purchase offer has both. The
        // upgrade must tell them apart: it clears the first and keeps the second.
        article.set(DBMG::MGCD, "OFFER").set(DBMG::sale_offer_from, 1).set(DBMG::purchase_offer_from, 1);
        article.set(DBMG::kind, DBMG::normal).set(DBMG::sale_price, euro(100));
        const Result stored = store_record(article.set(DBMG::purchase_offer_to, 2), 0);
        // Two lists, numbered by their prices, with the same rule of 10 per cent off the sale
        // price of 100. That gives 90, so the price in list 90 is what the rule makes, while the
        // 80 in the other was somebody's own.
        for (const int price : {90, 80}) {
            Record<DBLP::Stored> listed;
            listed.set(DBLP::price_list, price).set(DBLP::article, stored.code);
            EXPECT_GT(store_record(listed.set(DBLP::price, euro(price)), 0), 0);
            Record<DBLI::Stored> list;
            list.set(DBLI::LINR, price).set(DBLI::LITR, rules::ListMadeOf::sale).set(DBLI::LISC, "-10");
            EXPECT_GT(store_record(list, 0), 0);
        }
        // The records were changed in the file alone; without this the program's copy would still
        // have the marks of a finished archive.
        EXPECT_GE(ZRTUpdate_Local_CmmnData(zrt_udp.common), 0);
    }

    // Empties three fields that the upgrades fill and then lets the caller change more. Called
    // again for the same card it empties them anew, so a test can use it after the constructor
    // has.
    static void customer(const char* code, const std::function<void(Record<DBCF::Stored>&)>& change)
    {
        auto card = find_record(DBCF::by_code(code));
        card.set(DBCF::CFNA, 0).set(DBCF::delivery_terms, "").set(DBCF::CFPV, false);
        change(card);
        EXPECT_TRUE(store_record(card).ok());
    }

    static Record<DBCF::Stored> card(const char* code) { return find_record(DBCF::by_code(code)); }

    // Reads the stored record and not the program's copy. Unsigned, as the highest bit is set in
    // all_done and would make a signed number negative.
    static std::uint32_t done()
    {
        return static_cast<std::uint32_t>(record_by_id<CMMN::Stored>(1)[CMMN::upgrades_done]);
    }

    static constexpr std::uint32_t all_done = 0xff077840;  // but for the balance-sheet items
    Unattended desk;
    // Stands in none of the questions, so all are agreed to until a test puts a number such as
    // "x.7.1" here.
    std::string refused = "no question";
    std::string asked;
};

class NewCompany : protected FailingWrite, public Cards {
protected:
    NewCompany()
        : Cards("preset")
    {
    }
};

}

TEST_F(NewCompany, needs_no_upgrade)
{
    // Refuses nothing, but starts the count of writes from zero.
    refuse_write(0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    EXPECT_EQ(writes, 0) << "its template lacks a mark";
}

// One run over everything that make_old took away. Most checks are about company 1; the entry of
// the second company shows that a run begun in company 1 reaches it too.
TEST_F(Upgrades, give_each_field_what_all_cards_had)
{
    EXPECT_EQ(check_data_up_to_date(), 0);
    EXPECT_EQ(asked, "x.7.1 x.7.4 x.7.7 x.7.8 x.7.9 ");
    EXPECT_EQ(done(), all_done);

    EXPECT_EQ(MVReadCau("RIT").type, rules::MovementType::sale_to_fetch);
    EXPECT_EQ(card("C00001")[DBCF::delivery_terms], "02");
    // C00001 is a person without a VAT number, so the field that make_old cleared is set again.
    EXPECT_TRUE(card("C00001")[DBCF::CFPV]);
    EXPECT_FALSE(card("C00002")[DBCF::CFPV]);  // he has a VAT number
    EXPECT_EQ(card("C00002")[DBCF::CFNA], 77);
    EXPECT_EQ(card("C00003")[DBCF::CFNA], 112);
    EXPECT_TRUE(card("C00002")[DBCF::is_foreign]);
    EXPECT_FALSE(card("C00001")[DBCF::is_foreign]);
    EXPECT_EQ(card("C00001")[DBCF::CFTZ], 1);
    EXPECT_EQ(find_record(TBTC::by_code("03"))[TBTC::TCDE], "Anticipato");
    EXPECT_EQ(find_record(TBDE::by_code("30"))[TBDE::DEme], 1);
    EXPECT_EQ(find_record(DBBA::by_code("B00002"))[DBBA::BAPI], "IT");
    for (const auto& row : scan(DBRF::by_aggregation()))
        EXPECT_EQ(row[DBRF::RFPC], rules::Dec(100));
    // Takes the two bytes as they lie in the record, low byte first, and so sees the exact number
    // 1 where reading by the field would give a value of the field's own type.
    const auto stored = [](const Field& field, const auto& record) {
        return load_little<std::int16_t>(&record.bytes()[field.offset]);
    };
    for (const auto& entry : scan(DBPN::by_number())) {
        EXPECT_EQ(stored(DBPN::paid, entry), 1);
        EXPECT_EQ(stored(DBPN::document_mark, entry), 1);
        EXPECT_TRUE(entry[DBPN::keeps_reason_kind]);
        EXPECT_EQ(entry[DBPN::vat_date], 0);
    }
    const auto article = find_record(DBMG::by_code("OFFER"));
    EXPECT_EQ(article[DBMG::sale_offer_from], 0) << "it never held, and doesn't begin now";
    for (const int price : {90, 80})
        EXPECT_EQ(find_record(DBLP::by_list(price, article.id))[DBLP::by_rule], price == 90);
    EXPECT_EQ(article[DBMG::purchase_offer_from], 1);
    for (const auto& item : scan(DBPA::by_number()))
        EXPECT_EQ(stored(DBPA::paid, item), 1);
    for (const auto& row : scan(DBRB::by_head()))
        EXPECT_EQ(stored(DBRB::repeatable, row), 1);
    for (const auto& account : scan(DBSK::by_code()))
        ASSERT_EQ(stored(DBSK::is_allocated, account), 1);
    // Stays in company 2, so the second run below also shows that nothing is left to do when it is
    // begun from there.
    EXPECT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    EXPECT_FALSE(find_record(DBPN::by_number())[DBPN::of_earlier_years]);

    asked.clear();
    desk.said.clear();
    refuse_write(0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    // Both in one comparison: no question noted and no write made leave just "0".
    EXPECT_EQ(asked + std::to_string(writes), "0");
}

TEST_F(Upgrades, let_earlier_papers_follow_a_corrected_card)
{
    // Stores a new paper of C00001 with the given name and returns its id. The head comes by
    // value, so the papers share nothing. All have the same customer number: only the written name
    // can tell whether a paper was as on the card.
    const auto of = [](auto head, const auto& party, const auto& name, std::string_view written) {
        return store_record(head.set(party, "C00001").set(name, written), 0).code;
    };
    const std::string own = card("C00001")[DBCF::CFDE];
    const std::int32_t order = of(Record<DBOR::Stored>(), DBOR::party, DBOR::name, own);
    // A name typed by hand must stay as it is, so this order may not be marked to follow the card.
    const std::int32_t typed = of(Record<DBOR::Stored>(), DBOR::party, DBOR::name, "Bar di fronte");
    const std::int32_t note = of(Record<DBDF::Stored>(), DBDF::party, DBDF::name, own);
    const std::int32_t quote = of(Record<DBOF::Stored>(), DBOF::party, DBOF::name, own);
    const std::int32_t purchase = of(Record<DBAQ::Stored>(), DBAQ::party, DBAQ::name, own);
    EXPECT_EQ(check_data_up_to_date(), 0);
    EXPECT_TRUE(record_by_id<DBOR::Stored>(order)[DBOR::party_as_on_card]);
    EXPECT_FALSE(record_by_id<DBOR::Stored>(typed)[DBOR::party_as_on_card]);
    EXPECT_TRUE(record_by_id<DBDF::Stored>(note)[DBDF::party_as_on_card]);
    EXPECT_TRUE(record_by_id<DBOF::Stored>(quote)[DBOF::party_as_on_card]);
    EXPECT_TRUE(record_by_id<DBAQ::Stored>(purchase)[DBAQ::party_as_on_card]);
}

TEST_F(Upgrades, keep_stock_that_had_come_with_its_articles)
{
    using namespace DBMG::Stock;
    // The stock is written straight on the card in company 2, with no movement to account for it,
    // as when articles were brought over together with their quantities.
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    ASSERT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "02"), 0), 0);
    const rules::Warehouse warehouse = get_magaref_from_code("02");
    auto article = find_record(DBMG::by_code("OFFER"), warehouse);
    article[DBMG::stock[0]].set(purchased, 10).set(own_goods, 10).set(in_deposit[0], 10);
    ASSERT_TRUE(store_record(article).ok());
    // Before the upgrade the verification finds one difference, the ten pieces without a movement.
    // After it the same call must find none.
    EXPECT_EQ(verifica_giacenze({}), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(1), 0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    // Company 1 has no such stock and gets no date; company 2 gets the day of the upgrade.
    EXPECT_EQ(record_by_id<SYST::Stored>(1)[SYST::stock_arrived_on], 0);
    EXPECT_EQ(record_by_id<SYST::Stored>(2)[SYST::stock_arrived_on], today());
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    EXPECT_EQ(verifica_giacenze({}), 0);
    // Read again, as the copy in hand dates from before the upgrade. The ten pieces must still be
    // there: the difference went away by the date and not by emptying the stock.
    article = find_record(DBMG::by_code("OFFER"), warehouse);
    EXPECT_EQ(article[DBMG::stock[0]][own_goods], rules::Dec(10));
}

TEST_F(Upgrades, complete_the_numbers_of_banks_and_pay_in_cents)
{
    Record<DBBA::Stored> bank;
    // Codes of four digits, as they were typed without their leading zero. The upgrade fills them
    // up to five: 03069 and 02600.
    bank.set(DBBA::BACD, "B00900").set(DBBA::BAPI, "IT").set(DBBA::BAAB, "3069").set(DBBA::BACA, "2600");
    ASSERT_GT(store_record(bank, 0), 0);
    Record<DBBZ::Stored> account;
    // 71 are the IBAN check digits that agree with IT, the letter Q, 03069, 02600 and this
    // account. With 17 they don't agree, so WRONG gets no letter rather than one that contradicts
    // its digits.
    account.set(DBBZ::BZCD, "SHORT").set(DBBZ::BZBA, "B00900").set(DBBZ::BZCC, "000000004521");
    ASSERT_GT(store_record(account.set(DBBZ::BZCH, "71"), 0), 0);
    ASSERT_GT(store_record(account.set(DBBZ::BZCD, "WRONG").set(DBBZ::BZCH, "17"), 0), 0);
    customer("C00001", [](auto& card) {
        // The customer's account is short as well, and has no letter. It gets the same Q, so 4521
        // counts as 000000004521.
        card.set(DBCF::CFCB, "B00900").set(DBCF::CFCC, "4521").set(DBCF::CFII, "").set(DBCF::CFIC, "");
    });
    // Set in company 2 while company 1 is current: the upgrade has to go through the status of
    // each company.
    auto status = record_by_id<SYST::Stored>(2);
    ASSERT_TRUE((status.set(SYST::euro_decimals, 3), store_record(status)).ok());
    EXPECT_EQ(check_data_up_to_date(), 0);
    const auto now = find_record(DBBA::by_code("B00900"));
    EXPECT_EQ(now[DBBA::BAAB] + now[DBBA::BACA], "0306902600");
    EXPECT_EQ(find_record(DBBZ::by_code("SHORT"))[DBBZ::BZCI], "Q");
    EXPECT_EQ(find_record(DBBZ::by_code("WRONG"))[DBBZ::BZCI], "");
    EXPECT_EQ(card("C00001")[DBCF::CFII], "Q");
    EXPECT_EQ(record_by_id<SYST::Stored>(2)[SYST::euro_decimals], 2);
}

TEST_F(Upgrades, tell_the_interest_that_a_quarter_bears)
{
    auto status = record_by_id<SYST::Stored>(2);
    ASSERT_TRUE((status.set(SYST::quarterly_interest, {}), store_record(status)).ok());
    EXPECT_EQ(check_data_up_to_date(), 0);
    EXPECT_EQ(record_by_id<SYST::Stored>(2)[SYST::quarterly_interest], 1);
}

TEST_F(Upgrades, tell_the_corrections_of_a_stock_count)
{
    // A movement counts as a correction by its causal and by having no accounting date: the same
    // RETS in deposit 01 is one without a date and none with it. VEN and ACQ are none even without
    // a date.
    const struct {
        const char* causal;
        const char* deposit;
        DayNumber accounting_date;
        bool is_correction;
    } cases[] = {
        {"RETS", "01", 0, true},
        {"RETS", "05", 0, true},
        {"RETS", "01", today(), false},  // somebody has typed what broke
        {"VEN", "01", 0, false},
        {"TERU", "50", 0, true},  // goods of others
        {"RETC", "01", 0, true},
        {"ACQ", "01", 0, false},
    };
    // The second company needs its own TBXF record, again under the number 2, before movements are
    // stored there.
    ASSERT_EQ(store_record(Record<TBXF::Stored>(record_by_id<TBXF::Stored>(1)), 0).code, 2);
    for (const int company : {1, 2}) {
        ASSERT_EQ(ZRTClientSetCurrentAzienda(company), 0);
        for (const auto& c : cases) {
            const int kind = tipo_mov_mag(MVReadCau(c.causal));
            Record<DBMV::Stored> head;
            head.set(DBMV::causal, c.causal).set(DBMV::kind, kind).set(DBMV::date, today());
            // The kind of the causal decides the side: a load has its deposit as the one it goes
            // to, any other movement as the one it comes from.
            head.set(kind == DBMV::load ? DBMV::to_deposit : DBMV::from_deposit, c.deposit);
            ASSERT_GT(store_record(head.set(DBMV::accounting_date, c.accounting_date), 0), 0);
        }
    }
    ASSERT_EQ(ZRTClientSetCurrentAzienda(1), 0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    for (const int company : {1, 2}) {
        ASSERT_EQ(ZRTClientSetCurrentAzienda(company), 0);
        // The movements all have today's date, so the scan has to give them in the order they were
        // stored, which is that of the cases. A movement too many stops at the check inside the
        // loop, one too few leaves expected short of the end.
        const auto* expected = std::begin(cases);
        for (const auto& head : scan(DBMV::by_date(today()))) {
            ASSERT_NE(expected, std::end(cases));
            EXPECT_EQ(head[DBMV::corrects_count], expected->is_correction) << company << expected->causal;
            ++expected;
        }
        EXPECT_EQ(expected, std::end(cases));
    }
}

TEST_F(Upgrades, are_done_for_who_may_only_look)
{
    std::array<std::byte, sizeof zrt_udp.user> carlo {};
    RecordRef<TBPU::Stored>(carlo).set(TBPU::PUUT, "Carlo");
    UserRights looks = all_rights();
    // Takes a user with all rights and leaves him one: to open customers. The upgrades have to
    // change customers and much else that he may not touch.
    for (Operation& operation : looks.operations)
        operation.rights = operation.code == DBCF::code ? right::open : 0;
    write_operations(looks, carlo);
    const Result number = ZRTPutRecordFromRecID(TBPU::code, 0, carlo);
    ASSERT_GT(number, 0);
    // The user is known in two places: the database goes by his number, the program by the record
    // in zrt_udp.user. Both must be Carlo, or the test would run half as somebody else.
    ASSERT_GE(ZRTClientSetUserID(number), 0);
    ASSERT_GE(ZRTGetRecordFromRecID(TBPU::code, number, zrt_udp.user), 0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    // The first user looks at the outcome, so that Carlo's few rights don't decide what the checks
    // can read.
    ASSERT_GE(ZRTClientSetUserID(1), 0);
    EXPECT_EQ(done(), all_done);
    EXPECT_EQ(card("C00001")[DBCF::delivery_terms], "02");
}

// A refusal gives -1 and holds back the refused step alone: the country numbers are filled in, the
// delivery terms are not. The next call asks for that step and for no other.
TEST_F(Upgrades, that_are_refused_send_away_and_come_again)
{
    refused = "x.7.1";
    EXPECT_EQ(check_data_up_to_date(), -1);
    EXPECT_EQ(card("C00002")[DBCF::CFNA], 77);
    EXPECT_EQ(card("C00001")[DBCF::delivery_terms], "");
    // Of the five marks under this mask just 0x2000 is lacking, the one that goes with the
    // delivery terms.
    EXPECT_EQ(done() & 0x76000, 0x74000);
    refused = "no question";
    asked.clear();
    EXPECT_EQ(check_data_up_to_date(), 0);
    EXPECT_EQ(asked, "x.7.1 ");
    EXPECT_EQ(card("C00001")[DBCF::delivery_terms], "02");
}

// What a kill at some write leaves is in the file and its log at that moment.
TEST_F(Upgrades, are_whole_or_undone_after_a_kill)
{
    const std::string archive = scratch / "Prova.SOLV";
    std::vector<std::string> left;
    // Copies the archive before write 5, 42, 79 and so on, as a kill at that moment would leave
    // it.
    before_write = [&](int nth) {
        if (nth % 37 != 5)
            return;
        left.push_back(scratch / ("killed" + std::to_string(nth) + ".SOLV").c_str());
        std::filesystem::copy_file(archive, left.back());
        // SQLite keeps committed pages in the -wal file until they are moved to the main one, and
        // looks for it under the archive's name with this ending. A copy without it could lack
        // whole steps.
        std::filesystem::copy_file(archive + "-wal", left.back() + "-wal");
    };
    refuse_write(0);
    EXPECT_EQ(check_data_up_to_date(), 0);
    // Takes the hook away before the copies are opened, so that writes made then are not copied in
    // turn.
    before_write = {};
    // Five copies or more, so the upgrades must have made at least 153 writes: 5 + 4 * 37.
    ASSERT_GT(left.size(), 4U);
    // The open company has to be left and unloaded before a copy can take its place; the loop does
    // the same after each copy.
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    for (const std::string& killed : left) {
        ASSERT_EQ(ZRTServerLoadCompanyEx(killed, 0, 0, 0), 0);
        ASSERT_GT(ZRTInternalLogin(0), 0);
        // A mark and its data are there together or both are lacking. A mark without data would
        // leave the step undone for good; data without the mark would have it done twice.
        EXPECT_EQ((done() & 0x2000) != 0, card("C00001")[DBCF::delivery_terms] == "02") << killed;
        EXPECT_EQ((done() & 0x2000) != 0, has_record(TBDE::by_code("30"))) << killed;
        EXPECT_EQ((done() & 0x10000) != 0, card("C00002")[DBCF::CFNA] == 77) << killed;
        EXPECT_EQ((done() & 0x40000) != 0, card("C00002")[DBCF::is_foreign]) << killed;
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }
}

TEST_F(Upgrades, leave_out_a_record_that_cannot_be_read)
{
    // The place of a record: number 8 of the archive of customers above 48 bits, the id below. The
    // 8 is made 64 bits wide first, as a shift of an int by 48 is not defined.
    const auto place = std::int64_t {8} << 48 | find_record(DBCF::by_code("C00003")).id;
    execute("UPDATE record SET data = zeroblob(2176) WHERE place = " + std::to_string(place));
    EXPECT_EQ(check_data_up_to_date(), 0);
    // The damaged customer holds nothing up: all marks are set, the other cards are upgraded, and
    // he can't be found afterwards either.
    EXPECT_EQ(done(), all_done);
    EXPECT_EQ(card("C00002")[DBCF::CFNA], 77);
    EXPECT_FALSE(find_record(DBCF::by_code("C00003")));
}

TEST_F(Upgrades, tell_notes_whose_they_are)
{
    const auto customer = find_record(DBCF::by_code("C00002"));
    Record<DBNO::Stored> note;
    note.set(DBNO::company, 1).set(DBNO::archive, static_cast<std::int32_t>(DBCF::code)).set(DBNO::piece, 1);
    // An old note knows its owner by record id alone, with no code. The 5 is the length of
    // "Vuole".
    note.set(DBNO::used, 5).set(DBNO::note, "Vuole").set(DBNO::owner, customer.id);
    const Result id = store_record(note, 0);
    EXPECT_GT(id.code, 0);
    // The same note once more, for an id that no customer has: the upgrade must go on, and leave
    // an error line in its text file.
    note.set(DBNO::owner, 999);
    EXPECT_GT(store_record(note, 0).code, 0);
    EXPECT_EQ(check_data_up_to_date(), 0);

    const auto told = record_by_id<DBNO::Stored>(id.code);
    EXPECT_EQ(told[DBNO::owner_code], "C00002");
    EXPECT_EQ(told[DBNO::owner_number], customer.id);
    EXPECT_EQ(told[DBNO::code_length], 6);
    Buffer text;
    EXPECT_EQ(ZRTRead_Notes2(DBCF::code, key_bytes("C00002"), text), 0);
    EXPECT_EQ(dds_bytes(text).size(), 5U);  // where cards look for them
    // The file takes its name from the company file, Prova.SOLV, and has both the note that found
    // its owner and the failure to read the other's.
    const std::string lines = contents_of(scratch / "Prova_DBNO.txt");
    EXPECT_NE(lines.find("db = DBCF - codice = C00002"), lines.npos) << lines;
    EXPECT_NE(lines.find("!!!!err GetRecord"), lines.npos) << lines;
}

// They counted three boxes of seven as three pieces, and each company has its own orders.
TEST_F(Orders, of_earlier_versions_are_counted_anew_when_their_archive_first_opens)
{
    constexpr int second = 2;
    EXPECT_EQ(store_record(Record<SYST::Stored>(record_by_id<SYST::Stored>(1)), 0).code, second);
    Record<TBUT::Stored> company = record_by_id<TBUT::Stored>(1);
    EXPECT_EQ(store_record(company.set(TBUT::UTCO, "00000002"), 0).code, second);
    change(
        DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::second_unit, "SC").set(DBMG::conversion, 7); });
    deliver(20);
    OrderOf<Selling> boxes = confirmed_order<Selling>(hotel, {{"TAZ", 3}},
        [](auto& order) { order.rows[0].set(DBRO::unit, "SC").set(DBRO::fiscal_quantity, {}); });
    confirmed_order<Buying>(wholesaler, {{"TAZ", 10}});
    const Dec stock = on_hand("TAZ");

    // Leaves the asked company current, as keep_figures does too, so the order of calls decides in
    // which company the next step works.
    const auto figures_of = [](int number) {
        EXPECT_GE(ZRTClientSetCurrentAzienda(number), 0);
        const auto cups = find_record(DBMG::by_code("TAZ"));
        return std::pair(cups[DBMG::committed], cups[DBMG::on_order]);
    };
    const auto keep_figures = [&](int number, const Dec& committed, const Dec& on_order) {
        EXPECT_GE(ZRTClientSetCurrentAzienda(number), 0);
        change(DBMG::by_code("TAZ"),
            [&](auto& cups) { cups.set(DBMG::committed, committed).set(DBMG::on_order, on_order); });
    };
    ASSERT_GE(ZRTClientSetCurrentAzienda(second), 0);
    // With its number cleared the order is stored as a new one, in the company that is now
    // current.
    boxes.head.set(DBOR::internal_number, 0);
    ASSERT_GT(add_card(boxes), 0);
    // Wrong figures as they were kept: boxes counted as pieces, 3 in company 2 and 30 + 3 in
    // company 1. The 99 and the 0 on order are wrong too, since company 2 has ordered nothing and
    // company 1 has ordered ten.
    keep_figures(second, 3, 99);
    keep_figures(1, 33, 0);
    const auto open_archive = [] {
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        EXPECT_GE(ZRTUpdate_Local_CmmnData(zrt_udp.common), 0);
        const Unattended desk;
        EXPECT_EQ(check_data_up_to_date(), 0);
    };
    auto common = record_by_id<CMMN::Stored>(1);
    // Without this mark the orders are counted at the next opening, which sets it again.
    common.set(CMMN::companies, 2).set(CMMN::orders_verified, false);
    EXPECT_TRUE(store_record(common).ok());
    open_archive();
    EXPECT_EQ(figures_of(second), std::pair(Dec(21), Dec()));
    EXPECT_EQ(figures_of(1), std::pair(Dec(30 + 21), Dec(10)));
    // Company 1 is current after the line above. The count is to mend what is committed and on
    // order, and leave the stock alone.
    EXPECT_EQ(on_hand("TAZ"), stock);

    // The wrong figures are put back on purpose: as the mark is now set, a second opening must
    // leave them.
    keep_figures(1, 33, 0);
    open_archive();
    EXPECT_EQ(figures_of(1), std::pair(Dec(33), Dec())) << "only once";
}

}
