/*
 * Runs the stock left after the customers' commitments forward through the open purchase rows
 * until it reaches the wanted quantity, and answers with the day of the row that does it.
 * get_data_consegna_vantor works out what is left and passes it to day_of_enough, which adds its
 * steps to the caller's trace text. The trace is written after the day is known, so a failure
 * there can't change the answer.
 */
#include "norvo/orders/delivery_dates.h"

#include "database/records.h"
#include "kt4/files/file.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "rules/evasion.h"

#include <tuple>

namespace norvo {

using rules::Dec;

std::vector<GoodsToCome> get_list_aq_consegne(std::string_view article)
{
    std::vector<GoodsToCome> expected;
    for (const auto& row : scan(DBRA::by_article(article))) {
        const Dec open = rules::awaited_pieces<rules::PurchaseOrders>(row);
        // Negative open quantities are kept too; they lower the running total in day_of_enough.
        if (row[DBRA::counts] && !row[DBRA::fully_evaded] && open.sign() != 0)
            expected.push_back({row[DBRA::delivery_date], row[DBRA::head], row[DBRA::row], open});
    }
    // False sorts before true, so the first member of the key puts date 0 behind the dated goods
    // instead of before them.
    std::ranges::stable_sort(expected, {},
        [](const GoodsToCome& goods) { return std::tuple(goods.date == 0, goods.date, goods.order); });
    return expected;
}

static void write_trace(const std::string& lines)
{
    const std::string name
        = "vantor" + time_text(time_now(), date_form::seconds) + date_text(today(), 0) + ".txt";
    FAFileHandle file;
    if (!FACreateEx(
            file, program_folder() + '/' + name, 0, id("TEXT"), file_mode::open_new | file_mode::replace_old)
             .ok())
        return;
    FAWrite(file, lines);
    ignore(FAClose(file), "the date doesn't depend on its trace");
}

static DayNumber day_of_enough(std::string_view article, const Dec& wanted, Dec left, std::string& trace)
{
    if (left.compare(wanted) >= 0)
        return today();
    // With 2 left, 5 wanted and purchases of 2 and 4, the total goes to 4, then 6, so the second
    // row gives the day.
    for (const GoodsToCome& goods : get_list_aq_consegne(article)) {
        left = left + goods.quantity;
        trace += "nr int. " + std::to_string(goods.order) + " riga " + std::to_string(goods.row) + " qta "
            + goods.quantity.text() + " data prev. cons. " + date_text(goods.date, 0) + " rimanente "
            + left.text() + "\r";
        if (left.compare(wanted) >= 0)  // what is late won't come before today
            return goods.date == 0 ? DayNumber() : std::max(goods.date, today());
    }
    return 0;
}

DayNumber get_data_consegna_vantor(
    std::string_view article, const Dec& wanted, const Dec& in_stock, const Dec& committed)
{
    const Dec left = in_stock - committed;
    std::string trace = "qta disponibile " + in_stock.text() + "\rqta ordinata da clienti " + committed.text()
        + "\rqta riga ordine in esame " + wanted.text() + "\r-------\rqta_rimanente " + left.text() + "\r";
    const DayNumber day = day_of_enough(article, wanted, left, trace);
    write_trace(trace);
    return day;
}

}
