/*
 * Builds a party's address from three fields on their own and three joined by spaces, then has the
 * country added.
 */
#include "norvo/accounting/prints/party_address.h"

#include "norvo/prints/selection.h"
#include "norvo/trade/nations.h"

namespace norvo {

AddressLines address_of(RecordView<DBCF::Stored> party)
{
    using namespace DBCF;
    return with_country(without_gaps({party[CFDE], party[CFDX], party[CFin],
                            joined_words({party[CFcp], party[CFlo], party[CFpr]}, " ")}),
        country_abroad(party));
}

}
