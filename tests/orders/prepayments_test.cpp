// What is paid for an order before its delivery is deducted once, from its customer's documents.
#include "common/advances.h"
#include "common/errors-sales.h"
#include "common/orders.h"
#include "norvo/cards/deletion.h"
#include "norvo/orders/jobs/order_writers.h"
#include "norvo/orders/order_print.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/unattended.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

// Checks that money paid before delivery comes off a customer's documents once, whether as a
// deposit on the order or as an advance invoice that the order names. A test confirms an order,
// lets an invoice, delivery note or pro forma take its goods, and compares what the sheet or
// stored document deducts. Deposits are gross amounts and advances are compared net of VAT. The
// expected figures rest on the seed's prices: MAC 190 and TAZ 22,50 at 22% VAT, ZUC 26 at 10%.
// Saved drafts already count as having taken money, so the order of saving and confirming matters.
class Prepayments : public Orders {
protected:
    Prepayments()
    {
        // Questions that would stop for a user are answered with yes, so that a confirmation runs
        // through unattended.
        desk.decides = [](std::string_view) { return true; };
        // The rate is fixed here because the expected amounts depend on it: 100 dollars are 80
        // euros, and 100 euros are 125 dollars.
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    }

    // With a deposit of 100.
    static std::int32_t order(std::string_view currency)
    {
        // Returns the order's number, which the sheets choose it by. Rows of documents refer to
        // the internal number instead, so the two must not be swapped.
        return confirmed_order<Selling>(hotel, {{"MAC", 4}}, [&](auto& order) {
            order.head.set(DBOR::currency, currency).set(DBOR::down_payment, euro(100));
            order.head.set(DBOR::exchange_rate, currency.empty() ? Dec() : "1,25"_d);
        }).head[DBOR::number];
    }
    // An invoice that takes so many pieces of it.
    static void take(
        RowSheet& sheet, std::int32_t order, const Dec& pieces, std::string_view customer = hotel)
    {
        // The date and the customer come before the order, and the quantity last, because choosing
        // the order is what brings the goods rows. The sheet is left unsaved, so a test can still
        // change its type. With an empty customer no party stands on the sheet when the order is
        // chosen.
        sheet.card.start_new();
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, customer), 0);
        EXPECT_EQ(sheet.choose(DBDF::FM01::BOND, order), 0);
        set_pieces(sheet, pieces);
    }
    // With an invoice of its own.
    static Document note_of(RecordView<DBOR::Stored> order, const Dec& pieces)
    {
        Document note = draft("DT", 12, hotel, {{"MAC", pieces}});
        // Keeps the note out of a common invoice, so that two of these notes make two invoices and
        // the split of the money between them can be seen.
        note.head.set(DBDF::groups_notes, false);
        EXPECT_TRUE(take_prepayments(note, order));
        // The row is tied by the internal number and the row number. This is what lets the invoice
        // find the order whose money it has to deduct.
        note.rows[0].set(DBRI::order, order[DBOR::internal_number]).set(DBRI::order_row, 1);
        return confirmed(note);
    }
    // Of each invoice that these notes become: its total, and what was paid of it before.
    using Paid = std::vector<std::pair<Dec, Dec>>;
    // Has the notes invoiced by the base fixture and keeps one pair for each invoice, in the order
    // in which they were made. The name hides that of the base class, hence the qualified call.
    static Paid invoiced(const std::vector<Document>& notes, DayNumber date = march(31))
    {
        Paid paid;
        for (const DeferredInvoice& made : Sales::invoiced(notes, date))
            paid.emplace_back(
                made.invoice.head[DBDF::total].euro, made.invoice.head[DBDF::down_payment].euro);
        return paid;
    }
    // Fills the first advance slot of the order as if the invoice had been chosen on its card, but
    // without the card's check of what is still free. Net and VAT are passed separately and must
    // fit the code 22: 225 goes with 49,50. Several orders can so name the same advance in full.
    static void name(RecordRef<DBOR::Stored> order, const Document& paid, const Dec& taxable, const Dec& vat)
    {
        order[DBOR::advance[0]]
            .set(DBOR::Advance::document, paid.number())
            .set(DBOR::Advance::number, paid.head[DBDF::number])
            .set(DBOR::Advance::suffix, paid.head[DBDF::suffix])
            .set(DBOR::Advance::date, paid.head[DBDF::date])
            .set(DBOR::Advance::taxable, euro(taxable))
            .set(DBOR::Advance::vat_code, "22")
            .set(DBOR::Advance::vat, euro(vat));
    }
    // Gives the same quantity to each MAC row, not a total to share out. On a sheet with two
    // orders, 0,5 makes one whole machine.
    static void set_pieces(RowSheet& sheet, const Dec& pieces)
    {
        for (Row& row : sheet.fields().rows())
            if (row[DBRI::article] == "MAC") {
                EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(pieces)), 0);
            }
    }
    static void remove_first_goods(RowSheet& sheet)
    {
        // Rows count from 1. Whatever stands before the first MAC goes too, such as a line that
        // names the order, so the sheet must have a MAC row. The rows are settled once, after the
        // last removal, and the amounts are compared after that.
        Rows& rows = sheet.fields().rows();
        while (rows[1][DBRI::article] != "MAC")
            rows.remove(rows[1]);
        rows.remove(rows[1]);
        rows.settle();
    }
    // Changes all payment terms, so that it holds whichever of them a test's customer has.
    static void let_due_dates_be_typed()
    {
        for (const auto& payment : all(TBPG::by_code()))
            change(TBPG::by_code(payment[TBPG::CPCD]), [](auto& terms) { terms.set(TBPG::CPTI, 2); });
    }
    using Due = std::vector<std::pair<DayNumber, Dec>>;
    static Due due_of(const Document& document)
    {
        // Slots without a date are left out, so an expected list names just the instalments that
        // are in use.
        Due all;
        for (const auto& slot : DBDF::instalment)
            if (const auto one = document.head[slot]; !one.blank(DBDF::Instalment::date))
                all.emplace_back(one[DBDF::Instalment::date], one[DBDF::Instalment::amount].euro);
        return all;
    }
    // Three machines, with due dates that somebody has typed.
    static OrderOf<Selling> order_due(std::string_view customer, const Due& typed)
    {
        return confirmed_order<Selling>(customer, {{"MAC", 3}}, [&](auto& made) {
            // Writes all the slots and blanks those beyond the typed ones. Otherwise a date that
            // the terms had proposed would remain beside them.
            for (std::size_t i = 0; i < DBOR::instalment.size(); ++i)
                made.head[DBOR::instalment[i]]
                    .set(DBOR::Instalment::date, i < typed.size() ? typed[i].first : DayNumber())
                    .set(DBOR::Instalment::amount, euro(i < typed.size() ? typed[i].second : Dec()));
        });
    }
    // What the sheet holds, as the customer gets it.
    static Document printed(RowSheet& sheet)
    {
        // Saves, confirms and reads again, so the result is the stored record and not the copy
        // that was handed to the confirmation. It expects a draft: a document that was confirmed
        // before fails here.
        Document document;
        EXPECT_GE(read_card(sheet.save(), document), 0);
        EXPECT_EQ(confirm(document), newly_confirmed);
        EXPECT_GE(read_card(document.number(), document), 0);
        return document;
    }
    // Needed where a record was changed after a test had read it, since the document in hand
    // doesn't follow the archive.
    static Document as_stored(const Document& before)
    {
        Document now;
        EXPECT_GE(read_card(before.number(), now), 0);
        return now;
    }
    // The net amount of the first advance slot alone. 10 TAZ paid in advance show here as 225, not
    // as 274,50.
    static Dec deducted(RowSheet& sheet) { return sheet.fields()[DBDF::COST::DFM1].euro; }
    // A slip changes nothing of the invoice that a pro forma becomes.
    static constexpr std::array<std::string_view, 4> mistaken_types {"FT", "NC FT", "FT NC FT", "FT PF FT"};
    static void choose_types(RowSheet& sheet, std::string_view types)
    {
        // Types stand two letters wide with a blank between them, so each begins three places
        // after the last: "NC FT" is typed as NC and then as FT.
        for (std::size_t at = 0; at < types.size(); at += 3)
            EXPECT_EQ(sheet.type(DBDF::type, types.substr(at, 2)), 0);
    }
    static Dec deposit(RowSheet& sheet) { return sheet.fields()[DBDF::down_payment].euro; }
    // An amount entered this way counts as typed. The tests rely on the difference: a proposed
    // deposit follows the goods of its order, a typed one stays.
    static void type_deposit(RowSheet& sheet, const Dec& typed)
    {
        EXPECT_EQ(sheet.enter(DBDF::down_payment, euro(typed)), 0);
    }

    Unattended desk;
};

}

// The advance of 10 TAZ is 225 and 49,50 VAT, together 274,50. Another customer's order refuses
// it, and an order that has it loses it as soon as its customer is changed.
TEST_F(Prepayments, of_an_order_are_invoices_of_its_customer)
{
    using namespace DBOR::COST;
    const auto paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}})).number();
    RowSheet order(DBOR::code);
    ASSERT_EQ(order.type(DBOR::party, town), 0);
    order.add(DBRO::article, "MAC").set(DBRO::quantity, rules::RowQuantity(3));
    EXPECT_EQ(order.choose(ORN1, paid), refusal::no_invoice_of_customer);
    ASSERT_EQ(order.type(DBOR::party, hotel), 0);
    ASSERT_EQ(order.choose(ORN1, paid), 0);
    EXPECT_EQ(order.fields()[advances].euro, "274,5"_d);
    ASSERT_EQ(order.type(DBOR::party, town), 0);
    EXPECT_EQ(order.fields()[advances].euro, 0);
}

// The invoice of 3 MAC is worth 570 net and takes all 225 of the advance. It is saved but not
// confirmed, and that is enough to leave nothing for the order, which stays due at its full
// 695,40.
TEST_F(Prepayments, that_are_used_up_are_proposed_to_no_order)
{
    using namespace DBOR::COST;
    const auto paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}})).number();
    RowSheet invoice(DBDF::code);
    ASSERT_EQ(invoice.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(invoice.type(DBDF::party, hotel), 0);
    RowSheet::enter(invoice.add(DBRI::article, "MAC"), DBRI::quantity, rules::RowQuantity(3));
    ASSERT_EQ(invoice.choose(DBDF::COST::DFN1, paid), 0);
    // Nothing is confirmed here: the draft alone holds the advance.
    invoice.save();
    RowSheet order(DBOR::code);
    ASSERT_EQ(order.type(DBOR::party, hotel), 0);
    RowSheet::enter(order.add(DBRO::article, "MAC"), DBRO::quantity, rules::RowQuantity(3));
    EXPECT_EQ(order.choose(ORN1, paid), refusal::advance_used_up);
    EXPECT_EQ(order.fields()[advances].euro, 0);
    EXPECT_EQ(order.fields()[to_pay].euro, "695,4"_d);
}

// Follows the sum of the due dates down: 695,40 for 3 MAC, less the advance of 274,50 is 420,90,
// less a deposit of 400 is 20,90. The total of the order must not move, as only the amount to pay
// does.
TEST_F(Prepayments, of_an_order_are_not_due_again)
{
    using namespace DBOR;
    const auto paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}})).number();
    RowSheet order(DBOR::code);
    ASSERT_EQ(order.type(party, hotel), 0);
    RowSheet::enter(order.add(DBRO::article, "MAC"), DBRO::quantity, rules::RowQuantity(3));
    // Adds up the instalments as they stand at each call, however many the payment terms make of
    // them.
    const auto due = [&] {
        Dec sum;
        for (const Row& row : order.fields().rows_of(DUES::due_date))
            sum = sum + row[DUES::due_amount].euro;
        return sum;
    };
    EXPECT_EQ(due(), "695,4"_d);
    ASSERT_EQ(order.choose(COST::ORN1, paid), 0);
    EXPECT_EQ(due(), "420,9"_d);
    ASSERT_EQ(order.enter(down_payment, euro(400)), 0);
    EXPECT_EQ(due(), "20,9"_d);
    EXPECT_EQ(order.fields()[COST::to_pay].euro, "20,9"_d);
    EXPECT_EQ(order.fields()[total].euro, "695,4"_d);
}

// The card and the printed order must ask for the same amount. Normally that is 695,40 less 274,50
// and 45, so 375,90. Where the customer pays the VAT himself, 125,40 falls away and the advance
// counts net: 570 less 225 and 45 is 300.
TEST_F(Prepayments, of_an_order_leave_what_its_card_its_paper_and_its_typed_due_dates_ask_for)
{
    using namespace DBOR;
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, 2); });
    Document paid = draft("FT", 12, bar, {{"TAZ", 10}});
    // The advance invoice has the reason itself, while the two orders below differ in theirs. What
    // is deducted must follow the order's reason: 274,50 in the first case, 225 in the second.
    paid.head.set(DBDF::reason, "FVSP");
    const std::int32_t advance = confirmed(paid).number();
    const struct {
        const char* reason;
        Dec to_pay;  // of 570 and its VAT, less 225 and 45
        std::vector<std::vector<std::string>> lines;
    } cases[] = {{"", "375,9"_d, {{"Acconti già fatturati", "-274,50"}, {"Netto a pagare", "375,90"}}},
        {"FVSP", 300,
            {{"IVA versata dal committente", "-125,40"}, {"Acconti già fatturati", "-225,00"},
                {"Netto a pagare", "300,00"}}}};
    for (const auto& expected : cases) {
        RowSheet order(DBOR::code);
        ASSERT_EQ(order.type(party, bar), 0);
        RowSheet::enter(order.add(DBRO::article, "MAC"), DBRO::quantity, rules::RowQuantity(3));
        ASSERT_EQ(order.choose(COST::ORN1, advance), 0);
        ASSERT_EQ(order.enter(down_payment, euro(45)), 0);
        ASSERT_EQ(order.type(reason, expected.reason), 0);
        EXPECT_EQ(order.fields()[COST::to_pay].euro, expected.to_pay);
        OrderOf<Selling> stored;
        ASSERT_GE(read_card(order.save(), stored), 0) << expected.reason;
        Printed printed;
        print_order(stored, PrintTo::screen);
        // The lines are compared as printed, with two decimals, which checks the paper apart from
        // the field on the card.
        for (const auto& line : expected.lines)
            EXPECT_TRUE(printed.has_line(line)) << line[0] << '\n' << printed.text();
    }
}

// A credit note for the advance gives the money back, so the order asks for 695,40 again instead
// of 420,90. The order keeps its reference to the advance all the while, and the deduction returns
// when the credit note is deleted.
TEST_F(Prepayments, that_were_refunded_are_still_to_pay)
{
    const Document advance = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}}));
    RowSheet sheet(DBOR::code);
    ASSERT_EQ(sheet.type(DBOR::party, hotel), 0);
    RowSheet::enter(sheet.add(DBRO::article, "MAC"), DBRO::quantity, rules::RowQuantity(3));
    ASSERT_EQ(sheet.choose(DBOR::COST::ORN1, advance.number()), 0);
    const std::int32_t order = sheet.save();
    // Opens the stored order anew each time, because the amount depends on other documents that
    // have changed since. It checks the card and returns the text of the paper.
    const auto asked = [&](const char* amount) {
        EXPECT_GE(sheet.card.show(order), 0);
        EXPECT_EQ(sheet.fields()[DBOR::COST::to_pay].euro, Dec::typed(amount));
        OrderOf<Selling> stored;
        EXPECT_GE(read_card(order, stored), 0);
        Printed paper;
        print_order(stored, PrintTo::screen);
        return paper.text();
    };
    EXPECT_NE(asked("420,9").find("Acconti già fatturati"), std::string::npos);
    RowSheet note(DBDF::code);
    ASSERT_GE(note.card.show(advance.number()), 0);
    // The credit note is a copy of the advance invoice with its type changed, which links the two
    // and gives it the same amount.
    note.card.start_copy();
    ASSERT_EQ(note.type(DBDF::type, "NC"), 0);
    printed(note);
    const std::string paper = asked("695,4");
    EXPECT_EQ(paper.find("420,90"), std::string::npos) << paper;
    // The order is saved once more while the advance counts as refunded. This must not drop the
    // reference, or the last check would find 695,40.
    sheet.edit(order);
    sheet.save();
    ASSERT_TRUE(dbx_do_deletefiles(archive(DBDF::code), note.card.id()).ok());
    asked("420,9");
}

// Each order has a deposit of 100 in its own currency. At 1,25, 100 dollars are 80 on an invoice
// in euros, and 100 euros are 125 on one in dollars; in the same currency they stay 100.
TEST_F(Prepayments, are_deducted_once_in_whatever_currencies)
{
    const std::tuple<const char*, const char*, const char*> cases[]
        = {{"US", "", "80"}, {"", "US", "125"}, {"US", "US", "100"}, {"", "", "100"}};
    for (const auto& [ordered, invoiced, wanted] : cases) {
        const auto taken = find_record(DBOR::by_number(order(ordered)));
        // The first invoice takes the whole deposit and the second must find exactly nothing.
        for (const Dec& left : {Dec::typed(wanted), Dec()}) {
            Document invoice = draft("FT", 12, hotel, {});
            const TradeHead head(document_fields.head, invoice.head.bytes());
            head.set(&OfHead::currency, invoiced);
            take_currency(head);
            EXPECT_TRUE(take_prepayments(invoice, taken));
            EXPECT_EQ(invoice.head[DBDF::down_payment].euro, left) << ordered << "-" << invoiced;
            invoice.rows.emplace_back().set(DBRI::article, "MAC").set(DBRI::quantity, rules::RowQuantity(2));
            invoice.rows[0].set(DBRI::order, taken[DBOR::internal_number]).set(DBRI::order_row, 1);
            saved(invoice);
            // Another rate between the two invoices. If the 80 euros taken were turned back into
            // dollars at 1,1 they would be 88, and 12 dollars would seem to be left.
            change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,1"_d); });
        }
        // Back to the rate that the next case's amounts are worked out with.
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    }
}

// A deposit leaves the sheet when its customer is replaced and comes back when he is restored.
// Saved under the wrong customer, the first invoice holds nothing, so the second one, for the
// right customer, gets the full 100.
TEST_F(Prepayments, stay_with_their_customer)
{
    let_due_dates_be_typed();
    const std::int32_t number = order("");
    RowSheet first(DBDF::code), second(DBDF::code);
    take(first, number, 2);
    ASSERT_EQ(deposit(first), 100);
    EXPECT_TRUE(warns(first.type(DBDF::party, bar)));
    EXPECT_EQ(deposit(first), 0);
    // The deposit also has an instalment of its own, the first, which has to go with it. The due
    // dates can be typed here, so they might otherwise stay as they were.
    const Rows& due = first.fields().rows_of(DBDF::DUES::due_date);
    EXPECT_NE(due[1][DBDF::DUES::due_amount].euro, 100) << "no instalment is left of it";
    EXPECT_EQ(first.type(DBDF::party, hotel), 0);
    EXPECT_EQ(deposit(first), 100) << "corrected back it is as before";
    EXPECT_TRUE(warns(first.type(DBDF::party, bar)));
    first.save();
    take(second, number, 2);
    EXPECT_EQ(deposit(second), 100);
    second.save();
}

// The first invoice has taken the 100 for the old customer when the order is moved to another.
// What was taken is counted by the order and not by the customer's name, so the second invoice
// gets the goods but no deposit.
TEST_F(Prepayments, count_once_when_the_orders_customer_is_corrected_too)
{
    const std::int32_t number = order("");
    RowSheet first(DBDF::code), second(DBDF::code);
    take(first, number, 2);
    first.save();
    change(DBOR::by_number(number), [](auto& order) { order.set(DBOR::party, bar); });
    take(second, number, 2, "");
    EXPECT_EQ(second.fields().rows().count(), 1);
    EXPECT_EQ(deposit(second), 0);
}

// One machine is 190 net, so the first invoice takes 190 of the advance and comes to nothing, with
// no room for the deposit. The second has 570 less the remaining 35, which is 535 or 652,70 with
// VAT, and bears the whole deposit of 300.
TEST_F(Prepayments, an_invoice_of_notes_leaves_what_it_cannot_bear_to_the_next)
{
    // Each round has its own order and notes. The result must be the same whether one run invoices
    // both notes or two runs do so in turn.
    for (const bool together : {true, false}) {
        const auto ordered = confirmed_order<Selling>(hotel, {{"MAC", 4}}, [](auto& made) {
            made.head.set(DBOR::down_payment, euro(300));
            made.head[DBOR::advance[0]]
                .set(DBOR::Advance::number, 1)
                .set(DBOR::Advance::taxable, euro(225))
                .set(DBOR::Advance::vat_code, "22")
                .set(DBOR::Advance::vat, euro("49,5"_d));
        });
        std::vector<Document> notes;
        for (const Dec& pieces : {Dec(1), Dec(3)}) {
            notes.push_back(note_of(ordered.head, pieces));
        }
        const Paid expected {{0, 0}, {"652,7"_d, 300}};
        if (together)
            EXPECT_EQ(invoiced(notes), expected);
        else
            for (int i : {0, 1})
                EXPECT_EQ(invoiced({notes[i]}), Paid {expected[i]});
    }
}

// On one day together, or one after the other.
TEST_F(Prepayments, of_two_orders_on_one_advance_go_where_goods_are_left_to_pay)
{
    for (const bool together : {true, false}) {
        // In the second round the advance has the same date as the invoices, the 31st, and must be
        // found all the same.
        const Document paid = confirmed(draft("FT", together ? 12 : 31, hotel, {{"TAZ", 10}}));
        std::vector<Document> notes;
        for (const Dec& pieces : {Dec(1), Dec(2)}) {
            const auto ordered = confirmed_order<Selling>(
                hotel, {{"MAC", pieces}}, [&](auto& made) { name(made.head, paid, 225, "49,5"_d); });
            notes.push_back(note_of(ordered.head, pieces));
        }
        // Both orders name the whole 225. The first invoice uses 190 of it and is left at 0; the
        // second has 380 less 35, so 345 or 420,90 with VAT. The second figure of each pair stays
        // 0, as an advance is no deposit.
        const Paid expected {{0, 0}, {"420,9"_d, 0}};
        if (together)
            EXPECT_EQ(invoiced(notes), expected);
        else
            for (int i : {0, 1})
                EXPECT_EQ(invoiced({notes[i]}), Paid {expected[i]});
    }
}

// Whichever of their goods have the advance's VAT code.
TEST_F(Prepayments, of_two_orders_on_one_advance_come_off_their_one_invoice_once)
{
    // The advance of 450 and 99 VAT comes off once, though both orders name all of it. 6 ZUC are
    // 171,60 and 6 MAC 1390,80 with VAT: less 549 that is 1013,40. With 12 MAC it is 2781,60 less
    // 549, so 2232,60.
    for (const auto& [first, total] : {std::pair("ZUC", "1013,4"_d), std::pair("MAC", "2232,6"_d)})
        for (const std::string way : {"card", "slip", "notes", "batch"}) {
            // A new advance for each way, since the invoice of the way before has used up its own.
            const Document paid = confirmed(draft("FT", 12, bar, {{"TAZ", 20}}));
            std::vector<Record<DBOR::Stored>> ordered;
            for (const char* article : {first, "MAC"})
                ordered.emplace_back(confirmed_order<Selling>(bar, {{article, 6}}, [&](auto& made) {
                    made.head.set(DBOR::evasion_type, "FT").set(DBOR::transport, {});
                    name(made.head, paid, 450, 99);
                }).head);
            Dec asked;
            if (way == "card" || way == "slip") {
                RowSheet sheet(DBDF::code);
                take(sheet, ordered[0][DBOR::number], 6, bar);
                ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, ordered[1][DBOR::number]), 0);
                if (way == "slip") {
                    // The customer is mistyped and corrected. Taking the advance off and putting
                    // it back must not count it once for each order.
                    EXPECT_TRUE(warns(sheet.type(DBDF::party, town)));
                    EXPECT_EQ(sheet.type(DBDF::party, bar), 0);
                }
                EXPECT_EQ(sheet.fields()[DBDF::total].euro, total) << way << ' ' << first;
                asked = printed(sheet).head[DBDF::total].euro;
            } else if (way == "notes") {
                std::vector<Document> notes;
                for (const auto& order : ordered) {
                    RowSheet sheet(DBDF::code);
                    take(sheet, order[DBOR::number], 6, bar);
                    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
                    notes.push_back(printed(sheet));
                }
                // The notes go on a common invoice here, so the first pair holds the whole total.
                asked = invoiced(notes, march(12))[0].first;
            } else {
                const auto row
                    = [&](int i) { return find_record(DBRO::by_head(ordered[i][DBOR::internal_number], 1)); };
                const auto row_of_first = row(0), row_of_second = row(1);
                const RowToEvade rows[] = {{ordered[0], row_of_first, 6}, {ordered[1], row_of_second, 6}};
                ASSERT_EQ(Genera_doc(rows, {march(12)}), 0);
                // The batch hands back no document; the newest record by internal number is the
                // one it has just made.
                asked = all(DBDF::by_internal_number()).back()[DBDF::total].euro;
            }
            EXPECT_EQ(asked, total) << way << ' ' << first;
        }
}

// The goods of each note are worth 231,80. Alone, a note keeps the 300 typed on it, even beyond
// its total. With a second invoice in the same run it keeps 231,80 and passes on the other 68,20.
TEST_F(Prepayments, typed_on_a_delivery_note_stay_where_no_other_invoice_can_take_them)
{
    const auto note = [](const Dec& deposit) {
        Document made = draft("DT", 12, hotel, {{"MAC", 1}});
        made.head.set(DBDF::groups_notes, false).set(DBDF::down_payment, euro(deposit));
        return confirmed(made);
    };
    EXPECT_EQ(invoiced({note(300)}), (Paid {{"231,8"_d, 300}}));
    EXPECT_EQ(invoiced({note(300), note(0)}), (Paid {{"231,8"_d, "231,8"_d}, {"231,8"_d, "68,2"_d}}));
}

// Follows one advance of 225 through the invoices of an order. What a draft has taken stays at its
// own disposal, a confirmed invoice uses it up, and a credit note sets it free again.
TEST_F(Prepayments, have_what_the_advance_invoice_has_left)
{
    const Document advance = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}}));
    const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 9}}, [&](auto& made) {
        name(made.head, advance, 225, "49,5"_d);
    }).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    take(sheet, number, 1);
    EXPECT_EQ(deducted(sheet), 190);
    // Reopened with one machine, the draft holds 190. With three it can bear 570, so it must get
    // its own 190 and the free 35 together.
    sheet.edit(sheet.save());
    for (Row& row : sheet.fields().rows())
        if (row[DBRI::article] == "MAC") {
            EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(3)), 0);
        }
    EXPECT_EQ(deducted(sheet), 225) << "the draft finds what it had left to the order";
    const std::int32_t invoice = printed(sheet).number();
    take(sheet, number, 2);
    EXPECT_EQ(deducted(sheet), 0);

    ASSERT_GE(sheet.card.show(invoice), 0);
    // Crediting the invoice gives the full 225 back. One machine then takes 190, and the next
    // invoice finds 35 though its two machines could bear 380.
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    printed(sheet);
    take(sheet, number, 1);
    EXPECT_EQ(deducted(sheet), 190) << "the credit note has set it free";
    printed(sheet);
    take(sheet, number, 2);
    EXPECT_EQ(deducted(sheet), 35);
}

// Both advances get the number 3 and differ by their suffix alone. The invoice takes 190 of 3/A,
// so 35 and its VAT are left, 42,70. If the suffix were ignored, the untouched 3/B would be mixed
// up with it.
TEST_F(Prepayments, whose_invoices_differ_by_their_suffix_are_two)
{
    const auto paid = [](std::string_view suffix) {
        const Document advance = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}}));
        // Number and suffix are changed behind the confirmed document, so it has to be read again
        // before an order can name it.
        change(DBDF::by_internal_number(advance.number()),
            [&](auto& invoice) { invoice.set(DBDF::number, 3).set(DBDF::suffix, suffix); });
        return as_stored(advance);
    };
    const Document first = paid("A"), second = paid("B");
    const auto order_on = [](const Document& advance) {
        return confirmed_order<Selling>(
            hotel, {{"MAC", 1}}, [&](auto& made) { name(made.head, advance, 225, "49,5"_d); });
    };
    const auto done = order_on(first);
    order_on(second);
    RowSheet sheet(DBDF::code);
    take(sheet, done.head[DBOR::number], 1);
    printed(sheet);
    EXPECT_EQ(money_left(std::array {done.number()}, Record<DBDF::Stored>()),
        "Da scalare o rimborsare: acconto 3/A, 42,70");
}

// It has announced them: whatever is made of it finds what the order still has.
TEST_F(Prepayments, of_an_order_come_off_one_invoice_of_its_pro_forma)
{
    RowSheet sheet(DBDF::code);
    const auto pro_forma = [&](const Dec& typed) {
        // Each pro forma gets an order of its own with a deposit of 100, so the three don't take
        // money from one another.
        take(sheet, order(""), 4);
        EXPECT_EQ(sheet.type(DBDF::type, "PF"), 0);
        EXPECT_EQ(deposit(sheet), 100);
        if (typed.sign() != 0)
            type_deposit(sheet, typed);
        return printed(sheet).number();
    };
    const auto invoice_of = [&](std::int32_t announced) {
        EXPECT_GE(sheet.card.show(announced), 0);
        sheet.card.start_copy();
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        return deposit(sheet);
    };
    const std::int32_t corrected = pro_forma(130);
    const std::int32_t alone = pro_forma({});
    // The last order by number is the one just made for `alone`. With it gone, the pro forma is
    // the one record left of the deposit and must pass its 100 on.
    ASSERT_GE(ZRTDeleteArc(DBOR::code, all(DBOR::by_number()).back()[DBOR::internal_number]), 0);
    EXPECT_EQ(invoice_of(alone), 100) << "nothing else tells it any more";
    const std::int32_t ordered = pro_forma({});
    EXPECT_EQ(invoice_of(ordered), 100);
    printed(sheet);
    // The same pro forma is copied twice. The first invoice was confirmed and took the 100, so the
    // second copy must start with none.
    EXPECT_EQ(invoice_of(ordered), 0);
    // 130 was typed over the proposed 100. The typed amount passes to the invoice in full, and it
    // too passes just once.
    EXPECT_EQ(invoice_of(corrected), 130) << "what was typed stays";
    printed(sheet);
    EXPECT_EQ(invoice_of(corrected), 0);
}

// Two orders of one day are named by the same line.
TEST_F(Prepayments, leave_a_pro_formas_invoice_with_the_order_that_is_delivered)
{
    // Puts a line before the goods that names their order. Both orders have the same date and
    // article, so their texts can't tell which of the two has been delivered.
    change_settings([](auto status) { status.set(SYST::refers_to_order); });
    const std::int32_t first = order(""), second = order("");
    RowSheet sheet(DBDF::code);
    take(sheet, first, 4);
    ASSERT_EQ(sheet.type(DBDF::type, "PF"), 0);
    ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, second), 0);
    ASSERT_EQ(deposit(sheet), 200);
    const std::int32_t announced = printed(sheet).number();
    const auto expect_invoice = [&](const std::vector<std::string>& texts, const Dec& paid) {
        // Whatever detour the type takes before it ends as FT, the sheet must show the same rows
        // and deposit as with FT at once.
        for (const auto& types : mistaken_types) {
            ASSERT_GE(sheet.card.show(announced), 0);
            sheet.card.start_copy();
            choose_types(sheet, types);
            std::vector<std::string> found;
            for (const Row& row : sheet.fields().rows())
                found.push_back(row[DBRI::description]);
            EXPECT_EQ(found, texts) << types;
            EXPECT_EQ(deposit(sheet), paid) << types;
        }
    };
    const std::string machine = find_record(DBMG::by_code("MAC"))[DBMG::MGDE];
    take(sheet, first, 4);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    printed(sheet);
    // The first order has an invoice of its own, so the copy keeps just the second one's line,
    // machine and deposit: 200 less 100.
    expect_invoice({"Ordine", machine}, 100);
    printed(sheet);
    const std::vector once_more {std::string("Ordine"), machine, std::string("Ordine"), machine};
    // Now both orders are delivered. The copy shows the rows of both again, but the whole 200 has
    // been taken and must not be proposed a second time.
    expect_invoice(once_more, 0);
    ASSERT_GE(sheet.card.show(announced), 0);
    sheet.card.start_copy();
    choose_types(sheet, "NC");
    // A credit note made from the pro forma pays nothing back that was paid before, and it must
    // not free the deposits for the next copy either.
    EXPECT_TRUE(printed(sheet).head.blank(DBDF::down_payment));
    expect_invoice(once_more, 0);
}

// The three orders have no deposit of their own; the 100 is typed on the pro forma that they
// share. The invoices of two of them take 50 and 30, so what is made of the pro forma afterwards
// has 20 left.
TEST_F(Prepayments, that_were_typed_on_a_pro_forma_are_shared_by_the_invoices_of_its_orders)
{
    std::int32_t orders[3];
    for (std::int32_t& number : orders)
        number = confirmed_order<Selling>(hotel, {{"MAC", 4}}).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    take(sheet, orders[0], 4);
    ASSERT_EQ(sheet.type(DBDF::type, "PF"), 0);
    for (const int other : {1, 2})
        ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, orders[other]), 0);
    type_deposit(sheet, 100);
    const std::int32_t announced = sheet.save();
    for (const auto& [number, paid] : {std::pair(orders[0], 50), std::pair(orders[1], 30)}) {
        take(sheet, number, 4);
        ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
        type_deposit(sheet, paid);
        printed(sheet);
    }
    // An invoice comes of a pro forma in two ways: as a copy, or by changing the type of the draft
    // itself. Neither is saved here, so each round starts from the same pro forma.
    for (const bool is_copy : {true, false})
        for (const auto& types : mistaken_types) {
            sheet.edit(announced);
            if (is_copy)
                sheet.card.start_copy();
            choose_types(sheet, types);
            EXPECT_EQ(deposit(sheet), 20) << is_copy << types;
        }
}

// The order's goods and its 100 have gone on a separate invoice. The pro forma is left with the 10
// TAZ that were typed beside them, and these must not bring the deposit along again.
TEST_F(Prepayments, leave_a_pro_formas_invoice_with_what_was_typed_beside_its_order)
{
    const std::int32_t number = order("");
    RowSheet sheet(DBDF::code);
    take(sheet, number, 4);
    ASSERT_EQ(sheet.type(DBDF::type, "PF"), 0);
    RowSheet::enter(sheet.add(DBRI::article, "TAZ"), DBRI::quantity, rules::RowQuantity(10));
    const std::int32_t announced = sheet.save();
    take(sheet, number, 4);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    printed(sheet);
    for (const bool is_copy : {true, false})
        for (const auto& types : mistaken_types) {
            sheet.edit(announced);
            if (is_copy)
                sheet.card.start_copy();
            choose_types(sheet, types);
            ASSERT_EQ(sheet.fields().rows().count(), 1) << is_copy << types;
            EXPECT_EQ(sheet.fields().rows()[1][DBRI::article], "TAZ");
            EXPECT_EQ(deposit(sheet), 0) << is_copy << types;
        }
}

// Nothing else tells any more what was paid for it.
TEST_F(Prepayments, of_a_deleted_order_stay_in_its_documents)
{
    for (const std::string_view type : {"FT", "PF", "DT"}) {
        RowSheet sheet(DBDF::code);
        take(sheet, order(""), 4);
        // `order` returns the number for the user, but deleting needs the internal one. The
        // sheet's first row holds it, and must be read before the order is gone.
        const std::int32_t ordered = sheet.fields().rows()[1][DBRI::order];
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        const std::int32_t draft = sheet.save();
        ASSERT_EQ(ZRTDeleteArc(DBOR::code, ordered), 0);
        sheet.edit(draft);
        EXPECT_EQ(deposit(sheet), 100) << type;
        // Even a change of quantity must leave the 100 in place: 2 MAC are 463,60 with VAT and can
        // bear it. For the delivery note the amount has to come through to the invoice as well.
        set_pieces(sheet, 2);
        const Document issued = printed(sheet);
        EXPECT_EQ(issued.head[DBDF::down_payment].euro, 100) << type;
        if (type == "DT") {
            EXPECT_EQ(invoiced({issued}), (Paid {{"463,6"_d, 100}}));
        }
    }
}

// One of two orders is deleted after the draft is saved. Its 100 can't be looked up any longer,
// but must be kept next to the 100 of the order that still exists, when the draft is reopened and
// when it is confirmed.
TEST_F(Prepayments, of_a_deleted_order_stay_beside_those_of_another)
{
    RowSheet sheet(DBDF::code);
    take(sheet, order(""), 4);
    const std::int32_t deleted = sheet.fields().rows()[1][DBRI::order];
    ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, order("")), 0);
    const std::int32_t draft = sheet.save();
    ASSERT_EQ(ZRTDeleteArc(DBOR::code, deleted), 0);
    sheet.edit(draft);
    EXPECT_EQ(deposit(sheet), 200);
    EXPECT_EQ(printed(sheet).head[DBDF::down_payment].euro, 200);
}

// A copy for another customer drops both the typed deposit of 100 and the advance of 22,50, and
// gets them back with the first customer. This holds for goods typed by hand too; the order just
// adds its warning.
TEST_F(Prepayments, of_a_pro_forma_are_taken_off_no_other_customers_copy)
{
    const auto advance = confirmed(draft("FT", 12, hotel, {{"TAZ", 1}})).number();
    const std::int32_t ordered = confirmed_order<Selling>(hotel, {{"MAC", 4}}).head[DBOR::number];
    for (const bool has_order : {false, true}) {
        RowSheet sheet(DBDF::code);
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        ASSERT_EQ(sheet.type(DBDF::type, "PF"), 0);
        if (has_order)
            ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, ordered), 0);
        else
            RowSheet::enter(sheet.add(DBRI::article, "MAC"), DBRI::quantity, rules::RowQuantity(4));
        ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance), 0);
        type_deposit(sheet, 100);
        const std::int32_t announced = sheet.save();
        for (const std::string_view type : {"PF", "FT"}) {
            ASSERT_GE(sheet.card.show(announced), 0);
            sheet.card.start_copy();
            ASSERT_EQ(sheet.type(DBDF::type, type), 0);
            EXPECT_EQ(sheet.type(DBDF::party, town), has_order ? warning::order_of_another : 0);
            EXPECT_EQ(deposit(sheet), 0) << has_order << type;
            EXPECT_EQ(deducted(sheet), 0) << has_order << type;
            ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
            EXPECT_EQ(deposit(sheet), 100) << has_order << type;
            EXPECT_EQ(deducted(sheet), "22,5"_d) << has_order << type;
        }
    }
}

// The first part takes what it bears, whatever paper it goes by, and the next one the rest.
TEST_F(Prepayments, of_a_part_are_no_more_than_it_is_worth)
{
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 12}}));
    const struct {
        const char* first;
        Dec deposit;
        bool has_advance;
        Dec deposits[2], advances[2];
    } cases[] = {
        {"FT", 300, false, {"231,8"_d, "68,2"_d}, {0, 0}},
        {"DT", 300, false, {"231,8"_d, "68,2"_d}, {0, 0}},
        {"DT", 100, true, {0, 100}, {190, 80}},
    };
    for (const auto& c : cases) {
        const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
            made.head.set(DBOR::down_payment, euro(c.deposit));
            if (c.has_advance)
                name(made.head, paid, 270, "59,4"_d);
        }).head[DBOR::number];
        RowSheet sheet(DBDF::code);
        for (const int part : {0, 1}) {
            take(sheet, number, part + 1);
            ASSERT_EQ(sheet.type(DBDF::type, part == 0 ? c.first : "FT"), 0);
            EXPECT_EQ(deposit(sheet), c.deposits[part]) << c.first << part;
            EXPECT_EQ(deducted(sheet), c.advances[part]) << c.first << part;
            const std::int32_t record = sheet.save();
            if (part == 1)
                continue;
            sheet.edit(record);
            set_pieces(sheet, 2);
            // Two machines are 463,60 and bear the 300. With the advance of 270 they still leave
            // 110 net, or 134,20, which is enough for the deposit of 100.
            EXPECT_EQ(deposit(sheet), c.deposit) << "more goods bear all of it";
            set_pieces(sheet, 1);
            EXPECT_EQ(deposit(sheet), c.deposits[part]);
            // Saved with one machine again, so that the second part is worked out against that and
            // not against the two tried in between.
            sheet.save();
        }
    }
}

// A quarter of a machine is 57,95 with VAT and limits the deposit to that. The other order's
// machine makes room for the full 100. Without goods of the order that was paid, none of it may
// stay, although the other goods could still bear it.
TEST_F(Prepayments, of_one_order_are_borne_by_the_goods_of_another_beside_it)
{
    const std::int32_t paid = order("");
    const std::int32_t other = confirmed_order<Selling>(hotel, {{"MAC", 1}}).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    take(sheet, paid, Dec::typed("0,25"));
    EXPECT_EQ(deposit(sheet), "57,95"_d);
    ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, other), 0);
    EXPECT_EQ(deposit(sheet), 100);
    remove_first_goods(sheet);
    EXPECT_EQ(deposit(sheet), 0);
}

// Its draft has little of each at first: an invoice of the second order alone takes that one's whole deposit.
TEST_F(Prepayments, of_three_orders_in_one_invoice_are_taken_once_whoever_delivers_the_rest)
{
    std::vector<std::int32_t> orders;
    for (const int paid : {100, 80, 60})
        orders.push_back(confirmed_order<Selling>(hotel, {{"MAC", 4}}, [&](auto& made) {
            made.head.set(DBOR::down_payment, euro(paid));
        }).head[DBOR::number]);
    RowSheet shared(DBDF::code), alone(DBDF::code);
    take(shared, orders[0], 1);
    for (const int other : {1, 2})
        ASSERT_EQ(shared.choose(DBDF::FM01::BOND, orders[other]), 0);
    // A tenth of each machine is 57 net, or 69,54 in all, far below the 240 of the three deposits.
    set_pieces(shared, "0,1"_d);
    const std::int32_t draft = shared.save();
    take(alone, orders[1], 1);
    EXPECT_EQ(deposit(alone), 80);
    printed(alone);
    shared.edit(draft);
    set_pieces(shared, 1);
    // The second order's 80 went to its own invoice in the meantime. With one machine for each
    // order the draft could bear all 240, but it may take just 100 and 60.
    EXPECT_EQ(deposit(shared), 160);
    printed(shared);
    for (const std::int32_t order : orders) {
        take(alone, order, 1);
        EXPECT_EQ(deposit(alone), 0) << order;
    }
}

// The two orders name 225 each of an advance of 450. Half a machine of each makes 190 net, and
// that comes off the first order's share. So 35 is left for the first order and 225 for the
// second; 190, 35 and 225 make up the 450.
TEST_F(Prepayments, of_an_advance_that_two_orders_share_are_all_taken_off_in_the_end)
{
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 20}}));
    std::vector<std::int32_t> orders;
    for (int i = 0; i < 2; ++i)
        orders.push_back(confirmed_order<Selling>(hotel, {{"MAC", 4}}, [&](auto& made) {
            name(made.head, paid, 225, "49,5"_d);
        }).head[DBOR::number]);
    RowSheet sheet(DBDF::code);
    take(sheet, orders[0], 1);
    ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, orders[1]), 0);
    set_pieces(sheet, "0,5"_d);
    EXPECT_EQ(deducted(sheet), 190);
    printed(sheet);
    for (const Dec& left : {Dec(35), Dec(225)}) {
        // The comparison serves as an index: 35 picks the first order and 225 the second.
        take(sheet, orders[left == 225], 3);
        EXPECT_EQ(deducted(sheet), left);
        printed(sheet);
    }
}

// "-" takes the goods that are still to leave out of the credit note.
TEST_F(Prepayments, of_an_order_are_for_its_goods_and_not_for_what_comes_back)
{
    using namespace DBDF;
    // Different sequences that end in the same credit note: the type before or after the order,
    // detours by way of an invoice or a pro forma, and a draft that is saved and reopened between
    // the steps.
    const std::vector<const char*> ways[] = {{"NC", "order"}, {"order", "-", "NC"}, {"order", "NC", "-"},
        {"order", "NC", "-", "FT", "NC"}, {"order", "NC", "-", "save", "FT", "NC"},
        {"PF", "order", "NC", "-"}, {"order", "NC", "-", "save", "FT", "save", "NC"}};
    for (const auto& way : ways) {
        const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 4}}));
        // Five machines are to leave and 10 TAZ come back. Both kinds of goods are in one order,
        // so the money paid for the first must be kept away from the credit note for the second.
        const auto order = confirmed_order<Selling>(hotel, {{"MAC", 5}, {"TAZ", -10}}, [&](auto& made) {
            made.head.set(DBOR::down_payment, euro(200)).set(DBOR::cash_on_delivery, euro(50));
            name(made.head, paid, 90, "19,8"_d);
        });
        const std::string told = testing::PrintToString(way);
        RowSheet sheet(DBDF::code);
        ASSERT_EQ(sheet.choose(date, march(12)), 0);
        ASSERT_EQ(sheet.type(party, hotel), 0);
        const auto amounts = [&] {
            return std::array {deposit(sheet), sheet.fields()[cash_on_delivery].euro, deducted(sheet)};
        };
        // Each step becomes a string, so the comparisons below are of text and not of pointers.
        for (const std::string step : way)
            if (step == "order") {
                ASSERT_EQ(sheet.choose(FM01::BOND, order.head[DBOR::number]), 0);
            } else if (step == "save") {
                sheet.edit(sheet.save());
            } else if (step == "-") {
                remove_first_goods(sheet);
            } else {
                ASSERT_EQ(sheet.type(type, step), 0);
            }
        EXPECT_EQ(amounts(), (std::array<Dec, 3> {0, 0, 0})) << told;
        // The returned 10 TAZ are 225 and 49,50 VAT. If any of the deposit or advance had been
        // taken, the credit would come to less.
        EXPECT_EQ(printed(sheet).head[total].euro, "274,5"_d) << told;
        sheet.card.start_new();
        ASSERT_EQ(sheet.choose(date, march(12)), 0);
        ASSERT_EQ(sheet.type(type, "FT"), 0);
        ASSERT_EQ(sheet.type(party, hotel), 0);
        ASSERT_EQ(sheet.choose(FM01::BOND, order.head[DBOR::number]), 0);
        // The invoice of the same order still finds everything: 200, 50 and 90. This shows that
        // the confirmed credit note has used up none of it.
        EXPECT_EQ(amounts(), (std::array<Dec, 3> {200, 50, 90})) << told;
        sheet.save();
    }
}

// Wherever they stand: the goods are there for the order's.
TEST_F(Prepayments, of_an_order_leave_those_whole_that_are_typed_on_its_delivery_note)
{
    using namespace DBDF::COST;
    for (const bool own_comes_first : {true, false}) {
        const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 12}}));
        const Document own = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}}));
        const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
            name(made.head, paid, 270, "59,4"_d);
        }).head[DBOR::number];
        RowSheet sheet(DBDF::code);
        ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        if (own_comes_first) {
            ASSERT_EQ(sheet.choose(DFN1, own.number()), 0);
        }
        ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, number), 0);
        set_pieces(sheet, 1);
        if (!own_comes_first) {
            ASSERT_EQ(sheet.choose(DFN2, own.number()), 0);
        }
        // One machine is worth 190. The advance typed by hand keeps its 225 whole, and the order's
        // 270 is limited to 190. Just the slots change places with the sequence, not the amounts.
        const std::pair<Dec, Dec> expected = own_comes_first ? std::pair(225, 190) : std::pair(190, 225);
        EXPECT_EQ(std::pair(sheet.fields()[DFM1].euro, sheet.fields()[DFM2].euro), expected);
        Document note;
        ASSERT_GE(read_card(sheet.save(), note), 0);
        ASSERT_EQ(confirm(note), newly_confirmed);
        const auto taken = [&](int i) { return note.head[DBDF::advance[i]][DBDF::Advance::taxable].euro; };
        // The confirmed note must hold the same amounts in the same slots as the sheet did,
        // because its invoice will be made from it.
        EXPECT_EQ(std::pair(taken(0), taken(1)), expected);
    }
}

// Another article is typed over them: the order has the money for its next document.
TEST_F(Prepayments, go_with_the_last_of_the_orders_goods)
{
    // 16 TAZ are 360, enough for the 90 that each of the four rounds takes.
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 16}}));
    const auto amounts = [](RowSheet& sheet) { return std::pair(deposit(sheet), deducted(sheet)); };
    for (const char* type : {"FT", "DT"})
        for (const bool is_opened_again : {false, true}) {
            const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
                made.head.set(DBOR::down_payment, euro(300));
                name(made.head, paid, 90, "19,8"_d);
            }).head[DBOR::number];
            RowSheet sheet(DBDF::code);
            take(sheet, number, 1);
            ASSERT_EQ(sheet.type(DBDF::type, type), 0);
            if (is_opened_again)
                sheet.edit(sheet.save());
            // The advance comes off first: 190 less 90 is 100, and with VAT the 122 that is left
            // for the deposit of 300.
            EXPECT_EQ(amounts(sheet), std::pair(Dec(122), Dec(90))) << type;
            for (Row& row : sheet.fields().rows())
                if (row[DBRI::article] == "MAC") {
                    // The row stays but its article is no longer the order's. 20 TAZ could bear
                    // both amounts, so it is the origin of the goods that counts, and not their
                    // value.
                    ASSERT_EQ(sheet.enter(row, DBRI::article, std::string("TAZ")), 0);
                    ASSERT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(20)), 0);
                }
            EXPECT_EQ(amounts(sheet), std::pair(Dec(), Dec())) << type;
            ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, number), 0);
            // Choosing the order again brings its goods back, and the deposit now fits in full
            // beside the 20 TAZ.
            EXPECT_EQ(amounts(sheet), std::pair(Dec(300), Dec(90))) << type;
        }
}

// A typed amount survives the removal of the order's goods. Where 50 was typed first, the order
// adds its own 100, and when its row goes just that 100 goes with it.
TEST_F(Prepayments, that_were_typed_stay_without_the_orders_goods)
{
    const std::int32_t number = order("");
    RowSheet over(DBDF::code);
    take(over, number, 1);
    type_deposit(over, 120);
    remove_first_goods(over);
    EXPECT_EQ(deposit(over), 120);

    RowSheet before(DBDF::code);
    ASSERT_EQ(before.type(DBDF::party, hotel), 0);
    RowSheet::enter(before.add(DBRI::article, "TAZ"), DBRI::quantity, rules::RowQuantity(20));
    type_deposit(before, 50);
    ASSERT_EQ(before.choose(DBDF::FM01::BOND, number), 0);
    EXPECT_EQ(deposit(before), 150);
    // The order's goods were added last and rows count from 1, so the count is the index of the
    // row to remove.
    before.fields().rows().remove(before.fields().rows()[before.fields().rows().count()]);
    before.fields().rows().settle();
    EXPECT_EQ(deposit(before), 50);
}

// The customer has paid it at his door.
TEST_F(Prepayments, that_a_carrier_has_collected_stay_on_their_note_without_goods_of_the_order)
{
    const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [](auto& made) {
        made.head.set(DBOR::down_payment, euro(60)).set(DBOR::cash_on_delivery, euro(100));
    }).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    take(sheet, number, 1);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    RowSheet::enter(sheet.add(DBRI::article, "TAZ"), DBRI::quantity, rules::RowQuantity(20));
    const Document note = printed(sheet);
    // The note is already confirmed when it is reopened. The 100 collected on delivery has to stay
    // on it, while the deposit of 60 goes back to the order along with the goods.
    sheet.edit(note.number());
    remove_first_goods(sheet);
    EXPECT_EQ(sheet.fields()[DBDF::cash_on_delivery].euro, 100);
    EXPECT_EQ(deposit(sheet), 0);
}

TEST_F(Prepayments, of_an_order_that_are_less_than_its_invoices_took_are_asked_about)
{
    const std::int32_t number = order("");
    const auto corrected_to = [&](int deposit) {
        RowSheet ordered(DBOR::code);
        ordered.edit(find_record(DBOR::by_number(number)).id);
        EXPECT_EQ(ordered.enter(DBOR::down_payment, euro(deposit)), 0);
        // The order is only checked, never saved, so it keeps its deposit of 100 for each of the
        // calls.
        return ordered.card.check();
    };
    RowSheet sheet(DBDF::code);
    take(sheet, number, 2);
    const std::int32_t invoice = sheet.save();
    EXPECT_EQ(corrected_to(60), 0) << "a draft follows its order";
    Document asked;
    ASSERT_GE(read_card(invoice, asked), 0);
    ASSERT_EQ(confirm(asked), newly_confirmed);
    // The confirmed invoice has taken 100. An order that says 60 would be less than that and is
    // asked about; 120 leaves 20 to take and passes.
    EXPECT_EQ(corrected_to(60), warning::deposit_taken_before);
    EXPECT_EQ(corrected_to(120), 0);

    take(sheet, number, 2);
    type_deposit(sheet, 10);
    sheet.save();
    // The second invoice takes a typed 10 and remains a draft. It is listed with the first, but by
    // its date alone.
    const auto documents = deposit_taken(find_record(DBOR::by_number(number))).documents;
    ASSERT_EQ(documents.size(), 2u);
    EXPECT_EQ(documents[1], "Fattura da confermare del 12/03/2026") << "its number is only proposed";
}

// One machine bears 231,80 of the 300, two bear all of it. The first instalment is the deposit's
// and must grow from the one amount to the other, even where due dates are open to typing.
TEST_F(Prepayments, that_more_goods_bear_are_paid_at_once)
{
    let_due_dates_be_typed();
    const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
        made.head.set(DBOR::down_payment, euro(300));
    }).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    take(sheet, number, 1);
    set_pieces(sheet, 2);
    EXPECT_EQ(sheet.fields().rows_of(DBDF::DUES::due_date)[1][DBDF::DUES::due_amount].euro, 300);
}

// The notes have one and two of the three machines. Their common invoice is 570 less the advance
// of 270, so 300 or 366 with VAT, and the deposit of 60 is on it once.
TEST_F(Prepayments, of_an_order_in_two_notes_come_off_their_one_invoice)
{
    const Document paid = confirmed(draft("FT", 12, bar, {{"TAZ", 12}}));
    const std::int32_t number = confirmed_order<Selling>(bar, {{"MAC", 3}}, [&](auto& made) {
        made.head.set(DBOR::down_payment, euro(60));
        name(made.head, paid, 270, "59,4"_d);
    }).head[DBOR::number];
    RowSheet sheet(DBDF::code);
    std::vector<Document> notes(2);
    for (const int i : {0, 1}) {
        take(sheet, number, i + 1, bar);
        ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
        ASSERT_GE(read_card(sheet.save(), notes[i]), 0);
        ASSERT_EQ(confirm(notes[i]), newly_confirmed);
        ASSERT_GE(read_card(notes[i].number(), notes[i]), 0);
    }
    EXPECT_EQ(invoiced(notes), (Paid {{366, 60}}));
}

// Other invoices are owed in full meanwhile.
TEST_F(Prepayments, wait_on_account_until_the_invoice_of_their_goods_takes_them_off)
{
    const auto waiting = [] { return deposits_for_invoices_to_come(std::string(hotel)); };
    confirmed(draft("FT", 12, hotel, {{"ZUC", 1}}));
    RowSheet sheet(DBDF::code);
    // The invoice stays on the sheet unsaved, so the deposit is still waiting. The invoice for the
    // ZUC, confirmed before, has nothing to do with it and must not reduce it.
    take(sheet, order(""), 4);
    EXPECT_EQ(waiting(), 100);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    Document note;
    ASSERT_GE(read_card(sheet.save(), note), 0);
    EXPECT_EQ(waiting(), 100);
    ASSERT_EQ(confirm(note), newly_confirmed);
    ASSERT_GE(read_card(note.number(), note), 0);
    EXPECT_EQ(waiting(), 100) << "of an order that is delivered";
    EXPECT_EQ(about_deposit(note.head), "") << "the invoice with its number isn't meant";
    invoiced({note});
    EXPECT_EQ(waiting(), 0);
    order("US");
    // The amount on account is in euros: 100 dollars at 1,25.
    EXPECT_EQ(waiting(), 80);
}

TEST_F(Prepayments, of_several_orders_wait_until_their_one_invoice)
{
    std::vector<Document> notes(2);
    for (Document& note : notes) {
        RowSheet sheet(DBDF::code);
        take(sheet, order(""), 4);
        ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
        ASSERT_GE(read_card(sheet.save(), note), 0);
        ASSERT_EQ(confirm(note), newly_confirmed);
        ASSERT_GE(read_card(note.number(), note), 0);
    }
    // A third order without a document. Its 100 waits with the 200 of the two notes, and is what
    // remains when their invoice has been made.
    order("");
    EXPECT_EQ(deposits_for_invoices_to_come(std::string(hotel)), 300);
    invoiced(notes);
    EXPECT_EQ(deposits_for_invoices_to_come(std::string(hotel)), 100);
}

TEST_F(Prepayments, of_orders_in_another_currency_are_no_more_than_the_advance)
{
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 16}}));
    const auto in_dollars = [&](const Dec& pieces) {
        return confirmed_order<Selling>(hotel, {{"MAC", pieces}}, [&](auto& made) {
            // 237,50 dollars at 1,25 are the usual 190 euros. The advance of 360 euros is likewise
            // 450 dollars, with 99 of VAT.
            made.head.set(DBOR::currency, "US").set(DBOR::exchange_rate, "1,25"_d);
            made.rows[0].set(DBRO::price, euro("237,5"_d));
            name(made.head, paid, 450, 99);
        }).head[DBOR::number];
    };
    const std::int32_t orders[] = {in_dollars(1), in_dollars(2)};
    RowSheet sheet(DBDF::code);
    // The first note takes the worth of its one machine, 237,50. Two machines could bear 475, but
    // 450 less 237,50 leaves 212,50.
    const Dec expected[] = {"237,5"_d, "212,5"_d};
    for (const int i : {0, 1}) {
        take(sheet, orders[i], i + 1, "");
        ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
        EXPECT_EQ(deducted(sheet), expected[i]);
        sheet.save();
    }
}

// The order only takes a machine back, so the sheet can bear nothing and shows 0. The 100 dollars
// must still be remembered as dollars: when the currency is cleared and three machines are added,
// 80 euros appear and not 100.
TEST_F(Prepayments, in_dollars_that_no_goods_bear_yet_are_euros_once_the_document_is)
{
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFva, "US"); });
    const auto order = confirmed_order<Selling>(
        hotel, {{"MAC", -1}}, [](auto& made) { made.head.set(DBOR::down_payment, euro(100)); });
    RowSheet sheet(DBDF::code);
    take(sheet, order.head[DBOR::number], -1, "");
    EXPECT_EQ(sheet.text(DBDF::currency), "US");
    EXPECT_EQ(sheet.fields().rows().count(), 1);
    EXPECT_EQ(deposit(sheet), 0);
    ASSERT_EQ(sheet.type(DBDF::currency, ""), 0);
    Row& row = sheet.add(DBRI::article, "MAC");
    EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(3)), 0);
    EXPECT_EQ(deposit(sheet), 80);
}

// The advance has 225 at 22% and 130 at 10%. Another invoice has used 90 of the first, so choosing
// it twice proposes 135 in the first slot and, for the other VAT code, 130 in the second.
TEST_F(Prepayments, are_proposed_to_an_order_as_far_as_they_are_free)
{
    using namespace DBOR::COST;
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 5}}));
    Document part = draft("FT", 12, hotel, {{"TAZ", 4}});
    part.head[DBDF::advance[0]]
        .set(DBDF::Advance::document, paid.number())
        .set(DBDF::Advance::taxable, euro(90))
        .set(DBDF::Advance::vat_code, "22")
        .set(DBDF::Advance::vat, euro("19,8"_d));
    confirmed(part);
    RowSheet order(DBOR::code);
    ASSERT_EQ(order.type(DBOR::party, hotel), 0);
    RowSheet::enter(order.add(DBRO::article, "MAC"), DBRO::quantity, rules::RowQuantity(3));
    ASSERT_EQ(order.choose(ORN1, paid.number()), 0);
    ASSERT_EQ(order.choose(ORN2, paid.number()), 0);
    EXPECT_EQ(order.fields()[ORM1].euro, 135);
    EXPECT_EQ(order.fields()[ORM2].euro, 130);
    EXPECT_EQ(std::string(order.fields()[second_code]), "10");
}

// Nobody has been asked for its money yet.
TEST_F(Prepayments, follow_the_goods_of_a_delivery_note_that_is_corrected)
{
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 12}}));
    const struct {
        bool has_advance;
        Dec pieces, price;
        Dec by_invoice, by_note;
    } cases[] = {
        {false, 1, 190, "168,2"_d, "231,8"_d},
        {false, 2, 150, 34, 366},
        {true, 1, 190, 80, 190},
    };
    for (const auto& c : cases) {
        const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
            // `name` returns nothing, so the other branch has to be cast to void as well for the
            // two to fit one expression.
            c.has_advance ? name(made.head, paid, 270, "59,4"_d)
                          : static_cast<void>(made.head.set(DBOR::down_payment, euro(400)));
        }).head[DBOR::number];
        RowSheet sheet(DBDF::code);
        take(sheet, number, 2);
        ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
        const Document note = printed(sheet);
        sheet.edit(note.number());
        set_pieces(sheet, c.pieces);
        EXPECT_EQ(sheet.enter(sheet.fields().rows()[1], DBRI::price, euro(c.price)), 0);
        sheet.save();
        // The note was confirmed with two machines. The invoice for the rest must reckon with its
        // corrected pieces and price, not with what it took at first.
        take(sheet, number, Dec(3) - c.pieces);
        EXPECT_EQ(c.has_advance ? deducted(sheet) : deposit(sheet), c.by_invoice);
        printed(sheet);
        const Paid invoice = invoiced({as_stored(note)}, march(12));
        if (c.has_advance) {
            // The machine's 190 is covered by the advance, which leaves a total of 0 with nothing
            // paid by deposit.
            EXPECT_EQ(invoice, (Paid {{0, 0}}));
        } else {
            EXPECT_EQ(invoice[0].second, c.by_note);
        }
    }
}

// Somebody has typed another amount than the customer had paid.
TEST_F(Prepayments, of_a_corrected_order_reach_whatever_has_not_asked_for_money)
{
    const struct {
        Dec before, after, taken;
    } cases[] = {{500, 50, 50}, {0, 500, 380}, {100, 0, 0}};  // 380 without the VAT that he splits
    for (const auto& c : cases)
        for (const char* type : {"DT", "FT"}) {
            const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 3}}, [&](auto& made) {
                made.head.set(DBOR::down_payment, euro(c.before));
            }).head[DBOR::number];
            const auto correct = [&] {
                // Corrects the record once the document exists. The note is confirmed by then and
                // the invoice still a draft, and both must use the new deposit and reason.
                change(DBOR::by_number(number), [&](auto& order) {
                    order.set(DBOR::down_payment, euro(c.after)).set(DBOR::reason, "FVSP");
                });
            };
            RowSheet sheet(DBDF::code);
            take(sheet, number, 2);
            ASSERT_EQ(sheet.type(DBDF::type, type), 0);
            Document document;
            // Compared as text, since two pointers to characters would compare addresses.
            if (type == std::string_view("DT")) {
                document = printed(sheet);
                correct();
                EXPECT_EQ(invoiced({document}, march(12)), (Paid {{"463,6"_d, c.taken}})) << c.before.text();
            } else {
                ASSERT_GE(read_card(sheet.save(), document), 0);
                correct();
                ASSERT_EQ(confirm(document), newly_confirmed);
                document = as_stored(document);
                EXPECT_EQ(document.head[DBDF::down_payment].euro, c.taken) << c.before.text();
                EXPECT_EQ(document.head[DBDF::reason], "FVSP");
            }
        }
}

// The 80 was typed in place of the proposed 100. Raising the order's deposit to 300 would change a
// proposed amount, but here the invoice must keep the 80.
TEST_F(Prepayments, that_were_typed_on_a_delivery_note_stay_when_its_order_is_corrected)
{
    const std::int32_t number = order("");
    RowSheet sheet(DBDF::code);
    take(sheet, number, 2);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    type_deposit(sheet, 80);
    const Document note = printed(sheet);
    change(DBOR::by_number(number), [](auto& corrected) { corrected.set(DBOR::down_payment, euro(300)); });
    EXPECT_EQ(invoiced({note}), (Paid {{"463,6"_d, 80}}));
}

// A part of the goods has its share of each.
TEST_F(Prepayments, due_dates_that_were_typed_on_an_order_come_to_its_invoices)
{
    let_due_dates_be_typed();
    const DayNumber first = march(31) + 45, second = march(31) + 75;
    const struct {
        Due ordered;
        // The typed amounts are divided by the goods: two of three machines get 200 and 263,60 of
        // 300 and 395,40, and the last one gets 100 and 131,80. The dates themselves stay the same
        // for each part.
        std::vector<std::pair<Dec, Due>> deliveries;  // of so many pieces
    } cases[] = {
        {{{first, "695,4"_d}}, {{3, {{first, "695,4"_d}}}}},
        {{{first, 300}, {second, "395,4"_d}},
            {{2, {{first, 200}, {second, "263,6"_d}}}, {1, {{first, 100}, {second, "131,8"_d}}}}},
    };
    for (const auto& [typed, deliveries] : cases)
        for (const bool by_note : {false, true}) {
            // A new order for each way, as the deliveries of the first use up its goods.
            const auto ordered = order_due(hotel, typed);
            for (const auto& [pieces, expected] : deliveries) {
                RowSheet sheet(DBDF::code);
                take(sheet, ordered.head[DBOR::number], pieces);
                ASSERT_EQ(sheet.type(DBDF::type, by_note ? "DT" : "FT"), 0);
                Document document = printed(sheet);
                if (by_note) {
                    std::vector<DeferredInvoice> made;
                    ASSERT_EQ(
                        group_notes({document}, find_record(TBTD::by_code("FT")), 1, march(31), made), 0);
                    // The dates carried over from the order must not be reported as differing from
                    // what the notes had.
                    EXPECT_FALSE(made[0].has_other_dates);
                    document = made[0].invoice;
                }
                EXPECT_EQ(due_of(document), expected) << by_note;
            }
        }
}

TEST_F(Prepayments, due_dates_that_were_typed_on_a_draft_stay_when_its_order_gets_another_deposit)
{
    let_due_dates_be_typed();
    for (const bool is_opened : {false, true}) {
        const std::int32_t number = order("");
        RowSheet sheet(DBDF::code);
        take(sheet, number, 4);
        Document document;
        ASSERT_GE(read_card(sheet.save(), document), 0);
        // Moves just the second date, directly in the record. Four machines are 927,20, so beside
        // the deposit of 100 there is 827,20 left to pay.
        document.head[DBDF::instalment[1]].set(DBDF::Instalment::date, march(31));
        ASSERT_GE(put_card(document), 0);
        ASSERT_EQ(due_of(document), (Due {{march(12), 100}, {march(31), "827,2"_d}}));
        change(DBOR::by_number(number), [](auto& order) { order.set(DBOR::down_payment, euro(300)); });
        // The new deposit can reach the draft when it is opened and saved or when it is confirmed.
        // Both ways must change the amounts to 300 and 627,20 and leave the typed date alone.
        if (is_opened) {
            sheet.edit(document.number());
            ASSERT_GE(read_card(sheet.save(), document), 0);
        } else {
            ASSERT_EQ(confirm(document), newly_confirmed);
        }
        EXPECT_EQ(due_of(document), (Due {{march(12), 300}, {march(31), "627,2"_d}})) << is_opened;
    }
}

TEST_F(Prepayments, due_dates_of_an_order_that_have_passed_hold_no_more)
{
    let_due_dates_be_typed();
    // The first date is a day before that of the invoice, so it can't be kept: no instalment may
    // be due before the document exists.
    const auto ordered = order_due(hotel, {{march(11), 300}, {march(31), "395,4"_d}});
    RowSheet sheet(DBDF::code);
    take(sheet, ordered.head[DBOR::number], 3);
    EXPECT_GE(due_of(printed(sheet))[0].first, march(12));
}

// The terms have a second one.
TEST_F(Prepayments, one_due_date_that_was_left_of_two_is_the_only_one_of_the_invoice)
{
    let_due_dates_be_typed();
    const auto proposed = confirmed_order<Selling>(bar, {{"MAC", 3}});
    // Takes the date that the terms propose themselves. The typed list thus differs from the
    // proposal only in its missing second instalment.
    const DayNumber first = proposed.head[DBOR::instalment[0]][DBOR::Instalment::date];
    const auto ordered = order_due(bar, {{first, "695,4"_d}});
    RowSheet sheet(DBDF::code);
    take(sheet, ordered.head[DBOR::number], 3, bar);
    // The one date bears the whole 695,40, and the terms must not bring their second instalment
    // back.
    EXPECT_EQ(due_of(printed(sheet)), (Due {{first, "695,4"_d}}));
}

TEST_F(Prepayments, due_dates_that_were_typed_on_a_delivery_note_come_to_its_invoice)
{
    let_due_dates_be_typed();
    Document note = confirmed(draft("DT", 12, hotel, {{"MAC", 2}}));
    // Set on the document in hand and not stored, as the notes are passed to the grouping
    // directly. The invoice must take this date over instead of working out its own.
    note.head[DBDF::instalment[0]].set(DBDF::Instalment::date, march(31) + 30);
    std::vector<DeferredInvoice> made;
    ASSERT_EQ(group_notes({note}, find_record(TBTD::by_code("FT")), 1, march(31), made), 0);
    EXPECT_EQ(made[0].invoice.head[DBDF::instalment[0]][DBDF::Instalment::date], march(31) + 30);
}
