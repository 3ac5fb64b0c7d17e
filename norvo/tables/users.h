// The users of the company: their names and passwords, what each may do, and the company he is kept to.
#pragma once

#include "norvo/cards/card.h"

#include <optional>

namespace norvo {

std::unique_ptr<CardLogic> new_user();

// Into the user's record; what lies there else is only the token that the database shows for a password.
void store_new_password(std::span<std::byte> user, std::string_view password);

// The window that asks for a new password belongs to the log-in, which installs it at start.
void install_password_question(std::optional<std::string> (*ask)());

}
