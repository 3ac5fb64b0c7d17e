// Brings the supplier's catalogue and stock into the articles, fetched from his service or from a file that a
// person has.
#pragma once

#include "norvo/partners/supplier/service.h"
#include "norvo/prints/panel.h"
#include "panels/QVLK.h"

namespace norvo {

class SupplierUpdates final : public Panel<QVLK::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;

    QVLK::Channel chosen {};  // for what comes by each of them
};

// Fetches the changes since the last ones that it brought, or those of yesterday, beside the work, as a
// catalogue that arrives by itself. Who sits there hears only of what went wrong, and the day of the last
// update stays.
void quarvel_auto_connect();
void install_supplier_connection();  // each day, at the time that the settings have

}
