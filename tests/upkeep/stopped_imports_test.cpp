// Who presses Escape in a long import has done with it: what is in is told, and nothing is asked.
#include "database/archive.h"
#include "kt4/files/replace.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/listed_discounts.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "records/DBPA.h"
#include "records/DBRL.h"
#include "tests/database/failing_write.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {

namespace {

// Runs do_import with nobody at the desk and stops it after a given number of steps, so that a
// test can raise the number from zero until an import gets to its end. The last message of a run
// tells whether it was stopped: it then has the word "interrotta".
class StoppedImports : public Cards {
protected:
    StoppedImports()
        : Cards("stockroom")
    {
    }

    std::string import(int steps) { return import(steps, articles, file); }

    std::string import(int steps, const archinfo& into, const FileSpec& from)
    {
        // A new person for each run, so that said.back() is a message of this import and not of an
        // earlier one.
        Unattended person;
        person.stop_after = steps;
        is_asked = false;
        // Says no to whatever is asked, and remembers whether the cards deleted here were among
        // the questions. is_asked is cleared before each run, so it speaks of the latest run
        // alone.
        person.decides = [this](std::string_view question) {
            is_asked |= question.find("eliminate qui") != question.npos;
            return false;
        };
        // A stopped import is no failure: its result is not negative either.
        EXPECT_GE(do_import({&into, all_text_fields(into)}, from), 0);
        return person.said.back();
    }

    const Unattended desk;
    const archinfo& articles = *getnamedarchinfo(DBMG::code);
    const FileSpec file = scratch / "articoli.txt";
    bool is_asked = false;
};

class BrokenImports : protected FailingWrite, public StoppedImports { };

}

TEST_F(StoppedImports, ask_about_deleted_cards_the_next_time)
{
    Record<DBMG::Stored> first;
    first.set(DBMG::MGCD, "A0").set(DBMG::description, "Bicchieri").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(first.set(DBMG::vat_code, "22")), 0);
    ASSERT_GE(do_export({.archive = &articles, .fields = all_text_fields(articles)}, file), 0);
    // The file was written while A0 was there, so it now has an article that the archive has lost.
    ASSERT_GE(ZRTDeleteArc(DBMG::code, find_record(DBMG::by_code("A0")).id), 0);
    std::string told = "interrotta";
    int steps = 0;
    // The first value of told lets the loop begin. The check at its top looks at the run before,
    // which was stopped and so must have asked nothing; the run that ends the loop is judged after
    // it.
    for (; told.find("interrotta") != told.npos; ++steps) {
        ASSERT_FALSE(is_asked) << steps << told;
        told = import(steps);
    }
    EXPECT_GT(steps, 3);
    EXPECT_TRUE(is_asked) << told;
    EXPECT_NE(told.find("Eliminate qui"), told.npos) << told;
    import(-1);
    EXPECT_FALSE(is_asked);
}

// A due list that is sorted by its days has the instalments of an invoice far from each other.
TEST_F(StoppedImports, go_on_with_whole_invoices)
{
    std::string text = "Cliente;Documento n.;Data documento;Scadenza;Importo\n";
    // The days are the outer loop, so the rows go 0, 1, 2 for March and then 0, 1, 2 for April:
    // the two instalments of an invoice lie three rows apart.
    for (const char* due : {"31/03/2026;100", "30/04/2026;144"})
        for (int invoice = 0; invoice < 3; ++invoice)
            text += "C00003;" + std::to_string(invoice) + ";10/02/2026;" + due + '\n';
    const FileSpec list = scratch / "scadenze.csv";
    ASSERT_GE(replace_file(list, std::as_bytes(std::span(text))), 0);
    std::string told = "interrotta";
    int steps = 0;
    // Nothing is taken back between the runs: each finds what the stopped ones before it have
    // written, must count no errors and, if stopped itself, must name the same file as the way on.
    for (; told.find("interrotta") != told.npos; ++steps) {
        told = import(steps, *getnamedarchinfo(DBPA::code), list);
        EXPECT_NE(told.find("Errori: 0"), told.npos) << told;
        EXPECT_TRUE(told.find("interrotta") == told.npos || told.find("lo stesso file") != told.npos) << told;
    }
    EXPECT_GT(steps, 3);
    // 100 + 144: no instalment is missing, and none was counted twice by a later run.
    for (const char* invoice : {"0", "1", "2"})
        EXPECT_EQ(find_record(DBPA::by_document("C00003", "26", invoice))[DBPA::taxable].euro, 244);
}

// Its log has only the cards that the failure hit: whoever imports that alone would miss the others.
TEST_F(BrokenImports, say_that_the_rest_was_not_read)
{
    std::string text = "Cliente;Documento n.;Data documento;Scadenza;Importo\n";
    for (int invoice = 0; invoice < 300; ++invoice)
        text += "C00003;" + std::to_string(invoice) + ";10/02/2026;31/03/2026;100\n";
    const FileSpec list = scratch / "scadenze.csv";
    ASSERT_GE(replace_file(list, std::as_bytes(std::span(text))), 0);
    const archinfo& items = *getnamedarchinfo(DBPA::code);
    const Unattended person;
    // Set after the list is written, so that the refused write falls within the import, with many
    // of the 300 invoices still to come.
    refuse_write(100);
    EXPECT_LT(do_import({&items, all_text_fields(items)}, list), 0);
    const std::string& told = person.said.back();
    EXPECT_NE(told.find("importa di nuovo lo stesso file"), told.npos) << told;
}

// The others of its customer would be lost.
TEST_F(BrokenImports, of_discounts_write_no_class_with_a_row_that_was_not_read)
{
    const FileSpec list = scratch / "sconti.csv";
    const std::string titles = "Cliente;Articolo;Sconto";
    const std::string text = titles + "\nC00003;MAC;10\nC00003;TAZ;20\nC00003;CAF;30\n";
    ASSERT_GE(replace_file(list, std::as_bytes(std::span(text))), 0);
    ASSERT_GE(do_import({.archive = getnamedarchinfo(DBCS::code)}, list), 0);
    // A place has the number of the archive above its lowest 48 bits, so the shift picks out the
    // rows of DBRL.
    const std::string rows
        = "FROM record WHERE place >> 48 = " + std::to_string(database::find_archive(DBRL::code)->number);
    ASSERT_EQ(count(("SELECT count(*) " + rows).c_str()), 3);

    ListedDiscounts again(titles);
    // The undamaged rows let the same list be written again with 0, so the error at the end can
    // come from the damaged row alone.
    ASSERT_EQ(again.read(list), 0);
    EXPECT_EQ(again.write(), 0);
    execute("UPDATE record SET data = x'00' WHERE place = (SELECT place " + rows + " LIMIT 1 OFFSET 1)");
    EXPECT_EQ(again.write(), database::code::archive_damaged);
}

}
