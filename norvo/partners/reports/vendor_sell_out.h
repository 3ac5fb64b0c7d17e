// A hardware vendor hears from his reseller what was sold to whom: the sales statistic writes it when its
// first code begins with # or, for the agreements too, with $. What follows the mark goes into the file's
// head.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/sales/statistics/sales_statistics.h"

namespace norvo {

bool has_hardware_vendor();
void install_vendor_sell_out();
STVE::Options proposed_for_vendor();  // last month's sales, with the mark in its place
void open_vendor_sell_out();

enum class FlashRecords { plain, with_agreements };

}

// "FlashPavlot.txt" in the program's folder.
Result create_hp_flash_file(std::vector<norvo::SoldRow> rows, std::string_view text,
    const norvo::Range<DayNumber>& period, norvo::FlashRecords records, norvo::SentFile& sent);
