// Corrected is as good as typed afresh: documents, orders, quotes, movements and entries are made, corrected
// at random, copied, confirmed, corrected again, deleted and invoiced; then their final state is typed into a
// fresh firm, and both have the same books.
#include "seeds.h"
#include "typist.h"

#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCE.h"
#include "records/DBCS.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBLI.h"
#include "records/DBLO.h"
#include "records/DBLP.h"
#include "records/DBML.h"
#include "records/DBPM.h"
#include "records/DBPN.h"
#include "records/DBPR.h"
#include "records/DBRC.h"
#include "records/DBRL.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/DBRQ.h"
#include "records/DBRT.h"
#include "records/DBSK.h"
#include "records/TBCP.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "records/TBVA.h"
#include "rules/account_code.h"

namespace norvo {
namespace {

using Place = std::pair<Code, Code>;  // archive and field

// What may differ, and why: nobody has typed it. What is a copy here, `copied_terms`, is typed there.
struct Differences {
    // For records in which nothing may differ. The overloads below win over this template for
    // their own types, so an archive without one is compared in all its fields.
    template <class Of> static void forget(Record<Of>&) { }
    // `takes_back` decides about the contact and the expenses before it is itself cleared, and the
    // confirmed mark is kept, so these steps can't be put in another order.
    static void forget(Record<DBDF::Stored>& document)
    {
        document.set(DBDF::departure_time, 0);  // the clock goes on
        document.set(DBDF::credit_state, 0);  // whether the customer was within his credit when it was typed
        // A copied credit note names its invoice, and has the expenses as that had them.
        if (document[DBDF::takes_back])
            document.set(DBDF::contact, "");
        if (document[DBDF::takes_back] && !document[DBDF::confirmed])
            document.set(DBDF::expenses_at_largest_taxable, false);
        document.set(DBDF::takes_back, false);
        // What it had from its order stays when that is corrected: there it is typed.
        if (document[DBDF::typed_terms] & by_orders::all)
            document.set(DBDF::typed_terms, by_orders::all);
        document.set(DBDF::copied_terms, 0u);
        if (!document[DBDF::confirmed])
            document.set(DBDF::number, 0);  // a proposal, of the day when its type was typed
    }
    static void forget(Record<DBOR::Stored>& order)
    {
        order.set(DBOR::credit_state, 0).set(DBOR::copied_terms, 0u);  // as above
    }
    static void forget(Record<DBAQ::Stored>& order) { order.set(DBAQ::copied_terms, 0u); }
    // What has left of an order is worth what was agreed then.
    static void forget(Record<DBRA::Stored>& row)
    {
        row.set(DBRA::copied_terms, 0u).set(DBRA::evaded_difference, {});
    }
    static void forget(Record<DBOF::Stored>& quote) { quote.set(DBOF::copied_terms, 0u); }

    // The same, and what the goods had cost by the day when the row was typed
    static void forget(Record<DBRO::Stored>& row)
    {
        row.set(DBRO::cost, {}).set(DBRO::copied_terms, 0u).set(DBRO::evaded_difference, {});
    }
    static void forget(Record<DBRY::Stored>& row) { row.set(DBRY::cost, {}).set(DBRY::copied_terms, 0u); }
    static void forget(Record<DBRI::Stored>& row)
    {
        row.set(DBRI::cost, {}).set(DBRI::copied_terms, 0u);
        // It has changed its side of zero with the type, and would do so again.
        row.set(DBRI::typed_terms, row[DBRI::typed_terms] & ~row_term::turns_along);
        if (row[DBRI::order] != 0)  // whose agent of then is typed there
            row.set(DBRI::typed_terms, row[DBRI::typed_terms] & ~row_term::agent);
        forget_unearned(row, DBRI::agent, DBRI::fixed_commission, DBRI::variable_commission);
    }
    static void forget(Record<DBRM::Stored>& row)
    {
        row.set(DBRM::costs_as_ordered, false);  // values are typed afresh
        forget_unearned(row, DBRM::agent, DBRM::fixed_commission, DBRM::variable_commission);
    }
    // Without an agent nobody gets it.
    static void forget_unearned(auto& row, const auto& agent, const auto& fixed, const auto& variable)
    {
        if (row.blank(agent))
            row.set(fixed, {}).set(variable, {});
    }

    // What goes and comes again has another number.
    static void forget(Record<DBCE::Stored>& asset) { asset.set(DBCE::number, 0); }
    // Refers to the number that was forgotten in the asset above.
    static void forget(Record<DBRC::Stored>& row) { row.set(DBRC::asset, 0); }
    static void forget(Record<DBPM::Stored>& fee) { fee.set(DBPM::number, 0); }
    static void forget(Record<DBML::Stored>& lots) { lots.set(DBML::number, 0); }
    static void forget(Record<DBLO::Stored>& lot) { lot.set(DBLO::number, 0); }

    // The marks that an entry names a payee and has made assets stay when these go, until the next question.
    static void forget(Record<DBPN::Stored>& entry)
    {
        for (const auto& mark :
            {DBPN::payee_in_credit, DBPN::payee_in_debit, DBPN::names_asset, DBPN::made_assets})
            entry.set(mark, false);
    }
    // Accounts know the latest day that ever moved them.
    static void forget(Record<DBCF::Stored>& party) { forget_day(party, DBCF::totals, DBCF::Totals::date); }
    static void forget(Record<DBSK::Stored>& account)
    {
        forget_day(account, DBSK::totals, DBSK::Totals::date);
    }
    // Clears the day in each of the totals and leaves their sums, which must still agree.
    static void forget_day(auto& account, const auto& totals, const auto& latest_day)
    {
        for (const auto& place : totals)
            account[place].set(latest_day, 0);
    }
};

// The bytes of one value in a field that holds two of them. `add` tells such a field by its length
// of 16 and compares the second half.
constexpr std::size_t pair_half = 8;

// What a row has of the sale, the order or the load before it, as these were then.
struct Given {
    rules::LireEuro price;
    std::string discount, agent;
    Dec fixed_commission, variable_commission;
};

// A kit is the first of its lines; the others, its parts, are only corrected.
struct Line {
    std::string article, unit;
    Dec quantity;
    // `price` and `discount` follow what the sheet shows after each correction, typed or not.
    // These marks say whether they are typed in the fresh firm, or left to be worked out there.
    bool has_typed_price = false, has_typed_discount = false;
    Dec price;
    std::string discount;
    std::optional<Given> given;  // where that was corrected since
    // `type_line` types an article for the first two alone. For `with_next` it types the kit,
    // which brings the `with_kit` line along; lines `from_order` are there once the order is
    // chosen.
    enum class Comes { by_itself, with_next, with_kit, from_order } comes = Comes::by_itself;
};

// A card, and what a person has typed into it, as it shows that in the end.
struct Typed {
    Code archive = 0;
    // Null for movements and entries, which have no sheet of lines; `go_back_to` tells them apart
    // by this.
    const TradeFields* fields = nullptr;
    std::string type, party;
    DayNumber date = 0;
    // Ordered by field, so they are typed afresh in that order and not in the one in which they
    // were corrected. An empty text is a term as well: it was typed over what the party has.
    std::map<FieldId, std::string> terms;  // that were typed over the party's
    std::vector<Line> lines;
    bool is_confirmed = false;
    std::int32_t order = 0;  // that it delivers, by the number that its customer or supplier knows
    // Set when a delivery takes the order, and not reset. From then on its party, its articles and
    // its agreement stay as they are.
    bool is_delivered = false;
    int typed_at = 0, changed_at = 0;  // by the deeds of the whole history
    std::set<std::string> parties;     // that it has ever had
    Dec deposit;                       // that the customer has paid for an order
    bool comes_back = false;  // an order of returns, and what is made of it: an invoice or a credit note
    std::optional<rules::LireEuro> collection;  // that a credit note takes back with its invoice

    // By the place of the row in the movement, from which `look_at` reads them.
    std::map<int, Lots> lots;

    Typist::Movement movement;  // all there is of these two
    JournalEntry entry;

    // 0 once it is deleted. The fresh firm writes its own numbers here, in its copy of the cards.
    std::int32_t number = 0;  // where it is now
};

// The fresh firm does the same in this order, but for the corrections.
struct Step {
    enum Deed { type, confirm, remove } deed;
    // A place in `History::cards`, which holds in both firms.
    std::size_t card;
};
// The cards are kept in their last state, the steps in the order in which they happened. So a card
// is typed once, as it ended, at the moment when it was first made.
struct History {
    std::vector<Typed> cards;
    std::vector<Step> steps;
    std::string told;  // every deed, for who looks for the cause of a difference
};

// Names one field of one record. Row 0 is the head, and rows count from 1. The order of the
// members is how the books are sorted.
struct Value {
    Place place;
    std::int32_t card = 0;
    int row = 0;
    auto operator<=>(const Value&) const = default;
};
using Books = std::map<Value, std::string>;

// Equal values have equal texts: 1,5 is 1,50.
static std::string as_text(std::span<const std::byte> bytes, int type)
{
    // Six decimals for all fixed numbers, so that the number of decimals kept makes no difference.
    // Other fields that aren't text become their bytes in turn: two bytes 1 and 2 are "1 2 ".
    if (type == item_type::fixed)
        return Dec(bytes).at(6).text();
    std::string text;
    for (const std::byte byte : bytes)
        text += type == item_type::text ? std::string(1, static_cast<char>(byte))
                                        : std::to_string(std::to_integer<int>(byte)) + ' ';
    return text;
}

// A firm that is either corrected at random or typed afresh, with a person's keystrokes played on
// sheets. In the first, `correct_at_random` makes cards, keeps beside each what was typed into it,
// notes each deed as a `Step`, and in the end reads from the stored cards what the keystrokes
// don't tell. The second gets that history through `type_afresh`. Both then call `close_month` and
// `books`, in this order. They must be made with the same seed, since the settings in the
// constructor depend on it.
class Firm final : public Typist {
public:
    explicit Firm(unsigned seed)
        : Typist(seed)
    {
        change(TBTD::by_code("OC"), [](auto& type) { type.set(TBTD::TDu1, 1); });  // the seed's order has it
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        // Stored under number 0, a record is new, and the answer is the number that it gets.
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
            // Five modes in turn, so five seeds in a row meet them all; seed 11 has `of_agent` +
            // 1, and so has 86.
            const auto mode = static_cast<std::int32_t>(seed % 5) + SYST::of_agent;
            status.set(SYST::commission_calculation, mode).set(SYST::works_out_weight);
            status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
            status.set(SYST::LGID, march(1)).set(SYST::SLGD, march(1));
        });
        // `any_line` counts on the second unit: it types MAC in PZ or in SC.
        change(DBMG::by_code("MAC"), [](auto& article) {
            article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 6).set(DBMG::weight, 2);
            article.set(DBMG::commission, 4).set(DBMG::commission_category, "K8");
        });
        change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::has_lots, true); });
        // The hotel gets a price of its own for MAC and a discount for TAZ, so a change of party
        // on a card changes what its rows bring.
        WholeCard<DBCS::Stored, DBRL::Stored> terms;
        terms.head.set(DBCS::CScf, hotel);
        terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(whole(170)));
        terms.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
        EXPECT_GT(add_card(terms), 0);
        Record<DBLI::Stored> list;
        EXPECT_GT(store_record(list.set(DBLI::LINR, 3).set(DBLI::currency, "US"), 0), 0);
        // A price for ZUC in another currency than the firm's own. The town is given this list
        // below.
        Record<DBLP::Stored> listed;
        listed.set(DBLP::price_list, 3).set(DBLP::article, find_record(DBMG::by_code("ZUC")).id);
        EXPECT_GT(store_record(listed.set(DBLP::price, euro(whole(33))).set(DBLP::currency, "US"), 0), 0);
        change(DBCF::by_code(town), [](auto& customer) {
            customer.set(DBCF::CFli, 3).set(DBCF::CFai, "N3.5").set(DBCF::CFAG, "A1");
        });
        // One customer and one supplier have the foreign currency, so that both sales and
        // purchases meet it.
        change(
            DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFva, "US").set(DBCF::CFsp, true); });
        change(DBCF::by_code("F00005"), [](auto& supplier) { supplier.set(DBCF::CFva, "US"); });
        Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
        EXPECT_GT(store_record(codes.set(TBXF::bank_receipt_charge, euro(whole(3))), 1), 0);
        // The record was changed in its archive; this renews what the program holds of it in
        // `zrt_udp`.
        EXPECT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
        // Holds for the hotel until `last_agreed`. `correct_head` types the code under just these
        // two conditions.
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACcl, hotel).set(DBAC::ACal, last_agreed);
        agreement.head.set(DBAC::ACgr, "K8");
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(whole(21)));
        EXPECT_GT(add_card(agreement), 0);
    }

    // ---- The corrections

    History correct_at_random(int cards)
    {
        // One card in four is a movement, one an entry and two are trades. After each, up to two
        // cards of those made so far are taken up again.
        for (int made = 0; made < cards; ++made) {
            switch (below(4)) {
            case 0:
                add_movement();
                break;
            case 1:
                add_entry();
                break;
            default:
                add_trade();
            }
            for (int earlier = below(3); earlier > 0 && !done.cards.empty(); --earlier)
                go_back_to(static_cast<std::size_t>(below(static_cast<int>(done.cards.size()))));
        }
        // Done when all deeds are over, for a later deed may still change a card. Deleted cards
        // were looked at in `remove`, while they could still be read.
        for (Typed& typed : done.cards)
            look_at(typed);
        return done;
    }

    void type_afresh(const History& history)
    {
        // A copy, because each card gets the number that it has in this firm, which the steps to
        // confirm or delete it then use.
        std::vector<Typed> cards = history.cards;
        for (const auto& [deed, place] : history.steps) {
            Typed& typed = cards[place];
            if (deed == Step::type)
                typed.number = type_card(typed);
            else if (deed == Step::confirm)
                confirm(typed);
            else
                EXPECT_GE(DBXDeleteFiles(archive(typed.archive), typed.number), 0) << typed.number;
        }
    }

    // The month's end: what was delivered is invoiced, and the agents get their part.
    void close_month()
    {
        // The customers come in a fixed order, so that their invoices have the same numbers in
        // both firms.
        for (const std::string_view customer : {bar, hotel, town}) {
            std::vector<Document> notes;
            for (const auto& head : scan(DBDF::by_party(customer)))
                if (get_stato_docfisc(head) == DocumentState::to_invoice) {
                    EXPECT_GE(read_card(head.id, notes.emplace_back()), 0);
                }
            // The last day of March, or the day of the latest confirmed card if that is later, so
            // that no invoice is dated before it.
            invoiced(notes, std::max(first_day, march(31)));
        }
        // Run after the invoices are made, so that it finds them too.
        EXPECT_GE(CommissionGenerationPanel().run({}), 0);
    }

    // ---- The books

    Books books()
    {
        // Heads with rows go through `add_cards`, single records through `add_records`. Fees and
        // lots have functions of their own, because their numbers differ between the firms. The
        // order of the calls has no effect, as the books are sorted by their keys.
        Books books;
        add_cards<DBDF::Stored, DBRI::Stored>(books, DBDF::by_internal_number());
        add_cards<DBOR::Stored, DBRO::Stored>(books, DBOR::by_internal_number());
        add_cards<DBAQ::Stored, DBRA::Stored>(books, DBAQ::by_internal_number());
        add_cards<DBMV::Stored, DBRM::Stored>(books, DBMV::by_number());
        add_cards<DBOF::Stored, DBRY::Stored>(books, DBOF::by_internal_number());
        add_cards<DBPN::Stored, DBRN::Stored>(books, DBPN::by_number());
        add_cards<DBPA::Stored, DBRP::Stored>(books, DBPA::by_number());
        add_cards<DBCE::Stored, DBRC::Stored>(books, DBCE::by_entry());
        add_fees(books);
        add_lots(books);
        add_records(books, DBFD::by_number());
        add_records(books, DBEF::by_number());
        add_records(books, DBPR::by_number());
        add_records(books, DBMG::by_code());
        add_records(books, DBCF::by_code());
        add_records(books, DBSK::by_code());
        add_records(books, TBRV::by_code());
        return books;
    }

private:
    // Google Test leaves this pure in its test class. A firm is made as an object within a test
    // and isn't run as one, so there is nothing to do here.
    void TestBody() override { }

    // ---- What happens to the cards

    void note(Step::Deed deed, std::size_t card)
    {
        // In the order of `Step::Deed`, whose value is the index.
        constexpr std::string_view words[] = {"typed", "confirmed", "deleted"};
        done.steps.push_back({deed, card});
        tell(done.cards[card], words[deed]);
    }
    void tell(Typed& typed, std::string_view deed)
    {
        // One count for all deeds, corrections included, so that any two moments in the history
        // can be compared.
        typed.changed_at = ++deeds;
        typed.parties.insert(typed.party);
        done.told += code_text(typed.archive) + ' ' + std::to_string(typed.number) + ' ';
        (done.told += deed) += std::exchange(story, {}) + '\n';
    }
    void add(const Typed& typed)
    {
        // The card is in the list before it is noted, as `note` works on its place there.
        // `typed_at` comes from the count after that, so whatever was corrected before this call
        // belongs to the typing.
        done.cards.push_back(typed);
        note(Step::type, done.cards.size() - 1);
        done.cards.back().typed_at = deeds;
    }
    void add_movement()
    {
        Typed typed {.archive = DBMV::code};
        Movement movement = any_movement();
        if (Typed* const order = below(2) ? order_to_deliver(DBAQ::code) : nullptr) {
            // Emptied for the rows that the order brings when the movement is typed.
            movement.rows.clear();
            movement.head.set(DBMV::kind, DBMV::load);
            // The number by which the supplier knows the order, and not that of the record, which
            // may be another in the fresh firm.
            typed.order = record_by_id<DBAQ::Stored>(order->number)[DBAQ::number];
        }
        typed.number = type_movement(movement, typed.order);
        EXPECT_GT(typed.number, 0);
        add(typed);
    }
    void add_entry()
    {
        // What was drawn for the entry isn't kept here: `look_at` reads it back from the books.
        Typed typed {.archive = DBPN::code};
        typed.number = Typist::type_entry(any_entry());
        EXPECT_GT(typed.number, 0);
        add(typed);
    }
    void add_trade()
    {
        Typed typed = any_card();
        if (Typed* const order
            = typed.archive == DBDF::code && below(2) ? order_to_deliver(DBOR::code) : nullptr) {
            typed.comes_back = order->comes_back;
            // Drawn again now that the order is known: returns may also become a credit note.
            typed.type = type_of_delivery(typed);
            typed.order = record_by_id<DBOR::Stored>(order->number)[DBOR::number];
        }
        Sheet sheet(archive(typed.archive));
        sheet.card.start_new();
        type_head(sheet, typed);
        // Read from the sheet, because an order brings its own party in place of the drawn one.
        typed.party = sheet.text(typed.fields->head.party);
        // The rows that the order has brought become the first lines, so that line i is row i + 1
        // of the sheet from here on.
        for (const Row& row : sheet.fields().rows())
            typed.lines.push_back({.article = row[DBRI::article],
                .unit = row[DBRI::unit],
                .quantity = row[DBRI::quantity].typed(),
                .comes = Line::Comes::from_order});
        // A delivery already has rows and gets one more at most; any other card needs at least
        // one.
        for (int rows = typed.order != 0 ? below(2) : 1 + below(3); rows > 0; --rows)
            add_line(sheet, typed);
        correct(sheet, typed, below(9));
        typed.number = save(sheet, typed);
        // Saved and opened again before it is added, so the history has this as one typing.
        if (below(2) == 0)
            correct_again(typed);
        add(typed);
        if (below(2) == 0)
            confirm_now(done.cards.size() - 1);
        if (typed.order == 0 && below(4) == 0) {
            EXPECT_GE(sheet.card.show(typed.number), 0);
            sheet.card.start_copy();
            // Taken from the list and not from `typed`, which knows nothing of a correction made
            // after the confirmation. The copy starts as a card of its own, not yet confirmed.
            typed = done.cards.back();
            typed.is_confirmed = false;
            EXPECT_EQ(choose(sheet, typed.fields->head.date, typed.date), 0);
            const std::string copied_type = typed.type;
            correct(sheet, typed, 1);
            // What is sold again after its credit note belongs to the same sale, and has its terms.
            if (copied_type == "NC" && typed.type != copied_type) {
                EXPECT_EQ(type(sheet, typed.fields->head.type, typed.type = copied_type), 0);
            }
            typed.number = save(sheet, typed);
            add(typed);
        }
    }
    // Whole, or some of it once its quantities are corrected. One with an agreement isn't delivered, for that
    // may end before its goods leave.
    Typed* order_to_deliver(Code archive)
    {
        for (Typed& typed : done.cards)
            if (typed.archive == archive && typed.is_confirmed && typed.number != 0
                && (archive != DBOR::code || !typed.terms.contains(DBOR::agreement))
                && !std::exchange(typed.is_delivered, true))
                return &typed;
        return nullptr;
    }
    void confirm_now(std::size_t place)
    {
        Typed& typed = done.cards[place];
        // Quotes aren't confirmed, nor is a card of a day before that of the latest confirmed one.
        if (typed.archive == DBOF::code || typed.is_confirmed || typed.date < first_day)
            return;
        confirm(typed);
        note(Step::confirm, place);
        if (below(2) == 0) {
            correct_again(typed);
            tell(typed, "corrected");
        }
    }
    void go_back_to(std::size_t place)
    {
        Typed& typed = done.cards[place];
        if (typed.number == 0)
            return;
        const bool is_trade = typed.fields != nullptr;
        // One time in six it is deleted, unless it is a confirmed document. Of the trades that are
        // left a third is confirmed, and the rest is corrected; movements and entries are
        // corrected without that draw.
        if (below(6) == 0 && !(typed.archive == DBDF::code && typed.is_confirmed))
            return remove(place);
        if (is_trade && below(3) == 0)
            return confirm_now(place);
        if (is_trade)
            correct_again(typed);
        else if (typed.archive == DBMV::code)
            correct_movement(typed.number);
        else
            correct_entry(typed.number);
        tell(typed, "corrected");
    }
    // What is refused stays.
    void remove(std::size_t place)
    {
        Typed& typed = done.cards[place];
        // Before the deletion, since the fresh firm must type this card as well and nothing could
        // be read afterwards.
        look_at(typed);
        if (DBXDeleteFiles(archive(typed.archive), typed.number) < 0)
            return;
        for (GeneralRow& row : typed.entry.rows)
            row.open_item.clear();  // its invoice may be another's by the end
        note(Step::remove, place);
        // After `note`, which still tells the number.
        typed.number = 0;
    }
    // By the places of its articles
    static std::map<int, Lots> lots_of(std::int32_t movement)
    {
        std::map<int, Lots> lots;
        EXPECT_GE(lotti2dds(movement, lots), 0);
        for (auto& [row, of_row] : lots)
            for (LotEntry& lot : of_row)
                lot.number = 0;  // it is another in a fresh firm
        return lots;
    }
    // Whether a paper before it, from which it may have its terms, isn't as it was then.
    bool was_corrected_before(const Typed& typed) const
    {
        // A paper counts if this card could have taken terms from it: for goods that go back to a
        // supplier, a movement typed before the card's last change; otherwise an earlier card that
        // has ever had the same party, an order if this delivers one and another card if not.
        const auto gives_terms = [&](const Typed& other) {
            if (rules::is_supplier(typed.party))  // the cost of a load, whichever was typed first
                return other.archive == DBMV::code && other.typed_at < typed.changed_at;
            const bool is_of_its_kind = (other.archive == DBOR::code) == (typed.order != 0);
            return other.typed_at < typed.typed_at && other.parties.contains(typed.party)
                && (is_of_its_kind || typed.comes_back);
        };
        // With an order typed at deed 4, its delivery at 7 and a correction of the order at 9, 9
        // is after 7 and 4 before it: the fresh firm would deliver the corrected order, so the
        // delivery's former terms must be given to it.
        return std::ranges::any_of(done.cards,
            [&](const Typed& other) { return other.changed_at > typed.typed_at && gives_terms(other); });
    }
    // Else it goes back at an average, which its own movement has changed by now.
    static bool was_loaded(RecordView<DBRI::Stored> row, std::int32_t movement)
    {
        const auto head = record_by_id<DBMV::Stored>(movement);
        rules::StockLayers loads;
        // The loads up to the day of the movement are gathered, and one of the same supplier must
        // have a cost among them.
        EXPECT_GE(
            read_loads(row[DBRI::article], rules::year_in_view(), head[DBMV::date], movement, loads), 0);
        return newest_cost(loads, head[DBMV::party]).has_value();
    }
    void look_at_document(Typed& typed) const
    {
        Document document;
        EXPECT_GE(read_card(typed.number, document), 0);
        const std::int32_t movement = find_record(DBMV::by_document(typed.number)).id;
        typed.lots = lots_of(movement);
        const bool takes_back = document.head[DBDF::takes_back];  // an invoice, which it was copied from
        if (takes_back)
            typed.collection = document.head[DBDF::collection];
        const bool goes_back = rules::is_supplier(typed.party),
                   has_former_terms = takes_back || was_corrected_before(typed);
        for (std::size_t i = 0; i < typed.lines.size(); ++i) {
            const auto& row = document.rows.at(i);
            // The lines that take their terms from an earlier paper: goods that go back, credit
            // notes, negative quantities and rows of an order. The others are priced from the
            // article and the party, which the fresh firm does itself.
            const bool takes_terms = goes_back || typed.type == "NC" || row[DBRI::quantity].sign() < 0
                || typed.lines[i].comes == Line::Comes::from_order;
            // Given just where the source has changed or no load can be found. Elsewhere the fresh
            // firm must find the same terms alone, and giving them would hide a difference.
            if (takes_terms && (has_former_terms || (goes_back && !was_loaded(row, movement))))
                typed.lines[i].given = {row[DBRI::price], row[DBRI::discount], row[DBRI::agent],
                    row[DBRI::fixed_commission], row[DBRI::variable_commission]};
        }
        if (!has_former_terms)
            return;
        const OfHead& head = typed.fields->head;
        // The head of an order may have changed after this delivery, so the four terms that came
        // from it are typed as the document has them.
        if (typed.order != 0)
            for (const Field& term :
                std::initializer_list<Field> {head.currency, head.payment, head.discount, head.agent})
                typed.terms[term] = stored::text(term.in(document.head.bytes()));
        if (goes_back) {
            // Kept for its costs, which `type_card` puts into the new movement. For other
            // documents the movement stays empty.
            EXPECT_GE(read_card(movement, typed.movement), 0);
        }
    }
    void look_at(Typed& typed) const
    {
        // A deleted card has number 0 and keeps what was read before it went. Orders and quotes
        // need nothing from the books: their sheets told all of it.
        if (typed.number != 0 && typed.archive == DBDF::code)
            look_at_document(typed);
        if (typed.number != 0 && typed.archive == DBMV::code) {
            EXPECT_GE(read_card(typed.number, typed.movement), 0);
            typed.lots = lots_of(typed.number);
        }
        if (typed.number != 0 && typed.archive == DBPN::code) {
            EXPECT_GE(read_entry(typed.number, typed.entry), 0);
        }
    }
    std::int32_t type_card(const Typed& typed)
    {
        // Stated before anything is typed, because the save asks for the lots.
        stated_lots = typed.lots;
        if (typed.archive == DBMV::code || typed.archive == DBPN::code) {
            const std::int32_t number = typed.archive == DBMV::code
                ? type_movement(typed.movement, typed.order)
                : type_entry(typed.entry);
            EXPECT_GT(number, 0);
            return number;
        }
        Sheet sheet(archive(typed.archive));
        sheet.card.start_new();
        type_head(sheet, typed);
        // After the head, since the party brings terms of its own that these replace, and before
        // the lines, which are priced under them.
        for (const auto& [field, text] : typed.terms)
            EXPECT_EQ(type(sheet, field, text), 0) << text;
        for (std::size_t place = 0; place < typed.lines.size(); ++place)
            type_line(sheet, typed, place);
        if (typed.collection) {
            EXPECT_EQ(sheet.enter(DBDF::collection, *typed.collection), 0);
        }
        const std::int32_t number = save(sheet, typed);
        // The movement exists once the document is saved, so its costs are corrected afterwards.
        // Its rows are empty unless `look_at_document` has read them.
        if (typed.archive == DBDF::code && !typed.movement.rows.empty())
            take_costs_of_loads(find_record(DBMV::by_document(number)).id, typed.movement);
        return number;
    }
    // Of what went back to their supplier they may have been corrected since.
    static void take_costs_of_loads(std::int32_t number, const Movement& in_the_end)
    {
        const auto take = [&](Movement& movement) {
            // Copied by place, so both movements must have their rows in the same order; `at`
            // throws if the former has fewer.
            for (std::size_t i = 0; i < movement.rows.size(); ++i)
                for (const auto& value : {DBRM::unit_value, DBRM::fiscal_value, DBRM::value_with_vat})
                    movement.rows[i].set(value, in_the_end.rows.at(i)[value]);
            return 0;
        };
        EXPECT_GT((change_card<DBMV::Stored, DBRM::Stored>(number, take)), 0);
    }

    Typed any_card()
    {
        Typed typed;
        // Half of the cards are documents; the other half is shared by sales orders, purchase
        // orders and quotes.
        static constexpr std::pair<Code, const TradeFields*> kinds[]
            = {{DBDF::code, &document_fields}, {DBDF::code, &document_fields}, {DBDF::code, &document_fields},
                {DBOR::code, &Selling::fields}, {DBAQ::code, &Buying::fields}, {DBOF::code, &quote_fields}};
        std::tie(typed.archive, typed.fields) = kinds[below(std::size(kinds))];
        typed.type = typed.archive == DBDF::code ? one_of({"FT", "DT", "NC"}) : "";
        if (typed.archive != DBOF::code || below(2) == 0)  // a quote's reader may be no customer yet
            typed.party = any_party(typed);
        typed.date = any_day();
        typed.comes_back = typed.archive == DBOR::code && below(3) == 0;
        if (typed.archive == DBOR::code && below(2) == 0)
            typed.deposit = Dec(1001 + below(9000), 2);
        return typed;
    }
    std::string any_party(const Typed& typed)
    {
        // One delivery note in four goes to a supplier, unless it delivers an order, whose party
        // is fixed.
        const bool may_go_back = typed.type == "DT" && typed.order == 0;
        return typed.fields->buys || (may_go_back && below(4) == 0) ? one_of({"F00004", "F00005"})
                                                                    : one_of({"C00001", "C00002", "C00003"});
    }

    void type_head(Sheet& sheet, const Typed& typed)
    {
        const OfHead& head = typed.fields->head;
        // The date and the type come before the party, so that what the party brings is already
        // worked out for them.
        EXPECT_EQ(choose(sheet, head.date, typed.date), 0);
        if (!typed.type.empty()) {
            EXPECT_EQ(type(sheet, head.type, typed.type), 0);
        }
        if (typed.order != 0) {
            EXPECT_EQ(choose(sheet, DBDF::FM01::BOND, typed.order), 0);
            EXPECT_EQ(type(sheet, head.type, typed.type), 0);  // the order may want another
            // At the first typing there are no lines yet, and all that the order brings is taken.
            // Afresh the order may have rows that it got later, so the count tells how many of
            // them are this card's.
            if (!typed.lines.empty())
                leave_to_others(
                    sheet, std::ranges::count(typed.lines, Line::Comes::from_order, &Line::comes));
        } else {
            EXPECT_EQ(type(sheet, head.party, typed.party), 0);
        }
    }

    // What wasn't typed is as the article or the kit brings it.
    void type_figures(const Typed& typed, Row& row, const Line& line)
    {
        const OfRow& field = typed.fields->row;
        // Unit, quantity, price and discount are typed in this order, as each may change those
        // after it. What the row shows already isn't typed again.
        if (row[field.unit] != line.unit) {
            EXPECT_EQ(enter(row, field.unit, line.unit), 0);
        }
        if (row[field.quantity].typed() != line.quantity) {
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
        }
        if (line.given) {
            // Price and discount are put in as they were, and the quantity is entered once more to
            // work out the row from them. The agent and the commissions follow, so that the
            // entering can't replace them.
            row.set(field.price, line.given->price);
            row.set(field.discount, line.given->discount);
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
            row.set(field.agent, line.given->agent);
            row.set(field.fixed_commission, line.given->fixed_commission);
            row.set(field.variable_commission, line.given->variable_commission);
        }
        // After the given terms, so that a price typed by hand wins over them.
        if (line.has_typed_price) {
            EXPECT_EQ(enter(row, field.price, euro(line.price)), 0);
        }
        if (line.has_typed_discount) {
            EXPECT_EQ(enter(row, field.discount, line.discount), 0);
        }
    }
    void type_line(Sheet& sheet, const Typed& typed, std::size_t place)
    {
        const Line& line = typed.lines[place];
        Rows& rows = sheet.fields().rows();
        const int number = static_cast<int>(place) + 1;
        if (line.comes != Line::Comes::with_kit && line.comes != Line::Comes::from_order) {
            // The sheet may already have an empty row at this place; one is added when the number
            // lies beyond the last.
            Row& row = number > rows.count() ? rows.add() : rows[number];
            const bool is_kit = line.comes == Line::Comes::with_next;
            EXPECT_EQ(enter(row, typed.fields->row.article, is_kit ? "BAR" : line.article), 0);
            // A line of work has no article that would bring a description, so one is typed.
            if (line.article == "#") {
                EXPECT_EQ(enter(row, typed.fields->row.description, "Montaggio"), 0);
            }
            rows.close_gaps();
        }
        // The row is looked up again by its number, because a kit adds rows and closing the gaps
        // may move them.
        type_figures(typed, rows[number], line);
        sheet.card.settle();
    }

    std::string type_of_delivery(const Typed& typed)
    {
        return typed.comes_back ? one_of({"FT", "DT", "NC"}) : one_of({"FT", "DT"});
    }
    Dec any_quantity(const Typed& typed, int limit)
    {
        const int pieces = 1 + below(limit);
        // An order of returns has negative quantities throughout, and its deliveries have them
        // half of the time: a draw of 5 is then -5.
        return whole(typed.comes_back && (typed.archive == DBOR::code || below(2)) ? -pieces : pieces);
    }

    Line any_line(const Typed& typed)
    {
        Line line;
        // Work occurs on documents that deliver no order. It has no unit, and its price is typed
        // each time, since no article brings one.
        const bool is_work = typed.archive == DBDF::code && typed.order == 0 && below(5) == 0;
        line.article = is_work ? "#" : one_of({"MAC", "TAZ", "ZUC"});
        line.unit = is_work ? "" : line.article == "MAC" ? one_of({"PZ", "SC"}) : "CF";
        line.quantity = any_quantity(typed, 9);
        line.has_typed_price = is_work || below(4) == 0;
        line.price = Dec(1001 + below(9000), 2);
        return line;
    }
    void add_line(Sheet& sheet, Typed& typed)
    {
        // A kit is typed on sales cards that don't keep codes and aren't returns, one time in
        // five. It stands as two lines, 2 TAZ and 1 MAC: the first is typed here with the kit's
        // code, the second below, where just its figures are corrected.
        if (!typed.fields->buys && !typed.fields->keeps_codes && !typed.comes_back && below(5) == 0) {
            typed.lines.push_back(
                {.article = "TAZ", .unit = "CF", .quantity = whole(2), .comes = Line::Comes::with_next});
            typed.lines.push_back(
                {.article = "MAC", .unit = "PZ", .quantity = whole(1), .comes = Line::Comes::with_kit});
            type_line(sheet, typed, typed.lines.size() - 2);
        } else {
            typed.lines.push_back(any_line(typed));
        }
        type_line(sheet, typed, typed.lines.size() - 1);
    }

    // ---- One correction

    void correct(Sheet& sheet, Typed& typed, int corrections)
    {
        for (; corrections > 0; --corrections) {
            below(2) == 0 ? correct_head(sheet, typed) : correct_row(sheet, typed);
            sheet.card.settle();
            // Cards without an agreement have a field of length 0 for it.
            if (const Field agreement = typed.fields->head.agreement; agreement.length > 0) {
                typed.terms.erase(agreement);  // a slip takes it away, and brings it back once corrected
                if (const std::string code = sheet.text(agreement); !code.empty())
                    typed.terms[agreement] = code;
            }
            // One correction can change other rows, as a new party or agreement does, so all
            // prices and discounts are read back. Lines and rows must agree in number and order
            // for this.
            for (std::size_t i = 0; i < typed.lines.size(); ++i) {
                const Row& row = sheet.fields().rows()[static_cast<int>(i) + 1];
                typed.lines[i].price = row[typed.fields->row.price].euro;
                typed.lines[i].discount = row[typed.fields->row.discount];
                if (typed.comes_back)  // the kind of the document gives it its sign
                    typed.lines[i].quantity = row[typed.fields->row.quantity].typed();
            }
        }
    }
    void correct_again(Typed& typed)
    {
        Sheet sheet(archive(typed.archive));
        sheet.edit(typed.number);
        correct(sheet, typed, 1 + below(4));
        save(sheet, typed);
    }

    void type_term(Sheet& sheet, Typed& typed, FieldId field, const std::string& text)
    {
        // A later text for the same field replaces the earlier, so the last one is typed afresh.
        typed.terms[field] = text;
        EXPECT_EQ(type(sheet, field, text), 0) << text;
    }

    void correct_head(Sheet& sheet, Typed& typed)
    {
        const OfHead& head = typed.fields->head;
        // The index is also the case below, so list and switch must change together. A field that
        // stands twice is corrected twice as often; the last place asks for the lock of the
        // discount and types the agreement.
        const FieldId fields[] = {head.party, head.party, head.date, head.currency, head.payment,
            head.discount, head.agent, head.type, head.discount};  // an agreement changes prices, too
        const int place = below(std::size(fields));
        if (sheet.card.lock_of(fields[place]) != 0)
            return;
        switch (place) {
        case 0:
        case 1:
            // The party of an order that has a delivery, and of the delivery itself, is held by
            // the other card.
            if (typed.order != 0 || typed.is_delivered)
                break;
            // One time in four the party is emptied first, as by a slip, so that its terms go and
            // come again.
            if (below(4) == 0) {
                EXPECT_EQ(type(sheet, head.party, ""), 0);
            }
            typed.party = any_party(typed);
            EXPECT_EQ(type(sheet, head.party, typed.party), 0);
            break;
        case 2:
            // A confirmed card keeps its day, by which `first_day` has been set.
            if (!typed.is_confirmed) {
                typed.date = any_day();
                EXPECT_EQ(choose(sheet, head.date, typed.date), 0);
            }
            break;
        case 3:
            if (typed.is_delivered && typed.deposit != Dec())  // it is in the money that was paid
                break;
            type_term(sheet, typed, head.currency, one_of({"", "US"}));
            break;
        case 4:
            type_term(sheet, typed, head.payment, one_of({"BB30", "RB3060", "BB"}));
            break;
        case 5:
            type_term(sheet, typed, head.discount, one_of({"3", "4+2"}));
            break;
        case 6:
            if (head.agent.length > 0)
                type_term(sheet, typed, head.agent, one_of({"A1", "A2"}));
            break;
        case 7:
            if (!typed.type.empty() && !typed.is_confirmed && !rules::is_supplier(typed.party)) {
                typed.type = typed.order != 0 ? type_of_delivery(typed) : one_of({"FT", "DT", "NC"});
                EXPECT_EQ(type(sheet, head.type, typed.type), 0);
            }
            break;
        default:
            if (head.agreement.length > 0 && !typed.is_delivered && typed.party == hotel
                && typed.date <= last_agreed)
                type_term(sheet, typed, head.agreement, "GARA");
        }
    }

    void correct_row(Sheet& sheet, Typed& typed)
    {
        const OfRow& field = typed.fields->row;
        Rows& rows = sheet.fields().rows();
        // Needs at least one line to draw from; the removal below therefore leaves the last one.
        const int place = below(static_cast<int>(typed.lines.size()));
        Line& line = typed.lines[static_cast<std::size_t>(place)];
        Row& row = rows[place + 1];
        // Parts of a kit, rows of an order and the rows of a delivered order depend on another
        // line or card, so their article can't be changed or removed.
        const bool is_alone = line.comes == Line::Comes::by_itself && !typed.is_delivered;
        // As in `correct_head`, the index is the case. The 0 stands for the lots, which aren't a
        // field of the row.
        const FieldId fields[] = {field.quantity, field.quantity, field.article, field.unit, field.article,
            field.discount, field.price, 0, field.price};  // one more row changes the total, too
        const int what = below(std::size(fields));
        if (std::as_const<forms::RowSource>(rows).lock_of(place + 1, fields[what]) != 0)
            return;
        switch (what) {
        case 0:
        case 1:
            line.quantity = any_quantity(typed, 20);
            EXPECT_EQ(enter(row, field.quantity, rules::RowQuantity(line.quantity)), 0);
            break;
        case 2:
            if (const Line other = any_line(typed); is_alone && other.article != line.article) {
                // The whole line is replaced, marks included, since nothing typed for the former
                // article holds for the new one.
                line = other;
                type_line(sheet, typed, static_cast<std::size_t>(place));
            }
            break;
        case 3:
            if (line.article == "MAC" && line.comes != Line::Comes::from_order) {
                EXPECT_EQ(enter(row, field.unit, line.unit = one_of({"PZ", "SC"})), 0);
            }
            break;
        case 4:
            if (is_alone && typed.lines.size() > 1) {
                rows.remove(row);
                // Taken out of the sheet and the lines alike, or the places of all later rows
                // would be off by one.
                typed.lines.erase(typed.lines.begin() + place);
            }
            break;
        case 5:
            line.has_typed_discount = true;
            EXPECT_EQ(enter(row, field.discount, line.discount = one_of({"", "5", "10+3"})), 0);
            break;
        case 6:
            line.has_typed_price = true;
            EXPECT_EQ(enter(row, field.price, euro(Dec(1001 + below(9000), 2))), 0);
            break;
        case 7:
            row.extra<KeptLots>().lots.clear();  // the save asks for others
            break;
        default:
            add_line(sheet, typed);
        }
    }

    // From the day of the last confirmed document on.
    DayNumber any_day() { return static_cast<DayNumber>(first_day + below(3)); }

    // Used by both firms, so that `first_day` moves in the same way and the month is closed on the
    // same day.
    void confirm(Typed& typed)
    {
        const std::int32_t number = typed.number;
        Result confirmed;
        if (typed.archive == DBDF::code)
            confirmed = confirm_document(number, {{}, [](const Document&) { return true; }});
        else if (typed.archive == DBOR::code)
            confirmed = confirm_order<Selling>(number);
        else
            confirmed = confirm_order<Buying>(number);
        EXPECT_GE(confirmed, 0) << refusal_in_words(confirmed);
        typed.is_confirmed = true;
        first_day = std::max(first_day, typed.date);
    }

    // The deposit is typed last: it is money of the currency that the order has in the end.
    std::int32_t save(Sheet& sheet, const Typed& typed)
    {
        if (typed.deposit != Dec()) {
            EXPECT_EQ(sheet.enter(DBOR::down_payment, euro(typed.deposit)), 0);
        }
        const std::int32_t saved = try_to_save(sheet);
        EXPECT_GT(saved, 0) << refusal_in_words(saved);
        return saved;
    }

    static void add(
        Books& books, Value value, const std::vector<Kt2DataItem>& layout, std::span<const std::byte> record)
    {
        // Walks the fields of the archive's layout. `value` is a copy that keeps its card and row
        // while the field changes. Blank fields are left out, so a blank and a field that isn't
        // there are the same to the test.
        for (const Kt2DataItem& item : layout) {
            auto bytes = record.subspan(item.offset, item.length);
            // A field of 16 bytes that isn't text holds two values; the latter 8 are read as a
            // fixed number.
            const bool is_pair = item.type != item_type::text && item.length == 2 * pair_half;
            if (is_pair)
                bytes = bytes.subspan(pair_half);  // these books are in euro
            value.place.second = item.id;
            if (!stored::is_blank(bytes, is_pair ? item_type::fixed : item.type))
                books[value] = as_text(bytes, is_pair ? item_type::fixed : item.type);
        }
    }
    // The record comes as a copy, so what is forgotten for the comparison stays in the firm.
    template <class Of> void add_record(Books& books, std::int32_t number, Record<Of> record)
    {
        Differences::forget(record);
        add(books, {{Of::code, 0}, number}, archive(Of::code).layout, record.bytes());
    }
    template <class Of> void add_records(Books& books, const KeyValue<Of>& key)
    {
        for (const auto& record : scan(key))
            add_record<Of>(books, record.id, record);
    }
    // In the order of their invoices: parts of one instalment may have been paid in any
    void add_fees(Books& books)
    {
        std::vector<Record<DBPM::Stored>> fees;
        for (const auto& fee : scan(DBPM::by_entry()))
            fees.emplace_back(fee.bytes());
        // Within an instalment the paid parts come first, since false sorts before true, and then
        // by the day of payment. The place in this order stands in for the number.
        std::ranges::stable_sort(fees, {}, [](const auto& fee) {
            return std::tuple(std::int32_t(fee[DBPM::entry]), std::int32_t(fee[DBPM::instalment]),
                fee.blank(DBPM::paid_on), DayNumber(fee[DBPM::paid_on]));
        });
        for (std::int32_t place = 0; const auto& fee : fees)
            add_record<DBPM::Stored>(books, ++place, fee);
    }
    // What each movement has of them, and what that leaves. One that was named by a slip stays, and is empty.
    void add_lots(Books& books)
    {
        for (std::int32_t place = 0; const auto& lot : scan(DBLO::by_article()))
            if (!lot.blank(DBLO::loaded) || !lot.blank(DBLO::unloaded))
                add_record<DBLO::Stored>(books, ++place, lot);
        for (const auto& movement : scan(DBMV::by_number())) {
            const std::int32_t number = get_mlnumint_from_mvnumint(movement.id);
            // No lots belong to this movement.
            if (number == 0)
                continue;
            add_record<DBML::Stored>(books, movement.id, record_by_id<DBML::Stored>(number));
            for (const auto& [row, lots] : lots_of(movement.id))
                for (const LotEntry& lot : lots)
                    books[{{DBML::code, DBRT::lot.id}, movement.id, row}]
                        += lot.code + ' ' + lot.quantity.at(2).text() + ' ';
        }
    }
    template <class Head, class Row> void add_cards(Books& books, const KeyValue<Head>& key)
    {
        std::int32_t assets = 0;
        for (const auto& head : scan(key)) {
            WholeCard<Head, Row> card;
            EXPECT_GE(read_card(head.id, card), 0);
            Differences::forget(card.head);
            // Assets are numbered by their place in the key, as their own numbers differ between
            // the firms. The other heads must have the same number in both.
            const std::int32_t number = Head::code == DBCE::code ? ++assets : head.id;
            add(books, {{Head::code, 0}, number}, archive(Head::code).layout, card.head.bytes());
            for (int place = 1; auto& row : card.rows) {
                Differences::forget(row);
                add(books, {{Row::code, 0}, number, place++}, archive(Head::code).row_layout, row.bytes());
            }
        }
    }

    const DayNumber last_agreed = march(16);
    // Moved on by `confirm`. New days are drawn from here on, and the month isn't closed before
    // it.
    DayNumber first_day = march(10);
    History done;
    // The clock of the history, against which `typed_at` and `changed_at` are set.
    int deeds = 0;
};

}

// The parameter is the seed of both firms.
class CorrectedBooks : public testing::TestWithParam<unsigned> { };

TEST_P(CorrectedBooks, are_as_good_as_typed_afresh)
{
    History history;
    Books corrected, afresh;
    {
        // Each firm lives in a block of its own, so the first is gone before the second is made;
        // both use the program's global state. Only the history and the books outlast them.
        Firm firm(GetParam());
        history = firm.correct_at_random(30);
        firm.close_month();
        corrected = firm.books();
    }
    {
        Firm firm(GetParam());
        firm.type_afresh(history);
        firm.close_month();
        afresh = firm.books();
    }
    int shown = 0;
    // Gives `corrected` an empty text for whatever only `afresh` has, so that the one loop below
    // sees the differences of both sides; there `afresh[value]` does the same the other way round.
    for (const auto& [value, text] : afresh)
        corrected[value];  // blank there
    // The first 19 differences are shown. Those after them are left out, and the test has failed
    // by then.
    for (const auto& [value, text] : corrected)
        if (text != afresh[value] && ++shown < 20)
            ADD_FAILURE() << code_text(value.place.first) << ' ' << value.card << '/' << value.row << ' '
                          << code_text(value.place.second) << " is " << text << " and not " << afresh[value];
    if (HasFailure())
        std::cout << history.told;
}

INSTANTIATE_TEST_SUITE_P(Seeds, CorrectedBooks, seeds(8));
// A credit note goes to another customer, once the sale that it took back was corrected; goods go to a
// customer after all, and not back to their supplier.
INSTANTIATE_TEST_SUITE_P(Rare, CorrectedBooks, testing::Values(11U, 86U));

}
