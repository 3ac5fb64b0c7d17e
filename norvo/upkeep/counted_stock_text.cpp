#include "norvo/upkeep/counted_stock_text.h"

#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "kt4/base/text.h"
#include "norvo/prints/panel.h"
#include "norvo/session/records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "panels/CGIA.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBDE.h"

#include <set>

namespace norvo {

using rules::Dec;

namespace {

class CountQuestion final : public Panel<CGIA::Options> {
private:
    void rules() override { enable(options.day, options.kind == CGIA::Kind::counted); }
    Refusal check() override
    {
        const bool is_counted = options.kind == CGIA::Kind::counted;
        return {!is_counted                          ? 0
                : options.day > today()              ? refusal::date_in_future
                : options.day < consolidation_date() ? refusal::stock_is_consolidated
                                                     : 0,
            options.day};
    }
};

}

std::optional<DayNumber> day_when_counted()
{
    const rules::FiscalYear& year = rules::settings().year();
    auto moved = scan_between(DBMV::by_date(static_cast<DayNumber>(year.start + 1)), DBMV::by_date(year.end));
    if (unattended() || year.end < today() || moved.begin() == moved.end())
        return 0;
    CountQuestion question;
    if (!question.ask())
        return std::nullopt;
    return question.options.kind == CGIA::Kind::counted ? question.options.day : 0;
}

Result CountedStock::take(CardImport& cards, ConstBytes line, std::span<const Field> given)
{
    const RecordView<DBRM::Stored> typed(line);
    Filed<DBMG::Stored> article;
    if (const Result found = find_sold_article(to_capitals(typed[DBRM::article]), article); !found.ok())
        return found;
    if (article[DBMG::kind] == DBMG::kit)
        return refusal::kit_without_stock;
    if (!article[DBMG::kept_in_stock])
        return refusal::article_without_stock;
    const rules::Units units = units_of(article);
    const std::string unit = typed.blank(DBRM::unit) ? units.first : to_capitals(typed[DBRM::unit]);
    if (!has_unit(units, unit))
        return refusal::unit_not_of_article;
    if (typed[DBRM::quantity].sign() < 0)
        return refusal::number_needed;
    rules::Deposits deposits = rules::own_deposits;
    if (is_among(given, listed_deposit)) {
        const std::string code = to_capitals(typed[listed_deposit]);
        const int deposit = get_offset_from_code_deposito(code);
        if (deposit == rules::no_deposit || !find_record(TBDE::by_code(code)))
            return refusal::no_such_deposit;
        deposits = {deposit, deposit + 1};
    }
    const auto [place, is_first] = counted.try_emplace({article[DBMG::MGCD], deposits.first});
    Dec& all = place->second;
    all = all + fiscal_values(unit, typed[DBRM::quantity], {}, units).quantity;
    for (const rules::StockCount& former : rules::counts_of(article, deposits))
        if (is_first && former.counted != all)
            cards.warn(warning::count_replaced, "Contato prima: " + former.counted.text());
    rules::note_count(article, {deposits, day, all});
    return store_record(article);
}

std::size_t CountedStock::articles() const
{
    std::set<std::string> codes;
    for (const auto& [place, quantity] : counted)
        codes.insert(place.first);
    return codes.size();
}

}
