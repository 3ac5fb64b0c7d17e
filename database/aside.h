// Long work that can't be done in pieces.
#pragma once

#include <chrono>
#include <future>

namespace database {

// It goes on in a thread of its own; meanwhile `paint` is called, time and again, on this one. What it leaves
// with leaves here.
template <class Work, class Paint> auto do_aside(const Work& work, const Paint& paint)
{
    constexpr std::chrono::milliseconds between_paints {50};
    auto result = std::async(std::launch::async, work);
    while (result.wait_for(between_paints) != std::future_status::ready)
        paint();
    return result.get();
}

}
