// What holds in each row of a table, and between its rows and the card. A change costs the same among ten
// rows and among ten thousand: rules see one row, and totals follow by the difference.
//
//   r.lookup(RHCC, TBCR::code, {{TBCR::CRDE, RHDE}}).clears(RHCC).total(DRTP, RHPC);
#pragma once

#include "norvo/cards/rules.h"

namespace norvo {

class Row;

// Rules run in the order written; the first refusal ends them, a warning doesn't.
class RowRules {
public:
    using Check = std::function<std::int32_t(Row&)>;  // 0, a refusal or a warning
    using Action = std::function<void(Row&)>;

    RowRules(FormValues& card, std::size_t stored_length);

    // When a field is left changed
    RowRules& changed(FieldId field, Check then);
    RowRules& test(FieldId field, std::function<bool(Row&)> good, std::int32_t refusal);
    // As that of a card; the table's own columns are filled for stored rows too.
    RowRules& lookup(FieldId field, Code archive, std::vector<Taken> taken = {});
    RowRules& discount(FieldId field);
    RowRules& clears(FieldId field);  // made blank, it empties its row; no later rule runs
    RowRules& on(std::vector<FieldId> fields, Action then);  // and when a stored row is shown

    // For each row that is filled
    RowRules& shown(Action then);
    RowRules& entered(Action then);                // it has become the current row
    RowRules& removing(Check check);               // by a person
    RowRules& brought_back(Action then);           // who has thought better of it
    RowRules& saving(FieldId wrong, Check check);  // after a refusal the caret goes to this cell
    RowRules& copied(Action then);                 // its card has become a new one
    RowRules& links(std::vector<FieldId> fields);  // blank in a copy
    RowRules& editable(std::vector<FieldId> fields, std::function<bool(const Row&)> when);
    // Return stops there though the field is passed: what was proposed is to be looked at.
    RowRules& doubted(FieldId field, std::function<bool(Row&)> when);
    // Who comes to the table begins its first row there: what stands before the field was proposed.
    RowRules& begun(FieldId field, std::function<bool(const Row&)> when);
    // What a save asks that drops a row with this value, for want of what makes it count. Others have
    // warning::row_is_lost.
    RowRules& loses(FieldId value, std::int32_t warning);
    RowRules& has_more(std::function<bool(const Row&)> when);  // else the form of the current row stays blank

    // A field of the card is the sum of a column.
    template <class Card, class Of, class Value>
    requires std::same_as<Value, rules::Dec> || std::same_as<Value, rules::LireEuro> RowRules& total(
        const TypedField<Card, Value>& sum, const TypedField<Of, Value>& column)
    {
        sums.push_back({sum, column, std::same_as<Value, rules::LireEuro>});
        return *this;
    }
    // Once after any change of the rows, when the totals are up to date.
    RowRules& after_change(std::function<void()> then);

    // ---- For the rows

    enum class Moment : unsigned {
        changed = 1,
        shown = 2,
        entered = 4,
        removing = 8,
        copied = 16,
        brought_back = 32
    };
    std::int32_t run(Row& row, Moment moment, Code field = 0) const;
    // `passes` is asked about each answer other than 0; the first that doesn't pass is answered.
    std::int32_t check(Row& row, const std::function<bool(std::int32_t)>& passes, Code& wrong) const;
    std::int32_t loss_of(const Row& gap) const;
    bool is_editable(const Row& row, Code field) const;
    // It is in doubt, or blank and the save wouldn't pass over that.
    bool lacks(Row& row, Code field) const;
    Code typed_first(const Row& row) const;  // 0: its first column
    bool shows_more(const Row& row) const { return !more || more(row); }
    void start_counting();
    void count(const FormValues& row, int sign);
    void show_totals() const;
    void changed_rows() const;

private:
    struct Rule {
        unsigned moments = 0;         // a bit for each Moment
        std::vector<FieldId> fields;  // whose change makes it run
        Check action;
    };
    struct Sum {
        FieldId field;
        FieldId column;
        bool of_pairs = false;
        rules::LireEuro value = {};  // of single figures: in `euro`
    };
    RowRules& add(unsigned moments, std::vector<FieldId> fields, Action action);
    void show(const Sum& sum) const;

    FormValues& card;
    std::size_t stored_length;
    std::vector<Rule> all;
    std::vector<std::pair<FieldId, Check>> checks;
    std::vector<std::pair<FieldId, std::function<bool(const Row&)>>> conditions;
    std::vector<std::pair<FieldId, std::function<bool(Row&)>>> doubts;
    std::vector<std::pair<FieldId, std::function<bool(const Row&)>>> beginnings;
    std::vector<std::pair<FieldId, std::int32_t>> losses;
    std::function<bool(const Row&)> more;
    std::vector<Sum> sums;
    std::vector<std::function<void()>> followers;
};

}
