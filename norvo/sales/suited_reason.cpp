/*
 * Chooses a document's reason from two codes. The reason `origin` serves as it is where both it
 * and the document are credit notes, or neither is. Otherwise `usual` fixes the kind and the VAT
 * register, and the reasons are searched for one that also treats VAT and open items as needed.
 */
#include "norvo/sales/suited_reason.h"

#include "common/lists.h"
#include "database/records.h"
#include "records/TBCC.h"

namespace norvo {

std::string suited_reason(
    rules::DocumentKind kind, std::string_view usual, std::string_view origin, bool lowers_item)
{
    const auto given = find_record(TBCC::by_code(origin));
    const auto proposed = find_record(TBCC::by_code(usual));
    const bool is_credit_note = kind == rules::DocumentKind::credit_note;
    if (given && (given[TBCC::kind] == lcat::sales_credit_note) == is_credit_note)
        return given[TBCC::CACD];
    if (!given || !proposed)
        return std::string(usual);
    // What lowers an item needs ordinary VAT handling, whatever the origin's was.
    const int vat_handling = lowers_item ? lcai::ordinary : given[TBCC::vat_handling];
    const int open_items = lowers_item ? lcap::lowers : proposed[TBCC::open_items];
    const auto handles_vat = [&](RecordView<TBCC::Stored> reason) {
        return reason[TBCC::kind] == proposed[TBCC::kind]
            && reason[TBCC::vat_register] == proposed[TBCC::vat_register]
            && reason[TBCC::vat_handling] == vat_handling;
    };
    const auto suits = [&](RecordView<TBCC::Stored> reason) {
        return handles_vat(reason) && reason[TBCC::open_items] == open_items;
    };
    if (suits(proposed))
        return std::string(usual);
    std::string alike(usual);
    bool is_found = handles_vat(proposed);
    for (const auto& reason : scan(TBCC::by_code())) {
        if (suits(reason))
            return reason[TBCC::CACD];
        // Second best while the scan looks for a full match: the first reason that is right but
        // for its open items. It isn't needed where `usual` is as good already.
        if (!is_found && handles_vat(reason)) {
            alike = reason[TBCC::CACD];
            is_found = true;
        }
    }
    return alike;
}

}
