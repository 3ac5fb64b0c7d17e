// Whatever is changed, copied, paid in parts or deleted: in the end the books are as if their last state had
// been typed at once.
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/vat_fixture.h"
#include "tests/firm/seeds.h"

#include "common/assets.h"
#include "norvo/accounting/journal/mirrors.h"
#include "records/DBPE.h"
#include "records/TBAI.h"
#include "records/TBQC.h"

#include <random>
#include <set>

namespace norvo {
namespace {

using rules::Dec;

// Each seed plays out random bookkeeping. A round saves entries through type(), alters them
// through correct() and remove(), and keeps the text of books() as the result. It then reads the
// surviving entries, deletes everything, saves them again as new in an order that can succeed, and
// expects the same text. The any_... methods only build an entry and choose from what the database
// holds at that moment, so each draw depends on the steps before it. The shared state is the dice,
// the document counter and has_settled, which decides how finely books() compares the months.
class EntriesFollow : public Vat, public testing::WithParamInterface<unsigned> {
protected:
    static constexpr const char* lawyer = "F00010";
    static constexpr const char* agent = "F00005";
    static constexpr const char* vehicles = "02.01.006";
    static constexpr const char* portfolio = "11.02.001";
    static constexpr const char* credit_card = "22.01.003";

    EntriesFollow()
        : Vat("professionals")
    {
        // An expectation, because gtest's fatal assertions return from the function and cannot be
        // used in a constructor.
        EXPECT_TRUE(
            store_record(Record<DBPE::Stored>().set(DBPE::PECD, "P2").set(DBPE::PECR, "AGMO"), 0).ok());
        // The agent becomes a payee under the code stored just above. any_payment_on_account()
        // reads that code back from the card to find his fees.
        change(DBCF::by_code(agent), [](auto& payee) { payee.set(DBCF::CFPE, true).set(DBCF::CFPX, "P2"); });
    }

    // Gives 0 to limit - 1. A limit of 0 would divide by zero, so callers that pass a size first
    // make sure there is something to choose from. Any call added or left out shifts all later
    // draws of the same seed.
    std::size_t below(std::size_t limit) { return dice() % limit; }
    // The whole list is built before the draw, so an amount() inside it uses up the dice even when
    // another element is taken. Naming a value twice doubles its chance.
    template <class T> T one_of(std::initializer_list<T> all) { return all.begin()[below(all.size())]; }
    // 1000 to 90999 with two decimals, thus 10.00 to 909.99: never zero or negative.
    Dec amount() { return Dec(static_cast<std::int64_t>(1000 + below(90000)), 2); }
    static DayNumber day(std::size_t month, std::size_t day)
    {
        return Kt2ToDate(2026, static_cast<int>(month), static_cast<int>(day));
    }
    // Months 3 to 6, and days up to 28 so that the date exists in every month. books() adds up the
    // same four months; a wider range here needs a wider loop there.
    DayNumber any_day() { return day(3 + below(4), 1 + below(28)); }

    // ---- As a person does it: the save, and then what its questions propose

    // Named like the purchase whose price it lowers.
    static bool lowers_an_asset(const JournalEntry& entry)
    {
        // The reason alone is not enough: the lawyer can get an NCA too, but on the purchases
        // account. The test for empty rows has to come before the first row is read.
        return entry.head[DBPN::reason] == "NCA" && !entry.vat_rows.empty()
            && entry.vat_rows[0].account == vehicles;
    }
    static bool depreciates(const JournalEntry& entry) { return entry.head[DBPN::reason] == "AMM"; }
    static void answer_questions(JournalEntry& entry)
    {
        // These two kinds find their asset by document: for an asset of document 7 the entry is
        // called 7N if it lowers the cost and 7A if it depreciates. The amount comes from the
        // first VAT row in one case and from the first general row in the other. They return
        // early, so no new asset or fee is made from them.
        if (lowers_an_asset(entry) || depreciates(entry)) {
            const std::string document = entry.head[DBPN::document];
            const bool lowers = lowers_an_asset(entry);
            const rules::Dec amount = lowers ? entry.vat_rows[0].taxable : entry.rows[0].debit;
            for (const auto& asset : scan(DBCE::by_number()))
                if (asset[DBCE::document] + (lowers ? "N" : "A") == document)
                    pn2ce_write(entry, AssetWork::movements,
                        {{.amount = rules::in_both(amount),
                            .asset = asset[DBCE::number],
                            .kind = lowers ? lcem::decrease : lcem::depreciation,
                            .rates = {lowers ? 0 : 5, {}, {}}}});
            return;
        }
        make_or_pay_fees(entry);
        make_assets(entry);
    }
    // Answers its number, or why it is refused.
    static std::int32_t type(JournalEntry entry)
    {
        entry.head.set(DBPN::payee_in_credit, is_of_payee(entry));
        const Result written = write_entry(entry);
        if (written.ok()) {
            answer_questions(entry);
            EXPECT_TRUE(update_mirror({}, entry).ok());
        }
        return written.code;
    }
    // The stored state must be read before the write replaces it, since update_mirror() compares
    // the two. Unlike type(), this asks no questions, so fees and assets have to follow from
    // write_entry() itself. If the write is refused, the mirror is left as it was.
    static void correct(JournalEntry entry)
    {
        JournalEntry before;
        ASSERT_TRUE(read_entry(entry.number(), before).ok());
        if (write_entry(entry).ok()) {
            EXPECT_TRUE(update_mirror(before, entry).ok());
        }
    }
    // Reads the entry while it still exists, because the mirror needs to know what has gone. A
    // refused deletion is passed over in silence; delete_all() relies on that and tries again.
    static void remove(std::int32_t number)
    {
        JournalEntry before;
        ASSERT_TRUE(read_entry(number, before).ok());
        if (ZRTDeleteArc(DBPN::code, number).ok()) {
            EXPECT_TRUE(update_mirror(before, {}).ok());
        }
    }

    // ---- What happens

    JournalEntry any_invoice()
    {
        // Counted up even when the NCA below takes its document from an asset, which only leaves a
        // gap.
        const std::string document = std::to_string(++documents);
        JournalEntry entry;
        switch (below(7)) {
        case 0:
            entry = invoice(one_of({"FVC", "FVD", "FV", "FVSP", "NCVC"}), customer, document,
                {line(sales, amount().text(), one_of({"22", "10"})), line(sales, amount().text(), "22")});
            // One invoice in four is collected at once; credit notes are left out.
            if (!entry.head[DBPN::credit_note] && below(4) == 0)
                entry.head.set(DBPN::collection_reason, "CONT");
            break;
        case 3:
            entry = invoice(
                one_of({"FARC", "FAAU"}), supplier, document, {line(purchases, amount().text(), "22")});
            break;
        case 4:
            // Only the first asset is considered, and only while the supplier has no item for its
            // document with the N, so it is lowered once at a time. The 26 is the year of day().
            // Without such an asset the case falls through to an ordinary purchase.
            if (const auto asset = find_record(DBCE::by_number());
                asset && !has_record(database::item_key(supplier, "26" + asset[DBCE::document] + "N"))) {
                entry = invoice("NCA", supplier, asset[DBCE::document] + "N", {line(vehicles, "5", "22")});
                break;
            }
            [[fallthrough]];
        case 1:
            // FAC stands twice, so two in three are invoices and one in three is a credit note.
            entry = invoice(one_of({"FAC", "FAC", "NCAC"}), supplier, document,
                {line(purchases, amount().text(), one_of({"22", "22D4"}))});
            break;
        case 2:
            entry = invoice(below(6) ? one_of({"FA", "FAC"}) : "NCA", lawyer, document,
                {line(purchases, amount().text(), "22")});
            entry.head.set(DBPN::terms, one_of({"BB30", "RB3060"}));
            if (!entry.head[DBPN::credit_note] && below(4) == 0)
                entry.head.set(DBPN::collection_reason, "CONT");
            break;
        case 5:
            entry = invoice(
                "FAUE", supplier, document, {line(purchases, amount().text(), "22")}, DBPN::intra_eu);
            break;
        default:
            entry = invoice(
                "FA", supplier, document, {line(vehicles, amount().text(), one_of({"22", "22D4"}))});
        }
        // Both dates start out equal. change_any() may later move the first one, but not before
        // the second.
        const DayNumber date = any_day();
        entry.head.set(DBPN::date, date).set(DBPN::document_date, date);
        return entry;
    }
    JournalEntry any_depreciation()
    {
        // Each asset has an even chance, so with one asset half the calls fall through to a
        // payment, and with none all do.
        for (const auto& asset : scan(DBCE::by_number()))
            if (below(2)) {
                JournalEntry entry = transfer("AMM", "31.03.001", vehicles, "", "3");
                // The asset's document with an A is what answer_questions() looks for; without it
                // the entry would depreciate nothing.
                entry.head.set(DBPN::document, asset[DBCE::document] + "A").set(DBPN::date, any_day());
                return entry;
            }
        return any_payment();
    }
    // A fee without an invoice. Of several only the person knows which of them was paid on account.
    static bool is_note(const JournalEntry& entry)
    {
        return !entry.rows.empty() && entry.rows[0].debit_account == "31.03.001"
            && forn_is_perc(entry.rows[0].credit_account);
    }
    JournalEntry any_note()
    {
        const std::string payee = one_of({lawyer, agent});
        // Keeps one note per payee. If the drawn payee has one already, an invoice is built
        // instead, so it stays clear which fee a payment on account belongs to.
        for (const std::int32_t number : entries()) {
            JournalEntry other;
            EXPECT_TRUE(read_entry(number, other).ok());
            if (is_note(other) && other.rows[0].credit_account == payee)
                return any_invoice();
        }
        JournalEntry entry = transfer("GIRO", "31.03.001", payee, "", amount().text());
        const DayNumber date = any_day();
        entry.head.set(DBPN::document, std::to_string(++documents));
        entry.head.set(DBPN::date, date).set(DBPN::document_date, date);
        return entry;
    }
    // A payee gets what one of his fees leaves him, or half of it, or something more. Rarely he has none yet.
    JournalEntry any_payment_on_account()
    {
        const std::string payee = one_of({lawyer, lawyer, agent});
        Dec paid = amount();
        Dec withheld;
        // Every fee with something due has an even chance to replace the one before, so the last
        // one picked wins. The sum and its withholding are set together and must stay a pair. If
        // none is picked, a random amount is paid and nothing is withheld.
        for (const auto& fee : scan(DBPM::by_payee(find_record(DBCF::by_code(payee))[DBCF::CFPX])))
            if (const Dec due = rules::due_on_account(fee).euro; due.sign() > 0 && below(2)) {
                paid = due;
                withheld = fee[DBPM::withholding].euro;
            }
        // Two in four pay the exact sum, one half of it and one more than is due.
        JournalEntry entry = transfer("PAG", payee, one_of({bank, credit_card}), "",
            one_of({paid, paid, paid.over(2, 2), paid + amount()}).text());
        if (withheld.sign() != 0 && below(3) == 0) {
            // The row holds only the net so far, and stand_alone() takes the withholding out of
            // the debit, so it is added first. With 80 due and 20 withheld the debit becomes 100,
            // then the bank is credited 80 and the withholding account 20. The credit card, if
            // drawn, gives way to the bank here.
            entry.rows[0].debit = entry.rows[0].debit + withheld;
            stand_alone(entry, withheld);
        }
        entry.head.set(DBPN::date, any_day());
        return entry;
    }
    // Names no open item, so the money is not tied to an invoice until any_deposit_taken_off()
    // does so.
    JournalEntry any_deposit()
    {
        JournalEntry entry = below(2) ? transfer("INC", bank, customer, "", amount().text())
                                      : transfer("PAG", supplier, bank, "", amount().text());
        entry.head.set(DBPN::date, any_day());
        return entry;
    }
    GeneralRow payment_of(RecordView<DBPA::Stored> item, const Dec& paid) const
    {
        // Customer codes begin with C; every other party is treated as a supplier. A customer's
        // payment debits the bank and credits him, a supplier's the other way round. Debit and
        // credit are equal, so the row balances by itself.
        const bool sold = item[DBPA::party].starts_with('C');
        const std::string reference = item[DBPA::year] + item[DBPA::document];
        return {sold ? bank : item[DBPA::party], sold ? item[DBPA::party] : bank, reference, paid, paid, {}};
    }
    // A bank's order: each side in rows of its own, and what is withheld from all in one of them.
    static void stand_alone(JournalEntry& entry, const Dec& withheld)
    {
        Dec sum;
        for (GeneralRow& row : entry.rows) {
            row.credit_account.clear();
            row.credit = {};
            sum = sum + row.debit;
        }
        entry.rows.push_back({"", bank, "", {}, sum - withheld, {}});
        if (withheld.sign() != 0)
            entry.rows.push_back({"", "24.02.001", "", {}, withheld, {}});
    }
    // Each side is rounded by itself, which can break the balance: a debit of 0.02 against two
    // credits of 0.01 gives 0.01 against 0.02 or 0.00. The difference goes to the first row that
    // has only a credit side. Rows with equal sides stay equal and need nothing. An invoice
    // without general rows passes through unchanged.
    static void halve(JournalEntry& entry)
    {
        Dec difference;
        for (GeneralRow& row : entry.rows) {
            row.debit = row.debit.over(2, 2);
            row.credit = row.credit.over(2, 2);
            difference = difference + row.debit - row.credit;
        }
        for (GeneralRow& row : entry.rows)
            if (row.debit_account.empty()) {
                row.credit = row.credit + difference;
                return;
            }
    }
    JournalEntry any_payment()
    {
        std::vector<Filed<DBPA::Stored>> open;
        for (const auto& item : scan(DBPA::by_number()))
            if (item[DBPA::balance].euro.sign() > 0)
                open.push_back(item);
        // The last resort of the other methods that find nothing suitable. It needs no open item
        // itself, and it keeps below() from getting a size of 0.
        if (open.empty())
            return any_invoice();
        const auto& item = open[below(open.size())];
        const bool sold = item[DBPA::party].starts_with('C');
        // One customer payment in four is a bill: half the balance moves from the customer to the
        // portfolio, where any_collection() may later bring the bank's money for it.
        if (sold && below(4) == 0) {
            const std::string part = item[DBPA::balance].euro.over(2, 2).text();
            JournalEntry bill = transfer(
                "GIRE", portfolio, item[DBPA::party], item[DBPA::year] + item[DBPA::document], part);
            bill.head.set(DBPN::date, any_day());
            return bill;
        }
        // Sometimes she gets as much by credit card.
        if (const Withheld withheld = withheld_from_item(item); withheld.left.sign() > 0 && below(3) == 0) {
            const bool is_for_institute = withheld.contributions.sign() > 0 && below(2);
            const Dec amount = is_for_institute ? withheld.contributions : withheld.left;
            JournalEntry carried = transfer(one_of({"PAG", "GIRO"}), item[DBPA::party],
                below(4) == 0          ? credit_card
                    : is_for_institute ? "25.01.001"
                                       : "24.02.001",
                item[DBPA::year] + item[DBPA::document], amount.text());
            carried.head.set(DBPN::date, any_day());
            return carried;
        }
        JournalEntry entry
            = new_entry(DBPN::general, sold ? one_of({"INC", "INCC"}) : one_of({"PAG", "PAGC"}), any_day());
        const Dec balance = item[DBPA::balance].euro;
        // Pays all of it, a third or a half, so that items also stay open for later steps.
        entry.rows = {payment_of(item, one_of({balance, balance.over(3, 2), balance.over(2, 2)}))};
        // Further items of the same party join the same entry, each with a chance of one in three
        // and paid in full. The list holds the drawn item too; without the comparison of ids it
        // could be paid twice.
        for (const auto& other : open)
            if (other[DBPA::party] == item[DBPA::party] && other.id != item.id && below(3) == 0)
                entry.rows.push_back(payment_of(other, other[DBPA::balance].euro));
        if (item[DBPA::party] == lawyer && below(2)) {
            Dec withheld;
            // Only items that this entry pays in full add their withholding; a row of a third or a
            // half does not equal the balance and adds nothing. What is left can be below zero and
            // then counts as nothing, so it cannot reduce the share of another item.
            for (const auto& other : open)
                for (const GeneralRow& row : entry.rows)
                    if (row.open_item == other[DBPA::year] + other[DBPA::document]
                        && row.debit == other[DBPA::balance].euro)
                        withheld = withheld
                            + std::max(Dec(), withheld_from_item(other).left,
                                [](const Dec& one, const Dec& more) { return one.compare(more) < 0; });
            // One time in three only half the withholding is kept back, and the bank's row takes
            // the rest.
            stand_alone(entry, below(3) ? withheld : withheld.over(2, 2));
        }
        return entry;
    }
    // The bank's money for a bill, which names no customer.
    JournalEntry any_collection()
    {
        for (const auto& sale : scan(DBFD::by_number()))
            if (sale[DBFD::register_kind] != lrvt::purchases && below(2)) {
                // Taxable plus VAT, the whole of the sale, and not what is still open. Whether a
                // bill was ever made for it is not looked at.
                const Dec whole = sale[DBFD::taxable].euro + sale[DBFD::vat].euro;
                JournalEntry money = transfer("INCC", bank, portfolio,
                    sale[DBFD::year] + sale[DBFD::document], one_of({whole, whole.over(2, 2)}).text());
                money.head.set(DBPN::date, any_day());
                return money;
            }
        return any_payment();
    }
    // Money, or a bill, that goes back to the customer who had paid.
    JournalEntry any_return()
    {
        for (const auto& item : scan(DBPA::by_number()))
            if (const Dec paid = item[DBPA::total].euro - item[DBPA::balance].euro;
                paid.sign() > 0 && item[DBPA::party].starts_with('C') && below(2)) {
                JournalEntry entry = transfer("INSO", item[DBPA::party], one_of({bank, portfolio}),
                    item[DBPA::year] + item[DBPA::document], one_of({paid, paid.over(2, 2)}).text());
                entry.head.set(DBPN::date, any_day());
                return entry;
            }
        return any_payment();
    }
    // What came before the invoice is taken off it.
    JournalEntry any_deposit_taken_off()
    {
        for (const auto& owed : scan(DBPA::by_number()))
            if (const Dec left = owed[DBPA::balance].euro; left.sign() > 0 && below(2)
                && (owed[DBPA::party] == customer || owed[DBPA::party] == supplier)) {
                JournalEntry entry = deposit_taken_off(owed[DBPA::party],
                    owed[DBPA::year] + owed[DBPA::document], one_of({left, left.over(2, 2)}).text());
                entry.head.set(DBPN::date, any_day());
                return entry;
            }
        return any_deposit();
    }
    // A credit note is set against an invoice.
    JournalEntry any_set_off()
    {
        for (const auto& note : scan(DBPA::by_number()))
            for (const auto& owed : scan(DBPA::by_document(note[DBPA::party])))
                if (note[DBPA::balance].euro.sign() < 0 && owed[DBPA::balance].euro.sign() > 0 && below(2)) {
                    const bool sold = note[DBPA::party].starts_with('C');
                    // The smaller of the two, so neither crosses zero: a note of -30 against an
                    // invoice of 100 sets off 30, which closes the note and leaves 70.
                    const Dec amount = std::min(-note[DBPA::balance].euro, owed[DBPA::balance].euro,
                        [](const Dec& one, const Dec& other) { return one.compare(other) < 0; });
                    JournalEntry entry = new_entry(DBPN::general, "COMP", any_day());
                    // For a customer the note is debited and the invoice credited, for a supplier
                    // the reverse, as each booking has to undo the side on which its item arose.
                    const auto& debited = sold ? note : owed;
                    const auto& credited = sold ? owed : note;
                    const std::string party = note[DBPA::party];
                    entry.rows = {{party, "#", debited[DBPA::year] + debited[DBPA::document], amount, {}, {}},
                        {"#", party, credited[DBPA::year] + credited[DBPA::document], {}, amount, {}}};
                    return entry;
                }
        return any_payment();
    }
    JournalEntry any_credit_note()
    {
        for (const auto& item : scan(DBPA::by_number()))
            if (item[DBPA::balance].euro.compare(100) > 0 && below(2)) {
                const bool sold = item[DBPA::party].starts_with('C');
                JournalEntry note = invoice(sold ? "NCVF" : "NCAF", item[DBPA::party],
                    std::to_string(++documents), {line(sold ? sales : purchases, "50", "22")});
                // Ties the note to its invoice. type_afresh() sorts by this, since the invoice has
                // to exist first.
                note.open_item = item[DBPA::year] + item[DBPA::document];
                const DayNumber date = any_day();
                note.head.set(DBPN::date, date).set(DBPN::document_date, date);
                return note;
            }
        return any_payment();
    }
    // That a person has typed: neither mirrors nor what was collected at once.
    std::vector<std::int32_t> entries() const
    {
        // Gathered in full before it is returned, so callers can write and delete while they go
        // through the numbers.
        std::vector<std::int32_t> numbers;
        for (const auto& entry : scan(DBPN::by_number()))
            if (entry[DBPN::mirrored_entry] == 0 && !entry[DBPN::automatic])
                numbers.push_back(entry[DBPN::number]);
        return numbers;
    }
    // One that its card takes for it.
    void correct_reason(JournalEntry& entry)
    {
        // Reasons may change only within a group, so an invoice does not become a credit note. A
        // reason in none of them is left alone, and the draw may also give the same one again.
        const std::vector<std::vector<std::string>> alike
            = {{"FV", "FVC", "FVD", "FVSP"}, {"FA", "FAC"}, {"NCV", "NCVC"}, {"NCA", "NCAC"}};
        const auto kind = std::ranges::find_if(alike, [&](const auto& reasons) {
            return std::ranges::count(reasons, std::string(entry.head[DBPN::reason])) > 0;
        });
        // An entry that lowers an asset is known by NCA alone. As NCAC it would no longer be
        // recognised, and typing it afresh would not lower the asset.
        if (kind == alike.end() || lowers_an_asset(entry))
            return;
        entry.head.set(DBPN::reason, (*kind)[below(kind->size())]);
        // The instalments read from the database belong to the entry as it was, so they are not
        // carried along.
        entry.instalments.clear();
    }
    void change_any()
    {
        const auto numbers = entries();
        JournalEntry entry;
        // Needs at least one entry, or below() gets 0. The test calls this only when there are
        // three or more.
        ASSERT_TRUE(read_entry(numbers[below(numbers.size())], entry).ok());
        const bool is_general = entry.head[DBPN::type] == DBPN::general;
        switch (below(5)) {
        case 4:
            // Between the two payees the party is swapped, so a fee has to move from one to the
            // other. All other entries get another reason instead.
            if (entry.party == lawyer || entry.party == agent)
                entry.party = entry.party == lawyer ? agent : lawyer;
            else
                correct_reason(entry);
            break;
        case 0:
            entry.head.set(DBPN::date, any_day());
            // An invoice cannot be registered before the date of its document, so an earlier draw
            // is raised to that date. General entries take any day.
            if (!is_general)
                entry.head.set(DBPN::date, std::max(entry.head[DBPN::date], entry.head[DBPN::document_date]));
            break;
        case 1:
            // A note of 100 becomes two rows of 50. One already split into 50 and 50 becomes three
            // rows of 25, so the total falls as well.
            if (is_note(entry) && below(2)) {  // its cost is split
                halve(entry);
                entry.rows.push_back(entry.rows[0]);
                break;
            }
            halve(entry);
            // Rows are built anew from half the taxable amount, so that nothing worked out from
            // the full amount stays in them. The instalments go for the same reason.
            for (VatRow& row : entry.vat_rows)
                row = line(row.account, row.taxable.over(2, 2).text(), row.vat_code);
            entry.instalments.clear();
            break;
        case 2:
            return remove(entry.number());
        default:
            // A copy would give the payee a second note, which any_note() avoids.
            if (is_note(entry))
                return;
            if (is_general || (below(2) && !entry.head[DBPN::credit_note])) {
                // Zero makes it a new entry instead of a correction. A copied invoice also gets a
                // document of its own, while a general entry keeps its document: a copied
                // depreciation of 7A lowers asset 7 once more.
                entry.head.set(DBPN::number, 0).set(DBPN::protocol, 0);
                if (!is_general)
                    entry.head.set(DBPN::document, std::to_string(++documents));
                type(entry);
                return;
            }
            // What is not copied grows by a row of 10, on the side that the entry already has.
            entry.vat_rows.push_back(line(entry.head[DBPN::sale] ? sales : purchases, "10", "22"));
            entry.instalments.clear();
        }
        correct(entry);
    }
    // A word in every entry, while tables and fixed codes say something else than when it was typed.
    void correct_words_under_other_tables()
    {
        Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
        const Record<TBXF::Stored> as_they_were = codes;
        codes.set(TBXF::deferred_vat, "24.01.004").set(TBXF::receipts_account, bank);
        codes.set(TBXF::reverse_charge_reason, "AUTO").set(TBXF::reverse_charge_customer, "CAUTO");
        codes.set(TBXF::self_invoice_reason, "INRC").set(TBXF::self_invoice_customer, "CINV");
        // Going back writes fixed values, not what was read before. If the fixture starts from
        // other ones, they must be changed here as well, or the later rounds run on different
        // tables.
        const auto turn_tables = [](bool back) {
            change(DBCF::by_code(lawyer), [&](auto& supplier) { supplier.set(DBCF::CFPE, back); });
            change(DBSK::by_code(vehicles), [&](auto& account) { account.set(DBSK::of_assets, back); });
            change(TBQC::by_code("PROF"), [&](auto& kind) { kind.set(TBQC::QCim, back ? 100 : 50); });
            change(TBAI::by_code("22D4"), [&](auto& rate) {
                rate.set(TBAI::undeductible, back ? 60 : 10).set(TBAI::rate, back ? 22 : 23);
            });
        };
        // Taken before the tables are turned. The second picture is taken while they still are, so
        // that a figure recalculated by correct() shows up.
        const std::string before = books();
        turn_tables(false);
        ASSERT_TRUE(store_record(codes, 1).ok() && ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes).ok());
        for (const std::int32_t number : entries()) {
            JournalEntry entry;
            ASSERT_TRUE(read_entry(number, entry).ok());
            for (GeneralRow& row : entry.rows)
                row.description = "Corretto";
            for (VatRow& row : entry.vat_rows)
                row.description = "Corretto";
            correct(entry);
        }
        // An expectation, so that a difference does not skip the lines below that put the tables
        // back.
        EXPECT_EQ(before, books());
        turn_tables(true);
        ASSERT_TRUE(store_record(as_they_were, 1).ok() && ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes).ok());
    }

    // ---- What the books say, without the numbers that tell in which order they were typed

    std::string books() const
    {
        // Sorted by text, so the order of typing has no effect, and equal lines are kept, so a
        // doubled or missing copy is noticed.
        std::multiset<std::string> lines;  // copies have the same document
        const auto add = [&](const std::string& what, const std::string& figure) {
            lines.insert(what + ": " + figure + '\n');
        };
        for (const auto& card : scan(DBFD::by_number()))
            add("vat " + card[DBFD::party] + card[DBFD::document], shown(card[DBFD::outstanding].euro));
        for (const auto& item : scan(DBPA::by_number()))
            add("item " + item[DBPA::party] + item[DBPA::document], shown(item[DBPA::balance].euro));
        for (const auto& fee : scan(DBPM::by_number()))
            add("fee " + fee[DBPM::document] + "/" + std::to_string(fee[DBPM::instalment]),
                shown(fee[DBPM::gross].euro) + ' ' + shown(fee[DBPM::withholding].euro) + ' '
                    + shown(fee[DBPM::to_pay].euro) + ' '
                    + date_text(fee[DBPM::paid_on], date_form::separators));
        for (const auto& asset : scan(DBCE::by_number()))
            add("asset " + asset[DBCE::document],
                shown(asset[DBCE::cost].euro) + ' ' + shown(asset[DBCE::updated].euro) + ' '
                    + shown(asset[DBCE::depreciated].euro) + ' '
                    + date_text(asset[DBCE::bought_on], date_form::separators));
        // Balances of the accounts that VAT, assets and money pass through, with those that the
        // other fixed codes name, so that a booking moved to one of them is seen.
        for (const char* account : {"24.01.003", "24.01.004", "24.01.001", "12.01.001", "14.02.001", "CINV",
                 "CAUTO", "CUE", vehicles, bank})
            add(account, balance(account));
        Dec due;
        for (int month = 3; month <= 6; ++month) {
            due = due + due_in(month);
            // After a settlement the single months may differ, but the sum may not: 30 that
            // belongs to March can fall due in April, and both ways the four months give 30.
            if (!has_settled)
                add("due in " + std::to_string(month), shown(due_in(month)));
        }
        add("due", shown(due));
        std::string all;
        for (const std::string& line : lines)
            all += line;
        return all;
    }
    // Works out the month twice: from the settlement, as owed less deducted, and from the
    // bookings, as credits less debits on the three accounts. The two must agree, so each call of
    // books() also checks the books against themselves.
    static Dec due_in(int month)
    {
        Settlement settlement;
        // Ends the day before the first of the next month, which spares the length of the month.
        const Period period {day(month, 1), static_cast<DayNumber>(day(month + 1, 1) - 1)};
        EXPECT_TRUE(sum_period(period, {}, settlement, Waits::to_the_end).ok());
        const Dec due = settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted];
        Dec booked;
        for (const auto& entry : scan_between(DBPN::by_date(period.from), DBPN::by_date(period.to)))
            for (const auto& row : scan(DBRN::by_entry(entry[DBPN::number])))
                for (const char* account : {"24.01.001", "12.01.001", "12.01.003"}) {
                    if (row[DBRN::credit_account] == account)
                        booked = booked + row[DBRN::credit];
                    if (row[DBRN::debit_account] == account)
                        booked = booked - row[DBRN::debit];
                }
        EXPECT_EQ(shown(booked), shown(due)) << "in month " << month;
        return due;
    }

    void delete_all()
    {
        // The numbers are read again in each pass, so what was refused while something depended on
        // it gets another try.
        for (int pass = 0; pass < 3; ++pass)  // payments first: else the invoice is refused
            for (const std::int32_t number : entries())
                remove(number);
        EXPECT_TRUE(entries().empty());
        // Looks at all entries, also the mirrored and automatic ones that entries() leaves out;
        // these must have gone with the entry that caused them.
        EXPECT_FALSE(has_record(DBPN::by_number())) << "what it had made";
        EXPECT_FALSE(has_record(DBFD::by_number()) || has_record(DBPA::by_number())
            || has_record(DBPM::by_number()) || has_record(DBCE::by_number()));
    }
    void type_afresh()
    {
        std::vector<JournalEntry> all(entries().size());
        std::size_t place = 0;
        // All entries are read into memory first, since delete_all() removes the only other copy.
        for (const std::int32_t number : entries())
            ASSERT_TRUE(read_entry(number, all[place++]).ok());
        // False sorts before true: invoices before general entries, then those that name no open
        // item, then those that lower no asset, and only then by date and number. Each entry thus
        // finds the invoice or asset it refers to.
        std::ranges::stable_sort(all, {}, [](const JournalEntry& entry) {
            return std::tuple(entry.head[DBPN::type] == DBPN::general, !entry.open_item.empty(),
                lowers_an_asset(entry), entry.head[DBPN::date], entry.number());
        });
        delete_all();
        for (JournalEntry& entry : all) {
            // What the first typing left in the entry is taken out, so that it gets new numbers
            // and its assets are made or moved again, not taken as done.
            entry.head.set(DBPN::number, 0).set(DBPN::protocol, 0).set(DBPN::deferred_document, 0);
            for (const auto& mark : {DBPN::made_assets, DBPN::moved_assets, DBPN::names_asset})
                entry.head.set(mark, false);
            // These entries have all been accepted before, so here a refusal is a failure.
            ASSERT_GT(type(entry), 0);
        }
    }

    // What a settled month should have had falls due later than when all is typed afresh.
    void settle_to(DayNumber day)
    {
        company_status().set(SYST::settled_to, day);
        ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
        // Stays true when the day goes back to 0, because the books typed afresh must be compared
        // in the same way as those before. Only the start of a round clears it.
        has_settled = has_settled || day != 0;
    }

    bool has_settled = false;
    std::mt19937 dice {GetParam()};
    // Not reset between rounds, so a document number is not given out twice in one test.
    int documents = 0;
};

TEST_P(EntriesFollow, corrected_is_as_good_as_typed_afresh)
{
    for (int round = 0; round < 8 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Odd and even rounds run with this switch on and off, under otherwise equal percentages.
        change(TBQC::by_code("PROF"), [&](auto& kind) {
            kind.set(TBQC::QCGI, round % 2 == 1).set(TBQC::QCii, 80).set(TBQC::QCPI, 24).set(TBQC::QCPP, 25);
        });
        has_settled = false;
        for (int step = 0; step < 12; ++step) {
            // In rounds 2, 3, 6 and 7 the steps 3, 7 and 11 settle up to the 28th of March, April
            // and May, so later steps meet months that are already closed.
            if (round % 4 > 1 && step % 4 == 3)
                settle_to(day(3 + step / 4, 28));
            // The first steps only add entries, until change_any() has something to choose from.
            if (entries().size() < 3 || below(3) == 0)
                type(below(5) ? any_invoice() : any_note());
            else if (below(2))
                type(below(3) == 0      ? any_deposit()
                        : below(4) == 0 ? any_payment_on_account()
                        : below(5) == 0 ? any_credit_note()
                        : below(5) == 0 ? any_return()
                        : below(5) == 0 ? any_set_off()
                        : below(5) == 0 ? any_deposit_taken_off()
                        : below(5) == 0 ? any_collection()
                        : below(3) == 0 ? any_depreciation()
                                        : any_payment());
            else
                change_any();
        }
        correct_words_under_other_tables();
        const std::string corrected = books();
        // Only after the picture is taken, and before anything is typed again: the entries go back
        // to their own dates, which may lie in settled months.
        settle_to(0);
        type_afresh();
        EXPECT_EQ(corrected, books());
        // Leaves the database empty for the next round and checks that nothing made by the retyped
        // entries remains.
        delete_all();
    }
}

INSTANTIATE_TEST_SUITE_P(, EntriesFollow, seeds(5));

}
}
