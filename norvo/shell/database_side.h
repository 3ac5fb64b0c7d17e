// What the database asks of the program while it works, and what its server has to say to the user.
#pragma once

#include "database/client.h"

namespace norvo {

std::int32_t veltozrtcallback(
    std::int32_t request, std::intptr_t subject, std::intptr_t a, std::intptr_t b, std::intptr_t c);

// In the outermost loop, now and then: counts are refreshed, messages shown, and a company that the server
// has closed or wants closed is left.
void serve_database();
void forget_server_word();            // a company opens
bool return_to_server(bool may_ask);  // for returns_to_server
bool a_card_is_typed_in();

}
