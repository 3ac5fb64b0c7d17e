// Backups of the open company: one for each day of the week, in a folder beside the companies.
#pragma once

namespace norvo {

void do_backup();  // says where the copy lies, or why there is none

void remind_of_backup();      // a company has opened: when the last copy is some days old, if that is wanted
void back_up_what_changed();  // a company closes

}
