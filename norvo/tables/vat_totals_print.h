// The print of what the VAT registers hold of each rate, with totals for each group of rows.
#pragma once

namespace norvo {

struct VatTotalsChoice {
    int key = 1;  // 1: by register and rate; any other: by settlement and register
    bool totals_only = false;
    bool with_next_year = false;
    bool unsettled = false;  // the rows that belong to no settlement yet, instead of the others
};
void print_vat_totals(VatTotalsChoice choice);  // Ctrl, held at the start, chooses `unsettled` too
void ask_and_print_vat_totals(int key);

}
