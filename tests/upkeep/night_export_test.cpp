/*
 * Runs the nightly export in a scratch folder and judges it by the log it writes and by whether a
 * file tables.map turns up. The fixture closes the company that its base class opened, turns the
 * nightly option on and writes a settings file. A test then lays a backup where the export looks
 * for one, with back_up(), and calls night(), which hands over the callbacks, runs the export and
 * returns the log. The last tests also feed odd lines straight to read_night_settings(). The
 * option and the two environment variables belong to the whole process, so the destructor takes
 * them back.
 */
#include "norvo/upkeep/night/night_export.h"

#include "database/engine.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/shell/company.h"
#include "norvo/shell/settings.h"
#include "norvo/upkeep/backup_file.h"
#include "tests/norvo/card_fixture.h"

#include <fstream>

namespace norvo {
namespace {

// The program stands open with no company. Its settings lie in the test's folder.
class NightExport : public Cards {
protected:
    // Both variables are set before program_folder() is asked for the first time here, so that a
    // path which follows them ends up in the scratch folder.
    NightExport()
        : Cards("emilia")
    {
        install_clock(nullptr);  // a copy is today's by the date of its file
        close_registry();
        ignore(ZRTLogout(), "the program opens archives by itself");
        ZRTServerUnloadCompany(0, 0);
        ::setenv("XDG_DATA_HOME", (scratch.folder / "data").c_str(), 1);
        ::setenv("XDG_CONFIG_HOME", (scratch.folder / "config").c_str(), 1);
        std::filesystem::create_directories(program_folder());
        turn(program_option::nightly_books, true);
        write_settings("Prova");
    }
    ~NightExport() override
    {
        turn(program_option::nightly_books, false);
        ::unsetenv("XDG_DATA_HOME");
        ::unsetenv("XDG_CONFIG_HOME");
    }

    void write_settings(const std::string& archive) const
    {
        std::ofstream(program_folder() + "/vam_prefs.txt")
            << archive << '\n'
            << scratch.folder.string() << "\r\nfile://" << scratch.folder.string() << "\r0230\n";
    }

    std::string copy() const
    {
        // The name holds the day of the week alone, so a copy that is a week old bears the same
        // name as today's. Only the date of the file tells them apart, which is what the case with
        // yesterday's copy relies on.
        return scratch.folder / ("Prova_" + std::to_string(Kt2DayOfWeek(today())) + backup_ending);
    }
    void back_up(const std::string& name = "Prova.SOLV") const
    {
        // The name goes into the backup and needn't be that of the file it was made from. Tests
        // use this to see which copy was taken, or to plant a bad name.
        EXPECT_EQ(write_backup(scratch / "Prova.SOLV", copy(), name, 0), 0);
    }

    // What the log says of the night.
    std::string night(bool closes = true)
    {
        // Static, because a lambda without captures can read it and because it outlives this call,
        // as the registered callback does.
        static bool closed;
        closed = closes;
        watch_for_night({[] { return closed; }, last_archive, work_in_archive});
        batch_export_dumal();
        // The log may lie at any depth. It is deleted once read, or the next night of the same
        // test could return this one. An empty string means that there was no log, and then each
        // search for a message fails.
        for (const auto& file : std::filesystem::recursive_directory_iterator(scratch.folder))
            if (file.path().filename().string().starts_with("dumal-export-")) {
                const std::string log = contents_of(file.path());
                std::filesystem::remove(file);
                return log;
            }
        return {};
    }

    bool has_exported() const
    {
        for (const auto& file : std::filesystem::recursive_directory_iterator(scratch.folder))
            if (file.path().filename() == "tables.map")
                return true;
        return false;
    }
};

}

TEST_F(NightExport, exports_todays_copy)
{
    back_up();
    const std::string log = night();
    EXPECT_NE(log.find("INFO: fine esportazione per Dumal\r\n"), log.npos) << log;
    EXPECT_NE(log.find("orario export = 0230"), log.npos) << log;
    EXPECT_TRUE(has_exported());
    EXPECT_TRUE(std::filesystem::exists(scratch / "Dumal-Prova.SOLV"));
    // The export opens the copy by itself; afterwards no company may be open and no archive
    // remembered as the last one.
    EXPECT_FALSE(company_is_open());
    EXPECT_TRUE(last_archive().empty());
}

TEST_F(NightExport, stops_and_says_why)
{
    // The order counts, since the cases share one folder. The first needs that no copy has been
    // made yet, and the last spoils the settings for whatever would follow. Those between write
    // the copy anew.
    const struct {
        const char* what;
        std::function<void()> prepare;
        bool closes;
        const char* said;
    } cases[] = {
        {"no copy", [] {}, true, "ERRORE: backup file non trovato"},
        {"a colleague at work", [&] { back_up(); }, false, "Impossibile chiudere l'archivio"},
        {"yesterday's copy",
            [&] {
                back_up();
                // Twenty-five hours reach back past midnight at any time of day, even on the day
                // that lasts an hour longer.
                std::filesystem::last_write_time(
                    copy(), std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
            },
            true, "ERRORE: backup con data non aggiornata"},
        {"a cut one",
            [&] {
                back_up();
                std::filesystem::resize_file(copy(), std::filesystem::file_size(copy()) / 2);
            },
            true, "ERRORE: restore file result = -4"},
        {"one of an earlier version",
            [&] {
                const std::string archive = scratch / "Prova.SOLV";
                // This changes the source archive itself, and closes it before the backup is made.
                // The copy then restores well and fails only when it is opened. A failed ASSERT
                // here leaves the lambda, not the test.
                ASSERT_EQ(ZRTServerLoadCompanyEx(archive, 0, 0, 0), 0);
                ASSERT_GT(ZRTInternalLogin(0), 0);
                auto common = record_by_id<CMMN::Stored>(1);
                EXPECT_TRUE((common.set(CMMN::x71_done, false), store_record(common)).ok());
                ignore(ZRTLogout(), "closing");
                ZRTServerUnloadCompany(0, 0);
                back_up();
            },
            true, "ERRORE: apertura archivio"},
        {"a folder that can't be read", [&] { write_settings(std::string(300, 'x')); }, true,
            "ERRORE: backup file non trovato"},
    };
    for (const auto& one : cases) {
        one.prepare();
        const std::string log = night(one.closes);
        EXPECT_NE(log.find(one.said), log.npos) << one.what << '\n' << log;
        EXPECT_FALSE(has_exported()) << one.what;
    }
}

TEST_F(NightExport, without_settings_takes_no_namesakes_copy)
{
    const std::string archive = scratch / "Prova.SOLV";
    ASSERT_EQ(ZRTServerLoadCompanyEx(archive, 0, 0, 0), 0);
    // The identity has to be given while the archive is open; it is read from the file after
    // unloading. Zero would mean that it has none, and the two folders below couldn't be told
    // apart by it.
    database::give_identity_to_open_archive();
    ZRTServerUnloadCompany(0, 0);
    const std::int64_t ours = database::identity_of_archive(archive);
    ASSERT_NE(ours, 0);
    std::filesystem::remove(program_folder() + "/vam_prefs.txt");
    put_ctring_from_prefs(kept_text::last_archive, archive);
    put_ctring_from_prefs(id("path"), scratch.folder.string());  // where archives lie, not their copies
    // Both folders are for an archive called Prova and hold a file of the same name; only the
    // identity differs. The export names its result after the name inside the copy, so
    // Dumal-Nostra proves that the right folder was used.
    for (const auto& [identity, name] : {std::pair(ours + 2, "Altra.SOLV"), std::pair(ours, "Nostra.SOLV")}) {
        const FileSpec folder = backup_folder(program_folder(), "Prova", identity);
        std::filesystem::create_directory(folder);
        const std::string file = std::filesystem::path(copy()).filename();
        EXPECT_EQ(write_backup(archive, folder + '/' + file, name, identity), 0);
    }
    const std::string log = night();
    EXPECT_NE(log.find("INFO: fine esportazione per Dumal\r\n"), log.npos) << log;
    EXPECT_TRUE(std::filesystem::exists(program_folder() + "/Dumal-Nostra.SOLV"));
    EXPECT_FALSE(std::filesystem::exists(program_folder() + "/Dumal-Altra.SOLV"));
}

TEST_F(NightExport, names_never_lead_out_of_their_folder)
{
    // A name that would climb out of the folder is replaced by the one from the settings, hence
    // Dumal-Prova.SOLV.
    back_up("../..");
    EXPECT_NE(night().find("fine esportazione"), std::string::npos);
    EXPECT_TRUE(std::filesystem::exists(scratch / "Dumal-Prova.SOLV"));
    // Only the last part of a path is kept: "../../etc/Prova" gives "Prova". Where no usable name
    // remains, the settings count as not given at all.
    for (const auto& [line, archive] :
        {std::pair("../../etc/Prova", "Prova"), std::pair("..", ""), std::pair(".", ""), std::pair("", "")}) {
        write_settings(line);
        const NightSettings read = read_night_settings(program_folder() + "/vam_prefs.txt");
        EXPECT_EQ(read.archive, archive) << line;
        EXPECT_EQ(read.are_given, *archive != 0) << line;
    }
}

TEST_F(NightExport, has_settings_of_four_lines)
{
    const std::string file = scratch / "prefs.txt";
    // The stream is a temporary, so the text is on disk before it is read back.
    const auto read = [&](const std::string& text) {
        std::ofstream(file, std::ios::binary) << text;
        return read_night_settings(file);
    };
    // Three lines are too few. Below, a time that is too short gives way to 0100, a longer one is
    // cut after four digits, 23155 to 2315, and the folder gets a closing slash.
    EXPECT_FALSE(read("Prova\r/a\r/b").are_given);
    EXPECT_EQ(read("Prova\n/a\n/b\n9").time, "0100");
    EXPECT_EQ(read("Prova\r\n/a\r\n/b\r\n23155").time, "2315");
    EXPECT_EQ(read("Prova\r\n/a\r\n/b\r\n2315").copies, "/a/");
}

}
