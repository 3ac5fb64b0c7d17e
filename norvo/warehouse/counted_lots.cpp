/*
 * Writes what was counted of an article's lots onto their cards, and later turns those counts into
 * a surplus or shortage of each lot. note_lots dates the lots with the day of the count;
 * compare_lots passes over lots with an older date, takes each other lot's stock back to that day
 * and accepts the counts only if they add up to the article's. What the books hold elsewhere is
 * then set against the shortages, first by the pieces that lent_pieces finds and then by whatever
 * is left.
 */
#include "norvo/warehouse/counted_lots.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/session/session.h"
#include "norvo/trade/lots_by_expiry.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBRT.h"
#include "rules/evasion.h"
#include "rules/stock_count.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

// Of all deposits, which were counted on the same day.
static Dec counted_so_far(const std::string& article, DayNumber day)
{
    Dec counted;
    for (const auto& lot : scan(DBLO::by_article(article)))
        if (lot[DBLO::counted_on] == day)
            counted = counted + lot[DBLO::counted];
    return counted;
}

Result note_lots(const std::string& article, DayNumber day, const Lots& counted, const Dec& beside)
{
    // Lots noted earlier that day are added to only if they make up exactly what the other
    // deposits counted. With A 6 and B 4 noted and 10 beside, counting 3 of A gives A 9 and B 4;
    // with 12 beside, the old figures don't belong to it, and A becomes 3 and B 0.
    const bool adds = beside.sign() != 0 && counted_so_far(article, day) == beside;
    // Missing cards are made before the scan, so that the loop below meets them too.
    for (const LotEntry& lot : counted)
        if (const Result found = find_or_make_lot(article, lot); !found.ok())
            return found;
    auto lots = scan(DBLO::by_article(article));
    for (auto lot : lots) {
        const auto named = std::ranges::find(counted, lot[DBLO::lot], &LotEntry::code);
        const Dec former = adds && lot[DBLO::counted_on] == day ? lot[DBLO::counted] : Dec();
        lot.set(DBLO::counted, named == counted.end() ? former : former + named->quantity)
            .set(DBLO::counted_on, day);
        if (const Result stored = store_record(lot); !stored.ok())
            return stored;
    }
    return lots.result();
}

// Goes back from the present stock: later loads are taken off, other later movements put back.
// With 10 on hand, 4 loaded and 1 unloaded after the day, it gives 7. Movements of the day itself
// count as done before the count.
static Result on_hand_at(RecordView<DBLO::Stored> lot, DayNumber day, Dec& on_hand)
{
    on_hand = lot[DBLO::on_hand];
    auto rows = scan(DBRT::by_lot(lot[DBLO::number]));
    for (const auto& row : rows)
        if (const auto head = find_record(DBML::by_number(row[DBRT::head])); head && head[DBML::date] > day)
            on_hand = head[DBML::kind] == DBML::load ? on_hand - row[DBRT::quantity]
                                                     : on_hand + row[DBRT::quantity];
    return rows.result();
}

static Result held_elsewhere(const Filed<DBMG::Stored>& article, const CountedInAll& all, Dec& elsewhere)
{
    rules::Stock stock;
    const Result read = StockAtDate(all.day).read_everywhere(article.id, stock);
    // Starts from minus what the books held where it was counted, so that adding up all deposits
    // leaves the rest.
    elsewhere = -all.held;
    for (const auto& in_deposit : DBMG::Stock::in_deposit)
        elsewhere = elsewhere + stock[in_deposit];
    return read;
}

// Where nobody has counted.
static Dec lent_pieces(std::int32_t lot, const CountedInAll& all, const rules::DepositKinds& kinds)
{
    // Deposits were counted in the session's warehouse only, so such a deposit in another
    // warehouse always qualifies.
    const auto is_out = [&](rules::Warehouse warehouse, int deposit) {
        return deposit != rules::no_deposit
            && (kinds[deposit] == rules::DepositKind::with_others
                || kinds[deposit] == rules::DepositKind::unavailable)
            && (warehouse != zrt_udp.warehouse
                || std::ranges::none_of(all.deposits, [&](const rules::Deposits& counted) {
                       return rules::is_counted_in(counted, deposit, kinds);
                   }));
    };
    return pieces_at(lot, is_out, all.day);
}

// Where the company keeps lots from falling below zero, what was sold since can't be taken off again.
static Dec surplus_of(RecordView<DBLO::Stored> lot, const Dec& on_hand)
{
    // If 8 are short and the lot has only 5 left by now, the correction stops at 5.
    const Dec surplus = lot[DBLO::counted] - on_hand;
    return surplus.sign() < 0 && company_status()[SYST::checks_lot_stock]
        ? rules::part_of(surplus, -lot[DBLO::on_hand])
        : surplus;
}

Result compare_lots(const Filed<DBMG::Stored>& article, const CountedInAll& all,
    const rules::DepositKinds& kinds, std::vector<CountedLot>& lots)
{
    lots.clear();
    Dec counted;
    auto cards = scan(DBLO::by_article(article[DBMG::MGCD]));
    for (const auto& lot : cards) {
        if (lot[DBLO::counted_on] < all.day)
            continue;
        Dec on_hand;
        if (const Result read = on_hand_at(lot, all.day, on_hand); !read.ok())
            return read;
        counted = counted + lot[DBLO::counted];
        lots.push_back({{lot[DBLO::number], lot[DBLO::lot], surplus_of(lot, on_hand)}, lot[DBLO::counted]});
    }
    // Lots that add up to 10 say nothing about an article counted as 12. The caller gets an empty
    // list, not an error.
    if (lots.empty() || counted != all.counted) {
        lots.clear();
        return cards.result();
    }
    Dec elsewhere;
    const Result read = held_elsewhere(article, all, elsewhere);
    // Gives the least of what is left elsewhere, `most` and the shortage: of 5 elsewhere, at most
    // 3 and 4 short, 3 are taken, leaving 2 and 1. `most` may be `elsewhere` itself, so it is read
    // before that changes.
    const auto take = [&elsewhere](CountedLot& lot, const Dec& most) {
        const Dec there = rules::part_of(elsewhere, rules::part_of(most, -lot.surplus.quantity));
        if (there.sign() <= 0)
            return;
        lot.surplus.quantity = lot.surplus.quantity + there;
        elsewhere = elsewhere - there;
    };
    for (CountedLot& lot : lots)
        if (elsewhere.sign() > 0 && lot.surplus.quantity.sign() < 0)
            take(lot, lent_pieces(lot.surplus.number, all, kinds));
    // The first pass serves lots counted as 0, the second the others; a lot without a shortage
    // takes nothing.
    for (const bool was_found : {false, true})
        for (CountedLot& lot : lots)
            if ((lot.counted.sign() != 0) == was_found)
                take(lot, elsewhere);
    return read.ok() ? cards.result() : read;
}

}
