// A job writes a card while somebody has it open.
#include "card_fixture.h"

#include "common/assets.h"
#include "common/errors-accounting.h"
#include "common/fees.h"
#include "common/journal.h"
#include "database/protocol.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/remittance.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/cards/rows.h"
#include "norvo/exchange/presentation.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/trade.h"
#include "norvo/upkeep/article_recoding.h"
#include "norvo/warehouse/article_pricing.h"
#include "norvo/warehouse/jobs/code_variation.h"
#include "norvo/warehouse/jobs/price_variation.h"
#include "norvo/warehouse/jobs/turnover.h"
#include "norvo/warehouse/jobs/zeroing.h"
#include "records/DBAC.h"
#include "records/DBDI.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBIL.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBPR.h"
#include "records/DBRO.h"
#include "records/DBRQ.h"
#include "records/DBRT.h"
#include "records/TBCR.h"
#include "records/TBRV.h"
#include "rules/deposits.h"
#include "tests/partners/own_folder.h"
#include "tests/prints/printed.h"

#include <optional>

namespace norvo {
namespace {

// Whatever writes a card, while somebody types on it and then saves it.
struct Beside {
    const char* job;
    Code archive;
    std::int32_t card;
    FieldId field;  // that the person types into
    // Runs after the typist has opened the card and typed, but before he saves; a result below
    // zero fails the case.
    std::function<Result()> work;
    // Reads the job's own field from the archive again once the typist is done, so it shows
    // whether his save has put an old value back.
    std::function<std::string()> has_written;
    std::string expected;
    std::int32_t refusal = 0;  // he hears why his words have no place there any more
};

// Sets up one stored bill and the means to act as two users in one test. The client session is
// switched by as(), so a test can let one session type on a card while another writes it, and then
// look at what the archive holds.
class BesideWindows : public Cards {
protected:
    BesideWindows()
        : Cards("counter")
    {
        zrt_udp.warehouse = get_magaref_from_code("01");
        EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, "C00001").set(DBEF::due, DayNumber {46000}).set(DBEF::kind, DBEF::bank_receipt);
        number = add_card(bill);
        EXPECT_GT(number, 0);
    }

    // Does it in the session of another user of the same archive, who keeps the locks that he took.
    template <class Work> static void as(std::int32_t user, const Work& work)
    {
        // The client session is one setting for whatever runs next, so the own one is noted here
        // and put back after the work.
        const std::int32_t own = database::client_session();
        database::use_client_session(user);
        work();
        database::use_client_session(own);
    }
    // Logs another user in and returns his session. The login makes the new session the current
    // one; the call of as() with the present session serves only to bring that one back at the
    // end. The company and the warehouse are set again because the login starts a session of its
    // own.
    static std::int32_t new_colleague()
    {
        std::int32_t session = 0;
        as(database::client_session(), [&] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            EXPECT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
            session = database::client_session();
        });
        return session;
    }
    template <class Work> static void as_a_colleague(const Work& work) { as(new_colleague(), work); }

    void keep_both(std::int32_t typist, std::span<const Beside> cases);
    void each_job_beside(std::int32_t typist);
    void each_job_on_stock_and_books_beside(std::int32_t typist);

    static constexpr DayNumber sold_on = 46096;
    // Enters a sale of 100 with 22 of VAT to C00002, so 122 is owed. The reason decides how the
    // VAT is treated, and the document number is what the cases later look the sale up by.
    static std::int32_t enter_sale(const char* reason, const char* document)
    {
        JournalEntry sale = new_entry(DBPN::invoice, reason, sold_on);
        sale.head.set(DBPN::document, document);
        sale.party = "C00002";
        sale.vat_rows = {{.account = "40.01.001", .taxable = 100, .vat_code = "22", .vat = 22}};
        return write_entry(sale);
    }
    // Marks every VAT book as printed up to the day of the sales and then prints the journal of
    // that single day for good. After this the sales of that day can no longer be changed, which
    // the last case relies on.
    static Result close_journal()
    {
        for (const auto& book : scan(TBRV::by_code()))
            change(TBRV::by_code(book[TBRV::RVCD]), TBRV::printed_to, sold_on);
        const Printed printed(destination::printer);
        return list_giorcont({.period = {sold_on, sold_on}, .definitive = true});
    }

    Result mark() const
    {
        // The comma sets the flag and then returns 0, which lets change_card store the card.
        // Another result gives the change up, and on success the number of the card comes back.
        return change_card<DBEF::Stored>(number, [](auto& bill) { return bill.set(DBEF::in_list), 0; });
    }
    // Reads the archive at each call, so it never shows what is only typed in an open card.
    Record<DBEF::Stored> stored() const { return find_record(DBEF::by_number(number)); }

    std::int32_t number = 0;
};

TEST_F(BesideWindows, what_a_job_changes_stays_when_the_open_card_is_saved)
{
    // The same change comes from the own session, from a colleague's, and from a plain
    // store_record after which the card is merely read through read_card.
    const std::function<void()> jobs[] = {
        [&] { EXPECT_EQ(mark(), number); },
        [&] { as_a_colleague([&] { EXPECT_EQ(mark(), number); }); },
        [&] {  // it only looks at the card after somebody else wrote it
            EXPECT_EQ(store_record(stored().set(DBEF::in_list), number), number);
            WholeCard<DBEF::Stored, DBEF::Stored> read;
            EXPECT_EQ(read_card(number, read), 0);
        },
    };
    for (const auto& job : jobs) {
        // Takes the flag away again, or the second and third job would find it set by the one
        // before.
        EXPECT_EQ(store_record(stored().set(DBEF::in_list, false), number), number);
        Sheet bill(archive(DBEF::code));
        ASSERT_EQ(bill.card.show(number), 0);
        ASSERT_EQ(bill.card.edit(), 0);
        EXPECT_EQ(bill.type(DBEF::traceability, "CIG 1"), 0);
        job();
        EXPECT_EQ(bill.card.check(), 0);
        EXPECT_EQ(bill.card.save(), number);
        EXPECT_TRUE(stored()[DBEF::in_list]);
        EXPECT_EQ(stored()[DBEF::traceability], "CIG 1");
        // Emptied for the next round, so that "CIG 1" can only come from what is typed there.
        EXPECT_EQ(store_record(stored().set(DBEF::traceability, ""), number), number);
    }
}

// Plays each case in a fixed order: the typist opens the card and types, the job writes the same
// card from the own session, and the typist checks and saves. Afterwards the archive must hold
// both the job's value and the typed text, unless the case expects a refusal; then only the job's
// value counts.
void BesideWindows::keep_both(std::int32_t typist, std::span<const Beside> cases)
{
    const std::string typed = "A 7";
    for (const auto& one : cases) {
        SCOPED_TRACE(one.job);
        // An optional lets the sheet be made and destroyed inside the typist's session, although
        // the job runs between the two in another one.
        std::optional<Sheet> open;
        as(typist, [&] {
            open.emplace(archive(one.archive));
            EXPECT_EQ(open->card.show(one.card), 0);
            EXPECT_EQ(open->card.edit(), 0);
            EXPECT_EQ(open->type(one.field, typed), 0);
        });
        if (one.archive == DBEF::code)  // its own button marks it as paid, in the same word
            open->card.completes = [](Card& bill) { RecordRef<DBEF::Stored>(bill.bytes()).set(DBEF::paid); };
        EXPECT_GE(one.work(), 0);
        as(typist, [&] {
            // Every question that the check asks is answered with yes, so what remains is a real
            // refusal or 0.
            EXPECT_EQ(open->card.check([](std::int32_t) { return true; }), one.refusal);
            if (!one.refusal) {
                EXPECT_EQ(open->card.save(), one.card);
            }
            open.reset();
        });
        EXPECT_EQ(one.has_written(), one.expected);
        // The job's value was compared above even for a refused card; the typed text was not saved
        // and is not looked for.
        if (one.refusal)
            continue;
        // A new sheet shows what is stored, not what the first one still had in memory.
        Sheet now(archive(one.archive));
        ASSERT_EQ(now.card.show(one.card), 0);
        EXPECT_EQ(now.text(one.field), typed);
    }
}

// Prepares cards that a job can write: a lot card, a card of cost shares, a paid and an unpaid fee
// and a remittance. Then it hands the cases to keep_both. The typist's session is a parameter, so
// the same cases serve for one user with two windows and for two users.
void BesideWindows::each_job_beside(std::int32_t typist)
{
    constexpr DayNumber day = 46200;
    const OwnProgramFolder own_folder {scratch.folder};
    const Unattended desk;
    // The cases ask for these numbers while the table is built. The number of a card stays good
    // even after "new codes" has given MAC another code.
    const auto number_of = [](const char* article) { return find_record(DBMG::by_code(article)).id; };
    // Called with 10 to create the lot card and with 12 as the job, so the second call changes a
    // card that is already open.
    const auto lots_of_movement = [](int quantity) {
        const auto movement = find_record(DBMV::by_number(1));
        const RowWithLots rows[] = {{2, "TAZ", {{0, "L1", quantity}}}};
        return manage_mv2lotti(movement, rows);
    };
    // Works like the lots: 50 creates the card of shares and 60 changes it. The whole amount goes
    // to one centre, at 100 per cent, and is read back there as -60.
    const auto share_costs = [](int amount) {
        JournalEntry entry;
        entry.head.set(DBPN::number, 3).set(DBPN::type, DBPN::general).set(DBPN::date, day);
        entry.rows.push_back({"31.02.005", "#", "", amount, 0, "Luce"});
        return manage_pn2movcentricr(entry, {{{1}, {{"SEDE", "", 100, amount}}}});
    };
    Record<DBPM::Stored> fee;
    fee.set(DBPM::payee, "P00010").set(DBPM::type, lpmt::fee).set(DBPM::paid_on, day);
    const std::int32_t paid = add_card(fee);
    // The same record is used again with its payment day removed. The paid fee is stored by then,
    // so there are two cards that differ in that day.
    const std::int32_t unpaid = add_card(fee.set(DBPM::paid_on, 0));
    WholeCard<DBPM::Stored, DBRE::Stored> remittance;
    remittance.head.set(DBPM::type, lpmt::remittance)
        .set(DBPM::month, calendar_date(day).month)
        .set(DBPM::slip, "F24");
    // Only the paid fee goes into the remittance. Confirming it writes the slip F24 on that fee,
    // and whoever has the fee open is then refused with fee_already_remitted.
    remittance.rows.emplace_back().set(DBRE::fee, paid);
    const std::int32_t remitted = add_card(remittance);
    ASSERT_GT(add_card(Record<TBCR::Stored>().set(TBCR::CRCD, "SEDE").set(TBCR::CRDE, "Sede")), 0);
    ASSERT_TRUE(lots_of_movement(10).ok() && share_costs(50).ok());
    const std::int32_t lots = get_mlnumint_from_mvnumint(1);
    const std::int32_t shares = get_mcnumint_from_pnnumint(3);

    // In each case the typist uses a field that the job leaves alone, so nothing excuses the loss
    // of either. The texts to expect are those that has_written builds from the archive.
    const Beside cases[] = {
        {"RiBa file", DBEF::code, number, DBEF::traceability,
            [&] { return flageff(std::array {stored()}, BillMark::in_list); },
            [&] { return std::to_string(stored()[DBEF::state]); }, "5"},  // in the list, and paid
        {"payment of a fee", DBPM::code, unpaid, DBPM::document,
            [&] { return mark_fee_paid({.fee = find_record(DBPM::by_number(unpaid))}, day, 0); },
            [&] { return std::to_string(find_record(DBPM::by_number(unpaid))[DBPM::paid_on]); }, "46200"},
        {"remittance", DBPM::code, paid, DBPM::document, [&] { return confirm_remittance(remitted); },
            [&] { return find_record(DBPM::by_number(paid))[DBPM::slip]; }, "F24",
            refusal::fee_already_remitted},
        {"lots of a movement", DBML::code, lots, DBML::invoice_number, [&] { return lots_of_movement(12); },
            [&] { return find_record(DBRT::by_head(lots))[DBRT::quantity].at(0).text(); }, "12"},
        {"shares of an entry", DBMC::code, shares, DBMC::document, [&] { return share_costs(60); },
            [&] { return find_record(DBRB::by_head(shares))[DBRB::amount].at(0).text(); }, "-60"},
        {"turnover", DBMG::code, number_of("ZUC"), DBMG::description,
            [&] { return calcola_indice_di_rotazione("ZUC", day, {}); },
            [&] {
                const auto article = find_record(DBMG::by_code("ZUC"));
                return std::to_string(article[DBMG::turnover[0]][DBMG::Turnover::date]);
            },
            "46200"},
        {"price variation", DBMG::code, number_of("TAZ"), DBMG::description,
            [] {
                VARL::Options dearer;
                dearer.destination = VARL::Destination::sale;
                dearer.variation = "=7,50";
                // The panel is run directly with its options, the way its window would start it,
                // and writes the sale price while a description is being typed.
                return PriceVariationPanel().run(dearer);
            },
            [] { return find_record(DBMG::by_code("TAZ"))[DBMG::sale_price].euro.at(0).text(); }, "30"},
        {"new codes", DBMG::code, number_of("MAC"), DBMG::description,
            [&] { return generazione_nuovi_codici_mg(); },
            [&] { return find_record(DBMG::by_alternative_code("MAC"))[DBMG::MGCD].substr(0, 4); }, "0000"},
    };
    keep_both(typist, cases);
}

// Does the same for jobs on bills, orders, lots, articles and journal entries. Several cards are
// made wrong on purpose, so that a verification has something to correct on a card that is open at
// that moment.
void BesideWindows::each_job_on_stock_and_books_beside(std::int32_t typist)
{
    const Unattended desk;
    const auto bill
        = [](std::int32_t of) -> Record<DBEF::Stored> { return find_record(DBEF::by_number(of)); };
    Record<DBEF::Stored> another = stored();
    // Two copies of the bill from the fixture, one for each case, since both cases write the bank
    // and would otherwise find it there already.
    const std::int32_t sent = add_card(another);
    const std::int32_t assigned = add_card(another);
    Record<DBLO::Stored> lot;
    lot.set(DBLO::article, "MAC").set(DBLO::lot, "L2").set(DBLO::loaded, 5);  // no movement has brought them
    // The lot claims 5 loaded pieces and the order row below claims 4 delivered; the verifications
    // bring both down to 0, which shows that they wrote the card.
    const std::int32_t lot_number = add_card(lot);
    change(DBRO::by_head(1, 1), DBRO::evaded, 4);  // nor taken these away
    // The two sales differ in reason and document. The first has VAT that waits for the payment;
    // the second is used both for the unlinking and for the journal.
    const std::int32_t on_cash_basis = enter_sale("FVC", "7");
    const std::int32_t sale = enter_sale("FV", "8");
    const auto number_of = [](const char* article) { return find_record(DBMG::by_code(article)).id; };

    // The order matters at the end: the unlinking case still has to save the same sale that the
    // definitive journal closes, so the journal comes last.
    const Beside cases[] = {
        {"bills that are sent", DBEF::code, sent, DBEF::traceability,
            [&] {
                Unattended agreeing;
                // The job asks before it marks the bills, and here it is told yes. This object
                // replaces the answers of the outer desk only for the length of the job.
                agreeing.decides = [](std::string_view) { return true; };
                offer_to_mark(std::array {bill(sent)}, BillMark::in_list, "", "BANCA");
                return Result();
            },
            [&] { return bill(sent)[DBEF::our_bank] + " " + std::to_string(bill(sent)[DBEF::state]); },
            "BANCA 5"},
        {"bills that are assigned to a bank", DBEF::code, assigned, DBEF::traceability,
            [&] { return assign_bills({bill(assigned)}, {.our_bank = "BANCA"}); },
            [&] { return bill(assigned)[DBEF::our_bank]; }, "BANCA"},
        {"verification of orders", DBOR::code, 1, DBOR::their_reference,
            [] { return verifica_ordini({.corrects = true}); },
            [] { return find_record(DBRO::by_head(1, 1))[DBRO::evaded].typed().at(0).text(); }, "0"},
        {"verification of lots", DBLO::code, lot_number, DBLO::lot,
            [] { return verifica_lotti({.corrects = true}); },
            [&] { return find_record(DBLO::by_number(lot_number))[DBLO::loaded].at(0).text(); }, "0"},
        {"code variation", DBMG::code, number_of("ZUC"), DBMG::remarks,
            [] {
                const auto fields = coded_fields(DBMG::code);
                // The panel wants the place of the field in the list of coded fields, counted from
                // 1, so the distance from the beginning gets 1 added. Searching for it keeps the
                // case right when fields are added to the list.
                const auto vat_code = std::ranges::find(
                    fields, DBMG::vat_code.id, [](const CodedField& coded) { return coded.field.id; });
                VARC::Options wanted {
                    .archive = VARC::Archive::articles, .old_value = "10", .new_value = "22"};
                wanted.article_field = static_cast<std::int32_t>(vat_code - fields.begin()) + 1;
                return CodeVariationPanel().run(wanted);
            },
            [] { return find_record(DBMG::by_code("ZUC"))[DBMG::vat_code]; }, "22"},
        {"zeroing", DBMG::code, number_of("MAC"), DBMG::remarks,
            [] {
                AZZM::Options wanted;
                // Only the articles are to be zeroed, so the other archives that the cases use
                // keep their contents.
                wanted.archives[AZZM::Archives::articles] = true;
                return ZeroingPanel().run(wanted);
            },
            [] { return stock_in(find_record(DBMG::by_code("MAC")), {}).at(0).text(); }, "0"},
        {"VAT that falls due", DBPN::code, on_cash_basis, DBPN::traceability,
            [] {
                JournalEntry half = new_entry(DBPN::general, "INCC", sold_on);
                // Half of the 122 is paid. The text "267" joins the year 26 and document 7, the
                // same two that are looked up separately below. Half of the 22 of VAT falls due
                // with it, and 11 remains outstanding.
                half.rows.push_back({"14.01.001", "C00002", "267", 61, 61});
                return write_entry(half);
            },
            [] {
                const auto waiting = find_record(DBFD::by_document("C00002", "26", "7"));
                return waiting[DBFD::outstanding].euro.at(0).text();
            },
            "11"},
        {"unlinking of open items", DBPN::code, sale, DBPN::traceability,
            [] {
                return unlink_open_items({sold_on, sold_on});
            },
            [] {
                // The open item itself stays with its document 8; only its link to the entry
                // becomes 0.
                const auto item = find_record(DBPA::by_document("C00002", "26", "8"));
                return item[DBPA::document] + " of " + std::to_string(item[DBPA::entry]);
            },
            "8 of 0"},
        {"definitive journal", DBPN::code, sale, DBPN::filing_reference, close_journal,
            [] { return std::to_string(fresh_status()[SYST::journal_printed_to]); }, std::to_string(sold_on),
            refusal::printed_meanwhile},
    };
    keep_both(typist, cases);
}

TEST_F(BesideWindows, each_job_and_whoever_types_beside_it_keep_what_they_wrote)
{
    // Typist and job share a session here, as two windows of one user do, so no lock stands
    // between them.
    each_job_beside(database::client_session());
}

TEST_F(BesideWindows, each_job_and_a_colleague_who_types_keep_what_they_wrote)
{
    // The typist has a session of his own, so the locks that come with editing belong to somebody
    // else when the job writes.
    each_job_beside(new_colleague());
}

TEST_F(BesideWindows, each_job_on_stock_and_books_and_whoever_types_beside_it_keep_what_they_wrote)
{
    // The jobs on stock and books with both sides in one session.
    each_job_on_stock_and_books_beside(database::client_session());
}

TEST_F(BesideWindows, each_job_on_stock_and_books_and_a_colleague_who_types_keep_what_they_wrote)
{
    // The same jobs while another session holds the card open.
    each_job_on_stock_and_books_beside(new_colleague());
}

// Merges by row: the typist removes one row and changes another, while the job changes two and
// adds one. What he touched stays as he left it, and the rest follows the job.
TEST_F(BesideWindows, rows_of_a_job_come_into_the_open_card_but_for_those_that_were_typed_into)
{
    using Agreement = WholeCard<DBAC::Stored, DBRQ::Stored>;
    const auto add = [](Agreement& to, const char* article, int quantity) {
        to.rows.emplace_back().set(DBRQ::article, article).set(DBRQ::quantity, quantity);
    };
    Agreement agreement;
    agreement.head.set(DBAC::ACCD, "A1").set(DBAC::ACDE, "Accordo");
    add(agreement, "MAC", 1);
    add(agreement, "TAZ", 2);
    add(agreement, "ZUC", 3);
    const std::int32_t stored = add_card(agreement);
    ASSERT_GT(stored, 0);
    Sheet sheet(archive(DBAC::code));
    ASSERT_EQ(sheet.card.show(stored), 0);
    ASSERT_EQ(sheet.card.edit(), 0);
    Rows& rows = sheet.fields().rows();
    // Rows of a sheet count from 1, so this removes MAC. TAZ and ZUC move up, and the next line
    // changes ZUC, which is now row 2.
    rows.remove(rows[1]);
    EXPECT_EQ(Sheet::enter(rows[2], DBRQ::quantity, 30), 0);

    const auto job = [&](Agreement& now) {
        // This is a plain vector that counts from 0, and MAC is still in it: index 1 is TAZ and
        // index 2 is ZUC. The 300 therefore meets the 30 that was typed for the same row.
        now.rows[1].set(DBRQ::quantity, 20);
        now.rows[2].set(DBRQ::quantity, 300);
        add(now, "POSA", 4);
        return 0;
    };
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's argument.
    EXPECT_EQ((change_card<DBAC::Stored, DBRQ::Stored>(stored, job)), stored);
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(sheet.card.save(), stored);
    std::string kept;
    for (const auto& row : scan(DBRQ::by_head(stored)))
        kept += row[DBRQ::article] + " " + row[DBRQ::quantity].at(0).text() + ", ";
    // MAC stays removed, TAZ has the job's 20, ZUC keeps the typed 30 over the 300, and POSA has
    // come in.
    EXPECT_EQ(kept, "TAZ 20, ZUC 30, POSA 4, ");
}

TEST_F(BesideWindows, a_card_that_a_colleague_holds_is_changed_all_the_same)
{
    // The lock is taken in the colleague's session and is still held when mark() runs in the own
    // one.
    as_a_colleague([&] { EXPECT_EQ(ZRTLock(DBEF::code, number), 0); });
    EXPECT_EQ(mark(), number);
    EXPECT_TRUE(stored()[DBEF::in_list]);
}

TEST_F(BesideWindows, a_change_that_is_given_up_leaves_the_card_as_it_was)
{
    // The flag is already set on the record when the result says cancelled, so the test shows that
    // change_card stores nothing in that case.
    const auto gives_up = [](auto& bill) { return bill.set(DBEF::in_list), database::code::cancelled; };
    EXPECT_EQ(change_card<DBEF::Stored>(number, gives_up), database::code::cancelled);
    EXPECT_FALSE(stored()[DBEF::in_list]);
    // There is no such card, and the answer is key_not_found instead of the cancelled that the
    // change would give, so the missing card is reported first.
    EXPECT_EQ(change_card<DBEF::Stored>(number + 1, gives_up), database::code::key_not_found);
}

// Somebody types on a card while another, a job or the correction of an entry, changes what his figures rest
// on.
struct Pair {
    const char* about;
    Code archive;
    // Called once for each of the two runs, so it must create a new card each time and return its
    // number.
    std::function<std::int32_t()> makes;
    // Types through the sheet, so that whatever depends on the field is worked out as it is for a
    // person.
    std::function<void(Sheet&)> types;
    // Writes the stored card directly and brings along the figures that follow from its own
    // change.
    std::function<Result(std::int32_t card)> other;
    std::function<std::string(std::int32_t card)> reads;  // what rests on both
};

static rules::LireEuro euro(int amount)
{
    // The first part is the amount in lire, which stays at its default.
    return {{}, amount};
}

static void enter(Sheet& sheet, const auto& field, const auto& value)
{
    EXPECT_EQ(sheet.enter(field, value), 0);
}

// Puts the given fields of the stored card into one text, in the order of the arguments, so that
// two runs can be compared as a whole. Amounts in two currencies show their euro part; plain
// numbers and days are written as they are.
template <class Of> static std::string figures(std::int32_t card, const auto&... fields)
{
    const auto stored = record_by_id<Of>(card);
    std::string all;
    const auto add = [&](const auto& figure) {
        if constexpr (requires { figure.euro; })
            all += figure.euro.text() + " ";
        else
            all += std::to_string(figure) + " ";
    };
    (add(stored[fields]), ...);
    return all;
}

// Pairs on the prices of an article, where a purchase price, a mark-up, a VAT code and sale prices
// depend on one another. The typist changes one of them and the job another, in both directions,
// so that the dependent prices have to be worked out from both changes.
static std::vector<Pair> pairs_on_articles()
{
    using namespace DBMG;
    const auto makes = [] {
        // The counter lives on between calls, so each article gets a code of its own, T1, T2 and
        // so on, although all are copies of TAZ.
        static int count = 0;
        Record<Stored> article = find_record(by_code("TAZ"));
        article.set(MGCD, "T" + std::to_string(++count))
            .set(catalogue_price, euro(20))
            .set(sale_price, euro(24));
        article[supplier[0]].set(Supplier::price, euro(20));
        // Counts from 1, so this points to supplier[0], whose price was just set to 20.
        article.set(current_supplier, 1);
        SetMgp_ivainc_file(article);
        return add_card(article).code;
    };
    // Turns a simple change into a whole job: it stores the change and lets calc_all_prices_file
    // work out the other prices, starting from the given one.
    const auto repriced = [](rules::PricesFrom first, auto change) {
        return [=](std::int32_t card) {
            return change_card<Stored>(card, [&](auto& article) {
                // The copy has to be taken before the change, because the article is changed in
                // place and the calculation compares the two.
                const Record<Stored> before(article);
                change(article);
                return calc_all_prices_file(article, before, first);
            });
        };
    };
    const auto to_ten
        = repriced(rules::PricesFrom::with_vat, [](auto& article) { article.set(vat_code, "10"); });
    const auto dearer
        = repriced(rules::PricesFrom::with_vat, [](auto& article) { article.set(sale_price, euro(30)); });
    const auto dearer_in_catalogue = repriced(rules::PricesFrom::purchase,
        [](auto& article) { article.set(catalogue_price, euro(25)).set(vat_code, "10"); });
    const auto reads = [](std::int32_t card) {
        return figures<Stored>(card, catalogue_price, sale_price, price_with_vat)
            + record_by_id<Stored>(card)[supplier[0]][Supplier::price].euro.text();
    };
    return {
        {"price, then its VAT code", code, makes, [](Sheet& sheet) { enter(sheet, sale_price, euro(36)); },
            to_ten, reads},
        {"VAT code, then its price", code, makes, [](Sheet& sheet) { enter(sheet, vat_code, "10"); }, dearer,
            reads},
        {"both the same VAT code", code, makes, [](Sheet& sheet) { enter(sheet, vat_code, "10"); }, to_ten,
            reads},
        {"mark-up, then the purchase price", code, makes, [](Sheet& sheet) { enter(sheet, markup, "50"); },
            [](std::int32_t card) {
                // Only the bare purchase price is written, without calc_all_prices_file. What
                // follows from it with the typed mark-up is left to the open card.
                return change_card<Stored>(card,
                    [](auto& article) { return article[supplier[0]].set(Supplier::price, euro(22)), 0; });
            },
            reads},
        {"a discount that gives the old price again", code, makes,
            [](Sheet& sheet) { enter(sheet, BUYS::MGSA, "20"); }, dearer_in_catalogue, reads},
        {"only a description", code, makes, [](Sheet& sheet) { enter(sheet, description, "Tazze"); }, dearer,
            reads},
    };
}

// All of the 12000 can be depreciated, which makes the figures of a year easy to follow: a rate of
// 10 gives 1200.
static std::int32_t new_van()
{
    Record<DBCE::Stored> van;
    van.set(DBCE::description, "Furgone").set(DBCE::category, "AM").set(DBCE::bought_on, DayNumber {46096});
    return add_card(van.set(DBCE::cost, euro(12000)).set(DBCE::depreciable, euro(12000))).code;
}

static void depreciate(Sheet& sheet)
{
    Row& year = sheet.fields().rows().add();
    year.set(DBRC::date, DayNumber {46387});
    year.set(DBRC::kind, lcem::depreciation);
    // Date and kind are set first without further effect; the rate goes through enter, so the year
    // is worked out as if it had been typed.
    EXPECT_EQ(Sheet::enter(year, DBRC::ordinary_rate, rules::Dec(10)), 0);
}

// Makes a job that adds one movement to the asset. The day decides whether it falls before or
// after the year that the typist is entering.
static std::function<Result(std::int32_t)> moves_asset(DayNumber day, int kind, int amount)
{
    return [=](std::int32_t card) {
        // No template arguments are given here, so the std::function with its Asset parameter
        // tells change_card which kind of card to read.
        return change_card(card, std::function([=](Asset& asset) -> Result {
            AssetMovement movement;
            movement.set(DBRC::date, day).set(DBRC::kind, kind);
            asset.rows.push_back(movement.set(DBRC::amount, euro(amount)));
            return 0;
        }));
    };
}

static std::vector<Pair> pairs_on_assets()
{
    const auto reads = [](std::int32_t card) {
        return figures<DBCE::Stored>(card, DBCE::cost, DBCE::updated, DBCE::depreciated);
    };
    // The increase on 46122 lies before the year's row on 46387 and the sale on 46400 after it, so
    // a movement has to take its place by day. The third pair changes the cost itself, on which
    // the rate of 10 rests.
    return {
        {"a year of an asset, then what raises it", DBCE::code, new_van, depreciate,
            moves_asset(46122, lcem::increase, 500), reads},
        {"a year of an asset, then what is sold of it in the next one", DBCE::code, new_van, depreciate,
            moves_asset(46400, lcem::sale, 2000), reads},
        {"a year of an asset, then what it has cost", DBCE::code, new_van, depreciate,
            [](std::int32_t card) {
                return change_card<DBCE::Stored>(card, [](auto& van) {
                    return van.set(DBCE::cost, euro(11000)).set(DBCE::depreciable, euro(11000)), 0;
                });
            },
            reads},
    };
}

// Pairs from fees, assets, Intrastat records, commissions and VAT operations. In each, the job
// stores figures that agree among themselves but were made without the typed value, so taking them
// over field by field would leave a card that contradicts itself.
static std::vector<Pair> pairs_on_accounts()
{
    constexpr DayNumber in_march = 46096, in_june = 46188, in_next_year = 46400;
    return {
        {"rate of a fee, then its entry", DBPM::code,
            [] {
                Record<DBPM::Stored> fee;
                fee.set(DBPM::payee, "P00010").set(DBPM::type, lpmt::fee).set(DBPM::reason, "PROF");
                fee.set(DBPM::gross, euro(1000)).set(DBPM::taxable, euro(1000)).set(DBPM::rate_code, "20");
                return add_card(fee.set(DBPM::withholding, euro(200)).set(DBPM::to_pay, euro(800))).code;
            },
            [](Sheet& sheet) { enter(sheet, DBPM::rate_code, "23"); },
            [](std::int32_t card) {
                return change_card<DBPM::Stored>(card, [](auto& fee) {
                    // The job still reckons at 20 per cent, 240 of 1200, while the typist has
                    // changed the rate code. The withholding must rest on the new gross and the
                    // new code together.
                    fee.set(DBPM::gross, euro(1200)).set(DBPM::taxable, euro(1200));
                    return fee.set(DBPM::withholding, euro(240)).set(DBPM::to_pay, euro(960)), 0;
                });
            },
            [](std::int32_t card) {
                return figures<DBPM::Stored>(card, DBPM::gross, DBPM::withholding, DBPM::to_pay);
            }},
        {"depreciable part of an asset, then its cost", DBCE::code,
            [] {
                Record<DBCE::Stored> asset;
                asset.set(DBCE::description, "Furgone")
                    .set(DBCE::category, "AV")
                    .set(DBCE::bought_on, in_march);
                asset.set(DBCE::cost, euro(1000)).set(DBCE::depreciable, euro(200));
                return add_card(asset).code;
            },
            [](Sheet& sheet) { enter(sheet, DBCE::category, "AT"); },
            [](std::int32_t card) {
                return change_card<DBCE::Stored>(card, [](auto& asset) {
                    // The job keeps the old share, a fifth: 200 of 1000 becomes 400 of 2000. The
                    // typed category asks for the share to be looked at again on the new cost.
                    return asset.set(DBCE::cost, euro(2000)).set(DBCE::depreciable, euro(400)), 0;
                });
            },
            [](std::int32_t card) {
                return figures<DBCE::Stored>(card, DBCE::cost, DBCE::depreciable, DBCE::updated);
            }},
        {"day of an Intrastat record, then that of its goods", DBDI::code,
            [] {
                Record<DBDI::Stored> goods;
                goods.set(DBDI::section, DBDI::sales).set(DBDI::date, in_march);
                return add_card(goods.set(DBDI::month, 3).set(DBDI::quarter, 1).set(DBDI::year, 2026)).code;
            },
            [](Sheet& sheet) { enter(sheet, DBDI::date, in_march + 1); },
            [=](std::int32_t card) {
                return change_card<DBDI::Stored>(card, [=](auto& goods) {
                    // The typed day is still in March while the job moves the record to June.
                    // Mixed field by field, a day in March could end up beside month 6 and quarter
                    // 2.
                    goods.set(DBDI::date, in_june).set(DBDI::month, 6);
                    return goods.set(DBDI::quarter, 2), 0;
                });
            },
            [](std::int32_t card) {
                return figures<DBDI::Stored>(card, DBDI::date, DBDI::month, DBDI::quarter, DBDI::year);
            }},
        {"percentage of a commission, then its price", DBPR::code,
            [] {
                Record<DBPR::Stored> commission;
                commission.set(DBPR::date, in_march).set(DBPR::quantity, 1).set(DBPR::price, euro(100));
                return add_card(commission.set(DBPR::fixed_percentage, 5).set(DBPR::fixed_amount, euro(5)))
                    .code;
            },
            [](Sheet& sheet) { enter(sheet, DBPR::fixed_percentage, 10); },
            [](std::int32_t card) {
                return change_card<DBPR::Stored>(card, [](auto& commission) {
                    // The job's 10 is 5 per cent of 200. With the typed 10 per cent the amount
                    // should be 20, which neither side has written.
                    return commission.set(DBPR::price, euro(200)).set(DBPR::fixed_amount, euro(10)), 0;
                });
            },
            [](std::int32_t card) { return figures<DBPR::Stored>(card, DBPR::price, DBPR::fixed_amount); }},
        {"day of a VAT operation, then that of its document", DBIL::code,
            [] {
                Record<DBIL::Stored> operation;
                return add_card(operation.set(DBIL::date, in_march).set(DBIL::year, 2026)).code;
            },
            [](Sheet& sheet) { enter(sheet, DBIL::date, in_march + 1); },
            [=](std::int32_t card) {
                return change_card<DBIL::Stored>(card,
                    [=](auto& now) { return now.set(DBIL::date, in_next_year).set(DBIL::year, 2027), 0; });
            },
            [](std::int32_t card) { return figures<DBIL::Stored>(card, DBIL::date, DBIL::year); }},
    };
}

// Plays each pair twice on new cards, once with the other's change coming in while the card is
// open and once with it stored before the card is opened. Both must give the same figures. No
// amounts are written down here; the second run, in which nothing has to be merged, serves as the
// measure.
TEST_F(BesideWindows, figures_that_rest_on_two_are_as_if_the_second_had_waited)
{
    std::vector<Pair> pairs = pairs_on_articles();
    std::ranges::move(pairs_on_assets(), std::back_inserter(pairs));
    std::ranges::move(pairs_on_accounts(), std::back_inserter(pairs));
    const auto save = [](Sheet& sheet) {
        // Questions are answered with yes, and the check comes before the save, which is where
        // changes made meanwhile meet the typed ones.
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        EXPECT_GT(sheet.card.save(), 0);
    };
    for (const Pair& pair : pairs) {
        SCOPED_TRACE(pair.about);
        std::string results[2];
        // The flag is also the index of the result: 0 for the change beside the open card, 1 for
        // the change before it.
        for (const bool waits : {false, true}) {
            const std::int32_t number = pair.makes();
            ASSERT_GT(number, 0);
            Sheet sheet(archive(pair.archive));
            if (waits) {
                EXPECT_GE(pair.other(number), 0);
            }
            ASSERT_EQ(sheet.card.show(number), 0);
            ASSERT_EQ(sheet.card.edit(), 0);
            pair.types(sheet);
            // Comes after the typing, so the sheet already holds figures worked out from the old
            // card.
            if (!waits) {
                EXPECT_GE(pair.other(number), 0);
            }
            save(sheet);
            results[waits] = pair.reads(number);
        }
        EXPECT_EQ(results[false], results[true]);
    }
}

TEST_F(BesideWindows, goods_that_leave_before_and_after_a_check_are_all_counted)
{
    using namespace DBMG;
    const std::int32_t article = find_record(by_code("TAZ")).id;
    const auto sell = [&](int sold) {
        const auto sale = [=](auto& now) {
            // The stock is lowered from what the card holds at that moment, not set to a fixed
            // number, so a sale that gets lost or counted twice shows in the end.
            return now[stock[0]].set(Stock::initial, now[stock[0]][Stock::initial] - sold), 0;
        };
        EXPECT_EQ(change_card<Stored>(article, sale), article);
    };
    const auto left = [&] { return record_by_id<Stored>(article)[stock[0]][Stock::initial]; };
    const auto before = left();
    Sheet sheet(archive(DBMG::code));
    ASSERT_EQ(sheet.card.show(article), 0);
    ASSERT_EQ(sheet.card.edit(), 0);
    enter(sheet, description, "Tazze");
    sell(1);
    EXPECT_EQ(sheet.card.check(), 0);
    sell(2);
    // The first check has already taken in the one piece that was sold before it, and this one may
    // add only the two sold since. Counting the first sale again would take away 4 instead of 3.
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(sheet.card.save(), article);
    // The sheet never touched the stock, so its save must not bring back the amount that it read
    // at the beginning.
    EXPECT_EQ(left(), before - 3);
}

}
}
