/*
 * Runs the list windows of archives: clicks, keys and typed letters become calls on a ListView,
 * and the view's rows, counts and order go back into the objects of the window. Messages arrive at
 * IndexWProc, which builds a ListWindow when the layout opens, keeps it in list_windows by member
 * and passes later messages on to it until the window closes. The view and the current row lie in
 * a SharedList, common to those who ask for the same archive. Sorting and recounting note the id
 * of the current record first, change the view, look for the row of that id and then call show().
 * Functions such as show_list and follow_list reach an open list by its archive and do nothing
 * where there is none.
 */
#include "norvo/cards/list_window.h"

#include "database/marks.h"
#include "kt4/base/format.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "kt4/forms/list_order.h"
#include "kt4/windows/member_calls.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/find.h"
#include "norvo/cards/name_search.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/procedures.h"
#include "norvo/cards/search_panel.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/field_text.h"
#include "norvo/session/program_options.h"
#include "records/TBUT.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <utility>

namespace norvo {

// Null until install_table_print is called. While it is, buttons() leaves the find button of a
// table disabled, and button() relies on that when it calls through the pointer.
static void (*table_print)(const archinfo& table, int key) = nullptr;

void install_table_print(void (*print)(const archinfo& table, int key))
{
    table_print = print;
}

// The map holds weak pointers, so a list lives only as long as somebody keeps what this returns.
// After the last holder lets go, lock() gives null, as it does for an archive asked about the
// first time, and a new view in the order of the first key takes the place. Two callers that hold
// it at the same time see the same rows and the same current row.
std::shared_ptr<SharedList> shared_list(const archinfo& archive)
{
    static std::map<Code, std::weak_ptr<SharedList>> lists;
    auto& known = lists[archive.code];
    if (auto list = known.lock())
        return list;
    auto list = std::make_shared<SharedList>(SharedList {ListView(archive)});
    known = list;
    return list;
}

// ---- Questions and titles

std::string archive_title(const archinfo& archive)
{
    // With a single company even a shared archive bears the name of that company.
    const bool is_shared = archive.status && archive.status->shared && number_of_companies() > 1;
    const std::string owner = is_shared ? zrt_udp.archive_name : company_record()[TBUT::UTDE];
    return std::string(archive.definition->name) + " - " + owner;
}

// Says nothing when the row has bytes, else tells why it has none. Damage is asked about first,
// because a row within the list that isn't damaged counts as deleted. A row outside the list, such
// as 0 in an empty one, gives false without a message.
bool can_be_read(ListView& view, int row)
{
    if (!view.record(row).empty())
        return true;
    if (view.is_damaged(row))
        ignore(
            tell_failure(database::code::archive_damaged, dictionary_text(id("CTXT"), id("FILE"))), "told");
    else if (row >= 1 && row <= view.rows())
        GenericAlert(failure_in_words(database::code::key_not_found), 1, id("cont"));
    return false;
}

// ---- The window

namespace {

// One open list window. The callbacks that set_columns() gives to the list object capture `this`,
// so the object must keep its address; the unique_ptr in list_windows sees to that. The archive,
// window and record are only referred to, not owned.
class ListWindow {
public:
    ListWindow(archinfo& archive, Window* window, WMRecord* record);

    void opened();
    void show();    // rows and current row as they are
    void follow();  // the same when others have changed them
    void set_columns();
    void columns_changed(const std::vector<IndexColumn>& former);
    int fair_width() const;
    void count();  // after the archive changed
    bool key(const platform::Event& event);
    void idle();
    void follow_behind();
    void came_forward();
    bool used(Code object, int number, bool twice);
    void copy();
    void duplicate();

private:
    ListView& view() { return list->view; }
    // The row is 0 in an empty list, and also after a sort that no longer shows the card.
    bool has_current() { return list->row >= 1 && list->row <= view().rows(); }
    void button(int number);
    void chosen(int row, bool opens);
    template <class Sort> void sort(Sort by);  // the current card stays the same
    void sort_by(int key);
    std::uint32_t buttons();
    std::uint32_t own_buttons();
    void own_button(int number);
    // What the column titles depend on. show() compares this with titles_show and builds the
    // columns again only when one of the values differs, so anything new that changes the titles
    // has to be added here and to the type of titles_show.
    auto titles()
    {
        return std::tuple(view().key(), view().shows_selection(), view().sorted_column(), view().descending(),
            view().is_unread());
    }
    void show_what();
    void show_order();
    void open_card(MBMessage what, int needed_right);
    void remove();
    bool is_needed(std::int32_t card);
    bool restores(std::int32_t current);
    void find_typed(const std::string& letters);
    void title_clicked(int column);

    archinfo& archive;
    Window* window;
    WMRecord* record;
    std::shared_ptr<SharedList> list;
    // Read once, when the window opens. The place in this vector plus 1 is the number of the entry
    // in the sort object.
    std::vector<KeyName> keys;
    std::string not_found;    // the letters typed, while no card begins with them
    bool typed_last = false;  // those letters, and nothing was used since
    // What sorts, and what can; whether the archive can't be read
    std::tuple<int, bool, std::optional<std::size_t>, bool, bool> titles_show;
    std::pair<std::int32_t, std::int32_t> asked_about;  // a card, and the archive as it was then
    // The answer that belongs to asked_about; worthless once that pair has changed.
    bool others_need_card = false;
};

constexpr Code rows_object = id("INDX");
constexpr Code buttons_object = id("_IDX");
constexpr Code own_buttons_object = id("xbut");
// Counted from 1, as used() receives them and button_bit() takes them.
enum Button { new_button = 1, open_button, remove_button, find_button, all_button };
constexpr Code sort_object = id("SORT");

std::map<int, std::unique_ptr<ListWindow>> list_windows;  // by member

ListWindow::ListWindow(archinfo& archive, Window* window, WMRecord* record)
    : archive(archive)
    , window(window)
    , record(record)
    , list(shared_list(archive))
    , keys(key_names(archive))
{
    // A view that was shared already may still have a selection; a window that opens starts with
    // the whole archive. The count comes before set_columns(), which asks the view why it is empty
    // and whether it could be read.
    view().select_all();
    view().refresh();
    window->set_title(archive_title(archive));
    set_columns();
}

void ListWindow::set_columns()
{
    // Noted before the columns are built, so that show() compares with the state they were built
    // from.
    titles_show = titles();
    ListSource source;
    source.columns = list_columns(view());
    source.row = [this](int row) {
        // Needs its name: as a bare temporary it would end before cells() is called, while so it
        // lasts until the row is made.
        const InOwnCurrency as_always;
        return view().cells(row);
    };
    source.title_clicked = [this](int column) { title_clicked(column); };
    source.letters_typed = [this](const std::string& letters) { find_typed(letters); };
    const bool creates = !archive.has_fixed_cards() && get_permission(archive.code, right::create);
    source.empty = view().why_empty();
    // An archive that couldn't be read shows just the reason, without the hint to create a card.
    if (creates && !view().is_unread())
        source.empty += ": premi Nuovo per crearne una";
    WMSetField(record, rows_object, source);
    if (const ListHandle rows = object_list(record, rows_object))
        LBShowDescending(*rows, view().descending());
}

void ListWindow::columns_changed(const std::vector<IndexColumn>& former)
{
    // The id is taken while the row still counts in the former order. Without a row for it
    // afterwards, the row number stays as it was.
    const std::int32_t current = view().record_id(list->row);
    view().follow_columns(former);
    if (const int row = view().row_of(current))
        list->row = row;
    // Called outright, because titles() doesn't contain the columns themselves and show() wouldn't
    // notice that they are others.
    set_columns();
    show();
}

int ListWindow::fair_width() const
{
    const ListHandle rows = object_list(record, rows_object);
    return rows ? LBFairWidth(*rows) : 0;
}

void ListWindow::opened()
{
    std::vector<std::string> own;
    for (const ListButton& button : view().logic.buttons)
        own.push_back(button.title);
    WMSetButtons(record, own_buttons_object, own);
    if (!own.empty())
        WM_Show(record, own_buttons_object);
    const bool at_last = is_on(program_option::lists_begin_at_last) || view().logic.begins_at_last;
    // An empty list gives 0 either way, which means no current row.
    list->row = at_last ? view().rows() : std::min(1, view().rows());
    show();
    WM_Focus(window, record, rows_object);
}

// Puts the state of the view into the window without counting anew; whoever changed the archive
// calls count() instead. The columns come first, then the number of rows, then the row to select
// among them.
void ListWindow::show()
{
    if (titles_show != titles())
        set_columns();
    WMSetValue(record, rows_object, view().rows());
    WMSelectRow(record, rows_object, has_current() ? list->row : 0);
    // An archive that couldn't be read shows a blank in place of 0, which would claim that it is
    // empty. An archive that was read and has no cards does show 0.
    const auto counted = [this](int records) {
        return view().is_unread() && records == 0 ? std::string() : grouped(std::to_string(records));
    };
    WMSetText(record, id("NSEL"), counted(view().rows()));
    WMSetText(record, id("NTOT"), counted(view().records()));
    show_what();
    show_order();
}

// What sorts is named among the keys, also a column that none of them has.
void ListWindow::show_order()
{
    // The column's entry stands behind the real keys, so choosing it does nothing: with 3 keys it
    // is entry 4, and used() accepts only 1 to 3.
    constexpr int no_key = -1;
    std::vector<KeyName> orders = keys;
    const auto column = view().sorted_column();
    if (column)
        orders.push_back({.number = no_key, .name = list_columns(view())[*column].title});
    offer_keys(record, sort_object, orders);
    show_key(record, sort_object, orders, column ? no_key : view().key());
}

// While typed letters have no card, the message about them takes the place of the words for the
// selection.
void ListWindow::show_what()
{
    WMSetText(record, id("WHAT"),
        not_found.empty() ? view().how_selected() : "Nessuna scheda comincia con " + not_found);
}

void ListWindow::count()
{
    // Taken before refresh(), since row numbers shift with the archive: when two cards before the
    // fifth row go, its card is found again in row 3. If the card itself is gone the number stays,
    // and has_current() tells whether it still lies within the list.
    const std::int32_t current = view().record_id(list->row);
    view().refresh();
    if (const int row = view().row_of(current))
        list->row = row;
    follow();
}

void ListWindow::follow()
{
    if (const ListHandle rows = object_list(record, rows_object))
        LBStay(*rows, [this] { show(); });
}

// The rows of tables are found by typing.
std::uint32_t ListWindow::buttons()
{
    // Rights, the kind of archive and the current row decide together. Fixed cards leave only the
    // open button, apart from the print button of a table. key() tests the same bits, so the
    // delete key can do no more than its button.
    const auto may = [this](int needed) { return get_permission(archive.code, needed); };
    const bool fixed = archive.has_fixed_cards();
    const bool prints = table_print && view().rows() > 0;  // tables have that button in place of Trova
    return button_bit(new_button, !fixed && may(right::create))
        | button_bit(open_button, has_current() && may(right::open))
        | button_bit(remove_button, !fixed && has_current() && may(right::remove))
        | button_bit(find_button, archive.is_table() ? prints : !fixed)
        | button_bit(all_button, !fixed && !archive.is_table() && view().shows_selection());
}

std::uint32_t ListWindow::own_buttons()
{
    // The first button has the lowest bit, and the bit moves on also past a button that isn't
    // possible. With three buttons of which the second refuses, the result is 1 + 4 = 5. A button
    // without a test of its own needs just a card that can be read.
    std::uint32_t possible = 0;
    std::uint32_t bit = 1;
    for (const ListButton& button : view().logic.buttons) {
        const ConstBytes current = view().record(list->row);
        if (!current.empty() && (!button.possible || button.possible(current)))
            possible |= bit;
        bit <<= 1;
    }
    return possible;
}

void ListWindow::idle()
{
    // Counting comes first, as the buttons and the label below depend on the current row.
    if (view().outdated())
        count();
    WMEnableButtons(record, buttons_object, buttons());
    WMEnableButtons(record, own_buttons_object, own_buttons());
    const bool brings_back = restores(view().record_id(list->row));
    WMSetButton(record, buttons_object, remove_button, brings_back ? "Ripri&stina" : "&Elimina",
        brings_back ? forms::ButtonLook::plain : forms::ButtonLook::danger);
}

// A list follows its own card, if that is open. One that is sorted by its values waits until it comes
// forward.
void ListWindow::follow_behind()
{
    if (view().outdated() && !view().sorted_column() && !open_card_window(archive))
        count();
}

// No row is passed, so list->row must stand on the wanted card before the call, as chosen() takes
// care of. Only show_row needs a card that can be read; a new one can be made in an empty list
// too.
void ListWindow::open_card(MBMessage what, int needed_right)
{
    if (!permitted_on_member(archive.definition->card_member, needed_right))
        return;
    if (what == MBMessage::show_row && !can_be_read(view(), list->row))
        return;
    open_form(archive);
    MBExec(archive.definition->card_member, what);
}

// Other windows may have deleted what needs the card.
void ListWindow::came_forward()
{
    // The pair of zeros differs from that of the next card asked about, so is_needed() asks again
    // even if the archive's own counter hasn't moved.
    asked_about = {};
}

// The database looks through many archives: it is asked once, not at every turn.
bool ListWindow::is_needed(std::int32_t card)
{
    const std::pair now {card, archive.rereads};
    // exchange() stores the new pair and returns the former one. Card 12 at counter 3 is asked
    // about once, however often idle() comes by; another card or counter 4 asks again.
    if (std::exchange(asked_about, now) != now)
        others_need_card = others_need(archive, card);
    return others_need_card;
}

// What is deleted already and can't go yet: deleting it once more would change nothing.
bool ListWindow::restores(std::int32_t current)
{
    // The tests run from cheap to dear: the database is asked only for a greyed card, and not
    // while Command is held, which offers to restore it in any case.
    const ConstBytes shown = view().record(list->row);
    return !shown.empty() && is_marked(shown, database::Mark::greyed)
        && (platform::held_modifiers() & platform::modifier::command || is_needed(current));
}

// What is typed there would go with the card.
static bool leaves_changes(const archinfo& archive, std::int32_t current)
{
    // True lets the removal go on: no card window is open, it isn't being edited, or it shows
    // another card. Only changes to this very card lead to may_leave(), and a refusal there stops
    // the removal.
    CardWindow* const card = open_card_window(archive);
    if (!card || card->card.state() != CardState::editing || card->card.id() != current)
        return true;
    if (!card->may_leave())
        return false;
    card->show_record(current);
    return true;
}

void ListWindow::remove()
{
    // The id is fixed before the checks, which may put a question; everything below works on this
    // card.
    const std::int32_t current = view().record_id(list->row);
    const bool restored = restores(current);  // by the keys held now, not after a question
    // The question about unsaved changes comes last, so nobody is asked about a card that may not
    // or can't be removed.
    if (!permitted_on_member(archive.definition->card_member, right::remove)
        || !can_be_read(view(), list->row) || !leaves_changes(archive, current))
        return;
    if (!(restored ? DBXUnDeleteFiles(archive, current) : DBXDeleteFiles(archive, current)).ok())
        return;
    // A restored card stays in the selection; a deleted one leaves it before the view counts anew.
    if (!restored)
        view().remove(current);
    view().refresh();
    // The row number stays, so the card after a removed one moves up and becomes current. At the
    // end it steps back: row 10 of 10 becomes 9, and the only row becomes 0.
    list->row = std::min(list->row, view().rows());
    show();
    // A card window that is open goes on to the card that is current now.
    if (MBMemberPtr(archive.definition->card_member)->window)
        MBExec(archive.definition->card_member, MBMessage::show_row);
}

void ListWindow::button(int number)
{
    switch (number) {
    case new_button:
        open_card(MBMessage::show_new, right::create);
        break;
    case open_button:
        open_card(MBMessage::show_row, right::open);
        break;
    case remove_button:
        remove();
        break;
    case find_button:
        archive.is_table() ? table_print(archive, view().key()) : open_find(archive);
        break;
    case all_button:
        // By way of sort(), so that the current card is found again among all the others.
        sort([](ListView& shown) { shown.select_all(); });
        break;
    default:
        break;
    }
}

// What the button does may close the window.
void ListWindow::own_button(int number)
{
    // The bytes are copied, because record() only lends them from the view, and the view may go
    // with the window while pressed() still needs them.
    const ConstBytes shown = view().record(list->row);
    const std::vector<std::byte> current(shown.begin(), shown.end());
    if (current.empty())
        return;
    // Raised before the call, since this object may be gone after it. The new value also makes
    // is_needed() ask again.
    ++archive.rereads;
    // Buttons count from 1, the vector from 0.
    view().logic.buttons[static_cast<std::size_t>(number) - 1].pressed(current);
}

// Used once, a row only brings an open card window along, and silently does nothing without the
// right or the bytes. Opened, it goes through open_card(), which reports what stands in the way.
// The row is set first because both ways start from it.
void ListWindow::chosen(int row, bool opens)
{
    list->row = row;
    if (opens)
        open_card(MBMessage::show_row, right::open);
    else if (MBMemberPtr(archive.definition->card_member)->window && get_permission(archive.code, right::open)
        && !view().record(row).empty())
        MBExec(archive.definition->card_member, MBMessage::show_row);
}

// `by` gets the view and may change its order or its selection. The id is noted before and looked
// up after: a card in row 40 may be in row 3 by another key. Unlike in count(), a card that the
// list no longer shows leaves row 0, so none is current.
template <class Sort> void ListWindow::sort(Sort by)
{
    not_found.clear();
    const std::int32_t current = view().record_id(list->row);
    by(view());
    list->row = view().row_of(current);
    show();
}

void ListWindow::sort_by(int key)
{
    sort([key](ListView& shown) { shown.sort_shown_by(key); });
    WM_Focus(window, record, rows_object);  // letters find a row by the new key
}

// A click sorts, another one turns the order round.
void ListWindow::title_clicked(int column)
{
    const auto place = static_cast<std::size_t>(column);
    // Settled before the sort, which changes the mark that this reads. Columns count from 0 here,
    // unlike rows and buttons.
    const bool again = list_columns(view())[place].sorted;
    sort([=](ListView& shown) { again ? shown.turn() : shown.sort_by_column(place); });
    WM_Focus(window, record, rows_object);  // letters find a row by the new order
}

// Letters that find nothing leave the current row where it was; not_found alone then tells that
// this row isn't the one meant.
void ListWindow::find_typed(const std::string& letters)
{
    if (const int row = view().row_from(letters)) {
        not_found.clear();
        list->row = row;
    } else {
        not_found = letters;
        if (letters.size() >= least_within_names)  // else the next one may find a name that they are within
            platform::beep();
    }
    typed_last = true;
    show();
}

static bool chooses_row(platform::Key key)
{
    using enum platform::Key;
    return key == up || key == down || key == page_up || key == page_down || key == home || key == end;
}

// True means that the key is done with; false leaves it to the list. The shifted arrows have to
// come before the test of chooses_row(), which would take them too.
bool ListWindow::key(const platform::Event& event)
{
    const bool shifted = event.modifiers & platform::modifier::shift;
    // Only asks for the window to be closed; this object is still needed to return.
    if (event.key == platform::Key::escape) {
        set_close_request(record, -1);
        return true;
    }
    if (shifted && (event.key == platform::Key::up || event.key == platform::Key::down)) {
        not_found.clear();
        // In an empty list both ends are 0.
        list->row = event.key == platform::Key::up ? std::min(1, view().rows()) : view().rows();
        show();
        return true;
    }
    // The first such key after a failed search only clears the message and keeps the row; the next
    // one moves.
    if (chooses_row(event.key) && !not_found.empty()) {  // the one that was chosen already
        not_found.clear();
        show_what();
        return true;
    }
    if (event.key == platform::Key::backspace && !not_found.empty()) {
        not_found.clear();
        show_what();
        return false;  // the list takes back the last letter
    }
    // While a message about typed letters stands, the delete key does nothing here, as the current
    // row isn't what was typed.
    if (event.key == platform::Key::remove && not_found.empty() && buttons() & button_bit(remove_button)) {
        remove();
        return true;
    }
    return false;
}

// Which of its objects was used: the button, row or entry, and whether a row was opened.
bool ListWindow::used(Code object, int number, bool twice)
{
    if (object == rows_object && twice && !not_found.empty()) {  // the row isn't what was typed
        platform::beep();
        return true;
    }
    // A use that follows typing directly keeps the message, and takes the flag with it; the next
    // one clears it.
    if (!std::exchange(typed_last, false))
        not_found.clear();
    // Before the action, because a button may close the window and end this object. For the same
    // reason nothing below touches a member after the action.
    show_what();
    if (object == buttons_object)
        button(number);
    else if (object == own_buttons_object)
        own_button(number);
    else if (object == rows_object)
        chosen(number, twice);
    else if (object == sort_object && number >= 1 && static_cast<std::size_t>(number) <= keys.size())
        sort_by(keys[static_cast<std::size_t>(number) - 1].number);
    else
        return false;
    return true;
}

// As from the card's own window.
void ListWindow::duplicate()
{
    // Opening may fail or leave another card in the window, so the copy is made only if the window
    // shows the id noted here. The id 0 stands for a row that can't be read.
    const std::int32_t current = view().record_id(list->row);
    open_card(MBMessage::show_row, right::open);
    if (CardWindow* card = open_card_window(archive); card && current && card->card.id() == current)
        card->duplicate();
}

void ListWindow::copy()
{
    // The first column only. A row without cells leaves the clipboard as it was.
    if (const ListRow row = view().cells(list->row); !row.cells.empty())
        platform::set_clipboard_text(row.cells[0]);
}

}

static ListWindow* open_list(const archinfo& archive)
{
    // Looked up with find(), as [] would leave an empty entry for a list that isn't open.
    const auto found = list_windows.find(archive.definition->list_member);
    return found == list_windows.end() ? nullptr : found->second.get();
}

void show_list(const archinfo& archive)
{
    if (ListWindow* open = open_list(archive))
        open->show();
}

void follow_list(const archinfo& archive)
{
    if (ListWindow* open = open_list(archive))
        open->follow();
}

void follow_lists_behind(const Window* front)
{
    // The front window is left out: a list there counts in its own idle().
    for (const auto& [member, list] : list_windows)
        if (list && MBMemberPtr(member)->window != front)
            list->follow_behind();
}

void show_columns(const archinfo& archive, const std::vector<IndexColumn>& former)
{
    if (ListWindow* open = open_list(archive))
        open->columns_changed(former);
}

int fair_list_width(const archinfo& archive)
{
    const ListWindow* open = open_list(archive);
    return open ? open->fair_width() : 0;
}

void open_list_window(const archinfo& archive)
{
    const int member = archive.definition->list_member;
    // The layout goes along only while the member has no window; for an open one it is 0.
    MBOpenWindow(member, MBMemberPtr(member)->window ? 0 : archive.definition->list_window);
}

// Answers 0 for a member without an archive and for messages that come before the layout opens or
// after the window closed. The copy, duplicate, key and action cases tell by their result whether
// something was done.
std::int32_t IndexWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    const int member = static_cast<int>(record_owner(record));
    archinfo* archive = archive_of_member(member);
    if (!archive)
        return 0;
    if (message == WMMessage::open_layout) {
        list_windows[member] = std::make_unique<ListWindow>(*archive, window, record);
        return 0;
    }
    const auto found = list_windows.find(member);
    if (found == list_windows.end())
        return 0;
    // A reference into the map: after the erase below it is dangling, so that case returns at
    // once.
    ListWindow& list = *found->second;
    switch (message) {
    case WMMessage::set:
        // Only the message for object 0 means the window itself.
        if (object == 0)
            list.opened();
        return 0;
    case WMMessage::closed:
        list_windows.erase(found);
        return 0;
    case WMMessage::activate:
        if (data)
            list.came_forward();
        return 0;
    case WMMessage::idle:
        list.idle();
        follow_others_behind(window);
        return 0;
    case WMMessage::key:
    case WMMessage::auto_key:
        // What data holds depends on the message: the address of an event here, the number of the
        // button, row or entry for an action.
        return list.key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::copy:
        list.copy();
        return 1;
    case WMMessage::duplicate:
        list.duplicate();
        return 1;
    case WMMessage::action:
        return list.used(object, static_cast<int>(data), parameter != 0);
    default:
        return 0;
    }
}

// Tables have the same window with fewer buttons and a smaller tool row.
std::int32_t TabixWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    // What is different for tables is decided by archive.is_table() in ListWindow.
    return IndexWProc(window, record, object, message, parameter, data);
}

}
