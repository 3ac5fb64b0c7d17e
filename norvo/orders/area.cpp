#include "norvo/orders/area.h"

namespace norvo {

Area orders_area()
{
    return {};
}

}
