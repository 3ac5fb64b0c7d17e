// The spare parts that two makers of computers list: prices of articles that the firm has already.
#include "common/catalogues.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/warehouse/article_pricing.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;

namespace {

// Reads each line of a fixed-column list into a Part and writes its prices onto the article that
// has the part's number as its alternative code. The two entry points differ only in the reader
// that they hand to import_parts, which learns the decimal signs from the listed prices before the
// lines are taken. For each article found, part_to_articoli checks the prices first and only then
// changes the card.
struct Part {
    std::string number;
    std::string description;
    std::string price;
    std::optional<std::string> offer = {};  // none: the list says nothing of offers
    std::string remarks = {};
    std::size_t remarks_width = 0;  // that the list fills; what follows there is the firm's own
};

// Each call takes its columns off the front of the line, so the calls must keep the order of the
// list, and a dropped result skips a column. The offer stays unset here, which makes
// part_to_articoli leave both offer fields alone.
Part next_compaq(std::string_view line)
{
    Part part;
    part.number = next_field_within(line, 16);
    next_field_within(line, 6);
    part.remarks = next_field_within(line, part.remarks_width = 16);
    part.description = next_field_within(line, 40);
    part.price = next_field_within(line, 13);
    return part;
}

Part next_apple(std::string_view line)
{
    Part part;
    part.number = next_field_within(line, 16);
    part.description = next_field_within(line, 40);
    part.price = next_field_within(line, 13);
    part.offer = next_field_within(line, 13);
    next_field_within(line, 2);
    // The width is that of the whole field, so the list replaces all the remarks, even where its
    // own text is shorter.
    part.remarks = next_field_within(line, part.remarks_width = DBMG::remarks.length);
    return part;
}

// Parts are sold so that 30 % of the price remains.
LireEuro sale_price_of(const LireEuro& purchase)
{
    // The share is 0.7000: a purchase price of 7.00 euro divided by it gives 10.00, of which 3.00
    // remains.
    const Dec share = Dec(70).over(Dec(100).widened(4), 4);
    return rules::price_from_euro(
        purchase.euro.over(share.widened(8), rules::settings().euro_price_decimals));
}

void put_remarks(const Part& part, Record<DBMG::Stored>& article)
{
    std::string remarks = from_utf8(article[DBMG::remarks]);
    std::string listed = from_utf8(part.remarks);
    // Blanks fill up the width so that a short remark wipes out a longer one from an earlier list.
    // In a width of 16, three letters are followed by 13 blanks, and the text from the 17th
    // character on stays.
    listed.resize(part.remarks_width, ' ');
    remarks.replace(0, part.remarks_width, listed);
    article.set(DBMG::remarks, to_utf8(remarks));
}

Result part_to_articoli(
    const Part& part, const CatalogueSupplier& supplier, DecimalSigns signs, ArticleLine& line)
{
    auto& article = line.card;
    LineReader read(signs);
    const LireEuro purchase = read.price(part.price);
    const LireEuro offer = read.price(part.offer.value_or(""));
    // One check covers both prices, and it comes before the first change to the card.
    if (!read.result().ok())
        return read.result();
    if (purchase.euro.sign() == 0)
        return refusal::without_price;
    auto slot = article[DBMG::supplier[supplier.place]];
    // Taken before the next statement overwrites it, as the trend compares the two prices.
    const LireEuro before = slot[DBMG::Supplier::price];
    slot.set(DBMG::Supplier::price, purchase);
    put_price_trend(line, before, purchase);
    if (!part.description.empty())
        article.set(DBMG::description, part.description);
    article.set(DBMG::sale_price, sale_price_of(purchase));
    article.set(DBMG::catalogue_price, article[DBMG::sale_price]);
    // The list ends only what it has offered itself: another one is the firm's own.
    const bool is_by_list = in_account_currency(article[DBMG::sale_offer])
        == in_account_currency(sale_price_of(article[DBMG::purchase_offer]));
    // With no offer listed, the sale offer is cleared only if it matches the old purchase offer:
    // 10.00 beside 7.00 is ended, 9.00 beside 7.00 stays. That is why is_by_list is worked out
    // before the purchase offer is overwritten below.
    if (part.offer && (offer != LireEuro() || is_by_list))
        article.set(DBMG::sale_offer, sale_price_of(offer));
    if (part.offer)
        article.set(DBMG::purchase_offer, offer);
    put_remarks(part, article);
    SetMgp_ivainc_file(article);
    return 0;
}

OpenCatalogue import_parts(const FileSpec& file, ArticleImport& into, Part (*next)(std::string_view line))
{
    CatalogueSupplier supplier;
    if (const Result read = read_catalogue_supplier(supplier); !read.ok())
        return read;
    DecimalSigns signs;
    look_ahead(file, 1, [&](std::string_view line) { signs.learn(from_utf8(next(line).price)); });
    // The local values are copied into the callback, which goes into the returned catalogue; into
    // is held by reference and must outlive it.
    return each_line(file, 1, into, [supplier, next, signs, &into](std::string_view line) {
        const Part part = next(line);
        if (!part.number.empty())
            into.take({DBMG::by_alternative_code, DBMG::alternative_code, part.number},
                Unknown::is_passed_over,
                [&](ArticleLine& changed) { return part_to_articoli(part, supplier, signs, changed); });
    });
}

}

OpenCatalogue import_parti_ricambio_compaq(const FileSpec& file, ArticleImport& into)
{
    return import_parts(file, into, next_compaq);
}

OpenCatalogue import_parti_ricambio_apple(const FileSpec& file, ArticleImport& into)
{
    return import_parts(file, into, next_apple);
}

}
