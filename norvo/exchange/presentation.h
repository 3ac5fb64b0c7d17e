// Bills go to a bank: first they are assigned to it, then they are listed for its counter.
#pragma once

#include "norvo/exchange/bill.h"
#include "norvo/prints/panel.h"
#include "panels/ASEF.h"
#include "panels/DIST.h"

namespace norvo {

// ---- The assignment

// Of those that no bank has yet; by kind, due date and number. None when the search was stopped.
PrintedBills list_bills_to_assign(const ASEF::Options& wanted);
// All or none. Answers how many were left out, as a colleague has changed them meanwhile.
Result assign_bills(const PrintedBills& bills, const ASEF::Options& wanted);
Result assegna_effetti(const ASEF::Options& wanted);  // both, with the question between

class BillAssignment final : public Panel<ASEF::Options> {
public:
    Result run(const Options& wanted) override { return assegna_effetti(wanted); }

private:
    void start() override;
};

// ---- The list

// Of the definitive bills that are in none yet, and neither paid nor back. Answers those that it printed,
// also after a stop.
PrintedBills print_presentation_list(const DIST::Options& wanted);
Result distinta_di_presentazione(const DIST::Options& wanted);  // and offers to mark them

class PresentationList final : public Panel<DIST::Options> {
public:
    Result run(const Options& wanted) override { return distinta_di_presentazione(wanted); }

private:
    void start() override;
    void rules() override;
    void address_to_bank();
};

}
