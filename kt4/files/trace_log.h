// What the program did last: short notes in a ring of memory, cheap enough to be written anywhere, also from
// several threads. Nothing is noted before the ring is made. Codes and numbers alone: a dump leaves the firm.
#pragma once

#include "kt4/base/format.h"
#include "kt4/files/path.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace trace {
// Categories of notes: bits of the mask.
inline constexpr int commands = 0;
inline constexpr int errors = 1;
inline constexpr int requests = 2;
inline constexpr std::uint32_t all = 0xFFFFFFFF;

inline constexpr int lines = 1;  // a flag of Kt4MemLogInit: each note stands in a line of its own
}

// The length is a power of two; another one makes no ring.
Result Kt4MemLogInit(std::uint32_t length, int flags);
void Kt4MemLogDestroy();  // when no other thread notes any more
int Kt4MemLogDisable();   // these two answer what was before: 0 off, -1 on
int Kt4MemLogEnable();
void Kt4MemLogSetMask(std::uint32_t mask);  // none at the start
std::uint32_t Kt4MemLogGetMask();

// Of any category. Answers where the note begins in the ring; null when nothing was noted.
const char* Kt4MemLogText(std::string_view text);
template <class... Arguments> void Kt4MemLogPrintf(std::string_view format, const Arguments&... arguments)
{
    Kt4MemLogText(formatted(format, arguments...));
}

// A code with up to four numbers.
void Kt4MemLog(int category, Code code, std::initializer_list<std::int32_t> values = {});

// Writes the ring, from the place where it lies: its newest note ends before the byte 0xA5.
enum class TraceForm { text, listing };
Result Kt4MemLogWriteToFile(const FileSpec& file, TraceForm form);
