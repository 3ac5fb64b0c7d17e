/*
 * Stores bills in a test database, prints or sends them, and compares the numbers that come back,
 * the fixed-width file, the printed lines and the messages. The fixture gives the tests one set of
 * options and one output path, so a second run within a test works with what the first left
 * behind. Tests rely on bills being numbered from 1 in the order they are added. The list a run
 * returns is what the marking and assigning calls work on later, and several tests change a card
 * between the two steps to see that the stored state counts and not the list.
 */
#include "norvo/exchange/bank_file.h"
#include "norvo/exchange/bills_print.h"
#include "norvo/exchange/presentation.h"
#include "tests/exchange/full_disk.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

using Print = LIEF::Print;
using Change = std::function<void(Record<DBEF::Stored>&)>;

// Holds what the tests share: options that start as a riba for the bank BANCA, a bill that such a
// run accepts without further changes, and readers that cut the written file into records. A test
// changes only what it is about, so a bill missing from a result can be put down to that one
// change.
class Bills : public Sales {
protected:
    // These two options are the starting point of each test. Tests that set wanted.print or
    // another option keep it for the runs that follow, until they set it again.
    Bills()
    {
        wanted.print = Print::riba;
        wanted.our_bank = "BANCA";
    }

    // Builds a complete bank receipt, due on 31 March with one document 12/A of 2 March, lets the
    // change alter it, and only then stores it. The change therefore sees the defaults and can
    // overwrite or blank them. It returns void because ASSERT_GT cannot be used in a function that
    // returns a value. No number is set here: the tests count on the first bill being 1, the next
    // 2, and so on.
    static void add(const Dec& amount, const Change& change = {})
    {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, bar).set(DBEF::bank, "B00002").set(DBEF::our_bank, "BANCA");
        bill.set(DBEF::due, march(31)).set(DBEF::kind, DBEF::bank_receipt).set(DBEF::amount, euro(amount));
        bill[DBEF::document[0]].set(DBEF::Document::reference, "12/A").set(DBEF::Document::date, march(2));
        // An empty std::function throws when called, and the default argument is an empty one.
        if (change)
            change(bill);
        ASSERT_GT(add_card(bill), 0);
    }
    // The result of print_bills is dropped on purpose: a run that fails or is stopped is
    // recognised by its empty list, which is what the tests compare. Calling it again uses the
    // options as they stand now and the same path.
    PrintedBills run()
    {
        PrintedBills bills;
        ignore(print_bills(wanted, path, bills), "the bills say how it went");
        return bills;
    }
    // Keeps the order of the list, so comparisons check the order of printing as well as the
    // choice of bills.
    static BillNumbers numbers_of(const PrintedBills& bills)
    {
        BillNumbers numbers;
        for (const auto& bill : bills)
            numbers.push_back(bill[DBEF::number]);
        return numbers;
    }
    // Cuts the file at 120-character steps, as the records follow each other without line ends. A
    // length that is no multiple of 120 fails the test but does not stop it; the last piece is
    // then shorter, and a substr beyond its end would throw.
    std::vector<std::string> records() const
    {
        const std::string text = contents_of(path);
        EXPECT_EQ(text.size() % 120, 0u);
        std::vector<std::string> all;
        for (std::size_t at = 0; at < text.size(); at += 120)
            all.push_back(text.substr(at, 120));
        return all;
    }
    // Joins the first three characters of the records, a space and the two-character type, so that
    // the structure of a whole file reads as one string such as " IB 14 20".
    std::string kinds_of_records() const
    {
        std::string kinds;
        for (const std::string& record : records())
            kinds += record.substr(0, 3);
        return kinds;
    }

    Printed printed;
    // Shared by the runs of one test and read by run() at the moment of the call.
    LIEF::Options wanted;
    // Lies in the fixture's scratch directory. It is also where a test puts an older file
    // beforehand, to see whether a failed run leaves it alone.
    const std::string path = scratch / "banca.txt";
};

}

TEST_F(Bills, a_riba_file_has_every_figure_in_its_column)
{
    // Both values are shorter than their columns, which shows the padding: AB12 becomes 0AB12 in
    // the head, and 4521 becomes 000000004521 in the 14 record.
    change(DBBZ::by_code("BANCA"), [](auto& bank) { bank.set(DBBZ::BZsi, "AB12").set(DBBZ::BZCC, "4521"); });
    change(DBCF::by_code(bar), [](auto& customer) {
        // The name mixes accents, a typographic apostrophe, line breaks, a tab and the euro sign,
        // to show what becomes of characters that would upset a file with fixed columns.
        customer.set(DBCF::CF2a, "Caffè \"l’Aurora\";\r\n\t€").set(DBCF::CF2d, "Forlì").set(DBCF::CF2r, "FC");
    });
    // The first three amounts add up to 1234,56 + 100 + 0,44 = 1335,00, the total looked for in
    // the tail and on paper. The second bill also carries a traceability code.
    add("1234,56"_d);
    add(100, [](auto& bill) { bill.set(DBEF::traceability, "CIG:Z1"); });
    add("0,44"_d);
    // The last three must stay out, each for one reason: a draft is not a riba, a definitive bill
    // has already gone, and a bill without our bank belongs to no run for BANCA.
    add(7, [](auto& bill) { bill.set(DBEF::kind, DBEF::draft); });
    add(8, [](auto& bill) { bill.set(DBEF::definitive); });
    add(9, [](auto& bill) { bill.set(DBEF::our_bank, ""); });

    EXPECT_EQ(numbers_of(run()), (BillNumbers {1, 2, 3}));
    const auto file = records();
    // One head, seven records for each of three bills and one tail: 1 + 3 × 7 + 1 = 23. The first
    // bill thus fills file[1] to file[7], the second starts at file[8], and the tail is file[22].
    ASSERT_EQ(file.size(), 23u);
    EXPECT_EQ(kinds_of_records().substr(0, 27), " IB 14 20 30 40 50 51 70 14");
    EXPECT_EQ(file[0].substr(3, 10), "0AB1209871");
    // The amount stands in 13 digits of cents from column 33, counted from 0: 1234,56 gives
    // 0000000123456. After the minus sign come our bank's codes and account, then the codes of the
    // customer's bank from column 69. The last character is the currency mark.
    EXPECT_EQ(file[1],
        " 140000001            310326300000000000123456-09871127000000000045210987202600            "
        "0AB124C00001                E");
    // One character goes out for each that came in, so later columns keep their place: è becomes
    // e, the curly apostrophe a straight one, the carriage return, line feed and tab a space each,
    // and the euro sign an E.
    EXPECT_EQ(file[3].substr(10, 22), "Caffe \"l'Aurora\";   E ");
    EXPECT_EQ(file[3].substr(70, 12), "09235810349 ");
    EXPECT_EQ(file[4].substr(45, 37), "Forli                  FCCassa Padana");
    EXPECT_EQ(file[5].substr(10, 14) + file[5].substr(100, 11), "12/A-02/03/26 09142700351");
    // file[12] is the 50 record of the second bill, 8 + 4. With a traceability code the code takes
    // column 10, and the document, which stands there in the first bill, moves to column 50.
    EXPECT_EQ(file[12].substr(10, 7) + file[12].substr(50, 13), "CIG:Z1 12/A-02/03/26");
    // The tail repeats the identifying columns of the head, here 3 to 44.
    EXPECT_EQ(file[22].substr(3, 42), file[0].substr(3, 42));
    // From column 45: 0000003 bills, then 15 digits of cents for 1335,00, 15 zeros, and 0000023
    // records with head and tail counted in.
    EXPECT_EQ(
        file[22].substr(45), "00000030000000001335000000000000000000000023                        E      ");
    EXPECT_TRUE(printed.has_line({"1.335,00"})) << printed.text();

    // Without cbi the same bills go out in lire and without currency mark: the head is blank from
    // column 19 on, and the columns for our account are 12 spaces. At 1936,27 lire to the euro,
    // 1234,56 makes 2390441,49, sent as 2390441 with no decimals.
    wanted.cbi = false;
    run();
    EXPECT_EQ(records()[0].substr(19), std::string(101, ' '));
    EXPECT_EQ(records()[1].substr(33, 36), "0000002390441-0987112700            ");
}

TEST_F(Bills, books_in_lire_send_lire)
{
    add("1234,56"_d);
    // The bill is stored before the books change to lire, so the amounts below show a conversion
    // made when the file is written.
    change_settings([](auto status) { status.set(SYST::currency, 1); });
    run();
    const auto file = records();
    // One bill: head, seven records and tail, which puts the tail at file[8].
    ASSERT_EQ(file.size(), 9u);
    EXPECT_EQ(file[1].substr(33, 13), "0000002390441");
    EXPECT_EQ(file[8].substr(52, 15), "000000002390441");
    EXPECT_EQ((std::string {file[0][113], file[1][119], file[8][113]}), "III");
    wanted.print = Print::receipts;
    run();
    // In lire the words stop at the thousands and the last three digits follow the slash:
    // 2.390.441 is written as 2.390.000 in words, then 441.
    EXPECT_TRUE(printed.has_line({"duemilionitrecentonovantamila/441#"})) << printed.text();
}

TEST_F(Bills, each_print_takes_its_own)
{
    // Added in this order, the four kinds become bills 1 to 4, so each number in the table below
    // stands for a kind.
    for (const int kind : {DBEF::bank_receipt, DBEF::draft, DBEF::promissory_note, DBEF::direct_debit})
        add(10, [&](auto& bill) { bill.set(DBEF::kind, kind); });
    // The list takes the four kinds, receipts and riba share the bank receipt, and the summary of
    // the banks returns no bill at all. A returned bill can later be marked, so a print must not
    // hand back kinds it does not cover.
    const std::pair<Print, BillNumbers> cases[]
        = {{Print::list, {1, 2, 3, 4}}, {Print::receipts, {1}}, {Print::drafts, {2}}, {Print::riba, {1}},
            {Print::collection, {3}}, {Print::banks, {}}, {Print::rid, {4}}};
    for (const auto& [print, bills] : cases) {
        wanted.print = print;
        EXPECT_EQ(numbers_of(run()), bills) << static_cast<int>(print);
    }

    wanted.print = Print::riba;
    // The group is compared with that of the branch the bill is drawn on, B00002, not with our own
    // bank. As long as that branch has no matching group the run is empty; once it has NORD, bill
    // 1 comes back.
    wanted.bank_group = "NORD";
    EXPECT_EQ(numbers_of(run()), BillNumbers());
    change(DBBA::by_code("B00002"), [](auto& branch) { branch.set(DBBA::BAgr, "NORD"); });
    EXPECT_EQ(numbers_of(run()), BillNumbers {1});
}

TEST_F(Bills, the_banks_show_what_is_left_of_their_credit)
{
    // What is left is the credit granted less the credit used, for each of the two kinds: 900 −
    // 250 = 650 and 70 − 30 = 40. With one bank the total line shows the same figures.
    change(DBBZ::by_code("BANCA"), [](auto& bank) {
        bank.set(DBBZ::BZBC, euro(900)).set(DBBZ::BZBU, euro(250));
        bank.set(DBBZ::BZDC, euro(70)).set(DBBZ::BZDU, euro(30));
    });
    wanted.print = Print::banks;
    run();
    EXPECT_TRUE(printed.has_line({"Totale", "900,00", "250,00", "650,00", "70,00", "30,00", "40,00"}))
        << printed.text();
}

TEST_F(Bills, long_references_of_a_direct_debit_take_more_records)
{
    // A bank receipt among the direct debits, to see that the rid run passes it over: the numbers
    // below begin at 2.
    add(5);
    add(10, [](auto& bill) { bill.set(DBEF::kind, DBEF::direct_debit); });
    add(20, [](auto& bill) {
        bill.set(DBEF::kind, DBEF::direct_debit);
        // Copies the first document into places 1 to 6, so this bill refers to seven documents
        // where the one before refers to one.
        for (std::size_t i = 1; i < 7; ++i)
            bill[DBEF::document[i]].assign(bill[DBEF::document[0]]);
    });
    wanted.print = Print::rid;
    EXPECT_EQ(numbers_of(run()), (BillNumbers {2, 3}));
    // The debit with one document has a single 50 record. The one with seven has two 60 records in
    // its place, so the length of a bill's block depends on its references.
    EXPECT_EQ(kinds_of_records(), " IR 10 20 30 40 50 70 10 20 30 40 60 60 70 EF");
    EXPECT_EQ(records()[1].substr(69, 22), "0987202600000000031870");
    // Two debits of 10 and 20 make 3000 cents. The record count has to include the added records:
    // 1 head + 6 + 7 + 1 tail = 15.
    EXPECT_EQ(records().back().substr(45, 44), "00000020000000000030000000000000000000000015");
}

TEST_F(Bills, a_file_that_is_not_whole_replaces_nothing_and_sends_no_bill)
{
    // Sixty bills of 1 to 60, used again by the failures below; some of these leave faulty cards
    // behind for the next case.
    for (int bill = 1; bill <= 60; ++bill)
        add(bill);
    std::ofstream(path) << "older";
    // Checks both halves of the promise: no bill is returned, so none can be marked as sent, and
    // the older file keeps its contents. With an empty argument the message is not looked at,
    // which also avoids calling back() when nothing has been said.
    const auto expect_nothing = [&](const std::string& said = {}) {
        EXPECT_EQ(numbers_of(run()), BillNumbers());
        EXPECT_EQ(contents_of(path), "older");
        EXPECT_TRUE(said.empty() || printed.desk.said.back().starts_with(said)) << said;
    };
    {
        // The full disk lasts as long as this object, so the block limits it to a single run.
        const FullDisk disk;
        expect_nothing();
    }
    // This is bill 61. It stays in the archive, so the complaints about banks expected further
    // down must come before the one about its amount.
    add(-3);
    expect_nothing("L'importo dell'effetto nr. 61");
    change(DBEF::by_number(2), [](auto& bill) { bill.set(DBEF::bank, ""); });
    // An empty bank on the bill is not enough to fail, because the customer's card can supply one.
    // Both have to be blank before the message names bill 2.
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCB, ""); });
    expect_nothing("Manca la banca nell'effetto nr. 2.");
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCB, "B00002"); });
    // Now the bank is found, through the customer's card, but its own card lacks a code that the
    // file needs. The message names the bank and not the bill.
    change(DBBA::by_code("B00002"), [](auto& branch) { branch.set(DBBA::BACA, ""); });
    expect_nothing("Completare i dati della banca B00002.");

    change(DBBA::by_code("B00002"), [](auto& branch) { branch.set(DBBA::BACA, "02600"); });
    // Leaves out bill 61, whose negative amount would fail the run by itself and hide what the
    // stop does.
    wanted.numbers = {3, 60};
    // Delivering the page succeeds, as the comma expression returns an empty Result after calling
    // stop_print(). Only the stop can therefore keep the bills from coming back and the file from
    // being replaced. The redirection lasts to the end of the test.
    const PrintRedirection stopped_at_first_page(
        [] { return printing::page_destination([](platform::Page&&) { return stop_print(), Result(); }); });
    expect_nothing();
}

TEST_F(Bills, all_customers_without_a_bank_are_named_and_their_cards_mend_it)
{
    const auto lacks_bank = [](auto& bill) { bill.set(DBEF::bank, ""); };
    const auto of_hotel = [](auto& bill) { bill.set(DBEF::party, hotel).set(DBEF::bank, ""); };
    // The customers' cards are emptied as well, since a bill without a bank would otherwise take
    // the one of its customer.
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCB, ""); });
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFCB, ""); });
    add(10, lacks_bank);
    add(20, of_hotel);
    // This bill has its own bank and so must not be named, though its customer's card has none.
    add(30);
    add(40, lacks_bank);
    EXPECT_EQ(numbers_of(run()), BillNumbers());
    // One message gathers the faults by customer: bills 1 and 4 of the first stand together, bill
    // 2 of the second apart, and bill 3 is absent. It also says that the file was not written,
    // which agrees with the empty list above.
    for (const std::string said : {"Manca la banca nell'effetto nr. 1, 4. Cliente: ",
             "Manca la banca nell'effetto nr. 2. Cliente: ", "Nuovo IBAN", "non è stato scritto"})
        EXPECT_NE(printed.desk.said.back().find(said), std::string::npos) << printed.desk.said.back();

    // Mending the two customers' cards is enough for all four bills; the bills themselves are not
    // touched.
    for (const auto party : {bar, hotel})
        change(DBCF::by_code(party), [](auto& customer) { customer.set(DBCF::CFCB, "B00002"); });
    const PrintedBills sent = run();
    EXPECT_EQ(numbers_of(sent), (BillNumbers {1, 2, 3, 4}));
    // The 14 record of bill 1 has the bank's codes although the bill's own field is still blank:
    // they come by way of the customer's card.
    EXPECT_EQ(records()[1].substr(69, 10), "0987202600");
    printed.desk.decides = [](std::string_view) { return true; };
    // Marking bills as definitive also writes into them the bank they were sent to. Emptying the
    // customer's card afterwards therefore no longer changes what bill 1 says.
    offer_to_mark(sent, BillMark::definitive, "?", "BANCA");
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCB, ""); });
    EXPECT_EQ(find_record(DBEF::by_number(1))[DBEF::bank], "B00002") << "the bank has it";
}

TEST_F(Bills, go_from_the_form_to_the_list_to_their_end)
{
    // Reads the customer's card afresh at each call, so it shows the effect of the marking done
    // just before.
    const auto exposure = [] { return find_record(DBCF::by_code(bar))[DBCF::CFf2].euro; };
    // Bills 1, 2 and 3 of 60, 50 and 30. The amounts are chosen for the ceiling of 100 below: 60 +
    // 50 goes beyond it, 60 + 30 does not.
    for (const int amount : {60, 50, 30})
        add(amount);
    wanted.print = Print::receipts;
    // Here 0 means that the marking succeeded. Once definitive, the bills are not printed as
    // receipts again, as the empty run below shows.
    ASSERT_EQ(flageff(run(), BillMark::definitive), 0);
    EXPECT_TRUE(printed.has_line({"sessanta/00#"})) << printed.text();
    EXPECT_EQ(numbers_of(run()), BillNumbers());

    DIST::Options list;
    // With its options left as they are, the presentation list takes no bill; the last due date
    // and the ceiling are set only afterwards.
    EXPECT_EQ(numbers_of(print_presentation_list(list)), BillNumbers());
    list.last_due = march(31);
    list.ceiling = 100;
    // A bill settled either way is out of the list, and its 60 no longer counts towards the
    // ceiling, so 50 + 30 = 80 both fit. The flag is taken back after each round to leave the
    // archive as it was.
    for (const auto& settled : {DBEF::paid, DBEF::unpaid}) {
        change(DBEF::by_number(1), [&](auto& bill) { bill.set(settled); });
        EXPECT_EQ(numbers_of(print_presentation_list(list)), (BillNumbers {2, 3})) << "not asked for again";
        change(DBEF::by_number(1), [&](auto& bill) { bill.set(settled, false); });
    }
    // With bill 1 back, the list takes 60, passes over 50 because 110 exceeds the ceiling, and
    // takes 30, for 90 in all. Bills 1 and 3 get the mark, as the collection below confirms.
    ASSERT_EQ(flageff(print_presentation_list(list), BillMark::in_list), 0);

    wanted.print = Print::collection;
    change(DBEF::by_number(3), [](auto& bill) { bill.set(DBEF::unpaid); });
    EXPECT_EQ(numbers_of(run()), BillNumbers {1}) << "the other has come back";
    change(DBEF::by_number(3), [](auto& bill) { bill.set(DBEF::unpaid, false); });
    // Bill 2 was never marked as in a list, so the collection does not take it.
    EXPECT_EQ(numbers_of(run()), (BillNumbers {1, 3}));
    ASSERT_EQ(flageff(run(), BillMark::paid), 0);
    // Paying bills 1 and 3 leaves only bill 2 in the customer's exposure: 60 + 50 + 30 − 60 − 30 =
    // 50.
    EXPECT_EQ(exposure(), 50);

    wanted.print = Print::list;
    // Deleting works in two steps as well: the run returns the bills and flageff removes the paid
    // ones.
    wanted.deletes_paid = true;
    ASSERT_EQ(flageff(run(), BillMark::deleted), 0);
    EXPECT_EQ(all(DBEF::by_number()).size(), 1u);
    // The exposure went down when the bills were paid; deleting them must not lower it a second
    // time.
    EXPECT_EQ(exposure(), 50);
}

TEST_F(Bills, a_draft_has_its_whole_sum_in_words)
{
    // An amount whose words are very long, to show that none of them is cut off. In euro the cents
    // follow the slash as digits.
    add("1877777,76"_d, [](auto& bill) { bill.set(DBEF::kind, DBEF::draft); });
    wanted.print = Print::drafts;
    run();
    EXPECT_TRUE(printed.has_line({"1.877.777,76 €"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"unmilioneottocentosettantasettemilasettecentosettantasette/76#"}));
}

TEST_F(Bills, one_that_is_gone_keeps_no_other_from_its_mark)
{
    for (const int amount : {60, 50})
        add(amount);
    wanted.print = Print::receipts;
    const PrintedBills bills = run();
    // Bill 1 is deleted after it was printed, so the list in hand names a card that no longer
    // exists.
    ASSERT_TRUE(ZRTDeleteArc(DBEF::code, 1).ok());
    // The error is reported, but only after the remaining bills have been dealt with: bill 2 still
    // gets its mark. Stopping at the first missing card would leave printed bills unmarked.
    EXPECT_EQ(flageff(bills, BillMark::definitive), database::code::key_not_found);
    EXPECT_TRUE(find_record(DBEF::by_number(2))[DBEF::definitive]);
}

TEST_F(Bills, whose_bank_a_colleague_has_emptied_stay_as_he_left_them)
{
    add(10);
    const PrintedBills sent = run();
    // The bill had a bank when it was sent and has none now. Marking it would write that bank back
    // over the colleague's change, so this takes a question of its own.
    change(DBEF::by_number(1), [](auto& bill) { bill.set(DBEF::bank, ""); });
    // Says yes to the offer itself, whose text is the "?" passed below, and no to any further
    // question.
    printed.desk.decides = [](std::string_view question) { return question == "?"; };
    offer_to_mark(sent, BillMark::definitive, "?", "BANCA");
    const auto bill = find_record(DBEF::by_number(1));
    // After the no, neither the bank nor the mark is written.
    EXPECT_TRUE(bill.blank(DBEF::bank));
    EXPECT_FALSE(bill[DBEF::definitive]);
}

TEST_F(Bills, paid_while_a_question_stands_are_asked_about_before_they_are_marked_as_sent)
{
    add(10);
    const PrintedBills sent = run();
    change(DBEF::by_number(1), [](auto& bill) { bill.set(DBEF::bank, ""); });
    int questions = 0;
    // Only questions other than the offer are counted, since the && leaves the increment out when
    // the text is "?". During the first of them the bill becomes paid, and the answer is yes, as 1
    // < 2. The second is answered no.
    printed.desk.decides = [&](std::string_view question) {
        if (question != "?" && ++questions == 1)
            change(DBEF::by_number(1), [](auto& bill) { bill.set(DBEF::paid); });
        return questions < 2;
    };
    offer_to_mark(sent, BillMark::definitive, "?", "BANCA");
    // The yes was given for a bill in another state. The card is read again after the answer, and
    // as it has changed a second question follows; its no leaves the bill unmarked.
    EXPECT_EQ(questions, 2);
    EXPECT_FALSE(find_record(DBEF::by_number(1))[DBEF::definitive]);
}

TEST_F(Bills, are_assigned_up_to_a_ceiling_unless_another_was_quicker)
{
    // Bills 1, 2 and 3 are a draft of 600 and receipts of 500 and 300, all without our bank. Bill
    // 4 already has one and is not offered; bill 5, of 100, is offered although it is paid.
    add(600, [](auto& bill) { bill.set(DBEF::our_bank, "").set(DBEF::kind, DBEF::draft); });
    for (const int amount : {500, 300})
        add(amount, [](auto& bill) { bill.set(DBEF::our_bank, ""); });
    add(1);
    add(100,
        [](auto& bill) { bill.set(DBEF::our_bank, "").set(DBEF::paid); });  // whoever had brought it there
    ASEF::Options assignment;
    assignment.our_bank = "BANCA";
    assignment.ceiling = 1000;
    const PrintedBills bills = list_bills_to_assign(assignment);
    // Bill 2 is passed over because 600 + 500 would exceed 1000, while smaller ones still fit: 600
    // + 300 + 100 reaches exactly the ceiling, which is allowed. In the result the receipts 3 and
    // 5 come before the draft 1.
    EXPECT_EQ(numbers_of(bills), (BillNumbers {3, 5, 1}));
    EXPECT_TRUE(printed.has_line({"Totale", "1.000,00"})) << printed.text();

    // Another user gives bill 1 a bank between the listing and the assigning. The stored card has
    // to be looked at again: ALTRA stays, and bill 3 still gets BANCA.
    change(DBEF::by_number(1), [](auto& bill) { bill.set(DBEF::our_bank, "ALTRA"); });
    EXPECT_EQ(assign_bills(bills, assignment), 1);
    EXPECT_EQ(find_record(DBEF::by_number(1))[DBEF::our_bank], "ALTRA");
    EXPECT_EQ(find_record(DBEF::by_number(3))[DBEF::our_bank], "BANCA");
}

TEST_F(Bills, of_a_list_that_was_stopped_are_not_assigned)
{
    for (int bill = 1; bill <= 120; ++bill)
        add(bill, [](auto& stored) { stored.set(DBEF::our_bank, ""); });
    ASEF::Options assignment;
    assignment.our_bank = "BANCA";
    // With no ceiling set, the whole 120 bills are listed. This first run also shows that the
    // empty result below comes from the stop and not from the choice of bills.
    EXPECT_EQ(list_bills_to_assign(assignment).size(), 120u);
    // Stops the print during its first page while the page itself is accepted. A list not printed
    // to its end returns no bills, so assign_bills would have nothing to work on.
    const PrintRedirection stopped_at_first_page(
        [] { return printing::page_destination([](platform::Page&&) { return stop_print(), Result(); }); });
    EXPECT_EQ(numbers_of(list_bills_to_assign(assignment)), BillNumbers());
}

}
