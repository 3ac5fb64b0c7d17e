// Documents and orders that a person exports, changes or types in a spreadsheet, and imports.
#include "tests/upkeep/by_hand.h"

#include "norvo/accounting/prints/item_dues.h"
#include "norvo/orders/jobs/order_purge.h"
#include "norvo/session/program_options.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBAC.h"
#include "records/DBCS.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRL.h"
#include "records/DBRP.h"
#include "records/DBRQ.h"
#include "records/DBRY.h"

namespace norvo {

// The books have its totals: who has changed a quantity alone hears that they don't follow from it.
TEST_F(ByHand, documents_whose_figures_contradict_each_other_come_with_a_warning)
{
    // Two documents of different kinds go out and come back untouched first. That they bring
    // neither a card nor a warning shows that the later warning comes from the edited total and
    // not from the export.
    const Document invoice = confirmed(draft("FT", 10, bar, {{"MAC", 2}}));
    saved(draft("DT", 11, hotel, {{"TAZ", 1}, {"ZUC", 3}}));
    take_out(DBDF::code);
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos)
        << contents_of(log_here(".msg"));
    edit([](std::string& text) { put_cell(text, 1, "RITF \\ Totale", "1000"); });
    // A confirmed invoice that is still here would refuse the new total, as
    // invoices_keep_what_the_books_have_of_them shows. With the card gone the sheet brings it as a
    // new one, with 1000 as its total, and the warning says that the total doesn't fit the rows.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, invoice.number()), 0);  // a new card has what its file says
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const std::string warnings = contents_of(log_here(".msg"));
    EXPECT_NE(warnings.find("non corrispondono alle righe"), std::string::npos) << warnings;
    // The contradiction lies in the total alone. Quantities and values of the rows are as they
    // were exported, so no message may name them.
    EXPECT_EQ(warnings.find("Quantità fiscale è"), std::string::npos) << warnings;
    EXPECT_EQ(warnings.find("Valore fiscale è"), std::string::npos) << warnings;
}

TEST_F(ByHand, instalments_of_another_amount_or_day_come_with_a_warning)
{
    // The open item has terms that give one instalment. Its day and amount are written into the
    // card from schedule_of, so the stored instalment agrees with the terms before anything is
    // edited.
    WholeCard<DBPA::Stored, DBRP::Stored> item;
    item.head.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "88").set(DBPA::terms, "BB30");
    item.head.set(DBPA::document_date, march(1)).set(DBPA::type, DBPA::by_terms);
    item.head.set(DBPA::taxable, rules::in_both(100, rules::Currency::euro));
    const auto instalments = schedule_of(item.head);
    ASSERT_EQ(instalments.size(), 1u);
    item.head[DBPA::instalments[0]]
        .set(DBPA::Instalment::due, instalments[0].due)
        .set(DBPA::Instalment::amount, instalments[0].amount);
    ASSERT_GT(add_card(item), 0);
    take_out(DBPA::code);
    // Edits add up: a call changes the file as the call before has left it, and the item stored
    // here follows. The order of the steps below therefore matters.
    const auto change = [&](const char* column, const char* value) {
        edit([&](std::string& text) { put_cell(text, 1, column, value); });
        return take_in(DBPA::code);
    };
    // A field that has no bearing on the instalment comes without a warning, so those that follow
    // are due to the amounts and days.
    EXPECT_NE(
        change("PATR \\ Tracciabilità", "Z1").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    // The taxable amount is 1000 now, while the instalment still says 100: that is the warning.
    // With 1000 in the instalment as well, the two agree again and the next import is silent.
    EXPECT_NE(
        change("PAII \\ Imponibile", "1000").find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(change("Importo", "1000").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    // Another document date makes the terms fall due on another day than the one in the sheet, so
    // the warning returns although the amounts agree.
    EXPECT_NE(change("PADD \\ Data documento", "150226").find("importate: 1, Errori: 0, Warning: 1"),
        std::string::npos);
    // Without an amount and a day of its own the item has its instalment from the terms again.
    // schedule_of then gives one of 1000, the taxable amount typed above, and there is nothing
    // left to contradict it.
    change("Importo", "");
    EXPECT_NE(change("Scadenza", "").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    const auto stored = find_record(DBPA::by_document(bar, "26", "88"));
    ASSERT_EQ(schedule_of(stored).size(), 1u);
    EXPECT_EQ(schedule_of(stored)[0].amount.euro, 1000);
}

TEST_F(ByHand, a_row_copied_for_another_article_has_its_description_also_beside_a_correction_made_here)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"MAC", 1}, {"TAZ", 2}}));
    take_out(DBDF::code);
    // This correction is made after the export, so the sheet still has the old price and discount.
    // The row is worked out again before the document is totalled, since the total rests on the
    // row. What total_document returns becomes the result of change_card.
    const auto correct = [](Document& corrected) {
        corrected.rows[0].set(DBRI::price, euro(150)).set(DBRI::discount, "2");
        DocumentTrade trade(corrected);
        scrivo_rigastato(trade, trade.row(0));
        return total_document(corrected);
    };
    ASSERT_GT((change_card<DBDF::Stored, DBRI::Stored>(invoice.number(), correct)), 0);
    // The line is copied before put_cell changes it, because put_cell writes into the first line
    // of its kind. Inserting the unchanged copy at the same place leaves the original above and
    // the edited row below it, followed by TAZ: three rows.
    edit([](std::string& text) {
        const std::size_t row = text.find("\r2\t");
        const std::string before = text.substr(row, text.find('\r', row + 1) - row);
        for (const auto& [column, value] : {std::pair("RICA \\ Articolo", "ZUC"), {"RIQT \\ Quantità", "7"},
                 {"RIPU \\ Prezzo", "31,5"}, {"RISC \\ Sconto", "5"}, {"RICI \\ IVA", "10"}})
            put_cell(text, 2, column, value);
        text.insert(row, before);
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << contents_of(log_here(".msg"));
    const auto rows = all(DBRI::by_head(invoice.number()));
    ASSERT_EQ(rows.size(), 3u);
    // The copied line still carried the description of MAC, which nobody had typed for ZUC, so the
    // row takes the one of its own article. The row above has not changed in the sheet and keeps
    // the price of 150 that was entered here.
    EXPECT_EQ(rows[1][DBRI::description], "Zucchero");
    EXPECT_EQ(rows[0][DBRI::price].euro, 150);
}

TEST_F(ByHand, another_article_brings_its_discount_unless_the_sheet_has_a_new_price_for_it)
{
    // The customer has 10 per cent on TAZ. The row starts as MAC with a discount of 5, so neither
    // result can be a value that was simply left over from the old row.
    WholeCard<DBCS::Stored, DBRL::Stored> discounts;
    discounts.head.set(DBCS::CScf, bar).set(DBCS::kind, DBCS::of_partner);
    discounts.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
    ASSERT_GE(add_card(discounts), 0);
    // With an empty price the article brings price and discount together, hence "10". With 31,5
    // typed into the sheet that price stands by itself, and the empty discount stays empty.
    for (const auto& [price, discount] : {std::pair {"", "10"}, {"31,5", ""}}) {
        Document invoice = draft("FT", 10, bar, {{"MAC", 2}});
        invoice.rows[0].set(DBRI::discount, "5");
        ASSERT_GE(total_document(invoice), 0);
        invoice = saved(std::move(invoice));
        take_out(DBDF::code);
        edit([&](std::string& text) {
            put_cell(text, 2, "RICA \\ Articolo", "TAZ");
            put_cell(text, 2, "RIPU \\ Prezzo", price);
            put_cell(text, 2, "RISC \\ Sconto", "");
        });
        expect_taken(DBDF::code, "importate: 1, Errori: 0");
        EXPECT_EQ(all(DBRI::by_head(invoice.number())).at(0)[DBRI::discount], discount);
        // Leaves no invoice behind for the second pass, which exports again and looks at the first
        // row of a document of its own.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, invoice.number()), 0);
    }
}

// A box holds twelve pieces when the row is written, and ten by now.
TEST_F(ByHand, boxes_that_were_changed_take_their_pieces_with_them)
{
    const auto boxes_of = [](int pieces) {
        auto article = find_record(DBMG::by_code("TAZ"));
        article.set(DBMG::second_unit, "SC").set(DBMG::conversion, pieces);
        ASSERT_GE(store_record(article), 0);
    };
    boxes_of(12);
    Document invoice = draft("FT", 10, bar, {{"TAZ", 2}});
    // The quantity in pieces is set to 0 so that scrivo_rigastato works it out from the boxes: 2
    // boxes of 12 are 24.
    invoice.rows[0].set(DBRI::unit, "SC").set(DBRI::fiscal_quantity, 0);
    {
        DocumentTrade trade(invoice);
        scrivo_rigastato(trade, trade.row(0));
    }
    ASSERT_EQ(invoice.rows[0][DBRI::fiscal_quantity], 24);
    ASSERT_GE(total_document(invoice), 0);
    invoice = saved(std::move(invoice));
    take_out(DBDF::code);
    boxes_of(10);
    // The article now says ten, but the row was written with twelve. Three boxes have to become 3
    // × 12 = 36 pieces and not 30; the factor comes from the row as it is stored.
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << contents_of(log_here(".msg"));
    const auto stored = all(DBRI::by_head(invoice.number()));
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0][DBRI::fiscal_quantity], 36);
    // The total has to follow the new quantity too, so it is compared with the quantity of the
    // stored row at its price with VAT.
    EXPECT_EQ(find_record(DBDF::by_internal_number(invoice.number()))[DBDF::total].euro,
        stored[0][DBRI::quantity].at(stored[0][DBRI::price_with_vat]).euro);
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said;
    take_out(DBDF::code);
    // The edited line gets the number 2 and one box, and the unedited copy goes in above it as row
    // 1. The copy too counts by the twelve of the row it was made from: 36 pieces above, 1 × 12 =
    // 12 below.
    edit([](std::string& text) {  // its row is copied below
        const std::size_t row = text.find("\r2\t");
        const std::string before = text.substr(row, text.find('\r', row + 1) - row);
        put_cell(text, 2, "Riga", "2");
        put_cell(text, 2, "RIQT \\ Quantità", "1");
        text.insert(row, before);
    });
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << contents_of(log_here(".msg"));
    const auto both = all(DBRI::by_head(invoice.number()));
    ASSERT_EQ(both.size(), 2u);
    EXPECT_EQ(both[0][DBRI::fiscal_quantity], 36);
    EXPECT_EQ(both[1][DBRI::fiscal_quantity], 12);

    boxes_of(12);
    // Read before the load is stored, so the final difference is the whole corrected load and not
    // just the box that was added.
    const Dec before = on_hand("TAZ");
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(1)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    load.rows.emplace_back().set(DBRM::article, "TAZ").set(DBRM::unit, "SC");
    load.rows[0].set(DBRM::quantity, rules::RowQuantity(5)).set(DBRM::fiscal_quantity, 60);
    ASSERT_GT(add_card(load), 0);
    boxes_of(10);
    take_out(DBMV::code);
    // The pattern accepts the quantity with or without decimal zeros and keeps the unit in front
    // of it, so another cell with a 5 isn't changed. Six boxes at the twelve of the stored row
    // make 72 pieces, though the article says ten.
    edit([](std::string& text) { replace_all(text, "\tSC\t5(,0*)?\t", "\tSC\t6\t"); });
    said = take_in(DBMV::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said;
    EXPECT_EQ(on_hand("TAZ"), before + 72);
}

TEST_F(ByHand, another_customer_brings_what_his_card_says_but_for_what_the_file_has_changed)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"MAC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // The lookahead leaves the closing tab in the text. Were it part of the match, a second
        // cell with the same code right after the first would be skipped, because its opening tab
        // would be used up.
        replace_all(text, "\tC00001(?=\t)", "\tC00003");
        put_cell(text, 1, "DFIN \\ Indirizzo", "Via Nuova 1");
    });
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    // The sheet still has the old customer's name and VAT number beside the new code. They are as
    // they were exported, so the card of C00003 replaces them; the address was typed into the
    // sheet and therefore wins over the card.
    const auto came = find_record(DBDF::by_internal_number(invoice.number()));
    const auto customer = find_record(DBCF::by_code("C00003"));
    EXPECT_EQ(came[DBDF::party], "C00003");
    EXPECT_EQ(came[DBDF::vat_number], customer[DBCF::CFPI]);
    EXPECT_EQ(came[DBDF::name], customer[DBCF::CFDE]);
    EXPECT_EQ(came[DBDF::address], "Via Nuova 1");

    // The same sheet once more, in which something else has been mended.
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    // Name and VAT number in the sheet are still those of the former customer. They must not come
    // back only because a quantity further down has changed.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    const auto again = find_record(DBDF::by_internal_number(invoice.number()));
    EXPECT_EQ(
        again[DBDF::name] + ' ' + again[DBDF::vat_number], customer[DBCF::CFDE] + ' ' + customer[DBCF::CFPI]);
}

// The desk locks them, too: the invoice's entry, its open item and the customer's paper say the same.
TEST_F(ByHand, invoices_keep_what_the_books_have_of_them)
{
    const Document invoice = confirmed(draft("FT", 10, bar, {{"MAC", 2}}));
    take_out(DBDF::code);
    // Each cell is tried on the sheet as it was exported. If the edits added up, a warning could
    // belong to an earlier cell.
    const std::string exported = contents_of(file);
    const struct {
        int line;
        const char* column;
        const char* value;
    } cells[] = {{1, "DFCC \\ Cliente", "C00002"}, {1, "DFDT \\ Data", "050326"},
        {1, "DFPG \\ Pagamento", "BB"}, {1, "DFTX \\ Tipo", "DT"}, {1, "DFVA \\ Valuta", "US"},
        {1, "RITF \\ Totale", "1000"}, {2, "RIQT \\ Quantità", "3"}, {2, "RICA \\ Articolo", "ZUC"},
        {2, "RIPU \\ Prezzo", "1"}, {2, "RIMA \\ Maggiorazione %", "5"}};
    for (const auto& cell : cells) {
        edit([&](std::string& text) {
            text = exported;
            put_cell(text, cell.line, cell.column, cell.value);
        });
        // The card is refused with a warning, not with an error, and it isn't counted among those
        // equal to the file, so the person can tell that the edit was noticed and not taken.
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << cell.column << said;
        EXPECT_EQ(said.find("uguali al file"), said.npos) << said;
        const std::string warnings = contents_of(log_here(".msg"));
        // The warning has to name the document and the column as it is titled in the sheet.
        EXPECT_NE(warnings.find("Fattura 1 · Bar Aurora"), said.npos) << warnings;
        EXPECT_NE(warnings.find(cell.column), said.npos) << warnings;
        // Removed so that the next pass reads warnings of its own.
        std::filesystem::remove(std::filesystem::path(log_here(".msg")));
        Document stored;
        ASSERT_GE(read_card(invoice.number(), stored), 0);
        // Compares the whole records, so a field that changed along with the refused one, such as
        // a total worked out again, would show here.
        EXPECT_TRUE(std::ranges::equal(stored.head.bytes(), invoice.head.bytes())) << cell.column;
        EXPECT_TRUE(std::ranges::equal(stored.rows[0].bytes(), invoice.rows[0].bytes())) << cell.column;
    }
    edit([&](std::string& text) {  // a row copied below, and an address that was wrong
        // The sheet ends with a carriage return, so the copied line is taken without the one in
        // front of it. The address has no counterpart in the books and is stored, while the added
        // row is left out: one card imported and one warning.
        text = exported + exported.substr(exported.rfind("\r2\t") + 1);
        put_cell(text, 1, "DFIN \\ Indirizzo", "Via Nuova 1");
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 1"), said.npos) << said;
    Document stored;
    ASSERT_GE(read_card(invoice.number(), stored), 0);
    EXPECT_EQ(stored.rows.size(), 1u);
    EXPECT_EQ(stored.head[DBDF::address], "Via Nuova 1");
}

TEST_F(ByHand, delivery_notes_keep_what_their_invoice_says)
{
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 2}}));
    // Exports again for each outcome, since the note itself is changed in between and the sheet
    // has to start from what is stored at that moment.
    const auto expect_customer = [&](const char* outcome, std::string_view customer) {
        take_out(DBDF::code);
        edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C00002"); });
        expect_taken(DBDF::code, outcome);
        EXPECT_EQ(find_record(DBDF::by_internal_number(note.number()))[DBDF::party], customer);
    };
    // An invoice number in the note marks it as invoiced, and from then on its customer can't be
    // changed from a sheet. With 0 the same edit is taken.
    change(DBDF::by_internal_number(note.number()), [](auto& head) { head.set(DBDF::invoice_number, 5); });
    expect_customer("importate: 0, Errori: 0, Warning: 1", bar);
    change(DBDF::by_internal_number(note.number()), [](auto& head) { head.set(DBDF::invoice_number, 0); });
    expect_customer("importate: 1, Errori: 0, Warning: 0", hotel);
}

TEST_F(ByHand, orders_keep_the_rows_that_were_delivered)
{
    // Of the two rows the note delivers the first in full, 3 of ZUC. The second stays open.
    const std::int32_t order = confirmed_order<Selling>(bar, {{"ZUC", 3}, {"TAZ", 5}}).number();
    Document note = draft("DT", 11, bar, {{"ZUC", 3}});
    note.rows[0].set(DBRI::order, order).set(DBRI::order_row, 1);
    confirmed(std::move(note));
    take_out(DBOR::code);
    edit([&](std::string& text) {  // the others stay out
        // Erases from just after the first carriage return up to the start of the last order. The
        // last one stays because rfind looks for its head, and the title line is kept as well.
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        put_cell(text, 2, "ROQT \\ Quantità", "1");
    });
    std::string said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order)).at(0)[Selling::ordered].typed(), 3);
    // Of the two rows left in the sheet the first is removed, which is the delivered one. Its
    // absence must not delete it: the order keeps both rows and the person is warned.
    edit([](std::string& text) {
        text.erase(text.find("\r2\t") + 1, text.rfind("\r2\t") - text.find("\r2\t"));
    });
    said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order)).size(), 2);
}

// It is copied for another article; a spreadsheet inserts the copy above.
TEST_F(ByHand, orders_keep_a_delivered_row_beside_its_copy)
{
    // Four passes: the copy above or below the delivered row, each with and without a correction
    // made here after the export. The row has to be recognised by more than its place, for a copy
    // above moves it from 1 to 2.
    for (const bool is_corrected : {false, true})
        for (const bool is_above : {true, false}) {
            const std::int32_t order = confirmed_order<Selling>(bar, {{"TAZ", 5}, {"ZUC", 3}}).number();
            Document draft_note = draft("DT", 11, bar, {{"TAZ", 2}});
            draft_note.rows[0].set(DBRI::order, order).set(DBRI::order_row, 1);
            const std::int32_t note = confirmed(std::move(draft_note)).number();
            take_out(DBOR::code);
            const auto correct = [](auto& card) {
                card.rows[1].set(DBRO::description, "Zucchero di canna");
                return 0;
            };
            if (is_corrected) {
                ASSERT_GT((change_card<DBOR::Stored, DBRO::Stored>(order, correct)), 0);
            }
            edit([&](std::string& text) {
                // The search starts at the last head, so the row found is the first one of the
                // order made in this pass and not one of an earlier order.
                const std::size_t row = text.find("\r2\t", text.rfind("\r1\t"));
                const std::string delivered = text.substr(row, text.find('\r', row + 1) - row);
                std::string copy = delivered;
                // The copy differs in the article alone. Its description and the quantity already
                // delivered are still those of TAZ, and the comparison below checks that neither
                // is taken over.
                replace_all(copy, "\tTAZ\t", "\tMAC\t");
                text.insert(is_above ? row : row + delivered.size(), copy);
            });
            expect_taken(DBOR::code, "importate: 1, Errori: 0");
            // One line for a row: article, description, ordered and delivered. TAZ keeps 2
            // delivered of 5, the copy for MAC starts at 0, and the text corrected here on ZUC
            // survives, since the sheet had not changed it.
            std::string rows;
            for (const auto& row : all(DBRO::by_head(order)))
                rows += std::string(row[DBRO::article]) + ' ' + std::string(row[DBRO::description]) + ' '
                    + row[Selling::ordered].typed().text() + ' ' + row[DBRO::evaded].typed().text() + '\n';
            const std::string delivered = "TAZ Tazzine 5 2\n", copy = "MAC Macinacaffè 5 0\n";
            EXPECT_EQ(rows,
                (is_above ? copy + delivered : delivered + copy)
                    + (is_corrected ? "ZUC Zucchero di canna 3 0\n" : "ZUC Zucchero 3 0\n"));
            // The note points to its order row by number. When the copy pushes the delivered row
            // down, the note has to follow it to 2; otherwise it would refer to MAC.
            EXPECT_EQ(all(DBRI::by_head(note)).at(0)[DBRI::order_row], is_above ? 2 : 1);
        }
}

TEST_F(ByHand, rows_of_one_article_stay_apart_where_each_reading_counts_a_piece)
{
    // With this setting two rows of one article must not be joined, neither in the document nor in
    // the movement. Both get one row of MAC and one of ZUC, so the edit makes them alike.
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    Document note = saved(draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 5}}));
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    for (const auto& [article, pieces] : {std::pair("MAC", 10), std::pair("ZUC", 5)}) {
        load.rows.emplace_back().set(DBRM::article, article).set(DBRM::unit, "PZ");
        load.rows.back()
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, Dec(pieces));
    }
    ASSERT_GT(add_card(load), 0);
    for (const Code archive : {DBDF::code, DBMV::code}) {
        take_out(archive);
        edit([](std::string& text) {  // of the last card
            // Starts one character after the tab, and both codes have three letters, so the cells
            // beside it keep their places.
            const std::size_t sugar = text.rfind("\tZUC\t");
            text.replace(sugar + 1, 3, "MAC");
        });
        expect_taken(archive, "importate: 1, Errori: 0");
    }
    ASSERT_GE(read_card(note.number(), note), 0);
    // Joined rows would give 7 pieces in the note and 15 in the load. Expected are the quantities
    // as they were, 2 and 5, then 10 and 5.
    ASSERT_EQ(note.rows.size(), 2u);
    EXPECT_EQ(note.rows[0][DBRI::fiscal_quantity], 2);
    EXPECT_EQ(note.rows[1][DBRI::fiscal_quantity], 5);
    ASSERT_GE(read_card(load.number(), load), 0);
    ASSERT_EQ(load.rows.size(), 2u);
    EXPECT_EQ(load.rows[0][DBRM::fiscal_quantity], 10);
    EXPECT_EQ(load.rows[1][DBRM::fiscal_quantity], 5);
}

TEST_F(ByHand, another_type_makes_a_document_of_its_kind)
{
    Document note = saved(draft("DT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) { put_cell(text, 1, "DFTX \\ Tipo", "FT"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    ASSERT_GE(read_card(note.number(), note), 0);
    // The kind and the reason have to follow the new type. The reason is compared with that of a
    // document drafted as an invoice from the start, so no text is fixed here.
    EXPECT_EQ(kind_of(note.head), rules::DocumentKind::invoice);
    EXPECT_EQ(note.head[DBDF::reason], draft("FT", 10, bar, {{"ZUC", 2}}).head[DBDF::reason]);
    // Confirming shows that it is an invoice for the books too: an open item for the customer
    // appears.
    ASSERT_EQ(confirm(note), newly_confirmed);
    EXPECT_EQ(all(DBPA::by_document(bar)).size(), 1u);

    take_out(DBDF::code);
    edit([](std::string& text) {  // its lines are copied below, for what comes back
        // Takes the last card from its head to the end of the sheet, without the carriage return
        // in front, which is already there as the end of the last line.
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\tFT\t", "\tNC\t");
        text += copy;  // whatever its number says
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    Document credit;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], credit), 0);
    EXPECT_EQ(kind_of(credit.head), rules::DocumentKind::credit_note);
    EXPECT_EQ(credit.head[DBDF::reason], draft("NC", 10, bar, {{"ZUC", 2}}).head[DBDF::reason]);
    // The copied lines are still in the sheet, and the credit note they made is stored by now. The
    // same sheet must recognise it and not make another.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
}

// The same sheet may come again, and once more when something else in it has been mended.
TEST_F(ByHand, another_article_is_sold_at_its_own_price_and_vat)
{
    auto sugar = find_record(DBMG::by_code("ZUC"));
    // Gives the two articles different VAT codes. With equal ones the test could not tell whether
    // the row has taken the code of MAC or kept that of ZUC.
    sugar.set(DBMG::vat_code, "10");
    ASSERT_GE(store_record(sugar), 0);
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    // Isn't stored; it is the measure of what a row for MAC looks like when it is typed new.
    const Document afresh = draft("FT", 10, bar, {{"MAC", 2}});
    take_out(DBDF::code);
    // Compares the fields that belong to the article with those of afresh, by their stored bytes.
    // The quantity belongs to the row and is checked by itself, because it goes from 2 to 3.
    const auto expect_machines = [&](int quantity) {
        const auto row = all(DBRI::by_head(invoice.number())).at(0);
        for (const Field& field : std::initializer_list<Field> {
                 DBRI::article, DBRI::description, DBRI::unit, DBRI::price, DBRI::vat_code, DBRI::vat_rate})
            EXPECT_TRUE(field.is_same(row.bytes(), afresh.rows[0].bytes())) << code_text(field.id);
        EXPECT_EQ(row[DBRI::quantity].typed(), quantity);
    };
    edit([](std::string& text) { put_cell(text, 2, "RICA \\ Articolo", "MAC"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    expect_machines(2);
    // The sheet still shows description, price and VAT of ZUC beside the code MAC. They were
    // passed over the first time, so they are no difference the second time either.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    expect_machines(3);

    take_out(DBDF::code);  // another sheet: what the first one had left is typed into this one
    // This export already has the row as MAC with its own VAT code. A 10 typed here is a real
    // change and is stored, although the same value in the first sheet was a remnant.
    edit([](std::string& text) { put_cell(text, 2, "RICI \\ IVA", "10"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(invoice.number())).at(0)[DBRI::vat_code], "10");

    confirmed_order<Selling>(bar, {{"ZUC", 3}});
    take_out(DBOR::code);
    edit([](std::string& text) {
        // Keeps the title line and the last order, which is the one confirmed just above. put_cell
        // would otherwise write into a row of an earlier order.
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        put_cell(text, 2, "ROCA \\ Articolo", "MAC");
    });
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_NE(take_in(DBOR::code).find("importate: 0, Errori: 0"), std::string::npos);
    const auto order = all(DBOR::by_internal_number()).back();
    const auto ordered = all(DBRO::by_head(order[DBOR::internal_number])).at(0);
    EXPECT_EQ(ordered[DBRO::vat_code], afresh.rows[0][DBRI::vat_code]);
    EXPECT_EQ(ordered[DBRO::price].euro, afresh.rows[0][DBRI::price].euro);
}

TEST_F(ByHand, cells_that_were_emptied_beside_another_article_are_its_own)
{
    auto sugar = find_record(DBMG::by_code("ZUC"));
    sugar.set(DBMG::vat_code, "10");
    ASSERT_GE(store_record(sugar), 0);
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    // The two rows serve as patterns, 0 for MAC and 1 for ZUC. The lists given to expect_rows
    // refer to them by these places.
    const Document afresh = draft("FT", 10, bar, {{"MAC", 2}, {"ZUC", 2}});
    // The numbers say which pattern each stored row must equal, in order: {0, 1} is MAC followed
    // by ZUC. The count is checked first, since a missing row would otherwise be read past the
    // end.
    const auto expect_rows = [&](std::initializer_list<std::size_t> as_typed) {
        const auto rows = all(DBRI::by_head(invoice.number()));
        ASSERT_EQ(rows.size(), as_typed.size());
        for (std::size_t place = 0; const std::size_t like : as_typed) {
            for (const Field& field : std::initializer_list<Field> {DBRI::article, DBRI::description,
                     DBRI::unit, DBRI::price, DBRI::vat_code, DBRI::vat_rate, DBRI::quantity})
                EXPECT_TRUE(field.is_same(rows[place].bytes(), afresh.rows[like].bytes()))
                    << place << ' ' << code_text(field.id);
            ++place;
        }
    };
    const auto write = [](std::string& text, const char* article) {
        put_cell(text, 2, "RICA \\ Articolo", article);
        for (const char* const column : {"RIDE \\ Descrizione", "U.m.", "RIPU \\ Prezzo", "RICI \\ IVA"})
            put_cell(text, 2, column, "");
    };
    // The second outcome matters as much as the first: the sheet still has empty cells where the
    // card now has values, and this must not count as a change.
    const auto expect_taken_once = [&] {
        for (const char* const outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"})
            expect_taken(DBDF::code, outcome);
    };
    take_out(DBDF::code);
    edit([&](std::string& text) { write(text, "MAC"); });
    expect_taken_once();
    expect_rows({0});

    take_out(DBDF::code);
    edit([&](std::string& text) {  // a copy below the original
        const std::size_t row = text.find("\r2\t");
        const std::string original = text.substr(row, text.find('\r', row + 1) - row);
        // The line is ZUC from here on, with its cells emptied; the untouched line of MAC is put
        // back above it. The copy is thus the lower of the two.
        write(text, "ZUC");
        text.insert(row, original);
    });
    expect_taken_once();
    expect_rows({0, 1});

    // The article hasn't changed this time, so an empty price is what the person wants: it becomes
    // 0 and isn't filled from the article. The second row keeps its price.
    edit([](std::string& text) { put_cell(text, 2, "RIPU \\ Prezzo", ""); });  // of the same article
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(invoice.number())).at(0)[DBRI::price].euro, 0);
    EXPECT_TRUE(
        DBRI::price.is_same(all(DBRI::by_head(invoice.number())).at(1).bytes(), afresh.rows[1].bytes()));
}

TEST_F(ByHand, cells_that_were_emptied_beside_another_customer_are_his_own)
{
    Document typed = draft("FT", 10, bar, {{"MAC", 2}});
    typed.head.set(DBDF::typed_terms, typed_terms_are_known);  // as its card leaves it
    const Document invoice = saved(typed);
    // The expected name and payment are read from the card, so the test holds whatever the seed
    // has there.
    const auto customer = find_record(DBCF::by_code("C00003"));
    const auto expect_his = [&](DocumentHead came) {
        EXPECT_EQ(came[DBDF::party], "C00003");
        EXPECT_EQ(came[DBDF::name], customer[DBCF::CFDE]);
        EXPECT_EQ(came[DBDF::destination], "C00003");
        EXPECT_EQ(came[DBDF::payment], customer[DBCF::payment]);
        EXPECT_EQ(came[DBDF::their_reference], "");
    };
    const auto write_customer = [](std::string& text) {
        put_cell(text, 1, "DFCC \\ Cliente", "C00003");
        // Name, destination and payment are emptied, not left with the old customer's values. Both
        // ways have to end with what the card of C00003 proposes, and the destination becomes the
        // customer's own code.
        for (const char* const column :
            {"DFDY \\ Ragione sociale", "DFKD \\ Destinazione", "DFPG \\ Pagamento"})
            put_cell(text, 1, column, "");
    };
    take_out(DBDF::code);
    edit(write_customer);
    for (const char* const outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"})
        expect_taken(DBDF::code, outcome);
    expect_his(find_record(DBDF::by_internal_number(invoice.number())));
}

// After a restore they were typed by hand, and then their file is found. The order is the seed's.
TEST_F(ByHand, documents_that_were_typed_again_do_not_come_a_second_time)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed_order<Buying>(wholesaler, {{"ZUC", 1}});
    // The three archives name their number differently, so the column to edit goes with the
    // archive. The error is the same for all of them.
    const std::pair<Code, const char*> numbers[]
        = {{DBDF::code, "DFNR \\ Numero"}, {DBOR::code, "ORNP \\ Numero"}, {DBAQ::code, "AQNP \\ Numero"}};
    for (const auto& [cards, number] : numbers) {
        take_out(cards);
        // The changed sheet has a number that a stored document already bears, and it is refused
        // as an error. With 77 in that cell the same sheet is imported, so the number alone stood
        // in the way.
        edit([](std::string& text) { text = of_other(text); });
        EXPECT_NE(take_in(cards).find("importate: 0, Errori: 1"), std::string::npos) << number;
        EXPECT_NE(contents_of(error_log()).find("con lo stesso numero"), std::string::npos);
        // The log is emptied so that the next archive has to produce the message itself.
        std::filesystem::remove(error_log());
        edit([&](std::string& text) { put_cell(text, 1, number, "77"); });
        EXPECT_NE(take_in(cards).find("importate: 1, Errori: 0"), std::string::npos) << number;
    }
}

TEST_F(ByHand, numbers_far_behind_the_last_one_come_with_a_warning)
{
    const Document last = confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    // Counts from the number of the first invoice, which last still holds after that card has been
    // deleted. 1 gives the next number, 4950 one far beyond it.
    const auto number = [&](int behind) { return std::to_string(last.head[DBDF::number] + behind); };
    take_out(DBDF::code);
    for (const auto& [behind, outcome] : {std::pair(1, "importate: 1, Errori: 0, Warning: 0"),
             std::pair(4950, "importate: 1, Errori: 0, Warning: 1")}) {
        // Deletes whichever invoice is stored, the confirmed one in the first pass and the
        // imported one in the second. The sheet then comes as a new card, and its number isn't
        // held by another.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
        edit([&](std::string& text) { put_cell(text, 1, "DFNR \\ Numero", number(behind)); });
        EXPECT_NE(take_in(DBDF::code).find(outcome), std::string::npos);
    }
    EXPECT_NE(contents_of(log_here(".msg")).find("salta oltre"), std::string::npos);
}

TEST_F(ByHand, orders_of_years_ago_leave_the_numbers_of_the_previous_one)
{
    open_previous_year();
    const std::string type = confirmed_order<Selling>(bar, {{"ZUC", 1}}).head[DBOR::type];
    // The count of numbers for this type of order. It is read before and after the imports, so its
    // starting value doesn't matter.
    const auto last = [&] { return find_record(TBTD::by_code(type))[TBTD::TDu2]; };
    const std::int32_t before = last();
    take_out(DBOR::code);
    edit([](std::string& text) {
        // The number is far higher than those in use, so a counter that followed this order would
        // be seen at once. Dated 2023 it must leave the counter alone.
        put_cell(text, 1, "ORNP \\ Numero", "777");
        put_cell(text, 1, "ORDT \\ Data", "10/03/2023");
    });
    ASSERT_GE(ZRTDeleteArc(DBOR::code, 1), 0);
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(last(), before);
    // The same order dated in the previous year does count: the counter moves to 777. The first
    // import has stored the order by then, so this one changes its date.
    edit([](std::string& text) { put_cell(text, 1, "ORDT \\ Data", "10/03/2025"); });
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(last(), 777);
}

TEST_F(ByHand, orders_that_were_purged_stay_delivered)
{
    // Pieces of TAZ that are promised to open orders. An order that comes back as delivered must
    // not promise them again.
    const auto committed = [] { return find_record(DBMG::by_code("TAZ"))[DBMG::committed]; };
    for (const bool movements_may_come : {true, false}) {
        SCOPED_TRACE(movements_may_come);
        switch_on(movements_may_come ? 0x7F : 0);
        // The last order is the one to be purged. In the second pass this is the order that the
        // first pass brought back, which is open again and so can be delivered once more.
        const std::int32_t number = all(DBOR::by_internal_number()).back()[DBOR::internal_number];
        // Delivers both rows in full, 50 of TAZ and 30 of ZUC. The check for fully_evaded below
        // makes sure of this, since a partly delivered order would prove something else.
        Document note = draft("DT", 10, bar, {{"TAZ", 50}, {"ZUC", 30}});
        for (int row = 1; row <= 2; ++row)
            note.rows[static_cast<std::size_t>(row) - 1].set(DBRI::order, number).set(DBRI::order_row, row);
        confirmed(note);
        // Exported after the delivery and before the purge, so the sheet knows what was delivered
        // while the archive no longer has the order.
        take_out(DBOR::code);
        OrderOf<Selling> order;
        ASSERT_GE(read_card(number, order), 0);
        ASSERT_TRUE(order.head[DBOR::fully_evaded]);
        DocumentsOwing owing;
        // The fingerprint is taken from the card as it was just read, after the delivery has
        // changed it.
        ASSERT_GE(purge_order<Selling>({number, Fingerprint(order)}, owing), 0);
        const Dec before = committed();
        const std::string taken = take_in(DBOR::code);
        EXPECT_NE(taken.find("importate: 1, Errori: 0"), std::string::npos) << taken;
        const auto came = all(DBOR::by_internal_number()).back();
        // When movements may still come, the order returns open, promises its 50 pieces of TAZ
        // again and the person is told so. Otherwise it returns as delivered, the count stays as
        // it was and there is no such message.
        EXPECT_EQ(came[DBOR::fully_evaded], !movements_may_come);
        EXPECT_EQ(committed(), before + (movements_may_come ? 50 : 0));
        EXPECT_EQ(contents_of(log_here(".msg")).find("di nuovo da evadere") != std::string::npos,
            movements_may_come);
        std::filesystem::remove(log_here(".msg"));
    }
}

TEST_F(ByHand, purchase_orders_that_were_purged_stay_received)
{
    switch_on(0);
    // One row has a negative quantity, so the state of the order can't be judged by adding up
    // pieces: the signs have to be kept row by row.
    const auto order = confirmed_order<Buying>(wholesaler, {{"MAC", 3}, {"TAZ", -4}});
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(20)).set(DBMV::causal, "ACQ").set(DBMV::kind, DBMV::load);
    load.head.set(DBMV::party, wholesaler).set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    // The load refers to its order by a stored form of the number together with the flag, and not
    // by the plain number as in the delivery notes above.
    const std::int32_t reference = rules::OrderReference {order.number(), true}.to_store();
    for (const auto& [article, pieces] : {std::pair("MAC", 2), {"TAZ", -4}}) {
        auto& row = load.rows.emplace_back().set(DBRM::article, article).set(DBRM::quantity, pieces);
        row.set(DBRM::fiscal_quantity, pieces).set(DBRM::order, reference);
        // The size after the new row was added is its number from 1 on, which matches the rows of
        // the order: MAC is 1 and TAZ is 2.
        row.set(DBRM::order_row, static_cast<int>(load.rows.size()));
    }
    ASSERT_GT(add_card(load), 0);
    take_out(DBAQ::code);
    OrderOf<Buying> received;
    ASSERT_GE(read_card(order.number(), received), 0);
    // Of MAC 2 out of 3 came and of TAZ the whole -4, so the order is received in part. The purge
    // has to be given this state, which the returning order must show again.
    ASSERT_TRUE(received.head[DBAQ::partly_evaded]);
    DocumentsOwing owing;
    ASSERT_GE(purge_order<Buying>({order.number(), Fingerprint(received)}, owing), 0);
    take_in(DBAQ::code);
    const auto came = all(DBAQ::by_internal_number()).back();
    EXPECT_TRUE(came[DBAQ::partly_evaded]);
    // The received quantities come back row by row with their sign, 2 and -4.
    for (const auto& [row, pieces] : {std::pair(1, 2), {2, -4}})
        EXPECT_EQ(
            find_record(DBRA::by_head(came[DBAQ::internal_number], row))[DBRA::evaded].typed(), Dec(pieces));
}

TEST_F(ByHand, drafts_take_from_a_sheet_what_their_card_takes)
{
    // Makes MAC a kit, which a row of a draft doesn't take from a sheet. The last case below needs
    // this.
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::kind, DBMG::kit); });
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // variant is the kind of line to edit, 1 for the head and 2 for a row. The cases are no
    // customer, a code that is refused as customer, a type that is refused and the kit; reason is
    // a word the error must contain.
    const struct {
        int variant;
        const char* column;
        const char* value;
        const char* reason;
    } cases[] = {{1, "DFCC \\ Cliente", "", "cliente"}, {1, "DFCC \\ Cliente", "F00004", "cliente"},
        {1, "DFTX \\ Tipo", "PR", "Tipo"}, {2, "RICA \\ Articolo", "MAC", "kit"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = exported;
            put_cell(text, c.variant, c.column, c.value);
        });
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos)
            << c.column << c.value;
        EXPECT_NE(contents_of(error_log()).find(c.reason), std::string::npos) << contents_of(error_log());
        std::filesystem::remove(error_log());
    }
    // After four refused sheets the stored draft still has its first customer: an error leaves the
    // card as it was.
    EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
}

// The card would raise the quantity and take the VAT out of the price; it asks about the one, and files have
// the other as it is stored.
TEST_F(ByHand, drafts_have_the_quantities_and_prices_that_their_sheet_says)
{
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::minimum_sale, 10); });
    turn(program_option::row_prices_with_vat, true);
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 12}}));
    take_out(DBDF::code);
    // The edits add up, so a price of 30 from the first case is expected in the later ones as
    // well. The quantity 3 lies below the minimum of 10 and is stored with a warning. The third
    // case changes something else and must not warn again of a quantity that is the same as
    // before.
    const struct {
        const char* column;
        const char* value;
        const char* outcome;
        int quantity;
        int price;
    } cases[] = {{"RIPU \\ Prezzo", "30", "importate: 1, Errori: 0, Warning: 0", 12, 30},
        {"RIQT \\ Quantità", "3", "importate: 1, Errori: 0, Warning: 1", 3, 30},
        {"DFX3 \\ Riferimento", "Bancone", "importate: 1, Errori: 0, Warning: 0", 3, 30}};
    for (const auto& c : cases) {
        edit([&](std::string& text) { put_cell(text, 2, c.column, c.value); });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(c.outcome), std::string::npos)
            << c.column << said << contents_of(log_here(".msg"));
        const auto row = all(DBRI::by_head(invoice.number()))[0];
        EXPECT_EQ(row[DBRI::quantity].typed(), c.quantity) << c.column;
        EXPECT_EQ(row[DBRI::fiscal_quantity], c.quantity) << c.column;
        EXPECT_EQ(row[DBRI::price].euro, c.price) << c.column;
    }
    // The message of the second case is still in the log, because this test doesn't remove it
    // between the cases.
    EXPECT_NE(contents_of(log_here(".msg")).find("quantità minima"), std::string::npos);
    turn(program_option::row_prices_with_vat, false);
}

TEST_F(ByHand, drafts_take_the_details_of_their_rows_as_their_window_does)
{
    // Both agreements belong to C00003 and sell ZUC at 18. GARA runs to the end of March; FINITA
    // ends on the fifth and is refused at the last step.
    for (const auto& [code, until] : {std::pair {"GARA", march(31)}, {"FINITA", march(5)}}) {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, code).set(DBAC::ACda, march(1)).set(DBAC::ACal, until);
        agreement.head.set(DBAC::ACcl, "C00003");
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(18));
        ASSERT_GT(add_card(agreement), 0);
    }
    const std::int32_t invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    const auto first_row = [&] { return all(DBRI::by_head(invoice))[0]; };
    // Exports before each edit, so the sheet has what the steps before have stored and differs
    // from it in one cell.
    const auto bring = [&](int kind, const char* column, const char* value) {
        take_out(DBDF::code);
        edit([&](std::string& text) { put_cell(text, kind, column, value); });
        return take_in(DBDF::code);
    };
    // An agreement of another customer in the head is a warning, not an error, so the card is
    // stored with it. The next step takes it out again.
    EXPECT_NE(bring(1, "DFGS \\ Accordo quadro", "GARA").find("Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("accordo"), std::string::npos);  // it is another customer's
    bring(1, "DFGS \\ Accordo quadro", "");
    bring(2, "RICP \\ Conto", "40.01.002");
    bring(2, "RIPM \\ Costo di riferimento", "9,5");
    // Account and cost were typed for the row. They must outlast the change of customer, which
    // brings other values from his card. Dec(95, 1) is 9.5.
    bring(1, "DFCC \\ Cliente", "C00003");
    EXPECT_EQ(first_row()[DBRI::account], "40.01.002");
    EXPECT_EQ(first_row()[DBRI::cost].euro, Dec(95, 1));
    // The customer is now the one the agreement was made with, so its price of 18 replaces that of
    // the row, also as the net price.
    bring(2, "RIGS \\ Accordo quadro", "GARA");
    EXPECT_EQ(first_row()[DBRI::price].euro, 18);
    EXPECT_EQ(first_row()[DBRI::net_price].euro, 18);
    EXPECT_NE(bring(2, "RIGS \\ Accordo quadro", "FINITA").find("Errori: 1"), std::string::npos);
}

// An empty cell leaves what the article proposes; a zero gives it away.
TEST_F(ByHand, rows_that_were_typed_below_others_are_sold_at_their_price)
{
    const std::int32_t invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}})).number();
    const std::int32_t order = confirmed_order<Selling>(bar, {{"ZUC", 3}}).number();
    take_out(DBDF::code);
    edit([](std::string& text) {
        // The new lines are added at the end, below the rows of the only invoice in the sheet, and
        // so become its second and third row. TAZ has no price cell filled; MAC has a zero.
        text += typed_line(text, 2, {{"RICA", "TAZ"}, {"RIQT", "4"}})
            + typed_line(text, 2, {{"RICA", "MAC"}, {"RIQT", "1"}, {"RIPU", "0"}});
    });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << said;
    // Gives the price that the desk would propose for TAZ. The check for a price above zero comes
    // first, since two prices of 0 would also be equal.
    const Document like = draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 4}});
    const auto rows = all(DBRI::by_head(invoice));
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_GT(rows[1][DBRI::price].euro.sign(), 0);
    EXPECT_EQ(rows[1][DBRI::price].euro, like.rows[1][DBRI::price].euro);
    EXPECT_EQ(rows[2][DBRI::price].euro, 0);

    take_out(DBOR::code);
    // The order confirmed above is the last in the sheet, so a line added at the end belongs to
    // it. Its price must equal the one that the invoice has for the same article.
    edit([](std::string& text) { text += typed_line(text, 2, {{"ROCA", "TAZ"}, {"ROQT", "4"}}); });
    said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), std::string::npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order))[1][DBRO::price].euro, rows[1][DBRI::price].euro);
}

TEST_F(ByHand, documents_that_were_typed_into_a_sheet_are_as_good_as_at_the_desk)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // A head and its row are typed below the exported invoice, with no internal number and no
        // document number.
        text += typed_line(text, 1, {{"DFTX", "FT"}, {"DFDT", "120326"}, {"DFCC", "C00003"}})
            + typed_line(text, 2, {{"RICA", "TAZ"}, {"RIQT", "4"}, {"RIPU", "20"}});
    });
    // The second import has to recognise the typed document, though the sheet has no number for
    // it. The count of two shows that it was neither added twice nor written over the first.
    for (const char* outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"}) {
        expect_taken(DBDF::code, outcome);
        ASSERT_EQ(documents_here(), 2);
    }
    Document typed;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], typed), 0);
    const auto customer = find_record(DBCF::by_code("C00003"));
    EXPECT_EQ(typed.head[DBDF::name], customer[DBCF::CFDE]);
    EXPECT_EQ(typed.head[DBDF::payment], customer[DBCF::CFpg]);
    // 4 pieces at 20 make 80: the totals were worked out on import, since the sheet has none for
    // this document.
    EXPECT_EQ(typed.head[DBDF::taxable].euro, 80);
    EXPECT_EQ(typed.rows.at(0)[DBRI::description], find_record(DBMG::by_code("TAZ"))[DBMG::description]);
    // Confirming makes one entry in the books, and the check of the stock finds nothing wrong, so
    // the typed document behaves like one from the desk.
    ASSERT_EQ(confirm(typed), newly_confirmed);
    EXPECT_EQ(all(DBPN::by_number()).size(), 1u);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// He has left in the sheet only the columns that he fills.
TEST_F(ByHand, documents_that_were_typed_under_few_titles_have_what_their_card_proposes)
{
    const std::int32_t first = saved(draft("FT", 10, bar, {{"ZUC", 2}})).number();
    // The second set adds the name, which is filled below, and the number, which stays empty. An
    // empty number under its title must do no more harm than a missing title.
    const std::set<std::string> filled {"DFTX", "DFDT", "DFCC", "RICA", "RIQT"};
    std::set<std::string> named = filled;
    named.insert({"DFDY", "DFNR"});
    for (const auto& columns : {filled, named}) {
        take_out(DBDF::code);
        edit([&](std::string& text) {
            text = only_columns(text, columns);
            // Removes the exported invoice from its head to the end and keeps the titles, so the
            // sheet has nothing but the typed document.
            text.erase(text.find("\r1\t") + 1);
            text += typed_line(text, 1, {{"DFTX", "FT"}, {"DFDT", "120326"}, {"DFCC", "C00003"}})
                + typed_line(text, 2, {{"RICA", "TAZ"}, {"RIQT", "4"}});
            if (columns.contains("DFDY"))
                put_cell(text, 1, "DFDY \\ Ragione sociale", "Terza Ditta");
        });
        expect_taken(DBDF::code, "importate: 1, Errori: 0");
        Document typed;
        ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], typed), 0);
        // Without a column that identifies the card, the import could take the document for the
        // stored one. It has to be new, and the first invoice has to stay.
        ASSERT_NE(typed.number(), first);
        EXPECT_EQ(typed.head[DBDF::payment], find_record(DBCF::by_code("C00003"))[DBCF::CFpg]);
        EXPECT_EQ(kind_of(DocumentHead(typed.head)), rules::DocumentKind::invoice);
        ASSERT_EQ(confirm(typed), newly_confirmed);
        // The next pass reads the last document as its own, so this one has to be gone before.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, typed.number()), 0);
    }
}

// Beside another one of the same customer, from which they weren't copied.
TEST_F(ByHand, orders_and_quotes_that_were_typed_into_a_sheet_have_what_their_card_proposes)
{
    confirmed_order<Selling>(bar, {{"ZUC", 3}});
    WholeCard<DBOF::Stored, DBRY::Stored> quote;
    quote.head.set(DBOF::type, "OC").set(DBOF::number, 1).set(DBOF::date, march(10)).set(DBOF::party, bar);
    quote.rows.emplace_back().set(DBRY::article, "ZUC");
    ASSERT_GT(add_card(quote), 0);
    const auto customer = find_record(DBCF::by_code(bar));
    // The titles of the two archives differ in their first letters alone, so the caller gives
    // those for the head and those for the row.
    const auto type_one = [&](Code cards, const std::string& head, const std::string& row) {
        take_out(cards);
        edit([&](std::string& text) {
            text += typed_line(text, 1, {{head + "DT", "120326"}, {head + "CF", "C00001"}})
                + typed_line(text, 2, {{row + "CA", "TAZ"}, {row + "QT", "4"}});
        });
        const std::string said = take_in(cards);
        EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << contents_of(log_here(".msg"));
    };
    type_one(DBOR::code, "OR", "RO");
    const auto order = all(DBOR::by_internal_number()).back();
    // The order above it in the sheet is confirmed. The typed one must not take this over, but
    // starts as a draft with a type and the customer's name.
    EXPECT_FALSE(order[DBOR::confirmed]);
    EXPECT_EQ(order[DBOR::name], customer[DBCF::CFDE]);
    EXPECT_FALSE(order.blank(DBOR::type));
    type_one(DBOF::code, "OF", "RY");
    const auto offered = all(DBOF::by_internal_number()).back();
    EXPECT_EQ(offered[DBOF::name], customer[DBCF::CFDE]);
    // The sheet gives no number, so one has to be assigned on import.
    EXPECT_GT(offered[DBOF::number], 0);
    EXPECT_EQ(offered[DBOF::payment], customer[DBCF::CFpg]);
}

// The file was written before, and something else in it has been mended.
TEST_F(ByHand, drafts_that_were_confirmed_since_stay_so)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // Confirmation comes after the export, so the sheet still describes a draft. The number given
    // here is in invoice, with which the stored card is compared below.
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    edit([](std::string& text) { put_cell(text, 1, "Vostro ordine", "4711"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    const auto now = record_by_id<DBDF::Stored>(invoice.number());
    // What the sheet says about the state is older and unchanged in it, so it must not undo the
    // confirmation or the number. The customer's reference was edited and is taken.
    EXPECT_TRUE(now[DBDF::confirmed]);
    EXPECT_EQ(now[DBDF::number], invoice.head[DBDF::number]);
    EXPECT_EQ(now[DBDF::their_reference], "4711");
}

// Of his VAT number and postcode; a draft goes on following his card.
TEST_F(ByHand, new_documents_have_their_party_as_on_his_card_though_a_spreadsheet_has_taken_zeros)
{
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFcp, "00184").set(DBCF::CFpr, "RM"); });
    const Document note = saved(draft("DT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // With the note gone the sheet brings a new document, for which there is no stored value to
    // compare the shortened cells with; the customer's card has to supply them.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Shortens cells that consist of digits and begin with zeros, as 00184 to 184. A cell with a
    // plain 0 stays, because a digit from 1 to 9 has to follow the zeros.
    edit([](std::string& text) { replace_all(text, "\t0+([1-9]\\d*)(?=\t)", "\t$1"); });
    ASSERT_NE(contents_of(file).find("\t9235810349\t"), std::string::npos) << contents_of(file);
    expect_taken(DBDF::code, "importate: 1, Errori: 0");
    const auto taken = all(DBDF::by_internal_number())[0];
    // Both values are back with their zeros. They also count as those of the card, so
    // party_as_on_card stays set; a shortened number taken as typed would have cleared it.
    EXPECT_EQ(taken[DBDF::vat_number] + ' ' + taken[DBDF::postcode], "09235810349 00184");
    EXPECT_TRUE(taken[DBDF::party_as_on_card]);
}

// One number that somebody has typed as text has its zero, all others have lost theirs; or one alone lacks
// it.
TEST_F(ByHand, documents_keep_their_zeros_whatever_the_others_have)
{
    for (const int quantity : {1, 2, 3})
        saved(draft("DT", 10, bar, {{"ZUC", quantity}}));
    take_out(DBDF::code);
    // A copy of the first note as it was stored, from which the note is put back after each case.
    const auto first = all(DBDF::by_internal_number())[0];
    const std::string exported = contents_of(file);
    // In the first case the numbers are shortened throughout and the first note then gets another
    // one with its zero: one real change. In the second the first note alone lacks its zero, which
    // is no change at all.
    const struct {
        bool is_shortened;
        const char* number;
        const char* outcome;
    } cases[] = {{true, "01234567897", "importate: 1, Errori: 0, Warning: 0"},
        {false, "9235810349", "importate: 0, Errori: 0, Warning: 0"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = exported;
            if (c.is_shortened)
                replace_all(text, "\t09235810349\t", "\t9235810349\t");
            put_cell(text, 1, "DFPI \\ Partita IVA", c.number);
        });
        expect_taken(DBDF::code, c.outcome);
        const auto documents = all(DBDF::by_internal_number());
        // The other two notes keep the full number in both cases, also where the sheet has it
        // without the zero.
        EXPECT_EQ(documents[1][DBDF::vat_number], "09235810349");
        EXPECT_EQ(documents[2][DBDF::vat_number], "09235810349");
        // Writes the whole record back, so the second case compares its sheet with the number that
        // was exported and not with the one typed in the first case.
        change(DBDF::by_internal_number(documents[0][DBDF::internal_number]),
            [&](auto& document) { std::ranges::copy(first.bytes(), document.bytes().begin()); });
    }
}

}
