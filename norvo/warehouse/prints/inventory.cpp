#include "norvo/warehouse/prints/inventory.h"

#include "common/errors-warehouse.h"
#include "layouts/INFI.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/inventory_counts.h"
#include "norvo/warehouse/prints/article_selection.h"

namespace norvo {

static ArticleSelection make_selections(const INFI::Options& wanted)
{
    return {.order = static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .categories = wanted.categories,
        .supplier = wanted.supplier,
        .typology = wanted.typology,
        .conditions = wanted.conditions};
}

// None for a code that means no deposit.
static rules::Deposits deposits_of(const INFI::Options& wanted)
{
    if (wanted.deposits != INFI::Deposits::one)
        return wanted.deposits == INFI::Deposits::own ? rules::own_deposits : rules::deposits_of_others;
    const int deposit = get_offset_from_code_deposito(wanted.deposit);
    return deposit == rules::no_deposit ? rules::Deposits {0, 0} : rules::Deposits {deposit, deposit + 1};
}

static bool wants_adjustment(const INFI::Options& wanted)
{
    return wanted.kind == INFI::Kind::differences && wanted.adjusts;
}

// Answers the differences of a print that is whole, and none of any other.
static std::vector<CountDifference> list_invfisico(const INFI::Options& wanted)
{
    using namespace layouts::INFI;
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return {};
    const bool is_sheet = wanted.kind == ::INFI::Kind::sheet;
    const rules::Deposits deposits = deposits_of(wanted);
    const ArticleSelection selection = make_selections(wanted);
    report.set_title(is_sheet ? "Foglio di conteggio" : "Differenze d'inventario");
    report.set_selection(joined_words({"Magazzino " + warehouse_code(zrt_udp.warehouse),
        deposits_in_words(deposits), selection.in_words()}));
    report.use_header(is_sheet ? HDIF : HDDI);

    std::vector<CountDifference> differences;
    auto line = report.band(is_sheet ? ROIF : RODI);
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles)) {
        const rules::StockCount count = count_of(article[live_stock(rules::year_in_view())], deposits);
        if (!selection.takes(article) || (!is_sheet && count.surplus().sign() == 0))
            continue;
        line.fill(article).set(row, line[row] + 1).set(on_hand, count.on_hand).set(counted, count.counted);
        report.print(line.set(difference, count.surplus()));
        if (!is_sheet)
            differences.push_back({article[DBMG::MGCD], count.surplus()});
    }
    return report.finish() ? differences : std::vector<CountDifference>();
}

Result InventoryPanel::run(const Options& wanted)
{
    const std::vector<CountDifference> differences = list_invfisico(wanted);
    if (!wants_adjustment(wanted) || differences.empty())
        return 0;
    const InventoryAdjustment adjustment(wanted.date, deposits_of(wanted));
    if (adjustment.obstacle() != 0) {
        say_outcome("Le rettifiche non sono state registrate.");
        return 0;
    }
    if (!tell_failure(adjustment.agg_genera_mv(differences), "Nessuna rettifica è stata registrata.").ok())
        return database::code::cancelled;
    say_outcome("Articoli rettificati: " + std::to_string(differences.size()) + ".");
    return 0;
}

Result InventoryPanel::run_second(const Options& wanted)
{
    return aggiorna(make_selections(wanted), deposits_of(wanted),
        wanted.proposes_stock ? CountProposal::stock : CountProposal::last_count);
}

// Corrections of the old year dated in the new one would be definitive with it, and bar its carry-over.
void InventoryPanel::start()
{
    if (rules::year_in_view() == rules::StockYear::previous)
        options.date = std::min(options.date, rules::settings().year().end);
}

void InventoryPanel::rules()
{
    if (changed(options.deposits) && options.deposits == INFI::Deposits::one)
        options.deposit = "01";
    enable(options.deposit, options.deposits == INFI::Deposits::one);
    enable(options.adjusts, options.kind == INFI::Kind::differences);
    enable(options.date, wants_adjustment(options));
}

Refusal InventoryPanel::check()
{
    const rules::Deposits deposits = deposits_of(options);
    if (deposits.first == deposits.end)
        return {refusal::no_such_deposit, options.deposit};
    if (!wants_adjustment(options))
        return {};
    return {InventoryAdjustment(options.date, deposits).obstacle(), options.date};
}

}
