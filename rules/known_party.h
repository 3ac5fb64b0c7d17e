// Which customer or supplier a line without a code means: the one on a card that is there, perhaps him, or
// somebody new. Taking two for one spoils a card, taking one for two doubles him: what isn't sure is asked.
#pragma once

namespace rules {

// What a line and a card say of the same thing.
enum class Agreement : unsigned {
    same = 1,
    in_part = 2,  // the first line of a name alone; the town, but not the address; a code but for its zeros
    other = 4,
    missing = 8,  // one of them says nothing, or what proves nothing, as a number that can't be right
};

struct PartyEvidence {
    Agreement vat_number = Agreement::missing;
    Agreement tax_code = Agreement::missing;
    Agreement other_code = Agreement::missing;  // the code in the program before; same: no other card has it
    Agreement name = Agreement::missing;
    Agreement place = Agreement::missing;
    bool line_has_number = false;  // a VAT number or tax code that proves something
};

bool has_name_alone(const PartyEvidence& evidence);  // nothing else tells for him or against it

enum class MeantParty { this_one, perhaps, another };

MeantParty whom_a_line_means(const PartyEvidence& evidence);

}
