// The program's side of a print: one at a time, its layout, and the destination that the print window has
// chosen. Reports reach all this through Report.
#pragma once

#include "kt4/printing/session.h"

#include <functional>

namespace norvo {

inline constexpr std::int32_t print_stopped = -9955;

// While one is open the company can't be closed. A second one is refused, and the person is told.
Result open_print_session(Code code);
void close_print_session();
bool abort_print_session(Code code);  // true: that print runs, and stops now

// The firm's own layout of this id where it has one, else the program's. Its name is the print's title. One
// that only the firm has keeps its values where the program's `model` does.
Result load_layout(Code id, printing::PageLayout& layout, Code model = 0);
// Opens the session on the chosen destination. `form_length`: lines of a character printer's page, 0 = as
// set. A failure has been told.
Result start_printing(int options, int form_length, printing::PageLayout& layout, PrintSession& session);
Result local_pmloadinit(
    Code id, int options, int form_length, printing::PageLayout& layout, PrintSession& session);
// True when the print is whole and has reached its destination. Else it counts as stopped, nothing of it
// stays, and a failure has been told.
bool local_pmdestroy(PrintSession& session);

Result safePMKmPrint(PrintSession& session, Code module, int options);  // print_stopped instead, once it is
inline Result safePMClosePage(PrintSession& session, bool stopped)
{
    return stopped ? Result() : PMClosePage(session);
}

void get_az_stuff(const Kt2Image& image);  // the company's record, by the ids of its fields

// While one lives every print begins without asking, and goes to a destination that it makes.
class PrintRedirection {
public:
    explicit PrintRedirection(std::function<std::unique_ptr<printing::Destination>()> make);
    ~PrintRedirection();
    PrintRedirection(const PrintRedirection&) = delete;
    PrintRedirection& operator=(const PrintRedirection&) = delete;
    static const PrintRedirection* current();

    const std::function<std::unique_ptr<printing::Destination>()> make;
    int counts_as;  // destination; the screen at first
};

}
