// The files of the retail chain that the firm supplies.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo {

bool is_invoice_for_chain(stored::ConstPlace document);
void send_articles_to_chain();  // tells how it went

}

// The articles whose notes say that they are sold to the chain. Answers how many.
Result tarvo_esportazione_dbmg(norvo::SentFile& sent);
Result tarvo_esportazione_docfisc(std::int32_t document, norvo::SentFile& sent);
