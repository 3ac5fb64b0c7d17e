// Where somebody else runs the firm's warehouse, the evasion of many orders writes no documents: he is told
// what to ship, and the documents are made of what he answers.
#pragma once

#include "norvo/orders/jobs/order_writers.h"

#include <memory>

namespace norvo {

// The list of one evasion: it is there whole at its end, or not at all.
class PickingList {
public:
    virtual ~PickingList() = default;
    // Before any work; `about` names what is missing.
    virtual Result zqx_open_esportazione_prelievi(std::string& about) = 0;
    virtual void zqx_esportazione_prelievi(std::span<const RowToEvade> rows) = 0;  // of one order
    // `said` tells the person where it is, and what was left out; empty when nothing was to be shipped.
    virtual Result zqx_close_esportazione_prelievi(std::string& said) = 0;
};

// `make` answers none for a firm that ships its goods itself.
void install_picking_list(std::unique_ptr<PickingList> (*make)());
std::unique_ptr<PickingList> new_picking_list();

}
