/*
 * A lookup window offers the records of one or more lists; the chosen one's code goes into the
 * form field that asked, or its card opens when no form did. open_lookup keeps the request in
 * `wanted` and opens a dialog, whose messages reach HtabWProc. That builds a LookupWindow for the
 * list at `shown`, starts it on the set message, hands it keys, buttons and idle time, and drops
 * both object and request on closing. A new card can be made instead: the asking form then waits
 * in waiting_for_new until follow_new_card brings the code. Work that must outlast the window goes
 * through when_idle with copies of what it needs.
 */
#include "norvo/cards/lookup_window.h"

#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/code_names.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/procedures.h"
#include "norvo/cards/search_panel.h"
#include "norvo/session/buttons.h"
#include "norvo/session/columns.h"
#include "norvo/session/connection.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace norvo {

// A single table has a window of its own; everything else, also several lists at once, uses the
// archive window. The same code serves both.
static constexpr int table_member = 184;
static constexpr int table_window = 1005;
static constexpr int archive_member = 185;
static constexpr int archive_window = 1006;
static constexpr Code rows_object = id("LIST");
static constexpr Code buttons_object = id("buts");
static constexpr Code sort_object = id("SORT");

// The list's logic names the archive, so several lists can share one. Callers that choose lists
// drop those for which this is null; after that it is dereferenced unchecked.
const archinfo* archive_of_list(Code list)
{
    return getnamedarchinfo(list_logic(list).archive);
}

// The one request at a time: set before the dialog opens, read by LookupWindow as long as it
// stands, emptied when it closes.
static Wanted wanted;
static std::size_t shown = 0;  // of its lists

// Of forms that wait behind a card for its code, by its archive. Each such card stands before the one that
// asked for it.
static std::map<Code, FMDesc*> waiting_for_new;

bool follow_new_card(Code archive, const std::string& code)
{
    // Taken out before the field is tried, so a form is answered once at most, even if it refuses
    // the code.
    const auto waiting = waiting_for_new.extract(archive);
    if (!waiting || !FMStringToField(*waiting.mapped(), from_utf8(code)).ok())
        return false;
    code_was_chosen();
    return true;
}

bool is_awaited(Code archive)
{
    return waiting_for_new.contains(archive);
}

void forget_new_card(Code archive)
{
    // The map holds bare pointers and owns no form: an entry must be gone before its form is, or
    // follow_new_card would write into a dead one.
    waiting_for_new.erase(archive);
}

void open_lookup(Wanted next)
{
    // Before open_dialog, since the window procedure picks its list from `wanted` as soon as the
    // layout opens.
    wanted = std::move(next);
    shown = 0;
    if (wanted.lists.size() == 1 && archive_of_list(wanted.lists[0])->is_table())
        open_dialog(table_member, table_window);
    else
        open_dialog(archive_member, archive_window);
}

// Tables are read by description, but VAT settlements and declarations have none.
static int first_key(const archinfo& archive)
{
    const bool has_description
        = archive.is_table() && archive.code != id("TBLQ") && archive.code != id("TBDP");
    return has_description ? 2 : 1;
}

namespace {

// Shows one list of the request; the next archive gets a new object in the same window. Rows count
// from 1, and `row` 0 means that none is chosen.
class LookupWindow {
public:
    // These are the numbers by which the action message reports the buttons, so they have to agree
    // with the layout.
    enum Button { choose_row = 1, close, create_card, search, next_archive };

    LookupWindow(Code list, Window* window, WMRecord* record);

    void opened();
    // Tells whether a row is current, not whether any are shown: an archive opened without a text
    // may show rows while `row` is still 0.
    bool has_rows() const { return row > 0; }
    void idle();
    void find();
    void choose();
    void create();
    bool copy();
    bool key(const platform::Event& event);
    bool used(Code object, int number, bool twice);
    std::string typed() const { return panel.typed(); }

private:
    void show();
    void show_title(const std::string& not_found = {});
    void set_source();
    void start_at(int first);
    void start_at_value();
    void show_everything();
    void keep_suitable();
    bool can_create() const;
    std::vector<RecordSpec> find_in_whole_table();

    const Code list;
    const archinfo& archive;
    // Members are initialised in this order: this one reads `archive`, and `panel` is given the
    // logic inside `view`, so neither may move up.
    const bool table = wanted.lists.size() == 1 && archive.is_table();  // which of the two windows it is
    Window* window;
    WMRecord* record;
    ListView view;
    SearchPanel panel;
    // Filled only when the list has an `offered` function and a form asks; searches are then
    // narrowed to these.
    std::vector<RecordSpec> offered;
    int row = 0;
    std::int32_t unanswered = 0;  // why the last search may have missed something
};

// The first column that is wider than a code says what a row is: people choose by it.
void widen_name(std::vector<ListColumn>& columns)
{
    // Columns of 8, 30 and 40 characters become 8, 60 and 40: only the first wide one grows, and
    // those marked `right` are passed over.
    constexpr int wide = 20;  // characters
    const auto name = std::ranges::find_if(
        columns, [](const ListColumn& column) { return !column.right && column.width >= wide; });
    if (name != columns.end())
        name->width *= 2;
}

// Exists from the opening of the layout until the window has closed; messages outside that time
// are ignored.
std::unique_ptr<LookupWindow> lookup;

LookupWindow::LookupWindow(Code list, Window* window, WMRecord* record)
    : list(list)
    , archive(*archive_of_list(list))
    , window(window)
    , record(record)
    , view(archive, first_key(archive), list)
    , panel(archive, view.logic, window, record)
{
    show_title();
    if (view.logic.offered && wanted.form)
        offered = view.logic.offered();
    panel.install();
    set_source();
}

// As far as it is soon known what suits. Who only has a mouse begins with the first cards.
void LookupWindow::show_everything()
{
    constexpr int soon_read = 200;  // records
    if (!view.logic.codes_begin.empty())
        return view.show_codes(view.logic.codes_begin);
    // Testing what suits reads every record. With such a test, an archive of 201 records that is
    // no table therefore starts with `offered`, which is empty if nothing is offered; one of 200
    // is read through.
    if (view.logic.offered || (view.logic.suits && !archive.is_table() && view.records() > soon_read))
        view.select(offered);
    else
        view.select_all();
    keep_suitable();
}

void LookupWindow::keep_suitable()
{
    if (!view.logic.suits)
        return;
    // Gathered apart and selected at the end, because select replaces the very rows that the loop
    // reads by number. Records that can't be read are left out.
    std::vector<RecordSpec> suitable;
    for (int each = 1; each <= view.rows(); ++each)
        if (const ConstBytes found = view.record(each); !found.empty() && view.logic.suits(found))
            suitable.push_back({view.record_id(each), each});
    view.select(std::move(suitable));
}

void LookupWindow::set_source()
{
    // Built anew after each change of rows or order, since the sort marks and the words for an
    // empty list depend on both.
    ListSource source;
    source.columns = list_columns(view);
    widen_name(source.columns);
    // This and the next callback hold `this`, so the source must not be used once the object is
    // gone; see show_wanted.
    source.row = [this](int n) { return view.cells(n); };
    source.letters_typed = [this](const std::string& letters) {
        row = view.row_from(letters);
        if (!row && letters.size() >= least_within_names)
            platform::beep();  // and Return takes no other card
        show();
        show_title(row ? std::string() : letters);
    };
    // Reads from right to left: a column stays sorted only if it was and the rows are no
    // selection, and only such a column can be sorted by.
    for (ListColumn& column : source.columns)
        column.sortable = column.sorted = column.sorted && !view.shows_selection();
    source.empty = panel.nothing_found();
    if (!panel.typed().empty() && can_create())
        source.empty += ". Nuovo ne crea una";
    // A failed search has the last word and also removes the hint about creating: what wasn't
    // found may exist all the same.
    if (unanswered)
        source.empty = search_failed(unanswered);
    else if (panel.typed().empty() && (view.logic.offered || archive.is_table() || view.records() == 0))
        source.empty = view.logic.none_offered.empty() ? "Nessuna voce" : view.logic.none_offered;
    WMSetField(record, rows_object, source);
}

// The list's own words stand where rows are, and there are some.
void LookupWindow::show_title(const std::string& not_found)
{
    const Code choose = archive.is_table() ? id("TITI") : id("TILI");
    window->set_title((wanted.form ? MGetString(choose) : "Trova – ") + std::string(archive.definition->name)
        + (not_found.empty() ? "" : " · nessuna voce comincia con “" + not_found + "”"));
}

void LookupWindow::show()
{
    WMSetValue(record, rows_object, view.rows());
    WMSelectRow(record, rows_object, row);
}

void LookupWindow::opened()
{
    offer_keys(record, sort_object, panel.names());
    show_key(record, sort_object, panel.names(), view.key());
    panel.opened();
    if (!wanted.typed.empty())
        return start_at_value();
    show_everything();
    if (table || view.logic.offered)
        return start_at(1);
    set_source();
    show();  // nothing is chosen yet: Return searches what is typed, Down goes to the rows
}

// Where there are rows, Return takes one and letters search.
void LookupWindow::start_at(int first)
{
    // With no rows this gives 0, whatever was asked for, and the focus stays where it was.
    row = std::min(first, view.rows());
    show_title();
    set_source();
    show();
    if (row)
        WM_Focus(window, record, rows_object);
}

// At the row that the field names, among the others; else at what its text finds.
void LookupWindow::start_at_value()
{
    if (wanted.as_name) {
        // meaning_of has already searched and passes on what it found. It is taken out, so whoever
        // comes back to this list later causes a new search.
        auto known = wanted.called.extract(list);
        CalledSo found = known ? std::move(known.mapped()) : find_called(archive, view.logic, wanted.typed);
        panel.show_found_by(found.key);
        panel.type(wanted.typed);
        view.select(std::move(found.cards));
        return start_at(1);
    }
    const auto named = find_record(archive, 1, wanted.typed);
    if (named || table || view.logic.offered)
        show_everything();
    // Where the list writes a value of its own, or offers only some cards, the code in key 1
    // doesn't tell which row is meant.
    if (named && !view.logic.offered && !view.logic.value) {
        // 0 when the named card isn't among the rows, for instance because it doesn't suit; the
        // text then decides below.
        if (const int its_row = view.row_of_code(*named))
            return start_at(its_row);
    }
    if (table || view.logic.offered)
        return start_at(std::max(1, view.row_from(wanted.typed)));
    panel.type(wanted.typed);
    find();
}

bool LookupWindow::can_create() const
{
    // Decides both on the button and on the hint in an empty list. A list that offers only certain
    // cards allows new ones only in the table window.
    return !archive.has_fixed_cards() && (table || !view.logic.offered)
        && get_permission(archive.code, right::create);
}

void LookupWindow::idle()
{
    if (panel.text_left())
        find();
    WMEnableButtons(record, buttons_object,
        button_bit(close) | button_bit(search) | button_bit(choose_row, row > 0)
            | button_bit(create_card, can_create()) | button_bit(next_archive, wanted.lists.size() > 1));
}

// By the key that sorts it, else by code.
std::vector<RecordSpec> LookupWindow::find_in_whole_table()
{
    auto found = find_records(archive, view.key(), panel.typed(), KeySearch::from_start);
    if (found.empty())
        found = find_records(archive, 1, panel.typed(), KeySearch::from_start);
    if (found.empty())
        platform::beep();
    return found;
}

void LookupWindow::find()
{
    if (WMGetWindow(window, record) > 0)
        return;
    // The answer is dropped: the search is being made now, whereas idle() and key() start one when
    // it is true.
    panel.text_left();
    unanswered = 0;
    // An emptied text brings back the rows of the beginning, but now with the first one chosen.
    if (panel.typed().empty()) {
        show_everything();
        return start_at(1);
    }
    std::vector<RecordSpec> found;
    bool all_suit = false;
    unanswered = ask_server([&] {
        found = table ? find_in_whole_table() : panel.find();
        // Before anything is selected, so that a search can't bring in cards outside the offer.
        if (view.logic.offered)
            keep_common(found, offered);
        all_suit = keep_by_code(archive, view.logic, found);
        return 0;
    });
    view.select(std::move(found));
    // When the codes alone couldn't settle what suits, the records are read. That needs them in
    // the view, hence after select.
    if (!all_suit)
        keep_suitable();
    start_at(1);
    if (!row)
        panel.accept();
}

}

std::string value_in_field(const archinfo& archive, const ListLogic& list, ConstBytes chosen)
{
    // The list's own rule goes first. Otherwise a text key is written without its trailing
    // padding, and a numeric key as its digits, unless the archive keeps a code in its second
    // column, which then stands for the number.
    if (list.value)
        return from_utf8(list.value(chosen));
    if (is_text_key(archive, 1) || archive.columns.empty())
        return std::string(trim_end(key_of(archive, 1, chosen)));
    const bool has_code_after_number = getNumSenzaOpzioni(archive.code) == 2 && archive.columns.size() > 1;
    if (has_code_after_number)
        return from_utf8(column_text(chosen, archive.columns[1]));
    const std::string number = key_of(archive, 1, chosen);
    return integer_text(static_cast<int>(number.size()), number.data());
}

namespace {

// With the field's own key the caret goes on, as after a code that was typed.
void LookupWindow::choose()
{
    // The window stays open, so that another row can be taken.
    if (!can_be_read(view, row))
        return;
    if (!wanted.form) {
        // Copied, because this object and `wanted` may be gone when the idle call runs; `archive`
        // refers to the archive itself, not to the member here.
        const RecordSpec found {view.record_id(row), row};
        when_idle(
            [&archive = archive, key = view.key(), found] { open_form_from_recspec(archive, key, found); });
    } else if (FMStringToField(*wanted.form, value_in_field(archive, view.logic, view.record(row))).ok()) {
        code_was_chosen();
        // Sent later, since this window is still in front; the key is copied because closing
        // empties `wanted`.
        if (wanted.then)
            when_idle([key = *wanted.then] {
                WProcCall(nullptr, WProcMessage::key, 0, reinterpret_cast<std::intptr_t>(&key));
            });
    } else {
        platform::beep();
    }
    set_close_request(record, 1);
}

bool LookupWindow::copy()
{
    const ListRow current = view.cells(row);
    if (!current.cells.empty())
        platform::set_clipboard_text(current.cells[0]);
    return !current.cells.empty();
}

// Before the form that waits for its code, and alone. An archive has one window for its cards: there the new
// card takes the place of the one that asks, and nobody waits.
static bool open_card_for(FMDesc* waiting, const archinfo& archive)
{
    const int member = archive.definition->card_member;
    const bool asks_itself = !question_waits() && MBMemberPtr(member)->window == TopDocument();
    if (!waiting || asks_itself)
        return open_list_and_form(archive);
    // In this order: an open card window of the archive is asked to close, and if it refuses, with
    // other than 0, no new card opens. While a question waits it isn't asked.
    if ((!question_waits() && MBExec(member, MBMessage::close) != 0) || !open_form_in_front(archive))
        return false;
    // Only once the card stands, so that a failed opening leaves no form waiting.
    waiting_for_new[archive.code] = waiting;
    return true;
}

// Where suppliers are looked for, a supplier is wanted.
static void begin_code(CardLogic& card, const std::string& beginning)
{
    const Field key = key_field(*card.archive);
    // Only a proposed code of another kind is replaced: with the beginning "F", a proposed "C012"
    // becomes "F", while "F012" and a blank code stay.
    if (card.blank(key) || card.text(key).starts_with(beginning))
        return;
    card.set_text(key, beginning);
    card.typed(key);
}

// As if a person had typed again what he looked for in vain: the code where none is proposed, else the name.
static void type_sought(CardWindow& made, const std::string& text)
{
    const CardLogic& card = *made.card.logic;
    const Field code = key_field(*card.archive);
    const Field* const name = name_field(*card.archive);
    // With a blank code of 8 characters, "ROSSI" goes into the code and "ROSSI SRL", which has a
    // space, into the name. With a code already there both go into the name, if that is blank.
    const bool is_code = card.blank(code) && text.size() <= code.length && text.find(' ') == text.npos;
    if (!is_code && (!name || !card.blank(*name)))
        return;
    // Moves the caret first, as the text goes to the form that has an active field.
    made.go_to(is_code ? code : *name);
    made.card.forms().each_form([&](FMDesc& form) {
        if (FMActiveField(form) > 0)
            ignore(FMStringToField(form, from_utf8(text)), "he types it himself");
    });
}

void LookupWindow::create()
{
    // A text that did find rows isn't what the new card is to be called, so it isn't passed on.
    const std::string searched = view.rows() == 0 ? panel.typed() : "";
    // When both differ only in what folded() evens out, the spelling from the field is kept.
    const std::string sought = folded(searched) == folded(wanted.name) ? wanted.name : searched;
    set_close_request(record, 1);
    if (!permitted_on_member(archive.definition->card_member, right::create))
        return;
    // Who isn't there yet is of the kind that the field awaits first, though others are called so.
    const Code first = wanted.lists.front();
    const bool is_awaited = wanted.as_name && archive_of_list(first) == &archive;
    const std::string beginning = is_awaited ? list_logic(first).codes_begin : view.logic.codes_begin;
    when_idle([&archive = archive, form = wanted.form, beginning, sought] {
        if (!open_card_for(form, archive))
            return;
        // The order matters: the new card may propose a code, begin_code corrects it, and
        // type_sought then looks whether the code is still blank.
        MBExec(archive.definition->card_member, MBMessage::show_new);
        CardWindow* const made = open_card_window(archive);
        if (made && !beginning.empty())
            begin_code(*made->card.logic, beginning);
        if (made && !sought.empty())
            type_sought(*made, sought);
    });
}

// From the text to the rows, which are then those that it finds.
bool LookupWindow::key(const platform::Event& event)
{
    if (event.key != platform::Key::down || !panel.has_caret() || WMGetWindow(window, record) > 0)
        return false;
    if (panel.text_left()) {
        find();
        return true;
    }
    // Goes back to the current row, or to the first if none was chosen.
    start_at(std::max(row, 1));
    if (!row)
        panel.accept();
    return true;
}

bool LookupWindow::used(Code object, int number, bool twice)
{
    if (object == rows_object) {
        row = number;
        if (row)
            show_title();
        if (twice)
            choose();
    } else if (object == sort_object) {
        // Sorting renumbers the rows, so the chosen record is remembered by its id and looked up
        // again afterwards.
        const std::int32_t current = view.record_id(row);
        // The choice counts from 1, the names from 0.
        view.sort_shown_by(panel.names()[static_cast<std::size_t>(number) - 1].number);
        row = view.row_of(current);
        set_source();
        show();
    } else if (object != buttons_object) {
        return panel.used(object, number);
    } else if (number == choose_row) {
        choose();
    } else if (number == close) {
        set_close_request(record, -1);
    } else if (number == search) {
        find();
    } else if (number == create_card) {
        create();
    }
    return true;
}

}

static void show_wanted(Window* window, WMRecord* record)
{
    // The new object is complete before the assignment destroys the old one: its constructor has
    // by then replaced the source whose callbacks point to the old one.
    lookup = std::make_unique<LookupWindow>(wanted.lists[shown], window, record);
}

static void show_next(Window* window, WMRecord* record)
{
    shown = (shown + 1) % wanted.lists.size();
    show_wanted(window, record);
    lookup->opened();
}

// It begins with the first archive that has what was typed, or else with the first.
static void begin(Window* window, WMRecord* record)
{
    lookup->opened();
    // As many steps as there are lists: with two and nothing found, it shows the second, then the
    // first again, and stops there.
    std::size_t looks = wanted.typed.empty() || wanted.lists.size() == 1 ? 0 : wanted.lists.size();
    for (; looks > 0 && !lookup->has_rows(); --looks)
        show_next(window, record);
}

std::int32_t HtabWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    // Without lists no object is made, and all later messages fall through the check below.
    if (message == WMMessage::open_layout && !wanted.lists.empty()) {
        show_wanted(window, record);
        return 0;
    }
    if (!lookup)
        return 0;
    switch (message) {
    case WMMessage::set:
        if (object == 0)
            begin(window, record);
        return 0;
    case WMMessage::idle:
        lookup->idle();
        return 0;
    case WMMessage::copy:
        return lookup->copy();
    case WMMessage::key:
        return lookup->key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::closed:
        lookup.reset();
        wanted = {};
        return 0;
    case WMMessage::action:
        // Handled here and not in used(), because show_next destroys the object whose method would
        // still be running.
        if (object == buttons_object && data == LookupWindow::next_archive) {
            // The text goes along to the next list. If it was changed, the cards found for the
            // former text are dropped, so that start_at_value searches again.
            if (std::exchange(wanted.typed, lookup->typed())
                != lookup->typed())  // it is looked for there at once
                wanted.called.clear();
            show_next(window, record);
            return 1;
        }
        return lookup->used(object, static_cast<int>(data), parameter != 0);
    default:
        return 0;
    }
}

std::int32_t HdbxWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    // Nothing differs by window here: LookupWindow tells from the request which of the two it is.
    return HtabWProc(window, record, object, message, parameter, data);
}

}
