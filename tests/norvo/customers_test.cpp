/*
 * Checks the rules of the customer card, from a single typed field to saving beside other users. A
 * Sheet types or chooses values, and the tests compare the answer as well as the fields that the
 * rules fill in turn. A new card goes through start_new, check and save; its code is a proposal
 * that check and save may still replace. Other users are played by a second client session in the
 * same process, so the right session has to be made current before its sheet is used.
 */
#include "norvo/accounting/customers.h"

#include "card_fixture.h"
#include "common/errors-sales.h"
#include "database/engine_call.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"
#include "norvo/accounting/banks.h"
#include "records/DBCF.h"
#include "records/TBZO.h"

#include <variant>

namespace norvo {

using namespace DBCF;
using namespace DBCF::FM01;

class Customers : public Cards {
protected:
    Customers()
    {
        zrt_udp.status_table = {{id("DBCF"), 0, 0, true}};
        refresh_registry();
        // A byte offset in the status record, where a 16-bit number switches the automatic codes
        // on.
        constexpr std::size_t automatic_codes = 798;
        store_little<std::int16_t>(zrt_udp.status.data() + automatic_codes, 1);
        EXPECT_GE(ZRTPutRecordFromRecID(id("SYST"), 1, zrt_udp.status), 0);
        EXPECT_GE(ZRTPutRecordFromRecID(id("CMMN"), 1, zrt_udp.common), 0);
    }

    std::unique_ptr<Sheet> sheet() { return std::make_unique<Sheet>(archive(id("DBCF"))); }

    // Also plays the other user who saves first, since it works on a sheet of its own. It uses
    // EXPECT throughout because ASSERT cannot be used in a function that returns a value.
    std::int32_t add(std::string_view name)
    {
        const auto customer = sheet();
        customer->card.start_new();
        EXPECT_EQ(customer->type(CFDE, name), 0);
        EXPECT_EQ(customer->card.check(), 0);
        const Result saved = customer->card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }
};

TEST_F(Customers, beyond_five_digits_the_next_free_code_is_given)
{
    // The next number would no longer fit into the five digits behind the C, so free codes are
    // looked for from C10000 upwards.
    ASSERT_GE(ZRTUpdateULXX(100'000, 0), 0);
    for (const char* code : {"C10000", "C10001", "C10002"})
        EXPECT_EQ(record_by_id<DBCF::Stored>(add("Forno"))[CFCD], code);
}

TEST_F(Customers, fields_answer_what_is_typed_into_them)
{
    // Takes C00001, which makes the same code a duplicate in the cases below.
    add("Ferramenta Bianchi");
    // A row enters typed into field, expects answer, and then looks at other. All rows work on the
    // same card from top to bottom, so their order matters: Rossi fills the blank name, and Verdi
    // after it must leave that name alone.
    const struct {
        Field field;
        std::variant<const char*, int> typed;
        // A refusal does not clear the field: X00001 and the five characters of UF7K2 stay there
        // although they are answered with an error.
        std::int32_t answer;
        Field other;
        // F alone is completed to F00002, as customers and suppliers share one series of numbers.
        // CFRE keeps its 8 until CFNA 82 sets CFCI to 2, which leaves CFRE at 0.
        std::variant<const char*, int> expected;
    } cases[] = {
        {CFCD, "X00001", -2031, CFCD, "X00001"},
        {CFCD, "C00001", -2017, CFCD, "C00001"},
        {CFCD, "F00009", 0, CFCD, "F00009"},
        {CFCD, "F", 0, CFCD, "F00002"},
        {CFCM, "Rossi", 0, CFDE, "Rossi"},
        {CFCM, "Verdi", 0, CFDE, "Rossi"},
        {CFNM, "Maria", 0, CFDX, "Maria"},
        {CFPV, 2, 0, CFPF, 2},
        {CFRE, 8, 0, CFRE, 8},
        {CFNA, 82, 0, CFCI, 2},
        {CFNA, 82, 0, CFRE, 0},
        {CFNA, 1, 0, CFCI, 30},
        {CFNA, 62, 0, CFCI, 29},
        {CFCC, "", 0, CFII, ""},
        {CFuu, "UF7K2", refusal::office_code_has_six, CFuu, "UF7K2"},
        {CFuu, "UF7K2Q", 0, CFuu, "UF7K2Q"},
    };
    const auto customer = sheet();
    customer->card.start_new();
    for (const auto& c : cases) {
        // The type held by the variant decides how the value is entered: text is typed, a number
        // is chosen.
        const bool is_text = std::holds_alternative<const char*>(c.typed);
        const std::int32_t answer = is_text ? customer->type(c.field, std::get<const char*>(c.typed))
                                            : customer->choose(c.field, std::get<int>(c.typed));
        EXPECT_EQ(answer, c.answer) << code_text(c.field.id);
        if (std::holds_alternative<const char*>(c.expected))
            EXPECT_EQ(customer->text(c.other), std::get<const char*>(c.expected)) << code_text(c.field.id);
        else
            EXPECT_EQ(customer->number(c.other), std::get<int>(c.expected)) << code_text(c.field.id);
    }
}

TEST_F(Customers, a_persons_name_goes_into_the_second_line_unless_the_first_has_it)
{
    // The first line is searched for both names in either order and without regard to case, so
    // MARIO ROSSI counts. Rossi alone lacks the first name, and Mario goes into the second line.
    for (const auto& [first, second] :
        {std::pair("Rossi Mario", ""), {"Bar Sport di MARIO ROSSI", ""}, {"Rossi", "Mario"}}) {
        // Each case needs a fresh card, because a second line filled earlier would distort the
        // next one.
        const auto customer = sheet();
        customer->card.start_new();
        EXPECT_EQ(customer->type(CFDE, first), 0);
        EXPECT_EQ(customer->type(CFCM, "Rossi"), 0);
        EXPECT_EQ(customer->type(CFNM, "Mario"), 0);
        EXPECT_EQ(customer->text(CFDX), second) << first;
    }
}

TEST_F(Customers, the_agent_is_that_of_the_zone_typed_last)
{
    for (const auto& [zone, agent] : {std::pair("N", "A1"), std::pair("S", "A2")})
        ASSERT_TRUE(
            store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, zone).set(TBZO::ZOag, agent), 0).ok());
    const auto customer = sheet();
    customer->card.start_new();
    // On one and the same card the agent changes with the zone, and goes when the zone is emptied,
    // as long as it is the one the zone brought.
    for (const auto& [zone, agent] : {std::pair("N", "A1"), std::pair("S", "A2"), std::pair("", "")}) {
        EXPECT_EQ(customer->type(CFZN, zone), 0);
        EXPECT_EQ(customer->text(CFAG), agent) << zone;
    }
    // A9 did not come from a zone, so the rule must take it for the user's own choice and leave it
    // when N is typed.
    customer->fields().set(CFAG, "A9");
    EXPECT_EQ(customer->type(CFZN, "N"), 0);
    EXPECT_EQ(customer->text(CFAG), "A9") << "typed";
}

TEST_F(Customers, the_check_digits_of_an_iban_follow_its_account)
{
    // The branch supplies the country and the two bank numbers that appear in the IBAN below.
    ASSERT_GT(add_branch({"BPM", "Popolare", "IT", "05428", "11101"}), 0);
    const auto customer = sheet();
    customer->card.start_new();
    customer->type(CFCB, "BPM");
    customer->type(CFCC, "000000123456");
    // The account does not produce check digits by itself; they are kept up to date once some have
    // been entered.
    EXPECT_EQ(customer->text(CFIC), "") << "nobody has typed any";
    // 60 belongs to the account above. The next account turns it into 52, and the result reads IT,
    // 52, the letter L, 05428, 11101 and the twelve digits of the account.
    customer->type(CFIC, "60");
    customer->type(CFCC, "000000777777");
    EXPECT_EQ(customer->text(XXib), "IT52L0542811101000000777777");
}

TEST_F(Customers, fields_open_with_the_choice_they_depend_on)
{
    const auto customer = sheet();
    customer->card.start_new();
    // Choosing value in by must open or close field. The cases share one card, so an opened field
    // is also seen to close again, as CFDN does when CFPF goes from 2 to 1.
    const struct {
        Field by;
        int value;
        Field field;
        bool allowed;
    } cases[] = {
        {CFPF, 2, CFDN, true},
        {CFPF, 1, CFDN, false},
        {CFPE, 2, CFPX, true},
        {CFPE, 1, CFPX, false},
        {CFE3, 2, CFTZ, false},
        {CFNL, 2, CFTV, true},
        {CFCI, 2, CFRE, false},
        {CFCI, 9, CFRE, true},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(customer->choose(c.by, c.value), 0);
        EXPECT_EQ(customer->fields().allowed(c.field), c.allowed) << code_text(c.field.id) << c.value;
    }
    // The code can be typed on a new card, but it is closed once the card shows a stored customer.
    EXPECT_TRUE(customer->fields().allowed(CFCD));
    EXPECT_EQ(customer->card.show(add("Rossi")), 0);
    EXPECT_FALSE(customer->fields().allowed(CFCD));
}

TEST_F(Customers, a_new_one_gets_the_next_code_once)
{
    const auto customer = sheet();
    customer->card.start_new();
    // The code is only a proposal; showing it does not reserve it.
    EXPECT_EQ(customer->text(CFCD), "C00001");
    add("Ferramenta Bianchi");  // another user was faster
    customer->type(CFDE, "Rossi");
    customer->type(CF1d, "Forlì");
    // CF1d is filled while CF1a is still blank, which the check refuses. Asking twice must give
    // the same answer and use up no number: the code further down is C00002, not C00003.
    EXPECT_EQ(customer->card.check(), -4036);
    EXPECT_EQ(customer->card.check(), -4036);
    customer->type(CF1a, "Magazzino");
    EXPECT_EQ(customer->card.check(), 0);
    // The check has found C00001 taken in the meantime and moved on to the next code.
    EXPECT_EQ(customer->text(CFCD), "C00002");
    EXPECT_GT(customer->card.save(), 0);
    customer->card.start_new();
    EXPECT_EQ(customer->text(CFCD), "C00003");
    EXPECT_EQ(customer->text(CFDE), "");
}

// An import beside it writes the very numbers that come next.
TEST_F(Customers, a_new_one_is_saved_though_others_have_taken_its_code)
{
    // Stores a finished record with its code directly, without going through a new card and its
    // proposal.
    const auto take = [](const char* code) {
        Record<DBCF::Stored> other;
        other.set(CFCD, code).set(CFDE, "Dall'elenco");
        ASSERT_GE(add_card(other), 0);
    };
    const auto customer = sheet();
    customer->card.start_new();
    customer->type(CFDE, "Rossi");
    take("C00001");
    ASSERT_EQ(customer->card.check(), 0);
    EXPECT_EQ(customer->text(CFCD), "C00002");
    // Taken after the check has settled on C00002, so the save itself has to notice the collision
    // and move on to C00003.
    take("C00002");
    const Result saved = customer->card.save();
    ASSERT_GT(saved, 0);
    const auto stored = record_by_id<DBCF::Stored>(saved);
    EXPECT_EQ(stored[CFCD] + ' ' + stored[CFDE], "C00003 Rossi");
    // The open card must show the code that was really stored.
    EXPECT_EQ(customer->text(CFCD), "C00003");
}

TEST_F(Customers, a_card_saved_unchanged_keeps_every_byte)
{
    const std::int32_t customer = add("Bianchi");
    std::vector<std::byte> before(2176);
    // From the amounts on, a pattern that gives them all the same number of decimals.
    constexpr std::size_t amounts = 1464;
    // Bytes before 26 are left out of the comparison. No byte of the pattern is zero, so one that
    // gets cleared is noticed. Byte 1463 gets 6 from the cycle of nine; byte 1464 gets 1 and
    // starts a cycle of eight.
    for (std::size_t i = 26; i < before.size(); ++i)
        before[i] = std::byte(i < amounts ? i % 9 + 1 : i % 8 + 1);
    // The record needs a proper code in place of the pattern.
    std::memcpy(before.data() + 26, "F00001", 6);
    ASSERT_GE(ZRTPutRecordFromRecID(id("DBCF"), customer, before), 0);

    const auto opened = sheet();
    ASSERT_EQ(opened->card.show(customer), 0);
    ASSERT_GE(opened->card.edit(), 0);
    ASSERT_GT(opened->card.save(), 0);

    std::vector<std::byte> after(before.size());
    // The raw record is read instead of the card, so bytes that no form shows are compared too.
    ASSERT_GE(ZRTGetRecordFromRecID(id("DBCF"), customer, after), 0);
    for (std::size_t i = 26; i < before.size(); ++i)
        ASSERT_EQ(after[i], before[i]) << "byte " << i;
}

TEST_F(Customers, two_users_share_the_archive_but_not_a_card)
{
    const std::int32_t bianchi = add("Bianchi");
    const std::int32_t first = database::client_session();
    const auto mine = sheet();
    ASSERT_EQ(mine->card.show(bianchi), 0);
    ASSERT_GE(mine->card.edit(), 0);
    // Typed but not saved, so the other user still sees the old name below.
    mine->type(CFDE, "Bianchi & Figli");

    // The login makes the new session the current one, and the next sheet works in it.
    const std::int32_t second = ZRTInternalLogin(0);
    const auto theirs = sheet();
    ASSERT_EQ(theirs->card.show(bianchi), 0);
    EXPECT_EQ(theirs->text(CFDE), "Bianchi");
    std::int32_t holder = 0;
    // The refusal also tells which session holds the card.
    EXPECT_EQ(theirs->card.edit(&holder), database::code::held_elsewhere);
    EXPECT_EQ(holder, first);
    // A new record that sorts earlier must not lead the save below to a different card.
    add("Albini");  // stands before Bianchi in a list by name

    database::use_client_session(first);
    EXPECT_GT(mine->card.save(), 0);
    EXPECT_EQ(mine->card.id(), bianchi);

    database::use_client_session(second);
    // The save has released the card. Editing reads it again, so their sheet, which still had the
    // old name, now shows the new one.
    EXPECT_GE(theirs->card.edit(), 0);
    EXPECT_EQ(theirs->text(CFDE), "Bianchi & Figli");
    theirs->card.leave();
    ASSERT_GE(ZRTLogout(), 0);
    database::use_client_session(first);
}

TEST_F(Customers, a_refused_save_keeps_what_was_typed)
{
    const std::int32_t bianchi = add("Bianchi");
    const auto opened = sheet();
    ASSERT_EQ(opened->card.show(bianchi), 0);
    ASSERT_GE(opened->card.edit(), 0);
    opened->type(CFDE, "Bianchi & Figli");
    // The database refuses once: somebody else's transaction is under way.
    const std::int32_t first = database::client_session();
    const std::int32_t second = ZRTInternalLogin(0);
    // Opened in the second session, right after its login. The optional makes it possible to end
    // the transaction at a chosen moment.
    std::optional<Transaction> transaction(std::in_place);
    database::use_client_session(first);
    EXPECT_LT(opened->card.save(), 0);
    // The refused save leaves the card in editing, with the text in place, so that saving can
    // simply be tried again.
    EXPECT_EQ(opened->card.state(), CardState::editing);
    EXPECT_EQ(opened->text(CFDE), "Bianchi & Figli");
    // The transaction belongs to the second session, which has to be current when it ends.
    database::use_client_session(second);
    transaction.reset();
    ASSERT_GE(ZRTLogout(), 0);
    database::use_client_session(first);
    EXPECT_GT(opened->card.save(), 0);
    // Shown afresh, the name comes from the database and not from what was left in the form.
    ASSERT_EQ(opened->card.show(bianchi), 0);
    EXPECT_EQ(opened->text(CFDE), "Bianchi & Figli");
}

TEST_F(Customers, notes_belong_to_the_card_and_are_saved_with_it)
{
    const auto customer = sheet();
    customer->card.start_new();
    customer->type(CFDE, "Bianchi");
    // The card has no record yet, so the notes have to wait with it until the save.
    customer->card.set_notes("Chiude il lunedì\nChiedere di Anna");
    ASSERT_EQ(customer->card.check(), 0);
    const Result saved = customer->card.save();
    ASSERT_GT(saved, 0);
    // Reads the card back, so the notes seen below are the stored ones, line break included.
    ASSERT_EQ(customer->card.show(saved), 0);
    EXPECT_TRUE(customer->card.has_notes());
    EXPECT_EQ(customer->card.notes(), "Chiude il lunedì\nChiedere di Anna");
}

}
