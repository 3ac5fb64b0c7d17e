/*
 * Finds a till's receipt by day, number and till, works out which articles it sold for how much,
 * and puts them into an invoice as rows without VAT. Receipt rows, stored or on a card, first
 * become plain rows; weighed goods get their quantity there and kits are split into parts later.
 * The line with the receipt's title, which goes above its rows, is also how a later search
 * recognises the invoice made from it. Whatever can be refused is checked before the invoice's
 * rows and head are written.
 */
#include "norvo/sales/from_receipt.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "database/network/watched.h"
#include "database/records.h"
#include "database/shared_keys.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBMX.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "rules/article_code.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"
#include "rules/kit_share.h"
#include "rules/receipt.h"
#include "rules/vat.h"

#include <map>

namespace norvo {

static Result find_receipt(const ReceiptName& name, Record<DBSN::Stored>& found)
{
    auto receipts = scan_between(DBSN::by_date(name.date, name.number), DBSN::by_date(name.date));
    for (const auto& receipt : receipts) {
        // The key has no till, so receipts of two tills are told apart here.
        if (receipt[DBSN::till] == name.till) {
            found = receipt;
            return 0;
        }
    }
    // A failed read is passed on as such, so that it isn't taken for a receipt that doesn't exist.
    return receipts.result().ok() ? Result(refusal::no_such_receipt) : receipts.result();
}

Found<DBMG::Stored> article_of_till(std::string_view code)
{
    const std::int32_t kind = company_status()[SYST::till_code];
    const auto& key = kind == SYST::till_knows_barcode ? DBMG::by_barcode
        : kind == SYST::till_knows_other_code          ? DBMG::by_alternative_code
                                                       : DBMG::by_code;
    return master_or_itself(find_in_use(as_on_file(key, std::string(code))));
}

// The label of goods that are weighed has their price in its code, and the quantity follows from that.
static void weigh(rules::ReceiptRow& row, DayNumber day)
{
    constexpr std::size_t article_digits = 6;
    if (!article_of_till(row.article) && row.article.starts_with('2')
        && row.article.size() > article_digits) {
        // The first six digits name the article. The rest gives way to zeros and a new check
        // digit: a label that begins with 201234 is looked up as 2012340000006. A code that finds
        // an article as it stands is left alone.
        row.article = row.article.substr(0, article_digits) + "000000";
        row.article += ean13cksm(row.article);
    }
    if (auto article = article_of_till(row.article); article[DBMG::priced_by_weight]) {
        take_next_price(article, day);
        const int decimals = rules::settings().quantity_decimals;
        const rules::Dec price = in_account_currency(article[DBMG::price_with_vat]);
        // What was paid, divided by the price with VAT: 5.00 at 20.00 makes 0.250. Without a price
        // the till's own quantity stays, since nothing can be divided by 0.
        if (price.sign() != 0)
            row.quantity = in_account_currency(row.value).over(price.widened(decimals + 2), decimals);
    }
}

static rules::ReceiptRow row_of(RecordView<DBRS::Stored> row, int number, DayNumber day)
{
    rules::ReceiptRow sold {number, static_cast<rules::ReceiptRowKind>(row[DBRS::kind]), row[DBRS::article],
        row[DBRS::quantity], row[DBRS::value]};
    if (company_status()[SYST::till_normalises_codes])
        weigh(sold, day);
    return sold;
}

Result read_receipt(RecordView<DBSN::Stored> receipt, rules::ReceiptGoods& goods)
{
    // All rows are gathered before any is judged, because crea_mtdata needs the whole receipt.
    std::vector<rules::ReceiptRow> all;
    auto rows = scan(DBRS::by_head(receipt[DBSN::internal_number]));
    for (const auto& row : rows)
        all.push_back(row_of(row, row[DBRS::row], receipt[DBSN::date]));
    goods = crea_mtdata(all);
    // The goods are filled in even when the scan broke off, so they count only if this result is
    // ok.
    return rows.result();
}

rules::ReceiptGoods goods_on(Card& receipt)
{
    const DayNumber day = RecordView<DBSN::Stored>(receipt.bytes())[DBSN::date];
    std::vector<rules::ReceiptRow> all;
    for (int number = 1; number <= receipt.rows(); ++number)
        all.push_back(row_of(RecordView<DBRS::Stored>(receipt.row(number)), number, day));
    return crea_mtdata(all);
}

// Splits what was paid for a kit among its parts, by their share in the kit's worth. The shares
// add up to exactly the value sold.
static Result add_parts(const Filed<DBMG::Stored>& kit, const rules::ReceiptRow& sold, DayNumber day,
    std::vector<ArticleSold>& articles)
{
    std::vector<ArticleSold> parts;
    std::vector<rules::RowPrice> prices;
    auto rows = scan(DBMX::by_head(kit.id));
    const database::AnswerWatch answers;
    for (const auto& row : rows) {
        Filed<DBMG::Stored> article;
        if (!find_sold_article(row[DBMX::article], article).ok())
            continue;
        const rules::Dec quantity
            = row[DBMX::quantity].times(sold.quantity, rules::settings().quantity_decimals);
        rules::Dec vat_rate;  // raises the price, as what was paid has it
        PercIva(article[DBMG::vat_code], vat_rate);
        // Grows in step with the parts: the loop below reads both by the same index.
        prices.push_back(
            {rules::RowQuantity(quantity), price_of_part(row, article, day), row[DBMX::discount], vat_rate});
        parts.push_back({article, quantity, {}});
    }
    // A kit without parts that can be sold stays one article. Its only entry is then the last one
    // below and takes the whole value, so the empty list of prices isn't read.
    if (parts.empty())
        parts.push_back({kit, sold.quantity, {}});
    const rules::LireEuro worth = rules::kit_value(prices);
    rules::LireEuro left = sold.value;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // The last part takes what is left, and with it the rounding: if 10.00 falls to three
        // parts and the first two come to 3.33 each, the third has 3.34.
        parts[i].value = i + 1 == parts.size()
            ? left
            : prices[i].quantity.at(rules::price_in_kit(prices[i], worth, sold.value));
        left = sum(left, -parts[i].value);
    }
    articles.insert(articles.end(), parts.begin(), parts.end());
    return answers.result();
}

// Adds behind what the list already holds. A code that finds no article adds nothing and is no
// error; a failed read ends the loop.
Result articles_on(std::span<const rules::ReceiptRow> rows, DayNumber day, std::vector<ArticleSold>& articles)
{
    for (const rules::ReceiptRow& row : rows) {
        const auto article = article_of_till(row.article);
        Result read = article.failed() ? article.result : Result(0);
        if (article && article[DBMG::kind] == DBMG::kit)
            read = add_parts(article, row, day, articles);
        else if (article)
            articles.push_back({article, row.quantity, row.value});
        if (!read.ok())
            return read;
    }
    return 0;
}

// The net amount is the difference between two running totals, so roundings don't pile up. Three
// rows of 0.10 at 22% have 0.08, 0.08 and 0.09: together 0.25, as 0.30 has, where each by itself
// would give 0.24. `paid_before` includes VAT.
rules::LireEuro price_on_receipt(
    const ArticleSold& sold, const rules::Dec& vat_rate, const rules::LireEuro& paid_before)
{
    const auto taxable = [&](const rules::LireEuro& paid) {
        const rules::LireEuro vat {vat_within(vat_rate, paid.lire, rules::Currency::lire),
            vat_within(vat_rate, paid.euro, rules::Currency::euro)};
        return sum(paid, -vat);
    };
    return unit_price_that_gives(
        sum(taxable(sum(paid_before, sold.value)), -taxable(paid_before)), sold.quantity);
}

// Stored invoices are recognised by these words: with others, those already written would no
// longer be found.
static constexpr std::string_view title_begins = "Scontrino n.";

bool names_receipt(RecordView<DBRI::Stored> row)
{
    return rules::is_description(row[DBRI::article]) && row[DBRI::description].starts_with(title_begins);
}

static std::string title_of(RecordView<DBSN::Stored> receipt)
{
    const std::string title = std::string(title_begins) + std::to_string(receipt[DBSN::number]) + " del "
        + date_text(receipt[DBSN::date], date_form::separators) + " (Cassa "
        + std::to_string(receipt[DBSN::till]) + ")";
    // Cut as the field is, or a long title would never equal the one read back from a row.
    return title.substr(0, DBRI::description.length);
}

// The last one, for an earlier one may have been credited; blank when there is none.
static Record<DBDF::Stored> invoice_of(RecordView<DBSN::Stored> receipt)
{
    const std::string title = title_of(receipt);
    Record<DBDF::Stored> last;
    // Runs on from the receipt's day without stopping at a match, so that the last one stays.
    for (const auto& invoice : scan_from(DBDF::by_date(receipt[DBSN::date]))) {
        if (!invoice[DBDF::from_receipt])
            continue;
        for (const auto& row : scan(DBRI::by_head(invoice[DBDF::internal_number])))
            if (names_receipt(row) && row[DBRI::description] == title)
                last = invoice;
    }
    return last;
}

// Empty both when the receipt can't be found and when no invoice names it.
std::string invoice_of_receipt(const ReceiptName& name)
{
    Record<DBSN::Stored> receipt;
    if (!find_receipt(name, receipt).ok())
        return {};
    const auto invoice = invoice_of(receipt);
    if (invoice[DBDF::internal_number] == 0)
        return {};
    return reference_of(invoice) + " del " + day_in_words(invoice[DBDF::date]) + " a " + invoice[DBDF::name];
}

static bool have_come_back(DocumentHead invoice)
{
    std::vector<Document> notes = credit_notes_for(invoice, 0);
    // Only notes whose causal is a return count: others credit money while the goods stay with the
    // customer.
    std::erase_if(notes, [](const Document& note) { return !is_return(note.head[DBDF::causal]); });
    return credit_all_of(invoice, notes);
}

Result fattura_da_scontrino(Trade& document, const ReceiptName& name)
{
    Record<DBSN::Stored> receipt;
    rules::ReceiptGoods goods;
    Result result = find_receipt(name, receipt);
    const std::string title = title_of(receipt);
    for (std::size_t i = 0; i < document.row_count() && result.ok(); ++i)
        if (document.row(i)[&OfRow::description] == title)
            result = refusal::receipt_in_this_invoice;
    if (result.ok())
        result = read_receipt(receipt, goods);
    std::vector<ArticleSold> sold;
    if (result.ok())
        result = articles_on(goods.sold, receipt[DBSN::date], sold);
    std::vector<const Article*> articles(sold.size());
    for (std::size_t i = 0; i < sold.size() && result.ok(); ++i)
        result = find_article(document, sold[i].article[DBMG::MGCD], articles[i]);
    // Last exit before rows are added and the head changes; what follows can't refuse.
    if (!result.ok())
        return result;

    std::map<std::string, rules::LireEuro> taxable;  // by VAT code, with the receipts above
    const auto count = [&](TradeRow row) {
        rules::LireEuro& goods = taxable[row[&OfRow::vat_code]];
        goods = sum(goods, getLorScoNet(document.head, row).net);
    };
    // Rows already there count too, so that a second receipt's rounding goes on from the first's.
    for (std::size_t i = 0; i < document.row_count(); ++i)
        if (is_article(document.row(i)))
            count(document.row(i));
    std::size_t at = end_of_rows(document);
    make_description(document.insert_row(at++), title);
    RecordRef<DBDF::Stored> head(document.head.bytes);
    // Asked before the flag is set below, so this happens with the first receipt only, and a later
    // one leaves discount and transport as they are by then.
    if (!head[DBDF::from_receipt])  // the till has taken off what there was, and nobody delivers
        head.set(DBDF::discount, "").set(DBDF::transport, {});
    head.set(DBDF::moved_elsewhere).set(DBDF::from_receipt);
    for (std::size_t i = 0; i < sold.size(); ++i) {
        const TradeRow row = document.insert_row(at++);
        // Brings the article's VAT code and rate, which the price below needs; quantity, price and
        // discount are therefore set after it.
        scrivo_riga(document, row, *articles[i]);
        row.set(&OfRow::quantity, rules::RowQuantity(sold[i].quantity));
        const rules::Dec rate = row[&OfRow::vat_rate];
        const rules::LireEuro before = taxable[row[&OfRow::vat_code]];
        // The map holds net amounts, so VAT is added again: 0.16 at 22% is 0.20 paid before.
        const rules::LireEuro price = price_on_receipt(sold[i], rate, sum(before, vat_on(rate, before)));
        row.set(&OfRow::price, in_currency(price, {}, document.head, rules::Figure::unit_price));
        row.set(&OfRow::discount, "");  // the till has taken it off already
        row.set(&OfRow::surcharge, {});
        scrivo_rigastato(document, row);
        // Only now, with price and discount final, is the row's net right for the next row of the
        // same VAT code to build on.
        count(row);
    }
    if (have_come_back(invoice_of(receipt)))  // by the credit note for an invoice that was wrong
        head.set(DBDF::moved_elsewhere, false);
    return 0;
}

}
