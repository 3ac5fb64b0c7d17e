/*
 * Logs what failed in a warehouse job, and ignores a failure of the logging itself.
 */
#include "norvo/warehouse/failure_log.h"

#include "database/client.h"

namespace norvo {

void log_failure(Code archive, Result result, FailedAt place, std::string_view card)
{
    if (!result.ok() && result != database::code::cancelled)
        ignore(ZRTAdd_Internal_Err(archive, result, static_cast<Code>(place), card), "the person is told");
}

}
