// Movements and journal entries, typed into their cards as a person does, and corrected there at random.
#pragma once

#include "common/assets.h"
#include "common/errors-warehouse.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/deletion.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/row_lots.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBRM.h"
#include "rules/evasion.h"
#include "tests/accounting/answered_questions.h"
#include "tests/sales/sales_fixture.h"

#include <random>

namespace norvo {

// Makes up movements and journal entries by throwing dice, types them field by field into new
// cards, and later opens saved ones to change one field or one row. Makers such as any_movement
// and any_entry build plain records, type_movement and type_entry carry them onto a sheet, and
// try_to_save ends both a first typing and a correction. Three helpers do the typing and write
// each step into story. Once an entry is saved, answer_questions deals with its payee and its
// assets. The dice, the document counter and the stated lots are shared, so the order of calls
// decides what comes out.
class Typist : public Sales {
public:
    using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;

protected:
    explicit Typist(unsigned seed)
        : dice(seed)
    {
        // Questions put to the desk are answered with yes, so typing goes on without a person.
        desk.decides = [](std::string_view) { return true; };
        // The payee is stored before the supplier, whose CFPX names it by its code.
        Record<DBPE::Stored> payee;
        payee.set(DBPE::PECD, "P00010").set(DBPE::PECO, "Bianchi").set(DBPE::PECR, "PROF");
        EXPECT_GT(store_record(payee, 0), 0);
        Record<DBCF::Stored> supplier;
        supplier.set(DBCF::CFCD, lawyer).set(DBCF::CFDE, "Avv. Laura Bianchi").set(DBCF::CFpg, "BB30");
        supplier.set(DBCF::CFCR, 6).set(DBCF::CFPE, true).set(DBCF::CFPX, "P00010");
        EXPECT_GT(store_record(supplier, 0), 0);
    }

    // From 0 to limit - 1. The limit must be above 0, as a remainder by 0 is undefined; any_entry,
    // for one, looks whether its list is empty before it asks for a place in it.
    int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
    // A value written twice in the list comes up twice as often: any_purchase draws FA in two
    // cases of four. The list must not be empty.
    template <class T> T one_of(std::initializer_list<T> all)
    {
        return all.begin()[below(static_cast<int>(all.size()))];
    }
    // Counted in hundredths: 1001 + 0 gives 10.01 and 1001 + 89999 gives 910.00, so it is neither
    // zero nor negative.
    Dec amount() { return Dec(1001 + below(90000), 2); }
    static Dec whole(int figure) { return Dec(100 * figure, 2); }  // with the decimals of a typed one

    // How a value looks in story. The type of the value that enter is given picks the overload; of
    // a LireEuro just the euro are told.
    static std::string in_words(std::string_view text) { return std::string(text); }
    static std::string in_words(const Dec& figure) { return figure.text(); }
    static std::string in_words(const rules::LireEuro& amount) { return amount.euro.text(); }
    static std::string in_words(const rules::RowQuantity& quantity) { return quantity.typed().text(); }
    // Setting the value and telling the row that it was typed are two calls, and the second one
    // gives the answer, 0 if the field is accepted. The step is noted as row/field=value in
    // between, so that a refused one is already in story when the expectation fails.
    std::int32_t enter(Row& row, const auto& field, const auto& value)
    {
        row.set(field, value);
        story += ' ' + std::to_string(row.number()) + '/' + code_text(field.id) + '=' + in_words(value);
        return row.typed(field);
    }
    // For fields of the head that take text; choose is for those set by a number, such as a date
    // or the number of an order. Both note the step before the sheet sees it.
    std::int32_t type(Sheet& sheet, FieldId field, const std::string& text)
    {
        story += ' ' + code_text(field) + '=' + text;
        return sheet.type(field, text);
    }
    std::int32_t choose(Sheet& sheet, FieldId field, int place)
    {
        story += ' ' + code_text(field) + '=' + std::to_string(place);
        return sheet.choose(field, place);
    }
    // Rows count from 1. Asking for the number after the last adds a row, which is how stated rows
    // beyond those already on the card, and the new row of a correction, come into being.
    static Row& row_at(Rows& rows, int number)
    {
        while (rows.count() < number)
            rows.add();
        return rows[number];
    }
    // Answers the card's number, or why it isn't saved. Warnings are passed over, and lots given that it
    // lacks.
    std::int32_t try_to_save(Sheet& sheet)
    {
        // Settled before it is checked, so that the check sees the card with the last typed field
        // worked in.
        sheet.card.settle();
        const auto check = [&] { return sheet.card.check([](std::int32_t) { return true; }); };
        std::int32_t refusal = check();
        // Each round gives lots to the one row the check has just named in wrong_row, then checks
        // again, as the next row may lack them too. Any other refusal ends the loop and is
        // returned as it is.
        for (; refusal == refusal::row_without_lots; refusal = check())
            give_lots(sheet.fields());
        return refusal != 0 ? refusal : sheet.card.save().code;
    }
    // The card has to be shown before it can be edited; a negative answer to either means it can't
    // be corrected now.
    static bool edit(Sheet& sheet, std::int32_t number)
    {
        return sheet.card.show(number) >= 0 && sheet.card.edit() >= 0;
    }

    // ---- Movements

    Movement any_movement()
    {
        struct Kind {
            std::int32_t kind;
            const char* causal;
            std::string party;
        };
        // The whole list is built before one kind is picked, so four parties are drawn each time,
        // whichever kind is chosen. RETC goes without a party.
        const Kind chosen = one_of<Kind>({{DBMV::load, "ACQ", any_supplier()}, {DBMV::load, "RETC", ""},
            {DBMV::unload, "RESF", any_supplier()}, {DBMV::unload, "OMAG", any_customer()},
            {DBMV::between_deposits, "VIS", any_customer()}});
        Movement movement;
        movement.head.set(DBMV::kind, chosen.kind).set(DBMV::causal, chosen.causal);
        movement.head.set(DBMV::party, chosen.party).set(DBMV::date, march(10 + below(5)));
        for (int rows = 1 + below(3); rows > 0; --rows)
            movement.rows.push_back(any_moved_row());
        return movement;
    }
    // What was ordered since then.
    static void leave_to_others(Sheet& sheet, std::ptrdiff_t ordered)
    {
        // Rows are taken off the end until the stated number is left: with 2 rows stated and 3
        // brought by the order, row 3 goes. This relies on later rows of the order standing after
        // the earlier ones.
        Rows& rows = sheet.fields().rows();
        while (rows.count() > ordered)
            rows.remove(rows[rows.count()]);
        sheet.card.settle();
    }
    // The rows of an order come with its number.
    std::int32_t type_movement(const Movement& stated, std::int32_t order = 0)
    {
        // With an order, its number brings the rows, and causal and party aren't typed. Stated
        // rows are then typed over the ones that came, place by place, and any beyond them are
        // added. Without an order the head is typed in full.
        Sheet sheet(archive(DBMV::code));
        sheet.card.start_new(stated.head[DBMV::kind]);
        EXPECT_EQ(choose(sheet, DBMV::date, stated.head[DBMV::date]), 0);
        if (order != 0) {
            EXPECT_EQ(choose(sheet, DBMV::LOAD::MVNO, order), 0);
            if (!stated.rows.empty()) {  // else the order hasn't been corrected since
                EXPECT_EQ(type(sheet, DBMV::payment, stated.head[DBMV::payment]), 0);
                // Counts just the stated rows that belong to the order. Those added by hand must
                // not count here, or as many rows too many would stay on the card.
                leave_to_others(sheet, std::ranges::count_if(stated.rows, [](const auto& row) {
                    return row[DBRM::order] != 0;
                }));
            }
        } else {
            EXPECT_EQ(type(sheet, DBMV::causal, stated.head[DBMV::causal]), 0);
            EXPECT_EQ(type(sheet, DBMV::party, stated.head[DBMV::party]), 0);
        }
        for (int place = 1; const auto& row : stated.rows)
            type_moved_row(row_at(sheet.fields().rows(), place++), row);
        return try_to_save(sheet);
    }
    // Changes one thing in a saved movement and expects it to be saved again, also when the chosen
    // case finds nothing to change. A movement that can't be edited is left alone.
    void correct_movement(std::int32_t number)
    {
        Sheet sheet(archive(DBMV::code));
        if (!edit(sheet, number))
            return;
        Rows& rows = sheet.fields().rows();
        Row& row = rows[1 + below(rows.count())];
        const bool is_of_order = row[DBRM::order] != 0;
        const std::string party = sheet.text(DBMV::party);
        // A row of an order may change just its quantity or its value (4 or 5). If another row was
        // drawn but the first one is of an order, the cases are 3 to 7, which leaves date, party
        // and causal as they are. Otherwise all eight are open.
        switch (is_of_order ? 4 + below(2) : rows[1][DBRM::order] != 0 ? 3 + below(5) : below(8)) {
        case 0:
            EXPECT_EQ(choose(sheet, DBMV::date, march(10 + below(5))), 0);
            break;
        case 1:
            if (!party.empty()) {
                // The new party is of the same sort as the old one, told by the first letter of
                // its code, because the causal stays and was chosen for that sort.
                EXPECT_EQ(type(sheet, DBMV::party, party[0] == 'F' ? any_supplier() : any_customer()), 0);
            }
            break;
        case 2:
            // Reading the first letter of an empty string is allowed and gives a null character,
            // so the test for empty may come second. Movements with a customer keep their causal.
            if (party[0] == 'F' || party.empty()) {
                const bool comes_in = sheet.fields().type() == DBMV::load;
                EXPECT_EQ(type(sheet, DBMV::causal, comes_in ? one_of({"ACQ", "RETC"}) : "RESF"), 0);
            }
            break;
        case 3:
            // MAC is the one article here that is moved in two units; the others have just CF.
            if (row[DBRM::article] == "MAC") {
                EXPECT_EQ(enter(row, DBRM::unit, one_of({"PZ", "SC"})), 0);
            }
            break;
        case 4:
            EXPECT_EQ(enter(row, DBRM::quantity, rules::RowQuantity(whole(1 + below(9)))), 0);
            break;
        case 5:
            EXPECT_EQ(enter(row, DBRM::unit_value, euro(amount())), 0);
            break;
        case 6:
            // The last row stays, so that the movement doesn't end up empty.
            if (rows.count() > 1)
                rows.remove(row);
            break;
        default:
            // Case 7: half the time the drawn row is typed anew, otherwise a row is added after
            // the last.
            type_moved_row(below(2) ? row : row_at(rows, rows.count() + 1), any_moved_row());
        }
        EXPECT_GT(try_to_save(sheet), 0);
    }

    // ---- Journal entries

    JournalEntry any_entry()
    {
        // Items with something left to pay. A payment is drawn in one case of three, and a
        // purchase takes its place as long as nothing is open.
        std::vector<Record<DBPA::Stored>> open;
        for (const auto& item : scan(DBPA::by_number()))
            if (item[DBPA::balance].euro.sign() > 0)
                open.push_back(item);
        if (open.empty() || below(3) != 0)
            return any_purchase();
        return payment_of(open[static_cast<std::size_t>(below(static_cast<int>(open.size())))]);
    }
    std::int32_t type_entry(const JournalEntry& stated)
    {
        const bool is_general = stated.head[DBPN::type] == DBPN::general;
        Sheet sheet(archive(DBPN::code));
        sheet.card.start_new(stated.head[DBPN::type]);
        EXPECT_EQ(choose(sheet, DBPN::date, stated.head[DBPN::date]), 0);
        EXPECT_EQ(type(sheet, DBPN::reason, stated.head[DBPN::reason]), 0);
        if (!is_general) {
            // A general entry names its parties in its rows, so party and terms are typed for the
            // other types alone.
            EXPECT_EQ(type(sheet, journal::MOCF, stated.party), 0);
            EXPECT_EQ(type(sheet, DBPN::terms, stated.head[DBPN::terms]), 0);
        }
        EXPECT_EQ(type(sheet, DBPN::document, stated.head[DBPN::document]), 0);
        EXPECT_EQ(choose(sheet, DBPN::document_date, stated.head[DBPN::document_date]), 0);
        Rows& rows = sheet.fields().rows();
        // Both loops start at row 1 of the same card. They don't collide because an entry made
        // here has either general rows or VAT rows; one with both would have the first kind typed
        // over.
        for (int place = 1; const GeneralRow& row : stated.rows)
            type_general_row(row_at(rows, place++), row);
        for (int place = 1; const VatRow& row : stated.vat_rows)
            type_vat_row(row_at(rows, place++), row);
        const std::int32_t number = try_to_save(sheet);
        if (number > 0)
            answer_questions(number, {});
        return number;
    }
    // One that has been paid may refuse it: then it stays as it was.
    void correct_entry(std::int32_t number)
    {
        JournalEntry before;
        Sheet sheet(archive(DBPN::code));
        // Read before anything is typed: answer_questions needs the entry as it was to tell
        // whether the payee is new.
        if (!read_entry(number, before).ok() || !edit(sheet, number))
            return;
        before.head[DBPN::type] == DBPN::general ? correct_general(sheet) : correct_purchase(sheet);
        if (try_to_save(sheet) > 0)
            answer_questions(number, before);
    }

    // Of the card that is typed next, by the places of its articles; all others are left to chance.
    std::map<int, Lots> stated_lots;

    // The supplier stored by the constructor, with its payee. any_purchase keeps assets away from
    // it.
    static constexpr const char* lawyer = "F00010";
    Unattended desk;
    std::mt19937 dice;
    std::string story;  // what was typed last

private:
    // To the row that lacks them.
    void give_lots(CardLogic& card)
    {
        const bool is_movement = card.archive->code == DBMV::code;
        const FieldId article = is_movement ? FieldId(DBRM::article) : FieldId(DBRI::article);
        Rows& rows = card.rows();
        int place = 0;
        // The place counts just the rows that name an article. With an article in rows 1 and 3 and
        // none in row 2, a wrong row 3 has place 2, and stated_lots is looked up under 2.
        for (int number = 1; number <= card.wrong_row; ++number)
            place += rules::names_article(rows[number].text(article));
        const Row& row = rows[card.wrong_row];
        const Dec pieces = is_movement ? row[DBRM::fiscal_quantity] : row[DBRI::fiscal_quantity];
        Lots& lots = row.extra<KeptLots>().lots;
        // Taking the node out of the map uses the statement up, so it can't reach a later card by
        // the same place.
        if (const auto stated = stated_lots.extract(place))
            lots = stated.mapped();
        else if (below(3) != 0)
            lots = {{.code = one_of({"L1", "L2"}), .quantity = pieces}};
        else
            lots = {{.code = "L1", .quantity = pieces - 1}, {.code = "L3", .quantity = 1}};
    }

    std::string any_supplier() { return one_of({"F00004", "F00005"}); }
    std::string any_customer() { return one_of({"C00001", "C00002", "C00003"}); }

    // ---- Rows of movements

    Record<DBRM::Stored> any_moved_row()
    {
        Record<DBRM::Stored> row;
        // Kept as a string so that the comparison with MAC below looks at the letters; between two
        // const char* it would compare addresses.
        const std::string article = one_of({"MAC", "TAZ", "ZUC"});
        row.set(DBRM::article, article).set(DBRM::unit, article == "MAC" ? one_of({"PZ", "SC"}) : "CF");
        row.set(DBRM::quantity, rules::RowQuantity(whole(1 + below(9))));
        return row.set(DBRM::unit_value, euro(amount()));
    }
    void type_moved_row(Row& row, RecordView<DBRM::Stored> stated)
    {
        // The article of an ordered row came with the order and isn't typed. The row on the card
        // decides this, not the stated one.
        if (row[DBRM::order] == 0) {
            EXPECT_EQ(enter(row, DBRM::article, stated[DBRM::article]), 0);
        }
        EXPECT_EQ(enter(row, DBRM::unit, stated[DBRM::unit]), 0);
        EXPECT_EQ(enter(row, DBRM::quantity, stated[DBRM::quantity]), 0);
        EXPECT_EQ(enter(row, DBRM::unit_value, stated[DBRM::unit_value]), 0);
    }

    // ---- Rows of entries

    static constexpr const char* vehicles = "02.01.006";

    VatRow any_vat_row(std::initializer_list<const char*> accounts)
    {
        return {.account = one_of(accounts), .taxable = amount(), .vat_code = one_of({"22", "10", "22D4"})};
    }
    void type_vat_row(Row& row, const VatRow& stated)
    {
        EXPECT_EQ(enter(row, journal::line_account, stated.account), 0);
        EXPECT_EQ(enter(row, DBRN::taxable, stated.taxable), 0);
        EXPECT_EQ(enter(row, DBRN::vat_code, stated.vat_code), 0);
        EXPECT_EQ(enter(row, DBRN::description, stated.description), 0);
    }
    void type_general_row(Row& row, const GeneralRow& stated)
    {
        EXPECT_EQ(enter(row, DBRN::debit_account, stated.debit_account), 0);
        EXPECT_EQ(enter(row, DBRN::credit_account, stated.credit_account), 0);
        EXPECT_EQ(enter(row, DBRN::open_item, stated.open_item), 0);
        EXPECT_EQ(enter(row, DBRN::debit, stated.debit), 0);
        EXPECT_EQ(enter(row, DBRN::credit, stated.credit), 0);
        EXPECT_EQ(enter(row, DBRN::description, stated.description), 0);
    }

    JournalEntry any_purchase()
    {
        JournalEntry entry = new_entry(DBPN::invoice, one_of({"FA", "FA", "FAC", "NCA"}), any_entry_day());
        // One counter serves purchases and payments, so no number is used twice: A1 and A2 may be
        // followed by P3.
        entry.head.set(DBPN::document, "A" + std::to_string(++documents));
        entry.party = one_of({"F00004", "F00005", lawyer});
        entry.head.set(DBPN::terms, one_of({"BB30", "RB3060"}));
        // Asset purchases are kept to plain FA invoices of the two ordinary suppliers. That makes
        // FA in 2 of 4, such a supplier in 2 of 3 and vehicles in 1 of 2, so about one purchase in
        // six has a vehicle. The second row can't have one.
        const bool may_buy_assets = entry.head[DBPN::reason] == "FA" && entry.party != lawyer;
        entry.vat_rows = {may_buy_assets ? any_vat_row({"30.01.001", vehicles}) : any_vat_row({"30.01.001"})};
        if (below(2))
            entry.vat_rows.push_back(any_vat_row({"30.01.001", "31.02.005"}));
        return entry;
    }
    DayNumber any_entry_day() { return march(16 + below(5)); }
    JournalEntry payment_of(RecordView<DBPA::Stored> item)
    {
        constexpr const char* bank = "14.01.001";
        const std::string party = item[DBPA::party];
        // Money from a customer puts the bank in the first account and the party in the second; a
        // payment to a supplier swaps the two.
        const bool comes_in = party[0] == 'C';
        JournalEntry entry = new_entry(DBPN::general, comes_in ? "INC" : "PAG", any_entry_day());
        entry.head.set(DBPN::document, "P" + std::to_string(++documents));
        const Dec owed = item[DBPA::balance].euro, paid = one_of({owed, owed.over(2, 2)});
        // The open item is named by its year with the document number right behind it, and the
        // same sum stands in debit and credit.
        entry.rows = {{comes_in ? bank : party, comes_in ? party : bank,
            item[DBPA::year] + item[DBPA::document], paid, paid, {}}};
        return entry;
    }

    void correct_purchase(Sheet& sheet)
    {
        Rows& rows = sheet.fields().rows();
        Row& row = rows[1 + below(rows.count())];
        // Cases 0 to 5 have one chance in eight each; 6 and 7 both fall to the default, so the
        // taxable amount is changed twice as often. Rows are kept between one and four.
        switch (below(8)) {
        case 0:
            EXPECT_EQ(choose(sheet, DBPN::date, any_entry_day()), 0);
            break;
        case 1:
            EXPECT_EQ(type(sheet, journal::MOCF, one_of({"F00004", "F00005", lawyer})), 0);
            break;
        case 2:
            EXPECT_EQ(type(sheet, DBPN::terms, one_of({"BB30", "RB3060", "BB"})), 0);
            break;
        case 3:
            EXPECT_EQ(enter(row, DBRN::vat_code, one_of({"22", "10", "22D4"})), 0);
            break;
        case 4:
            if (rows.count() > 1)
                rows.remove(row);
            break;
        case 5:
            if (rows.count() < 4)
                type_vat_row(rows.add(), any_vat_row({"30.01.001", "31.02.005"}));
            break;
        default:
            EXPECT_EQ(enter(row, DBRN::taxable, amount()), 0);
        }
    }
    void correct_general(Sheet& sheet)
    {
        if (below(2)) {
            EXPECT_EQ(choose(sheet, DBPN::date, any_entry_day()), 0);
        } else {
            // The debit alone is changed. Whether the card then accepts the entry shows in
            // try_to_save, and correct_entry allows for a refusal.
            EXPECT_EQ(enter(sheet.fields().rows()[1], DBRN::debit, amount()), 0);
        }
    }
    // A payee is asked about once, an asset whenever the entry is saved.
    static void answer_questions(std::int32_t number, const JournalEntry& before)
    {
        // Read back from the archive, so that the questions are answered for what was saved and
        // not for what was typed.
        JournalEntry entry;
        ASSERT_TRUE(read_entry(number, entry).ok());
        if (names_new_payee(before, entry))
            make_or_pay_fees(entry);
        if (entry.head[DBPN::names_asset])
            make_assets(entry);
    }

    int documents = 0;
};

}
