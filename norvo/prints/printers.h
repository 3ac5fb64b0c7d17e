// The four printers of the settings: each is the system's page printer, or a character printer on a serial
// port.
#pragma once

#include "kt4/printing/session.h"

namespace norvo {

inline constexpr int printer_entries = 4;

struct PrinterEntry {
    bool is_page_printer = true;
    int port = 1;  // its place in the list of printer ports
    int form_length = 0;
    bool is_wide = false;  // 132 columns
    std::int32_t direct_printer = 0;
};
PrinterEntry printer_entry(int choice);  // from 1
std::string def_desc_prntrtype(const PrinterEntry& entry);
int decode_hmon(int form_length);  // lines of a page

// For a page printer the person is asked for copies and pages, which go into the session. `cancelled` when he
// changes his mind, or has been told that there is no printer.
Result printer_destination(const PrinterEntry& entry, Size paper, PrintSession& session,
    std::unique_ptr<printing::Destination>& destination);

void tell_printer_failure(Result why, std::string_view what);  // as tell_failure, with words for printers too

}
