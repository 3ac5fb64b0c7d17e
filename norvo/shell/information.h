// The window that says what Norvo is, its version and where its files lie.
#pragma once

namespace norvo {

void open_information();

}
