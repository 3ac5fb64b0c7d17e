// Who is let in: only whom the database itself has confirmed, in this very attempt.
#include "database/sqlite.h"
#include "desk_fixture.h"
#include "norvo/session/field_text.h"
#include "norvo/shell/login.h"
#include "norvo/tables/users.h"
#include "records/TBPU.h"

#include <sqlite3.h>

namespace norvo {

// The company has three users, and zrt_udp.user is left holding record 2, Anna, whom the own cases
// below log in as. The administrator is confirmed before the TBPU mode is switched.
// XDG_CONFIG_HOME points into the scratch folder, so that the settings of whoever runs the test
// are not touched.
class LogIn : public Desk {
protected:
    LogIn()
    {
        EXPECT_GE(ZRTPutRecordFromRecID(id("CMMN"), 1, zrt_udp.common), 0);
        add_user("*Amministratore", "capo");
        add_user("Anna", "pera7");
        add_user("Bruno", "");
        EXPECT_GE(ZRTAuthenticateUser("*Amministratore", "capo", nullptr), 0);
        EXPECT_GE(ZRTSetTBPUMode(1), 0);
        EXPECT_GE(ZRTGetRecordFromRecID(id("TBPU"), 2, zrt_udp.user), 0);
        setenv("XDG_CONFIG_HOME", scratch.folder.c_str(), 1);
        setenv("USER", "ferri", 1);
    }
    ~LogIn() override { unsetenv("XDG_CONFIG_HOME"); }

    static void add_user(std::string_view name, std::string_view password)
    {
        std::array<std::byte, sizeof zrt_udp.user> user {};
        store_text(TBPU::PUUT.in(std::span<std::byte>(user)), name);
        store_new_password(user, password);
        EXPECT_GE(ZRTPutRecordFromRecID(id("TBPU"), 0, user), 0);
    }

    // One attempt, then Escape in case it was refused.
    bool is_let_in(LoginMode mode, const std::string& name, const std::string& password)
    {
        std::vector<Step> steps;
        // Only the company window is given a name: back tab goes from the password to the name,
        // whatever stands there is selected and deleted, and tab returns to the password.
        if (mode == LoginMode::company)
            for (const Step& step : {key(platform::Key::back_tab), type("A", platform::modifier::command),
                     key(platform::Key::backspace), type(name), key(platform::Key::tab)})
                steps.push_back(step);
        for (const Step& step : {type(password), key(platform::Key::enter), key(platform::Key::escape)})
            steps.push_back(step);
        bool in = false;
        // Posted, not called, because it returns only once its window is done, and play() has to
        // feed the keys meanwhile. The result is written through a reference, so it must outlive
        // play().
        platform::post([&] { in = get_user_and_or_passw(mode); });
        play(steps);
        return in;
    }
};

TEST_F(LogIn, only_a_confirmed_user_is_in)
{
    using enum LoginMode;
    // The name is found in another case, the password is not: anna with pera7 is in, Anna with
    // PERA7 is out. An empty password does for Bruno, who has none, but not for Anna.
    const struct {
        LoginMode mode;
        const char* name;
        const char* password;
        bool in;
    } cases[] = {
        {company, "Anna", "pera7", true},
        {company, "anna", "pera7", true},
        {company, "Anna", "PERA7", false},
        {company, "Anna", "", false},
        {company, "Anna", "capo", false},
        {company, "Bruno", "", true},
        {company, "Carla", "pera7", false},
        {company, "", "", false},
        {administrator, "", "capo", true},
        {administrator, "", "pera7", false},
        {own, "", "pera7", true},
        {own, "", "capo", false},
    };
    for (const auto& c : cases) {
        // Puts Anna back, whoever the last attempt left here: the own cases type no name and
        // depend on it.
        EXPECT_GE(ZRTGetRecordFromRecID(id("TBPU"), 2, zrt_udp.user), 0);
        EXPECT_EQ(is_let_in(c.mode, c.name, c.password), c.in)
            << static_cast<int>(c.mode) << ' ' << c.name << '/' << c.password;
    }
}

TEST_F(LogIn, an_archive_that_cannot_say_whether_it_has_passwords_asks_for_none)
{
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    {
        const database::Connection file = database::connect(scratch / "Prova.SOLV", SQLITE_OPEN_READWRITE);
        // In defensive mode SQLite refuses to write to sqlite_schema, even with writable_schema
        // on.
        sqlite3_db_config(file.get(), SQLITE_DBCONFIG_DEFENSIVE, 0, nullptr);
        // From here on setting starts at the root page of record, so reading the settings yields
        // the rows of another table.
        database::execute(file.get(),
            "PRAGMA writable_schema = ON; UPDATE sqlite_schema SET rootpage = "
            "(SELECT rootpage FROM sqlite_schema WHERE name = 'record') WHERE name = 'setting'");
    }
    ASSERT_EQ(ZRTServerLoadCompanyEx(scratch / "Prova.SOLV", 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    // Starts as true, so that only an answer from the call can make it false.
    bool in = true;
    platform::post([&] { in = get_user_and_or_passw(LoginMode::company); });
    play({[] { EXPECT_NE(screen().find("danneggiato"), std::string::npos) << screen(); },
        key(platform::Key::enter)});
    EXPECT_FALSE(in);
}

}
