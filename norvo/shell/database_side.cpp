#include "norvo/shell/database_side.h"

#include "common/network.h"
#include "database/network/servers.h"
#include "kt4/base/text.h"
#include "kt4/base/timer.h"
#include "kt4/files/preferences.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/program_record.h"
#include "kt4/windows/waiting_sign.h"
#include "kt4/windows/window.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/opening.h"
#include "norvo/session/company_data.h"
#include "norvo/session/configuration.h"
#include "norvo/session/connection.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/waiting.h"
#include "norvo/shell/clients_window.h"
#include "norvo/shell/company.h"
#include "norvo/shell/serving.h"

#include <algorithm>
#include <optional>

namespace norvo {

// ---- What the database asks for. It is in the middle of a call: whatever touches the company waits.

namespace {

// Texts are the addresses of UTF-8 that ends with a zero byte. Where no answer is named it is 0.
enum Request : std::int32_t {
    open_progress = 0,     // subject: the title; a: the total; b: 1 when the work can be stopped
    progress = 1,          // a: how much is done
    close_progress = 2,    //
    reset_progress = 3,    // a: the new total; b: the code of what comes next, or 0; c: its number, or 0
    progress_message = 4,  // a: the text
    text_of_code = 5,      // a: the text's code; b: where it goes; c: the room there
    alert_of_code = 6,     // a: the text's code; b: the set of buttons. Answers the button
    stored_path = 7,       // a: the FileSpec that takes the folder of the data, where the settings name one.
                           // Answers below 0 when they can't be opened
    client_ended = 8,      //
    open_message = 9,      // subject: 0 when the server is awaited, 1 for a colleague who is writing
    close_message = 10,    //
    poll_message = 11,     // answers below 0 until the user has cancelled it
    progress_code = 12,    // a: the code of the text
    error = 13,            // a: the error's code; b: where it arose; c: 1 when the program has to end
    open_own = 14,         // a progress window beside the common one. a: where its address goes; b: the total
    own_progress = 15,     // a: that address; b: how much is done
    close_own = 16,        // a: that address
    clients_changed = 18,  // somebody came, left or is about to
    stop_asked = 19,       // answers -1 once the user wants the work to end
    sleep = 20,            // a: ticks
    company_closed = 21,   // by the server
    alert = 22,            // a: the text; b: the set of buttons. Answers the button
    dictionary_path = 24,  // a: where it goes; b: the room there
    resources_folder = 25,  // a: the FileSpec that takes it, or 0
    own_folder = 28,        // the same
};

enum Subject : std::int32_t { keys = 512, archives = 513, closing = 514, update = 515, expansion = 516 };

enum class Leave { no, asking_windows, at_once, and_quit };

Leave leave = Leave::no;
bool logout_started = false;  // the windows are asked once: who refuses wants to save first
bool is_logging_in = false;   // again, to a server that was started anew

}

static std::string title_of(std::intptr_t subject)
{
    switch (subject) {
    case keys:
        return MGetString(id("RICO"));
    case archives:
        return MGetString(id("WAPR")) + (ZRTGetMode() == ProcessMode::single ? MGetString(id("MONO")) : "");
    case closing:
        return MGetString(id("WCHI"));
    case update:
        return MGetString(id("UPDF"));
    case expansion:
        return MGetString(id("EXPD"));
    default:
        return {};
    }
}

static void begin_next_work(std::intptr_t subject, int total, Code next, int number)
{
    Reset_Please_Wait(total);
    if (next == 0)
        return;
    const std::string count = number ? ' ' + std::to_string(number) : std::string();
    SetMsg_Please_Wait(title_of(subject) + count + ' ' + MGetString(next));
}

static std::string_view text_at(std::intptr_t address)
{
    return reinterpret_cast<const char*>(address);
}

static std::int32_t copy_text(std::string_view text, std::intptr_t address, std::intptr_t room)
{
    if (room > 0)
        *std::ranges::copy(
            text.substr(0, static_cast<std::size_t>(room) - 1), reinterpret_cast<char*>(address))
             .out
            = '\0';
    return 0;
}

static std::int32_t give_folder(const std::string& folder, std::intptr_t address)
{
    if (address != 0 && !folder.empty())
        *reinterpret_cast<FileSpec*>(address) = folder;
    return 0;
}

static std::int32_t give_stored_path(std::intptr_t address)
{
    SRResFile settings;
    const Result opened = open_preferences(settings);
    if (opened < 0)
        return opened;
    ignore(SR_close_generic_prefs(settings), "it was only read");
    give_folder(get_ctring_from_prefs(id("path")), address);
    return opened;
}

static std::int32_t serve_message(std::int32_t request, std::intptr_t subject)
{
    static std::optional<windows::WaitingSign> sign;
    if (request == open_message)
        sign.emplace(MGetString(subject == 0 ? text_id::PPTA : text_id::PPTC), MGetString(text_id::PPTR));
    else if (request == close_message)
        sign.reset();
    return request == poll_message && !sign->is_given_up() ? -1 : 0;
}

static std::int32_t serve_own_progress(std::int32_t request, std::intptr_t address, int count)
{
    static please_wait_state clientstatepwd;
    if (request == open_own) {
        *reinterpret_cast<please_wait_state**>(address) = &clientstatepwd;
        Open_Please_WaitEx(&clientstatepwd, "Operazione in corso", count, Waits::to_the_end);
    } else if (request == own_progress) {
        WMSelectRow(reinterpret_cast<please_wait_state*>(address)->window, id("INDI"), count);
    } else {
        Close_Please_WaitEx(reinterpret_cast<please_wait_state*>(address));
    }
    return 0;
}

std::int32_t veltozrtcallback(
    std::int32_t request, std::intptr_t subject, std::intptr_t a, std::intptr_t b, std::intptr_t c)
{
    const int number = static_cast<int>(a);
    const auto code = static_cast<Code>(a);
    switch (request) {
    case open_progress:
        Open_Please_Wait(title_of(subject), number, b & 1 ? Waits::can_be_stopped : Waits::to_the_end);
        return 0;
    case progress:
        Adjust_Please_Wait(number);
        return 0;
    case close_progress:
        Close_Please_Wait();
        return 0;
    case reset_progress:
        begin_next_work(subject, number, static_cast<Code>(b), static_cast<int>(c));
        return 0;
    case progress_message:
        SetMsg_Please_Wait(text_at(a));
        return 0;
    case progress_code:
        SetMsg_Please_Wait(MGetString(code));
        return 0;
    case stop_asked:
        return Get_Please_Wait_Status() ? -1 : 0;
    case text_of_code:
        return copy_text(MGetString(code), b, c);
    case dictionary_path:
        return copy_text(resource_file("NorvoDic.vdic"), a, b);
    case stored_path:
        return give_stored_path(a);
    case resources_folder:
        return give_folder(installed_resources(), a);
    case own_folder:
        return give_folder(program_folder() + '/', a);
    case open_message:
    case close_message:
    case poll_message:
        return serve_message(request, subject);
    case open_own:
    case own_progress:
    case close_own:
        return serve_own_progress(request, a, static_cast<int>(b));
    case sleep:
        platform::pause(number);
        return 0;
    case alert_of_code:
        return GenericAlert(MGetString(code), 1, static_cast<Code>(b));
    case alert:
        return GenericAlert(text_at(a), 1, static_cast<Code>(b));
    case error:
        Kt2Err(number, static_cast<Code>(b), {}, static_cast<int>(c));
        return 0;
    case clients_changed:
        show_clients_anew();
        return 0;
    case client_ended:
        leave = Leave::and_quit;
        return 0;
    case company_closed:
        leave = std::max(leave, Leave::at_once);
        return 0;
    default:
        return 0;
    }
}

// ---- Between the user's steps

void forget_server_word()
{
    leave = Leave::no;
    logout_started = false;
    note_connection_works();
    forget_lost_write();
    take_server_word();
}

static Result log_in_again(LogInAgain how)
{
    is_logging_in = true;
    const Result back = go_on_after_restart(how);
    is_logging_in = false;
    return back;
}

// He saves before an idle turn has noticed that the server is back.
bool return_to_server(bool may_ask)
{
    if (is_logging_in || logout_started || !offers_log_in() || database::server_is_away())
        return false;
    Result back = read_status();
    if (back == database::code::session_ended)
        back = log_in_again(may_ask ? LogInAgain::asking : LogInAgain::unasked);
    if (back.ok())
        note_connection_works();
    return back.ok();
}

// A server that has started, but hasn't opened its archive yet, is asked again.
static void go_on_again()
{
    const Result back = log_in_again(LogInAgain::asking);
    if (back.ok())
        note_connection_works();
    else if (back != database::code::no_company && back != database::code::server_silent
        && back != database::code::connection_lost)
        note_log_in_declined();
}

// What is told now would be answered by the next key, and never read.
static bool is_typing()
{
    constexpr std::uint32_t pause = 45;  // ticks
    return platform::ticks() - AppPars.lastKeyTicks < pause;
}

static void look_at_status()
{
    static Kt2SimpleTimer timer;
    static bool was_refused = false;  // changed settings wait for the timer, then
    const bool follows_settings = settings_are_old() && !is_typing() && !was_refused;
    const bool is_due = follows_settings || !timer.duration || Kt2CheckSimpleTimer(timer);
    if (is_logging_in || !is_due || !database::server_is_answering())
        return;
    const Result status = read_status();
    was_refused = !status.ok() && status != database::code::connection_lost;
    if (status.ok() && settings_are_old() && !is_typing())
        ignore(follow_company_records(), "the last copies serve");
    if (!status.ok() && is_typing())
        return;
    if (status.ok()) {
        note_connection_works();
    } else if (status == database::code::no_company) {  // its user is no more
        leave = Leave::at_once;
    } else if (status == database::code::session_ended && std::exchange(logout_started, false)) {
        note_log_in_declined();  // who was sent away comes back when he wants to
    } else if (status == database::code::session_ended && offers_log_in()) {
        go_on_again();
    } else {
        Kt2Err(status, id("UPDS"), {}, 0);
    }
    if (status == database::code::connection_lost)
        return;  // he goes on as soon as it is back, not at the next reading
    constexpr std::uint32_t tenths = 10;
    Kt2StartSimpleTimer(
        timer, tenths * static_cast<std::uint32_t>(configured(configuration::status_seconds)));
}

static void hear_server()
{
    if (is_typing())
        return;
    tell_fate_of_lost_write();
    const ServerWord word = take_server_word();
    if (word.must_leave && !holds_the_archive() && !std::exchange(logout_started, true))
        leave = std::max(leave, Leave::asking_windows);
    if (!word.message.empty())
        GenericAlert(word.message, 1, id("cont"));
}

bool a_card_is_typed_in()
{
    return std::ranges::any_of(zrt_udp.registry, [](const auto& archive) {
        const CardWindow* const card = open_card_window(*archive);
        return card && card->arch_modified();
    });
}

// Who has typed something hears why he should save it, and isn't asked to drop it.
static void close_for_server()
{
    const bool is_closed = !a_card_is_typed_in() && try2closecompany().ok();
    GenericAlert(MGetString(is_closed ? id("CLCO") : id("CLSO")), 1, id("fmbt"));
}

void serve_database()
{
    ZRTClientIdle();
    begin_due_service();
    if (question_waits())
        return;
    ZRTServerIdle(0);
    switch (std::exchange(leave, Leave::no)) {
    case Leave::no:
        if (company_is_open()) {
            look_at_status();
            hear_server();
            if (!is_typing())
                ask_about_colleagues();
        }
        follow_countdown();
        break;
    case Leave::asking_windows:
        close_for_server();
        break;
    case Leave::at_once:
        leave_closed_company();
        break;
    case Leave::and_quit:
        leave_closed_company();
        Prog_QuitApplication();
        break;
    }
}

}
