// Scripts of commands, as settings of devices are written: "speed=9600; port=A ! the left one". Names and
// values may stand in quotes; a comment ends the whole text.
#pragma once

#include "kt4/files/path.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// What a text was read into: names and values, assignments, ends of commands.
struct INIParser {
    char separator = ';';
    char comment = '!';
    char assignment = '=';
    char escape = '\\';  // the next character within a word or quotes means itself
    std::string tokens;
    std::size_t next = 0;  // that a walk reads
};

namespace script_token {
inline constexpr int text = 'S';  // up to a zero
inline constexpr int assignment = '=';
inline constexpr int end_of_command = '\r';
inline constexpr int end = 0xFF;
}

namespace script_error {
inline constexpr std::int32_t open_escape = -1;  // the text ends behind one
inline constexpr std::int32_t no_name = -100;
inline constexpr std::int32_t no_single_value = -101;
inline constexpr std::int32_t after_name = -102;   // something that is no assignment
inline constexpr std::int32_t wrong_field = -103;  // the first of a line's setting; -104 the second …
}

void INIStartParse(
    INIParser& parser, char separator = 0, char comment = 0, char assignment = 0, char escape = 0);
void INIEndParse(INIParser& parser);
// Takes the place of what was read before. Quotes that stay open end with the text.
Result INIParseString(INIParser& parser, std::string_view text);

// ---- Command by command

struct INIWalk {
    explicit INIWalk(INIParser& parser);  // from the first command on
    INIParser* parser;
    std::int32_t error = 0;
    std::string_view name;  // these live as long as what was read
    std::optional<std::string_view> value;
    std::int32_t line = 0;     // of a file, from 1
    std::int32_t counter = 1;  // 0 behind the last command
};
void INIPrepareExec(INIParser& parser);
std::int32_t ININextCommand(INIWalk& walk);  // answers the counter
int ININextToken(INIParser& parser);         // -1 past the end
std::string_view INIGetStringAddressAndSkip(INIParser& parser);

// ---- Or all at once

enum class ScriptPhase { before, started, command, end };
// Below 0 before the start, or anything but 0 at a command, ends the script with that answer. The walk is
// none before the text is read.
using ScriptProcedure
    = std::function<std::int32_t(ScriptPhase phase, INIParser& parser, const INIWalk* walk)>;
std::int32_t INIExecString(std::string_view text, const ScriptProcedure& procedure);
// Each line is a script; `before` comes once.
std::int32_t INIExecFile(const FileSpec& file, const ScriptProcedure& procedure);
// Told of each command with 0 for a name alone, '=' with a value, or the error that ends the walk.
using CommandProcedure
    = std::function<std::int32_t(std::int32_t kind, std::string_view name, std::string_view value)>;
std::int32_t INIStdExec(INIParser& parser, const CommandProcedure& procedure);

// ---- Keywords and settings of serial lines

namespace keyword_flag {
inline constexpr int any_case = 0x100;  // the low byte is a separator that ends the word
}
// The number, from 1, of the first keyword that begins with the word; 0 = none does, -1 = the word is empty.
std::int32_t INICheckKeyWord(std::string_view word, std::string_view* rest, int flags,
    std::initializer_list<std::string_view> keywords);

struct INICommSetting {      // -1 = not given
    std::int32_t kind = -1;  // 'U', 'S' or 'P'
    std::int32_t port = -1;  // 'A' to 'Z'
    std::int32_t speed = -1;
    std::int32_t data_bits = -1;
    std::int32_t parity = -1;     // 'N' none, 'O' odd, 'P' even
    std::int32_t stop_bits = -1;  // tenths
};
// "S,A,9600,8,N,1". A field that means nothing is the procedure's, whose answer other than 0 ends the
// reading; without procedure it is a wrong_field.
using SettingProcedure
    = std::function<std::int32_t(INICommSetting& setting, int field, std::string_view text)>;
std::int32_t INICommParse(
    std::string_view text, INICommSetting& setting, const SettingProcedure& procedure = {});
