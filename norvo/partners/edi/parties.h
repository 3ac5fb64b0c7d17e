// The firm, its customer and the places that he has, as the EDI files name them.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/partners/edi/records.h"
#include "norvo/partners/edi/settings.h"
#include "norvo/partners/edi/special_fields.h"
#include "records/DBCF.h"

namespace norvo::edi {

struct Partner {
    explicit Partner(const std::string& code);

    bool is_known = false;
    Record<DBCF::Stored> card;
    SpecialFields wanted;
};

// The location number of who reads the customer's files.
std::string recipient_of(const EdiSettings& settings, const Partner& customer);

struct PartnerAddress {
    std::string name, address, town, province, postcode;
    std::string more_name = {};
};

PartnerAddress own_address(RecordView<DBCF::Stored> card);
PartnerAddress delivery_address(RecordView<DBCF::Stored> card);  // its own, where the card has no other

// Refuses what EXCHANGE.CNF lacks.
Result check_agreed(const EdiSettings& settings, SentFile& sent);

// Refuses a card that lacks a number by which partners know it, or has gaps in its address. One that isn't on
// file is left to the caller.
Result check_places(const Partner& customer, const Partner& place, SentFile& sent);

// What a partner wants to read besides goes behind our text.
std::string with_wanted(const std::string& text, const std::string& wanted);

// The firm with its address, as every message begins.
Line our_record(const EdiSettings& settings, std::size_t length);

// Of the message INVOIC. The online retailer wants VAT numbers with their country.
Line supplier_record(const EdiSettings& settings, bool for_online_retailer);
Line buyer_record(const Partner& buyer);
Line invoicee_record(const Partner& customer, bool is_online_retailer);
Line recipient_record(const Partner& destination);  // of goods that travel with the invoice
Line delivery_record(const Partner& place);         // of one line's goods

}
