#include "norvo/cards/column_search.h"

#include "database/records.h"
#include "norvo/cards/conditions.h"
#include "norvo/session/columns.h"
#include "norvo/session/field_text.h"

#include <set>

namespace norvo {

using Records = std::vector<RecordSpec>;

bool is_called(std::string_view name, std::string_view typed, KeySearch search)
{
    const std::string own = folded(from_utf8(name));
    const std::string wanted = folded(from_utf8(typed));
    return search == KeySearch::exact     ? own == wanted
        : search == KeySearch::from_start ? own.starts_with(wanted)
                                          : own.find(wanted) != own.npos;
}

Records records_with_codes(Code archive, const Field& field, const std::vector<std::string>& codes)
{
    const archinfo* const read = codes.empty() ? nullptr : getnamedarchinfo(archive);
    if (!read)
        return {};
    if (const int key = key_of_field(*read, field.offset))
        return find_by_codes(*read, key, codes);
    Records found;
    const std::set<std::string, std::less<>> wanted(codes.begin(), codes.end());
    std::vector<std::byte> record(static_cast<std::size_t>(read->record_length));
    database::Walk all(archive, 1);
    while (const std::int32_t id = all.next(record))
        if (wanted.contains(field_text(field.in(ConstBytes(record)))))
            found.push_back({.id = id});
    return found;
}

// As a person would write it among further conditions. A text that has their signs can't be said there.
static std::string as_condition(std::string_view typed, KeySearch search)
{
    const std::string text(trim(typed));
    if (text.empty() || text.find_first_of("|~\\") != text.npos)
        return {};
    if (search != KeySearch::anywhere)
        return (search == KeySearch::exact ? '=' : '&') + text;
    return text.find_first_of("<[>]=&!") == 0 ? std::string() : text;
}

Records records_with_text(Code archive, const Field& field, std::string_view typed, KeySearch search)
{
    const std::string condition = as_condition(typed, search);
    Conditions conditions({archive});
    if (condition.empty() || from_utf8(typed).size() > field.length
        || !conditions.set(archive, field, condition).ok())
        return {};
    return find_records(archive, conditions.search_desc());
}

static Records find_in(
    const archinfo& archive, const IndexColumn& column, std::string_view typed, KeySearch search)
{
    const Kt2DataItem& item = column.item;
    const Field field {item.id, item.offset, item.length, item.type};
    const bool is_text = item.type == item_type::text || item.type == item_type::characters;
    if (!is_text || key_of_field(archive, item.offset) != 0)  // a key has been asked
        return {};
    const archinfo* const named
        = shows_names(column) ? getnamedarchinfo(archive_of_codes(archive, column)) : nullptr;
    return named ? records_with_codes(archive.code, field, codes_called(*named, typed, search))
                 : records_with_text(archive.code, field, typed, search);
}

FoundInColumn find_in_chosen_columns(const archinfo& archive, std::string_view typed, KeySearch search)
{
    for (const IndexColumn& column : archive.columns)
        if (Records found = find_in(archive, column, typed, search); !found.empty())
            return {std::move(found), column.title};
    return {};
}

FoundInColumn find_in_added_columns(const ListLogic& list, std::string_view typed, KeySearch search)
{
    for (const ComputedColumn& column : list.columns)
        if (Records found = column.find ? column.find(typed, search) : Records(); !found.empty())
            return {std::move(found), column.title};
    return {};
}

}
