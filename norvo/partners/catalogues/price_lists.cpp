// The price lists of two suppliers.
#include "common/catalogues.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/DBCF.h"
#include "records/TBCT.h"

namespace norvo {

using fixed::Column;
using fixed::letters;
using rules::Dec;
using rules::LireEuro;

namespace {

constexpr std::string_view no_producer = "000";  // that automatic codes begin with

// ---- The first one's: a table says discount and mark-up of each of his categories

struct Terms {
    std::string discount;
    std::string markup;
};
using TermsTable = std::map<std::string, Terms>;

// From 100 on a percentage has a mark of its own: it is none of a hundred.
std::string markup_text(const Dec& percentage)
{
    return (percentage.compare(Dec(100)) >= 0 ? "*" : "") + percentage.text();
}

// "A01,35,20,0"; the first line of a category counts.
Result load_toklistfrassoli(TermsTable& table, ArticleImport& into)
{
    TextLines lines(program_folder() + "/Tabella.cnf");
    while (const std::string* line = lines.next()) {
        std::string_view rest = trim(*line);
        if (rest.empty())
            continue;
        const std::string category(trim(next_field(rest, ',')));
        bool sound = !category.empty();
        Dec numbers[3];
        for (Dec& number : numbers) {
            const auto read = figure_in(next_field(rest, ','), 0);
            sound = sound && read;
            number = read.value_or(Dec());
        }
        if (sound)
            table.try_emplace(
                category, Terms {numbers[0].text(), numbers[1].sign() == 0 ? "" : markup_text(numbers[1])});
        else
            into.note(MGetString(text_id::CTTA, {std::to_string(lines.number())}));
    }
    return lines.result().ok() ? Result(0) : Result(refusal::no_category_table);
}

constexpr std::size_t width = 63;
constexpr Column code = letters(0, 9), description = letters(9, 35), unit = letters(44, 2),
                 price = letters(46, 9), category = letters(55, 3), minimum = letters(58, 5);
static_assert(fixed::well_formed({code, description, unit, price, category, minimum}, width));

Result cortanni_to_articoli(const fixed::Fields& record, const TermsTable& table,
    const CatalogueSupplier& supplier, NewCards& made, ArticleLine& line)
{
    auto& article = line.card;
    const auto terms = table.find(record.text(category));
    if (terms == table.end())
        return refusal::category_not_in_table;
    LineReader read;
    put_usual_values(line);
    put_supplier(supplier, article);
    article.set(DBMG::description, record.text(description));
    article.set(DBMG::receipt_description, record.text(description));
    put_unit(record.text(unit), line);
    article.set(DBMG::remarks, terms->first);
    article.set(DBMG::minimum_purchase, read.quantity(record.text(minimum)));
    article.set(DBMG::catalogue_price, read.price(record.text(price)));
    if (!read.result().ok())
        return read.result();
    if (!terms->second.markup.empty())
        article.set(DBMG::markup, terms->second.markup);
    const std::string suppliers = to_capitals(record.text(code));
    const auto slot = DBMG::supplier[supplier.place];
    const LireEuro before = article[slot][DBMG::Supplier::price];
    article[slot].set(DBMG::Supplier::discount, terms->second.discount);
    article[slot].set(DBMG::Supplier::own_code, suppliers);
    if (const Result named = put_suppliers_code(line, suppliers, no_producer, made); !named.ok())
        return named;
    const Result priced = calc_all_prices_file(article, rules::PricesFrom::purchase);
    put_price_trend(line, before, article[slot][DBMG::Supplier::price]);
    return priced;
}

// ---- The second one's: it has all that a card has, also of articles that nobody wants

struct ListedLine {
    explicit ListedLine(std::string_view line)
    {
        const auto next = [&](std::size_t width) { return next_field_within(line, width); };
        code = next(16);
        second_code = next(16);
        third_code = to_capitals(next(16));
        short_description = next(40);
        description = next(40);
        if (description.empty())
            description = short_description;
        long_description = next(120);
        unit = next(4);
        category = to_capitals(next(6));
        price = next(64);
        discount = next(12);
        producer = to_capitals(next(6));
        supplier = to_capitals(next(6));
        is_unwanted = next(1) == "1";
        lock = next(1);
    }

    std::string code, second_code, third_code, short_description, description, long_description, unit,
        category, price, discount, producer, supplier, lock;
    bool is_unwanted = false;
};

// With it in front of the remarks, the description stays as the firm has written it.
constexpr char description_lock = '=';

// That an earlier list has put there; letters are the firm's own.
bool begins_with_mark(std::string_view remarks)
{
    constexpr std::string_view marks = "=!*+-#/.";
    return !remarks.empty() && marks.find(remarks.front()) != marks.npos;
}

void put_description(const ListedLine& listed, ArticleLine& line)
{
    auto& article = line.card;
    const std::string remarks(trim(article[DBMG::remarks]));
    if (line.is_new || !remarks.starts_with(description_lock)) {
        article.set(DBMG::description, listed.description);
        if (!listed.lock.empty())
            article.set(DBMG::remarks, listed.lock + remarks.substr(begins_with_mark(remarks) ? 1 : 0));
    }
    article.set(DBMG::receipt_description, article[DBMG::description]);
}

// What a purchase becomes on the list, as a percentage.
std::string markup_of(const LireEuro& purchase, const LireEuro& sale)
{
    if (purchase.euro.sign() == 0)
        return {};
    const Dec ratio = sale.euro.over(purchase.euro.widened(4), 2);
    return markup_text((ratio - Dec(1)).times(100, 2));
}

Result put_listed_prices(const ListedLine& listed, ArticleLine& line)
{
    auto& article = line.card;
    LineReader read;
    const LireEuro price = read.price(listed.price);
    const std::string discount = read.discount(listed.discount);
    if (!read.result().ok())
        return read.result();
    auto first = article[DBMG::supplier[0]];
    const LireEuro before = first[DBMG::Supplier::price];
    if (!article[DBMG::priced_by_weight])
        first.set(DBMG::Supplier::price, rules::discounted_price(price, discount));
    const LireEuro purchase = first[DBMG::Supplier::price];
    article.set(DBMG::catalogue_price, price).set(DBMG::sale_price, price);
    article.set(DBMG::markup, markup_of(purchase, price));
    put_price_trend(line, before, purchase);
    return calc_all_prices_file(article, rules::PricesFrom::with_vat);
}

std::string reference_of(const std::string& producer)
{
    const auto card = find_record(DBCF::by_code(producer));
    return card && !card.blank(DBCF::CFRI) ? card[DBCF::CFRI] : std::string(no_producer);
}

// One that a list has made names the list's supplier, or at least his code. A barcode tells by itself.
bool may_be_from(const ListedLine& listed, const Record<DBMG::Stored>& article)
{
    using namespace DBMG::Supplier;
    const bool has_no_supplier = article[DBMG::supplier[0]].blank(party);
    return (listed.second_code.empty() && has_no_supplier)
        || std::ranges::any_of(DBMG::supplier, [&](const auto& place) {
               const auto supplier = article[place];
               return supplier[party] == listed.supplier
                   && (!listed.supplier.empty() || !supplier.blank(own_code));
           });
}

// An article that an earlier list has made got a code of our own: his second one finds it again, or its
// barcode. Another supplier's second one may be the same.
Sought<DBMG::Stored> sought_by(const ListedLine& listed)
{
    const Sought<DBMG::Stored> by_ours {DBMG::by_code, DBMG::MGCD, listed.code};
    const auto has = [](const std::string& code) { return !code.empty() && has_record(DBMG::by_code(code)); };
    if (has(listed.code) || has(to_capitals(listed.code)))
        return by_ours;
    Sought<DBMG::Stored> by_his {DBMG::by_alternative_code, DBMG::alternative_code, listed.second_code};
    if (by_his.code.empty())
        by_his = {DBMG::by_barcode, DBMG::barcode, listed.third_code};
    if (by_his.code.empty())
        return by_ours;
    Record<DBMG::Stored> found;
    bool is_anothers = false;
    for (const auto& article : scan(by_his.key(to_capitals(by_his.code))))
        if (!may_be_from(listed, article))
            is_anothers = true;
        else if (found.blank(DBMG::MGCD) || (found[any_card::deleted] && !article[any_card::deleted]))
            found = article;
    if (!found.blank(DBMG::MGCD))
        return {DBMG::by_code, DBMG::MGCD, found[DBMG::MGCD]};
    return is_anothers ? by_ours : by_his;
}

Result velmandi_to_articoli(const ListedLine& listed, NewCards& made, ArticleLine& line)
{
    auto& article = line.card;
    article.set(DBMG::alternative_code, to_capitals(listed.second_code));
    if (!listed.third_code.empty())
        article.set(DBMG::barcode, listed.third_code);
    put_description(listed, line);
    article.set(DBMG::long_description, listed.long_description);
    put_unit(listed.unit, line);
    article.set(DBMG::category, listed.category).set(DBMG::producer, listed.producer);
    if (line.is_new) {
        if (const auto category = find_record(TBCT::by_code(listed.category)))
            put_accounts(terms_of(category), article);
        if (const Result named = made.orvo_upd_default_mgcode_da_qg(article, reference_of(listed.producer));
            !named.ok())
            return named;
    }
    auto first = article[DBMG::supplier[0]];
    first.set(DBMG::Supplier::party, listed.supplier).set(DBMG::Supplier::discount, listed.discount);
    first.set(DBMG::Supplier::own_code, article[DBMG::MGCD]).set(DBMG::Supplier::terms_date, today());
    if (article.blank(DBMG::vat_code))
        article.set(DBMG::vat_code, catalogue_vat_code());
    article.set(DBMG::minimum_purchase, Dec(1)).set(DBMG::minimum_sale, Dec(1)).set(DBMG::parcels, 1);
    article.set(DBMG::has_labels, false).set(DBMG::is_fiscal, true);
    article.set(DBMG::kept_in_stock, true).set(DBMG::in_price_lists, true);
    if (line.is_new) {
        article.set(DBMG::minimum_stock, Dec()).set(DBMG::maximum_stock, Dec());
        if (article.blank(DBMG::conversion))
            article.set(DBMG::conversion, Dec(1));
    }
    return put_listed_prices(listed, line);
}

Result velmandi_to_indesiderati(const ListedLine& listed, UnwantedLine& line)
{
    LineReader read;
    const LireEuro price = read.price(listed.price);
    auto& article = line.card;
    if (line.is_new)
        article.set(DBMI::MGCD, to_capitals(listed.second_code));
    article.set(DBMI::suppliers_code, article[DBMI::MGCD]);
    article.set(DBMI::alternative_code, listed.third_code).set(DBMI::description, listed.description);
    article.set(DBMI::long_description, listed.long_description).set(DBMI::unit, to_capitals(listed.unit));
    article.set(DBMI::category, listed.category).set(DBMI::producer, listed.producer);
    article.set(DBMI::supplier, listed.supplier).set(DBMI::discount, read.discount(listed.discount));
    article.set(DBMI::catalogue_price, price).set(DBMI::updated, today());
    article.set(DBMI::purchase_price, rules::discounted_price(price, listed.discount));
    if (article.blank(DBMI::vat_code))
        article.set(DBMI::vat_code, catalogue_vat_code());
    return read.result();
}

}

OpenCatalogue import_cortanni(const FileSpec& file, ArticleImport& into)
{
    CatalogueSupplier supplier;
    if (const Result read = read_catalogue_supplier(supplier); !read.ok())
        return read;
    TermsTable table;
    if (const Result read = load_toklistfrassoli(table, into); !read.ok())
        return read;
    const auto take = [table = std::move(table), supplier, &into](const fixed::Fields& record) {
        const auto sought = sought_by_suppliers_code(record.text(code));
        if (sought.code.empty())
            into.refuse({}, refusal::line_without_code);
        else
            into.take(sought, Unknown::is_created, [&](ArticleLine& changed) {
                return cortanni_to_articoli(record, table, supplier, into.made, changed);
            });
    };
    return each_record(file, width, into, take);
}

OpenCatalogue import_velmandi(const FileSpec& file, ArticleImport& into)
{
    constexpr int headings = 2;
    return each_line(file, headings, into, [&into](std::string_view line) {
        const ListedLine listed(line);
        if (!listed.is_unwanted)
            into.take(sought_by(listed), Unknown::is_created,
                [&](ArticleLine& changed) { return velmandi_to_articoli(listed, into.made, changed); });
        else if (listed.second_code.empty())
            into.refuse(listed.code, refusal::line_without_code);
        else
            into.take({DBMI::by_code, DBMI::MGCD, listed.second_code},
                [&](UnwantedLine& changed) { return velmandi_to_indesiderati(listed, changed); });
    });
}

}
