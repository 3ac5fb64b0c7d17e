// A client's connection breaks: the person hears one sentence, however many calls fail for it.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <functional>

namespace norvo {

bool is_loss_of_connection(std::int32_t code);
void tell_loss_of_connection(std::int32_t code);  // unless it has been told
void note_loss_as_told(std::int32_t code);        // in another message
void note_connection_works();                     // the server has answered

int failures_told();  // of any kind, since the start: nobody hears twice of one

// Once a session has ended the person may log in again. Who declines is asked anew when he misses it.
void note_log_in_declined();
bool offers_log_in();

// Whether he who saves may try again at once: the server is back, or was started anew and lets him in
// unasked. Never inside a transaction, whose beginning would be lost.
bool returns_to_server();
void install_return_to_server(bool (*procedure)(bool may_ask));  // for his name and password

// What the call answers, or why it couldn't read something. It is made again where that was a server that is
// back by now: a question in front keeps idle turns from noticing it.
std::int32_t ask_server(const std::function<std::int32_t()>& call);

// The same for what is written from such a window. Where the server wants his password he gives it here: no
// idle turn would ask for it.
Result write_to_server(const std::function<Result()>& write);

// A write whose answer was lost is stored, or it isn't. Whoever repeats it asks first; else the person hears
// of it as soon as the connection is back.
Result fate_of_lost_write(std::int32_t write);  // as database::fate_of_write
void tell_fate_of_lost_write();
void forget_lost_write();  // another company opens

}
