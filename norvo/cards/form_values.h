// The values of a form, by the ids of its fields. They work on the form's record, with or without a window.
#pragma once

#include "kt4/windows/window.h"
#include "rules/record.h"

#include <concepts>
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
    FormValues(Kt2Image values = {}, FMDesc* form = nullptr)
        : values(values)
        , form(form)
    {
    }
    virtual ~FormValues() = default;

    // As in a record; a field that the form lacks is a fault. What is set is shown.
    template <class Of, class Value> auto operator[](const TypedField<Of, Value>& field) const
    {
        return stored::As<Value>::read(place(field));
    }
    template <class Of> bool operator[](const Bit<Of>& bit) const
    {
        return (stored::word(place(bit.word)) & bit.mask) != 0;
    }
    template <class Of, class Value> void set(const TypedField<Of, Value>& field, stored::Given<Value> given)
    {
        stored::As<Value>::write(place(field), given);
        show(field);
    }
    template <class Of> void set(const Bit<Of>& bit, bool on = true)
    {
        stored::put_bits(place(bit.word), bit.mask, on);
        show(bit.word);
    }
    void clear(FieldId field);

    // For code that serves fields of any type.
    std::string text(FieldId field) const;  // UTF-8, without the blanks around it
    void set_text(FieldId field, std::string_view text);
    // The bytes of a figure or a date are no text: take its value, card[FIELD].
    template <class Of, class Value>
    requires(!std::same_as<Value, std::string>) std::string text(const TypedField<Of, Value>&)
    const = delete;
    template <class Of, class Value>
    requires(!std::same_as<Value, std::string>) void set_text(const TypedField<Of, Value>&, std::string_view)
        = delete;
    std::int64_t number(FieldId field) const;  // integers, lists, yes and no, dates
    void set_number(FieldId field, std::int64_t number);
    std::span<std::byte> value(
        FieldId field) const;  // as stored, none where the form lacks it; show() a change
    virtual void show(FieldId field);
    bool blank(FieldId field) const;
    template <class Of> bool blank(const TypedField<Of, rules::LireEuro>& field) const
    {
        return !has(field) || (*this)[field] == rules::LireEuro();  // a zero may have decimals
    }
    bool has(FieldId field) const;

    Kt2Image values;  // the form's record
    FMDesc* form;     // none without a window

private:
    std::span<std::byte> place(FieldId field) const;
};

}
