// The print window: before a print it asks where the pages go, then it shows how far the print is and can
// stop or suspend it. Reports reach it through Report.
#pragma once

#include "kt4/base/code.h"
#include "norvo/prints/progress.h"

#include <cstdint>
#include <functional>
#include <string>

namespace norvo {

namespace destination {
inline constexpr int printer = 1;
inline constexpr int screen = 2;
inline constexpr int disk = 4;
}

enum class DiskFormat { saved_print = 1, text, tabs, pdf };

// Of the print that runs.
struct PrintDescription {
    enum class State { waiting, running, suspended, stopped };

    WMRecord* window = nullptr;
    WMRecord* viewer = nullptr;  // once it shows the first page, it takes the window's place
    std::int32_t total = 1;
    Progress progress {nullptr};
    int options = 0;  // destination
    DiskFormat disk_format = DiskFormat::pdf;
    std::string output_file;
    int printer = 1;  // of the four in the settings
    State state = State::waiting;
    bool fixed_currency = false;
    bool in_euro = true;
    std::string title;
    bool definitive = false;
};
extern PrintDescription theprnwdesc;

// It has no pages, and nothing of their heads but the names of the columns.
inline bool goes_to_spreadsheet()
{
    return theprnwdesc.options == destination::disk && theprnwdesc.disk_format == DiskFormat::tabs;
}

// Shift and Ctrl were held at the start: a register counts as printed wherever it went.
extern bool force_bollati_anyway;

enum class Amounts { none, in_two_currencies };
struct PrintSubject {
    std::string title;  // else the name of its action
    Amounts amounts = Amounts::in_two_currencies;
    bool definitive = false;  // once it is on paper
};

// For a print that keeps others waiting. While one lives, the print window and the question for a file wait
// for the person no longer than until `is_over`, which hears at which tick they began to; the print has
// stopped then.
class PrintPatience {
public:
    using IsOver = std::function<bool(std::uint32_t since)>;

    explicit PrintPatience(IsOver is_over);
    ~PrintPatience();
    PrintPatience(const PrintPatience&) = delete;
    PrintPatience& operator=(const PrintPatience&) = delete;

    bool has_ended() const { return ended; }
    static std::function<bool()> from_now();  // without one it never ends

private:
    const IsOver is_over;
    PrintPatience* const outer;
    bool ended = false;
};

void InitPrintGlobals(std::int32_t total, Code print);
bool printid_is_euroready(Code print);  // its currency can be chosen

// Waits for the start. Answers the destination, or 0 when the person has changed his mind.
int _OpenPrintWindow(std::int32_t total, Code print, int printer, const PrintSubject& subject = {});
inline int OpenPrintWindow(std::int32_t total, Code print)
{
    return _OpenPrintWindow(total, print, 1);
}
// After a print that didn't start: the window, if it had one, waits again with the choices made.
int return_to_print_window();
// Without the window: into this file, or to the viewer when there is none.
int print_at_once(
    std::int32_t total, Code print, const std::string& file, DiskFormat format = DiskFormat::pdf);
void ClosePrintWindow();

int PWListen2User();  // -1: stop. It waits while the print is suspended.
bool aborted();
void stop_print();
void AdjustPrintWindow(std::int32_t position);
void Adj2EndPrintWindow(std::int32_t position);
void ResetPrintWindow(std::int32_t total);
void show_sending(int page, int pages);  // of a whole print to the printer: it can't be stopped any more

void hand_over_to_viewer(WMRecord* viewer);
// Where a file of this format shall go; empty when the person has changed his mind.
std::string ask_print_file(DiskFormat format, std::string title);

inline void check_max_print_copies(std::int32_t* copies)
{
    if (*copies < 1 || *copies > 99)
        *copies = 1;
}

}
