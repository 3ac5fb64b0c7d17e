// A serial number as a bank's supply contract wants it.
#pragma once

#include "kt4/base/date.h"
#include "records/DBOR.h"

#include <string>

namespace norvo {

struct ContractSerial {
    std::string serial;  // this and the other texts: in the program's characters, at their stored width
    std::string description;
    std::string document;  // that delivered it
    DayNumber date = 0;
    Record<DBOR::Stored> order;  // blank where none is known
    std::string ordered_on = std::string(10, ' ');
};

}

// Adds its line to the file.
void exp_kpz_new_sn_one_rec(std::string& file, const norvo::ContractSerial& serial, std::string_view maker);
