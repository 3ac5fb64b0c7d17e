// What a room brings to the program. Each exports one of these, and the shell lists nothing but them.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

struct Area {
    std::span<const ArchiveMaker> archives;  // those that have rules beyond their keys
};

}
