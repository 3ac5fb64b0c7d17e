// Whom a contract binds, and what the firm has agreed about it: the values "contratto.NAME." of EXCHANGE.CNF.
#pragma once

#include "norvo/partners/contracts/flow.h"
#include "norvo/session/firm_settings.h"

namespace norvo::contracts {

// They know which of their values are missing.
FirmSettings agreed_values(const Flow& flow);
bool has_contract(const Flow& flow);

struct Parties {
    std::string customer;  // none where the file names him
    std::string order_type;
    std::string supplier;
    std::string purchase_type;
    std::string purchase_agreement;
    std::string sale_agreement;
    std::string agent;
    std::string payment;  // of the supplier
    std::string tag;      // of both orders
};
Parties parties_of(const Flow& flow, FirmSettings& agreed);

// Before anything is written: else each destination would get one order of its two. `wrong` names the value.
Result check_parties(const Flow& flow, const Parties& parties, std::string& wrong);

}
