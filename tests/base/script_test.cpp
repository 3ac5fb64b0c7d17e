/*
 * Runs small stack scripts and compares the cell they leave. The helpers at the top assemble a
 * script byte by byte, an operation followed by its operands, and outcome adds the end, runs it
 * and turns the result or the fault into text. The tests cover calculation and jumps, access to
 * outside fields through a procedure, and scripts of random bytes.
 */
#include "kt4/base/script.h"

#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"

#include <gtest/gtest.h>

#include <random>

using enum CKOperation;

static std::string op(CKOperation operation)
{
    return {static_cast<char>(operation)};
}

// Two bytes, high one first. Negative values work too, which the backward jump needs.
static std::string word(int value)
{
    return {static_cast<char>(value >> 8), static_cast<char>(value)};
}

// Four bytes in all: the operation, the kind of operand and the word. The jump distances below
// depend on this length.
static std::string number(int value)
{
    return op(push) + char {script_operand::word} + word(value);
}

static std::string figure(std::string_view typed)
{
    std::string value(8, 0);
    BufToFixed(8, -1, Rounding::cut, typed, value.data());
    return op(push) + char {script_operand::fixed} + value;
}

// The length goes into a single byte, so the text may have at most 255 characters.
static std::string text(const std::string& characters)
{
    return op(push) + char {script_operand::text} + static_cast<char>(characters.size()) + characters;
}

static std::string outcome(const std::string& script, const CKVarProc& variables = {})
{
    CKCell cell;
    if (const Result ran = CKScriptExec(script + op(end), cell, variables); !ran.ok())
        return "fault " + std::to_string(ran.code);
    // The type of the cell decides how its value is written; both number types are read at 8
    // bytes.
    return cell.type == item_type::text
        ? cell.text
        : (cell.type == item_type::fixed ? fixed_text : integer_text)(8, cell.value.data());
}

TEST(Script, calculates_compares_and_jumps)
{
    // More values than the stack takes, with no operation in between to use them up.
    std::string too_many;
    for (int i = 0; i < 21; ++i)
        too_many += number(i);
    const std::string broken = "fault " + std::to_string(Result(bad_argument).code);
    // The value pushed first is the left operand: 7 - -9 = 16. Dividing by 0 gives 0, and -0,625
    // is cut to -0,62. A jump counts from its own operation byte: 7 is 1 + 2 for the jump and 4
    // for the number it skips, and 3 simply goes on. A distance of 0 would repeat forever, and -9
    // leads before the start.
    const std::pair<std::string, std::string> cases[] = {
        {"", "0"},
        {number(7) + number(-9) + op(subtract), "16"},
        {number(-7) + number(3) + op(multiply), "-21"},
        {number(7) + number(0) + op(divide), "0"},
        {number(7) + number(4) + op(modulo), "3"},
        {number(1) + figure("2,50") + op(add), "3,50"},
        {figure("1,25") + figure("0,5") + op(multiply) + op(negate), "-0,62"},
        {text("n. ") + number(12) + op(add), "n. 12"},
        {number(2) + figure("2,00") + op(at_least), "1"},
        {number(2) + number(3) + op(greater), "0"},
        {number(5) + number(1) + op(zero_if_true), "0"},
        {number(1) + number(0) + op(test_and_pop) + op(jump_if_false) + word(7) + number(2), "1"},
        {number(1) + number(4) + op(test_and_pop) + op(jump_if_false) + word(7) + number(2), "2"},
        {op(jump) + word(3) + number(8), "8"},
        {too_many, "fault -1"},
        {number(1) + op(add), "fault -2"},
        {op(jump) + word(0), broken},
        {op(jump) + word(-9), broken},
        {op(push) + char {script_operand::fixed}, broken},
    };
    for (const auto& [script, expected] : cases)
        EXPECT_EQ(outcome(script), expected) << testing::PrintToString(script);
}

TEST(Script, reads_and_writes_through_its_procedure)
{
    std::array<std::byte, 2> field {std::byte {40}};
    // One procedure serves both directions: a function request pushes the field, otherwise the top
    // of the stack is written into it.
    const auto variables = [&](CKRequest request, Code name, std::span<const Code> parameters) {
        EXPECT_EQ(name, id("BAND"));
        EXPECT_EQ(parameters[0], id("ITEM"));
        if (request == CKRequest::function)
            CKPushDataPointer({field, item_type::integer}, item_type::integer);
        else
            EXPECT_TRUE(CKTopToDataPointer({field, item_type::integer}).ok());
    };
    // The number added to the operand byte tells how many parameters follow the name, here one.
    const std::string item = char {script_operand::function + 1} + std::string("BANDITEM");
    // Reads 40, adds 2 and writes the 42 back to the field; the sum also remains as the result.
    EXPECT_EQ(outcome(op(push) + item + number(2) + op(add) + op(call) + item, variables), "42");
    EXPECT_EQ(BinToLong(2, field.data()), 42);
    // The given code comes back when the script yields something other than 0, otherwise 0.
    EXPECT_EQ(CKLogic(-2015, number(3) + op(end), {}), -2015);
    EXPECT_EQ(CKLogic(-2015, number(0) + op(end), {}), 0);
}

TEST(Script, of_random_bytes_ends)
{
    // A fixed seed repeats the same scripts in every run.
    std::mt19937 random(1);
    for (int round = 0; round < 3000; ++round) {
        // An integer, a fixed number and a text lie on the stack first, so that random operations
        // find operands of different types. No end is added, so running off the script is tried as
        // well.
        std::string script = number(1) + figure("2,5") + text("a");
        for (int i = 0; i < 12; ++i)
            script += static_cast<char>(random() % 100);
        CKCell cell;
        EXPECT_LE(CKScriptExec(script, cell, {}).code, 0);
    }
}
