#include "norvo/upkeep/area.h"

#include "norvo/upkeep/company_settings.h"
#include "norvo/upkeep/register_pages.h"
#include "norvo/upkeep/program_settings.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<CompanySettings>(),
    panel<RegisterPages>(),
    panel<ProgramSettings>(Needs::nothing),
};

Area upkeep_area()
{
    return {.commands = commands};
}

}
