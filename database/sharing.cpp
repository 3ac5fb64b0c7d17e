// Companies of one file share customers, articles and accounts, or have their own.
#include "database/calls.h"

#include "common/corrections.h"
#include "database/exchanged_cards.h"
#include "database/renewed_records.h"
#include "database/without_stock.h"
#include "kt4/base/memory.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBMA.h"
#include "rules/deposits.h"

#include <algorithm>

namespace database {

// The groups of archives that a company has for itself.
static std::int32_t own_groups(ConstBytes status)
{
    return RecordView<SYST::Stored>(status)[SYST::separate_archives];
}

// Each group is one bit, so a company's own groups add up in one number: 5 means its own customers
// (1) and articles (4) with shared accounts. A home outside the three groups gives 0, and no mask
// ever matches it.
static std::int32_t group_of(Home home)
{
    switch (home) {
    case Home::customers:
        return 1;
    case Home::accounts:
        return 2;
    case Home::articles:
        return 4;
    default:
        return 0;
    }
}

// Judges by what the file holds, not by the company's status: a group counts as its own as soon as
// one archive of that group has a record under the company's home.
std::int32_t own_groups_in(CompanyFile& file, std::int32_t company)
{
    std::int32_t groups = 0;
    for (const Archive& archive : archives())
        if (const std::int32_t group = group_of(archive.home);
            group != 0 && file.last_id({&archive, company, company}) > 0)
            groups |= group;
    return groups;
}

// Answers from a cache, because of_company asks this for each archive of a group. The cache is
// emptied whenever the change count of SYST differs from the one last seen, so a changed status
// takes effect at the next question.
std::int32_t Engine::groups_of(std::int32_t company)
{
    const OwnedArchive statuses = shared_by_all(id("SYST"));
    if (const std::int32_t changes = file.changes(statuses); changes != changes_seen) {
        company_groups.clear();
        changes_seen = changes;
    }
    if (const auto known = company_groups.find(company); known != company_groups.end())
        return known->second;
    // A company without a status record shares everything, and that answer is remembered too.
    const auto status = file.record(statuses, company);
    return company_groups[company] = status ? own_groups(*status) : 0;
}

OwnedArchive Engine::of_company(std::int32_t company, const Archive& archive)
{
    // Home 0 stands for the shared archive. The company itself is passed on in both cases, since a
    // shared archive is still read on behalf of one company.
    const std::int32_t group = group_of(archive.home);
    const bool own = archive.home == Home::company || (group != 0 && groups_of(company) & group);
    return {&archive, own ? company : 0, company};
}

OwnedArchive Engine::owned(const Session& session, const Archive& archive, std::int32_t warehouse)
{
    OwnedArchive owned = of_company(session.company, archive);
    // A warehouse of 0 means that the caller named none, and the session's own is taken. Whoever
    // really wants no warehouse has to pass without_stock, which becomes 0 here.
    owned.warehouse = warehouse == without_stock ? 0 : warehouse != 0 ? warehouse : session.warehouse;
    return owned;
}

// Settings of a group that hold for all who share it; who doesn't has them in its own status.
static constexpr struct {
    Home group;
    Field common;
    Field own;
} settings[] = {
    {Home::customers, CMMN::last_customer, SYST::last_customer},
    {Home::customers, CMMN::last_payee, SYST::last_payee},
    {Home::articles, CMMN::last_article, SYST::last_article},
    {Home::accounts, CMMN::account_dots, SYST::account_dots},
    {Home::accounts, CMMN::master_digits, SYST::master_digits},
    {Home::accounts, CMMN::account_digits, SYST::account_digits},
};

// ---- The way back: the company would see the shared cards as they were when it left them

static bool has_other_parts(const Archive& archive, ConstBytes own, ConstBytes shared)
{
    return std::ranges::any_of(archive.areas, [&](const Area& area) {
        return !std::ranges::equal(
            own.subspan(area.begin, area.length), shared.subspan(area.begin, area.length));
    });
}

// Different moments of creation mean two different cards under one id. With the same creation,
// only a later change on the company's side counts; a shared card that was changed later holds
// nothing back.
static bool is_another_or_newer(ConstBytes own, ConstBytes shared)
{
    return moment_in(own, card_header::created) != moment_in(shared, card_header::created)
        || moment_in(own, card_header::modified) > moment_in(shared, card_header::modified);
}

// Cards of its own, corrections, balances or stock that the shared archive lacks.
static bool has_more_than_shared(CompanyFile& file, const Archive& archive, std::int32_t company)
{
    // Warehouse 0 is compared in any case. Those listed in TBMA are added only if a part of the
    // archive is kept by warehouse; the callback returns false so that the search runs through all
    // of them.
    std::vector<std::int32_t> warehouses {0};
    if (std::ranges::any_of(archive.areas, &Area::of_warehouse))
        file.any_record({find_archive(TBMA::code), company, company}, [&](ConstBytes warehouse) {
            warehouses.push_back(get_magaref_from_code(RecordView<TBMA::Stored>(warehouse)[TBMA::MACD]));
            return false;
        });
    const OwnedArchive own {&archive, company, company};
    for (const Entry& entry : file.entries_after(own, by_id, before({}), file.count(own)))
        for (const std::int32_t warehouse : warehouses) {
            const auto mine = file.record({&archive, company, company, warehouse}, entry.id);
            const auto theirs = file.record({&archive, 0, company, warehouse}, entry.id);
            if (!mine || *mine == theirs)
                continue;
            // The test for a missing shared card has to come first, as the others read it. Without
            // a card header there are no moments to weigh, so any difference counts.
            if (!theirs || has_other_parts(archive, *mine, *theirs) || !has_card_header(archive)
                || is_another_or_newer(*mine, *theirs))
                return true;
        }
    return false;
}

// Works on the difference between the two statuses. With old groups 5 and new groups 3, separated
// is 3 & ~5 = 2 and joined is 5 & ~3 = 4: the accounts become the company's own, the articles are
// shared again.
void follow_sharing(Call& call, std::int32_t company, ConstBytes old, std::span<std::byte> status)
{
    const std::int32_t separated = own_groups(status) & ~own_groups(old);
    const std::int32_t joined = own_groups(old) & ~own_groups(status);
    // Every joined group is checked before the first copy is dropped, so a refusal finds all
    // archives still in place.
    for (const Archive& archive : archives())
        if (joined & group_of(archive.home) && !is_detail(archive)
            && has_more_than_shared(call.file, archive, company))
            Kt2ExcLeave(refusal::own_cards_exist, 0);
    for (const Archive& archive : archives())
        if (joined & group_of(archive.home)) {
            call.file.drop_copy(archive, company);
            drop_copied_notes(call.file, archive, company);
        }
    std::int32_t begun = 0;
    for (const Archive& archive : archives())
        if (separated & group_of(archive.home) && call.file.separate(archive, company)) {
            copy_notes(call.file, archive, company);
            begun |= group_of(archive.home);
        }
    // Only groups in which an archive was really separated take over the common settings. They are
    // written into the status passed in, so the caller must store it afterwards.
    const auto common = begun ? call.file.record(shared_by_all(id("CMMN")), 1) : std::nullopt;
    for (const auto& setting : settings)
        if (common && begun & group_of(setting.group))
            std::ranges::copy(setting.common.in(ConstBytes(*common)), setting.own.in(status).begin());
}

}
