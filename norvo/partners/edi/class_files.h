// The articles of a customer's discount class, for his program: the stock report (INVRPF) and the product
// master (ANPROD).
#pragma once

#include "norvo/cards/card_files.h"

// By the class's own number.
Result export_classe_di_sconto(std::int32_t discount_class, norvo::SentFile& sent);
Result export_anaprod(std::int32_t discount_class, norvo::SentFile& sent);
