/*
 * Decides how many labels each article gets and hands them to a LabelOutput, which can end the run
 * through step or a failed print. The panel walks a selection of articles, print_movement_labels
 * the rows of a movement, while stampa_etichette_brek prints one label straight on the configured
 * printer. Each path calls take_next_price with today's date before it prints, on a record that is
 * not stored here.
 */
#include "norvo/warehouse/labels/article_labels.h"

#include "norvo/prints/job.h"
#include "norvo/session/records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/labels/label_output.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "rules/stock.h"

#include <algorithm>
#include <cstdlib>

namespace norvo {

using namespace rules;

static int whole_pieces(const Dec& quantity)
{
    // Cuts, so 3.9 gives 3 labels and 0.8 gives none.
    return std::atoi(quantity.at(0, Rounding::cut).text().c_str());
}

static int copies_of(RecordView<DBMG::Stored> article, const ETIC::Options& wanted)
{
    if (wanted.count == ETIC::Count::fixed)
        return wanted.copies;
    return is_normal_article(article) ? whole_pieces(giacenza(stock_on_hand(article))) : 1;
}

// An associated article has no price but that of its master.
static void take_price_of_master(RecordRef<DBMG::Stored> article)
{
    Filed<DBMG::Stored> master;
    if (article[DBMG::kind] != DBMG::associated || !find_sold_article(article[DBMG::MGCD], master).ok())
        return;
    // The master's next price has to be taken before its fields are copied. VAT code and unit go
    // along with the price they belong to.
    take_next_price(master, today());
    article.set(DBMG::price_with_vat, master[DBMG::price_with_vat])
        .set(DBMG::vat_code, master[DBMG::vat_code])
        .set(DBMG::unit, master[DBMG::unit]);
}

void SLstampa_etichette(const ETIC::Options& wanted, LabelOutput& output)
{
    const LabelSettings settings = label_settings();
    const ArticleSelection selection {.order = static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .category = wanted.category,
        .supplier = wanted.supplier,
        .conditions = wanted.conditions};
    auto articles = selection.articles();
    for (auto article : articles) {
        if (!output.step())
            break;
        take_next_price(article, today());
        // Comes after take_next_price, so that the master's price is the one that stays.
        take_price_of_master(article);
        // Where the settings ask for a code, an article without one gets no label; with
        // LabelCode::none the lack does not matter.
        const bool lacks_code = settings.code != LabelCode::none && settings.scegli_codice(article).empty();
        const int copies = lacks_code || !selection.offers(article) ? 0 : copies_of(article, wanted);
        if (copies >= 1 && !output.stampa_n_etichette({article, copies}))
            break;
    }
    // Reached after a break too, so the output is ended either way and learns of a failed read.
    output.finish(articles.result());
}

Result ArticleLabelsPanel::run(const Options& wanted)
{
    if (const auto output = open_label_output(get_num_in_file(DBMG::code), wanted.first_label))
        SLstampa_etichette(wanted, *output);
    return 0;
}

void ArticleLabelsPanel::rules()
{
    enable(options.copies, options.count == ETIC::Count::fixed);
    enable(options.first_label, label_printer_kind() == LabelPrinterKind::pages);
}

void print_movement_labels(const WholeCard<DBMV::Stored, DBRM::Stored>& movement)
{
    const auto wants_labels
        = [](const auto& row) { return find_record(DBMG::by_code(row[DBRM::article]))[DBMG::has_labels]; };
    // Asked before the output is opened, so a movement without such articles opens none.
    if (std::ranges::none_of(movement.rows, wants_labels))
        return say_outcome(
            "Nessun articolo del movimento ha «Stampa etichette» nella sua scheda, in Altri dati.");
    const auto output = open_label_output(static_cast<int>(movement.rows.size()));
    if (!output)
        return;
    for (const auto& row : movement.rows) {
        auto article = find_record(DBMG::by_code(row[DBRM::article]));
        if (article.failed())
            return output->finish(article.result);
        take_next_price(article, today());
        // 2.5 pieces give 2 labels. A row without labels still counts as a step, as the output was
        // opened for the number of rows.
        const int copies = article[DBMG::has_labels] ? whole_pieces(row[DBRM::quantity].typed()) : 0;
        if (!output->step() || (copies >= 1 && !output->stampa_n_etichette({article, copies, movement.head})))
            break;
    }
    output->finish();
}

bool stampa_etichette_brek(
    RecordView<DBOR::Stored> order, RecordView<DBMG::Stored> article, const Dec& quantity)
{
    const std::optional<LabelPrinterSetup> setup = configured_label_printer();
    if (!setup)
        return false;
    // A copy, because take_next_price changes the record that it is given and the caller passed a
    // view.
    Record<DBMG::Stored> of_today(article.bytes());
    take_next_price(of_today, today());
    LabelPrinter printer(*setup);
    return printer.open() && printer.print({.article = of_today, .order = order, .quantity = quantity});
}

}
