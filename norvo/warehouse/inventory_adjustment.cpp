/*
 * Turns differences between counted and booked stock into correcting movements within one
 * transaction. agg_genera_mv hands each difference to Adjustment::add, which reads the article
 * again, drops its count and adds a row to the movement for that day, group of deposits and kind.
 * finish completes the movements and then corrects lots that still differ. Articles that changed
 * meanwhile, or whose lots can't be told, are noted in LeftToPerson. adjustment_obstacle tells
 * whether the day and the causals permit such movements at all.
 */
#include "norvo/warehouse/inventory_adjustment.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/lots_by_expiry.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/movement_writer.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "records/DBLO.h"
#include "rules/evasion.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

using namespace rules;

// How many pieces the row has moved in these deposits of the session's warehouse.
static Dec moved_there(const Record<DBRM::Stored>& row, Deposits deposits, const DepositKinds& kinds)
{
    // One row can touch more than one place, as a transfer does, so each place within the counted
    // deposits is added up.
    const auto head = record_by_id<DBMV::Stored>(row[DBRM::head]);
    Dec pieces;
    for (const MovedPieces& place : moved_pieces({head, MVReadCau(head[DBMV::causal])}, {&row, 1}))
        if (place.warehouse == zrt_udp.warehouse && is_counted_in(deposits, place.deposit, kinds))
            pieces = pieces + place.pieces;
    return pieces;
}

// Takes a count back to an earlier day. Rows marked since_count have changed the count along with
// the stock, so their pieces are taken out again: a count of 20 that a later sale of 3 made 17
// becomes 20. For the same or a later day the count stays as it is.
void date_count(StockCount& count, DayNumber day, const std::string& article, const DepositKinds& kinds)
{
    if (day >= count.day)
        return;
    for (const auto& row : scan(DBRM::by_article(article, year_in_view(), count.day)))
        if (row[DBRM::since_count])
            count.counted = count.counted - moved_there(row, count.deposits, kinds);
    count.day = day;
}

Dec corrected_since(std::int32_t movement, DayNumber day, const std::string& article, Deposits deposits,
    const DepositKinds& kinds)
{
    const StockYear year = year_in_view();
    Dec pieces;
    // Runs from the start of the year up to the day; "since" is judged by the movement's number,
    // not its date. That number is tested first, which spares reading the head of each older row.
    auto rows = scan_between(DBRM::by_article(article, year), DBRM::by_article(article, year, day));
    for (const auto& row : rows)
        if (row[DBRM::head] >= movement && record_by_id<DBMV::Stored>(row[DBRM::head])[DBMV::corrects_count])
            pieces = pieces + moved_there(row, deposits, kinds);
    return pieces;
}

// The company's causals are for its own goods; those of others take the first that does the same for them.
static std::string causal_for(const std::string& deposit, const std::string& fixed, int kind)
{
    const Causal causal = MVReadCau(fixed);
    // A configured causal of the wrong kind is treated as missing and not replaced, so that
    // adjustment_obstacle can report it.
    if (tipo_mov_mag(causal) != kind)
        return "";
    if (chkdep(deposit, causal) == 0)
        return fixed;
    const MovementType plain = kind == DBMV::load ? MovementType::other_load : MovementType::other_unload;
    // Looks first for a causal of the same type that the deposit accepts, then for a plain load or
    // unload. Empty means that there is none.
    for (const MovementType type : {causal.type, plain})
        for (const auto& other : scan(TBCM::by_code()))
            if (causal_of(other).type == type && chkdep(deposit, causal_of(other)) == 0)
                return other[TBCM::CMCD];
    return "";
}

std::string causal_of_corrections(RecordView<TBXF::Stored> codes, const std::string& deposit, int kind)
{
    const auto& fixed
        = kind == DBMV::load ? TBXF::loading_correction_reason : TBXF::unloading_correction_reason;
    return causal_for(deposit, codes[fixed], kind);
}

static std::string causal_of_corrections(int deposit, int kind)
{
    return causal_of_corrections(fixed_codes(), depocode_from_index(deposit), kind);
}

std::int32_t adjustment_obstacle(DayNumber day, Deposits deposits)
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the session's copy serves");
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the session's copy serves");
    // The last final day is itself closed; the first day that can be corrected is the one after
    // it.
    if (day <= company_status()[SYST::movements_final_to])
        return warning::inventory_before_final;
    // Testing the first deposit is enough, since createmv_head takes the causal and the deposit of
    // the whole group from it.
    const bool has_causals = !causal_of_corrections(deposits.first, DBMV::load).empty()
        && !causal_of_corrections(deposits.first, DBMV::unload).empty();
    return has_causals ? 0 : warning::inventory_reasons_missing;
}

static Record<DBMV::Stored> createmv_head(DayNumber day, Deposits deposits, int kind)
{
    const int deposit = deposits.first;
    const bool loads = kind == DBMV::load;
    Record<DBMV::Stored> head;
    head.set(DBMV::date, day).set(DBMV::kind, kind);
    head.set(DBMV::causal, causal_of_corrections(deposit, kind));
    head.set(loads ? DBMV::to_warehouse : DBMV::from_warehouse, warehouse_code(zrt_udp.warehouse));
    head.set(loads ? DBMV::to_deposit : DBMV::from_deposit, depocode_from_index(deposit));
    head.set(DBMV::previous_year, year_in_view() == StockYear::previous);
    // corrects_count is the mark that corrected_since looks for. `end` lies behind the last
    // deposit: 2 to 3 is a single one, 0 to 3 a group.
    head.set(DBMV::corrects_count).set(DBMV::corrects_group, deposits.end - deposits.first > 1);
    return head;
}

// The lot that a correction is of, where there is no other: the only one on hand, or the only one at all.
// Goods may have no lot: it lacks no more than it has where the company wants that. A serial number is one
// piece.
static Lots lots_of_correction(const std::string& article, const Dec& surplus)
{
    std::vector<Filed<DBLO::Stored>> all;
    for (const auto& lot : scan(DBLO::by_article(article)))
        all.push_back(lot);
    // Narrowed down only when there are several, so an article's single lot is taken even if
    // nothing of it is on hand.
    if (all.size() > 1)
        std::erase_if(all, [](const auto& lot) { return lot[DBLO::on_hand].sign() <= 0; });
    if (all.size() != 1)
        return {};
    const auto& lot = all[0];
    // A lot of 5 with a shortage of 8 would end at -3, which rules it out where the company checks
    // lot stock.
    const Dec corrected = lot[DBLO::on_hand] + surplus;
    if ((corrected.sign() < 0 && company_status()[SYST::checks_lot_stock])
        || (corrected.compare(1) > 0 && keeps_serial_numbers()))
        return {};
    // The quantity goes without its sign, because the kind of the movement gives the direction.
    return {{lot[DBLO::number], lot[DBLO::lot], surplus.absolute(), lot[DBLO::produced], lot[DBLO::expires]}};
}

// The total may agree while lots don't, such as 2 too many of one and 2 too few of another. That
// is still a difference.
bool CountDifference::is_none() const
{
    return surplus.sign() == 0
        && std::ranges::all_of(lots, [](const CountedLot& lot) { return lot.surplus.quantity.sign() == 0; });
}

namespace {

// What remains to be corrected of an article's compared lots on one day. The quantities keep their
// sign and shrink as take_lots hands them out to one deposit after another.
struct LotsToCorrect {
    Lots lots;
    Dec uncovered;  // surplus of deposits that was given none of them
};

}

// Those of a surplus or a shortage, which they are no longer to be corrected by; none where they don't cover
// it.
static Lots take_lots(LotsToCorrect& counted, const Dec& surplus)
{
    // Works on a copy, so that a surplus the lots can't cover leaves them untouched. For a surplus
    // of 5 and lots A +3, B -1 and C +4, it takes 3 of A and 2 of C, and leaves B -1 and C +2.
    Lots taken, left = counted.lots;
    Dec missing = surplus;
    for (LotEntry& lot : left)
        if (const Dec part = part_of(lot.quantity, missing); part.sign() != 0) {
            taken.push_back(lot);
            taken.back().quantity = part.absolute();
            lot.quantity = lot.quantity - part;
            missing = missing - part;
        }
    if (missing.sign() != 0) {
        // Nothing is taken in part: the whole amount is moved without lots, and correct_other_lots
        // settles it against what the lots have left.
        counted.uncovered = counted.uncovered + surplus;
        return {};
    }
    counted.lots = left;
    return taken;
}

namespace {

// Serves one run inside the caller's transaction: add for each difference, then finish once. The
// movements stay open between the calls, so nothing is complete before finish.
class Adjustment {
public:
    explicit Adjustment(LeftToPerson& left)
        : left(left)
    {
    }
    Result add(const CountDifference& difference);
    Result finish();

private:
    Result correct(const Filed<DBMG::Stored>& article, const CountDifference& difference);
    Lots lots_of(const CountDifference& difference);
    Result correct_other_lots();

    Result still_differs_so(
        const Filed<DBMG::Stored>& article, const CountDifference& difference, bool& is_same);

    LeftToPerson& left;
    const DepositKinds kinds = update_tbde_stuff().kinds;
    StockOfDays days;
    using Place = std::tuple<DayNumber, int, int, int>;  // day, deposits and kind
    // Articles with the same day, deposits and kind share one movement.
    std::map<Place, MovementWriter> movements;
    std::set<std::string> corrected;
    // Shared by all differences of an article on the same day, since its lots were compared over
    // several deposits together.
    std::map<DayNumber, std::map<std::string, LotsToCorrect>> counted_lots;
};

}

Lots Adjustment::lots_of(const CountDifference& difference)
{
    // Lots that were compared take precedence, even where they don't cover the surplus. Only an
    // article without them falls back on its single lot, and is noted for the person if that can't
    // be told.
    auto& counted = counted_lots[difference.count.day];
    if (const auto lots = counted.find(difference.article); lots != counted.end())
        return take_lots(lots->second, difference.surplus);
    Lots only = lots_of_correction(difference.article, difference.surplus);
    if (only.empty())
        left.without_lots.add(difference.article);
    return only;
}

Result Adjustment::correct(const Filed<DBMG::Stored>& article, const CountDifference& difference)
{
    const int kind = difference.surplus.sign() > 0 ? DBMV::load : DBMV::unload;
    const auto [deposits, day, counted] = difference.count;
    const Dec quantity = difference.surplus.absolute();
    Lots lots;
    // Lots are named only if the article has them and movements of this kind use them on that day.
    if (article[DBMG::has_lots] && lots_in_use(lot_use_of(kind), day) != LotUse::none)
        lots = lots_of(difference);
    const Place place {day, deposits.first, deposits.end, kind};
    auto writer = movements.find(place);
    if (writer == movements.end())
        writer = movements.try_emplace(place, createmv_head(day, deposits, kind)).first;
    return writer->second.add(article, quantity, cost_of_correction(article), std::move(lots));
}

// A colleague may have registered it, or counted again, while the differences were read. What was sold since
// has changed the count with the stock.
Result Adjustment::still_differs_so(
    const Filed<DBMG::Stored>& article, const CountDifference& difference, bool& is_same)
{
    const auto& [deposits, day, counted] = difference.count;
    Stock stock;
    const Result read = days.read(article, day, stock);
    const Dec held = held_in(stock, deposits, kinds);
    // Each count is taken by value, because date_count changes it. It has to be of the same
    // deposits and give the same surplus: 12 counted against 10 held matches only a difference of
    // 2.
    is_same = std::ranges::any_of(counts_of(article, deposits), [&](StockCount now) {
        date_count(now, day, difference.article, kinds);
        return now.deposits == deposits && now.counted - held == difference.surplus;
    });
    return read;
}

Result Adjustment::add(const CountDifference& difference)
{
    auto article = find_record(DBMG::by_code(difference.article));
    // An article deleted in the meantime is passed over; any other failure to read ends the run.
    if (!article)
        return article.missing() ? Result(0) : article.result;
    bool is_same = false;
    if (const Result read = still_differs_so(article, difference, is_same); !read.ok())
        return read;
    if (!is_same) {
        left.changed.add(difference.article);
        return 0;
    }
    // The count is dropped even when nothing differs, because it has been dealt with. If a later
    // step fails, the transaction isn't committed, and this isn't either.
    forget_counts(article, difference.count.deposits);
    const Result forgotten = store_record(article);
    if (!difference.is_none())
        corrected.insert(difference.article);
    // Has to come before correct, which takes its lots from here. An article without compared lots
    // gets no entry, and that is how lots_of recognises it.
    for (const CountedLot& lot : difference.lots)
        counted_lots[difference.count.day][difference.article].lots.push_back(lot.surplus);
    return !forgotten.ok() || difference.surplus.sign() == 0 ? forgotten : correct(article, difference);
}

// Ten of one lot and two of another may lie where there should be twelve of the first, or in another deposit.
Result Adjustment::correct_other_lots()
{
    for (auto& [day, articles] : counted_lots) {
        std::vector<RowWithLots> rows;
        for (auto& [article, counted] : articles) {
            auto& [lots, uncovered] = counted;
            // Corrections made without lots are in order if what the lots have left adds up to the
            // same. Say lot A has +3, and two deposits differ by +5 and -2: neither can be
            // covered, 3 remain uncovered, and A is corrected by exactly those 3. Any other sum is
            // left to the person.
            if (uncovered.sign() != 0 && uncovered != quantity_of(lots))
                left.without_lots.add(article);
            std::erase_if(lots, [](const LotEntry& lot) { return lot.quantity.sign() == 0; });
            rows.push_back({0, article, lots});
        }
        if (const Result written = correct_lots(day, rows); !written.ok())
            return written;
    }
    return 0;
}

Result Adjustment::finish()
{
    // The movements are finished before the remaining lots are corrected.
    for (auto& [place, writer] : movements)
        if (const Result written = writer.finish(); !written.ok())
            return written;
    if (const Result written = correct_other_lots(); !written.ok())
        return written;
    // Counts articles, not rows: one that was corrected in two deposits counts once.
    return static_cast<std::int32_t>(corrected.size());
}

Result agg_genera_mv(std::span<const CountDifference> differences, LeftToPerson& left)
{
    Transaction transaction;
    Adjustment adjustment(left);
    // Any failure returns before the commit, so the corrections are made together or not at all.
    for (const CountDifference& difference : differences)
        if (const Result added = adjustment.add(difference); !added.ok())
            return added;
    const Result finished = adjustment.finish();
    const Result written = finished.ok() ? transaction.commit() : finished;
    // `finished` carries the number of corrected articles, which is worth returning only once the
    // commit has succeeded.
    return written.ok() ? finished : written;
}

}
