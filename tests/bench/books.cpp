// A large firm works as fast as a small one, and its prints cost what they print.
#include "database/archive.h"
#include "database/company_file.h"
#include "database/engine.h"
#include "database/many_cards.h"
#include "database/record_files.h"
#include "database/records.h"
#include "database/sqlite.h"
#include "database/transaction.h"
#include "kt4/platform/desktop.h"
#include "kt4/printing/destinations.h"
#include "kt4/volumes/container.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/exchange/books/dump.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_session.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/backup_file.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/bench/writes.h"
#include "tests/drive/story.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <spawn.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

namespace bench {

namespace fs = std::filesystem;
using namespace norvo;

static constexpr int march = 3;

// The function picks invoices by number out of the 100,000 of the large firm. One in 1,000 makes
// the 100 of the small firm, and one in 50 makes 2,000.
static const FirmSize large {20'000, 5'000, [](int) { return true; }};
static const FirmSize small {500, 100, [](int invoice) { return invoice % 1'000 == 1; }};
static const FirmSize some {500, 100, [](int invoice) { return invoice % 50 == 0; }};
// These two leave out invoices that the narrow prints of the large firm have to pass over: all but
// the multiples of rare here, all but those of March in the next.
static const FirmSize only_rare {200, 1, [](int invoice) { return invoice % rare == 0; }};
static const FirmSize only_march {
    20'000, 5'000, [](int invoice) { return month_of_invoice(invoice) == march; }};

namespace {

// A person's home folder with one archive, on a real disk.
class Home {
public:
    // The process number keeps two runs apart. The story lays out the folder, in which the archive
    // is found by its ending. With a null size the archive stays as the story left it.
    Home(const std::string& name, const FirmSize* size)
        : folder(fs::temp_directory_path() / ("norvo-bench-" + std::to_string(::getpid()) + '-' + name))
    {
        drive::Story(folder).step("seed counter");
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".SOLV")
                archive = entry.path();
        if (size)
            make_firm(archive, *size);
    }
    // Copies, exports and result files take names that put them beside the archive, inside this
    // folder, so they go with it.
    ~Home() { fs::remove_all(folder); }

    // Covers the way to a window that answers: the start, a look, one key and a look after it. The
    // day and the archive's name are fixed, so that both homes do the same work.
    void start() const
    {
        drive::Session session(folder, {.today = "31/12/2026"}, {"COUNTER"});
        session.look();
        session.key(platform::Key::down);
        session.look();
    }

    const std::string folder;
    std::string archive;
};

// Prints go into a PDF, and one that gives no page fails.
void to_pdf(const std::string& archive, const std::function<void()>& print)
{
    const std::string file = archive + ".pdf";
    // This and the redirection must live until the print has ended: one gathers what the program
    // says, the other sends the pages to the file.
    const Unattended desk;
    const PrintRedirection redirection([&] { return printing::pdf_destination(file, {595, 842}); });
    print();
    // remove answers false when there was no file, so one call clears the way for the next print
    // and proves that this one gave something.
    if (!fs::remove(file))
        throw drive::StepFailed {"a print gave no page: " + (desk.said.empty() ? "" : desk.said.back())};
}

void compare_prints(Table& table, const std::string& what, const Home& ours, const Home& alone,
    const std::function<void()>& print)
{
    // Opening the firm isn't timed, and a first print goes unmeasured, so both homes are compared
    // with their data already read once.
    const auto in = [&](const Home& home) {
        const OpenFirm firm(home.archive);
        const auto to_file = [&] { to_pdf(home.archive, print); };
        to_file();
        return seconds(to_file);
    };
    table.take_turns(
        what, [&] { return in(ours); }, "where there is no more", [&] { return in(alone); }, 1.5);
}

void print_march_of_sales()
{
    const auto books = vat_registers();
    REGV::Options wanted;
    // find gives an offset from 0 and place counts from 1, so V1 at the front of the books makes
    // place 1.
    wanted.place = 1 + static_cast<int>(std::ranges::find(books, "V1", [](const VatRegister& book) {
        return book[TBRV::RVCD];
    }) - books.begin());
    wanted.period = {Kt2ToDate(2026, march, 1), Kt2ToDate(2026, march, 31)};
    need(list_regiva(wanted), "the register");
}

void measure_reading(Table& table, const Home& home)
{
    const Home rare_home("rare", &only_rare);
    compare_prints(table, "trial balance", home, rare_home, [] { list_bilver({}); });
    compare_prints(table, "a customer's ledger card", home, rare_home, [] {
        list_partitari({.accounts = {rare_customer, rare_customer}});
    });
    compare_prints(table, "an article's stock card", home, rare_home, [] {
        need(StockCardPanel().run({.articles = {rare_article, rare_article}}), "the card");
    });
    // The March home is a temporary. It lives until compare_prints has returned, and its folder is
    // gone before the stock is verified.
    compare_prints(table, "a month's VAT register", home, Home("march", &only_march), print_march_of_sales);

    // A stock that differs fails the whole run, so a fast but wrong verification can't pass.
    const auto verify = [&] {
        const OpenFirm firm(home.archive);
        return seconds([] {
            if (verifica_giacenze({}) != 0)
                throw drive::StepFailed {"the stock differs from its movements"};
        });
    };
    // An archive's records lie from its number shifted by 48 bits up to the next number shifted
    // likewise, so each range fetches one archive. The connection and the statement are made
    // before the clock starts.
    const auto select = [&] {
        const database::Connection bare = bare_connection(home.archive);
        database::Statement all(bare.get(),
            "SELECT data FROM record WHERE place BETWEEN 21 << 48 AND 22 << 48 "
            "OR place BETWEEN 47 << 48 AND 48 << 48 "
            "UNION ALL SELECT data FROM area WHERE place BETWEEN 21 << 48 AND 22 << 48");
        return seconds([&] {
            for (database::Run run = all.run(); run.next();)
                keep(run.bytes(0));
        });
    };
    table.take_turns("stock verification", verify, "bare SELECT", select, 5);
}

// Each works out anew what all payments of the invoice have made due.
void measure_payments(Table& table, const Home& home)
{
    const OpenFirm open(home.archive);
    const DayNumber day = Kt2ToDate(2026, 12, 31);
    // Pays 10 on the item that day and document name together, so R300 and R3 collect their
    // payments apart.
    const auto pay = [&](const std::string& document) {
        JournalEntry money = new_entry(DBPN::general, "INC", day);
        money.rows = {{"14.01.001", rare_customer, database::item_reference(day, document), 10, 10, {}}};
        need(write_entry(money), "the payment");
    };
    const auto invoice_paid = [&](int times) {
        const std::string document = "R" + std::to_string(times);
        JournalEntry invoice = new_entry(DBPN::invoice, "FVC", day);
        invoice.head.set(DBPN::document, document);
        invoice.party = rare_customer;
        // Taxable 10,000 and VAT 2,200 make 12,200 due. 300 payments of 10 come to 3,000, so the
        // item stays open while more are timed.
        invoice.vat_rows = {{.account = "40.01.001", .taxable = 10'000, .vat_code = "22", .vat = 2'200}};
        need(write_entry(invoice), "the invoice");
        for (int i = 0; i < times; ++i)
            pay(document);
        return document;
    };
    const std::string often = invoice_paid(300), rarely = invoice_paid(3);
    // Each turn adds four payments of its own, so the short history grows too: 3, then 7, then 11.
    // seconds() answers for one of the four.
    table.take_turns(
        "an invoice's payment behind 300", [&] { return seconds([&] { pay(often); }, 4); }, "behind 3",
        [&] { return seconds([&] { pay(rarely); }, 4); }, 8);
}

// The log of writes is folded in before each, as the program does while nobody waits.
void measure_writing(Table& table, const Home& home, const Home& small_home)
{
    constexpr int invoices = 40;
    const std::string copy = home.archive + ".bare";
    // The copy is taken before the first invoice is written, so that the noted writes can be
    // repeated on the state in which they were made.
    fs::copy_file(home.archive, copy);
    ::sync();
    // Holds one set of writes for each of the five turns, with 40 invoices in a set. seconds()
    // serves as the loop that saves them, and its answer is dropped.
    std::array<std::vector<Writes>, std::tuple_size_v<Figures>> noted;
    for (auto& writes : noted)
        writes = writes_of(home.archive, [] { seconds([] { save_and_confirm_invoice(large); }, invoices); });
    const database::Connection bare = bare_connection(copy);
    // The log is folded in before the clock starts. write_bare stores a whole set of 40 invoices
    // at once, hence the division to get the time of one.
    const auto store = [&](const std::vector<Writes>& writes) {
        database::execute(bare.get(), "PRAGMA wal_checkpoint");
        return seconds([&] { write_bare(bare.get(), writes); }) / invoices;
    };
    const auto invoice_in = [](const Home& firm, const FirmSize& size) {
        const OpenFirm open(firm.archive);
        save_and_confirm_invoice(size);  // reads what all invoices need
        database::tidy_up();
        return seconds([&] { save_and_confirm_invoice(size); }, invoices);
    };
    std::vector<double> ours, stored;
    table.take_turns(
        "an invoice among 100,000",
        [&] {
            // stored.size() is the number of turns so far: turn 0 repeats set 0, and a sixth turn
            // would begin with set 0 again. The bare store and the real invoice share a turn, so a
            // busy spell of the machine is likely to strike both.
            stored.push_back(store(noted[stored.size() % noted.size()]));
            return ours.emplace_back(invoice_in(home, large));
        },
        "among 100", [&] { return invoice_in(small_home, small); }, 1.3);
    // Both lists were filled during the turns above, so this line only sets them against each
    // other.
    table.line("the same", ours, "bare SQLite", stored, 3);
}

// The rows in front aren't timed. Ten more are, and the answer is the mean of one, so behind 4 the
// document grows to 14 rows and behind 400 to 410. The program is then killed without the document
// being closed.
double row_typed_behind(const Home& home, int rows)
{
    drive::Story story(home.folder);
    for (const char* step : {"today 31/12/2026", "start again COUNTER",
             "choose Vendite > Documenti di vendita", "keys Ctrl+N", "type C00002", "keys Return"})
        story.step(step);
    story.step("type-rows " + std::to_string(rows) + ": TAZ | 2");
    const double figure = seconds([&] { story.step("type-rows 1: ZUC | 3"); }, 10);
    story.step("kill");
    return figure;
}

// The packed backup beside the plain one, which is a whole archive too.
void measure_backup(Table& table, const Home& home)
{
    const OpenFirm firm(home.archive);
    const std::string plain = home.archive + ".copy";
    const std::string packed = home.archive + backup_ending;
    // Serves on both sides: alone it's the yardstick, and before write_backup it's the first half
    // of a backup. The limit of 1.3 thus leaves the packing 30 % of the copying time.
    const auto copy = [&] { need(database::back_up(plain, {}), "the copy"); };
    table.compare(
        "a backup",
        [&] {
            copy();
            need(write_backup(plain, packed, "COUNTER.SOLV", 1), "the backup");
        },
        "the same, not packed", copy, 1.3);
    const auto kilobytes
        = [](const std::string& file) { return static_cast<long>(fs::file_size(file) / 1024); };
    // memory() takes plain numbers of kB, and here they are file sizes: the packed backup may have
    // a quarter of the archive's.
    table.memory("its size", kilobytes(packed), "the archive's", kilobytes(home.archive), 0.25);
}

// Into record files and into a container with all its keys.
void measure_record_files(Table& table, const Home& home)
{
    const std::string folder = home.archive + "_exp";
    const std::string volume = home.archive + ".NORV";
    const std::string plain = home.archive + ".plain";
    ignore(XJStart(), "it can't fail");
    table.compare(
        "exploded, imploded",
        [&] {
            fs::remove_all(folder);
            fs::create_directory(folder);
            database::Move move;
            need(database::take_apart(home.archive, folder, move), "the exploding");
            need(database::put_together(folder, volume, VolumeKind::container, move), "the imploding");
        },
        "rows and keys in SQLite",
        [&] {
            // The file of the turn before has to go, as CREATE TABLE would fail on tables that are
            // there already.
            fs::remove(plain);
            const auto file = database::connect(plain, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
            database::execute(file.get(), ("ATTACH '" + home.archive + "' AS old").c_str());
            // Keys are read in the order of their records, not in that of the tree that takes
            // them. SQLite has to sort them in, as it would for records that arrive one after
            // another.
            database::execute(file.get(),
                "BEGIN; CREATE TABLE record (place INTEGER PRIMARY KEY, data BLOB);"
                "CREATE TABLE entry (part INTEGER, key BLOB, id INTEGER, PRIMARY KEY (part, key, id)) "
                "WITHOUT ROWID;"
                "INSERT INTO record SELECT place, data FROM old.record;"
                "INSERT INTO entry SELECT part, key, id FROM old.entry ORDER BY id; COMMIT");
        },
        3);
}

void export_books()
{
    const Unattended desk;
    need(dump_data_in_json(books::Export::Lots::ours, DatedBy::day), "the export");
}

// The export isn't told a folder, so its folder is recognised beside the archive by the index
// inside it.
std::string folder_of_export(const Home& home)
{
    for (const auto& entry : fs::directory_iterator(fs::path(home.archive).parent_path()))
        if (entry.is_directory() && fs::exists(entry.path() / "tables.map"))
            return entry.path();
    throw drive::StepFailed {"the export left no index"};
}

// Beside reading all records, and writing files of the same sizes.
void measure_export(Table& table, const Home& home)
{
    const auto ours = [&] {
        const OpenFirm firm(home.archive);
        return seconds(export_books);
    };
    // This export isn't timed. It leaves the folder whose file sizes the yardstick needs.
    ours();
    const std::string folder = folder_of_export(home), beside = folder + ".plain";
    fs::create_directory(beside);
    // As many bytes in as many files, prepared in memory beforehand, so that the yardstick spends
    // its time on reading records and writing files.
    std::vector<std::string> contents;
    for (const auto& entry : fs::directory_iterator(folder))
        contents.emplace_back(entry.file_size(), 'x');
    const auto plain = [&] {
        const database::Connection bare = bare_connection(home.archive);
        database::Statement all(bare.get(), "SELECT data FROM record UNION ALL SELECT data FROM area");
        return seconds([&] {
            for (database::Run run = all.run(); run.next();)
                keep(run.bytes(0));
            for (std::size_t i = 0; i < contents.size(); ++i)
                std::ofstream(beside + '/' + std::to_string(i)) << contents[i];
        });
    };
    table.take_turns("all books as JSON", ours, "bare SQLite and files", plain, 5);
    fs::remove_all(folder);
    fs::remove_all(beside);
}

// Runs this same program again through /proc/self/exe, so the peak holds none of the memory that
// measuring took here. The conditions must keep their order: without a child there is nothing to
// wait for, and after a failed one the .peak of an earlier run might still be read.
long peak_of(const char* work, const std::string& archive)
{
    const std::string peak = archive + ".peak";
    const char* const arguments[] = {"bench", work, archive.c_str(), nullptr};
    pid_t child = 0;
    int status = -1;
    long kilobytes = 0;
    if (::posix_spawn(
            &child, "/proc/self/exe", nullptr, nullptr, const_cast<char* const*>(arguments), environ)
            != 0
        || ::waitpid(child, &status, 0) != child || status != 0 || !(std::ifstream(peak) >> kilobytes))
        throw drive::StepFailed {std::string(work) + " gave no peak"};
    return kilobytes;
}

// ---- The year is closed

template <class Of> void remove_all(const KeyValue<Of>& key)
{
    // The ids are gathered before anything is deleted, because deleting changes the key that scan
    // walks along.
    std::vector<std::int32_t> cards;
    for (const auto& card : scan(key))
        cards.push_back(card.id);
    need(ZRTKillArchives(Of::code, cards), "the cards");
}

// As its closing finds it: documents and movements are gone, and its books are printed.
void print_all_books(const std::string& archive)
{
    const OpenFirm firm(archive);
    const Unattended desk;
    // Deletions, unlinked items and status belong to one transaction. Its commit comes before the
    // new year is begun, which has to find the books as they are after printing.
    Transaction transaction;
    remove_all(DBDF::by_internal_number());
    remove_all(DBMV::by_number());
    need(unlink_open_items({1, company_record()[TBUT::UTFC]}), "the open items");
    company_status().set(SYST::journal_printed_to, company_record()[TBUT::UTFC]).set(SYST::vat_year, 2027);
    need(ZRTWrite_Systatus(zrt_udp.status), "the status");
    need(transaction.commit(), "the books");
    // close_year calls this procedure too, and what it does depends on the books it finds. Here it
    // begins the new year; called later on the result, it closes the old one.
    need(partenza_chiusura_esercizio(), "the new year");
}

// Row after row, as the program has to.
double remove_bare(const std::string& archive)
{
    const database::Connection bare = bare_connection(archive);
    database::Statement all_places(bare.get(), "SELECT place FROM record WHERE place BETWEEN ? AND ?");
    database::Statement all_keys(bare.get(), "SELECT part, key, id FROM entry WHERE part BETWEEN ? AND ?");
    // Places and keys are gathered before the clock starts, so that the yardstick times deleting
    // alone. Key bytes are copied into strings, as those that SQLite hands out are good only until
    // the statement's next step.
    std::vector<std::int64_t> places;
    std::vector<std::tuple<std::int64_t, std::string, std::int64_t>> keys;
    for (const Code code : {DBPN::code, DBRN::code}) {
        // The same archive number leads to both tables: shifted by 48 bits it begins the places of
        // the records, shifted by archive_shift the parts of the keys.
        const std::int64_t number = database::find_archive(code)->number;
        for (database::Run run = all_places.run(number << 48, (number + 1) << 48); run.next();)
            places.push_back(run.number(0));
        for (database::Run run
             = all_keys.run(number << database::archive_shift, (number + 1) << database::archive_shift);
             run.next();) {
            const ConstBytes key = run.bytes(1);
            keys.emplace_back(run.number(0),
                std::string(reinterpret_cast<const char*>(key.data()), key.size()), run.number(2));
        }
    }
    // With fewer records than invoices, or fewer keys than records, the yardstick would delete too
    // little and the comparison would mean nothing.
    if (places.size() < invoices_of_large_firm || keys.size() < places.size())
        throw drive::StepFailed {"the year's entries weren't found"};
    // One transaction holds all deletions, so the figure contains a single commit and not one for
    // each row.
    return seconds([&] {
        database::Statement remove(bare.get(), "DELETE FROM record WHERE place = ?");
        database::Statement remove_key(bare.get(), "DELETE FROM entry WHERE part = ? AND key = ? AND id = ?");
        database::execute(bare.get(), "BEGIN IMMEDIATE");
        for (const std::int64_t place : places)
            remove(place);
        for (const auto& [part, key, id] : keys)
            remove_key(part, key_bytes(key), id);
        database::execute(bare.get(), "COMMIT");
    });
}

void measure_closing(Table& table, const Home& home, const Home& small_home)
{
    const std::string archive = home.archive + ".year";
    const std::string small_archive = small_home.archive + ".year";
    const std::string bare = home.archive + ".bare-year";
    const std::string before = home.archive + ".open-year";
    fs::copy_file(home.archive, before);
    fs::copy_file(small_home.archive, small_archive);
    // Both archives are prepared while today is still the end of 2026. The date moves on to 2027
    // after that.
    print_all_books(before);
    print_all_books(small_archive);
    platform::set_today(std::chrono::year(2027) / 12 / 31);
    long peak = 0;
    table.compare_programs([&]() -> std::vector<Comparison> {
        // A closing uses up the year it closes, so a repeated measurement needs both copies laid
        // anew from the prepared archive.
        for (const std::string& copy : {archive, bare})
            fs::copy_file(before, copy, fs::copy_options::overwrite_existing);
        // The child leaves its time in .seconds beside the archive. peak keeps the value of the
        // last measurement, which the memory line below reports.
        peak = peak_of("--close-year", archive);
        double closing = 0;
        std::ifstream(archive + ".seconds") >> closing;
        // One closing gives one figure. It fills all five places and so becomes the median by
        // itself.
        Figures ours, plain;
        ours.fill(closing);
        plain.fill(remove_bare(bare));
        return {{"a year is closed", ours, "bare SQLite", plain, 5}};
    });
    table.memory("its memory", peak, "a small firm's", peak_of("--close-year", small_archive), 1.5);
    // The closed archive is the one that the last measurement left, while before still holds the
    // old year. A first invoice outside the clock reads what the next 100 use.
    const auto invoices_in = [](const std::string& firm_file) {
        ::sync();  // else the disk still writes what came before
        const OpenFirm firm(firm_file);
        save_and_confirm_invoice(large);
        return seconds([] { save_and_confirm_invoice(large); }, 100);
    };
    table.take_turns(
        "an invoice after it", [&] { return invoices_in(archive); }, "before it",
        [&] { return invoices_in(before); }, 1.1);
}

// The copy is the backup's to measure.
void close_year(const std::string& archive)
{
    ::setenv("XDG_DATA_HOME", (archive + ".home").c_str(), 1);
    const Unattended desk;
    const double copy = seconds([&] { need(database::back_up(archive + ".copy", {}), "the copy"); });
    fs::remove(archive + ".copy");
    const double whole = seconds([] { need(partenza_chiusura_esercizio(), "the closing"); });
    fs::remove_all(archive + ".home");
    std::ofstream(archive + ".seconds") << whole - copy;
}

}

// It leaves its peak beside the archive: what wait4 tells of a child begins with that of its parent.
int work_alone(std::string_view work, const std::string& archive)
{
    // Made first, so that it outlives the firm and the print that paints with it.
    const Toolkit toolkit;
    if (work == "--make-firm") {
        platform::set_today(std::chrono::year(2026) / 12 / 31);
        make_firm(archive, some);
        return 0;
    }
    const OpenFirm firm(archive);
    // A word other than the two named here prints the journal book of 2026.
    if (work == "--export")
        export_books();
    else if (work == "--close-year")
        close_year(archive);
    else
        to_pdf(archive, [] {
            need(list_giorcont({.period = {Kt2ToDate(2026, 1, 1), Kt2ToDate(2026, 12, 31)}}), "the book");
        });
    std::ifstream status("/proc/self/status");
    // In a line such as "VmHWM: 51234 kB" the word behind the label is the peak in kB, which
    // peak_of reads back as a number. The firm is still open at this point.
    for (std::string word; status >> word;)
        if (word == "VmHWM:" && status >> word)
            std::ofstream(archive + ".peak") << word;
    return 0;
}

void measure_books(Table& table)
{
    // Set before the homes are made, so that filling the books and the work on them share one day.
    platform::set_today(std::chrono::year(2026) / 12 / 31);
    const Home home("large", &large);
    const Home empty("empty", nullptr);
    table.compare(
        "a large firm answers a key", [&] { home.start(); }, "an empty one", [&] { empty.start(); }, 1.2);
    table.take_turns(
        "a row typed behind 400", [&] { return row_typed_behind(home, 400); }, "behind 4",
        [&] { return row_typed_behind(home, 4); }, 2);

    const Home small_home("small", &small);
    // The large firm's book may take half as much memory again as one of 100 invoices, so the
    // memory can't grow in step with the pages.
    table.memory("the year's journal book", peak_of("--journal-book", home.archive), "one of 10 pages",
        peak_of("--journal-book", small_home.archive), 1.5);
    table.memory("all books as JSON", peak_of("--export", home.archive), "among 100",
        peak_of("--export", small_home.archive), 1.5);

    const Toolkit toolkit;
    // Reading comes first, as measure_writing leaves its invoices in the large firm. The payments
    // go into the empty one, and the closing works on copies.
    measure_reading(table, home);
    measure_export(table, home);
    measure_writing(table, home, small_home);
    measure_payments(table, empty);
    measure_backup(table, home);
    measure_record_files(table, home);
    measure_closing(table, home, small_home);
}

}
