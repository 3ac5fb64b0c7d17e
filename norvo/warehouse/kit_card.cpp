/*
 * Holds the rules of a kit's card and keeps prices, row amounts and total in step. Taking a
 * component fills its row with description, quantity 1, price and discount; a change of article,
 * quantity, price or discount shows the row's amount anew, and the amounts make up the total. The
 * other way round, a typed total or variation goes through kit_Change_Prices, which rewrites the
 * price of each row. Associated articles are priced by their master.
 */
#include "norvo/warehouse/kit_card.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/article_codes.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMX.h"
#include "rules/kit_prices.h"

namespace norvo {

using namespace DBMX;
using DBMG::KITH::MGVR;
using DBMG::KITH::MGWI;
using DBMG::KITR::amount;
using DBMG::KITR::MXDE;
using rules::Component;

// An associated article has no prices but those of its master.
static Filed<DBMG::Stored> sold_as(const std::string& code)
{
    Filed<DBMG::Stored> article;
    return find_sold_article(code, article).ok() ? article : Filed<DBMG::Stored>();
}

static Component component_of(const Row& row)
{
    return {row[quantity],
        costs_as_article(row.record<DBMX::Stored>()) ? sale_price(sold_as(row[DBMX::article]), today())
                                                     : row[DBMX::price],
        row[DBMX::discount]};
}

static void show_amount(Row& row)
{
    const Component one[] = {component_of(row)};
    row.set(amount, rules::kit_calctot(one));
}

static std::int32_t kit_Change_Prices(
    CardLogic& kit, const std::function<Result(std::span<Component>)>& change)
{
    std::vector<Component> components;
    const database::AnswerWatch answers;
    // component_of cannot report a failed read, and sold_as turns one into an empty article;
    // answers catches it before prices worked out from nothing reach the rows.
    for (const Row& row : kit.rows())
        components.push_back(component_of(row));
    if (const std::int32_t unread = answers.result())
        return unread;
    if (const Result refused = change(components); !refused.ok())
        return refused;
    // change gets a span and so cannot add or drop components: the nth one still belongs to the
    // nth row.
    auto component = components.begin();
    for (Row& row : kit.rows()) {
        row.set(DBMX::price, component++->price);
        show_amount(row);
    }
    return 0;
}

void kit_rules(Rules& r)
{
    r.changed(MGWI, [](CardLogic& kit) {
        const auto to_total
            = [&kit](std::span<Component> all) { return reprice_kit(all, kit[MGWI]), Result(0); };
        return kit.blank(MGWI) ? 0 : kit_Change_Prices(kit, to_total);
    });
    r.markup(MGVR).changed(MGVR, [](CardLogic& kit) {
        const auto varied
            = [&kit](std::span<Component> all) { return vary_kit(all, kit[MGVR], shown_currency()); };
        return kit.blank(MGVR) ? 0 : kit_Change_Prices(kit, varied);
    });
}

std::string total_at_lists(CardLogic& kit)
{
    if (kit.blank(MGWI) || company_status()[SYST::fixed_kit_prices] == SYST::kit_keeps_prices)
        return {};
    // One price for one component on one list is enough for the sentence. The search uses the id
    // from sold_as, so an associated article is found under its master.
    for (const auto& list : scan(DBLI::by_number())) {
        for (const Row& row : kit.rows()) {
            const auto listed = DBLP::by_list(list[DBLI::LINR], sold_as(row[DBMX::article]).id);
            if (!find_record(listed).blank(DBLP::price))
                return " Salvato. Chi ha un listino paga il kit a listino: vedi Impostazioni dell'azienda, "
                       "Documenti";
        }
    }
    return {};
}

static std::int32_t take_component(CardLogic& kit, Row& row)
{
    if (const std::int32_t refused = as_ean13(row, DBMX::article, SYST::article_code_is_ean13))
        return refused;
    const auto article = find_record(DBMG::by_code(row[DBMX::article]));
    if (!article)
        return refusal::not_in_archive;
    if (article[DBMG::kind] == DBMG::kit)
        return refusal::kit_in_kit;
    // The code whose values the row already has. Taking the same code again changes nothing, so a
    // quantity, price or discount typed since then is kept.
    std::string& taken = row.extra<TakenArticle>().code;
    if (taken == row[DBMX::article])
        return 0;
    Filed<DBMG::Stored> sold;
    if (const Result found = find_sold_article(row[DBMX::article], sold); !found.ok())
        return found;
    // Noted only now, so that after a refusal the same code is looked up afresh.
    taken = row[DBMX::article];
    row.set(MXDE, article[DBMG::description]);
    row.set(quantity, 1);
    row.set(DBMX::price, sale_price(sold, today()));
    row.set(DBMX::discount, sold[DBMG::discount]);
    if (company_status()[SYST::uses_barcodes])
        kit.rows().go_to(kit.rows()[row.number() + 1], DBMX::article);
    return 0;
}

struct StoredComponent {
    std::string code;
};

void kit_row_rules(CardLogic& kit, RowRules& r)
{
    r.clears(DBMX::article).changed(DBMX::article, [&kit](Row& row) { return take_component(kit, row); });
    r.shown([](Row& row) {
        // Both start as the stored code: the first keeps take_component from overwriting the
        // stored price, the second stays for the check at saving.
        row.extra<TakenArticle>().code = row.extra<StoredComponent>().code = row[DBMX::article];
        row.set(MXDE, find_record(DBMG::by_code(row[DBMX::article]))[DBMG::description]);
    });
    r.saving(DBMX::article, [](Row& row) {  // a colleague may have deleted it since
        const std::string code = row[DBMX::article];
        // A code that is the same as when the row was shown passes even if its article is gone;
        // another one must still exist.
        const bool is_known = code == row.extra<StoredComponent>().code || has_record(DBMG::by_code(code));
        return is_known ? 0 : refusal::not_in_archive;
    });
    r.discount(DBMX::discount).on({DBMX::article, quantity, DBMX::price, DBMX::discount}, show_amount);
    r.total(DBMG::KITT::MGTO, amount);
}

}
