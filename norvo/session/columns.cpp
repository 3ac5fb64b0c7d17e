#include "norvo/session/columns.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"

namespace norvo {

// The stored choice of columns: a version, 96 archives of 8 bytes (code, first column, how many), then 512
// columns of 40 (how long its path is, the path, an option, the width).
static constexpr std::size_t archives_at = 4;
static constexpr int most_archives = 96;
static constexpr std::size_t columns_at = archives_at + most_archives * 8;
static constexpr int most_columns = 512;
static constexpr std::size_t column_length = 40;

static std::span<const std::byte> chosen_columns(Code archive)
{
    std::span<const std::byte> stored;
    if (!find_resource(veltosrb, id("SHIX"), 1, stored).ok()
        || stored.size() < columns_at + most_columns * column_length)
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

std::vector<IndexColumn> list_columns(const archinfo& archive)
{
    const Kt2Image card = card_image(archive, {});
    std::vector<IndexColumn> columns;
    for (auto rest = chosen_columns(archive.code); !rest.empty(); rest = rest.subspan(column_length)) {
        const int steps = load_little<std::int32_t>(rest.data());
        std::int32_t path[7];
        std::memcpy(path, rest.data() + 4, sizeof path);
        IndexColumn column;
        if (steps < 1 || steps > 4
            || SearchKt2DataItemEx(card, std::span(path).first(steps), &column.item) < 0)
            continue;
        columns.push_back(column);
    }
    return columns;
}

}
