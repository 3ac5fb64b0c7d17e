// Movements that a job makes: any number of rows under one head, cut into cards of a handy length.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"
#include "norvo/trade/lots.h"
#include "records/DBMG.h"
#include "records/DBRM.h"

namespace norvo {

// Use it inside a Transaction: full cards are written as they come.
class MovementWriter {
public:
    explicit MovementWriter(const Record<DBMV::Stored>& head)
        : head(head)
    {
    }

    // In the article's first unit.
    Result add(const Filed<DBMG::Stored>& article, const rules::Dec& quantity, const rules::LireEuro& cost,
        Lots lots = {});
    Result finish();  // writes the rest; answers how many movements it has made in all

private:
    Record<DBMV::Stored> head;
    std::vector<Record<DBRM::Stored>> rows;
    std::vector<RowWithLots> lots_of_rows;
    int written = 0;
};

}
