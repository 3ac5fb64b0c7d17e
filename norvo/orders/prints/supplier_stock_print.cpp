/*
 * Asks the supplier's service how much it has of each article in an order and shows the answers in
 * the viewer: a line with a verdict for each article answered, then the codes of the others. Rows,
 * codes asked and answers correspond by position, so none of the three may be reordered or
 * filtered alone. A failure that still brought some answers gives a print; one without answers, or
 * a stop by the caller, gives just a message.
 */
#include "norvo/orders/prints/supplier_stock_print.h"

#include "common/orders.h"
#include "common/supplier-service.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/file.h"
#include "layouts/DSOL.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/supplier_service.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

namespace {

namespace page = layouts::DSOL;

// Points into the order's rows, so the order must outlive it and its rows must not move.
struct AskedRow {
    const Record<DBRA::Stored>* row;
    Record<DBMG::Stored> article;
    std::string code;  // that the supplier knows it by
};

}

// Codes that the firm numbers itself mean nothing to him.
static std::string code_for_supplier(RecordView<DBMG::Stored> article)
{
    return article[company_status()[SYST::automatic_article_codes] ? DBMG::alternative_code : DBMG::MGCD];
}

// Gathers the rows worth asking about. Rows that name no article, or one that isn't on file, are
// passed over and don't appear among the unanswered either; a failed read ends the whole request.
static Result articles_of(const OrderOf<Buying>& order, std::vector<AskedRow>& rows)
{
    for (const auto& row : order.rows) {
        const std::string code = row[DBRA::article];
        if (!rules::names_article(code))
            continue;
        const auto article = find_record(DBMG::by_code(code));
        if (article.failed())
            return article.result;
        if (article)
            rows.push_back({&row, article, code_for_supplier(article)});
    }
    return 0;
}

// He counts pieces: 2 boxes of 12 are there when he has 24.
static void print_row(Report<page::Stored>& report, const AskedRow& asked, const SupplierStock& stock)
{
    const rules::RowUnit unit = rules::unit_of<Buying>(*asked.row);
    const rules::Dec pieces = unit.all_pieces();
    // A row typed as 24 pieces has 24 in both and keeps its own unit. One typed as 2 boxes of 12
    // has 24 against 2, so the quantity is printed as 24 with the article's unit.
    const bool is_in_pieces = pieces.compare(unit.quantity.typed()) == 0;
    report.show_card(asked.article);
    // The verdict compares pieces with what is available now: 24 wanted and 24 there is enough, 23
    // is not. Expected goods are shown but don't count.
    report.print(report.band(page::DOLR)
                     .set(page::article, (*asked.row)[DBRA::article])
                     .set(page::description, (*asked.row)[DBRA::description])
                     .set(page::service_code, asked.code)
                     .set(page::unit, is_in_pieces ? (*asked.row)[DBRA::unit] : asked.article[DBMG::unit])
                     .set(page::ordered, pieces)
                     .set(page::available, stock.available)
                     .set(page::expected, stock.expected)
                     .set(page::verdict,
                         MGetString(pieces.compare(stock.available) <= 0 ? text_id::SVOK : text_id::SVND)));
}

// All of them: a text holds only so many codes.
static void print_unanswered(Report<page::Stored>& report, const std::vector<std::string>& codes)
{
    // The length is measured on the finished sentence, since the words around the codes take room
    // as well.
    const auto in_words = [](const std::string& list) { return MGetString(text_id::SVNA, {list}); };
    for (std::size_t i = 0; i < codes.size();) {
        // The first code of a line goes in untested, so the loop advances even if that code alone
        // is too long.
        std::string list = codes[i++];
        while (i < codes.size() && in_words(list + ", " + codes[i]).size() <= page::unanswered.length)
            add_to_list(list, codes[i++]);
        report.print(report.band(page::DOLX).set(page::unanswered, in_words(list)));
    }
}

// An order not yet confirmed is described without a number.
static std::string order_in_words(RecordView<DBAQ::Stored> head)
{
    const std::string order = head[DBAQ::confirmed]
        ? MGetString(text_id::ORTI, {fill_numdoc_from_fields(head[DBAQ::number], head[DBAQ::suffix])})
        : MGetString(text_id::ORBO);
    return MGetString(text_id::SVOR, {order, day_in_words(head[DBAQ::date]), head[DBAQ::name]});
}

void stampa_disp_quarvel(const OrderOf<Buying>& order)
{
    std::vector<AskedRow> rows;
    // An empty entry means no answer, which is not the same as an answer of zero pieces.
    std::vector<std::optional<SupplierStock>> answers;
    Result result = articles_of(order, rows);
    if (result.ok()) {
        std::vector<std::string> codes;
        for (const AskedRow& row : rows)
            codes.push_back(row.code);
        result = supplier_service().ask(codes, answers);
    }
    const bool has_answers
        = std::ranges::any_of(answers, [](const auto& answer) { return answer.has_value(); });
    // A stop discards even the answers that had arrived. Success without a single answer goes on,
    // and prints all the codes as unanswered.
    if (result == stopped_by_caller || (!result.ok() && !has_answers)) {
        ignore(tell_failure(result, MGetString(text_id::SVNP)), "there is nothing to print");
        return;
    }
    Report report(page::layout, {.steps = static_cast<std::int32_t>(rows.size()), .to_viewer = true});
    if (!report)
        return;
    report.set_selection(order_in_words(order.head));
    report.show_card(order.head);
    // Listed by the article's code on the order, not by the one the supplier was asked with.
    std::vector<std::string> unanswered;
    // Relies on ask() having left one entry for each code, in the order asked. If step() refuses,
    // the loop ends and the unanswered codes found so far are still printed.
    for (std::size_t i = 0; i < rows.size() && report.step(); ++i) {
        if (answers[i])
            print_row(report, rows[i], *answers[i]);
        else
            unanswered.push_back((*rows[i].row)[DBRA::article]);
    }
    print_unanswered(report, unanswered);
    report.finish();
}

}
