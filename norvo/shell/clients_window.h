// Who is connected: the window from which they are warned and sent away.
#pragma once

#include "norvo/shell/serving.h"

namespace norvo {

void open_clients(WhenAlone proposed = WhenAlone::nothing);
void show_clients_anew();  // where the window is open

}
