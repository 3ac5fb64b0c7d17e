/*
 * Writes two reports of fixed-width records for one dealer: the articles with stock, and the rows
 * of recent sales and returns. Both go through write_report, which reads the firm's settings,
 * opens the file, sets the records between a line of zeros and a line of nines, and commits;
 * collect_stock and collect_sales only supply the lines. quelp_esegui_export runs the reports
 * whose bits are set and tells how each went. The calls by hand and the timed work both end there,
 * the timed one under Unattended and in a session of its own.
 */
#include "norvo/partners/reports/distributor_reports.h"

#include "common/partners.h"
#include "common/reports.h"
#include "database/card_header.h"
#include "database/program_session.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/partners/reports/report_lines.h"
#include "norvo/prints/job.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"
#include "rules/stock_value.h"
#include "rules/vat.h"

namespace norvo {

using fixed::Column;
using fixed::letters;
using fixed::Line;
using fixed::right_aligned;
using fixed::well_formed;
using rules::Dec;
using rules::MovementType;

// write_report and reports_to_distributor have to read the same group, or the dealer's code would
// be found by one and not by the other.
static constexpr std::string_view group = "quelp";

// Both records begin with their kind, the dealer and a day.
static constexpr Column kind = letters(0, 3), dealer = letters(3, 3), day = fixed::digits(6, 8);

namespace on_shelves {
// Kind, dealer and day take places 0 to 13, so each report's own columns begin at 14. Places 80 to
// 97 and 142 to 165 belong to no column here.
constexpr std::size_t length = 173;
constexpr Column article = letters(14, 26);
constexpr Column description = letters(40, 40);
constexpr Column cost = right_aligned(98, 10, 2);
constexpr Column quantity = as_written(right_aligned(108, 8));
constexpr Column price = right_aligned(116, 10, 2);
constexpr Column barcode = letters(126, 16);
constexpr Column vat = right_aligned(166, 4, 2);
constexpr Column unit = letters(170, 2);
constexpr Column end = letters(172, 1);
static_assert(well_formed(
    {kind, dealer, day, article, description, cost, quantity, price, barcode, vat, unit, end}, length));
}

namespace sold {
// Places 111 to 128 and 160 to 244 belong to no column.
constexpr std::size_t length = 279;
constexpr Column reference = letters(14, 30);
constexpr Column mark = letters(44, 1);
constexpr Column article = letters(45, 26);
constexpr Column description = letters(71, 40);
constexpr Column invoiced = letters(129, 1);
constexpr Column sign = letters(130, 1);
constexpr Column quantity = cut(right_aligned(131, 8));
constexpr Column price = right_aligned(139, 10, 2);
constexpr Column cost = right_aligned(149, 10, 2);
constexpr Column zero = letters(159, 1);
constexpr Column movement = letters(245, 30);
constexpr Column time = letters(275, 4);
static_assert(well_formed({kind, dealer, day, reference, mark, article, description, invoiced, sign, quantity,
                              price, cost, zero, movement, time},
    length));
}

// His own code of an article; ours has a stop behind it.
static std::string code_for_him(RecordView<DBMG::Stored> article)
{
    const std::string alternative = article[DBMG::alternative_code];
    return alternative.empty() ? article[DBMG::MGCD] + "." : alternative;
}

// A file, from its name to the disk. `collect` answers why it can't be whole; `begun` hears of the folder and
// of the file.
template <class Collect>
static Result write_report(
    std::string_view prefix, std::size_t length, SentFile& sent, const Collect& collect,
    const std::function<void(int step)>& begun = [](int) {})
{
    // The settings come first: without the dealer's code the caller finds in sent.at what is
    // missing, and no file has been begun.
    FirmSettings agreed(group);
    const std::string dealer = agreed.needed("concessionario");
    sent.at = agreed.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    std::string folder;
    if (const Result ready = outgoing_folder(folder); !ready.ok())
        return ready;
    begun(2);
    OutFile file(folder + quelp_format_filename(prefix, dealer));
    if (const Result placed = file.check_place(); !placed.ok())
        return placed;
    begun(3);
    ReportLines lines;
    // The framing lines are as long as the records: a stock report begins with 173 zeros and ends
    // with 173 nines.
    lines.add(std::string(length, '0'));
    // A template for `collect`, which copies it for each record and fills its own columns in the
    // copy. The kind is the prefix without its underscore, "GPX" of "GPX_". The local string
    // `dealer` hides the column of that name, hence norvo::dealer.
    const Line record = Line(length).put(kind, prefix.substr(0, 3)).put(norvo::dealer, dealer);
    // A failure or a stop by the user returns here, before the closing line, put_into and commit,
    // so a partial report isn't committed.
    if (const Result collected = collect(record, lines); !collected.ok())
        return collected;
    lines.add(std::string(length, '9'));
    lines.put_into(file, sent);
    return file.commit();
}

// ---- The stock

// Cards that came from elsewhere may have the plain one alone.
static Dec price_with_vat(RecordView<DBMG::Stored> article, const Dec& rate)
{
    // `price` is a copy of the card's pair of amounts. With 0 euro in it the price is worked out
    // from the sale price and the rate; the card itself keeps its 0.
    rules::LireEuro price = article[DBMG::price_with_vat];
    if (price.euro.sign() == 0)
        cl_calcPconiva(price, article[DBMG::sale_price], rate, rules::PriceVat::with_price);
    return price.euro;
}

static Result collect_stock(const Line& record, ReportLines& lines)
{
    using namespace on_shelves;
    PleaseWait wait(MGetString(text_id::RPST), get_num_in_file(DBMG::code), Waits::can_be_stopped);
    VatRates rates;
    auto articles = scan(DBMG::by_code(), zrt_udp.warehouse);
    for (auto card : articles) {
        wait.step();
        // The stop goes back as a result that isn't ok, which ends write_report too.
        if (wait.stopped())
            return database::code::cancelled;
        // Articles at zero or below are passed over, so the report never has a negative quantity.
        // That an article is missing from it means no stock, not that the card is gone.
        const Dec on_hand = giacenza(rules::stock_on_hand(card));
        if (!rules::is_normal_article(card) || on_hand.sign() <= 0)
            continue;
        // Has to come before the columns are filled, as cost and price are read from `card` after
        // it.
        take_next_price(card, today());
        const Dec rate = rates[card[DBMG::vat_code]];
        lines.add(Line(record)
                      .put_day(day, today())
                      .put(article, code_for_him(card))
                      .put(description, card[DBMG::description])
                      .put(cost, rules::supplier_price(card).euro)
                      .put(quantity, as_counted(on_hand))
                      .put(price, price_with_vat(card, rate))
                      .put(barcode, card[DBMG::barcode])
                      .put(vat, rate)
                      .put(unit, card[DBMG::unit])
                      .put(end, "S"),
            MGetString(text_id::RPAR, {std::string(card[DBMG::MGCD])}));
    }
    return articles.result();
}

// ---- What was sold and taken back

static std::string time_of(RecordView<DBMV::Stored> movement)
{
    // The time is when the card was created, read by laying the card header over the movement's
    // own bytes. The day column beside it has the movement's date, so the two can belong to
    // different days.
    return time_text(
        RecordView<database::CardHeader>(movement.bytes())[database::card_header::created.time], 0);
}

static Result collect_rows(
    const Line& record, RecordView<DBMV::Stored> head, MovementType type, ReportLines& lines)
{
    using namespace sold;
    const std::string number = std::to_string(head[DBMV::number]);
    // What all rows of a movement share is put once; each row below starts from a copy. A movement
    // without an invoice number gets "0", one with it "1", and only customer returns get "-".
    const Line of_head = Line(record)
                             .put_day(day, head[DBMV::date])
                             .put(mark, "M")
                             .put(invoiced, head.blank(DBMV::invoice_number) ? "0" : "1")
                             .put(sign, type == MovementType::customer_return ? "-" : "+")
                             .put(zero, "0")
                             .put(movement, number)
                             .put(time, time_of(head));
    auto rows = scan(DBRM::by_head(head[DBMV::number]));
    for (const auto& row : rows) {
        if (row[DBRM::goods_of_others])
            continue;
        // A failed read ends the report, while an article that simply has no card only loses its
        // row.
        const auto card = find_record(DBMG::by_code(row[DBRM::article]));
        if (card.failed())
            return card.result;
        if (!card)
            continue;
        // The dealer counts in pieces. Where the row was typed in another unit, the price is
        // worked out again from the row's amount: 2 cartons at 12.00 that hold 24 pieces are worth
        // 24.00, so 24 pieces go out at 1.00.
        const Dec pieces = rules::pieces_of(row);
        const bool is_in_pieces = pieces == row[DBRM::quantity].typed();
        const rules::LireEuro unit_price = is_in_pieces
            ? row[DBRM::unit_value]
            : unit_price_that_gives(row[DBRM::quantity].at(row[DBRM::unit_value]), pieces);
        // The reference joins the movement's number and the row in three digits: row 2 of movement
        // 1234 gives "1234002".
        lines.add(Line(of_head)
                      .put(reference, number + formatted("%03d", row[DBRM::row]))
                      .put(article, code_for_him(card))
                      .put(description, card[DBMG::description])
                      .put(quantity, pieces)
                      .put(price, unit_price.euro)
                      .put(cost, rules::supplier_price(card).euro),
            MGetString(text_id::RPMR, {number, std::string(row[DBRM::article])}));
    }
    return rows.result();
}

static Result collect_sales(DayNumber up_to, const Line& record, ReportLines& lines)
{
    PleaseWait wait(MGetString(text_id::RPSO), get_num_in_file(DBMV::code), Waits::can_be_stopped);
    // From the first day of the month before up to and including `up_to`: for 15 March that is 1
    // February to 15 March. Runs on successive days therefore send many of the same movements
    // again.
    auto heads = scan_between(DBMV::by_date(month_before(up_to).from), DBMV::by_date(up_to));
    for (const auto& head : heads) {
        wait.step();
        if (wait.stopped())
            return database::code::cancelled;
        const MovementType type = MVReadCau(head[DBMV::causal]).type;
        const bool counts = type == MovementType::customer_return || type == MovementType::sale
            || type == MovementType::sale_to_invoice;
        // Movements of other types give an empty Result, which is ok, and the walk goes on.
        if (const Result read = counts ? collect_rows(record, head, type, lines) : Result(); !read.ok())
            return read;
    }
    return heads.result();
}

// ---- When they are written

bool reports_to_distributor()
{
    // Either is enough here, the option or a dealer's code in the settings. The timed work is
    // stricter and wants the option.
    return is_on(program_option::reports_to_distributor)
        || !FirmSettings(group).value("concessionario").empty();
}

void report_stock_to_distributor()
{
    ignore(quelp_esegui_export(distributor_report::stock), "it was told");
}

void report_sales_to_distributor()
{
    ignore(quelp_esegui_export(distributor_report::sell_out), "it was told");
}

// Nobody may sit at the desk: what went wrong waits for him.
static void tell_report(Code title, Result result, const SentFile& sent)
{
    // tell_sent comes first in either case. With nobody at the desk, its last message is passed on
    // only when the report failed or left something out; a whole report stays silent there.
    const bool is_whole = tell_sent(title, result, sent) && sent.left_out.empty();
    if (Unattended* const nobody = unattended(); nobody && !is_whole && !nobody->said.empty())
        tell_at_desk(nobody->said.back());
}

static void write_by_the_clock()
{
    // Declared before the session, so it's in force while the session opens and until it has
    // closed. Without a session no report is written.
    const Unattended nobody;
    const ProgramSession session(zrt_udp.company + 1);
    if (session.result().ok())
        ignore(quelp_esegui_export(distributor_report::stock | distributor_report::sell_out), "it was told");
}

void install_distributor_reports()
{
    // A second call returns at once, so the work is added to the schedule a single time.
    static bool is_installed = false;
    if (std::exchange(is_installed, true))
        return;
    add_timed_work({
        .is_wanted = [] { return holds_the_archive() && is_on(program_option::reports_to_distributor); },
        .times = [] { return std::pair<std::string, std::string>("1400", "2100"); },
        .run = write_by_the_clock,
    });
}

}

std::string quelp_format_filename(std::string_view prefix, std::string_view dealer)
{
    // Only the dealer's code is made fit for a file name; the prefix goes in as it is. The date
    // has no time in it, so both runs of one day get the same name.
    return std::string(prefix) + norvo::safe_file_name(dealer) + "_" + Kt2DateToAAAAMMGG(today()) + ".TXT";
}

Result quelp_esportazione_giacenze(norvo::SentFile& sent)
{
    using namespace norvo;
    // The default result lets the same function serve as `begun`, which passes a step alone. The
    // journal gets step 1, then 2 for the folder and 3 for the file as far as write_report comes,
    // and 99 with the outcome whatever it was.
    const auto note
        = [](int step, Result result = 0) { note_transfer(id("ESGI"), id("ESGI"), step, result, {}); };
    note(1);
    const Result written = write_report("GPX_", on_shelves::length, sent, collect_stock, note);
    note(99, written);
    return written;
}

Result quelp_esportazione_sellout(DayNumber up_to, norvo::SentFile& sent)
{
    using namespace norvo;
    return write_report("VPX_", sold::length, sent,
        [up_to](const auto& record, auto& lines) { return collect_sales(up_to, record, lines); });
}

Result quelp_esegui_export(int reports)
{
    using namespace norvo;
    note_transfer(id("ESEX"), id("ESEX"), reports, 0, {});
    // Stays ok when the stock isn't asked for, so that sell_out alone, 2, is still written. With 3
    // both are, the stock first. A failure of the sales is told but not returned.
    Result stock;
    if (reports & distributor_report::stock) {
        SentFile sent;
        stock = quelp_esportazione_giacenze(sent);
        tell_report(text_id::QLPA, stock, sent);
    }
    if (reports & distributor_report::sell_out && stock.ok()) {
        SentFile sent;
        const Result written = quelp_esportazione_sellout(today(), sent);
        tell_report(text_id::QLPB, written, sent);
    }
    return stock;
}
