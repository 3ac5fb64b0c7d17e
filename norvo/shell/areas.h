// The areas that the program is made of.
#pragma once

#include "norvo/cards/command.h"

#include <vector>

namespace norvo {

void install_areas();
std::vector<Command> commands_of_areas();

}
