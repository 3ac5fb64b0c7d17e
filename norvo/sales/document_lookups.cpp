// What F4 offers where a sales document names something else of its customer's.
#include "database/records.h"
#include "norvo/cards/card_window.h"
#include "norvo/sales/document.h"
#include "norvo/sales/document_card.h"
#include "norvo/session/registry.h"
#include "records/DBPA.h"
#include "rules/money.h"

namespace norvo {

static std::string customer_of_open_card()
{
    const CardWindow* const window = open_card_window(*getnamedarchinfo(DBDF::code));
    return window ? (*window->card.logic)[DBDF::party] : "";
}

// The latest first.
static std::vector<RecordSpec> invoices_on_offer(FMDesc&)
{
    std::vector<RecordSpec> invoices;
    const std::string customer = customer_of_open_card();
    if (customer.empty())
        return invoices;
    for (const auto& document : scan(DBDF::by_party(customer)))
        if (document[DBDF::confirmed] && makes_bills(kind_of(document)))
            invoices.insert(invoices.begin(), {document.id});
    return invoices;
}

void customer_invoices_lookup(ListLogic& list)
{
    list.archive = DBDF::code;
    list.offered = invoices_on_offer;
    list.none_offered = "Il cliente non ha fatture confermate";
    list.value = [](ConstBytes document) {
        return std::to_string(RecordView<DBDF::Stored>(document)[DBDF::internal_number]);
    };
}

static std::vector<RecordSpec> items_on_offer(FMDesc&)
{
    std::vector<RecordSpec> items;
    const std::string customer = customer_of_open_card();
    if (customer.empty())
        return items;
    for (const auto& item : scan(DBPA::by_document(customer)))
        if (in_account_currency(item[DBPA::balance]).sign() != 0)
            items.push_back({item.id});
    return items;
}

void customer_items_lookup(ListLogic& list)
{
    list.archive = DBPA::code;
    list.offered = items_on_offer;
    list.none_offered = "Il cliente non ha partite aperte";
    list.value = [](ConstBytes bytes) {
        const RecordView<DBPA::Stored> item(bytes);
        return item[DBPA::year] + item[DBPA::document];
    };
}

}
