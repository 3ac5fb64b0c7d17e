// What a user may do, as his record of 'TBPU' lists it: archives and commands, each with a word of rights.
#pragma once

#include "records/TBPU.h"

#include <span>
#include <vector>

namespace rules {

struct ListedOperation {
    Code code = 0;
    std::uint16_t rights = 0;
};

std::vector<ListedOperation> listed_operations(RecordView<TBPU::Stored> user);
// Those that the record has no room for are left out.
void list_operations(RecordRef<TBPU::Stored> user, std::span<const ListedOperation> operations);

}
