/*
 * Adds the movements up to a chosen day into the consolidated stock of their articles, then
 * deletes them, all in one transaction. find_movements gathers the movements into a map, and the
 * later steps touch only what that map holds. Whatever still needs the movements, such as the
 * stock, the orders, the lots and the goods still out, is read before delete_movements; what is
 * still out is written again after it. The steps also leave in the object where they had got to,
 * and from that reason and log word a failure once the work has ended.
 */
#include "norvo/warehouse/jobs/consolidation.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/inventory.h"
#include "database/many_cards.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/cards/held_card.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/lots_by_expiry.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/jobs/goods_still_out.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "records/DBDF.h"
#include "rules/evasion.h"
#include "rules/opening_stock.h"
#include "rules/returned_goods.h"

#include <map>
#include <ranges>
#include <set>

namespace norvo {

using namespace rules;
using database::code::cancelled;

// 0, or why movements can't be consolidated up to that day.
static std::int32_t cfp_ripg(DayNumber cut_off)
{
    // These checks run twice: when the panel is confirmed, and again in the transaction, since
    // documents may have been added in between.
    if (cut_off == 0)
        return refusal::date_missing;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read.code;
    auto documents = scan_between(DBDF::by_date(), DBDF::by_date(cut_off));
    // One document up to that day is enough to refuse. An empty range may also come from a failed
    // read, so the result is looked at before it counts as none.
    if (!(documents.begin() == documents.end()))
        return refusal::earlier_document;
    if (!documents.result().ok())
        return documents.result().code;
    // The last final day itself is allowed: with movements final to 31 March, a cut-off of 31
    // March passes and 1 April doesn't.
    return cut_off > company_status()[SYST::movements_final_to] ? refusal::movements_not_final : 0;
}

// What a row has evaded of an order counts on without the row.
template <class Orders>
static Result assign_rxdu(RecordView<DBRM::Stored> row, std::int32_t kind, std::int32_t order)
{
    auto ordered = find_record(Orders::rows_by_head(order, row[DBRM::order_row]));
    if (ordered.failed())
        return ordered.result;
    // An order row that is gone, or now has another article, has nothing to carry over. That isn't
    // a failure, and the consolidation goes on.
    if (!ordered || ordered[Orders::article] != row[DBRM::article])
        return 0;
    // The lambda answers the same kind whatever number it is asked about: there is only this row,
    // and the caller already knows its movement.
    const Moved goods = moved_by<Orders>(ordered, row, [kind](std::int32_t) { return kind; });
    ordered.set(Orders::carried_over, evaded_by<Orders>(ordered, goods.pieces, goods.are_all));
    return store_record(ordered);
}

static Result carry_over_to_order(RecordView<DBRM::Stored> row, std::int32_t kind)
{
    // An order of 0 means that the row refers to none. Purchase and customer orders lie in
    // different archives, hence the two instances.
    const auto [order, is_purchase] = OrderReference::stored(row[DBRM::order]);
    if (order == 0)
        return 0;
    return is_purchase ? assign_rxdu<PurchaseOrders>(row, kind, order)
                       : assign_rxdu<CustomerOrders>(row, kind, order);
}

namespace {

// While one lives the movements of other sessions are refused, instead of waiting.
class StockHeld {
public:
    explicit StockHeld(int flag)
        : flag(flag)
    {
        ignore(ZRTSetCommonFlag(flag), "the transaction keeps them out too");
    }
    // Clearing it here covers each way out of the scope, failures and interruptions included.
    ~StockHeld() { ignore(ZRTClearCommonFlag(flag), "it ends with the session"); }

private:
    const int flag;
};

// Made for one run: the map, the current article and the notes on a failure aren't reset between
// runs.
class Consolidation {
public:
    Consolidation(DayNumber cut_off, Job& job)
        : cut_off(cut_off)
        , job(job)
    {
    }

    Result elab_rip_giacenze();
    std::string outcome() const;
    std::string reason(Result failure) const;
    void log(Result failure) const;

private:
    Result find_movements();
    Result fold_rows();
    Result read_layers();
    Result fold(RecordView<DBRM::Stored> row, const Movement& movement, Warehouse warehouse);
    Result write_article();
    Result note_date() const;
    Result keep_places_of_lots() const;
    Result delete_movements();
    Result tell_what_is_still_out() const;

    const DayNumber cut_off;
    Job& job;
    // Fixed when the object is made, so each step works on the same stock year.
    const StockYear year = year_in_view();
    // Ordered by number, and delete_movements counts on its list of numbers keeping one order to
    // name the movement that it stopped at.
    std::map<std::int32_t, Movement> movements;
    GoodsStillOut still_out;
    std::string article;
    // One copy for each warehouse, summed up in memory and stored once when the article changes,
    // not at each row.
    std::map<Warehouse, Found<DBMG::Stored>> copies;  // of that article
    ArticleLayers layers;
    SomeCodes missing_articles;
    // Tells log whether a failure belongs to the deletion or to the folding of an article.
    bool is_deleting = false;
    std::int32_t in_use = 0;  // the movement that somebody is changing
};

}

Result Consolidation::find_movements()
{
    std::map<std::string, Causal> causals;
    std::set<std::string> parties;
    auto heads = scan_between(DBMV::by_date(), DBMV::by_date(cut_off));
    for (const auto& head : heads) {
        // Each causal is read once, however many movements have it: try_emplace says whether the
        // code is new.
        const auto [causal, is_new] = causals.try_emplace(head[DBMV::causal]);
        if (is_new)
            causal->second = MVReadCau(causal->first);
        // The range goes by date, but a movement of the other stock year may fall in it, and that
        // one stays.
        if (year_of(head) != year)
            continue;
        // One movement open in an editor stops the whole consolidation, as deleting it would pull
        // it from under that editor. Its number is kept for reason.
        if (is_edited_here(DBMV::code, head.id)) {
            in_use = head.id;
            return refusal::card_in_use;
        }
        // Rows and lots are matched later by this id, so what isn't put in here is neither folded
        // nor deleted.
        movements.try_emplace(head.id, head, causal->second);
        if (!head.blank(DBMV::party))
            parties.insert(head[DBMV::party]);
    }
    // What is still out has to be read now, while the movements are there. Only the parties of
    // those that leave are passed on.
    const auto leaves = [this](const auto& movement) { return movements.contains(movement[DBMV::number]); };
    return heads.result().ok() ? still_out.read(parties, leaves) : heads.result();
}

Result Consolidation::fold(RecordView<DBRM::Stored> row, const Movement& movement, Warehouse warehouse)
{
    // A side without a warehouse, or one that the movement doesn't concern, adds nothing, so
    // fold_rows can call this for both sides without asking.
    if (warehouse == 0 || row.blank(DBRM::article) || !movement.concerns(warehouse))
        return 0;
    // Read at the first row only. Reading it again at a later row would lose what the earlier ones
    // have added to the copy.
    if (!copies.contains(warehouse))
        copies[warehouse] = find_record(DBMG::by_code(article), warehouse);
    auto& copy = copies[warehouse];
    if (copy.failed())
        return copy.result;
    // A missing article doesn't stop the work: its movements are deleted with the others, and the
    // outcome names it.
    if (!copy)
        missing_articles.add(article);
    else if (is_normal_article(copy)) {
        if (const DepositBits opened = deposit_opened_by(movement);
            opened != 0 && year == StockYear::current) {
            // The deposits opened before are kept: 0100 joined to 0001 gives 0101.
            set_opened_deposits(copy, Part::consolidated, opened | opened_deposits(copy, Part::consolidated));
            if (!movement.carries_over)
                keep_typed_opening(copy, opened);
        }
        // The free purchases of a year are at the odd places of the array: a year numbered 0 uses
        // element 1, one numbered 1 uses element 3.
        local_DoAggMG(movement, row, copy[consolidated_stock(year)], warehouse, Counting::add,
            copy[DBMG::free_purchases[2 * static_cast<std::size_t>(year) + 1]]);
    }
    return 0;
}

Result Consolidation::write_article()
{
    // The exchange leaves copies empty at once, so the next article can't add to the ones of this
    // article.
    for (const auto& [warehouse, copy] : std::exchange(copies, {}))
        if (const Result written = copy ? store_record(copy) : Result(0); !written.ok())
            return written;
    return 0;
}

// What is there is worth the same afterwards.
Result Consolidation::read_layers()
{
    const auto found = find_record(DBMG::by_code(article));
    // Not an error for a missing article: fold notes it when its rows come.
    if (!found)
        return found.missing() ? Result(0) : found.result;
    const Result read = layers.read_to_consolidate(found, cut_off);
    return read.ok() ? keep_layers(article, layers.layers()) : read;
}

// Article by article, and each by date: the last costs go by the order of the rows.
Result Consolidation::fold_rows()
{
    auto rows = scan(DBRM::by_article());
    for (const auto& row : rows) {
        // An interruption answers cancelled, so the transaction isn't committed and the articles
        // already written don't count.
        if (!job.step(row[DBRM::article]))
            return cancelled;
        const auto found = movements.find(row[DBRM::head]);
        if (found == movements.end())
            continue;
        const Movement& movement = found->second;
        Result result;
        // Comes after the check on the movement, so an article whose rows all stay is neither read
        // nor stored. For a new article its layers are dealt with before its first row is folded.
        if (article != row[DBRM::article]) {
            result = write_article();
            article = row[DBRM::article];
            if (result.ok() && !article.empty())
                result = read_layers();
        }
        if (result.ok())
            result = fold(row, movement, movement.from);
        // With the same warehouse on both sides a second call would count the row twice. From 1 to
        // 2, the copies of both warehouses get it.
        if (result.ok() && movement.to != movement.from)
            result = fold(row, movement, movement.to);
        // Once for each row, outside fold, since the order doesn't depend on how many warehouses
        // the row touches.
        if (result.ok())
            result = carry_over_to_order(row, movement.kind);
        if (!result.ok())
            return result;
    }
    // The loop stores an article only when the next one begins, so the last one is stored here.
    return rows.result().ok() ? write_article() : rows.result();
}

Result Consolidation::note_date() const
{
    const auto date
        = year == StockYear::previous ? SYST::previous_year_consolidated_to : SYST::consolidated_to;
    Record<SYST::Stored> status;
    if (const Result read = ZRTUpdate_Local_Systatus(status); !read.ok())
        return read;
    // The date can't go back: if the stock is consolidated to 31 March, a later run up to 28
    // February leaves 31 March.
    return ZRTWrite_Systatus(status.set(date, std::max(status[date], cut_off)));
}

Result Consolidation::keep_places_of_lots() const
{
    std::int32_t kept = 0;
    auto rows = scan_from(DBRT::by_movement(1));
    for (const auto& row : rows) {
        const auto movement = movements.find(row[DBRT::movement]);
        // Rows of the same lots that follow one another are handled once: kept holds the last head
        // seen.
        if (movement == movements.end() || row[DBRT::head] == kept)
            continue;
        kept = row[DBRT::head];
        auto lots = find_record(DBML::by_number(kept));
        if (lots.failed())
            return lots.result;
        if (!lots)
            continue;
        // The place comes from the movement, which is about to be deleted, so this step has to
        // come before the deletion.
        keep_place(lots, movement->second);
        if (const Result stored = store_record(lots); !stored.ok())
            return stored;
    }
    return rows.result();
}

Result Consolidation::delete_movements()
{
    const StockHeld held(movements_are_deleted);
    // Set before anything is deleted, so that a failure from here on is logged as one of the
    // deletion.
    is_deleting = true;
    job.phase(MGetString(text_id::ELMV), static_cast<std::int32_t>(movements.size()));
    std::vector<std::int32_t> numbers;
    std::ranges::copy(movements | std::views::keys, std::back_inserter(numbers));
    std::size_t gone = 0;
    const Result result = ZRTKillArchives(
        DBMV::code, numbers, [&](std::int32_t number) { return job.step(std::to_string(number)); }, &gone);
    // gone is how many were deleted before the lock: after 3 of them, numbers[3] is the fourth,
    // the one in use.
    if (result == database::code::locked_by_another)
        in_use = numbers[gone];
    return result;
}

// The year before can be closed once it has no movements: its last ones hand over to the new year.
Result Consolidation::tell_what_is_still_out() const
{
    bool goes_on = false;
    auto others = scan(DBMV::by_date());
    // Runs after the deletion, so what is found of this year is what stays beyond the cut-off.
    for (const auto& movement : others)
        goes_on |= year_of(movement) == year;
    if (!others.result().ok())
        return others.result();
    const auto next_day = static_cast<DayNumber>(cut_off + 1);
    // With the previous year emptied up to 15 December, the goods still out are written on the
    // first day of this year, not on 16 December. If some movements of that year remain, they go
    // on the day after the cut-off, in the same year.
    return year == StockYear::previous && !goes_on
        ? still_out.write(std::max(next_day, settings().this_year.start), StockYear::current)
        : still_out.write(next_day, year);
}

Result Consolidation::elab_rip_giacenze()
{
    // Declared before the transaction, so it is released after it: the flag is still up while the
    // transaction ends.
    const StockHeld held(stock_is_rebuilt);
    Transaction transaction;
    Result result = cfp_ripg(cut_off);
    if (result.ok())
        result = find_movements();
    if (result.ok())
        result = fold_rows();
    if (result.ok())
        result = note_date();
    if (result.ok())
        result = keep_places_of_lots();
    if (result.ok())
        result = delete_movements();
    if (result.ok())
        result = tell_what_is_still_out();
    // Each step runs only if the one before went well, and a failure in any of them leaves without
    // the commit.
    return result.ok() ? transaction.commit() : result;
}

std::string Consolidation::outcome() const
{
    return "Movimenti consolidati: " + std::to_string(movements.size()) + "."
        + missing_articles.sentence("Avevano righe di articoli che non esistono più");
}

static std::string name_of(RecordView<DBMV::Stored> movement)
{
    return "Movimento " + std::to_string(movement[DBMV::number]) + " del "
        + day_in_words(movement[DBMV::date]);
}

std::string Consolidation::reason(Result failure) const
{
    // The person has stopped the work and needs no reason for it.
    if (failure == cancelled)
        return "";
    const std::string why = failure_in_words(failure.code);
    if (in_use == 0)
        return why;
    return name_of(record_by_id<DBMV::Stored>(in_use)) + ": " + why;
}

void Consolidation::log(Result failure) const
{
    if (is_deleting)
        log_failure(DBMV::code, failure, FailedAt::deleting_movements);
    else if (!article.empty())
        log_failure(DBMG::code, failure, FailedAt::folding_rows, article);
}

static bool goes_on_without_intrastat(DayNumber cut_off)
{
    std::vector<std::string> waiting;
    // The same range and year that find_movements takes, so the question is about the movements
    // that would be deleted.
    for (const auto& movement : scan_between(DBMV::by_date(), DBMV::by_date(cut_off)))
        if (year_of(movement) == year_in_view() && awaits_intrastat(movement))
            waiting.push_back(name_of(movement));
    return may_stay_undeclared(waiting);
}

Result ConsolidationPanel::run(const Options& wanted)
{
    // Asked before the job and the transaction begin, so that no one is kept out while the
    // question stands.
    if (!goes_on_without_intrastat(wanted.cut_off))
        return cancelled;
    Job job(Options::code,
        "Norvo somma negli articoli i movimenti fino al " + day_in_words(wanted.cut_off)
            + ", poi li elimina.",
        get_num_in_file(DBRM::code), wanted.cut_off);
    if (!job)
        return cancelled;
    Consolidation consolidation(wanted.cut_off, job);
    const Result done = consolidation.elab_rip_giacenze();
    consolidation.log(done);
    // Only negative codes go to the job as failures; a positive one is passed as 0.
    job.note_failure(std::min(done.code, 0));
    job.finish(done.ok() ? consolidation.outcome()
                         : "Nessun movimento è stato consolidato. " + consolidation.reason(done));
    // The job has already told the reason, so the caller gets cancelled instead of the failure
    // itself.
    return done.ok() ? 0 : cancelled;
}

void ConsolidationPanel::start()
{
    const DayNumber done = consolidation_date();
    const DayNumber final_to = company_status()[SYST::movements_final_to];
    // Proposed only if it goes beyond what is already consolidated: final to 31 March and
    // consolidated to 31 March leaves the option as it is.
    if (final_to > done)
        options.cut_off = final_to;
    set_text(
        (final_to == 0
                ? "Nessun movimento è ancora definitivo: stampa prima le schede definitive degli articoli."
                : "I movimenti sono definitivi fino al " + day_in_words(final_to)
                    + (done == 0 ? "." : ", consolidati fino al " + day_in_words(done) + "."))
        + " Quelli che consolidi vengono eliminati: fai una copia di sicurezza.");
}

Refusal ConsolidationPanel::check()
{
    return {cfp_ripg(options.cut_off), options.cut_off};
}

}
