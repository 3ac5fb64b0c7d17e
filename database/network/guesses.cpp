/*
 * Foretells requests from the one just made, or from its reply, and builds them as finished
 * frames. They go into a set ordered by their bytes, so a request guessed in two ways is kept
 * once. guesses_after draws on the records in a reply, FoundRecords on a remembered sequence of
 * record numbers, and guess_next_rows counts on from the request alone. FoundRecords has nothing
 * to offer until take or take_cards has filled it, and each of the two replaces what the other
 * left.
 */
#include "database/network/guesses.h"

#include "database/keys.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "records/DBDF.h"
#include "records/DBMV.h"

#include <algorithm>

namespace database {

static Header header_of(std::int32_t operation, Code archive, std::int32_t record)
{
    Header ask;
    ask.operation = operation;
    ask.archive = archive;
    ask.record = record;
    return ask;
}

static Header whole_card(Code archive, std::int32_t number)
{
    Header ask = header_of(request::read_card, archive, number);
    ask.beside_windows = 1;
    return ask;
}

static Header by_key(Ask operation, Code archive, int key)
{
    Header ask = header_of(static_cast<std::int32_t>(operation), archive, 0);
    ask.key = key;
    return ask;
}

void guess_next_rows(ConstBytes request, Guesses& guesses)
{
    constexpr int rows_ahead = 24;
    constexpr std::size_t row_place = request::header_length + sizeof(std::int32_t);
    Header ask = read_header(request);
    // Here a row's key is four bytes and then a row number of two; the exact size rules out a
    // request with a shorter or longer key.
    const bool by_row_number = is(ask, Ask::read_by_key) && ask.key == 1
        && is_detail(*find_archive(ask.archive)) && request.size() == row_place + sizeof(std::int16_t);
    // The limit keeps `++ask.value` below from overflowing.
    if (!by_row_number && (!is(ask, Ask::read_nth) || ask.value > INT32_MAX - rows_ahead))
        return;
    std::vector<std::byte> next(request.begin(), request.end());
    // Row 5 leads to requests for rows 6 to 29. `next` is changed in place, so each round builds
    // on the one before.
    for (int ahead = 0; ahead < rows_ahead; ++ahead) {
        if (by_row_number)
            store_little<std::uint16_t>(&next[row_place], load_little<std::uint16_t>(&next[row_place]) + 1);
        else
            ++ask.value;
        write_header(ask, next);
        guesses.insert(next);
    }
}

void FoundRecords::take(const Header& search, ConstBytes reply)
{
    archive = search.archive;
    are_cards = false;
    records.clear();
    // A rest shorter than a RecordSpec is dropped. Of each spec only the first four bytes, the
    // record number, are kept.
    for (ConstBytes specs = reply.subspan(request::header_length); specs.size() >= sizeof(RecordSpec);
         specs = specs.subspan(sizeof(RecordSpec)))
        records.push_back(load_little<std::int32_t>(specs.data()));
}

void FoundRecords::take_cards(Code of, std::span<const std::int32_t> numbers)
{
    archive = of;
    are_cards = true;
    records.assign(numbers.begin(), numbers.end());
}

void FoundRecords::guess_next(const Header& ask, Guesses& guesses) const
{
    constexpr std::ptrdiff_t ahead = 40;
    if (ask.operation != (are_cards ? request::read_card : request::read_master) || ask.archive != archive)
        return;
    // The record itself is among the guesses: read at index 10, a long list gives indexes 10 to
    // 50. A record that isn't in the list yields end() and so no guess.
    const auto read = std::ranges::find(records, ask.record);
    for (auto next = read; next != records.end() && next - read <= ahead; ++next)
        guesses.insert(request_of(
            are_cards ? whole_card(archive, *next) : header_of(request::read_master, archive, *next)));
}

static void guess_references(const Archive& archive, ConstBytes record, Guesses& guesses)
{
    constexpr std::size_t most_guesses = 200;
    for (const Reference& reference : archive.references) {
        const std::size_t length = code_of(*find_archive(reference.archive)).length;
        // The limit counts the whole set, not this record's share, and it holds for references
        // alone: what guesses_after inserts later comes on top.
        if (reference.offset + length > record.size() || guesses.size() >= most_guesses)
            continue;
        const std::string_view code = text_at(record, reference.offset, length);
        // A blank or zeroed code refers to nothing.
        if (!trim(code).empty() && code[0] != '\0')
            guesses.insert(request_of(by_key(Ask::read_by_key, reference.archive, 1), key_bytes(code)));
    }
}

static void guess_references_of_all(
    const Archive& archive, ConstBytes records, std::size_t length, Guesses& guesses)
{
    // A length of 0 would never shorten `records`, hence the test. A rest smaller than one record
    // is left out: 250 bytes at length 100 are two records.
    for (; length > 0 && records.size() >= length; records = records.subspan(length))
        guess_references(archive, records.first(length), guesses);
}

std::vector<std::byte> locked_record(const Header& lock)
{
    return request_of(header_of(request::read_master, lock.archive, lock.record));
}

std::vector<std::byte> first_rows(const Archive& archive, int list_key)
{
    constexpr int rows_of_a_list = 40;  // as norvo/cards/list_view.cpp has it
    Header block = by_key(Ask::read_block, archive.code, list_key);
    block.value = 1;
    // Asks for whole records, so that guesses_after can look for references in the reply.
    block.row_length = archive.length;
    block.entries = rows_of_a_list;
    return request_of(block);
}

static void guess_place_in_list(const Archive& archive, ConstBytes head, int key, Guesses& guesses)
{
    // The first four bytes of `head` serve as the record number here.
    guesses.insert(
        request_of(header_of(request::read_master, archive.code, load_little<std::int32_t>(head.data()))));
    Header row = by_key(Ask::find_key, archive.code, key);
    row.value = 1;
    if (has_key(archive, key))
        guesses.insert(request_of(row, key_bytes(native_key(key_of(archive, key), head))));
}

// Whose lots the document shows.
static void guess_movement(ConstBytes document, Guesses& guesses)
{
    const auto key = DBMV::by_document(RecordView<DBDF::Stored>(document)[DBDF::internal_number]);
    guesses.insert(request_of(by_key(Ask::read_by_key, DBMV::code, key.number), key.bytes()));
}

Guesses guesses_after(const Header& ask, ConstBytes reply, int list_key)
{
    Guesses guesses;
    const Archive* archive = find_archive(ask.archive);
    const ConstBytes data = reply.subspan(request::header_length);
    // An unknown archive, or a reply with less than one record in it, gives no guesses. Below this
    // line `head` can count on its full length.
    if (!archive || data.size() < archive->length)
        return guesses;
    const ConstBytes head = data.first(archive->length);
    const bool was_saved = ask.operation == request::write_new || ask.operation == request::write_existing;
    if (is(ask, Ask::read_block) && data.size() > sizeof(KeyEntry))
        guess_references_of_all(
            *archive, data.subspan(sizeof(KeyEntry)), static_cast<std::size_t>(ask.row_length), guesses);
    if (ask.operation == request::read_card || is(ask, Ask::read_by_key)
        || (is(ask, Ask::read_shared) && ask.archive == id("TBXF")))
        guess_references(*archive, head, guesses);
    // The reply to read_card holds the record first and its rows right behind it.
    if (const Archive* rows = find_archive(archive->rows); rows && ask.operation == request::read_card)
        guess_references_of_all(*rows, data.subspan(head.size()), rows->length, guesses);
    if (ask.archive == DBDF::code && (was_saved || ask.operation == request::read_card))
        guess_movement(head, guesses);
    if (list_key == 0 || is_shared_record(ask.archive))
        return guesses;
    if (was_saved || ask.operation == request::read_card)
        guess_place_in_list(*archive, head, list_key, guesses);
    // The number comes from the reply's header, which serves new and existing records alike.
    if (was_saved)
        guesses.insert(request_of(whole_card(ask.archive, read_header(reply).record)));
    return guesses;
}

}
