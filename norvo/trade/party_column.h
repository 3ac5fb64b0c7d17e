// In lists and lookups the name of whom a card is about, for his code alone says little:
//
//     {id("DBPA"), name_party<DBPA::party>},     among the area's lists
#pragma once

#include "database/records.h"
#include "norvo/cards/column_search.h"
#include "norvo/session/field_text.h"
#include "records/DBCF.h"

namespace norvo {

template <class Of, class Value> constexpr Code archive_of(const TypedField<Of, Value>&)
{
    return Of::code;
}

template <auto party> void name_party(ListLogic& list)
{
    list.columns = {{.title = "Ragione sociale",
        .width = 30,
        .text = [](ConstBytes record) -> std::string {
            return find_record(DBCF::by_code(field_text(party.in(record))))[DBCF::CFDE];
        },
        .find =
            [](const SoughtName& name) {
                return records_with_codes(
                    archive_of(party), party, codes_called(*getnamedarchinfo(DBCF::code), name));
            },
        .names = party.id}};
}

}
