// Delivery notes whose goods an invoice has charged with the work.
#pragma once

#include "database/postings/documents.h"

namespace database {

// Without that invoice, or once it is another customer's, they are to be invoiced again.
void post_notes_of_work(Books& books, const SalesDocument* before, SalesDocument* after);

}
