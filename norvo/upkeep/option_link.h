// Where the options of a panel of settings are kept in a record. One list of links serves both ways: it fills
// the options, or it stores those that the person changed and leaves every other bit as it is.
#pragma once

#include "norvo/prints/options.h"
#include "rules/record.h"

#include <algorithm>
#include <vector>

namespace norvo {

template <class Options> class OptionLink {
public:
    template <class Value> using Option = Value Options::*;

    OptionLink(stored::Place record, Options& filled)
        : record(record)
        , filled(&filled)
    {
    }
    OptionLink(stored::Place record, const Options& wanted, const Options& shown)
        : record(record)
        , wanted(&wanted)
        , shown(&shown)
    {
    }

    // Numbers, texts and amounts
    template <class Value> void operator()(Option<Value> option, const Field& field) const
    {
        using As = stored::As<Value>;
        by_hand(option, As::read(field.in(record)),
            [&](const Value& value) { As::write(field.in(record), value); });
    }

    template <class Of> void operator()(Option<bool> option, const Bit<Of>& bit) const
    {
        by_hand(option, is_set(bit.word, bit.mask), [&](bool on) { set(bit.word, bit.mask, on); });
    }

    // A word that says yes with anything but 0
    void operator()(Option<bool> option, const Field& word) const
    {
        by_hand(option, stored::number(word.in(record)) != 0,
            [&](bool on) { stored::put_number(word.in(record), on); });
    }

    // The stored value of each item in turn. Any other is shown as the first; where nothing was chosen yet,
    // that is stored with whatever the person sees.
    template <class Choice>
    void operator()(Option<Choice> option, const Field& word, std::vector<int> values) const
    {
        const auto kept = stored::number(word.in(record));
        const auto found = std::ranges::find(values, kept);
        if (filled)
            filled->*option = static_cast<Choice>(found == values.end() ? 1 : found - values.begin() + 1);
        else if ((found == values.end() && kept == 0) || wanted->*option != shown->*option)
            stored::put_number(word.in(record), values[static_cast<std::size_t>(wanted->*option) - 1]);
    }

    // The first of two items sets the bit.
    template <class Choice, class Of> void either(Option<Choice> option, const Bit<Of>& bit) const
    {
        by_hand(option, static_cast<Choice>(is_set(bit.word, bit.mask) ? 1 : 2),
            [&](Choice choice) { set(bit.word, bit.mask, choice == static_cast<Choice>(1)); });
    }

    // A bit for each item, from the lowest
    template <class Item, std::size_t count>
    void each(Option<Checks<Item, count>> option, const Field& word) const
    {
        Checks<Item, count> kept;
        for (std::size_t i = 0; i < count; ++i)
            kept.checked[i] = is_set(word, 1u << i);
        by_hand(option, kept, [&](const auto& checks) {
            for (std::size_t i = 0; i < count; ++i)
                set(word, 1u << i, checks.checked[i]);
        });
    }

    template <class Value, class Store>
    void by_hand(Option<Value> option, const std::type_identity_t<Value>& kept, const Store& store) const
    {
        if (filled)
            filled->*option = kept;
        else if (wanted->*option != shown->*option)
            store(wanted->*option);
    }

private:
    bool is_set(const Field& word, std::uint32_t mask) const { return stored::word(word.in(record)) & mask; }
    void set(const Field& word, std::uint32_t mask, bool on) const
    {
        stored::put_bits(word.in(record), mask, on);
    }

    stored::Place record;
    Options* filled = nullptr;
    const Options* wanted = nullptr;
    const Options* shown = nullptr;
};

}
