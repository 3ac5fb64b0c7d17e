// The card of a document, a quote, an order or a purchase: its party comes into the head, articles become
// rows, and the foot follows every change. A card names its fields, and adds what is its own after calling
// these rules.
#pragma once

#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "norvo/trade/offered_prices.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/row_windows.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBDF.h"

#include <set>

namespace norvo {

// The fields that only the card's forms have. Any may be left out.
struct TradeForms {
    using Amount = Role<rules::LireEuro>;

    Amount row_amount {};  // columns of the rows
    Role<rules::Dec> on_hand {}, committed {}, on_order {};
    Amount goods {}, expenses {};                                  // among the totals
    Role<std::string> summary_code {};                             // the table of the VAT summary
    Amount summary_gross {}, summary_net {}, summary_discount {};  // a card may do without these
    Amount summary_taxable {}, summary_vat {};
    Role<holds::Date> due_date {};  // the table of the due dates
    Amount due_amount {};
    Role<std::string> due_kind {};
};

// The fields of the forms that show one advance invoice.
struct AdvanceFields {
    Field document, number, date, taxable, vat_code, vat;
};

class TradeCard : public CardLogic, private TradeRows {
public:
    void rules(Rules& table) override;
    void row_rules(RowRules& table) override;
    void new_card(bool copy) override;
    void filled_from_template() override { has_former_terms = true; }
    void to_form(bool copy) override;
    void to_card() override;
    void locked() override { take_what_changed_since(); }
    std::int32_t check() override;
    Result still_right() override;
    std::string about(const Row& row) override;

protected:
    TradeCard(const TradeFields& fields, const TradeForms& own, std::size_t head_length);

    // The work finds in `trade.head` what the forms show. Unless it refuses, the totals are worked out and
    // the forms show what it has changed.
    struct Work : std::function<std::int32_t()> {
        Work() = default;
        // One that answers nothing refuses nothing.
        template <std::invocable Doing>
        Work(Doing doing)
            : function([doing]() -> std::int32_t {
                if constexpr (std::is_void_v<std::invoke_result_t<Doing>>)
                    return doing(), 0;
                else
                    return doing();
            })
        {
        }
    };
    std::int32_t change_head(const Work& work, DueDates due = DueDates::typed_stay);
    void on_change(Rules& table, std::initializer_list<Field> fields, Work work = {},
        DueDates due = DueDates::typed_stay);
    // A field of the forms stands for one in a group of the head. To be said in `rules`.
    void stands_for(FieldId shown, const Field& group, const Field& member);

    // `group` is laid out as an advance of a sales document; its invoice's internal number fills it.
    void advance_rules(Rules& table, const AdvanceFields& shown, const Field& group);
    // It has its invoice's amounts. Answers why it can't be deducted, or 0.
    virtual std::int32_t advance_proposed(
        RecordRef<DBDF::Advance::Stored>, RecordView<DBDF::Advance::Stored> /*before*/)
    {
        return 0;
    }
    virtual void advance_code_typed(RecordRef<DBDF::Advance::Stored>) { }
    // The party follows the name; date, address and VAT number are the line.
    Heading heading_of(std::string name, std::string chip) const;

    TradeRow trade_row(const Row& row) const { return {trade.fields.row, row.values.data}; }
    KitPart kit_part(const Row& row) const;  // empty for goods that no kit has brought
    void take_from_forms();
    void take_start_values();  // instead, as a card comes: what a template has brought was typed once
    void show_head();
    void party_taken();  // by other means than its field; the head's amounts have come with him
    std::vector<std::byte> followed_head() const { return followed; }  // as it was before a change
    void take_head_as_it_is();  // its rows and amounts belong to it already
    // By `trade`, from that row to the last; the caret goes to the first quantity.
    void rows_added(int first);
    bool take_out_texts(const Row& row);  // that came with its article, if there are any
    virtual void show_row(Row& row);      // after `trade` has changed it
    void show_rows();

    // The tools of the current row, `rbut: [Testo…, Dettagli…]`. A card may have more of them.
    static constexpr Code row_tools = id("rbut");
    enum RowTool { row_text = 1, row_details };
    std::uint32_t possible_row_tools();
    void tell_discount_left_out() const;                 // of the payment, beside another one
    void tell(std::string_view text) const;              // in the foot of its window, if it has one
    void show_next_step(Code object, int button) const;  // in idle turns: the filled one of a stored card
    void follow_articles();  // in idle turns: what others have moved or changed while the card is open
    void work_on_row(int tool);
    bool row_tool_key(const platform::Event& event);  // F7 and F8
    bool may_write() const;                           // by his rights; the card may be locked all the same
    bool save_to_leave();  // before it is confirmed or printed: with the rate that it has awaited

    // A final one keeps its VAT rates and its totals until it is changed.
    virtual bool is_final() const { return false; }
    // The books have it: rows, payment and due dates stay as they were confirmed.
    virtual bool is_settled() const { return is_final(); }
    virtual bool keeps_rates() const { return is_final(); }  // of VAT
    virtual Result add_up(DueDates due) { return Upd_Castle_and_Tot(trade, totals, due); }
    // Of the head's due dates, those that only tell what is paid at once.
    virtual std::size_t due_dates_paid_at_once() const { return 0; }
    virtual void show_totals();
    virtual void show_stock(Row& row);
    bool has_stock(const Row& row);       // its article is kept in stock
    virtual void article_taken(Row&) { }  // the row has a new one
    virtual void piece_counted(Row&) { }  // one more was scanned
    virtual void follow_other_rows() { }  // after any change: what a row costs may depend on them
    // Its price was agreed elsewhere, in an order or at a till: nothing in the head changes it.
    virtual bool keeps_terms(const Row&) const { return false; }
    virtual bool has_paid_prices() const { return false; }  // another party or payment changes no total
    // Another article was typed over such a row, and now its own again: it has no more than the order still
    // has. False when that is nothing.
    virtual bool limit_to_order(stored::Place) { return true; }
    virtual void agreed_row_is_back(const Row&) { }
    // What the same order still has of another article that is typed over such a row; else empty.
    virtual std::vector<std::byte> ordered_instead(stored::Place /*agreed*/, const Article&) { return {}; }
    virtual void suit_causal() { }                               // to another party
    virtual bool has_agreed_transport() const { return false; }  // its rows give no other charge
    // It takes back what was sold on terms of then, which may have ended since.
    virtual bool takes_back() const { return false; }
    // That was one invoice, whose prices stand on any day.
    bool has_terms_of_invoice() const { return takes_back() && keeps_rates(); }
    // The party knows it: a save leaves the terms of its stored rows as they are.
    virtual bool is_confirmed() const { return is_final(); }
    virtual std::int32_t may_take_goods() const { return 0; }  // or why no other article can come in
    virtual bool may_grow(const Row&) const { return true; }   // by one more piece that is scanned

    std::vector<std::byte> head_bytes;
    Trade trade;
    rules::Totals totals;
    bool may_have_typed_due_dates = false;  // a stored card doesn't say

    std::int32_t check_agreements();
    std::int32_t check_copied_party();
    // Before the save, for what was typed below them; an order is delivered in any parts. True when it has
    // raised some.
    bool offer_least_quantities();
    enum class CopiedConditions { usual, agreed };  // those agreed in an order stay; prices are today's
    // Asked once, and only where something has changed since its original.
    void renew_copy(CopiedConditions conditions = CopiedConditions::usual);
    bool copies_same_goods = false;  // which are still to come, in boxes as large as they were
    // The accounting reason of such a head, unless somebody types another.
    virtual std::string proposed_reason(TradeHead of) const;

    std::string party_before;   // the last one taken: the head may hold the name that somebody types
    bool has_replaced_party();  // by the one that was typed last

    // What comes back is known to be of another sale than `before`.
    void take_terms_of_other_sale(Row& row, TradeRow before);

private:
    std::size_t size() const override { return static_cast<std::size_t>(rows().count()); }
    // With the gaps, as in `trade`
    Row& row_at(std::size_t index) { return rows()[static_cast<int>(index) + 1]; }
    stored::Place at(std::size_t index) override { return row_at(index).values.data; }
    void insert(std::size_t index) override { rows().insert(static_cast<int>(index) + 1); }

    // trade_card.cpp
    void code_rules(Rules& table);
    void party_rules(Rules& table);
    void due_date_rules();
    std::int32_t accept_party();
    void party_changed();
    void keep_issued_amounts();
    void follow_reason(stored::ConstPlace before);
    void note_identity();
    void follow_party_of_template();
    void show_corrected_party();
    void follow_party_card();
    void address_typed();
    void show_card();
    void upd_scadenze();  // fills their table
    void take_due_dates();
    std::vector<rules::Instalment> later_due_dates() const;
    void note_due_dates();
    void keep_typed_due_dates();
    void DF_recalc_footer(DueDates due);  // adds up and shows all totals
    std::int32_t check_totals();

    // trade_card_rows.cpp
    void follow_stock();
    std::int32_t article_typed(Row& row);
    std::int32_t take_kit(Row& row, const Article& kit);
    void tell_offer_of(const Article& kit, const rules::Dec& count, const rules::LireEuro& amount);
    std::int32_t take_article(Row& row, Article article);
    bool take_agreed_row(Row& row, std::int32_t article);
    bool take_ordered_instead(Row& row, const Article& article);
    bool is_agreed_for_head(const std::vector<std::byte>& before) const;
    enum class ArticleTexts { none, own };
    // Whether the row before had texts of its article.
    bool put_agreed_row(Row& row, std::span<const std::byte> agreed, ArticleTexts texts);
    std::int32_t refuse_price_without_rate() const;
    bool count_on_other_row(Row& row, const Article& article);
    void take_area(Row& row, const Surface& surface);
    void edit_row_details();
    void edit_description();
    void DFadd_righeagg(int first, std::size_t old_lines,
        const Description& lines);  // behind a row, in place of the old ones
    void unit_typed(Row& row);
    void propose_in_unit(TradeRow row, TradeRow before) const;
    void quantity_typed(Row& row);
    void follow_side(Row& row);
    void follow_quantity(Row& row, TradeRow before);
    void note_given_terms(Row& row);
    void note_shown(Row& row);  // with its amount
    rules::LireEuro price_of_piece(TradeRow row);
    bool will_be_paid(TradeRow typed) const;
    void price_typed(Row& row);
    void rework(Row& row);
    // 0, or why something that they need couldn't be read: then they are none to keep.
    std::int32_t make_rows(const std::function<void()>& work);
    void rows_changed();
    void follow_rows();
    void transport_typed();

    // least_quantities.cpp
    void controlla_lotto_minimo(Row& row);  // whose quantity was typed

    // rows_follow_head.cpp
    bool is_of_original(std::string_view party);
    bool leave_copied_party(const std::string& former);
    std::vector<bool> leave_agreed_rows(const Proposals& now);
    void take_copied_row(Row& row);
    void take_boxes_of_today();
    void follow_cards(const Proposals& today);
    Proposals proposals_of_copy(const std::vector<KitPart>& parts);
    Proposals take_agreement_of_today(const std::vector<KitPart>& parts);
    bool awaits_date() const;
    std::vector<std::byte> in_followed_currency(stored::ConstPlace head) const;
    std::vector<std::byte> priced_head() const;
    std::vector<KitPart> kit_parts(stored::ConstPlace head) const;
    void follow_head();
    void follow_charges();
    void note_typed_charges(stored::ConstPlace before);
    void find_typed_charges();
    void follow_awaited_currency();
    bool can_take_awaited_rate() const;
    void take_awaited_rate();
    void take_what_changed_since();  // the rate, and the VAT of today
    void note_typed_terms(TradeRow row, std::uint32_t term);
    bool is_in_currency(TradeRow row, std::uint32_t term) const;
    void convert_charges(stored::ConstPlace before, const rules::LireEuro& old_rates);
    // Those whose commissions are the usual ones under that head, where today's may give others.
    std::vector<std::size_t> rows_with_commissions_of(stored::ConstPlace head);
    void follow_proposals(stored::ConstPlace before);
    Proposals proposals_in_currency(
        stored::ConstPlace before, const std::vector<KitPart>& parts, const Proposals& old);
    std::int32_t check_price_list();
    bool follow_currency(stored::ConstPlace before, const std::vector<KitPart>& parts);
    bool stays_as_confirmed(const Row& row) const;
    bool has_firm_terms(const Row& row) const;
    enum class Renewal { corrected_head, party_typed_again, copy, other_quantity };
    std::uint32_t renewed_terms(const Row& row, const Proposal& now, Renewal why) const;
    bool keeps_vat_code(TradeRow row, const Proposal& now) const;
    bool asks(std::string_view question) const;
    bool wants_figures(const std::string& question) const;
    std::string terms_that_came(stored::ConstPlace before) const;
    void follow_exemption();
    void take_vat_of_today();
    void follow_typed_party();

    // agreement_of_head.cpp
    bool proposes_agreements() const;
    bool holds_after(TradeHead before, const std::string& agreement);
    std::string agreement_after(TradeHead before);
    void follow_agreement();
    std::set<std::string> lost_agreements(TradeHead before);
    std::vector<bool> drop_agreements(stored::ConstPlace before);
    bool drop_ended_offers();

    struct HeadPlace {
        FieldId field;
        stored::Place in_forms;
        stored::Place in_head;
    };
    const TradeForms own;
    std::vector<HeadPlace> places;
    std::vector<std::byte> worked_head;  // with the transport, weight and parcels that the rows gave last
    // The head that rows and amounts follow, as it was after the last change. While a new currency has no
    // rate yet, it has the one before, and new rows are priced in that.
    std::vector<std::byte> followed;
    // A head with the currency that has or had no rate, and those charges that were typed meanwhile: they are
    // in it already, as are prices and discounts with that mark.
    std::vector<std::byte> awaiting;
    bool is_following = false;
    bool has_former_terms = false;        // a copy or a template: nobody was asked yet
    bool has_proposed_agreement = false;  // a copy: that of its original's day, or none was to be had then
    OfferedPrices offered_prices;
    // What somebody has typed of them holds for another day and total, but for no other party or payment.
    struct NotedDueDates {
        std::string party, payment;
        DayNumber day = 0;
        std::vector<rules::Instalment> due;
    };
    NotedDueDates noted_due_dates;
    std::vector<std::byte> head_before_party;
    std::vector<std::byte> copied_head;  // a copy's, before its original's party was replaced; else empty
    // A head with what another party or day has taken from the card's: its agreement and who had it, its
    // reason with split payment, its advances in their currency. A corrected slip brings them back.
    std::vector<std::byte> taken_away;
    // A draft's head as its party's card names him; empty where another name was typed.
    std::vector<std::byte> named_by_card;
    bool is_saving = false;       // a refusal will tell what was changed
    std::int32_t stock_seen = 0;  // the articles' changes that the rows show
    Result sum_refusal;
};

}
