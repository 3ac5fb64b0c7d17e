#include "kt4/base/script.h"

#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

using enum CKOperation;

static constexpr int width = 8;
static constexpr std::size_t most_cells = 20;
static constexpr std::size_t longest_text = 255;
static constexpr int most_steps = 1000000;

// ---- Cells

static CKCell integer_cell(std::int32_t number)
{
    CKCell cell;
    LongToBin(width, number, cell.value.data());
    return cell;
}

static CKCell text_cell(std::string_view text)
{
    return {.type = item_type::text, .text = std::string(text.substr(0, longest_text))};
}

static std::string text_of(const CKCell& cell)
{
    return cell.type == item_type::text ? cell.text
        : cell.type == item_type::fixed ? fixed_text(width, cell.value.data())
                                        : integer_text(width, cell.value.data());
}

static int sign_of(const CKCell& cell)
{
    return (cell.type == item_type::fixed ? TstFixed : TstBin)(width, cell.value.data());
}

// True when they are fixed decimals now.
static bool make_alike(CKCell& one, CKCell& other)
{
    if (one.type != item_type::fixed && other.type != item_type::fixed)
        return false;
    for (CKCell* cell : {&one, &other})
        if (std::exchange(cell->type, item_type::fixed) != item_type::fixed)
            MakeFixed(width, cell->value.data());
    return true;
}

// A division by zero gives 0.
static void calculate(CKOperation operation, CKCell& left, CKCell right)
{
    if (operation == add && (left.type == item_type::text || right.type == item_type::text)) {
        left = text_cell(text_of(left) + text_of(right));
        return;
    }
    const bool fixed = make_alike(left, right);
    std::byte* const result = left.value.data();
    const std::byte* const by = right.value.data();
    if (fixed) {
        const auto call = operation == add ? AddFixed
            : operation == subtract        ? SubFixed
            : operation == multiply        ? MulFixed
                                           : DivFixed;
        ignore(call(width, larger_decimals, Rounding::cut, by, result), "the result says it");
    } else if (operation == add) {
        AddBin(width, by, result);
    } else if (operation == subtract) {
        SubBin(width, by, result);
    } else if (operation == multiply) {
        MulBin(width, by, result);
    } else {
        ignore(DivBin(width, by, result), "the result says it");
    }
}

static void combine_bits(CKOperation operation, CKCell& left, const CKCell& right)
{
    if (operation == modulo)
        ignore(ModBin(width, right.value.data(), left.value.data()), "the result says it");
    else
        (operation == bit_and         ? AndBin
                : operation == bit_or ? OrBin
                                      : XorBin)(width, right.value.data(), left.value.data());
}

static bool holds(CKOperation comparison, CKCell left, CKCell right)
{
    const int order = left.type == item_type::text && right.type == item_type::text
        ? left.text.compare(right.text)
        : make_alike(left, right) ? CmpFixed(width, left.value.data(), right.value.data())
                                  : CmpBin(width, left.value.data(), right.value.data());
    switch (comparison) {
    case at_most:
        return order <= 0;
    case less:
        return order < 0;
    case at_least:
        return order >= 0;
    case greater:
        return order > 0;
    default:
        return (order == 0) == (comparison == equal);
    }
}

// ---- The machine

namespace {

class Machine {
public:
    Machine(std::string_view script, const CKVarProc& variables)
        : script(script)
        , variables(variables)
    {
    }

    Result run(CKCell& answer)
    {
        for (int steps = 0; !result && !fault; ++steps)
            steps < most_steps ? step() : fail(bad_argument);
        if (!fault)
            answer = std::move(*result);
        return fault;
    }

    void push(CKCell cell)
    {
        stack.size() < most_cells ? stack.push_back(std::move(cell)) : fail(script_error::stack_full);
    }

    CKCell pop()
    {
        CKCell cell = top();
        if (!stack.empty())
            stack.pop_back();
        return cell;
    }

    CKCell& top(std::size_t depth = 0)
    {
        if (depth < stack.size())
            return stack[stack.size() - 1 - depth];
        fail(script_error::stack_empty);
        return missing = {};
    }

private:
    void fail(std::int32_t why) { fault = fault ? fault : why; }

    std::string_view take(std::size_t count)
    {
        if (count > script.size() - at) {
            fail(bad_argument);
            return {};
        }
        return script.substr(std::exchange(at, at + count), count);
    }

    std::uint32_t number(std::size_t bytes)
    {
        std::uint32_t value = 0;
        for (const char byte : take(bytes))
            value = value << 8 | static_cast<unsigned char>(byte);
        return value;
    }

    void ask(CKRequest request, std::size_t parameter_count)
    {
        const Code name = number(4);
        std::vector<Code> parameters(parameter_count);
        for (Code& parameter : parameters)
            parameter = number(4);
        if (fault)
            return;
        if (variables)
            variables(request, name, parameters);
        else if (request == CKRequest::value || request == CKRequest::function)
            push({});
    }

    CKCell literal(unsigned kind)
    {
        using namespace script_operand;
        if (kind == word)
            return integer_cell(static_cast<std::int16_t>(number(2)));
        if (kind == long_integer)
            return integer_cell(static_cast<std::int32_t>(number(4)));
        if (kind == text)
            return text_cell(take(number(1)));
        CKCell cell {.type = kind == wide_integer ? item_type::integer : item_type::fixed};
        std::ranges::copy(std::as_bytes(std::span(take(width))), cell.value.begin());
        return cell;
    }

    void push_operand()
    {
        const unsigned first = number(1);
        switch (first & 0xF0) {
        case 0:
            return push(literal(first & 7));
        case script_operand::symbol:  // nothing gives symbols a value
            take(2);
            return push({});
        case script_operand::popped:
            return push(pop());
        case script_operand::variable:
            return ask(CKRequest::value, 0);
        case script_operand::function:
            return ask(CKRequest::function, first & 7);
        default:
            return push({});
        }
    }

    void jump_if(bool taken)
    {
        const auto from = static_cast<std::ptrdiff_t>(at) - 1;
        const std::ptrdiff_t to = from + static_cast<std::int16_t>(number(2));
        if (taken && (to < 0 || to >= std::ssize(script)))
            fail(bad_argument);
        else if (taken)
            at = static_cast<std::size_t>(to);
    }

    void combine_two(CKOperation operation)
    {
        const CKCell right = pop();
        CKCell& left = top();
        if (operation <= divide) {
            calculate(operation, left, right);
        } else if (operation <= modulo) {
            combine_bits(operation, left, right);
        } else if (operation == zero_if_true) {
            if (sign_of(right))
                left.value = {};
        } else {
            condition = operation == truth ? sign_of(right) != 0 : holds(operation, left, right);
            left = integer_cell(condition);
        }
    }

    void test_top(CKOperation operation)
    {
        condition = sign_of(top());
        if (operation == test_and_pop || operation == (condition ? pop_if_true : pop_if_false))
            pop();
    }

    void end_with_operand()
    {
        const bool had_cells = !stack.empty();
        const CKCell before = had_cells ? top() : CKCell();
        push_operand();
        result = had_cells || stack.empty() ? before : top();
    }

    void step();

    const std::string_view script;
    const CKVarProc& variables;
    std::size_t at = 0;
    std::vector<CKCell> stack;
    CKCell missing;
    int condition = 0;  // the sign of what was tested last
    std::int32_t fault = 0;
    std::optional<CKCell> result;
};

void Machine::step()
{
    switch (const auto operation = static_cast<CKOperation>(number(1))) {
    case end:
        result = stack.empty() ? CKCell() : top();
        return;
    case end_with:
        return end_with_operand();
    case CKOperation::push:
        return push_operand();
    case push_condition:
        return push(integer_cell(condition));
    case add:
    case subtract:
    case multiply:
    case divide:
    case bit_and:
    case bit_or:
    case bit_xor:
    case modulo:
    case at_most:
    case less:
    case at_least:
    case greater:
    case equal:
    case unlike:
    case truth:
    case zero_if_true:
        return combine_two(operation);
    case complement:
    case complement_too:
        return ComBin(width, top().value.data());
    case negate:
        return top().type == item_type::fixed ? void(NegFixed(width, top().value.data()))
                                              : NegBin(width, top().value.data());
    case test:
    case test_and_pop:
    case pop_if_true:
    case pop_if_false:
        return test_top(operation);
    case jump_if_true:
    case jump_if_false:
    case jump:
        return jump_if(operation == jump || (condition != 0) == (operation == jump_if_true));
    case call:
        if (const unsigned first = number(1); (first & 0xF0) == script_operand::function)
            ask(CKRequest::procedure, first & 7);
        return;
    case clear:
        return stack.clear();
    case refer:
        return ask(CKRequest::reference, 0);
    case drop:
        return void(pop());
    }
}

Machine* running = nullptr;

}

Result CKScriptExec(std::string_view script, CKCell& result, const CKVarProc& variables)
{
    Machine machine(script, variables);
    const struct Running {
        Machine* outer;
        ~Running() { running = outer; }
    } until_done {std::exchange(running, &machine)};
    return machine.run(result);
}

std::int32_t CKLogic(std::int32_t refusal, std::string_view script, const CKVarProc& variables)
{
    CKCell cell;
    const Result ran = CKScriptExec(script, cell, variables);
    std::int32_t answer = ran.code;
    if (ran.ok() && cell.type == item_type::fixed)
        FixedToBin(0, cell.value.data(), width, &answer, sizeof answer);
    else if (ran.ok())
        answer = BinToLong(width, cell.value.data());
    return refusal && answer ? refusal : answer;
}

// ---- For variable procedures

void CKPushBin(const CKCell& cell)
{
    running->push(cell);
}

void CKPushLong(std::int32_t value)
{
    running->push(integer_cell(value));
}

void CKPushDataPointer(const DataPointer& value, std::uint16_t cell_type)
{
    if (item_type::is_text(cell_type))
        return running->push(
            text_cell(trim_end({reinterpret_cast<const char*>(value.value.data()), value.value.size()})));
    CKCell cell {.type = cell_type};
    ignore(Kt2DPConvert(value, {cell.value, cell_type}), "what is no number counts as 0");
    running->push(std::move(cell));
}

void CKPopBin(CKCell& cell)
{
    cell = running->pop();
}

void CKTopBin(int depth, CKCell& cell)
{
    cell = running->top(static_cast<std::size_t>(depth));
}

Result CKTopToDataPointer(const DataPointer& target)
{
    CKCell& cell = running->top();
    const bool is_text = cell.type == item_type::text;
    return Kt2DPConvert(
        {is_text ? std::as_writable_bytes(std::span(cell.text)) : std::span<std::byte>(cell.value),
            cell.type},
        target);
}

void CKDiscard(int count)
{
    for (int left = std::min<int>(count, most_cells + 1); left > 0; --left)
        running->pop();
}

void CKEatStdParams()
{
    CKDiscard(BinToLong(width, running->pop().value.data()));
}
