// A supplier's catalogue, half of it new, next to the same articles stored one by one, and next to its trial.
// The rows that a distributor has delivered, next to half as many.
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/printing/destinations.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/partners/deliveries/customer_notes.h"
#include "norvo/prints/print_session.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "records/DBMG.h"
#include "records/TBCT.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/files/scratch.h"
#include "tests/partners/own_folder.h"
#include "tests/partners/suppliers_files.h"

#include <fstream>

namespace bench {

using namespace norvo;

static constexpr int lines = 20'000;  // a fifth for each figure
static constexpr int in_one_commit = 200;

static std::string code_of(int n)
{
    return 'K' + std::to_string(100'000 + n).substr(1);
}

// Every other article is there already.
static void store_half(int first)
{
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    Transaction transaction;
    for (int n = first; n < first + lines / 5; n += 2) {
        article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
        need(add_card(article), "an article");
    }
    need(transaction.commit(), "the articles");
}

static std::string catalogue_from(int first)
{
    std::string text = "QVGT\r\n";
    for (int n = first; n < first + lines / 5; ++n)
        text += fixed_line(585,
            {{1, code_of(n)}, {26, code_of(n)}, {51, "0007"}, {55, "Ceramiche"},
                {105, 'C' + std::to_string(n % 40)}, {108, "Categoria"}, {133, "Articolo " + code_of(n)},
                {488, "100,50"}, {514, "10"}});
    return text;
}

static void measure_catalogue(const Scratch& folder, Figures& tried, Figures& imported)
{
    const OpenFirm firm(folder / "ours.SOLV");
    const Unattended desk;
    const PrintRedirection unread(
        [] { return printing::page_destination([](platform::Page&&) { return Result(0); }); });
    LinkSettings settings = fill_default_datixqvl();
    settings.set(LinkSettings::category_group, "10");
    settings.set_digit(LinkSettings::creates_producers, '1');
    need(keep_link_settings(settings), "the settings");
    Record<TBCT::Stored> group;
    need(add_card(group.set(TBCT::CTCD, "10").set(TBCT::CTDE, "Cucina").set(TBCT::CTRI, "30")), "a category");
    const FileSpec file = folder / "listino.txt";
    for (std::size_t i = 0; i < imported.size(); ++i) {
        const int first = static_cast<int>(i) * lines / 5;
        store_half(first);
        std::ofstream(file, std::ios::binary) << catalogue_from(first);
        const auto run = [&](CatalogueRun how) {
            return seconds([&] { need(import_quarvel(file, how, catalogue::of_service), "the catalogue"); });
        };
        tried[i] = run(CatalogueRun::trial);
        imported[i] = run(CatalogueRun::printed);
    }
    need(has_record(DBMG::by_code(code_of(lines - 1))) ? 0 : -1, "the last article");
}

static Figures store_plainly(const Scratch& folder)
{
    const OpenFirm firm(folder / "plain.SOLV");
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    Figures figures {};
    for (int n = 0; double& figure : figures) {
        store_half(n);
        figure = seconds([&] {
            for (const int end = n + lines / 5; n < end;) {
                Transaction transaction;
                for (int i = 0; i < in_one_commit; ++i, ++n) {
                    const auto stored = find_record(DBMG::by_code(code_of(n)));
                    article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
                    need(stored ? change_card<DBMG::Stored>(
                             stored.id, [](auto& card) { return card.set(DBMG::MGDE, "Altro"), 0; })
                                : add_card(article),
                        "an article");
                }
                need(transaction.commit(), "the articles");
            }
        });
    }
    return figures;
}

// ---- Deliveries

static constexpr int rows_of_order = 20;

static std::int32_t order_cups()
{
    OrderOf<Selling> order;
    need(read_card(1, order), "the order of the seed");
    Record<DBRO::Stored> row = order.rows.front();
    row.set(DBRO::quantity, rules::RowQuantity(1));
    order.rows.assign(rows_of_order, row);
    order.head.set(DBOR::internal_number, 0);
    return add_card(order).code;
}

static double deliver(int orders, int& note)
{
    std::string file;
    for (int i = 0; i < orders; ++i, ++note) {
        const std::string order = std::to_string(order_cups());
        for (int row = 1; row <= rows_of_order; ++row)
            file += "A\tB\tC\t" + order + '\t' + std::to_string(5 * row) + "\t20260317\t"
                + std::to_string(note) + "\tSPED\tT-ALT\t1\n";
    }
    const distributor::AgreedGoods goods;
    PartnerJournal journal("");
    return seconds([&] {
        using distributor::Layout;
        distributor::SerialNumbers none;
        const DeliveryFile notes
            = distributor::find_orders(distributor::read_rows(file, Layout::tabs), Layout::tabs, none);
        const DeliveriesTaken taken
            = store_notes(notes.notes, distributor::DistributorCustoms(goods), id("IMAD"), journal);
        need(taken.stored == orders ? 0 : -1, "the notes");
    });
}

static void measure_deliveries(const Scratch& folder, Table& table)
{
    const OpenFirm firm(folder / "delivered.SOLV");
    const Unattended desk;
    need(change_card<DBMG::Stored>(find_record(DBMG::by_code("TAZ")).id,
             [](auto& card) { return card.set(DBMG::alternative_code, "T-ALT"), Result(0); }),
        "the article");
    constexpr int orders = 20;
    int note = 1000;
    Figures once {}, twice {};
    for (std::size_t i = 0; i < once.size(); ++i) {
        once[i] = deliver(orders, note);
        twice[i] = deliver(2 * orders, note);
    }
    table.line("800 delivered rows", twice, "half of them", once, 2.2);
}

void measure_partners(Table& table)
{
    const Toolkit toolkit;  // reports are painted
    const Scratch folder;
    const OwnProgramFolder own_folder {folder.folder};
    for (const char* name : {"ours.SOLV", "plain.SOLV", "delivered.SOLV"})
        std::filesystem::copy_file(resource_file("seeds/counter.SOLV"), folder / name);
    Figures tried {};
    Figures imported {};
    measure_catalogue(folder, tried, imported);
    table.line("4,000 lines of a catalogue", imported, "articles as they are", store_plainly(folder), 5);
    table.line("its trial", tried, "the import", imported, 1);
    measure_deliveries(folder, table);
}

}
