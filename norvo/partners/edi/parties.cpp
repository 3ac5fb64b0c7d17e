/*
 * Turns a partner's code into his card and wishes, and these into the NAS, NAB, NAI, NAT and NAD
 * records of the EDI messages. The two checks refuse missing settings, codes and address parts;
 * the functions that build records refuse nothing and give a nearly bare record for a partner who
 * isn't known. In each record the address is put before the texts that the partner wants, since
 * those lie over the same places. The firm's own card is read afresh for each record that needs
 * it, by the company in zrt_udp.
 */
#include "norvo/partners/edi/parties.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/edi/message.h"
#include "norvo/session/session.h"
#include "norvo/trade/nations.h"
#include "records/TBUT.h"

namespace norvo::edi {

using Card = RecordView<DBCF::Stored>;

Partner::Partner(const std::string& code)
{
    const auto found = find_record(DBCF::by_code(code));
    // An empty code doesn't count as known, even if a record is found for it. While is_known is
    // false, card and wanted stay as their types build them.
    is_known = found.result.ok() && !code.empty();
    if (!is_known)
        return;
    card = found;
    get_special_fields_from_notes(code, wanted);
}

// The retailer's number from the settings goes before the customer's own, but only for a customer
// on file. Without a card the marker text comes back in place of a number.
std::string recipient_of(const EdiSettings& settings, const Partner& customer)
{
    return !customer.is_known               ? "!! not found !!"
        : !settings.online_retailer.empty() ? settings.online_retailer
                                            : std::string(customer.card[DBCF::CFRI]);
}

// ---- Addresses

PartnerAddress own_address(Card card)
{
    // The order is that of PartnerAddress, where more_name comes last though the records have it
    // right behind the name.
    return {card[DBCF::CFDE], card[DBCF::CFin], card[DBCF::CFlo], card[DBCF::CFpr], card[DBCF::CFcp],
        card[DBCF::CFDX]};
}

// The name alone decides. Once CF1a is filled, all six fields come from the second set, and a
// blank town there isn't made up from the main address.
PartnerAddress delivery_address(Card card)
{
    return card.blank(DBCF::CF1a) ? own_address(card)
                                  : PartnerAddress {card[DBCF::CF1a], card[DBCF::CF1c], card[DBCF::CF1d],
                                      card[DBCF::CF1r], card[DBCF::CF1p], card[DBCF::CF1b]};
}

// Name and province may be empty; only these three parts count as a gap.
static bool has_gaps(const PartnerAddress& at)
{
    return at.address.empty() || at.town.empty() || at.postcode.empty();
}

Result check_agreed(const EdiSettings& settings, SentFile& sent)
{
    if (settings.missing.empty())
        return 0;
    sent.at = settings.missing;
    return refusal::firm_setting_missing;
}

// Stops at the first refusal, the customer's before the place's, so sent.at names one card at a
// time.
Result check_places(const Partner& customer, const Partner& place, SentFile& sent)
{
    const auto refuse = [&](const Partner& partner, std::int32_t refusal) {
        sent.at = partner.card[DBCF::CFDE];
        return Result(refusal);
    };
    for (const Partner* const partner : {&customer, &place}) {
        if (partner->is_known && partner->card.blank(DBCF::CFRI))
            return refuse(*partner, refusal::edi_code_missing);
        if (partner->is_known && has_gaps(own_address(partner->card)))
            return refuse(*partner, refusal::address_has_gaps);
    }
    if (place.is_known && place.card.blank(DBCF::CFR3))
        return refuse(place, refusal::delivery_point_missing);
    // A place without a second address passes here, since delivery_address then gives the main
    // one, which the loop has already checked. The text EDFD around the name tells this refusal
    // from the one above, which has the same code.
    if (place.is_known && has_gaps(delivery_address(place.card))) {
        sent.at = MGetString(text_id::EDFD, {std::string(place.card[DBCF::CFDE])});
        return refusal::address_has_gaps;
    }
    return 0;
}

static void put_address(Line& line, const PartnerAddress& at)
{
    line.put(party::name, at.name)
        .put(party::more_name, at.more_name)
        .put(party::address, at.address)
        .put(party::town, at.town)
        .put(party::province, at.province)
        .put(party::postcode, at.postcode)
        .put(party::country, "IT");
}

// ---- The records

static Found<TBUT::Stored> our_card()
{
    // Company 0 has record 1.
    return record_by_id<TBUT::Stored>(zrt_udp.company + 1);
}

// The caller gives the length, since supplier_record goes on in the same line up to 676 places.
Line our_record(const EdiSettings& settings, std::size_t length)
{
    const auto company = our_card();
    return record("NAS", length)
        .put(party::code, settings.sender)
        .put(party::code_kind, "14")
        .put(party::name, company[TBUT::UTDE])
        .put(party::address, company[TBUT::UTin])
        .put(party::town, company[TBUT::UTlo])
        .put(party::province, company[TBUT::UTpr])
        .put(party::postcode, company[TBUT::UTcp])
        .put(party::country, "IT");
}

Line supplier_record(const EdiSettings& settings, bool for_online_retailer)
{
    const auto company = our_card();
    const EdiSettings::LegalData& legal = settings.legal;
    // The VAT number goes in twice. At vat_number it has IT in front only for the online retailer;
    // at own_vat_number it stays bare, because vat_country stands right before it.
    return our_record(settings, party::supplier_length)
        .put(party::vat_number, (for_online_retailer ? "IT" : "") + company[TBUT::UTpi])
        .put(party::register_office, legal.register_office)
        .put(party::index_number, legal.index_number)
        .put(party::capital, legal.capital)
        .put(party::own_tax_code, company[TBUT::UTcf])
        .put(party::vat_country, "IT")
        .put(party::own_vat_number, company[TBUT::UTpi])
        .put(party::telephone, company[TBUT::UTte])
        .put(party::fax, company[TBUT::UTfx])
        .put(party::mail, company[TBUT::UTem])
        .put(party::register_text, legal.register_text)
        .put(party::first_producer, legal.first_producer)
        .put(party::second_producer, legal.second_producer);
}

// Text of spaces counts as none, so the address that was put before stays as it is.
static void put_wanted(Line& line, const Column& column, const std::string& text)
{
    if (!trim(text).empty())
        line.put(column, text);
}

Line buyer_record(const Partner& buyer)
{
    Line line = record("NAB", party::length).put(party::code_kind, "14");
    if (!buyer.is_known)
        return line;
    line.put(party::code, buyer.card[DBCF::CFRI]);
    put_address(line, own_address(buyer.card));
    // Must follow put_address: the wanted name shares places with name and more_name, which would
    // otherwise be written over it.
    put_wanted(line, party::other_name, buyer.wanted[SpecialFields::buyer_name]);
    put_wanted(line, party::other_address, buyer.wanted[SpecialFields::buyer_address]);
    return line;
}

Line invoicee_record(const Partner& customer, bool is_online_retailer)
{
    constexpr int outside_europe = 30;  // in the list of countries
    Line line = record("NAI", party::invoicee_length).put(party::code_kind, "14");
    if (!customer.is_known)
        return line;
    const auto& card = customer.card;
    line.put(party::code, card[DBCF::CFRI]);
    put_address(line, own_address(card));
    put_wanted(line, party::other_name, customer.wanted[SpecialFields::invoicee_name]);
    put_wanted(line, party::other_address, customer.wanted[SpecialFields::invoicee_address]);
    // A card with country 30 keeps its number bare even for the online retailer.
    const bool has_country = is_online_retailer && card[DBCF::CFCI] != outside_europe;
    return line.put(party::vat_number, (has_country ? country_code(card) : "") + card[DBCF::CFPI])
        .put(party::tax_code, card[DBCF::CFcf]);
}

// The goods' recipient goes by CFR3, not by the CFRI of buyer and invoicee. If he isn't known,
// even the kind of code is left out.
Line recipient_record(const Partner& destination)
{
    Line line = record("NAT", party::length);
    if (!destination.is_known)
        return line;
    line.put(party::code, destination.card[DBCF::CFR3])
        .put(party::code_kind, kind_of_code(destination.card[DBCF::CFR3]));
    put_address(line, delivery_address(destination.card));
    return line;
}

// "Via Roma 1" with the wish " gate 3 " becomes "Via Roma 1:gate 3". A wish of spaces adds no
// colon either.
std::string with_wanted(const std::string& text, const std::string& wanted)
{
    const std::string trimmed(trim(wanted));
    return trimmed.empty() ? text : text + ":" + trimmed;
}

Line delivery_record(const Partner& place)
{
    Line line = record("NAD", party::length);
    const auto& card = place.card;
    // Cut to the column's 17 letters first, so that kind_of_code judges the code as it is written.
    const std::string code = first_letters(card[DBCF::CFR3], party::code.width);
    line.put(party::code, code).put(party::code_kind, kind_of_code(code));
    if (!place.is_known)
        return line;
    const PartnerAddress at = delivery_address(card);
    put_address(line, at);
    if (const std::string& wanted = place.wanted[SpecialFields::delivery_name]; !wanted.empty()) {
        std::string name = at.name;
        // A name of 12 letters gets 28 spaces, so more_name begins at place 63 as in its own
        // column. With 10 letters of more_name and the colon, 51 of the 70 places are used and 19
        // are left for the wish.
        if (!at.more_name.empty())
            name += std::string(party::name.width - count_letters(name), ' ')
                + first_letters(at.more_name, party::more_name.width);
        line.put(party::long_name, with_wanted(name, wanted));
    }
    if (const std::string& wanted = place.wanted[SpecialFields::delivery_address]; !wanted.empty())
        line.put(party::long_address, with_wanted(at.address, wanted));
    return line;
}

}
