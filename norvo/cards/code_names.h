// The names beside the codes of a form, whoever filled these: a person, a rule, a lookup. What is being typed
// is looked up in a pause, so that no letter waits for the server.
#pragma once

#include "database/client.h"
#include "kt4/forms/form.h"

#include <map>
#include <optional>
#include <string>

namespace norvo {

class CodeNames {
public:
    void show(FMDesc& form);          // in idle turns: only what has changed is looked up
    void forget() { shown.clear(); }  // another record is shown, or cards may have other names

private:
    std::map<Code, std::optional<std::string>> shown;  // the codes whose names stand there, by field
};

// Of a field's code, or of the number of a price list: answers as dbdecode does, with 0 for none.
Result name_in_field(const forms::Form& form, std::size_t field, ConstBytes value, std::string& name);

void code_was_chosen();  // in a lookup, and so is complete

}
