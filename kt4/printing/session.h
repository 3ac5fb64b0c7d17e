// A print session: it places the bands of a layout one under the other, breaks pages and columns, and hands
// each band to a destination. One session prints at a time, on the main thread.
//
// Every failure is also kept as the print error, so that a report needs to ask only once.
#pragma once

#include "kt4/base/date.h"
#include "kt4/printing/layout.h"

#include <initializer_list>
#include <map>
#include <memory>

namespace printing {

inline constexpr std::int32_t cancelled = general_error(-7);  // by the person: nothing to tell him
inline constexpr std::int32_t not_open = general_error(-9);
inline constexpr std::int32_t no_open_page = general_error(-24);

struct PrintSession;
using Pictures = std::map<std::int32_t, std::string>;  // by their ids

// A band at its place. Scripts have run, and values have become texts.
struct PlacedBand {
    Code id = 0;
    std::uint32_t flags = 0;  // module_flag
    Rect place;               // on the paper
    BandFont font;
    std::vector<BandField> fields;
    Kt2Image image;
    bool borders_only = false;  // an empty row that fills a page
};

// Where pages go. What it doesn't hear of: the pages outside the chosen range.
class Destination {
public:
    virtual ~Destination() = default;
    virtual Result open(PrintSession&) { return 0; }
    virtual Result bound(PrintSession&) { return 0; }  // the layout is known
    virtual Result begin_page(PrintSession&) { return 0; }
    virtual Result band(PrintSession&, const PlacedBand&) = 0;
    virtual Result end_page(PrintSession&) { return 0; }
    // Only after a whole print. One that is destroyed without it leaves nothing behind, and an old file as it
    // was.
    virtual Result finish(PrintSession&) { return 0; }
};

struct PrintSession {
    std::string title;  // UTF-8
    // Given before it opens; a destination may know better. On character printers these are lines and
    // columns.
    Rect paper;
    Rect page;
    int first_page = 0;  // the range that is sent; 0 = all
    int last_page = 0;
    int characters_per_line = 80;
    int lines_per_page = 66;
    bool in_characters = false;
    bool sample = false;  // character printers show the shapes of values

    std::unique_ptr<Destination> destination;  // none while closed
    PageLayout* layout = nullptr;
    Pictures pictures;  // those printed so far
    Kt2DateTime printed_at;
    int page_number = 0;
    bool page_open = false;
    bool page_begun = false;  // a band has come
    bool page_sent = false;   // and the page lies in the range
    bool all_pages_sent = true;
    std::optional<int> position;  // the bottom of the last band; none on a fresh page or column
    int columns = 1;
    int column = 1;
    int column_width = 0;
    std::vector<Code> closing;  // bands that end the print together: what stands above leaves them room, too
};

namespace print_option {
inline constexpr int no_break = 1;     // of PMKmPrint
inline constexpr int at_position = 2;  // of PMPrint: right under the last band
}

namespace printed {  // what PMKmPrint did beside the band
inline constexpr int header = 1;
inline constexpr int closed_page = 2;
inline constexpr int needs_break = 4;  // and printed nothing
inline constexpr int opened_page = 8;
}

namespace flush_flag {
inline constexpr int fill = 1;            // with empty rows
inline constexpr int footer_follows = 4;  // right under the last band
inline constexpr int cancel_rest = 8;     // of the page, with a line across it
}

// The cancellation of the rest of a page is a band with this id.
inline constexpr Code cancellation_band = static_cast<Code>(-1);

// Where a band with this design stands; `position` is the bottom of the one before it.
Rect place_band(const Module& module, const Rect& page, int position, int option);

Result print_cancellation(PrintSession& session, int bottom);  // from the last band down to there

}

using printing::PrintSession;

// ---- Errors

Result PMGetPrintError(bool reset);        // the first one since the last reset
Result record_print_error(Result result);  // answers it again

// ---- The session

void PMInitPrintSession(PrintSession& session, std::string_view title);
Result PMOpenPrintSession(PrintSession& session, std::unique_ptr<printing::Destination> destination);
// After a print that is whole: its last page is closed, and nothing has failed. Any other is given up.
Result PMClosePrintSession(PrintSession& session);
void abandon_print_session(PrintSession& session);
// Blanks its records. It must live as long as the session; bad_argument while a page is open.
Result PMUseLayout(PrintSession& session, printing::PageLayout& layout);
// Without a width they share the page.
void PMSetNumOfColumns(PrintSession& session, int columns, int width = 0);

// ---- Pages

Result PMOpenPage(PrintSession& session);  // counts it; one that gets no band is never sent
Result PMClosePage(PrintSession& session);
int PMSetPageNumber(PrintSession& session, int number);  // answers the one before

// ---- Bands, by id, by place, or as the layout prefers them. One that isn't there: not_found.

Result PMImage(PrintSession& session, Code module, Kt2Image& image);
Result PMBlank(PrintSession& session, Code module);
printing::Module* PM_force2bold(PrintSession& session, Code module, bool bold);

// With the header before the first band of a page, and a new column or page when there is no room. Answers
// printing::printed.
Result PMKmPrint(PrintSession& session, Code module, int options = 0);
// Ends the page's body and prints the footer.
Result PMKmFlush(PrintSession& session, int flags, Code filler = printing::body_module);
// Without paging; only by id or place, and printing::cancellation_band.
Result PMPrint(PrintSession& session, Code module, int option = 0);
Result PMCompute(PrintSession& session, Code module);  // runs its scripts alone

// How often these bands fit together into the rest of the body.
Result PMTestVertSpace(PrintSession& session, std::span<const Code> modules);
Result PMTestPosition(PrintSession& session, Code module);  // 1: above the body, 2: below it, else 0
Rect PMProvvDrelLeftRoom(const PrintSession& session);      // the rest of the body
