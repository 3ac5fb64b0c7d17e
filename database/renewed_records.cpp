#include "database/renewed_records.h"

#include "database/users.h"
#include "records/CMMN.h"
#include "records/DBMV.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "records/TBUT.h"

#include <algorithm>
#include <set>

namespace database {

// Whose name is to be written again.
static std::vector<std::byte> new_company(
    CompanyFile& file, std::int32_t company, std::vector<std::byte> fresh)
{
    const auto status = file.record(shared_by_all(SYST::code), company);
    const int year = status ? RecordView<SYST::Stored>(*status)[SYST::vat_year] : calendar_date(today()).year;
    RecordRef<TBUT::Stored>(fresh)
        .set(TBUT::UTCO, formatted("%08d", company))
        .set(TBUT::UTIC, Kt2ToDate(year, 1, 1))
        .set(TBUT::UTFC, Kt2ToDate(year, 12, 31));
    return fresh;
}

static std::vector<std::byte> new_status(
    CompanyFile& file, std::int32_t company, std::vector<std::byte> status)
{
    constexpr int euro = 2;
    RecordRef<SYST::Stored> fields(status);
    fields.set(SYST::currency, euro).set(SYST::separate_archives, own_groups_in(file, company));
    if (const auto known = file.record(shared_by_all(TBUT::code), company))
        fields.set(SYST::vat_year, calendar_date(RecordView<TBUT::Stored>(*known)[TBUT::UTIC]).year);
    count_from_cards(file, company, status);
    store_checksum(status);
    return status;
}

// No card has a code that was given after more cards than there ever were.
static std::vector<std::byte> new_common_data(
    CompanyFile& file, std::int32_t companies, std::vector<std::byte> common)
{
    const auto last = [&](Code archive) { return file.last_id(shared_by_all(archive)); };
    RecordRef<CMMN::Stored>(common)
        .set(CMMN::companies, companies)
        .set(CMMN::last_customer, last(id("DBCF")))
        .set(CMMN::last_payee, last(id("DBPE")))
        .set(CMMN::last_article, last(id("DBMG")))
        .set(CMMN::last_user, last(id("TBPU")));
    return common;
}

// The company's goods lie below these codes, and nobody can change one.
static std::set<std::string> moved_warehouses(CompanyFile& file, std::int32_t company)
{
    std::set<std::string> codes;
    file.any_record({find_archive(DBMV::code), company, company}, [&](ConstBytes record) {
        const RecordView<DBMV::Stored> movement(record);
        if (movement[DBMV::kind] != DBMV::unload)
            codes.insert(movement[DBMV::to_warehouse]);
        if (movement[DBMV::kind] != DBMV::load)
            codes.insert(movement[DBMV::from_warehouse]);
        return false;
    });
    codes.erase("");
    return codes;
}

Result renew_missing_records(CompanyFile& file, CompanyFile& preset, std::vector<LeftBehind>& left)
{
    const std::int32_t companies = std::max(1, file.last_id(shared_by_all(TBUT::code)));
    const auto renew = [&](Code archive, std::int32_t number, const auto& filled) {
        const OwnedArchive owned = shared_by_all(archive);
        const auto fresh = preset.record(owned, 1);
        if (!fresh || (number != 0 && file.record(owned, number)))
            return;
        const std::int32_t added = file.add(owned, number, filled(*fresh));
        left.push_back({archive, 0, added, code::archive_damaged, Lost::all_but_new});
    };
    // Nobody can add one by hand.
    const auto renew_warehouses = [&](std::int32_t company) {
        const OwnedArchive owned {find_archive(TBMA::code), company, company};
        const auto fresh = preset.record({owned.archive, 1, 1}, 1);
        if (!fresh || file.count(owned) > 0)
            return;
        std::set<std::string> codes = moved_warehouses(file, company);
        if (codes.empty())
            codes.insert(RecordView<TBMA::Stored>(*fresh)[TBMA::MACD]);
        for (const std::string& code : codes) {
            std::vector<std::byte> warehouse = *fresh;
            RecordRef<TBMA::Stored>(warehouse).set(TBMA::MACD, code);
            const std::int32_t added = file.add(owned, 0, warehouse);
            left.push_back({TBMA::code, company, added, code::archive_damaged, Lost::all_but_new});
        }
    };
    file.begin();
    for (std::int32_t company = 1; company <= companies; ++company) {
        renew(TBUT::code, company, [&](const auto& fresh) { return new_company(file, company, fresh); });
        renew(SYST::code, company, [&](const auto& fresh) { return new_status(file, company, fresh); });
        renew(id("TBXF"), company, [](const auto& fresh) { return fresh; });
        renew_warehouses(company);
    }
    const OwnedArchive users = shared_by_all(id("TBPU"));
    if (!file.any_record(users, is_administrator)) {
        const bool is_free = !file.record(users, 1);  // his password is still there
        renew(users.archive->code, is_free ? 1 : 0, [](const auto& fresh) { return fresh; });
    }
    renew(CMMN::code, 1, [&](const auto& fresh) { return new_common_data(file, companies, fresh); });
    const bool is_open = passwords_are_on(file) && file.any_record(users, [&](ConstBytes user) {
        return is_administrator(user) && file.password(load_little<std::int32_t>(user.data())).empty();
    });
    if (is_open)
        file.store_setting("passwords", 0);
    file.commit();
    return is_open ? without_passwords : 0;
}

}
