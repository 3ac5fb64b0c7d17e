// The catalogue of a supplier's service, and what it has in stock.
#include "common/catalogues.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/session/clock.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/warehouse/article_pricing.h"

namespace norvo {

using fixed::Column;
using fixed::letters;
using rules::Dec;

namespace {

// ---- The catalogue

constexpr std::size_t width = 585;
// Each column has its place, counted from 0, and its length. The day of the offer takes 566 and
// 567, the month begins at 569: the sign between them is skipped, as is the one before the year.
constexpr Column kind = letters(0, 1), service_code = letters(1, 16), code = letters(26, 16),
                 producer = letters(51, 4), producer_name = letters(55, 40), category = letters(105, 3),
                 category_name = letters(108, 25), description = letters(133, 40),
                 long_description = letters(173, 60), price = letters(488, 13),
                 discounts[] = {letters(514, 13), letters(527, 13), letters(540, 13)},
                 offer = letters(553, 13), offer_day = letters(566, 2), offer_month = letters(569, 2),
                 offer_year = letters(572, 4);
// A new column has to be named here as well, or it goes unchecked.
static_assert(fixed::well_formed({kind, service_code, code, producer, producer_name, category, category_name,
                                     description, long_description, price, discounts[0], discounts[1],
                                     discounts[2], offer, offer_day, offer_month, offer_year},
    width));

// A reseller sorts what some producers make into other categories, with accounts of their own.
struct OtherCategory {
    // Both must have the same length, because put_resellers_category replaces as many letters as
    // `other` has.
    std::string_view beginning;
    std::string_view other;
    std::vector<std::string> producers;
    std::vector<std::string> accounts;  // of sales and of purchases
};

std::vector<OtherCategory> resellers_categories()
{
    if (!is_on(program_option::reseller))
        return {};
    const FirmSettings agreed("listini");
    const auto first = agreed.list("produttore_1");
    const auto others = agreed.list("produttori_2");
    std::vector<OtherCategory> rules {{"02", "01", first, agreed.list("conti_1")},
        {"0422", "0421", others, agreed.list("conti_2")}, {"041", "040", others, agreed.list("conti_2")}};
    // Both accounts are later taken by their index, so a rule with more or fewer than two is
    // dropped here, and its categories stay as they are.
    std::erase_if(rules, [](const OtherCategory& rule) { return rule.accounts.size() != 2; });
    return rules;
}

// With the first rule, 0215 becomes 0115, and with the third 0417 becomes 0407, if the card's
// producer is in the rule's list. The rest of the category is kept. The accounts of the rule
// replace those that the category has brought.
void put_resellers_category(const std::vector<OtherCategory>& rules, Record<DBMG::Stored>& article)
{
    std::string own = article[DBMG::category];
    const auto rule = std::ranges::find_if(rules, [&](const OtherCategory& one) {
        return own.starts_with(one.beginning)
            && std::ranges::count(one.producers, article[DBMG::producer]) > 0;
    });
    if (rule == rules.end())
        return;
    article.set(DBMG::category, own.replace(0, rule->other.size(), rule->other));
    article.set(DBMG::sales_account, rule->accounts[0]).set(DBMG::purchase_account, rule->accounts[1]);
}

// Read once for each file, and then the same for all its records.
struct GatewayTerms {
    CatalogueSupplier supplier;
    std::vector<OtherCategory> other_categories;
    CodedByUs coded_by_us;
};

// Turns one record into the changes to its card. It holds only references, to the record among
// others, so it mustn't outlive the call that handles that record.
class GatewayArticle {
public:
    GatewayArticle(const fixed::Fields& record, const GatewayTerms& terms, NewCards& made)
        : record(record)
        , terms(terms)
        , supplier(terms.supplier)
        , made(made)
    {
    }

    // The order counts: the producer may change the reference that put_codes needs, and prices
    // come last because they are reckoned on the card with its markup and supplier in place. The
    // first failure ends the work, and its reason goes back to the import.
    Result quarvgate_to_articoli(ArticleLine& line) const
    {
        auto& article = line.card;
        article.set(DBMG::description, record.text(description));
        article.set(DBMG::receipt_description, record.text(description));
        article.set(DBMG::long_description, record.text(long_description));
        std::string reference = "///";  // that automatic codes begin with
        if (const Result named = put_category_and_producer(article, reference); !named.ok())
            return named;
        put_supplier(supplier, line);
        if (const Result named = put_codes(line, reference); !named.ok())
            return named;
        put_usual_values(line);
        return put_prices(line);
    }

private:
    Result put_category_and_producer(Record<DBMG::Stored>& article, std::string& reference) const
    {
        CategoryTerms of_category;
        if (const Result found
            = made.find_category(record.text(category), record.text(category_name), of_category);
            !found.ok())
            return found;
        article.set(DBMG::category, of_category.category).set(DBMG::markup, of_category.markup);
        put_accounts(of_category, article);
        // Without a prefix for producers no card of one is looked for: the article keeps the
        // producer it has, and the reference stays as it came.
        if (!dati_conf_qvlk().text(LinkSettings::producer_prefix).empty()) {
            std::string card;
            if (const Result found
                = made.scrivi_produttore(record.text(producer), record.text(producer_name), card, reference);
                !found.ok())
                return found;
            article.set(DBMG::producer, card);
        }
        // Has to come last. It looks at the category and producer just put on the card, and its
        // accounts must replace those of put_accounts.
        put_resellers_category(terms.other_categories, article);
        return 0;
    }

    Result put_codes(ArticleLine& line, const std::string& reference) const
    {
        const std::string services = utf8_to_capitals(record.text(service_code));
        const std::string suppliers = utf8_to_capitals(record.text(code));
        line.card.set(DBMG::service_code, services);
        // A failure is answered only at the end, so the supplier's own code is set in either case.
        const Result named = put_suppliers_code(line, suppliers, reference, made);
        // Looks at the card as put_suppliers_code has left it. Where we number articles ourselves
        // and the supplier's code already stands as the alternative one, his place on the card
        // takes the service's code, so that both are kept there; else it takes his own.
        const bool has_both = numbers_articles() && line.card[DBMG::alternative_code] == suppliers;
        line.card[DBMG::supplier[supplier.place]].set(
            DBMG::Supplier::own_code, has_both ? services : suppliers);
        return named;
    }

    Result put_prices(ArticleLine& line) const
    {
        auto& article = line.card;
        LineReader read;
        // The three discounts are added up, not taken one after another: 10, 5 and 0 make 15.00,
        // which then goes on the card as a single expression.
        Dec discount(0, 2);
        for (const Column& one : discounts)
            discount = discount + read.figure(record.text(one), 2);
        const std::string expression = read.discount(discount.text());
        const rules::LireEuro listed = read.price(record.text(price));
        article.set(DBMG::purchase_offer, read.price(record.text(offer)));
        article.set(DBMG::purchase_offer_to,
            read.day(record.text(offer_day), record.text(offer_month), record.text(offer_year)));
        // What couldn't be read counts as 0 up to here. Leaving now keeps such a 0 from becoming a
        // price that others are reckoned from.
        if (!read.result().ok())
            return read.result();
        const auto slot = DBMG::supplier[supplier.place];
        // Fetched ahead of the calculation, since the trend compares it with the price that stands
        // in the same place afterwards.
        const rules::LireEuro before = article[slot][DBMG::Supplier::price];
        article[slot].set(DBMG::Supplier::discount, expression);
        article.set(DBMG::catalogue_price, listed);
        // The discount and the catalogue price have to be on the card before this call, which
        // works on the card itself.
        const Result priced = calc_all_prices_file(article, line.before, rules::PricesFrom::purchase);
        put_price_trend(line, before, article[slot][DBMG::Supplier::price]);
        return priced;
    }

    const fixed::Fields& record;
    const GatewayTerms& terms;
    const CatalogueSupplier& supplier;
    NewCards& made;
};

// ---- The stock

constexpr std::size_t stock_width = 47;
// The code fills 16 signs from 0; the quantities stand side by side, at 25 to 35 and 36 to 46, and
// so end with the record.
constexpr Column stock_code = letters(0, 16), available = letters(25, 11), expected = letters(36, 11);
static_assert(fixed::well_formed({stock_code, available, expected}, stock_width));

Result put_stock(const fixed::Fields& record, ArticleLine& line)
{
    LineReader read;
    // Fetched before the card is overwritten. From 5 to 8 the trend is above 0, from 3 to 0 below;
    // what the supplier expects has no say in it.
    const Dec before = line.card[DBMG::supplier_has];
    const Dec now = read.quantity(record.text(available));
    line.card.set(DBMG::supplier_has, now);
    line.card.set(DBMG::supplier_expects, read.quantity(record.text(expected)));
    line.card.set(DBMG::supplier_asked_on, today());
    line.trend = now.compare(before);
    // Asked after the card is filled: a quantity that can't be read has put a 0 there, and this
    // answer tells the import of it.
    return read.result();
}

}

OpenCatalogue import_quarvgate(const FileSpec& file, ArticleImport& into)
{
    GatewayTerms terms {.other_categories = resellers_categories()};
    // A failure here or in the next step gives a catalogue without lines, so no record is touched.
    // The supplier has to be known before read_coded_by_us can use him.
    if (const Result read = read_catalogue_supplier(terms.supplier); !read.ok())
        return read;
    if (const Result read = into.made.load_toklist(); !read.ok())
        return read;
    terms.coded_by_us = read_coded_by_us(terms.supplier);
    return each_record(file, width, into, [terms = std::move(terms), &into](const fixed::Fields& record) {
        const GatewayArticle article(record, terms, into.made);
        const auto sought = sought_by_suppliers_code(record.text(code));
        // Checked first, because an empty code would otherwise stand for a new card.
        if (sought.code.empty())
            into.refuse({}, refusal::line_without_code);
        else if (record.text(kind) == "D")
            into.remove(sought);
        else
            into.take(or_coded_by_us(sought, terms.coded_by_us, record.text(service_code)),
                Unknown::is_created,
                [&](ArticleLine& changed) { return article.quarvgate_to_articoli(changed); });
    });
}

OpenCatalogue import_disp_quarvgate(const FileSpec& file, ArticleImport& into)
{
    // Said before any line is taken, so the report is one of stock from its start.
    into.tell_stock();
    return each_record(file, stock_width, into, [&into](const fixed::Fields& record) {
        // A code we don't have makes no card, for the record holds nothing but the code and two
        // quantities; the report names it.
        into.take({DBMG::by_service_code, DBMG::service_code, record.text(stock_code)}, Unknown::is_named,
            [&](ArticleLine& changed) { return put_stock(record, changed); });
    });
}

}
