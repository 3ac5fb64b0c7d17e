/*
 * Turns sold rows into one text file of fixed-width records: a head, the customers, the sales and
 * a trailer. The sales statistic is handed two functions: asked_for looks for a mark in the first
 * code and checks the settings and the level, and write cuts the mark off and has
 * create_hp_flash_file build the file. ReportLines gathers the records in the order in which they
 * are added, and SentFile carries what the user is told at the end.
 */
#include "norvo/partners/reports/vendor_sell_out.h"

#include "common/partners.h"
#include "common/reports.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/partners/reports/report_lines.h"
#include "norvo/session/clock.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "rules/tax_data.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace norvo {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;

static constexpr std::string_view group = "flash";
static constexpr Column tag = letters(0, 3);

namespace head {
constexpr std::size_t length = 160;
constexpr Column format = letters(3, 6);
constexpr Column version = letters(9, 3);
constexpr Column reseller = letters(12, 9);
constexpr Column name = letters(21, 35);
constexpr Column mail = letters(56, 70);
constexpr Column day = digits(126, 8);
constexpr Column time = letters(134, 4);
constexpr Column first_day = digits(138, 8);
constexpr Column last_day = digits(146, 8);
constexpr Column text = digits(154, 5);
constexpr Column end = letters(159, 1);
static_assert(well_formed(
    {tag, format, version, reseller, name, mail, day, time, first_day, last_day, text, end}, length));
}

namespace customer {
constexpr std::size_t length = 172;
constexpr Column code = letters(3, 6);
constexpr Column name = letters(27, 35);
constexpr Column postcode = letters(97, 6);
constexpr Column town = letters(106, 35);
constexpr Column country = letters(150, 2);
constexpr Column second_country = letters(152, 2);
constexpr Column tax_number = letters(154, 16);
static_assert(well_formed({tag, code, name, postcode, town, country, second_country, tax_number}, length));
}

namespace sale {
// The longer record is the shorter one with 68 characters more: its last four columns begin at
// 159, just where the plain record ends. That is why the columns are checked against both lengths.
constexpr std::size_t length = 159;
constexpr std::size_t extended_length = 227;
constexpr Column receiver = letters(3, 6);
constexpr Column customer = letters(20, 6);
constexpr Column article = letters(37, 16);
constexpr Column quantity = as_written(fixed::right_aligned(77, 10));
constexpr Column document = digits(93, 30);
constexpr Column day = digits(131, 8);
constexpr Column difference = letters(159, 6);
constexpr Column agreement = letters(165, 16);
constexpr Column agreed_with = letters(181, 6);
constexpr Column description = letters(187, 40);
static_assert(well_formed({tag, receiver, customer, article, quantity, document, day, difference, agreement,
                              agreed_with, description},
    extended_length));
static_assert(well_formed({tag, receiver, customer, article, quantity, document, day}, length));
}

namespace trailer {
constexpr std::size_t length = 13;
constexpr Column records = digits(3, 10);
}

// Settings asked for with needed() and not found are afterwards in agreed.missing(), so a caller
// can build a head just to learn of them. An open side of the period is written as today.
static Line head_record(std::string_view text, const Range<DayNumber>& period, FirmSettings& agreed)
{
    return Line(head::length)
        .put(tag, "HDR")
        .put(head::format, "FLASH2")
        .put(head::version, "001")
        .put(head::reseller, agreed.needed("identificativo"))
        .put(head::name, agreed.needed("nome"))
        .put(head::mail, agreed.needed("mail"))
        .put_day(head::day, today())
        .put(head::time, time_text(time_now(), 0))
        .put_day(head::first_day, period.from ? period.from : today())
        .put_day(head::last_day, period.to ? period.to : today())
        .put(head::text, text)
        .put(head::end, "0");
}

// Goods without a place of their own went to the customer himself.
static const std::string& receiver_of(const SoldRow& row)
{
    return row.destination.empty() ? row.customer : row.destination;
}

// The set gives each code one record, however many sales name it, in the order of the codes. Buyer
// and receiver both go in, since a sale can name either: goods sold to A and sent to B make two
// customers, if both have a card.
static void add_customers(const std::vector<SoldRow>& rows, ReportLines& lines)
{
    std::set<std::string> codes;
    for (const SoldRow& row : rows)
        codes.insert({row.customer, receiver_of(row)});
    for (const std::string& code : codes) {
        const auto card = find_record(DBCF::by_code(code));
        if (!card)
            continue;
        const std::string_view country = codiso_to_nazione(card[DBCF::CFCI]);
        lines.add(Line(customer::length)
                      .put(tag, "CUS")
                      .put(customer::code, code)
                      .put(customer::name, card[DBCF::CFDE])
                      .put(customer::postcode, card[DBCF::CFcp])
                      .put(customer::town, card[DBCF::CFlo])
                      .put(customer::country, country)
                      .put(customer::second_country, country)
                      .put(customer::tax_number, card[card.blank(DBCF::CFPI) ? DBCF::CFcf : DBCF::CFPI]));
    }
}

// Fills the four columns from 159 on, so the line must have the extended length. The article's
// description is written even when the row has no agreement.
static void add_agreement(Line& line, const SoldRow& row, RecordView<DBMG::Stored> article)
{
    line.put(sale::description, article[DBMG::description]).put(sale::agreement, row.agreement);
    if (row.agreement.empty())
        return;
    const auto agreement = find_record(DBAC::by_code(row.agreement));
    if (!agreement)
        return;
    line.put(sale::agreed_with, agreement[DBAC::ACcl]);
    if (agreement[DBAC::ACcl] != row.customer)
        line.put(sale::difference, "<DIFF>");
}

static void add_sale(const SoldRow& row, FlashRecords records, ReportLines& lines)
{
    // Made before the article is looked up because both ways out use it: leave_out when there is
    // no article, add when the record is written.
    const std::string about = MGetString(text_id::RPDR, {std::to_string(row.document), row.article});
    const auto article = find_record(DBMG::by_code(row.article));
    if (!article)
        return lines.leave_out(about);
    const bool is_extended = records == FlashRecords::with_agreements;
    Line line(is_extended ? sale::extended_length : sale::length);
    // The receiver is always written, the customer only when he is somebody else: buyer A without
    // a destination gives A and a blank, buyer A with destination B gives B and A.
    line.put(tag, "PRS")
        .put(sale::receiver, receiver_of(row))
        .put(sale::customer, receiver_of(row) == row.customer ? "" : row.customer)
        .put(sale::article, article[DBMG::alternative_code])
        .put(sale::quantity, as_counted(row.pieces))
        .put(sale::document, row.document)
        .put_day(sale::day, row.date);
    if (is_extended)
        add_agreement(line, row, article);
    lines.add(line, about);
}

// ---- The statistic

bool has_hardware_vendor()
{
    return !FirmSettings(group).value("identificativo").empty();
}

static bool has_mark(const STVE::Options& wanted)
{
    return wanted.codes.from.starts_with('#') || wanted.codes.from.starts_with('$');
}

// Without a mark the answer is none and nothing is said. A refusal is told here; when the file is
// wanted, write tells how it ended.
static PartnerFile asked_for(const STVE::Options& wanted)
{
    constexpr int one_level = 1;
    if (!has_mark(wanted))
        return PartnerFile::none;
    FirmSettings agreed(group);
    SentFile sent;
    // Built and thrown away: its calls to needed() are what fills agreed.missing(), so a setting
    // added to the head is checked here too.
    head_record({}, {}, agreed);
    sent.at = agreed.missing();
    // A missing setting goes before a wrong level; with both, only the setting is told.
    const Result possible = !sent.at.empty() ? refusal::firm_setting_missing
        : wanted.second != one_level         ? refusal::report_on_one_level
                                             : 0;
    if (possible.ok())
        return PartnerFile::wanted;
    tell_sent(text_id::RPFL, possible, sent);
    return PartnerFile::refused;
}

// Relies on asked_for having found a mark: the first character goes whatever it is, and substr(1)
// of an empty code would throw. "$12345" gives the extended records and "12345" for the head.
static void write(const STVE::Options& wanted, std::vector<SoldRow> rows)
{
    SentFile sent;
    const FlashRecords records
        = wanted.codes.from.starts_with('$') ? FlashRecords::with_agreements : FlashRecords::plain;
    const Result written
        = create_hp_flash_file(std::move(rows), wanted.codes.from.substr(1), wanted.period, records, sent);
    tell_sent(text_id::RPFL, written, sent);
}

void install_vendor_sell_out()
{
    install_sales_files({asked_for, write});
}

STVE::Options proposed_for_vendor()
{
    constexpr int by_article = 2;  // every row has one; without a category it would stay out
    STVE::Options proposed;
    proposed.first = by_article;
    proposed.period = month_before(today());
    // The bare mark is enough for asked_for and leaves the head's text empty.
    proposed.codes.from = "#";
    for (const auto kind : {STVE::Kinds::pro_forma, STVE::Kinds::notes})
        proposed.kinds[kind] = false;  // their goods come again in the invoice, perhaps next month
    return proposed;
}

void open_vendor_sell_out()
{
    auto statistic = std::make_unique<SalesStatisticsPanel>();
    statistic->options = proposed_for_vendor();
    open_panel(std::move(statistic));
}

}

Result create_hp_flash_file(std::vector<norvo::SoldRow> rows, std::string_view text,
    const norvo::Range<DayNumber>& period, norvo::FlashRecords records, norvo::SentFile& sent)
{
    using namespace norvo;
    OutFile file(program_folder() + "/FlashPavlot.txt");
    // Stable, so sales of the same customer and article stay in the order in which they came. The
    // lambda must take its row by reference, as std::tie keeps references into it.
    std::ranges::stable_sort(
        rows, {}, [](const SoldRow& row) { return std::tie(row.customer, row.article); });
    FirmSettings agreed(group);
    ReportLines lines;
    lines.add(head_record(text, period, agreed));
    add_customers(rows, lines);
    for (const SoldRow& row : rows)
        add_sale(row, records, lines);
    // The trailer counts itself, so it is added last: a head, two customers and three sales are
    // six lines, and it says 7.
    lines.add(Line(trailer::length).put(tag, "TRL").put(trailer::records, lines.count() + 1));
    lines.put_into(file, sent);
    return file.commit();
}
