// The paper that prints go on: its size and margins, for printers and for PDF files. A layout always gets its
// own orientation.
#pragma once

#include "kt4/printing/session.h"

namespace norvo {

struct PageStyle {
    Size paper {595, 842};  // as it lies, in points
    Rect margins {5, 5, 5, 5};
    bool operator==(const PageStyle&) const = default;
};

enum class Medium { paper, pdf };
PageStyle page_style(Medium medium, bool landscape);
void set_page_style(Medium medium, bool landscape, const PageStyle& style);

// Gives the session its paper and page, and answers the real paper: where that is too narrow for the layout
// the session's is larger, and pages are scaled down to it.
Size set_page(PrintSession& session, const PageStyle& style, const printing::PageLayout& layout);

void restore_page_styles(const SRResFile& settings);
Result save_page_styles(SRResFile& settings);
// Once both orientations share one: those that each had don't come back when they part again.
Result forget_styles_of_orientations(SRResFile& settings);

}
