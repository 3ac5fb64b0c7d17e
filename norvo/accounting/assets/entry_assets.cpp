/*
 * Turns the asset rows of a journal entry into new assets or movements, and revises those it has
 * already made. propose_assets gathers the lines, from the cards or movements linked to the entry
 * or else from its own rows; the edited lines come back through write_as_proposed, which checks
 * that the proposal still holds and lets pn2ce_write write them one by one. The entry's number,
 * stored on the asset or movement, is the link between the two. Two checks,
 * asset_depreciated_twice and asset_taken_below_zero, look at the lines without writing anything.
 */
#include "norvo/accounting/assets/entry_assets.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/trade/year_question.h"
#include "records/DBSK.h"
#include "records/TBCB.h"

#include <algorithm>
#include <map>

namespace norvo {

using rules::Dec;

// ---- The proposal

static bool is_asset_account(const std::string& account)
{
    return find_record(DBSK::by_code(account))[DBSK::of_assets];
}

static void add_one_pnce_row(
    AssetProposal& proposal, const std::string& account, const Dec& amount, const std::string& description)
{
    proposal.lines.push_back(
        {.account = account, .amount = rules::in_both(amount), .description = description});
    proposal.total = rules::sum(proposal.total, proposal.lines.back().amount);
}

// Of a row with asset accounts on both sides, the credit is proposed; a revision expects both.
static AssetProposal asset_rows_of(const JournalEntry& entry, bool both_sides)
{
    AssetProposal proposal;
    for (const GeneralRow& row : entry.rows) {
        const bool credited = is_asset_account(row.credit_account);
        // With asset accounts on both sides the debit is passed over unless both_sides is set;
        // otherwise a transfer between two asset accounts would be counted twice in the total.
        if (is_asset_account(row.debit_account) && (both_sides || !credited))
            add_one_pnce_row(proposal, row.debit_account, row.debit, row.description);
        if (credited)
            add_one_pnce_row(proposal, row.credit_account, row.credit, row.description);
    }
    const int type = entry.head[DBPN::type];
    const auto reason = find_record(TBCC::by_code(entry.head[DBPN::reason]));
    // Apportioned takings give no line. Other takings count taxable amount plus VAT, and the
    // remaining types what amount_to_allocate makes of the row and the reason.
    for (const VatRow& row : entry.vat_rows)
        if (type != DBPN::apportioned_takings && is_asset_account(row.account))
            add_one_pnce_row(proposal, row.account,
                type == DBPN::takings ? row.taxable + row.vat : amount_to_allocate(row, reason),
                row.description);
    return proposal;
}

static std::string only_account_of(const AssetProposal& rows)
{
    const bool is_one = std::ranges::all_of(
        rows.lines, [&](const AssetLine& line) { return line.account == rows.lines.front().account; });
    // all_of is true of no lines at all, so the test for empty is what keeps front() from being
    // called on an empty vector.
    return is_one && !rows.lines.empty() ? rows.lines.front().account : "";
}

// Once its accounts are none of assets any more, what it has made says by itself what it should be.
static rules::LireEuro entry_total(const JournalEntry& entry, bool both_sides, const rules::LireEuro& made)
{
    const auto total = asset_rows_of(entry, both_sides).total;
    // A total of zero also comes from asset rows that cancel each other out; then too the sum of
    // what was made is used.
    return total == rules::LireEuro() ? made : total;
}

static Result read_cards_of(const JournalEntry& entry, AssetProposal& made)
{
    rules::LireEuro own;
    auto assets = scan(DBCE::by_entry(entry.number()));
    for (const auto& asset : assets) {
        made.lines.push_back({.action = lcea::change,
            .amount = asset[DBCE::cost],
            .asset = asset[DBCE::number],
            .description = asset[DBCE::description],
            .category = asset[DBCE::category],
            .group = asset[DBCE::group]});
        own = rules::sum(own, asset[DBCE::cost]);
    }
    made.total = entry_total(entry, true, own);
    // A failed scan shows itself here, after the loop; the lines found until then are already in
    // the proposal.
    return assets.result();
}

static Result read_movements_of(const JournalEntry& entry, AssetProposal& made)
{
    rules::LireEuro own;
    auto movements = scan(DBRC::by_entry(entry.number()));
    for (const auto& movement : movements) {
        // The row number goes along as position, by which change_movements finds the movement
        // again.
        made.lines.push_back({.action = lcea::change,
            .amount = movement[DBRC::amount],
            .asset = movement[DBRC::asset],
            .position = movement[DBRC::row],
            .kind = movement[DBRC::kind],
            .rates = rates_of(movement)});
        own = rules::sum(own, movement[DBRC::amount]);
    }
    made.total = entry_total(entry, false, own);
    return movements.result();
}

Result propose_assets(const JournalEntry& entry, AssetWork work, AssetProposal& proposal)
{
    proposal = {.is_revision = true};
    const Result read
        = work == AssetWork::cards ? read_cards_of(entry, proposal) : read_movements_of(entry, proposal);
    const AssetProposal rows = asset_rows_of(entry, false);
    // Nothing made yet: the entry's own rows replace the whole proposal, and with it the mark of a
    // revision.
    if (proposal.lines.empty()) {
        proposal = rows;
        const bool is_sale = entry.head[DBPN::sale];
        // A sale that is no credit note proposes a sale, and a credit note that is no sale
        // proposes a decrease. When both or neither are set, the kind is left as it was.
        if (work == AssetWork::movements && entry.head[DBPN::credit_note] != is_sale)
            for (AssetLine& line : proposal.lines)
                line.kind = is_sale ? lcem::sale : lcem::decrease;
    }
    proposal.account = only_account_of(rows);
    return read;
}

bool takes_from_assets(const JournalEntry& entry)
{
    // none_of is true of an entry without rows, which takes nothing from assets; hence the first
    // test.
    return !entry.rows.empty()
        && std::ranges::none_of(entry.rows, is_asset_account, &GeneralRow::debit_account);
}

// ---- Writing

static bool has_document(const JournalEntry& entry)
{
    return !entry.head[DBPN::is_takings];
}

// The document's date where there is one, else the entry's. New assets and movements are dated by
// it, and asset_depreciated_twice compares with it, so the two must not drift apart.
static DayNumber date_of(const JournalEntry& entry)
{
    return has_document(entry) ? database::document_date_of(entry.head) : entry.head[DBPN::date];
}

static std::string document_of(const JournalEntry& entry)
{
    return has_document(entry) ? entry.head[DBPN::document] : "";
}

// AssetCard::take_category copies the same fields from the category; a rate added to one belongs
// in the other.
static void take_rates(Asset& asset, RecordView<TBCB::Stored> kind)
{
    using namespace DBCE;
    asset.head.set(fiscal_rate, kind[TBCB::CBao])
        .set(ordinary_rate, kind[TBCB::CBao])
        .set(anticipated_rate, kind[TBCB::CBaa])
        .set(accelerated_rate, kind[TBCB::CBac]);
}

// Only what was changed in the window: the rest may have been typed on the asset's own card.
static void revise_asset(Asset& asset, const AssetLine& line, RecordView<TBCB::Stored> kind)
{
    using namespace DBCE;
    auto& head = asset.head;
    const auto kind_before = find_record(TBCB::by_code(head[category]));
    // Worked out from the old category and cost, so it must come before either is set. With a cost
    // of 1,000 at 100 percent, a depreciable value of 1,000 is as proposed, and a new cost of
    // 1,200 at 80 percent makes it 960; a typed 900 stays.
    const auto proposed = rules::percent(kind_before[TBCB::CBde], head[cost]);
    // The rates are taken again just when the category changes, so that rates typed on the card
    // outlive a new cost or description.
    if (head[category] != line.category)
        take_rates(asset, kind);
    if (head[depreciable] == proposed)
        head.set(depreciable, rules::percent(kind[TBCB::CBde], line.amount));
    head.set(cost, line.amount)
        .set(description, line.description)
        .set(category, line.category)
        .set(group, line.group);
}

static void fill_asset(
    Asset& asset, const JournalEntry& entry, const AssetLine& line, RecordView<TBCB::Stored> kind)
{
    using namespace DBCE;
    auto& head = asset.head;
    head.set(description, line.description).set(category, line.category).set(group, line.group);
    take_rates(asset, kind);
    head.set(cost, line.amount).set(depreciable, rules::percent(kind[TBCB::CBde], line.amount));
    head.set(bought_on, date_of(entry))
        .set(document, document_of(entry))
        .set(first_year, year_of_depreciation());
    head.set(reason, entry.head[DBPN::reason]).set(protocol, entry.head[DBPN::protocol]);
    update_one_cespite(asset);
}

Result may_remove_asset(std::int32_t number)
{
    Asset asset;
    const Result read = read_card(number, asset);
    // A read that fails is returned as it is, and is not mistaken for an asset with movements.
    return read.ok() && !asset.rows.empty() ? Result(refusal::asset_has_moved) : read;
}

static Result write_asset(const JournalEntry& entry, const AssetLine& line)
{
    if (line.action == lcea::remove) {
        const Result may = may_remove_asset(line.asset);
        return may.ok() ? ZRTDeleteArc(DBCE::code, line.asset) : may;
    }
    const auto kind = find_record(TBCB::by_code(line.category));
    // A category that is not in the table is refused as such; a failed read keeps its own result.
    if (!kind)
        return kind.missing() ? Result(refusal::not_in_table) : kind.result;
    if (line.action != lcea::add)
        return change_card<DBCE::Stored, DBRC::Stored>(line.asset, [&](Asset& asset) {
            // Copied before the revision, because follow_value compares the card as it was with
            // the card as it is.
            const Asset was = asset;
            revise_asset(asset, line, kind);
            return database::follow_value(was, asset, first_open_day()), 0;
        });
    Asset asset;
    asset.head.set(DBCE::entry, entry.number()).set(DBCE::state, lces::in_use);
    fill_asset(asset, entry, line, kind);
    return add_card(asset);
}

static void fill_movement(AssetMovement& movement, const JournalEntry& entry, const AssetLine& line)
{
    using namespace DBRC;
    // Date and document are taken when the movement is first linked to an entry; on a later change
    // they stay as they are on the card. The test has to precede the line that sets the entry.
    if (movement.blank(DBRC::entry))
        movement.set(date, date_of(entry)).set(document, document_of(entry));
    movement.set(DBRC::entry, entry.number());
    movement.set(kind, line.kind).set(amount, line.amount).set(ordinary_rate, line.rates.ordinary);
    movement.set(anticipated_rate, line.rates.anticipated).set(accelerated_rate, line.rates.accelerated);
}

static Result change_movements(Asset& asset, const JournalEntry& entry, const AssetLine& line)
{
    if (line.action == lcea::add) {
        fill_movement(asset.rows.emplace_back(), entry, line);
        if (line.takes_all)
            database::dispose_of(asset.head, asset.rows.back());
        return 0;
    }
    // Positions count from 1. Rows may have shifted since the proposal was read, so the movement
    // found must also belong to this entry, or another one would be overwritten.
    if (line.position < 1 || line.position > std::ssize(asset.rows))
        return outside_range;
    const auto movement = asset.rows.begin() + line.position - 1;
    if ((*movement)[DBRC::entry] != entry.number())
        return outside_range;
    const Asset was = asset;
    // Asked while the movement is still unchanged. The disposal is first undone on the head and
    // made again below if the revised kind still leaves the firm; a sale turned into a kind that
    // does not leaves the asset undisposed.
    const bool took_all = database::is_disposed_by(asset.head, *movement);
    if (took_all)
        database::take_back(asset.head);
    if (line.action == lcea::remove)
        movement->set(DBRC::amount, {});  // what follows counts without it
    else
        fill_movement(*movement, entry, line);
    if (took_all && line.action != lcea::remove && database::leaves_firm(*movement))
        database::dispose_of(asset.head, *movement);
    database::follow_value(was, asset, first_open_day());
    // Erased last: until here the rows match those of the copy one for one, and the iterator is
    // still valid.
    if (line.action == lcea::remove)
        asset.rows.erase(movement);
    return 0;
}

static Result move_asset(Asset& asset, const JournalEntry& entry, const AssetLine& line)
{
    // Shared by the write and by the trial in asset_taken_below_zero, so both reach the same
    // values.
    const Result changed = change_movements(asset, entry, line);
    update_one_cespite(asset);
    return changed;
}

static Result write_movement(const JournalEntry& entry, const AssetLine& line)
{
    return change_card<DBCE::Stored, DBRC::Stored>(
        line.asset, [&](Asset& asset) { return move_asset(asset, entry, line); });
}

// A movement is known by its position: deletions come last, and from the end.
static void sort_for_writing(std::vector<AssetLine>& lines)
{
    // A change at 3 with removals at 2 and 5 is written as change 3, remove 5, remove 2. Removing
    // 2 first would make row 5 the fourth. Additions go to the end of the rows and shift nothing.
    std::ranges::stable_sort(lines, {}, [](const AssetLine& line) {
        return line.action == lcea::remove ? std::pair(1, -line.position) : std::pair(0, 0);
    });
}

bool may_take_all(const AssetLine& line)
{
    const auto asset = find_record(DBCE::by_number(line.asset));
    return line.action == lcea::add && asset && !is_disposed_of(asset)
        && database::leaves_firm(AssetMovement().set(DBRC::kind, line.kind));
}

// Gives the number of the first asset that already has a depreciation of the same date and amount,
// or 0. Parts of a year with different amounts pass, and so does an asset whose card can't be
// read.
std::int32_t asset_depreciated_twice(const JournalEntry& entry, const std::vector<AssetLine>& lines)
{
    const auto is_there = [&](const AssetLine& line) {
        Asset asset;
        return line.action == lcea::add && line.kind == lcem::depreciation
            && read_card(line.asset, asset).ok()
            && std::ranges::any_of(asset.rows, [&](const AssetMovement& movement) {
                   return movement[DBRC::kind] == lcem::depreciation && movement[DBRC::date] == date_of(entry)
                       && rules::in_account_currency(movement[DBRC::amount])
                       == rules::in_account_currency(line.amount);
               });
    };
    const auto found = std::ranges::find_if(lines, is_there);
    return found == lines.end() ? 0 : found->asset;
}

std::int32_t asset_taken_below_zero(const JournalEntry& entry, std::vector<AssetLine> lines)
{
    sort_for_writing(lines);
    // Each card is read once and the lines for it add up on that copy, so two sales that are each
    // small enough can together be found too large. A card that can't be read is dropped from the
    // trial.
    std::map<std::int32_t, Asset> moved;
    for (const AssetLine& line : lines) {
        const auto [asset, is_first] = moved.try_emplace(line.asset);
        if (is_first && !read_card(line.asset, asset->second).ok())
            moved.erase(asset);
        else
            ignore(move_asset(asset->second, entry, line), "the write tells");
    }
    const auto found = std::ranges::find_if(moved, [](const auto& asset) {
        const Asset& left = asset.second;
        return !is_disposed_of(left.head)
            && rules::in_account_currency(values_of(left).residual()).sign() < 0;
    });
    return found == moved.end() ? 0 : found->first;
}

AssetOutcome pn2ce_write(const JournalEntry& entry, AssetWork work, std::vector<AssetLine> lines)
{
    const bool of_cards = work == AssetWork::cards;
    // A line without a category makes no asset and one without an asset moves none; they are
    // dropped first, so they count neither as written nor as failed.
    std::erase_if(
        lines, [&](const AssetLine& line) { return of_cards ? line.category.empty() : !line.asset; });
    sort_for_writing(lines);
    AssetOutcome outcome;
    for (const AssetLine& line : lines)
        if (const Result written = of_cards ? write_asset(entry, line) : write_movement(entry, line);
            !written.ok())
            outcome.failures.push_back({line, written});
    // One line written is enough to mark the entry: with two failures out of three it is marked,
    // with three out of three, or with no lines at all, it is not.
    if (outcome.failures.size() < lines.size())
        outcome.marked = set_cespiti_pnflags(entry.number(), work);
    return outcome;
}

std::optional<AssetOutcome> write_as_proposed(
    std::int32_t entry, AssetWork work, const AssetProposal& proposal, const std::vector<AssetLine>& lines)
{
    Transaction transaction;  // nobody changes them until all is written
    JournalEntry now;
    AssetProposal fresh;
    // The proposal must be the one first shown, with the user's edits in the lines alone. If the
    // entry or what it made has changed since, nothing is written and the result is empty.
    if (!read_entry(entry, now).ok() || !propose_assets(now, work, fresh).ok() || fresh != proposal)
        return {};
    AssetOutcome outcome = pn2ce_write(now, work, lines);
    // When the commit fails, lines that had seemed written are lost too, so the outcome is made
    // anew with every line as failed.
    if (const Result kept = transaction.commit(); !kept.ok()) {
        outcome = {};
        for (const AssetLine& line : lines)
            outcome.failures.push_back({line, kept});
    }
    return outcome;
}

Result set_cespiti_pnflags(std::int32_t entry, std::optional<AssetWork> done)
{
    // All three marks are set together: without a value in done they are all cleared, and marking
    // movements clears the mark for made assets.
    return mark_entry(entry,
        {{DBPN::names_asset, done.has_value()}, {DBPN::made_assets, done == AssetWork::cards},
            {DBPN::moved_assets, done == AssetWork::movements}});
}

}
