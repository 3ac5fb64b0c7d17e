// Opening and closing a company: its archive, its user, its registry.
#pragma once

#include "kt4/base/error.h"

#include <functional>
#include <string>

namespace norvo {

// Opens an archive by its path or by its name; without one the user picks it. A client joins its server.
// Answers below 0 when it isn't open; the user has been told why, and works on in the one that was open
// before.
Result do_opencompany(const std::string& archive = {});
bool is_open_here(const std::string& archive);  // by its path or its name
// Closes the open archive for what `open` puts in its place; if that fails, the person works on in it.
Result open_instead(const std::function<Result()>& open);
Result do_closecompany();   // the windows must be closed already; refused while others are connected
Result try2closecompany();  // asks the windows first; one may refuse
// Nobody is asked: false when colleagues are at work, or a window refuses. Today's copy is made before.
bool close_for_the_night();
// For the same user, in the company, year and warehouse where he was. Nothing where none was closed.
Result open_after_the_night();
// Opens an archive that nobody sees, while no company is open: no log-in, no service, no copies of its own,
// and it isn't the last one that was open. `work` has all rights, and nobody is asked anything.
Result work_in_archive(const std::string& path, const std::function<Result()>& work);
void leave_closed_company();  // the server has closed it: nothing can be saved any more
// The server was started anew: whoever works here logs in again, and his windows stay. Unasked he does so
// only where there is nothing to ask or to tell him.
enum class LogInAgain { unasked, asking };
Result go_on_after_restart(LogInAgain how);

// The session works on the current fiscal year, or on the previous one while that is open.
void cambiaesercizio();
// Once a day, in idle turns: the new year was opened early, and the program has run on into it. Work goes on
// there, as after a new start.
void go_on_in_new_year();
bool previous_year_is_open();

// Another company or warehouse of the archive, once all windows are closed: a refusing one keeps the old.
void go_to_company(int number);   // from 1
void go_to_warehouse(int place);  // from 1, in the order of their codes

std::string last_archive();  // opened last on this machine; where the open dialog begins

}
