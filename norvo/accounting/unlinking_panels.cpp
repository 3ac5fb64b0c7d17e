/*
 * Leads both unlinkings through the same steps: the period is checked, the user is asked, the work
 * is done, and the number of entries is told.
 */
#include "norvo/accounting/unlinking_panels.h"

#include "common/year-books.h"
#include "database/client.h"
#include "kt4/base/format.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/prints/job.h"
#include "norvo/session/session.h"

namespace norvo {

static Result unlink_if_agreed(const Range<DayNumber>& period, Code question, const auto& unlink)
{
    // An open end is 0 and so lies before the start; a single day, with both ends equal, passes.
    if (period.from == 0 || period.to < period.from)
        return refusal::wrong_period;
    if (!work_is_agreed(MGetString(question), "&Scollega"))
        return database::code::cancelled;
    const Result unlinked = unlink(period);
    if (unlinked.ok())
        say_outcome(formatted(MGetString(text_id::UPOK), unlinked.code));
    return unlinked;
}

Result do_unlink_paperte(const Range<DayNumber>& period)
{
    return unlink_if_agreed(period, text_id::UPD1, unlink_open_items);
}

Result do_unlink_ivadiff(const Range<DayNumber>& period)
{
    return unlink_if_agreed(period, text_id::UPD2, unlink_deferred_vat);
}

}
