// Opening and closing a company: its archive, its user, its registry.
#pragma once

#include "kt4/base/error.h"

#include <string>

namespace norvo {

// Without a path the user picks the archive. Answers below 0 when no company is open afterwards.
Result do_opencompany(const std::string& path = {});
Result do_closecompany();   // the windows must be closed already
Result try2closecompany();  // asks the windows first; one may refuse

// An archive by its path, by its file name, or by its name in the program's folder; empty when there is none.
std::string find_archive_file(const std::string& name);
std::string last_archive();  // opened last on this machine; where the open dialog begins

}
