#include "norvo/warehouse/area.h"

namespace norvo {

Area warehouse_area()
{
    return {};
}

}
