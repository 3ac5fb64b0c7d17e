#include "norvo/cards/name_search.h"

#include "database/marks.h"
#include "kt4/base/text.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/lost_digits.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

namespace norvo {

void keep_common(std::vector<RecordSpec>& found, std::vector<RecordSpec> offered)
{
    std::ranges::sort(offered, {}, &RecordSpec::id);
    std::erase_if(found, [&](const RecordSpec& hit) {
        return !std::ranges::binary_search(offered, hit.id, {}, &RecordSpec::id);
    });
}

static constexpr std::size_t soon_read = 40;  // records: a server sends as many with its first answer

bool keep_by_code(const archinfo& archive, const ListLogic& list, std::vector<RecordSpec>& found)
{
    if (found.size() <= soon_read || list.codes_begin.empty())
        return false;
    keep_common(found, find_records(archive, 1, list.codes_begin, KeySearch::from_start));
    return true;
}

// Many aren't looked at one by one: a person chooses among them, and sees which are deleted.
static std::vector<RecordSpec> offered_by(
    const archinfo& archive, const ListLogic& list, std::vector<RecordSpec> found)
{
    if (list.offered && !found.empty())
        keep_common(found, list.offered());
    const bool all_suit = keep_by_code(archive, list, found) || !list.suits;
    if (found.size() > soon_read && all_suit)
        return found;
    std::vector<RecordSpec> deleted;
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    std::erase_if(found, [&](const RecordSpec& hit) {
        if (!ZRTGetArchFromRecID(archive.code, hit.id, record).ok() || (list.suits && !list.suits(record)))
            return true;
        const bool is_deleted = is_marked(record, database::Mark::greyed);
        if (is_deleted)
            deleted.push_back(hit);
        return is_deleted;
    });
    return found.empty() ? deleted : found;
}

static std::vector<RecordSpec> find_offered(
    const archinfo& archive, const ListLogic& list, int key, std::string_view typed, KeySearch way)
{
    const std::string text = list.searched ? list.searched(key, std::string(typed)) : std::string(typed);
    return offered_by(archive, list, find_records(archive, key, text, way));
}

// A key of other cards' codes, as an article's category, says nothing of who is meant.
CalledSo find_with_other_code(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    for (const KeyName& key : key_names(archive)) {
        if (key.number <= name_key || !is_text_key(archive, key.number)
            || archive_of_key(archive, key.number) != 0)
            continue;
        if (auto found = find_offered(archive, list, key.number, typed, KeySearch::exact); !found.empty())
            return {std::move(found), key.number, KeySearch::exact};
    }
    return {};
}

// Who was number 0061 in the program before is known as 61.
static CalledSo find_with_zeros(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    constexpr std::size_t longest = 8;
    CalledSo found;
    for (std::string code(trim(typed)); has_only_digits(code) && code.size() < longest;) {
        code.insert(0, 1, '0');
        const CalledSo known = find_with_other_code(archive, list, code);
        found.cards.insert(found.cards.end(), known.cards.begin(), known.cards.end());
        if (!known.cards.empty())
            std::tie(found.key, found.way) = std::pair(known.key, known.way);
    }
    return found;
}

// Blanks say nothing. A stroke does where one was typed, whichever it is: 12.5 isn't 125.
static std::string as_spoken(std::string_view code, bool with_strokes)
{
    std::string spoken = to_capitals(code);
    std::erase_if(spoken, [&](char sign) { return sign == ' ' || (!with_strokes && !kt2isalnum(sign)); });
    std::ranges::replace_if(
        spoken, [](char sign) { return !kt2isalnum(sign); }, '-');
    return spoken;
}

// Those whose code may go on with these letters, whatever lies between them. They are asked for letter by
// letter until they are few: each one has to be read.
static std::vector<RecordSpec> find_few(
    const archinfo& archive, int key, const std::string& begin, std::string_view letters)
{
    std::vector<RecordSpec> found = find_records(
        archive, key, to_utf8(begin), letters.empty() ? KeySearch::exact : KeySearch::from_start);
    if (found.size() <= soon_read || letters.empty())
        return found;
    found.clear();
    for (const char* const between : {"", " ", "/", "-", "."}) {
        const auto more = find_few(archive, key, begin + between + letters[0], letters.substr(1));
        found.insert(found.end(), more.begin(), more.end());
    }
    return found;
}

// Makers' codes have blanks and strokes that nobody says or types: 0986901101 is "0 986 901 101". A short
// number is rather a measure.
CalledSo find_as_spoken(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    const std::string own = from_utf8(typed);
    const std::string letters = as_spoken(own, false);
    const std::size_t fewest_letters = has_only_digits(letters) ? 6 : 3;
    if (letters.size() < fewest_letters)
        return {};
    const std::string spoken = as_spoken(own, true);
    const bool with_strokes = spoken != letters;
    std::vector<std::byte> card(static_cast<std::size_t>(archive.record_length));
    for (const KeyName& key : key_names(archive)) {
        if (key.number == name_key || !is_text_key(archive, key.number)
            || archive_of_key(archive, key.number) != 0)
            continue;
        std::vector<RecordSpec> found
            = find_few(archive, key.number, letters.substr(0, 1), std::string_view(letters).substr(1));
        std::erase_if(found, [&](const RecordSpec& hit) {
            return !ZRTGetArchFromRecID(archive.code, hit.id, card).ok()
                || as_spoken(key_of(archive, key.number, card), with_strokes) != spoken;
        });
        if (found = offered_by(archive, list, std::move(found)); !found.empty())
            return {std::move(found), key.number, KeySearch::exact};
    }
    return {};
}

// Payees have no key of their names.
CalledSo find_called(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    if (CalledSo known = find_with_other_code(archive, list, typed); !known.cards.empty())
        return known;
    if (CalledSo known = find_with_zeros(archive, list, typed); !known.cards.empty())
        return known;
    for (const KeySearch way : {KeySearch::from_start, KeySearch::anywhere}) {
        if (way == KeySearch::anywhere && typed.size() < least_within_names)
            break;
        for (const KeyName& key : key_names(archive)) {
            if (key.check != 0 || !is_text_key(archive, key.number)
                || (key.searches & static_cast<unsigned>(way)) == 0
                || (key.only_from_start && way == KeySearch::anywhere))
                continue;
            if (auto found = find_offered(archive, list, key.number, typed, way); !found.empty())
                return {std::move(found), key.number, way};
        }
        if (is_text_key(archive, name_key))
            continue;
        if (auto found = offered_by(archive, list, find_by_own_names(archive, {typed, way})); !found.empty())
            return {std::move(found), 1, way};
    }
    return find_as_spoken(archive, list, typed);
}

}
