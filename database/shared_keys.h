// Keys that several cards may share, as an alternative code or a supplier's.
#pragma once

#include "database/records.h"
#include "kt4/base/text.h"

#include <string>

namespace norvo {

// Partners may write a code in small letters. People type capitals; earlier programs kept it as a file had
// it.
template <class Of> std::string code_on_file(const TypedKey<Of, std::string>& key, const std::string& code)
{
    const std::string typed = utf8_to_capitals(code);
    return typed == code || has_record(key(code)) ? code : typed;
}
template <class Of> KeyValue<Of> as_on_file(const TypedKey<Of, std::string>& key, const std::string& code)
{
    return key(code_on_file(key, code));
}

// One that is marked as deleted comes last. A blank finds none, though many cards may have no such code.
template <class Of> Found<Of> find_in_use(const KeyValue<Of>& key)
{
    if (trim(key.value).empty())
        return {{}, database::code::key_not_found};
    const Found<Of> first = find_record(key);
    if (first && first[any_card::deleted])
        for (const auto& card : scan(key))
            if (!card[any_card::deleted])
                return {card, 0};
    return first;
}

}
