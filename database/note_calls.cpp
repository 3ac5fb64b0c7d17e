// Notes of cards: texts of any length, kept in pieces under the card's archive and number, so that they stay
// with it when its code changes.
#include "database/calls.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <charconv>

namespace database {

// Where the fields lie in a piece's record. Company, archive and owner fill bytes 26 to 35 without
// a gap, in the order of owner_key, which is copied there whole. The text ends at 270, where the
// owner's number follows once more.
static constexpr std::size_t company_place = 26;
static constexpr std::size_t archive_place = 28;
static constexpr std::size_t owner_place = 32;
static constexpr std::size_t piece_place = 36;
static constexpr std::size_t used_place = 38;
static constexpr std::size_t text_place = 54;
static constexpr std::size_t text_length = 216;
static constexpr std::size_t number_place = 270;
static constexpr std::size_t code_place = 274;
static constexpr std::size_t code_length = 16;
static constexpr std::size_t code_length_place = 290;
// At 216 bytes a piece this makes at most 1214 pieces, which a 16-bit piece number can count.
static constexpr std::size_t longest_notes = 256 * 1024;

static OwnedArchive notes()
{
    return shared_by_all(id("DBNO"));
}

// Builds 10 bytes: company, archive and owner, as they lie in the record. The piece number is left
// out, so that a search by this key finds all pieces of a card.
static std::string owner_key(const OwnedArchive& owned, std::int32_t owner)
{
    std::string key(10, '\0');
    store_little<std::int16_t>(key.data(), static_cast<std::int16_t>(owned.home));
    store_little<std::uint32_t>(key.data() + 2, owned.archive->code);
    store_little<std::int32_t>(key.data() + 6, owner);
    return key;
}

// The ids are gathered before callers read or remove anything, so that no walk runs over records
// that are being removed. notes_text relies on their order being that of the pieces.
static std::vector<std::int32_t> pieces(CompanyFile& file, const OwnedArchive& owned, std::int32_t owner)
{
    std::vector<std::int32_t> ids;
    file.each(notes(), 1, owner_key(owned, owner),
        [&](const Entry& entry, std::int32_t) { ids.push_back(entry.id); });
    return ids;
}

// Callers name the card by its code, or by its number as text where the archive numbers its cards.
static std::int32_t owner_of(Call& call, std::string_view key)
{
    const auto& keys = call.owned.archive->keys;
    // Only a first key that is unique and doesn't begin with a number can tell a card by its code.
    const bool by_code = !keys.empty() && !keys[0].repeats && keys[0].segments[0].kind != SegmentKind::number;
    if (by_code) {
        const std::size_t width = keys[0].segments[0].length;
        // Shorter codes are filled up with blanks to the width of the key's segment, and longer
        // ones are cut.
        std::string code(key.substr(0, width));
        code.resize(width, ' ');
        if (const Page* found = call.file.find(call.owned, 1, code))
            return found->id(0);
    }
    // A code that wasn't found is tried as a number too. Text that doesn't begin with one leaves
    // 0, which means no card.
    std::int32_t number = 0;
    std::from_chars(key.data(), key.data() + key.size(), number);
    if (call.owned.archive->code != id("DBLI"))
        return number;
    // Here the number is a value of key 1 and not the record's id, so the id has to be looked up.
    char list[2];
    store_little<std::int16_t>(list, static_cast<std::int16_t>(number));
    const Page* found = call.file.find(call.owned, 1, {list, 2});
    return found ? found->id(0) : 0;
}

std::string notes_text(CompanyFile& file, const OwnedArchive& owned, std::int32_t owner)
{
    std::string text;
    for (const std::int32_t piece : pieces(file, owned, owner)) {
        const auto record = file.listed_record(notes(), piece);
        // The count tells the text from the blanks that fill the field. The limit keeps a count
        // that is too large from reaching into the fields behind.
        const auto used = load_little<std::uint16_t>(record.data() + used_place);
        text += text_at(record, text_place, std::min<std::size_t>(used, text_length));
    }
    return text;
}

std::int32_t read_notes(Call& call)
{
    const std::int32_t owner = owner_of(call, call.text());
    const std::string text = owner > 0 ? notes_text(call.file, call.owned, owner) : std::string();
    call.append(text.data(), text.size());
    return static_cast<std::int32_t>(text.size());
}

void drop_notes(Call& call, std::int32_t owner)
{
    call.file.remove(notes(), pieces(call.file, call.owned, owner));
}

// Replaces all pieces of a card. A text of 500 bytes becomes pieces 1 to 3 with 216, 216 and 68
// bytes; an empty one only removes the old pieces.
static void store_notes(Call& call, std::int32_t owner, std::string_view code, std::string_view text)
{
    drop_notes(call, owner);
    for (std::int16_t piece = 1; !text.empty(); ++piece) {
        const std::string_view part = text.substr(0, text_length);
        std::vector<std::byte> record(notes().archive->length);
        const std::string key = owner_key(call.owned, owner);
        std::ranges::copy(std::as_bytes(std::span(key)), record.begin() + company_place);
        store_little<std::int16_t>(record.data() + piece_place, piece);
        store_little<std::uint16_t>(record.data() + used_place, static_cast<std::uint16_t>(part.size()));
        std::fill_n(record.begin() + text_place, text_length, std::byte {' '});
        std::ranges::copy(std::as_bytes(std::span(part)), record.begin() + text_place);
        store_little<std::int32_t>(record.data() + number_place, owner);
        const std::string_view shown = code.substr(0, code_length);
        std::fill_n(record.begin() + code_place, code_length, std::byte {' '});
        std::ranges::copy(std::as_bytes(std::span(shown)), record.begin() + code_place);
        store_little<std::int16_t>(
            record.data() + code_length_place, static_cast<std::int16_t>(shown.size()));
        call.file.add(notes(), 0, std::move(record));
        text.remove_prefix(part.size());
    }
}

// The data are the card's code, as long as the header says, then the text.
std::int32_t write_notes(Call& call)
{
    const std::size_t length = static_cast<std::size_t>(std::max(call.ask.value, 0));
    if (length > call.data.size())
        return bad_argument;
    const std::string_view code = call.text().substr(0, length);
    const std::string_view text = call.text().substr(length);
    if (text.size() > longest_notes)
        return code::request_too_large;
    const std::int32_t owner = call.ask.record;
    // A new card has no number yet, so its notes wait in the session, one text for each archive,
    // until adopt_notes stores them.
    if (owner <= 0)
        call.session.notes_of_new_card[call.owned.archive->code] = text;
    else if (call.file.exists(call.owned, owner))
        store_notes(call, owner, code, text);
    else
        return code::write_refused;
    return text.empty() ? 0 : 1;
}

void adopt_notes(Call& call, std::int32_t owner)
{
    const auto waiting = call.session.notes_of_new_card.find(call.owned.archive->code);
    if (waiting == call.session.notes_of_new_card.end())
        return;
    const std::string code = std::to_string(owner);
    store_notes(call, owner, code, waiting->second);
    // perform calls this after the commit. If the write is rolled back, the notes still wait for
    // the next attempt.
    call.when_written = [&call] { call.session.notes_of_new_card.erase(call.owned.archive->code); };
}

static std::vector<std::int32_t> pieces_of_all(CompanyFile& file, const OwnedArchive& owned)
{
    // The first 6 bytes (32 - 26) are company and archive, so the pieces of every owner match.
    const std::string all = owner_key(owned, 0).substr(0, owner_place - company_place);
    std::vector<std::int32_t> ids;
    file.each(notes(), 1, all, [&](const Entry& entry, std::int32_t) { ids.push_back(entry.id); });
    return ids;
}

void drop_copied_notes(CompanyFile& file, const Archive& archive, std::int32_t company)
{
    file.remove(notes(), pieces_of_all(file, {&archive, company}));
}

void copy_notes(CompanyFile& file, const Archive& archive, std::int32_t company)
{
    for (const std::int32_t piece : pieces_of_all(file, {&archive, 0})) {
        std::vector<std::byte> copy = file.listed_record(notes(), piece);
        // Only the company changes. The owner's number is copied as it is, so the notes fit only
        // cards that have the same numbers in both companies.
        store_little<std::int16_t>(copy.data() + company_place, static_cast<std::int16_t>(company));
        file.add(notes(), 0, std::move(copy));
    }
}

}
