/*
 * Moves cards dated after the old fiscal year's end out of that year, then sets the document
 * counters to match. run() has move_all() clear the previous-year mark on entries, sales documents
 * and goods movements, and only then calls turn_counters(). That one lets read_numbers() gather
 * into `series`, by counter, the last number of the old year and the first of the new, and writes
 * the result to the document types. Cards that refuse the change are named in EarlyCards and don't
 * stop the rest; any other failure ends the run.
 */
#include "norvo/upkeep/early_cards.h"

#include "common/year-books.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/orders/order.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "rules/document_numbers.h"

#include <limits>
#include <map>
#include <string>
#include <vector>

namespace norvo {

namespace {

// Upper end for scans that have none: documents may be dated any time after the old year.
constexpr DayNumber last_of_all = std::numeric_limits<DayNumber>::max();

using Issued = std::pair<DayNumber, std::int32_t>;  // the later one is greater

// The numbers that a type has given, for itself and for those that borrow them.
struct Series {
    // Compared by date first and by number only within a day. It stays {0, 0} while no document of
    // the old year is found.
    Issued last_of_old_year;
    // The lowest number found, not that of the earliest date; 0 while there is none.
    std::int32_t first_of_new_year = 0;
};

class EarlyCardsMove {
public:
    EarlyCardsMove(Job& job, const Range<DayNumber>& old_year, EarlyCards& cards)
        : job(job)
        , old_year(old_year)
        , first_day(static_cast<DayNumber>(old_year.to + 1))
        , cards(cards)
    {
    }
    Result run();

private:
    template <class Of>
    Result move_all(const auto& by_date, const TypedField<Of, holds::Date>& date, const auto& is_moved,
        const auto& change);
    std::int32_t counter_of_series(const std::string& type, const std::string& suffix);
    template <class Of>
    Result read_numbers(const TradeFields& fields, const auto& by_date, const auto& is_numbered);
    Issued end_of_old_year(DocumentType type, const Series& given) const;
    Result turn_counters();
    void name_left(Code archive, std::int32_t number, DayNumber date, Result why);

    Job& job;
    const Range<DayNumber> old_year;
    const DayNumber first_day;
    EarlyCards& cards;
    int left = 0;
    // Holds a 0 too, so that a type numbered elsewhere is looked up just once.
    std::map<std::pair<std::string, std::string>, std::int32_t> counters;  // by type and suffix
    std::map<std::int32_t, Series> series;                                 // by the counter
};

}

// With eight refusals the first five are named, the sixth adds the ellipsis and the last two add
// nothing. `why` is overwritten each time, so that the last reason remains.
void EarlyCardsMove::name_left(Code archive, std::int32_t number, DayNumber date, Result why)
{
    cards.why = why;
    constexpr int most_named = 5;
    if (++left <= most_named)
        add_to_list(cards.left,
            MGetString(archive) + ' ' + formatted(MGetString(text_id::CHen), number, day_in_words(date)));
    else if (left == most_named + 1)
        cards.left += " …";
}

// They are found first: a write moves them within the key.
template <class Of>
Result EarlyCardsMove::move_all(
    const auto& by_date, const TypedField<Of, holds::Date>& date, const auto& is_moved, const auto& change)
{
    std::vector<Filed<Of>> found;
    auto heads = scan_between(by_date(first_day), by_date(last_of_all));
    for (const auto& head : heads)
        if (is_moved(head))
            found.push_back(head);
    // No phase is announced for an archive that has nothing to move.
    if (!found.empty())
        job.phase(MGetString(Of::code), static_cast<std::int32_t>(found.size()));
    for (const Filed<Of>& head : found) {
        if (!job.step(std::to_string(head.id)))
            return 0;
        const Result moved
            = change_card<Of>(head.id, [&](Record<Of>& card) -> Result { return change(card), 0; });
        // A refusal concerns this one card, so it is named and the loop goes on. Other failures
        // end the move at once.
        if (refuses(moved.code))
            name_left(Of::code, head.id, head[date], moved);
        else if (!moved.ok())
            return moved;
        else
            ++cards.taken;
    }
    return heads.result();
}

// 0 for what was numbered elsewhere.
std::int32_t EarlyCardsMove::counter_of_series(const std::string& type, const std::string& suffix)
{
    // A new key starts with 0 and keeps it unless the document's suffix is the type's own. Only
    // then is the counter looked up, which may belong to another type that lends it.
    const auto [known, is_new] = counters.try_emplace({type, suffix});
    if (is_new && find_record(TBTD::by_code(type))[TBTD::TDsu] == suffix)
        known->second = counter_of(type, true).id;
    return known->second;
}

// Takes one kind of document from the old year's first day onwards. With 410 and 412 on the old
// year's last days and 413 and 415 in the new one, the counter's series gets 412 with its date as
// the last of the old year, and 413 as the first of the new.
template <class Of>
Result EarlyCardsMove::read_numbers(const TradeFields& fields, const auto& by_date, const auto& is_numbered)
{
    auto heads = scan_between(by_date(old_year.from), by_date(last_of_all));
    for (Filed<Of>& stored : heads) {
        const TradeHead head(fields.head, stored.bytes());
        const std::int32_t counter
            = is_numbered(stored) ? counter_of_series(head[&OfHead::type], head[&OfHead::suffix]) : 0;
        // Without a number from a counter here, the document says nothing about where a series
        // stands.
        if (counter == 0)
            continue;
        auto& [last_of_old_year, first_of_new_year] = series[counter];
        const std::int32_t number = head[&OfHead::number];
        if (const DayNumber date = head[&OfHead::date]; date < first_day)
            last_of_old_year = std::max(last_of_old_year, Issued {date, number});
        else if (first_of_new_year == 0 || number < first_of_new_year)
            first_of_new_year = number;
    }
    return heads.result();
}

// Where documents of both years are deleted, nobody knows which was its last: it goes on behind all.
Issued EarlyCardsMove::end_of_old_year(DocumentType type, const Series& given) const
{
    // Date and number of the last deleted document, in the same order as Issued, so that both can
    // be compared with std::max.
    const Issued purged {type[TBTD::purged_date], type[TBTD::purged]};
    const Issued last
        = purged.first < old_year.from ? given.last_of_old_year : std::max(given.last_of_old_year, purged);
    // Only the deleted one can lie in the new year, since read_numbers() keeps earlier dates alone
    // in last_of_old_year. The counter's present number is then taken.
    if (last.first >= first_day)
        return {given.last_of_old_year.first, type[TBTD::TDu2]};
    // No document of the old year is known. If the new year begins with 413, the old one ended at
    // 412; without that either, the counter stays where it is.
    if (last.second == 0)
        return {0, given.first_of_new_year != 0 ? given.first_of_new_year - 1 : type[TBTD::TDu2]};
    return last;
}

// The new year counts on, and the old one from where it was before, so that its last documents can still be
// written.
Result EarlyCardsMove::turn_counters()
{
    // Makes a test for cards of one archive out of its field for confirmed ones. Quotes below have
    // no such test: each of them counts.
    const auto is_numbered = [](const auto& confirmed) {
        return [&confirmed](const auto& card) -> bool { return card[confirmed]; };
    };
    // All four archives are read before any type is written, because a counter may serve several
    // types and its series is complete only then.
    Result read = read_numbers<DBDF::Stored>(document_fields, DBDF::by_date, is_numbered(DBDF::confirmed));
    if (read.ok())
        read = read_numbers<DBOR::Stored>(
            customer_order_fields, DBOR::by_date, is_numbered(Selling::confirmed));
    if (read.ok())
        read = read_numbers<DBAQ::Stored>(
            purchase_order_fields, DBAQ::by_date, is_numbered(Buying::confirmed));
    if (read.ok())
        read = read_numbers<DBOF::Stored>(quote_fields, DBOF::by_date, [](const auto&) { return true; });
    if (!read.ok())
        return read;
    auto types = scan(TBTD::by_code());
    for (Filed<TBTD::Stored>& type : types) {
        const Series& given = series[type.id];
        // Nothing of this type reaches into the new year, neither a document found nor the date of
        // its last number.
        if (given.first_of_new_year == 0 && type[TBTD::TDd2] < first_day)
            continue;
        cards.with_numbers = true;
        const auto [last_date, last_number] = end_of_old_year(type, given);
        // The present number must be copied to TDu1 before TDu2 gets the old year's last. With 415
        // in TDu2 and 412 as the last number, TDu1 becomes 415 and TDu2 412. Where numbers go on
        // across the years, both stay.
        if (!rules::numbers_go_on(type, first_day))
            type.set(TBTD::TDu1, type[TBTD::TDu2]).set(TBTD::TDu2, last_number);
        // Dates move in the same way, but also for types whose numbers go on.
        if (type[TBTD::TDd2] >= first_day)
            type.set(TBTD::TDd1, type[TBTD::TDd2]).set(TBTD::TDd2, last_date);
        if (const Result stored = store_record(type); !stored.ok())
            return stored;
    }
    return types.result();
}

// Each step runs only if the one before it was ok, so counters aren't touched after a failure.
Result EarlyCardsMove::run()
{
    // What an invoice has collected goes with it, and a document's goods with the document.
    Result moved = move_all<DBPN::Stored>(
        DBPN::by_date, DBPN::date, [](const auto& entry) { return entry[DBPN::collected_entry] == 0; },
        [](auto& entry) { entry.set(DBPN::previous_year, false).set(DBPN::year, 0); });
    if (moved.ok())
        moved = move_all<DBDF::Stored>(
            DBDF::by_date, DBDF::date, [](const auto&) { return true; },
            [](auto& document) { document.set(DBDF::previous_year, false); });
    if (moved.ok())
        moved = move_all<DBMV::Stored>(
            DBMV::by_date, DBMV::date,
            [](const auto& movement) { return movement[DBMV::sales_document] == 0; },
            [](auto& movement) { movement.set(DBMV::previous_year, false); });
    return moved.ok() ? turn_counters() : moved;
}

Result take_early_cards_along(Job& job, const Range<DayNumber>& old_year, EarlyCards& cards)
{
    return EarlyCardsMove(job, old_year, cards).run();
}

}
