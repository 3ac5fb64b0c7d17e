#include "norvo/accounting/unlikely_dates.h"

#include "common/ledger.h"
#include "kt4/base/date.h"
#include "rules/due_dates.h"

#include <algorithm>

namespace norvo {

static bool is_far_off(DayNumber due)
{
    constexpr int ten_years = 120;
    return due > addmonths(today(), ten_years);
}

// Without either it falls due in 1900.
static bool lacks_any_date(RecordView<DBPA::Stored> item)
{
    return !item.blank(DBPA::party) && item[DBPA::document_date] == 0
        && std::ranges::all_of(
            DBPA::instalments, [&](const auto& place) { return item[place][DBPA::Instalment::due] == 0; });
}

static UnlikelyDate unlikely_date(RecordView<DBPA::Stored> item)
{
    if (item[DBPA::document_date] > today())
        return {warning::document_of_future, DBPA::document_date.id};
    if (lacks_any_date(item))
        return {warning::item_undated, DBPA::document_date.id};
    for (int row = 1; const auto& place : DBPA::instalments) {
        if (is_far_off(item[place][DBPA::Instalment::due]))
            return {warning::due_in_ten_years, DBPA::FM02::RPSC.id, row};
        ++row;
    }
    return {};
}

static UnlikelyDate unlikely_date(RecordView<DBEF::Stored> bill)
{
    if (is_far_off(bill[DBEF::due]))
        return {warning::due_in_ten_years, DBEF::due.id};
    for (int row = 1; const auto& place : DBEF::document) {
        if (bill[place][DBEF::Document::date] > today())
            return {warning::document_of_future, DBEF::FM02::invoice_date.id, row};
        ++row;
    }
    return {};
}

template <class Of> static UnlikelyDate new_one(RecordView<Of> card, RecordView<Of> before)
{
    const UnlikelyDate found = unlikely_date(card);
    return found.warning == unlikely_date(before).warning ? UnlikelyDate() : found;
}

UnlikelyDate unlikely_date(RecordView<DBPA::Stored> item, RecordView<DBPA::Stored> before)
{
    return new_one(item, before);
}

UnlikelyDate unlikely_date(RecordView<DBEF::Stored> bill, RecordView<DBEF::Stored> before)
{
    return new_one(bill, before);
}

}
