/*
 * Turns a typed text into the cards it may mean, trying stricter searches before looser ones and
 * stopping once one gives cards that the list offers. find_called starts this and falls back to a
 * spelling with an apostrophe, while find_as_typed holds the order of the searches. What they find
 * goes through offered_by, which drops what doesn't suit and holds back deleted cards. The key and
 * the way of the hit travel with the cards in CalledSo.
 */
#include "norvo/cards/name_search.h"

#include "database/marks.h"
#include "kt4/base/text.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/lost_digits.h"
#include "records/DBCF.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

namespace norvo {

// Only `offered` is sorted, for a binary search by id, so `found` keeps the order in which it was
// found.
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
    // One search by the start of the codes takes the place of reading more than 40 records.
    keep_common(found, find_records(archive, 1, list.codes_begin, KeySearch::from_start));
    return true;
}

// Many aren't looked at one by one: a person chooses among them, and sees which are deleted.
static std::vector<RecordSpec> offered_by(
    const archinfo& archive, const ListLogic& list, std::vector<RecordSpec> found)
{
    if (list.offered && !found.empty())
        keep_common(found, list.offered());
    // keep_by_code has to be asked first, even for a list without a test, because it also narrows
    // `found`, whose size is looked at next. More than 40 are then returned unread if nothing is
    // left to test. With a test but no codes_begin they are all read, however many.
    const bool all_suit = keep_by_code(archive, list, found) || !list.suits;
    if (found.size() > soon_read && all_suit)
        return found;
    std::vector<RecordSpec> deleted;
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    // Records that can't be read or don't suit are dropped. Deleted ones move to a list of their
    // own, which is returned only if nothing else is left.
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

static std::string searched_text(const ListLogic& list, int key, std::string_view typed)
{
    return list.searched ? list.searched(key, std::string(typed)) : std::string(typed);
}

static std::vector<RecordSpec> find_offered(
    const archinfo& archive, const ListLogic& list, int key, std::string_view typed, KeySearch way)
{
    return offered_by(archive, list, find_records(archive, key, searched_text(list, key, typed), way));
}

// A key of other cards' codes, as an article's category, says nothing of who is meant.
static std::vector<int> keys_of_codes(const archinfo& archive)
{
    std::vector<int> keys;
    for (const KeyName& key : key_names(archive))
        if (key.number != name_key && is_text_key(archive, key.number)
            && archive_of_key(archive, key.number) == 0)
            keys.push_back(key.number);
    return keys;
}

// Those that have the first of these as another code than their own, else those that have any of the others,
// also as that: an article's may begin with zeros. Customers and suppliers are numbered apart: where both are
// offered, 2 may be as well who has 0002.
static CalledSo find_with_codes(
    const archinfo& archive, const ListLogic& list, const std::vector<std::string>& codes)
{
    std::vector<int> keys = keys_of_codes(archive);
    std::vector<int> others = keys;
    std::erase(others, code_key);
    // These are the searches of the loops below, in the same order; a change to one belongs in the
    // other.
    for (const std::string& code : codes)
        for (const int key : code == codes.front() ? others : keys)
            will_find_records(archive, key, searched_text(list, key, code), KeySearch::exact);
    const bool are_of_two_kinds = archive.code == DBCF::code && list.codes_begin.empty();
    CalledSo found;
    for (const std::string& code : codes)
        for (const int key : code == codes.front() ? others : keys) {
            auto cards = find_offered(archive, list, key, code, KeySearch::exact);
            // A card may be found by more than one of the codes, but is listed once.
            std::erase_if(cards, [&](const RecordSpec& card) {
                return std::ranges::count(found.cards, card.id, &RecordSpec::id) > 0;
            });
            if (cards.empty())
                continue;
            found.cards.insert(found.cards.end(), cards.begin(), cards.end());
            std::tie(found.key, found.way) = std::pair(key, KeySearch::exact);
            if (code == codes.front() && !are_of_two_kinds)
                return found;
            // One key with new cards is enough for a code, and the next longer code follows. So 7
            // can gather the cards of 007 and 0007, among which a person chooses; key and way are
            // those of the last hit.
            break;
        }
    return found;
}

CalledSo find_with_other_code(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    // A single code is also the first, so code_key is left out.
    return find_with_codes(archive, list, {std::string(typed)});
}

CalledSo find_as_said(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    const std::string own = from_utf8(typed);
    const std::ptrdiff_t fewest
        = std::ranges::any_of(own, kt2isalpha) ? 3 : 6;  // else it is rather a measure
    // AB-12 has four letters and digits and is looked for. 12-34 has four as well, but without a
    // letter it needs six.
    if (std::ranges::count_if(own, [](char sign) { return kt2isalnum(sign); }) < fewest)
        return {};
    const std::vector<int> keys = keys_of_codes(archive);
    for (const int key : keys)
        will_find_as_said(archive, key, typed);
    for (const int key : keys)
        if (auto found = offered_by(archive, list, find_as_said(archive, key, typed)); !found.empty())
            return {std::move(found), key, KeySearch::exact};
    return {};
}

// D'Osvaldo and Dell'Acqua, whose apostrophe is easily left out. Empty: there's no place for one.
static std::string with_apostrophe(std::string_view typed)
{
    constexpr std::string_view vowels = "AEIOUaeiou";
    // The longer articles have to come first: dellacqua gives dell'acqua, while d would make
    // d'ellacqua of it. The min keeps substr within a text shorter than the article.
    for (const std::string_view article : {"dell", "dall", "d", "l"})
        if (const std::string_view name = typed.substr(std::min(article.size(), typed.size()));
            strnicmp(typed, article, article.size()) == 0 && name.find_first_of(vowels) == 0)
            return std::string(article).append("'").append(name);
    return {};
}

static CalledSo find_as_typed(const archinfo& archive, const ListLogic& list, std::string_view typed);

CalledSo find_called(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    CalledSo found = find_as_typed(archive, list, typed);
    // Tried only when nothing was found as typed, so a name that is really written without an
    // apostrophe goes first.
    const std::string name = found.cards.empty() ? with_apostrophe(typed) : std::string();
    return name.empty() ? found : find_as_typed(archive, list, name);
}

// Payees have no key of their names.
static CalledSo find_as_typed(const archinfo& archive, const ListLogic& list, std::string_view typed)
{
    constexpr std::size_t longest = 8;  // who was number 0061 in the program before is known as 61
    // 61 is looked for as 61, 061 and so on to 00000061; what isn't digits alone only as it is.
    const std::vector<std::string> codes
        = has_only_digits(typed) ? behind_zeros(typed, longest) : std::vector {std::string(typed)};
    if (CalledSo known = find_with_codes(archive, list, codes); !known.cards.empty())
        return known;
    // A hit from the start ends the search, so cards that hold the text elsewhere aren't shown
    // beside it.
    for (const KeySearch way : {KeySearch::from_start, KeySearch::anywhere}) {
        if (way == KeySearch::anywhere && typed.size() < least_within_names)
            break;
        std::vector<KeyName> keys = key_names(archive);
        // `searches` is a set of bits, and the values of KeySearch are tested against it as such.
        std::erase_if(keys, [&](const KeyName& key) {
            return key.check != 0 || !is_text_key(archive, key.number)
                || (key.searches & static_cast<unsigned>(way)) == 0
                || (key.only_from_start && way == KeySearch::anywhere);
        });
        for (const KeyName& key : keys)
            will_find_records(archive, key.number, searched_text(list, key.number, typed), way);
        for (const KeyName& key : keys)
            if (auto found = find_offered(archive, list, key.number, typed, way); !found.empty())
                return {std::move(found), key.number, way};
        if (is_text_key(archive, name_key))
            continue;
        // No key of names has found these, so key 1 is given for them.
        if (auto found = offered_by(archive, list, find_by_own_names(archive, {typed, way})); !found.empty())
            return {std::move(found), 1, way};
    }
    return find_as_said(archive, list, typed);
}

}
