// Two firms make the same changes to documents, orders and movements: one at its desk, the other in a
// spreadsheet. Both have the same books.
#include "sheet_typist.h"

#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/quotes/quote.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBRV.h"
#include "records/TBVA.h"

namespace norvo {
namespace {

// What may differ, and why.
const Differences may_differ {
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

// Lays down one firm's documents, orders, quotes and movements and changes them at random, either
// through the cards at the desk or through the lines of a spreadsheet. With the same seed both
// ways must lead to the same books, apart from the fields in may_differ. change_at_random picks a
// card and sends it to change_movement or change_trade, which draw the change first, drop those
// that the card does not allow, and only then branch on way. Each case has its counterpart in the
// other branch, so a change to one needs the same change in the other.
class Firm final : public SheetTypist {
public:
    enum class Way { desk, sheet };

    Firm(unsigned seed, Way way)
        : SheetTypist(seed)
        , way(way)
    {
        // Every question is answered with yes unless it contains these words: find gives npos
        // where they are absent, and the comparison is then true.
        desk.decides = [](std::string_view question) {  // a sheet shows the prices, and so they stay
            return question.find("ricalcolare prezzi") == question.npos;
        };
        change(DBMG::by_code("MAC"),
            [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6); });
        // The customers and the currency are changed before any card is typed, so that all the
        // cards below are made under these terms. RB3060 and US are also among the codes that
        // change_trade draws.
        change(DBCF::by_code(town), [](auto& customer) { customer.set(DBCF::CFai, "N3.5"); });
        change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFpg, "RB3060"); });
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, Dec(105, 2)); });
        // The order of this list counts: the customer's order has index 3, and the lines below
        // confirm and deliver cards[3].
        for (const auto& [archive, type] : {std::pair {DBDF::code, "FT"}, {DBDF::code, "DT"},
                 {DBDF::code, "NC"}, {DBOR::code, ""}, {DBAQ::code, ""}, {DBOF::code, ""}})
            cards.push_back({archive, type_trade(archive, type)});
        EXPECT_GT(confirm_order<Selling>(cards[3].number), -1);
        // The order is confirmed first and then delivered. The flag marks this document, so that
        // change_trade leaves its articles and terms alone.
        cards.push_back({DBDF::code, deliver(cards[3].number), true});
        // These two make nine cards in all: six typed ones, the delivery and the movements.
        for (int made = 0; made < 2; ++made)
            cards.push_back({DBMV::code, type_movement(any_movement())});
        story.clear();
    }

    std::string change_at_random(int times)
    {
        while (times-- > 0) {
            // The reference stays good during the change, because nothing is added to cards after
            // the constructor. New cards and copies are therefore not picked later on.
            const Made& card = cards[static_cast<std::size_t>(below(static_cast<int>(cards.size())))];
            told += code_text(card.archive) + ' ' + std::to_string(card.number);
            card.archive == DBMV::code ? change_movement(card.number) : change_trade(card);
            told += std::exchange(story, {}) + '\n';
        }
        return told;
    }

    // Besides the cards that are changed, this takes in the delivery and purchase archives and the
    // records of articles, customers and others, so that a difference which saving a card leaves
    // elsewhere is noticed as well.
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

    // ---- Documents and orders

    static const TradeFields& fields_of(Code archive)
    {
        // Buying answers for whatever is none of the first three. A movement must not come here,
        // and change_at_random sends those elsewhere.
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
        // The braces fix the order of the draws from left to right: article, discount, VAT code,
        // quantity, price. The unit is empty at first because it depends on the article that was
        // drawn.
        Line line {one_of({"MAC", "TAZ", "ZUC"}), "", one_of({"", "10", "5+3"}), one_of({"22", "10"}),
            whole(1 + below(9)), amount()};
        line.unit = line.article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        return line;
    }
    // What a changed line has as the former article gave it is the new one's.
    void change_line(const OfRow& field, Row& row, const Line& line, const Line& before)
    {
        // The article goes in first, since it brings its own proposals, and the rest is typed over
        // them. A field that is equal in line and before is not typed: with a discount of 10 in
        // both, the new article's discount stands. The quantity is always typed.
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
    // Returns the values themselves and not references, so that what the row had is kept while
    // change_line writes to the same row.
    static Line line_in(const OfRow& field, const Row& row)
    {
        return {row[field.article], row[field.unit], row[field.discount], row[field.vat_code],
            row[field.quantity].typed(), row[field.price].euro};
    }
    void type_line(const OfRow& field, Row& row, const Line& line)
    {
        // Unlike change_line, this types every field, whatever the article proposed. The article
        // still has to be first, or its proposals would replace what was typed before it.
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
        // Two or three rows. With at least two, correct_other_row finds another row to correct,
        // and a row can be removed without emptying the card.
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
        // Only the row that comes from the order's first row is cut down to 1. If 5 were ordered,
        // 4 remain to be delivered; if 1 was ordered, that row is delivered in full. The other
        // rows keep the quantity they came with.
        for (Row& row : sheet.fields().rows())
            if (row[DBRI::order_row] == 1) {
                EXPECT_EQ(enter(row, DBRI::quantity, rules::RowQuantity(whole(1))), 0);
            }
        const std::int32_t number = try_to_save(sheet);
        EXPECT_GT(number, 0) << refusal_in_words(number);
        return number;
    }

    // The card was confirmed, or is delivered in part.
    static bool is_locked(Sheet& sheet, const TradeFields& fields, int what, int place)
    {
        const forms::RowSource& rows = sheet.fields().rows();
        // what is the number of the change in change_trade. Another article or a removal asks for
        // the lock of the article, 8 and 10 for that of their field in the head, and 0 to 3, 6 and
        // 14 for that of the quantity. The others count as unlocked.
        switch (what) {
        case 4:
        case 5:
            return rows.lock_of(place, fields.row.article.id) != 0;
        case 8:
            return sheet.card.lock_of(fields.head.discount.id) != 0;
        case 10:
            return sheet.card.lock_of(fields.head.date.id) != 0;
        default:
            return (what < 7 || what == 14) && rows.lock_of(place, fields.row.quantity.id) != 0;
        }
    }

    void change_trade(const Made& card)
    {
        const TradeFields& fields = fields_of(card.archive);
        const OfRow& field = fields.row;
        Sheet sheet(archive(card.archive));
        ASSERT_TRUE(edit(sheet, card.number));
        Rows& rows = sheet.fields().rows();
        // Everything that a change may need is drawn here, before it is known which one it is. The
        // returns below depend on the draws and on the books, and so both firms take the same
        // ones.
        const int place = 1 + below(rows.count());
        const Line other = any_line();
        // 0 to 6 and 9 concern a row, 17 adds one, and 7, 8, 10, 13, 15 and 16 concern the head.
        // 11 confirms, 12 and 14 copy the card, and 18 to 20 type a new one.
        const int what = below(21);
        const DayNumber day = march(12 + below(8));
        const std::string party
            = fields.buys ? one_of({"F00004", "F00005"}) : one_of({"C00001", "C00002", "C00003"});
        const std::string terms = one_of({"BB30", "RB3060", "BB"});
        const std::string currency = one_of({"US", ""});
        // What is left for the delivery of an order is 0, 5, 9 and 11 to 13: quantity, removal,
        // description, confirmation, copy and terms of payment.
        if (card.delivers_order && what != 0 && what != 5 && what != 9 && (what < 11 || what > 13))
            return;
        if (is_locked(sheet, fields, what, place))
            return;
        // Confirming is done in the same way by both firms, so it comes before the branch on way.
        if (what == 11)
            return confirm(card);
        if (what > 17)
            return type_new_card(card, party, other, day);
        if (what == 12)  // the same lines twice are one card
            return party == sheet.text(fields.head.party) ? void() : copy(card, party);
        if (what == 14)
            return copy_and_change(card, party, place, other.quantity);
        // Such a document is no longer corrected. The check stands below the copies because one
        // that is in the books can still be copied.
        if (card.archive == DBDF::code && is_in_the_books(record_by_id<DBDF::Stored>(card.number)))
            return;
        // One change in three meets a correction of another row of the same card. The quantity for
        // it is drawn even when there is none, so the number of draws stays the same.
        const bool is_corrected = below(3) == 0;
        const Dec corrected = whole(1 + below(9));
        if (way == Way::desk) {
            // The card is left and opened again, so that the desk's own change starts from the
            // corrected row. In the sheet the same correction is made while the lines are already
            // there.
            if (is_corrected) {
                sheet.card.leave();
                correct_other_row(card, place, corrected);
                ASSERT_TRUE(edit(sheet, card.number));
            }
            Row& row = rows[place];
            switch (what) {
            case 0:
                EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(other.quantity)), 0);
                break;
            case 1:
                EXPECT_EQ(enter(row, field.price, euro(other.price)), 0);
                break;
            case 2:
                // Typed only if it is another one. In a sheet the same text leaves the cell as it
                // was, so the desk must leave the field alone, too.
                if (row[field.discount] != other.discount) {
                    EXPECT_EQ(enter(row, field.discount, other.discount), 0);
                }
                break;
            case 3:
                if (row[field.vat_code] != other.vat_code) {
                    EXPECT_EQ(enter(row, field.vat_code, other.vat_code), 0);
                }
                break;
            case 4:
                // change_line gets the row's values as they were: line_in is evaluated before the
                // call, and so before the new article is entered.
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
                // The copy starts with all that the row had, and before is read from that row.
                // Only what differs from the original is typed, as only those cells differ in a
                // copied line.
                change_line(field, copy, other, line_in(field, row));
                break;
            }
            case 17: {
                Row& added = rows.add();
                EXPECT_EQ(enter(added, field.article, other.article), 0);
                EXPECT_EQ(enter(added, field.quantity, rules::RowQuantity(other.quantity)), 0);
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
            case 15:
                if (sheet.text(fields.head.currency) != currency) {
                    EXPECT_EQ(type(sheet, fields.head.currency, currency), 0);
                }
                break;
            case 16:
                if (!fields.payments.empty()) {
                    EXPECT_EQ(sheet.enter(fields.payments[0], euro(other.quantity)), 0);
                }
                break;
            // Only 13 arrives here, since 11, 12, 14 and everything above 17 have returned
            // already.
            default:
                if (sheet.text(fields.head.payment) != terms) {
                    EXPECT_EQ(type(sheet, fields.head.payment, terms), 0);
                }
            }
            const std::int32_t saved = try_to_save(sheet);
            EXPECT_GT(saved, 0) << told << story << refusal_in_words(saved);
            return;
        }
        // Both are read while the card is still open. The cases for another article and for a
        // removal need them to skip what the desk skips.
        const bool has_article = rows[place][field.article] == other.article;
        const int count = rows.count();
        sheet.card.leave();
        story += " " + std::to_string(what) + " in row " + std::to_string(place);
        in_sheet(card.archive, [&](Sheets& sheets) {
            // This runs when the lines have been filled, so the cell of the other row still shows
            // its former quantity. The change below must not bring that quantity back.
            if (is_corrected)
                correct_other_row(card, place, corrected);
            const std::size_t head = sheets.find(card.number);
            const std::size_t line = head + static_cast<std::size_t>(place);
            const auto write = [&](std::size_t to) {
                // exchange writes the new article and gives back the old one, so a single step
                // tells whether the article has changed.
                const bool is_another
                    = std::exchange(sheets.cell(to, field.article), other.article) != other.article;
                sheets.cell(to, field.unit) = other.unit;
                sheets.cell(to, field.quantity) = other.quantity.text();
                sheets.cell(to, field.price) = other.price.text();
                sheets.cell(to, field.discount) = other.discount;
                sheets.cell(to, field.vat_code) = other.vat_code;
                // Case 9 may have given this row a text of its own. A new article brings its
                // description at the desk, so the cell gets that one: a row of TAZ with this text
                // that becomes MAC takes the description of MAC.
                if (std::string& text = sheets.cell(to, field.description); is_another && text == "Su misura")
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
                // A copy by value, because the insertion may move the lines. The end is also taken
                // before it and is then the index of the new line.
                const auto copied = sheets.lines[line];
                sheets.lines.insert(sheets.lines.begin() + static_cast<std::ptrdiff_t>(end), copied);
                write(end);
                break;
            }
            case 17:
                write_new_line(sheets, sheets.add(2, sheets.end_of(head)), field, other);
                break;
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
                sheets.cell(head, fields.head.date) = sheets.day(day);
                break;
            case 15:
                sheets.cell(head, fields.head.currency) = currency;
                break;
            case 16:
                if (!fields.payments.empty())
                    sheets.cell(head, fields.payments[0]) = other.quantity.text();
                break;
            default:
                sheets.cell(head, fields.head.payment) = terms;
            }
        });
    }

    // What its cells leave out is proposed, as at the desk.
    static void write_new_line(Sheets& sheets, std::size_t at, const OfRow& field, const Line& line)
    {
        sheets.cell(at, field.article) = line.article;
        sheets.cell(at, field.quantity) = line.quantity.text();
    }
    void type_new_card(const Made& like, const std::string& party, const Line& line, DayNumber day)
    {
        const OfHead& head = fields_of(like.archive).head;
        const OfRow& field = fields_of(like.archive).row;
        const std::string type_code
            = like.archive == DBDF::code ? one_of<const char*>({"FT", "DT", "NC"}) : "";
        // Drawn before the branch, as the type is, so that both firms make the same card.
        const bool has_price = below(2) == 0;
        story += " new " + type_code + " for " + party + " of " + line.article;
        if (way == Way::sheet)
            return in_sheet(like.archive, [&](Sheets& sheets) {
                const std::size_t at = sheets.add(1, sheets.lines.size());
                // Only documents have a type here; for orders and quotes the code is empty and the
                // cell is not touched.
                if (!type_code.empty())
                    sheets.cell(at, head.type) = type_code;
                sheets.cell(at, head.date) = sheets.day(day);
                sheets.cell(at, head.party) = party;
                const std::size_t row = sheets.add(2, at + 1);
                write_new_line(sheets, row, field, line);
                if (has_price)
                    sheets.cell(row, field.price) = line.price.text();
            });
        Sheet sheet(archive(like.archive));
        sheet.card.start_new();
        EXPECT_EQ(choose(sheet, head.date, day), 0);
        // A new card may already show the type that was drawn. It is then not typed again.
        if (!type_code.empty() && type_code != sheet.text(head.type)) {
            EXPECT_EQ(type(sheet, head.type, type_code), 0);
        }
        EXPECT_EQ(type(sheet, head.party, party), 0);
        Row& row = sheet.fields().rows().add();
        EXPECT_EQ(enter(row, field.article, line.article), 0);
        EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        if (has_price) {
            EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        }
        // A price without a discount in the sheet means that there is none, so a discount proposed
        // at the desk is emptied. Where no price is written, the proposal stays.
        if (has_price && !std::string(row[field.discount]).empty()) {  // a sheet has none beside it
            EXPECT_EQ(enter(row, field.discount, ""), 0);
        }
        EXPECT_GT(try_to_save(sheet), 0);
    }

    // At the desk, while somebody has the card in his sheet.
    void correct_other_row(const Made& card, int place, const Dec& quantity)
    {
        const TradeFields& fields = fields_of(card.archive);
        // Always a row other than the one that is being changed: 2 for place 1, and 1 for all the
        // others.
        const int other = place == 1 ? 2 : 1;
        Sheet sheet(archive(card.archive));
        ASSERT_TRUE(edit(sheet, card.number));
        Rows& rows = sheet.fields().rows();
        // No correction where the card has a single row, where the quantity is locked (0 asks
        // is_locked for just that) or where an order is delivered. The same conditions hold in
        // both ways, so both firms skip it together.
        if (other > rows.count() || is_locked(sheet, fields, 0, other) || card.delivers_order)
            return;
        story += " (row " + std::to_string(other) + " corrected to " + quantity.text() + ')';
        EXPECT_EQ(enter(rows[other], fields.row.quantity, rules::RowQuantity(quantity)), 0);
        EXPECT_GT(try_to_save(sheet), 0);
    }

    static bool is_in_the_books(DocumentHead head)
    {
        // A confirmed DT does not count, so it goes on being changed where is_locked allows it.
        return head[DBDF::confirmed] && head[DBDF::type] != "DT";
    }

    void confirm(const Made& card)
    {
        // A quote is not confirmed and gives 0. The result is only told and not expected, because
        // the card may have been confirmed by an earlier change.
        const Result done = card.archive == DBDF::code
            ? confirm_document(card.number, {{}, [](const Document&) { return true; }})
            : card.archive == DBOR::code ? confirm_order<Selling>(card.number)
            : card.archive == DBAQ::code ? confirm_order<Buying>(card.number)
                                         : Result(0);
        story += " confirmed: " + std::to_string(done.code);
    }

    void copy_at_desk(const Made& card, const std::string& party)
    {
        const OfHead& field = fields_of(card.archive).head;
        Sheet sheet(archive(card.archive));
        EXPECT_GE(sheet.card.show(card.number), 0);
        // The day is read from the original before the copy begins and is then chosen again. A
        // copied line in a sheet keeps its date, and the copy at the desk has to have the same
        // one.
        const auto day = static_cast<int>(sheet.number(field.date));
        sheet.card.start_copy();
        EXPECT_EQ(choose(sheet, field.date, day), 0);
        if (sheet.text(field.party) != party) {
            EXPECT_EQ(type(sheet, field.party, party), 0);
        }
        EXPECT_GT(try_to_save(sheet), 0);
    }
    void copy(const Made& card, const std::string& party)
    {
        const bool is_above = below(2) == 0;
        story += " copied for " + party;
        if (way == Way::desk)
            return copy_at_desk(card, party);
        in_sheet(card.archive, [&](Sheets& sheets) {
            sheets.cell(sheets.copy(sheets.find(card.number), is_above), fields_of(card.archive).head.party)
                = party;
        });
    }
    // The same sheet has other quantities for the original; whoever writes so empties the copy's number.
    void copy_and_change(const Made& card, const std::string& party, int place, const Dec& quantity)
    {
        const TradeFields& fields = fields_of(card.archive);
        const bool is_in_books
            = card.archive == DBDF::code && is_in_the_books(record_by_id<DBDF::Stored>(card.number));
        story += " copied for " + party + ", then changed in row " + std::to_string(place);
        if (way == Way::desk) {
            // The copy is made first and so has the former quantity. Only then is the original
            // changed, unless it is in the books or cannot be edited.
            copy_at_desk(card, party);
            Sheet sheet(archive(card.archive));
            if (is_in_books || !edit(sheet, card.number))
                return;
            EXPECT_EQ(
                enter(sheet.fields().rows()[place], fields.row.quantity, rules::RowQuantity(quantity)), 0);
            EXPECT_GT(try_to_save(sheet), 0);
            return;
        }
        in_sheet(card.archive, [&](Sheets& sheets) {
            const std::size_t original = sheets.find(card.number);
            // The copy goes below the original, whose index therefore stays right for the quantity
            // that is written afterwards. With a copy above it, that cell would lie in another
            // row.
            const std::size_t copy = sheets.copy(original, false);
            sheets.lines[copy][1].clear();
            sheets.cell(copy, fields.head.party) = party;
            if (!is_in_books)
                sheets.cell(original + static_cast<std::size_t>(place), fields.row.quantity)
                    = quantity.text();
        });
    }

    // ---- Movements

    void change_movement(std::int32_t number)
    {
        Sheet sheet(archive(DBMV::code));
        ASSERT_TRUE(edit(sheet, number));
        Row& row = sheet.fields().rows()[1 + below(sheet.fields().rows().count())];
        // The number is kept because the sheet's branch leaves the card and then finds the row by
        // its place below the head.
        const int place = row.number();
        const Dec quantity = whole(1 + below(9));
        const Dec value = amount();
        // 0 changes the quantity, 1 the value, 2 the date, 3 the article with all that belongs to
        // it, 4 copies and 5 changes the supplier. The last is skipped for a movement whose party
        // is not a supplier.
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
                // The article comes first, and the unit, quantity and value are typed over what it
                // proposes. The sheet writes the same four cells: two under 3 alone, and two
                // shared with 0 and 1.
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
                sheets.cell(head, DBMV::date) = sheets.day(day);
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
        // Drawn for the desk as well, which does not use it. The return above comes before this
        // draw, but it depends on a stored date that both firms share.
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
            sheets.cell(sheets.copy(sheets.find(number), is_above), DBMV::date) = sheets.day(day);
        });
    }

    const Way way;
    // Filled by the constructor alone: six typed cards, the delivery and two movements, in this
    // order.
    std::vector<Made> cards;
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
    // Fields that are not listed in may_differ have to agree. The list holds what a sheet shows
    // and therefore fixes, and what depends on the moment of typing.
    expect_same(typed, edited, may_differ);
    // The stories of both firms, the desk's first, are printed only after a failure. They tell
    // which change to which card came before it.
    if (HasFailure())
        std::cout << told;
}

INSTANTIATE_TEST_SUITE_P(Seeds, EditedSheets, seeds(4));

}
}
