// Records whose fields know their archive and their type: a field of another archive, or a price read as a
// date, doesn't compile. The fields come from the generated headers records/XXXX.h.
//
//   Record<DBRI::Stored> row;
//   row.set(DBRI::RIQT, 7);
//   const LireEuro net = amount_of(row[DBRI::RIQT], row[DBRI::RIPU]);
//
// Texts go in and come out as UTF-8, without the blanks that fill the field.
#pragma once

#include "kt4/base/field.h"
#include "rules/decimal.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

// ---- Fields

// What a field can hold beside std::string, std::int32_t, bool (yes and no), rules::Dec and rules::LireEuro.
namespace holds {
struct Date;                      // a DayNumber
struct Bits;                      // a word whose bits have names
struct Bytes;                     // no value that we know
template <class Of> struct Part;  // a group of fields: a record within the record
}

// `Of` says whose field it is: it has the record's `length`, and `texts` where a blank record has blanks.
template <class Of, class Value> struct TypedField : Field {
};

// A yes or no kept in bits of a number; true when any of them is set.
template <class Of> struct Bit {
    Field word;
    std::uint32_t mask = 0;
};

struct Extent {
    std::uint16_t offset;
    std::uint16_t length;
};

// ---- Values and their stored forms

namespace stored {

using Place = std::span<std::byte>;
using ConstPlace = std::span<const std::byte>;

[[noreturn]] void outside_record();
std::string_view characters(ConstPlace place);  // the program's own, without the filling
std::string text(ConstPlace place);
void put_text(Place place, std::string_view text);              // what doesn't fit is cut
void put_characters(Place place, std::string_view characters);  // the program's own
std::int32_t number(ConstPlace place);
std::uint32_t word(ConstPlace place);
void put_number(Place place, std::int64_t number);  // held at the largest that fits
void put_word(Place place, std::uint32_t word);
void put_bits(Place place, std::uint32_t mask, bool on);
void put_bytes(Place place, ConstPlace bytes);
void blank(Place record, std::span<const Extent> texts);
bool is_blank(ConstPlace place, std::uint16_t item_type);
inline bool is_blank(const Field& field, ConstPlace record)
{
    return is_blank(field.in(record), field.type);
}

// A whole number or a named value; never a figure with decimals or a yes.
struct Number {
    template <class T>
    requires(std::is_enum_v<T> || (std::integral<T> && !std::same_as<T, bool>)) constexpr Number(T number)
        : value(static_cast<std::int64_t>(number))
    {
    }
    std::int64_t value;
};

// `Given` is what a field of this kind takes.
template <class Value> struct As;

template <> struct As<std::string> {
    using Given = std::string_view;
    static std::string read(ConstPlace place) { return text(place); }
    static void write(Place place, Given value) { put_text(place, value); }
};
template <> struct As<std::int32_t> {
    using Given = Number;
    static std::int32_t read(ConstPlace place) { return number(place); }
    static void write(Place place, Given number) { put_number(place, number.value); }
};
template <> struct As<holds::Date> {
    using Given = std::uint16_t;
    static std::uint16_t read(ConstPlace place) { return static_cast<std::uint16_t>(word(place)); }
    static void write(Place place, Given day) { put_word(place, day); }
};
template <> struct As<holds::Bits> {
    using Given = std::uint32_t;
    static std::uint32_t read(ConstPlace place) { return word(place); }
    static void write(Place place, Given bits) { put_word(place, bits); }
};
template <> struct As<bool> {
    using Given = bool;
    static constexpr int no = 1;
    static constexpr int yes = 2;
    static bool read(ConstPlace place) { return number(place) == yes; }
    static void write(Place place, Given answer) { put_number(place, answer ? yes : no); }
};
template <> struct As<rules::Dec> {
    using Given = const rules::Dec&;
    static rules::Dec read(ConstPlace place) { return place; }
    static void write(Place place, Given value) { value.store(place); }
};
template <> struct As<rules::LireEuro> {
    using Given = const rules::LireEuro&;
    static rules::LireEuro read(ConstPlace place) { return place; }
    static void write(Place place, Given value)
    {
        value.lire.store(place.first(place.size() / 2));
        value.euro.store(place.subspan(place.size() / 2));
    }
};
template <> struct As<holds::Bytes> {
    using Given = ConstPlace;
    static ConstPlace read(ConstPlace place) { return place; }
    static void write(Place place, Given bytes) { put_bytes(place, bytes); }
};

template <class Value> using Given = typename As<Value>::Given;

}

// ---- Records

template <class Of, class Storage> class BasicRecord;

// Holds its own bytes, and begins blank.
template <class Of> using Record = BasicRecord<Of, std::array<std::byte, Of::length>>;
// Over the bytes of another: to read them, and to change them too. A field beyond their end is a fault.
template <class Of> using RecordView = BasicRecord<Of, stored::ConstPlace>;
template <class Of> using RecordRef = BasicRecord<Of, stored::Place>;

// Fields that every card begins with, and every row that is as long.
struct AnyCard;
template <class Owner, class Of>
concept FieldOf = std::same_as<Owner, Of> ||(std::same_as<Owner, AnyCard>&& Of::has_card_header);

template <class Of, class Storage> class BasicRecord {
    static constexpr bool reads_only = std::same_as<Storage, stored::ConstPlace>;
    static constexpr bool owns = !reads_only && !std::same_as<Storage, stored::Place>;

public:
    BasicRecord() requires owns { clear(); }
    // A copy of these bytes; where they end early the rest is blank.
    explicit BasicRecord(stored::ConstPlace from) requires owns
    {
        clear();
        std::copy_n(from.begin(), std::min(from.size(), storage.size()), storage.begin());
    }
    explicit BasicRecord(Storage over) requires(!owns)
        : storage(over)
    {
    }
    template <class Other>
    requires reads_only BasicRecord(const BasicRecord<Of, Other>& record)
        : storage(record.bytes())
    {
    }
    template <std::size_t length>
    requires(!owns && !reads_only) BasicRecord(BasicRecord<Of, std::array<std::byte, length>>& record)
        : storage(record.bytes())
    {
    }

    template <FieldOf<Of> Owner, class Value> auto operator[](const TypedField<Owner, Value>& field) const
    {
        return stored::As<Value>::read(within(bytes(), field));
    }
    template <FieldOf<Of> Owner> bool operator[](const Bit<Owner>& bit) const
    {
        return (stored::word(within(bytes(), bit.word)) & bit.mask) != 0;
    }
    // A group of fields; it can be changed where the record can.
    template <class Group> auto operator[](const TypedField<Of, holds::Part<Group>>& part) const
    {
        return BasicRecord<Group, decltype(bytes())>(within(bytes(), part));
    }
    template <class Group> auto operator[](const TypedField<Of, holds::Part<Group>>& part)
    {
        return BasicRecord<Group, decltype(bytes())>(within(bytes(), part));
    }

    template <FieldOf<Of> Owner, class Value>
    BasicRecord& set(const TypedField<Owner, Value>& field, stored::Given<Value> value)
    {
        stored::As<Value>::write(within(bytes(), field), value);
        return *this;
    }
    template <FieldOf<Of> Owner> BasicRecord& set(const Bit<Owner>& bit, bool on = true)
    {
        stored::put_bits(within(bytes(), bit.word), bit.mask, on);
        return *this;
    }
    // Exact: nothing is rounded.
    BasicRecord& add(const TypedField<Of, rules::Dec>& field, const rules::Dec& more)
    {
        return set(field, (*this)[field] + more);
    }
    BasicRecord& add(const TypedField<Of, rules::LireEuro>& field, const rules::LireEuro& more)
    {
        const rules::LireEuro before = (*this)[field];
        return set(field, {before.lire + more.lire, before.euro + more.euro});
    }
    template <class Other> void assign(const BasicRecord<Of, Other>& other)
    {
        stored::put_bytes(bytes(), other.bytes());
    }
    void clear() { stored::blank(bytes(), Of::texts); }

    // No text, no date, or a figure of 0.
    template <class Value> bool blank(const TypedField<Of, Value>& field) const
    {
        if constexpr (std::same_as<Value, rules::LireEuro>)
            return (*this)[field] == rules::LireEuro();
        else
            return stored::is_blank(within(bytes(), field), field.type);
    }
    // Somebody has said no: a yes or no that was left blank is neither.
    template <FieldOf<Of> Owner> bool denies(const TypedField<Owner, bool>& field) const
    {
        return stored::number(within(bytes(), field)) == stored::As<bool>::no;
    }
    // A text in the program's own characters, without a copy.
    std::string_view characters(const TypedField<Of, std::string>& field) const
    {
        return stored::characters(within(bytes(), field));
    }
    bool operator==(const BasicRecord& other) const { return std::ranges::equal(bytes(), other.bytes()); }

    // For the calls that take a record as bytes.
    auto bytes() const { return std::conditional_t<owns, stored::ConstPlace, Storage>(storage); }
    auto bytes() { return std::conditional_t<owns, stored::Place, Storage>(storage); }
    operator stored::ConstPlace() const { return bytes(); }
    operator stored::Place() requires(!reads_only) { return bytes(); }

private:
    template <class Byte> static std::span<Byte> within(std::span<Byte> record, const Field& field)
    {
        if (std::size_t {field.offset} + field.length > record.size())
            stored::outside_record();
        return {record.data() + field.offset, field.length};
    }

    Storage storage;
};

namespace any_card {
inline constexpr TypedField<AnyCard, std::int32_t> number {{0, 0, 4}};  // the database gives it
inline constexpr Bit<AnyCard> has_notes {{0, 10, 2}, 0x8000};
inline constexpr Bit<AnyCard> deleted {{0, 10, 2}, 0x4000};  // but others still need it
}

// ---- Keys

// What the records of one key begin with, as the database takes it.
template <class Of> struct KeyValue {
    int number = 1;  // of the key
    std::string value;

    stored::ConstPlace bytes() const { return std::as_bytes(std::span(value)); }
};

// DBRN::by_account("0101", day) is a value of that key; it may stop after any field.
template <class Of, class... Values> struct TypedKey {
    int number = 1;
    std::array<std::uint16_t, sizeof...(Values)> lengths;

    // Each text is whole: "C1" doesn't find "C10".
    template <class... Given> KeyValue<Of> operator()(const Given&... given) const
    {
        KeyValue<Of> key {number, {}};
        if constexpr (sizeof...(Given) > 0)
            append<Values...>(key.value, lengths.data(), given...);
        return key;
    }
    // The last text is only a beginning: "C1" finds "C10" too.
    template <class... Given> KeyValue<Of> beginning(const Given&... given) const
    {
        KeyValue<Of> key = (*this)(given...);
        const std::size_t last = key.value.size() - lengths[sizeof...(Given) - 1];
        key.value.resize(last + stored::characters(key.bytes().subspan(last)).size());
        return key;
    }
    operator KeyValue<Of>() const { return {number, {}}; }

private:
    template <class Value, class... Rest, class... More>
    static void append(
        std::string& key, const std::uint16_t* length, stored::Given<Value> value, const More&... more)
    {
        key.resize(key.size() + *length);
        stored::As<Value>::write(std::as_writable_bytes(std::span(key)).last(*length), value);
        if constexpr (sizeof...(More) > 0)
            append<Rest...>(key, length + 1, more...);
    }
};
