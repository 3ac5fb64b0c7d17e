// Forms whose record the program keeps: several forms over one card, and tables of any number of rows.
//
// The fields of a table (form_flag::table) are its columns, and its record is the current row: every call of
// form.h speaks of that row. The other rows are read from their source whenever they are painted.
#pragma once

#include "kt4/forms/form.h"

namespace forms {

// Rows count from 1. Behind the last one lies an empty row, in which the next one is typed.
class RowSource {
public:
    virtual ~RowSource() = default;

    virtual int count() const = 0;
    virtual bool can_grow() const = 0;                 // the empty row is shown
    virtual std::span<std::byte> record(int row) = 0;  // the empty one too
    virtual bool counts(int row) const = 0;            // false for a gap, which is shown faint
    virtual int current_number() const = 0;
    virtual void enter(int row) = 0;

    virtual bool takes_caret(int row, Code field) const = 0;
    virtual bool lacks(int /* row */, Code /* field */) const { return false; }  // Return stops there
    virtual Code typed_first() const { return 0; }  // of the first row, if it isn't its first column
    virtual std::int32_t lock_of(int row, Code field) const = 0;  // 0, or the reason that typing shows
    // A person's wish: 0, or why it is refused.
    virtual std::int32_t insert_before(int row) = 0;
    virtual std::int32_t take_out(int row) = 0;
    virtual int bring_back() { return 0; }  // what was taken out last; answers its place, or 0
};

inline constexpr char32_t inserts_row = U'I';  // with Ctrl
inline constexpr char32_t removes_row = U'E';

}

// Both must outlive their use; with an empty record, or no source, the form has its own record again.
void FMUseRecord(FMDesc& form, std::span<std::byte> record);
void FMUseRows(FMDesc& form, forms::RowSource* rows);
// Asked before a field is typed in: 0, or the reason that is shown instead.
void FMSetLocks(FMDesc& form, std::function<std::int32_t(Code field)> reason);

void FMRedraw(FMDesc& form);  // after other rows than the current one changed

// From inside the rules too: the caret goes there once the field is left. Field 0: the first that takes it.
// Above 0: the old field kept the caret.
std::int32_t FMGoToCell(FMDesc& form, int row, Code field);
// Tells a refusal at the field with the caret, or asks about a warning. Above 0: it stands.
std::int32_t FMRefuse(FMDesc& form, std::int32_t code);

inline constexpr int to_first_row = -32767;
void FMVScroll(FMDesc& form, int rows);
void FMShowCaret(FMDesc& form);                                  // scrolls to it
bool FMScrollClick(FMDesc& form, const platform::Event& event);  // false: it wasn't the scroll bar's
// Moves the caret by rows; without a caret the rows scroll. False: nothing moved.
bool FMVMove(FMDesc& form, int rows);
