/*
 * Finds the discount or net price of an article by reading the rows of a discount class and
 * letting rules::class_discount choose among them. getclasco tries the partner's own class first
 * and turns to his group's when that gives kind 0; both go through get_sconto_from_righecs, which
 * walks the rows with ZRTGetNthDetailData. Further down, such rows are put into words, and
 * agreements are checked for date and partner.
 */
#include "norvo/trade/discount_classes.h"

#include "database/records.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "records/DBRL.h"
#include "records/TBCT.h"

#include <array>

std::int32_t ZRTGetNthDetailData(Code rows, std::int32_t card, int n, RecordBytes record)
{
    // The key is the card's number in four bytes and the row's in two, both with the low byte
    // first: card 258, row 3 is 02 01 00 00 03 00. A row number must therefore fit 16 bits.
    std::array<std::byte, 6> key;
    store_little<std::int32_t>(key.data(), card);
    store_little<std::int16_t>(key.data() + 4, static_cast<std::int16_t>(n));
    std::int32_t row = 0;
    // A failed read of any kind answers 0, which the loops that count up from 1 take as the end of
    // the class.
    return ZRTGetRecDataFromKey(rows, 1, key, record, &row).ok() ? row : 0;
}

// ---- Discounts

int get_sconto_from_righecs(
    std::string_view article, std::string& expression, LIEUVal net_price, std::int32_t discount_class)
{
    expression.clear();
    net_price = rules::LireEuro();
    const auto known = find_record(DBMG::by_code(article));
    if (!known)
        return 0;
    std::vector<rules::ClassRow> rows;
    Record<DBRL::Stored> row;
    for (int n = 1; ZRTGetNthDetailData(DBRL::code, discount_class, n, row); ++n)
        rows.push_back({row[DBRL::RLar], row[DBRL::RLct], row[DBRL::RLpr], row[DBRL::RLsc], row[DBRL::RLpz]});
    const auto found = rules::class_discount({article, known[DBMG::category], known[DBMG::producer]}, rows);
    expression = found.expression;
    net_price = found.net_price;
    return static_cast<int>(found.kind);
}

// 0 when he has none. The classes of groups name nobody.
static std::int32_t class_of_partner(std::string_view partner)
{
    return trim(partner).empty() ? 0 : find_record(DBCS::by_partner(partner))[DBCS::CSnu];
}

Result find_gruppo_in_clasco(std::string_view group, RecordBytes record)
{
    if (trim(group).empty())
        return -1;
    return ZRTGetRecordFromKey(DBCS::code, DBCS::by_group.number, DBCS::by_group(group).bytes(), record);
}

int getclasco(std::string_view article, std::string& expression, LIEUVal net_price, std::string_view partner)
{
    if (const std::int32_t own = class_of_partner(partner))
        if (const int kind = get_sconto_from_righecs(article, expression, net_price, own))
            return kind;
    // Needed for the return of 0 below, which would otherwise hand back what these variables held
    // before.
    expression.clear();
    net_price = rules::LireEuro();
    Record<DBCS::Stored> of_group;
    if (!find_gruppo_in_clasco(find_record(DBCF::by_code(partner))[DBCF::CFgr], of_group).ok())
        return 0;
    return get_sconto_from_righecs(article, expression, net_price, of_group[DBCS::CSnu]);
}

Result update_clasco(std::string_view article, const rules::LireEuro& net_price, std::string_view partner)
{
    const std::int32_t own = class_of_partner(partner);
    Record<DBRL::Stored> row;
    for (int n = 1; own > 0; ++n) {
        const std::int32_t place = ZRTGetNthDetailData(DBRL::code, own, n, row);
        if (place == 0)
            break;
        // A row with something in RLsc is passed over, even if it names this article. The first
        // that fits is written back to its own record; the group's class isn't touched.
        if (row[DBRL::RLar] == trim_end(article) && row.blank(DBRL::RLsc))
            return store_record(row.set(DBRL::RLpz, net_price), place);
    }
    return -1;
}

// ---- In words

std::string get_fill_rlcd(
    std::string_view partner, std::string_view category, std::string_view article, const ClassRowTexts& known)
{
    constexpr std::size_t half = 18;
    const bool has_partner = !trim(partner).empty();
    if (!trim(article).empty())
        return std::string(known.article);
    if (trim(category).empty())
        return has_partner ? std::string(known.partner) : std::string();
    if (!has_partner)
        return std::string(known.category);
    const auto text = [](std::string_view given, const auto& key, const auto& name) {
        return std::string(given.empty() ? find_record(key).characters(name) : given);
    };
    // The first name is cut or padded to 18, so that the second begins at the same column: with
    // the dashes a line has 38 characters at most.
    std::string first = text(known.partner, DBCF::by_code(partner), DBCF::CFDE).substr(0, half);
    first.resize(half, ' ');
    return first + "--" + text(known.category, TBCT::by_code(category), TBCT::CTDE).substr(0, half);
}

std::string subject_of(RecordView<DBRL::Stored> row)
{
    const auto maker = find_record(DBCF::by_code(row[DBRL::RLpr]));
    const auto goods = find_record(TBCT::by_code(row[DBRL::RLct]));
    const bool speaks_of_many = !row.blank(DBRL::RLpr) || !row.blank(DBRL::RLct);
    const auto one = find_record(DBMG::by_code(speaks_of_many ? "" : row[DBRL::RLar]));
    // Converted last, so that the cuts at 18 fall on the stored characters and not inside a longer
    // UTF-8 one.
    return to_utf8(get_fill_rlcd(row[DBRL::RLpr], row[DBRL::RLct], row[DBRL::RLar],
        {maker.characters(DBCF::CFDE), goods.characters(TBCT::CTDE), one.characters(DBMG::description)}));
}

// ---- Agreements

Result xx_check_xxgs(std::string_view agreement, DayNumber date, std::string_view partner, AgreementSide side,
    std::string* group)
{
    if (group)
        group->clear();
    const auto found = find_record(DBAC::by_code(agreement));
    // A blank or unknown agreement passes with 0. The group is then empty, as it is after a
    // refusal, because it is filled only once the check has passed.
    if (trim(agreement).empty() || !found)
        return 0;
    const std::string other = found[side == AgreementSide::sale ? DBAC::ACcl : DBAC::ACfo];
    const Result checked
        = rules::check_agreement({found[DBAC::ACda], found[DBAC::ACal], other}, date, partner);
    if (checked.ok() && group)
        *group = found[DBAC::ACgr];
    return checked;
}
