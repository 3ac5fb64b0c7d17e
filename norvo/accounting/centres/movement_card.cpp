/*
 * Holds the card of a movement of the centres and decides when it may be changed. As a card is
 * shown, the entry it names is looked up; if that entry exists the card is locked, and check()
 * then refuses to store it. Deletion makes the same test by itself. The rows take names from the
 * tables, accept cost and revenue accounts alone, and add their amounts into the head.
 */
#include "norvo/accounting/centres/movement_card.h"

#include "common/centres.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "database/records.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/rows.h"
#include "norvo/session/key_strokes.h"
#include "records/DBSK.h"
#include "records/TBCR.h"
#include "rules/account_code.h"
#include "rules/due_dates.h"

namespace norvo {

using DBMC::FM02::CRDE;
using DBMC::FM02::RBDS;
using DBMC::FM04::TOTA;

std::int32_t NextMCRegNum()
{
    return next_card_number(SYST::last_centre_movement);
}

static std::int32_t check_account(Row& row)
{
    const std::string account = row[DBRB::account];
    // A row may do without an account. The description of an earlier one has to go, or it would
    // stand beside an empty field.
    if (account.empty()) {
        row.clear(RBDS);
        return 0;
    }
    if (const std::int32_t refusal = is_subconto(account))
        return refusal;
    return kind_by_ledger_group(account) == CentreKind::none ? refusal::cost_or_revenue_needed : 0;
}

std::int32_t answer_marks(Row& row)
{
    // Each mark is written back as it reads, so that it counts as answered. A mark that was set
    // keeps its value.
    for (const auto& mark : {DBRB::off_budget, DBRB::repeatable})
        row.set(mark, row[mark]);
    return 0;
}

namespace {

class MovementCard final : public CardLogic {
    void rules(Rules& r) override { r.links({DBMC::entry}); }

    void row_rules(RowRules& r) override
    {
        r.clears(DBRB::centre).lookup(DBRB::centre, TBCR::code, {{TBCR::CRDE, CRDE}});
        r.changed(DBRB::centre, answer_marks);
        r.changed(DBRB::account, check_account)
            .lookup(DBRB::account, DBSK::code, {{DBSK::description, RBDS}});
        r.links({DBRB::entry, DBRB::entry_row, DBRB::side}).total(TOTA, DBRB::amount);
    }

    void new_card(bool copy) override
    {
        set(DBMC::number, NextMCRegNum());
        // A copy keeps the date of its original and gets a new number.
        if (!copy)
            set(DBMC::date, rules::proposed_day());
    }

    // The entry may have gone with its year: then the movement stands by itself.
    void to_form(bool) override
    {
        // The number of an entry alone doesn't lock the card: the entry must still be in the
        // archive.
        arch_lock(has_record(DBPN::by_number((*this)[DBMC::entry])) ? refusal::linked_to_entry : 0);
    }
    std::int32_t check() override { return lock_reason; }

    std::int32_t may_delete(std::int32_t movement) override
    {
        // Goes by the stored movement that was passed in, not by the open card, so it doesn't
        // depend on to_form() having run.
        const std::int32_t entry = record_by_id<DBMC::Stored>(movement)[DBMC::entry];
        return has_record(DBPN::by_number(entry)) ? refusal::linked_to_entry : 0;
    }

    Heading heading() override
    {
        return {MGetString(text_id::CRMV) + " " + std::to_string((*this)[DBMC::number]),
            find_record(TBCC::by_code((*this)[DBMC::reason]))[TBCC::description],
            lock_reason ? MGetString(text_id::PNDA) : ""};
    }

    bool key(const platform::Event& event) override
    {
        // False leaves every other key to whoever handles it next.
        if (key_is_cmd_arrow(event) != up_arrow)
            return false;
        open_entry_card((*this)[DBMC::entry]);
        return true;
    }
};

}

std::unique_ptr<CardLogic> new_centre_movement()
{
    return std::make_unique<MovementCard>();
}

}
