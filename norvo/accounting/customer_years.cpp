#include "norvo/accounting/customer_years.h"

#include "records/DBCF.h"

#include <algorithm>

namespace norvo {

using namespace DBCF;
using namespace DBCF::FM01;

namespace {

// Where a form's field lies in the record, for each of the two years. The stored balances aren't kept up to
// date; the card calculates them and leaves those bytes alone.
struct YearField {
    Field shown;
    std::size_t current;
    std::size_t previous;
};

constexpr YearField year_fields[] = {
    {CFD0, 1464, 1516},
    {CFA0, 1472, 1524},
    {CFT0, 1480, 1532},
    {CFD1, 1490, 1542},
    {CFA1, 1498, 1550},
    {CFT1, 1506, 1558},
    {CFya, 1576, 1592},
    {CFy1, 1600, 1600},
    {CFy2, 1736, 1736},
};

constexpr std::size_t years_offset = 1464;
constexpr std::size_t years_length = 408;

std::span<std::byte> stored(CardLogic& card, const YearField& field, FiscalYear year)
{
    const std::size_t offset = year == FiscalYear::current ? field.current : field.previous;
    return card.card->bytes().subspan(offset, field.shown.length);
}

}

void years_to_form(CardLogic& card, FiscalYear year)
{
    for (const YearField& field : year_fields)
        std::ranges::copy(stored(card, field, year), card.value(field.shown).begin());
}

void years_to_card(CardLogic& card, FiscalYear year)
{
    for (const YearField& field : year_fields)
        std::ranges::copy(card.value(field.shown), stored(card, field, year).begin());
}

void clear_years(CardLogic& card)
{
    std::ranges::fill(card.card->bytes().subspan(years_offset, years_length), std::byte {});
    for (const YearField& field : year_fields)
        std::ranges::fill(card.value(field.shown), std::byte {});
}

rules::Dec previous_balance(CardLogic& card)
{
    const rules::Dec debit = stored(card, year_fields[0], FiscalYear::previous);
    const rules::Dec credit = stored(card, year_fields[1], FiscalYear::previous);
    return debit - credit;
}

}
