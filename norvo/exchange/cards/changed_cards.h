// Customers, articles and tables that were added, changed or deleted on the other side, as leaving_changes.h
// writes them there.
#pragma once

#include "norvo/exchange/cards/card_text.h"

namespace norvo {

// A person's rights hold for each archive that the file names; never are users, companies or settings taken.
std::unique_ptr<CardText> import_automatico(const CardTextWish& wish);
bool begins_change(std::string_view line);  // as the first one of such a file does

}
