// What goes with every write of a record, whoever asks for it.
#include "database/calls.h"
#include "database/references.h"
#include "database/users.h"

#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

// Places in the card header that only the database writes.
static constexpr std::size_t created_place = 4;
static constexpr std::size_t creator_place = 12;
static constexpr std::size_t modified_place = 14;
static constexpr std::size_t modifier_place = 20;

static void stamp(
    std::vector<std::byte>& record, std::size_t moment_place, std::size_t user_place, Call& call)
{
    const Moment moment = now();
    store_little<std::uint16_t>(record.data() + moment_place, moment.day);
    store_little<std::uint32_t>(record.data() + moment_place + 2, moment.time);
    store_little<std::uint16_t>(record.data() + user_place, static_cast<std::uint16_t>(call.session.user));
}

void add_to_journal(CompanyFile& file, const Session& session, std::int32_t action,
    std::span<const std::int32_t, 4> about, ConstBytes text)
{
    constexpr std::size_t text_place = 34;
    if (!session.journal)
        return;
    const OwnedArchive journal = shared_by_all(id("LGLG"));
    std::vector<std::byte> line(journal.archive->length);
    const Moment moment = now();
    store_little<std::int32_t>(line.data(), file.next_id(journal));
    store_little<std::uint16_t>(line.data() + 4, moment.day);
    store_little<std::uint32_t>(line.data() + 6, moment.time);
    store_little<std::uint16_t>(line.data() + 10, static_cast<std::uint16_t>(session.user));
    store_little<std::uint16_t>(line.data() + 12, static_cast<std::uint16_t>(session.id));
    store_little<std::int32_t>(line.data() + 14, action);
    for (std::size_t i = 0; i < about.size(); ++i)
        store_little<std::int32_t>(line.data() + 18 + 4 * i, about[i]);
    std::copy_n(text.begin(), std::min(text.size(), line.size() - text_place), line.begin() + text_place);
    file.add(journal, 0, std::move(line));
}

// Rows go with their card's entry.
static void journal_record(Call& call, std::int32_t action, std::int32_t record_id, ConstBytes record)
{
    if (is_detail(*call.owned.archive))
        return;
    const std::int32_t about[] = {static_cast<std::int32_t>(call.owned.archive->code), record_id, 0, 0};
    add_to_journal(call.file, call.session, action, about, record);
}

// Stock that one session rebuilds stays as it is for all others.
static void check_stock_is_free(const Call& call)
{
    if (call.owned.archive->code != id("DBMV"))
        return;
    for (const auto& [number, session] : call.engine.sessions)
        if (number != call.session.id && session.common_flags != 0)
            Kt2ExcLeave(code::write_refused, 0);
}

std::int32_t add_record(
    Call& call, std::int32_t wanted_id, std::vector<std::byte> record, std::int32_t action)
{
    check_stock_is_free(call);
    const std::int32_t record_id = wanted_id != 0 ? wanted_id : call.file.next_id(call.owned);
    if (has_card_header(*call.owned.archive)) {
        stamp(record, created_place, creator_place, call);
        stamp(record, modified_place, modifier_place, call);
        store_little<std::int32_t>(record.data(), record_id);
    }
    if (call.owned.archive->code == id("TBPU")) {
        guard_user(call, record_id, nullptr, record);
        keep_last_user(call.file, record_id);
    }
    if (call.owned.archive->code == id("SYST"))
        store_checksum(record);
    call.file.add(call.owned, record_id, record);
    journal_record(call, action, record_id, record);
    return record_id;
}

void change_record(Call& call, std::int32_t record_id, const std::vector<std::byte>& old,
    std::vector<std::byte> record, std::int32_t action)
{
    check_stock_is_free(call);
    if (has_card_header(*call.owned.archive)) {
        std::copy_n(old.begin() + created_place, 6, record.begin() + created_place);
        std::copy_n(old.begin() + creator_place, 2, record.begin() + creator_place);
        stamp(record, modified_place, modifier_place, call);
        store_little<std::int32_t>(record.data(), record_id);
    }
    if (call.owned.archive->code == id("TBPU"))
        guard_user(call, record_id, &old, record);
    if (call.owned.archive->code == id("SYST"))
        follow_sharing(call, record_id, old, record);
    call.file.rewrite(call.owned, record_id, old, record);
    release_references(call, old, record);
    journal_record(call, action, record_id, record);
}

void drop_record(Call& call, std::int32_t record_id, std::int32_t action)
{
    check_stock_is_free(call);
    const auto old = call.file.record(call.owned, record_id);
    if (!old)
        Kt2ExcLeave(code::write_refused, 0);
    if (call.owned.archive->code == id("TBPU"))
        forget_user(call, record_id);
    call.file.remove(call.owned, record_id);
    release_references(call, *old, {});
    journal_record(call, action, record_id, *old);
}

}
