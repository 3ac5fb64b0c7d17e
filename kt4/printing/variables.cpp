/*
 * Gives layout scripts their own variables and the fields of band records, out of one set that the
 * whole program shares. run_print_script passes the interpreter a callback; a name used in a
 * script goes through referred_to, which finds its storage, and the callback then pushes the value
 * or pops one into it. Clearing is split between a session call and a page call, and neither
 * touches the texts.
 */
#include "kt4/printing/variables.h"

#include "kt4/base/script.h"

#include <algorithm>

namespace printing {

namespace {

using Figures = std::array<std::array<std::byte, 8>, 10>;
using Text = std::array<char, 150>;

// A text that nobody has set reads as 150 spaces, not as zero bytes.
constexpr Text blank_text = [] {
    Text text;
    text.fill(' ');
    return text;
}();

struct Variables {
    Figures of_page {};
    Figures of_session {};
    std::array<Text, 4> texts {blank_text, blank_text, blank_text, blank_text};
    std::int32_t rows = 0;
    std::int32_t spacing = 0;
    std::int32_t scratch = 0;  // what is written into it is lost
};
Variables variables;

template <class Value> DataPointer pointer_to(Value& value, std::uint16_t type)
{
    return {std::as_writable_bytes(std::span(&value, 1)), type};
}

// The answer points into the one scratch slot, so it has to be used before the next constant is
// asked for.
DataPointer constant(std::int32_t value)
{
    return pointer_to(variables.scratch = value, item_type::integer);
}

// "__P3" is the fourth figure of the page. A last character below '0' wraps to a huge number and
// fails the same size tests as one that is too high, so "__S7" ends as -1.
DataPointer own_variable(Code variable)
{
    const std::string name = code_text(variable);
    const auto number = static_cast<std::size_t>(name[3] - '0');
    if (name[2] == 'P' && number < variables.of_page.size())
        return pointer_to(variables.of_page[number], item_type::fixed);
    if (name[2] == 'G' && number < variables.of_session.size())
        return pointer_to(variables.of_session[number], item_type::fixed);
    if (name[2] == 'S' && number < variables.texts.size())
        return pointer_to(variables.texts[number], item_type::text);
    if (name == "__RC" || name == "__CS")
        return pointer_to(name == "__RC" ? variables.rows : variables.spacing, item_type::integer);
    return constant(name[2] == '_' ? Kt2GetDollarVar(name[3]) : -1);
}

bool is_own(Code name)
{
    return code_text(name).starts_with("__");
}

// `band` 0 is the one being printed.
DataPointer referred_to(PrintSession& session, Module& current, Code band, std::span<const Code> path)
{
    if (path.size() == 1 && is_own(path[0]))
        return own_variable(path[0]);
    if (path.empty() && is_own(band))
        return own_variable(band);
    // A band that the layout lacks reads as 0, an item that its record lacks as -1.
    Module* module = band ? pm_find_id(*session.layout, band) : &current;
    if (!module)
        return constant(0);
    const std::vector<std::int32_t> steps(path.begin(), path.end());
    const DataPointer item = Kt2ImageElemToDataPointerEx(module->image(), steps);
    return item.value.empty() ? constant(-1) : item;
}

}

void clear_session_variables()
{
    variables.of_session = {};
    variables.rows = 0;
}

void clear_page_variables()
{
    variables.of_page = {};
    variables.spacing = 0;
}

int character_spacing()
{
    return variables.spacing;
}

void run_print_script(PrintSession& session, Module& module, std::string_view script)
{
    const auto pm_extvar = [&](CKRequest request, Code band, std::span<const Code> path) {
        if (request != CKRequest::function && request != CKRequest::procedure)
            return;
        const DataPointer variable = referred_to(session, module, band, path);
        if (request == CKRequest::function)
            CKPushDataPointer(variable, variable.type);
        else
            ignore(CKTopToDataPointer(variable), "a value that it can't hold leaves it as it was");
    };
    CKCell result;
    // A total that wasn't computed must not pass for one.
    ignore(record_print_error(CKScriptExec(script, result, pm_extvar)), "it is the print error now");
}

}

Result PMSetSessionString(Code variable, std::string_view text)
{
    if (variable < id("__S0") || variable > id("__S3"))
        return not_found;
    // The four codes follow each other, so their difference is the index: '__S2' gives 2. The test
    // above keeps it inside the array.
    printing::Text& stored = printing::variables.texts[variable - id("__S0")];
    CopyFill(text, stored.data(), static_cast<int>(stored.size()));
    return 0;
}
