#include "norvo/warehouse/inventory_counts.h"

#include "common/errors.h"
#include "common/inventory.h"
#include "database/transaction.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "panels/AGGI.h"
#include "panels/GORI.h"

namespace norvo {

namespace {

using namespace AGGI::FM01;
using namespace AGGI::FM02;
using rules::Dec;

struct CountedArticle {
    std::int32_t id = 0;
    std::string code;
    std::string category;
    std::string description;
    std::string unit;
    Dec on_hand;
    std::optional<Dec> counted;  // as it is stored, and when
    DayNumber day = 0;
};

class RowQuestion final : public Panel<GORI::Options> {
public:
    explicit RowQuestion(int rows)
        : rows(rows)
    {
    }

private:
    Refusal check() override
    {
        return {options.row < 1 || options.row > rows ? refusal::no_such_count : 0, options.row};
    }

    const int rows;
};

struct CountedAgain {
    bool now = false;  // also when the same quantity was typed
};

class CountWindow final : public RowsDialog {
public:
    CountWindow(const std::vector<CountedArticle>& articles, rules::Deposits deposits, CountProposal proposal,
        DayNumber day)
        : articles(articles)
        , deposits(deposits)
        , proposal(proposal)
        , day(day)
    {
    }

private:
    void row_rules(RowRules& r) override;
    void load() override;
    void used(Code, int) override { aggi_gotoprog(); }
    bool store() override;

    void aggi_gotoprog();
    static bool is_count(const Row& row);
    std::string proposed(const CountedArticle& article) const;
    Result write_count(std::int32_t article, const std::optional<Dec>& counted) const;
    Result write_counts();

    const std::vector<CountedArticle>& articles;  // one for each row
    const rules::Deposits deposits;
    const CountProposal proposal;
    const DayNumber day;
};

void CountWindow::row_rules(RowRules& r)
{
    r.test(MGFI, is_count, refusal::number_needed);
    r.changed(MGFI, [](Row& row) {
        row.extra<CountedAgain>().now = true;
        return 0;
    });
}

bool CountWindow::is_count(const Row& row)
{
    return row[MGFI].find_first_not_of("0123456789,. ") == std::string::npos
        && (row.blank(MGFI) || row[MGFI].find_first_of("0123456789") != std::string::npos);
}

// As people write it: 60, not 60,00.
static std::string in_words(const Dec& quantity)
{
    for (int decimals = 0; decimals < quantity.decimals(); ++decimals)
        if (quantity.at(decimals) == quantity)
            return quantity.at(decimals).text();
    return quantity.text();
}

std::string CountWindow::proposed(const CountedArticle& article) const
{
    if (proposal == CountProposal::last_count)
        return article.counted ? in_words(*article.counted) : "";
    return article.on_hand.sign() < 0 ? "0" : in_words(article.on_hand);
}

void CountWindow::load()
{
    set(places, deposits_in_words(deposits) + " · " + day_in_words(day));
    for (const CountedArticle& article : articles) {
        Row& row = rows().add();
        row.set(MGCD, article.code);
        row.set(category, article.category);
        row.set(description, article.description);
        row.set(unit, article.unit);
        row.set(on_hand, article.on_hand);
        row.set(MGFI, proposed(article));
    }
    rows().lock(refusal::counted_articles_fixed);
}

void CountWindow::aggi_gotoprog()
{
    if (RowQuestion question(rows().count()); question.ask())
        go_to(rows()[question.options.row], MGFI);
}

Result CountWindow::write_count(std::int32_t id, const std::optional<Dec>& counted) const
{
    auto article = record_by_id<DBMG::Stored>(id);
    if (!article)
        return article.missing() ? Result(0) : article.result;
    if (counted)
        rules::note_count(article, {deposits, day, *counted});
    else
        rules::forget_counts(article, deposits, false);
    return store_record(article);
}

Result CountWindow::write_counts()
{
    PleaseWait wait("Modifica delle giacenze in corso", rows().count());
    Transaction transaction;
    for (const Row& row : rows()) {
        wait.step();
        const CountedArticle& article = articles.at(static_cast<std::size_t>(row.number()) - 1);
        std::optional<Dec> counted;
        if (!row.blank(MGFI))
            counted = Dec::typed(row[MGFI]);
        const bool is_of_day
            = article.day == day || (proposal == CountProposal::last_count && !row.extra<CountedAgain>().now);
        if (counted == article.counted && (!counted || is_of_day))
            continue;
        if (const Result written = write_count(article.id, counted); !written.ok())
            return written;
    }
    return transaction.commit();
}

bool CountWindow::store()
{
    const Result written = write_counts();
    log_failure(DBMG::code, written, FailedAt::counted_quantity);
    return tell_failure(written, "I conteggi non sono stati salvati.").ok();
}

// Each with the stock of that day, which is what the counts will be held against.
Result collect(const ArticleSelection& selection, rules::Deposits deposits, DayNumber day,
    std::vector<CountedArticle>& taken)
{
    PleaseWait wait("Elaborazione in corso", get_num_in_file(DBMG::code));
    StockOfDays days;
    rules::Stock stock;
    auto articles = selection.articles();
    for (const auto& article : articles) {
        wait.step();
        if (!selection.takes(article))
            continue;
        if (const Result read = days.read(article, day, stock); !read.ok())
            return read;
        CountedArticle& entry
            = taken.emplace_back(CountedArticle {article.id, article[DBMG::MGCD], article[DBMG::category],
                article[DBMG::description], article[DBMG::unit], held_in(stock, deposits)});
        for (const rules::StockCount& count : rules::counts_of(article, deposits)) {
            entry.counted = entry.counted.value_or(Dec()) + count.counted;
            entry.day = count.day;
        }
    }
    return articles.result();
}

}

Result aggiorna(
    const ArticleSelection& selection, rules::Deposits deposits, CountProposal proposal, DayNumber day)
{
    std::vector<CountedArticle> articles;
    if (const Result read = collect(selection, deposits, day, articles); !read.ok())
        return read;
    if (articles.empty())
        say_nothing_found();
    else
        CountWindow(articles, deposits, proposal, day).run(AGGI::window, "Conteggi dell'inventario");
    return 0;
}

std::string deposits_in_words(rules::Deposits deposits)
{
    const std::string first = depocode_from_index(deposits.first);
    const std::string last = depocode_from_index(deposits.end - 1);
    return first == last ? MGetString(id("PDNR"), {first}) : MGetString(id("TDPS"), {first, last});
}

}
