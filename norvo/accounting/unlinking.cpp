#include "norvo/accounting/unlinking.h"

#include "database/records.h"
#include "database/transaction.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRD.h"
#include "records/DBRP.h"

namespace norvo {

// Takes the entry's number from those of the records that have it, and counts them on top of `cleared`.
template <class Of>
static Result clear_links(
    Result cleared, const KeyValue<Of>& records, const TypedField<Of, std::int32_t>& link, std::int32_t entry)
{
    if (!cleared.ok())
        return cleared;
    auto linked = scan(records);
    for (auto& record : linked) {
        if (record[link] != entry)
            continue;
        record.set(link, 0);
        if (const Result stored = store_record(record); !stored.ok())
            return stored;
        ++cleared.code;
    }
    return linked.result().ok() ? cleared : linked.result();
}

static Result unlink_entries(const Range<DayNumber>& period, const Bit<DBPN::Stored>& mark,
    Result (*let_go)(RecordView<DBPN::Stored> entry))
{
    Transaction transaction;
    std::int32_t unlinked = 0;
    auto entries = scan_between(DBPN::by_date(period.from), DBPN::by_date(period.to));
    for (auto& entry : entries) {
        const Result links = let_go(entry);
        if (!links.ok())
            return links;
        if (links == 0)
            continue;
        entry.set(mark);
        if (const Result marked = store_record(entry); !marked.ok())
            return marked;
        ++unlinked;
    }
    const Result result = entries.result().ok() ? transaction.commit() : entries.result();
    return result.ok() ? Result(unlinked) : result;
}

Result unlink_open_items(const Range<DayNumber>& period)
{
    return unlink_entries(period, DBPN::items_unlinked, [](RecordView<DBPN::Stored> entry) {
        const std::int32_t number = entry[DBPN::number];
        const Result items = clear_links(0, DBPA::by_entry(number), DBPA::entry, number);
        return clear_links(items, DBRP::by_entry(number), DBRP::entry, number);
    });
}

Result unlink_deferred_vat(const Range<DayNumber>& period)
{
    return unlink_entries(period, DBPN::deferred_vat_unlinked, [](RecordView<DBPN::Stored> entry) {
        const std::int32_t number = entry[DBPN::number];
        const Result documents = clear_links(0, DBFD::by_entry(number), DBFD::entry, number);
        return clear_links(documents, DBRD::by_date(entry[DBPN::date]), DBRD::entry, number);
    });
}

std::int32_t entry_of_deferred_vat(RecordView<DBFD::Stored> document)
{
    if (document[DBFD::entry] != 0 || document[DBFD::protocol] == 0)
        return document[DBFD::entry];
    const auto invoice = find_record(
        DBPN::by_register(document[DBFD::vat_register], document[DBFD::date], document[DBFD::protocol]));
    return invoice[DBPN::deferred_vat_unlinked] ? invoice[DBPN::number] : 0;
}

}
