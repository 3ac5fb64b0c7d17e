// What a lot has on hand is what the rows of lot movements loaded, less what they unloaded.
#pragma once

#include "database/postings/books.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBRT.h"

namespace database {

using LotMovement = WholeCard<DBML::Stored, DBRT::Stored>;

void post_lot(Books& books, const Record<DBLO::Stored>* before, Record<DBLO::Stored>* after);
// Where the company says so, an unload that takes more than a lot has is refused.
void post_lot_movement(Books& books, const LotMovement* before, LotMovement* after);

void delete_lots_of_movement(Books& books, std::int32_t stock_movement);

}
