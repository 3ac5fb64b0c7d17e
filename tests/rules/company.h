// A company that keeps its books in euro, and decimals that read as people write them.
#pragma once

#include "rules/settings.h"

#include <gtest/gtest.h>

#include <ostream>

namespace rules {

inline void PrintTo(const Dec& value, std::ostream* out)
{
    *out << value.text();
}

}

inline rules::Dec operator""_d(const char* text, std::size_t length)
{
    return rules::Dec::typed({text, length});
}

class Company : public testing::Test {
protected:
    void SetUp() override { xx_do_local_set({}); }
    void TearDown() override { xx_do_local_set({}); }
};
