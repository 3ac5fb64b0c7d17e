#include "norvo/session/columns.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"

#include <algorithm>

namespace norvo {

// The stored choice of columns: a version, 96 archives of 8 bytes (code, first column, how many), then 512
// columns of 40 (how long its path is, the path, an option, the width).
static constexpr std::size_t archives_at = 4;
static constexpr int most_archives = 96;
static constexpr std::size_t columns_at = archives_at + most_archives * 8;
static constexpr int most_columns = 512;
static constexpr std::size_t column_length = 40;

static constexpr std::int32_t version = 0x10019;
static constexpr std::size_t choice_length = columns_at + most_columns * column_length;

static std::string chosen_by_person;

static std::span<const std::byte> columns_in(std::span<const std::byte> stored, Code archive)
{
    if (stored.size() < choice_length)
        return {};
    for (int i = 0; i < most_archives; ++i) {
        const std::byte* entry = stored.data() + archives_at + i * 8;
        const auto code = load_little<Code>(entry);
        if (code == 0)
            break;
        if (code != archive)
            continue;
        const int first = load_little<std::uint16_t>(entry + 4);
        const int count = load_little<std::uint16_t>(entry + 6);
        if (first + count > most_columns)
            return {};
        return stored.subspan(columns_at + first * column_length, count * column_length);
    }
    return {};
}

static std::span<const std::byte> chosen_columns(Code archive)
{
    if (const auto chosen = columns_in(std::as_bytes(std::span(chosen_by_person)), archive); !chosen.empty())
        return chosen;
    std::span<const std::byte> own;
    return find_resource(veltosrb, id("SHIX"), 1, own).ok() ? columns_in(own, archive) : own.first(0);
}

void use_columns(std::string chosen)
{
    const bool is_choice = chosen.size() == choice_length
        && load_little<std::int32_t>(reinterpret_cast<const std::byte*>(chosen.data())) == version;
    chosen_by_person = is_choice ? std::move(chosen) : std::string();
}

std::size_t free_columns()
{
    std::size_t used = 0;
    for (const auto& archive : zrt_udp.registry)
        used += archive->columns.size();
    return most_columns - std::min<std::size_t>(used, most_columns);
}

std::string columns_to_keep()
{
    std::string kept(choice_length, '\0');
    auto* const bytes = reinterpret_cast<std::byte*>(kept.data());
    store_little<std::int32_t>(bytes, version);
    std::byte* entry = bytes + archives_at;
    std::size_t next = 0;
    for (const auto& archive : zrt_udp.registry) {
        const std::size_t count = archive->columns.size();
        if (entry == bytes + columns_at || next + count > most_columns)
            break;
        store_little<Code>(entry, archive->code);
        store_little<std::uint16_t>(entry + 4, static_cast<std::uint16_t>(next));
        store_little<std::uint16_t>(entry + 6, static_cast<std::uint16_t>(count));
        entry += 8;
        for (const IndexColumn& column : archive->columns) {
            std::byte* const at = bytes + columns_at + next++ * column_length;
            store_little<std::int32_t>(at, 1);
            store_little<Code>(at + 4, column.item.id);
            store_little<std::int32_t>(at + 36, column.width);
        }
    }
    return kept;
}

// Of each field the dictionary knows the width of its column, how its value is shown, and its title.
static void describe(const NamedTable& descriptions, Code field, IndexColumn& column)
{
    static constexpr std::size_t title_at = 8;
    const std::string_view found = ATGet(descriptions, static_cast<std::int32_t>(field));
    if (found.size() < title_at) {
        column.title = "?";
        column.width = column.item.length;
        column.shown = column.item.length;
        return;
    }
    column.width = load_little<std::int32_t>(found.data());
    column.shown = load_little<Kt2DisplayItem>(found.data() + 4);
    column.title = to_utf8(found.substr(title_at));
}

std::vector<IndexColumn> stored_columns(const archinfo& archive)
{
    NamedTable descriptions;
    const bool described
        = ATOpen(veltosrb, id("cstr"), static_cast<std::int32_t>(id("DESC")), descriptions).ok();
    const Kt2Image card = card_image(archive, {});
    std::vector<IndexColumn> columns;
    for (auto rest = chosen_columns(archive.code); !rest.empty(); rest = rest.subspan(column_length)) {
        static constexpr int longest_path = 4;
        const int steps = load_little<std::int32_t>(rest.data());
        std::int32_t path[longest_path];
        std::memcpy(path, rest.data() + 4, sizeof path);
        IndexColumn column;
        if (steps < 1 || steps > longest_path
            || SearchKt2DataItemEx(card, std::span(path).first(static_cast<std::size_t>(steps)), &column.item)
                < 0)
            continue;
        describe(descriptions, column.item.id, column);
        if (const int width = load_little<std::int32_t>(rest.data() + 36))
            column.width = width;
        columns.push_back(std::move(column));
    }
    if (described)
        ATClose(descriptions);
    return columns;
}

std::vector<IndexColumn> possible_columns(const archinfo& archive)
{
    NamedTable descriptions;
    if (!ATOpen(veltosrb, id("cstr"), static_cast<std::int32_t>(id("DESC")), descriptions).ok())
        return {};
    std::vector<IndexColumn> columns;
    for (const Kt2DataItem& item : archive.layout) {
        if (ATGet(descriptions, static_cast<std::int32_t>(item.id)).empty())
            continue;
        columns.emplace_back().item = item;
        describe(descriptions, item.id, columns.back());
    }
    ATClose(descriptions);
    return columns;
}

}
