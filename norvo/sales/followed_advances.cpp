/*
 * Keeps the advances deducted in a document's head in step with its rows while both are being
 * edited. For each slot it remembers the full advance, the amounts that it last wrote to the head,
 * and whether somebody typed another amount. follow() compares the head with that memory, puts the
 * full advances back or takes in new ones, and lets fit() cut them to what the rows bear. For a
 * credit note the limits also come from the invoice it credits and from the other notes on that
 * invoice. begin() clears all of this and must run before another document is followed.
 */
#include "norvo/sales/followed_advances.h"

#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/trade/advances.h"

#include <algorithm>
#include <utility>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

static void take_off(rules::VatSummary& goods, const rules::VatSummary& returned)
{
    for (rules::VatLine& line : goods.lines)
        if (const rules::VatLine* const back = returned.line_of(line.vat_code.code))
            line.taxable = rest_of(line.taxable, back->taxable);
}

// The body reads invoice, since from has been moved away. The others are looked up by the
// invoice's head, so invoice must also be declared before them. Of goods for 1000, with 300
// returned by other notes, 700 are left.
FollowedAdvances::Credited::Credited(Document from, std::int32_t note)
    : invoice(std::move(from))
    , others(credit_notes_for(invoice.head, note))
{
    if (invoice.number() != 0)
        left = summary_of(invoice);
    for (const Document& other : others)
        take_off(left, summary_of(other));
}

void FollowedAdvances::begin(Document from)
{
    *this = FollowedAdvances();
    // The note is still unsaved, hence the 0 for its number. Taking from by value lets the reset
    // above run without touching it.
    if (from.number() != 0 && kind_of(from.head) != DocumentKind::credit_note)
        copied = Credited(std::move(from), 0);
}

const FollowedAdvances::Credited& FollowedAdvances::credited_by(DocumentHead note)
{
    // The document copied from goes first, as long as the party is still the same. Otherwise the
    // invoice is looked up again only when one of the four names changes. The result refers to a
    // member, which a later call with other names overwrites.
    if (copied.invoice.number() != 0 && copied.invoice.head[DBDF::party] == note[DBDF::party])
        return copied;
    std::vector<std::string> now {
        note[DBDF::party], note[DBDF::contact], note[DBDF::more_reference], note[DBDF::open_item]};
    if (now != names) {
        names = std::move(now);
        named = Credited(credited_invoice(note), note[DBDF::internal_number]);
    }
    return named;
}

// ---- As far as the rows bear them

static Taxed given_back(std::span<const Document> notes, RecordView<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    Taxed sum;
    // Document and VAT code must both agree, as one advance invoice can stand in several slots
    // under different codes.
    for (const Document& note : notes)
        for (const auto& slot : DBDF::advance)
            if (const auto back = note.head[slot];
                back[document] == advance[document] && back[vat_code] == advance[vat_code])
                sum.add({back[taxable], back[vat]});
    return sum;
}

// A credit note takes back an advance only as far as the goods that the customer keeps don't cover it, and no
// other one has.
static void cover(RecordRef<DBDF::Advance::Stored> advance, rules::VatSummary& kept,
    const rules::VatSummary& returned, std::span<const Document> others)
{
    using namespace DBDF::Advance;
    const std::string code = advance[vat_code];
    const auto line = std::ranges::find_if(
        kept.lines, [&](const rules::VatLine& one) { return one.vat_code.code == code; });
    // Without returned goods at this VAT code there is nothing to measure the advance against, and
    // it stays as it is.
    if (line == kept.lines.end() || !returned.line_of(code))
        return;
    Taxed rest = rest_of({advance[taxable], advance[vat]}, given_back(others, advance));
    // The exchange yields what the kept goods cover and uses it up at once, so that a second
    // advance at the same code can't count on the same goods. An advance of 500 with 300 kept
    // leaves 200 to take back, and at a rate of 22% its VAT becomes 44. Where nothing is covered,
    // the VAT stays as recorded and isn't computed anew.
    if (const LireEuro covering = std::exchange(line->taxable, rest_of(line->taxable, advance[taxable]));
        covering != LireEuro()) {
        rest.taxable = rest_of(rest.taxable, covering);
        rest.vat = rules::vat_on(line->vat_code.rate, rest.taxable);
    }
    advance.set(taxable, rest.taxable).set(vat, rest.vat);
}

void FollowedAdvances::fit(RecordRef<DBDF::Stored> head, const rules::VatSummary& summary)
{
    if (kind_of(head) == DocumentKind::credit_note) {
        const Credited& credited = credited_by(head);
        // A copy, because credited.left is reused by later calls and take() runs fit() on trial
        // heads too.
        rules::VatSummary kept = credited.left;
        take_off(kept, summary);
        for (std::size_t i = 0; i < advances.size(); ++i)
            if (!advances[i].is_typed)
                cover(head[DBDF::advance[i]], kept, summary, credited.others);
    }
    limit_advances(head, summary, borne);
}

// ---- The whole of them

// What its invoice has left for this document, or the orders that it delivers. Of a credit note: what the
// invoice that it takes back had deducted.
FollowedAdvances::Advance FollowedAdvances::whole_of(const Document& typed, const Advance& advance)
{
    using namespace DBDF::Advance;
    // The invoice's slot serves only in the same currency, since its amounts would mean something
    // else in another. Without a matching slot the advance comes back unchanged.
    if (kind_of(typed.head) == DocumentKind::credit_note) {
        const DocumentHead invoice = credited_by(typed.head).invoice.head;
        for (const auto& slot : DBDF::advance)
            if (invoice[DBDF::currency] == typed.head[DBDF::currency]
                && invoice[slot][document] == advance[document]
                && invoice[slot][vat_code] == advance[vat_code])
                return Advance(invoice[slot].bytes());
        return advance;
    }
    if (const auto left = advance_left_for(typed, advance))
        return *left;
    AdvanceInvoice invoice(advance[document], typed.head[DBDF::party], typed.number());
    return invoice.rest_for(money_of(typed.head), advance).value_or(advance);
}

// An amount that is all that the rows bear was limited by them; another one was typed, and stays.
void FollowedAdvances::take(const Document& typed, std::size_t place, const rules::VatSummary& summary)
{
    const auto& slot = DBDF::advance[place];
    const auto has_amounts_of = [](const Advance& one, const Advance& other) {
        using namespace DBDF::Advance;
        return in_account_currency(one[taxable]) == in_account_currency(other[taxable])
            && in_account_currency(one[vat]) == in_account_currency(other[vat]);
    };
    // The full advance is tried on a copy of the head. If it is 500 and the rows bear 300, a 300
    // found in the slot was merely limited, and 500 is remembered so that it can grow with the
    // rows. A 250 counts as typed, and 500 itself doesn't.
    Followed& followed = advances[place];
    const Advance whole = whole_of(typed, followed.given);
    Record<DBDF::Stored> trial(typed.head.bytes());
    trial[slot].assign(whole);
    // Must come before fit(), which passes over typed places in a credit note and would leave the
    // trial unlimited.
    followed.is_typed = false;
    fit(trial, summary);
    if (has_amounts_of(followed.given, Advance(trial[slot].bytes())))
        followed.given = whole;
    else
        followed.is_typed = !has_amounts_of(followed.given, whole);
}

bool FollowedAdvances::leave_to(std::int32_t order, const Document& document)
{
    bool had_any = false;
    for (Followed& followed : advances)
        if (!followed.is_typed && names_advance(order, followed.given)) {
            // Only the remembered advance changes here, and becomes empty if nothing is left for
            // the document. The head shows it after the next follow().
            followed.given = advance_left_for(document, followed.given).value_or(Advance());
            had_any = true;
        }
    return had_any;
}

bool FollowedAdvances::follow(
    RecordRef<DBDF::Stored> head, const rules::VatSummary& summary, const std::function<Document()>& as_typed)
{
    using namespace DBDF::Advance;
    const Record<DBDF::Stored> before(head.bytes());
    // While a head lacks its rate, the earlier currency and rate go on counting, so a currency
    // only half entered doesn't pass for a conversion.
    const Terms now = lacks_rate(head) && terms
        ? Terms {kind_of(head), terms->currency, terms->rate}
        : Terms {kind_of(head), head[DBDF::currency], head[DBDF::exchange_rate]};
    // On the first call there are no earlier terms, and the present ones stand in for them, so
    // nothing is seen as converted.
    const Terms earlier = std::exchange(terms, now).value_or(now);
    const bool has_other_money = earlier.currency != now.currency || earlier.rate != now.rate;
    std::vector<std::size_t> came, converted;
    bool has_any = false;
    for (std::size_t i = 0; i < advances.size(); ++i) {
        auto advance = head[DBDF::advance[i]];
        Followed& followed = advances[i];
        const bool is_the_same = !advance.blank(document) && advance[document] == followed.given[document];
        // The remembered amounts are in the old money, so those in the head replace them until
        // whole_of() finds the full ones.
        if (is_the_same && has_other_money && !followed.is_typed) {
            followed.given.assign(advance);
            converted.push_back(i);
        } else if (followed.deducted == Advance(advance.bytes())) {
            // Nobody has touched the slot since the last call, so the full advance goes back in
            // before it is limited anew. With 500 given and 300 deducted, rows that now bear 400
            // get 400 and don't stay at 300.
            advance.assign(followed.given);
        } else {
            // Another amount for the same advance under unchanged terms can only have been typed.
            // After a change of kind or money it is judged like a newcomer, by take().
            followed.is_typed = is_the_same && earlier == now;
            followed.given.assign(advance);
            if (!followed.is_typed)
                came.push_back(i);
        }
        has_any |= !advance.blank(document) || !advance.blank(taxable);
    }
    if (has_any) {
        const Document typed = as_typed();
        borne = advances_borne(typed);
        const auto is_whole = [this](std::size_t place) { return borne[place] == Borne::by_its_invoice; };
        // An advance borne by its own invoice keeps the amounts from the head and isn't widened to
        // a full one.
        std::erase_if(came, is_whole);
        std::erase_if(converted, is_whole);
        for (const std::size_t place : converted)
            advances[place].given = whole_of(typed, advances[place].given);
        for (const std::size_t place : came)
            take(typed, place, summary);
        // All slots get their full amounts first, because fit() shares the goods out among them in
        // one pass.
        for (std::size_t i = 0; i < advances.size(); ++i)
            head[DBDF::advance[i]].assign(advances[i].given);
        fit(head, summary);
    }
    // Recorded after the limits are applied, since the next call compares the head with these very
    // amounts to tell an edit from its own writing.
    for (std::size_t i = 0; i < advances.size(); ++i)
        advances[i].deducted.assign(head[DBDF::advance[i]]);
    return !(before == Record<DBDF::Stored>(head.bytes()));
}

}
