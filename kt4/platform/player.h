// What the event loop asks of the installed player, who sits in the user's place.
#pragma once

#include "kt4/platform/desktop.h"

namespace platform {

Player* player();

// Lets the player act. Ends the process when he has had enough.
void ask_player();

}
