/*
 * Turns the rows of a saved journal entry into new assets, or into movements of assets that exist,
 * by way of a window. manage_pn2cespiti settles which work applies, from what the entry has made
 * or from the answer to a question, and repeats carry_into_assets until no colleague has come in
 * between. Each round makes a fresh proposal, shows it in a CardsWindow or a MovementsWindow and
 * hands the lines to write_as_proposed. LinesWindow does what the two share: it loads the rows,
 * compares totals and finds stored lines that were taken out.
 */
#include "norvo/accounting/assets/entry_windows.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/assets/entry_assets.h"
#include "norvo/accounting/chart.h"
#include "norvo/accounting/entry_marks.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/session.h"
#include "panels/GECE.h"
#include "panels/MOCE.h"
#include "records/TBCB.h"

namespace norvo {

namespace {

// Both windows have these.
using GECE::FM01::CETO, GECE::FM01::CETR;
using GECE::FM02::CEDE, GECE::FM02::CEVA, GECE::FM02::CODE, GECE::FM02::TIPO;

// The rows of an entry. A row's extra is the line that it was loaded from.
class LinesWindow : public RowsDialog {
public:
    explicit LinesWindow(const AssetProposal& proposal)
        : proposal(proposal)
    {
    }

    // Filled by store() and emptied again when agrees_to_lines() says no, so after Annulla it is
    // empty and the caller has nothing to write.
    std::vector<AssetLine> lines;  // after OK

protected:
    void row_rules(RowRules& r) override;
    virtual void show_line(const AssetLine& line, Row& row) = 0;
    virtual void read_line(const Row& row, AssetLine& line) = 0;
    // Movements keep this answer: any of them may be taken out. Cards override it.
    virtual bool must_stay(const AssetLine& /* stored */) const { return false; }
    virtual bool agrees_to_lines() { return true; }  // asked before the window closes

    // Goes by the action that the row was loaded with, not by what TIPO says now. An AssetLine
    // starts out as add.
    static bool is_stored(const Row& row) { return row.extra<AssetLine>().action != lcea::add; }

private:
    void load() final;
    bool store() final;
    Row& add_row(const AssetLine& line);
    std::vector<AssetLine> taken_out();
    bool may_remove_all();

    // Only a reference: the proposal has to outlive the window.
    const AssetProposal& proposal;
};

void LinesWindow::row_rules(RowRules& r)
{
    r.editable({TIPO}, [this](const Row&) { return proposal.is_revision; });
    // Only a stored line carries the number of what is to be changed or removed, so a new row
    // can't ask for either.
    r.saving(TIPO, [](Row& row) {
        const bool revises = row[TIPO] == lcea::change || row[TIPO] == lcea::remove;
        return revises && !is_stored(row) ? refusal::asset_number_missing : 0;
    });
    // Where the entry has several asset accounts the proposal names none, and CODE stays blank for
    // the user to fill.
    r.on({CEDE, CEVA}, [this](Row& row) {
        if (row.blank(CODE))
            row.set(CODE, proposal.account);
    });
    r.total(CETR, CEVA);
}

void LinesWindow::load()
{
    set(CETO, proposal.total);
    for (const AssetLine& line : proposal.lines)
        add_row(line);
    rows().go_to(rows()[1]);
}

Row& LinesWindow::add_row(const AssetLine& line)
{
    Row& row = rows().add();
    // The whole line goes with the row: what has no column, such as the position of a movement,
    // comes back from here in store().
    row.extra<AssetLine>() = line;
    row.set(TIPO, line.action);
    row.set(CODE, line.account.empty() ? proposal.account : line.account);
    row.set(CEVA, line.amount);
    show_line(line, row);
    return row;
}

// What the entry has made, and no row shows any more.
std::vector<AssetLine> LinesWindow::taken_out()
{
    std::vector<AssetLine> gone = proposal.lines;
    std::erase_if(gone, [](const AssetLine& line) { return line.action == lcea::add; });
    for (const Row& row : rows())
        std::erase_if(gone, [shown = row.extra<AssetLine>()](const AssetLine& line) {
            // Position is needed too, as an entry can move one asset twice: with positions 1 and 2
            // of asset 7 stored and only the row of 1 left, 2 is what is gone. The comparison is
            // with the line as loaded, so a row that was merely edited still counts as shown.
            return line.asset == shown.asset && line.position == shown.position;
        });
    return gone;
}

// A row that was taken out and has to stay comes back.
bool LinesWindow::may_remove_all()
{
    // A line can go in two ways: its row is marked for removal, or the row itself is taken out.
    // The first is refused where it stands, the second needs its row back before the caret can go
    // there.
    for (const Row& row : rows())
        if (row[TIPO] == lcea::remove && must_stay(row.extra<AssetLine>()))
            return refuse(refusal::asset_has_moved, row, TIPO);
    for (const AssetLine& line : taken_out())
        if (must_stay(line)) {
            // Only the first such line comes back; the next OK finds the next one.
            const Row& back = add_row(line);
            rows().settle();
            return refuse(refusal::asset_has_moved, back, TIPO);
        }
    return true;
}

// Behind this window no idle turn logs in again, and an entry that can't be read would count as one that a
// colleague has changed: what was typed would go.
bool server_answers()
{
    // Commits a transaction without any writes, just to learn whether the server answers.
    return tell_failure(write_to_server([] { return Transaction().commit(); }), {}).ok();
}

bool LinesWindow::store()
{
    // Both checks come before lines is filled, so a refusal here leaves nothing behind in it.
    if (!server_answers() || !may_remove_all())
        return false;
    // Rows that add up to zero raise no question. With 1000 proposed and 900 typed the question
    // comes, and an answer above 0 keeps the window open.
    const rules::Dec typed = rules::in_account_currency((*this)[CETR]);
    if (typed.sign() != 0 && typed != rules::in_account_currency(proposal.total)
        && formalert(warning::rows_against_asset) > 0)
        return false;
    for (const Row& row : rows()) {
        // Starts from the loaded line, so that the number and position of a stored one survive;
        // the row then overwrites what it shows.
        AssetLine& line = lines.emplace_back(row.extra<AssetLine>());
        line.action = row.blank(TIPO) ? lcea::add : row[TIPO];
        line.amount = row[CEVA];
        read_line(row, line);
    }
    // No row is left to say so, hence the action is set here.
    for (const AssetLine& line : taken_out())
        lines.emplace_back(line).action = lcea::remove;
    if (agrees_to_lines())
        return true;
    // The window stays open and the next OK runs store() again, which would append the same lines
    // a second time.
    lines.clear();
    return false;
}

class CardsWindow final : public LinesWindow {
    using LinesWindow::LinesWindow;

    void row_rules(RowRules& r) override
    {
        using namespace GECE::FM02;
        LinesWindow::row_rules(r);
        r.lookup(CECT, TBCB::code, {{TBCB::CBDE, category_name}});
        // Without a category, a row with an amount is refused, and so is a stored row without one.
        // A new row without an amount may stay as it is.
        r.saving(CECT, [](Row& row) {
            if (!row.blank(CECT))
                return 0;
            const bool has_amount = rules::in_account_currency(row[CEVA]).sign() != 0;
            return has_amount ? refusal::row_without_category : is_stored(row) ? refusal::value_needed : 0;
        });
        r.saving(CEDE, [](Row& row) {
            const bool makes_card = !row.blank(CECT) && row[TIPO] != lcea::remove;
            return makes_card && row.blank(CEDE) ? refusal::value_needed : 0;
        });
    }

    void show_line(const AssetLine& line, Row& row) override
    {
        using namespace GECE::FM02;
        row.set(CEDE, line.description);
        row.set(CECT, line.category);
        row.set(category_name, category_title(line.category));
        row.set(CEGR, line.group);
        row.set(CENR, line.asset);
    }

    // CENR is shown but not read back: the number remains that of the loaded line.
    void read_line(const Row& row, AssetLine& line) override
    {
        line.description = row[CEDE];
        line.category = row[GECE::FM02::CECT];
        line.group = row[GECE::FM02::CEGR];
    }

    bool must_stay(const AssetLine& stored) const override
    {
        // Only this one answer holds the row. Another failure of the check doesn't count as a
        // reason to stay.
        return may_remove_asset(stored.asset).code == refusal::asset_has_moved;
    }
};

using MOCE::FM02::RCCA, MOCE::FM02::RCNR, MOCE::FM02::RCPA, MOCE::FM02::RCPC, MOCE::FM02::RCPN;

class MovementsWindow final : public LinesWindow {
public:
    MovementsWindow(const AssetProposal& proposal, const JournalEntry& entry)
        : LinesWindow(proposal)
        , entry(entry)
    {
    }

private:
    // Serves both the typed number and the loading of a row, where the result is ignored and only
    // the description matters. A blank number is accepted here; the rules on saving deal with it.
    static std::int32_t name_asset(Row& row)
    {
        const auto asset = find_record(DBCE::by_number(row[RCNR]));
        row.set(CEDE, asset[DBCE::description]);
        return asset || row.blank(RCNR) ? 0 : refusal::not_in_archive;
    }

    // A stored movement stays with its asset: its position means nothing in another.
    void row_rules(RowRules& r) override
    {
        LinesWindow::row_rules(r);
        r.changed(RCNR, name_asset).editable({RCNR}, [](const Row& row) { return !is_stored(row); });
        // An amount needs an asset to go to. A row without either passes.
        r.saving(RCNR, [](Row& row) {
            return row.blank(RCNR) && !row.blank(CEVA) ? warning::movement_without_asset : 0;
        });
        r.saving(
            RCCA, [](Row& row) { return !row.blank(RCNR) && row.blank(RCCA) ? refusal::value_needed : 0; });
    }

    void show_line(const AssetLine& line, Row& row) override
    {
        row.set(RCNR, line.asset);
        row.set(RCCA, line.kind);
        row.set(RCPN, line.rates.ordinary);
        row.set(RCPA, line.rates.anticipated);
        row.set(RCPC, line.rates.accelerated);
        name_asset(row);
    }

    void read_line(const Row& row, AssetLine& line) override
    {
        line.asset = row[RCNR];
        line.kind = row[RCCA];
        line.rates = {row[RCPN], row[RCPA], row[RCPC]};
    }

    // As the asset's own card does. The caret goes to the movement.
    bool agrees_to_lines() override
    {
        // Asked again at each OK, and the result replaces what the line was loaded with: false
        // without a question where may_take_all() rules it out.
        for (AssetLine& line : lines)
            line.takes_all = may_take_all(line)
                && confirmed(
                    MGetString(text_id::CEus, {find_record(DBCE::by_number(line.asset))[DBCE::description]}),
                    "&Per intero", {}, "Solo in pa&rte");
        // The second check runs only when the first has raised nothing or the user has chosen to
        // go on.
        return goes_on(asset_depreciated_twice(entry, lines), warning::year_depreciated_twice)
            && goes_on(asset_taken_below_zero(entry, lines), warning::asset_below_zero);
    }

    // True when there is no asset to ask about or the answer is to go on. Otherwise the window
    // stays open, even when no row shows the asset, as for a movement that was taken out.
    bool goes_on(std::int32_t asset, std::int32_t question)
    {
        if (asset == 0 || formalert(question) <= 0)
            return true;
        for (const Row& row : rows())
            if (row[RCNR] == asset)
                return go_to(row, CEVA), false;
        return false;
    }

    const JournalEntry& entry;
};

}

static std::optional<AssetWork> work_done(const JournalEntry& entry)
{
    // The mark alone isn't enough: once the records it stands for are gone, the entry counts as
    // having made nothing. Cards are looked for before movements.
    if (entry.head[DBPN::made_assets] && has_record(DBCE::by_entry(entry.number())))
        return AssetWork::cards;
    return entry.head[DBPN::moved_assets] && has_record(DBRC::by_entry(entry.number()))
        ? std::optional(AssetWork::movements)
        : std::nullopt;
}

// An entry isn't asked again while it has what it made, nor once its asset accounts were corrected away.
static std::optional<AssetWork> work_for(const JournalEntry& entry)
{
    constexpr int cards_button = 2;
    constexpr int movements_button = 3;
    if (const auto done = work_done(entry))
        return done;
    AssetProposal rows;
    // A proposal that fails still leads to the question; carry_into_assets makes its own and tells
    // the failure.
    if (propose_assets(entry, AssetWork::cards, rows).ok() && rows.lines.empty())
        return {};
    // A sale, a credit note or an entry that only credits its asset accounts concerns assets that
    // are there, so other buttons are offered. The numbers of the answers are the same in both
    // sets.
    const bool is_there_already
        = entry.head[DBPN::sale] || entry.head[DBPN::credit_note] || takes_from_assets(entry);
    const Code buttons = is_there_already ? id("pncv") : id("pnce");
    const std::int32_t answer = GenericAlert(MGetString(text_id::PNCE), 1, buttons);
    if (answer == cards_button)
        return AssetWork::cards;
    // Any other answer means no work, and manage_pn2cespiti then clears the marks.
    return answer == movements_button ? std::optional(AssetWork::movements) : std::nullopt;
}

// After Annulla what the entry has made stays, though its own total may be another by now.
static void tell_if_apart(const AssetProposal& proposal)
{
    rules::LireEuro made;
    for (const AssetLine& line : proposal.lines)
        made = rules::sum(made, line.amount);
    const rules::Dec stays = rules::in_account_currency(made);
    const rules::Dec stated = rules::in_account_currency(proposal.total);
    // A first proposal has made nothing yet, so there is nothing to compare. In a revision with
    // 1000 made and 1200 in the corrected entry, both amounts are told.
    if (proposal.is_revision && stays != stated)
        say_outcome(MGetString(text_id::CEra, {amount_in_list(stays), amount_in_list(stated)}));
}

// None after Annulla.
static std::vector<AssetLine> ask_for_lines(
    const JournalEntry& entry, AssetWork work, const AssetProposal& proposal)
{
    // Generic, since each window has its own type and its lines must be read before it goes.
    const auto ask = [&](auto window, int number, Code title) {
        if (!window.run(number, MGetString(title)))
            tell_if_apart(proposal);
        return window.lines;
    };
    return work == AssetWork::cards ? ask(CardsWindow(proposal), GECE::window, text_id::GECE)
                                    : ask(MovementsWindow(proposal, entry), MOCE::window, text_id::MOCE);
}

// False when a colleague has changed the entry or its assets while the window was open.
static bool carry_into_assets(const JournalEntry& entry, AssetWork work)
{
    AssetProposal proposal;
    // Failures return true as well: only a change by a colleague is worth another round.
    if (const Result read = propose_assets(entry, work, proposal); !read.ok())
        return tell_if_entry_forgets(read), true;
    if (proposal.lines.empty())  // it has been corrected, and what it had made is gone
        return tell_if_entry_forgets(set_cespiti_pnflags(entry.number(), {})), true;
    const std::vector<AssetLine> lines = ask_for_lines(entry, work, proposal);
    if (lines.empty())
        return true;
    const std::optional<AssetOutcome> outcome = write_as_proposed(entry.number(), work, proposal, lines);
    if (!outcome)
        return false;
    // A new card may have no number yet, so it is named by its description, a movement by the
    // number of its asset.
    for (const auto& [line, why] : outcome->failures)
        ignore(tell_failure(why,
                   work == AssetWork::cards ? MGetString(text_id::CEns, {line.description})
                                            : MGetString(text_id::CEnm, {std::to_string(line.asset)})),
            "the others are written");
    tell_if_entry_forgets(outcome->marked);
    return true;
}

void ask_about_assets_of(std::int32_t number)
{
    JournalEntry entry;
    if (find_record(DBPN::by_number(number))[DBPN::names_asset] && read_entry(number, entry).ok())
        manage_pn2cespiti(entry);
}

void manage_pn2cespiti(const JournalEntry& saved)
{
    if (!saved.head[DBPN::names_asset])
        return;
    // Asked once, before the loop. In each round what the entry has made by then takes precedence
    // over this answer, as a colleague may have done the work meanwhile.
    const std::optional<AssetWork> wanted = work_for(saved);
    if (!wanted)
        return tell_if_entry_forgets(set_cespiti_pnflags(saved.number(), {}));
    JournalEntry entry = saved;
    while (!carry_into_assets(entry, work_done(entry).value_or(*wanted))) {
        // Without a fresh copy of the entry, as when it has been deleted, there is nothing to
        // propose from and the loop ends.
        if (const Result read = read_entry(saved.number(), entry); !read.ok())
            return tell_if_entry_forgets(read);
        say_outcome(MGetString(text_id::CEcc));
    }
}

}
