#include "norvo/sales/area.h"

namespace norvo {

Area sales_area()
{
    return {};
}

}
