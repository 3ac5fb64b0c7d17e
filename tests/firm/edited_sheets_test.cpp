// Two firms make the same changes to documents, orders, movements and entries: one at its desk, the other in
// a spreadsheet. Both have the same books.
#include "seeds.h"
#include "typist.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBRV.h"
#include "tests/exchange/full_disk.h"

#include <fstream>
#include <regex>
#include <sstream>

namespace norvo {
namespace {

// What may differ, and why.
using Place = std::pair<Code, Code>;  // archive and field
const std::map<Place, std::string_view> may_differ {
    {{DBDF::code, DBDF::departure_date.id}, "a sheet shows it, and it stays as it stands there"},
    {{DBDF::code, DBDF::departure_time.id}, "the clock goes on"},
    {{DBMV::code, DBMV::accounting_date.id}, "a sheet shows it, too"},
    {{DBMV::code, DBMV::destination.id}, "the same"},
    {{DBMV::code, DBMV::payment.id}, "the same"},
    {{DBRI::code, DBRI::cost.id}, "what the goods had cost when the customer was typed"},
    {{DBRO::code, DBRO::cost.id}, "the same"},
    {{DBRY::code, DBRY::cost.id}, "the same"},
    {{DBDF::code, DBDF::credit_state.id}, "whether the customer was within his credit then"},
    {{DBOR::code, DBOR::credit_state.id}, "the same"},
};

struct Value {
    Place place;
    std::int32_t card = 0;
    int row = 0;
    auto operator<=>(const Value&) const = default;
};
using Books = std::map<Value, std::string>;

// An exported file as the spreadsheet shows it.
class Sheets {
public:
    Sheets(Code archive, const std::string& text)
        : archive(archive)
    {
        std::istringstream all(text);
        for (std::string line; std::getline(all, line, '\r');) {
            std::vector<std::string> cells;
            std::istringstream rest(line);
            for (std::string cell; std::getline(rest, cell, '\t');)
                cells.push_back(cell);
            (cells[0] == "TYPE" ? titles : lines).push_back(cells);
        }
    }
    std::string text() const
    {
        std::string all;
        for (const auto* part : {&titles, &lines})
            for (const auto& cells : *part) {
                for (const std::string& cell : cells)
                    all += (&cell == &cells.front() ? "" : "\t") + as_saved(cell);
                all += '\r';
            }
        return all;
    }

    // The line of a card's head. Its rows follow.
    std::size_t find(std::int32_t card) const
    {
        const auto is_head = [&](const auto& cells) {
            return std::stoi(cells[0]) % 2 == 1 && cells[1] == std::to_string(card);
        };
        return static_cast<std::size_t>(std::ranges::find_if(lines, is_head) - lines.begin());
    }
    std::size_t end_of(std::size_t head) const
    {
        std::size_t end = head + 1;
        while (end < lines.size() && std::stoi(lines[end][0]) % 2 == 0)
            ++end;
        return end;
    }
    // Above it, or below all others. Answers the line of the copy's head.
    std::size_t copy(std::size_t head, bool above)
    {
        const auto first = lines.begin() + static_cast<std::ptrdiff_t>(head);
        const std::vector copied(first, lines.begin() + static_cast<std::ptrdiff_t>(end_of(head)));
        const std::size_t place = above ? head : lines.size();
        lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(place), copied.begin(), copied.end());
        return place;
    }
    std::string& cell(std::size_t line, const Field& field)
    {
        const int variant = std::stoi(lines[line][0]);
        const auto& names = titles[static_cast<std::size_t>(variant) - 1];
        const auto name = std::ranges::find(names, name_of_column(archive, variant, field.id));
        EXPECT_NE(name, names.end()) << code_text(field.id);
        auto& cells = lines[line];
        const auto place = static_cast<std::size_t>(name - names.begin());
        if (cells.size() <= place)
            cells.resize(place + 1);
        return cells[place];
    }

    std::vector<std::vector<std::string>> titles, lines;

private:
    // All that looks like a number is one to it.
    static std::string as_saved(const std::string& cell)
    {
        static const std::regex zeros("0+(\\d+)"), decimals("(-?\\d+)(?:,0+|(,\\d*[1-9])0+)");
        std::smatch number;
        return std::regex_match(cell, number, zeros)   ? number[1].str()
            : std::regex_match(cell, number, decimals) ? number[1].str() + number[2].str()
                                                       : cell;
    }

    const Code archive;
};

class Firm final : public Typist {
public:
    enum class Way { desk, sheet };

    Firm(unsigned seed, Way way)
        : Typist(seed)
        , way(way)
    {
        desk.decides = [](std::string_view question) {  // a sheet shows the prices, and so they stay
            return question.find("ricalcolare prezzi") == question.npos;
        };
        change(DBMG::by_code("MAC"),
            [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6); });
        change(DBCF::by_code(town), [](auto& customer) { customer.set(DBCF::CFai, "N3.5"); });
        for (const auto& [archive, type] : {std::pair {DBDF::code, "FT"}, {DBDF::code, "DT"},
                 {DBDF::code, "NC"}, {DBOR::code, ""}, {DBAQ::code, ""}, {DBOF::code, ""}})
            cards.push_back({archive, type_trade(archive, type)});
        EXPECT_GT(confirm_order<Selling>(cards[3].number), -1);
        cards.push_back({DBDF::code, deliver(cards[3].number), true});
        for (int made = 0; made < 2; ++made) {
            cards.push_back({DBMV::code, type_movement(any_movement())});
            JournalEntry purchase = new_entry(DBPN::invoice, "FA", march(16 + made));
            purchase.party = made ? "F00004" : "F00005";
            purchase.head.set(DBPN::document, "A" + std::to_string(made)).set(DBPN::terms, "BB30");
            purchase.vat_rows = {{.account = "30.01.001", .taxable = amount(), .vat_code = "22"},
                {.account = "31.02.005", .taxable = amount(), .vat_code = "10"}};
            cards.push_back({DBPN::code, type_entry(purchase)});
        }
        story.clear();
    }

    std::string change_at_random(int times)
    {
        while (times-- > 0) {
            const Made& card = cards[static_cast<std::size_t>(below(static_cast<int>(cards.size())))];
            told += code_text(card.archive) + ' ' + std::to_string(card.number);
            card.archive == DBMV::code       ? change_movement(card.number)
                : card.archive == DBPN::code ? change_entry(card.number)
                                             : change_trade(card);
            told += std::exchange(story, {}) + '\n';
        }
        return told;
    }

    Books books()
    {
        Books books;
        add_cards<DBDF::Stored, DBRI::Stored>(books, DBDF::by_internal_number());
        add_cards<DBOR::Stored, DBRO::Stored>(books, DBOR::by_internal_number());
        add_cards<DBAQ::Stored, DBRA::Stored>(books, DBAQ::by_internal_number());
        add_cards<DBOF::Stored, DBRY::Stored>(books, DBOF::by_internal_number());
        add_cards<DBMV::Stored, DBRM::Stored>(books, DBMV::by_number());
        add_cards<DBPN::Stored, DBRN::Stored>(books, DBPN::by_number());
        add_cards<DBPA::Stored, DBRP::Stored>(books, DBPA::by_number());
        add_records(books, DBMG::by_code());
        add_records(books, DBCF::by_code());
        add_records(books, DBSK::by_code());
        add_records(books, TBRV::by_code());
        return books;
    }

private:
    struct Made {
        Code archive = 0;
        std::int32_t number = 0;
        bool delivers_order = false;  // whose articles and terms it keeps
    };

    void TestBody() override { }

    // ---- In a sheet

    enum class Comes { once, twice };  // the second time it changes nothing
    void in_sheet(Code cards, const std::function<void(Sheets&)>& edit, Comes comes = Comes::twice)
    {
        const FileSpec file = scratch / "foglio.txt";
        const archinfo* const into = &archive(cards);
        ASSERT_GT(do_export({.archive = into, .all = true}, file), 0);
        Sheets sheets(cards, contents_of(file));
        edit(sheets);
        std::ofstream(file, std::ios::binary) << sheets.text();
        EXPECT_GE(do_import({.archive = into}, file), 0);
        EXPECT_NE(desk.said.back().find("Errori: 0"), std::string::npos) << told << story << desk.said.back();
        if (comes == Comes::once)
            return;
        EXPECT_GE(do_import({.archive = into}, file), 0);
        EXPECT_NE(desk.said.back().find("importate: 0, Errori: 0"), std::string::npos)
            << "the same sheet again: " << told << story << desk.said.back();
    }
    void in_row(Code cards, std::int32_t card, int row, const Field& field, const std::string& text)
    {
        in_sheet(cards, [&](Sheets& sheets) {
            sheets.cell(sheets.find(card) + static_cast<std::size_t>(row), field) = text;
        });
    }

    // ---- Documents and orders

    static const TradeFields& fields_of(Code archive)
    {
        return archive == DBDF::code ? document_fields
            : archive == DBOR::code  ? Selling::fields
            : archive == DBOF::code  ? quote_fields
                                     : Buying::fields;
    }

    struct Line {
        std::string article, unit, discount, vat_code;
        Dec quantity, price;
    };
    Line any_line()
    {
        Line line {one_of({"MAC", "TAZ", "ZUC"}), "", one_of({"", "10", "5+3"}), one_of({"22", "10"}),
            whole(1 + below(9)), amount()};
        line.unit = line.article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        return line;
    }
    // What a changed line has as the former article gave it is the new one's.
    void change_line(const OfRow& field, Row& row, const Line& line, const Line& before)
    {
        EXPECT_EQ(enter(row, field.article, line.article), 0);
        if (line.unit != before.unit) {
            EXPECT_EQ(enter(row, field.unit, line.unit), 0);
        }
        EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        if (line.price != before.price) {
            EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        }
        if (line.discount != before.discount) {
            EXPECT_EQ(enter(row, field.discount, line.discount), 0);
        }
        if (line.vat_code != before.vat_code) {
            EXPECT_EQ(enter(row, field.vat_code, line.vat_code), 0);
        }
    }
    static Line line_in(const OfRow& field, const Row& row)
    {
        return {row[field.article], row[field.unit], row[field.discount], row[field.vat_code],
            row[field.quantity].typed(), row[field.price].euro};
    }
    void type_line(const OfRow& field, Row& row, const Line& line)
    {
        EXPECT_EQ(enter(row, field.article, line.article), 0);
        EXPECT_EQ(enter(row, field.unit, line.unit), 0);
        EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        EXPECT_EQ(enter(row, field.discount, line.discount), 0);
        EXPECT_EQ(enter(row, field.vat_code, line.vat_code), 0);
    }
    std::int32_t type_trade(Code cards, const std::string& type_code)
    {
        const TradeFields& fields = fields_of(cards);
        Sheet sheet(archive(cards));
        sheet.card.start_new();
        EXPECT_EQ(choose(sheet, fields.head.date, march(10)), 0);
        if (!type_code.empty()) {
            EXPECT_EQ(type(sheet, fields.head.type, type_code), 0);
        }
        EXPECT_EQ(type(sheet, fields.head.party, fields.buys ? "F00004" : "C00001"), 0);
        for (int rows = 2 + below(2); rows > 0; --rows)
            type_line(fields.row, sheet.fields().rows().add(), any_line());
        if (type_code == "FT") {
            sheet.fields().set(DBDF::down_payment, euro(whole(10)));
            EXPECT_EQ(sheet.card.field_changed(DBDF::down_payment.id), 0);
        }
        const std::int32_t number = try_to_save(sheet);
        EXPECT_GT(number, 0) << refusal_in_words(number);
        return number;
    }

    std::int32_t deliver(std::int32_t order)
    {
        Sheet sheet(archive(DBDF::code));
        sheet.card.start_new();
        EXPECT_EQ(choose(sheet, DBDF::date, march(11)), 0);
        EXPECT_EQ(choose(sheet, DBDF::FM01::BOND, record_by_id<DBOR::Stored>(order)[DBOR::number]), 0);
        EXPECT_EQ(type(sheet, DBDF::type, "DT"), 0);
        const std::int32_t number = try_to_save(sheet);
        EXPECT_GT(number, 0) << refusal_in_words(number);
        return number;
    }

    void change_trade(const Made& card)
    {
        const TradeFields& fields = fields_of(card.archive);
        const OfRow& field = fields.row;
        Sheet sheet(archive(card.archive));
        ASSERT_TRUE(edit(sheet, card.number));
        Rows& rows = sheet.fields().rows();
        const int place = 1 + below(rows.count());
        const Line other = any_line();
        const int what = below(14);
        const DayNumber day = march(12 + below(8));
        const std::string party
            = fields.buys ? one_of({"F00004", "F00005"}) : one_of({"C00001", "C00002", "C00003"});
        const std::string terms = one_of({"BB30", "RB3060", "BB"});
        if (card.delivers_order && what != 0 && what != 5 && what != 9 && what < 11)
            return;
        if (what == 11)
            return confirm(card);
        if (what == 12)  // the same lines twice are one card
            return party == sheet.text(fields.head.party) ? void() : copy(card, party);
        if (card.archive == DBDF::code && is_in_the_books(record_by_id<DBDF::Stored>(card.number)))
            return;
        if (way == Way::desk) {
            Row& row = rows[place];
            switch (what) {
            case 0:
                EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(other.quantity)), 0);
                break;
            case 1:
                EXPECT_EQ(enter(row, field.price, euro(other.price)), 0);
                break;
            case 2:
                EXPECT_EQ(enter(row, field.discount, other.discount), 0);
                break;
            case 3:
                EXPECT_EQ(enter(row, field.vat_code, other.vat_code), 0);
                break;
            case 4:
                if (row[field.article] != other.article)
                    change_line(field, row, other, line_in(field, row));
                break;
            case 5:
                if (rows.count() > 1)
                    rows.remove(row);
                break;
            case 6: {  // a copy of this one
                Row& copy = rows.add();
                copy.assign(rows.stored(row));
                copy.typed(field.description);
                change_line(field, copy, other, line_in(field, row));
                break;
            }
            case 7:
                EXPECT_EQ(type(sheet, fields.head.party, party), 0);
                break;
            case 8:
                if (sheet.text(fields.head.discount) != other.discount) {
                    EXPECT_EQ(type(sheet, fields.head.discount, other.discount), 0);
                }
                break;
            case 9:
                EXPECT_EQ(enter(row, field.description, "Su misura"), 0);
                break;
            case 10:
                EXPECT_EQ(choose(sheet, fields.head.date, day), 0);
                break;
            default:
                if (sheet.text(fields.head.payment) != terms) {
                    EXPECT_EQ(type(sheet, fields.head.payment, terms), 0);
                }
            }
            const std::int32_t saved = try_to_save(sheet);
            EXPECT_GT(saved, 0) << told << story << refusal_in_words(saved);
            return;
        }
        const bool has_article = rows[place][field.article] == other.article;
        const int count = rows.count();
        sheet.card.leave();
        story += " " + std::to_string(what) + " in row " + std::to_string(place);
        in_sheet(card.archive, [&](Sheets& sheets) {
            const std::size_t head = sheets.find(card.number);
            const std::size_t line = head + static_cast<std::size_t>(place);
            const auto write = [&](std::size_t to) {
                sheets.cell(to, field.article) = other.article;
                sheets.cell(to, field.unit) = other.unit;
                sheets.cell(to, field.quantity) = other.quantity.text();
                sheets.cell(to, field.price) = other.price.text();
                sheets.cell(to, field.discount) = other.discount;
                sheets.cell(to, field.vat_code) = other.vat_code;
                if (std::string& text = sheets.cell(to, field.description); text == "Su misura")
                    text = find_record(DBMG::by_code(other.article))[DBMG::description];
            };
            switch (what) {
            case 0:
                sheets.cell(line, field.quantity) = other.quantity.text();
                break;
            case 1:
                sheets.cell(line, field.price) = other.price.text();
                break;
            case 2:
                sheets.cell(line, field.discount) = other.discount;
                break;
            case 3:
                sheets.cell(line, field.vat_code) = other.vat_code;
                break;
            case 4:
                if (!has_article)
                    write(line);
                break;
            case 5:
                if (count > 1)
                    sheets.lines.erase(sheets.lines.begin() + static_cast<std::ptrdiff_t>(line));
                break;
            case 6: {  // a copy of this one, below the others
                const std::size_t end = sheets.end_of(head);
                const auto copied = sheets.lines[line];
                sheets.lines.insert(sheets.lines.begin() + static_cast<std::ptrdiff_t>(end), copied);
                write(end);
                break;
            }
            case 7:
                sheets.cell(head, fields.head.party) = party;
                break;
            case 8:
                sheets.cell(head, fields.head.discount) = other.discount;
                break;
            case 9:
                sheets.cell(line, field.description) = "Su misura";
                break;
            case 10:
                sheets.cell(head, fields.head.date) = date_text(day, 0);
                break;
            default:
                sheets.cell(head, fields.head.payment) = terms;
            }
        });
    }

    static bool is_in_the_books(DocumentHead head)
    {
        return head[DBDF::confirmed] && head[DBDF::type] != "DT";
    }

    void confirm(const Made& card)
    {
        const Result done = card.archive == DBDF::code
            ? confirm_document(card.number, {{}, [](const Document&) { return true; }})
            : card.archive == DBOR::code ? confirm_order<Selling>(card.number)
            : card.archive == DBAQ::code ? confirm_order<Buying>(card.number)
                                         : Result(0);
        story += " confirmed: " + std::to_string(done.code);
    }

    void copy(const Made& card, const std::string& party)
    {
        const OfHead& field = fields_of(card.archive).head;
        const bool is_above = below(2) == 0;
        story += " copied for " + party;
        if (way == Way::desk) {
            Sheet sheet(archive(card.archive));
            EXPECT_GE(sheet.card.show(card.number), 0);
            const auto day = static_cast<int>(sheet.number(field.date));
            sheet.card.start_copy();
            EXPECT_EQ(choose(sheet, field.date, day), 0);
            EXPECT_EQ(type(sheet, field.party, party), 0);
            EXPECT_GT(try_to_save(sheet), 0);
        } else {
            in_sheet(card.archive, [&](Sheets& sheets) {
                sheets.cell(sheets.copy(sheets.find(card.number), is_above), field.party) = party;
            });
        }
    }

    // ---- Movements

    void change_movement(std::int32_t number)
    {
        Sheet sheet(archive(DBMV::code));
        ASSERT_TRUE(edit(sheet, number));
        Row& row = sheet.fields().rows()[1 + below(sheet.fields().rows().count())];
        const int place = row.number();
        const Dec quantity = whole(1 + below(9));
        const Dec value = amount();
        const int what = below(6);
        const DayNumber day = march(10 + below(5));
        const std::string party = one_of({"F00004", "F00005"});
        if (what == 5 && sheet.text(DBMV::party)[0] != 'F')
            return;
        if (what == 4)
            return copy_movement(number, day);
        if (way == Way::desk) {
            if (what == 0) {
                EXPECT_EQ(enter(row, DBRM::quantity, rules::RowQuantity(quantity)), 0);
            } else if (what == 1) {
                EXPECT_EQ(enter(row, DBRM::unit_value, euro(value)), 0);
            } else if (what == 2) {
                EXPECT_EQ(choose(sheet, DBMV::date, day), 0);
            } else if (what == 5) {
                EXPECT_EQ(type(sheet, DBMV::party, party), 0);
            } else {
                EXPECT_EQ(enter(row, DBRM::article, "ZUC"), 0);
                EXPECT_EQ(enter(row, DBRM::unit, "CF"), 0);
                EXPECT_EQ(enter(row, DBRM::quantity, rules::RowQuantity(quantity)), 0);
                EXPECT_EQ(enter(row, DBRM::unit_value, euro(value)), 0);
            }
            EXPECT_GT(try_to_save(sheet), 0);
            return;
        }
        sheet.card.leave();
        story += " " + std::to_string(what) + " in row " + std::to_string(place);
        in_sheet(DBMV::code, [&](Sheets& sheets) {
            const std::size_t head = sheets.find(number);
            const std::size_t line = head + static_cast<std::size_t>(place);
            if (what == 2)
                sheets.cell(head, DBMV::date) = date_text(day, 0);
            if (what == 5)
                sheets.cell(head, DBMV::party) = party;
            if (what == 3) {
                sheets.cell(line, DBRM::article) = "ZUC";
                sheets.cell(line, DBRM::unit) = "CF";
            }
            if (what == 0 || what == 3)
                sheets.cell(line, DBRM::quantity) = quantity.text();
            if (what == 1 || what == 3)
                sheets.cell(line, DBRM::unit_value) = value.text();
        });
    }

    // Where the day is another: the same lines twice are one card.
    void copy_movement(std::int32_t number, DayNumber day)
    {
        if (record_by_id<DBMV::Stored>(number)[DBMV::date] == day)
            return;
        const bool is_above = below(2) == 0;
        story += " copied";
        if (way == Way::desk) {
            Sheet sheet(archive(DBMV::code));
            EXPECT_GE(sheet.card.show(number), 0);
            sheet.card.start_copy();
            EXPECT_EQ(choose(sheet, DBMV::date, day), 0);
            EXPECT_GT(try_to_save(sheet), 0);
            return;
        }
        in_sheet(DBMV::code, [&](Sheets& sheets) {
            sheets.cell(sheets.copy(sheets.find(number), is_above), DBMV::date) = date_text(day, 0);
        });
    }

    // ---- Entries

    void copy_entry(std::int32_t number)
    {
        const std::string document = "B" + std::to_string(++copied_entries);
        const DayNumber day = march(20);
        const bool is_above = below(2) == 0;
        story += " copied";
        if (way == Way::desk) {
            Sheet sheet(archive(DBPN::code));
            EXPECT_GE(sheet.card.show(number), 0);
            sheet.card.start_copy();
            EXPECT_EQ(choose(sheet, DBPN::date, day), 0);
            EXPECT_EQ(type(sheet, DBPN::document, document), 0);
            EXPECT_EQ(choose(sheet, DBPN::document_date, day), 0);
            EXPECT_GT(try_to_save(sheet), 0);
            return;
        }
        in_sheet(DBPN::code, [&](Sheets& sheets) {
            const std::size_t copy = sheets.copy(sheets.find(number), is_above);
            sheets.cell(copy, DBPN::date) = date_text(day, 0);
            sheets.cell(copy, DBPN::document) = document;
            sheets.cell(copy, DBPN::document_date) = date_text(day, 0);
        });
    }

    void change_entry(std::int32_t number)
    {
        Sheet sheet(archive(DBPN::code));
        ASSERT_TRUE(edit(sheet, number));
        Rows& rows = sheet.fields().rows();
        const int place = 1 + below(rows.count());
        const Dec taxable = amount();
        const std::string code = one_of({"22", "10", "4"});
        const int what = below(8);
        const int count = rows.count();
        const DayNumber day = march(16 + below(5));
        const std::string party = one_of({"F00004", "F00005"});
        if (what == 5)
            return copy_entry(number);
        if (way == Way::desk) {
            Row& row = rows[place];
            if (what == 0) {
                EXPECT_EQ(enter(row, DBRN::taxable, taxable), 0);
            } else if (what == 1) {
                EXPECT_EQ(enter(row, DBRN::vat_code, code), 0);
            } else if (what == 2 && count > 1) {
                rows.remove(row);
            } else if (what == 3 && count < 4) {
                Row& added = rows.add();
                EXPECT_EQ(enter(added, journal::line_account, rows[place][journal::line_account]), 0);
                EXPECT_EQ(enter(added, DBRN::taxable, taxable), 0);
                EXPECT_EQ(enter(added, DBRN::vat_code, code), 0);
                EXPECT_EQ(enter(added, DBRN::description, rows[place][DBRN::description]), 0);
            } else if (what == 6) {
                const auto document_day = static_cast<int>(sheet.number(DBPN::document_date));
                EXPECT_EQ(choose(sheet, DBPN::date, day), 0);
                EXPECT_EQ(choose(sheet, DBPN::document_date, document_day), 0);
            } else if (what == 7) {
                const std::string terms = sheet.text(DBPN::terms);
                EXPECT_EQ(type(sheet, journal::MOCF, party), 0);
                EXPECT_EQ(type(sheet, DBPN::terms, terms), 0);
            } else if (what == 4) {
                EXPECT_EQ(type(sheet, DBPN::terms, one_of({"BB30", "RB3060"})), 0);
            }
            EXPECT_GT(try_to_save(sheet), 0);
            return;
        }
        const std::string terms = what == 4 ? one_of({"BB30", "RB3060"}) : "";
        sheet.card.leave();
        story += " " + std::to_string(what) + " in line " + std::to_string(place);
        in_sheet(
            DBPN::code,
            [&](Sheets& sheets) {
                const std::size_t head = sheets.find(number);
                const std::size_t line
                    = head + 1 + static_cast<std::size_t>(place);  // the first is the party's
                if (what == 6)
                    sheets.cell(head, DBPN::date) = date_text(day, 0);
                if (what == 7)
                    sheets.cell(head + 1, DBRN::credit_account) = party;
                if (what == 0)
                    sheets.cell(line, DBRN::taxable) = taxable.text();
                if (what == 1)
                    sheets.cell(line, DBRN::vat_code) = code;
                if (what == 2 && count > 1)
                    sheets.lines.erase(sheets.lines.begin() + static_cast<std::ptrdiff_t>(line));
                if (what == 3 && count < 4) {
                    const std::size_t below_others = head + 2 + static_cast<std::size_t>(count);
                    const auto copied = sheets.lines[line];
                    sheets.lines.insert(
                        sheets.lines.begin() + static_cast<std::ptrdiff_t>(below_others), copied);
                    sheets.cell(below_others, DBRN::taxable) = taxable.text();
                    sheets.cell(below_others, DBRN::vat_code) = code;
                }
                if (what == 4)
                    sheets.cell(head, DBPN::terms) = terms;
            },
            what == 4 ? Comes::once : Comes::twice);  // its instalments may have been typed there
    }

    // ---- The books

    static constexpr std::size_t pair_half = 8;
    // Equal values have equal texts; of a pair the half that the books are in.
    static std::string as_text(const Field& field, std::span<const std::byte> value)
    {
        if (field.type == item_type::text)
            return stored::text(value);
        const bool is_pair = value.size() == 2 * pair_half;
        if (is_pair || field.type == item_type::fixed)
            return Dec(is_pair ? value.subspan(pair_half) : value).at(6).text();
        std::string text;
        for (const std::byte byte : value)
            text += std::to_string(std::to_integer<int>(byte)) + ' ';
        return text;
    }
    static void add(Books& books, Value value, Code archive, std::span<const std::byte> record)
    {
        const std::size_t own = value.row == 0 ? database::card_header::rows.offset + 4 : 6;
        for (const Field& field : database::find_archive(archive)->fields) {
            value.place = {archive, field.id};
            if (std::string text = as_text(field, field.in(record));
                field.offset >= own && text != "0,000000")
                books[value] = std::move(text);
        }
    }
    template <class Of> static void add_records(Books& books, const KeyValue<Of>& key)
    {
        for (const auto& record : scan(key))
            add(books, {{}, record.id}, Of::code, record.bytes());
    }
    template <class Head, class Row> static void add_cards(Books& books, const KeyValue<Head>& key)
    {
        for (const auto& head : scan(key)) {
            WholeCard<Head, Row> card;
            EXPECT_GE(read_card(head.id, card), 0);
            if constexpr (Head::code == DBDF::code) {
                if (!card.head[DBDF::confirmed])
                    card.head.set(DBDF::number, 0);  // only proposed
            }
            add(books, {{}, head.id}, Head::code, card.head.bytes());
            for (int place = 1; const auto& row : card.rows)
                add(books, {{}, head.id, place++}, Row::code, row.bytes());
        }
    }

    const Way way;
    std::vector<Made> cards;
    int copied_entries = 0;
    std::string told;
};

class EditedSheets : public testing::TestWithParam<unsigned> { };

TEST_P(EditedSheets, leave_the_same_books_as_the_desk)
{
    constexpr int changes = 12;
    Books typed, edited;
    std::string told;
    {
        Firm firm(GetParam(), Firm::Way::desk);
        told = firm.change_at_random(changes);
        typed = firm.books();
    }
    {
        Firm firm(GetParam(), Firm::Way::sheet);
        told += firm.change_at_random(changes);
        edited = firm.books();
    }
    int shown = 0;
    for (const auto& [value, text] : typed)
        edited[value];  // blank there
    for (const auto& [value, text] : edited)
        if (!may_differ.contains(value.place) && text != typed[value] && ++shown < 20)
            ADD_FAILURE() << code_text(value.place.first) << ' ' << value.card << '/' << value.row << ' '
                          << code_text(value.place.second) << " is " << text << " and not " << typed[value];
    if (HasFailure())
        std::cout << told;
}

INSTANTIATE_TEST_SUITE_P(Seeds, EditedSheets, seeds(4));

}
}
