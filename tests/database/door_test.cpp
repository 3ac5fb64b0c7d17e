// The engine's door, tried from another machine with requests that no window would send.
#include "company.h"
#include "served.h"

#include "database/archive.h"
#include "database/clients.h"
#include "database/engine_call.h"
#include "database/marks.h"
#include "database/network/door_codes.h"
#include "database/network/greeting.h"
#include "database/network/link.h"
#include "database/program_session.h"
#include "database/records.h"
#include "records/CMMN.h"
#include "records/DBDF.h"
#include "records/DBPN.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/SYST.h"

#include <ctime>
#include <list>
#include <malloc.h>

#ifdef __SANITIZE_ADDRESS__
// Checks what the engine lets a caller do, with ready-made frames and ordinary calls from sessions
// that hold different rights. The fixture fills a company, logs the main session in as
// administrator and switches passwords on. A Colleague then runs work in a session of his own
// against the same server, while the main session changes users and settings between his calls.
// The tests depend on the record numbers the fixture receives and on changed rights counting
// without a new log-in. The last test sends random frames and compares counts and memory before
// and after.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

using namespace database;
using namespace std::chrono_literals;

// The main session stays *Capo, so a test can rewrite Bruno's card while Bruno is connected. The
// constructor leaves one customer and three users, so the next customer added is number 2 and the
// next user number 4.
class Door : public Company {
protected:
    static constexpr Code users = id("TBPU");
    static constexpr std::int32_t anna = 2;   // has no right at all, and company 2 alone
    static constexpr std::int32_t bruno = 3;  // makes customers and confirms invoices

    Door()
    {
        Record<CMMN::Stored> common;
        // 0x7F800 has bits 11 to 18 set. The test of upgrades starts from this value, adds bit 0
        // and then tries to take it away again.
        EXPECT_EQ(ZRTPutRecordFromRecID(CMMN::code, 1, common.set(CMMN::upgrades_done, 0x7F800)), 1);
        // The record number is the company's number here. Company 2 must exist because Anna, who
        // is limited to it, reads its status.
        for (const std::int32_t company : {1, 2})
            EXPECT_EQ(ZRTPutRecordFromRecID(id("SYST"), company, RawRecord(946)), company);
        // Record number 0 asks for a new record, and the answer is the number it was given. Raw
        // requests later aim at this customer as number 1.
        EXPECT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "x")), 1);
        EXPECT_EQ(ZRTPutRecordFromRecID(id("TBMA"), 0, RawRecord(70)), 1);
        // The users must be added in this order, because anna and bruno are fixed as 2 and 3. The
        // star in front of the name makes the first one an administrator.
        EXPECT_EQ(ZRTPutRecordFromRecID(users, 0, user("*Capo", "capo")), 1);
        EXPECT_EQ(ZRTPutRecordFromRecID(users, 0, user("Anna", "Anna")), anna);
        // With 3 for DBCF he can add a customer but not rewrite one. COFA also lets him add to
        // DBEF, although his word for DBEF itself is 0.
        EXPECT_EQ(
            ZRTPutRecordFromRecID(users, 0, user("Bruno", "Bruno", {{id("DBCF"), 3}, {id("COFA"), 15}})),
            bruno);
        const Code limit[] = {id("AZIE"), 0, id("AZIE"), 2};
        // Her limit is kept as notes on her user record, so writing empty notes there would lift
        // it. The table of refused requests tries exactly that.
        EXPECT_EQ(EngineCall(Ask::write_notes, users, anna).send(std::as_bytes(std::span(limit))), 1);
        EXPECT_EQ(ZRTAuthenticateUser("*Capo", "capo", nullptr), 0);
        // The session that switches passwords on stays logged in although it came before them.
        // Other sessions from that time are ended at their next request.
        EXPECT_EQ(ZRTSetTBPUMode(1), 0);
    }

    // As the users' card writes it: everything is named.
    static RawRecord user(std::string_view name, std::string_view password, std::map<Code, int> rights = {})
    {
        // The name takes bytes 26 to 65 and the password 66 to 81. The codes start at 82 and their
        // words at 1106, which leaves room for (1106 - 82) / 4 = 256 rights.
        RawRecord record(1620);
        put_text(record, 26, name, 40);
        put_text(record, 66, password, 16);
        // emplace leaves a right that the caller gave as it is, and adds the others with the word
        // 0.
        for (const Archive& archive : archives())
            rights.emplace(archive.code, 0);
        // One index ties a code to its word: place 1 puts the code at 86 and the word at 1108. It
        // moves on in the second store, so the code has to be stored first.
        for (std::size_t place = 0; const auto& [action, word] : rights) {
            store_little<Code>(&record[82 + 4 * place], action);
            store_little<std::int16_t>(&record[1106 + 2 * place++], static_cast<std::int16_t>(word));
        }
        return record;
    }

    // Works for users whose password is their name without the star, so "*Bruno" logs in with
    // "Bruno". A failed log-in is returned and not reported, so callers assert it.
    static bool enters(Colleague& colleague, const std::string& name)
    {
        const std::string password = name.substr(name.starts_with('*'));  // his name
        return colleague.does([&] { return ZRTAuthenticateUser(name, password, nullptr).ok(); });
    }

    // Joins the record counts into one string, so that two moments can be compared at once. LGLG
    // and IERR are asked for their status too but left out of the string, so entries added there
    // don't count as a difference.
    static std::string all_counts()
    {
        std::string counts;
        for (const Archive& archive : archives()) {
            // The count is the 32-bit number at byte 4 of these 14.
            std::array<std::byte, 14> status {};
            EXPECT_EQ(ZRTGetDBStatus(archive.code, 0, status), 0);
            if (archive.code != id("LGLG") && archive.code != id("IERR"))
                counts += std::to_string(load_little<std::int32_t>(&status[4])) + ' ';
        }
        return counts;
    }

    // As a member it is built before the constructor's body runs, so the server is there before
    // the first record is written. The colleagues are locals of the tests and are gone before it
    // is destroyed.
    Served served;
};

namespace {

// The request is a function and not a finished call, because the same row is sent twice, by a
// colleague without a name and then by Anna, and each sending needs a fresh EngineCall.
struct Raw {
    const char* what;
    EngineCall (*request)();
    std::size_t data = 0;  // so many bytes of 1
};

// Fills the data with ones, or sends none when the row names no length. The content doesn't
// matter, as the answer expected is a refusal.
std::int32_t answer_to(const Raw& raw)
{
    return raw.request().send(RawRecord(raw.data, std::byte {1}));
}

}

// Runs one table twice, first before any log-in and then as a user without rights, and expects a
// different refusal each time. Afterwards it checks the few things that she may still do.
TEST_F(Door, refuses_a_user_without_rights)
{
    // Several rows name records that the fixture never added, such as order 1. They must still be
    // answered with the refusal and not with a missing key, so the right is checked before the
    // record is looked for.
    static constexpr Raw refused[] = {
        {"add a customer", [] { return EngineCall(Ask::put_record, id("DBCF")); }, 100},
        {"write one", [] { return EngineCall(request::write_record, id("DBCF"), 1); }, 100},
        {"as a check", [] { return EngineCall(request::write_record | request::check_only, id("DBCF"), 1); }},
        {"write his card", [] { return EngineCall(request::write_existing, id("DBCF"), 1); }},
        {"a new card", [] { return EngineCall(request::write_new, id("DBDF")); }},
        {"a row of one", [] { return EngineCall(request::add_record, id("DBRI")); }, 100},
        {"delete him", [] { return EngineCall(request::delete_card, id("DBCF"), 1); }},
        {"at once", [] { return EngineCall(request::delete_record, id("DBCF"), 1); }},
        {"restore him", [] { return EngineCall(Ask::restore_card, id("DBCF"), 1); }},
        {"his notes", [] { return EngineCall(Ask::write_notes, id("DBCF"), 1); }, 10},
        {"use up codes", [] { return EngineCall(Ask::next_number); }},
        {"delete the common data", [] { return EngineCall(request::delete_record, id("CMMN"), 1); }},
        {"write them", [] { return EngineCall(Ask::write_shared, id("CMMN")); }, 70},
        {"write the status", [] { return EngineCall(Ask::write_shared, id("SYST")); }, 100},
        {"go to another company", [] { return EngineCall(Ask::set_company).with(0, 1); }},
        {"read its status", [] { return EngineCall(request::read_master, id("SYST"), 1); }},
        {"walk to it", [] { return EngineCall(Ask::read_range, id("SYST")); }},
        {"read its notes", [] { return EngineCall(request::read_master, id("DBNO"), 1); }},
        {"erase her limit", [] { return EngineCall(Ask::write_notes, users, anna); }},
        {"piece by piece", [] { return EngineCall(request::delete_record, id("DBNO"), 1); }},
        {"limit the administrator", [] { return EngineCall(Ask::write_notes, users, 1); }, 16},
        {"be him", [] { return EngineCall(Ask::set_user, 0, 1); }},
        {"write him", [] { return EngineCall(Ask::put_record, users, 1); }, 100},
        {"delete a colleague", [] { return EngineCall(request::delete_record, users, bruno); }},
        {"switch passwords off", [] { return EngineCall(Ask::set_password_mode); }},
        {"rewrite the journal", [] { return EngineCall(Ask::put_record, id("LGLG"), 1); }, 82},
        {"shorten it", [] { return EngineCall(request::delete_record, id("LGLG"), 1); }},
        {"switch it off", [] { return EngineCall(Ask::set_journal_mode); }},
        {"stop the stock", [] { return EngineCall(Ask::set_common_flag).with(0, stock_is_rebuilt, 1); }},
        {"send everybody away", [] { return EngineCall(Ask::remove_client).with(0, -1); }},
        {"the console", [] { return EngineCall(Ask::console); }},
        {"read the journal", [] { return EngineCall(Ask::read_range, id("DBPN")); }},
        {"its rows", [] { return EngineCall(request::read_master, id("DBRN"), 1); }},
        {"the fees", [] { return EngineCall(request::read_card, id("DBPM"), 1); }},
        {"the invoices", [] { return EngineCall(Ask::read_range, id("DBDF")); }},
        {"their rows", [] { return EngineCall(request::read_master, id("DBRI"), 1); }},
        {"an order", [] { return EngineCall(request::read_card, id("DBOR"), 1); }},
        {"who owes what", [] { return EngineCall(Ask::read_range, id("DBPA")); }},
        {"bills, commissions", [] { return EngineCall(Ask::read_range, id("DBPR")); }},
        {"a quote", [] { return EngineCall(request::read_card, id("DBOF"), 1); }},
        {"the price lists", [] { return EngineCall(Ask::read_range, id("DBLP")); }},
        {"the users", [] { return EngineCall(Ask::read_range, users); }},
        {"a colleague", [] { return EngineCall(request::read_master, users, bruno); }},
        {"guess a name by its letters", [] { return EngineCall(Ask::find_key, users).with(2, 0); }, 1},
        {"what the archive remembers", [] { return EngineCall(request::read_master, id("LGLG"), 1); }},
        {"all notes", [] { return EngineCall(Ask::read_range, id("DBNO")); }},
        {"keep all invoices waiting", [] { return EngineCall(Ask::lock, id("TBTD"), 1); }},
    };
    Colleague colleague(served.server);
    for (const Raw& raw : refused)
        EXPECT_EQ(colleague.does([&] { return answer_to(raw); }), code::login_refused) << raw.what;
    // An assertion, because without this log-in the second pass would meet login_refused again and
    // say nothing about rights.
    ASSERT_TRUE(enters(colleague, "Anna"));
    for (const Raw& raw : refused)
        EXPECT_EQ(colleague.does([&] { return answer_to(raw); }), code::not_permitted) << raw.what;
    colleague.does([] {
        RawRecord record = user("Bruno", "");
        // The whole name of 40 bytes with the option 1 finds a user. The refused row that guesses
        // by letters sends one byte with the option 0.
        EngineCall who_made_a_card(Ask::find_key, users);
        EXPECT_EQ(who_made_a_card.with(2, 1).send(ConstBytes(record).subspan(26, 40)), 0);
        EXPECT_EQ(who_made_a_card.header.record, bruno);
        // The buffer grows from a user's 1620 bytes to the 2176 of a customer, the largest record
        // read below.
        record.resize(2176);
        EXPECT_EQ(ZRTGetRecordFromRecID(id("DBCF"), 1, record), 0);
        EXPECT_EQ(ZRTGetRecordFromRecID(id("SYST"), 2, record), 0);
        EXPECT_EQ(ZRTGetRecordFromRecID(id("TBMA"), 1, record), code::key_not_found) << "it is company 1's";
        // No write is made in this transaction, so the refusal concerns the transaction itself.
        EXPECT_EQ(Transaction().commit(), code::not_permitted);
    });
}

// Bruno's rights reach a little beyond their own archives, and the test marks where that ends.
// Adding is let through, while rewriting a customer and deleting from DBEF are not.
TEST_F(Door, lets_a_right_write_what_its_card_or_command_writes_and_no_more)
{
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "Bruno"));
    colleague.does([] {
        EXPECT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00002", "x")), 2);
        EXPECT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 2, customer("C00002", "y")), code::not_permitted);
        EXPECT_EQ(ZRTPutRecordFromRecID(id("DBBA"), 0, RawRecord(100)), 1) << "a customer brings his bank";
        EXPECT_EQ(ZRTPutRecordFromRecID(id("DBEF"), 0, RawRecord(100)), 1) << "an invoice makes its bills";
        EXPECT_EQ(ZRTDeleteRecordFromRecID(id("DBEF"), 1), code::not_permitted);
    });
    // His card is rewritten without any right while he stays connected. His next request is
    // refused as not permitted, so the new rights count at once and his session goes on.
    ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno")), bruno);
    EXPECT_EQ(
        colleague.does([] { return ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00003", "x")).code; }),
        code::not_permitted);
}

// Gives Bruno one right at a time and tries a single operation on another archive with it.
TEST_F(Door, opens_for_what_a_right_writes_beside_its_own_archive)
{
    static constexpr struct {
        Code right;
        Code archive;
        std::int32_t operation;
        bool is_let_in;
    } cases[] = {
        {id("DBMV"), id("DBPN"), request::read_card, false},
        {id("DBOR"), id("DBPN"), request::read_card, true},     // its customer's credit counts his payments
        {id("DBOF"), id("TBTD"), request::write_record, true},  // a new quote takes its number
        {id("STLP"), id("TBLQ"), request::write_record, true},  // a settlement becomes final
        {id("STLP"), id("TBRV"), request::write_record, true},
        {id("COFA"), id("DBEF"), request::write_record, true},  // an invoice joins another's receipt
        {id("LIEF"), id("DBEF"), request::write_record, true},
        {id("LIEF"), id("DBEF"), request::delete_record, false},
        {id("DBDF"), id("DBPR"), request::read_card, true},  // who corrects its agent is told of them
    };
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "Bruno"));
    for (const auto& one : cases) {
        // The card names every archive, so the right of the previous case falls back to 0 and
        // can't help the next one.
        ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno", {{one.right, 15}})), bruno);
        const Result answer
            = colleague.does([&] { return EngineCall(one.operation, one.archive, 1).send(); });
        // Any answer but not_permitted counts as let in. The request carries no data and record 1
        // may not exist, so another error is expected and only shows that the door was passed.
        EXPECT_EQ(answer != code::not_permitted, one.is_let_in)
            << code_text(one.right) << " in " << code_text(one.archive);
    }
}

// Rewrites stored records with one field changed, to show that a right can open single fields of
// an archive. The order of the writes matters, since an accepted one changes what the next is
// compared with.
TEST_F(Door, opens_for_the_fields_that_a_right_writes_and_for_no_others)
{
    Record<DBRI::Stored> row;
    Record<DBPN::Stored> entry;
    ASSERT_EQ(ZRTPutRecordFromRecID(DBRI::code, 0, row.set(DBRI::order, 5)), 1);
    // Reads back what was stored, so that later writes differ from it in nothing but the field
    // that is set.
    ASSERT_EQ(ZRTGetRecordFromRecID(DBRI::code, 1, row), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(DBPN::code, 0, entry), 1);
    ASSERT_EQ(ZRTGetRecordFromRecID(DBPN::code, 1, entry), 0);
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "Bruno"));
    // Sets the right from the main session and then writes as Bruno. It answers true for any
    // result but not_permitted, so true means allowed and not necessarily stored.
    const auto with_right = [&](Code right, int word, const auto& write) {
        EXPECT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno", {{right, word}})), bruno);
        return colleague.does([&] { return write() != code::not_permitted; });
    };
    // Takes the row by reference, so each call sends the row as the latest set left it.
    const auto writes_row = [&] { return ZRTPutRecordFromRecID(DBRI::code, 1, row); };
    row.set(DBRI::order, 0);
    EXPECT_TRUE(with_right(id("LIOR"), 15, writes_row)) << "a purged order leaves its documents";
    EXPECT_FALSE(with_right(id("LIAQ"), 15, writes_row));
    // The right that was let through for the order is refused once the quantity differs as well.
    row.set(DBRI::quantity, 7);
    EXPECT_FALSE(with_right(id("LIOR"), 15, writes_row));

    Record<DBRM::Stored> moved;
    ASSERT_EQ(ZRTPutRecordFromRecID(DBRM::code, 0, moved), 1);
    ASSERT_EQ(ZRTGetRecordFromRecID(DBRM::code, 1, moved), 0);
    moved.set(DBRM::order_row, 2);
    EXPECT_TRUE(with_right(id("VERO"), 15, [&] { return ZRTPutRecordFromRecID(DBRM::code, 1, moved); }))
        << "the verification of orders corrects which row was delivered";

    constexpr int only_creates = 1;
    // Refers to the entry in the same way as writes_row does to the row, so the marks set between
    // the calls are sent with it.
    const auto writes_entry = [&] { return ZRTPutRecordFromRecID(DBPN::code, 1, entry); };
    entry.set(DBPN::names_asset);
    // The refusal leaves the stored entry as it was, so the next write still has names_asset as
    // its change.
    EXPECT_FALSE(with_right(id("DBPM"), 15, writes_entry)) << "a fee is no asset";
    EXPECT_TRUE(with_right(DBPN::code, only_creates, writes_entry)) << "his new entry makes an asset";
    // The two marks share one word, so comparing whole words would let this one through as well.
    // The engine has to tell the marks apart.
    entry.set(DBPN::automatic);
    EXPECT_FALSE(with_right(DBPN::code, only_creates, writes_entry)) << "another mark of the same word";
    // Takes the automatic mark back first, so that the date alone is what is refused.
    entry.set(DBPN::automatic, false).set(DBPN::date, 2);
    EXPECT_FALSE(with_right(DBPN::code, only_creates, writes_entry));

    Record<DBDF::Stored> invoice;
    ASSERT_EQ(ZRTPutRecordFromRecID(DBDF::code, 0, invoice), 1);
    // Wraps a change into a call without arguments, which is what with_right expects. It keeps a
    // reference, so the change has to outlive the call; here the changes are named locals.
    const auto changes_invoice = [](const auto& change) {
        return [&change] { return change_card<DBDF::Stored, DBRI::Stored>(1, change); };
    };
    // The comma makes the change answer 0 and not the object that set returns.
    const auto leaves_the_books = [](auto& card) { return card.head.set(DBDF::not_in_accounts), 0; };
    const auto gets_a_row = [](auto& card) { return card.rows.emplace_back(), 0; };
    const auto gets_a_date = [](auto& card) { return card.head.set(DBDF::date, 2), 0; };
    EXPECT_TRUE(with_right(DBPN::code, 15, changes_invoice(leaves_the_books))) << "its entry is deleted";
    // The right that could take the invoice out of the accounts opens neither its rows nor its
    // date.
    EXPECT_FALSE(with_right(DBPN::code, 15, changes_invoice(gets_a_row)));
    EXPECT_FALSE(with_right(DBPN::code, 15, changes_invoice(gets_a_date)));
    const auto is_charged = [](auto& card) { return card.head.set(DBDF::work_invoice, 2), 0; };
    EXPECT_TRUE(with_right(DBDF::code, only_creates, changes_invoice(is_charged))) << "by his new invoice";
    EXPECT_FALSE(with_right(DBDF::code, only_creates, changes_invoice(gets_a_date)));

    // Reads the status anew and adds 1 to the field, so the value sent always differs from the
    // stored one. Writing the same value would test nothing.
    const auto writes_status = [](const auto& field) {
        return [&field] {
            Record<SYST::Stored> status;
            EXPECT_EQ(ZRTUpdate_Local_Systatus(status), 0);
            return ZRTWrite_Systatus(status.set(field, status[field] + 1));
        };
    };
    EXPECT_TRUE(with_right(id("BEAM"), 15, writes_status(SYST::last_asset_page)));
    // The same right and the same record as before, with a different page number, must be refused.
    EXPECT_FALSE(with_right(id("BEAM"), 15, writes_status(SYST::last_journal_page)));
}

// Marks of finished upgrades may be added by a user with the right to the common data, but a mark
// once set stays.
TEST_F(Door, lets_an_upgrade_be_noted_but_not_taken_back)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno", {{CMMN::code, 15}})), bruno);
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "Bruno"));
    for (const auto& done : {CMMN::upgrades_done, CMMN::later_upgrades_done}) {
        const auto writes = [&](std::int32_t marks) {
            return colleague.does([&] {
                Record<CMMN::Stored> common;
                // Starts from the common data as stored, so that no other field differs in the
                // write.
                EXPECT_EQ(ZRTUpdate_Local_CmmnData(common), 0);
                return ZRTWrite_CmmnData(common.set(done, marks)).code;
            });
        };
        // 0x7F801 is 0x7F800 with bit 0 added. Writing 0x7F800 afterwards would clear that bit,
        // and this is refused for both fields.
        EXPECT_EQ(writes(0x7F801), 0);
        EXPECT_EQ(writes(0x7F800), code::not_permitted);
    }
}

// Follows sessions logged in as Bruno while his password changes three times: by himself, by the
// administrator, and while a log-in is under way.
TEST_F(Door, a_new_password_sends_away_who_is_there_with_the_old_one)
{
    // Finds the colleague's entry by his session number. He must still be listed when this is
    // called, since the entry is read at once.
    const auto asked_to_leave = [](const Colleague& colleague) {
        const std::vector<Client> clients = connected_clients();
        return std::ranges::find(clients, colleague.session, &Client::number)->is_leaving;
    };
    // Stands for an ordinary request. Each session sends one before its entry is looked at.
    const auto reads = [] { return ZRTLock(id("DBCF"), 1).ok(); };
    const auto changes_it = [] { return ZRTPutRecordFromRecID(users, bruno, user("Bruno", "nuova")).ok(); };
    Colleague own(served.server);
    Colleague stranger(served.server);
    ASSERT_TRUE(enters(own, "Bruno") && enters(stranger, "Bruno"));
    // Runs in the background, so that the main session can act while the password is still being
    // changed.
    auto is_changed = own.begins([] {
        RawRecord record(1620);
        EXPECT_EQ(ZRTGetRecordFromRecID(users, bruno, record), 0);
        put_text(record, 66, "mia", 16);
        // The field now holds the password itself and no token, so the mark that came with the
        // record has to go.
        set_mark(record, Mark::password_is_token, false);
        return ZRTPutRecordFromRecID(users, bruno, record).ok();
    });
    // Gives the request time to reach the engine before the transaction below begins.
    std::this_thread::sleep_for(20ms);
    {
        // The main session holds a transaction while the change is in progress, for a second at
        // most. Leaving the block ends it without a commit, and the change must then succeed all
        // the same.
        const Transaction begun_while_it_is_hashed;
        is_changed.wait_for(1s);
    }
    ASSERT_TRUE(is_changed.get());
    // The session that changed its own password stays, while the other one with the old password
    // is asked to leave.
    EXPECT_TRUE(own.does(reads));
    stranger.does(reads);
    EXPECT_FALSE(asked_to_leave(own));
    EXPECT_TRUE(asked_to_leave(stranger)) << "with time to save what he is typing";
    // Now the change comes from the administrator and not from Bruno's own session, so that
    // session has to leave too.
    ASSERT_TRUE(changes_it());
    own.does(reads);
    EXPECT_TRUE(asked_to_leave(own));

    Colleague late(served.server);
    auto enters = late.begins([] { return ZRTAuthenticateUser("Bruno", "nuova", nullptr).ok(); });
    std::this_thread::sleep_for(20ms);
    // Changes the password back while the log-in with "nuova" may still be running.
    ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno")), bruno);
    // Which of the two comes first is open. Either the log-in fails or the session is asked to
    // leave; staying unnoticed is the one outcome that fails the test.
    const bool is_inside = enters.get();
    late.does(reads);
    EXPECT_TRUE(!is_inside || asked_to_leave(late)) << "it was changed while he was giving the old one";
}

// Takes the star away twice, from a connected colleague and from the main session itself inside a
// transaction.
TEST_F(Door, an_administrator_who_loses_his_star_loses_its_powers_at_once)
{
    const auto switches_passwords = [] { return ZRTSetTBPUMode(1).code; };
    ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("*Bruno", "Bruno")), bruno);
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "*Bruno"));
    EXPECT_EQ(colleague.does(switches_passwords), 0);
    // Same user and same password, so his session lives on and it is the missing star that is
    // noticed.
    ASSERT_EQ(ZRTPutRecordFromRecID(users, bruno, user("Bruno", "Bruno")), bruno);
    EXPECT_EQ(colleague.does(switches_passwords), code::not_permitted);

    // Inside the transaction he can still write notes on his card after giving up the star. His
    // powers end with the commit, as the last check shows.
    Transaction own_card;
    ASSERT_EQ(ZRTPutRecordFromRecID(users, 1, user("Capo", "capo")), 1);
    EXPECT_EQ(EngineCall(Ask::write_notes, users, 1).send(), 0) << "who gives it up can end that save";
    EXPECT_EQ(own_card.commit(), 0);
    EXPECT_EQ(switches_passwords(), code::not_permitted);
}

// Who comes, and what he gets: S he is served, L logged in, r reads customers, j the journal, u the users, w
// writes.
TEST_F(Door, opens_to_each_caller_as_far_as_he_may_go)
{
    enum Whose { own, stranger };
    // The table pairs similar callers. Carla has no password and gets in at the own server, but
    // over the network she is served and nothing more.
    static constexpr struct {
        Whose account;
        Reach reach;
        const char* user;
        const char* password;
        const char* gets;
    } callers[] = {
        {own, Reach::this_machine, "*Capo", "capo", "SLrjuw"},
        {own, Reach::this_machine, "*Capo", "forse", "S"},
        {own, Reach::this_machine, "Carla", "", "SLr"},
        {stranger, Reach::this_machine, "*Capo", "capo", ""},
        {stranger, Reach::network, "*Capo", "capo", "SLrjuw"},
        {stranger, Reach::network, "*Capo", "", "S"},
        {stranger, Reach::network, "Bruno", "Bruno", "SLrjw"},
        {stranger, Reach::network, "Anna", "Anna", "SLr"},
        {stranger, Reach::network, "Carla", "", "S"},
        {stranger, Reach::network, "", "", "S"},
    };
    ASSERT_EQ(ZRTPutRecordFromRecID(users, 0, user("Carla", "")), 4);
    // Without an entry number 1 the j could not appear for anybody, since reading a missing record
    // fails too.
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBPN"), 0, RawRecord(100)), 1);
    // C00001 is taken by the fixture. The number rises for each caller, even for those who can't
    // write, so no one is refused for using a customer's code twice.
    int code = 1;
    for (const auto& caller : callers) {
        const std::string next_code = numbered('C', ++code);
        // The reach is set again for each caller, and it has to be in force before he connects.
        served.settings.reach = caller.reach;
        ASSERT_EQ(configure_service(served.settings), 0);
        // Each caller starts from a fresh copy of the server's record.
        server_record server = served.server;
        EXPECT_EQ(
            is_own_server(server, caller.account == own ? served.keys / "key" : ""), caller.account == own);
        Colleague colleague(server);
        const std::string gets = colleague.does([&] {
            RawRecord record(2176);
            // Without a session nothing more is tried, which gives the empty answer of a stranger
            // when the reach is this machine.
            std::string got = colleague.session > 0 ? "S" : "";
            // A failed log-in doesn't end the attempts. Reading and writing are still tried, so a
            // plain S proves that nothing opens without the L.
            if (!got.empty() && ZRTAuthenticateUser(caller.user, caller.password, nullptr).ok())
                got += 'L';
            // The order of the archives fixes the order of the letters, and it has to match the
            // strings in the table.
            for (const auto& [archive, sign] : {std::pair(id("DBCF"), 'r'), {id("DBPN"), 'j'}, {users, 'u'}})
                if (!got.empty() && ZRTGetRecordFromRecID(archive, 1, record).ok())
                    got += sign;
            if (!got.empty() && ZRTPutRecordFromRecID(id("DBCF"), 0, customer(next_code, "x")).ok())
                got += 'w';
            return got;
        });
        EXPECT_EQ(gets, caller.gets) << caller.user << ':' << caller.password;
    }
}

// The rule is kept from both sides: with passwords on, no administrator may be saved without one,
// and with such an administrator they can't be switched on.
TEST_F(Door, passwords_are_never_on_while_an_administrator_has_none)
{
    RawRecord boss = user("*Carla", "");
    EXPECT_EQ(ZRTPutRecordFromRecID(users, 0, boss), code::administrator_needs_password);
    EXPECT_EQ(ZRTPutRecordFromRecID(users, 1, user("*Capo", "")), code::administrator_needs_password);
    ASSERT_EQ(ZRTSetTBPUMode(0), 0);
    // The number is 4, right after the fixture's three users, so the refused attempt above used
    // none up.
    ASSERT_EQ(ZRTPutRecordFromRecID(users, 0, boss), 4);
    EXPECT_EQ(ZRTSetTBPUMode(1), code::administrator_needs_password);
    ASSERT_EQ(ZRTPutRecordFromRecID(users, 4, user("*Carla", "carla")), 4);
    EXPECT_EQ(ZRTSetTBPUMode(1), 0);
}

// Opens 80 silent links, 40 sessions without a log-in and 80 more links, and keeps them open while
// Bruno logs in.
TEST_F(Door, who_only_stands_there_keeps_nobody_out)
{
    constexpr int crowd = 80;
    // A list keeps its elements where they are, so links and colleagues never have to be moved as
    // more are added.
    std::list<Link> silent;
    std::list<Colleague> nameless;
    for (int i = 0; i < crowd; ++i)
        silent.emplace_back(connect_to(served.server.endpoint, in(10s)));
    for (int i = 0; i < crowd / 2; ++i)
        nameless.emplace_back(served.server);
    for (int i = 0; i < crowd; ++i)
        silent.emplace_back(connect_to(served.server.endpoint, in(10s)));
    Colleague colleague(served.server);
    EXPECT_TRUE(enters(colleague, "Bruno"));
    // More sessions than two are open already, so the next one is turned away. Its session then
    // holds the error code and not a number.
    served.settings.capacity.clients = 2;
    ASSERT_EQ(configure_service(served.settings), 0);
    EXPECT_EQ(Colleague(served.server).session, code::no_free_connection);
}

TEST_F(Door, no_request_uses_up_the_numbers_or_takes_a_company_away)
{
    // The largest 32-bit number is sent and the answers are still 1 and 0, so it isn't taken over
    // as the new count.
    EXPECT_EQ(ZRTUpdateULXX(INT32_MAX, 0), 1);
    EXPECT_EQ(ZRTUpdateULXX(INT32_MAX, -1), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("TBUT"), 0, RawRecord(876)), 1);
    // The main session is the administrator, so the refusal doesn't come from a lack of rights.
    EXPECT_EQ(ZRTDeleteRecordFromRecID(id("TBUT"), 1), code::not_permitted);
}

TEST_F(Door, not_even_the_administrator_deletes_shared_records_or_changes_the_journal)
{
    // Tried from the main session, which may otherwise write and delete. These archives are closed
    // to deletion for everybody who comes through the door.
    for (const Code archive : {id("CMMN"), id("SYST"), id("LGLG")})
        EXPECT_EQ(ZRTDeleteRecordFromRecID(archive, 1), code::not_permitted) << code_text(archive);
    EXPECT_EQ(ZRTPutRecordFromRecID(id("LGLG"), 1, RawRecord(82)), code::not_permitted);
}

// Covers two ways in which a session loses its ground. In both the colleague worked a moment
// before, and the next request tells him that his session has ended.
TEST_F(Door, ends_the_session_of_a_deleted_user_and_of_one_who_came_before_the_passwords)
{
    const auto reads = [] { return ZRTLock(id("DBCF"), 1).code; };
    Colleague deleted(served.server);
    ASSERT_TRUE(enters(deleted, "Bruno"));
    ASSERT_EQ(deleted.does(reads), 0);
    ASSERT_EQ(ZRTDeleteRecordFromRecID(users, bruno), 0);
    EXPECT_EQ(deleted.does(reads), code::session_ended);

    ASSERT_EQ(ZRTSetTBPUMode(0), 0);
    Colleague early(served.server);
    // With passwords off a client may simply say that he is user 1, the administrator. The log-in
    // as Anna then replaces that claim.
    ASSERT_EQ(early.does([] { return ZRTClientSetUserID(1).code; }), 0);
    ASSERT_TRUE(enters(early, "Anna")) << "but not as the user that he said to be";
    ASSERT_EQ(early.does(reads), 0);
    ASSERT_EQ(ZRTSetTBPUMode(1), 0);
    EXPECT_EQ(early.does(reads), code::session_ended);
    // The main session switched the passwords on and goes on working.
    EXPECT_EQ(reads(), 0);
}

TEST_F(Door, a_wrong_name_takes_as_long_as_a_wrong_password_and_guessing_slows_down)
{
    // std::clock counts the processor time of the whole process, so nothing else in it should be
    // busy meanwhile.
    const auto processor_time = [](std::string_view name) {  // whatever else the machine is doing
        const std::clock_t start = std::clock();
        EXPECT_EQ(ZRTAuthenticateUser(name, "forse", nullptr), code::wrong_password);
        return std::clock() - start;
    };
    // The shorter of two runs is taken, so that one slow run doesn't raise the bar for the others.
    const auto of_password = std::min(processor_time("*Capo"), processor_time("*Capo"));
    // The bound is loose on purpose: if a wrong password takes 100 ms, an unknown name must take
    // more than 5. An answer given without comparable work would be far below that.
    EXPECT_GT(processor_time("Nessuno"), of_password / 20);
    EXPECT_GT(processor_time("Anna"), of_password / 20);

    std::list<Colleague> guessers;
    std::vector<std::future<std::int32_t>> answers;
    for (int i = 0; i < 15; ++i)
        guessers.emplace_back(served.server);
    // The guesses are all started before the first answer is awaited, so that they overlap. One
    // after another they might never be too many.
    for (Colleague& guesser : guessers)
        answers.push_back(guesser.begins([] { return ZRTAuthenticateUser("*Capo", "forse", nullptr).code; }));
    // A future can be read once, and count_if does that here. How many are turned away depends on
    // timing, so one is enough.
    EXPECT_GT(
        std::ranges::count_if(answers, [](auto& one) { return one.get() == code::too_many_attempts; }), 0);
}

namespace {

// Plays a client that gets a random distance into the conversation and then sends random requests.
// One object makes many visits, each over a new link.
class Nonsense {
public:
    explicit Nonsense(const server_record& server)
        : server(server.endpoint)
    {
    }

    // Bytes that are no TLS, frames that are no greeting, requests before and after a log-in.
    void visit()
    {
        Link link(connect_to(server, soon()));
        // Of eight equal chances, 0 sends bytes without TLS, 1 sends noise in place of the
        // greeting, 2 greets without logging in, and 3 to 7 greet and send Anna's log-in.
        const unsigned depth = below(8);
        std::string fingerprint;
        if (depth == 0)
            return void(link.socket.send(noise(below(3000)), soon()));
        if (!link.begin_as_client(fingerprint, soon()).ok())
            return;
        link.add(depth == 1 ? noise(below(3000)) : frame_of(Greeting {}));
        // The name is filled up to 40 bytes, 4 letters and 36 spaces, and the password follows
        // directly.
        if (depth > 2)
            link.add(
                request_of(header(Ask::authenticate), key_bytes("Anna" + std::string(36, ' ') + "Anna")));
        const unsigned requests = below(200);
        // About one frame in fifty is noise of 1 to 300 bytes. The others have a proper header
        // with random contents.
        for (unsigned i = 0; i < requests; ++i)
            link.add(below(50) == 0 ? noise(1 + below(300)) : request());
        RawRecord reply;
        // Stops at the first reply that doesn't come, since the server may end the link after a
        // bad frame.
        for (unsigned i = 0; i < requests && link.receive(reply, longest_reply, soon()); ++i)
            ++answered;
        // Half of the visits close with an empty frame and half without it, so the server meets
        // both ends.
        if (below(2) == 0)
            link.add({});
        link.flush(soon());
    }

    // Lets the test make sure that requests were really answered and not all cut off at the
    // greeting.
    int answered = 0;

private:
    static Deadline soon() { return in(20s); }
    // Gives 0 to limit - 1, so the limit must not be 0.
    unsigned below(unsigned limit) { return random() % limit; }
    static Header header(Ask ask)
    {
        Header made;
        made.operation = static_cast<std::int32_t>(ask);
        return made;
    }

    std::int32_t any()
    {
        // Mostly values at the edges: 0xFFFFFFFF becomes -1 and 0x80000000 the smallest number. 0
        // and 1 stand twice to come up more often, and the last value is drawn anew at each call.
        const std::uint32_t all[]
            = {0, 0, 1, 1, 2, 3, 300, 0xFFFFFFFF, 0x7FFFFFFF, 0x80000000, below(UINT32_MAX)};
        return static_cast<std::int32_t>(all[below(std::size(all))]);
    }

    RawRecord noise(std::size_t length)
    {
        RawRecord bytes(length);
        // The cast keeps the low byte, so 300 becomes 44 and 0x7FFFFFFF becomes 255.
        std::ranges::generate(bytes, [&] { return static_cast<std::byte>(any()); });
        return bytes;
    }

    // Wrong passwords have a test of their own: they take long.
    RawRecord request()
    {
        // One time in three the operation is from 0 to 29, otherwise from 102 to 196.
        Header ask = header(static_cast<Ask>(below(3) == 0 ? below(30) : 102 + below(95)));
        // The archive is always a real one, so that a request isn't turned away for its code
        // alone.
        ask.archive = archives()[below(static_cast<unsigned>(archives().size()))].code;
        for (std::int32_t* field : {&ask.record, &ask.key, &ask.value, &ask.other, &ask.option, &ask.entries,
                 &ask.master_length, &ask.row_length})
            *field = any();
        ask.rows = static_cast<std::int16_t>(any());
        ask.masters = static_cast<std::int16_t>(any());
        // Half of the requests carry no data, the others up to 699 bytes.
        return request_of(ask, noise(below(2) * below(700)));
    }

    const Endpoint server;
    // The fixed seed gives the same sequence in each run. How far it gets depends on the time.
    std::mt19937 random {25};
};

std::size_t bytes_in_use()
{
#ifdef __SANITIZE_ADDRESS__
    return __sanitizer_get_current_allocated_bytes();
#else
    // Large blocks are mapped apart from the heap and counted in hblkhd, so both numbers are
    // needed.
    return ::mallinfo2().uordblks + ::mallinfo2().hblkhd;
#endif
}

}

// A ProgramSession lifts the limits of the user at the desk for as long as it lives, and it is
// refused to a colleague who comes over the link.
TEST_F(Door, opens_for_the_program_itself_whoever_sits_at_the_desk)
{
    const auto add
        = [](std::string_view code) { return ZRTPutRecordFromRecID(id("DBCF"), 0, customer(code, "x")); };
    ignore(ZRTLogout(), "a user with few rights comes in his place");
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ASSERT_EQ(ZRTAuthenticateUser("Anna", "Anna", nullptr), 0);
    EXPECT_EQ(add("C00002"), code::not_permitted);
    {
        const ProgramSession own(1);
        ASSERT_TRUE(own.result().ok());
        EXPECT_GT(add("C00002"), 0);
        EXPECT_EQ(ZRTClientNum(), 1) << "it is nobody's colleague";
    }
    // Once the block has ended, Anna's own rights count again.
    EXPECT_EQ(add("C00003"), code::not_permitted);
    Colleague colleague(served.server);
    ASSERT_TRUE(enters(colleague, "Bruno"));
    EXPECT_TRUE(colleague.does([] { return ProgramSession(1).result() == code::not_permitted; }));
}

TEST_F(Door, random_frames_do_no_harm_and_leave_nothing_behind)
{
    served.settings.capacity.clients = 128;
    ASSERT_EQ(configure_service(served.settings), 0);
    const std::string before = all_counts();
    Nonsense nonsense(served.server);
    const auto visit_for = [&](std::chrono::seconds time) {
        constexpr int least_visits = 10;  // however slow the machine is
        const Deadline end = in(time);
        for (int visits = 0; visits < least_visits || std::chrono::steady_clock::now() < end; ++visits)
            nonsense.visit();
        // Waits until the main session is the last one. Sessions that are still ending would
        // otherwise be counted as memory in use.
        EXPECT_TRUE(comes_true([] { return ZRTClientNum() == 1; }));
        return bytes_in_use();
    };
    // The first round fills whatever is kept for reuse, so that the second is measured against a
    // running server and not a fresh one.
    const std::size_t warm = visit_for(1s);
    // Three more seconds may add less than 8 MiB, that is 8388608 bytes.
    EXPECT_LT(visit_for(3s), warm + (8 << 20));
    EXPECT_GT(nonsense.answered, 100);
    EXPECT_EQ(all_counts(), before);
    // The number 2 follows the fixture's only customer, so the random requests added no customer
    // and used up no number.
    EXPECT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("Z99999", "still works")), 2);
}
