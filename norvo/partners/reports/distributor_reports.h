// The firm's distributor hears twice a day what it has on its shelves, and what it has sold and taken back
// since the month before.
#pragma once

#include "norvo/cards/card_files.h"

#include "kt4/base/date.h"

#include <string>

namespace norvo {

namespace distributor_report {
inline constexpr int stock = 1;
inline constexpr int sell_out = 2;
}

bool reports_to_distributor();  // the menus have lines for it
void report_stock_to_distributor();
void report_sales_to_distributor();
void install_distributor_reports();  // at 14:00 and 21:00, where the program's option says so

}

// Writes those of `reports` and tells how each went; where nobody sits at the desk, only what went wrong,
// once there is somebody. After a failure of the stock no other follows. Answers the stock's result.
Result quelp_esegui_export(int reports);
Result quelp_esportazione_giacenze(norvo::SentFile& sent);                  // what is on the shelves
Result quelp_esportazione_sellout(DayNumber up_to, norvo::SentFile& sent);  // what was sold and taken back
std::string quelp_format_filename(
    std::string_view prefix, std::string_view dealer);  // "GPX_012_20260331.TXT"
