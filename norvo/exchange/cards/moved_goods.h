// The movement of stock that a document has made stands by itself once the document is invoiced or deleted,
// and may leave like any other then: for an installation that had the same goods from the document. So it has
// a mark that follows from the document's, and whichever of the two arrives first moves them.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBMV.h"

#include <span>
#include <string>

namespace norvo {

// The movement of a stored document that has this mark; it has its own from now on. 0: there is none, or it
// leaves by itself.
Result mark_moved_goods(DocumentHead document, const std::string& mark);
Result mark_moved_goods(std::span<const std::int32_t> documents);

// The same for a movement that comes by itself. Documents that lay in the archive before it was copied have
// moved their goods on both sides, and get the mark now.
Result find_moved_goods(RecordView<DBMV::Stored> came, const std::string& mark);

// The movement that is here without the document with this mark, whose goods it has moved; 0: there is none.
Result movement_without(const std::string& document);
// The same for one that was deleted here when it was done with, which a file brings back: what leaves the
// archive so need have no mark.
Result movement_left_behind(DocumentHead came);

// The document has its movement again, as before it was deleted. 0: that stays on its own, for somebody has
// changed it, or it has gone to the other installation by itself, or the person may change none.
Result take_movement_back(std::int32_t document, std::int32_t movement, const std::string& mark);

// False once somebody has changed the movement: its lots are those of other rows then.
bool has_rows_of(std::int32_t movement, std::int32_t document);

}
