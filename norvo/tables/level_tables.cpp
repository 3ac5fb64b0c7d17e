#include "norvo/tables/table_rules.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/session/company_codes.h"
#include "records/TBCT.h"
#include "records/TBNC.h"
#include "records/TBRG.h"
#include "records/TBXE.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

// ---- Two levels: two characters name a group, more a part of it

static std::string group_of(const std::string& code)
{
    constexpr std::size_t group_length = 2;
    return code.size() > group_length ? code.substr(0, group_length) : std::string();
}

void customer_group_rules(CardLogic&, Rules& r)
{
    using namespace TBRG;
    r.starts_with(CGti, ltgr::group);
    r.on({CGCD},
        [](CardLogic& card) { card.set(FM01::CGDG, find_record(by_code(group_of(card[CGCD])))[CGDE]); });
    r.changed(CGCD, [](CardLogic& card) {
        const std::string group = group_of(card[CGCD]);
        card.set(CGti, group.empty() ? ltgr::group : ltgr::subgroup);
        return group.empty() || has_record(by_code(group)) ? 0 : refusal::no_such_group;
    });
}

// The accounts that stand for all customers and suppliers take no sales of their own.
static std::int32_t check_sales_account(CardLogic& card)
{
    const std::string account = card[TBCT::CTVP];
    if (account.empty())
        return 0;
    if (rules::account_kind(account) != rules::AccountKind::sub_account)
        return refusal::not_a_subaccount;
    return testfixcf(account) ? refusal::reserved_fixed_account : 0;
}

// A part of a category begins with what the category has.
static std::int32_t follow_category(CardLogic& card)
{
    using namespace TBCT;
    const std::string group = group_of(card[CTCD]);
    card.set(CTti, group.empty() ? ltct::category : ltct::subcategory);
    if (group.empty())
        return 0;
    const auto category = find_record(by_code(group));
    if (!category)
        return refusal::no_such_group;
    const auto take = [&](const auto&... fields) { (card.set(fields, category[fields]), ...); };
    take(CTVP, CTPC, CTRI, CTRP, CTLO);
    return 0;
}

void category_rules(CardLogic&, Rules& r)
{
    using namespace TBCT;
    r.starts_with(CTti, ltct::category).starts_with(CTRP, 1).starts_with(CTLO, no).discount(CTRI);
    r.test(
        CTRP, [](CardLogic& card) { return card[CTRP] >= 0 && card[CTRP] <= 999; },
        refusal::outside_0_to_999);
    r.changed(CTVP, check_sales_account);
    r.on({CTCD},
        [](CardLogic& card) { card.set(FM01::CTDG, find_record(by_code(group_of(card[CTCD])))[CTDE]); });
    r.changed(CTCD, follow_category);
}

// ---- Four levels, each of which needs those above it

using Codes = std::vector<std::string>;  // of the levels above an entry, the highest first
template <class Of> using Text = TypedField<Of, std::string>;
static constexpr std::size_t most_above = 3;

template <class Of>
static void show_above(CardLogic& card, const Codes& above, const TypedKey<Of, std::string>& key,
    const Text<Of>& description, const std::array<FieldId, most_above>& shown)
{
    for (std::size_t i = 0; i < most_above; ++i)
        card.set_text(shown[i], i < above.size() ? find_record(key(above[i]))[description] : "");
}

template <class Of> static bool all_exist(const Codes& codes, const TypedKey<Of, std::string>& key)
{
    return std::ranges::all_of(codes, [&](const std::string& code) { return has_record(key(code)); });
}

// A.I.1 stands below A.I, and that below A.
static Codes above_dotted(const std::string& code)
{
    Codes above;
    for (std::size_t dot = code.find('.'); dot != code.npos; dot = code.find('.', dot + 1))
        above.push_back(code.substr(0, dot));
    return above;
}

void balance_sheet_rules(CardLogic&, Rules& r)
{
    using namespace TBXE;
    r.starts_with(XEvo, yes).starts_with(XECA, no).enable({XEFO}, XECA, yes);
    r.on({XECD}, [](CardLogic& card) {
        show_above(card, above_dotted(card[XECD]), by_code, XEDE, {FM01::RCGX, FM01::RCVX, FM01::RCSX});
    });
    r.changed(XECD, [](CardLogic& card) {
        const Codes above = above_dotted(card[XECD]);
        if (card[XECD].ends_with('.'))
            return refusal::ends_with_point;
        if (above.size() > most_above)
            return refusal::points_against_level;
        card.set(XEli, above.size() + 1);
        return all_exist(above, by_code) ? 0 : refusal::upper_level_missing;
    });
}

// Chapter, heading, subheading and detail have two digits each.
static Codes above_in_pairs(const std::string& code)
{
    Codes above;
    for (std::size_t length = 2; length < code.size(); length += 2)
        above.push_back(code.substr(0, length));
    return above;
}

void nomenclature_rules(CardLogic&, Rules& r)
{
    using namespace TBNC;
    r.on({NCCD}, [](CardLogic& card) {
        show_above(card, above_in_pairs(card[NCCD]), by_code, NCDE, {FM01::NCCX, FM01::NCVX, FM01::NCSX});
    });
    r.changed(NCCD, [](CardLogic& card) {
        const Codes above = above_in_pairs(card[NCCD]);
        if (above.size() > most_above)
            return refusal::nomenclature_too_long;
        card.set(NCli, above.size() + 1);
        return all_exist(above, by_code) ? 0 : refusal::upper_level_missing;
    });
}

}
