/*
 * Prints the card lists that the trade panel offers and steers the panel's fields. From run,
 * list_cards picks the way by archive: articles, price lists and discount classes are printed here
 * through list_here, which sets up the report and calls the list function it is given. The other
 * archives are handed to the ledger's own list with the options translated. The rules of the panel
 * decide which options can be filled in, so each list reads only part of them.
 */
#include "norvo/warehouse/prints/trade_lists.h"

#include "layouts/ARMG.h"
#include "norvo/accounting/prints/master_lists.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/readable_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBRL.h"
#include "records/TBCT.h"
#include "rules/money.h"
#include "rules/stock_value.h"

namespace norvo {

namespace page = layouts::ARMG;
using List = Report<page::Stored>;
using Wanted = ARMG::Options;

static ArticleSelection articles_of(const Wanted& wanted)
{
    return {.order = static_cast<ArticleOrder>(wanted.article_order),
        .codes = wanted.codes,
        .category = wanted.category,
        .conditions = wanted.conditions};
}

static void list_articles(List& report, ReadableRecords& records, const Wanted& wanted)
{
    const ArticleSelection selection = articles_of(wanted);
    // The range bounds what is read, and matches then decides on each record.
    records.each(selection.range(), [&](std::span<const std::byte> record) {
        Record<DBMG::Stored> article {RecordView<DBMG::Stored>(record)};
        // Done before the test and the filling, so both see the article as this call leaves it.
        take_next_price(article, today());
        if (selection.matches(article))
            report.print(
                report.band(page::ROAR)
                    .fill(article)
                    .set(page::cost, rules::supplier_price(article))
                    .set(page::price_with_vat, rules::readable_price(article[DBMG::price_with_vat])));
    });
}

static void list_prices(List& report, ReadableRecords&, const Wanted& wanted)
{
    const ArticleSelection selection = articles_of(wanted);
    auto lists = scan_range(DBLI::by_number, wanted.numbers);
    for (const auto& list : report.walk(lists)) {
        const std::string number = std::to_string(list[DBLI::LINR]);
        report.print_heading(
            report.band(page::GRUP)
                .set(page::heading,
                    joined_words({"Listino " + number, list[DBLI::description], list[DBLI::currency]})),
            page::ROLI);
        // The articles are walked anew for each price list, so their number is announced each
        // time. With 3 lists and 1000 articles in the walk, 3000 prices are looked up.
        report.phase(get_num_in_file(DBMG::code));
        auto articles = selection.articles();
        for (const auto& article : report.walk(articles)) {
            const auto listed = find_record(DBLP::by_list(list[DBLI::LINR], article.id));
            // A price that is not there is no failure: the article is simply left out of this
            // list. Only a failed read goes to the report.
            report.fail(listed.failed() ? listed.result : Result(0));
            if (listed && selection.offers(article))
                report.print(report.band(page::ROLI)
                                 .fill(article)
                                 .set(page::price, listed_price(listed, article, today())));
        }
    }
}

// A card has room for the beginnings of a maker's name and a category's.
static std::string full_subject_of(RecordView<DBRL::Stored> row)
{
    const std::string maker = find_record(DBCF::by_code(row[DBRL::RLpr]))[DBCF::CFDE];
    const std::string category = find_record(TBCT::by_code(row[DBRL::RLct]))[TBCT::CTDE];
    // The full names are used only if both were found. If either is empty, subject_of words the
    // row from what it holds.
    return maker.empty() || category.empty() ? subject_of(row) : joined_words({maker, category});
}

static void list_discount_classes(List& report, ReadableRecords&, const Wanted& wanted)
{
    report.phase(get_num_in_file(DBCS::code));
    auto classes = scan_range(DBCS::by_number, wanted.numbers);
    for (const auto& head : report.walk(classes)) {
        // A new card for each class, so that rows of the one before cannot stay in it.
        WholeCard<DBCS::Stored, DBRL::Stored> card;
        // Tested before read_card, so classes of other groups cost no reading of their rows.
        if (!wanted.group.empty() && head[DBCS::CSgr] != wanted.group)
            continue;
        report.fail(read_card(head.id, card));
        // A class is headed by its group when CScf is blank, and otherwise by that code and the
        // name found for it.
        const std::string whose = head.blank(DBCS::CScf)
            ? "Gruppo " + head[DBCS::CSgr]
            : head[DBCS::CScf] + " " + find_record(DBCF::by_code(head[DBCS::CScf]))[DBCF::CFDE];
        report.print_heading(
            report.band(page::GRUP)
                .set(page::heading, joined_words({"Classe " + std::to_string(head.id), whose})),
            page::ROCS);
        for (const auto& row : card.rows)
            report.print(report.band(page::ROCS).fill(row).set(page::subject, full_subject_of(row)));
    }
}

// The list functions share one signature so that any of them can be passed in, which is why two of
// them take records they do not use.
static void list_here(const Wanted& wanted, std::string_view title, List::Name header,
    void (*list)(List&, ReadableRecords&, const Wanted&))
{
    List report(page::layout);
    if (!report)
        return;
    report.set_title(title);
    report.set_selection(Selection()
                             .add("Numero", wanted.numbers)
                             .add(articles_of(wanted).in_words())
                             .add("Gruppo " + wanted.group, !wanted.group.empty()));
    report.use_header(header);
    ReadableRecords records(report);
    list(report, records, wanted);
    records.finish();
}

// Copies the options one by one, and what is not copied, such as numbers and category, has no
// effect on these lists. Any order but the one by name becomes the order by code.
static void list_as_the_ledger_does(const Wanted& wanted, ARCO::Archive archive)
{
    ARCO::Options same;
    same.archive = archive;
    same.order = wanted.order == ARMG::Order::name ? ARCO::Order::name : ARCO::Order::code;
    same.codes = wanted.codes;
    // An empty group means all groups, which the other list wants to be told by a flag.
    same.one_group = !wanted.group.empty();
    same.group = wanted.group;
    same.details = wanted.details;
    same.conditions = wanted.conditions;
    list_skede_cont(same, ARMG::Options::code);
}

static void list_cards(const Wanted& wanted)
{
    using enum ARMG::Archive;
    switch (wanted.archive) {
    case articles:
        return list_here(wanted, "Articoli", page::HDAR, list_articles);
    case price_lists:
        return list_here(wanted, "Listini", page::HDLI, list_prices);
    case discount_classes:
        return list_here(wanted, "Classi di sconto", page::HDCS, list_discount_classes);
    case customers:
        return list_as_the_ledger_does(wanted, ARCO::Archive::customers);
    case suppliers:
        return list_as_the_ledger_does(wanted, ARCO::Archive::suppliers);
    case banks:
        return list_as_the_ledger_does(wanted, ARCO::Archive::banks);
    case agents:
        return list_as_the_ledger_does(wanted, ARCO::Archive::agents);
    case own_banks:
        return list_as_the_ledger_does(wanted, ARCO::Archive::company_banks);
    }
}

Result TradeListsPanel::run(const Options& wanted)
{
    list_cards(wanted);
    return 0;
}

// Tells which records the user's conditions may refer to. Price lists give the article's code,
// because their conditions are tested on articles. Discount classes have none and get an empty
// list.
static std::vector<Code> cards_of(ARMG::Archive archive)
{
    using enum ARMG::Archive;
    switch (archive) {
    case articles:
    case price_lists:
        return {DBMG::code};
    case customers:
    case suppliers:
        return {DBCF::code};
    case banks:
        return {DBBA::code};
    case agents:
        return {DBAG::code};
    case own_banks:
        return {DBBZ::code};
    case discount_classes:
        break;
    }
    return {};
}

void TradeListsPanel::rules()
{
    using enum ARMG::Archive;
    // Copied first, because the reset below wipes the archive along with the rest.
    const ARMG::Archive chosen = options.archive;
    // A new archive starts from default options, so that codes or conditions entered for articles,
    // say, do not go on limiting a list of customers.
    if (changed(options.archive)) {
        options = {};
        options.archive = chosen;
    }
    ask_conditions_of(cards_of(chosen));
    // For price lists this shows the article order and opens numbers and category, but closes
    // group and details. For discount classes only numbers and group stay open among the fields
    // below.
    const bool of_articles = chosen == articles || chosen == price_lists;
    show(options.article_order, of_articles);
    show(options.order, !of_articles);
    enable({options.order, options.codes}, chosen != discount_classes);
    enable(options.numbers, chosen == price_lists || chosen == discount_classes);
    enable(options.category, of_articles);
    enable(options.group, !of_articles && chosen != own_banks);
    enable(options.details, !of_articles && chosen != discount_classes);
}

}
