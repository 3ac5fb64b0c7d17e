// Cards: what every archive shares. An archive adds a table of rules and, where it needs more, a class with a
// few hooks; reading, checking, saving, locking, lists and windows are the same for all.
#pragma once

#include "kt4/windows/window.h"
#include "norvo/session/session.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

class CardLogic;

// What holds between the fields of a card. Rules run in the order written, when a field is left changed and
// when a card is shown; the first refusal ends them.
class Rules {
public:
    Rules& test(Code field, std::function<bool(CardLogic&)> good, std::int32_t refusal);
    Rules& unique(Code field, std::int32_t refusal);  // no other record has this key
    Rules& required(Code field, std::int32_t refusal);
    Rules& enable(
        std::initializer_list<Code> fields, Code by, int value);  // editable only while `by` has the value
    Rules& protect(std::initializer_list<Code> fields, Code by, int value);
    Rules& copy_if_blank(Code to, Code from);
    // The code must exist in the archive; its record's fields fill the others, blank ones only when so asked.
    struct Taken {
        Field from;
        Code to;
        bool if_blank = false;
    };
    Rules& lookup(Code field, Code archive, std::vector<Taken> taken = {}, std::int32_t refusal = -2015);
    Rules& calculate(Code field, std::initializer_list<Code> from, std::function<void(CardLogic&)> value);
    Rules& on(std::initializer_list<Code> fields, std::function<void(CardLogic&)> then);  // shown and changed
    Rules& changed(Code field, std::function<std::int32_t(CardLogic&)> then);  // changed only; may refuse

    std::int32_t run(CardLogic& card, Code field, int phase) const;

private:
    struct Rule {
        std::vector<Code> fields;  // that make it run
        bool when_shown = false;
        std::function<std::int32_t(CardLogic&)> action;
    };
    std::vector<Rule> rules;
};

// One card as bytes: its record, header and rows. Windows, importers and generators each hold their own.
class Card {
public:
    explicit Card(const archinfo& archive);

    Result read(std::int32_t record);
    Result check();  // as a write would, writing nothing
    Result write();  // a new card gets its number
    void clear();

    bool is_new() const { return record_id == 0; }
    std::int32_t id() const { return record_id; }
    std::int32_t number() const;  // the internal number of the header
    Kt2Image image();
    std::span<std::byte> bytes() { return master; }

private:
    Result send(std::int32_t operation);

    const archinfo& archive;
    std::int32_t record_id = 0;
    std::int16_t variant = 0;
    std::vector<std::byte> master;
    std::vector<std::byte> rows;
    int row_count = 0;
};

// What is particular to an archive's cards; lives as long as the card's window. Values go by field id.
class CardLogic {
public:
    virtual ~CardLogic() = default;

    virtual void rules(Rules&) { }
    virtual void new_card(bool /* copy */) { }
    virtual void to_form(bool /* copy */) { }  // what fields of equal id don't bring
    virtual void to_card() { }
    virtual std::int32_t check() { return 0; }  // before the database checks the whole card
    virtual void before_save() { }
    virtual void after_save(bool /* was new */) { }
    virtual void before_delete(std::int32_t /* record */) { }
    virtual void after_delete() { }
    virtual void locked() { }
    virtual void command(Code /* object */, int /* value */) { }
    virtual std::int32_t find_by_key(std::span<const std::byte> record);

    // The form's values
    std::string text(Code field) const;  // UTF-8, without the blanks around it
    void set_text(Code field, std::string_view value);
    std::int64_t number(Code field) const;  // integers, lists, yes and no, dates
    void set_number(Code field, std::int64_t value);
    bool blank(Code field) const;
    void allow(std::initializer_list<Code> fields, bool editable);
    bool has(Code field) const;

    Card* card = nullptr;
    const archinfo* archive = nullptr;
    FMDesc* form = nullptr;  // the one whose field is being checked; FM01 otherwise
    Window* window = nullptr;
    WMRecord* record = nullptr;
    Rules table;
};

// How the card window finds what is particular. Rules alone need no class.
struct ArchiveMaker {
    Code code;
    std::unique_ptr<CardLogic> (*make)();  // none: a plain CardLogic
    void (*rules)(CardLogic&, Rules&);     // none: key rules alone
};
void install_archives(std::span<const ArchiveMaker> makers);
std::unique_ptr<CardLogic> get_extra_proc(Code archive);

// ---- Opening lists and cards from anywhere

bool open_and_stack_arch(const archinfo& archive);  // the list window; false: not permitted
void open_form(const archinfo& archive);            // the card window
bool open_form_from_key(Code archive, int key, std::string_view value);
void update_cmmn_lists();  // the lists that forms offer: companies, warehouses, registers, document types

// The procedures of list, card, find and lookup windows, for the program's table.
std::int32_t IndexWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t TabixWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t VisXXWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t FindWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HtabWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HdbxWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t NoteWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t DnorFormWMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

}
