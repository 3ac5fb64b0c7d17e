// Many documents in one run: delivery notes become invoices, or the drafts of a type are confirmed. All is
// printed first, and written only when the person agrees; the type stays locked meanwhile.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/STDF.h"

#include <set>

namespace norvo {

class BatchPrintPanel final : public Panel<STDF::Options> {
public:
    std::int32_t may_open() override;
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    void upd_stdf_fields();  // after the chosen type: its last number, and a date for its invoices
};

// Opens it for these delivery notes of one customer, by their internal numbers.
void invoice_notes(const std::string& customer, const std::set<std::int32_t>& notes);

}
