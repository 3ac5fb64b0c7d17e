// A small window with a form, FM01, and a table under it, FM02. It works on copies: only OK hands them back.
#pragma once

#include "norvo/cards/dialog.h"
#include "norvo/cards/rows.h"

#include <optional>

namespace norvo {

class RowsDialog : public Dialog, protected FormValues {
protected:
    virtual void row_rules(RowRules&) { }                       // their totals go to the form
    virtual void load() = 0;                                    // fills the form and the rows
    virtual std::int32_t check(Code /* field */) { return 0; }  // of the form, left changed; may refuse
    virtual bool store() = 0;                                   // false: the window stays open
    virtual void used(Code /* object */, int /* button */) { }  // any button but OK and Annulla

    Rows& rows() { return *table; }
    // At that cell. Answers false, for `store` to pass on.
    bool refuse(std::int32_t code, const Row& row, FieldId field);
    void go_to(const Row& row, FieldId field);

private:
    void install() final;
    void opened() final;
    bool may_close() final;
    void pressed(Code object, int value, bool chosen) final;
    void show_help(const FMDesc& asks, Code field, int phase);
    bool rows_pass();

    FormHandle table_form;
    forms::Form definition;
    std::optional<Rows> table;
};

}
