/*
 * Holds the state that a panel's rules and its window share: one slot for each form field, with
 * the address of the option behind it. The calls made in `start` and `rules` only mark slots or
 * keep texts; the window brings them to the screen afterwards.
 */
#include "norvo/prints/panel.h"

#include "common/errors.h"
#include "common/panels.h"

#include <algorithm>

namespace norvo {

BasicPanel::BasicPanel(Code code)
    : code(code)
{
}

BasicPanel::~BasicPanel() = default;

void BasicPanel::prepare()
{
    // `start` goes first, because the rules depend on the values it sets.
    start();
    rules();
}

Refusal BasicPanel::refusal()
{
    for (const Slot& slot : slots)
        if (slot.counts() && slot.range && slot.is_reversed(slot.range))
            return {slot.type == Slot::day ? refusal::wrong_period : refusal::reversed_range,
                *static_cast<const std::byte*>(slot.value)};
    return check();
}

bool BasicPanel::changed(OptionPlace option) const
{
    // `just_changed` is null except while the rules run after a change in the form.
    return just_changed && option.holds(just_changed);
}

void BasicPanel::enable(OptionPlace option, bool enabled)
{
    for (Slot& slot : slots)
        if (option.holds(slot.value))
            slot.enabled = enabled;
}

void BasicPanel::enable(std::initializer_list<OptionPlace> options, bool enabled)
{
    for (const OptionPlace& option : options)
        enable(option, enabled);
}

void BasicPanel::show(OptionPlace option, bool shown)
{
    for (Slot& slot : slots)
        if (option.holds(slot.value))
            slot.shown = shown;
}

void BasicPanel::look_up(OptionPlace text, const std::vector<Code>& archives)
{
    for (Slot& slot : slots)
        if (text.holds(slot.value))
            slot.looked_up = archives;
}

void BasicPanel::ask_conditions_of(std::vector<Code> archives)
{
    // Replaced only when the archives differ; otherwise each run of the rules would wipe the
    // conditions already asked.
    if (conditions->archives() != archives)
        *conditions = Conditions(std::move(archives));
}

void BasicPanel::offer(OptionPlace choice, std::vector<std::string> texts)
{
    const auto found
        = std::ranges::find_if(slots, [&](const Slot& slot) { return choice.holds(slot.value); });
    if (found != slots.end())
        found->offered = std::move(texts);
}

void BasicPanel::set_title(std::string wanted)
{
    title = std::move(wanted);
}

void BasicPanel::set_text(std::string wanted)
{
    text = std::move(wanted);
}

void BasicPanel::close()
{
    closes = true;
}

}
