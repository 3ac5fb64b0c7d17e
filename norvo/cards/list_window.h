// List windows: an archive's records one per row, and what can be done with the current one.
#pragma once

#include "norvo/cards/list_view.h"

#include <memory>

namespace norvo {

// What the list window and the card window of an archive share. It lives as long as one of them.
struct SharedList {
    ListView view;
    int row = 0;  // the current one; the row after the last stands for a new card
};
std::shared_ptr<SharedList> shared_list(const archinfo& archive);

// The archive's list window, when it is open, shows the rows and the current one as they are now.
void show_list(const archinfo& archive);
void follow_list(const archinfo& archive);  // the same after others have written: who has scrolled stays
void follow_lists_behind(const platform::Window* front);  // all that stand beside it
// The same after its columns changed.
void show_columns(const archinfo& archive, const std::vector<IndexColumn>& former);

int fair_list_width(const archinfo& archive);  // of its open window: the names in sight are whole

void open_list_window(const archinfo& archive);  // or brings it forward

// Before a row is worked on; the person hears why it can't: it is damaged, or was deleted since.
bool can_be_read(ListView& view, int row);

// The title of an archive's windows: its name and the company's.
std::string archive_title(const archinfo& archive);

}
