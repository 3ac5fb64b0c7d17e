#include "norvo/accounting/prints/party_address.h"

#include "norvo/trade/letter.h"

namespace norvo {

AddressLines address_of(RecordView<DBCF::Stored> party)
{
    using namespace DBCF;
    return without_gaps(
        {party[CFDE], party[CFDX], party[CFin], joined_words({party[CFcp], party[CFlo], party[CFpr]}, " ")});
}

}
