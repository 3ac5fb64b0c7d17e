// The records of the distributor's files.
#pragma once

#include "norvo/exchange/fixed_record.h"

namespace norvo::distributor {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;

// He numbers an order's rows by fives, and counts its descriptions.
constexpr int row_step = 5;

// What an order, and each row, says of its framework agreement.
struct AgreementColumns {
    // Filled by position: code, then validity, then customer. In heads and in rows the three are
    // 45, 50 and 40 letters wide and follow one another without a gap.
    Column code, validity, customer;
};

// ---- Orders that he delivers to us, or to a customer whom we name by his code

namespace head {
// Without the line end; places count from 0. The columns leave gaps, such as 191 to 200 between
// the result and the mark, and the last one ends before 1151, twenty short of the record.
inline constexpr std::size_t length = 1171;
inline constexpr Column dealer = letters(0, 6);
// Six digits hold numbers up to 999999. A row repeats the dealer and this number at the same
// places, and that is what ties it to its head.
inline constexpr Column number = digits(6, 6);
inline constexpr Column type = letters(12, 2);
inline constexpr Column date = digits(14, 8);
inline constexpr Column company = letters(22, 2);
inline constexpr Column shipment = letters(24, 1);
inline constexpr Column consignee = letters(25, 1);
inline constexpr Column our_number = digits(26, 6);
inline constexpr Column notes = letters(32, 130);
inline constexpr Column invoiced = letters(162, 6);
inline constexpr Column destination = letters(168, 6);
inline constexpr Column choices = letters(174, 3);
inline constexpr Column lone_destination = letters(177, 6);
// Three digits have room for 999 rows. Numbered by row_step the last of them would be 4995, which
// the five digits of a row's number still hold.
inline constexpr Column rows = digits(183, 3);
inline constexpr Column kind = letters(186, 1);
inline constexpr Column result = letters(187, 4);
inline constexpr Column mark = letters(201, 1);
inline constexpr AgreementColumns agreement {letters(236, 45), letters(281, 50), letters(331, 40)};
inline constexpr Column carrier_service = letters(487, 3);
inline constexpr Column carrier = letters(490, 2);
inline constexpr Column dealer_site = letters(1007, 15);
inline constexpr Column tender = letters(1110, 15);
inline constexpr Column tender_id = letters(1141, 10);
// Checked while compiling, against the record's length. A new column has to be entered in this
// list as well, or nothing checks its place.
static_assert(well_formed(
    {dealer, number, type, date, company, shipment, consignee, our_number, notes, invoiced, destination,
        choices, lone_destination, rows, kind, result, mark, agreement.code, agreement.validity,
        agreement.customer, carrier_service, carrier, dealer_site, tender, tender_id},
    length));
}

namespace row {
inline constexpr std::size_t length = 803;
inline constexpr Column dealer = letters(0, 6);
inline constexpr Column order = digits(6, 6);
// Goes up by row_step, not by one: the first row is 5, the second 10, the third 15.
inline constexpr Column number = digits(12, 5);
inline constexpr Column article = letters(17, 15);
inline constexpr Column company = letters(32, 2);
inline constexpr Column quantity = digits(34, 5);
inline constexpr Column reference = letters(44, 2);
inline constexpr Column date = digits(50, 8);
inline constexpr Column price_kind = letters(63, 1);
inline constexpr Column notes = letters(64, 540);
inline constexpr Column kind = letters(604, 1);
inline constexpr Column result = letters(605, 4);
// Its 13 places end exactly where the agreement's code begins, 629 + 13 = 642. The four decimals
// are part of the 13, so the column cannot grow without moving its neighbours.
inline constexpr Column price = digits(629, 13, 4);
inline constexpr AgreementColumns agreement {letters(642, 45), letters(687, 50), letters(737, 40)};
inline constexpr Column has_agreement = letters(787, 1);
static_assert(
    well_formed({dealer, order, number, article, company, quantity, reference, date, price_kind, notes, kind,
                    result, price, agreement.code, agreement.validity, agreement.customer, has_agreement},
        length));
}

namespace consignee {
// Just where the last column ends, 275 + 30 = 305: a wider fax would need a longer record.
inline constexpr std::size_t length = 305;
inline constexpr Column dealer = letters(0, 6);
// Starts at 7, not at 6: one place stays free behind the dealer, unlike in heads and rows.
inline constexpr Column code = letters(7, 6);
inline constexpr Column name = letters(13, 35);
inline constexpr Column address = letters(48, 35);
inline constexpr Column town = letters(83, 25);
// Province before postcode, the other way round than in PartyColumns.
inline constexpr Column province = letters(108, 2);
inline constexpr Column postcode = letters(110, 6);
inline constexpr Column kind = letters(119, 1);
inline constexpr Column contact = letters(124, 30);
inline constexpr Column reference = letters(154, 30);
inline constexpr Column vat_number = letters(204, 11);
inline constexpr Column more_name = letters(215, 60);  // or the e-mail address
inline constexpr Column fax = letters(275, 30);
static_assert(well_formed({dealer, code, name, address, town, province, postcode, kind, contact, reference,
                              vat_number, more_name, fax},
    length));
}

// The lengths of the records that he answers, with their line ends.
inline constexpr std::size_t answered_head = 1173;
// Shorter than the row that goes out: 788 characters and two of line end, against 803.
// has_agreement ends at 788, so the named columns of a row all lie within an answer. A head comes
// back in its full length, 1171 + 2 = 1173.
inline constexpr std::size_t answered_row = 790;

// ---- Orders that he delivers to our customers

struct PartyColumns {
    // Filled by position, and all of one type: whoever lists the places must keep this order, with
    // the postcode before the province.
    Column name, address, town, postcode, province, country;
};

namespace customer_head {
inline constexpr std::size_t length = 569;
inline constexpr Column account = letters(0, 6);
// Up to 30 letters, where the other kind of head has six digits. customer_row::order repeats it at
// the same place and width, as it does the account.
inline constexpr Column number = letters(6, 30);
inline constexpr Column ready = digits(36, 8);
inline constexpr Column date = digits(44, 8);
inline constexpr Column notes = letters(52, 30);
inline constexpr PartyColumns customer {
    letters(87, 35), letters(122, 35), letters(157, 25), letters(182, 6), letters(191, 2), letters(200, 2)};
// Laid out as the customer is, each column 116 places further on: the name at 87 + 116 = 203, the
// country at 200 + 116 = 316. A change to one party usually concerns the other.
inline constexpr PartyColumns destination {
    letters(203, 35), letters(238, 35), letters(273, 25), letters(298, 6), letters(307, 2), letters(316, 2)};
inline constexpr Column carrier_text = letters(319, 35);
inline constexpr Column contact = letters(354, 35);
inline constexpr Column telephone = letters(389, 20);
inline constexpr Column service = letters(409, 3);
inline constexpr Column carrier = letters(412, 2);
inline constexpr Column kind = letters(414, 1);
inline constexpr Column rows = digits(419, 3);
inline constexpr Column fax = letters(432, 20);
inline constexpr Column mail = letters(452, 60);
inline constexpr Column ticket = letters(554, 15);
// The parties enter column by column, because the list takes single columns and not a
// PartyColumns.
static_assert(well_formed(
    {account, number, ready, date, notes, customer.name, customer.address, customer.town, customer.postcode,
        customer.province, customer.country, destination.name, destination.address, destination.town,
        destination.postcode, destination.province, destination.country, carrier_text, contact, telephone,
        service, carrier, kind, rows, fax, mail, ticket},
    length));
}

namespace customer_row {
inline constexpr std::size_t length = 509;
inline constexpr Column account = letters(0, 6);
inline constexpr Column order = letters(6, 30);
inline constexpr Column number = digits(36, 5);
// One letter wider than the article of the other rows, which has 15.
inline constexpr Column article = letters(41, 16);
inline constexpr Column service_code = letters(61, 15);
inline constexpr Column suppliers_code = letters(76, 15);
// Eleven digits, where the other rows have five and so stop at 99999.
inline constexpr Column quantity = digits(91, 11);
inline constexpr Column date = digits(102, 8);
inline constexpr Column kind = letters(125, 1);
inline constexpr Column note = letters(159, 40);
inline constexpr Column second_note = letters(201, 40);
static_assert(well_formed(
    {account, order, number, article, service_code, suppliers_code, quantity, date, kind, note, second_note},
    length));
}

}
