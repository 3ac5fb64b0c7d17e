// The end of the desktop's session, as the user logs out.
#pragma once

namespace platform {

// While something is typed that a question is still to be asked about, the session goes on, and the program
// gets its EventKind::quit. To be said anew whenever that changes.
void keep_session(bool keep);

}
