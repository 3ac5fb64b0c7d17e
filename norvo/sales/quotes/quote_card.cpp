/*
 * Drives the window of a quote on top of TradeCard, adding the rules for type, validity and
 * revision and its own way of filling rows. A change of type leads to a new suffix and, on a new
 * card, to a new proposed number. On saving, before_save looks at the counter once more and notes
 * whether this is the first save, and writing then lets number_quote settle the counter. In the
 * rows, free_row carries what was typed by hand past the moment when an article fills its row.
 * Printing saves first and then reads the stored quote back.
 */
#include "norvo/sales/quotes/quote_card.h"

#include "common/documents.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "database/records.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/common_lists.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/sales/quotes/revision.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_card.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/TBTC.h"

namespace norvo {

namespace {

using rules::DocumentKind;

constexpr TradeForms own_fields {.row_amount = DBOF::FM02::amount,
    .on_hand = DBOF::FM02::on_hand,
    .committed = DBOF::FM02::committed,
    .on_order = DBOF::FM02::on_order,
    .goods = DBOF::FM03::goods,
    .expenses = DBOF::FM03::OFTS,
    .summary_code = DBOF::VATS::summary_code,
    .summary_taxable = DBOF::VATS::summary_taxable,
    .summary_vat = DBOF::VATS::summary_vat};

constexpr int most_rows = 100;

constexpr Code buttons = id("xbut");
// The buttons count from 1 because key() uses 0 for a key that belongs to none of them.
enum Button { revise = 1, print, revise_sub_level };  // the last one by its key alone

class QuoteCard final : public TradeCard {
public:
    // The base is constructed before the members, so head_bytes exists by the time head is laid
    // over it.
    QuoteCard()
        : TradeCard(quote_fields, own_fields, DBOF::Stored::length)
        , head(head_bytes)
    {
    }

    void rules(Rules& table) override;
    void row_rules(RowRules& table) override;
    void new_card(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    void before_save() override;
    Result writing() override
    {
        return is_first_save ? number_quote(card->number(), proposed_number) : Result();
    }
    Heading heading() override;
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;
    void idle() override;

private:
    void show_totals() override;
    bool is_confirmed() const override { return is_agreed(head); }

    std::int32_t check_type(FieldId type, DocumentKind wanted, std::int32_t refusal) const;
    void renew_validity();
    void oftx_has_changed();
    void take_own_address_of_destination();
    void show_choices();
    void restore_unit(Row& row);
    void restore_typed(Row& row);
    void next_revision(RevisionStep step);
    void print_from_form();

    RecordRef<DBOF::Stored> head;   // that of `trade`
    Record<DBRY::Stored> free_row;  // what a row said before an article was typed into it
    // The number that the card itself put in the head. As long as the two are equal, nobody has
    // typed another, and it may still be replaced.
    std::int32_t proposed_number = 0;
    // Set in before_save and read in writing, so that only a first save touches the type's
    // counter.
    bool is_first_save = false;
};

// ---- A card comes

void QuoteCard::new_card(bool copy)
{
    TradeCard::new_card(copy);
    if (!copy) {
        head.set(DBOF::type, first_type(DocumentKind::quote, DocumentKind::quote));
        head.set(DBOF::order_type, first_type(DocumentKind::customer_order, DocumentKind::customer_order));
        head.set(DBOF::request_date, today()).set(DBOF::review_date, today());
        head.set(DBOF::review_passed, false).set(DBOF::charges_expenses, false);
    }
    // These start afresh even on a copy, which otherwise keeps its types and its review. With the
    // validity at 0, there is no old period for renew_validity to carry over.
    head.set(DBOF::internal_number, NextOFRegNum()).set(DBOF::date, today()).set(DBOF::valid_until, 0);
    head.set(DBOF::revision, first_revision).set(DBOF::state, lofs::waiting).set(DBOF::flags, 0u);
    // Suffix and number are derived from the type, so this has to follow the choice of the type
    // above.
    oftx_has_changed();
    show_head();
}

Heading QuoteCard::heading()
{
    take_from_forms();
    return heading_of(name_of_quote(head),
        head[DBOF::confirmed] ? MGetString(text_id::DFOK)
            : card->is_new()  ? ""
                              : list_entry(id("lofs"), head[DBOF::state]));
}

// ---- The head

void QuoteCard::rules(Rules& table)
{
    table.test(
        DBOF::party, [this](CardLogic&) { return blank(DBOF::party) || text(DBOF::party).starts_with('C'); },
        refusal::customer_needed);
    // A quote may end on the very day of its date, and a blank end sets no limit.
    table.test(
        DBOF::valid_until,
        [this](CardLogic&) {
            return blank(DBOF::valid_until) || (*this)[DBOF::valid_until] >= (*this)[DBOF::date];
        },
        refusal::end_before_start);
    table.changed(DBOF::date, [this](CardLogic&) { return renew_validity(), 0; });
    TradeCard::rules(table);
    table.on({}, [this](CardLogic&) {
        // The forms are read into the head first, because oftx_has_changed takes the type from
        // there.
        take_from_forms();
        if (arch_scheda_is_new() == 1)  // a template may have brought another type
            oftx_has_changed();
        show_head();
    });
    on_change(table, {DBOF::party}, [this] { take_recipient(trade); });
    on_change(table, {DBOF::destination}, [this] { take_own_address_of_destination(); });
    // This rule can refuse the type, while the one after it acts on it and fetches suffix and
    // number.
    table.changed(DBOF::type, [this](CardLogic&) {
        return check_type(DBOF::type, DocumentKind::quote, refusal::not_a_quote_type);
    });
    on_change(table, {DBOF::type}, [this] { oftx_has_changed(); });
    table.changed(DBOF::order_type, [this](CardLogic&) {
        return check_type(DBOF::order_type, DocumentKind::customer_order, refusal::invalid_value);
    });
    table.on(
        {DBOF::party, DBOF::delivery_terms, DBOF::review_passed}, [this](CardLogic&) { show_choices(); });
}

// An old quote that is made again holds for as many days as it did.
void QuoteCard::renew_validity()
{
    const std::vector<std::byte> before = followed_head();
    const DayNumber former = RecordView<DBOF::Stored>(before)[DBOF::date];
    const DayNumber until = (*this)[DBOF::valid_until], date = (*this)[DBOF::date];
    // Only a period that the new date has outrun is moved. Written on day 100 and valid until 130,
    // a quote redated to 150 holds until 180, but one redated to 120 keeps 130. No end, or an end
    // before the former date, gives no length to carry over.
    if (until == 0 || until < former || date <= until)
        return;
    set(DBOF::valid_until, static_cast<DayNumber>(date + until - former));
    tell("Vale fino al " + day_in_words((*this)[DBOF::valid_until]) + ".");
}

// A blank type passes; otherwise its kind must be the wanted one, and the caller chooses which
// refusal is given.
std::int32_t QuoteCard::check_type(FieldId type, DocumentKind wanted, std::int32_t refusal) const
{
    return blank(type) || kind_of(find_record(TBTD::by_code(text(type)))) == wanted ? 0 : refusal;
}

// A stored quote keeps the number that its customer knows.
void QuoteCard::oftx_has_changed()
{
    // The suffix follows the type on a stored quote too. The number goes into the head and into
    // proposed_number together, which is how before_save can later tell it from a typed one.
    head.set(DBOF::suffix, find_record(TBTD::by_code(head[DBOF::type]))[TBTD::TDsu]);
    if (card->is_new())
        head.set(DBOF::number, proposed_number = next_quote_number(head[DBOF::type]));
}

void QuoteCard::take_own_address_of_destination()
{
    // A destination that isn't on file leaves the address as it stands.
    if (const auto place = find_record(DBCF::by_code(head[DBOF::destination])))
        take_address(trade.head, quote_fields.head.destination_address, place, PartyAddress::own);
}

void QuoteCard::show_choices()
{
    allow({DBOF::corrective_actions}, !(*this)[DBOF::review_passed]);
    set(DBOF::SHIP::OFCT, find_record(TBTC::by_code(text(DBOF::delivery_terms)))[TBTC::TCes]);
}

void QuoteCard::show_totals()
{
    TradeCard::show_totals();
    set(DBOF::FM03::vat, totals.vat);
}

// ---- The rows

namespace {
// A code that isn't on file may take an article's place, and leaves what that had given.
struct GivenByArticle {
    // Kept with each row, so that it outlasts the change to a code that isn't on file and can be
    // compared when the next article comes.
    Record<DBRY::Stored> row;
};
}

// By an article, or by the person where the code isn't on file.
static void each_filled(const auto& visit)
{
    // The fields have different types, so they can't go through an ordinary loop; the fold visits
    // them in the order listed. A field added to the list is both remembered and put back.
    const auto all = [&](const auto&... fields) { (visit(fields), ...); };
    all(DBRY::description, DBRY::unit, DBRY::quantity, DBRY::price, DBRY::discount, DBRY::vat_code);
}

void QuoteCard::row_rules(RowRules& table)
{
    // Two rules for the article enclose those of TradeCard: this one remembers the row before it
    // is filled, and the last one puts back what was typed. Exchanging them would lose the typed
    // values.
    table.changed(DBRY::article, [this](Row& row) {
        const Record<DBRY::Stored> before(rows().stored(row));
        Record<DBRY::Stored>& given = row.extra<GivenByArticle>().row;
        free_row.clear();
        // If an article stood here, its values are noted as given and none count as typed.
        // Otherwise only what differs from them does: if an article gave 5.00, its code was
        // replaced by one not on file and 7.00 was typed, the next article keeps 7.00 and fills
        // the rest.
        if (row[DBRY::article_id] > 0)
            given.assign(before);
        else
            each_filled([&](const auto& field) {
                if (!field.is_same(before, given))
                    free_row.set(field, before[field]);
            });
        // A VAT code can stand in the row without anyone having typed it, and then the new
        // article's code should win.
        if (!was_typed(trade_row(row), row_term::vat_code))
            free_row.set(DBRY::vat_code, "");
        return 0;
    });
    TradeCard::row_rules(table);
    table.has_more([this](const Row& row) { return has_stock(row); });
    table.changed(DBRY::article, [this](Row& row) {
        restore_typed(row);
        return 0;
    });
}

// It may have been boxes, and the article came with the price of a piece.
void QuoteCard::restore_unit(Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    const std::string unit = free_row[DBRY::unit];
    // Emptied before any return, so that the loop in restore_typed doesn't set the unit again,
    // even when the article doesn't have it.
    free_row.set(DBRY::unit, "");
    if (!article || unit.empty() || !has_unit(units_of(*article), unit))
        return;
    row.set(DBRY::unit, unit);
    ignore(row.typed(DBRY::unit), "the article has it");
}

// An article fills only what its row didn't say already.
void QuoteCard::restore_typed(Row& row)
{
    if (!is_article(trade_row(row)))
        return;
    // The unit goes first: applying it may alter the price, and the typed price put back by the
    // loop then has the last word.
    restore_unit(row);
    each_filled([&](const auto& field) {
        if (!free_row.blank(field))
            row.set(field, free_row[field]);
    });
    if (!free_row.blank(DBRY::quantity))
        row.set(DBRY::fiscal_quantity, {});  // of the one piece that a barcode stands for
    // Marks the restored terms as typed, which is what was_typed asks about at the next change of
    // article. The three are listed apart from each_filled, so another term has to be added here
    // as well.
    for (const auto& [term, was_blank] : {std::pair(row_term::price, free_row.blank(DBRY::price)),
             {row_term::discount, free_row.blank(DBRY::discount)},
             {row_term::vat_code, free_row.blank(DBRY::vat_code)}})
        if (!was_blank)
            note_typed(trade_row(row), term);
    scrivo_rigastato(trade, trade_row(row));
    show_row(row);
}

// ---- Saving

// A quote outlives the year that it was written in, so any date will do.
std::int32_t QuoteCard::check()
{
    // Only a quote without rows goes through the check of TradeCard; one with rows gets the steps
    // below in its place. A hundred rows pass, and the refusal points at the article of the 101st.
    if (rows().empty())
        return TradeCard::check();
    int count = 0;
    for (const Row& row : rows()) {
        if (++count > most_rows)
            return refuse_at(DBRY::article, refusal::quote_too_long, row.number());
    }
    renew_copy();
    offer_least_quantities();
    return check_agreements();
}

// Others may have saved theirs meanwhile. Taken now, the number needs no second write, for which who may only
// create quotes has no right.
void QuoteCard::before_save()
{
    is_first_save = card->is_new();
    // If 12 was proposed and the counter has since reached 12, the quote gets 13; a typed 40
    // stays, but zero or less is replaced. proposed_number moves along, because number_quote
    // compares it with the stored number.
    if (is_first_save && ((*this)[DBOF::number] == proposed_number || (*this)[DBOF::number] <= 0))
        set(DBOF::number, proposed_number = next_quote_number(text(DBOF::type)));
}

void QuoteCard::to_card()
{
    // The base goes first, as the net values are written into the card's own rows, which are
    // numbered from 1.
    TradeCard::to_card();
    for (int number = 1; number <= card->rows(); ++number)
        of_getLorScoNet(RecordRef<DBRY::Stored>(card->row(number)));
}

// ---- Buttons and keys

void QuoteCard::idle()
{
    follow_articles();
    show_next_step(buttons, print);
    press(buttons,
        button_bit(revise, may_write())
            | button_bit(print, !rows().empty() && get_permission(id("PROF"), right::any) != 0));
    press(row_tools, possible_row_tools());
}

void QuoteCard::command(Code object, int button)
{
    if (object == row_tools)
        return work_on_row(button);
    if (object != buttons)
        return;
    if (button == revise)
        next_revision(platform::held_modifiers() & platform::modifier::command ? RevisionStep::sub_level
                                                                               : RevisionStep::next);
    else if (button == revise_sub_level)
        next_revision(RevisionStep::sub_level);
    else if (button == print)
        print_from_form();
}

bool QuoteCard::key(const platform::Event& event)
{
    using platform::Key;
    const bool with_command = event.modifiers & platform::modifier::command;
    const int button = event.key == Key::f6 ? (with_command ? revise_sub_level : revise)
        : event.key == Key::f9              ? print
                                            : 0;
    // A key takes the same way as its button. The command key matters for F6 only, and any other
    // key is offered to the row tools.
    return button != 0 ? open_card_window(*archive)->used(buttons, button) : row_tool_key(event);
}

void QuoteCard::next_revision(RevisionStep step)
{
    // If the holder won't allow editing, the revision stays as it was.
    if (holder && !holder->edit())
        return;
    set(DBOF::revision, set_next_revision(text(DBOF::revision), step, DBOF::revision.length));
    changed = true;
}

void QuoteCard::print_from_form()
{
    // The permission is asked before saving, so a refused print doesn't store the card as a side
    // effect. Saving has to succeed, because the print is made from the stored quote and not from
    // the form.
    if (!permitted_from_id(id("PROF"), right::any) || !save_to_leave())
        return;
    if (awaits_rate(trade.head))  // what was typed is in that currency, and what was proposed isn't yet
        return static_cast<void>(formalert(rate_missing(trade.fields)));
    Quote quote;
    if (tell_failure(read_card(card->number(), quote), MGetString(text_id::OFNS)).ok())
        print_quote(std::move(quote));
}

}

std::unique_ptr<CardLogic> new_quote_card()
{
    return std::make_unique<QuoteCard>();
}

void quoted_articles_list(ListLogic& list)
{
    // This assignment replaces the whole list, so the settings below must come after it.
    list = list_logic(DBMG::code);
    list.archive = DBMG::code;
    list.takes_free_text = true;
}

}
