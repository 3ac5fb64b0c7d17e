// The forms of one type of card, with the values and the rows that they show. In a window they are bound to
// its form objects for as long as they live.
#pragma once

#include "norvo/cards/rows.h"
#include "norvo/session/session.h"

#include <list>

namespace norvo {

class CardForms {
public:
    struct Part {
        CardForm place;
        forms::Form definition;
        FormHandle form;       // none without a window
        Rows* rows = nullptr;  // of a table
    };

    // `card` is given their values.
    CardForms(const archinfo& archive, const CardType& type, FormValues& card, WMRecord* window);
    ~CardForms();
    CardForms(const CardForms&) = delete;
    CardForms& operator=(const CardForms&) = delete;

    const std::list<Part>& parts() const { return all; }
    const Part* part_with(Code field) const;  // that shows it, else one that has it; none when there is none
    const Part* part_in(Code object) const;
    Rows* rows() const { return stored_rows; }  // the card's own; none for a card without them
    std::list<Rows>& tables() { return all_rows; }

    template <class Work> void each_form(const Work& work) const
    {
        for (const Part& part : all)
            if (part.form)
                work(*part.form);
    }

private:
    void gather_values(const CardType& type);
    void make_rows(std::size_t row_length, FormValues& card);

    std::list<Part> all;
    std::vector<Kt2DataItem> items;  // of all forms that aren't tables, one form behind the other
    std::vector<std::byte> record;
    std::list<Rows> all_rows;
    Rows* stored_rows = nullptr;
};

}
