// How a person takes a partner's file in: he is asked for it, and sees the journal of what became of it.
#pragma once

#include "kt4/files/file_types.h"
#include "norvo/partners/journal.h"

#include <functional>

namespace norvo {

struct FileOutcome {
    Result result;        // a failure is told, and no journal shown
    std::string summary;  // the journal's first line; without one there is nothing to show
    std::string at = {};  // what a failure is about
};

// `title` is the journal's, `failure` the sentence that says what didn't happen.
void import_partner_file(Code title, Code failure,
    const std::function<FileOutcome(const std::string& path, PartnerJournal& journal)>& take,
    const FileExtTable& kinds = {{id("TEXT"), "Text File", "txt"}});

}
