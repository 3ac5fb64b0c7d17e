// What F4 offers in a sales document: what else there is of its customer's, and the causals that suit its
// kind.
#include "database/records.h"
#include "norvo/accounting/customers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/lookup.h"
#include "norvo/sales/document.h"
#include "norvo/sales/document_card.h"
#include "norvo/sales/document_logic.h"
#include "norvo/session/registry.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/party_of_causal.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/TBCC.h"
#include "rules/money.h"

namespace norvo {

// The party is read through the caller's role, since an order and a document keep theirs in
// different fields. With no window open on that archive the answer is empty, and both callers then
// offer nothing.
static std::string customer_of_open_card(Code archive, const Role<std::string>& party)
{
    const CardWindow* const window = open_card_window(*getnamedarchinfo(archive));
    return window ? (*window->card.logic)[party] : "";
}

// The latest first.
static std::vector<RecordSpec> invoices_on_offer(const std::string& customer)
{
    if (customer.empty())
        return {};
    auto invoices = offer_of(scan(DBDF::by_party(customer)),
        [&](DocumentHead document) { return can_be_advance_of(customer, document); });
    std::ranges::reverse(invoices);
    return invoices;
}

static void offer_advances(ListLogic& list, Code archive, const Role<std::string>& party)
{
    list.archive = DBDF::code;
    // The lambda copies the code and the role, as the arguments are gone when the list asks. The
    // customer is thus read at each call, not when the lookup is set up.
    list.offered = [=] { return invoices_on_offer(customer_of_open_card(archive, party)); };
    list.none_offered = "Il cliente non ha fatture confermate";
    list.value = [](ConstBytes document) {
        return std::to_string(RecordView<DBDF::Stored>(document)[DBDF::internal_number]);
    };
}

void customer_invoices_lookup(ListLogic& list)
{
    offer_advances(list, DBDF::code, DBDF::party);
}

void order_advances_lookup(ListLogic& list)
{
    offer_advances(list, DBOR::code, DBOR::party);
}

static std::vector<RecordSpec> items_on_offer()
{
    const std::string customer = customer_of_open_card(DBDF::code, DBDF::party);
    if (customer.empty())
        return {};
    // A balance below zero is offered too: just what comes to zero in account currency is left
    // out.
    return offer_of(scan(DBPA::by_document(customer)),
        [](RecordView<DBPA::Stored> item) { return in_account_currency(item[DBPA::balance]).sign() != 0; });
}

void customer_items_lookup(ListLogic& list)
{
    list.archive = DBPA::code;
    list.offered = items_on_offer;
    list.none_offered = "Il cliente non ha partite aperte";
    list.value = [](ConstBytes bytes) {
        const RecordView<DBPA::Stored> item(bytes);
        // Year and document are joined with nothing between them, the year first.
        return item[DBPA::year] + item[DBPA::document];
    };
}

// Customers first: few of the goods that leave are for a supplier, unless the causal says so.
void document_parties_lookup(ListLogic& list)
{
    customers_lookup(list);
    // This is asked of the open card at each call. Without a window, or when the document can't go
    // to a supplier, the answer is empty.
    list.in_its_place = [](Code) -> FieldLists {
        const CardWindow* const window = open_card_window(*getnamedarchinfo(DBDF::code));
        if (!window || !static_cast<const DocumentCard&>(*window->card.logic).may_go_to_supplier())
            return {};
        // The letter of the causal's party settles which of the two lists comes first; the other
        // one also stands as the way out.
        const auto [likelier, other]
            = lists_of_parties(letter_of_party(MVReadCau(window->card.logic->text(DBDF::causal))));
        return {.lists = {likelier, other}, .otherwise = other};
    };
}

void document_causals_lookup(ListLogic& list)
{
    // The list uses the card's own check, so that it offers by the rule by which the card judges a
    // causal. The cast needs the logic of this archive's card to be a DocumentCard.
    offer_suitable(list, TBCM::code, DBDF::code, [](CardLogic& card, const std::string& causal) {
        return static_cast<DocumentCard&>(card).check_causal(causal);
    });
}

void document_reasons_lookup(ListLogic& list)
{
    list.archive = TBCC::code;
    list.suits
        = [](ConstBytes reason) { return is_sales_reason(RecordView<TBCC::Stored>(reason)[TBCC::kind]); };
}

}
