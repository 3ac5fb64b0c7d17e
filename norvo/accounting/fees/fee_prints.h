// The prints of the payees' fees: their list, the yearly certificates, the sections of the withholding
// agent's return, and the voucher of a remittance.
#pragma once

#include "norvo/accounting/fees/remittance.h"
#include "norvo/prints/panel.h"
#include "panels/LIPM.h"
#include "panels/PECE.h"
#include "panels/PEQD.h"

namespace norvo {

void list_compaterzi(const LIPM::Options& wanted);  // the fees, or what was remitted
void list_certific(const PECE::Options& wanted);    // the certificates
void list_quadri(const PEQD::Options& wanted);      // the return's sections
// Fails when the print didn't begin; one that the person stopped counts as made.
Result versamento_from_form(RecordView<DBPM::Stored> remittance, std::span<const TributeTotal> tributes);

std::int32_t vat_year_in_progress();
std::int32_t year_to_certify();  // the last one, as soon as it has fees

class CertificatesPanel final : public Panel<PECE::Options> {
public:
    Result run(const Options& wanted) override { return list_certific(wanted), 0; }

private:
    void start() override { options.year = year_to_certify(); }
};

class WithholdingReturnPanel final : public Panel<PEQD::Options> {
public:
    Result run(const Options& wanted) override { return list_quadri(wanted), 0; }

private:
    void start() override { options.year = year_to_certify(); }
};

class FeeListPanel final : public Panel<LIPM::Options> {
public:
    Result run(const Options& wanted) override { return list_compaterzi(wanted), 0; }

private:
    void start() override { options.year = vat_year_in_progress(); }
    void rules() override { enable(options.remitted, options.kind == LIPM::Kind::remittances); }
};

}
