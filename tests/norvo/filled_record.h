// A record of any archive with something in each field.
#pragma once

#include "database/archive.h"
#include "kt4/base/record.h"
#include "rules/decimal.h"
#include "rules/record.h"

#include <string>
#include <vector>

namespace norvo {

// Every text is full of Z, every figure 1: whatever refers to a card finds the one that was filled so.
inline std::vector<std::byte> filled_record(const database::Archive& archive)
{
    constexpr std::size_t pair = 16;
    std::vector<std::byte> record(archive.length);
    for (const Field& field : archive.fields) {
        const auto place = field.in(std::span(record));
        if (item_type::is_text(field.type))
            stored::put_text(place, std::string(field.length, 'Z'));
        else if (field.type == item_type::fixed)
            rules::Dec(1).store(place);
        else if (field.type == item_type::time)
            stored::put_number(place, 1000);  // a second
        else if (field.length == pair)
            stored::As<rules::LireEuro>::write(place, {1, 1});
        else if (field.length <= 4)
            stored::put_number(place, 1);
    }
    return record;
}

}
