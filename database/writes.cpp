// What goes with every write of a record, whoever asks for it.
#include "database/calls.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "database/keys.h"
#include "database/postings/postings.h"
#include "database/postings/price_lists.h"
#include "database/references.h"
#include "database/users.h"
#include "records/DBLP.h"
#include "records/LGLG.h"
#include "records/SYST.h"

#include <algorithm>

namespace database {

// The caller names the three fields to fill, so that one routine serves both the stamp of creation
// and that of the last change.
static void stamp(RecordRef<CardHeader> card, const card_header::Stamp& stamp, const Call& call)
{
    // One reading of the clock serves both fields. Two readings could fall on either side of
    // midnight and give the old day with the new time.
    const Moment moment = now();
    card.set(stamp.day, moment.day).set(stamp.time, moment.time).set(stamp.user, call.session.user);
}

// Overwrites whatever the new record holds in these three fields, so that no rewrite can alter who
// made the card and when.
static void keep_creation(RecordRef<CardHeader> card, RecordView<CardHeader> old)
{
    const auto& [day, time, user] = card_header::created;
    card.set(day, old[day]).set(time, old[time]).set(user, old[user]);
}

void add_to_journal(CompanyFile& file, const Session& session, std::int32_t action,
    std::span<const std::int32_t, 4> about, ConstBytes text)
{
    // The session decides whether there is a journal at all. Without one, not even a number is
    // taken.
    if (!session.journal)
        return;
    const OwnedArchive journal = shared_by_all(LGLG::code);
    std::vector<std::byte> bytes(LGLG::record_length);
    RecordRef<LGLG::Stored> line(bytes);
    const Moment moment = now();
    // The entry's number goes into its own field, while the add below gets 0 as the record's id.
    line.set(LGLG::sequence, file.next_id(journal))
        .set(LGLG::day, moment.day)
        .set(LGLG::moment, moment.time)
        .set(LGLG::user, session.user)
        .set(LGLG::workstation, static_cast<std::int16_t>(session.id))
        .set(LGLG::action, action)
        .set(LGLG::details, text);
    for (std::size_t i = 0; i < about.size(); ++i)
        line.set(LGLG::parameters[i], about[i]);
    file.add(journal, 0, std::move(bytes));
}

// Rows go with their card's entry.
static void journal_record(Call& call, std::int32_t action, std::int32_t record_id, ConstBytes record)
{
    if (is_detail(*call.owned.archive))
        return;
    // The first two parameters tell which archive and which record; the last two stay 0.
    const std::int32_t about[] = {static_cast<std::int32_t>(call.owned.archive->code), record_id, 0, 0};
    add_to_journal(call.file, call.session, action, about, record);
}

// Stock that one session rebuilds stays as it is for all others.
static void check_stock_is_free(const Call& call)
{
    if (call.owned.archive->code != id("DBMV"))
        return;
    // The session that has the flags set goes on writing. With flags on session 3 alone, a
    // movement from session 3 passes and one from session 5 is refused. The three writing
    // functions ask this before anything else, so a refusal leaves nothing half done.
    for (const auto& [number, session] : call.engine.sessions)
        if (number != call.session.id && session.common_flags != 0)
            Kt2ExcLeave(code::write_refused, 0);
}

// For another installation, where the company sends each change. What the program does by itself came from
// there, and postings are made there too.
static bool changes_leave(const Call& call)
{
    if (call.by_posting || call.session.is_programs_own)
        return false;
    // The switch stands in the settings of the session's own company. Without that record nothing
    // leaves.
    const auto status = call.file.record(shared_by_all(SYST::code), call.session.company);
    return status && RecordView<SYST::Stored>(*status)[SYST::exports_new_cards];
}

// What waits is the word for the action with the bytes of the deleted record right behind it, with
// nothing to part them. For the other actions `deleted` stays empty.
static void let_leave(Call& call, std::string_view action, std::int32_t record_id, ConstBytes deleted = {})
{
    std::vector<std::byte> waiting(action.size() + deleted.size());
    std::ranges::copy(std::as_bytes(std::span(action)), waiting.begin());
    std::ranges::copy(deleted, waiting.begin() + static_cast<std::ptrdiff_t>(action.size()));
    call.file.let_leave(call.owned, record_id, waiting);
}

// What means something there too. A change is later than all that is known of its field: the other side's
// clock may be ahead.
static FieldChanges changes_between(
    const Archive& archive, ConstBytes old, ConstBytes now, const FieldChanges& known)
{
    // Fields up to the end of this header are passed over. The stamps stand there, and they differ
    // after every rewrite.
    constexpr std::size_t header = card_header::rows.offset + card_header::rows.length;
    // The moment is read from the new record, so the record must have got its stamp of
    // modification before this runs.
    const std::uint64_t moment = moment_in(now, card_header::modified);
    FieldChanges changes;
    for (const Field& field : archive.fields)
        if (field.offset >= header && !field.is_same(old, now)
            && std::ranges::count(archive.local, field.offset, &Field::offset) == 0)
            changes.moments[field.offset] = std::max(moment, known.after(field.offset));
    return changes;
}

// Without a changed field nothing is sent and the mark stays as it was. Otherwise the new moments
// are merged into `known` and written back, so that the next change of the same field comes out
// later than this one.
static void let_leave(Call& call, std::int32_t record_id, const FieldChanges& changes, FieldChanges known)
{
    if (changes.moments.empty())
        return;
    let_leave(call, std::string(card_change::changed) + changes.text(), record_id);
    known.add(changes);
    call.file.note_arrived(call.owned, record_id, known.text());
}

// That of an article in a list is no card: the other installation gets the one that it has in the end. None
// is as good as one of zero, which a new list gives to every article.
static void let_price_leave(Call& call, ConstBytes old, ConstBytes now)
{
    const auto price = [](ConstBytes record) {
        return record.empty() ? rules::LireEuro() : RecordView<DBLP::Stored>(record)[DBLP::price];
    };
    if (price(old) == price(now) || !changes_leave(call))
        return;
    // A price that was removed has no new record, so the old one supplies the number and is what
    // leaves.
    const ConstBytes record = now.empty() ? old : now;
    const std::int32_t number = number_of_price(record);
    FieldChanges known(call.file.mark_of_arrived(call.owned, number));
    std::uint64_t& changed = known.moments[DBLP::price.offset];
    const Moment moment = database::now();
    // The day fills the upper 32 bits and the time the lower, so moments compare as plain numbers.
    // If 500 is known and the clock says 480, the change gets 501; two changes within one tick of
    // the clock differ by one as well.
    changed = std::max(std::uint64_t {moment.day} << 32 | moment.time, changed + 1);
    call.file.note_arrived(call.owned, number, known.text());
    call.file.let_leave(call.owned, number, record);
}

// A discount class, to somebody else: there it is another one.
static bool has_gone_over(const Archive& archive, ConstBytes old, ConstBytes now)
{
    const int key = shared_key(archive, old);
    // The answer 1 for the old record rules it out. Otherwise the record has gone over when it now
    // falls under another shared key, or under the same one with another value.
    return key != 1
        && (shared_key(archive, now) != key
            || native_key(key_of(archive, key), old) != native_key(key_of(archive, key), now));
}

// A new record has no old one, and one that goes none now.
static void let_change_leave(Call& call, std::int32_t record_id, ConstBytes old, ConstBytes now)
{
    // Prices take their own way and must branch off before the test for cards below.
    if (call.owned.archive->code == DBLP::code)
        return let_price_leave(call, old, now);
    if (!leaves_when_changed(call.owned.archive->code) || !changes_leave(call))
        return;
    if (old.empty())
        return let_leave(call, card_change::added, record_id);
    if (now.empty())
        return let_leave(call, card_change::deleted, record_id, old);
    // To the other side this is one record less and one more. Both entries carry the same number,
    // so the removal has to go first; the other way round it would follow the addition.
    if (has_gone_over(*call.owned.archive, old, now)) {
        let_leave(call, card_change::deleted, record_id, old);
        return let_leave(call, card_change::added, record_id);
    }
    const FieldChanges known(call.file.mark_of_arrived(call.owned, record_id));
    let_leave(call, record_id, changes_between(*call.owned.archive, old, now, known), known);
}

// Finds out which kinds of rows of a card differ and sends these as changes of the card. Rows that
// have merely moved count as unchanged.
void let_rows_leave(Call& call, std::int32_t number, const CardImage& before, const CardImage& after)
{
    if (!leaves_with_rows(call.owned.archive->code) || before.rows == after.rows || !changes_leave(call))
        return;
    using Row = std::vector<std::byte>;
    const auto wherever_they_stand = [](const CardImage& card) {
        std::vector<Row> rows(card.rows.begin(), card.rows.end());
        // Blanks each row from its start to the end of its place, so that equal rows compare equal
        // wherever they stand.
        for (Row& row : rows)
            std::fill_n(row.begin(), row_header::place.offset + row_header::place.length, std::byte {});
        // The set difference below needs both sides sorted.
        std::ranges::sort(rows);
        return rows;
    };
    std::vector<Row> changed;
    // Equal rows cancel out one by one. A row whose quantity goes from 2 to 3 comes out twice, as
    // it was and as it is; of two equal rows before and one after, one remains.
    std::ranges::set_symmetric_difference(
        wherever_they_stand(before), wherever_they_stand(after), std::back_inserter(changed));
    const FieldChanges known(call.file.mark_of_arrived(call.owned, number));
    const std::uint64_t moment = moment_in(after.head, card_header::modified);
    FieldChanges changes;
    for (const Row& row : changed) {
        // Rows with the same codes share one place, so the old and the new form of a row set the
        // same entry.
        const std::uint16_t place
            = FieldChanges::of_rows_with(codes_in_row(*find_archive(call.owned.archive->rows), row));
        changes.moments[place] = std::max(moment, known.after(place));
    }
    let_leave(call, number, changes, known);
}

std::int32_t add_record(
    Call& call, std::int32_t wanted_id, std::vector<std::byte> record, std::int32_t action)
{
    check_stock_is_free(call);
    // An id of 0 asks for the next free number.
    const std::int32_t record_id = wanted_id != 0 ? wanted_id : call.file.next_id(call.owned);
    if (has_card_header(*call.owned.archive)) {
        RecordRef<CardHeader> card(record);
        stamp(card, card_header::created, call);
        stamp(card, card_header::modified, call);
        card.set(any_card::number, record_id);
    }
    // Must run before the add and the journal entry: both get this record, and a typed password
    // may reach neither.
    if (call.owned.archive->code == id("TBPU")) {
        guard_user(call, record_id, nullptr, record);
        keep_last_user(call.file, record_id);
    }
    // The header has its final values by now. A change to the record below this line would no
    // longer agree with the checksum.
    if (call.owned.archive->code == id("SYST"))
        store_checksum(record);
    if (call.owned.archive->code == DBLP::code && !call.by_posting)
        tell_typed_price({}, record);
    // The record is not moved away here, since the journal and the steps after it still read it.
    call.file.add(call.owned, record_id, record);
    journal_record(call, action, record_id, record);
    let_change_leave(call, record_id, {}, record);
    follow_price_lists(call, {}, record);
    return record_id;
}

// All that alters the new record comes before the rewrite; what follows from the change comes
// after it and compares `old` with the record as stored.
void change_record(Call& call, std::int32_t record_id, const std::vector<std::byte>& old,
    std::vector<std::byte> record, std::int32_t action)
{
    check_stock_is_free(call);
    if (has_card_header(*call.owned.archive)) {
        RecordRef<CardHeader> card(record);
        keep_creation(card, RecordView<CardHeader>(old));
        stamp(card, card_header::modified, call);
        card.set(any_card::number, record_id);
    }
    if (call.owned.archive->code == id("TBPU"))
        guard_user(call, record_id, &old, record);
    if (call.owned.archive->code == id("SYST"))
        follow_sharing(call, record_id, old, record);
    post_company_record(call, call.owned.archive->code, record_id, old, record);
    if (call.owned.archive->code == DBLP::code)
        tell_typed_price(old, record);
    call.file.rewrite(call.owned, record_id, old, record);
    release_references(call, old, record);
    journal_record(call, action, record_id, record);
    let_change_leave(call, record_id, old, record);
    follow_price_lists(call, old, record);
}

void drop_records(Call& call, std::span<const std::int32_t> ids, std::int32_t action)
{
    check_stock_is_free(call);
    if (call.owned.archive->code == id("TBPU"))
        std::ranges::for_each(ids, [&](std::int32_t user) { forget_user(call, user); });
    // The callback gets the content of the record that goes. References, journal and the entry for
    // the other installation all need it, and the empty new record tells them that this is a
    // removal.
    call.file.remove(call.owned, ids, [&](std::int32_t record_id, ConstBytes old) {
        release_references(call, old, {});
        journal_record(call, action, record_id, old);
        let_change_leave(call, record_id, old, {});
    });
}

}
