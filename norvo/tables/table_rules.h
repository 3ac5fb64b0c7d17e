// What is particular to the tables. Most need no more than their source in data/archives.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

// ---- company_tables.cpp
std::unique_ptr<CardLogic> new_company();
void currency_rules(CardLogic&, Rules&);

// ---- accounting_tables.cpp
void vat_rate_rules(CardLogic&, Rules&);
void vat_register_rules(CardLogic&, Rules&);
void accounting_reason_rules(CardLogic&, Rules&);
void cost_centre_rules(CardLogic&, Rules&);
void withholding_reason_rules(CardLogic&, Rules&);

// ---- trade_tables.cpp
void stock_reason_rules(CardLogic&, Rules&);
void warehouse_rules(CardLogic&, Rules&);
void discount_rules(CardLogic&, Rules&);
void commission_rules(CardLogic&, Rules&);
std::unique_ptr<CardLogic> new_document_type();

// ---- level_tables.cpp: an entry's code says below which others it stands
std::unique_ptr<CardLogic> new_customer_group();
std::unique_ptr<CardLogic> new_category();
std::unique_ptr<CardLogic> new_balance_sheet_line();
std::unique_ptr<CardLogic> new_nomenclature_entry();

}
