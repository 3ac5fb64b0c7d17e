// The window of a record that each company has once: a page at a time, looked at until Modifica takes its
// lock. Only the fields that were changed are written, over the record as it is then.
#pragma once

#include "norvo/cards/code_names.h"
#include "norvo/cards/form_values.h"
#include "norvo/cards/open_card.h"

#include <memory>
#include <vector>

namespace norvo {

std::int32_t RecordWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

class RecordWindow : protected FormValues {
public:
    virtual ~RecordWindow() = default;
    static void open(Code archive, std::unique_ptr<RecordWindow> (*make)());

protected:
    // The session's copy, read anew; it stays as it was after a failure.
    virtual Result read(std::span<std::byte>& record) = 0;
    virtual Result write() = 0;
    virtual void print() = 0;
    virtual void page_shown() { }                               // fields that the record lacks, buttons
    virtual std::int32_t check(Code /* field */) { return 0; }  // left changed, and its code is known
    virtual bool may_save() { return true; }
    virtual void unlock() { }  // Ctrl+Up
    virtual void command(int /* button */) { }

    bool was_changed(FieldId field) const;

    WMRecord* record = nullptr;
    int page = 1;

private:
    friend std::int32_t RecordWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

    std::int32_t hear(Code object, WMMessage message, std::intptr_t data);
    bool take_key(const platform::Event& key);
    void pressed(Code object, int number);
    void turn_to(int wanted);
    void show_record();
    void show_other_currency(bool other);
    void edit();
    void save();
    void cancel();
    bool may_leave();
    void show_buttons();

    const archinfo* archive = nullptr;
    Window* window = nullptr;
    RecordLock lock;
    bool editing = false;
    bool other_currency = false;
    bool seen_modified = false;
    CodeNames names;
    std::vector<std::byte> shown;  // the form's record before anything was typed
};

}
