// Bank receipts and drafts on paper: one form for each bill.
#pragma once

#include "layouts/LIRT.h"
#include "norvo/exchange/bill.h"
#include "norvo/prints/report.h"

namespace norvo {

using BillForms = Report<layouts::LIRT::Stored>;
enum class BillForm { receipt, draft };

// `issued` says where and when.
void print_bill_form(BillForms& report, BillForm kind, BillView bill, std::string_view issued);

}
