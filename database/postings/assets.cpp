// What an asset is worth after its movements; and how assets and movements follow the entry that made them.
#include "common/assets.h"
#include "common/errors-accounting.h"
#include "database/asset_value.h"
#include "database/company_settings.h"
#include "database/postings/ledger.h"
#include "records/TBCB.h"
#include "records/TBXF.h"

#include <set>

namespace database {

using rules::Dec;
using rules::LireEuro;

using Movement = Record<DBRC::Stored>;

// ---- The asset's own card

void post_asset(Books& books, const Asset*, Asset* after)
{
    // An asset that is deleted has no totals to keep.
    if (!after)
        return;
    // The card's own rows are put in order of date, and those of one day keep the order they had.
    // The totals are then worked out anew from all movements, so whatever the head held in them
    // before is overwritten.
    std::ranges::stable_sort(after->rows, {}, [](const Movement& movement) { return movement[DBRC::date]; });
    rules::AssetValues values(after->head[DBCE::depreciable],
        Calce_pc(books.fixed_codes()[TBXF::least_depreciation], after->head[DBCE::fiscal_rate]));
    for (const Movement& movement : after->rows)
        values.move(movement[DBRC::kind], rates_of(movement), movement[DBRC::amount]);
    after->head.set(DBCE::updated, values.updated)
        .set(DBCE::depreciated, values.depreciated)
        .set(DBCE::not_taken, values.not_taken);
}

// ---- What an entry has for assets

// With the VAT that can't be deducted.
static LireEuro amount_on(const StoredEntry& entry, const Record<DBRN::Stored>& row, bool credited)
{
    // Takings count as taxable plus VAT, whichever side is asked for; other entries count the
    // amount of that side. A credit note turns the sign: a debit of 100 becomes -100.
    const Dec amount = entry.head[DBPN::type] == DBPN::takings ? row[DBRN::taxable] + row[DBRN::vat]
                                                               : row[credited ? DBRN::credit : DBRN::debit];
    return rules::in_both(entry.head[DBPN::credit_note] ? -amount : amount);
}

namespace {

// The accounts on which an entry moves assets: those of today, and those that it moved them on when they were
// accounts of assets.
class AssetAccounts {
public:
    // `made` holds the amounts of the assets or movements that the entry has made. Those that
    // today's accounts of assets explain are struck out first; what is left must come from
    // accounts that are no longer such. With 100 and 50 made, and only the account of the 100
    // still one of assets, the account of the row with 50 becomes a former one.
    AssetAccounts(Books& books, const StoredEntry& before, std::vector<LireEuro> made)
        : books(books)
    {
        for (const LireEuro& amount : amounts_in(before))
            if (const auto found = std::ranges::find(made, amount); found != made.end())
                made.erase(found);
        for (const auto& row : before.rows)
            for (const bool credited : {true, false}) {
                const std::string account = row[credited ? DBRN::credit_account : DBRN::debit_account];
                if (!row[DBRN::no_vat_line] && !is_party(account) && !is_of_assets(account)
                    && std::ranges::find(made, amount_on(before, row, credited)) != made.end())
                    former.insert(account);
            }
    }

    // What the entry's rows move on them. Where a row has two, the credit counts.
    std::vector<LireEuro> amounts_in(const StoredEntry& entry) const
    {
        std::vector<LireEuro> amounts;
        // A row that touches no such account adds nothing, so a position in the result is not the
        // row's position in the entry.
        for (const auto& row : entry.rows) {
            const bool credited = is_of_assets(row[DBRN::credit_account]);
            if (credited || is_of_assets(row[DBRN::debit_account]))
                amounts.push_back(amount_on(entry, row, credited));
        }
        return amounts;
    }

private:
    bool is_of_assets(const std::string& code) const
    {
        // An account that isn't found counts as not of assets.
        const auto account = former.contains(code) ? std::nullopt : books.find(DBSK::by_code(code));
        return former.contains(code) || (account && (*account)[DBSK::of_assets]);
    }

    Books& books;
    std::set<std::string> former;
};

}

static DayNumber date_of(EntryHead head)
{
    return head[DBPN::is_takings] ? head[DBPN::date] : document_date_of(head);
}

// What was bought is sold now, or goes back: the entry has made something else.
static bool turns_round(EntryHead before, EntryHead after)
{
    return before[DBPN::credit_note] != after[DBPN::credit_note] || before[DBPN::sale] != after[DBPN::sale];
}

namespace {

// Each amount of the entry as it was leads to the same row's as it will be, and the whole to the whole: an
// asset bought with a discount. With more rows or fewer nobody can tell which is which: the entry's window
// asks.
class Amounts {
public:
    // Copies what it needs out of `accounts`, which may therefore be a temporary.
    Amounts(const AssetAccounts& accounts, const StoredEntry& before, const StoredEntry* after)
        : is_undone(!after || turns_round(before.head, after->head))
        , is(after ? accounts.amounts_in(*after) : std::vector<LireEuro>())
    {
        for (const LireEuro& amount : accounts.amounts_in(before)) {
            was.emplace_back(amount);
            whole_before = whole_before + in_account_currency(amount);
        }
        for (const LireEuro& amount : is)
            whole = whole + in_account_currency(amount);
    }

    // Also true when there is no entry afterwards, so callers must ask this before they use it. An
    // entry that had no such amounts before has not lost them.
    bool all_gone() const { return is_undone || (is.empty() && !was.empty()); }
    // Rows of 100 and 50 that become 110 and 50 lead 100 to 110, and an asset of 150 to 160. An
    // amount that matches neither a row nor the whole stays as it is, as does a single row's when
    // the number of amounts has changed.
    LireEuro now(const LireEuro& amount)
    {
        const auto found = std::ranges::find(was, std::optional(amount));
        if (found == was.end() && in_account_currency(amount) == whole_before)
            return rules::in_both(whole);
        if (was.size() != is.size() || found == was.end())
            return amount;
        // Each amount is given out once: with two rows of 100 that become 120 and 130, the first
        // question gets 120 and the second 130. So the order of the questions matters.
        found->reset();
        return is[static_cast<std::size_t>(found - was.begin())];
    }

private:
    bool is_undone;
    std::vector<std::optional<LireEuro>> was;  // blank once it is taken
    std::vector<LireEuro> is;
    Dec whole_before;
    Dec whole;
};

}

static std::vector<Asset> assets_made_by(Books& books, std::int32_t entry)
{
    std::vector<Asset> made;
    for (const auto& head : books.all(DBCE::by_entry(entry)))
        made.push_back(*books.read_card<Asset>(head.id));
    // Assets of equal cost are matched to rows in this order, so it must not depend on how they
    // were found.
    std::ranges::sort(made, {}, &Asset::number);
    return made;
}

// ---- Following it

static Record<DBCE::Stored> bought_by(
    Books& books, const StoredEntry& entry, const LireEuro& cost, std::string_view category)
{
    // Without a known category the whole cost is depreciable.
    const auto kind = books.find(TBCB::by_code(category));
    return Record<DBCE::Stored>()
        .set(DBCE::cost, cost)
        .set(DBCE::depreciable, kind ? rules::percent((*kind)[TBCB::CBde], cost) : cost)
        .set(DBCE::bought_on, date_of(entry.head))
        .set(DBCE::document, entry.head[DBPN::document])
        .set(DBCE::reason, entry.head[DBPN::reason])
        .set(DBCE::protocol, entry.head[DBPN::protocol]);
}

static void follow_purchase(Books& books, const StoredEntry& before, const StoredEntry* after)
{
    const std::vector<Asset> assets = assets_made_by(books, before.number());
    std::vector<LireEuro> costs;
    for (const Asset& made : assets)
        costs.push_back(made.head[DBCE::cost]);
    Amounts amounts(AssetAccounts(books, before, costs), before, after);
    // The cards were all read beforehand, so deleting and writing them doesn't disturb the search
    // by entry.
    for (const Asset& made : assets) {
        if (amounts.all_gone()) {
            if (!made.rows.empty())
                books.refuse(refusal::asset_has_moved);
            books.delete_card(made);
            continue;
        }
        const LireEuro cost = made.head[DBCE::cost];
        // Both are worked out with the asset's own category, so they differ only by what has
        // changed in the entry.
        const auto was = bought_by(books, before, cost, made.head[DBCE::category]);
        const auto is = bought_by(books, *after, amounts.now(cost), made.head[DBCE::category]);
        Asset asset = made;
        follow(asset.head, was, is, DBCE::cost, DBCE::depreciable, DBCE::document, DBCE::reason,
            DBCE::bought_on, DBCE::protocol);
        follow_value(made, asset, first_open_day(books.status()));
        // An asset whose head comes out the same is not written again.
        if (asset.head != made.head)
            books.write_card(asset);
    }
}

// A later year whose depreciation counted with the movement has to go first.
static void take_movements_back(Books& books, Asset& asset, std::int32_t entry)
{
    const auto is_own = [&](const Movement& movement) { return movement[DBRC::entry] == entry; };
    // The taking back is tried on copies first. Own movements get an amount of zero instead of
    // being erased, so that both lists of rows keep their length and can be compared row by row.
    Asset without = asset;
    for (Movement& movement : without.rows) {
        // Has to come before the entry is cleared, by which own movements are known.
        if (is_own(movement))
            movement.set(DBRC::amount, {});
        movement.set(DBRC::entry, 0);  // one that was booked counted with it, too
    }
    Asset followed = without;
    follow_value(asset, followed, 0);  // closed years counted with it, too
    const auto amount_of = [](const Movement& movement) { return LireEuro(movement[DBRC::amount]); };
    // If the trial changes any amount, another movement depended on the ones that go.
    if (!std::ranges::equal(followed.rows, without.rows, {}, amount_of, amount_of))
        books.refuse(refusal::asset_depreciated_since);
    // Asked while the movement is still among the rows; afterwards nothing would show that it had
    // disposed of the asset.
    if (std::ranges::any_of(asset.rows, [&](const Movement& movement) {
            return is_own(movement) && is_disposed_by(asset.head, movement);
        }))
        take_back(asset.head);
    std::erase_if(asset.rows, is_own);
}

static void follow_movements(Books& books, const StoredEntry& before, const StoredEntry* after)
{
    // An entry may move one asset several times: its card is handled once, but each amount counts.
    // The set also gives the assets in ascending order, which settles how equal amounts are
    // matched.
    std::set<std::int32_t> moved;
    std::vector<LireEuro> moves;
    for (const auto& movement : books.all(DBRC::by_entry(before.number()))) {
        moved.insert(movement[DBRC::asset]);
        moves.push_back(movement[DBRC::amount]);
    }
    Amounts amounts(AssetAccounts(books, before, moves), before, after);
    for (const std::int32_t number : moved) {
        const Asset was = *books.read_card<Asset>(number);
        Asset is = was;
        if (amounts.all_gone()) {
            take_movements_back(books, is, before.number());
        } else {
            for (Movement& movement : is.rows) {
                if (movement[DBRC::entry] != before.number())
                    continue;
                // Must be known before the amount changes, since it is judged by the movement as
                // it was.
                const bool was_whole = is_disposed_by(is.head, movement);
                movement.set(DBRC::amount, amounts.now(movement[DBRC::amount]));
                // Date and document follow only where they still agree with the old entry; one
                // that differs is kept.
                if (movement[DBRC::date] == date_of(before.head))
                    movement.set(DBRC::date, date_of(after->head));
                // Comes after amount and date, so that the disposal is made from the new ones.
                if (was_whole)
                    dispose_of(is.head, movement);
                if (movement[DBRC::document] == before.head[DBPN::document])
                    movement.set(DBRC::document, after->head[DBPN::document]);
            }
            // Waits until all of the entry's movements in this asset have their new amounts and
            // dates.
            follow_value(was, is, first_open_day(books.status()));
        }
        books.write_card(is);
    }
}

void post_assets_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    // A new entry has nothing to follow yet, and a deleted one comes without `after`. Each step
    // reads its cards from the books, so the second sees what the first has written.
    if (before && before->head[DBPN::made_assets])
        follow_purchase(books, *before, after);
    if (before && before->head[DBPN::moved_assets])
        follow_movements(books, *before, after);
}

}
