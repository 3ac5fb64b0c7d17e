#include "norvo/upkeep/area.h"

#include "norvo/upkeep/company_settings.h"
#include "norvo/upkeep/register_pages.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<CompanySettings>(),
    panel<RegisterPages>(),
};

Area upkeep_area()
{
    return {.commands = commands};
}

}
