// Letters to the customers who are late.
#pragma once

#include "norvo/accounting/prints/due_list.h"

namespace norvo {

// Without a last day they name what is due by today.
void listsole(LIPA::Options wanted);

}
