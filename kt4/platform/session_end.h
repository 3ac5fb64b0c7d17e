// The end of the desktop's session, as the user logs out.
#pragma once

namespace platform {

// Asked as the session ends, on the main thread: whether something is typed that a question is still to be
// asked about. Then the session goes on, and the program gets its EventKind::quit.
void install_session_guard(bool (*must_stay)());

}
