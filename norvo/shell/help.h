// On-line help: pages that the person's browser shows.
#pragma once

namespace norvo {

enum class Help { how_to, this_window, web_site, support };
void open_onlinehelp(Help wanted);

}
