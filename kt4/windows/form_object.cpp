// Forms in windows: the engine edits the record, this object gives it its keys and tells the program.
#include "kt4/forms/form_fit.h"
#include "kt4/forms/form_rows.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

#include <algorithm>

namespace windows {

namespace {

using platform::Event;
using platform::EventKind;
using platform::Key;

constexpr std::intptr_t then_accept = 8;  // of `set`: the caret goes to the first field
// `answer` treats it just as WMMessage::select.
constexpr WMMessage select_to_edit {47};

class FormObject final : public Object {
public:
    // Opens nothing yet: `number` is what `start` loads when the open message comes, so the
    // program can still change it before. `data` is kept by reference and has to outlive the
    // object.
    FormObject(WMRecord& record, const forms::WindowObject& definition, const forms::FormData& data)
        : Object(record, definition)
        , data(data)
        , number(data.form)
    {
    }
    ~FormObject() override { shut(); }

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override
    {
        if (form)
            FMPaint(*form, painter);
    }

    bool takes_text_at(Point at) const override { return form && FMTakesTextAt(*form, at); }
    Rect focused_part() const override
    {
        // Without a form the whole place stands for the part that has the focus.
        return form ? FMFieldRect(*form, static_cast<Code>(FMActiveField(*form))) : place;
    }
    bool has_rows() const override
    {
        using namespace forms::form_flag;
        // Both bits are compared at once: a table counts, but a table that also has `figures` set
        // does not.
        return (definition.flags & (table | figures)) == table;
    }
    int width_in(int room) const override { return form ? forms::width_in(*form, room) : 0; }
    int height_in(int width) const override { return form ? forms::height_in(*form, width) : 0; }
    CMBState* open_list() override { return form ? FMOpenList(*form) : nullptr; }

    // Assigns into the shared function instead of replacing the pointer, so a form that is already
    // open calls the new rules from the next call on.
    void set_rules(const FMUserProc& changed) { *rules = changed; }
    void set_number(std::int32_t changed);
    const FormHandle& handle() const { return form; }

private:
    void start();
    void shut();
    WMResult answer(const FormHandle& form, const Message& message);
    WMResult click(FMDesc& form, const Event& event);
    WMResult choose_row(FMDesc& form, const Event& event);
    WMResult key(FMDesc& form, const Event& event);
    WMResult accept(FMDesc& form, std::intptr_t field);
    WMResult collect(FMDesc& form, const Message& message);
    WMResult form_message(FMDesc& form, const Message& message);
    void tell_changed(FMDesc& form);

    const forms::FormData& data;
    std::int32_t number;
    // The loaded form, empty until `start`. It isn't the WindowObject of the same name that the
    // constructor passes to Object.
    forms::Form definition;
    std::shared_ptr<FMUserProc> rules
        = std::make_shared<FMUserProc>();  // the program may keep the form longer
    // Null before `start`, after `shut`, and when the form couldn't be loaded. That is why
    // whatever uses it from outside `answer` tests it first.
    FormHandle form;
};

// Loads the definition and opens the form with it. It runs for the open message and again from
// `set_number`, which has closed the previous form by then.
void FormObject::start()
{
    definition = {};
    // When loading fails the handle stays null, so `receive` answers later messages with `unused`
    // and painting does nothing.
    if (const Result loaded = forms::load(::id("FORM"), number, forms::read_form, definition); loaded < 0) {
        open = false;
        Kt2Err(loaded, id, "form " + std::to_string(number), 0);
        return;
    }
    forms::name_fields(number, definition);
    // The function holds the shared rules and not `this`: the program may keep the handle, and the
    // form may then ask its rules after this object is gone.
    form = FMOpen(*record.window, definition, place,
        [rules = rules](FMDesc& form, Code field, int phase, std::span<std::byte> value) {
            // A copy, since the rules may set other rules while they run. Replacing the function
            // being called would destroy it under its own feet. Without rules the answer is 0.
            const FMUserProc now = *rules;
            return now ? now(form, field, phase, value) : 0;
        });
    FMSetExtra(*form, id);
    FMSetRedraw(*form, [this](const Rect& changed) { repaint(record, changed); });
    if (data.flags & forms::form_object_flag::blanked)
        FMBlank(*form);
}

void FormObject::shut()
{
    // The member is null before the form closes, so whatever closing calls back finds no form
    // here. A second call, as from the destructor after a close message, does nothing.
    if (const FormHandle closing = std::exchange(form, nullptr))
        FMClose(*closing);
}

void FormObject::set_number(std::int32_t changed)
{
    // The new number is stored in any case. The same number again changes nothing on the screen,
    // and without an open form there is nothing to exchange: `start` will load the number later.
    if (std::exchange(number, changed) == changed || !form)
        return;
    shut();
    open = true;
    start();
    if (is_cramped(record))
        arrange_again(record);
    redraw();
}

void FormObject::tell_changed(FMDesc& form)
{
    // Fields are counted through all rows, the program is told the row, from 1. With 4 items in a
    // row field 6 gives (6 - 1) / 4 + 1 = 2. Without an active field it is told 0. At least 1 item
    // is assumed, or an empty definition would divide by zero.
    const int items = std::max<int>(1, static_cast<int>(definition.items.size()));
    const int active = FMActiveField(form);
    tell(WMMessage::changed, active > 0 ? (active - 1) / items + 1 : 0, 0);
}

// A click on the ground must not take the caret out of another form.
static bool is_on_ground(const Window& window, Point at)
{
    using Kind = platform::Shown::Kind;
    // Texts and titles count as ground too. Another shown thing that holds the point makes it
    // none.
    return std::ranges::none_of(window.shown(), [at](const platform::Shown& thing) {
        return thing.kind != Kind::text && thing.kind != Kind::title && thing.place.holds(at);
    });
}

// Of a table that is only read: the caret stays where it is, and the program may take the row there.
WMResult FormObject::choose_row(FMDesc& form, const Event& event)
{
    // The program hears of a selection only when the form took the click. The answer is `used`
    // either way, not `takes_focus`, so the focus stays where it was.
    if (FMClick(form, event))
        tell(WMMessage::select, 0, 0);
    return used;
}

// Presses, moves and releases all come here. Without the focus a press is first judged by what
// lies under it, then the focus is fetched, and only then does the form get the event.
WMResult FormObject::click(FMDesc& form, const Event& event)
{
    // The strip at the right edge, as wide as a scroll bar: with a right edge of 300 and a bar of
    // 16 it would begin at x = 284.
    const bool on_bar = event.at.x >= place.right - forms::measure::scroll_bar;
    if (!has_focus() && on_bar && definition.flags & forms::form_flag::table && FMScrollClick(form, event))
        return used;  // looking through the rows leaves the caret where it is
    if (event.kind == EventKind::mouse_down && !has_focus()) {
        // Below 0 the press can't place a caret: a table chooses a row, another form beeps. At 0
        // it is given up on bare ground, but goes on when another shown thing lies there. Above 0
        // it goes on to fetch the focus.
        const int field = FMWhoClick(form, event.at);
        if (field < 0 && definition.flags & forms::form_flag::table)
            return choose_row(form, event);
        if (field < 0)
            platform::beep();
        if (field < 0 || (field == 0 && is_on_ground(*record.window, event.at)))
            return unused;
        // The old field has to be left before the form sets its own caret, since it may refuse to
        // be left.
        if (!WM_Focus(nullptr, &record, 0))
            return used;  // the refused field keeps it
    }
    if (!FMClick(form, event))
        return unused;
    // A move or release without the focus is taken, but must not pull the caret here as a press
    // does.
    if (event.kind != EventKind::mouse_down && !has_focus())
        return used;
    // Told for the press alone, so that dragging doesn't report the row again with every move.
    if (event.kind == EventKind::mouse_down)
        tell_changed(form);
    return takes_focus;
}

WMResult FormObject::key(FMDesc& form, const Event& event)
{
    if (!has_focus())
        return unused;
    const bool goes_on = event.key == Key::tab || event.key == Key::enter || event.key == Key::keypad_enter;
    // The form has the focus but no field has the caret: Tab and Enter begin at the first field,
    // back-tab at the last.
    if (!FMActiveField(form) && (goes_on || event.key == Key::back_tab))
        return accept(form, goes_on ? 0 : last_field).used() ? used : unused;
    const FormKeyAnswer answer = FMKey(form, event);
    // The program hears of the change before the caret moves on to another object.
    if (answer.changed)
        tell_changed(form);
    if (answer.next_object)
        return to_next_object;
    if (answer.previous_object)
        return to_previous_object;
    return answer.used ? used : unused;
}

// The field counts from 1, 0 is the first that can be edited.
WMResult FormObject::accept(FMDesc& form, std::intptr_t field)
{
    // The caret is already here. A wish for field 0 leaves it where it is, and a field above 0 is
    // tried. A positive answer means that the present field refused, and the result is then
    // `unused`.
    if (FMActiveField(form)) {
        const bool stays = field > 0 && FMGoToField(form, static_cast<Code>(field), false) > 0;
        return stays ? unused : takes_focus;
    }
    constexpr int last = -2;
    // FMAccept counts from 0: field 1 becomes 0 and field 3 becomes 2. Field 0 becomes -1, the
    // first that can be edited, and the last one has -2 of its own.
    const int first = field == last_field ? last : static_cast<int>(field) - 1;
    return FMAccept(form, first) >= 0 ? takes_focus : unused;
}

// Takes the caret out of the form. A refusal is still `used`, with the lowest bit set in addition,
// so the caller can tell it from a field that was left.
WMResult end_accept(FMDesc& form, int how)
{
    if (!FMActiveField(form))
        return unused;
    return {used.bits | (FMEndaccept(form, how) > 0 ? 1u : 0u)};
}

// A refusal ends the collecting, and the caret goes to its field.
WMResult FormObject::collect(FMDesc& form, const Message& message)
{
    int field = FMActiveField(form);
    // With a caret, ending the input gives the verdict. Without one FMCheck does, and it names the
    // refusing field through `field`. Above 0 is a refusal, 0 or less lets the collecting go on.
    const std::int32_t refused = field ? FMEndaccept(form, 0) : FMCheck(form, &field);
    if (refused <= 0)
        return unused;
    // Both places for the answer are optional: `data` takes the code with object and field,
    // `parameter` the address of the code alone.
    if (message.data)
        message.data_as<WMRefusal>() = {refused, id, field};
    if (message.parameter)
        *reinterpret_cast<std::int32_t*>(message.parameter) = refused;
    // A field that refused to end its input may still have the caret, and then it needs no new
    // focus.
    if (!FMActiveField(form))
        WM_Focus(nullptr, &record, id, field);
    return used;
}

// With a parameter the data are a step from the field that has the caret. It is taken again past those that
// can't be edited.
static Code wanted_field(FMDesc& form, const Message& message)
{
    constexpr int passed = forms::field_flag::not_editable | forms::field_flag::hidden;
    const auto items = std::ssize(FMKt2Image(form).items);
    const auto& fields = form_definition(form).fields;
    // Without a parameter, or in a form without fields, `data` is the field number itself and not
    // a step.
    if (!message.parameter || items == 0 || fields.empty())
        return static_cast<Code>(message.data);
    std::ptrdiff_t item = FMActiveField(form) - 1;
    // One try for each item at most, or a form in which nothing can be edited would be searched
    // for ever.
    for (std::ptrdiff_t tried = 0; tried < items; ++tried) {
        // Wraps at both ends, also for negative steps. With 5 items a step of 1 from field 5 gives
        // item (4 + 1) % 5 = 0, field 1. A step of -1 from field 1 gives (-1 + 5) % 5 = 4, field
        // 5.
        item = ((item + message.data) % items + items) % items;
        // The definition describes one row, the items run through all of them: with 4 fields in a
        // row item 6 has the flags of field 2, counted from 0.
        if (!(fields[static_cast<std::size_t>(item) % fields.size()].flags & passed))
            break;
    }
    return static_cast<Code>(item + 1);
}

WMResult FormObject::form_message(FMDesc& form, const Message& message)
{
    const auto field = static_cast<Code>(message.parameter);
    // The length comes from the form's image, so the caller's buffer must hold at least the whole
    // field. A function, because `data` is an address for only some of the messages.
    const auto bytes = [&] {
        const std::span<std::byte> value = field_bytes(FMKt2Image(form), field);
        return std::span(reinterpret_cast<std::byte*>(message.data), value.size());
    };
    std::int32_t answer = 0;
    switch (message.kind) {
    case WMMessage::form_descriptor:
        message.data_as<FMDesc*>() = &form;
        return unused;
    case WMMessage::form_image:
        message.data_as<Kt2Image>() = FMKt2Image(form);
        return unused;
    case WMMessage::form_set_field:
        // Field 0 sets nothing, yet a flagged message goes on to FMFieldUpdate with 0. A failed
        // set skips the update and keeps its error.
        answer = field ? FMFieldSet(form, field, bytes()).code : 0;
        if (message.flagged && answer >= 0)
            answer = FMFieldUpdate(form, field);
        break;
    case WMMessage::form_get_field:
        answer = FMFieldGet(form, field, bytes());
        break;
    case WMMessage::form_update_field:
        answer = FMFieldUpdate(form, field);
        break;
    case WMMessage::form_field_option: {
        constexpr std::uint32_t on = 0x80000000u;
        // The top bit says on or off, the low 16 bits carry the options: 0x80000004 switches
        // option 4 on, 0x00000004 switches it off.
        const auto options = static_cast<std::uint32_t>(message.data);
        answer = FMSetOpt(form, field, static_cast<std::uint16_t>(options), options & on);
        break;
    }
    case WMMessage::form_go_to_field:
        answer = FMGoToField(form, wanted_field(form, message), true);
        break;
    case WMMessage::form_try_field:
        return FMGoToField(form, wanted_field(form, message), false) ? used : unused;  // used: refused
    case WMMessage::form_scroll_rows:
        FMVMove(form, static_cast<int>(message.parameter));
        break;
    case WMMessage::form_bring_to_view:
        if (message.parameter && message.data)
            FMShowCaret(form);
        break;
    case WMMessage::form_lock:
        FMLock(form, static_cast<std::int32_t>(message.parameter));
        break;
    case WMMessage::form_string_to_field:
        // The length comes with the message, so the text needs no zero at its end.
        answer = FMStringToField(
            form, {reinterpret_cast<const char*>(message.data), static_cast<std::size_t>(message.parameter)});
        break;
    default:
        return unused;
    }
    // An error becomes `unused`. Zero and positive answers both become `used`, so the sender
    // doesn't see the code itself.
    return answer < 0 ? unused : used;
}

WMResult FormObject::answer(const FormHandle& form, const Message& message)
{
    switch (message.kind == select_to_edit ? WMMessage::select : message.kind) {
    case WMMessage::click:
        return click(*form, message.event());
    case WMMessage::wheel:
        return FMClick(*form, message.event()) ? used : unused;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(*form, message.event());
    case WMMessage::resize:
        FMMove(*form, place);
        return unused;
    case WMMessage::idle:
        FMIdle(*form);
        return unused;
    case WMMessage::activate:
        FMActivate(*form, message.data != 0);
        return unused;
    case WMMessage::show:
    case WMMessage::enable:
        FMActivate(*form, record.active);  // it hasn't heard of that meanwhile
        return unused;
    case WMMessage::accept:
        // One message for both directions: with data the caret comes in, without it leaves.
        return message.data ? accept(*form, message.parameter) : end_accept(*form, 0);
    case WMMessage::select:
        if (!message.data)
            return end_accept(*form, 0);
        // Through WM_Focus and not `accept`, so that the field which has the caret elsewhere is
        // left first.
        return WM_Focus(nullptr, &record, id, static_cast<int>(message.parameter)) ? used : unused;
    case WMMessage::end_accept:
        return end_accept(*form, static_cast<int>(message.parameter));
    case WMMessage::hide:
        // The result is dropped: a refusal can't stop the form from being hidden.
        if (FMActiveField(*form))
            FMEndaccept(*form, -1);
        return unused;
    case WMMessage::set:
        // Without data the form keeps its image and is only prepared for display again.
        if (message.data)
            CopyKt2Image(message.data_as<const Kt2Image>(), FMKt2Image(*form));
        // After the copy and before the focus, so that the caret enters a field that already has
        // its new value.
        FMPrepareDisplay(*form);
        if (message.parameter & then_accept)
            WM_Focus(nullptr, &record, id, 1);
        return unused;
    case WMMessage::get:
        return collect(*form, message);
    case WMMessage::preset:
        FMBlank(*form);
        return unused;
    case WMMessage::clear_modified:
        // The form's own mark has to go as well, or `receive` would set the record's bit again
        // right after this message.
        FMClearModified(*form);
        record.modified &= ~0x10u;
        return unused;
    case WMMessage::undo:
    case WMMessage::cut:
    case WMMessage::copy:
    case WMMessage::paste:
    case WMMessage::clear:
        // The message's number goes on as the edit command, so both have to agree on these values.
        return FMEdit(*form, static_cast<int>(message.kind)) ? used : unused;
    default:
        return form_message(*form, message);
    }
}

WMResult FormObject::receive(const Message& message)
{
    // The form must exist before `kept` is taken. The open message itself goes no further, whether
    // loading succeeded or not.
    if (message.kind == WMMessage::open)
        start();
    const FormHandle kept = form;  // the program may close the window meanwhile
    if (!kept || message.kind == WMMessage::open)
        return unused;
    if (message.kind == WMMessage::close) {
        shut();
        return unused;
    }
    const WMResult result = answer(kept, message);
    // Asked after each answered message, since many of them can change a field.
    if (FMModified(*kept))
        record.modified |= 0x10;
    return result;
}

}

std::unique_ptr<Object> make_form(
    WMRecord& record, const forms::WindowObject& definition, const forms::FormData& data)
{
    return std::make_unique<FormObject>(record, definition, data);
}

}

void WMSetField(WMRecord* record, Code object, const FMUserProc& rules)
{
    if (auto* form = windows::find_object<windows::FormObject>(record, object))
        form->set_rules(rules);
}

// Works before the window's object is open too: the number is then kept for `start`.
void WMSetField(WMRecord* record, Code object, WMFormId form)
{
    if (auto* found = windows::find_object<windows::FormObject>(record, object))
        found->set_number(form.number);
}

// Null when the object isn't a form or has none open.
FormHandle object_form(WMRecord* record, Code object)
{
    const auto* form = windows::find_object<windows::FormObject>(record, object);
    return form ? form->handle() : nullptr;
}
