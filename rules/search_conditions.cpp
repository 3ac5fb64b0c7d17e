/*
 * Decides whether a record meets the conditions that a flat search block holds for its archive.
 * conditions_of() finds the archive's entry and its run of conditions, pass_other_options() walks
 * that run and stops at the first one that fails, and Condition reads kind, field and values
 * straight from the bytes. Conditions, Condition and Value are views that own nothing, so the
 * block must outlive them.
 */
#include "rules/search_conditions.h"

#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "kt4/base/record.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <string_view>

using Bytes = std::span<const std::byte>;

static constexpr std::size_t condition_size = 128;

namespace {

struct Value {
    Bytes field;  // all of its room
    std::int32_t length = 0;
    std::string_view text() const
    {
        // The stored length is held within the field's 50 bytes, so a negative or too large one
        // can't read past them.
        return {reinterpret_cast<const char*>(field.data()),
            static_cast<std::size_t>(std::clamp<std::int32_t>(length, 0, static_cast<int>(field.size())))};
    }
};

class Condition {
public:
    explicit Condition(Bytes stored)
        : stored(stored)
    {
    }
    ConditionKind kind() const { return static_cast<ConditionKind>(word(0)); }
    std::int32_t type() const { return word(4); }
    Value value() const { return {stored.subspan(16, 50), word(66)}; }
    Value other() const { return {stored.subspan(70, 50), word(120)}; }
    std::int32_t alternatives() const { return word(120); }

    bool is_text() const { return item_type::is_text(type()); }

    // Empty when it isn't there, or is no field of its type.
    Bytes field_of(Bytes record) const
    {
        // compare() reads as many bytes of the value as the field has, so a number must fit into
        // the 50 there. A date is read as 16 bits, hence exactly 2 bytes.
        constexpr std::int64_t longest_number = 16;
        const std::int64_t offset = word(8);
        const std::int64_t length = word(12);
        const bool has_length = is_text() ? length >= 1
            : type() == item_type::date   ? length == 2
                                          : length >= 1 && length <= longest_number;
        // Summed in 64 bits, a large offset and length can't wrap round and seem to fit.
        if (!has_length || offset < 0 || offset + length > static_cast<std::int64_t>(record.size()))
            return {};
        return record.subspan(static_cast<std::size_t>(offset), static_cast<std::size_t>(length));
    }

private:
    std::int32_t word(std::size_t at) const { return load_little<std::int32_t>(stored.data() + at); }
    Bytes stored;
};

}

static std::string_view text_of(Bytes field)
{
    return {reinterpret_cast<const char*>(field.data()), field.size()};
}

// Below 0, 0 or above: the field against a value. Of a text only as much counts as the value has.
static int compare(const Condition& condition, Bytes field, const Value& value)
{
    if (condition.is_text()) {
        // The field is cut to the value's length: MARIO against M compares as equal, so a range up
        // to M takes it in too.
        const std::string_view wanted = value.text();
        return folded(text_of(field).substr(0, wanted.size())).compare(folded(wanted));
    }
    const int length = static_cast<int>(field.size());
    if (condition.type() == item_type::fixed)
        return CmpFixed(length, field.data(), value.field.data());
    if (condition.type() == item_type::date)  // days have no sign
        return load_little<std::uint16_t>(field.data()) - load_little<std::uint16_t>(value.field.data());
    return CmpBin(length, field.data(), value.field.data());
}

static bool is_equal(const Condition& condition, Bytes field)
{
    const Value value = condition.value();
    // compare() alone would take ROSSINI for ROSSI. The blanks that fill up the field don't count
    // for its length.
    const bool same_length = !condition.is_text() || trim_end(text_of(field)).size() == value.text().size();
    return same_length && compare(condition, field, value) == 0;
}

static bool is_met(const Condition& condition, Bytes field)
{
    const int order = compare(condition, field, condition.value());
    switch (condition.kind()) {
    case ConditionKind::less:
        return order < 0;
    case ConditionKind::less_or_equal:
        return order <= 0;
    case ConditionKind::greater:
        return order > 0;
    case ConditionKind::greater_or_equal:
        return order >= 0;
    case ConditionKind::between:
        return order >= 0 && compare(condition, field, condition.other()) <= 0;
    case ConditionKind::begins:
        return order == 0;
    case ConditionKind::equal:
    case ConditionKind::one_of:
        return is_equal(condition, field);
    case ConditionKind::unlike:
        return !is_equal(condition, field);
    case ConditionKind::contains:
        return condition.is_text()
            && folded(text_of(field)).find(folded(condition.value().text())) != std::string::npos;
    }
    // A kind that isn't among these is met by nothing.
    return false;
}

static bool passes(const Condition& condition, Bytes record)
{
    const Bytes field = condition.field_of(record);
    // A field that can't be read fails even unlike.
    return !field.empty() && is_met(condition, field);
}

struct Conditions {
    Bytes bytes;
    std::int32_t count = 0;
    Condition operator[](std::int32_t i) const
    {
        return Condition(bytes.subspan(static_cast<std::size_t>(i) * condition_size, condition_size));
    }
};

// Without conditions when the archive has none; with a count but no bytes when they lie beyond the block.
static Conditions conditions_of(Code archive, Bytes search_desc)
{
    constexpr std::size_t entry_size = 12;
    Bytes entries = search_desc.subspan(std::min<std::size_t>(4, search_desc.size()));
    std::int32_t archives = entries.empty() ? 0 : load_little<std::int32_t>(search_desc.data());
    // Bounded by the announced number and by the bytes left, whichever ends first.
    for (; archives > 0 && entries.size() >= entry_size; --archives, entries = entries.subspan(entry_size)) {
        if (load_little<Code>(entries.data()) != archive)
            continue;
        const auto count = load_little<std::int32_t>(entries.data() + 4);
        const auto begin = load_little<std::uint32_t>(entries.data() + 8);
        // 64 bits keep a huge count from wrapping to an end that seems to lie inside.
        const std::int64_t end = begin + std::int64_t {condition_size} * count;
        const bool inside = count >= 0 && end <= static_cast<std::int64_t>(search_desc.size());
        return {inside ? search_desc.subspan(begin) : Bytes {}, count};
    }
    return {};
}

std::int32_t some_in_other_options(Code archive, Bytes search_desc)
{
    return conditions_of(archive, search_desc).count;
}

static bool is_one_of(const Conditions& conditions, std::int32_t first, Bytes record)
{
    // The number counts the first condition too: 3 at index 5 covers 5, 6 and 7. A negative number
    // leaves nothing to try, and the list fails.
    const std::int64_t end = std::int64_t {first} + conditions[first].alternatives();
    if (end > conditions.count)
        return false;
    for (std::int32_t i = first; i < end; ++i)
        if (passes(conditions[i], record))
            return true;
    return false;
}

bool pass_other_options(Code archive, Bytes record, Bytes search_desc)
{
    const Conditions conditions = conditions_of(archive, search_desc);
    // Conditions that can't be reached refuse every record, whereas a count of 0 lets all pass.
    if (conditions.count != 0 && conditions.bytes.empty())
        return false;
    for (std::int32_t i = 0; i < conditions.count; ++i) {
        const Condition condition = conditions[i];
        const bool in_list = condition.kind() == ConditionKind::one_of;
        // Those that follow in a list are one_of as well, with the number 0. Skipping them
        // matters: taken as conditions of their own they would have to be met too, and the list
        // would no longer be a choice.
        if (in_list && condition.alternatives() == 0)  // its list was seen before
            continue;
        if (in_list ? !is_one_of(conditions, i, record) : !passes(condition, record))
            return false;
    }
    return true;
}
