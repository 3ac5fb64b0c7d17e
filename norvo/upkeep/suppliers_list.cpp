#include "norvo/upkeep/suppliers_list.h"
#include "norvo/exchange/plain_text.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/prints/panel.h"
#include "norvo/session/records.h"
#include "norvo/session/registry.h"
#include "norvo/session/text_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/upkeep/list_line.h"
#include "panels/PRFO.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "rules/article_prices.h"
#include "rules/money.h"
#include "rules/stock.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <limits>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

using rules::Dec;

static std::vector<std::string> plain_titles(std::string_view titles, char separator)
{
    std::vector<std::string> names;
    while (!titles.empty())
        names.push_back(plain_title(next_field(titles, separator)));
    return names;
}

static constexpr std::string_view net_price = "PREZZO NETTO";

static bool is_retail_price(std::string_view title)
{
    return title == "PREZZO AL PUBBLICO" || title == "PREZZO PUBBLICO";
}

// What a publisher takes his discount off, and his readers pay.
static bool is_cover_price(std::string_view title)
{
    return title == "PREZZO DI COPERTINA" || title == "PREZZO COPERTINA";
}

// "Prezzo di vendita" is ours whoever has written it.
static bool may_be_suppliers(const IndexColumn& field, const std::string& title)
{
    return field.item.id == DBMG::discount.id || title == net_price || is_retail_price(title)
        || is_cover_price(title)
        || (field.item.id == DBMG::sale_price.id && title.find("VENDITA") == title.npos);
}

namespace {

// How the first lines that name articles do it.
struct NamedArticles {
    int ours = 0;    // by our codes
    int either = 0;  // by ours, which are their suppliers', too
    int others = 0;  // by any others
    int by_suppliers_code = 0;
    int unknown = 0;
    bool has_new = false;                  // any line: a maker's new articles may stand at the end
    int on_other_terms = 0;                // of ours: see has_other_terms
    std::map<std::string, int> suppliers;  // who have such a code
};

}

static bool has_discount_of_ours(RecordView<DBMG::Stored> line, RecordView<DBMG::Stored> article)
{
    const auto left = [](const std::string& discount) {
        const Dec hundred(100);
        return rules::discounted_price({hundred, hundred}, discount);
    };
    return line.blank(DBMG::discount) || left(line[DBMG::discount]) == left(article[DBMG::discount]);
}

namespace {

// What a list asks for an article, what we ask, and what we pay.
struct ComparedPrice {
    Dec listed, ours, paid;

    bool is_hardly_above_paid() const
    {
        return listed.compare(paid.times({12, 1}, paid.decimals() + 1)) <= 0;
    }
    int nearer_to_paid() const  // -1 where it is nearer to ours
    {
        return (listed - ours).absolute().compare((listed - paid).absolute());
    }
    bool is_ours() const { return paid.sign() > 0 && !is_hardly_above_paid() && nearer_to_paid() < 0; }
};

}

// Many cards have no purchase price: then it is what their goods were loaded at, also last year's that are
// sold out.
static Dec price_paid(RecordView<DBMG::Stored> article)
{
    const Dec agreed = rules::in_account_currency(rules::supplier_price(article));
    if (agreed.sign() != 0)
        return agreed;
    const rules::Stock stock = rules::stock_on_hand(article);
    return rules::in_account_currency(rules::value_of(article, stock, rules::average_cost(stock)).last_cost);
}

static ComparedPrice compare_price(RecordView<DBMG::Stored> line, RecordView<DBMG::Stored> article)
{
    return {rules::in_account_currency(line[DBMG::sale_price]),
        rules::in_account_currency(article[DBMG::sale_price]), price_paid(article)};
}

// Who sells under his supplier's codes has them in lists of his own, too. A price that is near ours is ours,
// unless we pay nearly as much.
static bool has_price_of_ours(RecordView<DBMG::Stored> line, const std::string& code)
{
    const auto article = find_record(DBMG::by_code(code));
    return has_discount_of_ours(line, article) && compare_price(line, article).is_ours();
}

// Than our customers: a discount that we don't give, a price that would fall to our cost, or in a file with a
// supplier's name one that is none of ours.
static bool has_other_terms(RecordView<DBMG::Stored> line, const std::string& code, bool names_supplier)
{
    const auto article = find_record(DBMG::by_code(code));
    if (!has_discount_of_ours(line, article))
        return true;
    if (line.blank(DBMG::sale_price) || line[DBMG::sale_price] == article[DBMG::sale_price])
        return false;
    const ComparedPrice price = compare_price(line, article);
    const bool falls_to_cost = price.paid.sign() > 0 && price.listed.compare(price.ours) < 0
        && price.is_hardly_above_paid() && price.nearer_to_paid() > 0;
    return falls_to_cost || (names_supplier && !price.is_ours());
}

static NamedArticles count_named_articles(
    const ShownArticles& each_article, CalledArticles& articles, bool names_supplier)
{
    constexpr int enough = 50;
    NamedArticles first, rest;  // behind the first ones only what is new tells something
    each_article([&](ConstBytes line) {
        const bool is_first = first.ours + first.either + first.others < enough;
        if (!is_first && first.unknown + rest.unknown > 0)
            return;
        NamedArticles& named = is_first ? first : rest;
        const RecordView<DBMG::Stored> article(line);
        const std::string code = utf8_to_capitals(article[DBMG::MGCD]), ours = articles.our_code(article);
        const KnownCard known = find_article_without_code(article, std::numeric_limits<std::int32_t>::max());
        const bool is_other
            = !known.code.empty() && known.code != code && !is_but_for_zeros(code, known.code);
        const auto listed = article[DBMG::supplier.front()];
        const bool has_his = !listed.blank(DBMG::Supplier::own_code);
        const std::string_view his
            = has_his ? listed.characters(DBMG::Supplier::own_code) : article.characters(DBMG::MGCD);
        const bool is_ours = !is_other && !ours.empty();
        if (is_ours && !is_first)
            return;
        const bool may_be_his = code.empty() || !has_his;  // beside his, the code is ours
        const bool is_his_code = may_be_his && articles.code_by_suppliers(his) == ours;
        if (is_ours && (!is_his_code || has_price_of_ours(article, ours))) {
            ++named.ours;
            named.on_other_terms += has_other_terms(article, ours, names_supplier);
            return;
        }
        const std::vector<std::string> suppliers
            = may_be_his ? articles.suppliers_with(his) : std::vector<std::string>();
        for (const std::string& supplier : suppliers)
            named.suppliers[supplier] += !supplier.empty();
        if (is_ours) {
            ++named.either;
            return;
        }
        named.by_suppliers_code += !is_other && !suppliers.empty();
        const bool is_known = is_other || !suppliers.empty();
        named.others += is_known;
        named.unknown += !is_known && (!code.empty() || has_his);
    });
    first.has_new = first.unknown + rest.unknown > 0;
    return first;
}

static IndexColumn column_at(std::size_t offset)
{
    const archinfo& articles = *getnamedarchinfo(DBMG::code);
    const Code id = std::ranges::find(articles.definition->fields, offset, &Field::offset)->id;
    const TextFields all = all_text_fields(articles);
    return *find_column(all, id);
}

// As the card's columns have the first supplier.
static IndexColumn his_column(const Field& field)
{
    return column_at(DBMG::supplier.front().offset + field.offset);
}

// The only one whose name the file has. Other signs often stand for its blanks, though a name may have them,
// too: Listino-F.lli-Rossi.
static std::string supplier_in(std::string name)
{
    std::vector<std::string> readings;
    for (const char blank : {'_', '-', '.'}) {
        std::ranges::replace(name, blank, ' ');
        readings.push_back(name);
    }
    std::string found;
    for (const auto& party : scan(DBCF::by_code.beginning("F"))) {
        const auto has_his_name = [his = party.characters(DBCF::CFDE)](
                                      const std::string& reading) { return has_words_of(reading, his); };
        if (!party[any_card::deleted] && std::ranges::any_of(readings, has_his_name)) {
            if (!found.empty())
                return {};
            found = party[DBCF::CFCD];
        }
    }
    return found;
}

// Who moves in may have typed a few articles before: his list has many more.
static bool has_only_tried(int new_articles)
{
    constexpr int many_more = 10;
    return get_num_in_file(DBMG::code) * many_more <= new_articles && get_num_in_file(DBMV::code) == 0;
}

ListedPrices whose_prices(const TextFields& fields, std::string_view titles, char separator,
    const FileSpec& file, const ShownArticles& each_article, CalledArticles& articles,
    ListingSupplier& supplier)
{
    const std::vector<std::string> names = plain_titles(titles, separator);
    bool may_be_his = false;
    bool has_prices = false;  // and not only discounts
    for (std::size_t i = 0; i < fields.size(); ++i)
        if (may_be_suppliers(fields[i], names[i])) {
            may_be_his = true;
            has_prices |= fields[i].item.id != DBMG::discount.id;
        }
    const bool is_his = has_column(fields, DBMG::MGCD.id)
        || std::ranges::any_of(
            std::array<Field, 3> {DBMG::Supplier::own_code, DBMG::Supplier::discount, DBMG::Supplier::price},
            [&](const Field& field) { return has_column(fields, his_column(field).item.id); });
    if (!may_be_his && !is_his)
        return ListedPrices::ours;
    const std::string sender = supplier_in(from_utf8(std::filesystem::path(file).stem().string()));
    const NamedArticles named = count_named_articles(each_article, articles, !sender.empty());
    supplier.has_new = named.has_new;
    const bool has_his_codes = has_column(fields, his_column(DBMG::Supplier::own_code).item.id);
    const bool has_our_codes = has_column(fields, DBMG::MGCD.id);
    const bool is_surely_ours = !may_be_his || (has_our_codes && has_his_codes) || file.ends_with(".err")
        || has_column(fields, his_column(DBMG::Supplier::price).item.id);
    const int others = named.others + (is_surely_ours ? 0 : named.either);
    int most = 0;
    for (const auto& [one, codes_of_his] : named.suppliers)
        if (codes_of_his >= most) {
            supplier.code = codes_of_his > most ? one : "";  // of two who have as many it may be either
            most = codes_of_his;
        }
    if (!sender.empty())  // another one may have some of his codes, for other goods
        supplier.code = sender;
    supplier.has_our_codes = named.ours + named.either > named.others + named.unknown;
    const bool has_his_terms
        = !is_surely_ours && has_prices && supplier.has_our_codes && 2 * named.on_other_terms > named.ours;
    supplier.adds_new = others == 0 && !has_his_terms;
    if (has_his_terms
        || (!is_surely_ours && named.unknown > named.ours + others
            && (!supplier.code.empty() || !has_only_tried(named.unknown))))
        return ListedPrices::unclear;
    if (others <= named.ours && !(has_his_codes && !has_our_codes && supplier.has_new))
        return ListedPrices::ours;
    // New articles of ours may happen to have such codes.
    const bool may_be_ours = has_our_codes && named.by_suppliers_code == named.others;
    return may_be_his || may_be_ours ? ListedPrices::unclear : ListedPrices::of_supplier;
}

namespace {

class WhosePrices final : public Panel<PRFO::Options> {
public:
    WhosePrices(bool is_unclear, bool names_supplier, bool has_new)
        : is_unclear(is_unclear)
        , names_supplier(names_supplier)
        , has_new(has_new)
    {
    }

private:
    void rules() override
    {
        enable(options.whose, is_unclear);
        const bool has_one = options.whose == PRFO::Whose::suppliers && !names_supplier;
        enable(options.supplier, has_one);
        enable(options.currency, has_one && !options.supplier.empty());
        enable(options.adds_new, has_new && options.whose == PRFO::Whose::suppliers);
        if (options.supplier != supplier) {
            supplier = options.supplier;
            options.currency = find_record(DBCF::by_code(supplier))[DBCF::CFva];
        }
    }
    Refusal check() override
    {
        if (options.whose == PRFO::Whose::ours)
            return {};
        const bool may_be = options.supplier.empty() || options.supplier.starts_with('F');
        if (!may_be)
            return {refusal::supplier_needed, options.supplier};
        return {lacks_rate(options.currency) ? refusal::currency_without_rate : 0, options.currency};
    }

    const bool is_unclear, names_supplier, has_new;
    std::string supplier;  // whose currency is proposed
};

}

ListedPrices ask_whose_prices(ListedPrices seem, const TextFields& fields, ListingSupplier& supplier)
{
    const bool is_unclear = seem == ListedPrices::unclear;
    const bool names_supplier = has_column(fields, his_column(DBMG::Supplier::party).item.id);
    const ListingSupplier proposed = std::exchange(supplier, {.has_our_codes = supplier.has_our_codes});
    if (seem == ListedPrices::ours || (!is_unclear && names_supplier && !proposed.has_new))
        return seem;
    if (unattended()) {
        supplier.code = names_supplier ? "" : proposed.code;
        return is_unclear ? ListedPrices::ours : seem;
    }
    WhosePrices question(is_unclear, names_supplier, proposed.has_new);
    question.options.supplier = names_supplier ? "" : proposed.code;
    question.options.adds_new = proposed.adds_new;
    // A hasty key would leave our new articles without a price of sale, or sell his at what they cost us.
    if (is_unclear && proposed.has_new && proposed.adds_new && proposed.code.empty())
        question.options.whose = {};
    if (!question.ask())
        return ListedPrices::left;
    if (question.options.whose == PRFO::Whose::ours)
        return ListedPrices::ours;
    supplier.adds_new = question.options.adds_new;
    supplier.code = question.options.supplier;
    if (!supplier.code.empty())
        supplier.currency = question.options.currency;
    return ListedPrices::of_supplier;
}

void take_as_ours(TextFields& fields)
{
    if (has_column(fields, DBMG::sale_price.id) || has_column(fields, DBMG::price_with_vat.id))
        return;
    const auto retail = std::ranges::find_if(fields, [](const IndexColumn& field) {
        const std::string title = plain_title(field.title);
        return is_retail_price(title) || is_cover_price(title);
    });
    if (retail != fields.end())
        *retail = column_at(DBMG::price_with_vat.offset);
}

void take_as_suppliers(TextFields& fields, std::string& titles, char separator)
{
    const IndexColumn catalogue = column_at(DBMG::catalogue_price.offset),
                      paid = his_column(DBMG::Supplier::price);
    const auto is_of_catalogue = [](const std::string& name) {
        return name == "LISTINO" || name == "PREZZO LISTINO" || name == "PREZZO DI LISTINO"
            || is_cover_price(name);
    };
    const std::vector<std::string> names = plain_titles(titles, separator);
    const bool has_catalogue
        = has_column(fields, catalogue.item.id) || std::ranges::any_of(names, is_of_catalogue);
    // Beside a discount, or what is left to pay, a price is the one before it.
    const bool is_before_discount = !has_catalogue
        && (has_column(fields, DBMG::discount.id) || has_column(fields, paid.item.id)
            || std::ranges::count(names, net_price) > 0);
    std::string_view rest = titles;
    std::string said;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        std::string title = next_field(rest, separator);
        const Code id = fields[i].item.id;
        const IndexColumn his = id == DBMG::MGCD.id  ? his_column(DBMG::Supplier::own_code)
            : id == DBMG::discount.id                ? his_column(DBMG::Supplier::discount)
            : names[i] == net_price                  ? paid
            : is_retail_price(names[i])              ? fields[i]  // ours is another
            : is_of_catalogue(names[i])              ? catalogue
            : !may_be_suppliers(fields[i], names[i]) ? fields[i]
            : is_before_discount                     ? catalogue
                                                     : paid;
        if (his.item.id != id) {
            const bool is_taken = has_column(fields, his.item.id);
            fields[i] = is_taken ? IndexColumn {.title = title} : his;
            title = is_taken ? title : std::string(his.title);
        }
        said += (i == 0 ? "" : std::string(1, separator)) + as_field(title, separator);
    }
    titles = said;
}

}
