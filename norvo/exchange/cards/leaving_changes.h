// Customers, articles and tables that somebody adds, changes or deletes are told to the other installation,
// each by its code: "#MOD", the archive and the company in one line, the card in the next.
#pragma once

#include "kt4/base/error.h"

#include <string_view>

namespace norvo {

inline constexpr std::string_view file_of_changes = "100_auto_export.txt";
// What somebody who has taken back an older copy asks for. It comes last, when all that he had sent is here.
inline constexpr std::string_view file_of_requests = "900_richieste.txt";
// Behind what waits there already.
Result send_lines(std::string_view file, std::string_view text);

// All that the database has noted since the last time, of all companies. Only where the archive is held.
Result export_changed_cards();

}
