// A panel in its window: the options go into the form and come back field by field, the rules run between.
#include "norvo/prints/panel_window.h"

#include "common/panels.h"
#include "database/client.h"
#include "database/network/watched.h"
#include "kt4/base/memory.h"
#include "kt4/forms/form_meaning.h"
#include "kt4/windows/member_calls.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card_view.h"
#include "norvo/cards/code_names.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/conditions_window.h"
#include "norvo/cards/form_values.h"
#include "norvo/cards/help.h"
#include "norvo/prints/panel.h"
#include "norvo/prints/progress.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_member.h"
#include "norvo/session/panels.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <optional>

namespace norvo {

static constexpr Code form_object = id("FM01");
static constexpr Code buttons_object = id("buts");
static constexpr Code conditions_button = id("otbt");
static constexpr Code conditions_sign = id("ACTI");
static constexpr int leave_button = 1;

// Stands between a panel and its window. Messages come in through `hear`; a changed field is taken
// into its option, the rules run, and all options are given back to the form. It holds references
// only, so the panel must outlive it.
class PanelWindow {
public:
    // `beside` stays open after a run; `asks` closes after a successful one and passes the answer
    // to BasicPanel::ask.
    enum class Use { beside, asks };

    PanelWindow(BasicPanel& panel, Use use)
        : panel(panel)
        , use(use)
    {
    }

    static Code code_of(const BasicPanel& panel) { return panel.code; }
    std::int32_t hear(Window* in, WMRecord* from, Code object, WMMessage message, std::intptr_t data);

private:
    using Slot = BasicPanel::Slot;

    void opened();
    void pressed(Code object, int button);
    void run(int verb);
    bool stays();
    bool asks_to_stay();
    bool take_key(const platform::Event& key);
    std::int32_t ask_rules(int phase, std::span<std::byte> value);
    std::int32_t field_changed(std::size_t field);
    std::int32_t whole_refusal(std::span<std::byte> field_to_mend);
    std::int32_t unknown_code(std::size_t field) const;

    // A slot and its form field share one index, so the options must be bound in the order of the
    // form's fields.
    Code id_of(std::size_t field) const { return definition().items[field].id; }
    const forms::Form& definition() const { return form_definition(*values.form); }
    void take(std::size_t field);
    void give(std::size_t field);
    void show_options();
    void show_help();
    bool switch_currency();
    void show_currency(bool in_front);

    BasicPanel& panel;
    const Use use;
    Window* window = nullptr;
    WMRecord* record = nullptr;
    FormValues values;
    CodeNames names;
    std::optional<std::size_t> refused_field;  // its option still holds the refused value
    // Counts from 1, with 0 for no field; -1 equals neither, so the first show_help sets the text.
    int helped_field = -1;
    // Messages still arrive while a run is under way: this keeps a second one from starting and
    // the window from closing under it.
    bool running = false;
    bool other_currency = false;
};

// ---- Between the options and the form

template <class Value> static Value& as(void* value)
{
    return *static_cast<Value*>(value);
}

// From the form into the option. A check box is true when its field isn't blank.
void PanelWindow::take(std::size_t field)
{
    const Slot& slot = panel.slots[field];
    const Code id = id_of(field);
    switch (slot.type) {
    case Slot::check:
        as<bool>(slot.value) = !values.blank(id);
        break;
    case Slot::number: {
        const auto number = static_cast<std::int32_t>(values.number(id));
        std::memcpy(slot.value, &number, sizeof number);  // a choice has a type of its own
        break;
    }
    case Slot::day:
        as<DayNumber>(slot.value) = static_cast<DayNumber>(values.number(id));
        break;
    case Slot::text:
        as<std::string>(slot.value) = values.text(id);
        break;
    case Slot::figure:
        as<rules::Dec>(slot.value) = values.value(id);
        break;
    case Slot::pair:
        as<rules::LireEuro>(slot.value) = values.value(id);
        break;
    }
}

// Only what differs is shown anew: the field with the caret keeps what is typed in it.
void PanelWindow::give(std::size_t field)
{
    const Slot& slot = panel.slots[field];
    const std::span<std::byte> place = values.value(id_of(field));
    // A copy, because `place` looks into the form's own values, which are overwritten below.
    const std::vector before(place.begin(), place.end());
    // Works on the same values but without the form, so that nothing is drawn before the
    // comparison at the end.
    FormValues unseen {values.values};
    switch (slot.type) {
    case Slot::check:
        unseen.set_text(id_of(field), as<bool>(slot.value) ? "•" : "");
        break;
    case Slot::number: {
        std::int32_t number = 0;
        std::memcpy(&number, slot.value, sizeof number);
        unseen.set_number(id_of(field), number);
        break;
    }
    case Slot::day:
        unseen.set_number(id_of(field), as<DayNumber>(slot.value));
        break;
    case Slot::text:
        unseen.set_text(id_of(field), as<std::string>(slot.value));
        break;
    case Slot::figure:
        as<rules::Dec>(slot.value).store(place);
        break;
    case Slot::pair:
        // The field holds both amounts side by side: lire in the first half, euro in the second.
        as<rules::LireEuro>(slot.value).lire.store(place.first(place.size() / 2));
        as<rules::LireEuro>(slot.value).euro.store(place.last(place.size() / 2));
        break;
    }
    if (!std::ranges::equal(place, before))
        values.show(id_of(field));
}

// Brings everything that the rules may have changed to the form and the window, so it follows each
// run of the rules.
void PanelWindow::show_options()
{
    using namespace forms::field_flag;
    for (std::size_t field = 0; field < panel.slots.size(); ++field) {
        const Slot& slot = panel.slots[field];
        give(field);
        ignore(FMSetOpt(*values.form, id_of(field), not_editable, !slot.counts()), "it is in the form");
        ignore(FMSetOpt(*values.form, id_of(field), hidden, !slot.shown), "it is in the form");
        // An empty list leaves the field's lookup as it is.
        if (!slot.looked_up.empty())
            FMSetLookedUp(*values.form, id_of(field), slot.looked_up);
    }
    if (!panel.title.empty())
        window->set_title(panel.title);
    if (!panel.text.empty())
        WMSetText(record, id("TEXT"), panel.text);
    if (panel.conditions) {
        WMShowIf(record, conditions_sign, panel.conditions->any());
        WMEnable(record, conditions_button, !panel.conditions->archives().empty());
    }
}

// The end of a range need not be anybody's code.
std::int32_t PanelWindow::unknown_code(std::size_t field) const
{
    const Code id = id_of(field);
    return panel.slots[field].in_range ? 0 : check_code(definition(), id, values.value(id)).code;
}

// ---- The rules

std::int32_t PanelWindow::field_changed(std::size_t field)
{
    Slot& slot = panel.slots[field];
    // A list with nothing chosen keeps its old value, and the option isn't touched.
    if (definition().fields[field].list && values.number(id_of(field)) == 0)
        return form_answer::old_value;
    // Before the value is taken, so that an unknown code never reaches the option.
    if (const std::int32_t unknown = unknown_code(field))
        return unknown;
    take(field);
    const Refusal refusal = panel.check();
    // Only a refusal about this very field holds the person here; one that points elsewhere waits
    // for whole_refusal. Lists and check boxes aren't held either.
    if (refuses(refusal.code) && refusal.at.holds(slot.value) && !definition().fields[field].list
        && slot.type != Slot::check) {
        refused_field = field;
        return refusal.code;
    }
    // Set for the rules alone: `changed` must answer false when they run for another reason.
    panel.just_changed = slot.value;
    panel.rules();
    panel.just_changed = nullptr;
    show_options();
    return 0;
}

// Judges the form before a run: first each field for a missing answer or an unknown code, then the
// panel as a whole. Grey and hidden fields are passed over, as the person couldn't mend them.
std::int32_t PanelWindow::whole_refusal(std::span<std::byte> field_to_mend)
{
    const auto refuse = [&](std::size_t field, std::int32_t code) {
        // The form reads from here, as four bytes, which field gets the caret.
        store_little<std::int32_t>(field_to_mend.data(), static_cast<std::int32_t>(field));
        return code;
    };
    for (std::size_t field = 0; field < panel.slots.size(); ++field) {
        if (!panel.slots[field].counts())
            continue;
        if (definition().fields[field].required && values.blank(id_of(field)))
            return refuse(field, refusal::answer_missing);
        if (const std::int32_t unknown = unknown_code(field))
            return refuse(field, unknown);
    }
    const Refusal wrong = panel.refusal();
    for (std::size_t field = 0; field < panel.slots.size(); ++field)
        if (wrong.at.holds(panel.slots[field].value))
            return refuse(field, wrong.code);
    // A refusal without a place lies in no slot, so its code goes back without a field; with
    // nothing wrong this is 0.
    return wrong.code;
}

std::int32_t PanelWindow::ask_rules(int phase, std::span<std::byte> value)
{
    // The form has put the old value back.
    if (const auto refused = std::exchange(refused_field, std::nullopt);
        refused && phase != int(*refused) + 1)
        take(*refused);
    // Positive phases are field numbers that count from 1; the other phases are compared by name
    // below.
    if (phase > 0)
        return database::watched([&] { return field_changed(static_cast<std::size_t>(phase) - 1); });
    if (phase == form_phase::entered)
        show_help();
    return phase == form_phase::accept_ends || phase == form_phase::whole ? whole_refusal(value) : 0;
}

// ---- The window

void PanelWindow::opened()
{
    // A panel without options may have no form, so `values.form` is tested before it is used
    // elsewhere.
    values.form = object_form(record, form_object).get();
    if (values.form) {
        values.values = FMKt2Image(*values.form);
        for (std::size_t field = 0; field < panel.slots.size(); ++field) {
            const forms::FormField& shown = definition().fields[field];
            // What the form itself greys counts as disabled from the start; otherwise show_options
            // would make it editable.
            if (shown.flags & forms::field_flag::not_editable)
                panel.slots[field].enabled = false;
            // `start` has already left its texts in the slots, which is why a panel is prepared
            // before its window opens.
            if (!panel.slots[field].offered.empty())
                set_common_list(shown.list, panel.slots[field].offered);
        }
        WMSetField(record, form_object,
            [this](FMDesc&, Code, int phase, std::span<std::byte> value) { return ask_rules(phase, value); });
    }
    show_options();
    WM_Focus(window, record, form_object);
}

void PanelWindow::show_help()
{
    const int field = values.form ? FMActiveField(*values.form) : 0;
    // Called at each idle moment, but sets the text only when the caret has moved to another
    // field.
    if (std::exchange(helped_field, field) != field)
        WMSetText(record, id("HELP"), field ? field_help(definition(), id_of(field - 1u)) : std::string());
}

// Takes what is typed, judges it, runs the work and then shows what the options hold. The field
// with the caret is noted first, so that it can be given back at the end.
void PanelWindow::run(int verb)
{
    const int field = values.form ? FMActiveField(*values.form) : 0;
    if (WMGetWindow(window, record) > 0)
        return;
    // With a form, whole_refusal has put this question already. A code for which formalert answers
    // 0 or less doesn't stop the run.
    if (const std::int32_t refusal = values.form ? 0 : panel.refusal().code;
        refusal && formalert(refusal) > 0)
        return;
    running = true;
    // Amounts go back to the own currency before the work starts, so that it doesn't show them in
    // the panel's choice.
    show_currency(false);
    other_currency = false;
    const Result result = panel.run_verb(verb);
    running = false;
    ignore(read_status(), "open lists show a moment later what it has written");
    ignore(tell_failure(result, MGetString(id("PNRU"), {window->title()})), "it is told");
    // The answer 1 is what BasicPanel::ask takes for success. A failed question stays open for
    // another try, unless the panel has asked to close.
    if (panel.closes || (use == Use::asks && result.ok()))
        return set_close_request(record, result.ok() ? 1 : -1);
    // The run may have changed the options, so what depends on them is worked out anew.
    panel.rules();
    show_options();
    // After a failure the changes still count as unsaved.
    if (result.ok())
        WMSetModified(record, 0);
    WM_Focus(window, record, form_object, field);
}

void PanelWindow::pressed(Code object, int button)
{
    if (object == buttons_object && button == leave_button) {
        // Leaving is the one button that still works during a run.
        if (!asks_to_stay())
            set_close_request(record, -1);
    } else if (running) {
        platform::beep();
    } else if (object == buttons_object) {
        // Button 2 is verb 1, which calls `run`; button 3 is verb 2, which calls `run_second`.
        run(button - leave_button);
    } else if (object == conditions_button) {
        new_open_otag(*panel.conditions);
        panel.rules();
        show_options();
    }
}

// Under its own print the window stays until that has stopped.
bool PanelWindow::stays()
{
    if (running) {
        // A close during a run only asks the work to stop and notes the wish; the window goes when
        // `run` sees `closes` after the work has returned.
        stop_running_work();
        panel.close();
    }
    return running || (!panel.closes && !panel.may_close());
}

// A window of the company is asked once more when it closes.
bool PanelWindow::asks_to_stay()
{
    // So an idle window of the company answers no here and may_close is put once, by the later
    // message; asked in both places, its question would appear twice.
    return (use == Use::asks || running) && stays();
}

// Amounts that are kept in both currencies are shown and typed in the other one, until the next run.
bool PanelWindow::switch_currency()
{
    if (std::ranges::count(panel.slots, Slot::pair, &Slot::type) == 0)
        return false;
    const int field = FMActiveField(*values.form);
    // Typed amounts are taken while the form still shows the currency they were typed in. The key
    // counts as used even when nothing could be switched.
    if (running || WMGetWindow(window, record) > 0)
        return true;
    // Each of the two calls does nothing while the own currency is chosen. Switching on, only the
    // second one acts; switching back, only the first.
    show_currency(false);
    other_currency = !other_currency;
    show_currency(true);
    WM_Focus(window, record, form_object, field);
    return true;
}

// Other windows never see the panel's choice.
void PanelWindow::show_currency(bool in_front)
{
    if (!other_currency)
        return;
    show_amounts(in_front ? AmountsIn::other_currency : AmountsIn::own_currency);
    FMRedraw(*values.form);
}

bool PanelWindow::take_key(const platform::Event& key)
{
    if (!(key.modifiers & platform::modifier::command))
        return false;
    // Goes before the panel's own keys: Ctrl+L never reaches command_key, and Ctrl+S only where
    // the panel runs unchanged.
    if (key.letter == U'L')
        return switch_currency();
    if (key.letter == U'S' && !panel.runs_unchanged()) {  // it saves, as a card does
        if (WMGetModified(record))
            pressed(buttons_object, leave_button + 1);
        else
            platform::beep();
        return true;
    }
    // Nothing takes this back, so the panel stays unlocked as long as it lives.
    if (key.key == platform::Key::up)
        panel.is_unlocked = true;
    else if (!panel.command_key(key.letter))
        return false;
    panel.rules();
    show_options();
    return true;
}

std::int32_t PanelWindow::hear(Window* in, WMRecord* from, Code object, WMMessage message, std::intptr_t data)
{
    // Noted at every message, since the other methods work on them without being given them.
    window = in;
    record = from;
    switch (message) {
    case WMMessage::set:
        if (object == 0)
            opened();
        return 0;
    case WMMessage::activate:
        // In front, the help is this panel's, and amounts appear in the currency chosen here;
        // behind, both are withdrawn.
        checosa_help_id = data ? panel.code : 0;
        set_standard_cursor(static_cast<int>(data));
        show_currency(data != 0);
        return 0;
    case WMMessage::idle:
        show_help();
        if (values.form)
            names.show(*values.form);
        if (!panel.runs_unchanged())
            WMEnableButtons(
                from, buttons_object, WMGetModified(from) ? 7 : 5);  // a second verb saves nothing
        return 0;
    case WMMessage::action:
        pressed(object, static_cast<int>(data));
        return 0;
    case WMMessage::key:
        return take_key(*reinterpret_cast<const platform::Event*>(data));
    // Any answer but 0 keeps the window open.
    case WMMessage::close_box:
        return asks_to_stay();
    case WMMessage::may_close:
        return stays();
    case WMMessage::closed:
        // Another window may have set its own help meanwhile, which must stay.
        if (checosa_help_id == panel.code)
            checosa_help_id = 0;
        // Set directly, because show_currency would also redraw the form of a window that is
        // closed.
        if (other_currency)
            show_amounts(AmountsIn::own_currency);
        return 0;
    default:
        return 0;
    }
}

// ---- Opening

namespace {

struct OpenPanel {
    std::unique_ptr<BasicPanel> panel;
    // Made from `panel`, so it has to be declared after it.
    PanelWindow window {*panel, PanelWindow::Use::beside};
};

std::map<int, std::shared_ptr<OpenPanel>> open_panels;  // by member

bool load_window(Code panel, forms::WindowData& data)
{
    const Result loaded
        = forms::load(id("WCDA"), static_cast<std::int32_t>(panel), forms::read_window_data, data);
    if (!loaded.ok())
        Kt2Err(loaded, id("WCDA"), code_text(panel), 0);
    return loaded.ok();
}

// The panel has already told the reason for `cancelled`, so that one brings no second alert.
bool is_let_open(BasicPanel& panel)
{
    const std::int32_t refusal = database::watched([&] { return panel.may_open(); });
    if (refusal && refusal != database::code::cancelled)
        formalert(refusal);
    return refusal == 0;
}

std::int32_t asking_procedure(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    // The owner is the address that `ask` passed, of an object on its stack; it is valid because
    // `ask` waits in run_modal.
    return reinterpret_cast<PanelWindow*>(record_owner(record))->hear(window, record, object, message, data);
}

}

std::int32_t PanelWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    const auto found = open_panels.find(static_cast<int>(record_owner(record)));
    if (found == open_panels.end())
        return 0;
    const std::shared_ptr<OpenPanel> open = found->second;  // its window may close during its run
    // Taken out before the panel hears of it, so that the same panel can be opened again; `open`
    // keeps the object alive until `hear` returns.
    if (message == WMMessage::closed)
        open_panels.erase(found);
    return open->window.hear(window, record, object, message, data);
}

void open_panel(std::unique_ptr<BasicPanel> panel)
{
    constexpr int opens_window = 2;
    const Code code = PanelWindow::code_of(*panel);
    // One window for each code: the new panel is dropped, with whatever was filled in.
    for (const auto& [member, open] : open_panels)
        if (PanelWindow::code_of(*open->panel) == code)
            return void(MBExec(member, MBMessage::select));
    forms::WindowData data;
    if (!is_let_open(*panel) || !load_window(code, data))
        return;
    const Result member = MBNewMember(company_member, code, opens_window, member_flag::leaves_with_window);
    if (!member.ok())
        return SomethingIsWrong(member);
    panel->prepare();
    // Entered before the window opens, because PanelWProc looks here for the panel and answers 0
    // to messages for members that it doesn't find.
    open_panels[member.code] = std::make_shared<OpenPanel>(std::move(panel));
    MBOpenWindow(member.code, data);
}

void open_panel_afresh(std::unique_ptr<BasicPanel> panel)
{
    const auto former
        = std::ranges::find_if(open_panels, [code = PanelWindow::code_of(*panel)](const auto& open) {
              return PanelWindow::code_of(*open.second->panel) == code;
          });
    if (former != open_panels.end())
        MBExec(former->first, MBMessage::close);
    open_panel(std::move(panel));
}

bool BasicPanel::ask()
{
    forms::WindowData data;
    if (!is_let_open(*this) || !load_window(code, data))
        return false;
    // The same panel may be asked again after a run that closed it.
    closes = false;
    prepare();
    PanelWindow window(*this, PanelWindow::Use::asks);
    // 1 comes only from a run that succeeded; leaving or a failed run gives -1.
    return run_modal(open_modal(data, asking_procedure, reinterpret_cast<std::intptr_t>(&window))) == 1;
}

}
