// An instalment that is put off: its day stands in the open item and on the bill that collects it, and where
// one changes the other follows.
#pragma once

#include "kt4/base/error.h"
#include "records/DBEF.h"
#include "records/DBPA.h"

#include <string>

namespace norvo {

// The item as it was before it got other instalments, and as it is stored now. `left` names the bills that
// stay as they were: a bank has them, they collect other invoices as well, a part has been paid, he pays
// otherwise now, or the item is somebody else's.
Result carry_into_bills(RecordView<DBPA::Stored> before, RecordView<DBPA::Stored> after, std::string& left);
// The same for a bill that falls due on another day. `left` names the invoices whose instalments stay: that
// of the day isn't what the bill collects.
Result carry_into_items(RecordView<DBEF::Stored> before, RecordView<DBEF::Stored> after, std::string& left);

void tell_what_stays(Code text, const std::string& left);  // unless it is empty

}
