// Articles that share a code can stand for each other: where the program is so configured, a row offers them.
#pragma once

#include "database/filed.h"
#include "records/DBMG.h"

#include <vector>

namespace norvo {

// The article itself, then all that have one of its three codes as one of theirs; each once.
std::vector<Filed<DBMG::Stored>> crea_listaCOAL(const Filed<DBMG::Stored>& article);

// When it has alternatives the person chooses among them. False: nothing was chosen, and it stays.
bool choose_alternative(Filed<DBMG::Stored>& article);

}
