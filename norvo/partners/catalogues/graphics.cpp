// The catalogue of a supplier of graphics supplies. Articles that are in stock keep their prices.
#include "common/catalogues.h"
#include "common/partners.h"
#include "kt4/base/text.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/session/alerts.h"
#include "norvo/session/firm_settings.h"
#include "norvo/warehouse/article_pricing.h"
#include "rules/stock.h"
#include "rules/stock_value.h"

namespace norvo {

using rules::Dec;

namespace {

// Read from the firm's settings once for each import; the line handler holds its own copy.
// vat_code may be empty, and then articles keep the one they have.
struct Agreed {
    std::string supplier;
    std::string sales_account;
    std::string vat_code;
};

// Twenty-five fields, of which the first three and six behind the sixteenth are about the article.
struct GraphicsLine {
    // The order of the calls is the layout of the file, as each next() cuts one field off the
    // front of the line. Fields 1 to 3 and 17 to 22 are kept; the last three stay unread.
    explicit GraphicsLine(std::string_view line)
    {
        const auto next = [&](std::size_t width) { return next_field_within(line, width); };
        code = next(16);
        suppliers_code = utf8_to_capitals(next(16));
        barcode = barcode_in(next(16));
        // Fields 4 to 16 are read only to get past them, so that description comes from the 17th.
        constexpr int others = 13;
        for (int i = 0; i < others; ++i)
            next(0);
        description = next(40);
        long_description = next(120);
        sale_price = next(16);
        purchase_price = next(16);
        catalogue_price = next(16);
        discount = next(12);
    }

    std::string code, suppliers_code, barcode, description, long_description, sale_price, purchase_price,
        catalogue_price, discount;
};

void put_new_article(const GraphicsLine& listed, const Agreed& agreed, ArticleLine& line)
{
    auto& article = line.card;
    put_usual_values(line);
    article.set(DBMG::MGCD, utf8_to_capitals(listed.code)).set(DBMG::alternative_code, listed.suppliers_code);
    article.set(DBMG::description, listed.description).set(DBMG::receipt_description, listed.description);
    article.set(DBMG::long_description, listed.long_description)
        .set(DBMG::sales_account, agreed.sales_account);
    // Place 0 is the one that the caller looks at for is_his, so a new article gets his purchase
    // price there.
    put_supplier({0, agreed.supplier}, line);
    article[DBMG::supplier[0]].set(DBMG::Supplier::own_code, listed.suppliers_code);
}

Result vespra_grafica_to_articoli(
    const GraphicsLine& listed, const Agreed& agreed, DecimalSigns signs, ArticleLine& line)
{
    auto& article = line.card;
    auto first = article[DBMG::supplier[0]];
    LineReader read(signs);
    if (line.is_new)
        put_new_article(listed, agreed, line);
    // The barcode of an article on file is replaced only where barcode_in finds none in it, and an
    // empty one in the list replaces nothing.
    const bool takes_barcode
        = !listed.barcode.empty() && (line.is_new || barcode_in(article[DBMG::barcode]).empty());
    if (takes_barcode)
        article.set(DBMG::barcode, listed.barcode);
    // Only a stock of exactly 0 lets the prices in: with 3 in stock, or with -2, an article keeps
    // what it has.
    const bool takes_prices = line.is_new || giacenza(rules::stock_on_hand(article)).sign() == 0;
    // A blank first place counts as his, so his terms go there. One that another supplier holds is
    // left alone.
    const bool is_his = first.blank(DBMG::Supplier::party) || first[DBMG::Supplier::party] == agreed.supplier;
    if (takes_prices) {
        article.set(DBMG::sale_price, read.price(listed.sale_price));
        // Orders take the current supplier's discount off it.
        const auto current = article[DBMG::supplier[rules::supplier_in_use(article)]];
        // The supplier in use may stand in another place than the first. If he is someone else,
        // his discount would come off a foreign catalogue price, so the old one stays.
        if (current.blank(DBMG::Supplier::party) || current[DBMG::Supplier::party] == agreed.supplier)
            article.set(DBMG::catalogue_price, read.price(listed.catalogue_price));
        if (is_his) {
            first.set(DBMG::Supplier::price, read.price(listed.purchase_price));
            // Orders take it off the catalogue price, which has to come to his own.
            if (line.is_new || !listed.purchase_price.empty())
                first.set(DBMG::Supplier::discount, read.discount(listed.discount));
        }
        if (!agreed.vat_code.empty())
            article.set(DBMG::vat_code, agreed.vat_code);
    }
    if (is_his && (takes_barcode || takes_prices))
        first.set(DBMG::Supplier::terms_date, today());
    // The reader gathers what it can't read in the prices and the discount, and one look here
    // refuses the line for all of them.
    if (!read.result().ok())
        return read.result();
    // Comes last, when the prices and the VAT code are on the card, and not at all where the old
    // prices stay.
    if (takes_prices)
        SetMgp_ivainc_file(article);
    return 0;
}

}

OpenCatalogue import_vespra_grafica(const FileSpec& file, ArticleImport& into)
{
    FirmSettings agreed("grafica");
    // Both settings are asked for before missing() is looked at, so one message can name both.
    const Agreed values {agreed.needed("fornitore"), agreed.needed("conto_vendite"), catalogue_vat_code()};
    if (!agreed.missing().empty()) {
        into.explain(MGetString(text_id::CTSE, {agreed.missing()}));
        return Result(refusal::firm_setting_missing);
    }
    DecimalSigns signs;
    // A price such as 1.250 doesn't tell by itself whether its point is a decimal sign. All prices
    // are therefore learnt from before the first one is read.
    look_ahead(file, 1, [&](std::string_view line) {
        const GraphicsLine listed(line);
        for (const std::string& price : {listed.sale_price, listed.purchase_price, listed.catalogue_price})
            signs.learn(from_utf8(price));
    });
    // The handler goes out with the result and may run after this function has ended, so it has
    // copies of values and signs. The import behind into has to outlive it.
    return each_line(file, 1, into, [values, signs, &into](std::string_view line) {
        const GraphicsLine listed(line);
        if (listed.code.empty())
            into.refuse({}, refusal::line_without_code);
        else
            into.take(
                {DBMG::by_code, DBMG::MGCD, listed.code}, Unknown::is_created, [&](ArticleLine& changed) {
                    return vespra_grafica_to_articoli(listed, values, signs, changed);
                });
    });
}

}
