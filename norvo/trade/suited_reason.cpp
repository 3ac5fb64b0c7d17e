/*
 * Looks for the accounting reason whose document kind, VAT register, VAT handling and open items
 * fit. The usual reason is tried before the table is scanned, and a reason that differs only in
 * its open items is the second choice.
 */
#include "norvo/trade/suited_reason.h"

#include "common/lists.h"
#include "database/records.h"
#include "records/TBCC.h"

namespace norvo {

bool splits_payment(std::string_view reason)
{
    return find_record(TBCC::by_code(reason))[TBCC::vat_handling] == lcai::split_payment;
}

std::string suited_reason(
    rules::DocumentKind kind, std::string_view usual, std::string_view origin, bool lowers_item)
{
    const auto given = find_record(TBCC::by_code(origin));
    const auto proposed = find_record(TBCC::by_code(usual));
    const int wanted
        = kind == rules::DocumentKind::credit_note ? lcat::sales_credit_note : lcat::sales_invoice;
    if (given[TBCC::kind] == wanted)
        return given[TBCC::CACD];
    // Nothing to adapt to: the origin is unknown, or it handles VAT in the ordinary way and there
    // is no usual reason to compare with.
    if (!given || (!proposed && given[TBCC::vat_handling] == lcai::ordinary))
        return std::string(usual);
    // The usual reason sets register and open items; the origin stands in only when that is
    // missing.
    const auto& pattern = proposed ? proposed : given;
    const int vat_handling = lowers_item ? lcai::ordinary : given[TBCC::vat_handling];
    const int open_items = lowers_item ? lcap::lowers : pattern[TBCC::open_items];
    const auto handles_vat = [&](RecordView<TBCC::Stored> reason) {
        return reason[TBCC::kind] == wanted && reason[TBCC::vat_register] == pattern[TBCC::vat_register]
            && reason[TBCC::vat_handling] == vat_handling;
    };
    const auto suits = [&](RecordView<TBCC::Stored> reason) {
        return handles_vat(reason) && reason[TBCC::open_items] == open_items;
    };
    if (suits(proposed))
        return std::string(usual);
    std::string alike(usual);
    // When the usual reason already handles the VAT rightly, only a full match can replace it.
    bool is_found = handles_vat(proposed);
    for (const auto& reason : scan(TBCC::by_code())) {
        if (reason[any_card::deleted])
            continue;
        if (suits(reason))
            return reason[TBCC::CACD];
        // Only the first such reason is remembered, while the scan goes on for a full match.
        if (!is_found && handles_vat(reason)) {
            alike = reason[TBCC::CACD];
            is_found = true;
        }
    }
    return alike;
}

}
