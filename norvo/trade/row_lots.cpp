/*
 * Keeps the lots of a card's rows, assigns them by expiry, checks them before a save and hands
 * them over to be written. They live in each row's KeptLots, beside the pieces that they were
 * assigned for, if they were. load() fills them from the stored movement, and use_for() must then
 * say what they are used for and on which day, as assigning and checking depend on both. Lots
 * assigned by expiry are exchanged when quantity or shelf changes, while those that a person chose
 * stay. mark() renews a row's sign and what quantity_changed() and start() later rely on. Pieces
 * that the stored card had taken count as given back wherever stock is compared.
 */
#include "norvo/trade/row_lots.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/lot_window.h"
#include "records/DBCF.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

namespace {

// What the last save refused: the line about the row names it until its lots are chosen anew.
struct RefusedLot {
    std::string words;
};

// Kept with the first row: a save asks for all rows in their order, and reads the stored lots once. Some may
// be asked for before it.
struct TakenByAll {
    TakenOfLots lots;
};

}

Lots named_lots(const Row& row)
{
    Lots named = row.extra<KeptLots>().lots;
    // Erased from a copy: the row itself keeps the lots that were picked by expiry.
    std::erase_if(named, [](const LotEntry& lot) { return lot.by_expiry; });
    return named;
}

RowLots::RowLots(Rows& rows, Columns columns, std::function<LeavingShelf()> shelf)
    : rows(rows)
    , columns(columns)
    , shelf(std::move(shelf))
{
}

bool RowLots::is_article(const Row& row) const
{
    return rules::names_article(row.text(columns.article));
}

Result RowLots::load(std::int32_t of_movement, DayNumber day)
{
    movement = of_movement;
    assigned_rows.clear();
    // Two uses of one shelf: follow_shelf() compares with the last one, and assign_to() asks
    // whether the stored pieces go back to where the new ones leave from.
    stored_shelf = last_shelf = shelf();
    // Stays 0 for a new card, and then expired_lot() spares nothing that has expired.
    stored_on = movement != 0 && stored_shelf.refuses_expired ? day : 0;
    std::map<int, Lots> stored;
    const Result read = movement != 0 ? lotti2dds(movement, stored) : Result(0);
    int number = 0;
    for (Row& row : rows) {
        if (!is_article(row))
            continue;
        KeptLots& kept = row.extra<KeptLots>();
        // Only rows with an article are numbered, from 1, exactly as write() does. If the two
        // counted differently, lots would come back on the wrong rows.
        kept = {find_record(DBMG::by_code(row.text(columns.article)))[DBMG::has_lots], stored[++number]};
        // One lot picked by expiry is enough: the row counts as assigned for its present pieces,
        // and another quantity will assign it anew.
        if (std::ranges::any_of(kept.lots, &LotEntry::by_expiry))
            kept.assigned_for = row[columns.pieces];
    }
    return read;
}

void RowLots::use_for(LotUse wanted, DayNumber on)
{
    // Use and date come first, since follow_shelf() assigns lots by them. The marks come last,
    // since it may put earlier lots back after assign_to() has marked the row.
    use = lots_in_use(wanted, on);
    date = on;
    follow_shelf();
    for (Row& row : rows) {
        row.extra<RefusedLot>().words.clear();
        mark(row);
    }
}

// Assigned lots that can't leave from there, or on that day, are exchanged, and so are all where others go
// first. What has expired stays where there is nothing else: the save names it.
void RowLots::follow_shelf()
{
    // Leaves before last_shelf is renewed, so that a change made meanwhile is still noticed once
    // lots are assigned again.
    if (!assigns())
        return;
    const LeavingShelf before = std::exchange(last_shelf, shelf());
    if (before == last_shelf)
        return;
    // A place that is now left open is no move: from warehouse 2 to 0 the lots stay, from 0 to 2
    // they are exchanged.
    const bool is_elsewhere = (last_shelf.warehouse != 0 && last_shelf.warehouse != before.warehouse)
        || (last_shelf.deposit != rules::no_deposit && last_shelf.deposit != before.deposit);
    const bool has_other_turn = (last_shelf.date == 0) != (before.date == 0);  // what has expired goes first
    std::vector<Row*> assigned;
    std::vector<Lots> lots_before;
    for (Row& row : rows) {
        KeptLots& kept = row.extra<KeptLots>();
        if (!takes_lots(row) || !kept.assigned_for || row[columns.pieces].sign() <= 0)
            continue;
        assigned.push_back(&row);
        lots_before.push_back(kept.lots);
        // Lots that somebody named stay even in an assigned row. An expiry of 0 means that there
        // is no date.
        std::erase_if(kept.lots, [&](const LotEntry& lot) {
            return lot.by_expiry
                && (is_elsewhere || has_other_turn || (lot.expires != 0 && lot.expires < last_shelf.date));
        });
    }
    assign_to(assigned);
    for (std::size_t i = 0; i < assigned.size(); ++i)
        if (!is_elsewhere && !covers(*assigned[i]))
            assigned[i]->extra<KeptLots>().lots = std::move(lots_before[i]);
}

void RowLots::start(Row& row, bool article_has_lots)
{
    KeptLots& kept = row.extra<KeptLots>();
    kept = {article_has_lots, {}};
    // The line above has wiped assigned_for, so assigned_rows tells that this row had assigned
    // lots. With zero pieces noted, the first quantity typed for the new article, say 12, differs
    // and gets its lots at once.
    if (assigned_rows.contains(&row))
        kept.assigned_for = Dec();
    mark(row);
}

bool RowLots::takes_lots(const Row& row) const
{
    return in_use() && is_article(row) && row.extra<KeptLots>().of_article;
}

bool RowLots::covers(const Row& row) const
{
    // Rows that take no lots count as covered, so nobody has to ask about that first.
    return !takes_lots(row) || check_qta_lotti(row[columns.pieces], row.extra<KeptLots>().lots) == 0;
}

TakenOfLots RowLots::given_back() const
{
    TakenOfLots taken;
    // Below zero, so that adding what the rows have now leaves only the difference: where 5 were
    // stored and the rows have 8, the sum is 3.
    if (movement != 0)
        for (const auto& row : scan(DBRT::by_movement(movement)))
            taken[row[DBRT::lot]] = taken[row[DBRT::lot]] - row[DBRT::quantity];
    return taken;
}

static void add_lots_of(const Row& row, TakenOfLots& taken)
{
    for (const LotEntry& lot : row.extra<KeptLots>().lots)
        taken[lot.number] = taken[lot.number] + lot.quantity;
}

TakenOfLots RowLots::unsaved(const Row* but) const
{
    TakenOfLots taken = given_back();
    // `but` is a row whose lots are being chosen, which mustn't count against itself. With a null
    // pointer all rows count.
    for (const Row& row : rows)
        if (&row != but && takes_lots(row))
            add_lots_of(row, taken);
    return taken;
}

// What had left before it was refused may stay, and what comes back may have expired at the customer's.
const LotEntry* RowLots::expired_lot(const Row& row) const
{
    if (use != LotUse::unload || !shelf().refuses_expired)
        return nullptr;
    const Lots& lots = row.extra<KeptLots>().lots;
    const auto expired = std::ranges::find_if(lots, [this](const LotEntry& lot) {
        // Lots that had already expired when the card was stored may stay. With stored_on 100 and
        // date 120, one that expired on 95 passes and one that expired on 110 is found.
        return lot.quantity.sign() > 0 && lot.expires != 0 && lot.expires < date && lot.expires >= stored_on;
    });
    return expired == lots.end() ? nullptr : &*expired;
}

// Who typed one may know better than the books.
bool RowLots::may_lack_pieces(const LotEntry& lot) const
{
    // A lot without a number has no card to compare with. One picked by expiry is held to the
    // stock whatever the company's setting says; for a typed one the setting decides.
    return lot.number == 0 || use != LotUse::unload
        || (!lot.by_expiry && !company_status()[SYST::checks_lot_stock]);
}

// The known ones hold. True when others were typed.
static bool has_other_dates(LotEntry& lot, DayNumber produced, DayNumber expires)
{
    bool differs = false;
    // Both dates are gone through even if the first differs, so that the lot ends up with all the
    // known ones. A 0 on either side means no date, and changes nothing.
    for (const auto& [day, known] : {std::pair(&lot.produced, produced), std::pair(&lot.expires, expires)})
        if (*day != 0 && known != 0 && std::exchange(*day, known) != known)
            differs = true;
    return differs;
}

// A new lot's card gets the first dates that are typed for it.
std::string RowLots::dates_that_hold(const std::string& article, LotEntry& lot) const
{
    const auto card = find_record(DBLO::by_article(article, lot.code));  // a colleague's, perhaps
    if (has_other_dates(lot, card[DBLO::produced], card[DBLO::expires]))
        return "già in archivio: " + lot_in_words(lot);
    for (const Row& row : rows)
        for (const LotEntry& other : row.extra<KeptLots>().lots) {
            // Only lots above this one can fix its dates, so the search ends where it meets the
            // lot itself. It is known by its address: pass the one kept in the row, not a copy.
            if (&other == &lot)
                return {};
            if (other.code == lot.code && row.text(columns.article) == article
                && has_other_dates(lot, other.produced, other.expires))
                return "già scritto: " + lot_in_words(lot);
        }
    return {};
}

std::int32_t RowLots::check(const Row& row) const
{
    const Row& first = *rows.begin();
    auto& taken = first.extra<TakenByAll>().lots;
    const auto is_counted
        = [&](const LotEntry& lot) { return lot.number == 0 || taken.contains(lot.number); };
    // The first row starts a new count. A lot that the count lacks forces one as well, because
    // taken.at() below would throw.
    if (use == LotUse::unload
        && (&row == &first || !std::ranges::all_of(row.extra<KeptLots>().lots, is_counted)))
        taken = unsaved(nullptr);
    // A move may go without lots altogether, but if some are named they must make up the row's
    // pieces.
    const bool may_lack_them = use == LotUse::moved && row.extra<KeptLots>().lots.empty();
    if (!covers(row) && !may_lack_them)
        return refusal::row_without_lots;
    if (!takes_lots(row))
        return 0;
    std::string& refused = row.extra<RefusedLot>().words;
    refused.clear();
    if (const LotEntry* const lot = expired_lot(row)) {
        refused = "il lotto " + lot->code + " è scaduto il " + day_in_words(lot->expires);
        return refusal::lot_expired;
    }
    for (LotEntry& lot : row.extra<KeptLots>().lots) {
        // The lot has got the known dates by the time it is refused, so the next check of the same
        // row finds no difference.
        if (use == LotUse::load && lot.number == 0)
            refused = dates_that_hold(row.text(columns.article), lot);
        if (!refused.empty())
            return refusal::lot_dates_fixed;
        if (may_lack_pieces(lot))
            continue;
        const Dec more = taken.at(lot.number);
        const Dec on_hand = record_by_id<DBLO::Stored>(lot.number)[DBLO::on_hand];
        // A card that takes no more of the lot than it did when stored passes, even if the stock
        // has since run too low.
        if (more.sign() <= 0 || more.compare(on_hand) <= 0)
            continue;
        // What is told includes the pieces that the stored card had: with 7 on hand and 4 stored,
        // two rows of 6 need 8 more and are refused, and 11 are said to be left.
        const Dec left = on_hand - given_back()[lot.number];
        refused = "del lotto " + lot.code + " restano " + figure_in_words(left.sign() > 0 ? left : Dec());
        return refusal::lot_too_small;
    }
    return 0;
}

void RowLots::mark(Row& row)
{
    if (!is_article(row))
        return;
    KeptLots& kept = row.extra<KeptLots>();
    if (kept.assigned_for)
        assigned_rows.insert(&row);
    else
        assigned_rows.erase(&row);
    // Settled while pieces and lot still agree. When quantity_changed() runs, the row has its new
    // pieces already, and it could no longer be seen that the lot covered the old ones.
    kept.is_of_one = kept.lots.size() == 1 && !keeps_serial_numbers() && covers(row);
    row.set_text(columns.mark, !takes_lots(row) ? "-" : covers(row) ? "*" : "");
}

void RowLots::quantity_changed(Row& row)
{
    const Dec pieces = row[columns.pieces];
    KeptLots& kept = row.extra<KeptLots>();
    Lots& lots = kept.lots;
    if (kept.assigned_for && assigns() && takes_lots(row)) {
        if (*kept.assigned_for != pieces)
            assign_to({&row});
    } else if (kept.is_of_one && lots.size() == 1 && lots[0].quantity.sign() == pieces.sign()) {
        // The single lot follows the row on the same side of zero: from 5 to 8 it does, from 5 to
        // -5 it doesn't.
        lots[0].quantity = pieces;
    }
    mark(row);
}

std::string RowLots::summary(const Row& row) const
{
    constexpr std::size_t most_named = 3;
    if (!takes_lots(row))
        return {};
    const Lots& lots = row.extra<KeptLots>().lots;
    // Asked before the last refusal is shown, since lots that don't add up must be put right
    // first.
    if (!covers(row))
        return lots.empty() ? "lotti da indicare" : "lotti da correggere";
    if (const std::string& refused = row.extra<RefusedLot>().words; !refused.empty())
        return refused;
    if (lots.size() > most_named)
        return std::to_string(lots.size()) + " lotti";
    std::string codes;
    for (const LotEntry& lot : lots)
        add_to_list(codes, lot.code);
    return lots.empty() ? codes : (lots.size() == 1 ? "lotto " : "lotti ") + codes;
}

// At most so many, on the same side of zero. Answers how many.
static Dec move_pieces(LotEntry& from, const Dec& most, Lots& to)
{
    const Dec part = rules::part_of(from.quantity, most);
    from.quantity = from.quantity - part;
    if (part.sign() != 0)
        add_lot(to, from, part);
    return part;
}

// Of the first of them so many pieces. Answers how many are missing.
static Dec move_pieces(Lots& from, Dec pieces, Lots& to)
{
    // Taken from the front: of lots with 4 and 6, 7 pieces are 4 and 3, and 0 are missing. An
    // emptied lot stays in `from` with quantity 0.
    for (LotEntry& lot : from)
        pieces = pieces - move_pieces(lot, pieces, to);
    return pieces;
}

void RowLots::divide(Row& row, Row& part, const Lots& first)
{
    KeptLots& kept = row.extra<KeptLots>();
    KeptLots& given = part.extra<KeptLots>();
    given = {kept.of_article};
    if (kept.assigned_for)
        given.assigned_for = part[columns.pieces];
    // Both rows must have their final pieces before the call. The lots in `first` go over before
    // others: of A 6 and B 4, a part of 5 that wants B 4 gets these and 1 of A, and the row keeps
    // A 5.
    Dec pieces = part[columns.pieces];
    for (const LotEntry& wanted : first)
        for (LotEntry& lot : kept.lots)
            if (lot.code == wanted.code)
                pieces = pieces - move_pieces(lot, rules::part_of(wanted.quantity, pieces), given.lots);
    move_pieces(kept.lots, pieces, given.lots);
    std::erase_if(kept.lots, [](const LotEntry& lot) { return lot.quantity.sign() == 0; });
    mark(row);
    mark(part);
}

void RowLots::turn(Row& row) const
{
    KeptLots& kept = row.extra<KeptLots>();
    for (LotEntry& lot : kept.lots)
        lot.quantity = -lot.quantity;
    // Turned along with the lots, or quantity_changed() would take the turned pieces for a new
    // quantity and assign again. The mark isn't renewed here.
    if (kept.assigned_for)
        kept.assigned_for = -*kept.assigned_for;
}

void RowLots::give(Row& row, std::span<const std::string> serials)
{
    if (!takes_lots(row))
        return;
    for (const std::string& code : serials)
        row.extra<KeptLots>().lots.push_back({.code = utf8_to_capitals(code), .quantity = 1});
    mark(row);
}

// None if there are fewer.
static Lots take_pieces(Lots& from, const Dec& pieces)
{
    // Moved between copies, so that `from` stays whole when it has too few. Zero pieces give no
    // lots either.
    Lots taken, left = from;
    if (move_pieces(left, pieces, taken).sign() != 0)
        return {};
    from = std::move(left);
    return taken;
}

void RowLots::propose(std::map<std::string, Lots> sold)
{
    for (Row& row : rows) {
        KeptLots& kept = row.extra<KeptLots>();
        // Earlier proposals go first, so that this can be called again; lots that a person chose
        // aren't marked as proposed and stay.
        if (std::exchange(kept.are_proposed, false))
            kept.lots.clear();
        // Each row uses up what it takes from `sold`: of 5 pieces known, rows of 3 and 2 both get
        // theirs, but of two rows with 3 the second gets none. Assigned lots give way to known
        // ones.
        if (kept.of_article && (kept.lots.empty() || kept.assigned_for))
            if (Lots known = take_pieces(sold[row.text(columns.article)], row[columns.pieces]);
                !known.empty()) {
                // No longer lots by expiry: named_lots() will include them, and with assigned_for
                // reset a new quantity doesn't exchange them.
                for (LotEntry& lot : known)
                    lot.by_expiry = false;
                kept.lots = std::move(known);
                kept.assigned_for.reset();
                kept.are_proposed = true;
            }
        mark(row);
    }
}

bool RowLots::has_others_than(std::int32_t other_movement) const
{
    std::map<int, Lots> stored;
    if (!lotti2dds(other_movement, stored).ok() || stored.empty())
        return false;
    // Compared by code alone, against all rows of the other movement: quantities and the order of
    // rows don't matter.
    const auto is_stored = [&](const LotEntry& lot) {
        return std::ranges::any_of(stored, [&](const auto& row) {
            return std::ranges::find(row.second, lot.code, &LotEntry::code) != row.second.end();
        });
    };
    for (const Row& row : rows)
        if (takes_lots(row) && !std::ranges::all_of(named_lots(row), is_stored))
            return true;
    return false;
}

std::string RowLots::question_about_missing(const std::string& party, const HasLot& has) const
{
    std::map<std::string, Lots> coming_back;  // by article: two rows may have the same lot
    for (const Row& row : rows)
        if (takes_lots(row))
            for (const LotEntry& lot : row.extra<KeptLots>().lots)
                if (!lot.code.empty() && lot.quantity.sign() > 0)
                    add_lot(coming_back[row.text(columns.article)], lot, lot.quantity);
    std::string others;
    for (const auto& [article, lots] : coming_back)
        for (const LotEntry& lot : lots)
            if (!has(article, lot))
                add_to_list(others, lot.code);
    return others.empty() ? ""
                          : find_record(DBCF::by_code(party))[DBCF::CFDE] + " non risulta avere " + others
            + ": controlla il lotto o la matricola. Vuoi continuare ugualmente?";
}

std::string RowLots::question_about_others_than_sent_to(const std::string& party) const
{
    if (use != LotUse::load || party.empty())
        return {};
    return question_about_missing(party, [&](const std::string& article, const LotEntry& lot) {
        const auto card = find_record(DBLO::by_article(article, lot.code));
        // A code without a card counts as not his. Rows are summed before this: two with 2 pieces
        // of a lot of which he has 3 ask for 4, and raise the question.
        return card && pieces_with(party, card[DBLO::number], movement).compare(lot.quantity) >= 0;
    });
}

std::string RowLots::question_about_others_than(
    const std::map<std::string, Lots>& lent, const std::string& party) const
{
    return question_about_missing(party, [&](const std::string& article, const LotEntry& lot) {
        const auto his = lent.find(article);
        // An article that isn't among the lent ones raises no question here. Of the others, his
        // lots must hold the whole quantity.
        return his == lent.end() || quantity_in_both({lot}, his->second) == lot.quantity;
    });
}

bool RowLots::open_loma(Row& row)
{
    if (!takes_lots(row))
        return false;
    const rules::Dec pieces = row[columns.pieces];
    LotRequest request {row.text(columns.article), row.text(columns.description), pieces, date,
        use == LotUse::moved ? LotUse::unload : use,
        use == LotUse::unload && pieces.sign() > 0 && shelf().refuses_expired, unsaved(&row)};
    KeptLots& kept = row.extra<KeptLots>();
    const Lots before = kept.lots;
    if (!ask_for_lots(request, kept.lots))
        return false;
    const auto is_same = [](const LotEntry& one, const LotEntry& other) {
        return one.code == other.code && one.quantity == other.quantity && one.produced == other.produced
            && one.expires == other.expires;
    };
    // The comparison leaves out by_expiry, so the earlier lots are put back with that mark, and
    // the row remains an assigned one. After a real change it no longer is, and a new quantity
    // won't replace what the person chose.
    if (std::ranges::equal(before, kept.lots, is_same))
        kept.lots = before;  // they were only looked at
    else
        kept.assigned_for.reset();
    kept.are_proposed = false;
    row.extra<RefusedLot>().words.clear();
    mark(row);
    return true;
}

bool RowLots::assigns() const
{
    return use == LotUse::unload && !keeps_serial_numbers();
}

bool RowLots::may_assign() const
{
    if (!assigns())
        return false;
    for (const Row& row : rows)
        if (takes_lots(row))
            return true;
    return false;
}

void RowLots::keep_what_can_leave(Row& row, TakenOfLots& taken) const
{
    Lots& lots = row.extra<KeptLots>().lots;
    // Asked anew after each erasure, since that makes the pointer to the lot invalid.
    while (const LotEntry* const expired = expired_lot(row))
        lots.erase(lots.begin() + (expired - lots.data()));
    Lots kept;
    Dec missing = row[columns.pieces];
    for (LotEntry& lot : lots) {
        Dec most = missing;
        // A lot gives no more than its stock less what other rows take: with 8 on hand and 5
        // taken, a row that had 6 of it keeps 3. The rest is left for take_by_expiry().
        if (!may_lack_pieces(lot))
            most = rules::part_of(
                missing, record_by_id<DBLO::Stored>(lot.number)[DBLO::on_hand] - taken[lot.number]);
        const Dec moved = move_pieces(lot, most, kept);
        taken[lot.number] = taken[lot.number] + moved;
        missing = missing - moved;
    }
    lots = std::move(kept);
}

// What comes back on the same card is nobody's, and what the stored card took from elsewhere goes back there.
std::size_t RowLots::assign_to(const std::vector<Row*>& leaving)
{
    const LeavingShelf from = shelf();
    TakenOfLots taken = are_apart(stored_shelf, from) ? TakenOfLots() : given_back();
    for (const Row& row : rows)
        if (takes_lots(row) && row[columns.pieces].sign() > 0
            && std::ranges::find(leaving, &row) == leaving.end())
            add_lots_of(row, taken);
    // All rows keep what they can before any of them takes more. In a single loop, the first row
    // could take pieces that a later one has already.
    for (Row* const row : leaving)
        keep_what_can_leave(*row, taken);
    std::size_t waiting = 0;
    for (Row* const row : leaving) {
        KeptLots& kept = row->extra<KeptLots>();
        const Dec pieces = (*row)[columns.pieces], missing = pieces - quantity_of(kept.lots);
        // A row whose named lots already cover it doesn't become an assigned one; if something was
        // missing, it does, and will follow its quantity from now on.
        if (missing.sign() != 0 || kept.assigned_for)
            kept.assigned_for = pieces;
        waiting += take_by_expiry(from, row->text(columns.article), missing, taken, kept.lots).sign() != 0;
        row->extra<RefusedLot>().words.clear();
        mark(*row);
    }
    return waiting;
}

std::string RowLots::assign()
{
    std::vector<Row*> leaving;
    for (Row& row : rows)
        if (takes_lots(row) && row[columns.pieces].sign() > 0)
            leaving.push_back(&row);
    const std::size_t waiting = assign_to(leaving);
    return "Righe con i loro lotti: " + std::to_string(leaving.size() - waiting)
        + (waiting == 0 ? "." : ". Righe per cui non bastano: " + std::to_string(waiting) + ".");
}

bool RowLots::has_something_to_write() const
{
    for (const Row& row : rows)
        if (!row.extra<KeptLots>().lots.empty())
            return true;
    // A stored card has to be written even when its rows have no lots left.
    return movement != 0;
}

// Lots that a row got while they were kept stay with it.
Result RowLots::write(RecordView<DBMV::Stored> stored_movement) const
{
    std::vector<RowWithLots> all;
    for (const Row& row : rows)
        if (is_article(row))
            all.push_back(
                {static_cast<int>(all.size()) + 1, row.text(columns.article), row.extra<KeptLots>().lots});
    return manage_mv2lotti(stored_movement, all);
}

}
