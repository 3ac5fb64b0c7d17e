// The records that all sessions share: common data, each company's status and its fixed codes. Every session
// keeps a copy and writes it back whole; only what it changed is stored.
#include "database/calls.h"

#include "database/merge.h"
#include "kt4/base/memory.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

namespace database {

struct Counter {
    Code archive;
    std::uint16_t place;
};

// The last number given in each archive, in the company's status record.
static constexpr Counter status_counters[]
    = {{id("DBPN"), 26}, {id("DBPA"), 44}, {id("DBCE"), 50}, {id("DBFD"), 182}, {id("TBDP"), 330},
        {id("TBLQ"), 334}, {id("DBIL"), 380}, {id("DBPM"), 448}, {id("DBMV"), 470}, {id("DBDF"), 488},
        {id("DBCS"), 492}, {id("DBPR"), 498}, {id("DBAC"), 504}, {id("DBEF"), 508}, {id("DBOR"), 514},
        {id("DBAQ"), 524}, {id("DBSN"), 534}, {id("DBLO"), 548}, {id("DBML"), 552}, {id("DBMC"), 918},
        {id("DBDR"), 924}, {id("DBCA"), 930}, {id("DBDI"), 934}, {id("DBOF"), 942}};
// Codes given to new customers, payees and articles count here when the company has its own, else in the
// common data.
static constexpr std::uint16_t own_codes[] = {816, 820, 824};
static constexpr std::uint16_t common_codes[] = {40, 44, 48};
static constexpr std::uint16_t last_user = 60;

static constexpr std::size_t checksum_place = 874;
static constexpr std::size_t checked_length = 44;

static std::int32_t shared_id(const Session& session, Code archive)
{
    return archive == id("CMMN") ? 1 : session.company;
}

bool is_shared_record(Code archive)
{
    return archive == id("SYST") || archive == id("CMMN") || archive == id("TBXF");
}

void store_checksum(std::span<std::byte> status)
{
    const auto* bytes = reinterpret_cast<const Bytef*>(status.data());
    store_little<std::uint32_t>(
        status.data() + checksum_place, static_cast<std::uint32_t>(crc32(0, bytes, checked_length)));
}

static std::vector<std::uint16_t> counter_places(Code archive)
{
    std::vector<std::uint16_t> places;
    if (archive == id("SYST")) {
        for (const Counter& counter : status_counters)
            places.push_back(counter.place);
        places.insert(places.end(), std::begin(own_codes), std::end(own_codes));
    } else if (archive == id("CMMN")) {
        places.assign(std::begin(common_codes), std::end(common_codes));
        places.push_back(last_user);
    }
    return places;
}

std::vector<std::byte> merged_shared(Code archive, ConstBytes current, ConstBytes seen, ConstBytes written)
{
    std::vector<std::byte> merged(current.begin(), current.end());
    merge_changes(merged, seen, written);
    const auto number = [](ConstBytes record, std::size_t place) {
        return load_little<std::int32_t>(record.data() + place);
    };
    for (const std::uint16_t place : counter_places(archive))
        store_little<std::int32_t>(merged.data() + place,
            merged_counter(number(seen, place), number(written, place), number(current, place)));
    if (archive == id("SYST"))
        store_checksum(merged);
    return merged;
}

std::int32_t read_shared(Call& call)
{
    const Code archive = call.ask.archive;
    if (!is_shared_record(archive))
        return bad_argument;
    const auto record = call.file.record(shared_by_all(archive), shared_id(call.session, archive));
    if (!record)
        return code::key_not_found;
    call.session.copies[archive] = *record;
    call.append(record->data(), record->size());
    return 0;
}

std::int32_t write_shared(Call& call)
{
    const Code archive = call.ask.archive;
    if (!is_shared_record(archive))
        return bad_argument;
    const std::int32_t place = shared_id(call.session, archive);
    const auto current = call.file.record(shared_by_all(archive), place);
    if (!current)
        return code::key_not_found;
    std::vector<std::byte> written = *current;
    std::copy_n(call.data.begin(), std::min(call.data.size(), written.size()), written.begin());
    // Who never read the record means all that he writes.
    std::vector<std::byte>& copy = call.session.copies.try_emplace(archive, *current).first->second;
    const std::vector<std::byte> merged = merged_shared(archive, *current, copy, written);
    call.file.rewrite(shared_by_all(archive), place, *current, merged);
    if (archive == id("SYST"))
        follow_sharing(call, place, *current, merged);
    copy = written;
    return 0;
}

static void store_counter(CompanyFile& file, Code archive, std::int32_t record_id,
    const std::vector<std::byte>& old, std::size_t place, std::int32_t number)
{
    std::vector<std::byte> record = old;
    store_little<std::int32_t>(record.data() + place, number);
    if (archive == id("SYST"))
        store_checksum(record);
    file.rewrite(shared_by_all(archive), record_id, old, record);
}

static std::int32_t after(std::int32_t number)
{
    if (number == INT32_MAX)
        Kt2ExcLeave(code::write_refused, 0);
    return number + 1;
}

// Takes the next number after a counter of the company's status record; 0 for an archive without counter.
std::int32_t take_number(Call& call)
{
    const auto* counter = std::ranges::find(status_counters, call.owned.archive->code, &Counter::archive);
    if (counter == std::end(status_counters))
        return 0;
    const auto status = call.file.record(shared_by_all(id("SYST")), call.session.company);
    if (!status)
        return 0;
    std::int32_t number = load_little<std::int32_t>(status->data() + counter->place);
    do
        number = after(number);
    while (number <= call.file.last_id(call.owned) && call.file.exists(call.owned, number));
    store_counter(call.file, id("SYST"), call.session.company, *status, counter->place, number);
    return number;
}

void keep_last_user(CompanyFile& file, std::int32_t number)
{
    const auto common = file.record(shared_by_all(id("CMMN")), 1);
    if (common && load_little<std::int32_t>(common->data() + last_user) < number)
        store_counter(file, id("CMMN"), 1, *common, last_user, number);
}

// The last code given to a customer or an article. A customer's number is taken by asking for it; an
// article's is only noted.
std::int32_t next_number(Call& call)
{
    const bool of_customers = call.ask.value == 0;
    const Archive& archive = *find_archive(of_customers ? id("DBCF") : id("DBMG"));
    const bool own = call.engine.owned(call.session, archive).home != 0;
    const Code holder = own ? id("SYST") : id("CMMN");
    const std::size_t place = (own ? own_codes : common_codes)[of_customers ? 0 : 2];
    const std::int32_t holder_id = shared_id(call.session, holder);
    const auto record = call.file.record(shared_by_all(holder), holder_id);
    if (!record)
        return code::key_not_found;
    const auto last = load_little<std::int32_t>(record->data() + place);
    const std::int32_t number = std::max(call.ask.record, of_customers ? after(last) : last);
    store_counter(call.file, holder, holder_id, *record, place, number);
    return number;
}

}
