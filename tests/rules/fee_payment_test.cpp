/*
 * Checks on which day each part of a professional's fee counts as paid, given the payments made
 * and credit notes set against it. What has to arrive is the amount owed less the withholding, and
 * a part that isn't covered gets day 0.
 */
#include "rules/fee_payment.h"

#include <gtest/gtest.h>

using rules::FeePart;

// An invoice of 1.000 and its VAT, on day 1; a credit note of 100 on it, on day 3.
TEST(FeePayment, a_credit_note_takes_the_fee_without_its_withholding)
{
    // Amount, withholding, document and day. The invoice is 1220 with VAT, so it is paid with
    // 1020.
    const FeePart whole {1000, 200, 1, 1};
    const FeePart half {500, 100, 1, 1};
    const FeePart note {-100, -20, 2, 3};
    // The note's 122 with VAT, set against the invoice without money moving. With the note among
    // the parts 1098 - 180 = 918 are enough; without it the full withholding stays, and 1098 - 200
    // = 898 are.
    const rules::PaymentMade taken_off {3, 122, true};
    const rules::Dec owed(122000, 2);
    const struct {
        std::vector<FeePart> parts;
        std::vector<rules::PaymentMade> payments;
        // One day for each part, in their order. Money that came on day 1 settles invoice and note
        // only on day 3, when the note exists.
        std::vector<DayNumber> days;
    } cases[] = {
        {{whole}, {{5, 1019}}, {0}},
        {{whole}, {{5, 1020}}, {5}},
        {{whole, note}, {taken_off, {5, 917}}, {0, 0}},
        {{whole, note}, {taken_off, {5, 918}}, {5, 5}},
        {{whole, note}, {taken_off, {1, 1020}}, {1, 2}},
        {{whole, note}, {taken_off, {1, 918}}, {3, 3}},
        {{half, half, note}, {taken_off, {5, 407}, {6, 511}}, {6, 6, 6}},
        {{half, half, note}, {taken_off, {5, 408}, {6, 510}}, {5, 6, 6}},
        {{whole}, {taken_off, {5, 898}}, {5}},
        {{whole, note}, {taken_off, {1, 1020}, {2, -102}}, {1, 2}},
        {{whole, note}, {{3, -102}, taken_off, {1, 1020}}, {1, 2}},
        {{whole}, {{1, 1020}, {2, -102}}, {1}},
        {{whole}, {{1, 510}, {2, 510}, {3, -510}}, {0}},
        {{whole}, {{1, 510}, {2, 510}, {3, -1020}, {4, 1020}}, {4}},
        {{whole, note}, {taken_off, {1, 1020}, {2, -1020}, {5, 918}}, {5, 5}},
        {{whole}, {{1, 1020}, {2, -1020}, {2, 1020}}, {1}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::days_paid(c.parts, owed, c.payments), c.days) << &c - cases;
}

TEST(FeePayment, a_credit_note_without_an_invoice_is_paid_by_the_payee)
{
    // All signs are turned round: -122 less the withholding of -20 leaves -102, and -101 isn't
    // enough.
    const FeePart note {-100, -20, 1, 1};
    EXPECT_EQ(rules::days_paid({{note}}, -122, {{5, -101}}), std::vector<DayNumber> {0});
    EXPECT_EQ(rules::days_paid({{note}}, -122, {{5, -102}}), std::vector<DayNumber> {5});
}
