// Commissions are generated from the confirmed documents of a period, and deleted once they are settled.
#pragma once

#include "norvo/prints/panel.h"
#include "norvo/sales/document.h"
#include "panels/CLPR.h"
#include "panels/GEPR.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

// Those of the documents, by their internal numbers, that earn commissions which nobody has generated yet:
// without its document nobody can. In words.
std::vector<std::string> documents_awaiting_commissions(std::span<const std::int32_t> documents);

// An agent has lost rows by the correction, or earns by another percentage, and still has the commissions
// that they gave him, or was paid them before they were deleted.
bool former_agent_keeps_commissions(const Document& stored, const Document& corrected);

// All of a period, or none.
class CommissionGenerationPanel final : public Panel<GEPR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

class CommissionDeletionPanel final : public Panel<CLPR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    Refusal check() override;
};

}
