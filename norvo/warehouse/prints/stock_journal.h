// The journal of the warehouse: all rows of all movements, by date.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/GIOM.h"

namespace norvo {

class StockJournalPanel final : public Panel<GIOM::Options> {
public:
    Result run(const Options& wanted) override;
};

}
