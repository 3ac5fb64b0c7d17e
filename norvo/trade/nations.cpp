#include "norvo/trade/nations.h"

#include "kt4/base/text.h"
#include "kt4/forms/form.h"
#include "norvo/cards/common_lists.h"
#include "records/DBPE.h"

#include <algorithm>
#include <iterator>

namespace norvo {

namespace {

struct Member {
    int nation;
    int iso;
};

constexpr Member members[]
    = {{17, 13}, {23, 1}, {36, 27}, {44, 25}, {50, 17}, {64, 3}, {71, 18}, {77, 14}, {78, 6}, {82, 2},
        {89, 4}, {109, 8}, {112, 9}, {121, 19}, {126, 20}, {127, 10}, {135, 21}, {164, 11}, {174, 22},
        {175, 12}, {179, 7}, {181, 28}, {195, 16}, {204, 23}, {205, 24}, {208, 5}, {215, 15}, {235, 26}};

// What the world calls them, three characters for each place in the list of nations.
constexpr std::string_view world_codes
    = "AF AX AL DZ AD AO AI AQ AG AN SA AR AM AW AC AU AT AZ BS BH BD BB BE BZ BJ "
      "BM BT BY MM BO BQ BA BW BR BN BG BF BI KH CM CA CV KY CZ CF -- TD CL CN CY "
      "VA CC CO KM CG CD CK KP KR CI CR HR CU DK DM DO EC EG AE ER EE ET FK FO FJ "
      "PH FI FR GA GM GE DE GH JM JP GI DJ JO GR GD GL GP GU GT GG GF GN GW GQ GY "
      "HT HM HN HK IN ID IR IQ IE IS IL IT JE KZ KE KG KI KW LA LS LV LB LR LY LI "
      "LT LU MO MK MG MW MV MY ML MT IM MP MA MH MQ MR MU YT -- MX FM MD MC MN ME "
      "MS MZ NA NR NP NI NE NG NU NF NO NC NZ NL OM PK PW PS PA PG PY PE PF PL PT "
      "PN PR QA GB RE RO RW RU EH BL KN LC MF PM VC SB SV WS AS SM SH ST SN RS SC "
      "SL SG SY SK SI SO GS ES LK US ZA SD SR SJ SE CH SZ TJ TW TZ TF TH TL TG TK "
      "TO TT TN TR TM TC TV UA UG HU UY UZ VU VE VI VG VN WF YE ZM ZW XK ";

}

int iso_place(std::int64_t nation)
{
    const auto member = std::ranges::find(members, nation, &Member::nation);
    return member == std::end(members) ? outside_union : member->iso;
}

static std::int32_t nation_with_code(std::string_view code)
{
    constexpr std::size_t letters = 2;
    if (code == "USA")
        return nation_with_code("US");
    if (code.size() != letters || !std::ranges::all_of(code, [](char c) { return c >= 'A' && c <= 'Z'; }))
        return 0;
    const std::string_view known = code == "EL" ? "GR" : code == "UK" ? "GB" : code;
    for (std::size_t at = 0; at < world_codes.size(); at += letters + 1)
        if (world_codes.substr(at, letters) == known)
            return static_cast<std::int32_t>(at / (letters + 1)) + 1;
    return 0;
}

// "STATI UNITI D'AMERICA" is also "STATI UNITI", and "CECA (REPUBBLICA)" also "REPUBBLICA CECA".
static bool is_called(std::string_view nation, std::string_view name)
{
    if (nation.starts_with(name) && (nation.size() == name.size() || nation[name.size()] == ' '))
        return true;
    const std::size_t more = nation.find(" (");
    if (more == nation.npos)
        return false;
    const std::string second(nation.substr(more + 2, nation.size() - more - 3));
    return name == second || name == second + ' ' + std::string(nation.substr(0, more));
}

std::int32_t nation_called(std::string_view text)
{
    const std::string name = folded(trim(text));
    if (name.empty() || is_digit(name[0]))  // a number is the nation's place in the list: the caller reads it
        return 0;
    if (const std::int32_t nation = nation_with_code(name))
        return nation;
    std::int32_t place = 0;
    std::int32_t found = 0;
    for (const std::string& entry : common_list(id("lnaz"))) {
        const std::string nation = folded(from_utf8(entry));
        ++place;
        if (nation == name)
            return place;
        if (is_called(nation, name))
            found = found == 0 ? place : -1;
    }
    return std::max(found, 0);
}

std::int32_t country_called(Code list, std::string_view text)
{
    const bool is_code = list == id("liso");
    const std::int32_t nation = is_code || list == id("lnaz") ? nation_called(text) : 0;
    return nation != 0 && is_code ? iso_place(nation) : nation;
}

void check_vat_number_of(CardLogic& card, FieldId number, std::int64_t country)
{
    constexpr std::uint16_t italian = 0x1000;
    if (card.form)
        FMSetCheck(*card.form, number, country == italian_iso_code ? italian : 0);
}

bool is_foreign_vat_number(const CardLogic& card, Code field)
{
    return (field == DBCF::CFPI.id && card[DBCF::CFCI] != italian_iso_code)
        || (field == DBPE::PEPI.id && card[DBPE::PECI] != italian_iso_code);
}

std::string country_letters(Code field, ConstBytes record)
{
    static constexpr Code codes = id("liso");
    if (field == DBPE::PEPI.id)
        return list_entry(codes, RecordView<DBPE::Stored>(record)[DBPE::PECI]);
    if (field != DBCF::CFPI.id)
        return {};
    const RecordView<DBCF::Stored> party(record);
    return list_entry(codes, party[DBCF::CFCI] != 0 ? party[DBCF::CFCI] : iso_place(party[DBCF::CFNA]));
}

std::string whole_vat_number(const std::string& vat_number, const std::string& letters)
{
    constexpr std::size_t of_country = 2;  // the list has words for places outside the Union
    const bool is_whole = letters.size() != of_country || letters == "IT" || vat_number.starts_with(letters);
    return vat_number.empty() || is_whole ? vat_number : letters + vat_number;
}

// Whoever has given the code alone has left the nation as a new card proposes it.
std::string country_abroad(RecordView<DBCF::Stored> party)
{
    static constexpr Code nations = id("lnaz");
    const int nation = party[DBCF::CFNA];
    const int iso = party[DBCF::CFCI] != 0 ? party[DBCF::CFCI] : iso_place(nation);
    if (iso == italian_iso_code)
        return {};
    if (nation != 0 && iso_place(nation) == iso)
        return list_entry(nations, nation);
    const auto member = std::ranges::find(members, iso, &Member::iso);
    return member == std::end(members) ? "" : list_entry(nations, member->nation);
}

}
