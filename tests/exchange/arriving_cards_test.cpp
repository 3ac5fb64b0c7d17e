/*
 * Plays both sides of an exchange on one archive: cards are stored and exported, their text is
 * kept and often altered, and the import then reads it as if another installation had sent it. The
 * checks look at the archives, at the logs .err and .msg, and at the files left in the incoming
 * folder. As the sender's own cards usually stay in the archive, counts include them, and some
 * tests delete or change them first so that the arrival can be told apart. The text has to be
 * taken before such changes. Settings, rights and installed writers are shared by the whole
 * program, so several tests put them back at their end.
 */
#include "tests/exchange/cards_fixture.h"

#include "database/exchanged_cards.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/exchange/schedule.h"
#include "norvo/session/registry.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/lots.h"
#include "records/DBLO.h"
#include "records/DBSN.h"
#include "records/TBPU.h"
#include "records/TBUT.h"
#include "records/TBXE.h"
#include "records/TBZO.h"
#include "rules/user_operations.h"
#include "tests/exchange/second_company.h"
#include "tests/exchange/told_at_desk.h"

namespace norvo {

// The same text comes three times, twice in one file and once in another, and must be stored once:
// two documents, the sender's own and the one that arrived.
TEST_F(ArrivingCards, come_once_with_their_rows_and_lots)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Document note = draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 1}});
    make_description(DocumentTrade(note).insert_row(2), "Con filtro");
    note = confirmed(note);
    // Splits the two pieces of MAC in row 1 between the lots S1 and S2. Only S1 is given the
    // expiry that is checked at the end.
    const RowWithLots row {1, "MAC", {{0, "S1", 1, 0, march(30)}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    const std::string sent = sent_by_other(documents);
    change(DBLO::by_article("MAC", "S1"), [](auto& lot) { lot.set(DBLO::lot, "S0"); });  // there is none yet
    // Taken after the sender's own note has moved its goods, so the difference of 2 below comes
    // from the arrival alone. A second copy would make it 4.
    const Dec before = on_hand("MAC");

    receive(documents, sent + sent);
    EXPECT_FALSE(std::filesystem::exists(incoming() + documents));
    receive(documents, sent);
    EXPECT_EQ(log(".err"), "");
    const auto stored = all(DBDF::by_internal_number());
    ASSERT_EQ(stored.size(), 2);
    Document came;
    ASSERT_EQ(read_card(stored.back()[DBDF::internal_number], came), 0);
    ASSERT_EQ(came.rows.size(), note.rows.size());
    EXPECT_EQ(came.rows[0][DBRI::article_id], note.rows[0][DBRI::article_id]);
    EXPECT_EQ(came.head[DBDF::number], note.head[DBDF::number]);
    EXPECT_EQ(on_hand("MAC"), before - 2);
    // The lots are keyed by the number of the row, counted from 1, while came.rows counts from 0.
    std::map<int, Lots> lots;
    ASSERT_EQ(lotti2dds(find_record(DBMV::by_document(came.number()))[DBMV::number], lots), 0);
    ASSERT_EQ(lots[1].size(), 2);
    EXPECT_EQ(lots[1][0].expires, march(30));

    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");  // it doesn't go back
}

// Hands "centred" to the base fixture. The tests on it write invoices straight into the journal,
// with no document behind them.
class ArrivingEntries : public ArrivingCards {
protected:
    ArrivingEntries()
        : ArrivingCards("centred")
    {
    }
};

TEST_F(ArrivingEntries, come_with_their_shares_of_the_cost_centres)
{
    const std::string entries = "600_primanota.txt";
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "77");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    // The shares are stored by a call of their own, which needs the number that write_entry has
    // given to the entry. It must come before the export, or there would be no shares to send.
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    const std::string sent = sent_by_other(entries);
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);  // the other side doesn't have that invoice yet
    receive(entries, sent);
    EXPECT_EQ(log(".err"), "");
    JournalEntry came;
    // The number of the deleted entry isn't given again, so the arriving one has the next.
    ASSERT_EQ(read_entry(entry.number() + 1, came), 0);
    EXPECT_EQ(came.party, entry.party);
    EXPECT_EQ(came.vat_rows.at(0).taxable, Dec(100));
    EXPECT_EQ(came.instalments.size(), entry.instalments.size());
    Allocations shares;
    ASSERT_EQ(centriCR2dds(came, shares), 0);
    ASSERT_EQ(shares.size(), 1);
    // The centres share the taxable 100, not the 122 with VAT.
    EXPECT_EQ(allocated(shares.begin()->second), Dec(100));
}

// The reason "PAG" makes write_entry store a second entry, the payment, under the next number and
// marked as automatic. The export must leave it out, as the receiving side makes its own from the
// invoice and would otherwise have two.
TEST_F(ArrivingEntries, make_their_own_payment)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::collection_reason, "PAG");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_TRUE(record_by_id<DBPN::Stored>(entry.number() + 1)[DBPN::automatic]);
    export_saved_cards();
    EXPECT_EQ(kinds("600_primanota.txt"), "3 4 4 4 ");  // one head: the invoice's
}

// One of two cards names a customer unknown here. The other one is stored, which makes three with
// the two of the sender, and the refused one goes to the log in a form that can be received again
// once its code is corrected.
TEST_F(ArrivingCards, wait_in_a_log_until_their_codes_are_known)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    std::string sent = sent_by_other(documents);
    const std::size_t code = sent.find(bar);
    ASSERT_NE(code, sent.npos);
    // The length of bar serves for C99999 as well, here and when the code is put back, so both
    // codes must be equally long.
    sent.replace(code, bar.size(), "C99999");
    receive(documents, sent);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);
    std::string refused = log(".err");
    EXPECT_NE(refused.find("// Manca: Clienti e fornitori C99999\r"), refused.npos) << refused;
    // The first C99999 in the log stands in the comment that tells what is missing. The last one
    // is in the card itself, and that is the one to correct.
    refused.replace(refused.rfind("C99999"), bar.size(), bar);
    receive(documents, refused);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 4);
}

TEST_F(ArrivingCards, of_other_versions_come_as_far_as_their_columns_are_known)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    const std::string sent = sent_by_other(documents);
    // A text that lacks its last 20 characters brings no card at all, not even the part that could
    // be read.
    receive(documents, sent.substr(0, sent.size() - 20));  // cut off
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 1);

    // The sum of its columns stands in the comments that name them, and in the mark. One column is new.
    const std::string sum = sent.substr(sent.find(' ', sent.find("DBDF")) + 1, 8);
    std::string newer = sent;
    for (std::size_t at = 0; (at = newer.find(sum, at)) != newer.npos;)
        newer.replace(at, sum.size(), "0BADCAFE");
    // The first line names the columns, so a name added at its end is a column that this side
    // doesn't know.
    const std::size_t end_of_names = newer.find('\r');
    const std::string with_new_column
        = newer.substr(0, end_of_names) + "\t4E455755" + newer.substr(end_of_names);
    confirmed(draft("FT", 11, hotel, {{"ZUC", 2}}));
    // The first card has the unknown column, the second is plain. Two documents of the sender and
    // the second card make three, while the first is kept in the .waiting file.
    receive(documents, with_new_column + sent_by_other(documents));
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);  // the second card doesn't wait for the first
    ASSERT_TRUE(std::filesystem::exists(incoming() + documents + ".waiting"));

    // Then Norvo is updated here.
    std::string waiting = contents_of(incoming() + documents + ".waiting");
    // Takes out the tab and the eight characters of the name, as if all columns were known now.
    // The altered sum stays in the text, so a different sum alone doesn't hold a card back.
    waiting.erase(waiting.find("\t4E455755"), 9);
    std::ofstream(incoming() + documents + ".waiting", std::ios::binary) << waiting;
    import();
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 4);
    EXPECT_FALSE(std::filesystem::exists(incoming() + documents + ".waiting"));
}

// Goods come before the order that they are for, as the files are read by their names.
TEST_F(ArrivingCards, name_each_other_as_they_did_there)
{
    const auto order = confirmed_order<Selling>(bar, {{"ZUC", 5}});
    Document note = draft("DT", 10, bar, {{"ZUC", 2}});
    note.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
    confirmed(note);
    // This export also writes the file of the orders, which is read from its path below. Both
    // texts must be turned into the other side's, or the note would name an order that isn't in
    // them.
    const std::string notes = sent_by_other(documents);
    receive(documents, notes);
    const std::string orders = of_other(contents_of(path_of("400_ordclienti.txt")));
    receive("400_ordclienti.txt", orders);
    EXPECT_EQ(log(".err"), "");
    const auto stored = all(DBOR::by_internal_number());
    const auto arrived = stored.back();
    // The arriving order gets a number of its own here. Its row must show the 2 pieces of the note
    // that came before it, and the sender's order mustn't be taken for it.
    ASSERT_NE(arrived[DBOR::internal_number], order.number());
    EXPECT_EQ(all(DBRO::by_head(arrived[DBOR::internal_number])).at(0)[DBRO::evaded].typed(), Dec(2));

    // One that both sides have had since they were one archive is evaded by its own number.
    Document other = draft("DT", 11, bar, {{"ZUC", 3}});
    other.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
    confirmed(other);
    export_saved_cards();
    std::string sent = contents_of(path_of(documents));
    // Keeps the order's mark as it was written here and puts it back after of_other has changed
    // the marks. The old position still fits because of_other leaves the length in front of it
    // unchanged.
    const std::size_t mark = sent.find(">DBOR");
    ASSERT_NE(mark, sent.npos);
    const std::string name = sent.substr(mark, 22);
    sent = of_other(sent);
    sent.replace(mark, name.size(), name);
    receive(documents, sent);
    // Three movements belong to the order held here: those of the two notes written here and that
    // of the second note's copy. The first note's copy went to the arriving order.
    EXPECT_EQ(all(DBRM::by_order(order.number())).size(), 3);
}

// The text is received with its own marks, without of_other, so that it names the very document
// that is stored here. While that document is final, nothing happens; once it is a draft again,
// the arriving card replaces it and no second one appears.
TEST_F(ArrivingCards, take_the_place_of_the_draft_that_both_sides_had)
{
    switch_on(0);
    Document draft_of_both = saved(draft("FT", 10, bar, {{"ZUC", 1}}));
    switch_on(0x7F);
    // confirm changes the document that it is given, so the draft's number is kept in a copy.
    const Document before = draft_of_both;
    ASSERT_EQ(confirm(draft_of_both), newly_confirmed);
    export_saved_cards();
    const std::string sent = contents_of(path_of(documents));
    EXPECT_EQ(kinds(documents), "1 2 ");
    receive(documents, sent);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 1);  // it is known as final

    // Makes the stored document a draft again. The false number 99 shows that the final number
    // comes out of the file and wasn't just left standing.
    change(DBDF::by_internal_number(before.number()),
        [](auto& document) { document.set(DBDF::confirmed, false).set(DBDF::number, 99); });
    receive(documents, sent);
    const auto stored = all(DBDF::by_internal_number());
    ASSERT_EQ(stored.size(), 1);
    EXPECT_TRUE(stored[0][DBDF::confirmed]);
    EXPECT_EQ(stored[0][DBDF::number], draft_of_both.head[DBDF::number]);
}

namespace {

class ArrivingLater : public ArrivingCards {
protected:
    // Makes the given calendar year the one that the company works in, and says whether the year
    // before it is still open.
    static void work_in(int year, bool also_before)
    {
        change(TBUT::by_code(), [&](auto& company) {
            company.set(TBUT::UTIC, static_cast<DayNumber>(day_number(year, 1, 1)))
                .set(TBUT::UTFC, static_cast<DayNumber>(day_number(year, 12, 31)));
        });
        change_settings([&](auto status) { status.set(SYST::previous_year_open, also_before); });
    }
};

}

// Both invoices belong to 2026. Seen from 2027, with the year before still open, the first is
// stored as one of the previous year. Seen from 2025 the second lies in the future and is kept
// back, until an import without any new file finds 2026 open.
TEST_F(ArrivingLater, fall_into_the_year_that_they_have_here)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    const std::string first = sent_by_other(documents);
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    const std::string second = sent_by_other(documents);
    work_in(2027, true);
    receive(documents, first);
    EXPECT_TRUE(all(DBDF::by_internal_number()).back()[DBDF::previous_year]);

    work_in(2025, false);
    receive(documents, second);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);  // it waits until the year is open
    work_in(2026, false);
    import();  // the archive may stay open over New Year
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 4);
    EXPECT_FALSE(all(DBDF::by_internal_number()).back()[DBDF::previous_year]);
    EXPECT_EQ(log(".err"), "");
}

TEST_F(ArrivingLater, of_a_till_move_no_goods_in_another_year)
{
    turn(program_option::receipts_move_goods, true);
    // One receipt with two pieces of TAZ. The day is written as day, month and year: "301225" is
    // 30 December 2025, before the working year, and "020127" is 2 January 2027, after it.
    const auto till = [](const std::string& day) {
        return "1\t1\t9\t0\t" + day + "\t000000\t\t\r2\t0\t1\tTAZ\t2\t20,00\t0\t0\t\r";
    };
    const std::string receipts = "700_scontrini.txt";
    const Dec before = on_hand("TAZ");
    receive(receipts, till("301225"));
    EXPECT_EQ(log(".err"), "");
    EXPECT_EQ(all(DBSN::by_internal_number()).size(), 1) << "it counts among the sales of a closed year";
    EXPECT_NE(log(".msg").find("esercizio è chiuso"), std::string::npos) << log(".msg");
    receive(receipts, till("020127"));
    // Neither receipt has moved goods: the first belongs to a closed year, the second waits for
    // its own. Opening 2027 takes just the second one's 2 pieces from the stock.
    EXPECT_EQ(on_hand("TAZ"), before);
    work_in(2027, true);
    import();
    EXPECT_EQ(on_hand("TAZ"), before - 2);
    turn(program_option::receipts_move_goods, false);
}

// Companies count from 0 in zrt_udp and from 1 in the call that selects one. The user's data are
// loaded last, for the company then selected. A failed ASSERT leaves only this function, and the
// test goes on.
static void go_to(int company)
{
    zrt_udp.company = company;
    ASSERT_GE(ZRTClientSetCurrentAzienda(company + 1), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
}

// The text comes from the first company and is received while the second is open. The import has
// to store the card in the first and then return to the second, where the desk was.
TEST_F(ArrivingCards, come_into_their_own_company)
{
    add_company("00000002", "La seconda");
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    const std::string sent = sent_by_other(documents);
    go_to(1);
    receive(documents, sent);
    EXPECT_EQ(zrt_udp.company, 1);
    EXPECT_TRUE(all(DBDF::by_internal_number()).empty());
    go_to(0);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 2);
    EXPECT_EQ(log(".err"), "");
}

TEST_F(ArrivingCards, of_a_company_that_is_not_here_are_refused)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    std::string elsewhere = sent_by_other(documents);
    const std::string columns = elsewhere.substr(elsewhere.find(' ', elsewhere.find("DBDF")) + 1, 8);
    // The mark ends with four digits for the company and the sum of the columns. Searching for
    // both with the end of the line finds the mark and not the comment that also holds the sum.
    const std::size_t company = elsewhere.find("0000" + columns + '\r');
    ASSERT_NE(company, elsewhere.npos);
    elsewhere.replace(company, 4, "0005");
    receive(documents, elsewhere);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 1);
    EXPECT_NE(log(".err").find("0005" + columns), std::string::npos);

    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    receive(documents, elsewhere + sent_by_other(documents));
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);  // the others come

    // In this file the third field of the #ADD line tells the company. Zone 77 is for company 5,
    // which isn't here, and is refused; zone 78 is for company 0 and comes.
    receive("100_auto_export.txt", "#ADD\tTBZO\t5\r77\tIsole\r#ADD\tTBZO\t0\r78\tLaghi\r");
    EXPECT_FALSE(has_record(TBZO::by_code("77"))) << "they are that company's own";
    EXPECT_TRUE(has_record(TBZO::by_code("78")));
}

// Without marks two equal lines can't be told from two equal cards, so both are stored and make
// three with the sender's own. Reading must still not repeat itself: the file is moved back from
// Old as .reading, as after a break between storing and putting away, and the next import adds
// nothing.
TEST_F(ArrivingCards, without_marks_come_once_though_an_import_breaks_off)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    export_saved_cards();
    const std::string typed = unmarked(lines_of(documents));
    receive(documents, typed + typed);  // two lines, two cards
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);
    // The cards were stored, but the file hasn't been put away.
    for (const auto& entry : std::filesystem::directory_iterator(incoming() + "Old"))
        std::filesystem::rename(entry.path(), incoming() + documents + ".reading");
    import();
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 3);
}

// An order without a mark can't be proved to be the same as an earlier one. It is stored all the
// same, and the message log names the internal number of the order already here, so that a person
// can decide.
TEST_F(ArrivingCards, without_marks_are_told_of_when_they_are_orders_that_came_before)
{
    static const std::string orders = "400_ordclienti.txt";
    const auto order = confirmed_order<Selling>(bar, {{"ZUC", 5}});
    export_saved_cards();
    const std::size_t before = all(DBOR::by_internal_number()).size();
    receive(orders, unmarked(lines_of(orders)));
    EXPECT_EQ(all(DBOR::by_internal_number()).size(), before + 1) << log(".err");
    EXPECT_NE(log(".msg").find("Numero interno: " + std::to_string(order.number())), std::string::npos);
}

// One side sells, the other one keeps the journal.
TEST_F(ArrivingCards, are_entries_of_documents_that_only_this_side_posts)
{
    static const std::string entries = "600_primanota.txt";
    // With these settings a confirmed invoice leaves the journal here empty, and its entry goes
    // out in the file alone. When the text comes back twice, it must give one entry and a balance
    // for the customer.
    change_settings(
        [](auto status) { status.set(SYST::posts_to_accounts).set(SYST::posting_to_accounts, 2); });
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    EXPECT_TRUE(all(DBPN::by_number()).empty());
    const std::string sent = sent_by_other(entries);
    receive(entries, sent + sent);
    EXPECT_EQ(log(".err"), "");
    ASSERT_EQ(all(DBPN::by_number()).size(), 1);
    EXPECT_GT(find_record(DBCF::by_code(bar))[DBCF::CFf1].euro.sign(), 0);

    // Or another program does.
    install_entry_writer([](Card& entry, ConstBytes document, std::string& text) {
        text += "IDOC " + RecordView<DBPN::Stored>(entry.bytes())[DBPN::document] + ' '
            + RecordView<DBDF::Stored>(document)[DBDF::party] + "\r\n";
        return Result(0);
    });
    turn(entries_for_other_program, true);
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    export_saved_cards();
    EXPECT_EQ(contents_of(path_of(entries)), "IDOC 2 C00002\r\n");
    // The writer and the option belong to the whole program and would change the exports of later
    // tests.
    install_entry_writer(nullptr);
    turn(entries_for_other_program, false);
}

// ---- Customers, articles and tables

TEST_F(ArrivingCards, tell_changes_of_customers_and_tables)
{
    static const std::string changes = "100_auto_export.txt";
    change_settings([](auto status) { status.set(SYST::exports_new_cards); });
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Nuovo"); });
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Nuovissimo"); });
    Record<TBZO::Stored> zone;
    zone.set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole");
    ASSERT_GE(store_record(zone, 0), 0);
    export_saved_cards();
    const std::string sent = contents_of(path_of(changes));
    EXPECT_NE(sent.find("#ADD\tTBZO\t0\r"), sent.npos) << sent;
    // The zone stands before the customer although it was stored after it, so tables go ahead of
    // the cards that may name them.
    EXPECT_EQ(kinds(changes).substr(0, 10), "#ADD 77 #M") << sent;
    export_saved_cards();
    EXPECT_FALSE(std::filesystem::exists(path_of(changes)));

    // From here on the archive plays the receiving side. With the setting off, the changes that
    // prepare it aren't exported in their turn.
    change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Vecchio"); });
    ASSERT_GE(
        note_marked_card(DBCF::code, find_record(DBCF::by_code(bar)).id, "@"), 0);  // not here, but there
    ASSERT_GE(ZRTDeleteArc(TBZO::code, find_record(TBZO::by_code("77")).id), 0);
    // Two lines are added that mustn't be obeyed: a change to a user and a deletion. The user
    // doesn't appear and the deletion goes to the error log, while the changes in front of them
    // are stored.
    receive(changes, sent + "#MOD\tTBPU\t0\r*CAPO\tHacker\r#DEL\tTBZO\t0\r78\tNessuna\r");
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFDE], "Bar Nuovissimo");
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
    EXPECT_FALSE(find_record(TBPU::by_name("*CAPO")));
    EXPECT_NE(log(".err").find("#DEL\tTBZO"), std::string::npos) << log(".err");

    // It came before: what was changed since stays.
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Ultimo"); });
    receive(changes, sent);
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFDE], "Bar Ultimo");
    export_saved_cards();
    EXPECT_FALSE(std::filesystem::exists(path_of(changes)));
}

// The import writes on behalf of the other side, so limits on the person who happens to be logged
// in mustn't stop it. Here that person may only open two tables and finds the fields concerned
// read-only.
TEST_F(ArrivingCards, come_whatever_the_person_at_the_desk_may_do)
{
    static const std::string changes = "100_auto_export.txt";
    change_settings([](auto status) { status.set(SYST::exports_new_cards); });
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Nuovo"); });
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    const std::string sent = sent_by_other(changes);
    change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFDE, "Bar Vecchio"); });
    ASSERT_GE(note_marked_card(DBCF::code, find_record(DBCF::by_code(bar)).id, "@"), 0);  // that came before
    ASSERT_GE(ZRTDeleteArc(TBZO::code, find_record(TBZO::by_code("77")).id), 0);

    // Kept to be put back at the end, as the user's data are shared by the whole program.
    const auto person = zrt_udp.user;
    const rules::ListedOperation looks[] = {{TBXE::code, right::open}, {TBZO::code, right::open}};
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), looks);
    for (const auto& [archive, field] :
        {std::pair {DBCF::code, DBCF::CFDE.id}, {TBZO::code, TBZO::ZODE.id}, {TBXE::code, TBXE::XEDE.id}})
        zrt_udp.field_options.push_back({archive, id("FM01"), field, field_right::read_only});
    // The new rights and field options are set by hand in zrt_udp; the registry has to take them
    // in before the import runs.
    refresh_registry();
    receive(changes, sent);
    EXPECT_EQ(log(".err"), "");
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFDE], "Bar Nuovo");
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");

    // Empties what has been told so far, so that the next call returns only the messages of this
    // import. One row has a code and is stored; the one without is counted as refused.
    told_at_desk();
    receive("Raggruppamenti CEE", "XECD\tXEDE\tAltro\rZ\tConti d'ordine\r\tSenza codice\r");
    EXPECT_EQ(find_record(TBXE::by_code("Z"))[TBXE::XEDE], "Conti d'ordine") << log(".err");
    EXPECT_NE(told_at_desk().find("non registrate: 1."), std::string::npos);

    // The import may do more than the person, but only while it runs. Afterwards the same narrow
    // rights and the read-only field must be in force again.
    EXPECT_EQ(get_permission(TBZO::code, right::any), right::open) << "he may do as much as before";
    EXPECT_EQ(archive(DBCF::code).field_options.size(), 1u);
    zrt_udp.user = person;
    zrt_udp.field_options.clear();
    refresh_registry();
}

// After a restore what they name may still be under way.
TEST_F(ArrivingCards, that_are_refused_when_their_file_is_read_again_are_left_to_the_other_side)
{
    // The card has no code and is refused both times. Only under the name that begins with
    // "again-" may the message say that the other side will send it once more; under the plain
    // name it must not.
    for (const std::string read_before : {"", "again-281226140000"}) {
        told_at_desk();
        receive(read_before + "100_auto_export.txt", "#ADD\tTBZO\t0\r\tSenza codice\r");
        EXPECT_EQ(
            told_at_desk().find("L'altra sede le manda di nuovo") != std::string::npos, !read_before.empty());
    }
}

// The message still has to give the number of cards and say that they were written nowhere.
// Pointing to a file would send the person looking for something that doesn't exist.
TEST_F(ArrivingCards, whose_log_could_be_written_nowhere_name_no_file)
{
    told_at_desk();
    tell_refused(2, {""});
    const std::string said = told_at_desk();
    EXPECT_NE(said.find("non registrate: 2."), std::string::npos) << said;
    EXPECT_NE(said.find("da nessuna parte"), std::string::npos) << said;
    EXPECT_EQ(said.find("Sono nel file"), std::string::npos) << said;
}

TEST_F(ArrivingCards, behind_a_damaged_line_are_missed)
{
    told_at_desk();
    // The third line is damaged. The zone before it is stored, but the one after it can't be
    // assigned to any archive and must not be read as a further card of the first #ADD. The
    // message tells the number of the line, counted from 1.
    receive("100_auto_export.txt", "#ADD\tTBZO\t0\r77\tIsole\r#AD\tTBZO\t0\r78\tLaghi\r");
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
    EXPECT_FALSE(find_record(TBZO::by_code("78")));
    EXPECT_NE(told_at_desk().find("La riga 3 del file 100_auto_export.txt"), std::string::npos);
}

// Lines that begin with two slashes are comments elsewhere in these files. Behind an #ADD line the
// same characters are the code of a card, and skipping them would lose it.
TEST_F(ArrivingCards, may_have_a_code_that_begins_like_a_comment)
{
    receive("100_auto_export.txt", "#ADD\tTBZO\t0\r//\tNessuna\r#ADD\tTBZO\t0\r78\tLaghi\r");
    for (const char* const code : {"//", "78"})
        EXPECT_TRUE(has_record(TBZO::by_code(code))) << code;
}

// Each of the two has a customer of its own with that code.
TEST_F(ArrivingCards, are_customers_of_the_company_that_has_them)
{
    static const std::string changes = "100_auto_export.txt";
    static constexpr const char* names[] = {"Forno Neri", "Vivaio Verdi"};
    add_company("00000002", "La seconda");
    go_to(1);
    // Written while the second company is open, so it is this one that keeps customers of its own.
    // Otherwise both names would compete for one code.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::own_customers)), 0);
    std::int32_t numbers[2] = {};
    for (const int company : {0, 1}) {
        go_to(company);
        change_settings([](auto status) { status.set(SYST::exports_new_cards); });
        numbers[company] = store_record(
            Record<DBCF::Stored>().set(DBCF::CFCD, "C00050").set(DBCF::CFDE, names[company]), 0);
        ASSERT_GT(numbers[company], 0);
    }
    // A single export, run from the second company, has to tell the cards of both. Each is then
    // deleted in its own company, so that what is found later can only have arrived.
    export_saved_cards();
    const std::string sent = contents_of(path_of(changes));
    for (const int company : {0, 1}) {
        go_to(company);
        change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
        ASSERT_GE(ZRTDeleteArc(DBCF::code, numbers[company]), 0);
    }
    receive(changes, sent);
    EXPECT_EQ(log(".err"), "");
    // The import ran in the second company, so that one is checked first; the test ends in the
    // first.
    for (const int company : {1, 0}) {
        go_to(company);
        EXPECT_EQ(find_record(DBCF::by_code("C00050"))[DBCF::CFDE], names[company]) << sent;
    }
}

TEST_F(ArrivingCards, that_were_refused_as_changes_come_when_they_are_corrected)
{
    static const std::string changes = "100_auto_export.txt";
    change_settings([](auto status) { status.set(SYST::exports_new_cards); });
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    export_saved_cards();
    const std::string sent = contents_of(path_of(changes));
    change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
    // The code now belongs to a different zone. The arriving one must not overwrite it and is
    // refused, and the log keeps it together with its #ADD line.
    change(TBZO::by_code("77"), [](auto& zone) { zone.set(TBZO::ZODE, "Laghi"); });  // the code is taken here

    receive(changes, sent);
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Laghi");
    std::string refused = log(".err");
    // The code is looked for at the start of a line, so that no other 77 is hit. The + 1 steps
    // over the line end in front of it.
    const std::size_t code = refused.find("\r77\t");
    ASSERT_NE(code, refused.npos) << refused;
    refused.replace(code + 1, 2, "78");
    receive(changes, refused);
    EXPECT_EQ(find_record(TBZO::by_code("78"))[TBZO::ZODE], "Isole");
}

TEST_F(ArrivingCards, are_known_by_the_names_of_their_files)
{
    // Static, because the importer stays installed after this test and must not write to a string
    // that is gone.
    static std::string read;
    install_file_importer("crtn", [](const FileSpec& file) -> FileReading {
        // The reading is a function that may run after the importer has returned, so it holds its
        // own copy of the file's name.
        return [file] { return read = contents_of(file), Result(0); };
    });
    // Each file contains its own name, so read shows which one the importer was given. Upper and
    // lower case matter: "Crtn" isn't "crtn". Files that nobody knows, and a $fix for an archive
    // that doesn't exist, must stay where they are.
    for (const std::string name : {"crtn", "Crtn", "$fixDBMV", "$fixDBMV.txt", "$fixNONE", "800_lotti.txt"})
        std::ofstream(incoming() + name) << name;
    import();
    EXPECT_EQ(read, "crtn");
    for (const std::string name : {"Crtn", "$fixNONE", "800_lotti.txt"})
        EXPECT_TRUE(std::filesystem::exists(incoming() + name)) << name;
    for (const std::string name : {"crtn", "$fixDBMV", "$fixDBMV.txt"})
        EXPECT_FALSE(std::filesystem::exists(incoming() + name)) << name;
    // Exactly the three files that were taken are put away.
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(incoming() + "Old")), 3);
}

}
