/*
 * Reads a seed or template into entries: records in the bytes of their archives, together with
 * their rows and the place where they were written. The file that a seed builds on is read first,
 * so that later lines can add to its entries. Each name in a line is looked up as a field, then as
 * a bit of a field, and the kind of the field decides how its value is stored. Archives are read
 * on first use and shared by records and rows.
 */
#include "tools/templates/seed.h"

#include "kt4/base/check.h"
#include "rules/money.h"
#include "rules/record.h"
#include "tools/compiler/archive.h"
#include "tools/compiler/dictionary.h"

#include <algorithm>
#include <filesystem>
#include <map>

namespace seeds {

namespace fs = std::filesystem;
using compiler::Archive;
using compiler::Kind;
using compiler::Node;

namespace {

using Bytes = std::vector<std::byte>;

stored::Place place_of(const compiler::Field& field, Bytes& record)
{
    return std::span(record).subspan(
        static_cast<std::size_t>(field.place), static_cast<std::size_t>(field.type.length));
}

Bytes blank_record(const Archive& archive)
{
    Bytes record(static_cast<std::size_t>(archive.length));
    for (const compiler::Field& field : archive.fields)
        if (item_type_of(field.type) == item_type::text)
            stored::put_text(place_of(field, record), "");
    return record;
}

// Euro are written; the lire follow.
void write_pair(const compiler::Field& field, const Node& value, stored::Place place)
{
    // Digits, minus and comma are let through, so '1.234,50' is refused for its point instead of
    // being read as some other amount.
    if (value.text().find_first_not_of("-0123456789,") != std::string::npos)
        value.refuse("'" + value.text() + "' is no amount; write it as in '1234,50'");
    const rules::Dec euro = rules::Dec::typed(value.text()).widened(2);
    // Prices keep two decimals in lire and other amounts none, while the euro side has two in both
    // cases.
    const int lire_decimals = field.type.kind == Kind::price ? 2 : 0;
    stored::As<rules::LireEuro>::write(place, {rules::to_lire(euro, lire_decimals), euro});
}

// Bits are written by their own name with yes or no, without naming the field that holds them. The
// first field with such a bit is taken, its other bits aren't part of the mask, and false means
// that no field has one.
bool write_bit(const Archive& archive, const Node& name, const Node& value, Bytes& record)
{
    for (const compiler::Field& field : archive.fields)
        for (const auto& [bit, mask] : field.bits)
            if (bit == name.text()) {
                stored::put_bits(place_of(field, record), static_cast<std::uint32_t>(mask), value.yes());
                return true;
            }
    return false;
}

class Reader {
public:
    explicit Reader(std::string folder)
        : data(std::move(folder))
    {
        for (const std::string& file : compiler::source_files(data, "common"))
            lists.read(compiler::read_source(data, file));
    }

    void read(const fs::path& file)
    {
        // read_source() puts the data folder in front of what it gets, so a seed that lies
        // elsewhere is named by its path from there.
        const Node source = compiler::read_source(data, fs::relative(file, data));
        source.allow({"builds on", "records"});
        if (const Node other = source.find("builds on")) {
            // 'builds on: base' in demo.yaml means the base.yaml next to it, or else the one in
            // the templates folder. So a seed can build on another seed as well as on a template.
            const fs::path beside = file.parent_path() / (other.text() + ".yaml");
            read(fs::exists(beside) ? beside : fs::path(data) / "templates" / beside.filename());
        }
        for (const auto& [code, lines] : source["records"].pairs()) {
            // A map instead of a list adds to the first entry of its archive, even where the
            // archive has keys, and begins one if there is none. In a list each line is an entry
            // of its own, unless the archive has no keys.
            const Archive& of = archive(code, code.code());
            if (lines.is_map())
                fill(first_entry(of, lines), of, lines);
            else
                for (const Node& line : lines.list())
                    fill(of.keys.empty() ? first_entry(of, line) : new_entry(of, line), of, line);
        }
    }

    std::vector<Entry> entries;

private:
    // The code is passed beside the node because rows name their archive through the description
    // of the outer one; the node serves just to place a refusal.
    const Archive& archive(const Node& at, Code code)
    {
        if (const auto known = archives.find(code); known != archives.end())
            return known->second;
        const std::string file = "archives/" + code_text(code) + ".yaml";
        if (!fs::exists(data + "/" + file))
            at.refuse("there is no archive " + code_text(code) + "; see data/archives");
        return archives.emplace(code, read_record_of(compiler::read_source(data, file))).first->second;
    }

    Entry& new_entry(const Archive& of, const Node& line)
    {
        const bool is_card = code_text(of.code).starts_with("DB") && (of.rows || of.has_card());
        // The reference holds until the next entry is added, so the caller must fill it at once.
        return entries.emplace_back(Entry {of.code, blank_record(of), {}, is_card, line.place()});
    }

    // Of what a company has once, a later line adds to the one record.
    Entry& first_entry(const Archive& of, const Node& line)
    {
        const auto first = std::ranges::find(entries, of.code, &Entry::archive);
        return first != entries.end() ? *first : new_entry(of, line);
    }

    void fill(Entry& entry, const Archive& of, const Node& line)
    {
        for (const auto& [name, value] : line.pairs()) {
            // 'rows' has its special meaning just for archives that have rows; elsewhere it is
            // looked up like any other name.
            if (name.text() != "rows" || !of.rows) {
                write(of, name, value, entry.bytes);
                continue;
            }
            // This may add an archive while the caller still holds a reference to the outer one,
            // which a std::map leaves valid.
            const Archive& detail = archive(name, of.rows);
            for (const Node& row : value.list()) {
                // Rows are appended, so a later line for the same entry adds to its rows and
                // doesn't replace them.
                Bytes& record = entry.rows.emplace_back(blank_record(detail));
                for (const auto& [row_name, row_value] : row.pairs())
                    write(detail, row_name, row_value, record);
            }
        }
    }

    void write(const Archive& of, const Node& name, const Node& value, Bytes& record) const
    {
        // Fields come first: a bit that shares its name with a field can't be reached.
        if (const compiler::Field* field = of.field(name.text()))
            write(*field, value, place_of(*field, record));
        else if (!write_bit(of, name, value, record))
            name.refuse(name.text() + " is no field of " + code_text(of.code) + "; see data/archives/"
                + code_text(of.code) + ".yaml");
    }

    void write(const compiler::Field& field, const Node& value, stored::Place place) const
    {
        // The order counts. A value with a name of its own is stored as its number, whatever the
        // kind of the field; lists and amounts in two currencies follow, and what is left is read
        // like typed input.
        for (const auto& [name, number] : field.values)
            if (name == value.text())
                return stored::put_number(place, number);
        if (field.type.list)
            return stored::put_number(place, lists.place_in_list(field.type.list, value));
        if (has_two_currencies(field.type))
            return write_pair(field, value, place);
        const std::string typed = compiler::stored_text(value, value.text(), 255);
        const std::string text = field.type.kind == Kind::date ? plain_date(typed) : typed;
        // Measured after the conversion to one-byte characters, so the limit is in characters as
        // the message says.
        if (item_type_of(field.type) == item_type::text && text.size() > place.size())
            value.refuse("'" + value.text() + "' is longer than the " + std::to_string(place.size())
                + " characters of " + field.name);
        if (from_edit(text, item_type_of(field.type), display_of(field), place) < 0)
            value.refuse("'" + value.text() + "' can't be a value of " + field.name);
    }

    // Declared before the lists, and read in the constructor in place of the parameter, which has
    // been moved from by then.
    const std::string data;
    compiler::Dictionary lists;
    std::map<Code, Archive> archives;
};

}

std::vector<Entry> read(const std::string& data, const std::string& file)
{
    Reader reader(data);
    reader.read(file);
    return std::move(reader.entries);
}

}
