/*
 * Walks an archive for a plain list: each record that can be read is a step of the report and goes
 * to the caller, and the number left out is kept until finish() tells it.
 */
#include "norvo/prints/readable_records.h"

#include "database/readable_walk.h"
#include "norvo/cards/card.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"

namespace norvo {

void ReadableRecords::each(
    const archinfo& archive, int key, const Take& take, ConstBytes first, ConstBytes last)
{
    // The bar counts the whole archive, even when first and last limit the walk.
    report.phase(get_num_in_file(archive.code));
    const auto take_step = [&](ConstBytes record) {
        if (!report.step())
            return false;
        take(record);
        return true;
    };
    const auto length = static_cast<std::size_t>(archive.record_length);
    const database::Readable read
        = database::walk_readable(archive.code, key, length, take_step, first, last);
    report.fail(read.result);
    if (read.left_out > 0)
        damaged = &archive;
    left_out = read.left_out;
}

bool ReadableRecords::finish()
{
    // It must be asked before the report finishes, because a closed report always counts as
    // stopped.
    const bool complete = !report.stopped();
    const bool whole = report.finish();
    if (complete && left_out > 0)
        say_outcome(MGetString(id("DAMP"), {damaged->definition->name, std::to_string(left_out)}) + "\n\n"
            + failure_in_words(database::code::archive_damaged));
    return whole;
}

}
