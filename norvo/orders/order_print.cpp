/*
 * Puts an order on paper: it becomes a letter, its rows are cut down to those to print, given
 * notes and perhaps joined, and the whole goes to a TradePrint. print_order opens a print for a
 * single order and finishes it, while add_order puts one into a print that the caller holds. Both
 * kinds of order pass through print_some, which takes its order by value, so the caller's keeps
 * its rows. The steps there can't be swapped freely, since each works on the rows as the one
 * before has left them.
 */
#include "norvo/orders/order_print.h"

#include "common/documents.h"
#include "common/letters.h"
#include "common/orders.h"
#include "database/client.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/row_windows.h"
#include "norvo/trade/trade_print.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/trade_totals.h"
#include "rules/stock.h"

#include <algorithm>
#include <map>

namespace norvo {

namespace {

// Equal for articles that are printed as one, also where 1,5 is typed on one and 1,50 on the other. The texts
// under an article belong to it.
struct PrintedRow {
    // The five texts of the article's row, then the description of each row under it, so the same
    // article with other texts stays apart.
    std::vector<std::string> words;
    std::array<rules::Dec, 3> figures;

    // A strict weak ordering, as the key of a std::map needs: the words decide, and the figures
    // only where the words are the same.
    bool operator<(const PrintedRow& other) const
    {
        const auto is_less = [](const rules::Dec& a, const rules::Dec& b) { return a.compare(b) < 0; };
        if (words != other.words)
            return words < other.words;
        return std::ranges::lexicographical_compare(figures, other.figures, is_less);
    }
};

}

// The quantity stays out of the key, since it is what join_equal_rows adds up.
static PrintedRow printed_row(TradeRow row)
{
    const rules::LireEuro price = row[&OfRow::price];
    return {{row[&OfRow::article], row[&OfRow::description], row[&OfRow::discount], row[&OfRow::unit],
                row[&OfRow::vat_code]},
        {price.lire, price.euro, row[&OfRow::surcharge]}};
}

// A row goes only if it lacks the mark for orders and has no ordered quantity either: a quantity
// keeps even an unmarked row.
template <class Side> static void keep_printed_rows(OrderOf<Side>& order)
{
    std::erase_if(order.rows, [](auto& row) {
        const TradeRow by_roles(Side::fields.row, row.bytes());
        return !(by_roles[&OfRow::printed_on] & printed_on::order) && row.blank(Side::ordered);
    });
}

// The first of equal rows stands for all. It is worth their sum, each rounded as in the totals: answers what
// each row is worth by now.
template <class Side> static std::vector<rules::RowValues> join_equal_rows(OrderOf<Side>& order)
{
    const TradeHead head(Side::fields.head, order.head.bytes());
    std::vector<rules::RowValues> values;
    std::map<PrintedRow, std::size_t> places;
    // The rows are taken out whole and put back group by group, so the size of order.rows is the
    // place of the next new article.
    auto rows = std::exchange(order.rows, {});
    for (auto row = rows.begin(); row != rows.end();) {
        const TradeRow first(Side::fields.row, row->bytes());
        PrintedRow printed = printed_row(first);
        // A group ends before the next row that names an article or has an ordered quantity; what
        // lies between are the texts of the first.
        const auto next = std::find_if(row + 1, rows.end(), [](const auto& other) {
            return rules::names_article(other.characters(Side::article)) || !other.blank(Side::ordered);
        });
        for (auto text = row + 1; text != next; ++text)
            printed.words.push_back(TradeRow(Side::fields.row, text->bytes())[&OfRow::description]);
        // With A and its text, then B, then A with the same text, the places are 0, 2 and again 0:
        // the last group isn't put back, and its quantity goes to row 0.
        const auto [known, is_new] = places.try_emplace(std::move(printed), order.rows.size());
        if (is_new) {
            order.rows.insert(order.rows.end(), row, next);
            // One entry for each row, texts included, because the letter asks for the values by
            // the row's place.
            values.resize(order.rows.size());
        } else {
            order.rows[known->second]
                .add(typed(Side::ordered), (*row)[Side::ordered].typed())
                .add(Side::ordered_pieces, (*row)[Side::ordered_pieces]);
        }
        // A new place starts from the empty values that resize has made. Gross, discount and net
        // are added up, but the net price of a unit is replaced and not summed, as it doesn't grow
        // with the quantity.
        const rules::RowValues own = rules::row_amounts(price_of(first));
        rules::RowValues& joined = values[known->second];
        joined = {sum(joined.gross, own.gross), sum(joined.discount, own.discount), sum(joined.net, own.net),
            getLorScoNet(head, first).net_unit};
        row = next;
    }
    return values;
}

// Under an article stand the supplier's own code for it, and a day of delivery that isn't the order's.
template <class Side> static void add_row_notes(Trade& order, DayNumber delivery)
{
    // From the last row to the first, so that an inserted note doesn't shift the rows still to be
    // visited. Both notes go in at the same place, hence the supplier's code, inserted second,
    // stands above the day.
    for (std::size_t i = order.row_count(); i > 0; --i) {
        const Article* const article = order.article_of(order.row(i - 1));
        const DayNumber day = order.row(i - 1)[Role<holds::Date>(Side::row_delivery_date)];
        if (day != 0 && day != delivery)
            make_description(order.insert_row(i), MGetString(text_id::ORLC, {day_in_words(day)}));
        if (!Side::purchases || !article)
            continue;
        if (const std::string code = rules::suppliers_code(*article, order.head[&OfHead::party]);
            !code.empty())
            make_description(order.insert_row(i), MGetString(text_id::ORLV, {code}));
    }
}

static void add_facts(RecordView<DBOR::Stored> head, Letter& letter)
{
    if (!has_typed_days(head))
        letter.totals.due.clear();  // they count from the invoice, which comes with the goods
    letter.add_fact(text_id::LTvr, head[DBOR::their_reference]);
    letter.add_fact(text_id::LTtr, head[DBOR::traceability]);
    letter.add_note(head[DBOR::remarks]);
    // The first payment below is what is owed beyond the total less what was paid: with a total of
    // 100, advances of 20, a down payment of 10 and 72 owed, it is 72 + 30 - 100 = 2.
    const rules::LireEuro paid = sum(advances_of(head), head[DBOR::down_payment]);
    letter.add_payment(text_id::LTsp, sum(sum(letter.totals.owed, paid), -letter.totals.total));
    letter.add_payment(text_id::LTac, -advances_of(head));
    letter.add_payment(text_id::LTcr, -head[DBOR::down_payment]);
    // The closing line with what is owed only makes sense under at least one payment.
    if (!letter.payments.empty())
        letter.payments.push_back({MGetString(text_id::LTnp), letter.totals.owed});
}

static void add_facts(RecordView<DBAQ::Stored> head, Letter& letter)
{
    using namespace DBAQ;
    letter.totals.due.clear();  // they count from the supplier's invoice
    // The invoice's addressee is noted only if a name is given and it isn't the company's own.
    if (head[invoiced_name] != company_record()[TBUT::UTDE] && !head.blank(invoiced_name)) {
        letter.add_note(MGetString(text_id::ORLF,
            {joined_words({head[invoiced_name], head[invoiced_more_name], head[invoiced_address],
                              head[invoiced_postcode], head[invoiced_town], head[invoiced_province]},
                " ")}));
    }
    letter.add_note(head[remarks]);
}

template <class Side> static std::string heading_of(OrderOf<Side>& order)
{
    const TradeHead head(Side::fields.head, order.head.bytes());
    return order.head[Side::confirmed] ? MGetString(Side::purchases ? text_id::ORTI : text_id::ORCO,
               {fill_numdoc_from_fields(head[&OfHead::number], head[&OfHead::suffix])})
                                       : MGetString(text_id::ORBO);
}

// The order has the address, so it is printed all the same.
template <class Side> static void log_missing_party(TradeHead head)
{
    if (const auto party = find_record(DBCF::by_code(head[&OfHead::party])); !party)
        ignore(ZRTAdd_Internal_Err(Side::purchases ? id("POAQ") : id("POOR"), party.result, Side::Head::code,
                   head[&OfHead::party]),
            "the print doesn't depend on the log");
}

template <class Side>
static void print_some(TradePrint& print, OrderOf<Side> order, const TradeFields& fields)
{
    StoredRows rows(order.rows);
    // The trade works on this function's own head and rows, which the steps below still change.
    Trade trade(fields, order.head.bytes(), rows);
    Letter letter;
    // Made before rows are dropped or joined, and before add_facts, which reads and changes the
    // letter's totals.
    print.report().fail(letter_of(trade, heading_of<Side>(order), letter));
    const DayNumber delivery = order.head[Side::delivery_date];
    letter.add_fact(text_id::ORLD, day_in_words(delivery));
    add_facts(order.head, letter);
    letter.head_archive = Side::Head::code;
    letter.row_archive = Side::Row::code;
    log_missing_party<Side>(trade.head);
    // Dropping comes before the notes, so that these aren't put to its test. Joining comes after
    // them: equal articles with different days of delivery then have different texts and stay
    // apart, and the values match the rows' final places.
    keep_printed_rows<Side>(order);
    add_row_notes<Side>(trade, delivery);
    if (company_status()[Side::joins_printed_rows] != 0)
        letter.values_of_row
            = [values = join_equal_rows<Side>(order)](std::size_t row) { return values.at(row); };
    print.take_copies(find_record(TBTD::by_code(trade.head[&OfHead::type])));
    print.add(trade, letter);
}

void add_order(TradePrint& print, const OrderOf<Selling>& order)
{
    // The refunded part is left out of a copy, as the caller's order is const. If there was one,
    // the due dates are written anew before print_some makes the letter from them.
    OrderOf<Selling> now = order;
    if (leave_out_refunded(now.head))
        write_due_dates({Selling::fields.head, now.head.bytes()}, {});  // they ask for the rest alone
    print_some<Selling>(print, now, Selling::fields);
}

void add_order(TradePrint& print, const OrderOf<Buying>& order)
{
    // A copy of the fields, in which the destination's address comes from the order's own columns.
    TradeFields fields = Buying::fields;
    fields.head.destination_address
        = {DBAQ::destination_name, DBAQ::destination_more_name, DBAQ::destination_address,
            DBAQ::destination_town, DBAQ::destination_postcode, DBAQ::destination_province};
    print_some<Buying>(print, order, fields);
}

Code customer_order_layout()
{
    return is_on(other_order_layout) ? id("ORX1") : 0;
}

// The heading also names the print. Only a customer's order can get its layout from the
// configuration.
template <class Side> static bool print_alone(OrderOf<Side> order, Code action, PrintTo place)
{
    const TradeHead head(Side::fields.head, order.head.bytes());
    TradePrint print(find_record(TBTD::by_code(head[&OfHead::type])),
        {.action = action,
            .session = Side::Head::code,
            .layout = Side::purchases ? 0 : customer_order_layout(),
            .to_viewer = place == PrintTo::screen,
            .name = heading_of<Side>(order)});
    add_order(print, order);
    return print.finish();
}

bool print_order(const OrderOf<Selling>& order, PrintTo place)
{
    return print_alone<Selling>(order, id("PROR"), place);
}

bool print_order(const OrderOf<Buying>& order, PrintTo place)
{
    return print_alone<Buying>(order, id("PRAQ"), place);
}

}
