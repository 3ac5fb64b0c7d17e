/*
 * Decides whether a session's request is let in, from the rights in the user's record, his company
 * limit and what the request asks for. renew_permits gathers rights and limit in session.permits,
 * where the tests read them, so it has to run before refusal_at_door for a change of them to
 * count. refusal_at_door picks a test by the operation. Where the right to a whole archive is
 * missing, some writes are still let in after a comparison with the record as it was, if nothing
 * but permitted fields changes.
 */
#include "database/door.h"

#include "database/users.h"
#include "kt4/base/memory.h"
#include "records/CMMN.h"
#include "records/TBPU.h"
#include "rules/user_operations.h"

#include <algorithm>

namespace database {

static constexpr Code users = id("TBPU");
static constexpr Code notes = id("DBNO");
static constexpr Code journal = id("LGLG");
// Masked out where a right has to allow writing: 2 alone then counts as nothing, while 3 leaves 1
// and counts.
static constexpr std::uint16_t only_opens = 2;  // a word of rights

// ---- Who is there

// It stands among his field options, which are the notes of his record.
std::int32_t company_limit(CompanyFile& file, std::int32_t user)
{
    constexpr std::size_t entry_length = 16;
    const std::string options = notes_text(file, shared_by_all(users), user);
    // An entry has its code at 0, the code again at 8 and the company at 12. A rest shorter than
    // an entry is passed over: of 40 bytes those at 0 and 16 are read. The first match decides,
    // and a negative number becomes 0, which is no limit.
    for (std::size_t at = 0; at + entry_length <= options.size(); at += entry_length)
        if (load_little<Code>(options.data() + at) == id("AZIE")
            && load_little<Code>(options.data() + at + 8) == id("AZIE"))
            return std::max(0, load_little<std::int32_t>(options.data() + at + 12));
    return 0;
}

static std::map<Code, std::uint16_t> rights_of(ConstBytes user)
{
    std::map<Code, std::uint16_t> rights;
    // Operations with rights 0 are kept as well: a right that is named but not given refuses,
    // while one that isn't named may still allow. Of a code listed twice the first entry stays.
    for (const auto& operation : rules::listed_operations(RecordView<TBPU::Stored>(user)))
        rights.emplace(operation.code, operation.rights);
    return rights;
}

// A password that was given in a session counts for as long as its owner is an administrator.
static bool has_administrator(CompanyFile& file, const Session& session)
{
    // Whoever confirmed a password in this session counts, not just the user who logged in. A user
    // whose record is gone doesn't.
    return std::ranges::any_of(session.confirmed, [&](const auto& one) {
        const auto record = file.record(shared_by_all(users), one.first);
        return record && is_administrator(*record) && has_confirmed(file, session, one.first);
    });
}

bool renew_permits(CompanyFile& file, Session& session)
{
    if (session.is_programs_own)
        return session.logged_in = true;
    static const Archive* const sources[]
        = {find_archive(users), find_archive(notes), find_archive(CMMN::code)};
    // The highest stamp of the three archives stands for the state that the permits were made
    // from. Rights come from the users and the limit from the notes, so a source left out here
    // would leave old permits in force.
    std::int64_t stamp = 0;
    for (const Archive* source : sources)
        stamp = std::max(stamp, file.stamp_of(*source));
    if (stamp == session.permits.stamp)
        return true;
    // This comes before the checks below, which spare an administrator's session the password of
    // its own user.
    session.administrator = has_administrator(file, session);
    Permits permits {.stamp = stamp, .are_checked = passwords_are_on(file)};
    if (!permits.are_checked) {
        session.logged_in = true;
    } else if (session.logged_in) {
        // Leaving here keeps the old permits with their old stamp, so that the next call looks
        // again instead of taking the session for up to date.
        const auto user = file.record(shared_by_all(users), session.user);
        if (!user || (!session.administrator && !session.confirmed.contains(session.user)))
            return false;
        // A changed password doesn't cut him off: he is asked to leave, and until then his rights
        // and limit are still renewed.
        if (!session.administrator && !has_confirmed(file, session, session.user))
            ask_to_leave(session);  // his password is another now
        permits.rights = rights_of(*user);
        permits.company = company_limit(file, session.user);
    }
    session.permits = std::move(permits);
    return session.permits.company == 0 || session.permits.company == session.company;
}

// ---- What he may do

static bool is_unrestricted(const Session& session)
{
    // The administrator is a property of the session: a confirmed administrator's password lifts
    // the limits also for another user who is logged in.
    return session.is_programs_own || !session.permits.are_checked || session.administrator;
}

static Code head_of(const Archive& archive)
{
    // Rights are asked for by the archive of the heads. One that holds the rows of another is led
    // back to that other; one that is nobody's rows stands for itself.
    const auto head = std::ranges::find(archives(), archive.code, &Archive::rows);
    return head == archives().end() ? archive.code : head->code;
}

// As in the menus, what a user's record doesn't name is allowed: but only while it names none of these.
static bool holds_one_of(const Session& session, std::span<const Code> wanted)
{
    // Take two wanted codes. If the user's record names neither, he may; if it names one with 0,
    // he may not; if it names one with 0 and the other with 1, he may. With no wanted codes
    // everybody may.
    const auto& rights = session.permits.rights;
    const auto is_named = [&](Code right) { return rights.contains(right); };
    const auto is_given = [&](Code right) { return is_named(right) && rights.at(right) != 0; };
    return std::ranges::any_of(wanted, is_given) || std::ranges::none_of(wanted, is_named);
}

// Some hold something of every company: one's own status and fixed codes are read by their number. The users
// and all notes together are the administrator's.
bool may_read(const Session& session, const Archive& archive)
{
    constexpr Code of_all_companies[] = {id("SYST"), id("TBXF"), journal};
    if (is_unrestricted(session))
        return true;
    if (archive.code == users || archive.code == notes)
        return false;
    // Reading through these would show a limited user the other companies. His own record is let
    // in by its number in lets_in, for read_master and read_card.
    if (session.permits.company != 0 && std::ranges::count(of_all_companies, archive.code) != 0)
        return false;
    return holds_one_of(session, readers_of(head_of(archive)));
}

static bool is_held(const Session& session, Code writer)
{
    // A writer's code may be that of an archive or of a command. For an archive the right to open
    // is not enough; for a command whatever isn't 0 will do.
    const auto given = session.permits.rights.find(writer);
    return given != session.permits.rights.end()
        && (find_archive(writer) ? given->second & ~only_opens : given->second) != 0;
}

// As in the menus, what a user's record doesn't name is allowed: but only while it names none of the writers.
static bool holds_right_to(const Session& session, Code archive, Change change)
{
    const auto& rights = session.permits.rights;
    // The value of a Change is the bit that stands for it in the rights. If the archive's own
    // entry lacks that bit, this isn't a refusal yet: a writer of whole records may still hold the
    // right.
    const auto own = rights.find(archive);
    if (own != rights.end() && own->second & static_cast<std::uint16_t>(change))
        return true;
    bool is_named = own != rights.end();
    for (const Writer& writer : other_writers(archive, change)) {
        if (writer.only.empty() && is_held(session, writer.code))
            return true;
        // A writer limited to some fields doesn't let in here, but naming it is enough to end the
        // freedom of what isn't named. Its fields are judged in may_change_so.
        is_named |= rights.contains(writer.code);
    }
    return !is_named;
}

void Written::copy(ConstBytes from, std::span<std::byte> to) const
{
    // Both records need the same layout, since the place in the target moves on with the bytes of
    // the source and has no check of its own.
    std::byte* place = field.in(to).data();
    for (int bits = 0; const std::byte next : field.in(from)) {
        // The mask is taken apart from its lowest byte on, as the fields are stored: 0x0100 takes
        // nothing of the first byte and the lowest bit of the second. Bits outside the mask keep
        // what the target had.
        const auto taken = mask == 0 ? std::byte {0xFF} : static_cast<std::byte>(mask >> bits);
        *place = (*place & ~taken) | (next & taken);
        ++place;
        bits += 8;
    }
}

// Whether a record changes only in what the session's other rights write there.
static bool may_change_so(const Session& session, Code archive, ConstBytes before, ConstBytes after)
{
    // Starts from the old record and takes over from the new one just the fields that held rights
    // write. If field A is permitted and both A and B were changed, B is still the old one here
    // and the comparison fails. Records of different length fail too.
    std::vector<std::byte> permitted(before.begin(), before.end());
    bool holds_any = false;
    for (const Writer& writer : other_writers(archive, Change::rewrite))
        if (!writer.only.empty() && is_held(session, writer.code)) {
            holds_any = true;
            for (const Written& written : writer.only)
                written.copy(after, permitted);
        }
    // Without holds_any a session with no such right could pass by sending the record unchanged.
    return holds_any && std::ranges::equal(permitted, after);
}

// Without it nobody could open the company again.
static bool is_needed_by_company(Code archive)
{
    return is_shared_record(archive) || archive == id("TBUT");
}

bool may_change(const Session& session, const Archive& archive, Change change)
{
    // Stands before the test for unrestricted sessions, so that it binds administrators and the
    // program's own session too.
    if (archive.code == journal || (change == Change::remove && is_needed_by_company(archive.code)))
        return false;
    if (is_unrestricted(session) || archive.code == users)  // they have a guard of their own
        return true;
    // Notes and IERR are left to unrestricted sessions, which have returned above. For rows the
    // right to their head counts.
    return archive.code != notes && archive.code != id("IERR")
        && holds_right_to(session, head_of(archive), change);
}

bool may_command(const Session& session, Code command)
{
    // Unlike an archive, a command that the user's record doesn't name is refused.
    const auto given = session.permits.rights.find(command);
    return is_unrestricted(session) || (given != session.permits.rights.end() && given->second != 0);
}

bool may_hold_file(const Session& session)
{
    const auto& rights = session.permits.rights;
    // A record that names no rights at all restricts nothing, so its owner may hold the file. If
    // it names some, one has to go beyond opening: a single right of 2 is refused, one of 3 is
    // enough.
    return is_unrestricted(session) || rights.empty()
        || std::ranges::any_of(rights, [](const auto& right) { return (right.second & ~only_opens) != 0; });
}

// ---- Call by call

static bool is_numbered_by_company(const Archive& archive)
{
    return archive.code == id("SYST") || archive.code == id("TBXF") || archive.code == id("TBUT");
}

static bool is_another_company(const Call& call)
{
    const std::int32_t limit = call.session.permits.company;
    // In these archives the record number is the company number, so the two can be compared
    // directly. In others the record number says nothing about the company.
    return limit != 0 && is_numbered_by_company(*call.owned.archive) && call.ask.record != limit;
}

// What the program needs of him who works in it: his rights, and the options that are his notes.
static bool reads_himself(const Call& call)
{
    if (call.owned.archive->code != users)
        return false;
    if ((call.ask.operation & ~request::check_only) == request::read_master)
        return call.ask.record == call.session.user;
    // His number comes in two forms: for notes as decimal text, for a key as four bytes, lowest
    // first. User 5 is "5" in the one and 05 00 00 00 in the other.
    std::string number(sizeof(std::int32_t), '\0');
    store_little<std::int32_t>(number.data(), call.session.user);
    return is(call.ask, Ask::read_notes)
        ? call.text() == std::to_string(call.session.user)
        : (is(call.ask, Ask::find_key) || is(call.ask, Ask::read_by_key)) && call.text() == number;
}

// Who made a card is asked for by his name: whoever has that whole learns his number.
static bool numbers_user(const Call& call)
{
    // The length has to be that of the whole field: a shorter beginning of a name is not enough to
    // ask with.
    return is(call.ask, Ask::find_key) && call.owned.archive->code == users
        && call.ask.key == TBPU::by_name.number && call.data.size() == TBPU::PUUT.length;
}

static std::vector<std::byte> written_over(std::vector<std::byte> record, ConstBytes data)
{
    // Shorter data leaves the end of the record as it was, and longer data is cut: 40 bytes over a
    // record of 100 keep the last 60. The record is passed by value, so the caller's own stays
    // whole.
    std::copy_n(data.begin(), std::min(data.size(), record.size()), record.begin());
    return record;
}

// Anybody notes the day of a backup. An upgrade that is taken back would run again, over newer data.
static bool lets_write_common(const Call& call)
{
    // The comparison is with the copy that the session has read. Without such a copy there is
    // nothing to compare with, and a restricted session is refused.
    const auto copy = call.session.copies.find(CMMN::code);
    if (is_unrestricted(call.session) || copy == call.session.copies.end())
        return is_unrestricted(call.session);
    const Record<CMMN::Stored> read(copy->second);
    Record<CMMN::Stored> written(written_over(copy->second, call.data));
    // Both backup fields are set back to their old values before comparing, so a write that
    // changes just these looks unchanged and is let in for everybody.
    written.set(CMMN::last_backup, read[CMMN::last_backup]);
    written.set(CMMN::uncopied_since, read[CMMN::uncopied_since]);
    // Finds bits that were set and would be cleared: 0110 written as 0010 leaves 0100 and is
    // refused, while 0111 leaves 0 and passes.
    const auto keeps = [&](const auto& done) { return (read[done] & ~written[done]) == 0; };
    return std::ranges::equal(written.bytes(), read.bytes())
        || (keeps(CMMN::upgrades_done) && keeps(CMMN::later_upgrades_done)
            && may_change(call.session, *find_archive(CMMN::code), Change::rewrite));
}

static bool lets_write(const Call& call, Change change)
{
    const Archive& archive = *call.owned.archive;
    if (archive.code == CMMN::code && !is_unrestricted(call.session))
        return false;  // the copy that every session has is the way to it
    return !is_another_company(call) && may_change(call.session, archive, change);
}

static bool lets_write_fields(const Call& call)
{
    // Here the comparison is with the record in the file. Another company's record, or one that
    // doesn't exist, leaves nothing to compare and is refused.
    const auto record
        = is_another_company(call) ? std::nullopt : call.file.record(call.owned, call.ask.record);
    return record
        && may_change_so(call.session, call.owned.archive->code, *record, written_over(*record, call.data));
}

// A job sends the whole card, also where it changes some fields of the head alone.
static bool lets_write_fields_of_card(const Call& call)
{
    Call reading = call.on(call.owned);
    const auto card = is_another_company(call) ? std::nullopt : stored_card(reading, call.ask.record);
    // The lengths must fit the stored card before the data is cut up by them; otherwise first and
    // subspan could reach beyond its end.
    if (!card || call.ask.master_length != std::ssize(card->head) || call.ask.rows != std::ssize(card->rows)
        || call.data.size() < card->head.size())
        return false;
    const ConstBytes head = call.data.first(card->head.size());
    ConstBytes rows = call.data.subspan(head.size());
    // Each row has to arrive byte for byte as it is stored: rights to single fields reach the head
    // alone, so one changed row refuses the whole card.
    for (const auto& row : card->rows) {
        if (call.ask.row_length != std::ssize(row) || rows.size() < row.size()
            || !std::ranges::equal(rows.first(row.size()), row))
            return false;
        rows = rows.subspan(row.size());
    }
    return may_change_so(call.session, call.owned.archive->code, card->head, head);
}

static bool lets_write_shared(const Call& call)
{
    const Code archive = call.ask.archive;
    if (archive == CMMN::code)
        return lets_write_common(call);
    if (!is_shared_record(archive) || may_change(call.session, *find_archive(archive), Change::rewrite))
        return true;
    // Without the right to the whole record, the session's own copy shows which fields the write
    // would change.
    const auto copy = call.session.copies.find(archive);
    return copy != call.session.copies.end()
        && may_change_so(call.session, archive, copy->second, written_over(copy->second, call.data));
}

// A user's notes are his field options and his company limit.
static bool lets_write_notes(const Call& call)
{
    if (call.owned.archive->code == users)
        return is_unrestricted(call.session);
    // Either right is enough here, adding or rewriting.
    return lets_write(call, Change::add) || lets_write(call, Change::rewrite);
}

// Who can write nothing there would only keep others from it.
static bool may_lock(const Call& call)
{
    const Archive& archive = *call.owned.archive;
    if (archive.code == users)
        return is_unrestricted(call.session) || call.ask.record == call.session.user;
    // Whoever may write only some fields of a record still needs its lock, so here such writers
    // count along with those of whole records.
    const auto writes_fields = [&](const Writer& writer) { return is_held(call.session, writer.code); };
    return std::ranges::any_of(std::initializer_list {Change::add, Change::rewrite, Change::remove},
               [&](Change change) { return may_change(call.session, archive, change); })
        || std::ranges::any_of(other_writers(archive.code, Change::rewrite), writes_fields);
}

static bool lets_in(const Call& call, Ask ask)
{
    // Looks at rights alone and not at the company limit, which lets_write also checks.
    const auto may = [&](Code archive, Change change) {
        return may_change(call.session, *find_archive(archive), change);
    };
    switch (ask) {
    case Ask::put_record:
        // Record 0 stands for a new one and needs the right to add; any other number needs the
        // right to rewrite.
        return lets_write(call, call.ask.record == 0 ? Change::add : Change::rewrite)
            || lets_write_fields(call);
    case Ask::ask_delete:
    case Ask::restore_card:
        return lets_write(call, Change::remove);
    case Ask::write_notes:
        return lets_write_notes(call);
    case Ask::write_shared:
        return lets_write_shared(call);
    case Ask::next_number:
        return may(call.ask.value == 0 ? id("DBCF") : id("DBMG"), Change::add);
    case Ask::set_common_flag:
        return may(id("DBMV"), Change::remove);
    case Ask::set_journal_mode:
        // Every session may pass a value other than 0. For 0 a restricted one has to be local and
        // hold the command.
        return call.ask.value != 0 || is_unrestricted(call.session)
            || (!call.session.is_remote() && may_command(call.session, id("PNES")));
    case Ask::let_leave:
    case Ask::note_arrived:
        return lets_write(call, Change::add);
    case Ask::keep_sheet:
        // A value above 0 needs the right to rewrite; with 0 or less it is enough to be able to
        // read the archive.
        return call.ask.value > 0 ? lets_write(call, Change::rewrite)
                                  : may_read(call.session, *call.owned.archive);
    case Ask::find_arrived:  // a number, and a mark that says nothing
        return true;
    case Ask::delete_errors:
    case Ask::next_leaving:
    case Ask::forget_leaving:
        return is_unrestricted(call.session);
    case Ask::remove_client:
        return may_command(call.session, id("CLPD"));
    case Ask::console:
        return may_command(call.session, id("PDER"));
    case Ask::lock:
        return may_lock(call);
    case Ask::unlock:
    case Ask::key_info:
    case Ask::archive_status:
        return true;
    default:
        // What has no case above is judged as reading. A new Ask that writes therefore needs a
        // case of its own, or the right to read would let it in.
        return !call.owned.archive || may_read(call.session, *call.owned.archive) || reads_himself(call)
            || numbers_user(call);
    }
}

static bool lets_in(const Call& call)
{
    // The mark for a mere check is taken off first, so a trial gets the same answer as the real
    // request.
    switch (const std::int32_t operation = call.ask.operation & ~request::check_only) {
    case request::add_record:
    case request::write_record:
        return lets_in(call, Ask::put_record);
    case request::check_new:
    case request::write_new:
        return lets_write(call, Change::add);
    case request::check_existing:
    case request::write_existing:
        return lets_write(call, Change::rewrite) || lets_write_fields_of_card(call);
    case request::delete_record:
    case request::delete_card:
        return lets_write(call, Change::remove);
    case request::read_master:
    case request::read_card:
        return may_read(call.session, *call.owned.archive)
            || (is_numbered_by_company(*call.owned.archive) && !is_another_company(call))
            || reads_himself(call);
    case request::count_key:
        return true;
    default:
        // The remaining operations are numbers of Ask and go on to the other lets_in.
        return lets_in(call, static_cast<Ask>(operation));
    }
}

std::int32_t refusal_at_door(const Call& call)
{
    return lets_in(call) ? 0 : code::not_permitted;
}

}
