// An entry that is typed, corrected or copied on its card, in whatever order, is in the end what it would be
// if it had been typed from the first field to the last.
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/session/unattended.h"
#include "records/DBAG.h"
#include "records/DBPE.h"
#include "records/TBVA.h"
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/journal_fixture.h"
#include "tests/firm/seeds.h"

#include <random>
#include <set>

namespace norvo {
namespace {

using namespace journal;

// Each parameter seeds one run of random entries. A Stated says what the card should hold in the
// end, what_differs turns the gap between it and the card into single acts of typing, and
// type_and_save carries them out until none is left. The outcome is compared, as text from
// books(), with the same Stated typed in form order by type_afresh.
class CorrectedEntries : public JournalCards, public testing::WithParamInterface<unsigned> {
protected:
    const Unattended desk;

    CorrectedEntries()
        : JournalCards("centred")
    {
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, euro("1,25")); });
        EXPECT_TRUE(add_card(Record<DBAG::Stored>().set(DBAG::AGCD, "A1")).ok());
        change(DBCF::by_code(customer), [](auto& party) { party.set(DBCF::CFAG, "A1"); });
        for (const auto& [document, taxable] :
            {std::pair("1", "1000"), {"2", "1200"}}) {  // in part by a bill
            // The invoice must be there before the transfer that names its open item: "26" and
            // document "1" give "261", which the kinds below use again.
            written(invoice("FVC", customer, document, {line(sales, taxable, "22")}));
            written(transfer("GIRE", portfolio, customer, std::string("26") + document, "610"));
        }
        EXPECT_TRUE(
            store_record(Record<DBPE::Stored>().set(DBPE::PECD, "P2").set(DBPE::PECR, "AGMO"), 0).ok());
        change(DBCF::by_code(agent), [](auto& payee) { payee.set(DBCF::CFPE, true).set(DBCF::CFPX, "P2"); });
        // Supplier and agent both get an invoice numbered 7, so open item "267" in the kinds below
        // fits either of them.
        written(invoice("FAC", supplier, "7", {line(purchases, "1200", "22")}));
        JournalEntry without_vat = transfer("GIRO", purchases, agent, "", "600");
        without_vat.head.set(DBPN::document, "8").set(DBPN::document_date, march(3));
        for (JournalEntry owed : {invoice("FAC", agent, "7", {line(purchases, "1000", "22")}), without_vat}) {
            owed.head.set(DBPN::payee_in_credit);
            // These entries don't pass through type_and_save, so the questions it answers after a
            // save are answered here. The empty first argument marks the entry as new.
            answer_about_fees({}, written(owed).number());
        }
    }

    // ---- What a person wants to have on the card

    using Texts = std::vector<std::string>;
    struct Line {
        std::string account;   // the debited one, in a general entry
        std::string credited;  // there alone
        std::string open_item;
        rules::Dec amount;
        std::string vat_code;
    };
    // The wanted end state, kept apart from the card so that it can be typed twice in different
    // orders. A day_of_document of 0 stands for no date.
    struct Stated {
        int type = DBPN::general;
        std::string reason;
        int day = 0;
        int day_of_document = 0;
        std::string document;
        std::string party;
        std::string terms;
        std::string currency;
        std::vector<Line> lines;
        bool takes_proposals = false;  // for what its lines leave blank
    };

    // Another reason of the same kind may take the place of the first.
    struct Kind {
        int type;
        Texts reasons;
        Texts parties;
        Texts accounts;
        Texts credited;
        Texts open_items;
        Texts vat_codes;
        bool takes_proposals = false;
    };
    // An empty list and a list of one empty text both give a blank; {"", "267"} leaves the item
    // blank about half the time. The last two kinds state only a party's account and perhaps an
    // item, and leave the rest to the card's proposals.
    const std::vector<Kind> kinds = {
        {DBPN::general, {"GIRO"}, {}, {cars, purchases, bank}, {sales, bank, customer}, {""}, {""}},
        {DBPN::general, {"INC", "INCC"}, {}, {bank}, {portfolio, customer}, {"261", "262"}, {""}},
        {DBPN::general, {"PAG", "PAGC"}, {}, {agent, supplier}, {bank}, {"", "267"}, {""}},
        {DBPN::invoice, {"FA", "NCA"}, {agent, supplier}, {cars, purchases}, {""}, {""},
            {"22", "10", "22D4"}},
        {DBPN::invoice, {"FV", "NCV", "FVSP", "FVC"}, {"C00001", customer}, {sales}, {""}, {""},
            {"22", "10"}},
        {DBPN::invoice, {"FAC", "FA"}, {agent, supplier}, {purchases}, {""}, {""}, {"22", "22D4"}},
        {DBPN::intra_eu, {"FAUE"}, {agent, supplier}, {cars, purchases}, {""}, {""}, {"22", "10", "22D4"}},
        {DBPN::takings, {"CORR"}, {}, {sales}, {""}, {""}, {"22", "10"}},
        {DBPN::invoice, {"NCA", "NCAF"}, {agent, supplier}, {purchases}, {""}, {""}, {"22", "10"}},
        {DBPN::general, {"PAG", "PAGC", "ABBA"}, {}, {agent, supplier}, {""}, {""}, {""}, true},
        {DBPN::general, {"INC", "INCC", "ABBP"}, {}, {""}, {customer}, {"261", "262"}, {""}, true},
    };

    // Gives 0 to limit - 1. The limit must be above zero, which is why one_of looks for an empty
    // list first.
    int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
    std::string one_of(const Texts& all)
    {
        return all.empty() ? "" : all[static_cast<std::size_t>(below(static_cast<int>(all.size())))];
    }
    // Some days lie before the first one that has centres.
    Stated any_of(const Kind& kind)
    {
        // Days run from 5 to 28. Braces evaluate in the order written, so the draws come in a
        // fixed order and a seed repeats the same entries.
        Stated stated {.type = kind.type, .reason = one_of(kind.reasons), .day = 5 + below(24)};
        // Never later than the entry itself: for day 5 below(2) leads to 4 or 5. A general entry
        // goes without a date about half the time.
        if (kind.type != DBPN::general || below(2))
            stated.day_of_document = 4 + below(stated.day - 3);
        // Counts up from 2 for each test object, so two stated entries don't share a number, while
        // typing one of them afresh reuses its own.
        if (kind.type != DBPN::takings)
            stated.document = std::to_string(++documents);
        stated.party = one_of(kind.parties);
        if (!stated.party.empty())
            stated.terms = one_of({"BB30", "RB3060", "CONT"});
        if (kind.type == DBPN::intra_eu)
            stated.currency = one_of({"", "US"});
        stated.takes_proposals = kind.takes_proposals;
        for (int lines = kind.takes_proposals ? 1 : 1 + below(3); lines > 0; --lines)
            stated.lines.push_back({one_of(kind.accounts), one_of(kind.credited), one_of(kind.open_items),
                kind.takes_proposals ? rules::Dec() : rules::Dec(100 + below(150000), 2),
                one_of(kind.vat_codes)});
        return stated;
    }

    // ---- How he gets there: he types what still differs

    using Deeds = std::vector<std::function<void()>>;
    // What is refused isn't kept.
    template <class Fields, class Field, class Value>
    static void add(Deeds& deeds, Fields& fields, const Field& field, const Value& value,
        const std::function<std::int32_t()>& typed)
    {
        // Compared when the list is built, so a field that already holds the value gives no deed.
        // The deed refers to the fields but copies all else, the callback included, since the
        // caller's temporaries are gone when it runs.
        const auto before = fields[field];
        if (before != value)
            deeds.push_back([=, &fields] {
                fields.set(field, value);
                // Nonzero answers that pgmcode_is_ok accepts leave the value in. After a refusal
                // the old value returns, so the difference is listed again and can be tried once
                // other fields have changed.
                if (const std::int32_t answer = typed(); answer != 0 && !pgmcode_is_ok(answer).ok())
                    fields.set(field, before);
            });
    }
    template <class Field, class Value> void add(Deeds& deeds, const Field& field, const Value& value)
    {
        add(deeds, card(), field, value, [=, this] { return sheet.card.field_changed(field.id); });
    }
    template <class Field, class Value>
    static void add(Deeds& deeds, Row& row, const Field& field, const Value& value)
    {
        add(deeds, row, field, value, [=, &row] { return row.typed(field.id); });
    }
    // Lists the deeds in form order, so index 0 is the next field for Order::of_the_form. A deed
    // may change other fields or remove a row that later deeds refer to, so callers run one deed
    // and then build a new list.
    Deeds what_differs(const Stated& stated)
    {
        Deeds deeds;
        add(deeds, DBPN::date, march(stated.day));
        add(deeds, DBPN::reason, stated.reason);
        if (!stated.party.empty()) {
            add(deeds, MOCF, stated.party);
            add(deeds, DBPN::terms, stated.terms);
        }
        if (stated.type != DBPN::takings) {
            add(deeds, DBPN::document, stated.document);
            add(deeds, DBPN::document_date,
                stated.day_of_document == 0 ? DayNumber {0} : march(stated.day_of_document));
        }
        if (stated.type == DBPN::intra_eu)
            add(deeds, DBPN::currency, stated.currency);
        Rows& rows = card().rows();
        const int wanted = static_cast<int>(stated.lines.size());
        // Any row may go, not just the last, so the remaining ones may have to be retyped. Rows
        // count from 1, hence the 1 +.
        if (rows.count() > wanted)
            deeds.push_back([&] { rows.remove(rows[1 + below(rows.count())]); });
        if (rows.count() < wanted)
            deeds.push_back([&] { rows.add(); });
        // Compares the rows that both sides have, lines[0] with rows[1]. A row added by a deed is
        // filled from the next list on.
        for (int i = 0; i < std::min(wanted, rows.count()); ++i)
            add_line(deeds, rows[i + 1], stated.lines[static_cast<std::size_t>(i)], stated);
        return deeds;
    }
    static void add_line(Deeds& deeds, Row& row, const Line& line, const Stated& stated)
    {
        // Blank texts are skipped, not typed, and amounts and VAT codes aren't compared, so what
        // the card proposes there stands. A PAG of this kind types a debit account alone.
        if (stated.takes_proposals) {
            for (const auto& [field, value] : {std::pair(DBRN::debit_account, line.account),
                     {DBRN::credit_account, line.credited}, {DBRN::open_item, line.open_item}})
                if (!value.empty())
                    add(deeds, row, field, value);
            return;
        }
        add(deeds, row, line_account, line.account);
        if (stated.type == DBPN::general) {
            add(deeds, row, DBRN::credit_account, line.credited);
            add(deeds, row, DBRN::open_item, line.open_item);
            add(deeds, row, DBRN::debit, line.amount);
            add(deeds, row, DBRN::credit, line.amount);
            return;
        }
        // With "US" the amount goes in here and taxable isn't typed below; with no currency this
        // field is brought to zero and taxable gets the amount.
        if (stated.type == DBPN::intra_eu)
            add(deeds, row, DBRN::taxable_in_currency, stated.currency.empty() ? rules::Dec() : line.amount);
        if (stated.type == DBPN::takings)
            add(deeds, row, amount_taken, line.amount);
        else if (stated.currency.empty())
            add(deeds, row, DBRN::taxable, line.amount);
        add(deeds, row, DBRN::vat_code, line.vat_code);
    }
    // And then wants something else.
    void begin_to_type(const Stated& stated)
    {
        // Up to 14 random deeds, finished or not, leave fields filled for another entry than the
        // one typed next.
        for (int deeds = below(15); deeds > 0; --deeds)
            if (const Deeds left = what_differs(stated); !left.empty())
                left[static_cast<std::size_t>(below(static_cast<int>(left.size())))]();
    }
    // The windows after a save, for who takes what they propose.
    static void answer_about_fees(const JournalEntry& before, std::int32_t number)
    {
        JournalEntry saved;
        ASSERT_TRUE(read_entry(number, saved).ok());
        // A new entry comes with a before that was never read, numbered 0. A corrected one is
        // asked about only if it names a new payee and its fees aren't paid yet.
        const bool is_asked
            = before.number() == 0 || (names_new_payee(before, saved) && !has_paid_its_fees(saved));
        const bool is_of_one_row = saved.head[DBPN::type] != DBPN::general || saved.rows.size() == 1;
        if (!is_asked || !(names_payee(saved.head) || is_of_payee(saved)))
            return;
        const bool makes = is_of_payee(saved);
        if (makes && is_of_one_row)
            make_or_pay_fees(saved);
        // An entry of the payee with one row has made or paid its fees above; with several rows it
        // only gets its flags set. One that merely names a payee tries to pay fees, and gets the
        // flags if pay_fees returns false.
        if (makes ? !is_of_one_row : !pay_fees(saved)) {
            EXPECT_TRUE(set_percipienti_pnflags(number).ok());
        }
    }
    // Nobody looks at the other fields then.
    void mistype_date_and_mend_it()
    {
        const DayNumber day = card()[DBPN::date];
        // Stated days start at the 5th, so the 2nd is a real change. What the card derives from
        // the date must come back with the day, as what_differs isn't asked again before the save.
        EXPECT_EQ(type(DBPN::date, march(2)), 0);
        EXPECT_EQ(type(DBPN::date, day), 0);
    }
    enum class Order { of_the_form, any };
    std::int32_t type_and_save(const Stated& stated, Order order)
    {
        JournalEntry before;
        // Read before the save replaces it, since answer_about_fees compares the old entry with
        // the new.
        if (const std::int32_t stored = static_cast<JournalCard&>(card()).stored_number()) {
            EXPECT_TRUE(read_entry(stored, before).ok());
        }
        int deeds = 0;
        // One deed per round. The bound of 500 ends the loop when fields keep undoing each other
        // or a value is refused for good; the expectation below then fails.
        for (Deeds left = what_differs(stated); !left.empty() && ++deeds < 500; left = what_differs(stated))
            left[order == Order::any ? static_cast<std::size_t>(below(static_cast<int>(left.size()))) : 0]();
        EXPECT_LT(deeds, 500) << "it can't be typed";
        if (order == Order::any)
            mistype_date_and_mend_it();
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        const bool shows_due_vat
            = stated.type == DBPN::general && database::collects_vat(card()[DBPN::vat_handling]);
        // Taken from the card before the save, to compare what it showed with what the stored
        // record says.
        const rules::Dec due_vat = card()[DBPN::vat];
        const std::int32_t number = sheet.card.save().code;
        EXPECT_GT(number, 0);
        if (shows_due_vat) {
            EXPECT_EQ(shown(find_record(DBPN::by_number(number))[DBPN::vat]), shown(due_vat));
        }
        answer_about_fees(before, number);
        return number;
    }
    std::int32_t type_afresh(const Stated& stated)
    {
        sheet.card.start_new(stated.type);
        return type_and_save(stated, Order::of_the_form);
    }

    static Reason reason_called(const std::string& code) { return find_record(TBCC::by_code(code)); }

    // Runs the card's own steps round the deletion, the first while the entry is still stored. The
    // comparisons rely on this taking back all that the entry posted.
    void remove(std::int32_t entry)
    {
        card().before_delete(entry);
        EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry), 0);
        card().after_delete();
    }

    // ---- What the books say then, without the numbers that tell in which order it was typed

    static std::string day(DayNumber date) { return date_text(date, date_form::separators); }
    // The multiset sorts the lines, so the order of the scans has no effect, and keeps duplicates,
    // so something posted twice shows as a difference. Entry numbers serve only for lookups,
    // because the fresh entry may get another one.
    static std::string books()
    {
        std::multiset<std::string> lines;
        for (const auto& entry : scan(DBPN::by_number())) {
            lines.insert(entry[DBPN::reason] + ' ' + day(entry[DBPN::date]) + ' ' + entry[DBPN::document]
                + ' ' + day(entry[DBPN::document_date]) + ' ' + entry[DBPN::terms] + ' '
                + entry[DBPN::currency] + ' ' + entry[DBPN::agent] + ' ' + entry[DBPN::collection_reason]
                + ' ' + entry[DBPN::vat_register] + ' ' + shown(entry[DBPN::taxable]) + ' '
                + shown(entry[DBPN::vat]) + ": " + posted(entry[DBPN::number]));
            for (const auto& share : scan(DBRB::by_entry(entry[DBPN::number])))
                lines.insert("  " + entry[DBPN::reason] + ' ' + std::to_string(share[DBRB::entry_row]) + ' '
                    + share[DBRB::centre] + ' ' + share[DBRB::account] + ' ' + shown(share[DBRB::amount])
                    + ' ' + day(share[DBRB::accrual_from]) + ' ' + day(share[DBRB::accrual_to]));
        }
        for (const auto& item : scan(DBPA::by_number())) {
            std::string due;
            for (const auto& place : DBPA::instalments)
                if (const auto instalment = item[place]; instalment[DBPA::Instalment::due] != 0)
                    due += ' ' + day(instalment[DBPA::Instalment::due]) + ' '
                        + shown(instalment[DBPA::Instalment::amount].euro);
            lines.insert("item " + item[DBPA::party] + item[DBPA::year] + item[DBPA::document] + ' '
                + shown(item[DBPA::balance].euro) + due);
        }
        for (const auto& fee : scan(DBPM::by_number()))
            lines.insert("fee " + fee[DBPM::document] + '/' + std::to_string(fee[DBPM::instalment]) + ' '
                + shown(fee[DBPM::gross].euro) + ' ' + shown(fee[DBPM::withholding].euro) + ' '
                + day(fee[DBPM::paid_on]));
        for (const auto& card : scan(DBFD::by_number()))
            lines.insert("vat " + card[DBFD::party] + ' ' + shown(card[DBFD::outstanding].euro));
        std::string all;
        for (const std::string& line : lines)
            all += line + '\n';
        return all;
    }

    static constexpr const char* cars = "31.02.005";
    static constexpr const char* agent = "F00005";  // from whom tax is withheld
    static constexpr const char* portfolio = "11.02.001";
    // Seeded by the test parameter alone, so a failing seed can be run again with the same draws.
    std::mt19937 dice {GetParam()};
    int documents = 1;
};

TEST_P(CorrectedEntries, are_as_if_typed_at_once)
{
    const std::string before = books();
    // The corrected entry is read and removed before the fresh one is typed, so each snapshot
    // holds just one version of it. An ASSERT in a lambda only leaves the lambda, hence
    // ASSERT_NO_FATAL_FAILURE at the calls.
    const auto compare_with_fresh = [&](std::int32_t entry, const Stated& stated) {
        const std::string corrected = books();
        remove(entry);
        const std::int32_t fresh = type_afresh(stated);
        ASSERT_EQ(corrected, books());
        remove(fresh);
    };
    // Stops at the first kind that fails, as what a failed comparison leaves in the books would
    // upset the next ones.
    for (std::size_t place = 0; place < kinds.size() && !HasFailure(); ++place) {
        SCOPED_TRACE(place);
        const Kind& kind = kinds[place];
        const Stated first = any_of(kind);
        sheet.card.start_new(kind.type);
        begin_to_type(any_of(kind));
        const std::int32_t new_one = type_and_save(first, Order::any);
        ASSERT_NO_FATAL_FAILURE(compare_with_fresh(new_one, first)) << "new";
        if (kind.takes_proposals)  // what is stored counts as typed
            continue;

        // Stays in the books while the copy is compared, so it is in both snapshots, and is
        // corrected afterwards.
        const std::int32_t entry = type_afresh(first);
        const Stated copied = any_of(kind);
        ASSERT_TRUE(sheet.card.show(entry).ok());
        sheet.card.start_copy();
        const std::int32_t copy = type_and_save(copied, Order::any);
        ASSERT_NO_FATAL_FAILURE(compare_with_fresh(copy, copied)) << "copied";

        Stated corrected = any_of(kind);
        // A drawn reason that may not follow the first gives way to it, so the correction still
        // tests the other fields.
        if (!check_change_of_reason(reason_called(first.reason), reason_called(corrected.reason)).ok())
            corrected.reason = first.reason;
        ASSERT_TRUE(sheet.card.show(entry).ok() && sheet.card.edit().ok());
        // A correction must keep the entry's number, not store a second entry.
        ASSERT_EQ(type_and_save(corrected, Order::any), entry);
        ASSERT_NO_FATAL_FAILURE(compare_with_fresh(entry, corrected)) << "corrected";
        EXPECT_EQ(before, books()) << "once it is gone";
    }
}

INSTANTIATE_TEST_SUITE_P(, CorrectedEntries, seeds(4));

}
}
