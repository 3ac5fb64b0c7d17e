// Two firms correct and copy the same movements of stock: one at its desk, the other in a spreadsheet. Both
// have the same books.
#include "sheet_typist.h"

#include "norvo/orders/order_confirmation.h"
#include "records/TBMA.h"

namespace norvo {
namespace {

// Makes one firm whose stock movements are changed at random, each change being typed into the
// card at the desk or written into the cells of a spreadsheet. The seed decides which movement is
// taken and what happens to it, so two objects with the same seed and different ways must end with
// the same books. That holds only while both draw the same random numbers in the same order, which
// is why each method draws before it branches on way. The constructor lays down the movements,
// change_at_random alters them, and books gathers the records for the comparison.
class Storekeeper final : public SheetTypist {
public:
    enum class Way { desk, sheet };

    Storekeeper(unsigned seed, Way way)
        : SheetTypist(seed)
        , way(way)
    {
        // With a second unit, a row of MAC can be stated in PZ or in SC. any_cells and any_row
        // choose between these two for MAC and write CF for the other articles.
        change(DBMG::by_code("MAC"),
            [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6); });
        // any_cells may name 02 as the warehouse of a movement, so the code is stored before the
        // first one is typed.
        EXPECT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "02"), 0), 0);
        for (int made = 0; made < 5; ++made)
            movements.push_back(type_movement(any_movement()));
        movements.push_back(receive_order());
        story.clear();
    }

    std::string change_at_random(int times)
    {
        while (times-- > 0) {
            // Only the six movements of the set-up are chosen from: what copy and type_new add is
            // not put into the list.
            const std::int32_t number = movements[static_cast<std::size_t>(below(std::ssize(movements)))];
            told += std::to_string(number);
            // 0 copies, 1 types a new movement and 2 to 5 correct, so four changes in six are
            // corrections.
            const int what = below(6);
            what == 0 ? copy(number) : what == 1 ? type_new() : correct(number);
            told += std::exchange(story, {}) + '\n';
        }
        return told;
    }

    Books books()
    {
        Books books;
        add_cards<DBMV::Stored, DBRM::Stored>(books, DBMV::by_number());
        add_cards<DBAQ::Stored, DBRA::Stored>(books, DBAQ::by_internal_number());
        // Each article is read once for each warehouse, and the number in its key keeps the two
        // apart: '2' - '0' is 2, so 02 files under 3 and 01 under 2. As 01 comes last, it is the
        // reference that stays set.
        for (const char* const warehouse : {"02", "01"}) {
            EXPECT_GE(ZRTClientSetREF(get_magaref_from_code(warehouse)), 0);
            for (const auto& article : scan(DBMG::by_code()))
                add(books, {{}, article.id, 1 + (warehouse[1] - '0')}, DBMG::code, article.bytes());
        }
        return books;
    }

private:
    // GoogleTest leaves TestBody pure virtual. The empty one lets the test below create this
    // fixture as a plain object, twice in one test.
    void TestBody() override { }

    std::int32_t receive_order()
    {
        const OfRow& field = Buying::fields.row;
        Sheet order(archive(DBAQ::code));
        order.card.start_new();
        EXPECT_EQ(type(order, Buying::fields.head.party, "F00004"), 0);
        for (const char* const article : {"TAZ", "MAC"}) {
            Row& row = order.fields().rows().add();
            EXPECT_EQ(enter(row, field.article, article), 0);
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(whole(1 + below(9)))), 0);
        }
        const std::int32_t number = try_to_save(order);
        EXPECT_GT(number, 0);
        EXPECT_GT(confirm_order<Buying>(number), -1);
        Movement load;
        load.head.set(DBMV::kind, DBMV::load).set(DBMV::date, march(15));
        // Saving gives the id of the order, but the load is typed with the order's own number, so
        // that is read from the record first. The load itself states a kind and a date and no
        // rows.
        return type_movement(load, record_by_id<DBAQ::Stored>(number)[DBAQ::number]);
    }

    // What a person writes into a cell, at the desk or in the sheet.
    struct Cell {
        int row = 0;  // 0: of the head
        Field field;
        std::string text;
        // Nonzero only in a cell from cell_of. put looks at it first and then sets the date,
        // whatever the field is.
        DayNumber day = 0;
    };
    static Cell cell_of(DayNumber day) { return {0, DBMV::date, date_text(day, 0), day}; }

    static void put(FormValues& into, const Cell& cell)
    {
        if (cell.day != 0)
            into.set(DBMV::date, cell.day);
        else if (cell.field.id == DBRM::quantity.id)
            into.set(DBRM::quantity, rules::RowQuantity(Dec::typed(cell.text)));
        else if (cell.field.id == DBRM::unit_value.id)
            into.set(DBRM::unit_value, euro(Dec::typed(cell.text)));
        else
            into.set_text(cell.field, cell.text);
    }
    void type_cell(Sheet& sheet, const Cell& cell)
    {
        story += ' ' + std::to_string(cell.row) + '/' + code_text(cell.field.id) + '=' + cell.text;
        if (cell.row == 0) {
            put(sheet.fields(), cell);
            // The value is set before the card is told of it, because field_changed gets the id
            // alone and has to find the new value in the fields.
            const std::int32_t answer = sheet.card.field_changed(cell.field.id);
            EXPECT_TRUE(answer == 0 || warns(answer)) << story;  // the order of its rows may be another's
            return;
        }
        Row& row = sheet.fields().rows()[cell.row];
        put(row, cell);
        EXPECT_EQ(row.typed(cell.field), 0) << story;
    }

    // A row that is corrected to another article states its quantity, too.
    std::vector<Cell> any_cells(Sheet& sheet)
    {
        // Rows count from 1. All values are drawn before a case is chosen, whether it uses them or
        // not. The unit is drawn for MAC alone and the party only where there is one, which both
        // firms find alike while their books agree.
        const int number = 1 + below(sheet.fields().rows().count());
        const Row& row = sheet.fields().rows()[number];
        const int kind = sheet.fields().type();
        const std::string party = sheet.text(DBMV::party);
        const auto quantity = Cell {number, DBRM::quantity, whole(1 + below(9)).text()};
        const auto value = Cell {number, DBRM::unit_value, amount().text()};
        const std::string unit = row[DBRM::article] == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        const std::string article = one_of({"MAC", "TAZ", "ZUC"});
        const DayNumber day = march(10 + below(8));
        const std::string causal = kind == DBMV::load ? one_of({"ACQ", "RETC"})
            : kind == DBMV::unload                    ? one_of({"RESF", "OMAG", "CONS"})
                                                      : one_of({"VIS", "LAV"});
        // A supplier is replaced by a supplier and a customer by a customer. A movement without a
        // party keeps none: other equals party then, and case 4 writes a value instead.
        const std::string other = party.empty() ? ""
            : party[0] == 'F'                   ? one_of({"F00004", "F00005"})
                                                : one_of({"C00001", "C00002", "C00003"});
        const std::string warehouse = one_of({"01", "02"});
        const bool states_value = below(2) == 0;
        switch (below(10)) {
        case 0:
            return {quantity};
        case 1:
            return {value};
        case 2:
            return {cell_of(day)};
        case 3:  // who types the same again brings its proposals back
            return causal == sheet.text(DBMV::causal) ? std::vector {quantity}
                                                      : std::vector<Cell> {{0, DBMV::causal, causal}};
        case 4:
            return other == party ? std::vector {value} : std::vector<Cell> {{0, DBMV::party, other}};
        case 5:
            return {{0, kind == DBMV::unload ? DBMV::from_warehouse : DBMV::to_warehouse, warehouse}};
        case 6:
            return {{number, DBRM::unit, unit}};
        case 7:
            return {{number, DBRM::unit, unit}, quantity, value};
        // 8 and 9 both come here, so two changes in ten are to another article. If the same
        // article was drawn, only the quantity is written. The unit is left unstated, and half the
        // time the value is, too.
        default:
            if (row[DBRM::article] == article)
                return {quantity};
            return states_value ? std::vector<Cell> {{number, DBRM::article, article}, quantity, value}
                                : std::vector<Cell> {{number, DBRM::article, article}, quantity};
        }
    }

    enum class RowThat { changes, goes, is_copied, is_added };

    void correct(std::int32_t number)
    {
        Sheet sheet(archive(DBMV::code));
        ASSERT_TRUE(edit(sheet, number));
        Rows& rows = sheet.fields().rows();
        const int count = rows.count();
        const int place = 1 + below(count);
        // Half the corrections change a row; removing, copying and adding have one chance in six
        // each.
        const RowThat what = one_of({RowThat::changes, RowThat::changes, RowThat::changes, RowThat::goes,
            RowThat::is_copied, RowThat::is_added});
        const std::vector<Cell> cells = what == RowThat::changes ? any_cells(sheet)
            : what == RowThat::goes                              ? std::vector<Cell>()
                                    : any_row(count + 1, what == RowThat::is_copied);
        // The only row of a movement stays. The return comes after the draws, so both firms skip
        // the same change and go on with the same numbers.
        if (what == RowThat::goes && count == 1)
            return;
        if (way == Way::desk) {
            if (what == RowThat::goes)
                rows.remove(rows[place]);
            // The cells name row count + 1, so it is made before they are typed. A copied row is
            // not copied here: any_row states all four of its cells, and typing them gives the
            // same row.
            if (what == RowThat::is_copied || what == RowThat::is_added)
                row_at(rows, count + 1);
            for (const Cell& cell : cells)
                type_cell(sheet, cell);
            EXPECT_GT(try_to_save(sheet), 0) << told << story;
            return;
        }
        sheet.card.leave();
        story += " row " + std::to_string(place) + " of " + std::to_string(count);
        in_sheet(DBMV::code, [&](Sheets& sheets) {
            const std::size_t head = sheets.find(number);
            // A row's line is its number below the head. With the head at 10 and three rows, row 2
            // is at 12 and the end at 14, where a new row 4 goes.
            const auto line = sheets.lines.begin() + static_cast<std::ptrdiff_t>(head) + place;
            const auto end = sheets.lines.begin() + static_cast<std::ptrdiff_t>(sheets.end_of(head));
            if (what == RowThat::goes)
                sheets.lines.erase(line);
            // The line is copied before it is inserted, since the insertion may move the lines
            // that the iterator points into. After it both iterators are spent, and write goes by
            // index.
            if (what == RowThat::is_copied)
                sheets.lines.insert(end, std::vector(*line));
            if (what == RowThat::is_added)
                sheets.lines.insert(end, std::vector<std::string> {line->front()});
            for (const Cell& cell : cells)
                write(sheets, head, cell);
        });
    }
    // One that is copied has all its cells written over; what a new one leaves out is proposed.
    std::vector<Cell> any_row(int number, bool states_all)
    {
        const std::string article = one_of({"MAC", "TAZ", "ZUC"});
        const std::string unit = article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        std::vector<Cell> cells {{number, DBRM::article, article}};
        if (states_all)
            cells.push_back({number, DBRM::unit, unit});
        cells.push_back({number, DBRM::quantity, whole(1 + below(9)).text()});
        if (states_all)
            cells.push_back({number, DBRM::unit_value, amount().text()});
        return cells;
    }
    void write(Sheets& sheets, std::size_t head, const Cell& cell)
    {
        story += ' ' + std::to_string(cell.row) + '/' + code_text(cell.field.id) + '=' + cell.text;
        sheets.cell(head + static_cast<std::size_t>(cell.row), cell.field) = cell.text;
    }

    // One that is wholly new, with the cells that a person types.
    void type_new()
    {
        Movement movement = any_movement();
        // copy counts on with the same counter, so each copy and each new movement has a day of
        // its own: the first is the 21st, the next the 22nd. The days of any_cells end at the
        // 17th.
        movement.head.set(DBMV::date, march(20 + ++copies));
        story += " new " + movement.head[DBMV::causal];
        if (way == Way::desk) {
            EXPECT_GT(type_movement(movement), 0) << told << story;
            return;
        }
        in_sheet(DBMV::code, [&](Sheets& sheets) {
            const std::size_t head = sheets.add(1, sheets.lines.size());
            sheets.cell(head, DBMV::date) = sheets.day(movement.head[DBMV::date]);
            sheets.cell(head, DBMV::causal) = movement.head[DBMV::causal];
            sheets.cell(head, DBMV::party) = movement.head[DBMV::party];
            for (const auto& row : movement.rows) {
                const std::size_t line = sheets.add(2, sheets.lines.size());
                sheets.cell(line, DBRM::article) = row[DBRM::article];
                sheets.cell(line, DBRM::unit) = row[DBRM::unit];
                sheets.cell(line, DBRM::quantity) = row[DBRM::quantity].typed().text();
                sheets.cell(line, DBRM::unit_value) = row[DBRM::unit_value].euro.text();
            }
        });
    }

    // For another day: the same lines twice are one card.
    void copy(std::int32_t number)
    {
        Sheet sheet(archive(DBMV::code));
        ASSERT_GE(sheet.card.show(number), 0);
        const Cell day = cell_of(march(20 + ++copies));
        std::vector<Cell> cells = any_cells(sheet);
        // A drawn date would be typed after the day of the copy and replace it, so it is dropped.
        // cells[0] exists because any_cells returns at least one cell in each case.
        if (cells[0].field.id == DBMV::date.id)
            cells.clear();
        cells.insert(cells.begin(), day);
        // The desk has no use for this, but it draws it all the same; otherwise the two firms
        // would go on with different numbers.
        const bool is_above = below(2) == 0;
        story += " copied";
        if (way == Way::desk) {
            sheet.card.start_copy();
            for (const Cell& cell : cells)
                type_cell(sheet, cell);
            EXPECT_GT(try_to_save(sheet), 0) << told << story;
            return;
        }
        in_sheet(DBMV::code, [&](Sheets& sheets) {
            const std::size_t head = sheets.copy(sheets.find(number), is_above);
            for (const Cell& cell : cells)
                write(sheets, head, cell);
        });
    }

    const Way way;
    std::vector<std::int32_t> movements;
    int copies = 0;
};

class EditedMovements : public testing::TestWithParam<unsigned> { };

TEST_P(EditedMovements, leave_the_same_books_as_the_desk)
{
    constexpr int changes = 12;
    Books typed, edited;
    std::string told;
    {
        // Each firm lives in a block of its own, so the first is gone before the second is set up.
        // Only its books and its story remain.
        Storekeeper firm(GetParam(), Storekeeper::Way::desk);
        told = firm.change_at_random(changes);
        typed = firm.books();
    }
    {
        Storekeeper firm(GetParam(), Storekeeper::Way::sheet);
        told += firm.change_at_random(changes);
        edited = firm.books();
    }
    expect_same(typed, edited, {});
    if (HasFailure())
        std::cout << told;
}

INSTANTIATE_TEST_SUITE_P(Seeds, EditedMovements, seeds(4));

}
}
