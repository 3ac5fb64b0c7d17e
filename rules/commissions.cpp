/*
 * Decides which documents earn commissions and finds the percentages, either by the discount given
 * or by the markup made. Limits are kept as text and read at each call.
 */
#include "rules/commissions.h"

#include "kt4/base/text.h"
#include "rules/discount.h"
#include "rules/document_kind.h"

namespace rules {

bool earns_commissions(RecordView<DBDF::Stored> document)
{
    const DocumentKind kind = kind_of(document);
    return document[DBDF::confirmed] && !document[DBDF::repeats_receipt]
        && (is_posted_to_the_ledger(kind) || kind == DocumentKind::fiscal_receipt);
}

Commission commission_by_discount(const CommissionCategory& category, const Dec& gross, const Dec& discount)
{
    if (gross.sign() < 0)  // goods that come back take with them what they have earned
        return commission_by_discount(category, -gross, -discount);
    for (const DiscountBand& band : category.bands) {
        // The first blank band ends the list and leaves the base alone; the percentage beyond the
        // bands needs all of them filled in and exceeded.
        if (trim(band.discount).empty())
            return {category.base, {}};
        Discount limit;
        // The limit is compared as money: 10 percent on 200.00 allows a discount of up to 20.00. A
        // band that can't be read is passed over.
        if (read_discount(band.discount, limit).ok()
            && discount.compare(discount_on(gross, limit, {}, get_valuta_di_conto()).value) <= 0)
            return {category.base, band.percentage};
    }
    return {category.base, category.beyond_bands};
}

static Dec percentage_or(std::string_view expression, const Dec& otherwise)
{
    Discount read;
    return read_markup(expression, read).ok() && read.kind == DiscountKind::percentage ? read.value
                                                                                       : otherwise;
}

Commission commission_by_markup(const CommissionCategory& category, const Dec& cost, const Dec& net)
{
    const Dec made = markup(cost, net);
    const Dec least = percentage_or(category.least_markup, 0);
    const Dec most = percentage_or(category.most_markup, 100);
    if (made.compare(least) <= 0)
        return {category.at_least_markup, {}};
    if (made.compare(most) >= 0)
        return {category.at_most_markup, {}};
    // Between the limits the percentage grows evenly from 0: with limits of 10 and 50, a markup of
    // 30 is halfway, and 8 at most gives 4.00. The tests above ensure that the divisor is
    // positive.
    return {(made - least).over((most - least).widened(6), 4).times(category.at_most_markup, 4).at(2), {}};
}

}
