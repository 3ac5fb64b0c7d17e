// Journal entries, open items, VAT, fees, accounts and the balance sheet in the exported books.
#include "common/fees.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/protocol.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/prints/vat_sums.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBPM.h"
#include "records/DBRE.h"
#include "records/DBRP.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBDP.h"
#include "records/TBIC.h"
#include "records/TBLQ.h"
#include "records/TBPG.h"
#include "records/TBPI.h"
#include "records/TBQC.h"
#include "records/TBXE.h"
#include "rules/balance_sheet.h"
#include "rules/receipt.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/exchange/books_fixture.h"
#include "tests/exchange/full_disk.h"

#include <random>
#include <regex>

namespace norvo {

using rules::Dec;

// For its short ways to write entries.
struct Entries : Ledger {
    using Ledger::bank;
    using Ledger::change;
    using Ledger::customer;
    using Ledger::invoice;
    using Ledger::line;
    using Ledger::purchases;
    using Ledger::sales;
    using Ledger::shown;
    using Ledger::supplier;
    using Ledger::transfer;
    using Ledger::written;
};

// Base of the fixtures for accounting. Tests write entries through Entries, export them and
// question the files with BooksReceiver, either against fixed text or against sums taken from the
// records themselves. The constructors are inherited so that derived fixtures can start from
// another seed by its name.
class BooksOfLedger : public Books {
protected:
    using Books::Books;
};

// ---- All figures, from the files alone

class AnyBooks : public BooksOfLedger {
protected:
    // Gives 0 to limit - 1, so limit must not be 0. The plain remainder is used because the
    // standard distributions may give other numbers with another library, while mt19937 itself is
    // fixed by the standard.
    std::size_t below(std::size_t limit) { return dice() % limit; }
    std::string one_of(std::initializer_list<const char*> all) { return all.begin()[below(all.size())]; }
    // From 1,10 to 900,99, with a decimal comma as in typed input. The cents start at 10, so they
    // have two digits without any filling up.
    std::string amount() { return std::to_string(1 + below(900)) + ',' + std::to_string(10 + below(90)); }

    void type_an_invoice(int document)
    {
        const bool sale = below(2) != 0;
        // The reason decides how VAT is treated, so the lists mix ordinary invoices with kinds
        // that defer it, split it or charge it in reverse. FAUE alone needs another type of entry,
        // intra_eu.
        const std::string reason = sale ? one_of({"FV", "FVSP", "FVD", "FVC", "NCV", "NCSP"})
                                        : one_of({"FA", "FAUE", "FARC", "FARM", "FAAU", "FAC", "NCA"});
        JournalEntry entry = Entries::invoice(reason, sale ? Entries::customer : Entries::supplier,
            std::to_string(document), {}, reason == "FAUE" ? DBPN::intra_eu : DBPN::invoice);
        for (std::size_t rows = 1 + below(3); rows > 0; --rows)
            entry.vat_rows.push_back(Entries::line(sale ? Entries::sales : Entries::purchases, amount(),
                sale ? one_of({"22", "10"}) : one_of({"22", "10", "22D4", "22I", "22R"})));
        // Collects about a third of the plain invoices at once. The receiver makes such
        // collections itself, a case which the query for balances has to handle.
        if ((reason == "FV" || reason == "FA") && below(3) == 0)
            entry.head.set(DBPN::collection_reason, sale ? "INC" : "PAG");
        Entries::written(entry);
    }
    // Pays a part of about half of the items that are still open. Customers are credited against
    // the bank, suppliers debited, and some customers pay by way of bills.
    void pay_some()
    {
        for (const auto& item : scan(DBPA::by_number())) {
            const std::string party = item[DBPA::party], reference = item[DBPA::year] + item[DBPA::document];
            // A whole, a half or a third of the balance, rounded to cents: 100.00 over 3 pays
            // 33.33 and leaves 66.67 open.
            const std::string part = item[DBPA::balance].euro.over(1 + static_cast<int>(below(3)), 2).text();
            // Balances that are zero or negative are passed over, since there is nothing to pay.
            // The dice are thrown only for the others, because || stops at the first true
            // condition.
            if (item[DBPA::balance].euro.sign() <= 0 || below(2) == 0)
                continue;
            const bool sale = party[0] == 'C';
            JournalEntry payment = sale ? Entries::transfer("INC", Entries::bank, party, reference, part)
                                        : Entries::transfer("PAG", party, Entries::bank, reference, part);
            payment.head.set(DBPN::date, march(10 + static_cast<int>(below(20))));  // or before the invoice
            // About one customer in three pays with bills: GIRE first moves the amount from the
            // customer to 11.02.001, and the collection then credits that account. The collection
            // has no line of the customer in that case.
            if (sale && below(3) == 0) {
                Entries::written(Entries::transfer("GIRE", "11.02.001", party, reference, part));
                payment.rows[0].credit_account = "11.02.001";
            }
            Entries::written(payment);
        }
    }

    // The fixed seed gives the same documents in every run. All helpers draw from this one series,
    // so one more draw anywhere changes every document after it.
    std::mt19937 dice {5};
};

// What is collected with an invoice is made by the receiver. Customers and suppliers count in their accounts.
static constexpr const char* balances = R"(
    WITH typed AS (
        SELECT iif(line.code_ClienteFornitore = entry.code_ClienteFornitore AND code_CausaleIncasso <> '',
                "QX_CodiciFissi1.code_SottIncassoAuto", line.code_ClienteFornitore || code_SchedaContabile) AS code,
            line.ImportoVC * iif(Sezione = 'D', 1, -1) AS amount
        FROM QX_PrimaNota entry JOIN "QX_PrimaNota/@rows" line ON line.head = entry.id, QX_CodiciFissi1),
    booked AS (
        SELECT code, amount FROM typed
        UNION ALL SELECT iif(code LIKE 'C%', '11.01', '23.01'), amount FROM typed WHERE code > 'A')
    SELECT code, printf('%.2f', sum(amount)) FROM booked GROUP BY code HAVING abs(sum(amount)) > 0.001)";

// Lines without a VAT code, such as those of the party or of the VAT accounts, are left out, or
// the taxable amount would be counted twice.
static constexpr const char* registers = R"(
    SELECT code_RegistroIVA, code_AliquotaIVA, printf('%.2f', sum(ImponibileVC)), printf('%.2f', sum(ImportoIVA))
    FROM QX_PrimaNota entry JOIN "QX_PrimaNota/@rows" line ON line.head = entry.id
    WHERE code_AliquotaIVA <> '' GROUP BY 1, 2)";

// VAT is freed in two places: below a line of an entry, by the number of the document, or on its
// own, by a key like C00002~26~1. The 26 is fixed, so the query fits documents of that year only.
// The LEFT JOIN keeps documents of which nothing was freed, and total gives 0 for them where sum
// would give null.
static constexpr const char* waiting_vat = R"(
    WITH freed AS (
        SELECT code_IVADifferita AS document, ImportoIVA AS vat
        FROM "QX_PrimaNota/@rows/@QX_RigheIVADifferita"
        UNION ALL SELECT NumIntIVADifferita, ImportoIVA FROM QX_RigheIVADifferita JOIN QX_PrimaNota
            ON key_IVADifferita = code_ClienteFornitore || '~26~' || QX_PrimaNota.NumeroDocumento)
    SELECT NumIntIVADifferita, printf('%.2f', TotaleIVA - total(vat))
    FROM QX_PrimaNota LEFT JOIN freed ON document = NumIntIVADifferita
    WHERE NumIntIVADifferita <> 0 GROUP BY 1)";

// Lists the entries whose debit and credit differ, so an empty answer is the good one.
static constexpr const char* unbalanced = R"(
    SELECT head FROM "QX_PrimaNota/@rows" GROUP BY head
    HAVING abs(sum(ImportoVC * iif(Sezione = 'D', 1, -1))) > 0.001)";

// Works out from the records what the query for balances must find in the files. The map sorts by
// code, balances of zero are left out, and each line ends with a line break. The answers of the
// receiver lack the last one, so callers add it before comparing.
static std::string trial_balance()
{
    std::map<std::string, Dec> kept;
    // Only codes of nine characters, like 14.01.001, are accounts with figures of their own;
    // shorter ones would count the same money again.
    for (const auto& account : scan(DBSK::by_code()))
        if (const std::string code = account[DBSK::code_of_account]; code.size() == 9) {
            // Accounts below 11.01 and 23.01 are gathered under these five characters, because the
            // query puts customers and suppliers there as a whole.
            Dec& sum
                = kept[code.starts_with("11.01") || code.starts_with("23.01") ? code.substr(0, 5) : code];
            sum = sum + account[DBSK::totals[0]][DBSK::Totals::balance];
        }
    for (const auto& party : scan(DBCF::by_code()))
        kept[party[DBCF::CFCD]] = party[DBCF::totals[0]][DBCF::Totals::balance];
    std::string text;
    for (const auto& [code, balance] : kept)
        if (balance.sign() != 0)
            text += code + '|' + Entries::shown(balance) + '\n';
    return text;
}

// Takes the sums from the program's own VAT registers for March, so whatever a test writes must be
// dated within that month.
static std::string vat_registers()
{
    std::string text;
    for (const auto& book : scan(TBRV::by_code())) {
        RegisterSums sums;
        PleaseWait wait("", 1);
        EXPECT_TRUE(sum_register(book, {march(1), march(31)}, sums, wait).ok());
        // Brought into one map so that the codes of a register come out in order, as the groups of
        // the query do.
        sums.ordinary.insert(sums.intra_eu.begin(), sums.intra_eu.end());
        // The lines in the books carry the full VAT, whether or not it can be deducted or is paid
        // by the customer. The register keeps those parts separately, so they are added here.
        for (const auto& [code, of_code] : sums.ordinary)
            text += book[TBRV::RVCD] + '|' + code + '|'
                + Entries::shown(of_code.all.taxable + of_code.integrated) + '|'
                + Entries::shown(of_code.all.vat + of_code.undeductible + of_code.split_payment.vat) + '\n';
    }
    return text;
}

static std::string vat_still_waiting()
{
    std::string text;
    // Documents that are wholly freed are listed too, with 0.00, because the query doesn't leave
    // them out either.
    for (const auto& document : scan(DBFD::by_number()))
        text += std::to_string(document[DBFD::number]) + '|'
            + Entries::shown(document[DBFD::outstanding].euro) + '\n';
    return text;
}

TEST_F(AnyBooks, add_up_to_the_trial_balance_and_the_registers)
{
    for (int document = 1; document <= 120; ++document)
        type_an_invoice(document);
    pay_some();
    Entries::written(
        Entries::invoice("CORR", "", "", {takings_row(Entries::sales, euro("122"), "22")}, DBPN::takings));
    // Apportioned takings have neither an account nor a VAT code, only the 50 taken.
    Entries::written(Entries::invoice("CORV", "", "", {{.taxable = 50}}, DBPN::apportioned_takings));
    JournalEntry salaries = new_entry(DBPN::general, "GIRO", march(27));
    // One entry of three rows with one side each: 300 and 20 in debit against 320 in credit, so it
    // balances only as a whole.
    salaries.rows = {
        {"31.02.005", "", "", 300, 0}, {Entries::purchases, "", "", 20, 0}, {"", Entries::bank, "", 0, 320}};
    Entries::written(salaries);

    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.ask(unbalanced), "");
    EXPECT_EQ(receiver.ask(balances) + '\n', trial_balance());
    EXPECT_EQ(receiver.ask(registers) + '\n', vat_registers());
    EXPECT_EQ(receiver.ask(waiting_vat) + '\n', vat_still_waiting());
    // The one reference that leads to no party: takings carry a cash account where other entries
    // have a customer or supplier.
    EXPECT_EQ(receiver.dangling(), "QX_PrimaNota.code_ClienteFornitore: 14.02.002\n")
        << "the cash of takings";
}

// The parameter is the name of a seed, so each test of this fixture runs on data that were
// prepared beforehand and not typed by the test.
class BooksOf : public BooksOfLedger, public testing::WithParamInterface<const char*> {
protected:
    BooksOf()
        : BooksOfLedger(GetParam())
    {
    }
};

TEST_P(BooksOf, lead_by_every_reference_to_a_record_and_add_up)
{
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.dangling(), "");
    // Without entries there is no QX_PrimaNota to ask, as a table without records isn't made in
    // the receiver. The accounts must then be at zero as well.
    if (numinfile_from_status(DBPN::code) == 0) {
        EXPECT_EQ(trial_balance(), "");
        return;
    }
    EXPECT_EQ(receiver.ask(unbalanced), "");
    EXPECT_EQ(receiver.ask(balances) + '\n', trial_balance());
    EXPECT_EQ(receiver.ask(registers) + '\n', vat_registers());
}

// The name of the seed becomes part of the test's name, where googletest allows only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Seeds, BooksOf,
    testing::Values("billed", "booked", "centred", "counter", "earlier", "emilia", "european", "moved",
        "preset", "professionals", "reordering", "represented", "shelves", "shop", "stockroom"),
    [](const auto& seed) { return std::string(seed.param); });

TEST_F(AnyBooks, hold_whole_entries_while_a_colleague_saves)
{
    int documents = 0;
    type_an_invoice(++documents);
    const std::int32_t own = database::client_session();
    const std::int32_t colleague = ZRTInternalLogin(0);
    // Works in the session of the colleague and goes back to our own at the end, so the next table
    // is dumped from there. Besides adding an invoice it gives entry 1 one more VAT row each time,
    // so an entry that may be half written changes as well as the number of entries.
    const auto save = [&] {
        database::use_client_session(colleague);
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        type_an_invoice(++documents);
        JournalEntry first;
        EXPECT_TRUE(read_entry(1, first).ok());
        first.vat_rows.push_back(first.vat_rows.front());
        Entries::written(first);
        database::use_client_session(own);
    };
    const std::string folder = scratch / "busy";
    ASSERT_TRUE(std::filesystem::create_directory(folder));
    Job job(id("DJS1"), {}, 0);
    books::Export run(job, folder, books::Export::Lots::ours);
    // Calls the dumps one by one instead of dump(), since the colleague has to save between two
    // tables.
    for (const books::Dump dump : books::tables) {
        dump(run);
        save();
    }
    EXPECT_NE(run.changed_meanwhile().find("Prima nota"), std::string::npos);
    // Comes after the tables and before the result is asked, as the receiver needs the map to read
    // the folder.
    run.dump_tables_map();
    ASSERT_EQ(run.result(), 0);
    const BooksReceiver receiver(folder);
    EXPECT_EQ(receiver.ask(unbalanced), "");
    // One document was typed before the loop and one after each table, so this shows that the loop
    // ran at least 30 times and the colleague really did interfere.
    EXPECT_GT(documents, 30);
}

// ---- Entries

class BooksWithCentres : public BooksOfLedger {
protected:
    BooksWithCentres()
        : BooksOfLedger("centred")
    {
    }
};

TEST_F(BooksWithCentres, have_every_byte_of_a_payment_with_its_vat_and_its_centres)
{
    // 1000 and 220 of VAT, which waits until the customer pays. The payment below refers to it as
    // 261: year 26, document 1.
    Entries::written(
        Entries::invoice("FVD", Entries::customer, "1", {Entries::line(Entries::sales, "1000", "22")}));
    JournalEntry payment = Entries::transfer("INCD", Entries::bank, Entries::customer, "261", "600");
    // Costs of 10 are credited to the customer too, which makes 610 of 1220 paid. That is half, so
    // half of the 220 of VAT is freed, 110.00. The quotation marks in the text show that they go
    // out with a backslash.
    payment.rows.push_back({"31.02.005", Entries::customer, "261", 10, 10, "Spese \"nostre\""});
    payment = Entries::written(payment);
    // Shares the entry out to the cost centres. It takes what written returned and not the entry
    // as typed, because the shares belong to the stored one.
    ASSERT_TRUE(dfpn2movcentricr(payment).ok());
    ASSERT_EQ(dump(), 0) << desk.said.back();
    std::string text = contents_of(folder() + "/" + files_of(BooksReceiver(folder()), "QX_PrimaNota").at(0));
    // Tabs become ~ so that the depth of each line can be seen in the text below. The entry is the
    // second one, after the invoice.
    text = std::regex_replace(text.substr(text.find("[ 2, 2")), std::regex("\t"), "~");
    EXPECT_EQ(text,
        R"([ 2, 2, "2026-03-20", 0, "", 2026, "INCD", 0, "", "2026-03-20", "2026-03-20", "", "", "", 4, "", "", "0", "0", "110.00", "110.00", "", "", 0, "EUR", "2026-03-20", 1, 0, 0, "", "", "00000001", "00000001", "", 
~~~~[ 
~~~~~[ 1, "14.01.001", "", "D", "600", "600", "0", "0", "0", "", "", 4, "", "", "2026-03-20", "2026-03-20", 1, 0, 0, 0, [  ], [  ], [  ] ],
~~~~~[ 2, "", "C00002", "A", "600", "600", "0", "0", "0", "", "", 4, "", "", "2026-03-20", "2026-03-20", 2, 4, 1, 0, [ 
~~~~~~[ "C00002~26~1~01", "", "2026-03-20", "INCD", "-", "600", "2026-03-20", 1, "600", "", "00000001" ] ], [ 
~~~~~~[ 1, "110.00", "00000001" ] ], [  ] ],
~~~~~[ 3, "31.02.005", "", "D", "10", "10", "0", "0", "0", "", "Spese \"nostre\"", 4, "", "", "2026-03-20", "2026-03-20", 1, 0, 0, 0, [  ], [  ], [ 
~~~~~~[ 1, "SEDE", "31.02.005", "-10.00", "-10.00", "Spese \"nostre\"", "2026-03-20", "2026-03-20", 0, 0, "", "", "", "", 0, "00000001" ] ] ],
~~~~~[ 4, "", "C00002", "A", "10", "10", "0", "0", "0", "", "Spese \"nostre\"", 4, "", "", "2026-03-20", "2026-03-20", 2, 4, 0, 0, [ 
~~~~~~[ "C00002~26~1~01", "", "2026-03-20", "INCD", "-", "10", "2026-03-20", 1, "10", "Spese \"nostre\"", "00000001" ] ], [  ], [  ] ],
~~~~~[ 5, "24.01.003", "", "D", "110.00", "110.00", "0", "0", "0", "", "Incasso", 4, "", "", "2026-03-20", "2026-03-20", 1, 0, 0, 0, [  ], [  ], [  ] ],
~~~~~[ 6, "24.01.001", "", "A", "110.00", "110.00", "0", "0", "0", "", "Incasso", 4, "", "", "2026-03-20", "2026-03-20", 1, 0, 0, 0, [  ], [  ], [  ] ]
~~~~]
~~~]
~~]
~}
}
)");
}

TEST_F(BooksWithCentres, have_each_share_once_beside_its_account)
{
    const auto purchase = Entries::line("31.02.005", "100", "22");
    const auto sale = Entries::line(Entries::sales, "70", "22");
    // Equal lines are typed twice in two of the entries, since shares found by account alone would
    // then go out below both of them.
    for (const JournalEntry& entry : {Entries::invoice("FV", Entries::customer, "1", {sale, sale}),
             Entries::invoice("FVSP", Entries::customer, "2", {sale}),
             Entries::invoice("FAUE", Entries::supplier, "3", {purchase, purchase}, DBPN::intra_eu),
             Entries::invoice("CORR", "", "", {takings_row(Entries::sales, 122, "22")}, DBPN::takings),
             Entries::invoice("CORV", "", "", {{.taxable = 50}}, DBPN::apportioned_takings),
             Entries::transfer("GIRO", "31.02.005", Entries::sales, "", "10")})
        ASSERT_TRUE(dfpn2movcentricr(Entries::written(entry)).ok());
    // The count in the records is the measure: the books must have as many shares, every one below
    // a line of the same account, spread over the six entries.
    std::size_t shares = 0;
    for ([[maybe_unused]] const auto& share : scan(DBRB::by_entry()))
        ++shares;
    const std::string all = std::to_string(shares);
    expect({{"SELECT count(*), sum(share.code_SchedaContabile = line.code_SchedaContabile), "
             "count(DISTINCT line.head) FROM \"QX_PrimaNota/@rows\" line JOIN "
             "\"QX_PrimaNota/@rows/@QX_RigheMovCentriCosto\" share ON share.head = line.id",
        (all + '|' + all + "|6").c_str()}});
}

TEST_F(BooksWithCentres, have_the_shares_of_entries_that_dont_bring_them_any_more)
{
    std::int32_t closed = 0;
    for (const char* const document : {"1", "2"}) {
        const JournalEntry bought = Entries::written(Entries::invoice(
            "FA", Entries::supplier, document, {Entries::line(Entries::purchases, "100", "22")}));
        ASSERT_TRUE(dfpn2movcentricr(bought).ok());
        // Ends up as the number of the second entry, the one that is removed below.
        closed = bought.number();
    }
    const char* const alone
        = "SELECT NumeroDocumento, printf('%.2f', sum(ImportoVC)) FROM QX_MovimentiCentriCosto movement JOIN "
          "\"QX_MovimentiCentriCosto/@rows\" row ON row.head = movement.id GROUP BY movement.id";
    const char* const brought = "SELECT printf('%.2f', sum(ImportoVC)) FROM "
                                "\"QX_PrimaNota/@rows/@QX_RigheMovCentriCosto\"";
    // Only the entry goes, its shares stay. Nothing brings them along any more, so they go out as
    // a movement of their own, while those of document 1 still go with their entry.
    ASSERT_GE(ZRTKillArchFromRecID(DBPN::code, closed), 0);
    expect({{alone, "2|-100.00"}, {brought, "-100.00"}});

    // Switched off, and on again from a later day.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::RCGI, march(31))), 0);
    // No share is left below the entries, so the sum is null, which printf shows as 0.00.
    expect({{alone, "1|-100.00\n2|-100.00"}, {brought, "0.00"}});
}

TEST_F(BooksOfLedger, merge_the_lines_of_who_stands_in_every_row)
{
    JournalEntry bought = Entries::invoice("FAUE", Entries::supplier, "7",
        {Entries::line(Entries::purchases, "1000", "22"), Entries::line("31.02.005", "200", "10")},
        DBPN::intra_eu);
    // 1250 and 250 in currency against 1000 and 200 give the rate in the head: 1500 / 1200 =
    // 1.2500.
    bought.head.set(DBPN::currency, "US").set(DBPN::previous_year);
    bought.vat_rows[0].taxable_in_currency = 1250;
    bought.vat_rows[1].taxable_in_currency = 250;
    Entries::written(bought);
    Entries::written(
        Entries::invoice("FVSP", Entries::customer, "8", {Entries::line(Entries::sales, "100", "22")}));
    // With two years open the entry marked previous_year falls in 00000001 and the other in
    // 00000002.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open)), 0);
    // The supplier stands in both VAT rows but gets one line, with 1500, 1200 and VAT of 220 + 20
    // = 240. The accounts keep a line for each rate. The second customer owes 100 and not 122, as
    // the split VAT of 22 goes from 12.01.003 to 24.01.001.
    expect({{"SELECT code_ClienteFornitore, FlagsStato, code_Valuta, CoefficienteCambio, val_DocumentoEU, "
             "code_Esercizio FROM QX_PrimaNota",
                "F00004|5|US|1.2500|1|00000001\nC00002|4|EUR|1|0|00000002"},
        {"SELECT Imponibile FROM \"QX_PrimaNota/@rows\" WHERE code_SchedaContabile = '12.01.003'", "22.00"},
        {"SELECT NumeroRiga, TipoCodice, code_SchedaContabile || code_ClienteFornitore, Sezione, Importo, "
         "ImportoVC, ImponibileVC, ImportoIVA, code_AliquotaIVA, val_TipoMovPA FROM \"QX_PrimaNota/@rows\"",
            "1|3|F00004|A|1500|1200|1200|240.00||1\n"
            "2|1|30.01.001|D|1250|1000.00|1000|220.00|22|0\n3|1|31.02.005|D|250|200.00|200|20.00|10|0\n"
            "4|2|CUE|A|240.00|240.00|0|0||0\n5|1|12.01.002|D|240.00|240.00|0|0||0\n"
            "1|2|C00002|D|100|100|100|22.00||1\n2|1|40.01.001|A|100|100|100|22.00|22|0\n"
            "3|1|12.01.003|D|22.00|22.00|0|0||0\n4|1|24.01.001|A|22.00|22.00|0|0||0"}});
}

// ---- Open items

static void type_item(std::string_view document, std::initializer_list<Dec> instalments, const Dec& payment)
{
    // An item that no entry made, with its instalments due at the end of March and two payments of
    // the same amount. The taxable amount grows with each instalment, so the total is their sum.
    // There must not be more instalments than the record has places.
    WholeCard<DBPA::Stored, DBRP::Stored> item;
    item.head.set(DBPA::party, "C00001").set(DBPA::year, "26").set(DBPA::document, document);
    item.head.set(DBPA::document_date, march(2)).set(DBPA::type, DBPA::preset);
    auto place = DBPA::instalments.begin();
    for (const Dec& amount : instalments) {
        item.head.add(DBPA::taxable, {{}, amount});
        item.head[*place++].set(DBPA::Instalment::due, march(31)).set(DBPA::Instalment::amount, {{}, amount});
    }
    for (int payments = 0; payments < 2; ++payments)
        item.rows.emplace_back().set(DBRP::date, march(9)).set(DBRP::amount, {{}, payment}).set(DBRP::lowers);
    ASSERT_GT(add_card(item), 0);
}

TEST_F(BooksOfLedger, have_what_was_typed_as_paid_of_each_instalment)
{
    // Two payments of 33.33 settle the first two instalments, and 100.00 - 66.66 leaves 33.34.
    type_item("A/1", {Dec(3333, 2), Dec(3333, 2), Dec(3334, 2)}, Dec(3333, 2));
    // 75 fits neither instalment. Both payments are kept whole at the first, which shows 150 paid
    // of 40, and the item ends at 40 + 60 - 150 = -50.
    type_item("A/2", {40, 60}, 75);
    expect({{"SELECT NumeroDocumento, Importo, Saldo FROM QX_PartiteAperte", "A/1|100.00|33.34\nA/2|100|-50"},
        {"SELECT instalment.NumeroRiga, AnDoc, instalment.Importo, Pagato, count(payment.id) FROM "
         "\"QX_PartiteAperte/@rows\" instalment LEFT JOIN "
         "\"QX_PartiteAperte/@rows/@QX_PagamentiPartiteAperte\" payment ON payment.head = instalment.id "
         "GROUP BY instalment.id",
            "1|26-A/1-01|33.33|33.33|1\n2|26-A/1-02|33.33|33.33|1\n3|26-A/1-03|33.34|0|0\n"
            "1|26-A/2-01|40|150|2\n2|26-A/2-02|60|0|0"}});
}

TEST_F(BooksOfLedger, have_payments_with_the_entries_that_made_them)
{
    JournalEntry sold
        = Entries::invoice("FV", Entries::customer, "1", {Entries::line(Entries::sales, "100", "22")});
    sold.head.set(DBPN::terms, "RB3060");
    sold = Entries::written(sold);
    Entries::written(
        Entries::invoice("NCV", Entries::customer, "2", {Entries::line(Entries::sales, "10", "22")}));
    // Sets the credit note off against the invoice. The transfer fills both sides with 12,20, so
    // its debit is cleared, and the second row debits the customer for document 262 instead.
    JournalEntry settled = Entries::transfer("INC", "", Entries::customer, "261", "12,20");
    settled.rows[0].debit = 0;
    settled.rows.push_back({Entries::customer, "", "262", euro("12,20"), 0});
    Entries::written(settled);
    Entries::written(Entries::transfer("INC", Entries::bank, Entries::customer, "261", "48,80"));
    const std::int32_t item = find_record(DBPA::by_entry(sold.number())).id;
    // Adds a payment that no entry made. The comma drops the row and makes the lambda return 0.
    const auto pay = [](auto& card) {
        return card.rows.emplace_back()
                   .set(DBRP::date, march(29))
                   .set(DBRP::amount, {{}, 5})
                   .set(DBRP::lowers),
               0;
    };
    // The inner parentheses keep the macro from taking the comma between the template arguments
    // for one between its own.
    ASSERT_GT((change_card<DBPA::Stored, DBRP::Stored>(item, pay)), 0);
    // The payment of 5 goes out alone, the others below the lines of their entries. The items
    // themselves don't go out, since the receiver makes them from the entries.
    expect({{"SELECT code_Scadenza, Segno, Importo FROM \"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"",
                "C00002~26~1~01|-|12.20\nC00002~26~2~01|-|-12.20\nC00002~26~1~02|-|48.80"},
        {"SELECT code_Scadenza, Segno, Importo FROM QX_PagamentiPartiteAperte", "C00002~26~1~01|-|5"},
        {"SELECT count(*) FROM sqlite_schema WHERE name = 'QX_PartiteAperte'", "0"}});

    // Let go of by their entries, they go out as if they had been typed, and only once.
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    // 122 - 12.20 - 48.80 - 5 leaves 56.00 on the invoice. The lines now carry 0 and no payments,
    // or the receiver would make the items a second time.
    expect({{"SELECT NumeroDocumento, Saldo FROM QX_PartiteAperte", "1|56.00\n2|0.00"},
        {"SELECT sum(val_TipoMovPA) FROM \"QX_PrimaNota/@rows\"", "0"},
        {"SELECT count(*) FROM \"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"", "0"}});
}

TEST_F(BooksOfLedger, have_what_a_customer_owes_who_stands_for_the_firm_in_purchases)
{
    // Starts from a copy of the present codes, so only this one changes. The record is stored
    // first, then the copy that the session works with is renewed.
    Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
    codes.set(TBXF::reverse_charge_customer, Entries::customer);
    ASSERT_GE(ZRTPutRecordFromRecID(TBXF::code, 1, codes), 0);
    ASSERT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
    Entries::written(
        Entries::invoice("FV", Entries::customer, "1", {Entries::line(Entries::sales, "100", "22")}));
    Entries::written(Entries::transfer("INC", Entries::bank, Entries::customer, "261", "40"));
    Entries::written(
        Entries::invoice("FARC", Entries::supplier, "7", {Entries::line(Entries::purchases, "800", "22")}));
    // The purchase in reverse charge also writes a line for this customer. It carries 0, so it
    // neither opens nor pays an item, while the sale has 1 and the payment of 40 has 4.
    expect({{"SELECT group_concat(val_TipoMovPA) FROM \"QX_PrimaNota/@rows\" WHERE code_ClienteFornitore = "
             "'C00002'",
                "1,4,0"},
        {"SELECT code_Scadenza, Importo FROM \"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"",
            "C00002~26~1~01|40"}});
}

TEST_F(BooksOfLedger, have_what_entries_did_to_items_before_their_reasons_were_changed)
{
    Entries::written(
        Entries::invoice("FV", Entries::customer, "1", {Entries::line(Entries::sales, "100", "22")}));
    JournalEntry payment = Entries::transfer("INC", Entries::bank, Entries::customer, "261", "40");
    // Without a date of its own the payment goes out with 2026-03-20, the date of the entry.
    payment.head.set(DBPN::document_date, 0);
    Entries::written(payment);
    // Changed only after both entries were written. What they did must be told from the items they
    // made, because the reasons now say that they make none.
    for (const char* const reason : {"FV", "INC"})
        Entries::change(TBCC::by_code(reason), [](auto& of) { of.set(TBCC::open_items, lcap::none); });
    expect({{"SELECT val_TipoMovPA FROM \"QX_PrimaNota/@rows\" WHERE code_ClienteFornitore <> ''", "1\n4"},
        {"SELECT code_Scadenza, DataDocumento, DataCambio, Segno, Importo FROM "
         "\"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"",
            "C00002~26~1~01|2026-03-20|2026-03-20|-|40"}});
}

TEST_F(BooksOfLedger, have_the_due_dates_that_were_agreed_for_an_invoice)
{
    Entries::change(TBPG::by_code("RB3060"), [](auto& of) { of.set(TBPG::CPTI, lcpt::one_by_one); });
    JournalEntry sold
        = Entries::invoice("FV", Entries::customer, "1", {Entries::line(Entries::sales, "100", "22")});
    sold.head.set(DBPN::terms, "RB3060");
    // The two agreed amounts are unequal, 22 and 100. The item therefore goes out itself with
    // these dates, and the line of the invoice carries 0 so that the receiver doesn't make it
    // again.
    sold.instalments = {{march(30), rules::in_both(22)}, {march(31), rules::in_both(100)}};
    Entries::written(sold);
    Entries::written(Entries::transfer("INC", Entries::bank, Entries::customer, "261", "22"));
    expect({{"SELECT AnDoc, Data, Importo FROM \"QX_PartiteAperte/@rows\"",
                "26-1-01|2026-03-30|22\n26-1-02|2026-03-31|100"},
        {"SELECT val_TipoMovPA FROM \"QX_PrimaNota/@rows\" WHERE code_ClienteFornitore <> ''", "0\n4"},
        {"SELECT code_Scadenza FROM \"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"", "C00002~26~1~02"},
        {"SELECT count(*) FROM sqlite_schema WHERE name = 'QX_PagamentiPartiteAperte'", "0"}});
}

TEST_F(BooksOfLedger, have_payments_with_the_instalments_of_their_own_company)
{
    add_company("DEMO2", "Beta S.p.A.");
    for (const int company : {1, 2}) {
        ASSERT_GE(ZRTClientSetCurrentAzienda(company), 0);
        ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
        // Party, year and document are the same in both companies, so the codes of the instalments
        // are too. Only the company tells them apart.
        type_item("1", {61, 61}, 0);
        // 40 and 21 make up one instalment of 61, yet they go to the first and the second.
        for (const char* const amount : {"40", "21"})
            Entries::written(Entries::transfer("INC", Entries::bank, "C00001", "261", amount));
    }
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    expect({{"SELECT code_Azienda, code_Scadenza FROM \"QX_PrimaNota/@rows/@QX_PagamentiPartiteAperte\"",
        "00000001|C00001~26~1~01\n00000001|C00001~26~1~02\n"
        "DEMO2|C00001~26~1~01\nDEMO2|C00001~26~1~02"}});
}

// ---- VAT, fees and receipts

TEST_F(BooksOfLedger, leave_out_a_damaged_row_without_taking_those_of_others)
{
    Record<TBLQ::Stored> settlement;
    ASSERT_GT(add_card(settlement.set(TBLQ::year, 2026)), 0);
    const std::int32_t number = settlement[TBLQ::number];
    std::vector<std::int32_t> rows;
    // Two rows of the settlement and one whose settlement doesn't exist. After the first is
    // damaged, only 22 may go out: the row after the damaged one must not be lost, nor a
    // stranger's taken in its place.
    for (const auto& [of, rate] : {std::pair(number, "10"), {number, "22"}, {number + 1, "4"}})
        rows.push_back(store_record(Record<TBPI::Stored>().set(TBPI::PInl, of).set(TBPI::vat_code, rate), 0));
    damage({{TBPI::code, rows[0]}});
    expect({{"SELECT group_concat(code_AliquotaIVA) FROM \"QX_LiquidazioniIVA/@rows\"", "22"}});
}

TEST_F(BooksOfLedger, have_vat_that_no_entry_made)
{
    Record<TBLQ::Stored> settlement;
    // The VAT due goes out with the split part included, 1000 + 200 = 1200.
    ASSERT_GT(add_card(settlement.set(TBLQ::year, 2026).set(TBLQ::owed, 1000).set(TBLQ::split_vat, 200)), 0);
    const std::int32_t number = settlement[TBLQ::number];
    // The rows with number + 1 belong to no settlement and must not turn up below another.
    for (const std::int32_t of : {number, number + 1}) {
        ASSERT_GT(store_record(Record<TBPI::Stored>().set(TBPI::PInl, of).set(TBPI::vat_code, "22"), 0), 0);
        ASSERT_GT(store_record(Record<TBIC::Stored>().set(TBIC::ICnl, of).set(TBIC::vat_code, "10"), 0), 0);
    }
    WholeCard<DBFD::Stored, DBRD::Stored> document;
    document.head.set(DBFD::party, "C00001").set(DBFD::document, "9").set(DBFD::document_date, march(1));
    document.head.set(DBFD::date, march(1)).set(DBFD::reason, "FVC").set(DBFD::kind, lfdk::cash_basis);
    document.head.set(DBFD::taxable, {{}, 100}).set(DBFD::vat, {{}, 22});
    // 22 - 5 - 7 leaves 10 to be freed. The row of 0 is left out, but the last keeps its number 3.
    for (const int vat : {5, 0, 7})
        document.rows.emplace_back().set(DBRD::date, march(5)).set(DBRD::vat, {{}, vat});
    ASSERT_GT(add_card(document), 0);
    const JournalEntry sold = Entries::written(
        Entries::invoice("FVD", Entries::customer, "1", {Entries::line(Entries::sales, "100", "22")}));
    // Frees VAT by hand on a document that an entry made. The document then comes with its entry,
    // and only this row of 2 goes out on its own, with a key that leads to the document.
    const auto collect = [](auto& card) {
        return card.rows.emplace_back().set(DBRD::date, march(29)).set(DBRD::vat, {{}, 2}), 0;
    };
    const std::int32_t deferred = find_record(DBFD::by_entry(sold.number())).id;
    ASSERT_GT((change_card<DBFD::Stored, DBRD::Stored>(deferred, collect)), 0);
    // Of these two only number 2 goes out; they differ in DPti, 1 and 2.
    ASSERT_GT(store_record(Record<TBDP::Stored>().set(TBDP::DPNU, 1).set(TBDP::DPti, 1), 0), 0);
    ASSERT_GT(store_record(Record<TBDP::Stored>().set(TBDP::DPNU, 2).set(TBDP::DPti, 2), 0), 0);
    expect({{"SELECT IVAEsigibile, IVAScissionePagamenti, count(*) FROM QX_LiquidazioniIVA", "1200|200|1"},
        {"SELECT a.code_AliquotaIVA, b.code_AliquotaIVA FROM \"QX_LiquidazioniIVA/@rows\" a, "
         "\"QX_LiquidazioniIVA/@QX_ImpCorrispVentilati\" b",
            "22|10"},
        {"SELECT NumeroDocumento, val_TipoEsigibilita, SaldoIVA FROM QX_IVADifferita", "9|1|10"},
        {"SELECT NumeroRiga, ImportoIVA FROM \"QX_IVADifferita/@rows\"", "1|5\n3|7"},
        {"SELECT key_IVADifferita, ImportoIVA FROM QX_RigheIVADifferita", "C00002~26~1|2"},
        {"SELECT NumeroInterno FROM QX_ModelliIVA", "2"}});
}

// Money that came before its invoice, and that of bills, has no line which could bring it along.
TEST_F(BooksOfLedger, have_vat_that_entries_freed_without_a_line_of_the_party)
{
    constexpr const char* bills = "11.02.001";
    WholeCard<DBFD::Stored, DBRD::Stored> typed;
    // Typed without an entry and stored first, so it takes number 1 among the deferred documents.
    // That is why invoice 1 appears as 2 in the last query.
    typed.head.set(DBFD::party, Entries::customer).set(DBFD::year, "26").set(DBFD::document, "9");
    typed.head.set(DBFD::date, march(1)).set(DBFD::taxable, {{}, 100}).set(DBFD::vat, {{}, 22});
    ASSERT_GT(add_card(typed), 0);
    for (const char* const document : {"1", "2", "3"}) {
        JournalEntry sold = Entries::invoice(
            "FVC", Entries::customer, document, {Entries::line(Entries::sales, "1000", "22")});
        if (*document == '3')
            sold.head.set(DBPN::collection_reason, "INCC");  // which the receiver makes
        Entries::written(sold);
    }
    // Half of 1220, paid on 6 March before the invoice. Its 110.00 of VAT goes out with the
    // invoice's reason, dated 2026-03-15, and not with the date of the payment.
    JournalEntry advance = Entries::transfer("INCC", Entries::bank, Entries::customer, "261", "610");
    advance.head.set(DBPN::date, march(6)).set(DBPN::document_date, march(6));
    Entries::written(advance);
    // A quarter of the invoice, paid after it. The customer has a line here, so the 55.00 stands
    // below that line and not on its own.
    Entries::written(Entries::transfer("INCC", Entries::bank, Entries::customer, "261", "305"));
    // Moving the debt to bills frees nothing yet. The 220.00 come with the collection below, which
    // credits the bills and has no line of the customer.
    Entries::written(Entries::transfer("GIRE", bills, Entries::customer, "262", "1220"));
    Entries::written(Entries::transfer("INCC", Entries::bank, bills, "262", "1220"));
    JournalEntry of_typed = Entries::transfer("INCC", Entries::bank, bills, "", "61");
    // There is no reference to an invoice, so the document and its VAT are given directly: 61 of
    // 122 frees 11.
    of_typed.head.set(DBPN::deferred_document, typed.head[DBFD::number]).set(DBPN::vat, 11);
    Entries::written(of_typed);
    expect({{"SELECT key_IVADifferita, DataEsigibilita, code_CausaleContabile, ImportoIVA "
             "FROM QX_RigheIVADifferita ORDER BY 1",
                "C00002~26~1|2026-03-15|FVC|110.00\n"
                "C00002~26~2|2026-03-20|INCC|220.00\n"
                "C00002~26~9|2026-03-20|INCC|11"},
        {"SELECT code_IVADifferita, ImportoIVA FROM \"QX_PrimaNota/@rows/@QX_RigheIVADifferita\"",
            "2|55.00"}});
}

TEST_F(BooksOfLedger, have_fees_apart_from_remittances)
{
    Record<TBQC::Stored> reason;
    ASSERT_GT(store_record(reason.set(TBQC::QCCD, "LAV").set(TBQC::QCPI, 24), 0), 0);
    WholeCard<DBPM::Stored, DBRE::Stored> fee;
    // The contribution goes out as a sum, 30 + 60 = 90, beside the 30 of the payee and the rate of
    // 24 from the reason.
    fee.head.set(DBPM::type, lpmt::fee).set(DBPM::reason, "LAV").set(DBPM::inps_of_payee, {{}, 30});
    ASSERT_GT(add_card(fee.head.set(DBPM::inps_of_firm, {{}, 60})), 0);
    // No remittance was stored, so its table must not even exist. A fee written there by mistake
    // would create it.
    expect({{"SELECT ContributoINPS, ContributoINPSPerc, PercContrINPS FROM QX_CompensiTerzi", "90|30|24"},
        {"SELECT count(*) FROM sqlite_schema WHERE name = 'QX_VersamentiRit'", "0"}});
}

TEST_F(BooksOfLedger, have_receipts_with_their_total)
{
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::till, 7).set(DBSN::date, march(3));
    // Stored without rows at first. It still goes out with one, the total of 0.
    ASSERT_GT(add_card(receipt), 0);
    using enum rules::ReceiptRowKind;
    // The signs follow the kind: 10 + 5 - 5 - 1 + 3 - 4 = 8. The export adds this total as row 7
    // with operation 10.
    for (const auto& [kind, amount] : {std::pair {sale, 10}, {sale, 5}, {void_of_last, 5}, {discount, 1},
             {subtotal_surcharge, 3}, {taken_back, 4}})
        receipt.rows.emplace_back().set(DBRS::kind, kind).set(DBRS::value, {{}, amount});
    ASSERT_GT(add_card(receipt), 0);
    // Receipts up to number 1 count as final, so the first goes out with 1 and the second with 0.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::last_final_receipt, 1)), 0);
    expect({{"SELECT code_MisuratoreFiscale, val_Movimentato FROM QX_Scontrini", "0007|1\n0007|0"},
        {"SELECT head, NumeroRiga, val_OperazioneScontrino, Importo FROM \"QX_Scontrini/@rows\"",
            "1|1|10|0\n2|1|0|10\n2|2|0|5\n2|3|9|5\n2|4|3|1\n2|5|7|3\n2|6|1|4\n2|7|10|8"}});
}

// ---- Accounts and the balance sheet

TEST_F(BooksOfLedger, have_the_balances_of_each_company_that_shares_the_accounts)
{
    const auto account = find_record(DBSK::by_code("01.01.001"));
    add_company("DEMO2", "Beta S.p.A.");
    for (const int company : {1, 2}) {
        ASSERT_GE(ZRTClientSetCurrentAzienda(company), 0);
        // Read again after each change of company, because the balances differ by company although
        // the account is shared.
        auto own = record_by_id<DBSK::Stored>(account.id);
        // The figures name their origin: 21 is company 2, place 1. Place 0 is the current year,
        // place 1 the one before.
        for (const std::size_t year : {0, 1})
            own[DBSK::sheet[year]].set(DBSK::Sheet::year_before, 10 * company + static_cast<int>(year));
        ASSERT_GE(store_record(own), 0);
    }
    // Still in company 2, so only that one has two years open. The 11 of company 1 therefore
    // doesn't go out.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open)), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    const char* const of_account = "SELECT balance.SaldoEsPreCEE, balance.code_Esercizio, "
                                   "balance.code_Azienda FROM QX_SchedeContabili "
                                   "account JOIN \"QX_SchedeContabili/@QX_ProgressiviSchedeCont\" balance ON "
                                   "balance.head = account.id "
                                   "WHERE Codice = '01.01.001'";
    expect({{of_account, "10|00000001|00000001\n20|00000002|DEMO2\n21|00000001|DEMO2"},
        {"SELECT count(*) FROM \"QX_SchedeContabili/@QX_ProgressiviSchedeCont\" b JOIN QX_SchedeContabili a "
         "ON "
         "b.head = a.id WHERE val_TipoScheda < 2",
            "0"}});
}

TEST_F(BooksOfLedger, have_the_year_before_also_where_nobody_typed_it)
{
    // Nothing is typed in the sheet of this account, so the figure comes from the totals of the
    // year before: 220 - 20 = 200.
    Entries::change(DBSK::by_code(Entries::bank), [](auto& account) {
        account[DBSK::totals[database::previous_totals]]
            .set(DBSK::Totals::debit, 220)
            .set(DBSK::Totals::credit, 20);
    });
    expect({{"SELECT SaldoEsPreCEE FROM QX_SchedeContabili account JOIN "
             "\"QX_SchedeContabili/@QX_ProgressiviSchedeCont\" balance ON balance.head = account.id "
             "WHERE Codice = '14.01.001'",
        "200"}});
}

static void add_item(std::string_view code, int level, std::string_view formula = {})
{
    Record<TBXE::Stored> item;
    item.set(TBXE::XECD, code).set(TBXE::XEDE, code).set(TBXE::XEli, level).set(TBXE::XEvo, true);
    // A formula makes the item a computed one; without it the item is a heading or a detail
    // according to its level.
    ASSERT_GT(store_record(item.set(TBXE::XECA, !formula.empty()).set(TBXE::XEFO, formula), 0), 0);
}

TEST_F(BooksOfLedger, have_a_total_behind_what_lies_below_each_heading)
{
    // The items of the seed go first, so that the numbers and the order below depend on this test
    // alone. The scan has a name of its own in the loop and so lives until the end.
    for (auto items = scan(TBXE::by_code()); auto& item : items)
        ASSERT_GE(remove_record(item), 0);
    // B.1 is a detail directly below B, and B-BIS a heading with nothing below it. B.1 must come
    // before B-BIS, and B-BIS gets no total.
    for (const auto& [code, level] : {std::pair {"A", 1}, {"A1", 2}, {"A11", 3}, {"A111", 4}, {"A112", 4},
             {"B", 1}, {"B-BIS", 1}, {"B.1", 4}})
        add_item(code, level);
    // A heading named in a formula stands for its total, so B becomes BT. The name that no item
    // has is dropped.
    add_item("C", 1, "A111 + B - A112 + nothing");
    // A total has the code of its heading with a T and follows what it adds up. It takes the level
    // right below it: A11T adds the details, A1T takes A11T, and AT takes A1T.
    expect({{"SELECT \"@numrec\", item.Codice, tra_Descrizione, val_TipoScheda, SequenzaStampa, Livello, "
             "group_concat(iif(val_Operazione, '-', '+') || code_RaggruppamentoOP, ' ') FROM "
             "QX_RaggruppamentoCEE item LEFT JOIN \"QX_RaggruppamentoCEE/@rows\" row ON row.head = item.id "
             "GROUP BY item.id",
        "1|A|A|0|10|1|null\n2|A1|A1|0|20|2|null\n3|A11|A11|0|30|3|null\n4|A111|A111|1|40|4|null\n"
        "5|A112|A112|1|50|4|null\n6|A11T|TOTALE A11|2|60|3|+A111 +A112\n7|A1T|TOTALE A1|2|70|2|+A11T\n"
        "8|AT|TOTALE A|2|80|1|+A1T\n9|B|B|0|90|1|null\n10|B.1|B.1|1|100|4|null\n"
        "11|BT|TOTALE B|2|110|1|+B.1\n12|B-BIS|B-BIS|0|120|1|null\n13|C|C|2|130|1|+A111 +BT -A112"}});
}

// What the receiver adds up for each item, when the n-th detail is worth n.
static constexpr const char* sheet_of_receiver = R"(
    WITH RECURSIVE worth AS (
        SELECT Codice AS detail, row_number() OVER (ORDER BY Codice) AS value FROM QX_RaggruppamentoCEE
        WHERE Livello = 4),
    terms AS (
        SELECT Codice AS item, Codice AS term, 1 AS sign FROM QX_RaggruppamentoCEE WHERE val_TipoScheda = 2
        UNION ALL
        SELECT terms.item, code_RaggruppamentoOP, sign * (1 - 2 * val_Operazione) FROM terms
        JOIN QX_RaggruppamentoCEE item ON Codice = term
        JOIN "QX_RaggruppamentoCEE/@rows" row ON row.head = item.id)
    SELECT rtrim(item, 'T'), sum(sign * value) FROM terms JOIN worth ON detail = term GROUP BY item ORDER BY 1)";

TEST_F(BooksOfLedger, add_up_to_the_printed_balance_sheet)
{
    // The sheet is calculated twice, by the rules that the program prints with and by the query
    // over the exported rows. The query follows each total down to its details and multiplies the
    // signs on the way. With A111, A112 and B.1 worth 1, 2 and 3, A111 + BT - A112 would give 1 +
    // 3 - 2 = 2.
    rules::BalanceSheet sheet;
    int worth = 0;
    for (const auto& item : scan(TBXE::by_code())) {
        sheet.items.push_back({.code = item[TBXE::XECD],
            .level = static_cast<rules::SheetLevel>(item[TBXE::XEli]),
            .section = rules::SheetSection::assets,
            .computed = item[TBXE::XECA],
            .formula = item[TBXE::XEFO]});
        // Only details get an account, worth 1, 2, 3 and so on in the order of their codes. The
        // query numbers them the same way, so the two orders must agree.
        if (sheet.items.back().level == rules::SheetLevel::detail)
            sheet.add_account({item[TBXE::XECD], "", "", {++worth, {}}}, "", 0);
    }
    // The totals and formulas are worked out once all details have their worth.
    sheet.calculate(nullptr);
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    // Taxes lie below a section that isn't shown.
    EXPECT_EQ(
        receiver.ask("SELECT val_TipoGruppo FROM QX_RaggruppamentoCEE WHERE Codice = '80.05.05.05'"), "4");
    std::istringstream items(receiver.ask(sheet_of_receiver));
    int compared = 0;
    for (std::string line; std::getline(items, line); ++compared) {
        const auto own
            = std::ranges::find(sheet.items, line.substr(0, line.find('|')), &rules::SheetItem::code);
        // Ends the test before own is read, since the end of the list has no item. The query has
        // already cut the T from the codes, so totals are found under the code of their heading.
        ASSERT_NE(own, sheet.items.end()) << line;
        EXPECT_EQ(own->code + '|' + own->exact.current.at(0).text(), line);
    }
    // With an empty answer the loop would compare nothing and still pass.
    EXPECT_GT(compared, 20);
}

}
