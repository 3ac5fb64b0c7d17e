/*
 * Runs the windows that show a company's single records. RecordWProc finds the object for a window
 * and passes each message to hear, which turns it into paging, editing, saving or closing.
 * `values` views what the form holds now and `shown` is a copy from before any typing; comparing
 * them tells which fields to write. Editing begins with a lock and ends, by save or cancel, with
 * its release.
 */
#include "norvo/upkeep/record_window.h"

#include "database/network/watched.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_view.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/rules.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/session/panels.h"

#include <algorithm>
#include <map>

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code pages_object = id("TIPO");
static constexpr Code buttons_object = id("buts");
enum Button { save_button = 1, cancel_button, edit_button, print_button };

static std::map<int, std::shared_ptr<RecordWindow>> open_windows;  // by member

void RecordWindow::open(Code code, std::unique_ptr<RecordWindow> (*make)())
{
    const archinfo* archive = getnamedarchinfo(code);
    if (!archive || !permitted_from_id(code, right::open))
        return;
    const int member = archive->definition->card_member;
    // One object for each member: a second opening finds the first. It must be in the map before
    // the panel opens, or RecordWProc would answer its first messages with 0.
    if (!open_windows.contains(member)) {
        open_windows[member] = make();
        open_windows[member]->archive = archive;
    }
    open_wndpanel(member, archive->definition->card_window);
}

std::int32_t RecordWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    const auto found = open_windows.find(static_cast<int>(record_owner(record)));
    if (found == open_windows.end())
        return 0;
    // A shared pointer of its own: on closing, the map lets go of the object on the next lines,
    // and hear still has to run on it.
    const std::shared_ptr<RecordWindow> open = found->second;
    if (message == WMMessage::closed)
        open_windows.erase(found);
    open->record = record;
    if (window)
        open->window = window;
    return open->hear(object, message, data);
}

// ---- Showing

void RecordWindow::turn_to(int wanted)
{
    page = wanted;
    WM_Focus(nullptr, record, pages_object);
    // Pages count from 1 and their forms follow each other: page 3 is the first form's number plus
    // 2.
    WMSetField(record, form_object, WMFormId {archive->definition->forms.front() + page - 1});
    WMSetField(record, form_object, [this](FMDesc&, Code field, int phase, std::span<std::byte>) {
        if (phase <= 0)
            return 0;
        // The code must be known before the derived class checks the field; the first answer other
        // than 0 is passed on.
        return database::watched([&] {
            const std::int32_t unknown = check_code(form_definition(*form), *this, field);
            return unknown ? unknown : check(field);
        });
    });
    // Both belong to the form just set, so they are fetched again at each turn of a page, before
    // show_record uses them.
    form = object_form(record, form_object).get();
    values = FMKt2Image(*form);
    for (const Kt2DataItem& item : values.items)
        ignore(FMSetOpt(*form, item.id, forms::field_flag::always_call, true), "it is in the form");
    show_record();
}

void RecordWindow::show_record()
{
    std::span<std::byte> stored;
    if (!tell_failure(read(stored), MGetString(id("XFRE"))).ok())
        return;
    CopyKt2Image(LockCard(*archive, stored), values);
    page_shown();
    // Copied after page_shown, so that what the derived class fills in there doesn't count as a
    // change by the user.
    shown.assign(values.data.begin(), values.data.end());
    FMLock(*form, editing ? 0 : only_viewed);
    FMPrepareDisplay(*form);
    FMClearModified(*form);
    names.forget();
    show_buttons();
}

void RecordWindow::show_buttons()
{
    WMEnableButtons(record, buttons_object,
        button_bit(save_button, FMModified(*form)) | button_bit(cancel_button) | button_bit(print_button)
            | button_bit(edit_button, !editing));
    const std::string leave = MGetString(editing ? id("XFCA") : id("XFCL"));
    WMSetButtonTitle(record, buttons_object, cancel_button, leave.c_str());
}

// Amounts that are kept in both are shown and typed in the other currency, while the window is in front.
void RecordWindow::show_other_currency(bool other)
{
    // Returns early when nothing changes, so callers may ask for the own currency without looking
    // first.
    if (std::exchange(other_currency, other) == other)
        return;
    show_amounts(other ? AmountsIn::other_currency : AmountsIn::own_currency);
    FMRedraw(*form);
    window->set_title(
        std::string(archive->definition->name) + (other ? " – " + shown_currency_in_words() : ""));
}

// ---- Changing

bool RecordWindow::was_changed(FieldId field) const
{
    // `shown` has the same layout as the form's data, so a field's distance from the start there
    // finds its old bytes here. A field with no value in this form is empty and counts as
    // unchanged.
    const std::span<const std::byte> now = value(field);
    return !now.empty()
        && !std::equal(now.begin(), now.end(), shown.begin() + (now.data() - values.data.data()));
}

void RecordWindow::edit()
{
    // The lock comes before the record is shown again: the user then types over its present state,
    // not over what was on view earlier. `editing` is set in between because show_record locks the
    // form by it.
    if (!permitted_from_id(archive->code, right::modify)
        || !tell_failure(lock.take(archive->code, zrt_udp.company + 1, nullptr), {}).ok())
        return;
    editing = true;
    show_record();
    WM_Focus(nullptr, record, form_object);
}

void RecordWindow::save()
{
    if (WMGetWindow(nullptr, record) > 0 || !may_save())
        return void(WM_Focus(nullptr, record, form_object));
    // Back to the own currency before the fields are compared and copied, or amounts in the other
    // one would be stored.
    show_other_currency(false);
    std::span<std::byte> stored;
    Result result = read(stored);
    if (result.ok()) {
        // Goes through the fields of the whole record, but those of other pages have no value here
        // and keep what was just read.
        for (const Field& field : archive->definition->fields)
            if (was_changed(field))
                std::ranges::copy(value(field), stored.begin() + field.offset);
        result = write();
    }
    if (tell_failure(result, MGetString(id("XFWR"))).ok()) {
        editing = false;
        lock.release();
        show_record();
    } else {
        // After a failure the window stays in editing with its lock, so what was typed can be
        // saved again.
        ignore(read(stored), "the session's copy only had to lose what wasn't saved");
    }
    set_calculation_settings();
    WM_Focus(nullptr, record, form_object);
}

bool RecordWindow::may_leave()
{
    return !FMModified(*form) || may_drop_changes();
}

void RecordWindow::cancel()
{
    // While the record is only looked at, the same button closes the window.
    if (!editing)
        return set_close_request(record, 1);
    if (!may_leave())
        return;
    editing = false;
    lock.release();
    FMEndaccept(*form, -1);
    show_record();
    WM_Focus(nullptr, record, form_object);
}

void RecordWindow::pressed(Code object, int number)
{
    if (object == pages_object && number != page) {
        if (may_leave()) {
            FMEndaccept(*form, -1);
            turn_to(number);
        } else {
            // The page stays, so the control that already shows the new number is set back to the
            // old one.
            WMSetValue(record, pages_object, page);
        }
    } else if (object == buttons_object && number == print_button) {
        print();
    } else if (object == buttons_object) {
        number == save_button ? save() : number == edit_button ? edit() : cancel();
    } else if (object != pages_object) {
        command(number);
    }
}

bool RecordWindow::take_key(const platform::Event& key)
{
    // True means that the key is used up; command with L is so even when the currency isn't
    // switched.
    if (!(key.modifiers & platform::modifier::command))
        return false;
    if (key.key == platform::Key::up)
        unlock();
    else if (key.letter != U'L')
        return false;
    else if (WMGetWindow(nullptr, record) <= 0) {
        show_other_currency(!other_currency);
        WM_Focus(nullptr, record, form_object);
    }
    return true;
}

std::int32_t RecordWindow::hear(Code object, WMMessage message, std::intptr_t data)
{
    switch (message) {
    case WMMessage::set:
        if (object == 0) {
            WMSetValue(record, pages_object, 1);
            turn_to(1);
        }
        return 0;
    case WMMessage::idle:
        if (form)
            names.show(*form);
        [[fallthrough]];
    case WMMessage::changed:
        // Idle falls through to here, so a change is noticed without a message of its own too. The
        // buttons are renewed when the state turns, not at each idle moment.
        if (form && std::exchange(seen_modified, FMModified(*form)) != FMModified(*form))
            show_buttons();
        return 0;
    case WMMessage::key:
        return take_key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::activate:
        if (!data && TopDocument() != window)
            show_other_currency(false);
        return 0;
    case WMMessage::closed:
        // The amounts go back to the own currency without a redraw, since the form is closing.
        if (other_currency)
            show_amounts(AmountsIn::own_currency);
        return 0;
    case WMMessage::action:
        pressed(object, static_cast<int>(data));
        return 0;
    case WMMessage::may_close:
        // Anything but 0 keeps the window open. Before the first page is set there is no form, and
        // nothing to lose.
        return form && !may_leave();
    default:
        return 0;
    }
}

}
