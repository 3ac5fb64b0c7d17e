/*
 * Looks for figures in a card that don't agree with each other and returns the warnings to give.
 * The archive's code decides what is looked at: an entry is summed, an open item has its schedule
 * worked out anew, and documents and orders go through one common check once they are built as
 * trades from the card. Movements have no totals to compare here, but share the comparison of
 * quantities and values with the trades. Other archives give an empty list.
 */
#include "norvo/exchange/cards/contradictions.h"

#include "common/errors-sales.h"
#include "common/upkeep.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/accounting/unlikely_dates.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/trade/kept_terms.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <algorithm>

namespace norvo {

using rules::Dec;
using Warnings = std::vector<std::int32_t>;

static database::CardImage image_of(Card& card)
{
    return {{card.bytes().begin(), card.bytes().end()}, {card.all_rows().begin(), card.all_rows().end()}};
}

static bool is_balanced(const database::StoredEntry& entry)
{
    // The turnovers of the rows are added up, and the entry balances when nothing is left over.
    AccountTurnover turnover;
    for (const auto& row : entry.rows)
        turnover += turnover_of(row);
    return turnover.balance().sign() == 0;
}

static bool has_its_totals(Trade& trade)
{
    // The totals are worked out again from the trade and then compared with its head. If that
    // can't be done, they count as contradicting.
    rules::Totals totals;
    if (!_upd_Castle_and_Tot(trade, totals).ok())
        return false;
    const auto same = [&](OfHead::Amount OfHead::*role, const rules::LireEuro& amount) {
        // An amount that this head has no place for can't contradict anything.
        return !trade.head.has(role) || in_account_currency(trade.head[role]) == in_account_currency(amount);
    };
    return same(&OfHead::total, totals.total) && same(&OfHead::vat, totals.vat)
        && same(&OfHead::taxable, totals.taxable);
}

static void warn(Warnings& found, std::int32_t warning)
{
    // The same contradiction in ten rows gives one warning.
    if (std::ranges::find(found, warning) == found.end())
        found.push_back(warning);
}

// Only of these rows is it known what the stock has to count: the second unit may have held more when they
// were written.
static bool is_in_first_unit(std::string_view unit, RecordView<DBMG::Stored> article)
{
    return unit.empty() || unit == article[DBMG::unit];
}

static void compare_with_stock(Warnings& found, const rules::RowUnit& row, const rules::LireEuro& unit_value,
    const rules::LireEuro& fiscal_value)
{
    // In the first unit a quantity is its number of pieces: 12 typed against 10 in the fiscal
    // quantity gives a warning. Values are compared after both are brought to the account
    // currency.
    if (row.quantity.typed() != row.pieces)
        warn(found, warning::pieces_against_quantity);
    if (in_account_currency(unit_value) != in_account_currency(fiscal_value))
        warn(found, warning::value_against_price);
}

static Warnings contradictions_in(Trade& trade)
{
    Warnings found;
    if (!has_its_totals(trade))
        found.push_back(warning::totals_against_rows);
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        // Rows that aren't articles keep a null pointer here and pass both checks below.
        const Article* const article = is_article(row) ? trade.article_of(row) : nullptr;
        if (article && row[&OfRow::quantity].sign() == 0)
            warn(found, warning::row_without_quantity);
        if (article && is_in_first_unit(row[&OfRow::unit], *article))
            compare_with_stock(found, {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]},
                getLorScoNet(trade.head, row).net_unit, row[&OfRow::fiscal_value]);
    }
    return found;
}

static Warnings contradictions_in(const WholeCard<DBMV::Stored, DBRM::Stored>& movement)
{
    Warnings found;
    for (const auto& row : movement.rows) {
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        if (article && is_in_first_unit(row[DBRM::unit], article))
            compare_with_stock(found, {row[DBRM::quantity], row[DBRM::fiscal_quantity]},
                row[DBRM::unit_value], row[DBRM::fiscal_value]);
    }
    return found;
}

static bool has_its_instalments(Record<DBPA::Stored> item)
{
    if (fill_scad_preimpo(item).empty() || item[DBPA::type] == DBPA::preset)
        return true;
    // The item came by value, so its instalments can be emptied here without touching the
    // caller's. The first schedule is the one that came; the second has only the rest of the item
    // to go by. Schedules of different length differ as well.
    const auto came = schedule_of(item);
    for (const auto& place : DBPA::instalments)
        item[place].clear();
    return std::ranges::equal(came, schedule_of(item), [](const auto& one, const auto& other) {
        return one.due == other.due && in_account_currency(one.amount) == in_account_currency(other.amount);
    });
}

static Warnings contradictions_in_item(const Record<DBPA::Stored>& item)
{
    Warnings found;
    if (!has_its_instalments(item))
        found.push_back(warning::instalments_against_terms);
    if (const UnlikelyDate date = unlikely_date(item, Record<DBPA::Stored>()); date.warning)
        found.push_back(date.warning);
    return found;
}

template <class Side> static Warnings contradictions_in_order(Card& card)
{
    OrderOf<Side> order(image_of(card));
    OrderTrade<Side> trade(order);
    return contradictions_in(trade);
}

std::vector<std::int32_t> contradictions_in(Code archive, Card& card)
{
    switch (archive) {
    case DBPN::code:
        return is_balanced(database::StoredEntry(image_of(card))) ? Warnings()
                                                                  : Warnings {warning::entry_came_unbalanced};
    case DBPA::code:
        return contradictions_in_item(Record<DBPA::Stored>(card.bytes()));
    case DBMV::code:
        return contradictions_in(WholeCard<DBMV::Stored, DBRM::Stored>(image_of(card)));
    case DBDF::code: {
        Document document(image_of(card));
        DocumentTrade trade(document);
        // This comes before the check, which works out totals and net prices from the trade.
        find_terms(trade);
        return contradictions_in(trade);
    }
    case DBOR::code:
        return contradictions_in_order<Selling>(card);
    case DBAQ::code:
        return contradictions_in_order<Buying>(card);
    default:
        return {};
    }
}

}
