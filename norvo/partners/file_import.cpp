/*
 * Runs one import from the file box to the journal, while the partner's own format is left to
 * `take`. The journal is handed to `take` to be filled and is shown only after it returns.
 */
#include "norvo/partners/file_import.h"

#include "common/partners.h"
#include "kt4/windows/file_box.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

namespace norvo {

void import_partner_file(Code title, Code failure,
    const std::function<FileOutcome(const std::string& path, PartnerJournal& journal)>& take,
    const FileExtTable& kinds)
{
    const FileSpec file = WPU_GetFileBox(kinds, MGetString(text_id::EDOF));
    if (file.empty())
        return;
    PartnerJournal journal(MGetString(title));
    const FileOutcome outcome = take(file, journal);
    const std::string what = MGetString(failure) + (outcome.at.empty() ? "" : "\n" + outcome.at);
    // A failure ends with its message, even if lines were added before it.
    if (tell_failure(outcome.result, what).ok() && !outcome.summary.empty())
        journal.show(outcome.summary, file);
}

}
