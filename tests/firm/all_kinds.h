// A firm in March 2026 that has each kind of document, entry, movement and order, all resting on its tables.
#pragma once

#include "common/assets.h"
#include "common/fees.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/lots.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCE.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLO.h"
#include "records/DBLP.h"
#include "records/DBOF.h"
#include "records/DBPE.h"
#include "records/DBPM.h"
#include "records/DBRC.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/DBRS.h"
#include "records/DBRY.h"
#include "records/DBSN.h"
#include "records/TBCP.h"
#include "records/TBCT.h"
#include "records/TBRG.h"
#include "records/TBVA.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

namespace norvo {

// The constructor writes the whole firm, so a test that derives from this class starts with it
// complete. Plain cards go through add(), cards with rows through add_card() or put_card(), and
// some are entered field by field on a sheet with enter() and save(). A step that fails is
// reported and the rest still runs, so look at the first failure in the output: later ones may
// follow from it.
class FirmOfAllKinds : public Orders {
protected:
    using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;

    FirmOfAllKinds()
    {
        // Set before any goods move: the first load is of 3 March, later than both dates here.
        change_settings([](auto status) {
            status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
            status.set(SYST::LGID, march(1)).set(SYST::SLGD, march(1)).set(SYST::checks_lot_stock);
            status.set(SYST::closes_invoices, 1).set(SYST::commission_calculation, SYST::of_agent);
        });
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        // The order matters. Prices look up their articles, documents use the tables, the prices
        // and the agent, and the commissions come last, when the invoices are there.
        fill_tables();
        agree_on_prices();
        write_goods_with_lots();
        write_documents();
        write_orders_and_quote();
        write_entries();
        write_asset_and_fee();
        EXPECT_GE(CommissionGenerationPanel().run({}), 0);
    }

    // Members are made before the constructor's body runs, so this is in place while the firm is
    // being written.
    Printed printed;

private:
    template <class Of> static void add(Record<Of> card) { EXPECT_GT(add_card(card), 0); }
    template <class Field, class Value>
    static void enter(Sheet& sheet, const Field& field, const Value& value)
    {
        EXPECT_EQ(sheet.enter(field, value), 0) << code_text(field.id);
    }
    // The card has to pass its own check before it is saved; the callback says yes to whatever the
    // check asks. The result is returned even if it isn't positive, since EXPECT_GT doesn't stop
    // the function.
    static std::int32_t save(Sheet& sheet)
    {
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        const Result saved = sheet.card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }

    static void fill_tables()
    {
        add(Record<TBCT::Stored>().set(TBCT::CTCD, "BAR001").set(TBCT::CTDE, "Per il bar"));
        add(Record<TBCP::Stored>().set(TBCP::PVCD, "P1").set(TBCP::PVDE, "Piena").set(TBCP::PVba, 4));
        add(Record<TBRG::Stored>().set(TBRG::CGCD, "PIAZ").set(TBRG::CGDE, "Della piazza"));
        add(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::AGDE, "Marta").set(DBAG::commission, 5));
        // These articles come with the base fixture. CAF is written later, by
        // write_goods_with_lots(), and stays without these categories.
        for (const char* code : {"MAC", "TAZ", "ZUC"})
            change(DBMG::by_code(code), [](auto& card) {
                card.set(DBMG::category, "BAR001").set(DBMG::typology, "ME");
                card.set(DBMG::commission_category, "P1");
            });
        for (const std::string_view code : {bar, hotel, town})
            change(DBCF::by_code(code), [](auto& card) {
                card.set(DBCF::CFZN, "NE").set(DBCF::CFgr, "PIAZ").set(DBCF::CFve, "01");
                card.set(DBCF::delivery_terms, "02");
            });
    }
    // Of every kind, for the hotel.
    static void agree_on_prices()
    {
        add(Record<DBLI::Stored>().set(DBLI::LINR, 1).set(DBLI::description, "Alberghi"));
        for (const char* code : {"MAC", "ZUC"}) {
            Record<DBLP::Stored> price;
            // A price refers to its article by record id, while the rows of the class and of the
            // agreement below use the code.
            price.set(DBLP::price_list, 1).set(DBLP::article, find_record(DBMG::by_code(code)).id);
            EXPECT_GT(store_record(price.set(DBLP::price, euro(20)), 0), 0);
        }
        WholeCard<DBCS::Stored, DBRL::Stored> of_class;
        of_class.head.set(DBCS::CSnu, 1).set(DBCS::CScf, hotel);
        of_class.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
        EXPECT_GT(add_card(of_class), 0);
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "ACC").set(DBAC::ACda, march(1)).set(DBAC::ACal, march(31));
        agreement.rows.emplace_back()
            .set(DBRQ::article, "ZUC")
            .set(DBRQ::quantity, 50)
            .set(DBRQ::sale_price, euro(21));
        EXPECT_GT(add_card(agreement), 0);
        // The hotel takes list 1 and agent A1 before any document is drafted for it. One of its
        // invoices empties the agent again.
        change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFli, 1).set(DBCF::CFAG, "A1"); });
    }

    // Builds a load from the wholesaler without storing it, so that the caller can still add to
    // it: write_orders_and_quote() first ties the row to an order. The fiscal figures equal the
    // others, so 50 pieces at 11 are entered under both.
    static Movement arrived(std::string_view article, int pieces, int cost)
    {
        Movement load;
        load.head.set(DBMV::causal, "ACQ").set(DBMV::date, march(3)).set(DBMV::party, wholesaler);
        load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        load.rows.emplace_back()
            .set(DBRM::article, article)
            .set(DBRM::quantity, pieces)
            .set(DBRM::fiscal_quantity, pieces)
            .set(DBRM::unit_value, euro(cost))
            .set(DBRM::fiscal_value, euro(cost));
        return load;
    }
    // Loads 50 of an article that is kept by lots and sells 3 of them, naming the lots each time.
    static void write_goods_with_lots()
    {
        Record<DBMG::Stored> coffee;
        coffee.set(DBMG::MGCD, "CAF").set(DBMG::description, "Caffè").set(DBMG::kind, DBMG::normal);
        coffee.set(DBMG::unit, "KG").set(DBMG::second_unit, "SC").set(DBMG::conversion, 5);
        coffee.set(DBMG::vat_code, "10")
            .set(DBMG::sale_price, euro(18))
            .set(DBMG::sales_account, "40.01.001");
        add(coffee.set(DBMG::kept_in_stock, true).set(DBMG::has_lots, true));
        Movement load = arrived("CAF", 50, 11);
        EXPECT_GT(put_card(load), 0);
        // The lots add up to the row they cover, 30 and 20 for the 50 loaded. Their number is 0
        // because they don't exist yet.
        const RowWithLots loaded {1, "CAF", {{0, "L1", 30}, {0, "L2", 20}}};
        EXPECT_GE(manage_mv2lotti(load.head, {&loaded, 1}), 0);
        Document note = saved(draft("DT", 12, bar, {{"CAF", 3}}));
        // By now L1 has a number, which is looked up. Saving the note has already made its
        // movement, and the lot is tied to that before confirm(), as the settings ask for a check
        // of the lots' stock. L1 is left with 30 - 3 = 27.
        const RowWithLots sold {1, "CAF", {{find_record(DBLO::by_lot("L1"))[DBLO::number], "L1", 3}}};
        EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&sold, 1}), 0);
        EXPECT_EQ(confirm(note), newly_confirmed);
    }

    // Drafts a document, lets the caller change its head, then confirms it. The change has to come
    // in between, so that what is confirmed already has it.
    static void with(
        std::string_view type, std::string_view party, const std::vector<Sold>& goods,
        const std::function<void(RecordRef<DBDF::Stored>)>& more = [](auto) {})
    {
        Document document = draft(type, 12, party, goods);
        more(document.head);
        static_cast<void>(confirmed(document));
    }
    static void write_documents()
    {
        // Shared by four documents below: two invoices, the credit note and the delivery note.
        const auto carried = [](auto head) { head.set(DBDF::transport, euro("15,00"_d)); };
        with("FT", bar, {{"MAC", 1}, {"ZUC", 3, "10"}}, carried);
        with("FT", town, {{"TAZ", 2}, {"ZUC", 10}}, [&](auto head) {
            carried(head);
            head.set(DBDF::reason, "FVSP");
        });
        // Uses the same rate, 1,25, as the currency table. Emptying the agent undoes the A1 that
        // the hotel brings along.
        with("FT", hotel, {{"TAZ", 4}}, [](auto head) {
            head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d).set(DBDF::agent, "");
        });
        // The flag has to be set before the next invoice uses this causal.
        change(TBCM::by_code("OMAG"), [](auto& gift) { gift.set(TBCM::CMBF, true); });
        with("FT", hotel, {{"ZUC", 1}}, [](auto head) { head.set(DBDF::causal, "OMAG"); });
        with("FT", hotel, {{"ZUC", 2}}, [](auto head) { head.set(DBDF::payment, "CONT"); });  // paid at once
        with("NC", hotel, {{"TAZ", 1}}, carried);
        with("DT", bar, {{"TAZ", 2}}, carried);
        write_kit();
        write_invoice_of_receipt();
    }
    static void write_kit()
    {
        // The draft starts without goods. The trade works on this very invoice, so the rows of the
        // kit are in it by the time it is confirmed.
        Document invoice = draft("FT", 12, town, {});
        DocumentTrade trade(invoice);
        EXPECT_GT(SLkit2dfrows(trade, 0, *trade.article("BAR"), 1), 0u);
        static_cast<void>(confirmed(invoice));
    }
    static void write_invoice_of_receipt()
    {
        // The receipt must be stored first, because the invoice finds it by date, number and till:
        // {march(5), 8, 1} has to match this head.
        WholeCard<DBSN::Stored, DBRS::Stored> receipt;
        receipt.head.set(DBSN::date, march(5)).set(DBSN::number, 8).set(DBSN::till, 1);
        receipt.rows.emplace_back()
            .set(DBRS::kind, rules::ReceiptRowKind::sale)
            .set(DBRS::article, "TAZ")
            .set(DBRS::quantity, 2)
            .set(DBRS::value, euro("48,80"_d));
        EXPECT_GT(add_card(receipt), 0);
        Document invoice = draft("FT", 12, bar, {});
        DocumentTrade trade(invoice);
        EXPECT_EQ(fattura_da_scontrino(trade, {march(5), 8, 1}), 0);
        static_cast<void>(confirmed(invoice));
    }
    static void write_orders_and_quote()
    {
        deliver(20);
        static_cast<void>(confirmed_order<Selling>(hotel, {{"MAC", 1}, {"TAZ", 3}}));
        const auto ordered = confirmed_order<Buying>(wholesaler, {{"TAZ", 10}, {"ZUC", 5}});
        Movement part = arrived("TAZ", 4, 9);
        // Delivers 4 of the 10 TAZ in row 1 of the order, counting from one, which leaves 6 of
        // them and the 5 ZUC to come.
        part.rows[0]
            .set(DBRM::order, rules::OrderReference {ordered.number(), true}.to_store())
            .set(DBRM::order_row, 1);
        EXPECT_GT(put_card(part), 0);
        RowSheet quote(DBOF::code);
        enter(quote, DBOF::date, march(12));
        enter(quote, DBOF::party, hotel);
        EXPECT_EQ(quote.enter(quote.add(DBRY::article, "MAC"), DBRY::quantity, 2), 0);
        save(quote);
    }

    // Writes an entry as data, tax included, so the caller has to work out the tax: 22 per cent of
    // 312,40 is 68,728, given as 68,73. Takings have no terms; the other types get BB30.
    static void write_entry_of(std::string_view reason, std::string party, std::string_view document,
        std::vector<VatRow> rows, int type = DBPN::invoice)
    {
        JournalEntry entry = new_entry(type, reason, march(15));
        entry.head.set(DBPN::document, document).set(DBPN::terms, type == DBPN::takings ? "" : "BB30");
        entry.party = std::move(party);
        entry.vat_rows = std::move(rows);
        EXPECT_GT(write_entry(entry).code, 0) << reason;
    }
    // Enters the taxable amount and the VAT code on the sheet but no tax, unlike write_entry_of().
    // The account depends on the party: 40.01.001 for the bar, 30.01.001 for the others.
    static void write_card_of(
        std::string_view reason, std::string_view party, std::string_view document, int type = DBPN::invoice)
    {
        RowSheet sheet(DBPN::code, type);
        enter(sheet, DBPN::date, march(15));
        enter(sheet, DBPN::reason, reason);
        enter(sheet, journal::MOCF, party);
        enter(sheet, DBPN::document, document);
        Row& row = sheet.add(journal::line_account, party == bar ? "40.01.001" : "30.01.001");
        EXPECT_EQ(sheet.enter(row, DBRN::taxable, Dec(800)), 0);
        EXPECT_EQ(sheet.enter(row, DBRN::vat_code, "22"), 0);
        save(sheet);
    }
    static void write_entries()
    {
        write_entry_of("FA", "F00005", "88", {{"31.02.005", "312,40"_d, "22D4", "68,73"_d}});
        write_entry_of(
            "FARM", "F00004", "7", {{"30.01.001", 1000, "22R", 220}, {"30.01.001", 100, "22", 22}});
        write_entry_of("FV", "C00002", "90", {{"40.01.001", 100, "N2.2", 0}, {"40.01.001", 50, "22", 11}});
        write_entry_of("CORR", "", "", {{"40.01.003", 100, "22", 22}}, DBPN::takings);
        // The FV entry for the same party comes to 100 + 50 + 11 = 161, so these 40 pay a part of
        // it.
        JournalEntry paid = new_entry(DBPN::general, "INC", march(20));
        paid.rows = {{"14.01.001", "C00002", "2690", 40, 40}};
        EXPECT_GT(write_entry(paid).code, 0);
        write_card_of("FARC", wholesaler, "9");  // with its mirror
        write_card_of("FVC", bar, "95");
        // Has to stand between the two entries of this supplier: FA is written with the old
        // country, the intra-EU one needs the new.
        change(DBCF::by_code("F00005"), [](auto& card) { card.set(DBCF::CFCI, 2); });  // Germany
        write_card_of("FAUE", "F00005", "12", DBPN::intra_eu);
    }
    static void write_asset_and_fee()
    {
        RowSheet asset(DBCE::code);
        enter(asset, DBCE::description, "Furgone");
        enter(asset, DBCE::category, "AM");
        enter(asset, DBCE::bought_on, march(3));
        enter(asset, DBCE::cost, euro(12000));
        // The depreciation is a row of the asset itself, dated the end of the month in which it
        // was bought.
        Row& row = asset.add(DBRC::date, march(31));
        EXPECT_EQ(asset.enter(row, DBRC::kind, lcem::depreciation), 0);
        EXPECT_EQ(asset.enter(row, DBRC::ordinary_rate, Dec(20)), 0);
        save(asset);

        // The payee is stored first, since the fee names it by its code.
        Record<DBPE::Stored> payee;
        payee.set(DBPE::PECD, "P00010").set(DBPE::PECO, "Bianchi").set(DBPE::PECR, "PROF");
        add(payee.set(DBPE::PEPF, true));
        RowSheet fee(DBPM::code, lpmt::fee);
        enter(fee, DBPM::payee, "P00010");
        enter(fee, DBPM::gross, euro(1000));
        enter(fee, DBPM::reason, "PROF");
        enter(fee, DBPM::document_date, march(1));
        save(fee);
    }
};

}
