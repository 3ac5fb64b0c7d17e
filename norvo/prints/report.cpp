/*
 * Runs a print from the choice of its destination to the last page, and keeps what it needs in one
 * State. The constructor claims the print session, loads the layout, asks where the pages go and
 * opens the first page; if the print can't start, the object still exists but counts as stopped.
 * After that the caller fills a band through image_of(), prints it with print_band() and ends with
 * finish(). Errors are recorded as the print error rather than returned, and stopped() sees them,
 * so that later calls print nothing more.
 */
#include "norvo/prints/report.h"

#include "database/archive.h"
#include "database/network/traffic.h"
#include "kt4/base/text.h"
#include "kt4/printing/fields.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_session.h"
#include "norvo/prints/print_window.h"
#include "norvo/session/session.h"

#include <map>

namespace norvo {

using namespace printing;

void fill_band(const Kt2Image& band, Code archive, std::span<const std::byte> record)
{
    const database::Archive* source = database::find_archive(archive);
    if (!source)
        return;
    std::vector<Kt2DataItem> items;
    for (const Field& field : source->fields)
        if (std::ranges::count(band.items, field.id, &Kt2DataItem::id) > 0)
            items.push_back({field.id, field.type, field.length, field.offset});
    CopyKt2Image({items, {const_cast<std::byte*>(record.data()), record.size()}}, band);
}

// What a firm's own layout adds to the record of a band.
struct AddedFields {
    std::vector<Kt2DataItem> items;
    // It points into the record of a module, so it is valid only as long as the layout it was
    // taken from.
    std::span<std::byte> record;
};

struct LoadedLayout {
    PageLayout pages;
    std::vector<AddedFields> added;
};

struct BasicReport::State {
    // Refused has claimed nothing, so close() leaves the window and the session alone. Claimed has
    // the session but no pages yet. A print that has ended never starts again.
    enum class Stage { refused, claimed, printing, ended };

    Stage stage = Stage::refused;
    std::map<Code, LoadedLayout> layouts;  // by 0 the one that the print began with
    // A std::map doesn't move its entries when others are added, so this pointer and
    // session.layout stay good while use_layout() loads more.
    LoadedLayout* used = &layouts[0];
    PrintSession session;
    Code model = 0;                  // the program's layout whose fields the report fills
    std::vector<std::byte> nowhere;  // the record of bands that can't be printed
    std::int32_t position = 0;
    const database::AnswerWatch answers;
    std::string when_empty = MGetString(id("PNNO"));
    std::vector<Code> headings;  // of the groups that are open, the outermost first
    bool has_bands = false;
    bool in_euro = true;
    bool on_paper = false;
    bool whole = false;

    void set_in_all_bands(Code field, std::string_view text)
    {
        for (Module& module : used->pages.modules)
            if (const auto place = field_bytes(module.image(), field); !place.empty())
                stored::put_text(place, text);
    }
};

static constexpr Code title_field = id("Titl");
static constexpr Code selection_field = id("Sele");
static constexpr Code continuation_field = id("Segu");
static constexpr Code page_head[] = {title_field, selection_field, continuation_field};

static std::vector<AddedFields> added_fields(PageLayout& layout, std::size_t record_length)
{
    std::vector<AddedFields> all;
    for (Module& module : layout.modules) {
        AddedFields added {{}, module.record};
        for (std::size_t i = 0; i < module.items.size(); ++i) {
            const Kt2DataItem& item = module.items[i];
            // The low bits of a group's type say how many items after it belong to it; they are
            // skipped. With 3 at place 4 the loop goes on at 8.
            if (item.type & item_type::group)
                i += item.type & item_type::code_mask;
            else if (item.offset >= record_length && std::ranges::count(page_head, item.id) == 0)
                added.items.push_back(item);
        }
        if (!added.items.empty())
            all.push_back(std::move(added));
    }
    return all;
}

static bool has_two_currencies(const PageLayout& layout)
{
    return std::ranges::any_of(layout.modules, [](const Module& module) {
        return std::ranges::any_of(module.items, [](const Kt2DataItem& item) { return item.repeat == 2; });
    });
}

static int ask_destination(const PrintOrder& order, Code action, const PageLayout& layout)
{
    // A table wins over a PDF and over the viewer, and none of the three opens the window.
    if (!order.table.empty())
        return print_at_once(order.steps, action, order.table, DiskFormat::tabs);
    if (order.to_viewer || !order.pdf.empty()) {
        const int place = print_at_once(order.steps, action, order.pdf);
        if (!order.name.empty())
            theprnwdesc.title = order.name;
        return place;
    }
    return _OpenPrintWindow(order.steps, action, order.printer,
        {order.name.empty() && action_name(action).empty() ? layout.name : order.name,
            has_two_currencies(layout) ? Amounts::in_two_currencies : Amounts::none, order.definitive});
}

BasicReport::BasicReport(Code layout, std::size_t record_length, const PrintOrder& order)
    : state(std::make_unique<State>())
{
    // Sized before anything can return early: image_of() hands it out when a band can't be had,
    // and its size is the record length that the program expects.
    state->nowhere.resize(record_length);
    state->model = layout;
    const Code action = order.action ? order.action : order.layout ? order.layout : layout;
    if (!open_print_session(order.session ? order.session : action).ok())
        return;
    state->stage = State::Stage::claimed;
    PageLayout& pages = state->used->pages;
    const Result loaded = load_layout(order.layout ? order.layout : layout, pages, layout);
    int options = loaded.ok() ? ask_destination(order, action, pages) : 0;
    // A start that fails brings the window back with the choices made, until one succeeds or the
    // person gives up with 0.
    while (options && !start_printing(options, 0, pages, state->session).ok())
        options = return_to_print_window();
    if (!options) {
        close();
        return;
    }
    state->stage = State::Stage::printing;
    // Must be known before begin_layout(), whose set_selection() adds a note on the currency by
    // it.
    state->in_euro = Kt2GetDollarVar('E') == 2;
    state->on_paper = options == destination::printer;
    begin_layout();
    ignore(PMOpenPage(state->session), "it is the print error now");
}

void BasicReport::begin_layout()
{
    PageLayout& pages = state->used->pages;
    state->used->added = added_fields(pages, state->nowhere.size());
    for (Module& module : pages.modules)
        get_az_stuff(module.image());
    set_title(pages.name);
    set_selection({});
}

void BasicReport::use_layout(Code id)
{
    if (stopped())
        return;
    // A layout is loaded once; coming back to it finds its bands as they were left. 0 is the first
    // one.
    const auto [place, is_new] = state->layouts.try_emplace(id);
    state->used = &place->second;
    state->session.layout = &state->used->pages;
    if (!is_new)
        return;
    fail(load_layout(id, state->used->pages, state->model));
    // Cleared before begin_layout() puts the title and the selection in, which would be lost
    // otherwise.
    for (Module& module : state->used->pages.modules)
        ZeroKt2Image(module.image());
    begin_layout();
}

BasicReport::~BasicReport()
{
    close();
}

void BasicReport::close()
{
    // The stage changes first, so that the destructor does nothing after finish() has closed the
    // print.
    const auto stage = std::exchange(state->stage, State::Stage::ended);
    if (stage == State::Stage::printing)
        state->whole = local_pmdestroy(state->session) && state->session.all_pages_sent;
    if (stage == State::Stage::printing || stage == State::Stage::claimed) {
        ClosePrintWindow();
        close_print_session();
    }
}

BasicReport::operator bool() const
{
    return !stopped();
}

// It reaches the bands of the layout in use only. use_layout() gives a newly loaded layout its own
// name, so a title of the caller's has to be set again after it.
void BasicReport::set_title(std::string_view title)
{
    state->set_in_all_bands(title_field, title);
}

void BasicReport::set_selection(std::string_view words)
{
    std::string all(words);
    if (!state->in_euro && has_two_currencies(state->used->pages))
        add_to_list(all, MGetString(id("PRli")), " · ");
    state->set_in_all_bands(selection_field, all);
}

static bool has_fields_of(const database::Archive& archive, const AddedFields& added)
{
    return std::ranges::any_of(archive.fields,
        [&](const Field& field) { return std::ranges::count(added.items, field.id, &Kt2DataItem::id) > 0; });
}

bool BasicReport::shows_cards_of(Code archive) const
{
    const database::Archive* source = state->used->added.empty() ? nullptr : database::find_archive(archive);
    return source && std::ranges::any_of(state->used->added, [&](const AddedFields& added) {
        return has_fields_of(*source, added);
    });
}

void BasicReport::show_card(Code archive, std::span<const std::byte> card)
{
    for (const AddedFields& added : state->used->added)
        fill_band({added.items, added.record}, archive, card);
}

// ---- Progress

bool BasicReport::stopped() const
{
    return state->stage != State::Stage::printing || aborted() || !PMGetPrintError(false).ok();
}

bool BasicReport::step()
{
    if (stopped())
        return false;
    AdjustPrintWindow(state->position++);
    return PWListen2User() == 0;
}

void BasicReport::phase(std::int32_t steps)
{
    state->position = 0;
    if (!stopped())
        ResetPrintWindow(steps);
}

// The first error stays: once the print has stopped, later ones are dropped.
void BasicReport::fail(Result why)
{
    if (!stopped())
        ignore(record_print_error(why), "the end of the print tells it");
}

// ---- Bands

Kt2Image BasicReport::image_of(Code band)
{
    Module* module = pm_find_id(state->used->pages, band);
    // A band whose record is shorter than the program's would be written past its end; the caller
    // gets the spare record instead, and an error is recorded.
    if (module && module->record.size() >= state->nowhere.size())
        return module->image();
    fail(not_found);
    return {{}, state->nowhere};
}

void BasicReport::add_heading(Code band)
{
    std::vector<Code>& headings = state->headings;
    // A group that begins again closes those inside it: with A, B, C open, adding B leaves A, B.
    headings.erase(std::ranges::find(headings, band), headings.end());
    headings.push_back(band);
}

void BasicReport::end_groups()
{
    state->headings.clear();
}

void BasicReport::print_headings_before(Code band)
{
    const Module* next = pm_find_id(state->used->pages, band);
    if (state->headings.empty() || stopped() || !next || next->flags & module_flag::closes)
        return;
    // A change of page has to happen here, before the band is printed, so that the headings can
    // come above it on the new page.
    if (!has_room({&band, 1}))
        new_page();
    if (state->session.position)
        return;
    // The list is emptied meanwhile, because print_band() comes back here and would repeat them
    // without end.
    const std::vector<Code> headings = std::exchange(state->headings, {});
    state->set_in_all_bands(continuation_field, "(" + MGetString(id("LTsg")) + ")");
    // When the band is itself one of the open headings, only those outside it are repeated: with
    // A, B open, printing B repeats A.
    for (auto heading = headings.begin(); heading != std::ranges::find(headings, band); ++heading)
        print_band(*heading);
    state->set_in_all_bands(continuation_field, "");
    state->headings = headings;
}

bool BasicReport::print_band(Code band)
{
    state->has_bands = true;
    print_headings_before(band);
    return !stopped() && safePMKmPrint(state->session, band, 0).ok() && !stopped();
}

bool BasicReport::has_room(std::span<const Code> bands)
{
    // A stopped print always has room, so that no caller opens a page for it.
    return stopped() || PMTestVertSpace(state->session, bands) != 0;
}

void BasicReport::leave_room_for(std::vector<Code> bands)
{
    state->session.closing = std::move(bands);
}

void BasicReport::prefer(Code header, Code footer)
{
    PMSetPreferred(state->used->pages, header, footer, same_module);
}

void BasicReport::embolden(Code band, bool bold)
{
    PM_force2bold(state->session, band, bold);
}

// ---- Pages

static void end_page(PrintSession& session, PageEnd end)
{
    const int flags = end == PageEnd::footer_follows ? flush_flag::footer_follows
        : end == PageEnd::rest_cancelled             ? flush_flag::cancel_rest
        : end == PageEnd::filled                     ? flush_flag::fill
                                                     : 0;
    if (PMKmFlush(session, flags).ok())
        ignore(PMClosePage(session), "it is the print error now");
}

void BasicReport::new_page(PageEnd end)
{
    // Without a position nothing stands on the page yet, so two calls in a row don't leave an
    // empty page.
    if (stopped() || !state->session.position)
        return;
    end_page(state->session, end);
    if (!stopped())
        ignore(PMOpenPage(state->session), "it is the print error now");
}

bool BasicReport::has_printed() const
{
    return state->has_bands;
}

int BasicReport::page_number() const
{
    return state->session.page_number;
}

void BasicReport::set_page_number(int number)
{
    PMSetPageNumber(state->session, number);
}

void BasicReport::set_columns(int columns, int width)
{
    PMSetNumOfColumns(state->session, columns, width);
}

void BasicReport::no_header()
{
    prefer(0, same);
}

int BasicReport::height_of(std::span<const Code> bands)
{
    int height = 0;
    for (const Code band : bands)
        if (const Module* module = pm_find_id(state->used->pages, band))
            height += place_band(*module, state->session.page, 0, print_option::at_position).height();
    return height;
}

void BasicReport::print_stacked(const BandStack& stack, std::size_t index)
{
    // The values are copied right before the print, so a band may stand in a stack more than once;
    // they must fit the band's record.
    std::ranges::copy(stack.values[index], image_of(stack.ids[index]).data.begin());
    print_band(stack.ids[index]);
}

int BasicReport::tallest_of(std::span<const BandStack> columns)
{
    int tallest = 0;
    for (const BandStack& column : columns)
        tallest = std::max(tallest, height_of(column.ids));
    return tallest;
}

static int room_of_whole_page(PrintSession& session)
{
    // Without a position the room is that of a page not yet begun; the real position is put back
    // at once.
    const auto position = std::exchange(session.position, std::nullopt);
    const int height = PMProvvDrelLeftRoom(session).height();
    session.position = position;
    return height;
}

void BasicReport::keep_with_bottom(
    std::span<const Code> rows, const BandStack& across, std::span<const BandStack> columns)
{
    PrintSession& session = state->session;
    if (stopped() || session.in_characters)
        return;
    const int height = height_of(rows) + height_of(across.ids) + tallest_of(columns);
    // What is higher than a whole page gains nothing from a new one. With 200 left and 700 on a
    // whole page, a height of 300 moves on and 800 stays.
    if (PMProvvDrelLeftRoom(session).height() < height && height <= room_of_whole_page(session))
        new_page();
}

// Character printers can't go back: there the columns follow each other.
void BasicReport::print_at_bottom(const BandStack& across, std::span<const BandStack> columns, PageEnd end)
{
    if (stopped() || across.ids.empty())
        return;
    PrintSession& session = state->session;
    const int tallest = tallest_of(columns);
    const int height = height_of(across.ids);
    // If both don't fit even on a whole page, the columns go to the next one: 300 across and 500
    // of columns on 700.
    const bool is_parted
        = !session.in_characters && tallest > 0 && room_of_whole_page(session) < height + tallest;
    const int under_across = is_parted ? 0 : tallest;
    if (!session.in_characters && PMProvvDrelLeftRoom(session).height() < height + under_across)
        new_page();
    print_stacked(across, 0);
    Rect room = PMProvvDrelLeftRoom(session);
    // It reads room by reference, so after a change of page it goes by the new one. In a room from
    // 200 to 700, with 150 kept under it, a stack 100 high begins at 450; it never begins above
    // room.top.
    const auto top_of = [&](const BandStack& stack, std::size_t first, int under) {
        return std::max(room.top, room.bottom - under - height_of(std::span(stack.ids).subspan(first)));
    };
    if (end == PageEnd::rest_cancelled && !session.in_characters && !stopped())
        ignore(print_cancellation(session, top_of(across, 1, under_across)), "it is the print error now");
    const auto print_from = [&](const BandStack& stack, std::size_t first, int under) {
        if (!session.in_characters && !stopped())
            session.position = top_of(stack, first, under);
        for (std::size_t i = first; i < stack.ids.size(); ++i)
            print_stacked(stack, i);
    };
    print_from(across, 1, under_across);
    if (is_parted) {
        new_page();
        print_stacked(across, 0);
        room = PMProvvDrelLeftRoom(session);
    }
    // Each column goes back up to its own top, so that all end at the bottom whatever their
    // heights.
    for (const BandStack& column : columns)
        print_from(column, 0, 0);
}

// ---- The end

void BasicReport::say_when_empty(std::string_view words)
{
    state->when_empty = words;
}

// What the server didn't answer is missing somewhere on the pages.
bool BasicReport::finish(PageEnd end)
{
    // Recorded first, so that the tests below already count the print as stopped.
    if (const std::int32_t lost = state->answers.result())
        fail(lost);
    // Asked before close(), after which every print counts as stopped.
    const bool found_nothing = !stopped() && !state->has_bands;
    if (!stopped() && state->has_bands) {
        Adj2EndPrintWindow(state->position);
        end_page(state->session, end);
    }
    close();
    if (found_nothing)
        say_outcome(state->when_empty);
    return state->whole;
}

bool BasicReport::finish_definitive(PageEnd end)
{
    const bool began = state->stage == State::Stage::printing;
    const bool whole = finish(end);
    if (whole && (state->on_paper || force_bollati_anyway))
        return true;
    if (began && state->has_bands)
        say_outcome(MGetString(whole ? id("PRnp") : id("PRnw")));
    return false;
}

bool BasicReport::in_euro() const
{
    return state->in_euro;
}

bool BasicReport::on_paper() const
{
    return state->on_paper;
}

PrintSession& BasicReport::session()
{
    return state->session;
}

static bool says_something(printing::PrintSession& session, printing::Module& band)
{
    return std::ranges::any_of(printing::resolved_fields(session, band),
        [](const printing::BandField& field) { return !trim(field.data).empty(); });
}

void PlainReport::print(Code archive, std::span<const std::byte> record, Code band)
{
    if (stopped())
        return;
    std::vector<Code> bands {band ? band : session().layout->body};
    fill_band(image_of(bands[0]), archive, record);
    for (printing::Module& module : session().layout->modules) {
        // When the caller names no band, the record also goes to the bands whose id begins with R
        // and a digit, such as R1, if one of their fields isn't blank.
        const std::string name = code_text(module.id);
        if (band || name[0] != 'R' || !is_digit(name[1]))
            continue;
        fill_band(image_of(module.id), archive, record);
        if (says_something(session(), module))
            bands.push_back(module.id);
    }
    // All bands are filled before the first is printed, since the room is asked for the whole
    // record.
    if (bands.size() > 1 && !has_room(bands))
        new_page();
    for (const Code one : bands)
        print_band(one);
}

}
