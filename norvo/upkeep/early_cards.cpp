#include "norvo/upkeep/early_cards.h"

#include "common/year-books.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/numbering.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/TBTD.h"
#include "rules/document_numbers.h"

#include <limits>
#include <map>
#include <string>
#include <vector>

namespace norvo {

namespace {

constexpr DayNumber last_of_all = std::numeric_limits<DayNumber>::max();

class EarlyCardsMove {
public:
    EarlyCardsMove(Job& job, DayNumber first_day, EarlyCards& cards)
        : job(job)
        , first_day(first_day)
        , cards(cards)
    {
    }
    Result run();

private:
    template <class Of>
    Result move_all(const auto& by_date, const TypedField<Of, holds::Date>& date, const auto& is_moved,
        const auto& change);
    Result turn_counters();
    void name_left(Code archive, std::int32_t number, DayNumber date);

    Job& job;
    const DayNumber first_day;
    EarlyCards& cards;
    int left = 0;
};

}

void EarlyCardsMove::name_left(Code archive, std::int32_t number, DayNumber date)
{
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
    if (!found.empty())
        job.phase(MGetString(Of::code), static_cast<std::int32_t>(found.size()));
    for (const Filed<Of>& head : found) {
        if (!job.step(std::to_string(head.id)))
            return 0;
        const Result moved
            = change_card<Of>(head.id, [&](Record<Of>& card) -> Result { return change(card), 0; });
        if (refuses(moved.code))
            name_left(Of::code, head.id, head[date]);
        else if (!moved.ok())
            return moved;
        else
            ++cards.taken;
    }
    return heads.result();
}

// The old year's series ends where it ended before them, so that its last documents can still be written.
Result EarlyCardsMove::turn_counters()
{
    struct Series {
        LastIssued of_old_year;
        LastIssued of_new_year;
    };
    std::map<std::int32_t, Series> counted;  // by the type that counts
    const auto counter_of = [](const Record<DBDF::Stored>& document) {
        return document[DBDF::confirmed] ? norvo::counter_of(document[DBDF::type], true).id : 0;
    };
    auto taken = scan_between(DBDF::by_date(first_day), DBDF::by_date(last_of_all));
    for (const auto& document : taken)
        if (const std::int32_t counter = document[DBDF::previous_year] ? 0 : counter_of(document)) {
            const std::int32_t number = document[DBDF::number];
            const auto series = counted.try_emplace(counter, Series {{number - 1}, {}}).first;
            series->second.of_new_year = {number, document[DBDF::date]};
        }
    cards.with_numbers = !counted.empty();
    if (!taken.result().ok() || counted.empty())
        return taken.result();
    auto others = scan_between(DBDF::by_date(), DBDF::by_date(static_cast<DayNumber>(first_day - 1)));
    for (const auto& document : others)
        if (const auto series = counted.find(counter_of(document)); series != counted.end())
            series->second.of_old_year = {document[DBDF::number], document[DBDF::date]};
    for (const auto& [counter, series] : counted) {
        const auto& [old_year, new_year] = series;
        auto type = record_by_id<TBTD::Stored>(counter);
        if (!type)
            return type.result;
        if (type[TBTD::TDu2] != new_year.number)  // somebody has set it
            continue;
        if (!rules::numbers_go_on(type, first_day))
            type.set(TBTD::TDu1, new_year.number).set(TBTD::TDu2, old_year.number);
        type.set(TBTD::TDd1, new_year.date).set(TBTD::TDd2, old_year.date);
        if (const Result stored = store_record(type); !stored.ok())
            return stored;
    }
    return others.result();
}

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

Result take_early_cards_along(Job& job, DayNumber first_day, EarlyCards& cards)
{
    return EarlyCardsMove(job, first_day, cards).run();
}

}
