// A contract's file becomes orders: each destination gets one of the customer's and, where the supplier
// delivers, its twin to him. The journal names what was written and what wasn't.
#pragma once

#include "database/network/traffic.h"
#include "norvo/partners/contracts/parties.h"
#include "norvo/partners/journal.h"

namespace norvo {

class Job;

struct ContractOrders {
    int sold = 0;
    int bought = 0;
    int refused = 0;      // destinations that lack an order, or what keeps the file from being taken
    std::string missing;  // values in EXCHANGE.CNF, also a wrong one
};

// Refuses a file without orders. Nothing is written when a field of the file can't be read. An article that
// isn't on file ends the run, as a stop does: what was written before stays. The journal isn't shown.
Result generate_contract_orders(
    Code command, const std::string& path, PartnerJournal& journal, ContractOrders& orders);

namespace contracts {

// What one destination gets.
struct OrderPair {
    ContractOrder sold;
    ContractPurchase bought;
    bool buys = true;
};

// From a flow, its parties and the day of the order; without rows.
OrderPair new_pair(const Flow& flow, const Parties& parties, DayNumber date);

class OrderWriter {
public:
    OrderWriter(Job& job, PartnerJournal& journal, ContractOrders& count)
        : job(job)
        , journal(journal)
        , count(count)
    {
    }

    // False once the run is to stop; that may be between the two orders. A customer or destination that isn't
    // on file is named, and the run goes on; so it does without orders for which something couldn't be read.
    bool write(OrderPair& orders, const ContractTerms& terms);

private:
    bool write_both(OrderPair& orders, const ContractTerms& terms);
    bool are_on_file(const OrderPair& orders);
    void name_free_goods(const ContractOrder& order);

    Job& job;
    PartnerJournal& journal;
    ContractOrders& count;
    database::AnswerWatch answers;  // since the last order: its prices rest on what was read
};

// The two kinds of files
Result generate_from_text(
    const Flow& flow, const std::string& path, PartnerJournal& journal, ContractOrders& orders);
Result generate_consumables(
    const Flow& flow, const std::string& path, bool is_xml, PartnerJournal& journal, ContractOrders& orders);

}

}
