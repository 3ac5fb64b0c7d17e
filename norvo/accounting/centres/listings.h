// Lists of what the centres' archives hold: templates, aggregations and movements, each with its rows.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/MVCC.h"
#include "panels/PRRI.h"

namespace norvo {

void list_prri_cr(const PRRI::Options& wanted);           // templates or aggregations
void list_movcentridicosto(const MVCC::Options& wanted);  // movements

class SplitsListingPanel final : public Panel<PRRI::Options> {
public:
    Result run(const Options& wanted) override { return list_prri_cr(wanted), 0; }
};

class CentreMovementsPanel final : public Panel<MVCC::Options> {
public:
    Result run(const Options& wanted) override { return list_movcentridicosto(wanted), 0; }
};

}
