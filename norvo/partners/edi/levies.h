// What is owed to the authors' society with an article. The kit "TAZK" beside the article TAZ names it: its
// components, but for the article itself.
#pragma once

#include "records/DBMG.h"

#include <vector>

namespace norvo::edi {

struct Levy {
    std::string article;
    rules::LireEuro price;
};

std::vector<Levy> levies_of(RecordView<DBMG::Stored> article);

}
