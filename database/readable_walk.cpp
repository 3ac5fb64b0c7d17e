/*
 * Hands records to `take` in the order of a key, at first through a Walk, and once that ends at a
 * damaged record, by single reads of one row number after another. The Walk is given the limits,
 * but a read by row number knows none, so Limits judges the key of each such row. The records
 * already taken are counted, so that the single reads go on where the Walk stopped.
 */
#include "database/readable_walk.h"

#include "database/keys.h"
#include "database/network/traffic.h"
#include "database/records.h"

#include <vector>

namespace database {

using Take = std::function<bool(ConstBytes record)>;

namespace {

// The limits of a walk, as the engine keeps them.
class Limits {
public:
    // A row outside is passed over and the reading goes on; one behind ends it.
    enum class Place { outside, within, behind };

    Limits(Code archive, int key, ConstBytes first, ConstBytes last)
    {
        if (first.empty() && last.empty())
            return;
        order = &key_of(*find_archive(archive), key);
        // A limit that can't be encoded counts as no limit, below as above.
        from = encode(*order, text_at(first, 0, first.size())).value_or(Search());
        if (!last.empty())
            to = encode(*order, text_at(last, 0, last.size()));
    }
    Place place_of(const KeyEntry& entry) const
    {
        if (!order)
            return Place::within;
        constexpr std::size_t begin_of_key = 12;
        const std::string_view native = text_at(entry, begin_of_key, entry.size() - begin_of_key);
        const std::string whole = encode_whole(*order, native);
        // Compares only as many bytes as the upper limit has, so that keys beginning with it count
        // as equal: against "AB", "ABC" gives 0 and "AC" more than 0.
        const int beyond = to ? whole.compare(0, to->from.size(), to->from) : -1;
        if (beyond > 0)
            return Place::behind;
        // Different keys may be encoded alike. One that doesn't begin with the limit as written is
        // left out, but doesn't end the reading, for others that do may follow.
        const bool is_other = beyond == 0 && !begins_with(native, to->native);
        return is_other || whole < from.from ? Place::outside : Place::within;
    }

private:
    const Key* order = nullptr;
    Search from;
    std::optional<Search> to;
};

}

// A walk ends at a damaged record: from there on each row is read by itself.
static Readable read_one_by_one(
    Code archive, int key, int row, RecordBytes record, const Take& take, const Limits& limits)
{
    constexpr int most_damaged = 1000;  // then it isn't a few records, but the file
    KeyEntry entry {};
    Readable readable;
    const auto read_row = [&] {
        const NamesDamage as_left_out;
        return ZRTGetData(archive, key, data_nth, row, entry, record);
    };
    // When the count reaches most_damaged the loop ends with archive_damaged still in the result,
    // so the caller hears of a failure.
    for (; readable.left_out < most_damaged; ++row) {
        readable.result = read_row();
        if (readable.result == code::archive_damaged) {
            ++readable.left_out;
            continue;
        }
        using enum Limits::Place;
        // Any failure other than damage counts as behind and stops the loop, as does the end of
        // the archive. Only the latter is turned into success below.
        const auto place = readable.result.ok() ? limits.place_of(entry) : behind;
        if (place == behind || (place == within && !take(record)))
            break;
    }
    if (readable.result == code::end_of_walk)
        readable.result = 0;
    return readable;
}

Readable walk_readable(
    Code archive, int key, std::size_t record_length, const Take& take, ConstBytes first, ConstBytes last)
{
    std::vector<std::byte> record(record_length);
    Walk records(archive, key, first, last);
    int read = 0;
    const auto next = [&] {
        const NamesDamage as_left_out;
        return records.next(record) != 0;
    };
    for (; next(); ++read) {
        // Ending the walk by `take` is a success with nothing left out.
        if (!take(record))
            return {};
    }
    if (records.result() != code::archive_damaged)
        return {records.result()};
    RecordSpec start {.row = 1};  // stays so when the first record itself is damaged
    if (!first.empty()) {
        const NamesDamage as_left_out;
        ZRTKeyLocateRecSpec(archive, key, first, &start);
    }
    // If the first row is 5 and three records were read, rows 5 to 7 are done and reading goes on
    // at 8, the row that stopped the Walk.
    return read_one_by_one(archive, key, start.row + read, record, take, {archive, key, first, last});
}

}
