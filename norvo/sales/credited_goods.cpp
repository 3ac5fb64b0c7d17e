#include "norvo/sales/credited_goods.h"

#include "database/records.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/trade/returned_goods.h"
#include "rules/evasion.h"

namespace norvo {

using rules::Dec;

namespace {

using Sold = RecordView<DBRI::Stored>;

struct Credited {
    Record<DBRI::Stored> row;
    Dec pieces;  // that no row of the invoice has been found for yet
    bool came_back;
};

}

static std::vector<Credited> credited_rows(DocumentHead invoice)
{
    std::vector<Credited> credited;
    for (const Document& note : credit_notes_for(invoice, 0)) {
        const bool loads = note.head[DBDF::moved_elsewhere] || is_return(note.head[DBDF::causal]);
        for (const auto& row : note.rows)
            credited.push_back(
                {row, row[DBRI::fiscal_quantity], loads && rules::names_article(row[DBRI::article])});
    }
    return credited;
}

std::vector<Dec> pieces_to_credit(DocumentHead invoice, std::span<const Record<DBRI::Stored>> rows)
{
    std::vector<Dec> left;
    for (const auto& row : rows)
        left.push_back(row[DBRI::fiscal_quantity]);
    std::vector<Credited> credited = credited_rows(invoice);
    const auto take = [&](const auto& suits) {
        for (Credited& one : credited)
            for (std::size_t i = 0; i < rows.size(); ++i)
                if (rows[i][DBRI::article] == one.row[DBRI::article] && suits(one, rows[i])) {
                    const Dec part = rules::part_of(left[i], one.pieces);
                    left[i] = left[i] - part;
                    one.pieces = one.pieces - part;
                }
    };
    const auto costs_the_same = [](const Credited& one, Sold sold) {
        return sold[DBRI::fiscal_value] == one.row[DBRI::fiscal_value];
    };
    take([&](const Credited& one, Sold sold) {
        return costs_the_same(one, sold) && sold[DBRI::description] == one.row[DBRI::description];
    });
    take(costs_the_same);
    take([](const Credited& one, Sold) { return one.came_back; });
    return left;
}

}
