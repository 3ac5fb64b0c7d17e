// Tables that were used: what has been posted stays as it was, whatever they say from now on. A change that
// would turn stored figures round is refused.
#pragma once

#include "database/postings/books.h"
#include "records/DBBA.h"
#include "records/DBMG.h"
#include "records/TBCC.h"
#include "records/TBCM.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "records/TBUT.h"
#include "rules/stock.h"

namespace database {

void post_accounting_reason(Books& books, const Record<TBCC::Stored>* before, Record<TBCC::Stored>* after);
void post_vat_register(Books& books, const Record<TBRV::Stored>* before, Record<TBRV::Stored>* after);
void post_stock_reason(Books& books, const Record<TBCM::Stored>* before, Record<TBCM::Stored>* after);
// Its first unit, and whether it is kept in stock, stay while a company counts on them. Boxes aren't called
// like the pieces that they hold, or a row couldn't say which of them it counts.
void post_article(Books& books, const Record<DBMG::Stored>* before, Record<DBMG::Stored>* after);
// They would leave the valuation without having been sold. Work that was sold is below zero, and never came
// in.
bool holds_goods(rules::StockView stock);
// The same of an article, in any warehouse of the companies that share it.
bool is_in_any_stock(Call& call, std::int32_t article);
// Open items keep the due dates that the terms gave them.
void post_payment_terms(Books& books, const Record<TBPG::Stored>* before, Record<TBPG::Stored>* after);
// Our accounts at a branch of a bank, and those of customers and suppliers, go on with its corrected numbers.
void post_branch(Books& books, const Record<DBBA::Stored>* before, Record<DBBA::Stored>* after);
// VAT registers keep their activity when the company corrects its code.
void follow_activities(Books& books, RecordView<TBUT::Stored> before, RecordView<TBUT::Stored> after);

}
