/*
 * Makes a new company archive while the system limits the length of files, to check that a failure
 * at any tried length leaves an empty folder and that success leaves a usable archive.
 * XDG_DATA_HOME points to a scratch folder during each test, so the user's own data stay
 * untouched.
 */
#include "norvo/shell/wizard.h"

#include "database/client.h"
#include "norvo/session/paths.h"
#include "norvo/shell/program.h"
#include "records/SYST.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <sys/resource.h>

namespace fs = std::filesystem;

// No file grows beyond this length.
static Result make_with_room(rlim_t room, Result (*make)(const norvo::WizardAnswers&) = norvo::make_archive)
{
    rlimit before {};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered; with the hard one kept, the old value can be set again.
    const rlimit narrow {room, before.rlim_max};
    // Unless the signal is ignored, writing beyond the limit ends the process instead of returning
    // an error.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &narrow);
    const Result made = make({});
    setrlimit(RLIMIT_FSIZE, &before);
    return made;
}

TEST(Wizard, leaves_nothing_behind_until_the_company_can_be_made_whole)
{
    const Scratch scratch;
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    int failures = 0;
    // The room grows by half, 4096, 6144, 9216 and so on, so that the making breaks off at
    // different points.
    for (rlim_t room = 4096; !make_with_room(room).ok(); room += room / 2) {
        ASSERT_TRUE(fs::is_empty(norvo::program_folder())) << room;
        ASSERT_LT(++failures, 30);
    }
    EXPECT_GT(failures, 3);

    const fs::path folder = fs::path(norvo::program_folder()) / "DATI-NORVO";
    const fs::path archive = folder / "DATI-NORVO.SOLV";
    EXPECT_EQ(fs::status(folder).permissions(), fs::perms::owner_all);
    EXPECT_EQ(fs::status(archive).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_FALSE(norvo::make_archive({}).ok()) << "the name is taken now";

    ASSERT_EQ(ZRTServerLoadCompanyEx(archive, 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    Record<SYST::Stored> status;
    ASSERT_GE(ZRTUpdate_Local_Systatus(status), 0);
    EXPECT_GT(status[SYST::vat_year], 2000);
    ZRTServerUnloadCompany(0, 0);
    unsetenv("XDG_DATA_HOME");
}

TEST(Wizard, leaves_a_colleague_in_the_office_when_his_own_archive_cannot_be_made)
{
    const Scratch scratch;
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    norvo::choose_office(true);
    // The limit of 4096 bytes is too small for an archive, so the choice of the office must
    // survive the failed attempt.
    EXPECT_FALSE(make_with_room(4096, norvo::do_wizard_actions).ok());
    EXPECT_TRUE(norvo::works_in_office());
    norvo::choose_office(false);
    unsetenv("XDG_DATA_HOME");
}
