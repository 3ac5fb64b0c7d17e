// The panels of the VAT settlements.
#pragma once

#include "norvo/accounting/prints/vat_settlement_runs.h"
#include "norvo/prints/panel.h"

namespace norvo {

// Can propose, print and store the next period in one go; only the statement can be definitive,
// not the declaration.
class PeriodicSettlementPanel final : public Panel<LIPE::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

// Settles the whole company or tries out one activity, which cannot be definitive.
class SettlementCalculationPanel final : public Panel<CALP::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

// Needs no check of its own: list_stampa_liqiva refuses a position outside the stored settlements.
class StoredSettlementPanel final : public Panel<STLP::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

// Closes itself once a definitive run has closed the year.
class AnnualSettlementPanel final : public Panel<LIAN::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

}
