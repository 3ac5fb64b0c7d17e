// The small stack machine of compiled scripts: checks of fields, and what the bands of a print compute. Its
// values are integers and fixed decimals of 8 bytes, and short texts; variables and functions are the
// caller's.
#pragma once

#include "kt4/base/convert.h"

#include <array>
#include <functional>
#include <span>
#include <string>
#include <string_view>

struct CKCell {
    std::uint16_t type = item_type::integer;  // or fixed, or text
    std::array<std::byte, 8> value {};
    std::string text;
};

// A script is a row of these, each with its operands. Words and longs in it have their highest byte first.
enum class CKOperation : std::uint8_t {
    end = 1,
    end_with = 2,  // operand
    push = 3,      // operand
    push_condition = 4,
    add = 16,
    subtract = 17,
    multiply = 18,
    divide = 19,
    bit_and = 20,
    bit_or = 21,
    bit_xor = 22,
    modulo = 25,
    at_most = 32,
    less = 33,
    at_least = 34,
    greater = 35,
    equal = 36,
    unlike = 37,
    complement = 48,
    negate = 49,
    complement_too = 50,
    test = 51,
    truth = 52,
    test_and_pop = 53,
    pop_if_true = 54,
    pop_if_false = 55,
    jump_if_true = 56,  // a word, counted from the jump itself
    jump_if_false = 57,
    jump = 58,
    call = 66,  // a function operand
    clear = 68,
    refer = 70,  // a variable's id
    drop = 71,
    zero_if_true = 96
};

// An operand's first byte.
namespace script_operand {
inline constexpr std::uint8_t long_integer = 0x00;
inline constexpr std::uint8_t wide_integer = 0x01;  // 8 bytes as in a record
inline constexpr std::uint8_t fixed = 0x02;         // the same
inline constexpr std::uint8_t word = 0x03;
inline constexpr std::uint8_t text = 0x05;  // its length in one byte, then the characters
inline constexpr std::uint8_t symbol = 0x10;
inline constexpr std::uint8_t popped = 0x20;
inline constexpr std::uint8_t variable = 0x30;  // its id
inline constexpr std::uint8_t function = 0x40;  // plus the number of parameters; its id, then theirs
}

// For `value` and `function` the procedure pushes what was asked for.
enum class CKRequest { value = 1, reference = 3, function = 4, procedure = 5 };
using CKVarProc = std::function<void(CKRequest request, Code name, std::span<const Code> parameters)>;

namespace script_error {
inline constexpr std::int32_t stack_full = -1;
inline constexpr std::int32_t stack_empty = -2;
}

// 0 and the result, or a script_error; bad_argument for a script that breaks off, jumps out or never ends.
Result CKScriptExec(std::string_view script, CKCell& result, const CKVarProc& variables);
// The result of a check as a number; `refusal`, when there is one, stands for any but 0.
std::int32_t CKLogic(std::int32_t refusal, std::string_view script, const CKVarProc& variables);

// ---- The stack, for the procedure of a running script. A fault ends the script when the procedure returns.

void CKPushBin(const CKCell& cell);
void CKPushLong(std::int32_t value);
void CKPushDataPointer(const DataPointer& value, std::uint16_t cell_type);
void CKPopBin(CKCell& cell);
void CKTopBin(int depth, CKCell& cell);  // 0 is the top
Result CKTopToDataPointer(const DataPointer& target);
void CKDiscard(int count);
void CKEatStdParams();  // their count lies on top of them
