// Notes that have been held against their orders are stored, and the person is told.
#include "common/deliveries.h"
#include "common/order-jobs.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/files/path.h"
#include "norvo/cards/open_card.h"
#include "norvo/partners/deliveries/delivery_note.h"
#include "norvo/prints/job.h"
#include "norvo/sales/shipped_orders.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/trade/lots_by_expiry.h"

#include <algorithm>

namespace norvo {

namespace {

// Pairs an outcome with the step it came from, so that store_note can write both into one journal
// line. `by` owns no text: what it points at must outlive it, as the string literals here do.
// After a success it may still name the last step, so look at `result` first.
struct Stored {
    Result result;
    std::string_view by;  // what has failed
};

}

// The lots hang on the movement's head, so a movement that couldn't be written ends the work
// before its lots are tried.
static Stored store_load(MatchedNote::Load& load)
{
    if (const Result written = genera_dbmv_from_rowlist(load.movement); !written.ok())
        return {written, "genera_dbmv_from_rowlist"};
    return {manage_mv2lotti(load.movement.head, load.lots), "manage_mv2lotti"};
}

// Where a partner names no lots, those have left that expire first.
static Result store_lots_that_left(RecordView<DBMV::Stored> movement, MatchedNote& matched)
{
    // Lots that the note has named win, and assign_lots is then not asked at all.
    if (!matched.leaving.empty())
        return manage_mv2lotti(movement, matched.leaving);
    AssignedLots lots;
    // Pieces still waiting for a lot become a finding for the journal and not a failure: the
    // result of assign_lots alone decides whether the note is stored.
    const Result assigned = assign_lots(movement, lots);
    if (lots.waiting > 0)
        matched.findings.push_back(MGetString(text_id::EVlo, {std::to_string(lots.waiting)}));
    return assigned;
}

// A note of goods that have left is final at once: the invoices of the month take it.
static Stored store_document(MatchedNote& matched)
{
    // The caller must have made sure that there is a document, as store() does.
    Document& document = *matched.document;
    Result written = total_document(document);
    update_dfsf(document.head, Record<DBDF::Stored>());
    // Set before add_card, so that the card goes in already confirmed.
    document.head.set(DBDF::confirmed);
    if (written.ok())
        written = add_card(document);
    // Totalling and adding are told under one name, whichever of them has failed.
    if (!written.ok())
        return {written, "genera_dbdf_from_rowlist"};
    const auto movement = find_record(DBMV::by_document(document.number()));
    return {movement ? store_lots_that_left(movement, matched) : movement.result,
        "do_create_lo_ml_from_matricolekpz"};
}

// Loads go in before the document, and the first failure stops whatever would follow and keeps its
// step's name. A note with neither loads nor a document comes out as a success.
static Stored store(MatchedNote& matched)
{
    Stored stored {0, {}};
    for (MatchedNote::Load& load : matched.loads)
        if (stored.result.ok())
            stored = store_load(load);
    if (stored.result.ok() && matched.document)
        stored = store_document(matched);
    return stored;
}

namespace {

struct Naming {
    std::vector<std::string> said;
    int failed = 0;
};

}

// Nothing is said where the order has it already.
static void name_shipment(const NamedShipment& shipment, Naming& naming)
{
    // Used twice: on a copy, to see whether anything would change, and then by change_card on the
    // order itself.
    const auto name = [&](Record<DBOR::Stored>& order) {
        name_shipment(order, shipment.number, shipment.year, shipment.name);
        return Result();
    };
    const auto stored = find_record(DBOR::by_internal_number(shipment.order));
    Record<DBOR::Stored> named = stored;
    ignore(name(named), "it only fills the copy");
    if (!stored || std::ranges::equal(named.bytes(), stored.bytes()))
        return;
    // Taken after the trial on the copy, so that an order that has its name already is not locked
    // for nothing. It lives to the end of the function and so covers the change below.
    RecordLock lock;
    std::int32_t holder = 0;
    if (const Result locked = lock.take(DBOR::code, shipment.order, &holder); !locked.ok()) {
        ++naming.failed;
        naming.said.push_back(
            formatted("%s - errore %d in ZRTLockEx sessionid_owner %d", shipment.said, locked.code, holder));
        return;
    }
    // The naming is done again here; `named` isn't written, because it was filled from a copy read
    // before the lock was taken.
    const Result changed = change_card<DBOR::Stored>(shipment.order, name);
    naming.failed += changed.ok() ? 0 : 1;
    naming.said.push_back(changed.ok()
            ? formatted("ASSEGNATO NUMERO SPED. %10.10s orni = %d [ %s ]", shipment.name, shipment.order,
                shipment.said)
            : formatted("%s - errore %d in ZRTPutRecordFromRecID", shipment.said, changed.code));
}

// One order that can't be named doesn't hold up the others: failures are added up and each leaves
// its line.
static Naming name_shipments(const DeliveryNote& note)
{
    Naming naming;
    for (const NamedShipment& shipment : note.shipments)
        name_shipment(shipment, naming);
    return naming;
}

// The order was held when its note came in, so it names an earlier shipment or none. An old file that is read
// again changes nothing: a later note has named its own.
static Naming name_missed_shipments(const DeliveryNote& note)
{
    Naming naming;
    // With a note of 10 May, an order that has a movement whose note is of 12 May keeps its name.
    // Another note of 10 May isn't later, so it doesn't prevent the naming.
    for (const NamedShipment& shipment : note.shipments)
        if (!has_movement(
                shipment.order, [&](auto movement) { return movement[DBMV::note_date] > note.date; }))
            name_shipment(shipment, naming);
    return naming;
}

// Takes the number, then the reference, then the order of the first line. With number 0, no
// reference and order 512 in front it gives "dell'ordine 512". A note without number and reference
// must therefore have at least one line.
static std::string name_of(const DeliveryNote& note)
{
    const std::string number = note.number ? std::to_string(note.number) : note.reference;
    if (number.empty())
        return "dell'ordine " + std::to_string(note.lines.front().order_number);
    return number + (note.date ? " del " + date_text(note.date, date_form::separators) : "");
}

// False when its lines aren't to be followed by others'.
static bool store_note(
    const DeliveryNote& note, const DeliveryCustoms& customs, PartnerJournal& journal, DeliveriesTaken& taken)
{
    // Must stand before match(), which gives back what it has found but no result: a question to
    // the database that failed meanwhile shows up here.
    const database::AnswerWatch answers;
    MatchedNote matched;
    Stored stored {0, {}};
    Naming named;
    bool is_in = false;
    {
        // The block bounds the transaction, which is over, committed or not, before the journal is
        // written.
        Transaction transaction;
        matched = match(note, customs);
        if (const Result missed = answers.result(); !missed.ok())
            stored = {missed, "match"};
        else if (matched.errors == 0 && !matched.is_known)
            stored = store(matched);
        // A note with errors or one already known also arrives with a good result, since nothing
        // was tried, so all three conditions are needed before the commit.
        if (stored.result.ok() && matched.errors == 0 && !matched.is_known) {
            // Named before the commit, so that orders and stock change together. An order that
            // can't be named doesn't prevent the commit; it is counted in `unnamed`.
            named = name_shipments(note);
            stored = {transaction.commit(), "commit"};
            is_in = stored.result.ok();
        }
    }
    const bool was_known = matched.is_known && stored.result.ok();
    // Without a commit the naming is done outside the transaction, for refused notes as well.
    // Assigning `named` anew replaces the earlier lines and failures, so none is told or counted
    // twice.
    if (!is_in)
        named = was_known ? name_missed_shipments(note) : name_shipments(note);
    taken.unnamed += named.failed;
    for (std::string& finding : matched.findings)
        journal.add(std::move(finding));
    for (std::string& shipment : named.said)
        journal.add(std::move(shipment));
    if (was_known) {
        ++taken.known;
        journal.add(MGetString(text_id::DLKN, {name_of(note)}));
        if (note.reference.empty())  // only its pieces tell it from the next one
            journal.add(MGetString(text_id::DLAG));
        return true;
    }
    if (stored.result.ok()) {
        // A good result with errors in the match means that the note was refused and nothing of it
        // stored.
        ++(matched.errors == 0 ? taken.stored : taken.refused);
        journal.add(customs.closing(note, matched));
    } else {
        ++taken.refused;
        journal.add(formatted("!!!!!!!!!! errore %d in %s", stored.result.code, stored.by));
        journal.add(MGetString(text_id::DLNS, {name_of(note), failure_in_words(stored.result)}));
    }
    return !matched.lacks_row || !customs.ends_at_missing_row();
}

// Where the job can't be had, all counts stay 0, which take_deliveries takes as nothing to show.
DeliveriesTaken store_notes(
    std::span<const DeliveryNote> notes, const DeliveryCustoms& customs, Code work, PartnerJournal& journal)
{
    DeliveriesTaken taken;
    Job job(work, MGetString(text_id::DLJO), static_cast<std::int32_t>(notes.size()));
    if (!job)
        return taken;
    bool goes_on = true;
    for (const DeliveryNote& note : notes) {
        if (goes_on) {
            // The note is counted before the job is asked to step on. If the second of five notes
            // ends the run, the other three are counted as refused and named in the journal.
            goes_on = store_note(note, customs, journal, taken) && job.step(name_of(note));
        } else {
            ++taken.refused;
            journal.add(MGetString(text_id::DLUN, {name_of(note)}));
        }
    }
    return taken;
}

static void show(PartnerJournal& journal, const DeliveriesTaken& taken, std::span<const std::string> paths)
{
    for (const std::string& path : paths) {
        // The files are moved only when all_in() holds. Otherwise, or when the move fails, the
        // journal tells where the file still lies.
        const bool is_away = taken.all_in() && xx_put_file_in_old(path).ok();
        journal.add(MGetString(
            is_away ? text_id::DLOL : text_id::EDFI, {FAGetFileName(path), FAResolveFileSpec(path)}));
    }
    journal.show(
        MGetString(text_id::DLSU,
            {std::to_string(taken.stored), std::to_string(taken.known), std::to_string(taken.refused)}),
        {});
}

Result take_deliveries(const DeliveryFile& file, const DeliveryCustoms& customs, Code work,
    std::string_view title, std::span<const std::string> paths)
{
    std::string broken;
    // The file is checked as a whole before any of its notes is stored.
    const Result sound = file.check(broken);
    if (!tell_failure(sound, MGetString(text_id::DLNO) + (broken.empty() ? "" : "\n" + broken)).ok())
        return sound;
    PartnerJournal journal {std::string(title)};
    const DeliveriesTaken taken = store_notes(file.notes, customs, work, journal);
    if (taken.stored + taken.known + taken.refused > 0)
        show(journal, taken, paths);
    // Refused notes don't make this fail: they are told in the journal, and the result speaks of
    // the file alone.
    return 0;
}

}
