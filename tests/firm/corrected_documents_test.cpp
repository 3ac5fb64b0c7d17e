// Corrected is as good as typed afresh: documents and orders are made, corrected at random and copied; then
// their final state is typed into a fresh firm, and both have the same books.
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMV.h"
#include "records/DBRL.h"
#include "records/DBRM.h"
#include "records/DBRQ.h"
#include "records/TBVA.h"
#include "tests/sales/sales_fixture.h"

#include <random>

namespace norvo {
namespace {

// What may differ, and why.
const std::map<std::string, std::string> may_differ {
    {"DBDF departure_time", "the clock goes on"},
};

constexpr std::size_t pair_half = 8;

struct Line {
    std::string article, unit;
    Dec quantity;
    bool has_typed_price = false;
    Dec price;
};

// What a person has typed, as the card shows it in the end.
struct Typed {
    Code archive = 0;
    const TradeFields* fields = nullptr;
    std::string type, party;
    DayNumber date = 0;
    std::map<FieldId, std::string> terms;  // that were typed over the party's
    std::vector<Line> lines;
};

using Books = std::map<std::string, std::vector<std::byte>>;

class Firm final : public Sales {
public:
    Firm()
    {
        desk.decides = [](std::string_view) { return true; };
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        EXPECT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::commission, 5), 0), 0);
        change_settings([](auto status) {
            status.set(SYST::commission_calculation, SYST::of_agent).set(SYST::works_out_weight);
        });
        change(DBMG::by_code("MAC"), [](auto& article) {
            article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6).set(DBMG::weight, 2);
        });
        WholeCard<DBCS::Stored, DBRL::Stored> terms;
        terms.head.set(DBCS::CScf, hotel);
        terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(170));
        terms.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
        EXPECT_GT(add_card(terms), 0);
        Record<DBLI::Stored> list;
        EXPECT_GT(store_record(list.set(DBLI::LINR, 3).set(DBLI::currency, "US"), 0), 0);
        Record<DBLP::Stored> listed;
        listed.set(DBLP::price_list, 3).set(DBLP::article, find_record(DBMG::by_code("ZUC")).id);
        EXPECT_GT(store_record(listed.set(DBLP::price, euro(33)).set(DBLP::currency, "US"), 0), 0);
        change(DBCF::by_code(town), [](auto& customer) {
            customer.set(DBCF::CFli, 3).set(DBCF::CFai, "N3.5").set(DBCF::CFAG, "A1");
        });
        change(
            DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFva, "US").set(DBCF::CFsp, true); });
        change(DBCF::by_code("F00005"), [](auto& supplier) { supplier.set(DBCF::CFva, "US"); });
        fixed_codes().set(TBXF::bank_receipt_charge, euro(3));
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACcl, hotel).set(DBAC::ACal, march(12));
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(21));
        EXPECT_GT(add_card(agreement), 0);
    }

    // ---- The corrections

    std::vector<Typed> correct_at_random(unsigned seed, int cards)
    {
        dice.seed(seed);
        std::vector<Typed> all;
        for (int made = 0; made < cards; ++made) {
            Typed typed = any_card();
            Sheet sheet(archive(typed.archive));
            sheet.card.start_new();
            type_head(sheet, typed);
            for (int rows = 1 + below(3); rows > 0; --rows)
                add_line(sheet, typed);
            for (int corrections = below(9); corrections > 0; --corrections)
                correct(sheet, typed);
            const std::int32_t number = save(sheet);
            if (below(2) == 0) {
                EXPECT_GE(sheet.card.show(number), 0);
                EXPECT_GE(sheet.card.edit(), 0);
                for (int corrections = 1 + below(4); corrections > 0; --corrections)
                    correct(sheet, typed);
                save(sheet);
            }
            all.push_back(typed);
            if (below(4) == 0) {
                EXPECT_GE(sheet.card.show(number), 0);
                sheet.card.start_copy();
                EXPECT_EQ(sheet.choose(typed.fields->head.date, typed.date), 0);
                correct(sheet, typed);
                save(sheet);
                all.push_back(typed);
            }
        }
        return all;
    }

    void type_afresh(const std::vector<Typed>& all)
    {
        for (const Typed& typed : all) {
            Sheet sheet(archive(typed.archive));
            sheet.card.start_new();
            type_head(sheet, typed);
            for (const auto& [field, text] : typed.terms)
                EXPECT_EQ(sheet.type(field, text), 0) << text;
            for (const Line& line : typed.lines)
                type_line(sheet, typed, sheet.fields().rows().add(), line);
            save(sheet);
        }
    }

    // ---- The books

    Books books()
    {
        Books books;
        add_cards<DBDF::Stored, DBRI::Stored>(books, DBDF::by_internal_number());
        add_cards<DBOR::Stored, DBRO::Stored>(books, DBOR::by_internal_number());
        add_cards<DBAQ::Stored, DBRA::Stored>(books, DBAQ::by_internal_number());
        add_cards<DBMV::Stored, DBRM::Stored>(books, DBMV::by_number());
        add_records(books, DBMG::by_code());
        add_records(books, DBCF::by_code());
        return books;
    }

private:
    void TestBody() override { }

    int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
    template <class T> T one_of(std::initializer_list<T> all)
    {
        return all.begin()[below(static_cast<int>(all.size()))];
    }

    Typed any_card()
    {
        Typed typed;
        const int kind = below(4);
        typed.archive = kind < 2 ? DBDF::code : kind == 2 ? DBOR::code : DBAQ::code;
        typed.fields = kind < 2 ? &document_fields : kind == 2 ? &Selling::fields : &Buying::fields;
        typed.type = kind < 2 ? one_of({"FT", "DT", "NC"}) : "";
        typed.party = any_party(typed);
        typed.date = march(10 + below(5));
        return typed;
    }
    std::string any_party(const Typed& typed)
    {
        return typed.fields->buys ? one_of({"F00004", "F00005"}) : one_of({"C00001", "C00002", "C00003"});
    }

    static void type_head(Sheet& sheet, const Typed& typed)
    {
        const OfHead& head = typed.fields->head;
        EXPECT_EQ(sheet.choose(head.date, typed.date), 0);
        if (!typed.type.empty()) {
            EXPECT_EQ(sheet.type(head.type, typed.type), 0);
        }
        EXPECT_EQ(sheet.type(head.party, typed.party), 0);
    }

    static std::int32_t enter(Row& row, const auto& field, const auto& value)
    {
        row.set(field, value);
        return row.typed(field);
    }

    static void type_line(Sheet& sheet, const Typed& typed, Row& row, const Line& line)
    {
        const OfRow& field = typed.fields->row;
        EXPECT_EQ(enter(row, field.article, line.article), 0);
        if (row[field.unit] != line.unit) {
            EXPECT_EQ(enter(row, field.unit, line.unit), 0);
        }
        EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        if (line.has_typed_price) {
            EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        }
        sheet.card.settle();
    }

    Line any_line()
    {
        Line line;
        line.article = one_of({"MAC", "TAZ", "ZUC"});
        line.unit = line.article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        line.quantity = 1 + below(9);
        line.has_typed_price = below(4) == 0;
        line.price = Dec(1001 + below(9000), 2);
        return line;
    }
    void add_line(Sheet& sheet, Typed& typed)
    {
        typed.lines.push_back(any_line());
        type_line(sheet, typed, sheet.fields().rows().add(), typed.lines.back());
    }

    void correct(Sheet& sheet, Typed& typed)
    {
        const OfHead& head = typed.fields->head;
        const OfRow& field = typed.fields->row;
        Rows& rows = sheet.fields().rows();
        const int place = below(static_cast<int>(typed.lines.size()));
        Line& line = typed.lines[static_cast<std::size_t>(place)];
        Row& row = rows[place + 1];
        switch (below(12)) {
        case 0:
        case 1:
            typed.party = any_party(typed);
            typed.terms.erase(head.currency);  // he brings his own
            EXPECT_EQ(sheet.type(head.party, typed.party), 0);
            break;
        case 2:
            typed.date = march(10 + below(5));
            EXPECT_EQ(sheet.choose(head.date, typed.date), 0);
            break;
        case 3:
            typed.terms[head.currency] = one_of({"", "US"});
            EXPECT_EQ(sheet.type(head.currency, typed.terms[head.currency]), 0);
            break;
        case 4:
            typed.terms[head.payment] = one_of({"BB30", "RB3060", "BB"});
            EXPECT_EQ(sheet.type(head.payment, typed.terms[head.payment]), 0);
            break;
        case 5:
            line.quantity = 1 + below(20);
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
            break;
        case 6:
            if (const Line other = any_line(); other.article != line.article)
                type_line(sheet, typed, row, line = other);
            break;
        case 7:
            if (line.article == "MAC") {
                EXPECT_EQ(enter(row, field.unit, line.unit = one_of({"PZ", "SC"})), 0);
            }
            break;
        case 8:
            if (typed.lines.size() > 1) {
                rows.remove(row);
                typed.lines.erase(typed.lines.begin() + place);
            }
            break;
        case 9:
            typed.terms[head.discount] = one_of({"3", "4+2"});
            EXPECT_EQ(sheet.type(head.discount, typed.terms[head.discount]), 0);
            break;
        case 10:
            if (typed.party == hotel && typed.date <= march(12)) {
                typed.terms[head.agreement] = "GARA";
                EXPECT_EQ(sheet.type(head.agreement, "GARA"), 0);
            }
            break;
        default:
            add_line(sheet, typed);
        }
        if (sheet.text(head.agreement).empty())
            typed.terms.erase(head.agreement);  // it didn't hold any more
        sheet.card.settle();
        // Nobody can tell a payment that was typed from the party's own.
        if (const auto payment = typed.terms.find(head.payment); payment != typed.terms.end()
            && payment->second == find_record(DBCF::by_code(typed.party))[DBCF::CFpg])
            typed.terms.erase(payment);
        for (std::size_t i = 0; i < typed.lines.size(); ++i)
            typed.lines[i].price = rows[static_cast<int>(i) + 1][field.price].euro;
    }

    std::int32_t save(Sheet& sheet)
    {
        const auto passes = [](std::int32_t) { return true; };
        EXPECT_EQ(sheet.card.check(passes), 0) << refusal_in_words(sheet.card.check(passes));
        const Result saved = sheet.card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }

    static void add(Books& books, const std::string& name, const std::vector<Kt2DataItem>& layout,
        std::span<const std::byte> record)
    {
        for (const Kt2DataItem& item : layout) {
            auto bytes = record.subspan(item.offset, item.length);
            const bool is_pair = item.type != item_type::text && item.length == 2 * pair_half;
            if (is_pair)
                bytes = bytes.subspan(pair_half);  // these books are in euro
            if (!stored::is_blank(bytes, is_pair ? item_type::fixed : item.type))
                books[name + " @" + std::to_string(item.offset)].assign(bytes.begin(), bytes.end());
        }
    }
    template <class Of> void add_records(Books& books, const KeyValue<Of>& key)
    {
        for (const auto& record : scan(key))
            add(books, code_text(Of::code) + " " + std::to_string(record.id), archive(Of::code).layout,
                record.bytes());
    }
    template <class Head, class Row> void add_cards(Books& books, const KeyValue<Head>& key)
    {
        for (const auto& head : scan(key)) {
            WholeCard<Head, Row> card;
            EXPECT_GE(read_card(head.id, card), 0);
            const std::string name = code_text(Head::code) + " " + std::to_string(head.id);
            add(books, name, archive(Head::code).layout, card.head.bytes());
            for (int place = 1; const auto& row : card.rows)
                add(books, name + "/" + std::to_string(place++), archive(Head::code).row_layout, row.bytes());
        }
    }

    Unattended desk;
    std::mt19937 dice;
};

static std::string in_hex(const std::vector<std::byte>& bytes)
{
    std::string text = " ";
    for (const std::byte byte : bytes)
        text += "0123456789abcdef"[std::to_integer<unsigned>(byte >> 4)],
            text += "0123456789abcdef"[std::to_integer<unsigned>(byte & std::byte {15})];
    return text;
}

}

TEST(CorrectedDocuments, are_as_good_as_typed_afresh)
{
    for (unsigned seed = 1; seed <= 3; ++seed) {
        std::vector<Typed> typed;
        Books corrected, afresh;
        {
            Firm firm;
            typed = firm.correct_at_random(seed, 40);
            corrected = firm.books();
        }
        {
            Firm firm;
            firm.type_afresh(typed);
            afresh = firm.books();
        }
        EXPECT_EQ(corrected.size(), afresh.size());
        int shown = 0;
        for (const auto& [name, bytes] : corrected)
            if (!may_differ.contains(name.substr(0, 4) + name.substr(name.rfind(' ')))
                && bytes != afresh[name] && ++shown < 20)
                ADD_FAILURE() << "seed " << seed << ": " << name << in_hex(bytes) << in_hex(afresh[name]);
    }
}

}
