// Sheets whose titles somebody has typed as the cards have them, without the ids that an export writes.
#include "tests/upkeep/by_hand.h"

#include "kt4/base/text.h"
#include "norvo/accounting/journal_entry.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBPA.h"
#include "records/DBPN.h"

namespace norvo {

namespace {

// The shared `file` is what links these helpers: take fills it and imports it, and a check that
// fails prints logs(), which joins the error log and the messages, so that the reason for a
// refusal shows at once.
class BareTitles : public ByHand {
protected:
    // The blank in front lets the day be appended to another text. Days count from march(0), so
    // 15/03/2026 becomes " 15".
    static std::string day_of(DayNumber day) { return ' ' + std::to_string(day - march(0)); }
    std::string take(Code cards, const std::string& text)
    {
        // The stream is a temporary and is closed at the end of this statement, so the whole text
        // is on disk before take_in reads it. Binary mode keeps the line ends as the case has
        // them.
        std::ofstream(file, std::ios::binary) << text;
        return take_in(cards);
    }
    std::string logs() const { return contents_of(error_log()) + contents_of(log_here(".msg")); }
};

}

TEST_F(BareTitles, mean_the_fields_that_the_card_shows_under_them)
{
    // Each text has two title lines that begin with TYPE, the first for the lines of heads and the
    // second for those of rows. `look` fetches the stored card afterwards and joins the fields in
    // question into one string, to be compared with `expected`.
    const struct {
        Code archive;
        const char* text;
        std::function<std::string()> look;
        const char* expected;
    } cases[] = {
        {DBOR::code, "TYPE;Tipo;Data;Cliente\nTYPE;Articolo;Quantità\n1;OC;15/03/2026;C00002\n2;TAZ;12\n",
            [] {
                // The card just imported has the highest internal number and is therefore the last
                // one. Its type, customer and day are joined to "OC C00002 15".
                const auto order = all(DBOR::by_internal_number()).back();
                return order[DBOR::type] + ' ' + order[DBOR::party] + day_of(order[DBOR::date]);
            },
            "OC C00002 15"},
        {DBAQ::code, "TYPE,DATA,fornitore\nTYPE,Articolo,QUANTITA'\n1,15/03/2026,F00004\n2,TAZ,12\n",
            [] {
                // This sheet has commas instead of semicolons, titles in mixed capitals, and
                // QUANTITA' with an apostrophe for the accent. None of that may keep a title from
                // its field.
                const auto order = all(DBAQ::by_internal_number()).back();
                return order[DBAQ::party] + day_of(order[DBAQ::date]);
            },
            "F00004 15"},
        {DBOF::code, "TYPE;Data;Cliente\nTYPE;Articolo;Quantità\n1;15/03/2026;C00002\n2;TAZ;12\n",
            [] {
                // A quote comes without a Tipo column, and its absence must not count as an error.
                const auto quote = all(DBOF::by_internal_number()).back();
                return quote[DBOF::party] + day_of(quote[DBOF::date]);
            },
            "C00002 15"},
        {DBDF::code,
            "TYPE;Tipo;Data;Cliente;Indirizzo\nTYPE;Articolo;Quantità\n1;DT;15/03/2026;C00002;Via Po "
            "1\n2;TAZ;1\n",
            [] {
                // The address ends in a digit of its own, so "Via Po 1" and the day give "Via Po 1
                // 15".
                const auto note = all(DBDF::by_internal_number()).back();
                return note[DBDF::type] + ' ' + note[DBDF::party] + ' ' + note[DBDF::address]
                    + day_of(note[DBDF::date]);
            },
            "DT C00002 Via Po 1 15"},
        {DBMV::code,
            "TYPE;Data;Causale;Fornitore\nTYPE;Articolo;Quantità\n1;15/03/2026;ACQ;F00004\n2;TAZ;5\n",
            [] {
                // The party stands under Fornitore here and under Cliente in the notes above; both
                // titles lead to the field `party` of their archive.
                const auto load = all(DBMV::by_number()).back();
                return load[DBMV::causal] + ' ' + load[DBMV::party] + day_of(load[DBMV::date]);
            },
            "ACQ F00004 15"},
        {DBPN::code,
            "TYPE;Data;Causale\nTYPE;Conto dare;Conto "
            "avere;Dare\n1;15/03/2026;GIRO\n2;31.02.005;14.01.001;80\n",
            [] {
                // Only the head is compared. That the two accounts and the amount of 80 were
                // understood shows in the import, which has to end without errors or warnings.
                const auto entry = all(DBPN::by_number()).back();
                return entry[DBPN::reason] + day_of(entry[DBPN::date]);
            },
            "GIRO 15"},
        {DBPN::code,
            "TYPE;Data;Causale;Documento n.\nTYPE;Conto dare;Conto avere;Imponibile;Aliquota\n"
            "3;15/03/2026;FV;300\n4;C00002;40.01.001;200;22\n",
            [] {
                // These lines are of type 3 and 4, where the entry before has 1 and 2, so titles
                // have to be understood for this pair of types as well. "Documento n." must reach
                // `document`, here 300.
                const auto entry = all(DBPN::by_number()).back();
                return entry[DBPN::reason] + ' ' + entry[DBPN::document] + day_of(entry[DBPN::date]);
            },
            "FV 300 15"},
    };
    for (const auto& c : cases) {
        const std::string said = take(c.archive, c.text);
        // The count matters as much as the fields: if nothing were imported, look() would read the
        // last card of an earlier case or of the fixture.
        EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << c.text << said << logs();
        EXPECT_EQ(c.look(), c.expected) << c.text;
    }
}

// A sheet that was exported with all its columns reads the same without ids.
TEST_F(BareTitles, of_an_exported_sheet_change_nothing)
{
    // A note with two rows and an entry are stored so that the sheets of DBDF and DBPN have lines
    // to compare.
    saved(draft("DT", 11, hotel, {{"TAZ", 1}, {"ZUC", 3}}));
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    for (const Code cards : {DBDF::code, DBOR::code, DBMV::code, DBPN::code}) {
        take_out(cards);
        edit([](std::string& text) { replace_all(text, "[A-Z][A-Za-z0-9]{3} \\\\ ", ""); });
        const std::string said = take_in(cards);
        // Nothing imported means that the lines were recognised as equal to their cards. A title
        // taken for another field would make a card look changed, or give an error.
        EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 0"), said.npos)
            << code_text(cards) << said << logs();
    }
}

TEST_F(BareTitles, that_may_mean_several_fields_are_told_with_these)
{
    std::ofstream(file)
        << "TYPE;Tipo;Data;Cliente;Magazzino\nTYPE;Articolo;Quantità\n1;OC;15/3/26;C00002;01\n"
           "2;TAZ;12\n";
    const std::size_t before = all(DBOR::by_internal_number()).size();
    Unattended asked;
    // The person says no when asked, and the import has to end as cancelled and leave the number
    // of orders as it was.
    asked.decides = [](std::string_view) { return false; };
    EXPECT_EQ(do_import({.archive = archive_to_exchange(DBOR::code)}, file), database::code::cancelled);
    ASSERT_FALSE(asked.said.empty());
    // The line breaks on both sides make sure that the title stands on a line of its own, with
    // these two candidates and nothing else.
    EXPECT_NE(asked.said[0].find("\nMagazzino (forse «Dal magazzino», «Al magazzino»)\n"), std::string::npos)
        << asked.said[0];
    EXPECT_EQ(all(DBOR::by_internal_number()).size(), before);
}

// Who adds one column after the other would import the file as often.
TEST_F(BareTitles, of_new_cards_that_say_too_little_are_told_all_at_once)
{
    // `missing` ends with the \r of its line, so the list must stop there. The note that has only
    // Data and Quantità lacks exactly Cliente and Articolo; one field more or less in the log
    // would fail.
    const struct {
        Code archive;
        const char* text;
        const char* missing;
    } cases[] = {
        {DBDF::code, "TYPE;Data\nTYPE;Quantità\n1;15/03/2026\n2;1\n",
            "nuova vuole: DFCC \\ Cliente, RICA \\ Articolo\r"},
        {DBMV::code, "TYPE;Data\nTYPE;Articolo\n1;15/03/2026\n2;TAZ\n",
            "nuova vuole: MVCS \\ Causale, RMQT \\ Quantità\r"},
        {DBPN::code, "TYPE;Data;Causale\nTYPE;Conto dare\n3;15/03/2026;FV\n4;C00002\n",
            "nuova vuole: MOND \\ Documento n., RNAV \\ Conto avere, RNIM \\ Imponibile, RNCI \\ Aliquota\r"},
    };
    for (const auto& c : cases) {
        const std::string said = take(c.archive, c.text);
        EXPECT_NE(said.find("importate: 0, Errori: 1"), said.npos) << c.text << said;
        EXPECT_NE(logs().find(c.missing), std::string::npos) << c.text << logs();
        // The log goes before the next import, so that the next case can't find the text of this
        // one.
        std::filesystem::remove(std::filesystem::path(error_log()));
    }
}

TEST_F(BareTitles, may_be_those_of_other_programs)
{
    // The cases run in this order on one archive. The loads near the end name X8, X7 and the
    // barcode 8001234567893, which cases above them have brought in as articles, so moving or
    // removing those breaks the loads.
    const struct {
        Code archive;
        const char* text;
    } cases[] = {
        {DBMG::code, "Codice,Articolo,Prezzo,Aliquota IVA\nX1,Vite,1,22\n"},
        {DBMG::code, "Articolo;Descrizione;Barcode\nX2;Vite;8001234567890\n"},
        {DBMG::code, "Articolo;Codice articolo\nVite;X5\n"},
        {DBMG::code, "Articolo;Cod.\nVite;X6\n"},
        {DBMG::code, "Cod.,Descrizione,Prezzo\nX3,Vite,1\n"},
        {DBMG::code,
            "Cod. art.;Descrizione articolo;UdM;EAN13;Aliquota;Prezzo di listino;Note\n"
            "X7;Vite;PZ;8001234567891;22;1;in casse\n"},
        {DBMG::code, "Codice;Descrizione;Codice IVA;Prezzo ivato\nX8;Vite;22;1,22\n"},
        {DBMG::code, "Codice;Descrizione;Codice IVA;Prezzo IVA inclusa\nX9;Vite;22;1,22\n"},
        {DBMG::code,
            "Codice;Descrizione;Ricarico %;Fornitore abituale;Codice articolo "
            "fornitore\nX10;Vite;150;F00005;V-10\n"},
        {DBCF::code, "Codice cliente;Cliente;Via\nC00200;Alfa;Via Po 1\n"},
        {DBCF::code,
            "Cod. cliente;Rag. soc.;Cod.Fisc.;Cellulare;Codice SDI;Condizioni di pagamento\n"
            "C00201;Comune di Jesi;00207110420;333 1;UFABCD;BB30\n"},
        {DBPA::code, "Cliente;Causale;Numero;Data;Totale documento\nC00002;FV;701;10/01/2026;50\n"},
        {DBPA::code,
            "Codice cliente;Ragione sociale;Causale;Numero documento;Data fattura;Data scadenza;"
            "Residuo\nC00002;Hotel;FV;702;10/01/2026;31/01/2026;50\n"},
        {DBPA::code, "Codice cliente;Cliente;Fattura;Data;Da incassare\nC00002;Hotel;704;10/01/2026;50\n"},
        {DBPA::code,
            "Ragione sociale;Fattura;Data;Scadenza;Da incassare\n"
            "C00002;703;10/01/2026;31/01/2026;50\n"},
        {DBPA::code,
            "Cod. cliente;Ragione sociale;Documento;Data;Scadenza;Importo\n"
            "C00002;Hotel;705;10/01/2026;31/01/2026;50\n"},
        {DBPA::code, "Cod. fornitore;Fornitore;Fattura n.;Data;Saldo\nF00004;Alfa;706;10/01/2026;50\n"},
        {DBPA::code,
            "Data;Num.;Cod.;Denominazione;Data scad.;Importo fattura;Da "
            "saldare\n10/01/2026;707;C00002;Hotel;31/01/2026;50;20\n"},
        {DBMG::code, "Codice;Descrizione;Scorta min.\nX11;Vite;10\n"},
        {DBMG::code, "Codice;Descrizione;Listino;Sconto\nX12;Vite;10;20\n"},
        {DBMG::code, "Cod;Descrizione;Listino;Sconto %\nX15;Vite;10;20\n"},
        {DBMG::code, "Codice;Descrizione;Prezzo €\nX16;Vite;1\n"},
        {DBPA::code, "Codice cliente;Fattura;Data;Importo (euro)\nC00002;709;10/01/2026;50\n"},
        {DBMG::code, "Codice;Descrizione;Prezzo al pubblico\nX13;Vite;10\n"},
        {DBMG::code, "Codice;Descrizione;Prezzo pubblico;Cod. a barre\nX14;Vite;10;8001234567893\n"},
        {DBMV::code, "Codice;Descrizione;Giacenza;Costo\nX8;Vite;4;1\n"},
        {DBMV::code, "Codice;Descrizione;Magazzino;Esistenza;Costo\nX7;Vite;02;4;1\n"},
        {DBMV::code, "Cod. a barre;Descrizione;Giacenza;Costo\n8001234567893;Vite;9;3\n"},
        {DBDF::code, "TYPE;Tipo;Cliente\nTYPE;Codice;Q.tà;Prezzo unitario\n1;DT;C00002\n2;TAZ;4;20\n"},
    };
    for (const auto& c : cases) {
        std::ofstream(file, std::ios::binary) << c.text;
        const archinfo& archive = *getnamedarchinfo(c.archive);
        const Unattended asked;
        EXPECT_GE(do_import({&archive, all_text_fields(archive)}, file), 0) << c.text;
        // The one message allowed is the closing summary. A question about a title that wasn't
        // understood would make it two.
        EXPECT_EQ(asked.said.size(), 1u) << c.text << asked.said[0];
        EXPECT_NE(asked.said.back().find("importate: 1, Errori: 0, Warning: 0"), std::string::npos)
            << c.text << asked.said.back() << logs();
    }
}

// Without that the whole invoice would be owed again.
TEST_F(BareTitles, of_what_has_been_paid_ask_for_what_is_left)
{
    const archinfo& items = *getnamedarchinfo(DBPA::code);
    // Both imports bring the same line and only the titles differ, so the outcome depends on what
    // 30 and 20 are called.
    const auto bring = [&](const std::string& titles) {
        std::ofstream(file) << titles << "\nC00002;708;10/01/2026;30;20\n";
        return do_import({&items, all_text_fields(items)}, file);
    };
    Unattended asked;
    // Says no to whatever is asked. It holds for both imports, so the second would be cancelled,
    // too, if it asked anything.
    asked.decides = [](std::string_view) { return false; };
    EXPECT_EQ(bring("Cliente;Fattura;Data;Pagato;Totale documento"), database::code::cancelled);
    // Pagato and Totale documento don't say outright what is still owed, so the person is asked to
    // write it.
    EXPECT_NE(asked.said.at(0).find("Pagato (scrivi quanto resta"), std::string::npos) << asked.said[0];
    EXPECT_EQ(bring("Cliente;Fattura;Data;Pagato;Saldo"), 0);
    // One question from the first import and one summary from the second: with Saldo in the sheet,
    // 20 is what is left and Pagato raises no question.
    EXPECT_EQ(asked.said.size(), 2u) << asked.said.back();
}

// A list may have the mobile beside the telephone, and the day of entry beside the invoice's.
TEST_F(BareTitles, of_other_programs_stand_behind_the_one_that_says_it_best)
{
    // `column` counts from 0: in "Ragione sociale;Cellulare;Telefono" the telephone is at 2, and
    // the mobile at 1 must not take its field. The cases with the same titles in another order
    // show that the wording decides and not the position.
    const struct {
        Code archive;
        const char* titles;
        Field field;
        std::ptrdiff_t column;
    } cases[] = {
        {DBCF::code, "Ragione sociale;Cellulare;Telefono", DBCF::CFte, 2},
        {DBCF::code, "Ragione sociale;Cellulare;Tel.", DBCF::CFte, 2},
        {DBCF::code, "Ragione sociale;Tel.;Cellulare", DBCF::CFte, 1},
        {DBPA::code, "Cliente;Data;Fattura;Data documento", DBPA::document_date, 3},
        {DBPA::code, "Cliente;Data;Fattura;Data fattura", DBPA::document_date, 3},
        {DBPA::code, "Cliente;Data fattura;Fattura;Data", DBPA::document_date, 1},
        {DBPA::code, "Cliente;Documento;Numero;Data", DBPA::number, 2},  // FT, 12
        {DBPA::code, "Cliente;Documento;N. doc.;Data", DBPA::document, 2},
        {DBMG::code, "Codice;Descrizione;Titolo", DBMG::description, 1},
        {DBMG::code, "ISBN;EAN;Titolo", DBMG::barcode, 1},
    };
    for (const auto& c : cases) {
        const auto named = named_fields(*getnamedarchinfo(c.archive), c.titles, ';');
        ASSERT_TRUE(named) << c.titles;
        // A field that no title was given to yields end(), and the difference below is then the
        // size of the list. With one entry for each title that is 3 or 4, which no case with as
        // many titles expects.
        const auto found
            = std::ranges::find(*named, c.field.id, [](const IndexColumn& column) { return column.item.id; });
        EXPECT_EQ(found - named->begin(), c.column) << c.titles;
    }
}

// It is told how such a file looks, and not that it lists something else.
TEST_F(BareTitles, of_documents_in_a_plain_list_are_not_taken_for_another_archive)
{
    std::ofstream(file) << "Data;Cliente;Articolo;Quantità\n15/03/2026;C00002;TAZ;4\n";
    // The sheet has a single title line and no TYPE to tell heads from rows, and that is what this
    // refusal is about.
    EXPECT_EQ(do_import({.archive = archive_to_exchange(DBOR::code)}, file), refusal::rows_needed);
}

}
