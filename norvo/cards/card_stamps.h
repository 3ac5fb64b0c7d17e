// Who made a card and who changed it last, and when: the database notes that with each, and a search can ask
// for it.
#pragma once

#include "norvo/session/session.h"

#include <string>
#include <vector>

namespace norvo {

std::vector<IndexColumn> columns_of_stamps();
bool is_user(Code field);  // one of them that holds a user's number
// Of a user's name, as typed; a number stays. What is neither stays too.
std::string number_of_user(const std::string& typed);

}
