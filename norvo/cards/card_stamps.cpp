/*
 * Describes the creation and change stamps in the card header as search columns, and turns a typed
 * user name into the number such a column holds. number_of_user() doesn't know which column the
 * text is for, so ask is_user() first.
 */
#include "norvo/cards/card_stamps.h"

#include "database/card_header.h"
#include "database/client.h"
#include "kt4/base/text.h"
#include "records/TBPU.h"

#include <algorithm>

namespace norvo {

static constexpr Code made_by = id("WHOC");
static constexpr Code changed_by = id("WHOM");

std::vector<IndexColumn> columns_of_stamps()
{
    using namespace database::card_header;
    // Length and offset come from the header's own field, so the column reads the stamp where it
    // lies in the record.
    const auto column = [](const char* title, Code id, const Field& place, std::uint16_t type) {
        return IndexColumn {.title = title, .item = {id, type, place.length, place.offset}};
    };
    return {column("Creata il", id("DTCR"), created.day, item_type::date),
        column("Creata alle", id("ORCR"), created.time, item_type::time),
        column("Creata da", made_by, created.user, item_type::integer),
        column("Modificata il", id("DTUM"), modified.day, item_type::date),
        column("Modificata alle", id("ORUM"), modified.time, item_type::time),
        column("Modificata da", changed_by, modified.user, item_type::integer)};
}

bool is_user(Code field)
{
    return field == made_by || field == changed_by;
}

std::string number_of_user(const std::string& typed)
{
    // Also true of empty text, which comes back without a lookup.
    if (std::ranges::all_of(typed, is_digit))
        return typed;
    // The plain name is tried first and the first hit wins: "anna", then "*anna".
    for (const std::string& name : {to_utf8(typed), '*' + to_utf8(typed)}) {  // an administrator's has a star
        const auto named = TBPU::by_name(name);
        RecordSpec user;  // by his number alone a client would ask for his whole card, which few may read
        if (ZRTKey2RecSpec(TBPU::code, named.number, named.bytes(), &user))
            return std::to_string(user.id);
    }
    return typed;
}

}
