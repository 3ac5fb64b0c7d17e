/*
 * Shows where the stock lies, by kind of deposit or deposit by deposit, with values at each
 * warehouse's own cost. walk_holdings does the reading for both forms: for each article it fills
 * one Holding per warehouse, cuts it down to the chosen deposit and to what the chosen party
 * holds, and passes them all to a visitor. SituationByKind adds them up in its bands,
 * stampa_sit_depo by deposit. list_sitd chooses between the two.
 */
#include "norvo/warehouse/prints/stock_situation.h"

#include "common/errors-warehouse.h"
#include "layouts/SIDE.h"
#include "layouts/SIMA.h"
#include "norvo/session/records.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "norvo/warehouse/prints/stock_walk.h"
#include "records/DBCF.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;
using SITD::Kind;

namespace {

// What one warehouse has of an article in the selected deposits.
struct Holding {
    std::string warehouse;
    rules::Stock stock = {};
    LireEuro cost = {};  // of a piece there
};
using Holdings = std::vector<Holding>;

}

static PrintOrder situation_order()
{
    return {.steps = get_num_in_file(DBMG::code), .action = SITD::Options::code};
}

static void keep_only(int kept, rules::Stock& stock)
{
    // Only the figures by deposit change; the other counters remain those of the whole warehouse.
    for (int deposit = 0; deposit < rules::deposit_count; ++deposit)
        if (deposit != kept)
            stock.set(DBMG::Stock::in_deposit[deposit], 0);
}

// Others have the rest of a deposit. What came back by a movement without his name isn't there any more.
static void keep_only(const std::map<GoodsPlace, Dec>& his, const std::string& warehouse, rules::Stock& stock)
{
    for (int deposit = 0; deposit < rules::deposit_count; ++deposit) {
        const auto there = his.find({warehouse, depocode_from_index(deposit)});
        const auto& held = DBMG::Stock::in_deposit[deposit];
        // He can't have more than the deposit holds. With 10 there, a balance of 4 leaves 4, one
        // of 12 leaves 10, and none or a negative one leaves 0.
        if (there == his.end() || there->second.sign() <= 0)
            stock.set(held, 0);
        else if (stock[held].compare(there->second) > 0)
            stock.set(held, there->second);
    }
}

static void walk_holdings(BasicReport& report, const SITD::Options& wanted,
    const std::function<void(RecordView<DBMG::Stored>, const Holdings&)>& visit)
{
    const Places places = places_of(wanted);
    // The cast needs the panel's orders to have the same numbers as those of ArticleOrder.
    const ArticleSelection selection {.order = static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .conditions = wanted.conditions};
    StockAtDate at_date(wanted.date);
    report.set_selection(Selection()
                             .add(stock_date_in_words(at_date.date()))
                             .add(places.in_words())
                             .add(find_record(DBCF::by_code(wanted.party))[DBCF::CFDE])
                             .add(selection.in_words()));
    LentByPlace lent;
    // What he has is counted up to the same day as the stock, or the two figures couldn't be
    // compared.
    if (!wanted.party.empty())
        report.fail(read_lent_by([&](const auto& movement) { return movement[DBMV::date] <= at_date.date(); },
            wanted.party, Lending::or_for_work, lent));
    // The holdings are made once and overwritten for each article, so a visitor must not keep
    // references to them.
    Holdings holdings;
    for (const std::string& warehouse : warehouse_codes(places.warehouse))
        holdings.push_back({warehouse});

    auto articles = selection.articles();
    for (const auto& article : report.walk(articles)) {
        if (!selection.takes(article))
            continue;
        for (Holding& holding : holdings) {
            report.fail(at_date.read(article.id, holding.warehouse, holding.stock));
            // The cost has to be found before the deposits are cut, so that it comes from the
            // warehouse's whole stock.
            report.fail(at_date.find_cost(article.id, holding.stock, holding.cost));
            if (!places.deposit.empty())
                keep_only(get_offset_from_code_deposito(places.deposit), holding.stock);
            if (!wanted.party.empty())
                keep_only(lent[article[DBMG::MGCD]], holding.warehouse, holding.stock);
        }
        visit(article, holdings);
    }
}

// ---- By the kinds of the deposits

namespace {

class SituationByKind {
public:
    using Sheets = decltype(Report(layouts::SIMA::layout));

    SituationByKind(Sheets& report, const SITD::Options& wanted)
        : report(report)
        , wanted(wanted)
    {
    }

    void print()
    {
        walk_holdings(report, wanted, [this](RecordView<DBMG::Stored> article, const Holdings& holdings) {
            // The article's line is only prepared here; print_sum prints it when a first line of
            // figures follows.
            report.band(layouts::SIMA::ROSM).fill(article);
            is_announced = false;
            // Availability joins all warehouses in one line, while the other form gives each
            // warehouse its own.
            if (wanted.kind == Kind::availability)
                return print_sum("Quantità", holdings);
            for (const Holding& holding : holdings)
                print_sum("Magazzino " + holding.warehouse, {&holding, 1});
        });
        if (with_values && report.has_printed())
            report.print(layouts::SIMA::FOSM);
    }

private:
    void add(const Holding& holding);
    void print_sum(const std::string& name, std::span<const Holding> holdings);

    Sheets& report;
    const SITD::Options& wanted;
    // Availability always shows values, whatever the option says, and the panel disables the
    // option for it.
    const bool with_values = wanted.with_values || wanted.kind == Kind::availability;
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    bool is_announced = false;  // the article's name stands over its lines
};

void SituationByKind::add(const Holding& holding)
{
    using namespace layouts::SIMA;
    // Columns 0 to 3 take the own deposits and 4 to 7 those of others, each as available,
    // unavailable, with others and total. The index moves on only after both the quantity and its
    // value are placed.
    std::size_t column = 0;
    for (const rules::Deposits deposits : {rules::own_deposits, rules::deposits_of_others}) {
        const StockByKind sums = calcgiac(holding.stock, deposits, kinds);
        for (const Dec& sum : {sums.available, sums.unavailable, sums.with_others, sums.total}) {
            report.band(R2SM).add(quantity[column], sum);
            // Each warehouse's quantity is valued before it is added, so a joined line keeps the
            // different costs.
            report.band(RVSM).add(value[column++], amount_of(sum, holding.cost));
        }
    }
}

void SituationByKind::print_sum(const std::string& name, std::span<const Holding> holdings)
{
    using namespace layouts::SIMA;
    auto quantities = report.band(R2SM);
    auto values = report.band(RVSM);
    quantities.clear();
    values.clear();
    for (const Holding& holding : holdings)
        add(holding);
    // Column 3 is the total of the own deposits. Goods of others can keep a line alive only when a
    // single deposit is chosen; otherwise an article with none of its own is left out unless zeros
    // are wanted.
    const Dec own = quantities[quantity[3]];
    const Dec of_others = wanted.deposits == SITD::Deposits::one ? quantities[quantity.back()] : 0;
    if (own.sign() == 0 && of_others.sign() == 0 && !wanted.with_zero)
        return;

    report.keep_together(ROSM, R2SM, RVSM);
    // The exchange returns the old mark, so the name is printed before the article's first line
    // only, and not at all when no line follows.
    if (!std::exchange(is_announced, true))
        report.print(ROSM);
    report.print(quantities.set(place, name));
    if (with_values)
        report.print(values);
    // This comes after the early return, so only the values of printed lines reach the final
    // total.
    for (const auto& column : value)
        report.band(FOSM).add(column, values[column]);
}

}

static void print_by_kind(const SITD::Options& wanted)
{
    Report report(layouts::SIMA::layout, situation_order());
    if (!report)
        return;
    if (wanted.kind == Kind::availability)
        report.set_title("Disponibilità nei depositi");
    SituationByKind(report, wanted).print();
    report.finish();
}

// ---- By deposit

namespace {

struct Held {
    Dec quantity;
    LireEuro value;
};

}

// Each warehouse at its own cost.
static Held held_in(int deposit, const Holdings& holdings)
{
    Held held;
    for (const Holding& holding : holdings)
        if (const Dec quantity = holding.stock[DBMG::Stock::in_deposit[deposit]]; quantity.sign() != 0)
            held = {held.quantity + quantity, sum(held.value, amount_of(quantity, holding.cost))};
    return held;
}

static void stampa_sit_depo(const SITD::Options& wanted)
{
    using namespace layouts::SIDE;
    Report report(layout, situation_order());
    if (!report)
        return;
    const bool with_values = wanted.with_values || wanted.kind == Kind::availability;
    report.use_header(with_values ? HDDV : HDSD);
    const DepositTitles titles = update_tbde_stuff();
    const auto name_of = [&](int place) { return depocode_from_index(place) + " " + titles.names[place]; };
    // Kept by the deposit's index, so the totals come out in that order and only for deposits that
    // had a line.
    std::map<int, LireEuro> totals;
    auto line = report.band(with_values ? ROSV : ROSD);
    walk_holdings(report, wanted, [&](RecordView<DBMG::Stored> article, const Holdings& holdings) {
        // The deposit must be blank at the start of each article, because the test below reads it
        // to learn whether a line was printed.
        line.clear();
        line.fill(article);
        for (int place = 0; place < rules::deposit_count; ++place)
            if (const Held held = held_in(place, holdings); held.quantity.sign() != 0) {
                report.print(
                    line.set(deposit, name_of(place)).set(quantity, held.quantity).set(value, held.value));
                totals[place] = sum(totals[place], held.value);
            }
        // An article without goods gets a single line with no deposit, if zeros are wanted.
        if (line.blank(deposit) && wanted.with_zero)
            report.print(line);
    });
    // With one deposit alone its total would just repeat the final one.
    if (with_values && totals.size() > 1)
        for (const auto& [place, total] : totals)
            report.print(report.band(ROST).set(deposit, name_of(place)).set(value, total));
    // What others have left here is no part of what the stock is worth.
    LireEuro all, own;
    for (const auto& [place, worth] : totals) {
        all = sum(all, worth);
        // The own deposits have the lower indexes, so everything from their end on belongs to
        // others.
        if (place < rules::own_deposits.end)
            own = sum(own, worth);
    }
    // With 100 in own deposits and 30 in those of others, FOSP shows 100. If only one sort has
    // value, FOST shows the whole: 100 or 30.
    const bool has_both = own != LireEuro() && own != all;
    if (with_values && report.has_printed())
        report.print(report.band(has_both ? FOSP : FOST).set(value, has_both ? own : all));
    report.finish();
}

static void list_sitd(const SITD::Options& wanted)
{
    // The availability of a single deposit is printed by deposit, since there are no kinds to add
    // up.
    if (wanted.kind == Kind::deposits
        || (wanted.kind == Kind::availability && wanted.deposits == SITD::Deposits::one))
        stampa_sit_depo(wanted);
    else
        print_by_kind(wanted);
}

Result StockSituationPanel::run(const Options& wanted)
{
    list_sitd(wanted);
    return 0;
}

void StockSituationPanel::rules()
{
    enable(options.warehouse, options.warehouses == SITD::Warehouses::one);
    enable(options.deposit, options.deposits == SITD::Deposits::one);
    enable(options.with_values, options.kind != Kind::availability);
}

Refusal StockSituationPanel::check()
{
    // The day is checked first, so its refusal comes before those about missing codes.
    if (const std::int32_t refused = check_stock_date(options.date))
        return {refused, options.date};
    // An empty code would pass for all warehouses in warehouse_codes, and an empty deposit for no
    // restriction in walk_holdings, so both are refused when one was asked for.
    if (options.warehouses == SITD::Warehouses::one && options.warehouse.empty())
        return {refusal::warehouse_missing, options.warehouse};
    if (options.deposits == SITD::Deposits::one && options.deposit.empty())
        return {refusal::deposit_missing, options.deposit};
    return {};
}

}
