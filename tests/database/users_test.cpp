/*
 * Checks how user records keep their passwords and what each user may do once passwords are on.
 * The fixture stores the administrator as record 1 and Anna as record 2, both without a password.
 * The tests then set passwords by writing the records and prove them by authenticating. Passwords
 * are switched on only after the administrator has authenticated, and a new session then has to
 * say who it is before it can read.
 */
#include "company.h"

#include "database/protocol.h"

class Users : public Company {
protected:
    static constexpr Code users = id("TBPU");

    Users()
    {
        EXPECT_EQ(ZRTPutRecordFromRecID(id("CMMN"), 1, RawRecord(70)), 1);
        EXPECT_EQ(ZRTPutRecordFromRecID(users, 0, user("*Amministratore")), 1);
        EXPECT_EQ(ZRTPutRecordFromRecID(users, 0, user("Anna")), 2);
    }

    static RawRecord user(std::string_view name)
    {
        RawRecord record(1620);
        put_text(record, 26, name, 40);
        put_text(record, 66, "", 16);
        return record;
    }

    static RawRecord stored(std::int32_t number)
    {
        RawRecord record(1620);
        EXPECT_EQ(ZRTGetRecordFromRecID(users, number, record), 0);
        return record;
    }

    static Result give_password(std::int32_t number, std::string_view password)
    {
        // Starts from the stored record so that nothing but the password changes.
        RawRecord record = stored(number);
        put_text(record, 66, password, 16);
        const auto flags = load_little<std::uint16_t>(record.data() + 10);
        // Bit 0x2000 marks a password that is already in its stored form. Without clearing it, the
        // new plain text would be taken for that form.
        store_little<std::uint16_t>(record.data() + 10, flags & ~0x2000);
        return ZRTPutRecordFromRecID(users, number, record);
    }

    static void log_in_again()
    {
        ignore(ZRTLogout(), "a new session");
        ASSERT_GT(ZRTInternalLogin(0), 0);
    }
};

TEST_F(Users, a_password_is_never_in_the_record_or_the_file)
{
    EXPECT_EQ(ZRTNeedsUserName(), passwords_off);
    ASSERT_EQ(give_password(2, "segretissima"), 2);
    const RawRecord record = stored(2);
    EXPECT_TRUE(load_little<std::uint16_t>(record.data() + 10) & 0x2000);
    // The stored form fills all 16 places. "segretissima" has 12 letters, so padding would show as
    // blanks or zeros and give away the length.
    EXPECT_EQ(text_at(record, 66, 16).find_first_of(std::string_view(" \0", 2)), std::string::npos);
    // The bit is still set here, so the password must not be converted a second time; the log-in
    // below proves it. That log-in also finds "Anna" under "anna".
    ASSERT_EQ(ZRTPutRecordFromRecID(users, 2, record), 2) << "a card saved as it was read";
    std::int32_t found = 0;
    EXPECT_EQ(ZRTAuthenticateUser("anna", "segretissima", &found), 0);
    EXPECT_EQ(found, 2);
    EXPECT_EQ(ZRTAuthenticateUser("Anna", "segreta", &found), database::code::wrong_password);
    // Whoever reads the stored form can't log in with it.
    EXPECT_EQ(ZRTAuthenticateUser("Anna", text_at(record, 66, 16), &found), database::code::wrong_password);
    // The file is read only after closing, when the engine has finished with it.
    close();
    std::vector<std::byte> file;
    ASSERT_EQ(read_file(path, file), 0);
    EXPECT_EQ(text_at(file, 0, file.size()).find("segretissima"), std::string::npos);
    open();
}

TEST_F(Users, with_passwords_on_the_engine_asks_who_is_there)
{
    EXPECT_EQ(ZRTSetTBPUMode(1), database::code::not_permitted) << "the administrator confirms it";
    ASSERT_EQ(ZRTAuthenticateUser("*Amministratore", "", nullptr), 0);
    ASSERT_EQ(give_password(1, "capo"), 1);
    ASSERT_EQ(give_password(2, "anna1"), 2);
    ASSERT_EQ(ZRTSetTBPUMode(1), 0);

    log_in_again();
    RawRecord record(1620);
    // Before anyone has authenticated the answer is login_refused; afterwards, a record that isn't
    // the user's own gives not_permitted.
    EXPECT_EQ(ZRTGetRecordFromRecID(users, 1, record), database::code::login_refused);
    EXPECT_NE(ZRTNeedsUserName(), passwords_off);
    ASSERT_EQ(ZRTAuthenticateUser("Anna", "anna1", nullptr), 0);
    EXPECT_EQ(ZRTClientSetUserID(1), database::code::not_permitted);
    EXPECT_EQ(ZRTClientSetUserID(2), 0);
    EXPECT_EQ(ZRTSetTBPUMode(0), database::code::not_permitted);
    EXPECT_EQ(ZRTGetRecordFromRecID(users, 1, record), database::code::not_permitted);
    EXPECT_EQ(ZRTPutRecordFromRecID(users, 1, user("*Amministratore")), database::code::not_permitted);
    // One's own record can be written as long as only the password changes: another value at
    // offset 1106 is refused, while the new password below is accepted.
    RawRecord own = stored(2);
    store_little<std::int16_t>(own.data() + 1106, 15);
    EXPECT_EQ(ZRTPutRecordFromRecID(users, 2, own), database::code::not_permitted)
        << "rights are not one's own to give";
    EXPECT_EQ(give_password(2, "anna2"), 2);
    EXPECT_EQ(ZRTAuthenticateUser("Anna", "anna2", nullptr), 0);
}
