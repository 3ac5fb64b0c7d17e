/*
 * Checks how the amounts of journal entries are shared among cost centres, and what the balance
 * and the listings make of the shares. A test types an entry on the journal's card, saves it and
 * reads back the movement that was stored with it. It then corrects, copies or moves the entry to
 * another date and reads again, so the steps build on one another and cannot be reordered.
 * Options, accounts and parties are changed in their records between two edits. Other tests work
 * on the cards of movements and aggregations themselves, or catch what is printed.
 */
#include "common/centres.h"
#include "common/errors-accounting.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/centres/aggregations.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/centres/listings.h"
#include "norvo/accounting/centres/results.h"
#include "norvo/session/company_records.h"
#include "records/DBCA.h"
#include "records/DBDR.h"
#include "records/DBRF.h"
#include "tests/accounting/journal_fixture.h"
#include "tests/prints/printed.h"

#include <set>

using namespace norvo;
using namespace norvo::journal;

namespace {

// The helpers type on the one journal card of the fixture, while allocated reads stored rows: an
// entry has to be saved before its shares can be compared.
class Centres : public JournalCards {
protected:
    static constexpr const char* cars = "31.02.005";

    Centres()
        : JournalCards("centred")
    {
    }

    // "row.side centre account amount", of each row of the entry's movement
    static std::string allocated(std::int32_t entry)
    {
        // Each row is written with ", " before it, and the first two characters are cut at the
        // end. The min is for an entry without shares, where substr(2) on an empty text would
        // throw.
        std::string text;
        for (const auto& row : scan(DBRB::by_head(get_mcnumint_from_pnnumint(entry))))
            text += ", " + std::to_string(row[DBRB::entry_row]) + '.' + std::to_string(row[DBRB::side]) + ' '
                + row[DBRB::centre] + ' ' + row[DBRB::account] + ' ' + shown(row[DBRB::amount]);
        return text.substr(std::min<std::size_t>(2, text.size()));
    }
    Row& add_row(std::string_view debited, std::string_view credited, std::string_view amount)
    {
        Row& row = card().rows().add();
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        // The amount goes to the debit side unless only a credit account is given.
        EXPECT_EQ(type(row, debited.empty() ? DBRN::credit : DBRN::debit, euro(amount)), 0);
        return row;
    }
    static void set_option(const Bit<SYST::Stored>& option, bool on)
    {
        // The option is set in memory first, then the whole status is written.
        company_status().set(option, on);
        ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    }
    // Opens an entry whose share of a cost was changed by hand.
    std::int32_t edit_with_share(const auto& field, const char* value)
    {
        begin(DBPN::general, "GIRO");
        add_row(cars, bank, "200");
        const std::int32_t entry = save();
        // Changed in the archive behind the card's back, so the entry is opened after it to load
        // the new value.
        change(DBRB::by_entry(entry), field, value);
        sheet.edit(entry);
        return entry;
    }
    // The cost is saved first, and tests rely on it: movement 1 is the one of the 300. The shares
    // come to 99.99 each for BAR and HOTEL and 100.02 for SEDE, and to 600 and 400 of the sale for
    // BAR and HOTEL.
    void book_a_cost_and_a_sale()
    {
        begin(DBPN::invoice, "FA", supplier, "1");
        add_line(purchases, "300", "22");
        save();
        begin(DBPN::invoice, "FV", customer, "1");
        add_line(sales, "1000", "22");
        save();
    }
};

}

TEST_F(Centres, each_type_of_entry_allocates_what_its_accounts_bear)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    add_line(purchases, "10", "22");
    add_line(cars, "250", "22D4");
    // At 33.33, 33.33 and 33.34 percent each share of 10 rounds to 3.33, and the cent left over
    // goes to the first. The car bears 283: its 250 and the 33 of the 55 VAT that cannot be
    // deducted.
    EXPECT_EQ(allocated(save()),
        "1.1 BAR 30.01.001 -3.34, 1.1 HOTEL 30.01.001 -3.33, 1.1 SEDE 30.01.001 -3.33, 2.1 SEDE 31.02.005 "
        "-283.00");

    // A credit note takes revenue back, so the shares of 60 and 40 percent are negative.
    begin(DBPN::invoice, "NCV", customer, "2");
    add_line(sales, "100", "22");
    EXPECT_EQ(allocated(save()), "1.1 BAR 40.01.001 -60.00, 1.1 HOTEL 40.01.001 -40.00");

    begin(DBPN::intra_eu, "FAUE", supplier, "3");
    add_line(cars, "70", "22");
    EXPECT_EQ(allocated(save()), "1.1 SEDE 31.02.005 -70.00");

    begin(DBPN::takings, "CORR");
    card().rows().clear();
    // Takings are typed with their VAT: 122 holds 22 of it, and 100 is shared out.
    Row& taken = card().rows().add();
    type(taken, line_account, sales);
    type(taken, amount_taken, euro("122"));
    type(taken, DBRN::vat_code, "22");
    EXPECT_EQ(allocated(save()), "1.1 BAR 40.01.001 60.00, 1.1 HOTEL 40.01.001 40.00");

    begin(DBPN::general, "GIRO");
    // One mark for each side, debit first: a star where the account is allocated, a dash where it
    // bears no centre, as the bank does.
    EXPECT_EQ(add_row(cars, bank, "5")[RNCR], "*-");
    // An empty row, which is not counted: the entry after it has number 2 in the movement.
    card().rows().add();
    EXPECT_EQ(add_row(cars, sales, "10")[RNCR], "**");
    EXPECT_EQ(allocated(save()),
        "1.1 SEDE 31.02.005 -5.00, 2.1 SEDE 31.02.005 -10.00, 2.2 BAR 40.01.001 6.00, 2.2 HOTEL 40.01.001 "
        "4.00");
}

TEST_F(Centres, the_movement_follows_every_change_of_its_entry)
{
    begin(DBPN::invoice, "FA", supplier, "1");
    add_line(cars, "100", "22");
    add_line(purchases, "3", "22");
    const std::int32_t entry = save();
    // Remembered to show that a correction rewrites this movement and does not make another.
    const std::int32_t movement = get_mcnumint_from_pnnumint(entry);

    sheet.edit(entry);
    // Once the first row is gone, that of the purchases is number 1. Its 3 had been shared as 1.00
    // three times; from 100 the template has to give 33.33, 33.33 and 33.34 again.
    card().rows().remove(card().rows()[1]);
    type(card().rows()[1], DBRN::taxable, euro("100"));
    type(DBPN::document_date, march(12));
    save();
    EXPECT_EQ(
        allocated(entry), "1.1 BAR 30.01.001 -33.33, 1.1 HOTEL 30.01.001 -33.33, 1.1 SEDE 30.01.001 -33.34")
        << "as the template says, and not what it made of 3";
    EXPECT_EQ(get_mcnumint_from_pnnumint(entry), movement);
    EXPECT_EQ(find_record(DBRB::by_entry(entry))[DBRB::accrual_to], march(12));

    ASSERT_GE(sheet.card.show(entry), 0);
    sheet.card.start_copy();
    card().set(DBPN::document, "2");
    EXPECT_EQ(allocated(save()), allocated(entry));

    // An entry that already has a movement keeps it up to date with the option off: its share
    // follows the account to the cars.
    set_option(SYST::uses_cost_centres, false);
    sheet.edit(entry);
    type(card().rows()[1], line_account, cars);
    save();
    EXPECT_EQ(allocated(entry), "1.1 SEDE 31.02.005 -100.00");

    set_option(SYST::uses_cost_centres, true);
    // The entry is dated the 15th, once before and once after the day set here. Correcting a
    // description leaves the movement alone in both cases.
    for (const int since : {31, 10}) {
        company_status().set(SYST::RCGI, march(since));
        ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
        sheet.edit(entry);
        type(card().rows()[1], DBRN::description, "Corretto");
        save();
        EXPECT_EQ(allocated(entry), "1.1 SEDE 31.02.005 -100.00") << since;
    }
    // The day is still the 10th from the loop. Moved to the 9th, the entry loses its movement;
    // moved to the 10th, the first day that counts, it gets one again.
    sheet.edit(entry);
    type(DBPN::date, march(9));
    save();
    EXPECT_FALSE(record_by_id<DBMC::Stored>(movement));

    sheet.edit(entry);
    type(DBPN::date, march(10));
    save();
    EXPECT_EQ(allocated(entry), "1.1 SEDE 31.02.005 -100.00");
}

// As if they had been typed with that date.
TEST_F(Centres, shares_accrue_on_the_day_that_an_entry_is_corrected_or_copied_to)
{
    // Both ends of each share go into one set, so a set of a single day means that all shares
    // begin and end on it.
    const auto accrue_on = [](std::int32_t entry) {
        std::set<DayNumber> days;
        for (const auto& row : scan(DBRB::by_entry(entry)))
            days.insert({row[DBRB::accrual_from], row[DBRB::accrual_to]});
        return days;
    };
    const auto only = [](int day) { return std::set<DayNumber> {march(day)}; };
    const auto move_to = [&](int day, int entry_type) {
        EXPECT_EQ(type(DBPN::date, march(day)), 0);
        // These types have a document date of their own, which their shares follow, so both dates
        // are moved.
        if (entry_type == DBPN::invoice || entry_type == DBPN::intra_eu) {
            EXPECT_EQ(type(DBPN::document_date, march(day)), 0);
        }
    };
    for (const auto& [entry_type, reason, party] :
        {std::tuple(DBPN::general, "GIRO", ""), std::tuple(DBPN::invoice, "FA", supplier),
            std::tuple(DBPN::intra_eu, "FAUE", supplier), std::tuple(DBPN::takings, "CORR", "")}) {
        SCOPED_TRACE(reason);
        // The reason serves as the document's number as well, and the copy adds a "2" to it, so no
        // two documents of the loop share a number.
        begin(entry_type, reason, party, reason);
        card().rows().clear();
        if (entry_type == DBPN::general) {
            add_row(cars, sales, "5");
        } else if (entry_type == DBPN::takings) {
            Row& taken = card().rows().add();
            type(taken, line_account, sales);
            type(taken, amount_taken, euro("122"));
            type(taken, DBRN::vat_code, "22");
        } else {
            add_line(cars, "70", "22");
        }
        const std::int32_t entry = save();
        EXPECT_EQ(accrue_on(entry), only(15));
        sheet.edit(entry);
        move_to(20, entry_type);
        save();
        EXPECT_EQ(accrue_on(entry), only(20));

        ASSERT_GE(sheet.card.show(entry), 0);
        sheet.card.start_copy();
        card().set(DBPN::document, std::string(reason) + "2");
        move_to(25, entry_type);
        EXPECT_EQ(accrue_on(save()), only(25));
    }
}

TEST_F(Centres, an_entry_is_saved_only_when_all_of_it_is_allocated)
{
    // Written straight to the books and not typed, so nothing proposed its shares. The dot marks
    // the credit side as not yet allocated, and the check points at that field.
    sheet.edit(written(transfer("GIRO", bank, sales, "", "5")).number());
    EXPECT_EQ(card().rows()[1][RNCR], "-.");
    EXPECT_EQ(sheet.card.check(), refusal::centres_incomplete);
    EXPECT_EQ(card().wrong_field, DBRN::credit.id);

    // With this option at 1 the check answers a warning about the centres instead of the refusal
    // above.
    company_status().set(SYST::warns_of_cost_centres, 1);
    ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    begin(DBPN::general, "GIRO");
    add_row(cars, bank, "5");
    EXPECT_EQ(sheet.card.check(), warning::centres_not_assigned);
}

TEST_F(Centres, a_split_made_by_hand_is_there_again_with_its_account)
{
    const std::int32_t entry = edit_with_share(DBRB::centre, "BAR");
    Row& row = card().rows()[1];
    // The bank bears no centre, so the split leaves the row and has to come back with the cars. It
    // must be the one with BAR, where the template would say SEDE, and it follows the amount down
    // to 100.
    for (const char* account : {bank, cars})
        EXPECT_EQ(type(row, DBRN::debit_account, account), 0);
    EXPECT_EQ(type(row, DBRN::debit, euro("100")), 0);
    save();
    EXPECT_EQ(allocated(entry), "1.1 BAR 31.02.005 -100.00");
}

TEST_F(Centres, a_row_that_gets_another_account_keeps_its_job)
{
    const std::int32_t entry = edit_with_share(DBRB::job, "PONTE");
    // On the way through the bank the row has no shares to carry the job. It must still reach the
    // three shares that the purchases are split into.
    for (const char* account : {bank, purchases})  // the first one by a slip
        EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, account), 0);
    save();
    int of_job = 0;
    for (const auto& row : scan(DBRB::by_entry(entry)))
        of_job += row[DBRB::job] == "PONTE";
    EXPECT_EQ(of_job, 3) << allocated(entry);
}

TEST_F(Centres, the_journal_says_so_when_a_usual_template_is_gone)
{
    EXPECT_EQ(chkcocofix(), 0);
    // Deletes the template that shares revenue, after the journal had found nothing missing.
    ASSERT_GE(ZRTDeleteArc(DBDR::code, find_record(DBDR::by_code("RICAVI")).id), 0);
    EXPECT_EQ(chkcocofix(), refusal::usual_splits_missing);
}

TEST_F(Centres, shares_that_do_not_make_100_are_not_made_to_meet_the_amount)
{
    // 30 and 60 percent of 200 make 180. The missing 20 must not be pushed into a share as a
    // rounding difference would be, and the check has to refuse the split.
    Allocation shares = {{.centre = "BAR", .percentage = 30}, {.centre = "SEDE", .percentage = 60}};
    riempieDDSCostiRicavifromImporto(shares, euro("200"));
    EXPECT_EQ(shown(shares[0].value) + ' ' + shown(shares[1].value), "60.00 120.00");
    EXPECT_LT(check_val_cori(euro("200"), shares), 0);
    EXPECT_EQ(shown(calcola_perc(euro("2"), euro("3"))), "66.67");
    // A share of nothing is 0 percent and not a division by zero.
    EXPECT_EQ(shown(calcola_perc(euro("2"), {})), "0.00");
}

TEST_F(Centres, a_payment_is_allocated_as_the_accounts_on_its_other_side_say)
{
    set_option(SYST::centres_on_all_accounts, true);
    // The bank now needs centres too. As it has none of its own, they come from the account across
    // the row.
    change(DBSK::by_code(bank), [](auto& account) { account.set(DBSK::is_allocated, true); });
    // The second supplier has no invoice here, so its payment is shared by the account and the
    // template of its own record.
    change(DBCF::by_code("F00005"),
        [](auto& party) { party.set(DBCF::CFsk, purchases).set(DBCF::CFrp, "RICAVI"); });
    written(invoice("FA", supplier, "7", {line(cars, "100", "22")}));

    begin(DBPN::general, "PAG");
    card().rows().clear();
    // The 122 pay the invoice for the car and go to SEDE with it. The 10 fall back on the party: 6
    // and 4. Side 2 is the credit, where the bank stands.
    add_row(supplier, bank, "122");
    add_row("F00005", bank, "10");
    const std::int32_t payment = save();
    const std::string proposed
        = "1.2 SEDE 31.02.005 -122.00, 2.2 BAR 30.01.001 -6.00, 2.2 HOTEL 30.01.001 -4.00";
    EXPECT_EQ(allocated(payment), proposed);

    // Opening and saving alone keeps the stored shares although the template has changed. The
    // button asks for a new proposal, and from then on SEDE has the whole 10.
    change(DBCF::by_code("F00005"), [](auto& party) { party.set(DBCF::CFrp, cars); });
    sheet.edit(payment);
    EXPECT_EQ(allocated(save()), proposed);
    sheet.edit(payment);
    card().command(proposal_button, 1);
    EXPECT_EQ(allocated(save()), "1.2 SEDE 31.02.005 -122.00, 2.2 SEDE 30.01.001 -10.00");
    sheet.edit(payment);
    // Both sides are typed so that the row still balances, and the new amount of 20 keeps the
    // split that the button made.
    for (const auto& amount : {DBRN::debit, DBRN::credit})
        type(card().rows()[2], amount, euro("20"));
    EXPECT_EQ(allocated(save()), "1.2 SEDE 31.02.005 -122.00, 2.2 SEDE 30.01.001 -20.00");

    begin(DBPN::general, "GIRO");
    // The bank stands alone in its row, so its 30 are shared by the accounts credited in the other
    // rows: 10 as sales, in 6 and 4, and 20 as the cars.
    add_row(bank, "", "30");
    add_row("", sales, "10");
    add_row("", cars, "20");
    EXPECT_EQ(
        allocated(save()), "1.1 BAR 40.01.001 6.00, 1.1 HOTEL 40.01.001 4.00, 1.1 SEDE 31.02.005 20.00");
}

TEST_F(Centres, a_payment_that_is_corrected_to_another_invoice_takes_its_centres)
{
    set_option(SYST::centres_on_all_accounts, true);
    change(DBSK::by_code(bank), [](auto& account) { account.set(DBSK::is_allocated, true); });
    // Sends the purchases to SEDE like the cars, so that the two invoices differ in the account
    // alone.
    change(DBSK::by_code(purchases), [](auto& account) { account.set(DBSK::distribution, cars); });
    written(invoice("FA", supplier, "7", {line(cars, "100", "22")}));
    begin(DBPN::general, "PAG");
    card().rows().clear();
    add_row(supplier, bank, "122");
    const std::int32_t payment = save();
    EXPECT_EQ(allocated(payment), "1.2 SEDE 31.02.005 -122.00");

    written(invoice("FA", supplier, "8", {line(purchases, "100", "22")}));
    sheet.edit(payment);
    // "268" is document 8 of the year 26. The share must now name the account of that invoice,
    // 30.01.001.
    EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "268"), 0);
    save();
    EXPECT_EQ(allocated(payment), "1.2 SEDE 30.01.001 -122.00");

    change(
        DBCF::by_code(supplier), [](auto& party) { party.set(DBCF::CFsk, cars).set(DBCF::CFrp, "RICAVI"); });
    // Without its entry the item no longer leads to the rows of the invoice. The account and
    // template of the supplier step in: 60 and 40 percent of 122 are 73.20 and 48.80.
    change(database::item_key(supplier, "267"), DBPA::entry, 0);  // as the journal's print leaves it
    sheet.edit(payment);
    EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "267"), 0);
    save();
    EXPECT_EQ(allocated(payment), "1.2 BAR 31.02.005 -73.20, 1.2 HOTEL 31.02.005 -48.80");
}

TEST_F(Centres, the_movement_of_an_entry_is_locked_and_its_copy_is_of_no_entry)
{
    book_a_cost_and_a_sale();
    Sheet movement(archive(DBMC::code));
    ASSERT_GE(movement.card.show(1), 0);
    EXPECT_EQ(movement.fields().lock_reason, refusal::linked_to_entry);
    EXPECT_EQ(movement.fields().may_delete(1), refusal::linked_to_entry);
    EXPECT_EQ(shown(movement.fields()[DBMC::FM04::TOTA]), "-300.00");

    // The copy belongs to no entry and can be typed on. An account must exist and be a cost or a
    // revenue, a centre must exist, but it may be left empty.
    movement.card.start_copy();
    Row& first = movement.fields().rows()[1];
    EXPECT_EQ(type(first, DBRB::account, bank), refusal::cost_or_revenue_needed);
    EXPECT_EQ(type(first, DBRB::account, "30.01.999"), refusal::not_in_table);
    EXPECT_EQ(type(first, DBRB::centre, "NESSUNO"), refusal::not_in_table);
    EXPECT_EQ(type(first, DBRB::centre, ""), 0);
    EXPECT_EQ(movement.card.check(), 0);
    CentreMovement copy;
    ASSERT_GE(read_card(movement.card.save().code, copy), 0);
    // The cost had three shares; the one whose centre was emptied is not saved.
    ASSERT_EQ(copy.rows.size(), 2);
    EXPECT_EQ(copy.head[DBMC::entry] + copy.rows[0][DBRB::entry], 0);

    // Removes the entry's record alone, so the movement stays behind and must no longer be locked
    // by it.
    ASSERT_TRUE(ZRTKillArchFromRecID(DBPN::code, 1).ok());  // as when its year is closed
    ASSERT_GE(movement.card.show(1), 0);
    EXPECT_EQ(movement.fields().lock_reason, 0);
}

TEST_F(Centres, an_aggregation_never_contains_itself)
{
    Sheet group(archive(DBCA::code));
    // Card 1 is VENDITE, which PIENO contains. Taking in PIENO would close a circle just as taking
    // in itself would.
    ASSERT_GE(group.card.show(1), 0);
    Row& row = group.fields().rows().add();
    EXPECT_EQ(type(row, DBRF::RFCA, "PIENO"), refusal::aggregation_in_itself);
    EXPECT_EQ(type(row, DBRF::RFCA, "VENDITE"), refusal::aggregation_in_itself);
    EXPECT_EQ(type(row, DBRF::RFCA, "ALTRA"), 0);
    EXPECT_EQ(shown(row[DBRF::RFPC]), "100.00");
    // A row holds either an aggregation or a centre, and is refused the second whichever came
    // first.
    EXPECT_EQ(type(row, DBRF::RFCC, "BAR"), refusal::row_has_aggregation);
    EXPECT_EQ(type(group.fields().rows()[1], DBRF::RFCA, "ALTRA"), refusal::row_has_centre);

    EXPECT_EQ(group.fields().may_delete(1), refusal::in_other_aggregation) << "PIENO has it";
    EXPECT_EQ(group.fields().may_delete(2), 0);

    WholeCard<DBCA::Stored, DBRF::Stored> imported;
    ASSERT_GE(read_card(1, imported), 0);
    // Added as a whole card and not typed, so the refusals of the fields do not stop the circle.
    // Resolving PIENO has to come to an end all the same, with its 3 centres.
    imported.rows.emplace_back().set(DBRF::RFTI, DBRF::of_aggregation).set(DBRF::RFCA, "PIENO");
    ASSERT_GE(add_card(imported), 0);
    std::vector<AggregatedCentre> centres;
    EXPECT_EQ(get_centri_di_costo_from_aggregazione("PIENO", centres), 3);
    EXPECT_EQ(get_centri_di_costo_from_aggregazione("ALTRA", centres), 0);
}

TEST_F(Centres, every_form_of_the_balance_has_the_same_figures)
{
    book_a_cost_and_a_sale();
    using enum BICR::Mode;
    // All lines come from one cost of 300 and one sale of 1000. PIENO counts half of SEDE: 99.99 +
    // 99.99 + 50.01 = 249.99, which leaves 750.01 of the sale.
    const std::pair<BICR::Mode, std::vector<std::string>> cases[] = {
        {summary, {"Totale generale", "300,00", "1.000,00", "700,00"}},
        {accounts, {"Totale SEDE", "100,02", "-100,02"}},
        {one_centre, {"Totale generale", "99,99", "600,00", "500,01"}},
        {aggregations, {"PIENO", "249,99", "1.000,00", "750,01"}},
        {aggregation_summary, {"Totale generale", "249,99", "1.000,00", "750,01"}},
        {aggregation_accounts, {"30.01.001", "Acquisti di merci", "50,01", "-50,01"}},
    };
    CentreBalancePanel panel;
    panel.options.mode = one_centre;
    // Asked before a centre is given, which this form cannot do without.
    EXPECT_EQ(panel.refusal().code, refusal::code_missing);
    panel.options.centre = "BAR";
    panel.options.aggregation = "PIENO";
    for (const auto& [mode, line] : cases) {
        Printed printed;
        panel.options.mode = mode;
        EXPECT_EQ(panel.run(panel.options), 0);
        EXPECT_TRUE(printed.has_line(line)) << printed.text();
    }
    Printed printed;
    panel.options.period = BICR::Period::to_date;
    // The day before both entries, so there is nothing to report and no page is printed.
    panel.options.dates.to = march(14);
    EXPECT_EQ(panel.run(panel.options), 0);
    EXPECT_TRUE(printed.pages.empty());
}

TEST_F(Centres, the_old_year_has_nothing_of_the_new_one)
{
    book_a_cost_and_a_sale();
    // Changed on a copy of the settings, which is then put in force as a whole.
    rules::Settings settings = rules::settings();
    settings.previous_year.end = Kt2ToDate(2025, 12, 31);
    settings.works_on_previous_year = true;
    xx_do_local_set(settings);
    CentreBalancePanel panel;
    panel.prepare();
    EXPECT_EQ(panel.options.dates.to, Kt2ToDate(2025, 12, 31));
    panel.options.period = BICR::Period::to_date;
    // Neither an empty last day nor one beyond the end of the old year may let the entries of
    // March in.
    for (const DayNumber last : {DayNumber {0}, march(31)}) {
        Printed printed;
        panel.options.dates.to = last;
        EXPECT_EQ(panel.run(panel.options), 0);
        EXPECT_TRUE(printed.pages.empty()) << printed.text();
    }
}

TEST_F(Centres, the_listings_take_what_is_asked_for)
{
    book_a_cost_and_a_sale();
    {
        // Lives in its own block, so that the first print is done with before the next is caught.
        Printed printed;
        list_movcentridicosto({.reason = "FV"});
        // The total is that of the sale alone; the cost of 300 has another reason.
        EXPECT_TRUE(printed.has_line({"Totale generale", "1.000,00"})) << printed.text();
    }
    Printed printed;
    list_prri_cr({.codes = {"B", "D"}, .order = PRRI::Order::code});
    // Counted and not merely looked for, so a centre that is printed twice fails as well as one
    // that is missing.
    EXPECT_EQ(printed.count({"SEDE"}), 1) << printed.text();
    EXPECT_EQ(printed.count({"BAR"}), 1);
}
