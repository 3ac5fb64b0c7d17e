#include "norvo/warehouse/prints/trade_lists.h"

#include "layouts/ARMG.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBRL.h"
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

static void list_articles(List& report, const Wanted& wanted)
{
    const ArticleSelection selection = articles_of(wanted);
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles))
        if (selection.matches(article))
            report.print(
                report.band(page::ROAR).fill(article).set(page::cost, rules::supplier_price(article)));
}

static bool goes_by_name(const Wanted& wanted)
{
    return wanted.order == ARMG::Order::name;
}

static bool is_in_group(const Wanted& wanted, const std::string& group)
{
    return wanted.group.empty() || group == wanted.group;
}

static void list_parties(List& report, const Wanted& wanted)
{
    const char letter = wanted.archive == ARMG::Archive::customers ? 'C' : 'F';
    auto parties = scan(goes_by_name(wanted) ? DBCF::by_name() : DBCF::by_code());
    for (const auto& party : report.walk(parties))
        if (party[DBCF::CFCD].starts_with(letter) && wanted.codes.holds(party[DBCF::CFCD])
            && is_in_group(wanted, party[DBCF::CFgr]) && wanted.conditions.pass(party))
            report.print(report.band(page::ROCF).fill(party));
}

static void list_banks(List& report, const Wanted& wanted)
{
    auto banks = scan(goes_by_name(wanted) ? DBBA::by_name() : DBBA::by_code());
    for (const auto& bank : report.walk(banks))
        if (wanted.codes.holds(bank[DBBA::BACD]) && is_in_group(wanted, bank[DBBA::BAgr])
            && wanted.conditions.pass(bank))
            report.print(report.band(page::ROBA).fill(bank));
}

static void list_own_banks(List& report, const Wanted& wanted)
{
    auto accounts = scan(goes_by_name(wanted) ? DBBZ::by_name() : DBBZ::by_code());
    for (const auto& account : report.walk(accounts)) {
        if (!wanted.codes.holds(account[DBBZ::BZCD]) || !wanted.conditions.pass(account))
            continue;
        auto line = report.band(page::ROBZ);
        report.print(line.fill(account).fill(find_record(DBBA::by_code(account[DBBZ::BZBA]))));
    }
}

static void list_prices(List& report, const Wanted& wanted)
{
    const ArticleSelection selection = articles_of(wanted);
    for (const auto& list : scan(DBLI::by_number())) {
        if (!wanted.numbers.holds(list[DBLI::LINR]))
            continue;
        const std::string number = std::to_string(list[DBLI::LINR]);
        report.print(
            report.band(page::GRUP)
                .set(page::heading,
                    joined_words({"Listino " + number, list[DBLI::description], list[DBLI::currency]})));
        report.phase(get_num_in_file(DBMG::code));
        auto articles = selection.articles();
        for (const auto& article : report.walk(articles)) {
            const auto listed = find_record(DBLP::by_list(list[DBLI::LINR], article.id));
            if (listed && selection.matches(article))
                report.print(report.band(page::ROLI).fill(article).set(page::price, listed[DBLP::price]));
        }
    }
}

static void list_discount_classes(List& report, const Wanted& wanted)
{
    auto classes = scan(DBCS::by_number());
    for (const auto& head : report.walk(classes)) {
        WholeCard<DBCS::Stored, DBRL::Stored> card;
        if (!wanted.numbers.holds(head.id) || !is_in_group(wanted, head[DBCS::CSgr]))
            continue;
        report.fail(read_card(head.id, card));
        const std::string whose = head.blank(DBCS::CScf)
            ? "Gruppo " + head[DBCS::CSgr]
            : head[DBCS::CScf] + " " + find_record(DBCF::by_code(head[DBCS::CScf]))[DBCF::CFDE];
        report.print(report.band(page::GRUP)
                         .set(page::heading, joined_words({"Classe " + std::to_string(head.id), whose})));
        for (const auto& row : card.rows)
            report.print(report.band(page::ROCS).fill(row));
    }
}

static void list_agents(List& report, const Wanted& wanted)
{
    auto agents = scan(goes_by_name(wanted) ? DBAG::by_name() : DBAG::by_code());
    for (const auto& agent : report.walk(agents)) {
        if (!wanted.codes.holds(agent[DBAG::agent]))
            continue;
        auto line = report.band(page::ROAG);
        line.set(page::agent_code, agent[DBAG::agent]).set(page::agent_name, agent[DBAG::name]);
        line.set(page::rate, agent[DBAG::commission])
            .set(page::rate_category, agent[DBAG::commission_category]);
        report.print(line);
    }
}

namespace {

struct Variant {
    const char* title;
    Code archive;
    BandName<page::Stored> header;
    void (*list)(List&, const Wanted&);
};

// In the order of the panel's choice.
constexpr Variant variants[] = {
    {"Articoli", DBMG::code, page::HDAR, list_articles},
    {"Clienti", DBCF::code, page::HDCF, list_parties},
    {"Fornitori", DBCF::code, page::HDCF, list_parties},
    {"Banche", DBBA::code, page::HDBA, list_banks},
    {"Listini", DBMG::code, page::HDLI, list_prices},
    {"Classi di sconto", DBCS::code, page::HDCS, list_discount_classes},
    {"Agenti", DBAG::code, page::HDAG, list_agents},
    {"Banche dell'azienda", DBBZ::code, page::HDBZ, list_own_banks},
};

}

Result TradeListsPanel::run(const Options& wanted)
{
    const Variant& variant = variants[static_cast<int>(wanted.archive) - 1];
    List report(page::layout, {.steps = get_num_in_file(variant.archive)});
    if (!report)
        return 0;
    report.set_title(variant.title);
    report.set_selection(joined_words({range_in_words("Codici", wanted.codes),
        wanted.category.empty() ? "" : "Categoria " + wanted.category,
        wanted.group.empty() ? "" : "Gruppo " + wanted.group,
        wanted.conditions.any() ? "Con altre condizioni" : ""}));
    report.use_header(variant.header);
    variant.list(report, wanted);
    report.finish();
    return 0;
}

void TradeListsPanel::rules()
{
    using enum ARMG::Archive;
    const ARMG::Archive chosen = options.archive;
    if (changed(options.archive)) {
        options = {};
        options.archive = chosen;
    }
    const bool of_articles = chosen == articles || chosen == price_lists;
    show(options.article_order, of_articles);
    show(options.order, !of_articles);
    enable({options.order, options.codes}, chosen != discount_classes);
    enable(options.numbers, chosen == price_lists || chosen == discount_classes);
    enable(options.category, of_articles);
    enable(options.group, !of_articles && chosen != agents && chosen != own_banks);
}

}
