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

static constexpr int articles = 20'000;  // a fifth for each figure

static std::string code_of(int n)
{
    return 'A' + std::to_string(100'000 + n).substr(1);
}

static Figures import_articles(const Scratch& folder)
{
    const OpenFirm firm(folder / "ours.SOLV");
    const Unattended desk;
    const archinfo* const archive = getnamedarchinfo(DBMG::code);
    Figures figures {};
    for (int n = 0; double& figure : figures) {
        const FileSpec file = folder / "articoli.txt";
        {
            std::ofstream text(file);
            text << "Codice;Descrizione;Unità di misura;IVA;Prezzo;Conto vendite\r";
            for (const int end = n + articles / 5; n < end; ++n)
                text << code_of(n) << ";Articolo " << n << ";PZ;22;" << 1 + n % 90 << ",50;40.01.001\r";
        }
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

void measure_imports(Table& table)
{
    const Scratch folder;
    for (const char* name : {"ours.SOLV", "plain.SOLV"})
        std::filesystem::copy_file(resource_file("seeds/counter.SOLV"), folder / name);
    table.line("4,000 articles imported, to 20,000", import_articles(folder), "stored as they are",
        store_articles(folder), 4);
}

}
