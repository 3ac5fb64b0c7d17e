// Who works on the company: log-in, the administrator's word, new passwords.
#pragma once

#include "kt4/base/error.h"

#include <optional>
#include <string>

namespace norvo {

enum class LoginMode {
    company,        // a company opens
    administrator,  // a privileged command asks for his word
    own             // before one's own password changes
};

// True when the user was confirmed; with LoginMode::company the session then holds his record and options.
bool get_user_and_or_passw(LoginMode mode);
// Works here again, without a question: the program had closed his company by itself.
bool take_user(std::int32_t user);
std::optional<std::string> get_new_passw();  // typed twice; none when he gives it up

std::string user_name();  // of who works here; an administrator's begins with a star
std::int32_t user_number();

void change_password();
void switch_tbpu_mode();  // passwords on or off for the whole company

}
