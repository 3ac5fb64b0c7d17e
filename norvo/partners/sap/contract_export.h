// What the customers under a supply contract have ordered, had and may order, as tab-separated files beside
// the company's archive.
#pragma once

#include "kt4/base/error.h"

void esportazione_kpz();  // for a person, who hears where the files are
// All files of the contracts, each whole or as it was before. New serial numbers that lie there unsent go
// into the folder "Old". A stop leaves all as it was.
Result esportazione_ordini_kpz();
