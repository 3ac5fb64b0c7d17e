// A few single fields with their titles, for dialogs whose answers are no record: Tab goes through them and
// on to the next object. In a descriptor the group is an object of the type `edits`; the window's procedure
// gives it its fields at `open_layout`.
#pragma once

#include "kt4/forms/edit_field.h"
#include "kt4/windows/object.h"

#include <functional>
#include <string>
#include <vector>

// How a value lies in the window's data.
enum class EditLayout { padded, zero_ended, counted, integer };

struct EditEntry {
    Code id = 0;
    forms::LayoutRect place = {};  // both in the group
    std::string title = {};
    forms::LayoutRect title_place = {};
    platform::Align title_align = platform::Align::left;
    int most_letters = 0;
    EditLayout layout = EditLayout::padded;
    int length = 0;                               // of its value in the window's data
    std::function<bool(char)> takes_letter = {};  // none: any
    bool masked = false;
    bool return_is_tab = false;
    bool editable = true;
    bool hidden = false;
};

// The values lie one after the other from `user_data` on: they are read when the window opens and at `set`,
// follow what is typed, and are emptied by `extra_set`.
void WMSetEditFields(
    WMRecord* record, Code object, std::vector<EditEntry> fields, int user_data = forms::no_user_data);
// A field by its place, from 0, or by its id. None when there is no such.
EDFField* WMEditGet(WMRecord* record, Code object, Code field);

// The parameter of these is a field, from 1. When the caret leaves the group the procedure hears `action`
// with the field from 0, and as data whether its text was changed.
namespace edit_message {
// To the group
inline constexpr WMMessage text_length {1024};  // data: the address of an std::int32_t
inline constexpr WMMessage type_text {1025};    // data: the address of the letters; ends at the first refused
inline constexpr WMMessage freeze {1026};       // data 0 frees it
// To the window's procedure
inline constexpr WMMessage entered {82};
inline constexpr WMMessage selection_ended {84};
inline constexpr WMMessage selection_began {85};
inline constexpr WMMessage text_changed {86};
inline constexpr WMMessage caret_moved {87};  // data: where the selection begins
}

namespace windows {
std::unique_ptr<Object> make_edit_group(WMRecord&, const forms::WindowObject&);
}
