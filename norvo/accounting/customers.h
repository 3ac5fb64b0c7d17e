// Customers and suppliers: one archive, told apart by the first letter of their codes.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

std::unique_ptr<CardLogic> new_customer();

}
