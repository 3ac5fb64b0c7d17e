/*
 * Supplies the card and the list of the templates that divide an amount by percentages. A code
 * typed on a card may bring in the name of the account that has the same code. The percentages of
 * the rows add up into the head, and check() refuses the card until that sum is 100. The name last
 * proposed stays in the card between two changes of the code, which is how a description typed by
 * hand is told from a proposed one.
 */
#include "norvo/accounting/centres/cost_splits.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/rows.h"
#include "records/DBDR.h"
#include "records/DBRH.h"
#include "records/DBSK.h"
#include "records/TBCR.h"

#include <utility>

namespace norvo {

using namespace DBDR;
using DBDR::FM02::RHDE;
using DBDR::FM03::DRTP;
using DBRH::RHCC;
using DBRH::RHPC;

std::int32_t NextDRRegNum()
{
    return next_card_number(SYST::last_distribution);
}

void cost_splits_list(ListLogic& list)
{
    list.first_key = [] { return by_code.number; };
    list.value = [](ConstBytes split) { return RecordView<DBDR::Stored>(split)[DRCD]; };
}

// A template that has the code of an account serves that account.
static std::string name_of_account(const CardLogic& split)
{
    const Record<DBSK::Stored> account(record_with_key(DBSK::code, split.value(DRCD)));
    // Accounts above the lowest level yield no name, so a code that matches a mere group proposes
    // nothing.
    return account[DBSK::level] == lskl::sub_account ? account[DBSK::description] : std::string();
}

namespace {

class CostSplit final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(DRCD, refusal::code_missing);
        r.changed(DRCD, [this](CardLogic&) { return take_name_of_account(), 0; });
        r.unique(DRCD, refusal::code_taken, by_code.number);
    }

    void row_rules(RowRules& r) override
    {
        r.clears(RHCC).lookup(RHCC, TBCR::code, {{TBCR::CRDE, RHDE}});
        r.total(DRTP, RHPC);
    }

    // One that another code has proposed before gives way.
    void take_name_of_account()
    {
        // The new name is stored while the old one is kept for comparison. If the description is
        // still the "Rent" proposed before, a new code replaces it; "Rent of the shop" stays.
        const std::string before = std::exchange(proposed_name, name_of_account(*this));
        if (blank(DRDE) || (*this)[DRDE] == before)
            set(DRDE, proposed_name);
    }

    void new_card(bool copy) override
    {
        // A copy arrives with its original's description. Taking the name of its code as already
        // proposed lets the next code replace it.
        proposed_name = copy ? name_of_account(*this) : "";
        set(DBDR::number, NextDRRegNum());
        allow({DRCD}, true);
    }

    void to_form(bool copy) override { allow({DRCD}, copy); }

    std::int32_t check() override
    {
        // Without rows there is no percentage to correct, so the refusal points to the centre.
        const FieldId wrong = rows().empty() ? RHCC.id : RHPC.id;
        // The comparison is exact: three rows of 33.33 make 99.99 and are refused.
        return refuse_at(wrong, (*this)[DRTP] == ::rules::Dec(100) ? 0 : refusal::shares_not_100);
    }

    Heading heading() override
    {
        return blank(DRDE) ? Heading {text(DRCD)} : Heading {text(DRDE), text(DRCD)};
    }

    std::string about(const Row& row) override
    {
        return "Riga " + std::to_string(row.number()) + " · " + row[RHDE];
    }

    std::string proposed_name;
};

}

std::unique_ptr<CardLogic> new_cost_split()
{
    return std::make_unique<CostSplit>();
}

}
