/*
 * Checks when an exchange with a server falls due, how its settings are stored, and which archive
 * it may work for. The first tests question do_ftp_task directly, with a clock they set and marks
 * they carry from one question to the next. Those built on Exchanging have an open archive and a
 * server that is a folder beside it, so what was sent or fetched can be looked at as plain files.
 * Where the program acts by itself, a test moves clock and ticks and calls follow_schedule until
 * the result shows. Clock, tick source, process mode and company path are shared state, so whoever
 * changes them sets them back.
 */
#include "norvo/exchange/schedule.h"

#include "common/transfers.h"
#include "database/records.h"
#include "kt4/base/timer.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/program_record.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/partner_stock.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/link_panel.h"
#include "norvo/upkeep/record_dump.h"
#include "records/DBMG.h"
#include "records/SYST.h"
#include "rules/stock.h"
#include "tests/exchange/told_at_desk.h"
#include "tests/norvo/card_fixture.h"
#include "tests/transfers/folder_transfers.h"

namespace norvo {

// ---- The clock

static DateRecord moment;

// The time is written as hours and minutes in one number: 1416 gives 14 and 16, and 10 is ten past
// midnight. The day is free, the month stays March 2026.
static void set_clock(int day, int hhmm)
{
    moment = {.year = 2026,
        .month = 3,
        .day = static_cast<std::int16_t>(day),
        .hour = static_cast<std::int16_t>(hhmm / 100),
        .minute = static_cast<std::int16_t>(hhmm % 100)};
}

class AtTheClock : public testing::Test {
protected:
    AtTheClock()
    {
        // The lambda looks at `moment` on each call, so set_clock moves the installed clock
        // without installing it anew.
        install_clock([] { return moment; });
    }
    // Taken out again, or later tests would go on reading the last moment set here.
    ~AtTheClock() override { install_clock(nullptr); }
};

// Each case starts its marks at its first time and then asks at the others. A step is due once, at
// the first question at or after its hour: at 1400 the upload, at 1401 nothing. What was passed
// over meanwhile is dropped, not queued: in the second case 1440 lies beyond upload, download and
// import, the import is answered, and 1441 brings nothing more. The modes differ in what they
// leave out: '2' has no download, '4' no upload, and '?' still imports.
TEST_F(AtTheClock, begins_what_its_mode_says_when_the_time_has_passed)
{
    using namespace due;
    const struct {
        char mode;
        std::vector<std::pair<int, int>> questions;  // times of day, from the start on, and what is due
    } cases[] = {
        {'8',
            {{1300, 0}, {1359, 0}, {1400, upload}, {1401, 0}, {1416, download}, {1431, import},
                {2100, upload}}},
        {'8', {{1350, 0}, {1440, import}, {1441, 0}}},  // busy meanwhile: the last one wins
        {'8', {{1350, 0}, {1420, download}, {1440, import}}},
        {'2', {{1300, 0}, {1401, upload}, {1416, 0}, {1431, import}}},
        {'4', {{1300, 0}, {1401, 0}, {1416, download}}}, {'1', {{1300, 0}, {1401, 0}, {1431, 0}, {2140, 0}}},
        {'?', {{1300, 0}, {1401, 0}, {1431, import}}},
        {'8', {{1500, 0}, {1510, 0}}},  // past already at the start
    };
    for (const auto& c : cases) {
        LinkSettings settings = fill_default_datixqvl();
        settings.set_digit(LinkSettings::exchange_mode, c.mode);
        set_clock(10, c.questions[0].first);
        // Taken before the first question, at the same minute. Hours that lie before it count as
        // done, which is why the case that starts at 1500 has nothing to do at 1510.
        ScheduleMarks marks = marks_of_now();
        for (const auto& [time, action] : c.questions) {
            set_clock(10, time);
            // The same marks go into each question of a case; they carry what has been begun from
            // one time to the next.
            EXPECT_EQ(do_ftp_task(settings, marks), action) << c.mode << " at " << time;
        }
    }
}

TEST_F(AtTheClock, counts_days_and_intervals)
{
    LinkSettings settings = fill_default_datixqvl();
    settings.set_digit(LinkSettings::exchange_mode, exchange_mode::upload);
    set_clock(10, 2000);
    ScheduleMarks marks = marks_of_now();
    // The marks are from 2000 the day before, so the evening's second upload and second import lie
    // between. A comparison of the hours alone, 0800 against 2000, would miss them.
    set_clock(11, 800);  // the computer slept through the evening
    EXPECT_EQ(do_ftp_task(settings, marks), due::import);
    settings.set(LinkSettings::second_upload_time, "");
    settings.set(LinkSettings::import_time, "0900");
    settings.set(LinkSettings::second_import_time, "0901");
    // On the 11th the import is answered although its hours, 0900 and 0901, come before the
    // upload's 1400: when several steps have passed, their kind decides and not their hour.
    for (const auto& [day, time, action] :
        {std::tuple {11, 1500, due::import}, {12, 1, due::upload}, {12, 2, 0}}) {
        set_clock(day, time);
        EXPECT_EQ(do_ftp_task(settings, marks), action) << day << ", " << time;
    }

    // In this mode the upload time is not an hour but an interval, here thirty minutes.
    settings.set_digit(LinkSettings::exchange_mode, exchange_mode::cyclic);
    settings.set(LinkSettings::upload_time, "0030");
    set_clock(12, 2330);
    marks = marks_of_now();
    // The interval runs from the last exchange and not along the half hours of the clock: after
    // 0140 nothing is due at 0209, and at 0210 it is. Midnight starts the count afresh: 0010 is
    // forty minutes after the marks of 2330, yet the first exchange comes at 0030.
    for (const auto& [day, time, action] : {std::tuple {12, 2355, 0}, {13, 10, 0}, {13, 30, due::exchange},
             {13, 59, 0}, {13, 140, due::exchange}, {13, 209, 0}, {13, 210, due::exchange}}) {
        set_clock(day, time);
        EXPECT_EQ(do_ftp_task(settings, marks), action) << day << ", " << time;
    }
    // An interval of zero means no exchange, even after a week, and not one at each look.
    settings.set(LinkSettings::upload_time, "0000");
    set_clock(20, 1200);
    EXPECT_EQ(do_ftp_task(settings, marks), 0);
}

// ---- The settings

TEST(LinkSettings, are_a_text_file_of_fixed_lines)
{
    const Scratch folder;
    const std::string file = folder / "xqvl.cnf";
    // The file is there beforehand, with whatever permissions the umask gave it. So the check
    // below shows that writing narrows them for an existing file too.
    write_text(file, "");
    LinkSettings settings = fill_default_datixqvl();
    // A value may begin with the sign that opens a comment, and may hold a letter outside ASCII;
    // neither may shift the fixed lines or make the reader skip one.
    settings.set(LinkSettings::exchange_password, "# perché no");
    ASSERT_GE(write_datixqvl(file, settings), 0);
    std::string content = contents_of(file);
    EXPECT_EQ(content.size(), 1900);
    EXPECT_TRUE(content.ends_with("# that's all\r"));
    // Group and others get no permission at all, since the password stands in this file as text.
    EXPECT_EQ(std::filesystem::status(file).permissions() & std::filesystem::perms(0077),
        std::filesystem::perms::none);

    LinkSettings read;
    // One comment line in front is passed over, whether short or a full fifty characters long, and
    // also when it ends in CR LF while the file's own last line ends in CR.
    for (const std::string& comment : {std::string("# Sede di Modena"), std::string(50, '#')}) {
        write_text(file, comment + "\r\n" + content);
        EXPECT_EQ(read_datixqvl(file, read), 0);
        EXPECT_EQ(read, settings);
    }
    // Cut inside its last hundred bytes the file still yields its settings, with 1 instead of 0 as
    // the result. Cut at 1799 it counts as if it weren't there, so half a set of settings is not
    // taken for a whole one.
    write_text(file, content.substr(0, 1810));
    EXPECT_EQ(read_datixqvl(file, read), 1);
    EXPECT_EQ(read.text(LinkSettings::second_download_time), "2115");
    write_text(file, content.substr(0, 1799));
    EXPECT_EQ(read_datixqvl(file, read), file_error::not_found);

    // The same fifty signs that were a comment in front of the file are now a password, and must
    // come back as one.
    settings.set(LinkSettings::exchange_password, std::string(50, '#'));
    ASSERT_GE(write_datixqvl(file, settings), 0);
    EXPECT_EQ(read_datixqvl(file, read), 0);
    EXPECT_EQ(read, settings);
}

// ---- The open archive

class Exchanging : public Cards {
protected:
    Exchanging()
        : Cards("emilia")
    {
        // Set before anything is read or kept, so that the program's own files land in the scratch
        // folder and not in the home of whoever runs the tests.
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(home, scratch.folder.c_str(), 1);
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        // EXPECT and not ASSERT in this body: ASSERT returns from the function, which a
        // constructor doesn't allow.
        EXPECT_GE(read_status(), 0);
        EXPECT_GE(upd_zrt_user_data(YearToOpen::current), 0);
        LinkSettings settings = fill_default_datixqvl();
        settings.set(LinkSettings::exchange_host, "localhost");
        settings.set(LinkSettings::exchange_folder, "sede/");
        EXPECT_GE(keep_link_settings(settings), 0);
    }

    ~Exchanging() override
    {
        // The environment outlives the test; the next one would still be sent to this scratch
        // folder.
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            unsetenv(home);
    }

    // Collects in `said` what the program would have told somebody; no one answers its questions.
    Unattended nobody;
    // The server's files lie under this folder, so "sede/out" there is server/sede/out on disk. It
    // is made after the base class, whose scratch folder it needs.
    FolderTransfers server {scratch.folder / "server"};
};

// A file that has gone out leaves the outgoing folder but isn't lost: it moves to "Old" there, and
// on the server it has something put before its name.
TEST_F(Exchanging, sends_what_waits)
{
    std::string folder;
    ASSERT_EQ(outgoing_folder(folder), 0);
    write_text(folder + "300_docfiscali.txt", "a document\r");
    EXPECT_EQ(transfer_now(due::upload, dati_conf_qvlk()), 0);
    EXPECT_FALSE(std::filesystem::exists(folder + "300_docfiscali.txt"));
    std::vector<std::string> sent;
    EXPECT_EQ(names_on_server({.host = "localhost"}, "sede/out", sent), 0);
    ASSERT_EQ(sent.size(), 1);
    EXPECT_TRUE(sent[0].ends_with("-300_docfiscali.txt"));
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(folder + "Old")), 1);

    // The other way to upload takes a file with a name of another pattern too.
    write_text(folder + "CAT0000003.txt", "articles");
    EXPECT_EQ(zqx_cli_ftp_upload(), 0);
    EXPECT_FALSE(std::filesystem::exists(folder + "CAT0000003.txt"));
}

static std::uint32_t ticks = 1 << 30;  // later than any other test has looked at the clock

// 31 * 60 ticks are one second more than half a minute at sixty to the second, so a limit of
// thirty seconds has surely passed.
static void look_half_a_minute_later()
{
    ticks += 31 * 60;
    follow_schedule();
}

// And until what began then has ended.
static void go_on_until(const std::function<bool()>& done)
{
    look_half_a_minute_later();
    // The ticks stand still in here, so the further calls carry on what the first look began. A
    // thousand turns of ten milliseconds give it some ten seconds; after that the test fails
    // instead of hanging. `done` is asked many times, and once more at the end, so it must bear
    // being repeated.
    for (int turn = 0; turn < 1000 && !done(); ++turn) {
        follow_schedule();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(done());
}

TEST_F(Exchanging, sends_by_itself_when_the_time_has_come)
{
    install_tick_source([] { return ticks; });
    install_clock([] { return moment; });
    set_company_open(true);
    LinkSettings settings = dati_conf_qvlk();
    settings.set_digit(LinkSettings::exchange_mode, exchange_mode::both);
    // Without a kind of file to fetch, the download would have nothing to look for.
    settings.set_digit(LinkSettings::fetched_files, '1');
    ASSERT_GE(keep_link_settings(settings), 0);
    std::string out, in;
    ASSERT_EQ(outgoing_folder(out), 0);
    ASSERT_EQ(incoming_folder(in), 0);
    write_text(out + "600_primanota.txt", "an entry\r");
    write_text(scratch.folder / "server/sede/in/200_carscarico.txt", "a load\r");

    // The look at 1359 has to come first: it fixes the moment from which hours count. Were 1401
    // the first look, 1400 would be past already and nothing would start.
    set_clock(10, 1359);
    look_half_a_minute_later();
    set_clock(10, 1401);
    // The sent file is put into "Old" after the upload, so the folder's appearance tells that this
    // step has ended. The download, due at 1415, must not have begun with it.
    go_on_until([&] { return std::filesystem::exists(out + "Old"); });
    EXPECT_FALSE(std::filesystem::exists(in + "200_carscarico.txt"));
    set_clock(10, 1416);
    go_on_until([&] { return std::filesystem::exists(in + "200_carscarico.txt"); });
    EXPECT_EQ(contents_of(in + "200_carscarico.txt"), "a load\r");

    // Static, because the hook is a plain function and its lambda can't capture. Set to zero
    // apart, for when the test is repeated in one process.
    static int batches;
    batches = 0;
    // An answer other than 0 asks to be called again: the first two batches return 1, the third
    // returns 0 and ends the import.
    install_auto_import([](const FileSpec&) -> int { return ++batches < 3; });
    set_clock(10, 1431);
    go_on_until([] { return batches == 3; });
    install_auto_import(nullptr);
    // The transfers end first, while clocks and company are still there; the rest is taken down in
    // the reverse order of its setting up.
    end_transfers();
    set_company_open(false);
    install_clock(nullptr);
    install_tick_source(nullptr);
}

// Once a day, to somebody who is there and isn't typing.
TEST_F(Exchanging, says_that_the_server_has_been_out_of_reach_since_yesterday)
{
    told_at_desk();  // what another test has left
    install_tick_source([] { return ticks; });
    install_clock([] { return moment; });
    set_company_open(true);
    LinkSettings settings = dati_conf_qvlk();
    settings.set_digit(LinkSettings::exchange_mode, exchange_mode::upload);
    settings.set(LinkSettings::exchange_host, "a\tb");  // no such server
    ASSERT_GE(keep_link_settings(settings), 0);
    // The first failure, on the 10th, is merely noted; the 11th brings the first message and the
    // 12th the second. The look at 1359 comes before each 1401, so that the upload is due again
    // each day.
    for (const int day : {10, 11, 12}) {
        set_clock(day, 1359);
        look_half_a_minute_later();
        set_clock(day, 1401);
        go_on_until([&] {
            // Renewed at each turn, so that the last key stays 120 ticks back and the message
            // isn't held for somebody typing.
            AppPars.lastKeyTicks = platform::ticks() - 120;
            // On the first day there is no message to wait for, so the noted preference shows that
            // the attempt has failed.
            return day == 10 ? !get_ctring_from_prefs(id("ftpf")).empty()
                             : std::ssize(nobody.said) >= day - 10;
        });
        // The wait ends at enough messages; this makes sure there aren't more than one a day.
        EXPECT_EQ(std::ssize(nobody.said), day - 10) << day;
    }
    // The message of the 11th names the day on which the failures began.
    EXPECT_NE(nobody.said.at(0).find("Dal 10/03/"), std::string::npos) << nobody.said[0];
    end_transfers();
    set_company_open(false);
    install_clock(nullptr);
    install_tick_source(nullptr);
}

// Stock goes out as lines of article code, tab and quantity. Our own list, still lying there, must
// not be read back as the partner's figures, while a list of his is read once and then removed.
TEST_F(Exchanging, tells_a_partner_what_is_in_stock_and_keeps_his_figure)
{
    Record<DBMG::Stored> article;
    for (const char* code : {"VITE", "DADO"})
        ASSERT_GT(
            add_card(article.set(DBMG::MGCD, code).set(DBMG::MGDE, code).set(DBMG::kind, DBMG::normal)), 0);
    ASSERT_GE(read_status(), 0);
    ASSERT_EQ(glimber_esegui_export(), 0);
    const std::filesystem::path file = scratch.folder / "server/sede/out/GiacenzeGlim.txt";
    const std::string ours = contents_of(file);
    EXPECT_NE(ours.find("VITE            \t0,00\r\n"), ours.npos) << ours;

    std::int32_t refused = 0;
    EXPECT_EQ(glimber_esegui_import(refused), file_error::not_found);  // ours waits for him
    EXPECT_EQ(contents_of(file), ours);

    // Three lines with three different ends: CR, CR LF and LF. One names an article we don't have,
    // one has no figure.
    write_text(file, "VITE            \t12,499\rNESSUNO\t3\r\nDADO\n");
    EXPECT_EQ(glimber_esegui_import(refused), 2);
    const auto screw = find_record(DBMG::by_code("VITE"));
    // 12,499 is rounded to 12,5 and not cut off at 12,49.
    EXPECT_EQ(screw[DBMG::supplier_has], rules::Dec(125, 1));
    EXPECT_EQ(screw[DBMG::supplier_asked_on], today());
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_EQ(glimber_esegui_import(refused), file_error::not_found);
    write_text(file, "");
    EXPECT_EQ(glimber_esegui_import(refused), -1);

    // The server links our folder with his: what he sends is in "in/", and "out/" is ours alone.
    write_text(file, ours);
    std::string incoming;
    ASSERT_EQ(incoming_folder(incoming), 0);
    std::filesystem::remove_all(incoming + "Old");  // names there differ by their second
    // In small letters, and without the blanks our own list pads the code with: the article is
    // found all the same.
    write_text(scratch.folder / "server/sede/in/GiacenzeGlim.txt", "vite\t7\r");
    EXPECT_EQ(glimber_esegui_import(refused), 1);
    EXPECT_EQ(find_record(DBMG::by_code("VITE"))[DBMG::supplier_has], 7);
    EXPECT_EQ(glimber_esegui_import(refused), file_error::not_found);
    EXPECT_EQ(contents_of(file), ours);
    EXPECT_EQ(refused, 0);

    std::filesystem::remove_all(incoming + "Old");
    // One line is refused and the other still counts, so a bad figure doesn't stop the list. The 7
    // from before stays and doesn't become zero.
    write_text(scratch.folder / "server/sede/in/GiacenzeGlim.txt", "VITE\tn.d.\rDADO\t3\r");
    EXPECT_EQ(glimber_esegui_import(refused), 1);
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(find_record(DBMG::by_code("VITE"))[DBMG::supplier_has], 7) << "words are no figure";
}

// The panel writes a second hour left blank as equal to the first, yet shows it blank. So a later
// change of the first moves both: 15:30 gives "1530 1530", not "1530 1400".
TEST_F(Exchanging, is_set_up_for_one_archive_and_for_single_times)
{
    const auto times = [] {
        return dati_conf_qvlk().text(LinkSettings::upload_time) + ' '
            + dati_conf_qvlk().text(LinkSettings::second_upload_time);
    };
    LinkPanel panel;
    panel.prepare();
    panel.options.mode = XQVL::Mode::both;
    EXPECT_EQ(panel.refusal().code, refusal::nothing_to_receive);
    panel.options.fetched[XQVL::Fetched::entries] = true;
    panel.options.second_upload.clear();
    EXPECT_EQ(panel.refusal().code, 0);
    ASSERT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(times(), "1400 1400");
    EXPECT_EQ(panel.options.second_upload, "");
    panel.options.upload = "15:30";
    ASSERT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(times(), "1530 1530");
    panel.options.upload = "00:00";
    panel.options.second_upload = "14:00";
    ASSERT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(times(), "0001 1400");  // at 0000 the clock would pass over the other
    panel.options.upload.clear();
    panel.options.second_upload.clear();
    ASSERT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(times(), " ");

    // From here on another archive is open, and the path of ours is kept to return to. A panel
    // opened there starts without a mode, not with the settings of the archive that exchanges.
    const std::string ours = std::exchange(zrt_udp.company_file, scratch / "Altra.SOLV");
    LinkPanel elsewhere;
    elsewhere.prepare();
    EXPECT_EQ(elsewhere.options.mode, XQVL::Mode::none);
    elsewhere.options.customer_code = "77";  // a supplier's service has nothing to do with it
    ASSERT_EQ(elsewhere.run(elsewhere.options), 0);
    // A folder of its own would move the exchange to this archive, and that needs somebody's
    // consent. Refused, it must leave the first archive's folder and mode untouched, as the last
    // lines check.
    elsewhere.options.folder = "altra/";
    EXPECT_EQ(elsewhere.run(elsewhere.options), database::code::cancelled);  // nobody has agreed
    zrt_udp.company_file = ours;
    EXPECT_TRUE(exchanges_open_archive());
    EXPECT_EQ(dati_conf_qvlk().text(LinkSettings::exchange_folder), "sede/");
    EXPECT_EQ(dati_conf_qvlk().digit(LinkSettings::exchange_mode), exchange_mode::both);
}

// When several steps fall due at one look a single one is begun, so steps at the same hour would
// lose one. Just the steps of the chosen mode are compared: uploading alone, a download at 14:00
// disturbs nothing, but an import does. With an interval the hours don't matter, and it is the
// interval that must not be zero.
TEST_F(Exchanging, refuses_hours_at_which_a_step_would_be_left_out)
{
    using XQVL::Mode;
    const struct {
        Mode mode;
        const char* upload;
        const char* download;
        const char* import;
        const char* interval;
        std::int32_t expected;
    } cases[] = {
        {Mode::both, "14:00", "14:00", "14:04", "", refusal::steps_at_one_hour},
        {Mode::both, "14:00", "14:02", "21:00", "", refusal::steps_at_one_hour},  // the second upload's
        {Mode::both, "14:00", "14:02", "14:04", "", 0},
        {Mode::upload, "14:00", "14:00", "14:04", "", 0},
        {Mode::upload, "14:00", "14:02", "14:00", "", refusal::steps_at_one_hour},
        {Mode::both, "", "14:15", "", "", refusal::steps_at_one_hour},  // both at midnight
        {Mode::both, "00:00", "14:15", "00:01", "", refusal::steps_at_one_hour},
        {Mode::upload, "", "", "14:30", "", 0},
        {Mode::cyclic, "", "14:00", "14:00", "00:30", 0},
        {Mode::cyclic, "", "14:15", "14:30", "00:00", refusal::interval_needed},
        {Mode::cyclic, "", "14:15", "14:30", "", refusal::interval_needed},
    };
    for (const auto& c : cases) {
        LinkPanel panel;
        panel.prepare();
        panel.options.fetched[XQVL::Fetched::entries] = true;
        panel.options.mode = c.mode;
        panel.options.upload = c.upload;
        panel.options.download = c.download;
        panel.options.import = c.import;
        // The panel comes with second hours already filled in. They go where a case has no first
        // hour, and stay elsewhere: the import at 21:00 collides with such a second upload.
        for (const auto& [first, second] : {std::pair {&XQVL::Options::upload, &XQVL::Options::second_upload},
                 {&XQVL::Options::download, &XQVL::Options::second_download},
                 {&XQVL::Options::import, &XQVL::Options::second_import}})
            if ((panel.options.*first).empty())
                (panel.options.*second).clear();
        panel.options.interval = c.interval;
        EXPECT_EQ(panel.refusal().code, c.expected) << c.upload << ' ' << c.download << ' ' << c.import;
    }
}

// At a client, and with the archive of another firm, the branch's files stay on the server.
TEST_F(Exchanging, leaves_files_that_are_for_another_archive)
{
    const std::filesystem::path waiting = scratch.folder / "server/sede/in/200_carscarico.txt";
    write_text(waiting, "a load\r");
    LinkSettings settings = dati_conf_qvlk();
    settings.set_digit(LinkSettings::fetched_files, '1');
    ASSERT_GE(keep_link_settings(settings), 0);
    // The settings are the same for each call of this test, so a refusal comes from the process
    // mode or the open archive alone.
    process_mode = ProcessMode::client;
    EXPECT_EQ(transfer_now(due::download, settings), refusal::exchange_not_here);
    process_mode = ProcessMode::server;

    // Ties the exchange to the archive open now. Once another path is open, the download is
    // refused and the file must still wait on the server for its rightful reader.
    ASSERT_GE(exchange_open_archive(), 0);
    const std::string ours = std::exchange(zrt_udp.company_file, scratch / "Altra.SOLV");
    EXPECT_EQ(transfer_now(due::download, settings), refusal::server_of_another_archive);
    EXPECT_FALSE(has_exchange_server());
    EXPECT_TRUE(std::filesystem::exists(waiting));
    zrt_udp.company_file = ours;
    EXPECT_EQ(transfer_now(due::download, settings), 0);
    EXPECT_FALSE(std::filesystem::exists(waiting));
}

// The exchange remembers path and identity of its archive. If the archive is opened elsewhere
// while a file still lies at the old path, it counts as a copy and doesn't exchange; once the old
// file is gone it counts as moved.
TEST_F(Exchanging, follows_an_archive_that_was_moved_but_no_copy_of_it)
{
    const std::string here = std::exchange(zrt_udp.company_file, scratch / "Altrove.SOLV");
    database::give_identity_to_open_archive();
    ASSERT_GE(exchange_open_archive(), 0);
    std::filesystem::copy_file(resource_file("seeds/emilia.SOLV"), exchanged_archive());
    zrt_udp.company_file = here;
    EXPECT_FALSE(exchanges_open_archive());
    std::filesystem::remove(exchanged_archive());
    EXPECT_TRUE(exchanges_open_archive());
    // The question itself has brought the remembered path up to date.
    EXPECT_EQ(exchanged_archive(), here);
}

TEST_F(Exchanging, reads_into_a_copy_only_what_lies_beside_it)
{
    // For a moment the original is the one in the program folder; the path held in `copy` is the
    // archive that works afterwards.
    const std::string copy = std::exchange(zrt_udp.company_file, program_folder() + "/Prova.SOLV");
    ASSERT_GE(exchange_open_archive(), 0);
    std::filesystem::copy_file(resource_file("seeds/emilia.SOLV"), exchanged_archive());
    std::string beside_original, beside_copy;
    // The incoming folder goes with the open archive, hence it is asked for once under each path.
    ASSERT_EQ(incoming_folder(beside_original), 0);
    zrt_udp.company_file = copy;
    ASSERT_EQ(incoming_folder(beside_copy), 0);

    static std::vector<FileSpec> folders;
    folders.clear();
    install_auto_import([](const FileSpec& folder) -> int {
        folders.push_back(folder);
        return 0;
    });
    EXPECT_EQ(transfer_now(due::import, dati_conf_qvlk()), 0);
    install_auto_import(nullptr);
    // Exactly one folder: files waiting beside the original stay for the original.
    EXPECT_EQ(folders, std::vector {beside_copy});
}

TEST_F(Exchanging, brings_company_records_back)
{
    ASSERT_EQ(dump_tbut_syst_cofix(), 0);
    const auto kept = zrt_udp.status;
    // Changes one figure after the dump, so that reading back has something to undo.
    ASSERT_GE(
        ZRTWrite_Systatus(company_status().set(SYST::last_barcode, company_status()[SYST::last_barcode] + 1)),
        0);
    // One dump of the three is cut short, and the status must come back nevertheless.
    std::filesystem::resize_file(program_folder() + "/tbut.dump", 100);
    EXPECT_GE(read_tbut_syst_cofix(), 0);
    EXPECT_TRUE(zrt_udp.status == kept);
    for (const char* name : {"tbut", "syst", "cofix"})
        std::filesystem::remove(program_folder() + "/" + name + ".dump");
    EXPECT_EQ(read_tbut_syst_cofix(), file_error::not_found);
}

}
