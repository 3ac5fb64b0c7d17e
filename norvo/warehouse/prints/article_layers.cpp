/*
 * Works out an article's stock as layers of cost, by replaying its movements over an opening.
 * begin() takes that opening from kept DBLR rows, from older totals or from a replay of the year
 * before; the rows of the year then go through add() one by one. All of this works on the same
 * `made`, so the warehouses' copies are read first, then the opening, then the rows by date.
 * keep_layers() stores what is left for later years to go on from, while read_loads() gathers what
 * came in and leaves out what was sold.
 */
#include "norvo/warehouse/prints/article_layers.h"

#include "database/records.h"
#include "records/DBLR.h"
#include "rules/bounds.h"
#include "rules/stock_value.h"

#include <ranges>
#include <span>
#include <utility>

namespace norvo {

using namespace rules;

// ---- What is kept of movements that are gone

static int calendar_year(StockYear year)
{
    // Counts back from the calendar year in which the current one ends: if that is 2024, a `year`
    // of value 1 gives 2023.
    return calendar_date(settings().this_year.end).year - static_cast<int>(year);
}

static Result read_rest(const std::string& article, int year, StockLayers::Rest& rest)
{
    auto parts = scan(DBLR::by_article(article, year));
    for (const auto& part : parts)
        (part[DBLR::method] == DBLR::fifo ? rest.loads : rest.growths)
            .push_back({part[DBLR::quantity], part[DBLR::unit_value], part[DBLR::supplier]});
    return parts.result();
}

// A year also goes on from what the one before it has left, which in turn may be the previous one by then.
static Result forget_rests(const std::string& article, int year)
{
    // Collected first and removed after the scan, so that removals don't disturb it. With 2024 as
    // `year`, the rows of 2024 and those before 2022 go, while 2022 and 2023 stay.
    std::vector<Filed<DBLR::Stored>> outdated;
    auto parts = scan(DBLR::by_article(article));
    for (const auto& part : parts)
        if (part[DBLR::year] == year || part[DBLR::year] < year - 2)
            outdated.push_back(part);
    Result result = parts.result();
    for (const auto& part : outdated)
        if (result.ok())
            result = remove_record(part);
    return result;
}

static Result write_parts(Record<DBLR::Stored> first, std::span<const StockLayers::Part> parts)
{
    // Rows are numbered from 1 in the order of the parts, for each method anew. `first` is a copy,
    // so the caller's record keeps only what both methods share.
    for (int row = 0; const StockLayers::Part& part : parts) {
        first.set(DBLR::row, ++row).set(DBLR::supplier, part.supplier);
        first.set(DBLR::quantity, part.quantity).set(DBLR::unit_value, part.unit_value);
        if (const Result written = store_record(first, 0); !written.ok())
            return written;
    }
    return 0;
}

Result keep_layers(const std::string& article, const StockLayers& layers)
{
    const int year = calendar_year(year_in_view());
    const StockLayers::Rest rest = layers.rest();
    Record<DBLR::Stored> part;
    part.set(DBLR::article, article).set(DBLR::year, year);
    // The old rows go first, or the new ones, numbered from 1 again, would stand beside them.
    Result result = forget_rests(article, year);
    if (result.ok())
        result = write_parts(part.set(DBLR::method, DBLR::fifo), rest.loads);
    return result.ok() ? write_parts(part.set(DBLR::method, DBLR::lifo), rest.growths) : result;
}

// ---- What a year begins with

// What an earlier version has kept of all warehouses together, where that is their consolidated stock.
StockLayers::Rest ArticleLayers::rest_of_earlier_version(StockYear year, const Dec& stock) const
{
    LireEuro fifo;
    LireEuro lifo;
    for (const auto& copy : copies) {
        const auto kept = copy[DBMG::layers[static_cast<std::size_t>(year)]];
        fifo = sum(fifo, kept[DBMG::Layers::fifo]);
        lifo = sum(lifo, kept[DBMG::Layers::lifo]);
    }
    // The totals become a single layer at their average: 300 over a stock of 60 gives 60 pieces at
    // 5. That needs a stock above zero to divide by, and a fifo total of zero counts as nothing
    // kept.
    if (stock.sign() <= 0 || fifo == LireEuro())
        return {};
    return {.loads = {{stock, exact_unit_price(fifo, stock)}},
        .growths = {{stock, exact_unit_price(lifo, stock)}}};
}

// All that the year before has left is gone for now; what of it is carried over comes back, at its own cost.
Result ArticleLayers::read_year_before(const std::string& article, StockYear year)
{
    // The current year replays the whole previous one, whose own begin() may come back here once
    // more. That second call only reads kept rows, which ends the recursion.
    Result read;
    if (year == StockYear::current) {
        read = begin(article, StockYear::previous);
        if (read.ok())
            read = read_rows(article, StockYear::previous, 0, {});
    } else {
        StockLayers::Rest rest;
        read = read_rest(article, calendar_year(year) - 1, rest);
        made.begin(rest);
    }
    // Noted before the unload and after the inner begin(), which sets the same flag for its own
    // year.
    knows_year_before = !made.empty();
    made.unload(made.last().stock);
    return read;
}

void ArticleLayers::carry_over(const CarriedOver& goods)
{
    // The cost given with the goods counts only where no layers of the year before are known to
    // take them back from.
    if (knows_year_before)
        made.take_back(goods.quantity);
    else
        made.load(goods.quantity, goods.cost);
}

// By a few movements, which are read once.
Result ArticleLayers::read_carried_over()
{
    if (carried_over)
        return 0;
    // One pass gathers them for all articles, by year and then by article, so neither the next
    // article nor the replay of the previous year scans the heads again.
    auto& all = carried_over.emplace();
    auto heads = scan(DBMV::by_date());
    for (const auto& head : heads) {
        if (!head[DBMV::carries_over] || head[DBMV::goods_of_others])
            continue;
        auto rows = scan(DBRM::by_head(head.id));
        for (const auto& row : rows)
            all[static_cast<std::size_t>(year_of(head))][row[DBRM::article]].push_back(
                {row[DBRM::fiscal_quantity], row[DBRM::fiscal_value]});
        if (!rows.result().ok())
            return rows.result();
    }
    return heads.result();
}

// What last year has left comes first, whenever it was carried over. What was consolidated before that has it
// in its layers already.
Result ArticleLayers::begin(const std::string& article, StockYear year)
{
    Result read = read_carried_over();
    Stock consolidated;
    Stock to_carry_over;
    for (const auto& copy : copies) {
        add_counters(consolidated, copy[consolidated_stock(year)]);
        if (year == StockYear::current)
            add_stock_to_carry_over(to_carry_over, copy);
    }
    std::vector<CarriedOver> from_last_year;
    if (const Dec left = giacenza(to_carry_over); left.sign() != 0)
        from_last_year.push_back({left, average_cost(to_carry_over)});
    // Needs read_carried_over() to have run, since that fills the optional. An article without
    // such goods gets an empty list.
    for (const CarriedOver& goods : (*carried_over)[static_cast<std::size_t>(year)][article])
        from_last_year.push_back(goods);
    const Dec stock = giacenza(consolidated);
    // `whole` is what the kept layers should add up to if they include last year's goods: 100
    // consolidated and 30 carried over make 130.
    Dec whole = stock;
    for (const CarriedOver& goods : from_last_year)
        whole = whole + goods.quantity;

    made = {};
    knows_year_before = false;
    StockLayers::Rest rest;
    if (read.ok())
        read = read_rest(article, calendar_year(year), rest);
    if (rest.growths.empty())
        rest = rest_of_earlier_version(year, stock);
    const bool has_rest = !rest.growths.empty();
    // In that example, 130 kept pieces are the complete opening and nothing needs replaying. With
    // 100 kept, they are the consolidated stock alone, and the 30 are still to be added below.
    if (has_rest && rest.quantity() == whole) {
        made.begin(rest);
        return read;
    }
    const bool is_consolidated_alone = has_rest && rest.quantity() == stock;
    // An opening stock that was typed since comes in place of what last year had left, which were the oldest.
    if (const Dec replaced = rest.quantity() - whole;
        has_rest && !is_consolidated_alone && year == StockYear::current && replaced.sign() > 0) {
        // With 150 kept against a whole of 130, the 20 oldest are dropped.
        made.begin(rest.without_oldest(replaced));
        if (whole.sign() < 0)
            made.unload(-whole);
        return read;
    }
    // This may run begin() for the previous year, which resets `made`, so nothing of this year's
    // opening may go in before it. What was worked out above is in locals and survives.
    if (read.ok())
        read = read_year_before(article, year);
    if (is_consolidated_alone)
        made.begin(rest);
    for (const CarriedOver& goods : from_last_year)
        carry_over(goods);
    // Without kept layers the consolidated stock enters as one layer at its average cost, after
    // last year's goods so that those stay the older ones. A negative stock is unloaded instead.
    if (!is_consolidated_alone && stock.sign() > 0)
        made.load(stock, average_cost(consolidated));
    else if (!is_consolidated_alone && stock.sign() < 0)
        made.unload(-stock);
    return read;
}

// ---- Its rows

// Goods that go to another warehouse by two corrections of one day are the same goods, at their own cost.
void ArticleLayers::add(const ArticleHistory::Entry& entry)
{
    using enum MovementType;
    const Movement& movement = entry.movement;
    // What was corrected away counts for its own day only, so the first row of another date clears
    // it.
    if (std::exchange(corrected_on, movement.date) != movement.date)
        corrected_away = {};
    Dec quantity = entry.row[DBRM::fiscal_quantity];
    // A load of minus the quantity, with its value and party, rather than an unload, which knows
    // neither.
    if (movement.causal.type == supplier_return)  // of the load that they came with
        return made.load(-quantity, entry.row[DBRM::fiscal_value], entry.head[DBMV::party]);
    if (movement.kind == DBMV::unload) {
        if (movement.causal.type == correction)
            corrected_away = corrected_away + quantity;
        return made.unload(quantity);
    }
    if (movement.causal.type == customer_return)
        return made.take_back(quantity);
    if (movement.causal.type == other_load && corrected_away.sign() > 0 && quantity.sign() > 0) {
        // If 10 pieces were corrected away and 15 come in on the same day, 10 are taken back at
        // their own cost and 5 go on as a new load at the row's value. The unload has to come
        // first in the walk.
        const Dec back = lesser(quantity, corrected_away);
        made.take_back(back);
        corrected_away = corrected_away - back;
        quantity = quantity - back;
        if (quantity.sign() == 0)
            return;
    }
    made.load(quantity, entry.row[DBRM::fiscal_value], entry.head[DBMV::party]);
}

Result ArticleLayers::read_rows(
    const std::string& article, StockYear year, DayNumber last_day, const Visit& visit)
{
    // Makes the first dated row clear what an earlier article or year has left in corrected_away.
    corrected_on = 0;
    const auto take = [&](const ArticleHistory::Entry& entry) {
        const int kind = entry.movement.kind;
        // Rows that carry over are in the opening already and would count twice. True passes over
        // a row and lets the walk go on.
        if (entry.row[DBRM::goods_of_others] || entry.head[DBMV::carries_over]
            || (kind != DBMV::load && kind != DBMV::unload))
            return true;
        // Before the visit, so that the visitor finds the layers as they are after this row.
        add(entry);
        const Dec quantity = entry.row[DBRM::fiscal_quantity];
        return !visit
            || visit({entry.movement.date, entry.causal_name, kind == DBMV::load ? quantity : 0,
                kind == DBMV::unload ? quantity : 0});
    };
    return history.walk(article, {0, last_day}, take, year);
}

Result ArticleLayers::read_opening(const Filed<DBMG::Stored>& article)
{
    copies.clear();
    for (const std::string& warehouse : warehouses) {
        const auto copy = record_by_id<DBMG::Stored>(article.id, get_magaref_from_code(warehouse));
        if (copy.failed())
            return copy.result;
        copies.push_back(copy);
    }
    return begin(article[DBMG::MGCD], year_in_view());
}

Result ArticleLayers::read_to_consolidate(const Filed<DBMG::Stored>& article, DayNumber cut_off)
{
    const Result opened = read_opening(article);
    return opened.ok() ? read_rows(article[DBMG::MGCD], year_in_view(), cut_off, {}) : opened;
}

Result ArticleLayers::read(const Filed<DBMG::Stored>& article, DayNumber last_day, const Visit& visit)
{
    if (const Result opened = read_opening(article); !opened.ok())
        return opened;
    const DayNumber start = settings().year().start;
    const char* const what = consolidated_on < start ? "Giacenza iniziale" : "Giacenza consolidata";
    const Dec stock = made.last().stock;
    // The opening is shown as a first load, dated at the consolidation or the start of the year,
    // whichever is later. A visitor that stops here ends the reading without an error.
    if (stock.sign() != 0 && visit && !visit({std::max(consolidated_on, start), what, stock, 0}))
        return 0;
    return read_rows(article[DBMG::MGCD], year_in_view(), last_day, visit);
}

// ---- What came in

// What is kept to go on from begins a year, or else the loads of the year before do.
static Result read_earlier_loads(const std::string& article, StockYear year, DayNumber last_day,
    std::int32_t but_of_movement, StockLayers& loads)
{
    StockLayers::Rest kept;
    Result read = read_rest(article, calendar_year(year), kept);
    if (read.ok() && kept.loads.empty()) {
        // read_loads() fills `loads` itself, so this returns before the begin() below would put
        // the empty `kept` there. For the previous year it doesn't come back here, and the
        // recursion ends.
        if (year == StockYear::current)
            return read_loads(article, StockYear::previous, last_day, but_of_movement, loads);
        read = read_rest(article, calendar_year(year) - 1, kept);
    }
    loads.begin(kept);
    return read;
}

Result read_loads(const std::string& article, StockYear year, DayNumber last_day,
    std::int32_t but_of_movement, StockLayers& loads)
{
    const Result read = read_earlier_loads(article, year, last_day, but_of_movement, loads);
    if (!read.ok())
        return read;
    // Asked before any row is added: loads known from the year before already hold the goods that
    // were carried over, and those rows must not add them again.
    const bool knows_year_before = !loads.empty();
    const auto take = [&](const ArticleHistory::Entry& entry) {
        const Movement& movement = entry.movement;
        const Dec pieces = pieces_loaded(movement.causal, movement.kind, entry.row[DBRM::fiscal_quantity]);
        if (pieces.sign() != 0 && !(movement.carries_over && knows_year_before)
            && entry.row[DBRM::head] != but_of_movement)
            loads.load(pieces, entry.row[DBRM::fiscal_value], entry.head[DBMV::party]);
        return true;
    };
    return ArticleHistory().walk(article, {0, last_day}, take, year);
}

std::optional<LireEuro> newest_cost(const StockLayers& layers, std::string_view supplier)
{
    const auto loads = layers.rest().loads;
    // The supplier's newest load wins even at a value of zero; only then does anybody's newest
    // load with a value count. With A at 5, B at 7 and A at 0, oldest first, A gets 0 and C gets
    // 7.
    for (const auto& part : std::views::reverse(loads))
        if (!supplier.empty() && part.supplier == supplier)
            return part.unit_value;
    for (const auto& part : std::views::reverse(loads))
        if (part.unit_value != LireEuro())
            return part.unit_value;
    return {};
}

}
