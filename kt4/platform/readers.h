// What screen readers find in our painted windows.
#pragma once

namespace platform {

class Canvas;

void install_readers();
void tell_readers_of_focus(Canvas& canvas);  // after what the canvas shows has changed

}
