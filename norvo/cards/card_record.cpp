/*
 * Holds a card as raw bytes, one block for the record and one for each row, and moves it to and
 * from the database. Reading and writing take the same path: fill a header, open a request from
 * it, process it, take what is needed from the reply, destroy it. A request that can't be built is
 * reported as request_too_large. A record id of 0 marks a card that has no record yet; a
 * successful write_new gives it one.
 */
#include "norvo/cards/card_record.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "database/marks.h"
#include "database/protocol.h"
#include "kt4/base/memory.h"
#include "norvo/cards/last_read.h"

#include <limits>

namespace norvo {

Card::Card(const archinfo& archive)
    : archive(&archive)
    , master(static_cast<std::size_t>(archive.record_length))
{
    clear();
}

void Card::clear()
{
    record_id = 0;
    std::ranges::fill(master, std::byte {});
    // Comes after the plain fill, which would otherwise wipe out what this sets. The fill also
    // reaches bytes that no item of the layout covers.
    ZeroKt2Image(image());
    details.clear();
}

void Card::make_new()
{
    // Id, number and both marks belong to the old record; the other fields and the rows stay. With
    // the id at 0, is_new() holds again.
    record_id = 0;
    database::set_card_number(master, 0);
    set_mark(master, database::Mark::has_notes, false);
    set_mark(master, database::Mark::greyed, false);
}

std::span<std::byte> Card::row(int number)
{
    // The number must lie in 1..rows(), which isn't checked here. The span points into the row's
    // own buffer, so it survives add_row() but not remove_rows() or another read.
    return details[static_cast<std::size_t>(number) - 1];
}

std::span<std::byte> Card::add_row()
{
    auto& added = details.emplace_back(static_cast<std::size_t>(archive->row_length));
    ZeroKt2Image({archive->row_layout, added});
    return added;
}

void Card::take_rows(const std::vector<std::vector<std::byte>>& rows)
{
    // Each new row starts blank at the archive's row length. A shorter source row leaves the rest
    // blank; a longer one would run past the end, so callers must not pass any.
    remove_rows();
    for (const auto& row : rows)
        std::ranges::copy(row, add_row().begin());
}

Result read_card(Card& card, std::int32_t record, std::int32_t option)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, card.archive->code, request::read_card, record);
    header.variant = -1;
    header.option = option;
    ZRTRequest* request = ZRTInitNewReq(header);
    const Result status = request ? ZRTProcessReq(request) : Result(database::code::request_too_large);
    if (status.ok()) {
        const ZRTHeader& reply = ZRTGetHeader(request);
        const auto read = ZRTGetMasterPtr(request);
        card.record_id = record;
        card.master.assign(read.begin(), read.end());
        // A reply may be shorter or longer than the record known here. 90 bytes for a record of
        // 100 get 10 zero bytes behind them.
        card.master.resize(static_cast<std::size_t>(card.archive->record_length));
        card.details.clear();
        const auto length = static_cast<std::size_t>(reply.row_length);
        const auto own_length = static_cast<std::size_t>(card.archive->row_length);
        // Steps by the row length of the reply but stores rows at the archive's own. With 40
        // against 48, 100 bytes give two rows, each with 8 zero bytes added, and the last 20 are
        // dropped. A length of 0 would never end the loop, hence the test.
        for (auto rows = ZRTGetDetailPtr(request); length && rows.size() >= length;
             rows = rows.subspan(length))
            card.details.emplace_back(rows.begin(), rows.begin() + reply.row_length).resize(own_length);
        last_card_read = {card.archive->code, record, card.rows(), reply.rows};
    }
    if (request)
        ZRTDestroyReq(request);
    return status;
}

Result DBXReadFiles(Card& card, std::int32_t record)
{
    return read_card(card, record, 0);
}

Result read_rows_of_others(Card& card, std::int32_t record)
{
    return read_card(card, record, request::rows_alone);
}

Result Card::send(std::int32_t operation, std::int32_t record)
{
    // The header carries the row count in 16 signed bits: 32767 rows still fit, 32768 would turn
    // negative.
    if (rows() > std::numeric_limits<std::int16_t>::max())
        return database::code::request_too_large;
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive->code, operation, record);
    header.masters = 1;
    header.master_length = static_cast<std::int32_t>(master.size());
    header.rows = static_cast<std::int16_t>(rows());
    header.row_length = archive->row_length;
    header.option = takes_in_head ? database::takes_in_head : 0;
    ZRTRequest* request = ZRTInitNewReq(header);
    // Go on with the pointer that comes back, not the one passed in. Once it is null, the
    // remaining rows are skipped.
    if (request)
        request = ZRTAppendData2Req(request, master);
    for (const auto& row : details)
        if (request)
            request = ZRTAppendData2Req(request, row);
    if (!request)
        return database::code::request_too_large;
    const Result status = ZRTProcessReq(request);
    // A check has another operation code, so it never gives the card an id. After a real write the
    // card is no longer new, and its next save can go over the same record.
    if (status.ok() && operation == request::write_new) {
        record_id = ZRTGetHeader(request).number;
        database::set_card_number(master, record_id);
    }
    ZRTDestroyReq(request);
    return status;
}

Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass)
{
    if (pass == Writing::check)
        return card.send(request::check_only | (is_new ? request::check_new : request::check_existing),
            is_new ? 0 : record);
    return card.send(is_new ? request::write_new : request::write_existing, is_new ? 0 : record);
}

Result DBXWriteFiles(Card& card, bool is_new, Writing pass)
{
    constexpr std::int32_t never_stored = -8765;
    // Overwriting needs a record, so this is refused without asking the database. The reverse is
    // allowed: a card with an id, written as new, becomes a second record and takes over that
    // one's id.
    if (!is_new && card.is_new())
        return never_stored;
    return RawDBXWriteFiles(card, is_new, card.id(), pass);
}

std::int32_t Card::number() const
{
    return database::card_number(master);
}

bool Card::has_notes() const
{
    return is_marked(master, database::Mark::has_notes);
}

void Card::mark_notes(bool present)
{
    set_mark(master, database::Mark::has_notes, present);
}

Field key_field(const archinfo& archive, int key)
{
    const database::Archive* known = database::find_archive(archive.code);
    if (!known || !database::has_key(*known, key))
        return {};
    // A key of several segments is represented by its first one. If no field of the form starts at
    // that offset, the result is an empty Field.
    const database::Segment& first = database::key_of(*known, key).segments[0];
    for (const Field& field : archive.definition->fields)
        if (field.offset == first.offset)
            return field;
    return {};
}

}
