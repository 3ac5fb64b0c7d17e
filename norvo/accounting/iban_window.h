// The window that takes the IBAN of a partner or of the company and splits it.
#pragma once

#include "rules/bank_account.h"

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

struct NewIban {
    std::string bank_code;
    rules::Iban parts;
};

// A bank that the directory doesn't have is added to it. The proposed code and name are for that one; a used
// code gives way to the next, and without a name the bank is called by its code. Nothing when the user
// changed his mind.
std::optional<NewIban> open_cf_ibanw(std::string_view proposed_code, std::string_view proposed_name = {});

}
