// Corrected is as good as typed afresh: documents and orders are made, corrected at random, copied,
// confirmed, corrected again and invoiced; then their final state is typed into a fresh firm, and both have
// the same books.
#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBEF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBPR.h"
#include "records/DBRL.h"
#include "records/DBRM.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/DBRQ.h"
#include "records/TBCP.h"
#include "records/TBVA.h"
#include "tests/sales/sales_fixture.h"

#include <random>

namespace norvo {
namespace {

// What may differ, and why.
const std::map<std::string, std::string> may_differ {
    {"DBDF departure_time", "the clock goes on"},
};

// A stored item of twice this many bytes that isn't text is a pair of amounts; add compares only
// its second half, bytes 8 to 15.
constexpr std::size_t pair_half = 8;

// With the decimals that a typed figure has.
Dec whole(int figure)
{
    // The first argument counts hundredths: whole(3) is Dec(300, 2), which is 3.00.
    return Dec(100 * figure, 2);
}

// A kit is the first of its lines; the others, its parts, are only corrected.
struct Line {
    std::string article, unit;
    Dec quantity;
    // Price and discount are read back from the card after each correction, typed or not. These
    // flags tell type_figures whether to type them or to leave them to the article and the terms.
    bool has_typed_price = false, has_typed_discount = false;
    Dec price;
    std::string discount;
    // with_next marks the first line of a kit: BAR is typed there, although article holds TAZ.
    // with_kit marks the part that comes along with it, for which no article is typed.
    enum class Comes { by_itself, with_next, with_kit } comes = Comes::by_itself;
};

// What a person has typed, as the card shows it in the end.
struct Typed {
    Code archive = 0;
    // Points to one of the static field tables listed in any_card, so it stays good after the firm
    // that filled it is gone.
    const TradeFields* fields = nullptr;
    std::string type, party;
    DayNumber date = 0;
    std::map<FieldId, std::string> terms;  // that were typed over the party's
    std::vector<Line> lines;
    bool is_confirmed = false;
};

using Books = std::map<std::string, std::vector<std::byte>>;

// Both sides of the comparison are of this class. Two firms with the same seed start with the same
// prices, terms and agents; one then goes through correct_at_random, the other through type_afresh
// with the list that the first returned. Both need close_month before books, so that invoices and
// commissions are compared too.
class Firm final : public Sales {
public:
    explicit Firm(unsigned seed)
    {
        dice.seed(seed);
        desk.decides = [](std::string_view) { return true; };
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        for (const auto& [code, percentage] : {std::pair {"K5", 5}, {"K8", 8}})
            EXPECT_GT(
                store_record(Record<TBCP::Stored>().set(TBCP::PVCD, code).set(TBCP::PVba, percentage), 0), 0);
        for (const auto& [code, percentage] : {std::pair {"A1", 5}, {"A2", 3}}) {
            Record<DBAG::Stored> agent;
            agent.set(DBAG::agent, code)
                .set(DBAG::commission, percentage)
                .set(DBAG::commission_category, "K5");
            EXPECT_GT(store_record(agent, 0), 0);
        }
        change_settings([&](auto status) {
            // Seeds 1 to 5 leave the remainders 1, 2, 3, 4 and 0, so the five runs of the test go
            // through five consecutive modes, the last of them of_agent itself.
            const auto mode = static_cast<std::int32_t>(seed % 5) + SYST::of_agent;
            status.set(SYST::commission_calculation, mode).set(SYST::works_out_weight);
        });
        change(DBMG::by_code("MAC"), [](auto& article) {
            // The second unit is what lets any_line and correct_row switch a MAC line between PZ
            // and SC.
            article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6).set(DBMG::weight, 2);
            article.set(DBMG::commission, 4).set(DBMG::commission_category, "K8");
        });
        WholeCard<DBCS::Stored, DBRL::Stored> terms;
        terms.head.set(DBCS::CScf, hotel);
        terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(whole(170)));
        terms.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
        EXPECT_GT(add_card(terms), 0);
        Record<DBLI::Stored> list;
        EXPECT_GT(store_record(list.set(DBLI::LINR, 3).set(DBLI::currency, "US"), 0), 0);
        Record<DBLP::Stored> listed;
        listed.set(DBLP::price_list, 3).set(DBLP::article, find_record(DBMG::by_code("ZUC")).id);
        EXPECT_GT(store_record(listed.set(DBLP::price, euro(whole(33))).set(DBLP::currency, "US"), 0), 0);
        // This customer gets a price list in US, an agent and a discount list of his own, the next
        // one a currency. As the parties bring different terms, a correction that leaves something
        // of the former party behind shows in the books.
        change(DBCF::by_code(town), [](auto& customer) {
            customer.set(DBCF::CFli, 3).set(DBCF::CFai, "N3.5").set(DBCF::CFAG, "A1");
        });
        change(
            DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFva, "US").set(DBCF::CFsp, true); });
        change(DBCF::by_code("F00005"), [](auto& supplier) { supplier.set(DBCF::CFva, "US"); });
        fixed_codes().set(TBXF::bank_receipt_charge, euro(whole(3)));
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        // The agreement ends on 16 March, while the dates of the cards start on 10 March and move
        // on; correct_head types it only while it holds.
        agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACcl, hotel).set(DBAC::ACal, last_agreed);
        agreement.head.set(DBAC::ACgr, "K8");
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(whole(21)));
        EXPECT_GT(add_card(agreement), 0);
    }

    // ---- The corrections

    std::vector<Typed> correct_at_random(int cards)
    {
        // The order of this list matters: type_afresh saves in the same order and the books are
        // keyed by record id, so a card left out or moved would shift the ids of those after it.
        std::vector<Typed> all;
        for (int made = 0; made < cards; ++made) {
            Typed typed = any_card();
            Sheet sheet(archive(typed.archive));
            sheet.card.start_new();
            type_head(sheet, typed);
            for (int rows = 1 + below(3); rows > 0; --rows)
                add_line(sheet, typed);
            // Up to eight corrections, perhaps none, before the first save.
            correct(sheet, typed, below(9));
            const std::int32_t number = save(sheet);
            if (below(2) == 0)
                correct_again(sheet, typed, number);
            // Quotes must not get here, since confirm would take them for buying orders.
            if (typed.archive != DBOF::code && below(2) == 0) {
                confirm(typed, number);
                // Of the confirmed documents only those of type DT are corrected again; confirmed
                // orders of both kinds may be.
                const bool may_change = typed.archive != DBDF::code || typed.type == "DT";
                if (may_change && below(2) == 0)
                    correct_again(sheet, typed, number);
            }
            // The list gets a copy, so what is done to typed below for the copied card doesn't
            // reach this entry.
            all.push_back(typed);
            if (below(4) == 0) {
                EXPECT_GE(sheet.card.show(number), 0);
                sheet.card.start_copy();
                // The copied card starts unconfirmed and stays so. This reopens its date and type
                // to correct_head, which leaves them alone on a confirmed card.
                typed.is_confirmed = false;
                // Chosen again so that the card has the date recorded in typed, whatever
                // start_copy puts there.
                EXPECT_EQ(sheet.choose(typed.fields->head.date, typed.date), 0);
                correct(sheet, typed, 1);
                save(sheet);
                all.push_back(typed);
            }
        }
        return all;
    }

    // No dice are thrown here: everything comes from the list. The head goes first, because the
    // party brings terms of its own, then the terms that were typed over those, then the lines.
    void type_afresh(const std::vector<Typed>& all)
    {
        for (const Typed& typed : all) {
            Sheet sheet(archive(typed.archive));
            sheet.card.start_new();
            type_head(sheet, typed);
            for (const auto& [field, text] : typed.terms)
                EXPECT_EQ(sheet.type(field, text), 0) << text;
            for (std::size_t place = 0; place < typed.lines.size(); ++place)
                type_line(sheet, typed, place);
            const std::int32_t number = save(sheet);
            if (typed.is_confirmed) {
                // The list is const and confirm sets a flag in what it is given, hence the copy.
                // The call also moves this firm's first_day on, which close_month needs to date
                // the invoices as in the other firm.
                Typed stored = typed;
                confirm(stored, number);
            }
        }
    }

    // The month's end: what was delivered is invoiced, and the agents get their part.
    void close_month()
    {
        for (const std::string_view customer : {bar, hotel, town}) {
            std::vector<Document> notes;
            for (const auto& head : scan(DBDF::by_party(customer)))
                if (get_stato_docfisc(head) == DocumentState::to_invoice) {
                    EXPECT_GE(read_card(head.id, notes.emplace_back()), 0);
                }
            // Held from before the next number is read until this customer's last invoice is
            // issued, then taken anew for the next customer.
            TypeLock numbers;
            ASSERT_GE(numbers.take("FT"), 0);
            std::vector<DeferredInvoice> invoices;
            // Each confirmed card can move first_day up to two days on, so it may pass 31 March.
            // The later day keeps the invoices from preceding the last confirmed card: with
            // first_day on 4 April, they are dated 4 April.
            const DayNumber last_day = std::max(first_day, march(31));
            ASSERT_GE(group_notes(
                          notes, find_record(TBTD::by_code("FT")), numbers.next_number(), last_day, invoices),
                0);
            for (DeferredInvoice& one : invoices)
                EXPECT_GE(issue_deferred_invoice(one, numbers), 0);
        }
        // Comes last, so that the invoices just issued are there when the commissions are worked
        // out.
        EXPECT_GE(CommissionGenerationPanel().run({}), 0);
    }

    // ---- The books

    Books books()
    {
        // Besides the cards that were typed, the books take in articles, customers and suppliers,
        // since a correction that doesn't undo its former effect would leave a trace there.
        Books books;
        add_cards<DBDF::Stored, DBRI::Stored>(books, DBDF::by_internal_number());
        add_cards<DBOR::Stored, DBRO::Stored>(books, DBOR::by_internal_number());
        add_cards<DBAQ::Stored, DBRA::Stored>(books, DBAQ::by_internal_number());
        add_cards<DBMV::Stored, DBRM::Stored>(books, DBMV::by_number());
        add_cards<DBOF::Stored, DBRY::Stored>(books, DBOF::by_internal_number());
        add_cards<DBPN::Stored, DBRN::Stored>(books, DBPN::by_number());
        add_cards<DBPA::Stored, DBRP::Stored>(books, DBPA::by_number());
        add_records(books, DBEF::by_number());
        add_records(books, DBPR::by_number());
        add_records(books, DBMG::by_code());
        add_records(books, DBCF::by_code());
        return books;
    }

private:
    // Googletest declares this pure virtual; with an empty body, a firm can be made as an ordinary
    // object inside a test. The framework doesn't call SetUp or TearDown for such an object.
    void TestBody() override { }

    // Gives 0 to limit - 1, so the limit must be above zero. The engine's sequence is fixed by the
    // standard, so a seed repeats its run; a draw added or removed changes what follows it.
    int below(int limit) { return static_cast<int>(dice() % static_cast<unsigned>(limit)); }
    template <class T> T one_of(std::initializer_list<T> all)
    {
        return all.begin()[below(static_cast<int>(all.size()))];
    }

    Typed any_card()
    {
        Typed typed;
        // Three of the six places are documents, so about half of the cards are; selling orders,
        // buying orders and quotes get a sixth each.
        static constexpr std::pair<Code, const TradeFields*> kinds[]
            = {{DBDF::code, &document_fields}, {DBDF::code, &document_fields}, {DBDF::code, &document_fields},
                {DBOR::code, &Selling::fields}, {DBAQ::code, &Buying::fields}, {DBOF::code, &quote_fields}};
        std::tie(typed.archive, typed.fields) = kinds[below(std::size(kinds))];
        typed.type = typed.archive == DBDF::code ? one_of({"FT", "DT", "NC"}) : "";
        if (typed.archive != DBOF::code || below(2) == 0)  // a quote's reader may be no customer yet
            typed.party = any_party(typed);
        typed.date = any_day();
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
        // Only documents have a type; on orders and quotes the field isn't touched.
        if (!typed.type.empty()) {
            EXPECT_EQ(sheet.type(head.type, typed.type), 0);
        }
        EXPECT_EQ(sheet.type(head.party, typed.party), 0);
    }

    // Setting the value and reporting it as typed are two steps. The second gives the answer, and
    // the callers expect 0.
    static std::int32_t enter(Row& row, const auto& field, const auto& value)
    {
        row.set(field, value);
        return row.typed(field);
    }

    // What wasn't typed is as the article or the kit brings it.
    static void type_figures(const Typed& typed, Row& row, const Line& line)
    {
        const OfRow& field = typed.fields->row;
        if (row[field.unit] != line.unit) {
            EXPECT_EQ(enter(row, field.unit, line.unit), 0);
        }
        if (row[field.quantity].typed() != line.quantity) {
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        }
        if (line.has_typed_price) {
            // This is the price the card showed in the end, not necessarily the one drawn in
            // any_line, since correct reads it back.
            EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        }
        if (line.has_typed_discount) {
            EXPECT_EQ(enter(row, field.discount, line.discount), 0);
        }
    }
    static void type_line(Sheet& sheet, const Typed& typed, std::size_t place)
    {
        const Line& line = typed.lines[place];
        Rows& rows = sheet.fields().rows();
        const int number = static_cast<int>(place) + 1;
        // The row of a with_kit line is already there, brought by BAR in the line before, so only
        // its figures are typed. The first line of a kit must therefore be typed before its part.
        if (line.comes != Line::Comes::with_kit) {
            // An existing row is used again and a missing one added, so the same method fills a
            // new card and puts another article into a row for correct_row.
            Row& row = number > rows.count() ? rows.add() : rows[number];
            const bool is_kit = line.comes == Line::Comes::with_next;
            EXPECT_EQ(enter(row, typed.fields->row.article, is_kit ? "BAR" : line.article), 0);
            rows.close_gaps();
        }
        type_figures(typed, rows[number], line);
        sheet.card.settle();
    }

    Line any_line()
    {
        Line line;
        line.article = one_of({"MAC", "TAZ", "ZUC"});
        line.unit = line.article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        line.quantity = whole(1 + below(9));
        line.has_typed_price = below(4) == 0;
        // From 10.01 to 100.00, as below(9000) ends at 8999. Drawn even where no price is typed.
        line.price = Dec(1001 + below(9000), 2);
        return line;
    }
    void add_line(Sheet& sheet, Typed& typed)
    {
        // One line in five becomes a kit, but only when selling and where keeps_codes is off;
        // otherwise below(5) isn't drawn at all.
        if (!typed.fields->buys && !typed.fields->keeps_codes && below(5) == 0) {
            typed.lines.push_back(
                {.article = "TAZ", .unit = "CF", .quantity = whole(2), .comes = Line::Comes::with_next});
            typed.lines.push_back(
                {.article = "MAC", .unit = "PZ", .quantity = whole(1), .comes = Line::Comes::with_kit});
            // The kit's first line is the last but one of the list. The call at the end types the
            // last one, be it the part or a single line.
            type_line(sheet, typed, typed.lines.size() - 2);
        } else {
            typed.lines.push_back(any_line());
        }
        type_line(sheet, typed, typed.lines.size() - 1);
    }

    // ---- One correction

    void correct(Sheet& sheet, Typed& typed, int corrections)
    {
        for (; corrections > 0; --corrections) {
            below(2) == 0 ? correct_head(sheet, typed) : correct_row(sheet, typed);
            sheet.card.settle();
            // A new party or date can make the card drop the agreement. The record must then
            // forget it too, or type_afresh would type an agreement that the corrected card no
            // longer has.
            const FieldId agreement = typed.fields->head.agreement;
            if (typed.terms.contains(agreement) && sheet.text(agreement).empty())
                typed.terms.erase(agreement);  // it didn't hold any more
            // Line i belongs to row i + 1, so lines must follow the rows in number and order. All
            // of them are read back, since a correction of the head can change prices and
            // discounts as well.
            for (std::size_t i = 0; i < typed.lines.size(); ++i) {
                const Row& row = sheet.fields().rows()[static_cast<int>(i) + 1];
                typed.lines[i].price = row[typed.fields->row.price].euro;
                typed.lines[i].discount = row[typed.fields->row.discount];
            }
        }
    }
    void correct_again(Sheet& sheet, Typed& typed, std::int32_t number)
    {
        EXPECT_GE(sheet.card.show(number), 0);
        EXPECT_GE(sheet.card.edit(), 0);
        correct(sheet, typed, 1 + below(4));
        save(sheet);
    }

    void type_term(Sheet& sheet, Typed& typed, FieldId field, const std::string& text)
    {
        // A field typed twice keeps only its last text here, which is what the fresh card has to
        // get.
        typed.terms[field] = text;
        EXPECT_EQ(sheet.type(field, text), 0) << text;
    }

    void correct_head(Sheet& sheet, Typed& typed)
    {
        const OfHead& head = typed.fields->head;
        switch (below(9)) {
        case 0:
        case 1:
            // In a quarter of these cases the party is emptied first, so that the new one also
            // comes to a head without a party.
            if (below(4) == 0) {
                EXPECT_EQ(sheet.type(head.party, ""), 0);
            }
            typed.party = any_party(typed);
            // Payment, discount and agent stay in the list: type_afresh types them over the last
            // party's, so on the corrected card they have to outlast the change of party.
            typed.terms.erase(head.currency);  // he brings his own
            EXPECT_EQ(sheet.type(head.party, typed.party), 0);
            break;
        case 2:
            // A confirmed card keeps its date, since first_day has already moved on by it.
            if (!typed.is_confirmed) {
                typed.date = any_day();
                EXPECT_EQ(sheet.choose(head.date, typed.date), 0);
            }
            break;
        case 3:
            type_term(sheet, typed, head.currency, one_of({"", "US"}));
            break;
        case 4:
            type_term(sheet, typed, head.payment, one_of({"BB30", "RB3060", "BB"}));
            break;
        case 5:
            type_term(sheet, typed, head.discount, one_of({"3", "4+2"}));
            break;
        case 6:
            // A length of zero means that this kind of card has no such field; the draw then
            // corrects nothing.
            if (head.agent.length > 0)
                type_term(sheet, typed, head.agent, one_of({"A1", "A2"}));
            break;
        case 7:
            if (!typed.type.empty() && !typed.is_confirmed) {
                typed.type = one_of({"FT", "DT", "NC"});
                EXPECT_EQ(sheet.type(head.type, typed.type), 0);
            }
            break;
        default:
            if (head.agreement.length > 0 && typed.party == hotel && typed.date <= last_agreed)
                type_term(sheet, typed, head.agreement, "GARA");
        }
    }

    void correct_row(Sheet& sheet, Typed& typed)
    {
        const OfRow& field = typed.fields->row;
        Rows& rows = sheet.fields().rows();
        // There is always a line to choose: a card starts with at least one, and the last one is
        // never removed.
        const int place = below(static_cast<int>(typed.lines.size()));
        Line& line = typed.lines[static_cast<std::size_t>(place)];
        Row& row = rows[place + 1];
        const bool is_alone = line.comes == Line::Comes::by_itself;
        switch (below(7)) {
        case 0:
        case 1:
            line.quantity = whole(1 + below(20));
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
            break;
        case 2:
            // Drawn for a kit too, where it is thrown away. With another article the line starts
            // over: the assignment also clears has_typed_discount and the discount.
            if (const Line other = any_line(); is_alone && other.article != line.article) {
                line = other;
                type_line(sheet, typed, static_cast<std::size_t>(place));
            }
            break;
        case 3:
            if (line.article == "MAC") {
                EXPECT_EQ(enter(row, field.unit, line.unit = one_of({"PZ", "SC"})), 0);
            }
            break;
        case 4:
            // Lines of a kit aren't removed, so its first line and its part stay together. The row
            // and its line go as a pair, and neither reference may be used afterwards.
            if (is_alone && typed.lines.size() > 1) {
                rows.remove(row);
                typed.lines.erase(typed.lines.begin() + place);
            }
            break;
        case 5:
            line.has_typed_discount = true;
            EXPECT_EQ(enter(row, field.discount, line.discount = one_of({"", "5", "10+3"})), 0);
            break;
        default:
            // Adding can reallocate the list, so line is no longer good after this call.
            add_line(sheet, typed);
        }
    }

    // From the day of the last confirmed document on.
    DayNumber any_day() { return static_cast<DayNumber>(first_day + below(3)); }

    void confirm(Typed& typed, std::int32_t number)
    {
        Result confirmed;
        if (typed.archive == DBDF::code)
            confirmed = confirm_document(number, {{}, [](const Document&) { return true; }});
        else if (typed.archive == DBOR::code)
            confirmed = confirm_order<Selling>(number);
        else
            confirmed = confirm_order<Buying>(number);
        EXPECT_GE(confirmed, 0) << refusal_in_words(confirmed);
        typed.is_confirmed = true;
        // With first_day on 10 March and a card of 12 March confirmed, any_day then gives 12 to 14
        // March. An earlier date changes nothing.
        first_day = std::max(first_day, typed.date);
    }

    std::int32_t save(Sheet& sheet)
    {
        const auto passes = [](std::int32_t) { return true; };
        // The second check runs only when the first has failed, to put the refusal into words.
        EXPECT_EQ(sheet.card.check(passes), 0) << refusal_in_words(sheet.card.check(passes));
        const Result saved = sheet.card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }

    static void add(Books& books, const std::string& name, const std::vector<Kt2DataItem>& layout,
        std::span<const std::byte> record)
    {
        // Each filled field has a key of its own, ending in its offset, so a failure points to a
        // field and not just to a record.
        for (const Kt2DataItem& item : layout) {
            auto bytes = record.subspan(item.offset, item.length);
            const bool is_pair = item.type != item_type::text && item.length == 2 * pair_half;
            if (is_pair)
                bytes = bytes.subspan(pair_half);  // these books are in euro
            // Blank fields are left out, so a missing key and a blank field mean the same. The
            // half of a pair is tested as a fixed number, whatever the type of the whole item.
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
            if constexpr (std::is_same_v<Head, DBDF::Stored>) {
                // A credit note says that it was copied, and how its invoice had the expenses: nobody can
                // type that.
                if (card.head[DBDF::takes_back] && !card.head[DBDF::confirmed])
                    card.head.set(DBDF::expenses_at_largest_taxable, false);
                // Cleared only now, because the condition above still reads it. Both changes are
                // made on the card in memory; the stored record stays as it is.
                card.head.set(DBDF::takes_back, false);
            }
            // Rows add their place, counted from 1: the second row of head 7 is 7/2. So the rows
            // must also stand in the same order in both firms.
            const std::string name = code_text(Head::code) + " " + std::to_string(head.id);
            add(books, name, archive(Head::code).layout, card.head.bytes());
            for (int place = 1; const auto& row : card.rows)
                add(books, name + "/" + std::to_string(place++), archive(Head::code).row_layout, row.bytes());
        }
    }

    const DayNumber last_agreed = march(16);
    DayNumber first_day = march(10);
    Unattended desk;
    std::mt19937 dice;
};

// The space in front separates the two dumps in a failure message. Each byte gives two digits, the
// high half first.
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
    for (unsigned seed = 1; seed <= 5; ++seed) {
        // The list and the books outlive the firms: the braces below end the first firm before the
        // second is made.
        std::vector<Typed> typed;
        Books corrected, afresh;
        {
            Firm firm(seed);
            typed = firm.correct_at_random(30);
            firm.close_month();
            corrected = firm.books();
        }
        {
            // The same seed gives the same starting data and the same commission mode; after that
            // this firm throws no dice.
            Firm firm(seed);
            firm.type_afresh(typed);
            firm.close_month();
            afresh = firm.books();
        }
        // At most 19 differences are printed for each seed; by then the test has failed anyway.
        int shown = 0;
        // The loop below goes through corrected, so a field that only the fresh firm has filled
        // needs an empty entry here to be met at all.
        for (const auto& [name, bytes] : afresh)
            corrected[name];  // blank there
        for (const auto& [name, bytes] : corrected)
            if (!may_differ.contains(name.substr(0, 4) + name.substr(name.rfind(' ')))
                && bytes != afresh[name] && ++shown < 20)
                ADD_FAILURE() << "seed " << seed << ": " << name << in_hex(bytes) << in_hex(afresh[name]);
    }
}

}
