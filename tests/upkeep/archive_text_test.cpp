/*
 * Takes cards out of one made-up company as text and into another, or feeds hand-written texts to
 * the import, and compares what the archives hold afterwards. Most tests open a company from a
 * seed, write a file into a scratch folder, run do_import on it and read three things: the last
 * message to the user, the .err files beside the text, and the records themselves. An Unattended
 * object stands in for the user, keeps what was said and answers questions. Results below zero are
 * failures. Tests that run several files in one company depend on the order of these files.
 */
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"

#include "common/arrivals.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "kt4/base/date.h"
#include "kt4/files/delimited.h"
#include "kt4/files/replace.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/named_codes.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBCE.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBLO.h"
#include "records/DBLP.h"
#include "records/DBMC.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPM.h"
#include "records/DBRB.h"
#include "records/DBRC.h"
#include "records/DBRD.h"
#include "records/DBRE.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/DBRY.h"
#include "records/DBSK.h"
#include "records/TBCR.h"
#include "records/TBIC.h"
#include "records/TBPI.h"
#include "rules/money.h"
#include "tests/norvo/card_fixture.h"

#include <map>
#include <random>
#include <regex>

namespace norvo {

namespace {

// Lets a test open a company as a local variable, and two of them one after the other. The empty
// TestBody is there only because a fixture can't be constructed without one.
class Firm : public Cards {
public:
    explicit Firm(const std::string& seed)
        : Cards(seed)
    {
    }
    void TestBody() override { }
};

// Joins the .err files that imports have left in the folder, in whatever order the directory gives
// them. Without such files the result is empty. Mostly it goes into the message of a failed
// expectation.
std::string errors_in(const Scratch& folder)
{
    std::string errors;
    for (const auto& file : std::filesystem::directory_iterator(folder.folder))
        if (file.path().extension() == ".err")
            errors += contents_of(file.path());
    return errors;
}

// Gives amounts one spelling for comparisons, with two decimals and a point: 24,4 becomes 24.40.
std::string shown(const rules::Dec& amount)
{
    std::string text = amount.at(2).text();
    std::ranges::replace(text, ',', '.');
    return text;
}

// Lines with more columns than have names, as Python reads the files of the folder.
std::string lines_without_names(const Scratch& folder)
{
    // The widest of the TYPE rows sets the limit, and longer rows are printed. Errors of Python go
    // to the same output, so a script that fails can't pass for a folder without such lines.
    const std::string script
        = "python3 -c 'import csv, glob, sys\n"
          "for path in glob.glob(sys.argv[1] + \"/*.txt\"):\n"
          "    rows = list(csv.reader(open(path, newline=\"\"), delimiter=\"\\t\"))\n"
          "    names = max(len(row) for row in rows if row[0] == \"TYPE\")\n"
          "    print(*[f\"{path}: {row}\" for row in rows if len(row) > names], end=\"\")' '"
        + folder.folder.string() + "' 2>&1";
    const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(script.c_str(), "r"), pclose);
    // Takes at most 2000 bytes, enough to show what is wrong, and then shrinks the text to what
    // was really read.
    std::string text(2000, '\0');
    text.resize(std::fread(text.data(), 1, text.size(), output.get()));
    return text;
}

// Of long texts, with what stands around it.
std::string first_difference(const std::string& one, const std::string& other)
{
    // If one text is the beginning of the other, the place is the end of the shorter one, so both
    // calls of substr stay within their text. The smaller of place and 100 is taken off to keep
    // the unsigned number from going below zero: place 30 begins at 0, place 250 at 150.
    const auto place = static_cast<std::size_t>(std::ranges::mismatch(one, other).in1 - one.begin());
    const std::size_t begin = place - std::min<std::size_t>(place, 100);
    return one == other ? "" : one.substr(begin, 200) + "\n" + other.substr(begin, 200);
}

using Texts = std::map<std::string, std::string>;

// Without the fields that mean nothing in another company, and the price that each article's card works out.
Texts texts_of_all(const Scratch& folder)
{
    Texts texts;
    for (const archinfo* archive : archives_as_text(TextWay::in)) {
        TextFields fields = all_text_fields(*archive);
        const auto local = database::find_archive(archive->code)->local;
        // A field goes if the archive's definition lists it as local, or if it is the price with
        // VAT.
        std::erase_if(fields, [&](const IndexColumn& field) {
            return std::ranges::count(local, field.item.id, &Field::id) > 0
                || field.item.id == DBMG::price_with_vat.id;
        });
        const std::string name = code_text(archive->code);
        const FileSpec file = folder / (name + ".txt").c_str();
        EXPECT_GE(do_export({archive, fields}, file), 0) << name;
        texts[name] = contents_of(file);
    }
    return texts;
}

}

TEST(ArchivesAsText, come_back_the_same_in_an_empty_company)
{
    const Scratch folder;
    const Unattended desk;
    Texts before;
    {
        // The inner block closes this company before the empty one is opened. Only the texts in
        // memory and the files in the folder outlast it.
        const Firm full("stockroom");
        auto articles = scan(DBMG::by_code());
        for (auto& article : articles) {
            article.set(DBMG::conversion, 1);  // as its card has it
            EXPECT_GE(store_record(article), 0);
            // Each article gets a price in list 1, equal to its own number so that no two are the
            // same, and an empty one in list 2, which must not show up in the text.
            Record<DBLP::Stored> price;
            price.set(DBLP::price_list, 1).set(DBLP::article, article.id).set(DBLP::price, {0, article.id});
            EXPECT_GE(store_record(price, 0), 0);
            EXPECT_GE(store_record(price.set(DBLP::price_list, 2).set(DBLP::price, {}), 0), 0);
        }
        before = texts_of_all(folder);
    }
    const Firm empty("preset");
    // What refers to another card comes in once that is there.
    for (int round = 0; round < 3; ++round)
        for (const archinfo* archive : archives_as_text(TextWay::in))
            EXPECT_GE(do_import({archive, all_text_fields(*archive)},
                          folder / (code_text(archive->code) + ".txt").c_str()),
                0)
                << code_text(archive->code);
    // Read after the last round, so that a difference found below can be explained by what the
    // import complained about.
    const std::string errors = errors_in(folder);
    // This export writes over the files that were just imported. The first texts can still be
    // compared because they were kept in memory.
    const Texts after = texts_of_all(folder);
    // Lines end with \r, so this looks for a line that begins with list 2.
    EXPECT_EQ(before.at("DBLP").find("\r2\t"), std::string::npos) << "articles without a price there";
    // Prices are left out of the comparison of whole texts and checked by single lines below,
    // because not all of them come back.
    before.erase("DBLP");
    for (const auto& [name, text] : before)
        EXPECT_EQ(after.at(name), text) << name << errors;
    // A price names its article by its code; that of a kit has none to go to.
    EXPECT_NE(after.at("DBLP").find("\r1\tTAZ\t2,00\t\r"), std::string::npos) << after.at("DBLP");
    EXPECT_EQ(after.at("DBLP").find("BAR"), std::string::npos);
}

// The new lot belongs to article MAC. Its record number depends on what was stored before it,
// which the tests use to give one lot different numbers in two companies.
static void add_lot(const char* code)
{
    EXPECT_GT(store_record(Record<DBLO::Stored>().set(DBLO::article, "MAC").set(DBLO::lot, code), 0), 0);
}

// The rows of shares name this centre, so it has to be there before they are typed or imported.
static void keep_centre()
{
    EXPECT_GT(store_record(Record<TBCR::Stored>().set(TBCR::CRCD, "BAR"), 0), 0);
}

// What people type into each archive with rows when they move in. `lots` have other numbers in each firm.
static void type_cards_with_rows()
{
    // One amount in both currencies serves all these cards.
    const rules::LireEuro hundred = rules::in_both(100, rules::Currency::euro);
    const DayNumber day = static_cast<DayNumber>(day_number(2026, 3, 12));
    WholeCard<DBPA::Stored, DBRP::Stored> item;
    item.head.set(DBPA::party, "C00001").set(DBPA::year, "25").set(DBPA::document, "15");
    item.head.set(DBPA::document_date, day).set(DBPA::taxable, hundred);
    item.rows.emplace_back().set(DBRP::date, day).set(DBRP::amount, hundred).set(DBRP::lowers);
    EXPECT_GT(add_card(item), 0);
    WholeCard<DBCE::Stored, DBRC::Stored> asset;
    // The quotes within the description, like those in the quote's name further down, check that
    // the text marks them in a way that the import can undo.
    asset.head.set(DBCE::description, "Furgone \"grande\"")
        .set(DBCE::bought_on, day)
        .set(DBCE::cost, hundred);
    asset.rows.emplace_back().set(DBRC::date, day).set(DBRC::ordinary_rate, 20);
    EXPECT_GT(add_card(asset), 0);
    WholeCard<DBPM::Stored, DBRE::Stored> fee;
    fee.head.set(DBPM::type, 1).set(DBPM::document_date, day).set(DBPM::gross, hundred);
    EXPECT_GT(add_card(fee), 0);
    WholeCard<DBFD::Stored, DBRD::Stored> deferred;
    deferred.head.set(DBFD::party, "C00001").set(DBFD::document, "15").set(DBFD::document_date, day);
    deferred.head.set(DBFD::date, day).set(DBFD::taxable, hundred).set(DBFD::vat, hundred);
    deferred.rows.emplace_back().set(DBRD::date, day).set(DBRD::vat, hundred);
    EXPECT_GT(add_card(deferred), 0);
    WholeCard<DBMC::Stored, DBRB::Stored> shares;
    shares.head.set(DBMC::date, day);
    shares.rows.emplace_back().set(DBRB::centre, "BAR").set(DBRB::amount, 100);
    EXPECT_GT(add_card(shares), 0);
    WholeCard<DBML::Stored, DBRT::Stored> lots;
    lots.head.set(DBML::kind, DBML::load).set(DBML::date, day);
    // The row holds the number of the lot, not its code. Lot L1 must therefore exist already, so
    // add_lot comes before this function.
    lots.rows.emplace_back()
        .set(DBRT::lot, find_record(DBLO::by_article("MAC", "L1")).id)
        .set(DBRT::quantity, 5);
    EXPECT_GT(add_card(lots), 0);
    WholeCard<DBOF::Stored, DBRY::Stored> quote;
    quote.head.set(DBOF::date, day).set(DBOF::name, "\"Da Gino\" di Rossi").set(DBOF::party, "C00001");
    // One row names a stored article by code and number, the next only a code and a quantity, so
    // that rows with and without an article behind them make the journey.
    quote.rows.emplace_back()
        .set(DBRY::article, "MAC")
        .set(DBRY::article_id, find_record(DBMG::by_code("MAC")).id);
    quote.rows.emplace_back().set(DBRY::article, "NUOVO").set(DBRY::quantity, rules::RowQuantity(1));
    EXPECT_GT(add_card(quote), 0);
}

// The marks are each archive's own.
static Texts texts_of_cards_with_rows(const Scratch& folder)
{
    Texts texts;
    for (const archinfo* archive : archives_with_rows(TextWay::out)) {
        const std::string name = code_text(archive->code);
        const FileSpec file = folder / (name + ".txt").c_str();
        EXPECT_GE(do_export({.archive = archive}, file), 0) << name;
        // Takes off the last column of a line if it is 28 to 36 hexadecimal digits. The lookahead
        // leaves the \r in place, so the lines still end as before. With the marks, equal cards of
        // two companies would give different texts.
        texts[name] = std::regex_replace(contents_of(file), std::regex("\t[0-9A-F]{28,36}(?=\r)"), "");
    }
    return texts;
}

TEST(ArchivesAsText, with_rows_come_back_the_same_in_another_company)
{
    const Scratch folder;
    const Unattended desk;
    Texts before;
    {
        const Firm full("counter");
        keep_centre();
        add_lot("L1");
        type_cards_with_rows();
        // This first export is needed for its files: the orders are read back from DBOR.txt in the
        // next step. The texts to compare are taken only after that.
        texts_of_cards_with_rows(folder);
        const archinfo* const orders = getnamedarchinfo(id("DBOR"));
        EXPECT_GE(
            do_import({orders}, folder / "DBOR.txt"), 0);  // those of the seed lack what finds their articles
        before = texts_of_cards_with_rows(folder);
        EXPECT_EQ(lines_without_names(folder), "");
    }
    const Firm other("counter");
    keep_centre();
    // L0 comes first here, so that L1 gets another number than in the first company. The row of
    // the load must find its lot by article and code.
    add_lot("L0");
    add_lot("L1");
    // The map's names are both the names of the files and, through String2ID, the codes of the
    // archives.
    for (const auto& [name, text] : before)
        EXPECT_GE(do_import({getnamedarchinfo(String2ID(name, 0))}, folder / (name + ".txt").c_str()), 0)
            << name;
    // The load of five pieces has arrived and was also added to the lot, whose own card was stored
    // here without any quantity.
    EXPECT_EQ(find_record(DBLO::by_article("MAC", "L1"))[DBLO::loaded], rules::Dec(5));
    const std::string errors = errors_in(folder);
    Texts after = texts_of_cards_with_rows(folder);
    after["DBML"] = before["DBML"];  // their lots have other numbers here
    for (const auto& [name, text] : before)
        EXPECT_EQ(first_difference(after[name], text), "") << name << errors;
}

// Writes the entry's number into the link field of all records of one table. The comma has the
// field set before the record is stored, and only the result of storing is checked.
template <class Of> static void link_to(std::int32_t entry, const TypedField<Of, std::int32_t>& link)
{
    for (auto& record : scan(KeyValue<Of>()))
        EXPECT_TRUE((record.set(link, entry), store_record(record)).ok());
}

// Entries bring their open items and payments. Nothing but these texts brings the others.
TEST(ArchivesAsText, that_entries_have_made_or_changed_come_back_in_another_company)
{
    constexpr std::int32_t entry = 7;
    const Scratch folder;
    const Unattended desk;
    // The head archives whose cards are carried over. Their rows travel in the same texts, which
    // is why rows are looked up below although no row archive stands here.
    const Code moving[] = {DBCE::code, DBPM::code, DBFD::code, DBPA::code, DBMC::code};
    const auto path = [&](Code archive) { return folder / (code_text(archive) + ".txt").c_str(); };
    {
        const Firm full("counter");
        keep_centre();
        add_lot("L1");
        type_cards_with_rows();
        link_to(entry, DBCE::entry), link_to(entry, DBRC::entry), link_to(entry, DBPM::entry);
        link_to(entry, DBRD::entry), link_to(entry, DBRP::entry), link_to(entry, DBMC::entry),
            link_to(entry, DBRB::entry);
        for (const Code archive : moving) {
            // The cards are linked to an entry by now, and are exported with all set.
            EXPECT_GT(do_export({.archive = getnamedarchinfo(archive), .all = true}, path(archive)), 0);
            EXPECT_GE(do_import({getnamedarchinfo(archive)}, path(archive)), 0);
        }
        // Back in the company that they came from, the cards and rows still point to entry 7:
        // importing one's own text must not cut the link.
        EXPECT_EQ(find_record(DBCE::by_number())[DBCE::entry], entry);
        EXPECT_EQ(find_record(DBRC::by_asset())[DBRC::entry], entry);
        EXPECT_EQ(find_record(DBPM::by_number())[DBPM::entry], entry);
        EXPECT_EQ(find_record(DBRD::by_date())[DBRD::entry], entry);
    }
    const Firm other("counter");
    keep_centre();
    for (const Code archive : moving) {
        // A new listener for each archive, so that the last message is surely about this import.
        Unattended asked;
        EXPECT_GE(do_import({getnamedarchinfo(archive)}, path(archive)), 0);
        EXPECT_NE(asked.said.back().find("importate: 1, Errori: 0"), std::string::npos)
            << code_text(archive) << asked.said.back() << errors_in(folder);
    }
    // In the other company the rate of 20 has arrived but the link is 0, since number 7 there
    // would mean some other entry or none.
    const auto depreciation = find_record(DBRC::by_asset());
    EXPECT_EQ(std::pair(depreciation[DBRC::ordinary_rate], depreciation[DBRC::entry]),
        std::pair(rules::Dec(20), 0));
    EXPECT_EQ(find_record(DBCE::by_number())[DBCE::entry], 0);
    const auto share = find_record(DBRB::by_head());
    EXPECT_EQ(std::pair(share[DBRB::centre], share[DBRB::entry]), std::pair(std::string("BAR"), 0));
}

TEST(ArchivesAsText, go_on_with_the_same_file_once_they_were_stopped)
{
    const Scratch folder;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    constexpr int lines = 500;
    std::string text = "CFCD\tCFDE\r";
    // Adding to 1000 keeps the codes equally long: C01000 up to C01499.
    for (int i = 0; i < lines; ++i)
        text += "C0" + std::to_string(1000 + i) + "\tBar\r";
    const FileSpec file = folder / "clienti.txt";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    Unattended asked;
    asked.stop_after = 2;  // the file is first compared with what has left
    EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
    const std::string told = asked.said.back();
    // Reads the number behind the first colon of the message, which is how many lines came in
    // before the stop.
    const int taken = std::atoi(told.c_str() + told.find(':') + 1);
    EXPECT_GT(taken, 0);
    EXPECT_LT(taken, lines);
    EXPECT_NE(told.find("importa di nuovo lo stesso file"), told.npos) << told;
    const Unattended again;
    EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
    // The second run may count only what the first one left. Had 120 of the 500 lines come in, it
    // would have to say 380.
    const std::string rest = "importate: " + std::to_string(lines - taken) + ", Errori: 0";
    EXPECT_NE(again.said.back().find(rest), told.npos) << again.said.back();
}

TEST(ArchivesAsText, that_are_damaged_are_refused_line_by_line)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // Columns may be named by the field's code or by its title, even mixed in one line.
    const std::string names = "CFCD\tRagione sociale\tCFNA\tCFDN\r";
    std::string noise(20'000, ' ');
    // A fixed seed gives the same noise in each run, so a failure can be repeated.
    std::mt19937 random(39);
    for (char& c : noise)
        c = static_cast<char>(random());
    const struct {
        std::string content;
        const char* outcome;
    } cases[] = {
        {"", "importate: 0, Errori: 0"},
        {names, "importate: 0, Errori: 0"},
        {names + "C00050\tAlfa\tuno\r", "importate: 0, Errori: 1"},          // words where a number stands
        {names + "C00051\tBeta\t999\r", "importate: 0, Errori: 1"},          // a list without that place
        {names + "C00052\tGamma\t\t31022026\r", "importate: 0, Errori: 1"},  // no day of the calendar
        {names + "C00053\t" + std::string(600, 'x') + "\r", "importate: 1, Errori: 0, Warning: 1"},  // cut
        {names + "C00054\tDelta", "importate: 0, Errori: 0"},                 // the line was cut off
        {names + "X+0055\tEta\r", "importate: 0, Errori: 1"},                 // neither customer nor supplier
        {names + "C00056\tTheta \xE2\x98\x83\r", "importate: 0, Errori: 1"},  // a letter that no record holds
        {noise, "importate: 0"},
    };
    // The cases share one company and one file name, and each file replaces the one before it. No
    // case may end in a failure of the whole import: what is wrong shows in the counts.
    for (const auto& c : cases) {
        const FileSpec file = folder / "clienti.txt";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(c.content))), 0);
        Unattended asked;
        // Says yes only to the question about missing column names; any other question gets a no.
        asked.decides = [](std::string_view question) {  // though the noise has none
            return question.find("non ha i nomi delle colonne") != question.npos;
        };
        EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
        ASSERT_FALSE(asked.said.empty());
        EXPECT_NE(asked.said.back().find(c.outcome), std::string::npos)
            << asked.said.back() << c.content.substr(0, 200);
        // Nine bytes are the five letters of the name, the space and the three bytes of the last
        // character. The .err file must hold the line unchanged, so that it can be corrected and
        // imported again.
        if (const std::size_t letter = c.content.find("Theta"); letter != c.content.npos) {
            EXPECT_NE(errors_in(folder).find(c.content.substr(letter, 9)), std::string::npos) << "as it came";
        }

        Code archive = 0;
        TextFields fields;
        // The same content, offered as a saved list of fields, must be refused as well.
        EXPECT_LT(read_field_list(file, archive, fields), 0);
    }
    // C00053 isn't among these, since its overlong name was only cut and the card came in with a
    // warning.
    for (const char* refused : {"C00050", "C00051", "C00052", "C00054", "C00056"})
        EXPECT_FALSE(has_record(DBCF::by_code(refused))) << refused;
}

// He reads which one to choose instead, and nothing of it comes in.
TEST(ArchivesAsText, into_another_archive_than_they_list_are_told_by_its_name)
{
    const Scratch folder;
    const Firm firm("counter");
    const FileSpec file = folder / "schede.txt";
    // Exports an archive with its column names and hands back the text. The calls in the table
    // below all write the same file, one after the other, so the text has to be read before the
    // next call.
    const auto exported = [&](Code archive) {
        const Unattended desk;
        const archinfo* const cards = archive_to_exchange(archive);
        EXPECT_GE(do_export({.archive = cards, .fields = all_text_fields(*cards), .names = true}, file), 0);
        return contents_of(file);
    };
    const struct {
        Code chosen;
        std::string text;
        const char* listed;  // empty: that one
    } cases[] = {
        {DBCF::code, exported(DBMG::code), "Articoli"},
        {DBCF::code, "Codice;Descrizione;U.M.;Prezzo di vendita\rX1;Vite;PZ;2\r", "Articoli"},
        {DBCF::code, exported(DBMV::code), "Movimenti di magazzino"},
        {DBMG::code, exported(DBCF::code), "Clienti e fornitori"},
        {DBDF::code, exported(DBCF::code), "Clienti e fornitori"},
        {DBDF::code, exported(DBOR::code), "Ordini clienti"},
        {DBCF::code, "Codice;Ragione sociale;Categoria;Zona;Rating\rC00090;Alfa;;;\r", ""},
        {DBMV::code, "Articolo;Quantità;Valore unitario\rTAZ;1;2\r", ""},
        {DBSK::code, "Conto;Descrizione\r60.01.900;Affitti\r", ""},
    };
    for (const auto& c : cases) {
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(c.text))), 0);
        Unattended asked;
        // Agrees to whatever is asked, so a cancelled import can't be due to a no from this user.
        asked.decides = [](std::string_view) { return true; };
        const archinfo* const chosen = archive_to_exchange(c.chosen);
        const Result done = do_import({chosen, all_text_fields(*chosen), TextImport::Does::store}, file);
        ASSERT_FALSE(asked.said.empty());
        // With an empty name the message must not speak of another archive at all, and the import
        // must not be cancelled. Testing the first character of listed decides which of the two
        // outcomes is due.
        const std::string listed = "elenca «" + std::string(c.listed) + "»";
        EXPECT_EQ(asked.said.back().find(listed) != std::string::npos, *c.listed != 0)
            << c.listed << ": " << asked.said.back();
        EXPECT_EQ(done == database::code::cancelled, *c.listed != 0) << done;
    }
}

// Cut to its length such a code would be that of another card.
TEST(ArchivesAsText, with_codes_that_are_too_long_touch_no_other_card)
{
    const Scratch folder;
    const Firm firm("emilia");
    const FileSpec file = folder / "schede.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // Reads the card afresh on each call, so that the comparison at the end sees what the imports
    // have done.
    const auto name
        = [](const char* code) { return std::string(find_record(DBCF::by_code(code))[DBCF::CFDE]); };
    const std::string before = name("C00002") + name("C00003");
    const auto take = [&](const std::string& text, TextImport::Does does) {
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        const Unattended asked;
        EXPECT_GE(do_import({customers, all_text_fields(*customers), does}, file), 0);
        // The words before the colon differ between storing and deleting. This piece fits both: no
        // card touched, one line refused.
        EXPECT_NE(asked.said.back().find(": 0, Errori: 1"), std::string::npos) << text << asked.said.back();
    };
    // Cut to six characters, C000022 would be C00002 and C000031 below would be C00003. Those are
    // the two cards whose names are compared before and after.
    take("Codice\tRagione sociale\rC000022\tTerza Ditta\r", TextImport::Does::store);
    take("Codice\rC000031\r", TextImport::Does::remove);
    EXPECT_EQ(name("C00002") + name("C00003"), before);
    EXPECT_NE(errors_in(folder).find(form_error_text(refusal::code_too_long)), std::string::npos);
}

// The second of two lines with one code would take the first one's card: a person has forgotten to change it.
TEST(ArchivesAsText, with_a_code_that_stands_twice_refuse_the_second_line)
{
    const struct {
        Code archive;
        const char* text;
        // In the first case C00123 and the first C00124 come in, which makes 2. The line with
        // c00123 is an error, as small and capital letters make no difference, and it says
        // something else than the first.
        int imported;
        // A repeated line that says the same as the first does no harm and counts here, like the
        // second C00124.
        int unchanged;
        // Where the first line is itself refused, as with BB45, the second is still an error.
        // Otherwise the card would come in with the data that somebody meant for another one.
        // Prices repeat only if list and article are both the same, so 1;taz between the two lines
        // of MAC is no error.
        int errors;
    } cases[] = {
        {DBCF::code,
            "Codice;Ragione sociale;Partita IVA\rC00123;Caffè;01234567897\rc00123;Caffè doppio;\r"
            "C00124;Bar\rC00124;Bar\r",
            2, 1, 1},
        {DBCF::code, "Codice;Ragione sociale\rC00001;Bar Aurora\rC00001;Bar Nuovo\r", 0, 1, 1},
        {DBCF::code, "Codice;Ragione sociale;Pagamento\rC00125;Caffè;BB45\rC00125;Ferramenta;\r", 0, 0, 2},
        {DBCF::code, "Codice;Ragione sociale;Pagamento\rC00001;Bar Aurora;BB45\rC00001;Altro;\r", 0, 0, 2},
        {DBMG::code, "Codice;Descrizione\rX1;Vite\rX1;Dado\r", 1, 0, 1},
        {DBMG::code, "Codice;Descrizione;Codice a barre\rX2;Vite;8,00123E+12\rx2;Dado;\r", 0, 0, 2},
        {DBLP::code, "N. listino;Articolo;Prezzo\r1;MAC;100\r1;taz;8\r1;MAC;90\r", 2, 0, 1},
    };
    // A trial run must announce the same counts as the real one. The company is opened anew for
    // each, since the second pass has to start from the same cards.
    for (const Writing pass : {Writing::check, Writing::commit}) {
        const Firm firm("stockroom");
        for (const auto& c : cases) {
            const Scratch folder;
            const FileSpec file = folder / "schede.txt";
            ASSERT_GE(replace_file(file, std::as_bytes(std::span(std::string_view(c.text)))), 0);
            // Prices are exchanged through a description of their own, not through the one that
            // the archive's code finds.
            const archinfo* const archive
                = c.archive == DBLP::code ? &list_prices() : getnamedarchinfo(c.archive);
            const Unattended asked;
            EXPECT_GE(
                do_import({.archive = archive, .fields = all_text_fields(*archive), .pass = pass}, file), 0);
            const std::string& said = asked.said.back();
            EXPECT_NE(said.find(formatted(": %d, Errori: %d,", c.imported, c.errors)), said.npos)
                << c.text << said << errors_in(folder);
            // The part about unchanged cards is said only if there are some, so with 0 it has to
            // be missing.
            EXPECT_EQ(said.find(formatted("uguali al file: %d", c.unchanged)) != said.npos, c.unchanged > 0)
                << c.text << said;
            EXPECT_NE(errors_in(folder).find("Righe del file con questo codice: 2 e "), said.npos);
        }
    }
}

// Files of other programs, as they are.
TEST(ArchivesAsText, come_from_any_spreadsheet)
{
    const Scratch folder;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // The texts differ in separator, quotes and character set. Country letters before a VAT number
    // are dropped, with or without a space, so IT00488410010 becomes 00488410010. Thirteen digits
    // are too many, and a telephone as 3,93331E+11 has lost its last digits, so both lines are
    // refused. In the last text the bytes E0, B0 and 92 are à, ° and ’ of Windows-1252.
    const struct {
        const char* text;
        const char* name;  // none: refused
        const char* vat_number;
    } cases[] = {
        {"Codice,Ragione sociale,Località\nC00301,\"Rossi, Bar\",Rimini\n", "Rossi, Bar", ""},
        {"\"Codice\",\"Ragione sociale\",\"Partita IVA\"\nC00301,Bar,IT00488410010\n", "Bar", "00488410010"},
        {"Codice;Ragione sociale;Partita IVA\nC00301;Bar;it 00488410010\n", "Bar", "00488410010"},
        {"Codice;Ragione sociale;Partita IVA\nC00301;Bar;DE123456789\n", "Bar", "123456789"},
        {"Codice;Ragione sociale;Partita IVA\nC00301;Bar;NL123456789B01\n", "Bar", "123456789B01"},
        {"Codice;Ragione sociale;Partita IVA\nC00301;Bar;1234567890123\n", nullptr, ""},
        {"Codice;Ragione sociale;Telefono\nC00301;Bar;3,93331E+11\n", nullptr, ""},
        {"Codice;Ragione sociale\nC00301;Citt\xE0 1\xB0 d\x92Oro\n", "Città 1° d’Oro", ""},
    };
    for (const auto& c : cases) {
        const FileSpec file = folder / "clienti.csv";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(std::string_view(c.text)))), 0);
        const Unattended asked;
        EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
        const auto customer = find_record(DBCF::by_code("C00301"));
        EXPECT_EQ(bool(customer), c.name != nullptr) << c.text << asked.said.back();
        // A record that wasn't found reads as empty fields, so refused lines can be compared in
        // the same way.
        EXPECT_EQ(customer[DBCF::CFDE], c.name ? c.name : "") << c.text;
        EXPECT_EQ(customer[DBCF::CFPI], c.vat_number) << c.text;
        // Removes the card again, so that the next text creates C00301 instead of changing it.
        EXPECT_TRUE(!customer || remove_record(customer).ok());
    }
    const FileSpec file = folder / "clienti.csv";
    const std::string text = "Sigla,Nome,Paese\nC00301,Bar,Rimini\n";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    // Commas also part the first text above, but under these titles the import gives up with an
    // error of its own instead of guessing.
    EXPECT_EQ(do_import({customers, all_text_fields(*customers)}, file), refusal::separator_unknown);
}

TEST(ArchivesAsText, have_the_prices_of_articles_as_other_programs_call_them)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("stockroom");
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    // The four files build on one another. 10,00 with 22 per cent VAT gives 12.20. Then 14,64 with
    // VAT gives 12.00 without, and 24,40 gives 20.00, now with the rate taken from the card
    // because the file has no such column. The cost at last goes to the first supplier and leaves
    // both prices alone.
    for (const std::string text : {"Codice;Descrizione;IVA;Prezzo di vendita\nVITE;Vite;22;€ 10,00\n",
             "Codice;Descrizione;IVA;Prezzo con IVA\nVITE;Vite;22;\"14,64 €\"\n",
             "Codice;Prezzo con IVA\nVITE;24,40\n", "Codice;Costo\nVITE;7,5\n"}) {
        const FileSpec file = folder / "articoli.csv";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        EXPECT_GE(do_import({articles, all_text_fields(*articles)}, file), 0);
        const auto article = find_record(DBMG::by_code("VITE"));
        const std::string prices = shown(article[DBMG::sale_price].euro) + ' '
            + shown(article[DBMG::price_with_vat].euro) + ' '
            + shown(article[DBMG::supplier[0]][DBMG::Supplier::price].euro);
        // Picks what is due by a piece that only one of the files contains. The first file is what
        // remains.
        EXPECT_EQ(prices,
            text.find("Costo") != text.npos       ? "20.00 24.40 7.50"
                : text.find("24,40") != text.npos ? "20.00 24.40 0.00"
                : text.find("14,64") != text.npos ? "12.00 14.64 0.00"
                                                  : "10.00 12.20 0.00")
            << text << errors_in(folder);
    }
}

// Titles that nobody knows would become a card, and all columns stand in wrong fields.
TEST(ArchivesAsText, without_names_ask_first)
{
    const Scratch folder;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    const FileSpec file = folder / "clienti.csv";
    const std::string text = "Sigla;Ragione sociale;Paese;Fiscale\nC00331;Viola;Rimini;01234567897\n";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    Unattended asked;
    // The question has to show the titles as they were read, so that the user can judge. The
    // answer is no, and then neither a result of success nor a card may follow.
    asked.decides = [](std::string_view question) {
        EXPECT_NE(question.find("Sigla, Ragione sociale"), question.npos) << question;
        return false;
    };
    EXPECT_FALSE(do_import({customers, all_text_fields(*customers)}, file).ok());
    EXPECT_FALSE(find_record(DBCF::by_code("C00331")));
}

// As editors leave it. A line that lacks fields may have been cut off.
TEST(ArchivesAsText, have_a_last_line_without_its_end_when_it_is_whole)
{
    const Scratch folder;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // The first line has all three fields and counts although its \r is missing. The second stops
    // after two fields and is left out, so the name is still the one from the first round: both
    // rounds use the same company.
    for (const auto& [line, name] :
        {std::pair("C00001\tBar Uno\tParma", "Bar Uno"), {"C00001\tBar Du", "Bar Uno"}}) {
        const FileSpec file = folder / "clienti.txt";
        const std::string text = "Codice\tRagione sociale\tLocalità\rC00002\tHotel\t\r" + std::string(line);
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        const Unattended asked;
        EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
        EXPECT_EQ(find_record(DBCF::by_code("C00001"))[DBCF::CFDE], name) << asked.said.back();
    }
}

TEST(ArchivesAsText, in_two_bytes_a_letter_say_so)
{
    const Scratch folder;
    const Firm firm("emilia");
    const FileSpec file = folder / "clienti.txt";
    // The length is given because the text contains zero bytes, and without it the view would end
    // after three. The literal is split since the C would otherwise be read as a further digit of
    // \xFE. The first two bytes are the mark of little-endian UTF-16.
    const std::string_view text("\xFF\xFE"
                                "C\0o\0d\0",
        8);
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    EXPECT_EQ(do_import({getnamedarchinfo(DBCF::code)}, file), refusal::text_is_utf16);
}

TEST(ArchivesAsText, tell_the_level_of_an_account_by_its_code)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("emilia");
    const FileSpec file = folder / "conti.txt";
    // There is no column for the level. It follows from the parts of the code: 95 is 1, 95.01 is 2
    // and 95.01.001 is 3. Each account stands after the one that it belongs to.
    const std::string text = "PCCD\tDescrizione\r95\tMezzi\r95.01\tNavi\r95.01.001\tBarche\r";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    const archinfo* const accounts = getnamedarchinfo(DBSK::code);
    EXPECT_GE(do_import({accounts, all_text_fields(*accounts)}, file), 0);
    for (const auto& [code, level] : {std::pair("95", 1), std::pair("95.01", 2), std::pair("95.01.001", 3)})
        EXPECT_EQ(find_record(DBSK::by_code(code))[DBSK::level], level) << code << errors_in(folder);
}

TEST(ArchivesAsText, have_amounts_as_any_spreadsheet_writes_them)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("emilia");
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    const struct {
        std::string code;
        std::string typed;
        std::int64_t cents;  // 0: refused
    } cases[] = {
        {"C00061", "1.234,50", 123450},
        {"C00062", "12.50", 1250},
        {"C00063", "12,5", 1250},
        {"C00064", "1.234", 0},  // a thousand, or little more than one
        {"C00065", "molto", 0},
    };
    // All amounts go into one file, so the refused lines also show that they don't keep the others
    // from coming in.
    std::string text = "CFCD\tRagione sociale\tCFFI\r";
    for (const auto& c : cases)
        text += c.code + "\tAlfa\t" + c.typed + '\r';
    const FileSpec file = folder / "clienti.txt";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
    for (const auto& c : cases) {
        const auto customer = find_record(DBCF::by_code(c.code));
        EXPECT_EQ(bool(customer), c.cents != 0) << c.typed;
        // The cents are read with two decimals: 123450 is 1234.50. For a refused line no record is
        // found, and its amount is 0 like the cents of the case.
        EXPECT_EQ(customer[DBCF::CFFI].euro, rules::Dec(c.cents, 2)) << c.typed;
    }
}

// What a person finds in the archive after each file; every one is imported twice, and the second time
// nothing is left to change.
TEST(ArchivesAsText, change_what_the_file_says_and_no_more)
{
    const Scratch folder;
    const Firm firm("stockroom");
    // Gives MAC the price with VAT that the first file will repeat. Of its two prices only 20,00
    // is then new, so the other has to follow it to 24.40 instead of holding on to 231.80.
    auto shop = find_record(DBMG::by_code("MAC"));
    shop.set(DBMG::price_with_vat, {0, rules::Dec::typed("231,8")});
    ASSERT_GE(store_record(shop), 0);
    Record<TBPI::Stored> summary;
    // Two records that differ in the settlement and have 100 and 200 as their amounts. The last
    // file brings 7,00 for both, and the amounts must stay as they are.
    for (const int settlement : {1, 2}) {
        summary.set(TBPI::vat_register, "01").set(TBPI::vat_code, "22").set(TBPI::settlement, settlement);
        ASSERT_GE(store_record(summary.set(TBPI::taxable, {0, settlement * 100}), 0), 0);
    }
    const auto article = [](std::string_view code) { return find_record(DBMG::by_code(code)); };
    const auto price = [&](std::string_view code) {
        const auto found = article(code);
        return shown(found[DBMG::sale_price].euro) + " " + shown(found[DBMG::price_with_vat].euro);
    };
    const auto name
        = [](std::string_view code) { return std::string(find_record(DBCF::by_code(code))[DBCF::CFDE]); };
    const auto telephone = [] { return std::string(find_record(DBCF::by_code("C00001"))[DBCF::CFte]); };
    // Joins the amounts of all records into one text, so that a record added or lost would show as
    // well.
    const auto taxable = [] {
        std::string all;
        for (const auto& one : scan(TBPI::by_register()))
            all += shown(one[TBPI::taxable].euro) + ' ';
        return all;
    };
    const struct {
        Code archive;
        bool prices_with_vat;
        std::string content;
        std::function<std::string()> look;
        const char* expected;
    } cases[] = {
        {DBMG::code, false, "MGCD\tMGPR\tMGPV\rMAC\t20,00\t231,80\r", [&] { return price("MAC"); },
            "20.00 24.40"},
        {DBMG::code, true, "MGCD\tMGPR\rMAC\t110,00\r", [&] { return price("MAC"); }, "110.00 134.20"},
        {DBMG::code, false, "MGCD\tMGDE\rmac\tMacinino\r",
            [&] { return std::string(article("MAC")[DBMG::description]); }, "Macinino"},
        {DBMG::code, false, "MGCD\tFornitore\rTAZ\tF00004\r",
            [&] { return std::string(article("TAZ")[DBMG::supplier[0]][DBMG::Supplier::party]); }, "F00004"},
        {DBCF::code, false, "CFCD\tMie note\tCFDE\t\rC00001\t12\tBar Uno\t\r", [&] { return name("C00001"); },
            "Bar Uno"},
        {DBCF::code, false, "CFCD\tCFte\rC00001\t0522111111\r", telephone, "0522111111"},
        {DBCF::code, false, "CFCD\tCFDE\tCFte\rC00001\tBar Uno\t522111111\rC00091\tNuovo\t0522333333\r",
            telephone, "0522111111"},  // a spreadsheet has had it; the new one was typed as text
        {DBSK::code, false, "PCCD\tPCDE\tLivello\r95\tNuovi\t1\r95.01\tConto\t2\r",
            [] { return std::string(find_record(DBSK::by_code("95.01"))[DBSK::description]); }, "Conto"},
        {TBPI::code, false, "PIRI\tPIAI\tPInl\tPIim\r01\t22\t1\t7,00\r01\t22\t2\t7,00\r", taxable,
            "100.00 200.00 "},
    };
    // The cases run in one company and in this order. The telephone without its zero, for
    // instance, is compared with the number that the case before it has stored.
    for (const auto& c : cases) {
        // The option changes nothing in the meaning of the column: 110,00 is still the price
        // without VAT, and 134.20 follows from it.
        turn(program_option::sale_prices_with_vat, c.prices_with_vat);
        const FileSpec file = folder / "schede.txt";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(c.content))), 0);
        const archinfo* const archive = getnamedarchinfo(c.archive);
        for (const bool again : {false, true}) {
            Unattended asked;
            // Only the column of private notes may be passed over; any other question gets a no
            // and would show up as a failed import.
            asked.decides
                = [](std::string_view question) { return question.find("Mie note") != question.npos; };
            EXPECT_GE(do_import({archive, all_text_fields(*archive)}, file), 0);
            EXPECT_EQ(c.look(), c.expected) << c.content << asked.said.back();
            // The first round may or may not change something. In the second the import must find
            // nothing to do and no errors, which shows that it compares values and not their
            // spelling.
            const bool is_same = asked.said.back().find("importate: 0, Errori: 0") != std::string::npos;
            EXPECT_TRUE(is_same || !again) << c.content << asked.said.back();
        }
    }
}

// A price under a misspelt name isn't "already the same": nothing is imported before somebody has read so.
TEST(ArchivesAsText, with_a_column_of_an_unknown_name_ask_first)
{
    const Scratch folder;
    const Firm firm("stockroom");
    const FileSpec file = folder / "prezzi.txt";
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    const auto name = [] { return std::string(find_record(DBMG::by_code("MAC"))[DBMG::description]); };
    // The two descriptions differ, so that in the second round the new text can't already be there
    // from the first.
    for (const auto& [unknown, description] :
        {std::pair<std::string, std::string>("Prezo", "Macinino"), {"Descrizione 1", "Macinatore"}}) {
        const std::string text = "Codice\tDescrizione\t" + unknown + "\rMAC\t" + description + "\t777\r";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        // The no comes first, while the card still has its old description. After the yes the
        // known columns are imported although the unknown one stays.
        for (const bool agrees : {false, true}) {
            Unattended asked;
            asked.decides = [&](std::string_view question) {
                // The name must stand on a line of its own, exactly as the file has it.
                EXPECT_TRUE(question.find('\n' + unknown + '\n') != question.npos) << question;
                return agrees;
            };
            EXPECT_EQ(do_import({articles, all_text_fields(*articles)}, file).ok(), agrees) << unknown;
            EXPECT_EQ(name() == description, agrees) << unknown;
        }
    }
}

TEST(ArchivesAsText, name_each_column_so_that_people_and_spreadsheets_know_it)
{
    const Firm firm("emilia");
    for (const archinfo* archive : archives_as_text(TextWay::out)) {
        const TextFields all = all_text_fields(*archive);
        const std::string line = names_line(*archive, all);
        // Reads the line of names back, which must yield the same fields in the same order. Two
        // columns with one name, or a name that the import doesn't know, would fail here.
        const auto named = named_fields(*archive, line);
        ASSERT_TRUE(named && named->size() == all.size()) << archive->definition->name;
        std::string_view rest = line;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const std::string name = next_field(rest);
            EXPECT_EQ((*named)[i].item.id, all[i].item.id) << archive->definition->name << ": " << name;
            // A spreadsheet would take a cell that begins with one of these characters for a
            // formula.
            EXPECT_EQ(name.substr(0, 1).find_first_of("=+-@"), name.npos)
                << archive->definition->name << ": " << name;
        }
    }
}

TEST(ArchivesAsText, take_a_tick_as_a_word)
{
    const Scratch folder;
    const Firm firm("emilia");
    const FileSpec file = folder / "clienti.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // The expected values alternate, so each file has to change the field and no earlier value can
    // pass for the new one. The digit 1 means not ticked here, unlike x.
    for (const auto& [word, ticked] : {std::pair("sì", true), std::pair("No", false), std::pair("x", true),
             std::pair("1", false), std::pair("TRUE", true), std::pair("FALSE", false), std::pair("S", true),
             std::pair("n", false)}) {
        const std::string text = "Codice\tPrivato\rC00001\t" + std::string(word) + '\r';
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        const Unattended asked;
        EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
        EXPECT_EQ(find_record(DBCF::by_code("C00001"))[DBCF::CFPV], ticked)
            << word << asked.said.back() << errors_in(folder);
    }
}

// Nothing that the file says may stay out as if it had come in.
TEST(ArchivesAsText, tell_of_values_that_a_locked_field_did_not_take)
{
    const Scratch folder;
    const Firm firm("emilia");
    const FileSpec file = folder / "clienti.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // The card C00003 doesn't take a date of birth. The import still succeeds, but a warning has
    // to say that the value stayed out.
    const std::string text = "Codice\tData di nascita\rC00003\t2026-02-28\r";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    const Unattended asked;
    EXPECT_GE(do_import({customers, all_text_fields(*customers)}, file), 0);
    EXPECT_NE(asked.said.back().find("Warning: 1"), std::string::npos) << asked.said.back();
}

TEST(ArchivesAsText, that_delete_customers_tell_who_still_owes_money)
{
    const Scratch folder;
    const Firm firm("booked");
    const FileSpec file = folder / "clienti.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    const std::string text = "Codice\rC00001\r";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    const Unattended asked;
    EXPECT_GE(do_import({customers, all_text_fields(*customers), TextImport::Does::remove}, file), 0);
    // The customer counts as deleted and not as an error. The warning, and the count of cards that
    // are used elsewhere, tell the user that something still hangs on him.
    EXPECT_NE(asked.said.back().find("Schede eliminate: 1, Errori: 0, Warning: 1"), std::string::npos)
        << asked.said.back();
    EXPECT_NE(asked.said.back().find("da eliminare, perché sono usate altrove: 1"), std::string::npos)
        << asked.said.back();
}

// Somebody has taken a wrong list back, and brings the right one.
TEST(ArchivesAsText, have_customers_again_who_were_marked_as_deleted)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("booked");
    const FileSpec file = folder / "clienti.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // Writes the text, imports it and returns the last message. Unless told otherwise it commits.
    const auto take = [&](TextImport::Does does, const std::string& text, Writing pass = Writing::commit) {
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        EXPECT_GE(do_import({customers, all_text_fields(*customers), does, pass}, file), 0);
        return desk.said.back();
    };
    // Looks the card up on each call, because a copy would not show the mark that an import has
    // set or taken away.
    const auto party = [] { return find_record(DBCF::by_code("C00001")); };
    const std::string name = party()[DBCF::CFDE];
    const std::string number = party()[DBCF::CFPI];
    // Three ways to bring the customer back: with his code and name, with his code and a new
    // telephone, and with a bare C as the code, where only name and VAT number can tell who he is.
    const std::string lines[]
        = {"Codice;Ragione sociale\rC00001;" + name + '\r', "Codice;Telefono\rC00001;059 99\r",
            "Codice;Ragione sociale;Partita IVA\rC;" + name + ';' + number + '\r'};
    for (const std::string& text : lines) {
        take(TextImport::Does::remove, "Codice\rC00001\r");
        ASSERT_TRUE(party()[any_card::deleted]) << desk.said.back();
        // A trial run must leave the mark on the card. Only the same import with commit takes it
        // off.
        take(TextImport::Does::store, text, Writing::check);
        EXPECT_TRUE(party()[any_card::deleted]) << text;
        const std::string said = take(TextImport::Does::store, text);
        EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << errors_in(folder);
        EXPECT_NE(said.find("di nuovo in uso: 1"), said.npos) << said;
        EXPECT_FALSE(party()[any_card::deleted]) << text;
    }
    // The telephone came with the second text and has outlasted the deletion and return of the
    // third.
    EXPECT_EQ(party()[DBCF::CFte], "059 99");
    int called_so = 0;
    // The bare C must have led to the old card. Had it made a new one, the name would be found
    // twice.
    for ([[maybe_unused]] const auto& one : scan(DBCF::by_name(name)))
        ++called_so;
    EXPECT_EQ(called_so, 1);
}

// Their other columns may be out of date, or name whom nobody knows.
TEST(ArchivesAsText, that_delete_cards_go_by_their_codes_alone)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("counter");
    const FileSpec file = folder / "articoli.txt";
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    // The maker is unknown and the price isn't a number, so storing this line fails. Deleting it
    // looks at TAZ alone.
    const std::string text = "Codice;Produttore;Prezzo di vendita\rTAZ;Nessuno si chiama così;dodici\r";
    const auto take = [&](TextImport::Does does) {
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        // Both runs are trials, so the article is still there for the second one.
        EXPECT_GE(do_import({articles, all_text_fields(*articles), does, Writing::check}, file), 0);
        return desk.said.back();
    };
    EXPECT_NE(take(TextImport::Does::store).find("Errori: 1"), std::string::npos) << desk.said.back();
    EXPECT_NE(take(TextImport::Does::remove).find("Errori: 0"), std::string::npos) << errors_in(folder);
}

// A spreadsheet has saved the list: the name tells whether the article is meant.
TEST(ArchivesAsText, that_delete_cards_find_codes_that_have_lost_zeros)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("stockroom");
    const FileSpec file = folder / "articoli.txt";
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    Record<DBMG::Stored> article;
    ASSERT_GE(store_record(article.set(DBMG::MGCD, "00123").set(DBMG::description, "Caffè"), 0), 0);
    // 123 could be 00123 without its zeros. With Tazza as the name it's taken for another article
    // and 00123 stays; with Caffè it's the same one and goes. The line that spares the article has
    // to come first.
    for (const auto& [line, stays] : {std::pair("123;Tazza", true), std::pair("123;Caffè", false)}) {
        const std::string text = std::string("Codice;Descrizione\r") + line + '\r';
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        EXPECT_GE(do_import({articles, all_text_fields(*articles), TextImport::Does::remove}, file), 0);
        EXPECT_EQ(has_record(DBMG::by_code("00123")), stays) << line << desk.said.back();
    }
}

TEST(ArchivesAsText, that_delete_prices_go_by_list_and_article)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("stockroom");
    const FileSpec file = folder / "prezzi.txt";
    const auto take = [&](TextImport::Does does, const std::string& text) {
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        EXPECT_GE(do_import({&list_prices(), all_text_fields(list_prices()), does}, file), 0);
        return desk.said.back();
    };
    take(TextImport::Does::store, "Listino;Articolo;Prezzo\r1;MAC;100\r1;TAZ;8\r");
    // The word in the price column must not matter, since list 1 and article MAC already say which
    // price is meant.
    const std::string said = take(TextImport::Does::remove, "Listino;Articolo;Prezzo\r1;MAC;dodici\r");
    EXPECT_NE(said.find("Schede eliminate: 1, Errori: 0"), said.npos) << said << errors_in(folder);
    const auto has_price = [](const char* article) {
        // Prices are filed under the article's number, so its code has to be looked up first.
        return has_record(DBLP::by_list(1, find_record(DBMG::by_code(article)).id));
    };
    EXPECT_FALSE(has_price("MAC"));
    EXPECT_TRUE(has_price("TAZ"));
}

// Their codes repeat: a rate has a line for each year.
TEST(ArchivesAsText, that_delete_cards_without_a_code_of_their_own_go_by_all_columns)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("emilia");
    const FileSpec file = folder / "aliquote.txt";
    for (const int year : {2025, 2026})
        ASSERT_GE(store_record(Record<TBIC::Stored>().set(TBIC::vat_code, "22").set(TBIC::year, year), 0), 0);
    // Both records have code 22. The year must single out the one for 2026, and the loop below
    // checks that just the one for 2025 remains.
    const std::string text = "Aliquota;Anno\r22;2026\r";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    const archinfo* const shares = getnamedarchinfo(TBIC::code);
    EXPECT_GE(do_import({shares, all_text_fields(*shares), TextImport::Does::remove}, file), 0);
    EXPECT_NE(desk.said.back().find("Schede eliminate: 1, Errori: 0"), std::string::npos)
        << desk.said.back() << errors_in(folder);
    int left = 0;
    for (const auto& share : scan(TBIC::by_code("22"))) {
        EXPECT_EQ(share[TBIC::year], 2025);
        ++left;
    }
    EXPECT_EQ(left, 1);
}

TEST(ArchivesAsText, that_delete_cards_say_which_are_not_there)
{
    const Scratch folder;
    const Unattended desk;
    const Firm firm("emilia");
    const FileSpec file = folder / "clienti.txt";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    const std::string text = "Codice\rC77777\r";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    EXPECT_GE(do_import({customers, all_text_fields(*customers), TextImport::Does::remove}, file), 0);
    const std::string errors = errors_in(folder);
    // The reason stands as a comment line above the refused line, and that line follows as it was,
    // so the .err file can serve as the next import.
    EXPECT_NE(errors.find("\r// Manca: Clienti e fornitori C77777\rC77777"), errors.npos) << errors;
    // No comment line without a text may be written.
    EXPECT_EQ(errors.find("// \r"), errors.npos) << errors;
}

TEST(ArchivesAsText, say_how_many_articles_they_leave_out)
{
    const Scratch folder;
    const Firm firm("counter");
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    const Unattended asked;
    // The result is the number of articles written. The kit isn't among the four, and the message
    // has to say so.
    EXPECT_EQ(do_export({articles, all_text_fields(*articles)}, folder / "articoli.txt"), 4);
    EXPECT_NE(asked.said.back().find("perché sono kit: 1"), std::string::npos) << asked.said.back();
}

TEST(ArchivesAsText, keep_the_number_of_a_price_list_that_was_deleted)
{
    const Firm firm("emilia");
    // No list 77 was made here. The check of the stored record lets the number pass, whereas
    // NamedCodes reports it as missing.
    Record<DBOF::Stored> quote;
    quote.set(DBOF::price_list, 77);
    EXPECT_EQ(missing_code(DBOF::code, quote.bytes()), 0);
    EXPECT_TRUE(NamedCodes().missing(DBOF::code, quote.bytes())) << "nobody types it any more";
}

TEST(ArchivesAsText, keep_a_list_of_fields)
{
    const Scratch folder;
    const Firm firm("emilia");
    const archinfo& customers = *getnamedarchinfo(DBCF::code);
    TextFields three = all_text_fields(customers);
    // A short list whose first and last fields change places, so that a file which lost the order
    // or fell back on all fields would be noticed.
    three.resize(3);
    std::swap(three[0], three[2]);
    const FileSpec file = folder / "Lista campi.viel";
    ASSERT_GE(write_field_list(file, customers.code, three), 0);
    // The file has 6 bytes ahead of the fields and 36 for each of them, here 114 in all. Lists
    // that users have saved depend on this size.
    EXPECT_EQ(std::filesystem::file_size(file), 6 + 3 * 36);
    Code archive = 0;
    TextFields read;
    ASSERT_EQ(read_field_list(file, archive, read), 0);
    EXPECT_EQ(archive, customers.code);
    ASSERT_EQ(read.size(), 3u);
    for (std::size_t i = 0; i < 3; ++i)
        EXPECT_EQ(read[i].title, three[i].title);
}

}
