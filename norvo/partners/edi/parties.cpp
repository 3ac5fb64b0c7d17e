#include "norvo/partners/edi/parties.h"

#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/edi/message.h"
#include "norvo/session/session.h"
#include "records/TBUT.h"
#include "rules/tax_data.h"

namespace norvo::edi {

using Card = RecordView<DBCF::Stored>;

Partner::Partner(const std::string& code)
{
    const auto found = find_record(DBCF::by_code(code));
    is_known = found.result.ok() && !code.empty();
    if (!is_known)
        return;
    card = found;
    get_special_fields_from_notes(code, wanted);
}

Result find_recipient(
    const EdiSettings& settings, const Partner& customer, std::string& recipient, SentFile& sent)
{
    recipient = !customer.is_known          ? "!! not found !!"
        : !settings.online_retailer.empty() ? settings.online_retailer
                                            : std::string(customer.card[DBCF::CFRI]);
    if (!recipient.empty())
        return 0;
    sent.at = customer.card[DBCF::CFDE];
    return refusal::edi_code_missing;
}

static Found<TBUT::Stored> our_card()
{
    return record_by_id<TBUT::Stored>(zrt_udp.company + 1);
}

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

static void put_own_address(Line& line, Card card)
{
    line.put(party::name, card[DBCF::CFDE])
        .put(party::more_name, card[DBCF::CFDX])
        .put(party::address, card[DBCF::CFin])
        .put(party::town, card[DBCF::CFlo])
        .put(party::province, card[DBCF::CFpr])
        .put(party::postcode, card[DBCF::CFcp])
        .put(party::country, "IT");
}

static void put_delivery_address(Line& line, Card card)
{
    line.put(party::name, card[DBCF::CF1a])
        .put(party::more_name, card[DBCF::CF1b])
        .put(party::address, card[DBCF::CF1c])
        .put(party::town, card[DBCF::CF1d])
        .put(party::province, card[DBCF::CF1r])
        .put(party::postcode, card[DBCF::CF1p])
        .put(party::country, "IT");
}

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
    put_own_address(line, buyer.card);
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
    put_own_address(line, card);
    put_wanted(line, party::other_name, customer.wanted[SpecialFields::invoicee_name]);
    put_wanted(line, party::other_address, customer.wanted[SpecialFields::invoicee_address]);
    const bool has_country = is_online_retailer && card[DBCF::CFCI] != outside_europe;
    return line
        .put(party::vat_number,
            (has_country ? std::string(codiso_to_nazione(card[DBCF::CFCI])) : "") + card[DBCF::CFPI])
        .put(party::tax_code, card[DBCF::CFcf]);
}

Line recipient_record(const Partner& destination)
{
    Line line = record("NAT", party::length);
    if (!destination.is_known)
        return line;
    line.put(party::code, destination.card[DBCF::CFR3])
        .put(party::code_kind, kind_of_code(destination.card[DBCF::CFR3]));
    put_delivery_address(line, destination.card);
    return line;
}

std::string with_wanted(const std::string& text, const std::string& wanted)
{
    return wanted.empty() ? text : text + ":" + wanted;
}

Line delivery_record(const Partner& place)
{
    Line line = record("NAD", party::length);
    const auto& card = place.card;
    const std::string code = first_letters(card[DBCF::CFR3], party::code.width);
    line.put(party::code, code).put(party::code_kind, kind_of_code(code));
    if (!place.is_known)
        return line;
    put_delivery_address(line, card);
    if (const std::string& wanted = place.wanted[SpecialFields::delivery_name]; !wanted.empty()) {
        std::string name = card[DBCF::CF1a];
        if (!card.blank(DBCF::CF1b))
            name += std::string(party::name.width - count_letters(name), ' ')
                + first_letters(card[DBCF::CF1b], party::more_name.width);
        line.put(party::long_name, with_wanted(name, wanted));
    }
    if (const std::string& wanted = place.wanted[SpecialFields::delivery_address]; !wanted.empty())
        line.put(party::long_address, with_wanted(card[DBCF::CF1c], wanted));
    return line;
}

}
