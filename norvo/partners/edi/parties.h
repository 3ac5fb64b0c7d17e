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

// The location number of who reads the customer's files. Refused is a customer whose card has none.
Result find_recipient(
    const EdiSettings& settings, const Partner& customer, std::string& recipient, SentFile& sent);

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
