// What the program says to him who isn't typing.
#pragma once

#include "kt4/platform/desktop.h"
#include "kt4/windows/program_record.h"
#include "norvo/exchange/schedule.h"
#include "norvo/session/unattended.h"

namespace norvo {

inline std::string told_at_desk()
{
    Unattended somebody;
    AppPars.lastKeyTicks = platform::ticks() - 120;
    follow_schedule();
    return somebody.said.empty() ? "" : somebody.said.back();
}

}
