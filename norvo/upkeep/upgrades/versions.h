// What each version of the program added to the data of those before it: new fields get the value that all
// cards had until then, old fields their new form, new tables their first rows.
#pragma once

#include "norvo/upkeep/upgrades/record_walk.h"

namespace norvo {

void update_zrtdata_forx71(RecordWalk& walk);
void update_zrtdata_forx74(RecordWalk& walk);
void update_zrtdata_forx77(RecordWalk& walk);
void update_zrtdata_forx78(RecordWalk& walk);
void update_zrtdata_forx79(RecordWalk& walk);

}
