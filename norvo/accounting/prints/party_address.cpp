#include "norvo/accounting/prints/party_address.h"

#include "norvo/trade/letter.h"

#include <algorithm>

namespace norvo {

AddressLines address_of(RecordView<DBCF::Stored> party)
{
    using namespace DBCF;
    AddressLines lines {
        party[CFDE], party[CFDX], party[CFin], joined_words({party[CFcp], party[CFlo], party[CFpr]}, " ")};
    std::ranges::stable_partition(lines, [](const std::string& line) { return !line.empty(); });
    return lines;
}

}
