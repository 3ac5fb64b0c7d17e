#include "database/renewed_records.h"

#include "database/users.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBUT.h"

#include <algorithm>

namespace database {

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
    file.begin();
    for (std::int32_t company = 1; company <= companies; ++company) {
        renew(SYST::code, company, [&](const auto& fresh) { return new_status(file, company, fresh); });
        renew(id("TBXF"), company, [](const auto& fresh) { return fresh; });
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
