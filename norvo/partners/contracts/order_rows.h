// An article of a contract as two rows: what its supplier is asked for, and what its customer has ordered.
#pragma once

#include "norvo/partners/contract_order.h"
#include "norvo/partners/journal.h"

#include <optional>

namespace norvo::contracts {

struct AgreedPrices {
    rules::LireEuro purchase;  // what is paid: its discount has come off
    rules::LireEuro sale;
    std::string sale_discount;
};
// None when the framework agreement isn't there or doesn't have the article.
std::optional<AgreedPrices> look_up_dbac_prices(const std::string& agreement, const std::string& article);

struct RowTerms {
    std::string purchase_agreement;
    std::string sale_agreement;
    std::string agent;
    std::string reference;      // of both rows
    std::string discount;       // the customer's, in place of the agreement's
    bool agreed_prices = true;  // those of the agreements, where they have the article; else its offers
};

struct RowPair {
    ContractRow bought;
    ContractRow sold;
};

// An article that isn't on file leaves the rows as they are, and is named in the journal, if there is one.
Result fill_one_row_or_and_aq(const std::string& article, const rules::Dec& quantity, const RowTerms& terms,
    RowPair& rows, PartnerJournal* journal = nullptr);
RowPair rows_of_article(RecordView<DBMG::Stored> article, const rules::Dec& quantity, const RowTerms& terms);

}
