// Reads the order files as the distributor's program does, by its own tables.
#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

struct DistributorFile {
    // Counts the end mark too: a record of 306 that ends with \r has 305 places for text.
    std::size_t length;
    std::string end;
    std::map<std::string, std::pair<int, int>> fields;  // place and width
};

// Keeps a reference to its table, which has to outlive it; the tables below last as long as the
// program.
class DistributorRecord {
public:
    DistributorRecord(const DistributorFile& file, std::string record)
        : file(file)
        , record(std::move(record))
    {
    }
    // With its blanks, but for those at the end.
    std::string operator[](const std::string& name) const
    {
        // A name that the table lacks throws, so a slip in a test doesn't pass for an empty field.
        const auto [place, width] = file.fields.at(name);
        const std::string text = record.substr(place, width);
        // For a field of blanks alone the search gives npos, and adding 1 makes that 0, so the
        // result is empty.
        return text.substr(0, text.find_last_not_of(' ') + 1);
    }

private:
    const DistributorFile& file;
    std::string record;
};

// Cuts by length and not by line, so a single byte too many or too few is noticed. An empty text
// gives no records.
inline std::vector<DistributorRecord> read_records(const DistributorFile& file, const std::string& text)
{
    if (text.size() % file.length != 0)
        throw std::runtime_error("a record is cut after " + std::to_string(text.size()));
    std::vector<DistributorRecord> records;
    for (std::size_t at = 0; at < text.size(); at += file.length) {
        const std::string record = text.substr(at, file.length);
        // The first \r or \n has to be that of the end mark, at 1171 in a record of 1173. A line
        // break inside a text is therefore an error even where the record ends as it should.
        if (!record.ends_with(file.end) || record.find_first_of("\r\n") != file.length - file.end.size())
            throw std::runtime_error("a record ends elsewhere");
        records.emplace_back(file, record);
    }
    return records;
}

// Places count from 0. Gaps between the fields, as from 187 to 201, can't be read by name.
inline const DistributorFile axoct {1173, "\r\n",
    {{"dealer", {0, 6}}, {"number", {6, 6}}, {"type", {12, 2}}, {"date", {14, 8}}, {"company", {22, 2}},
        {"shipment", {24, 1}}, {"consignee", {25, 1}}, {"number again", {26, 6}}, {"notes", {32, 130}},
        {"invoiced", {162, 6}}, {"destination", {168, 6}}, {"choices", {174, 3}},
        {"only destination", {177, 6}}, {"rows", {183, 3}}, {"I", {186, 1}}, {"mark", {201, 35}},
        {"agreement", {236, 45}}, {"validity", {281, 50}}, {"agreed with", {331, 50}}, {"service", {487, 3}},
        {"carrier", {490, 2}}, {"site", {1007, 15}}, {"tender", {1110, 15}}, {"tender id", {1141, 15}}}};
// The notes run right up to the I: 64 and 540 make 604.
inline const DistributorFile axocr {805, "\r\n",
    {{"dealer", {0, 6}}, {"order", {6, 6}}, {"row", {12, 5}}, {"article", {17, 15}}, {"company", {32, 2}},
        {"quantity", {34, 5}}, {"lot", {44, 2}}, {"date", {50, 8}}, {"price kind", {63, 1}},
        {"notes", {64, 540}}, {"I", {604, 1}}, {"price", {629, 13}}, {"agreement", {642, 45}},
        {"validity", {687, 50}}, {"agreed with", {737, 50}}, {"has agreement", {787, 1}}}};
// The one table here whose records end with \r alone.
inline const DistributorFile axdes {306, "\r",
    {{"dealer", {0, 6}}, {"code", {7, 6}}, {"name", {13, 35}}, {"address", {48, 35}}, {"town", {83, 25}},
        {"province", {108, 2}}, {"postcode", {110, 6}}, {"I", {119, 1}}, {"contact", {124, 30}},
        {"reference", {154, 30}}, {"vat", {204, 11}}, {"more", {215, 60}}, {"fax", {275, 30}}}};
// The ticket ends at 569, just ahead of the end mark.
inline const DistributorFile xsmtcti {571, "\r\n",
    {{"account", {0, 6}}, {"order", {6, 30}}, {"ready", {36, 8}}, {"date", {44, 8}}, {"notes", {52, 30}},
        {"customer", {87, 35}}, {"customer country", {200, 2}}, {"destination", {203, 35}},
        {"town", {273, 25}}, {"postcode", {298, 6}}, {"country", {316, 2}}, {"carrier text", {319, 35}},
        {"contact", {354, 35}}, {"telephone", {389, 20}}, {"service", {409, 5}}, {"I", {414, 1}},
        {"rows", {419, 3}}, {"fax", {432, 20}}, {"mail", {452, 60}}, {"ticket", {554, 15}}}};
// A note and its rest adjoin, 159 and 35 making 194, and so do the second pair, 201 and 28 making
// 229: 40 places each. Read by name, the first part loses the blanks at its end, so joining the
// two can close up a gap between words.
inline const DistributorFile xsmtcri {511, "\r\n",
    {{"account", {0, 6}}, {"order", {6, 30}}, {"row", {36, 5}}, {"article", {41, 16}},
        {"service code", {61, 15}}, {"suppliers code", {76, 15}}, {"quantity", {91, 11}}, {"date", {102, 8}},
        {"I", {125, 1}}, {"note", {159, 35}}, {"rest of note", {194, 5}}, {"second note", {201, 28}},
        {"rest of second", {229, 12}}}};
