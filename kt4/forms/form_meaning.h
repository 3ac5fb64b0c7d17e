// Names typed where a code is wanted: the program knows what they stand for.
#pragma once

#include "kt4/forms/form.h"

// Nothing: the rules have the last word on the text.
struct FormMeaning {
    std::string code = {};     // in the program's characters; it takes the text's place
    std::string refusal = {};  // UTF-8: beside the field
    bool asks = false;         // the person chooses in a window that has opened
};
struct FormTyped {
    std::string text;
    bool accepted = false;                 // by the rules, as the end of a range may be
    const platform::Event* key = nullptr;  // that leaves the field
};
using FormMeaningProc = std::function<FormMeaning(FMDesc& form, const FormTyped& typed)>;
void FMSetMeaning(FormMeaningProc procedure);  // once at start
// The place, from 1, of what a list calls otherwise: of the nation that is also "CH". 0: there is none. The
// text is in the program's characters.
using FormOtherName = std::function<std::int32_t(Code list, std::string_view typed)>;
void FMSetOtherNames(FormOtherName procedure);  // once at start
// A number of the form stands for a card of that archive, as price lists have them: it is looked up as codes
// are, and a name is taken for it. False: there is no such field.
bool FMSetNumberedCode(FMDesc& form, Code field, Code archive);
// A text of the form may be a code of that archive. It is looked up too, but a name is taken for its code
// before the rules hear of it, for they accept any text.
void FMSetFreeCode(FMDesc& form, Code field, Code archive);
// A text of the form is chosen from a list, though it is no card's code: its box shows the glass alone.
// The list is the field's own, or these.
void FMSetLookedUp(FMDesc& form, Code field, std::vector<Code> lists = {});

namespace forms {
const FormMeaningProc& meaning();
std::int32_t place_of_other_name(Code list, std::string_view typed);
}
