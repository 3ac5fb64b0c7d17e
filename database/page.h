// Records read together, in the order of a key.
#pragma once

#include "database/order.h"

#include <cstddef>
#include <span>
#include <string_view>
#include <vector>

namespace database {

// Keys and records lie one after another in a single buffer, each record right behind its key. The
// views that key() and record() give point into that buffer, so they hold only until the next
// append or clear.
class Page {
public:
    std::size_t size() const { return items.size(); }
    std::int32_t id(std::size_t i) const { return items[i].id; }
    std::string_view key(std::size_t i) const
    {
        return {reinterpret_cast<const char*>(bytes.data()) + items[i].start, items[i].key_length};
    }
    std::span<const std::byte> record(std::size_t i) const
    {
        return std::span(bytes).subspan(items[i].start + items[i].key_length, items[i].record_length);
    }
    // Copies the key, so the entry outlives the page's contents.
    Entry entry(std::size_t i) const { return {std::string(key(i)), id(i)}; }

    void clear()
    {
        bytes.clear();
        items.clear();
    }
    void append(std::int32_t id, std::span<const std::byte> key, std::span<const std::byte> record)
    {
        // The start is taken before the buffer grows: after a key of 3 bytes and a record of 10,
        // the next item starts at 13.
        items.push_back({id, bytes.size(), key.size(), record.size()});
        bytes.insert(bytes.end(), key.begin(), key.end());
        bytes.insert(bytes.end(), record.begin(), record.end());
    }

private:
    struct Item {
        std::int32_t id;
        std::size_t start;
        std::size_t key_length;
        std::size_t record_length;
    };
    std::vector<std::byte> bytes;
    std::vector<Item> items;
};

}
