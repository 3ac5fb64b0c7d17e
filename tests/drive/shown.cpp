/*
 * Turns a Look into what steps compare: the front window, its readable text, and a field found by
 * name. front is the gate for the reading steps and fails when no window is open. The pointers and
 * references returned lead into the Look passed in, which the caller has to keep.
 */
#include "tests/drive/shown.h"

namespace drive {

const ShownWindow& front(const Look& look)
{
    if (look.windows.empty())
        throw StepFailed {"no window is open"};
    return look.windows.front();
}

static bool is_input(const Shown& thing)
{
    return thing.kind == Shown::Kind::field || thing.kind == Shown::Kind::list
        || thing.kind == Shown::Kind::check || thing.kind == Shown::Kind::radio;
}

// Reads like "Clienti | Nome: Rossi | Salva", with hidden things left out.
std::string all_text(const ShownWindow& window)
{
    std::string text = window.title;
    for (const Shown& thing : window.things) {
        if (!thing.hidden)
            text += " | " + thing.label + (thing.value.empty() ? "" : ": " + thing.value);
    }
    return text;
}

static const Shown* nth_field(
    const ShownWindow& window, const std::string& group, const std::string& label, int count)
{
    // The count goes down only for a thing that passed the tests before it, so 2 gives the second
    // match. An empty group matches any.
    for (const Shown& thing : window.things)
        if (is_input(thing) && thing.label == label && (group.empty() || thing.group == group)
            && --count == 0)
            return &thing;
    return nullptr;
}

const Shown* field_named(const ShownWindow& window, const std::string& name)
{
    // The whole name comes first, so a label that itself contains a slash or ends in a number is
    // found as it is.
    if (const Shown* whole = nth_field(window, "", name, 1))
        return whole;
    const std::size_t slash = name.find('/');
    const std::string group = slash == std::string::npos ? "" : name.substr(0, slash);
    // Without a slash, npos + 1 wraps to 0 and the whole name is the label.
    const std::string label = name.substr(slash + 1);
    if (const Shown* exact = nth_field(window, group, label, 1))
        return exact;
    const std::size_t blank = label.rfind(' ');
    // "Saldo 2" gives number 2 and label "Saldo". A last word that isn't a number gives 0 and thus
    // no field.
    const int number = blank == std::string::npos ? 0 : std::atoi(label.c_str() + blank + 1);
    return number > 0 ? nth_field(window, group, label.substr(0, blank), number) : nullptr;
}

}
