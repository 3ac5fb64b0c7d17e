// The open items that a print was asked for, and the instalments that they still wait for.
#pragma once

#include "database/records.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/prints/report.h"
#include "panels/LIPA.h"
#include "records/DBCF.h"
#include "records/DBPA.h"

#include <functional>

namespace norvo {

// The first letter of their codes.
enum class Counterpart : char { customers = 'C', suppliers = 'F', both = 0 };

// Of the customers or suppliers that the print was asked for.
Range<std::string> beginnings_of_codes(const LIPA::Options& wanted, Counterpart side);

// By customer or supplier, year and document; each is a step of the report. Dates aren't looked at.
void each_selected_item(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<void(ItemHead)>& take);
// Who has no item: what is asked of items leaves him out.
bool is_selected(RecordView<DBCF::Stored> party, const LIPA::Options& wanted);
// Those of both sides, in the order of the archive's list window.
void each_item_as_listed(
    BasicReport& report, const LIPA::Options& wanted, const std::function<void(ItemHead)>& take);

struct scadpa : ItemDue {
    Record<DBPA::Stored> item;
    std::string group;  // what the list is sorted by first
    bool is_on_account
        = false;  // money that the party has there, below 0, behind the instalment that it pays

    DayNumber due() const { return scheduled.due; }
};

// Those that fall due within the dates, by group, due date, customer or supplier, and document.
std::vector<scadpa> due_list(BasicReport& report, const LIPA::Options& wanted, Counterpart side,
    const std::function<std::string(ItemHead)>& group_of);

std::string agent_and_party(ItemHead item);  // a group

// Each stretch of neighbours that have the same key, until the print stops.
template <class Key, class Take>
void each_run(BasicReport& report, std::span<const scadpa> list, Key key, Take take)
{
    while (!list.empty() && !report.stopped()) {
        const auto first = std::invoke(key, list.front());
        const auto end
            = std::ranges::find_if(list, [&](const scadpa& due) { return std::invoke(key, due) != first; });
        take(std::span(list.begin(), end));
        list = {end, list.end()};
    }
}

// ---- What all prints of open items share

PrintOrder open_items_order();
// Their balances are today's, whatever falls due in the dates, unless the print looks back itself.
std::string open_items_selection(
    const LIPA::Options& wanted, std::string_view dates_of, DayNumber balances_of = today());
std::string title_for(std::string_view print, Counterpart side);  // "Scadenzario clienti"

}
