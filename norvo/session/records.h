// Small services around single records, scans and their errors.
#pragma once

#include "database/client.h"
#include "norvo/session/field_text.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <cstring>

inline void SomethingIsWrong(Result error)
{
    Kt2Err(error, id("SOME"), {}, 0);
}
// What ended a scan, unless there was simply no more.
inline void check_normal_error_after_scan(Result result)
{
    if (!result.ok() && result != database::code::end_of_walk)
        Kt2Err(result, id("ENDS"), {}, 0);
}

inline std::int32_t get_num_in_file(Code archive)
{
    return std::max(0, norvo::numinfile_from_status(archive));
}

// The record's id, 0 when no record has the key, -1 when it can't be read. Stock figures are those of the
// session's warehouse.
inline std::int32_t ZRTGetRefnArchFromKey(Code archive, int key, ConstBytes value, RecordBytes record)
{
    const std::int32_t found = ZRTKey2RecID(archive, key, value);
    if (found <= 0)
        return 0;
    return ZRTGetArchFromRecID(archive, found, record).ok() ? found : -1;
}

// A field's text with a closing zero; -1 and an empty text for a blank field or one that has no room.
inline int field_to_cstring(std::span<char> text, std::span<const std::byte> field)
{
    const std::string_view value = norvo::stored_text(field);
    const bool fits = !value.empty() && value.size() < text.size();
    if (fits)
        std::ranges::copy(value, text.begin());
    text[fits ? value.size() : 0] = 0;
    return fits ? 0 : -1;
}
