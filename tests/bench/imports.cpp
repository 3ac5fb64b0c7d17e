// Articles from a spreadsheet, next to the same cards stored without the rules of their form; what colleagues
// feel of it; and what the exchange with a branch costs whoever saves a customer.
#include "database/network/service.h"
#include "database/transaction.h"
#include "norvo/cards/open_card.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/files/scratch.h"
#include "tests/sales/clerks.h"

#include <fstream>

namespace bench {

using namespace norvo;

static constexpr int articles = 20'000;  // a fifth for each figure

static std::string code_of(int n)
{
    return 'A' + std::to_string(100'000 + n).substr(1);
}

static void write_articles(const FileSpec& file, int first)
{
    std::ofstream text(file);
    text << "Codice;Descrizione;Unità di misura;IVA;Prezzo;Conto vendite\r";
    for (int n = first; n < first + articles / 5; ++n)
        text << code_of(n) << ";Articolo " << n << ";PZ;22;" << 1 + n % 90 << ",50;40.01.001\r";
}

static Figures import_articles(const Scratch& folder)
{
    const OpenFirm firm(folder / "ours.SOLV");
    const Unattended desk;
    const archinfo* const archive = getnamedarchinfo(DBMG::code);
    Figures figures {};
    for (int n = 0; double& figure : figures) {
        const FileSpec file = folder / "articoli.txt";
        write_articles(file, n);
        n += articles / 5;
        figure = seconds([&] { need(do_import({archive, all_text_fields(*archive)}, file), "the import"); });
    }
    need(has_record(DBMG::by_code(code_of(articles - 1))) ? 0 : -1, "the last article");
    return figures;
}

static Figures store_articles(const Scratch& folder)
{
    constexpr int in_one_commit = 200;
    const OpenFirm firm(folder / "plain.SOLV");
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    Figures figures {};
    for (int n = 0; double& figure : figures)
        figure = seconds([&] {
            for (const int end = n + articles / 5; n < end;) {
                Transaction transaction;
                for (int i = 0; i < in_one_commit; ++i, ++n) {
                    article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
                    need(add_card(article), "an article");
                }
                need(transaction.commit(), "the articles");
            }
        });
    return figures;
}

static Document new_invoice()
{
    Document invoice = new_document("FT", company_record()[TBUT::UTFC]);
    DocumentTrade trade(invoice);
    invoice.head.set(DBDF::party, "C00002");
    need(take_party(trade), "the customer");
    const TradeRow row = trade.insert_row(0);
    scrivo_riga(trade, row, *trade.article("MAC"));
    row.set(&OfRow::quantity, rules::RowQuantity(1));
    scrivo_rigastato(trade, row);
    need(total_document(invoice), "the totals");
    return invoice;
}

// In seconds for one invoice, while articles come in here and while nothing does.
static void compare_colleague(Table& table, const Scratch& folder)
{
    const OpenFirm firm(folder / "plain.SOLV");
    const Unattended desk;
    Clerks colleague(1, new_invoice(), find_record(TBTD::by_code("FT")).id);
    server_record server;
    server.endpoint = {database::this_machine, static_cast<std::uint16_t>(30'000 + ::getpid() % 2'700)};
    const std::string key = folder / "plain.key";
    need(database::configure_service({.port = server.endpoint.port, .capacity = {.clients = 2}}),
        "the service");
    need(ZRTServerStartService(key), "the service");
    need(database::own_fingerprint(server.fingerprint), "its key");
    need(database::is_own_server(server, key) ? 0 : -1, "the server");
    colleague.start(server);
    const auto invoice_during = [&](const std::function<void()>& work) {
        const int before = colleague.confirmed();
        const double time = seconds(work);
        return time / std::max(1, colleague.confirmed() - before);
    };
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    const FileSpec file = folder / "colleghi.txt";
    Figures meanwhile;
    Figures alone;
    for (std::size_t i = 0; i < meanwhile.size(); ++i) {
        write_articles(file, articles + static_cast<int>(i) * articles / 5);
        meanwhile[i] = invoice_during([&] {
            const archinfo& archive = *getnamedarchinfo(DBMG::code);
            need(do_import({&archive, all_text_fields(archive)}, file), "the import");
        });
        alone[i] = invoice_during([] { std::this_thread::sleep_for(std::chrono::milliseconds(500)); });
    }
    need(colleague.stop() ? 0 : -1, "the colleague");
    need(ZRTServerStopService(0), "the end of the service");
    table.line("an invoice during an import", meanwhile, "without one", alone, 3);
}

static void compare_saving(Table& table, const Scratch& folder)
{
    const OpenFirm firm(folder / "ours.SOLV");
    OpenCard card(*getnamedarchinfo(DBCF::code));
    const std::int32_t customer = find_record(DBCF::by_code("C00001")).id;
    const auto save = [&](bool exchanged) {
        if (company_status()[SYST::exports_new_cards] != exchanged) {
            company_status().set(SYST::exports_new_cards, exchanged);
            need(ZRTWrite_Systatus(zrt_udp.status), "the settings");
        }
        static int telephone = 0;
        need(card.show(customer), "the customer");
        need(card.edit(), "the customer");
        card.logic->set(DBCF::CFte, std::to_string(++telephone));
        need(card.check([](std::int32_t) { return true; }), "a check");
        need(card.save(), "a save");
        card.leave();
    };
    table.compare(
        "a customer saved, to be exchanged", [&] { save(true); }, "for this firm alone", [&] { save(false); },
        1.2);
}

void measure_imports(Table& table)
{
    const Scratch folder;
    for (const char* name : {"ours.SOLV", "plain.SOLV"})
        std::filesystem::copy_file(resource_file("seeds/counter.SOLV"), folder / name);
    table.line("4,000 articles imported, to 20,000", import_articles(folder), "stored as they are",
        store_articles(folder), 5);
    compare_saving(table, folder);
    compare_colleague(table, folder);
}

}
