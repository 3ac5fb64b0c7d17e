/*
 * Prints a card for each article, with its opening stock, its movements and the stock after each,
 * and lets a complete print make the movements final. StockCards carries one running stock: the
 * header brings it to the eve of the period, then each entry is counted before it is printed. For
 * a final print the open movements are fingerprinted before the cards; afterwards
 * ask_to_make_final settles the last day and make_movements_final compares the fingerprints again
 * before it writes that day.
 */
#include "norvo/warehouse/prints/stock_card.h"

#include "common/meanwhile.h"
#include "common/stock.h"
#include "database/transaction.h"
#include "layouts/LIXM.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fingerprint.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"
#include "norvo/warehouse/prints/article_history.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "norvo/warehouse/unpriced_loads.h"
#include "records/DBDF.h"
#include "rules/settings.h"

#include <map>

namespace norvo {

using namespace layouts::LIXM;
using rules::Dec;
using rules::LireEuro;
using SCHE::Goods;

namespace {

using Sheets = decltype(Report(layout));

class StockCards {
public:
    StockCards(Sheets& report, const SCHE::Options& wanted);

    // True when it has rows; the total is left to the caller.
    bool wi_single_part(const Filed<DBMG::Stored>& article);
    // The latest day among the rows printed so far on all cards, or 0 when there were none.
    DayNumber last_date() const { return latest; }

private:
    Result wipart_fill_header(const Filed<DBMG::Stored>& article);
    Dec selected_stock() const;
    void count(const ArticleHistory::Entry& entry);
    bool takes(const ArticleHistory::Entry& entry) const;
    void print_row(const ArticleHistory::Entry& entry);

    Sheets& report;
    const SCHE::Options& wanted;
    const Places places = places_of(wanted);
    const std::vector<std::string> warehouses = warehouse_codes(places.warehouse);
    const DayNumber consolidated_on = consolidation_date();
    ArticleHistory history;
    // wipart_fill_header starts it anew for each article, and count() alone moves it on.
    rules::Stock stock;  // of all those warehouses, as far as the rows have come
    bool is_kept_in_stock = false;
    DayNumber latest = 0;
};

StockCards::StockCards(Sheets& report, const SCHE::Options& wanted)
    : report(report)
    , wanted(wanted)
{
    report.set_selection(Selection()
                             .add("Articoli", wanted.articles)
                             .add(period_in_words(wanted.period))
                             .add(places.in_words())
                             .add(goods_in_words(wanted.goods))
                             .add(wanted.conditions));
}

Dec StockCards::selected_stock() const
{
    // An article that isn't kept in stock shows zero throughout, though its rows are still
    // printed.
    if (!is_kept_in_stock)
        return {};
    // A named deposit decides alone: the choice between own goods and those of others isn't looked
    // at.
    if (const int deposit = get_offset_from_code_deposito(places.deposit); deposit != rules::no_deposit)
        return stock[DBMG::Stock::in_deposit[deposit]];
    // With 10 own pieces and 3 of others, the choice of all gives 13, own gives 10 and of others
    // gives 3.
    return (wanted.goods == Goods::of_others ? 0 : giacenza(stock))
        + (wanted.goods == Goods::own ? 0 : stock[DBMG::Stock::goods_of_others]);
}

Result StockCards::wipart_fill_header(const Filed<DBMG::Stored>& article)
{
    is_kept_in_stock = article[DBMG::kept_in_stock];
    Result read = read_opening(article.id, warehouses, stock);
    // The rows before the period are counted but not printed: a period from day 100 counts days 0
    // to 99. From 0 or 1 there is no earlier day to count.
    if (read.ok() && wanted.period.from > 1)
        read = history.walk(
            article[DBMG::MGCD], {0, DayNumber(wanted.period.from - 1)}, [&](const auto& entry) {
                count(entry);
                return true;
            });
    auto header = report.band(HDXM);
    // The opening already holds what was consolidated, so the card can't start before that date.
    header.fill(article).set(start, std::max(wanted.period.from, consolidated_on));
    header.set(opening, selected_stock());
    report.band(ARXM).fill(article).set(opening, selected_stock());
    report.band(FXXM).clear();
    // The total line starts with the opening stock, so it is right even if no row follows.
    report.band(FXXM).set(on_hand, selected_stock());
    return read;
}

void StockCards::count(const ArticleHistory::Entry& entry)
{
    // Every selected warehouse takes its part of the movement, so a transfer between two of them
    // is counted on both sides.
    for (const std::string& warehouse : warehouses)
        local_DoAggMG(entry.movement, entry.row, stock, get_magaref_from_code(warehouse));
}

bool StockCards::takes(const ArticleHistory::Entry& entry) const
{
    // The selection decides only what is printed. Rows that fail here have already been counted,
    // so the stock on hand can change between two printed rows by more than the second one shows.
    const Goods goods = entry.row[DBRM::goods_of_others] ? Goods::of_others : Goods::own;
    return places.touches(entry.head) && (wanted.goods == Goods::all || wanted.goods == goods)
        && wanted.conditions.pass(entry.head);
}

void StockCards::print_row(const ArticleHistory::Entry& entry)
{
    const int kind = entry.movement.kind;
    // Tells whether one end of the movement belongs on this card. The warehouse is compared only
    // for transfers between warehouses: on the card of warehouse A, a transfer from A to B shows
    // as unloaded but not as loaded.
    const auto shows = [&](const std::string& warehouse, const std::string& deposit) {
        return (places.deposit.empty() || places.deposit == deposit)
            && (kind != DBMV::between_warehouses || places.warehouse.empty()
                || places.warehouse == warehouse);
    };
    const auto& head = entry.head;
    const Dec quantity = entry.row[DBRM::fiscal_quantity];
    // A transfer is neither a load nor an unload, so it may fill both columns of the same row.
    const bool is_in = kind != DBMV::unload && shows(head[DBMV::to_warehouse], head[DBMV::to_deposit]);
    const bool is_out = kind != DBMV::load && shows(head[DBMV::from_warehouse], head[DBMV::from_deposit]);
    const Dec in = is_in ? quantity : 0;
    const Dec out = is_out ? quantity : 0;
    // Moving goods between deposits changes no value, so both amounts of such a row are zero.
    const LireEuro each = kind == DBMV::between_deposits ? LireEuro() : entry.row[DBRM::fiscal_value];

    auto line = report.band(ROXM);
    line.fill(entry.head).set(reason, entry.causal_name).set(place, route_of(entry.head));
    line.set(document, document_of(entry.head)).set(loaded, in).set(unloaded, out).set(each_value, each);
    line.set(loaded_value, amount_of(in, each)).set(unloaded_value, amount_of(out, each));
    // The caller has counted this entry already, so this is the stock after the row.
    report.print(line.set(on_hand, selected_stock()));

    auto total = report.band(FXXM);
    // Loaded and unloaded add up over the card, while the stock on hand is replaced by that of the
    // latest row.
    total.add_up(line, loaded, unloaded).set(on_hand, line[on_hand]);
    total.add(loaded_value, line[loaded_value]).add(unloaded_value, line[unloaded_value]);
    latest = std::max(latest, entry.movement.date);
}

bool StockCards::wi_single_part(const Filed<DBMG::Stored>& article)
{
    // Most articles don't move on a single day: their stock before it isn't worth reading.
    if (!wanted.period.is_open() && !history.has_rows(article[DBMG::MGCD], wanted.period))
        return false;
    bool has_rows = false;
    report.fail(wipart_fill_header(article));
    report.fail(history.walk(article[DBMG::MGCD], wanted.period, [&](const ArticleHistory::Entry& entry) {
        // Counting comes before the selection, or rows that aren't printed would be missing from
        // the stock on hand.
        count(entry);
        if (takes(entry)) {
            // A spreadsheet gets the article's own line once, and only when a first row is about
            // to follow it.
            if (!has_rows && goes_to_spreadsheet())
                report.print(ARXM);
            print_row(entry);
            has_rows = true;
        }
        // This tells the walk whether to go on, so a stopped print doesn't read the rest of the
        // history.
        return !report.stopped();
    }));
    return has_rows;
}

}

static bool is_complete(const SCHE::Options& wanted)
{
    // Any restriction leaves rows off the cards, and days can't be made final on the strength of a
    // print that doesn't show them all.
    return wanted.articles.is_open() && wanted.period.is_open() && wanted.goods == Goods::all
        && wanted.warehouses == SCHE::Warehouses::all && wanted.deposits == SCHE::Deposits::all
        && !wanted.conditions.any();
}

// By day: the later ones stay open.
using MovementsOfDays = std::map<DayNumber, Fingerprint>;

static Result read_open_movements(MovementsOfDays& days, DayNumber up_to = UINT16_MAX)
{
    // The status is read afresh because the first open day is derived from it.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    // The days up to movements_final_to are closed, so with 200 there the first open day is 201.
    const auto first = static_cast<DayNumber>(company_status()[SYST::movements_final_to] + 1);
    const auto add = [&](auto&& records, const auto& date) {
        // The rows are scanned by article over all days, so each date has to be tested. The heads
        // come within the bounds already and pass the same test.
        for (const auto& record : records)
            if (record[date] >= first && record[date] <= up_to)
                days[record[date]].add(record);
        return records.result();
    };
    const Result heads = add(scan_between(DBMV::by_date(first), DBMV::by_date(up_to)), DBMV::date);
    // Heads and rows of a day go into the same fingerprint, always heads first, so that two
    // readings can be compared.
    return heads.ok() ? add(scan(DBRM::by_article()), DBRM::date) : heads;
}

// Work that is sold in words stands on no card, and its day is as final as the others of its year.
static DayNumber last_day_of_year(const MovementsOfDays& movements)
{
    const rules::FiscalYear& year = rules::settings().year();
    // This finds the first open day beyond the year, and the one before it is the candidate. In a
    // year from 100 to 365, days 90, 120 and 400 give 120, but 90 and 400 alone give 0, since 90
    // is too early.
    const auto after = movements.upper_bound(year.end);
    if (after == movements.begin())
        return 0;
    const DayNumber last = std::prev(after)->first;
    return last < year.start ? DayNumber() : last;
}

static Result make_movements_final(MovementsOfDays printed, DayNumber up_to)
{
    // The second reading and the writing share one transaction, and each return before the commit
    // leaves without committing.
    Transaction transaction;
    MovementsOfDays now;
    if (const Result read = read_open_movements(now, up_to); !read.ok())
        return read;
    // The new reading stops at up_to, so later days must leave the printed ones too, or the two
    // would differ for no reason.
    printed.erase(printed.upper_bound(up_to), printed.end());
    // A day more, a day less or another fingerprint for a day is enough to refuse.
    if (now != printed)
        return refusal::printed_data_changed;
    // The larger date is kept, so the final day never moves back.
    company_status().set(
        SYST::movements_final_to, std::max(up_to, company_status()[SYST::movements_final_to]));
    const Result written = ZRTWrite_Systatus(zrt_udp.status);
    return written.ok() ? transaction.commit() : written;
}

namespace {

struct Closing {
    DayNumber up_to;
    std::string about_rest;  // why the days after it stay open
};

}

// More goods may move today, and a draft is still to be confirmed, perhaps on another day.
static Result keep_days_open(Closing& closing)
{
    // Today itself stays open: with today at 305, a print up to 310 closes at 304.
    if (closing.up_to >= today())
        closing = {static_cast<DayNumber>(today() - 1), MGetString(text_id::RFOG)};
    const auto first = static_cast<DayNumber>(company_status()[SYST::movements_final_to] + 1);
    auto documents = scan_between(DBDF::by_date(first), DBDF::by_date(closing.up_to));
    for (const auto& document : documents) {
        const std::int32_t number = document[DBDF::internal_number];
        // A draft without a movement has nothing in the warehouse that could still change.
        if (document[DBDF::confirmed] || !has_record(DBMV::by_document(number)))
            continue;
        const DayNumber day = document[DBDF::date];
        // Documents come by date, so the first draft found is the earliest and the search can end.
        // A draft on day 300 closes at 299, and its reason replaces the one about today.
        closing = {static_cast<DayNumber>(day - 1),
            MGetString(text_id::RFBZ, {day_in_words(day), document[DBDF::name], std::to_string(number)})};
        break;
    }
    return documents.result();
}

static Result ask_to_make_final(MovementsOfDays printed, DayNumber last_printed)
{
    Closing closing {last_printed, {}};
    if (const Result read = keep_days_open(closing); !read.ok())
        return read;
    const auto with_rest = [&](const std::string& words) {
        return joined_words({words, closing.about_rest}, " ");
    };
    // The limits may leave no new day to close. The user is told so, with the reason, and this
    // isn't an error.
    if (closing.up_to <= company_status()[SYST::movements_final_to])
        return say_outcome(with_rest(MGetString(text_id::RFNO))), 0;
    // Loads without a price don't prevent the closing; they are only listed in the question.
    std::vector<std::string> unpriced;
    const auto first = static_cast<DayNumber>(company_status()[SYST::movements_final_to] + 1);
    if (const Result read = find_unpriced_loads(first, closing.up_to, unpriced); !read.ok())
        return read;
    std::string question = with_rest(MGetString(text_id::RFDE, {day_in_words(closing.up_to)}));
    // They stand on the cards of their own year, and its count may still have to correct them.
    if (!printed.empty() && printed.begin()->first < rules::settings().year().start)
        question += ' ' + MGetString(text_id::RFEP);
    if (!unpriced.empty())
        question += "\n\n" + MGetString(text_id::RFZE, {first_lines(unpriced)});
    // Without agreement nothing is written and the days stay open.
    return work_is_agreed(question, "&Rendi definitiva")
        ? make_movements_final(std::move(printed), closing.up_to)
        : Result();
}

static void wi_part_loop(Sheets& report, const SCHE::Options& wanted, StockCards& cards)
{
    auto articles = ArticleSelection {.codes = wanted.articles}.articles();
    // Only a card with rows gets its total and a page of its own.
    for (const auto& article : report.walk(articles))
        if (wanted.conditions.pass(article) && cards.wi_single_part(article)) {
            report.print(FXXM);
            report.new_page();
        }
}

static Result list_mgschede(const SCHE::Options& wanted)
{
    // Any kind but a trial may become final, provided that nothing was left out of the selection.
    const bool may_be_final = wanted.kind != SCHE::Kind::trial && is_complete(wanted);
    Report report(layout,
        {.steps = get_num_in_file(DBMG::code), .action = SCHE::Options::code, .definitive = may_be_final});
    if (!report)
        return 0;
    // This is read before the first card, so that a change made during the print shows up as a
    // difference at the closing.
    MovementsOfDays movements;
    if (may_be_final)
        report.fail(read_open_movements(movements));
    StockCards cards(report, wanted);
    wi_part_loop(report, wanted, cards);
    if (wanted.kind == SCHE::Kind::trial)
        report.finish();
    else if (!may_be_final) {
        // A print meant as final but restricted by its selection ends with a message instead of
        // the question.
        if (report.finish())
            say_outcome(MGetString(id("WSSC")));
    } else if (report.finish_definitive()) {
        // The later of the two days counts, because open movements may include some that no card
        // shows.
        const DayNumber last = std::max(cards.last_date(), last_day_of_year(movements));
        return ask_to_make_final(std::move(movements), last);
    }
    return 0;
}

Result StockCardPanel::run(const Options& wanted)
{
    return list_mgschede(wanted);
}

void StockCardPanel::rules()
{
    enable(options.warehouse, options.warehouses == SCHE::Warehouses::one);
    enable(options.deposit, options.deposits == SCHE::Deposits::one);
}

// Last year's rows are in the other year, and so is the stock before them.
Refusal StockCardPanel::check()
{
    return check_period_in_year(options.period);
}

void mgscheda_from_form(std::string_view article)
{
    Report report(layout, {.action = SCHE::Options::code, .session = id("SCFF"), .to_viewer = true});
    if (!report)
        return;
    SCHE::Options wanted;
    wanted.goods = Goods::own;
    wanted.warehouses = SCHE::Warehouses::one;
    wanted.warehouse = warehouse_code(zrt_udp.warehouse);
    if (const auto found = find_record(DBMG::by_code(article)))
        StockCards(report, wanted).wi_single_part(found);
    // The total line is printed whether or not the card had rows.
    report.print(FXXM);
    report.finish();
}

}
