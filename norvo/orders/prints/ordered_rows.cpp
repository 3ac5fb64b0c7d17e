/*
 * Collects the order rows that a situation asks for. A scan over the index that suits the wanted
 * order feeds tests on the row, then tests on its head and on the cards of party and article. What
 * passes is copied into an OrderedRow, with values converted at the order's exchange rate, so that
 * the prints can group and total rows without the records. Side supplies tables and fields, so one
 * body serves sales and purchases.
 */
#include "norvo/orders/prints/ordered_rows.h"

#include "norvo/orders/order.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/trade_head.h"
#include "rules/evaded_value.h"

#include <map>

namespace norvo {

std::string RowSelection::in_words() const
{
    // In the order of RowSelection::Rows, which starts at 1: open is 2 and picks of_rows[1],
    // "Righe da evadere".
    constexpr const char* of_rows[] = {"Righe evase", "Righe da evadere", "Tutte le righe"};
    // list_cli_sitord fills one of the two agents and leaves the other empty, so joining them
    // gives the one that was set.
    const std::string agent = agent_of_order + agent_of_row;
    return std::string(Selection()
                           .add(of_rows[static_cast<std::size_t>(rows) - 1])
                           .add("Codice", parties)
                           .add("Articolo", articles)
                           .add("Ordini", period)
                           .add("Numero", numbers)
                           .add("Consegna", deliveries)
                           .add("Agente " + agent, !agent.empty())
                           .add(conditions));
}

// The scan narrows by the first key of its index alone. The range of articles is applied here and
// not in takes_row, so it has effect in article_and_party order only; the range of parties is
// tested again there.
template <class Side> static Scan<typename Side::Row> rows_in(RowOrder order, const RowSelection& wanted)
{
    switch (order) {
    case RowOrder::party_and_article:
        return scan_range(Side::rows_by_party, wanted.parties);
    case RowOrder::party_and_date:
        return scan_range(Side::rows_by_party_and_date, wanted.parties);
    case RowOrder::article_and_party:
        return scan_range(Side::rows_by_article, wanted.articles);
    case RowOrder::order:
        break;
    }
    // The whole table is walked by head, which keeps the rows of an order together.
    return scan(Side::rows_by_head());
}

template <class Side> static bool takes_row(const RowSelection& wanted, RecordRef<typename Side::Row> row)
{
    using enum RowSelection::Rows;
    const TradeRow roles(Side::fields.row, row.bytes());
    // The comparison names the kind to refuse: open for a fully evaded row, evaded for one that
    // isn't. With rows == open, a fully evaded row gives open != open and drops out, while a
    // partly evaded one stays. Rows::all equals neither, so it takes both.
    return !row.blank(Side::ordered) && (wanted.with_uncounted || row[Side::row_counts])
        && wanted.rows != (row[Side::row_fully_evaded] ? open : evaded)
        && wanted.parties.holds(row[Side::party_of_row])
        && wanted.deliveries.holds(row[Side::row_delivery_date])
        && (wanted.agent_of_row.empty() || roles[&OfRow::agent] == wanted.agent_of_row);
}

template <class Side>
static bool takes_order(const RowSelection& wanted, RecordRef<typename Side::Head> order)
{
    const TradeHead head(Side::fields.head, order.bytes());
    return wanted.period.holds(head[&OfHead::date]) && wanted.numbers.holds(recall_number(order))
        && (wanted.agent_of_order.empty() || head[&OfHead::agent] == wanted.agent_of_order)
        && wanted.conditions.pass(order);
}

// A card that isn't on file passes.
template <class Of> static bool card_passes(const Conditions& conditions, const KeyValue<Of>& key)
{
    // Without a condition on this table the card isn't read at all.
    if (!conditions.any(Of::code))
        return true;
    const auto card = find_record(key);
    return !card || conditions.pass(card);
}

template <class Side>
static OrderedRow ordered_row(RecordRef<typename Side::Head> order, RecordRef<typename Side::Row> line)
{
    const TradeHead head(Side::fields.head, order.bytes());
    const TradeRow row(Side::fields.row, line.bytes());
    // The rate is the one on the order's own head, and both values below are converted with it.
    const rules::ExchangeRates exchange {
        .rates = exchange_rates(head[&OfHead::currency], head[&OfHead::exchange_rate])};
    const rules::RowQuantity open = rules::open_in_row<Side>(line);
    return {.order = order[Side::internal_number],
        .row = line[Side::row_number],
        .number = head[&OfHead::number],
        .date = head[&OfHead::date],
        .delivery = line[Side::row_delivery_date],
        .party = head[&OfHead::party],
        .destination = head[&OfHead::destination],
        .article = row[&OfRow::article],
        .description = row[&OfRow::description],
        .unit = row[&OfRow::unit],
        .holds = rules::unit_of<Side>(line),
        .evaded = line[Side::evaded],
        .open = open,
        .evaded_value = do_changeval(exchange, rules::evaded_value<Side>(line)),
        .open_value = do_changeval(exchange, value_left(line))};
}

template <class Side>
std::vector<OrderedRow> ordered_rows(const RowSelection& wanted, RowOrder order, BasicReport& report)
{
    std::vector<OrderedRow> taken;
    std::map<std::string, std::string> units;  // of pieces, by article
    // Kept from one row to the next: while rows of the same order follow each other, their head is
    // read once.
    Found<typename Side::Head> head;
    auto rows = rows_in<Side>(order, wanted);
    for (auto& row : report.walk(rows)) {
        if (!takes_row<Side>(wanted, row))
            continue;
        if (head[Side::internal_number] != row[Side::row_head])
            head = find_record(Side::by_internal_number(row[Side::row_head]));
        // A failed read goes to the report, whereas a head that is merely absent just drops the
        // row below.
        if (head.failed())
            report.fail(head.result);
        // The cards come last, since testing them may cost two more reads for each row.
        if (!head || !takes_order<Side>(wanted, head)
            || !card_passes(wanted.conditions, DBCF::by_code(row[Side::party_of_row]))
            || !card_passes(wanted.conditions, DBMG::by_code(row[Side::article])))
            continue;
        OrderedRow& ordered = taken.emplace_back(ordered_row<Side>(head, row));
        // The unit is looked up at the first row of an article and reused for its later ones.
        const auto [unit, is_new] = units.try_emplace(ordered.article);
        if (is_new)
            unit->second = find_record(DBMG::by_code(ordered.article))[DBMG::unit];
        ordered.unit_of_pieces = unit->second;
    }
    return taken;
}

// The template's body is in this file, so other files can link only to the sides instantiated
// here.
template std::vector<OrderedRow> ordered_rows<Selling>(const RowSelection&, RowOrder, BasicReport&);
template std::vector<OrderedRow> ordered_rows<Buying>(const RowSelection&, RowOrder, BasicReport&);

}
