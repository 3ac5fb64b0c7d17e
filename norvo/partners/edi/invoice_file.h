// An invoice or a credit note as the message INVOIC of the customers' EDI.
#pragma once

#include "norvo/cards/card_files.h"

// By its internal number. Names what the customer's program would refuse, and then writes nothing.
Result export_documento_fiscale(std::int32_t document, norvo::SentFile& sent);
