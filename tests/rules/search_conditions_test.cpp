/*
 * Writes blocks of search conditions byte by byte and asks whether a sample record passes them. A
 * block names its archive and has a head of 16 bytes, then 128 bytes for each condition; number()
 * and amount() make the values as a record stores them. The conditions of a block must all hold,
 * except that those of a list count as one.
 */
#include "rules/search_conditions.h"

#include "kt4/base/fixed.h"
#include "kt4/base/memory.h"
#include "kt4/base/record.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

using enum ConditionKind;
using Bytes = std::vector<std::byte>;

struct Given {
    ConditionKind kind;
    std::int32_t type;
    std::int32_t offset;
    std::int32_t length;
    std::string value;
    std::string other = {};
    // Goes to the same place as the length of the second value. Left at 0, that length is written
    // instead.
    std::int32_t alternatives = 0;
};

static Bytes block(const std::vector<Given>& conditions)
{
    Bytes out(16 + 128 * conditions.size());
    store_little<std::int32_t>(out.data(), 1);
    store_little<Code>(out.data() + 4, id("DBCF"));
    store_little<std::int32_t>(out.data() + 8, static_cast<std::int32_t>(conditions.size()));
    store_little<std::int32_t>(out.data() + 12, 16);
    std::byte* to = out.data() + 16;
    for (const Given& given : conditions) {
        const std::int32_t head[]
            = {static_cast<std::int32_t>(given.kind), given.type, given.offset, given.length};
        std::memcpy(to, head, sizeof head);
        // The value has the 50 bytes before its length at 66, and the second value the 50 from 70
        // to 120. Longer ones would be overwritten by what follows them or run into the next
        // condition.
        std::memcpy(to + 16, given.value.data(), given.value.size());
        store_little<std::int32_t>(to + 66, static_cast<std::int32_t>(given.value.size()));
        std::memcpy(to + 70, given.other.data(), given.other.size());
        store_little<std::int32_t>(to + 120,
            given.alternatives ? given.alternatives : static_cast<std::int32_t>(given.other.size()));
        to += 128;
    }
    return out;
}

static std::string number(std::int32_t value, std::size_t length)
{
    // Takes the first bytes of the number, which are its low ones on a little-endian machine. More
    // than four would read beyond it.
    return {reinterpret_cast<const char*>(&value), length};
}

static std::string amount(std::int32_t cents)
{
    std::string value(8, '\0');
    LongToFixed(2, cents, value.data(), 8);
    return value;
}

// A name of 20 characters, a number, a day of today and an amount.
static Bytes record()
{
    std::string bytes = "De Rossi Forl\x93 Srl   ";
    bytes.resize(20, ' ');
    // The number is at 20, the day at 24 and the amount at 26, which makes 34 bytes. The
    // conditions below repeat these offsets.
    bytes += number(-5, 4) + number(46000, 2) + amount(1250);
    const auto* data = reinterpret_cast<const std::byte*>(bytes.data());
    return {data, data + bytes.size()};
}

TEST(SearchConditions, say_which_records_pass)
{
    const auto name
        = [](ConditionKind kind, std::string value, std::string other = {}, int alternatives = 0) {
              return Given {kind, item_type::text, 0, 20, std::move(value), std::move(other), alternatives};
          };
    const auto day = [](ConditionKind kind, int value) {
        return Given {kind, item_type::date, 24, 2, number(value, 2)};
    };
    // An upper limit includes what begins with it, so "De Rossi…" is within "DE" but beyond "DA".
    // The first condition of a list says how many belong to it; if fewer follow, nothing passes,
    // even if one matches. Day 46000 has to be read without a sign, or it would come before 30000.
    // A field that isn't wholly in the 34 bytes fails even for unlike.
    const struct {
        const char* what;
        std::vector<Given> conditions;
        bool passes;
    } cases[] = {
        {"contains", {name(contains, "rossi forli")}, true},
        {"is not the whole", {name(equal, "de rossi")}, false},
        {"is the whole", {name(equal, "DE ROSSI FORL\x93 SRL")}, true},
        {"begins", {name(begins, "de r")}, true},
        {"between", {name(between, "A", "DE")}, true},
        {"beyond", {name(between, "A", "DA")}, false},
        {"unlike", {name(unlike, "de rossi")}, true},
        {"one of a list",
            {name(one_of, "X", {}, 2), name(one_of, "de rossi forl\x93 srl"), name(begins, "d")}, true},
        {"a list without end", {name(one_of, "X", {}, 3), name(one_of, "de rossi forl\x93 srl")}, false},
        {"a negative number", {{less, item_type::integer, 20, 4, number(3, 4)}}, true},
        {"a day after one long ago", {day(greater, 30000)}, true},
        {"both must hold", {day(greater, 30000), day(less, 40000)}, false},
        {"an amount", {{greater_or_equal, item_type::fixed, 26, 8, amount(1250)}}, true},
        {"a field beyond the record", {{unlike, item_type::text, 30, 20, "x"}}, false},
        {"a day of one byte", {{unlike, item_type::date, 33, 1, "x"}}, false},
        {"none", {}, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(pass_other_options(id("DBCF"), record(), block(c.conditions)), c.passes) << c.what;

    Bytes cut = block({name(contains, "rossi")});
    EXPECT_TRUE(pass_other_options(id("DBMG"), record(), cut)) << "nothing is asked of this archive";
    EXPECT_EQ(some_in_other_options(id("DBCF"), cut), 1);
    // The head still counts one condition, but its 128 bytes are no longer there: the record is
    // refused. No block at all lets it pass.
    cut.resize(100);
    EXPECT_FALSE(pass_other_options(id("DBCF"), record(), cut));
    EXPECT_TRUE(pass_other_options(id("DBCF"), record(), {}));
}
