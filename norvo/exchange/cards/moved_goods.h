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

// Above 0: what the document with this mark has moved is here without it.
Result has_moved_goods(const std::string& document);

// False once somebody has changed the movement: its lots are those of other rows then.
bool has_rows_of(std::int32_t movement, std::int32_t document);

}
