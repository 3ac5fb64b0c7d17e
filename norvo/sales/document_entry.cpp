#include "norvo/sales/document_entry.h"

#include "common/documents.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

namespace {

struct Figures {
    rules::Totals totals;
    rules::Exchange exchange;
    rules::JournalParts parts;
};

Result figures_of(const Document& document, Figures& figures)
{
    if (const Result added = totals_of(document, figures.totals); !added.ok())
        return added;
    std::vector<rules::RevenueRow> rows;
    for (const auto& row : document.rows)
        rows.push_back(
            {row[DBRI::vat_code], row[DBRI::account], {row[DBRI::fiscal_quantity], row[DBRI::fiscal_value]}});
    const auto codes = fixed_codes();
    const rules::ExpenseAccounts accounts {codes[TBXF::FXSI], codes[TBXF::FXST], codes[TBXF::FXIN],
        codes[TBXF::FXSV], codes[TBXF::FXSB], codes[TBXF::excluded_vat_rate]};
    Record<DBDF::Stored> copy = document.head;
    const TradeHead head(document_fields.head, copy.bytes());
    figures.exchange = exchange_of(head);
    figures.parts = journal_parts(rows, conditions_of(head), figures.totals, accounts, figures.exchange);
    return 0;
}

}

Result create_pn_from_df(const Document& document)
{
    return check_posting(document);
}

Result check_posting(const Document&)
{
    return company_status()[SYST::posts_to_accounts] ? refusal::ledger_not_available : 0;
}

std::optional<std::size_t> row_without_account(const Document& document)
{
    Figures figures;
    return figures_of(document, figures).ok() ? figures.parts.row_without_account : std::nullopt;
}

Result receivable_of(const Document& document, Receivable& receivable)
{
    Figures figures;
    if (const Result figured = figures_of(document, figures); !figured.ok())
        return figured;
    receivable.total = do_changeval(figures.exchange, figures.totals.total);
    receivable.due = figures.parts.row_without_account
        ? converted(figures.totals.due, figures.exchange, do_changeval(figures.exchange, figures.totals.owed))
        : figures.parts.due;
    return 0;
}

}
