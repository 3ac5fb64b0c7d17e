// What a story reads in the windows that it is shown.
#pragma once

#include "tests/drive/session.h"

namespace drive {

using platform::Shown;

const ShownWindow& front(const Look& look);
std::string all_text(const ShownWindow& window);  // everything that can be read in it

// "Saldo", "Contabilità/Saldo" in that group, "Saldo 2" the second of that name. None when there is none.
const Shown* field_named(const ShownWindow& window, const std::string& name);

}
