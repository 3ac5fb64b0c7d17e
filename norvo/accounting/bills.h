// The card of a bill: the documents that it collects, and whether it was paid or came back unpaid.
#pragma once

#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_bill_card();
std::int32_t NextNumEff();  // a proposal: the next bill's number

}
