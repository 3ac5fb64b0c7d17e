// Reads EDI files as the partners' programs do, by their own tables. It shares nothing with who writes them.
#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

// at counts from zero and includes the tag, so the first field behind a tag of three letters is at
// 3. Both numbers are bytes.
struct EdiField {
    const char* name;
    int at, width;
};

// The fields need not cover the record. In BGM the last one ends at 158 + 4 = 162 of 168 places,
// and the places between fields are simply not looked at.
struct EdiLayout {
    const char* tag;
    // Without the line end; read_edi() accepts no other length.
    std::size_t length;
    std::vector<EdiField> fields;
};

// Owns its line but only refers to its layout, so the vector of layouts must outlive the records.
// With const members and a reference a record can be copied but not assigned: a vector of them can
// grow, but not be sorted.
class EdiRecord {
public:
    // In the list of initializers the names mean the parameters, not the members. That matters for
    // tag, which is set before the member layout is bound.
    EdiRecord(const EdiLayout& layout, std::string line)
        : tag(layout.tag)
        , line(std::move(line))
        , layout(layout)
    {
    }

    // Without the blanks at its end.
    std::string operator[](std::string_view name) const
    {
        for (const EdiField& field : layout.fields) {
            if (field.name != name)
                continue;
            // The place lies inside the line because read_edi() has compared its length with the
            // layout. A record built by hand with a line shorter than at would make substr throw.
            const std::string text = line.substr(field.at, field.width);
            // In a field of blanks nothing is found, and npos + 1 is 0, so the result is an empty
            // string.
            return text.substr(0, text.find_last_not_of(' ') + 1);
        }
        // A misspelt name ends the test here instead of passing for an empty field.
        throw std::out_of_range(tag + " has no " + std::string(name));
    }

    const std::string tag;
    const std::string line;

private:
    const EdiLayout& layout;
};

// Throws what the partner would answer to a line that is too short, too long or unknown.
inline std::vector<EdiRecord> read_edi(const std::vector<EdiLayout>& layouts, const std::string& text)
{
    std::vector<EdiRecord> records;
    // The step to the next line stands at the end of the body. An empty text never enters the loop
    // and gives no records.
    for (std::size_t at = 0; at < text.size();) {
        // The last line needs its end as well; a text that stops without one is refused, not read
        // in part.
        const std::size_t end = text.find("\r\n", at);
        if (end == text.npos)
            throw std::runtime_error("the last line has no end");
        const std::string line = text.substr(at, end - at);
        const EdiLayout* known = nullptr;
        // The search doesn't stop at the first match, so the last fitting layout would win. The
        // tags of invoic() all differ and none begins another, so one at most fits.
        for (const EdiLayout& layout : layouts)
            if (line.starts_with(layout.tag))
                known = &layout;
        // The message gives the tag and the length that was found, such as "DET of 302" for a line
        // one byte short.
        if (!known || line.size() != known->length)
            throw std::runtime_error(line.substr(0, 3) + " of " + std::to_string(line.size()));
        // The record keeps a reference into the caller's vector, so layouts must not be a
        // temporary if the records are used later.
        records.emplace_back(*known, line);
        at = end + 2;
    }
    return records;
}

inline const std::vector<EdiLayout>& invoic()
{
    // Built at the first call and kept until the program ends, which keeps the references inside
    // the records valid. A name has its place per tag: vat is at 219 in NAS but at 51 in TAX.
    static const std::vector<EdiLayout> layouts {
        {"BGM", 168,
            {{"sender", 3, 35}, {"sender kind", 38, 2}, {"recipient", 56, 35}, {"recipient kind", 91, 2},
                {"message", 109, 6}, {"number", 115, 35}, {"date", 150, 8}, {"time", 158, 4}}},
        {"NAS", 676,
            {{"code", 3, 17}, {"kind", 20, 2}, {"name", 23, 40}, {"address", 93, 40}, {"town", 163, 35},
                {"province", 198, 2}, {"postcode", 207, 6}, {"country", 216, 2}, {"vat", 219, 14},
                {"office", 254, 14}, {"rea", 324, 10}, {"capital", 359, 24}, {"tax code", 394, 16},
                {"second vat", 429, 14}, {"telephone", 464, 25}, {"fax", 489, 20}, {"mail", 539, 40},
                {"register", 609, 34}, {"producer", 644, 16}, {"second producer", 660, 16}}},
        {"NAB", 305,
            {{"code", 3, 17}, {"kind", 20, 2}, {"name", 23, 70}, {"address", 93, 70}, {"town", 163, 35},
                {"province", 198, 2}, {"postcode", 207, 6}, {"country", 216, 2}}},
        {"NAI", 324,
            {{"code", 3, 17}, {"kind", 20, 2}, {"name", 23, 70}, {"address", 93, 70}, {"town", 163, 35},
                {"province", 198, 2}, {"postcode", 207, 6}, {"country", 216, 2}, {"vat", 219, 14},
                {"tax code", 289, 16}}},
        {"NAT", 305,
            {{"code", 3, 17}, {"kind", 20, 2}, {"name", 23, 70}, {"address", 93, 70}, {"town", 163, 35}}},
        {"FTX", 356, {{"currency", 3, 3}}},
        {"PAT", 198,
            {{"kind", 3, 3}, {"due", 6, 8}, {"from", 14, 1}, {"term", 17, 1}, {"period", 20, 1},
                {"periods", 23, 2}, {"amount", 26, 16}, {"currency", 42, 3}, {"terms", 52, 35},
                {"account", 87, 32}, {"bank", 122, 35}, {"means", 192, 2}, {"channel", 195, 2}}},
        {"DET", 303,
            {{"line", 3, 6}, {"barcode", 18, 16}, {"barcode kind", 53, 2}, {"our code", 91, 16},
                {"their code", 126, 16}, {"kind", 161, 3}, {"delivered", 164, 16}, {"unit", 180, 3},
                {"invoiced", 183, 16}, {"price", 221, 16}, {"price kind", 237, 6}, {"gross price", 243, 16},
                {"gross kind", 259, 6}, {"total", 265, 16}, {"currency", 281, 3}}},
        {"DES", 178, {{"text", 3, 40}}},
        {"RFN", 49, {{"kind", 3, 2}, {"invoice", 6, 12}}},
        {"TAX", 67, {{"kind", 3, 3}, {"text", 6, 35}, {"category", 41, 3}, {"rate", 44, 7}, {"vat", 51, 16}}},
        {"ALD", 76, {{"kind", 3, 3}, {"name", 6, 4}, {"code", 44, 4}, {"amount", 50, 16}, {"basis", 73, 3}}},
        {"NAD", 305,
            {{"code", 3, 17}, {"kind", 20, 2}, {"name", 23, 70}, {"address", 93, 70}, {"town", 163, 35},
                {"province", 198, 2}, {"postcode", 207, 6}, {"country", 216, 2}, {"note", 219, 35},
                {"note date", 254, 8}, {"order", 262, 35}, {"order date", 297, 8}}},
        {"FTT", 356, {{"kind", 3, 3}, {"text", 6, 350}}},
        {"IVA", 83,
            {{"kind", 3, 3}, {"text", 6, 35}, {"category", 41, 3}, {"rate", 44, 7}, {"taxable", 51, 16},
                {"vat", 67, 16}}},
        {"TMA", 217,
            {{"total", 3, 16}, {"vat", 19, 16}, {"taxable", 35, 16}, {"lines", 51, 16}, {"currency", 99, 3}}},
    };
    return layouts;
}
