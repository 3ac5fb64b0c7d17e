// Random work is done anew for each seed; SEEDS=200 tries more of them than the tests do by themselves.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

namespace norvo {

inline auto seeds(unsigned usual)
{
    const char* const more = std::getenv("SEEDS");
    return testing::Range(1U, 1 + (more ? static_cast<unsigned>(std::atoi(more)) : usual));
}

}
