// Articles from a spreadsheet, next to the same cards stored without the rules of their form.
#include "database/transaction.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBMG.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/files/scratch.h"

#include <fstream>

namespace bench {

using namespace norvo;

// Must stay a multiple of the 200 cards of a commit, since the inner loop of store_articles
// doesn't look at this bound, and must agree with the 4,000 in the table's label.
static constexpr int at_once = 4'000;

static std::string code_of(int n)
{
    // Adding 100,000 and dropping the first digit pads with zeros: 7 becomes 100007, then A00007.
    // It holds for n from 0 to 99,999.
    return 'A' + std::to_string(100'000 + n).substr(1);
}

// A firm without them, each time: what an archive has grown by would count, too.
static FileSpec new_firm(const Scratch& folder)
{
    const FileSpec firm = folder / "articles.SOLV";
    // Both kinds of turn use the same path in one folder, so from the second turn on the copy
    // meets a file and has to replace it.
    std::filesystem::copy_file(
        resource_file("seeds/counter.SOLV"), firm, std::filesystem::copy_options::overwrite_existing);
    return firm;
}

static double import_articles(const Scratch& folder)
{
    const OpenFirm firm(new_firm(folder));
    const Unattended desk;
    const archinfo* const archive = getnamedarchinfo(DBMG::code);
    const FileSpec file = folder / "articoli.txt";
    {
        std::ofstream text(file);
        text << "Codice;Descrizione;Unità di misura;IVA;Prezzo;Conto vendite\r";
        for (int n = 0; n < at_once; ++n)
            text << code_of(n) << ";Articolo " << n << ";PZ;22;" << 1 + n % 90 << ",50;40.01.001\r";
    }
    // Opening the firm and writing the text stay outside the timing.
    const double figure = seconds([&] {
        need(do_import({archive, all_text_fields(*archive)}, file), "the import");
    });
    // An import that stopped early would look fast, so the last row's article has to be there.
    need(has_record(DBMG::by_code(code_of(at_once - 1))) ? 0 : -1, "the last article");
    return figure;
}

static double store_articles(const Scratch& folder)
{
    // The inner loop moves n on as well, so 4,000 cards take 20 commits.
    constexpr int in_one_commit = 200;
    const OpenFirm firm(new_firm(folder));
    Record<DBMG::Stored> article = find_record(DBMG::by_code("POSA"));
    return seconds([&] {
        for (int n = 0; n < at_once;) {
            Transaction transaction;
            for (int i = 0; i < in_one_commit; ++i, ++n) {
                // One card serves for all: with its number back at 0 and a new code, it is added
                // as another card.
                article.set(any_card::number, 0).set(DBMG::MGCD, code_of(n));
                need(add_card(article), "an article");
            }
            need(transaction.commit(), "the articles");
        }
    });
}

void measure_imports(Table& table)
{
    const Scratch folder;
    table.take_turns(
        "4,000 articles imported", [&] { return import_articles(folder); }, "stored as they are",
        [&] { return store_articles(folder); }, 4);
}

}
