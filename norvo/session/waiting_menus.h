// Menus rest behind the window of long work (waiting.h) too; they are a higher room's.
#pragma once

namespace norvo {

void install_menus_behind(void (*follow)());  // called once the window is there

}
