/*
 * Prints price lists, kits with their components, and the prices of one article. The panel's
 * options go through rules and check to run, which prints either articles with up to four price
 * columns or kits with their sums. A column is a title with a function from an article to its
 * price: columns_of builds them once, and print_prices calls them for each article. These
 * functions and the kits' components are given the article as as_sold returns it, so an associated
 * article has its master's prices throughout. stampa_prezzi stands by itself and shows one article
 * in the viewer.
 */
#include "norvo/sales/prices/price_prints.h"

#include "common/errors.h"
#include "layouts/LILI.h"
#include "layouts/LILK.h"
#include "layouts/PREZ.h"
#include "norvo/cards/form_values.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/TBAI.h"
#include "records/TBCT.h"
#include "rules/article_prices.h"
#include "rules/money.h"
#include "rules/row_values.h"
#include "rules/stock_value.h"
#include "rules/vat.h"

#include <functional>

namespace norvo {

namespace {

using Options = ::LILI::Options;
using PriceKind = ::LILI::Second;  // those of the first column count alike
using ::LILI::Kind;
using rules::Dec;
using rules::LireEuro;

PriceKind first_kind(const Options& wanted)
{
    return static_cast<PriceKind>(wanted.first);
}

// The tick alone isn't enough: it counts only with the sale price in the first column.
bool shows_net(const Options& wanted)
{
    return wanted.sale_and_net && first_kind(wanted) == PriceKind::sale;
}

// One answer for both columns: either each gets a companion with VAT or neither does. print_prices
// relies on it to place the titles.
bool may_add_vat(const Options& wanted)
{
    return !shows_net(wanted) && first_kind(wanted) != PriceKind::with_vat
        && wanted.second != PriceKind::with_vat;
}

// An associated article has the prices and the VAT of its master, under its own code and name.
Article as_sold(const Article& article)
{
    Article sold;
    // If the master can't be found, the article is sold as it stands.
    if (article[DBMG::kind] != DBMG::associated || !find_sold_article(article[DBMG::MGCD], sold).ok())
        return article;
    // The rest stays the master's, its number too: price_in_list looks the price up by that
    // number.
    sold.set(DBMG::MGCD, article[DBMG::MGCD]).set(DBMG::description, article[DBMG::description]);
    return sold;
}

Dec rate_of(const Article& article)
{
    return find_record(TBAI::by_code(article[DBMG::vat_code]))[TBAI::rate];
}

// The step is meant in the currency of the books.
LireEuro calcPconiva_per_stampalis(const LireEuro& price, const Dec& rate, const Dec& step)
{
    // LireEuro takes lire first and euro second. With books in euro, a step of 0.05 goes into the
    // second place and the first stays empty.
    const bool in_euro = get_valuta_di_conto() == rules::Currency::euro;
    return readable_price(vat_of_price(
        price, rate, rules::PriceVat::with_price, in_euro ? LireEuro({}, step) : LireEuro(step, {})));
}

LireEuro price_in_list(std::int32_t list, const Article& article)
{
    return listed_price(find_record(DBLP::by_list(list, article[any_card::number])), article, today());
}

// Kits have no supplier and no typology.
ArticleSelection selection_of(const Options& wanted)
{
    // What the options still hold for the list of prices mustn't narrow the list of kits.
    const bool of_prices = wanted.kind == Kind::prices;
    return {.order = static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .category = wanted.category,
        .supplier = of_prices ? wanted.supplier : std::string(),
        .typology = of_prices ? wanted.typology : std::string(),
        .conditions = wanted.conditions};
}

// An article that was never asked goes into the lists.
bool is_listed(const ArticleSelection& selection, const Article& article)
{
    return !article.denies(DBMG::in_price_lists) && selection.offers(article);
}

// ---- The list of prices

struct Column {
    // Empty where the column belongs with the one on its left, as the net price or the price with
    // VAT.
    std::string title;
    std::string subtitle;
    std::function<LireEuro(const Article&)> price;
};

LireEuro price_of_today(const Article& article)
{
    return sale_price(article, today());
}

Column column_of(PriceKind kind, std::int32_t list)
{
    switch (kind) {
    case PriceKind::catalogue:
        return {"Listino fornitore", "Netto",
            [](const Article& article) { return article[DBMG::catalogue_price]; }};
    case PriceKind::purchase:
        return {"Listino d'acquisto", "Netto",
            [](const auto& article) { return rules::supplier_price(article); }};
    case PriceKind::sale:
        return {"Listino di vendita", "Netto", price_of_today};
    case PriceKind::with_vat:
        // By value, since take_next_price changes the article that it is given.
        return {"Prezzo IVA inclusa", "", [](Article article) {
                    take_next_price(article, today());
                    return readable_price(article[DBMG::price_with_vat]);
                }};
    default:
        return {"Listino n. " + std::to_string(list), "Netto", std::bind_front(price_in_list, list)};
    }
}

std::vector<Column> columns_of(const Options& wanted)
{
    if (shows_net(wanted)) {
        Column sale = column_of(PriceKind::sale, 0);
        sale.subtitle = "Vendita";
        return {sale, {"", "Netto", [](const Article& article) {
                           return rules::discounted_price(price_of_today(article), article[DBMG::discount]);
                       }}};
    }
    std::vector<Column> columns;
    const auto add = [&](const Column& column) {
        columns.push_back(column);
        if (wanted.adds_vat && may_add_vat(wanted)) {
            // The column and the step are copied in, because the function is called after
            // columns_of has returned. The VAT is reckoned on the price of the column before it.
            columns.push_back({"", "IVA inclusa", [column, step = wanted.step](const Article& article) {
                                   return calcPconiva_per_stampalis(
                                       column.price(article), rate_of(article), step);
                               }});
        }
    };
    // One choice gives one column, or two with VAT; two choices give two or four. There are never
    // three.
    add(column_of(first_kind(wanted), wanted.first_list));
    if (wanted.second != PriceKind::none)
        add(column_of(wanted.second, wanted.second_list));
    return columns;
}

std::string list_in_words(PriceKind kind, std::int32_t number)
{
    const auto list = find_record(DBLI::by_number(number));
    // A number counts only if the kind is a list and its record is there. The result reads like
    // Listino 3 Rivenditori (USD), without the brackets where the list has no currency.
    if (kind != PriceKind::list || !list)
        return {};
    const std::string currency = list.blank(DBLI::currency) ? "" : " (" + list[DBLI::currency] + ")";
    return "Listino " + std::to_string(number) + " " + list[DBLI::description] + currency;
}

// The titles of an article's family and category, where they aren't those of the article before.
void print_titles(
    Report<layouts::LILI::Stored>& report, const std::string& category, const std::string& before)
{
    using namespace layouts::LILI;
    if (category == before)
        return;
    report.end_groups();
    constexpr std::size_t family_length = 2;
    const auto print = [&](const std::string& code, const auto&... below) {
        if (const auto title = find_record(TBCT::by_code(code)))
            report.print_heading(report.band(RLCT).fill(title), below...);
    };
    // The family is the first two characters. From AB01 to AB02 only the category's title is
    // printed, from AB01 to AC01 both, and from AB01 to the bare AC the family's alone.
    const std::string family = category.substr(0, family_length);
    if (family != before.substr(0, family_length))
        print(family, RLCT, ROLI, RLDA);
    if (category != family)
        print(category, ROLI, RLDA);
}

void print_prices(const Options& wanted)
{
    using namespace layouts::LILI;
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return;
    const ArticleSelection selection = selection_of(wanted);
    report.set_selection(Selection()
                             .add(list_in_words(first_kind(wanted), wanted.first_list))
                             .add(list_in_words(wanted.second, wanted.second_list), !shows_net(wanted))
                             .add(selection.in_words()));
    const std::vector<Column> columns = columns_of(wanted);
    // The columns take the last places. With four places, two columns go into 2 and 3.
    const std::size_t first = std::size(price) - columns.size();
    const bool is_wide = columns.size() > 2;
    // Either each titled column has a companion or none has, so the last one tells for all.
    const bool has_pairs = columns.back().title.empty();
    const auto header = is_wide ? HDLI : has_pairs ? HDL2 : HDL3;
    report.use_header(header);
    auto head = report.band(header);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        // A pair's title goes one place on, to that of its second column: with four places and a
        // single pair, into title 3.
        if (!columns[i].title.empty())
            head.set(title[first + i + has_pairs], columns[i].title);
        head.set(subtitle[first + i], columns[i].subtitle);
    }

    // In another order the category could change at each article, and titles would break the list
    // up.
    const bool has_titles = selection.order == ArticleOrder::category
        || selection.order == ArticleOrder::category_and_description;
    std::string last_category;
    auto articles = selection.articles();
    for (const Article& article : report.walk(articles)) {
        // The copy serves for the tests and the line. The columns start from the article as it was
        // read, and price_of_today finds the day's price itself.
        Article of_today = article;
        take_next_price(of_today, today());
        if (article[DBMG::kind] == DBMG::kit || !is_listed(selection, of_today))
            continue;
        const Article sold = as_sold(article);
        // A master that is kept out of the lists keeps its associated articles out too.
        if (sold.denies(DBMG::in_price_lists))
            continue;
        // After all the tests, so that a category without a listed article gets no title.
        if (has_titles)
            print_titles(
                report, article[DBMG::category], std::exchange(last_category, article[DBMG::category]));
        auto line = report.band(is_wide ? ROLI : ROL2).fill(of_today);
        line.set(unit, sold[DBMG::unit]).set(rate, rate_of(sold));
        for (std::size_t i = 0; i < columns.size(); ++i)
            line.set(price[first + i], columns[i].price(sold));
        const bool has_more = wanted.long_descriptions && !article.blank(DBMG::long_description);
        // This must come before the line is printed, or the page could end between it and its
        // description.
        if (has_more)
            report.keep_together(line, RLDA);
        report.print(line);
        if (has_more)
            report.print(report.band(RLDA).set(more, article[DBMG::long_description]));
    }
    report.finish();
}

// ---- The list of kits

struct Component {
    Article article;
    rules::RowPrice terms;
};

std::vector<Component> components_of(const Article& kit, BasicReport& report)
{
    constexpr int most_components = 100;
    std::vector<Component> components;
    auto rows = scan(DBMX::by_head(kit[any_card::number]));
    for (const auto& row : rows) {
        const auto component = find_record(DBMG::by_code(row[DBMX::article]));
        if (!component || row[DBMX::row] > most_components)
            continue;
        const Article article = as_sold(component);
        components.push_back({article,
            {rules::RowQuantity(row[DBMX::quantity]), price_of_part(row, article, today()),
                row[DBMX::discount], {}}});
    }
    // A scan that broke off must not pass for a kit with fewer components.
    report.fail(rows.result());
    return components;
}

void print_kit(Report<layouts::LILK::Stored>& report, const Article& kit, const Dec& step)
{
    using namespace layouts::LILK;
    // The components are gone through twice, because the kit's line with the sums stands above
    // theirs. Amounts of 18 and 5 make a net of 23 there.
    const std::vector<Component> components = components_of(kit, report);
    auto whole = report.band(RODK);
    // The sums are added up in the band, so they must start from nothing for each kit.
    whole.clear();
    for (const auto& [article, terms] : components) {
        const LireEuro amount = rules::row_amounts(terms).net;
        whole.add(net, amount);
        // Each component is taxed at its own rate. One whose VAT code isn't in the archive adds to
        // the net alone.
        if (has_record(TBAI::by_code(article[DBMG::vat_code])))
            whole.add(with_vat, calcPconiva_per_stampalis(amount, rate_of(article), step));
    }
    report.keep_together(RODK, ROLK);
    report.print(whole.fill(kit).set(rate, rate_of(kit)));
    for (const auto& [article, terms] : components) {
        auto line
            = report.band(ROLK).fill(article).set(quantity, terms.quantity.typed()).set(price, terms.price);
        report.print(line.set(discount, terms.discount));
    }
}

void print_kits(const Options& wanted)
{
    Report report(layouts::LILK::layout, {.steps = get_num_in_file(DBMG::code), .action = Options::code});
    if (!report)
        return;
    const ArticleSelection selection = selection_of(wanted);
    report.set_selection(selection.in_words());
    auto articles = selection.articles();
    for (const Article& article : report.walk(articles)) {
        // Without adds_vat the sum with VAT is still made, but with an empty step.
        if (article[DBMG::kind] == DBMG::kit && is_listed(selection, article))
            print_kit(report, article, wanted.adds_vat ? wanted.step : Dec());
    }
    report.finish();
}

void stampa_listini(const Options& wanted)
{
    wanted.kind == Kind::prices ? print_prices(wanted) : print_kits(wanted);
}

}

void PriceListPanel::rules()
{
    const bool of_prices = options.kind == Kind::prices;
    // The tick for sale and net fixes both columns, so their choice closes. The tick itself stays
    // open, since the first column is still the sale price, and taking it away opens them again.
    const bool is_free = of_prices && !shows_net(options);
    enable({options.first, options.second}, is_free);
    enable(options.first_list, is_free && first_kind(options) == PriceKind::list);
    enable(options.second_list, is_free && options.second == PriceKind::list);
    enable(options.sale_and_net, of_prices && first_kind(options) == PriceKind::sale);
    enable(options.adds_vat, of_prices && may_add_vat(options));
    enable(options.step, of_prices && may_add_vat(options) && options.adds_vat);
    enable({options.long_descriptions, options.typology, options.supplier}, of_prices);
}

Refusal PriceListPanel::check()
{
    const auto is_unknown = [](PriceKind kind, std::int32_t list) {
        return kind == PriceKind::list && !has_record(DBLI::by_number(list));
    };
    // Numbers that this print won't use aren't tested, so one left from another choice doesn't
    // stop it.
    if (options.kind != Kind::prices || shows_net(options))
        return {};
    if (is_unknown(first_kind(options), options.first_list))
        return {refusal::not_in_archive, options.first_list};
    if (is_unknown(options.second, options.second_list))
        return {refusal::not_in_archive, options.second_list};
    return {};
}

Result PriceListPanel::run(const Options& wanted)
{
    stampa_listini(wanted);
    return 0;
}

void stampa_prezzi(std::string_view code)
{
    using namespace layouts::PREZ;
    const Article article = as_sold(find_record(DBMG::by_code(code)));
    Report report(layout, {.steps = get_num_in_file(DBLI::code), .to_viewer = true});
    if (!report)
        return;
    report.set_selection(Selection().add(code).add(article[DBMG::description]));
    // One line serves for all. The three prices of the article go first, before the lists put
    // their currency into it.
    auto line = report.band(ROPR);
    report.print(line.set(name, "Listino del fornitore").set(price, article[DBMG::catalogue_price]));
    report.print(line.set(name, "Listino di acquisto").set(price, rules::supplier_price(article)));
    report.print(line.set(name, "Listino di vendita").set(price, price_of_today(article)));
    auto lists = scan(DBLI::by_number());
    for (const auto& list : report.walk(lists)) {
        line.set(name, joined_words({std::to_string(list[DBLI::LINR]), list[DBLI::description]}));
        report.print(
            line.set(currency, list[DBLI::currency]).set(price, price_in_list(list[DBLI::LINR], article)));
    }
    report.finish();
}

}
