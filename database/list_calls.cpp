// What lists ask: the n-th record of a key, blocks of records, counts, and finds over a whole key.
#include "database/calls.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "rules/said_code.h"
#include "rules/search_conditions.h"

#include <algorithm>
#include <cstring>

namespace database {

// The entry as lists keep it: four bytes unused, the record's id, its row, then the key's own fields.
static constexpr std::size_t id_place = 4;
static constexpr std::size_t row_place = 8;
static constexpr std::size_t key_place = 12;

static const Key& key_asked(const Call& call)
{
    return key_of(*call.owned.archive, call.ask.key);
}

// The length of the fields as records store them, not of their encoded bytes in Entry::key.
static std::size_t length_of(const Key& key)
{
    std::size_t length = 0;
    for (const Segment& segment : key.segments)
        length += segment.length;
    return length;
}

static std::string native_of(Call& call, const OwnedArchive& owned, int key, const Entry& entry)
{
    if (!has_key(*owned.archive, key))
        return {};
    const Key& order = key_of(*owned.archive, key);
    // encode_whole copies codes unchanged, so with codes alone the entry already holds the fields
    // and the record needn't be read.
    if (std::ranges::all_of(
            order.segments, [](const Segment& part) { return part.kind == SegmentKind::code; }))
        return entry.key;
    const auto record = call.file.record(owned, entry.id);
    if (!record)
        return {};
    const std::string native = native_key(order, *record);
    // An entry doesn't say which side of its record it stands for. The first side is encoded and
    // compared: if the bytes differ from the entry's, it is the second.
    const bool is_second = entries_of(order) == 2 && encode_whole(order, native) != entry.key;
    return is_second ? native_key(order, *record, 1) : native;
}

void append_entry(Call& call, const OwnedArchive& owned, int key, const Entry& entry, std::int32_t row)
{
    KeyEntry shown {};
    store_little<std::int32_t>(shown.data() + id_place, entry.id);
    store_little<std::int32_t>(shown.data() + row_place, row);
    const std::string native = native_of(call, owned, key, entry);
    // Fields too long for the place left are cut; behind shorter ones the zeros of the empty
    // KeyEntry stay.
    std::memcpy(shown.data() + key_place, native.data(), std::min(native.size(), shown.size() - key_place));
    call.append(shown.data(), shown.size());
}

// The entry that a caller gives back, with its row.
static std::pair<Entry, std::int32_t> entry_given(const Call& call)
{
    // Id, row and fields are read at fixed places below, so the data must hold a whole KeyEntry.
    if (call.data.size() < sizeof(KeyEntry))
        Kt2ExcLeave(bad_argument, 0);
    const Key& key = key_asked(call);
    // Callers hold the fields in their stored form, while the walk goes by the encoded key.
    const std::string whole = encode_whole(key, call.text().substr(key_place, length_of(key)));
    return {{whole, load_little<std::int32_t>(call.data.data() + id_place)},
        load_little<std::int32_t>(call.data.data() + row_place)};
}

// Answers the key entry, then the record if its length is asked for.
static std::int32_t answer_row(Call& call, const Entry& entry, std::int32_t row)
{
    call.answer.record = entry.id;
    append_entry(call, call.owned, call.ask.key, entry, row);
    if (call.ask.row_length == 0)
        return 0;
    return call.file.read(call.owned, entry.id, call.reply) ? 0 : code::archive_damaged;
}

std::int32_t read_nth(Call& call)
{
    const auto entry = call.file.nth(call.owned, call.ask.key, call.ask.value);
    return entry ? answer_row(call, *entry, call.ask.value) : code::end_of_walk;
}

std::int32_t read_next(Call& call)
{
    const auto [last, row] = entry_given(call);
    // Otherwise row + 1 below would overflow.
    if (row == INT32_MAX)
        return bad_argument;
    // The place comes from the entry given back, not from its row, which is just counted on by
    // one.
    const auto next = call.file.entries_after(call.owned, call.ask.key, last, 1);
    return next.empty() ? code::end_of_walk : answer_row(call, next[0], row + 1);
}

// Records from a row on, each cut to the length asked for; the last one's entry stands before them.
std::int32_t read_block(Call& call)
{
    constexpr std::int32_t longest_slot = 0xFFFF;
    constexpr std::int32_t longest_block = 16 << 20;
    if (call.ask.entries < 1 || call.ask.row_length < 1 || call.ask.row_length > longest_slot)
        return bad_argument;
    // At most 16 MiB of slots: with a row length of 1000 that is 16777 records, and with the
    // longest, 65535, still 256, so wanted can't become 0.
    const std::int32_t wanted = std::min(call.ask.entries, longest_block / call.ask.row_length);
    const auto length = static_cast<std::size_t>(call.ask.row_length);
    const auto first = call.file.nth(call.owned, call.ask.key, call.ask.value);
    if (!first)
        return 0;
    if (first->id < 1)
        return code::archive_damaged;
    Page page;
    // read_after begins behind the place it is given, so the first entry's key with an id one
    // lower makes it begin with that entry.
    call.file.read_after(call.owned, call.ask.key, {first->key, first->id - 1}, wanted, page);
    const auto count = static_cast<std::int32_t>(page.size());
    // Asked from row 11, with ten records read, this entry has row 20. It has the form that
    // read_next takes back.
    append_entry(call, call.owned, call.ask.key, page.entry(page.size() - 1), call.ask.value + count - 1);
    for (std::size_t i = 0; i < page.size(); ++i) {
        const std::size_t slot = call.reply.size();
        call.append(page.record(i));
        // Cuts a longer record and fills up a shorter one, so that all slots have the same length.
        call.reply.resize(slot + length);
    }
    return count;
}

std::int32_t key_info(Call& call)
{
    for (const Key& key : call.owned.archive->keys) {
        const std::uint16_t about[] = {static_cast<std::uint16_t>(length_of(key)), key.repeats};
        call.append(about, sizeof about);
    }
    return static_cast<std::int32_t>(call.owned.archive->keys.size());
}

// The number of a key's entries stands at byte 8.
std::int32_t count_key(Call& call)
{
    const Archive& archive = *call.owned.archive;
    const int entries = has_key(archive, call.ask.option) ? entries_of(key_of(archive, call.ask.option)) : 1;
    // A record counts as often as the key has entries for it: 500 records under a key with two
    // sides give 1000. Where the option names no key, records count once.
    const std::int32_t answer[3] = {0, 0, entries * call.file.count(call.owned)};
    call.append(answer, sizeof answer);
    return 0;
}

// Adds to answer.entries, which the searches therefore set to 0 before they begin.
static void append_spec(Call& call, std::int32_t id, std::int32_t row)
{
    const RecordSpec spec {id, row};
    call.append(&spec, sizeof spec);
    ++call.answer.entries;
}

// The blanks that fill a text's field are no part of what is looked for.
static std::string_view wanted_value(const Call& call)
{
    // A byte of a number may have the value of a blank. Trimmed, the number would be shorter than
    // its field, and encode would refuse it.
    const bool is_number = key_asked(call).segments[0].kind == SegmentKind::number
        || key_asked(call).segments[0].kind == SegmentKind::date;
    return is_number ? call.text() : trim_end(call.text());
}

// Hits lie together: the first one's row gives all others.
static void find_at_start(
    Call& call, std::string_view begin, const std::function<bool(const Entry&)>& suits = {})
{
    std::int32_t first_row = 0;
    call.file.each(call.owned, call.ask.key, begin, [&](const Entry& entry, std::int32_t steps) {
        if (suits && !suits(entry))
            return;
        // row_of is asked just for the first hit. If that has row 43 after 3 steps, the walk began
        // at row 40, and a hit after 5 steps has row 45. Rows count from 1, so 0 can mean that
        // none is known yet.
        if (first_row == 0)
            first_row = call.file.row_of(call.owned, call.ask.key, entry) - steps;
        append_spec(call, entry.id, first_row + steps);
    });
}

static void find_as_said(Call& call)
{
    const std::string typed = to_capitals(call.text());
    // Just the first letter or digit narrows the walk, and is_said_so decides on the rest: "-ab1"
    // walks the codes that begin with "A". If there is none, the walk goes through the whole key.
    const auto first = std::ranges::find_if(typed, [](char sign) { return kt2isalnum(sign); });
    find_at_start(call, {first, first == typed.end() ? first : first + 1},
        [&](const Entry& entry) { return rules::is_said_so(entry.key, typed); });
}

static void find_anywhere(Call& call)
{
    const auto wanted = encode(key_asked(call), wanted_value(call));
    if (!wanted)
        return;
    // An empty beginning walks the whole key, so the steps, counted from 0, give the row without
    // row_of.
    call.file.each(call.owned, call.ask.key, {}, [&](const Entry& entry, std::int32_t steps) {
        if (entry.key.find(wanted->from) != std::string::npos)
            append_spec(call, entry.id, steps + 1);
    });
}

// The list comes back as it was sent: every field of it is already complete.
std::int32_t complete_fields(Call& call)
{
    call.append(call.data.data(), call.data.size());
    return 0;
}

std::int32_t find_partial(Call& call)
{
    call.answer.entries = 0;
    if (call.ask.value == codes_as_said)
        find_as_said(call);
    else if (call.ask.value != 0)
        find_at_start(call, wanted_value(call));
    else
        find_anywhere(call);
    return call.answer.entries > 0 ? call.answer.entries : code::nothing_found;
}

// Archives without keys go by their ids. Others get their turn after some thousand records: the answer says
// after which row the caller goes on, or 0.
std::int32_t find_conditions(Call& call)
{
    constexpr int records_a_page = 64;
    constexpr int records_a_turn = 64 * records_a_page;
    const int key = call.owned.archive->keys.empty() ? by_id : 1;
    std::int32_t row = call.ask.value;
    call.answer.entries = 0;
    call.answer.value = 0;
    // The row given is the last one that the turn before has looked at, so the walk goes on after
    // it. If the key has no such row any more, the search ends with 0 in answer.value.
    const auto start = row > 0 ? call.file.nth(call.owned, key, row) : std::optional(before({}));
    if (!start)
        return 0;
    Entry last = *start;
    Page page;
    do {
        call.file.read_after(call.owned, key, last, records_a_page, page);
        for (std::size_t i = 0; i < page.size(); ++i) {
            // Counted before the test, so that a row is a place in the key and not among the hits.
            ++row;
            if (pass_other_options(call.owned.archive->code, page.record(i), call.data))
                append_spec(call, page.id(i), row);
        }
        if (page.size() > 0)
            last = page.entry(page.size() - 1);
        // A turn is 4096 records: begun at row 0 it answers 4096 in answer.value, and the next one
        // 8192. A turn without hits is therefore not the end. A page that isn't full is, and
        // leaves the value 0.
        if (page.size() == records_a_page && row - call.ask.value >= records_a_turn) {
            call.answer.value = row;
            return call.answer.entries;
        }
    } while (page.size() == records_a_page);
    return call.answer.entries;
}

}
