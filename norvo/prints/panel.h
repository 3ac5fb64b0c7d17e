// Panels: the small windows that ask what a print or a job shall do, and start it. A panel is a file in
// data/panels, which names its options, and a class like this, listed in its area as panel<TrialBalance>():
//
//   class TrialBalance final : public Panel<BILV::Options> {
//   public:
//       Result run(const Options& wanted) override;
//   private:
//       void rules() override { enable(options.period, options.kind == BILV::Kind::moved); }
//   };
//
// Options are named by themselves: `options.period`, or `options.period.to` for one of its fields.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/command.h"
#include "norvo/prints/options.h"

#include <memory>
#include <type_traits>
#include <vector>

namespace norvo {

class PanelWindow;

// An option, or a part of one: where it lies in the panel's options.
class OptionPlace {
public:
    OptionPlace() = default;
    template <class Value>
    OptionPlace(const Value& option)
        : begin(&option)
        , end(&option + 1)
    {
    }
    bool holds(const void* value) const { return !std::less<>()(value, begin) && std::less<>()(value, end); }

private:
    const void* begin = nullptr;
    const void* end = nullptr;
};

struct Refusal {
    std::int32_t code = 0;  // a form error or a warning; 0 = nothing is wrong
    OptionPlace at;         // the caret goes there
};

class BasicPanel {
public:
    virtual ~BasicPanel();
    BasicPanel(const BasicPanel&) = delete;
    BasicPanel& operator=(const BasicPanel&) = delete;

    // As a question over another window: true when it was answered and `run` has succeeded.
    bool ask();
    // What the window does before it shows, and before it runs. For whoever uses a panel without one.
    void prepare();
    Refusal refusal();

    // Asked before the window opens: 0, or why it doesn't. `cancelled` where that has been told.
    virtual std::int32_t may_open() { return 0; }

protected:
    explicit BasicPanel(Code code);

    virtual void start() { }  // start values that the source can't know
    // At the start and after every change: greys, shows and sets what depends on other options.
    virtual void rules() { }
    // After a change, where it is about the option changed, and before the run. Unknown codes, empty required
    // fields and reversed ranges are refused without it; what is grey or hidden isn't looked at.
    virtual Refusal check() { return {}; }

    // Ctrl with a key that no field took; after true the rules run.
    virtual bool command_key(char32_t) { return false; }
    // Of settings
    virtual bool may_close() { return true; }       // it asks where something isn't saved
    virtual bool runs_unchanged() { return true; }  // false: the verb is grey until something changes

    // In `rules`
    bool changed(OptionPlace option) const;  // just now, by the person
    void enable(OptionPlace option, bool enabled);
    void enable(std::initializer_list<OptionPlace> options, bool enabled);
    bool unlocked() const { return is_unlocked; }  // by Ctrl+Up: for what nobody changes in passing
    void show(OptionPlace option, bool shown);     // of those that stand in one place
    // In `rules`, where the conditions belong to the cards chosen: what was asked of others goes.
    void ask_conditions_of(std::vector<Code> archives);
    void look_up(OptionPlace text, const std::vector<Code>& archives);  // by F4; it may be another text, too
    // In `start`: the texts of a choice whose source has none.
    void offer(OptionPlace choice, std::vector<std::string> texts);
    // At any time
    void set_title(std::string title);
    void set_text(std::string text);  // in the place of the source's 'text:'
    void close();                     // once the run has ended

    void bind(bool& value) { add(&value, Slot::check); }
    void bind(std::int32_t& value) { add(&value, Slot::number); }
    void bind(DayNumber& value) { add(&value, Slot::day); }
    void bind(std::string& value) { add(&value, Slot::text); }
    void bind(rules::Dec& value) { add(&value, Slot::figure); }
    void bind(rules::LireEuro& value) { add(&value, Slot::pair); }
    void bind(Conditions& value) { conditions = &value; }
    template <class Choice>
    requires std::is_enum_v<Choice>
    void bind(Choice& value) { add(&value, Slot::number); }
    template <class Item, std::size_t count> void bind(Checks<Item, count>& checks)
    {
        for (bool& checked : checks.checked)
            bind(checked);
    }
    template <class Value> void bind(Range<Value>& range)
    {
        bind(range.from);
        slots.back().in_range = true;
        bind(range.to);
        slots.back().in_range = true;
        slots.back().range = &range;
        slots.back().is_reversed
            = [](const void* ends) { return static_cast<const Range<Value>*>(ends)->is_reversed(); };
    }

private:
    friend class PanelWindow;

    // One field of the form, and the value behind it.
    struct Slot {
        enum Type { check, number, day, text, figure, pair };
        void* value;
        Type type;
        bool in_range = false;
        const void* range = nullptr;  // of its end
        bool (*is_reversed)(const void* range) = nullptr;
        bool enabled = true;
        bool shown = true;
        std::vector<std::string> offered;
        std::vector<Code> looked_up;

        bool counts() const { return enabled && shown; }
    };

    void add(void* value, Slot::Type type) { slots.push_back({value, type}); }
    virtual Result run_verb(int verb) = 0;

    const Code code;
    std::vector<Slot> slots;
    Conditions* conditions = nullptr;
    const void* just_changed = nullptr;
    std::string title;
    std::string text;
    bool closes = false;
    bool is_unlocked = false;
};

template <class Given> class Panel : public BasicPanel {
public:
    using Options = Given;

    // The work, on a copy of the options. The panel tells the failure that it answers, except `cancelled`;
    // afterwards the window shows what `options` hold.
    virtual Result run(const Options&) { return 0; }
    virtual Result run_second(const Options&) { return 0; }  // of a panel with two verbs

    Options options;

protected:
    Panel()
        : BasicPanel(Options::code)
    {
        options.each([this](auto& option) { bind(option); });
    }

private:
    Result run_verb(int verb) final
    {
        const Options wanted = options;
        return verb == 1 ? run(wanted) : run_second(wanted);
    }
};

// In a window that stays while people work elsewhere. One that is open comes forward instead.
void open_panel(std::unique_ptr<BasicPanel> panel);
// The same for who has filled it in: an idle one that is open already gives way.
void open_panel_afresh(std::unique_ptr<BasicPanel> panel);

// For an area's list of commands.
template <class Class> constexpr Command panel(Needs needs = Needs::right)
{
    return {Class::Options::code, [] { open_panel(std::make_unique<Class>()); }, needs};
}

}
