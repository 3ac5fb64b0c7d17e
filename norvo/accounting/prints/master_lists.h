// Plain lists of the chart of accounts, customers, suppliers, banks, agents and payees.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/ARCO.h"

namespace norvo {

void list_skede_cont(const ARCO::Options& wanted, Code panel = ARCO::Options::code);

class MasterListsPanel final : public Panel<ARCO::Options> {
public:
    Result run(const Options& wanted) override { return list_skede_cont(wanted), 0; }

private:
    void rules() override;
};

}
