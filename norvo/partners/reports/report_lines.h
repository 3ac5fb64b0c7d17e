// The records of a report, one under the other. One with a figure that it has no room for is left out, and
// named.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/range.h"

#include <map>

namespace norvo {

class ReportLines {
public:
    void add(const fixed::Line& line, std::string_view about = {});
    void add(std::string_view record);
    void leave_out(std::string what) { without.push_back(std::move(what)); }

    int count() const { return records; }
    const std::string& text() const { return all; }
    const std::vector<std::string>& left_out() const { return without; }
    // The file takes them; `sent` gets its path, its name in words, and what was left out.
    void put_into(OutFile& file, SentFile& sent) const;

private:
    std::string all;
    int records = 0;
    std::vector<std::string> without;
};

Range<DayNumber> month_before(DayNumber day);

// With the company's decimals, whoever has worked it out.
rules::Dec as_counted(const rules::Dec& quantity);

// Of VAT codes; each is read once.
class VatRates {
public:
    rules::Dec operator[](const std::string& code);

private:
    std::map<std::string, rules::Dec> rates;
};

}
