// Every archive with a card: its rules, or the class that knows it.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

std::span<const ArchiveMaker> archive_makers();

}
