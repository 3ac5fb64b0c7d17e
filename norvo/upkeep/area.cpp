#include "norvo/upkeep/area.h"

#include "norvo/upkeep/company_settings.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<CompanySettings>(),
};

Area upkeep_area()
{
    return {.commands = commands};
}

}
