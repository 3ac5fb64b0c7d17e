// The goods that went to a customer or came from a supplier, in the year in view.
#pragma once

#include <string_view>

namespace norvo {

void cfscheda_from_form(std::string_view party);  // straight to the viewer

}
