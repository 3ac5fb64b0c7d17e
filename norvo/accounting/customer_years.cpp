#include "norvo/accounting/customer_years.h"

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
static constexpr std::size_t next_vat_year = 2;

static std::size_t place_of(KeptYear year)
{
    return year == KeptYear::current ? 0 : 1;
}

static RecordRef<DBCF::Stored> customer_of(CardLogic& card)
{
    return RecordRef<DBCF::Stored>(card.card->bytes());
}

static RecordRef<Totals::Stored> totals_of(CardLogic& card, KeptYear year, std::size_t which)
{
    return customer_of(card)[totals[std::size(shown_totals) * place_of(year) + which]];
}

void years_to_form(CardLogic& card, KeptYear year)
{
    for (std::size_t i = 0; i < std::size(shown_totals); ++i) {
        const auto kept = totals_of(card, year, i);
        card.set(shown_totals[i].debit, kept[Totals::debit]);
        card.set(shown_totals[i].credit, kept[Totals::credit]);
        card.set(shown_totals[i].updated, kept[Totals::date]);
    }
    card.set(CFya, customer_of(card)[yearly_amount[place_of(year)]]);
    card.set(CFy1, customer_of(card)[vat_block[0]].bytes());
    card.set(CFy2, customer_of(card)[vat_block[next_vat_year]].bytes());
}

void years_to_card(CardLogic& card, KeptYear year)
{
    for (std::size_t i = 0; i < std::size(shown_totals); ++i)
        totals_of(card, year, i)
            .set(Totals::debit, card[shown_totals[i].debit])
            .set(Totals::credit, card[shown_totals[i].credit])
            .set(Totals::date, card[shown_totals[i].updated]);
    customer_of(card).set(yearly_amount[place_of(year)], card[CFya]);
    customer_of(card)[vat_block[0]].assign(Record<VatData::Stored>(card[CFy1]));
    customer_of(card)[vat_block[next_vat_year]].assign(Record<VatData::Stored>(card[CFy2]));
}

void clear_years(CardLogic& card)
{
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
    const auto kept = totals_of(card, KeptYear::previous, 0);
    return kept[Totals::debit] - kept[Totals::credit];
}

}
