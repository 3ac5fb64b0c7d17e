// The window that takes a partner's new IBAN and finds its bank, or proposes one to add.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

struct NewIban {
    std::string iban;  // without blanks
    std::string bank_code;
    std::string bank_name;
};

// The proposed code is for a bank that the directory doesn't have; a used one gives way to the next. Nothing
// when the user changed his mind.
std::optional<NewIban> open_cf_ibanw(std::string_view proposed_code);

}
