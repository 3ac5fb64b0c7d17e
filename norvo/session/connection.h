// A client's connection breaks: the person hears one sentence, however many calls fail for it.
#pragma once

#include <cstdint>

namespace norvo {

bool is_loss_of_connection(std::int32_t code);
void tell_loss_of_connection(std::int32_t code);  // unless it has been told
void note_loss_as_told(std::int32_t code);        // in another message
void note_connection_works();

}
