/*
 * Keeps the rows that an archive's list shows at one moment in a window of their own.
 * open_copy_list takes the list's records, key, columns and direction into a CopyList, which is
 * stored in copies under the new member. CopyWProc then finds it by the owner of the window's
 * record, feeds the list object from it, and drops it when the window is closed.
 */
#include "norvo/cards/copy_list.h"

#include "kt4/forms/list_order.h"
#include "kt4/windows/member_calls.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/opening.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/waiting.h"

#include <map>

namespace norvo {

static constexpr int copy_window = 1093;
static constexpr Code rows_object = id("INDX");
static constexpr Code buttons_object = id("butt");

namespace {

struct CopyList {
    // view is made from the archive kept here and not from the caller's, so archive has to stay
    // declared before it.
    explicit CopyList(const archinfo& original)
        : archive(original)
        , view(archive)
    {
    }

    const archinfo archive;  // as it was: its columns may change
    ListView view;
    std::vector<ListColumn> titles;  // which say how the rows were sorted
    bool descending = false;
    int row = 1;
    // Set by typed letters and used up by the next action, which then leaves the title as the
    // letters made it.
    bool typed_last = false;
    bool missed = false;  // no row begins with the letters typed last
};

// It tells of letters that no card begins with.
void show_title(Window& window, CopyList& copy, const std::string& missed = {})
{
    copy.missed = !missed.empty();
    window.set_title("Copia - " + archive_title(copy.archive)
        + (copy.missed ? " · Nessuna scheda comincia con " + missed : ""));
}

std::map<int, std::unique_ptr<CopyList>> copies;  // by member

// Stopped, it has the rows read so far.
std::vector<RecordSpec> rows_of(ListView& view)
{
    std::vector<RecordSpec> rows;
    Open_Please_Wait(MGetString(id("WACP")), view.rows(), Waits::can_be_stopped);
    for (int row = 1; row <= view.rows() && !Get_Please_Wait_Status(); ++row) {
        rows.push_back({view.record_id(row), row});
        Adjust_Please_Wait(row);
    }
    Close_Please_Wait();
    return rows;
}

void open_card(CopyList& copy)
{
    // The archive is looked up anew by its code; where it isn't found, or the row can't be read,
    // nothing opens.
    const archinfo* archive = getnamedarchinfo(copy.archive.code);
    if (archive && can_be_read(copy.view, copy.row))
        open_form_from_recspec(*archive, copy.view.key(), {copy.view.record_id(copy.row), copy.row});
}

}

void open_copy_list(const archinfo& archive)
{
    constexpr int desk = 2;
    constexpr int opens_a_window = 2;
    const Result member = MBNewMember(desk, id("CPY0"), opens_a_window, member_flag::leaves_with_window);
    if (!member.ok()) {
        Kt2Err(member, id("CPY0"), archive.definition->name, 0);
        return;
    }
    ListView& list = shared_list(archive)->view;
    auto copy = std::make_unique<CopyList>(archive);
    copy->view.sort_by(list.key());
    copy->view.select(rows_of(list));
    copy->titles = list_columns(list);
    copy->descending = list.descending();
    // CopyWProc answers 0 for a member that it doesn't find here, so a window opened earlier would
    // get neither columns nor rows.
    copies[member] = std::move(copy);
    MBOpenWindow(member, copy_window);
}

std::int32_t CopyWProc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    const int member = static_cast<int>(record_owner(record));
    const auto found = copies.find(member);
    if (found == copies.end())
        return 0;
    CopyList& copy = *found->second;
    switch (message) {
    case WMMessage::open_layout: {
        ListSource source;
        source.columns = copy.titles;
        for (ListColumn& column : source.columns)
            column.sortable = column.sorted;
        source.row = [&copy](int row) {
            const InOwnCurrency as_always;
            return copy.view.cells(row);
        };
        source.letters_typed = [&copy, window, record](const std::string& letters) {
            // row_from gives 0 where no row fits: the title then names the letters, and the
            // selected row stays.
            const int found = copy.view.row_from(letters);
            show_title(*window, copy, found ? "" : letters);
            copy.typed_last = true;
            if (found)
                WMSelectRow(record, rows_object, copy.row = found);
            else
                platform::beep();
        };
        source.empty = copy.view.why_empty();
        WMSetField(record, rows_object, source);
        show_title(*window, copy);
        return 0;
    }
    case WMMessage::set:
        if (object == 0) {
            WMSetValue(record, rows_object, copy.view.rows());
            WMSelectRow(record, rows_object, copy.row);
            if (const ListHandle rows = object_list(record, rows_object))  // there is none before
                LBShowDescending(*rows, copy.descending);
            WM_Focus(window, record, rows_object);
        }
        return 0;
    case WMMessage::closed:
        copies.erase(found);
        return 0;
    case WMMessage::action: {
        // This is worked out before show_title, which clears missed. After letters that fit no
        // row, choosing a row with a parameter other than 0 thus opens nothing, while the title
        // goes back to normal unless the letters came just before.
        const bool opens_another = copy.missed && object == rows_object && parameter;
        if (!std::exchange(copy.typed_last, false))
            show_title(*window, copy);
        if (object == rows_object)
            copy.row = static_cast<int>(data);
        if (opens_another)  // the row isn't what was typed
            return 1;
        // Button 2 closes. Any other button opens the card, and so does a row with a parameter;
        // without one, an action on the rows only moves copy.row.
        if (object == buttons_object && data == 2)
            set_close_request(record, -1);
        else if (object == buttons_object || parameter)
            open_card(copy);
        return 1;
    }
    default:
        return 0;
    }
}

}
