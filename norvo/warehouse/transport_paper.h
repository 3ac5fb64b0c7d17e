// The delivery note of goods that leave without a sale: back to their supplier, or to somebody who works on
// them.
#pragma once

#include "database/filed.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

namespace norvo {

// Goods leave for somebody, by a causal that says why they travel, and no sales document goes along.
bool needs_transport_paper(RecordView<DBMV::Stored> movement);
void print_transport_paper(const WholeCard<DBMV::Stored, DBRM::Stored>& movement);

}
