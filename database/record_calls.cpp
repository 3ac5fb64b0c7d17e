// Single records: read, written and found one at a time.
#include "database/calls.h"

#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

// Keeps what a shorter image leaves out.
static std::vector<std::byte> laid_over(std::vector<std::byte> old, ConstBytes image)
{
    std::copy_n(image.begin(), std::min(image.size(), old.size()), old.begin());
    return old;
}

std::int32_t put_record(Call& call)
{
    if (call.owned.archive->code == id("SYST"))
        call.engine.company_groups.clear();
    const std::int32_t record_id = call.ask.record;
    const auto old = record_id > 0 ? call.file.record(call.owned, record_id) : std::nullopt;
    if (old) {
        auto record = laid_over(*old, call.data);
        if (has_card_header(*call.owned.archive))
            store_little<std::int32_t>(record.data(), record_id);
        call.file.rewrite(call.owned, record_id, record);
        return record_id;
    }
    // Only records without keys are known by a number that their caller gives.
    if (record_id != 0 && !call.owned.archive->keys.empty())
        return code::write_refused;
    return call.file.add(
        call.owned, record_id, laid_over(std::vector<std::byte>(call.owned.archive->length), call.data));
}

std::int32_t read_record(Call& call)
{
    if (!call.file.read(call.owned, call.ask.record, call.reply))
        return code::key_not_found;
    call.answer.masters = 1;
    call.answer.master_length = call.owned.archive->length;
    return 0;
}

std::int32_t delete_record(Call& call)
{
    call.file.remove(call.owned, call.ask.record);
    return 0;
}

std::int32_t read_by_key(Call& call)
{
    const auto entry = call.file.first(call.owned, call.ask.key, call.text());
    if (!entry)
        return code::key_not_found;
    call.answer.record = entry->id;
    return call.file.read(call.owned, entry->id, call.reply) ? 0 : code::archive_damaged;
}

static std::int32_t answer_entry(Call& call, const std::optional<Entry>& entry)
{
    if (!entry)
        return code::key_not_found;
    call.answer.record = entry->id;
    if (call.ask.value != 0)
        call.answer.value = call.file.row_of(call.owned, call.ask.key, *entry);
    return 0;
}

std::int32_t find_key(Call& call)
{
    return answer_entry(call, call.file.first(call.owned, call.ask.key, call.text()));
}

std::int32_t locate_key(Call& call)
{
    return answer_entry(call, call.file.first_from(call.owned, call.ask.key, call.text()));
}

}
