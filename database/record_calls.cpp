// Single records: read, written and found one at a time.
#include "database/calls.h"

#include <algorithm>
#include <utility>

namespace database {

// What this session read is what its next write starts from.
static void remember(Call& call, std::int32_t record_id, ConstBytes record)
{
    // Other archives aren't remembered, since only shared records are merged when they are
    // written.
    if (is_shared_record(call.owned.archive->code))
        call.session.seen[place_of(call.owned, record_id)].assign(record.begin(), record.end());
}

std::int32_t put_record(Call& call)
{
    const Archive& archive = *call.owned.archive;
    const std::int32_t record_id = call.ask.record;
    // Without a current record, be it that the number is 0, negative or not found, this becomes an
    // addition.
    const auto current = record_id > 0 ? call.file.record(call.owned, record_id) : std::nullopt;
    std::vector<std::byte> record = current ? *current : std::vector<std::byte>(archive.length);
    // Data shorter than the record changes only its beginning: of 100 bytes, 60 sent leave the
    // last 40 as stored, or zero in a new record. Longer data is cut.
    std::copy_n(call.data.begin(), std::min(call.data.size(), record.size()), record.begin());
    if (!current) {
        // Only records without keys are known by a number that their caller gives: that of a company.
        constexpr std::int32_t last_company = 0x7FFF;
        // In an archive with keys a number that isn't found is refused, so a write to a record
        // deleted meanwhile doesn't bring it back. Without keys, 1 to 32767 may be chosen by the
        // caller.
        if (record_id != 0 && (!archive.keys.empty() || record_id < 0 || record_id > last_company))
            return code::write_refused;
        return add_record(call, record_id, std::move(record), request::add_record);
    }
    if (is_shared_record(archive.code)) {
        // If this session never read the record, its current state counts as seen. Otherwise what
        // was seen stays the base, even when others have written since.
        const auto seen = call.session.seen.try_emplace(place_of(call.owned, record_id), *current).first;
        std::vector<std::byte> merged = merged_shared(archive.code, *current, seen->second, record);
        // The merged record goes on to be stored, while `seen` is to get the session's own
        // version: it hasn't read what others changed, and its next write must not look as if it
        // had undone that.
        call.knows_when_written(call.session.seen, seen->first, std::exchange(record, std::move(merged)));
    }
    change_record(call, record_id, *current, std::move(record), request::write_record);
    return record_id;
}

std::int32_t read_record(Call& call)
{
    // The record is appended to the reply, so its start is noted to remember the record without
    // what stands before it.
    const std::size_t start = call.reply.size();
    if (!call.file.read(call.owned, call.ask.record, call.reply))
        return code::key_not_found;
    remember(call, call.ask.record, ConstBytes(call.reply).subspan(start));
    call.answer.masters = 1;
    call.answer.master_length = call.owned.archive->length;
    return 0;
}

std::int32_t delete_record(Call& call)
{
    drop_records(call, {&call.ask.record, 1}, request::delete_record);
    return 0;
}

std::int32_t read_by_key(Call& call)
{
    const Page* found = call.file.find(call.owned, call.ask.key, call.text());
    if (!found)
        return code::key_not_found;
    call.answer.record = found->id(0);
    // Unlike read_record, this leaves `seen` alone: a shared record read by key doesn't become the
    // base of the next write.
    call.append(found->record(0));
    return 0;
}

static std::int32_t answer_entry(Call& call, const Page* found)
{
    if (!found)
        return code::key_not_found;
    call.answer.record = found->id(0);
    // The row is looked up only for callers who ask with a `value` other than 0; it comes back in
    // the same field.
    if (call.ask.value != 0)
        call.answer.value = call.file.row_of(call.owned, call.ask.key, found->entry(0));
    return 0;
}

std::int32_t find_key(Call& call)
{
    return answer_entry(call, call.file.find(call.owned, call.ask.key, call.text()));
}

std::int32_t locate_key(Call& call)
{
    return answer_entry(call, call.file.locate(call.owned, call.ask.key, call.text()));
}

}
