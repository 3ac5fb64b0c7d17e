// What forms need of the program: the words of a refusal, the lists they offer, the search of a code, and the
// checks of Italian codes.
#pragma once

#include <functional>

namespace norvo {

void install_form_services();

// For work that must wait until the window that asks for it has closed.
void when_idle(std::function<void()> work);
void card_idle();  // the program's idle turn

}
