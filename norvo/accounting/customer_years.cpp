/*
 * Moves a customer's yearly figures between the stored record and the fields of the form.
 * years_to_form() and years_to_card() mirror each other and choose their places by worked_totals()
 * and zrt_udp.previous_year, so both must run under the same year. clear_years() works on the
 * record alone, so the form shows its effect after the next years_to_form().
 */
#include "norvo/accounting/customer_years.h"

#include "norvo/accounting/account_rows.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"

#include <algorithm>

namespace norvo {

using namespace DBCF;
using namespace DBCF::FM01;

namespace {

// The form's fields for one of a year's two totals. The stored balance is left alone: the card calculates it.
struct ShownTotals {
    TypedField<FM01::Stored, rules::Dec> debit;
    TypedField<FM01::Stored, rules::Dec> credit;
    TypedField<FM01::Stored, holds::Date> updated;
};

}

static constexpr ShownTotals shown_totals[] = {{CFD0, CFA0, CFT0}, {CFD1, CFA1, CFT1}};
// An index into vat_block. The form has blocks 0 and 2; neither direction touches block 1.
static constexpr std::size_t next_vat_year = 2;

static RecordRef<DBCF::Stored> customer_of(CardLogic& card)
{
    return RecordRef<DBCF::Stored>(card.card->bytes());
}

static const auto& amount_of_year()
{
    return yearly_amount[zrt_udp.previous_year ? 1 : 0];
}

void years_to_form(CardLogic& card)
{
    for (std::size_t i = 0; i < std::size(shown_totals); ++i) {
        const auto kept = customer_of(card)[totals[worked_totals() + i]];
        card.set(shown_totals[i].debit, kept[Totals::debit]);
        card.set(shown_totals[i].credit, kept[Totals::credit]);
        card.set(shown_totals[i].updated, kept[Totals::date]);
    }
    card.set(CFya, customer_of(card)[amount_of_year()]);
    card.set(CFy1, customer_of(card)[vat_block[0]].bytes());
    card.set(CFy2, customer_of(card)[vat_block[next_vat_year]].bytes());
}

void years_to_card(CardLogic& card)
{
    // The two shown totals are neighbours in the record, counted from worked_totals(), as in
    // years_to_form().
    for (std::size_t i = 0; i < std::size(shown_totals); ++i)
        customer_of(card)[totals[worked_totals() + i]]
            .set(Totals::debit, card[shown_totals[i].debit])
            .set(Totals::credit, card[shown_totals[i].credit])
            .set(Totals::date, card[shown_totals[i].updated]);
    customer_of(card).set(amount_of_year(), card[CFya]);
    customer_of(card)[vat_block[0]].assign(Record<VatData::Stored>(card[CFy1]));
    customer_of(card)[vat_block[next_vat_year]].assign(Record<VatData::Stored>(card[CFy2]));
}

void clear_years(CardLogic& card)
{
    // Whole arrays are zeroed, so the years that aren't on the form go too.
    const auto clear_all = [&](const auto& fields) {
        for (const Field& field : fields)
            std::ranges::fill(field.in(card.card->bytes()), std::byte {});
    };
    clear_all(totals);
    clear_all(yearly_amount);
    clear_all(other_yearly_amount);
    clear_all(vat_block);
    clear_all(vat_list);
}

rules::Dec previous_balance(CardLogic& card)
{
    // The place is fixed and doesn't move with the year that is being worked on.
    const auto kept = customer_of(card)[totals[database::previous_totals]];
    return kept[Totals::debit] - kept[Totals::credit];
}

}
