/*
 * Reads a template into finished records, byte for byte as its archives describe them. The lists
 * in common/ are loaded first, because fields with a list are stored as places in it. Then read()
 * goes through the templates from the one built on to the one asked for, finds or creates a record
 * for each line and writes its values at the places of their fields. Descriptions of archives are
 * read when first needed and kept.
 */
#include "tools/compiler/template.h"

#include "kt4/base/text.h"
#include "tools/compiler/archive.h"
#include "tools/compiler/dictionary.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <map>

namespace compiler {

namespace {

class TemplateReader {
public:
    explicit TemplateReader(std::string folder)
        : sources(std::move(folder))
    {
        for (const std::string& file : source_files(sources, "common"))
            lists.read(read_source(sources, file));
    }

    void read(const std::string& name)
    {
        const Node source = read_source(sources, "templates/" + name + ".yaml");
        source.allow({"builds on", "records"});
        // The other template must come first: its records precede these, and a single record that
        // it began can then be completed or overwritten here.
        if (const Node other = source.find("builds on"))
            read(other.text());
        // The record's reference holds until the next one is added to the vector; fill() adds
        // none.
        for (const auto& [code, rows] : source["records"].pairs())
            for (const Node& row : rows.list())
                fill(record_for(archive(code)), archive(code), row);
    }

    std::vector<SeedRecord> records;

private:
    const Archive& archive(const Node& code)
    {
        const auto known = archives.find(code.code());
        if (known != archives.end())
            return known->second;
        const std::string file = "archives/" + code.text() + ".yaml";
        if (!std::filesystem::exists(sources + "/" + file))
            code.refuse("there is no archive " + code.text() + "; see data/archives");
        return archives.emplace(code.code(), read_archive(read_source(sources, file))).first->second;
    }

    // Of what a company has once, a later line adds to the one record.
    SeedRecord& record_for(const Archive& archive)
    {
        // An archive without keys has a single record. Lines for it, from this template or one it
        // builds on, meet in the same bytes, and where two set the same field the later one
        // counts.
        if (archive.keys.empty())
            if (const auto only = std::ranges::find(records, archive.code, &SeedRecord::archive);
                only != records.end())
                return *only;
        SeedRecord& record = records.emplace_back(
            archive.code, std::vector<std::byte>(static_cast<std::size_t>(archive.length)));
        // New bytes are zero, which is right for numbers, while an empty text consists of blanks.
        for (const Field& field : archive.fields)
            if (item_type_of(field.type) == item_type::text)
                std::ranges::fill(bytes_of(field, record), std::byte {' '});
        return record;
    }

    void fill(SeedRecord& record, const Archive& archive, const Node& row) const
    {
        for (const auto& [id, value] : row.pairs()) {
            const Field* field = archive.field(id.text());
            if (!field)
                id.refuse(id.text() + " is no field of " + code_text(archive.code) + "; see data/archives/"
                    + code_text(archive.code) + ".yaml");
            write(*field, value, bytes_of(*field, record));
        }
    }

    static std::span<std::byte> bytes_of(const Field& field, SeedRecord& record)
    {
        // subspan() doesn't check its range, so a field must lie within the archive's length.
        return std::span(record.bytes)
            .subspan(static_cast<std::size_t>(field.place), static_cast<std::size_t>(field.type.length));
    }

    void write(const Field& field, const Node& value, std::span<std::byte> bytes) const
    {
        if (field.type.list) {
            const int place = lists.place_in_list(field.type.list, value);
            // Copies the first bytes of the int, as many as the field has. This relies on a
            // little-endian machine and on list fields no longer than an int.
            std::memcpy(bytes.data(), &place, bytes.size());
            return;
        }
        // Converted before it is measured: in UTF-8 an accented letter takes two bytes, but in the
        // record it takes one.
        const std::string text = stored_text(value, value.text(), 255);
        if (item_type_of(field.type) == item_type::text && text.size() > bytes.size())
            value.refuse("'" + value.text() + "' is longer than the " + std::to_string(bytes.size())
                + " characters of " + field.name);
        if (from_edit(text, item_type_of(field.type), display_of(field), bytes) < 0)
            value.refuse("'" + value.text() + "' can't be a value of " + field.name);
    }

    const std::string sources;
    Dictionary lists;
    // A map, because references to its archives are held while others are added, and these stay
    // valid.
    std::map<Code, Archive> archives;
};

}

std::vector<SeedRecord> read_template(const std::string& sources, const std::string& name)
{
    TemplateReader reader(sources);
    reader.read(name);
    // A member of a local object isn't moved by itself on return; without std::move the records
    // would be copied.
    return std::move(reader.records);
}

}
