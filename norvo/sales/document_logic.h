// The document card from within. document_card.cpp shows, saves and deletes it; the other files that include
// this one begin by saying which part of it they are.
#pragma once

#include "database/transaction.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/credited_goods.h"
#include "norvo/sales/exchanged_goods.h"
#include "norvo/sales/followed_advances.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/last_prices.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/row_lots.h"
#include "norvo/trade/taken_orders.h"
#include "norvo/trade/trade_card.h"
#include "norvo/trade/typed_before_order.h"
#include "norvo/warehouse/late_goods.h"

namespace norvo {

bool is_sales_reason(int kind);       // of the list 'lcat'
int direction_of(DocumentHead head);  // 0 where the document moves no goods
bool delivers_orders(DocumentHead head);
bool may_be_fetched_now(DocumentHead invoice, DocumentHead now);
// The articles that were `typed`, as far as `goods` has them. What else it has stays.
PiecesByArticle only_typed(PiecesByArticle goods, const PiecesByArticle& typed);
void will_read_rows_of(const StoredHeads& documents);  // a customer may have many

// What the card knows of the document that it shows. The next one begins with none of it.
struct OpenDocument {
    Document stored;  // as the archive has it; blank while the card is new
    struct LeftOut {
        Row* row;
        int place;  // that it was removed from; 0: a part of it is left
        rules::RowUnit held;
    };
    // What other credit notes have taken back of the copied invoice, or rows that took off its advances.
    std::vector<LeftOut> left_out_of_copy;
    std::vector<rules::Dec> to_credit;  // pieces of its rows, when the credit note proposed them
    std::string type_before_supplier;   // of a new card, until somebody chooses one
    bool has_typed_type = false;
    bool has_typed_to_invoice = false;

    AskedGoods asked_goods;
    GivenAnswers answers;
    LateGoods late_goods;
    std::string lent_by;  // the causal of goods on trial that are sold now
    std::pair<std::string, std::int32_t> paid_read_for;
    std::set<std::int32_t> left_to;                  // notes that have what was typed here, too
    std::vector<Filed<DBDF::Stored>> notes_of_work;  // that this invoice charges with the work
    rules::LireEuro rate_of_sale;                    // that the head has from what comes back
    // Goods that can't leave with the others get a document of their own, written with this one.
    enum class Apart { sold_after_trial, ordered_and_tried, repaired, fetched, not_invoiced };
    struct TypedRow {
        Record<DBRI::Stored> row;
        KeptLots lots;
        int number;  // that it had
    };
    struct GoodsApart {
        Apart why;
        std::vector<TypedRow> rows;
        std::int32_t invoice = 0;  // that they are fetched of
    };
    std::vector<GoodsApart> apart;
    // What answers have taken off the card comes back unless the save goes through: the last one first.
    std::vector<std::function<void()>> ways_back;

    TakenOrders taken_orders;
    struct StockInDeposit {
        std::string deposit;
        rules::Dec pieces;
    };
    std::map<std::string, StockInDeposit> stock_when_taken;  // of each article that an order gave within it
    std::map<std::int32_t, std::vector<rules::LireEuro>> prepayments;  // of each, when it was taken
    bool tells_goods_to_leave = false;
    bool has_corrected_orders = false;  // as they were when the card came
    bool has_ordered_dates = false;     // due dates that were typed on its order
    // Down payment and cash on delivery that its orders brought, and as much of them as its goods bear.
    struct Payments {
        rules::LireEuro down_payment, cash_on_delivery;
        bool operator==(const Payments&) const = default;
    };
    std::optional<Payments> ordered_payments;  // none: they were typed
    std::optional<Payments> borne_payments;
    struct LeftExpenses {
        std::vector<OrderedExpense> of_orders;
        rules::LireEuro rates;  // of the currency that they are in
    };
    std::optional<LeftExpenses> left_expenses;      // since this card became a credit note
    std::vector<OrderedExpense> followed_expenses;  // that have changed with the orders whose goods are here
    std::vector<std::int32_t> orders_here;          // whose goods the last totals had
    std::int32_t order_that_left = 0;               // the first of them before one lost its goods
    rules::Dec rate_that_left;                      // with the order that had brought it
    Record<DBDF::Stored> agreed_head;               // with the customer of its orders, before another one
};

class DocumentCard final : public TradeCard, private OpenDocument {
public:
    DocumentCard();

    void rules(Rules& table) override;
    void row_rules(RowRules& table) override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    std::int32_t check() override;
    void refused_by_database(std::int32_t refusal) override;
    std::int32_t checked() override;
    Result still_right() override;
    Result writing() override;
    void to_card() override;
    void not_saved() override;
    void after_save(bool was_new) override;
    void offer_to_post();
    std::int32_t may_delete(std::int32_t record) override;
    void before_delete(std::int32_t record) override;
    void after_delete() override;
    Heading heading() override;
    std::string about(const Row& row) override;
    std::string price_and_lots_of(const Row& row);
    void command(Code object, int button) override;
    void work_on_document(int tool);
    bool key(const platform::Event& event) override;
    void idle() override;
    void locked() override;

    bool may_go_to_supplier() const;                         // as a delivery note
    std::int32_t may_take_orders() const;                    // or why not
    std::int32_t check_causal(std::string_view code) const;  // a blank one passes
    // 0, the refusal, or `cancelled` when the person has thought better of it.
    std::int32_t take_order(OrderHead order, std::span<RowToDeliver> wanted = {});
    rules::Dec still_open(RecordView<DBRO::Stored> row);
    Result take_shipment(OrderHead order, std::span<ShippedRow> shipped);

private:
    struct Item {
        std::int32_t result = 0;
        rules::LireEuro balance;
    };

    bool is_final() const override { return head[DBDF::confirmed]; }
    bool is_settled() const override;
    bool keeps_rates() const override { return norvo::keeps_rates(head); }
    bool keeps_terms(const Row& row) const override;
    bool has_paid_prices() const override { return head[DBDF::from_receipt]; }
    bool comes_back_at_todays_price(const Row& row);
    void follow_rate_of_sale();
    bool limit_to_order(stored::Place agreed) override;
    void agreed_row_is_back(const Row& row) override;
    std::vector<std::byte> ordered_instead(stored::Place before, const Article& article) override;
    bool takes_back() const override;
    std::int32_t may_take_goods() const override;
    void forget_former_card() { static_cast<OpenDocument&>(*this) = OpenDocument(); }
    void take_copied_rows();
    void take_copied_document();
    void take_money_of_copy();
    Record<DBDF::Stored> invoice_written_again() const;
    void take_deposit_of_copy();
    const Document& made_of() const;  // what this card was when it came
    void take_orders_of_pro_forma();
    void take_payments_of_pro_forma();
    static bool is_awaited(const Row& row);  // by its order
    bool limit_to_rest(OrderHead order);
    std::string limit_to_untaken();
    void follow_customer_of_pro_forma();
    void deliver_announced();
    bool is_copy_for(std::string_view party) const;
    std::int32_t check_head();
    std::int32_t ask_about_taken_orders();
    CreditedBeyond credited_too_much() const;
    std::int32_t ask_about_credited_goods();
    std::int32_t ask_about_open_note();  // that has taken the credited goods back
    std::int32_t ask_about_charged_vat();
    std::int32_t ask_about_due_day();
    std::string item_to_lower(DocumentHead note) const;
    void name_item_to_lower();
    std::vector<std::string> items_to_choose_from() const;
    void name_only_item();
    std::int32_t check_lowered_item();
    void take_vat_of_copy();
    void give_pieces(Row& row, const rules::RowQuantity& quantity, const rules::Dec& pieces);
    void leave_credited_goods();
    void leave_goods_of_others();
    void leave_out_advances_in_rows();
    bool copies_goods_of_notes() const;
    void put_back_left_out();
    void follow_copied_invoice(bool takes_back);
    void name_copied_notes();
    std::int32_t ask_about_number();
    std::int32_t ask_about_former_agent();
    std::int32_t ask_about_advances_without_place();
    std::int32_t ask_about_notes_of_work();
    std::int32_t ask_about_parts_of_work();
    void charge_part(Row& row);
    std::int32_t ask_about_last_rolls();
    void take_expenses_of(DocumentHead note);
    std::int32_t take_payments_of_notes(const std::set<std::int32_t>& notes);
    AdvanceInvoice::Chosen other_documents() const;  // than this one, and the notes that it takes over
    std::int32_t ask_about_free_advances();
    void find_what_stays();
    std::int32_t check_advances();
    std::int32_t question_about_credited_vat() const;
    std::int32_t question_about_vat() const;  // of a draft that is to be confirmed
    bool deducts_too_much();
    bool refunds_what_is_deducted();
    std::int32_t check_credited_vat();
    std::int32_t may_change_amounts() const;  // 0, or why they stay as they were confirmed
    void lock_goods(Row& row);
    Result add_up(DueDates due) override;
    std::size_t due_dates_paid_at_once() const override;
    bool take_code_of_goods();
    void show_totals() override;
    void show_stock(Row& row) override;
    void tell_of_missing_goods(Row& row);
    std::string doubt_about_return(const Row& row);  // whether its price is what was paid; blank for none
    void tell_of_returned_price(const Row& row);
    void forget_missing_goods();
    void show_row(Row& row) override;
    void article_taken(Row& row) override;
    const GoodsToFetch& paid_goods();
    void take_unit_of_invoice(Row& row);
    void suit_unit_to_return(Row& row);
    void take_box_of_sale(Row& row);
    void take_price_of_lots(Row& row);
    bool comes_back_of_several_prices(const Row& row);
    void note_exchanges();  // that it had when it was stored
    void follow_other_rows() override;
    bool take_price_of_exchange(Row& row, const std::optional<TradeRow>& returned);
    void take_agent_of_exchange(Row& row, const std::optional<Earning>& earning);
    bool is_priced_as_exchange(const Row& row) const;
    std::int32_t advance_proposed(
        RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before) override;
    void advance_code_typed(RecordRef<DBDF::Advance::Stored> advance) override;
    Deducting deducting() const;

    std::string proposed_type() const;
    void follow_numbers();
    void propose_departure();
    void shown();
    void show_kind();
    void df_upd_totacconti();  // the deducted advances, with their VAT
    void show_advances_in_summary();
    void currency_changed() override { show_other_items(); }
    void show_other_items();           // what is collected at the due dates beside this document
    void ve_switch_colonna_SL();       // shows the column of lots, where goods move
    Result manage_df2lotti();          // writes the lots of the document's movement
    Result name_fetched_lots() const;  // in the movement of the invoice that has sold these goods
    void df_main_fields_set_opt(std::int32_t reason);  // locks a confirmed document's figures
    void follow_type();
    std::int32_t date_changed();
    std::int32_t propose_type(const std::string& type);
    std::int32_t take_type_for_supplier();
    std::int32_t take_type_for_customer();
    std::int32_t check_customer() const;
    std::string usual_causal(std::string_view party) const;
    void suit_causal() override;
    void causal_changed(TradeHead before);
    std::int32_t check_other_customer(std::string_view party) const;
    std::string reason_of_origin(DocumentHead document) const;
    std::string proposed_reason(TradeHead of) const override;
    std::int32_t dftx_has_changed();  // the type
    void follow_credit(DocumentHead before, bool had_usual_charge);
    std::int32_t dfca_has_changed();  // the causal of the movement
    void sell_lent_goods();
    void take_lent_goods();
    void leave_lent_goods();
    void leave_sold_trial();
    enum class Trial { goes_on, sold };
    void name_orders_of_trial(Trial trial);
    static void remember_order_of_trial(const Row& row, RecordView<DBRI::Stored> tried);
    void take_terms_of_trial(const std::map<std::string, Lent>& lent);
    bool invoices_a_repair() const;
    void leave_returned_goods();
    void follow_transport(TradeHead before);
    void follow_charged_work(const rules::LireEuro& total_before);
    std::int32_t enable_dfad();  // the accounting reason
    void open_item_rules(Rules& table);
    Item find_item(const std::string& reference) const;
    std::int32_t item_named();  // that a credit note lowers, say
    void drop_items_of_others();
    void follow_prepayments();
    void take_payments_of_kind();
    void tell_of_prepayments() const;
    void name_advance_on(OrderHead order) const;

    std::int32_t add_order(OrderHead order, std::span<RowToDeliver> wanted);
    std::int32_t ord_2_df();  // takes the order whose number was typed
    void choose_order();
    bool may_choose_lots() const;  // of the row
    void ve_open_loma();
    bool may_assign_lots() const;
    void assign_lots();  // to all rows, what expires first
    void take_receipt();
    bool agrees_with(OrderHead order);
    void take_payments_of(OrderHead order, Document before);
    void take_head_of(const Document& document);
    void take_head_of(OrderHead order);
    void head_taken();  // with its party, from an order or as it was
    bool has_goods() const;
    std::vector<std::int32_t> orders_of_goods() const;
    std::vector<Record<DBOR::Stored>> delivered_orders() const;
    bool has_agreed_transport() const override
    {
        return head[DBDF::takes_back]  // the invoice has charged it
            || has_paid_prices() || std::ranges::any_of(delivered_orders(), norvo::has_agreed_transport);
    }
    void limit_payments();
    bool follow_payments();
    bool take_corrected_orders();  // whether that has changed anything
    void take_dates_of_order();
    void keep_typed(std::uint32_t terms)  // of `by_orders`: the orders no longer change them
    {
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] & ~terms);
    }
    static Payments payments_of(DocumentHead head);
    Payments payments_for(std::span<const Record<DBOR::Stored>> orders) const;  // all that they have left
    void pay(const Payments& payments);
    void find_ordered_payments(bool are_ordered);
    void leave_payments_to_orders();
    AskedGoods goods_of(DocumentHead of) const;
    std::int32_t choose(std::span<const GoodsSource> sources);
    std::int32_t ask_which_goods();
    std::int32_t ask_about_others();  // that nobody has answered for
    bool waits_for_answer();
    bool may_repeat_original() const;
    std::string credited_sale_of(const PiecesByArticle& typed) const;
    StoredHeads documents_in_doubt(const PiecesByArticle& typed) const;
    struct NotesToInvoice;
    NotesToInvoice notes_to_invoice(const PiecesByArticle& typed, const StoredHeads& documents) const;
    // That he has paid already.
    struct InvoicedGoods {
        std::int32_t invoice = 0;
        std::string name, description;
        PiecesByArticle left = {};            // to be fetched
        std::set<std::string> articles = {};  // that are typed, too; none: empty
        bool are_here = false;
        bool are_likely = false;
    };
    struct InvoiceInDoubt;
    std::map<std::int32_t, InvoiceInDoubt> invoices_in_doubt(const StoredHeads& documents) const;
    InvoicedGoods find_goods_left_here(const PiecesByArticle& sought) const;
    InvoicedGoods find_goods_to_exchange(const PiecesByArticle& typed) const;
    std::int32_t ask_about_credited_sale();
    std::string causal_of_goods_taken_in() const;
    std::int32_t ask_about_notes_since();
    std::int32_t ask_about_note_not_invoiced();
    std::string place_of_same_fetch(const StoredHeads& documents) const;  // "nel DdT 3"
    std::string question_about_other_party() const;
    std::string question_about_notes_of_another();
    InvoicedGoods find_sold_goods(const PiecesByArticle& sought, const StoredHeads& documents) const;
    InvoicedGoods find_invoiced_goods(const PiecesByArticle& typed, const StoredHeads& documents) const;
    std::int32_t fetch(const InvoicedGoods& goods, const PiecesByArticle& typed);
    std::int32_t fetch_from(std::int32_t invoice);
    void tell_of_expenses_without_invoice(std::int32_t invoice) const;
    PiecesByArticle left_to_fetch(DocumentHead invoice) const;
    PiecesByArticle left_in_boxes(const PiecesByArticle& left) const;
    void note_given_pieces();
    bool fetches_too_much() const;
    bool is_fetched_otherwise() const;
    std::int32_t check_fetched_goods();
    using Awaiting = AwaitingOrders<rules::CustomerOrders>;
    struct PreparedNote {
        Record<DBDF::Stored> head;
        std::set<std::string> articles;  // none: empty
    };
    PreparedNote find_prepared_note(const PiecesByArticle& typed, const StoredHeads& documents) const;
    std::int32_t go_on_without(
        const PiecesByArticle& goods, std::set<std::int32_t> notes, const std::string& where_they_are);
    std::int32_t leave_to(const NotesToInvoice& delivered, const PiecesByArticle& typed);
    std::int32_t pay(const NotesToInvoice& delivered);
    bool pays(const NotesToInvoice& delivered, const Awaiting& orders);
    PiecesByArticle taken_beyond_orders();         // in their own rows, which were raised
    void free_from_orders(PiecesByArticle goods);  // as far as they are beyond
    std::int32_t take_terms_of_paid_notes();
    Result take_over_paid_notes();
    std::int32_t leave_to(const PreparedNote& prepared, const PiecesByArticle& typed);
    // What is typed may stand elsewhere than on the shelf. A document takes goods from one place.
    struct GoodsElsewhere {
        std::map<std::string, Lent> lent;
        std::set<std::string> articles;  // none: empty
        Lent place;
        bool are_all = true;  // of this document's goods
    };
    bool sends_for_work() const;
    std::map<std::string, Lent> goods_of_others();
    bool has_goods_elsewhere(Lending lending);  // than in the deposit that they leave
    Result find_goods_elsewhere(Lending lending, const PiecesByArticle& typed, GoodsElsewhere& found);
    std::int32_t leave_from(const std::string& warehouse, const std::string& deposit);
    std::int32_t sell(const GoodsElsewhere& trial);
    std::int32_t give_back(const GoodsElsewhere& repaired);
    PiecesByArticle goods_apart(std::initializer_list<Apart> reasons) const;
    bool leaves_other_goods(PiecesByArticle without);
    // The row itself, if that has no more.
    Row& part_off(Row& row, const rules::Dec& pieces, const Lots& lots_first);
    // What comes back on this card was on the note that has the other goods, or isn't where they are.
    enum class Returned { leave_too, stay };
    std::vector<TypedRow> take_out(const PiecesByArticle& pieces, const std::set<std::int32_t>& documents,
        const std::map<std::string, Lots>& known = {}, Returned returned = Returned::leave_too);
    void start_ways_back();
    void put_back_goods();
    std::int32_t set_apart(const GoodsElsewhere& goods, Apart why);
    void add_apart(GoodsApart goods, const std::string& reason);
    void charge_work_on(std::span<TypedRow> repaired);
    void become_note();
    std::int32_t begin_apart(DocumentHead beside, const GoodsApart& goods);
    Result write_apart(const GoodsApart& goods);
    Result write_apart();
    std::vector<Awaiting> find_orders_of(const PiecesByArticle& typed);  // the likely ones first, or none
    std::int32_t deliver(const GoodsElsewhere& trial, Awaiting orders);
    std::int32_t deliver_awaited(const Awaiting& orders);
    std::vector<GoodsSource> sources_of_orders(const PiecesByArticle& typed,
        const std::vector<Awaiting>& all_orders, const std::function<std::int32_t(const Awaiting&)>& deliver);
    // Of rows that were raised beyond their orders. False: no order awaits it.
    bool give_rest_to_orders();
    std::int32_t ask_about_repeated_expenses();
    void refer_to(std::int32_t number, std::int32_t former_number);
    std::string leave_payments_to(OrderHead order);  // answers what the person is to be told
    std::vector<OrderedExpense> expenses_by(
        std::span<const std::int32_t> orders, DocumentHead document) const;
    void follow_expenses(std::span<const std::int32_t> before);
    // Rows that the archive counts in their orders: a pro forma has taken nothing.
    std::span<const Record<DBRI::Stored>> taken_before() const;
    TakenOrders::Parts unsaved_of_orders() const;
    void order_taken(OrderHead order, int first);            // the first row that it has brought
    void join_typed_rows(int last_typed, TypedGoods goods);  // before it was named
    void open_box(Row& row, const rules::Dec& part);         // whose pieces go two ways
    Row& put_into_order(Row& typed, const Row& ordered, const rules::Dec& pieces);  // so many of them
    void tell_vat_of_advance(int first) const;
    void take_vat_of_advances();
    void follow_orders();
    void take_terms_of_orders();
    bool leaves_order_for(std::string_view party, const Row& row) const;  // that only the customer before had
    void leave_orders_of_former_customer();
    void put_on_its_side(Row& row);  // whose quantity was typed
    void turn(Row& row);
    void turn_returns(TradeHead before);
    bool is_still_to_leave(const Row& row) const;  // though a credit note has taken it from an order
    bool has_goods_to_leave() const;
    void tell_goods_to_leave();
    void leave_expenses_of_orders(DocumentHead before);  // a credit note has none of them
    void take_expenses_of_orders();
    void leave_expenses_of_part();
    bool leaves_some_of(OrderHead order) const;
    bool orders_are_short();
    bool payments_have_changed() const;
    void note_stock(int first);                               // of the rows that an order has added
    rules::Dec more_leaving(std::string_view article) const;  // this deposit than as stored
    std::int32_t check_stock();
    std::int32_t ask_about_returns();
    // That another desk has written today
    std::optional<Record<DBDF::Stored>> find_same_sale(
        const PiecesByArticle& typed, const StoredHeads& documents) const;
    std::string place_of_same_sale(const PiecesByArticle& typed, const StoredHeads& documents) const;
    std::string question_about_same_sale(const PiecesByArticle& typed, const StoredHeads& documents) const;
    std::int32_t ask_about_returned_again();
    // A colleague may have delivered them with their order.
    std::int32_t ask_about_same_delivery(const PiecesByArticle& typed, const StoredHeads& documents);
    std::int32_t ask_about_late_goods();
    std::int32_t ask_about_former_trial();
    std::int32_t ask_about_own_goods();
    std::int32_t ask_about_more_than_lent();
    std::int32_t ask_about_credited_price();
    std::int32_t ask_whether_lots_come_back();
    Document typed_document() const;
    void print_docfi_from_form();  // F9
    void print_parcel_labels();
    void tell_refusal(Result refusal);
    void send_electronically();
    void open_movement() const;
    void apri_or_from_df() const;  // the row's order

    RecordRef<DBDF::Stored> head;  // that of `trade`
    Document original;             // of a copy
    bool copies_repair = false;
    bool are_other_returns = false;  // somebody has said so of the goods that come back
    struct CopiedVat {
        rules::Dec rate;
        std::uint32_t without_whole_discount;
    };
    std::map<std::string, CopiedVat> copied_vat;  // by its code
    ReturnsOfSale returns;
    std::string credited_as_seen;         // what the last check has asked about the credited goods
    std::string former_party;             // while another one is taken
    std::set<std::int32_t> left_out;      // of the accounts: nobody is asked twice
    std::optional<Transaction> deletion;  // with what it changes in other documents
    FollowedAdvances advances;
    bool lacks_lots = false;    // the save that is refused
    PiecesByArticle left_here;  // of what its customer has paid, when the card was shown
    bool is_to_fetch = false;   // some of it is this invoice's own
    GoodsToFetch paid;          // by the customer beside this document, as rows were last typed
    RemainingCredit credit;
    std::set<std::int32_t> paid_notes;  // whose goods this invoice is for, beside those still to be fetched
    std::vector<std::int32_t> written_apart;  // with the last save
    std::string what_stays;                   // of a posted document, in words, after it was changed
    std::optional<bool> gives_part_back;      // of its invoice, by the last totals
    rules::LireEuro payment_rates;            // of the currency that its orders' payments are in
    std::map<std::int32_t, AdvanceInvoice> advances_elsewhere;  // without this document, when it was checked
    rules::VatSummary confirmed_summary;
    std::optional<RowLots> lots;  // as soon as there are rows
    std::string type_as_typed;    // an answer at the save may have made a delivery note of it
    std::string last_type;
    bool awaits_type = false;          // a new card, to which a template may give another
    bool was_asked_about_vat = false;  // by the save that comes before a confirmation
    std::pair<DayNumber, std::int32_t> proposed_departure;  // it follows the date until another is typed
};

}
