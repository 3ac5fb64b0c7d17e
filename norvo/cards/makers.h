// How the card window finds what is particular to an archive.
#pragma once

#include "kt4/base/code.h"

#include <memory>
#include <span>

namespace norvo {

class CardLogic;
class Rules;

// Rules alone need no class.
struct ArchiveMaker {
    Code code;
    std::unique_ptr<CardLogic> (*make)();  // none: a plain CardLogic
    void (*rules)(CardLogic&, Rules&);     // after those of the logic; none: no others
};
void install_archives(std::span<const ArchiveMaker> makers);  // beside those installed, and before them
std::unique_ptr<CardLogic> get_extra_proc(Code archive);

}
