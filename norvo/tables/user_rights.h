// What a user may do, as a list that a person reads and ticks.
#pragma once

#include "norvo/cards/list_dialog.h"
#include "norvo/session/session.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

struct Operation {
    Code code = 0;
    int rights = right::any;
};

struct UserRights {
    std::vector<Operation> operations;  // in the order of the program's list
    std::vector<FieldOption> fields;    // those that aren't free to change
};

UserRights all_rights();
// Between the rights and the user's record, which has room for 256 operations. One that the record doesn't
// name keeps its rights.
void read_operations(std::span<const std::byte> user, UserRights& rights);
void write_operations(const UserRights& rights, std::span<std::byte> user);

// True when the person changed them and pressed OK.
bool show_rights(UserRights& rights, Purpose purpose);

}
