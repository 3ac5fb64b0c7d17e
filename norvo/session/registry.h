// Fills and empties the registry of archives, for the company load.
#pragma once

#include "kt4/files/named_table.h"
#include "norvo/session/session.h"

namespace norvo {

// Needs the session's status table, and the field options of the user who works.
Result open_registry();
void close_registry();
// None when the database doesn't know it. What the dictionary says of fields heads its columns.
std::unique_ptr<archinfo> make_archinfo(const ArchiveDef& definition, const ATTable& descriptions);
const StatusEntry* status_of(Code archive);  // none: the status table doesn't name it
// After a new status table or another user: counts and field options are taken anew.
void refresh_registry();
std::vector<Kt2DataItem> layout_of(std::span<const Field> fields);

}
