#include "norvo/trade/nations.h"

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

}

int iso_place(std::int64_t nation)
{
    const auto member = std::ranges::find(members, nation, &Member::nation);
    return member == std::end(members) ? outside_union : member->iso;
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
