// How many entries stand where in the order of a key: a mark every few hundred entries, with the count up to
// the next one. So the n-th entry and the place of an entry are found without counting from the start.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace database {

// A record in the order of a key. Entries of equal keys follow each other by id.
struct Entry {
    std::string key;
    std::int32_t id = 0;
    auto operator<=>(const Entry&) const = default;
};

class Order {
public:
    static constexpr std::int32_t spacing = 128;

    // While building: the entries come in order.
    void append(const Entry& entry);

    struct Place {
        Entry mark;           // at or before the entry that is looked for
        std::int32_t before;  // entries before the mark
    };
    Place of_row(std::int32_t row) const;  // from 1, not beyond the last
    Place of(const Entry& entry) const;
    std::int32_t total() const { return all; }

    // A mark that stands for too many entries is due for a second one, in the middle of them.
    bool added(const Entry& entry);
    void split(const Entry& near, const Entry& middle, std::int32_t before_middle);
    void removed(const Entry& entry);

private:
    struct Mark {
        Entry first;
        std::int32_t count = 0;
    };
    std::size_t mark_of(const Entry& entry) const;

    std::vector<Mark> marks;
    std::int32_t all = 0;
};

}
