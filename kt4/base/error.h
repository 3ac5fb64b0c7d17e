// Results, the codes that say what failed and where, and how the user hears of them.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/exception.h"

#include <cstdint>
#include <string>
#include <string_view>

// 0 or more is success (often a length, a position or an id); a negative value says what failed.
struct [[nodiscard]] Result {
    std::int32_t code = 0;

    constexpr Result() = default;
    constexpr Result(std::int32_t value)
        : code(value)
    {
    }
    constexpr operator std::int32_t() const { return code; }
    explicit operator bool() const = delete;  // it would be true for a failure
    constexpr bool ok() const { return code >= 0; }
};

// Says that a failure changes nothing here, and why: ignore(flush(file), "the next save tries again").
inline void ignore(Result, std::string_view /* reason */) { }

// The families of modules that raise codes of their own.
enum class Package {
    local_os,
    general,
    check,
    serial,
    file_index,
    file_access,
    small_database,
    network_layer,
    network,
    lock_manager,
    thread
};

constexpr std::int32_t error_code(Package package, std::int32_t local)
{
    return local - static_cast<std::int32_t>(package) * 8388608;
}

constexpr std::int32_t general_error(std::int32_t local)
{
    return error_code(Package::general, local);
}

inline constexpr std::int32_t not_found = general_error(-1);
inline constexpr std::int32_t out_of_memory = general_error(-2);
inline constexpr std::int32_t outside_range = general_error(-3);
inline constexpr std::int32_t bad_argument = general_error(-4);
inline constexpr std::int32_t table_full = general_error(-13);
inline constexpr std::int32_t already_exists = general_error(-16);

// What the operating system refuses, under the codes that callers compare.
namespace file_error {
inline constexpr std::int32_t disk_full = -34;
inline constexpr std::int32_t input_output = -36;
inline constexpr std::int32_t bad_name = -37;
inline constexpr std::int32_t end_of_file = -39;
inline constexpr std::int32_t too_many_open = -42;
inline constexpr std::int32_t not_found = -43;
inline constexpr std::int32_t write_protected = -46;
inline constexpr std::int32_t busy = -47;
inline constexpr std::int32_t exists = -48;
inline constexpr std::int32_t open_for_writing = -49;
}

// Turns errno into one of the codes above.
std::int32_t code_from_errno(int error);

// Splits a code for display: the local code (also answered), the package's bits and its name. Outs may be
// null.
std::int32_t Kt2NormalizeError(
    std::int32_t code, std::int32_t* local, std::int32_t* package, std::string* name);

// Reports an error to the user through the procedure that the program installs; with flags bit 0 it never
// returns. Before a procedure is installed it writes one line to the standard error output.
void Kt2Err(std::int32_t code, Code context, std::string_view text, int flags);
using ErrorReporter = void (*)(std::int32_t code, Code context, std::string_view text, int flags);
void install_error_reporter(ErrorReporter reporter);

// A reserve of memory that is free while an error is reported: the alert needs some itself. Kt2Err opens and
// closes it.
void Kt2ErrInit();  // at the program's start
void Kt2StartError();
void Kt2EndError();

// For tools without windows: writes the status, and with flags bit 0 ends the process with it.
int Kt2ToolErr(int status, int flags);
