// The areas that the program is made of.
#pragma once

namespace norvo {

void install_areas();

}
