/*
 * Chooses the lots that goods leave with and writes them for a stored movement. For an unload
 * without serial numbers, assign_lots() has take_by_expiry() fill the lots of each row in the
 * order of lots_in_turn(). A lot's card tells how much is on hand but not where, so the article's
 * stock by warehouse and deposit is set against what the lot's own movements say. One map of taken
 * pieces goes through all rows, so that two rows of an article don't get the same ones, and the
 * lots are written together at the end.
 */
#include "norvo/trade/lots_by_expiry.h"

#include "norvo/session/company_records.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBRM.h"
#include "records/DBRT.h"
#include "records/TBMA.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

// A lot may still leave on the very day it expires, and one without an expiry date never expires.
static bool has_expired(RecordView<DBLO::Stored> lot, DayNumber date)
{
    return !lot.blank(DBLO::expires) && lot[DBLO::expires] < date;
}

std::vector<Filed<DBLO::Stored>> lots_in_turn(const std::string& article, DayNumber date)
{
    std::vector<Filed<DBLO::Stored>> lots;
    for (const auto& lot : scan(DBLO::by_production(article)))
        lots.push_back(lot);
    // Dated lots that are still good come first, undated ones next, expired ones last. On day 100,
    // lots that expire on 90, 120, never and 105 come out as 105, 120, never, 90. The sort is
    // stable: lots of the same expiry keep the order in which they were read.
    std::ranges::stable_sort(lots, {}, [date](const auto& lot) {
        const int turn = lot.blank(DBLO::expires) ? 1 : has_expired(lot, date) ? 2 : 0;
        return std::pair(turn, lot[DBLO::expires]);
    });
    return lots;
}

// What names no warehouse or deposit may be in any.
static bool is_other(int place, int shelf, int none)
{
    return place != none && shelf != none && place != shelf;
}

bool are_apart(const LeavingShelf& one, const LeavingShelf& other)
{
    return is_other(one.warehouse, other.warehouse, 0)
        || is_other(one.deposit, other.deposit, rules::no_deposit);
}

// With what others have left here: its lots aren't ours to sell.
static Dec pieces_elsewhere(const std::string& article, const LeavingShelf& shelf)
{
    Dec pieces;
    for (const auto& warehouse : scan(TBMA::by_code())) {
        const rules::Warehouse code = get_magaref_from_code(warehouse[TBMA::MACD]);
        const rules::Stock stock = rules::stock_on_hand(find_record(DBMG::by_code(article), code));
        const Dec all = giacenza(stock) + stock[DBMG::Stock::goods_of_others];
        // Where a deposit is named, the rest of its own warehouse is elsewhere, too: of 20 pieces
        // with 12 in the deposit, 8 are.
        const Dec here = is_other(code, shelf.warehouse, 0) ? Dec()
            : shelf.deposit == rules::no_deposit
            ? all
            : stock[DBMG::Stock::in_deposit[static_cast<std::size_t>(shelf.deposit)]];
        pieces = pieces + all - here;
    }
    return pieces;
}

// An opening stock that was counted takes off what the lot had, in a row of no movement beside its own: what
// moved before that year counts no more.
static DayNumber counted_since(const std::vector<Record<DBRT::Stored>>& rows)
{
    DayNumber since = 0;
    for (const auto& row : rows) {
        if (row[DBRT::movement] != 0)
            continue;
        for (const auto& beside : scan(DBRT::by_head(row[DBRT::head])))
            if (beside[DBRT::movement] != 0)
                since = std::max(since, find_record(DBML::by_number(row[DBRT::head]))[DBML::date]);
    }
    // The date goes back to the start of its year, so that a count entered in March leaves this
    // year's earlier movements in. Without any count it stays 0 and cuts nothing off.
    const rules::Settings& years = rules::settings();
    for (const DayNumber start : {years.this_year.start, years.previous_year.start})
        if (since >= start)
            return start;
    return since;
}

void keep_place(RecordRef<DBML::Stored> lots, const rules::Movement& movement)
{
    lots.set(DBML::warehouse, movement.kind == DBMV::unload ? movement.from : movement.to)
        .set(DBML::from_deposit, movement.from_deposit)
        .set(DBML::to_deposit, movement.to_deposit);
}

Dec pieces_at(std::int32_t lot, const SomePlaces& places, DayNumber last)
{
    std::vector<Record<DBRT::Stored>> rows;
    for (const auto& row : scan(DBRT::by_lot(lot)))
        rows.emplace_back(row);
    const DayNumber since = counted_since(rows);
    Dec pieces;
    for (const auto& row : rows) {
        if (row.blank(DBRT::movement))
            continue;
        auto lots = find_record(DBML::by_number(row[DBRT::head]));
        if (lots[DBML::date] < since || (last != 0 && lots[DBML::date] > last))
            continue;
        // The movement's present place goes before the one stored with the lots, which serves once
        // the movement is gone.
        if (const auto movement = find_record(DBMV::by_number(row[DBRT::movement])))
            keep_place(lots, {movement, {}});
        if (lots[DBML::warehouse] == 0)
            continue;
        const bool is_load = lots[DBML::kind] == DBML::load;
        // The row decides which deposit is meant, but the kind of its head decides whether the
        // quantity is added or taken off.
        const bool arrives = is_load || stays_on_hand(row);
        if (places(lots[DBML::warehouse], lots[arrives ? DBML::to_deposit : DBML::from_deposit]))
            pieces = is_load ? pieces + row[DBRT::quantity] : pieces - row[DBRT::quantity];
    }
    return pieces.sign() > 0 ? pieces : Dec();
}

static Dec held_elsewhere(std::int32_t lot, const LeavingShelf& shelf)
{
    return pieces_at(lot, [&](rules::Warehouse warehouse, int deposit) {
        return are_apart({.warehouse = warehouse, .deposit = deposit}, shelf);
    });
}

Dec take_by_expiry(
    const LeavingShelf& shelf, const std::string& article, Dec pieces, TakenOfLots& taken, Lots& lots)
{
    if (pieces.sign() <= 0)
        return pieces;
    const auto in_turn = lots_in_turn(article, shelf.date);
    const Dec elsewhere = pieces_elsewhere(article, shelf);
    const auto left_of = [&](const auto& lot) { return lot[DBLO::on_hand] - taken[lot[DBLO::number]]; };
    std::map<std::int32_t, Dec> known;  // reading all movements of a lot takes its time
    // What lies elsewhere by name, reckoned against what the lot has left after earlier rows.
    // Where the stock shows nothing elsewhere, the movements needn't be read.
    const auto held = [&](const auto& lot) {
        if (elsewhere.sign() == 0 || left_of(lot).sign() <= 0)
            return Dec();
        const auto [of_lot, is_new] = known.try_emplace(lot[DBLO::number]);
        if (is_new)
            of_lot->second = held_elsewhere(lot[DBLO::number], shelf);
        return rules::part_of(left_of(lot), of_lot->second);
    };
    const auto take = [&](const auto& lot, const Dec& most) {
        const Dec part = rules::part_of(pieces, most);
        // Expired lots stand last in turn and are passed over here. With a shelf date of 0 none
        // counts as expired, so those with the oldest dates go first.
        if (part.sign() <= 0 || lot[any_card::deleted] || has_expired(lot, shelf.date)
            || (shelf.refuses_expired && lot.blank(DBLO::expires)))
            return Dec();
        const std::int32_t number = lot[DBLO::number];
        add_lot(lots, {number, lot[DBLO::lot], {}, lot[DBLO::produced], lot[DBLO::expires], true}, part);
        taken[number] = taken[number] + part;
        pieces = pieces - part;
        return part;
    };
    // The first round leaves alone what is named elsewhere. For 10 pieces, lots with 4 and 9 free
    // give 4 and 6.
    for (const auto& lot : in_turn)
        if (pieces.sign() > 0)
            take(lot, left_of(lot) - held(lot));
    if (pieces.sign() == 0 || elsewhere.sign() <= 0)
        return pieces;
    // More lies elsewhere by name than there is: a transfer that named no lot has brought the rest here.
    Dec brought = -elsewhere;
    // With 5 pieces elsewhere by the stock but 8 by the lots' movements, this goes from -5 to 3:
    // so many of the named pieces may still be taken here.
    for (const auto& lot : in_turn)
        brought = brought + held(lot);
    for (const auto& lot : in_turn)
        brought = brought - take(lot, rules::part_of(held(lot), brought));
    return pieces;
}

bool keeps_serial_numbers()
{
    return company_status()[SYST::lots_in_documents] == SYST::serial_numbers;
}

Result assign_lots(RecordView<DBMV::Stored> movement, AssignedLots& assigned)
{
    const LotUse use = lots_in_use(lot_use_of(movement[DBMV::kind]), movement[DBMV::date]);
    if (use == LotUse::none)
        return 0;
    const rules::Movement from(movement, {});
    const LeavingShelf shelf {movement[DBMV::date],
        refuses_expired_lots(movement[DBMV::causal], movement[DBMV::party]), from.from, from.from_deposit};
    // Goods that come in or are lent, and serial numbers, get nothing chosen: their rows count as
    // waiting.
    const bool may_choose = use == LotUse::unload && !keeps_serial_numbers();
    TakenOfLots taken;
    std::vector<RowWithLots> given;
    auto rows = scan(DBRM::by_head(movement[DBMV::number]));
    for (const auto& row : rows) {
        const std::string article = row[DBRM::article];
        if (!find_record(DBMG::by_code(article))[DBMG::has_lots])
            continue;
        RowWithLots with_lots {row[DBRM::row], article, {}};
        const Dec pieces = row[DBRM::fiscal_quantity];
        const Dec missing
            = may_choose ? take_by_expiry(shelf, article, pieces, taken, with_lots.lots) : pieces;
        // A row that got lots for some of its pieces counts as waiting, yet keeps those lots.
        ++(missing.sign() != 0 ? assigned.waiting : assigned.rows);
        if (!with_lots.lots.empty())
            given.push_back(std::move(with_lots));
    }
    // A failed read shows only after the loop. It must end here, before lots for half the rows are
    // written.
    if (!rows.result().ok())
        return rows.result();
    // Called without any lots, manage_mv2lotti() would delete the movement's lot movement.
    return given.empty() ? Result() : manage_mv2lotti(movement, given);
}

}
