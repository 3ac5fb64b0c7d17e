// The menu's lines for the files of contracts. A firm sees those of its own contracts.
#pragma once

#include "kt4/base/code.h"

void genera_ordini_kpz_consumabili();        // in XML
void genera_ordini_kpz_consumabili_testo();  // the same as text
void genera_ordini_kpz_stp();
void genera_ordini_kpz_reintegro();
void genera_ordini_kpzpir();
void genera_ordini_xerox();
void genera_ordini_generica();
void genera_ordini_vrt2009();
void genera_ordini_stpmepa();

namespace norvo {

bool has_contract(Code command);

}
