/*
 * Turns a kit into rows of a document. SLkit2dfrows reads the parts, their prices and the party's
 * terms once through read_kit, inserts the titles, then writes a row for each part that has an
 * article and lets price_component decide its price. That price follows one of three ways: the
 * heading bears the whole and the parts nothing, the kit's fixed prices hold, or the head's list
 * and the party's class apply. part_awaits_rate makes the same choice again for a row that is
 * already there, so a change to one has to be made in the other.
 */
#include "norvo/trade/kits.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/discount.h"
#include "rules/kit_share.h"

namespace norvo {

namespace {

using rules::LireEuro;
using Kind = rules::ClassDiscount::Kind;

// The codes of its titles
constexpr std::string_view name_of_kit = "#Articolo in Kit";
constexpr std::string_view name_without_article = "#Articolo N/D";
constexpr std::string_view made_of = "#Composto da:";

struct Kit {
    // The three lists run in parallel: the same place in each speaks of the same part.
    std::vector<std::string> articles;
    std::vector<rules::RowPrice> components;
    std::vector<bool> costs_as_article;
    LireEuro value;
    bool keeps_own_prices = company_status()[SYST::fixed_kit_prices] == SYST::kit_keeps_prices;
    std::optional<rules::ClassDiscount> of_class;  // what the party's class says of the kit as a whole
};

Kit read_kit(Trade& trade, const Article& article)
{
    Kit kit;
    for (const auto& row : scan(DBMX::by_head(article[any_card::number]))) {
        Filed<DBMG::Stored> sold;  // an associated article stands for its master
        // A part whose article isn't found keeps its place with an empty code, so that the lists
        // stay equally long. It still counts in the kit's value.
        kit.articles.push_back(find_sold_article(row[DBMX::article], sold).ok() ? sold[DBMG::MGCD] : "");
        kit.costs_as_article.push_back(costs_as_article(row));
        kit.components.push_back({rules::RowQuantity(row[DBMX::quantity]),
            price_of_part(row, sold, trade.head[&OfHead::date]), row[DBMX::discount], {}});
    }
    kit.value = kit_value(kit.components);
    // Fixed prices leave no room for a class: of_class then stays empty, as it does when
    // lookforclasco answers 0.
    if (!kit.keeps_own_prices && lookforclasco(trade) != 0) {
        rules::ClassDiscount& terms = kit.of_class.emplace();
        const std::string party = trade.head[&OfHead::party];
        // A supplier's class speaks only of the components.
        terms.kind = trade.fields.buys
            ? Kind::none
            : static_cast<Kind>(getclasco(article[DBMG::MGCD], terms.expression, terms.net_price, party));
    }
    return kit;
}

// What a class takes off the kit is a percentage of each part, or an amount that they share.
std::string discount_in_kit(const Kit& kit, const rules::RowPrice& component)
{
    // To be called only when the kit has class terms. An expression that can't be read goes on as
    // it stands, like a percentage.
    const std::string& expression = kit.of_class->expression;
    rules::Discount whole;
    if (!rules::read_discount(expression, whole).ok() || whole.kind != rules::DiscountKind::amount)
        return expression;
    const LireEuro share = price_in_kit(component, kit.value, {whole.value, whole.value});
    return "=" + in_account_currency(share).text();
}

void price_component(Trade& trade, TradeRow row, const Kit& kit, std::size_t place)
{
    const rules::RowPrice& component = kit.components[place];
    // The heading bears the price of the whole, and a price here would charge the part twice.
    if (!trade.fields.buys && is_on(program_option::kit_priced_as_one))
        return row.set(&OfRow::price, {});
    // The row keeps the price and discount that scrivo_riga gave it from the article, which is why
    // that must run before this.
    if (kit.costs_as_article[place] && (!kit.of_class || kit.of_class->kind == Kind::none))
        return;
    const std::int32_t list = kit.keeps_own_prices ? 0 : trade.head[&OfHead::price_list];
    row.set(&OfRow::price, get_prezzo_dal_listino(trade, row, list, *trade.article_of(row), component.price));
    // A customer's class says all his discounts, a supplier's only those of its articles.
    const std::string discount
        = kit.of_class && !trade.fields.buys ? discount_in_kit(kit, component) : component.discount;
    row.set(&OfRow::discount, discount_at_rates(discount, {}, exchange_of(trade.head).rates));
    // Without terms for the whole kit, the class may still have some for this part's article. A
    // net price for the kit replaces the price set above with this part's share of it.
    if (kit.of_class && kit.of_class->kind == Kind::none)
        take_class_terms(trade, row, row[&OfRow::discount]);
    else if (kit.of_class && kit.of_class->kind == Kind::net_price)
        row.set(&OfRow::price,
            in_currency(price_in_kit(component, kit.value, kit.of_class->net_price), {}, trade.head,
                rules::Figure::unit_price));
}

// Goods that come back cost what they were sold for in a kit.
void work_out_priced(Trade& trade, TradeRow row)
{
    note_typed(row, row_term::of_kit);
    scrivo_rigastato(trade, row);
    if (!trade.fields.price_paid)
        return;
    trade.fields.price_paid(trade, row);
    // Worked out again, because price_paid may have changed the row since the first time.
    scrivo_rigastato(trade, row);
}

// The article that the kit names as its other code bears the price of the whole.
void usa_descrizione_kit_pelmor(Trade& trade, TradeRow row, const Article& kit, const rules::RowPrice& whole)
{
    const Article* const heading = trade.article(kit[DBMG::alternative_code]);
    if (!heading)
        return make_description(row, kit[DBMG::description], name_without_article);
    scrivo_riga(trade, row, *heading);
    row.set(&OfRow::description, kit[DBMG::description]);
    row.set(&OfRow::quantity, whole.quantity);
    row.set(&OfRow::price, in_currency(whole.price, {}, trade.head, rules::Figure::unit_price));
    work_out_priced(trade, row);
}

std::size_t usa_descrizione_kit(
    Trade& trade, std::size_t at, const Article& kit, const rules::RowPrice& whole)
{
    // Only a sale can be priced as one. The same test stands in price_component, and the two must
    // agree, or the price would be there twice or not at all.
    if (!trade.fields.buys && is_on(program_option::kit_priced_as_one))
        usa_descrizione_kit_pelmor(trade, trade.insert_row(at), kit, whole);
    else if (company_status()[SYST::kit_description] != 0)
        make_description(trade.insert_row(at), kit[DBMG::description], name_of_kit);
    else
        return 0;
    make_description(
        trade.insert_row(at + 1), std::string(trade.fields.row.description.length, '#'), made_of);
    // The number of rows made, which the caller adds to its place. The title and the line beneath
    // it come together or not at all.
    return 2;
}

}

bool costs_as_article(RecordView<DBMX::Stored> part)
{
    // A price of -1 in the kit's row is no price but a sign: the part costs what its article does.
    // A part at 12.50 costs 12.50.
    return in_account_currency(part[DBMX::price]) == -1;
}

LireEuro price_of_part(RecordView<DBMX::Stored> part, RecordView<DBMG::Stored> article, DayNumber day)
{
    return costs_as_article(part) ? sale_price(article, day) : part[DBMX::price];
}

std::size_t SLkit2dfrows(Trade& trade, std::size_t at, const Article& article, const rules::Dec& count)
{
    const Kit kit = read_kit(trade, article);
    std::size_t next
        = at + usa_descrizione_kit(trade, at, article, {rules::RowQuantity(count), kit.value, {}, {}});
    for (std::size_t i = 0; i < kit.components.size(); ++i) {
        const Article* const component = trade.article_afresh(kit.articles[i]);
        if (!component)
            continue;
        // The place moves on only when a row is inserted, so a part without an article leaves no
        // gap. Two titles, three parts and two lines of long description make 7 rows.
        const TradeRow row = trade.insert_row(next++);
        scrivo_riga(trade, row, *component);
        // The quantity in one kit times the number of kits, rounded to the decimals of quantities:
        // 2.5 in each of 4 kits makes 10.
        row.set(&OfRow::quantity,
            rules::RowQuantity(
                kit.components[i].quantity.typed().times(count, rules::settings().quantity_decimals)));
        price_component(trade, row, kit, i);
        work_out_priced(trade, row);
        if (company_status()[SYST::prints_long_description])
            next += aggiungi_righe_desc(trade, next, (*component)[DBMG::long_description]);
    }
    return next - at;
}

bool is_title_of_kit(std::string_view code)
{
    // Title rows are known by these codes alone. If one of the texts changed, rows that bear the
    // old one would count as ordinary rows.
    return code == name_of_kit || code == name_without_article || code == made_of;
}

bool part_awaits_rate(Trade& trade, TradeRow part, const Article& article)
{
    const bool is_priced_as_one = !trade.fields.buys && is_on(program_option::kit_priced_as_one);
    // The tests that don't read the kit come first, since read_kit scans all its parts.
    if (is_priced_as_one || !awaits_rate_of_list(trade, part))
        return false;
    const Kit kit = read_kit(trade, article);
    // Without fixed prices each part goes by the head's list, unless a net price for the whole kit
    // sets them.
    if (!kit.keeps_own_prices)
        return !kit.of_class || kit.of_class->kind != Kind::net_price;
    // With fixed prices, only a part that costs as its article can wait for a rate. It is looked
    // for by its code.
    for (std::size_t i = 0; i < kit.articles.size(); ++i)
        if (kit.costs_as_article[i] && kit.articles[i] == part[&OfRow::article])
            return true;
    return false;
}

}
