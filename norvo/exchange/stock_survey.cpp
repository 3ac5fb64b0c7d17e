/*
 * Writes the stock as a file of records of 120 places: one that describes the company, then one
 * for each article whose figures fit their fields. An article's record is the description from
 * put_surveyed_article, followed by stock, price and VAT rate. Articles that can't be written are
 * gathered by code and named in the closing message, which comes only after the file has been
 * committed.
 */
#include "norvo/exchange/stock_survey.h"

#include "common/quotes.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/TBAI.h"
#include "rules/money.h"

namespace norvo {

using fixed::digits;
using fixed::letters;
using fixed::Line;
using rules::Dec;

static constexpr std::size_t record_length = 120;

static std::string first_record(DayNumber day)
{
    constexpr auto kind = letters(0, 3), name = letters(3, 20), date = digits(23, 8),
                   address = letters(31, 40), postcode = letters(71, 5), town = letters(76, 30),
                   province = letters(106, 2), version = letters(108, 2);
    static_assert(
        fixed::well_formed({kind, name, date, address, postcode, town, province, version}, record_length));
    const auto company = company_record();
    // The date goes out as one number, day first: 5 March 2024 gives 5032024 for its eight places.
    const CalendarDate on = day == 0 ? CalendarDate() : calendar_date(day);
    return Line(record_length)
        .put(kind, "SGB")
        .put(name, company[TBUT::UTDE])
        .put(date, Dec(on.day * 1'000'000 + on.month * 10'000 + on.year))
        .put(address, company[TBUT::UTin])
        .put(postcode, company[TBUT::UTcp])
        .put(town, company[TBUT::UTlo])
        .put(province, company[TBUT::UTpr])
        .put(version, "01")
        .text();
}

// Whole lire stay as they are, 1500 as 1500; other amounts are taken to two decimals and
// multiplied by 100, so 12.50 becomes 1250.
Dec surveyed_amount(const rules::LireEuro& value)
{
    const Dec amount = rules::in_account_currency(value);
    const bool is_whole = get_valuta_di_conto() == rules::Currency::lire && amount.decimals() == 0;
    return is_whole ? amount : amount.at(2).times(100, 0);
}

// The article's producer comes before its first supplier; with neither code the name stays empty
// and no record is looked up.
static std::string maker_of(RecordView<DBMG::Stored> article)
{
    const std::string supplier = article[DBMG::supplier[0]][DBMG::Supplier::party];
    const std::string code = article.blank(DBMG::producer) ? supplier : article[DBMG::producer];
    return code.empty() ? "" : find_record(DBCF::by_code(code))[DBCF::CFDE];
}

// Fills only the places below surveyed_article_end and hands the same line back, so that a caller
// can add its own fields behind them.
Line& put_surveyed_article(Line& line, RecordView<DBMG::Stored> article)
{
    constexpr auto kind = letters(0, 1), code = letters(1, 15), barcode = letters(16, 13),
                   description = letters(29, 40), unit = letters(69, 2), unused = digits(71, 7),
                   maker = letters(78, 22);
    static_assert(
        fixed::well_formed({kind, code, barcode, description, unit, unused, maker}, surveyed_article_end));
    line.put(kind, "2").put(code, article[DBMG::MGCD]).put(description, article[DBMG::description]);
    line.put(barcode, article.blank(DBMG::barcode) ? std::string(13, '0') : article[DBMG::barcode]);
    return line.put(unit, article[DBMG::unit]).put(unused, "").put(maker, maker_of(article));
}

static Line record_of(RecordView<DBMG::Stored> article, const Dec& on_hand)
{
    // The stock begins where the shared part ends, but price and VAT have fixed places: whoever
    // moves surveyed_article_end must move these too.
    constexpr auto stock = digits(surveyed_article_end, 6), price = digits(106, 6), vat = digits(112, 2);
    static_assert(fixed::well_formed({stock, price, vat}, record_length));
    Line line(record_length);
    put_surveyed_article(line, article).put(stock, on_hand);
    // The price is today's, whatever day the survey is for; that day appears in the first record
    // only.
    line.put(price, surveyed_amount(sale_price(article, today())));
    return line.put(vat, find_record(TBAI::by_code(article[DBMG::vat_code]))[TBAI::rate]);
}

void write_stock_survey(std::span<const SurveyedStock> stock, DayNumber day)
{
    // Read once, so that the time and the day in the file's name belong to the same moment.
    const Kt2DateTime now = moment_now();
    OutFile file(program_folder() + formatted("/%#+T%#D%s", now.time, now.day, "InfoscanINV.txt"));
    fa_out(file, first_record(day), RecordEnd::crlf);
    std::string left_out;
    for (const auto& [id, on_hand] : stock) {
        const auto article = record_by_id<DBMG::Stored>(id);
        const Line line = record_of(article, on_hand);
        // Asked when all fields have been put: one figure that doesn't fit leaves out the whole
        // article, not just that field.
        if (article && line.is_sound())
            fa_out(file, line.text(), RecordEnd::crlf);
        else
            add_to_list(left_out, article[DBMG::MGCD]);
    }
    if (!tell_failure(file.commit(), MGetString(text_id::MLno)).ok())
        return;
    say_outcome(MGetString(text_id::LOfi, {file.path()}) + "."
        + (left_out.empty() ? ""
                            : "\nMancano gli articoli con una giacenza negativa o con cifre troppo lunghe: "
                    + left_out + "."));
}

}
