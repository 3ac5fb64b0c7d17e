// What a pro forma has announced, in the document that is made of it: as good as typed from its orders. What
// was typed on it apart from them comes once.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "database/records.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

const Document& DocumentCard::made_of() const
{
    return arch_scheda_is_new() == 2 ? original : stored;
}

static bool is_of_order(RecordView<DBRI::Stored> row)
{
    return row[DBRI::order] != 0 && ordered_row(row)[DBRO::article] == row[DBRI::article];
}

// It has delivered nothing: the invoice that is made of it does, as far as that is still to do.
void DocumentCard::take_orders_of_pro_forma()
{
    for (Row& row : rows()) {
        const auto place = static_cast<std::size_t>(row.number()) - 1;
        if (place < original.rows.size() && is_of_order(original.rows[place]))
            for (const auto& link : {DBRI::order, DBRI::order_row, DBRI::order_number})
                row.set(link, original.rows[place][link]);
    }
}

// It has announced them and used none: what the customer has agreed to holds as far as they are still free.
// What its orders have proposed they say again, as far as they still have it.
void DocumentCard::take_payments_of_pro_forma()
{
    using namespace DBDF::Advance;
    constexpr std::uint32_t payments = by_orders::payments | by_orders::advances;
    const std::uint32_t proposed = proposed_to(original) & payments;
    Record<DBDF::Stored> typed(original.head.bytes());
    drop_payments(typed, proposed);
    head.set(DBDF::down_payment, typed[DBDF::down_payment])
        .set(DBDF::cash_on_delivery, typed[DBDF::cash_on_delivery])
        .set(DBDF::typed_terms, head[DBDF::typed_terms] | proposed);
    for (const auto& slot : DBDF::advance) {
        const Record<Stored> announced(typed[slot].bytes());
        AdvanceInvoice invoice(announced[document], head[DBDF::party], 0);
        if (const auto free = invoice.rest_for(money_of(head), announced))
            head[slot].assign(exceeds((*free)[taxable], announced[taxable]) ? announced : *free);
    }
    take_payments_of_kind();
}

bool DocumentCard::is_awaited(const Row& row)
{
    if (!has_ordered_goods(row))
        return false;
    const auto ordered = ordered_row(row);
    return rules::open_pieces<rules::CustomerOrders>(ordered).sign() != 0;
}

// True: it awaits less than was announced.
bool DocumentCard::limit_to_rest(OrderHead order)
{
    bool has_less = false;
    for (int place = rows().count(); place > 0; --place) {
        Row& row = rows()[place];
        if (!has_ordered_goods(row) || row[DBRI::order] != order[DBOR::internal_number])
            continue;
        const auto ordered = ordered_row(row);
        if (rules::open_in_row<rules::CustomerOrders>(ordered).typed() == ordered[DBRO::quantity].typed())
            continue;
        const Record<DBRI::Stored> announced(rows().stored(row));
        Record<DBRI::Stored> rest(announced.bytes());
        row.set(DBRI::quantity, {});  // it doesn't stand beside itself
        row.set(DBRI::fiscal_quantity, {});
        const bool has_left = limit_to_order(rest.bytes());
        has_less |= !has_left || rules::pieces_of(rest) != rules::pieces_of(announced);
        row.set(DBRI::quantity, rest[DBRI::quantity]);
        row.set(DBRI::fiscal_quantity, rest[DBRI::fiscal_quantity]);
        has_left ? show_row(row) : rows().remove(row);
    }
    return has_less;
}

// With its texts, and the lines above them that name it.
static void remove_order(Rows& rows, OrderHead order)
{
    const auto lines = build_rowagg_ord(order);
    std::size_t above = 0;
    for (int place = rows.count(); place > 0; --place) {
        Row& row = rows[place];
        const bool is_its = row[DBRI::order] == order[DBOR::internal_number];
        const bool names_it
            = above > 0 && row[DBRI::order] == 0 && row[DBRI::description] == lines[above - 1];
        above = is_its ? lines.size() : names_it ? above - 1 : 0;
        if (is_its || names_it)
            rows.remove(row);
    }
}

// What was typed on the pro forma counts as paid for its orders. What was typed since stays.
std::string DocumentCard::limit_to_untaken()
{
    const Document& announced = made_of();
    Document rest = announced;
    leave_taken_payments(rest);
    std::string told;
    const auto limit = [&](const auto& payment, std::string_view sentence) {
        const auto here = [&](const Document& of) {
            return exchanged(of.head[payment], money_of(of.head), money_of(head));
        };
        if (head[payment] != here(announced) || head[payment] == here(rest))
            return;
        head.set(payment, here(rest));
        told += sentence;
    };
    limit(DBDF::down_payment, "Della caparra c'è solo quanto non è ancora detratto. ");
    limit(DBDF::cash_on_delivery, "Del contrassegno c'è solo quanto altri documenti non incassano. ");
    const auto delivered = delivered_orders();  // an invoice of a deleted one can't be told from others
    if ((delivered.empty() || delivered.size() < orders_of(announced).size())
        && !head.blank(DBDF::down_payment))
        told += "La caparra è della pro forma: se un'altra fattura l'ha già detratta, toglila. ";
    return told;
}

// What a customer has paid on his pro forma is taken off no other's copy of it. It is back with him.
void DocumentCard::follow_customer_of_pro_forma()
{
    if (kind_of(original.head) != rules::DocumentKind::pro_forma || takes_back()
        || (proposed_to(original) & by_orders::payments))
        return;
    if (head[DBDF::party] != original.head[DBDF::party]) {
        for (const auto& payment : {DBDF::down_payment, DBDF::cash_on_delivery})
            if (head[payment] == exchanged(original.head[payment], money_of(original.head), money_of(head)))
                head.set(payment, {});
    } else if (head.blank(DBDF::down_payment) && head.blank(DBDF::cash_on_delivery)) {
        keep_typed(by_orders::payments | by_orders::advances);
        take_payments_of_pro_forma();
        if (kind_of(head) != rules::DocumentKind::pro_forma)
            tell(limit_to_untaken());
    }
}

// Where its orders await none of the goods any more, and none were typed beside them, it sells them once
// again.
void DocumentCard::deliver_announced()
{
    const auto orders = delivered_orders();
    drop_payments(head, head[DBDF::typed_terms] & proposed_to(made_of()));
    std::string told = limit_to_untaken();
    std::set<std::int32_t> awaiting;
    for (const Row& row : rows())
        if (is_awaited(row) || (row[DBRI::order] == 0 && is_article(trade_row(row))))
            awaiting.insert(row[DBRI::order]);
    for (const auto& order : orders) {
        const bool awaits_some = awaiting.contains(order[DBOR::internal_number]);
        const std::string number = reference_of(order);
        if (awaiting.empty())
            told += "L'ordine " + number + " non attende più questa merce: qui si vende in più. ";
        else if (!awaits_some || limit_to_rest(order))
            told += "Dell'ordine " + number + " c'è solo la merce ancora da consegnare. ";
        if (!awaiting.empty() && !awaits_some)
            remove_order(rows(), order);
    }
    if (awaiting.empty())
        for (Row& row : rows())
            for (const auto& link : {DBRI::order, DBRI::order_row, DBRI::order_number})
                row.set(link, 0);
    if (!told.empty())
        tell(told);
    take_payments_of_kind();
}

}
