#include "norvo/cards/list_view.h"

#include "database/archive.h"
#include "database/marks.h"
#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/cards/keys.h"

#include <algorithm>

namespace norvo {

// A screenful and a bit: scrolling by pages asks the database once a page.
static constexpr int cache_rows = 40;

static std::int32_t count_records(const archinfo& archive, int key)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive.code, request::count_key, 0);
    header.option = key;
    ZRTRequest* request = ZRTInitNewReq(header);
    Result status = request ? ZRTProcessReq(request) : Result(database::code::request_too_large);
    std::int32_t count = 0;
    if (status.ok()) {
        const auto reply = ZRTGetRAWDataPtr(request);
        if (reply.size() >= 12)
            count = load_little<std::int32_t>(reply.data() + 8);
        else
            status = bad_argument;
    }
    if (request)
        ZRTDestroyReq(request);
    if (!status.ok())
        Kt2Err(status, id("FINF"), archive.definition->name, 0);
    return count;
}

ListView::ListView(const archinfo& archive, int key)
    : archive(archive)
    , sort_key(key)
{
    refresh();
}

void ListView::refresh()
{
    cached = 0;
    total = count_records(archive, sort_key);
    changes = archive.status ? archive.status->changes : 0;
    rereads = archive.rereads;
}

bool ListView::outdated() const
{
    return rereads != archive.rereads || (archive.status && archive.status->changes != changes);
}

void ListView::sort_by(int key)
{
    sort_key = key;
    cached = 0;
}

std::span<const std::byte> ListView::selected_record(int row)
{
    cached = 0;
    cache.resize(static_cast<std::size_t>(archive.record_length));
    const std::int32_t record = selection[static_cast<std::size_t>(row) - 1].id;
    if (!ZRTGetArchFromRecID(archive.code, record, cache).ok())
        return {};
    return cache;
}

std::span<const std::byte> ListView::record(int row)
{
    if (row < 1 || row > rows())
        return {};
    if (selected)
        return selected_record(row);
    const auto length = static_cast<std::size_t>(archive.record_length);
    if (row < first_cached || row >= first_cached + cached) {
        // Going up, the rows above come along.
        const bool upwards = cached > 0 && row == first_cached - 1;
        first_cached = upwards ? std::max(1, row - cache_rows + 1) : row;
        cache.resize(length * cache_rows);
        KeyEntry last {};
        cached = std::max<std::int32_t>(0,
            ZRTGetCache(
                archive.code, sort_key, first_cached, last, cache, archive.record_length, cache_rows));
        if (row >= first_cached + cached)
            return {};
    }
    return std::span(cache).subspan(static_cast<std::size_t>(row - first_cached) * length, length);
}

std::int32_t ListView::record_id(int row)
{
    if (selected)
        return row >= 1 && row <= rows() ? selection[static_cast<std::size_t>(row) - 1].id : 0;
    const auto found = record(row);
    return found.empty() ? 0 : load_little<std::int32_t>(found.data());
}

int ListView::row_of(std::int32_t wanted)
{
    if (selected) {
        const auto found = std::ranges::find(selection, wanted, &RecordSpec::id);
        return found == selection.end() ? 0 : static_cast<int>(found - selection.begin()) + 1;
    }
    std::vector<std::byte> stored(static_cast<std::size_t>(archive.record_length));
    if (wanted < 1 || !ZRTGetArchFromRecID(archive.code, wanted, stored).ok())
        return 0;
    const std::string value = key_of(archive, sort_key, stored);
    RecordSpec first;
    if (!ZRTKey2RecSpec(archive.code, sort_key, key_bytes(value), &first))
        return 0;
    // Several records may have the same key.
    for (int row = first.row; row <= total; ++row) {
        if (record_id(row) == wanted)
            return row;
        if (key_of(archive, sort_key, record(row)) != value)
            break;
    }
    return 0;
}

int ListView::row_from(std::string_view typed)
{
    const std::string value = key_value(archive, sort_key, typed);
    if (!selected) {
        RecordSpec found;
        return ZRTKeyLocateRecSpec(archive.code, sort_key, key_bytes(value), &found) ? found.row : 0;
    }
    const std::string wanted = folded(value);
    for (int row = 1; row <= rows(); ++row)
        if (folded(key_of(archive, sort_key, record(row))).starts_with(wanted))
            return row;
    return 0;
}

static std::string shown_text(std::span<const std::byte> record, const IndexColumn& column)
{
    const Kt2DataItem& item = column.item;
    if (static_cast<std::size_t>(item.offset) + item.length > record.size())
        return {};
    const std::string text = to_display(record.subspan(item.offset, item.length), item.type, column.shown);
    return to_utf8(trim(text));
}

ListRow ListView::cells(int row)
{
    const auto found = record(row);
    if (found.empty())
        return {};
    ListRow shown;
    for (const IndexColumn& column : archive.columns)
        shown.cells.push_back(shown_text(found, column));
    shown.greyed = is_marked(found, database::Mark::greyed);
    return shown;
}

void ListView::select(std::vector<RecordSpec> found)
{
    selection = std::move(found);
    selected = true;
    cached = 0;
}

void ListView::select_all()
{
    selection.clear();
    selected = false;
    cached = 0;
}

void ListView::remove(std::int32_t record_id)
{
    std::erase_if(selection, [=](const RecordSpec& spec) { return spec.id == record_id; });
}

static int compare(std::span<const std::byte> a, std::span<const std::byte> b, std::uint16_t type)
{
    const int length = static_cast<int>(a.size());
    switch (type) {
    case item_type::integer:
    case item_type::raw:
        return CmpBin(length, a.data(), b.data());
    case item_type::date:
        return load_little<std::uint16_t>(a.data()) - load_little<std::uint16_t>(b.data());
    case item_type::fixed:
        return CmpFixed(length, a.data(), b.data());
    default: {
        const auto text = [](std::span<const std::byte> bytes) {
            return folded({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        };
        return text(a).compare(text(b));
    }
    }
}

void ListView::sort_selection(const IndexColumn& column)
{
    struct Row {
        RecordSpec spec;
        std::vector<std::byte> value;
    };
    std::vector<Row> sorted;
    for (int row = 1; row <= rows(); ++row) {
        const auto read = record(row);
        if (read.empty())
            continue;
        const auto value = read.subspan(column.item.offset, column.item.length);
        sorted.push_back({selection[static_cast<std::size_t>(row) - 1], {value.begin(), value.end()}});
    }
    std::ranges::stable_sort(
        sorted, [&](const Row& a, const Row& b) { return compare(a.value, b.value, column.item.type) < 0; });
    selection.clear();
    for (const Row& row : sorted)
        selection.push_back(row.spec);
}

int key_of_column(const archinfo& archive, const IndexColumn& column)
{
    const database::Archive* known = database::find_archive(archive.code);
    for (std::size_t key = 0; known && key < known->keys.size(); ++key) {
        const auto& parts = known->keys[key].segments;
        if (!parts.empty() && parts[0].offset == column.item.offset)
            return static_cast<int>(key) + 1;
    }
    return 0;
}

std::vector<ListColumn> list_columns(const ListView& view)
{
    std::vector<ListColumn> columns;
    for (const IndexColumn& column : view.archive.columns) {
        const int key = key_of_column(view.archive, column);
        const bool is_number = column.shown & display::right;
        columns.push_back({column.title, column.width, is_number, key != 0 && key == view.key(),
            key != 0 || view.shows_selection()});
    }
    return columns;
}

}
