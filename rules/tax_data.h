// What the tax office wants to know of customers and suppliers.
#pragma once

#include "kt4/base/error.h"
#include "records/DBCF.h"

#include <string_view>

namespace rules {

struct TaxData {
    bool natural_person = false;
    bool in_vat_lists = false;
    bool private_customer = false;
    std::string_view vat_number = {};
    std::string_view tax_code = {};
};

}

// 0, or what is missing: -4037 the tax code, -4038 the VAT number, -4039 both.
Result warning_on_cf_piva(const rules::TaxData& partner);
Result warning_on_cf_piva(RecordView<DBCF::Stored> card);

// The two letters of an EU member state by its place in the program's list, from 1; IT for any other place.
std::string_view codiso_to_nazione(int place);
