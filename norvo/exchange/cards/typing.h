// A card that comes in a sheet, typed into the forms of the stored one: what all of them share.
#pragma once

#include "database/card_header.h"
#include "kt4/base/date.h"
#include "norvo/cards/card_record.h"
#include "norvo/cards/open_card.h"
#include "norvo/trade/trade_fields.h"

#include <string>
#include <vector>

namespace norvo {

bool was_emptied(const Field& field, ConstBytes before, ConstBytes since);

// How many of those that the known record fills. 0: fewer than half, and the other one is no copy of it.
std::ptrdiff_t same_fields(Code archive, ConstBytes known, ConstBytes record);

// What the database keeps at the start of every card.
inline constexpr int header_length = database::card_header::rows.offset + database::card_header::rows.length;

// ---- Which row of the stored card a line of the sheet is

int place_of(ConstBytes row);  // that it had when it left; 0: somebody has added it
// That which says most of the same: a new line was copied from it. 0: a person has typed it.
int likest_row(Code of_rows, Card& own, ConstBytes row);

// ---- Typing

bool can_be_reached(const forms::FormField& field);
const TradeFields* trade_fields_of(Code archive);  // of documents, orders and quotes; none for all others
// Whose own terms a head and a row have, of cards that can be typed.
struct TermsOf {
    Field party, article;
};
TermsOf terms_of(Code archive);
bool can_be_typed(Code archive);  // into its card; entries are, too, by a way of their own
// Those of the archive that a person can type there, in the order in which he passes them.
std::vector<Field> fields_of_form(const forms::Form& form, Code archive);

// Cards take days of the year that the session works on: for as long as this lives, that of the day.
class YearAtWork {
public:
    explicit YearAtWork(DayNumber day);
    ~YearAtWork() { work_on(before); }
    YearAtWork(const YearAtWork&) = delete;
    YearAtWork& operator=(const YearAtWork&) = delete;

private:
    static void work_on(bool previous_year);
    const bool before;
};

// Some figures have more decimals than the sheet shows.
bool looks_the_same(const Field& field, ConstBytes one, ConstBytes other);

struct KeptCell {
    Code field;
    std::string name;  // of its column
};
// Cells that somebody has changed in the sheet while the card has something else there, as it works them out.
// `came` is as he has left it, with its rows in the order of `made`; there it gets what `former` has.
std::vector<KeptCell> drop_cells_not_taken(const archinfo& archive, Card& former, Card& came, Card& made);

// `came` gets what a save would write, with its rows in this order. Its number and its marks stay.
void take_as_saved(OpenCard& open, const std::vector<Row*>& rows, Card& came);

}
