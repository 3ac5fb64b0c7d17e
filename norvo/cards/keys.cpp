/*
 * Turns what a person typed into the bytes of a database key and finds the records that match.
 * Typed text goes through key_value, which follows the kind of the key's first segment, and the
 * searches then pass through search_archive, where failures are logged and become an empty list.
 * Where a key holds only the beginning of a field, the hits are read and compared with the whole
 * field. The functions that announce a search build the same bytes as the search that follows, so
 * a change to one side has to be made on the other. Searches by name first collect the codes of
 * the cards called so, then look for those codes.
 */
#include "norvo/cards/keys.h"

#include "database/archive.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/check.h"
#include "kt4/base/dds.h"
#include "kt4/base/format.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/token_list.h"
#include "norvo/session/field_text.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "rules/said_code.h"
#include "rules/vat_number.h"

#include <algorithm>
#include <ranges>

namespace norvo {

// may_mean compares with the same value that check_of gives out, so both have to use this one
// constant.
static constexpr std::uint16_t date_check = 0x0502;

// An unknown letter gives 0, which may_mean takes as a key that anybody may mean.
static std::uint16_t check_of(char kind)
{
    switch (kind) {
    case 'b':
        return 0x0101;
    case 'd':
        return date_check;
    case 'f':
        return 0x0303;
    case 'p':
        return 0x0010;
    default:
        return 0;
    }
}

// The table's name joins KS with the low 16 bits of the archive's code. A table that can't be
// loaded gives no names, the same answer as a table without any.
std::vector<KeyName> key_names(const archinfo& archive)
{
    std::vector<KeyName> names;
    ATTable table;
    const Code name = id("KS\0\0") | (archive.code & 0xFFFF);
    if (!ATLoad(table, veltosrb, id("cstr"), static_cast<std::int32_t>(name)).ok())
        return names;
    // Entries count from 1, and the position of an entry is also the number of the database's key.
    for (int number = 1; number <= ATGetNumOfEntries(table); ++number) {
        const std::string text = to_utf8(ATGet(table, number));
        KeyName key {number, static_cast<Code>(ATGetName(table, number)), text};
        // "!3b1Codice": the searches it allows, what is typed, whether it is always found from its start.
        if (text.size() > 4 && text[0] == '!') {
            // In "!3b1Codice" the 3 sets the bits 1 and 2, so from_start and exact are allowed and
            // anywhere is not. The last digit counts only by its bit 2: 1 leaves only_from_start
            // false, 2 or 3 set it. A text without the mark, or with nothing behind the four
            // signs, stays whole as the name and keeps the defaults.
            key.searches = static_cast<unsigned>(text[1] - '0');
            key.check = check_of(text[2]);
            key.only_from_start = (text[3] - '0') & 2;
            key.name = text.substr(4);
        }
        // Nameless entries are left out but still use up a number, so a place in the result is not
        // the key's number; callers must use KeyName::number.
        if (!key.name.empty())
            names.push_back(std::move(key));
    }
    ATUnload(table);
    return names;
}

// A text counts as a date when plain_date gives back something other than what was typed.
bool may_mean(const archinfo& archive, const KeyName& key, std::string_view typed)
{
    if (key.check == date_check)
        return plain_date(typed) != typed;
    // A key with another check is only meant when its first segment refers to an archive, since a
    // code can then be typed for it.
    return key.check == 0 || archive_of_key(archive, key.number) != 0;
}

// Empty for an unknown archive or a key that it lacks, so callers test for that before they use
// the first segment. A result that isn't empty also proves that find_archive knows the archive,
// which several functions below rely on.
static std::span<const database::Segment> segments(const archinfo& archive, int key)
{
    const database::Archive* known = database::find_archive(archive.code);
    if (!known || !database::has_key(*known, key))
        return {};
    return database::key_of(*known, key).segments;
}

// Lists show 1234 as 1.234. A text with letters is no number, whatever digits it has.
static std::string number_value(std::string_view typed, std::size_t length)
{
    std::string digits(trim(typed));
    std::erase(digits, '.');
    std::string bytes(length, '\0');
    // Points are accepted only where grouping puts them: 1.234 becomes 1234 and groups back to the
    // same text, while 1.23 becomes 123, matches neither form and is refused. A sign or a comma
    // fails the test for digits.
    const bool is_number = !digits.empty() && std::ranges::all_of(digits, is_digit)
        && (digits == trim(typed) || grouped(digits) == trim(typed));
    // The result is the stored form with the full length of the segment, so a typed 0 still gives
    // bytes. Only an empty string means that there is no number.
    return is_number
            && from_edit(digits, item_type::integer, 0, std::as_writable_bytes(std::span(bytes))).ok()
        ? bytes
        : std::string();
}

// An empty result means that there is nothing to look for, and the callers that search stop there.
// Numbers and dates come back as stored bytes, not as text, so they must not be trimmed or folded
// afterwards.
std::string key_value(const archinfo& archive, int key, std::string_view typed)
{
    const auto parts = segments(archive, key);
    std::string value = from_utf8(typed);
    if (parts.empty())
        return value;
    const database::Segment& first = parts[0];
    if (first.kind == database::SegmentKind::number)
        return number_value(value, first.length);
    if (first.kind == database::SegmentKind::date) {
        std::string bytes(first.length, '\0');
        const Kt2DataItem item {0, item_type::date, first.length};
        CKFieldAdjust(field_check::date, value);  // 16/3 is of this year
        // A text that is no date gives the empty value, so no search is made for it.
        return convert_str2dataitem(value, std::as_writable_bytes(std::span(bytes)), item) ? bytes : "";
    }
    // Only the end is trimmed; blanks in front remain part of the value.
    value = trim_end(value);
    if (key == 1 && (archive.code == id("DBSK") || archive.code == id("TBXE")))
        std::ranges::replace(value, ',', '.');  // the keypad has a comma where levels need a point
    if (archive.code == DBCF::code && key == DBCF::by_vat_number.number)
        value = rules::without_country(value);
    // Capitals are for segments of codes alone; other text keeps the letters as typed.
    return first.kind == database::SegmentKind::code ? to_capitals(value) : value;
}

// Joins the raw bytes of the segments in the key's order, with their padding and with numbers in
// stored form. Whoever wants to show a code has to trim it, as codes_called does.
std::string key_of(const archinfo& archive, int key, std::span<const std::byte> record)
{
    std::string value;
    for (const database::Segment& part : segments(archive, key)) {
        // A segment at offset 10 with length 6 needs a record of 16 bytes. A shorter record gives
        // no key at all rather than the part read so far.
        if (std::size_t {part.offset} + part.length > record.size())
            return {};
        const auto bytes = record.subspan(part.offset, part.length);
        value.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    }
    return value;
}

// Only the first segment of a key counts, and the first key that fits wins. Places start at 0 and
// keys at 1, hence the added one.
int key_of_field(const archinfo& archive, std::uint16_t offset)
{
    const database::Archive* known = database::find_archive(archive.code);
    for (std::size_t key = 0; known && key < known->keys.size(); ++key) {
        const auto& parts = known->keys[key].segments;
        if (!parts.empty() && parts[0].offset == offset)
            return static_cast<int>(key) + 1;
    }
    return 0;
}

bool is_text_key(const archinfo& archive, int key)
{
    const auto parts = segments(archive, key);
    // The test for empty is needed because all_of is true for no segments, which would make an
    // unknown key a text key.
    return !parts.empty() && std::ranges::all_of(parts, [](const database::Segment& part) {
        return part.kind == database::SegmentKind::code || part.kind == database::SegmentKind::folded;
    });
}

std::vector<std::byte> record_with_key(Code archive, ConstBytes key)
{
    const database::Archive* known = database::find_archive(archive);
    std::vector<std::byte> record(known ? known->length : 0);
    // The key has to be in its stored form already, since nothing is converted here. An unknown
    // archive is answered before the database is asked.
    if (!known || !ZRTGetRecordFromKey(archive, 1, key, record).ok())
        return {};
    return record;
}

// The search is a callable that fills the buffer and returns a Result. Callers get an empty list
// both when nothing was found and after a failure, and can't tell the two apart.
template <class Search> static std::vector<RecordSpec> search_archive(Code archive, const Search& search)
{
    Buffer found;
    ZRTDeclareClientState(static_cast<std::int32_t>(id("FIND")));
    const Result count = search(found);
    // The state is taken back before the result is looked at, so the early return below doesn't
    // leave it set.
    ZRTDeclareClientState(0);
    if (!count.ok()) {
        if (count != database::code::nothing_found)
            ignore(ZRTAdd_Internal_Err(archive, count, id("FIND"), code_text(archive)),
                "the log is for those who look into it; the search found nothing");
        return {};
    }
    // The division drops an incomplete spec at the end, and the copy is cut to the same size so
    // that it can't write past the vector.
    std::vector<RecordSpec> specs(dds_bytes(found).size() / sizeof(RecordSpec));
    std::ranges::copy(dds_bytes(found).first(specs.size() * sizeof(RecordSpec)),
        std::as_writable_bytes(std::span(specs)).begin());
    return specs;
}

// Whatever isn't from_start is searched as anywhere, so an exact search must not come here with
// its own KeySearch.
static std::vector<RecordSpec> find_partly(
    const archinfo& archive, int key, const std::string& value, KeySearch search)
{
    return search_archive(archive.code, [&](Buffer& found) {
        return ZRTFindPartialKeys(
            archive.code, key, key_bytes(value), search == KeySearch::from_start, found, 0);
    });
}

static bool is_number(const database::Segment& part)
{
    return part.kind == database::SegmentKind::number || part.kind == database::SegmentKind::date;
}

// Pads with blanks to the length of the first segment: AB12 in a segment of 8 gets four blanks. A
// longer value is never cut, and stored numbers already have their full length.
static std::string filled(const archinfo& archive, int key, std::string value)
{
    if (const auto parts = segments(archive, key); !parts.empty())
        value.resize(std::max<std::size_t>(value.size(), parts[0].length), ' ');
    return value;
}

static std::optional<RecordSpec> find_first(const archinfo& archive, int key, const std::string& value)
{
    const std::string whole = filled(archive, key, value);
    RecordSpec first;
    const bool is_there = ZRTKey2RecSpec(archive.code, key, key_bytes(whole), &first);
    return is_there ? std::optional(first) : std::nullopt;
}

std::optional<RecordSpec> find_record(const archinfo& archive, int key, std::string_view typed)
{
    const std::string value = key_value(archive, key, typed);
    // Without this test an empty value would be padded and looked up as a key of blanks.
    return value.empty() ? std::nullopt : find_first(archive, key, value);
}

// Several records may have the value. Of those that begin so, they come first.
static std::vector<RecordSpec> find_exactly(const archinfo& archive, int key, const std::string& value)
{
    const auto parts = segments(archive, key);
    const auto first = find_first(archive, key, value);
    if (!first)
        return {};
    // The order of the tests matters: the archive is only dereferenced once the segments are known
    // not to be empty. A key with further segments can have several records for the same first
    // one, so it is searched on.
    const bool is_only_one = parts.empty() || parts[0].kind == database::SegmentKind::document
        || (parts.size() == 1 && !database::key_of(*database::find_archive(archive.code), key).repeats);
    if (is_only_one)
        return {*first};
    auto found = find_partly(archive, key, value, KeySearch::from_start);
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    // True when the text at this offset differs from the value, apart from what folding evens out
    // and blanks at the end.
    const auto goes_on = [&](std::size_t offset) {
        const auto bytes = std::span<const std::byte>(record).subspan(offset, parts[0].length);
        return folded(stored_text(bytes)) != folded(trim_end(value));
    };
    // With a second offset, the value may stand in either place, so a record is only longer when
    // neither has it. A record that can't be read doesn't count as longer and stays in the list.
    const auto is_longer = [&](const RecordSpec& hit) {
        return ZRTGetArchFromRecID(archive.code, hit.id, record).ok() && goes_on(parts[0].offset)
            && (parts[0].second_offset == 0 || goes_on(parts[0].second_offset));
    };
    // For ROSSI the hits may be ROSSI, ROSSI, ROSSINI: the list is cut at the third, and nothing
    // behind it is read. Numbers and dates have their full length already, so whatever begins with
    // them is equal to them.
    if (!is_number(parts[0]))
        found.erase(std::ranges::find_if(found, is_longer), found.end());
    return found;
}

// The field that a key has the beginning of alone: whoever looks for more of it has to read the records.
static const Field* longer_field(const archinfo& archive, int key)
{
    const auto parts = segments(archive, key);
    if (parts.empty() || !is_text_key(archive, key))
        return nullptr;
    const auto& fields = database::find_archive(archive.code)->fields;
    const auto whole = std::ranges::find(fields, parts[0].offset, &Field::offset);
    // For a field of 60 with a segment of 30 this gives the field; with equal lengths the key says
    // everything and the result is null.
    return whole != fields.end() && whole->length > parts[0].length ? &*whole : nullptr;
}

static std::vector<RecordSpec> find_by_beginning(
    const archinfo& archive, int key, const Field& whole, const std::string& value, KeySearch search)
{
    // The key can't hold more than its segment, so the database is asked for that much and the
    // rest is compared in the records below.
    const std::string beginning = value.substr(0, segments(archive, key)[0].length);
    auto found = search == KeySearch::exact ? find_exactly(archive, key, beginning)
                                            : find_partly(archive, key, beginning, search);
    const std::string wanted = to_utf8(value);
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    // Here a record that can't be read is dropped, because nothing shows that its whole field
    // matches.
    std::erase_if(found, [&](const RecordSpec& hit) {
        return !ZRTGetArchFromRecID(archive.code, hit.id, record).ok()
            || !is_called(field_text(whole.in(ConstBytes(record))), {wanted, search});
    });
    return found;
}

// An article's name goes on behind its field where the next word has no room, and lists show it whole.
static std::vector<RecordSpec> find_by_whole_name(
    const archinfo& archive, int key, const std::string& value, KeySearch search)
{
    constexpr std::size_t room = DBMG::description.length;
    // The search for a blank starts at the place just behind a full field, so a word that fills it
    // exactly counts too. With a field of 30, a last blank at 27 gives a search for the first 27
    // characters; one at 10 is below half the field, and such a short beginning isn't searched.
    const std::size_t end = value.rfind(' ', room);
    const bool may_go_on = archive.code == DBMG::code && key == DBMG::by_description.number
        && search != KeySearch::anywhere && end != value.npos && end >= room / 2;
    if (!may_go_on)
        return {};
    auto found = find_partly(archive, key, value.substr(0, end), KeySearch::from_start);
    // All the reads are announced before the first is made in the loop below.
    for (const RecordSpec& hit : found)
        database::will_read_record(archive.code, hit.id);
    const std::string wanted = to_utf8(value);
    // The blank put between the two parts stands for the one at which the value was cut. The
    // search from the start brought every article with that beginning, so this comparison decides.
    std::erase_if(found, [&](const RecordSpec& hit) {
        const auto article = record_by_id<DBMG::Stored>(hit.id);
        return !article
            || !is_called(
                article[DBMG::description] + ' ' + article[DBMG::long_description], {wanted, search});
    });
    return found;
}

void will_find_records(const archinfo& archive, int key, std::string_view typed, KeySearch search)
{
    std::string value = key_value(archive, key, typed);
    // Cut just as find_by_beginning cuts it, or the announced search would not be the one that is
    // made.
    if (longer_field(archive, key))
        value = value.substr(0, segments(archive, key)[0].length);
    if (value.empty())
        return;
    // An exact search begins with the lookup in find_first, so the padded value is announced as a
    // single row.
    if (search == KeySearch::exact)
        database::will_find(archive.code, key, key_bytes(filled(archive, key, value)), database::Sought::row);
    else
        database::will_search(archive.code, key, key_bytes(value), search == KeySearch::from_start);
}

void will_find_as_said(const archinfo& archive, int key, std::string_view typed)
{
    // The text skips key_value, as it does in find_as_said; the bytes and the way of searching
    // have to stay the same in both.
    database::will_search(archive.code, key, key_bytes(from_utf8(typed)), codes_as_said);
}

std::vector<RecordSpec> find_as_said(const archinfo& archive, int key, std::string_view typed)
{
    const std::string value = from_utf8(typed);
    auto found = search_archive(archive.code, [&](Buffer& specs) {
        return ZRTFindPartialKeys(archive.code, key, key_bytes(value), codes_as_said, specs, 0);
    });
    // Where the key has only the beginning of the code, the hits are tested again on the whole
    // field, and those that can't be read are dropped.
    if (const Field* const whole = longer_field(archive, key)) {
        std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
        std::erase_if(found, [&](const RecordSpec& hit) {
            return !ZRTGetArchFromRecID(archive.code, hit.id, record).ok()
                || !rules::is_said_so(stored::characters(whole->in(ConstBytes(record))), value);
        });
    }
    return found;
}

std::vector<RecordSpec> find_records(
    const archinfo& archive, int key, std::string_view typed, KeySearch search)
{
    const std::string value = key_value(archive, key, typed);
    if (value.empty())
        return {};
    const Field* const whole = longer_field(archive, key);
    // An exact search reads the field even when the value fits the key: a text that just fills the
    // segment may go on in the record. Other searches need this only when the value is longer than
    // the segment.
    if (whole && (search == KeySearch::exact || value.size() > segments(archive, key)[0].length))
        return find_by_beginning(archive, key, *whole, value, search);
    auto found = search == KeySearch::exact ? find_exactly(archive, key, value)
                                            : find_partly(archive, key, value, search);
    // Only a search that found nothing gets this second attempt, and it applies to one key of one
    // archive.
    if (found.empty())
        return find_by_whole_name(archive, key, value, search);
    return found;
}

Code archive_of_key(const archinfo& archive, int key)
{
    const auto parts = segments(archive, key);
    if (parts.empty())
        return 0;
    const auto& references = database::find_archive(archive.code)->references;
    // A reference belongs to the key when it starts at the same offset as the key's first segment;
    // later segments are not considered.
    const auto found = std::ranges::find(references, parts[0].offset, &database::Reference::offset);
    return found == references.end() ? 0 : found->archive;
}

std::vector<std::string> codes_called(const archinfo& archive, const SoughtName& name)
{
    std::vector<std::string> codes;
    std::vector<std::byte> card(static_cast<std::size_t>(archive.record_length));
    // Names come first, and codes have their turn only when the names gave nothing. A key that
    // isn't text is passed over.
    for (const int key : {name_key, code_key}) {
        if (!codes.empty() || !is_text_key(archive, key))
            continue;
        auto hits = find_records(archive, key, name.typed, name.search);
        // Cut before the cards are read, so no more than most_cards are fetched. The minimum is
        // needed because resize would otherwise enlarge the list, by default to SIZE_MAX.
        hits.resize(std::min(hits.size(), name.most_cards));
        for (const RecordSpec& hit : hits)
            if (ZRTGetArchFromRecID(archive.code, hit.id, card).ok())
                codes.push_back(to_utf8(trim_end(key_of(archive, code_key, card))));
    }
    return codes;
}

std::vector<RecordSpec> find_by_codes(const archinfo& archive, int key, const std::vector<std::string>& codes)
{
    std::vector<RecordSpec> all;
    for (const std::string& code : codes) {
        // From the start, because the key may have further segments behind the code. The hits
        // stand in the order of the codes, not in that of the whole key.
        const auto found = find_records(archive, key, code, KeySearch::from_start);
        all.insert(all.end(), found.begin(), found.end());
    }
    return all;
}

std::vector<RecordSpec> find_by_names(const archinfo& archive, int key, const SoughtName& name)
{
    const archinfo* const named = getnamedarchinfo(archive_of_key(archive, key));
    // A key that refers to its own archive, or to none that is found, has no other cards whose
    // names could be searched.
    return !named || named == &archive ? std::vector<RecordSpec>()
                                       : find_by_codes(archive, key, codes_called(*named, name));
}

std::vector<RecordSpec> find_records(Code archive, ConstBytes search_desc)
{
    // The description goes to the database as it is, without key_value; failures end as in the
    // other searches.
    return search_archive(archive, [&](Buffer& found) { return ZRTFindFromSD(archive, search_desc, found); });
}

}
