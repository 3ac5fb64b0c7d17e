// Cards: what every archive shares. An archive adds a table of rules and, where it needs more, a class with a
// few hooks; reading, checking, saving, locking, lists and windows are the same for all.
#pragma once

#include "database/client.h"
#include "norvo/cards/form_values.h"
#include "norvo/session/session.h"
#include "rules/decimal.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

class CardLogic;

inline constexpr std::int32_t only_viewed = -2021;  // why the fields of a card can't be changed yet

// What holds between the fields of a card. Rules run in the order written, when a field is left changed and
// when a card is shown; the first refusal ends them, a warning doesn't.
class Rules {
public:
    Rules& test(FieldId field, std::function<bool(CardLogic&)> good, std::int32_t refusal);
    Rules& unique(FieldId field, std::int32_t refusal, int key = 1);  // the key of no other record
    Rules& required(FieldId field, std::int32_t refusal);             // before a new card is saved
    // Editable only while `by` has the value; protected only while it has it.
    Rules& enable(std::vector<FieldId> fields, FieldId by, int value);
    Rules& protect(std::vector<FieldId> fields, FieldId by, int value);
    Rules& copy_if_blank(FieldId to, FieldId from);
    // The code must exist in the archive; its record's fields fill the others, blank ones only when so asked.
    struct Taken {
        Field from;
        FieldId to;
        bool if_blank = false;
    };
    Rules& lookup(FieldId field, Code archive, std::vector<Taken> taken = {}, std::int32_t refusal = -2015);
    Rules& discount(FieldId field);    // an expression; one of the table of discounts is written out
    Rules& commission(FieldId field);  // the same, but no amount
    Rules& calculate(FieldId field, std::vector<FieldId> from, std::function<void(CardLogic&)> value);
    Rules& on(std::vector<FieldId> fields, std::function<void(CardLogic&)> then);  // shown and changed
    Rules& changed(FieldId field, std::function<std::int32_t(CardLogic&)> then);   // changed only; may refuse
    Rules& starts_with(FieldId field, int value);                                  // on a new card
    Rules& starts_with(FieldId field, rules::Dec value);
    Rules& starts_with(FieldId field, std::string_view value);
    Rules& saving(std::function<std::int32_t(CardLogic&)> check);  // of the whole card

    enum class Moment : unsigned { starting = 1, shown = 2, changed = 4, saving = 8 };
    // Answers 0, the refusal or the first warning. `field` counts for changes alone.
    std::int32_t run(CardLogic& card, Moment moment, Code field = 0) const;

private:
    struct Rule {
        unsigned moments = 0;         // a bit for each Moment
        std::vector<FieldId> fields;  // whose change makes it run
        std::function<std::int32_t(CardLogic&)> action;
    };
    Rules& add(unsigned moments, std::vector<FieldId> fields, std::function<std::int32_t(CardLogic&)> action);

    std::vector<Rule> all;
};

enum class Writing { check, commit };  // a check answers as the write would, and writes nothing

// One card as bytes: its record, header and rows. Windows, importers and generators each hold their own.
class Card {
public:
    explicit Card(const archinfo& archive);

    void clear();     // an empty new card
    void make_new();  // the same contents as a new card

    bool is_new() const { return record_id == 0; }
    std::int32_t id() const { return record_id; }
    std::int32_t number() const;  // the internal number of the header
    bool has_notes() const;
    void mark_notes(bool present);  // lists and cards show it
    Kt2Image image();
    std::span<std::byte> bytes() { return master; }

    int rows() const { return static_cast<int>(details.size()); }
    std::span<std::byte> row(int number);  // from 1
    std::span<std::byte> add_row();        // a blank one behind the others
    void remove_rows() { details.clear(); }

private:
    friend Result DBXReadFiles(Card& card, std::int32_t record);
    friend Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass);
    Result send(std::int32_t operation, std::int32_t record);

    const archinfo& archive;
    std::int32_t record_id = 0;
    std::int16_t variant = 0;
    std::vector<std::byte> master;
    std::vector<std::vector<std::byte>> details;
};

// A failure leaves the card as it was.
Result DBXReadFiles(Card& card, std::int32_t record);
// For programs that fill a card without its form: as a new one, or over the record. A new card gets its
// number.
Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass);
// The same for the card of a form, which knows its own record.
Result DBXWriteFiles(Card& card, bool is_new, Writing pass);

// What is particular to an archive's cards; lives as long as the card is open. Values go by field id.
class CardLogic : public FormValues {
public:
    virtual ~CardLogic() = default;

    virtual void rules(Rules& table);  // the key alone: not blank, and of no other record
    virtual void new_card(bool /* copy */) { }
    virtual void to_form(bool /* copy */) { }  // what fields of equal id don't bring
    virtual void to_card() { }
    virtual std::int32_t check() { return 0; }    // before the database checks the whole card
    virtual std::int32_t checked() { return 0; }  // after it, while the save may still be refused
    virtual void before_save() { }
    virtual void after_save(bool /* was new */) { }
    virtual void before_delete(std::int32_t /* record */) { }
    virtual void after_delete() { }
    virtual void locked() { }
    virtual void command(Code /* object */, int /* value */) { }
    virtual bool key(const platform::Event&) { return false; }  // one that no field took
    virtual void idle() { }
    // Some archives keep data of their own where others have notes: these are written with every card.
    virtual bool keeps_notes() const { return false; }
    virtual std::string own_notes() const { return {}; }  // as stored

    void allow(const std::vector<FieldId>& fields, bool editable);
    bool allowed(FieldId field) const { return !refused.contains(field); }
    void press(Code object, std::uint32_t buttons);  // which buttons of an object can be pressed
    // Until another card is shown, whoever touches a field is told this reason; 0 frees them.
    void arch_lock(std::int32_t reason);
    // 0 a stored card, 1 a new one, 2 a new one that began as a copy.
    int arch_scheda_is_new() const { return !card->is_new() ? 0 : copied ? 2 : 1; }

    Card* card = nullptr;
    const archinfo* archive = nullptr;
    Window* window = nullptr;
    WMRecord* record = nullptr;
    Rules table;
    bool changed = false;  // outside the form; the card then counts as modified
    bool copied = false;
    std::int32_t lock_reason = 0;
    Code wrong_field = 0;  // what a refusal of the whole card is about: the caret goes there

private:
    std::set<Code> refused;
};

// A right on fields that all archives have goes by a name of its own: who may only read `name` may only read
// this field.
void check_for_opt_of_misnamed_field(CardLogic& card, Code name, FieldId field);

// How the card window finds what is particular. Rules alone need no class.
struct ArchiveMaker {
    Code code;
    std::unique_ptr<CardLogic> (*make)();  // none: a plain CardLogic
    void (*rules)(CardLogic&, Rules&);     // after those of the logic; none: no others
};
void install_archives(std::span<const ArchiveMaker> makers);  // beside those installed, and before them
std::unique_ptr<CardLogic> get_extra_proc(Code archive);

// The key by which an archive's records are known: where it lies, and the field of the form that shows it.
Field key_field(const archinfo& archive);
// The database gives such cards their number: nobody types it.
constexpr bool is_numbered(const Field& key)
{
    return key.offset == 0;
}

// ---- Opening lists and cards from anywhere

bool open_and_stack_arch(const archinfo& archive);  // the list window; false: not permitted
void open_form(const archinfo& archive);            // the card window
// The card whose key begins with the value (UTF-8), in its window; false: not found or not permitted.
bool open_form_from_key(Code archive, int key, std::string_view value);
bool open_form_from_recspec(const archinfo& archive, int key, RecordSpec spec);
void update_cmmn_lists();  // the lists that forms offer: companies, warehouses, registers, document types
// After a card was saved or deleted: forms offer some tables as lists, and the session keeps the company's
// record.
void table_changed(Code table);
// Forms keep a document type as its place in such a list, from 1. Below 0: the list has no such code.
std::int32_t from_code2tdref(Code list, std::string_view code);
std::string from_tdref2code(Code list, std::int32_t place);  // two blanks where there is none

// The procedures of list, card, find and lookup windows, for the program's table.
std::int32_t IndexWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t TabixWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t VisXXWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t FindWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HtabWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HdbxWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t DnorFormWMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

}
