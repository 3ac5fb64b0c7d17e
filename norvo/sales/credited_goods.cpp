#include "norvo/sales/credited_goods.h"

#include "database/records.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/trade/returned_goods.h"
#include "rules/evasion.h"

namespace norvo {

using rules::Dec;

std::vector<Dec> pieces_to_credit(DocumentHead invoice, std::span<const Record<DBRI::Stored>> rows)
{
    std::vector<Dec> left;
    for (const auto& row : rows)
        left.push_back(row[DBRI::fiscal_quantity]);
    const auto take = [&](const auto& credited, Dec& pieces, const auto& suits) {
        for (std::size_t i = 0; i < rows.size(); ++i)
            if (rows[i][DBRI::article] == credited[DBRI::article] && suits(rows[i])) {
                const Dec part = rules::part_of(left[i], pieces);
                left[i] = left[i] - part;
                pieces = pieces - part;
            }
    };
    for (const auto& note : scan(DBDF::by_party(invoice[DBDF::party]))) {
        if (kind_of(note) != rules::DocumentKind::credit_note || !takes_back(note, invoice))
            continue;
        const bool loads = note[DBDF::moved_elsewhere] || is_return(note[DBDF::causal]);
        for (const auto& row : scan(DBRI::by_head(note[DBDF::internal_number]))) {
            Dec pieces = row[DBRI::fiscal_quantity];
            take(row, pieces,
                [&](const auto& sold) { return sold[DBRI::fiscal_value] == row[DBRI::fiscal_value]; });
            if (loads && rules::names_article(row[DBRI::article]))
                take(row, pieces, [](const auto&) { return true; });
        }
    }
    return left;
}

}
