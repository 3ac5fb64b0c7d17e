/*
 * Decides when goods need lots and keeps a lot movement beside each stock movement that has them.
 * manage_mv2lotti() builds its rows from the card, finding or making the card of each lot, adds
 * the rows that balance moves between deposits and last year's stock, and then adds, changes or
 * deletes what is stored, all in one transaction. Each lot row points to its stock movement and
 * row. Row 0 of a movement, or no movement at all, marks lot rows that no row of a card stands
 * for, and the readers here treat those apart.
 */
#include "norvo/trade/lots.h"

#include "common/letters.h"
#include "database/postings/lots.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBRM.h"
#include "records/TBMA.h"
#include "rules/deposits.h"
#include "rules/due_dates.h"
#include "rules/evasion.h"
#include "rules/opening_stock.h"

#include <set>

namespace norvo {

using database::LotMovement;

LotUse lot_use_of(std::int32_t kind)
{
    return kind == DBMV::load ? LotUse::load : kind == DBMV::unload ? LotUse::unload : LotUse::none;
}

LotUse lot_use_on_card(std::int32_t kind)
{
    // Only here do moves between deposits have a use. For lot_use_of() they have none, so
    // lacks_lots() doesn't report them.
    return kind == DBMV::between_deposits ? LotUse::moved : lot_use_of(kind);
}

bool keeps_lots(LotUse use)
{
    // Goods moved between deposits follow the setting for unloads.
    return use != LotUse::none
        && company_status()[use == LotUse::load ? SYST::lots_on_loads : SYST::lots_on_unloads];
}

LotUse lots_in_use(LotUse use, DayNumber date)
{
    // Loads and unloads each have their own first day; before it no lots are asked for, even if
    // the setting is on.
    const DayNumber start = company_status()[use == LotUse::load ? SYST::LGID : SYST::SLGD];
    return keeps_lots(use) && date_is_in_gestione(start, date) ? use : LotUse::none;
}

bool refuses_expired_lots(std::string_view causal, std::string_view party)
{
    using enum rules::MovementType;
    if (!company_status()[SYST::checks_lot_expiry])
        return false;
    const rules::MovementType type = MVReadCau(causal).type;
    // A gift counts only when it goes to a party.
    return type == sale || type == sale_to_invoice || (is_gift(causal) && !party.empty());
}

DayNumber earliest_expiry(std::string_view causal, DayNumber date)
{
    using enum rules::MovementType;
    const rules::MovementType type = MVReadCau(causal).type;
    // Day 0 shuts out no lot: expired goods can still be corrected or sent back to the supplier.
    return type == correction || type == supplier_return ? DayNumber() : date;
}

std::string lot_in_words(const LotEntry& lot)
{
    if (company_status()[SYST::lots_in_documents] == SYST::serial_numbers)
        return std::string(lot_row_begins) + lot.code;
    return MGetString(text_id::LTlo, {lot.code})
        + (lot.expires == 0 ? "" : ", " + MGetString(text_id::LTsc, {day_in_words(lot.expires)}));
}

rules::Dec pieces_with(std::string_view party, std::int32_t lot, std::int32_t but_movement)
{
    rules::Dec pieces;
    for (const auto& row : scan(DBRT::by_lot(lot))) {
        const auto head = find_record(DBML::by_number(row[DBRT::head]));
        if (head.characters(DBML::party) != party
            || (but_movement != 0 && row[DBRT::movement] == but_movement))
            continue;
        // Unloads add and loads subtract: 5 sold and 2 brought back make 3 with a customer. For a
        // party that only delivers to us the sum is negative.
        pieces = head[DBML::kind] == DBML::load ? pieces - row[DBRT::quantity] : pieces + row[DBRT::quantity];
    }
    return pieces;
}

void add_lot(Lots& lots, const LotEntry& lot, const rules::Dec& pieces)
{
    const auto same = std::ranges::find(lots, lot.code, &LotEntry::code);
    // The quantity within the entry is not used in either case; only the pieces count.
    if (same != lots.end())
        same->quantity = same->quantity + pieces;
    else
        lots.emplace_back(lot).quantity = pieces;
}

rules::Dec quantity_of(const Lots& lots)
{
    rules::Dec sum;
    for (const LotEntry& lot : lots)
        sum = sum + lot.quantity;
    return sum;
}

rules::Dec quantity_in_both(const Lots& some, const Lots& others)
{
    rules::Dec sum;
    for (const LotEntry& lot : some)
        for (const LotEntry& other : others)
            if (lot.code == other.code)
                sum = sum + rules::part_of(lot.quantity, other.quantity);
    return sum;
}

int check_qta_lotti(const rules::Dec& quantity, const Lots& lots)
{
    // Above 0 when the lots exceed the quantity, below 0 when they fall short, 0 when they match.
    return quantity_of(lots).compare(quantity);
}

constexpr int no_row = 0;

bool stays_on_hand(RecordView<DBRT::Stored> row)
{
    // The rows that add_lots_on_hand() makes. Those of no movement are something else:
    // corrections, or last year's stock taken off.
    return !row.blank(DBRT::movement) && row[DBRT::movement_row] == no_row;
}

Result lotti2dds(std::int32_t movement, std::map<int, Lots>& rows)
{
    auto stored = scan(DBRT::by_movement(movement));
    for (const auto& row : stored) {
        // The rows that bring goods back into the other deposit would otherwise show up as lots of
        // a row 0 that the card doesn't have.
        if (stays_on_hand(row))
            continue;
        const auto lot = record_by_id<DBLO::Stored>(row[DBRT::lot]);
        if (lot.failed())
            return lot.result;
        rows[row[DBRT::movement_row]].push_back({row[DBRT::lot], lot[DBLO::lot], row[DBRT::quantity],
            lot[DBLO::produced], lot[DBLO::expires], row[DBRT::by_expiry]});
    }
    return stored.result();
}

bool lacks_lots(RecordView<DBMV::Stored> movement)
{
    if (lots_in_use(lot_use_of(movement[DBMV::kind]), movement[DBMV::date]) == LotUse::none)
        return false;
    std::map<int, Lots> lots;
    // If the lots can't be read, the movement counts as lacking them.
    if (!lotti2dds(movement[DBMV::number], lots).ok())
        return true;
    for (const auto& row : scan(DBRM::by_head(movement[DBMV::number])))
        if (find_record(DBMG::by_code(row[DBRM::article]))[DBMG::has_lots]
            && check_qta_lotti(row[DBRM::fiscal_quantity], lots[row[DBRM::row]]) != 0)
            return true;
    return false;
}

std::int32_t get_mlnumint_from_mvnumint(std::int32_t movement)
{
    // Any row of the movement will do, as all its lots are in one lot movement. 0 when it has
    // none.
    return find_record(DBRT::by_movement(movement))[DBRT::head];
}

// A lot that was sold before it was loaded gets its dates from the load.
static Result add_dates(Filed<DBLO::Stored> lot, const LotEntry& entry)
{
    bool has_new = false;
    // Only blank dates are filled in; one that is on the card is never replaced.
    for (const auto& [field, day] :
        {std::pair(DBLO::produced, entry.produced), std::pair(DBLO::expires, entry.expires)})
        if (day != 0 && lot.blank(field)) {
            lot.set(field, day);
            has_new = true;
        }
    return has_new ? store_record(lot) : Result(0);
}

Result find_or_make_lot(const std::string& article, const LotEntry& entry)
{
    const auto known = find_record(DBLO::by_article(article, entry.code));
    if (known && entry.number == 0)  // who names its card has read the dates there
        if (const Result dated = add_dates(known, entry); !dated.ok())
            return dated;
    // Only a lot that was surely not found goes on. After a failed read a second card would be
    // made for the same code, so the error is returned instead.
    if (!known.missing())
        return known ? Result(known.id) : known.result;
    if (entry.number != 0) {  // a colleague has corrected its code since it was chosen
        const auto chosen = record_by_id<DBLO::Stored>(entry.number);
        // The number counts only while its card is of this article; otherwise a new lot is made
        // from the code.
        if (chosen && chosen[DBLO::article] == article)
            return chosen.id;
    }
    Record<DBLO::Stored> lot;
    lot.set(DBLO::article, article).set(DBLO::lot, entry.code);
    lot.set(DBLO::produced, entry.produced).set(DBLO::expires, entry.expires);
    return add_card(lot);
}

static void fill_ml_head_from_mv(Record<DBML::Stored>& head, RecordView<DBMV::Stored> movement)
{
    // A move between deposits is stored as an unload, so its rows with a negative quantity put the
    // goods back.
    head.set(DBML::kind, movement[DBMV::kind] == DBMV::load ? DBML::load : DBML::unload);
    database::name_after_movement(head, movement);
}

static Result addml_rows(LotMovement& card, std::int32_t movement, const RowWithLots& row)
{
    for (const LotEntry& entry : row.lots) {
        const Result lot = find_or_make_lot(row.article, entry);
        if (!lot.ok())
            return lot;
        auto& added = card.rows.emplace_back();
        added.set(DBRT::lot, lot.code).set(DBRT::quantity, entry.quantity);
        added.set(DBRT::movement, movement).set(DBRT::movement_row, row.number);
        added.set(DBRT::by_expiry, entry.by_expiry);
    }
    return 0;
}

// Between two deposits each lot leaves and is back, so that all who add up lots have it on hand.
static void add_lots_on_hand(LotMovement& card)
{
    // The count is taken before the loop, which adds to the same rows and would otherwise never
    // end. A lot with 5 pieces gets a second row with -5, so its stock stays the same.
    for (std::size_t i = 0, count = card.rows.size(); i < count; ++i) {
        auto back = card.rows[i];
        back.set(DBRT::quantity, -back[DBRT::quantity]).set(DBRT::movement_row, no_row);
        card.rows.push_back(back);
    }
}

static Result do_createml(LotMovement& card)
{
    // Without rows nothing is written, not even a head.
    return card.rows.empty() ? Result(0) : add_card(card);
}

Result correct_lots(DayNumber day, std::span<const RowWithLots> articles)
{
    // A load that belongs to no stock movement: positive quantities add to a lot and negative ones
    // take off.
    LotMovement card;
    card.head.set(DBML::kind, DBML::load).set(DBML::date, day);
    for (const RowWithLots& article : articles)
        if (const Result added = addml_rows(card, 0, article); !added.ok())
            return added;
    return do_createml(card);
}

static Result kill_movlotti_from_numint(std::int32_t number)
{
    return ZRTDeleteArc(DBML::code, number);
}

// Goods that last year leaves to this one in another warehouse or deposit: nobody knows which lots they are.
static bool leaves_stock_elsewhere(const std::string& article)
{
    for (const auto& warehouse : scan(TBMA::by_code())) {
        const auto there = find_record(DBMG::by_code(article), get_magaref_from_code(warehouse[TBMA::MACD]));
        if (there && giacenza(rules::stock_to_carry_over(there)).sign() != 0)
            return true;
    }
    return false;
}

static rules::Dec counted_in(const LotMovement& card, std::int32_t lot)
{
    rules::Dec sum;
    for (const auto& row : card.rows)
        if (row[DBRT::lot] == lot)
            sum = sum + row[DBRT::quantity];
    return sum;
}

// Until last year's stock is carried over an opening stock takes its place. So its lots do: what each of the
// article's lots had then is taken off beside them, in rows of no movement. Those that the stored lot
// movement has already stay.
static Result take_off_last_year(
    LotMovement& card, const std::string& article, std::int32_t stored, bool replaces_last_year)
{
    const DayNumber first_day = fiscal_year().from;
    std::vector<Record<DBRT::Stored>> kept, added;
    bool is_stored = false;
    auto lots = scan(DBLO::by_article(article));
    for (const auto& lot : lots) {
        rules::Dec left;
        auto rows = scan(DBRT::by_lot(lot[DBLO::number]));
        for (const auto& row : rows) {
            // Rows of no movement count whatever their date, along with all that is dated before
            // this year.
            const bool is_of_none = row[DBRT::movement] == 0;
            is_stored |= row[DBRT::head] == stored;
            if (row[DBRT::head] == stored && is_of_none)
                kept.push_back(row);
            const auto head = find_record(DBML::by_number(row[DBRT::head]));
            // 20 loaded and 12 unloaded last year leave 8, which go into the new card as -8.
            if (is_of_none || head[DBML::date] < first_day)
                left = head[DBML::kind] == DBML::load ? left + row[DBRT::quantity]
                                                      : left - row[DBRT::quantity];
        }
        if (!rows.result().ok())
            return rows.result();
        // More may have been sold since than was counted.
        const rules::Dec most = lot[DBLO::on_hand] + counted_in(card, lot[DBLO::number]);
        // With 8 left from last year, 3 on hand now and 2 counted on this card, only 5 are taken
        // off: 3 + 2 - 5 is 0, where 8 would put the lot below zero.
        if (company_status()[SYST::checks_lot_stock] && left.sign() > 0 && left.compare(most) > 0)
            left = most;
        if (left.sign() != 0)
            added.emplace_back().set(DBRT::lot, lot[DBLO::number]).set(DBRT::quantity, -left);
    }
    // If the stored lot movement already has lots of this article, its own rows are kept as they
    // are. Working them out again would count the stored ones in, and storing the card twice would
    // change the result.
    const auto& taken = is_stored ? kept : added;
    if (lots.result().ok() && (is_stored || (replaces_last_year && !leaves_stock_elsewhere(article))))
        card.rows.insert(card.rows.begin(), taken.begin(), taken.end());
    return lots.result();
}

static bool opens_stock(RecordView<DBMV::Stored> movement)
{
    return rules::deposit_opened_by({movement, MVReadCau(movement[DBMV::causal])}) != 0
        && !movement[DBMV::carries_over];
}

Result manage_mv2lotti(RecordView<DBMV::Stored> movement, std::span<const RowWithLots> rows)
{
    Transaction transaction;
    // A failed read has to stop here: taken for none, it would lead to a second lot movement for
    // the same goods.
    const auto before = find_record(DBRT::by_movement(movement[DBMV::number]));
    if (before.failed())
        return before.result;
    LotMovement card;
    // The card may have been changed to a kind that has no lots. With no rows left, the stored lot
    // movement is deleted below.
    if (lot_use_on_card(movement[DBMV::kind]) == LotUse::none)
        rows = {};
    for (const RowWithLots& row : rows)
        if (const Result added = addml_rows(card, movement[DBMV::number], row); !added.ok())
            return added;
    // Has to come before last year's lots are taken off, or those rows would get a counterpart too
    // and cancel out.
    if (movement[DBMV::kind] == DBMV::between_deposits)
        add_lots_on_hand(card);
    const bool replaces_last_year = rules::settings().stock_to_carry_over
        && rules::year_in_view() == rules::StockYear::current && movement[DBMV::date] >= fiscal_year().from;
    std::set<std::string> opened;
    // An article on several rows is taken off once. All rows are on the card by now, so what is
    // counted of a lot includes each of them. The insertion comes last in the condition, so a row
    // without lots doesn't use up the article's turn.
    for (const RowWithLots& row : rows)
        if (!row.lots.empty() && opens_stock(movement) && opened.insert(row.article).second)
            if (const Result taken
                = take_off_last_year(card, row.article, before[DBRT::head], replaces_last_year);
                !taken.ok())
                return taken;
    // Replaces all stored rows and renews the head, as date or party may have changed with the
    // movement.
    const auto take_rows = [&](LotMovement& stored) {
        fill_ml_head_from_mv(stored.head, movement);
        return stored.rows = card.rows, 0;
    };
    fill_ml_head_from_mv(card.head, movement);
    // Nothing stored: add, unless there are no rows. Stored but no rows now: delete. Otherwise the
    // stored lot movement is changed and keeps its number.
    const Result written = !before ? do_createml(card)
        : card.rows.empty()        ? kill_movlotti_from_numint(before[DBRT::head])
                                   : change_card<DBML::Stored, DBRT::Stored>(before[DBRT::head], take_rows);
    // New lot cards and added dates are committed only together with the lot movement that needed
    // them.
    return written.ok() ? transaction.commit() : written;
}

}
