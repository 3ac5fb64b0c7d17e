/*
 * Holds the maker of picking lists, one at a time; with none, callers get null.
 */
#include "norvo/orders/jobs/picking_list.h"

namespace norvo {

static std::unique_ptr<PickingList> (*maker)() = nullptr;

void install_picking_list(std::unique_ptr<PickingList> (*make)())
{
    maker = make;
}

std::unique_ptr<PickingList> new_picking_list()
{
    return maker ? maker() : nullptr;
}

}
