// Which records others refer to.
#include "database/calls.h"

#include "records/DBCF.h"

#include <algorithm>

namespace database {

struct Reference {
    Code archive;  // whose records are referred to, by the first field of their first key
    Code referrer;
    int key;      // the referrer's key that begins with it; 0 = it has none
    Field field;  // then it stands here
};

static constexpr Reference in_key(Code archive, Code referrer, int key)
{
    return {archive, referrer, key, {}};
}

static constexpr Reference in_field(Code archive, Code referrer, Field field)
{
    return {archive, referrer, 0, field};
}

// Where nobody has named the field yet.
static constexpr Reference in_place(Code archive, Code referrer, std::uint16_t offset, std::uint16_t length)
{
    return in_field(archive, referrer, {0, offset, length, 0});
}

static constexpr Reference references[] = {
    in_key(id("DBCF"), id("DBDF"), 5),
    in_key(id("DBCF"), id("DBOR"), 4),
    in_key(id("DBCF"), id("DBAQ"), 4),
    in_key(id("DBCF"), id("DBPA"), 2),
    in_key(id("DBCF"), id("DBMV"), 7),
    in_key(id("DBCF"), id("DBEF"), 3),
    in_key(id("DBCF"), id("DBFD"), 2),
    in_key(id("DBCF"), id("DBCS"), 2),
    in_key(id("DBCF"), id("DBRN"), 2),  // debit and credit alike
    in_key(id("DBMG"), id("DBRM"), 2),
    in_key(id("DBMG"), id("DBRO"), 2),
    in_key(id("DBMG"), id("DBRA"), 2),
    in_key(id("DBMG"), id("DBRQ"), 2),
    in_key(id("DBMG"), id("DBLO"), 2),
    in_place(id("DBMG"), id("DBRI"), 10, 16),
    in_key(id("DBSK"), id("DBRN"), 2),
    in_field(id("DBSK"), id("DBCF"), DBCF::CFsk),
    in_place(id("DBSK"), id("DBMG"), 628, 10),
    in_place(id("DBSK"), id("DBMG"), 638, 10),
    in_key(id("DBLO"), id("DBRT"), 2),
    in_field(id("TBPG"), id("DBCF"), DBCF::CFpg),
    in_field(id("DBBA"), id("DBCF"), DBCF::CFCB),
    in_field(id("DBBZ"), id("DBCF"), DBCF::CFbz),
    in_field(id("TBZO"), id("DBCF"), DBCF::CFZN),
    in_field(id("DBAG"), id("DBCF"), DBCF::CFAG),
    in_field(id("TBAI"), id("DBCF"), DBCF::CFai),
    in_place(id("TBAI"), id("DBMG"), 256, 4),
    in_field(id("TBSC"), id("DBCF"), DBCF::CFsc),
    in_field(id("TBVA"), id("DBCF"), DBCF::CFva),
    in_field(id("TBRG"), id("DBCF"), DBCF::CFgr),
    in_field(id("TBVE"), id("DBCF"), DBCF::CFve),
    in_field(id("TBTC"), id("DBCF"), DBCF::CFtc),
    in_key(id("TBCT"), id("DBMG"), 3),
    in_place(id("TBTP"), id("DBMG"), 254, 2),
    in_place(id("TBCC"), id("DBPN"), 30, 4),
    in_place(id("TBCM"), id("DBMV"), 28, 4),
};

static std::string_view text_of(ConstBytes bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

static bool has_value(
    Call& call, const OwnedArchive& referrer, const Reference& reference, std::string_view value)
{
    if (reference.key != 0)
        return call.file.find(referrer, reference.key, value) != nullptr;
    return call.file.any_record(
        referrer, [&](ConstBytes record) { return text_of(reference.field.in(record)) == value; });
}

// All companies that see the record.
static std::vector<std::int32_t> companies_around(Call& call)
{
    std::vector<std::int32_t> companies {call.session.company};
    if (call.owned.home != 0)
        return companies;
    const OwnedArchive statuses = shared_by_all(id("SYST"));
    for (const Entry& company :
        call.file.entries_after(statuses, by_id, before({}), call.file.count(statuses)))
        if (company.id != call.session.company
            && call.engine.of_company(company.id, *call.owned.archive).home == 0)
            companies.push_back(company.id);
    return companies;
}

bool is_referred_to(Call& call, std::int32_t record_id)
{
    const auto record = call.file.record(call.owned, record_id);
    if (!record || call.owned.archive->keys.empty())
        return false;
    const Segment& named = key_of(*call.owned.archive, 1).segments[0];
    const std::string_view value = text_of(ConstBytes(*record).subspan(named.offset, named.length));
    const auto companies = companies_around(call);
    return std::ranges::any_of(references, [&](const Reference& reference) {
        return reference.archive == call.owned.archive->code
            && std::ranges::any_of(companies, [&](std::int32_t company) {
                   const Archive& referrer = *find_archive(reference.referrer);
                   return has_value(call, call.engine.of_company(company, referrer), reference, value);
               });
    });
}

}
