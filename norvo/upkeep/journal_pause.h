// Work that rewrites half the company would only fill the archive's journal.
#pragma once

#include "database/client.h"

namespace norvo {

struct JournalPause {
    JournalPause() { ignore(ZRTSetJournalMode(0), "then the journal has more lines"); }
    ~JournalPause() { ignore(ZRTSetJournalMode(1), "it fails only where the session has ended"); }
    JournalPause(const JournalPause&) = delete;
    JournalPause& operator=(const JournalPause&) = delete;
};

}
