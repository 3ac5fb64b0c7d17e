/*
 * Runs the cards of four tables whose codes form a hierarchy: customer groups, categories, balance
 * sheet lines and nomenclature entries. One class, LevelledEntry, serves them all and uses the
 * card's type as the level. Each table gives it a function that derives the codes above an entry
 * from the code itself, and the same function drives the search for lower entries. The rules of
 * each table then check that code and level agree and that the upper entries exist.
 */
#include "norvo/tables/table_rules.h"

#include "common/accounts.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/stock.h"
#include "database/records.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/field_text.h"
#include "records/TBCT.h"
#include "records/TBNC.h"
#include "records/TBRG.h"
#include "records/TBXE.h"
#include "rules/account_code.h"
#include "rules/discount.h"

#include <algorithm>

namespace norvo {

// ---- The level is the card's type

using Codes = std::vector<std::string>;  // of the levels above an entry, the highest first
using CodesAbove = Codes (*)(const std::string& code);
// With the entry itself this makes four levels, the deepest that stored_type answers.
static constexpr std::size_t most_above = 3;

namespace {

// A table differs only in what the constructor receives: its level and code fields, how its codes
// nest, how lower entries are found, and its own rules. The functions are plain pointers, so they
// can hold no state.
class LevelledEntry : public CardLogic {
public:
    LevelledEntry(const Field& level, const Field& code, CodesAbove above,
        bool (*has_lower)(std::int32_t entry), void (*own_rules)(CardLogic&, Rules&))
        : level(level)
        , code(code)
        , above(above)
        , has_lower(has_lower)
        , own_rules(own_rules)
    {
    }

private:
    void rules(Rules& r) override
    {
        // The common rules are set before those of the table.
        CardLogic::rules(r);
        own_rules(*this, r);
    }
    int stored_type() override
    {
        if (const int stored = stored::number(level.in(card->bytes())); stored > 0)
            return stored;
        // A file may lack the level.
        const std::size_t levels = above(field_text(code.in(card->bytes()))).size();
        // The level is then counted from the code: A.I.1 has A and A.I above it, so it is of level
        // 3. The limit keeps a code with more parts at level 4.
        return static_cast<int>(std::min(levels, most_above)) + 1;
    }
    // The level is written into a new card at once, so stored_type finds it later without
    // counting.
    void new_card(bool) override { set_number(level, type()); }
    std::int32_t may_delete(std::int32_t entry) override
    {
        return has_lower(entry) ? refusal::has_lower_levels : 0;
    }

    Field level;
    Field code;
    CodesAbove above;
    bool (*has_lower)(std::int32_t entry);
    void (*own_rules)(CardLogic&, Rules&);
};

}

// The fields and the key are template arguments, so each table gets a function that takes nothing
// but the entry and fits the pointer in LevelledEntry.
template <class Of, const auto& code, const auto& by_code, CodesAbove above>
static bool has_lower(std::int32_t entry)
{
    const std::string upper = record_by_id<Of>(entry)[code];
    // The same beginning is not enough: A.II begins with A.I but has only A above it. So the codes
    // above each candidate are compared whole, which also leaves out the entry itself.
    for (const auto& other : scan(by_code.beginning(upper)))
        if (!other[any_card::deleted] && std::ranges::count(above(other[code]), upper) > 0)
            return true;
    return false;
}

// ---- Two levels: two characters name a group, more a part of it

static std::string group_of(const std::string& code)
{
    constexpr std::size_t group_length = 2;
    // AB1 gives AB; AB is itself a group and gives an empty string.
    return code.size() > group_length ? code.substr(0, group_length) : std::string();
}

// Level 1 takes codes of up to two characters, level 2 only longer ones whose first two name an
// existing group. An empty code passes at both levels.
template <class Of>
static std::int32_t check_group(
    const CardLogic& card, const std::string& code, const TypedKey<Of, std::string>& key)
{
    const std::string group = group_of(code);
    if (card.type() == 1 || code.empty())
        return group.empty() ? 0 : refusal::code_against_level;
    if (group.empty())
        return refusal::code_too_short;
    return has_record(key(group)) ? 0 : refusal::no_such_group;
}

static void customer_group_rules(CardLogic&, Rules& r)
{
    using namespace TBRG;
    r.on({CGCD},
        [](CardLogic& card) { card.set(FM01::CGDG, find_record(by_code(group_of(card[CGCD])))[CGDE]); });
    r.changed(CGCD, [](CardLogic& card) { return check_group(card, card[CGCD], by_code); });
}

// The accounts that stand for all customers and suppliers take no sales of their own.
static std::int32_t check_sales_account(CardLogic& card)
{
    const std::string account = card[TBCT::CTVP];
    if (account.empty())
        return 0;
    // The kind of account is tested first, so testfixcf sees only subaccounts.
    if (!rules::is_sub_account(account))
        return refusal::not_a_subaccount;
    return testfixcf(account) ? refusal::reserved_fixed_account : 0;
}

// A part of a category begins with what the category has.
static std::int32_t follow_category(CardLogic& card)
{
    using namespace TBCT;
    const std::string group = group_of(card[CTCD]);
    // A group has nothing to inherit and stops here. Past this line the category is known to
    // exist, since check_group has looked it up.
    if (const std::int32_t refused = check_group(card, card[CTCD], by_code); refused || group.empty())
        return refused;
    const auto category = find_record(by_code(group));
    const auto take = [&](const auto&... fields) { (card.set(fields, category[fields]), ...); };
    // These values replace what the card had, each time the code is changed to one that is
    // accepted.
    take(CTVP, purchase_account, CTPC, CTRI, CTRP, CTLO);
    return 0;
}

// As a margin it is a part of the price: no article could have one of 100 %.
static bool leaves_price(CardLogic& card)
{
    rules::Discount markup;
    ignore(rules::read_markup(card[TBCT::CTRI], markup), "the rule before this has refused it");
    // A markup on cost and a fixed amount have no such limit. As a margin, 99 passes and 100 is
    // refused.
    return rules::settings().markup_on_cost || markup.kind == rules::DiscountKind::amount
        || markup.value.compare(100) < 0;
}

static void category_rules(CardLogic&, Rules& r)
{
    using namespace TBCT;
    r.starts_with(CTRP, 1).starts_with(CTLO, no);
    // The order matters: leaves_price reads the text again and ignores a failure, relying on the
    // markup rule to have refused it.
    r.markup(CTRI).test(CTRI, leaves_price, refusal::margin_too_large);
    r.test(
        CTRP, [](CardLogic& card) { return card[CTRP] >= 0 && card[CTRP] <= 999; },
        refusal::outside_0_to_999);
    r.changed(CTVP, check_sales_account);
    r.on({CTCD},
        [](CardLogic& card) { card.set(FM01::CTDG, find_record(by_code(group_of(card[CTCD])))[CTDE]); });
    r.changed(CTCD, follow_category);
}

// ---- Four levels, each of which needs those above it

template <class Of> using Text = TypedField<Of, std::string>;

template <class Of>
static void show_above(CardLogic& card, const Codes& above, const TypedKey<Of, std::string>& key,
    const Text<Of>& description, const std::array<FieldId, most_above>& shown)
{
    // All three places are written each time, so a shorter code leaves no old description behind.
    // A.I.1 fills two and blanks the third.
    for (std::size_t i = 0; i < most_above; ++i)
        card.set_text(shown[i], i < above.size() ? find_record(key(above[i]))[description] : "");
}

template <class Of> static bool all_exist(const Codes& codes, const TypedKey<Of, std::string>& key)
{
    // For an entry of the top level the list is empty and the answer is true.
    return std::ranges::all_of(codes, [&](const std::string& code) { return has_record(key(code)); });
}

// A.I.1 stands below A.I, and that below A.
static Codes above_dotted(const std::string& code)
{
    Codes above;
    // Each point ends one upper code, so a code without points has none above it.
    for (std::size_t dot = code.find('.'); dot != code.npos; dot = code.find('.', dot + 1))
        above.push_back(code.substr(0, dot));
    return above;
}

static void balance_sheet_rules(CardLogic&, Rules& r)
{
    using namespace TBXE;
    r.starts_with(XEvo, yes).starts_with(XECA, no).enable({XEFO}, XECA, yes);
    r.on({XECD}, [](CardLogic& card) {
        show_above(card, above_dotted(card[XECD]), by_code, XEDE, {FM01::RCGX, FM01::RCVX, FM01::RCSX});
    });
    r.changed(XECD, [](CardLogic& card) {
        const Codes above = above_dotted(card[XECD]);
        // Without this test A.I. would give A and A.I, and pass as an entry of level 3.
        if (card[XECD].ends_with('.'))
            return refusal::ends_with_point;
        // A.I.1 has two codes above it, and 2 + 1 must be the card's type.
        if (!card.blank(XECD) && std::ssize(above) + 1 != card.type())
            return refusal::points_against_level;
        return all_exist(above, by_code) ? 0 : refusal::upper_level_missing;
    });
}

// Chapter, heading, subheading and detail have two digits each.
static Codes above_in_pairs(const std::string& code)
{
    Codes above;
    // The length stays below that of the code, so an entry is not listed above itself: 010203
    // gives 01 and 0102.
    for (std::size_t length = 2; length < code.size(); length += 2)
        above.push_back(code.substr(0, length));
    return above;
}

static void nomenclature_rules(CardLogic&, Rules& r)
{
    using namespace TBNC;
    r.on({NCCD}, [](CardLogic& card) {
        show_above(card, above_in_pairs(card[NCCD]), by_code, NCDE, {FM01::NCCX, FM01::NCVX, FM01::NCSX});
    });
    r.changed(NCCD, [](CardLogic& card) {
        const Codes above = above_in_pairs(card[NCCD]);
        // Eight digits have three codes above them and pass; a ninth makes four. This comes before
        // the level test, so too long a code gets its own refusal.
        if (above.size() > most_above)
            return refusal::nomenclature_too_long;
        if (!card.blank(NCCD) && std::ssize(above) + 1 != card.type())
            return refusal::code_against_level;
        return all_exist(above, by_code) ? 0 : refusal::not_in_table;
    });
}

// Gives group_of the form that LevelledEntry expects. The list has one code at most, so a level
// counted from it is 1 or 2.
static Codes above_in_groups(const std::string& code)
{
    const std::string group = group_of(code);
    return group.empty() ? Codes() : Codes {group};
}

std::unique_ptr<CardLogic> new_customer_group()
{
    // The code field and the function for the codes above are given twice, to the card and to
    // has_lower. The two must agree, or deletion would go by another hierarchy than the level
    // does.
    return std::make_unique<LevelledEntry>(TBRG::CGti, TBRG::CGCD, above_in_groups,
        has_lower<TBRG::Stored, TBRG::CGCD, TBRG::by_code, above_in_groups>, customer_group_rules);
}

std::unique_ptr<CardLogic> new_category()
{
    return std::make_unique<LevelledEntry>(TBCT::CTti, TBCT::CTCD, above_in_groups,
        has_lower<TBCT::Stored, TBCT::CTCD, TBCT::by_code, above_in_groups>, category_rules);
}

std::unique_ptr<CardLogic> new_balance_sheet_line()
{
    return std::make_unique<LevelledEntry>(TBXE::XEli, TBXE::XECD, above_dotted,
        has_lower<TBXE::Stored, TBXE::XECD, TBXE::by_code, above_dotted>, balance_sheet_rules);
}

std::unique_ptr<CardLogic> new_nomenclature_entry()
{
    return std::make_unique<LevelledEntry>(TBNC::NCli, TBNC::NCCD, above_in_pairs,
        has_lower<TBNC::Stored, TBNC::NCCD, TBNC::by_code, above_in_pairs>, nomenclature_rules);
}

}
