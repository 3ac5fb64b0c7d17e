/*
 * Shows spooled prints in windows, both while they are being made and afterwards. Each window
 * belongs to a Viewer in one list; the window procedure finds it through the record's owner and
 * passes clicks, keys and idle time on to it. A running print calls page_recorded() as its spool
 * grows: the first page opens the window, later ones refresh its buttons, and a closed window ends
 * the print. When the print is over, update_video_window() gives the input free and lets the
 * reader print or save. Questions can also be asked at the foot of the newest viewer.
 */
#include "norvo/prints/viewer.h"

#include "kt4/base/text.h"
#include "kt4/forms/look.h"
#include "kt4/platform/port.h"
#include "kt4/windows/button_menu.h"
#include "kt4/windows/file_box.h"
#include "kt4/windows/input.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/window.h"
#include "norvo/cards/conversions.h"
#include "norvo/cards/opening.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/progress.h"
#include "norvo/prints/reprint.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "panels/GOPA.h"
#include "panels/PMVW.h"

#include <list>

namespace norvo {

using platform::Event;
using platform::Key;
using printing::Spool;

namespace {

constexpr Code page_object = id("PMVW");
constexpr Code pane_object = id("VIEW");
constexpr Code number_object = id("PAGS");
constexpr Code bar_object = id("INDI");
constexpr Code leaf_buttons = id("xbut");
constexpr Code stop_button = id("btan");
constexpr Code done_buttons = id("btpr");
constexpr Code question_object = id("ASKS");
constexpr Code question_buttons = id("btas");
// These are the button numbers that pressed() receives, counted from 1. show_state() enables the
// same buttons by bits, so the order has to agree in both.
enum Leaf { by_number = 1, previous, next, whole_page };
enum Done { print = 1, close, save };

constexpr double true_size = 4.0 / 3;
constexpr int line_step = 40;
constexpr int border = 16;  // around the paper

class PageQuestion final : public Panel<GOPA::Options> { };

class Viewer {
public:
    Viewer(std::shared_ptr<Spool> spool, bool is_running)
        : spool(std::move(spool))
        , is_running(is_running)
    {
    }

    bool open();
    void show_state();
    void print_has_ended();
    void ask(std::string_view question, std::string_view verb, std::string_view leaving);
    void end_question();
    std::optional<bool> answer() const { return answered; }
    bool is_in_front() const { return platform::front_window() == window; }

    const std::shared_ptr<Spool> spool;
    // Null until PageWProc gets the first message for the window; it is set nowhere else, and
    // neither is `window`.
    WMRecord* record = nullptr;

private:
    static std::int32_t PageWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
    std::int32_t receive(Code object, WMMessage message, std::intptr_t data);
    Size room() const;
    double scale() const;
    Size paper() const
    {
        const double by = scale();
        return {static_cast<int>(spool->paper().width * by), static_cast<int>(spool->paper().height * by)};
    }
    Point corner() const;
    void give_page(int less) const;
    void go_to(int wanted);
    void fit_again();
    void show_whole_page(bool whole);
    void paint(const Rect& place) const;
    const printing::ClickRegion* region_at(Point at) const;
    bool open_card(Point at) const;
    bool key(const Event& event);
    bool scroll(int down, int across) const;
    void read_on(int down);
    std::string title() const;
    void put_out(Done how);
    void pressed(Code object, std::intptr_t button);

    Window* window = nullptr;
    bool is_running;
    bool is_partial = false;
    bool is_asking = false;
    bool return_leaves = false;  // in haste nothing is done
    bool is_whole = false;       // the page, however small
    Size fitted;                 // the room that it was fitted into
    std::optional<bool> answered;
    // 0 is no page yet, so that the first go_to(1) isn't taken for the page already shown.
    int page = 0;
    Spool::ReadPage shown;
};

// A list, because its elements never move: each window keeps the address of its Viewer as its
// owner. The newest is at the back.
std::list<Viewer> viewers;
bool wants_whole_pages = false;  // as the last viewer was left

// The page takes what the foot leaves, whatever the window's size. The keyboard belongs to the page.
void arrange(forms::WindowDescriptor& window)
{
    namespace measure = forms::measure;
    constexpr int usual_width = 880;
    constexpr int least_width = 760;
    constexpr int usual_room = 482;
    // On a narrower desk the buttons that turn pages give way.
    const int desk = platform::desk_size().width;
    // A desk 800 wide lacks 80 of the usual width, so the buttons get 482 - 80 = 402. Each edge is
    // scaled by 402 / 482 below: one at 100 comes to 83. At most 220 is taken away.
    const int leaf_room = usual_room - std::clamp(usual_width - desk, 0, 220);
    const int leaf_end = measure::margin + leaf_room;
    constexpr int number_room = 90;
    constexpr int middle = -measure::button_foot / 2;
    for (forms::WindowObject& object : window.objects) {
        object.flags &= static_cast<std::uint16_t>(~forms::object_flag::takes_keys);
        if (object.id == pane_object) {
            object.place = {0, 0, -measure::button_foot, 0};
            object.flags |= forms::object_flag::ignores_keys;
        } else if (object.id == page_object) {
            object.place = {};
        } else if (object.id == leaf_buttons) {
            object.place.right = leaf_end;
            for (forms::Button& button : std::get<forms::ButtonsData>(object.data).buttons) {
                button.place.left = button.place.left * leaf_room / usual_room;
                button.place.right = button.place.right * leaf_room / usual_room;
            }
        } else if (object.id == number_object) {
            object.place = {middle - 10, leaf_end + measure::margin, middle + 10, leaf_end + number_room};
        } else if (object.id == question_object) {
            // Top and bottom are the same, so the question has no height until ask() measures its
            // text and places it.
            object.place
                = {-measure::button_foot - 4, measure::margin, -measure::button_foot - 4, -measure::margin};
            std::get<forms::TextData>(object.data).role = forms::TextRole::value;
        } else if (object.id == bar_object) {
            object.place = {middle - 4, leaf_end + number_room + measure::gap, middle + 4, -160};
        }
    }
    // The three that lie over the foot go to the end of the list; the others keep their order
    // before them.
    std::ranges::stable_partition(window.objects, [](const forms::WindowObject& object) {
        return object.id != number_object && object.id != bar_object
            && object.id != question_object;  // over the foot
    });
    window.smallest = {std::clamp(desk, least_width, usual_width), 200};
}

bool Viewer::open()
{
    auto objects = WMLoad(PMVW::window);
    if (!objects)
        return false;
    arrange(*objects);
    // There is no window yet, so scale() answers true_size here and the window is made for the
    // paper at that size.
    const Size plane {paper().width + 1 + 2 * border, paper().height + 2 * border};  // 1: what was cut off
    const Rect size {0, 0, plane.height + forms::measure::button_foot,
        std::max(plane.width + forms::measure::scroll_bar, objects->smallest.width)};
    // The procedure has to have been called by the time this returns: the lines below use the
    // record that it sets.
    if (!WMNew(*objects,
            {.place = size,
                .flags = platform::window_flag::closable | platform::window_flag::resizable,
                .title = spool->title()},
            PageWProc, reinterpret_cast<std::intptr_t>(this)))
        return false;
    WMSetLineStep(record, pane_object, line_step);
    WM_Show(record, leaf_buttons);
    show_whole_page(wants_whole_pages);
    go_to(1);
    show_state();
    return true;
}

void Viewer::show_state()
{
    const int pages = spool->pages();
    // On page 1 of 3 this is 1 + 4 + 8 = 13: all but the button for the previous page.
    WMEnableButtons(
        record, leaf_buttons, (pages > 1 ? 1 : 0) | (page > 1 ? 2 : 0) | (page < pages ? 4 : 0) | 8);
    WMSetText(record, number_object, std::to_string(page) + "/" + std::to_string(pages));
    WMShowIf(record, bar_object, is_running);
    WMShowIf(record, stop_button, is_running);
    WMShowIf(record, done_buttons, !is_running && !is_asking);
    WMShowIf(record, question_buttons, is_asking);
    WMShowIf(record, question_object, is_asking);
}

// The page gives as many lines to the question as it needs.
void Viewer::ask(std::string_view question, std::string_view verb, std::string_view leaving)
{
    is_asking = true;
    // Words for leaving make that button the primary one, and Return then answers no, as key() has
    // it. Without them Return agrees.
    return_leaves = !leaving.empty();
    answered.reset();
    WMSetText(record, question_object, question);
    // The second button is the one that agrees; pressed() counts on this order.
    WMSetButtons(
        record, question_buttons, {std::string(return_leaves ? leaving : "&Non ora"), std::string(verb)});
    WMSetButtonLook(record, question_buttons, return_leaves ? 1 : 2, forms::ButtonLook::primary);
    namespace measure = forms::measure;
    const Rect content = window->content();
    Rect place {
        0, measure::margin, content.height() - measure::button_foot - 4, content.width() - measure::margin};
    const int height = forms::text_height(question, forms::TextRole::value, place.width());
    place.top = place.bottom - height;
    WMSendMsg(
        window, record, question_object, WMMessage::new_place, 0, reinterpret_cast<std::intptr_t>(&place));
    // The question ends 4 above the foot, and this leaves 4 over it as well: one that is 32 high
    // takes 40 from the page.
    give_page(height + 8);
    show_state();
}

void Viewer::end_question()
{
    is_asking = false;
    give_page(0);
    show_state();
}

// All the room but for the foot and so much above it
void Viewer::give_page(int less) const
{
    const int foot = forms::measure::button_foot;
    WMNewFrameRectSize(record, pane_object, -1, window->content().height() - foot - less);
}

void Viewer::print_has_ended()
{
    is_running = false;
    // Read once, now: from here on title() marks the print as incomplete, and put_out() asks
    // before such a print goes anywhere.
    is_partial = aborted();
    show_state();
    window->set_title(title());
}

std::string Viewer::title() const
{
    return is_partial ? MGetString(id("PRin"), {spool->title()}) : spool->title();
}

void Viewer::go_to(int wanted)
{
    // A spool without pages still gives the range 1 to 1, since clamp needs a lower bound that
    // isn't above the upper one.
    const int possible = std::clamp(wanted, 1, std::max(1, spool->pages()));
    if (possible != wanted)
        platform::beep();
    if (possible == page)
        return;
    // A page that can't be read is told and shown as blank paper. It still becomes the current
    // page, so that the reader can go on past it.
    if (const Result read = spool->read_page(possible, shown); !read.ok()) {
        GenericAlert(MGetString(id("PRpd"), {std::to_string(possible)}), 1, id("cont"));
        shown = {.marks = {spool->paper()}};
    }
    page = possible;
    WMScrollToStart(record, pane_object);
    WMRedraw(record, page_object);
    show_state();
}

// That the page is fitted into: a whole one also by its height.
Size Viewer::room() const
{
    // A height of 0 is never looked at by scale() in this mode, and being constant it keeps
    // fit_again() from acting when only the window's height changes.
    if (!is_whole)
        return {window->content().width() - forms::measure::scroll_bar, 0};
    const Rect seen = WMGetSubPane(record, pane_object)->view();
    return {seen.width(), seen.height()};
}

// On a narrow desk a wide page is smaller, as long as it can be read: its last column often counts most.
double Viewer::scale() const
{
    if (!window)
        return true_size;
    constexpr double readable = 1;
    const Size room = this->room();
    const auto fitting = [](int length, int of_paper) { return (length - 2.0 * border) / of_paper; };
    const double by_width = fitting(room.width, spool->paper().width);
    // For paper 600 wide, a room of 752 gives (752 - 32) / 600 = 1.2. A room of 500 would give
    // 0.78 but stays at 1, and one of 1000 stops at 4/3. A whole page has no lower bound.
    return is_whole ? std::min({true_size, by_width, fitting(room.height, spool->paper().height)})
                    : std::clamp(by_width, readable, true_size);
}

// The window may have got another size.
void Viewer::fit_again()
{
    const Size now = room();
    if (now.width != fitted.width || now.height != fitted.height)
        show_whole_page(is_whole);
}

void Viewer::show_whole_page(bool whole)
{
    // This has to come first: room(), and paper() through scale(), depend on is_whole. The choice
    // is also kept for the next viewer that opens.
    wants_whole_pages = is_whole = whole;
    fitted = room();
    // A whole page gets a plane as large as the room, so there is nothing to scroll.
    const Size plane = whole ? fitted : Size {paper().width + 2 * border, paper().height + 2 * border};
    WMSetPlane(record, pane_object, plane);
    WMSetButtonTitle(record, leaf_buttons, Leaf::whole_page, whole ? "&Ingrandisci" : nullptr);
    WMRedraw(record, page_object);
}

// Of the paper, in the middle of a pane that is wider.
Point Viewer::corner() const
{
    const SCSubPane& pane = *WMGetSubPane(record, pane_object);
    // In a view 900 wide, paper of 800 leaves 900 - 800 - 32 = 68, of which 34 go to the left of
    // it. Paper that is too wide leaves 0 and starts at the border.
    const int spare = std::max(0, pane.view().width() - paper().width - 2 * border);
    return {pane.plane().left + border + spare / 2, pane.plane().top + border};
}

void Viewer::paint(const Rect& place) const
{
    platform::draw([&](platform::Painter& painter, Point) {
        const Point at = corner();
        painter.fill(place, forms::colours.line);
        const double by = scale();
        platform::paint_page(painter, shown.marks, at, by);
        const auto scaled = [by](int points) { return static_cast<int>(points * by); };
        for (const platform::PageText& text : shown.marks.texts) {
            // The boxes are in the units of the page. They get the same scale and corner as the
            // drawing above, so that each text is told where it is seen.
            const Rect& box = text.box;
            painter.tell({.value = to_utf8(text.text),
                .place
                = Rect {scaled(box.top), scaled(box.left), scaled(box.bottom), scaled(box.right)}.moved(
                    at.x, at.y)});
        }
    });
}

const printing::ClickRegion* Viewer::region_at(Point at) const
{
    // Without a region there is neither a hand cursor nor a card to open, so both wait until the
    // print is over and a company is open.
    if (is_running || !company_is_open())
        return nullptr;
    // The reverse of what paint() does: with the corner at 16 and a scale of 4/3, a click at 216
    // is 200 / (4/3) = 150 on the page.
    return shown.region_at(
        {static_cast<int>((at.x - corner().x) / scale()), static_cast<int>((at.y - corner().y) / scale())});
}

bool Viewer::open_card(Point at) const
{
    const printing::ClickRegion* region = region_at(at);
    if (!region)
        return false;
    platform::set_cursor(platform::Cursor::arrow);
    const std::string code = to_utf8(trim_end(region->value));
    // The archives are tried in their order until one opens a card for the code. The click counts
    // as used even if none does.
    for (const CodeSource& place : archives_of_conversion(region->conversion))
        if (open_form_from_key(place.archive, place.key, code))
            break;
    return true;
}

// Page down reads on by a screen, as a blank does; with Ctrl it turns the page.
bool Viewer::key(const Event& event)
{
    const bool is_return = event.key == Key::enter || event.key == Key::keypad_enter;
    // Taken before the other keys, as Return would otherwise print. Keys that move through the
    // pages go on working under a question. Escape answers no in either case.
    if (is_asking && (is_return || event.key == Key::escape)) {
        answered = is_return && !return_leaves;
        return true;
    }
    // One line step less than the view, so that a strip of 40 stays in sight: a view of 500 moves
    // by 460.
    const int screen = WMGetSubPane(record, pane_object)->view().height() - line_step;
    const auto whole_page = [this] { return WMGetSubPane(record, pane_object)->limit().y; };
    switch (event.key) {
    case Key::page_up:
    case Key::page_down:
        if (event.modifiers & platform::modifier::command)
            go_to(page + (event.key == Key::page_up ? -1 : 1));
        else
            read_on(event.key == Key::page_up ? -screen : screen);
        return true;
    case Key::home:
        go_to(1);
        // go_to() returns early when page 1 is already shown, and then it doesn't scroll to the
        // start.
        scroll(-whole_page(), 0);
        return true;
    case Key::end:  // the totals
        go_to(spool->pages());
        // Has to follow go_to(), which puts a new page at its start. The limit is asked for only
        // now, with that page in place.
        scroll(whole_page(), 0);
        return true;
    case Key::up:
    case Key::down:
        read_on((event.key == Key::up ? -2 : 2) * line_step);
        return true;
    case Key::left:
    case Key::right:
        scroll(0, (event.key == Key::left ? -2 : 2) * line_step);
        return true;
    case Key::character:
        if (event.text != " ")
            return false;
        read_on(event.modifiers & platform::modifier::shift ? -screen : screen);
        return true;
    case Key::enter:
    case Key::keypad_enter:  // as the filled button says, which asks for the paper first
        // A key that is held down would otherwise ask for the paper again and again.
        if (is_running || event.repeated)
            return false;
        put_out(print);
        return true;
    default:
        return false;
    }
}

// In pixels. False at the paper's edge.
bool Viewer::scroll(int down, int across) const
{
    const SCSubPane& pane = *WMGetSubPane(record, pane_object);
    // A copy, since the pane itself changes with the scrolling; the comparison tells whether
    // anything moved.
    const Point before = pane.position();
    WMScrollBy(record, pane_object, down, across);
    return pane.position() != before;
}

// Below the foot of a page comes the head of the next.
void Viewer::read_on(int down)
{
    const int neighbour = page + (down < 0 ? -1 : 1);
    // The order matters: the page is scrolled first and turned only when it couldn't move. At the
    // first and last page this returns before go_to() could beep. A page shown whole can't scroll,
    // so each step turns it.
    if (down == 0 || scroll(down, 0) || neighbour < 1 || neighbour > spool->pages())
        return;
    go_to(neighbour);
    // Reading upwards goes on from the foot of the page before, while go_to() leaves it at its
    // top.
    if (down < 0)
        scroll(WMGetSubPane(record, pane_object)->limit().y, 0);
}

// The title says where it went. The window may have closed meanwhile.
void Viewer::put_out(Done how)
{
    // Holds the spool while the dialogs run, as the Viewer and its own pointer may be destroyed
    // under them. Members may be used again only after the search in the list has found this
    // spool.
    const std::shared_ptr<Spool> kept = spool;
    if (is_partial
        && !agreed(MGetString(id("PRpz")), how == print ? "&Stampa lo stesso" : "&Salva lo stesso"))
        return;
    const std::string place = (how == print ? print_from_wndprnt : save_as_pdf)(*kept);
    if (!place.empty() && std::ranges::count(viewers, kept, &Viewer::spool) > 0)
        window->set_title(MGetString(how == print ? id("PRiv") : id("PRsv"), {title(), place}));
}

void Viewer::pressed(Code object, std::intptr_t button)
{
    if (object == question_buttons) {
        answered = button == 2;
    } else if (object == stop_button) {
        stop_print();
    } else if (object == done_buttons && button == close) {
        // Only a request: the Viewer itself is removed when PageWProc gets the closed message.
        set_close_request(record, -1);
    } else if (object == done_buttons) {
        put_out(static_cast<Done>(button));
    } else if (button == Leaf::whole_page) {
        show_whole_page(!is_whole);
    } else if (button != by_number) {
        // What is left are the leaf buttons. go_to() keeps the result in range, and a page of 0
        // from the question below means that none was chosen.
        go_to(page + (button == previous ? -1 : 1));
    } else if (PageQuestion question; question.ask() && question.options.page != 0) {
        go_to(question.options.page);
    }
}

std::int32_t Viewer::receive(Code object, WMMessage message, std::intptr_t data)
{
    const auto event = [data]() -> const Event& { return *reinterpret_cast<const Event*>(data); };
    switch (message) {
    case WMMessage::update:
        if (object == page_object)
            paint(*reinterpret_cast<const Rect*>(data));
        return 0;
    case WMMessage::click:
        // Only the press of the button opens a card; other clicks answer 0.
        return event().kind == platform::EventKind::mouse_down && open_card(event().at);
    case WMMessage::idle:
        // Idle time comes for the page, where the cursor shows what can be clicked, and for object
        // 0, where a new window size is noticed.
        if (object == page_object)
            platform::set_cursor(region_at(event().at) ? platform::Cursor::hand : platform::Cursor::arrow);
        else if (object == 0)
            fit_again();
        return 0;
    case WMMessage::wheel:
        read_on(-event().value * line_step);
        return 1;
    case WMMessage::activate:
        platform::set_cursor(platform::Cursor::arrow);
        return 0;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(event());
    case WMMessage::action:
        pressed(object, data);
        return 0;
    default:
        return 0;
    }
}

std::int32_t Viewer::PageWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    Viewer& viewer = *reinterpret_cast<Viewer*>(record_owner(record));
    // Set before anything is passed on, as receive() and what it calls work through these two.
    viewer.record = record;
    viewer.window = window;
    if (message != WMMessage::closed)
        return viewer.receive(object, message, data);
    // Closing the window of a print that is still running stops the print as well.
    if (viewer.is_running) {
        hand_over_to_viewer(nullptr);
        stop_print();
    }
    platform::set_cursor(platform::Cursor::arrow);
    // Destroys the Viewer that `viewer` refers to, so nothing after this may touch it.
    viewers.remove_if([&](const Viewer& other) { return &other == &viewer; });
    return 0;
}

Viewer* open_viewer(std::shared_ptr<Spool> spool, bool is_running)
{
    // The Viewer goes into the list before its window is made, because the window is given its
    // address. If opening fails it is taken out again.
    if (viewers.emplace_back(std::move(spool), is_running).open())
        return &viewers.back();
    viewers.pop_back();
    return nullptr;
}

Viewer* viewer_of(const WMRecord* record)
{
    const auto found = std::ranges::find(viewers, record, &Viewer::record);
    return found == viewers.end() ? nullptr : &*found;
}

Result page_recorded(const std::shared_ptr<Spool>& spool)
{
    // Only the first page opens a window. If that fails, no viewer is found below and the answer
    // is cancelled, just as when the reader closes the window later on.
    if (spool->pages() == 1) {
        hand_over_to_viewer(nullptr);
        const Viewer* opened = open_viewer(spool, true);
        hand_over_to_viewer(opened ? opened->record : nullptr);
        keep_input_in(theprnwdesc.viewer);
    }
    Viewer* viewer = viewer_of(theprnwdesc.viewer);
    if (viewer)
        viewer->show_state();
    return viewer ? 0 : printing::cancelled;
}

}

Result viewer_destination(std::unique_ptr<printing::Destination>& destination)
{
    const auto spool = std::make_shared<Spool>();
    const Result created = spool->create_temporary();
    // The callback holds the spool too, so it lives as long as the destination or a viewer needs
    // it.
    if (created.ok())
        destination = spool_destination(spool, [spool] { return page_recorded(spool); });
    return created;
}

void update_video_window(WMRecord* record)
{
    // Comes before the search, so that the input is given back even when the viewer has been
    // closed.
    keep_input_in(nullptr);
    if (Viewer* viewer = viewer_of(record))
        viewer->print_has_ended();
}

Result OpenSpooledFile(const std::string& path)
{
    const auto spool = std::make_shared<Spool>();
    const Result opened = spool->open(path);
    if (opened.ok())
        open_viewer(spool, false);
    return opened;
}

void apri_stampa()
{
    const FileSpec path
        = WPU_GetFileBox({{printing::spool_type, "Spool File", "pmsp"}}, MGetString(id("PRap")));
    // No file chosen counts as success, with nothing opened.
    const Result opened = path.empty() ? Result() : OpenSpooledFile(path);
    if (opened == bad_argument || opened == outside_range)
        GenericAlert(MGetString(opened == bad_argument ? id("PRda") : id("PRic")), 1, id("cont"));
    else
        ignore(tell_failure(opened, MGetString(id("PRna"))), "it is told");
}

void close_viewers()
{
    // The records are copied first, since each window that closes takes its Viewer out of the list
    // being walked.
    std::vector<WMRecord*> open;
    for (const Viewer& viewer : viewers)
        open.push_back(viewer.record);
    for (WMRecord* record : open)
        WMDisposeWindow(nullptr, record);
}

std::shared_ptr<Spool> newest_viewed_print()
{
    return viewers.empty() ? nullptr : viewers.back().spool;
}

NewViewers::NewViewers()
    : before(viewers.size())
{
}

bool NewViewers::close() const
{
    const bool any = viewers.size() > before;
    // From the newest back: with 2 before and 5 now, three are closed. The loop ends because each
    // closed window takes its Viewer out of the list.
    while (viewers.size() > before)
        WMDisposeWindow(nullptr, viewers.back().record);
    return any;
}

std::optional<bool> ask_under_print(std::string_view question, std::string_view verb,
    const std::function<bool()>& is_over, std::string_view leaving)
{
    // No value means that the question wasn't put here, so that the caller can ask in another way.
    // That differs from false, which is a no.
    if (viewers.empty() || !viewers.back().is_in_front())
        return {};
    Viewer& viewer = viewers.back();
    WMRecord* const record = viewer.record;
    bool is_left = false;
    const RunningWork asking([&] { is_left = true; });
    viewer.ask(question, verb, leaving);
    keep_input_in(record);
    // The record is looked up before the answer is read, because `viewer` refers to nothing once
    // its window is closed.
    WProcMainLoop([&] { return is_left || !viewer_of(record) || viewer.answer() || (is_over && is_over()); });
    keep_input_in(nullptr);
    // A window closed under the question is a no, and end_question() must not be called for it.
    if (!viewer_of(record))
        return false;
    viewer.end_question();
    // end_question() leaves the answer as it is. Being left, or over without an answer, is a no.
    return !is_left && viewer.answer().value_or(false);
}

bool work_is_agreed_under_print(std::string_view question, std::string_view verb, std::string_view leaving)
{
    // Unattended work, or a viewer that isn't in front, falls back on work_is_agreed().
    const auto answer = unattended() ? std::nullopt : ask_under_print(question, verb, {}, leaving);
    return answer ? *answer : work_is_agreed(question, verb);
}

bool wait_for_reader()
{
    const std::shared_ptr<Spool> print = newest_viewed_print();
    bool is_left = false;
    const RunningWork reading([&] { is_left = true; });
    // The print counts as read when no viewer holds its spool any longer. The pointer kept above
    // means that no other spool can be mistaken for it.
    const auto is_read = [&] { return std::ranges::count(viewers, print, &Viewer::spool) == 0; };
    WProcMainLoop([&] { return is_left || is_read(); });
    // False when the wait was broken off while the print was still open.
    return is_read();
}

}
