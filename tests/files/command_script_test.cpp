/*
 * Runs scripts through the parser and compares what reaches the callbacks with short strings. One
 * helper writes each command of a text in parentheses, so that a table can hold script and outcome
 * side by side; another callback strings together the phases of a file's run. The other tests call
 * the keyword matcher and the serial line parser directly.
 */
#include "kt4/files/command_script.h"

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

static std::string commands_of(std::string_view text)
{
    INIParser parser;
    INIStartParse(parser);
    std::string found;
    if (const Result read = INIParseString(parser, text); !read.ok())
        found = std::to_string(read.code) + ' ';
    const auto note = [&](std::int32_t kind, std::string_view name, std::string_view value) {
        found += '(' + (kind < 0 ? std::to_string(kind) : std::string(name))
            + (kind == '=' ? '=' + std::string(value) : "") + ')';
        return 0;
    };
    EXPECT_EQ(INIStdExec(parser, note), 0);
    return found;
}

TEST(CommandScript, is_read_into_names_and_values)
{
    // An error ends the commands but keeps the earlier ones: b; =1 gives (b)(-100), while a=;b
    // gives (-101) and no b.
    const struct {
        const char* text;
        const char* commands;
    } cases[] = {
        {"speed=9600; port=A ! comment; x", "(speed=9600)(port=A)"},
        {"name=\"a b;c\"", "(name=a b;c)"},
        {"a\\;b=1", "(a;b=1)"},
        {"part\"ly quo\"ted", "(partly quoted)"},
        {" ;;a ; ", "(a)"},
        {"", ""},
        {"a=\"\"", "(a=)"},
        {"a=;b", "(-101)"},
        {"a=1 2", "(-101)"},
        {"a b", "(-102)"},
        {"b; =1", "(b)(-100)"},
        {"a=\"open; quote", "(a=open; quote)"},
        {"a\\", "-1 (a)"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(commands_of(c.text), c.commands) << c.text;
}

TEST(CommandScript, a_file_runs_line_by_line)
{
    Scratch scratch;
    const std::string path = scratch / "till.ini";
    const std::string_view text = "speed=9600;port=A\n\nparity=N\nstop\nnever";
    ASSERT_GE(replace_file(path, std::as_bytes(std::span(text))), 0);
    std::string steps;
    const auto note = [&](ScriptPhase phase, INIParser&, const INIWalk* walk) {
        steps += "bseE"[static_cast<int>(phase)];
        if (phase == ScriptPhase::command)
            steps += std::to_string(walk->line) + std::string(walk->name);
        return phase == ScriptPhase::command && walk->name == "stop" ? 7 : phase == ScriptPhase::end ? -1 : 0;
    };
    EXPECT_EQ(INIExecFile(path, note), 7);
    EXPECT_EQ(steps, "bse1speede1portEse3parityEse4stopE");
    EXPECT_EQ(INIExecString("a b", note), script_error::after_name);
    EXPECT_EQ(INIExecFile(scratch / "none", note), file_error::not_found);
}

TEST(CommandScript, keywords_may_be_cut_short)
{
    std::string_view rest;
    // Keywords count from one, so BAU fits the second. 0 means that none fits, as for bau while
    // case matters, and -1 that no word stands before the separator.
    EXPECT_EQ(INICheckKeyWord("BAU:9600", &rest, ':', {"BITS", "BAUD"}), 2);
    EXPECT_EQ(rest, "9600");
    EXPECT_EQ(INICheckKeyWord("bau", &rest, ':', {"BAUD"}), 0);
    EXPECT_EQ(INICheckKeyWord("bau", nullptr, keyword_flag::any_case, {"BAUD"}), 1);
    EXPECT_EQ(INICheckKeyWord(":1", &rest, ':', {"BAUD"}), -1);
}

TEST(CommandScript, settings_of_a_serial_line)
{
    INICommSetting setting;
    EXPECT_EQ(INICommParse("s,a,9600,8,p,3", setting), 0);
    EXPECT_EQ(setting.kind, 'S');
    EXPECT_EQ(setting.port, 'A');
    EXPECT_EQ(setting.speed, 9600);
    EXPECT_EQ(setting.data_bits, 8);
    EXPECT_EQ(setting.parity, 'P');
    EXPECT_EQ(setting.stop_bits, 15);
    // An empty port becomes -1; the A of the earlier parse does not linger in the reused setting.
    EXPECT_EQ(INICommParse(",,1200", setting), 0);
    EXPECT_EQ(setting.port, -1);
    EXPECT_EQ(setting.speed, 1200);
    EXPECT_EQ(INICommParse("S,A,9600,9", setting), -106);
    int asked = -1;
    // The callback is asked about fast, field 2 counted from zero, and its 0 lets the parse go on
    // to the 8 data bits.
    EXPECT_EQ(
        INICommParse("S,A,fast,8", setting, [&](auto&, int field, auto) { return asked = field, 0; }), 0);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(setting.data_bits, 8);
}
