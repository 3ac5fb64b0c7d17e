// The records of the interbank standard CBI, for bank receipts (RiBa) and direct debits (RID).
#pragma once

#include "norvo/exchange/fixed_record.h"

namespace norvo::cbi {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::well_formed;

// All records have this length, and each layout below is checked against it while compiling.
inline constexpr std::size_t length = 120;
// Columns are given by first position, counted from 1, and width: `kind` takes 1 and 2,
// `disposition` 3 to 9, so what follows it starts at 10.
inline constexpr Column kind = letters(1, 2);
inline constexpr Column disposition = digits(3, 7);  // in all but the first record and the last

namespace frame {  // IB, RB or IR, and EF
// Takes 3 to 7, where other records have their disposition. That is why the frame's list leaves
// `disposition` out.
inline constexpr Column sender = digits(3, 5);
inline constexpr Column receiver = letters(8, 5);
inline constexpr Column created = letters(13, 6);
inline constexpr Column support = letters(19, 20);
inline constexpr Column dispositions = digits(45, 7);
inline constexpr Column total = digits(52, 15);
inline constexpr Column credits = digits(67, 15);
inline constexpr Column records = digits(82, 7);
// Stands at 113 here but at 119 in an order, so the two can't be exchanged.
inline constexpr Column currency = letters(113, 1);
static_assert(well_formed(
    {kind, sender, receiver, created, support, dispositions, total, credits, records, currency}, length));
}

namespace order {  // 14, and 10 of a direct debit
inline constexpr Column first_day = letters(10, 6);
inline constexpr Column due = letters(22, 6);
inline constexpr Column reason = letters(28, 5);
// Takes 33 to 45, with the sign in a column of its own at 46.
inline constexpr Column amount = digits(33, 13);
inline constexpr Column sign = letters(46, 1);
inline constexpr Column our_abi = letters(47, 5);
inline constexpr Column our_cab = letters(52, 5);
inline constexpr Column our_account = letters(57, 12);
inline constexpr Column their_abi = letters(69, 5);
inline constexpr Column their_cab = letters(74, 5);
inline constexpr Column their_account = letters(79, 12);
// The same name as in the frame, but at 91 instead of 3.
inline constexpr Column sender = digits(91, 5);
inline constexpr Column kind_of_code = letters(96, 1);
inline constexpr Column customer = letters(97, 6);
inline constexpr Column currency = letters(119, 1);
static_assert(
    well_formed({kind, disposition, first_day, due, reason, amount, sign, our_abi, our_cab, our_account,
                    their_abi, their_cab, their_account, sender, kind_of_code, customer, currency},
        length));
}

namespace party {  // 20 of the company, 30 of the customer
inline constexpr Column name = letters(10, 40);
inline constexpr Column short_second_line = letters(50, 20);
inline constexpr Column tax_id = letters(70, 16);
// Covers 50 to 89 and so lies over both `short_second_line` (50 to 69) and `tax_id` (70 to 85). A
// record holds one or the other, hence two checks.
inline constexpr Column second_line = letters(50, 40);  // of a direct debit
static_assert(well_formed({kind, disposition, name, short_second_line, tax_id}, length));
static_assert(well_formed({kind, disposition, name, second_line}, length));
}

namespace address {  // 40
inline constexpr Column street = letters(10, 30);
inline constexpr Column postcode = letters(40, 5);
inline constexpr Column town = letters(45, 23);
inline constexpr Column province = letters(68, 2);
// Follows the province without a gap and ends at 109.
inline constexpr Column bank = letters(70, 40);
static_assert(well_formed({kind, disposition, street, postcode, town, province, bank}, length));
}

namespace references {  // 50, and 60 of a direct debit
inline constexpr Column first = letters(10, 40);
inline constexpr Column second = letters(50, 40);
inline constexpr Column our_tax_id = letters(100, 16);
// One text from 10 to 99, over `first` and `second`. It is checked apart for that reason and is no
// addition to them.
inline constexpr Column running = letters(10, 90);  // of a direct debit
static_assert(well_formed({kind, disposition, first, second, our_tax_id}, length));
static_assert(well_formed({kind, disposition, running}, length));
}

namespace receipt {  // 51
// Its ten digits end at 19, right before the creditor.
inline constexpr Column number = digits(10, 10);
inline constexpr Column creditor = letters(20, 20);
static_assert(well_formed({kind, disposition, number, creditor}, length));
}

namespace closing {  // 70
// Position 110 alone; what lies between it and the disposition has no column here.
inline constexpr Column cin = letters(110, 1);
static_assert(well_formed({kind, disposition, cin}, length));
}

}
