// The program while the database works, and when its server has something to say.
#include "database/network/traffic.h"
#include "database/protocol.h"
#include "database/records.h"
#include "database/transaction.h"
#include "desk_fixture.h"
#include "kt4/windows/program_record.h"
#include "layouts/LINO.h"
#include "norvo/cards/makers.h"
#include "norvo/cards/opening.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/connection.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/waiting.h"
#include "norvo/session/waiting_menus.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/database_side.h"
#include "norvo/shell/menus.h"
#include "records/TBUT.h"
#include "records/TBZO.h"
#include "tests/database/cable.h"
#include "tests/prints/printed.h"

namespace norvo {

// Common ground for the tests of waiting: a_while is the step of the clock after which a waiting
// window shows itself and keys are heard.
class Waiting : public Desk {
protected:
    static constexpr int a_while = 60;

    static bool sees_in_front(std::string_view text)
    {
        // Without a window in front the answer is false and the screen isn't read.
        return platform::front_window() && screen().find(text) != std::string::npos;
    }
};

TEST_F(Waiting, long_work_shows_itself_and_can_be_stopped)
{
    Open_Please_Wait("Copia in corso", 100, Waits::can_be_stopped);
    // The clock has stood still since the opening, so this step of the work is too early for a
    // window.
    Adjust_Please_Wait(1);
    EXPECT_FALSE(platform::front_window()) << "short work passes without a window";
    platform::advance_clock(a_while);
    Adjust_Please_Wait(2);
    EXPECT_TRUE(sees_in_front("Copia in corso")) << screen();
    SetMsg_Please_Wait("Quasi finito");
    platform::play_key(platform::Key::enter, "", 0);
    platform::advance_clock(a_while);
    Adjust_Please_Wait(99);
    EXPECT_TRUE(sees_in_front("Quasi finito")) << screen();
    EXPECT_FALSE(Get_Please_Wait_Status()) << "Return was meant for the window before";
    // Escape is only noticed at the next Adjust_Please_Wait after some time has passed, and it
    // merely sets the status. The work itself has to ask for that status and stop.
    platform::play_key(platform::Key::escape, "", 0);
    platform::advance_clock(a_while);
    Adjust_Please_Wait(100);
    EXPECT_TRUE(Get_Please_Wait_Status());
    Close_Please_Wait();
    EXPECT_FALSE(platform::front_window());

    // Opened without Waits::can_be_stopped, so the same Escape leaves the status false.
    Open_Please_Wait("Aggiornamento", 10);
    platform::advance_clock(a_while);
    Adjust_Please_Wait(1);
    platform::play_key(platform::Key::escape, "", 0);
    platform::advance_clock(a_while);
    Adjust_Please_Wait(2);
    EXPECT_FALSE(Get_Please_Wait_Status()) << "this work has to be finished";
    Close_Please_Wait();
}

TEST_F(Waiting, what_has_come_is_read_until_somebody_stops_it)
{
    // Static, so that the installed function can use it without a capture; a static keeps its
    // value, hence the reset.
    static int turns;
    turns = 0;
    zrt_udp.company_file = scratch / "Prova.SOLV";
    zrt_udp.archive_name = "Prova";
    std::string folder;
    ASSERT_EQ(incoming_folder(folder), 0);
    install_auto_import([](const FileSpec&) -> int {
        platform::advance_clock(a_while);
        if (++turns == 3) {
            EXPECT_TRUE(sees_in_front("Eseguo l'operazione...")) << screen();
            platform::play_key(platform::Key::escape, "", 0);
        }
        // A number above 0 says that something was read and brings another turn, 0 would end the
        // transfer. The bound of 100 ends the test even if Escape is not heard.
        return turns < 100 ? turns : 0;
    });
    EXPECT_EQ(transfer_now(due::import, dati_conf_qvlk()), stopped_by_caller);
    EXPECT_LT(turns, 100);
    EXPECT_FALSE(platform::front_window());
    // The installed function would otherwise stay in place for the tests that follow.
    install_auto_import(nullptr);
}

static int usable_lines(const std::vector<platform::MenuItem>& items)
{
    int usable = 0;
    // Goes down through all levels. The lines of a submenu count by their own state, even where
    // the line that holds them is disabled.
    for (const platform::MenuItem& item : items)
        usable += (item.command && item.enabled ? 1 : 0) + usable_lines(item.items);
    return usable;
}

TEST_F(Waiting, menus_work_again_after_work_that_ends_without_a_word)
{
    Prog_SetUpMenus();
    MenuFase(MenuPhase::no_company);
    install_menus_behind(adapt_menus_to_front_window);
    const int usable = usable_lines(platform::menus());
    {
        // The block ends without any closing call: the end of the progress object's life has to
        // take the window away, or the menus would stay as they were behind it.
        const CopyProgress progress = shown_progress(id("EXPD"));
        progress(1, 100);
        platform::advance_clock(a_while);
        progress(2, 100);
        EXPECT_TRUE(platform::front_window());
        // While the window is in front, some commands are out of reach; the count taken before
        // serves as the measure for their return.
        EXPECT_LT(usable_lines(platform::menus()), usable);
    }
    adapt_menus_to_front_window();
    EXPECT_EQ(usable_lines(platform::menus()), usable);
}

TEST_F(Waiting, a_message_of_another_user_is_shown_once)
{
    // Pretends that a key was pressed just now. Messages are held back from somebody who is
    // typing, and come once the clock has moved on.
    AppPars.lastKeyTicks = platform::ticks();
    // The log-in below makes a second session the current one, which then sends the message. The
    // test returns to its own session to receive it.
    const std::int32_t own = database::client_session();
    ASSERT_GT(ZRTInternalLogin(0), 0);
    // The text ends in a percent sign and a letter, which must reach the screen as they are and
    // not be taken for a format.
    EXPECT_EQ(ZRTSendMessage(-1, "Chiudo tra cinque minuti, 100%s"), 1);
    database::use_client_session(own);
    set_company_open(true);
    serve_database();
    EXPECT_FALSE(platform::front_window()) << "somebody has just typed";
    platform::advance_clock(a_while);
    // Posted, because the message waits for an answer within serve_database; the played steps read
    // it and press Return.
    platform::post(serve_database);
    play({[] { EXPECT_TRUE(sees_in_front("Chiudo tra cinque minuti, 100%s")) << screen(); },
        key(platform::Key::enter)});
    platform::advance_clock(100 * a_while);
    serve_database();
    EXPECT_FALSE(platform::front_window());
    set_company_open(false);
}

TEST_F(Waiting, who_lost_the_answer_to_a_save_hears_its_fate_when_the_connection_is_back)
{
    const std::int32_t own = database::client_session();
    const Served served;
    // The cable lies between the client and the server, so that the test can lose answers or cut
    // the connection while the server goes on.
    Cable cable(served.server);
    ZRTSetServer(&cable.end);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    set_company_open(true);
    AppPars.lastKeyTicks = platform::ticks();
    serve_database();  // the last answer before the break is no news of the save
    Record<TBZO::Stored> zone;
    Transaction saving;
    ASSERT_GT(ZRTPutRecordFromRecID(TBZO::code, 0, zone.set(TBZO::ZOCD, "ZZ").bytes()), 0);
    // The record has been written and answered already, so the next answer, the one to the commit,
    // is lost. The server has stored the zone, but the client can't know.
    cable.loses_answer_after(0);
    const Result lost = saving.commit();
    // The alert tells the person that the fate is unknown. Only after this is there news to bring
    // when the connection returns.
    platform::post([&] { GenericAlert("Il lavoro si è fermato. " + failure_in_words(lost), 0, id("cont")); });
    play({[] { EXPECT_TRUE(sees_in_front("non so se è arrivato")) << screen(); }, key(platform::Key::enter)});
    platform::advance_clock(a_while);
    serve_database();
    EXPECT_FALSE(platform::front_window()) << "the connection is still away";
    cable.mend();
    // Waits until the client has asked the mended server what became of the write. The news is
    // checked only after that.
    ASSERT_TRUE(comes_true([] {
        return database::fate_of_write(database::last_lost_write()) == database::code::stored_already;
    }));
    platform::advance_clock(100 * a_while);
    platform::post(serve_database);
    play({[] { EXPECT_TRUE(sees_in_front("era arrivato al server")) << screen(); },
        key(platform::Key::enter)});
    platform::advance_clock(100 * a_while);
    serve_database();
    EXPECT_FALSE(platform::front_window()) << "once";
    // The log-out needs the server, so it comes before the client is taken off it; last, the
    // session from before the test is made current again.
    set_company_open(false);
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
    database::use_client_session(own);
}

TEST_F(Waiting, a_save_of_which_nobody_knows_after_a_restart_is_repeated_only_if_the_person_says_so)
{
    // A local struct can't use the automatic variables of the function around it, so the cable is
    // reached through a static pointer.
    static Cable* cut_by_save = nullptr;
    struct Zone : CardLogic {
        Result writing() override
        {
            // Called within the save and before its commit, so that what was asked earlier still
            // gets its answers.
            cut_by_save->loses_answer_after(0);  // that to the commit
            return 0;
        }
    };
    // Makes this Zone the logic of the cards of TBZO; it has to be installed before the card is
    // opened.
    const ArchiveMaker zones[] = {{TBZO::code, [] { return std::unique_ptr<CardLogic>(new Zone); }, nullptr}};
    install_archives(zones);
    const Served served;
    Cable cable(served.server);
    cut_by_save = &cable;
    ZRTSetServer(&cable.end);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    OpenCard card(archive(TBZO::code));
    card.start_new();
    card.logic->set(TBZO::ZOCD, "ZZ");
    card.logic->set(TBZO::ZODE, "Oltremare");
    EXPECT_EQ(card.save(), database::code::answer_lost);

    // Closing and opening the archive stands for a restart of the server, after which it can no
    // longer tell what became of the earlier write. So the person has to decide.
    database::close_archive();
    ASSERT_EQ(database::open_archive(scratch / "Prova.SOLV"), 0);
    cable.mend();
    ASSERT_TRUE(comes_true([] { return database::begin_anew([] { return Result(); }).ok(); }));
    std::int32_t answer = 0;
    platform::post([&] { answer = card.check(); });
    // Escape refuses the repetition: the check answers cancelled, and the question stays open for
    // the next check.
    play({[] { EXPECT_TRUE(sees_in_front("non so se il salvataggio")) << screen(); },
        key(platform::Key::escape)});
    EXPECT_EQ(answer, database::code::cancelled);
    platform::post([&] { answer = card.check(); });
    // The repetition meets the zone that the first save did store, so it ends as a key already
    // present and no second zone arises.
    play({press("Salva di nuovo")});
    EXPECT_EQ(answer, database::code::table_key_present) << "it was stored";
    // No keys are played here, so the answer has to come without a question.
    EXPECT_EQ(card.check(), database::code::table_key_present) << "he isn't asked twice";
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
}

TEST_F(Waiting, a_field_that_the_server_could_not_judge_is_judged_again_when_it_is_back)
{
    static Cable* cut_while_typing = nullptr;
    const std::int32_t own = database::client_session();
    const Served served;
    Cable cable(served.server);
    cut_while_typing = &cable;
    ZRTSetServer(&cable.end);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    // Stands for the way back to the server: it mends the cable and waits until a status is
    // answered. Only if both succeed may the work go on.
    install_return_to_server(
        [](bool) { return cut_while_typing->mend() && comes_true([] { return read_status().ok(); }); });
    ASSERT_TRUE(open_and_stack_arch(archive(TBZO::code)));
    // The cable is cut after the code is typed and before Tab leaves the field, so the judgement
    // of the field is the request that fails. It has to be repeated after the return, without a
    // message.
    play({type("N", platform::modifier::command), type("ZZ"), [&] { cable.cut(); }, key(platform::Key::tab),
        [] { EXPECT_FALSE(sees_in_front("interrotto")) << screen(); }});
    // Mending answers whether there was something to mend; false shows that the installed function
    // has done it already.
    EXPECT_FALSE(cable.mend()) << "the field has asked the server";
    install_return_to_server(nullptr);
    close_windows();
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
    database::use_client_session(own);
}

TEST_F(Waiting, a_print_or_file_that_misses_a_record_because_the_server_is_gone_is_not_whole)
{
    const Served served;
    Cable cable(served.server);
    ZRTSetServer(&cable.end);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    const Printed printed;
    Report report(layouts::LINO::layout);
    report.print(report.band(layouts::LINO::RONO).set(layouts::LINO::words, "Zona"));
    OutFile file(::testing::TempDir() + "half.txt");
    // Cut when the report and the file have been begun, so that both hold something which must not
    // pass for the whole.
    cable.cut();
    // The search looks as if there were no such record. The loss has to be remembered elsewhere,
    // so that the commit of the file and the end of the report can still refuse.
    EXPECT_FALSE(find_record(TBZO::by_code("ZZ")));
    EXPECT_EQ(file.commit(), database::code::connection_lost);
    EXPECT_FALSE(std::filesystem::exists(file.path()));
    EXPECT_FALSE(report.finish());
    ASSERT_FALSE(printed.desk.said.empty());
    const std::string& said = printed.desk.said.back();
    EXPECT_NE(said.find("Il collegamento con il server è interrotto"), said.npos) << said;
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
}

// Opens the emilia data with a short interval between two requests for the status, and with the
// company open; the destructor closes it again for the next test.
class WaitingAtWork : public Desk {
protected:
    WaitingAtWork()
        : Desk("emilia")
    {
        configure(configuration::status_seconds, 4);
        set_company_open(true);
    }
    ~WaitingAtWork() override { set_company_open(false); }

    static void rename_company(const char* name)
    {
        Record<TBUT::Stored> company;
        ASSERT_GE(ZRTGetRecordFromRecID(TBUT::code, 1, company), 0);
        // The whole record is read before and written back with only the name changed, so its
        // other fields stay as they were.
        ASSERT_GE(ZRTPutRecordFromRecID(TBUT::code, 1, company.set(TBUT::UTDE, name)), 0);
    }
    static void next_status()
    {
        // Moves the clock far beyond the configured interval, so that this one call asks for the
        // status.
        platform::advance_clock(100 * 60);
        serve_database();
    }
};

TEST_F(WaitingAtWork, settings_of_a_colleague_are_there_with_the_status_that_tells_of_them)
{
    rename_company("Emilia Due");
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    EXPECT_FALSE(settings_are_old()) << "they have just been read";
    rename_company("Emilia Nuova");
    // One step does both: the status tells that the settings have changed, and they are read again
    // before serve_database returns.
    next_status();
    EXPECT_EQ(company_record()[TBUT::UTDE], "Emilia Nuova");
    EXPECT_FALSE(settings_are_old());
}

TEST_F(WaitingAtWork, a_server_that_refuses_the_status_is_left_alone_for_a_while)
{
    const std::int32_t own = database::client_session();
    const Served served;
    ZRTSetServer(&served.server);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    rename_company("Emilia Nuova");
    ASSERT_TRUE(read_status().ok());
    // Old settings are a standing reason to ask the server. Without them the silence tested below
    // would prove little.
    ASSERT_TRUE(settings_are_old());
    database::close_archive();
    ASSERT_EQ(database::open_archive(scratch / "Prova.SOLV"), 0);
    ASSERT_TRUE(comes_true([] { return read_status() == database::code::session_ended; }));
    // The loss counts as told and the log-in as declined, so that serve_database opens no window
    // and only its requests remain to be counted.
    note_loss_as_told(database::code::session_ended);
    note_log_in_declined();
    next_status();
    const std::int64_t refused = database::load().unanswered;
    // The clock hasn't moved since the refusal, so no request may go out, although the settings
    // are still old.
    serve_database();
    EXPECT_EQ(database::load().unanswered, refused);
    next_status();
    EXPECT_GT(database::load().unanswered, refused);
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
    database::use_client_session(own);
}

TEST_F(Waiting, the_database_learns_where_the_program_was_installed)
{
    constexpr std::int32_t resources_folder = 25;
    FileSpec folder;
    // The answer is written through the address passed as a number, so the variable has to be a
    // FileSpec that outlives the call.
    EXPECT_EQ(veltozrtcallback(resources_folder, 0, reinterpret_cast<std::intptr_t>(&folder), 0, 0), 0);
    // The file name is appended without a separator, so the folder has to end in one.
    EXPECT_TRUE(std::filesystem::exists(std::string(folder) + "norvo.res")) << std::string(folder);
    // With 0 for the address there is nowhere to write, and the call still answers 0.
    EXPECT_EQ(veltozrtcallback(resources_folder, 0, 0, 0, 0), 0);
}

// The request comes in the middle of a call: until that has returned, everything stays as it is.
TEST_F(Waiting, a_company_that_the_server_closes_is_left_between_two_steps)
{
    constexpr std::int32_t company_closed = 21;
    set_company_open(true);
    ASSERT_TRUE(open_and_stack_arch(archive(id("TBZO"))));
    EXPECT_EQ(veltozrtcallback(company_closed, 0, 0, 0, 0), 0);
    EXPECT_TRUE(company_is_open());
    EXPECT_TRUE(sees_in_front("Zone"));
    // The next turn carries out what the callback has only noted: it tells the person, then closes
    // the window and the company.
    platform::post(serve_database);
    play({[] { EXPECT_TRUE(sees_in_front("chiuso")) << screen(); }, key(platform::Key::enter)});
    EXPECT_FALSE(company_is_open());
    EXPECT_FALSE(platform::front_window());
}

}
