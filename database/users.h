// Users and their passwords. A password is kept as a salted slow hash; the user's record shows a random token
// in its place.
#pragma once

#include "database/calls.h"
#include "database/password_check.h"

#include <optional>
#include <string_view>

namespace database {

bool passwords_are_on(CompanyFile& file);
bool is_administrator(ConstBytes user);
// Whether he gave his password in this session, and still has it. Whoever sits at the archive itself stays
// known.
bool has_confirmed(CompanyFile& file, const Session& session, std::int32_t user);
Claim claim_in(CompanyFile& file, const Session& session, ConstBytes data);  // of a log-in

// Before a user's record is written: takes a typed password out of it and puts a token there. Refuses who may
// not change that record. `old` is null for a new user.
void guard_user(
    Call& call, std::int32_t user, const std::vector<std::byte>* old, std::vector<std::byte>& record);
void forget_user(Call& call, std::int32_t user);

}
