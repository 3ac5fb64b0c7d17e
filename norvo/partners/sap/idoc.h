// SAP's flat files: each IDoc is a control record and the segments of one card, a line for each.
#pragma once

#include "norvo/exchange/fixed_record.h"
#include "norvo/session/firm_settings.h"

namespace norvo::sap {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;

// What the two kinds of IDoc call themselves.
struct IdocKind {
    std::string_view type, message, sender_port;
};

// The partners whom EXCHANGE.CNF names.
struct IdocPartners {
    std::string sender;
    std::string receiver_port;
};

class Idoc {
public:
    // Of this moment.
    Idoc(const IdocKind& kind, const IdocPartners& partners);

    static Line segment(std::string_view name, std::size_t length);
    // What SAP can't read becomes a blank.
    void add(const Line& segment);

    bool is_sound() const { return sound; }  // every figure had its room
    const std::string& text() const { return lines; }

private:
    std::string lines;
    bool sound = true;
};

}
