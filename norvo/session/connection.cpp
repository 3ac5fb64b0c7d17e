/*
 * Remembers in static variables what the person already knows of a broken connection, so that a
 * row of calls failing with the same code gives one alert. A failure sets told; the server's next
 * answer clears it and has the lists read anew. Reads and writes go through wrappers that try once
 * more after return_to_server has succeeded. A write whose answer was lost stays in in_doubt until
 * its fate is known.
 */
#include "norvo/session/connection.h"

#include "common/network.h"
#include "database/network/codes.h"
#include "database/network/servers.h"
#include "database/network/watched.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

#include <utility>

namespace norvo {

static std::int32_t told = 0;      // since the server last answered
static std::int32_t in_doubt = 0;  // the write of which the person was told so
static bool log_in_declined = false;
static bool (*return_to_server)(bool may_ask) = nullptr;

bool is_loss_of_connection(std::int32_t code)
{
    return code == database::code::connection_lost || code == database::code::session_ended;
}

void tell_loss_of_connection(std::int32_t code)
{
    // The new code is stored before the comparison: a repeated one stays silent, while
    // session_ended after connection_lost is told.
    if (std::exchange(told, code) != code)
        tell_until(failure_in_words(code),
            [=] { return code == database::code::connection_lost && !database::server_is_away(); });
}

void note_loss_as_told(std::int32_t code)
{
    if (is_loss_of_connection(code))
        told = code;
    // A session that has ended anew offers the log-in again; other codes leave the refusal as it
    // was.
    log_in_declined &= code != database::code::session_ended;
    if (code != database::code::answer_lost)
        return;
    told = database::code::connection_lost;
    in_doubt = database::last_lost_write();
}

// What a list couldn't read meanwhile is read now.
void note_connection_works()
{
    if (std::exchange(told, 0) != 0)
        invalidate_all_indexes();
    log_in_declined = false;
}

void forget_lost_write()
{
    in_doubt = 0;
}

void note_log_in_declined()
{
    tell_loss_of_connection(database::code::session_ended);
    log_in_declined = true;
}

bool offers_log_in()
{
    return !log_in_declined;
}

bool returns_to_server()
{
    return return_to_server && return_to_server(false);
}

void install_return_to_server(bool (*procedure)(bool may_ask))
{
    return_to_server = procedure;
}

std::int32_t ask_server(const std::function<std::int32_t()>& call)
{
    const std::int32_t answer = database::watched(call);
    return is_loss_of_connection(answer) && returns_to_server() ? database::watched(call) : answer;
}

Result write_to_server(const std::function<Result()>& write)
{
    const Result written = write();
    // Repeated at most once, and not for answer_lost: that write may be stored already.
    return is_loss_of_connection(written) && return_to_server && return_to_server(true) ? write() : written;
}

Result fate_of_lost_write(std::int32_t write)
{
    const Result fate = database::fate_of_write(write);
    if (!is_loss_of_connection(fate))
        in_doubt = 0;
    return fate;
}

void tell_fate_of_lost_write()
{
    // While told is set the server hasn't answered, so note_connection_works has to come first.
    if (in_doubt == 0 || told != 0)
        return;
    const Result fate = fate_of_lost_write(in_doubt);
    if (in_doubt != 0)
        told = database::code::connection_lost;  // again
    else
        GenericAlert(MGetString(fate.ok()                             ? text_id::RTno
                             : fate == database::code::stored_already ? text_id::RTsi
                                                                      : text_id::RTfo),
            1, id("fmbt"));
}

}
