// Windows that wait over a card or list until they are answered.
#pragma once

#include "norvo/cards/code_names.h"
#include "norvo/cards/form_values.h"

#include <string>

namespace norvo {

void open_dialog(int member, int window);  // find and lookup, by their 'WCDA'; it returns at once

// Asks whether what was typed may be dropped. `whose` names the record.
bool may_drop_changes(std::string_view whose = {});

// A window with OK and Annulla, and an answer.
class Dialog {
public:
    virtual ~Dialog() = default;
    bool run(int descriptor, const std::string& title);  // true: OK

protected:
    virtual void install() { }  // while the window opens: rules and sources
    virtual void opened() = 0;
    virtual bool may_close() { return true; }  // without OK
    // Any object that was used; a button's number or a list's row, and whether that was chosen.
    virtual void pressed(Code object, int value, bool chosen) = 0;
    virtual void idle() { }
    virtual bool key(const platform::Event& event);  // that no object took

    Window* window = nullptr;
    WMRecord* record = nullptr;

private:
    static std::int32_t proc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
    void switch_currency();
};

// What doesn't fit the form of a card is edited in a small one over it. That works on copies: only OK hands
// them back.
class FormDialog : public Dialog, protected FormValues {
protected:
    virtual void load() = 0;                                    // fills the form
    virtual std::int32_t check(Code /* field */) { return 0; }  // left changed; may refuse
    virtual bool store() = 0;                                   // false: the window stays open
    virtual void used(Code /* object */, int /* button */) { }  // any other button

    int first_field = 0;  // that the caret begins in, counted from 1

private:
    void install() final;
    void opened() final;
    bool may_close() final;
    void pressed(Code object, int value, bool chosen) final;
    void idle() final;
    bool modified() const { return form && FMModified(*form); }

    CodeNames names;
};

}
