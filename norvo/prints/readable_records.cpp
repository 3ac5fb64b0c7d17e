#include "norvo/prints/readable_records.h"

#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"

namespace norvo {

void ReadableRecords::each(
    const archinfo& archive, int key, const Take& take, ConstBytes first, ConstBytes last)
{
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    database::Walk records(archive.code, key, first, last);
    report.phase(get_num_in_file(archive.code));
    int read = 0;
    const auto next = [&] {
        const database::NamesDamage at_the_end;
        return records.next(record) != 0;
    };
    for (; next() && report.step(); ++read)
        take(record);
    if (records.result() != database::code::archive_damaged) {
        report.fail(records.result());
        return;
    }
    RecordSpec start {.row = 1};
    if (!first.empty())
        ZRTKeyLocateRecSpec(archive.code, key, first, &start);
    damaged = &archive;
    left_out = read_one_by_one(archive, key, start.row + read, take);
}

// A walk ends at a damaged record: from there on each row is read by itself. Answers how many were left out.
int ReadableRecords::read_one_by_one(const archinfo& archive, int key, int row, const Take& take)
{
    constexpr int most_damaged = 1000;  // then it isn't a few records, but the file
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    KeyEntry entry {};
    int found_damaged = 0;
    Result read;
    const auto read_row = [&] {
        const database::NamesDamage at_the_end;
        return ZRTGetData(archive.code, key, data_nth, row, entry, record);
    };
    for (; found_damaged < most_damaged && report.step(); ++row) {
        read = read_row();
        if (read.ok())
            take(record);
        else if (read == database::code::archive_damaged)
            ++found_damaged;
        else
            break;
    }
    if (read != database::code::end_of_walk)
        report.fail(read);
    return found_damaged;
}

bool ReadableRecords::finish()
{
    const bool complete = !report.stopped();
    const bool whole = report.finish();
    if (complete && left_out > 0)
        say_outcome(MGetString(id("DAMP"), {damaged->definition->name, std::to_string(left_out)}) + "\n\n"
            + failure_in_words(database::code::archive_damaged));
    return whole;
}

}
