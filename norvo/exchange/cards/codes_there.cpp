/*
 * Puts our codes in place of theirs in records that the other installation has sent, and keeps
 * what it needs for that among the archive's marks. A card's code there stands after '=' under the
 * negative of its number; a refused card's code and name stand after '!' under a number made from
 * the code. Both reading functions change the record in place through put_own_code, which asks the
 * '=' marks first, then the refusals, then whether the card that has the code here goes by another
 * one there.
 */
#include "norvo/exchange/cards/codes_there.h"

#include "common/errors.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "kt4/base/record.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBMG.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <string>

namespace norvo {

// It stands among the marks, under the negative of the card's number.
static std::string mark_of_code(ConstBytes code, char kind = '=')
{
    // Padding of blanks or zero bytes is cut, so "A1" gives "=A1" whatever the length of its
    // field. A blank field gives the kind alone, as npos + 1 is 0.
    const std::string_view text(reinterpret_cast<const char*>(code.data()), code.size());
    return kind + std::string(text.substr(0, text.find_last_not_of(std::string_view("\0 ", 2)) + 1));
}

// As it doesn't begin with '=', code_known_there falls back on our own code.
static constexpr std::string_view same_code = "-";  // as here

Result note_code_there(Code archive, std::int32_t card, ConstBytes code)
{
    const std::string mark = mark_of_code(code);
    std::int32_t before = 0;
    const Result found = card_of_mark(archive, mark, before);
    // Whoever had the code loses it first: if "=A1" stood under -7 and now goes to card 9, -7 gets
    // "-" and then -9 gets "=A1". If the search or this step fails, card 9 gets nothing.
    const Result freed = found > 0 && before != -card ? note_marked_card(archive, before, same_code) : found;
    return freed.ok() ? note_marked_card(archive, -card, mark) : freed;
}

std::string code_known_there(Code archive, std::int32_t card, ConstBytes own_code)
{
    std::string code;
    if (mark_of_card(archive, -card, &code) <= 0 || !code.starts_with('='))
        return {reinterpret_cast<const char*>(own_code.data()), own_code.size()};
    code.erase(0, 1);
    // The mark was stored without padding; this makes the code as long as the field again.
    code.resize(own_code.size(), ' ');
    return code;
}

Result card_with_code_there(Code archive, ConstBytes code)
{
    const std::string mark = mark_of_code(code);
    std::int32_t card = 0;
    // A blank code gives "=" alone and is not looked up, as it names no card.
    const Result found = mark.size() > 1 ? card_of_mark(archive, mark, card) : Result(0);
    return found.ok() ? Result(std::abs(card)) : found;
}

// It stands under a number that its code gives.
static std::int32_t number_of_refused(ConstBytes code)
{
    // A refused card has no number here, so the code must give one. Two codes may give the same,
    // which is why was_refused compares the text too.
    const std::string mark = mark_of_code(code, '!');
    MarkSum sum;
    sum.add(std::as_bytes(std::span(mark)));
    return number_of_mark(sum.digits(8));
}

Result note_refused_card(Code archive, ConstBytes code, ConstBytes name)
{
    return note_marked_card(
        archive, number_of_refused(code), mark_of_code(code, '!') + mark_of_code(name, '\t'));
}

Result forget_refused_card(Code archive, ConstBytes code)
{
    const std::int32_t number = number_of_refused(code);
    const Result noted = mark_of_card(archive, number);
    // A bare "!" lacks the code and tab that was_refused looks for, so it no longer counts.
    return noted > 0 ? note_marked_card(archive, number, "!") : noted;
}

static ConstBytes name_of(const database::Archive& archive, ConstBytes record)
{
    const database::Segment& name = database::key_of(archive, 2).segments.front();
    return record.subspan(name.offset, name.length);
}

// Above 0: it was, and isn't here.
static Result was_refused(const database::Archive& archive, ConstBytes code)
{
    std::string noted;
    const Result found = mark_of_card(archive.code, number_of_refused(code), &noted);
    const std::string refused = mark_of_code(code, '!') + '\t';
    const bool names_nobody = refused.size() == 2;
    // An error goes up as it is; a note about another code, or a blank code, becomes 0.
    if (found <= 0 || names_nobody || !noted.starts_with(refused))
        return std::min(found.code, 0);
    std::vector<std::byte> own(archive.length);
    std::int32_t card = 0;
    // The name is compared from the tab on: for "!A1", a tab and "Bolt", that is position 3. The
    // same code with another name here leaves the card refused.
    const bool is_here = ZRTGetArchDataFromKey(archive.code, 1, code, own, &card).ok()
        && noted.substr(refused.size() - 1) == mark_of_code(name_of(archive, own), '\t');
    return is_here ? 0 : 1;
}

bool proposes_codes(Code archive)
{
    return (archive == DBCF::code && company_status()[SYST::automatic_codes])
        || (archive == DBMG::code && company_status()[SYST::automatic_article_codes]);
}

namespace {
enum class CodeOf { card, named };
}

// Above 0 when it is another one here. A card that is gone has none any more.
static Result put_own_code(const database::Archive& archive, std::span<std::byte> code, CodeOf of)
{
    if (stored::is_blank(code, item_type::text))
        return 0;
    const Result card = card_with_code_there(archive.code, code);
    if (!card.ok())
        return card;
    std::vector<std::byte> record(archive.length);
    // If our C2 is their C1, an arriving C1 becomes C2 here. This comes before the checks below,
    // because C1 may well be the code of another card here.
    if (card > 0 && ZRTGetRecordFromRecID(archive.code, card, record).ok()) {
        const std::size_t place = database::key_of(archive, 1).segments[0].offset;
        std::ranges::copy(std::span(record).subspan(place, code.size()), code.begin());
        return 1;
    }
    if (of == CodeOf::card || proposes_codes(archive.code))
        if (const Result refused = was_refused(archive, code); refused != 0)
            return refused.ok() ? Result(refusal::code_taken) : refused;
    std::int32_t own = 0;
    std::string other_code;
    // If the card with this code here has an '=' mark, they call it something else and must mean
    // another card.
    const bool is_another = ZRTGetArchDataFromKey(archive.code, 1, code, record, &own).ok()
        && mark_of_card(archive.code, -own, &other_code) > 0 && other_code.starts_with('=');
    return is_another ? Result(refusal::code_taken) : Result(0);
}

Result read_own_code(Code archive, std::span<std::byte> record)
{
    const database::Archive& known = *database::find_archive(archive);
    const database::Segment& code = database::key_of(known, 1).segments.front();
    return put_own_code(known, record.subspan(code.offset, code.length), CodeOf::card);
}

Result read_named_codes(Code archive, std::span<std::byte> record)
{
    std::set<std::uint16_t> done;  // codes of several archives may stand in one field
    for (const database::Reference& reference : database::find_archive(archive)->references) {
        const database::Archive& named = *database::find_archive(reference.archive);
        const std::size_t length = database::key_of(named, 1).segments[0].length;
        // Once replaced, the field holds our code, which the next archive would take for theirs. A
        // field that gave 0 is still tried there.
        if (done.contains(reference.offset))
            continue;
        const Result read = put_own_code(named, record.subspan(reference.offset, length), CodeOf::named);
        // Fields done earlier keep our codes, so after a failure the record is partly translated.
        if (!read.ok())
            return read == refusal::code_taken ? Result(refusal::not_in_archive) : read;
        if (read > 0)
            done.insert(reference.offset);
    }
    return 0;
}

}
