/*
 * Generates commissions from the sales documents of a period and deletes them once they are
 * settled. A generation first looks for earlier documents that have none, then calculates those of
 * its period in memory, and opens its transaction only to write: there it tests the settled day
 * again, drops documents that already have commissions, adds the rest and moves the generated day.
 * Deletion gathers the numbers up to a day and removes them in runs that step over locked ones.
 * Two questions about single documents use the same calculation and write nothing.
 */
#include "norvo/sales/commissions/jobs.h"

#include "common/commissions.h"
#include "database/many_cards.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/held_card.h"
#include "norvo/prints/job.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/commissions/commission.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/records.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBAG.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "rules/commissions.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"
#include "rules/journal_parts.h"
#include "rules/row_values.h"

#include <algorithm>
#include <map>
#include <set>
#include <span>
#include <tuple>
#include <vector>

namespace norvo {

using rules::DocumentKind;
using rules::earns_commissions;
using rules::LireEuro;
using Commissions = std::vector<Record<DBPR::Stored>>;
using SalesHead = RecordView<DBDF::Stored>;
using SalesRow = RecordView<DBRI::Stored>;

// ---- Generation

static rules::Commission percentages_of(SalesHead head, SalesRow row, GEPR::Source source)
{
    if (source == GEPR::Source::agent && is_excluded_from_vat(row[DBRI::vat_code]))
        return {};  // no sale; an article says itself what it earns
    if (source == GEPR::Source::agent)
        return {find_record(DBAG::by_code(head[DBDF::agent]))[DBAG::commission], {}};
    if (source == GEPR::Source::article)
        return {find_record(DBMG::by_code(row[DBRI::article]))[DBMG::commission], {}};
    // A row carries both percentages; the agent and the article give a fixed one alone, and the
    // variable one stays empty.
    return {row[DBRI::fixed_commission], row[DBRI::variable_commission]};
}

// Who earns a commission by the row; blank where nobody does.
static std::string earner_of(SalesHead head, SalesRow row)
{
    // Without a quantity or a price there is nothing to take a percentage of. Otherwise the row's
    // own agent goes before the head's, and the answer is still blank if neither names one.
    if (row.blank(DBRI::quantity) || row.blank(DBRI::price))
        return {};
    return row.blank(DBRI::agent) ? head[DBDF::agent] : row[DBRI::agent];
}

// In the company's currency. A fixed discount has no more decimals there than prices, and what it loses is
// made good here.
static LireEuro price_in_books(SalesRow row, const std::string& discount, const LireEuro& rates)
{
    const rules::Dec quantity = row[DBRI::quantity].typed();
    // On an empty price a percentage takes nothing off, so what comes back is the fixed amount
    // alone.
    const auto fixed_part = [&](const std::string& of) { return rules::discount_of({}, of, quantity); };
    // Without rates, or without a fixed amount in the discount, nothing has to be made good and
    // the unit price is converted by itself.
    if (rates == LireEuro() || fixed_part(row[DBRI::discount]) == LireEuro())
        return price_at_rates(row[DBRI::price], rates, quantity);
    // The row is converted as a whole, after its fixed discount. Then the discount as the
    // commission will store it is added again, and the unit price is worked out backwards. If a
    // row of 2 pieces is worth 9.67 after conversion and its discount is stored as 0.33, the price
    // must give 10.00, which is 5.00 a piece.
    const LireEuro sold = do_changeval({.rates = rates},
        sum(rules::amount_of(quantity, row[DBRI::price]), -fixed_part(row[DBRI::discount])));
    return rules::unit_price_that_gives(sum(sold, fixed_part(discount)), quantity);
}

static Record<DBPR::Stored> commission_of(SalesHead head, SalesRow row, GEPR::Source source)
{
    using namespace DBPR;
    // A credit note's minus goes into the prices and not into the quantity, and the base and the
    // amounts take it from there: 2 pieces at 100 without discounts are stored at -100, which
    // gives a base of -200 and, at 5 percent, a commission of -10.
    const bool is_credit = kind_of(head) == DocumentKind::credit_note;
    const auto with_sign = [&](const LireEuro& value) { return is_credit ? -value : value; };
    const rules::Commission percentages = percentages_of(head, row, source);
    const LireEuro rates = exchange_of(head).rates;  // an agent is paid in the company's currency
    // Converted once for two uses: it is stored in the commission, and the price is made to match
    // it. Two different texts would make the base wrong.
    const std::string row_discount = discount_at_rates(row[DBRI::discount], rates, {});
    Record<Stored> made;
    made.set(agent, earner_of(head, row))
        .set(year, calendar_date(head[DBDF::date]).year)
        .set(document, reference_of(head))
        .set(date, head[DBDF::date])
        .set(customer, head[DBDF::party])
        .set(causal, head[DBDF::causal])
        .set(document_discount, whole_discount_for(row[DBRI::typed_terms], head[DBDF::discount]))
        .set(article, rules::is_description(row[DBRI::article]) ? std::string() : row[DBRI::article])
        .set(description, row[DBRI::description])
        .set(quantity, row[DBRI::quantity].typed())
        .set(pieces, rules::pieces_of(row))
        .set(price, with_sign(price_in_books(row, row_discount, rates)))
        .set(net_price, with_sign(price_at_rates(row[DBRI::net_price], rates, row[DBRI::quantity].typed())))
        .set(discount, row_discount)
        .set(surcharge, row[DBRI::surcharge])
        .set(category, row[DBRI::category])
        .set(typology, row[DBRI::typology])
        .set(account, row[DBRI::account])
        .set(fixed_percentage, percentages.fixed)
        .set(variable_percentage, percentages.variable);
    // The base is read from the record itself, so price, quantity and both discounts must have
    // been set by now.
    const LireEuro base = commission_base(made);
    return made.set(fixed_amount, rules::percent(percentages.fixed, base))
        .set(variable_amount, rules::percent(percentages.variable, base));
}

// Appends to what the caller already has and clears nothing. After a failed read the rows that
// came before it are still in the list, so the result has to be looked at first.
static Result add_commissions_of_rows(SalesHead head, GEPR::Source source, Commissions& commissions)
{
    auto rows = scan(DBRI::by_head(head[DBDF::internal_number]));
    for (const auto& row : rows)
        if (!earner_of(head, row).empty())
            commissions.push_back(commission_of(head, row, source));
    return rows.result();
}

// One of nothing notes that an invoice with a new day was paid on its former one.
static bool notes_payment(CommissionView commission)
{
    return commission[DBPR::price] == LireEuro() && commission[DBPR::fixed_amount] == LireEuro()
        && commission[DBPR::variable_amount] == LireEuro();
}

// What somebody may have corrected since it was generated, or given to another agent.
static Result earned_by(SalesHead invoice, GEPR::Source source, Commissions& earned)
{
    // The calculated commissions serve twice: they name the agents to look for first, and they
    // stand in where nothing is stored.
    const Result read = add_commissions_of_rows(invoice, source, earned);
    std::set<std::string> agents;
    for (const auto& commission : earned)
        agents.insert(commission[DBPR::agent]);
    // A commission may have been given to somebody whom no row names, so the whole archive of
    // agents is asked as well. The set keeps an agent from being searched twice, which would count
    // his commissions double.
    for (const auto& agent : scan(DBAG::by_code()))
        agents.insert(agent[DBAG::agent]);
    const std::string number = reference_of(invoice);
    Commissions stored;
    for (const std::string& agent : agents)
        for (const auto& commission : scan(DBPR::by_agent(agent, invoice[DBDF::date], number)))
            if (commission[DBPR::customer] == invoice[DBDF::party] && !notes_payment(commission))
                stored.push_back(commission);
    // Stored commissions replace the calculated ones as a whole and not row by row. If a person
    // has deleted one of three, the two that are left are what the invoice has earned.
    if (!stored.empty())
        earned = std::move(stored);
    return read;
}

// Tax that the customer withholds makes the invoice smaller, and not what it has earned. Where expenses
// without VAT exceed it, the rest of them counts like goods: an advance can be taken off it, too.
static LireEuro taxable_with_withheld(SalesHead invoice)
{
    LireEuro excluded;
    for (const auto& row : scan(DBRI::by_head(invoice[DBDF::internal_number])))
        if (is_excluded_from_vat(row[DBRI::vat_code]))
            excluded = sum(excluded, row[DBRI::quantity].at(row[DBRI::net_price]));
    const LireEuro taxable = invoice[DBDF::taxable];
    // Only a negative sum is given back: a taxable of 800 with such rows of -200 becomes 1000,
    // while rows of 50 leave it at 800.
    return in_account_currency(excluded).sign() < 0 ? sum(taxable, -excluded) : taxable;
}

// So much less does a document earn for an advance that it takes off, as the advance's own invoice has
// earned.
static Result take_off(
    SalesHead head, RecordView<DBDF::Advance::Stored> advance, GEPR::Source source, Commissions& commissions)
{
    using namespace DBPR;
    auto invoice = find_record(DBDF::by_internal_number(advance[DBDF::Advance::document]));
    // An advance whose invoice is gone, or earns no commissions, takes nothing off and is no
    // failure. When the invoice could not be read for another reason, that result is handed on, so
    // that the job does not write too high a commission.
    if (!invoice || !earns_commissions(invoice))
        return invoice || invoice.missing() ? Result() : invoice.result;
    // This changes the record in memory for the share worked out below; nothing here writes it
    // back.
    invoice.set(DBDF::taxable, taxable_with_withheld(invoice));
    const auto part_of = [&](const LireEuro& whole) {
        return part_taken_off(rules::in_account_currency(whole), head, advance, invoice);
    };
    Commissions earned;
    const Result read = earned_by(invoice, source, earned);
    for (Record<Stored>& commission : earned) {
        // Must come before the fields below are overwritten, because the base is calculated from
        // them. With a quantity of 1 and no discounts, the price set afterwards is itself the
        // base.
        const LireEuro sold = part_of(commission_base(commission));
        // The advance's commission is turned into one of the document that takes it off: number,
        // day, document and customer change, while agent, percentages and category stay. So the
        // deduction reaches the agent who earned by the advance, even if the document's rows
        // belong to another.
        commission.set(number, 0)
            .set(year, calendar_date(head[DBDF::date]).year)
            .set(document, reference_of(head))
            .set(date, head[DBDF::date])
            .set(customer, head[DBDF::party])
            .set(description, MGetString(id("GPac")))
            .set(quantity, 1)
            .set(pieces, 1)
            .set(price, sold)
            .set(net_price, sold)
            .set(discount, "")
            .set(document_discount, "")
            .set(fixed_amount, part_of(commission[fixed_amount]))
            .set(variable_amount, part_of(commission[variable_amount]));
        commissions.push_back(commission);
    }
    return read;
}

static Result add_commissions(SalesHead head, GEPR::Source source, Commissions& commissions)
{
    if (is_gift(head[DBDF::causal]))  // the customer owes its VAT alone
        return 0;
    Result read = add_commissions_of_rows(head, source, commissions);
    // A slot with a blank taxable holds no advance. The first failure keeps the remaining slots
    // from being read and is the one returned.
    for (const auto& slot : DBDF::advance)
        if (read.ok() && !head[slot].blank(DBDF::Advance::taxable))
            read = take_off(head, head[slot], source, commissions);
    return read;
}

static Result collect_commissions(const GEPR::Options& wanted, Job& job, Commissions& commissions)
{
    auto heads = scan_range(DBDF::by_date, wanted.period);
    for (const auto& head : heads) {
        // The step comes before the test, so that documents without commissions move the progress,
        // too, and the job can be stopped among them.
        if (!job.step(day_in_words(head[DBDF::date])))
            return database::code::cancelled;
        if (!earns_commissions(head))
            continue;
        if (const Result read = add_commissions(head, wanted.source, commissions); !read.ok())
            return read;
    }
    return heads.result();
}

static bool begins_in_settled_days(const Range<DayNumber>& period)
{
    // With days settled up to 100, a period from 100 is refused and one from 101 is not. An open
    // start is 0 and lies in settled days as soon as there are some.
    const DayNumber settled = commissions_settled_to();
    return settled != 0 && period.from <= settled;
}

static std::vector<std::string> in_words(const std::set<SoldOn>& documents)
{
    // The set sorts by day first, so the oldest documents are named first.
    std::vector<std::string> names;
    for (const auto& [date, document, customer] : documents)
        names.push_back(MGetString(id("GPdo"), {document, day_in_words(date)}));
    return names;
}

static bool is_paid(CommissionView commission)
{
    // One amount other than 0 is enough, of either sign: a credit note's negative commission
    // counts as well.
    return commission[DBPR::fixed_amount] != LireEuro() || commission[DBPR::variable_amount] != LireEuro();
}

// By whichever percentage the firm pays them.
static bool earns_something(SalesHead head, Commissions& commissions)
{
    using enum GEPR::Source;
    // The list is not cleared between the sources, so it may hold the same rows up to three times.
    // Its amounts are therefore of no use to a caller, but its entries share one document, and the
    // first can be asked for that.
    for (const GEPR::Source source : {row, agent, article}) {
        ignore(add_commissions(head, source, commissions), "its deletion reads its rows, too");
        if (std::ranges::any_of(commissions, is_paid))
            return true;
    }
    return false;
}

std::vector<std::string> documents_awaiting_commissions(std::span<const std::int32_t> documents)
{
    std::set<SoldOn> waiting;
    const DayNumber settled = commissions_settled_to();
    for (const std::int32_t number : documents) {
        const auto head = find_record(DBDF::by_internal_number(number));
        Commissions commissions;
        // Documents of settled days are left out, since a generation could no longer reach them.
        // The list has a first entry whenever the last test holds.
        if (head && head[DBDF::date] > settled && earns_commissions(head)
            && earns_something(head, commissions))
            waiting.insert(document_of(commissions.front()));
    }
    // A single commission takes its document off the list. The archive is read once for all the
    // documents together, and not at all when none is waiting.
    if (!waiting.empty())
        for (const auto& commission : scan(DBPR::by_number()))
            waiting.erase(document_of(commission));
    return in_words(waiting);
}

// An agent has been paid for it, and nothing is left of the commissions of that time.
static bool was_paid_and_deleted(SalesHead head)
{
    Commissions commissions;
    if (head[DBDF::date] > commissions_settled_to() || !earns_commissions(head)
        || !earns_something(head, commissions))
        return false;
    // Deletion works up to a day, so a commission of the document's day or an earlier one is taken
    // as a sign that it has not come that far. For a document of day 100, one left from day 90
    // answers no; if the oldest is of day 101, the answer is yes.
    for (const auto& commission : scan(DBPR::by_number()))
        if (commission[DBPR::date] <= head[DBDF::date])
            return false;
    return true;
}

static std::string percentages_in_words(const rules::Dec& fixed, const rules::Dec& variable)
{
    // A key for comparing, not a text for people. The blank keeps 1 and 15 apart from 11 and 5.
    return fixed.text() + ' ' + variable.text();
}

bool former_agent_keeps_commissions(const Document& stored, const Document& corrected)
{
    const DocumentHead head = stored.head;
    using Earning = std::pair<std::string, std::string>;  // of an agent, by his percentages or by any
    // A row is counted twice, under its agent alone and under his percentages. The first count
    // shows rows that went to somebody else, the second also those that stayed with him at another
    // percentage.
    const auto rows_by_earning = [](const Document& document) {
        std::map<Earning, std::ptrdiff_t> rows;
        for (const auto& row : document.rows) {
            const std::string agent = earner_of(document.head, row);
            ++rows[{agent, ""}];
            ++rows[{
                agent, percentages_in_words(row[DBRI::fixed_commission], row[DBRI::variable_commission])}];
        }
        return rows;
    };
    auto left = rows_by_earning(corrected);
    const std::string number = reference_of(head);
    bool has_lost_rows = false;
    for (const auto& [earning, before] : rows_by_earning(stored)) {
        const auto& [agent, percentages] = earning;
        // Rows that earn nobody anything are counted under a blank agent and passed over here.
        // Where the corrected document has no such rows, the map answers 0.
        if (agent.empty() || left[earning] >= before)
            continue;
        has_lost_rows = true;
        std::ptrdiff_t earned = 0;
        for (const auto& commission : scan(DBPR::by_agent(agent, head[DBDF::date], number))) {
            const std::string own = percentages_in_words(
                commission[DBPR::fixed_percentage], commission[DBPR::variable_percentage]);
            // With blank percentages any commission of this customer counts, otherwise only those
            // at the same ones. The customer is compared because a credit note may bear the same
            // number.
            earned += commission[DBPR::customer] == head[DBDF::party]
                && (percentages.empty() || percentages == own);
        }
        // If three rows of an agent become two and three commissions are stored, 3 > 2 says that
        // he keeps one too many. If only two are stored, this count raises no objection.
        if (earned > left[earning])
            return true;
    }
    // Reached when no stored commission is in excess. Either somebody has already put them right,
    // or they were paid and deleted, which only the state of the archive can tell.
    return has_lost_rows && was_paid_and_deleted(head);
}

// Documents before a day that have none: they were confirmed after the run that took their own. One that is
// written by hand has a later date. Of settled days before the first that is still there nobody can tell:
// older ones were deleted.
static Result find_missed(const GEPR::Options& wanted, Job& job, std::set<SoldOn>& missed)
{
    const DayNumber end = wanted.period.from, settled = commissions_settled_to();
    // The search begins on the day after the settled ones, or earlier where an older commission is
    // still there, and ends before the period. Settled to 100, with a period from 111, it covers
    // days 101 to 110; a commission left from day 90 extends it to 90 to 110.
    DayNumber first = settled == 0 ? end : std::min(end, day_after(settled));
    std::map<std::pair<std::string, std::string>, DayNumber> present;
    auto all = scan(DBPR::by_number());
    for (const auto& commission : all) {
        const auto [date, document, customer] = document_of(commission);
        first = std::min(first, date);
        // Of each document number and customer the latest day is kept, so that a commission with a
        // later date than its document still counts as that document's.
        DayNumber& latest = present[{document, customer}];
        latest = std::max(latest, date);
    }
    // No day lies between when both are equal, which is also so for an open start.
    if (!all.result().ok() || first == end)
        return all.result();
    auto heads = scan_range(DBDF::by_date, Range<DayNumber> {first, static_cast<DayNumber>(end - 1)});
    for (const auto& head : heads) {
        if (!job.step(day_in_words(head[DBDF::date])))
            return database::code::cancelled;
        Commissions commissions;
        const std::pair sold {reference_of(head), head[DBDF::party]};
        // A number and customer without commissions give day 0 here, which no dated document falls
        // short of, so the search goes on to calculate it.
        if (!earns_commissions(head) || present[sold] >= head[DBDF::date])
            continue;
        if (const Result read = add_commissions(head, wanted.source, commissions); !read.ok())
            return read;
        // A document whose commissions all come to 0 is not named, as nobody would be paid for it.
        if (std::ranges::any_of(commissions, is_paid))
            missed.insert(document_of(commissions.front()));
    }
    return heads.result();
}

// Names the documents that have some already, which also a person may have typed.
static Result leave_out_present(
    Commissions& commissions, const Range<DayNumber>& period, std::vector<std::string>& names)
{
    std::set<SoldOn> present;
    auto all = scan(DBPR::by_number());
    for (const auto& commission : all)
        if (period.holds(commission[DBPR::date]))
            present.insert(document_of(commission));
    std::set<SoldOn> left_out;
    // A document is kept or dropped as a whole: a single commission that is already there drops
    // all its new ones. Otherwise one typed by hand would be joined by a generated one for the
    // same row.
    std::erase_if(commissions, [&](CommissionView commission) {
        const bool has_it = present.contains(document_of(commission));
        if (has_it)
            left_out.insert(document_of(commission));
        return has_it;
    });
    names = in_words(left_out);
    return all.result();
}

static Result write_commissions(
    Commissions& commissions, const Range<DayNumber>& period, Job& job, std::vector<std::string>& left_out)
{
    // The commit is the last step, so a refusal, a stop or a failed write returns without it. Both
    // tests belong inside, as the documents were calculated before and the archive may have
    // changed since.
    Transaction transaction;
    if (begins_in_settled_days(period))  // by somebody else, meanwhile
        return refusal::commissions_settled;
    // Here it also sees what a colleague has just generated.
    if (const Result read = leave_out_present(commissions, period, left_out); !read.ok())
        return read;
    if (commissions.empty())  // the invoices of these days may still be made: they are proposed again
        return 0;
    job.phase(MGetString(id("GPsc")), static_cast<std::int32_t>(commissions.size()));
    for (Record<DBPR::Stored>& commission : commissions) {
        if (!job.step())
            return database::code::cancelled;
        if (const Result written = add_card(commission); !written.ok())
            return written;
    }
    // The status is brought up to date before its one field is set, so that changes made elsewhere
    // are not written over with old values. It is written before the commit, and the day moves
    // together with the commissions.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    company_status().set(SYST::commissions_updated, period.to);
    if (const Result written = ZRTWrite_Systatus(zrt_udp.status); !written.ok())
        return written;
    return transaction.commit();
}

static std::string about(Code text, const std::vector<std::string>& documents)
{
    // Nothing to report gives an empty text, which lets callers join the parts without asking. The
    // number counts all the documents, even where only the first are named.
    return documents.empty() ? ""
                             : MGetString(text, {std::to_string(documents.size()), first_lines(documents)});
}

// Those of settled days are to be written by hand, the others can still be generated.
static std::string about_missed(const std::set<SoldOn>& missed)
{
    // Blank texts sort before any document of the same day, so the set is cut exactly between two
    // days. Settled to 100, the cut is at 101 and a document of day 100 falls into the first part.
    // With nothing settled it is at 0 and all of them are open.
    const auto first_open = missed.lower_bound({day_after(commissions_settled_to()), "", ""});
    const std::string settled = about(id("GPse"), in_words({missed.begin(), first_open}));
    if (first_open == missed.end())
        return settled;
    const auto open = in_words({first_open, missed.end()});
    return settled
        + MGetString(id("GPri"),
            {std::to_string(open.size()), day_in_words(std::get<DayNumber>(*first_open)), first_lines(open)});
}

static Result genera_provvigioni(const GEPR::Options& wanted)
{
    Job job(GEPR::Options::code, MGetString(id("GPav")), get_num_in_file(DBDF::code));
    if (!job)
        return database::code::cancelled;
    Commissions commissions;
    std::set<SoldOn> missed;
    std::vector<std::string> left_out;
    // Lookups such as those of the percentages use what they find without testing it. The watch is
    // made before the first of them and asked before anything is written.
    const database::AnswerWatch answers;
    // These documents are only named in the closing message; this run writes no commissions for
    // them.
    Result result = find_missed(wanted, job, missed);
    if (result.ok())
        result = collect_commissions(wanted, job, commissions);
    if (result.ok())
        result = answers.result();
    if (result.ok())
        result = write_commissions(commissions, wanted.period, job, left_out);
    // The count is that of the commissions written, since the ones already present have been taken
    // out of the list by then.
    if (result.ok())
        job.finish(MGetString(id("GPok"), {std::to_string(commissions.size())}) + about(id("GPgi"), left_out)
            + about_missed(missed));
    else if (result == database::code::cancelled)
        job.finish(MGetString(id("GPno")));
    return result;
}

Result CommissionGenerationPanel::run(const Options& wanted)
{
    const Result result = genera_provvigioni(wanted);
    // Proposes the period after the one just generated. When nothing was written the generated day
    // has not moved, and the same start is proposed again.
    if (result.ok())
        start();
    return result;
}

void CommissionGenerationPanel::start()
{
    // The later day counts, as commissions may be settled beyond the last generation: generated to
    // 90 and settled to 100, the period starts on 101. Its end is cleared as well.
    options.period = {.from = day_after(std::max(commissions_generated_to(), commissions_settled_to()))};
}

void CommissionGenerationPanel::rules()
{
    if (const DayNumber settled = commissions_settled_to())
        set_text(MGetString(id("LPok"), {day_in_words(settled)}));
}

Refusal CommissionGenerationPanel::check()
{
    return {begins_in_settled_days(options.period) ? refusal::commissions_settled : 0, options.period.from};
}

// ---- Deletion

static std::string commission_in_words(std::int32_t number)
{
    const auto commission = record_by_id<DBPR::Stored>(number);
    return MGetString(id("GPdo"), {commission[DBPR::document], day_in_words(commission[DBPR::date])}) + ", "
        + commission[DBPR::article];
}

// What a colleague is changing stays, and is named in `held`.
static Result remove_settled(
    std::span<const std::int32_t> settled, Job& job, std::size_t& gone, std::vector<std::string>& held)
{
    std::size_t begun = 0;  // for the job each counts once
    // A run removes up to the first locked commission and tells how many it removed, which gives
    // the place of the locked one. If the third of five is locked, 2 are removed, the one at place
    // 2 is named, and the next run starts at place 3.
    for (std::size_t next = 0; next < settled.size(); ++next) {
        std::size_t removed = 0;
        // A run counts its places from its own start, while `begun` keeps the furthest place
        // reached by any of them. Places up to there answer yes without a step, so the progress
        // cannot run past the number announced.
        const auto goes_on = [&, place = next](std::int32_t) mutable {
            return ++place <= begun || (begun = place, job.step());
        };
        const Result result = ZRTKillArchives(DBPR::code, settled.subspan(next), goes_on, &removed);
        gone += removed;
        next += removed;
        // Success ends the loop here, too, for then the run has reached the end of the list. What
        // it removed is already counted, also when it failed halfway.
        if (result != database::code::locked_by_another)
            return result;
        held.push_back(commission_in_words(settled[next]));
    }
    // Reached with an empty list, or when the last commission was a locked one.
    return 0;
}

static Result elimina_provvigioni(DayNumber up_to)
{
    Job job(CLPR::Options::code, MGetString(id("CPav"), {day_in_words(up_to)}), get_num_in_file(DBPR::code));
    if (!job)
        return database::code::cancelled;
    // The numbers are gathered first and deleted after the walk, so that the archive does not
    // change under the scan.
    std::vector<std::int32_t> settled;
    std::vector<std::string> held;
    auto commissions = scan(DBPR::by_agent());
    for (const auto& commission : commissions) {
        if (!job.step(commission[DBPR::agent]))
            break;
        // The walk is in the order of the agents, so earlier days may still follow and the loop
        // must go on.
        if (commission[DBPR::date] > up_to)
            continue;
        // One that is open in this program is not even tried; it is named with those that
        // colleagues hold.
        if (is_edited_here(DBPR::code, commission.id))
            held.push_back(commission_in_words(commission.id));
        else
            settled.push_back(commission.id);
    }
    std::size_t gone = 0;
    Result result = job.stopped() ? Result(database::code::cancelled) : commissions.result();
    if (result.ok()) {
        job.phase(MGetString(id("CPsc")), static_cast<std::int32_t>(settled.size()));
        result = remove_settled(settled, job, gone, held);
    }
    // Told after a stop or a failure as well, because what the runs before it removed has to be
    // reported.
    job.finish(MGetString(id("CPok"), {std::to_string(gone)})
        + (held.empty() ? "" : MGetString(id("CPus"), {std::to_string(held.size()), first_lines(held)})));
    return result;
}

Result CommissionDeletionPanel::run(const Options& wanted)
{
    // With nothing settled the proposed day is 0, and check lets it pass because 0 is not later
    // than 0. So this has to be refused here.
    return wanted.up_to == 0 ? Result(refusal::commissions_not_settled) : elimina_provvigioni(wanted.up_to);
}

void CommissionDeletionPanel::start()
{
    options.up_to = commissions_settled_to();
}

Refusal CommissionDeletionPanel::check()
{
    return {options.up_to > commissions_settled_to() ? refusal::commissions_not_settled : 0, options.up_to};
}

}
