/*
 * Writes a delivery note as fixed-width DESADV records. export_ddt hands the number to
 * send_document, which builds a DispatchAdvice and runs make(): check() may refuse first, then
 * head, dates, references, parties, carrier, goods and counts go into the message in that order.
 * The namespaces at the top hold the columns of the record types, and the writers fill them from
 * the document's head, its rows and the cards of customer and destination. is_online and
 * has_exception decide which records and codes a customer gets.
 */
#include "norvo/partners/edi/dispatch_advice.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/edi/documents.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "records/DBOR.h"
#include "records/TBUT.h"
#include "records/TBVE.h"
#include "rules/evasion.h"
#include "rules/working_days.h"

#include <set>

// Looks through the whole list, so the holidays need no order and may name a day twice.
bool date_is_holiday(std::span<const DayNumber> holidays, DayNumber day)
{
    return std::ranges::count(holidays, day) > 0;
}

namespace norvo::edi {

namespace moment {  // DTM
constexpr std::size_t length = 44;
// A column is its place, counted from 0, and its width: the tag takes 0 to 2, kind takes 3 to 5,
// and date begins at 6.
constexpr Column kind = letters(3, 3);
constexpr Column date = day(6);
constexpr Column form = letters(41, 3);
// Checked while compiling. A new column belongs in this list too, or the check doesn't see it.
static_assert(well_formed({tag, kind, date, form}, length));
}

namespace reference {  // RFF
constexpr std::size_t length = 53;
constexpr Column kind = letters(3, 3);
constexpr Column number = letters(6, 35);
constexpr Column date = day(41);
static_assert(well_formed({tag, kind, number, date}, length));
}

namespace place {  // NAD
constexpr std::size_t length = 377;
constexpr Column role = letters(3, 2);
constexpr Column code = letters(6, 35);
constexpr Column code_kind = letters(41, 2);
constexpr Column name = letters(44, 70);
constexpr Column address = letters(114, 70);
constexpr Column town = letters(184, 35);
constexpr Column province = letters(219, 2);
constexpr Column postcode = letters(228, 6);
constexpr Column country = letters(237, 2);
constexpr Column register_office = letters(240, 14);
constexpr Column index_number = letters(275, 10);
constexpr Column capital = letters(310, 24);
constexpr Column first_producer = letters(345, 16);
// Closes the record: 361 and 16 make 377, the length.
constexpr Column second_producer = letters(361, 16);
static_assert(well_formed({tag, role, code, code_kind, name, address, town, province, postcode, country,
                              register_office, index_number, capital, first_producer, second_producer},
    length));
}

namespace transport {  // TDT
constexpr std::size_t length = 118;
constexpr Column stage = letters(3, 2);
constexpr Column mode = letters(23, 2);
constexpr Column means = letters(26, 2);
constexpr Column vat_number = letters(51, 12);
constexpr Column carrier = letters(68, 35);
static_assert(well_formed({tag, stage, mode, means, vat_number, carrier}, length));
}

namespace goods {  // LIN
constexpr std::size_t length = 223;
constexpr Column number = digits(3, 6);
constexpr Column barcode = letters(9, 16);
constexpr Column barcode_kind = letters(44, 2);
constexpr Column our_code = letters(82, 16);
constexpr Column their_code = letters(117, 16);
constexpr Column text = letters(152, 35);
constexpr Column count = quantity(187);
constexpr Column unit = letters(202, 3);
static_assert(
    well_formed({tag, number, barcode, barcode_kind, our_code, their_code, text, count, unit}, length));
}

namespace ordered {  // RFR
constexpr std::size_t length = 53;
constexpr Column kind = letters(3, 2);
constexpr Column number = letters(6, 28);
// Shares with number the stretch that RFF gives to its number alone: 28 signs from 6, then 7 from
// 34, so that the date stands at 41 in both.
constexpr Column line = letters(34, 7);
constexpr Column date = day(41);
static_assert(well_formed({tag, kind, number, line, date}, length));
}

namespace parcel {  // CCI
constexpr std::size_t length = 54;
constexpr Column number = letters(3, 6);
constexpr Column kind = letters(9, 2);
constexpr Column code = letters(19, 29);
static_assert(well_formed({tag, number, kind, code}, length));
}

namespace counted {  // CNT
constexpr std::size_t length = 24;
constexpr Column kind = letters(3, 2);
constexpr Column sum = quantity(6);
constexpr Column unit = letters(21, 3);
static_assert(well_formed({tag, kind, sum, unit}, length));
}

// The loop walks over holidays that follow one another, and such a walk may end on a weekend,
// hence the second call of after_weekend. A note of Wednesday gives Friday; if that is a holiday,
// the loop stops at Saturday, and the last line moves it on past the weekend.
DayNumber expected_delivery(DayNumber note, std::span<const DayNumber> holidays)
{
    DayNumber day = rules::after_weekend(static_cast<DayNumber>(note + 2));
    while (date_is_holiday(holidays, day))
        ++day;
    return rules::after_weekend(day);
}

namespace {

class DispatchAdvice : public DocumentMessage {
public:
    // The base class has set head and settings before has_exception is worked out from them. An
    // empty setting must not match a document whose party is blank as well, so it is tested first.
    DispatchAdvice(const Document& document, SentFile& sent)
        : DocumentMessage(document, sent)
        , has_exception(!settings.vat_exception_customer.empty()
              && head[DBDF::party] == settings.vat_exception_customer)
    {
    }

    Result make();

private:
    Result check();
    void write_head();
    void write_dates();
    void write_references();
    void write_parties();
    Line company(std::string_view role) const;
    Line warehouse() const;
    void write_carrier();
    Result write_goods();
    void write_order(RecordView<DBRI::Stored> row);
    void write_parcel(const std::string& reference);

    // Changes how two parties are named: the firm's own code goes out as ZZ instead of VA, and the
    // invoicee goes by CFRI under 14 instead of CFPI under VA.
    const bool has_exception;
};

}

// Runs before the first record is added. The order decides which refusal the person sees when
// several would apply.
Result DispatchAdvice::check()
{
    if (const Result agreed = check_agreed(settings, sent); !agreed.ok())
        return agreed;
    // The buyer and the delivery point are both taken from the destination's card, so unlike in
    // the invoice the customer can't stand in for it.
    if (!destination.is_known)
        return refusal::delivery_point_missing;
    if (const Result checked = check_places(customer, destination, sent); !checked.ok())
        return checked;
    if (!customer.is_known || customer.card.blank(DBCF::CFPI))
        return refusal::customer_vat_number_missing;
    return 0;
}

void DispatchAdvice::write_head()
{
    constexpr std::size_t length = 162;
    // The same reference_of(head) goes into the AAS reference below, so the head and that record
    // name the note alike.
    message.add(
        message_head("DESADV", settings.sender, recipient_of(settings, customer), head[DBDF::date], length)
            .put(head::number, reference_of(head)));
}

void DispatchAdvice::write_dates()
{
    if (!is_online)
        return;
    const DayNumber day = head[DBDF::date];
    // Two records from one note: kind 11 with the note's own date and kind 64 with the day worked
    // out from it and the holidays.
    for (const auto& [kind, date] :
        {std::pair("11", day), std::pair("64", expected_delivery(day, load_ediel_holidays()))})
        message.add(record("DTM", moment::length)
                        .put(moment::kind, kind)
                        .put_day(moment::date, date)
                        .put(moment::form, "102"));
}

void DispatchAdvice::write_references()
{
    constexpr std::size_t most_orders = 100;
    const auto refer = [this](std::string_view kind, const std::string& number, DayNumber date) {
        message.add(record("RFF", reference::length)
                        .put(reference::kind, kind)
                        .put(reference::number, number)
                        .put_day(reference::date, date));
    };
    refer("AAS", reference_of(head), head[DBDF::date]);
    std::set<std::int32_t> named;
    for (const auto& row : document.rows) {
        // The insertion stands last, so rows without an order, and rows after the hundredth order,
        // don't get into the set. Rows with the orders 7, 7, 0 and 9 give two ON references, for 7
        // and 9, in the order of the rows.
        if (row[DBRI::order] <= 0 || named.size() == most_orders || !named.insert(row[DBRI::order]).second)
            continue;
        // An order that isn't on file gives no reference, but it stays in the set and counts
        // towards the hundred.
        if (const auto order = find_record(DBOR::by_internal_number(row[DBRI::order])))
            refer("ON", order[DBOR::their_reference], order[DBOR::date]);
    }
    // Depends on the set and not on the records written: the reference in the head is used when no
    // row carries an order at all.
    if (named.empty())
        refer("ON", head[DBDF::their_reference], 0);
}

// ---- Parties

static Line party_at(
    std::string_view role, const std::string& code, std::string_view code_kind, const PartnerAddress& at)
{
    // The country is the same for the parties built here; warehouse() puts an empty one over it
    // for a warehouse with a card of its own.
    return record("NAD", place::length)
        .put(place::role, role)
        .put(place::code, code)
        .put(place::code_kind, code_kind)
        .put(place::name, at.name)
        .put(place::address, at.address)
        .put(place::town, at.town)
        .put(place::province, at.province)
        .put(place::postcode, at.postcode)
        .put(place::country, "IT");
}

Line DispatchAdvice::company(std::string_view role) const
{
    // The session counts companies from 0 and the records from 1: company 0 has record 1.
    const auto own = record_by_id<TBUT::Stored>(zrt_udp.company + 1);
    const EdiSettings::LegalData& legal = settings.legal;
    return party_at(role, own[TBUT::UTpi], has_exception ? "ZZ" : "VA",
        {own[TBUT::UTDE], own[TBUT::UTin], own[TBUT::UTlo], own[TBUT::UTpr], own[TBUT::UTcp]})
        .put(place::register_office, legal.register_office)
        .put(place::index_number, legal.index_number)
        .put(place::capital, legal.capital)
        .put(place::first_producer, legal.first_producer)
        .put(place::second_producer, legal.second_producer);
}

// A customer's card with this code stands for the warehouse that sends the goods, where that isn't the firm's
// own address.
Line DispatchAdvice::warehouse() const
{
    const auto card = find_record(DBCF::by_code("C_PW"));
    return card ? party_at("PW", card[DBCF::CFRI], "14", own_address(card)).put(place::country, "")
                : company("PW");
}

// Buyer and delivery point come from the destination's card, the invoicee from the customer's. The
// variable at is set anew as a whole before each of the three, so no field of one party gets into
// the next.
void DispatchAdvice::write_parties()
{
    using Wanted = SpecialFields;
    const auto& place_card = destination.card;
    const SpecialFields& there = destination.wanted;
    const std::string buyer = place_card[DBCF::CFRI];
    PartnerAddress at = own_address(place_card);
    // Wishes are looked up with the partner whose card is used: the destination's here and for the
    // delivery point, the customer's for the invoicee.
    at.name = with_wanted(at.name, there[Wanted::buyer_name]);
    at.address = with_wanted(at.address, there[Wanted::buyer_address]);
    message.add(party_at("BY", buyer, kind_of_code(buyer), at));

    // The delivery point has a code of its own, CFR3, and its own address, where the buyer has
    // CFRI. The kind is found from the code itself, so it must be asked again for this one.
    const std::string point = place_card[DBCF::CFR3];
    at = delivery_address(place_card);
    at.name = with_wanted(at.name, there[Wanted::delivery_name]);
    at.address = with_wanted(at.address, there[Wanted::delivery_address]);
    message.add(party_at("DP", point, kind_of_code(point), at));

    message.add(company("SU"));
    message.add(warehouse());

    at = own_address(customer.card);
    at.name = with_wanted(at.name, customer.wanted[Wanted::invoicee_name]);
    at.address = with_wanted(at.address, customer.wanted[Wanted::invoicee_address]);
    message.add(party_at(
        "IV", customer.card[has_exception ? DBCF::CFRI : DBCF::CFPI], has_exception ? "14" : "VA", at));
}

void DispatchAdvice::write_carrier()
{
    const auto carrier = find_record(TBVE::by_code(head[DBDF::carrier]));
    // A blank code in the head counts as no carrier, whatever the search has returned.
    const bool is_known = carrier && !head.blank(DBDF::carrier);
    if (is_online && is_known && !carrier.blank(TBVE::VEno))
        message.add(party_at("SH", carrier[TBVE::VEno], "92",
            {carrier[TBVE::VEDE], carrier[TBVE::VEin], carrier[TBVE::VElo], carrier[TBVE::VEpr],
                carrier[TBVE::VEcp]}));
    // Goes out for an unknown carrier too, then with stage, mode and means but without VAT number
    // and name.
    Line line = record("TDT", transport::length)
                    .put(transport::stage, "20")
                    .put(transport::mode, "30")
                    .put(transport::means, "31");
    if (is_known)
        line.put(transport::vat_number, carrier[TBVE::VEpi]).put(transport::carrier, carrier[TBVE::VEDE]);
    message.add(line);
}

// ---- Goods

void DispatchAdvice::write_order(RecordView<DBRI::Stored> row)
{
    // Follows the LIN record of its row. The seven signs of \":000000\" fill the line column
    // exactly, from 34 to 40, and online customers get that column empty.
    Line line = record("RFR", ordered::length).put(ordered::kind, "ON");
    if (!is_online)
        line.put(ordered::line, ":000000");
    // A row without an order takes the reference in the head, as write_references does. If the
    // order has a number but isn't on file, the record still goes out, without reference and date.
    if (row[DBRI::order] <= 0)
        line.put(ordered::number, head[DBDF::their_reference]).put_day(ordered::date, 0);
    else if (const auto order = find_record(DBOR::by_internal_number(row[DBRI::order])))
        line.put(ordered::number, order[DBOR::their_reference]).put_day(ordered::date, order[DBOR::date]);
    message.add(line);
}

// Behind the last sign, for the customer's own reference may have one: a container's number of 18 digits gets
// its application identifier.
void DispatchAdvice::write_parcel(const std::string& reference)
{
    constexpr std::size_t container_number = 18;
    // No sign means no parcel record. \"AB#7#X12\" gives X12; a code of 18 signs becomes 20 with
    // the two zeros and still fits the 29 of its column.
    const std::size_t sign = reference.rfind('#');
    if (sign == reference.npos)
        return;
    const std::string code = reference.substr(sign + 1);
    message.add(record("CCI", parcel::length)
                    .put(parcel::number, "000001")
                    .put(parcel::kind, "00")
                    .put(parcel::code, (code.size() == container_number ? "00" : "") + code));
}

// Each article row gives LIN, RFR and, where its reference holds a parcel, CCI. These belong
// together by their order, so nothing may be added between them that concerns another row.
Result DispatchAdvice::write_goods()
{
    int number = 0;
    bool has_returned = false;
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        const auto& row = document.rows[i];
        DocumentRow found;
        if (const Result read = read_row(document, i, sent, found); !read.ok())
            return read;
        if (found.kind != RowKind::article)
            continue;
        const rules::Dec pieces = rules::pieces_of(row);
        // Returned goods can't be announced: the row is named in what was left out, and the rest
        // goes on. A count of zero passes.
        if (pieces.sign() < 0) {
            has_returned = true;
            sent.left_out.push_back(
                row_in_words(document, i) + ": " + failure_in_words(refusal::negative_quantity));
            continue;
        }
        const std::string barcode = found.article[DBMG::barcode];
        message.add(record("LIN", goods::length)
                        .put(goods::number, ++number)
                        .put(goods::barcode, barcode)
                        .put(goods::barcode_kind, "EN")
                        .put(goods::our_code, is_online ? barcode : std::string(found.article[DBMG::MGCD]))
                        .put(goods::their_code, is_online ? barcode : "")
                        .put(goods::text, found.article[DBMG::description])
                        .put(goods::count, pieces)
                        .put(goods::unit, "PCE"),
            row_in_words(document, i));
        write_order(row);
        write_parcel(row[DBRI::reference]);
    }
    // A note with nothing but returned articles is refused. One that also has a written line
    // passes, and so does one without any article row.
    return number == 0 && has_returned ? refusal::negative_quantity : 0;
}

// A refusal here or in write_goods comes back before message.result is asked, and send_document
// then doesn't go on to put the file.
Result DispatchAdvice::make()
{
    if (const Result checked = check(); !checked.ok())
        return checked;
    write_head();
    write_dates();
    write_references();
    write_parties();
    write_carrier();
    if (const Result written = write_goods(); !written.ok())
        return written;
    const auto count = [this](std::string_view kind, const rules::Dec& sum) {
        message.add(record("CNT", counted::length)
                        .put(counted::kind, kind)
                        .put(counted::sum, sum)
                        .put(counted::unit, "PCE"));
    };
    // The parcels are the number typed in the head, not a count of the CCI records.
    count("11", head[DBDF::parcels]);
    if (is_online)
        count("33", 0);
    return message.result(sent);
}

}

Result export_ddt(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"DESADV", "DESADV-PATH.TXT", SYST::exported_delivery_notice};
    return edi::send_document<edi::DispatchAdvice>(kind, number, sent);
}
