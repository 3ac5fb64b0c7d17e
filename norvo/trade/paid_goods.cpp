/*
 * Collects the invoices whose goods the customer still has to fetch, and the documents that have
 * changed what is left since. find_paid_documents sorts the heads by the sign that their causal
 * gives them, and each_paid_row then visits their rows, with the pieces below 0 where the sign is.
 * A failed read ends up in the result, and no further document is visited after it.
 */
#include "norvo/trade/paid_goods.h"

#include "database/network/servers.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBRI.h"
#include "rules/evasion.h"
#include "rules/goods_to_fetch.h"

namespace norvo {

using Head = Record<DBDF::Stored>;

PaidDocuments find_paid_documents(
    const KeyValue<DBDF::Stored>& among, const std::function<bool(RecordView<DBDF::Stored>)>& counts)
{
    std::map<std::string, rules::Causal> causals;
    // Each causal is read once and kept for all the heads that share it.
    const auto sign_of = [&](const Head& head, std::string_view buyer) {
        const auto [causal, is_new] = causals.try_emplace(head[DBDF::causal]);
        if (is_new)
            causal->second = MVReadCau(causal->first);
        return rules::sign_to_fetch(head, causal->second, buyer);
    };
    PaidDocuments found;
    std::vector<Head> notes;  // which may be older than the invoice that they name
    auto documents = scan(among);
    for (const auto& head : documents) {
        if (!counts(head))
            continue;
        // A note's sign depends on the buyer of its invoice, so it waits until the whole scan is
        // through and all invoices are known.
        if (head[DBDF::fetched_invoice] != 0)
            notes.push_back(head);
        else if (const int sign = sign_of(head, {}); sign > 0)
            found.invoices.emplace(head[DBDF::internal_number], head);
        else if (sign < 0)
            found.later.push_back({head, sign});
    }
    found.result = documents.result();
    for (const Head& note : notes) {
        const auto invoice = found.invoices.find(note[DBDF::fetched_invoice]);
        // An invoice that isn't among those found gives an empty buyer, and the rules decide
        // whether the note still counts. With sign 0 it is dropped.
        const std::string buyer = invoice == found.invoices.end() ? "" : invoice->second[DBDF::party];
        if (const int sign = sign_of(note, buyer); sign != 0)
            found.later.push_back({note, sign});
    }
    for (const auto& [number, invoice] : found.invoices)
        database::will_scan(DBRI::by_head(number));
    for (const auto& [head, sign] : found.later)
        database::will_scan(DBRI::by_head(head[DBDF::internal_number]));
    return found;
}

static Result visit_rows(const Head& document, const Head& sale, int sign, const PaidRow& visit)
{
    auto rows = scan(DBRI::by_head(document[DBDF::internal_number]));
    // A row of 5 pieces on a note with sign -1 is visited as -5, so whoever adds up the visits
    // gets what is left.
    for (const auto& row : rows)
        if (const std::string article = row[DBRI::article]; rules::names_article(article))
            visit(sale, article, sign < 0 ? -rules::pieces_to_fetch(row) : rules::pieces_to_fetch(row));
    return rows.result();
}

Result each_paid_row(const PaidRow& visit, DayNumber until)
{
    const PaidDocuments paid = find_paid_documents(DBDF::by_internal_number(),
        [&](RecordView<DBDF::Stored> head) { return until == 0 || head[DBDF::date] <= until; });
    Result result = paid.result;
    for (const auto& [number, sale] : paid.invoices)
        if (result.ok())
            result = visit_rows(sale, sale, 1, visit);
    for (const auto& [head, sign] : paid.later) {
        // Where the invoice isn't among those found, the document stands in as its own sale, and
        // its pieces are visited all the same.
        const auto sale = paid.invoices.find(head[DBDF::fetched_invoice]);
        if (result.ok())
            result = visit_rows(head, sale == paid.invoices.end() ? head : sale->second, sign, visit);
    }
    return result;
}

}
