/*
 * Places the bands of a layout on pages and passes them to a destination. PMKmPrint does most of
 * the paging: it prints the header on a fresh page, goes to a new column or page when a band finds
 * no room, and then sends the band. Sending moves `position` to the band's bottom, from which the
 * next floating band and the room left are worked out. The calls need this order: init, open the
 * session, use a layout, open a page, print, close the page, close the session.
 */
#include "kt4/printing/session.h"

#include "kt4/forms/layout.h"
#include "kt4/printing/fields.h"
#include "kt4/printing/variables.h"

#include <utility>

namespace printing {

// Shared by all sessions. PMClosePrintSession finishes a print only while this is clear, so a
// reset in between makes an earlier failure count no more.
static Result first_error;

// A floating band is measured from `position` instead of the page's top. at_position then shifts
// the result until its top is exactly there.
Rect place_band(const Module& module, const Rect& page, int position, int option)
{
    Rect reference = page;
    if (module.floats())
        reference.top = position;
    const Rect place = AdjustRect(module.designed, reference);
    return option & print_option::at_position ? place.moved(0, position - place.top) : place;
}

static Rect place_in_lines(const Module& module, const Rect& page, int position, int option)
{
    const int first = module.first_line < 0 ? page.bottom + module.first_line
                                            : (module.floats() ? position : page.top) + module.first_line;
    const int top = std::max(1, option & print_option::at_position ? position : first);
    return {top, page.left, top + module.lines, page.right};
}

static Rect place_at(
    const PrintSession& session, const Module& module, const Rect& page, int position, int option)
{
    return (session.in_characters ? place_in_lines : place_band)(module, page, position, option);
}

// The general ids for body, header and footer stand for what the layout names at the moment;
// others stand for themselves. Null without a layout.
static Module* preferred(const PrintSession& session, Code module)
{
    if (!session.layout)
        return nullptr;
    PageLayout& layout = *session.layout;
    return pm_find_id(layout,
        module == body_module         ? layout.body
            : module == header_module ? layout.header
            : module == footer_module ? layout.footer
                                      : module);
}

// It follows the preferred header and footer: reports change them as they go.
static Rect body_area(const PrintSession& session)
{
    const std::int32_t flags = session.layout ? session.layout->flags : layout_flag::whole_page;
    if (!(flags & (layout_flag::whole_page | layout_flag::body_between)))
        return session.in_characters ? session.page : AdjustRect(session.layout->designed_body, session.page);
    Rect body = session.page;
    if (!(flags & layout_flag::body_between))
        return body;
    // Header and footer are not placed through placed(): that asks position_of, which on a fresh
    // page comes back here and would never end.
    if (const Module* header = preferred(session, header_module))
        body.top
            = std::min(place_at(session, *header, session.page, session.page.top, 0).bottom, body.bottom);
    if (const Module* footer = preferred(session, footer_module)) {
        const Rect place = place_at(session, *footer, session.page, session.page.top, 0);
        // A floating footer takes its height off the bottom: 800 - 60 = 740. A fixed one ends the
        // body one unit above its own top.
        body.bottom = footer->floats() ? body.bottom - place.height() : place.top - 1;
    }
    return body;
}

static int position_of(const PrintSession& session)
{
    return session.position ? *session.position : body_area(session).top;
}

// In the current column; the header and the footer belong to the whole page.
static Rect placed(const PrintSession& session, const Module& module, int option = 0)
{
    // position_of would answer the top of the body here, which may already lie below the header.
    if (module.id == session.layout->header && !session.position)
        return place_at(session, module, session.page, session.page.top, option);
    Rect page = session.page;
    if (module.id != session.layout->footer)
        page.left += (session.column - 1) * session.column_width;
    return place_at(session, module, page, position_of(session), option);
}

static bool closes(const PrintSession& session, const Module& band)
{
    return band.flags & module_flag::closes || std::ranges::count(session.closing, band.id) > 0;
}

// So no total opens a page. Those that stand one after the other in the layout may do so on the page, too.
static int room_for_totals(const PrintSession& session)
{
    // The larger of two needs: the bands in `closing` together, or the tallest run of neighbours
    // in the layout that carry the flag. 20 + 30 listed and a run of 15 + 25 give 50.
    int most = 0;
    for (const Code id : session.closing)
        if (const Module* band = preferred(session, id))
            most += placed(session, *band).height();
    int room = 0;
    for (const Module& band : session.layout->modules) {
        room = band.flags & module_flag::closes ? room + placed(session, band).height() : 0;
        most = std::max(most, room);
    }
    return most;
}

static int lowest_for(const PrintSession& session, const Module& band)
{
    // With a body that ends at 740 and totals of 50, a row must end by 690, while a total may go
    // down to 740.
    return body_area(session).bottom - (closes(session, band) ? 0 : room_for_totals(session));
}

static bool is_skipped(const PrintSession& session)
{
    // Once a page has begun, its fate stands, even if its number is changed halfway.
    if (session.page_begun)
        return !session.page_sent;
    return session.first_page != 0
        && (session.page_number < session.first_page || session.page_number > session.last_page);
}

// A page begins with its first band: until then its number may change.
static Result send(PrintSession& session, const PlacedBand& band)
{
    // Moves on skipped pages as well, so that they break where they would if they were sent.
    session.position = band.place.bottom;
    if (!session.page_open)
        return record_print_error(no_open_page);
    // Must be asked before page_begun is set: after that, is_skipped would read page_sent, still
    // false, and no page would ever be sent.
    session.page_sent = !is_skipped(session);
    session.all_pages_sent &= session.page_sent;
    const bool is_first = !std::exchange(session.page_begun, true);
    if (!session.page_sent)
        return 0;
    const Result begun = is_first ? session.destination->begin_page(session) : Result();
    return record_print_error(begun.ok() ? session.destination->band(session, band) : begun);
}

// Scripts run once for each band, whatever becomes of it: character printers find them in its stream.
static Result pm_std_print_mod(PrintSession& session, Module& module, const Rect& place)
{
    PlacedBand band {module.id, module.flags, place, module.font, {}, module.image()};
    // The destination does not hear of a skipped band, so its scripts have to run here.
    if (is_skipped(session))
        run_scripts(session, module);
    else if (!session.in_characters)
        band.fields = resolved_fields(session, module);
    return send(session, band);
}

static Result print_empty_row(PrintSession& session, Module& module, const Rect& place)
{
    return send(session, {module.id, module.flags, place, module.font, module.fields, module.image(), true});
}

Result print_cancellation(PrintSession& session, int bottom)
{
    const int least_row = session.in_characters ? 1 : 6;  // nobody writes in less
    const Rect place {position_of(session), session.page.left, bottom, session.page.right};
    // A rest that is too low, or already passed, counts as success and leaves the position alone.
    if (place.height() < least_row)
        return 0;
    return send(session, {cancellation_band, 0, place, {}, {{.kind = field_kind::cancellation}}});
}

static Result print_header(PrintSession& session)
{
    Module* header = preferred(session, header_module);
    if (!header)
        return 0;
    const Result result = pm_std_print_mod(session, *header, placed(session, *header));
    return result.ok() ? printed::header : result.code;
}

static Result break_page(PrintSession& session, int options)
{
    // The footer belongs to the old page, so it goes before the close. With no_break that page is
    // closed all the same, and the caller has to open the next.
    if (const Result flushed = PMKmFlush(session, 0); !flushed.ok())
        return flushed;
    if (const Result closed = PMClosePage(session); !closed.ok())
        return closed;
    if (options & print_option::no_break)
        return printed::needs_break;
    if (const Result opened = PMOpenPage(session); !opened.ok())
        return opened;
    const Result header = print_header(session);
    // With a header this answers 1 + 2 + 8 = 11, without one 10.
    return header.ok() ? header | printed::closed_page | printed::opened_page : header.code;
}

static Result fill_body(PrintSession& session, Module& filler)
{
    while (filler.floats()) {
        const Rect place = placed(session, filler);
        // Each row sent moves the position, so the next one lies lower. A row without height would
        // never get on; the second test ends the loop then.
        if (place.bottom > body_area(session).bottom || place.bottom <= position_of(session))
            break;
        if (const Result sent = print_empty_row(session, filler, place); !sent.ok())
            return sent;
    }
    return 0;
}

}

using namespace printing;

Result PMGetPrintError(bool reset)
{
    return reset ? std::exchange(first_error, 0) : first_error;
}

Result record_print_error(Result result)
{
    if (!result.ok() && first_error.ok())
        first_error = result;
    return result;
}

// ---- The session

void PMInitPrintSession(PrintSession& session, std::string_view title)
{
    // Puts all other members back to their defaults and destroys a destination left over, so
    // paper, range and closing bands must be set after this.
    session = {.title = std::string(title)};
    first_error = 0;
}

Result PMOpenPrintSession(PrintSession& session, std::unique_ptr<Destination> destination)
{
    Kt2TimeNow(&session.printed_at);
    clear_session_variables();
    const Result opened = destination->open(session);
    if (opened.ok())
        session.destination = std::move(destination);
    return record_print_error(opened);
}

Result PMClosePrintSession(PrintSession& session)
{
    // Settled before the session is abandoned, which clears the destination and page_open. A print
    // given up here still answers success; a failure that led to it is in the print error.
    const bool whole = session.destination && !session.page_open && first_error.ok();
    const Result finished = whole ? session.destination->finish(session) : Result();
    abandon_print_session(session);
    return record_print_error(finished);
}

void abandon_print_session(PrintSession& session)
{
    session.destination.reset();
    session.page_open = false;
}

Result PMUseLayout(PrintSession& session, PageLayout& layout)
{
    if (session.page_open || !session.destination)
        return bad_argument;
    session.layout = &layout;
    for (Module& module : layout.modules)
        ZeroKt2Image(module.image());
    return record_print_error(session.destination->bound(session));
}

void PMSetNumOfColumns(PrintSession& session, int columns, int width)
{
    if (columns < 1 || session.in_characters)
        return;
    session.columns = columns;
    // Three columns on a page 540 wide get 180 each, unless a width is given that is less than the
    // page's right edge.
    session.column_width = width > 0 && width < session.page.right ? width : session.page.width() / columns;
}

// ---- Pages

Result PMOpenPage(PrintSession& session)
{
    if (!session.destination || !session.layout || session.page_open)
        return record_print_error(bad_argument);
    clear_page_variables();
    // A number set before opening is raised by one: after 4 the page is 5. One set between here
    // and the first band is taken as it is.
    ++session.page_number;
    session.position.reset();
    session.column = 1;
    session.page_open = true;
    session.page_begun = session.page_sent = false;
    return 0;
}

Result PMClosePage(PrintSession& session)
{
    // The page counts as closed even when end_page fails. Closing without an open page does not
    // enter the print error.
    if (!std::exchange(session.page_open, false))
        return no_open_page;
    return session.page_sent ? record_print_error(session.destination->end_page(session)) : Result();
}

int PMSetPageNumber(PrintSession& session, int number)
{
    return std::exchange(session.page_number, number);
}

// ---- Bands

Result PMImage(PrintSession& session, Code module, Kt2Image& image)
{
    Module* found = preferred(session, module);
    if (!found)
        return not_found;
    image = found->image();
    return 0;
}

Result PMBlank(PrintSession& session, Code module)
{
    Kt2Image image;
    const Result found = PMImage(session, module, image);
    // Relies on the image being a handle on the band's record; zeroing a mere copy would leave the
    // layout as it was.
    ZeroKt2Image(image);
    return found;
}

Module* PM_force2bold(PrintSession& session, Code module, bool bold)
{
    Module* found = preferred(session, module);
    // Changes the band in the layout itself, so it stays that way for later prints.
    if (found)
        found->flags = bold ? found->flags | module_flag::bold : found->flags & ~module_flag::bold;
    return found;
}

Result PMKmPrint(PrintSession& session, Code module, int options)
{
    Module* band = preferred(session, module);
    if (!band) {
        ignore(record_print_error(not_found), "the report hears of it when it asks");
        return 0;
    }
    Result done = 0;
    if (!session.position && session.column == 1 && preferred(session, header_module)) {
        if (options & print_option::no_break)
            return printed::needs_break;
        if (done = print_header(session); !done.ok())
            return done;
    }
    const bool fits = placed(session, *band).bottom <= lowest_for(session, *band);
    // One move for each call: the band is not measured again, so one taller than the body is
    // printed rather than breaking pages without end. A new column gets no header.
    if (!fits && session.column < session.columns) {
        ++session.column;
        session.position.reset();
    } else if (!fits && session.position) {
        if (done = break_page(session, options); !done.ok() || done == printed::needs_break)
            return done;
    }
    // Placed anew, since a header, column or page may have changed the position.
    ignore(pm_std_print_mod(session, *band, placed(session, *band)), "it is the print error now");
    return done;
}

Result PMKmFlush(PrintSession& session, int flags, Code filler)
{
    if (Module* row = preferred(session, filler); row && (flags & flush_flag::fill))
        if (const Result filled = fill_body(session, *row); !filled.ok())
            return filled;
    Module* footer = session.position ? preferred(session, footer_module) : nullptr;
    const bool cancels = flags & flush_flag::cancel_rest;
    if (!footer)
        return cancels ? print_cancellation(session, session.page.bottom) : Result();
    const bool follows = flags & flush_flag::footer_follows;
    const Rect place = placed(session, *footer, follows ? print_option::at_position : 0);
    // A cancellation starts at the last band, so the order matters. After a band that ends at 400,
    // with a fixed footer at 740, 400 to 740 is struck first. A footer that floats or follows is
    // printed first, and what remains below it is struck.
    const bool cancels_first = cancels && !follows && !footer->floats();
    Result result = cancels_first ? print_cancellation(session, place.top) : Result();
    if (result.ok())
        result = pm_std_print_mod(session, *footer, place);
    return result.ok() && cancels && !cancels_first ? print_cancellation(session, session.page.bottom)
                                                    : result;
}

Result PMPrint(PrintSession& session, Code module, int option)
{
    if (module == cancellation_band)
        return print_cancellation(session, session.page.bottom);
    Module* band = session.layout ? pm_find_id(*session.layout, module) : nullptr;
    // Takes the id as it is, not as the layout prefers it, and does not test the room. The
    // position moves as with any other band.
    return band ? pm_std_print_mod(session, *band, placed(session, *band, option)) : Result(not_found);
}

Result PMCompute(PrintSession& session, Code module)
{
    Module* band = session.layout ? pm_find_id(*session.layout, module) : nullptr;
    if (band)
        run_scripts(session, *band);
    return band ? 0 : not_found;
}

Result PMTestVertSpace(PrintSession& session, std::span<const Code> modules)
{
    std::optional<int> top;
    int height = 0;
    int totals = 0;  // behind the last row
    for (const Code module : modules) {
        const Module* band = preferred(session, module);
        if (!band)
            return not_found;
        const Rect place = placed(session, *band);
        top = top.value_or(place.top);
        height += place.height();
        // Only closing bands at the end of the list count; a row behind them starts the sum anew.
        totals = closes(session, *band) ? totals + place.height() : 0;
    }
    if (height > totals)  // a row among them leaves room for the other totals, too
        height += std::max(0, room_for_totals(session) - totals);
    // A row of 20 and totals of 50, from 400 to a body's end at 740: 340 / 70 = 4. With a total of
    // 30 in the list, just the missing 20 are added, which gives 70 again. An empty list answers
    // not_open.
    return height <= 0 ? not_open : std::max(0, body_area(session).bottom - *top) / height;
}

Result PMTestPosition(PrintSession& session, Code module)
{
    const Module* band = session.layout ? pm_find_id(*session.layout, module) : nullptr;
    if (!band)
        return not_found;
    const Rect place = placed(session, *band);
    const Rect body = body_area(session);
    // Room for totals is not considered here, and a band that passes both ends answers 1.
    return place.top < body.top ? 1 : place.bottom > body.bottom ? 2 : 0;
}

Rect PMProvvDrelLeftRoom(const PrintSession& session)
{
    // The top can lie below the bottom once a band has gone past the body's end, so callers must
    // expect a negative height.
    Rect room = body_area(session);
    room.top = position_of(session);
    return room;
}
