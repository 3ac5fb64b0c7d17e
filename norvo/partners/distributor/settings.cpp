/*
 * Looks up who the sender is to the distributor and which framework agreement a code belongs to. A
 * Sender comes from the archive's name and the caller's choice, and decides under which prefix
 * identity reads the agreed values. Agreements are looked up apart from that, by their code alone.
 */
#include "norvo/partners/distributor/settings.h"

#include "kt4/base/text.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo::distributor {

bool has_distributor()
{
    return is_on(program_option::reseller);
}

Sender sender(bool second_company)
{
    constexpr std::string_view other_archive = "quenl";
    std::string name = zrt_udp.archive_name.substr(0, other_archive.size());
    // Taken as unsigned because tolower is undefined for negative values.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return {second_company, name == other_archive};
}

static std::string value_or(const FirmSettings& agreed, std::string_view name, std::string_view usual)
{
    const std::string value = agreed.value(name);
    return value.empty() ? std::string(usual) : value;
}

Identity identity(FirmSettings& agreed, const Sender& sender, Known known)
{
    // The other firm goes before the second company: with both set, "altra." is read.
    const std::string whose = sender.other_firm ? "altra." : sender.second_company ? "seconda." : "";
    Identity identity;
    if (whose.empty()) {
        identity.suffix = value_or(agreed, "suffisso", "TLV");
        identity.account = value_or(agreed, "conto", "ITL695");
    } else {
        // No usual value here, unlike for the reseller himself: a borrowed suffix or account would
        // name the wrong sender.
        identity.suffix = agreed.needed(whose + "suffisso");
        if (known == Known::by_account)
            identity.account = agreed.needed(whose + "conto");
    }
    if (known == Known::by_dealer_number)
        identity.dealer = agreed.needed(whose + "concessionario");
    return identity;
}

// Some agreements are parts of one tender, whose name stands with the first.
static std::string tender_of(const FirmSettings& agreed, int number)
{
    const std::string own = agreed.value("ag" + std::to_string(number) + ".gara");
    // Agreement 15 without a tender of its own takes the one of 13, and 4 that of 3.
    const int first = number == 2 ? 1 : number == 4 ? 3 : number == 14 || number == 15 ? 13 : number;
    return own.empty() ? agreed.value("ag" + std::to_string(first) + ".gara") : own;
}

Agreement agreement(std::string_view code)
{
    constexpr int agreements = 19;
    const FirmSettings agreed(group);
    // An empty code is not looked for, as it would equal the first agreement without a value. Of
    // two with the same code the lower number wins.
    for (int number = 1; number <= agreements && !code.empty(); ++number) {
        const std::string name = "ag" + std::to_string(number);
        if (agreed.value(name) == code)
            return {number, tender_of(agreed, number), agreed.value(name + ".cig")};
    }
    return {};
}

}
