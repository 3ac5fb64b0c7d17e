// The records of who runs the firm's warehouse: a line of each order's head and one of its rows.
#pragma once

#include "norvo/exchange/fixed_record.h"

namespace norvo::logistics {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::well_formed;

// Article records and order heads share this column, but a row has its own. The row repeats the
// head's opening 908 places further on: kind, depositor, direction, list date and order, so 3
// becomes 911. After the order the two differ, as the row has no order date and its year follows
// at once.
inline constexpr Column depositor = letters(3, 5);

namespace article {
// The notes end exactly here, 346 + 30 = 376, so a column after them needs a longer record.
inline constexpr std::size_t length = 376;
inline constexpr Column kind = letters(0, 2);
inline constexpr Column code = letters(15, 15);
inline constexpr Column description = letters(30, 50);
inline constexpr Column long_description = letters(80, 50);
inline constexpr Column variant = letters(130, 3);
// What a unit holds follows it at once, 133 + 3 = 136. The pairs aren't evenly spaced: the second
// begins right after the first, at 143, but one place stays free before the third and before the
// fourth. So each place is written out and can't be counted from a fixed step.
inline constexpr Column units[] = {letters(133, 3), letters(143, 3), letters(154, 3), letters(165, 3)};
inline constexpr Column units_hold[] = {letters(136, 7), letters(146, 7), letters(157, 7), letters(168, 7)};
// Two groups of the same shape, 17 places apart: the unit, a free place, the weight, then what it
// holds.
inline constexpr Column weight_units[] = {letters(176, 2), letters(193, 2)};
inline constexpr Column weights[] = {digits(179, 7, 3), digits(196, 7, 3)};
inline constexpr Column weights_hold[] = {letters(186, 7), letters(203, 7)};
inline constexpr Column volume_unit = letters(210, 3);
inline constexpr Column volume = digits(213, 7, 3);
inline constexpr Column volume_holds = letters(220, 7);
inline constexpr Column height = digits(227, 6, 1);
inline constexpr Column width = digits(233, 6, 1);
inline constexpr Column depth = digits(239, 6, 1);
inline constexpr Column location = letters(251, 16);
inline constexpr Column barcode = letters(280, 15);
inline constexpr Column flags = letters(304, 11);
inline constexpr Column notes = letters(346, 30);
// Listed by place, with the arrays' elements interleaved as they stand in the record. A new column
// has to be added here too, or it goes unchecked.
static_assert(well_formed(
    {kind, depositor, code, description, long_description, variant, units[0], units_hold[0], units[1],
        units_hold[1], units[2], units_hold[2], units[3], units_hold[3], weight_units[0], weights[0],
        weights_hold[0], weight_units[1], weights[1], weights_hold[1], volume_unit, volume, volume_holds,
        height, width, depth, location, barcode, flags, notes},
    length));
}

// ---- Orders, as they leave

inline constexpr std::size_t order_length = 1118;

struct AddressColumns {
    Column code, name, more_name, address, town, postcode, province, country;
};
// A block covers 219 places. Its four long fields are 40 letters wide but start 50 apart, so ten
// places stay free after each. The party's block starts at 131 and ends before 350; the
// destination's starts at 405 and ends right before the service at 624.
constexpr AddressColumns party_at(std::size_t place)
{
    return {letters(place, 6), letters(place + 10, 40), letters(place + 60, 40), letters(place + 110, 40),
        letters(place + 160, 40), letters(place + 210, 5), letters(place + 215, 2), letters(place + 217, 2)};
}

namespace head {
inline constexpr Column kind = letters(0, 2);
inline constexpr Column direction = letters(9, 1);
inline constexpr Column list_date = letters(12, 8);  // the year, then day and month
inline constexpr Column order = letters(21, 20);
inline constexpr Column order_date = digits(41, 8);
inline constexpr Column year = letters(49, 4);
inline constexpr Column today = digits(53, 8);
inline constexpr Column today_again = digits(73, 8);
inline constexpr Column no_date = letters(123, 8);
inline constexpr AddressColumns party = party_at(131);
inline constexpr AddressColumns destination = party_at(405);
inline constexpr Column service = letters(624, 3);
inline constexpr Column priority = letters(634, 3);
inline constexpr Column carriage = letters(637, 3);
inline constexpr Column carried_by = letters(640, 3);
inline constexpr Column location = letters(714, 3);
inline constexpr Column delivery_date = digits(717, 8);
inline constexpr Column choices = letters(725, 2);
inline constexpr Column end = letters(797, 1);
}

namespace row {
inline constexpr Column kind = letters(908, 2);
inline constexpr Column depositor = letters(911, 5);
inline constexpr Column direction = letters(917, 1);
inline constexpr Column list_date = letters(920, 8);
inline constexpr Column order = letters(929, 20);
inline constexpr Column year = letters(949, 4);
inline constexpr Column today = digits(953, 8);
// The answer has its row number at this same place. For shipments it is divided by ten when read,
// so a 30 that comes back means row 3.
inline constexpr Column number = digits(973, 5);
inline constexpr Column article = letters(978, 15);
inline constexpr Column quantity = digits(1008, 10, 3);
// The same ten places as returned::quantity, so the two must move together.
inline constexpr Column moved = letters(1018, 10);  // what his answer fills
inline constexpr Column state = letters(1028, 1);
inline constexpr Column zeros = letters(1032, 12);
inline constexpr Column end = letters(1114, 1);
}

static_assert(well_formed(
    {head::kind, depositor, head::direction, head::list_date, head::order, head::order_date, head::year,
        head::today, head::today_again, head::no_date, head::party.code, head::party.name,
        head::party.more_name, head::party.address, head::party.town, head::party.postcode,
        head::party.province, head::party.country, head::destination.code, head::destination.name,
        head::destination.more_name, head::destination.address, head::destination.town,
        head::destination.postcode, head::destination.province, head::destination.country, head::service,
        head::priority, head::carriage, head::carried_by, head::location, head::delivery_date, head::choices,
        head::end, row::kind, row::depositor, row::direction, row::list_date, row::order, row::year,
        row::today, row::number, row::article, row::quantity, row::moved, row::state, row::zeros, row::end},
    order_length));

// ---- The same, as they come back

namespace returned {
inline constexpr Column order = letters(21, 20);
inline constexpr Column note = letters(113, 10);
inline constexpr Column receipt_date = digits(123, 8);
// The shipping details of an answer lie in the gap that a leaving order has between the head's end
// at 797 and the row at 908.
inline constexpr Column shipment_date = digits(798, 8);
inline constexpr Column parcels = digits(841, 7);
// The digits before the comma and those after it, joined by with_comma.
inline constexpr Column weight[] = {letters(851, 4), letters(855, 3)};
inline constexpr Column volume[] = {letters(868, 4), letters(872, 6)};
inline constexpr Column row = digits(973, 5);
inline constexpr Column article = letters(978, 15);
// Its end, 1018 + 10 = 1028, is also the length below which a line counts as cut.
inline constexpr Column quantity = digits(1018, 10, 3);
}

}
