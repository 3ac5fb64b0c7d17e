// Goods that a document delivers of orders.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/open_orders.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/figures_as_ordered.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/ordered_instead.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/account_code.h"
#include "rules/evasion.h"

namespace norvo {

// The names come in the sequence of the archive's columns, not in that of the differences, and a
// field without a column there goes unnamed. Names and the sentence for stands_alone are there
// only if they apply; the last sentence closes the question in every case.
static std::string in_words(const Differences& differences, const archinfo& archive)
{
    std::string names;
    for (const IndexColumn& column : fill_desclist_from_card(archive)) {
        if (std::ranges::count(differences.fields, column.item.id, &Field::id) > 0)
            add_to_list(names, column.title);
    }
    return (names.empty() ? "" : MGetString(text_id::ORDF, {names}) + " ")
        + (differences.stands_alone ? MGetString(text_id::ORGO) + " " : "") + MGetString(text_id::ODF2);
}

// A document has one of each for all its goods: another order's go to another town, or cost something else.
static bool suit_two_documents(const Differences& differences)
{
    constexpr Field of_all_goods[] = {DBDF::destination, DBDF::discount, DBDF::payment, DBDF::currency};
    return std::ranges::any_of(differences.fields,
        [&](const Field& field) { return std::ranges::count(of_all_goods, field.id, &Field::id) > 0; });
}

// A head without customer becomes the order's.
bool DocumentCard::agrees_with(OrderHead order)
{
    // The head becomes the order's, so there is nothing left to compare. Just the tax numbers can
    // still refuse the order: a warning is shown, and the answer 1 means no.
    if (head.blank(DBDF::party)) {
        take_head_of(order);
        head_taken();
        const Result warning = check_tax_numbers(trade);
        return warning.ok() || formalert(warning) != 1;
    }
    // Without goods the head is still free to follow the order. References are changed from those
    // of the order that left, or in a copy from those of the original's orders. Currency, terms
    // and places follow only while the document isn't final.
    if (!has_goods()) {
        const auto former = find_record(DBOR::by_internal_number(order_that_left));
        if (former) {
            follow_references(former, order, head);
            // A rate that is no longer the one noted when the order left was changed since, and
            // stays. With 1,10 noted and 1,10 in the head the next order's rate is taken; with
            // 1,12 in the head it isn't.
            if (!head.blank(DBDF::exchange_rate) && head[DBDF::exchange_rate] == rate_that_left)
                take_agreed_rate(order, head);
            take_head_as_it_is();  // what is typed there is in that currency already
        } else if (copied) {       // with the references of the original's first order
            for (const std::int32_t number : orders_of(original))
                refer_to(order[DBOR::internal_number], number);
        }
        if (!is_final()) {
            // The new currency goes through change_head before the agreed terms are written, so
            // that these come after whatever it does to the typed figures.
            if (take_agreed_currency(order, head)) {
                show_head();
                change_head({});  // what is typed there
            }
            take_agreed_terms(order, head);
            take_places(order, former, head);
        }
        take_references(order, head);
        show_head();
        change_head({});
    }
    // An order of another party passes without a question if that party is this document's
    // destination. Otherwise the alert decides, and an answer above zero refuses. Either way the
    // terms below aren't compared.
    if (head[DBDF::party] != order[DBOR::party])
        return head[DBDF::destination] == order[DBOR::party]
            || alert_at_field(warning::order_of_another) <= 0;
    Differences differences = check_congruenza(order, head);
    // That an order wants a document of its own matters only if there are goods it would have to
    // share this one with.
    differences.stands_alone &= has_goods();
    // It keeps those of its first order.
    const auto orders = orders_of_goods();
    const bool is_here = std::ranges::count(orders, order[DBOR::internal_number]) > 0;
    const bool joins_goods = has_goods() && !is_here;
    if (joins_goods) {
        // While no order's goods are here, a blank expense is no difference: add_order fills it
        // with the order's amount. Once there are goods of an order, a blank one that the next
        // order would charge counts too.
        for (const auto& [expense, amount] : ordered_expenses(order, head))
            if (head[expense] != amount && !(orders.empty() && head.blank(expense)))
                differences.fields.push_back(expense);
        if (goes_elsewhere(order, head))
            differences.fields.push_back(DBDF::destination);
    }
    if (!is_here && has_other_rate(order, head))
        differences.fields.push_back(DBDF::exchange_rate);
    if (differences.fields.empty() && !differences.stands_alone)
        return true;
    const std::string question = in_words(differences, *archive);
    const bool costs_other_money = std::ranges::count(differences.fields, DBDF::currency.id, &Field::id) > 0;
    // Another currency, or goods that would suit two documents, get the question with its own
    // button. Lesser differences get GenericAlert, where 0 is the yes. So another payment is asked
    // the first way when a second order joins, and the second way when the order is here already.
    return costs_other_money || (joins_goods && suit_two_documents(differences))
        ? agreed(question, "&Continua")
        : GenericAlert(question, 1, id("fmwa")) == 0;
}

// But for the number that a new one only proposes.
void DocumentCard::take_head_of(const Document& document)
{
    const std::int32_t proposed = head[DBDF::internal_number];
    head.assign(document.head);
    head.set(DBDF::internal_number, proposed);
}

// The order names the type of its document, unless a person has chosen one.
void DocumentCard::take_head_of(OrderHead order)
{
    // The type is emptied in a copy, so that dbor2fmdf has none to hand on and the order that the
    // caller holds stays as it is.
    Record<DBOR::Stored> ordered(order.bytes());
    if (has_typed_type)
        ordered.set(DBOR::evasion_type, "");
    dbor2fmdf(ordered, head);
}

// To be run after the head has been replaced as a whole: when an order's comes in, and again when
// the former one is put back because the order was refused.
void DocumentCard::head_taken()
{
    show_kind();
    party_taken();
}

// Rows of text don't count, so a document with nothing but notes is still free to take an order's
// head.
bool DocumentCard::has_goods() const
{
    bool any = false;
    for (const Row& row : rows())
        any |= is_article(trade_row(row));
    return any;
}

// Each order comes once, in the sequence of the rows: rows of 7, 9 and 7 give 7, 9. Other methods
// rely on this, as they take the front for the document's first order.
std::vector<std::int32_t> DocumentCard::orders_of_goods() const
{
    std::vector<std::int32_t> numbers;
    for (const Row& row : rows())
        if (has_ordered_goods(row) && std::ranges::count(numbers, row[DBRI::order]) == 0)
            numbers.push_back(row[DBRI::order]);
    return numbers;
}

// An order that the archive no longer finds is left out, so there may be fewer here than in
// orders_of_goods. The records are copies.
std::vector<Record<DBOR::Stored>> DocumentCard::delivered_orders() const
{
    std::vector<Record<DBOR::Stored>> orders;
    for (const std::int32_t number : orders_of_goods())
        if (const auto order = find_record(DBOR::by_internal_number(number)))
            orders.emplace_back(order.bytes());
    return orders;
}

// Empty when the rates agree, so that a caller can put it before other words or test whether there
// is anything to tell.
static std::string about_other_rate(OrderHead order, DocumentHead head)
{
    return !has_other_rate(order, head) ? ""
                                        : "Il cambio resta " + figure_in_words(head[DBDF::exchange_rate])
            + " (ordine " + reference_of(order) + ": " + figure_in_words(order[DBOR::exchange_rate]) + "). ";
}

// What was paid for an order comes with its goods, and goes with the last of them: the order has it for its
// next document. So do its expenses. What was typed stays.
void DocumentCard::leave_payments_to_orders()
{
    // The former list is kept while the new one takes its place, and the two are compared: if 7, 9
    // were here and now 9 is, order 7 has left. A second call without a change finds nothing lost
    // and tells nothing.
    const auto before = std::exchange(orders_here, orders_of_goods());
    const bool has_payments = kind_of(head) != rules::DocumentKind::credit_note;
    bool has_lost_some = false;
    std::string told;
    for (const std::int32_t number : before) {
        if (std::ranges::count(orders_here, number) > 0)
            continue;
        has_lost_some = true;
        const auto order = find_record(DBOR::by_internal_number(number));
        if (order[DBOR::exchange_rate] == head[DBDF::exchange_rate])
            rate_that_left = head[DBDF::exchange_rate];
        if (order && has_payments)
            told += leave_payments_to(order);
    }
    if (!has_lost_some)
        return;
    if (has_payments)
        follow_expenses(before);
    // This is the former first order, which may still be here. If 7, 9 loses 9, then 7 stays first
    // and the references with it; if it loses 7, they pass to 9. With no order left, the number
    // waits for agrees_with, which changes the references when the next one comes.
    order_that_left = before.front();
    if (!orders_here.empty() && std::ranges::count(orders_here, order_that_left) == 0) {
        refer_to(orders_here.front(), order_that_left);
        told.insert(0, about_other_rate(find_record(DBOR::by_internal_number(orders_here.front())), head));
    }
    if (!told.empty())
        tell(told);
}

// A document has the references of its first order.
void DocumentCard::refer_to(std::int32_t number, std::int32_t former_number)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    const auto former = find_record(DBOR::by_internal_number(former_number));
    if (order && former)
        follow_references(former, order, head);
}

// Cuts the row down to what its order has open, and answers whether anything is open. With 6 open,
// a row of 10 pieces becomes 6 and a row of 4 stays. With nothing open the row is left as it is
// and the answer is false. A row without an order passes.
bool DocumentCard::limit_to_order(stored::Place agreed)
{
    RecordRef<DBRI::Stored> row(agreed);
    if (row[DBRI::order] == 0)
        return true;
    const rules::Dec open = still_open(ordered_row(row));
    const rules::Dec left = takes_back() ? -open : open, pieces = rules::pieces_of(row);
    // Amounts are compared without their sign, but only if both have the same one, so a row of -10
    // with -6 left becomes -6.
    if (left.sign() == pieces.sign() && left.absolute().compare(pieces.absolute()) < 0) {
        // The ratio of quantity to pieces is read before either is changed: 2 boxes that hold 24
        // pieces, cut to 12, become 1 box.
        const rules::RowUnit unit {row[DBRI::quantity], row[DBRI::fiscal_quantity]};
        row.set(DBRI::quantity, unit.holding(left)).set(DBRI::fiscal_quantity, left);
    }
    return open.sign() != 0;
}

// Looks in the former row's order for the article that takes its place, and gives back the bytes
// of a ready row; the rows themselves aren't touched. An empty answer means that there is none, or
// that this isn't the case for it: no window, another customer's order, goods taken back, orders
// refused or a rate lacking.
std::vector<std::byte> DocumentCard::ordered_instead(stored::Place before, const Article& article)
{
    const RecordRef<DBRI::Stored> former(before);
    const auto order = find_record(DBOR::by_internal_number(former[DBRI::order]));
    if (!window || !order || order[DBOR::party] != head[DBDF::party] || takes_back() || may_take_orders()
        || lacks_rate(head))
        return {};
    const auto instead = find_ordered_instead<rules::CustomerOrders>(order[DBOR::internal_number], article,
        {former[DBRI::unit], rules::pieces_of(former)}, [this](const auto& row) { return still_open(row); });
    if (!instead)
        return {};
    // The row is first made on the order's terms, then price and discount are turned into the unit
    // that was found. Unit, quantity, price and discount are set together, as each has a meaning
    // only beside the others.
    auto made = row_in_document(instead->row, instead->ordered, order, trade);
    const rules::UnitTerms terms = instead->in_unit({made[DBRI::price], made[DBRI::discount]});
    made.set(DBRI::unit, instead->unit)
        .set(DBRI::quantity, instead->quantity)
        .set(DBRI::price, terms.price)
        .set(DBRI::discount, terms.discount);
    tell(article[DBMG::MGCD] + " viene dall'ordine " + reference_of(order));
    return {made.bytes().begin(), made.bytes().end()};
}

void DocumentCard::agreed_row_is_back(const Row& row)
{
    const std::int32_t number = row[DBRI::order];
    const auto order = find_record(DBOR::by_internal_number(number));
    if (!order)
        return;
    aggiorna_sip_dopo_dfsc(trade);
    follow_orders();
    // An order that is still in orders_here never lost its last goods, so its references and
    // payments are in place. What follows is for one that had left.
    if (std::ranges::count(orders_here, number) > 0)
        return;
    // The references return only if the order is the document's first again; as a second one it
    // has none to give.
    if (!orders_here.empty() && orders_of_goods().front() == number)
        refer_to(number, orders_here.front());
    // The document as it was before the order's goods came back, for take_payments_of to start
    // from: a copy without these rows, whose head gets the expenses reckoned anew.
    Document without = typed_document();
    std::erase_if(without.rows, [number](const auto& held) { return held[DBRI::order] == number; });
    const auto ordered = expenses_by(orders_of_goods(), head);
    for (auto& [expense, amount] : followed_expenses) {
        if (head[expense] != amount)
            continue;  // typed since
        amount = std::ranges::find(ordered, expense.id, [](const auto& one) { return one.field.id; })->amount;
        without.head.set(expense, amount);
    }
    take_payments_of(order, without);
    show_head();
    tell("L'ordine " + reference_of(order) + " ha di nuovo la sua merce qui.");
}

// Before anything follows from what the card had when it was saved.
bool DocumentCard::take_corrected_orders()
{
    // The flag is set by the same step that reads it, so the correction is tried once, and a later
    // call answers false even if the first found nothing. A new card returns before it touches the
    // flag.
    if (card->is_new() || std::exchange(has_corrected_orders, true))
        return false;
    Document document = typed_document();
    if (!follow_corrected_orders(document))
        return false;
    take_head_of(document);
    return true;
}

// ---- What colleagues take meanwhile

std::span<const Record<DBRI::Stored>> DocumentCard::taken_before() const
{
    // What counts is the kind that was stored, not the one now on the card: a pro forma that
    // becomes an invoice took nothing before, so its rows count in full.
    if (kind_of(stored.head) == rules::DocumentKind::pro_forma)
        return {};
    return stored.rows;
}

// What saving would change for the orders, by order and order row: the card's rows count as plus,
// the stored ones as minus. With 10 stored, 12 on the card give 2, 7 give -3, and a removed row
// gives -10. follow_orders, orders_are_short and the search for goods taken beyond an order all
// start from this.
TakenOrders::Parts DocumentCard::unsaved_of_orders() const
{
    TakenOrders::Parts parts;
    const rules::DocumentKind kind = kind_of(head);
    if (kind == rules::DocumentKind::pro_forma || head[DBDF::moved_elsewhere])
        return parts;
    // The head comes with the row because the kind may have changed since it was stored: each side
    // gets its sign from its own head, and the pieces of a credit note are turned round.
    const auto count = [&](DocumentHead of, RecordView<DBRI::Stored> row, int sign) {
        const bool takes_back = kind_of(of) == rules::DocumentKind::credit_note;
        if (!has_ordered_goods(row))
            return;
        // The entry is made even if plus and minus then cancel out. Orders without a change are
        // thus in the answer too, with zero, and follow_orders reads their prepayments.
        rules::Dec& part = parts[{row[DBRI::order], row[DBRI::order_row]}];
        const rules::Dec pieces = TakenOrders::part_at(
            row[DBRI::order_row], takes_back ? -rules::pieces_of(row) : rules::pieces_of(row));
        part = sign > 0 ? part + pieces : part - pieces;
    };
    for (const Row& row : rows())
        count(head, row.record<DBRI::Stored>(), 1);
    for (const auto& row : taken_before())
        count(stored.head, row, -1);
    return parts;
}

// To be called after rows have changed. The counts are handed on anew each time, but the
// prepayments of an order are read just the first time it turns up; later calls keep what is
// there.
void DocumentCard::follow_orders()
{
    const TakenOrders::Parts parts = unsaved_of_orders();
    taken_orders.follow(parts);
    for (const auto& [place, quantity] : parts)
        if (!prepayments.contains(place.first))
            prepayments[place.first] = prepayments_left(place.first, stored.number());
}

bool DocumentCard::orders_are_short()
{
    // This step and the next get the two fields by which unsaved_of_orders counts, so both must
    // come before the last line.
    taken_orders.follow_moved_rows(rows(), DBRI::order, DBRI::order_row);
    const auto is_of_order = [](const auto& row) { return row[DBRI::order] != 0; };
    // The archive is read again only if a stored row was of an order. If the reading fails this
    // step is left out, and the count goes on with the rows as they are.
    if (Document now; std::ranges::any_of(stored.rows, is_of_order) && read_card(card->id(), now).ok())
        TakenOrders::follow_stored_rows(
            rows(), stored.rows, std::move(now.rows), DBRI::order, DBRI::order_row);
    return taken_orders.are_short(unsaved_of_orders());
}

// ---- An order comes in

std::int32_t DocumentCard::take_order(OrderHead order, std::span<RowToDeliver> wanted)
{
    if (const std::int32_t refusal = may_take_orders())
        return refusal;
    // Without a window there is nobody to ask, and a final document takes the order without the
    // question.
    if (is_final() && window
        && !agreed(MGetString(text_id::DFAG, {reference_of(head)}), "&Aggiungi", "Annu&lla"))
        return database::code::cancelled;
    return add_order(order, wanted);
}

// Takes the order's rows in below the ones that are here. agrees_with settles the head, dbro2fmdf
// brings the rows, and then payments, expenses and rate follow. The answer is 0 or the code of the
// refusal, and after a refusal the head is as before.
std::int32_t DocumentCard::add_order(OrderHead order, std::span<RowToDeliver> wanted)
{
    // First of all, so that what stands in the forms is in the head when the copy is made; after a
    // refusal the copy would otherwise put back a head without it.
    take_from_forms();
    const Record<DBDF::Stored> before(head.bytes());
    const int first = static_cast<int>(end_of_rows(trade)) + 1;
    // It begins as cancelled, so a no from agrees_with goes the same way as rows that can't be
    // taken: the head is put back.
    Result taken = database::code::cancelled;
    // Asked before the head changes. Afterwards the proposal may be another, and one could no
    // longer tell a proposed reason from a chosen one.
    const bool has_proposed_reason
        = !is_final() && !head.blank(DBDF::party) && head[DBDF::reason] == proposed_reason(trade.head);
    if (agrees_with(order)) {
        // What is added by hand has the order's agreement too, as in a head that the order has filled.
        const std::string agreement = order[DBOR::agreement], own = head[DBDF::agreement];
        if (!has_goods() && !agreement.empty() && (own.empty() || own == proposed_agreement(trade.head))
            && head[DBDF::party] == order[DBOR::party] && check_agreement(trade, agreement).ok())
            head.set(DBDF::agreement, agreement);
        // The expenses go into this copy and not into the card's head: take_payments_of gets them
        // from here, and if the rows are refused the copy is simply dropped.
        Document without_rows = typed_document();
        // A head that began with its customer has the charges of his card, also where the order has none.
        if (!has_goods() && order.blank(DBOR::transport) && !was_typed(trade.head, transport_term))
            without_rows.head.set(DBDF::transport, {});
        // Expenses come with the first order. If goods were typed before it, an expense that the
        // head already has stays, and just the blank ones are filled.
        if (orders_of_goods().empty())
            for (const auto& [expense, amount] : ordered_expenses(order, head))
                if (!has_goods() || head.blank(expense))
                    without_rows.head.set(expense, amount);
        taken = dbro2fmdf(trade, order, taken_before(), wanted);
        if (taken.ok())
            take_payments_of(order, without_rows);
        // With the rows in, the proposal may have changed, so it is made again and marked as
        // coming from the orders. The mark is added to the others, which stay.
        if (taken.ok() && has_proposed_reason)
            head.set(DBDF::reason, proposed_reason(trade.head))
                .set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::reason);
    }
    if (!taken.ok()) {
        // agrees_with may have changed customer and kind, so it isn't enough to put the bytes
        // back: what hangs on them has to follow again.
        head.assign(before);
        head_taken();
        return taken;
    }
    order_taken(order, first);
    note_stock(first);
    tell_vat_of_advance(first);
    // Given wanted rows, the joining is left to deliver_awaited, which does it once for all the
    // orders it takes. The last typed row is the one before the first that came in.
    if (window && wanted.empty())
        join_typed_rows(first - 1, TypedGoods::may_be_others);
    return 0;
}

// Tells the helpers shared with other cards which fields to use. The fields are given by position,
// so their sequence here must be that of OrderedColumns.
static const OrderedColumns ordered_columns {
    DBRI::article, DBRI::quantity, DBRI::fiscal_quantity, DBRI::order, DBRI::unit};

// What a copy has was agreed for the former goods, not for these.
static bool was_typed_for_these(TradeRow row, std::uint32_t term)
{
    return was_typed(row, term) && !is_copied(row, term);
}

// Nobody counts 0,42 boxes: the row goes on in pieces. A price that was typed is the whole box's.
void DocumentCard::open_box(Row& row, const rules::Dec& part)
{
    const TradeRow box = trade_row(row);
    const Article* const article = trade.article_of(box);
    // Of 2 boxes with 24 pieces, a part of 12 is 1 box and the row stays. A part of 10 is 0,83
    // boxes, so the whole row becomes 24 pieces.
    const rules::RowUnit held {row[DBRI::quantity], row[DBRI::fiscal_quantity]};
    const rules::Dec boxes = held.holding(part).typed();
    if (!article || boxes == boxes.at(0) || was_typed_for_these(box, row_term::price)
        || is_part_of_work(row.record<DBRI::Stored>()))
        return;
    const std::string piece = (*article)[DBMG::unit];
    // Reckoned before the unit is set, because it starts from the row's present unit, price and
    // discount.
    const rules::UnitTerms terms = rules::terms_in_unit(
        {row[DBRI::price], row[DBRI::discount]}, row[DBRI::unit], piece, units_of_row(box, *article));
    row.set(DBRI::unit, piece);
    row.set(DBRI::quantity, rules::RowQuantity(held.pieces));
    row.set(DBRI::price, terms.price);
    row.set(DBRI::discount, terms.discount);
}

// A typed row takes its place in the order, with all that was agreed there but for what the person has typed.
// An order without a price has agreed none: what is free has a discount of 100.
Row& DocumentCard::put_into_order(Row& typed, const Row& ordered, const rules::Dec& pieces)
{
    const TradeRow typed_terms = trade_row(typed);
    // This may change unit, quantity, price and discount, so it must come before they are copied
    // into the new row.
    open_box(typed, pieces);
    // typed and ordered are used again after the insertion, so Rows must leave its rows where they
    // are in memory when one is added.
    Row& row = rows().insert(ordered.number());
    row.assign(rows().stored(ordered));
    const auto copy = [&](const auto&... fields) { (row.set(fields, typed[fields]), ...); };
    // Only what was typed for these goods goes over, and its mark goes with it, so that the new
    // row counts as typed in that term too. Without fields, as for of_kit, just the mark is handed
    // on.
    const auto keep = [&](std::uint32_t term, const auto&... fields) {
        if (!was_typed_for_these(typed_terms, term))
            return;
        copy(fields...);
        note_typed(trade_row(row), term);
    };
    copy(DBRI::unit, DBRI::quantity, DBRI::fiscal_quantity);
    // The price of a next part of work was copied from the part before, which was_typed_for_these
    // doesn't accept. Here it counts as typed all the same.
    const bool is_next_part
        = is_part_of_work(typed.record<DBRI::Stored>()) && is_copied(typed_terms, row_term::price);
    const bool has_typed_price = is_next_part || was_typed_for_these(typed_terms, row_term::price);
    // The typed price also serves when the order has none, but then it isn't marked as typed by a
    // person.
    if (has_typed_price || ordered[DBRI::price] == rules::LireEuro()) {
        const rules::UnitTerms terms = less_discount_of_order({typed[DBRI::price], typed[DBRI::discount]},
            ordered_row(ordered), find_record(DBOR::by_internal_number(ordered[DBRI::order])), trade.head);
        row.set(DBRI::price, terms.price);
        row.set(DBRI::discount, terms.discount);
        if (has_typed_price)
            note_typed(trade_row(row), row_term::price | row_term::discount);
    } else {
        // The order's price is for the order's unit. Ordered at 24,00 a box of 12 and typed in
        // pieces, the row gets 2,00.
        const rules::RowUnit agreed {ordered[DBRI::quantity], ordered[DBRI::fiscal_quantity]};
        const rules::UnitTerms terms
            = rules::terms_in_unit({ordered[DBRI::price], ordered[DBRI::discount]}, ordered[DBRI::unit],
                typed[DBRI::unit], units_of(*trade.article_of(typed_terms), ordered[DBRI::unit], agreed));
        row.set(DBRI::price, terms.price);
        row.set(DBRI::discount, terms.discount);
    }
    // After the price, since both ways above write the discount as well: the one that a person
    // typed has the last word.
    keep(row_term::discount, DBRI::discount);
    keep(row_term::vat_code, DBRI::vat_code, DBRI::vat_rate);
    keep(row_term::of_kit);
    row.extra<KitPart>() = typed.extra<KitPart>();
    // More was typed than the order takes. Of 10 pieces with 6 for the order, the new row gets 6
    // and the typed one keeps 4. Both quantities come from the unit as it was before the change,
    // and the lots are divided last, when the pieces are settled.
    if (const rules::Dec rest = typed[DBRI::fiscal_quantity] - pieces; rest.sign() != 0) {
        const rules::RowUnit unit {typed[DBRI::quantity], typed[DBRI::fiscal_quantity]};
        row.set(DBRI::quantity, unit.holding(pieces));
        typed.set(DBRI::quantity, unit.holding(rest));
        row.set(DBRI::fiscal_quantity, pieces);
        typed.set(DBRI::fiscal_quantity, rest);
        lots->divide(typed, row);
    } else {
        row.extra<KeptLots>() = typed.extra<KeptLots>();
    }
    return row;
}

// With the texts below it
static void move_goods(Rows& rows, const Row& goods, int place)
{
    int from = goods.number();
    do {
        // The goods themselves move first, whatever follows them. The place must be above: a row
        // that goes from 8 to 3 pushes 3 to 7 down by one, so the next to move is still 9, and
        // both counters go up together.
        Row& moved = rows[from++];
        rows.remove(moved);
        rows.put_back(moved, place++);
    } while (from <= rows.count() && !rules::names_article(rows[from][DBRI::article]));
}

// Some of the work has been charged: an amount that was typed is of the rest, whatever its share.
static void take_shares_of_work(Rows& rows, int last_typed)
{
    const auto is_one = [](const Row& row) {
        return row[DBRI::quantity].typed() == rules::Dec(1) && row[DBRI::fiscal_quantity] == rules::Dec(1);
    };
    for (const Row& ordered : rows)
        if (ordered.number() > last_typed && is_part_of_work(ordered.record<DBRI::Stored>()))
            for (Row& typed : rows)
                if (typed.number() <= last_typed && typed[DBRI::order] == 0 && is_one(typed)
                    && typed[DBRI::article] == ordered[DBRI::article]) {
                    // Taking the unit and pieces of the ordered row makes the typed one cover the
                    // whole rest: for 0,6 still to be charged, a typed 1 becomes 0,6 pieces and
                    // its typed amount is for all of them.
                    typed.set(DBRI::unit, ordered[DBRI::unit]);
                    typed.set(DBRI::fiscal_quantity, ordered[DBRI::fiscal_quantity]);
                }
}

// Joins the typed rows, up to last_typed, with those that an order has just brought in below.
// norvo::join_typed_rows finds the pairs and calls join for each. Rows are moved to their place
// and emptied ones removed only afterwards, so that the search isn't disturbed.
void DocumentCard::join_typed_rows(int last_typed, TypedGoods goods)
{
    // Lines that an order has above its goods are about all of them: these stay together, below what was
    // typed.
    const bool has_title
        = last_typed < rows().count() && !rules::names_article(rows()[last_typed + 1][DBRI::article]);
    for (int number = last_typed + 1; number <= rows().count(); ++number)
        if (goods != TypedGoods::may_be_others)  // else a person has named the order
            note_typed(trade_row(rows()[number]), row_term::before_order);
    take_shares_of_work(rows(), last_typed);
    struct Joined {
        // These are references, so no joined row may be removed before the loop at the end has
        // dealt with it.
        Row& typed;
        const Row& row;
        bool is_whole;
    };
    std::vector<Joined> all_joined;
    std::set<const Row*> typed_texts;
    // The texts are known by their address, not by number, because the numbers shift with each
    // insertion below.
    for (const Row& row : rows())
        if (row.number() <= last_typed
            && line_of(row[DBRI::article], row.blank(DBRI::description)) == GoodsLine::text)
            typed_texts.insert(&row);
    const auto join = [&](Row& typed, const Row& ordered, const rules::Dec& pieces) {
        // Asked first, as put_into_order takes the pieces off the typed row when some remain.
        const bool is_whole = pieces == typed[DBRI::fiscal_quantity];
        const Row& row = put_into_order(typed, ordered, pieces);
        all_joined.push_back({typed, row, is_whole});
        if (!is_whole)
            return;
        take_out_texts(typed);
        const int next = typed.number() + 1;
        // The number is read once and stays right for several texts. With the goods at 6, taking
        // out a text above moves them to 5, and the text put back at 6 is just below; the next one
        // moves both up and follows in turn.
        const int below = row.number();
        while (typed_texts.contains(&rows()[next])) {  // they are about these goods
            Row& text = rows()[next];
            rows().remove(text);
            rows().put_back(text, below);
        }
    };
    if (!norvo::join_typed_rows(rows(), last_typed, goods, ordered_columns, join))
        return;
    // Without a title the goods go up to where they were typed, with the order's texts below them.
    // A typed row with a rest stays under them, as goods without this order.
    for (const auto& [typed, row, is_whole] : all_joined) {
        if (!has_title)
            move_goods(rows(), row, typed.number());
        if (is_whole)
            rows().remove(typed);
    }
    // The sums come after the last row has moved or gone, then the rows are shown and the orders
    // counted anew.
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
    follow_orders();
}

// The typed goods become theirs.
std::int32_t DocumentCard::deliver_awaited(const Awaiting& orders)
{
    std::int32_t refused = 0;
    // take_orders_of_typed calls this between its own steps. The first refusal ends it, but orders
    // already added stay, and the joining below is still done for them.
    const auto take = [&] {
        for (const auto& order : orders) {
            std::vector<RowToDeliver> wanted;
            for (const int row : order.rows)
                wanted.push_back({row, {}, {}});
            refused = add_order(order.head, wanted);
            if (refused != 0)
                return;
        }
    };
    const int last_typed = take_orders_of_typed(rows(), articles_of(orders), ordered_columns, take);
    join_typed_rows(last_typed, TypedGoods::are_in_part_other);
    return answer_of_orders(*this, DBDF::FM01::BOND, refused);
}

std::vector<GoodsSource> DocumentCard::sources_of_orders(const PiecesByArticle& typed,
    const std::vector<Awaiting>& all_orders, const std::function<std::int32_t(const Awaiting&)>& deliver)
{
    // The unit goes in as if a person had typed it, with whatever follows from that for the price.
    // A price that really was typed is therefore read before and put back after.
    const auto set_unit = [this](Row& row, const std::string& unit) {
        const rules::LireEuro price = row[DBRI::price];
        row.set(DBRI::unit, unit);
        ignore(row.typed(DBRI::unit), "the article has it");
        if (was_typed(trade_row(row), row_term::price))
            row.set(DBRI::price, price);
    };
    return norvo::sources_of_orders<rules::CustomerOrders>("Ordinata, da consegnare", typed, all_orders,
        {rows(), ordered_columns, [this](const auto& goods) { return find_orders_of(goods); }, set_unit,
            deliver});
}

// Whether the row lets go of its order when the document goes to this party. Goods that were typed
// before their order do so for anyone but the order's own customer; other rows only for a
// supplier. A settled document keeps its orders.
bool DocumentCard::leaves_order_for(std::string_view party, const Row& row) const
{
    const bool was_typed_first = (row[DBRI::typed_terms] & row_term::before_order) != 0;
    if (party.empty() || row[DBRI::order] == 0 || is_settled()
        || (!was_typed_first && !rules::is_supplier(party)))
        return false;
    return find_record(DBOR::by_internal_number(row[DBRI::order]))[DBOR::party] != party;
}

// The fields are cleared together: with a number left behind, the row would still be counted or
// shown as the order's. Article, quantity and price stay.
static void leave_order(TradeRow row)
{
    RecordRef<DBRI::Stored>(row.bytes)
        .set(DBRI::order, 0)
        .set(DBRI::order_row, 0)
        .set(DBRI::order_number, 0)
        .set(DBRI::order_mark, 0)
        .set(DBRI::order_quantity, rules::Dec())
        .set(DBRI::reference, "");
}

PiecesByArticle DocumentCard::taken_beyond_orders()
{
    TakenOrders::Parts taken = unsaved_of_orders();
    // What is unchanged or given back can't be too much, so just the parts that grow are compared
    // with the orders.
    std::erase_if(taken, [](const auto& part) { return part.second.sign() <= 0; });
    taken_orders.follow(taken);
    return taken_orders.taken_beyond(taken);
}

// The goods are a copy that is used up along the way, so an article in several orders isn't freed
// twice. Rows are freed from the last upwards: with 5 to free, a last row of 3 goes whole and 2
// are parted off the one before it.
void DocumentCard::free_from_orders(PiecesByArticle goods)
{
    for (const auto& taken : unsaved_of_orders())
        for (const auto& [article, beyond] : taken_orders.taken_beyond({taken})) {
            rules::Dec left = rules::part_of(beyond, goods[article]);
            goods[article] = goods[article] - left;
            for (int number = rows().count(); number > 0 && left.sign() > 0; --number) {
                Row& row = rows()[number];
                if (std::pair(row[DBRI::order], row[DBRI::order_row]) != taken.first
                    || row[DBRI::fiscal_quantity].sign() <= 0)
                    continue;
                const rules::Dec part = rules::lesser(left, row[DBRI::fiscal_quantity]);
                leave_order(trade_row(part_off(row, part, {})));
                left = left - part;
            }
        }
}

// It is of the next deliveries of the same orders, at their price. Whether it is of others, a person says.
bool DocumentCard::give_rest_to_orders()
{
    // The goods without an order are counted before anything is freed. Taken from the count made
    // afterwards, they leave just what was freed here: 4 before and 9 after give a rest of 5.
    PiecesByArticle rest = taken_beyond_orders(), typed = goods_of(head).pieces;
    const std::set<std::string> awaited = articles_of(find_orders_of(rest)[0]);
    std::erase_if(rest, [&](const auto& goods) { return !awaited.contains(goods.first); });
    if (rest.empty())
        return false;
    start_ways_back();
    free_from_orders(rest);
    rest = goods_of(head).pieces;
    take_away(rest, typed);
    std::erase_if(rest, [](const auto& goods) { return goods.second.sign() <= 0; });
    const std::vector<std::int32_t> here = orders_of_goods();
    // The order must already be in this document, and none of its goods may have been typed here
    // without an order before, as these would be joined along with the rest.
    const auto is_here = [&](const auto& order) {
        return std::ranges::count(here, order.head[DBOR::internal_number]) > 0
            && std::ranges::all_of(
                order.goods, [&](const auto& goods) { return typed[goods.article].sign() == 0; });
    };
    for (const Awaiting& orders : find_orders_of(rest))
        if (const auto next = std::ranges::find_if(orders, is_here); next != orders.end()) {
            ignore(deliver_awaited({*next}), "the question about them says why");
            break;
        }
    // True as soon as goods were freed, even if no next delivery was there to take them.
    return !rest.empty();
}

// The next customer hasn't ordered them: they are as if they had been typed for him.
void DocumentCard::leave_orders_of_former_customer()
{
    // References and prepayments are taken off in this copy of the head while the rows change, and
    // the card gets it as a whole once the rows are done.
    Document without_rows = typed_document();
    without_rows.rows.clear();
    std::set<std::int32_t> orders;
    std::vector<Row*> typed_goods;
    for (Row& row : rows()) {
        if (!leaves_order_for(std::string(head[DBDF::party]), row))
            continue;
        orders.insert(row[DBRI::order]);
        const TradeRow typed = trade_row(row);
        const auto ordered = ordered_row(row);
        // A description that differs from the order's was changed here, and stays. An unchanged
        // text is the order's, so it isn't freed but left for the last loop; unchanged goods get
        // the description that this document would give the article.
        const bool is_as_ordered = !ordered || row[DBRI::description] == ordered[DBRO::description];
        if (!is_article(typed) && is_as_ordered)
            continue;
        const Article* const article = trade.article_of(typed);
        if (article && is_as_ordered)
            row.set(DBRI::description, description_of(trade, *article));
        leave_order(typed);
        // Without this mark a changed text isn't taken for one of the order's, and the last loop
        // spares it.
        forget_typed(typed, row_term::before_order);
        note_typed(typed, typed_terms_are_known);
        typed_goods.push_back(&row);
    }
    if (orders.empty())
        return;
    for (const std::int32_t number : orders) {
        const auto order = find_record(DBOR::by_internal_number(number));
        // An empty order stands for the next one, so that the former's references go and no others
        // come.
        follow_references(order, Record<DBOR::Stored>(), without_rows.head);
        drop_prepayments(without_rows, order);
    }
    for (const Row* row : typed_goods) {  // all at once: several may be of one kit
        const TradeRow typed = trade_row(*row);
        if (const auto proposed = proposal_of(trade, typed, kit_part(*row)))
            follow_proposal(typed, {*proposed, *proposed, Correction::Reach::all}, all_terms);
        scrivo_rigastato(trade, typed);
    }
    // From the last row up, so that a removal doesn't shift the rows still to be looked at.
    for (int number = rows().count(); number > 0; --number)  // what is left of the order are its texts
        if (Row& row = rows()[number];
            !is_article(trade_row(row)) && was_typed(trade_row(row), row_term::before_order))
            rows().remove(row);
    take_head_of(without_rows);
    show_rows();
    follow_orders();
}

// An order that was another customer's may have been corrected since, with its prices: his note follows it.
void DocumentCard::take_terms_of_orders()
{
    // Only a change of customer since the last saving calls for this; a settled document keeps its
    // prices.
    if (is_settled() || head[DBDF::party] == stored.head[DBDF::party])
        return;
    for (const Row& row : rows()) {
        const TradeRow typed = trade_row(row);
        const auto order = find_record(DBOR::by_internal_number(row[DBRI::order]));
        if (!order || order[DBOR::party] != head[DBDF::party])
            continue;
        const auto ordered = ordered_row(row);
        // The agreed price holds for that article in that unit. If either was changed here, it
        // would be the price of something else.
        if (ordered[DBRO::article] != row[DBRI::article] || ordered[DBRO::unit] != row[DBRI::unit]
            || ordered[DBRO::price] == rules::LireEuro())  // it has agreed none
            continue;
        const rules::UnitTerms agreed = terms_in_document(ordered, order, trade.head);
        if (!was_typed(typed, row_term::price))
            typed.set(&OfRow::price, agreed.price);
        if (!was_typed(typed, row_term::discount))
            typed.set(&OfRow::discount, agreed.discount);
    }
    aggiorna_sip_dopo_dfsc(trade);
    show_rows();
}

// What follows once the order's rows are in, from number first to the last: the rate, the due
// dates, what hangs on the head, and the counting of orders. add_order and take_shipment both end
// in it, and it expects the payments to have been taken already.
void DocumentCard::order_taken(OrderHead order, int first)
{
    // The document has no rate yet and the order is in the same currency, so the order's rate can
    // be taken.
    const bool brings_rate = lacks_rate(head) && order[DBOR::currency] == head[DBDF::currency];
    constexpr std::uint32_t terms = row_term::price | row_term::discount;
    constexpr std::uint32_t agreed = typed_terms_are_known | terms | row_term::in_currency(terms);
    for (int number = first; brings_rate && number <= rows().count(); ++number)
        note_typed(trade_row(rows()[number]), agreed);  // what was typed before is converted, these aren't
    if (brings_rate)
        take_agreed_rate(order, head);
    write_due_dates(trade.head, {});  // the order may have others
    show_head();
    change_head({}, DueDates::afresh);
    // The marks were lent just for change_head. Left on, they would make the order's prices look
    // typed by a person.
    for (int number = first; brings_rate && number <= rows().count(); ++number)
        forget_typed(trade_row(rows()[number]), agreed);
    rows_added(first);
    follow_orders();
}

// Fewer goods were typed than the archive has of this document: the rest is its order's again.
bool DocumentCard::leaves_some_of(OrderHead order) const
{
    return std::ranges::any_of(unsaved_of_orders(), [&](const auto& part) {
        const auto& [place, pieces] = part;
        if (place.first != order[DBOR::internal_number])
            return false;
        const auto ordered = find_record(DBRO::by_head(place.first, place.second));
        // Opposite signs mean that goods go back to the order: 10 stored and 7 typed give -3
        // against an ordered quantity above zero. For a negative order it is a part above zero
        // that gives back.
        return pieces.sign() * ordered[DBRO::quantity].sign() < 0;
    });
}

std::int32_t DocumentCard::ord_2_df()
{
    const std::int32_t number = (*this)[DBDF::FM01::BOND];
    if (number == 0)
        return 0;
    Record<DBOR::Stored> order;
    const Result found = find_open_order(number, text(DBDF::party), order);
    // A delivered order is still taken if it is this very document that gives some of it back. For
    // this, find_open_order must have filled the order even though it refuses it.
    if (!found.ok() && !(found == refusal::order_delivered && leaves_some_of(order)))
        return found;
    const std::int32_t taken = take_order(order);
    // Numbers begin anew each year: last year's order may be open beside this one's.
    if (taken == 0)
        tell("Dall'ordine " + reference_of(order) + " del " + day_in_words(order[DBOR::date]));
    // A no from the person isn't shown as an error: with a window the field gets its old value
    // back, without one the answer is 0.
    if (taken == database::code::cancelled)
        return window ? form_answer::old_value : 0;
    return taken;
}

// The rows that this document was stored with go along, by way of taken_before; a stored pro forma
// hands over none.
rules::Dec DocumentCard::still_open(RecordView<DBRO::Stored> row)
{
    return open_beside(trade, taken_before(), row);
}

// Like add_order, but for quantities that are already settled: differences between order and head
// aren't asked about, and nothing is joined with typed rows. The order's head is taken only if no
// goods are here yet.
Result DocumentCard::take_shipment(OrderHead order, std::span<ShippedRow> shipped)
{
    if (const std::int32_t refusal = may_take_orders())
        return refusal;
    take_from_forms();
    const int first = static_cast<int>(end_of_rows(trade)) + 1;
    const Record<DBDF::Stored> before(head.bytes());
    if (!has_goods()) {
        take_head_of(order);
        head_taken();
    }
    // Made after the head has been taken and before the rows come in, so that take_payments_of
    // starts from a document that has the order's head but not its goods.
    const Document without_rows = typed_document();
    const Result taken = add_one_dbro2df(trade, order, taken_before(), shipped);
    if (!taken.ok()) {
        head.assign(before);
        head_taken();
        return taken;
    }
    take_payments_of(order, without_rows);
    order_taken(order, first);
    for (const ShippedRow& row : shipped)
        if (row.taken.sign() > 0)
            lots->give(rows()[static_cast<int>(row.place) + 1], row.serials);
    if (const std::string told = about_other_rate(order, head); !told.empty())
        tell(told);
    tell_vat_of_advance(first);
    return 0;
}

void DocumentCard::choose_order()
{
    // The card's own lock is told before any refusal of orders, and the list isn't opened in
    // either case.
    if (const std::int32_t refusal = lock_reason ? lock_reason : may_take_orders())
        return static_cast<void>(formalert(refusal));
    const auto order = choose_open_order((*this)[DBDF::party]);
    // The card goes into editing only after an order has been chosen, so closing the list without
    // a choice leaves it as it was.
    if (order && holder->edit())
        ignore(tell_failure(take_order(*order), MGetString(text_id::DFNE)), "it has been told");
}

}
