// Cards: an archive adds a table of rules and, where it needs more, a class with a few hooks. Reading,
// checking, saving, locking, lists and windows are the same for all. doc/cards.md leads through them.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/cards/makers.h"
#include "norvo/cards/rules.h"

#include <map>
#include <set>
#include <string>

namespace norvo {

class CardForms;
class Row;  // these three: rows.h
class RowRules;
class Rows;

inline constexpr std::int32_t only_viewed = -2021;  // why the fields of a card can't be changed yet

// Whose card it is.
struct Heading {
    std::string name = {};  // "Fattura 1 · Hotel Gabbiano"; the title bar has it too
    std::string line = {};  // muted, under it: code, town, date
    std::string chip = {};  // its state; "Nuovo" for a new card that says nothing
};

// What a card's own buttons and keys can ask of its window.
class CardHolder {
public:
    virtual bool arch_modified() const = 0;
    virtual bool edit() = 0;           // true: the card can be changed now
    virtual bool save_and_stay() = 0;  // true: it is stored, and shown as it was read back
    virtual void show_again() = 0;     // after something else has written it; what was typed is dropped
    virtual void choose_type(int type) = 0;
    virtual void go_to(FieldId field, int row = 0) = 0;  // to its page, with the caret

protected:
    ~CardHolder() = default;
};

// What is particular to an archive's cards; lives as long as the card is open. Its values are those of all
// its forms, by field id.
class CardLogic : public FormValues {
public:
    virtual void rules(Rules& table);  // the key alone: not blank, and of no other record
    virtual void row_rules(RowRules&) { }
    virtual int stored_type() { return 1; }               // of the card just read
    virtual bool offers_type(int) const { return true; }  // for a new card
    virtual void new_card(bool /* copy */) { }
    // After new_card(): numbers, months and years that follow from the day are proposed anew.
    virtual void filled_from_template() { }
    virtual void to_form(bool /* copy */) { }  // what fields of equal id don't bring
    virtual void to_card() { }
    virtual std::int32_t check() { return 0; }  // before the database checks the whole card
    // A warning that nearly everybody accepts: then Return goes on with the save.
    virtual bool is_usual(std::int32_t /* warning */) const { return false; }
    // The database won't write the card as it stands: `refuse_at` can name the field that this is about.
    virtual void refused_by_database(std::int32_t /* refusal */) { }
    virtual std::int32_t checked() { return 0; }  // after it, while the save may still be refused
    virtual void before_save() { }
    // In the save's transaction, before the card is written: a refusal when what check() has found right
    // isn't any more, because a colleague was quicker. The next save checks it again.
    virtual Result still_right() { return 0; }
    // In the save's transaction, once the card is written and has its number. A failure undoes all of it.
    virtual Result writing() { return 0; }
    // It was refused, or the person has gone back to the card: that is to be as it was typed.
    virtual void not_saved() { }
    virtual void after_save(bool /* was new */) { }
    virtual std::int32_t may_delete(std::int32_t /* record */) { return 0; }  // or why not
    virtual void before_delete(std::int32_t /* record */) { }
    virtual void after_delete() { }
    virtual void locked() { }
    virtual Heading heading();  // the description and the code, of its second and first key
    virtual std::string about(const Row&) { return {}; }  // the current row: a line under the table
    virtual void command(Code /* object */, int /* value */) { }
    virtual bool key(const platform::Event&) { return false; }  // one that no field took
    virtual void idle() { }
    virtual void currency_changed() { }  // in which pairs are shown: shown_currency()
    // Some archives keep data of their own where others have notes: these are written with every card.
    virtual bool keeps_notes() const { return false; }
    virtual std::string own_notes() const { return {}; }  // as stored

    int type() const { return card_type; }  // from 1; both tables of rules are made anew when it changes
    Rows& rows() const;                     // the card's own; a card without any is a fault
    Rows& rows_of(FieldId column) const;    // any table, by one of its columns

    // Runs the field's rules as if a person had typed what it holds: 0, or why it is refused.
    std::int32_t typed(FieldId field);
    void show(FieldId field) override;
    // These two take columns too.
    void allow(const std::vector<FieldId>& fields, bool editable);
    void hide(const std::vector<FieldId>& fields, bool hidden);
    bool allowed(FieldId field) const { return !refused.contains(field); }
    void press(Code object, std::uint32_t buttons);  // which buttons of an object can be pressed

    // Until another card is shown, whoever types into a field is told this reason; 0 frees it.
    void arch_lock(std::int32_t reason);  // all of them, and the rows
    void lock(const std::vector<FieldId>& fields, std::int32_t reason);
    // 0 a stored card, 1 a new one, 2 a new one that began as a copy.
    int arch_scheda_is_new() const { return !card->is_new() ? 0 : copied ? 2 : 1; }

    Card* card = nullptr;
    const archinfo* archive = nullptr;
    CardHolder* holder = nullptr;  // these three: none without a window
    Window* window = nullptr;
    WMRecord* record = nullptr;
    Rules table;
    bool changed = false;  // outside the forms and the rows' records; the card then counts as modified
    bool copied = false;
    // Instead of the stored rows, which can't be taken in then when others change them.
    bool shows_own_rows = false;
    // Its head stores figures that the rules work out of others. When others have changed it meanwhile, what
    // was typed here is typed again over theirs, so that these figures follow from both.
    bool figures_follow = false;
    bool stays = false;  // on a new card after its save, instead of beginning the next
    std::function<Result()>
        also_writing;  // after writing(): what a rule has asked about, for this save alone
    std::int32_t lock_reason = 0;
    // What an answer about the whole card concerns: the caret goes there. Of a column, row 0 is the last.
    std::int32_t refuse_at(FieldId field, std::int32_t answer, int row = 0);
    Code wrong_field = 0;
    int wrong_row = 0;
    // In check() and checked(): behind an answer of 0, and behind a warning that the person accepts.
    bool goes_on(std::int32_t answer) const { return asks ? asks(answer) : answer == 0; }

private:
    friend class OpenCard;
    std::function<bool(std::int32_t)> asks;  // while a save is being checked
    void set_option(FieldId field, std::uint16_t option, bool on);

    CardForms* sheet = nullptr;
    int card_type = 1;
    std::set<Code> refused;
    std::map<Code, std::int32_t> field_locks;
};

// A right on fields that all archives have goes by a name of its own: who may only read `name` may only read
// this field.
void check_for_opt_of_misnamed_field(CardLogic& card, Code name, FieldId field);

}
