#include "norvo/upkeep/archive_export.h"

#include "common/upkeep.h"
#include "database/archive.h"
#include "database/marks.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/registry.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBMG.h"

namespace norvo {

static bool is_left_out(const TextExport& wish, ConstBytes record)
{
    const database::Archive& stored = *database::find_archive(wish.archive->code);
    if (wish.archive->code == DBMG::code && RecordView<DBMG::Stored>(record)[DBMG::kind] == DBMG::kit)
        return true;
    return !wish.deleted && database::has_card_header(stored)
        && database::is_marked(record, database::Mark::greyed);
}

Result do_export(const TextExport& wish, const FileSpec& path)
{
    const archinfo& archive = *wish.archive;
    Job job(id("EXPO"), MGetString(text_id::TXEX, {archive.definition->name}),
        numinfile_from_status(archive.code));
    if (!job)
        return database::code::cancelled;
    OutFile file(path);
    if (const Result placed = file.check_place(); !placed.ok())
        return placed;
    const IEMType type = create_iemspec(wish.fields);
    if (wish.names)
        file.write(names_line(archive, wish.fields) + '\r');
    std::string line;
    const bool has_prices = archive.code == DBLP::code;
    std::vector<std::byte> record(database::find_archive(archive.code)->length);
    database::Walk walk(archive.code, 1);
    std::int32_t count = 0;
    while (walk.next(record) != 0) {
        if (!job.step())
            return database::code::cancelled;
        if (is_left_out(wish, record) || !wish.conditions.pass(archive.code, record))
            continue;
        std::vector<std::byte> shown = has_prices ? price_as_text(RecordView<DBLP::Stored>(record)) : record;
        ignore(IEMExpType(type, LockCard(archive, shown), line), "the type has these columns");
        file.write(to_utf8(line));
        line.clear();
        ++count;
    }
    if (!walk.result().ok())
        return walk.result();
    if (const Result written = file.commit(); !written.ok())
        return written;
    job.finish(formatted(MGetString(text_id::TXEN), count));
    return count;
}

}
