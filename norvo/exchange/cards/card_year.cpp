/*
 * Decides in which year's books a card from outside falls, by comparing its date with the start
 * and end of the year that is current here. The result is a refusal code, or 0 when the card may
 * come, and the year marks are written straight into the caller's bytes. Two further tests compare
 * a head with days kept in the company's status: whether a movement is final already, and whether
 * its goods are counted in the stock that was carried over.
 */
#include "norvo/exchange/cards/card_year.h"

#include "common/errors-accounting.h"
#include "common/year-books.h"
#include "kt4/base/date.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/status.h"
#include "norvo/trade/table_values.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/DBSN.h"
#include "rules/settings.h"

namespace norvo {

// Each installation turns its year when it likes.
static std::int32_t find_year(DayNumber date, bool& is_earlier)
{
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, false);
    is_earlier = date < start;
    // An end of 0 sets no upper limit. With start 100 and end 464, day 465 is refused and day 99
    // counts as earlier; with end 0, day 465 is accepted.
    if (end != 0 && date > end)
        return refusal::after_year_end;
    return is_earlier && !company_status()[SYST::previous_year_open] ? refusal::year_is_closed : 0;
}

template <class Of>
static std::int32_t put_in_year(
    RecordRef<Of> head, const TypedField<Of, holds::Date>& date, const Bit<Of>& previous_year)
{
    bool is_earlier = false;
    const std::int32_t refused = find_year(head[date], is_earlier);
    // A refused head keeps the bit with which it came.
    if (refused == 0)
        head.set(previous_year, is_earlier);
    return refused;
}

static std::int32_t keep_in_books_of(RecordView<DBPN::Stored> own, RecordRef<DBPN::Stored> entry)
{
    if (own[DBPN::previous_year] && !company_status()[SYST::previous_year_open])
        return refusal::year_is_closed;
    const DayNumber start = rules::settings().this_year.start;
    // What counts is on which side of the year's start the two dates lie. With start 100, days 90
    // and 95 agree, so the entry takes over both marks of `own`; days 95 and 100 don't, and it
    // keeps those just worked out from its own date.
    if ((own[DBPN::date] < start) == (entry[DBPN::date] < start))
        entry.set(DBPN::previous_year, own[DBPN::previous_year]).set(DBPN::year, own[DBPN::year]);
    return 0;
}

std::int32_t put_in_year(Code archive, std::span<std::byte> head, ConstBytes own)
{
    switch (archive) {
    case DBMV::code:
        return put_in_year(RecordRef<DBMV::Stored>(head), DBMV::date, DBMV::previous_year);
    case DBDF::code:
        return put_in_year(RecordRef<DBDF::Stored>(head), DBDF::date, DBDF::previous_year);
    case DBPN::code: {
        RecordRef<DBPN::Stored> entry(head);
        const std::int32_t refused = put_in_year(entry, DBPN::date, DBPN::previous_year);
        entry.set(DBPN::year, entry[DBPN::previous_year] ? DBPN::in_previous_year : 0);
        return refused != 0 || own.empty() ? refused : keep_in_books_of(RecordView<DBPN::Stored>(own), entry);
    }
    case DBSN::code: {  // its goods wait for their year; those of a closed one stay where they are
        bool is_earlier = false;
        const bool waits = is_on(program_option::receipts_move_goods)
            && find_year(RecordView<DBSN::Stored>(head)[DBSN::date], is_earlier) == refusal::after_year_end;
        return waits ? refusal::after_year_end : 0;
    }
    default:
        return 0;
    }
}

bool is_final_movement(Code archive, ConstBytes head)
{
    return archive == DBMV::code
        && RecordView<DBMV::Stored>(head)[DBMV::date] <= company_status()[SYST::movements_final_to];
}

static bool moved_goods_last_year(Code archive, ConstBytes head)
{
    if (archive == DBMV::code)
        return RecordView<DBMV::Stored>(head)[DBMV::previous_year];
    if (archive != DBDF::code)
        return false;
    const RecordView<DBDF::Stored> document(head);
    // A document needs a causal too, and goods that weren't moved elsewhere; for a movement the
    // year bit is enough.
    return document[DBDF::previous_year] && !document.blank(DBDF::causal) && !document[DBDF::moved_elsewhere];
}

bool is_in_carried_stock(Code archive, ConstBytes head)
{
    // Until the stock is carried over there is none that could hold these goods.
    if (rules::settings().stock_to_carry_over || !moved_goods_last_year(archive, head))
        return false;
    const DayNumber date = archive == DBMV::code ? RecordView<DBMV::Stored>(head)[DBMV::date]
                                                 : RecordView<DBDF::Stored>(head)[DBDF::date];
    Record<SYST::Stored> status;
    // If the status can't be read the answer is no. The day of arrival itself still counts as
    // carried.
    return ZRTUpdate_Local_Systatus(status).ok() && date <= status[SYST::stock_arrived_on];
}

}
