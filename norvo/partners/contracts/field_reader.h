// Reads a line of a file that people have typed. What isn't what it should be is named in the journal.
#pragma once

#include "kt4/base/date.h"
#include "norvo/partners/journal.h"

#include <string>
#include <string_view>

namespace norvo::contracts {

class FieldReader {
public:
    FieldReader(std::string_view line, int number, PartnerJournal& journal)
        : rest(line)
        , line(number)
        , journal(journal)
    {
    }

    std::string code(std::size_t width);
    std::string text(std::size_t width);  // what is longer is cut
    std::int32_t whole_number();          // 0 when it is empty
    std::int32_t quantity();              // the same, and never below 0
    DayNumber date();                     // ddmmyy or ddmmyyyy, also with signs between them
    std::string discount();
    void skip() { next(); }

    int refused() const { return count; }  // so many fields can't be read

private:
    const std::string& next();
    void refuse(Code why);

    std::string_view rest;
    const int line;
    PartnerJournal& journal;
    std::string field;
    int place = 0;
    int count = 0;
};

}
