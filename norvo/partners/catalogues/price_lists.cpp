// The price lists of two suppliers.
#include "common/catalogues.h"
#include "database/shared_keys.h"
#include "kt4/base/text.h"
#include "kt4/files/record_text.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/partners/catalogues/terms.h"
#include "norvo/session/paths.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/DBCF.h"
#include "records/TBCT.h"
#include "rules/stock.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <set>

namespace norvo {

using fixed::Column;
using fixed::letters;
using rules::Dec;
using rules::LireEuro;

namespace {

constexpr std::string_view no_producer = "000";  // that automatic codes begin with

// ---- The first one's: a table says discount and mark-up of each of his categories

struct Terms {
    // Both are kept as the text that goes into the card. An empty markup stands for 0 in the table
    // and leaves the article's mark-up alone.
    std::string discount;
    std::string markup;
};
using TermsTable = std::map<std::string, Terms>;

// From 100 on a percentage has a mark of its own: it is none of a hundred.
std::string markup_text(const Dec& percentage)
{
    // So 35 stays "35", while 100 becomes "*100".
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
        // All three figures have to be readable, although only two are kept: "A01,35,20,0" gives
        // A01 a discount of 35 and a mark-up of 20. The last one is checked and dropped.
        bool sound = !category.empty();
        Dec numbers[3];
        for (Dec& number : numbers) {
            const auto read = figure_in(next_field(rest, ','), 0);
            sound = sound && read;
            number = read.value_or(Dec());
        }
        // An unsound line is noted with its number and the rest of the table still counts.
        // try_emplace leaves the first entry of a category as it is.
        if (sound)
            table.try_emplace(
                category, Terms {numbers[0].text(), numbers[1].sign() == 0 ? "" : markup_text(numbers[1])});
        else
            into.note(MGetString(text_id::CTTA, {std::to_string(lines.number())}));
    }
    // Any failure to read the table becomes the one refusal. An empty table passes, but then each
    // line of the list is refused for its category.
    return lines.result().ok() ? Result(0) : Result(refusal::no_category_table);
}

// The columns follow one another without a gap: 9 + 35 + 2 + 9 + 3 + 5 = 63. Who changes one has
// to move those behind it and the width; the assertion below checks them when compiling.
constexpr std::size_t width = 63;
constexpr Column code = letters(0, 9), description = letters(9, 35), unit = letters(44, 2),
                 price = letters(46, 9), category = letters(55, 3), minimum = letters(58, 5);
static_assert(fixed::well_formed({code, description, unit, price, category, minimum}, width));

// Fills the card first, then gives it its code, and reckons the prices last, from the supplier's
// discount and the catalogue price that are on it by then.
Result cortanni_to_articoli(const fixed::Fields& record, const TermsTable& table,
    const CatalogueSupplier& supplier, NewCards& made, ArticleLine& line)
{
    auto& article = line.card;
    article.set(DBMG::description, record.text(description));  // the report names what is refused, too
    const auto terms = table.find(record.text(category));
    if (terms == table.end())
        return refusal::category_not_in_table;
    LineReader read;
    put_usual_values(line);
    put_supplier(supplier, line);
    article.set(DBMG::receipt_description, record.text(description));
    put_unit(record.text(unit), line);
    article.set(DBMG::remarks, terms->first);
    article.set(DBMG::minimum_purchase, read.quantity(record.text(minimum)));
    article.set(DBMG::catalogue_price, read.price(record.text(price)));
    // Unreadable figures end the line here, before a code is sought or a price reckoned.
    if (!read.result().ok())
        return read.result();
    if (!terms->second.markup.empty())
        article.set(DBMG::markup, terms->second.markup);
    const std::string suppliers = utf8_to_capitals(record.text(code));
    const auto slot = DBMG::supplier[supplier.place];
    // Taken now because calc_all_prices_file may change it, and put_price_trend needs the price
    // from before and after.
    const LireEuro before = article[slot][DBMG::Supplier::price];
    article[slot].set(DBMG::Supplier::discount, terms->second.discount);
    article[slot].set(DBMG::Supplier::own_code, suppliers);
    if (const Result named = put_suppliers_code(line, suppliers, no_producer, made); !named.ok())
        return named;
    // The outcome is held back until the trend has been put, and then decides whether the line is
    // taken.
    const Result priced = calc_all_prices_file(article, line.before, rules::PricesFrom::purchase);
    put_price_trend(line, before, article[slot][DBMG::Supplier::price]);
    return priced;
}

// ---- The second one's: it has all that a card has, also of articles that nobody wants

struct ListedLine {
    // The order of the calls is the order of the fields in the file. Supplier's code, category,
    // producer and supplier are put into capitals here, so that later comparisons needn't do it
    // for the list's side.
    explicit ListedLine(std::string_view line)
    {
        const auto next = [&](std::size_t width) { return next_field_within(line, width); };
        code = next(16);
        second_code = utf8_to_capitals(next(16));
        barcode = barcode_in(next(16));
        short_description = next(40);
        description = next(40);
        // The short description steps in for an empty one, since articles are also told apart by
        // this name.
        if (description.empty())
            description = short_description;
        long_description = next(120);
        unit = next(4);
        category = utf8_to_capitals(next(6));
        price = next(64);
        discount = next(12);
        producer = utf8_to_capitals(next(6));
        supplier = utf8_to_capitals(next(6));
        // Only a "1" makes the article unwanted; an empty field or anything else leaves it wanted.
        is_unwanted = next(1) == "1";
        lock = next(1);
    }

    std::string code, second_code, barcode, short_description, description, long_description, unit, category,
        price, discount, producer, supplier, lock;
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
    // Remarks of "=fragile" on an article that we have keep both its description and the mark, so
    // a list can't lift the lock.
    if (line.is_new || !remarks.starts_with(description_lock)) {
        article.set(DBMG::description, listed.description);
        // An earlier mark is replaced, not added to: with the lock "=", "*fragile" and "fragile"
        // both become "=fragile".
        if (!listed.lock.empty())
            article.set(DBMG::remarks, listed.lock + remarks.substr(begins_with_mark(remarks) ? 1 : 0));
    }
    // Copied from the card, not from the list, so that a locked description is on the receipt as
    // well.
    article.set(DBMG::receipt_description, article[DBMG::description]);
}

// What a purchase becomes on the list: a percentage of what the firm reckons its mark-ups on.
std::string markup_of(const LireEuro& purchase, const LireEuro& sale)
{
    // Without a purchase price there is nothing to divide by, and without a sale price no mark-up
    // to speak of; the text is then empty.
    if (purchase.euro.sign() == 0 || sale.euro.sign() == 0)
        return {};
    if (!rules::settings().markup_on_cost)
        return markup_text(rules::margin(purchase.euro, sale.euro));
    // A purchase at 4 and a sale at 10 give 2.5, less 1 is 1.5, times 100 is 150. That is over
    // 100, so markup_text puts its star before it.
    return markup_text((sale.euro.over(purchase.euro.widened(4), 2) - Dec(1)).times(100, 2));
}

// Where the article has him already; else he becomes its first one.
const auto& place_of(const std::string& supplier, RecordView<DBMG::Stored> article)
{
    // An empty supplier matches no place, not even a blank one. Without a match the first place is
    // answered even if another supplier holds it, and velmandi_to_articoli then frees it before
    // writing.
    const auto* const place = std::ranges::find_if(DBMG::supplier, [&](const auto& one) {
        return !supplier.empty() && article[one][DBMG::Supplier::party] == supplier;
    });
    return place == DBMG::supplier.end() ? DBMG::supplier[0] : *place;
}

// The supplier has to be on the card already, because place_of finds his place by his name.
Result put_listed_prices(const ListedLine& listed, bool list_has_discounts, ArticleLine& line)
{
    auto& article = line.card;
    LineReader read;
    const LireEuro price = read.price(listed.price);
    const std::string listed_discount = read.discount(listed.discount);
    if (!read.result().ok())
        return read.result();
    auto his = article[place_of(listed.supplier, article)];
    const LireEuro before = his[DBMG::Supplier::price];
    // A zero price on an article that we have changes none of its prices, and the trend is given
    // the same price twice. A new article goes on and gets the zero.
    if (!line.is_new && price == LireEuro()) {  // on request
        put_price_trend(line, before, before);
        return 0;
    }
    // If no wanted line of the list has a discount, the list says nothing about discounts and the
    // card's stays. If one has, an empty discount here is written as well.
    if (line.is_new || list_has_discounts)
        his.set(DBMG::Supplier::discount, listed_discount);
    // Read back from the card, since it may be the one kept there and not the list's.
    const std::string discount = his[DBMG::Supplier::discount];
    // An article that is priced by weight keeps its purchase price, whatever the list says.
    if (!article[DBMG::priced_by_weight])
        his.set(DBMG::Supplier::price, rules::discounted_price(price, discount));
    // Looked up after his price is put, so that the mark-up below is reckoned on the new price
    // where he is the supplier in use.
    const auto current = article[DBMG::supplier[rules::supplier_in_use(article)]];
    // Orders take the current supplier's discount off it.
    if (line.is_new || his[DBMG::Supplier::party] == current[DBMG::Supplier::party])
        article.set(DBMG::catalogue_price, price);
    article.set(DBMG::sale_price, price);
    article.set(DBMG::markup, markup_of(current[DBMG::Supplier::price], price));
    put_price_trend(line, before, his[DBMG::Supplier::price]);
    SetMgp_ivainc_file(article);
    return 0;
}

std::string reference_of(const std::string& producer)
{
    // A producer who isn't found, or has no reference, gives "000".
    const auto card = find_record(DBCF::by_code(producer));
    return card && !card.blank(DBCF::CFRI) ? card[DBCF::CFRI] : std::string(no_producer);
}

// ---- Which article a line of it is about
//
// That with the firm's own code, where we had it before the list came. Else only one of the list's supplier,
// or of nobody's with the barcode: by the barcode, or by his code together with the name; without his code,
// by the name alone. Each is one line's: two goods of a list are two articles, though they share his code.

enum class Likeness { none, code_alone, by_name, by_barcode, by_code_and_barcode };

// His codes for it: the alternative one, and that beside his name.
std::array<std::string, 2> codes_of(const ListedLine& listed, RecordView<DBMG::Stored> article)
{
    // The second one is put into capitals because people type it; the list's codes are in capitals
    // since they were read.
    return {article[DBMG::alternative_code],
        utf8_to_capitals(article[place_of(listed.supplier, article)][DBMG::Supplier::own_code])};
}

bool has_code_of(const ListedLine& listed, RecordView<DBMG::Stored> article)
{
    // Without the first condition a line without a code would match an article whose codes are
    // blank.
    return !listed.second_code.empty()
        && std::ranges::count(codes_of(listed, article), listed.second_code) > 0;
}

// Of goods that have his code in common. Alone it tells only where it stands for nothing else.
Likeness likeness(const ListedLine& listed, const Record<DBMG::Stored>& article)
{
    const std::string barcode = article[DBMG::barcode];
    const bool has_name = listed.description == article[DBMG::description];
    // If either side lacks a barcode, only the name can tell more than the code does.
    if (listed.barcode.empty() || barcode.empty())
        return has_name ? Likeness::by_name : Likeness::code_alone;
    if (listed.barcode == barcode)
        return has_code_of(listed, article) ? Likeness::by_code_and_barcode : Likeness::by_barcode;
    // The barcodes differ here. The same name then still leaves code_alone, which article_of
    // accepts for a single candidate only; another name rules the article out.
    return has_name ? Likeness::code_alone : Likeness::none;
}

// A list that names no supplier has left his articles without one, until somebody names him there.
bool may_be_from(const ListedLine& listed, const Record<DBMG::Stored>& article, Likeness alike)
{
    using namespace DBMG::Supplier;
    // This leans on the order of Likeness, where the two values with a barcode come last.
    if (alike >= Likeness::by_barcode && article[DBMG::supplier[0]].blank(party))
        return true;
    // For a list with a supplier, his name in any place is enough. Without one, a place has to
    // hold a code, and either nobody's name or an article with the same description.
    return std::ranges::any_of(DBMG::supplier, [&](const auto& place) {
        const auto supplier = article[place];
        return listed.supplier.empty() ? !supplier.blank(own_code)
                && (supplier.blank(party) || listed.description == article[DBMG::description])
                                       : supplier[party] == listed.supplier;
    });
}

// What a list has as a whole, read before its first line is taken.
class WholeList {
public:
    // Unwanted lines teach the decimal signs too, but leave no other trace, so they don't count
    // when goods with the same code are told apart.
    void read_ahead(const ListedLine& listed)
    {
        signs.learn(from_utf8(listed.price));
        if (listed.is_unwanted)
            return;
        // Makes an empty entry, so that the number of entries under a code tells how many
        // different goods share it before any article is taken.
        articles[listed.second_code][mark_of(listed)];
        has_discounts |= !listed.discount.empty();
        // Asked before the import writes anything. A code that an article gets during the run is
        // therefore not mistaken for one that the firm had before.
        if (!listed.code.empty() && has_record(as_on_file(DBMG::by_code, listed.code)))
            ours.insert(listed.code);
    }

    // People type his code beside his name, where no key leads.
    void read_typed_codes()
    {
        // Needs the whole list read ahead, as only codes that occur in it are kept. Codes that
        // equal the article's own or its alternative one are passed over: a key finds those
        // already.
        look_at_articles([&](const auto& article) {
            for (const auto& place : DBMG::supplier) {
                const std::string code = utf8_to_capitals(article[place][DBMG::Supplier::own_code]);
                if (!code.empty() && articles.contains(code) && code != article[DBMG::MGCD]
                    && code != article[DBMG::alternative_code])
                    typed_codes[{article[place][DBMG::Supplier::party], code}].insert(article[DBMG::MGCD]);
            }
        });
    }

    Sought<DBMG::Stored> sought_by(const ListedLine& listed)
    {
        // An empty code means that no article fits, and the import then creates one.
        return {DBMG::by_code, DBMG::MGCD, ours.contains(listed.code) ? listed.code : article_of(listed)};
    }

    void take(const ListedLine& listed, const std::string& article)  // empty: it was refused
    {
        if (article.empty())
            return;
        // A later line with the same code and mark comes back to this article, while taken keeps
        // it from lines about other goods.
        articles[listed.second_code][mark_of(listed)] = article;
        taken.insert(article);
    }

    bool has_discounts = false;
    DecimalSigns signs;  // of its prices

private:
    static const std::string& mark_of(const ListedLine& listed)
    {
        // Two lines with one code but different barcodes are two goods. Without barcodes, their
        // descriptions have to differ for that.
        return listed.barcode.empty() ? listed.description : listed.barcode;
    }

    std::string article_of(const ListedLine& listed)
    {
        auto& of_code = articles[listed.second_code];
        // The entry is there since read_ahead, so this lookup doesn't change the count that
        // is_alone relies on.
        if (const std::string& earlier = of_code[mark_of(listed)]; !earlier.empty())
            return earlier;
        // Deleted articles are kept apart so that they are only turned to when none in use will
        // do. An article met by several keys is held once, as its likeness is the same each time.
        std::map<std::string, Likeness> in_use, deleted;
        const auto look_at = [&](const auto& key) {
            for (const auto& article : scan(key))
                if (const Likeness alike = likeness(listed, article); may_be_from(listed, article, alike)
                    && !taken.contains(article[DBMG::MGCD]) && !is_of_another_line(listed, article))
                    (article[any_card::deleted] ? deleted : in_use).emplace(article[DBMG::MGCD], alike);
        };
        const bool has_code = !listed.second_code.empty();
        if (has_code) {
            look_at(DBMG::by_alternative_code(listed.second_code));
            for (const std::string& article : typed_codes[{listed.supplier, listed.second_code}])
                look_at(DBMG::by_code(article));
        }
        // Looked for besides the code, not instead of it, since the article may be on file with
        // the barcode and without his code.
        if (!listed.barcode.empty())
            look_at(DBMG::by_barcode(listed.barcode));
        if (!has_code && !listed.description.empty())
            look_at(DBMG::by_description(listed.description));
        for (const auto& his : {in_use, deleted}) {
            // The code alone is enough if the list has it for one article only and there is one
            // candidate. If two goods share "A1", a candidate with nothing but "A1" in common is
            // passed over, and at least the name has to agree.
            const bool is_alone = has_code && of_code.size() == 1 && his.size() == 1;
            // Of equals the first is taken, which is the lowest article code, as the map is in
            // that order.
            const auto best = std::ranges::max_element(his, {}, [](const auto& one) { return one.second; });
            if (best != his.end() && best->second >= (is_alone ? Likeness::code_alone : Likeness::by_name))
                return best->first;
        }
        return {};
    }

    // A box may have the barcode of what is in it.
    bool is_of_another_line(const ListedLine& listed, RecordView<DBMG::Stored> article) const
    {
        // An article is left to another line if one of its codes is on the list and neither is
        // this line's.
        return !has_code_of(listed, article)
            && std::ranges::any_of(codes_of(listed, article),
                [&](const std::string& code) { return !code.empty() && articles.contains(code); });
    }

    // By his code, and what tells apart goods that share one. Empty until a line has taken it.
    std::map<std::string, std::map<std::string, std::string>> articles;
    std::set<std::string> taken;
    std::set<std::string> ours;
    std::map<std::pair<std::string, std::string>, std::set<std::string>> typed_codes;  // of a supplier
};

// Another one keeps his terms in a free place.
void free_first_place(RecordRef<DBMG::Stored> article)
{
    // Clearing the whole place keeps the old supplier's price, discount and code from passing to
    // the new one. If no place is free, his terms aren't kept.
    auto first = article[DBMG::supplier[0]];
    const auto* const free = std::ranges::find_if(
        DBMG::supplier, [&](const auto& place) { return article[place].blank(DBMG::Supplier::party); });
    if (free != DBMG::supplier.end())
        article[*free].assign(first);
    first.assign(Record<DBMG::Supplier::Stored>());
}

Result velmandi_to_articoli(
    const ListedLine& listed, bool list_has_discounts, NewCards& made, ArticleLine& line)
{
    auto& article = line.card;
    // Refers to the place on the card, not to a copy, so it still leads there after
    // free_first_place has cleared it.
    auto his = article[place_of(listed.supplier, article)];
    if (!line.is_new && !listed.supplier.empty() && !his.blank(DBMG::Supplier::party)
        && his[DBMG::Supplier::party] != listed.supplier)
        free_first_place(article);
    // Where the line is empty the firm may have given the article its own.
    const auto put = [&](auto&& record, const auto& field, const std::string& text) {
        // An article that we have keeps its value where the line has none; a new one takes the
        // empty text too.
        if (line.is_new || !text.empty())
            record.set(field, text);
    };
    // Where his code stands beside his name, another one there is the shop's own.
    const auto [alternative, his_code] = codes_of(listed, article);
    // If the list says X1, X1 stands beside his name and the alternative code is SHOP7, then SHOP7
    // stays.
    const bool has_own_code = !listed.second_code.empty() && his_code == listed.second_code
        && !alternative.empty() && alternative != his_code;
    if (!has_own_code)
        put(article, DBMG::alternative_code, listed.second_code);
    put(article, DBMG::barcode, listed.barcode);
    put(article, DBMG::long_description, listed.long_description);
    put(article, DBMG::category, listed.category);
    put(article, DBMG::producer, listed.producer);
    // put_listed_prices looks for his place by this name, so it has to be there before the prices
    // are put.
    put(his, DBMG::Supplier::party, listed.supplier);
    put_description(listed, line);
    put_unit(listed.unit, line);
    if (line.is_new) {
        // A category that isn't on file gives no accounts, and the article is made all the same.
        if (const auto category = find_record(TBCT::by_code(listed.category)))
            put_accounts(terms_of(category), article);
        // The category goes on the card above because the new code is sought with it.
        if (const Result named = made.orvo_upd_default_mgcode_da_qg(article, reference_of(listed.producer));
            !named.ok())
            return named;
    }
    // Needs the article's code, so a new one gets it first. A line without his code, or one that
    // names ours, has our code put beside his name: "ab12" in the list matches AB12 on the card.
    const bool he_knows_ours = listed.second_code.empty()
        || (!has_own_code && utf8_to_capitals(listed.code) == article[DBMG::MGCD]);
    his.set(DBMG::Supplier::own_code, he_knows_ours ? article[DBMG::MGCD] : listed.second_code);
    his.set(DBMG::Supplier::terms_date, today());
    if (article.blank(DBMG::vat_code))
        article.set(DBMG::vat_code, catalogue_vat_code());
    // Unlike the VAT code above, these are set anew on articles that the firm has already.
    article.set(DBMG::minimum_purchase, Dec(1)).set(DBMG::minimum_sale, Dec(1)).set(DBMG::parcels, 1);
    article.set(DBMG::has_labels, false).set(DBMG::is_fiscal, true);
    article.set(DBMG::kept_in_stock, true).set(DBMG::in_price_lists, true);
    if (line.is_new) {
        // Only a new article starts with these; stock limits that the firm has set stay when the
        // list comes again.
        article.set(DBMG::minimum_stock, Dec()).set(DBMG::maximum_stock, Dec());
        if (article.blank(DBMG::conversion))
            article.set(DBMG::conversion, Dec(1));
    }
    return put_listed_prices(listed, list_has_discounts, line);
}

// Unwanted articles go to records of their own, where no stock, code or sale price is worked out.
// They are found by the supplier's code, which also serves as their own.
Result velmandi_to_indesiderati(const ListedLine& listed, UnwantedLine& line)
{
    LineReader read;
    const LireEuro price = read.price(listed.price);
    auto& article = line.card;
    if (line.is_new)
        article.set(DBMI::MGCD, utf8_to_capitals(listed.second_code));
    article.set(DBMI::suppliers_code, article[DBMI::MGCD]);
    article.set(DBMI::alternative_code, listed.barcode).set(DBMI::description, listed.description);
    article.set(DBMI::long_description, listed.long_description)
        .set(DBMI::unit, utf8_to_capitals(listed.unit));
    article.set(DBMI::category, listed.category).set(DBMI::producer, listed.producer);
    article.set(DBMI::supplier, listed.supplier).set(DBMI::discount, read.discount(listed.discount));
    article.set(DBMI::catalogue_price, price).set(DBMI::updated, today());
    // Takes the discount back from the card, so it has to come after the line that sets it.
    article.set(DBMI::purchase_price, rules::discounted_price(price, article[DBMI::discount]));
    if (article.blank(DBMI::vat_code))
        article.set(DBMI::vat_code, catalogue_vat_code());
    // What couldn't be read in the price or the discount comes out here, when the card is filled,
    // and refuses the line.
    return read.result();
}

}

OpenCatalogue import_cortanni(const FileSpec& file, ArticleImport& into)
{
    CatalogueSupplier supplier;
    // The supplier and then the table have to be there before the list is opened; a failure of
    // either ends the import without a line taken.
    if (const Result read = read_catalogue_supplier(supplier); !read.ok())
        return read;
    TermsTable table;
    if (const Result read = load_toklistfrassoli(table, into); !read.ok())
        return read;
    // The handler owns the table and its copies, since it may run when this function has ended.
    // Articles that the firm coded itself are read once, here, and not for each line.
    const auto take = [table = std::move(table), supplier, ours = read_coded_by_us(supplier), &into](
                          const fixed::Fields& record) {
        // Sought by the supplier's code first; or_coded_by_us then gets the chance to lead to an
        // article with the firm's own code.
        const auto sought = sought_by_suppliers_code(record.text(code));
        if (sought.code.empty())
            into.refuse({}, refusal::line_without_code);
        else
            into.take(or_coded_by_us(sought, ours), Unknown::is_created, [&](ArticleLine& changed) {
                return cortanni_to_articoli(record, table, supplier, into.made, changed);
            });
    };
    return each_record(file, width, into, take);
}

OpenCatalogue import_velmandi(const FileSpec& file, ArticleImport& into)
{
    constexpr int headings = 2;
    // Shared, because the handler outlives this function and changes the list's memory from line
    // to line.
    const auto list = std::make_shared<WholeList>();
    // Order matters: the whole list is read ahead, then the typed codes are matched against it,
    // and only then is the first line taken.
    look_ahead(file, headings, [&](std::string_view line) { list->read_ahead(ListedLine(line)); });
    list->read_typed_codes();
    return each_line(file, headings, into, [list, &into](std::string_view line) {
        ListedLine listed(line);
        // The price is rewritten with the signs learnt from the whole list, before wanted and
        // unwanted lines part. A price that can't be made plain refuses the line, under the list's
        // own code or else the supplier's.
        if (const Result plain = make_plain(listed.price, list->signs); !plain.ok())
            return into.refuse(listed.code.empty() ? listed.second_code : listed.code, plain.code);
        // The article is sought before the import takes the line, and the code that comes back,
        // empty after a refusal, is what the list remembers for later lines.
        if (!listed.is_unwanted)
            list->take(
                listed, into.take(list->sought_by(listed), Unknown::is_created, [&](ArticleLine& changed) {
                    return velmandi_to_articoli(listed, list->has_discounts, into.made, changed);
                }));
        else if (listed.second_code.empty())
            into.refuse(listed.code, refusal::line_without_code);
        else
            into.take({DBMI::by_code, DBMI::MGCD, listed.second_code},
                [&](UnwantedLine& changed) { return velmandi_to_indesiderati(listed, changed); });
    });
}

}
