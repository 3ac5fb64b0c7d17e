// The tables of the firm: payment terms, VAT rates, registers, reasons, zones, carriers … Most need no more
// than their source in data/archives; the rules of the others are here.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

std::span<const ArchiveMaker> table_makers();

// After a card was saved or deleted: forms offer some tables as lists, and the session keeps the company's
// record.
void table_changed(Code table);

}
