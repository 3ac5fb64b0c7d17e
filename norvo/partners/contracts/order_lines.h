// The lines of a contract's file, as it has them: nothing is looked up here.
#pragma once

#include "common/contracts.h"
#include "norvo/partners/contracts/field_reader.h"
#include "norvo/partners/contracts/flow.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"

#include <vector>

namespace norvo::contracts {

// What one destination is to get.
struct OrderLine {
    std::string customer;
    std::string destination;
    std::vector<std::int32_t> quantities;
    std::vector<std::string> texts;
    DayNumber delivery = 0;
    DayNumber installation = 0;
    DayNumber latest_installation = 0;
    DayNumber protocol_date = 0;
    DayNumber order_date = 0;
    std::int32_t number = 0;
    std::int32_t to_collect = 0;
    std::string discount;
};

template <class Line> struct LinesRead {
    std::vector<Line> lines;  // one for each of the file, an empty one too
    int unreadable = 0;       // fields that the journal names: nobody can tell what was ordered
    Result result;

    // Or it is refused: the journal says what to do.
    bool can_be_taken(PartnerJournal& journal)
    {
        if (result.ok() && lines.empty())
            result = refusal::no_contract_orders;
        if (result.ok() && unreadable > 0)
            journal.add(MGetString(text_id::COUN));
        return result.ok() && unreadable == 0;
    }
};

LinesRead<OrderLine> read_order_lines(
    const std::string& path, std::span<const FileColumn> columns, PartnerJournal& journal);

// Each line of a text file through `read`, which takes its fields.
template <class Line, class Read>
LinesRead<Line> read_lines(const std::string& path, PartnerJournal& journal, const Read& read)
{
    LinesRead<Line> file;
    TextLines lines(path);
    while (const std::string* const text = lines.next()) {
        FieldReader fields(*text, lines.number(), journal);
        file.lines.push_back(read(fields));
        file.unreadable += fields.refused();
    }
    file.result = lines.result();
    return file;
}

}
