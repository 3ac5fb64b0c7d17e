// Backups of the open company: one for each day of the week, in a folder beside the companies.
#pragma once

namespace norvo {

void do_backup();         // says where the copy lies, or why there is none
void remind_of_backup();  // when the last one is some days old

}
