#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area partners_area();
// Some partners get a file of their own whenever a person exports that archive as text.
void export_to_partners(Code archive);

}
