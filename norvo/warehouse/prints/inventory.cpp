#include "norvo/warehouse/prints/inventory.h"

#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "layouts/INFI.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/inventory_counts.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/stock_at_date.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

using rules::Dec;

static ArticleSelection make_selections(const INFI::Options& wanted)
{
    return {.order = static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .categories = wanted.categories,
        .supplier = wanted.supplier,
        .typology = wanted.typology,
        .conditions = wanted.conditions};
}

// None for a code that means no deposit.
static rules::Deposits deposits_of(const INFI::Options& wanted)
{
    if (wanted.deposits != INFI::Deposits::one)
        return wanted.deposits == INFI::Deposits::own ? rules::own_deposits : rules::deposits_of_others;
    const int deposit = get_offset_from_code_deposito(wanted.deposit);
    return deposit == rules::no_deposit ? rules::Deposits {0, 0} : rules::Deposits {deposit, deposit + 1};
}

static bool wants_adjustment(const INFI::Options& wanted)
{
    return wanted.kind == INFI::Kind::differences && wanted.adjusts;
}

namespace {

// The stock at the end of the days that articles were counted on.
class StockOfDays {
public:
    Result read(RecordView<DBMG::Stored> article, DayNumber day, rules::Stock& stock)
    {
        const bool is_now = day >= last_movement;
        return days.try_emplace(is_now ? 0 : day, is_now ? 0 : day)
            .first->second.read(article, zrt_udp.warehouse, stock);
    }

private:
    const DayNumber last_movement = StockAtDate(0).date();
    std::map<DayNumber, StockAtDate> days;
};

struct Counted {
    Dec on_hand;
    Dec counted;
    std::vector<CountDifference> differences;
};

}

// Against the stock of its own day, or of the day that is wanted if that is earlier.
static Result compare(
    StockOfDays& days, RecordView<DBMG::Stored> article, const INFI::Options& wanted, Counted& all)
{
    all = {};
    for (rules::StockCount count : counts_of(article, deposits_of(wanted))) {
        if (wanted.date != 0)
            count.day = std::min(count.day, wanted.date);
        rules::Stock stock;
        if (const Result read = days.read(article, count.day, stock); !read.ok())
            return read;
        const Dec held = held_in(stock, count.deposits);
        all.on_hand = all.on_hand + held;
        all.counted = all.counted + count.counted;
        all.differences.push_back({article[DBMG::MGCD], count, count.counted - held});
    }
    return 0;
}

// Answers all that was counted, after a print that is whole, and nothing after any other.
static std::vector<CountDifference> list_invfisico(const INFI::Options& wanted)
{
    using namespace layouts::INFI;
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return {};
    const bool is_sheet = wanted.kind == ::INFI::Kind::sheet;
    const rules::Deposits deposits = deposits_of(wanted);
    const ArticleSelection selection = make_selections(wanted);
    report.set_title(is_sheet ? "Foglio di conteggio" : "Differenze d'inventario");
    report.set_selection(joined_words({"Magazzino " + warehouse_code(zrt_udp.warehouse),
        deposits_in_words(deposits), selection.in_words()}));
    const bool is_blind = is_sheet && wanted.hides_stock;
    report.use_header(is_blind ? HDCI : is_sheet ? HDIF : HDDI);

    StockOfDays days;
    std::vector<CountDifference> differences;
    auto line = report.band(is_blind ? ROCI : is_sheet ? ROIF : RODI);
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles)) {
        if (!selection.takes(article))
            continue;
        Counted all;
        if (is_sheet)
            all.on_hand = held_in(rules::stock_on_hand(article), deposits);
        else
            report.fail(compare(days, article, wanted, all));
        differences.insert(differences.end(), all.differences.begin(), all.differences.end());
        const Dec surplus = all.counted - all.on_hand;
        if (!is_sheet && surplus.sign() == 0)
            continue;
        line.fill(article).set(row, line[row] + 1).set(on_hand, all.on_hand).set(counted, all.counted);
        report.print(line.set(difference, surplus));
    }
    return report.finish() ? differences : std::vector<CountDifference>();
}

// Whoever forgets the date when he types the counts gives it here. Others would hold what they counted today
// against an old stock.
static Result agree_on_date(const INFI::Options& wanted)
{
    if (wanted.kind != INFI::Kind::differences || wanted.date == 0
        || wanted.date >= rules::last_day_to_count())
        return 0;
    int later = 0;
    const ArticleSelection selection = make_selections(wanted);
    auto articles = selection.articles();
    for (const auto& article : articles)
        if (selection.takes(article))
            later += std::ranges::any_of(counts_of(article, deposits_of(wanted)),
                [&](const rules::StockCount& count) { return count.day > wanted.date; });
    if (!articles.result().ok() || later == 0)
        return articles.result();
    const std::string question = "Articoli contati dopo il " + day_in_words(wanted.date) + ": "
        + std::to_string(later) + ". Vuoi confrontare i conteggi con le giacenze di quel giorno?";
    return work_is_agreed(question, "&Confronta") ? Result(0) : Result(database::code::cancelled);
}

// Of a comparison that finds nothing: what was counted waits elsewhere.
static std::string counts_elsewhere(const INFI::Options& wanted)
{
    using rules::StockYear;
    const bool is_this_year = rules::year_in_view() == StockYear::current;
    const ArticleSelection selection = make_selections(wanted);
    auto articles = selection.articles();
    for (const auto& article : articles) {
        if (!selection.takes(article))
            continue;
        if (!counts_of(article, deposits_of(wanted)).empty())
            return {};
        for (const rules::Deposits group : {rules::own_deposits, rules::deposits_of_others}) {
            if (const auto counts = counts_of(article, group); !counts.empty())
                return "I conteggi riguardano: " + deposits_in_words(counts.front().deposits) + ".";
            if (is_this_year && !counts_of(article, group, StockYear::previous).empty())
                return "I conteggi sono dell'esercizio precedente: per confrontarli lavora su quello.";
        }
    }
    return {};
}

static std::int32_t obstacle_to(std::span<const CountDifference> differences)
{
    std::set<std::pair<DayNumber, int>> places;
    for (const CountDifference& difference : differences)
        if (difference.surplus.sign() != 0)
            places.emplace(difference.count.day, difference.count.deposits.first);
    for (const auto& [day, deposit] : places)
        if (const std::int32_t obstacle = adjustment_obstacle(day, {deposit, deposit + 1}))
            return obstacle;
    return 0;
}

Result InventoryPanel::run(const Options& wanted)
{
    if (const Result date = agree_on_date(wanted); !date.ok())
        return date;
    const std::vector<CountDifference> differences = list_invfisico(wanted);
    if (wanted.kind == INFI::Kind::differences && differences.empty())
        if (const std::string elsewhere = counts_elsewhere(wanted); !elsewhere.empty())
            say_outcome(elsewhere);
    if (!wants_adjustment(wanted) || differences.empty())
        return 0;
    if (const std::int32_t obstacle = obstacle_to(differences)) {
        say_outcome("Le rettifiche non sono state registrate. " + failure_in_words(obstacle));
        return 0;
    }
    std::vector<std::string> without_lots;
    const Result corrected = agg_genera_mv(differences, without_lots);
    if (!tell_failure(corrected, "Nessuna rettifica è stata registrata.").ok())
        return database::code::cancelled;
    SomeCodes to_choose;
    for (const std::string& article : without_lots)
        to_choose.add(article);
    say_outcome("Articoli rettificati: " + std::to_string(corrected.code) + "."
        + to_choose.sentence("Scegli nei movimenti di rettifica i lotti di"));
    return 0;
}

Result InventoryPanel::run_second(const Options& wanted)
{
    return aggiorna(make_selections(wanted), deposits_of(wanted),
        wanted.proposes_stock ? CountProposal::stock : CountProposal::last_count,
        wanted.date != 0 ? wanted.date : rules::last_day_to_count());
}

// Counts of the old year dated in the new one would be definitive with it, and bar its carry-over.
void InventoryPanel::start()
{
    if (rules::year_in_view() == rules::StockYear::previous)
        options.date = std::min(options.date, rules::settings().year().end);
}

void InventoryPanel::rules()
{
    if (changed(options.deposits) && options.deposits == INFI::Deposits::one)
        options.deposit = "01";
    enable(options.deposit, options.deposits == INFI::Deposits::one);
    enable(options.adjusts, options.kind == INFI::Kind::differences);
    enable(options.hides_stock, options.kind == INFI::Kind::sheet);
}

Refusal InventoryPanel::check()
{
    const rules::Deposits deposits = deposits_of(options);
    if (deposits.first == deposits.end)
        return {refusal::no_such_deposit, options.deposit};
    if (options.date > today())
        return {refusal::date_in_future, options.date};
    if (const std::int32_t obstacle
        = wants_adjustment(options) ? adjustment_obstacle(options.date, deposits) : 0)
        return {obstacle, options.date};
    // Its corrections would be this year's, and last year's stock would stay as it is.
    const bool is_of_last_year = options.date != 0 && options.date < rules::settings().year().start;
    return {is_of_last_year ? warning::date_outside_year : 0, options.date};
}

}
