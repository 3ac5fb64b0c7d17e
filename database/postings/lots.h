// What a lot has on hand is what the rows of lot movements loaded, less what they unloaded.
#pragma once

#include "database/postings/books.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRT.h"

namespace database {

using LotMovement = WholeCard<DBML::Stored, DBRT::Stored>;

void post_lot(Books& books, const Record<DBLO::Stored>* before, Record<DBLO::Stored>* after);
// Where the company says so, what takes more than a lot has is refused: an unload, or a load that is taken
// back.
void post_lot_movement(Books& books, const LotMovement* before, LotMovement* after);

// A lot movement has the date, the party and the documents of its movement of stock.
void name_after_movement(Record<DBML::Stored>& head, RecordView<DBMV::Stored> movement);
void rename_lots_of_movement(Books& books, RecordView<DBMV::Stored> movement);
void delete_lots_of_movement(Books& books, std::int32_t stock_movement);
std::optional<LotMovement> lots_of_movement(Books& books, std::int32_t stock_movement);
// To one that moves the same goods in place of another, or as well, whose lots these were: it takes its own
// from them.
void hand_lots_over(Books& books, LotMovement& lots, const WholeCard<DBMV::Stored, DBRM::Stored>& movement);

}
