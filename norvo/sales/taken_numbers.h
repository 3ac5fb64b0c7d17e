// A firm that goes on from another program may have forgotten to say which number it had come to there. Then
// the next document would have one that is on paper already.
#pragma once

#include "norvo/sales/document.h"

#include <optional>
#include <string>
#include <vector>

namespace norvo {

// The customer of the document that has this one's number already.
std::optional<std::string> holder_of_number(DocumentHead next);
// Where a person says which number was the last.
std::string place_of_last_number(DocumentHead next);

// Asks before a document is numbered as this head is: another one of its type has the number, whoever its
// customer is, or open items that came from elsewhere go beyond it. Who has agreed to it with the number
// before isn't asked again.
bool agrees_with_number(DocumentHead next);

// Asks once where another customer got one of these numbers after the copy that is open now, if the archive
// lies on this computer. The call above does so where its head has a customer.
bool agrees_with_lost_numbers(const std::vector<DocumentHead>& next);

}
