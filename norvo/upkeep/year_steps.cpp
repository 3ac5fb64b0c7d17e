/*
 * Holds the work on single archives at both turns of the year, as tables of steps that the callers
 * run in order. At the opening, the amounts of the current year move to the places of the previous
 * one, and entries, movements and documents get its mark. Before the closing, two checks look for
 * cards that still have that mark, and the stock left over is then added to the current year. A
 * stopped run answers ok throughout, so callers must ask the job; the transaction is theirs too.
 */
#include "norvo/upkeep/year_steps.h"

#include "common/errors-accounting.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBSK.h"
#include "records/TBMA.h"
#include "records/TBTD.h"
#include "rules/document_numbers.h"
#include "rules/opening_stock.h"
#include "rules/stock_count.h"
#include "rules/stock_value.h"

namespace norvo {

// Single records are written, not cards: nothing is posted again.
template <class Of>
static Result change_all(Job& job, const KeyValue<Of>& key, const auto& change, std::int32_t warehouse = 0)
{
    auto records = scan(key, warehouse);
    for (Filed<Of>& record : records) {
        // The copy shows whether the change did anything: a record that comes out equal is not
        // written.
        const Record<Of> before = record;
        // The change is made first and its answer shown. If the person stops here, this record
        // stays as it was in the archive.
        if (!job.step(change(record)))
            return 0;
        if (const Result stored = before == record ? Result() : store_record(record); !stored.ok())
            return stored;
    }
    return records.result();
}

// The first half of a series is this year's, the second that of the year before.
static void move_to_previous(std::span<std::byte> record, const auto& series)
{
    // In a series of four, place 0 goes to 2 and 1 to 3, then 0 and 1 are zeroed. What 2 and 3
    // held is lost, so whatever is needed from them must be read before.
    const std::size_t half = std::size(series) / 2;
    for (std::size_t place = 0; place < half; ++place) {
        const std::span<std::byte> current = series[place].in(record);
        std::ranges::copy(current, series[half + place].in(record).begin());
        std::ranges::fill(current, std::byte {});
    }
}

// ---- One record. Each answers what the job's window shows of it.

static std::string turn_party(Record<DBCF::Stored>& party)
{
    move_to_previous(party, DBCF::totals);
    move_to_previous(party, DBCF::yearly_amount);
    move_to_previous(party, DBCF::other_yearly_amount);
    return party[DBCF::CFCD];
}

// The balance sheet shows the year before beside this one, also once both are behind.
static std::string turn_account(Record<DBSK::Stored>& account)
{
    const auto before = account[DBSK::totals[database::previous_totals]];
    // Must come before the moves, which overwrite the previous totals and carry this sheet to the
    // previous year. A debit of 500 and a credit of 200 leave 300 here; a figure that is already
    // there stays.
    if (auto sheet = account[DBSK::sheet[0]]; sheet.blank(DBSK::Sheet::year_before))
        sheet.set(DBSK::Sheet::year_before, before[DBSK::Totals::debit] - before[DBSK::Totals::credit]);
    move_to_previous(account, DBSK::totals);
    move_to_previous(account, DBSK::sheet);
    return account[DBSK::code_of_account];
}

static std::string turn_agent(Record<DBAG::Stored>& agent)
{
    // The second figure is a sum: 100 fixed and 40 variable become 140. They are copied before the
    // current ones are emptied.
    agent.set(DBAG::previous_progressive[0], agent[DBAG::sales])
        .set(DBAG::previous_progressive[1], agent[DBAG::fixed_earned])
        .add(DBAG::previous_progressive[1], agent[DBAG::variable_earned]);
    agent.set(DBAG::sales, {}).set(DBAG::fixed_earned, {}).set(DBAG::variable_earned, {});
    for (const auto& figure : DBAG::other_progressive)
        agent.set(figure, {});
    return agent[DBAG::agent];
}

// A year without a purchase hands on what the one before it paid, or the cost would be lost with that. Before
// a single purchase it is the last but one, as for who works out the stock anew.
static void inherit_last_cost(Record<DBMG::Stored>& article)
{
    using namespace DBMG::Stock;
    const rules::Stock before(article[rules::live_stock(rules::StockYear::previous)].bytes());
    for (const auto& block : {rules::live_stock(rules::StockYear::current),
             rules::consolidated_stock(rules::StockYear::current)}) {
        // Say the year before last paid 10. With no purchase since, the 10 and its date become the
        // last cost; after one purchase at 12, 12 stays the last and 10 becomes the previous;
        // after two, nothing changes.
        auto stock = article[block];
        if (stock.blank(last_purchase))
            stock.set(last_cost, before[last_cost]).set(last_purchase, before[last_purchase]);
        else if (stock.blank(previous_purchase))
            stock.set(previous_cost, before[last_cost]).set(previous_purchase, before[last_purchase]);
    }
}

// A deposit's minimum holds in any year.
static void keep_minimum_stocks(Record<DBMG::Stored>& article)
{
    using rules::StockYear;
    for (int deposit = 0; deposit < rules::deposit_count; ++deposit) {
        const auto& minimum = DBMG::Stock::counted[deposit];
        // The move has just emptied the current year, so the minimum is fetched back from the
        // previous one, out of the block that stock_with_minimum picks.
        const auto before = rules::stock_with_minimum(article, deposit, StockYear::previous);
        article[rules::live_stock(StockYear::current)].set(minimum, article[before][minimum]);
    }
}

static std::string turn_article(Record<DBMG::Stored>& article)
{
    // Other articles are left as they are, and change_all then doesn't write them.
    if (rules::is_normal_article(article)) {
        // Must precede the moves: it needs the stock of the year before, which they overwrite.
        inherit_last_cost(article);
        move_to_previous(article, DBMG::stock);
        move_to_previous(article, DBMG::counts);
        move_to_previous(article, DBMG::layers);
        move_to_previous(article, DBMG::turnover);
        move_to_previous(article, DBMG::fifo);
        rules::forget_opened_deposits(article);
        if (is_on(program_option::reorders_by_deposit))
            keep_minimum_stocks(article);
    }
    return article[DBMG::MGCD];
}

// Once: whatever the closed year goes on to show, these deposits have theirs.
static std::string take_stock_over(Filed<DBMG::Stored>& article)
{
    // Worked out before the deposits are marked as opened and before the counters grow.
    const rules::Stock left = rules::stock_to_carry_over(article);
    if (rules::is_normal_article(article)) {
        for (const rules::Part part : {rules::Part::live, rules::Part::consolidated})
            rules::set_opened_deposits(
                article, part, rules::opened_deposits(article, part) | rules::deposits_with_goods(left));
        for (const auto& block : {rules::live_stock(rules::StockYear::current),
                 rules::consolidated_stock(rules::StockYear::current)})
            rules::add_counters(article[block], left);
    }
    return article[DBMG::MGCD];
}

static std::string turn_document_type(Record<TBTD::Stored>& type)
{
    using namespace TBTD;
    constexpr std::int32_t not_numbered = -1;
    // The current pair is copied before TDd1 is emptied. A TDu1 of 57 becomes 0 for the new year,
    // or stays 57 where the numbers go on; -1 stays -1 in either case.
    type.set(TDu2, type[TDu1]).set(TDd2, type[TDd1]).set(TDd1, 0);
    // The steps run before the company's dates are moved, so the day after UTFC is still the first
    // of the new year. Later it would be a year too far.
    if (type[TDu1] != not_numbered
        && !rules::numbers_go_on(type, year_after(company_record()[TBUT::UTFC]).from))
        type.set(TDu1, 0);
    return type[TDCD];
}

// ---- One archive

template <class Of, std::string (*turn)(Record<Of>&)> static Result panue_move_progressivi(Job& job)
{
    return change_all(job, KeyValue<Of>(), turn);
}

// Articles are filed by warehouse, so the scan is repeated for each one, with a phase that bears
// its name.
static Result change_articles(Job& job, const auto& change)
{
    auto warehouses = scan(TBMA::by_code());
    for (const auto& warehouse : warehouses) {
        job.phase(warehouse[TBMA::MADE], get_num_in_file(DBMG::code));
        const Result turned
            = change_all(job, DBMG::by_code(), change, get_magaref_from_code(warehouse[TBMA::MACD]));
        if (!turned.ok())
            return turned;
    }
    return warehouses.result();
}

static Result panue_move_progMG(Job& job)
{
    return change_articles(job, turn_article);
}

// Goes through the articles twice: first it stores the layers of what is left, then it adds the
// quantities to the current year. It relies on the transaction of the caller, as a failure in
// between leaves the first part written.
Result keep_stock_of_closed_year(Job& job)
{
    // Where stock isn't carried over there is nothing to keep, and that is no failure.
    if (!rules::settings().stock_to_carry_over)
        return 0;
    if (const Result found = find_opened_deposits(); !found.ok())
        return found;
    ArticleLayers layers;
    job.phase(MGetString(DBMG::code), get_num_in_file(DBMG::code));
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        if (!job.step(article[DBMG::MGCD]))
            return 0;
        Result kept = rules::is_normal_article(article) ? layers.read_opening(article) : Result();
        if (kept.ok() && layers.layers().last().stock.sign() > 0)
            kept = keep_layers(article[DBMG::MGCD], layers.layers());
        if (!kept.ok())
            return kept;
    }
    const Result taken = articles.result().ok() ? change_articles(job, take_stock_over) : articles.result();
    const bool has_book = fresh_status()[SYST::last_inventory_year] != 0;
    // The book of the inventory is closed only after the stock was taken over without failure, and
    // only if a year was ever recorded for it.
    return taken.ok() && has_book ? close_inventory_of_last_year() : taken;
}

// The heads come first, then the rows as a phase of their own under the same name. Both the mark
// and the year are set in each, and the rows are left alone if the heads failed.
static Result panue_flag_primanota(Job& job)
{
    const Result heads = change_all(job, DBPN::by_number(), [](auto& entry) {
        entry.set(DBPN::previous_year).set(DBPN::year, DBPN::in_previous_year);
        return std::to_string(entry[DBPN::number]);
    });
    job.phase(MGetString(DBPN::code), get_num_in_file(DBRN::code));
    return !heads.ok() ? heads : change_all(job, DBRN::by_entry(), [](auto& row) {
        row.set(DBRN::previous_year).set(DBRN::year, DBRN::in_previous_year);
        return std::to_string(row[DBRN::entry]);
    });
}

static Result panue_flag_movcarsca(Job& job)
{
    const Result heads = change_all(job, DBMV::by_number(),
        [](auto& movement) { return std::to_string(movement.set(DBMV::previous_year)[any_card::number]); });
    job.phase(MGetString(DBMV::code), get_num_in_file(DBRM::code));
    return !heads.ok() ? heads : change_all(job, DBRM::by_head(), [](auto& row) {
        // The row holds its year twice, as a mark and as a value, and the two must agree.
        row.set(DBRM::previous_year).set(DBRM::year, rules::StockYear::previous);
        return std::to_string(row[DBRM::head]);
    });
}

static Result panue_flag_docfisc(Job& job)
{
    return change_all(job, DBDF::by_number(),
        [](auto& document) { return std::to_string(document.set(DBDF::previous_year)[any_card::number]); });
}

std::span<const YearStep> new_year_steps()
{
    // Static, because the span that is returned only points to it. The order is that of the phases
    // in the job's window.
    static constexpr YearStep steps[] = {
        {DBCF::code, panue_move_progressivi<DBCF::Stored, turn_party>},
        {DBSK::code, panue_move_progressivi<DBSK::Stored, turn_account>},
        {DBPN::code, panue_flag_primanota},
        {DBAG::code, panue_move_progressivi<DBAG::Stored, turn_agent>},
        {DBMG::code, panue_move_progMG},
        {DBMV::code, panue_flag_movcarsca},
        {DBDF::code, panue_flag_docfisc},
        {TBTD::code, panue_move_progressivi<TBTD::Stored, turn_document_type>},
    };
    return steps;
}

// ---- Before the previous year is closed

template <class Of> static Result check_es_prec(Job& job, const Bit<Of>& of_previous_year)
{
    auto cards = scan(KeyValue<Of>());
    for (const auto& card : cards) {
        if (!job.step(std::to_string(card[any_card::number])))
            return 0;
        if (card[of_previous_year])
            return refusal::previous_year_movements;
    }
    return cards.result();
}

std::span<const YearStep> closing_checks()
{
    // Journal entries are not looked for here: the closing removes those itself, while documents
    // and movements must be gone before.
    static constexpr YearStep checks[] = {
        {DBDF::code, [](Job& job) { return check_es_prec(job, DBDF::previous_year); }},
        {DBMV::code, [](Job& job) { return check_es_prec(job, DBMV::previous_year); }},
    };
    return checks;
}

}
