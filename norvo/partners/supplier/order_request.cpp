/*
 * Writes a purchase order as fixed-width records and sends the file to the supplier.
 * crea_file_quarvgate leads: it reads the order, has write_request put down the header, one record
 * for each row of goods and the two addresses, and commits the file before anything is sent. The
 * setting for the way then decides whether the file just stays, goes out by FTP, or travels inside
 * one web request whose answer is searched for a verdict. Sending starts from the file on disk, so
 * what leaves is what is kept.
 */
#include "norvo/partners/supplier/order_request.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "common/supplier-service.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/side_work.h"
#include "norvo/partners/distributor/sent_order.h"
#include "norvo/partners/supplier/service.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/trade/sale_prices.h"

#include <algorithm>

namespace norvo::supplier {

using fixed::Column;
using fixed::letters;
using rules::Dec;

// ---- The records

constexpr Column right(std::size_t place, std::size_t width)
{
    return {place, width, Column::Fill::blanks_before};
}

// Places count from 0. The last column, agent at 203 with 2 letters, ends exactly at 205.
constexpr std::size_t header_length = 205;
constexpr Column header_mark = letters(0, 11), action = letters(20, 3), customer = letters(25, 8),
                 access_code = letters(33, 36), number = letters(69, 13), date = letters(82, 10),
                 delivery = letters(92, 10), answer = letters(102, 1), notes = letters(103, 50),
                 more_notes = letters(153, 50), agent = letters(203, 2);
// A table that well_formed refuses stops the build, before any file can be written with it.
static_assert(fixed::well_formed(
    {header_mark, action, customer, access_code, number, date, delivery, answer, notes, more_notes, agent},
    header_length));

constexpr std::size_t item_length = 173;
constexpr Column item_mark = letters(0, 7), suppliers_code = letters(20, 16), quantity = right(45, 11),
                 currency = letters(56, 3), price = right(59, 14), description = letters(73, 40);
static_assert(
    fixed::well_formed({item_mark, suppliers_code, quantity, currency, price, description}, item_length));

constexpr std::size_t party_length = 312;
// Gaps are part of the layout: address ends at 110 and postcode starts at 120, so a place can't be
// reckoned from the column before.
constexpr Column party_mark = letters(0, 6), name = letters(20, 40), more_name = letters(60, 10),
                 address = letters(70, 40), postcode = letters(120, 5), town = letters(125, 40),
                 province = letters(175, 2), telephone = letters(177, 16), fax = letters(209, 16),
                 tax_code = letters(225, 16), vat_number = letters(241, 11), email = letters(252, 40),
                 code = letters(302, 6);
static_assert(fixed::well_formed({party_mark, name, more_name, address, postcode, town, province, telephone,
                                     fax, tax_code, vat_number, email, code},
    party_length));

// ---- Filling them

static fixed::Line record(std::size_t length)
{
    return fixed::Line(length, fixed::Letters::as_stored);
}

// With a point. One that has no room is none.
static std::optional<std::string> with_point(const Column& column, const Dec& figure)
{
    // The quantity has 11 places: 12345678.95 fits, 123456789.95 doesn't and gives nothing, so
    // that no figure goes out cut.
    const std::string text = fixed_to_puntostr(figure.at(2));
    return text.size() <= column.width ? std::optional(text) : std::nullopt;
}

static fixed::Line fill_orreq_header(const LinkSettings& settings, RecordView<DBAQ::Stored> order)
{
    const auto model = find_record(DBMG::by_code(settings.text(LinkSettings::model_article)));
    const std::string day = Kt2DateToISO8601String(order[DBAQ::date]);
    const std::string remarks = order[DBAQ::remarks];
    auto line = record(header_length);
    line.put(header_mark, "ORDERHEADER").put(action, "NEW").put(answer, "N");
    line.put(customer, settings.text(LinkSettings::customer_code))
        .put(access_code, settings.text(LinkSettings::access_code));
    line.put(number, std::to_string(order[DBAQ::internal_number])).put(date, day).put(delivery, day);
    line.put(notes, remarks).put(more_notes, remarks).put(agent, model[DBMG::agent]);
    return line;
}

// What an article without a card has no words for stays blank. He counts pieces.
static Result fill_orreq_row(
    const LinkSettings& settings, const Record<DBRA::Stored>& row, std::string& written)
{
    const auto article = find_record(DBMG::by_code(row[DBRA::article]));
    // A failed read ends the order. An article that merely has no card passes, and its record goes
    // out without code and price.
    if (article.failed())
        return article.result;
    // Both are tested before the record is begun, so a figure without room refuses the row.
    const auto ordered = with_point(quantity, pieces_of<Buying>(row));
    const auto price_in_lire = with_point(price, sale_price(article, today()).lire);
    if (!ordered || !price_in_lire)
        return refusal::figure_too_long;
    auto line = record(item_length);
    line.put(item_mark, "ITEMOUT").put(currency, "LIT").put(description, row[DBRA::description]);
    line.put(quantity, *ordered);
    if (article) {
        // The setting is a character: '2' gives slot 1. Anything outside '1' to '3' is clamped
        // into the three slots, '0' to the first and '9' to the third.
        const int place = settings.digit(LinkSettings::supplier_place) - '1';
        const auto slot = static_cast<std::size_t>(std::clamp(place, 0, 2));
        line.put(suppliers_code, article[DBMG::supplier[slot]][DBMG::Supplier::own_code]);
        line.put(price, *price_in_lire);
    }
    written = line.text();
    return 0;
}

namespace {

// The fields to read, so that one function fills both address records. They are set by position
// and share one type: town stands before postcode, and a swapped pair would still compile.
struct Party {
    const char* mark;
    TypedField<DBAQ::Stored, std::string> code, name, more_name, address, town, postcode, province;
};

constexpr Party goods {"SHIPTO", DBAQ::destination, DBAQ::destination_name, DBAQ::destination_more_name,
    DBAQ::destination_address, DBAQ::destination_town, DBAQ::destination_postcode,
    DBAQ::destination_province};
constexpr Party invoice {"BILLTO", DBAQ::invoiced, DBAQ::invoiced_name, DBAQ::invoiced_more_name,
    DBAQ::invoiced_address, DBAQ::invoiced_town, DBAQ::invoiced_postcode, DBAQ::invoiced_province};

}

static fixed::Line fill_orreq_party(const Party& party, RecordView<DBAQ::Stored> order)
{
    // Telephone, fax, e-mail and tax numbers are our own in both records; code, name and address
    // come from the order.
    const auto us = company_record();
    auto line = record(party_length);
    line.put(party_mark, party.mark).put(code, order[party.code]);
    line.put(name, order[party.name]).put(more_name, order[party.more_name]);
    line.put(address, order[party.address]).put(postcode, order[party.postcode]);
    line.put(town, order[party.town]).put(province, order[party.province]);
    line.put(telephone, us[TBUT::UTte]).put(fax, us[TBUT::UTfx]).put(email, us[TBUT::UTem]);
    line.put(tax_code, us[TBUT::UTcf]).put(vat_number, us[TBUT::UTpi]);
    return line;
}

static Result write_request(
    const LinkSettings& settings, const OrderOf<Buying>& order, SentFile& sent, OutFile& file)
{
    const auto write = [&](const std::string& line) { file.write(line + "\r\n"); };
    write(fill_orreq_header(settings, order.head).text());
    for (std::size_t i = 0; i < order.rows.size(); ++i) {
        // Rows of mere description get no record, yet i counts them, so sent.at names a row by its
        // place in the order.
        if (rules::is_description(order.rows[i][DBRA::article]))
            continue;
        std::string line;
        if (const Result filled = fill_orreq_row(settings, order.rows[i], line); !filled.ok()) {
            sent.at = row_in_words(i, order.rows[i][DBRA::article]);
            return filled;
        }
        write(line);
    }
    write(fill_orreq_party(goods, order.head).text());
    write(fill_orreq_party(invoice, order.head).text());
    // Reached only when each record was made. An early return leaves the file uncommitted.
    return file.commit();
}

// ---- Its way to him

std::string my_canonicalize_url(std::string_view text)
{
    std::string escaped;
    for (const char letter : text) {
        // Where char is signed, a letter above 127 would be negative and print as more than two
        // hex digits. E0 must give %E0.
        const auto byte = static_cast<unsigned char>(letter);
        // A blank becomes a plus, so a real plus must be escaped: A+B C gives A%2BB+C. The line
        // ends of the records turn into %0D%0A.
        const bool divides = std::string_view("&#%+").find(letter) != std::string_view::npos;
        if (letter == ' ')
            escaped += '+';
        else if (byte < ' ' || byte > 126 || divides)
            escaped += formatted("%%%02X", static_cast<int>(byte));
        else
            escaped += letter;
    }
    return escaped;
}

Verdict verdict_in(std::string_view reply)
{
    // A mark that is missing is at npos, the greatest position, and so loses to one that is there.
    // Equal positions mean that neither was found. In "KO 12 OK " the refusal at 0 comes before
    // the acceptance at 6.
    const std::size_t accepted = reply.find("OK ");
    const std::size_t refused = reply.find("KO ");
    return accepted == refused ? Verdict::unknown : accepted < refused ? Verdict::accepted : Verdict::refused;
}

static std::string request_with(const std::string& order)
{
    return "/jde_interop/upload.asp?object=ORDERREQUEST&format=ASCII&silent=yes&data="
        + my_canonicalize_url(order);
}

// A reply that never came doesn't tell whether the order arrived.
static Result send_by_http(const LinkSettings& settings, const FileSpec& order, const std::string& folder)
{
    std::vector<std::byte> content;
    if (const Result read = read_file(order, content); !read.ok())
        return read;
    std::string records(reinterpret_cast<const char*>(content.data()), content.size());
    // Made from the untouched records, because the replacement below changes them in place.
    const std::string request = request_with(records);
    // One moment names both files, so request and reply can be paired.
    const Kt2DateTime now = moment_now();
    const std::string moment = formatted("%#+T%#D.txt", now.time, now.day);
    // The header is the first record, so the column's place is also the offset in the file: 36
    // blanks from 33 on. The kept copy of the request thus has the records at their full length
    // but not the access code.
    const std::string kept
        = request_with(records.replace(access_code.place, access_code.width, access_code.width, ' '));
    // Noted before it is sent: if the note can't be written, nothing goes out.
    if (const Result noted = replace_file(folder + "http_req_" + moment, std::as_bytes(std::span(kept)));
        !noted.ok())
        return noted;
    const FileSpec reply = folder + "http_resp_" + moment;
    const Result asked = transfer_while_waiting(
        [server = http_server(settings), request, reply](const CopyProgress& progress) mutable {
            server.progress = progress;
            return Kt2INET_HTTPGetFile(server, request, reply, file_mode::replace_old);
        });
    // The request may have reached him by then, so this is told as unanswered. Other errors keep
    // their own code.
    if (asked == transfer_error::broken_off || asked == stopped_by_caller)
        return refusal::order_unanswered;
    if (!asked.ok())
        return asked;
    if (const Result read = read_file(reply, content); !read.ok())
        return refusal::order_unanswered;
    switch (verdict_in({reinterpret_cast<const char*>(content.data()), content.size()})) {
    case Verdict::accepted:
        return 0;
    case Verdict::refused:
        return refusal::order_refused_by_supplier;
    default:
        return refusal::order_unanswered;
    }
}

static Result send_by_ftp(const LinkSettings& settings, const FileSpec& order)
{
    // The name is joined to the folder as it stands, so the setting has to end with its separator.
    return transfer_while_waiting([server = ftp_server(settings), order,
                                      there = settings.text(LinkSettings::ftp_folder) + FAGetFileName(order)](
                                      const CopyProgress& progress) mutable {
        server.progress = progress;
        return Kt2INET_FTPPutFile(server, order, there);
    });
}

static std::string file_name(const LinkSettings& settings, RecordView<DBAQ::Stored> order)
{
    return safe_file_name(
        formatted("OrderRequest_%s_%d.txt", our_number(settings), order[DBAQ::internal_number]));
}

}

Result crea_file_quarvgate(std::int32_t card, norvo::SentFile& sent)
{
    using namespace norvo;
    using namespace norvo::supplier;
    const LinkSettings& settings = dati_conf_qvlk();
    std::string folder;
    OrderOf<Buying> order;
    Result result = outgoing_folder(folder);
    if (result.ok())
        result = read_sent_order<Buying>(card, order, sent);
    if (!result.ok())
        return result;
    const std::string name = file_name(settings, order.head);
    sent.path = folder + name;
    OutFile file(sent.path);
    result = write_request(settings, order, sent, file);
    if (!result.ok())
        return result;
    keep_private(sent.path);
    // Says that the file is written. It stands when the sending fails, and success replaces it
    // with the words for the way taken.
    sent.said = MGetString(text_id::SVGE, {name, zrt_udp.archive_name + "_Out"});
    // 1 keeps the file, 2 is FTP and anything else goes to the web server.
    const char way = settings.digit(LinkSettings::order_way);
    if (way == '1')
        return 0;
    result = way == '2' ? send_by_ftp(settings, sent.path) : send_by_http(settings, sent.path, folder);
    // A refusal and a missing answer are left to their own codes; for other failures sent.at
    // carries the number.
    if (result.ok())
        sent.said = MGetString(way == '2' ? text_id::SVFT : text_id::SVAC);
    else if (result != refusal::order_refused_by_supplier && result != refusal::order_unanswered)
        sent.at = MGetString(text_id::SVNS, {std::to_string(result.code)});
    return result;
}
