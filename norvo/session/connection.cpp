#include "norvo/session/connection.h"

#include "database/network/codes.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"

#include <utility>

namespace norvo {

static std::int32_t told = 0;

bool is_loss_of_connection(std::int32_t code)
{
    return code == database::code::connection_lost || code == database::code::session_ended;
}

void tell_loss_of_connection(std::int32_t code)
{
    if (std::exchange(told, code) != code)
        GenericAlert(failure_in_words(code), 1, id("fmbt"));
}

void note_loss_as_told(std::int32_t code)
{
    if (is_loss_of_connection(code))
        told = code;
    else if (code == database::code::answer_lost)
        told = database::code::connection_lost;
}

void note_connection_works()
{
    told = 0;
}

}
