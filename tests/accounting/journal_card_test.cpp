/*
 * Drives the journal card the way a person would: begins an entry, types its fields in a chosen
 * order, then checks, saves, shows, edits, copies or deletes it and reads back what was posted.
 * Typing matters as much as the values, for each typed field may propose others, and a proposal
 * gives way later where a typed value stays. check() answers 0, a warning that can be agreed to or
 * a refusal that cannot; save() answers the entry's number or a refusal. Several tests count on
 * entries numbered from 1 in the order of posting, and on open items called 26 plus the document
 * number. Entries posted by written() go round the open sheet, so they also stand for a
 * colleague's work.
 */
#include "common/abroad.h"
#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/ledger.h"
#include "common/meanwhile.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/assets/entry_assets.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/nations.h"
#include "records/DBEF.h"
#include "records/DBRP.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "records/TBVA.h"
#include "rules/due_dates.h"
#include "tests/accounting/journal_fixture.h"

using namespace norvo;
using namespace norvo::journal;

TEST_F(JournalCards, mirrors_bring_the_fixed_customers_back_to_zero)
{
    // The mirror debits the fixed customer with the gross amount and credits him with the taxable
    // rows, which leaves exactly the VAT that the purchase had put there. For 800 at 22% and 100
    // at 10% that is 176 + 10 = 186, so 1086 against 900. FARM mirrors only the row with code 22R,
    // hence 800 + 176 = 976. FA has no mirror, and its text is empty.
    const struct {
        int type;
        const char* reason;
        const char* mirror;
    } cases[] = {
        {DBPN::invoice, "FARC", "D CINV 1086.00, C CINV 800.00, C CINV 100.00, C 24.01.001 186.00"},
        {DBPN::invoice, "FARM", "D CINV 976.00, C CINV 800.00, C 24.01.001 176.00"},
        {DBPN::invoice, "FAAU", "D CAUTO 1086.00, C CAUTO 800.00, C CAUTO 100.00, C 24.01.001 186.00"},
        {DBPN::intra_eu, "FAUE", "D CUE 1086.00, C CUE 800.00, C CUE 100.00, C 24.01.004 186.00"},
        {DBPN::invoice, "FA", ""},
    };
    int protocol = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reason);
        begin(c.type, c.reason, supplier, c.reason);
        add_line(purchases, "800", "22R");
        add_line(purchases, "100", "10");
        // The callback agrees to whatever is asked. FA needs this, because a row with 22R under a
        // reason that makes no mirror is warned about.
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        const std::int32_t number = sheet.card.save().code;
        // A mirror takes the number right after its purchase. Many tests below reach it as number
        // + 1, so a change in the order in which the two are stored would break them all.
        EXPECT_EQ(posted(number + 1), c.mirror);
        for (const char* fixed : {"CINV", "CAUTO", "CUE"})
            EXPECT_EQ(balance(fixed), "0.00");
        // FA finds no record here, so the counter rises only with a real mirror. The four mirrors
        // must get protocols 1 to 4 although their purchases have different reasons, which shows
        // that they share one numbering.
        if (const auto mirror = find_record(DBPN::by_number(number + 1))) {
            EXPECT_EQ(mirror[DBPN::protocol], ++protocol);
            EXPECT_EQ(mirror[DBPN::foreign_supplier], c.type == DBPN::intra_eu ? supplier : "");
        }
        // Saving an unchanged purchase has to replace its mirror in place. A mirror that was added
        // instead would stand at number + 2, since nothing has been posted after the first one.
        sheet.edit(number);
        EXPECT_EQ(save(), number);
        EXPECT_FALSE(has_record(DBPN::by_number(number + 2))) << "no second mirror";
    }
}

TEST_F(JournalCards, a_mirror_that_moves_to_another_register_takes_its_next_number)
{
    // The mirror of a FAAU purchase is posted with the reason AUTO, so giving that reason a
    // register of its own makes the mirror change registers when the purchase goes from FARC to
    // FAAU.
    change(TBCC::by_code("AUTO"), [](auto& reason) { reason.set(TBCC::vat_register, "V1"); });
    std::int32_t purchase = 0;
    for (const char* document : {"1", "2"}) {
        begin(DBPN::invoice, "FARC", supplier, document);
        add_line(purchases, document, "22");
        purchase = save();
    }
    sheet.edit(purchase);
    EXPECT_EQ(type(DBPN::reason, "FAAU"), 0);
    ASSERT_EQ(save(), purchase);
    const auto mirror = record_by_id<DBPN::Stored>(purchase + 1);
    // Register V1 and protocol 1 joined together give V11. The second mirror had protocol 2 in its
    // first register; keeping that number would read V12 and leave the new register without a
    // first entry.
    EXPECT_EQ(mirror[DBPN::vat_register] + std::to_string(mirror[DBPN::protocol]), "V11");
}

TEST_F(JournalCards, a_credit_note_is_mirrored_negative_and_a_failed_mirror_is_answered)
{
    // The reason is changed first so that the note counts as reverse charge. update_mirror() is
    // then called directly with an empty earlier entry, which makes it post a new mirror and
    // answer its number, the one that posted() reads.
    change(TBCC::by_code("NCA"), [](auto& reason) { reason.set(TBCC::vat_handling, lcai::reverse_charge); });
    const JournalEntry note = written(invoice("NCA", supplier, "9", {line(purchases, "100", "22")}));
    // The signs are turned but the sides stay: 100 and its 22 of VAT become -122 in debit against
    // -100 and -22 in credit. The mirror moves the fixed customer by -122 + 100 = -22, and the
    // note itself has to bring the other 22 for the balance to be zero.
    EXPECT_EQ(posted(update_mirror({}, note).code), "D CINV -122.00, C CINV -100.00, C 24.01.001 -22.00");
    EXPECT_EQ(balance("CINV"), "0.00");
    // VI is the register of the mirrors. Once it is printed to the end of the month a mirror dated
    // in March has no place in it, and the refusal must come back as the answer instead of a
    // number.
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, march(31)); });
    EXPECT_EQ(update_mirror({}, note), refusal::register_printed);
}

TEST_F(JournalCards, an_integration_that_is_typed_beside_the_purchases_own_asks_first)
{
    // The saved purchase has already made its own integration, document 7 for 800. What is typed
    // next under INRC is a second one by hand, and the question depends on both the document and
    // the amount: 300 passes, 800 is asked about.
    begin(DBPN::invoice, "FARC", supplier, "7");
    add_line(purchases, "800", "22");
    save();
    begin(DBPN::invoice, "INRC", "CINV", "7");
    Row& integrated = add_line(sales, "300", "22");
    EXPECT_EQ(sheet.card.check(), 0) << "it is another supplier's";
    type(integrated, DBRN::taxable, euro("800"));
    EXPECT_EQ(sheet.card.check(), warning::integrated_already);
    card().set(DBPN::document, "8");
    const std::int32_t other = save();
    // The same question must come when a stored integration is corrected, not only when a new one
    // is typed. As document 8 it passes; renamed to 7 it meets the purchase's own integration
    // again.
    ASSERT_TRUE(sheet.card.show(other).ok() && sheet.card.edit().ok());
    EXPECT_EQ(sheet.card.check(), 0);
    card().set(DBPN::document, "7");
    EXPECT_EQ(sheet.card.check(), warning::integrated_already);
}

TEST_F(JournalCards, a_VAT_entry_is_proposed_a_day_that_is_not_settled)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // start_new() is called at each use, so the date is proposed afresh from the status as it then
    // stands. A value read once would hide the change that is made to the settled day below.
    const auto proposed = [&](int entry_type) {
        sheet.card.start_new(entry_type);
        return DayNumber {card()[DBPN::date]};
    };
    const DayNumber last = fresh_status()[SYST::entry_date];
    EXPECT_EQ(proposed(DBPN::invoice), last);
    // The last entry's day is now inside the settled period. An invoice, which moves VAT, has to
    // be proposed another day, while a general entry may still take the last one. The status is
    // written to the archive as well as changed in memory.
    company_status().set(SYST::settled_to, last);
    ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
    EXPECT_EQ(proposed(DBPN::invoice), rules::proposed_day());
    EXPECT_EQ(proposed(DBPN::general), last);
}

TEST_F(JournalCards, a_purchase_whose_mirror_is_printed_stays_as_it_is)
{
    begin(DBPN::invoice, "FARC", supplier, "7");
    add_line(purchases, "800", "22");
    const std::int32_t number = save();
    // The entry is opened anew at each call, because a save ends the editing and a refused save
    // must not leave its figures behind for the next attempt.
    const auto change_to = [&](std::string_view taxable, std::int32_t answer) {
        sheet.edit(number);
        type(card().rows()[1], DBRN::taxable, euro(taxable));
        EXPECT_EQ(sheet.card.save(), answer);
    };
    change_to("900", number);
    // 900 and its 22%, 198, make 1098. The mirror followed the corrected purchase under the same
    // number.
    EXPECT_EQ(posted(number + 1), "D CINV 1098.00, C CINV 900.00, C 24.01.001 198.00");
    EXPECT_EQ(balance("CINV"), "0.00");
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, march(31)); });
    // The purchase itself could be changed, but its mirror lies in a printed register. Both are
    // refused together: if only the purchase were stored, the fixed customer would no longer come
    // back to zero. The checks below prove that the mirror and the supplier's balance still stand
    // at 900.
    change_to("1000", refusal::mirror_refused);
    EXPECT_EQ(get_extra_proc(DBPN::code)->may_delete(number), refusal::register_printed);
    EXPECT_EQ(posted(number + 1), "D CINV 1098.00, C CINV 900.00, C 24.01.001 198.00");
    EXPECT_EQ(balance(supplier), "-900.00");
}

TEST_F(JournalCards, an_amount_in_a_currency_is_converted_and_controlled_in_it)
{
    // Amounts in currency are divided by this rate: 200 / 1,2 = 166,67. CH has no rate yet, so the
    // first conversion must leave the euro field blank instead of filling in 200 or 0.
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, euro("1,2")); });
    begin(DBPN::intra_eu, "FAUE", supplier, "1");
    type(DBPN::currency, "CH");
    Row& row = add_line(purchases, "0", "22");
    type(row, DBRN::taxable_in_currency, euro("200"));
    EXPECT_TRUE(row.blank(DBRN::taxable)) << "without a rate, nothing is worth the same in euro";
    type(DBPN::currency, "US");
    EXPECT_EQ(shown(row[DBRN::taxable]), "166.67") << "it follows the currency";
    // From here the euro amount is a typed one and no longer follows the currency. Typing the
    // amount in currency again, three lines on, gives it back to the conversion.
    type(row, DBRN::taxable, euro("170"));
    type(DBPN::currency, "");
    EXPECT_EQ(shown(row[DBRN::taxable]), "170.00") << "typed by a person";
    type(DBPN::currency, "US");
    type(row, DBRN::taxable_in_currency, euro("200"));
    EXPECT_EQ(shown(row[DBRN::taxable]), "166.67");
    // 22% of 166.67 is 36.67, which gives a total of 203.34. The supplier is owed only the 166.67,
    // because the VAT of such a purchase is reversed.
    EXPECT_EQ(shown(card()[TOFT]), "203.34");
    EXPECT_EQ(shown(card()[PAIM].euro), "166.67") << "the supplier isn't paid the VAT";
    // The control total is compared in the currency of the document. 203,34 is the right total in
    // euro and is still asked about; 200, the amount on the supplier's paper, is accepted.
    card().set(CHKT, euro("203,34"));
    EXPECT_EQ(sheet.card.check(), warning::control_total_differs);
    card().set(CHKT, euro("200"));
    ASSERT_GE(sheet.card.show(save()), 0);
    EXPECT_EQ(shown(card()[TOXT]), "200.00");

    // The stored entry was posted at 1,2. These later rates tell apart what is taken from the
    // entry and what from the table: 200 / 0,8 = 250 for CH, 200 / 1,2 = 166.67 on returning to
    // US, and only a copy takes the new rate, 200 / 1,5 = 133.33.
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, euro("1,5")); });
    change(TBVA::by_code("CH"), [](auto& franc) { franc.set(TBVA::VAEI, euro("0,8")); });
    ASSERT_GE(sheet.card.edit(), 0);
    type(DBPN::currency, "CH");
    EXPECT_EQ(shown(card().rows()[1][DBRN::taxable]), "250.00") << "though the first rate is another by now";
    type(DBPN::currency, "US");
    EXPECT_EQ(shown(card().rows()[1][DBRN::taxable]), "166.67") << "as it was posted";
    sheet.card.start_copy();
    EXPECT_EQ(shown(card().rows()[1][DBRN::taxable]), "133.33") << "at the rate of today";
}

TEST_F(JournalCards, the_account_that_a_supplier_brings_goes_with_him)
{
    // Rows are looked up again at each call, so the lambda reads what the card holds after the
    // last typed field and not a reference taken before it.
    const auto account = [&] { return card().rows()[1][line_account]; };
    change(DBCF::by_code(supplier), [](auto& party) { party.set(DBCF::CFsk, "31.02.005"); });
    change(DBCF::by_code("F00005"), [](auto& party) { party.set(DBCF::CFsk, purchases); });
    begin(DBPN::invoice, "FA", supplier, "7");
    EXPECT_EQ(account(), "31.02.005");
    EXPECT_EQ(type(MOCF, "F00005"), 0);
    EXPECT_EQ(account(), purchases);
    // A typed account must outlive a change of supplier, where a proposed one is replaced. begin()
    // then starts a new entry, in which the field counts as untyped again and the supplier's own
    // account returns.
    type(card().rows()[1], line_account, "31.03.001");
    EXPECT_EQ(type(MOCF, supplier), 0);
    EXPECT_EQ(account(), "31.03.001") << "typed by a person";
    begin(DBPN::invoice, "FA", supplier, "7");
    EXPECT_EQ(account(), "31.02.005");
    // A supplier without an account has to clear what the former one proposed. Leaving 31.02.005
    // there would post the purchase to an account that belongs to somebody else.
    change(DBCF::by_code("F00005"), [](auto& party) { party.set(DBCF::CFsk, ""); });
    EXPECT_EQ(type(MOCF, "F00005"), 0);
    EXPECT_EQ(account(), "") << "he has none";
}

TEST_F(JournalCards, another_reason_brings_its_own_accounts_and_words)
{
    // The lambda types the given reasons one after another into one new entry and joins both
    // accounts and the description of its first row, so that one comparison covers all that a
    // reason brings.
    const auto typed_as = [&](std::initializer_list<const char*> reasons) {
        sheet.card.start_new(DBPN::general);
        type(DBPN::date, march(15));
        for (const char* reason : reasons)
            EXPECT_EQ(type(DBPN::reason, reason), 0);
        const Row& row = card().rows()[1];
        return row[DBRN::debit_account] + "|" + row[DBRN::credit_account] + "|" + row[DBRN::description];
    };
    const std::string payment = typed_as({"PAG"});
    // This is needed for the next check to mean something: if both reasons proposed the same, a
    // leftover of INC after PAG would go unnoticed.
    EXPECT_NE(payment, typed_as({"INC"}));
    EXPECT_EQ(payment, typed_as({"INC", "PAG"}));
}

TEST_F(JournalCards, the_party_that_a_reason_has_proposed_goes_with_it)
{
    // FV is given the customer and FA the supplier as their own party; FARC has none. Passing from
    // one to the next has to replace the party, and the last step has to empty both the party and
    // the terms that had come with him.
    change(TBCC::by_code("FV"), [](auto& reason) { reason.set(TBCC::CAD[0], customer); });
    change(TBCC::by_code("FA"), [](auto& reason) { reason.set(TBCC::CAA[0], supplier); });
    begin(DBPN::invoice, "FV");
    EXPECT_EQ(card()[MOCF], customer);
    EXPECT_EQ(type(DBPN::reason, "FA"), 0);
    EXPECT_EQ(card()[MOCF], supplier);
    EXPECT_EQ(type(DBPN::reason, "FARC"), 0);
    EXPECT_EQ(card()[MOCF], "");
    EXPECT_EQ(card()[DBPN::terms], "");
    EXPECT_EQ(type(DBPN::reason, "FV"), 0);
    EXPECT_EQ(type(DBPN::terms, "CONT"), 0);
    EXPECT_EQ(type(DBPN::reason, "FARC"), 0);
    // The party was proposed by FV and goes; the terms were typed and stay. Joined together they
    // must read only CONT.
    EXPECT_EQ(card()[MOCF] + card()[DBPN::terms], "CONT") << "typed by a person";
    EXPECT_EQ(type(MOCF, supplier), 0);
    // A supplier that somebody has typed is not swapped for the customer that FV would propose.
    // The reason itself is refused, so the contradiction is seen.
    EXPECT_EQ(type(DBPN::reason, "FV"), refusal::party_against_reason) << "typed by a person";
}

TEST_F(JournalCards, amounts_may_be_typed_with_their_vat)
{
    // The bit 0x80 switches on the typing of gross amounts. It is added to the value found, so the
    // other variants stay as they are, and the value is put back further down before the remaining
    // checks.
    const std::int32_t before = configured(configuration::more_variants);
    configure(configuration::more_variants, before | 0x80);
    begin(DBPN::invoice, "FARC", supplier, "1");
    EXPECT_EQ(shown(add_line(purchases, "100", "22")[DBRN::taxable]), "100.00") << "no VAT is charged";
    // Under code 22R the supplier charges no VAT, so 122 is taken as it is. When the code is
    // corrected to 22 the same typed 122 becomes a gross amount and splits into 100 and 22.
    begin(DBPN::invoice, "FARM", supplier, "1");
    Row& corrected = add_line(purchases, "122", "22R");
    EXPECT_EQ(type(corrected, DBRN::vat_code, "22"), 0);
    EXPECT_EQ(shown(corrected[DBRN::taxable]) + " " + shown(corrected[DBRN::vat]), "100.00 22.00");
    begin(DBPN::invoice, "FV", customer, "1");
    Row& row = add_line(sales, "122", "22");
    // N4 carries no VAT, so for a moment all 122 is taxable. On returning to 22 the split must
    // start from the typed 122; working on from the taxable field would still leave 122 there and
    // add 26.84.
    for (const char* const code : {"N4", "22"})
        EXPECT_EQ(type(row, DBRN::vat_code, code), 0);
    configure(configuration::more_variants, before);
    EXPECT_EQ(shown(row[DBRN::taxable]) + " " + shown(row[DBRN::vat]), "100.00 22.00");
    EXPECT_EQ(type(row, DBRN::vat_code, "22D4"), warning::undeductible_not_purchase);
    EXPECT_EQ(type(row, line_account, "11.01.001"), refusal::reserved_row_account);
}

TEST_F(JournalCards, instalments_changed_by_hand_must_add_up_and_keep_their_shares_of_other_totals)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, lcpt::one_by_one); });
    begin(DBPN::invoice, "FV", "C00001", "1");
    add_line(sales, "1000", "22");
    Rows& due = card().rows_of(SCDT);
    ASSERT_EQ(due.count(), 2);
    // 610 euro are 1,181,125 lire, twice that is 2,362,250, while 1220 euro are 2,362,249. The
    // check has to go by the euro, or even an equal split would be refused for one lira.
    type(due[1], SCIM, rules::in_both(euro("610")));
    EXPECT_EQ(sheet.card.check(), 0) << "though the lire differ by one";
    // 600 and the untouched 610 make 1210 against a total of 1220, which is refused. The second
    // instalment is not adjusted by itself; the person has to type the 620.
    type(due[1], SCIM, rules::in_both(euro("600")));
    EXPECT_EQ(sheet.card.check(), refusal::instalments_differ);
    type(due[2], SCIM, rules::in_both(euro("620")));
    const std::int32_t number = save();
    const auto item = find_record(DBPA::by_entry(number));
    // The second instalment is due[2] on the card, whose rows count from 1, and instalments[1] in
    // the stored item, whose array counts from 0.
    EXPECT_EQ(shown(item[DBPA::instalments[1]][DBPA::Instalment::amount].euro), "620.00");

    sheet.edit(number);
    // A new document date moves the due dates and so works the instalments out again. The typed
    // amounts have to come through this as shares of the total: 620 of 1220 stays 620, and becomes
    // 1240 when the total doubles to 2440.
    type(DBPN::document_date, march(14));
    EXPECT_EQ(shown(due[2][SCIM].euro), "620.00");
    type(card().rows()[1], DBRN::taxable, euro("2000"));
    EXPECT_EQ(shown(due[2][SCIM].euro), "1240.00");
    type(DBPN::document_date, march(15));
    EXPECT_EQ(shown(due[2][SCIM].euro), "1240.00");
    // Going to other terms and back drops the typed shares. RB3060 then splits 2440 into two
    // halves of 1220.
    type(DBPN::terms, "BB30");
    type(DBPN::terms, "RB3060");
    EXPECT_EQ(shown(due[2][SCIM].euro), "1220.00") << "of other terms";
}

TEST_F(JournalCards, typed_instalments_keep_their_shares_also_where_the_terms_put_the_vat_on_the_first)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) {
        terms.set(TBPG::CPTI, lcpt::one_by_one).set(TBPG::CPca, rules::vat_split::on_first);
    });
    begin(DBPN::invoice, "FV", "C00001", "1");
    add_line(sales, "1000", "22");
    Rows& due = card().rows_of(SCDT);
    // The taxable 1000 is halved and the whole VAT goes on the first: 500 + 220 = 720, which
    // leaves 500 for the second.
    EXPECT_EQ(shown(due[1][SCIM].euro), "720.00");
    type(due[1], SCIM, rules::in_both(euro("1159")));
    type(due[2], SCIM, rules::in_both(euro("61")));
    const std::int32_t number = save();

    sheet.edit(number);
    type(DBPN::document_date, march(14));
    EXPECT_EQ(shown(due[2][SCIM].euro), "61.00");
    type(card().rows()[1], DBRN::taxable, euro("2000"));
    // 61 of 1220 is one twentieth, and a twentieth of 2440 is 122. The typed share is taken of the
    // whole total; the rule that puts the VAT on the first instalment applies only to amounts that
    // were proposed.
    EXPECT_EQ(shown(due[2][SCIM].euro), "122.00");
    type(DBPN::terms, "BB30");
    type(DBPN::terms, "RB3060");
    // The other terms have wiped out the typed shares, so the rule of the terms is in force again
    // and 1000 gives the 720 of the beginning.
    type(card().rows()[1], DBRN::taxable, euro("1000"));
    EXPECT_EQ(shown(due[1][SCIM].euro), "720.00") << "nobody has typed these";
}

// A twentieth waits for a year, until the work has proved good.
TEST_F(JournalCards, a_retention_stays_one_whatever_is_corrected)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, lcpt::one_by_one); });
    // Writes each instalment as its amount followed by a space, with 2027 before it where the
    // typed due date is still there. One string thus shows whether both the share and the date of
    // the retention were kept.
    const auto dues = [&] {
        std::string all;
        for (const Row& due : card().rows_of(SCDT))
            all += (due[SCDT] == Kt2ToDate(2027, 2, 28) ? "2027 " : "") + shown(due[SCIM].euro) + ' ';
        return all;
    };
    begin(DBPN::invoice, "FA", supplier, "1");
    type(DBPN::terms, "RB3060");
    add_line(purchases, "1000", "22");
    Rows& due = card().rows_of(SCDT);
    type(due[1], SCIM, rules::in_both(euro("1159")));
    type(due[2], SCIM, rules::in_both(euro("61")));
    type(due[2], SCDT, Kt2ToDate(2027, 2, 28));
    const std::int32_t number = save();

    sheet.edit(number);
    // FARC leaves the VAT out of what the supplier is owed, so the total falls from 1220 to 1000.
    // A twentieth of that is 50, still due on the typed day.
    EXPECT_EQ(type(DBPN::reason, "FARC"), 0);
    EXPECT_EQ(dues(), "950.00 2027 50.00 ");
    // With a total of zero both instalments are zero and no share can be read from them. The
    // shares have to be remembered from before, so that 7000 splits into 6650 and 350 again.
    type(card().rows()[1], DBRN::taxable, euro("0"));
    type(card().rows()[1], DBRN::taxable, euro("7000"));
    EXPECT_EQ(dues(), "6650.00 2027 350.00 ");
}

TEST_F(JournalCards, cash_terms_settle_at_once_by_an_entry_that_is_locked)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    type(DBPN::terms, "CONT");
    add_line(purchases, "100", "22");
    const std::int32_t number = save();
    EXPECT_EQ(item_balance(supplier, "261"), "0.00");
    // The payment is an entry of its own, posted right after the invoice. It is locked because it
    // belongs to the invoice: correcting it by itself would let the two disagree.
    ASSERT_GE(sheet.card.show(number + 1), 0);
    EXPECT_EQ(card().type(), DBPN::general);
    EXPECT_EQ(card().lock_reason, refusal::automatic_entry);

    sheet.edit(number);
    // Terms that are not cash must take the automatic payment back on saving. The item then owes
    // the full 122 again, while the invoice keeps its number.
    type(DBPN::terms, "BB30");
    EXPECT_EQ(save(), number);
    EXPECT_EQ(item_balance(supplier, "261"), "122.00");
}

TEST_F(JournalCards, an_invoice_stays_paid_when_other_terms_were_mistyped)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    type(DBPN::terms, "CONT");
    add_line(purchases, "100", "22");
    ASSERT_TRUE(sheet.card.show(save()).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::terms, "CINT"), refusal::not_in_table);
    // set() puts the value back without typing it, as an undo does. The refused CINT must not have
    // cleared what belongs to CONT, or the saved invoice would lose its payment.
    card().set(DBPN::terms, "CONT");  // by Ctrl+Z
    save();
    EXPECT_EQ(item_balance(supplier, "261"), "0.00");
}

TEST_F(JournalCards, a_payment_keeps_its_invoice_when_another_account_was_mistyped)
{
    for (const char* document : {"1", "2"})
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
    // The customer has two equal invoices, so 262 can only have come from being typed. A mistyped
    // account is refused, and putting the right one back with set() must find the item and its
    // 1220 untouched, since nothing would propose them again.
    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "262"), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, "C00099"), refusal::not_in_table);
    row.set(DBRN::credit_account, customer);
    EXPECT_EQ(row[DBRN::open_item], "262");
    EXPECT_EQ(shown(row[DBRN::credit]), "1220.00");
}

TEST_F(JournalCards, a_stored_entry_keeps_its_protocol_and_a_copy_takes_the_next)
{
    // This note holds protocol 1 and the invoice after it protocol 2. The test relies on both
    // reasons numbering in the same register, so that a new entry there would get 3.
    const std::int32_t first
        = written(invoice("NCA", supplier, "1", {line(purchases, "100", "22")})).number();
    written(invoice("FA", supplier, "2", {line(purchases, "100", "22")}));
    ASSERT_GE(sheet.card.show(first), 0);
    EXPECT_EQ(shown(card()[TOFT]), "122.00") << "a credit note reads positive";
    ASSERT_GE(sheet.card.edit(), 0);
    EXPECT_EQ(type(DBPN::reason, "NCAF"), refusal::other_item_handling);
    // FAUE moves the entry to register AE for a while. On returning to NCA it must get back its
    // own protocol 1 and not the next free 3, or the register would show a gap.
    EXPECT_EQ(type(DBPN::reason, "FAUE"), 0);
    EXPECT_EQ(card()[DBPN::vat_register], "AE");
    EXPECT_EQ(type(DBPN::reason, "NCA"), 0);
    EXPECT_EQ(card()[DBPN::protocol], 1);
    card().set(DBPN::paid, true);
    // A copy is a new document: it takes protocol 3 and isn't marked as paid. Its document number
    // is still that of the original, so check() refuses it until another one is typed.
    sheet.card.start_copy();
    EXPECT_FALSE(card()[DBPN::paid]);
    EXPECT_EQ(card()[DBPN::protocol], 3);
    EXPECT_EQ(sheet.card.check(), refusal::document_registered);
    card().set(DBPN::document, "3");
    EXPECT_EQ(posted(save()), posted(first));
}

TEST_F(JournalCards, a_printed_register_takes_no_entry_and_locks_those_that_it_has)
{
    const std::int32_t number
        = written(invoice("FA", supplier, "1", {line(purchases, "100", "22")})).number();
    change(TBRV::by_code("A1"), [](auto& book) { book.set(TBRV::printed_to, march(15)); });
    ASSERT_GE(sheet.card.show(number), 0);
    EXPECT_EQ(card().lock_reason, refusal::register_printed);
    sheet.card.start_new(DBPN::invoice);
    // The date that is proposed lies within the printed part of A1. The refusal appears at the
    // reason because only the reason tells which register is meant; after a later date is typed
    // the same reason passes.
    EXPECT_EQ(type(DBPN::reason, "FA"), refusal::before_last_protocol);
    EXPECT_EQ(type(DBPN::date, march(16)), 0);
    EXPECT_EQ(type(DBPN::reason, "FA"), 0);
    EXPECT_EQ(type(DBPN::date, march(14)), refusal::before_last_protocol);

    // The 20th is after the printed 15th, so this entry can be opened for correction. The register
    // is then printed to the 25th while the card is open.
    JournalEntry later = invoice("FA", supplier, "2", {line(purchases, "9", "22")});
    later.head.set(DBPN::date, march(20));
    const std::int32_t open = written(later).number();
    ASSERT_TRUE(sheet.card.show(open).ok() && sheet.card.edit().ok());
    change(TBRV::by_code("A1"), [](auto& book) { book.set(TBRV::printed_to, march(25)); });
    // The new day, the 28th, would be free, but the entry has already been printed on the 20th.
    // The check therefore has to look at the stored day as well as the typed one.
    card().set(DBPN::date, march(28));
    EXPECT_EQ(sheet.card.check(), refusal::printed_meanwhile) << "on another day, too";
}

TEST_F(JournalCards, a_purchase_whose_mirror_is_refused_is_not_saved)
{
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, march(31)); });
    begin(DBPN::intra_eu, "FAUE", supplier, "7");
    add_line(purchases, "400", "22");
    // check() finds nothing wrong, because the mirror is only posted, and can only be refused,
    // when the purchase is saved.
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(sheet.card.save(), refusal::mirror_refused);
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, 0); });
    // An account that doesn't exist is stored as the fixed one for this VAT. The mirror could now
    // enter its register again, so the second refusal comes from the accounts alone.
    Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
    ASSERT_TRUE(store_record(codes.set(TBXF::intra_eu_sales_vat, "24.99.999"), 1).ok());
    EXPECT_EQ(sheet.card.save(), refusal::fixed_accounts_missing);
    // Asked without a number, the key fits any entry. Neither of the two refused saves may have
    // left a purchase without its mirror.
    EXPECT_FALSE(has_record(DBPN::by_number()));
}

TEST_F(JournalCards, the_document_date_follows_until_it_is_typed)
{
    // The entry that is begun here and then dropped has had its own fields filled. start_new() has
    // to forget them, or the document date would count as typed and stop following the date.
    begin(DBPN::invoice, "FV", customer, "1");
    sheet.card.start_new(DBPN::invoice);
    EXPECT_EQ(type(DBPN::date, march(10)), 0);
    EXPECT_EQ(type(DBPN::date, march(20)), 0);
    EXPECT_EQ(card()[DBPN::document_date], march(20));
    EXPECT_EQ(type(DBPN::document_date, march(18)), 0);
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    EXPECT_EQ(card()[DBPN::document_date], march(18));

    // A new entry is begun on the 15th, which proposes the same day as document date, and then the
    // stored entry is shown instead. Its document date is also the 15th but is its own, so it must
    // not follow the date to the 20th.
    const std::int32_t stored = written(invoice("FV", customer, "9", {line(sales, "100", "22")})).number();
    sheet.card.start_new(DBPN::invoice);
    EXPECT_EQ(type(DBPN::date, march(15)), 0);
    ASSERT_TRUE(sheet.card.show(stored).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::date, march(20)), 0);
    EXPECT_EQ(card()[DBPN::document_date], march(15)) << "which the new one had proposed";
}

TEST_F(JournalCards, a_copy_has_the_rates_of_today)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    JournalEntry rounded = invoice("FV", customer, "2", {line(sales, "1000", "22")});
    // One cent more than 22% of 1000, as it may stand on the paper. The copy must leave such an
    // amount alone, because it was not worked out from the rate.
    rounded.vat_rows[0].vat = euro("220,01");
    written(rounded);
    // Takings contain their VAT. At the new rate 1230 splits into 1000 and 230, while the first
    // invoice gets 23% of 1000, so the same 230 is reached from both directions.
    written(invoice("CORR", "", "", {takings_row(sales, euro("1230"), "22")}, DBPN::takings));
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::rate, 23); });
    for (const auto& [entry, vat] :
        {std::pair(1, "230.00"), std::pair(2, "220.01"), std::pair(3, "230.00")}) {
        ASSERT_TRUE(sheet.card.show(entry).ok());
        sheet.card.start_copy();
        EXPECT_EQ(shown(card().rows()[1][DBRN::vat]), vat);
    }
}

// A document of another day stays that document.
TEST_F(JournalCards, a_copied_transfer_has_its_own_date_in_both_places)
{
    // The pairs give the document's day before and after copying; 0 is no date. Only the 15th, the
    // day of the entry itself, moves along to the 25th. The 10th belongs to another document and a
    // blank date stays blank.
    for (const auto& [document, copied] : {std::pair(15, 25), std::pair(10, 10), std::pair(0, 0)}) {
        SCOPED_TRACE(document);
        const auto day = [](int number) { return number == 0 ? DayNumber {0} : march(number); };
        begin(DBPN::general, "GIRO");
        EXPECT_EQ(type(DBPN::document_date, day(document)), 0);
        Row& row = card().rows()[1];
        type(row, DBRN::debit_account, purchases);
        type(row, DBRN::credit_account, bank);
        type(row, DBRN::debit, euro("70"));
        ASSERT_GE(sheet.card.show(save()), 0);
        sheet.card.start_copy();
        EXPECT_EQ(type(DBPN::date, march(25)), 0);
        EXPECT_EQ(card()[DBPN::document_date], day(copied));
    }
}

TEST_F(JournalCards, a_payment_makes_the_deductible_part_of_deferred_vat_due)
{
    // The VAT on 1000 is 220, and with code 22D5 half of it may be deducted. Only these 110 wait
    // on the deferred account; the other half has to be kept out of it.
    written(invoice("FAC", supplier, "1", {line(purchases, "1000", "22D5")}));
    const std::string deferred = fixed_codes()[TBXF::deferred_vat];
    EXPECT_EQ(balance(deferred), "110.00");
    begin(DBPN::general, "PAGC");
    EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, supplier), 0);
    // The payment shows the whole VAT of the invoice, 220, while the posting below moves just the
    // deductible 110 from the deferred account to that of the purchases.
    EXPECT_EQ(shown(card()[DBPN::vat]), "220.00");
    EXPECT_EQ(type(DBPN::deferred_document, 7), refusal::not_in_archive);
    EXPECT_EQ(type(DBPN::deferred_document, 1), 0);
    ASSERT_GE(sheet.card.show(save()), 0);
    // The posting of the VAT must not appear as a row of the payment when it is shown again, for
    // then a later save would post it twice.
    EXPECT_EQ(card().rows().count(), 1);
    EXPECT_EQ(balance(deferred), "0.00");
    EXPECT_EQ(balance(fixed_codes()[TBXF::purchases_vat]), "110.00");
}

TEST_F(JournalCards, a_general_row_names_accounts_and_is_offered_the_imbalance)
{
    begin(DBPN::general, "PAG");
    Row& row = card().rows()[1];
    // 30.01 is a group of accounts, not one that can be posted to. 23.01.001 exists but is kept
    // for entries that the program makes itself.
    EXPECT_EQ(type(row, DBRN::debit_account, "30.01"), refusal::account_needed);
    EXPECT_EQ(type(row, DBRN::debit_account, "23.01.001"), refusal::reserved_account);
    EXPECT_EQ(type(row, DBRN::debit_account, purchases), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "261"), refusal::no_such_open_item);
    EXPECT_EQ(type(row, DBRN::debit_account, "02.01.006"), 0);
    EXPECT_EQ(row[DBRN::open_item], "");
    // The credit account has come with the reason, so the imbalance has somewhere to go: 70 in
    // debit offers 70 in credit. Without an account on that side no amount is proposed.
    type(row, DBRN::debit, euro("70"));
    EXPECT_EQ(shown(row[DBRN::credit]), "70.00");
    EXPECT_TRUE(find_record(DBPN::by_number(save()))[DBPN::names_asset]);
}

TEST_F(JournalCards, the_imbalance_is_offered_in_whatever_order_a_row_is_typed)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    // The row that the reason has proposed is removed, so that each new row begins without
    // accounts and the order of typing alone decides what is offered.
    card().rows().clear();
    for (const char* credited : {sales, customer, "#"}) {
        Row& row = card().rows().add();
        type(row, DBRN::debit_account, bank);
        type(row, DBRN::debit, euro("70"));
        EXPECT_TRUE(row.blank(DBRN::credit));
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        // The amount is offered as soon as the account follows it, but not for a bare #, which
        // stands for no account: money there would belong to nobody.
        EXPECT_EQ(shown(row[DBRN::credit]), credited == std::string_view("#") ? "0.00" : "70.00");
    }
    EXPECT_EQ(card().rows()[2][DBRN::open_item], "261");
}

TEST_F(JournalCards, a_row_that_balances_the_entry_is_proposed_one_side)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("NCV", customer, "2", {line(sales, "100", "22")}));
    begin(DBPN::general, "INC");
    Row& paid = card().rows()[1];
    type(paid, DBRN::debit_account, bank);
    type(paid, DBRN::credit_account, customer);
    type(paid, DBRN::open_item, "261");
    // The customer owes 1220 and has a credit note of 122, so he sends 1098. The credit of 1220
    // closes the invoice whole, and the difference of 122 is left for the second row.
    type(paid, DBRN::debit, euro("1098"));
    type(paid, DBRN::credit, euro("1220"));
    Row& set_off = card().rows().add();
    type(set_off, DBRN::debit_account, customer);
    type(set_off, DBRN::open_item, "262");
    // The missing 122 goes to the debit only. Proposing it on both sides, as for a row that
    // carries a payment by itself, would leave the entry out of balance by the same amount.
    EXPECT_EQ(shown(set_off[DBRN::debit]) + ' ' + shown(set_off[DBRN::credit]), "122.00 0.00");
    EXPECT_GT(save(), 0);
}

TEST_F(JournalCards, both_sides_of_a_proposed_payment_become_a_part_of_it)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    EXPECT_EQ(shown(row[DBRN::debit]) + " " + shown(row[DBRN::credit]), "1220.00 1220.00");
    // Both amounts were proposed from the item, so a typed 610 is read as a part payment and the
    // other side follows it down from 1220.
    EXPECT_EQ(type(row, DBRN::debit, euro("610")), 0);
    EXPECT_EQ(shown(row[DBRN::credit]), "610.00");
}

TEST_F(JournalCards, an_invoice_stays_paid_whole_where_its_money_is_lowered_by_costs_of_another_row)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    Row& paid = card().rows()[1];
    type(paid, DBRN::debit_account, bank);
    type(paid, DBRN::credit_account, customer);
    // paid is used again after this row is added, so adding rows must not invalidate references to
    // earlier ones. The costs have to stand before the money is lowered, because they are what
    // explains the difference.
    Row& costs = card().rows().add();
    type(costs, DBRN::debit_account, purchases);
    type(costs, DBRN::debit, euro("5"));
    type(paid, DBRN::debit, euro("1215"));
    // 1215 from the bank and 5 of costs make up the 1220. The credit must not fall to 1215 as in a
    // part payment, or the invoice would stay open for 5.
    EXPECT_EQ(shown(paid[DBRN::credit]), "1220.00");
    EXPECT_GT(save(), 0);
}

TEST_F(JournalCards, a_copied_payment_names_the_invoice_that_is_open_now)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    const std::int32_t paid = written(transfer("INC", bank, customer, "261", "1220")).number();
    // The payment is shown and copied again at each call, so the item that is named is sought
    // among those open at that moment.
    const auto copied = [&] {
        EXPECT_TRUE(sheet.card.show(paid).ok());
        sheet.card.start_copy();
        return card().rows()[1][DBRN::open_item];
    };
    written(invoice("NCV", customer, "3", {line(sales, "10", "22")}));
    // Item 263 is a credit note and can't be what incoming money pays. The copy keeps 261 although
    // it is closed, and check() then asks; once invoice 2 is there, the copy names that one.
    EXPECT_EQ(copied(), "261") << "money settles no credit note";
    EXPECT_EQ(sheet.card.check(), warning::item_overpaid);
    type(card().rows()[1], DBRN::open_item, "263");
    EXPECT_EQ(sheet.card.check(), warning::item_overpaid);
    written(invoice("FV", customer, "2", {line(sales, "1000", "22")}));
    EXPECT_EQ(copied(), "262");
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(JournalCards, of_several_items_the_amount_tells_which_one_is_paid)
{
    for (const auto& [document, taxable] :
        {std::pair("1", "1000"), std::pair("2", "500"), std::pair("3", "200"), std::pair("4", "200")})
        written(invoice("FV", customer, document, {line(sales, taxable, "22")}));
    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    type(row, DBRN::credit_account, customer);
    // The items owe 1220, 610, 244 and 244. An amount names an item only if it fits exactly one:
    // 500 fits none and 244 fits two, so both leave the reference empty, and an earlier proposal
    // must be taken back.
    for (const auto& [amount, reference] :
        {std::pair("610", "262"), std::pair("500", ""), std::pair("1220", "261"), std::pair("244", "")}) {
        type(row, DBRN::debit, euro(amount));
        EXPECT_EQ(row[DBRN::open_item], reference) << amount;
    }
    // The bank has kept 1.50, so the debit fits no invoice. The typed credit of 1220 is what
    // settles the item and is what has to be compared.
    type(row, DBRN::debit, euro("1218.50"));
    type(row, DBRN::credit, euro("1220"));
    EXPECT_EQ(row[DBRN::open_item], "261") << "less the bank's costs";
    // An emptied reference is a decision too. 610 would fit item 262, but nothing may be proposed
    // any more for this row.
    type(row, DBRN::open_item, "");
    type(row, DBRN::credit, euro("610"));
    EXPECT_EQ(row[DBRN::open_item], "") << "on account";
}

TEST_F(JournalCards, an_amount_stays_when_the_other_account_is_corrected)
{
    for (const char* document : {"1", "2"}) {
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
        written(invoice("FA", supplier, document, {line(purchases, "1000", "22")}));
    }
    written(invoice("FA", "F00005", "3", {line(purchases, "1000", "22")}));
    const struct {
        const char* reason;
        std::string debited;
        std::string credited;
        // The fields are held as values, so that one table can tell which account is corrected.
        // They are compared by their id further down.
        TypedField<DBRN::Stored, std::string> side;
        std::string corrected;
    } cases[] = {{"INC", bank, customer, DBRN::debit_account, "14.02.001"},
        {"INC", bank, customer, DBRN::credit_account, "C00001"},
        {"PAG", supplier, bank, DBRN::debit_account, "F00005"},
        {"PAG", supplier, bank, DBRN::credit_account, "14.02.001"},
        {"GIRO", bank, sales, DBRN::debit_account, "14.02.001"},
        {"GIRO", bank, sales, DBRN::credit_account, customer}};
    for (const auto& c : cases) {
        // The brackets make a std::string first. Without them a char would be added to the const
        // char* of the reason, which moves the pointer instead of joining text.
        SCOPED_TRACE(c.reason + (' ' + c.corrected));
        begin(DBPN::general, c.reason);
        Row& row = card().rows()[1];
        type(row, DBRN::debit_account, c.debited);
        type(row, DBRN::credit_account, c.credited);
        type(row, DBRN::debit, euro("500"));
        // The typed 500 must survive all that an account normally proposes. Several of the new
        // accounts have items of 1220, and neither these nor an account that has none may change
        // or clear the amount.
        type(row, c.side, c.corrected);
        EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "500.00 500.00");
        if (c.side.id == DBRN::credit_account.id) {
            type(row, DBRN::open_item, "262");
            EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "500.00 500.00");
        }
        for (const char* reason : {"INC", "GIRO"}) {
            type(DBPN::reason, reason);
            EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "500.00 500.00") << reason;
        }
    }
}

TEST_F(JournalCards, money_beyond_its_item_is_left_for_other_rows)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FV", "C00001", "2", {line(sales, "500", "22")}));
    written(invoice("FV", "C00001", "3", {line(sales, "200", "22")}));
    begin(DBPN::general, "INC");
    // Shows debit and credit together, so that each step proves both what was typed and what was
    // proposed beside it.
    const auto stands
        = [](const Row& row) { return shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]); };
    Row& row = card().rows()[1];
    type(row, DBRN::credit_account, customer);
    // The customer owes 1220. Of 1830 only that much is credited to him and 610 is left over; 500
    // is credited whole. The return to 1830 checks that the lower figure hasn't become fixed.
    for (const auto& [typed, proposed] : {std::pair("1830", "1830.00 1220.00"),
             std::pair("500", "500.00 500.00"), std::pair("1830", "1830.00 1220.00")}) {
        type(row, DBRN::debit, euro(typed));
        EXPECT_EQ(stands(row), proposed);
    }
    // C00001 owes 610 and 244. With two items none is chosen, so the full 1830 is proposed until
    // item 262 is named, which limits the credit to its 610.
    type(row, DBRN::credit_account, "C00001");
    EXPECT_EQ(stands(row), "1830.00 1830.00") << "he has two";
    type(row, DBRN::open_item, "262");
    EXPECT_EQ(stands(row), "1830.00 610.00");
    type(DBPN::reason, "INCC");
    EXPECT_EQ(stands(row), "1830.00 610.00");
    // The 610 of the first row leave 1220 of the 1830, which is just what the customer owes. The
    // new row takes it in credit only, and the entry is in balance.
    type(card().rows().add(), DBRN::credit_account, customer);
    EXPECT_EQ(card().rows()[2][DBRN::open_item] + ' ' + stands(card().rows()[2]), "261 0.00 1220.00");
    EXPECT_EQ(shown(card()[SBIL]), "0.00");
}

TEST_F(JournalCards, an_item_that_a_colleague_has_closed_is_asked_about)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_EQ(item_balance(customer, "261"), "122.00");
    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
    type(row, DBRN::debit, euro("122"));
    type(row, DBRN::credit, euro("122"));
    EXPECT_EQ(sheet.card.check(), 0);
    // The same item is paid behind the open card. save() has to compare with what is stored now:
    // its first answer only says that something has changed, and the next check() then puts the
    // real question, since 122 would be paid twice.
    written(transfer("INC", bank, customer, "261", "122"));
    EXPECT_EQ(sheet.card.save(), refusal::taken_meanwhile);
    EXPECT_EQ(sheet.card.check(), warning::item_overpaid);
}

TEST_F(JournalCards, an_invoice_that_has_its_money_is_asked_about_before_it_is_paid_at_once)
{
    const std::int32_t sale = written(invoice("FV", customer, "1", {line(sales, "100", "22")})).number();
    // The first round finds the invoice unpaid and asks nothing. The payment is written at the end
    // of that round, so in the second one cash terms would pay the 122 again.
    for (const std::int32_t asked : {0, warning::item_overpaid}) {
        ASSERT_TRUE(sheet.card.show(sale).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::terms, "CONT"), 0);
        EXPECT_EQ(sheet.card.check(), asked);
        written(transfer("INC", bank, customer, "261", "122"));
    }
    card().rows().remove(card().rows()[1]);
    // Agreeing to all warnings does not help against a refusal: an invoice without rows must be
    // stopped though the callback says yes to everything.
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), refusal::entry_without_rows);
}

TEST_F(JournalCards, a_credit_note_beyond_what_was_charged_is_asked_about)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(transfer("INC", bank, customer, "261", "61"));
    // Of the 122 charged, 61 has been paid. A note of 61 closes the item and one of 122 gives back
    // what was paid, both unasked. 100.01 with its VAT makes 122.01, more than was ever charged.
    for (const auto& [taxable, asked, left] : {std::tuple("50", 0, "0.00"), std::tuple("100", 0, "-61.00"),
             std::tuple("100.01", int(warning::item_overpaid), "-61.01")}) {
        begin(DBPN::invoice, "NCVF", customer, "2");
        EXPECT_EQ(card().text(journal::MOAP), "261");
        add_line(sales, taxable, "22");
        EXPECT_EQ(sheet.card.check(), asked) << taxable;
        const std::int32_t note = sheet.card.save().code;
        ASSERT_GT(note, 0);
        EXPECT_EQ(item_balance(customer, "261"), left);
        ASSERT_TRUE(sheet.card.show(note).ok() && sheet.card.edit().ok());
        card().rows()[1].set(DBRN::description, "Reso");
        EXPECT_EQ(sheet.card.check(), 0) << "it was agreed to";
        // The card is left and the note deleted, so that the next round finds the item at 61
        // again. Without this the notes would add up and the second would be asked about.
        sheet.card.leave();
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, note), 0);
    }
}

TEST_F(JournalCards, a_corrected_refund_isnt_too_much_because_money_has_come_since)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    // The invoice is for 1220. Where 1320 was paid first, 100 was too much: a refund of 90 passes
    // and one of 110 is asked about, although a later payment of 100 has raised the surplus. Where
    // exactly 1220 was paid, both corrections pass.
    for (const auto& [paid, owed_back, asked] : {std::tuple("1220", "250", 0), std::tuple("1220", "350", 0),
             std::tuple("1320", "90", 0), std::tuple("1320", "110", int(warning::item_overpaid))}) {
        SCOPED_TRACE(owed_back);
        const std::int32_t first = written(transfer("INC", bank, customer, "261", paid)).number();
        const std::int32_t refund = written(transfer("RIMC", customer, bank, "261", "100")).number();
        const std::int32_t later = written(transfer("INC", bank, customer, "261", "100")).number();
        ASSERT_TRUE(sheet.card.show(refund).ok() && sheet.card.edit().ok());
        type(card().rows()[1], DBRN::debit, euro(owed_back));
        type(card().rows()[1], DBRN::credit, euro(owed_back));
        EXPECT_EQ(sheet.card.check(), asked);
        sheet.card.leave();
        // The entries go in the reverse order of their posting, so that no deletion leaves the
        // refund standing without the payment it gives back.
        for (const std::int32_t entry : {later, refund, first})
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, entry), 0);
    }
}

// Bills that came back have opened their part of the item again, and closed it once they were marked as paid.
TEST_F(JournalCards, the_money_of_marked_bills_moves_their_item_once)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FV", customer, "2", {line(sales, "100", "22")}));
    // Two bills of the first invoice are marked as paid, 610 and 310. These rows are written
    // straight into the item, with no entry in the journal, and lower it from 1220 to 300.
    for (const auto& [bill, taken] : {std::pair(1, 610), std::pair(2, 310)})
        ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(1, [&](auto& item) {
            item.rows.emplace_back()
                .set(DBRP::date, march(16))
                .set(DBRP::reason, "INC")
                .set(DBRP::lowers)
                .set(DBRP::bill, bill)
                .set(DBRP::amount, rules::in_both(taken));
            return 0;
        })).ok());
    // Money equal to a marked bill, 610 or 310, or to both, 920, has already lowered the item and
    // must not do so again. Other money counts in full: 300 closes the item and 301 is one too
    // many. In the last two cases the second invoice of 122 gets 130, which is asked about, and
    // then 72.
    const struct {
        const char* amounts[2];  // of the first invoice, and of the second
        std::int32_t asked;
        const char* left;
    } cases[] = {{{"610", ""}, 0, "300.00 122.00"}, {{"920", ""}, 0, "300.00 122.00"},
        {{"300", "122"}, 0, "0.00 0.00"}, {{"301", ""}, warning::item_overpaid, "-1.00 122.00"},
        {{"310", "130"}, warning::item_overpaid, "300.00 -8.00"}, {{"310", "72"}, 0, "300.00 50.00"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.amounts[0]);
        begin(DBPN::general, "INC");
        for (int place = 0; place < 2 && *c.amounts[place]; ++place) {
            Row& row = place == 0 ? card().rows()[1] : card().rows().add();
            EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
            EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
            EXPECT_EQ(type(row, DBRN::open_item, place == 0 ? "261" : "262"), 0);
            type(row, DBRN::debit, euro(c.amounts[place]));
            type(row, DBRN::credit, euro(c.amounts[place]));
        }
        std::int32_t asked = 0;
        // The comma expression keeps the warning and then agrees to it. check() answers 0 once all
        // is accepted, so the question itself has to be caught here.
        EXPECT_EQ(sheet.card.check([&](std::int32_t warning) { return asked = warning, true; }), 0);
        EXPECT_EQ(asked, c.asked);
        const std::int32_t saved = sheet.card.save().code;
        ASSERT_GT(saved, 0);
        const auto left = [] { return item_balance(customer, "261") + ' ' + item_balance(customer, "262"); };
        EXPECT_EQ(left(), c.left);

        ASSERT_TRUE(sheet.card.show(saved).ok() && sheet.card.edit().ok());
        // Only the description is changed. The item must be left exactly as it was: taking the
        // entry back and posting it again could count the money of a marked bill after all.
        card().rows()[1].set(DBRN::description, "Bonifico");
        EXPECT_EQ(sheet.card.check(), 0) << "what was agreed to isn't asked again";
        ASSERT_TRUE(sheet.card.save().ok());
        EXPECT_EQ(left(), c.left);
        // Deleting the entry has to restore the 300 that the marks had left, not add the 610 of a
        // bill that the money never took off. The marks also keep their own day.
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, saved), 0);
        EXPECT_EQ(left(), "300.00 122.00");
        for (const auto& marked : scan(DBRP::by_item(1)))
            EXPECT_EQ(marked[DBRP::date], march(16)) << "the day when the bill was marked";
    }
}

TEST_F(JournalCards, what_was_wanted_as_neither_asset_nor_fee_is_not_asked_again)
{
    const std::int32_t number
        = written(invoice("FA", supplier, "1", {line("02.01.006", "90", "22")})).number();
    // Corrects one field of the stored invoice through the card and tells whether the entry is now
    // flagged for the question about assets. A correction that does not touch the account must not
    // raise the flag again.
    const auto correct = [&](const auto& field, const auto& value) {
        EXPECT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        type(card().rows()[1], field, value);
        EXPECT_EQ(save(), number);
        return bool(record_by_id<DBPN::Stored>(number)[DBPN::names_asset]);
    };
    EXPECT_FALSE(correct(DBRN::description, "Attrezzi"));
    EXPECT_TRUE(correct(line_account, "02.01.006")) << "whoever types it again wants to be asked";
    // The flags are cleared as if the question had been answered with no. The next correction can
    // then prove that it raises the flag by itself instead of finding it still there.
    ASSERT_TRUE(set_cespiti_pnflags(number, {}).ok());
    EXPECT_TRUE(correct(line_account, "02.01.005")) << "another account";
    for (const char* reason : {"NCA", "FA"}) {
        ASSERT_TRUE(set_cespiti_pnflags(number, {}).ok());
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::reason, reason), 0);
        EXPECT_EQ(save(), number);
        EXPECT_TRUE(find_record(DBPN::by_number(number))[DBPN::names_asset]) << reason;
    }
}

TEST_F(JournalCards, an_invoice_that_falls_below_its_payments_is_asked_about)
{
    const std::int32_t number = written(invoice("FV", customer, "1", {line(sales, "1000", "22")})).number();
    written(transfer("INC", bank, customer, "261", "500"));
    // 500 has been paid. 410 with 22% makes 500.20 and still covers it; 400 makes 488 and does
    // not. Nothing is saved, so each round corrects the stored 1220.
    for (const auto& [taxable, asked] :
        {std::pair("410", 0), {"400", warning::invoice_below_paid}, {"0", warning::invoice_below_paid}}) {
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(card().rows()[1], DBRN::taxable, euro(taxable)), 0);
        EXPECT_EQ(sheet.card.check(), asked) << taxable;
    }
}

TEST_F(JournalCards, an_invoice_without_amounts_is_asked_about)
{
    begin(DBPN::intra_eu, "FAUE", supplier, "1");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, journal::line_account, purchases), 0);
    EXPECT_EQ(type(row, DBRN::vat_code, "22"), 0);
    // The account and the code are there, so the row counts as filled in, and yet it would post
    // nothing. That may be meant, hence a warning and not a refusal.
    EXPECT_EQ(sheet.card.check(), warning::entry_without_amounts);
    EXPECT_EQ(type(row, DBRN::taxable, euro("5")), 0);
    EXPECT_EQ(sheet.card.check(), 0);
}

// Adds a bill with a single document that carries the whole amount. The party and the reference
// are what tie it to an invoice; with paid set, the bill counts as one whose money has come.
static void add_bill(const std::string& party, std::string_view document, int amount, bool paid = false)
{
    Record<DBEF::Stored> bill;
    bill.set(DBEF::party, party).set(DBEF::amount, rules::in_both(amount)).set(DBEF::paid, paid);
    bill[DBEF::document[0]]
        .set(DBEF::Document::reference, document)
        .set(DBEF::Document::date, march(15))
        .set(DBEF::Document::instalment, rules::in_both(amount));
    ASSERT_TRUE(add_card(bill).ok());
}

TEST_F(JournalCards, a_transfer_of_bills_is_proposed_what_they_are_worth)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    const auto proposed = [&] {
        begin(DBPN::general, "GIRE");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, "11.02.001"), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
        return shown(row[DBRN::credit]);
    };
    // Without bills the whole item is proposed. With bills of 500 and 300 the proposal is 800,
    // since only what the bills are worth can move to their account.
    EXPECT_EQ(proposed(), "1220.00") << "without bills";
    add_bill(customer, "1", 500);
    add_bill(customer, "1", 300);
    EXPECT_EQ(proposed(), "800.00");
    // The returned 500 raises what the customer owes to 1720, but there are still only bills for
    // 800 that can be carried.
    written(transfer("INSO", customer, bank, "261", "500"));
    EXPECT_EQ(proposed(), "800.00") << "though more is owed by now";
    const std::int32_t carried = written(transfer("GIRE", "11.02.001", customer, "261", "500")).number();
    EXPECT_EQ(proposed(), "300.00");
    // While this transfer is being corrected its own 500 must not count as carried already. With
    // the row removed and typed again the proposal is therefore the full 800 and not the 300 of a
    // new entry.
    ASSERT_TRUE(sheet.card.show(carried).ok() && sheet.card.edit().ok());
    card().rows().remove(card().rows()[1]);
    Row& again = card().rows().add();
    EXPECT_EQ(type(again, DBRN::debit_account, "11.02.001"), 0);
    EXPECT_EQ(type(again, DBRN::credit_account, customer), 0);
    EXPECT_EQ(type(again, DBRN::open_item, "261"), 0);
    EXPECT_EQ(shown(again[DBRN::credit]), "800.00") << "typed again";
}

TEST_F(JournalCards, what_comes_back_is_rather_a_bill_that_is_not_marked_as_paid)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    add_bill(customer, "1", 500);
    // The 720 has been marked as paid, so it can hardly come back. Of the two only the bill of 500
    // is proposed.
    add_bill(customer, "1", 720, true);
    begin(DBPN::general, "INSO");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
    EXPECT_EQ(shown(row[DBRN::debit]), "500.00");
}

TEST_F(JournalCards, what_comes_back_is_of_an_invoice_that_was_paid)
{
    for (const char* number : {"1", "2"})
        written(invoice("FV", customer, number, {line(sales, "1000", "22")}));
    // Invoice 1 is closed and invoice 2 still open. For a payment the open one would be named; for
    // money that comes back it must be the paid one.
    written(transfer("INC", bank, customer, "261", "1220"));
    begin(DBPN::general, "INSO");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
    EXPECT_EQ(row[DBRN::open_item], "261");
}

TEST_F(JournalCards, money_of_bills_may_name_any_invoice)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    const std::int32_t carried = written(transfer("GIRE", "11.02.001", customer, "261", "122")).number();
    written(transfer("GIRE", "11.02.001", customer, "", "500"));
    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, "11.02.001"), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "269"), refusal::no_such_open_item);
    // The credited account is that of the bills and not a party, so the item can't be sought among
    // the customer's open ones. 261 is accepted although it is closed, while 269 is refused
    // because no such item exists.
    EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
    type(row, DBRN::debit, euro("70"));
    type(row, DBRN::credit, euro("70"));
    ASSERT_GT(save(), 0);
    // The item was closed by the transfer and stays at zero, for the collection moves only the
    // account of the bills: 122 + 500 - 70 = 552.
    EXPECT_EQ(item_balance(customer, "261") + ' ' + balance("11.02.001"), "0.00 552.00");
    // Part of the bills that this transfer carried has been paid by the bank. Deleting it would
    // leave that collection without the bills it belongs to.
    EXPECT_EQ(card().may_delete(carried), warning::bills_collected);
}

TEST_F(JournalCards, a_transfer_whose_bill_has_come_back_isnt_deleted_without_a_word)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    const std::int32_t carried = written(transfer("GIRE", "11.02.001", customer, "261", "1220")).number();
    EXPECT_EQ(card().may_delete(carried), 0);
    // A returned bill reopens 610 of the item. Deleting the transfer now would give the customer
    // that part a second time, so it is asked about; the new transfer of the same 610 rests on
    // nothing later.
    written(transfer("INSO", customer, bank, "261", "610"));
    EXPECT_EQ(card().may_delete(carried), warning::bills_returned);
    const std::int32_t again = written(transfer("GIRE", "11.02.001", customer, "261", "610")).number();
    EXPECT_EQ(card().may_delete(again), 0) << "the invoice owes it again";
}

TEST_F(JournalCards, what_a_closed_year_has_carried_of_an_items_bills_may_be_collected)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    // This row in the item has no entry in this journal, as is the case with what an earlier year
    // has carried. By itself it yields nothing to collect. Once 720 is transferred to the account,
    // both count: 500 + 720 = 1220.
    ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(1, [](auto& item) {
        item.rows.emplace_back()
            .set(DBRP::date, march(16))
            .set(DBRP::reason, "GIRE")
            .set(DBRP::lowers)
            .set(DBRP::amount, rules::in_both(500));
        return 0;
    })).ok());
    EXPECT_TRUE(bills_left_on("11.02.001", {"261"}, 0).empty());
    written(transfer("GIRE", "11.02.001", customer, "261", "720"));
    EXPECT_EQ(bills_left_on("11.02.001", {"261"}, 0).at("261"), rules::Dec(1220));
    // Unlinking removes the entries of March from the items. What is left to collect has to be the
    // same as before, so it can't depend on those links alone.
    ASSERT_TRUE(unlink_open_items({march(1), march(31)}).ok());
    EXPECT_EQ(bills_left_on("11.02.001", {"261"}, 0).at("261"), rules::Dec(1220)) << "the journal is printed";
}

TEST_F(JournalCards, money_that_only_one_bill_can_have_brought_is_its)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FV", "C00001", "2", {line(sales, "5000", "22")}));
    const std::int32_t first = written(transfer("GIRE", "11.02.001", customer, "261", "1220")).number();
    const std::int32_t other = written(transfer("GIRE", "11.02.001", "C00001", "262", "6100")).number();
    add_bill(customer, "1", 720);
    add_bill(customer, "1", 500);
    EXPECT_EQ(card().may_delete(first), 0);
    // The collection names no item. Only one bill is of 500, and it belongs to the first customer,
    // so the money is held to be his and only his transfer is asked about.
    written(transfer("INC", bank, "11.02.001", "", "500"));
    EXPECT_EQ(card().may_delete(first), warning::bills_collected);
    EXPECT_EQ(card().may_delete(other), 0);
    // A second bill of the same amount makes the money ambiguous. Where its origin can't be told,
    // neither transfer is held back.
    add_bill("C00001", "2", 500);
    EXPECT_EQ(card().may_delete(first), 0) << "it may be for the other";
}

TEST_F(JournalCards, bills_stay_behind_an_invoice_not_behind_a_credit_note_of_its_number)
{
    const std::int32_t sold = written(invoice("FV", customer, "1", {line(sales, "1000", "22")})).number();
    // The note bears the same document number as the invoice and lowers its item. The bill names
    // only that number, so it has to be matched with the invoice that it was drawn for and not
    // with the note.
    JournalEntry note = invoice("NCVF", customer, "1", {line(sales, "100", "22")});
    note.open_item = "261";
    note = written(note);
    add_bill(customer, "1", 500);
    EXPECT_EQ(card().may_delete(sold), warning::bills_of_entry_stay);
    EXPECT_EQ(card().may_delete(note.number()), 0);
}

TEST_F(JournalCards, a_second_row_is_proposed_what_the_first_leaves_of_their_item)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    const auto pay = [&](Row& row, std::string_view debited) {
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::credit]);
    };
    Row& first = card().rows()[1];
    EXPECT_EQ(pay(first, bank), "261 1220.00");
    type(first, DBRN::debit, euro("610"));
    type(first, DBRN::credit, euro("610"));
    // The second row may only be proposed what the first leaves: 1220 - 610. The item in the
    // archive still shows the whole 1220, because nothing of this entry is stored yet.
    EXPECT_EQ(pay(card().rows().add(), "36.01.003"), "261 610.00");
    card().rows().remove(card().rows()[2]);
    const std::int32_t number = save();
    ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
    // Here the first row is already posted and has lowered the item to 610. Subtracting it once
    // more from the archive's figure would leave nothing to propose.
    EXPECT_EQ(pay(card().rows().add(), "36.01.003"), "261 610.00") << "also of a stored entry";
}

TEST_F(JournalCards, one_sum_pays_several_invoices_with_a_row_each)
{
    // The two cases are mirror images: a customer is paid with money in debit and items in credit,
    // a supplier the other way round. Holding the columns in the table lets one course of steps
    // prove both.
    const struct {
        const char* invoices;
        const char* reason;
        std::string party;
        std::string account;
        TypedField<DBRN::Stored, std::string> side;
        TypedField<DBRN::Stored, rules::Dec> money;
        TypedField<DBRN::Stored, rules::Dec> paid;
    } cases[] = {{"FV", "INC", customer, sales, DBRN::credit_account, DBRN::debit, DBRN::credit},
        {"FA", "PAG", supplier, purchases, DBRN::debit_account, DBRN::credit, DBRN::debit}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reason);
        for (const auto& [document, taxable] : {std::pair("1", "1000"), std::pair("2", "500")})
            written(invoice(c.invoices, c.party, document, {line(c.account, taxable, "22")}));
        begin(DBPN::general, c.reason);
        type(card().rows()[1], c.money, euro("1825"));
        const auto pay = [&](Row& row) {
            EXPECT_EQ(type(row, c.side, c.party), 0);
            EXPECT_TRUE(row.blank(c.money));
            return row[DBRN::open_item] + ' ' + shown(row[c.paid]);
        };
        Row& first = card().rows().add();
        // With two open invoices none is chosen, and the whole 1825 is proposed. Naming 261 brings
        // it down to the 1220 that this invoice is owed.
        EXPECT_EQ(pay(first), " 1825.00") << "he has two: it may be on account";
        EXPECT_EQ(type(first, DBRN::open_item, "261"), 0);
        EXPECT_EQ(shown(first[c.paid]), "1220.00");
        // Only 605 of the money is left, but the remaining item is proposed whole at 610. The
        // entry is then out by 1220 + 610 - 1825 = 5, which the next row takes up as rounding.
        EXPECT_EQ(pay(card().rows().add()), "262 610.00") << "the other one";
        Row& rounding = card().rows().add();
        const bool is_purchase = c.party == supplier;
        EXPECT_EQ(type(rounding, is_purchase ? DBRN::credit_account : DBRN::debit_account, "36.01.003"), 0);
        EXPECT_EQ(shown(rounding[c.money]), "5.00") << "the rest";
        // The new reason has accounts of its own, and the row whose amount was only proposed must
        // keep its 5, or the entry would no longer balance.
        EXPECT_EQ(type(DBPN::reason, is_purchase ? "ABBA" : "ABBP"), 0);
        EXPECT_EQ(shown(rounding[c.money]), "5.00");
        EXPECT_EQ(shown(card()[SBIL]), "0.00");
        ASSERT_GT(save(), 0);
        EXPECT_EQ(item_balance(c.party, "261") + ' ' + item_balance(c.party, "262"), "0.00 0.00");
    }
}

TEST_F(JournalCards, money_that_could_settle_an_item_and_names_none_is_asked_about)
{
    for (const char* document : {"1", "2"})
        written(invoice("FV", customer, document, {line(sales, "100", "22")}));
    written(invoice("NCV", "C00001", "3", {line(sales, "100", "22")}));
    // The customer has two open invoices and C00001 a credit note. The question comes only where
    // the money goes in the direction that could settle something: a collection for the first, a
    // refund for the second. GIRO moves no items and is not asked about.
    const struct {
        const char* reason;
        std::string debited;
        std::string credited;
        std::int32_t answer;
    } cases[] = {{"INC", bank, customer, warning::payment_on_account}, {"GIRO", bank, customer, 0},
        {"RIMC", customer, bank, 0}, {"INC", bank, "C00001", 0},
        {"RIMC", "C00001", bank, warning::payment_on_account}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reason + (' ' + c.credited));
        begin(DBPN::general, c.reason);
        Row& row = card().rows()[1];
        type(row, DBRN::debit_account, c.debited);
        type(row, DBRN::credit_account, c.credited);
        type(row, DBRN::open_item, "");
        type(row, DBRN::debit, euro("50"));
        EXPECT_EQ(sheet.card.check(), c.answer);
    }
    begin(DBPN::general, "INC");
    Row& paid = card().rows()[1];
    type(paid, DBRN::credit_account, customer);
    type(paid, DBRN::open_item, "261");
    const auto on_account = [&] {
        Row& row = card().rows().add();
        type(row, DBRN::debit_account, bank);
        type(row, DBRN::credit_account, customer);
        type(row, DBRN::open_item, "");
        type(row, DBRN::debit, euro("50"));
        return sheet.card.check();
    };
    // One row does name an item, but the other still leaves money without one while 262 is open.
    // Each row has to be judged by itself.
    EXPECT_EQ(on_account(), warning::payment_on_account);
    const std::int32_t stored = sheet.card.save().code;
    ASSERT_TRUE(sheet.card.show(stored).ok() && sheet.card.edit().ok());
    type(card().rows()[2], DBRN::debit, euro("60"));
    EXPECT_EQ(sheet.card.check(), 0) << "that was agreed to";
}

TEST_F(JournalCards, what_an_item_has_proposed_goes_with_it)
{
    written(invoice("FV", customer, "1", {line(sales, "500", "22")}));
    written(invoice("FV", customer, "2", {line(sales, "1000", "22")}));
    written(invoice("FV", "C00001", "3", {line(sales, "2000", "22")}));
    const auto stands = [](const Row& row) {
        return row[DBRN::debit_account] + ' ' + row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]) + ' '
            + shown(row[DBRN::credit]);
    };
    // Begins the same entry afresh with item 261 and proves its starting point. It returns a
    // reference to the new row, and the caller keeps a pointer because it has to be aimed at
    // another row later.
    const auto proposed = [&]() -> Row& {
        begin(DBPN::general, "INC");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
        EXPECT_EQ(stands(row), "14.01.001 261 610.00 610.00");
        return row;
    };
    Row* row = &proposed();
    // Nothing has been typed but the account and the item, so the amounts are replaced at each
    // step: 1220 for 262, then 2440 for the only item of C00001. The reason likewise exchanges the
    // account that the former one proposed.
    EXPECT_EQ(type(*row, DBRN::open_item, "262"), 0);
    EXPECT_EQ(stands(*row), "14.01.001 262 1220.00 1220.00");
    EXPECT_EQ(type(*row, DBRN::credit_account, "C00001"), 0);
    EXPECT_EQ(stands(*row), "14.01.001 263 2440.00 2440.00");
    EXPECT_EQ(type(DBPN::reason, "ABBP"), 0);
    EXPECT_EQ(stands(*row), "36.01.003 263 2440.00 2440.00");
    EXPECT_EQ(type(*row, DBRN::credit_account, customer), 0);
    // The customer has two items, so neither can be proposed. The reference and both amounts of
    // the former party are to be cleared, for 2440 would belong to none of his invoices.
    EXPECT_EQ(stands(*row), "36.01.003  0.00 0.00") << "he has two";

    row = &proposed();
    // From this point the 600 is a typed amount. Another item or another reason may no longer
    // touch it, nor the bank account that stands beside it.
    EXPECT_EQ(type(*row, DBRN::debit, euro("600")), 0);
    EXPECT_EQ(type(*row, DBRN::open_item, "262"), 0);
    EXPECT_EQ(type(DBPN::reason, "ABBP"), 0);
    EXPECT_EQ(stands(*row), "14.01.001 262 600.00 600.00") << "that was typed";
}

TEST_F(JournalCards, a_credit_note_lowers_an_invoice_though_its_reason_is_corrected)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::invoice, "NCV", customer, "2");
    add_line(sales, "300", "22");
    // NCV stands alone, while NCVF lowers an invoice. The change of reason has to look for the
    // item as typing the party would have done: there is one, and 1220 - 366 leaves 854.
    EXPECT_EQ(type(DBPN::reason, "NCVF"), 0);
    EXPECT_EQ(card().text(journal::MOAP), "261");
    const std::int32_t note = save();
    EXPECT_EQ(item_balance(customer, "261"), "854.00");

    written(invoice("FV", customer, "3", {line(sales, "1000", "22")}));
    begin(DBPN::invoice, "NCVF", customer, "4");
    add_line(sales, "300", "22");
    EXPECT_EQ(sheet.card.check(), warning::no_item_lowered) << "he has two";
    ASSERT_TRUE(sheet.card.show(note).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(journal::MOAP, ""), 0);
    EXPECT_EQ(sheet.card.check(), warning::no_item_lowered);
    // The note is stored without an item after the question was put. When it is opened again
    // unchanged, check() stays silent, for the stored entry shows that this was agreed to.
    const std::int32_t unnamed = sheet.card.save().code;
    ASSERT_TRUE(sheet.card.show(unnamed).ok() && sheet.card.edit().ok());
    EXPECT_EQ(sheet.card.check(), 0) << "it was agreed to";
}

TEST_F(JournalCards, an_open_item_needs_one_party_on_either_side)
{
    for (const char* document : {"1", "2"})
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
    // An item needs exactly one party in the row. A # counts as none, so it may stand opposite the
    // customer; two parties leave open whose item is meant, and a bank has no items at all.
    const struct {
        std::string debited;
        std::string credited;
        std::int32_t answer;
    } cases[] = {{customer, "", 0}, {"", customer, 0}, {"#", customer, 0},
        {customer, customer, refusal::row_with_two_parties}, {bank, "", refusal::row_without_party}};
    for (const auto& c : cases) {
        begin(DBPN::general, "COMP");
        Row& row = card().rows()[1];
        row.set(DBRN::debit_account, c.debited);
        row.set(DBRN::credit_account, c.credited);
        EXPECT_EQ(type(row, DBRN::open_item, "262"), c.answer) << c.debited << ' ' << c.credited;
        if (c.answer == refusal::row_with_two_parties) {
            EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), c.answer) << "as proposed";
        }
    }
}

TEST_F(JournalCards, a_purchase_whose_reversed_vat_cannot_be_meant_is_asked_about)
{
    // Two opposite mistakes are covered. A reason that makes a mirror needs a row with a rate, so
    // N6.7 is asked about; a reason without a mirror must not carry the codes of reversed VAT, 22R
    // or N6.7. An ordinary exempt row such as N4 passes.
    const struct {
        int type;
        const char* reason;
        const char* code;
        std::int32_t answer;
    } cases[] = {{DBPN::invoice, "FARC", "N6.7", warning::reversed_without_vat},
        {DBPN::invoice, "FARM", "N6.7", warning::reversed_without_vat}, {DBPN::invoice, "FARC", "22", 0},
        {DBPN::invoice, "FARC", "N4", 0}, {DBPN::invoice, "FA", "22R", warning::reversed_not_integrated},
        {DBPN::invoice, "FAC", "N6.7", warning::reversed_not_integrated}, {DBPN::invoice, "FARM", "22R", 0},
        {DBPN::invoice, "NCA", "22R", warning::reversed_not_integrated}, {DBPN::invoice, "FAAU", "22R", 0},
        {DBPN::intra_eu, "FAUE", "22R", 0}, {DBPN::intra_eu, "FA", "22", warning::eu_purchase_not_reversed},
        {DBPN::intra_eu, "FAUE", "22", 0}};
    for (const auto& c : cases) {
        begin(c.type, c.reason, supplier, "7");
        add_line(purchases, "800", c.code);
        EXPECT_EQ(sheet.card.check(), c.answer) << c.reason << ' ' << c.code;
    }
    begin(DBPN::invoice, "FARC", supplier, "8");
    add_line(purchases, "800", "22");
    const Row& without_vat = add_line(purchases, "100", "N6.7");
    EXPECT_EQ(sheet.card.check(), warning::reversed_without_vat);
    // The first row is in order. The card has to point at the second, where the code without a
    // rate stands.
    EXPECT_EQ(card().wrong_row, without_vat.number());
    begin(DBPN::intra_eu, "FAUE", supplier, "7");
    add_line(purchases, "800", "22");
    const std::int32_t number = save();
    ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "FA"), 0);
    EXPECT_EQ(sheet.card.check(), warning::eu_purchase_not_reversed) << "corrected";
}

TEST_F(JournalCards, a_credit_note_asks_for_vat_as_its_invoice_did)
{
    // Each purchase or sale is for 1000 at 22% and each note for 200. An item with VAT begins at
    // 1220, one without at 1000; a note takes off 244 or 200. FARC with NCAF thus leaves 756, with
    // NCRC 800, and FA with NCRC leaves 1020.
    const struct {
        int type;
        const char *invoice, *code, *note;
        std::int32_t answer;
        const char* balance;
    } cases[] = {{DBPN::invoice, "FARC", "22", "NCAF", warning::credited_otherwise, "756.00"},
        {DBPN::invoice, "FARC", "22", "NCRC", 0, "800.00"},
        {DBPN::invoice, "FARM", "22R", "NCRC", 0, "800.00"},
        {DBPN::invoice, "FA", "22", "NCRC", warning::credited_otherwise, "1020.00"},
        {DBPN::invoice, "FA", "22", "NCAF", 0, "976.00"},
        {DBPN::intra_eu, "FAUE", "22", "NCAF", warning::credited_otherwise, "756.00"},
        {DBPN::intra_eu, "FAUE", "22", "NCUE", 0, "800.00"},
        {DBPN::invoice, "FVSP", "22", "NCVF", warning::credited_otherwise, "756.00"},
        {DBPN::invoice, "FVSP", "22", "NCSF", 0, "800.00"}};
    int document = 0;
    for (const auto& c : cases) {
        const bool is_sale = c.invoice == std::string("FVSP");
        const std::string party = is_sale ? customer : supplier, account = is_sale ? sales : purchases;
        const std::string number = std::to_string(++document), item = "26" + number;
        written(invoice(c.invoice, party, number, {line(account, "1000", c.code)}, c.type));
        const bool is_integrated = c.note == std::string("NCUE");
        begin(is_integrated ? DBPN::intra_eu : DBPN::invoice, c.note, party, number + "/NC");
        add_line(account, "200", "22");
        EXPECT_EQ(type(journal::MOAP, item), 0);
        EXPECT_EQ(sheet.card.check(), c.answer) << c.invoice << ' ' << c.note;
        const std::int32_t note = sheet.card.save().code;
        EXPECT_EQ(item_balance(party, item), c.balance) << c.invoice << ' ' << c.note;
        ASSERT_TRUE(sheet.card.show(note).ok() && sheet.card.edit().ok());
        EXPECT_EQ(sheet.card.check(), 0) << "it was agreed to";
    }
    // The card still holds the note of the last case in the table, FVSP with NCSF. Its corrected
    // reason now lowers the item with VAT that the sale never asked for. A case added at the end
    // of the table would change what is tested here.
    EXPECT_EQ(type(DBPN::reason, "NCVF"), 0);
    EXPECT_EQ(sheet.card.check(), warning::credited_otherwise) << "corrected";
}

TEST_F(JournalCards, a_credit_note_that_names_no_invoice_is_asked_about_where_none_had_vat)
{
    // The note is begun and checked but not saved, so each answer depends only on the invoices
    // written in between. It warns only when all the supplier's invoices were without VAT.
    const auto answer = [&] {
        begin(DBPN::invoice, "NCA", supplier, "9");
        add_line(purchases, "200", "22");
        return sheet.card.check();
    };
    EXPECT_EQ(answer(), 0) << "he has no invoice yet";
    written(invoice("FARC", supplier, "1", {line(purchases, "1000", "22")}));
    EXPECT_EQ(answer(), warning::credited_otherwise);
    written(invoice("FA", supplier, "2", {line(purchases, "1000", "22")}));
    EXPECT_EQ(answer(), 0) << "it may be for this one";
}

TEST_F(JournalCards, a_credit_note_with_a_minus_is_asked_about)
{
    written(invoice("FA", supplier, "1", {line(purchases, "400", "22")}));
    for (const char* reason : {"NCA", "NCAF"}) {
        begin(DBPN::invoice, reason, supplier, reason);
        Row& discount = add_line(purchases, "-100", "22");
        EXPECT_EQ(sheet.card.check(), warning::credited_with_minus) << reason;
        add_line(purchases, "150", "22");
        EXPECT_EQ(sheet.card.check(), 0) << "one of its rows may have one";
        // With +150 the note had a total of 50 and passed. Changing -100 to -200 makes it -50, and
        // the last of the two reasons leaves the entry in this state for the save below.
        type(discount, DBRN::taxable, euro("-200"));
    }
    const std::int32_t taken_back = sheet.card.save().code;
    ASSERT_TRUE(sheet.card.show(taken_back).ok() && sheet.card.edit().ok());
    EXPECT_EQ(sheet.card.check(), 0) << "it was agreed to";
    // An invoice with a negative total is accepted without a question. Turned into a credit note,
    // the same minus would count the other way, so the agreement given by storing it does not
    // hold.
    begin(DBPN::invoice, "FA", supplier, "2");
    add_line(purchases, "-100", "22");
    const std::int32_t invoice = save();
    ASSERT_TRUE(sheet.card.show(invoice).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "NCA"), 0);
    EXPECT_EQ(sheet.card.check(), warning::credited_with_minus) << "it was an invoice";
}

TEST_F(JournalCards, a_purchase_from_another_country_of_the_union_is_asked_about_before_its_rows)
{
    change(DBCF::by_code(supplier), [](auto& party) { party.set(DBCF::CFCI, 2); });  // Germany
    const struct {
        int type;
        const char* reason;
        std::int32_t answer;
    } cases[] = {{DBPN::invoice, "FAUE", warning::eu_purchase_as_invoice},
        {DBPN::invoice, "FARM", warning::eu_purchase_as_invoice}, {DBPN::invoice, "FA", 0},
        {DBPN::intra_eu, "FAUE", 0}};
    for (const auto& c : cases) {
        begin(c.type, c.reason);
        // The question comes at the party field, before any row is typed, because the kind of
        // entry has to be chosen anew if it is wrong.
        EXPECT_EQ(type(journal::MOCF, supplier), c.answer) << c.reason;
    }
    // FARC as an ordinary invoice passes for all these countries. As a purchase from the union,
    // Italy and countries outside it are asked about; San Marino and a card without a country are
    // not.
    const std::pair<int, std::int32_t> countries[] = {{san_marino_iso_code, 0}, {0, 0},
        {italian_iso_code, warning::italian_purchase_as_eu}, {outside_union, warning::outside_purchase_as_eu},
        {british_iso_code, warning::outside_purchase_as_eu}};
    for (const auto& [country, answer] : countries) {
        change(DBCF::by_code("F00005"), [&](auto& party) { party.set(DBCF::CFCI, country); });
        begin(DBPN::invoice, "FARC");
        EXPECT_EQ(type(journal::MOCF, "F00005"), 0) << country;
        begin(DBPN::intra_eu, "FAUE");
        EXPECT_EQ(type(journal::MOCF, "F00005"), answer) << country;
    }
    begin(DBPN::invoice, "FA", supplier);
    // The party was accepted under FA and is not typed again, so the new reason has to repeat the
    // question. The same holds below, where the reason itself brings the supplier.
    EXPECT_EQ(type(DBPN::reason, "FAUE"), warning::eu_purchase_as_invoice);
    change(TBCC::by_code("FAUE"), [](auto& reason) { reason.set(TBCC::CAA[0], supplier); });
    begin(DBPN::invoice, "FA");
    EXPECT_EQ(type(DBPN::reason, "FAUE"), warning::eu_purchase_as_invoice) << "the reason's own supplier";
}

TEST_F(JournalCards, italian_vat_of_who_is_abroad_is_asked_about)
{
    constexpr int germany = 2;
    // The last two members have default values: no rate on the party's card and not a private
    // person. Either of them can make Italian VAT right, as the cases of equal country and
    // different answer show.
    const struct {
        const char* party;
        int country;
        const char *reason, *code;
        std::int32_t answer;
        const char* rate_on_card = "";
        bool is_private = false;
    } cases[] = {{supplier, germany, "FA", "22", warning::eu_invoice_with_vat},
        {supplier, germany, "FA", "N4", 0}, {supplier, germany, "FAAU", "22", 0},
        {supplier, germany, "FA", "22", 0, "22"}, {supplier, italian_iso_code, "FA", "22", 0},
        {supplier, san_marino_iso_code, "FA", "22", 0},
        {supplier, outside_union, "FA", "22", warning::outside_invoice_with_vat},
        {supplier, british_iso_code, "FA", "22", warning::outside_invoice_with_vat},
        {supplier, outside_union, "FAAU", "22", 0}, {supplier, outside_union, "NCA", "22", 0},
        {customer, germany, "FV", "22", warning::eu_firm_asked_for_vat}, {customer, germany, "FV", "N3.2", 0},
        {customer, germany, "FV", "22", 0, "", true}, {customer, germany, "FV", "22", 0, "22"},
        {customer, san_marino_iso_code, "FV", "22", warning::san_marino_asked_for_vat},
        {customer, san_marino_iso_code, "FV", "N3.3", 0},
        {customer, outside_union, "FV", "22", warning::export_with_vat},
        {customer, outside_union, "FV", "22", 0, "", true}, {customer, outside_union, "FV", "N3.1", 0}};
    for (const auto& c : cases) {
        // Country, rate and private mark are all set in each round, so nothing of the case before
        // remains on a card that several cases share.
        change(DBCF::by_code(c.party), [&](auto& party) {
            party.set(DBCF::CFCI, c.country)
                .set(DBCF::CFai, c.rate_on_card)
                .set(DBCF::CFPV, c.is_private)
                .set(DBCF::CFPI, "811128135");
        });
        begin(DBPN::invoice, c.reason, c.party, "R77");
        add_line(c.party == supplier ? purchases : sales, "500", c.code);
        EXPECT_EQ(sheet.card.check(), c.answer) << c.party << ' ' << c.country << ' ' << c.reason << c.code;
    }
    // germany is constexpr, so this lambda can use it without capturing it. The card is put back
    // to the state in which VAT is suspect, because the last case for this supplier had set
    // another country.
    change(DBCF::by_code(supplier),
        [](auto& party) { party.set(DBCF::CFCI, germany).set(DBCF::CFai, "").set(DBCF::CFPV, false); });
    begin(DBPN::invoice, "FAAU", supplier, "R77");
    add_line(purchases, "500", "22");
    const std::int32_t number = save();
    ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "FA"), 0);
    EXPECT_EQ(sheet.card.check(), warning::eu_invoice_with_vat) << "corrected";
}

TEST_F(JournalCards, takings_to_apportion_are_refused_among_those_with_a_rate)
{
    sheet.card.start_new(DBPN::takings);
    EXPECT_EQ(type(DBPN::reason, "CORV"), refusal::takings_to_apportion);
    const JournalEntry stored
        = written(invoice("CORR", "", "", {takings_row(sales, euro("1220"), "22")}, DBPN::takings));
    ASSERT_TRUE(sheet.card.show(stored.number()).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "CORV"), refusal::takings_to_apportion) << "corrected";
    sheet.card.start_new(DBPN::takings);
    // set() passes by the refusal that typing the reason would give, as a template does when it
    // fills the card. check() therefore has to repeat the rule.
    card().set(DBPN::reason, "CORV");
    Row& row = card().rows().add();
    row.set(journal::line_account, sales);
    row.set(DBRN::vat_code, "22");
    EXPECT_EQ(sheet.card.check(), refusal::takings_to_apportion) << "from a template";
}

TEST_F(JournalCards, a_purchase_stays_when_its_mirror_cannot_go)
{
    const Unattended desk;
    begin(DBPN::invoice, "FARC", supplier, "7");
    add_line(purchases, "800", "22");
    const std::int32_t number = save();
    // The three calls belong together and in this order: what before_delete() learns of the entry
    // is needed when after_delete() deals with the mirror, as the purchase is gone by then.
    const auto remove = [&] {
        card().before_delete(number);
        EXPECT_TRUE(ZRTDeleteArc(DBPN::code, number).ok());
        card().after_delete();
    };
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, march(31)); });
    remove();
    // The deletion itself succeeded, yet the mirror lies in a printed register. After the last
    // step the purchase has to stand again with its 800, or the fixed customer would be left with
    // the mirror's amount.
    EXPECT_EQ(balance(supplier) + ' ' + balance("CINV"), "-800.00 0.00");
    change(TBRV::by_code("VI"), [](auto& book) { book.set(TBRV::printed_to, 0); });
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, number + 1).ok());
    remove();
    EXPECT_FALSE(has_record(DBPN::by_number())) << "a mirror that isn't there keeps nothing";
}

TEST_F(JournalCards, the_integration_of_a_purchase_is_asked_about_before_it_goes_alone)
{
    for (const auto& [reason, type] :
        {std::pair("FARC", DBPN::invoice), {"FAAU", DBPN::invoice}, {"FAUE", DBPN::intra_eu}}) {
        begin(type, reason, supplier, reason);
        add_line(purchases, "400", "22");
        const std::int32_t purchase = save();
        EXPECT_EQ(card().may_delete(purchase), 0) << reason;
        EXPECT_EQ(card().may_delete(purchase + 1), warning::integration_of_purchase) << reason;
        ASSERT_TRUE(sheet.card.show(purchase + 1).ok() && sheet.card.edit().ok());
        card().set(DBPN::document, "changed");
        // The mirror was corrected by hand and saved under its own number. It must still be
        // recognised as the integration of its purchase, though its document no longer agrees.
        EXPECT_EQ(card().may_delete(save()), warning::integration_of_purchase) << reason;
    }
}

TEST_F(JournalCards, bills_whose_money_has_come_are_asked_about_before_their_transfer_goes)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    const std::int32_t bills = written(transfer("GIRE", "11.02.001", customer, "261", "1220")).number();
    EXPECT_EQ(card().may_delete(bills), 0);
    written(transfer("INC", bank, "11.02.001", "", "610"));
    EXPECT_EQ(card().may_delete(bills), warning::bills_collected);
    ASSERT_TRUE(sheet.card.show(bills).ok() && sheet.card.edit().ok());
    // 610 of the bills has been collected. Lowering the transfer to 500 would leave more collected
    // than was carried, while exactly 610 still covers it.
    for (const auto& [amount, answer] : {std::pair("500", warning::bills_collected), std::pair("610", 0)}) {
        type(card().rows()[1], DBRN::debit, euro(amount));
        EXPECT_EQ(sheet.card.check(), answer) << "corrected to " << amount;
    }

    written(invoice("FV", customer, "2", {line(sales, "1000", "22")}));
    // Now there are bills of two invoices on the account and the collection names neither, so it
    // can't be held against the first. A bill of the first that is marked as paid for the same 610
    // settles the doubt.
    written(transfer("GIRE", "11.02.001", customer, "262", "1220"));
    EXPECT_EQ(card().may_delete(bills), 0) << "the money may be for the others";
    add_bill(customer, "1", 610, true);
    EXPECT_EQ(card().may_delete(bills), warning::bills_collected);
}

TEST_F(JournalCards, the_opening_of_the_accounts_is_asked_about_before_it_goes)
{
    const std::string opens = fixed_codes()[TBXF::opening_reason];
    // The reason is read from the fixed codes and not written out, because it is this code that
    // makes an entry the opening one. The same accounts and amount under GIRO can be deleted
    // without a question.
    EXPECT_EQ(
        card().may_delete(written(transfer(opens, bank, "#", "", "100")).number()), warning::opening_entry);
    EXPECT_EQ(card().may_delete(written(transfer("GIRO", bank, "#", "", "100")).number()), 0);
}

TEST_F(JournalCards, what_others_rest_on_is_refused_at_the_field_that_was_corrected)
{
    const std::int32_t number = written(invoice("FV", customer, "1", {line(sales, "1000", "22")})).number();
    written(transfer("INC", bank, customer, "261", "1220"));
    // Each correction starts from the stored invoice, so the field that is named can only be the
    // one that was just changed. All warnings are agreed to, so what remains is the refusal.
    const auto refused_at = [&](const auto& correct) {
        EXPECT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        correct();
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), refusal::already_paid);
        return card().wrong_field;
    };
    EXPECT_EQ(refused_at([&] { type(MOCF, "C00001"); }), MOCF.id);
    EXPECT_EQ(refused_at([&] { card().set(DBPN::document, "2"); }), DBPN::document.id);
}

TEST_F(JournalCards, a_row_with_one_account_is_kept_and_other_rows_get_no_amount)
{
    begin(DBPN::general, "GIRO");
    Row& cost = card().rows()[1];
    type(cost, DBRN::debit_account, purchases);
    // The text after # is no account, so the 70 has no counterpart and the entry is out by 70. The
    // credit column of this row stays empty for that reason.
    type(cost, DBRN::credit_account, "#VARIE");
    type(cost, DBRN::debit, euro("70"));
    EXPECT_EQ(shown(card()[SBIL]), "70.00");
    Row& paid = card().rows().add();
    type(paid, DBRN::credit_account, bank);
    type(paid, DBRN::credit, euro("70"));
    ASSERT_GE(sheet.card.show(save()), 0);
    // Each row has one account only. Both must be stored as they are, neither joined into one nor
    // dropped, and the balance of the bank shows that the second was posted.
    ASSERT_EQ(card().rows().count(), 2);
    EXPECT_EQ(card().rows()[2][DBRN::credit_account], bank);
    EXPECT_EQ(shown(card()[SBIL]) + ' ' + balance(bank), "0.00 -70.00");
}

TEST_F(JournalCards, money_that_comes_at_once_settles_the_invoice)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    type(DBPN::terms, "CONT");
    add_line(purchases, "1000", "22");
    // GIRO would move the money but leave the item open, so the invoice would look unpaid. PAG
    // moves items and is accepted.
    EXPECT_EQ(type(DBPN::collection_reason, "GIRO"), refusal::collection_moves_no_items);
    EXPECT_EQ(type(DBPN::collection_reason, "PAG"), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(supplier, "261"), "0.00");

    // With no open items under FARC there is nothing to settle, and GIRO is allowed. On changing
    // to FA an item is kept again, so GIRO has to give way to the reason that the terms propose.
    change(TBCC::by_code("FARC"), [](auto& reason) { reason.set(TBCC::open_items, lcap::none); });
    begin(DBPN::invoice, "FARC", supplier, "2");
    type(DBPN::terms, "CONT");
    EXPECT_EQ(type(DBPN::collection_reason, "GIRO"), 0);
    EXPECT_EQ(type(DBPN::reason, "FA"), 0);
    EXPECT_EQ(card()[DBPN::collection_reason], "CONT");
}

TEST_F(JournalCards, an_invoice_that_was_not_paid_at_once_stays_so_until_its_terms_change)
{
    begin(DBPN::invoice, "FV", customer, "1");
    type(DBPN::terms, "CONT");
    add_line(sales, "1000", "22");
    // Emptying the field means that the money has not come. A changed reason must not fill it in
    // again on the stored invoice; only terms that are typed anew propose the collection.
    type(DBPN::collection_reason, "");
    ASSERT_TRUE(sheet.card.show(save()).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "FVC"), 0);
    EXPECT_EQ(card()[DBPN::collection_reason], "");
    type(DBPN::terms, "BB30");
    type(DBPN::terms, "CONT");
    EXPECT_EQ(card()[DBPN::collection_reason], "CONT");
}

TEST_F(JournalCards, a_document_that_is_later_than_its_entry_is_asked_about)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    add_line(purchases, "1000", "22");
    type(DBPN::document_date, march(18));
    EXPECT_EQ(sheet.card.check(), warning::document_after_entry);
    EXPECT_EQ(card().wrong_field, DBPN::document_date.id);
    type(DBPN::date, march(20));
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(JournalCards, who_accepts_a_warning_is_asked_the_next_one_too)
{
    for (const char* const number : {"8", "9"})
        written(invoice("FA", supplier, number, {line(purchases, "500", "22")}));
    begin(DBPN::invoice, "NCAF", supplier, "1");
    add_line(purchases, "-100", "22");
    type(DBPN::document_date, march(18));
    card().set(CHKT, euro("122"));
    std::vector<std::int32_t> asked;
    // The callback gathers the questions and agrees to each, so check() goes on to the next
    // instead of stopping at the first. The order in which they are put is part of what is
    // compared.
    EXPECT_EQ(sheet.card.check([&](std::int32_t question) { return asked.push_back(question), true; }), 0);
    EXPECT_EQ(asked,
        (std::vector {warning::document_after_entry, warning::control_total_differs,
            warning::credited_with_minus, warning::no_item_lowered}));
}

TEST_F(JournalCards, a_set_off_is_proposed_the_amount_of_its_party_alone)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "500", "22")}));
    begin(DBPN::general, "COMP");
    const auto fill = [&](Row& row, std::string_view debited, std::string_view credited) {
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]);
    };
    Row& collected = card().rows()[1];
    Row& paid = card().rows().add();
    EXPECT_EQ(fill(collected, "#", customer), "261 0.00 1220.00");
    EXPECT_EQ(fill(paid, supplier, "#"), "261 610.00 0.00");
    // 610 in debit and 1220 in credit leave -610. The difference is shown but not pushed into the
    // # side of either row, where no account could take it.
    EXPECT_EQ(shown(card()[SBIL]), "-610.00");
    EXPECT_EQ(type(paid, DBRN::credit, euro("610")), refusal::amount_without_account);
    paid.clear(DBRN::credit);
    // The customer's item is only settled as far as the supplier's debt goes. Of his 1220 there
    // remain 610, and the supplier is at zero.
    type(collected, DBRN::credit, euro("610"));
    ASSERT_GT(save(), 0);
    EXPECT_EQ(balance(customer) + ' ' + balance(supplier), "610.00 0.00");
}

TEST_F(JournalCards, a_set_off_is_proposed_no_more_than_the_other_rows_have)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "1000", "22")}));
    for (const std::string party : {customer, supplier})
        for (const char* others : {"#", ""}) {
            SCOPED_TRACE(party + ' ' + others);
            begin(DBPN::general, "COMP");
            const auto fill = [&](Row& row, bool is_debited) {
                type(row, DBRN::debit_account, is_debited ? party : others);
                type(row, DBRN::credit_account, is_debited ? others : party);
                return row[DBRN::open_item] + ' ' + shown(row[is_debited ? DBRN::debit : DBRN::credit]);
            };
            const bool sells = party == customer;
            // The first row moves the party on the side where he owes nothing, so no item and no
            // amount are proposed. The 300 typed next is all that the set-off has to give.
            EXPECT_EQ(fill(card().rows()[1], sells), " 0.00");
            type(card().rows()[1], sells ? DBRN::debit : DBRN::credit, euro("300"));
            Row& invoiced = card().rows().add();
            // The invoice is for 1220, but the other row holds only 300, and the proposal may not
            // go beyond that. Another party typed by a slip and then corrected has to lead back to
            // the same result.
            EXPECT_EQ(fill(invoiced, !sells), "261 300.00");
            EXPECT_EQ(shown(card()[SBIL]), "0.00");
            const auto& side = sells ? DBRN::credit_account : DBRN::debit_account;
            type(invoiced, side, sells ? "C00001" : "F00005");
            type(invoiced, side, party);
            EXPECT_EQ(invoiced[DBRN::open_item] + ' ' + shown(invoiced[sells ? DBRN::credit : DBRN::debit]),
                "261 300.00")
                << "after another one by a slip";
        }
}

TEST_F(JournalCards, a_refund_is_proposed_what_was_paid_too_much)
{
    for (const char* document : {"1", "2"})
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
    // 1300 for an invoice of 1220 leaves 80 too much, which is what a refund may give back. Item
    // 262 is still owed in full, so there is nothing to refund and the amounts fall to zero.
    written(transfer("INC", bank, customer, "261", "1300"));
    begin(DBPN::general, "RIMC");
    Row& row = card().rows()[1];
    const auto stands = [&] {
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]);
    };
    type(row, DBRN::debit_account, customer);
    EXPECT_EQ(stands(), "261 80.00 80.00");
    type(row, DBRN::open_item, "262");
    EXPECT_EQ(stands(), "262 0.00 0.00") << "he still owes it";
    type(row, DBRN::open_item, "261");
    EXPECT_EQ(stands(), "261 80.00 80.00");
}

TEST_F(JournalCards, a_reason_that_is_typed_last_brings_the_amount_of_its_account)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    begin(DBPN::general, "");
    // Without a reason the entry may begin with no row at all, and the test needs one to type
    // into.
    if (card().rows().count() == 0)
        card().rows().add();
    Row& row = card().rows()[1];
    type(row, DBRN::credit_account, customer);
    type(row, DBRN::open_item, "261");
    type(DBPN::reason, "INC");
    EXPECT_EQ(row[DBRN::debit_account], bank);
    // When the item was typed there was no reason to tell which way the money goes. INC brings the
    // bank account and has to make up for both amounts then.
    EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "1220.00 1220.00");
}

TEST_F(JournalCards, an_amount_without_account_is_not_lost)
{
    const struct {
        int type;
        const char* reason;
        // The fields are constants, and a vector cannot hold const elements, so the type is taken
        // without its const.
        std::vector<std::remove_const_t<decltype(DBRN::debit)>> amounts;
    } cases[] = {
        {DBPN::general, "GIRO", {DBRN::debit, DBRN::credit}},
        {DBPN::invoice, "FA", {DBRN::taxable}},
        {DBPN::intra_eu, "FAUE", {DBRN::taxable}},
        {DBPN::takings, "CORR", {amount_taken}},
    };
    for (const auto& c : cases)
        for (const auto& amount : c.amounts) {
            SCOPED_TRACE(c.reason);
            begin(c.type, c.reason, c.type == DBPN::invoice || c.type == DBPN::intra_eu ? supplier : "", "1");
            Row& row = card().rows()[1];
            type(row, line_account, purchases);
            if (c.type == DBPN::general)
                type(row, DBRN::credit_account, bank);
            else
                type(row, DBRN::vat_code, "22");
            Row& other = card().rows().add();
            type(other, amount, euro("100"));
            EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), refusal::amount_without_account);
            // empty() clears the row here and does not ask whether it is empty. The same entry
            // then passes, which proves that only the amount without an account was in the way.
            other.empty();
            EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        }
}

TEST_F(JournalCards, an_item_beside_others_is_not_left_unpaid_without_a_word)
{
    for (const char* const document : {"1", "2"})
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    const auto pay = [&](Row& row, std::string_view item) {
        type(row, DBRN::debit_account, "#");
        type(row, DBRN::credit_account, customer);
        type(row, DBRN::open_item, item);
    };
    type(card().rows()[1], DBRN::debit_account, bank);
    type(card().rows()[1], DBRN::debit, euro("1220"));
    pay(card().rows().add(), "261");
    Row& other = card().rows().add();
    pay(other, "262");
    // The row names item 262 and moves nothing. If it were dropped silently the person would
    // believe the invoice paid, so it is refused until the row is filled or emptied.
    other.clear(DBRN::credit);
    EXPECT_EQ(sheet.card.check(), refusal::item_moved_by_nothing);
    other.empty();
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), "0.00 1220.00");
}

TEST_F(JournalCards, an_account_that_moves_on_one_side_warns_on_the_other)
{
    change(DBSK::by_code(sales), [](auto& account) { account.set(DBSK::movement, lskm::credit); });
    begin(DBPN::general, "GIRO");
    EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, sales), warning::account_against_column);
    EXPECT_EQ(type(card().rows()[1], DBRN::credit_account, sales), 0);
    // The same rule holds on the card of a reason, whose accounts are later proposed for entries:
    // an account that moves only in credit is asked about among the debits there too.
    Sheet reason(archive(TBCC::code));
    reason.card.start_new();
    EXPECT_EQ(reason.type(TBCC::CAD[3], sales), warning::account_against_column);
    EXPECT_EQ(reason.type(TBCC::CAA[3], sales), 0);
}

TEST_F(JournalCards, a_thousand_lines_add_up_and_come_back)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    for (int row = 0; row < 1000; ++row)
        add_line(purchases, "1", "22");
    // Each line is 1.00 with 0.22 of VAT, so a thousand make 1220. The instalment shows that the
    // total was carried along line by line, and the reading back that none of the rows was cut
    // off.
    EXPECT_EQ(shown(card().rows_of(SCDT)[1][SCIM].euro), "1220.00");
    ASSERT_GE(sheet.card.show(save()), 0);
    EXPECT_EQ(card().rows().count(), 1000);
    EXPECT_EQ(item_balance(supplier, "261"), "1220.00");
}

TEST_F(JournalCards, a_supplier_saved_or_deleted_keeps_what_was_posted_meanwhile)
{
    Sheet party(archive(DBCF::code));
    const std::int32_t id = find_record(DBCF::by_code(supplier)).id;
    ASSERT_TRUE(party.card.show(id).ok() && party.card.edit().ok());
    party.type(DBCF::CFDE, "Nuovo nome");
    // The entry is posted while the supplier's card is open with his old balance. Saving the new
    // name must not write that old balance over the 5.00.
    written(transfer("GIRO", supplier, bank, "", "5"));
    ASSERT_TRUE(party.card.save().ok());
    EXPECT_EQ(balance(supplier), "5.00");
    ASSERT_GE(ZRTDeleteArc(DBCF::code, id), 0);
    EXPECT_EQ(balance(supplier), "5.00") << "he is only marked while entries name him";
}

TEST_F(JournalCards, do_not_open_without_the_accounts_of_vat)
{
    EXPECT_EQ(chkcocofix(), 0);
    fixed_codes().set(TBXF::takings_vat, "99.99.999");
    // Changed in memory and in the archive alike, so that the check meets the account that doesn't
    // exist wherever it reads the codes from.
    ASSERT_GE(ZRTPutRecordFromRecID(TBXF::code, 1, zrt_udp.fixed_codes), 0);
    EXPECT_EQ(chkcocofix(), refusal::fixed_accounts_missing);
}

TEST_F(JournalCards, the_other_year_locks_an_entry_and_keeps_it_from_deletion)
{
    const std::int32_t number = written(transfer("GIRO", purchases, bank, "", "5")).number();
    zrt_udp.previous_year = true;
    // The flag is set after the entry was written and before it is shown, since the card works out
    // its lock when it loads an entry.
    ASSERT_GE(sheet.card.show(number), 0);
    EXPECT_EQ(card().lock_reason, refusal::of_other_year);
    EXPECT_EQ(card().may_delete(number), refusal::of_other_year);
}

TEST_F(JournalCards, a_deleted_entry_takes_its_movement_of_the_centres_along)
{
    CentreMovement movements[2];
    for (CentreMovement& movement : movements) {
        const JournalEntry entry = written(transfer("GIRO", purchases, bank, "", "5"));
        fill_mc_head_from_pn(movement.head, entry);
        movement.rows.emplace_back().set(DBRB::entry, entry.number()).set(DBRB::entry_row, 1);
        ASSERT_GT(add_card(movement), 0);
    }
    // Entry 2 is the second of the two written above. Its movement of the centres is to go with
    // it, while the movement of entry 1 must still be found through its entry number.
    card().before_delete(2);
    ASSERT_GE(ZRTDeleteArc(DBPN::code, 2), 0);
    card().after_delete();
    EXPECT_EQ(get_mcnumint_from_pnnumint(1), movements[0].number());
    EXPECT_FALSE(record_by_id<DBMC::Stored>(movements[1].number()));
}
