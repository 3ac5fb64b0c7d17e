#include "norvo/trade/returned_goods.h"

#include "norvo/prints/selection.h"
#include "norvo/session/first_lines.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "rules/document_kind.h"

#include <vector>

namespace norvo {

namespace {
struct Returned {
    std::string article;
    rules::Dec pieces;
    std::int32_t when = 0;  // a load's number, which tells more than its day; credit notes have only days
    std::string paper;
    DayNumber date = 0;
};
}

static constexpr int days_in_question = 92;  // what was only exchanged is never credited

static bool is_return(std::string_view causal)
{
    const rules::Causal does = MVReadCau(causal);
    return does.type == rules::MovementType::customer_return && !does.goods_of_others;
}

static std::string paper_of(RecordView<DBMV::Stored> load, bool is_credited)
{
    return joined_words({is_credited ? "nella nota di credito" : "nel carico",
                            is_credited ? load[DBMV::invoice_number] : std::to_string(load[DBMV::number]),
                            "del", day_in_words(load[DBMV::date])},
        " ");
}

// An answer is for the oldest goods, and never for those that came after it.
static void take_out(std::vector<Returned>& goods, Returned answer)
{
    for (Returned& returned : goods) {
        if (returned.article != answer.article || returned.when > answer.when)
            continue;
        const bool is_whole = returned.pieces.compare(answer.pieces) <= 0;
        const rules::Dec pieces = is_whole ? returned.pieces : answer.pieces;
        returned.pieces = returned.pieces - pieces;
        answer.pieces = answer.pieces - pieces;
    }
}

// What the other side has taken in, less what this one has answered for.
static Result read_returns(const ReturnedGoods& now, std::vector<Returned>& goods)
{
    std::vector<Returned> answers;
    std::set<std::int32_t> credit_notes;
    auto documents = scan(DBDF::by_party(now.party));
    for (const auto& note : documents) {
        const std::int32_t number = note[DBDF::internal_number];
        if (note[DBDF::kind] != static_cast<int>(rules::DocumentKind::credit_note))
            continue;
        credit_notes.insert(number);
        if (now.by_credit_note && number != now.document
            && (note[DBDF::moved_elsewhere] || !is_return(note[DBDF::causal])))
            for (const auto& row : scan(DBRI::by_head(number)))
                answers.push_back({row[DBRI::article], row[DBRI::fiscal_quantity], note[DBDF::date], {}});
    }
    auto movements = scan(DBMV::by_party(now.party));
    for (const auto& load : movements) {
        const bool is_credited = credit_notes.contains(load[DBMV::sales_document]);
        if (load[DBMV::kind] != DBMV::load || !is_return(load[DBMV::causal])
            || (is_credited && now.by_credit_note))
            continue;
        const std::int32_t when = now.by_credit_note ? load[DBMV::date] : load[DBMV::number];
        std::vector<Returned>& list = is_credited || now.by_credit_note ? goods : answers;
        for (const auto& row : scan(DBRM::by_head(load[DBMV::number])))
            list.push_back({row[DBRM::article], row[DBRM::fiscal_quantity], when, paper_of(load, is_credited),
                load[DBMV::date]});
    }
    for (const Returned& answer : answers)
        take_out(goods, answer);
    return documents.result().ok() ? movements.result() : documents.result();
}

Result question_about_returned_goods(
    const ReturnedGoods& now, RecordView<DBMV::Stored> before, std::string& question)
{
    if (now.party.empty() || !is_return(now.causal))
        return 0;
    auto unasked = now.pieces;
    if (before[DBMV::party] == now.party && before[DBMV::causal] == now.causal)
        for (const auto& row : scan(DBRM::by_head(before[DBMV::number])))
            unasked.erase(row[DBRM::article]);
    if (unasked.empty())
        return 0;
    std::vector<Returned> goods;
    if (const Result read = read_returns(now, goods); !read.ok())
        return read;
    auto others = now.pieces;
    std::vector<std::string> found;
    for (const Returned& returned : goods) {
        if (returned.pieces.sign() <= 0 || !unasked.contains(returned.article)
            || others[returned.article].sign() <= 0 || returned.date < now.date - days_in_question)
            continue;
        others[returned.article] = others[returned.article] - returned.pieces;
        found.push_back(returned.article + ": è " + returned.paper);
    }
    if (found.empty())
        return 0;
    const bool has_others
        = std::ranges::any_of(others, [](const auto& article) { return article.second.sign() > 0; });
    const std::string advice = !now.by_credit_note ? "toglila da qui"
        : has_others                               ? "scrivila in un'altra nota di credito senza causale"
                                                   : "togli la causale " + now.causal;
    question = find_record(DBCF::by_code(now.party))[DBCF::CFDE] + " ha già reso"
        + (found.size() == 1 ? " " + found.front() + ". " : ":" + first_lines(found) + "\n")
        + "Se è la stessa merce, " + advice + ", o torna in giacenza due volte. Vuoi continuare ugualmente?";
    return 0;
}

}
