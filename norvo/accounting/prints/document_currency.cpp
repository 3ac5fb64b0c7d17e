/*
 * Finds the currency and the sum that letters name when a document was invoiced in another
 * currency. An item holds only a reference to its document, so invoiced_abroad looks for the
 * invoice again by date, number and customer.
 */
#include "norvo/accounting/prints/document_currency.h"

#include "records/DBDF.h"
#include "records/TBVA.h"
#include "rules/document_kind.h"
#include "rules/exchange_rates.h"

namespace norvo {

std::string currency_of_amounts(const BasicReport& report)
{
    return report.in_euro() ? "euro" : "lire";
}

std::string foreign_currency(std::string_view code)
{
    if (!rules::is_foreign(code))
        return {};
    const auto currency = find_record(TBVA::by_code(code));
    return currency[currency.blank(TBVA::symbol) ? TBVA::VADE : TBVA::symbol];
}

std::optional<InvoicedAmount> invoiced_abroad(ItemHead item)
{
    const std::string reference = item[DBPA::document];
    // A reference such as 125/A starts the search as 125; the whole reference is compared below,
    // together with the party, since other documents may share date and number.
    for (const auto& invoice : scan(DBDF::by_date(item[DBPA::document_date], std::atoi(reference.c_str())))) {
        const auto kind = rules::kind_of(invoice);
        const rules::Dec total = in_account_currency(invoice[DBDF::total]);
        if (rules::is_foreign(invoice[DBDF::currency]) && invoice[DBDF::party] == item[DBPA::party]
            && invoice[DBDF::confirmed] && rules::is_posted_to_the_ledger(kind)
            && fill_numdoc_from_fields(invoice[DBDF::number], invoice[DBDF::suffix]) == reference)
            return InvoicedAmount {kind == rules::DocumentKind::credit_note ? -total : total,
                foreign_currency(invoice[DBDF::currency])};
    }
    return {};
}

}
