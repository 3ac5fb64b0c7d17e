/*
 * Turns the lines of a list of open items into records that the card can take.
 * ItemsInParts::complete() gathers the lines of one document under the number of its first line,
 * and with the last of them join() makes a single record. complete_open_item() then works on one
 * record: it settles the signs and the VAT, finds what is left to pay, and brings the instalments
 * into line with that. Its steps build on one another through the record and the list of given
 * fields, so their order matters. A refusal or a warning comes back as a number, with 0 for
 * neither.
 */
#include "norvo/upkeep/open_item_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/lists.h"
#include "common/spreadsheets.h"
#include "database/entry_facts.h"
#include "kt4/base/text.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/registry.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/given_fields.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "rules/awaited_vat.h"
#include "rules/due_dates.h"
#include "rules/money.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <set>
#include <utility>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

namespace {

// The instalments of a line, by their days and by their amounts.
struct Instalments {
    // Places with a day other than 0. An amount without a day counts in `amounts` and `sum` alone,
    // so the two counts can differ.
    int days = 0;
    int amounts = 0;
    LireEuro sum;
};

}

static Instalments instalments_of(RecordView<DBPA::Stored> item)
{
    Instalments all;
    for (const auto& place : DBPA::instalments) {
        const LireEuro amount = item[place][DBPA::Instalment::amount];
        all.days += item[place][DBPA::Instalment::due] != 0;
        all.amounts += !is_zero(amount);
        all.sum = rules::sum(all.sum, amount);
    }
    return all;
}

// Different codes may share a rate; each rate is kept once, which spares make_up() from trying the
// same sum again.
static std::vector<Dec> vat_rates()
{
    std::vector<Dec> rates;
    for (const auto& code : scan(TBAI::by_code()))
        if (const Dec rate = code[TBAI::rate]; std::ranges::count(rates, rate) == 0)
            rates.push_back(rate);
    return rates;
}

static Dec with_vat(const Dec& taxable, const Dec& rate)
{
    return taxable + rules::vat_on(rate, taxable, get_valuta_di_conto());
}

// Each at one of the rates.
static bool make_up(const Dec& whole, std::span<const Dec> taxable, std::span<const Dec> rates)
{
    // Tries every rate for the first amount and leaves the rest to the next call; at the end
    // nothing may remain. With 232 for two amounts of 100 and the rates 10 and 22, 100 at 10%
    // leaves 122 and 100 at 22% leaves 0, so it fits. The comparison is exact: a cent of
    // difference is a no.
    return taxable.empty() ? whole.sign() == 0 : std::ranges::any_of(rates, [&](const Dec& rate) {
        return make_up(whole - with_vat(taxable[0], rate), taxable.subspan(1), rates);
    });
}

// Lists also have a line for each VAT rate, with what that is of beside the document's total.
bool ItemsInParts::are_of_rates(std::span<const Part> parts)
{
    // The tries grow as the number of rates to the power of the number of lines, so longer
    // documents are turned down before make_up() starts.
    constexpr std::size_t most_rates = 5;
    const RecordView<DBPA::Stored> first(parts.front().record);
    std::vector<Dec> taxable;
    for (const Part& part : parts) {
        const RecordView<DBPA::Stored> line(part.record);
        const auto one = line[DBPA::instalments.front()];
        // Lines for VAT rates repeat the document's total, balance and first day. One that differs
        // in these is something else, such as an instalment with its own day.
        if (!is_same(line[DBPA::total], first[DBPA::total])
            || !is_same(line[DBPA::balance], first[DBPA::balance])
            || one[DBPA::Instalment::due] != first[DBPA::instalments.front()][DBPA::Instalment::due])
            return false;
        taxable.push_back(rules::in_account_currency(one[DBPA::Instalment::amount]));
    }
    return !is_zero(first[DBPA::total]) && parts.size() <= most_rates
        && make_up(rules::in_account_currency(first[DBPA::total]), taxable, vat_rates());
}

// Beside what falls due on its day, each line may say what is left of the document.
bool ItemsInParts::has_balance_of_all(std::span<const Part> parts)
{
    // Two lines of 50 that both show a balance of 100 repeat the document's balance. join() must
    // then add up their amounts, for adding the balances would give 200.
    LireEuro sum;
    for (const Part& part : parts)
        sum = rules::sum(sum, instalments_of(RecordView<DBPA::Stored>(part.record)).sum);
    return std::ranges::all_of(parts,
        [&](const Part& part) { return is_same(RecordView<DBPA::Stored>(part.record)[DBPA::balance], sum); });
}

// Lists go on to name instalments that have been paid: the first ones, and perhaps a part of the next.
static void take_off_paid(RecordRef<DBPA::Stored> item, LireEuro paid)
{
    // Sorted by day, so that the earliest are paid first; a multimap, because two instalments may
    // share a day. The places are emptied here and filled again from the front, without gaps.
    std::multimap<DayNumber, LireEuro> owed;
    for (const auto& place : DBPA::instalments) {
        auto one = item[place];
        if (!is_zero(one[DBPA::Instalment::amount]))
            owed.emplace(one[DBPA::Instalment::due], one[DBPA::Instalment::amount]);
        one.set(DBPA::Instalment::due, 0).set(DBPA::Instalment::amount, LireEuro());
    }
    std::size_t place = 0;
    for (const auto& [due, amount] : owed) {
        // With three instalments of 100 and 150 paid, the first gives -50: its sign has turned, so
        // it is paid and 50 go on to the next. That one keeps 50, and the third stays whole. An
        // instalment paid exactly gives 0, whose sign differs as well, and is dropped. Comparing
        // signs makes this work for negative amounts too.
        const LireEuro left = rules::sum(amount, -paid);
        const bool is_paid = left.euro.sign() != amount.euro.sign();
        paid = is_paid ? -left : LireEuro();
        if (!is_paid)
            item[DBPA::instalments[place++]]
                .set(DBPA::Instalment::due, due)
                .set(DBPA::Instalment::amount, left);
    }
}

// Answers why it isn't sure what falls due when, or 0.
std::int32_t ItemsInParts::join(std::span<const Part> parts, ListLine& joined)
{
    using namespace DBPA::Instalment;
    // `is_whole` means that what is left equals the line's own amount, so nothing of it has been
    // paid.
    struct Owed {
        LireEuro left;
        bool is_whole;
    };
    const bool names_balance = parts.front().cells.says(DBPA::balance);  // though it be nothing
    // Where every line shows the balance of the whole document, it can't say what is left of one
    // instalment, and the amounts are used instead.
    const bool has_balance = names_balance && !has_balance_of_all(parts);
    // Copies the cells alone; the record follows by itself. The first line gives the document's
    // fields, and the loop below checks the others against it.
    static_cast<ListCells&>(joined) = parts.front().cells;
    joined.record = parts.front().record;
    RecordRef<DBPA::Stored> item(joined.record);
    // These amounts are taxable parts and not instalments. The first one is cleared, lest it pass
    // for what falls due, while its day and the document's total stay.
    if (are_of_rates(parts)) {
        item[DBPA::instalments.front()].set(amount, LireEuro());
        return 0;
    }
    item[DBPA::instalments.front()].set(due, 0).set(amount, LireEuro());
    // A statement has payments, too: with the day of an instalment, one of their own, or none.
    const auto dated = std::ranges::find_if(parts,
        [](const Part& part) { return instalments_of(RecordView<DBPA::Stored>(part.record)).days > 0; });
    // The first line with a day tells which sign a debt has here; lines of the other sign count as
    // payments.
    const Part& invoice = dated == parts.end() ? parts.front() : *dated;
    const int sign_of_owed = instalments_of(RecordView<DBPA::Stored>(invoice.record)).sum.euro.sign();
    std::set<DayNumber> days;  // of what isn't a payment
    std::map<DayNumber, Owed> owed;
    LireEuro sum;
    for (const Part& part : parts) {
        const RecordView<DBPA::Stored> line(part.record);
        const auto one = line[DBPA::instalments.front()];
        const LireEuro left = has_balance ? LireEuro(line[DBPA::balance]) : LireEuro(one[amount]);
        const bool is_whole = is_same(left, one[amount]);
        // A later line may leave out taxable, VAT or total, but may not contradict the first.
        const bool fits = std::ranges::all_of(std::array {&DBPA::taxable, &DBPA::vat, &DBPA::total},
            [&](const auto* field) { return is_zero(line[*field]) || is_same(line[*field], item[*field]); });
        if (!fits || part.cells.says(DBPA::balance) != names_balance || instalments_of(line).days > 1)
            return refusal::document_in_parts;
        if (has_balance && is_zero(left))
            continue;  // it has been paid
        // Balances of 50 beside amounts of 100 and 200 may be one balance said twice, so the
        // document is refused. Two untouched instalments of 100 are alike for a good reason and
        // pass.
        if (std::ranges::any_of(owed, [&](const auto& other) {
                return is_same(other.second.left, left) && !(other.second.is_whole && is_whole);
            }))
            return refusal::parts_repeat_whole;
        // Two debts on one day can't be told from a repeated line. Payments aren't entered in
        // `days`, so they may share the day of an instalment or of one another.
        if (is_zero(left) || (left.euro.sign() == sign_of_owed && !days.insert(one[due]).second))
            return refusal::document_in_parts;
        sum = rules::sum(sum, left);
        // A payment with an instalment's day is taken off that instalment at once.
        if (const auto [same, is_first] = owed.try_emplace(one[due], left, is_whole); !is_first)
            same->second.left = rules::sum(same->second.left, left);
    }
    // Days on which more was paid than owed come off the first instalments.
    std::erase_if(owed, [&](const auto& one) { return one.second.left.euro.sign() * sum.euro.sign() <= 0; });
    // Day 0 stands for no day: it may be the sole entry, but beside dated ones nobody knows when
    // it is due.
    if (owed.size() > DBPA::instalments.size() || (owed.contains(0) && owed.size() > 1))
        return refusal::document_in_parts;
    LireEuro instalments;
    for (auto place = DBPA::instalments.begin(); const auto& [day, one] : owed) {
        item[*place++].set(due, day).set(amount, one.left);
        instalments = rules::sum(instalments, one.left);
    }
    // The difference is what was paid on the days erased above. Debts of 100 and 100 with a
    // payment of 150 on a third day give 200 - 50 = 150, which leaves 50 on the later day.
    take_off_paid(item, rules::sum(instalments, -sum));
    const LireEuro total = item[DBPA::total];
    const LireEuro whole = is_zero(total) ? rules::sum(item[DBPA::taxable], item[DBPA::vat]) : total;
    // Instalments can't exceed their document. If they do, the lines have probably named the whole
    // amount more than once.
    if (!is_zero(whole) && sum.euro.absolute().compare(whole.euro.absolute()) > 0)
        return refusal::parts_repeat_whole;
    // A sum of zero has to be said as a balance: without one, complete_open_item() would fall back
    // on the total and take a paid document for an open one.
    if (has_balance || is_zero(sum)) {
        item.set(DBPA::balance, sum);
        joined.add(DBPA::balance);
    }
    return 0;
}

bool ItemsInParts::complete(
    const ListFile::Document& of, ListLine& line, std::string& text, CardImport& cards)
{
    Document& document = begun[of.first];
    // The part is a copy, so join() can write its result into `line` while it still reads the
    // parts.
    document.parts.push_back({line, line.record});
    document.text += (document.text.empty() ? "" : "\r") + text;
    // Warnings put off with the earlier lines come back first. They are then put off again
    // together with this line's, or stay with the finished document.
    cards.warn(document.warnings);
    if (std::ssize(document.parts) < of.lines) {
        document.warnings = cards.put_off_warnings();
        return false;
    }
    const std::int32_t refused = join(document.parts, line);
    // The text has to be taken before erase(), which ends the life of `document`. A refused
    // document is erased too, so refuse_begun() won't refuse it a second time.
    text = document.text;
    begun.erase(of.first);
    if (refused)
        cards.refuse(refused, text);
    return !refused;
}

// To be called after the last line, when what is still in `begun` can't be completed any more.
void ItemsInParts::refuse_begun(CardImport& cards)
{
    for (const auto& [first, document] : begun)
        cards.refuse(refusal::document_lacks_line, document.text);
}

std::vector<std::byte> known_item(RecordView<DBPA::Stored> item)
{
    // The document's date decides the year, and the typed year counts only where there is no date.
    const DayNumber date = item[DBPA::document_date];
    const std::string year = date != 0 ? database::item_reference(date, {}) : item[DBPA::year];
    const auto known = find_record(
        DBPA::by_document(utf8_to_capitals(item[DBPA::party]), year, utf8_to_capitals(item[DBPA::document])));
    return known ? std::vector(known.bytes().begin(), known.bytes().end()) : std::vector<std::byte>();
}

void lower_amounts(RecordRef<DBPA::Stored> item)
{
    // 122 becomes -122, and -122 stays as it is, so a second call changes nothing.
    const auto lower = [](const LireEuro& amount) { return amount.euro.sign() > 0 ? -amount : amount; };
    for (const auto* field : {&DBPA::taxable, &DBPA::vat, &DBPA::total, &DBPA::balance})
        item.set(*field, lower(item[*field]));
    for (const auto& place : DBPA::instalments)
        item[place].set(DBPA::Instalment::amount, lower(item[place][DBPA::Instalment::amount]));
}

// Those of the whole amount become those of what is left of it.
static void lower_instalments(RecordRef<DBPA::Stored> item, const LireEuro& whole, const LireEuro& left)
{
    const auto amount = [](const LireEuro& pair) { return rules::in_account_currency(pair); };
    // Shares are taken of the running sum, and each instalment gets the growth since the one
    // before. So roundings don't pile up, and the last one brings the total to `left`.
    Dec so_far;
    Dec taken;
    for (const auto& place : DBPA::instalments) {
        so_far = so_far + amount(item[place][DBPA::Instalment::amount]);
        // If 122 in two instalments of 61 become 100, the running sums 61 and 122 give 50 and 100,
        // hence 50 and 50.
        const Dec lowered = rules::share(amount(left), so_far, amount(whole));
        item[place].set(DBPA::Instalment::amount, rules::in_both(lowered - std::exchange(taken, lowered)));
    }
}

// Lists also have the VAT that is paid to the state, and not to who has made the invoice.
static void leave_out_vat(RecordRef<DBPA::Stored> item, const Reason& reason, std::vector<Field>& given)
{
    const LireEuro vat = item[DBPA::vat];
    if (owes_vat(reason) || is_zero(vat))
        return;
    // From a total of 122 and a VAT of 22 the taxable amount is 100. This comes first, since the
    // amount with VAT is worked out from it below.
    if (is_zero(item[DBPA::taxable]) && !is_zero(item[DBPA::total])) {
        item.set(DBPA::taxable, rules::sum(item[DBPA::total], -vat));
        add_once(given, DBPA::taxable);
    }
    const LireEuro taxable = item[DBPA::taxable];
    const LireEuro whole = rules::sum(taxable, vat);
    // Only figures that equal the amount with VAT are changed. A balance that is already lower
    // stays as the list has it.
    for (const auto* field : {&DBPA::total, &DBPA::balance})
        if (is_same(item[*field], whole))
            item.set(*field, taxable);
    if (is_same(instalments_of(item).sum, whole))
        lower_instalments(item, whole, taxable);
    item.set(DBPA::vat, LireEuro());
}

// What has been paid had its part of the VAT, which only matters where that waits for the payment.
static LireEuro waiting_vat_in(const LireEuro& left, const LireEuro& whole, const LireEuro& vat)
{
    const auto amount = [](const LireEuro& pair) { return rules::in_account_currency(pair); };
    // With 61 left of 122 and a VAT of 22, 11 still wait. A whole of zero never gets to the
    // division, because nothing is smaller than that.
    return amount(left).absolute().compare(amount(whole).absolute()) < 0
        ? rules::in_both(rules::share(amount(vat), amount(left), amount(whole)))
        : vat;
}

// Of the whole document, by its own terms or the party's: those which only what is left would give are
// others.
static void split_by_terms(RecordRef<DBPA::Stored> item, const LireEuro& whole, std::vector<Field>& given)
{
    // The line's own terms go before those on the party's card.
    std::string code = item[DBPA::terms];
    if (code.empty())
        code = find_record(DBCF::by_code(utf8_to_capitals(item[DBPA::party])))[DBCF::payment];
    const auto terms = find_record(TBPG::by_code(utf8_to_capitals(code)));
    if (!terms || terms[TBPG::CPTI] == lcpt::one_by_one || item[DBPA::document_date] == 0)
        return;
    const LireEuro vat = item[DBPA::vat];
    const auto instalments = fill_scadenze(
        item[DBPA::document_date], rules::sum(whole, -vat), vat, payment_terms(terms.bytes()));
    // A single instalment would add nothing to what the caller does by itself.
    if (instalments.size() < 2)
        return;
    for (auto place = DBPA::instalments.begin(); const rules::Instalment& one : instalments)
        item[*place++].set(DBPA::Instalment::due, one.due).set(DBPA::Instalment::amount, one.amount);
    // Given terms also keep take_instalments() from marking the instalments as preset.
    item.set(DBPA::terms, code);
    add_once(given, DBPA::terms);
}

// Where the list has their days, these stand beside the card's form, which else works out its own.
static void take_instalments(RecordRef<DBPA::Stored> item, bool has_days, std::vector<Field>& given)
{
    // The instalments are recognised by where they lie in the record: from the start of the first
    // place to the end of the last. This needs the places to lie side by side in their order.
    const auto first = DBPA::instalments.front();
    const auto last = item[DBPA::instalments.back()].bytes();
    const std::size_t begin = item[first].bytes().data() - item.bytes().data();
    const std::size_t end = last.data() + last.size() - item.bytes().data();
    const auto is_theirs = [&](const Field& field) { return field.offset >= begin && field.offset < end; };
    std::erase_if(given, is_theirs);
    // Without days none of these fields is given, and the card works them out.
    if (!has_days)
        return;
    std::ranges::copy_if(
        getnamedarchinfo(DBPA::code)->definition->fields, std::back_inserter(given), is_theirs);
    // With terms these go on to say how it is paid; without them a person may change the days.
    if (!is_among(given, DBPA::terms)) {
        item.set(DBPA::type, DBPA::preset);
        given.push_back(DBPA::type);
    }
}

// Taxable and VAT must add up to what is left, so the VAT has to be final before this is called:
// 61 left with a VAT of 11 makes 50.
static void set_amount(RecordRef<DBPA::Stored> item, const LireEuro& left, std::vector<Field>& given)
{
    item.set(DBPA::taxable, rules::sum(left, -item[DBPA::vat]));
    add_once(given, DBPA::taxable);
}

// "Importo" beside the total may be what the VAT is of, though the list has no column for that.
static bool is_taxable_of(const LireEuro& whole, const LireEuro& amount, RecordView<DBPA::Stored> item)
{
    if (!is_zero(item[DBPA::taxable]) || instalments_of(item).days > 1)
        return false;
    if (!is_zero(item[DBPA::vat]))
        return is_same(rules::sum(amount, item[DBPA::vat]), whole);
    // Without a due date it may have several rates, and a part that is left to pay is mostly smaller.
    const bool has_day = instalments_of(item).days > 0;
    // For a whole of 122 and a rate of 22, an amount of 100 comes to 122 and is the taxable one;
    // 50 comes to 61 and is what is left. Where 122 exceeds a whole of 110, it still counts as
    // taxable if there is no day, as lower rates may be mixed in.
    for (const Dec& rate : vat_rates()) {
        const int beside_whole = with_vat(rules::in_account_currency(amount), rate)
                                     .absolute()
                                     .compare(rules::in_account_currency(whole).absolute());
        if (beside_whole == 0 || (beside_whole > 0 && !has_day))
            return true;
    }
    return false;
}

// Lists go on without the instalments that have been paid.
static void find_what_is_left(RecordRef<DBPA::Stored> item, const Reason& reason, std::vector<Field>& given)
{
    const LireEuro due = instalments_of(item).sum;
    const LireEuro typed = rules::sum(item[DBPA::taxable], item[DBPA::vat]);
    const LireEuro whole = is_zero(item[DBPA::total]) ? typed : LireEuro(item[DBPA::total]);
    // Instalments of 50 beside a total of 122 mean that 50 are left. This holds if no balance was
    // given, the signs agree, and 50 can't be the taxable amount.
    if (is_among(given, DBPA::balance) || is_zero(due) || due.euro.sign() != whole.euro.sign()
        || due.euro.absolute().compare(whole.euro.absolute()) >= 0
        || (owes_vat(reason) && is_taxable_of(whole, due, item)))
        return;
    item.set(DBPA::balance, due);
    given.push_back(DBPA::balance);
}

std::int32_t complete_open_item(RecordRef<DBPA::Stored> item, std::vector<Field>& given)
{
    if (item[DBPA::document_date] != 0)  // whose year it has; lists may have that in which it was entered
        std::erase_if(given, [](const Field& field) { return field.id == DBPA::year.id; });
    const Reason reason = find_record(TBCC::by_code(utf8_to_capitals(item[DBPA::reason])));
    const bool vat_waits = database::defers_vat(reason[TBCC::vat_handling]);
    // Both flags are about what the list itself said, so they are read before the steps below add
    // fields to `given`.
    const bool lacks_vat = !is_among(given, DBPA::vat);
    const bool may_have_vat = !owes_vat(reason) && lacks_vat && !is_among(given, DBPA::taxable)
        && !is_among(given, DBPA::balance);
    // Signs come first, for the steps after this compare them. Then the VAT goes, so that the
    // instalments are measured against a whole without it.
    if (is_credit_note(reason))
        lower_amounts(item);
    leave_out_vat(item, reason, given);
    find_what_is_left(item, reason, given);
    // Asked only now, because find_what_is_left() may have added the balance.
    const bool has_balance = is_among(given, DBPA::balance);
    const LireEuro typed = rules::sum(item[DBPA::taxable], item[DBPA::vat]);
    const LireEuro total = item[DBPA::total];
    Instalments due = instalments_of(item);
    const LireEuro whole = is_zero(typed) ? total : typed;
    // The most telling figure wins: the balance, then the total, then taxable with VAT, and last
    // the sum of the instalments. A balance of 0 counts as given, and the item is refused below.
    const LireEuro left = has_balance ? LireEuro(item[DBPA::balance])
        : !is_zero(total)             ? total
        : !is_zero(typed)             ? typed
                                      : due.sum;
    if (is_zero(left))
        return refusal::item_without_amount;
    const bool is_more_than_due = is_zero(whole) && !is_zero(due.sum)  // perhaps the balance of his account
        && left.euro.absolute().compare(due.sum.euro.absolute()) > 0;
    // Nobody can say how the sum is spread over several days. A single day needs no amount, as it
    // gets all that is left.
    if (due.days > 1 && due.amounts < due.days)
        return refusal::instalments_without_amount;

    // The whole is split and not the rest, so that the paid part can come off the first
    // instalments below: 300 in three of 100 with 150 left ends as 50 and 100.
    if (has_balance && due.days == 0 && !is_zero(whole) && !is_same(left, whole)) {
        split_by_terms(item, whole, given);
        due = instalments_of(item);
    }
    // With 61 left of 122, a waiting VAT of 22 becomes 11 and the taxable amount 50. Otherwise the
    // VAT is 0, and set_amount() puts the full 61 into the taxable amount.
    if (has_balance && !is_same(left, whole))
        item.set(DBPA::vat, vat_waits ? waiting_vat_in(left, whole, item[DBPA::vat]) : LireEuro());
    if (!is_same(left, typed))
        set_amount(item, left, given);
    // What is left now stands in taxable and VAT, so these two have done their work.
    std::erase_if(
        given, [](const Field& field) { return field.id == DBPA::total.id || field.id == DBPA::balance.id; });
    if (due.days == 1)
        for (const auto& place : DBPA::instalments)
            item[place].set(DBPA::Instalment::amount, item[place][DBPA::Instalment::due] ? left : LireEuro());
    const LireEuro paid = rules::sum(due.sum, -left);
    // Instalments are lowered only if they add up to the whole, or if no whole is known. Others
    // stay as listed, and the answer below warns that they don't match.
    if (has_balance && due.days > 1 && paid.euro.sign() == left.euro.sign()
        && (is_zero(whole) || is_same(due.sum, whole))) {
        take_off_paid(item, paid);
        due = instalments_of(item);
    }
    // Comes after the last change to the instalments, since their days decide which fields are
    // given.
    take_instalments(item, due.days > 0, given);
    // Where the list's own total contradicts taxable and VAT, neither is sure enough to be kept as
    // the whole document.
    const bool adds_up = is_zero(typed) || is_zero(total) || is_same(typed, total);
    const bool is_paid_in_part = has_balance && adds_up && left.euro.sign() == whole.euro.sign()
        && left.euro.absolute().compare(whole.euro.absolute()) < 0;
    item.set(DBPA::whole_document, is_paid_in_part ? whole : LireEuro());
    // One number can carry one warning, so the first that applies hides those after it.
    return vat_waits && lacks_vat                                      ? warning::waiting_vat_missing
        : may_have_vat                                                 ? warning::total_may_have_vat
        : due.days > 1 && !is_same(due.sum, left)                      ? warning::instalments_against_item
        : is_more_than_due                                             ? warning::item_as_left_to_pay
        : !is_zero(whole) && !is_same(left, whole) && !is_paid_in_part ? warning::item_as_left_to_pay
                                                                       : 0;
}

}
