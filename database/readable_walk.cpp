#include "database/readable_walk.h"

#include "database/network/traffic.h"
#include "database/records.h"

#include <vector>

namespace database {

using Take = std::function<bool(ConstBytes record)>;

// A walk ends at a damaged record: from there on each row is read by itself.
static Readable read_one_by_one(Code archive, int key, int row, RecordBytes record, const Take& take)
{
    constexpr int most_damaged = 1000;  // then it isn't a few records, but the file
    KeyEntry entry {};
    Readable readable;
    const auto read_row = [&] {
        const NamesDamage as_left_out;
        return ZRTGetData(archive, key, data_nth, row, entry, record);
    };
    for (; readable.left_out < most_damaged; ++row) {
        readable.result = read_row();
        if (readable.result == code::archive_damaged)
            ++readable.left_out;
        else if (!readable.result.ok() || !take(record))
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
        if (!take(record))
            return {};
    }
    if (records.result() != code::archive_damaged)
        return {records.result()};
    RecordSpec start {.row = 1};
    if (!first.empty())
        ZRTKeyLocateRecSpec(archive, key, first, &start);
    return read_one_by_one(archive, key, start.row + read, record, take);
}

}
