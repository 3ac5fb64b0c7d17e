// A dialog with one list whose rows are changed in place: letters find a row, Return or the space bar changes
// it, OK keeps everything.
#pragma once

#include "kt4/windows/object_calls.h"
#include "norvo/cards/dialog.h"

#include <string>

namespace norvo {

enum class Purpose { read, change };

class ListDialog : public Dialog {
protected:
    ListDialog(Code list, Purpose purpose)
        : list(list)
        , can_change(purpose == Purpose::change)
    {
    }

    virtual ListSource source() = 0;  // its columns and cells
    virtual void fill() { }           // its other objects, as it opens
    virtual int rows() const = 0;
    virtual std::string name(int row) const = 0;
    virtual void toggle(int row) = 0;
    virtual void chosen(int row);  // by Return or a double click: toggled too, unless that says more
    virtual void row_shown() { }   // another row is the current one
    virtual int first_row() const { return 1; }  // the current one as it opens, with those below it in sight
    virtual void used(Code /* object */, int /* button */) { }  // any button but OK and Annulla

    void accept();     // as OK does
    void show_rows();  // from first_row(), after others have taken their place
    int row() const { return LBWhich(*object_list(record, list)); }
    void redraw()
    {
        WMRedraw(record, list);
        row_shown();
    }

    const Code list;
    const bool can_change;

private:
    void install() final;
    void opened() final;
    bool key(const platform::Event& event) final;
    void find(const std::string& letters);
    void pressed(Code object, int value, bool chosen) final;
};

}
