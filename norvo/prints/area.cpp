/*
 * Lists two menu commands, neither needing anything first, in a static table that outlives the
 * call.
 */
#include "norvo/prints/area.h"

#include "norvo/prints/print_dialogs.h"
#include "norvo/prints/viewer.h"

namespace norvo {

Area prints_area()
{
    static constexpr Command commands[] = {
        {id("APST"), apri_stampa, Needs::nothing},
        {id("PGST"), do_page_setup, Needs::nothing},
    };
    return {.commands = commands};
}

}
