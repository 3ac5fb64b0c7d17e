// In lists and lookups the name of whom a card is about, for his code alone says little:
//
//     {id("DBPA"), name_party<DBPA::party>},     among the area's lists
#pragma once

#include "database/records.h"
#include "norvo/cards/list_logic.h"
#include "norvo/session/field_text.h"
#include "records/DBCF.h"

namespace norvo {

template <auto party> void name_party(ListLogic& list)
{
    list.columns = {{"Ragione sociale", 20, [](ConstBytes record) -> std::string {
                         return find_record(DBCF::by_code(field_text(party.in(record))))[DBCF::CFDE];
                     }}};
}

}
