// Whatever is done in whichever area, and whatever cuts it short, the books add up.
#include "clerk.h"
#include "ledger_audit.h"
#include "seeds.h"

#include "database/protocol.h"
#include "kt4/platform/desktop.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_year.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/backup_file.h"
#include "norvo/upkeep/exposure_check.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBEF.h"
#include "tests/database/killed_work.h"
#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

using rules::Dec;
using rules::DocumentKind;

// An invoice is named by its year and its number.
std::string name_of(DayNumber date, const std::string& reference)
{
    // The year belongs to the name because a number can come back in another year: number 5 of
    // 2027 gives "2027 5". Entries, bills and documents are named alike, which is what lets them
    // be compared.
    return std::to_string(calendar_date(date).year) + ' ' + reference;
}

// Deleting a document leaves what it has posted, so all numbers that were given have their entry.
void expect_documents_posted_whole()
{
    // Adds up what the ledger and the bills hold under each name, then holds the documents against
    // both. A missing entry or bill isn't passed over: looking up an unknown name yields zero,
    // which then differs from the total.
    std::map<std::string, Dec> entries, bills;
    for (const auto& head : scan(DBPN::by_register("V1"))) {
        JournalEntry entry;
        // A failure here leaves this function only; the other parts of the audit still run.
        ASSERT_GE(read_entry(head.id, entry), 0);
        const std::string name = name_of(head[DBPN::date], head[DBPN::document]);
        EXPECT_TRUE(entries.emplace(name, taxable_of(entry) + vat_of(entry)).second) << name << " twice";
    }
    for (const auto& bill : scan(DBEF::by_number())) {
        const auto invoice = bill[DBEF::document[0]];
        Dec& sum = bills[name_of(invoice[DBEF::Document::date], invoice[DBEF::Document::reference])];
        sum = sum + bill[DBEF::amount].euro;
    }
    // The ledger must hold as many entries as these two types have given numbers. With 7 and 3 for
    // 02, and 1 and 0 for NC, that makes 11.
    std::int32_t given = 0;
    for (const char* code : {"02", "NC"}) {
        const auto type = find_record(TBTD::by_code(code));
        given += type[TBTD::TDu1] + type[TBTD::TDu2];
    }
    EXPECT_EQ(std::ssize(entries), given);
    for (const auto& head : scan(DBDF::by_internal_number())) {
        const std::string name = name_of(head[DBDF::date], reference_of(head));
        // Confirmed or not, a document has its movement unless it is marked as moved elsewhere.
        EXPECT_EQ(has_record(DBMV::by_document(head.id)), !head[DBDF::moved_elsewhere]) << name;
        if (!head[DBDF::confirmed] || kind_of(head) == DocumentKind::delivery_note)
            continue;
        const Dec total = head[DBDF::total].euro;
        // An invoice of 122,00 on RB3060 terms must have bills of 122,00 in all; a credit note of
        // the same amount must have none.
        const bool has_bills = head[DBDF::payment] == "RB3060" && kind_of(head) == DocumentKind::invoice
            && total.sign() > 0;  // what is owed to him isn't collected
        EXPECT_EQ(entries[name].at(2).text(), total.at(2).text()) << name;
        EXPECT_EQ(bills[name].at(2).text(), (has_bills ? total : Dec()).at(2).text()) << name;
    }
}

// Works out afresh what each party has in notes to be invoiced and in bills, and compares it with
// the figures kept on the party's card. The last loop goes over the parties and not over the sums,
// so a figure left behind on a party with nothing open is found too: 0 is expected there.
void expect_exposures_of_notes_and_bills()
{
    std::map<std::string, Dec> notes, bills;
    for (const auto& head : scan(DBDF::by_internal_number()))
        if (get_stato_docfisc(head) == DocumentState::to_invoice)
            notes[head[DBDF::party]] = notes[head[DBDF::party]] + head[DBDF::total].euro;
    for (const auto& bill : scan(DBEF::by_number()))
        bills[bill[DBEF::party]] = bills[bill[DBEF::party]] + bill[DBEF::amount].euro;
    for (const auto& party : scan(DBCF::by_code())) {
        const std::string code = party[DBCF::CFCD];
        EXPECT_EQ(party[DBCF::CFf3].euro.at(2).text(), notes[code].at(2).text()) << code;
        EXPECT_EQ(party[DBCF::CFf2].euro.at(2).text(), bills[code].at(2).text()) << code;
    }
}

// Each row that takes lots is covered by them, no lot outlives its row, and both name the same document.
void expect_lots_of_movements()
{
    // Starts each row with its pieces and takes off its lots: 10 pieces with lots of 6 and 4 end
    // at 0. Pieces without a lot leave a rest above 0. A lot whose row is gone starts from nothing
    // and ends below 0, so it is found as well.
    std::map<std::pair<std::int32_t, int>, Dec> uncovered;
    for (const auto& movement : scan(DBMV::by_number())) {
        // Asking about loads is enough, as Firm puts lots in use for loads and unloads alike.
        if (lots_in_use(LotUse::load, movement[DBMV::date]) == LotUse::none)
            continue;
        for (const auto& row : scan(DBRM::by_head(movement.id)))
            if (row[DBRM::article] == Clerk::with_lots)
                uncovered[{movement.id, row[DBRM::row]}] = rules::pieces_of(row);
        const auto lots = find_record(DBML::by_number(get_mlnumint_from_mvnumint(movement.id)));
        if (lots && movement[DBMV::automatic]) {
            EXPECT_EQ(lots[DBML::note_number], movement[DBMV::note_number]);
            EXPECT_EQ(lots[DBML::invoice_number], movement[DBMV::invoice_number]);
        }
    }
    for (const auto& row : scan(DBRT::by_head())) {
        Dec& left = uncovered[{row[DBRT::movement], row[DBRT::movement_row]}];
        left = left - row[DBRT::quantity];
    }
    for (const auto& [row, left] : uncovered)
        EXPECT_EQ(left.sign(), 0) << "row " << row.second << " of movement " << row.first;
}

// Runs the program's own verifications over the same books. An answer of 0 means that nothing
// differs; the callbacks name the movement or article that does, so that a failure can be traced.
void expect_own_checks_to_find_nothing()
{
    EXPECT_EQ(verifica_giacenze({}), 0);
    EXPECT_EQ(verifica_lotti({}), 0);
    EXPECT_EQ(compare_lots_with_rows([] { return true; },
                  [](const RowDifference& found) { ADD_FAILURE() << found.movement.id; }),
        0);
    EXPECT_EQ(verifica_ordini({.differs =
                                   [](const OrderDifference& found) {
                                       ADD_FAILURE() << found.article << ": " << found.kept.text()
                                                     << " kept, " << found.found.text() << " found";
                                   }}),
        0);
    ExposureCheck exposures;
    EXPECT_EQ(check_exposures(exposures, [](std::string_view) { return true; }), 0);
    EXPECT_EQ(exposures.log, "");
    for (const int year : {2026, 2027})
        for (const char* book : {"V1", "A1"})
            EXPECT_EQ(chkprotiva(book, {Kt2ToDate(year, 1, 1), Kt2ToDate(year, 12, 31)}), 0u) << book;
    // Has to exist before the check runs. That one reports by printing, so its words for an item
    // not found are searched for in the print.
    const Printed printed;
    check_primanota_paperte();
    EXPECT_EQ(printed.text().find("non trovata"), std::string::npos) << printed.text();
}

// A company archive in a scratch folder, with clerks who work on it and the events that may come
// between: text export, backup, year change, exchange with a branch. A test lets a clerk work,
// lets an event happen, then calls audit(), or audit_what_is_left() once documents have been
// purged. The constructor leaves the archive open; write_copy() and take_copy_back() leave it to
// the caller to close it first and open it afterwards.
class Firm : public Cards {
protected:
    Firm()
        : Cards("counter")
    {
        // Later than any day the tests give their clerks; the last of those is 10 March 2027.
        platform::set_today(std::chrono::year(2027) / 3 / 31);
        EXPECT_GE(upd_zrt_user_data(YearToOpen::current), 0);
        const DayNumber first_day = Clerk(0).today;
        company_status().set(SYST::lots_on_loads).set(SYST::lots_on_unloads).set(SYST::checks_lot_stock);
        company_status().set(SYST::LGID, first_day).set(SYST::SLGD, first_day);
        EXPECT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    }
    ~Firm() override { xx_do_local_set({}); }

    static void close_archive() { ZRTServerUnloadCompany(0, 0); }
    void open_archive() { open_archive(scratch / "Prova.SOLV"); }
    // Loads the archive, logs in, opens the company and reads the user's data, in this order. A
    // failed ASSERT ends this call but not the test.
    static void open_archive(const std::string& path)
    {
        ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
        ASSERT_GT(ZRTInternalLogin(0), 0);
        open_company();
        ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }

    static void work(Clerk& clerk, int steps)
    {
        for (; steps > 0; --steps)
            ignore(clerk.do_anything(), "taken or refused, the books must add up");
    }

    // ---- What comes between the saves

    // Answers how many cards there are.
    std::int32_t leave_as_text_and_come_back(Code code)
    {
        SCOPED_TRACE(code_text(code));
        const FileSpec text = scratch / "cards.txt";
        const archinfo& cards = archive(code);
        // Both directions use the same fields. The cards come back over themselves, so the second
        // export must count as many as the first; a higher count would mean that a card came back
        // as a new one. Whether their contents survived is for the audit that follows.
        const TextExport all {.archive = &cards, .fields = all_text_fields(cards)};
        const Result count = do_export(all, text);
        EXPECT_GE(do_import({.archive = &cards, .fields = all.fields}, text), 0);
        EXPECT_EQ(do_export(all, text), count);
        return count;
    }

    // Keeps balances and stocks as text, so that two moments can be compared with ==. Parties and
    // articles share the map: if one of each had the same code, the article would replace the
    // party.
    static std::map<std::string, std::string> figures()
    {
        std::map<std::string, std::string> all;
        for (const auto& party : scan(DBCF::by_code()))
            all[party[DBCF::CFCD]] = party[DBCF::totals[0]][DBCF::Totals::balance].text();
        for (const auto& article : scan(DBMG::by_code()))
            all[article[DBMG::MGCD]] = giacenza(article[DBMG::stock[0]]).text();
        return all;
    }
    // The archive is closed for both.
    void write_copy() { ASSERT_EQ(write_backup(own_archive, copy, "Prova.SOLV", 1), 0); }
    void take_copy_back()
    {
        BackupHeader header;
        ASSERT_EQ(read_backup_header(copy, header), 0);
        ASSERT_EQ(restore_one_backupfile(copy, own_archive, 0, header), 0);
    }

    // Gathers the numbers before anything is done with them, because the callers delete and purge
    // documents and would otherwise change the archive while scanning it.
    static std::vector<std::int32_t> documents_of_previous_year()
    {
        std::vector<std::int32_t> numbers;
        for (const auto& head : scan(DBDF::by_internal_number()))
            if (head[DBDF::previous_year])
                numbers.push_back(head.id);
        return numbers;
    }
    // One that waits goes. If its goods came back and have been sold again, it can't: it is confirmed, and a
    // delivery note invoiced.
    static void settle_document(std::int32_t number, DayNumber last_day)
    {
        // Reads the record anew at each call, since confirming and invoicing change its state.
        const auto state = [=] { return get_stato_docfisc(record_by_id<DBDF::Stored>(number)); };
        // Deleting is tried first for whatever isn't closed, a delivery note that waits for its
        // invoice included.
        if (state() == DocumentState::closed || ZRTDeleteArc(DBDF::code, number).ok())
            return;
        EXPECT_GE(confirm_document(number, {{}, [](const Document&) { return true; }}), 0) << number;
        if (state() == DocumentState::to_invoice) {
            Clerk clerk(0);
            // The invoice must fall in the year that is about to be closed.
            clerk.today = last_day;
            Document note;
            EXPECT_GE(read_card(number, note), 0);
            EXPECT_GE(clerk.invoice({note}), 0) << number;
        }
        EXPECT_EQ(state(), DocumentState::closed) << number;
    }

    // What a person does before it: no document waits, the stock is consolidated, the books are printed.
    void close_year_before()
    {
        // Needs the new year to be open already. The work is switched to the old year and back
        // again before the closing itself, and the calculation settings are set anew after each
        // switch.
        const DayNumber last_day = Kt2ToDate(2026, 12, 31);
        zrt_udp.previous_year = true;
        set_calculation_settings();
        for (const std::int32_t number : documents_of_previous_year())
            settle_document(number, last_day);
        // Asked for again, because settling has deleted some documents and may have added
        // invoices, which must be purged too.
        for (const std::int32_t number : documents_of_previous_year())
            EXPECT_GE(purge_document(number), 0) << number;
        EXPECT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
        // Movements are made final up to the same day as the cut-off of the consolidation below.
        company_status().set(SYST::movements_final_to, last_day).set(SYST::journal_printed_to, last_day);
        EXPECT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
        AnnualSettlement vat;
        EXPECT_TRUE(calculate_year(vat).ok());
        EXPECT_TRUE(close_vat_year(vat).ok());
        EXPECT_TRUE(unlink_open_items({1, last_day}).ok());
        RIPG::Options wanted;
        wanted.cut_off = last_day;
        EXPECT_GE(ConsolidationPanel().run(wanted), 0) << desk.said.back();
        zrt_udp.previous_year = false;
        set_calculation_settings();
        // The call that opened the new year earlier now closes the old one, after which
        // previous_year_open is no longer set.
        ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back();
        EXPECT_FALSE(company_status()[SYST::previous_year_open]) << desk.said.back();
    }

    // Two installations of one firm; one of them is open.
    void open_side(const std::string& path)
    {
        // Both sides go by the name Prova and are told apart by their folders.
        zrt_udp.company_file = path;
        zrt_udp.archive_name = "Prova";
        open_archive(path);
        set_company_open(true);
    }
    // The counterpart of open_side(), to be called before the other side is opened.
    static void leave_side()
    {
        stop_auto_import();
        set_company_open(false);
        close_archive();
    }
    void found_branch()
    {
        // Also makes the folder that the copied archive goes into; without it copy_file would
        // throw.
        std::filesystem::create_directories(incoming);
        close_archive();
        std::filesystem::copy_file(own_archive, branch);
        open_side(own_archive);
        // Exports begin after the copy: the branch has what came before in its own file and
        // receives what comes later as cards.
        company_status().set(SYST::exports_new_cards).set(SYST::exported_archives, 0x7F);
        ASSERT_EQ(begin_exports(company_status(), 0), 0);
        ASSERT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    }
    // Answers how many files have arrived. The own archive is open before and after.
    int send_to_branch(const std::function<void()>& audit_there)
    {
        // The files are written while the own archive is open. Then they are moved by hand from
        // one side's folder to the other's, in place of whatever carries them between two real
        // installations.
        export_saved_cards();
        leave_side();
        int files = 0;
        for (const auto& file : std::filesystem::directory_iterator(sent))
            if (file.is_regular_file()) {
                std::filesystem::rename(file, incoming / file.path().filename());
                ++files;
            }
        open_side(branch);
        // Goes on until a call finds nothing more to take in.
        while (do_auto_import(incoming.string() + '/')) { }
        {
            SCOPED_TRACE("there");
            audit_there();
        }
        leave_side();
        open_side(own_archive);
        return files;
    }

    static void audit()
    {
        expect_documents_posted_whole();
        expect_lots_of_movements();
        audit_what_is_left();
    }
    // Also where documents have lost their entries, and lots their movements.
    static void audit_what_is_left(const Years& years = both_years)
    {
        expect_balances_of_rows(years);
        expect_items_of_balances(years);
        expect_exposures_of_notes_and_bills();
        expect_own_checks_to_find_nothing();
    }

    // Keeps the messages of the program in said; the last one explains a refusal when an assertion
    // fails.
    Unattended desk;
    const FileSpec own_archive = scratch / "Prova.SOLV", copy = (scratch / "Prova_1") + backup_ending;
    const FileSpec branch = scratch / "there/Prova.SOLV";
    const std::filesystem::path sent = scratch / "Prova_Out", incoming = scratch / "there/Prova_In";
};

TEST_F(Firm, two_sessions_work_over_the_turn_of_a_year)
{
    constexpr int steps = 2000;
    std::int32_t sessions[] = {database::client_session(), ZRTInternalLogin(0)};
    open_company();
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    Clerk clerk(7);
    DayNumber today = clerk.today;
    int taken = 0;
    for (int step = 1; step <= steps && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        // This gives 1, 0, 0 for steps 1, 2, 3, so the second session does one step in three.
        database::use_client_session(sessions[step % 3 % 2]);
        if (step == steps / 2) {  // which waits until one works alone
            database::use_client_session(sessions[1]);
            ASSERT_TRUE(ZRTLogout().ok());
            database::use_client_session(sessions[0]);
            ASSERT_TRUE(partenza_chiusura_esercizio().ok());
            // Logging in again gives a new session number, so the old one must not be used any
            // more.
            sessions[1] = ZRTInternalLogin(0);
            today = Kt2ToDate(2027, 1, 2);
        }
        today += step % 15 == 0;
        // After the turn, some of the work goes back to the old year: steps 1200 to 1239, for
        // instance, are dated 31 December 2026.
        zrt_udp.previous_year = step > steps / 2 && step % 200 < 40;
        set_calculation_settings();
        clerk.today = zrt_udp.previous_year ? Kt2ToDate(2026, 12, 31) : today;
        taken += clerk.do_anything().ok();
        if (step % 100 == 0)
            audit();
    }
    // Books in which everything was refused would add up as well, so more than 1000 of the 2000
    // steps must have been taken, and lot L1 must have been drawn on.
    EXPECT_GT(taken, steps / 2);
    EXPECT_GT(find_record(DBLO::by_article(Clerk::with_lots, "L1"))[DBLO::unloaded].sign(), 0);
}

TEST_F(Firm, a_kill_leaves_each_document_posted_whole_or_not_at_all)
{
    std::mt19937 dice(3);
    for (unsigned round = 0; round < 80 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Closed because the work to be killed opens the archive itself. The rounds share one
        // archive, so each begins with what the last kill left.
        close_archive();
        const auto deadly = static_cast<unsigned>(dice() % 100);
        ASSERT_TRUE(is_killed(
            deadly, [this] { open_archive(); },
            [=]() -> bool {
                // Has no end of its own and runs until it is killed.
                for (Clerk clerk(round);;)
                    ignore(clerk.do_anything(), "taken or refused, the books must add up");
            }));
        open_archive();
        audit();
    }
}

TEST_F(Firm, a_kill_leaves_the_stock_consolidated_whole_or_not_at_all)
{
    RIPG::Options wanted;
    wanted.cut_off = Kt2ToDate(2026, 3, 31);
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::movements_final_to, wanted.cut_off)), 0);
    unsigned deadly = 0;
    // Tries 0, 1, 2 and so on until a run gets through, so no earlier point is left out.
    for (bool is_done = false; !is_done && !HasFailure(); ++deadly) {
        SCOPED_TRACE(deadly);
        close_archive();
        const bool was_killed = is_killed(
            deadly, [this] { open_archive(); }, [&] { return ConsolidationPanel().run(wanted).ok(); });
        open_archive();
        // Read from the reopened archive and not from the run, since a kill may also come after
        // the work is complete.
        is_done = company_status()[SYST::consolidated_to] == wanted.cut_off;
        EXPECT_TRUE(was_killed || is_done);
        // Movement 1 is there before the consolidation and gone after it, while the stock of 6 is
        // the same either way.
        EXPECT_NE(has_record(DBMV::by_number(1)), is_done);
        EXPECT_EQ(giacenza(find_record(DBMG::by_code("MAC"))[DBMG::stock[0]]), Dec(6));
        EXPECT_EQ(verifica_giacenze({}), 0);
    }
    // deadly has counted the runs, the last included, so at least three must have been cut short
    // before one got through.
    EXPECT_GT(deadly, 3u);
}

TEST_F(Firm, a_disk_that_fails_leaves_each_document_posted_whole_or_not_at_all)
{
    close_archive();
    // Must be there before the archive is opened and outlast it, hence the closing above and the
    // one at the end.
    const TestedDisk disk;
    open_archive();
    Clerk clerk(5);
    std::mt19937 dice(5);
    int failures = 0;
    for (int step = 1; step <= 600 && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        {
            // Chooses one of the next twenty calls to fail, with a full disk on odd steps and an
            // I/O error on even ones. A step with fewer calls goes through untouched, which is why
            // failures are counted. The block ends this before the audit reads.
            const FailingCall failing(static_cast<int>(dice() % 20), step % 2 ? ENOSPC : EIO);
            ignore(clerk.do_anything(), "taken or refused, the books must add up");
            failures += failing.failed();
        }
        if (step % 100 == 0)
            audit();
    }
    EXPECT_GT(failures, 50);
    // Opened anew, so that the audit sees what has reached the disk and not what was still in
    // memory.
    close_archive();
    open_archive();
    audit();
    close_archive();
}

// There are seven, so the 28 rounds of the next test take each of them four times.
constexpr Code archives_as_text[]
    = {DBDF::code, DBMV::code, DBPN::code, DBOR::code, DBAQ::code, DBCF::code, DBMG::code};

TEST_F(Firm, cards_leave_as_text_and_come_back)
{
    Clerk clerk(11);
    for (int round = 0; round < 28 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        work(clerk, 30);
        EXPECT_GT(leave_as_text_and_come_back(
                      archives_as_text[static_cast<std::size_t>(round) % std::size(archives_as_text)]),
            0);
        audit();
    }
}

TEST_F(Firm, a_backup_brings_back_the_books_of_its_day)
{
    Clerk clerk(12);
    for (int round = 0; round < 5 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        work(clerk, 100);
        const auto before = figures();
        close_archive();
        write_copy();
        open_archive();
        work(clerk, 100);
        // Without a difference here, finding the old figures after the restore would prove
        // nothing.
        EXPECT_NE(figures(), before);
        close_archive();
        take_copy_back();
        open_archive();
        EXPECT_EQ(figures(), before);
        audit();
    }
}

TEST_F(Firm, a_year_is_closed_and_the_next_one_goes_on)
{
    // Moves the user's data folder into scratch, so that the test leaves nothing behind in the
    // real one.
    setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
    zrt_udp.archive_name = "Prova";
    Clerk clerk(13);
    work(clerk, 400);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back();
    clerk.today = Kt2ToDate(2027, 1, 2);
    work(clerk, 200);
    audit();
    close_year_before();
    audit_what_is_left(year_after_closing);
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        work(clerk, 100);
        audit_what_is_left(year_after_closing);
    }
    unsetenv("XDG_DATA_HOME");
}

// Works from 30 December into January with the new year still unopened. Its audit() hides the one
// of Firm, which isn't virtual, and checks years and numbers in place of
// expect_documents_posted_whole().
class LateOpening : public Firm, public testing::WithParamInterface<unsigned> {
protected:
    static inline const DayNumber first_day = Kt2ToDate(2026, 12, 30);
    // The flag must follow the date: set for 31 December 2026, clear for 1 January 2027. This
    // holds once the new year has been opened; before that, cards of January count in the old one.
    template <class Of>
    static void expect_in_its_year(const TypedField<Of, holds::Date>& date, const Bit<Of>& previous_year)
    {
        for (const auto& card : scan(KeyValue<Of>()))
            EXPECT_EQ(card[previous_year], card[date] < Kt2ToDate(2027, 1, 1))
                << MGetString(Of::code) << card.id;
    }
    // An invoice's number stays in the ledger when its document is gone.
    static void expect_numbers_once()
    {
        // The type in front keeps the kinds apart, so a selling and a buying order may both be
        // number 5 of 2027.
        std::set<std::string> given;
        const auto expect_new = [&](const std::string& type, DayNumber date, const std::string& number) {
            EXPECT_TRUE(given.insert(type + name_of(date, number)).second) << type << name_of(date, number);
        };
        for (const auto& entry : scan(DBPN::by_register("V1")))
            expect_new("", entry[DBPN::date], entry[DBPN::document]);
        for (const auto& order : scan_from(DBOR::by_date(first_day)))
            if (order[Selling::confirmed])
                expect_new("OC", order[DBOR::date], std::to_string(order[DBOR::number]));
        for (const auto& order : scan_from(DBAQ::by_date(first_day)))
            if (order[Buying::confirmed])
                expect_new("OF", order[DBAQ::date], std::to_string(order[DBAQ::number]));
    }
    static void audit()
    {
        expect_in_its_year(DBPN::date, DBPN::previous_year);
        expect_in_its_year(DBMV::date, DBMV::previous_year);
        expect_in_its_year(DBDF::date, DBDF::previous_year);
        expect_numbers_once();
        expect_lots_of_movements();
        audit_what_is_left();
    }
};

// What is sold, bought and paid in January counts in the old year until somebody opens the new one.
TEST_P(LateOpening, takes_january_along_and_gives_no_number_twice)
{
    Clerk clerk(GetParam());
    clerk.today = first_day;
    work(clerk, 200);
    for (const int day : {4, 5, 8}) {
        clerk.today = Kt2ToDate(2027, 1, day);
        work(clerk, 60);
    }
    ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back();
    audit();
    for (int round = 0; round < 8 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Rounds 3 and 7 go back to the old year. The others are dated 9 January, after the last
        // day worked before the opening.
        zrt_udp.previous_year = round % 4 == 3;
        set_calculation_settings();
        clerk.today = zrt_udp.previous_year ? Kt2ToDate(2026, 12, 31) : Kt2ToDate(2027, 1, 9);
        work(clerk, 50);
        audit();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, LateOpening, seeds(2));

class SecondInstallation : public Firm, public testing::WithParamInterface<unsigned> { };

TEST_P(SecondInstallation, has_books_that_add_up_too)
{
    found_branch();
    Clerk clerk(GetParam());
    for (int round = 0; round < 6 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        work(clerk, 80);
        audit();
        // More than two files must arrive each round, or the audit of the branch would say little
        // about the exchange.
        EXPECT_GT(send_to_branch([] {
            expect_lots_of_movements();
            audit_what_is_left();
        }),
            2);
    }
    // Leaves the side as open_side() requires, then opens the archive the plain way, as the
    // fixture had it at the start.
    leave_side();
    open_archive();
}

INSTANTIATE_TEST_SUITE_P(Seeds, SecondInstallation, seeds(3));

class AllOfIt : public Firm, public testing::WithParamInterface<unsigned> { };

// Fifty rounds of 20 steps, each followed by one event and an audit. The clerk and the dice start
// from the same seed, so a run that fails can be repeated.
TEST_P(AllOfIt, may_come_between_a_thousand_saves_in_any_order)
{
    setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
    found_branch();
    Clerk clerk(GetParam());
    std::mt19937 dice(GetParam());
    constexpr int rounds = 50, next_year = 20, closing = 35;
    std::map<std::string, std::string> copied;
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        work(clerk, 20);
        if (round == next_year) {
            ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << desk.said.back();
            clerk.today = Kt2ToDate(2027, 1, 2);
            // A copy from before the turn would bring back an archive without the new year, in
            // which the clerk now works.
            copied.clear();
        } else if (round == closing) {
            close_year_before();
            copied.clear();
        } else if (dice() % 3 == 0) {
            // Falls to one round in three; the rest is shared evenly between the branch and the
            // backup. After the closing an archive may be empty, so 0 cards are accepted.
            EXPECT_GE(leave_as_text_and_come_back(archives_as_text[dice() % std::size(archives_as_text)]), 0);
        } else if (dice() % 2 == 0) {
            ignore(send_to_branch([] { audit_what_is_left(); }), "there may be nothing new");
        } else {
            // Backups take turns: one round writes a copy and notes its figures, the next such
            // round puts it back and must find them again.
            const bool goes_back = !copied.empty();
            if (!goes_back)
                copied = figures();
            leave_side();
            goes_back ? take_copy_back() : write_copy();
            open_side(own_archive);
            if (goes_back) {
                EXPECT_EQ(figures(), copied);
                copied.clear();
            }
        }
        // The closing purges documents, so from round 35 on the full audit no longer applies.
        if (round < closing)
            audit();
        else
            audit_what_is_left(year_after_closing);
    }
    leave_side();
    open_archive();
    unsetenv("XDG_DATA_HOME");
}

INSTANTIATE_TEST_SUITE_P(Seeds, AllOfIt, seeds(2));

}
}
