#include "norvo/warehouse/inventory_counts.h"

#include "common/inventory.h"
#include "database/transaction.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/warehouse/failure_log.h"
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
    rules::StockCount count;  // as it is stored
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

class CountWindow final : public RowsDialog {
public:
    CountWindow(const std::vector<CountedArticle>& articles, rules::Deposits deposits, CountProposal proposal)
        : articles(articles)
        , deposits(deposits)
        , proposal(proposal)
    {
    }

private:
    void load() override;
    void used(Code, int) override { aggi_gotoprog(); }
    bool store() override;

    void aggi_gotoprog();
    Dec proposed(const rules::StockCount& count) const;
    Result write_count(std::int32_t article, const Dec& counted) const;
    Result write_counts();

    const std::vector<CountedArticle>& articles;  // one for each row
    const rules::Deposits deposits;
    const CountProposal proposal;
};

Dec CountWindow::proposed(const rules::StockCount& count) const
{
    if (proposal == CountProposal::last_count)
        return count.counted;
    return count.on_hand.sign() < 0 ? 0 : count.on_hand;
}

void CountWindow::load()
{
    set(places, deposits_in_words(deposits));
    for (const CountedArticle& article : articles) {
        Row& row = rows().add();
        row.set(MGCD, article.code);
        row.set(category, article.category);
        row.set(description, article.description);
        row.set(unit, article.unit);
        row.set(on_hand, article.count.on_hand);
        row.set(MGFI, proposed(article.count));
    }
    rows().lock(refusal::counted_articles_fixed);
}

void CountWindow::aggi_gotoprog()
{
    if (RowQuestion question(rows().count()); question.ask())
        go_to(rows()[question.options.row], MGFI);
}

Result CountWindow::write_count(std::int32_t id, const Dec& counted) const
{
    auto article = record_by_id<DBMG::Stored>(id);
    if (!article)
        return article.missing() ? Result(0) : article.result;
    note_count(article[live_stock(rules::year_in_view())], deposits, counted);
    return store_record(article);
}

Result CountWindow::write_counts()
{
    PleaseWait wait("Modifica delle giacenze in corso", rows().count());
    Transaction transaction;
    for (const Row& row : rows()) {
        wait.step();
        const CountedArticle& article = articles.at(static_cast<std::size_t>(row.number()) - 1);
        if (row[MGFI] == article.count.counted)
            continue;
        if (const Result written = write_count(article.id, row[MGFI]); !written.ok())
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

Result collect(
    const ArticleSelection& selection, rules::Deposits deposits, std::vector<CountedArticle>& taken)
{
    PleaseWait wait("Elaborazione in corso", get_num_in_file(DBMG::code));
    auto articles = selection.articles();
    for (const auto& article : articles) {
        wait.step();
        if (selection.takes(article))
            taken.push_back(
                {article.id, article[DBMG::MGCD], article[DBMG::category], article[DBMG::description],
                    article[DBMG::unit], count_of(article[live_stock(rules::year_in_view())], deposits)});
    }
    return articles.result();
}

}

Result aggiorna(const ArticleSelection& selection, rules::Deposits deposits, CountProposal proposal)
{
    std::vector<CountedArticle> articles;
    if (const Result read = collect(selection, deposits, articles); !read.ok())
        return read;
    if (articles.empty())
        say_nothing_found();
    else
        CountWindow(articles, deposits, proposal).run(AGGI::window, "Conteggi dell'inventario");
    return 0;
}

std::string deposits_in_words(rules::Deposits deposits)
{
    const std::string first = depocode_from_index(deposits.first);
    const std::string last = depocode_from_index(deposits.end - 1);
    return first == last ? MGetString(id("PDNR"), {first}) : MGetString(id("TDPS"), {first, last});
}

}
