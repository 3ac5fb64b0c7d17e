// What an XBRL file takes from the taxonomy of the Italian business register, of 14 December 2015.
#pragma once

#include <array>
#include <string_view>

namespace norvo::taxonomy {

inline constexpr std::string_view items = "itcc-ci";
inline constexpr std::string_view items_namespace = "http://www.infocamere.it/itnn/fr/itcc/ci/2015-12-14";
inline constexpr std::string_view entry = "itcc-ci-ese";
inline constexpr std::string_view entry_namespace = "http://www.infocamere.it/itnn/fr/itcc/ci/ese/2015-12-14";
inline constexpr std::string_view entry_point = "itcc-ci-ese-2015-12-14.xsd";
inline constexpr std::string_view identifier_scheme = "http://www.infocamere.it";
inline constexpr std::string_view scenario = "<itcc-ci-ese:scen>Depositato</itcc-ci-ese:scen>";

inline constexpr std::string_view company_name = "DatiAnagraficiDenominazione";
inline constexpr std::string_view company_seat = "DatiAnagraficiSede";
inline constexpr std::string_view company_tax_code = "DatiAnagraficiCodiceFiscale";

// Charges that stand among revenues, where they are negative, and are filed as positive amounts.
inline constexpr std::string_view negated[] = {
    "ProventiOneriFinanziariInteressiAltriOneriFinanziariTotaleInteressiAltriOneriFinanziari",
    "ProventiOneriFinanziariInteressiAltriOneriFinanziariImpreseControllate",
    "ProventiOneriFinanziariInteressiAltriOneriFinanziariImpreseCollegate",
    "ProventiOneriFinanziariInteressiAltriOneriFinanziariImpreseControllanti",
    "ProventiOneriFinanziariInteressiAltriOneriFinanziariAltri",
    "ProventiOneriStraordinariOneriMinusvalenzeAlienazioniCuiEffettiContabiliNonSonoIscrivibiliN14",
    "ProventiOneriStraordinariOneriImposteRelativeEserciziPrecedenti",
    "ProventiOneriStraordinariOneriDifferenzaArrotondamentoUnitaEuro",
    "ProventiOneriStraordinariOneriAltri",
    "ProventiOneriStraordinariOneriTotaleOneri",
};

// Totals on a level that the balance sheet hasn't. Their names and those of their parts begin with `stem`.
struct ClosingTotal {
    std::string_view stem;
    std::string_view total;
};
inline constexpr std::array closing_totals = {
    ClosingTotal {"ProventiOneriFinanziariAltriProventiFinanziariCreditiIscrittiImmobilizzazioni",
        "TotaleProventiFinanziariCreditiIscrittiImmobilizzazioni"},
    ClosingTotal {"ProventiOneriFinanziariAltriProventiFinanziariProventiDiversiPrecedenti",
        "TotaleProventiDiversiPrecedenti"},
};
inline constexpr std::string_view closing_parts[]
    = {"ImpreseControllate", "ImpreseCollegate", "ImpreseControllanti", "Altri"};

}
