/*
 * Runs modal windows and turns their messages into calls of virtual methods. Dialog::run passes
 * its own address to the window, proc gets it back as the owner of the record, and the number
 * given to set_close_request comes out as the answer. FormDialog fills in these methods for a
 * window with a form: load before typing, check for fields, store on OK. open_dialog stands apart
 * and only opens a window by its stored data.
 */
#include "norvo/cards/dialog.h"

#include "kt4/windows/member_calls.h"
#include "norvo/cards/card_view.h"
#include "norvo/cards/codes.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/session.h"

namespace norvo {

void open_dialog(int member, int window)
{
    forms::WindowData data;
    if (const Result loaded = forms::load(id("WCDA"), window, forms::read_window_data, data); !loaded.ok()) {
        Kt2Err(loaded, id("WCDA"), std::to_string(window), 0);
        return;
    }
    data.flags |= window_data_flag::modal;
    MBOpenWindow(member, data);
}

bool may_drop_changes(std::string_view whose)
{
    const std::string question = (whose.empty() ? "" : std::string(whose) + "\n") + MGetString(id("ULMO"));
    return agreed(question, "A&bbandona", "&Torna alla scheda");
}

bool Dialog::run(int descriptor, const std::string& title)
{
    // Ctrl+L in the dialog changes a setting that outlasts it, so the one from before is put back
    // afterwards.
    const AmountsIn shown = shown_amounts();
    const auto answer = run_modal(
        open_modal({.descriptor = descriptor, .title = title}, proc, reinterpret_cast<std::intptr_t>(this)));
    show_amounts(shown);
    return answer == 1;
}

// As on a card, Ctrl+L shows amounts that are kept in both currencies in the other one, until it closes.
bool Dialog::key(const platform::Event& event)
{
    if (!(event.modifiers & platform::modifier::command) || event.letter != U'L')
        return false;
    // A result above 0 leaves the currency as it is, but the key counts as used all the same.
    if (WMGetWindow(window, record) <= 0)
        switch_currency();
    return true;
}

void Dialog::switch_currency()
{
    switch_amounts();
    for (const Code object : {id("FM01"), id("FM02")})
        if (const FormHandle form = object_form(record, object))
            FMRedraw(*form);
}

std::int32_t Dialog::proc(Window* window, WMRecord* record, Code object, WMMessage message,
    std::intptr_t parameter, std::intptr_t data)
{
    Dialog& dialog = *reinterpret_cast<Dialog*>(record_owner(record));
    // Both are set again before each call, so install and the others can rely on them.
    dialog.window = window;
    dialog.record = record;
    switch (message) {
    case WMMessage::open_layout:
        dialog.install();
        return 0;
    case WMMessage::set:
        if (object == 0)
            dialog.opened();
        return 0;
    case WMMessage::close_box:
        return !dialog.may_close();
    case WMMessage::action:
        dialog.pressed(object, static_cast<int>(data), parameter != 0);
        return 0;
    case WMMessage::key:
        return dialog.key(*reinterpret_cast<const platform::Event*>(data));
    case WMMessage::idle:
        dialog.idle();
        return 0;
    default:
        return 0;
    }
}

// ---- Dialogs with a form

static constexpr Code form_object = id("FM01");
static constexpr Code buttons_object = id("buts");
static constexpr int ok = 1;
static constexpr int cancel = 2;

void FormDialog::install()
{
    const FMUserProc rules = [this](FMDesc& asking, Code field, int phase, std::span<std::byte> typed) {
        if (phase <= 0)
            return 0;
        return ask_server([&] {
            // check runs only for a field that check_code lets through; otherwise the refusal of
            // check_code is the result.
            const std::int32_t unknown = check_code(form_definition(asking), field, typed);
            return unknown ? unknown : check(field);
        });
    };
    WMSetField(record, form_object, rules);
}

void FormDialog::opened()
{
    form = object_form(record, form_object).get();
    if (!form)
        return;
    values = FMKt2Image(*form);
    for (const Kt2DataItem& item : values.items)  // as on a card, an emptied field is a change as any other
        ignore(FMSetOpt(*form, item.id, forms::field_flag::always_call, true), "it is in the form");
    load();
    FMPrepareDisplay(*form);
    // Loading may mark fields as modified. Without clearing that last, may_close could ask about
    // changes that nobody typed.
    FMClearModified(*form);
    WM_Focus(window, record, form_object, first_field);
}

void FormDialog::idle()
{
    if (form)
        names.show(*form);
}

bool FormDialog::may_close()
{
    // The close box and Annulla both come through here; OK doesn't.
    return !modified() || may_drop_changes();
}

void FormDialog::pressed(Code object, int value, bool)
{
    // Buttons above 2 and all other objects are left to the derived class.
    if (object != buttons_object || value > cancel) {
        used(object, value);
    } else if (value == ok) {
        // store is called only when WMGetWindow gives 0 or less, and the window closes only when
        // store agrees. The 1 makes run return true, the -1 below false.
        if (WMGetWindow(window, record) <= 0 && store())
            set_close_request(record, 1);
    } else if (may_close()) {
        set_close_request(record, -1);
    }
}

}
