/*
 * Works on VAT cards the way a user does: a Sheet shows, types, copies, checks and saves them,
 * while journal entries written beside it change the same stored records. What a card refuses,
 * warns of or proposes is then compared with what is stored, posted to the ledger or printed.
 * Where a sale's VAT waits for its collection, it mostly starts at 220, and each collection takes
 * its own amount off.
 */
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "common/vat-cards.h"
#include "norvo/accounting/vat_cards/deferred_vat.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "records/DBIL.h"
#include "records/TBDP.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

class VatCards : public Ledger {
protected:
    // Reads the stored record anew at each call, so it shows what an entry or a saved card has
    // just changed.
    static std::string outstanding(std::int32_t document)
    {
        return shown(record_by_id<DBFD::Stored>(document)[DBFD::outstanding].euro);
    }
    // The money is 100 whatever the VAT is. What leaves the outstanding VAT is the amount given
    // here, not a share worked out from the payment.
    static void collect(std::int32_t document, DayNumber date, std::string_view vat)
    {
        JournalEntry collection = transfer("INCD", bank, customer, "", "100");
        collection.head.set(DBPN::date, date)
            .set(DBPN::deferred_document, document)
            .set(DBPN::vat, euro(vat));
        written(collection);
    }
};

}

TEST_F(VatCards, an_invoice_that_is_paid_at_once_makes_its_deferred_vat_due)
{
    const std::string waiting = fixed_codes()[TBXF::deferred_vat];
    JournalEntry sale = invoice("FVD", customer, "1", {line(sales, "1000", "22")});
    JournalEntry purchase = invoice("FAC", supplier, "2", {line(purchases, "250", "22D4")});
    // Each entry is replaced by its stored self, whose number the later correction and deletion go
    // by.
    for (JournalEntry* entry : {&sale, &purchase}) {
        entry->head.set(DBPN::collection_reason, "CONT");
        *entry = written(*entry);
    }
    // Nothing waits. The sale owes 220, and of the 55 of VAT on the purchase only 22 can be
    // deducted.
    EXPECT_EQ(outstanding(1) + ' ' + outstanding(2) + ' ' + balance(waiting), "0.00 0.00 0.00");
    EXPECT_EQ(balance("24.01.001") + ' ' + balance("12.01.001"), "-220.00 22.00");

    sale.head.set(DBPN::document, "1A");
    // Written again, the entry takes the place of its earlier self: 110 is owed, not 330.
    sale.vat_rows = {line(sales, "500", "22")};
    sale = written(sale);
    EXPECT_EQ(outstanding(1) + ' ' + balance("24.01.001"), "0.00 -110.00");

    // Without a reason for collecting it at once, the 110 goes back to waiting, on the document
    // and on its account in the ledger.
    sale.head.set(DBPN::collection_reason, "");
    written(sale);
    EXPECT_EQ(outstanding(1) + ' ' + balance(waiting), "110.00 -110.00");
    ASSERT_GE(ZRTDeleteArc(DBPN::code, purchase.number()), 0);
    EXPECT_EQ(balance("12.01.001"), "0.00");
}

TEST_F(VatCards, a_linked_document_is_locked_and_no_two_have_one_number)
{
    written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    collect(1, march(20), "20");
    Sheet sheet(archive(DBFD::code));
    CardLogic& card = sheet.fields();
    ASSERT_GE(sheet.card.show(1), 0);
    EXPECT_EQ(card.lock_reason, refusal::linked_to_entry);
    EXPECT_EQ(card.may_delete(1), refusal::linked_to_entry);

    sheet.card.start_copy();
    // The copy still has the number of its original, which must change first. After the change of
    // kind, the reason copied along no longer fits either.
    EXPECT_EQ(sheet.card.check(), refusal::document_registered);
    EXPECT_EQ(sheet.type(DBFD::document, "2"), 0);
    EXPECT_EQ(sheet.choose(DBFD::kind, lfdk::cash_basis), 0);
    EXPECT_EQ(sheet.card.check(), refusal::reason_of_other_deferral);
    EXPECT_EQ(sheet.type(DBFD::reason, "INC"), refusal::reason_without_deferral);
    EXPECT_EQ(sheet.type(DBFD::reason, "FAC"), 0);
    // This row gets an amount but no date, and it does not count: 220 less the copied collection
    // of 20 leaves 200, and a single row is stored.
    card.rows().add().set(DBRD::vat, rules::in_both(euro("7")));
    sheet.card.settle();
    EXPECT_EQ(shown(card[DBFD::outstanding].euro), "200.00");
    EXPECT_EQ(sheet.card.check(), 0);
    database::DeferredVat copy;
    ASSERT_GE(read_card(sheet.card.save().code, copy), 0);
    ASSERT_EQ(copy.rows.size(), 1);
    // The copy takes over figures but no links, so neither its head nor its row names a journal
    // entry.
    EXPECT_EQ(copy.head[DBFD::entry] + copy.rows[0][DBRD::entry], 0);
    // The reason FAC decides the register, although the card was copied from a sale.
    EXPECT_EQ(copy.head[DBFD::register_kind], lrvt::purchases);

    // Number 2 is taken by a card with no journal entry behind it, and that is enough to refuse
    // the invoice.
    EXPECT_EQ(
        check_entry(invoice("FVD", customer, "2", {line(sales, "1", "22")})), refusal::document_registered);
}

TEST_F(VatCards, a_posted_collection_is_corrected_only_where_the_firm_may)
{
    database::DeferredVat typed;
    typed.head.set(DBFD::party, customer).set(DBFD::vat, rules::in_both(euro("220")));
    ASSERT_GT(add_card(typed), 0);
    collect(1, march(20), "20");
    Sheet sheet(archive(DBFD::code));
    forms::RowSource& table = sheet.fields().rows();
    ASSERT_GE(sheet.card.show(1), 0);
    EXPECT_EQ(table.lock_of(1, DBRD::vat.id), refusal::receipt_posted);

    configure(configuration::variants, 0x200);
    ASSERT_GE(sheet.card.edit(), 0);
    // The setting opens the amount of a posted collection, but the row itself still cannot be
    // taken out.
    EXPECT_EQ(table.lock_of(1, DBRD::vat.id), 0);
    EXPECT_EQ(table.take_out(1), refusal::receipt_posted);
    sheet.fields().rows()[1].set(DBRD::vat, rules::in_both(euro("25")));
    // Written while the card is open for editing. Saving must keep it beside the corrected row,
    // 220 - 25 - 50 = 145; a save that put back only the rows it had read would lose the 50.
    collect(1, march(21), "50");
    ASSERT_GE(sheet.card.save(), 0);
    EXPECT_EQ(outstanding(1), "145.00");
    configure(configuration::variants, 0);
}

TEST_F(VatCards, the_deferred_vat_is_listed_as_it_stood_at_the_end_of_the_period)
{
    written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    collect(1, march(20), "20");
    collect(1, march(30), "50");
    {
        Printed printed;
        // The collection of the 30th is later than the period and is left out: 220 - 20 = 200. The
        // block ends this capture before the next one begins.
        list_situazione_iva_diff({.dates = {march(1), march(25)}});
        EXPECT_TRUE(printed.has_line({"Totale", "1.000,00", "220,00", "0,00", "20,00", "200,00"}))
            << printed.text();
    }
    Printed printed;
    // Both collections came before 2027, so their 70 stands where the first list had 0,00, and
    // nothing falls within the year itself.
    list_riep_anno_iva_diff({.kind = SIVD::Kind::year, .year = 2027});
    EXPECT_TRUE(printed.has_line({"Totale", "1.000,00", "220,00", "70,00", "0,00", "150,00"}))
        << printed.text();
}

TEST_F(VatCards, the_kind_of_an_operation_says_which_fields_it_has)
{
    using namespace DBIL;
    Sheet sheet(archive(DBIL::code));
    sheet.card.start_new();
    // Gives one character for each field, in the order of this list: E where the field may be
    // filled, a dash where it may not.
    const auto open = [&] {
        std::string names;
        for (const FieldId field :
            std::initializer_list<FieldId> {ILAF, ILRC, ILCF, ILPI, ILIV, ILNL, ILVE, ILAP, ILCO, ILDE})
            names += sheet.fields().allowed(field) ? 'E' : '-';
        return names;
    };
    EXPECT_EQ(open(), "E-EEEE----");
    // The order matters. Kind 9 comes twice, and ILAP is open when it follows 8 but closed when it
    // follows 5.
    const std::pair<int, const char*> kinds[] = {{2, "EE-EE-----"}, {8, "---EE--EEE"}, {9, "----E--EE-"},
        {5, "--E--E----"}, {9, "----E---E-"}, {6, "----EE-EEE"}};
    for (const auto& [kind, fields] : kinds) {
        sheet.choose(ILTQ, kind);
        EXPECT_EQ(open(), fields) << kind;
    }
    sheet.choose(ILNL, yes);
    EXPECT_TRUE(sheet.fields().allowed(ILVE));

    sheet.type(ILCC, customer);
    // The two texts are joined so that one comparison also shows that nothing else was filled in.
    EXPECT_EQ(sheet.text(ILPI) + sheet.text(ILDE), "09374020999");
    auto foreign = find_record(DBCF::by_code(supplier));
    ASSERT_GE(store_record(foreign.set(DBCF::CFNS, "071"), foreign.id), 0);
    sheet.type(ILCC, supplier);
    EXPECT_EQ(sheet.text(ILDE) + ' ' + sheet.text(ILSS), "Ingrosso Padano 071");
    change(DBCF::by_code(supplier), DBCF::CFPV, true);
    change(DBCF::by_code(supplier), DBCF::CFCM, "Keller");
    // Typing the code again makes the card take up what has changed in the party's record.
    sheet.type(ILCC, supplier);
    EXPECT_EQ(sheet.text(ILCO) + sheet.text(ILDE), "Keller");
}

TEST_F(VatCards, a_declaration_is_proposed_for_the_period_after_the_last_settlement)
{
    // December is settled while the VAT year is still 2026, so the proposal must go by the date of
    // the settlement and not by that year.
    change_settings(
        [](auto status) { status.set(SYST::vat_year, 2026).set(SYST::settled_to, Kt2ToDate(2026, 12, 31)); });
    Sheet sheet(archive(TBDP::code));
    sheet.card.start_new();
    EXPECT_EQ(sheet.fields()[TBDP::DPme], 1);
    EXPECT_EQ(sheet.fields()[TBDP::DPan], 2027) << "its VAT year is still to be closed";
}

TEST_F(VatCards, a_collection_of_a_settled_period_is_asked_about_once)
{
    change_settings([](auto status) { status.set(SYST::settled_to, march(31)); });
    Sheet sheet(archive(DBFD::code));
    CardLogic& card = sheet.fields();
    sheet.card.start_new();
    for (const auto& [field, text] : std::initializer_list<std::pair<FieldId, std::string>> {
             {DBFD::party, customer}, {DBFD::document, "1"}, {DBFD::document_date, "15/12/2025"},
             {DBFD::date, "15/12/2025"}, {DBFD::reason, "FVD"}})
        ASSERT_EQ(sheet.type(field, text), 0) << text;
    card.set(DBFD::vat, rules::in_both(euro("220")));
    Row& collected = card.rows().add();
    collected.set(DBRD::date, march(31));
    collected.set(DBRD::vat, rules::in_both(euro("66")));
    EXPECT_EQ(sheet.card.check(), warning::vat_settled_before);
    // The last settled day itself still counts as settled; the day after it does not.
    collected.set(DBRD::date, static_cast<DayNumber>(march(31) + 1));
    EXPECT_EQ(sheet.card.check(), 0);
    collected.set(DBRD::date, march(31));
    // The question does not keep the card from being saved.
    ASSERT_GE(sheet.card.save().code, 0);
    sheet.edit(1);
    // The collection is stored by now, so a change elsewhere on the card does not bring the
    // question back.
    EXPECT_EQ(sheet.type(DBFD::document, "1A"), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GE(sheet.card.show(1), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet.type(DBFD::document, "2"), 0);
    EXPECT_EQ(sheet.card.check(), warning::vat_settled_before) << "a copy has its own collections";
}
