/*
 * Prints a sheet to count on or the differences between counts and stock, and on request has those
 * differences registered as adjustments. run() first settles the date, then list_invfisico() walks
 * the articles and has compare() work out the differences of each; its answer decides what the
 * user is told and asked. run_second() stores the counts and sets the panel for the comparison
 * that follows. Adjustments wait for a whole print, for obstacle_to() to find nothing in the way
 * and, where something differs, for the user's consent.
 */
#include "norvo/warehouse/prints/inventory.h"

#include "common/errors-warehouse.h"
#include "layouts/INFI.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/article_list.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/inventory_counts.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "records/DBDF.h"

#include <algorithm>
#include <optional>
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
    // The end is exclusive: deposit 3 gives {3, 4}. Equal ends hold no deposit, and that is how
    // check() recognises a wrong code.
    return deposit == rules::no_deposit ? rules::Deposits {0, 0} : rules::Deposits {deposit, deposit + 1};
}

static DayNumber day_of_count(const INFI::Options& wanted)
{
    // For the sheet, the typed counts and the checks. compare() looks at wanted.date itself,
    // because there 0 means the own day of each count.
    return wanted.date != 0 ? wanted.date : rules::last_day_to_count();
}

static bool wants_adjustment(const INFI::Options& wanted)
{
    return wanted.kind == INFI::Kind::differences && wanted.adjusts;
}

namespace {

// One article over all the deposits that were compared, with a difference for each of them. For a
// sheet just on_hand is filled.
struct Counted {
    Dec on_hand;
    Dec counted;
    std::vector<CountDifference> differences;

    DayNumber day() const  // 0: on several
    {
        const auto is_of_first
            = [&](const CountDifference& one) { return one.count.day == differences[0].count.day; };
        return !differences.empty() && std::ranges::all_of(differences, is_of_first)
            ? differences[0].count.day
            : 0;
    }
    std::span<const CountedLot> lots() const
    {
        // compare() has the lots compared once for the whole article and keeps them in the first
        // difference, so the others have none to show.
        return differences.empty() ? std::span<const CountedLot>() : differences[0].lots;
    }
    bool match() const  // in each deposit, and each lot
    {
        // Totals wouldn't do: 2 too many in one deposit and 2 too few in another add up to 0, and
        // still both need correcting. An article without any difference entry matches as well, so
        // the print passes over it.
        return std::ranges::all_of(differences, &CountDifference::is_none);
    }
};

// What was counted before the movements of its day were consolidated: nobody knows that day's stock any more.
struct CountedBefore {
    const DayNumber consolidated_on = consolidation_date();
    SomeCodes articles;
};

}

// Against the stock of its own day, or of the day that is wanted if that is earlier.
static Result compare(StockOfDays& days, const Filed<DBMG::Stored>& article, const INFI::Options& wanted,
    const rules::DepositKinds& kinds, Counted& all, CountedBefore& before)
{
    all = {};
    std::vector<rules::Deposits> deposits;
    for (rules::StockCount count : counts_of(article, deposits_of(wanted))) {
        // This has to come before the test and the reading below, as both go by the day of the
        // count.
        if (wanted.date != 0)
            date_count(count, wanted.date, article[DBMG::MGCD], kinds);
        // A count of the consolidation day itself is still compared. An earlier one enters neither
        // total, and its article is remembered so that run() can ask for a new count.
        if (count.day < before.consolidated_on) {
            before.articles.add(article[DBMG::MGCD]);
            continue;
        }
        rules::Stock stock;
        if (const Result read = days.read(article, count.day, stock); !read.ok())
            return read;
        // Just the deposits of this count, so that stock in deposits nobody counted doesn't turn
        // up as a shortage.
        const Dec held = held_in(stock, count.deposits, kinds);
        all.on_hand = all.on_hand + held;
        all.counted = all.counted + count.counted;
        deposits.push_back(count.deposits);
        // Positive for a surplus: 12 counted against 10 held gives 2, and 9 counted gives -1.
        all.differences.push_back({article[DBMG::MGCD], count, count.counted - held});
    }
    // Lots are compared for the article as a whole, with the sums of the compared counts and the
    // list of their deposits. Without a single compared count there is no day to do it for.
    return !article[DBMG::has_lots] || all.differences.empty()
        ? Result(0)
        : compare_lots(article, {all.differences[0].count.day, all.counted, all.on_hand, std::move(deposits)},
            kinds, all.differences[0].lots);
}

// Their goods have left the stock, and stand on the shelf until somebody takes them along. What comes back
// with a credit note doesn't, nor what another warehouse prepares. Before a day becomes final, all of its
// documents are confirmed.
static bool has_prepared_documents(DayNumber up_to)
{
    const std::string warehouse = warehouse_code(zrt_udp.warehouse);
    // Days that are already final need no look. With a year that starts on day 1000 and movements
    // final to day 1090, the scan starts at 1091; with nothing final in this year it starts at
    // 1000.
    const DayNumber first
        = std::max<DayNumber>(rules::settings().year().start, company_status()[SYST::movements_final_to] + 1);
    for (const auto& document : scan_between(DBDF::by_date(first), DBDF::by_date(up_to))) {
        if (document[DBDF::confirmed])
            continue;
        const auto movement = find_record(DBMV::by_document(document[DBDF::internal_number]));
        // Unloads and transfers both take goods out of this warehouse, so anything but a load
        // counts. A document without a movement has taken nothing.
        if (movement && movement[DBMV::kind] != DBMV::load && movement[DBMV::from_warehouse] == warehouse)
            return true;
    }
    return false;
}

// Answers all that was counted, after a print that is whole, and nothing after any other.
static std::optional<std::vector<CountDifference>> list_invfisico(
    const INFI::Options& wanted, CountedBefore& before)
{
    using namespace layouts::INFI;
    // Without a report nothing can be printed, and the empty answer makes run() end without a word
    // about the counts.
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return std::nullopt;
    const bool is_sheet = wanted.kind == ::INFI::Kind::sheet;
    const rules::Deposits deposits = deposits_of(wanted);
    const ArticleSelection selection = make_selections(wanted);
    report.set_title(is_sheet ? "Foglio di conteggio" : "Differenze d'inventario");
    report.set_selection(
        Selection()
            .add("Conteggio del " + day_in_words(day_of_count(wanted)), is_sheet)
            .add("Magazzino " + warehouse_code(zrt_udp.warehouse))
            .add(deposits_in_words(deposits))
            .add("Senza la merce dei documenti da confermare", has_prepared_documents(day_of_count(wanted)))
            .add(selection.in_words()));
    // A blind sheet has bands of its own, so the header, the line and the second line must all be
    // chosen by the same test.
    const bool is_blind = is_sheet && wanted.hides_stock;
    report.use_header(is_blind ? HDCI : is_sheet ? HDIF : HDDI);

    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    // Kept for the whole walk, since compare() may need the stock of several days for one article.
    StockOfDays days;
    std::vector<CountDifference> differences;
    int number = 0;
    auto line = report.band(is_blind ? ROCI : is_sheet ? ROIF : RODI);
    auto second_line = report.band(is_blind ? RECI : is_sheet ? REIF : REDI);
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles)) {
        if (!selection.takes(article))
            continue;
        Counted all;
        rules::Stock stock;
        report.fail(is_sheet ? days.read(article, day_of_count(wanted), stock)
                             : compare(days, article, wanted, kinds, all, before));
        // For the differences compare() has already summed on_hand, over the counted deposits
        // alone. The sheet takes all the wanted ones.
        if (is_sheet)
            all.on_hand = held_in(stock, deposits, kinds);
        // Before matching articles are passed over: they don't get printed, but run() needs them
        // to tell "all equal" from "nothing counted", and to finish their counts.
        differences.insert(differences.end(), all.differences.begin(), all.differences.end());
        const Dec surplus = all.counted - all.on_hand;
        if (!is_sheet && all.match())
            continue;
        // The number goes up just for articles that are printed, so the rows count without gaps.
        line.fill(article).set(row, ++number).set(on_hand, all.on_hand).set(counted, all.counted);
        report.print(line.set(difference, surplus).set(day, all.day()));
        if (const std::string end = end_of_name(article); !end.empty())
            report.print(second_line.set(rest_of_name, end));
        // The lots reuse the article's band, so its number and code are emptied first, or they
        // would be repeated beside each lot.
        line.set(row, 0).set(MGCD, "");
        for (const CountedLot& lot : all.lots())
            if (const Dec& more = lot.surplus.quantity; more.sign() != 0)
                report.print(line.set(MGDE, lot_in_words(lot.surplus))
                                 .set(on_hand, lot.counted - more)
                                 .set(counted, lot.counted)
                                 .set(difference, more));
    }
    // Nothing printed can mean that all is equal or that the user stopped the print. Just the
    // first may count as a whole one.
    const bool is_equal = !report.has_printed() && !report.stopped();
    if (is_equal && !differences.empty())
        return differences;  // there is something to say, but nothing to print
    // When no counts were found, finish() still has its turn, and the empty list is answered
    // whatever it says: run() then looks for where the counts are.
    return report.finish() || is_equal ? std::optional(differences) : std::nullopt;
}

// Whoever forgets the date when he types the counts gives it here. Others would hold what they counted today
// against an old stock.
static Result agree_on_date(const INFI::Options& wanted)
{
    // A question arises just for a comparison with a typed date that lies before the last day to
    // count. In all other cases no count can be held against an older stock by mistake.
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
    // A failed walk is answered before the question, because its number of articles would be too
    // low.
    if (!articles.result().ok() || later == 0)
        return articles.result();
    const std::string question = "Articoli contati dopo il " + day_in_words(wanted.date) + ": "
        + std::to_string(later) + ". Vuoi confrontare i conteggi con le giacenze di quel giorno?";
    // A refusal comes back as cancelled, and run() then ends before anything is printed.
    return work_is_agreed(question, "&Confronta") ? Result(0) : Result(database::code::cancelled);
}

// Where the counts are that a comparison hasn't found.
static std::string counts_elsewhere(const INFI::Options& wanted)
{
    using rules::StockYear;
    const bool is_this_year = rules::year_in_view() == StockYear::current;
    const ArticleSelection selection = make_selections(wanted);
    auto articles = selection.articles();
    for (const auto& article : articles) {
        if (!selection.takes(article))
            continue;
        // The first counts met decide the sentence, without a look at the remaining articles. For
        // each group the current year goes before the previous one.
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
    // Many articles share a day and a deposit, and the set has each pair asked about once.
    // Differences of zero are left out, since they need no adjustment.
    std::set<std::pair<DayNumber, int>> places;
    for (const CountDifference& difference : differences)
        if (!difference.is_none())
            places.emplace(difference.count.day, difference.count.deposits.first);
    for (const auto& [day, deposit] : places)
        if (const std::int32_t obstacle = adjustment_obstacle(day, {deposit, deposit + 1}))
            return obstacle;
    return 0;
}

static std::size_t count_articles_to_correct(std::span<const CountDifference> differences)
{
    // An article has a difference for each deposit counted, so the codes go through a set: one
    // article wrong in two deposits counts as 1.
    std::set<std::string> articles;
    for (const CountDifference& difference : differences)
        if (!difference.is_none())
            articles.insert(difference.article);
    return articles.size();
}

Result InventoryPanel::run(const Options& wanted)
{
    if (const Result date = agree_on_date(wanted); !date.ok())
        return date;
    CountedBefore before;
    const auto found = list_invfisico(wanted, before);
    // A print that wasn't completed ends here as a sheet does, so that nobody adjusts stock from
    // differences he hasn't seen in full.
    if (!found || wanted.kind == INFI::Kind::sheet)
        return 0;
    const std::vector<CountDifference>& differences = *found;
    const std::size_t to_correct = count_articles_to_correct(differences);
    const std::string again = before.articles.sentence("Conta di nuovo");
    // At most one of these messages appears. Counts from before the consolidation come first; that
    // nothing was found is explained before a match is reported, as an empty list would otherwise
    // look like one.
    if (!again.empty())
        say_outcome("I movimenti sono consolidati fino al " + day_in_words(before.consolidated_on)
            + ", e i conteggi di prima non si possono più confrontare." + again);
    else if (const std::string elsewhere = differences.empty() ? counts_elsewhere(wanted) : "";
             !elsewhere.empty())
        say_outcome(elsewhere);
    else if (!differences.empty() && to_correct == 0)
        say_outcome("I conteggi corrispondono alle giacenze.");
    if (!wants_adjustment(wanted) || differences.empty())
        return 0;
    // Asked before the question, so that the user doesn't agree to something that can't be
    // registered. One blocked day and deposit holds back all the adjustments.
    if (const std::int32_t obstacle = obstacle_to(differences)) {
        say_outcome("Le rettifiche non sono state registrate. " + failure_in_words(obstacle));
        return 0;
    }
    // Counts that all match are done too: kept, they would be held against a later stock.
    const std::string question
        = "Articoli con differenze: " + std::to_string(to_correct) + ". Vuoi registrare le rettifiche?";
    if (to_correct != 0 && !work_is_agreed_under_print(question, "&Registra"))
        return 0;
    LeftToPerson left;
    const Result corrected = agg_genera_mv(differences, left);
    if (!tell_failure(corrected, "Nessuna rettifica è stata registrata.").ok())
        return database::code::cancelled;
    // The counts that matched are finished by now, and there is no adjustment to report unless
    // somebody changed something meanwhile.
    if (to_correct == 0 && left.changed.empty())
        return 0;
    // On success the code of the result is the number of adjusted articles.
    say_outcome("Articoli rettificati: " + std::to_string(corrected.code) + "."
        + left.without_lots.sentence("Scegli nei movimenti di rettifica i lotti di")
        + left.changed.sentence(
            "Nel frattempo un altro utente ha cambiato le giacenze o i conteggi. Ripeti la stampa "
            "delle differenze per"));
    return 0;
}

// Counts change no stock, as the panel says. What does stands ready then.
Result InventoryPanel::run_second(const Options& wanted)
{
    // The proposal is either the stock of that day or the last count, as the panel asks.
    const Result counted = aggiorna(make_selections(wanted), deposits_of(wanted),
        wanted.proposes_stock ? CountProposal::stock : CountProposal::last_count, day_of_count(wanted));
    // Any other outcome goes back as it is and leaves the panel unchanged.
    if (counted != counts_stored)
        return counted;
    options.kind = INFI::Kind::differences;
    // The adjustment is ticked in advance just where nothing stands in its way for that day and
    // those deposits.
    options.adjusts = adjustment_obstacle(day_of_count(wanted), deposits_of(wanted)) == 0;
    return 0;
}

void InventoryPanel::rules()
{
    // Filled in at the moment of the change alone; done at every call, it would overwrite the code
    // that the user types.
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
    const std::int32_t answer = options.date != 0 ? check_day_of_count(options.date) : 0;
    // The obstacle is looked for when an adjustment is wanted and the day is accepted or merely
    // warned about. A day that is refused outright keeps its own answer.
    const bool may_adjust = wants_adjustment(options) && (answer == 0 || warns(answer));
    const std::int32_t obstacle = may_adjust ? adjustment_obstacle(day_of_count(options), deposits) : 0;
    // The obstacle goes before a warning, which would otherwise hide it.
    return {obstacle ? obstacle : answer, options.date};
}

}
