// The bar codes of labels and other prints, as filled rectangles: EAN-13, or Code 39 where the company's
// label settings say so and for codes that are no EAN-13.
#pragma once

#include "kt4/base/record.h"
#include "kt4/platform/page.h"

namespace norvo {

// `picture` is the id of the record's field that holds the code. Where it names none, the label settings say
// which of an article's codes it is.
void BarCodeProc(platform::Page& page, const Kt2Image& record, std::int32_t picture, const Rect& place);

// A '1' for each black module, a '0' for each white one.
std::string ean13_modules(
    std::string_view code);  // what is no digit counts as 0; the check digit is as given
std::string code39_modules(std::string_view code);  // with start and stop; empty when a character has no bars

}
