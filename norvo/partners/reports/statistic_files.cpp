/*
 * Turns a movement statistic into files for partners: stock and sales for a reseller account, a
 * weekly report, a survey, and a document with what was sold. A word beginning with "#" in the
 * statistic's code field chooses which. install_statistic_files registers two functions: asked_for
 * judges the options alone and refuses with a message, and write makes the files from the finished
 * statistic. The statistic has to be grouped by article on one level, because the writers take the
 * key of each group for an article's code. The open_ functions prepare the panel with the right
 * word and period.
 */
#include "norvo/partners/reports/statistic_files.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "common/reports.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/stock_survey.h"
#include "norvo/partners/reports/report_lines.h"
#include "norvo/prints/job.h"
#include "norvo/sales/document.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBCF.h"
#include "rules/money.h"
#include "rules/stock_value.h"

#include <algorithm>

namespace norvo {

using fixed::as_written;
using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;
using rules::Dec;
using Options = STMG::Options;

// The has_ functions, missing_for and the writers all read this group, so a setting that shows a
// menu line is the same one that the file needs later.
static constexpr std::string_view group = "statistiche";

// As the statistic's panel counts them.
static constexpr int by_article = 2;
static constexpr int one_level = 1;

// ---- Which of them

namespace {

struct Files {
    bool sell_out = false;
    bool sell_in = false;
    bool infoscan = false;
    bool weekly = false;

    bool any() const { return sell_out || sell_in || infoscan || weekly; }
};

}

static std::string weekly_keyword()
{
    // The brand "abc" gives "#ABC"; the word in the panel has to match in capitals. toupper needs
    // an unsigned char, as a negative value is undefined for it. Without a brand the word stays
    // empty, which has_weekly_report relies on.
    std::string brand = FirmSettings(group).value("marca");
    std::ranges::transform(brand, brand.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return brand.empty() ? brand : "#" + brand;
}

static Files files_of(const Options& wanted)
{
    // The word stands where the first article code would. The test for an empty word is needed
    // because a firm without a brand has an empty weekly word, which an ordinary statistic without
    // codes would equal. sell_out takes whatever else begins with "#", so the other three must be
    // settled before it.
    const std::string& keyword = wanted.codes.from;
    Files files;
    files.sell_in = keyword.starts_with("#S");
    files.weekly = keyword == weekly_keyword() && !keyword.empty();
    files.infoscan = wanted.with_stock && keyword.starts_with("#INFOSCAN") && !files.weekly;
    files.sell_out = keyword.starts_with('#') && !files.sell_in && !files.infoscan && !files.weekly;
    return files;
}

static std::string missing_for(const Files& files)
{
    // needed() notes a setting that isn't there and missing() gives them together, so the user
    // hears of them all at once. The survey needs none.
    FirmSettings agreed(group);
    if (files.sell_out)
        agreed.needed("conto");
    if (files.sell_in)
        agreed.needed("cliente");
    if (files.weekly)
        agreed.needed("concessionario");
    return agreed.missing();
}

static Code title_of(const Files& files)
{
    return files.weekly  ? text_id::RPWK
        : files.sell_in  ? text_id::RPSI
        : files.infoscan ? text_id::RPIS
                         : text_id::RPTA;
}

static PartnerFile asked_for(const Options& wanted)
{
    // Without a word of ours the statistic is none of this code's business and nothing is told. A
    // refusal is told here, and the first that applies wins: settings, then the grouping, then
    // stock, which only the survey may ask for.
    const Files files = files_of(wanted);
    if (!files.any())
        return PartnerFile::none;
    SentFile sent;
    sent.at = missing_for(files);
    const Result possible = !sent.at.empty()                       ? refusal::firm_setting_missing
        : wanted.first != by_article || wanted.second != one_level ? refusal::report_by_article
        : wanted.with_stock && !files.infoscan                     ? refusal::report_without_stock
                                                                   : 0;
    if (possible.ok())
        return PartnerFile::wanted;
    tell_sent(title_of(files), possible, sent);
    return PartnerFile::refused;
}

// ---- The period

static DayNumber first_day(const Options& wanted)
{
    // A day of 0 is an open end. The period then starts on the company's UTIP, or on UTIC where
    // that is blank, and last_day closes it with today.
    const auto company = company_record();
    return wanted.period.from ? wanted.period.from
                              : company[company.blank(TBUT::UTIP) ? TBUT::UTIC : TBUT::UTIP];
}

static DayNumber last_day(const Options& wanted)
{
    return wanted.period.to ? wanted.period.to : today();
}

// ---- Articles with their stock and what was sold of them

static Dec sold_of(const Statistic& statistic, const std::string& article)
{
    // An article that didn't move has no group and counts as 0, with the same decimals as the
    // others.
    const auto group = statistic.groups.find(article);
    return as_counted(group == statistic.groups.end() ? Dec() : group->second.figures.quantity);
}

static Dec not_below_0(const Dec& quantity)
{
    // Used for the stock and the committed quantity; what was sold is left as it is and may be
    // negative when returns outweigh sales.
    return as_counted(quantity.sign() < 0 ? Dec() : quantity);
}

template <class Add>
static Result walk_articles(const std::string& from, const std::string& to, const Add& add)
{
    PleaseWait wait(MGetString(text_id::RPWA), get_num_in_file(DBMG::code), Waits::can_be_stopped);
    // An empty bound leaves that side open, so two empty ones walk all the articles of the
    // warehouse. `add` hears only of normal articles, with a stock that is never below 0.
    auto articles = scan_between(from.empty() ? DBMG::by_code() : DBMG::by_code(from),
        to.empty() ? DBMG::by_code() : DBMG::by_code(to), zrt_udp.warehouse);
    for (const auto& article : articles) {
        wait.step();
        // The writers return on this result before put_into and commit, so a stopped walk commits
        // nothing.
        if (wait.stopped())
            return database::code::cancelled;
        if (rules::is_normal_article(article))
            add(article, not_below_0(giacenza(rules::stock_on_hand(article))));
    }
    return articles.result();
}

static Result write_sell_out(const Options& wanted, const Statistic& statistic, SentFile& sent)
{
    const std::string account = FirmSettings(group).value("conto");
    const std::string long_account = with_zeros(account, 10);
    // The file is named after the account as it stands in the settings and has no extension; the
    // first record has the account with zeros, in ten places.
    OutFile file(program_folder() + "/" + safe_file_name(account));
    ReportLines lines;
    // The last day stands before the first. These records are plain text divided by tabs, so none
    // of them can be left out for want of room.
    lines.add(long_account + "\t" + data2cpqfmt(last_day(wanted)) + "\t" + data2cpqfmt(first_day(wanted))
        + "\t" + long_account + "\tEU\tMSIT\tMFG\t0\t0");
    // Starting from a zero with the company's decimals gives the total line those decimals even
    // when no article follows.
    Dec on_hand = as_counted({}), committed = on_hand, sold = on_hand;
    // Only codes that begin with "200" are walked here, the same ones that send_sell_in passes
    // over.
    const Result walked = walk_articles(
        "2000000000000000", "200ZZZZZZZZZZZZZ", [&](RecordView<DBMG::Stored> article, const Dec& stock) {
            const std::string supplier
                = article[DBMG::supplier[rules::supplier_in_use(article)]][DBMG::Supplier::party];
            const Dec held = not_below_0(article[DBMG::committed]);
            const Dec of_period = sold_of(statistic, article[DBMG::MGCD]);
            // Without a supplier in the options every supplier passes. An article goes out when
            // one of its three quantities is above 0, so one with stock but more returns than
            // sales is listed with a negative figure.
            if ((!wanted.supplier.empty() && supplier != wanted.supplier)
                || (stock.sign() <= 0 && held.sign() <= 0 && of_period.sign() <= 0))
                return;
            // Putting the code into a line of its full length pads it, so the first field is
            // equally wide in each record.
            const std::string code
                = Line(DBMG::alternative_code.length)
                      .put(letters(0, DBMG::alternative_code.length), article[DBMG::alternative_code])
                      .text();
            lines.add(code + "\t" + stock.text() + "\t" + held.text() + "\t" + of_period.text());
            on_hand = on_hand + stock;
            committed = committed + held;
            sold = sold + of_period;
        });
    if (!walked.ok())
        return walked;
    // The number of records includes this one: with 3 articles count() is 4, the head among them,
    // and the line says 5.
    lines.add("TOTAL\t" + on_hand.text() + "\t" + committed.text() + "\t" + sold.text() + "\t"
        + std::to_string(lines.count() + 1));
    lines.put_into(file, sent);
    return file.commit();
}

// ---- The manufacturer's week

namespace week {
// `sold` has a place for a sign because returns can exceed sales; `on_hand` needs none, as
// walk_articles never gives less than 0.
constexpr std::size_t length = 169;
constexpr Column dealer = letters(0, 7);
constexpr Column company = letters(20, 30);
constexpr Column article = letters(50, 16);
constexpr Column alternative_code = letters(68, 16);
constexpr Column barcode = letters(86, 16);
constexpr Column description = letters(104, 30);
constexpr Column year_and_week = letters(134, 6);
constexpr Column on_hand = as_written(digits(140, 10));
constexpr Column sold = as_written({150, 10, Column::Fill::zeros_before, 0, Column::Sign::first_if_negative});
constexpr Column kind = letters(160, 1);
constexpr Column day = digits(161, 8);
static_assert(well_formed({dealer, company, article, alternative_code, barcode, description, year_and_week,
                              on_hand, sold, kind, day},
    length));
}

static std::string year_and_week(DayNumber day)
{
    const int year = calendar_date(day).year;
    // Weeks are counted in sevens from 1 January, whatever weekday that is. 31 March 2026 is 89
    // days after it, 89 / 7 + 1 is 13, and the text is "202613". The last day or two of a year
    // fall in week 53.
    return formatted("%d%02d", year, (day - Kt2ToDate(year, 1, 1)) / 7 + 1);
}

static Result write_week(const Options& wanted, const Statistic& statistic, SentFile& sent)
{
    const std::string number = year_and_week(last_day(wanted));
    OutFile file(program_folder() + "/quelp" + number + ".txt");
    // Everything that is the same for all articles is put once and copied for each. The week is
    // that of the period's last day, while the day column has today.
    const Line template_line = Line(week::length)
                                   .put(week::dealer, FirmSettings(group).value("concessionario"))
                                   .put(week::company, company_record()[TBUT::UTDE])
                                   .put(week::year_and_week, number)
                                   .put(week::kind, "P")
                                   .put_day(week::day, today());
    ReportLines lines;
    const Result walked = walk_articles({}, {}, [&](RecordView<DBMG::Stored> article, const Dec& stock) {
        // Without a typology all articles go out, also those with neither stock nor sales, unlike
        // in write_sell_out.
        if (!wanted.typology.empty() && article[DBMG::typology] != wanted.typology)
            return;
        const std::string code = article[DBMG::MGCD];
        lines.add(Line(template_line)
                      .put(week::article, code)
                      .put(week::alternative_code, article[DBMG::alternative_code])
                      .put(week::barcode, article[DBMG::barcode])
                      .put(week::description, article[DBMG::description])
                      .put(week::on_hand, stock)
                      .put(week::sold, sold_of(statistic, code)),
            MGetString(text_id::RPAR, {code}));
    });
    if (!walked.ok())
        return walked;
    lines.put_into(file, sent);
    return file.commit();
}

// ---- The institute's sales

namespace survey {
// The columns before surveyed_article_end are filled by put_surveyed_article; only those behind it
// are declared here.
constexpr std::size_t length = 132;
constexpr Column loaded = digits(surveyed_article_end, 7);
constexpr Column unloaded = digits(107, 7);
constexpr Column value = digits(114, 8);
constexpr Column price = digits(122, 6);
constexpr Column vat = digits(128, 2);
constexpr Column end = letters(130, 2);
static_assert(well_formed({loaded, unloaded, value, price, vat, end}, length));
}

static Dec day_first(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    // 31 March 2026 gives 31032026. 5 March gives 5032026, and the column of eight digits puts the
    // zero in front.
    return date.day * 1'000'000 + date.month * 10'000 + date.year;
}

static Line survey_head(const Options& wanted)
{
    constexpr auto kind = letters(0, 3), name = letters(3, 20), from = digits(23, 8), to = digits(31, 8),
                   address = letters(39, 40), postcode = letters(79, 5), town = letters(84, 30),
                   province = letters(114, 2), version = letters(116, 2);
    static_assert(
        well_formed({kind, name, from, to, address, postcode, town, province, version}, survey::length));
    const auto company = company_record();
    return Line(survey::length)
        .put(kind, "0GB")
        .put(name, company[TBUT::UTDE])
        .put(from, day_first(first_day(wanted)))
        .put(to, day_first(last_day(wanted)))
        .put(address, company[TBUT::UTin])
        .put(postcode, company[TBUT::UTcp])
        .put(town, company[TBUT::UTlo])
        .put(province, company[TBUT::UTpr])
        .put(version, "01");
}

static Result write_survey(const Options& wanted, const Statistic& statistic, SentFile& sent)
{
    const Kt2DateTime now = moment_now();
    OutFile file(program_folder() + formatted("/%#+T%#D%s", now.time, now.day, "InfoscanCS.txt"));
    ReportLines lines;
    lines.add(survey_head(wanted));
    VatRates rates;
    // The statistic's groups are walked here, not the cards, so an article without movements in
    // the period doesn't appear.
    for (const auto& [code, group] : statistic.groups)
        dump_infoscan_carsca_dettaglio(lines, code, group.figures, rates);
    lines.put_into(file, sent);
    return file.commit();
}

// ---- The document to the reseller

// Where the firm has agreed on it, all terms are the same each time.
static Result begin_sell_in(DayNumber date, Document& document)
{
    const auto customer = find_record(DBCF::by_code(FirmSettings(group).value("cliente")));
    // A customer that doesn't exist gets a refusal of its own; a read that failed passes on its
    // own result.
    if (!customer)
        return customer.missing() ? Result(refusal::no_such_customer) : customer.result;
    document = new_document("02", date);
    document.head.set(DBDF::number, 0);  // none of ours
    const TradeHead head = DocumentTrade(document).head;
    document.head.set(DBDF::kind, rules::DocumentKind::invoice)
        .set(DBDF::party, customer[DBCF::CFCD])
        .set(DBDF::destination, customer[DBCF::CFCD])
        .set(DBDF::vat_number, customer[DBCF::CFPI])
        .set(DBDF::agent, "SE")
        .set(DBDF::payment, "205")
        .set(DBDF::appearance, "Cartoni")
        .set(DBDF::delivery_text, "Franco")
        .set(DBDF::carried_by, DBDF::by_recipient)
        .set(DBDF::causal, "1019")
        .set(DBDF::transport_reason, "Vendita")
        .set(DBDF::from_warehouse, "01")
        .set(DBDF::from_deposit, "01")
        .set(DBDF::reason, "B8");
    // The document's destination is the customer too, so both addresses come from the same card.
    take_address(head, head.roles.address, customer, PartyAddress::own);
    take_address(head, head.roles.destination_address, customer, PartyAddress::own);
    return 0;
}

static std::string first_of(const std::vector<std::string>& codes)
{
    constexpr std::size_t most = 10;
    std::string words;
    // The minimum matters, as first() must not be asked for more than there are. Of 12 codes ten
    // are named, and the dots say that there are more.
    for (const std::string& code : std::span(codes).first(std::min(most, codes.size())))
        add_to_list(words, code);
    return codes.size() > most ? words + ", …" : words;
}

static Result send_sell_in(const Options& wanted, const Statistic& statistic, SentFile& sent)
{
    Document document;
    if (const Result begun = begin_sell_in(last_day(wanted), document); !begun.ok())
        return begun;
    DocumentTrade trade(document);
    Dec parcels;
    std::vector<std::string> without_price;
    for (const auto& [code, group] : statistic.groups) {
        // A quantity below 0 isn't passed over: an article with more returns than sales gets a row
        // with a negative quantity.
        if (code.starts_with("200") || group.figures.quantity.sign() == 0)
            continue;
        // A new row is always the last one, so rows.back() is the one just made. A row without a
        // price stays in the document and is only named in the message; an article that can't be
        // found gets no row.
        if (!xxfillsinridata(trade, code, group.figures.quantity, parcels))
            sent.left_out.push_back(code);
        else if (document.rows.back()[DBRI::price].euro.sign() == 0)
            without_price.push_back(code);
    }
    if (document.rows.empty())
        return refusal::nothing_sold;
    // Brought to no decimals first, since the head takes a whole number and atoi would stop at a
    // point.
    document.head.set(DBDF::parcels, std::atoi(parcels.at(0).text().c_str()));
    if (const Result totalled = total_document(document); !totalled.ok())
        return totalled;
    const archinfo& documents = *getnamedarchinfo(DBDF::code);
    // The exchange takes a Card, so the head and each row are copied into it byte by byte, after
    // total_document has filled in the amounts.
    Card card(documents);
    std::ranges::copy(document.head.bytes(), card.bytes().begin());
    for (const auto& row : document.rows)
        std::ranges::copy(row.bytes(), card.add_row().begin());
    if (const Result ready = outgoing_folder(sent.path); !ready.ok())
        return ready;
    sent.path += std::ranges::find(exchanged_archives, DBDF::code, &ExchangedArchive::code)->file;
    // Begun only after the steps above that can refuse. When the export fails, the function
    // returns without a commit.
    Transaction transaction;
    if (const Result left = export_current_arch(documents, card); !left.ok())
        return left;
    sent.said = without_price.empty() ? "" : MGetString(text_id::RPS0, {first_of(without_price)}) + "\n\n";
    sent.said += MGetString(text_id::RPSD, {std::to_string(document.rows.size())});
    return transaction.commit();
}

// ---- All of them

static void write(const Options& wanted, const Statistic& statistic)
{
    const Files files = files_of(wanted);
    // Each file has its own SentFile and its own message, so a failure of one neither stops the
    // next nor mixes with what that one tells.
    const auto make = [&](bool is_wanted, Code title, auto how) {
        if (!is_wanted)
            return;
        SentFile sent;
        const Result made = how(wanted, statistic, sent);
        tell_sent(title, made, sent);
    };
    make(files.infoscan, text_id::RPIS, write_survey);
    make(files.sell_out, text_id::RPTA, write_sell_out);
    make(files.sell_in, text_id::RPSI, send_sell_in);
    make(files.weekly, text_id::RPWK, write_week);
}

void install_statistic_files()
{
    install_movement_files({asked_for, write});
}

static void open_statistic(const std::string& keyword, const Range<DayNumber>& period)
{
    auto statistic = std::make_unique<MovementStatisticsPanel>();
    // These options are what asked_for checks later. Returns are counted along with the sales, and
    // loads_reduce is set for them.
    statistic->options.first = by_article;
    statistic->options.codes.from = keyword;
    statistic->options.period = period;
    statistic->options.types[STMG::Types::customer_return] = true;
    statistic->options.loads_reduce = true;
    open_panel(std::move(statistic));
}

bool has_reseller()
{
    return !FirmSettings(group).value("conto").empty();
}

void open_sell_out()
{
    // "#" alone matches none of the other words and so means sell_out. The period is the whole
    // month before, not the current one.
    open_statistic("#", month_before(today()));
}

bool has_sell_in()
{
    return !FirmSettings(group).value("cliente").empty();
}

void open_sell_in()
{
    open_statistic("#S", month_before(today()));
}

bool has_weekly_report()
{
    return !weekly_keyword().empty();
}

void open_weekly_report()
{
    constexpr int week = 7;
    // Both ends count, so 6 is taken off for seven days: on 31 March the period is 25 to 31 March.
    open_statistic(weekly_keyword(), {static_cast<DayNumber>(today() - week + 1), today()});
}

}

std::string data2cpqfmt(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    // The month comes first: 31 March 2026 is "03/31/2026".
    return formatted("%02d/%02d/%d", date.month, date.day, date.year);
}

void dump_infoscan_carsca_dettaglio(norvo::ReportLines& lines, const std::string& code,
    const rules::GroupFigures& figures, norvo::VatRates& rates)
{
    using namespace norvo;
    const std::string about = MGetString(text_id::RPAR, {code});
    const auto article = find_record(DBMG::by_code(code));
    // The statistic can name an article whose card can't be read any more; it is then named among
    // those left out and the survey goes on.
    if (!article)
        return lines.leave_out(about);
    Line line(survey::length);
    // The price is the one of today, not of the period, whereas the value is what was really
    // unloaded.
    put_surveyed_article(line, article)
        .put(survey::loaded, figures.loaded)
        .put(survey::unloaded, close_rstat(figures).unloaded)
        .put(survey::value, surveyed_amount(figures.unloaded_value))
        .put(survey::price, surveyed_amount(sale_price(article, today())))
        .put(survey::vat, rates[article[DBMG::vat_code]])
        .put(survey::end, "HO");
    lines.add(line, about);
}

bool xxfillsinridata(
    norvo::Trade& document, const std::string& code, const rules::Dec& sold, rules::Dec& parcels)
{
    using namespace norvo;
    // A code without an article returns before the document is touched, so the caller can list it
    // and go on.
    const Article* const article = document.article(code);
    if (!article)
        return false;
    const rules::LireEuro cost = rules::supplier_price(*article);
    const TradeRow row = document.insert_row(document.row_count());
    // The article's own values go in first, because the lines below replace some of them;
    // scrivo_rigastato comes last, when the row has its final figures.
    scrivo_riga(document, row, *article);
    row.set(&OfRow::quantity, rules::RowQuantity(sold));
    // The supplier's price plus a fixed percentage of itself. A supplier's price of 0 therefore
    // stays 0, and send_sell_in names the article.
    row.set(&OfRow::price,
        rules::sum(
            cost, rules::percent(Dec(50, 2), cost, rules::Figure::unit_price), rules::Figure::unit_price));
    row.set(&OfRow::discount, "");
    row.set(&OfRow::surcharge, {});
    row.set(&OfRow::agent, "SE");
    scrivo_rigastato(document, row);
    // Each row's parcels are brought to no decimals before they are added, so the total is the sum
    // of whole numbers.
    parcels = parcels + sold.times((*article)[DBMG::parcels], 0);
    return true;
}
