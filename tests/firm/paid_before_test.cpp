// What a customer has paid beforehand comes off his documents once, whatever the order of events: advance
// invoices, deposits and cash on delivery are played at random through the cards, against one simple truth.
#include "norvo/sales/prepayments_left.h"
#include "seeds.h"

#include "common/advances.h"
#include "norvo/orders/jobs/order_writers.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/kept_terms.h"
#include "records/TBVA.h"
#include "rules/evasion.h"
#include "tests/orders/orders_fixture.h"
#include "tests/sales/row_sheet.h"

#include <deque>
#include <random>

namespace norvo {
namespace {

using rules::DocumentKind;

// Plays random orders, deliveries, corrections, invoices and credit notes through the cards, and
// after each deed reckons what is left of advances, deposits and cash on delivery. The test's
// parameter seeds the dice that below() throws, so a run can be repeated as long as the throws
// keep their number and order. check() counts from the stored documents and orders instead of
// trusting the deeds; these only leave flags where a strict comparison would be wrong. What was
// done is told line by line and shown when a run fails.
class PaidBefore : public Orders, public testing::WithParamInterface<unsigned> {
protected:
    PaidBefore()
        : dice(GetParam())
    {
        // Whatever is asked at the desk gets a yes, so that no job waits for an answer.
        desk.decides = [](std::string_view) { return true; };
        set_rate("1,25");
        confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
        // A third of the runs is in dollars, and a quarter of the others is split; a run is never
        // both.
        is_foreign = below(3) == 0;
        is_split = !is_foreign && below(4) == 0;
        tell("in " + std::string(is_foreign ? "US" : "euro") + (is_split ? ", split" : ""));
    }

    // Gives 0 to limit - 1, so limit must be above zero: whoever draws from a list makes sure that
    // it isn't empty. One throw more or less anywhere changes all that follows it under the same
    // seed.
    int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
    void tell(const std::string& deed) { told += deed + '\n'; }
    void set_rate(const char* rate)
    {
        change(TBVA::by_code("US"), [&](auto& dollar) { dollar.set(TBVA::VAEI, Dec::typed(rate)); });
    }

    // With all, the quantities stay as the order brings them; with some, they are drawn.
    enum class Part { some, all };
    void pay_advance();
    void order_goods();
    void deliver(std::int32_t order, Part part);
    void deliver_in_batch(Part part);
    void correct_draft();
    void delete_draft();
    void confirm_draft();
    void invoice_notes();
    void credit_invoice();
    void give_back(std::int32_t order);
    void change_rate();
    void correct_note();
    void correct_order();
    void use_up_advances();

    // Reads all documents anew at each call, so what a deed has just saved or deleted counts at
    // once. One that can't be read is left out.
    std::vector<Document> documents(const std::function<bool(const Document&)>& chosen) const
    {
        std::vector<Document> found;
        for (const auto& head : scan(DBDF::by_internal_number()))
            if (Document one; read_card(head.id, one).ok() && chosen(one))
                found.push_back(std::move(one));
        return found;
    }
    std::optional<Document> any_document(const std::function<bool(const Document&)>& chosen)
    {
        const auto found = documents(chosen);
        // Draws only when there is something to draw from; an empty list answers with nothing.
        return found.empty() ? std::nullopt : std::optional(found[below(static_cast<int>(found.size()))]);
    }
    // stoi stops at the first character that isn't part of a whole number, so decimals are cut and
    // not rounded: 12,5 gives 12.
    static int whole(const Dec& figure) { return std::stoi(figure.text()); }
    // Leaves out descriptions and rows below zero, so the pieces of a row that passes can serve as
    // a limit for a throw.
    static bool has_goods(const Row& row)  // and no rebate
    {
        return !rules::is_description(row[DBRI::article]) && row[DBRI::quantity].sign() > 0;
    }
    static bool is_draft(const Document& document) { return !document.head[DBDF::confirmed]; }
    std::vector<std::int32_t> open_orders() const
    {
        std::vector<std::int32_t> open;
        for (const std::int32_t order : orders)
            if (!find_record(DBOR::by_internal_number(order))[DBOR::fully_evaded])
                open.push_back(order);
        return open;
    }

    std::int32_t save(RowSheet& sheet, const std::string& deed);
    void mistake_type(RowSheet& sheet, const char* type);
    void confirm_it(std::int32_t number);
    void play_any();
    // At the end the advances must be used up as well; meanwhile it is enough that no more was
    // taken than there was.
    enum class When { meanwhile, at_end };
    void check(When when);
    std::string all_documents() const;

    std::string told;
    std::mt19937 dice;
    Unattended desk;
    bool is_foreign = false, is_split = false;
    // Both lists go by number. An order is kept by its internal number, while a delivery is given
    // its DBOR::number and a sheet opens it by the id of its record; find_record leads from the
    // first to the others.
    std::vector<std::int32_t> advances, orders;
    // The sum of what order_goods() has typed. It isn't read back from the orders, as deposits
    // are, and no later deed types this field on an order again.
    Dec on_delivery;
    bool has_old_proposals = false;  // on drafts and notes, until they are opened or invoiced
    // The first allows one credit note for an invoice in a run. The second is set by deeds after
    // which a deposit may rightly stay unused, and keeps the last check from asking for exactly
    // nothing left. Once set, they stay so for the run.
    bool has_credited = false, may_leave_deposits = false;
    // Of each advance and VAT code, in euro
    std::map<std::pair<std::int32_t, std::string>, Dec> free;
    void add_free(const std::pair<std::int32_t, std::string>& advance, const Dec& amount)
    {
        // A key that isn't there yet starts as an empty figure, so the first amount needs no case
        // of its own.
        free[advance] = free[advance] + amount;
    }
    // Four cents either way, since each amount that is brought back into euro is rounded; without
    // a foreign currency it must be exact.
    Dec some_cents() const { return is_foreign ? Dec(4, 2) : Dec(); }  // that exchanges may lose
};

void PaidBefore::pay_advance()
{
    // Between 2 and 21 TAZ and at most 8 ZUC. use_up_advances() counts on this when it sells a
    // hundred of each.
    std::vector<Sold> goods {{"TAZ", 2 + below(20)}};
    if (below(2) == 0)
        goods.push_back({"ZUC", 1 + below(8)});
    // Dated the 9th, before the documents that take it off, which bear the 12th.
    const Document paid = confirmed(draft("FT", 9, hotel, goods));
    advances.push_back(paid.number());
    tell("advance " + std::to_string(paid.number()) + " of " + goods[0].quantity.text() + " TAZ"
        + (goods.size() > 1 ? ", " + goods[1].quantity.text() + " ZUC" : ""));
}

void PaidBefore::order_goods()
{
    OrderSheet<Selling> sheet(hotel);
    if (is_foreign) {
        EXPECT_EQ(sheet.type(DBOR::currency, "US"), 0);
    }
    if (is_split) {
        EXPECT_EQ(sheet.type(DBOR::reason, "FVSP"), 0);
    }
    // One to four MAC, and none, four or eight ZUC.
    const int grinders = 1 + below(4), sugar = below(3) * 4;
    sheet.order("MAC", grinders);
    if (sugar != 0)
        sheet.order("ZUC", sugar);
    if (below(3) == 0)
        sheet.order("TAZ", 1 + below(6));
    std::string named;
    if (below(3) == 0) {
        // One piece less than none at a price of 10 is a rebate. Its open quantity is below zero,
        // by which give_back() finds it later.
        sheet.order("TAZ", -1, 10);
        named = " less 10";
    }
    using namespace DBOR::COST;
    for (const auto& field : {ORN1, ORN2})
        if (!advances.empty() && below(3) != 0) {
            const std::int32_t advance = advances[below(static_cast<int>(advances.size()))];
            // The same advance may be drawn for both fields. The one refusal that is expected is
            // of an advance that is used up, and then the field is set back to none.
            const std::int32_t answer = sheet.choose(field, advance);
            EXPECT_TRUE(answer == 0 || answer == refusal::advance_used_up) << answer;
            if (answer == 0)
                named += " advance " + std::to_string(advance);
            else
                EXPECT_EQ(sheet.choose(field, 0), 0);
        }
    // What it names may be more than the goods are worth; a deposit is for the rest of them.
    Dec goods, prepaid;
    for (const Row& row : sheet.fields().rows())
        goods = goods + row[DBRO::quantity].at(row[DBRO::price]).euro;
    // Read from the card after the advances were chosen, for the card decides how much of each it
    // takes.
    for (const auto& amount : {ORM1, ORM2})
        prepaid = prepaid + sheet.fields()[amount].euro;
    // Pays half of the time, and nothing on a rest under 20 euro. The sum is drawn in cents up to
    // nine tenths of the whole euros: of a rest of 250,40 the limit is 250 times 90, so at most
    // 225,00 are paid, and something stays owed.
    const auto pay = [&](const auto& field) {
        const Dec rest = goods - prepaid;
        if (below(2) == 0 || rest.compare(Dec(20)) < 0)
            return Dec();
        const Dec paid = Dec(1 + below(whole(rest) * 90), 2);
        EXPECT_EQ(sheet.enter(field, euro(paid)), 0);
        prepaid = prepaid + paid;
        named += " paid " + paid.text();
        return paid;
    };
    // The deposit goes first and counts as prepaid, so the cash on delivery is drawn from what it
    // leaves.
    pay(DBOR::down_payment);
    on_delivery = on_delivery + pay(DBOR::cash_on_delivery);
    const auto order = sheet.save();
    EXPECT_EQ(confirm_order<Selling>(order.number()), 0);
    orders.push_back(order.head[DBOR::internal_number]);
    tell("order " + std::to_string(orders.back()) + " of " + std::to_string(grinders) + " MAC, "
        + std::to_string(sugar) + " ZUC" + named);
}

std::int32_t PaidBefore::save(RowSheet& sheet, const std::string& deed)
{
    // Each warning is answered with yes, so that the run can go on, but it is noted, and a single
    // one fails the test.
    std::string asked;
    const std::int32_t refused = sheet.card.check([&](std::int32_t warning) {
        asked += ' ' + std::to_string(warning);
        return true;
    });
    EXPECT_EQ(refused, 0);
    EXPECT_EQ(asked, "") << "nobody can answer this: " << deed;
    const Result saved = sheet.card.save();
    EXPECT_GT(saved, 0);
    tell(deed + " as " + std::to_string(saved.code));
    // A third is confirmed at once; the others stay drafts, for later deeds to correct, delete or
    // confirm.
    if (saved > 0 && below(3) == 0)
        confirm_it(saved);
    return saved;
}

// By a slip it was a credit note for a moment, and is as it was before.
void PaidBefore::mistake_type(RowSheet& sheet, const char* type)
{
    // One call in four makes the slip. Both types must be taken without a refusal; whether all is
    // as before shows in the next check.
    if (below(4) != 0)
        return;
    tell(std::string("for a moment no ") + type);
    EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(sheet.type(DBDF::type, type), 0);
}

void PaidBefore::confirm_it(std::int32_t number)
{
    Document document;
    ASSERT_GE(read_card(number, document), 0);
    // A document that has no rows stays a draft and isn't a failure.
    if (!document.rows.empty()) {
        tell("confirm " + std::to_string(number));
        EXPECT_EQ(confirm(document), newly_confirmed);
    }
}

void PaidBefore::deliver(std::int32_t number, Part part)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    RowSheet sheet(DBDF::code);
    // A pro forma comes only where a part is delivered, once in six; otherwise it is an invoice or
    // a delivery note, half and half.
    const char* const type = part == Part::some && below(6) == 0 ? "PF" : below(2) == 0 ? "FT" : "DT";
    // Compared through a string_view, since == between two plain pointers would compare addresses
    // and not letters.
    const bool is_announced = type == std::string_view("PF");
    may_leave_deposits |= is_announced;  // it may announce more than will be open
    // The type may be typed before the order is chosen or after it, and the amounts must come out
    // the same. A pro forma gets its type last.
    const bool type_first = !is_announced && below(2) == 0;
    if (type_first) {
        EXPECT_EQ(sheet.type(DBDF::type, type), 0);
    }
    EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    if (!is_foreign) {  // else the order brings its currency
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
    }
    EXPECT_EQ(sheet.choose(DBDF::FM01::BOND, order[DBOR::number]), 0);
    // Once in four a second order goes on the same document. The list has at least the order that
    // is being delivered, as callers of this part take it from there; if that one is drawn, no
    // second order is added.
    if (const auto open = open_orders(); part == Part::some && !is_announced && below(4) == 0)
        if (const std::int32_t other = open[below(static_cast<int>(open.size()))]; other != number) {
            tell("with all of " + std::to_string(other));
            may_leave_deposits = true;  // the advances of the one may pay for the goods of the other
            EXPECT_EQ(
                sheet.choose(DBDF::FM01::BOND, find_record(DBOR::by_internal_number(other))[DBOR::number]),
                0);
        }
    if (!type_first) {
        EXPECT_EQ(sheet.type(DBDF::type, type), 0);
    }
    if (!is_announced)
        mistake_type(sheet, type);
    std::string deed = "deliver " + std::to_string(number) + " by " + type;
    // Only rows of the first order get another quantity; the second one goes as a whole.
    for (Row& row : sheet.fields().rows())
        if (part == Part::some && row[DBRI::order] == number && has_goods(row)) {
            const int most = whole(rules::pieces_of(row.record<DBRI::Stored>()));
            // Once in five two more than are open, else between one and all: with 3 open it is 5,
            // or 1 to 3.
            const int pieces = below(5) == 0 ? most + 2 : 1 + below(most);
            may_leave_deposits |= pieces > most;
            deed += ' ' + std::string(row[DBRI::article]) + ' ' + std::to_string(pieces);
            EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(pieces)), 0);
        }
    const std::int32_t saved = save(sheet, deed);
    // Three of four pro formas are invoiced at once from a copy, which gets a date and a type of
    // its own. The pro forma itself stays, and check() passes over it.
    if (is_announced && below(4) != 0) {
        EXPECT_GE(sheet.card.show(saved), 0);
        sheet.card.start_copy();
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        save(sheet, "invoice it");
    }
}

void PaidBefore::deliver_in_batch(Part part)
{
    std::vector<Record<DBOR::Stored>> heads;
    // A deque that grows at its end leaves references to its elements valid, where a vector might
    // move them. heads can be a vector, as it is filled before the loop takes references to it.
    std::deque<Record<DBRO::Stored>> rows;
    std::vector<std::vector<RowToEvade>> deliveries;
    // Not thrown but fixed for the whole run: an even seed puts all orders of a batch into one
    // delivery, an odd one gives each its own.
    const bool go_together = GetParam() % 2 == 0;
    for (const std::int32_t number : open_orders())
        heads.emplace_back(find_record(DBOR::by_internal_number(number)).bytes());
    const char* const type = below(2) == 0 ? "FT" : "DT";
    std::string deed = std::string(go_together ? "one batch by " : "batch by ") + type;
    for (auto& head : heads) {
        head.set(DBOR::evasion_type, type).set(DBOR::evasion, DBOR::into_document);
        std::vector<RowToEvade> wanted;
        bool has_left = false;
        for (const auto& found : scan(DBRO::by_head(head[DBOR::internal_number]))) {
            // Descriptions have nothing to deliver, and rows with nothing open are done.
            if (rules::is_description(found[DBRO::article])
                || rules::open_pieces<rules::CustomerOrders>(found).sign() == 0)
                continue;
            const auto& row = rows.emplace_back(found.bytes());
            const int open = whole(rules::open_pieces<rules::CustomerOrders>(row));
            // A rebate, with less than nothing open, goes whole. Of goods any number may go, none
            // included: with 3 open the throw gives 0 to 3.
            const int pieces = part == Part::all || open < 0 ? open : below(open + 1);
            // Only goods count here, so an order of which nothing but a rebate would go isn't
            // delivered.
            has_left |= pieces > 0;
            if (pieces != 0)
                wanted.push_back({head, row, rules::RowQuantity(pieces)});
            deed += ' ' + std::string(row[DBRO::article]) + ' ' + std::to_string(pieces);
        }
        // The first order that has goods opens the delivery, and the later ones add their rows to
        // it.
        if (has_left && go_together && !deliveries.empty()) {
            deliveries[0].insert(deliveries[0].end(), wanted.begin(), wanted.end());
            may_leave_deposits = true;  // as where a card takes two orders
        } else if (has_left) {
            deliveries.push_back(wanted);
        }
    }
    for (const auto& delivery : deliveries)
        EXPECT_EQ(Genera_doc(delivery, {march(12)}), 0);
    tell(deed);
}

void PaidBefore::correct_draft()
{
    const auto draft = any_document(is_draft);
    if (!draft)
        return;
    RowSheet sheet(DBDF::code);
    sheet.edit(draft->number());
    std::string deed = "correct " + std::to_string(draft->number());
    // A pro forma is turned into an invoice before its rows are touched.
    if (kind_of(draft->head) == DocumentKind::pro_forma) {
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        deed += " as FT";
    }
    for (Row& row : sheet.fields().rows())
        if (has_goods(row) && below(2) == 0) {
            const int before = whole(rules::pieces_of(row.record<DBRI::Stored>()));
            // Never more than the row has now, so a correction of quantities alone can't exceed
            // the order anew.
            const int pieces = 1 + below(before);
            deed += ' ' + std::string(row[DBRI::article]) + ' ' + std::to_string(pieces);
            EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(pieces)), 0);
        }
    if (below(4) == 0) {
        may_leave_deposits = true;  // these goods may go again once others have left them the deposit
        deed += " and 3 TAZ more";
        EXPECT_EQ(sheet.enter(sheet.add(DBRI::article, "TAZ"), DBRI::quantity, rules::RowQuantity(3)), 0);
    }
    // The type drawn may be the one that the draft has already.
    if (below(4) == 0) {
        const char* const type = below(2) == 0 ? "FT" : "DT";
        deed += std::string(" as ") + type;
        EXPECT_EQ(sheet.type(DBDF::type, type), 0);
        mistake_type(sheet, type);
    }
    save(sheet, deed);
}

void PaidBefore::delete_draft()
{
    if (const auto draft = any_document(is_draft)) {
        tell("delete " + std::to_string(draft->number()));
        // Nothing is noted for the check: what the draft had taken is free again, simply because
        // the draft is no longer among the documents that are counted.
        EXPECT_EQ(ZRTDeleteArc(DBDF::code, draft->number()), 0);
    }
}

void PaidBefore::confirm_draft()
{
    if (const auto draft = any_document(is_draft))
        confirm_it(draft->number());
}

void PaidBefore::invoice_notes()
{
    // Confirmed notes that no invoice has taken yet, all of them at once.
    const auto notes = documents([](const Document& one) {
        return one.head[DBDF::confirmed] && kind_of(one.head) == DocumentKind::delivery_note
            && !is_invoiced(one.head);
    });
    if (notes.empty())
        return;
    tell("invoice " + std::to_string(notes.size()) + " notes");
    has_old_proposals |= !documents([](const Document& one) {
        return is_draft(one) && kind_of(one.head) == DocumentKind::delivery_note;
    }).empty();  // these have asked for nothing, and so don't count
    invoiced(notes, march(12));
}

void PaidBefore::credit_invoice()
{
    // Invoices of the advances themselves are left alone, for check() takes them as the source of
    // what is free.
    const auto invoice = any_document([&](const Document& one) {
        return one.head[DBDF::confirmed] && kind_of(one.head) == DocumentKind::invoice
            && std::ranges::count(advances, one.number()) == 0;
    });
    if (!invoice || has_credited)
        return;
    has_credited = may_leave_deposits = true;  // the advance that is free again comes before them
    tell("credit " + std::to_string(invoice->number()));
    RowSheet sheet(DBDF::code);
    ASSERT_GE(sheet.card.show(invoice->number()), 0);
    // The credit note begins as a copy of the invoice, and becomes one only when its type is typed
    // over.
    sheet.card.start_copy();
    ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    // Here warnings are let pass, unlike in save(), which fails on any.
    ASSERT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    const Result saved = sheet.card.save();
    ASSERT_GT(saved, 0);
    confirm_it(saved);
}

// What an order takes off its goods comes in a credit note of its own, whose type is typed at any moment.
void PaidBefore::give_back(std::int32_t number)
{
    // An order without a rebate that is still open has nothing to give back, and the deed is
    // skipped.
    bool has_returns = false;
    for (const auto& row : scan(DBRO::by_head(number)))
        has_returns |= rules::open_pieces<rules::CustomerOrders>(row).sign() < 0;
    if (!has_returns)
        return;
    tell("give back of " + std::to_string(number));
    RowSheet sheet(DBDF::code);
    EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    // Typed before the order in half of the runs, so that the order comes to a card which is a
    // credit note already, and else to one that isn't yet.
    if (below(2) == 0) {
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    }
    if (!is_foreign) {
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
    }
    EXPECT_EQ(sheet.choose(DBDF::FM01::BOND, find_record(DBOR::by_internal_number(number))[DBOR::number]), 0);
    EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);  // an order that brings the whole head wants another
    if (below(2) == 0) {
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    }
    Rows& rows = sheet.fields().rows();
    // From the last row to the first, because removing one moves up those behind it. Goods go, and
    // what the order takes off them stays.
    for (int place = rows.count(); place > 0; --place)
        if (ordered_sign(rows[place].record<DBRI::Stored>()) > 0)
            rows.remove(rows[place]);
    rows.settle();
    // Saved and opened again, so that the change of type below is tried on a stored card as well
    // as on the new one above.
    sheet.edit(sheet.save());
    if (below(2) == 0) {
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    }
    confirm_it(sheet.save());
}

void PaidBefore::change_rate()
{
    // Orders in euro don't depend on the rate, so nothing is thrown either.
    if (!is_foreign)
        return;
    constexpr const char* rates[] = {"1,25", "1,6", "1,5", "1,1"};
    const char* const rate = rates[below(4)];
    set_rate(rate);
    may_leave_deposits = true;  // an advance may be worth more now
    tell(std::string("rate ") + rate);
}

void PaidBefore::correct_note()
{
    const auto note = any_document([](const Document& one) {
        // A confirmed note can still be corrected as long as it isn't invoiced.
        return kind_of(one.head) == DocumentKind::delivery_note && !is_draft(one) && !is_invoiced(one.head);
    });
    if (!note)
        return;
    RowSheet sheet(DBDF::code);
    sheet.edit(note->number());
    std::string deed = "correct note " + std::to_string(note->number());
    for (Row& row : sheet.fields().rows())
        if (has_goods(row)) {
            const int pieces = 1 + below(whole(rules::pieces_of(row.record<DBRI::Stored>())));
            deed += ' ' + std::string(row[DBRI::article]) + ' ' + std::to_string(pieces);
            EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(pieces)), 0);
        }
    tell(deed);
    sheet.save();
}

// Somebody has typed another deposit than the customer had paid, or the advance of another order.
void PaidBefore::correct_order()
{
    const std::int32_t number = orders[below(static_cast<int>(orders.size()))];
    // Looks for a confirmed document other than a delivery note with rows of this order. Once
    // there is one, the order stays as it is, since its deposit or advance may have been taken off
    // there.
    const auto has_asked = [&](const Document& one) {
        return kind_of(one.head) != DocumentKind::delivery_note && !is_draft(one)
            && std::ranges::any_of(one.rows, [&](const auto& row) { return row[DBRI::order] == number; });
    };
    if (!documents(has_asked).empty())
        return;
    has_old_proposals = true;
    RowSheet sheet(DBOR::code);
    sheet.edit(find_record(DBOR::by_internal_number(number)).id);
    std::string deed = "correct order " + std::to_string(number);
    if (below(2) == 0) {
        using namespace DBOR::COST;
        // One in three chooses none. Each run pays an advance before anything else, so the list is
        // never empty here.
        const std::int32_t advance = below(3) == 0 ? 0 : advances[below(static_cast<int>(advances.size()))];
        const std::int32_t answer = sheet.choose(ORN1, advance);
        EXPECT_TRUE(answer == 0 || answer == refusal::advance_used_up) << answer;
        deed += " advance " + std::to_string(answer == 0 ? advance : 0);
        if (answer != 0) {
            EXPECT_EQ(sheet.choose(ORN1, 0), 0);
        }
    }
    // What a deposit may still pay: the goods less the cash on delivery and both advances. With
    // goods of 300, 100 on delivery and 150 of advances the rest is 50, and at most 45 are typed.
    // With 250 of advances it is -50, so there is no deposit, and cash on delivery may stay
    // uncollected.
    Dec rest = -sheet.fields()[DBOR::cash_on_delivery].euro;
    for (const auto& amount : {DBOR::COST::ORM1, DBOR::COST::ORM2})
        rest = rest - sheet.fields()[amount].euro;
    for (const Row& row : sheet.fields().rows())
        rest = rest + row[DBRO::quantity].at(row[DBRO::price]).euro;
    may_leave_deposits |= rest.sign() < 0;  // the advance pays for what was to be collected on delivery
    const Dec paid = below(3) == 0 || rest.compare(Dec(20)) < 0 ? Dec() : Dec(1 + below(whole(rest) * 90), 2);
    deed += " paid " + paid.text();
    EXPECT_EQ(sheet.enter(DBOR::down_payment, euro(paid)), 0);
    tell(deed);
    sheet.save();
}

// So many goods without an order that nothing is left.
void PaidBefore::use_up_advances()
{
    // Relies on what the last check() has counted in free, so one must have run since the last
    // deed.
    for (const std::int32_t advance : advances) {
        // Counts the VAT codes of which more is left than exchanges may lose.
        const auto codes = std::ranges::count_if(free, [&](const auto& one) {
            return one.first.first == advance && one.second.compare(some_cents()) > 0;
        });
        if (codes == 0)
            continue;
        RowSheet sheet(DBDF::code);
        EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
        // A hundred of each is more than any advance was paid for, which had at most 21 TAZ and 8
        // ZUC.
        for (const char* article : {"TAZ", "ZUC"}) {
            Row& row = sheet.add(DBRI::article, std::string(article));
            EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(100)), 0);
        }
        EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, advance), 0);
        // Each of the two fields takes the advance for one VAT code, so the same advance is chosen
        // again when two are left.
        if (codes > 1) {
            EXPECT_EQ(sheet.choose(DBDF::COST::DFN2, advance), 0);
        }
        save(sheet, "use up " + std::to_string(advance));
    }
}

// Of each document what it is worth, and what it takes off.
std::string PaidBefore::all_documents() const
{
    std::string all;
    for (const Document& one : documents([](const Document&) { return true; })) {
        all += "  " + std::to_string(one.number()) + ' ' + one.head[DBDF::type] + " at "
            + one.head[DBDF::exchange_rate].text() + ' ' + one.head[DBDF::total].euro.text() + " deposit "
            + one.head[DBDF::down_payment].euro.text() + " on delivery "
            + one.head[DBDF::cash_on_delivery].euro.text();
        for (const auto& slot : DBDF::advance)
            if (const auto advance = one.head[slot]; !advance.blank(DBDF::Advance::document))
                all += " advance " + std::to_string(advance[DBDF::Advance::document]) + '/'
                    + advance[DBDF::Advance::vat_code] + ' ' + advance[DBDF::Advance::taxable].euro.text();
        all += '\n';
    }
    return all;
}

void PaidBefore::check(When when)
{
    using namespace DBDF::Advance;
    // Counted anew each time: invoices of advances add to it, documents that name them take from
    // it, and credit notes give back.
    free.clear();
    Dec deposits_left, cash_left = on_delivery;
    // Read from the orders as they stand, so a deposit that was corrected counts with its new
    // amount.
    for (const std::int32_t order : orders)
        deposits_left = deposits_left + find_record(DBOR::by_internal_number(order))[DBOR::down_payment].euro;
    for (const Document& document : documents([](const Document&) { return true; })) {
        const auto& head = document.head;
        rules::Totals totals;
        ASSERT_EQ(totals_of(document, totals), 0);
        // An advance adds what it is worth under each VAT code and takes nothing off, so the rest
        // of the loop isn't for it.
        if (std::ranges::count(advances, document.number()) > 0) {
            for (const auto& line : totals.summary.lines)
                add_free({document.number(), line.vat_code.code}, line.taxable.euro);
            continue;
        }
        const DocumentKind kind = kind_of(head);
        if (kind == DocumentKind::pro_forma)
            continue;
        const bool is_credit = kind == DocumentKind::credit_note;
        const bool is_note = kind == DocumentKind::delivery_note;
        if (is_credit && std::ranges::any_of(document.rows, has_ordered_goods<Record<DBRI::Stored>>)) {
            EXPECT_TRUE(head.blank(DBDF::down_payment) && head.blank(DBDF::cash_on_delivery)
                && head[DBDF::advance[0]].blank(taxable))
                << "the goods of its order have it all: " << document.number();
        }
        // An invoice that is marked as moved elsewhere doesn't count its cash on delivery; a note
        // does, also when it is invoiced. So the same cash isn't taken twice.
        if (!is_credit && (is_note || !head[DBDF::moved_elsewhere]))
            cash_left = cash_left - head[DBDF::cash_on_delivery].euro;
        // What the customer still has to pay. Below zero, more would have been taken off than the
        // document is worth.
        const Dec asked = totals.owed.euro - head[DBDF::down_payment].euro
            - (is_note || !head[DBDF::moved_elsewhere] ? head[DBDF::cash_on_delivery].euro : Dec());
        const bool has_rebate = std::ranges::any_of(  // that no advance with another VAT code makes up for
            totals.summary.lines, [](const auto& line) { return line.taxable.euro.sign() < 0; });
        EXPECT_TRUE(has_rebate || asked.sign() >= 0) << "document " << document.number();
        // An invoiced note is counted through its invoice, and a credit note gives nothing back
        // while it is a draft. Both are passed over only here, after the tests above, which hold
        // for them too.
        if ((is_note && is_invoiced(head)) || (is_credit && is_draft(document)))
            continue;
        if (!is_credit)
            deposits_left = deposits_left - head[DBDF::down_payment].euro;
        const Dec rate = head.blank(DBDF::currency) ? Dec(1) : head[DBDF::exchange_rate];
        for (const auto& slot : DBDF::advance) {
            const auto advance = head[slot];
            const std::string code = advance[vat_code];
            // The amount stands in the currency of the document, and dividing by the rate brings
            // it back to euro: 100 dollars at 1,25 are 80 euro. Rounding to two decimals is what
            // some_cents() allows for.
            const Dec taken = advance[taxable].euro.over(rate.widened(6), 2);
            // Except on a note, an advance counts only where the totals have a line with its VAT
            // code.
            if (advance[DBDF::Advance::document] != 0 && (is_note || totals.summary.line_of(code)))
                add_free({advance[DBDF::Advance::document], code}, is_credit ? taken : -taken);
        }
    }
    // Documents from before a correction may still show too much. At the end they are compared all
    // the same, for by then the drafts have been confirmed and the notes invoiced. free is filled
    // in either case.
    if (has_old_proposals && when == When::meanwhile)
        return;
    for (const auto& [advance, left] : free) {
        // Less than nothing left means that an advance came off more than once.
        EXPECT_GE(left.compare(-some_cents()), 0) << advance.first << '/' << advance.second;
        if (when == When::at_end) {
            EXPECT_LE(left.compare(some_cents()), 0) << advance.first << '/' << advance.second;
        }
    }
    EXPECT_GE(deposits_left.sign(), 0);
    EXPECT_GE(cash_left.sign(), 0);
    // Only a run in which no deed may leave a deposit must come out at exactly nothing.
    if (when == When::at_end && !may_leave_deposits) {
        EXPECT_EQ(deposits_left, 0);
        EXPECT_EQ(cash_left, 0);
    }
}

void PaidBefore::play_any()
{
    const auto open = open_orders();
    // Ten of the fourteen throws have a deed of their own; the other four deliver, so that
    // deliveries are the most frequent.
    switch (below(14)) {
    case 0:
        deliver_in_batch(Part::some);
        break;
    case 1:
        correct_draft();
        break;
    case 2:
        delete_draft();
        break;
    case 3:
        confirm_draft();
        break;
    case 4:
        invoice_notes();
        break;
    case 5:
        credit_invoice();
        break;
    case 6:
        change_rate();
        break;
    case 7:
        correct_note();
        break;
    case 8:
        correct_order();
        break;
    case 9:
        give_back(orders[below(static_cast<int>(orders.size()))]);
        break;
    default:
        if (!open.empty())
            deliver(open[below(static_cast<int>(open.size()))], Part::some);
    }
}

}

TEST_P(PaidBefore, comes_off_once_whatever_the_order_of_events)
{
    // Advances come first, because orders choose among them and correct_order() needs at least
    // one.
    for (int i = 1 + below(2); i > 0; --i)
        pay_advance();
    for (int i = 1 + below(3); i > 0; --i)
        order_goods();
    // Three to ten deeds with a check after each. The loop stops at the first failure, so what was
    // told ends with the deed that caused it.
    for (int i = 3 + below(8); i > 0 && !HasFailure(); --i) {
        play_any();
        check(When::meanwhile);
    }
    // What is still open is delivered whole, then drafts are confirmed and notes invoiced, in this
    // order, since only confirmed notes can be invoiced.
    for (const std::int32_t order : open_orders())
        deliver(order, Part::all);
    for (const Document& draft : documents(is_draft))
        confirm_it(draft.number());
    invoice_notes();
    // Also counts what is left in free, by which use_up_advances() picks the advances to spend.
    check(When::meanwhile);
    use_up_advances();
    check(When::at_end);
    if (HasFailure())
        ADD_FAILURE() << told << all_documents();
}

INSTANTIATE_TEST_SUITE_P(Seeds, PaidBefore, seeds(24));
// What one invoice of notes leaves goes to the next one, which has another rate.
INSTANTIATE_TEST_SUITE_P(OtherRate, PaidBefore, testing::Values(597U));

}
