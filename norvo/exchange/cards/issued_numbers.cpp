/*
 * Tells which number a card was issued with, and which other cards here have it. number_given
 * reduces a head to type, suffix, number, day and whether it belongs to the previous year;
 * card_with_number compares these with what the archive's number index finds. is_typed_here and
 * other_with_number differ just in which match they accept, and keep_issue relies on the second
 * when it decides whose number a head from a file ends up with. cards_told_by goes its own way, by
 * plain fields, so that it finds drafts too.
 */
#include "norvo/exchange/cards/issued_numbers.h"

#include "database/records.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/trade/table_values.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPN.h"

#include <algorithm>
#include <array>

namespace norvo {

template <class Of>
static IssuedNumber number_given(
    RecordView<Of> head, const auto& type, const auto& suffix, const auto& number, const auto& date)
{
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, false);
    // The current year is tried by its start alone, then the previous one. With years from 1
    // January, a day of last December gets `previous_year`, and a day before the January of that
    // year gives an empty number.
    if (head[date] >= start)
        return {head[type], head[suffix], {head[number], head[date]}, false};
    get_inizio_fine_esercizio(start, end, true);
    if (head[date] < start)
        return {};
    return {head[type], head[suffix], {head[number], head[date]}, true};
}

IssuedNumber number_given(Code archive, ConstBytes head)
{
    // An empty result has number 0, which card_with_number takes as nothing to look for. Archives
    // outside the switch below end the same way.
    if (!is_final(archive, head))
        return {};
    switch (archive) {
    case DBDF::code:
        return number_given(
            RecordView<DBDF::Stored>(head), DBDF::type, DBDF::suffix, DBDF::number, DBDF::date);
    case DBOR::code:
        return number_given(
            RecordView<DBOR::Stored>(head), DBOR::type, DBOR::suffix, DBOR::number, DBOR::date);
    case DBAQ::code:
        return number_given(
            RecordView<DBAQ::Stored>(head), DBAQ::type, DBAQ::suffix, DBAQ::number, DBAQ::date);
    default:
        return {};
    }
}

// `look` gets the index of the archive's cards by their numbers.
static auto look_by_number(Code archive, const auto& look)
{
    // Whatever isn't one of the three named archives is looked up in DBOF, so callers have to rule
    // out others first.
    return archive == DBDF::code ? look(DBDF::by_number)
        : archive == DBOR::code  ? look(DBOR::by_number)
        : archive == DBAQ::code  ? look(DBAQ::by_number)
                                 : look(DBOF::by_number);
}

// `is_meant` is asked of each card here that has this number in the same series.
static std::int32_t card_with_number(Code archive, ConstBytes head, const auto& is_meant)
{
    const IssuedNumber given = number_given(archive, head);
    const auto look = [&](const auto& by_number) {
        for (const auto& other : scan(by_number(given.issued.number))) {
            const IssuedNumber here = number_given(archive, other.bytes());
            // The index finds a number in all its series and years: 15 of this year and 15 of the
            // previous one both turn up, and just one of them matches.
            if (here.issued.number == given.issued.number && here.type == given.type
                && here.suffix == given.suffix && here.previous_year == given.previous_year
                && is_meant(other.id, other.bytes()))
                return other.id;
        }
        return 0;
    };
    return given.issued.number == 0 ? 0 : look_by_number(archive, look);
}

static constexpr struct Numbered {
    Code archive = 0;
    Field number;
    Field party;
} numbered[] = {{DBDF::code, DBDF::number, DBDF::party}, {DBOR::code, DBOR::number, DBOR::party},
    {DBAQ::code, DBAQ::number, DBAQ::party}, {DBOF::code, DBOF::number, DBOF::party},
    {DBPN::code, DBPN::protocol, {}}};

static Numbered fields_of(Code archive)
{
    const auto* const found = std::ranges::find(numbered, archive, &Numbered::archive);
    return found == std::end(numbered) ? Numbered() : *found;
}

bool is_typed_here(Code archive, ConstBytes head)
{
    const auto is_his
        = [&](std::int32_t, ConstBytes other) { return fields_of(archive).party.is_same(other, head); };
    // The head's own card isn't excluded, so this has to be asked before the head is stored, or it
    // finds itself.
    return card_with_number(archive, head, is_his) != 0;
}

std::int32_t other_with_number(Code archive, ConstBytes head, std::int32_t own)
{
    return card_with_number(archive, head, [own](std::int32_t other, ConstBytes) { return other != own; });
}

std::vector<std::int32_t> cards_told_by(Code archive, ConstBytes head, std::span<const Field> left_out)
{
    const TradeFields* const fields = trade_fields_of(archive);
    if (!fields || !has_column(fields->head.number.offset, left_out)
        || stored::is_blank(fields->head.date, head) || stored::is_blank(fields->head.party, head))
        return {};
    const OfHead& of = fields->head;
    const std::array<Field, 4> told {of.type, of.suffix, of.date, of.party};
    std::vector<std::int32_t> found;
    look_by_number(archive, [&](const auto& by_number) {
        for (const auto& other : scan(by_number(stored::number(of.number.in(head)))))
            if (std::ranges::all_of(told, [&](const Field& field) {
                    // A column that was left out can't contradict. Without the type, two cards
                    // with the same number, suffix, day and party are both found, even if their
                    // types differ.
                    return !has_column(field.offset, left_out) || field.is_same(other.bytes(), head);
                }))
                found.push_back(other.id);
    });
    return found;
}

Field issued_number(Code archive)
{
    return fields_of(archive).number;
}

bool lacks_its_number(Code archive, ConstBytes head)
{
    const Field number = issued_number(archive);
    return number.length > 0 && is_final(archive, head) && stored::is_blank(number, head);
}

static constexpr struct {
    Code archive;
    Field field;
} noted_at_issue[] = {{DBDF::code, DBDF::number}, {DBDF::code, DBDF::flags}, {DBDF::code, DBDF::kept},
    {DBDF::code, DBDF::payment_kind}, {DBDF::code, DBDF::expenses_vat_code},
    {DBDF::code, DBDF::expenses_vat_rate}, {DBDF::code, DBDF::invoice_number},
    {DBDF::code, DBDF::invoice_suffix}, {DBDF::code, DBDF::transmission}, {DBOR::code, DBOR::number},
    {DBOR::code, DBOR::flags}, {DBOR::code, DBOR::state}, {DBAQ::code, DBAQ::number},
    {DBAQ::code, DBAQ::flags}, {DBAQ::code, DBAQ::state}, {DBOF::code, DBOF::number},
    {DBOF::code, DBOF::revision}, {DBOF::code, DBOF::state}, {DBOF::code, DBOF::flags},
    {DBPN::code, DBPN::protocol}};

void keep_issue(Code archive, Card& own, std::span<std::byte> came)
{
    // The issue is taken from `own` in three cases: `own` is final and `came` isn't, `came` is
    // final without a number, or its number belongs to another card. If `own` was issued as 120
    // and a draft comes with 118 proposed, `came` leaves with 120. Its fields outside the table
    // stay as they came.
    const bool is_older = is_final(archive, own.bytes()) && !is_final(archive, came);
    if (!is_older && !lacks_its_number(archive, came) && other_with_number(archive, came, own.id()) == 0)
        return;
    for (const auto& one : noted_at_issue)
        if (one.archive == archive)
            one.field.copy(own.bytes(), came);
}

}
