// Two firms make the same changes to journal entries of all kinds: one on their cards, the other in a
// spreadsheet. Both have the same books, cost centres and integrations.
#include "seeds.h"
#include "sheets.h"

#include "records/DBFD.h"
#include "records/DBMC.h"
#include "records/DBRB.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/TBRV.h"
#include "records/TBVA.h"
#include "tests/accounting/journal_fixture.h"

#include <random>

namespace norvo {
namespace {

using namespace journal;

// Changes are drawn by dice and carried out in the way given. Two firms with the same seed draw
// the same changes, because a change is drawn in full before the way is looked at, and the work on
// sheets has a generator of its own.
class Firm final : public JournalCards {
public:
    enum class Way { desk, sheet };

    Firm(unsigned seed, Way way)
        : JournalCards("centred")
        , way(way)
        , dice(seed)
        , spreadsheet(seed)
    {
        // The first entries are made at one rate and changed at another, so a later change to an
        // entry in US meets a rate that it wasn't made with.
        change_rate("1,25");
        // One entry of each kind, typed on the card whatever the way, so both firms start from the
        // same books.
        for (const Kind& kind : kinds)
            type_new(kind, any_new(kind));
        change_rate("1,2");
    }

    void change_at_random(int times)
    {
        while (times-- > 0) {
            // Read again each time, as added and copied entries can be changed too. The size is
            // the limit of the draw: if one firm has an entry more, the two go on with different
            // changes.
            const std::vector<std::int32_t> all = entries();
            below(6) == 0 ? add_entry() : change_entry(all[below(all.size())]);
        }
    }

    Books books()
    {
        Books books;
        add_cards<DBPN::Stored, DBRN::Stored>(books, DBPN::by_number());
        add_cards<DBPA::Stored, DBRP::Stored>(books, DBPA::by_number());
        add_cards<DBMC::Stored, DBRB::Stored>(books, DBMC::by_number());
        add_cards<DBFD::Stored, DBRD::Stored>(books, DBFD::by_number());
        add_records(books, DBCF::by_code());
        add_records(books, DBSK::by_code());
        add_records(books, TBRV::by_code());
        return books;
    }

    std::vector<std::string> told;  // each change, and whether it was refused

private:
    void TestBody() override { }

    // ---- Entries

    static void change_rate(std::string_view dollars)
    {
        change(TBVA::by_code("US"), [&](auto& currency) { currency.set(TBVA::VAEI, euro(dollars)); });
    }

    static constexpr const char* cars = "31.02.005";
    using Texts = std::vector<std::string>;
    // The choices from which an entry is drawn. An empty list means that such entries have nothing
    // of that sort, and one_of then gives an empty text.
    struct Kind {
        int type;
        Texts reasons;
        Texts parties;
        Texts accounts;
        Texts vat_codes;
        const char* currency = "";
    };
    // The order counts, for kind_of takes the first kind that lists the reason. FA and FAUE each
    // stand in two kinds, so an entry typed from the later one is changed with the choices of the
    // earlier.
    const std::vector<Kind> kinds = {
        {DBPN::invoice, {"FA", "NCA"}, {"F00005", supplier}, {cars, purchases}, {"22", "10", "22D4"}},
        {DBPN::invoice, {"FV", "FVSP", "NCV"}, {"C00001", customer}, {sales}, {"22", "10"}},
        {DBPN::invoice, {"FVC"}, {"C00001", customer}, {sales}, {"22", "10"}},
        {DBPN::invoice, {"FARC", "FAAU", "FA"}, {"F00005", supplier}, {cars, purchases}, {"22", "10"}},
        {DBPN::intra_eu, {"FAUE"}, {"F00005", supplier}, {cars, purchases}, {"22", "10"}},
        {DBPN::intra_eu, {"FAUE"}, {"F00005", supplier}, {cars, purchases}, {"22", "10"}, "US"},
        {DBPN::takings, {"CORR"}, {}, {sales}, {"22", "10"}},
        {DBPN::general, {"GIRO"}, {}, {cars, purchases}, {}},
        {DBPN::general, {"PAG"}, {}, {"F00005", supplier}, {}},
    };
    const Kind& kind_of(database::EntryHead entry) const
    {
        // The result is dereferenced unchecked, so any reason that an entry can have must stand in
        // kinds. Changes keep to this by drawing the new reason from the kind's own list.
        return *std::ranges::find_if(kinds, [&](const Kind& kind) {
            return std::ranges::count(kind.reasons, std::string(entry[DBPN::reason])) > 0;
        });
    }
    // Neither what was paid at once nor what integrates a purchase.
    static std::vector<std::int32_t> entries()
    {
        std::vector<std::int32_t> numbers;
        for (const auto& entry : scan(DBPN::by_number()))
            if (entry[DBPN::mirrored_entry] == 0 && !entry[DBPN::automatic])
                numbers.push_back(entry[DBPN::number]);
        return numbers;
    }

    std::size_t below(std::size_t limit) { return dice() % limit; }
    // An empty list must not reach below, where the remainder by zero is undefined. It costs no
    // draw.
    std::string one_of(const Texts& all) { return all.empty() ? "" : all[below(all.size())]; }
    // From 10.00 to 909.99, that is 1000 to 90999 hundredths.
    rules::Dec amount() { return rules::Dec(1000 + static_cast<std::int64_t>(below(90000)), 2); }

    struct Line {
        std::string account, vat_code;
        rules::Dec figure;
    };
    struct New {
        std::string reason, party, document;
        std::vector<Line> lines;
    };
    New any_new(const Kind& kind)
    {
        // Within braces the draws are made from left to right, the reason before the party.
        New entry {one_of(kind.reasons), one_of(kind.parties), "A" + std::to_string(++documents), {}};
        for (std::size_t lines = 1 + below(2); lines > 0; --lines) {
            const std::string account = one_of(kind.accounts), vat_code = one_of(kind.vat_codes);
            entry.lines.push_back({account, vat_code, amount()});
        }
        return entry;
    }
    void type_new(const Kind& kind, const New& entry)
    {
        begin(kind.type, entry.reason, entry.party, entry.document);
        if (kind.type == DBPN::intra_eu) {
            EXPECT_EQ(type(DBPN::currency, kind.currency), 0);
        }
        for (int place = 1; const Line& line : entry.lines) {
            // A row that the card already has is filled before another is added.
            Row& row = place <= card().rows().count() ? card().rows()[place] : card().rows().add();
            EXPECT_EQ(type(row, line_account, line.account), 0);
            // In a general entry the lines carry both sides, so the bank is typed against each
            // account.
            if (kind.type == DBPN::general) {
                EXPECT_EQ(type(row, DBRN::credit_account, bank), 0);
            }
            if (!line.vat_code.empty()) {
                EXPECT_EQ(type(row, DBRN::vat_code, line.vat_code), 0);
            }
            // Comes after the VAT code, because for takings type_amount reads the rate from the
            // row.
            EXPECT_TRUE(type_amount(row, line.figure));
            EXPECT_EQ(type(row, DBRN::description, "Riga " + std::to_string(place++)), 0);
        }
        EXPECT_GT(save_anyway(), 0);
    }
    // With the cells that a person types: a party stands beside each account.
    static void write_new(const Kind& kind, const New& entry, Sheets& sheets)
    {
        const std::size_t head = sheets.add(2 * kind.type - 1, sheets.lines.size());
        sheets.cell(head, DBPN::date) = sheets.day(march(15));
        sheets.cell(head, DBPN::reason) = entry.reason;
        if (!entry.party.empty())
            sheets.cell(head, DBPN::document) = entry.document;
        if (*kind.currency)
            sheets.cell(head, DBPN::currency) = kind.currency;
        // Takings have no party, so they are dealt with before its first letter is looked at. A
        // sale has its account in credit and the party in debit, a purchase the other way round.
        const bool sale = kind.type == DBPN::takings || entry.party[0] == 'C';
        for (int place = 1; const Line& line : entry.lines) {
            const std::size_t row = sheets.add(2 * kind.type, sheets.lines.size());
            sheets.cell(row, sale ? DBRN::credit_account : DBRN::debit_account) = line.account;
            if (!entry.party.empty())
                sheets.cell(row, sale ? DBRN::debit_account : DBRN::credit_account) = entry.party;
            // For takings too this is the figure without VAT, whereas at the desk type_amount adds
            // the VAT before typing.
            sheets.cell(row, *kind.currency ? Field(DBRN::taxable_in_currency) : Field(DBRN::taxable))
                = line.figure.text();
            sheets.cell(row, DBRN::vat_code) = line.vat_code;
            sheets.cell(row, DBRN::description) = "Riga " + std::to_string(place++);
        }
    }
    void add_entry()
    {
        const Kind& kind = kinds[below(kinds.size())];
        // Drawn before the kind is judged, so an entry that is skipped uses up the same draws and
        // document number in both firms. General entries and credit notes are skipped and leave
        // nothing in told.
        const New entry = any_new(kind);
        if (kind.type == DBPN::general || entry.reason.starts_with("NC"))
            return;
        told.push_back("new " + entry.reason + ' ' + entry.party + ' ' + entry.document);
        if (way == Way::desk)
            return type_new(kind, entry);
        // There are two answers, as the same sheet is read in twice. The first time must import
        // the one new entry, the second time nothing, or the entry would be there twice.
        const auto said = through_sheet(
            archive(DBPN::code), scratch / "foglio.txt",
            [&](Sheets& sheets) { write_new(kind, entry, sheets); }, 2, desk, spreadsheet);
        EXPECT_NE(said[0].find("importate: 1, Errori: 0"), std::string::npos)
            << told.back() << said[0] << refusals_beside(scratch / "foglio.txt");
        EXPECT_NE(said[1].find("importate: 0, Errori: 0"), std::string::npos)
            << "the same sheet again: " << told.back() << said[1];
    }
    // Gives the refusal of the check if there is one, else the code of the save; callers take a
    // result above 0 for saved. The callback agrees to whatever code the check hands it.
    std::int32_t save_anyway()
    {
        sheet.card.settle();
        const std::int32_t refusal = sheet.card.check([](std::int32_t) { return true; });
        return refusal != 0 ? refusal : sheet.card.save().code;
    }

    // ---- What is changed

    enum What {
        figure,
        vat_code,
        line_goes,
        line_is_copied,
        terms,
        is_copied,
        date,
        party,
        account,
        document,
        reason,
        // Must stay last: its value, 11, is the number of changes and the limit of the draw in
        // any_change. A new change goes before it and needs its own case in type_change and
        // change_in_sheet, where the default stands for document.
        all
    };
    struct Change {
        What what;
        int line;
        rules::Dec figure;
        std::string vat_code, terms, party, account, document, reason;
        DayNumber day;
        bool is_above;                        // a copy: else below all others
        bool in_all_entries;                  // also in what integrates a purchase
        std::optional<rules::Dec> corrected;  // at the desk meanwhile: another line
    };
    Change any_change(const Kind& kind, int lines)
    {
        Change change {
            static_cast<What>(below(all)), 1 + static_cast<int>(below(static_cast<std::size_t>(lines)))};
        // All of this is drawn whether the change needs it or not, so the draws that follow don't
        // depend on what is changed.
        change.figure = amount();
        change.vat_code = one_of(kind.vat_codes);
        change.terms = one_of({"BB30", "RB3060", "BB"});
        change.party = one_of(kind.parties);
        change.account = one_of(kind.accounts);
        change.document = "B" + std::to_string(++documents);
        change.reason = one_of(kind.reasons);
        change.day = march(16 + static_cast<int>(below(10)));
        change.is_above = below(2) == 0;
        change.in_all_entries = below(2) == 0;
        // The amount and below(3) are drawn in any case; the other conditions come after them. A
        // second line is needed, because the correction must not fall on the line that is changed.
        if (const rules::Dec corrected = amount(); below(3) == 0 && change.what != is_copied && lines > 1)
            change.corrected = corrected;
        return change;
    }
    // Reads the card, so the entry must still be shown. The answer is no where nothing would
    // change or nothing can: the last line has to stay, and a party or reason isn't replaced by
    // itself.
    bool has_use(const Change& change, const Kind& kind, int lines)
    {
        const bool has_party = !kind.parties.empty();
        switch (change.what) {
        case vat_code:
            return !kind.vat_codes.empty();
        case line_goes:
            return lines > 1;
        case terms:
            return has_party;
        case party:
            return has_party && card().text(MOCF) != change.party;
        case document:
            return kind.type != DBPN::takings;
        case reason:
            return card().text(DBPN::reason) != change.reason;
        default:
            return true;
        }
    }

    void change_entry(std::int32_t number)
    {
        // Read before any change, so make_in_sheet finds the entry and its columns by its former
        // state.
        const auto head = find_record(DBPN::by_number(number));
        const Kind& kind = kind_of(head);
        ASSERT_TRUE(sheet.card.show(number).ok());
        const int lines = card().rows().count();
        const Change change = any_change(kind, lines);
        // Told even if the change then turns out to have no use, so the two lists can be compared
        // draw by draw.
        told.push_back(std::to_string(number) + ' ' + head[DBPN::reason] + ": " + std::to_string(change.what)
            + " in line " + std::to_string(change.line) + ' ' + change.figure.text() + ' ' + change.vat_code
            + ' ' + change.terms + ' ' + change.party + ' ' + change.account + ' ' + change.reason + ' '
            + date_text(change.day, 0));
        const bool is_to_make = has_use(change, kind, lines);
        sheet.card.leave();
        // Both methods may add to the last text themselves, through correct_other_line, so nothing
        // else may be pushed to told until they return.
        if (is_to_make)
            told.back() += (way == Way::desk ? make_at_desk(change, number) : make_in_sheet(change, head))
                ? ""
                : " refused";
    }

    // ---- At the desk. False: it is refused.

    static bool taken(std::int32_t answer) { return answer == 0 || warns(answer); }
    // The type of the entry decides which field takes the figure, so callers can draw one amount
    // for all types.
    bool type_amount(Row& row, const rules::Dec& figure)
    {
        if (card().type() == DBPN::general)
            return taken(type(row, DBRN::debit, figure));
        if (card().type() == DBPN::intra_eu && !card().blank(DBPN::currency))
            return taken(type(row, DBRN::taxable_in_currency, figure));
        if (card().type() != DBPN::takings)
            return taken(type(row, DBRN::taxable, figure));
        // Takings are typed with the VAT included: at a rate of 22 per cent, 100.00 is typed as
        // 122.00.
        const rules::Dec rate = vat_terms(row[DBRN::vat_code]).rate;
        return taken(type(row, amount_taken, figure + rules::vat_on(rate, figure, rules::Currency::euro)));
    }
    bool type_copy_of(int line, const rules::Dec& figure)
    {
        // The new row goes in first and the original is looked up afterwards, so no reference to
        // it has to outlast the insertion.
        Row& added = card().rows().insert(line + 1);
        const Row& copied = card().rows()[line];
        const auto copy = [&](const auto& field) { return taken(type(added, field, copied[field])); };
        const bool is_general = card().type() == DBPN::general;
        // The first refusal ends the chain, and make_at_desk then doesn't save. The VAT code is
        // copied before the amount, which needs it for takings.
        return copy(line_account)
            && (is_general ? copy(DBRN::credit_account) && copy(DBRN::open_item) : copy(DBRN::vat_code))
            && (copied.blank(DBRN::taxable_in_currency) || copy(DBRN::taxable_in_currency))
            && type_amount(added, figure) && copy(DBRN::description);
    }
    bool type_change(const Change& change)
    {
        Row& row = card().rows()[change.line];
        switch (change.what) {
        case figure:
            return type_amount(row, change.figure);
        case vat_code:
            return taken(type(row, DBRN::vat_code, change.vat_code));
        case line_goes:
            // Removing a row gives no answer to judge; whether the entry still holds is left to
            // save_anyway.
            return card().rows().remove(row), true;
        case line_is_copied:
            return type_copy_of(change.line, change.figure);
        case terms:
            return taken(type(DBPN::terms, change.terms));
        case is_copied:
            // Besides its new day, a copy gets a document number and date of its own where the
            // card has a party. The new figure goes into one line only.
            return taken(type(DBPN::date, change.day))
                && (!card().has(MOCF)
                    || (taken(type(DBPN::document, change.document))
                        && taken(type(DBPN::document_date, change.day))))
                && type_amount(row, change.figure);
        case date:
            return taken(type(DBPN::date, change.day));
        case party:
            return taken(type(MOCF, change.party));
        case account:
            return taken(type(row, line_account, change.account));
        case reason:
            return taken(type(DBPN::reason, change.reason));
        default:
            return taken(type(DBPN::document, change.document));
        }
    }
    void correct_other_line(const Change& change, std::int32_t number)
    {
        if (!change.corrected)
            return;
        sheet.edit(number);
        Row& row = card().rows()[change.line == 1 ? 2 : 1];
        told.back() += " corrected to " + change.corrected->text()
            + (type_amount(row, *change.corrected) && save_anyway() > 0 ? "" : " in vain");
        sheet.card.leave();
    }
    bool make_at_desk(const Change& change, std::int32_t number)
    {
        correct_other_line(change, number);
        EXPECT_TRUE(sheet.card.show(number).ok());
        if (change.what == is_copied)
            sheet.card.start_copy();
        else
            EXPECT_TRUE(sheet.card.edit().ok());
        // Saved only if all the typing was taken. The card is left in either case, so nothing of a
        // refused change stays open for the next one.
        const bool is_made = type_change(change) && save_anyway() > 0;
        sheet.card.leave();
        return is_made;
    }

    // ---- In a sheet

    static void change_in_sheet(const Change& change, database::EntryHead entry, Sheets& sheets)
    {
        const std::size_t original = sheets.find(entry[DBPN::number]);
        const std::size_t head = change.what == is_copied ? sheets.copy(original, change.is_above) : original;
        const std::size_t line
            = head + static_cast<std::size_t>(change.line) + database::has_row_of_party(entry);
        // The currency is asked of the entry and not of its kind, since kind_of can't tell entries
        // in US from the others with the same reason.
        const Field amounts = entry[DBPN::type] == DBPN::general ? Field(DBRN::debit)
            : entry.blank(DBPN::currency)                        ? Field(DBRN::taxable)
                                                                 : Field(DBRN::taxable_in_currency);
        const auto in_lines
            = [&](std::size_t at) { return sheets.lines.begin() + static_cast<std::ptrdiff_t>(at); };
        // In the sheet the figures of a credit note have the opposite sign: 250.00 is written as
        // -250.00, while the card takes it as drawn.
        const std::string figure_text = (entry[DBPN::credit_note] ? -change.figure : change.figure).text();
        switch (change.what) {
        case figure: {
            const std::string former = sheets.cell(line, amounts);
            // With in_all_entries the figure also changes in other entries with the same document.
            // Each head switches this flag for the rows below it, and rows that had the former
            // figure get the new one; kinds from 90 on are passed over.
            bool is_of_document = false;
            for (std::size_t i = 0; change.in_all_entries && i < sheets.lines.size(); ++i)
                if (const int kind = std::stoi(sheets.lines[i][0]); kind % 2 == 1)
                    is_of_document = sheets.cell(i, DBPN::document) == std::string(entry[DBPN::document]);
                else if (is_of_document && kind < 90 && sheets.cell(i, amounts) == former)
                    sheets.cell(i, amounts) = figure_text;
            sheets.cell(line, amounts) = figure_text;
            break;
        }
        case vat_code:
            sheets.cell(line, DBRN::vat_code) = change.vat_code;
            break;
        case line_goes:
            sheets.lines.erase(in_lines(line));
            break;
        case line_is_copied: {
            // Copied by value, as the insertion moves the lines. The copy takes the original's
            // place and the row after it gets the new figure, so the order is the same as after
            // type_copy_of.
            const auto copied = sheets.lines[line];
            sheets.lines.insert(in_lines(line), copied);
            sheets.cell(line + 1, amounts) = figure_text;
            break;
        }
        case terms:
            sheets.cell(head, DBPN::terms) = change.terms;
            break;
        case is_copied:
            sheets.cell(head, DBPN::date) = sheets.day(change.day);
            if (entry[DBPN::type] == DBPN::invoice || entry[DBPN::type] == DBPN::intra_eu) {
                sheets.cell(head, DBPN::document) = change.document;
                sheets.cell(head, DBPN::document_date) = sheets.day(change.day);
            }
            sheets.cell(line, amounts) = figure_text;
            break;
        case date:
            sheets.cell(head, DBPN::date) = sheets.day(change.day);
            break;
        case party:
            // The party can stand in several rows and on either side. Only an account with the
            // same first letter as the new party is replaced, so a customer never takes a
            // supplier's place.
            for (std::size_t row = head + 1; row < sheets.end_of(head) && sheets.lines[row][0] < "90"; ++row)
                for (const Field& side : {Field(DBRN::debit_account), Field(DBRN::credit_account)})
                    if (std::string& cell = sheets.cell(row, side);
                        database::is_party(cell) && cell[0] == change.party[0])
                        cell = change.party;
            break;
        case account:
            // In a sale the account is in credit, as in write_new; the other side is left as it
            // is.
            sheets.cell(line, entry[DBPN::sale] ? DBRN::credit_account : DBRN::debit_account)
                = change.account;
            break;
        case reason:
            sheets.cell(head, DBPN::reason) = change.reason;
            break;
        default:
            sheets.cell(head, DBPN::document) = change.document;
        }
    }
    bool make_in_sheet(const Change& change, database::EntryHead entry)
    {
        const auto said = through_sheet(
            archive(DBPN::code), scratch / "foglio.txt",
            [&](Sheets& sheets) {
                // The sheet has been filled by now, so it still shows the other line's former
                // figure. Reading it in must not bring that figure back, or the books would differ
                // from the desk's.
                correct_other_line(change, entry[DBPN::number]);
                change_in_sheet(change, entry, sheets);
            },
            2, desk, spreadsheet);
        const bool is_made = said[0].find("Errori: 0") != std::string::npos;
        // Reading the same sheet again must import nothing. A change that was made gives no error
        // then, and a refused one is refused again, with one error.
        EXPECT_NE(
            said[1].find(is_made ? "importate: 0, Errori: 0" : "importate: 0, Errori: 1"), std::string::npos)
            << "the same sheet again: " << told.back() << said[0] << said[1]
            << refusals_beside(scratch / "foglio.txt");
        return is_made;
    }

    const Unattended desk;
    const Way way;
    // They start from the same seed but run apart: what is drawn for a sheet must not shift the
    // changes, as the firm at the desk draws nothing for sheets.
    std::mt19937 dice, spreadsheet;
    // Goes up with each entry and each change drawn, so A3 may be followed by B4 and no drawn
    // number comes twice.
    int documents = 0;
};

class EditedEntries : public testing::TestWithParam<unsigned> { };

TEST_P(EditedEntries, leave_the_same_books_as_the_desk)
{
    constexpr int changes = 12;
    Books typed, edited;
    std::vector<std::string> at_desk, in_sheet;
    // Each firm ends with its round, before the other is made from the same seed.
    for (const auto way : {Firm::Way::desk, Firm::Way::sheet}) {
        Firm firm(GetParam(), way);
        firm.change_at_random(changes);
        (way == Firm::Way::desk ? typed : edited) = firm.books();
        (way == Firm::Way::desk ? at_desk : in_sheet) = firm.told;
    }
    // Compared before the books: if a change was drawn differently, or refused in only one firm,
    // this shows where the two parted.
    EXPECT_EQ(at_desk, in_sheet);
    expect_same(typed, edited, {});
    // On failure the desk's changes are printed in order, so that a difference in the books can be
    // traced to one of them.
    for (std::size_t i = 0; HasFailure() && i < at_desk.size(); ++i)
        std::cout << at_desk[i] << '\n';
}

INSTANTIATE_TEST_SUITE_P(Seeds, EditedEntries, seeds(4));

}
}
