// The values of a form, by the ids of its fields. They work on the form's record, with or without a window.
#pragma once

#include "kt4/base/field.h"
#include "kt4/windows/window.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

// A field by its four characters, or as records/XXXX.h names it.
struct FieldId {
    Code code;
    constexpr FieldId(Code code)
        : code(code)
    {
    }
    constexpr FieldId(const Field& field)
        : code(field.id)
    {
    }
    constexpr operator Code() const { return code; }
};

// What a field with yes and no holds.
inline constexpr int no = 1;
inline constexpr int yes = 2;

class FormValues {
public:
    std::string text(FieldId field) const;  // UTF-8, without the blanks around it
    void set_text(FieldId field, std::string_view text);
    std::int64_t number(FieldId field) const;  // integers, lists, yes and no, dates
    void set_number(FieldId field, std::int64_t number);
    std::span<std::byte> value(FieldId field) const;  // as stored; show() it after a change
    void show(FieldId field);
    bool blank(FieldId field) const;
    bool has(FieldId field) const;

    Kt2Image values;         // the form's record
    FMDesc* form = nullptr;  // none without a window
};

}
