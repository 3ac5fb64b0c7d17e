/*
 * Looks for the first date of an open item or a bill that was probably mistyped, by holding the
 * card against its earlier state. A date that was already there isn't reported again, so a card
 * can be changed without being asked about old dates each time. The card's own dates come before
 * those in its rows, and the first hit ends the search.
 */
#include "norvo/accounting/unlikely_dates.h"

#include "common/ledger.h"
#include "kt4/base/date.h"
#include "rules/due_dates.h"

#include <algorithm>

namespace norvo {

static bool is_far_off(DayNumber due)
{
    // Counted in months: 120 / 12 = 10 years.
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

// Rows may have moved up since.
static bool has_date(const auto& before, const auto& places, const auto& field, DayNumber date)
{
    return std::ranges::any_of(places, [&](const auto& place) { return before[place][field] == date; });
}

UnlikelyDate unlikely_date(RecordView<DBPA::Stored> item, RecordView<DBPA::Stored> before)
{
    if (item[DBPA::document_date] > today() && item[DBPA::document_date] != before[DBPA::document_date])
        return {warning::document_of_future, DBPA::document_date.id};
    // An empty `before` has no party, so it doesn't count as lacking dates, and a new item without
    // dates is reported.
    if (lacks_any_date(item) && !lacks_any_date(before))
        return {warning::item_undated, DBPA::document_date.id};
    for (int row = 1; const auto& place : DBPA::instalments) {
        const DayNumber due = item[place][DBPA::Instalment::due];
        // A row without a due date holds 0, which is never far off.
        if (is_far_off(due) && !has_date(before, DBPA::instalments, DBPA::Instalment::due, due))
            return {warning::due_in_ten_years, DBPA::FM02::RPSC.id, row};
        ++row;
    }
    return {};
}

UnlikelyDate unlikely_date(RecordView<DBEF::Stored> bill, RecordView<DBEF::Stored> before)
{
    if (is_far_off(bill[DBEF::due]) && bill[DBEF::due] != before[DBEF::due])
        return {warning::due_in_ten_years, DBEF::due.id};
    for (int row = 1; const auto& place : DBEF::document) {
        const DayNumber date = bill[place][DBEF::Document::date];
        if (date > today() && !has_date(before, DBEF::document, DBEF::Document::date, date))
            return {warning::document_of_future, DBEF::FM02::invoice_date.id, row};
        ++row;
    }
    return {};
}

}
