/*
 * Reads bills for prints and bank files, and sets marks on the stored bills afterwards.
 * offer_to_mark() asks the person and passes the printed copies to mark_all(), which takes them
 * through mark_one() in a single transaction. There each stored bill is compared with its printed
 * copy, and one that differs keeps the whole lot from being committed. For a file that went to a
 * bank, the stored bills are then read again and the person is asked once more.
 */
#include "norvo/exchange/bill.h"

#include "common/bills.h"
#include "common/meanwhile.h"
#include "database/card_header.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/session.h"
#include "rules/money.h"

namespace norvo {

Record<DBCF::Stored> addressed_by_banks(Record<DBCF::Stored> customer)
{
    using namespace DBCF;
    // CF2a alone decides. Once it is filled, all six fields are replaced, even by blank ones, so
    // that two addresses never mix.
    if (!customer.blank(CF2a)) {
        customer.set(CFDE, customer[CF2a]).set(CFDX, customer[CF2b]).set(CFin, customer[CF2c]);
        customer.set(CFlo, customer[CF2d]).set(CFcp, customer[CF2p]).set(CFpr, customer[CF2r]);
    }
    return customer;
}

std::string bank_of(BillView bill)
{
    return bill.blank(DBEF::bank) ? find_record(DBCF::by_code(bill[DBEF::party]))[DBCF::CFCB]
                                  : bill[DBEF::bank];
}

std::string document_of(BillView bill, std::size_t place)
{
    using namespace DBEF::Document;
    const auto document = bill[DBEF::document[place]];
    // A date without a reference gives an empty text, so documents_of() skips it like a free
    // place.
    if (document.blank(reference) || document.blank(date))
        return document[reference];
    return document[reference] + "-" + date_text(document[date], date_form::separators);
}

std::string documents_of(BillView bill)
{
    std::string all;
    for (std::size_t place = 0; place < DBEF::document.size(); ++place)
        if (const std::string document = document_of(bill, place); !document.empty())
            all += document + " ";
    return std::string(trim_end(all));
}

std::string_view letters_of_kind(BillView bill, std::string_view of_direct_debit)
{
    // The kind is the index, from 0 for no letters to 4 for a direct debit. The result may be the
    // caller's own view, whose text must outlive it.
    const std::array<std::string_view, 5> letters {"", "RB", "TR", "PG", of_direct_debit};
    const auto kind = static_cast<std::size_t>(bill[DBEF::kind]);
    return kind < letters.size() ? letters[kind] : "";
}

bool is_of_kinds(BillView bill, const std::array<bool, 4>& kinds)
{
    // Kind 1 is place 0. Kind 0 gives -1, which wraps to a huge number and so counts as unknown,
    // just as kind 5 does with place 4; both pass.
    const auto place = static_cast<std::size_t>(bill[DBEF::kind] - 1);
    return place >= kinds.size() || kinds[place];
}

std::string here_and_now(std::size_t room)
{
    const std::string town = company_record()[TBUT::UTlo];
    const std::string day = date_text(today(), date_form::separators);
    const std::string both = town + ", " + day;
    // "Reggio Emilia, 31/03/26" has 23 letters: a room of 23 takes it whole, a room of 22 only the
    // day.
    return town.empty() || count_letters(both) > room ? day : both;
}

Ceiling::Ceiling(const rules::Dec& limit)
    : limit(limit)
{
}

// Adds the amount only if it fits. With a limit of 100, 60 is taken, 50 is refused as it would
// make 110, and 40 is still taken, since reaching the limit exactly is allowed.
bool Ceiling::takes(const rules::LireEuro& amount)
{
    const rules::Dec with_it = taken + rules::in_account_currency(amount);
    if (limit.sign() != 0 && with_it.compare(limit) > 0)
        return false;
    taken = with_it;
    return true;
}

static Result delete_as_printed(const Record<DBEF::Stored>& printed)
{
    const auto bill = find_record(DBEF::by_number(printed[DBEF::number]));
    // A bill that is already gone counts as deleted; a failed read returns its own error.
    if (!bill)
        return bill.missing() ? Result() : bill.result;
    return bill == printed ? ZRTDeleteArc(DBEF::code, bill.id) : Result(refusal::printed_data_changed);
}

// Copies day, time and user of the last change, so that a comparison doesn't fail merely because
// somebody saved the card.
static void take_stamp(RecordRef<database::CardHeader> card, RecordView<database::CardHeader> of)
{
    const auto& [day, time, user] = database::card_header::modified;
    card.set(day, of[day]).set(time, of[time]).set(user, of[user]);
}

// As a card, so that the customer's exposure follows. A colleague may have set the same mark.
static Result mark_one(
    const Record<DBEF::Stored>& printed, BillMark mark, const std::string& sent_to, bool& was_marked)
{
    if (mark == BillMark::deleted)
        return delete_as_printed(printed);
    const Bit<DBEF::Stored>& bit = mark == BillMark::in_list ? DBEF::in_list
        : mark == BillMark::paid                             ? DBEF::paid
                                                             : DBEF::definitive;
    // A bill without a customer's bank went out with the one from his card, so that bank is now
    // written on the bill. Without sent_to this stays empty and the field stays blank.
    const std::string collecting
        = sent_to.empty() || !printed.blank(DBEF::bank) ? std::string() : bank_of(printed);
    const auto set_mark = [&](auto& bill) {
        if (bill.blank(DBEF::bank))
            bill.set(DBEF::bank, collecting);
        if (!sent_to.empty())
            bill.set(DBEF::our_bank, sent_to);
        return bill.set(bit);
    };
    // The printed copy gets the same changes as the stored bill, so the two differ only by what
    // somebody else did. A colleague who set just this mark is no obstacle; one who changed the
    // amount is.
    Record<DBEF::Stored> expected = printed;
    set_mark(expected);
    return change_card<DBEF::Stored>(printed[DBEF::number], [&](auto& bill) {
        // Read before set_mark() sets the bit, or each bill would seem marked by others.
        was_marked = bill[bit];
        take_stamp(RecordRef<database::CardHeader>(expected.bytes()),
            RecordView<database::CardHeader>(bill.bytes()));
        return set_mark(bill) == expected ? 0 : refusal::printed_data_changed;
    });
}

namespace {

struct Marking {
    // Numbers of bills that failed for another reason than a change.
    std::string left_out;
    std::string done_by_others;        // since the bills were chosen
    std::vector<std::string> changed;  // by others since then, so that none was marked
};

}

static Result mark_all(
    std::span<const Record<DBEF::Stored>> bills, BillMark mark, const std::string& sent_to, Marking& outcome)
{
    constexpr std::int32_t while_writing = -20010;
    constexpr std::int32_t while_deleting = -20026;
    Transaction transaction;
    Result first_failure;
    for (const auto& bill : bills) {
        const std::int32_t number = bill[DBEF::number];
        bool was_marked = false;
        const Result marked = mark_one(bill, mark, sent_to, was_marked);
        // The loop goes on although nothing will be committed, so that the person sees each
        // changed bill at once.
        if (marked == refusal::printed_data_changed) {
            const auto customer = find_record(DBCF::by_code(bill[DBEF::party]));
            outcome.changed.push_back(std::to_string(number) + " " + customer[DBCF::CFDE]);
            continue;
        }
        if (was_marked && !force_bollati_anyway)
            add_to_list(outcome.done_by_others, std::to_string(number));
        if (marked.ok())
            continue;
        const auto place = static_cast<Code>(mark == BillMark::deleted ? while_deleting : while_writing);
        // A bill that is gone isn't recorded as an internal error, but still counts as a failure
        // and as left out.
        if (marked != database::code::key_not_found)
            ignore(
                ZRTAdd_Internal_Err(DBEF::code, marked, place, std::to_string(number)), "the person is told");
        first_failure = first_failure.ok() ? marked : first_failure;
        add_to_list(outcome.left_out, std::to_string(number));
    }
    // Leaves without a commit, so no mark is kept and there is nothing to say about bills that
    // others had marked.
    if (!outcome.changed.empty()) {
        outcome.done_by_others.clear();
        return refusal::printed_data_changed;
    }
    const Result committed = transaction.commit();
    // A failure of single bills is returned although the marks of the others are stored by now.
    return committed.ok() ? first_failure : committed;
}

Result flageff(std::span<const Record<DBEF::Stored>> bills, BillMark mark)
{
    Marking outcome;
    return mark_all(bills, mark, {}, outcome);
}

bool agreed_after_reading(const std::string& question, std::string_view verb, std::string_view leaving)
{
    // A "no" is an answer too: the plain question comes only where none was given, so nobody is
    // asked twice.
    const auto answer = ask_under_print(question, verb, {}, leaving);
    return answer ? *answer : agreed(question, verb, leaving);
}

void offer_to_mark(std::span<const Record<DBEF::Stored>> bills, BillMark mark, const std::string& question,
    const std::string& sent_to)
{
    if (bills.empty())
        return;
    const std::string_view verb = mark == BillMark::deleted ? "Eli&mina" : "&Segna", leaving = "&Lascia così";
    if (!(sent_to.empty() ? agreed_after_reading(question, verb, leaving)
                          : confirmed(question, verb, {}, leaving)))
        return;
    PrintedBills known(bills.begin(), bills.end());
    Marking outcome;
    Result marked = mark_all(known, mark, sent_to, outcome);
    // Each round takes the bills as they are stored now, asks, and marks again; a change made
    // during the question starts another round. A bill that is no longer found keeps its old copy.
    while (marked == refusal::printed_data_changed && !sent_to.empty()) {
        for (auto& bill : known)  // a colleague goes on working while the question stands
            if (const auto by_now = find_record(DBEF::by_number(bill[DBEF::number])))
                bill = by_now;
        if (!agreed(MGetString(text_id::EFRF, {first_lines(outcome.changed)}), verb, "&Rifaccio il file"))
            return;
        outcome = {};
        marked = mark_all(known, mark, sent_to, outcome);
    }
    const std::string& left_out = outcome.left_out;
    const std::string what = !outcome.changed.empty()
        ? MGetString(text_id::EFRI, {first_lines(outcome.changed)})
        : left_out.empty() ? MGetString(text_id::EFNM)
                           : MGetString(text_id::EFNN, {left_out});
    ignore(tell_failure(marked, what), "it has been told");
    if (!outcome.done_by_others.empty())
        GenericAlert(MGetString(text_id::EFGS, {outcome.done_by_others}), 1, id("fmbt"));
}

}
