/*
 * Replaces the label of a field on certain forms when a program option is on. The form number
 * finds a row in one table; the row names the option and a list of prefixes, and the first prefix
 * that the label starts with gives the new label.
 */
#include "norvo/cards/variant_labels.h"

#include "norvo/session/program_options.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <string_view>

namespace norvo {

namespace {

struct Renamed {
    std::string_view begins;
    std::string_view becomes;
};

constexpr Renamed of_articles[] = {
    {"Altezza", "P.Inner"},
    {"Larghezza", "Vol.Inner"},
    {"Profondità", "Qta Master"},
    {"Codice del servizio", "Barcode Master"},
};

constexpr Renamed of_orders[] = {
    {"Esito positivo", "Sospeso?"},
    {"Superato", "Rich.Collaudo?"},
    {"Variazione per PA", "Master Disk?"},
    {"Altro riferimento", "Note Consip"},
    {"Secondo riesame", "Termine Max"},
    {"Ticket", "Tckt Tlvnk"},
    {"Riferimento web", "Num.Spedizione"},
    {"Telefono", "TelRef"},
};

constexpr Renamed of_deposits[] = {
    {"Contato", "Scorta minima"},
};

struct Variant {
    std::int32_t form;
    ProgramOption option;
    std::span<const Renamed> labels;
};

const Variant variants[] = {
    {14505, program_option::supplier_service, of_articles},
    {5572, program_option::reseller, of_orders},
    {4502, program_option::reorders_by_deposit, of_deposits},
};

}

std::string label_of_variant(std::int32_t form, std::string label)
{
    const auto* variant = std::ranges::find(variants, form, &Variant::form);
    // The end is tested first, because the row is read for its option.
    if (variant == std::end(variants) || !is_on(variant->option))
        return label;
    // The new text replaces the whole label: "Ticket 12" becomes "Tckt Tlvnk". The first match
    // wins, so a longer prefix must stand before a shorter one.
    const auto renamed = std::ranges::find_if(
        variant->labels, [&](const Renamed& entry) { return label.starts_with(entry.begins); });
    return renamed == variant->labels.end() ? label : std::string(renamed->becomes);
}

}
