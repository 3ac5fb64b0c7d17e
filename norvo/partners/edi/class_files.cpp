/*
 * Turns a customer's discount class into one of two EDI messages, a stock report or a product
 * master. Both exports start with read_class, which gathers settings, customer and articles in a
 * ClassData, and then give edi::put a function that builds the message once a number is known. The
 * stock report uses the number that put hands over. The product master takes its number from a
 * count on the customer's card, and reads its articles' data before that count goes up. Each
 * article's line is added together with words that name its row.
 */
#include "norvo/partners/edi/class_files.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/partners/edi/customer_table.h"
#include "norvo/partners/edi/levies.h"
#include "norvo/partners/edi/message.h"
#include "norvo/partners/edi/parties.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBRL.h"
#include "records/TBAI.h"
#include "records/TBUT.h"

namespace norvo::edi {

using DiscountClass = WholeCard<DBCS::Stored, DBRL::Stored>;
using rules::Dec;

namespace report {  // The stock report's LIN
constexpr std::size_t length = 227;
constexpr Column number = digits(3, 6);
constexpr Column barcode = letters(9, 16);
constexpr Column barcode_kind = letters(44, 2);
constexpr Column our_code = letters(47, 16);
constexpr Column their_code = letters(82, 16);
constexpr Column text = letters(117, 40);  // its end goes under the count
constexpr Column count = quantity(152);
constexpr Column count_unit = letters(167, 3);
constexpr Column expected = quantity(170);
constexpr Column expected_unit = letters(185, 3);
constexpr Column ordered = quantity(188);
constexpr Column ordered_unit = letters(206, 3);
constexpr Column price = quantity(209);
constexpr Column currency = letters(224, 3);
// Checked in two lists because the columns overlap: the text runs from 117 to 156 and the count
// begins at 152. In one list the two would collide.
static_assert(well_formed({tag, number, barcode, barcode_kind, our_code, their_code, text}, length));
static_assert(well_formed(
    {count, count_unit, expected, expected_unit, ordered, ordered_unit, price, currency}, length));
}

namespace master {  // The product master's LIA
constexpr std::size_t length = 630;
constexpr Column barcode = letters(3, 16);
constexpr Column barcode_kind = letters(38, 2);
constexpr Column our_code = letters(76, 16);
constexpr Column other_code = letters(111, 16);
constexpr Column service_code = letters(146, 16);
constexpr Column text = letters(201, 35);
constexpr Column least_sale = quantity(281);
constexpr Column least_sale_unit = letters(296, 3);
constexpr Column most_stock = cut(digits(299, 5));
constexpr Column price = quantity(304);
constexpr Column price_kind = letters(319, 3);
constexpr Column currency = letters(322, 3);
constexpr Column price_unit = letters(325, 3);
constexpr Column counted = letters(368, 1);
constexpr Column model = letters(370, 16);
constexpr Column producer = letters(405, 35);
constexpr Column vat_rate = rate(440);
constexpr Column vat_category = letters(447, 3);
constexpr Column width = quantity(450);
constexpr Column height = quantity(465);
constexpr Column depth = quantity(480);
constexpr Column size_unit = letters(540, 3);
constexpr Column weight = cut(digits(543, 8, 3));
constexpr Column weight_unit = letters(559, 3);
constexpr Column is_variant = letters(614, 1);
constexpr Column variants = letters(615, 7);
constexpr Column has_levy = letters(622, 1);
// Ends with the record, 623 + 7 = 630.
constexpr Column levy = cut(digits(623, 7, 3));
static_assert(well_formed(
    {tag, barcode, barcode_kind, our_code, other_code, service_code, text, least_sale, least_sale_unit,
        most_stock, price, price_kind, currency, price_unit, counted, model, producer, vat_rate, vat_category,
        width, height, depth, size_unit, weight, weight_unit, is_variant, variants, has_levy, levy},
    length));
}

namespace moment {  // DTM
constexpr std::size_t length = 27;
constexpr Column date = day(15);
}

namespace counted {  // CNT
constexpr std::size_t length = 18;
// Fifteen places, three of them decimals, up to the record's end at 18.
constexpr Column rows = digits(3, 15, 3);
}

namespace {

struct ClassRow {
    // Names the row in messages, as in "Riga 3, articolo TAZ".
    std::string about;
    Record<DBMG::Stored> article;
    // In euro and without the levy; each message decides for itself whether to add it.
    Dec price;
    // In euro, zero for an article without one.
    Dec levy;
};

// All that both files are made of.
struct ClassData {
    EdiSettings settings;
    // Found for certain once read_class has succeeded; before that it may be empty.
    Found<DBCF::Stored> customer;
    std::vector<ClassRow> rows;
};

}

// Rows that speak of a producer or a category name no article: they stay out.
static Result read_class(std::int32_t number, EdiFile file, ClassData& data, SentFile& sent)
{
    // Watches the readings of the whole function. levies_of gives back only a list, which cannot
    // tell a failed reading from an article without levies, so the watch is asked at the end.
    const database::AnswerWatch answers;
    DiscountClass discounts;
    if (const Result read = read_card(number, discounts); !read.ok())
        return read;
    const std::string code = discounts.head[DBCS::CScf];
    data.settings = ediel_settings(code, file);
    // Before the customer is looked up: with incomplete settings there is no need to read on.
    if (const Result agreed = check_agreed(data.settings, sent); !agreed.ok())
        return agreed;
    data.customer = find_record(DBCF::by_code(code));
    // A customer who does not exist gets a refusal of his own; a failed reading keeps the
    // database's result.
    if (!data.customer)
        return data.customer.missing() ? Result(refusal::no_such_customer) : data.customer.result;
    for (std::size_t i = 0; i < discounts.rows.size(); ++i) {
        const auto& row = discounts.rows[i];
        if (row.blank(DBRL::RLar))
            continue;
        // Numbered by the place in the class, skipped rows included: if the first row names a
        // producer, the article after it is row 2, as the user sees it on the card.
        const std::string about
            = MGetString(text_id::EDRA, {std::to_string(i + 1), std::string(row[DBRL::RLar])});
        const auto article = find_record(DBMG::by_code(row[DBRL::RLar]));
        // One unknown article stops the whole file, and sent.at says which row it was.
        if (!article) {
            sent.at = about;
            return article.missing() ? Result(refusal::not_in_archive) : article.result;
        }
        if (row.blank(DBRL::RLpz))
            sent.left_out.push_back(
                MGetString(text_id::EDNP, {std::to_string(i + 1), std::string(row[DBRL::RLar])}));
        // Of several levies only the first counts.
        const std::vector<Levy> levies = levies_of(article);
        data.rows.push_back(
            {about, article, row[DBRL::RLpz].euro, levies.empty() ? Dec() : levies.front().price.euro});
    }
    return answers.result();
}

static Line numbered_head(const ClassData& data, std::size_t length, std::string_view name,
    const std::string& recipient, std::int32_t number)
{
    // The head's own place and width, but taken as digits, so that the counter is written as a
    // number.
    return message_head(name, data.settings.sender, recipient, today(), length)
        .put(digits(head::number.place, head::number.width), std::to_string(number));
}

// ---- The stock report

static Message stock_report(const ClassData& data, std::int32_t number)
{
    Message message;
    message.add(numbered_head(data, 171, "INVRPF", data.settings.online_retailer, number));
    // Ids run one ahead of the session's number: company 0 has record 1.
    const auto company = record_by_id<TBUT::Stored>(zrt_udp.company + 1);
    message.add(our_record(data.settings, 564).put(party::vat_number, "IT" + company[TBUT::UTpi]));
    // The buyer comes from the settings, the customer in the next record from his card; each code
    // goes with the kind that tells whose numbering it is.
    message.add(record("NAB", party::length)
                    .put(party::code, data.settings.online_buyer)
                    .put(party::code_kind, "14"));
    message.add(
        record("NAD", party::length).put(party::code, data.customer[DBCF::CFCA]).put(party::code_kind, "92"));
    message.add(record("DTM", moment::length).put_day(moment::date, today()));
    // Counts the lines written, not the rows of the class, so the numbers have no gaps. After the
    // loop it is also the total for CNT, 0 if there were no articles.
    int place = 0;
    for (const ClassRow& row : data.rows) {
        // Serves as our code and as theirs too.
        const std::string barcode = row.article[DBMG::barcode];
        // The order of the puts matters: the text reaches into the first five places of the count,
        // so the count has to be written after it. The count is a fixed 1 and the other two
        // quantities are zero; the price includes the levy.
        message.add(record("LIN", report::length)
                        .put(report::number, ++place)
                        .put(report::barcode, barcode)
                        .put(report::barcode_kind, "EN")
                        .put(report::our_code, barcode)
                        .put(report::their_code, barcode)
                        .put(report::text, row.article[DBMG::description])
                        .put(report::count, 1)
                        .put(report::count_unit, "PCE")
                        .put(report::expected, Dec())
                        .put(report::expected_unit, "PCE")
                        .put(report::ordered, Dec())
                        .put(report::ordered_unit, "PCE")
                        .put(report::price, row.price + row.levy)
                        .put(report::currency, "EUR"),
            row.about);
    }
    message.add(record("CNT", counted::length).put(counted::rows, place));
    return message;
}

// ---- The product master

static Line product(const ClassRow& row, const Dec& price)
{
    const auto& article = row.article;
    const std::string vat_code = article[DBMG::vat_code];
    // Tells "Y" from "N" in the record; the amount is written in either case.
    const bool has_levy = row.levy.sign() != 0;
    // The price comes from the caller, who knows the customer's wishes. The levy has a column of
    // its own and is given there even when the price already includes it. Producer and VAT rate
    // are read here without a look at the result, so whoever calls this must watch the database's
    // answers.
    return record("LIA", master::length)
        .put(master::barcode, article[DBMG::barcode])
        .put(master::barcode_kind, "EN")
        .put(master::our_code, article[DBMG::MGCD])
        .put(master::other_code, article[DBMG::alternative_code])
        .put(master::service_code, article[DBMG::service_code])
        .put(master::text, article[DBMG::description])
        .put(master::least_sale, article[DBMG::minimum_sale])
        .put(master::least_sale_unit, "PCE")
        .put(master::most_stock, article[DBMG::maximum_stock])
        .put(master::price, price)
        .put(master::price_kind, "AAB")
        .put(master::currency, "EUR")
        .put(master::price_unit, "PCE")
        .put(master::counted, "1")
        .put(master::model, article[DBMG::alternative_code])
        .put(master::producer, find_record(DBCF::by_code(article[DBMG::producer]))[DBCF::CFDE])
        .put(master::vat_rate, find_record(TBAI::by_code(vat_code))[TBAI::rate])
        .put(master::vat_category, why_untaxed(vat_code))
        .put(master::width, article[DBMG::width])
        .put(master::height, article[DBMG::height])
        .put(master::depth, article[DBMG::depth])
        .put(master::size_unit, "CMT")
        .put(master::weight, article[DBMG::weight])
        .put(master::weight_unit, "KGM")
        .put(master::is_variant, "N")
        .put(master::variants, "0000000")
        .put(master::has_levy, has_levy ? "Y" : "N")
        .put(master::levy, row.levy);
}

static std::vector<Line> products_of(const ClassData& data)
{
    const CustomerTable wishes = read_customer_table("ANPROD-CONFIG.TXT");
    // Looked for in capitals, so the table's keys must be in capitals as well.
    const auto wish = wishes.find(utf8_to_capitals(data.customer[DBCF::CFCD]));
    // The first mark hides prices, the second adds the levy. A customer who is not in the table
    // gets prices without it.
    const bool hides_prices = wish != wishes.end() && is_yes(wish->second, 0);
    const bool adds_levy = wish != wishes.end() && is_yes(wish->second, 1);
    std::vector<Line> products;
    // Hiding goes first, even if both marks are set. With a price of 10.00 and a levy of 0.50 the
    // line shows 0, else 10.50 if the levy is added, else 10.00.
    for (const ClassRow& row : data.rows)
        products.push_back(product(row, hides_prices ? Dec() : adds_levy ? row.price + row.levy : row.price));
    return products;
}

static Message product_master(const ClassData& data, const std::vector<Line>& products, std::int32_t number)
{
    Message message;
    message.add(numbered_head(data, 174, "ANPROD", data.customer[DBCF::CFRI], number));
    message.add(our_record(data.settings, 219));
    // products_of makes one line for each row in the same order, so one index serves both lists.
    // Leaving out a product there would give the others the wrong row's name.
    for (std::size_t i = 0; i < products.size(); ++i)
        message.add(products[i], data.rows[i].about);
    return message;
}

static Result sent_as(const Message& message, SentFile& sent, std::string& text)
{
    // The text is handed over in any case; whether it may be used is told by the result, which
    // also gets sent to report in.
    text = message.text();
    return message.result(sent);
}

}

Result export_classe_di_sconto(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"INVRPF", "INVRPT-PATH.TXT", SYST::exported_stock};
    edi::ClassData data;
    if (const Result read = edi::read_class(number, EdiFile::stock_report, data, sent); !read.ok())
        return read;
    // The message is built only inside put, because its head carries the counter that put
    // supplies.
    const Result written = edi::put(kind, sent, [&](std::int32_t counter, std::string& text) {
        return edi::sent_as(edi::stock_report(data, counter), sent, text);
    });
    sent.said = MGetString(text_id::EDGE, {FAGetFileName(sent.path)});
    return written;
}

// The customer counts the masters that he gets; the file's name follows our own count.
Result export_anaprod(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"ANPROD", "ANPROD-PATH.TXT", SYST::exported_article};
    edi::ClassData data;
    if (const Result read = edi::read_class(number, EdiFile::usual, data, sent); !read.ok())
        return read;
    // This code is the recipient in the message's head. Asked before anything is counted, and
    // sent.at names the customer whose card has to be completed.
    if (data.customer.blank(DBCF::CFRI)) {
        sent.at = data.customer[DBCF::CFDE];
        return refusal::edi_code_missing;
    }
    // A second watch, since the one in read_class has ended: product reads producers and VAT rates
    // without checking each answer.
    const database::AnswerWatch answers;
    // Made before put is called, so that a failed reading ends here and does not use up one of the
    // customer's numbers.
    const std::vector<edi::Line> products = edi::products_of(data);
    if (const Result read = answers.result(); !read.ok())
        return read;
    // The number that put offers is left aside: the one in the message comes from the customer's
    // card.
    const Result written = edi::put(kind, sent, [&](std::int32_t, std::string& text) {
        std::int32_t counter = 0;
        // Raises the count on the card itself and keeps the new value for the message: after 7
        // masters this one is number 8.
        const Result counted = change_card<DBCF::Stored>(data.customer.id, [&](auto& customer) {
            counter = customer[DBCF::product_masters] + 1;
            return customer.set(DBCF::product_masters, counter), 0;
        });
        // Without a stored count no message is made, as the next one would carry the same number.
        if (!counted.ok())
            return counted;
        return edi::sent_as(edi::product_master(data, products, counter), sent, text);
    });
    sent.said = MGetString(text_id::EDGE, {FAGetFileName(sent.path)});
    return written;
}
