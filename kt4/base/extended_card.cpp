#include "kt4/base/extended_card.h"

#include "kt4/base/memory.h"

#include <algorithm>

// A stored card: 24 bytes about the record, ten words about the card, then the items.
static constexpr std::size_t item_count_place = 4;
static constexpr std::size_t record_length_place = 8;
static constexpr std::size_t card_count_place = 56;
static constexpr std::size_t card_table_place = 60;
static constexpr std::size_t items_place = 64;
static constexpr std::size_t item_size = 18;
static constexpr int deepest = 16;

using Visitor = std::function<void(const Kt2XItem&, std::span<std::byte>)>;

static std::size_t number_at(std::span<const std::byte> stored, std::size_t place)
{
    return load_little<std::uint32_t>(stored.data() + place);
}

static Kt2XItem read_item(const std::byte* stored)
{
    return {.id = load_little<Code>(stored),
        .type = load_little<std::uint16_t>(stored + 4),
        .length = load_little<std::int32_t>(stored + 6),
        .offset = load_little<std::int32_t>(stored + 10),
        .repeat = load_little<std::int32_t>(stored + 14)};
}

// Damaged cards may lie inside each other: `room` is how many items there can be in all.
static Result read_card(std::span<const std::byte> stored, int depth, std::size_t& room, Kt2XCard& card)
{
    if (stored.size() < items_place || depth > deepest)
        return bad_argument;
    const std::size_t count = number_at(stored, item_count_place);
    const auto items = stored.subspan(items_place);
    if (count > items.size() / item_size || count > room)
        return bad_argument;
    room -= count;
    card.length = static_cast<std::int32_t>(number_at(stored, record_length_place));
    for (std::size_t i = 0; i < count; ++i) {
        Kt2XItem item = read_item(items.data() + i * item_size);
        if (item.length < 0 || item.offset < 0 || item.repeat < 0)
            return bad_argument;
        if (item.type & item_type::group) {
            const std::size_t number = item.type & item_type::code_mask;
            const std::size_t table = number_at(stored, card_table_place);
            if (number >= number_at(stored, card_count_place) || table + 4 * (number + 1) > items.size())
                return bad_argument;
            const std::size_t start = number_at(items, table + 4 * number);
            Kt2XCard inner;
            if (start > items.size() || !read_card(items.subspan(start), depth + 1, room, inner).ok())
                return bad_argument;
            item.members = std::move(inner.items);
        }
        card.items.push_back(std::move(item));
    }
    return 0;
}

Result read_extended_card(std::span<const std::byte> stored, Kt2XCard& card)
{
    Kt2XCard read {.data = card.data};
    std::size_t room = stored.size() / item_size;
    const Result result = read_card(stored, 0, room, read);
    if (result.ok())
        card = std::move(read);
    return result;
}

static std::vector<Kt2XItem> extended_items(std::span<const Kt2DataItem> items)
{
    std::vector<Kt2XItem> wide;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Kt2DataItem& item = items[i];
        wide.push_back({item.id, item.type, item.length, item.offset, item.repeat});
        if (item.type & item_type::group) {
            const std::size_t members
                = std::min<std::size_t>(item.type & item_type::code_mask, items.size() - i - 1);
            wide.back().members = extended_items(items.subspan(i + 1, members));
            i += members;
        }
    }
    return wide;
}

Kt2XCard extended(const Kt2Image& image)
{
    return {extended_items(image.items), static_cast<std::int32_t>(image.data.size()), image.data};
}

static std::int32_t place_of(const std::vector<Kt2XItem>& items, std::int32_t key)
{
    constexpr std::int32_t first_code = 1 << 24;
    if (key >= 0 && key < first_code)
        return key >= 1 && key <= std::ssize(items) ? key : not_found;
    const auto found = std::ranges::find(items, static_cast<Code>(key), &Kt2XItem::id);
    return found == items.end() ? not_found : static_cast<std::int32_t>(found - items.begin()) + 1;
}

std::int32_t SearchKt2XCardItem(const Kt2XCard& card, std::span<const std::int32_t> path, Kt2XItem* item)
{
    const std::vector<Kt2XItem>* items = &card.items;
    std::int64_t offset = 0;
    while (!path.empty()) {
        const std::int32_t place = place_of(*items, path.front());
        if (place < 0)
            return place;
        const Kt2XItem& found = (*items)[place - 1];
        path = path.subspan(1);
        offset += found.offset;
        if (found.repeat >= 2) {
            if (path.empty() || path.front() < 1 || path.front() > found.repeat)
                return bad_argument;
            offset += std::int64_t {found.length} * (path.front() - 1);
            path = path.subspan(1);
        }
        if (path.empty() || found.members.empty()) {
            if (offset > INT32_MAX)
                return bad_argument;
            if (item) {
                *item = found;
                item->offset = static_cast<std::int32_t>(offset);
            }
            return place;
        }
        items = &found.members;
    }
    return bad_argument;
}

// The bytes of one repetition, from 0; none when the record is too short for it.
static std::span<std::byte> value_at(const Kt2XItem& item, std::int64_t repetition, std::span<std::byte> data)
{
    const std::int64_t start = item.offset + item.length * repetition;
    return start + item.length <= std::ssize(data) ? data.subspan(start, item.length)
                                                   : std::span<std::byte> {};
}

DataPointer Kt2XCardItemToDataPointer(const Kt2XItem& item, std::span<std::byte> record, Kt2DisplayItem shown)
{
    return {value_at(item, 0, record), item.type, shown};
}

DataPointer Kt2XCardElemToDataPointer(
    const Kt2XCard& card, std::span<const std::int32_t> path, Kt2DisplayItem shown)
{
    Kt2XItem item;
    return SearchKt2XCardItem(card, path, &item) < 0 ? DataPointer {}
                                                     : Kt2XCardItemToDataPointer(item, card.data, shown);
}

static void visit(const std::vector<Kt2XItem>& items, std::span<std::byte> data, const Visitor& visitor)
{
    for (const Kt2XItem& item : items) {
        for (std::int32_t i = 0; i < std::max(item.repeat, 1); ++i) {
            const auto value = value_at(item, i, data);
            if (value.empty())
                break;
            if (item.type & item_type::group)
                visit(item.members, value, visitor);
            else
                visitor(item, value);
        }
    }
}

void visit_extended_card(const Kt2XCard& card, const Visitor& visitor)
{
    visit(card.items, card.data, visitor);
}

void ZeroKt2XCard(const Kt2XCard& card)
{
    visit_extended_card(card, [](const Kt2XItem& item, std::span<std::byte> value) {
        std::ranges::fill(value, std::byte(item.type & 1 ? 0 : ' '));
    });
}

static RepeatedValue values_of(const Kt2XItem& item, std::span<std::byte> data)
{
    const auto from = data.subspan(std::min<std::size_t>(item.offset, data.size()));
    return {from, item.type, static_cast<std::size_t>(item.length), std::max(item.repeat, 1)};
}

void CopyKt2XCard(const Kt2XCard& source, const Kt2XCard& destination)
{
    for (const Kt2XItem& from : source.items) {
        const auto to = std::ranges::find(destination.items, from.id, &Kt2XItem::id);
        if (to != destination.items.end())
            copy_values(values_of(from, source.data), values_of(*to, destination.data));
    }
}
