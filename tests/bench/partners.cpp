// A supplier's catalogue, half of it new, next to the same articles stored one by one, and next to its trial.
// The rows that a distributor has delivered, next to half as many. What a colleague waits for meanwhile, and
// the files that partners read.
#include "database/archive.h"
#include "database/engine.h"
#include "database/network/service.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/printing/destinations.h"
#include "norvo/exchange/electronic_invoice.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/partners/deliveries/customer_notes.h"
#include "norvo/partners/deliveries/operator_lists.h"
#include "norvo/partners/edi/invoice_file.h"
#include "norvo/prints/print_session.h"
#include "norvo/session/company_records.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBMG.h"
#include "records/TBCT.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/bench/writes.h"
#include "tests/files/scratch.h"
#include "tests/partners/own_folder.h"
#include "tests/partners/suppliers_files.h"
#include "tests/sales/clerks.h"

#include <fstream>

namespace bench {

using namespace norvo;

// Figure i takes the 4,000 codes from i * 4,000 on, so no figure meets the articles of another.
// The table's labels repeat these numbers.
static constexpr int lines = 20'000;  // a fifth for each figure
// Has to divide the 4,000 of a figure, since the inner loop of store_plainly doesn't look for the
// end.
static constexpr int in_one_commit = 200;

static std::string code_of(int n)
{
    // Pads with zeros, 7 giving K00007, for n up to 99,999. The catalogue, the plain articles and
    // the rows of the EDI invoice all use these codes.
    return 'K' + std::to_string(100'000 + n).substr(1);
}

// Every other article is there already.
static void store_half(int first)
{
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    Transaction transaction;
    // Steps by two, so 2,000 of the 4,000 are stored: K00000, K00002 and so on. They are committed
    // before the timed work starts.
    for (int n = first; n < first + lines / 5; n += 2) {
        article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
        need(add_card(article), "an article");
    }
    need(transaction.commit(), "the articles");
}

static std::string catalogue_from(int first)
{
    // The head line comes first, then 4,000 lines of fixed width, in which a number gives the
    // column where its text starts. The producer codes repeat after 40, so most lines name one
    // that an earlier line had.
    std::string text = "QVGT\r\n";
    for (int n = first; n < first + lines / 5; ++n)
        text += fixed_line(585,
            {{1, code_of(n)}, {26, code_of(n)}, {51, "0007"}, {55, "Ceramiche"},
                {105, 'C' + std::to_string(n % 40)}, {108, "Categoria"}, {133, "Articolo " + code_of(n)},
                {488, "100,50"}, {514, "10"}});
    return text;
}

// Fills both arrays from one firm: for each fifth half the articles are stored, then the catalogue
// is tried and imported. The firm keeps all 20,000 articles, and measure_articles relies on that.
static void measure_catalogue(const Scratch& folder, Figures& tried, Figures& imported)
{
    const OpenFirm firm(folder / "ours.SOLV");
    const Unattended desk;
    // Takes the pages of the reports and drops them, so that nothing is printed. It has to live as
    // long as the imports run.
    const PrintRedirection unread(
        [] { return printing::page_destination([](platform::Page&&) { return Result(0); }); });
    LinkSettings settings = fill_default_datixqvl();
    settings.set(LinkSettings::category_group, "10");
    settings.set_digit(LinkSettings::creates_producers, '1');
    need(keep_link_settings(settings), "the settings");
    Record<TBCT::Stored> group;
    // The settings above name category 10, so the firm must have it before the first catalogue is
    // read.
    need(add_card(group.set(TBCT::CTCD, "10").set(TBCT::CTDE, "Cucina").set(TBCT::CTRI, "30")), "a category");
    const FileSpec file = folder / "listino.txt";
    for (std::size_t i = 0; i < imported.size(); ++i) {
        const int first = static_cast<int>(i) * lines / 5;
        store_half(first);
        // Binary, so that the line ends stay as they were made. The stream is a temporary and
        // closes with this statement, so the file is complete when the import opens it.
        std::ofstream(file, std::ios::binary) << catalogue_from(first);
        const auto run = [&](CatalogueRun how) {
            return seconds([&] { need(import_quarvel(file, how, catalogue::of_service), "the catalogue"); });
        };
        // The trial goes first: after the import none of these articles would be new, and it would
        // have less to do.
        tried[i] = run(CatalogueRun::trial);
        imported[i] = run(CatalogueRun::printed);
    }
    // The last code of the last fifth shows that the figures together covered all the lines.
    need(has_record(DBMG::by_code(code_of(lines - 1))) ? 0 : -1, "the last article");
}

// The yardstick does the same share of new and changed articles in a firm of its own, as the
// catalogue's firm already has these codes.
static Figures store_plainly(const Scratch& folder)
{
    const OpenFirm firm(folder / "plain.SOLV");
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    Figures figures {};
    // n isn't reset between figures but runs on from 0 to 20,000, with a fifth for each.
    for (int n = 0; double& figure : figures) {
        store_half(n);
        figure = seconds([&] {
            // The end is fixed when the loop starts, since n moves on inside: 4,000 articles make
            // 20 commits.
            for (const int end = n + lines / 5; n < end;) {
                Transaction transaction;
                for (int i = 0; i < in_one_commit; ++i, ++n) {
                    // Each code is looked up first, as an import must do too. Even numbers are
                    // found and changed, odd ones are added.
                    const auto stored = find_record(DBMG::by_code(code_of(n)));
                    article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
                    // The comma drops what set returns and answers 0, which stands for success
                    // here.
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

// Makes a new order from order 1 of the seed, with its first row repeated twenty times at quantity
// 1, and answers the number it was stored under. deliver writes that number into its file.
static std::int32_t order_cups()
{
    OrderOf<Selling> order;
    need(read_card(1, order), "the order of the seed");
    Record<DBRO::Stored> row = order.rows.front();
    row.set(DBRO::quantity, rules::RowQuantity(1));
    order.rows.assign(rows_of_order, row);
    // With the number at 0 the order is added as another one, and order 1 stays a pattern for the
    // next call.
    order.head.set(DBOR::internal_number, 0).set(DBOR::evasion_type, "DT");
    return add_card(order).code;
}

// Stores the orders and builds the file untimed, then times reading the rows, finding their orders
// and storing the notes. note belongs to the caller and goes on counting, so no later call repeats
// a note's number.
static double deliver(int orders, int& note)
{
    std::string file;
    for (int i = 0; i < orders; ++i, ++note) {
        const std::string order = std::to_string(order_cups());
        // One line for each row of the order, all with the same note number: 20 orders make 400
        // lines and 20 notes.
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
        // Each order has its own note, so as many notes as orders must have been stored. Rows that
        // were passed over would make the figure too good.
        need(taken.stored == orders ? 0 : -1, "the notes");
    });
}

static void measure_deliveries(const Scratch& folder, Table& table)
{
    const OpenFirm firm(folder / "delivered.SOLV");
    const Unattended desk;
    // The delivered rows name the article by T-ALT, so TAZ has to carry that code before the first
    // file is read.
    need(change_card<DBMG::Stored>(find_record(DBMG::by_code("TAZ")).id,
             [](auto& card) { return card.set(DBMG::alternative_code, "T-ALT"), Result(0); }),
        "the article");
    constexpr int orders = 20;
    // Shared by both sides of the comparison, so that their notes don't collide in the one firm.
    int note = 1000;
    // Twice the rows may take 2.2 times as long. Work that grew with the square of the rows would
    // come to about 4 and fail.
    table.take_turns(
        "800 delivered rows", [&] { return deliver(2 * orders, note); }, "half of them",
        [&] { return deliver(orders, note); }, 2.2);
}

// ---- A colleague at work

static Document invoice_of(int rows, const std::function<std::string(int)>& article)
{
    // Builds an invoice in memory, with n counting the rows from 0 and article giving the code for
    // each. The caller decides whether to store it.
    Document invoice = new_document("FT", company_record()[TBUT::UTFC]);
    DocumentTrade trade(invoice);
    invoice.head.set(DBDF::party, rare_customer);
    need(take_party(trade), "a customer");
    for (int n = 0; n < rows; ++n) {
        const TradeRow row = trade.insert_row(trade.row_count());
        // The row is filled from its article first, then gets its quantity, and is worked out
        // after that. The article must exist, as the answer is dereferenced at once.
        scrivo_riga(trade, row, *trade.article(article(n)));
        row.set(&OfRow::quantity, 1);
        scrivo_rigastato(trade, row);
    }
    // Comes after the last row, as the total has to cover them all.
    need(total_document(invoice), "a total");
    return invoice;
}

// As a spreadsheet has them; all are new.
static std::string articles_from(int first)
{
    std::string text = "Codice;Descrizione;Unità di misura;IVA;Prezzo\r";
    // The extra letter gives codes such as AK00007, which the catalogue's K00007 can't have taken,
    // so the rows stay new although both imports fill one firm.
    for (int n = first; n < first + lines / 5; ++n)
        text += 'A' + code_of(n) + ";Articolo;PZ;22;12,50\r";
    return text;
}

// He is a copy of this process, made before it has a window.
static void measure_colleague(const Scratch& folder, Table& table)
{
    const OpenFirm firm(folder / "shared.SOLV");
    // Made before the Toolkit, and with the invoice he is to confirm again and again. He begins
    // once the service runs and he is told where it is.
    Clerks colleague(1, invoice_of(1, [](int) { return rare_article; }));
    const Toolkit toolkit;
    const Unattended desk;
    const PrintRedirection unread(
        [] { return printing::page_destination([](platform::Page&&) { return Result(0); }); });
    const std::string key = folder / "key";
    server_record server;
    server.endpoint = {database::this_machine, static_cast<std::uint16_t>(30'000 + ::getpid() % 2'700)};
    // Settings, start, fingerprint and key check have to follow in this order, and the colleague
    // is let in after the last of them.
    need(database::configure_service({.port = server.endpoint.port, .capacity = {.clients = 2}}),
        "the service");
    need(ZRTServerStartService(key), "the service");
    need(database::own_fingerprint(server.fingerprint), "the service's name");
    need(database::is_own_server(server, key) ? 0 : -1, "the service's key");
    colleague.start(server);
    // Divides the time the other work took by the invoices confirmed meanwhile: 50 in two seconds
    // are 40 ms each. If there were none, the whole time counts as one invoice, so a colleague who
    // is shut out shows up as a high figure.
    const auto for_an_invoice = [&](const std::function<void()>& meanwhile) {
        const int before = colleague.confirmed();
        const double passed = seconds(meanwhile);
        return passed / std::max(1, colleague.confirmed() - before);
    };
    const auto nothing = [] { std::this_thread::sleep_for(std::chrono::seconds(1)); };
    // A first second untimed, until the colleague is connected and working.
    nothing();
    Figures alone {}, beside {}, importing {};
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    // The quiet second is measured anew beside each pair of imports, so that all three series see
    // the same growing firm and the same state of the machine.
    for (std::size_t i = 0; i < alone.size(); ++i) {
        alone[i] = for_an_invoice(nothing);
        const FileSpec file = folder / "listino.txt";
        std::ofstream(file, std::ios::binary) << catalogue_from(static_cast<int>(i) * lines / 5);
        beside[i] = for_an_invoice([&] {
            need(import_quarvel(file, CatalogueRun::printed, catalogue::of_service), "the catalogue");
        });
        // Takes the place of the catalogue under the same name, which that import has finished
        // reading.
        std::ofstream(file, std::ios::binary) << articles_from(static_cast<int>(i) * lines / 5);
        importing[i] = for_an_invoice([&] {
            need(do_import({articles, all_text_fields(*articles)}, file), "the articles");
        });
    }
    // He stops before the service does, or his last invoice would fail for want of a server.
    need(colleague.stop() ? 0 : -1, "the colleague");
    need(ZRTServerStopService(0), "the service");
    // An invoice may wait up to three times as long as without the import.
    table.line("an invoice beside a catalogue", beside, "without it", alone, 3);
    table.line("an invoice beside an import", importing, "without it", alone, 3);
}

// ---- Files that partners read

static void measure_articles(const Scratch& folder, Table& table)
{
    // Works because measure_catalogue ran before and closed this firm again.
    const std::string archive = folder / "ours.SOLV";  // with the articles of the catalogue
    SentFile sent;
    Figures ours {};
    {
        // The block closes the firm before the bare connection opens the same file.
        const OpenFirm firm(archive);
        const Unattended desk;
        ours = figures_of([&] { need(zqx_esportazione_dbmg(sent), "the operator's articles"); });
    }
    // As many bytes as the export wrote, so that the yardstick writes a file of the same size.
    const std::string content(std::filesystem::file_size(sent.path), 'x');
    const database::Connection bare = bare_connection(archive);
    // The archive's number forms the upper part of a record's place, above the lowest 48 bits.
    // With number 3 the range goes from 3 << 48 to 4 << 48.
    const std::int64_t articles = database::find_archive(DBMG::code)->number;
    const Figures plain = figures_of([&] {
        database::Statement all(bare.get(), "SELECT data FROM record WHERE place BETWEEN ? AND ?");
        // Reads the stored bytes without making records of them, which is the least that any
        // export has to do.
        for (database::Run run = all.run(articles << 48, (articles + 1) << 48); run.next();)
            keep(run.bytes(0));
        std::ofstream(folder / "plain.txt") << content;
    });
    table.line("20,000 articles to the operator", ours, "bare SELECT and a file", plain, 4);
}

static void measure_invoice(const Scratch& folder, Table& table)
{
    constexpr int rows = 400;
    const OpenFirm firm(folder / "delivered.SOLV");
    const Unattended desk;
    Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
    // Spans the articles, the customer and the invoice. All are committed before the timing
    // starts.
    Transaction transaction;
    for (int n = 0; n < rows; ++n) {
        article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
        // Counting up from a number of 13 digits gives each article a barcode of its own.
        need(add_card(article.set(DBMG::barcode, std::to_string(8'001'234'500'000 + n))), "an article");
    }
    // The customer is completed before invoice_of takes him into the invoice.
    need(change_card<DBCF::Stored>(find_record(DBCF::by_code(rare_customer)).id,
             [](auto& card) {
                 card.set(DBCF::CFuu, "UF7K2Q")
                     .set(DBCF::CFRI, "8098765000013")
                     .set(DBCF::CFR3, "8098765000020");
                 card.set(DBCF::CFin, "Via Emilia 12")
                     .set(DBCF::CFcp, "42121")
                     .set(DBCF::CFlo, "Reggio Emilia");
                 return Result(0);
             }),
        "the customer");
    // code_of itself is handed over, so row n has article n and the 400 rows name 400 different
    // articles.
    Document invoice = invoice_of(rows, code_of);
    const Result added = add_card(invoice);
    need(added, "the invoice");
    need(transaction.commit(), "the invoice");
    // Both sides start from the invoice's number in the same firm. The export gets nothing else,
    // so the yardstick has to read the document within its own timing.
    table.compare(
        "an EDI invoice of 400 rows",
        [&] {
            SentFile sent;
            need(export_documento_fiscale(added.code, sent), "the EDI invoice");
        },
        "its electronic form",
        [&] {
            Document document;
            need(read_card(added.code, document), "the invoice");
            SentInvoice sent;
            need(write_electronic_invoice(document, sent), "the electronic invoice");
        },
        2);
}

// The order of the steps matters: the colleague comes before the lasting Toolkit, the catalogue
// before the articles that are exported from its firm, and the deliveries before the invoice in
// the firm they share.
void measure_partners(Table& table)
{
    // A fixed day at the end of 2026 makes the documents independent of when the bench runs.
    install_clock([] { return DateRecord {.year = 2026, .month = 12, .day = 31, .hour = 12}; });
    const Scratch folder;
    const OwnProgramFolder own_folder {folder.folder};
    // Written when the own folder is in place, and before any firm is opened.
    std::ofstream(firm_settings_file()) << "edi.mittente = 8012345000017\nedi.accompagnatorie = FT\n"
                                           "logistico.depositante = DEPOS\n";
    // A firm for each purpose, so that what one measure stores doesn't weigh on the others.
    for (const char* name : {"ours.SOLV", "plain.SOLV", "delivered.SOLV", "shared.SOLV"})
        std::filesystem::copy_file(resource_file("seeds/counter.SOLV"), folder / name);
    measure_colleague(folder, table);
    // measure_colleague has ended its own Toolkit by now, so there are never two at once.
    const Toolkit toolkit;  // reports are painted
    Figures tried {};
    Figures imported {};
    measure_catalogue(folder, tried, imported);
    table.line("4,000 lines of a catalogue", imported, "articles as they are", store_plainly(folder), 5);
    // A trial may take no longer than the import itself.
    table.line("its trial", tried, "the import", imported, 1);
    measure_deliveries(folder, table);
    measure_articles(folder, table);
    measure_invoice(folder, table);
}

}
