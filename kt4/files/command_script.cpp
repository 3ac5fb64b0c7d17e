#include "kt4/files/command_script.h"

#include "kt4/base/text.h"
#include "kt4/files/file.h"

#include <algorithm>
#include <array>

namespace {

class ScriptReader {
public:
    explicit ScriptReader(INIParser& into)
        : parser(into)
    {
    }

    Result read(std::string_view text)
    {
        text = text.substr(0, text.find('\xFF'));
        for (std::size_t place = 0; place < text.size(); ++place) {
            const char c = text[place];
            if (state != State::between && c == parser.escape) {
                if (++place == text.size())
                    return close(script_error::open_escape);
                parser.tokens += text[place];
            } else if (state == State::quoted || state == State::quoted_part) {
                take_quoted(c);
            } else if (c == parser.comment) {
                break;
            } else if (state == State::between) {
                take_between(c);
            } else {
                take_in_word(c);
            }
        }
        return close(0);
    }

private:
    enum class State { between, word, quoted, quoted_part };

    void put(int token)
    {
        parser.tokens += static_cast<char>(token);
        last = token;
    }
    void end_text()
    {
        if (state != State::between)
            parser.tokens += '\0';
        state = State::between;
    }
    Result close(std::int32_t answer)
    {
        end_text();
        put(script_token::end_of_command);
        put(script_token::end);
        return answer;
    }

    void take_quoted(char c)
    {
        if (c != '"')
            parser.tokens += c;
        else if (state == State::quoted_part)
            state = State::word;
        else
            end_text();
    }
    void take_between(char c)
    {
        if (kt2isspace(c))
            return;
        if (c == parser.assignment)
            return put(script_token::assignment);
        if (c == parser.separator) {
            if (last != script_token::end_of_command)
                put(script_token::end_of_command);
            return;
        }
        put(script_token::text);
        state = c == '"' ? State::quoted : State::word;
        if (c != '"')
            parser.tokens += c;
    }
    void take_in_word(char c)
    {
        if (c == '"') {
            state = State::quoted_part;
        } else if (kt2isspace(c) || c == parser.assignment || c == parser.separator) {
            end_text();
            take_between(c);
        } else {
            parser.tokens += c;
        }
    }

    INIParser& parser;
    State state = State::between;
    int last = script_token::end_of_command;  // nothing is written yet
};

}

void INIStartParse(INIParser& parser, char separator, char comment, char assignment, char escape)
{
    parser = {};
    const auto set = [](char& character, char wanted) { character = wanted ? wanted : character; };
    set(parser.separator, separator);
    set(parser.comment, comment);
    set(parser.assignment, assignment);
    set(parser.escape, escape);
}

void INIEndParse(INIParser& parser)
{
    parser.tokens.clear();
    parser.next = 0;
}

Result INIParseString(INIParser& parser, std::string_view text)
{
    INIEndParse(parser);
    return text.empty() ? Result(0) : ScriptReader(parser).read(text);
}

// ---- Walks

void INIPrepareExec(INIParser& parser)
{
    parser.next = 0;
}

int ININextToken(INIParser& parser)
{
    return parser.next < parser.tokens.size() ? static_cast<unsigned char>(parser.tokens[parser.next++]) : -1;
}

std::string_view INIGetStringAddressAndSkip(INIParser& parser)
{
    const std::string_view rest = std::string_view(parser.tokens).substr(parser.next);
    const std::string_view text = rest.substr(0, rest.find('\0'));
    parser.next += std::min(text.size() + 1, rest.size());
    return text;
}

INIWalk::INIWalk(INIParser& of)
    : parser(&of)
{
    INIPrepareExec(of);
}

static std::int32_t read_command(INIWalk& walk)
{
    INIParser& parser = *walk.parser;
    walk.name = INIGetStringAddressAndSkip(parser);
    const int follows = ININextToken(parser);
    if (follows == script_token::end_of_command)
        return 0;
    if (follows != script_token::assignment)
        return script_error::after_name;
    if (ININextToken(parser) != script_token::text)
        return script_error::no_single_value;
    walk.value = INIGetStringAddressAndSkip(parser);
    return ININextToken(parser) == script_token::end_of_command ? 0 : script_error::no_single_value;
}

std::int32_t ININextCommand(INIWalk& walk)
{
    if (walk.counter == 0)
        return 0;
    walk.error = 0;
    walk.name = {};
    walk.value.reset();
    const int first = ININextToken(*walk.parser);
    if (first == script_token::end_of_command || first == script_token::end || first < 0)
        return walk.counter = 0;
    walk.error = first == script_token::text ? read_command(walk) : script_error::no_name;
    return ++walk.counter;
}

// The answer of the last phase, unless a command ended it: then that, and true.
static bool run_commands(
    INIParser& parser, std::int32_t line, const ScriptProcedure& procedure, std::int32_t& answer)
{
    INIWalk walk(parser);
    walk.line = line;
    procedure(ScriptPhase::started, parser, &walk);
    bool ended = false;
    while (!ended && ININextCommand(walk) != 0) {
        answer = walk.error < 0 ? walk.error : procedure(ScriptPhase::command, parser, &walk);
        ended = answer != 0;
    }
    const std::int32_t last = procedure(ScriptPhase::end, parser, &walk);
    if (!ended)
        answer = last;
    return ended;
}

std::int32_t INIExecString(std::string_view text, const ScriptProcedure& procedure)
{
    INIParser parser;
    std::int32_t answer = procedure(ScriptPhase::before, parser, nullptr);
    if (answer >= 0)
        answer = std::min(INIParseString(parser, text).code, 0);
    if (answer >= 0)
        run_commands(parser, 0, procedure, answer);
    return answer;
}

std::int32_t INIExecFile(const FileSpec& spec, const ScriptProcedure& procedure)
{
    FAFileHandle file;
    if (const Result opened = FAOpen(file, spec, file_mode::read); !opened.ok())
        return opened;
    INIParser parser;
    std::int32_t answer = procedure(ScriptPhase::before, parser, nullptr);
    std::string text;
    for (std::int32_t line = 1; answer >= 0; ++line) {
        if (const Result read = FAReadLine(file, text); !read.ok())
            return read == file_error::end_of_file ? 0 : read.code;
        if (text.empty())
            continue;
        answer = INIParseString(parser, text);
        std::int32_t of_line = 0;  // without a stop it doesn't matter
        if (answer >= 0 && run_commands(parser, line, procedure, of_line))
            return of_line;
    }
    return answer;
}

std::int32_t INIStdExec(INIParser& parser, const CommandProcedure& procedure)
{
    INIWalk walk(parser);
    while (ININextCommand(walk) != 0) {
        const std::int32_t kind = walk.error ? walk.error : walk.value ? script_token::assignment : 0;
        const std::int32_t answer = procedure(kind, walk.name, walk.value.value_or(""));
        if (walk.error < 0)
            return 0;
        if (answer != 0)
            return answer;
    }
    return 0;
}

// ---- Keywords and settings

std::int32_t INICheckKeyWord(std::string_view word, std::string_view* rest, int flags,
    std::initializer_list<std::string_view> keywords)
{
    const char separator = static_cast<char>(flags & 0xFF);
    if (const std::size_t end = separator ? word.find(separator) : word.npos; end != word.npos) {
        if (rest)
            *rest = word.substr(end + 1);
        word = word.substr(0, end);
    }
    if (word.empty())
        return -1;
    const auto* const found = std::ranges::find_if(keywords, [&](std::string_view keyword) {
        return flags & keyword_flag::any_case
            ? keyword.size() >= word.size() && strnicmp(keyword, word, word.size()) == 0
            : keyword.starts_with(word);
    });
    return found == keywords.end() ? 0 : static_cast<std::int32_t>(found - keywords.begin()) + 1;
}

static std::int32_t one_of(std::string_view accepted, char letter)
{
    return accepted.find(letter) != accepted.npos ? letter : -1;
}

static std::int32_t setting_in(int field, std::string_view text)
{
    const char first = static_cast<char>(kt2toupper(text[0]));
    const bool is_short = text.size() <= 9;
    switch (field) {
    case 0:
        return one_of("USP", first);
    case 1:
        return first >= 'A' && first <= 'Z' ? first : -1;
    case 2:
        return is_short && std::ranges::all_of(text, is_digit) ? NAsciiToLong(text) : -1;
    case 3:
        return first >= '5' && first <= '8' ? first - '0' : -1;
    case 4:
        return one_of("NOP", first);
    default:
        return first == '1' ? 10 : first == '2' ? 20 : first == '3' ? 15 : -1;
    }
}

std::int32_t INICommParse(std::string_view text, INICommSetting& setting, const SettingProcedure& procedure)
{
    setting = {};
    const std::array places {&setting.kind, &setting.port, &setting.speed, &setting.data_bits,
        &setting.parity, &setting.stop_bits};
    for (int field = 0; field < std::ssize(places) && !text.empty(); ++field) {
        const std::string_view value = text.substr(0, text.find(','));
        text.remove_prefix(std::min(value.size() + 1, text.size()));
        if (value.empty())
            continue;
        *places[field] = setting_in(field, value);
        if (*places[field] >= 0)
            continue;
        const std::int32_t answer
            = procedure ? procedure(setting, field, value) : script_error::wrong_field - field;
        if (answer != 0)
            return answer;
    }
    return 0;
}
