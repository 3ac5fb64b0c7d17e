// Lists that come again with a line corrected where it tells which card it means.
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"
#include "rules/deposits.h"
#include "rules/stock.h"
#include "tests/norvo/card_fixture.h"

#include <regex>
#include <set>

namespace norvo {

namespace {

// Imports a list, then the same list with some lines corrected, and checks which cards go, which
// stay and what the person hears. A test calls take for an import: it writes the text to a scratch
// file, answers the question with wants_them_to_go and leaves the last message in told. What is
// stored afterwards is read through all or from the stock. The order of the imports matters, since
// a later list is judged against what the earlier ones have left.
class CorrectedLists : public Cards {
protected:
    CorrectedLists()
        : Cards("stockroom")
    {
    }

    // How many of before the person is asked about; he says yes.
    std::string take(Code archive, const std::string& text, const char* name = "elenco.csv")
    {
        // The same name overwrites the earlier list, so a second take under the default name is
        // that file come again with other lines.
        const FileSpec file = folder / name;
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        std::string about = "0";
        Unattended asked;
        asked.decides = [&](std::string_view question) {
            std::smatch counted;
            const std::string words(question);
            // The count in the words tells the question about cards brought twice from others.
            // Another question gets a no and leaves the result at "0", as does an import that asks
            // nothing.
            if (!std::regex_search(words, counted, std::regex("due volte \\((\\d+)\\)")))
                return false;
            about = counted[1];
            return wants_them_to_go;
        };
        const archinfo& into = *getnamedarchinfo(archive);
        EXPECT_TRUE(do_import({.archive = &into, .fields = all_text_fields(into)}, file).ok()) << text;
        told = asked.said.empty() ? "" : asked.said.back();
        return about;
    }

    // Sorts as text and shows equal values once, so 2188 and 2190 come before 290. Of can't be
    // deduced from the arguments and has to be written at the call.
    template <class Of> static std::string all(const auto& key, const auto& field)
    {
        std::set<std::string> sorted;
        for (const auto& one : scan(key))
            sorted.emplace(one[field]);
        std::string found;
        for (const std::string& one : sorted)
            add_to_list(found, one, " ");
        return found;
    }

    Scratch folder;
    bool wants_them_to_go = true;
    std::string told;
};

}

static constexpr char titles[] = "Cliente/fornitore;Causale;Documento n.;Data documento;Totale;Scadenza\n";
// The first two differ in their number alone, so a lone line for that customer, day and amount
// could mean either. The third has a customer, a day and an amount of its own.
static constexpr char three[] = "C00001;FV;188;28/11/2025;100,00;31/01/2026\n"
                                "C00001;FV;189;28/11/2025;100,00;31/01/2026\n"
                                "C00002;FV;190;29/11/2025;300,00;31/01/2026\n";

// former is a regular expression and now may refer to its match: 18(.); with 19$1; turns 188 and
// 189 into 198 and 199. The titles are added after the replacement, so no pattern touches them.
// Two empty strings leave the lines as they are.
static std::string with(const std::string& lines, const char* former, const char* now)
{
    return titles + std::regex_replace(lines, std::regex(former), now);
}

TEST_F(CorrectedLists, name_what_they_had_brought_and_nothing_else)
{
    // asked is the count in the question, left the numbers stored at the end. A list with 198
    // alone fits both 188 and 189, so nothing is asked and four remain. One with 190 for C00001
    // fits the single item of 300,00, which makes way for it.
    const struct {
        const char* what;
        std::string again;
        const char* name;
        const char* asked;
        const char* left;
    } cases[] = {
        {"a number", with(three, "188", "198"), "elenco.csv", "1", "189 190 198"},
        {"a customer", with(three, "C00002", "C00001"), "elenco.csv", "1", "188 189 190"},
        {"two lines", with(three, "18(.);", "19$1;"), "elenco.csv", "2", "190 198 199"},
        {"saved under another name", with(three, "188", "198"), "corretto.csv", "1", "189 190 198"},
        {"only the corrected line", with("C00001;FV;198;28/11/2025;100,00;31/01/2026\n", "", ""),
            "elenco.csv", "0", "188 189 190 198"},
        {"only the corrected line, which one alone fits",
            with("C00001;FV;190;29/11/2025;300,00;31/01/2026\n", "", ""), "elenco.csv", "1", "188 189 190"},
        {"a line less", with(three, "C00002[^\n]*\n", ""), "elenco.csv", "0", "188 189 190"},
        {"an amount", with(three, "300", "350"), "elenco.csv", "0", "188 189 190"},
        {"one more of the same day",
            with(std::string(three) + "C00002;FV;191;29/11/2025;300,00;31/01/2026\n", "", ""), "elenco.csv",
            "0", "188 189 190 191"},
        {"forgotten ones", with("C00002;FV;191;29/11/2025;300,00;31/01/2026\n", "", ""), "dimenticate.csv",
            "0", "188 189 190 191"},
    };
    for (const auto& c : cases) {
        // What a case has stored goes with the transaction at the end of the pass; otherwise the
        // next case would start with these items.
        Transaction undone;
        EXPECT_EQ(take(DBPA::code, titles + std::string(three)), "0");
        EXPECT_EQ(take(DBPA::code, c.again, c.name), c.asked) << c.what;
        EXPECT_EQ(all<DBPA::Stored>(DBPA::by_document(), DBPA::document), c.left) << c.what << told;
    }
}

TEST_F(CorrectedLists, leave_what_somebody_has_used_or_wants)
{
    EXPECT_EQ(take(DBPA::code, titles + std::string(three)), "0");
    // Something was written on the item here, so it counts as used: 190 stays though the list now
    // says 290, nothing is asked, and the message names it.
    auto item = find_record(DBPA::by_document("C00002", "25", "190"));
    ASSERT_GE(store_record(item.set(DBPA::traceability, "CIG 1"), item.id), 0);
    EXPECT_EQ(take(DBPA::code, with(three, "190", "290")), "0");
    EXPECT_NE(told.find("C00002 · 190 · 29/11/2025"), told.npos) << told;

    wants_them_to_go = false;
    // $& is the whole match, so 188 and 190 become 2188 and 2190. The answer is no, and the old
    // items stay beside the new ones. The same list once more asks nothing.
    const std::string again = with(three, "188|190", "2$&");
    EXPECT_EQ(take(DBPA::code, again), "2");
    EXPECT_EQ(take(DBPA::code, again), "0");
    EXPECT_EQ(all<DBPA::Stored>(DBPA::by_document(), DBPA::document), "188 189 190 2188 2190 290");
}

TEST_F(CorrectedLists, bring_nothing_twice_that_was_corrected_here)
{
    EXPECT_EQ(take(DBPA::code, titles + std::string(three)), "0");
    auto item = find_record(DBPA::by_document("C00002", "25", "190"));
    // The number is corrected here and not in the file. The unchanged list must neither bring 190
    // back nor undo 290; once the file says 290 too, there is still nothing to ask.
    ASSERT_GE(store_record(item.set(DBPA::document, "290"), item.id), 0);
    EXPECT_EQ(take(DBPA::code, titles + std::string(three)), "0");
    EXPECT_NE(told.find("Cambiate qui nel frattempo, e non nel file: 1."), told.npos) << told;
    EXPECT_EQ(take(DBPA::code, with(three, "190", "290")), "0");
    EXPECT_EQ(all<DBPA::Stored>(DBPA::by_document(), DBPA::document), "188 189 290");
}

TEST_F(CorrectedLists, leave_the_same_goods_at_one_article)
{
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::uses_barcodes)), 0);  // no line is a reading
    // An id of 0 adds the copy as a card of its own, while mac.id further down changes the card
    // that is there.
    for (const char* code : {"ROSSO", "BIANCO"})
        ASSERT_GE(
            store_record(Record<DBMG::Stored>(find_record(DBMG::by_code("MAC"))).set(DBMG::MGCD, code), 0),
            0);
    ASSERT_GE(
        store_record(Record<DBMG::Stored>(find_record(DBMG::by_code("CAF"))).set(DBMG::MGCD, "CA2"), 0), 0);
    const auto mac = find_record(DBMG::by_code("MAC"));
    ASSERT_GE(store_record(Record<DBMG::Stored>(mac).set(DBMG::barcode, "MACINA"), mac.id), 0);
    // MACINA is the barcode of MAC, so its 2 pieces have to arrive at that article. The two lots
    // of CAF add up to 100 + 50 = 150.
    const std::string list = "Articolo;Quantità;Valore unitario;Lotto\n"
                             "ROSSO;60;5;\nCAF;100;12;LA1\nCAF;50;11;LA2\nMACINA;2;80;\n";
    const auto stock = [] {
        std::string all;
        for (const char* article : {"ROSSO", "BIANCO", "CAF", "CA2", "MAC"}) {
            const auto stored = find_record(DBMG::by_code(article), get_magaref_from_code("01"));
            add_to_list(all,
                stored[rules::live_stock(rules::StockYear::current)][DBMG::Stock::in_deposit[0]].at(0).text(),
                " ");
        }
        return all;
    };
    EXPECT_EQ(take(DBMV::code, list), "0");
    EXPECT_EQ(stock(), "60 0 150 0 2") << told;
    // The 60 pieces move from ROSSO to BIANCO: one load goes and another comes. The other three
    // lines are counted as equal to the file.
    EXPECT_EQ(take(DBMV::code, std::regex_replace(list, std::regex("ROSSO"), "BIANCO")), "1");
    EXPECT_EQ(stock(), "0 60 150 0 2") << told;
    EXPECT_NE(told.find("Errori: 0"), told.npos) << told;
    EXPECT_NE(told.find("Già uguali al file: 3."), told.npos) << told;
    EXPECT_EQ(told.find("Cambiate qui"), told.npos) << told;
    EXPECT_EQ(take(DBMV::code, list), "1") << "it was right before";
    EXPECT_EQ(stock(), "60 0 150 0 2") << told;
    // The lot goes with its line: CAF falls from 150 to 100 and CA2 gets 50, so LA2 is at 0 under
    // the one and at 50 under the other.
    EXPECT_EQ(take(DBMV::code, std::regex_replace(list, std::regex("CAF;50"), "CA2;50")), "1");
    EXPECT_EQ(stock(), "60 0 100 50 2") << told;
    EXPECT_EQ(find_record(DBLO::by_article("CAF", "LA1"))[DBLO::on_hand], 100);
    EXPECT_EQ(find_record(DBLO::by_article("CAF", "LA2"))[DBLO::on_hand], 0);
    EXPECT_EQ(find_record(DBLO::by_article("CA2", "LA2"))[DBLO::on_hand], 50);

    // Twenty pieces of ROSSO are sold, so its load is in use. The list with BIANCO then takes
    // nothing away: ROSSO has 60 - 20 = 40, BIANCO has its 60, and the message names the load that
    // stayed.
    OpenCard sale(*getnamedarchinfo(DBMV::code));
    sale.start_new(DBMV::unload);
    sale.logic->set(DBMV::causal, "VEN");
    sale.field_changed(DBMV::causal.id);
    Row& row = sale.logic->rows().add();
    ASSERT_EQ(Sheet::enter(row, DBRM::article, "ROSSO"), 0);
    row.set(DBRM::quantity, rules::RowQuantity(20));
    row.typed(DBRM::quantity);
    ASSERT_GE(sale.check_and_save([](std::int32_t) { return true; }), 0);
    EXPECT_EQ(take(DBMV::code, std::regex_replace(list, std::regex("ROSSO"), "BIANCO")), "0");
    EXPECT_EQ(stock(), "40 60 100 50 2");
    EXPECT_NE(told.find("ROSSO · 60 · 5,00"), told.npos) << told;
}

}
