#include "norvo/partners/contracts/parties.h"

#include <algorithm>

namespace norvo::contracts {

FirmSettings agreed_values(const Flow& flow)
{
    return FirmSettings("contratto." + std::string(flow.name));
}

bool has_contract(const Flow& flow)
{
    return !agreed_values(flow).value("tipo_ordine").empty();
}

Parties parties_of(const Flow& flow, FirmSettings& agreed)
{
    const std::string both = agreed.value("accordo");
    const auto agreement = [&](std::string_view side) {
        const std::string own = agreed.value(side);
        return own.empty() ? both : own;
    };
    const bool file_names_customer = std::ranges::count(flow.columns, FileColumn::customer) != 0;
    return {.customer = file_names_customer ? "" : agreed.needed("cliente"),
        .order_type = agreed.needed("tipo_ordine"),
        .supplier = flow.buys ? agreed.needed("fornitore") : "",
        .purchase_type = flow.buys ? agreed.needed("tipo_acquisto") : "",
        .purchase_agreement = agreement("accordo_acquisto"),
        .sale_agreement = agreement("accordo_vendita"),
        .agent = agreed.value("agente"),
        .payment = agreed.value("pagamento"),
        .tag = flow.terms.tag.empty() ? agreed.value("sigla") : std::string(flow.terms.tag)};
}

}
