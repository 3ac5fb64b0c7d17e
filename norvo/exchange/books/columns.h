// The columns of an exported table: an array of stated size, each with its name and the field that it is
// written from.
//
//     inline constexpr std::array<ExportColumn<TBZO::Stored>, 3> zones {{
//         {"@numrec", count},
//         {"Codice", TBZO::ZOCD},
//         {"code_Azienda", company},
//     }};
//
// A field's type alone says how it is written: texts as they are, amounts as decimals in quotes, of a pair
// the euro, yes and set bits as 1. Where it isn't as simple, a way stands around the field
// (`less_one(TBUT::UTrg)`), or a rule in its place:
//
//     {"Tipo", [](JsonRow& out, const Exported<DBCF::Stored>& party) {
//         out.dump_field_bin(party[DBCF::CFCD].starts_with('C') ? 1 : 2); }}
//
// A column too few or too many, a field of another archive or one without a written form doesn't compile.
// Names take the table's before them; one with a dot or an @ stands as it is.
//
// Where more than one record stands behind a row, or figures that are worked out first, `Of` is a struct of
// them:
//
//     struct Line { RecordView<DBRN::Stored> row; rules::Dec amount; };
//     inline constexpr std::array<ExportColumn<Line>, 2> lines {{
//         {"Importo", value<&Line::amount>},
//         {"Descrizione", of<&Line::row>(DBRN::description)},
//     }};
//
// The fields of a record that such a struct calls its `head` stand as they are, without `of`.
#pragma once

#include "database/filed.h"
#include "rules/row_quantity.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

namespace norvo::books {

class Export;
class JsonRow;

// ---- What a rule is given

template <class Of>
concept StoredRecord = requires
{
    Of::length;
    Of::texts;
};
template <class Of> struct SourceType {
    using Type = const Of&;
};
template <StoredRecord Of> struct SourceType<Of> {
    using Type = RecordView<Of>;
};
template <class Of> using SourceOf = typename SourceType<Of>::Type;
template <class Of>
concept HasHead = requires(const Of& source)
{
    source.head.bytes();
};

template <class Of> struct Exported {
    SourceOf<Of> source;  // a view of the record, or the struct
    Export& run;          // whose company it is, and what earlier tables gathered
    int number;           // of the head record in its file, or of the row among those written; from 1

    auto operator[](const auto& field) const { return record()[field]; }
    // A text as it goes out, in the program's own characters; [] gives UTF-8.
    std::string_view characters(const auto& field) const { return record().characters(field); }
    const auto* operator->() const { return &source; }

private:
    const auto& record() const
    {
        if constexpr (HasHead<Of>)
            return source.head;
        else
            return source;
    }
};

// ---- Ways to write a field

// One or two fields of `Of`, and how they are written.
template <class Of> struct Way {
    using Write
        = void (*)(JsonRow& out, stored::ConstPlace first, stored::ConstPlace second, std::uint32_t mask);
    Write write;
    Field first;
    Field second = {};
    std::uint32_t mask = 0;
};

namespace written {
using Place = stored::ConstPlace;
void text(JsonRow& out, Place place, Place, std::uint32_t);
void number(JsonRow& out, Place place, Place, std::uint32_t);
void date(JsonRow& out, Place place, Place, std::uint32_t);
void time(JsonRow& out, Place place, Place, std::uint32_t);
void yes(JsonRow& out, Place place, Place, std::uint32_t);  // 2 gives 1, all else 0
void decimal(JsonRow& out, Place place, Place, std::uint32_t);
void euro(JsonRow& out, Place place, Place, std::uint32_t);
void bit(JsonRow& out, Place place, Place, std::uint32_t mask);
void two_lines(JsonRow& out, Place first, Place second, std::uint32_t);
void less_one(JsonRow& out, Place place, Place, std::uint32_t);
void list_number(JsonRow& out, Place place, Place, std::uint32_t);
void currency(JsonRow& out, Place place, Place, std::uint32_t);
void rate(JsonRow& out, Place place, Place, std::uint32_t);
void country(JsonRow& out, Place place, Place, std::uint32_t);
void eu_country(JsonRow& out, Place place, Place, std::uint32_t);
void eu_country_of_goods(JsonRow& out, Place place, Place, std::uint32_t);

template <class Value> inline constexpr auto by_type = nullptr;
template <> inline constexpr auto by_type<std::string> = text;
template <> inline constexpr auto by_type<std::int32_t> = number;
template <> inline constexpr auto by_type<holds::Bits> = number;
template <> inline constexpr auto by_type<holds::Date> = date;
template <> inline constexpr auto by_type<bool> = yes;
template <> inline constexpr auto by_type<rules::Dec> = decimal;
template <> inline constexpr auto by_type<rules::RowQuantity> = decimal;
template <> inline constexpr auto by_type<rules::LireEuro> = euro;
}

template <class Value>
concept Written = !std::same_as<decltype(written::by_type<Value>), const std::nullptr_t>;

template <class Of, Written Value> constexpr Way<Of> way(const TypedField<Of, Value>& field)
{
    return {written::by_type<Value>, field};
}
template <class Of> constexpr Way<Of> way(const Bit<Of>& bit)
{
    return {written::bit, bit.word, {}, bit.mask};
}
template <class Of> constexpr Way<Of> way(const Way<Of>& way)
{
    return way;
}

template <class Of> using Number = TypedField<Of, std::int32_t>;
template <class Of> using Text = TypedField<Of, std::string>;

// Two lines of one name, joined by a blank.
template <class Of> constexpr Way<Of> two_lines(const Text<Of>& first, const Text<Of>& second)
{
    return {written::two_lines, first, second};
}
// A place in a list, from 1, is counted from 0; none stays 0.
template <class Of> constexpr Way<Of> less_one(const Number<Of>& field)
{
    return {written::less_one, field};
}
// Yes and no where they are kept as the entries of a list.
template <class Of> constexpr Way<Of> yes(const Number<Of>& field)
{
    return {written::yes, field};
}
// Eight digits; none is an empty text.
template <class Of> constexpr Way<Of> list_number(const Number<Of>& field)
{
    return {written::list_number, field};
}
template <class Of> constexpr Way<Of> time(const Number<Of>& field)
{
    return {written::time, field};
}
template <class Of> constexpr Way<Of> currency(const Text<Of>& field)  // blank is the euro
{
    return {written::currency, field};
}
template <class Of> constexpr Way<Of> rate(const TypedField<Of, rules::Dec>& field)  // none is 1
{
    return {written::rate, field};
}
// By the receiver's numbers; see country_numbers.h.
template <class Of> constexpr Way<Of> country(const Number<Of>& field)
{
    return {written::country, field};
}
template <class Of> constexpr Way<Of> eu_country(const Number<Of>& field)
{
    return {written::eu_country, field};
}
template <class Of> constexpr Way<Of> eu_country_of_goods(const Number<Of>& field)
{
    return {written::eu_country_of_goods, field};
}

// A field of a group within the record: within(DBOR::advance[0], DBOR::Advance::date).
template <class Of, class Group, class Value>
constexpr TypedField<Of, Value> within(
    const TypedField<Of, holds::Part<Group>>& group, const TypedField<Group, Value>& field)
{
    return {{field.id, static_cast<std::uint16_t>(group.offset + field.offset), field.length, field.type}};
}

// A field of a record that is a member of the struct `Of`.
template <class Of> struct MemberWay {
    stored::ConstPlace (*record)(const Of& source);
    Way<void> way;
};
template <class> struct ClassOfMember;
template <class Of, class Value> struct ClassOfMember<Value Of::*> {
    using Type = Of;
};
template <auto member> using OwnerOf = typename ClassOfMember<decltype(member)>::Type;

template <class Of> RecordView<Of> view_of(const Way<Of>& way);

template <auto member, class Column> constexpr MemberWay<OwnerOf<member>> of(const Column& column)
{
    using Owner = OwnerOf<member>;
    const auto found = way(column);
    using Record = std::remove_cvref_t<decltype(std::declval<const Owner&>().*member)>;
    static_assert(
        std::constructible_from<decltype(view_of(found)), const Record&>, "a field of another archive");
    return {[](const Owner& source) { return stored::ConstPlace((source.*member).bytes()); },
        {found.write, found.first, found.second, found.mask}};
}

// ---- Columns

template <class Of> class ExportColumn {
public:
    using Rule = void (*)(JsonRow& out, const Exported<Of>& from);

    template <Written Value>
    constexpr ExportColumn(const char* name, const TypedField<Of, Value>& field)
        : ExportColumn(name, way(field))
    {
    }
    constexpr ExportColumn(const char* name, const Bit<Of>& bit)
        : ExportColumn(name, way(bit))
    {
    }
    constexpr ExportColumn(const char* name, const Way<Of>& way)
        : name(name)
        , field {way.write, way.first, way.second, way.mask}
    {
    }
    constexpr ExportColumn(const char* name, const MemberWay<Of>& member)
        : name(name)
        , field(member.way)
        , record(member.record)
    {
    }
    template <class Column>
    requires HasHead<Of> && requires(const Column& column) { way(column); }
    constexpr ExportColumn(const char* name, const Column& column)
        : ExportColumn(name, of<&Of::head>(column))
    {
    }
    constexpr ExportColumn(const char* name, Rule rule)
        : name(name)
        , rule(rule)
    {
    }

    void write(JsonRow& out, const Exported<Of>& from) const
    {
        if (rule)
            return rule(out, from);
        stored::ConstPlace bytes;
        if constexpr (StoredRecord<Of>)
            bytes = from.source.bytes();
        else
            bytes = record(from.source);
        field.write(out, field.first.in(bytes), field.second.in(bytes), field.mask);
    }

    const char* name;

private:
    Way<void> field {};
    stored::ConstPlace (*record)(const Of& source) = nullptr;
    Rule rule = nullptr;
};

// The same columns and one more.
template <class Of, std::size_t count>
constexpr std::array<ExportColumn<Of>, count + 1> with(
    const std::array<ExportColumn<Of>, count>& columns, const std::type_identity_t<ExportColumn<Of>>& last)
{
    return [&]<std::size_t... i>(std::index_sequence<i...>)
    {
        return std::array<ExportColumn<Of>, count + 1> {{columns[i]..., last}};
    }
    (std::make_index_sequence<count>());
}

// ---- Rules that many tables share

template <class Of>
void count(JsonRow& out, const Exported<Of>& from);  // "@numrec", and rows that are counted
template <class Of> void company(JsonRow& out, const Exported<Of>& from);  // its code; null in a shared table
template <class Of> void company_in_turn(JsonRow& out, const Exported<Of>& from);  // its code in any table
template <class Of> void notes(JsonRow& out, const Exported<Of>& from);            // of the record
template <auto member> void notes_of(JsonRow& out, const Exported<OwnerOf<member>>& from);
template <class Of> void empty(JsonRow& out, const Exported<Of>& from);
template <class Of> void euro(JsonRow& out, const Exported<Of>& from);  // "EUR"
template <int number, class Of> void constant(JsonRow& out, const Exported<Of>& from);
template <auto member> void value(JsonRow& out, const Exported<OwnerOf<member>>& from);  // of a struct
// Rows made of the fields of a series: the n-th of each, with a source {record, n} for every row.
//     {"Intervallo", nth<TBPG::CPI>}
template <class Of> struct Nth {
    RecordView<Of> record;
    std::size_t n;  // from 0
};
template <const auto& fields, class Of> void nth(JsonRow& out, const Exported<Nth<Of>>& from);

// ---- Names

// The header's part of a table: the names of its columns, and those of the rows within them.
//     Names {"QX_AccordiQuadro", agreements, {{"@rows", {"QX_RigheAccordiQuadro", agreement_rows}}}}
struct NestedNames;
struct Names {
    template <class Of, std::size_t count>
    Names(std::string_view table, const std::array<ExportColumn<Of>, count>& columns,
        std::vector<NestedNames> nested = {})
        : table(table)
        , nested(std::move(nested))
    {
        for (const ExportColumn<Of>& column : columns)
            add(column.name);
    }
    void add(std::string_view column);
    std::string json() const;  // the lines from "column_names" on

    std::string table;
    std::vector<std::string> columns;
    std::vector<NestedNames> nested;
};
struct NestedNames {
    std::string id;  // "@rows"
    Names names;
};

}
