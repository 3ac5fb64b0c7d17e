/*
 * Turns a purchase order into fixed-length records for three files (heads, rows, consignees) and
 * reads result codes back from answer files of heads and rows. An order is read and checked, its
 * records are made in memory, and the files are touched after all of that has succeeded. The
 * public functions share this path: one appends, one appends and then closes, one only checks;
 * another closes what waits without adding an order.
 */
#include "norvo/partners/distributor/purchase_files.h"

#include "common/errors.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/distributor/contract_terms.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "records/DBAC.h"

#include <algorithm>

namespace norvo::distributor {

using rules::Dec;

bool takes_purchase(stored::ConstPlace head)
{
    return has_distributor() && is_distributors_type(RecordView<DBAQ::Stored>(head)[DBAQ::type]);
}

namespace {

// One order while its records are made.
class PurchaseRecords {
public:
    // Order, identity and `sent` are kept as references and must outlive this object. The terms
    // are worked out here from the firm's settings, which is why records_of asks what is missing
    // after the construction.
    PurchaseRecords(const OrderOf<Buying>& order, const Identity& identity, const Sender& sender,
        FirmSettings& agreed, SentFile& sent)
        : order(order)
        , identity(identity)
        , company(sender.second_company ? "A " : "AS")
        , terms(contract_terms(order.head, sender, agreed))
        , sent(sent)
    {
    }

    Result make();

    std::string heads, rows, consignees;

private:
    Result halm_riempi_riga(std::size_t place);
    Result halm_riempi_testata();
    Result halm_riempi_destinatario(std::string_view code);

    Result put_agreement(Line& line, const AgreementColumns& columns, std::string_view code) const;
    Result add(const Line& line, std::string_view end, std::string_view about, std::string& records);
    void put_order_notes(Line& line) const;
    void put_row_notes(Line& line, std::size_t place) const;

    std::string order_number() const { return std::to_string(order.head[DBAQ::number]); }
    // A place behind the last row is no text, so callers may look ahead without checking the end
    // themselves.
    bool is_text(std::size_t place) const
    {
        return place < order.rows.size() && rules::is_description(order.rows[place][DBRA::article]);
    }

    const OrderOf<Buying>& order;
    const Identity& identity;
    const std::string_view company;
    const DistributorTerms terms;
    SentFile& sent;
    // Counted while the rows are made, and written into the head.
    int row_records = 0;
};

}

Result PurchaseRecords::add(
    const Line& line, std::string_view end, std::string_view about, std::string& records)
{
    // Checked once here, when all columns are filled, so a line with a figure that didn't fit
    // never reaches the records. `sent.at` then tells which row or party it was.
    if (!line.is_sound()) {
        sent.at = about;
        return refusal::figure_too_long;
    }
    // The line end becomes part of the record, so it counts in the length by which number_is_free
    // steps.
    records += line.text() + std::string(end);
    return 0;
}

// Customers under a contract are named with the supplier's reference instead of our code.
Result PurchaseRecords::put_agreement(
    Line& line, const AgreementColumns& columns, std::string_view code) const
{
    if (code.empty())
        return 0;
    // Put before the search, so that a contract which isn't in the archive still leaves its code
    // in the line. That case is no failure, nor is a customer who isn't found; a failed reading of
    // either is.
    line.put(columns.code, code);
    const auto agreement = find_record(DBAC::by_code(code));
    if (!agreement)
        return agreement.missing() ? Result() : agreement.result;
    if (is_one_of(terms.mark, "#*+_%!>"))
        line.put(columns.code, agreement[DBAC::ACri]);
    line.put(columns.validity, day_text(agreement[DBAC::ACda]) + "-" + day_text(agreement[DBAC::ACal]));
    const auto customer = find_record(DBCF::by_code(agreement[DBAC::ACcl]));
    line.put(columns.customer, customer[DBCF::CFDE]);
    return customer.failed() ? customer.result : Result();
}

// ---- Rows

void PurchaseRecords::put_row_notes(Line& line, std::size_t place) const
{
    constexpr std::size_t most = 3;
    constexpr std::size_t width = 40;
    // A description's slot follows from its distance to the article: the next row's starts at the
    // notes' first place, the one after it 40 further, the third 80 further.
    for (std::size_t i = 0; i < most; ++i)
        if (is_text(place + 1 + i))
            line.put(
                letters(row::notes.place + i * width, width), order.rows[place + 1 + i][DBRA::description]);
    for (const FixedText& text : terms.row_texts)
        line.put(letters(text.place, count_letters(text.text)), text.text);
}

Result PurchaseRecords::halm_riempi_riga(std::size_t place)
{
    const auto& ordered = order.rows[place];
    const std::string code = ordered[DBRA::article];
    const std::string about = row_in_words(place, code);
    const auto article = find_record(DBMG::by_code(code));
    const std::string suppliers_code = article[DBMG::supplier[0]][DBMG::Supplier::own_code];
    const std::string agreed = ordered[DBRA::agreement];
    std::string quantity;
    // The first reason that applies is the one reported: a failed reading, an unknown article, no
    // supplier's code, then the quantity. `quantity` is filled in the last case alone.
    Result readable = article.failed() ? article.result
        : !article                     ? Result(refusal::not_in_archive)
        : suppliers_code.empty()       ? Result(refusal::article_without_suppliers_code)
                                       : quantity_in(row::quantity, pieces_of<Buying>(ordered), quantity);
    // Only rows under an agreement carry a price, so the others aren't asked about the currency.
    if (readable.ok() && !agreed.empty())
        readable = prices_are_in_euro(order.head);
    if (!readable.ok()) {
        sent.at = about;
        return readable;
    }
    Line line(row::length, fixed::Letters::as_stored);
    // The row's number comes from its place in the order, descriptions included. Articles at
    // places 0 and 2 get one and three times `row_step`, so gaps are normal and the number isn't
    // the count of records.
    line.put(row::dealer, identity.dealer)
        .put(row::order, order_number())
        .put(row::number, row_step * static_cast<int>(place + 1))
        .put(row::article, suppliers_code)
        .put(row::company, company)
        .put(row::quantity, quantity)
        .put_day(row::date,
            wanted_on(ordered[DBRA::delivery_date], order.head[DBAQ::delivery_date], order.head[DBAQ::date]))
        .put(row::price_kind, is_reserved_price(terms, code) ? "R" : "P")
        .put(row::kind, "I");
    put_row_notes(line, place);
    line.put(row::has_agreement, agreed.empty() ? "N" : "S");
    if (names_lot(agreement(agreed).number))
        line.put(row::reference, ordered[DBRA::reference]);
    if (!agreed.empty())
        line.put(row::price, price_of_piece(ordered));
    const Result named = put_agreement(line, row::agreement, agreed);
    // Counted before the line is known to be good. That does no harm, because make() stops at the
    // first failure and then builds no head.
    ++row_records;
    return named.ok() ? add(line, "\r\n", about, rows) : named;
}

// ---- The head

// Descriptions at the order's beginning, up to the first article.
void PurchaseRecords::put_order_notes(Line& line) const
{
    constexpr std::size_t width = 35;
    const std::size_t end = head::notes.place + head::notes.width;
    const bool one_long_text = is_one_of(terms.mark, "*>");
    const std::size_t most = one_long_text ? 1 : is_one_of(terms.mark, "+%!&:/$") ? 4 : 2;
    // Stops at the first row that isn't a description, or after one, two or four of them,
    // depending on the mark. The texts start 35 places apart, and one that would pass the end of
    // the notes' column is cut there; the single long text gets 40.
    for (std::size_t i = 0; i < most && is_text(i); ++i) {
        const std::size_t at = head::notes.place + i * width;
        line.put(
            letters(at, one_long_text ? 40 : std::min(width, end - at)), order.rows[i][DBRA::description]);
    }
}

// Has to run after the rows, whose count it writes.
Result PurchaseRecords::halm_riempi_testata()
{
    const auto& from = order.head;
    const std::string invoiced = from[DBAQ::invoiced];
    const std::string destination = from[DBAQ::destination];
    const DayNumber delivery = from[DBAQ::delivery_date];
    const bool names_both = !invoiced.empty() && !destination.empty();
    Line line(head::length, fixed::Letters::as_stored);
    // The consignee's letter and the codes go together. No invoiced party gives "C", with any
    // destination in `lone_destination`; an invoiced party alone gives "S"; both give "D", and the
    // destination goes into its ordinary column. The order's number in `head::number` is what
    // number_is_free later compares.
    line.put(head::dealer, identity.dealer)
        .put(head::number, order_number())
        .put(head::type, terms.order_type)
        .put_day(head::date, delivery != 0 ? delivery : from[DBAQ::date])
        .put(head::company, company)
        .put(head::shipment, terms.shipment)
        .put(head::consignee,
            invoiced.empty() ? "C"
                : names_both ? "D"
                             : "S")
        .put(head::our_number, order_number())
        .put(head::invoiced, invoiced)
        .put(head::destination, names_both ? destination : "")
        .put(head::choices, terms.delivers_apart ? "NSS" : "NSN")
        .put(head::lone_destination, invoiced.empty() ? destination : "")
        .put(head::rows, row_records)
        .put(head::kind, "I")
        .put(head::mark, terms.marks_customer ? "%" : "")
        .put(head::carrier_service, terms.carrier_service)
        .put(head::carrier, terms.carrier)
        .put(head::dealer_site, terms.dealer_site)
        .put(head::tender, terms.tender)
        .put(head::tender_id, terms.tender_id);
    put_order_notes(line);
    const Result named = put_agreement(line, head::agreement, terms.agreement);
    return named.ok() ? add(line, "\r\n", {}, heads) : named;
}

// ---- Who is invoiced, and who gets the goods

static std::string contact_of(std::string_view first, std::string_view second)
{
    // The first part is never cut here. The second gets what is left after a space: behind a name
    // of 10 letters up to 19 more fit, 30 in all. From 29 letters on the second part is left out.
    constexpr std::size_t room = 29;
    const std::string name(trim(first));
    const std::size_t used = count_letters(name);
    return used >= room ? name : name + " " + first_letters(second, room - used);
}

// An empty code or a party that isn't in the archive makes no record and is no failure.
Result PurchaseRecords::halm_riempi_destinatario(std::string_view code)
{
    if (code.empty())
        return 0;
    const auto party = find_record(DBCF::by_code(code));
    if (!party)
        return party.missing() ? Result() : party.result;
    const std::string name = party[DBCF::CFDE];
    // What the name's column has no room for. The kept part is counted in letters but skipped by
    // its size in bytes, so the rest begins exactly behind it.
    const std::string rest = name.substr(first_letters(name, consignee::name.width).size());
    // The second character of the code decides which of the party's fields serve as contact and
    // reference; a code of one character is never an office.
    const bool is_office = code.size() > 1 && is_one_of(code[1], "&/$:_");
    Line line(consignee::length, fixed::Letters::as_stored);
    line.put(consignee::dealer, identity.dealer)
        .put(consignee::code, code)
        .put(consignee::name, name)
        .put(consignee::address, party[DBCF::CFin])
        .put(consignee::town, party[DBCF::CFlo])
        .put(consignee::province, party[DBCF::CFpr])
        .put(consignee::postcode, party[DBCF::CFcp])
        .put(consignee::kind, "I")
        .put(consignee::contact,
            is_office ? contact_of(party[DBCF::CFrt], party[DBCF::CFno])
                      : contact_of(party[DBCF::CF1b], party[DBCF::CFte]))
        .put(consignee::reference, is_office ? party[DBCF::CFrn] : party[DBCF::CF1a])
        .put(consignee::vat_number, party[DBCF::CFPI])
        .put(consignee::fax, party[DBCF::CFfx]);
    // CFEM is put only where neither a rest of the name nor CFDX needs the space. Otherwise the
    // rest gets 5 letters from 215, and CFDX follows directly at 220.
    if (rest.empty() && party.blank(DBCF::CFDX))
        line.put(consignee::more_name, party[DBCF::CFEM]);
    else
        line.put(letters(215, 5), rest).put(letters(220, 40), party[DBCF::CFDX]);
    // These records end with "\r" alone, unlike heads and rows.
    return add(line, "\r", name, consignees);
}

// Goes from rows to head to consignees and stops at the first failure. Rows with a blank article
// or a description make no record of their own; descriptions reach the file through the notes of
// the head and of the article rows.
Result PurchaseRecords::make()
{
    Result result = 0;
    for (std::size_t i = 0; i < order.rows.size() && result.ok(); ++i)
        if (!order.rows[i].blank(DBRA::article) && !is_text(i))
            result = halm_riempi_riga(i);
    if (result.ok())
        result = halm_riempi_testata();
    if (result.ok())
        result = halm_riempi_destinatario(order.head[DBAQ::invoiced]);
    // Without an invoiced party the destination stands in the head alone and gets no consignee
    // record.
    if (result.ok() && !order.head.blank(DBAQ::invoiced))
        result = halm_riempi_destinatario(order.head[DBAQ::destination]);
    return result;
}

// ---- The files

static std::vector<Waiting> assegna_halmex_fspec(const Identity& identity)
{
    // The order matters: the heads must be first, because add_to_files and put_away take the first
    // file for the lock, and the former writes it last. records_of fills the three by these same
    // places.
    return {{"AXOCT00F.AXOCT" + identity.suffix}, {"AXOCR00F.AXOCR" + identity.suffix},
        {"AXDES00F.AXDES" + identity.suffix}};
}

// The files, each with what the order adds to it.
static Result records_of(const OrderOf<Buying>& order, std::vector<Waiting>& files, SentFile& sent)
{
    if (!is_distributors_type(order.head[DBAQ::type]))
        return refusal::not_for_distributor;
    FirmSettings agreed(group);
    const Sender from = sender(is_second_companys(order.head));
    const Identity known = identity(agreed, from, Known::by_dealer_number);
    PurchaseRecords records(order, known, from, agreed, sent);
    // Afterwards `sent.at` names the missing settings or is empty; make() may still set it to the
    // row that failed.
    sent.at = agreed.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    const Result made = records.make();
    // The files are filled even when make() failed, so callers must look at the result before they
    // use them.
    files = assegna_halmex_fspec(known);
    files[0].records = records.heads;
    files[1].records = records.rows;
    files[2].records = records.consignees;
    return made;
}

static Result append_halmex_order(
    std::int32_t card, std::string& folder, std::vector<Waiting>& files, SentFile& sent)
{
    // Starts before the order is read and is asked after the records are made, so that a failure
    // among the database's answers stops the order while the files are still untouched.
    const database::AnswerWatch answers;
    OrderOf<Buying> order;
    Result result = outgoing_folder(folder);
    if (result.ok())
        result = read_sent_order<Buying>(card, order, sent, Drafts::refused);
    if (result.ok())
        result = records_of(order, files, sent);
    if (result.ok())
        result = answers.result();
    if (!result.ok())
        return result;
    // Set before the addition, so that it names the file of heads even when adding fails.
    sent.path = folder + files[0].file;
    return add_to_files(folder, files, head::number);
}

}

using namespace norvo;

// A trial run: it makes all the records, which finds the same refusals as an addition would, but
// writes nothing. The number is looked up without the lock, so the answer can be outdated soon;
// add_to_files looks again under it.
Result distributor::check_purchase(std::int32_t card, SentFile& sent)
{
    std::string folder;
    std::vector<Waiting> files;
    OrderOf<Buying> order;
    Result result = outgoing_folder(folder);
    if (result.ok())
        result = read_card(card, order);
    if (result.ok())
        result = records_of(order, files, sent);
    return result.ok() ? number_is_free(folder, files[0], head::number) : result;
}

Result aggiungi_a_file_halmex(std::int32_t order, SentFile& sent)
{
    std::string folder;
    std::vector<distributor::Waiting> files;
    return distributor::append_halmex_order(order, folder, files, sent);
}

// The result tells only whether the order was added. If closing fails afterwards, success is still
// returned, the order waits on, and `sent` has the words and the path for it.
Result crea_e_trasmetti_file_halmex(std::int32_t order, SentFile& sent)
{
    std::string folder;
    std::vector<distributor::Waiting> files;
    const Result added = distributor::append_halmex_order(order, folder, files, sent);
    if (added.ok())
        distributor::put_away(
            folder, files, distributor::said_of_transfer("crea_e_trasmetti_file_halmex"), sent);
    return added;
}

void raw_transmit_file_halmex(bool second_company)
{
    FirmSettings agreed(distributor::group);
    // The identity comes first because its suffix is part of the files' names. Asking for it may
    // also show that a setting is missing, which send_waiting checks before it uses those names.
    const auto known = distributor::identity(
        agreed, distributor::sender(second_company), distributor::Known::by_dealer_number);
    distributor::send_waiting(agreed, distributor::assegna_halmex_fspec(known),
        distributor::said_of_transfer("raw_transmit_file_halmex"));
}

std::string take_bid(std::string_view agreement)
{
    constexpr std::size_t width = 10;
    constexpr std::size_t long_code = 14;
    // Codes of 14 characters or more give their last 10; shorter ones give up to 10 from the third
    // character on. "AB12345678" becomes "12345678" and two spaces, and a code of one or two
    // characters becomes ten spaces.
    const std::size_t from = agreement.size() < long_code ? 2 : agreement.size() - width;
    std::string bid(agreement.substr(std::min(from, agreement.size()), width));
    bid.resize(width, ' ');
    return bid;
}

// ---- His answers

static Result first_refused(const std::string& file, std::size_t length, const fixed::Column& column,
    std::int32_t& count, std::int32_t& refused)
{
    // Reset before the reading, so a file that can't be read leaves no refused record from an
    // earlier call; `count` keeps its old value then.
    refused = 0;
    std::vector<std::byte> content;
    if (const Result read = read_file(file, content); !read.ok())
        return read;
    const std::string_view text(reinterpret_cast<const char*>(content.data()), content.size());
    // Whole records only: 250 bytes at a length of 100 count as 2, and the last 50 are ignored.
    // `length` must not be 0.
    count = static_cast<std::int32_t>(text.size() / length);
    if (text.empty())
        return -1;
    for (std::size_t i = 0; i < text.size() / length; ++i) {
        // A blank code means accepted. The first other one ends the search: its record is counted
        // from 1, and its number is returned as a negative, so "12" and "-12" both give -12, while
        // "0" gives -1.
        const std::string code = fixed::Fields(text.substr(i * length, length)).text(column);
        if (code.empty())
            continue;
        refused = static_cast<std::int32_t>(i + 1);
        const int number = std::atoi(code.c_str());
        return number == 0 ? Result(-1) : Result(-std::abs(number));  // letters are no acceptance
    }
    return 0;
}

Result check_halmex_testate(const std::string& file, HalmexAnswers& answers)
{
    const Result result = first_refused(file, distributor::answered_head, distributor::head::result,
        answers.last_num_testate, answers.last_err_testate);
    // With a refused head the rows are marked -1 without their file being read. A later
    // check_halmex_righe overwrites this mark, since it starts from 0.
    if (answers.last_err_testate != 0)
        answers.last_err_righe = -1;
    return result;
}

Result check_halmex_righe(const std::string& file, HalmexAnswers& answers)
{
    return first_refused(file, distributor::answered_row, distributor::row::result, answers.last_num_righe,
        answers.last_err_righe);
}
