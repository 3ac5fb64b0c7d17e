// The customers of the last two months for the SAP system of a firm's head office.
#pragma once

#include "norvo/exchange/out_file.h"
#include "records/DBCF.h"

// Into the outgoing folder. The person hears where the file is, or why there is none.
void vkm_dump_clienti();
// Adds one to the file; a supplier isn't written.
void xx_vkm_scrivi_clifo(norvo::OutFile& file, RecordView<DBCF::Stored> customer);
