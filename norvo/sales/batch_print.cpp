/*
 * Turns drafts and delivery notes into numbered papers in two ways: Invoicing gathers notes into
 * deferred invoices, Printing confirms or reprints documents of one type. Both collect what is
 * wanted, number copies in memory, check those numbers, print, ask, and write after a yes. Batch
 * holds what they share: the lock on the type's numbers, the selected documents and the count of
 * those written. The paper bears numbers that the archive gets in the last step, so the lock has
 * to last from the numbering until the writing ends. A reprint takes no lock and writes nothing.
 */
#include "norvo/sales/batch_print.h"

#include "common/batches.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "database/exchanged_cards.h"
#include "database/network/codes.h"
#include "database/network/servers.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/reasons.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/prints/viewer.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/confirmation.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/held_document.h"
#include "norvo/sales/notes_of_work.h"
#include "norvo/sales/notes_put_right.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/taken_numbers.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/returned_again.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "rules/due_dates.h"
#include "rules/evasion.h"

#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <utility>

namespace norvo {

namespace {

using rules::DocumentKind;
using std::to_string;
using Options = STDF::Options;

// Stands for a run that ended with the person informed, or with a no. Code below compares an
// answer with it to tell a no, after which some questions just go on, from a real failure, which
// is passed up.
constexpr Result told = database::code::cancelled;

using Named = std::map<Code, std::vector<std::string>>;  // documents, by the text that tells about them

// In the order of the texts.
std::string told_about(const Named& documents, std::initializer_list<Code> texts)
{
    // The caller's list sets the order, and kinds without documents add nothing, so the result is
    // empty when none applies. Documents under a code that the caller doesn't list are never
    // mentioned: a new kind of doubt has to be added to the lists at the callers, too.
    std::string words;
    for (const Code text : texts)
        if (const auto named = documents.find(text); named != documents.end())
            add_to_list(words, MGetString(text, {first_lines(named->second)}), "\n\n");
    return words;
}

// What both kinds of work do alike.
class Batch {
protected:
    // The options are kept by reference and have to outlive the batch. BatchPrintPanel::run keeps
    // to that by building the batch as a temporary within one expression.
    Batch(const Options& wanted, const std::string& type)
        : wanted(wanted)
        , type(find_record(TBTD::by_code(type)))
    {
    }

    // Asks about the first number while nobody waits. A yes to one that is taken holds for all behind it.
    Result take_numbers()
    {
        // The document made here is never stored; it only shows which number would come next. If
        // that one has a holder and the person agrees, counts_again makes check_numbers skip its
        // search, which would otherwise stop at the very number that was agreed to.
        const std::string code = type[TBTD::TDCD];
        const Document next = new_document(code, proposed_date());
        counts_again = holder_of_number(next.head).has_value();
        return agrees_with_number(next.head) ? getlock_td_num(code, numbers) : told;
    }

    Result check_numbers(const auto& documents)
    {
        // Has to run after the numbering and before the printing, since its message promises that
        // nothing has been printed.
        std::vector<DocumentHead> heads;
        for (const Document& document : documents)
            heads.emplace_back(document.head);
        if (!agrees_with_lost_numbers(heads))
            return told;
        if (counts_again)
            return {};
        // The keys are announced for the whole batch before the first is looked up; one merged
        // loop would announce each just as it is needed.
        for (const Document& document : documents)
            database::will_scan(DBDF::by_number(document.head[DBDF::number]));
        // One taken number ends the whole run: with 118 to 120 to print and 119 taken, 118 isn't
        // printed either.
        for (const Document& document : documents)
            if (const auto holder = holder_of_number(document.head))
                return tell("C'è già il numero " + reference_of(document.head) + ", di " + *holder
                        + ". Nulla è stato stampato. Scrivi l'ultimo numero usato in "
                        + place_of_last_number(document.head) + ", e ripeti la stampa.",
                    {});
        return {};
    }

    using IsWanted = std::function<bool(DocumentHead)>;

    // One that is in use is left out, and counted.
    Result select(const KeyValue<DBDF::Stored>& first, const IsWanted& is_wanted)
    {
        // The documents left out are told even if the scan broke off, but then the scan's failure
        // is what the caller gets, not the answer to the message. With nothing selected the lock
        // goes first, so that nobody is kept waiting by that message.
        const Result read = collect(first, is_wanted);
        if (selected.empty())
            numbers.release();
        if (left_out.empty())
            return read;
        const Result heard = tell_before_print(MGetString(text_id::SDbu, {first_lines(left_out)}));
        return read.ok() ? heard : read;
    }

    // One after the other, up to the first that fails; then the type is free again.
    Result write_each(Code message, std::size_t count, const std::function<Result(std::size_t)>& write)
    {
        // The count is a member because the failure texts need it afterwards: if the third of five
        // fails, written is 2, which is also the index of the first document that was not written.
        // Those before it stay written.
        PleaseWait wait(MGetString(message), static_cast<std::int32_t>(count));
        Result result;
        while (written < count && (result = write(written)).ok()) {
            ++written;
            wait.step();
        }
        numbers.release();
        return result;
    }

    template <class Documents> Result print(Documents&& documents, std::size_t count) const
    {
        // Whether the loop ends by itself or is broken off, finish is called, and its answer
        // decides. A false becomes told, and the callers then never reach their question or the
        // writing.
        return print_numbered([&] {
            TradePrint pages(type,
                {.steps = static_cast<std::int32_t>(count),
                    .action = Options::code,
                    .name = type[TBTD::TDDE]});
            for (const Document& document : documents) {
                if (!pages.report().step() || !print_some_df(pages, document))
                    break;
            }
            return pages.finish() ? Result() : told;
        });
    }

    static std::string numbers_of(const Document& first, const Document& last)
    {
        // Only the two ends are looked at, so the caller has to pass documents that are in the
        // order of their numbers.
        const std::string from = reference_of(first.head);
        const std::string to = reference_of(last.head);
        return from == to ? from : from + " - " + to;
    }

    // While the type is held everybody waits for the answer. After a no the papers have numbers that nobody
    // got.
    Result ask(std::string_view question, std::string_view verb,
        Result (*ask_person)(std::string_view, std::string_view) = ask_to_confirm) const
    {
        // With nobody at the screen, work_is_agreed answers in the person's place, from the same
        // question and verb. Any answer but a yes closes the viewers, a failure to ask included.
        const Result answer = !unattended()  ? ask_person(question, verb)
            : work_is_agreed(question, verb) ? Result()
                                             : told;
        if (!answer.ok())
            viewers.close();
        return answer;
    }

    // The invoices have their open items now.
    static std::string about_deposits(const auto& documents)
    {
        std::vector<std::string> deposits;
        for (const Document& document : documents)
            if (const std::string words = about_deposit(document.head); !words.empty())
                deposits.push_back(document.head[DBDF::name] + " · " + words);
        return deposits.empty() ? "" : "\n\n" + MGetString(text_id::FDcp, {first_lines(deposits)});
    }

    // Said while the cards can still be completed: afterwards each invoice has to be corrected by hand.
    static std::string about_gaps(const auto& documents)
    {
        const bool has_iban = !iban_of(proposed_bank()).empty();
        bool lacks_account = false;
        std::vector<std::string> without_numbers;
        for (const Document& document : documents) {
            const DocumentHead head = document.head;
            const bool names_account = !head.blank(DBDF::our_bank);  // else somebody has emptied it
            // Three cases: an invoice that names our bank is told if that bank lacks an IBAN; one
            // that names none is told only if the proposed bank has no IBAN either; and one that
            // names none though the proposed bank has an IBAN is left alone.
            lacks_account = lacks_account || ((names_account || !has_iban) && lacks_our_iban(head));
            if (lacks_tax_numbers(head))
                without_numbers.push_back(reference_of(head) + ", " + head[DBDF::name]);
        }
        return joined_words(
            {lacks_account ? MGetString(text_id::SDib) : "",
                without_numbers.empty() ? "" : MGetString(text_id::SDpi, {first_lines(without_numbers)})},
            " ");
    }

    static std::string named(DocumentHead head)
    {
        // A draft has no number to be known by yet, so its internal number is given instead of a
        // reference.
        const std::string day = day_in_words(head[DBDF::date]);
        return head[DBDF::confirmed]
            ? MGetString(text_id::SDnu, {reference_of(head), day, head[DBDF::name]})
            : MGetString(text_id::SDwh, {day, head[DBDF::name], to_string(head[DBDF::internal_number])});
    }

    bool is_in_ranges(DocumentHead head) const
    {
        return wanted.numbers.holds(head[DBDF::number])
            && wanted.internal_numbers.holds(head[DBDF::internal_number])
            && wanted.customers.holds(head[DBDF::party]) && passes_conditions(wanted.conditions, head);
    }

    // What ends it. Nobody waits for the numbers while it is read.
    Result tell(const std::string& what, Result why, const std::string& more = {})
    {
        // Returning told makes the chain of ok checks in run stop before anything is written. The
        // lock is released before the words appear, not after.
        numbers.release();
        say_outcome(joined_words({joined_words({what, failure_in_words(why)}, " "), more}, "\n\n"));
        return told;
    }

    const Options& wanted;
    const Found<TBTD::Stored> type;
    // Held from take_numbers until the writing ends. It is also released before a closing message
    // and where nothing is left to number; next_number has to be read while it is held.
    TypeLock numbers;
    // For Invoicing these are the notes, moved away once group_notes has them. For Printing they
    // are the drafts as stored, and number_drafts keeps them in step with numbered.
    std::vector<Document> selected;
    std::size_t written = 0;
    // Set for a reprint, before select is called: collect then reads the cards without holding
    // them.
    bool only_reads = false;

private:
    Result collect(const KeyValue<DBDF::Stored>& first, const IsWanted& is_wanted)
    {
        PleaseWait wait(MGetString(text_id::SDce), get_num_in_file(DBDF::code));
        auto heads = scan_from(first);
        for (const auto& head : heads) {
            wait.step();
            // The predicate is asked before the ranges. One that also records what it refuses
            // therefore has to test the ranges itself first, as both is_wanted methods do, or
            // documents outside the wanted range would be named to the person.
            if (!is_wanted(head) || !is_in_ranges(head))
                continue;
            // The lock lasts for one turn of the loop, so a document is held just while it is
            // read. That is why the writing has to hold it again later. The head is tested a
            // second time from the card that was read, since it may have changed after the scan
            // passed it.
            RecordLock lock;
            Document document;
            const std::int32_t number = head[DBDF::internal_number];
            if (!(only_reads ? read_card(number, document) : hold_document(number, lock, document)).ok())
                left_out.push_back(named(head));
            else if (is_wanted(document.head))
                selected.push_back(std::move(document));
        }
        // A scan that broke off leaves the loop just as the end of the archive does; this result
        // is what tells them apart.
        return heads.result();
    }

    // Made together with the batch, so that ask can close what this run has opened.
    const NewViewers viewers;
    std::vector<std::string> left_out;
    bool counts_again = false;  // over documents that are there, as agreed
};

// ---- Deferred invoicing

int month_of(DayNumber day)
{
    // A running count of months, so that neighbours differ by one across the turn of a year:
    // December 2023 is 2023 * 12 + 12 = 24288, January 2024 is 2024 * 12 + 1 = 24289.
    return calendar_date(day).year * 12 + calendar_date(day).month;
}

// Goes from the general to the particular: the day itself, then the last invoice of the type, and
// the accounts only where the company posts to them. The day of the last invoice is still allowed,
// as just an earlier one is refused.
Result check_date_of_invoices(DayNumber date, DocumentType type)
{
    Result result = check_day_of_confirmation(date);  // of the other year says where to go
    if (result.ok() && date < last_issued(type[TBTD::TDCD]).date)
        result = refusal::later_documents_exist;
    if (!result.ok() || !company_status()[SYST::posts_to_accounts])
        return result;
    result = CheckDataRegPN(date, DateCheck::whole_year);
    return result.ok() ? CheckData_CC(date, type[TBTD::TDCC]) : result;
}

// Clearing to_invoice, as close_exchanges does, is what takes a note without an invoice out of
// later runs.
bool waits_for_invoice(DocumentHead head)
{
    return kind_of(head) == DocumentKind::delivery_note && head[DBDF::invoice_number] == 0
        && head[DBDF::to_invoice];
}

// Used where a date is proposed. With the setting on, a draft counts as well, because the run
// offers to confirm such drafts before it selects notes.
bool is_ready(DocumentHead note)
{
    return note[DBDF::confirmed] || configured(configuration::invoices_unprinted) != 0;
}

// The numbers of a branch bear its suffix.
bool is_of_main_shop(DocumentHead note)
{
    // If our own type has no suffix there is nothing to compare, and the answer is no. With our
    // suffix "/B", a note with "/A" gives yes.
    const std::string own_type = first_type(DocumentKind::delivery_note, DocumentKind::delivery_note);
    const std::string own_suffix = find_record(TBTD::by_code(own_type))[TBTD::TDsu];
    return !own_suffix.empty() && note[DBDF::suffix] != own_suffix;
}

// Which invoices it, and sends us the invoice. What was delivered before there were two is in both archives,
// and has no mark yet. Who sends nothing has no branch that would hear of his invoices: his notes came from a
// sheet, or from vans.
bool is_of_another_branch(DocumentHead note)
{
    if (!company_status()[SYST::exports_new_cards])
        return false;
    // A mark above zero settles it. Otherwise three things are needed together. Say the last
    // exported document is 500: note 480 belongs to another branch if neither 480 nor -480 has a
    // mark and its suffix isn't ours; a mark under -480 makes it ours, and so does a number of 501
    // or more.
    const std::int32_t number = note[DBDF::internal_number];
    if (mark_of_card(DBDF::code, number) > 0)
        return true;
    return number <= company_status()[SYST::exported_document] && mark_of_card(DBDF::code, -number) == 0
        && is_of_main_shop(note);
}

bool has_goods_to_invoice(DayNumber end_of_month)
{
    // The last day less its day of the month, plus one, gives the first: the 31st less 31 plus 1
    // is the 1st. The scan runs by date, so the first later note ends it. Notes without a total
    // don't count, as they alone wouldn't justify dating the invoices back.
    const auto first = static_cast<DayNumber>(end_of_month - calendar_date(end_of_month).day + 1);
    for (const auto& head : scan_from(DBDF::by_date(first))) {
        if (head[DBDF::date] > end_of_month)
            return false;
        if (waits_for_invoice(head) && is_ready(head) && !head.blank(DBDF::total)
            && !is_of_another_branch(head))
            return true;
    }
    return false;
}

// A month's deliveries are invoiced in the first days of the next one, and paid by their own month.
DayNumber proposed_date_of_invoices(DocumentType type)
{
    // On 3 May, three days back is 30 April. That day is proposed if the checks accept it and
    // April still has goods to invoice. On the last day of a month the month itself is being
    // invoiced, so no earlier one is tried. Otherwise the later of today's proposal and the last
    // invoice's day is taken, since an earlier day would be refused.
    const DayNumber day = proposed_date();
    const auto month_before = static_cast<DayNumber>(day - calendar_date(day).day);
    if (day != EndOfMonth(day) && check_date_of_invoices(month_before, type).ok()
        && check_vat_is_open(month_before, type[TBTD::TDCC]).ok() && has_goods_to_invoice(month_before))
        return month_before;
    return std::max(day, last_issued(type[TBTD::TDCD]).date);
}

// Notes go from selected through make_invoices into invoices. Those that drop out on the way are
// kept in waiting, exchanged or of_later_month, or just counted in of_other_branch, so that the
// closing words can account for them.
class Invoicing : Batch {
public:
    explicit Invoicing(const Options& wanted)
        : Batch(wanted, wanted.invoice_type)
    {
    }

    Result run()
    {
        // Drafts are confirmed before the invoice type is locked, because that asks a question and
        // writes, and select_notes takes confirmed notes only.
        Result result = confirm_drafts();
        if (result.ok())
            result = take_numbers();
        // A step runs only if those before it went well. The corrections have to precede
        // make_invoices, which groups the notes as they then stand in memory.
        for (const auto step :
            {&Invoicing::check_date, &Invoicing::select_notes, &Invoicing::leave_notes_to_work,
                &Invoicing::ask_about_corrected_cards, &Invoicing::make_invoices}) {
            if (result.ok())
                result = (this->*step)();
        }
        // Three of the steps can end this way, and it isn't treated as a failure: the person hears
        // what waits and why, and the run returns 0. Exchanges are closed here as well, since no
        // writing of invoices follows that would do it.
        if (result == refusal::no_delivery_chosen) {
            numbers.release();
            const std::string words
                = told_about(waiting, {text_id::FDdr, text_id::FDca, text_id::FDpz, text_id::FDri});
            return say_outcome(joined_words(
                       {MGetString(text_id::FDnu), words, close_exchanges(), about_other_branch()}, "\n\n")),
                   0;
        }
        if (!result.ok())
            return result;
        // A view, not a copy: what is checked and printed here are the same objects that write
        // issues later.
        const auto made = invoices | std::views::transform(&DeferredInvoice::invoice);
        result = check_numbers(made);
        if (result.ok())
            result = print(made, invoices.size());
        if (result.ok())
            result = ask_to_write();
        return result.ok() ? write() : result;
    }

private:
    Result check_date()
    {
        // Also called by confirm_drafts, before the lock is taken. Two refusals get an explanation
        // of their own, and the others are returned as they came.
        const Result result = check_date_of_invoices(wanted.date, type);
        const DayNumber last = last_issued(type[TBTD::TDCD]).date;
        // Applies when the last invoice is dated in the very next month and the wanted month isn't
        // settled yet: invoices wanted for 30 April, the last one of 2 May, and April still open.
        // The words then name that last day.
        if (result == refusal::later_documents_exist && month_of(last) == month_of(wanted.date) + 1
            && company_status()[SYST::posts_to_accounts]
            && EndOfMonth(wanted.date) > company_status()[SYST::settled_to])
            return tell({}, result, MGetString(text_id::FDld, {day_in_words(last)}));
        if (result == refusal::register_goes_further)
            return tell({}, result,
                MGetString(text_id::FDrg,
                    {day_in_words(last_registration(anno_iva_rif(wanted.date), type[TBTD::TDCC]))}));
        return result;
    }

    // The old year's invoices are dated before the new year's notes, which wait for their own.
    bool is_chosen(DocumentHead head) const
    {
        // In the old year only its own notes pass; in the new year those of both years do. An
        // empty type or agent sets no limit.
        return waits_for_invoice(head) && (head[DBDF::previous_year] || !zrt_udp.previous_year)
            && (wanted.note_type.empty() || head[DBDF::type] == wanted.note_type)
            && (wanted.agent.empty() || head[DBDF::agent] == wanted.agent)
            && (!wanted.only_grouped || head[DBDF::groups_notes]);
    }

    bool is_wanted(DocumentHead head)
    {
        if (!is_chosen(head) || !is_in_ranges(head))
            return false;
        // Naming a note type overrides the test for other branches. Notes left out here are
        // counted only up to the invoice date, as later ones wouldn't have been invoiced now
        // anyway.
        if (wanted.note_type.empty() && is_of_another_branch(head)) {
            of_other_branch += head[DBDF::date] <= wanted.date;
            return false;
        }
        // A range of orders can't be judged from the head, so with one set a draft is mentioned
        // only if confirming it has just failed. The lookup leaves an empty reason for the other
        // drafts. None is named twice, because collect asks again only about a head that got a
        // yes.
        if (!head[DBDF::confirmed] && head[DBDF::date] <= wanted.date)
            if (const std::string& why = why_unconfirmed[head[DBDF::internal_number]];
                wanted.orders.is_open() || !why.empty())
                waiting[text_id::FDdr].push_back(named(head) + why);
        // The whole month passes, not just the days up to the invoice date. With invoices of 20
        // May, a note of 28 May is selected, and check_dates_of_notes then refuses the run because
        // of it; one of 2 June is passed over, and the earliest such note is kept for the case
        // that nothing else is found.
        if (!head[DBDF::confirmed] || head[DBDF::date] <= EndOfMonth(wanted.date))
            return head[DBDF::confirmed];
        if (wanted.orders.is_open() && (!of_later_month || head[DBDF::date] < (*of_later_month)[DBDF::date]))
            of_later_month = Record<DBDF::Stored>(head.bytes());
        return false;
    }

    std::string about_other_branch() const
    {
        return of_other_branch == 0 ? "" : MGetString(text_id::FDas, {to_string(of_other_branch)});
    }

    // Somebody has typed that it costs nothing, or it comes back at what was paid for it. What a customer had
    // brought goes back to him for nothing.
    static bool is_free(DocumentHead note, RecordView<DBRI::Stored> row)
    {
        // A typed price counts even when it is zero: the bit says that somebody has decided it.
        // When a customer's own goods go back to him, only articles kept in stock are free; the
        // other rows still need a price.
        const std::string causal = note[DBDF::causal];
        return row[DBRI::typed_terms] & row_term::price || row[DBRI::quantity].sign() < 0 || is_return(causal)
            || (gives_back_goods_of_others(causal)
                && find_record(DBMG::by_code(row[DBRI::article]))[DBMG::kept_in_stock]);
    }

    static bool is_article(RecordView<DBRI::Stored> row)
    {
        return rules::names_article(row.characters(DBRI::article));
    }

    static bool has_row_without_price(const Document& note)
    {
        // Rows that name no article are skipped, since a text has no price to miss.
        return std::ranges::any_of(note.rows, [&](const auto& row) {
            return is_article(row) && row[DBRI::price] == rules::LireEuro() && !is_free(note.head, row);
        });
    }

    // At no price, as the note that had delivered it may still await its own.
    static bool brings_back_unpriced(const Document& note)
    {
        const bool is_all_back = is_return(note.head[DBDF::causal]);
        return std::ranges::any_of(note.rows, [&](const auto& row) {
            return (is_all_back || row[DBRI::quantity].sign() < 0)
                && !(row[DBRI::typed_terms] & row_term::price);
        });
    }

    // All of it was sent back at the door.
    static bool was_refused(const Document& note)
    {
        // A note with two articles, both at quantity 0, was refused. One that has only texts was
        // not, as there were no goods to send back.
        return std::ranges::any_of(note.rows, is_article)
            && std::ranges::none_of(
                note.rows, [](const auto& row) { return row[DBRI::quantity].sign() != 0; });
    }

    // Its amounts would count as euro, or its goods as a present.
    bool waits_for_rate_or_prices(const Document& note)
    {
        // The order of the tests matters. Without a rate no amount can be judged, so that comes
        // first. Transport, packing or other expenses are worth an invoice of their own, whatever
        // the goods lack, so they end the tests before the prices are looked at.
        const auto charges = [&](const auto&... expenses) { return (... || !note.head.blank(expenses)); };
        if (lacks_rate(note.head))
            waiting[text_id::FDca].push_back(named(note.head));
        else if (charges(DBDF::transport, DBDF::packing, DBDF::other_expenses))
            return false;
        else if (was_refused(note))
            waiting[text_id::FDri].push_back(named(note.head));
        else if (!awaits_prices(note))
            return false;
        else if (has_row_without_price(note) || !std::ranges::all_of(note.rows, is_article))
            waiting[text_id::FDpz].push_back(named(note.head));
        else if (may_invoice() && !brings_back_unpriced(note) && is_of_nothing(note))
            exchanged.push_back(note);  // given for nothing, on purpose
        // True takes the note out of the selection. That holds, too, where the last test fails,
        // and the note is then neither named nor treated as an exchange.
        return true;
    }

    bool not_requested_ord(const Document& note) const
    {
        // The range is given in whichever numbers the company calls its orders by, while a row
        // holds the order's internal number; hence the way through the order's record. One row of
        // a wanted order keeps the whole note, and an open range reads no order.
        const auto& called_by = calls_orders_by_internal_number() ? DBOR::internal_number : DBOR::number;
        return !wanted.orders.is_open() && std::ranges::none_of(note.rows, [&](const auto& row) {
            const auto order = find_record(DBOR::by_internal_number(row[DBRI::order]));
            return order && wanted.orders.holds(order[called_by]);
        });
    }

    KeyValue<DBDF::Stored> first_key() const
    {
        // The key decides only where the scan starts and in which order it goes. The upper ends,
        // and the ranges that weren't used for it, are tested by is_in_ranges on every head.
        if (wanted.numbers.from != 0)
            return DBDF::by_number(wanted.numbers.from);
        return wanted.internal_numbers.from != 0 ? DBDF::by_internal_number(wanted.internal_numbers.from)
                                                 : DBDF::by_party(wanted.customers.from);
    }

    bool is_draft_to_invoice(DocumentHead head) const
    {
        // The card is read last, because only the test for orders needs its rows. A draft that
        // can't be read isn't offered.
        Document draft;
        return !head[DBDF::confirmed] && is_chosen(head) && is_in_ranges(head)
            && head[DBDF::date] <= wanted.date && (!wanted.note_type.empty() || !is_of_another_branch(head))
            && read_card(head[DBDF::internal_number], draft).ok() && !not_requested_ord(draft);
    }

    // Who wants them invoiced, too, confirms them so: an invoice names its notes by their numbers. One that
    // is refused stays out, and is named with the others and the reason. Their numbers can't be given back.
    Result confirm_drafts()
    {
        if (configured(configuration::invoices_unprinted) == 0 || !may_invoice()
            || !permitted_from_id(id("CODD"), right::any))
            return {};
        std::vector<std::pair<DayNumber, std::int32_t>> drafts;
        std::vector<std::string> names;
        auto heads = scan_from(first_key());
        for (const auto& head : heads)
            if (is_draft_to_invoice(head)) {
                // Drafts are collected first and confirmed after the scan has ended: confirming
                // gives them numbers, and the scan itself may run by number.
                drafts.emplace_back(head[DBDF::date], head[DBDF::internal_number]);
                names.push_back(named(head));
            }
        if (!heads.result().ok() || drafts.empty())
            return heads.result();
        // Checked before anything is confirmed, for a refused invoice date would end the run after
        // the notes had used up their numbers.
        if (const Result date = check_date(); !date.ok())
            return date;
        const Result agreed
            = ask("Questi documenti di trasporto sono ancora da confermare. Prendono ora il loro "
                  "numero, che la fattura riporta:"
                    + first_lines(names) + "\n\n" + MGetString(text_id::FDgo),
                "&Conferma", ask_before_print);
        if (!agreed.ok())
            return agreed;
        // Sorts by day and then by internal number, so that the numbers the notes receive follow
        // their dates.
        std::ranges::sort(drafts);
        PleaseWait wait(MGetString(text_id::SDsc), static_cast<std::int32_t>(drafts.size()));
        for (const auto& [date, number] : drafts) {
            // The person has agreed to the list as a whole, so each further question is answered
            // with yes. A failure doesn't stop the others: its reason is kept under the note's
            // number, and is_wanted adds it to the name.
            const Result confirmed
                = confirm_document(number, {.agreed = [](const Document&) { return true; }});
            if (!confirmed.ok())
                why_unconfirmed[number] = ": " + failure_in_words(confirmed);
            wait.step();
        }
        return {};
    }

    Result select_notes()
    {
        if (const Result read = select(first_key(), [this](auto head) { return is_wanted(head); });
            !read.ok())
            return read;
        // The test for orders has to come first. The second one also records notes as waiting or
        // exchanged, and would otherwise do so with notes of orders that nobody asked for.
        std::erase_if(selected, [this](const Document& note) {
            return not_requested_ord(note) || waits_for_rate_or_prices(note);
        });
        if (!selected.empty())
            return check_dates_of_notes();
        // A later note is blamed only if there is nothing else to tell. Once some notes wait, the
        // general answer is given, because run then lists them with their reasons.
        return of_later_month && waiting.empty() ? refuse_later(*of_later_month)
                                                 : Result(refusal::no_delivery_chosen);
    }

    Result check_dates_of_notes()
    {
        // Finds the earliest note dated after the invoices, if there is one. A single such note
        // stops the whole run; it isn't just left out.
        const auto date_of = [](const Document& note) { return note.head[DBDF::date]; };
        auto younger = selected
            | std::views::filter([&](const Document& note) { return date_of(note) > wanted.date; });
        const auto first = std::ranges::min_element(younger, {}, date_of);
        return first != younger.end() ? refuse_later(first->head) : Result();
    }

    Result refuse_later(DocumentHead note)
    {
        numbers.release();
        say_outcome(failure_in_words(refusal::delivery_after_invoice) + " "
            + MGetString(
                text_id::FDdt, {reference_of(note), day_in_words(note[DBDF::date]), note[DBDF::name]}));
        return told;
    }

    // Its price has them in it, and its invoice asks about them. Each customer has work of his own.
    Result leave_notes_to_work()
    {
        // The lookups below don't report a failure themselves. This has to exist before the first
        // of them, and be asked after the last, or a lost answer would look like a customer
        // without any ordered work.
        const database::AnswerWatch answers;
        std::map<std::string, std::vector<const Document*>> notes;
        // The lists point into selected, so nothing may be erased from it while they are in use.
        // That is why the notes that are to wait are remembered by number and erased at the end.
        for (const Document& note : selected)
            if (charges_rows_without_order(note))
                notes[note.head[DBDF::party]].push_back(&note);
        for (const auto& [customer, his] : notes)
            database::will_scan(DBOR::by_party(customer));
        for (auto& [customer, his] : notes) {
            const std::vector<OrderedWork> work = ordered_work_of(customer);
            std::erase_if(his, [&](const Document* note) { return !may_belong_to(*note, work); });
        }
        if (const Result missed = answers.result(); !missed.ok())
            return missed;
        std::set<std::int32_t> waiting_for_work;
        for (const auto& [customer, his] : notes) {
            if (his.empty())
                continue;
            std::vector<std::string> names;
            for (const Document* note : his)
                names.push_back(named(note->head));
            // A yes lets the notes wait. A no comes back as told and here means going on to
            // invoice them; only another result is a failure and ends the run.
            const Result answer = choose_before_print(
                MGetString(text_id::FDla, {first_lines(names)}), "Sì, &aspetta", "No, &fattura");
            if (answer.ok())
                for (const Document* note : his)
                    waiting_for_work.insert(note->number());
            else if (answer != told)
                return answer;
        }
        std::erase_if(
            selected, [&](const Document& note) { return waiting_for_work.contains(note.number()); });
        return selected.empty() ? Result(refusal::no_delivery_chosen) : Result();
    }

    // Delivered before an article's VAT or a customer's terms were put right.
    Result ask_about_corrected_cards()
    {
        // The payment terms are looked for after the VAT has been renewed, in the same notes, so
        // the second offer builds on what the first has changed.
        const Result asked = offer(with_vat_of_today, text_id::FDvo, "&Ricalcola");
        return asked.ok() ? offer(with_payment_of_today, text_id::FDpo, "&Usa quello di oggi") : asked;
    }

    // A no keeps what the notes have, and goes on.
    Result offer(PutRight (*find)(const std::vector<Document>&), Code question, std::string_view renewing)
    {
        const database::AnswerWatch answers;
        PutRight found = find(selected);
        if (const Result missed = answers.result(); !missed.ok())
            return missed;
        if (found.notes.empty())
            return {};
        const Result answer = choose_before_print(
            MGetString(question, {first_lines(found.changes)}), renewing, "&Lascia così");
        if (!answer.ok())
            return answer == told ? Result() : answer;
        // The note in memory is replaced and the former one kept in as_stored, which the writing
        // needs to recognise the card. If note 57 gets a new VAT and then new payment terms, the
        // second emplace finds its key taken and changes nothing, so the version kept is still the
        // one in the archive.
        for (Document& note : selected)
            if (const auto now = found.notes.find(note.number()); now != found.notes.end())
                as_stored.emplace(note.number(), std::exchange(note, std::move(now->second)));
        return {};
    }

    Result make_invoices()
    {
        const database::AnswerWatch answers;
        // From here on selected is spent: its notes now live in invoices, each beside the invoice
        // made of it.
        const Result made
            = group_notes(std::move(selected), type, numbers.next_number(), wanted.date, invoices);
        if (const Result missed = answers.result(); !missed.ok())
            return missed;
        if (!made.ok())
            return made;
        // Has to precede the checks and the print, as it gives the invoices their final numbers,
        // and an invoice of nothing needs no check of its posting.
        take_out_exchanges();
        for (auto& [invoice, notes, has_other_dates] : invoices) {
            keep_printed_terms(invoice);
            const Result checked = check_posting(invoice);
            if (checked.ok())
                continue;
            // The first invoice that can't be posted ends the run while nothing is printed. It is
            // known by its customer and first note, and where an account is missing also by the
            // row, if that index lies within the invoice.
            std::string what
                = MGetString(text_id::FDno, {invoice.head[DBDF::name], reference_of(notes[0].head)});
            if (checked == refusal::row_without_account)
                if (const auto row = row_without_account(invoice); row && *row < invoice.rows.size())
                    what += " Articolo: " + row_in_words(invoice, *row) + ".";
            return tell(what, checked);
        }
        const Result agreed = ask_about_doubts();
        if (!agreed.ok() || !invoices.empty())
            return agreed;
        // Otherwise run would list the same notes again in its closing words.
        waiting.clear();  // somebody has read it
        return refusal::no_delivery_chosen;
    }

    static bool may_invoice() { return permitted_from_id(id("COFA"), right::any); }

    // Nobody gets an invoice of nothing: those behind it move up.
    void take_out_exchanges()
    {
        // Numbers are given afresh from the lock's next one. With 41 next and three invoices of
        // which the second comes to nothing, the third gets 42 instead of 43, and no gap is left.
        // An invoice of nothing stays if one of its notes has a row without a price, since then
        // the price may just be missing.
        std::int32_t next = numbers.next_number();
        for (DeferredInvoice& made : std::exchange(invoices, {})) {
            if (is_of_nothing(made.invoice) && std::ranges::none_of(made.notes, has_row_without_price)) {
                std::ranges::move(made.notes, std::back_inserter(exchanged));
                continue;
            }
            made.invoice.head.set(DBDF::number, next++);
            invoices.push_back(std::move(made));
        }
        if (!may_invoice())
            exchanged.clear();  // they wait for somebody who may
    }

    // Once all is agreed. One that a colleague has open waits for the next invoices, and is named.
    std::string close_exchanges() const
    {
        // It writes to the archive although it is const, and is called once in a run, after the
        // invoices are written or when there are none to write. A failure is collected and the
        // next note tried, so one open card doesn't keep the others from being closed.
        std::vector<std::string> still_waiting;
        for (const Document& note : exchanged) {
            RecordLock lock;
            Result closed = hold_note(note, as_stored, lock);
            if (closed.ok())
                closed = change_card<DBDF::Stored>(
                    note.number(), [](auto& head) { return head.set(DBDF::to_invoice, false), 0; });
            if (!closed.ok())
                still_waiting.push_back(named(note.head) + ": " + failure_in_words(closed));
        }
        return still_waiting.empty()
            ? ""
            : "Questi cambi alla pari restano «Da fatturare»:" + first_lines(still_waiting);
    }

    // Where the revenue of its goods belongs.
    static bool could_be_invoiced_in_its_year(DocumentHead note)
    {
        // With the year starting on 1 January, the last day is 31 December. It has to be later
        // than both the printed journal and the last settlement; if either has reached it, nothing
        // can be dated there any more.
        const auto status = company_status();
        const auto last_day = static_cast<DayNumber>(rules::settings().this_year.start - 1);
        return note[DBDF::previous_year] && !zrt_udp.previous_year && status[SYST::previous_year_open]
            && status[SYST::posts_to_accounts]
            && last_day > std::max(status[SYST::journal_printed_to], status[SYST::settled_to]);
    }

    // What a note takes off though another paper does, too, and nobody was asked. Two notes are told once.
    // And what it charges though the customer has brought it back, and no paper takes it off.
    class BroughtBack {
    public:
        explicit BroughtBack(const std::vector<DeferredInvoice>& invoices)
        {
            // Spans the days of all notes in the run. The papers of a customer are later read for
            // these days, so it has to be complete before the first question.
            for (const Document& note :
                invoices | std::views::transform(&DeferredInvoice::notes) | std::views::join)
                first = std::min(first, note.head[DBDF::date]), last = std::max(last, note.head[DBDF::date]);
        }

        std::string credited_twice(const Document& note)
        {
            ReturnPaper now = paper_of(note);
            now.is_stocked = false;  // that is past
            // Here told is the set of paper numbers, not the result of that name. If 310 and 325
            // take off the same article, asking about 310 adds 325 to the set, and 325 then
            // answers with nothing.
            if (told.contains(now.number) || !now.brings_back_some())
                return {};
            std::string goods;
            for (const auto& [article, other, place, is_credited] : papers_of(note).find(now)) {
                told.insert(other->number);
                add_to_list(goods, article + " è anche " + place);
            }
            return goods;
        }

        std::string charged(const Document& note)
        {
            // Read once, at the first question, from the earliest note's day. A customer who isn't
            // among them is answered without his papers being read.
            if (!customers)
                customers = customers_with_loads_back(first);
            std::string goods;
            if (!customers->contains(note.head[DBDF::party]))
                return goods;
            const ReturnPaper now = paper_of(note);
            // What comes back counts as positive on a return paper, so goods that are below zero
            // in both pieces and worth are ones that the note delivers and charges.
            for (const auto& [article, its] : now.goods)
                if (its.pieces.sign() < 0 && its.worth.sign() < 0)
                    if (const ReturnPaper* load = papers_of(note).load_without_credit(article, now.date))
                        add_to_list(goods, article + " è " + load->place);
            return goods;
        }

    private:
        static ReturnPaper paper_of(const Document& note)
        {
            ReturnPaper paper(note.head);
            for (const auto& row : note.rows)
                paper.add(row);
            return paper;
        }

        ReturnPapers& papers_of(const Document& note)
        {
            const std::string party = note.head[DBDF::party];
            // A customer's papers are read at his first note and kept for the others. The
            // reference holds while more customers are added, as a map doesn't move its entries.
            const auto [its, is_new] = papers.try_emplace(party);
            if (is_new)
                ignore(its->second.read(party, first, last), "the caller watches the answers");
            return its->second;
        }

        DayNumber first = std::numeric_limits<DayNumber>::max(), last = 0;
        std::optional<std::set<std::string>> customers;  // who have brought some back
        std::map<std::string, ReturnPapers> papers;      // of each customer
        std::set<std::int32_t> told;
    };

    // While prices can still be written, and notes confirmed: by the notes, for nobody can open the invoices.
    Result ask_about_doubts() const
    {
        const database::AnswerWatch answers;
        // Starts with the notes that are left out, so that they and the doubts appear in one
        // question instead of two.
        Named doubts = waiting;
        BroughtBack brought_back(invoices);
        for (const Document& note : exchanged)
            if (!awaits_prices(note))  // what was given for nothing needs no word
                doubts[text_id::FDze].push_back(named(note.head));
        for (const auto& [invoice, notes, has_other_dates] : invoices) {
            // Keeps the notes of this very invoice from counting as other documents when the place
            // of an advance is looked for.
            const auto is_another = [&](DocumentHead other) {
                return std::ranges::find(notes, other[DBDF::internal_number], &Document::number)
                    == notes.end();
            };
            if (const std::string left = advances_without_place(invoice, is_another); !left.empty())
                doubts[text_id::FDap].push_back(named(notes.back().head) + ": " + left);
            for (const Document& note : notes) {
                const std::string name = named(note.head);
                // A note of the month before is usual and passes. For an invoice of April, March
                // gives 1 and isn't mentioned; February gives 2 and is.
                if (month_of(wanted.date) - month_of(note.head[DBDF::date]) > 1)
                    doubts[text_id::FDve].push_back(name);
                if (could_be_invoiced_in_its_year(note.head))
                    doubts[text_id::FDan].push_back(name);
                if (has_row_without_price(note))
                    doubts[text_id::FDgr].push_back(name);
                // VAT and sums below zero are properties of the invoice, yet they are put down for
                // each of its notes, because those are what the person can open.
                if (asks_office_for_vat(invoice.head))
                    doubts[text_id::FDsp].push_back(name);
                if (asks_abroad_for_vat(invoice.head))
                    doubts[text_id::FDes].push_back(name);
                if (is_below_zero(invoice.head))
                    doubts[text_id::FDbz].push_back(name);
                if (const std::string twice = brought_back.credited_twice(note); !twice.empty())
                    doubts[text_id::FDrs].push_back(name + ": " + twice);
                if (const std::string charged = brought_back.charged(note); !charged.empty())
                    doubts[text_id::FDrc].push_back(name + ": " + charged);
            }
        }
        if (const Result missed = answers.result(); !missed.ok())
            return missed;
        // A code that is filled above, or in waiting, but absent from this list would be asked
        // about by nobody.
        const std::string words = told_about(doubts,
            {text_id::FDdr, text_id::FDca, text_id::FDpz, text_id::FDri, text_id::FDze, text_id::FDve,
                text_id::FDan, text_id::FDgr, text_id::FDsp, text_id::FDes, text_id::FDrs, text_id::FDrc,
                text_id::FDbz, text_id::FDap});
        return words.empty() ? Result()
                             : ask(words + "\n\n" + MGetString(text_id::FDgo), "&Continua", ask_before_print);
    }

    Result ask_to_write() const
    {
        // The texts differ by whether the invoices go to the accounts. Without the right to
        // invoice the run ends here: the papers have been printed, but no question is put and
        // nothing is written.
        const bool posts = company_status()[SYST::posts_to_accounts];
        const Code of_one = posts ? text_id::FDI1 : text_id::FDL1;
        const Code of_several = posts ? text_id::FDIF : text_id::FDLf;
        const std::string question = MGetString(invoices.size() == 1 ? of_one : of_several,
            {numbers_of(invoices.front().invoice, invoices.back().invoice)});
        return may_invoice()
            ? ask(joined_words({question, about_terms(), posts ? about_month_before() : "",
                                   about_gaps(invoices | std::views::transform(&DeferredInvoice::invoice))},
                      " "),
                "&Crea le fatture")
            : told;
    }

    std::string about_terms() const
    {
        // Needs two things: the invoice's last note is of an earlier month, and some payment is
        // due after the invoice date. Notes of April invoiced on 2 May and due on 31 May are
        // mentioned. The invoice is copied because DocumentTrade works on a document that it may
        // change.
        const auto is_paid_by_another_month = [this](const DeferredInvoice& made) {
            Document invoice = made.invoice;
            const auto is_later = [this](const auto& due) { return due.due > wanted.date; };
            return month_of(made.notes.back().head[DBDF::date]) < month_of(wanted.date)
                && std::ranges::any_of(due_dates_of(DocumentTrade(invoice).head), is_later);
        };
        return std::ranges::any_of(invoices, is_paid_by_another_month)
            ? MGetString(text_id::FDsd, {day_in_words(wanted.date)})
            : "";
    }

    std::string about_month_before() const
    {
        // One invoice with a VAT date of its own is enough for the sentence, and the first date
        // found is the one named.
        for (const auto& [invoice, notes, has_other_dates] : invoices)
            if (const DayNumber vat_date = vat_date_of_notes(invoice))
                return MGetString(text_id::FDiv, {day_in_words(vat_date)});
        return {};
    }

    Result write()
    {
        const Result issued = write_each(text_id::FDsc, invoices.size(),
            [this](std::size_t i) { return issue_deferred_invoice(invoices[i], numbers, as_stored); });
        // Invoices before the failure stay issued, and the first void number is that of the one
        // that failed. A lost answer leaves open whether that one was written, so it gets another
        // text. Exchanges aren't closed on this path, and their notes keep waiting for an invoice.
        if (!issued.ok()) {
            const std::string first_void = reference_of(invoices[written].invoice.head);
            ignore(ZRTAdd_Internal_Err(id("FATD"), issued, DBDF::code, first_void), "it is told anyway");
            const bool is_in_doubt = issued == database::code::answer_lost;
            say_outcome(joined_words(
                {is_in_doubt ? std::string() : MGetString(text_id::FDIN),
                    MGetString(is_in_doubt ? text_id::FDpf : text_id::FDpa, {to_string(written), first_void}),
                    failure_in_words(issued), "(" + to_string(issued.code) + ")"},
                " "));
            return told;
        }
        std::size_t notes = 0;
        std::vector<std::string> with_other_dates;
        for (const DeferredInvoice& deferred : invoices) {
            notes += deferred.notes.size();
            if (const DocumentHead head = deferred.invoice.head; deferred.has_other_dates)
                with_other_dates.push_back(reference_of(head) + ", " + head[DBDF::name]);
        }
        const std::string done = MGetString(text_id::FDok,
            {to_string(written), reference_of(invoices.back().invoice.head), to_string(notes)});
        const std::string other_dates
            = with_other_dates.empty() ? "" : MGetString(text_id::FDst, {first_lines(with_other_dates)});
        say_outcome(
            joined_words({done + about_deposits(invoices | std::views::transform(&DeferredInvoice::invoice)),
                             other_dates, close_exchanges(), about_other_branch()},
                "\n\n"));
        return 0;
    }

    std::vector<DeferredInvoice> invoices;
    NotesByNumber as_stored;          // notes that the invoices put right
    std::vector<Document> exchanged;  // notes that need none
    Named waiting;                    // notes, for the next invoices
    // By internal number. Filled by confirm_drafts before the scan that reads it.
    std::map<std::int32_t, std::string> why_unconfirmed;
    int of_other_branch = 0;

    std::optional<Record<DBDF::Stored>> of_later_month;  // the first note that waits for its own invoice
};

// ---- The documents of one type

class Printing : Batch {
public:
    explicit Printing(const Options& wanted)
        : Batch(wanted, wanted.type)
    {
        only_reads = wanted.reprint;
    }

    Result run()
    {
        // A reprint needs the type's record but no numbers, so it checks merely that the type was
        // found.
        Result result = wanted.reprint ? type.result : take_numbers();
        if (result.ok())
            result = select(DBDF::by_internal_number(wanted.internal_numbers.from),
                [this](auto head) { return is_wanted(head); });
        if (!result.ok())
            return result;
        // If drafts wait but none was selected, the run goes on, since number_drafts is what tells
        // about them.
        if (selected.empty() && waiting.empty())
            return say_nothing_found(), 0;
        if (wanted.reprint)
            return print(selected, selected.size());
        result = number_drafts();
        if (!result.ok() || numbered.empty())
            return result;
        result = check_numbers(numbered);
        if (result.ok())
            result = print(numbered, numbered.size());
        if (result.ok())
            result = ask_to_write();
        return result.ok() ? write() : result;
    }

private:
    // A draft of the other year would take its number from the wrong counter. What last year has left is
    // named, or nobody would think of it.
    bool is_wanted(DocumentHead head)
    {
        // A reprint takes confirmed documents, a first print takes drafts; one comparison serves
        // both.
        if (head[DBDF::type] != wanted.type || head[DBDF::confirmed] != wanted.reprint)
            return false;
        if (wanted.reprint || head[DBDF::previous_year] == zrt_udp.previous_year)
            return true;
        // Reached with the years differing, so this is a draft of last year seen from the new one.
        // In the opposite case, a new draft seen from the old year, nothing is said.
        if (head[DBDF::previous_year] && is_in_ranges(head))
            waiting[text_id::SDep].push_back(named(head));
        return false;
    }

    // Numbers follow the dates: a draft older than the last number's day would need an earlier one. One below
    // zero is asked about on its card. 0 where it needn't stay a draft.
    static Code why_it_waits(Result checked, DocumentHead head)
    {
        if (checked == refusal::later_documents_exist)
            return text_id::SDwa;
        if (checked == refusal::date_in_future)
            return text_id::SDfu;
        if (checked == refusal::row_without_lots)
            return text_id::SDlo;
        if (checked == refusal::credit_limit_exceeded || checked == refusal::no_credit_limit)
            return text_id::SDfi;
        // Zero has two meanings: the draft may be numbered, or it failed for a reason that waiting
        // doesn't cure. The caller has to look at the result again to tell them apart.
        return checked.ok() && is_below_zero(head) ? text_id::SDbz : 0;
    }

    Result number_drafts()
    {
        // The scan went by internal number and the sort is stable, so drafts of one day keep that
        // order.
        std::ranges::stable_sort(selected, {}, [](const Document& draft) { return draft.head[DBDF::date]; });
        Named doubts;
        const auto about_waiting = [&] {
            return told_about(waiting,
                {text_id::SDep, text_id::SDwa, text_id::SDfu, text_id::SDlo, text_id::SDfi, text_id::SDbz});
        };
        std::map<std::string, rules::LireEuro> issued;  // to each customer, by those before
        // Refilled below with just those that get a number, so that selected[i] is the stored form
        // of numbered[i]. The writing relies on this.
        for (Document& stored : std::exchange(selected, {})) {
            Document draft = stored;
            const DocumentHead head = draft.head;
            rules::LireEuro& owed = issued[head[DBDF::party]];
            Result checked = numbers.check_date(head[DBDF::date]);
            // The draft is checked against what this run already adds to the customer's debt. With
            // a limit of 1000, nothing owed and two drafts of 600, the first passes and the second
            // waits, since together they make 1200.
            if (checked.ok())
                checked = check_draft(draft, owed);
            if (const Code why = why_it_waits(checked, head)) {
                waiting[why].push_back(named(head));
                continue;
            }
            // Any other refusal stops the whole run before the print, and the drafts found waiting
            // so far are told with it.
            if (!checked.ok())
                return tell(
                    MGetString(text_id::SDno,
                        {day_in_words(head[DBDF::date]), head[DBDF::name], to_string(draft.number())}),
                    checked, about_waiting());
            // Counts those already numbered: with 20 next and two before it, this one gets 22. A
            // draft that waits uses no number, so it leaves no gap.
            number_draft(draft, numbers.next_number() + static_cast<std::int32_t>(std::ssize(numbered)));
            // Reckoned on a copy marked as confirmed; the document to be printed keeps its own
            // state until it is issued.
            owed = sum(owed, exposure_of(Record<DBDF::Stored>(head.bytes()).set(DBDF::confirmed)));
            if (rules::makes_bills(kind_of(head)) && asks_office_for_vat(head))
                doubts[text_id::SDsp].push_back(named(stored.head));
            if (DocumentTrade taxed(draft); !vat_codes_of_today(taxed).empty())
                doubts[text_id::SDva].push_back(named(stored.head));
            if (rules::makes_bills(kind_of(head)))
                if (const std::string left = advances_without_place(draft); !left.empty())
                    doubts[text_id::SDap].push_back(named(stored.head) + ": " + left);
            selected.push_back(std::move(stored));
            numbered.push_back(std::move(draft));
        }
        if (numbered.empty())
            numbers.release();
        const std::string words = about_waiting();
        if (!doubts.empty())
            return ask(joined_words({words, told_about(doubts, {text_id::SDsp, text_id::SDva, text_id::SDap}),
                                        MGetString(text_id::FDgo)},
                           "\n\n"),
                "&Continua", ask_before_print);
        return words.empty() ? Result() : tell_before_print(words);
    }

    Result ask_to_write() const
    {
        // The right that is needed depends on the kind: one for delivery notes, another for the
        // rest. Without it the run ends after the print.
        const DocumentKind kind = kind_of(type);
        const Code of_invoices = company_status()[SYST::posts_to_accounts] ? text_id::SDcp : text_id::SDcl;
        return permitted_from_id(kind == DocumentKind::delivery_note ? id("CODD") : id("COFA"), right::any)
            ? ask(joined_words({MGetString(is_posted_to_the_ledger(kind) ? of_invoices : text_id::SDco,
                                    {numbers_of(numbered.front(), numbered.back())}),
                                   about_gaps(numbered)},
                      " "),
                "&Conferma")
            : told;
    }

    Result write()
    {
        // The draft was not held while it was printed and agreed to. It is compared with its
        // stored form first: had somebody changed it meanwhile, the archive would differ from the
        // paper, so the writing stops there.
        const Result issued = write_each(text_id::SDsc, numbered.size(), [this](std::size_t i) {
            RecordLock lock;
            const Result held = hold_unchanged(selected[i], lock);
            return held.ok() ? issue_document(numbered[i], numbers) : held;
        });
        // The index is in range, as a failure leaves written below the number of documents.
        // Advances are named here, too, because the invoices before the failed one are confirmed.
        if (!issued.ok())
            return tell(MGetString(issued == database::code::answer_lost ? text_id::SDpf : text_id::SDpa,
                            {to_string(written), reference_of(numbered[written].head)}),
                issued, name_advances());
        const std::string done
            = MGetString(text_id::SDok, {to_string(numbered.size()), reference_of(numbered.back().head)});
        say_outcome(joined_words({done + about_deposits(numbered), name_advances()}, "\n\n"));
        return 0;
    }

    // Of what is confirmed. The card asks which order an advance is for.
    std::string name_advances() const
    {
        // Asking also writes: an only open order gets its advance. So this may run once and over
        // written invoices alone; write calls it on either of its two ways out. An empty text
        // means that somebody has to choose the order.
        Named advances;
        for (const Document& invoice : std::span(numbered).first(written))
            if (const auto order = name_advance_unasked(invoice); order && order->empty())
                advances[text_id::SDaw].push_back(named(invoice.head));
            else if (order)
                advances[text_id::SDao].push_back(named(invoice.head) + ": ordine " + *order);
        return told_about(advances, {text_id::SDao, text_id::SDaw});
    }

    std::vector<Document> numbered;  // the selected ones, as they are printed and written
    Named waiting;                   // drafts that stay
};

}

// ---- The panel

std::int32_t BatchPrintPanel::may_open()
{
    return chkfattfix();
}

static DocumentKind kind_of_type(const std::string& code)
{
    return kind_of(find_record(TBTD::by_code(code)));
}

void BatchPrintPanel::start()
{
    const std::string proposed = company_status()[SYST::proposed_document_type];
    // The proposed type serves for invoicing only if it makes bills. Otherwise the usual invoice
    // type is taken, while the field for printing keeps the proposed one.
    options.invoice_type = makes_bills(kind_of_type(proposed))
        ? proposed
        : std::string(get_indirect_tdcd(DocumentKind::invoice));
    options.type = proposed.empty() ? std::string(get_indirect_tdcd(DocumentKind::delivery_note)) : proposed;
    upd_stdf_fields();
}

void BatchPrintPanel::upd_stdf_fields()
{
    // Both values depend on the invoice type, so this has to follow whenever that changes. It
    // replaces a date that somebody has typed.
    options.last_number = last_issued(options.invoice_type).number;
    options.date = proposed_date_of_invoices(DocumentType(find_record(TBTD::by_code(options.invoice_type))));
}

void BatchPrintPanel::rules()
{
    const bool invoices = options.work == STDF::Work::invoicing;
    if (changed(options.invoice_type))
        upd_stdf_fields();
    show(options.invoice_type, invoices);
    show(options.only_grouped, invoices);
    show(options.type, !invoices);
    show(options.reprint, !invoices);
    // Only Invoicing reads these four, so they are closed to input when documents of one type are
    // printed.
    enable({options.date, options.orders, options.note_type, options.agent}, invoices);
}

void invoice_notes(const std::string& customer, const std::set<std::int32_t>& notes)
{
    auto panel = std::make_unique<BatchPrintPanel>();
    panel->options.customers = {customer, customer};
    // The set must not be empty, as its first and last numbers are taken. Notes 12, 15 and 19 give
    // the range 12 to 19, and the condition "12|15|19" then leaves out the ones between.
    panel->options.internal_numbers = {*notes.begin(), *notes.rbegin()};
    std::string these;
    for (const std::int32_t note : notes)
        add_to_list(these, to_string(note), "|");
    if (notes.size() > 1)  // he may have others between them
        ignore(panel->options.conditions.set(DBDF::code, DBDF::internal_number, these), "they are numbers");
    open_panel_afresh(std::move(panel));
}

Refusal BatchPrintPanel::check()
{
    if (options.work == STDF::Work::invoicing && !makes_bills(kind_of_type(options.invoice_type)))
        return {refusal::not_an_invoice_type, options.invoice_type};
    return {};
}

Result BatchPrintPanel::run(const Options& wanted)
{
    const bool invoices = wanted.work == STDF::Work::invoicing;
    // Both read the options through a reference, and are gone before the fields below are renewed.
    const Result result = invoices ? Invoicing(wanted).run() : Printing(wanted).run();
    const LastIssued last = last_issued(options.invoice_type);
    options.last_number = last.number;
    // After a print the date changes only if it now lies before the last invoice, where it would
    // be refused; a later one that was typed is kept.
    if (!invoices && options.date < last.date)
        upd_stdf_fields();
    return result;
}

}
