// A movement of stock: what the database fills in, and all that follows from it.
#pragma once

#include "database/postings/books.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

namespace database {

using StockMovement = WholeCard<DBMV::Stored, DBRM::Stored>;

// Of a movement that no person types: in the article's first unit.
Record<DBRM::Stored> movement_row(const Filed<DBMG::Stored>& article, const rules::Dec& quantity,
    const rules::LireEuro& cost, const rules::Dec& vat_rate);

// Refuses a causal of another kind, and a warehouse or deposit that is missing. A movement that is automatic
// or final is deleted only by the posting of its document.
void post_movement(Books& books, const StockMovement* before, StockMovement* after);
// Its Intrastat records follow it.
void post_declared_movement(Books& books, const StockMovement* before, StockMovement* after);

}
