#include "norvo/shell/serving.h"

#include "common/network.h"
#include "database/network/servers.h"
#include "database/network/service.h"
#include "kt4/base/timer.h"
#include "kt4/windows/window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/shell/company.h"

#include <algorithm>
#include <utility>

namespace norvo {

// ---- The service

// Who hasn't opened the network expects nobody: a second Norvo on his machine may well have the port.
static void tell_if_unreachable(Result listening)
{
    if (configured(configuration::open_to_network))
        ignore(tell_failure(listening, MGetString(text_id::SVSV)), "the work here goes on");
}

void hand_over_configuration()
{
    if (const Result set = ZRTClientSetConfPGM(convert_CPGMtoCLCP()); !set.ok())
        Kt2Err(set, id("SETC"), {}, 0);
    tell_if_unreachable(ZRTServerSetConfPGM(convert_CPGMtoSRCP()));
}

static bool is_due = false;

void start_service()
{
    is_due = ZRTGetMode() == ProcessMode::server;
}

void begin_due_service()
{
    if (std::exchange(is_due, false))
        tell_if_unreachable(ZRTServerStartService(settings_folder() + "/server.key"));
}

void stop_service()
{
    stop_countdown();
    is_due = false;
    ignore(ZRTServerStopService(0), "it is gone in any case");
}

int get_real_num_clients()
{
    return holds_the_archive() ? std::max(0, ZRTClientNum() - 1) : 0;
}

// ---- The countdown

static std::optional<Kt2SimpleTimer> countdown;
static WhenAlone when_alone = WhenAlone::nothing;

using Tenths = std::chrono::duration<std::uint32_t, std::deci>;

void start_countdown(std::chrono::minutes length, WhenAlone then)
{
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
    return std::chrono::ceil<std::chrono::seconds>(Tenths(Kt2RemainigSimpleTimer(*countdown)));
}

void follow_countdown()
{
    if (countdown && Kt2CheckSimpleTimer(*countdown)) {
        countdown.reset();
        platform::beep();
        ignore(tell_failure(ZRTRemoveClient(-1), MGetString(text_id::CLNO)), "they stay");
    }
    if (when_alone == WhenAlone::nothing || get_real_num_clients() > 0)
        return;
    const WhenAlone now = when_alone;
    stop_countdown();
    if (now == WhenAlone::quit)
        Prog_QuitApplication();
    else
        ignore(try2closecompany(), "a window that stays open says why");
}

}
