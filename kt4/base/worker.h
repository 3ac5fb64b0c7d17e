// One thread of the program that calls what is due, for interval timers and deferred calls. What it calls
// must not touch windows; post_to_main() leads back.
#pragma once

#include <chrono>
#include <functional>

// How the period of a timer, or a delay, is given: milliseconds above 0, microseconds below.
std::chrono::microseconds timer_period(int count);

// Calls after the delay, and with a period again and again, counted from the end of each call, until one is
// left by an exception. The owner is any address by which the call is forgotten.
void call_later(const void* owner, std::chrono::microseconds delay, std::function<void()> call,
    std::chrono::microseconds period = {});
// When this returns, none of the owner's calls is under way, and none will follow. From one of these calls
// itself it returns at once.
void forget_calls(const void* owner);

// Calls on the main thread, between two events. The desktop installs the way there; without one the call is
// made at once.
void post_to_main(std::function<void()> call);
void install_main_post(void (*post)(std::function<void()>));
