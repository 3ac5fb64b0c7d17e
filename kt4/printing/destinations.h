// The destinations of a print that need no windows. Those that write a file put it in its place only after a
// whole print.
#pragma once

#include "kt4/printing/fields.h"

#include <functional>

namespace printing {

// Hands each finished page to a procedure.
std::unique_ptr<Destination> page_destination(std::function<Result(platform::Page&& page)> take);

// The session's pages are scaled to this paper.
std::unique_ptr<Destination> pdf_destination(std::string path, Size paper);
// `sending` hears of each page on its way to the printer, when the print is whole.
std::unique_ptr<Destination> printer_destination(
    platform::PrintJob job, std::function<void(int page, int pages)> sending = {});

// One line for each exported band, with tabs between its texts; what ends where a cell of a fuller band did
// stands in that one's column. Its page has no end, so headings come once.
std::unique_ptr<Destination> export_destination(std::string path);

}
