/*
 * Turns a tab-divided text of shipped goods into rows of the open sales document. The text is
 * first read whole into ShippedLine records, and the serial numbers a row asks for are hung on it.
 * Then each record is matched to an open order row and queued under its order; the document is
 * written when the matching is over, one order after the other. The queue points to the parsed
 * records, so these must neither move nor die before the writing ends. Journal and counters run
 * through both passes.
 */
#include "norvo/partners/shipment_import.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/shared_keys.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/edi/settings.h"
#include "norvo/partners/file_import.h"
#include "norvo/sales/document_card.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "norvo/trade/letter.h"
#include "records/DBMG.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>

namespace norvo {

using rules::Dec;

// ---- The file

static std::optional<std::int32_t> whole_number(const std::string& text)
{
    // Nine digits stay below the limit of 2,147,483,647, so stoi can't throw. Leading zeros don't
    // count: 0000000000123 is 123.
    constexpr std::size_t most_digits = 9;
    // Zeros alone, or an empty field, leave nothing after the cut and give 0, not a failure. A
    // sign, a blank or a point gives no number.
    const std::string digits = text.substr(std::min(text.find_first_not_of('0'), text.size()));
    if (digits.size() > most_digits || !std::ranges::all_of(digits, is_digit))
        return {};
    return digits.empty() ? 0 : std::stoi(digits);
}

namespace {

// Takes the lines in file order, then done() once. The count of serial numbers still awaited is
// what ties one line to the next; while it is above zero, the last row in rows is the one they
// belong to.
class ShipmentFile {
public:
    ShipmentFile(PartnerJournal& journal, ImportedShipment& shipment)
        : journal(journal)
        , shipment(shipment)
    {
    }

    void take(int number, std::string_view line)
    {
        constexpr std::size_t serial_width = 30;
        const std::string kind = next_field_within(line, 2);
        if (kind == "3" && missing_serials > 0) {
            rows.back().serials.push_back(next_field_within(line, serial_width));
            --missing_serials;
        } else if (kind == "3") {
            journal.add(formatted("Matricola in eccesso riga %d", number));
        } else {
            tell_missing(number);
            if (kind == "1" || kind == "2")
                take_row(number, line, kind == "2");
        }
    }

    std::vector<ShippedLine> done(int last_line)
    {
        tell_missing(last_line);
        return std::move(rows);
    }

private:
    void tell_missing(int number)
    {
        if (const int count = std::exchange(missing_serials, 0))
            journal.add(formatted("%d Matricole non presenti riga %d", count, number));
    }

    void take_row(int number, std::string_view line, bool has_serials)
    {
        const auto order = whole_number(next_field_within(line, 16));
        std::string article = next_field_within(line, 16);
        const auto pieces = whole_number(next_field_within(line, 10));
        // missing_serials is 0 here, since take() has just settled the row before. The serial
        // numbers of a refused row are therefore told as surplus instead of joining an earlier
        // row.
        if (!order || !pieces) {
            ++shipment.refused;
            journal.add(MGetString(text_id::SHNU, {std::to_string(number)}));
            return;
        }
        rows.push_back({number, *order, std::move(article), *pieces, next_field_within(line, 30), {}});
        missing_serials = has_serials ? *pieces : 0;
    }

    PartnerJournal& journal;
    ImportedShipment& shipment;
    std::vector<ShippedLine> rows;
    int missing_serials = 0;
};

}

std::vector<ShippedLine> parse_shipment(
    std::string_view file, PartnerJournal& journal, ImportedShipment& shipment)
{
    constexpr std::size_t longest = 1024;
    ShipmentFile rows(journal, shipment);
    int number = 0;
    for (const std::string_view line : lines_in(file))
        rows.take(++number, line.substr(0, longest));
    return rows.done(number);
}

// ---- Into the document

namespace {

// A row of an order that the file has reached.
struct ReachedRow {
    std::string article;
    // What was left to ship when the file first came to this row. It stays fixed while shipped
    // grows.
    Dec open;
    Dec shipped;

    bool is_covered() const { return shipped.compare(open) >= 0; }
};

class ShipmentTaker {
public:
    ShipmentTaker(std::string customer, PartnerJournal& journal, ImportedShipment& count)
        : customer(std::move(customer))
        , journal(journal)
        , count(count)
    {
    }

    void match(const ShippedLine& line);
    void write();

private:
    using Place = std::pair<std::int32_t, int>;  // the order and its row

    struct Parcel {
        const ShippedLine* line;
        ShippedRow row;
        bool has_reference;
    };

    bool find_row(const ShippedLine& line, const std::string& article);
    void refuse(const ShippedLine& line, const std::string& why);
    void write_order(std::int32_t number, std::vector<Parcel>& parcels);
    void name_open_rows();

    const std::string customer;
    PartnerJournal& journal;
    ImportedShipment& count;
    std::vector<std::pair<std::int32_t, std::vector<Parcel>>> orders;  // as the file names them
    // Shared by the whole file, so that several lines for one order row add up. Sorted by order
    // and row, which is also how open rows are named.
    std::map<Place, ReachedRow> reached;
    std::set<std::string> containers;  // goods without one are a parcel of their own
};

}

void ShipmentTaker::match(const ShippedLine& line)
{
    // Tells apart the two refusals: the code is on no article, or it is but none of those articles
    // has an open row in this order.
    bool is_known = false;
    if (!line.article.empty())
        for (const auto& key : {DBMG::by_barcode, DBMG::by_alternative_code})
            for (const auto& article : scan(as_on_file(key, line.article))) {  // several may share it
                if (find_row(line, article[DBMG::MGCD]))
                    return;
                is_known = true;
            }
    if (is_known)
        refuse(line,
            formatted("Riga ordine cliente NON TROVATA! num %d - %.16s - %.6s - riga %d", line.order,
                line.article, customer, line.line));
    else
        refuse(line, formatted("Codice Articolo %.16s non trovato! riga %d", line.article, line.line));
}

// Its serial numbers follow it in the file, and belong to nothing now.
void ShipmentTaker::refuse(const ShippedLine& line, const std::string& why)
{
    ++count.refused;
    journal.add(why);
    for (int serial = 1; serial <= std::ssize(line.serials); ++serial)
        journal.add(formatted("Matricola in eccesso riga %d", line.line + serial));
}

// Two rows of one article are filled one after the other.
bool ShipmentTaker::find_row(const ShippedLine& line, const std::string& article)
{
    constexpr std::size_t before_code = 2;  // of a container: what kind of code it is
    for (const auto& row : scan(DBRO::by_article(article, customer, line.order))) {
        if (!row[DBRO::counts] || row[DBRO::fully_evaded])
            continue;
        const Place place {line.order, row[DBRO::row]};
        auto found = reached.find(place);
        if (found == reached.end()) {
            // Asked once per row, when it is first reached. Later lines are measured against this
            // figure through shipped, because nothing they queue is in the document yet.
            const Dec open = open_beside_document(row);
            if (open.sign() <= 0)
                continue;  // an earlier file has filled it
            found = reached.emplace(place, ReachedRow {article, open, {}}).first;
        }
        // Tested before the pieces are added, so a line is never split between rows. With 10 open,
        // lines of 6 and 6 both go here and make 12; a third looks for the next row.
        if (found->second.is_covered())
            continue;
        found->second.shipped = found->second.shipped + line.pieces;
        auto order = std::ranges::find(orders, line.order, [](const auto& known) { return known.first; });
        if (order == orders.end())
            order = orders.emplace(order, line.order, std::vector<Parcel>());
        // AB123 gives 123, while AB alone is kept, as cutting it would leave nothing.
        const std::string parcel
            = line.parcel.size() > before_code ? line.parcel.substr(before_code) : line.parcel;
        order->second.push_back(
            {&line, {.row = row[DBRO::row], .pieces = line.pieces, .parcel = parcel, .serials = line.serials},
                !row.blank(DBRO::reference)});
        return true;
    }
    return false;
}

void ShipmentTaker::write_order(std::int32_t number, std::vector<Parcel>& parcels)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    std::vector<ShippedRow> rows;
    for (const Parcel& parcel : parcels)
        rows.push_back(parcel.row);
    // The order is shipped in one call, so a failure refuses its rows together. write() then goes
    // on with the next order.
    if (const Result taken = ship_into_document(order, rows); !taken.ok()) {
        count.refused += static_cast<int>(rows.size());
        return print_kpz_error_line(
            journal, taken, MGetString(text_id::SHNO, {std::to_string(number), failure_in_words(taken)}));
    }
    if (!order[DBOR::confirmed])
        journal.add(formatted("ATTENZIONE: num %d - %s", number, failure_in_words(refusal::order_is_draft)));
    if (order.blank(DBOR::their_reference))
        journal.add(formatted("Riferimento Ordine NON TROVATO! num. int. %d - num. prog. %d - riga %d",
            number, order[DBOR::number], parcels.front().line->line));
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const ShippedLine& line = *parcels[i].line;
        // rows was copied from parcels in the same order, so i is one line in both. taken is what
        // ship_into_document left there.
        const Dec& taken = rows[i].taken;
        if (taken != rows[i].pieces)
            journal.add(MGetString(text_id::SHMO,
                {std::to_string(line.line), std::to_string(line.pieces), figure_in_words(taken)}));
        if (line.pieces == 0)
            journal.add(MGetString(text_id::SHNZ, {std::to_string(line.line)}));
        // What the document took nothing of counts as refused, and its container doesn't count as
        // a parcel.
        if (taken.sign() <= 0) {
            ++count.refused;
            continue;
        }
        ++count.taken;
        // Gathered over the orders, each code once: lines in AB1, AB1 and none make 2 parcels.
        containers.insert(line.parcel);
        if (!parcels[i].has_reference)
            journal.add(formatted("ATTENZIONE: num %d - riga %d - progr %d - Riferimento interno VUOTO",
                number, rows[i].row, order[DBOR::number]));
        journal.add(formatted("OK num %d - %.16s - %.6s - qta %s riga %d", number, line.article, customer,
            figure_in_words(taken), line.line));
    }
}

void ShipmentTaker::name_open_rows()
{
    for (const auto& [place, row] : reached) {
        if (row.is_covered())
            continue;
        const auto order = find_record(DBOR::by_internal_number(place.first));
        journal.add(
            formatted("ATTENZIONE: RIGA NON EVASA TOTALMENTE num int. %d - num prog. %d - cod. art. %.16s!",
                place.first, order[DBOR::number], row.article));
    }
}

void ShipmentTaker::write()
{
    // The orders come first, as they fill the counters and containers used below.
    for (auto& [number, parcels] : orders)
        write_order(number, parcels);
    if (codice_cliente_is_amazon(customer))
        name_open_rows();
    // With nothing taken, the document's count of parcels isn't touched.
    if (count.taken > 0)
        set_parcels_of_document(static_cast<int>(containers.size()));
}

// Fails only when there is no customer or the file can't be read. Refused rows still give 0, and
// the counters and journal tell of them.
Result import_shipment(const std::string& path, PartnerJournal& journal, ImportedShipment& shipment)
{
    const auto customer = customer_being_served();
    if (!customer || customer->empty()) {
        journal.add("ERRORE BLOCCANTE: Specificare il codice del cliente!");
        return refusal::no_open_document;
    }
    std::string file;
    if (const Result read = read_text(path, file); !read.ok())
        return read;
    // Kept in a variable until the end because the taker points into it.
    const std::vector<ShippedLine> lines = parse_shipment(file, journal, shipment);
    ShipmentTaker taker(*customer, journal, shipment);
    for (const ShippedLine& line : lines)
        taker.match(line);
    taker.write();
    return 0;
}

}

void import_file_sscc()
{
    using namespace norvo;
    import_partner_file(
        text_id::SHTI, text_id::SHNI, [](const std::string& path, PartnerJournal& journal) -> FileOutcome {
            ImportedShipment shipment;
            // A failure here comes before any line is parsed, so the summary then says 0 and 0.
            const Result result = import_shipment(path, journal, shipment);
            return {result,
                MGetString(
                    text_id::SHSU, {std::to_string(shipment.taken), std::to_string(shipment.refused)})};
        });
}
