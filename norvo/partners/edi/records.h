// The records of the EDI files: lines of fixed width, each begun by its tag. Decimals without room are cut,
// as the partners do.
#pragma once

#include "norvo/exchange/fixed_record.h"

namespace norvo::edi {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;

// Places count from 0: the tag fills 0 to 2, and the other columns begin at 3 or later.
inline constexpr Column tag = letters(0, 3);

// Sixteen places with the sign among them: in TMA the amounts begin at 3, 19, 35 and 51, one right
// behind the other. Three are decimals and a fourth is cut, not rounded, so 12.3456 goes out as
// 12.345. Many columns lie right behind an amount, and a wider one would run into them.
constexpr Column amount(std::size_t place)
{
    return cut(fixed::signed_digits(place, 16, 3));
}
// One place narrower than an amount, for it has no sign. The delivered and invoiced goods of DET
// use amount instead.
constexpr Column quantity(std::size_t place)
{
    return cut(digits(place, 15, 3));
}
// Seven places, four of them decimals: in TAX it begins at 44 and the amount follows at 51.
constexpr Column rate(std::size_t place)
{
    return cut(digits(place, 7, 4));
}
constexpr Column day(std::size_t place)
{
    return digits(place, 8);
}

namespace head {  // BGM
// The length also counts places that no column here names, such as 40 to 55 and 162 to 167.
inline constexpr std::size_t length = 168;
inline constexpr Column sender = letters(3, 35);
inline constexpr Column sender_kind = letters(38, 2);
inline constexpr Column recipient = letters(56, 35);
inline constexpr Column recipient_kind = letters(91, 2);
inline constexpr Column message = letters(109, 6);
inline constexpr Column number = letters(115, 35);
inline constexpr Column date = day(150);
inline constexpr Column time = letters(158, 4);
static_assert(
    well_formed({tag, sender, sender_kind, recipient, recipient_kind, message, number, date, time}, length));
}

namespace party {  // NAS, NAB, NAI, NAT, NAD
// One set of columns serves five records, alike up to the country and different behind it. NAS has
// 676 places, NAI 324, and NAB, NAT and NAD 305. A column has to end within the length its record
// was begun with: own_vat_number ends at 442, so it fits in NAS only.
inline constexpr std::size_t supplier_length = 676;
inline constexpr std::size_t invoicee_length = 324;
inline constexpr std::size_t length = 305;
inline constexpr Column code = letters(3, 17);
inline constexpr Column code_kind = letters(20, 2);
inline constexpr Column name = letters(23, 40);
inline constexpr Column more_name = letters(63, 30);
inline constexpr Column address = letters(93, 40);
inline constexpr Column town = letters(163, 35);
inline constexpr Column province = letters(198, 2);
inline constexpr Column postcode = letters(207, 6);
inline constexpr Column country = letters(216, 2);
// Checks the common front against the shortest of the three lengths. The columns below that lie
// over name and address are in no such list, since they share places on purpose.
static_assert(
    well_formed({tag, code, code_kind, name, more_name, address, town, province, postcode, country}, length));

// What the customer wants written there instead goes over the end of the first line
inline constexpr Column other_name = letters(58, 35);
// Ends at 162, right before the town. Its first five places lie over the address, so one of 35
// letters stays whole and one of 38 loses its last three. The name fares the same, and there the
// wish covers more_name as well.
inline constexpr Column other_address = letters(128, 35);
// or behind it, in the whole room.
inline constexpr Column long_name = letters(23, 70);
// Behind the 40 places of the address, 30 are free up to the town, so the longer text disturbs no
// other part. The long name does take in more_name, which therefore has to be written again within
// it.
inline constexpr Column long_address = letters(93, 70);

// In NAD the same place 219 begins note_number, so this column must not be put there.
inline constexpr Column vat_number = letters(219, 14);  // of the supplier and the invoicee
inline constexpr Column tax_code = letters(289, 16);    // of the invoicee
static_assert(well_formed({country, vat_number, tax_code}, invoicee_length));

// Of the supplier
inline constexpr Column register_office = letters(254, 14);
inline constexpr Column index_number = letters(324, 10);
inline constexpr Column capital = letters(359, 24);
inline constexpr Column own_tax_code = letters(394, 16);
// Country and number stand side by side, at 429 and 431, and so can be read on as one.
inline constexpr Column vat_country = letters(429, 2);
inline constexpr Column own_vat_number = letters(431, 12);
inline constexpr Column telephone = letters(464, 25);
inline constexpr Column fax = letters(489, 20);
inline constexpr Column mail = letters(539, 40);
inline constexpr Column register_text = letters(609, 34);
inline constexpr Column first_producer = letters(644, 16);
inline constexpr Column second_producer = letters(660, 16);
static_assert(
    well_formed({country, vat_number, register_office, index_number, capital, own_tax_code, vat_country,
                    own_vat_number, telephone, fax, mail, register_text, first_producer, second_producer},
        supplier_length));

// Of the place where a line's goods went
inline constexpr Column note_number = letters(219, 35);
inline constexpr Column note_date = day(254);
inline constexpr Column order_reference = letters(262, 35);
// Ends at 304, the last place of the record; a further column behind it needs a greater length.
inline constexpr Column order_date = day(297);
static_assert(well_formed({country, note_number, note_date, order_reference, order_date}, length));
}

namespace currency {  // FTX
// The record keeps its full width though its one column ends at 5.
inline constexpr std::size_t length = 356;
inline constexpr Column code = letters(3, 3);
}

namespace instalment {  // PAT
inline constexpr std::size_t length = 198;
inline constexpr Column kind = letters(3, 3);
inline constexpr Column due = day(6);
// This and the next three codes begin three places apart, at 14, 17, 20 and 23, though each fills
// only one or two.
inline constexpr Column counted_from = letters(14, 1);
inline constexpr Column term = letters(17, 1);
inline constexpr Column period = letters(20, 1);
inline constexpr Column periods = letters(23, 2);
inline constexpr Column sum = amount(26);
inline constexpr Column currency = letters(42, 3);
inline constexpr Column terms = letters(52, 35);
inline constexpr Column account = letters(87, 32);
inline constexpr Column bank = letters(122, 35);
inline constexpr Column means = letters(192, 2);
inline constexpr Column channel = letters(195, 2);
static_assert(well_formed({tag, kind, due, counted_from, term, period, periods, sum, currency, terms, account,
                              bank, means, channel},
    length));
}

namespace line {  // DET
inline constexpr std::size_t length = 303;
inline constexpr Column number = digits(3, 6);
inline constexpr Column barcode = letters(18, 16);
inline constexpr Column barcode_kind = letters(53, 2);
inline constexpr Column our_code = letters(91, 16);
inline constexpr Column their_code = letters(126, 16);
inline constexpr Column kind = letters(161, 3);
// An amount has its unit right behind it: 164 to 179, then 180 to 182, and the invoiced pair
// begins at 183. The two prices have a kind and a unit behind them, 22 places together, from 221
// and from 243.
inline constexpr Column delivered = amount(164);
inline constexpr Column delivered_unit = letters(180, 3);
inline constexpr Column invoiced = amount(183);
inline constexpr Column invoiced_unit = letters(199, 3);
inline constexpr Column price = amount(221);
inline constexpr Column price_kind = letters(237, 3);
inline constexpr Column price_unit = letters(240, 3);
inline constexpr Column gross_price = amount(243);
inline constexpr Column gross_price_kind = letters(259, 3);
inline constexpr Column gross_price_unit = letters(262, 3);
inline constexpr Column total = amount(265);
inline constexpr Column currency = letters(281, 3);
static_assert(well_formed({tag, number, barcode, barcode_kind, our_code, their_code, kind, delivered,
                              delivered_unit, invoiced, invoiced_unit, price, price_kind, price_unit,
                              gross_price, gross_price_kind, gross_price_unit, total, currency},
    length));
}

namespace description {  // DES
inline constexpr std::size_t length = 178;
// No column names the 135 places behind this text.
inline constexpr Column text = letters(3, 40);
}

namespace credited {  // RFN
inline constexpr std::size_t length = 49;
inline constexpr Column kind = letters(3, 2);
inline constexpr Column invoice = letters(6, 12);
}

namespace tax {  // TAX of a line, IVA of the summary
inline constexpr std::size_t length = 67;
inline constexpr std::size_t summary_length = 83;
inline constexpr Column kind = letters(3, 3);
inline constexpr Column description = letters(6, 35);
inline constexpr Column category = letters(41, 3);
inline constexpr Column percentage = rate(44);
inline constexpr Column vat = amount(51);
// Shares places 51 to 66 with vat, as the two belong to different records: TAX has the VAT there,
// IVA the taxable sum with its VAT behind it at 67. Putting vat into an IVA record would write
// over the taxable sum. Hence the two checks below, each with one of them.
inline constexpr Column taxable = amount(51);
inline constexpr Column summary_vat = amount(67);
static_assert(well_formed({tag, kind, description, category, percentage, vat}, length));
static_assert(
    well_formed({tag, kind, description, category, percentage, taxable, summary_vat}, summary_length));
}

namespace levy {  // ALD
inline constexpr std::size_t length = 76;
inline constexpr Column kind = letters(3, 3);
inline constexpr Column name = letters(6, 4);
inline constexpr Column code = letters(44, 4);
inline constexpr Column sum = amount(50);
// Seven unnamed places lie between the sum and this column, which ends the record.
inline constexpr Column basis = letters(73, 3);
static_assert(well_formed({tag, kind, name, code, sum, basis}, length));
}

namespace remark {  // FTT
inline constexpr std::size_t length = 356;
inline constexpr Column kind = letters(3, 3);
// Fills the record to its end, 6 + 350 = 356, so it can't grow without the length.
inline constexpr Column text = letters(6, 350);
static_assert(well_formed({tag, kind, text}, length));
}

namespace totals {  // TMA
inline constexpr std::size_t length = 217;
inline constexpr Column total = amount(3);
// Here the VAT comes before the taxable sum, the reverse of the IVA record.
inline constexpr Column vat = amount(19);
inline constexpr Column taxable = amount(35);
// By its format a sum with a sign and three decimals, not a count.
inline constexpr Column lines = amount(51);
inline constexpr Column currency = letters(99, 3);
static_assert(well_formed({tag, total, vat, taxable, lines, currency}, length));
}

}
