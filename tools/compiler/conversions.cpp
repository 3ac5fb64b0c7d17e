/*
 * Builds a byte pool of conversion descriptions, one for a given kind and set of sources, and
 * hands out their places in it. conversion_of asks the shared Pool, which appends a description at
 * the first request and repeats the old place afterwards. conversion_pool shows the bytes gathered
 * so far, so it belongs after the last request: a later addition may move the bytes and leave the
 * span dangling.
 */
#include "tools/compiler/conversions.h"

#include "kt4/base/memory.h"

#include <map>
#include <vector>

namespace compiler {

static constexpr std::uint16_t from_archives = 1;
static constexpr std::uint16_t from_list = 2;
static constexpr std::uint16_t two_currencies = 3;
static constexpr std::int16_t not_in_list = -2015;

// The upper halves of the display words of an amount in lire and in euro.
static constexpr std::uint16_t to_decimals = 0xC000;  // rounded
static constexpr std::uint16_t lira_unit_price = 0x0080;
static constexpr std::uint16_t euro_unit_price = 0x0200;

namespace {

class Pool {
public:
    Pool() { bytes.resize(4); }  // place 0 means no conversion

    // The size before anything is appended becomes the place. The first conversion gets 4; if it
    // is one for two currencies it takes 8 bytes, and the next new one gets 12.
    std::uint16_t place(const FieldType& type)
    {
        std::vector<Code> sources = type.others;
        sources.insert(sources.begin(), type.archive ? type.archive : type.list);
        const auto [found, fresh] = places.emplace(std::pair(type.kind, sources), bytes.size());
        if (!fresh)
            return found->second;
        // Comes before the archive test, so a type with two currencies gets this description even
        // if it names an archive.
        if (has_two_currencies(type)) {
            const bool price = type.kind == Kind::price;
            add<std::uint16_t>(two_currencies);
            add<std::int16_t>(0);
            add<std::uint16_t>(to_decimals | (price ? lira_unit_price : 0));
            add<std::uint16_t>(to_decimals | (price ? euro_unit_price : 2));
        } else if (type.archive) {
            add_archives(sources);
        } else {
            add<std::uint16_t>(from_list);
            add<std::int16_t>(not_in_list);
            add<Code>(type.list);
        }
        return found->second;
    }

    std::vector<std::byte> bytes;

private:
    // Each by its first key, and with its own description.
    void add_archives(const std::vector<Code>& archives)
    {
        add<std::uint16_t>(from_archives);
        add<std::int16_t>(not_in_list);
        add<std::uint16_t>(static_cast<std::uint16_t>(archives.size()));
        for (const Code archive : archives) {
            add<Code>(archive);
            add<std::int32_t>(1);
            add<Code>(0);
        }
    }

    template <class Number> void add(Number value)
    {
        bytes.resize(bytes.size() + sizeof value);
        store_little<Number>(bytes.data() + bytes.size() - sizeof value, value);
    }

    std::map<std::pair<Kind, std::vector<Code>>, std::uint16_t> places;
};

Pool& pool()
{
    static Pool only;
    return only;
}

}

std::uint16_t conversion_of(const FieldType& type)
{
    return type.list || type.archive || has_two_currencies(type) ? pool().place(type) : 0;
}

std::span<const std::byte> conversion_pool()
{
    return pool().bytes;
}

}
