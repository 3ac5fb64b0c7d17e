// Finding: a person types part of a key; one hit opens its card, several become the list's rows. Tables
// are short: they are shown whole, and letters find a row.
#pragma once

#include "norvo/session/session.h"

namespace norvo {

void open_find(const archinfo& archive);

}
