/*
 * Fetches changes, stock and back orders from a test server, then checks the cards, the day of the
 * last update and what was said to the user. The fixture agrees the link settings with the server
 * and gives it a list of two articles; `update` runs one fetch through a new panel, and
 * `last_update` reads the day kept in the status record. The last test moves a clock and tick
 * count of its own instead, so that the schedule starts the fetches.
 */
#include "kt4/base/timer.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/program_record.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/partners/supplier/updates.h"
#include "records/TBCT.h"
#include "tests/partners/partner_orders.h"
#include "tests/partners/supplier_server.h"
#include "tests/partners/suppliers_files.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

class SupplierCatalogue : public PartnerOrders {
protected:
    SupplierCatalogue()
    {
        setenv("XDG_CONFIG_HOME", scratch.folder.c_str(), 1);
        LinkSettings settings = fill_default_datixqvl();
        server.agree(settings);
        settings.set(LinkSettings::supplier, wholesaler);
        settings.set(LinkSettings::category_group, "10");
        settings.set(LinkSettings::producer_prefix, "");  // articles without producers
        Record<TBCT::Stored> group;
        EXPECT_GT(add_card(group.set(TBCT::CTCD, "10").set(TBCT::CTDE, "Cucina")), 0);
        EXPECT_GE(keep_link_settings(settings), 0);
        server.has("INDEX", listed("CUP") + listed("POT"));
    }
    ~SupplierCatalogue() override
    {
        // The defaults are written while XDG_CONFIG_HOME still points into the scratch folder, so
        // this has to come before the `unsetenv`.
        EXPECT_GE(keep_link_settings(fill_default_datixqvl()), 0);
        unsetenv("XDG_CONFIG_HOME");
    }

    static std::string listed(const std::string& code)
    {
        // The texts replace blanks, so the width holds: for CUP, places 1 to 4 hold SCUP, 26 to 28
        // hold CUP and 488 to 492 the price. With its line end that makes 587 bytes.
        return fixed_line(585,
            {{1, "S" + code}, {26, code}, {105, "CAF"}, {108, "Caffetteria"}, {133, "Articolo"},
                {488, "10.00"}});
    }
    Result update(QVLK::Wanted wanted, QVLK::Channel channel = QVLK::Channel::http)
    {
        SupplierUpdates panel;
        panel.prepare();
        panel.options.wanted = wanted;
        panel.options.channel = channel;
        panel.options.since = march(9);
        return panel.run(panel.options);
    }
    static DayNumber last_update()
    {
        Record<SYST::Stored> status;
        EXPECT_GE(ZRTUpdate_Local_Systatus(status), 0);
        return status[SYST::last_supplier_update];
    }

    SupplierServer server;
    Printed printed;
};

TEST_F(SupplierCatalogue, goes_on_from_the_day_of_the_last_whole_update)
{
    SupplierUpdates panel;
    panel.prepare();
    EXPECT_EQ(panel.options.wanted, QVLK::Wanted::catalogue);
    EXPECT_EQ(panel.options.since, today());
    EXPECT_EQ(panel.options.channel, QVLK::Channel::http);
    EXPECT_TRUE(panel.options.tries_first);

    // A run that is stopped still returns 0, so it is the day of the last update that tells it
    // from a whole one.
    printed.desk.stop_after = 0;
    EXPECT_EQ(update(QVLK::Wanted::changes), 0);
    EXPECT_EQ(last_update(), 0) << "what it missed is asked for again";
    printed.desk.stop_after = -1;
    LinkSettings settings = dati_conf_qvlk();
    settings.set(LinkSettings::category_group, "99");
    ASSERT_GE(keep_link_settings(settings), 0);
    EXPECT_EQ(update(QVLK::Wanted::changes), 0);
    EXPECT_EQ(last_update(), 0) << "nothing could be taken";

    settings.set(LinkSettings::category_group, "10");
    ASSERT_GE(keep_link_settings(settings), 0);
    EXPECT_EQ(update(QVLK::Wanted::changes), 0);
    EXPECT_TRUE(has_record(DBMG::by_code("POT"))) << printed.text();
    EXPECT_EQ(last_update(), march(9));
    // With 9 March kept, the panel proposes the changes from the day after; at the start, with no
    // day kept, it proposed the catalogue and today.
    panel.prepare();
    EXPECT_EQ(panel.options.wanted, QVLK::Wanted::changes);
    EXPECT_EQ(panel.options.since, march(10));
}

TEST_F(SupplierCatalogue, changes_nothing_when_it_is_cut_off)
{
    const FileServer ftp(FileServer::Kind::ftp, 1);
    write_text(ftp.folder / "UPD_List123456_09-03-2026.txt", listed("CUP") + listed("POT"));
    LinkSettings settings = dati_conf_qvlk();
    settings.set(LinkSettings::ftp_host, ftp.host);
    settings.set(LinkSettings::ftp_user, "norvo");
    settings.set(LinkSettings::ftp_password, "segreta");
    ASSERT_GE(keep_link_settings(settings), 0);
    EXPECT_EQ(update(QVLK::Wanted::changes, QVLK::Channel::ftp), database::code::cancelled);
    EXPECT_TRUE(printed.desk.said.back().starts_with("error = -5004 - "));
    // CUP is the first line of the list, so its absence shows that not even the start was kept.
    EXPECT_FALSE(has_record(DBMG::by_code("CUP")));
    EXPECT_EQ(last_update(), 0);
    EXPECT_EQ(update(QVLK::Wanted::changes, QVLK::Channel::ftp), 0);
    EXPECT_TRUE(has_record(DBMG::by_code("POT")));
    EXPECT_EQ(last_update(), march(9));
}

TEST_F(SupplierCatalogue, brings_what_he_has_in_stock)
{
    // The stock line carries QV1, so the card MAC has to be found by its service code, not by its
    // own.
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::service_code, "QV1"); });
    server.has("STOCK", fixed_line(47, {{0, "QV1"}, {25, "7"}, {36, "12"}}));
    EXPECT_EQ(update(QVLK::Wanted::stock), 0);
    const auto article = find_record(DBMG::by_code("MAC"));
    EXPECT_EQ(article[DBMG::supplier_has], 7) << printed.text();
    EXPECT_EQ(article[DBMG::supplier_expects], 12);
    EXPECT_EQ(last_update(), 0) << "only catalogues count";
}

TEST_F(SupplierCatalogue, says_why_nothing_came)
{
    server.is("error");
    EXPECT_EQ(update(QVLK::Wanted::changes), database::code::cancelled);
    server.is("");
    EXPECT_EQ(update(QVLK::Wanted::back_orders), database::code::cancelled);
    server.has("BACKORDER", "late");
    EXPECT_EQ(update(QVLK::Wanted::back_orders), 0);
    const std::vector<std::string>& said = printed.desk.said;
    ASSERT_EQ(said.size(), 3);
    EXPECT_TRUE(said[0].starts_with("error = -5003 - "));
    EXPECT_EQ(said[1], "Non ci sono aggiornamenti nella data indicata.");
    EXPECT_TRUE(said[2].ends_with("Prova_In/QuarVel/back123456_09-03-2026.txt"));
}

// At the time that the settings have, while people work.
TEST_F(SupplierCatalogue, comes_by_itself_without_a_word)
{
    // Static, because the clock and tick source below are lambdas without captures, which can
    // still read these. They are assigned separately so that a repeated run starts afresh.
    static int minute, day;
    static std::uint32_t ticks;
    ticks = tick_count() + 31 * 60;  // another test may just have looked at the clock
    minute = 59;
    day = 10;
    install_tick_source([] { return ticks; });
    // Minutes run on into the hour: 59 gives 9:59, and after `++minute` 60 gives 9 + 1 = 10:00,
    // the time set as `connection_time`.
    install_clock([] {
        return DateRecord {.year = 2026,
            .month = 3,
            .day = static_cast<std::int16_t>(day),
            .hour = static_cast<std::int16_t>(9 + minute / 60),
            .minute = static_cast<std::int16_t>(minute % 60)};
    });
    set_company_open(true);
    install_auto_import(do_auto_import);
    LinkSettings settings = dati_conf_qvlk();
    settings.set_digit(LinkSettings::service_kind, '3');
    settings.set(LinkSettings::connection_time, "1000");
    ASSERT_GE(keep_link_settings(settings), 0);
    // Moves the ticks on once, then follows the schedule until `done` holds or the wait ends. Each
    // try puts the last key 120 ticks back again, so the time spent waiting doesn't add to the
    // keyboard's rest.
    const auto go_on = [](const std::function<bool()>& done) {
        ticks += 31 * 60;
        return comes_true([&] {
            AppPars.lastKeyTicks = platform::ticks() - 120;
            follow_schedule();
            return done();
        });
    };
    follow_schedule();
    EXPECT_EQ(server.noted("asked"), "");
    ++minute;
    FileSpec incoming;
    ASSERT_EQ(incoming_folder(incoming), 0);
    EXPECT_TRUE(go_on([&] { return FAFileExists(incoming + "Old") != 0; }));
    EXPECT_TRUE(has_record(DBMG::by_code("POT")));
    EXPECT_TRUE(server.last_request().ends_with("&data=09/03/26\n"));
    EXPECT_TRUE(printed.desk.said.empty());
    EXPECT_EQ(last_update(), 0);

    // The line without a code makes this run speak, where the first, with POT in its place, said
    // nothing.
    server.has("INDEX", listed("CUP") + listed("   "));
    day = 13;  // it was closed for two days
    EXPECT_TRUE(go_on([&] { return !printed.desk.said.empty(); }));
    EXPECT_TRUE(printed.desk.said[0].starts_with("È arrivato il listino novita-quarvel."))
        << printed.desk.said[0];
    EXPECT_TRUE(server.last_request().ends_with("&data=09/03/26\n"));

    const FileServer ftp(FileServer::Kind::ftp);  // with a file for each day that has news
    write_text(ftp.folder / "UPD_List123456_12-03-2026.txt", listed("JUG"));
    write_text(ftp.folder / "UPD_List123456_14-03-2026.txt", listed("TIN"));
    settings.set_digit(LinkSettings::download_channel, '1');
    settings.set(LinkSettings::ftp_host, ftp.host);
    settings.set(LinkSettings::ftp_user, "norvo");
    settings.set(LinkSettings::ftp_password, "segreta");
    ASSERT_GE(keep_link_settings(settings), 0);
    day = 15;
    // Both files must come in: 13 March has no file, and that gap mustn't end the search before
    // the 14th.
    EXPECT_TRUE(go_on([] { return has_record(DBMG::by_code("JUG")) && has_record(DBMG::by_code("TIN")); }));
    // The transfers end while the test's clock and ticks still hold. Those are put back last,
    // since tests that follow would otherwise read the time from here.
    end_transfers();
    stop_auto_import();
    set_company_open(false);
    install_clock(nullptr);
    install_tick_source(nullptr);
}

}
}
