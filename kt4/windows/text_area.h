// A text of many lines that a person writes: it breaks between words at the object's edge, and where he
// presses Return. In a descriptor it is a text with a `user_length`, the most letters, but without
// `user_data`.
#pragma once

#include "kt4/windows/object.h"

#include <string>
#include <string_view>

// UTF-8, with '\n' between paragraphs.
void WMSetAreaText(WMRecord* record, Code object, std::string_view text);
std::string WMGetAreaText(WMRecord* record, Code object);
void WMLockArea(WMRecord* record, Code object);  // it can still be read and copied

namespace windows {
std::unique_ptr<Object> make_text_area(WMRecord&, const forms::WindowObject&, const forms::TextData&);
}
