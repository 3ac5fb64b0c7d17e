// Templates: values that a person has prepared for the new cards of an archive and a type. They lie in the
// preferences, field by field, and so outlive changes of the forms.
#pragma once

#include "norvo/cards/open_card.h"

namespace norvo {

Result arch_get_template(const OpenCard& card);  // what it holds becomes the template of its type
bool has_template(const OpenCard& card);
void DBXTemplate2Form(OpenCard& card);  // a new card with the template's values; an empty one without any

}
