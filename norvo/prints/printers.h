// The four printers of the settings: each is the system's page printer, or a character printer on a serial
// port.
#pragma once

#include "kt4/printing/session.h"

namespace norvo {

inline constexpr int printer_entries = 4;

struct PrinterEntry {
    bool is_page_printer = true;
    int port = 1;          // its place among the printer ports
    int form_length = 0;   // see decode_hmon
    bool is_wide = false;  // 132 columns
    std::int32_t direct_printer = 0;
};
PrinterEntry printer_entry(int choice);  // from 1
void set_printer_entry(int choice, const PrinterEntry& entry);
std::string def_desc_prntrtype(const PrinterEntry& entry);
// Lines of a page: 1 to 6 are 24, 33, 36, 48, 66 and 72; below 0 they are the number itself, negated.
int decode_hmon(int form_length);
int form_length_of(int lines);
inline constexpr int usual_form_lines = 66;

// Fills the common lists 'lprd' of character printers, 'lprp' of their ports, and 'lpos' of all serial ports.
void open_printer_lists();
int get_offset_from_printerid(std::int32_t id);     // its place in 'lprd' from 1; -1 = none
std::int32_t get_printerid_from_offset(int place);  // 1 for a place that isn't there

// For a page printer the person is asked for copies and pages, which go into the session. `cancelled` when he
// changes his mind, or has been told that there is no printer.
Result printer_destination(const PrinterEntry& entry, Size paper, PrintSession& session,
    std::unique_ptr<printing::Destination>& destination);

void tell_printer_failure(Result why, std::string_view what);  // as tell_failure, with words for printers too

}
