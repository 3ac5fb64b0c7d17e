// The list of articles: with their stock, and toned by what became of their purchase price.
#pragma once

#include "records/DBMG.h"

#include <string>

namespace norvo {

struct ListLogic;

void articles_list(ListLogic& list);

// Two vintages of one wine may differ only behind the end of the field.
std::string end_of_name(RecordView<DBMG::Stored> article);  // empty where the name has room in it
std::string whole_name(RecordView<DBMG::Stored> article);

}
