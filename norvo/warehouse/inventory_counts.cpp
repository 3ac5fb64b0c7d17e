#include "norvo/warehouse/inventory_counts.h"

#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/inventory.h"
#include "database/transaction.h"
#include "kt4/base/check.h"
#include "kt4/base/text.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/article_list.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "panels/AGGI.h"
#include "panels/GORI.h"

#include <algorithm>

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
    std::optional<Dec> counted;  // as it was stored when the window opened, and of which day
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

// Without those of a group's deposits that are counted by themselves.
std::vector<rules::StockCount> counts_in(
    RecordView<DBMG::Stored> article, rules::Deposits deposits, const rules::DepositKinds& kinds)
{
    auto counts = rules::counts_of(article, deposits);
    std::erase_if(counts, [&](const rules::StockCount& count) {
        return !is_counted_in(deposits, count.deposits.first, kinds);
    });
    return counts;
}

std::optional<Dec> sum_of(std::span<const rules::StockCount> counts)
{
    std::optional<Dec> sum;
    for (const rules::StockCount& count : counts)
        sum = sum.value_or(Dec()) + count.counted;
    return sum;
}

// Also what was counted of more deposits than these as one: a count of them takes its place.
std::optional<Dec> count_over(
    RecordView<DBMG::Stored> article, rules::Deposits deposits, const rules::DepositKinds& kinds)
{
    const std::optional<Dec> own = sum_of(counts_in(article, deposits, kinds));
    const bool is_own = deposits.first < rules::own_deposits.end;
    const rules::Deposits group = is_own ? rules::own_deposits : rules::deposits_of_others;
    const auto all = rules::counts_of(article, group);
    const bool is_of_group = all.size() == 1 && all[0].deposits.end - all[0].deposits.first > 1;
    return !own && is_of_group ? std::optional(all[0].counted) : own;
}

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

    bool has_counted = false;

private:
    void row_rules(RowRules& r) override;
    void load() override;
    void used(Code, int) override { aggi_gotoprog(); }
    bool store() override;

    void aggi_gotoprog();
    static bool is_count(const Row& row);
    bool shows_count(const CountedArticle& article) const;
    std::string proposed(const CountedArticle& article) const;
    void note(const CountedArticle& article, const Dec& counted, RecordRef<DBMG::Stored> stored);
    Dec follow(const CountedArticle& article, const Dec& counted, const Dec& held) const;
    bool take_typed(
        const CountedArticle& article, const Row& row, const Dec& held, RecordRef<DBMG::Stored> stored);
    Result write_count(const CountedArticle& article, const Row& row, StockOfDays& stock_by_now);
    Result write_counts();

    const std::vector<CountedArticle>& articles;  // one for each row
    const rules::Deposits deposits;
    const DayNumber opened_on = today();  // it may stand open over night
    const CountProposal proposal;
    const DayNumber day;
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    const std::int32_t next_movement = NextMVRegNum();  // as the window opened
    SomeCodes replaced;
};

// The column is a text, in which a blank differs from 0, but reads as all fields of quantities do.
static Dec quantity_in(const std::string& typed)
{
    return Dec::typed(without_points(trim(typed)));
}

void CountWindow::row_rules(RowRules& r)
{
    const Dec too_many = 100'000'000;  // a bar code that was read into the wrong column
    r.test(MGFI, is_count, refusal::number_needed);
    r.test(
        MGFI, [=](Row& row) { return quantity_in(row[MGFI]).compare(too_many) < 0; },
        refusal::number_too_large);
    r.changed(MGFI, [](Row& row) {
        row.extra<CountedAgain>().now = true;
        return 0;
    });
}

bool CountWindow::is_count(const Row& row)
{
    constexpr std::string_view digits = "0123456789";
    const std::string typed = row[MGFI];
    const std::size_t fraction = std::min(typed.find(','), typed.size());
    return row.blank(MGFI)
        || (typed.find_first_of(digits) != typed.npos && typed.find_first_not_of("0123456789. ") >= fraction
            && typed.find_first_not_of("0123456789 ", fraction + 1) == typed.npos);
}

// As people write it: 60, not 60,00.
static std::string in_words(const Dec& quantity)
{
    for (int decimals = 0; decimals < quantity.decimals(); ++decimals)
        if (quantity.at(decimals) == quantity)
            return quantity.at(decimals).text();
    return quantity.text();
}

// The stock is proposed for what nobody has counted on that day yet.
bool CountWindow::shows_count(const CountedArticle& article) const
{
    return article.counted && (proposal == CountProposal::last_count || article.day == day);
}

std::string CountWindow::proposed(const CountedArticle& article) const
{
    if (shows_count(article))
        return in_words(*article.counted);
    if (proposal == CountProposal::last_count)
        return "";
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

// A group's count ends also those of its deposits that were counted by themselves.
void CountWindow::note(const CountedArticle& article, const Dec& counted, RecordRef<DBMG::Stored> stored)
{
    for (const rules::StockCount& other : rules::counts_of(stored, deposits))
        if (!is_counted_in(deposits, other.deposits.first, kinds))
            replaced.add(article.code + " (" + in_words(other.counted) + " nel deposito "
                + depocode_from_index(other.deposits.first) + ")");
    rules::note_count(stored, {deposits, day, counted});
}

// Beside the stock that the window shows, which colleagues have gone on selling since.
Dec CountWindow::follow(const CountedArticle& article, const Dec& counted, const Dec& held) const
{
    return day != opened_on
        ? counted
        : counted + rules::moved_after_count(counted - article.on_hand, held - article.on_hand);
}

// Answers false when nothing changes. A colleague's count stays when another one, or none, was removed here.
bool CountWindow::take_typed(
    const CountedArticle& article, const Row& row, const Dec& held, RecordRef<DBMG::Stored> stored)
{
    const std::optional<Dec> by_now = count_over(stored, deposits, kinds);
    std::optional<Dec> shown = article.counted;
    if (shown && article.day == day)
        shown = follow(article, *shown, held);
    if (row.blank(MGFI)) {
        if (!shows_count(article) || by_now != shown)
            return false;
        for (const rules::StockCount& count : counts_in(stored, deposits, kinds))
            rules::forget_counts(stored, count.deposits);
        return true;
    }
    const Dec counted = follow(article, quantity_in(row[MGFI]), held);
    if (by_now && by_now != shown && by_now != counted)
        replaced.add(article.code + " (" + in_words(*by_now) + ")");
    note(article, counted, stored);
    return true;
}

// Whoever leaves a proposal as it is hasn't counted: noted, it would bring back what is sold from now on. But
// the 0 that was proposed for a stock below zero corrects it.
Result CountWindow::write_count(const CountedArticle& article, const Row& row, StockOfDays& stock_by_now)
{
    const bool is_typed = row.extra<CountedAgain>().now;
    const bool corrects = proposal == CountProposal::stock && article.on_hand.sign() < 0;
    if (!is_typed && !corrects)
        return 0;
    has_counted = true;
    auto stored = record_by_id<DBMG::Stored>(article.id);
    if (!stored)
        return stored.missing() ? Result(0) : stored.result;
    rules::Stock stock;
    if (!is_typed || day == opened_on)  // a count of an earlier day follows nothing
        if (const Result read = stock_by_now.read(stored, day, stock); !read.ok())
            return read;
    const Dec held = held_in(stock, deposits, kinds);
    if (is_typed) {  // no goods have moved where a colleague has registered what he had counted
        const Dec corrected = day != opened_on || held == article.on_hand
            ? Dec()
            : corrected_since(next_movement, day, article.code, deposits, kinds);
        return take_typed(article, row, held - corrected, stored) ? store_record(stored) : Result(0);
    }
    if (held.sign() >= 0 || count_over(stored, deposits, kinds))
        return 0;
    note(article, 0, stored);
    return store_record(stored);
}

Result CountWindow::write_counts()
{
    PleaseWait wait("Modifica delle giacenze in corso", rows().count());
    Transaction transaction;
    StockOfDays stock_by_now;
    replaced = {};
    for (const Row& row : rows()) {
        wait.step();
        const CountedArticle& article = articles.at(static_cast<std::size_t>(row.number()) - 1);
        if (const Result written = write_count(article, row, stock_by_now); !written.ok())
            return written;
    }
    return transaction.commit();
}

bool CountWindow::store()
{
    const Result written = write_to_server([this] { return write_counts(); });
    log_failure(DBMG::code, written, FailedAt::counted_quantity);
    if (!tell_failure(written, "I conteggi non sono stati salvati.").ok())
        return false;
    const std::string others = replaced.sentence("Ne sostituiscono altri");
    if (!others.empty())
        say_outcome("I conteggi sono salvati." + others);
    else if (proposal == CountProposal::stock && !has_counted)
        say_outcome("Non hai scritto nessun conteggio: le giacenze proposte restano come sono.");
    return true;
}

// Each with the stock of that day, which is what the counts will be held against.
Result collect(const ArticleSelection& selection, rules::Deposits deposits, DayNumber day,
    std::vector<CountedArticle>& taken)
{
    PleaseWait wait("Elaborazione in corso", get_num_in_file(DBMG::code));
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    StockOfDays days;
    rules::Stock stock;
    auto articles = selection.articles();
    for (const auto& article : articles) {
        wait.step();
        if (!selection.takes(article))
            continue;
        if (const Result read = days.read(article, day, stock); !read.ok())
            return read;
        const auto counts = counts_in(article, deposits, kinds);
        taken.push_back({article.id, article[DBMG::MGCD], article[DBMG::category], whole_name(article),
            article[DBMG::unit], held_in(stock, deposits, kinds), sum_of(counts),
            counts.empty() ? DayNumber() : counts.back().day});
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
    if (articles.empty()) {
        say_nothing_found();
        return 0;
    }
    CountWindow counts(articles, deposits, proposal, day);
    return counts.run(AGGI::window, "Conteggi dell'inventario") && counts.has_counted ? counts_stored : 0;
}

std::int32_t check_day_of_count(DayNumber day)
{
    if (day > today())
        return refusal::date_in_future;
    if (day < consolidation_date())  // what there was then is known no more
        return refusal::stock_is_consolidated;
    // Its corrections would count in the year in view, and the stock of the other one would stay as it is.
    const bool is_of_year = day >= rules::settings().year().start && day <= rules::last_day_to_count();
    return is_of_year ? 0 : warning::date_outside_year;
}

std::string deposits_in_words(rules::Deposits deposits)
{
    const std::string first = depocode_from_index(deposits.first);
    const std::string last = depocode_from_index(deposits.end - 1);
    if (first == last)
        return MGetString(id("PDNR"), {first});
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    std::string others;
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit)
        if (!is_counted_in(deposits, deposit, kinds))
            others += (others.empty() ? ", senza " : ", ") + depocode_from_index(deposit);
    return MGetString(id("TDPS"), {first, last}) + others;
}

}
