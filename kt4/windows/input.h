// Long work in a window that isn't modal: keys and clicks must not reach the windows around it meanwhile.
#pragma once

struct WMRecord;

// Until it closes, or until none is given.
void keep_input_in(const WMRecord* record);
bool input_is_kept();
