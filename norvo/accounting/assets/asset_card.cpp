#include "norvo/accounting/assets/asset_card.h"

#include "common/assets.h"
#include "common/errors-accounting.h"
#include "database/records.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/cards/card.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/year_question.h"
#include "records/TBCB.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace norvo {

using namespace DBCE;

namespace {

struct DepreciatedValue {  // what a row's percentages were taken of; blank until they are typed
    std::optional<rules::LireEuro> value;
};

class AssetCard final : public CardLogic {
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    void new_card(bool copy) override;
    void filled_from_template() override { new_card(false); }
    std::int32_t check() override;
    std::int32_t checked() override;
    void locked() override { ignore(read_card(card->id(), seen), "it has just been read"); }
    Heading heading() override;

    void take_category();
    void propose_depreciable();
    std::vector<Row*> rows_by_day();
    rules::LireEuro worth_before(const Row& row);
    void follow_depreciable();
    void follow_others();
    void upd_tot_pcs();
    void upd_bott_stat();

    rules::Dec deductible;        // of the category
    rules::LireEuro value_begun;  // what was to be depreciated before it is corrected
    Asset seen;                   // as it was stored when this card last looked
};

}

void AssetCard::rules(Rules& r)
{
    figures_follow = true;
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the last copy has a least rate too");
    r.starts_with(state, lces::in_use).links({entry});
    r.changed(bought_on, [this](CardLogic&) {
        if (card->is_new())
            set(DBCE::number, NextCENum((*this)[bought_on]));
        return 0;
    });
    r.changed(category, [this](CardLogic&) { return take_category(), 0; });
    r.changed(cost, [this](CardLogic&) { return propose_depreciable(), 0; });
    for (const FieldId field : {FieldId(category), FieldId(cost), FieldId(depreciable)})
        r.changed(field, [this](CardLogic&) { return follow_depreciable(), 0; });
    r.on({category},
        [this](CardLogic&) { deductible = find_record(TBCB::by_code((*this)[category]))[TBCB::CBde]; });
    r.on(
        {category, ordinary_rate, anticipated_rate, accelerated_rate}, [this](CardLogic&) { upd_tot_pcs(); });
    r.on({category, cost, depreciable, fiscal_rate}, [this](CardLogic&) {
        value_begun = (*this)[depreciable];
        upd_bott_stat();
    });
}

// A year's percentages are taken of it, unless another amount was typed.
static void take_value(Row& row, const rules::LireEuro& now)
{
    auto& value = row.extra<DepreciatedValue>().value;
    const rules::Dec total = rates_of(row.record<DBRC::Stored>()).total();
    if (!value || row[DBRC::amount] != rules::percent(total, *value))
        return;
    value = now;
    row.set(DBRC::amount, rules::percent(total, now));
}

void AssetCard::row_rules(RowRules& r)
{
    r.links({DBRC::entry});
    for (const FieldId rate : {DBRC::ordinary_rate, DBRC::anticipated_rate, DBRC::accelerated_rate})
        r.changed(rate, [this](Row& row) {
            const rules::Dec total = rates_of(row.record<DBRC::Stored>()).total();
            const rules::LireEuro value = worth_before(row);
            row.extra<DepreciatedValue>().value = value;
            return row.set(DBRC::amount, rules::percent(total, value)), 0;
        });
    // Other movements are typed by their amount.
    r.doubted(DBRC::ordinary_rate, [](const Row& row) { return row[DBRC::kind] == lcem::depreciation; });
    r.changed(DBRC::date, [this](Row& row) { return take_value(row, worth_before(row)), 0; });
    r.after_change([this] { upd_bott_stat(); });
}

void AssetCard::new_card(bool copy)
{
    set(DBCE::number, NextCENum((*this)[bought_on]));
    if (!copy)
        set(first_year, year_of_depreciation());
}

void AssetCard::take_category()
{
    const auto chosen = find_record(TBCB::by_code((*this)[category]));
    if (!chosen)
        return;
    set(fiscal_rate, chosen[TBCB::CBao]);
    set(ordinary_rate, chosen[TBCB::CBao]);
    set(anticipated_rate, chosen[TBCB::CBaa]);
    set(accelerated_rate, chosen[TBCB::CBac]);
    const bool is_as_proposed = (*this)[depreciable] == rules::percent(deductible, (*this)[cost]);
    deductible = chosen[TBCB::CBde];
    if (is_as_proposed)
        propose_depreciable();
}

void AssetCard::propose_depreciable()
{
    if (deductible.sign() != 0)
        set(depreciable, rules::percent(deductible, (*this)[cost]));
}

// As they will stand once they are saved: a year's depreciation is typed when the next has begun.
std::vector<Row*> AssetCard::rows_by_day()
{
    std::vector<Row*> sorted;
    for (Row& row : rows())
        sorted.push_back(&row);
    std::ranges::stable_sort(sorted, {}, [](const Row* row) { return (*row)[DBRC::date]; });
    return sorted;
}

// What was bought or sold in later years changes nothing for an earlier one.
rules::LireEuro AssetCard::worth_before(const Row& row)
{
    auto values = opening_values((*this)[depreciable], (*this)[fiscal_rate]);
    for (const Row* other : rows_by_day()) {
        if (other == &row)
            break;
        apply_movement(values, other->record<DBRC::Stored>());
    }
    return values.updated;
}

void AssetCard::upd_tot_pcs()
{
    set(FM01::CEPT, (*this)[ordinary_rate] + (*this)[anticipated_rate] + (*this)[accelerated_rate]);
}

void AssetCard::upd_bott_stat()
{
    auto values = opening_values((*this)[depreciable], (*this)[fiscal_rate]);
    for (const Row* row : rows_by_day())
        apply_movement(values, row->record<DBRC::Stored>());
    set(updated, values.updated);
    set(depreciated, values.depreciated);
    set(FM03::CEUT, values.used);
    set(not_taken, values.not_taken);
    set(FM03::CERE, values.residual());
}

// Each year is the same part of what the asset was worth then, unless its amount was typed. One that an entry
// has booked is what that entry says, and one that was stored for a closed year is in its register.
void AssetCard::follow_depreciable()
{
    const rules::LireEuro more = rules::sum((*this)[depreciable], -value_begun);
    auto before = opening_values(value_begun, (*this)[fiscal_rate]);
    auto now = opening_values((*this)[depreciable], (*this)[fiscal_rate]);
    for (Row* row : rows_by_day()) {
        const auto movement = row->record<DBRC::Stored>();
        const bool is_closed = row->stored_number() != 0 && movement[DBRC::date] < first_open_day();
        const bool is_free = movement[DBRC::entry] == 0 && !is_closed;
        const rules::LireEuro corrected
            = corrected_depreciation(rates_of(movement), movement[DBRC::amount], before.updated, now.updated);
        apply_movement(before, movement);
        if (is_free)
            row->set(DBRC::amount, corrected);
        apply_movement(now, movement);
        if (auto& value = row->extra<DepreciatedValue>().value)
            value = rules::sum(*value, more);
    }
}

// The same for a year that is typed while a colleague raises or lowers what the asset was worth then. Where
// the value to depreciate was corrected here too, only his movements count.
void AssetCard::follow_others()
{
    if (card->is_new())
        return;
    Asset now;
    if (!read_card(card->id(), now).ok())
        return;  // the save tells
    const Asset before = std::exchange(seen, now);
    const bool is_corrected = (*this)[depreciable] != before.head[depreciable];
    for (Row& row : rows()) {
        const auto value = row.extra<DepreciatedValue>().value;
        if (!value)
            continue;
        const DayNumber day = row[DBRC::date];
        rules::LireEuro more = rules::sum(values_of(now, day).updated, -values_of(before, day).updated);
        if (is_corrected)
            more = rules::sum(more, rules::sum(before.head[depreciable], -now.head[depreciable]));
        take_value(row, rules::sum(*value, more));
    }
}

std::int32_t AssetCard::check()
{
    follow_others();
    upd_bott_stat();
    const bool is_kept = (*this)[state] != lces::sold && (*this)[state] != lces::scrapped;
    return is_kept && rules::in_account_currency((*this)[FM03::CERE]).sign() < 0 ? warning::asset_below_zero
                                                                                 : 0;
}

// A year may have several rates, each in a row of its own, and be depreciated in parts.
static bool repeats_year(const Row& row, const Row& other)
{
    const rules::Dec rate = rates_of(row.record<DBRC::Stored>()).total();
    return &row != &other && row[DBRC::kind] == lcem::depreciation && other[DBRC::kind] == lcem::depreciation
        && row[DBRC::date] == other[DBRC::date] && rate.sign() != 0
        && rate == rates_of(other.record<DBRC::Stored>()).total();
}

std::int32_t AssetCard::checked()
{
    for (const Row& row : rows())
        for (const Row& other : rows())
            if (window && row.stored_number() == 0 && repeats_year(row, other))
                return ask_before_save(*this, warning::year_depreciated_twice, DBRC::date, row.number());
    return 0;
}

Heading AssetCard::heading()
{
    std::string line = "Cespite " + std::to_string((*this)[DBCE::number]);
    if (!blank(category))
        line += " · " + category_title((*this)[category]);
    return {(*this)[description], line, card->is_new() ? "" : list_entry(id("lces"), (*this)[state])};
}

std::unique_ptr<CardLogic> new_asset_card()
{
    return std::make_unique<AssetCard>();
}

// Who leaves it blank would have nothing to depreciate.
void asset_category_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBCB::CBde, ::rules::Dec(100));
}

static std::vector<RecordSpec> assets_on_offer()
{
    return offer_of(scan(by_name()), [](RecordView<Stored>) { return true; });
}

void assets_list(ListLogic& list)
{
    list.offered = assets_on_offer;
    list.first_key = [] { return by_name.number; };
    list.tone = [](ConstBytes asset) {
        return is_disposed_of(RecordView<Stored>(asset)) ? RowTone::greyed : RowTone();
    };
}

}
