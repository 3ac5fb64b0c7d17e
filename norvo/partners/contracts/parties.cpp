/*
 * Reads what the firm has set down for a contract and checks it against the archives. parties_of
 * gathers the values, and those that are required but absent are noted in the FirmSettings it is
 * given, so the caller must ask that same object what is missing. check_parties comes after that,
 * since it lets empty values pass.
 */
#include "norvo/partners/contracts/parties.h"

#include "common/documents.h"
#include "common/errors.h"
#include "common/orders.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/orders/order.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"

#include <algorithm>

namespace norvo::contracts {

FirmSettings agreed_values(const Flow& flow)
{
    return FirmSettings("contratto." + std::string(flow.name));
}

bool has_contract(const Flow& flow)
{
    // This one value stands for the whole contract, because parties_of requires it of every flow.
    return !agreed_values(flow).value("tipo_ordine").empty();
}

Parties parties_of(const Flow& flow, FirmSettings& agreed)
{
    // One agreement can serve both sides, and a side's own value goes before it: with accordo = A
    // and accordo_vendita = B, purchases use A and sales use B.
    const std::string both = agreed.value("accordo");
    const auto agreement = [&](std::string_view side) {
        const std::string own = agreed.value(side);
        return own.empty() ? both : own;
    };
    // A value is required only where the flow uses it; otherwise a contract without purchases
    // would be refused for lack of a supplier.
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

static Result check_order_type(const std::string& type)
{
    return kind_of(find_record(TBTD::by_code(type))) == Selling::document ? 0 : refusal::not_an_order_type;
}

static Result check_party(const std::string& code)
{
    return has_record(DBCF::by_code(code)) ? 0 : refusal::not_in_archive;
}

// Without a rate, prices in euro would be ordered as if they were in the supplier's currency.
static Result check_supplier(const std::string& code)
{
    const auto supplier = find_record(DBCF::by_code(code));
    if (!supplier)
        return refusal::not_in_archive;
    return lacks_rate(supplier[DBCF::CFva]) ? Result(refusal::currency_without_rate) : Result();
}

Result check_parties(const Flow& flow, const Parties& parties, std::string& wrong)
{
    // The table refers to the strings of parties without copying them. Its order decides which
    // wrong value is named, as the first one ends the check.
    const struct {
        std::string_view name;
        const std::string& value;
        Result (*check)(const std::string&);
    } values[] = {
        {"cliente", parties.customer, check_party},
        {"tipo_ordine", parties.order_type, check_order_type},
        {"fornitore", parties.supplier, check_supplier},
        {"tipo_acquisto", parties.purchase_type,
            [](const std::string& type) { return check_purchase_type(type); }},
    };
    for (const auto& [name, value, check] : values) {
        if (const Result fit = value.empty() ? Result() : check(value); !fit.ok()) {
            wrong = formatted("contratto.%s.%s = %s", flow.name, name, value);
            return fit;
        }
    }
    return 0;
}

}
