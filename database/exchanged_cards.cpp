/*
 * Carries cards between archives and the program as text, with a place in a waiting list or a mark
 * to find them by. The functions taking a Call run in the engine: they read the request, let
 * call.file do the work and fill the answer. Those at the end build the matching EngineCall, so
 * both sides must agree on what key and value hold. Between them stand FieldChanges, which turns
 * moments of change into text and back, and the rules on which archives let their cards leave.
 */
#include "database/exchanged_cards.h"

#include "database/calls.h"
#include "database/engine_call.h"
#include "kt4/base/format.h"
#include "records/DBCS.h"
#include "records/DBLP.h"

#include <algorithm>
#include <charconv>

namespace database {

std::int32_t let_leave(Call& call)
{
    call.file.let_leave(call.owned, call.ask.value, call.data);
    return 0;
}

static std::int32_t answer(Call& call, const std::optional<LeavingCard>& found)
{
    if (!found)
        return code::nothing_found;
    // read_next unpacks exactly this: the place from value, the card from number, the text from
    // the data.
    call.answer.value = found->place;
    call.answer.number = found->card;
    call.append(found->text);
    return 0;
}

std::int32_t next_leaving(Call& call)
{
    return answer(call, call.file.next_leaving(call.owned, call.ask.value));
}

std::int32_t forget_leaving(Call& call)
{
    // Here value is a place in the list, as next_leaving answered it, not a card as in let_leave.
    call.file.forget_leaving(call.owned, call.ask.value);
    return 0;
}

std::int32_t note_arrived(Call& call)
{
    call.file.note_arrived(call.owned, call.ask.value, call.text());
    return 0;
}

std::int32_t find_arrived(Call& call)
{
    // Two questions share this operation. Value 0 means that the data holds a mark and its card is
    // wanted; another value is a card whose mark is wanted. Either way 1 tells that it was found
    // and 0 that it wasn't.
    if (call.ask.value == 0) {
        call.answer.value = call.file.arrived_card(call.owned, call.text());
        return call.answer.value != 0;
    }
    const std::string mark = call.file.mark_of_arrived(call.owned, call.ask.value);
    call.append(mark.data(), mark.size());
    return !mark.empty();
}

std::int32_t keep_sheet(Call& call)
{
    call.file.keep_sheet(call.owned, call.ask.value, call.data, call.ask.key);
    return 0;
}

std::int32_t kept_sheet(Call& call)
{
    return answer(call, call.file.sheet_before(call.owned, call.ask.value));
}

}

using database::Ask;
using database::EngineCall;

static std::string digits_of(std::uint64_t moment)
{
    // Always 12 digits as long as the upper half stays below 65536, and the constructor counts on
    // that width. Day 5 with time 10 gives "00050000000A".
    return formatted("%04X%08X", static_cast<unsigned>(moment >> 32), static_cast<unsigned>(moment));
}

// "@" or "<", then 4 digits for each place and 12 for its moment, and perhaps another moment, which earlier
// versions pass over.
FieldChanges::FieldChanges(std::string_view text)
    : came(text.starts_with('<'))
{
    constexpr std::size_t place_digits = 4;
    constexpr std::size_t moment_digits = 12;
    constexpr std::size_t digits = place_digits + moment_digits;
    if (!came && !text.starts_with('@'))
        return;
    // Each round takes 16 digits. What remains is shorter, so 12 digits left over can only be the
    // listed moment; a rest of another length is ignored.
    for (text.remove_prefix(1); text.size() >= digits; text.remove_prefix(digits)) {
        std::uint16_t place = 0;
        std::uint64_t moment = 0;
        std::from_chars(text.data(), text.data() + place_digits, place, 16);
        std::from_chars(text.data() + place_digits, text.data() + digits, moment, 16);
        moments[place] = moment;
    }
    if (text.size() == moment_digits)
        std::from_chars(text.data(), text.data() + moment_digits, listed, 16);
}

std::string FieldChanges::text() const
{
    std::string text(1, came ? '<' : '@');
    for (const auto& [place, moment] : moments)
        text += formatted("%04X", static_cast<unsigned>(place)) + digits_of(moment);
    return listed == 0 ? text : text + digits_of(listed);
}

void FieldChanges::add(const FieldChanges& others)
{
    // A place not known yet starts at 0, so the other moment wins. The later one stays where both
    // have the place; came and listed remain as they were.
    for (const auto& [place, moment] : others.moments)
        moments[place] = std::max(moments[place], moment);
}

std::uint64_t FieldChanges::after(std::uint16_t place) const
{
    const auto changed = moments.find(place);
    // The first moment later than the known change. Even a change at moment 0 gives 1, which keeps
    // it apart from a place without any.
    return changed == moments.end() ? 0 : changed->second + 1;
}

std::uint16_t FieldChanges::of_rows_with(ConstBytes codes)
{
    constexpr std::uint32_t behind_fields = 0x8000;
    std::uint32_t sum = 0;
    for (const std::byte letter : codes)
        sum = sum * 31 + std::to_integer<std::uint32_t>(letter);
    // The top bit puts rows at 0x8000 and above, and the shift folds higher bits into the 15 that
    // remain. Bytes 1 and 2 give 1 * 31 + 2 = 33, so place 0x8021. Different codes may meet in one
    // place.
    return static_cast<std::uint16_t>(behind_fields | (sum ^ sum >> 15) % behind_fields);
}

std::uint64_t as_number(const Kt2DateTime& moment)
{
    // With the day in the upper half, comparing two numbers compares days first, then times. The
    // cast to 32 bits keeps a negative time from spilling into the day.
    return std::uint64_t {moment.day} << 32 | static_cast<std::uint32_t>(moment.time);
}

std::uint64_t moment_in(ConstBytes card, const database::card_header::Stamp& stamp)
{
    const RecordView<database::CardHeader> head(card);
    return std::uint64_t {head[stamp.day]} << 32 | static_cast<std::uint32_t>(head[stamp.time]);
}

std::int32_t number_of_price(ConstBytes record)
{
    constexpr int room_for_articles = 20;
    const RecordView<DBLP::Stored> price(record);
    // List 3 and article 5 give 3 * 1048576 + 5 = 3145733. Numbers stay distinct while articles
    // are below 1048576 and lists below 2048; the mask below keeps the result from being negative.
    const std::uint32_t number = static_cast<std::uint32_t>(price[DBLP::price_list]) << room_for_articles
        ^ static_cast<std::uint32_t>(price[DBLP::article]);
    return static_cast<std::int32_t>(number & INT32_MAX);
}

bool is_of_one_side(Code archive)
{
    static constexpr Code of_one_side[] = {id("TBTD"), id("TBRV"), id("TBCC")};
    return std::ranges::count(of_one_side, archive) > 0;
}

bool leaves_when_changed(Code code)
{
    static constexpr Code never[] = {id("TBPU"), id("TBUT"), id("TBXF"), id("SYST"), id("TBMA"), id("TBLQ"),
        id("TBIC"), id("TBPI"), id("DBIN")};
    const database::Archive* const archive = database::find_archive(code);
    // The null test must come first, as the others read the archive, and the test for keys must
    // precede front() below.
    if (!archive || !database::has_card_header(*archive) || database::is_detail(*archive)
        || (archive->rows != 0 && !leaves_with_rows(code)) || archive->keys.empty()
        || std::ranges::count(never, code) > 0 || is_of_one_side(code))
        return false;
    const database::Key& first = archive->keys.front();
    const bool is_known_otherwise = code == id("DBLI") || code == DBCS::code;
    // The first key has to be unique and begin with something other than a number. Two archives
    // are excepted from the latter; for DBCS, shared_key picks the key.
    return !first.repeats && !first.segments.empty()
        && (first.segments.front().kind != database::SegmentKind::number || is_known_otherwise);
}

bool leaves_with_rows(Code archive)
{
    return archive == id("DBAC") || archive == DBCS::code || archive == id("DBMG");
}

ConstBytes code_named(const database::Reference& reference, ConstBytes record)
{
    const database::Archive& archive = *database::find_archive(reference.archive);
    // The field is as long as the first segment of key 1 in the archive referred to, which must
    // therefore exist. The result points into the record and lives no longer than it.
    return record.subspan(reference.offset, database::key_of(archive, 1).segments.front().length);
}

std::vector<std::byte> codes_in_row(const database::Archive& of_rows, ConstBytes row)
{
    std::vector<std::byte> codes;
    // Codes are joined at full width in the order of the references, so equal codes in a row
    // always give equal bytes.
    for (const database::Reference& named : of_rows.references) {
        const ConstBytes code = code_named(named, row);
        codes.insert(codes.end(), code.begin(), code.end());
    }
    return codes;
}

int shared_key(const database::Archive& archive, ConstBytes record)
{
    if (archive.code != DBCS::code)
        return 1;
    return RecordView<DBCS::Stored>(record).blank(DBCS::CScf) ? DBCS::by_group.number
                                                              : DBCS::by_partner.number;
}

Result let_card_leave(Code archive, std::int32_t card, std::string_view text)
{
    return EngineCall(Ask::let_leave, archive).with(0, card).send(std::as_bytes(std::span(text)));
}

// From `waiting.place` on.
static Result read_next(Ask next, Code archive, WaitingCard& waiting)
{
    EngineCall call(next, archive);
    // The place goes out in value and comes back as that of the card found. On failure `waiting`
    // keeps what it had.
    const Result found = call.with(0, waiting.place).send();
    if (!found.ok())
        return found;
    const ConstBytes text = call.data();
    waiting
        = {call.header.value, call.header.number, {reinterpret_cast<const char*>(text.data()), text.size()}};
    return 0;
}

Result next_leaving_card(Code archive, WaitingCard& waiting)
{
    return read_next(Ask::next_leaving, archive, waiting);
}

Result forget_leaving_card(Code archive, std::int32_t place)
{
    return EngineCall(Ask::forget_leaving, archive).with(0, place).send();
}

Result note_marked_card(Code archive, std::int32_t card, std::string_view mark)
{
    return EngineCall(Ask::note_arrived, archive).with(0, card).send(std::as_bytes(std::span(mark)));
}

Result mark_of_card(Code archive, std::int32_t card, std::string* mark)
{
    EngineCall call(Ask::find_arrived, archive);
    // The card must not be 0, which find_arrived would take for a search by mark.
    const Result found = call.with(0, card).send();
    if (found.ok() && mark)
        mark->assign(reinterpret_cast<const char*>(call.data().data()), call.data().size());
    return found;
}

Result card_of_mark(Code archive, std::string_view mark, std::int32_t& card)
{
    EngineCall call(Ask::find_arrived, archive);
    const Result found = call.send(std::as_bytes(std::span(mark)));
    // Success alone isn't enough: 0 means that no card has this mark.
    card = found > 0 ? call.header.value : 0;
    return found;
}

Result keep_sheet(Code archive, std::int32_t card, std::string_view text, std::int32_t instead_of)
{
    return EngineCall(Ask::keep_sheet, archive).with(instead_of, card).send(std::as_bytes(std::span(text)));
}

Result kept_sheet(Code archive, WaitingCard& sheet)
{
    return read_next(Ask::kept_sheet, archive, sheet);
}
