// The head and the foot of the card; its rows are in trade_card_rows.cpp.
#include "norvo/trade/trade_card.h"

#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBAC.h"
#include "records/TBAI.h"
#include "records/TBTD.h"
#include "records/TBVA.h"

namespace norvo {

using rules::LireEuro;

static constexpr std::size_t header_length = 26;  // what the database keeps at the start of every card

// The trade works on head_bytes, not on the card's record, and asks this card for its rows. It
// keeps hold of these bytes, as the places of the form fields do, so head_bytes must keep its
// size: whatever changes the head copies into it.
TradeCard::TradeCard(const TradeFields& fields, const TradeForms& own, std::size_t head_length)
    : head_bytes(head_length)
    , trade(fields, head_bytes, *this)
    , own(own)
    , awaiting(head_length)
    , taken_away(head_length)
{
    stays = true;
}

// ---- Between the forms and the head

void TradeCard::stands_for(FieldId shown, const Field& group, const Field& member)
{
    // rules() empties the places before it enters the layout's own, so a field that is added
    // before that would be lost.
    places.push_back({shown, value(shown), member.in(group.in(std::span(head_bytes)))});
}

void TradeCard::take_from_forms()
{
    // Kept before the forms overwrite the head, because note_typed_charges() is given the former
    // values to compare with.
    const std::vector<std::byte> before = head_bytes;
    for (const HeadPlace& place : places)
        std::ranges::copy(place.in_forms, place.in_head.begin());
    note_typed_charges(before);
}

void TradeCard::show_head()
{
    for (const HeadPlace& place : places) {
        // Only a field whose bytes differ is written and shown again, so the others are left alone
        // on the screen.
        if (std::ranges::equal(place.in_forms, place.in_head))
            continue;
        std::ranges::copy(place.in_head, place.in_forms.begin());
        show(place.field);
    }
}

void TradeCard::to_form(bool)
{
    // The card's record begins with the head. What was read for the card shown before is dropped
    // before anything is worked out for this one.
    std::ranges::copy(card->bytes().first(head_bytes.size()), head_bytes.begin());
    trade.read_again();
    show_head();
}

// A copy is for the party as his card has him now, with prices in the same currency.
void TradeCard::new_card(bool copy)
{
    has_former_terms = copy;
    copies_same_goods = false;
    if (!copy)
        return TradeCard::to_form(false);
    const std::string agreement = trade.head[&OfHead::agreement];
    // Asked while the head is still that of the copied card, before take_corrected_party() may
    // change it. An agreement counts as proposed when it is the one that would be proposed now, or
    // when it has been deleted since; then another may take its place.
    has_proposed_agreement = proposes_agreements()
        && (agreement == proposed_agreement(trade.head)
            || find_record(DBAC::by_code(agreement))[any_card::deleted]);
    take_corrected_party(trade.head);
    propose_bank(trade.head);
    take_rate_of_copy(trade.head);
    std::uint32_t terms = 0;
    // Each term is a bit: terms 1 and 4 together give 5. All agreed terms of the head, and below
    // all those of the rows, are marked as copied, not as typed here.
    for (const auto& [field, term] : agreed_terms(trade.fields))
        terms |= term;
    trade.head.set(&OfHead::copied_terms, terms);
    for (const Row& row : rows())
        trade_row(row).set(&OfRow::copied_terms, all_terms);
}

void TradeCard::to_card()
{
    take_from_forms();
    // The first 26 bytes stay as the card has them: they belong to the database, and the head's
    // copy of them may be older.
    std::ranges::copy(std::span(head_bytes).subspan(header_length), card->bytes().begin() + header_length);
    const std::string currency = TradeHead(trade.fields.head, followed)[&OfHead::currency];
    // Rows are numbered from 1. Those of a settled card are left alone. In the others each article
    // gets the currency that the rows have followed, and its price and discount stop counting as
    // typed in that currency, unless the rate is still awaited.
    for (int number = 1; !is_settled() && number <= card->rows(); ++number)
        if (const TradeRow row(trade.fields.row, card->row(number)); is_article(row)) {
            row.set(&OfRow::currency, currency);
            if (!awaits_rate(trade.head))
                forget_typed(row, row_term::in_currency(row_term::price | row_term::discount));
        }
}

// The way that a change of the head takes: from the forms into the head, through the work of the
// field, then on to the agreement, the rows and the totals, which show the head again. An answer
// that isn't ok leaves before the rows and the totals have followed.
std::int32_t TradeCard::change_head(const Work& work, DueDates due)
{
    take_from_forms();
    // Read before follow_head() lets the rows catch up with the head; afterwards there would be no
    // former discount to compare with.
    const std::string discount = TradeHead(trade.fields.head, followed)[&OfHead::discount];
    const std::int32_t answer = work ? ask_first(*this, work()) : 0;
    if (!pgmcode_is_ok(answer).ok())
        return answer;
    follow_agreement();
    follow_head();
    follow_other_rows();
    if (trade.head[&OfHead::discount] != discount)
        aggiorna_sip_dopo_dfsc(trade);
    DF_recalc_footer(due);
    return answer;
}

void TradeCard::on_change(Rules& table, std::initializer_list<Field> fields, Work work, DueDates due)
{
    for (const Field& field : fields) {
        // A field of length 0 doesn't exist in this kind of trade and gets no rule. The rule is
        // called long after this method has returned, so it holds the work and the due dates'
        // handling by value.
        if (field.length > 0)
            table.changed(field, [=, this](CardLogic&) { return change_head(work, due); });
    }
}

// ---- What others change meanwhile

// Boxes that have become smaller while a new card is open are so in it, too, at the price of what they hold.
void TradeCard::follow_articles()
{
    // follow_stock() moves this mark on when something has changed. If it stands still there is
    // nothing to compare, and a card that isn't new keeps its boxes.
    const std::int32_t seen = stock_seen;
    follow_stock();
    if (stock_seen == seen || arch_scheda_is_new() != 1)
        return;
    std::vector<std::vector<std::byte>> before;
    // Copies, because take_boxes_of_today() changes the rows where they are; the price that was
    // proposed for the former quantity can only be found from the former bytes.
    for (std::size_t i = 0; i < size(); ++i)
        before.emplace_back(at(i).begin(), at(i).end());
    take_boxes_of_today();
    bool has_other_prices = false;
    for (std::size_t i = 0; i < before.size(); ++i) {
        const TradeRow former(trade.fields.row, before[i]), now = trade.row(i);
        if (former[&OfRow::fiscal_quantity] == now[&OfRow::fiscal_quantity])
            continue;
        const auto was = proposal_of(trade, former), is = proposal_of(trade, now);
        Row& row = row_at(i);
        // The price moves only where there is a proposal for both quantities and the row still
        // follows it. Otherwise the row keeps its price, though its box has changed.
        if (!was || !is
            || !follow_proposal(now, {*was, *is}, renewed_terms(row, *is, Renewal::other_quantity)))
            continue;
        rework(row);
        show_row(row);
        has_other_prices = true;
    }
    // Once for all rows, after the last of them has its price.
    if (has_other_prices)
        rows_changed();
}

// ---- Rules

void TradeCard::rules(Rules& table)
{
    // The layout's fields stand in the head at their own offset and length. Fields that this form
    // doesn't have are skipped, and their bytes in the head stay as they are.
    places.clear();
    for (const Kt2DataItem& item : archive->layout) {
        if (has(item.id))
            places.push_back(
                {item.id, value(item.id), std::span(head_bytes).subspan(item.offset, item.length)});
    }
    const OfHead& field = trade.fields.head;
    const TradeHead head = trade.head;
    // Makes work for on_change() out of a function that takes a head. The head is a view of
    // head_bytes, so a copy of it still writes to the same bytes.
    const auto doing = [head](auto take) { return [=] { return take(head); }; };

    table.on({}, [this](CardLogic&) { show_card(); });
    for (const auto& [condition, term] : agreed_terms(trade.fields)) {
        // The 0 after the comma is the answer: to note that a term was typed never refuses it.
        if (condition.length > 0)
            table.changed(condition, [this, term](CardLogic&) { return note_typed(trade.head, term), 0; });
    }
    code_rules(table);
    party_rules(table);
    on_change(table, {field.date}, {}, DueDates::afresh);
    on_change(table, {field.packing, field.collection, field.other_expenses});
    on_change(table, {field.transport}, [this] { transport_typed(); });
    on_change(table, {field.charges_expenses}, doing(df_updincasso));
    on_change(table, {field.price_list}, [this] { return check_price_list(); });
    on_change(table, {field.currency}, doing(take_currency));
    on_change(table, {field.lire_rate, field.exchange_rate});
    on_change(table, {field.delivery_terms}, doing(take_delivery_terms));
    on_change(table, {field.carrier}, doing(take_carrier));
    on_change(table, {field.second_carrier}, doing(take_second_carrier));
    on_change(table, {field.carrier_text, field.second_carrier_text}, doing(def_vettore));
    on_change(table, {field.carried_by}, doing(check_carried_by));
    on_change(table, {field.discount}, [this] { return take_discount(trade.head).code; });
    due_date_rules();
    table.saving([this](CardLogic&) { return check_totals(); });
}

// A code that isn't on file is refused before anything follows from it.
void TradeCard::code_rules(Rules& table)
{
    const OfHead& field = trade.fields.head;
    constexpr std::size_t office_letters = 6;
    // Blank passes, and so does a code of exactly six letters; five or seven are refused.
    const auto has_office_code = [code = FieldId(field.office_code)](CardLogic& card) {
        return card.blank(code) || card.text(code).size() == office_letters;
    };
    if (field.office_code.length > 0)
        table.test(field.office_code, has_office_code, refusal::office_code_has_six);
    const std::pair<const Field&, Code> codes[] = {{field.destination, DBCF::code}, {field.agent, id("DBAG")},
        {field.payment, id("TBPG")}, {field.currency, id("TBVA")}, {field.delivery_terms, id("TBTC")},
        {field.carrier, id("TBVE")}, {field.second_carrier, id("TBVE")}, {field.causal, id("TBCM")},
        {field.reason, id("TBCC")}, {field.price_list, id("DBLI")}};
    for (const auto& [code, in] : codes) {
        if (code.length > 0)
            table.lookup(code, in);
    }
}

void TradeCard::party_rules(Rules& table)
{
    const OfHead& field = trade.fields.head;
    const TradeHead head = trade.head;
    // Two rules stand on one field. The first only asks, and puts the head back when the answer is
    // no; the second lets the card follow the party that was accepted.
    table.changed(field.party, [this](CardLogic&) { return accept_party(); });
    on_change(
        table, {field.party}, [this] { party_changed(); }, DueDates::afresh);
    const OfHead::Address& own_address = field.address;
    for (const Field& part : std::initializer_list<Field> {own_address.name, own_address.more_name,
             own_address.address, own_address.town, own_address.postcode, own_address.province})
        if (part.length > 0)
            table.changed(part, [this](CardLogic&) { return address_typed(), 0; });
    on_change(table, {field.destination}, [this] { take_destination(trade); });
    on_change(table, {field.agent}, [this] { take_agent(trade); });
    on_change(table, {field.agreement}, [this] {
        // Whoever types an agreement himself has decided: the one that a replaced party had is
        // forgotten, and this one doesn't count as proposed.
        TradeHead(trade.fields.head, taken_away).set(&OfHead::agreement, "");
        has_proposed_agreement = false;
        return check_agreement(trade, trade.head[&OfHead::agreement]).code;
    });
    const auto payment_changed = [this, head] {
        // A payment that isn't allowed brings none of its terms. The issued amounts are put back
        // in either case, and the refusal is returned after that.
        const Result allowed = chk_abilitazione_se_RID(head[&OfHead::payment], head[&OfHead::party]);
        if (allowed.ok()) {
            take_payment(head, TradeHead(head.roles, followed)[&OfHead::payment]);
            tell_discount_left_out();
        }
        keep_issued_amounts();
        return allowed.code;
    };
    on_change(table, {field.payment}, payment_changed, DueDates::afresh);
}

void TradeCard::tell_discount_left_out() const
{
    const std::string discount = trade.head[&OfHead::discount];
    const std::string of_payment = discount_of_payment(trade.head[&OfHead::payment]);
    // Says something only when both have a discount and they differ. With 5 on the document and 3
    // from the payment, 5 stays and the user hears of it; with none on the document there is
    // nothing to tell.
    if (!of_payment.empty() && !discount.empty() && discount != of_payment)
        tell("Resta lo sconto " + discount + ": quello del pagamento, " + of_payment
            + ", è per chi non ne ha.");
}

// Who thinks better of him has the card as it was.
std::int32_t TradeCard::accept_party()
{
    const std::vector<std::byte> before = head_bytes;
    take_from_forms();
    // Drops what is known of the party, so that the checks see his card as it is now. If the
    // record that is found has another code than the one typed, he isn't on file.
    trade.read_again();
    const bool is_on_file = trade.party()[DBCF::CFCD] == std::string(trade.head[&OfHead::party]);
    const std::int32_t answer
        = is_on_file ? ask_first(*this, check_tax_numbers(trade)) : refusal::not_in_archive;
    if (!pgmcode_is_ok(answer).ok())
        std::ranges::copy(before, head_bytes.begin());
    return answer;
}

static bool names_the_same(const OfHead& field, stored::ConstPlace one, stored::ConstPlace other)
{
    const OfHead::Address& own = field.address;
    const std::initializer_list<Field> identity {field.party, own.name, own.more_name, own.address, own.town,
        own.postcode, own.province, field.vat_number, field.office_code};
    // One part that differs, be it only the postcode, makes it another identity.
    return std::ranges::all_of(identity, [&](const Field& part) { return part.is_same(one, other); });
}

// Notes whether the head names the party just as his card does. The card's identity is put into a
// copy, and only if nothing differs is the copy kept. An empty named_by_card therefore means that
// the name or address is the document's own, and follow_party_card() leaves it alone.
void TradeCard::note_identity()
{
    named_by_card.clear();
    if (trade.head[&OfHead::party].empty())
        return;
    std::vector<std::byte> as_on_card = head_bytes;
    take_corrected_identity({trade.fields.head, as_on_card});
    if (names_the_same(trade.fields.head, as_on_card, head_bytes))
        named_by_card = std::move(as_on_card);
}

// It has his address as it was when it was saved. While he has the same name, his card has the last word.
void TradeCard::follow_party_of_template()
{
    std::vector<std::byte> as_on_card = head_bytes;
    take_corrected_identity({trade.fields.head, as_on_card});
    if (!trade.fields.head.address.name.is_same(as_on_card, head_bytes))
        return tell("Il nome è quello della scheda modello: in anagrafica ce n'è un altro.");
    std::ranges::copy(as_on_card, head_bytes.begin());
    show_head();
}

void TradeCard::show_corrected_party()
{
    named_by_card.clear();
    // When this returns, named_by_card stays empty, and so later corrections of the party's card
    // don't reach the document either.
    if (is_confirmed() || !trade.head[&OfHead::party_as_on_card])
        return;
    take_corrected_identity(trade.head);
    named_by_card = head_bytes;
}

// It may have been corrected while this one was typed, here or by a colleague.
void TradeCard::follow_party_card()
{
    // named_by_card is the head as the party's card last gave it. If a part of the identity has
    // been typed over since, the typed one stays.
    if (is_confirmed() || named_by_card.empty()
        || !names_the_same(trade.fields.head, named_by_card, head_bytes))
        return;
    take_corrected_identity(trade.head);
    named_by_card = head_bytes;
}

std::string TradeCard::proposed_reason(TradeHead of) const
{
    return find_record(TBTD::by_code(of[&OfHead::type]))[TBTD::TDCC];
}

// Only a public office splits the payment: any other customer would be asked for too little.
void TradeCard::follow_reason(stored::ConstPlace before)
{
    // A copy, because a TradeHead is made over bytes that can be written, and these are const.
    std::vector<std::byte> former(before.begin(), before.end());
    const std::string reason = trade.head[&OfHead::reason];
    const bool is_public = !trade.head[&OfHead::office_code].empty();
    const bool splits = splits_payment(reason);
    // A reason that splits the payment stays with a customer who has an office code. Any other
    // reason stays if it isn't the one that the former document type proposed, since somebody
    // chose it.
    if (splits ? is_public : reason != proposed_reason({trade.fields.head, former}))
        return;
    // Remembers the splitting reason in taken_away while a private customer stands in by mistake.
    // When a public office follows, suited_reason() is given that reason again, and then it is
    // forgotten. So a slip from one office to a private customer and back doesn't lose it.
    const TradeHead before_slip(trade.fields.head, taken_away);
    if (splits)
        before_slip.set(&OfHead::reason, reason);
    std::string suited = proposed_reason(trade.head);
    if (is_public) {
        suited = suited_reason(kind_of(find_record(TBTD::by_code(trade.head[&OfHead::type]))), suited,
            before_slip[&OfHead::reason]);
        before_slip.set(&OfHead::reason, "");
    }
    trade.head.set(&OfHead::reason, suited);
}

// Another party or payment brings none to a document that is on paper.
void TradeCard::keep_issued_amounts()
{
    // Has to run after the party or payment has put its terms into the head, for it copies the
    // former values back from followed. Paid prices protect the discount and the transport; a
    // settled document also protects its currency, rates and the other charges.
    const OfHead& field = trade.fields.head;
    if (has_paid_prices())
        for (const Field& paid : std::initializer_list<Field> {field.discount, field.transport})
            paid.copy(followed, head_bytes);
    if (!is_settled())
        return;
    for (const Field& issued :
        std::initializer_list<Field> {field.currency, field.lire_rate, field.exchange_rate, field.discount,
            field.charges_expenses, field.packing, field.transport, field.collection, field.other_expenses})
        issued.copy(followed, head_bytes);
}

void TradeCard::party_changed()
{
    // Kept for the rules of the advance, which need the head with the former party after this
    // method has put the new one into it, and for has_replaced_party().
    head_before_party = followed;
    const std::string former = std::exchange(party_before, trade.head[&OfHead::party]);
    // Typed again for the address that he has by now.
    if ((is_settled() || has_terms_of_invoice()) && former == party_before) {
        // Only name and address are taken; terms, agreement and rows stay as they are.
        take_corrected_identity(trade.head);
        named_by_card = head_bytes;
        return;
    }
    const std::string payment = trade.head[&OfHead::payment];
    // Before take_party(), while the terms in the head are still those of the copied party.
    const bool has_left = leave_copied_party(former);
    if (const Result discount = take_party(trade, former); !discount.ok()) {
        show_head();
        formalert(discount);
    }
    suit_causal();
    keep_issued_amounts();
    named_by_card = head_bytes;
    // A splitting reason that was typed before there was any party is a choice, and the first
    // party doesn't replace it.
    const bool was_typed_first = former.empty() && splits_payment(trade.head[&OfHead::reason]);
    if (former != party_before && !was_typed_first)
        follow_reason(followed);
    follow_agreement();
    if (!former.empty())
        follow_typed_party();
    // Transport is worked out anew only for sales, and only if neither an agreement nor the user
    // has set it.
    if (has_left && !trade.fields.buys && !has_agreed_transport() && !was_typed(trade.head, transport_term))
        df_upd_spese_trasporto(trade);
    if (trade.head[&OfHead::payment] != payment)
        may_have_typed_due_dates = false;  // his terms have just been told
}

bool TradeCard::has_replaced_party()
{
    const std::string former = TradeHead(trade.fields.head, head_before_party)[&OfHead::party];
    // Naming the first party replaces nobody.
    return !former.empty() && trade.head[&OfHead::party] != former;
}

void TradeCard::address_typed()
{
    // correct_destination() gets the head of before the typing, so this copy must come before
    // take_from_forms().
    const std::vector<std::byte> before = head_bytes;
    take_from_forms();
    correct_destination(trade.head, before);
    show_head();
}

// Part of an advance has its part of the VAT, which may still be typed.
static void follow_taxable(RecordRef<DBDF::Advance::Stored> advance)
{
    namespace Advance = DBDF::Advance;
    if (const auto code = find_record(TBAI::by_code(advance[Advance::vat_code])))
        advance.set(Advance::vat, rules::vat_on(code[TBAI::rate], advance[Advance::taxable]));
}

void TradeCard::advance_rules(Rules& table, const AdvanceFields& shown, const Field& group)
{
    namespace Advance = DBDF::Advance;
    stands_for(shown.document, group, Advance::document);
    stands_for(shown.number, group, Advance::number);
    stands_for(shown.date, group, Advance::date);
    stands_for(shown.taxable, group, Advance::taxable);
    stands_for(shown.vat_code, group, Advance::vat_code);
    stands_for(shown.vat, group, Advance::vat);
    // A reference into head_bytes: what the rules below write to the advance is at once in the
    // head, and totals and forms take it from there.
    const RecordRef<Advance::Stored> advance(group.in(std::span(head_bytes)));
    const auto propose = [this, advance] {
        // Any answer but 0, from the proposal or from what follows it, puts the whole advance back
        // as it was.
        const Record<Advance::Stored> before(advance.bytes());
        std::int32_t answer = propose_advance(trade.head, advance);
        if (answer == 0)
            answer = advance_proposed(advance, before);
        if (answer != 0)
            std::ranges::copy(before.bytes(), advance.bytes().begin());
        return answer;
    };
    // What another party was invoiced beforehand isn't taken off this one's debt. Who was replaced by a slip
    // has it again.
    const RecordRef<Advance::Stored> lost_advance(group.in(std::span(taken_away)));
    const auto follow_party = [=, this] {
        const auto is_of_other = [this](RecordView<Advance::Stored> one) {
            const auto invoice = find_record(DBDF::by_internal_number(one[Advance::document]));
            return invoice && !can_be_advance_of(std::string(trade.head[&OfHead::party]), invoice);
        };
        const Field& currency = trade.fields.head.currency;
        if (is_of_other(advance)) {
            // Advance and currency are kept as they were with the former party, because the head
            // may by now have the new one's currency. Then the advance is blanked, so that it is
            // no longer deducted.
            group.copy(head_before_party, taken_away);
            currency.copy(head_before_party, taken_away);
            stored::blank(advance.bytes(), Advance::Stored::texts);
        } else if (advance.blank(Advance::document) && !lost_advance.blank(Advance::document)
            && !is_of_other(lost_advance)) {
            // The advance comes back once the party is one whom its invoice suits. If the currency
            // is no longer the one kept with it, its amounts are proposed anew.
            group.copy(taken_away, head_bytes);
            stored::blank(lost_advance.bytes(), Advance::Stored::texts);
            if (!currency.is_same(taken_away, head_bytes))
                return propose();
        }
        return 0;
    };
    table.changed(trade.fields.head.party, [=, this](CardLogic&) {
        // Without an advance, present or taken away, the change of party needs no second run. A
        // settled card keeps the advance that it has.
        const bool has_one = !advance.blank(Advance::document) || !lost_advance.blank(Advance::document);
        return has_one && !is_settled() ? change_head(follow_party, DueDates::afresh) : 0;
    });
    on_change(table, {shown.document}, propose, DueDates::afresh);
    on_change(
        table, {shown.taxable}, [advance] { follow_taxable(advance); }, DueDates::afresh);
    const auto take_code = [this, advance] {
        // The VAT comes first, so that advance_code_typed() sees the amount that belongs to the
        // new code.
        follow_taxable(advance);
        advance_code_typed(advance);
    };
    on_change(table, {shown.vat_code}, take_code, DueDates::afresh);
    on_change(table, {shown.vat}, {}, DueDates::afresh);
}

Heading TradeCard::heading_of(std::string name, std::string chip) const
{
    const OfHead& field = trade.fields.head;
    const std::string street_and_town
        = joined_words({(*this)[field.address.address], (*this)[field.address.town]}, ", ");
    const std::string province
        = blank(field.address.province) ? "" : "(" + text(field.address.province) + ")";
    const std::string vat_number
        = blank(field.vat_number) ? "" : MGetString(text_id::DFPI, {(*this)[field.vat_number]});
    return {joined_words({std::move(name), (*this)[field.address.name]}),
        joined_words({day_in_words((*this)[field.date]), joined_words({street_and_town, province}, " "),
            vat_number, find_record(TBVA::by_code(text(field.currency)))[TBVA::VADE]}),
        std::move(chip)};
}

// ---- The foot

// What is typed before there is a party stays, too. A template that names one has also what he proposes.
void TradeCard::take_start_values()
{
    const std::vector<std::byte> began = head_bytes;
    take_from_forms();
    if (!card->is_new() || copied || !trade.head[&OfHead::party].empty())
        return;
    // The mark that typed terms are known is set even if nothing was typed: then no typed terms is
    // a fact, and not merely something that was never noted.
    std::uint32_t typed = trade.head[&OfHead::typed_terms] | typed_terms_are_known;
    for (const auto& [condition, term] : typeable_terms(trade.fields.head))
        if (!condition.is_same(began, head_bytes))
            typed |= term;
    trade.head.set(&OfHead::typed_terms, typed);
}

void TradeCard::show_card()
{
    // Needs the head as it began and the forms as they are filled by now, so it comes before
    // anything else here writes to the head.
    take_start_values();
    if (card->is_new() && has_former_terms)
        take_suffix_of_type(trade.head);
    // Before note_identity(), which compares the head with the party's card and has to see the
    // corrected address.
    if (card->is_new() && !copied && !trade.head[&OfHead::party].empty())
        follow_party_of_template();
    if (card->is_new())
        note_identity();
    else
        show_corrected_party();
    trade.keeps_rates = keeps_rates();
    trade.foreign_descriptions = false;
    // From here on the head counts as followed: the corrections above are no change that the rows
    // would have to answer. What the former card had noted, worked out or taken away is dropped
    // along with it.
    take_head_as_it_is();
    copied_head.clear();
    may_have_typed_due_dates = !card->is_new() && allows_typed_due_dates(trade.head);
    worked_head.clear();
    std::ranges::fill(taken_away, std::byte {});
    follow_rows();
    if (copied)
        take_awaited_rate();
    noted_due_dates = {};
    offered_prices = {};
    // A final card isn't worked out again below, and typed due dates have to be noted before that
    // happens. Both need their totals here.
    if (may_have_typed_due_dates || is_final())
        sum_refusal = _upd_Castle_and_Tot(trade, totals);
    if (may_have_typed_due_dates)
        note_due_dates();
    // A final card is only shown: recalculating would write to its head.
    if (!is_final())
        return DF_recalc_footer(DueDates::typed_stay);
    show_totals();
}

void TradeCard::DF_recalc_footer(DueDates due)
{
    // Taken before add_up() writes the new due dates, for both comparisons below.
    const auto former = due_dates_of(trade.head);
    sum_refusal = add_up(due);
    if (!same_due_dates(trade.head, former))
        keep_typed_due_dates();
    const auto has_same_days = [](const auto& one, const auto& other) {
        return std::ranges::equal(one, other, {}, &rules::Instalment::due, &rules::Instalment::due);
    };
    // Warns only if the days have changed and the later ones aren't those that were noted either;
    // amounts alone don't count. The flag is then cleared, so the same loss is told once and not
    // at every change.
    if (may_have_typed_due_dates && !has_same_days(due_dates_of(trade.head), former)
        && !has_same_days(
            later_due_dates(), noted_due_dates.due)) {  // a deposit has a day beside the typed ones
        may_have_typed_due_dates = false;
        tell("Le scadenze sono state ricalcolate: controlla quelle scritte a mano.");
    }
    follow_charges();
    show_head();
    show_totals();
}

// So many rows, of which those that are there already stay where they are.
static void resize(Rows& table, std::size_t count)
{
    // Rows are numbered from 1, so the count is the number of the last. Taking from the end leaves
    // the earlier rows, and a cursor in them, where they are.
    while (table.count() > static_cast<int>(count))
        table.remove(table[table.count()]);
    while (table.count() < static_cast<int>(count))
        table.add();
}

void TradeCard::show_totals()
{
    const LireEuro expenses = expenses_of(trade.head).total();
    const bool counts_expenses = totals.summary.expense_line && totals.taxable != LireEuro();
    // The taxable amount may include the expenses. With 110 taxable, of which 10 are expenses, and
    // 2 of stamp duty, goods show 100 and expenses 12. If the expenses have no line in the
    // summary, goods show the 110 and only the stamp duty stands beside them.
    if (own.goods.length > 0) {
        set(own.goods, counts_expenses ? sum(totals.taxable, -expenses) : totals.taxable);
        set(own.expenses, counts_expenses ? sum(expenses, totals.stamp_duty) : totals.stamp_duty);
    }
    if (own.summary_code.length > 0) {
        Rows& table = rows_of(own.summary_code);
        resize(table, totals.summary.lines.size());
        for (int number = 1; const rules::VatLine& line : totals.summary.lines) {
            Row& row = table[number++];
            row.set(own.summary_code, line.vat_code.code);
            if (own.summary_gross.length > 0) {
                row.set(own.summary_gross, line.gross);
                row.set(own.summary_net, line.net);
                row.set(own.summary_discount, line.footer_discount);
            }
            row.set(own.summary_taxable, line.taxable);
            row.set(own.summary_vat, line.vat);
        }
    }
    if (own.due_date.length > 0)
        upd_scadenze();
}

void TradeCard::upd_scadenze()
{
    const auto due = due_dates_of(trade.head);
    Rows& table = rows_of(own.due_date);
    resize(table, due.size());
    const rules::Payment payment = payment_of(trade.head).value_or(rules::Payment());
    const std::string kind = list_entry(id("lpag"), static_cast<std::int32_t>(payment.kind));
    // The lock tells why: a settled document keeps its dates, and a payment without intervals of
    // its own dictates them. Only 0 leaves the table open for typing. A payment that isn't found
    // counts as an empty one.
    const std::int32_t reason = is_settled() ? refusal::due_dates_confirmed
        : payment.terms.own_intervals        ? 0
                                             : refusal::due_dates_follow_terms;
    for (int number = 1; const rules::Instalment& instalment : due) {
        Row& row = table[number++];
        row.set(own.due_date, instalment.due);
        row.set(own.due_amount, instalment.amount);
        if (own.due_kind.length > 0)
            row.set(own.due_kind, kind);
        row.lock(reason);
    }
    table.lock(reason);
}

void TradeCard::take_due_dates()
{
    std::vector<rules::Instalment> due;
    for (const Row& row : rows_of(own.due_date))
        due.push_back({row[own.due_date], row[own.due_amount]});
    // Compared before the head is written, for afterwards they would be the same. Rows that merely
    // repeat the head don't count as typed.
    const bool has_typed = !same_due_dates(trade.head, due);
    write_due_dates(trade.head, due);
    if (!has_typed)
        return;
    may_have_typed_due_dates = true;
    // Reads the head, so it comes after the typed dates have been written there.
    note_due_dates();
}

std::vector<rules::Instalment> TradeCard::later_due_dates() const
{
    auto due = due_dates_of(trade.head);
    // Those paid at once stand first. With one of them among three the last two remain; with fewer
    // dates than that, none does.
    due.erase(due.begin(), due.begin() + std::min(due_dates_paid_at_once(), due.size()));
    return due;
}

void TradeCard::note_due_dates()
{
    const TradeHead head = trade.head;
    // The terms are noted along with the dates, because the dates may be carried over only while
    // party and payment are the same.
    noted_due_dates = {head[&OfHead::party], head[&OfHead::payment], head[&OfHead::date], later_due_dates()};
}

// The head's have been worked out anew.
void TradeCard::keep_typed_due_dates()
{
    const TradeHead head = trade.head;
    const auto& [party, payment, day, typed] = noted_due_dates;
    const auto terms = payment_of(head[&OfHead::payment]);
    auto later = later_due_dates();
    // The new dates stand if nothing was typed, if the payment dictates its own days, or if party
    // or payment is another than when they were noted.
    if (is_settled() || typed.empty() || later.empty() || !terms || !terms->terms.own_intervals
        || party != head[&OfHead::party] || payment != head[&OfHead::payment])
        return;
    auto due = due_dates_of(head);
    // Leaves only those paid at once: three dates, of which two are later, are cut to one, and the
    // merged ones are put behind it.
    due.resize(due.size() - later.size());
    rules::keep_typed(later, typed, day, terms->terms);
    const auto has_passed = [&](const rules::Instalment& one) { return one.due < head[&OfHead::date]; };
    // All or nothing: if there would be too many instalments, or one of them would fall due before
    // the document's date, the head keeps the dates just worked out.
    if (due.size() + later.size() > rules::most_instalments || std::ranges::any_of(later, has_passed))
        return;
    due.insert(due.end(), later.begin(), later.end());
    write_due_dates(head, due);
    // The totals have their own list of them, which has to agree with the head's. It is moved
    // there last, as the head is written from it.
    totals.due = std::move(due);
}

void TradeCard::due_date_rules()
{
    if (own.due_date.length > 0)
        rows_of(own.due_date).rules.after_change([this] { take_due_dates(); });
}

// ---- Saving

std::int32_t TradeCard::check_totals()
{
    // The forms come first, then the party's corrections, then the totals, so that what is checked
    // is what will be saved. A final card isn't recalculated.
    take_from_forms();
    follow_party_card();
    aggiorna_sip_dopo_dfsc(trade);
    if (!is_final())
        DF_recalc_footer(DueDates::typed_stay);
    if (!sum_refusal.ok())
        return sum_refusal == rules::too_many_vat_codes ? refusal::more_than_eight_vat_codes
                                                        : sum_refusal.code;
    // The instalments have to use up what is owed. With 100 owed and instalments of 50 and 49, 1
    // is left and the save is refused at the amounts. A rest that vanishes in the account currency
    // passes, and so does a card without due dates or one where none may be typed.
    LireEuro left = totals.owed;
    const auto due = due_dates_of(trade.head);
    for (const rules::Instalment& instalment : due)
        left = sum(left, -instalment.amount);
    if (due.empty() || in_account_currency(left).sign() == 0 || !allows_typed_due_dates(trade.head))
        return 0;
    return refuse_at(own.due_amount, refusal::instalments_differ);
}

// A colleague may have corrected the party in the very moment of the save.
Result TradeCard::still_right()
{
    // Only the bytes that the party's correction changes go into the card's record. The rest of
    // the record, which may differ from the head, stays as it is.
    const std::vector<std::byte> before = head_bytes;
    follow_party_card();
    for (std::size_t i = 0; i < before.size(); ++i)
        if (head_bytes[i] != before[i])
            card->bytes()[i] = head_bytes[i];
    show_head();
    return 0;
}

// He may have been deleted since, and nobody could enter his money.
std::int32_t TradeCard::check_copied_party()
{
    // Only a copy brings along a party whom nobody has just typed, so only there is he looked up
    // again.
    const bool is_gone = copied && find_record(DBCF::by_code(trade.head[&OfHead::party]))[any_card::deleted];
    return is_gone ? refuse_at(trade.fields.head.party, refusal::code_deleted) : 0;
}

std::int32_t TradeCard::check()
{
    // Refused at the article of the first row, where typing would begin. The agreements are
    // checked only when there are rows.
    if (rows().empty())
        return refuse_at(trade.fields.row.article, refusal::no_rows, 1);
    return check_agreements();
}

}
