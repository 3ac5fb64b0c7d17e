// Articles whose codes a list writes without their blanks, or with blanks of its own. As new articles they
// would look the same. The first question reads all codes.
#pragma once

#include "norvo/cards/lost_digits.h"
#include "records/DBMG.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace norvo {

class SpacedCodes {
public:
    // The only one whose code is the line's but for blanks. It isn't sure where that calls it otherwise.
    // `last` is the newest record that may be meant.
    KnownCard find(RecordView<DBMG::Stored> line, std::int32_t last);

private:
    std::optional<std::multimap<std::string, std::string>> codes;  // by what is left without blanks
};

}
