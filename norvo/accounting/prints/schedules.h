// The schedules: what customers and suppliers still have to pay or to get, and when.
#pragma once

#include "norvo/accounting/prints/due_list.h"

namespace norvo {

rules::LireEuro no_overdue_limit();  // the greatest overdue amount where only the least one is asked for

// These two in detail, or with a line each.
void listcfpa(const LIPA::Options& wanted, Counterpart side,
    const PrintOrder& order = open_items_order());  // by customer or supplier; or the greatest debtors
void listscadfobz(const LIPA::Options& wanted);     // of the suppliers, by our bank
void list_schedule_by_agent(const LIPA::Options& wanted);
void listdate(const LIPA::Options& wanted, Counterpart side);  // by due date

}
