/*
 * Writes into a reseller's order the number of the document that delivers it.
 * name_document_in_order takes the order from the document's first article row,
 * assegna_ddt_numsped2ord finds and stores it, and name_shipment fills the fields without storing.
 */
#include "norvo/sales/shipped_orders.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

void name_shipment(
    RecordRef<DBOR::Stored> order, std::int32_t number, std::string_view year, std::string_view name)
{
    namespace Advance = DBOR::Advance;
    // An advance that has a document or an amount keeps its place; the web reference is
    // overwritten either way.
    auto place = order[DBOR::advance[0]];
    if (place.blank(Advance::document) && place.blank(Advance::taxable))
        place.set(Advance::number, number).set(Advance::suffix, year);
    order.set(DBOR::web_reference, name);
}

static Result assegna_ddt_numsped2ord(std::int32_t number_of_order, std::int32_t number, DayNumber date)
{
    auto order = find_record(DBOR::by_internal_number(number_of_order));
    if (!order)
        return order.missing() ? Result() : order.result;
    // A document of 2026 passes 26.
    name_shipment(order, number, std::to_string(calendar_date(date).year).substr(2), std::to_string(number));
    return store_record(order);
}

Result name_document_in_order(const Document& document)
{
    const auto first = std::ranges::find_if(document.rows,  // lines that name the order may stand above it
        [](const auto& row) { return rules::names_article(row.characters(DBRI::article)); });
    // An order number of 0 or less means that the row comes from no order.
    if (!is_on(program_option::reseller) || first == document.rows.end() || (*first)[DBRI::order] <= 0)
        return 0;
    return assegna_ddt_numsped2ord(
        (*first)[DBRI::order], document.head[DBDF::number], document.head[DBDF::date]);
}

}
