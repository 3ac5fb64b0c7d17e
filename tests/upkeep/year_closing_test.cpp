// The previous year is closed whole or not at all, and nothing is lost on the way.
#include "tests/upkeep/firm_years.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/archive.h"
#include "database/protocol.h"
#include "database/sqlite.h"
#include "database/transaction.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/session/process_mode.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "tests/database/failing_write.h"
#include "tests/database/killed_work.h"

#include <random>

#ifdef __SANITIZE_ADDRESS__
// The declaration stands behind the same macro as its call in forget_freed_memory, because the
// symbol exists only when the address sanitizer is linked in.
extern "C" void __sanitizer_purge_allocator();
#endif

namespace norvo {
namespace {

// Each test starts with the previous year still open and ready to be closed, takes the ledger
// beforehand, and compares afterwards: after a refusal or failure the ledger must be equal to the
// old one and no copy may be left, unless the user agreed to one.
class YearClosing : protected FailingWrite, public FirmYears {
protected:
    // The old year has all that its closing touches, and its books are printed.
    YearClosing()
    {
        const std::string item = sell(1000, day_of_year(60));
        // The receipt names the item just sold, so 500 of its 1000 are settled and the rest must
        // cross the closing as an open item.
        move(bank, customer, 500, day_of_year(80), item, "INC");
        JournalEntry waiting = invoice("FAC", supplier, "W", {line(purchases, "100", "22D4")});
        written(waiting);
        written(transfer("PAGC", supplier, bank, "26W", "61"));
        // day_of_year counts within the current year, so this call divides the entries: day 80
        // above is 21/03/2026, while day 2 in a later test is 02/01/2027.
        open_year();
        move(bank, capital, 40, day_of_year(5));
        // Without the print the closing would stop at its first condition, since it removes
        // entries only when the journal is definitive as far as they go.
        print_books(company_record()[TBUT::UTFP]);
    }

    // An archive lies in a folder of its own name: "Prova-2026" gives
    // home/norvo/Prova-2026/Prova-2026.SOLV below the scratch folder.
    std::string path_of(const std::string& name) const
    {
        return scratch / ("home/norvo/" + name + '/' + name + ".SOLV").c_str();
    }
    // Counts by the name of the entry and doesn't look inside, so an empty folder left by an
    // abandoned copy counts as well.
    std::ptrdiff_t copies() const
    {
        std::ptrdiff_t count = 0;
        // With an error code the iterator doesn't throw when the folder isn't there but starts at
        // its end, and the count stays 0.
        std::error_code missing;  // nothing was copied yet
        for (const auto& file : std::filesystem::directory_iterator(scratch / "home/norvo", missing))
            count += file.path().filename().string().starts_with("Prova-");
        return count;
    }
    // The asserts leave only this helper, not the test that called it. Loading answers 0, whereas
    // the login answers a number above 0.
    void reopen(const std::string& path)
    {
        ZRTServerUnloadCompany(0, 0);
        ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        ASSERT_GT(ZRTInternalLogin(0), 0);
        open_company();
    }
};

TEST_F(YearClosing, the_copy_opens_and_has_both_years)
{
    // Taken while both years are open. After the closing the company itself can't show this any
    // more, so the copy is held against it.
    const auto before = ledger_of_company();
    std::filesystem::create_directories(
        scratch / "home/norvo/Prova-2026");  // no archive, and so in nobody's way
    close_year();
    EXPECT_NE(desk.said.back().find("archivio Prova-2026:"), std::string::npos) << desk.said.back();
    EXPECT_FALSE(company_status()[SYST::previous_year_open]);
    expect_one_year();
    reopen(path_of("Prova-2026"));
    EXPECT_TRUE(ledger_of_company() == before);
}

// His balance alone wouldn't tell it from what he owes.
TEST_F(YearClosing, keeps_what_a_customer_has_on_account_beside_his_open_items)
{
    const auto on_account = [&] { return shown(money_on_account(customer, {})); };
    work_on_previous_year(true);
    // The fixture printed the journal up to the year's end, and the next entry is dated nine days
    // before that. The mark goes back to 0 for it, and the books are printed again below.
    change_status([](auto status) { status.set(SYST::journal_printed_to, 0); });
    move(bank, customer, 120, company_record()[TBUT::UTFP] - 9, "", "INC");
    move(bank, customer, 7, day_of_year(3), "", "INC");  // typed before the new year was open
    work_on_previous_year(false);
    // Printing stops at day 3, so the money on account lies on both sides of the mark: 120 and 7
    // before it, 30 after it.
    print_books(day_of_year(3));
    move(bank, customer, 30, day_of_year(9), "", "INC");
    // 120 + 7 + 30 = 157. The fixture's receipt of 500 names an item and therefore doesn't count
    // as money on account.
    EXPECT_EQ(on_account(), "157.00");
    close_year();
    EXPECT_EQ(on_account(), "157.00");
    expect_one_year();
}

// Each case sets up one obstacle, expects its answer and its words, and clears it again before the
// next. The cases run on the same company, so one that isn't put right would answer for those
// after it.
TEST_F(YearClosing, says_what_it_waits_for_and_changes_nothing)
{
    const auto status = [](const auto& field, const auto& value) {
        change_status([&](auto kept) { kept.set(field, value); });
    };
    const auto fixed = [](const auto& field, std::string_view value) {
        auto codes = record_by_id<TBXF::Stored>(1);
        codes.set(field, value);
        EXPECT_TRUE(store_record(codes).ok());
    };
    // The argument serves only to name the record type, which a call of a generic lambda can't
    // easily spell out. The walk keeps the record it met last, so arrange must have stored one:
    // with none the optional would be empty when it is read.
    const auto remove_last = []<class Of>(const Of&) {
        std::optional<Filed<Of>> last;
        for (const auto& record : scan(KeyValue<Of>()))
            last = record;
        EXPECT_TRUE(remove_record(*last).ok());
    };
    // Read before a case changes the status, because the first case needs it to put the printed
    // mark back.
    const DayNumber years_end = company_record()[TBUT::UTFP];
    // These two carry a number from a case's arrange to its put_right, so they live outside the
    // table and are captured by reference.
    std::int32_t opening = 0;
    std::int32_t colleague = 0;
    const std::int32_t own = database::client_session();
    // The text in said is only a part of the message. In the first case the journal is printed to
    // 20 March, one day short of the fixture's receipt on day 80: 31 + 28 + 21 gives 21/03/2026,
    // the date the message asks for.
    const struct {
        const char* said;
        std::int32_t answer;
        std::function<void()> arrange;
        std::function<void()> put_right;
    } cases[] = {
        {"Prima nota.\n\nLe registrazioni si tolgono quando il libro giornale è definitivo: stampalo fino al "
         "21/03/2026",
            refusal::previous_year_movements,
            [&] { status(SYST::journal_printed_to, day_number(2026, 3, 20)); },
            [&] { status(SYST::journal_printed_to, years_end); }},
        {"Prima chiudi l'anno IVA 2026", refusal::previous_year_movements,
            [&] { status(SYST::vat_year, 2026); }, [&] { status(SYST::vat_year, 2027); }},
        {"Conferma o elimina i documenti in sospeso", refusal::previous_year_movements,
            [&] { EXPECT_GT(store_record(Record<DBDF::Stored>().set(DBDF::previous_year), 0).code, 0); },
            [&] { remove_last(DBDF::Stored()); }},
        {"Consolidamento delle giacenze", refusal::previous_year_movements,
            [&] { EXPECT_GT(store_record(Record<DBMV::Stored>().set(DBMV::previous_year), 0).code, 0); },
            [&] { remove_last(DBMV::Stored()); }},
        {"del 02/01/2027 apre già i conti", refusal::accounts_already_opened,
            [&] {
                // "APE" is the reason that the company's fixed codes name for opening entries, so
                // this entry already opens the accounts in the new year.
                JournalEntry typed = new_entry(DBPN::general, "APE", day_of_year(2));
                typed.rows = {{bank, capital, {}, 5, 5}};
                opening = written(typed).number();
            },
            [&] { EXPECT_EQ(ZRTDeleteArc(DBPN::code, opening), 0); }},
        {"manca un conto per l'apertura", refusal::opening_accounts_missing, [&] { fixed(TBXF::FXUT, ""); },
            [&] { fixed(TBXF::FXUT, profit); }},
        {"manca la causale di apertura", refusal::opening_reason_missing,
            [&] { fixed(TBXF::opening_reason, "INC"); }, [&] { fixed(TBXF::opening_reason, "APE"); }},
        {"solo il computer in cui si trova", refusal::closing_needs_archive,
            [] { process_mode = ProcessMode::client; }, [] { process_mode = ProcessMode::server; }},
        {"nessun altro sia collegato", refusal::must_be_alone,
            [&] {
                // The second login becomes the current session, so the test must go back to its
                // own before it tries to close.
                colleague = ZRTInternalLogin(0);
                database::use_client_session(own);
            },
            [&] {
                // The logout ends the current session. Without this switch the test would log
                // itself out and leave the colleague connected.
                database::use_client_session(colleague);
                EXPECT_TRUE(ZRTLogout().ok());
                database::use_client_session(own);
            }},
    };
    // A refusal may come with the offer of a copy. Declining it is what lets the check for no
    // copies hold.
    desk.agrees = [](std::string_view) { return false; };
    for (const auto& one : cases) {
        one.arrange();
        // Taken after arrange, since one of the cases posts an entry itself.
        const auto before = ledger_of_company();
        // Otherwise words said in an earlier case could satisfy the search below.
        desk.said.clear();
        EXPECT_EQ(partenza_chiusura_esercizio(), one.answer) << one.said;
        EXPECT_TRUE(std::ranges::any_of(
            desk.said, [&](const std::string& text) { return text.find(one.said) != text.npos; }))
            << one.said << '\n'
            << testing::PrintToString(desk.said);
        EXPECT_TRUE(ledger_of_company() == before) << one.said;
        EXPECT_EQ(copies(), 0) << one.said;
        one.put_right();
    }
    desk.agrees = {};
    // Only a closing that now succeeds shows that the refusals left nothing behind.
    close_year();
}

TEST_F(YearClosing, offers_a_copy_before_documents_are_deleted)
{
    // One pending document is enough to refuse the closing. The desk agrees here, so the copy is
    // made although the year stays open.
    EXPECT_GT(store_record(Record<DBDF::Stored>().set(DBDF::previous_year), 0).code, 0);
    const auto before = ledger_of_company();
    EXPECT_EQ(partenza_chiusura_esercizio(), refusal::previous_year_movements);
    EXPECT_EQ(desk.said.back(),
        "I due esercizi restano nell'archivio Prova-2026: lo apri con Archivi > Apri archivio.");
    EXPECT_TRUE(ledger_of_company() == before);
    reopen(path_of("Prova-2026"));
    EXPECT_TRUE(ledger_of_company() == before);
}

// What can't be read can't be kept either.
TEST_F(YearClosing, a_damaged_archive_keeps_both_years)
{
    const std::string archive = scratch / "Prova.SOLV";
    // The archive is changed through a connection of the test's own, so the company lets go of it
    // first.
    ZRTServerUnloadCompany(0, 0);
    // The bits of place from 48 upwards hold the archive's number, so only the records of TBZO are
    // hit. SQLite counts from 1 in substr, so each of them loses its first byte.
    database::execute(database::connect(archive, SQLITE_OPEN_READWRITE).get(),
        ("UPDATE record SET data = substr(data, 2) WHERE place >> 48 = "
            + std::to_string(database::find_archive(id("TBZO"))->number))
            .c_str());
    reopen(archive);
    // Read after the damage, so the comparison shows what the closing did and not what the test
    // did.
    const auto before = ledger_of_company();
    EXPECT_EQ(partenza_chiusura_esercizio(), database::code::archive_damaged);
    EXPECT_TRUE(desk.said.back().starts_with("L'esercizio precedente resta aperto.\n")) << desk.said.back();
    EXPECT_TRUE(ledger_of_company() == before);
    EXPECT_EQ(copies(), 0);
}

TEST_F(YearClosing, a_stop_at_any_step_leaves_the_year_whole)
{
    const auto before = ledger_of_company();
    int steps = 0;
    // Stops later each time until the closing is no longer cancelled. Steps grow by 1 + steps /
    // 20: one by one up to 20, then 22, 24 and so on to 40, then 43.
    for (desk.stop_after = steps; partenza_chiusura_esercizio() == database::code::cancelled;
         desk.stop_after = steps += 1 + steps / 20) {
        ASSERT_TRUE(ledger_of_company() == before) << steps;
        ASSERT_EQ(copies(), 0) << steps;
        ASSERT_LT(steps, 5000);
    }
    // Guards against a closing that hardly ever asks whether to stop, with which the loop would
    // have proved little.
    EXPECT_GT(steps, 5);
    EXPECT_FALSE(company_status()[SYST::previous_year_open]) << desk.said.back();
}

TEST_F(YearClosing, whichever_write_fails_the_year_stays_whole)
{
    const auto before = ledger_of_company();
    // SQLite runs automatic extensions when a connection is opened. The company's connection is
    // open already and keeps its hook, while connections opened from here on get none.
    sqlite3_reset_auto_extension();  // the copy's writes don't count
    int nth = 3;                     // a lost mark in the journal stops nothing
    // Moves the refused write on by one until a closing succeeds, which means that nth lies beyond
    // the writes that can stop it.
    for (refuse_write(nth); !partenza_chiusura_esercizio().ok(); refuse_write(++nth)) {
        // Lifted before the checks, so that they don't run into the refusal.
        refuse_write(0);
        ASSERT_TRUE(ledger_of_company() == before) << nth;
        ASSERT_EQ(copies(), 0) << nth;
        ASSERT_LT(nth, 1000);
    }
    EXPECT_GT(nth, 20);
    expect_one_year();
}

TEST_F(YearClosing, a_full_disk_leaves_the_year_whole_and_no_copy)
{
    ZRTServerUnloadCompany(0, 0);
    // Put in place while the company is unloaded, so that the archive is opened through it. For
    // the same reason the test unloads the company again at its end, before this object goes.
    const TestedDisk disk;
    reopen(scratch / "Prova.SOLV");
    const auto before = ledger_of_company();
    int failures = 0;
    int full = 0;
    // The growing step mixes even and odd numbers: 12, 14, 16, 18, 20, 23, 26, 29. Even ones fail
    // with EIO and odd ones with ENOSPC, so both errors get their turn.
    for (int nth = 12; company_status()[SYST::previous_year_open]; nth += 1 + nth / 10) {
        {
            // Lives only in this block, because the ledger check after it reads files too and must
            // not be the call that fails.
            const FailingCall failing(nth, nth % 2 ? ENOSPC : EIO);
            const Result closed = partenza_chiusura_esercizio();
            failures += !closed.ok();
            if (closed.ok())
                break;
            full += closed == file_error::disk_full;
            // The user reads of a full disk exactly when that was the error. An EIO must not be
            // told as one.
            EXPECT_EQ(closed == file_error::disk_full,
                desk.said.back().find("Il disco è pieno") != std::string::npos)
                << closed.code << desk.said.back();
        }
        ASSERT_TRUE(ledger_of_company() == before) << nth;
        ASSERT_EQ(copies(), 0) << nth;
    }
    EXPECT_GT(failures, 5);
    EXPECT_GT(full, 1);
    expect_one_year();
    ZRTServerUnloadCompany(0, 0);
}

// The address check keeps it for a while, and a child would copy all of that page by page.
void forget_freed_memory()
{
#ifdef __SANITIZE_ADDRESS__
    __sanitizer_purge_allocator();
#endif
}

TEST_F(YearClosing, a_kill_leaves_it_whole_or_closed_and_each_copy_opens)
{
    {
        // One commit serves the thousand entries below.
        Transaction quickly;
        work_on_previous_year(true);
        change_status([](auto status) { status.set(SYST::journal_printed_to, 0); });
        for (int n = 0; n < 1000; ++n)
            written(transfer("GIRO", bank, capital, {}, "1"));
        work_on_previous_year(false);
        print_books(company_record()[TBUT::UTFP]);
        ASSERT_TRUE(quickly.commit().ok());
    }
    const auto before = ledger_of_company();
    std::mt19937 dice(20);
    int closed = 0;
    const std::string archive = scratch / "Prova.SOLV";
    const std::string kept = scratch / "kept";
    // Unloaded so that the file is closed when it is copied. The rounds restore the archive from
    // this copy.
    ZRTServerUnloadCompany(0, 0);
    std::filesystem::copy_file(archive, kept);
    reopen(archive);
    for (int round = 0; round < 20 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // An SQLite connection must not be carried into a forked process, so the company is closed
        // here and the child opens it for itself.
        ZRTServerUnloadCompany(0, 0);
        const unsigned deadly = dice() % 800;
        forget_freed_memory();
        const bool was_killed = is_killed(
            deadly, [&] { reopen(archive); }, [] { return partenza_chiusura_esercizio().ok(); });
        reopen(archive);
        // The year may still be open only if the child was killed. A closed year is right either
        // way, since the kill may have come after the closing was finished.
        if (company_status()[SYST::previous_year_open]) {
            EXPECT_TRUE(was_killed);
            EXPECT_TRUE(ledger_of_company() == before);
            // The archive still has both years and goes into the next round as it is. Only a
            // closed one has to be restored.
            continue;
        }
        expect_one_year();
        ++closed;
        ZRTServerUnloadCompany(0, 0);
        std::filesystem::copy_file(kept, archive, std::filesystem::copy_options::overwrite_existing);
        reopen(archive);
    }
    // At least six of the twenty rounds must have kept the year open, or the kills came too late
    // to test much.
    EXPECT_LT(closed, 15);
    reopen(archive);
    close_year();
    // Copies pile up over the rounds, from closings that finished and from some that were killed.
    // A folder without an archive is passed over, but an archive that is there must open and hold
    // both years.
    for (const auto& folder : std::filesystem::directory_iterator(scratch / "home/norvo"))
        if (const std::string copy = path_of(folder.path().filename()); std::filesystem::exists(copy)) {
            reopen(copy);
            EXPECT_TRUE(ledger_of_company() == before) << copy;
        }
}

}
}
