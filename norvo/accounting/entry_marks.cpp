/*
 * Reports why an entry couldn't be marked: a missing entry gets its own message, other failures go
 * through the general one.
 */
#include "norvo/accounting/entry_marks.h"

#include "common/assets.h"
#include "database/client.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

namespace norvo {

void tell_if_entry_forgets(const Result& marked)
{
    if (marked == database::code::key_not_found)
        return say_outcome(MGetString(text_id::PNgo));
    ignore(tell_failure(marked, MGetString(text_id::SCPN)), "the entry stays saved");
}

}
