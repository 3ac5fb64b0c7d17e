/*
 * Sums what is still due by group and age, then prints it in two passes. listriepa goes through
 * due_list once and puts each amount into one of two maps, for what is past and what is to come;
 * print_pass turns a map into rows and a footer.
 */
#include "norvo/accounting/prints/ageing.h"

#include "layouts/RIEP.h"
#include "records/TBRG.h"

#include <map>

namespace norvo {

using namespace layouts::RIEP;
using AmountsOfGroups = std::map<std::string, rules::AmountsByAge>;

// Only items of earlier archives have one of their own.
static std::string group_of(ItemHead item)
{
    return item.blank(DBPA::group) ? find_record(DBCF::by_code(item[DBPA::party]))[DBCF::CFgr]
                                   : item[DBPA::group];
}

static void print_pass(
    decltype(Report(layout))& report, std::string_view title, const AmountsOfGroups& groups)
{
    report.new_page();
    report.band(HDS3).set(period, title);
    auto row = report.band(RIER);
    auto footer = report.band(RIEF);
    // Row and footer add up as they go: the footer is cleared once a pass, a row's total at its
    // start.
    footer.clear();
    for (const auto& [group, amounts] : report.walk(groups)) {
        // An empty group sorts first in the map, so its row leads the page.
        row.set(group_code, group.empty() ? "ALTR" : group).set(total, {});
        row.set(group_name, group.empty() ? "Senza gruppo" : find_record(TBRG::by_code(group))[TBRG::CGDE]);
        for (std::size_t age = 0; age < amounts.size(); ++age) {
            row.set(by_age[age], amounts[age]).add(total, amounts[age]);
            footer.add(by_age[age], amounts[age]).add(total, amounts[age]);
        }
        report.print(row);
    }
    if (!groups.empty())
        report.print(footer);
}

void listriepa(const LIPA::Options& wanted, Counterpart side)
{
    Report report(layout, open_items_order());
    if (!report)
        return;
    const bool is_cash_flow = side == Counterpart::both;
    report.set_title(is_cash_flow ? "Flussi di cassa" : title_for("Riepilogo", side));
    report.set_selection(open_items_selection(wanted, "Scadenze"));
    AmountsOfGroups overdue;
    AmountsOfGroups coming;
    for (const scadpa& entry : due_list(report, wanted, side, group_of)) {
        const bool goes_out = is_cash_flow && entry.item[DBPA::party].starts_with('F');
        const int days = entry.due() - today();
        // Both lookups create the group where it is missing, so the two pages list the same
        // groups.
        auto& past = overdue[entry.group];
        auto& future = coming[entry.group];
        // Due yesterday gives -1 and due today 0, both past; tomorrow gives 1, to come. In a cash
        // flow, 100 from a customer and 60 to a supplier leave 40 in the same group and age.
        add369o(goes_out ? -entry.still_due : entry.still_due, days < 1 ? past : future, std::abs(days));
    }
    print_pass(report, is_cash_flow ? "Pregresso" : "Scaduto", overdue);
    print_pass(report, is_cash_flow ? "Previsto" : "In scadenza", coming);
    report.finish();
}

}
