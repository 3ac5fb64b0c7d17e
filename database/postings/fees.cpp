// The fees of a payee follow the invoice that they were made from, and the entries that pay it. What somebody
// has typed on their cards stays: a figure follows while it is what the entry gave it.
#include "common/fees.h"
#include "common/errors-accounting.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "database/postings/ledger.h"
#include "records/TBPG.h"
#include "records/TBQA.h"
#include "records/TBQC.h"
#include "records/TBXF.h"
#include "rules/account_code.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"
#include "rules/due_dates.h"
#include "rules/fee.h"
#include "rules/fee_parts.h"

#include <limits>
#include <map>

namespace database {

using rules::Dec;
using rules::in_account_currency;
using rules::LireEuro;
using rules::shared_figures;

namespace {

using FeeHead = Record<DBPM::Stored>;

// What an entry says of the fee that was made from it.
struct FeeSource {
    bool is_payment = false;  // of a payee
    std::string party;
    std::string payee;
    // Taken from an invoice alone; a general entry leaves it empty.
    std::string terms;
    Dec gross;
    Dec expenses;  // advanced for the firm
    FeeHead fee;   // the document's fields
};

}

static std::optional<Filed<DBCF::Stored>> supplier_of(Books& books, std::string_view party)
{
    return rules::account_kind(party) == rules::AccountKind::supplier ? books.find(DBCF::by_code(party))
                                                                      : std::nullopt;
}

// Both are needed, the mark in CFPE and a payee in CFPX. This is asked when an invoice goes over
// to another party, not for fees that exist already.
static bool is_payee(Books& books, std::string_view party)
{
    const auto supplier = supplier_of(books, party);
    return supplier && (*supplier)[DBCF::CFPE] && !supplier->blank(DBCF::CFPX);
}

// Who is none any more keeps the fees that he had.
static std::string payee_of(Books& books, std::string_view party)
{
    const auto supplier = supplier_of(books, party);
    // CFPE isn't asked here, so a supplier who has lost the mark is still found with his payee.
    return supplier ? (*supplier)[DBCF::CFPX] : "";
}

// Of the one who comes first, as the window proposes it.
static void add_rows_of_payee(Books& books, const StoredEntry& entry, FeeSource& source)
{
    // The first row with a payee settles the party and the side, and the debit is looked at before
    // the credit. Later rows add to the gross only on the same side for the same party: debits of
    // 500 and 300 to one payee make 800, while a row of another payee is passed over.
    for (const auto& row : entry.rows) {
        const bool is_paid = !payee_of(books, row[DBRN::debit_account]).empty();
        const std::string party = row[is_paid ? DBRN::debit_account : DBRN::credit_account];
        const std::string payee = payee_of(books, party);
        if (payee.empty()
            || (!source.payee.empty() && (party != source.party || is_paid != source.is_payment)))
            continue;
        source.is_payment = is_paid;
        source.party = party;
        source.payee = payee;
        source.gross = source.gross + row[is_paid ? DBRN::debit : DBRN::credit];
    }
}

static FeeSource source_of(Books& books, const StoredEntry& entry)
{
    FeeSource source;
    const EntryHead head = entry.head;
    // Without either mark in the head the source stays empty, and its payee and its entry number
    // with it. Callers take that as an entry without fees.
    if (!head[DBPN::payee_in_debit] && !head[DBPN::payee_in_credit])
        return source;
    if (head[DBPN::type] == DBPN::general) {
        add_rows_of_payee(books, entry, source);
    } else {
        source.party = party_of(entry);
        source.payee = payee_of(books, source.party);
        source.terms = head[DBPN::terms];
        const std::string excluded = books.fixed_codes()[TBXF::excluded_vat_rate];
        // The bool serves as the first index: 1 passes over the first row where the party doesn't
        // stand in every line, 0 takes them all.
        for (std::size_t i = !has_party_in_every_line(head); i < entry.rows.size(); ++i)
            if (const auto& row = entry.rows[i]; !row[DBRN::no_vat_line]) {
                // Rows with the excluded code are expenses, all others are the fee. A row of 1,000
                // with another code and one of 50 with the excluded code give a gross of 1,000 and
                // expenses of 50.
                Dec& sum
                    = !excluded.empty() && row[DBRN::vat_code] == excluded ? source.expenses : source.gross;
                sum = sum + row[DBRN::taxable];
            }
    }
    const DayNumber date = document_date_of(head);
    source.fee.set(DBPM::entry, entry.number())
        .set(DBPM::payee, source.payee)
        .set(DBPM::document, head[DBPN::document])
        .set(DBPM::document_date, date)
        .set(DBPM::reference_year, calendar_date(date).year)
        .set(DBPM::entered_on, head[DBPN::date])
        .set(DBPM::protocol, head[DBPN::protocol]);
    if (!head.blank(DBPN::collection_reason))  // it is paid at once
        rules::set_paid(source.fee, head[DBPN::date]);
    return source;
}

// ---- The fees of an invoice

static std::vector<FeeCard> fees_where(
    Books& books, const KeyValue<DBPM::Stored>& key, const auto& field, const auto& belongs)
{
    std::vector<FeeCard> fees;
    for (const auto& fee : books.all(key))
        if (fee[DBPM::type] != lpmt::remittance && belongs(fee))
            fees.push_back(*books.read_card<FeeCard>(fee.id));
    // The sort is stable, so fees with the same value, such as the paid part and the rest of one
    // instalment, stay in the order in which the key has given them.
    std::ranges::stable_sort(fees, {}, [&](const FeeCard& fee) { return fee.head[field]; });
    return fees;
}

static std::vector<FeeCard> fees_of_payee(Books& books, const std::string& payee, const auto& belongs)
{
    return payee.empty() ? std::vector<FeeCard>()
                         : fees_where(books, DBPM::by_payee(payee), DBPM::instalment, belongs);
}

static bool is_same(const FeeHead& one, const FeeHead& other, const auto&... fields)
{
    return ((one[fields] == other[fields]) && ...);
}

// Those typed on their card, or by earlier versions, don't know their entry: the document tells it.
static std::vector<FeeCard> fees_made_from(Books& books, const FeeSource& source)
{
    const std::int32_t entry = source.fee[DBPM::entry];
    std::vector<FeeCard> fees;
    // Fees that know their entry come first. Only when there are none is the document compared,
    // and then only with fees that have no entry, so that a fee of another invoice isn't taken. A
    // payment has no such second way.
    if (entry != 0)
        fees
            = fees_where(books, DBPM::by_entry(entry), DBPM::instalment, [](const FeeHead&) { return true; });
    if (!fees.empty() || source.is_payment)
        return fees;
    return fees_of_payee(books, source.payee, [&](const FeeHead& fee) {
        return fee[DBPM::entry] == 0
            && is_same(
                fee, source.fee, DBPM::document, DBPM::document_date, DBPM::entered_on, DBPM::protocol);
    });
}

static ReadEntry reader_of(Books& books, const StoredEntry* in_hand)
{
    // The function holds a reference to books and the bare address of the entry, so neither may go
    // before it does.
    return [&books, in_hand](std::int32_t number) { return entry_with(books, number, in_hand); };
}

static std::string item_of(Books& books, const FeeHead& fee, const StoredEntry* in_hand = nullptr)
{
    return item_of_fee(fee, reader_of(books, in_hand));
}

static std::vector<FeeCard> fees_of_item(
    Books& books, const std::string& party, const std::string& reference, const StoredEntry* in_hand)
{
    return fees_of_payee(books, payee_of(books, party),
        [&](const FeeHead& fee) { return item_of(books, fee, in_hand) == reference; });
}

static Withheld withheld_by(const std::vector<FeeCard>& fees)
{
    Withheld sum;
    for (const FeeCard& fee : fees)
        sum = sum + withheld_by(fee.head);
    return sum;
}

Dec withheld_of(Books& books, const StoredEntry& invoice)
{
    // Found through the fees, not through the rows: an invoice without fees has nothing withheld.
    return withheld_by(fees_made_from(books, source_of(books, invoice))).left;
}

// What was remitted stands on a voucher and a certificate.
static void delete_fee(Books& books, const FeeCard& fee)
{
    // To be called for each fee that goes, also where an instalment falls away, so that none is
    // lost from a remittance that has been made.
    if (fee.head[DBPM::remittance] != 0)
        books.refuse(refusal::fee_already_remitted);
    books.delete_card(fee);
}

// ---- What follows from a fee's gross

static void keep_rates(Books& books, FeeHead& fee)
{
    using namespace DBPM;
    const auto kind = books.find(TBQC::by_code(fee[reason]));
    const auto rate = books.find(TBQA::by_code(fee[rate_code]));
    // Without a reason in the table all of the fee is taxable and bears no contribution; without a
    // rate nothing is withheld. keeps_rates is set even then, so these values stay with the fee.
    fee.set(keeps_rates)
        .set(withholding_rate, rate ? (*rate)[TBQA::QAal] : Dec())
        .set(taxable_part, kind ? (*kind)[TBQC::QCim] : Dec(100))
        .set(inps_part, kind ? (*kind)[TBQC::QCii] : Dec())
        .set(inps_rate, kind ? (*kind)[TBQC::QCPI] : Dec())
        .set(inps_share, kind ? (*kind)[TBQC::QCPP] : Dec());
}

// The table's, unless another gives the figure: then the plainest that does.
static Dec rate_behind(const Dec& in_table, const LireEuro& part, const LireEuro& base)
{
    // Compared after rounding in the account's currency. With 200 withheld on 1,000 and 23 in the
    // table, 23 would give 230 and fails; the exact incidence of 20 already fits without decimals
    // and is taken. If not even two decimals fit, the table's rate stays.
    const auto gives_it = [&](const Dec& rate) {
        return in_account_currency(rules::percent(rate, base)) == in_account_currency(part);
    };
    if (gives_it(in_table))
        return in_table;
    const Dec exact = rules::exact_incidence(in_account_currency(part), in_account_currency(base));
    for (const int decimals : {0, 1, 2})
        if (gives_it(exact.at(decimals)))
            return exact.at(decimals);
    return in_table;
}

// A fee of earlier versions doesn't tell its rates, but its figures do.
static void keep_rates_behind(Books& books, FeeHead& fee, const FeeHead& figures)
{
    using namespace DBPM;
    // fee and figures may be the same object, as in follow_amounts. That works because only rates
    // are set here, while figures is asked for amounts alone.
    keep_rates(books, fee);
    const auto find = [&](const auto& rate, const LireEuro& part, const LireEuro& base) {
        fee.set(rate, rate_behind(fee[rate], part, base));
    };
    find(taxable_part, figures[taxable], figures[gross]);
    find(withholding_rate, figures[withholding], figures[taxable]);
    // Without contributions there are no amounts to go by, and the rates of the table stay.
    if (!figures[has_inps])
        return;
    const LireEuro contribution = rules::sum(figures[inps_of_payee], figures[inps_of_firm]);
    find(inps_part, figures[inps_taxable], figures[taxable]);
    find(inps_rate, contribution, figures[inps_taxable]);
    find(inps_share, figures[inps_of_payee], contribution);
}

// The rates are those that it was made with, whatever the tables say by now.
static void work_out_taxes(FeeHead& fee)
{
    using namespace DBPM;
    fee.set(withholding, rules::percent(fee[withholding_rate], fee[taxable]));
    // A fee without the mark keeps whatever stands in these fields. Whoever takes the mark away
    // has to empty them, as chosen_for does.
    if (fee[has_inps]) {
        fee.set(inps_taxable, rules::percent(fee[inps_part], fee[taxable]));
        const auto due = rules::contribution_on(fee[inps_taxable], fee[inps_rate], fee[inps_share]);
        fee.set(inps_of_payee, due.share).set(inps_of_firm, due.remainder);
    }
    if (fee[has_inail]) {
        fee.set(inail_taxable, rules::percent(fee[inail_base_rate], fee[taxable]));
        const auto due = rules::contribution_on(fee[inail_taxable], fee[inail_rate], fee[inail_share]);
        fee.set(inail_of_payee, due.share).set(inail_of_firm, due.remainder);
    }
}

static void work_out(FeeHead& fee)
{
    using namespace DBPM;
    // The taxable part must be settled before the taxes, which are all worked out on it and not on
    // the gross.
    const rules::FeeParts parts = rules::parts_of_fee(fee[gross], fee[taxable_part]);
    fee.set(taxable, parts.taxable).set(not_taxable, parts.not_taxable);
    work_out_taxes(fee);
}

// Another payee brings the reason of his own, unless somebody has typed one.
static FeeHead chosen_for(Books& books, FeeHead fee, const FeeSource& was, const FeeSource& is)
{
    using namespace DBPM;
    const auto old_payee = books.find(DBPE::by_code(was.payee));
    const auto new_payee = books.find(DBPE::by_code(is.payee));
    // A reason that differs from the old payee's was typed and stays. Nor does anything change
    // when one of the payees has no card.
    if (!old_payee || !new_payee || fee[reason] != (*old_payee)[DBPE::PECR])
        return fee;
    const auto kind = books.find(TBQC::by_code((*new_payee)[DBPE::PECR]));
    if (!kind || fee[reason] == (*kind)[TBQC::QCCD])
        return fee;
    fee.set(reason, (*kind)[TBQC::QCCD])
        .set(rate_code, (*kind)[TBQC::QCal])
        .set(tribute, (*kind)[TBQC::QCtr]);
    // Emptied because work_out_taxes leaves the contributions alone when the new reason has none;
    // those of the old payee would otherwise remain.
    fee.set(has_inps, (*kind)[TBQC::QCGI]).set(inps_taxable, {}).set(inps_of_payee, {}).set(inps_of_firm, {});
    return keep_rates(books, fee), fee;
}

// As the entry gives it, with the choices of its card: reason, rates, contributions.
static FeeHead whole_fee(const FeeHead& chosen, const FeeSource& source)
{
    FeeHead whole = chosen;
    whole.set(DBPM::gross, rules::in_both(source.gross)).set(DBPM::expenses, rules::in_both(source.expenses));
    work_out(whole);
    return whole;
}

static std::vector<LireEuro> instalments_of(Books& books, const FeeSource& source)
{
    const auto terms = books.find(TBPG::by_code(source.terms));
    const LireEuro gross = rules::in_both(source.gross);
    std::vector<LireEuro> amounts;
    // Without terms in the table, or when all their amounts are zero, the whole gross is the only
    // instalment. So there is at least one in the answer.
    if (terms)
        for (const auto& due :
            fill_scadenze(source.fee[DBPM::document_date], gross, {}, payment_terms(terms->bytes())))
            if (in_account_currency(due.amount).sign() != 0)  // one may be of VAT alone
                amounts.push_back(due.amount);
    return amounts.empty() ? std::vector {gross} : amounts;
}

// Whoever has typed how much of a fee is taxable means that part of it, also once the fee is another one.
static void keep_typed_parts(const FeeHead& card, FeeHead& was, FeeHead& is)
{
    using namespace DBPM;
    const Dec whole = in_account_currency(card[gross]);
    const Dec part = in_account_currency(card[taxable]);
    // Nothing is taken over unless the gross is the one the entry gave, isn't zero, and is the sum
    // of both parts on the card. A taxable amount that doesn't add up to the gross is left to be
    // treated as a single typed figure.
    if (card[taxable] == was[taxable] || whole.sign() == 0 || whole != in_account_currency(was[gross])
        || whole != part + in_account_currency(card[not_taxable]))
        return;
    was.set(taxable, card[taxable]).set(not_taxable, card[not_taxable]);
    // The typed share goes into was and is alike, so the card counts as unchanged and follows.
    // With 800 typed as taxable of 1,000, a new gross of 1,500 gives 1,200 taxable and 300 not.
    is.set(taxable, rules::in_both(rules::share(in_account_currency(is[gross]), part, whole)))
        .set(not_taxable, rules::sum(is[gross], -is[taxable]));
    work_out_taxes(was);
    work_out_taxes(is);
}

// Another number of instalments has together what was typed on those before.
static void keep_typed_figures(const FeeHead& cards, const FeeHead& was, FeeHead& is)
{
    // Only figures that differ from what the entry gave are taken as typed; the others keep what
    // has just been worked out for the new gross.
    for (const auto& field : shared_figures)
        if (in_account_currency(cards[field]) != in_account_currency(was[field]))
            is.set(field, cards[field]);
}

// Whether the card before it has what was already paid of the same instalment.
static bool is_rest(const FeeHead& before, const FeeHead& fee)
{
    return !before.blank(DBPM::paid_on) && is_same(before, fee, DBPM::instalment, DBPM::instalments);
}

using PaidParts = std::vector<LireEuro>;

// paid needs one element for each instalment, at the same index, even if it is empty.
static std::vector<FeeHead> parts_of(
    const std::vector<FeeHead>& instalments, const std::vector<PaidParts>& paid)
{
    std::vector<FeeHead> parts;
    for (std::size_t i = 0; i < instalments.size(); ++i)
        for (const FeeHead& part : rules::parts_of_instalment(instalments[i], paid[i]))
            parts.push_back(part);
    return parts;
}

// What was paid of an instalment stays when that is another amount: its rest takes the difference.
static void keep_paid(PaidParts& paid, const LireEuro& instalment)
{
    // Amounts are cut from the first part on. Parts of 300 and 300 under an instalment that is now
    // 500 become 300 and 200; under one of 800 they stay, and 200 is left as the rest.
    Dec left = in_account_currency(instalment);
    for (LireEuro& part : paid) {
        part = rules::in_both(rules::lesser(in_account_currency(part), left));
        left = left - in_account_currency(part);
    }
}

// Works out the whole fee twice, as the entry gave it before and as it gives it now, divides both
// among the cards and moves each figure that still had its old value. fees must not be empty; was
// and is are copies, because the typed gross may replace theirs.
static void follow_amounts(Books& books, std::vector<FeeCard>& fees, FeeSource was, FeeSource is)
{
    std::vector<LireEuro> gross;  // of each instalment
    std::vector<PaidParts> paid;
    FeeHead all;
    for (std::size_t i = 0; i < fees.size(); ++i) {
        FeeHead& fee = fees[i].head;
        // Done for each card before the first one is used as the pattern of the whole fee, which
        // needs its rates.
        if (!fee[DBPM::keeps_rates])
            keep_rates_behind(books, fee, fee);
        // Cards of one instalment are joined again. Cards of 400 paid and 600 open for the first
        // instalment, then 1,000 for the second, give a gross of 1,000 and 1,000, with 400 as the
        // only paid part. The rest itself isn't listed as paid.
        if (i > 0 && is_rest(fees[i - 1].head, fee)) {
            paid.back().push_back(fees[i - 1].head[DBPM::gross]);
            gross.back() = rules::sum(gross.back(), fee[DBPM::gross]);
        } else {
            paid.emplace_back();
            gross.push_back(fee[DBPM::gross]);
        }
        all.add(DBPM::gross, fee[DBPM::gross]);
        for (const auto& field : shared_figures)
            all.add(field, fee[field]);
    }
    // If the cards don't add up to the entry's gross, somebody has typed another. It then counts
    // both before and after, so a change of the entry's amount leaves it alone.
    if (const Dec typed = in_account_currency(all[DBPM::gross]); typed != was.gross)
        was.gross = is.gross = typed;
    FeeHead whole_before = whole_fee(fees[0].head, was);
    FeeHead whole = whole_fee(chosen_for(books, fees[0].head, was, is), is);
    keep_typed_parts(all, whole_before, whole);
    const auto parts_before = parts_of(fees_of_instalments(whole_before, gross), paid);
    // New terms, or amounts just as the old terms gave them, mean that the terms divide the fee.
    // Otherwise somebody has divided it by hand, and his proportions are kept.
    const bool is_by_terms = was.terms != is.terms
        || std::ranges::equal(
            gross, instalments_of(books, was), {}, in_account_currency, in_account_currency);
    if (is_by_terms) {
        gross = instalments_of(books, is);
    } else {
        // The last one takes what is left, so that no cent is lost in rounding. A fee of 1,000
        // divided into 700 and 300 becomes 840 and 360 when the gross is 1,200.
        Dec left = is.gross;
        for (LireEuro& amount : gross) {
            const Dec part = &amount == &gross.back()
                ? left
                : rules::share(is.gross, in_account_currency(amount), was.gross);
            amount = rules::in_both(part);
            left = left - part;
        }
    }
    // paid still has the old number of instalments here. With another number the old parts fit no
    // instalment any more, so what was paid of each is forgotten and typed figures are kept as a
    // sum.
    const bool is_shared_anew = gross.size() != paid.size();
    if (is_shared_anew) {
        keep_typed_figures(all, whole_before, whole);
        paid.assign(gross.size(), {});
    }
    for (std::size_t i = 0; i < gross.size(); ++i)
        keep_paid(paid[i], gross[i]);
    const auto parts = parts_of(fees_of_instalments(whole, gross), paid);
    // Cards go from the end, and one that was remitted stops the whole change.
    for (; fees.size() > parts.size(); fees.pop_back())
        delete_fee(books, fees.back());
    while (fees.size() < parts.size()) {
        // The new card takes everything from the last one, also what was typed there, except its
        // number and its payment. Number 0 makes store write it as a new card.
        fees.push_back(fees.back());
        fees.back().head.set(DBPM::number, 0);
        rules::set_paid(fees.back().head, 0);
    }
    using namespace DBPM;
    for (std::size_t i = 0; i < fees.size(); ++i) {
        // After a new division the old parts no longer go with these cards. Each card is then
        // compared with itself, so all its figures count as untouched and take the new ones.
        FeeHead before = is_shared_anew ? fees[i].head : parts_before[i];
        FeeHead part = parts[i];
        keep_typed_parts(fees[i].head, before, part);
        // Earlier versions rounded what isn't taxable by itself: nobody has typed those cents.
        const Dec cents
            = in_account_currency(fees[i].head[not_taxable]) - in_account_currency(before[not_taxable]);
        // The allowance is one cent for each card but the first, so 0.02 with three cards. A
        // single card has none: any difference there was typed.
        if (cents.absolute().compare(Dec(static_cast<std::int64_t>(fees.size()) - 1, 2)) <= 0)
            fees[i].head.set(not_taxable, before[not_taxable]);
        for (const auto& field : shared_figures)
            follow(fees[i].head, before, part, field);
        follow(fees[i].head, before, part, DBPM::gross, reason, rate_code, tribute, withholding_rate,
            taxable_part, inps_part, inps_rate, inps_share, has_inps);
        // The numbering isn't compared with what it was; it goes by the new division in any case.
        fees[i].head.set(instalment, part[instalment]).set(instalments, part[instalments]);
        rules::settle_fee(fees[i].head);
    }
    // From the end, so that erasing moves no card that is still to be looked at. One card stays
    // even if its gross is zero, for the fee itself still exists.
    for (std::size_t i = fees.size(); i-- > 0 && fees.size() > 1;)
        if (in_account_currency(fees[i].head[DBPM::gross]).sign() == 0) {
            delete_fee(books, fees[i]);
            fees.erase(fees.begin() + static_cast<std::ptrdiff_t>(i));
        }
}

// ---- Its payments

FeeBooks fee_books(Books& books, const StoredEntry* in_hand)
{
    // The functions are listed in the order of the members of FeeBooks. They hold books by
    // reference and in_hand by its address, so the result must not outlive either.
    return {reader_of(books, in_hand),
        [&books](const std::string& code) -> Record<TBCC::Stored> {
            return books.find(TBCC::by_code(code)).value_or(Filed<TBCC::Stored>());
        },
        [&books](const std::string& code) -> Record<DBSK::Stored> {
            return books.find(DBSK::by_code(code)).value_or(Filed<DBSK::Stored>());
        },
        [&books](const std::string& group) {
            std::set<std::string> lines;
            // The slash comes right after the full stop in ASCII, so this range holds just the
            // codes that begin with the group and a full stop. A group 12 takes in 12.01 but not
            // 120.01.
            books.each(DBSK::by_code(group + '.'), DBSK::by_code(group + '/'),
                [&](const Filed<DBSK::Stored>& account) {
                    if (!account.blank(DBSK::layout_line))
                        lines.insert(account[DBSK::layout_line]);
                    return true;
                });
            return lines;
        },
        [&books](const std::string& account) {
            std::set<std::int32_t> entries;
            each_row_of_account(books, account, [&](const auto& row) { entries.insert(row[DBRN::entry]); });
            return entries;
        },
        [&books](const std::string& account) { return !payee_of(books, account).empty(); },
        [&books](const PayeesItem& item) {
            const auto found = books.find(item_key(item.party, item.reference));
            return found ? books.read_card<OpenItem>(found->id) : std::nullopt;
        },
        [&books, in_hand](const PayeesItem& item) {
            // Read from the stored fees at each call. A change that isn't stored yet has to be
            // added by the caller, as follow_payments_of does.
            return withheld_by(fees_of_item(books, item.party, item.reference, in_hand));
        },
        books.fixed_codes()[TBXF::sales_vat]};
}

static std::vector<FeeHead> heads_of(const std::vector<FeeCard>& fees)
{
    std::vector<FeeHead> heads;
    for (const FeeCard& fee : fees)
        heads.push_back(fee.head);
    return heads;
}

static std::optional<Dec> owed_for(Books& books, const PayeesItem& item)
{
    const auto found = books.find(item_key(item.party, item.reference));
    // No item is answered as nothing, not as zero: an item whose total is zero is still one that
    // payments can be compared with.
    return found ? std::optional(in_account_currency((*found)[DBPA::total])) : std::nullopt;
}

static FeeDays days_paid(
    Books& books, const PayeesItem& item, const std::vector<FeeCard>& fees, const PayeesMoney& money)
{
    const auto owed = owed_for(books, item);
    // Without an item the map stays empty. To follow_days that is something else than a day of 0,
    // which says that the fee is known and not paid.
    if (!owed)
        return {};
    std::vector<rules::FeePart> parts;
    for (const FeeCard& fee : fees)
        parts.push_back(rules::part_of(fee.head));
    const auto paid = rules::days_paid(parts, *owed, money.payments);
    FeeDays days;
    // The days come in the order of the fees that were passed. They are kept by number, because
    // the list may be sorted or changed before it is compared.
    for (std::size_t i = 0; i < fees.size(); ++i)
        days[fees[i].number()] = paid[i];
    return days;
}

static DayNumber day_of(const FeeDays& days, const FeeCard& fee)
{
    const auto found = days.find(fee.number());
    // An unknown fee and an unpaid one both give 0; ask the map itself where the difference
    // matters.
    return found == days.end() ? DayNumber {0} : found->second;
}

// Another day than the payments gave stays, and so does a fee that somebody has left open though they cover
// it; then one that comes to its item, as that of a credit note, is left open too.
static void follow_days(std::vector<FeeCard>& fees, const FeeDays& was, const FeeDays& is)
{
    const auto pay = [&](FeeCard& fee) { rules::set_paid(fee.head, day_of(is, fee)); };
    bool is_left_open = false;
    for (FeeCard& fee : fees)
        if (was.contains(fee.number())) {
            // If the payments gave the 10th and now give the 15th, a card with the 10th moves on,
            // while one with the 12th was typed and stays.
            if (day_of(was, fee) != day_of(is, fee) && fee.head[DBPM::paid_on] == day_of(was, fee))
                pay(fee);
            is_left_open |= day_of(is, fee) != 0 && fee.head.blank(DBPM::paid_on);
        }
    // A second pass, since whether any fee was left open is known only after all the known ones
    // were looked at.
    for (FeeCard& fee : fees)
        if (!was.contains(fee.number()) && fee.head.blank(DBPM::paid_on) && !is_left_open)
            pay(fee);
}

static void store(Books& books, const std::vector<FeeCard>& before, std::vector<FeeCard>& fees)
{
    for (FeeCard& fee : fees) {
        const auto old = std::ranges::find(before, fee.number(), &FeeCard::number);
        // A number of 0 is asked apart, because before could hold a card without a number as well.
        if (old == before.end() || fee.number() == 0) {
            books.write_card(fee);
            continue;
        }
        if (fee.head == old->head)
            continue;
        // Of a remitted fee the payee, the day, the tax withheld and what is to be paid must stay.
        // Other fields, such as the document's number, may still follow the entry.
        if (fee.head[DBPM::remittance] != 0
            && !is_same(fee.head, old->head, DBPM::payee, DBPM::paid_on, DBPM::withholding, DBPM::to_pay))
            books.refuse(refusal::fee_already_remitted);
        books.write_card(fee);
    }
}

// ---- Fees that are paid in parts

static bool are_as_paid(
    Books& books, const PayeesItem& item, const std::vector<FeeCard>& fees, const PayeesMoney& money)
{
    const auto owed = owed_for(books, item);
    // True when the cards stand just as the payments divide them. Only such fees are divided again
    // later, so that a division made by hand is left alone.
    return owed && rules::are_as_paid(heads_of(fees), *owed, money.payments);
}

// Each part finds the card that it had, with whatever else stands on it. False, and nothing is changed, where
// one that was remitted would be another.
static bool take_parts_as_paid(
    Books& books, const PayeesItem& item, std::vector<FeeCard>& fees, const PayeesMoney& money)
{
    const auto owed = owed_for(books, item);
    if (!owed)
        return false;
    // Work goes on in copies, and fees gets the result only at the end. That is how it stays as it
    // was when false is answered.
    std::vector<FeeCard> left = fees;
    std::vector<FeeCard> taken;
    for (const FeeHead& part : rules::parts_as_paid(heads_of(fees), *owed, money.payments)) {
        // A card that is found leaves the list, so that no two parts share it. What no part has
        // claimed is deleted below.
        const auto card = std::ranges::find_if(left, [&](const FeeCard& fee) {
            return fee.number() == part[DBPM::number] || rules::are_of_one_instalment(fee.head, part);
        });
        FeeCard& fee = taken.emplace_back();
        if (card != left.end()) {
            fee = *card;
            left.erase(card);
        } else {
            // Part of an instalment that has no card left: it becomes a new card, with all fields
            // of the part but its number.
            fee.head = part;
            fee.head.set(DBPM::number, 0);
        }
        if (fee.head[DBPM::remittance] != 0 && !is_same(fee.head, part, DBPM::gross, DBPM::paid_on))
            return false;
        fee.head.set(DBPM::gross, part[DBPM::gross]);
        for (const auto& field : shared_figures)
            fee.head.set(field, part[field]);
        rules::settle_fee(fee.head);
        if (fee.head[DBPM::paid_on] != part[DBPM::paid_on])  // else its certificate's year may be a typed one
            rules::set_paid(fee.head, part[DBPM::paid_on]);
    }
    for (const FeeCard& fee : left)
        delete_fee(books, fee);
    fees = std::move(taken);
    return true;
}

// ---- Its own card

// Typed by hand, a credit note's fee knows the note by its document alone.
static bool is_typed_for(const FeeHead& fee, EntryHead note)
{
    return fee[DBPM::entry] == 0 && in_account_currency(fee[DBPM::gross]).sign() < 0
        && note[DBPN::credit_note] && fee[DBPM::document] == note[DBPN::document]
        && fee[DBPM::document_date] == document_date_of(note);
}

static std::optional<StoredEntry> note_of(Books& books, const FeeHead& fee)
{
    // Only a fee below zero can belong to a credit note, so the search through the entries is
    // spared for all others.
    if (in_account_currency(fee[DBPM::gross]).sign() >= 0)
        return {};
    if (fee[DBPM::entry] != 0)
        return books.read_card<StoredEntry>(fee[DBPM::entry]);
    std::optional<StoredEntry> note;
    if (fee.blank(DBPM::document) || fee.blank(DBPM::document_date))
        return note;
    // Starts at the date of the document and runs to the last entry. It stops at the first note
    // that fits, since the answer of the function tells whether to go on.
    books.each(DBPN::by_date(fee[DBPM::document_date]), DBPN::by_date(std::numeric_limits<DayNumber>::max()),
        [&](const Filed<DBPN::Stored>& entry) {
            if (is_typed_for(fee, entry))
                note = books.read_card<StoredEntry>(entry.id);
            // Another supplier's note may have the same number and date. It is dropped, and the
            // search continues.
            if (note && payee_of(books, party_of(*note)) != fee[DBPM::payee])
                note.reset();
            return !note;
        });
    return note;
}

// All fees of the item are covered in their order, so another amount of one may move the days of the others.
static void follow_days_with(Books& books, const std::string& party, const std::string& reference,
    const FeeCard* before, FeeCard* after)
{
    // One of before and after must be there. fees_of_item reads the cards as they are stored, so
    // the days before the change are worked out first, then the card in hand is put in, exchanged
    // or taken out.
    const FeeCard& card = after ? *after : *before;
    const PayeesItem item {party, reference};
    const auto money_of = [&](const std::vector<FeeCard>& fees) {
        return money_of_payee(item, withheld_by(fees), fee_books(books, nullptr));
    };
    std::vector<FeeCard> fees = fees_of_item(books, party, reference, nullptr);
    const PayeesMoney money = money_of(fees);
    const FeeDays was = days_paid(books, item, fees, money);
    const bool is_of_note = in_account_currency(card.head[DBPM::gross]).sign() < 0;
    // Asked before the card is exchanged, for afterwards the fees no longer stand as they were
    // paid.
    const bool was_as_paid = is_of_note && are_as_paid(books, item, fees, money);
    const auto place = std::ranges::find(fees, card.number(), &FeeCard::number);
    // A new card, or one that has come from another item, isn't among the stored ones yet and goes
    // to the end.
    if (place == fees.end() && after)
        fees.push_back(*after);
    else if (after)  // the instalments are covered in their order
        *place = *after;
    else if (place != fees.end())
        fees.erase(place);
    const std::vector<FeeCard> old = fees;
    // Worked out again, because the money of the payee depends on what is withheld by these very
    // fees.
    const PayeesMoney now = money_of(fees);
    if (!was_as_paid || !take_parts_as_paid(books, item, fees, now))
        follow_days(fees, was, days_paid(books, item, fees, now));
    for (FeeCard& fee : fees) {
        const auto known = std::ranges::find(old, fee.number(), &FeeCard::number);
        // The card in hand is given back to the caller and not written here. Others are written
        // only if they are new, or have changed and aren't remitted.
        if (after && fee.number() == after->number())
            *after = fee;
        else if (known == old.end() || (fee.head != known->head && fee.head.blank(DBPM::remittance)))
            books.write_card(fee);
    }
}

// One whose note has gone with its year keeps the item.
static void find_item_of_typed_fee(
    const std::optional<StoredEntry>& note, const FeeCard* before, FeeHead& fee)
{
    if (fee[DBPM::entry] != 0)
        return;
    if (note)
        fee.set(DBPM::open_item, item_of(*note));
    else if (before && in_account_currency(fee[DBPM::gross]).sign() < 0
        && !is_same(fee, before->head, DBPM::payee, DBPM::document, DBPM::document_date))
        fee.set(DBPM::open_item, "");
}

// A fee that was typed by hand, or has outlived its invoice, is that of any supplier with this payee.
static std::vector<std::string> parties_of(Books& books, const FeeHead& fee)
{
    if (const auto invoice = entry_with(books, fee[DBPM::entry], nullptr))
        return {party_of(*invoice)};
    std::vector<std::string> parties;
    // The range from F up to G holds the suppliers' accounts. There may be several with this
    // payee, or none.
    books.each(DBCF::by_code("F"), DBCF::by_code("G"), [&](const Filed<DBCF::Stored>& supplier) {
        if (supplier[DBCF::CFPX] == fee[DBPM::payee])
            parties.push_back(supplier[DBCF::CFCD]);
        return true;
    });
    return parties;
}

// VAT that waits for the payments of its invoice falls due with what the payee gets.
static void follow_withholding(Books& books, const FeeCard* before, const FeeCard* after)
{
    // When neither the tax withheld nor anything that leads to the item has changed, the VAT due
    // can't change either, and the search for documents is spared.
    if (before && after && withheld_by(before->head).left == withheld_by(after->head).left
        && is_same(before->head, after->head, DBPM::payee, DBPM::entry, DBPM::open_item, DBPM::gross,
            DBPM::document, DBPM::document_date))
        return;
    MoreWithheld more;  // a fee may come to another item
    for (const FeeCard* fee : {before, after})
        if (fee)
            for (const std::string& party : parties_of(books, fee->head)) {
                Withheld& sum = more[{party, item_of(books, fee->head)}];
                const Withheld own = withheld_by(fee->head);
                // What the fee withheld before is taken off, what it withholds now is added. From
                // 200 to 250 on one item leaves 50; a fee of 200 that moves gives -200 on the old
                // item and 200 on the new one.
                sum = sum + (fee == after ? own : -own);
            }
    std::erase_if(more, [](const auto& change) { return change.second.left.sign() == 0; });
    if (!more.empty())
        follow_payments_of(books, more, (after ? after : before)->head[DBPM::entry]);
}

void post_fee(Books& books, const FeeCard* before, FeeCard* after)
{
    using namespace DBPM;
    // A remittance is kept in the same table but isn't a fee, so none of this applies to it.
    if ((after ? after : before)->head[type] == lpmt::remittance)
        return;
    // What is stored must still be the fee as it was before, since the difference is added to the
    // sums read from the books. When another card's posting writes the fee, that posting sees to
    // the VAT.
    if (!books.posts_for_another_card())
        follow_withholding(books, before, after);
    if (!after) {
        const auto note = books.posts_for_another_card() ? std::nullopt : note_of(books, before->head);
        return note ? follow_days_with(books, party_of(*note), item_of(*note), before, after) : void();
    }
    FeeHead& fee = after->head;
    // A new fee, or one where somebody has changed the reason, rate code, amounts or contribution
    // mark, takes the rates of today's tables. Any other change, of the document's number for
    // instance, keeps those it has.
    const bool is_worked_out_anew = !books.posts_for_another_card()
        && !(before && is_same(fee, before->head, reason, rate_code, gross, taxable, has_inps));
    if (is_worked_out_anew)
        keep_rates(books, fee);
    else if (!fee[keeps_rates])
        keep_rates_behind(books, fee, before ? before->head : fee);
    // For a card typed by hand the item is looked up again each time. One written for another card
    // keeps the item that its writer has set.
    if (fee[entry] != 0 && (fee.blank(DBPM::open_item) || !books.posts_for_another_card()))
        fee.set(DBPM::open_item, item_of(books, fee));
    if (books.posts_for_another_card())
        return;
    const auto note = note_of(books, fee);
    find_item_of_typed_fee(note, before, fee);
    // What a credit note gives back of the withholding, the payments of its invoice have to cover.
    if (note)
        follow_days_with(books, party_of(*note), item_of(*note), before, after);
    else if (before && withheld_by(fee).left != withheld_by(before->head).left
        && item_of(books, fee) == item_of(books, before->head))
        for (const std::string& party : parties_of(books, fee))
            if (books.find(item_key(party, item_of(books, fee))))
                follow_days_with(books, party, item_of(books, fee), before, after);
}

// ---- The card of the payee himself

// Typed by hand, they are known by the item that they stand on.
static bool has_fees_of(Books& books, const std::string& party, const std::string& payee)
{
    return !fees_of_payee(books, payee, [&](const FeeHead& fee) {
        // An entry tells its own party. Without one the fee counts for this supplier only if he
        // has an open item of that name.
        const auto invoice = entry_with(books, fee[DBPM::entry], nullptr);
        return invoice ? party_of(*invoice) == party
                       : books.find(item_key(party, item_of(books, fee))).has_value();
    }).empty();
}

static bool has_reason(Books& books, std::string_view payee)
{
    const auto card = books.find(DBPE::by_code(payee));
    return card && !card->blank(DBPE::PECR);
}

// Entries ask the supplier's card who his payee is. So it follows the payee's, which may name him first; one
// that names another payee keeps him, unless only the new one says why tax is withheld: the other was made
// when the supplier was imported.
void post_payee(Books& books, const Record<DBPE::Stored>* before, Record<DBPE::Stored>* after)
{
    if (!after)
        return;
    const std::string payee = (*after)[DBPE::PECD];
    const std::string party = (*after)[DBPE::PECX];
    // For a new card the old party is taken to be the present one, so no supplier is released
    // below.
    const std::string old_party = before ? (*before)[DBPE::PECX] : party;
    if (auto old = old_party != party ? supplier_of(books, old_party) : std::nullopt;
        old && (*old)[DBCF::CFPX] == payee && !has_fees_of(books, old_party, payee)) {
        // The supplier left behind is released only if he still names this payee and has no fees
        // with him. Otherwise those fees would no longer be found by his account.
        old->set(DBCF::CFPE, false).set(DBCF::CFPX, "");
        books.write(*old);
    }
    // A supplier without a payee takes this one. A known payee gives way only if this one has a
    // reason, the known one has none, and no fees of the known one stand on this supplier.
    const auto may_replace = [&](const std::string& known) {
        return known.empty()
            || (!after->blank(DBPE::PECR) && !has_reason(books, known) && !has_fees_of(books, party, known));
    };
    if (auto supplier = supplier_of(books, party); supplier && may_replace((*supplier)[DBCF::CFPX])) {
        supplier->set(DBCF::CFPE, true).set(DBCF::CFPX, payee);
        books.write(*supplier);
    }
}

// ---- An entry that is changed or deleted

static void follow_invoice(Books& books, const StoredEntry& before, const StoredEntry* after)
{
    // The fees are looked for with the source as it was before, since the cards still bear the old
    // document and payee. An entry without fees gets none here.
    const FeeSource was = source_of(books, before);
    std::vector<FeeCard> fees = fees_made_from(books, was);
    if (fees.empty())
        return;
    const FeeSource is = after ? source_of(books, *after) : FeeSource();
    // Fees go when the entry is deleted or moves to a party who is no payee. When the party stays
    // the same they are kept, even if he has lost his mark since.
    if (!after || (is.party != was.party && !is_payee(books, is.party))) {
        for (const FeeCard& fee : fees)
            delete_fee(books, fee);
        return;
    }
    const std::vector<FeeCard> old = fees;
    if (is.gross != was.gross || is.expenses != was.expenses || is.terms != was.terms
        || is.payee != was.payee)
        follow_amounts(books, fees, was, is);
    for (FeeCard& fee : fees) {
        // Typed fees that were found by their document are tied to the entry from here on, so the
        // next change finds them by its number.
        fee.head.set(DBPM::entry, before.number()).set(DBPM::open_item, item_of(*after));
        follow(fee.head, was.fee, is.fee, DBPM::payee, DBPM::document, DBPM::document_date,
            DBPM::reference_year, DBPM::entered_on, DBPM::protocol, DBPM::paid_on, DBPM::year);
    }
    store(books, old, fees);
}

// ---- A payment on account, which pays fees without an item

static Dec paid_on_account(
    Books& books, const StoredEntry* entry, const std::string& payee, const std::vector<FeeCard>& fees)
{
    Dec paid;
    if (!entry)
        return paid;
    std::set<std::string> parties;
    for (const Debt& debt : debts_of(books, *entry))
        if (debt.reference.empty() && payee_of(books, debt.party) == payee) {
            // A payment lowers what is owed, so its debt is negative: -800 here means that 800 was
            // paid. Debts with a reference belong to an item and don't count.
            paid = paid - debt.amount;
            parties.insert(debt.party);
        }
    std::vector<FeeHead> heads;
    for (const FeeCard& fee : fees)
        if (fee.head[DBPM::payee] == payee)
            heads.push_back(fee.head);
    for (const std::string& party : parties)
        paid = paid - carried_on_account(*entry, party, heads, fee_books(books, nullptr));
    return paid;
}

// It goes on paying those that it covers, the oldest first, and those that somebody has added.
static void follow_payment_on_account(Books& books, const StoredEntry& before, const StoredEntry* after)
{
    std::vector<FeeCard> fees = fees_where(books, DBPM::by_paying_entry(before.number()), DBPM::document_date,
        [](const FeeHead&) { return true; });
    const std::vector<FeeCard> old = fees;
    std::map<std::string, std::pair<Dec, Dec>> left;
    // A fee is covered whole or not at all, and one that isn't leaves the money to the next. With
    // 500 left, fees of 300, 400 and 200 come out as covered, not covered, covered.
    const auto covers = [](Dec& left, const Dec& net) {
        const bool is_enough = net.compare(left) <= 0;
        left = is_enough ? left - net : left;
        return is_enough;
    };
    const DayNumber was_paid_on = before.head[DBPN::date];
    for (FeeCard& card : fees) {
        FeeHead& fee = card.head;
        const std::string payee = fee[DBPM::payee];
        // Worked out once for each payee, for the entry before and after the change. Each fee then
        // draws on both sums in turn, the oldest document first.
        if (!left.contains(payee))
            left[payee]
                = {paid_on_account(books, &before, payee, fees), paid_on_account(books, after, payee, fees)};
        const Dec net = in_account_currency(rules::due_on_account(fee));
        const bool was_covered = covers(left[payee].first, net);
        const bool is_covered = covers(left[payee].second, net);
        // A fee that the money didn't cover but that bears a day was added by somebody, and it
        // stays paid as long as the entry exists.
        const bool is_paid = after && (is_covered || (!was_covered && fee[DBPM::paid_on] != 0));
        // Tells whether the card still has the day that this payment gave it. A fee that was
        // covered but left open, or that bears some other day, fails the comparison and isn't
        // touched.
        if (fee[DBPM::paid_on] == (was_covered || fee[DBPM::paid_on] != 0 ? was_paid_on : DayNumber {0})) {
            rules::set_paid(fee, is_paid ? after->head[DBPN::date] : DayNumber {0});
        }
        if (!after)
            fee.set(DBPM::paying_entry, 0);
    }
    store(books, old, fees);
}

void post_fees_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    // A new entry has no fees that name it yet, so only a change or a deletion gets past this
    // line.
    if (!before || before->head[DBPN::collected_entry] != 0)
        return;  // a collection at once goes with its invoice
    follow_invoice(books, *before, after);
    follow_payment_on_account(books, *before, after);
}

// ---- The payments of items, after any entry that moves them

static std::vector<FeeCard> fees_without_item(Books& books, const std::string& party)
{
    return fees_of_payee(books, payee_of(books, party), [&](const FeeHead& fee) {
        // Fees of credit notes are left out, as is any fee with an open item of this party, which
        // goes by the payments of that item.
        return in_account_currency(fee[DBPM::gross]).sign() > 0
            && !books.find(item_key(party, item_of(books, fee)));
    });
}

static std::map<std::int32_t, PaidBy> paid_on_account(
    const std::string& party, const std::vector<FeeCard>& fees, const FeeBooks& books)
{
    return fees_paid_on_account(party, heads_of(fees), books);
}

// Those that stand as their payments say: whoever has typed another day, or left one open, meant it.
void PaidFees::find_paid_on_account()
{
    std::set<std::string> parties;
    for (const StoredEntry* entry : {before, after})
        if (entry && entry->head[DBPN::type] == DBPN::general)
            for (const Debt& debt : debts_of(books, *entry))
                if (debt.reference.empty() && !payee_of(books, debt.party).empty())
                    parties.insert(debt.party);
    for (const std::string& party : parties) {
        const std::vector<FeeCard> fees = fees_without_item(books, party);
        if (fees.empty())
            continue;
        auto& paid = on_account[party] = paid_on_account(party, fees, fee_books(books, nullptr));
        // A fee that isn't paid at all has day 0 on both sides and stays in the list. A card that
        // differs is taken out, and follow_paid_on_account then passes it over.
        for (const FeeCard& fee : fees)
            if (fee.head[DBPM::paid_on] != paid[fee.number()].day)
                paid.erase(fee.number());
    }
}

void PaidFees::follow_paid_on_account() const
{
    StoredEntry gone;
    // A deleted entry is replaced by an empty one with the same number, so that the payments in it
    // count no more even where the books still hold it.
    gone.head.set(DBPN::number, (after ? after : before)->number());
    const FeeBooks now = with_entry(fee_books(books, nullptr), after ? *after : gone);
    for (const auto& [party, was] : on_account) {
        std::vector<FeeCard> fees = fees_without_item(books, party);
        const std::vector<FeeCard> old = fees;
        auto paid = paid_on_account(party, fees, now);
        for (FeeCard& fee : fees) {
            const auto known = was.find(fee.number());
            const PaidBy by = paid[fee.number()];
            const bool is_as_paid = fee.head[DBPM::paid_on] == by.day;  // by this entry alone it may not be
            // Passed over are fees that weren't as their payments said, and those where neither
            // the payment nor the day has changed. A new payment moves only fees that were paid
            // already and aren't remitted.
            if (known == was.end() || (known->second == by && is_as_paid)
                || (!before && (known->second.day == 0 || fee.head[DBPM::remittance] != 0)))
                continue;  // whether a new payment pays it, its window asks; what was remitted stays
            rules::set_paid(fee.head, by.day);
            fee.head.set(DBPM::paying_entry, by.entry);
        }
        store(books, old, fees);
    }
}

PaidFees::PaidFees(Books& books, const StoredEntry* before, const StoredEntry* after)
    : books(books)
    , before(before)
    , after(after)
    , is_new_payment(!before && after && after->head[DBPN::type] == DBPN::general)
{
    // For a collection made at once nothing is gathered, so follow() finds neither items nor days:
    // its invoice is posted with fees of its own.
    if ((after ? after : before)->head[DBPN::collected_entry] != 0)
        return;
    find_paid_on_account();
    // Gathers each item that the change can touch: those that the entry moves, the one of its own
    // fee, and for a credit note also the one named after its own document.
    items = items_moved_by(books, before, after);
    for (const StoredEntry* entry : {before, after}) {
        if (const FeeSource source = entry ? source_of(books, *entry) : FeeSource(); !source.payee.empty())
            items.insert({source.party, item_of(*entry)});
        if (entry && entry->head[DBPN::credit_note])  // a fee typed by hand is left with its own document
            items.insert({party_of(*entry),
                item_reference(document_date_of(entry->head), entry->head[DBPN::document])});
    }
    MoneyOfPayees payees(fee_books(books, nullptr));
    // Items that are paid or withheld together with these join in, since a change on one can move
    // the days of the others.
    items.merge(payees.sharing_with(items));
    for (const PayeesItem& item : items)
        if (const auto fees = fees_of_item(books, item.party, item.reference, nullptr); !fees.empty()) {
            days.merge(days_paid(books, item, fees, payees.of(item)));
            // What a new payment pays is asked, unless all is paid: then an earlier one has paid a part of
            // it.
            const bool is_asked = is_new_payment && std::ranges::any_of(fees, [](const FeeCard& fee) {
                return fee.head.blank(DBPM::paid_on);
            });
            // Decided now, with the payments as they were. follow() divides the fees of these
            // items anew and moves only the days on all others.
            if (!is_asked && are_as_paid(books, item, fees, payees.of(item)))
                as_paid.insert(item);
        }
}

static bool pays(Books& books, const StoredEntry* entry, RecordView<DBPA::Stored> item)
{
    const int owed = in_account_currency(item[DBPA::total]).sign();
    const std::vector<Debt> debts = entry ? debts_of(books, *entry) : std::vector<Debt>();
    return std::ranges::any_of(debts, [&](const Debt& debt) {
        // Only a debt with the opposite sign of the item's total pays it. On an item of 1,000 a
        // debt of -300 does, while one of 300, money that came back, doesn't.
        return debt.party == item[DBPA::party] && debt.reference == item[DBPA::year] + item[DBPA::document]
            && debt.amount.sign() == -owed;
    });
}

// The payee had his money, though some of it came back: what was remitted for it stays.
void PaidFees::keep_remitted(
    const std::vector<FeeCard>& fees, RecordView<DBPA::Stored> item, FeeDays& paid) const
{
    // Applies only to a general entry that pays the item neither before nor after the change, so
    // one that only brings money back. A payment that is changed or taken away may well reopen a
    // fee.
    if (!after || after->head[DBPN::type] != DBPN::general || pays(books, before, item)
        || pays(books, after, item))
        return;
    for (const FeeCard& fee : fees)
        if (fee.head[DBPM::remittance] != 0 && day_of(paid, fee) == 0)
            paid[fee.number()] = day_of(days, fee);
}

// Those of a credit note that were typed by hand go with it from one item to another.
static void move_typed_fees(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    // The old note comes first and empties the item, then the new one sets its own. The fees are
    // searched again each time, so the second pass finds them as the first has written them. A
    // deleted note leaves them without an item.
    for (const StoredEntry* note : {before, after})
        if (note && note->head[DBPN::credit_note])
            for (FeeCard& fee : fees_of_payee(books, payee_of(books, party_of(*note)),
                     [&](const FeeHead& fee) { return is_typed_for(fee, note->head); })) {
                fee.head.set(DBPM::open_item, note == after ? item_of(*after) : "");
                books.write_card(fee);
            }
}

void PaidFees::follow(const PayeesItem& item, const PayeesMoney& money) const
{
    std::vector<FeeCard> fees = fees_of_item(books, item.party, item.reference, after);
    if (fees.empty())
        return;
    const std::vector<FeeCard> old = fees;
    // If a remitted card stands in the way of dividing the fees anew, they are still as they were,
    // and the days alone are followed.
    if (as_paid.contains(item) && take_parts_as_paid(books, item, fees, money))
        return store(books, old, fees);
    FeeDays paid = days_paid(books, item, fees, money);
    // Fees that weren't paid before are taken out, so that a new payment doesn't mark them by
    // itself. Days that earlier payments gave may still move.
    if (is_new_payment)
        std::erase_if(paid, [&](const auto& fee) {
            const auto was = days.find(fee.first);
            return was == days.end() || was->second == 0;
        });
    if (const auto found = books.find(item_key(item.party, item.reference)))
        keep_remitted(fees, *found, paid);
    follow_days(fees, days, paid);
    store(books, old, fees);
}

void PaidFees::follow() const
{
    // The typed fees have to be on their new item first, because the fees of each item are looked
    // up by it further down.
    move_typed_fees(books, before, after);
    follow_paid_on_account();
    // Made anew with the entry as it is now. The amounts that the constructor read belong to the
    // time before the change.
    MoneyOfPayees payees(fee_books(books, after));
    for (const PayeesItem& item : items)
        follow(item, payees.of(item));
}

}
