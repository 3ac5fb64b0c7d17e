#include "kt4/base/locale.h"

#include <array>
#include <atomic>

namespace {

enum Field { version, decimals, thousands, class_1, dates = class_1 + 6, times, secret, field_count };

struct Entry {
    Code key;
    std::int16_t standard;
};

constexpr std::array<Entry, field_count> entries {{
    {id("vers"), 100},
    {id("decp"), ','},
    {id("sepm"), '.'},
    {id("pcl1"), 0},
    {id("pcl2"), 0},
    {id("pcl3"), 0},
    {id("pcl4"), 0},
    {id("pcl5"), 0},
    {id("pcl6"), 0},
    {id("sepd"), '/'},
    {id("sept"), ':'},
    {id("secr"), static_cast<std::int16_t>(0xFFA5)},
}};

// Written by the main thread, read by all.
struct Values {
    std::array<std::atomic<std::int16_t>, field_count> fields;
    Values() { reset(); }
    void reset()
    {
        for (int i = 0; i < field_count; ++i)
            fields[i] = entries[i].standard;
    }
};

Values& locale()
{
    static Values values;
    return values;
}

std::int16_t value_of(int field)
{
    return locale().fields[field].load(std::memory_order_relaxed);
}

int find(Code key)
{
    for (int i = 0; i < field_count; ++i)
        if (entries[i].key == key)
            return i;
    return -1;
}

}

void Kt2LocalInit()
{
    locale().reset();
}

Result Kt2LocalSet(Code key, int value)
{
    const int field = find(key);
    if (field <= version)
        return bad_argument;
    locale().fields[field] = static_cast<std::int16_t>(value);
    return 0;
}

Result Kt2LocalGet(Code key, int& value)
{
    const int field = find(key);
    if (field < 0)
        return bad_argument;
    value = value_of(field);
    return 0;
}

char decimal_separator()
{
    return static_cast<char>(value_of(decimals));
}
char thousands_separator()
{
    return static_cast<char>(value_of(thousands));
}
char date_separator()
{
    return static_cast<char>(value_of(dates));
}
char time_separator()
{
    return static_cast<char>(value_of(times));
}
char secret_mask()
{
    return static_cast<char>(value_of(secret));
}

int class_decimals(int precision_class)
{
    return precision_class < 1 || precision_class > 6 ? 0 : value_of(class_1 + precision_class - 1);
}
