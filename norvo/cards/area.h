// What a room brings to the program. Each exports one of these, and the shell lists nothing but them.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/cards/command.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

struct Area {
    std::span<const ArchiveMaker> archives;  // those that have rules beyond their keys
    std::span<const Command> commands;       // its panels, as panel<Class>(), and other lines of the menus
    std::span<const ListMaker> lists;        // those whose lists and lookups are more than plain
    std::span<const CardFile> files;         // that cards leave as, for partners
};

}
