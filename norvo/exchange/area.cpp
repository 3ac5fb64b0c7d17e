#include "norvo/exchange/area.h"

namespace norvo {

Area exchange_area()
{
    return {};
}

}
