// The card's rules, without its window.
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/movements.h"
#include "database/entry_facts.h"
#include "kt4/platform/desktop.h"
#include "norvo/cards/list_view.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/job.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/last_prices.h"
#include "norvo/session/clock.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/kits.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBFD.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "tests/sales/sales_fixture.h"

#include <optional>

using namespace norvo;

namespace {

class DocumentForms : public Sales {
protected:
    DocumentForms() { begin(hotel); }

    // Chooses the date before the customer, and checks that both are accepted. The goods are left
    // to the test.
    void begin(std::string_view customer)
    {
        sheet.card.start_new();
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, customer), 0);
    }
    // Opens a confirmed document for correction and sends the key that lifts its protection. The
    // fields that tests change afterwards, such as the customer or the number, depend on this
    // step.
    void unlock(const Document& confirmed)
    {
        sheet.edit(confirmed.number());
        platform::Event unlocking;
        unlocking.letter = U'*';
        unlocking.modifiers = platform::modifier::command;
        ASSERT_TRUE(fields.key(unlocking));
    }
    // The article is entered before the quantity. The reference that is returned lets the test go
    // on with the same row.
    Row& sell(std::string_view article, const Dec& quantity)
    {
        Row& row = fields.rows().add();
        EXPECT_EQ(Sheet::enter(row, DBRI::article, article), 0);
        EXPECT_EQ(Sheet::enter(row, DBRI::quantity, rules::RowQuantity(quantity)), 0);
        return row;
    }
    // Confirms a delivery note for the bar and invoices it alone, so the result has one invoice
    // and one note.
    static DeferredInvoice deferred_invoice(const std::string& article, int day)
    {
        const Unattended nobody;
        return invoiced({confirmed(draft("DT", day, bar, {{article, 1}}))}).front();
    }
    // Runs the check first and expects the given warning, or 0. It then saves in either case, as
    // somebody would who accepts the question, and reads the card back from the archive. The
    // document is still a draft; tests confirm it themselves.
    Document save(std::int32_t asked = 0)
    {
        EXPECT_EQ(sheet.card.check(), asked);
        Document document;
        EXPECT_GE(read_card(sheet.card.save(), document), 0);
        return document;
    }
    Dec total() const { return fields[DBDF::total].euro; }

    // Declared before the reference below, which points into it. Both exist when the constructor's
    // body begins the first card.
    Sheet sheet {archive(DBDF::code)};
    CardLogic& fields = sheet.fields();
};

}

TEST_F(DocumentForms, the_head_refuses_what_does_not_suit_it_and_keeps_its_totals)
{
    sell("MAC", 1);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    const std::tuple<FieldId, const char*, std::int32_t> cases[] = {
        {DBDF::party, "F00004", refusal::only_notes_go_to_suppliers},
        {DBDF::party, "C99", refusal::not_in_table}, {DBDF::type, "OC", refusal::not_a_document_type},
        {DBDF::causal, "ACQ", refusal::unsuitable_stock_reason},
        {DBDF::reason, "FA", refusal::not_a_sales_reason},
        {DBDF::discount, "=5", refusal::discount_not_percentage},
        {DBDF::payment, "SDD30FM", refusal::no_direct_debit}, {DBDF::payment, "MAI", refusal::not_in_table},
        {DBDF::MORE::AD03, "2699", refusal::no_such_open_item}};
    // After each refusal the old text is put back, so that no case starts from the wrong value of
    // the one before. The total of 231,80 shows that neither the refused entry nor the way back
    // changed a price.
    for (const auto& [field, typed, refusal] : cases) {
        const std::string before = sheet.text(field);
        EXPECT_EQ(sheet.type(field, typed), refusal) << typed;
        fields.set_text(field, before);
        EXPECT_EQ(total(), "231,80"_d) << typed;
    }
    // The carrier is refused because of an earlier choice and not because of the code itself.
    EXPECT_EQ(sheet.choose(DBDF::carried_by, DBDF::by_recipient), 0);
    EXPECT_EQ(sheet.type(DBDF::carrier, "01"), refusal::other_transport_chosen);
}

TEST_F(DocumentForms, the_points_of_a_discount_are_those_of_a_number)
{
    Row& row = sell("MAC", 1);
    // A point followed by three digits parts the thousands, so =1.250 is read as 1250, while in
    // 10.5 and =0.50 it is the decimal sign. A code after a slash is replaced by the discount it
    // stands for.
    const std::pair<const char*, const char*> cases[] = {{"10.5", "10,5"}, {"10.5+2.25", "10,5+2,25"},
        {"=0.50", "=0,50"}, {"=1.250", "=1250"}, {"=1.250,50", "=1250,50"}, {"/S2", "10"}};
    for (const auto& [typed, read] : cases) {
        EXPECT_EQ(Sheet::enter(row, DBRI::discount, typed), 0) << typed;
        EXPECT_EQ(row[DBRI::discount], read);
    }
    EXPECT_EQ(Sheet::enter(row, DBRI::discount, "=1.2.3"), refusal::unreadable_discount);
    EXPECT_EQ(sheet.type(DBDF::discount, "10.5+2.25"), 0);
    EXPECT_EQ(fields.text(DBDF::discount), "10,5+2,25");
}

TEST_F(DocumentForms, a_discount_of_the_head_reaches_the_stored_rows_and_an_advance_the_total)
{
    sell("MAC", 1);
    Document advance = save();
    ASSERT_EQ(confirm(advance), newly_confirmed);
    begin(hotel);
    sell("MAC", 4);
    ASSERT_EQ(sheet.type(DBDF::discount, "/S2"), 0);
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), 0);
    Document invoice = save();
    EXPECT_EQ(invoice.head[DBDF::discount], "10");
    EXPECT_EQ(invoice.rows[0][DBRI::net_price].euro, 171);
    // 190 less 10% is 171. Four of these are 684, with VAT 834,48, and the advance of 231,80 comes
    // off that: 602,68.
    EXPECT_EQ(invoice.head[DBDF::total].euro, "602,68"_d);
    EXPECT_EQ(confirm(invoice), newly_confirmed);
}

TEST_F(DocumentForms, a_draft_shows_no_number_that_another_document_has)
{
    // The draft was proposed number 1 but did not take it, and the bar's invoice is confirmed with
    // it.
    const Document invoice = saved(draft("FT", 12, hotel, {{"MAC", 1}}));
    EXPECT_EQ(confirmed(draft("FT", 12, bar, {{"MAC", 1}})).head[DBDF::number], 1);
    const archinfo& documents = archive(DBDF::code);
    ListView list(documents);
    const auto number = std::ranges::find(documents.columns, DBDF::number.id, [](const IndexColumn& column) {
        return column.item.id;
    }) - documents.columns.begin();
    // at() fails the test if the number has no column. The draft shows an empty cell there, and
    // opened in the card it is offered 2.
    EXPECT_EQ(list.cells(1).cells.at(static_cast<std::size_t>(number)), "");
    EXPECT_EQ(list.cells(2).cells.at(static_cast<std::size_t>(number)), "1");
    EXPECT_EQ(record_name(documents, invoice.head.bytes()), "12/03/2026 FT Hotel Gabbiano · Da confermare");
    ASSERT_EQ(sheet.card.show(invoice.number()), 0);
    EXPECT_EQ(sheet.number(DBDF::number), 2);
}

TEST_F(DocumentForms, typed_due_dates_must_add_up_and_stay_until_the_amount_changes)
{
    // Gives the bar's terms two instalments, before the customer is chosen and takes them over.
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, 2); });
    begin(bar);
    Row& goods = sell("MAC", 1);
    Rows& due = fields.rows_of(DBDF::DUES::due_date);
    const auto type = [&](int row, const Dec& amount) {
        EXPECT_EQ(Sheet::enter(due[row], DBDF::DUES::due_amount, euro(amount)), 0);
    };
    // One typed instalment of 200 does not make up the 231,80, and the check refuses it until the
    // second brings the missing 31,80.
    type(1, 200);
    EXPECT_EQ(sheet.card.check(), refusal::instalments_differ);
    type(2, "31,80"_d);
    // A new description leaves the amount as it was, so the typed instalments must still be there
    // after saving. The form counts its rows from 1, the stored document from 0: due[2] and
    // instalment[1] are the same one.
    ASSERT_EQ(Sheet::enter(goods, DBRI::description, "Macinino"), 0);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    EXPECT_EQ(invoice.head[DBDF::instalment[1]][DBDF::Instalment::amount].euro, "31,80"_d);

    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    // The copy does not take the typed amounts along. It divides 231,80 evenly into two of 115,90.
    sheet.card.start_copy();
    EXPECT_EQ(due[2][DBDF::DUES::due_amount].euro, "115,90"_d);
    EXPECT_FALSE(save().head[DBDF::confirmed]);
}

TEST_F(DocumentForms, a_credit_note_for_an_invoice_that_waits_for_its_money_lowers_that)
{
    ASSERT_EQ(sheet.type(DBDF::reason, "FVC"), 0);
    sell("MAC", 1);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    // The note is made by copying the invoice and changing its type. In this way it learns the
    // reason, the open item and the words that name the invoice.
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(sheet.text(DBDF::reason) + " " + sheet.text(DBDF::open_item), "NCVF 261");
    EXPECT_EQ(sheet.text(DBDF::contact), "Fattura 1 del 12/03/2026");
    Document note = save();
    ASSERT_EQ(confirm(note), newly_confirmed);
    const auto waiting = find_record(DBFD::by_number(1));
    // The amount of VAT stays on record while nothing of it is outstanding.
    EXPECT_NE(waiting[DBFD::vat].euro, 0);
    EXPECT_EQ(waiting[DBFD::outstanding].euro, 0) << "none of it was ever due";
    // The copy of the note is turned back into an invoice, which lowers no item, so the reference
    // to one has to go.
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    EXPECT_EQ(sheet.text(DBDF::open_item), "");
}

TEST_F(DocumentForms, a_credit_note_gives_back_the_vat_as_its_invoice_had_it)
{
    const struct {
        const char *invoice, *usual, *note;
    } cases[]
        = {{"FV", "NCV", "NCV"}, {"FVSP", "NCV", "NCSP"}, {"FV", "NCSP", "NCV"}, {"FVSP", "NCSP", "NCSP"}};
    // The second value is the reason that the type of credit notes proposes. In two of the four
    // cases it is the wrong one, and the reason of the copied invoice must win.
    for (const auto& expected : cases) {
        change(TBTD::by_code("NC"), [&](auto& type) { type.set(TBTD::TDCC, expected.usual); });
        begin(town);
        ASSERT_EQ(sheet.type(DBDF::reason, expected.invoice), 0);
        sell("MAC", 1);
        Document invoice
            = save(std::string_view(expected.invoice) == "FV" ? warning::office_asked_for_vat : 0);
        ASSERT_EQ(confirm(invoice), newly_confirmed);
        ASSERT_GE(sheet.card.show(invoice.number()), 0);
        sheet.card.start_copy();
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        EXPECT_EQ(sheet.text(DBDF::reason), expected.note) << expected.invoice << " " << expected.usual;
        Document note = save();
        EXPECT_EQ(confirm(note), newly_confirmed);
        const auto item = find_record(
            database::item_key(town, database::item_reference(march(12), reference_of(note.head))));
        // With NCSP the note gives back the net 190, otherwise 231,80 with the VAT of 41,80.
        EXPECT_EQ(item[DBPA::balance].euro, note.head[DBDF::reason] == "NCSP" ? -190 : "-231,8"_d);
        ASSERT_EQ(sheet.card.show(invoice.number()), 0);
        sheet.card.start_copy();
        // Changing the type forth and back in the same copy must end at the reason of the invoice,
        // not at a general one for its type.
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
        EXPECT_EQ(sheet.text(DBDF::reason), expected.invoice);
    }
}

TEST_F(DocumentForms, a_credit_note_for_a_part_of_the_goods_leaves_the_expenses_charged)
{
    const auto transport = [&] { return fields[DBDF::transport].euro; };
    // Changes the quantity in the first row and tells which transport the form shows then.
    const auto give_back = [&](const Dec& grinders) {
        Row& row = fields.rows()[1];
        EXPECT_EQ(Sheet::enter(row, DBRI::quantity, rules::RowQuantity(grinders)), 0);
        return transport();
    };
    sell("MAC", 10);
    ASSERT_EQ(sheet.enter(DBDF::transport, euro(40)), 0);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    // The copy is still an invoice at this point. The quantity is changed before the type on
    // purpose, so that the switch to a credit note has to compare it with the ten that were sold.
    EXPECT_EQ(give_back(1), 40) << "an invoice charges them whatever is sold";
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(transport(), 0);
    EXPECT_EQ(total(), "231,8"_d);
    // All ten bring the 40 back, two take them off again. With no goods at all the note can be for
    // nothing but the expenses, so they are credited.
    EXPECT_EQ(give_back(10), 40);
    EXPECT_EQ(give_back(2), 0);
    EXPECT_EQ(give_back(0), 40) << "they are what is credited";
    EXPECT_EQ(give_back(2), 0);
    // A typed charge ends the automatic one: 8 is none of the two figures that the form would
    // choose.
    ASSERT_EQ(sheet.enter(DBDF::transport, euro(8)), 0);
    EXPECT_EQ(give_back(3), 8) << "what was typed stays";
    EXPECT_EQ(save().head[DBDF::transport].euro, 8);
}

TEST_F(DocumentForms, a_credit_note_that_is_corrected_later_leaves_the_expenses_charged_too)
{
    Document invoice = draft("FT", 12, hotel, {{"MAC", 3}});
    invoice.head.set(DBDF::transport, euro(40));
    invoice = confirmed(invoice);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    // Saves the note and opens it again before each change. What the form knows of the invoice,
    // and whether the charge was typed, has to survive that way through the archive.
    const auto transport_with = [&](const Dec& returned) {
        sheet.edit(save().number());
        EXPECT_EQ(Sheet::enter(fields.rows()[1], DBRI::quantity, rules::RowQuantity(returned)), 0);
        return fields[DBDF::transport].euro;
    };
    EXPECT_EQ(transport_with(1), 0);
    EXPECT_EQ(transport_with(3), 40);
    EXPECT_EQ(transport_with(1), 0);
    // The 40 are the same figure that the form would give for all three pieces. For two it would
    // give 0, so what stays here stays because it was typed.
    ASSERT_EQ(sheet.enter(DBDF::transport, euro(40)), 0);
    EXPECT_EQ(transport_with(2), 40) << "it was typed";
}

TEST_F(DocumentForms, a_credit_note_for_a_part_has_no_transport_by_its_rows_either)
{
    change_settings([](auto status) { status.set(SYST::transport_charging, SYST::transport_by_article); });
    change(DBMG::by_code("MAC"), [](auto& mac) { mac.set(DBMG::transport_costs, euro(2)); });
    sell("MAC", 10);
    EXPECT_EQ(fields[DBDF::transport].euro, 20);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    // The whole load is credited at first, with its 10 x 2. For a part the charge is 0, and not
    // the 6 or 2 that the rows alone would give.
    EXPECT_EQ(fields[DBDF::transport].euro, 20);
    for (const int grinders : {3, 1}) {
        Row& row = fields.rows()[1];
        EXPECT_EQ(Sheet::enter(row, DBRI::quantity, rules::RowQuantity(grinders)), 0);
        EXPECT_EQ(fields[DBDF::transport].euro, 0);
    }
}

TEST_F(DocumentForms, nobody_is_given_or_charged_the_transport_of_what_he_sends_back)
{
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFtr, euro(10)); });
    change(DBMG::by_code("MAC"), [](auto& mac) { mac.set(DBMG::transport_costs, euro(5)); });
    // The steps follow one another on the same card, so each begins where the last one ended. Back
    // at the bar the charge is still 0, because the type is a credit note at that moment.
    const std::tuple<FieldId, std::string_view, int> corrections[]
        = {{DBDF::type, "NC", 0}, {DBDF::type, "DT", 10}, {DBDF::causal, "RESC", 0},
            {DBDF::causal, "VEN", 10}, {DBDF::type, "NC", 0}, {DBDF::party, town, 0}, {DBDF::party, bar, 0},
            {DBDF::type, "FT", 10}, {DBDF::type, "ND", 0}, {DBDF::type, "FT", 10}};
    // Two pieces at 5 each and the customer's fixed 10 give the same charge, so one table serves
    // for both ways of charging.
    for (const int charging : {SYST::transport_of_customer, SYST::transport_by_article}) {
        change_settings([&](auto status) { status.set(SYST::transport_charging, charging); });
        begin(bar);
        sell("MAC", 2);
        for (const auto& [field, typed, transport] : corrections) {
            ASSERT_EQ(sheet.type(field, typed), 0);
            EXPECT_EQ(fields[DBDF::transport].euro, transport) << typed << charging;
        }
        // More comes back than is sold, 2 - 3 = -1. A charge by article then falls to 0, while the
        // customer's fixed one is still asked for.
        sell("MAC", -3);
        EXPECT_EQ(fields[DBDF::transport].euro, charging == SYST::transport_by_article ? 0 : 10);
        ASSERT_EQ(sheet.enter(DBDF::transport, euro(7)), 0);
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        EXPECT_EQ(fields[DBDF::transport].euro, 7) << "it was typed";
    }
}

TEST_F(DocumentForms, who_pays_the_vat_stays_when_the_kind_of_document_is_corrected)
{
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::reason, "FVSP"), 0);
    // The reason changes its form with the type but keeps its side: FVSP becomes NCSP and returns
    // as FVSP, also by way of a delivery note.
    const std::pair<const char*, const char*> kinds[]
        = {{"NC", "NCSP"}, {"DT", "FVSP"}, {"FT", "FVSP"}, {"NC", "NCSP"}};
    for (const auto& [type, reason] : kinds) {
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        EXPECT_EQ(sheet.text(DBDF::reason), reason) << type;
    }
    // A reason typed by hand changes this. From NCVF the invoice gets FV, not the FVSP with which
    // the card began.
    ASSERT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    EXPECT_EQ(sheet.text(DBDF::reason), "FV");
}

TEST_F(DocumentForms, a_credit_note_that_names_an_item_without_vat_gives_back_none)
{
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::reason, "FVSP"), 0);
    sell("MAC", 1);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    ASSERT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    // Naming the item corrects the reason that was typed just before: the item was opened without
    // VAT, so NCVF becomes NCSF. The 190 of the note then bring the item exactly to 0.
    ASSERT_EQ(sheet.type(DBDF::open_item, "261"), 0);
    EXPECT_EQ(sheet.text(DBDF::reason) + ' ' + sheet.text(DBDF::open_item), "NCSF 261");
    sell("MAC", 1);
    Document note = save();
    ASSERT_EQ(confirm(note), newly_confirmed);
    EXPECT_EQ(find_record(database::item_key(town, "261"))[DBPA::balance].euro, 0);
}

TEST_F(DocumentForms, a_credit_note_typed_beside_an_invoice_that_waits_for_its_money_is_asked_about)
{
    ASSERT_EQ(sheet.type(DBDF::reason, "FVC"), 0);
    sell("MAC", 4);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    sell("MAC", 1);
    // The question ends only when the reason and the open item together say which invoice is
    // meant. NCVF without an item is asked about like NCV.
    const std::tuple<const char*, const char*, std::int32_t> cases[]
        = {{"NCV", "", warning::vat_still_waits}, {"NCVF", "", warning::vat_still_waits}, {"NCVF", "261", 0}};
    for (const auto& [reason, item, answer] : cases) {
        ASSERT_EQ(sheet.type(DBDF::reason, reason), 0);
        ASSERT_EQ(sheet.type(DBDF::open_item, item), 0);
        EXPECT_EQ(sheet.card.check(), answer) << reason << " " << item;
    }
    Document note = save();
    ASSERT_EQ(confirm(note), newly_confirmed);
    // The invoice had four times 41,80 of VAT waiting, 167,20. One is credited, 125,40 stay.
    EXPECT_EQ(find_record(DBFD::by_number(1))[DBFD::outstanding].euro, "125,40"_d) << "for three of the four";
    begin(bar);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    sell("MAC", 1);
    EXPECT_EQ(sheet.card.check(), 0) << "nothing of his waits";
}

TEST_F(DocumentForms, a_public_office_is_asked_for_vat_after_a_question)
{
    // The delivery note is asked about like the invoice, since its reason carries the same VAT.
    // The question goes away with the other reason, and it does not come for a customer who is no
    // office.
    for (const char* type : {"FT", "DT"}) {
        begin(town);
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        sell("MAC", 1);
        EXPECT_EQ(sheet.card.check(), warning::office_asked_for_vat) << type;
        ASSERT_EQ(sheet.type(DBDF::reason, "FVSP"), 0);
        EXPECT_EQ(sheet.card.check(), 0) << type;
        ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
        EXPECT_EQ(sheet.card.check(), 0) << type;
    }
    // One type of document now has the reason without VAT. That is enough to silence the question
    // on a delivery note, which cannot tell yet how it will be invoiced.
    change(TBTD::by_code("ND"), [](auto& type) { type.set(TBTD::TDCC, "FVSP"); });
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    sell("MAC", 1);
    EXPECT_EQ(sheet.card.check(), 0) << "the invoice's type may have the right one";
}

TEST_F(DocumentForms, a_credit_note_with_vat_is_asked_about_where_no_invoice_had_any)
{
    // Makes a confirmed invoice with the given reason. The second value is the warning that its
    // check has to give.
    const auto invoice = [this](const char* reason, std::int32_t asked) {
        begin(town);
        ASSERT_EQ(sheet.type(DBDF::reason, reason), 0);
        sell("MAC", 3);
        Document document = save(asked);
        ASSERT_EQ(confirm(document), newly_confirmed);
    };
    const auto begin_note = [this] {
        begin(town);
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        sell("MAC", 1);
    };
    begin_note();
    EXPECT_EQ(sheet.card.check(), 0) << "he has no invoice yet";
    invoice("FVSP", 0);
    begin_note();
    EXPECT_EQ(sheet.card.check(), 0) << "it gives back as the last invoice asked";
    ASSERT_EQ(sheet.type(DBDF::reason, "NCV"), 0);
    EXPECT_EQ(sheet.card.check(), warning::credited_otherwise);
    ASSERT_EQ(sheet.type(DBDF::reason, "NCSP"), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    ASSERT_EQ(sheet.type(DBDF::open_item, "261"), 0);
    // Entering the item has changed the reason to suit it. Typing NCVF once more puts the
    // unsuitable one back, and this has to be asked about.
    ASSERT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    EXPECT_EQ(sheet.card.check(), warning::credited_otherwise) << "typed over the one that suits the item";
    // From here on the office has one invoice with VAT and one without. A note of either kind has
    // a match, so nothing is asked.
    invoice("FV", warning::office_asked_for_vat);
    begin_note();
    EXPECT_EQ(sheet.card.check(), 0) << "it may be for this one";
}

TEST_F(DocumentForms, who_accepts_a_warning_is_asked_the_next_one_too)
{
    for (int invoice = 0; invoice < 2; ++invoice) {
        begin(town);
        ASSERT_EQ(sheet.type(DBDF::reason, "FVSP"), 0);
        sell("MAC", 1);
        Document document = save(0);
        ASSERT_EQ(confirm(document), newly_confirmed);
    }
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    sell("MAC", 1);
    ASSERT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    std::vector<std::int32_t> asked;
    // Accepts the first few warnings and refuses the next, and keeps all that were asked. The new
    // warning is in the list before the sizes are compared, so 0 refuses the very first.
    const auto accepts = [&](std::int32_t most) {
        asked.clear();
        return sheet.card.check([&, most](std::int32_t warning) {
            asked.push_back(warning);
            return std::ssize(asked) <= most;
        });
    };
    const std::vector both {warning::credited_otherwise, warning::no_item_lowered};
    // A refused warning is what check returns. With one accepted the second comes back, and with
    // both the result is 0, in the same order each time.
    EXPECT_EQ(accepts(0), both[0]);
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_EQ(accepts(1), both[1]);
    EXPECT_EQ(accepts(2), 0);
    EXPECT_EQ(asked, both);
}

TEST_F(DocumentForms, a_credit_note_for_a_debit_note_loads_what_had_left)
{
    // A debit note that moved no goods gives a credit note that moves none either. Where the goods
    // had left, the stock reason becomes that of a return.
    for (const char* causal : {"", "VEN"}) {
        begin(hotel);
        ASSERT_EQ(sheet.type(DBDF::type, "ND"), 0);
        ASSERT_EQ(sheet.type(DBDF::causal, causal), 0);
        sell("MAC", 1);
        const Document debit = save();
        ASSERT_GE(sheet.card.show(debit.number()), 0);
        sheet.card.start_copy();
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        EXPECT_EQ(sheet.text(DBDF::causal), *causal ? "RESC" : "");
    }
}

TEST_F(DocumentForms, a_copied_credit_note_names_no_invoice_of_another)
{
    const Document invoice = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    // The words that name the invoice vanish with its customer and return with him, so the copy
    // has to remember from which invoice it was made.
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(sheet.text(DBDF::contact), "");
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(sheet.text(DBDF::contact), "Fattura 1 del 12/03/2026");
    Document note = save();
    ASSERT_EQ(confirm(note), newly_confirmed);
    ASSERT_GE(sheet.card.show(note.number()), 0);
    // A copy of the note is a new one and no longer names the invoice that the first was for.
    sheet.card.start_copy();
    EXPECT_EQ(sheet.text(DBDF::contact), "");
}

TEST_F(DocumentForms, what_has_a_price_and_no_article_is_charged_once_unless_a_quantity_is_typed)
{
    Row& call = fields.rows().add();
    // This sign makes a row without an article. A price alone counts as one: 30 with VAT is 36,60,
    // and a quantity of 2 doubles it.
    ASSERT_EQ(Sheet::enter(call, DBRI::article, "#"), 0);
    ASSERT_EQ(Sheet::enter(call, DBRI::price, euro(30)), 0);
    EXPECT_EQ(total(), "36,60"_d);
    ASSERT_EQ(Sheet::enter(call, DBRI::quantity, rules::RowQuantity(2)), 0);
    EXPECT_EQ(total(), "73,20"_d);
}

TEST_F(DocumentForms, a_ninth_vat_code_refuses_the_save)
{
    // Eight different codes are the most that a document takes. The nine rows are accepted one by
    // one, and the check refuses them together.
    for (const char* code : {"22", "10", "5", "4", "N1", "N4", "N5", "N2.1", "N2.2"}) {
        Row& row = sell("TAZ", 1);
        ASSERT_EQ(Sheet::enter(row, DBRI::vat_code, code), 0);
    }
    EXPECT_EQ(sheet.card.check(), refusal::more_than_eight_vat_codes);
}

TEST_F(DocumentForms, a_confirmed_invoice_keeps_its_totals_through_a_change_of_rate_and_a_save)
{
    const Document invoice = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    // At the new rate the invoice would come to 237,50. Opening, correcting and saving it may not
    // work the total out again.
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::AIal, 25); });
    sheet.edit(invoice.number());
    ASSERT_EQ(Sheet::enter(fields.rows()[1], DBRI::description, "Macinino"), 0);
    EXPECT_EQ(save().head[DBDF::total].euro, "231,80"_d);
}

TEST_F(DocumentForms, the_foot_tells_the_stock_that_the_document_leaves)
{
    const Document note = saved(draft("DT", 10, hotel, {{"TAZ", 10}}));
    sheet.edit(note.number());
    // The ten of the saved draft have left the stock of 60 already, so only the five new ones come
    // off: 55. Less the fifty that are committed, 5 remain.
    Row& more = sell("TAZ", 5);
    // Makes this row the current one before its stock figures are read.
    fields.rows().go_to(more);
    EXPECT_EQ(more[DBDF::FM02::on_hand], 60);
    EXPECT_EQ(more[DBDF::FM02::DFD8], 55);
    EXPECT_EQ(more[DBDF::FM02::DFD9], 5) << "fifty are committed";
    // From another deposit nothing has left yet, so the draft's ten count again beside the five: 0
    // - 15 = -15.
    ASSERT_EQ(sheet.type(DBDF::from_deposit, "02"), 0);
    EXPECT_EQ(more[DBDF::FM02::on_hand], 0);
    EXPECT_EQ(more[DBDF::FM02::DFD8], -15) << "all fifteen are to leave from there";
    ASSERT_EQ(sheet.type(DBDF::from_deposit, ""), 0);
    EXPECT_EQ(more[DBDF::FM02::DFD8], 55);
}

TEST_F(DocumentForms, a_scanned_article_counts_on_the_row_that_has_it)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    // The second TAZ raises the quantity of the first row. The row in which it was scanned is not
    // saved, and two rows remain: 2 x 22,50 + 190 = 235.
    for (const char* scanned : {"TAZ", "MAC", "TAZ"}) {
        Row& row = fields.rows().add();
        ASSERT_EQ(Sheet::enter(row, DBRI::article, scanned), 0);
    }
    const Document invoice = save();
    ASSERT_EQ(invoice.rows.size(), 2u);
    EXPECT_EQ(invoice.rows[0][DBRI::fiscal_quantity], 2);
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 235);
}

TEST_F(DocumentForms, a_document_of_the_other_year_is_only_looked_at)
{
    Document old = draft("FT", 12, hotel, {{"POSA", 1}});
    old.head.set(DBDF::previous_year).set(DBDF::suffix, "25");
    ASSERT_GE(sheet.card.show(saved(old).number()), 0);
    EXPECT_EQ(fields.lock_reason, refusal::of_other_year);
    change(TBTD::by_code("FT"), [](auto& type) { type.set(TBTD::TDsu, "26"); });
    // The copy belongs to the current year: it is open for changes and takes the new suffix of its
    // type, not the 25 of the old document.
    sheet.card.start_copy();
    EXPECT_EQ(fields.lock_reason, 0);
    EXPECT_EQ(sheet.text(DBDF::suffix), "26");
    ASSERT_EQ(sheet.choose(DBDF::date, march(13)), 0);
    EXPECT_FALSE(save().head[DBDF::previous_year]);
}

TEST_F(DocumentForms, the_goods_leave_on_the_documents_day_unless_another_is_typed)
{
    EXPECT_EQ(fields[DBDF::departure_date], march(12));
    EXPECT_EQ(fields[DBDF::departure_time], 0) << "nobody knows the hour of a past day";
    // For today the hour is known and is filled in. The comparison allows some time to pass
    // between the two readings.
    ASSERT_EQ(sheet.choose(DBDF::date, today()), 0);
    EXPECT_NEAR(fields[DBDF::departure_time], time_now(), 60'000);
    // Once a day of departure is typed, it no longer follows the date of the document.
    ASSERT_EQ(sheet.choose(DBDF::departure_date, march(20)), 0);
    ASSERT_EQ(sheet.choose(DBDF::date, march(13)), 0);
    EXPECT_EQ(fields[DBDF::departure_date], march(20));
}

TEST_F(DocumentForms, typed_weight_and_transport_stay_until_the_rows_give_others)
{
    change_settings([](auto status) {
        status.set(SYST::works_out_weight).set(SYST::transport_charging, SYST::transport_by_article);
    });
    change(DBMG::by_code("MAC"),
        [](auto& mac) { mac.set(DBMG::weight, 3).set(DBMG::transport_costs, euro(2)); });
    // Begins a new card, because the one of the constructor was started before these settings were
    // made.
    begin(hotel);
    sell("MAC", 2);
    EXPECT_EQ(fields[DBDF::weight], "6");
    ASSERT_EQ(sheet.type(DBDF::weight, "7,5"), 0);
    // The cups add no weight of their own and no transport, so the typed 7,5 stays.
    sell("TAZ", 1);
    const Document note = save();
    EXPECT_EQ(note.head[DBDF::weight], "7,5");
    EXPECT_EQ(note.head[DBDF::transport].euro, 4);

    sheet.edit(note.number());
    EXPECT_EQ(fields[DBDF::weight], "7,5");
    // The third grinder does change the sum of the rows, and the typed weight gives way to 3 x 3 =
    // 9. The transport becomes 3 x 2.
    sell("MAC", 1);
    EXPECT_EQ(fields[DBDF::weight], "9");
    EXPECT_EQ(fields[DBDF::transport].euro, 6);
}

TEST_F(DocumentForms, transport_that_was_agreed_for_a_load_stays_when_its_quantity_is_corrected)
{
    change_settings([](auto status) { status.set(SYST::transport_charging, SYST::transport_by_article); });
    change(DBMG::by_code("MAC"), [](auto& mac) { mac.set(DBMG::transport_costs, euro(2)); });
    const auto type_transport = [&](const Dec& charge) {
        EXPECT_EQ(sheet.enter(DBDF::transport, euro(charge)), 0);
        return fields[DBDF::transport].euro;
    };
    const auto transport_of = [&](int grinders) {
        Row& row = fields.rows()[1];
        EXPECT_EQ(Sheet::enter(row, DBRI::quantity, rules::RowQuantity(grinders)), 0);
        return fields[DBDF::transport].euro;
    };
    // An agreed 0 is tried beside the 50, because it must not be mistaken for a charge that nobody
    // has typed. The rows alone would give 4.
    for (const int agreed : {50, 0}) {
        begin(hotel);
        sell("MAC", 2);
        type_transport(agreed);
        const Document note = save();
        sheet.edit(note.number());
        EXPECT_EQ(transport_of(3), agreed);
        EXPECT_EQ(save().head[DBDF::transport].euro, agreed);

        // The copy shows the agreed charge until its quantity is changed, and then follows its own
        // rows: 4 x 2 = 8.
        ASSERT_GE(sheet.card.show(note.number()), 0);
        sheet.card.start_copy();
        EXPECT_EQ(fields[DBDF::transport].euro, agreed);
        EXPECT_EQ(transport_of(4), 8) << "it was agreed for another load";
        type_transport(20);
        EXPECT_EQ(transport_of(5), 20);
        // A zero has two meanings. Typed over the agreed 20 it takes the agreement back, and the
        // rows give 10. Typed over a charge that comes from the rows it is itself an agreement,
        // and a new quantity leaves it at 0.
        EXPECT_EQ(type_transport(0), 10) << "emptied, it follows the rows again";
        EXPECT_EQ(transport_of(4), 8);
        EXPECT_EQ(type_transport(0), 0);
        EXPECT_EQ(transport_of(5), 0);
        save();
    }
}

TEST_F(DocumentForms, an_invoice_of_last_year_is_saved_there_with_its_totals_and_numbers_begin_anew)
{
    const Document invoice = confirmed(draft("FT", 12, bar, {{"MAC", 1}}));
    const Unattended desk;
    ASSERT_GE(partenza_chiusura_esercizio(), 0);
    // The rate changes after the year was closed, so a total of 231,80 shows that the old amounts
    // were kept.
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::AIal, 25); });
    EXPECT_EQ(new_document("FT", day_number(2027, 1, 4)).head[DBDF::number], 1);

    // Switches to the closed year. The settings have to be worked out again after the flag, and
    // the count goes on there with 2, beside the 1 of the new year.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    EXPECT_EQ(new_document("FT", march(13)).head[DBDF::number], 2);
    sheet.edit(invoice.number());
    ASSERT_EQ(sheet.type(DBDF::remarks, "Pagata"), 0);
    const Document again = save();
    EXPECT_EQ(again.head[DBDF::total].euro, "231,80"_d);
    EXPECT_EQ(again.head[DBDF::instalment[1]][DBDF::Instalment::amount].euro, "115,90"_d);
    // Saving in the old year may not disturb the stock of either year.
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(DocumentForms, a_day_of_the_old_year_takes_no_number_of_the_new_one)
{
    Document note = saved(draft("DT", 12, hotel, {{"TAZ", 1}}));
    const Unattended desk;
    ASSERT_GE(partenza_chiusura_esercizio(), 0);
    note = draft("DT", 12, hotel, {{"TAZ", 1}});
    // A draft of a day in March can still be saved in the new year, but its confirmation is
    // refused, and so it takes no number.
    EXPECT_EQ(confirm(note = saved(note)), refusal::before_year_start);
    sheet.card.start_new();
    EXPECT_GE(fields[DBDF::date], day_number(2027, 1, 1));
    EXPECT_EQ(sheet.choose(DBDF::date, march(12)), refusal::before_year_start);
    // Seen from the old year the bounds are the other way round, and a day of January is too late.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    EXPECT_EQ(sheet.choose(DBDF::date, day_number(2027, 1, 4)), refusal::after_year_end);
}

TEST_F(DocumentForms, what_a_template_brings_stays_with_the_customer_and_its_type_moves_no_goods)
{
    // The function fills the new card as a template does. The customer comes afterwards and would
    // bring his own discount and payment, which may not replace these.
    sheet.card.start_new(0, [this] {
        fields.set_text(DBDF::type, "PF");
        fields.set_text(DBDF::discount, "3");
        fields.set_text(DBDF::payment, "BB30");
    });
    ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(sheet.text(DBDF::discount) + " " + sheet.text(DBDF::payment), "3 BB30");
    sell("MAC", 1);
    save();
    // The stock is what it was before the save.
    EXPECT_EQ(on_hand("MAC"), 6);
}

TEST_F(DocumentForms, a_template_of_another_type_keeps_its_own_answers)
{
    // The card starts with another type than the template's, so changing it brings proposals of
    // its own. These may not overwrite what the template has said.
    change_settings([](auto status) { status.set(SYST::proposed_document_type, "PF"); });
    const struct {
        const char* causal;
        // Empty means that the template says nothing about invoicing. The first two cases end
        // alike because VIS is not invoiced anyway, while VEN shows the difference.
        std::optional<bool> to_invoice;
        const char* gets;
    } cases[] = {
        {"VIS", false, "VIS 05 no"},
        {"VIS", {}, "VIS 05 no"},
        {"VEN", false, "VEN  no"},
        {"", {}, "VEN  yes"},
    };
    for (const auto& c : cases) {
        sheet.card.start_new(0, [&] {
            fields.set_text(DBDF::type, "DT");
            fields.set_text(DBDF::causal, c.causal);
            if (c.to_invoice)
                fields.set(DBDF::to_invoice, *c.to_invoice);
        });
        EXPECT_EQ(sheet.text(DBDF::causal) + " " + sheet.text(DBDF::to_deposit)
                + (fields[DBDF::to_invoice] ? " yes" : " no"),
            c.gets);
    }
}

TEST_F(DocumentForms, a_confirmed_document_keeps_its_goods_and_its_discount)
{
    const Document invoice = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    sheet.edit(invoice.number());
    EXPECT_EQ(sheet.type(DBDF::causal, ""), refusal::value_needed);
    Row& added = fields.rows().add();
    // An article would change the confirmed amounts. A row without one can still be added for a
    // remark.
    EXPECT_EQ(Sheet::enter(added, DBRI::article, "TAZ"), refusal::amounts_confirmed);
    EXPECT_EQ(Sheet::enter(added, DBRI::article, "#"), 0);
}

TEST_F(DocumentForms, a_confirmed_delivery_note_becomes_no_invoice_that_the_ledger_lacks)
{
    unlock(confirmed(draft("DT", 12, hotel, {{"MAC", 1}})));
    // An invoice needs an entry in the ledger and this note was confirmed without one, so the type
    // is refused even when the document is unlocked.
    EXPECT_EQ(sheet.type(DBDF::type, "FT"), refusal::confirmed_without_entry);
}

// ---- What the switches of the configuration and books in lire change

namespace {

class DocumentVariants : public DocumentForms {
protected:
    // The options reach beyond the test, so those that it turned on are turned off again, also
    // when an assertion has failed.
    ~DocumentVariants() override
    {
        for (const ProgramOption& option : turned)
            turn(option, false);
    }
    // Notes the option before turning it on, so that the destructor knows of it.
    void turn_on(const ProgramOption& option) { turn(turned.emplace_back(option), true); }

private:
    std::vector<ProgramOption> turned;
};

}

TEST_F(DocumentVariants, a_price_is_typed_with_its_vat_and_an_agent_is_required)
{
    turn_on(program_option::row_prices_with_vat);
    turn_on(program_option::agent_required);
    Row& row = sell("MAC", 1);
    ASSERT_EQ(Sheet::enter(row, DBRI::price, euro(122)), 0);
    // 122 with 22% of VAT is stored as a net price of 100.
    EXPECT_EQ(row[DBRI::price].euro, 100);
    EXPECT_EQ(total(), 122);
    EXPECT_EQ(sheet.card.check(), refusal::agent_missing);
    // The net price is worked out again for the new rate, so that the sum with VAT stays at 122.
    ASSERT_EQ(Sheet::enter(row, DBRI::vat_code, "10"), 0);
    EXPECT_EQ(total(), 122) << "the customer pays what was typed";
}

TEST_F(DocumentVariants, a_kit_priced_as_one_has_its_price_on_the_heading_article)
{
    turn_on(program_option::kit_priced_as_one);
    change(DBMG::by_code("BAR"), [](auto& kit) { kit.set(DBMG::alternative_code, "POSA"); });
    Document document = draft("FT", 12, hotel, {});
    DocumentTrade trade(document);
    // The kit becomes four rows, and the first has the kit's own description. The third has 4
    // pieces for the two kits that are sold, which shows that the quantities of the parts are
    // multiplied.
    ASSERT_EQ(SLkit2dfrows(trade, 0, *trade.article("BAR"), 2), 4u);
    ASSERT_EQ(total_document(document), 0);
    EXPECT_EQ(document.rows[0][DBRI::description], "Corredo per bar");
    EXPECT_EQ(document.rows[2][DBRI::quantity].typed(), 4);
    EXPECT_EQ(document.head[DBDF::taxable].euro, 198);
}

TEST_F(DocumentVariants, a_resellers_order_learns_the_note_that_ships_it)
{
    turn_on(program_option::reseller);
    change_settings([](auto status) { status.set(SYST::refers_to_order); });
    // Takes number 1, so that the note for the order gets 2. The order has number 1 itself, and
    // the two could otherwise not be told apart below.
    confirmed(draft("DT", 9, hotel, {{"TAZ", 1}}));
    const auto order = find_record(DBOR::by_number(1));
    Document note = new_document("DT", march(10));
    DocumentTrade trade(note);
    // The head is filled from the order before its rows are brought over.
    dbor2fmdf(order, note.head);
    ASSERT_EQ(dbro2fmdf(trade, order), 0);
    confirmed(note);
    EXPECT_EQ(find_record(DBOR::by_number(1))[DBOR::web_reference], "2");

    Sheet copy(archive(DBOR::code));
    ASSERT_GE(copy.card.show(order.id), 0);
    // The copy is a new order that nothing has shipped yet, so it may not keep the note's number.
    copy.card.start_copy();
    EXPECT_EQ(copy.text(DBOR::web_reference), "");
}

TEST_F(DocumentVariants, the_last_price_is_that_of_the_customers_last_sale_before_the_day)
{
    // Only the invoice of the 5th qualifies: the one of the 3rd is older, the credit note is no
    // sale, and that of the 12th is not before the day asked for. The gifts of the 7th are later
    // but have no price worth repeating.
    for (const auto& [type, day, price] :
        {std::tuple("DT", 3, 170), {"FT", 5, 180}, {"NC", 6, 1}, {"FT", 12, 185}}) {
        Document document = draft(type, day, hotel, {{"MAC", 1}});
        document.rows[0].set(DBRI::price, euro(price));
        saved(document);
    }
    for (const char* type : {"DT", "FT"}) {
        Document gift = draft(type, 7, hotel, {{"MAC", 1}});
        gift.head.set(DBDF::causal, "OMAG");
        saved(gift);
    }
    LastPrices prices;
    const auto last = prices.get_last_perlona_price("MAC", "C00002", march(12));
    ASSERT_TRUE(last);
    EXPECT_EQ(last->price.euro, 180);
    EXPECT_EQ(last->date, march(5));
    EXPECT_FALSE(prices.get_last_perlona_price("MAC", "C00001", march(12)));
}

TEST_F(DocumentVariants, lent_crates_come_back_for_nothing_and_what_was_bought_after_its_samples_does_not)
{
    // Sets price and net price alike and saves the note as a draft. A stock reason, where one is
    // given, comes with the warehouse and deposit that receive the goods.
    const auto deliver = [](int day, int pieces, int price, const char* causal = "") {
        Document note = draft("DT", day, hotel, {{"TAZ", pieces}});
        if (*causal)
            note.head.set(DBDF::causal, causal).set(DBDF::to_warehouse, "01").set(DBDF::to_deposit, "01");
        note.rows[0].set(DBRI::price, euro(price)).set(DBRI::net_price, euro(price));
        saved(note);
    };
    // Allows a price of 0 to be found. So -1 stands for no sale at all, which a free one could
    // otherwise be taken for.
    const auto paid = [] {
        const auto last = LastPrices().get_last_perlona_price(
            "TAZ", std::string(hotel), march(12), 0, {.price = {}, .may_be_free = true});
        return last ? last->net_price.euro : Dec(-1);
    };
    deliver(2, 100, 0);
    EXPECT_EQ(paid(), 0);
    // A few pieces at a price outweigh the hundred free ones, which then look like samples.
    deliver(3, 3, 20);
    EXPECT_EQ(paid(), 20) << "he has had samples";
    // Forty come back for nothing, so the free deliveries look like lent crates and the three at
    // 20 like lost ones. A negative quantity gives the same answer as the reason for returns.
    deliver(3, 40, 0, "RESC");
    EXPECT_EQ(paid(), 0) << "he has lost three crates";
    deliver(3, -40, 0);
    EXPECT_EQ(paid(), 0);
    // Five sales at a price lie between the free delivery and the day asked for, and the price is
    // 20 again.
    for (int day = 4; day < 9; ++day)
        deliver(day, 3, 20);
    EXPECT_EQ(paid(), 20) << "the hundred were long ago";
}

TEST_F(DocumentVariants, an_intra_eu_invoice_is_an_entry_of_that_type_and_opens_its_item)
{
    Document invoice = draft("FT", 12, hotel, {{"MAC", 2}});
    invoice.head.set(DBDF::intra_eu, true);
    // With this code the invoice has no VAT, and its item is opened for the net 2 x 190.
    invoice.rows[0].set(DBRI::vat_code, "N4");
    confirmed(invoice);
    EXPECT_EQ(find_record(DBPN::by_number(1))[DBPN::type], DBPN::intra_eu);
    EXPECT_EQ(all(DBPA::by_number()).at(0)[DBPA::balance].euro, 380);
}

TEST_F(DocumentVariants, books_in_lire_get_the_lire_of_the_invoice_in_item_and_bills)
{
    change_settings([](auto status) { status.set(SYST::currency, 1).set(SYST::price_currency, 1); });
    ASSERT_EQ(get_valuta_di_conto(), rules::Currency::lire);
    Document invoice = draft("FT", 12, bar, {{"MAC", 3}});
    invoice.rows[0].set(DBRI::price, rules::in_both(1001, rules::Currency::lire));
    // 3 x 1001 is 3003, and 22% of it is 660,66. Lire have no decimals, so the VAT becomes 661 and
    // the total 3664.
    EXPECT_EQ(confirmed(invoice).head[DBDF::total].lire, 3664) << "660,66 of VAT are rounded up";
    EXPECT_EQ(all(DBPA::by_number()).at(0)[DBPA::balance].lire, 3664);
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2].lire, 3664);
}

TEST_F(DocumentForms, a_confirmed_invoice_that_gets_another_customer_keeps_its_amounts_and_is_paid_as_he_pays)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    // The new customer has a discount and a foreign currency of his own. Either would change the
    // amounts if it were taken over.
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFsc, "S3").set(DBCF::CFva, "US"); });
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::payment, "CONT"); });
    begin(hotel);
    sell("MAC", 1);
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    // Changed after the confirmation: the address is read again when the same customer is typed,
    // the payment is not.
    change(DBCF::by_code(hotel),
        [](auto& customer) { customer.set(DBCF::payment, "BB").set(DBCF::CFlo, "Parma"); });
    unlock(invoice);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(sheet.text(DBDF::town) + ' ' + sheet.text(DBDF::payment), "Parma CONT") << "he is the same";
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    invoice = save();
    EXPECT_EQ(invoice.head[DBDF::total].euro, "231,80"_d);
    EXPECT_EQ(invoice.head[DBDF::currency], "");
    // The other customer brings his payment, because he will be the one who pays, but not his
    // currency or discount.
    EXPECT_EQ(invoice.head[DBDF::payment], "RB3060");
    EXPECT_EQ(invoice.head[DBDF::payment_kind], static_cast<int>(rules::PaymentKind::bank_receipt));
}

TEST_F(DocumentForms, an_advance_and_the_invoice_that_takes_it_off_stay_with_their_customer)
{
    const auto invoice = [&](std::string_view customer, std::string_view article, std::int32_t advance) {
        begin(customer);
        sell(article, 1);
        EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, advance), 0);
        Document made = save();
        EXPECT_EQ(confirm(made), newly_confirmed);
        return made;
    };
    // Leaves the form open and unsaved, so the caller can still decide whether the change is
    // stored.
    const auto given_to = [&](const Document& document, std::string_view customer) {
        unlock(document);
        return sheet.type(DBDF::party, customer);
    };
    const Document advance = invoice(hotel, "TAZ", 0);
    ASSERT_EQ(given_to(advance, bar), 0) << "nobody has taken it off";
    save();
    ASSERT_EQ(given_to(advance, hotel), 0);
    save();

    const auto order = find_record(DBOR::by_number(1));
    const auto pay_before = [&](std::int32_t by) {
        change(DBOR::by_internal_number(order[DBOR::internal_number]), [&](auto& paid) {
            paid.set(DBOR::party, hotel);
            paid[DBOR::advance[0]].set(DBOR::Advance::document, by);
        });
    };
    // The change is allowed and checked before the order learns of the advance. The save therefore
    // has to look again by itself, because the answer given while typing is out of date.
    ASSERT_EQ(given_to(advance, bar), 0);
    ASSERT_EQ(sheet.card.check(), 0);
    pay_before(advance.number());
    EXPECT_EQ(sheet.card.save(), refusal::invoice_stays_with_customer) << "a colleague was quicker";
    EXPECT_EQ(given_to(advance, bar), refusal::invoice_stays_with_customer) << "his order is to";
    // Frees the advance from the order, so that what follows is due to the invoice alone.
    pay_before(0);

    const Document sale = invoice(hotel, "MAC", advance.number());
    // 231,80 less the advance of 27,45 is 204,35. From now on neither of the two invoices can go
    // to another customer.
    EXPECT_EQ(sale.head[DBDF::total].euro, "204,35"_d);
    EXPECT_EQ(given_to(advance, bar), refusal::invoice_stays_with_customer);
    EXPECT_EQ(given_to(advance, hotel), 0) << "typed again for his address";
    EXPECT_EQ(given_to(sale, bar), refusal::invoice_stays_with_customer);
}

TEST_F(DocumentForms, a_confirmed_invoice_asks_its_customer_for_the_same_on_the_same_days)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, 2); });
    begin(bar);
    sell("MAC", 1);
    Rows& due = fields.rows_of(DBDF::DUES::due_date);
    for (const auto& [row, amount] : {std::pair(1, "200"_d), std::pair(2, "31,80"_d)}) {
        ASSERT_EQ(Sheet::enter(due[row], DBDF::DUES::due_amount, euro(amount)), 0);
    }
    Document invoice = save();
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    const auto asked = [&] { return due[1][DBDF::DUES::due_amount].euro; };
    unlock(invoice);
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(asked(), 200) << "typed again for his address";
    // The hotel pays by other terms, so the whole 231,80 falls due at once. Going back to the bar
    // must bring the typed 200 back, not an even division.
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(asked(), "231,80"_d);
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(asked(), 200) << "after a slip";
}

TEST_F(DocumentForms, goods_go_where_somebody_has_typed_also_for_another_customer)
{
    change(DBCF::by_code(bar),
        [](auto& card) { card.set(DBCF::CF1a, "Deposito").set(DBCF::CF1c, "Via Mare 2"); });
    const auto destination = [&] {
        return sheet.text(DBDF::destination) + ' ' + sheet.text(DBDF::destination_name) + ", "
            + sheet.text(DBDF::destination_address);
    };
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(destination(), "C00001 Deposito, Via Mare 2");
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    // The destination that came from the bar's card is replaced, since nobody typed it.
    EXPECT_EQ(destination(), "C00002 Hotel Gabbiano, ");
    ASSERT_EQ(sheet.type(DBDF::destination_name, "Cantiere Nord"), 0);
    ASSERT_EQ(sheet.type(DBDF::destination_address, "Via Po 1"), 0);
    // The code follows the new customer, but the typed name and address win over the ones on his
    // card.
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(destination(), "C00001 Cantiere Nord, Via Po 1");
}

TEST_F(DocumentForms, delivery_notes_follow_the_corrected_number_of_their_invoice)
{
    const DeferredInvoice first = deferred_invoice("TAZ", 10), second = deferred_invoice("ZUC", 11);
    const std::int32_t note = first.notes[0].number();
    // Gives the invoice number on the note and those on the movements of its day. The two notes
    // are of different days, so each finds only its own movement.
    const auto numbers = [&](const DeferredInvoice& deferred) {
        const auto head = find_record(DBDF::by_internal_number(deferred.notes[0].number()));
        std::string moved;
        for (const auto& movement : scan(DBMV::by_date(head[DBDF::date])))
            moved += movement[DBMV::invoice_number];
        return std::to_string(head[DBDF::invoice_number]) + "/" + moved;
    };
    const auto renumber = [&](const DeferredInvoice& deferred, int number) {
        unlock(deferred.invoice);
        ASSERT_EQ(sheet.choose(DBDF::number, number), 0);
        save();
    };
    ASSERT_EQ(numbers(first) + " " + numbers(second), "1/1 2/2");

    Sheet at_colleagues(archive(DBDF::code));
    // The note is opened elsewhere before the invoice is renumbered and saved after it. That late
    // save may not write the old number back.
    at_colleagues.edit(note);
    ASSERT_EQ(at_colleagues.type(DBDF::contact, "Anna"), 0);
    renumber(first, 2);
    ASSERT_EQ(at_colleagues.card.check(), 0);
    ASSERT_GT(at_colleagues.card.save(), 0);
    EXPECT_EQ(numbers(first), "2/2");
    EXPECT_EQ(ZRTDeleteArc(DBDF::code, first.invoice.number()), refusal::invoice_has_delivery_notes);
    // Both invoices have number 2 at this moment. Each note must be found by the invoice it
    // belongs to, because the number alone would move both.
    renumber(second, 1);
    EXPECT_EQ(numbers(first) + " " + numbers(second), "2/2 1/1") << "each its own";
}

TEST_F(DocumentForms, an_invoice_that_has_got_the_number_of_an_earlier_one_keeps_its_delivery_notes)
{
    const Unattended nobody;
    std::vector<Document> invoices, notes;
    for (const int day : {10, 12}) {
        const auto made
            = invoiced({confirmed(draft("DT", day, bar, {{"TAZ", 1}}))}, march(day == 10 ? 15 : 31));
        invoices.push_back(made[0].invoice);
        notes.push_back(made[0].notes[0]);
    }
    unlock(invoices[1]);
    // Both invoices now have number 1, with different dates. Each must still know its note, and so
    // refuse to be deleted or given to another customer.
    ASSERT_EQ(sheet.choose(DBDF::number, 1), 0);
    save();
    for (const Document& invoice : invoices) {
        EXPECT_EQ(ZRTDeleteArc(DBDF::code, invoice.number()), refusal::invoice_has_delivery_notes);
        unlock(invoice);
        EXPECT_EQ(sheet.type(DBDF::party, hotel), refusal::invoice_stays_with_notes);
    }
    unlock(invoices[1]);
    ASSERT_EQ(sheet.choose(DBDF::number, 2), 0);
    save();
    // After the way back, the notes have 1 and 2 again and not the same number twice.
    for (int number = 1; const Document& note : notes)
        EXPECT_EQ(find_record(DBDF::by_internal_number(note.number()))[DBDF::invoice_number], number++);
}

TEST_F(DocumentForms, a_confirmed_document_keeps_its_number_unless_its_type_has_others)
{
    // Two copies of the type are stored: one with a count of its own that stands at 6, and one
    // that is left as the original has it.
    ASSERT_GT(store_record(find_record(TBTD::by_code("DT")).set(TBTD::TDCD, "DW").set(TBTD::TDu1, 6), 0), 0);
    ASSERT_GT(store_record(find_record(TBTD::by_code("DT")).set(TBTD::TDCD, "DX"), 0), 0);
    const Document note = confirmed(draft("DT", 12, hotel, {{"MAC", 1}}));
    unlock(note);
    // The form passes through the type with its own count first. The number 7 that it gives there
    // may not stay when the next type shares the count of the note.
    for (const char* const type : {"DW", "DX"})
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
    EXPECT_EQ(save().head[DBDF::number], note.head[DBDF::number]) << "both count together";
    unlock(note);
    ASSERT_EQ(sheet.type(DBDF::type, "DW"), 0);
    // Here the other type is kept, so the note takes the number after 6, and the count moves on
    // with it.
    EXPECT_EQ(save().head[DBDF::number], 7);
    EXPECT_EQ(last_issued("DW").number, 7) << "the next one is another";
}

TEST_F(DocumentForms, an_invoice_stays_with_the_customer_of_its_delivery_notes)
{
    const DeferredInvoice deferred = deferred_invoice("TAZ", 10);
    unlock(deferred.invoice);
    EXPECT_EQ(sheet.type(DBDF::party, hotel), refusal::invoice_stays_with_notes);
    EXPECT_EQ(sheet.type(DBDF::party, bar), 0) << "typed again for his address";
    EXPECT_EQ(sheet.type(DBDF::type, "DT"), refusal::goods_moved_before);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    // The day after 31 March is 1 April. The movement of 10 March keeps its own date and is given
    // the new one of the invoice.
    EXPECT_EQ(sheet.choose(DBDF::date, march(31) + 1), 0);
    save();
    EXPECT_EQ(all(DBMV::by_date(march(10))).back()[DBMV::invoice_date], march(31) + 1);
    // From the note's side the customer is locked too, even when the note itself is unlocked.
    unlock(deferred.notes[0]);
    EXPECT_EQ(sheet.card.lock_of(DBDF::party.id), refusal::note_on_its_invoice);
}
