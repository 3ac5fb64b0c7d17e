/*
 * Opens the archive in use to other clients and decides whether they may enter. start_service
 * marks the service as due; begin_due_service, called later, opens it with others kept out until
 * the kept answer for this archive is applied. A changed configuration passes through the same
 * answers, which lie in one text of the settings. The countdown has two parts, a timer that asks
 * the clients to leave and what to do once they are gone, and neither happens unless
 * follow_countdown is called again and again.
 */
#include "norvo/shell/serving.h"

#include "common/network.h"
#include "database/engine.h"
#include "database/network/servers.h"
#include "database/network/service.h"
#include "kt4/base/timer.h"
#include "kt4/windows/window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/shell/company.h"
#include "norvo/shell/settings.h"

#include <algorithm>
#include <sstream>
#include <utility>

namespace norvo {

// ---- The service

// Who hasn't opened the network expects nobody: a second Norvo on his machine may well have the port.
static void tell_if_unreachable(Result listening)
{
    if (configured(configuration::open_to_network))
        ignore(tell_failure(listening, MGetString(text_id::SVSV)), "the work here goes on");
}

// ---- For which archives the network is open. The text has a word for each: its number behind a sign.

enum class Colleagues { unknown, let_in, kept_out };

static constexpr Code answers = id("coll");
static bool is_to_be_asked = false;

// With "+17 -23" kept, archive 17 gives let_in, 23 gives kept_out and 42 gives unknown. The number
// is compared whole, so 1 doesn't match 17.
static Colleagues answer_about(std::int64_t archive)
{
    std::istringstream words(get_ctring_from_prefs(answers));
    for (std::string word; words >> word;)
        if (word.substr(1) == std::to_string(archive))
            return word[0] == '+' ? Colleagues::let_in : Colleagues::kept_out;
    return Colleagues::unknown;
}

bool colleagues_are_let_in()
{
    return configured(configuration::open_to_network)
        && answer_about(database::identity_of_open_archive()) == Colleagues::let_in;
}

static Result follow_answer()
{
    return database::keep_others_out(!colleagues_are_let_in());
}

static Result keep_answer(Colleagues answer)
{
    const std::string archive = std::to_string(database::identity_of_open_archive());
    // The new answer goes first and an older one about the same archive is left out: with "+17
    // -23" kept, refusing 17 gives "-17 -23".
    std::string kept = (answer == Colleagues::let_in ? '+' : '-') + archive;
    std::istringstream words(get_ctring_from_prefs(answers));
    for (std::string word; words >> word;)
        if (word.substr(1) != archive)
            kept += ' ' + word;
    put_ctring_from_prefs(answers, kept);
    return follow_answer();
}

void ask_about_colleagues()
{
    if (!std::exchange(is_to_be_asked, false) || !database::service_is_listening())
        return;
    std::string question = MGetString(text_id::COLL, {zrt_udp.archive_name});
    if (ZRTNeedsUserName() == passwords_off)
        question += "\n\n" + form_error_text(warning::open_without_passwords);
    tell_if_unreachable(
        keep_answer(agreed(question, "&Apri la rete") ? Colleagues::let_in : Colleagues::kept_out));
}

// Who opens the network means the archive that he works in. Who looks through the settings again may have
// thought better of it.
static Result follow_network_setting()
{
    static bool was_open = false;
    const bool is_open = configured(configuration::open_to_network);
    // The state is noted before the test for an open company. A setting that is already on when
    // the first call finds no company therefore doesn't count later as opening the network.
    const bool opens_now = !std::exchange(was_open, is_open) && is_open;
    if (!company_is_open() || !holds_the_archive() || !is_open)
        return 0;
    if (opens_now)
        return keep_answer(Colleagues::let_in);
    is_to_be_asked = !colleagues_are_let_in();
    return 0;
}

void hand_over_configuration()
{
    if (const Result set = ZRTClientSetConfPGM(convert_CPGMtoCLCP()); !set.ok())
        Kt2Err(set, id("SETC"), {}, 0);
    const Result listening = ZRTServerSetConfPGM(convert_CPGMtoSRCP());  // on the new port, before it opens
    const Result opened = follow_network_setting();
    tell_if_unreachable(listening.ok() ? opened : listening);
}

static bool is_due = false;

void start_service()
{
    is_due = ZRTGetMode() == ProcessMode::server;
}

void begin_due_service()
{
    if (!std::exchange(is_due, false))
        return;
    // Others are kept out before the service starts; follow_answer lets them in afterwards if this
    // archive's answer says so.
    ignore(database::keep_others_out(true), "it doesn't run yet");
    tell_if_unreachable(ZRTServerStartService(settings_folder() + "/server.key"));
    tell_if_unreachable(follow_answer());
    is_to_be_asked = configured(configuration::open_to_network)
        && answer_about(database::identity_of_open_archive()) == Colleagues::unknown;
}

void stop_service()
{
    stop_countdown();
    is_due = false;
    is_to_be_asked = false;
    ignore(ZRTServerStopService(0), "it is gone in any case");
}

int get_real_num_clients()
{
    // This program counts as a client itself, hence one less; a count of 0 doesn't become -1.
    return holds_the_archive() ? std::max(0, ZRTClientNum() - 1) : 0;
}

// ---- The countdown

static std::optional<Kt2SimpleTimer> countdown;
static WhenAlone when_alone = WhenAlone::nothing;

using Tenths = std::chrono::duration<std::uint32_t, std::deci>;

void start_countdown(std::chrono::minutes length, WhenAlone then)
{
    // Five minutes are 3000 tenths; zero minutes become one tenth.
    Kt2StartSimpleTimer(countdown.emplace(), std::max<Tenths>(length, Tenths(1)).count());
    when_alone = then;
}

void stop_countdown()
{
    countdown.reset();
    when_alone = WhenAlone::nothing;
}

std::optional<std::chrono::seconds> countdown_left()
{
    if (!countdown)
        return {};
    // Rounded up: 25 tenths left are told as 3 seconds.
    return std::chrono::ceil<std::chrono::seconds>(Tenths(Kt2RemainigSimpleTimer(*countdown)));
}

void follow_countdown()
{
    if (countdown && Kt2CheckSimpleTimer(*countdown)) {
        // Without the timer the request goes out once, while when_alone stays and waits for the
        // last client to go.
        countdown.reset();
        platform::beep();
        ignore(tell_failure(ZRTRemoveClient(-1), MGetString(text_id::CLNO)), "they stay");
    }
    // This doesn't wait for the timer: if the others leave early, the next call quits or closes.
    if (when_alone == WhenAlone::nothing || get_real_num_clients() > 0)
        return;
    // stop_countdown clears when_alone, so it is copied first; clearing it before acting keeps a
    // nested call from acting a second time.
    const WhenAlone now = when_alone;
    stop_countdown();
    if (now == WhenAlone::quit)
        Prog_QuitApplication();
    else
        ignore(try2closecompany(), "a window that stays open says why");
}

}
