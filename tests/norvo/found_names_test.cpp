// Whoever looks for a name finds every record beside which a list shows it, though the name stands on another
// card.
#include "database/records.h"
#include "desk_fixture.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/name_search.h"
#include "norvo/cards/opening.h"
#include "records/DBAG.h"
#include "records/DBAQ.h"
#include "records/DBCE.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBDF.h"
#include "records/DBDI.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBMC.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPE.h"
#include "records/DBPM.h"
#include "records/DBPR.h"

namespace norvo {
namespace {

using platform::Key;
using platform::modifier::command;

// The journal and the open items are those of the month, in which the hotel has entries 2 to 4.
class FoundNames : public Desk {
protected:
    // The expected counts include records of this seed, beside those that the tests add.
    FoundNames()
        : Desk("booked")
    {
    }

    // Writes one new record for each value with nothing but this field set. The archive follows
    // from the type of the field, so a value can't end up in another one.
    template <class Of>
    static void add(const TypedField<Of, std::string>& field, std::initializer_list<const char*> values)
    {
        for (const char* value : values)
            ASSERT_GT(ZRTPutRecordFromRecID(Of::code, 0, Record<Of>().set(field, value)), 0);
    }
    static void add_payee(const char* code, const char* name, const char* first_name)
    {
        Record<DBPE::Stored> payee;
        payee.set(DBPE::PECD, code).set(DBPE::PECO, name).set(DBPE::PENO, first_name);
        ASSERT_GT(ZRTPutRecordFromRecID(DBPE::code, 0, payee), 0);
    }

    // How many rows the list has afterwards, and what it says of them.
    std::pair<int, std::string> find(Code code, const std::string& typed)
    {
        // Searches as a person would: open the list, Command-F, type, Enter. The two empty steps
        // give the program turns to finish before the rows are counted.
        EXPECT_TRUE(open_and_stack_arch(archive(code)));
        play({type("F", command), type(typed), key(Key::enter), [] {}, [] {}});
        const ListView& view = shared_list(archive(code))->view;
        // Row count and words are taken before the windows close, since view is only a reference
        // into the shared list.
        const std::pair found {view.rows(), view.how_selected()};
        close_windows();
        return found;
    }
};

}

TEST_F(FoundNames, in_every_archive_whose_list_shows_them)
{
    // C00002 stands twice and C00001 once, so a search that finds the right customer gives 2 rows,
    // and one that finds everybody gives 3.
    const std::initializer_list<const char*> parties {"C00002", "C00001", "C00002"};
    add(DBFD::party, parties);
    add(DBEF::party, parties);
    add(DBDI::party, parties);
    add(DBMC::party, parties);
    add(DBMV::party, parties);
    add(DBDF::party, parties);
    add(DBOF::party, parties);
    add(DBOR::party, parties);
    add(DBAQ::party, {"F00004", "F00005", "F00004"});
    add(DBCS::CScf, parties);
    add(DBCE::CEDE, {"Furgone", "Carrello", "Furgone frigo"});
    // These documents carry a name of their own. "hotel" therefore finds 3: two through customer
    // C00002 and "Hotel Miramare" by its own text. "miramare" finds just the two written here.
    add(DBDF::name, {"Hotel Miramare", "Pensione Miramare"});
    // Two payees share a surname. "bianchi" finds both cards, while "bianchi laura" has to lead to
    // P1 alone, which two of the three payments below refer to.
    add_payee("P1", "Bianchi", "Laura");
    add_payee("P2", "Bianchi", "Luca");
    add(DBPM::payee, {"P1", "P2", "P1"});
    // The words are compared as well as the count, because they tell which field was searched and
    // whether the text stood at the beginning or further on.
    const struct {
        Code archive;
        const char* typed;
        int rows;
        const char* words;
    } cases[] = {
        {DBPN::code, "hotel", 3, "Nome o descrizione inizia con \"hotel\""},
        {DBPN::code, "gabbiano", 3, "Nome o descrizione contiene \"gabbiano\""},
        {DBPN::code, "F00004", 2, "Nome o descrizione inizia con \"F00004\""},
        {DBPA::code, "gabbiano", 2, "Cliente/fornitore contiene \"gabbiano\""},
        {DBPA::code, "C00002", 2, "Cliente/fornitore inizia con \"C00002\""},
        {DBFD::code, "hotel", 2, "Cliente/fornitore inizia con \"hotel\""},
        {DBEF::code, "hotel", 2, "Cliente inizia con \"hotel\""},
        {DBDI::code, "hotel", 2, "Ragione sociale inizia con \"hotel\""},
        {DBMC::code, "gabbiano", 2, "Ragione sociale contiene \"gabbiano\""},
        {DBMV::code, "hotel", 2, "Cliente/fornitore inizia con \"hotel\""},
        {DBDF::code, "miramare", 2, "Ragione sociale contiene \"miramare\""},
        {DBDF::code, "hotel", 3, "Cliente inizia con \"hotel\""},  // also one that another is called now
        {DBOF::code, "hotel", 2, "Cliente inizia con \"hotel\""},
        {DBOR::code, "hotel", 2, "Cliente inizia con \"hotel\""},
        {DBAQ::code, "padano", 2, "Fornitore contiene \"padano\""},
        {DBCS::code, "hotel", 2, "Cliente/fornitore inizia con \"hotel\""},
        {DBCE::code, "furgone", 2, "Descrizione inizia con \"furgone\""},
        {DBPM::code, "bianchi laura", 2, "Nome inizia con \"bianchi laura\""},
        {DBPE::code, "bianchi", 2, "Cognome o ditta contiene \"bianchi\""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(find(c.archive, c.typed), (std::pair {c.rows, std::string(c.words)}))
            << code_text(c.archive) << ' ' << c.typed;
}

TEST_F(FoundNames, or_the_words_that_stand_in_their_place)
{
    // Two of the three descriptions begin with "Affitto". A count of 2 also shows that no entry of
    // the seed is taken for one.
    for (const char* description : {"Affitto di marzo", "Cassa", "Affitto del magazzino"}) {
        JournalEntry entry = new_entry(DBPN::general, "INC", Kt2ToDate(2026, 3, 31));
        entry.rows = {{"31.02.005", "14.01.001", "", 500, 500, description}};
        ASSERT_GT(write_entry(entry), 0);
    }
    EXPECT_EQ(find(DBPN::code, "affitto").first, 2);
}

TEST_F(FoundNames, where_a_code_is_wanted)
{
    add_payee("P1", "Bianchi", "Laura");
    add_payee("P2", "Neri", "Luca");
    // Here the search is called directly, without a window. It gives back ids, so the record is
    // read again to see that it is P1 and not Neri.
    const auto called = find_called(archive(DBPE::code), list_logic(DBPE::code), "bianchi").cards;
    ASSERT_EQ(called.size(), 1u);
    EXPECT_EQ(record_by_id<DBPE::Stored>(called[0].id)[DBPE::PECD], "P1");
}

TEST_F(FoundNames, and_days_whatever_the_key_says)
{
    const DayNumber day = Kt2ToDate(2026, 2, 16);
    // The first and third order share the day and the second is one day later, so an exact search
    // finds 2.
    for (const DayNumber each : {day, DayNumber(day + 1), day})
        ASSERT_GT(ZRTPutRecordFromRecID(DBOR::code, 0, Record<DBOR::Stored>().set(DBOR::date, each)), 0);
    EXPECT_EQ(find(DBOR::code, "16/02/2026"), (std::pair {2, std::string("Data è \"16/02/2026\"")}));
    // Dashes, a month without its zero and a year of two digits mean the same day.
    EXPECT_EQ(find(DBOR::code, "16-2-26").first, 2);
}

TEST_F(FoundNames, by_letters_typed_in_the_list)
{
    // Customer C00002 is on the first and third record. Both "hot" and "gabb" are expected at row
    // 3, the last of the rows that fit.
    add(DBMC::party, {"C00002", "C00001", "C00002", "C00003"});
    ASSERT_GT(ZRTPutRecordFromRecID(
                  DBAG::code, 0, Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::name, "Marta Sala")),
        0);
    // A1 is on the second and third record, so "mart" and "sala" both give row 3 through the name
    // on the agent's card. Only A3 has the other article, which puts "macch" at row 4.
    for (const char* agent : {"A2", "A1", "A1", "A3"})
        ASSERT_GT(ZRTPutRecordFromRecID(DBPR::code, 0,
                      Record<DBPR::Stored>()
                          .set(DBPR::agent, agent)
                          .set(DBPR::article, agent[1] == '3' ? "MACCHINA" : "ZUCCHERO")),
            0);
    // Rows count from 1, and 0 means that nothing fits. Among the customers "gabb" finds row 2
    // while the shorter "ga" finds nothing.
    const struct {
        Code archive;
        const char* typed;
        int row;
    } cases[] = {{DBPN::code, "hot", 4}, {DBMC::code, "hot", 3}, {DBCF::code, "gabb", 2},
        {DBCF::code, "ga", 0}, {DBPN::code, "gabb", 4}, {DBMC::code, "gabb", 3}, {DBMC::code, "999", 0},
        {DBPR::code, "mart", 3}, {DBPR::code, "sala", 3}, {DBPR::code, "macch", 4}, {DBPR::code, "99", 0},
        {DBPN::code, "16/03/2026", 3}, {DBPN::code, "16/03/2025", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(ListView(archive(c.archive)).row_from(c.typed), c.row)
            << code_text(c.archive) << ' ' << c.typed;
}

}
