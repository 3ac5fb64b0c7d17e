// A card with its rows, read and stored whole.
#include "database/calls.h"
#include "database/card_header.h"
#include "database/keys.h"
#include "database/postings/postings.h"
#include "kt4/base/memory.h"

namespace database {

// Where an archive has no rows, the archive in the answer is null, and callers test for that
// before they go on. Home and company are the card's own.
static OwnedArchive rows_of(const Call& call)
{
    return {find_archive(call.owned.archive->rows), call.owned.home, call.owned.company};
}

// A card's rows lie side by side in their first key.
static std::string key_of_rows(const Archive& rows, std::int64_t head)
{
    // The head's number, as four little-endian bytes, is encoded as the front part of key 1, and
    // the keys of its rows start with it. The key made from the next number therefore serves as
    // the upper end of a card's rows.
    std::string native(4, '\0');
    store_little<std::int32_t>(native.data(), static_cast<std::int32_t>(head));
    return encode(key_of(rows, 1), native).value().from;
}

// Most cards have a few rows, so what is read at a time grows from here.
static constexpr int first_block = 8;
static constexpr int longest_block = 256;

// Collects the ids from the key entries, in key order. write_rows relies on that order when it
// pairs old ids with new rows by position.
static std::vector<std::int32_t> row_ids(Call& call, std::int32_t head)
{
    const OwnedArchive rows = rows_of(call);
    if (!rows.archive)
        return {};
    std::vector<std::int32_t> ids;
    const std::string key = key_of_rows(*rows.archive, head);
    Entry last = before(key);
    // With 20 rows the first block brings 8 and the second asks for 16; its thirteenth entry, if
    // there is one, belongs to another card and ends the search.
    for (int count = first_block;; count = std::min(2 * count, longest_block)) {
        const auto entries = call.file.entries_after(rows, 1, last, count);
        for (const Entry& entry : entries) {
            if (!entry.key.starts_with(key))
                return ids;
            ids.push_back(entry.id);
        }
        // Fewer entries than asked for means that the key has come to its end.
        if (std::ssize(entries) < count)
            return ids;
        last = entries.back();
    }
}

static void read_rows(Call& call, std::int32_t head, CardImage& card)
{
    const OwnedArchive rows = rows_of(call);
    if (!rows.archive)
        return;
    Page page;
    call.file.read_between(
        rows, 1, key_of_rows(*rows.archive, head), key_of_rows(*rows.archive, std::int64_t {head} + 1), page);
    card.rows.reserve(page.size());
    for (std::size_t i = 0; i < page.size(); ++i) {
        const ConstBytes row = page.record(i);
        card.rows.emplace_back(row.begin(), row.end());
    }
}

// Empty when there is no such head. The rows come straight from the file and leave the session's
// row scan where it was.
std::optional<CardImage> stored_card(Call& call, std::int32_t number)
{
    CardImage card;
    if (!call.file.read(call.owned, number, card.head))
        return {};
    read_rows(call, number, card);
    return card;
}

// Who walks through the heads asks for the card of the one that he has just got.
static bool read_head(Call& call, std::int32_t number, std::vector<std::byte>& head)
{
    // A walk's last record is used again only if it is the one asked for, of the same archive and
    // company, and nothing has been changed there since the walk read ahead. Otherwise the file is
    // read.
    for (const auto& [place, walk] : call.session.scans) {
        if (walk.used == 0 || walk.ahead.id(walk.used - 1) != number || walk.owned != call.owned
            || walk.changes != call.file.changes(walk.owned))
            continue;
        const ConstBytes record = walk.ahead.record(walk.used - 1);
        head.assign(record.begin(), record.end());
        return true;
    }
    return call.file.read(call.owned, number, head);
}

// Rows with a smaller key belong to cards that were passed over and are skipped: going from card 5
// to card 7 drops those of 6. The first larger key ends the card.
static void take_rows_ahead(CompanyFile& file, OpenScan& rows, std::string_view key, CardImage& card)
{
    while (const auto place = step(file, rows)) {
        const std::string_view found = rows.ahead.key(*place);
        if (found.starts_with(key)) {
            const ConstBytes row = rows.ahead.record(*place);
            card.rows.emplace_back(row.begin(), row.end());
        } else if (found > key) {
            --rows.used;  // it is the next card's
            return;
        }
    }
}

std::optional<CardImage> card_in_turn(Call& call, std::int32_t number)
{
    constexpr std::int32_t most_passed_over = 16;
    constexpr int first_rows = 8;
    const OwnedArchive archive = rows_of(call);
    if (!archive.archive)
        return stored_card(call, number);
    OpenScan& rows = call.session.next_rows;
    const std::int32_t changes = call.file.changes(archive);
    // The last number is replaced whatever comes of this call. After card 40, card 43 is 3 further
    // and in turn; 40 again gives 0 and 57 gives 17, and both start afresh.
    const std::int64_t further = std::int64_t {number} - std::exchange(call.session.last_card, number);
    const bool is_in_turn
        = rows.owned == archive && rows.changes == changes && further > 0 && further <= most_passed_over;
    if (is_in_turn) {
        CardImage card;
        if (!read_head(call, number, card.head))
            return {};
        // On failure the half-filled card is thrown away with this block, and the card is read
        // again below by its own key range.
        try {
            take_rows_ahead(call.file, rows, key_of_rows(*archive.archive, number), card);
            return card;
        } catch (const LeaveException&) {
            // Perhaps it is a row of another card that is damaged.
        }
    }
    // The scan is set behind this card's rows, ready for the next number, while stored_card reads
    // this card by itself. The change count taken above makes the scan void once the rows' archive
    // is written to.
    rows = {archive, 1, before(key_of_rows(*archive.archive, std::int64_t {number} + 1))};
    rows.next_page = first_rows;
    rows.changes = changes;
    return stored_card(call, number);
}

static CardImage card_to_change(Call& call, std::int32_t number)
{
    auto card = stored_card(call, number);
    if (!card)
        Kt2ExcLeave(code::write_refused, 0);
    // The value lies inside the optional, so without the move the head and its rows would be
    // copied.
    return std::move(*card);
}

// Puts the number and the count of rows into the head, and the number and a place from 1 into the
// rows. The place field has two bytes, hence the limit, which is tested before anything is set.
static void number_rows(std::int32_t number, CardImage& card)
{
    if (card.rows.size() > INT16_MAX)
        Kt2ExcLeave(code::request_too_large, 0);
    RecordRef<CardHeader>(card.head).set(any_card::number, number).set(card_header::rows, card.rows.size());
    for (int place = 0; auto& row : card.rows)
        RecordRef<RowHeader>(row).set(row_header::card, number).set(row_header::place, ++place);
}

// A posting finds the rows numbered, and may add some.
static void post_card(Call& call, std::int32_t number, const CardImage* before, CardImage& after)
{
    number_rows(number, after);
    post(call, before, &after);
    // Rows that the posting added have no place until this second run, and the head's count would
    // leave them out.
    number_rows(number, after);
}

// Rows take over the record ids of those before them, as far as these go.
static void write_rows(Call& call, const std::vector<std::int32_t>& ids, const CardImage& card)
{
    Call rows = call.on(rows_of(call));
    for (std::size_t i = 0; i < card.rows.size(); ++i) {
        // With 3 old ids and 5 rows, three records are compared and rewritten where they differ,
        // and two are added. With 5 ids and 2 rows, the last three ids are dropped below.
        if (i >= ids.size())
            add_record(rows, 0, card.rows[i], request::add_record);
        else if (const auto old = call.file.listed_record(rows.owned, ids[i]); old != card.rows[i])
            change_record(rows, ids[i], old, card.rows[i], request::write_record);
    }
    if (card.rows.size() < ids.size())
        drop_records(rows, std::span(ids).subspan(card.rows.size()), request::delete_record);
}

// The number must be settled first, because the posting and the rows carry it. Where
// take_card_number gives 0, the next record id serves. At the end the head is read back, so the
// caller holds it as stored.
std::int32_t add_card(Call& call, CardImage& card)
{
    const std::int32_t counted = take_card_number(call, card.head);
    const std::int32_t number = counted != 0 ? counted : call.file.next_id(call.owned);
    post_card(call, number, nullptr, card);
    add_record(call, number, card.head, request::write_new);
    write_rows(call, {}, card);
    card.head = call.file.listed_record(call.owned, number);
    return number;
}

// The old card must be read before anything is written, for both the posting and let_rows_leave
// compare it with the new one.
void change_card(Call& call, std::int32_t number, CardImage& card)
{
    const CardImage before = card_to_change(call, number);
    post_card(call, number, &before, card);
    store_card(call, number, card);
    card.head = call.file.listed_record(call.owned, number);
    let_rows_leave(call, number, before, card);
}

// Writes without posting. It numbers the rows itself, so it can also be called with a card that
// has not been through post_card.
void store_card(Call& call, std::int32_t number, CardImage& card)
{
    number_rows(number, card);
    change_record(
        call, number, call.file.listed_record(call.owned, number), card.head, request::write_existing);
    write_rows(call, row_ids(call, number), card);
}

// The posting gets the old card and no new one, and it runs while the records are still there.
void remove_card(Call& call, std::int32_t number)
{
    const CardImage before = card_to_change(call, number);
    post(call, &before, nullptr);
    drop_cards(call, {&number, 1}, request::delete_card);
}

// Does no posting; remove_card does that before it comes here. The row ids of all the cards are
// gathered first and dropped in one go, ahead of the heads. The action applies to the heads alone.
void drop_cards(Call& call, std::span<const std::int32_t> numbers, std::int32_t action)
{
    std::vector<std::int32_t> rows;
    for (const std::int32_t number : numbers) {
        std::ranges::copy(row_ids(call, number), std::back_inserter(rows));
        drop_notes(call, number);
    }
    // This also keeps archives without rows out of the row call, which would have no archive to
    // work on.
    if (!rows.empty()) {
        Call row_call = call.on(rows_of(call));
        drop_records(row_call, rows, request::delete_record);
    }
    drop_records(call, numbers, action);
}

}
