// Cards that another installation has sent are stored here, each exactly once: its mark is kept with it. They
// come with their rows, the lots of their goods and their shares of the cost centres, under numbers of their
// own.
#pragma once

#include "kt4/files/file.h"

namespace norvo {

// Reads some of what waits in the incoming folder, and answers whether there is more. A file that has been
// read goes into "Old". Cards that couldn't be taken stand in a log beside it; corrected, and under the name
// of the file, it is read like any other.
bool do_auto_import(const FileSpec& incoming);
void stop_auto_import();  // the archive closes; what is left is read another time

}
