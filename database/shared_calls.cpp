// The records that all sessions share: common data, each company's status and its fixed codes. Every session
// keeps a copy and writes it back whole; only what it changed is stored.
#include "database/calls.h"

#include "database/merge.h"
#include "database/postings/postings.h"
#include "database/renewed_records.h"
#include "kt4/base/memory.h"
#include "records/CMMN.h"
#include "records/DBCE.h"
#include "records/SYST.h"
#include "rules/depreciation.h"

#include <zlib.h>

#include <algorithm>
#include <utility>

namespace database {

// Ties an archive to the field of the status record that counts its numbers.
struct Counter {
    Code archive;
    Field field;
};

// The last number given in each archive, in the company's status record.
static constexpr Counter status_counters[] = {
    {id("DBPN"), SYST::last_entry},
    {id("DBPA"), SYST::last_open_item},
    {id("DBFD"), SYST::last_deferred_vat},
    {id("TBDP"), SYST::last_vat_return},
    {id("TBLQ"), SYST::last_settlement},
    {id("DBIL"), SYST::last_vat_operation},
    {id("DBPM"), SYST::last_fee},
    {id("DBMV"), SYST::last_movement},
    {id("DBDF"), SYST::last_document},
    {id("DBCS"), SYST::last_discount_class},
    {id("DBPR"), SYST::last_commission},
    {id("DBAC"), SYST::last_agreement},
    {id("DBEF"), SYST::last_bill},
    {id("DBOR"), SYST::last_customer_order},
    {id("DBAQ"), SYST::last_supplier_order},
    {id("DBSN"), SYST::last_receipt},
    {id("DBLO"), SYST::last_lot},
    {id("DBML"), SYST::last_lot_movement},
    {id("DBMC"), SYST::last_centre_movement},
    {id("DBDR"), SYST::last_distribution},
    {id("DBCA"), SYST::last_aggregation},
    {id("DBDI"), SYST::last_intrastat},
    {id("DBOF"), SYST::last_quote},
};
// Codes given to new customers, payees and articles count in the company's status when it has its own, else
// in the common data, where the users' numbers count too. Assets count year by year.
static constexpr Field other_counters[] = {SYST::last_customer, SYST::last_payee, SYST::last_article,
    SYST::last_asset, SYST::last_asset_next_year, CMMN::last_customer, CMMN::last_payee, CMMN::last_article,
    CMMN::last_user};

// Only these first bytes of the status record enter its checksum.
static constexpr std::size_t checked_length = 44;

// Common data have a single record, number 1; the others have one for each company, under the
// company's number.
static std::int32_t shared_id(const Session& session, Code archive)
{
    return archive == id("CMMN") ? 1 : session.company;
}

bool is_shared_record(Code archive)
{
    return archive == id("SYST") || archive == id("CMMN") || archive == id("TBXF");
}

// Has to run after the last change to the checked bytes, or the stored sum no longer fits them.
void store_checksum(std::span<std::byte> status)
{
    const auto* bytes = reinterpret_cast<const Bytef*>(status.data());
    store_little<std::uint32_t>(
        SYST::checksum.in(status).data(), static_cast<std::uint32_t>(crc32(0, bytes, checked_length)));
}

static std::int32_t number_in(ConstBytes record, const Field& field)
{
    return load_little<std::int32_t>(field.in(record).data());
}

// Fields are compared by their id, so one test serves the status record and the common data alike.
static bool is_counter(const Field& field)
{
    return std::ranges::find(other_counters, field.id, &Field::id) != std::end(other_counters)
        || std::ranges::any_of(
            status_counters, [&](const Counter& counter) { return counter.field.id == field.id; });
}

// Sets the counters of the first table to the highest number found among the company's cards.
// Those for customers, payees, articles, assets and users stay as they are, and the checksum isn't
// renewed here.
void count_from_cards(CompanyFile& file, std::int32_t company, std::span<std::byte> status)
{
    for (const Counter& counter : status_counters)
        store_little<std::int32_t>(
            counter.field.in(status).data(), file.last_id({find_archive(counter.archive), company, company}));
}

// Here current is what the file holds, seen what the client last knew, and written what it sends.
// Other fields are merged as they come; counters are worked out from all three numbers, since
// several sessions may have moved them on meanwhile.
std::vector<std::byte> merged_shared(Code code, ConstBytes current, ConstBytes seen, ConstBytes written)
{
    const Archive& archive = *find_archive(code);
    std::vector<std::byte> merged = merge_changes(archive, current, seen, written);
    for (const Field& field : archive.fields)
        if (is_counter(field))
            store_little<std::int32_t>(field.in(std::span(merged)).data(),
                merged_counter(number_in(seen, field), number_in(written, field), number_in(current, field)));
    // This comes last because the merged fields may lie within the checked bytes.
    if (code == id("SYST"))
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
    // A remote client may never get this reply, so its copy waits apart until its arrival is
    // known; a local one counts at once.
    auto& copies = call.session.is_remote() ? call.session.copies_on_their_way : call.session.copies;
    copies[archive] = *record;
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
    // Starting from the current record lets a client send less than the whole: what it leaves out
    // is taken as it stands in the file. Anything beyond the record's length is dropped.
    std::vector<std::byte> written = *current;
    std::copy_n(call.data.begin(), std::min(call.data.size(), written.size()), written.begin());
    // Who never read the record means all that he writes.
    std::vector<std::byte>& copy = call.session.copies.try_emplace(archive, *current).first->second;
    std::vector<std::byte> merged = merged_shared(archive, *current, copy, written);
    if (archive == id("SYST"))
        follow_sharing(call, place, *current, merged);
    post_company_record(call, archive, place, *current, merged);
    call.file.rewrite(shared_by_all(archive), place, *current, merged);
    // The copy becomes what the client sent, not the merged record, because that is what it still
    // has. Suppose another session changed a 5 to 7: were 7 noted as seen, the client's unchanged
    // 5 would look like a change next time and undo the 7.
    call.knows_when_written(call.session.copies, archive, std::move(written));
    return 0;
}

// Changes one counter in a copy of the old record, which must be the one now in the file, and
// renews the checksum where the record has one.
static void store_counter(CompanyFile& file, Code archive, std::int32_t record_id,
    const std::vector<std::byte>& old, const Field& counter, std::int32_t number)
{
    std::vector<std::byte> record = old;
    store_little<std::int32_t>(counter.in(std::span(record)).data(), number);
    if (archive == id("SYST"))
        store_checksum(record);
    file.rewrite(shared_by_all(archive), record_id, old, record);
}

// Leaves the request at the largest number, since adding 1 would overflow.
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
    std::int32_t number = number_in(*status, counter->field);
    // A number above the highest card is free without a look at the file; below it, those in use
    // are skipped. With the counter at 7, cards 8 and 9 in use and 12 the highest, 8 and 9 are
    // passed over and 10 is given.
    do
        number = after(number);
    while (number <= call.file.last_id(call.owned) && call.file.exists(call.owned, number));
    // The counter is stored now, before the card itself exists, so the next request gets another
    // number.
    store_counter(call.file, id("SYST"), call.session.company, *status, counter->field, number);
    return number;
}

// The first free one of the year of purchase. Only this year and the next have a counter.
static std::int32_t take_asset_number(Call& call, DayNumber bought)
{
    const auto stored = call.file.record(shared_by_all(id("SYST")), call.session.company);
    if (!stored)
        return 0;
    const RecordView<SYST::Stored> status(*stored);
    const int current = status[SYST::vat_year];
    // An asset without a date of purchase counts in the current year.
    const int year = bought ? calendar_date(bought).year : current;
    const auto& counter = year == current ? SYST::last_asset : SYST::last_asset_next_year;
    std::int32_t count = status[counter];
    // Every candidate is looked up, because the card's number is made of year and count together.
    // With the count at 4 and the fifth asset there already, the sixth is given.
    do
        count = after(count);
    while (call.file.exists(call.owned, rules::asset_number(year, count)));
    // For any other year both counters stay as they are, and the lookup above keeps a stored
    // asset's number from being given again.
    if (year == current || year == current + 1)
        store_counter(call.file, id("SYST"), call.session.company, *stored, counter, count);
    return rules::asset_number(year, count);
}

// Assets need their date of purchase from the head to find the year; other cards are numbered by
// their archive alone.
std::int32_t take_card_number(Call& call, ConstBytes head)
{
    if (call.owned.archive->code == DBCE::code)
        return take_asset_number(call, RecordView<DBCE::Stored>(head)[DBCE::bought_on]);
    return take_number(call);
}

// Only ever raises the counter: a user with a lower number changes nothing.
void keep_last_user(CompanyFile& file, std::int32_t number)
{
    const auto common = file.record(shared_by_all(id("CMMN")), 1);
    if (common && number_in(*common, CMMN::last_user) < number)
        store_counter(file, id("CMMN"), 1, *common, CMMN::last_user, number);
}

// The procedure works on a copy, and the file is written only when that copy differs in the end.
// Without a common record it isn't called at all.
void change_common(CompanyFile& file, const std::function<void(RecordRef<CMMN::Stored>)>& change)
{
    const OwnedArchive common = shared_by_all(CMMN::code);
    const auto old = file.record(common, 1);
    if (!old)
        return;
    std::vector<std::byte> changed = *old;
    change(RecordRef<CMMN::Stored>(changed));
    if (changed != *old)
        file.rewrite(common, 1, *old, changed);
}

// The last code given to a customer or an article. A customer's number is taken by asking for it; an
// article's is only noted.
std::int32_t next_number(Call& call)
{
    const bool of_customers = call.ask.value == 0;
    const Archive& archive = *find_archive(of_customers ? id("DBCF") : id("DBMG"));
    // A home other than 0 means that the company has its own cards of this kind, and so its own
    // counter.
    const bool own = call.engine.owned(call.session, archive).home != 0;
    const Code holder = own ? id("SYST") : id("CMMN");
    const Field& counter = own ? Field(of_customers ? SYST::last_customer : SYST::last_article)
                               : Field(of_customers ? CMMN::last_customer : CMMN::last_article);
    const std::int32_t holder_id = shared_id(call.session, holder);
    const auto record = call.file.record(shared_by_all(holder), holder_id);
    if (!record)
        return code::key_not_found;
    const std::int32_t last = std::min(number_in(*record, counter), highest_counted);
    // A number above the highest counted one is ignored as if none had been named, so it can't
    // push the counter up.
    const std::int32_t wanted = call.ask.record <= highest_counted ? call.ask.record : 0;
    // With 120 as the last and no number named, a customer gets 121 while an article's counter
    // stays at 120. Naming 150 gives 150 for both; naming 100 changes neither result, so the
    // counter doesn't fall back.
    const std::int32_t number = std::max(wanted, of_customers ? last + 1 : last);
    store_counter(call.file, holder, holder_id, *record, counter, number);
    return number;
}

}
