// A commission is one row that an agent has sold. It is generated from its document, listed, settled by a
// definitive list, and may then be deleted.
#pragma once

#include "kt4/base/date.h"
#include "records/DBPR.h"

#include <string>
#include <tuple>

namespace norvo {

using CommissionView = RecordView<DBPR::Stored>;

// After both discounts. A credit note mirrors its invoice.
rules::LireEuro commission_base(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view discount, std::string_view document_discount);
// Of a commission, or of its card.
rules::LireEuro commission_base(const auto& commission)
{
    using namespace DBPR;
    return commission_base(
        commission[price], commission[quantity], commission[discount], commission[document_discount]);
}

// What a piece costs counts so many times; the price is that of the quantity's own unit.
rules::Dec pieces_of(CommissionView commission);

// The document, by what its commissions keep of it: its number alone may also be a credit note's.
using SoldOn = std::tuple<DayNumber, std::string, std::string>;
SoldOn document_of(CommissionView commission);

// These read the company's status anew.
DayNumber commissions_settled_to();  // 0: none yet
DayNumber commissions_generated_to();
std::int32_t NextPRRegNum();  // a proposal: the next commission's number

// The start of the period that follows a day; open after none.
inline DayNumber day_after(DayNumber day)
{
    return static_cast<DayNumber>(day == 0 ? 0 : day + 1);
}

}
