#include "norvo/shell/database_side.h"

#include "kt4/base/text.h"
#include "kt4/base/timer.h"
#include "kt4/windows/window.h"
#include "norvo/session/configuration.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/waiting.h"
#include "norvo/shell/company.h"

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
    client_ended = 8,      //
    progress_code = 12,    // a: the code of the text
    error = 13,            // a: the error's code; b: where it arose; c: 1 when the program has to end
    stop_asked = 19,       // answers -1 once the user wants the work to end
    company_closed = 21,   // by the server
    alert = 22             // a: the text; b: the set of buttons. Answers the button
};

enum Subject : std::int32_t { keys = 512, archives = 513, closing = 514, update = 515, expansion = 516 };

enum class Leave { no, asking_windows, at_once, and_quit };

Leave leave = Leave::no;

}

static std::string title_of(std::intptr_t subject)
{
    switch (subject) {
    case keys:
        return MGetString(id("RICO"));
    case archives:
        return MGetString(id("WAPR"));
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

static std::int32_t copy_text(Code text, char* to, std::size_t room)
{
    const std::string found = MGetString(text).substr(0, room ? room - 1 : 0);
    if (room)
        *std::ranges::copy(found, to).out = '\0';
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
        return copy_text(code, reinterpret_cast<char*>(b), static_cast<std::size_t>(c));
    case alert_of_code:
        return GenericAlert(MGetString(code), 1, static_cast<Code>(b));
    case alert:
        return GenericAlert(text_at(a), 1, static_cast<Code>(b));
    case error:
        Kt2Err(number, static_cast<Code>(b), {}, static_cast<int>(c));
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
    take_server_word();
}

static void look_at_status()
{
    static Kt2SimpleTimer timer;
    if (timer.duration && !Kt2CheckSimpleTimer(timer))
        return;
    if (const Result status = read_status(); status < 0)
        Kt2Err(status, id("UPDS"), {}, 0);
    constexpr std::uint32_t tenths = 10;
    Kt2StartSimpleTimer(
        timer, tenths * static_cast<std::uint32_t>(configured(configuration::status_seconds)));
    const ServerWord word = take_server_word();
    if (word.must_leave)
        leave = std::max(leave, Leave::asking_windows);
    if (!word.message.empty())
        GenericAlert(word.message, 1, id("cont"));
}

void serve_database()
{
    ZRTClientIdle();
    const bool question_waits = platform::front_window() != TopDocument();
    if (question_waits)
        return;
    ZRTServerIdle(0);
    switch (std::exchange(leave, Leave::no)) {
    case Leave::no:
        if (company_is_open())
            look_at_status();
        break;
    case Leave::asking_windows:
        ignore(try2closecompany(), "the server ends the session if need be");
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
