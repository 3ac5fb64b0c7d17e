// A reseller's order tells with which document its goods have left.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// For a confirmed document. Nothing to do where the company is no reseller, or the order is gone.
Result name_document_in_order(const Document& document);

}
