/*
 * Gathers what the settings group `edi` says about one customer into a plain struct.
 * ediel_settings() reads optional entries with value() and list() and required ones with needed().
 * It returns no failure of its own: its caller has to look at `missing` before relying on the
 * rest.
 */
#include "norvo/partners/edi/settings.h"

#include "norvo/session/company_records.h"

#include <algorithm>

namespace norvo {

static constexpr std::string_view group = "edi";

bool has_edi()
{
    return !FirmSettings(group).value("mittente").empty();
}

bool codice_cliente_is_amazon(std::string_view customer)
{
    return std::ranges::count(FirmSettings(group).list("clienti_online"), customer) > 0;
}

bool codice_cliente_is_euronics(std::string_view customer)
{
    // Without the first test, an empty code would equal a setting that isn't there.
    return !customer.empty() && FirmSettings(group).value("cliente_elettronica") == customer;
}

static EdiSettings::LegalData legal_data(const FirmSettings& edi)
{
    const std::string company = company_record()[TBUT::UTCO];
    // For company 02, `rea.02` wins over `rea`; a blank one counts as absent.
    const auto own = [&](const std::string& name) {
        const std::string value = edi.value(name + "." + company);
        return value.empty() ? edi.value(name) : value;
    };
    return {own("registro"), own("rea"), own("capitale"), own("iscrizione"), own("produttore"),
        own("secondo_produttore")};
}

EdiSettings ediel_settings(std::string_view customer, EdiFile file)
{
    FirmSettings edi(group);
    EdiSettings settings {.sender = edi.needed("mittente"),
        .accompanying_types = edi.list("accompagnatorie"),
        .invoice_customer = edi.value("cliente_fattura"),
        .vat_exception_customer = edi.value("cliente_senza_iva"),
        .legal = legal_data(edi)};
    if (settings.accompanying_types.empty())
        settings.accompanying_types = {"11"};
    // Other customers don't need `online`, so its absence isn't held against them.
    if (codice_cliente_is_amazon(customer)) {
        settings.online_retailer = edi.needed("online");
        if (file == EdiFile::stock_report)
            settings.online_buyer = edi.needed("compratore_online");
    }
    // Read last, once every needed() above has run.
    settings.missing = edi.missing();
    return settings;
}

}
