// A window on a desk too small for it.
#pragma once

#include "kt4/windows/record.h"

namespace windows {

// Gives all above the foot its spot where there is less room than it was laid out for: buttons draw together,
// what stands side by side goes on below, and rows become few. Answers how large a window would show all of
// it. Nothing stands in the air at both sides unless it is wider than the room.
Size place_in_less(const WMRecord& record, Size room, int foot, int air);

// Where a thing lies once its group has no more than this room across.
Rect drawn_together(Rect thing, const Rect& group, const Rect& room);

}
