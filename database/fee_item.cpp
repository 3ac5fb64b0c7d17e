#include "database/fee_item.h"

#include "common/lists.h"
#include "database/item_rows.h"
#include "rules/money.h"

namespace database {

std::string item_of(const StoredEntry& invoice)
{
    if (invoice.head[DBPN::credit_note] && !invoice.rows.empty() && !invoice.rows[0].blank(DBRN::open_item))
        return invoice.rows[0][DBRN::open_item];
    return item_reference(document_date_of(invoice.head), invoice.head[DBPN::document]);
}

// Earlier versions gave a credit note's fee an item of its own.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read)
{
    const bool is_known = !fee.blank(DBPM::open_item);
    if (is_known && rules::in_account_currency(fee[DBPM::gross]).sign() >= 0)
        return fee[DBPM::open_item];
    if (const auto invoice = fee[DBPM::entry] != 0 ? read(fee[DBPM::entry]) : std::nullopt)
        return item_of(*invoice);
    return is_known ? fee[DBPM::open_item] : item_reference(fee[DBPM::document_date], fee[DBPM::document]);
}

rules::PaymentMade payment_in_row(
    RecordView<DBRP::Stored> row, RecordView<TBCC::Stored> reason, DayNumber date)
{
    return {date, -raised_by_row(row), reason[TBCC::kind] == lcat::purchase_credit_note};
}

}
