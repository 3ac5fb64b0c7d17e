#include "kt4/base/record.h"

#include "kt4/base/convert.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>
#include <utility>

namespace {

constexpr std::int32_t first_code = 1 << 24;
constexpr std::int32_t last_variable = -16'777'217;

std::array<std::int32_t, 8> variables {1, 1, 1, 1, 1, 1, 1, 1};

std::size_t member_count(const Kt2DataItem& item)
{
    return item.type & item_type::group ? item.type & item_type::code_mask : 0;
}

std::span<const Kt2DataItem> members(std::span<const Kt2DataItem> items, std::size_t header)
{
    const std::size_t first = header + 1;
    return items.subspan(first, std::min(member_count(items[header]), items.size() - first));
}

int repetitions(const Kt2DataItem& item)
{
    return std::max<int>(item.repeat, 1);
}

// The bytes of one value, or none when the record is too short for it.
std::span<std::byte> value_at(const Kt2DataItem& item, int repetition, std::span<std::byte> data)
{
    const std::size_t start = item.offset + std::size_t {item.length} * (repetition - 1);
    return start + item.length <= data.size() ? data.subspan(start, item.length) : std::span<std::byte> {};
}

template <class Visitor>
int walk(std::span<const Kt2DataItem> items, std::span<std::byte> data, const Kt2Visit* group,
    const Visitor& visitor)
{
    for (std::size_t i = 0; i < items.size(); i += 1 + member_count(items[i])) {
        for (int repetition = 1; repetition <= repetitions(items[i]); ++repetition) {
            const Kt2Visit visit {items[i], repetition, value_at(items[i], repetition, data), group};
            if (visit.value.empty())
                break;
            const int answer = items[i].type & item_type::group
                ? walk(members(items, i), visit.value, &visit, visitor)
                : visitor(visit);
            if (answer != 0)
                return answer;
        }
    }
    return 0;
}

std::int32_t repetition_meant(std::int32_t element)
{
    if (element < dollar_var('A') - 1 || element > last_variable)
        return element;
    const std::int32_t variable = element - dollar_var('A');
    return variable >= 0 && variable < std::ssize(variables) ? variables[variable] : 1;
}

RepeatedValue values_of(const Kt2DataItem& item, std::span<std::byte> data)
{
    return {data.subspan(std::min<std::size_t>(item.offset, data.size())), item.type, item.length,
        repetitions(item)};
}

}

std::int32_t SearchKt2DataItem(const Kt2Image& image, Code key, Kt2DataItem* item)
{
    return SubSearchKt2DataItem(image.items, key, item);
}

std::int32_t SubSearchKt2DataItem(std::span<const Kt2DataItem> items, Code key, Kt2DataItem* item)
{
    const auto found = key < first_code
        ? items.begin() + (key >= 1 && key <= items.size() ? key - 1 : items.size())
        : std::find_if(items.begin(), items.end(), [&](const Kt2DataItem& i) { return i.id == key; });
    if (found == items.end())
        return not_found;
    if (item)
        *item = *found;
    return static_cast<std::int32_t>(found - items.begin()) + 1;
}

std::int32_t SearchKt2DataItemEx(const Kt2Image& image, std::span<const std::int32_t> path, Kt2DataItem* item)
{
    return SearchKt2DataItemExAlt(image.items, path, item);
}

std::int32_t SearchKt2DataItemExAlt(
    std::span<const Kt2DataItem> items, std::span<const std::int32_t> path, Kt2DataItem* item)
{
    if (path.empty())
        return not_found;
    Kt2DataItem found;
    std::size_t offset = 0;
    while (true) {
        const std::int32_t place = SubSearchKt2DataItem(items, static_cast<Code>(path.front()), &found);
        if (place < 0)
            return place;
        path = path.subspan(1);
        offset += found.offset;
        if (found.repeat >= 2 && !path.empty()) {
            const std::int32_t repetition = repetition_meant(path.front());
            if (repetition < 1 || repetition > found.repeat)
                return outside_range;
            path = path.subspan(1);
            offset += std::size_t {found.length} * (repetition - 1);
        }
        if (!(found.type & item_type::group) || path.empty()) {
            if (offset > std::numeric_limits<std::uint16_t>::max())
                return outside_range;
            found.offset = static_cast<std::uint16_t>(offset);
            if (item)
                *item = found;
            return place;
        }
        items = members(items, place - 1);
    }
}

std::int32_t Kt2SetDollarVar(char letter, std::int32_t value)
{
    return letter >= 'A' && letter <= 'H' ? std::exchange(variables[letter - 'A'], value) : -1;
}

std::int32_t Kt2GetDollarVar(char letter)
{
    return letter >= 'A' && letter <= 'H' ? variables[letter - 'A'] : -1;
}

std::span<std::byte> field_bytes(const Kt2Image& image, Code key)
{
    Kt2DataItem item;
    return SearchKt2DataItem(image, key, &item) < 0 ? std::span<std::byte> {} : value_at(item, 1, image.data);
}

void ZeroKt2DataItem(std::span<const Kt2DataItem> items, std::span<std::byte> data)
{
    walk(items, data, nullptr, [](const Kt2Visit& visit) {
        std::ranges::fill(visit.value, std::byte(visit.item.type & 1 ? 0 : ' '));
        return 0;
    });
}

void ZeroKt2Image(const Kt2Image& image)
{
    ZeroKt2DataItem(image.items, image.data);
}

void CopyKt2Image(const Kt2Image& source, const Kt2Image& destination)
{
    const auto& from = source.items;
    const auto& to = destination.items;
    // Cards have hundreds of fields: each item stands at the place that its id gives, or behind it.
    const std::size_t last = std::bit_ceil(2 * to.size() + 1) - 1;
    std::vector<const Kt2DataItem*> places(last + 1);
    const auto place_of = [&](Code id) -> const Kt2DataItem*& {
        std::size_t place = (id * 0x9E3779B1u >> 12) & last;
        while (places[place] && places[place]->id != id)
            place = (place + 1) & last;
        return places[place];
    };
    for (std::size_t i = 0; i < to.size(); i += 1 + member_count(to[i]))
        if (const Kt2DataItem*& place = place_of(to[i].id); !place)
            place = &to[i];
    for (std::size_t i = 0; i < from.size(); i += 1 + member_count(from[i]))
        if (const Kt2DataItem* item = place_of(from[i].id))
            copy_values(values_of(from[i], source.data), values_of(*item, destination.data));
}

std::int32_t CopyKt2ImageRaw(std::span<const std::byte> source, const Kt2Image& image)
{
    const std::size_t length = std::min(source.size(), image.data.size());
    std::copy_n(source.begin(), length, image.data.begin());
    return static_cast<std::int32_t>(length);
}

int VisitKt2Image(const Kt2Image& image, const std::function<int(const Kt2Visit&)>& visitor)
{
    return walk(image.items, image.data, nullptr, visitor);
}
