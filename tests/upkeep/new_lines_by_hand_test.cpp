// Cards that somebody has typed as new lines into an exported sheet, with the cells that he would type at the
// desk.
#include "common/lists.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRY.h"
#include "tests/upkeep/by_hand.h"

namespace norvo {

namespace {

// Gives the tests below the steps they share: a sheet is exported with take_out, cards are typed
// under its lines with type_below, and the sheet is taken in again through expect_taken.
// Afterwards a test looks at the stored records and at the log. The order matters: what a test
// books before take_out is in the exported sheet and can serve the typed lines as an example, and
// type_below changes the sheet as it then stands.
class NewLines : public ByHand {
protected:
    using Cells = std::map<std::string, std::string>;

    // Below the others: a head, and its rows.
    void type_below(int kind, const Cells& head, const std::vector<Cells>& rows) const
    {
        // A head of some kind has its rows under the next one, so kind 3 is followed by rows of
        // kind 4. The new lines are gathered apart and added at the end, so that typed_line is
        // given the sheet without them each time.
        edit([&](std::string& text) {
            std::string lines = typed_line(text, kind, head);
            for (const Cells& row : rows)
                lines += typed_line(text, kind + 1, row);
            text += lines;
        });
    }
    // What its log says of the cards, without these.
    std::string words_of(const char* ending) const
    {
        // The log is split at carriage returns, but the lines kept are joined with line feeds.
        // What a test looks for across two lines must therefore have "\n" between them.
        std::string words;
        std::istringstream text(contents_of(log_here(ending)));
        for (std::string line; std::getline(text, line, '\r');)
            if (line.starts_with("//"))
                words += line + '\n';
        return words;
    }
    // Goes through the entries by number and lets each match replace the one before, so the
    // highest number with this reason remains, or 0 if there is none. Taking simply the last entry
    // would give the wrong one where a purchase has a further entry booked behind it.
    static std::int32_t last_entry(std::string_view reason)  // behind it may be one that integrates it
    {
        std::int32_t number = 0;
        for (const auto& entry : scan(DBPN::by_number()))
            if (entry[DBPN::reason] == reason)
                number = entry[DBPN::number];
        return number;
    }
    // Puts the register, the taxable amount and the rows in their order into one text, so that two
    // entries can be compared at once. Number, protocol, date and document are left out, as they
    // differ even between entries that are booked alike.
    static std::string in_words(const database::StoredEntry& entry)
    {
        const auto amount = [](const Dec& value) { return ' ' + value.at(2).text(); };
        std::string words = entry.head[DBPN::vat_register] + amount(entry.head[DBPN::taxable]) + '\n';
        for (const auto& row : entry.rows)
            words += row[DBRN::debit_account] + ' ' + row[DBRN::credit_account] + amount(row[DBRN::debit])
                + amount(row[DBRN::credit]) + ' ' + row[DBRN::vat_code] + amount(row[DBRN::taxable])
                + amount(row[DBRN::vat]) + '\n';
        return words;
    }
};

}

TEST_F(NewLines, that_are_still_empty_are_none_and_those_without_a_customer_are_refused)
{
    // The orders are counted before anything is typed, and the same count at the end shows that
    // neither the empty card nor the refused one has left an order behind.
    take_out(DBOR::code);
    const std::size_t orders = all(DBOR::by_internal_number()).size();
    type_below(1, {}, {{}, {}});
    expect_taken(DBOR::code, "importate: 0, Errori: 0");
    // The rows are good but the head is empty, so the only thing to complain of is the customer.
    // The empty lines typed before are not removed by the test, and they must not add to the one
    // error.
    type_below(1, {}, {{{"ROCA", "TAZ"}, {"ROQT", "4"}}});
    expect_taken(DBOR::code, "importate: 0, Errori: 1");
    EXPECT_NE(words_of(".err").find("Campo: Cliente"), std::string::npos) << words_of(".err");
    EXPECT_EQ(all(DBOR::by_internal_number()).size(), orders);
}

TEST_F(NewLines, of_an_entry_are_as_good_as_typed_at_the_desk)
{
    // Both entries are booked before the export, so the sheet has a GIRO and an FV to go by. They
    // are also the measure for the typed ones, in their VAT handling and register.
    JournalEntry desk = new_entry(DBPN::general, "GIRO", march(15));
    desk.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(desk), 0);
    JournalEntry invoice = new_entry(DBPN::invoice, "FV", march(15));
    invoice.head.set(DBPN::document, "261").set(DBPN::terms, "BB30");
    invoice.party = "C00001";
    invoice.vat_rows = {{"40.01.001", 200, "22", 44, {}, {}}};
    ASSERT_GT(write_entry(invoice), 0);

    take_out(DBPN::code);
    type_below(1, {{"MODT", "160326"}, {"MOCA", "GIRO"}},
        {{{"RNDA", "31.02.005"}, {"RNAV", "14.01.001"}, {"RNID", "80"}}});
    expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
    // The same sheet again, with nothing typed in between: the card just booked must be recognised
    // and not booked twice.
    expect_taken(DBPN::code, "importate: 0, Errori: 0, Warning: 0");
    JournalEntry came;
    ASSERT_GE(read_entry(last_entry("GIRO"), came), 0);
    ASSERT_EQ(came.rows.size(), 1u);
    EXPECT_EQ(came.rows[0].debit, 80);
    // Only the debit of 80 was typed; the card has to supply the credit.
    EXPECT_EQ(came.rows[0].credit, 80);
    EXPECT_EQ(came.head[DBPN::vat_handling], desk.head[DBPN::vat_handling]);

    // The customer beside each account, and as the ledger has him
    const std::vector<std::vector<Cells>> ways
        = {{{{"RNDA", "C00001"}, {"RNAV", "40.01.001"}, {"RNIM", "200"}, {"RNCI", "22"}}},
            {{{"RNDA", "C00001"}, {"RNAV", "#"}, {"RNID", "244"}},
                {{"RNDA", "#"}, {"RNAV", "40.01.001"}, {"RNIA", "200"}, {"RNCI", "22"}},
                {{"RNDA", "#"}, {"RNAV", "24.01.001"}, {"RNIA", "44"}}}};
    // Each way gets its own document number, 300 and then 301, so that the second is a new invoice
    // and the open item can be found by its document. Both ways must end as the same invoice: in
    // the first the VAT is worked out, 22% of 200 being 44, and in the second the customer's 244
    // is split over two rows.
    for (int document = 300; const auto& rows : ways) {
        const std::string number = std::to_string(document++);
        take_out(DBPN::code);
        type_below(3, {{"MODT", "160326"}, {"MOCA", "FV"}, {"MOND", number}}, rows);
        expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
        ASSERT_GE(read_entry(last_entry("FV"), came), 0);
        EXPECT_EQ(came.party, "C00001");
        ASSERT_EQ(came.vat_rows.size(), 1u);
        EXPECT_EQ(came.vat_rows[0].taxable, 200);
        EXPECT_EQ(came.vat_rows[0].vat, 44);
        EXPECT_EQ(came.head[DBPN::vat_register], invoice.head[DBPN::vat_register]);
        // Two of the entries are GIRO and don't count in the invoices' protocol. After the first
        // way there are four entries, so the protocol is 2; after the second there are five, and
        // it is 3.
        EXPECT_EQ(came.head[DBPN::protocol], all(DBPN::by_number()).size() - 2);
        // The open item is the taxable amount with its VAT, 200 + 44, whichever way the rows were
        // typed.
        EXPECT_EQ(find_record(DBPA::by_document("C00001", "26", number))[DBPA::balance].euro, 244);
    }
}

// The card proposes his only open item, and the other amount.
TEST_F(NewLines, of_a_payment_close_the_invoice)
{
    // The invoice has to be there before the payment is typed, as it is the item that the payment
    // closes: 200 + 44 leaves 244 open.
    JournalEntry entry = new_entry(DBPN::invoice, "FV", march(15));
    entry.head.set(DBPN::document, "261").set(DBPN::terms, "BB30");
    entry.party = "C00001";
    entry.vat_rows = {{"40.01.001", 200, "22", 44, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // Neither the invoice's number nor the credit amount is typed. The customer and 244 must be
    // enough to find document 261 and close it in full.
    type_below(1, {{"MODT", "160326"}, {"MOCA", "INC"}},
        {{{"RNDA", "14.01.001"}, {"RNAV", "C00001"}, {"RNID", "244"}}});
    expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
    expect_taken(DBPN::code, "importate: 0, Errori: 0, Warning: 0");
    // 244 of the invoice less 244 of the payment. A balance still at 244 would mean that the
    // payment was booked without being tied to the invoice.
    EXPECT_EQ(find_record(DBPA::by_document("C00001", "26", "261"))[DBPA::balance].euro, 0);
}

TEST_F(NewLines, of_takings_have_the_vat_of_their_taxable_amount)
{
    JournalEntry like = new_entry(DBPN::takings, "CORR", march(15));
    like.vat_rows = {{"40.01.003", 200, "22", 44, {}, {}}};
    ASSERT_GT(write_entry(like), 0);
    take_out(DBPN::code);
    // The heads of a type have the odd kind 2 * type - 1, and type_below gives the rows the even
    // one after it. The row has no VAT amount, only 300 and the code 22.
    type_below(2 * DBPN::takings - 1, {{"MODT", "160326"}, {"MOCA", "CORR"}},
        {{{"RNAV", "40.01.003"}, {"RNIM", "300"}, {"RNCI", "22"}}});
    expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
    const auto came = find_record(DBPN::by_number(last_entry("CORR")));
    EXPECT_EQ(came[DBPN::taxable], 300);
    // 22% of the 300 typed, not the 44 of the entry that was booked before.
    EXPECT_EQ(came[DBPN::vat], 66);
}

// A person finds and replaces it, in the purchase and in what integrates it.
TEST_F(NewLines, may_have_an_amount_replaced_in_all_entries)
{
    // Its amount is 70, so the replacement of 1000 further down leaves this entry alone and the
    // last loop can pass over it.
    JournalEntry other = new_entry(DBPN::general, "GIRO", march(15));
    other.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(other), 0);
    take_out(DBPN::code);
    type_below(2 * DBPN::invoice - 1, {{"MODT", "160326"}, {"MOCA", "FARC"}, {"MOND", "79"}},
        {{{"RNDA", "31.02.005"}, {"RNAV", "F00004"}, {"RNIM", "1000"}, {"RNCI", "22"}}});
    expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
    // The GIRO, the typed purchase, and the entry that integrates the purchase, which nobody
    // typed.
    ASSERT_EQ(all(DBPN::by_number()).size(), 3u);
    // Exported once more, so that the sheet now has both the purchase and its integration as
    // stored cards, and the replacement reaches both.
    take_out(DBPN::code);
    // Only a whole cell matches: the tab before it is put back, and the one behind it is merely
    // looked at. That leaves it free to begin the next match, so two neighbouring cells of 1000
    // are both replaced, while 10000 stays.
    edit([](std::string& text) { replace_all(text, "\t1000(,00)?(?=\t)", "\t1100"); });
    // The first time it only matters that nothing is refused; the second time nothing may be left
    // to import.
    for (const char* outcome : {"Errori: 0", "importate: 0, Errori: 0"})
        expect_taken(DBPN::code, outcome);
    for (const auto& entry : all(DBPN::by_number()))
        if (entry[DBPN::reason] != "GIRO") {
            EXPECT_EQ(entry[DBPN::taxable], 1100) << entry[DBPN::reason];
        }
}

// Of each kind, as the ledger shows others and with the cells that its card doesn't fill.
TEST_F(NewLines, that_look_like_those_of_another_entry_are_booked_like_it)
{
    // Apportioned takings have no party and no account, and the other takings no party. The empty
    // texts stand for that, and the loop tests them with *party.
    const struct {
        int type;
        const char* reason;
        const char* party;
        const char* account;
    } cases[] = {{DBPN::invoice, "FV", "C00001", "40.01.001"}, {DBPN::invoice, "FVSP", "C00001", "40.01.001"},
        {DBPN::invoice, "NCV", "C00001", "40.01.001"}, {DBPN::invoice, "FA", "F00004", "31.02.005"},
        {DBPN::invoice, "FARC", "F00004", "31.02.005"}, {DBPN::invoice, "NCA", "F00004", "31.02.005"},
        {DBPN::intra_eu, "FAUE", "F00005", "31.02.005"}, {DBPN::takings, "CORR", "", "40.01.003"},
        {DBPN::apportioned_takings, "CORV", "", ""}};
    // A zero becomes an empty cell, as somebody who types would leave it, and not a typed 0.
    const auto text_of = [](const Dec& amount) { return amount.sign() == 0 ? std::string() : amount.text(); };
    change(DBCF::by_code("F00005"), [](auto& german) { german.set(DBCF::CFCI, 2); });
    for (const auto& [type, reason, party, account] : cases) {
        JournalEntry entry = new_entry(type, reason, march(15));
        // Document and terms go only with a party. The typed card further down follows the same
        // rule, with the document ending in 2 instead of 1 so that it is not the same document
        // again.
        if (*party)
            entry.head.set(DBPN::document, std::string(reason) + "1").set(DBPN::terms, "BB30");
        entry.party = party;
        entry.vat_rows = {{account, 200, "22", 44, {}, {}}, {account, 50, "10", 5, {}, {}}};
        // Replaces the two VAT rows with a single total of 244, with neither account nor code.
        if (type == DBPN::apportioned_takings)
            entry.vat_rows = {{.taxable = 244}};
        ASSERT_GT(write_entry(entry), 0) << reason;
        database::StoredEntry like;
        ASSERT_GE(read_card(entry.number(), like), 0);
        // The rows are typed just as the ledger has stored them for the first entry, including
        // those that the booking itself added, and not as they were given to write_entry.
        std::vector<Cells> rows;
        for (const auto& row : like.rows)
            rows.push_back({{"RNDA", row[DBRN::debit_account]}, {"RNAV", row[DBRN::credit_account]},
                {"RNID", text_of(row[DBRN::debit])}, {"RNIA", text_of(row[DBRN::credit])},
                {"RNCI", row[DBRN::vat_code]}, {"RNIM", text_of(row[DBRN::taxable])},
                {"RNIV", text_of(row[DBRN::vat])}});
        take_out(DBPN::code);
        type_below(2 * type - 1,
            {{"MODT", "160326"}, {"MOCA", reason}, {"MOND", *party ? std::string(reason) + "2" : ""},
                {"MOCP", *party ? "BB30" : ""}},
            rows);
        expect_taken(DBPN::code, "importate: 1, Errori: 0, Warning: 0");
        database::StoredEntry came;
        ASSERT_GE(read_card(last_entry(reason), came), 0);
        // If nothing had been booked, last_entry would find the first entry again and the
        // comparison of the words below would hold by itself.
        EXPECT_NE(came.number(), like.number());
        // The next number in the same register shows that the typed entry went where the first one
        // did.
        EXPECT_EQ(came.head[DBPN::protocol], like.head[DBPN::protocol] + 1) << reason;
        EXPECT_EQ(in_words(came), in_words(like)) << reason;
    }
}

TEST_F(NewLines, of_an_entry_are_refused_as_at_the_desk)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FV", march(15));
    entry.head.set(DBPN::document, "261").set(DBPN::terms, "BB30");
    entry.party = "C00001";
    entry.vat_rows = {{"40.01.001", 200, "22", 44, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // Kept so that each case can begin from the same sheet.
    const std::string exported = contents_of(file);
    // In turn: no VAT code, no customer, a reason that belongs to another type than these lines,
    // and a reason that doesn't exist. The last member is a word that the log must have, so that
    // the refusal is for the expected cause.
    const struct {
        Cells head;
        Cells row;
        const char* told;
    } cases[] = {
        {{{"MODT", "160326"}, {"MOCA", "FV"}, {"MOND", "300"}},
            {{"RNDA", "C00001"}, {"RNAV", "40.01.001"}, {"RNIM", "9"}}, "Aliquota"},
        {{{"MODT", "160326"}, {"MOCA", "FV"}, {"MOND", "300"}},
            {{"RNAV", "40.01.001"}, {"RNIM", "9"}, {"RNCI", "22"}}, "cliente"},
        {{{"MODT", "160326"}, {"MOCA", "GIRO"}, {"MOND", "300"}},
            {{"RNDA", "C00001"}, {"RNAV", "40.01.001"}, {"RNIM", "9"}}, "Causale"},
        {{{"MODT", "160326"}, {"MOCA", "NO"}, {"MOND", "300"}},
            {{"RNDA", "C00001"}, {"RNAV", "40.01.001"}, {"RNIM", "9"}}, "NO"},
    };
    for (const auto& [head, row, told] : cases) {
        // Without this the refused lines of the case before would still be in the sheet and be
        // counted with the new ones, and there would be more than one error.
        edit([&](std::string& text) { text = exported; });
        type_below(3, head, {row});
        expect_taken(DBPN::code, "importate: 0, Errori: 1");
        EXPECT_NE(words_of(".err").find(told), std::string::npos) << words_of(".err");
        EXPECT_EQ(all(DBPN::by_number()).size(), 1u);
    }
}

TEST_F(NewLines, of_a_movement_are_as_good_as_typed_at_the_desk)
{
    // Taken before the import, since the test is about the difference: 5 more and not a fixed
    // stock.
    const Dec before = on_hand("TAZ");
    take_out(DBMV::code);
    type_below(1, {{"MVDT", "160326"}, {"MVCS", "ACQ"}, {"MVCF", "F00004"}},
        {{{"RMCA", "TAZ"}, {"RMQT", "5"}, {"RMVA", "3,50"}}, {{"RMCA", "MAC"}, {"RMQT", "1"}}});
    expect_taken(DBMV::code, "importate: 1, Errori: 0, Warning: 0");
    expect_taken(DBMV::code, "importate: 0, Errori: 0, Warning: 0");
    EXPECT_EQ(on_hand("TAZ"), before + 5);
    WholeCard<DBMV::Stored, DBRM::Stored> came;
    // The movement typed last has the highest number. Its kind, its warehouse and its accounting
    // date were not typed and must come from the card, the date being that of the movement.
    ASSERT_GE(read_card(all(DBMV::by_number()).back()[DBMV::number], came), 0);
    EXPECT_EQ(came.head[DBMV::kind], DBMV::load);
    EXPECT_EQ(came.head[DBMV::to_warehouse], "01");
    EXPECT_EQ(came.head[DBMV::accounting_date], march(16));
    ASSERT_EQ(came.rows.size(), 2u);
    EXPECT_EQ(came.rows[0][DBRM::unit_value].euro.text(), "3,50");
    // The quantities on hand must still agree with the movements once the import has changed them.
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// He has left in the sheet only the columns that he fills.
TEST_F(NewLines, under_few_titles_have_what_their_card_proposes)
{
    // The entry, the purchase order and the quote go in first so that their exports have cards in
    // them: the cut in the loop looks for a line of kind 1.
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    confirmed_order<Buying>("F00004", {{"TAZ", 3}});
    WholeCard<DBOF::Stored, DBRY::Stored> quote;
    quote.head.set(DBOF::type, "OC").set(DBOF::number, 1).set(DBOF::date, march(10)).set(DBOF::party, bar);
    quote.rows.emplace_back().set(DBRY::article, "ZUC");
    ASSERT_GT(add_card(quote), 0);
    const struct {
        Code archive;
        Cells head;
        Cells row;
    } cases[] = {
        {DBPN::code, {{"MODT", "160326"}, {"MOCA", "GIRO"}},
            {{"RNDA", "31.02.005"}, {"RNAV", "14.01.001"}, {"RNID", "80"}}},
        {DBMV::code, {{"MVDT", "160326"}, {"MVCS", "ACQ"}, {"MVCF", "F00004"}},
            {{"RMCA", "TAZ"}, {"RMQT", "5"}}},
        {DBOR::code, {{"ORTX", "OC"}, {"ORDT", "120326"}, {"ORCF", "C00003"}},
            {{"ROCA", "TAZ"}, {"ROQT", "4"}}},
        {DBAQ::code, {{"AQDT", "120326"}, {"AQCF", "F00004"}}, {{"RACA", "TAZ"}, {"RAQT", "4"}}},
        {DBOF::code, {{"OFDT", "120326"}, {"OFCF", "C00003"}}, {{"RYCA", "TAZ"}, {"RYQT", "4"}}},
        {DBOF::code, {{"OFNP", "7"}, {"OFDT", "120326"}, {"OFCF", "C00003"}},
            {{"RYCA", "TAZ"}, {"RYQT", "4"}}},
    };
    for (const auto& c : cases) {
        take_out(c.archive);
        // First the columns that this case doesn't fill are dropped, then everything from the
        // first head of kind 1 to the end. The + 1 keeps the carriage return that closes the
        // titles, so that the typed lines begin on a line of their own.
        edit([&](std::string& text) {
            std::set<std::string> columns;
            for (const Cells* const cells : {&c.head, &c.row})
                for (const auto& [column, value] : *cells)
                    columns.insert(column);
            text = only_columns(text, columns);
            text.erase(text.find("\r1\t") + 1);
        });
        type_below(1, c.head, {c.row});
        // The cases share the same expectations, so a failure has to say which archive it belongs
        // to.
        SCOPED_TRACE(code_text(c.archive));
        expect_taken(c.archive, "importate: 1, Errori: 0, Warning: 0");
        expect_taken(c.archive, "importate: 0, Errori: 0, Warning: 0");
    }
    // The last case typed its own number, 7, and it must be kept rather than replaced by the next
    // free one.
    EXPECT_EQ(all(DBOF::by_internal_number()).back()[DBOF::number], 7);
}

// The seed's order has little more than they say, and they are no copy of it.
TEST_F(NewLines, of_an_order_are_their_own_customers)
{
    take_out(DBOR::code);
    type_below(
        1, {{"ORTX", "OC"}, {"ORDT", "120326"}, {"ORCF", "C00003"}}, {{{"ROCA", "TAZ"}, {"ROQT", "4"}}});
    expect_taken(DBOR::code, "importate: 1, Errori: 0, Warning: 0");
    // The newest order is the typed one. Name and payment must be those of C00003, who was given
    // in the head only by his code.
    const auto order = all(DBOR::by_internal_number()).back();
    const auto customer = find_record(DBCF::by_code("C00003"));
    EXPECT_EQ(order[DBOR::name], customer[DBCF::CFDE]);
    EXPECT_EQ(order[DBOR::payment], customer[DBCF::CFpg]);
    EXPECT_EQ(order[DBOR::from_warehouse], "01");
    // No number was typed, and the import gives it none.
    EXPECT_EQ(order[DBOR::number], 0);
}

// Nobody can type them: the terms tell the due dates, and the rows the totals.
TEST_F(NewLines, cells_that_the_card_works_out_are_told_with_their_names)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // Typed once and left there for all rounds of the loop, so each of them has the same two cells
    // to tell of.
    edit([](std::string& text) {
        put_cell(text, 1, "Scadenza", "150426");
        put_cell(text, 1, "Zona", "Nord");  // longer than the field, which the customer's card fills
    });
    // The document has a quantity of 2, so typing 2 changes nothing, however often it is taken in.
    // The first 3 is a change and is imported, and the second is again what is stored. The warning
    // comes in all four rounds, with or without an import.
    for (const auto& [quantity, outcome] : {std::pair("2", "importate: 0"), std::pair("2", "importate: 0"),
             std::pair("3", "importate: 1"), std::pair("3", "importate: 0")}) {
        edit([&](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", quantity); });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(std::string(outcome) + ", Errori: 0, Warning: 1"), said.npos) << said;
        EXPECT_EQ(said.find("Già uguali"), said.npos) << said;
        EXPECT_NE(words_of(".msg").find("Campi: Zona, Scadenza\n"), said.npos) << words_of(".msg");
        EXPECT_EQ(words_of(".msg").find("solo l'inizio"), said.npos) << words_of(".msg");
        // Removed so that the next round reads only what its own import has written.
        std::filesystem::remove(std::filesystem::path(log_here(".msg")));
    }
}

TEST_F(NewLines, cells_that_cannot_be_read_are_told_with_their_line_and_what_to_write)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    const struct {
        int kind;
        const char* column;
        const char* value;
        const char* words;
        const char* place;
    } cells[] = {{2, "RIQT \\ Quantità", "1.600", "più di mille",
                     "// Campo: Quantità\n// Riga del file: 4, con 1.600\n"},
        {2, "RIPU \\ Prezzo", "dieci", "Scrivi un numero",
            "// Campo: Prezzo\n// Riga del file: 4, con dieci\n"},
        {1, "DFDT \\ Data", "domani", "data non esiste",
            "// Campo: Data\n// Riga del file: 3, con domani\n"}};
    for (const auto& cell : cells) {
        edit([&](std::string& text) {
            // Puts back the cell spoiled in the round before, so that there is one error and it
            // belongs to this cell.
            text = exported;
            put_cell(text, cell.kind, cell.column, cell.value);
        });
        expect_taken(DBDF::code, "importate: 0, Errori: 1");
        EXPECT_NE(words_of(".err").find(cell.words), std::string::npos) << words_of(".err");
        EXPECT_NE(words_of(".err").find(cell.place), std::string::npos) << words_of(".err");
        std::filesystem::remove(std::filesystem::path(error_log()));
    }
}

}
