// The rules of a card, as a table that reads like the business's own words.
#pragma once

#include "norvo/cards/form_values.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace norvo {

class CardLogic;

// A field of the record that a code names, and where it goes.
struct Taken {
    Field from;
    FieldId to;
    bool if_blank = false;
};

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
    Rules& lookup(FieldId field, Code archive, std::vector<Taken> taken = {});
    Rules& discount(FieldId field);    // an expression; one of the table of discounts is written out
    Rules& markup(FieldId field);      // the same, and 150 is 150 %
    Rules& commission(FieldId field);  // as a discount, but no amount
    Rules& on(std::vector<FieldId> fields, std::function<void(CardLogic&)> then);  // shown and changed
    Rules& changed(FieldId field, std::function<std::int32_t(CardLogic&)> then);   // changed only; may refuse
    Rules& starts_with(FieldId field, int value);                                  // on a new card
    Rules& starts_with(FieldId field, rules::Dec value);
    Rules& starts_with(FieldId field, std::string_view value);
    Rules& links(std::vector<FieldId> fields);                     // blank in a copy
    Rules& saving(std::function<std::int32_t(CardLogic&)> check);  // of the whole card

    enum class Moment : unsigned { starting = 1, shown = 2, changed = 4, saving = 8, copied = 16 };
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

// ---- What the rules of cards and of rows share

std::int32_t unknown_code(Code archive);  // the refusal of one that the archive doesn't have
// 0, or that refusal. A blank code takes nothing.
std::int32_t take_from_record(
    FormValues& values, FieldId code, Code archive, const std::vector<Taken>& taken = {});
std::int32_t check_discount(FormValues& values, FieldId field);
// Of a field that the form gives an archive to be looked up in; 0 for any other.
std::int32_t check_code(const forms::Form& form, const FormValues& values, Code field);

}
