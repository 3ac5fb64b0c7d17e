// A customer, a document type or a setting that is corrected after documents rest on it.
#include "common/corrections.h"
#include "common/documents.h"
#include "common/journal.h"
#include "norvo/accounting/customers_bank.h"
#include "norvo/cards/deletion.h"
#include "norvo/exchange/invoice_data.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/notes_put_right.h"
#include "norvo/session/unattended.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "tests/exchange/second_company.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

// Corrects a card, an article, a document type or a setting at a chosen moment in a document's
// life, then checks which value the document, its copy, its invoice or its data file carries. The
// common path is to build a document with draft() or a RowSheet, save or confirm it, alter the
// record beneath it, and read the outcome. The order of these steps is the substance of a test: a
// change moved to the other side of a save or confirm asks a different question. What was typed on
// a document is expected to stay, while what came from the card is looked up again when something
// later is made from it.
TEST_F(Sales, a_name_that_is_corrected_while_a_document_is_saved_is_on_it)
{
    const Unattended nobody;
    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    sheet.enter(sheet.add(DBRI::article, "MAC"), DBRI::quantity, rules::RowQuantity(1));
    ASSERT_EQ(sheet.card.check(), 0);
    // The correction falls after check() has passed and before save(), so the open sheet still
    // holds the earlier name. The save has to go back to the card, or the document would be stored
    // with a name the card no longer has.
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFDE, "Hotel Gabbiano e figli"); });
    const auto saved = find_record(DBDF::by_internal_number(sheet.card.save().code));
    EXPECT_EQ(saved[DBDF::name], "Hotel Gabbiano e figli");
    EXPECT_TRUE(saved[DBDF::party_as_on_card]);
}

TEST_F(Sales, a_corrected_name_is_on_what_is_made_later_and_not_on_what_was_confirmed)
{
    const Document invoice = confirmed(draft("FT", 12, town, {{"MAC", 1}}));
    const Document note = confirmed(draft("DT", 12, town, {{"MAC", 1}}));
    // This note has a name of its own, typed before confirming, so the later correction of the
    // card must not reach it. The plain note above is its counterpart and is expected to follow
    // the card.
    Document named = draft("DT", 12, town, {{"MAC", 1}});
    named.head.set(DBDF::name, "Biblioteca");
    named = confirmed(named);
    for (const auto customer : {bar, town})
        change(DBCF::by_code(customer),
            [](auto& card) { card.set(DBCF::CFDE, "Nome nuovo").set(DBCF::CFPI, "01234567890"); });

    // The confirmed invoice answers for itself: its file has the name and number held in its head,
    // although the card already reads otherwise. Changing the number in the head of a copy then
    // changes the file, which shows that the head is the source.
    InvoiceData file;
    ASSERT_EQ(gather_invoice(invoice, file), 0);
    EXPECT_EQ(file.customer[DBCF::CFDE] + file.customer[DBCF::CFPI], "Comune di Valfonda09681250354");
    Document corrected = invoice;
    corrected.head.set(DBDF::vat_number, "01234567890");  // a refused one goes out again
    ASSERT_EQ(gather_invoice(corrected, file), 0);
    EXPECT_EQ(file.customer[DBCF::CFPI], "01234567890");

    const Unattended nobody;
    std::vector<DeferredInvoice> invoices;
    // Both notes are for one customer, yet two invoices are expected, because the name is part of
    // what notes must share to be grouped. One resolves to the card's present name, the other
    // keeps Biblioteca.
    ASSERT_EQ(group_notes({note, named}, find_record(TBTD::by_code("FT")), 5, march(31), invoices), 0);
    ASSERT_EQ(invoices.size(), 2u);
    EXPECT_EQ(invoices[0].invoice.head[DBDF::name], "Nome nuovo");
    EXPECT_EQ(invoices[1].invoice.head[DBDF::name], "Biblioteca");

    Document delivered = new_document("FT", march(12));
    dbor2fmdf(find_record(DBOR::by_number(1)), delivered.head);
    EXPECT_EQ(delivered.head[DBDF::name] + delivered.head[DBDF::vat_number], "Nome nuovo01234567890");
}

TEST_F(Sales, a_note_that_would_have_nine_vat_codes_is_not_said_to_follow_a_corrected_one)
{
    // Eight rows get a typed VAT code each, all different, and the ninth is left to follow its
    // article. Once the article moves to N2.2 the note would have 8 + 1 = 9 codes, so no change
    // may be reported. With the first row erased it is 7 + 1 = 8, and the change is reported.
    Document note = draft("DT", 12, hotel, std::vector<Sold>(9, {"TAZ", 1}));
    for (std::size_t i = 0; const char* code : {"22", "10", "5", "4", "N1", "N4", "N5", "N2.1"})
        note.rows[i++]
            .set(DBRI::vat_code, code)
            .set(DBRI::typed_terms, rules::typed_terms_are_known | row_term::vat_code);
    // Only the bit saying that typed terms are known is set here, without the one for the VAT
    // code. That marks the code as not typed, so this row is the one that can follow the article.
    note.rows[8].set(DBRI::typed_terms, rules::typed_terms_are_known);
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::vat_code, "N2.2"); });
    EXPECT_EQ(with_vat_of_today({note}).changes, std::vector<std::string>());
    note.rows.erase(note.rows.begin());
    EXPECT_EQ(with_vat_of_today({note}).changes.size(), 1u);
}

TEST_F(Sales, an_office_typed_on_a_note_or_an_order_is_on_its_invoice)
{
    const auto note_of = [](std::string_view office) {
        Document note = draft("DT", 12, town, {{"MAC", 1}});
        note.head.set(DBDF::groups_notes, true);
        if (!office.empty())
            note.head.set(DBDF::office_code, office);
        return confirmed(note);
    };
    const Document typed = note_of("ABC123");
    // Confirmed while the card still had its earlier office. It can share an invoice with the note
    // made after the change only if grouping takes the office from the card of today wherever none
    // was typed.
    const Document before = note_of("");
    change(DBCF::by_code(town), [](auto& card) { card.set(DBCF::CFuu, "NEW123"); });
    const Document after = note_of("");
    const Unattended nobody;
    std::vector<DeferredInvoice> invoices;
    ASSERT_EQ(
        group_notes({typed, before, after}, find_record(TBTD::by_code("FT")), 5, march(31), invoices), 0);
    ASSERT_EQ(invoices.size(), 2u) << "both that follow the card share one";
    EXPECT_EQ(invoices[0].invoice.head[DBDF::office_code], "ABC123");
    EXPECT_EQ(invoices[1].invoice.head[DBDF::office_code], "NEW123");

    // The same rule for an order: an office typed on it must pass through dbor2fmdf to the invoice
    // head, even though the customer's card may say something else.
    RowSheet order(DBOR::code);
    order.edit(1);
    ASSERT_EQ(order.type(DBOR::office_code, "ABC123"), 0);
    ASSERT_GT(order.card.save(), 0);
    Document delivered = new_document("FT", march(12));
    dbor2fmdf(find_record(DBOR::by_number(1)), delivered.head);
    EXPECT_EQ(delivered.head[DBDF::office_code], "ABC123");
}

TEST_F(Sales, a_copy_is_for_the_customer_as_his_card_has_him_now)
{
    const Document invoice = confirmed(draft("FT", 12, town, {{"MAC", 1}}));
    RowSheet order(DBOR::code);
    // The order is stored once more while the card has its earlier name, so the copy taken further
    // down starts from a record older than the correction.
    order.edit(1);
    ASSERT_GT(order.card.save(), 0);
    for (const auto customer : {bar, town})
        change(DBCF::by_code(customer),
            [](auto& card) { card.set(DBCF::CFDE, "Nome nuovo").set(DBCF::CFPI, "01234567890"); });
    RowSheet copy(DBDF::code);
    ASSERT_GE(copy.card.show(invoice.number()), 0);
    // show() loads the invoice as it was stored, and start_copy() must then replace name and VAT
    // number with those on the card. The fields are read before any save, so the renewal has to
    // happen when the copy begins.
    copy.card.start_copy();
    EXPECT_EQ(copy.fields()[DBDF::name] + copy.fields()[DBDF::vat_number], "Nome nuovo01234567890");
    ASSERT_GE(order.card.show(1), 0);
    order.card.start_copy();
    EXPECT_EQ(order.fields()[DBOR::name], "Nome nuovo");
}

TEST_F(Sales, a_customer_corrected_while_his_new_card_is_open_is_on_it)
{
    const auto correct = [](std::string_view name) {
        change(DBCF::by_code(bar),
            [=](auto& card) { card.set(DBCF::CFDE, name).set(DBCF::CFPI, "01234567897"); });
    };
    // The first pair expects a typed name to give way to the corrected card, the second expects
    // Chiosco to stay. By the second pass the card already reads Nome nuovo from the first, so
    // what counts there is that the typed name survives while the VAT number still comes from the
    // card.
    for (const auto& [typed, expected] :
        {std::pair("Bar Aurora", "Nome nuovo"), std::pair("Chiosco", "Chiosco")}) {
        RowSheet sheet(DBDF::code);
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
        ASSERT_EQ(sheet.type(DBDF::name, typed), 0);
        ASSERT_EQ(RowSheet::enter(sheet.add(DBRI::article, "TAZ"), DBRI::quantity, rules::RowQuantity(2)), 0);
        correct("Nome nuovo");
        Document invoice;
        ASSERT_GE(read_card(sheet.save(), invoice), 0);
        EXPECT_EQ(confirm(invoice), newly_confirmed);
        EXPECT_EQ(invoice.head[DBDF::name], expected);
        EXPECT_EQ(invoice.head[DBDF::vat_number], "01234567897");
    }
    RowSheet order(DBOR::code);
    ASSERT_GE(order.card.show(1), 0);
    order.card.start_copy();
    ASSERT_EQ(order.type(DBOR::party, hotel), 0);
    // Going to another customer and back makes this a real change of party, even if the copied
    // order was already his. The card is then corrected with the order still open, and the stored
    // record must have the latest name.
    ASSERT_EQ(order.type(DBOR::party, bar), 0);
    correct("Nome di oggi");
    EXPECT_EQ(record_by_id<DBOR::Stored>(order.save())[DBOR::name], "Nome di oggi");
}

TEST_F(Sales, a_customer_who_has_moved_his_store_is_awaited_at_the_old_one_by_his_open_orders)
{
    const std::string customer = find_record(DBOR::by_number(1))[DBOR::party];
    EXPECT_EQ(left_at_destination(customer, "Via Po 3"), "");
    // Only the order's destination is altered, so the answer must come from looking through the
    // customer's open orders: empty text when none goes to that address, and a count of 1 once
    // this one does.
    change(DBOR::by_number(1), [](auto& order) { order.set(DBOR::destination_address, "Via Po 3"); });
    EXPECT_EQ(left_at_destination(customer, "Via Po 3"), "ordini aperti 1");
}

TEST_F(Sales, a_public_office_gets_an_invoice_for_each_of_its_orders)
{
    const auto note_of = [](std::string_view customer, std::string_view order) {
        Document note = draft("DT", 12, customer, {{"MAC", 1}});
        note.head.set(DBDF::groups_notes, true).set(DBDF::their_reference, order);
        return confirmed(note);
    };
    const Unattended nobody;
    const auto invoices_of = [&](std::string_view customer) {
        std::vector<DeferredInvoice> invoices;
        // EXPECT is needed here because this lambda returns a value, and a fatal ASSERT can only
        // be used in a function returning void.
        EXPECT_EQ(group_notes({note_of(customer, "41"), note_of(customer, "42")},
                      find_record(TBTD::by_code("FT")), 5, march(31), invoices),
            0);
        return invoices;
    };
    EXPECT_EQ(invoices_of(town).size(), 2u);
    // For a firm the two notes may share an invoice. The head has room for one reference and keeps
    // 41, so 42 must survive as a row of text, the fourth, or the customer could not match the
    // second note to his order.
    const auto of_firm = invoices_of(hotel);
    ASSERT_EQ(of_firm.size(), 1u);
    EXPECT_EQ(of_firm[0].invoice.head[DBDF::their_reference], "41");
    EXPECT_EQ(of_firm[0].invoice.rows[3][DBRI::description], "Vs Rif 42") << "below its note";
}

TEST_F(Sales, a_persons_file_names_him_as_the_paper_does)
{
    const auto named = [](std::string_view surname, std::string_view first_line) {
        return [=](auto& card) {
            card.set(DBCF::CFPF, true).set(DBCF::CFCM, surname).set(DBCF::CFNM, "Anna");
            // The first name goes on the second line only when the first line is the bare surname.
            // This gives the two layouts compared below: surname and name on separate lines, or
            // both together on one.
            card.set(DBCF::CFDE, first_line).set(DBCF::CFDX, first_line == surname ? "Anna" : "");
        };
    };
    change(DBCF::by_code(town), named("Neri", "Neri"));
    const Document invoice = confirmed(draft("FT", 12, town, {{"MAC", 1}}));
    InvoiceData file;
    // The card now names someone else but keeps surname and name on separate lines. The invoice's
    // own two lines can be read the same way, so the file still says Neri Anna.
    change(DBCF::by_code(town), named("Bassi", "Bassi"));
    ASSERT_EQ(gather_invoice(invoice, file), 0);
    EXPECT_EQ(file.customer[DBCF::CFCM] + " " + file.customer[DBCF::CFNM], "Neri Anna");
    // With the whole name on one line, the card no longer shows which line of the invoice is the
    // surname. The file must then drop the person flag and give the invoice's first line as a
    // plain name instead of guessing.
    change(DBCF::by_code(town), named("Bassi", "Anna Bassi"));
    ASSERT_EQ(gather_invoice(invoice, file), 0);
    EXPECT_FALSE(file.customer[DBCF::CFPF]) << "nobody can tell the surname";
    EXPECT_EQ(file.customer[DBCF::CFDE], "Neri");
}

TEST_F(Sales, two_types_of_invoice_that_would_give_the_same_numbers)
{
    Sheet type(archive(TBTD::code));
    type.card.start_new();
    type.type(TBTD::TDCD, "FB");
    type.type(TBTD::TDDE, "Fattura B");
    type.choose(TBTD::TDTI, static_cast<int>(rules::DocumentKind::invoice));
    type.type(TBTD::TDCM, "VEN");
    type.type(TBTD::TDCC, "FV");
    // A type without a suffix of its own numbers its invoices just as FT does. That is a warning
    // and not a refusal, so the save below still goes through and the clash only bites on
    // confirming.
    EXPECT_EQ(type.card.check(), warning::numbers_given_twice);
    ASSERT_GT(type.card.save(), 0);
    // Confirmed first so that its number is already issued when the FB invoice asks for the same
    // one. The result is of no use here.
    static_cast<void>(confirmed(draft("FT", 12, bar, {{"ZUC", 1}})));
    Document second = saved(draft("FB", 12, bar, {{"ZUC", 1}}));
    EXPECT_EQ(confirm(second), refusal::number_issued_before);
    // Saved before the type gets its suffix, like the refused one, so both show that the suffix is
    // taken at confirmation and not when the draft is stored.
    Document to_another = saved(draft("FB", 12, hotel, {{"ZUC", 1}}));
    Sheet corrected(archive(TBTD::code));
    corrected.edit(find_record(TBTD::by_code("FB")).id);
    corrected.type(TBTD::TDsu, "B");
    EXPECT_EQ(corrected.card.check(), 0);
    ASSERT_GT(corrected.card.save(), 0);
    EXPECT_EQ(confirm(second), newly_confirmed);
    EXPECT_EQ(second.head[DBDF::suffix], "B");
    EXPECT_EQ(confirm(to_another), newly_confirmed);
    EXPECT_EQ(to_another.head[DBDF::suffix], "B") << "whoever has the number";
}

TEST_F(Sales, a_reason_of_all_companies_proposes_the_warehouse_of_each)
{
    add_company("2", "Emilia Due");
    ASSERT_GE(ZRTClientSetCurrentAzienda(2), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    // Looked up after the switch, with company 2 current, so code 02 is resolved there. The reason
    // must then propose this session's warehouse.
    zrt_udp.warehouse = get_magaref_from_code("02");
    Record<DBDF::Stored> head;
    head.set(DBDF::causal, "VEN");
    take_causal({document_fields.head, head.bytes()});
    EXPECT_EQ(head[DBDF::from_warehouse], "02");
}

TEST_F(Sales, what_was_confirmed_without_the_books_says_so)
{
    change_settings([](auto status) { status.set(SYST::posts_to_accounts, false); });
    Document invoice = confirmed(draft("FT", 12, bar, {{"ZUC", 1}}));
    EXPECT_TRUE(invoice.head[DBDF::not_in_accounts]);
    change_settings([](auto status) { status.set(SYST::posts_to_accounts, true); });
    EXPECT_FALSE(confirmed(draft("FT", 12, bar, {{"ZUC", 1}})).head[DBDF::not_in_accounts]);

    Unattended desk;
    bool posts = false;
    int questions = 0;
    // Counts each question and answers with whatever posts holds at that moment. Both are captured
    // by reference, so setting posts to true further down changes the answer without a new
    // callback.
    desk.decides = [&](std::string_view) { return ++questions, posts; };
    RowSheet sheet(DBDF::code);
    const auto save_again = [&] {
        sheet.edit(invoice.number());
        // The count doubles as the remark: 0 on the first save and 1 on the second, so each save
        // has something new to store. The count must stay at 1, since the sheet remembers the
        // refusal.
        EXPECT_EQ(sheet.type(DBDF::remarks, std::to_string(questions)), 0);
        sheet.save();
        EXPECT_GE(read_card(invoice.number(), invoice), 0);
    };
    save_again();
    save_again();
    EXPECT_EQ(questions, 1) << "nobody is asked twice";
    EXPECT_EQ(sheet.fields().may_delete(invoice.number()), 0) << "it is in no books";
    posts = true;
    // A fresh sheet does not carry the refusal given on the earlier one, so the invoice can now be
    // posted. It then loses its mark and deleting it brings a warning.
    RowSheet later(DBDF::code);
    later.edit(invoice.number());
    EXPECT_EQ(later.type(DBDF::remarks, "ora"), 0);
    later.save();
    EXPECT_GE(read_card(invoice.number(), invoice), 0);
    EXPECT_FALSE(invoice.head[DBDF::not_in_accounts]);
    EXPECT_EQ(later.fields().may_delete(invoice.number()), warning::document_in_the_books);
}

TEST_F(Sales, an_invoice_whose_entry_was_deleted_is_in_no_books_and_can_be_posted_again)
{
    const Document invoice = confirmed(draft("FT", 12, bar, {{"ZUC", 1}}));
    const auto entries = all(DBPN::by_number());
    ASSERT_EQ(entries.size(), 1u);
    const archinfo& journal = *getnamedarchinfo(DBPN::code);
    const std::int32_t entry = find_record(DBPN::by_number(entries[0][DBPN::number])).id;
    EXPECT_EQ(get_extra_proc(DBPN::code)->may_delete(entry), warning::entry_of_document);
    RowSheet corrected(DBPN::code);
    corrected.edit(entry);
    EXPECT_EQ(corrected.card.check(), 0);
    // Opening the entry unchanged raises nothing; altering an amount does. This sheet is never
    // saved, so the entry deleted below is still the one posted at confirmation.
    EXPECT_EQ(RowSheet::enter(corrected.fields().rows()[1], DBRN::taxable, rules::Dec(1)), 0);
    EXPECT_EQ(corrected.card.check(), warning::document_stays) << "the customer has the invoice of before";
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    ASSERT_TRUE(dbx_do_deletefiles(journal, entry).ok());
    ASSERT_TRUE(all(DBPN::by_number()).empty());
    RowSheet sheet(DBDF::code);
    EXPECT_EQ(sheet.fields().may_delete(invoice.number()), 0) << "it is in no books";

    const auto save = [&](RowSheet& by, std::string_view remarks) {
        by.edit(invoice.number());
        EXPECT_EQ(by.type(DBDF::remarks, remarks), 0);
        by.save();
    };
    bool has_colleague = false;
    desk.decides = [&](std::string_view) {  // a colleague is asked the same, and agrees first
        // The flag is set before the colleague's save, because that save asks the same question
        // and re-enters this callback. The inner call finds it true and simply agrees; otherwise
        // the callback would go on opening sheets without end.
        if (!std::exchange(has_colleague, true)) {
            RowSheet colleagues(DBDF::code);
            save(colleagues, "prima");
        }
        return true;
    };
    // The colleague's posting is complete before this save gets its own yes. It must notice that
    // and not post again: one entry is expected, with the protocol number of the deleted one.
    save(sheet, "ora");
    const auto again = all(DBPN::by_number());
    ASSERT_EQ(again.size(), 1u);
    EXPECT_EQ(again[0][DBPN::protocol], entries[0][DBPN::protocol]);
    EXPECT_EQ(sheet.fields().may_delete(invoice.number()), warning::document_in_the_books);
}
