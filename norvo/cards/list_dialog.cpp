/*
 * Runs a dialog around one list: it connects source() to the list object, fills it on opening, and
 * turns keys and clicks into toggles or a close request. A derived class supplies the rows, their
 * names and what a toggle does. The space bar and a double click change a row only when can_change
 * is set.
 */
#include "norvo/cards/list_dialog.h"

#include "kt4/base/text.h"
#include "kt4/windows/object_calls.h"

namespace norvo {

static constexpr Code buttons_object = id("butt");

void ListDialog::install()
{
    ListSource shown = source();
    // Set after source(), so it replaces whatever handler that gave.
    shown.letters_typed = [this](const std::string& letters) { find(letters); };
    WMSetField(record, list, shown);
}

void ListDialog::show_rows()
{
    WMSetValue(record, list, rows());
    WMSelectRow(record, list, rows());  // a row that is reached from below stands at the top
    WMSelectRow(record, list, first_row());
}

void ListDialog::opened()
{
    fill();
    show_rows();
    if (!can_change) {
        constexpr std::uint32_t cancel = 2;
        constexpr std::uint32_t fields = 16;
        WMEnableButtons(record, buttons_object, cancel | fields);
    }
    row_shown();
    WM_Focus(window, record, list);
}

void ListDialog::find(const std::string& letters)
{
    const std::string wanted = folded(from_utf8(letters));
    int found = 0;
    for (int row = 1; row <= rows(); ++row) {
        const std::string own = folded(from_utf8(name(row)));
        // An exact name wins over an earlier one that only begins so: with the rows Anna and Ann,
        // "ann" first finds row 1, then moves to row 2 and stops. Without an exact one the first
        // beginning stays.
        if (own == wanted || (!found && own.starts_with(wanted)))
            found = row;
        if (own == wanted)
            break;
    }
    if (!found)
        return;
    WMSelectRow(record, list, found);
    row_shown();
}

void ListDialog::chosen(int row)
{
    toggle(row);
    redraw();
}

void ListDialog::accept()
{
    set_close_request(record, 1);
}

bool ListDialog::key(const platform::Event& event)
{
    if (event.key == platform::Key::enter || event.key == platform::Key::keypad_enter)
        return WM_Focus(window, record, list);  // from what stands around it
    if (event.text != " " || !can_change || row() == 0)
        return Dialog::key(event);
    toggle(row());
    redraw();
    return true;
}

void ListDialog::pressed(Code object, int value, bool twice)
{
    if (object == list) {
        if (twice && can_change)
            chosen(value);
        row_shown();
    } else if (object == buttons_object && value <= 2) {
        set_close_request(record, value == 1 ? 1 : -1);
    } else {
        used(object, value);
    }
}

}
