// The lots and serial numbers that the rows of a movement of stock carry. A document's rows are those of its
// movement.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "records/DBMV.h"
#include "records/DBRT.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct LotEntry {
    std::int32_t number = 0;  // of its card; 0 while it has none
    std::string code;
    rules::Dec quantity;
    DayNumber produced = 0;
    DayNumber expires = 0;
    bool by_expiry = false;  // nobody has named it: it was the next to expire
};
using Lots = std::vector<LotEntry>;

enum class LotUse {
    none,
    load,
    unload,
    moved  // what is lent, hired out or out for work stays ours: who has it may be told which one it is
};
LotUse lot_use_of(std::int32_t kind);       // of a movement; none where the goods stay in the company
LotUse lot_use_on_card(std::int32_t kind);  // there these may name their lots, too
bool keeps_lots(LotUse use);
// The use itself where the company keeps such lots at that date, else none.
LotUse lots_in_use(LotUse use, DayNumber date);

// Where the company has it so, no customer gets an expired lot. It may still be thrown away, be corrected or
// go back to its supplier.
bool refuses_expired_lots(std::string_view causal, std::string_view party);
// What has expired before this day leaves only where somebody names it. None for a correction and for what
// goes back to its supplier: they take it first.
DayNumber earliest_expiry(std::string_view causal, DayNumber date);

// On paper: "Lotto A1, scade il 31/03/2027", or "S/N A1" where the company keeps serial numbers.
std::string lot_in_words(const LotEntry& lot);
// Begins an invoice's row about a lot of its delivery notes; the lot's code follows.
inline constexpr std::string_view lot_row_begins = "S/N ";

// What a party has got of a lot by the books, less what came back. That movement of stock doesn't count.
rules::Dec pieces_with(std::string_view party, std::int32_t lot, std::int32_t but_movement);

rules::Dec quantity_of(const Lots& lots);
rules::Dec quantity_in_both(const Lots& some, const Lots& others);  // of the same lots
void add_lot(Lots& lots, const LotEntry& lot, const rules::Dec& pieces);
// Below 0 when the lots cover less than the quantity, above when more.
int check_qta_lotti(const rules::Dec& quantity, const Lots& lots);

// A lot that changes its deposit has two rows: that of the movement's row takes it out, and this one says
// that it is still on hand.
bool stays_on_hand(RecordView<DBRT::Stored> row);
// The stored lots of a movement, by the numbers of its rows.
Result lotti2dds(std::int32_t movement, std::map<int, Lots>& rows);
// Whether it moves goods whose lots are still to be given, or don't cover them.
bool lacks_lots(RecordView<DBMV::Stored> movement);
std::int32_t get_mlnumint_from_mvnumint(std::int32_t movement);  // its lot movement; 0: it has none

struct RowWithLots {
    int number = 0;  // in the movement
    std::string article;
    Lots lots;
};
// Makes the movement's lot movement say this: written, rewritten or, without any lot, deleted. Lots that have
// no card get one; those that change their deposit have as many on hand as before. All of it or nothing.
Result manage_mv2lotti(RecordView<DBMV::Stored> movement, std::span<const RowWithLots> rows);
// More of some lots and fewer of others, which no movement of stock tells.
Result correct_lots(DayNumber day, std::span<const RowWithLots> articles);
// Answers the number of its card.
Result find_or_make_lot(const std::string& article, const LotEntry& entry);

}
