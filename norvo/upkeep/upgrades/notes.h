// Earlier versions knew a card's notes by its number alone.
#pragma once

#include "norvo/session/error_file.h"
#include "norvo/upkeep/upgrades/record_walk.h"

namespace norvo {

// What was found, beside the archive: "NAME_DBNO.txt".
class OwnerList {
public:
    OwnerList();
    ~OwnerList();
    OwnerList(const OwnerList&) = delete;
    OwnerList& operator=(const OwnerList&) = delete;
    void add(std::string_view line);

private:
    ErrorFile file;
};

// Gives each of this company's notes the code and the number of its card.
void update_notes_noscan(RecordWalk& walk, OwnerList& list);

}
