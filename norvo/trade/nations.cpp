/*
 * Translates between the ways a country is written: its place in the list of nations, its place in
 * the list of Union codes, its name and its letters before a VAT number. The members table joins
 * the two lists and is read in both directions. Typed text goes through nation_called(); for a
 * party's record, iso_place_of() lets the code on the card go before the nation, and the functions
 * for letters and country names build on that.
 */
#include "norvo/trade/nations.h"

#include "kt4/base/text.h"
#include "kt4/forms/form.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/field_checks.h"
#include "records/DBPE.h"
#include "rules/nations.h"

#include <algorithm>
#include <iterator>

namespace norvo {

namespace {

struct Member {
    int nation;
    int iso;
};

constexpr std::size_t of_country = 2;  // letters; the list of codes has words for places outside the Union

// Each pair is one country's place in both lists: {112, 9} is Italy, as the constants in the
// header have it. If either list changes its order, these numbers must follow.
constexpr Member members[] = {{17, 13}, {23, 1}, {36, 27}, {44, 25}, {50, 17}, {62, 29}, {64, 3}, {71, 18},
    {77, 14}, {78, 6}, {82, 2}, {89, 4}, {109, 8}, {112, 9}, {121, 19}, {126, 20}, {127, 10}, {135, 21},
    {164, 11}, {174, 22}, {175, 12}, {179, 7}, {181, 28}, {195, 16}, {204, 23}, {205, 24}, {208, 5},
    {215, 15}, {235, 26}};

}

int iso_place(std::int64_t nation)
{
    const auto member = std::ranges::find(members, nation, &Member::nation);
    return member == std::end(members) ? outside_union : member->iso;
}

// "STATI UNITI D'AMERICA" is also "STATI UNITI", and "CECA (REPUBBLICA)" also "REPUBBLICA CECA".
static bool is_called(std::string_view nation, std::string_view name)
{
    // The name must end where a word does: "STATI" fits "STATI UNITI", "STA" doesn't.
    if (nation.starts_with(name) && (nation.size() == name.size() || nation[name.size()] == ' '))
        return true;
    const std::size_t more = nation.find(" (");
    if (more == nation.npos)
        return false;
    // The 3 stands for the blank and both brackets: "CECA (REPUBBLICA)" is 17 long with its blank
    // at 4, which leaves 10 letters.
    const std::string second(nation.substr(more + 2, nation.size() - more - 3));
    return name == second || name == second + ' ' + std::string(nation.substr(0, more));
}

std::int32_t nation_called(std::string_view text)
{
    const std::string name = folded(trim(text));
    if (name.empty() || is_digit(name[0]))  // a number is the nation's place in the list: the caller reads it
        return 0;
    if (const std::int32_t nation = rules::nation_with_code(name))
        return nation;
    std::int32_t place = 0;
    std::int32_t found = 0;
    for (const std::string& entry : common_list(id("lnaz"))) {
        const std::string nation = folded(from_utf8(entry));
        ++place;
        if (nation == name)
            return place;
        // A second nation that fits in part makes this -1, and it stays so: the answer is then 0,
        // unless a later entry matches in full.
        if (is_called(nation, name))
            found = found == 0 ? place : -1;
    }
    return std::max(found, 0);
}

std::int32_t country_called(Code list, std::string_view text)
{
    const bool is_code = list == id("liso");
    const std::int32_t nation = is_code || list == id("lnaz") ? nation_called(text) : 0;
    // A 0 must not reach iso_place(), which would turn an unknown name into outside_union.
    return nation != 0 && is_code ? iso_place(nation) : nation;
}

void check_vat_number_of(CardLogic& card, FieldId number, std::int64_t country)
{
    const int check = country == italian_iso_code ? vat_number_check : foreign_vat_number_check;
    if (card.form)
        FMSetCheck(*card.form, number, static_cast<std::uint16_t>(check << 8));
}

std::string_view number_without(std::string_view letters, std::string_view vat_number)
{
    // Small letters count as well. The result is a view into vat_number, which must outlive it.
    const bool has_letters = letters.size() == of_country && letters != "CH"
        && strnicmp(vat_number, letters, letters.size()) == 0;
    return has_letters ? trim(vat_number.substr(letters.size())) : vat_number;
}

std::int32_t nation_typed_in(const CardLogic& card, FieldId number, std::int64_t country)
{
    // A country other than Italy was chosen by somebody, and typed letters don't overrule it.
    const bool is_proposed = country == 0 || country == italian_iso_code;
    return card.form && is_proposed ? typed_nation_of(card.text(number)) : 0;
}

void take_country_off(CardLogic& card, FieldId number, std::int64_t country)
{
    const std::string typed = card.text(number);
    const std::string letters = list_entry(id("liso"), static_cast<std::int32_t>(country));
    if (const auto alone = number_without(letters, typed); card.form && alone != typed)
        card.set_text(number, alone);
}

bool is_foreign_vat_number(const CardLogic& card, Code field)
{
    return (field == DBCF::CFPI.id && card[DBCF::CFCI] != italian_iso_code)
        || (field == DBPE::PEPI.id && card[DBPE::PECI] != italian_iso_code);
}

static int iso_place_of(RecordView<DBCF::Stored> party)
{
    return party[DBCF::CFCI] != 0 ? party[DBCF::CFCI] : iso_place(party[DBCF::CFNA]);
}

std::string country_letters(Code field, ConstBytes record)
{
    static constexpr Code codes = id("liso");
    if (field == DBPE::PEPI.id)
        return list_entry(codes, RecordView<DBPE::Stored>(record)[DBPE::PECI]);
    if (field != DBCF::CFPI.id)
        return {};
    return list_entry(codes, iso_place_of(RecordView<DBCF::Stored>(record)));
}

std::string whole_vat_number(const std::string& vat_number, const std::string& letters)
{
    // A list entry that isn't two letters long is a word for a place outside the Union and can't
    // go before a number.
    const bool is_whole = letters.size() != of_country || letters == "IT" || vat_number.starts_with(letters);
    return vat_number.empty() || is_whole ? vat_number : letters + vat_number;
}

// Whoever has given the code alone has left the nation as a new card proposes it: Italy.
static int nation_of(RecordView<DBCF::Stored> party)
{
    // Code 4 beside the proposed nation 112 gives 89. A code that isn't in the table, such as
    // outside_union, leaves the answer to the card's nation.
    const auto member = std::ranges::find(members, iso_place_of(party), &Member::iso);
    if (member != std::end(members))
        return member->nation;
    return party.blank(DBCF::CFNA) ? italy : party[DBCF::CFNA];
}

std::string country_abroad(RecordView<DBCF::Stored> party)
{
    static constexpr Code nations = id("lnaz");
    const int nation = nation_of(party);
    return nation == italy ? "" : list_entry(nations, nation);
}

std::string country_code(RecordView<DBCF::Stored> party)
{
    const std::string of_union = country_letters(DBCF::CFPI.id, party.bytes());
    return of_union.size() == of_country ? of_union : std::string(rules::nation_code(nation_of(party)));
}

}
