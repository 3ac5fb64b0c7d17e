// The program speaks to the user: questions with a fixed set of buttons, refused fields, unexpected errors.
#include "database/client.h"
#include "kt4/forms/look.h"
#include "kt4/windows/window.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

static constexpr int alert_window = 1002;
static constexpr int error_window = 666;
static constexpr int alert_width = 440;
static constexpr int text_margins = 100;  // the picture at the left and the edges
static constexpr int around_text = 118;   // title, edges and the row of buttons

namespace {

// What each button of a set answers, and what leaving by Escape or the close box does.
struct ButtonSet {
    Code name;
    std::int32_t answers[3];
    std::int32_t left;
};

constexpr ButtonSet button_sets[] = {
    {id("fmbt"), {0}, 0},
    {id("fmwa"), {0, 1}, 1},
    {id("nosi"), {1, 0}, 1},
    {id("eser"), {3, 2}, 2},
    {id("pnce"), {2, 3, 1}, 1},
    {id("pnp2"), {2, 3, 1}, 1},
    {id("pnpe"), {2, 1}, 1},
    {id("cont"), {0, 1}, 0},
    {id("ERRW"), {0, 1}, 0},
    {id("SHUT"), {0, 1}, 0},
};

constexpr ButtonSet any_other_set {0, {0, 1}, 1};

struct Alert {
    const ButtonSet* set;
    Code buttons;
    std::string_view text;
    std::int32_t answer;
};

}

static std::int32_t gen_alrt_proc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    Alert& alert = *reinterpret_cast<Alert*>(record_owner(record));
    if (message == WMMessage::open_layout)
        WMSetText(record, id("MESG"), alert.text);
    else if (message == WMMessage::set)
        WMSendMsg(window, record, alert.buttons, WMMessage::show);
    else if (message == WMMessage::action && object == alert.buttons && data >= 1 && data <= 3) {
        alert.answer = alert.set->answers[data - 1];
        set_close_request(record, static_cast<std::int32_t>(data));
    }
    return 0;
}

static std::int32_t ask(int descriptor, Code buttons, std::string_view text)
{
    const auto* set = std::ranges::find(button_sets, buttons, &ButtonSet::name);
    Alert alert {set != std::end(button_sets) ? set : &any_other_set, buttons, text, 0};
    alert.answer = alert.set->left;
    const int height = around_text
        + std::max(44, forms::text_height(text, forms::TextRole::value, alert_width - text_margins));
    run_modal(open_modal({.place = {0, 0, height, alert_width}, .descriptor = descriptor}, gen_alrt_proc,
        reinterpret_cast<std::intptr_t>(&alert)));
    return alert.answer;
}

std::int32_t GenericAlert(Code buttons, std::string_view text, int beeps)
{
    if (beeps > 0)
        platform::beep();
    return ask(alert_window, buttons, text);
}

std::int32_t formalert(std::int32_t code)
{
    if (code > 0)
        code = -code;
    if (code == -5)
        code = -2007;
    std::string text = form_error_text(code);
    if (text.empty())
        text = MGetString(id("UNKN")) + ' ' + std::to_string(code);
    if (!warns(code)) {
        GenericAlert(id("fmbt"), text);
        return 1;
    }
    return GenericAlert(id("fmwa"), text) ? 1 : -1;
}

bool pgmcode_is_ok(std::int32_t code)
{
    return code >= 0 || warns(code);
}

std::string refusal_in_words(std::int32_t code)
{
    return refuses(code) ? form_error_text(code) : std::string();
}

static bool reporting = false;

struct Report {
    Report() { reporting = true; }
    ~Report() { reporting = false; }  // also when an exception leaves the alert
};

// An error raised while one is shown is only written down.
static void report_error(std::int32_t code, Code context, std::string_view text, int flags)
{
    if (company_is_open())
        ignore(ZRTAdd_Internal_Err(context, code, 0, text), "the user is told all the same");
    if (reporting)
        return;
    const Report report;
    std::string package;
    const std::int32_t local = Kt2NormalizeError(code, nullptr, nullptr, &package);
    std::string message = "Errore: " + std::to_string(local) + " / " + code_text(context) + " (" + package
        + ")\n\n" + std::string(text);
    const Code buttons = flags & 1 ? id("SHUT") : id("ERRW");
    if (text.empty())
        message += MGetString(buttons);
    platform::beep();
    if (ask(error_window, buttons, message) == 1)
        Kt2FatalExit(code, static_cast<std::int32_t>(context));
}

void install_alerts()
{
    Kt2ErrInit();
    install_error_reporter(report_error);
}

}
