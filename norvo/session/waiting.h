// Long work says what it is doing and how far it is, in a small window that comes when the work takes more
// than a moment. One such work at a time.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct WMRecord;

namespace norvo {

enum class Waits { to_the_end, can_be_stopped };

// `total` is what Adjust_Please_Wait counts up to. Every opening has its close.
void Open_Please_Wait(std::string_view message, int total, Waits waits = Waits::to_the_end);
void Close_Please_Wait();

// The same for work that keeps a window of its own, which comes at once; none = the common one.
struct please_wait_state {
    std::string message;
    int total = 0;
    Waits waits = Waits::to_the_end;
    std::uint32_t since = 0;
    std::uint32_t last_turn = 0;  // when events were served and the bar was drawn
    WMRecord* window = nullptr;   // none in the first moment
    bool stopped = false;
};
void Open_Please_WaitEx(please_wait_state* state, std::string_view message, int total, Waits waits);
void Close_Please_WaitEx(please_wait_state* state);

void Adjust_Please_Wait(int step);
void Reset_Please_Wait(int total);  // from the beginning
void SetMsg_Please_Wait(std::string_view message);
bool Get_Please_Wait_Status();  // true once the user asked for the end, by the button or Escape

}
