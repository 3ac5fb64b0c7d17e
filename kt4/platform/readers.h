// What screen readers find in our painted windows.
#pragma once

namespace platform {

void install_readers();

}
