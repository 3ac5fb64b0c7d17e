#include "norvo/upkeep/area.h"

namespace norvo {

Area upkeep_area()
{
    return {};
}

}
