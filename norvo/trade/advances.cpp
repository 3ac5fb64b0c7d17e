#include "norvo/trade/advances.h"

#include <algorithm>

namespace norvo {

using rules::LireEuro;

bool exceeds(const LireEuro& one, const LireEuro& other)
{
    return in_account_currency(one).compare(in_account_currency(other)) > 0;
}

LireEuro rest_of(const LireEuro& whole, const LireEuro& taken)
{
    return exceeds(whole, taken) ? sum(whole, -taken) : LireEuro();
}

std::vector<RecordRef<DBDF::Advance::Stored>> advances_of(TradeHead head)
{
    std::vector<RecordRef<DBDF::Advance::Stored>> advances;
    const Field& first = head.roles.first_advance;
    for (std::size_t i = 0; first.length > 0 && i < DBDF::advance.size(); ++i)
        advances.emplace_back(head.bytes.subspan(first.offset + i * first.length, first.length));
    return advances;
}

void limit_advances(TradeHead head, rules::VatSummary summary)
{
    using namespace DBDF::Advance;
    for (auto& advance : advances_of(head)) {
        const auto line = std::ranges::find_if(
            summary.lines, [&](const rules::VatLine& one) { return one.vat_code.code == advance[vat_code]; });
        if (line == summary.lines.end())
            continue;
        if (exceeds(advance[taxable], line->taxable))
            advance.set(taxable, line->taxable).set(vat, line->vat);
        line->taxable = rest_of(line->taxable, advance[taxable]);
        line->vat = rest_of(line->vat, advance[vat]);
    }
}

void cover_advances(TradeHead head, const rules::VatSummary& invoiced, const rules::VatSummary& returned)
{
    using namespace DBDF::Advance;
    for (auto& advance : advances_of(head)) {
        const std::string code = advance[vat_code];
        const rules::VatLine* const before = invoiced.line_of(code);
        const rules::VatLine* const back = returned.line_of(code);
        if (!before || !back || !exceeds(before->taxable, back->taxable))
            continue;
        const LireEuro uncovered = rest_of(advance[taxable], sum(before->taxable, -back->taxable));
        advance.set(taxable, uncovered).set(vat, rules::vat_on(back->vat_code.rate, uncovered));
    }
}

}
