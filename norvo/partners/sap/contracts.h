// The supply contracts of a reseller whose customers follow their orders by files: a bank's, and those of a
// public office. The second letter of a destination's code names the contract.
#pragma once

#include <string_view>

namespace norvo::sap {

struct Contract {
    char mark;
    enum class Of { bank, office } of;
    std::string_view folder;                       // on the server
    std::string_view consignees, orders, serials;  // files; none: they have no serial numbers
};

// In the order in which their files are sent.
inline constexpr Contract contracts[] = {
    {'#', Contract::Of::bank, "kpzdata/", "destinatari_consumab.tab", "ordini_consumab.tab", ""},
    {'*', Contract::Of::bank, "kpzdata/", "destinatari_stp.tab", "ordini_stp.tab", "matricole_stp.tab"},
    {'%', Contract::Of::office, "s_murendata/", "destinatari_s_muren.tab", "ordini_s_muren.tab",
        "matricole_s_muren.tab"},
    {'!', Contract::Of::office, "pc_murendata/", "destinatari_pc_muren.tab", "ordini_pc_muren.tab",
        "matricole_pc_muren.tab"},
};

// Where a customer's or a destination's code has no such mark: none.
constexpr const Contract* contract_of(std::string_view code)
{
    for (const Contract& contract : contracts)
        if (code.size() > 1 && code[1] == contract.mark)
            return &contract;
    return nullptr;
}

bool has_contracts();  // the firm is such a reseller

}
