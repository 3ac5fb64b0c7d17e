// What the books that the law asks for have in common: the way to a definitive print, and its heading.
#pragma once

#include "norvo/accounting/prints/vat_sums.h"
#include "norvo/prints/report.h"

#include <optional>

namespace norvo {

class StatutoryRun {
public:
    explicit StatutoryRun(bool definitive);  // before its print window opens

    bool can_count() const { return definitive && !warned; }
    bool goes_on_despite(std::string_view warning);  // asks; the print is then a trial unless it was forced
    // What the page head adds unless the print can still become definitive.
    std::string trial_mark(const BasicReport& report) const;
    // Ends the print. True when it counts as definitive and the person has said yes to storing it.
    bool finish(BasicReport& report, Code question, std::string_view more = {});
    // The line in the archive's journal.
    void note(Code action, const Period& period, bool stored, std::string_view text = {}) const;

    int last_page = 0;  // once it is finished

private:
    const bool definitive;
    bool warned = false;
    bool whole = false;
};

// Where the program numbers the pages of such books: goes on from `last_page`, and answers the line that
// heads them with the year of the last day printed: the fiscal one, or for the books of VAT that of the
// calendar. Else the line is empty.
enum class BookOf { fiscal_year, vat_year };
int year_of_book(DayNumber day, BookOf of);
std::string fill_intestazione_fiscali(BasicReport& report, std::string_view book, int last_page,
    DayNumber last_day, BookOf of = BookOf::fiscal_year);

// 0, or the text that says how the protocols of the period are broken: 'NSB2' or 'NSB3'. `place` then names
// the entries between which they are.
Code chkprotiva(std::string_view vat_register, const Period& period, std::string* place = nullptr);
// What becomes of the period's invoices that are still to be made, once it is closed; empty if there are
// none.
std::string about_coming_invoices(const Period& period, Code consequence);
std::string broken_protocols(const VatRegister& book, const Period& period);  // all of it in words, or empty

std::vector<VatRegister> vat_registers();  // by code
std::string register_name(const VatRegister& book);
std::vector<std::string> register_names();
std::optional<VatRegister> register_at(int place);  // among those names, from 1

Result refresh_company();  // the session's copies of its status and its fixed codes
// No such book is closed for days that still come: one that reaches them ends with the last month that is
// over, or else today. 0 when its first day still comes too.
DayNumber end_of_closed_days(const Period& period);

}
