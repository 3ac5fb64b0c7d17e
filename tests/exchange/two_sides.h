// Two copies of one archive, each open in turn, that exchange their cards.
#pragma once

#include "norvo/cards/open_card.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/clock.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/unattended.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBCC.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "rules/article_prices.h"
#include "tests/exchange/cards_fixture.h"

#include <set>

namespace norvo {

// One process has one archive open at a time, so the static helpers work on whichever side open()
// has opened last. The constructor prepares one archive, copies it into two folders and leaves
// both shut; a test must open a side before it reads or writes cards and shut it before the other
// is opened.
class TwoSides : public SavedCards {
protected:
    TwoSides()
    {
        change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
        // The sales register is read whole and its number set to 0, so storing it under id 0 adds
        // W2 as a new record beside it. This happens before the copies are made, so both sides
        // know W2.
        Record<TBRV::Stored> second = find_record(TBRV::by_code(register_of_sales()));
        second.set(TBRV::RVCD, "W2").set(TBRV::RVDE, "Vendite, seconda sede").set(any_card::number, 0);
        EXPECT_GE(store_record(second, 0), 0);
        change_settings(
            [](auto status) { status.set(SYST::exports_new_cards).set(SYST::posts_to_accounts); });
        // The file is copied while nobody has it open, so both copies start from one finished
        // state.
        shut();
        for (const std::string side : {"sede1", "sede2"}) {
            std::filesystem::create_directories(folder_of(side) + "Prova_In");
            std::filesystem::copy_file(scratch / "Prova.SOLV", folder_of(side) + "Prova.SOLV");
        }
        // Each has document series and VAT registers of its own.
        open("sede2");
        change(TBTD::by_code("FT"), [](auto& type) { type.set(TBTD::TDsu, "B"); });
        change(TBTD::by_code("DT"), [](auto& type) { type.set(TBTD::TDsu, "B"); });
        change(
            TBCC::by_code(reason_of_invoices()), [](auto& reason) { reason.set(TBCC::vat_register, "W2"); });
        shut();
    }

    static std::string reason_of_invoices() { return find_record(TBTD::by_code("FT"))[TBTD::TDCC]; }
    // Goes from the document type FT to its reason and from there to the register, so it follows
    // the settings of the open side: after the constructor it gives W2 at sede2.
    static std::string register_of_sales()
    {
        return find_record(TBCC::by_code(reason_of_invoices()))[TBCC::vat_register];
    }

    std::string folder_of(const std::string& side) const { return (scratch / side.c_str()) + '/'; }

    // Answers when; the program isn't asked, here and below.
    Kt2DateTime copy_archive(const std::string& side) const
    {
        const std::string archive = folder_of(side) + "Prova.SOLV";
        std::filesystem::copy_file(
            archive, archive + ".copy", std::filesystem::copy_options::overwrite_existing);
        // Read after the copying, so whatever the copy holds was written before this moment, and
        // what is written later is what the copy lacks.
        return moment_now();
    }
    // Puts back the archive alone: Prova_In and Prova_Out keep their files. The copy stays too, so
    // a test can take it back more than once.
    void take_back_copy(const std::string& side) const
    {
        const std::string archive = folder_of(side) + "Prova.SOLV";
        std::filesystem::copy_file(
            archive + ".copy", archive, std::filesystem::copy_options::overwrite_existing);
    }

    void open(const std::string& side)
    {
        zrt_udp.company_file = folder_of(side) + "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        EXPECT_EQ(ZRTServerLoadCompanyEx(zrt_udp.company_file, 0, 0, 0), 0);
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_EQ(open_registry(), 0);
        open_company();
        zrt_udp.warehouse = get_magaref_from_code("01");
        EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
        set_company_open(true);
    }
    // Undoes open() from its end backwards. The automatic import is stopped first, while the
    // company is still open.
    static void shut()
    {
        stop_auto_import();
        set_company_open(false);
        close_registry();
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }

    // Goes through the card as a person would, without giving a code. The code that the program
    // chose is read from the stored record afterwards.
    static std::string new_customer(const std::string& name)
    {
        OpenCard card(*getnamedarchinfo(DBCF::code));
        card.start_new();
        card.logic->set(DBCF::CFDE, name);
        EXPECT_EQ(card.check([](std::int32_t) { return true; }), 0);
        EXPECT_GT(card.save(), 0);
        return record_by_id<DBCF::Stored>(card.id())[DBCF::CFCD];
    }

    static void new_list(int number, const std::string& name)
    {
        const Unattended nobody;
        OpenCard card(*getnamedarchinfo(DBLI::code));
        card.start_new();
        card.logic->set(DBLI::LINR, number);
        card.logic->set(DBLI::description, name);
        EXPECT_EQ(card.check([](std::int32_t) { return true; }), 0);
        EXPECT_GT(card.save(), 0);
    }

    static Found<DBLP::Stored> price_in_list(int list, std::string_view article)
    {
        return find_record(DBLP::by_list(list, find_record(DBMG::by_code(article)).id));
    }

    // Corrects a price that the list has already. Where the row is missing, ASSERT_TRUE leaves
    // this helper alone and the calling test goes on.
    static void set_price(int list, std::string_view article, const rules::Dec& price)
    {
        auto listed = price_in_list(list, article);
        ASSERT_TRUE(listed);
        EXPECT_GE(store_record(listed.set(DBLP::price, rules::price_from_euro(price)), listed.id), 0);
    }

    // Not yet written.
    static WholeCard<DBMV::Stored, DBRM::Stored> opening_stock(int day, std::string_view article, int pieces)
    {
        WholeCard<DBMV::Stored, DBRM::Stored> load;
        load.head.set(DBMV::date, march(day)).set(DBMV::causal, "INIZ");
        load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        load.rows.emplace_back()
            .set(DBRM::article, article)
            .set(DBRM::article_id, find_record(DBMG::by_code(article)).id)
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, 1);
        return load;
    }

    // Who was interrupted comes back to his drafts.
    static void confirm_drafts()
    {
        // Orders come before documents. A document is read whole before it is confirmed, since
        // confirm() needs its rows and the list here gives heads.
        for (const auto& head : all(DBOR::by_internal_number()))
            if (!head[DBOR::confirmed]) {
                EXPECT_EQ(confirm_order<Selling>(head[DBOR::internal_number]), 0);
            }
        for (const auto& head : all(DBDF::by_internal_number()))
            if (Document document; !head[DBDF::confirmed]) {
                EXPECT_EQ(read_card(head[DBDF::internal_number], document), 0);
                EXPECT_EQ(confirm(document), newly_confirmed);
            }
    }

    void read(const std::string& side) const
    {
        const std::string folder = folder_of(side) + "Prova_In/";
        // The folder comes from the name, but the cards go into the open archive, so that side
        // must be the open one. The call is repeated until it answers zero.
        while (do_auto_import(folder)) { }
    }

    // Empty when there is no .err file. The directory gives its files in no certain order, so look
    // for a text in the result, not at a place.
    std::string log_of(const std::string& side) const
    {
        std::string all;
        for (const auto& entry : std::filesystem::directory_iterator(folder_of(side) + "Prova_In"))
            if (entry.path().extension() == ".err")
                all += contents_of(entry.path());
        return all;
    }
};

// Files go from one folder to the other without a server.
class BothSides : public TwoSides {
protected:
    static constexpr const char* sides[] = {"sede1", "sede2"};

    // An ASSERT that fails inside work returns from that lambda alone, so shut() still runs and
    // the next side can be opened. For the same reason work mustn't open or shut a side.
    void at(const std::string& side, const std::function<void()>& work)
    {
        open(side);
        work();
        shut();
    }

    // What a side has let leave.
    void carry(const std::string& side, const std::string& other)
    {
        // There is no such folder as long as nothing has left. A file of the same name that still
        // waits at the other side is replaced by the move.
        const std::string from = folder_of(side) + "Prova_Out";
        if (std::filesystem::exists(from))
            for (const auto& file : std::filesystem::directory_iterator(from))
                if (file.is_regular_file())
                    std::filesystem::rename(
                        file, folder_of(other) + "Prova_In/" + file.path().filename().string());
    }
    void carry(int side) { carry(sides[side], sides[1 - side]); }

    void send(int side)
    {
        at(sides[side], export_saved_cards);
        carry(side);
        at(sides[1 - side], [&] { read(sides[1 - side]); });
    }

    // What both have written since goes the other way at once, and then what that has caused.
    void exchange(int rounds = 2)
    {
        // Both export before either reads, so their changes cross on the way. A second round
        // carries what the reading has made them write.
        for (int round = 0; round < rounds; ++round) {
            for (const std::string side : sides)
                at(side, export_saved_cards);
            carry(0);
            carry(1);
            for (const std::string side : sides)
                at(side, [&] { read(side); });
        }
        // A refused card leaves an .err file and fails the test here. Tests that expect a refusal
        // use send() or carry() instead.
        for (const std::string side : sides)
            EXPECT_EQ(log_of(side), "") << side;
    }
};

}
