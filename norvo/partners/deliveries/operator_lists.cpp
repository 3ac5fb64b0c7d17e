/*
 * Writes the lists that the warehouse operator gets: articles, goods to pick for customers, and
 * purchases that he is to take in. Each is gathered in memory as lines of fixed width, and goes to
 * a numbered file through write_list only when the reading has succeeded. The depositor's code
 * from the settings is needed first, as every line carries it. SentFile travels through all steps
 * and brings back the path, the setting that lacks and whatever was left out. Parts that don't
 * change are put into one line, which is then copied for each article or row.
 */
#include "norvo/partners/deliveries/operator_lists.h"

#include "common/deliveries.h"
#include "common/errors-sales.h"
#include "common/order-jobs.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "database/without_stock.h"
#include "kt4/base/format.h"
#include "norvo/cards/common_lists.h"
#include "norvo/exchange/file_number.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/orders/jobs/picking_list.h"
#include "norvo/partners/deliveries/operator_records.h"
#include "norvo/partners/distributor/sent_order.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/trade/trade_head.h"

#include <algorithm>
#include <map>

namespace norvo {

using rules::Dec;

bool has_warehouse_operator()
{
    return is_on(program_option::supplier_service);
}

static Result find_depositor(std::string& depositor, SentFile& sent)
{
    // On refusal `sent.at` names the setting that lacks, and the callers show it to the user; an
    // empty one means that the code was found.
    FirmSettings agreed("logistico");
    depositor = agreed.needed("depositante");
    sent.at = agreed.missing();
    return sent.at.empty() ? Result() : Result(refusal::firm_setting_missing);
}

// The list with its number; `sent` then says where it is.
static Result write_list(std::string_view prefix, TypedField<SYST::Stored, std::int32_t> counter,
    const std::string& records, SentFile& sent)
{
    std::string folder;
    if (const Result found = outgoing_folder(folder); !found.ok())
        return found;
    // The path depends on the number, so FileNumber is given a way to build it for any number that
    // it tries.
    FileNumber number(counter, [&](std::int32_t next) { return folder + zqx_format_filename(prefix, next); });
    if (!number.result().ok())
        return number.result();
    // Set before the writing, so `sent` names the file even when commit() then fails. Cutting off
    // the folder leaves the bare name for the message.
    sent.path = number.path();
    sent.said = MGetString(text_id::EDGE, {sent.path.substr(folder.size())});
    OutFile file(sent.path);
    file.write(records);
    return number.commit(file);
}

// ---- Articles

namespace logistics {

static constexpr std::string_view one = "0001000";

// A weight or a volume that nobody has typed counts as one.
static void put_measure(fixed::Line& line, const Column& column, const Dec& value)
{
    // Tested at the decimals of the column, not at full precision: in a column of three, 0.0004
    // has nothing left to show and also becomes one.
    if (value.at(column.decimals).sign() == 0)
        line.put(column, Dec(1));
    else
        line.put(column, value);
}

// What the lines of all articles say.
static fixed::Line line_of_any_article(std::string_view depositor_code)
{
    // Built once for a whole list. article_line takes it by value, so what one card puts in can't
    // remain in the next card's line.
    fixed::Line line(article::length, fixed::Letters::as_stored);
    line.put(article::kind, "01").put(depositor, depositor_code).put(article::variant, "VAR");
    for (const Column& column : article::units_hold)
        line.put(column, one);
    for (const Column& column : article::weight_units)
        line.put(column, "KG");
    for (const Column& column : article::weights_hold)
        line.put(column, one);
    return line.put(article::volume_unit, "DMC")
        .put(article::volume_holds, one)
        .put(article::location, "VSB0019999999000")
        .put(article::flags, "NNSSNNNS00N");
}

static fixed::Line article_line(RecordView<DBMG::Stored> card, fixed::Line line)
{
    const std::string unit = std::string(card[DBMG::unit]).starts_with("SET") ? "SET" : "PZ";
    // Sides of 30, 20 and 10 give 6000, and 6 after the division. One side left at zero makes the
    // volume zero, which put_measure then turns into one.
    const Dec volume
        = card[DBMG::height].times(card[DBMG::width], 6).times(card[DBMG::depth], 6).over(Dec(1000), 6);
    line.put(article::code, card[DBMG::MGCD])
        .put(article::description, zqx_sanitize_string(card[DBMG::description]))
        .put(article::long_description, zqx_sanitize_string(card[DBMG::long_description]));
    for (const Column& column : article::units)
        line.put(column, unit);
    for (const Column& column : article::weights)
        put_measure(line, column, card[DBMG::weight]);
    put_measure(line, article::volume, volume);
    return line.put(article::height, card[DBMG::height])
        .put(article::width, card[DBMG::width])
        .put(article::depth, card[DBMG::depth])
        .put(article::barcode, card[DBMG::barcode])
        .put(article::notes, zqx_sanitize_string(card[DBMG::remarks]));
}

}

Result write_articles(const std::string& depositor, SentFile& sent)
{
    // Stands before the first reading, so that its result, asked for before the file is written,
    // covers the whole scan.
    const database::AnswerWatch answers;
    std::string records;
    std::map<std::string, std::string> codes;  // as he knows them
    const fixed::Line any = logistics::line_of_any_article(depositor);
    auto articles = scan(DBMG::by_code(), database::without_stock);
    for (const auto& card : articles) {
        if (card[DBMG::kind] != DBMG::normal)
            continue;
        const std::string code = card[DBMG::MGCD];
        // Codes are compared as cut to his column. Were it 5 wide, ABCDE1 and ABCDE2 would both be
        // ABCDE to him. The first one keeps the place in the map; the later one is still written,
        // but reported together with it.
        const auto [twin, is_new]
            = codes.try_emplace(first_letters(code, logistics::article::code.width), code);
        const fixed::Line line = logistics::article_line(card, any);
        // A line with something that its columns can't take is left out whole and reported, and
        // the list goes on without it.
        if (line.is_sound())
            records += line.text() + "\r\n";
        else
            sent.left_out.push_back(MGetString(text_id::OPME, {code}));
        if (!is_new)
            sent.left_out.push_back(MGetString(text_id::OPTW, {twin->second, code}));
    }
    // The loop ends in the same way after the last card and after a failed reading, so only this
    // tells a full list from a broken one.
    if (!articles.result().ok())
        return articles.result();
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    return write_list("CAT", SYST::last_article_list, records, sent);
}

void send_articles_to_operator()
{
    SentFile sent;
    const Result written = zqx_esportazione_dbmg(sent);
    const std::string what = MGetString(text_id::OPNA);
    // The missing setting is added to the failure only when there is one. What was left out is
    // told after success alone, since say_outcome isn't reached otherwise.
    if (tell_failure(written, sent.at.empty() ? what : what + "\n" + sent.at).ok())
        say_outcome(in_words(sent));
}

// ---- Orders

namespace logistics {

// What differs between the two ways of the goods, chosen at compile time. order_line is written
// once and takes its record kinds and the place of the destination from here.
template <class Side> struct Direction;
template <> struct Direction<Selling> {
    static constexpr std::string_view of_head = "20", of_row = "21", way = "S";
    static constexpr OfHead::Text destination = DBOR::destination;
    static OfHead::Address place() { return Selling::fields.head.destination_address; }
};
template <> struct Direction<Buying> {
    static constexpr std::string_view of_head = "10", of_row = "11", way = "F";
    static constexpr OfHead::Text destination = DBAQ::destination;
    static OfHead::Address place()
    {
        using namespace DBAQ;
        // A purchase keeps the address where the goods go in columns of its own, apart from the
        // supplier's, which the common head fields describe.
        return {destination_name, destination_more_name, destination_address, destination_town,
            destination_postcode, destination_province};
    }
};

static std::string year_day_month(DayNumber day)
{
    // The day comes before the month: 5 March 2024 is "20240503". picking_line relies on the year
    // being the first four digits.
    const CalendarDate date = calendar_date(day);
    return formatted("%04d%02d%02d", date.year, date.day, date.month);
}

static void put_party(fixed::Line& line, const AddressColumns& columns, std::string_view code, TradeHead head,
    const OfHead::Address& address)
{
    line.put(columns.code, code)
        .put(columns.name, head[address.name])
        .put(columns.more_name, head[address.more_name])
        .put(columns.address, head[address.address])
        .put(columns.town, head[address.town])
        .put(columns.postcode, head[address.postcode])
        .put(columns.province, head[address.province]);
    // Name and address are those written in the order, while the country comes from the party's
    // card. Without a card nothing is put in that column.
    if (const auto card = find_record(DBCF::by_code(code)))
        line.put(columns.country, zqx_to_nazione(card[DBCF::CFCI]));
}

// What both kinds of orders say of their heads and rows.
template <class Side>
static fixed::Line order_line(
    RecordView<typename Side::Head> order, std::string_view depositor_code, std::string_view list_date)
{
    using Kind = Direction<Side>;
    // TradeHead is given the bytes of this copy instead of the caller's view, and the copy has to
    // live as long as `from` does.
    Record<typename Side::Head> copy(order.bytes());
    const TradeHead from(Side::fields.head, copy.bytes());
    // He gets the internal number in both the head and the row part, whereas messages to the user
    // name a customer's order by DBOR::number.
    const std::string number = std::to_string(order[Side::internal_number]);
    fixed::Line line(order_length, fixed::Letters::as_stored);
    line.put(head::kind, Kind::of_head)
        .put(depositor, depositor_code)
        .put(head::direction, Kind::way)
        .put(head::list_date, list_date)
        .put(head::order, number)
        .put_day(head::order_date, from[&OfHead::date])
        .put(head::no_date, "00000000")
        .put(head::location, "VSB")
        .put_day(head::delivery_date, order[Side::delivery_date])
        .put(head::end, "S");
    put_party(line, head::party, from[&OfHead::party], from, Side::fields.head.address);
    put_party(line, head::destination, from[Kind::destination], from, Kind::place());
    line.put(row::kind, Kind::of_row)
        .put(row::depositor, depositor_code)
        .put(row::direction, Kind::way)
        .put(row::list_date, list_date)
        .put(row::order, number)
        .put(row::moved, "0000000000")
        .put(row::state, "2")
        .put(row::zeros, "000000000000")
        .put(row::end, "S");
    return line;
}

// Who ships knows an article by its code alone, so he counts pieces.
template <class Side>
static void put_row(
    fixed::Line& line, int number, RecordView<typename Side::Row> ordered, const rules::RowQuantity& quantity)
{
    // A row of 2 boxes with 12 pieces each goes out as 24. A negative quantity makes the line
    // unsound, so callers have to skip such rows or look at is_sound() afterwards.
    line.put(row::number, number)
        .put(row::article, ordered[Side::article])
        .put(row::quantity, rules::unit_of<Side>(ordered).pieces_in(quantity));
}

static std::string_view carriage_of(OrderHead order)
{
    // Terms given by code are written out into the copy, so the order stays as it is. Without a
    // code the text typed in the order decides, and an empty one gives "002".
    Record<DBOR::Stored> copy(order.bytes());
    if (!order.blank(DBOR::delivery_terms))
        take_delivery_terms({Selling::fields.head, copy.bytes()});
    const std::string terms = copy[DBOR::delivery_text];
    return terms.starts_with('F') || terms.starts_with('f') ? "001" : "002";
}

static fixed::Line picking_line(OrderHead order, std::string_view depositor_code)
{
    // Asked for once, so that all dates of the line agree even when midnight passes in between.
    const DayNumber day = today();
    const std::string date = year_day_month(day);
    const std::string year = date.substr(0, 4);
    const int carried_by = order[DBOR::carried_by];
    fixed::Line line = order_line<Selling>(order, depositor_code, date);
    return line.put(head::year, year)
        .put_day(head::today, day)
        .put_day(head::today_again, day)
        .put(head::service, "BAR")
        .put(head::priority, "003")
        .put(head::carriage, carriage_of(order))
        .put(head::carried_by,
            carried_by == DBDF::by_sender          ? "003"
                : carried_by == DBDF::by_recipient ? "002"
                                                   : "001")
        .put(head::choices, "ES")
        .put(row::year, year)
        .put_day(row::today, day);
}

namespace {

// Collects one list over many calls: opening finds the depositor's code, each further call adds
// the rows of one order, and closing writes the file. Nothing reaches the disk before that, and
// the members aren't emptied, so each list needs an object of its own.
class Pickings final : public PickingList {
public:
    Result zqx_open_esportazione_prelievi(std::string& about) override
    {
        const Result found = find_depositor(depositor_code, sent);
        about = sent.at;
        return found;
    }
    void zqx_esportazione_prelievi(std::span<const RowToEvade> rows) override
    {
        // front() below needs at least one row.
        if (rows.empty())
            return;
        // What comes back, or is taken off the price, joins the goods once he has shipped them.
        if (std::ranges::none_of(rows, [](const RowToEvade& row) { return row.quantity.sign() > 0; })) {
            sent.left_out.push_back(
                MGetString(text_id::OPRE, {std::to_string(rows.front().order[DBOR::number])}));
            return;
        }
        // The head comes from the first row's order and is copied for the others, so all rows of a
        // call must belong to the same order.
        const fixed::Line order = picking_line(rows.front().order, depositor_code);
        for (const RowToEvade& leaving : rows) {
            // Skipped without a word, unlike a row that doesn't fit. A row of zero isn't skipped
            // when another row of the order has goods to leave.
            if (rules::is_description(leaving.row[DBRO::article]) || leaving.quantity.sign() < 0)
                continue;
            fixed::Line line = order;
            put_row<Selling>(line, leaving.row[DBRO::row], leaving.row, leaving.quantity);
            if (line.is_sound())
                records += line.text() + "\r\n";
            else
                sent.left_out.push_back(MGetString(text_id::OPRO,
                    {std::to_string(leaving.order[DBOR::number]),
                        row_in_words(static_cast<std::size_t>(leaving.row[DBRO::row] - 1),
                            leaving.row[DBRO::article])}));
        }
    }
    Result zqx_close_esportazione_prelievi(std::string& said) override
    {
        // Comes first, so that no file is made from orders that were only partly read.
        if (const Result missed = answers.result(); !missed.ok())
            return missed;
        // Having nothing to pick is no failure: no file is written, and `said` is filled only when
        // something was left out.
        if (records.empty()) {
            if (!sent.left_out.empty())
                said = MGetString(text_id::EVpn) + in_words(sent);
            return 0;
        }
        const Result written = write_list("CUTR", SYST::last_picking_list, records, sent);
        // Taken whether or not the writing succeeded, so the caller can tell what was left out in
        // either case.
        said = in_words(sent);
        return written;
    }

private:
    const database::AnswerWatch answers;
    std::string depositor_code;
    std::string records;
    SentFile sent;
};

}

}

void install_picking_lists()
{
    // The option is asked for each time a list is wanted, not at installation, so a change to it
    // counts from the next list on. nullptr stands for no such list.
    install_picking_list([]() -> std::unique_ptr<PickingList> {
        return has_warehouse_operator() ? std::make_unique<logistics::Pickings>() : nullptr;
    });
}

}

using namespace norvo;

Result norvo::check_announcement(std::int32_t number, SentFile& sent)
{
    std::string depositor;
    OrderOf<Buying> order;
    // The setting is looked for first, so its lack is told before anything about the order.
    // Nothing is written here.
    Result result = find_depositor(depositor, sent);
    if (result.ok())
        result = read_card(number, order);
    return result.ok() ? names_articles(order) : result;
}

Result zqx_esportazione_dbmg(SentFile& sent)
{
    std::string depositor;
    const Result found = find_depositor(depositor, sent);
    return found.ok() ? write_articles(depositor, sent) : found;
}

Result zqx_esportazione_dbaq(std::int32_t number, SentFile& sent)
{
    const database::AnswerWatch answers;
    std::string depositor;
    OrderOf<Buying> order;
    Result result = find_depositor(depositor, sent);
    if (result.ok())
        result = read_sent_order<Buying>(number, order, sent);
    if (result.ok())
        result = names_articles(order);
    if (!result.ok())
        return result;
    std::string records;
    Result no_room;
    // The list bears the purchase's own date, where a picking list bears today's.
    const fixed::Line head = logistics::order_line<Buying>(
        order.head, depositor, logistics::year_day_month(order.head[DBAQ::date]));
    for (std::size_t i = 0; i < order.rows.size(); ++i) {
        const std::string article = order.rows[i][DBRA::article];
        if (!rules::names_article(article))
            continue;
        fixed::Line line = head;
        // The number is the row's place in the order, with gaps where rows name no article: if row
        // 2 is a description, rows 1 and 3 go out as 1 and 3.
        logistics::put_row<Buying>(
            line, static_cast<int>(i + 1), order.rows[i], order.rows[i][DBRA::quantity]);
        if (line.is_sound()) {
            records += line.text() + "\r\n";
            continue;
        }
        // Each refused row is reported with its own reason, but `no_room` keeps only that of the
        // last.
        no_room = order.rows[i][DBRA::quantity].sign() < 0 ? refusal::negative_quantity
                                                           : refusal::figure_too_long;
        sent.left_out.push_back(row_in_words(i, article) + ": " + failure_in_words(no_room));
    }
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    // Rows that fit are sent even when others were left out. With none to send there is no file,
    // and the last refusal becomes the result.
    return records.empty() ? no_room : write_list("CETR", SYST::last_purchase_list, records, sent);
}

std::string zqx_format_filename(std::string_view prefix, std::int32_t number)
{
    // With "CAT" and 12 this gives CAT0000012. A number of more than seven digits isn't cut but
    // makes the name longer.
    return formatted("%s%07d", prefix, number);
}

std::string zqx_sanitize_string(std::string_view text)
{
    // in_ascii marks a sign that it can't render with '?', so real question marks are set aside
    // first and put back afterwards. With X for such a sign, "aXb?c" is cut into "aXb" and "c";
    // the first becomes "a?b", then "a b", and the whole "a b?c". min() turns "not found" into the
    // length of the text, which ends the recursion.
    const std::size_t asked = std::min(text.find('?'), text.size());
    std::string plain = in_ascii(text.substr(0, asked));
    std::ranges::replace(plain, '?', ' ');  // a sign that has no plain letter
    return asked == text.size() ? plain : plain + '?' + zqx_sanitize_string(text.substr(asked + 1));
}

std::string zqx_to_nazione(std::int32_t country)
{
    const std::string code = list_entry(id("liso"), country);
    // An entry that isn't exactly two letters long, an empty one included, counts as Italy.
    return code.size() == 2 ? code : "IT";
}
