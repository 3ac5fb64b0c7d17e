#include "norvo/trade/discount_classes.h"

#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "records/DBRL.h"
#include "records/TBCT.h"

#include <array>

using norvo::padded;
using norvo::record_with_key;
using norvo::stored_text;

static constexpr Code classes = id("DBCS");
static constexpr Code class_rows = id("DBRL");
static constexpr int by_partner = 2;
static constexpr int by_group = 3;

using ClassRecord = std::array<std::byte, DBCS::record_length>;
using RowRecord = std::array<std::byte, DBRL::record_length>;

static std::string part(const Field& field, std::span<const std::byte> record)
{
    return std::string(stored_text(field.in(record)));
}

std::int32_t ZRTGetNthDetailData(Code rows, std::int32_t card, int n, RecordBytes record)
{
    std::array<std::byte, 6> key;
    store_little<std::int32_t>(key.data(), card);
    store_little<std::int16_t>(key.data() + 4, static_cast<std::int16_t>(n));
    std::int32_t row = 0;
    return ZRTGetRecDataFromKey(rows, 1, key, record, &row).ok() ? row : 0;
}

// ---- Discounts

int get_sconto_from_righecs(
    std::string_view article, std::string& expression, LIEUVal net_price, std::int32_t discount_class)
{
    expression.clear();
    net_price = rules::LireEuro();
    const auto known = record_with_key(id("DBMG"), key_bytes(padded(article, DBMG::MGCD)));
    if (known.empty())
        return 0;
    std::vector<rules::ClassRow> rows;
    RowRecord row;
    for (int n = 1; ZRTGetNthDetailData(class_rows, discount_class, n, row); ++n)
        rows.push_back({part(DBRL::RLar, row), part(DBRL::RLct, row), part(DBRL::RLpr, row),
            part(DBRL::RLsc, row), DBRL::RLpz.in(std::span<const std::byte>(row))});
    const std::string category = part(DBMG::MGCT, known);
    const std::string producer = part(DBMG::MGPO, known);
    const auto found = rules::class_discount({article, category, producer}, rows);
    expression = found.expression;
    net_price = found.net_price;
    return static_cast<int>(found.kind);
}

static std::int32_t number_of(const ClassRecord& found)
{
    return load_little<std::int32_t>(DBCS::CSnu.in(std::span<const std::byte>(found)).data());
}

static std::int32_t class_of_partner(std::string_view partner)
{
    ClassRecord found;
    const bool has_one
        = ZRTGetRecordFromKey(classes, by_partner, key_bytes(padded(partner, DBCS::CScf)), found).ok();
    return has_one ? number_of(found) : 0;
}

Result find_gruppo_in_clasco(std::string_view group, RecordBytes record)
{
    if (trim(group).empty())
        return -1;
    return ZRTGetRecordFromKey(classes, by_group, key_bytes(padded(group, DBCS::CSgr)), record);
}

int getclasco(std::string_view article, std::string& expression, LIEUVal net_price, std::string_view partner)
{
    if (const std::int32_t own = class_of_partner(partner))
        if (const int kind = get_sconto_from_righecs(article, expression, net_price, own))
            return kind;
    expression.clear();
    net_price = rules::LireEuro();
    const auto card = record_with_key(id("DBCF"), key_bytes(padded(partner, DBCF::CFCD)));
    ClassRecord of_group;
    if (card.empty() || !find_gruppo_in_clasco(part(DBCF::CFgr, card), of_group).ok())
        return 0;
    return get_sconto_from_righecs(article, expression, net_price, number_of(of_group));
}

Result update_clasco(std::string_view article, const rules::LireEuro& net_price, std::string_view partner)
{
    const std::int32_t own = class_of_partner(partner);
    RowRecord row;
    for (int n = 1; own > 0; ++n) {
        const std::int32_t place = ZRTGetNthDetailData(class_rows, own, n, row);
        if (place == 0)
            break;
        if (part(DBRL::RLar, row) != trim_end(article) || !part(DBRL::RLsc, row).empty())
            continue;
        LIEUVal(DBRL::RLpz.in(std::span<std::byte>(row))) = net_price;
        return ZRTPutRecordFromRecID(class_rows, place, row);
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
    const auto text = [](std::string_view given, Code archive, std::string_view code, const Field& key,
                          const Field& name) {
        if (!given.empty())
            return std::string(given);
        const auto record = record_with_key(archive, key_bytes(padded(code, key)));
        return record.empty() ? std::string() : part(name, record);
    };
    std::string first = text(known.partner, id("DBCF"), partner, DBCF::CFCD, DBCF::CFDE).substr(0, half);
    first.resize(half, ' ');
    return first + "--" + text(known.category, id("TBCT"), category, TBCT::CTCD, TBCT::CTDE).substr(0, half);
}

// ---- Agreements

Result xx_check_xxgs(std::string_view agreement, DayNumber date, std::string_view partner, AgreementSide side,
    std::string* group)
{
    if (group)
        group->clear();
    const auto found = trim(agreement).empty()
        ? std::vector<std::byte>()
        : record_with_key(id("DBAC"), key_bytes(padded(agreement, DBAC::ACCD)));
    if (found.empty())
        return 0;
    const std::span<const std::byte> record(found);
    const auto day = [record](const Field& field) { return load_little<DayNumber>(field.in(record).data()); };
    const std::string other = part(side == AgreementSide::sale ? DBAC::ACcl : DBAC::ACfo, record);
    const Result checked = rules::check_agreement({day(DBAC::ACda), day(DBAC::ACal), other}, date, partner);
    if (checked.ok() && group)
        *group = part(DBAC::ACgr, record);
    return checked;
}
