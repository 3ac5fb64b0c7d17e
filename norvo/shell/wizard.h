// The set-up wizard: eight panels from a first start to an open company.
#pragma once

#include "kt4/base/error.h"
#include "kt4/windows/window.h"

#include <array>
#include <cstddef>

namespace norvo {

void open_wizard();
bool wizard_is_due();     // no company was ever made or opened here, or the wizard was put off
void leave_out_wizard();  // it opens by itself no more, unless it is put off again

// The answers, as they are kept between runs.
struct WizardAnswers {
    std::array<std::byte, 354> record;
    WizardAnswers();  // the defaults
};
Result openorcreatewzdata(WizardAnswers& answers);       // those of the last run, else the defaults
Result writewzdata(WizardAnswers& answers, bool again);  // again: the wizard opens by itself next time

// Makes the company's archive from the chosen template and the answers, whole or not at all. No archive may
// be open.
Result make_archive(const WizardAnswers& answers);
Result do_wizard_actions(
    const WizardAnswers& answers);  // closes the open company, makes this one and opens it

std::int32_t xxWizardWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

}
