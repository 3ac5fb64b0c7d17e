/*
 * Turns what a list says about another card into that card's code. find_named_card leaves alone
 * what is a code already, then tries zeros in front of digits, and only for fields that refer to
 * DBCF searches by other code and by name. Within each of these searches a find counts only if it
 * is the single one; otherwise the text stays and the answer may be a refusal.
 */
#include "norvo/upkeep/known_cards.h"

#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/keys.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "records/DBCF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"

#include <algorithm>
#include <set>
#include <vector>

namespace norvo {

static std::size_t code_length(Code archive)
{
    return database::key_of(*database::find_archive(archive), 1).segments[0].length;
}

static bool has_code(Code archive, std::string code)
{
    // Keys are looked up in full width, filled with blanks. The test comes first because resize
    // would cut a longer code and could then find a different card.
    if (code.size() > code_length(archive))
        return false;
    code.resize(code_length(archive), ' ');
    return ZRTKeyExists(archive, 1, std::as_bytes(std::span(code)));
}

std::string code_with_zeros(Code archive, std::string_view digits)
{
    std::string code(trim(digits));
    if (code.empty() || !std::ranges::all_of(code, is_digit) || has_code(archive, code))
        return {};
    std::string found;
    // With a length of 5, "42" is tried as 042, 0042 and 00042. If just 00042 exists it is the
    // answer; if 042 exists too, the answer is empty.
    while (code.size() < code_length(archive)) {
        code.insert(0, 1, '0');
        if (!has_code(archive, code))
            continue;
        if (!found.empty())
            return {};
        found = code;
    }
    return found;
}

// The cards that this field may name.
static std::vector<Code> archives_of(Code archive, const Field& field)
{
    if (archive == DBLP::code)
        return field.id == DBLP::article.id ? std::vector<Code> {DBMG::code} : std::vector<Code>();
    const bool is_deposit
        = field.id == DBMV::to_deposit.id;  // lists of goods have it beside their own fields
    // References are matched by offset, so for the deposit field both the offset and the
    // references must be those of DBMV.
    const auto offset = is_deposit ? DBMV::to_deposit.offset : field.offset;
    std::vector<Code> archives;
    for (const auto& one : database::find_archive(is_deposit ? DBMV::code : archive)->references)
        if (one.offset == offset)
            archives.push_back(one.archive);
    return archives;
}

bool names_other_cards(Code archive, const Field& field)
{
    return !archives_of(archive, field).empty();
}

// Long names go on in the second line, wherever somebody has parted them; older ones were cut.
static void find_called(std::string_view name, const auto& visit)
{
    constexpr std::size_t longest = DBCF::CFDE.length;
    const auto find = [&](std::string_view first, std::string_view second, bool has_no_more) {
        for (const auto& party : scan(DBCF::by_name(to_utf8(trim_end(first)))))
            if (has_no_more || folded(party.characters(DBCF::CFDX)) == folded(second))
                visit(party);
    };
    // A name over the first line's length is first tried cut off there, and then only a card with
    // an empty second line fits. A shorter one is taken whole, whatever the second line says.
    if (name.size() > longest)
        find(name.substr(0, longest), "", false);
    else
        find(name, "", true);
    // "Forno del Ponte" is tried as "Forno" with "del Ponte", then as "Forno del" with "Ponte".
    for (std::size_t at = name.find(' '); at <= longest && at < name.size(); at = name.find(' ', at + 1))
        find(name.substr(0, at), trim(name.substr(at)), false);
}

static std::int32_t find_party(std::string_view text, char letter, std::string& code)
{
    // A set, because the same card can be visited under several partings and would otherwise count
    // as several.
    std::set<std::string> codes;
    const auto take = [&](const auto& party) {
        const std::string own = party[DBCF::CFCD];
        if (!party[any_card::deleted] && (letter == 0 || own.starts_with(letter)))
            codes.insert(own);
    };
    for (const auto& party : scan(DBCF::by_other_code(to_utf8(text))))
        if (folded(party.characters(DBCF::CFCA)) == folded(text))
            take(party);
    // Names are tried only when no usable card has the text as its other code.
    if (codes.empty())
        find_called(text, take);
    if (codes.size() != 1)
        return codes.empty() ? refusal::nobody_called_so : refusal::several_called_so;
    code = *codes.begin();
    return 0;
}

std::int32_t find_named_card(Code archive, const Field& field, char letter, std::string& text)
{
    constexpr char special = '#';
    const std::vector<Code> archives = archives_of(archive, field);
    const std::string typed(trim(text));
    const auto knows = [&](const std::string& code) {
        return std::ranges::any_of(archives, [&](Code one) { return has_code(one, code); });
    };
    const bool fits = typed.size() <= field.length;
    // The text is left as typed, even if only its capitals are a known code.
    if (typed.empty() || typed.starts_with(special) || (fits && (knows(typed) || knows(to_capitals(typed)))))
        return 0;
    for (const Code one : archives)
        if (const std::string code = code_with_zeros(one, typed); !code.empty()) {
            text = code;
            return 0;
        }
    if (std::ranges::count(archives, DBCF::code) == 0)
        return fits ? 0 : refusal::code_too_long;
    const std::int32_t refused = find_party(typed, letter, text);
    // An unknown text that fits the field passes unchanged as a possible code. One that fits
    // several cards is refused even if it is short enough.
    return fits && refused == refusal::nobody_called_so ? 0 : refused;
}

}
