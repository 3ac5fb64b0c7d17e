// The questions around paper: on which printer, and on what page.
#pragma once

#include "kt4/platform/page.h"
#include "norvo/prints/page_styles.h"

#include <optional>

namespace norvo {

struct PaperOrder {
    platform::PrintJob job;
    int first_page = 0;  // by the numbers that they bear; 0 = all
    int last_page = 0;
};
// None: the person has changed his mind, or has been told that there is no printer.
std::optional<PaperOrder> ask_for_paper(Size paper, const std::string& title);

void do_page_setup();  // of paper and of PDF files

}
