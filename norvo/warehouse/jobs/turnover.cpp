/*
 * Walks an article's movements over a period, feeds each change of stock and each unload to a
 * Turnover, and writes the resulting index with its date into the article.
 * calcola_indice_di_rotazione wraps this in a transaction for one article; turnover_from_form
 * calls it with a progress window, and the panel's job calls it for each normal article in the
 * chosen codes and categories. Warehouse and year come from the session. The opening stock must be
 * known before the first movement is counted.
 */
#include "norvo/warehouse/jobs/turnover.h"

#include "common/inventory.h"
#include "database/transaction.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/waiting.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/prints/article_history.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/rebuilt_stock.h"
#include "rules/turnover.h"

namespace norvo {

using namespace rules;

// The article's own days count back from last_day, but not below day 1: 90 days before day 400
// gives 310, before day 60 gives 1. Without days, the period starts with the year.
static DayNumber start_of_period(RecordView<DBMG::Stored> article, DayNumber last_day)
{
    const int days = article[DBMG::turnover_days];
    return days > 0 ? static_cast<DayNumber>(std::max(1, last_day - days)) : settings().year().start;
}

static void count(Turnover& turnover, const ArticleHistory::Entry& entry)
{
    // Starts empty, so after this one row giacenza(moved) is the change that the row alone makes.
    Stock moved;
    local_DoAggMG(entry.movement, entry.row, moved, zrt_udp.warehouse);
    turnover.change(entry.row[DBRM::date], giacenza(moved));  // the year's first, of what was carried over
    if (entry.movement.kind == DBMV::unload)
        turnover.count_unload(-giacenza(moved));
}

static Result store_index(Filed<DBMG::Stored>& article, DayNumber last_day, const TurnoverProgress& progress)
{
    const Range<DayNumber> period {start_of_period(article, last_day), last_day};
    const bool spans_years
        = period.from < settings().this_year.start && company_status()[SYST::previous_year_open];
    Stock opening;
    // Asks for the day before the period, as visit counts the first day's movements itself; max
    // keeps that day from falling below 0.
    Result read = StockRebuilder().agg_mg(article, zrt_udp.warehouse,
        spans_years ? StockYear::previous : StockYear::current, opening, std::max(period.from - 1, 0));
    if (!spans_years)
        add_stock_to_carry_over(opening, article);

    Turnover turnover(period.from, giacenza(opening));
    bool has_rows = false;
    const auto visit = [&](const ArticleHistory::Entry& entry) {
        // What the previous year carried over is in its stock already.
        const bool is_carried_over = spans_years && year_of(entry.head) == StockYear::current
            && entry.movement.causal.type == MovementType::initial;
        if (!is_carried_over)
            count(turnover, entry);
        if (progress)
            progress(entry.row[DBRM::date] - period.from, period.to - period.from);
        // A row of another warehouse is visited too, but does not make the article one with
        // movements.
        has_rows |= entry.movement.concerns(zrt_udp.warehouse);
        return true;
    };
    ArticleHistory history;
    // The previous year goes first, so the changes reach turnover in the order of the years; a
    // failed read skips the rest.
    if (read.ok() && spans_years)
        read = history.walk(article[DBMG::MGCD], period, visit, StockYear::previous);
    if (read.ok())
        read = history.walk(article[DBMG::MGCD], period, visit, StockYear::current);
    if (!read.ok() || !has_rows)
        return read.ok() ? Result(0) : read;

    auto slot = article[DBMG::turnover[static_cast<std::size_t>(year_in_view())]];
    slot.set(DBMG::Turnover::date, last_day);
    slot.set(DBMG::Turnover::index, turnover.index(last_day, std::max(2, settings().quantity_decimals)));
    const Result written = store_record(article);
    return written.ok() ? Result(1) : written;
}

Result calcola_indice_di_rotazione(
    std::string_view code, DayNumber last_day, const TurnoverProgress& progress)
{
    Transaction transaction;
    auto article = find_record(DBMG::by_code(code));
    const Result stored = article ? store_index(article, last_day, progress) : article.result;
    // A failed commit takes the place of the 1 or 0 from store_index.
    const Result committed = stored.ok() ? transaction.commit() : stored;
    return committed.ok() ? stored : committed;
}

static constexpr int hundredths = 100;

static void manage_irp(int days_counted, int days)
{
    // 45 of 90 days is 50 hundredths. A period of 0 days would divide by zero without max.
    Adjust_Please_Wait(hundredths * days_counted / std::max(days, 1));
}

void turnover_from_form(std::string_view article)
{
    Open_Please_Wait(MGetString(text_id::ELCO), hundredths);
    const Result stored = calcola_indice_di_rotazione(article, today(), manage_irp);
    Close_Please_Wait();
    if (tell_failure(stored, "L'indice non è stato calcolato.") == 0)
        say_outcome("L'articolo non ha movimenti nel periodo.");
}

// Both ends are compared over the length of the first; without that, there is no limit.
static bool holds_category(const Range<std::string>& range, const std::string& category)
{
    const std::size_t length = range.from.size();
    // With "AB" to "ADZ", the end becomes "AD" and category "ADX" is compared as "AD", so it is
    // held.
    return Range<std::string> {range.from, range.to.substr(0, length)}.holds(category.substr(0, length));
}

static Result calc_all_indici_di_rotazione(const CIDR::Options& wanted)
{
    Job job(CIDR::Options::code,
        "Norvo calcola gli indici di rotazione e li scrive nelle schede degli articoli.",
        get_num_in_file(DBMG::code));
    if (!job)
        return database::code::cancelled;
    int calculated = 0;
    SomeCodes failed;
    Transaction transaction;
    auto articles = ArticleSelection {.codes = wanted.articles}.articles();
    for (const auto& article : articles) {
        if (!job.step(article[DBMG::MGCD]))
            break;
        if (!is_normal_article(article) || !holds_category(wanted.categories, article[DBMG::category]))
            continue;
        // One article's failure does not end the job: its code is kept for the final sentence. An
        // article that answers 0 is neither counted nor named.
        const Result stored = calcola_indice_di_rotazione(article[DBMG::MGCD]);
        calculated += stored == 1;
        if (!stored.ok())
            failed.add(article[DBMG::MGCD]);
    }
    // After a stop, what was stored so far is still committed; a failed read of the selection
    // returns without this commit.
    if (const Result done = articles.result().ok() ? transaction.commit() : articles.result(); !done.ok())
        return done;
    job.finish("Indici calcolati: " + std::to_string(calculated) + "."
        + (job.stopped() ? " Hai interrotto prima dell'ultimo." : "")
        + failed.sentence("Non sono stati scritti"));
    return 0;
}

Result TurnoverPanel::run(const Options& wanted)
{
    return calc_all_indici_di_rotazione(wanted);
}

}
