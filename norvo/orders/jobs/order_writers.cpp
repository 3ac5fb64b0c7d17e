/*
 * Turns chosen rows of customers' orders into one document or one stock movement, written in a
 * single transaction. Genera_doc compares the rows with what is stored and lets the first row's
 * order decide the road: or_genera_mov builds a movement, genera_doc_fisc a document by way of
 * document_of. On both roads the first order gives the head, the other orders add their costs to
 * it, and lots are assigned once the movement of the goods is there. The rows of one order have to
 * stand together. Genera_doc doesn't call check_evasion, which is there for callers.
 */
#include "norvo/orders/jobs/order_writers.h"

#include "common/documents.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/order-jobs.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/orders/order.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "records/TBTD.h"
#include "rules/article_prices.h"

#include <set>

namespace norvo {

// Each once.
static std::vector<OrderHead> orders_of(std::span<const RowToEvade> rows)
{
    // Keeps the order of first appearance, so the front is the first row's order, which gives the
    // head. Rows of orders 7, 7, 9 and 7 give 7 and 9.
    std::set<std::int32_t> seen;
    std::vector<OrderHead> orders;
    for (const RowToEvade& row : rows) {
        if (seen.insert(row.order[DBOR::internal_number]).second)
            orders.push_back(row.order);
    }
    return orders;
}

// ---- Documents

Document move_dbor_to_dbdf(OrderHead order, const EvasionDates& dates)
{
    Document document = new_document(order[DBOR::evasion_type], dates.date);
    dbor2fmdf(order, document.head);
    take_prepayments(document, order);
    // The given dates are set after dbor2fmdf has worked on the head, so they win over whatever it
    // has brought from the order.
    document.head.set(DBDF::departure_date, dates.departure_date)
        .set(DBDF::departure_time, dates.departure_time);
    if (!order.blank(DBOR::credit_state))
        document.head.set(DBDF::credit_state, order[DBOR::credit_state]);
    return document;
}

int crea_riga_riford(OrderHead order, Document& document)
{
    const std::vector<std::string> lines = build_rowagg_ord(order);
    for (const std::string& line : lines)
        make_description({document_fields.row, document.rows.emplace_back().bytes()}, line);
    return static_cast<int>(lines.size());
}

Result genera_dbdf_from_rowlist(Document& document)
{
    Result result = total_document(document);
    if (result.ok()) {
        take_ordered_dates(document);
        update_dfsf(document.head, Record<DBDF::Stored>());  // the order's is that of its own day and total
        result = add_card(document);
    }
    // An ok result can carry a value of its own; it is dropped here, so that success is plain 0
    // for the callers.
    return result.ok() ? Result() : result;
}

static void add_expenses(Document& document, OrderHead order)
{
    for (const auto& [expense, amount] : ordered_expenses(order, document.head))
        document.head.add(expense, amount);
    take_prepayments(document, order);
}

Document document_for(std::span<const OrderHead> orders, const EvasionDates& dates)
{
    Document document = move_dbor_to_dbdf(orders.front(), dates);
    document.head.set(DBDF::adds_up_expenses, orders.size() > 1);
    for (const OrderHead order : orders.subspan(1))
        add_expenses(document, order);
    if (const TradeHead head = DocumentTrade(document).head; orders.size() > 1 && charges_collection(head))
        df_updincasso(head);  // the customer pays once
    return document;
}

// Where the company works them out, a part has the weight, parcels and transport of its own rows.
static void take_figures_of_rows(Document& document, std::span<const OrderHead> orders)
{
    // Has to run after all rows are in the document. With neither setting on, the figures that the
    // head already has stay as they are.
    if (!company_status()[SYST::works_out_weight] && !charges_transport_by_rows())
        return;
    DocumentTrade trade(document);
    aggiorna_sip_dopo_dfsc(trade);
    calc_pesocolli_scat(trade);
    if (kind_of(document.head) != rules::DocumentKind::credit_note
        && std::ranges::none_of(orders, has_agreed_transport))
        df_upd_spese_trasporto(trade);
}

// The head speaks for the first order: what the customer reads of another one stands above its rows.
// `reference` is the one that was named last.
static void add_words_of_other(
    OrderHead order, const Document& document, Trade& trade, std::string& reference)
{
    const auto add = [&](const std::string& text) { aggiungi_righe_desc(trade, trade.row_count(), text); };
    const std::string own = order[DBOR::their_reference];
    const std::string line = line_about_their_order(own);
    // An empty reference isn't remembered: after A, blank, A the last A isn't announced again,
    // while after A, B, A it is. The line is also left out when the rows that name the order
    // already contain it.
    if (!own.empty() && std::exchange(reference, own) != own
        && std::ranges::count(build_rowagg_ord(order), line) == 0)
        add(line);
    const std::string remarks = order[DBOR::remarks];
    // Looks for rows that carry the order's number, so an order whose rows come in two stretches
    // has its remarks written once.
    const bool is_new = std::ranges::none_of(
        document.rows, [&](const auto& row) { return row[DBRI::order] == order[DBOR::internal_number]; });
    if (is_new && remarks != document.head[DBDF::remarks])
        add(remarks);
}

Document document_of(std::span<const RowToEvade> rows, const EvasionDates& dates)
{
    const std::vector<OrderHead> orders = orders_of(rows);
    Document document = document_for(orders, dates);
    DocumentTrade trade(document);
    // The order that the previous row belonged to. Rows of orders 7, 7 and 9 name an order at the
    // first and the third row; one whose rows are scattered would be named anew at each return.
    std::int32_t named = 0;
    std::string reference = document.head[DBDF::their_reference];
    for (const auto& [order, row, quantity] : rows) {
        if (std::exchange(named, row[DBRO::head]) != row[DBRO::head]) {
            crea_riga_riford(order, document);
            add_words_of_other(order, document, trade, reference);
        }
        // A description isn't delivered in parts: it takes the full quantity of the order's row,
        // not the evaded one.
        const bool goes_whole = rules::is_description(row[DBRO::article]);
        if (is_for_document(row))
            document.rows.push_back(
                row_in_document(row, goes_whole ? row[DBRO::quantity] : quantity, order, trade));
    }
    take_figures_of_rows(document, orders);
    return document;
}

static Result genera_doc_fisc(std::span<const RowToEvade> rows, const EvasionDates& dates, AssignedLots& lots)
{
    Document document = document_of(rows, dates);
    document.head.set(DBDF::by_batch);
    const Result limited = limit_prepayments(document);
    const Result written = limited.ok() ? genera_dbdf_from_rowlist(document) : limited;
    if (!written.ok())
        return written;
    // The movement is found by the number of the document just written. Where there is none, that
    // is a success without lots, while a failed read fails the whole work.
    const auto movement = find_record(DBMV::by_document(document.head[DBDF::internal_number]));
    return movement ? assign_lots(movement, lots) : movement.missing() ? Result() : movement.result;
}

// ---- Movements

Result genera_dbmv_from_rowlist(UnloadMovement& movement)
{
    auto& head = movement.head;
    // Zone and kind follow from party and causal, so the caller must have set these two in the
    // head; whatever it has put in zone and kind is overwritten.
    head.set(DBMV::zone, find_record(DBCF::by_code(head[DBMV::party]))[DBCF::CFZN]);
    head.set(DBMV::kind, tipo_mov_mag(MVReadCau(head[DBMV::causal])));
    const Result written = add_card(movement);
    return written.ok() ? Result() : written;
}

static Record<DBRM::Stored> ro_to_mov(const RowToEvade& evaded, const Article& article)
{
    const auto line = evaded.row;
    Record<DBRM::Stored> row = movement_row_of(evaded.order, line);
    const rules::Units units
        = units_of(article, line[DBRO::unit], rules::unit_of<rules::CustomerOrders>(line));
    // Brings quantity and value from the ordered unit to the article's first. The purchase needs
    // count past sales by this fiscal quantity.
    const auto fiscal = rules::fiscal_values(line[DBRO::unit], evaded.quantity, row[DBRM::unit_value], units);
    return row.set(DBRM::article_id, article.id)
        .set(DBRM::quantity, evaded.quantity)
        .set(DBRM::fiscal_quantity, fiscal.quantity)
        .set(DBRM::fiscal_value, fiscal.unit_value)
        .set(DBRM::value_with_vat, calc_p_con_iva_noarr(row[DBRM::unit_value], row[DBRM::vat_rate]))
        .set(DBRM::category, line[DBRO::category])
        .set(DBRM::typology, line[DBRO::typology])
        .set(DBRM::agent, line[DBRO::agent])
        .set(DBRM::fixed_commission, line[DBRO::fixed_commission])
        .set(DBRM::variable_commission, line[DBRO::variable_commission])
        .set(DBRM::order_mark, line[DBRO::order_mark])
        .set(DBRM::order_quantity, line[DBRO::order_quantity]);
}

// A movement has no rows of description.
static Result or_genera_mov(std::span<const RowToEvade> rows, DayNumber date, AssignedLots& lots)
{
    const OrderHead first = rows.front().order;
    const std::vector<OrderHead> orders = orders_of(rows);
    for (const OrderHead order : orders)
        if (lacks_rate(order[DBOR::currency], order[DBOR::exchange_rate]))
            return refusal::currency_without_rate;
    UnloadMovement movement;
    movement.head = movement_head_of(first);
    movement.head.set(DBMV::date, date)
        .set(DBMV::accounting_date, date)
        .set(DBMV::agent, first[DBOR::agent])
        .set(DBMV::agreement, first[DBOR::agreement])
        .set(DBMV::previous_year, rules::settings().works_on_previous_year);
    // The first order's costs came with its head; subspan keeps them from being counted twice.
    for (const OrderHead order : std::span(orders).subspan(1))
        movement.head.add(DBMV::transport_costs, movement_head_of(order)[DBMV::transport_costs]);
    for (const RowToEvade& evaded : rows) {
        if (evaded.quantity.sign() == 0 || rules::is_description(evaded.row[DBRO::article]))
            continue;
        const auto article = find_record(DBMG::by_code(evaded.row[DBRO::article]));
        if (!article)
            return article.missing() ? Result(refusal::not_in_archive) : article.result;
        movement.rows.push_back(ro_to_mov(evaded, article));
    }
    const Result written = genera_dbmv_from_rowlist(movement);
    return written.ok() ? assign_lots(movement.head, lots) : written;
}

// ---- Either

static Result check_goods_leave(const rules::Causal& causal)
{
    const int kind = tipo_mov_mag(causal);
    return kind == 0 || kind == DBMV::load ? refusal::unsuitable_stock_reason : 0;
}

bool gives_back(OrderHead order)
{
    return order[DBOR::evasion] == DBOR::into_document
        && kind_of(find_record(TBTD::by_code(order[DBOR::evasion_type]))) == rules::DocumentKind::credit_note;
}

Result check_evasion(OrderHead order)
{
    if (order[DBOR::evasion] == DBOR::into_movement)
        return check_goods_leave(MVReadCau(order[DBOR::causal]));
    if (!has_record(TBTD::by_code(order[DBOR::evasion_type])))
        return refusal::document_type_missing;
    // A draft that isn't written: it only serves to learn the kind and the causal that such a
    // document gets.
    Document document = new_document(order[DBOR::evasion_type], {});
    // What comes back may be a load, so a credit note skips check_goods_leave and only has its
    // causal matched with its kind.
    if (gives_back(order)) {
        dbor2fmdf(order, document.head);
        return ckcaus(kind_of(document.head), find_record(TBCM::by_code(document.head[DBDF::causal])));
    }
    Record<TBCM::Stored> causal;
    // The order's own causal goes before the one proposed by the type. MVReadCau also fills
    // `causal`, so this must come before ckcaus reads it.
    const Result leave = check_goods_leave(
        MVReadCau(order.blank(DBOR::causal) ? document.head[DBDF::causal] : order[DBOR::causal], &causal));
    return leave.ok() ? ckcaus(kind_of(document.head), causal) : leave;
}

static Result check_unchanged(const RowToEvade& evaded)
{
    const auto stored = find_record(DBRO::by_head(evaded.row[DBRO::head], evaded.row[DBRO::row]));
    if (stored.failed())
        return stored.result;
    // All bytes are compared, so a change in any field of the row counts, also in one that the
    // evasion doesn't use.
    return std::ranges::equal(stored.bytes(), evaded.row.bytes()) ? 0 : refusal::order_changed_meanwhile;
}

Result Genera_doc(std::span<const RowToEvade> rows, const EvasionDates& dates, AssignedLots* assigned)
{
    // Opened before the comparison, so that the rows are checked and the results written within
    // the same transaction.
    Transaction transaction;
    for (const RowToEvade& evaded : rows) {
        if (const Result same = check_unchanged(evaded); !same.ok())
            return same;
    }
    AssignedLots lots;
    // The first row's order decides for all, so callers must give at least one row and not mix
    // orders for movements with orders for documents.
    const Result written = rows.front().order[DBOR::evasion] == DBOR::into_movement
        ? or_genera_mov(rows, dates.date, lots)
        : genera_doc_fisc(rows, dates, lots);
    const Result kept = written.ok() ? transaction.commit() : written;
    // The caller's lots are touched only after the commit, so a failure leaves them as they were.
    if (kept.ok() && assigned)
        *assigned = lots;
    return kept;
}

}
