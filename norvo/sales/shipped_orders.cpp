#include "norvo/sales/shipped_orders.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "records/DBOR.h"

namespace norvo {

static Result assegna_ddt_numsped2ord(std::int32_t number_of_order, std::int32_t number, DayNumber date)
{
    auto order = find_record(DBOR::by_internal_number(number_of_order));
    if (!order)
        return order.missing() ? Result() : order.result;
    order[DBOR::advance[0]]
        .set(DBOR::Advance::number, number)
        .set(DBOR::Advance::suffix, std::to_string(calendar_date(date).year).substr(2));
    order.set(DBOR::web_reference, std::to_string(number));
    return store_record(order);
}

Result name_document_in_order(const Document& document)
{
    if (!is_on(program_option::reseller) || document.rows.empty() || document.rows[0][DBRI::order] <= 0)
        return 0;
    return assegna_ddt_numsped2ord(
        document.rows[0][DBRI::order], document.head[DBDF::number], document.head[DBDF::date]);
}

}
