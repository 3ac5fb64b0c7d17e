// A purchase order as the supplier's service takes it: a file of fixed records, which stays in "NAME_Out",
// goes to his FTP server, or to his web server in one request that he answers.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo::supplier {

enum class Verdict { accepted, refused, unknown };
Verdict verdict_in(std::string_view reply);  // whichever of his two marks comes first

// As an address carries it. What would divide the address is escaped too: a description holds anything.
std::string my_canonicalize_url(std::string_view text);

}

// By the card's own number. `sent` says what became of it; a failure, why it isn't known to have arrived. The
// file stays then too.
Result crea_file_quarvgate(std::int32_t card, norvo::SentFile& sent);
