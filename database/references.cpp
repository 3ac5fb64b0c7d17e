// Which records others refer to.
#include "database/calls.h"

#include <algorithm>

namespace database {

struct Field {
    std::uint16_t place;
    std::uint16_t length;
};

struct Reference {
    Code archive;  // whose records are referred to, by this field
    Field field;
    Code referrer;
    Field place;  // where the referrer keeps it
    int key;      // the referrer's key that begins with it; 0 = it has none
};

static constexpr Field party {26, 6};
static constexpr Field article {26, 16};
static constexpr Field account {26, 10};

static constexpr Reference references[] = {
    {id("DBCF"), party, id("DBDF"), {38, 6}, 5},
    {id("DBCF"), party, id("DBOR"), {38, 6}, 4},
    {id("DBCF"), party, id("DBAQ"), {36, 6}, 4},
    {id("DBCF"), party, id("DBPA"), {26, 6}, 2},
    {id("DBCF"), party, id("DBMV"), {64, 6}, 7},
    {id("DBCF"), party, id("DBEF"), {1348, 6}, 3},
    {id("DBCF"), party, id("DBFD"), {26, 6}, 2},
    {id("DBCF"), party, id("DBCS"), {26, 6}, 2},
    {id("DBCF"), party, id("DBRN"), {8, 6}, 2},  // debit and credit alike
    {id("DBMG"), article, id("DBRM"), {8, 16}, 2},
    {id("DBMG"), article, id("DBRO"), {10, 16}, 2},
    {id("DBMG"), article, id("DBRA"), {10, 16}, 2},
    {id("DBMG"), article, id("DBRQ"), {6, 16}, 2},
    {id("DBMG"), article, id("DBLO"), {26, 16}, 2},
    {id("DBMG"), article, id("DBRI"), {10, 16}, 0},
    {id("DBSK"), account, id("DBRN"), {8, 10}, 2},
    {id("DBSK"), account, id("DBCF"), {452, 10}, 0},
    {id("DBSK"), account, id("DBMG"), {628, 10}, 0},
    {id("DBSK"), account, id("DBMG"), {638, 10}, 0},
    {id("DBLO"), {0, 4}, id("DBRT"), {6, 4}, 2},
    {id("TBPG"), {26, 8}, id("DBCF"), {354, 8}, 0},
    {id("DBBA"), {26, 6}, id("DBCF"), {362, 6}, 0},
    {id("DBBZ"), {26, 6}, id("DBCF"), {368, 6}, 0},
    {id("TBZO"), {26, 2}, id("DBCF"), {394, 2}, 0},
    {id("DBAG"), {26, 4}, id("DBCF"), {396, 4}, 0},
    {id("TBAI"), {26, 4}, id("DBCF"), {400, 4}, 0},
    {id("TBAI"), {26, 4}, id("DBMG"), {256, 4}, 0},
    {id("TBSC"), {26, 2}, id("DBCF"), {404, 2}, 0},
    {id("TBVA"), {26, 2}, id("DBCF"), {412, 2}, 0},
    {id("TBRG"), {26, 4}, id("DBCF"), {202, 4}, 0},
    {id("TBVE"), {26, 2}, id("DBCF"), {466, 2}, 0},
    {id("TBTC"), {26, 4}, id("DBCF"), {1154, 4}, 0},
    {id("TBCT"), {26, 6}, id("DBMG"), {82, 6}, 3},
    {id("TBTP"), {26, 2}, id("DBMG"), {254, 2}, 0},
    {id("TBCC"), {26, 4}, id("DBPN"), {30, 4}, 0},
    {id("TBCM"), {26, 4}, id("DBMV"), {28, 4}, 0},
};

static std::string_view value_at(ConstBytes record, Field field)
{
    return {reinterpret_cast<const char*>(record.data()) + field.place, field.length};
}

static bool has_value(
    Call& call, const OwnedArchive& referrer, const Reference& reference, std::string_view value)
{
    if (reference.key != 0 && has_key(*referrer.archive, reference.key))
        return call.file.find(referrer, reference.key, value) != nullptr;
    return call.file.any_record(
        referrer, [&](ConstBytes record) { return value_at(record, reference.place) == value; });
}

bool is_referred_to(Call& call, std::int32_t record_id)
{
    const auto record = call.file.record(call.owned, record_id);
    return record && std::ranges::any_of(references, [&](const Reference& reference) {
        const Archive* referrer = find_archive(reference.referrer);
        return reference.archive == call.owned.archive->code && referrer
            && has_value(call, call.engine.owned(call.session, *referrer), reference,
                value_at(*record, reference.field));
    });
}

}
