// "Da … a …": both ends count, and one that is left empty sets no limit.
#pragma once

#include <concepts>

namespace norvo {

// An end that equals an empty Value counts as not set: with whole numbers, 0 to 5 also holds -3.
template <class Value> struct Range {
    Value from {};
    Value to {};

    bool is_open() const { return from == Value {} && to == Value {}; }
    bool holds(const Value& value) const { return !begins_after(value) && !ends_before(value); }
    bool begins_after(const Value& value) const { return from != Value {} && less(value, from); }
    bool ends_before(const Value& value) const { return to != Value {} && less(to, value); }
    // Both ends must be set: 9 to 5 is reversed, 9 to nothing isn't.
    bool is_reversed() const { return from != Value {} && ends_before(from); }
    bool operator==(const Range&) const = default;

private:
    // Values with decimals() go by compare(), those with a euro part by that part alone.
    static bool less(const Value& one, const Value& other)
    {
        if constexpr (requires { one.decimals(); })
            return one.compare(other) < 0;
        else if constexpr (requires { one.euro; })
            return one.euro.compare(other.euro) < 0;
        else
            return one < other;
    }
};

}
