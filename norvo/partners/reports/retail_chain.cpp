/*
 * Writes two kinds of fixed-width file for a retail chain: a list of articles, and single invoices
 * with a head record and one record for each row. For the list, collect_articles picks the cards
 * and gathers their lines, and edi::put writes them once the walk has succeeded. For an invoice,
 * edi::send_document hands over the document and write_invoice turns it into a Message, head
 * first. SentFile carries back to the caller what was left out or is missing.
 */
#include "norvo/partners/reports/retail_chain.h"

#include "common/partners.h"
#include "common/reports.h"
#include "database/marks.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/invoice_codes.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/deliveries/operator_lists.h"
#include "norvo/partners/edi/documents.h"
#include "norvo/partners/references.h"
#include "norvo/partners/reports/report_lines.h"
#include "norvo/prints/job.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/retail_chain.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBCF.h"
#include "rules/evasion.h"
#include "rules/exchange_rates.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo {

using edi::Message;
using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;

bool is_invoice_for_chain(stored::ConstPlace head)
{
    // The party of the document decides, not its destination: an invoice to somebody else whose
    // goods go to a shop of the chain doesn't count.
    const DocumentHead document(head);
    return is_posted_to_the_ledger(kind_of(document)) && is_of_retail_chain(document[DBDF::party]);
}

// For numbers sent as text, with blanks in front instead of zeros: in six places 42 stands behind
// four blanks.
static constexpr Column pushed_right(std::size_t place, std::size_t width)
{
    return {place, width, Column::Fill::blanks_before};
}

// ---- Articles

namespace listed {
// Places 56 to 59 and 110 to 113 belong to no column and stay as the empty line has them.
constexpr std::size_t length = 222;
constexpr Column code = letters(0, 15);
constexpr Column description = letters(15, 35);
constexpr Column category = letters(50, 6);
constexpr Column state = letters(60, 1);
constexpr Column unit = digits(70, 5);
constexpr Column next_price = digits(78, 13, 4);
constexpr Column vat = digits(91, 3, 1);
constexpr Column barcode = letters(94, 16);
constexpr Column day = digits(201, 8);
// Of packages and conditions that the firm doesn't have
constexpr Column zeros[] = {digits(61, 9), digits(75, 3), digits(114, 87), digits(209, 13)};
static_assert(well_formed({code, description, category, state, zeros[0], unit, zeros[1], next_price, vat,
                              barcode, zeros[2], day, zeros[3]},
    length));
}

// Letters with an accent have no capitals there.
static std::string in_capitals(std::string text)
{
    // Only the 26 plain letters are changed, whatever the locale: "caffè" becomes "CAFFè".
    for (char& letter : text)
        if (letter >= 'a' && letter <= 'z')
            letter -= 'a' - 'A';
    return text;
}

static Line article_record(RecordView<DBMG::Stored> article, VatRates& rates)
{
    using namespace listed;
    // The unit column takes digits only. A unit such as "PZ" is sent as an empty value, which the
    // column fills up; an empty unit passes the test and comes to the same.
    const std::string of_card = article[DBMG::unit];
    // Once it holds, a new price takes it off the card.
    const rules::Dec next = article[DBMG::next_price].euro;
    Line line(length);
    // The unused columns still need a value put into them, or they wouldn't get their fill.
    for (const Column& unused : zeros)
        line.put(unused, "");
    // A next price of 0 means that none is waiting, and the present sale price goes in its place.
    // The VAT rate has one decimal and no point, so 22 goes out as "220".
    return line.put(code, article[DBMG::MGCD])
        .put(description, zqx_sanitize_string(in_capitals(article[DBMG::description])))
        .put(category, article[DBMG::category])
        .put(state, "N")
        .put(unit, std::ranges::all_of(of_card, is_digit) ? of_card : "")
        .put(next_price, next.sign() == 0 ? article[DBMG::sale_price].euro : next)
        .put(vat, rates[article[DBMG::vat_code]])
        .put(barcode, article[DBMG::barcode])
        .put_day(day, today());
}

static bool is_for_chain(RecordView<DBMG::Stored> article)
{
    // The remarks must begin with the word, in capitals; further on in the text it doesn't count.
    return rules::is_normal_article(article) && article[DBMG::remarks].starts_with("MORLA")
        && !database::is_marked(article.bytes(), database::Mark::greyed);
}

static Result collect_articles(ReportLines& lines)
{
    PleaseWait wait(MGetString(text_id::RPCA), get_num_in_file(DBMG::code), Waits::can_be_stopped);
    VatRates rates;
    std::string last;
    // The order by code is needed below: codes that agree in their first 15 letters come one after
    // the other, so comparing with the last one taken finds them all.
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        wait.step();
        if (wait.stopped())
            return database::code::cancelled;
        if (!is_for_chain(article))
            continue;
        // Of two codes that differ only from the 16th letter on, the first goes out and the second
        // is left out and named together with it. `last` moves only with an article that was
        // taken, so a third such code is compared with the first again.
        const std::string code = article[DBMG::MGCD];
        // The chain's codes are shorter than ours.
        if (!last.empty()
            && first_letters(last, listed::code.width) == first_letters(code, listed::code.width)) {
            lines.leave_out(MGetString(text_id::RPSC, {code, last}));
            continue;
        }
        last = code;
        lines.add(article_record(article, rates), MGetString(text_id::RPAR, {code}));
    }
    return articles.result();
}

void send_articles_to_chain()
{
    SentFile sent;
    const Result written = tarvo_esportazione_dbmg(sent);
    tell_sent(text_id::RPCH, written, sent);
}

// ---- Invoices

namespace head {
// Both records of an invoice have this length and share the first two columns, kind and number,
// which take places 0 to 6. The row's own columns therefore begin at 7.
constexpr std::size_t length = 128;
constexpr Column kind = letters(0, 2);
constexpr Column number = digits(2, 5);
constexpr Column number_as_text = pushed_right(7, 6);
constexpr Column date = digits(13, 6);
constexpr Column note = pushed_right(19, 6);
constexpr Column note_date = digits(25, 6);
constexpr Column supplier = letters(31, 4);
constexpr Column shop = letters(47, 6);
constexpr Column their_shop = pushed_right(77, 15);
constexpr Column credits = letters(93, 1);
constexpr Column currency = letters(94, 3);
static_assert(well_formed(
    {kind, number, number_as_text, date, note, note_date, supplier, shop, their_shop, credits, currency},
    length));
}

namespace row {
constexpr Column article = letters(7, 15);
constexpr Column description = letters(22, 30);
constexpr Column unit = letters(52, 2);
constexpr Column quantity = digits(54, 7, 2);
constexpr Column price = digits(61, 9, 3);
constexpr Column total = digits(70, 9, 3);
constexpr Column discount = digits(79, 4);
constexpr Column vat_code = letters(84, 2);
constexpr Column one = letters(87, 1);
constexpr Column unused = digits(99, 5);
constexpr Column sale_price = digits(106, 7, 3);
static_assert(well_formed({head::kind, head::number, article, description, unit, quantity, price, total,
                              discount, vat_code, one, unused, sale_price},
    head::length));
}

static rules::Dec short_date(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    // 31 March 2026 gives 260331. A year below 10 gives five digits, as 50331 for 2005, and the
    // column puts the zero in front.
    return date.year % 100 * 10000 + date.month * 100 + date.day;
}

static Line head_record(const Document& document, const std::string& supplier)
{
    const DocumentHead invoice(document.head);
    // The shop is where the goods go, or the party itself when the invoice names no destination.
    // The chain's own code for it is read from that same card.
    const std::string shop = invoice[invoice.blank(DBDF::destination) ? DBDF::party : DBDF::destination];
    Line line(head::length);
    line.put(head::kind, "01")
        .put(head::number, invoice[DBDF::number])
        .put(head::number_as_text, std::to_string(invoice[DBDF::number]))
        .put(head::date, short_date(invoice[DBDF::date]))
        .put(head::supplier, supplier)
        .put(head::shop, shop)
        .put(head::their_shop, find_record(DBCF::by_code(shop))[DBCF::CFCA])
        .put(head::credits, kind_of(invoice) == rules::DocumentKind::credit_note ? "N" : "F")
        .put(head::currency, "EUR");
    // Only the first row is searched for a delivery note, and an invoice without rows has none to
    // look at. Without a note both of its columns stay as the new line has them.
    const auto note
        = document.rows.empty() ? std::nullopt : delivery_note_in(document.rows.front()[DBRI::description]);
    if (note)  // of "512/A" he knows the digits
        line.put(head::note, note->number.substr(0, note->number.find_first_not_of("0123456789")))
            .put(head::note_date, short_date(note->date));
    return line;
}

// The chain reads a sign right before the digits, behind the zeros: "000-100".
static void put_signed(Line& line, const Column& column, const rules::Dec& number)
{
    // The number is first written alone with blanks in front: -1 with two decimals in seven places
    // gives "-100", and as a text it then gets its zeros. A negative number too wide for the
    // column is put directly instead, so that `line` itself learns that it isn't sound.
    Line alone(column.width);
    alone.put(fixed::right_aligned(0, column.width, column.decimals), number);
    if (number.sign() < 0 && alone.is_sound())
        line.put(column, trim(alone.text()));
    else
        line.put(column, number);
}

// In pieces, as the chain knows the article.
static Line row_record(RecordView<DBRI::Stored> sold, RecordView<DBMG::Stored> article, DocumentHead invoice)
{
    // When the row was typed in pieces, its own net price and unit serve. Otherwise the price
    // comes from fiscal_value and the unit from the article's card.
    const rules::Dec pieces = rules::pieces_of(sold);
    const bool is_in_pieces = pieces == sold[DBRI::quantity].typed();
    Line line(head::length);
    put_signed(line, row::quantity, pieces);
    put_signed(line, row::price, sold[is_in_pieces ? DBRI::net_price : DBRI::fiscal_value].euro);
    // The total is worked out from the quantity and price as typed, not from the pieces: 2 cartons
    // at 12.000 make 24.000 however many pieces they hold.
    put_signed(line, row::total, sold[DBRI::quantity].at(sold[DBRI::net_price]).euro);
    return line.put(head::kind, "02")
        .put(head::number, invoice[DBDF::number])
        .put(row::article, sold[DBRI::article])
        .put(row::description, sold[DBRI::description])
        .put(row::unit, is_in_pieces ? sold[DBRI::unit] : article[DBMG::unit])
        .put(row::discount, "")
        .put(row::vat_code, sold[DBRI::vat_code])
        .put(row::one, "1")
        .put(row::unused, "")
        .put(row::sale_price, sale_price(article, invoice[DBDF::date]).euro);
}

static Result write_invoice(
    const Document& document, const std::string& supplier, Message& message, SentFile& sent)
{
    const DocumentHead invoice(document.head);
    // The head record always says "EUR", so an invoice in another currency is refused before
    // anything is added.
    if (rules::is_foreign(invoice[DBDF::currency]))
        return refusal::file_needs_euro;
    message.add(head_record(document, supplier), reference_of(invoice));
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        const auto article = article_to_send(document.rows[i][DBRI::article], i, sent);
        // A failed read ends the invoice; an answer without an article only passes over this row,
        // and the rows after it still go out.
        if (article.failed())
            return article.result;
        if (article)
            message.add(row_record(document.rows[i], article, invoice), edi::row_in_words(document, i));
    }
    return message.result(sent);
}

}

Result tarvo_esportazione_dbmg(norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"Articoli", {}, SYST::last_article_list};
    ReportLines lines;
    // The watch begins before the walk because VatRates doesn't look at the result of its own
    // reads; it is asked only when the walk itself went well.
    const database::AnswerWatch answers;
    Result result = collect_articles(lines);
    if (result.ok())
        result = answers.result();
    if (result.ok())
        result = edi::put(kind, sent, [&](std::int32_t, std::string& text) {
            text = lines.text();
            return Result();
        });
    // Filled in after a failure too, so the caller can still name the articles that were left out.
    sent.left_out = lines.left_out();
    sent.said = MGetString(text_id::RPNA, {FAGetFileName(sent.path), std::to_string(lines.count())});
    return result.ok() ? Result(lines.count()) : result;
}

Result tarvo_esportazione_docfisc(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"Fattura", {}, SYST::last_chain_invoice};
    FirmSettings agreed("tarvo");
    const std::string supplier = agreed.needed("fornitore");
    // Checked before send_document is called, so that without the supplier's code no invoice is
    // begun.
    sent.at = agreed.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    return edi::send_document(kind, number, sent, [&](const Document& document, std::string& text) {
        Message message;
        const Result written = write_invoice(document, supplier, message, sent);
        // The text is handed over even when writing failed; the result returned beside it says
        // whether it may be used.
        text = message.text();
        return written;
    });
}
