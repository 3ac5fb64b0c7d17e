// The elements of an electronic invoice, in the characters and figures that its schema takes. A value that
// the schema would refuse is written all the same, and its card and field are remembered for the person.
#pragma once

#include "kt4/base/date.h"
#include "norvo/exchange/xml_writer.h"
#include "rules/decimal.h"

#include <vector>

namespace norvo::fatturapa {

struct Doubt {
    int card = 0;       // of the list 'lfec'
    std::string which;  // its code or number
    int field = 0;      // of the list 'lfef'
    std::string value;

    bool operator==(const Doubt&) const = default;
};

class Writer : public XmlWriter {
public:
    void from_card(int card, std::string which = {});  // what follows comes from there

    void words(const char* name, std::string_view value, std::size_t most);  // cut to so many letters
    void code(const char* name, std::string_view value);     // without accents; none when blank
    void amount(const char* name, const rules::Dec& value);  // two decimals
    void exact(const char* name, const rules::Dec& value);   // more, when it has them
    void date(const char* name, DayNumber value);

    // A value that must have the shape which the schema gives this field.
    void checked(const char* name, std::string_view value, int field);
    void checked_if_any(const char* name, std::string_view value, int field);
    void doubt(int field, std::string value);

    std::vector<Doubt> doubts;

private:
    Doubt source;
};

}
