// What the firm has agreed with its distributor: who we are to him, and the contracts that our orders name.
#pragma once

#include "norvo/session/firm_settings.h"

namespace norvo::distributor {

inline constexpr std::string_view group = "distributore";

bool has_distributor();

// For whom an order leaves. He knows the reseller, its second company, and another firm with an archive of
// its own; that one is always itself.
struct Sender {
    bool second_company = false;
    bool other_firm = false;
};
Sender sender(bool second_company = false);

struct Identity {
    std::string suffix;  // of the files' names
    std::string dealer;
    std::string account;
};
enum class Known { by_dealer_number, by_account };
Identity identity(FirmSettings& agreed, const Sender& sender, Known known);

// Framework agreements have their number in the agreed values: "ag3" is the third's code.
struct Agreement {
    int number = 0;         // 0: he knows none of this code
    std::string tender;     // its name
    std::string tender_id;  // and what the public office calls it
};
Agreement agreement(std::string_view code);

}
