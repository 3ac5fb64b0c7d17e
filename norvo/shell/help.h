// On-line help: pages that the person's browser shows.
#pragma once

namespace norvo {

enum class Help { how_to, this_window };
void open_onlinehelp(Help wanted);

}
