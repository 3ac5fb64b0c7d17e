/*
 * Checks how user cards keep names, passwords, the permitted company and rights, and how the
 * window of rights treats its chosen row. The card tests type into a sheet, save it, and then look
 * at the result from outside: by logging in, by reading the stored options or by asking for a
 * permission. Rights travel from one user's record to another through the choice in COPY, and the
 * database refuses a second name that differs only in case. The window is tested by playing events
 * while it waits for them.
 */
#include "common/errors.h"
#include "common/upkeep.h"
#include "desk_fixture.h"
#include "norvo/tables/user_rights.h"
#include "norvo/tables/users.h"
#include "records/TBPU.h"
#include "records/TBUT.h"
#include "rules/user_operations.h"

namespace norvo {

using namespace TBPU;
using namespace TBPU::FM01;

class UserCards : public Cards {
protected:
    UserCards()
    {
        // Answers the question for a password without a person, so that the command in a card can
        // set one during a test.
        install_password_question([]() -> std::optional<std::string> { return "pera7"; });
        EXPECT_GE(ZRTPutRecordFromRecID(id("CMMN"), 1, zrt_udp.common), 0);
    }

    static std::int32_t log_in(std::string_view name, std::string_view password)
    {
        std::int32_t user = 0;
        // A failed log-in becomes 0, which can't be mistaken for a saved user, whose number is
        // above 0.
        return ZRTAuthenticateUser(name, password, &user) < 0 ? 0 : user;
    }
};

TEST_F(UserCards, a_user_keeps_password_and_company_when_his_name_changes)
{
    constexpr int new_password = 2;
    // Record number 0 asks for a new record, and the answer is the number it was given.
    ASSERT_EQ(ZRTPutRecordFromRecID(TBUT::code, 0, Record<TBUT::Stored>().set(TBUT::UTCO, "1")), 1);
    Sheet sheet(archive(id("TBPU")));
    sheet.card.start_new();
    EXPECT_EQ(sheet.card.check(), -2019) << "nobody is without a name";
    EXPECT_EQ(sheet.type(PUUT, "Anna"), 0);
    EXPECT_EQ(sheet.choose(AZIE, 7), -2015) << "he could enter no company at all";
    EXPECT_EQ(sheet.choose(AZIE, 2), 0) << "the first company comes after all of them";
    // The command puts the question that the fixture answers with pera7; the log-in below proves
    // that this password was stored.
    sheet.fields().command(id("xbut"), new_password);
    EXPECT_EQ(sheet.card.check(), 0);
    const std::int32_t anna = sheet.card.save();
    ASSERT_GT(anna, 0);
    EXPECT_EQ(log_in("Anna", "pera7"), anna);

    ASSERT_EQ(sheet.card.show(anna), 0);
    EXPECT_EQ(sheet.number(AZIE), 2);
    EXPECT_EQ(sheet.text(PUKW), "********") << "one sees that he has a password, not which";
    ASSERT_GE(sheet.card.edit(), 0);
    // Only the name is typed anew. The password field shows asterisks, and these must not be saved
    // in place of the password.
    EXPECT_EQ(sheet.type(PUUT, "Annamaria"), 0);
    ASSERT_GT(sheet.card.save(), 0);
    EXPECT_EQ(log_in("Annamaria", "pera7"), anna);
    const auto options = read_field_options(anna);
    ASSERT_EQ(options.size(), 1u);
    EXPECT_EQ(options[0].field, id("AZIE"));
    // The card shows entry 2 of its list, while the stored option is 1: the first company, counted
    // without the entry for all of them.
    EXPECT_EQ(options[0].option, 1);

    sheet.card.start_new();
    EXPECT_EQ(sheet.type(PUUT, "annamaria"), database::code::key_present)
        << "the log-in finds only one of them";
}

TEST_F(UserCards, rights_are_stored_and_copied_from_another_user)
{
    std::array<std::byte, sizeof zrt_udp.user> first {};
    std::ranges::copy(std::as_bytes(std::span("Carlo", 5)), first.begin() + TBPU::PUUT.offset);
    UserRights looks = all_rights();
    // Carlo may open DBCF and nothing else, so that a copy of his rights is easily told from full
    // rights.
    for (Operation& operation : looks.operations)
        operation.rights = operation.code == id("DBCF") ? right::open : 0;
    write_operations(looks, first);
    const Result carlo = ZRTPutRecordFromRecID(id("TBPU"), 0, first);
    ASSERT_GT(carlo, 0);

    Sheet sheet(archive(id("TBPU")));
    sheet.card.start_new();
    EXPECT_EQ(sheet.type(PUUT, "Anna"), 0);
    // Entries count from 1, so the size of the list is the number of its last entry, which is
    // Carlo's.
    EXPECT_EQ(sheet.choose(COPY, static_cast<int>(common_list(id("lute")).size())), 0);
    const std::int32_t anna = sheet.card.save();
    ASSERT_GT(anna, 0);
    // The permissions are asked of the user held in zrt_udp.user, so Anna's record has to be
    // loaded there first.
    ASSERT_GE(ZRTGetRecordFromRecID(id("TBPU"), anna, zrt_udp.user), 0);
    EXPECT_EQ(get_permission(id("DBCF"), right::any), right::open);
    EXPECT_EQ(get_permission(id("TBZO"), right::any), 0);

    // Whether the last entry is now Anna or Carlo, it brings rights that only open DBCF. The first
    // user must not end up with these.
    sheet.edit(1);
    EXPECT_EQ(sheet.choose(COPY, static_cast<int>(common_list(id("lute")).size())), 0);
    EXPECT_EQ(sheet.card.check(), refusal::first_user_shut_out) << "nobody could change any rights again";

    sheet.card.start_new();
    // She is deleted after the card was started, so the choice has to be held against the table as
    // it is now.
    ASSERT_EQ(ZRTDeleteRecordFromRecID(id("TBPU"), anna), 0);
    EXPECT_EQ(sheet.choose(COPY, 3), refusal::not_in_table) << "a colleague has deleted her meanwhile";
}

TEST_F(UserCards, a_command_that_an_earlier_version_permitted_is_shown_so)
{
    Record<TBPU::Stored> user;
    const rules::ListedOperation stored[] {{id("PRIV"), 1}, {id("SWPU"), 0}, {id("DBCF"), 1}};
    rules::list_operations(user, stored);
    UserRights rights = all_rights();
    read_operations(user.bytes(), rights);
    const auto of
        = [&](Code code) { return std::ranges::find(rights.operations, code, &Operation::code)->rights; };
    // The same stored 1 is read by the kind of operation: for a plain command it becomes
    // right::any, for an archive only right::create.
    EXPECT_EQ(of(id("PRIV")), right::any);
    EXPECT_EQ(of(id("SWPU")), 0);
    EXPECT_EQ(of(id("DBCF")), right::create) << "an archive has four of them";
}

class RightsWindow : public Desk { };

TEST_F(RightsWindow, stays_open_when_a_click_with_shift_leaves_no_row_chosen)
{
    UserRights rights = all_rights();
    const auto chosen_row = [] {
        const auto& shown = platform::front_window()->shown();
        const auto row = std::ranges::find_if(shown, [](const platform::Shown& thing) {
            return thing.kind == platform::Shown::Kind::row && thing.pressed;
        });
        // An empty place stands for no chosen row; the step after the click relies on this.
        return row == shown.end() ? Rect {} : row->place;
    };
    const auto click_with_shift = [&] {
        const Rect row = chosen_row();
        ASSERT_FALSE(row.empty()) << screen();
        const platform::Event click {.kind = platform::EventKind::mouse_down,
            .modifiers = platform::modifier::shift,
            .at = {row.left + 10, row.top + 10},
            .clicks = 1};
        // The click goes straight to the window's procedure, which gets the address of a local
        // event; the event has to live until the call returns.
        WProcCall(platform::front_window(), WProcMessage::click, 0, reinterpret_cast<std::intptr_t>(&click));
    };
    // The window waits for events within show_rights, so the call is posted and the further steps
    // are played into it. Escape ends it, and the answer is then false.
    play({[&] { platform::post([&] { EXPECT_FALSE(show_rights(rights, Purpose::change)); }); },
        click_with_shift, [&] { EXPECT_TRUE(chosen_row().empty()) << screen(); },
        key(platform::Key::escape)});
}

}
