/*
 * Makes good what an archive lost when an older copy took its place, and holds both ends of that.
 * On the side that lacks cards, a moment kept in the archive is compared with the one in the
 * computer's preferences; a difference that betrays a copy queues one request for each company,
 * and a later pass writes the queued requests to a file. On the side that has the cards, a request
 * is turned into a list of archives, which is then worked off in short turns. The place reached is
 * kept in the LostCards object between turns, so look_for has to come before let_some_leave.
 */
#include "norvo/exchange/cards/lost_cards.h"

#include "common/backup.h"
#include "database/archive.h"
#include "database/damaged_copy.h"
#include "database/program_session.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/cards/keys.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/change_lines.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/leaving_changes.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/file_exchange.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"
#include "records/DBLI.h"
#include "records/DBLO.h"

#include <filesystem>

namespace norvo {

// ---- The side that lacks them

static FieldChanges request_in(const WaitingCard& waiting)
{
    // The text must begin with the asking prefix: substr throws when the text is shorter than the
    // prefix that it cuts off.
    return FieldChanges(std::string_view(waiting.text).substr(card_change::asks.size()));
}

// A copy that is older than the exchange doesn't know of it, and somebody has to switch it on again, perhaps
// on a new computer. Who hasn't for a year has given it up: another one begins with archives that are alike.
static bool may_still_ask(const FieldChanges& request)
{
    // A moment has the day in its upper 32 bits and the milliseconds in the lower, so a number of
    // days is added by shifting it. Taken back on day 1000, a request may wait until the same time
    // on day 1366; without that moment it may not wait at all.
    constexpr std::uint64_t year = std::uint64_t {366} << 32;
    const auto taken_back = request.moments.find(FieldChanges::taken_back);
    return taken_back != request.moments.end() && as_number(moment_now()) < taken_back->second + year;
}

// Works in two stages: first it finds out whether the open archive is a copy, which may queue new
// requests, then it goes through the whole queue. The check has to come first, so that its
// requests leave in the same pass.
Result ask_for_lost_cards()
{
    const bool exchanges_files = exchanges_open_archive();
    const Result copied = exchanges_files && !exchanged_archive().empty() ? ask_if_copied() : Result(0);
    if (!copied.ok())
        return copied;
    if (copied > 0)
        tell_that_it_goes_on();
    const ProgramSession session(1);
    if (!session.result().ok())
        return session.result();
    std::string requests;
    std::vector<std::int32_t> places;
    WaitingCard waiting;  // that of the company with this number
    Result found;
    // Running out of cards is the normal end here and comes as nothing_found; with any other
    // failure the function returns below before it writes or forgets anything.
    while ((found = next_leaving_card(SYST::code, waiting)).ok()) {
        const FieldChanges request = request_in(waiting);
        const auto status = record_by_id<SYST::Stored>(waiting.card);
        const bool asks
            = exchanges_files && (status[SYST::exported_archives] != 0 || status[SYST::exports_new_cards]);
        // The company is written counted from zero: the card of company 1 leaves as 0. A tab parts
        // the fields of the first line, and a carriage return ends both lines.
        if (asks)
            requests += formatted("%s\t%s\t%d\r%s\r", std::string(card_change::asks), code_text(SYST::code),
                waiting.card - 1, request.text());
        // Places are gathered for requests that go out now and for those whose year is over.
        // Whatever else waits stays in the queue for a later pass.
        if (asks || !may_still_ask(request))
            places.push_back(waiting.place);
    }
    if (found != database::code::nothing_found || places.empty())
        return found == database::code::nothing_found ? Result(0) : found;
    // The file is written before the queue is emptied. An interruption between the two makes a
    // request go out twice, while the other order could lose it.
    if (const Result written = send_lines(file_of_requests, requests); !written.ok())
        return written;
    Transaction transaction;
    for (const std::int32_t place : places)
        if (const Result forgotten = forget_leaving_card(SYST::code, place); !forgotten.ok())
            return forgotten;
    // Whoever sets the exchange up on a new computer needn't ask again.
    if (!requests.empty() && exchanged_archive().empty())
        if (const Result noted = note_marked_card(SYST::code, 1, {}); !noted.ok())
            return noted;
    return transaction.commit();
}

// ---- Another archive of this side

static Kt2DateTime as_moment(std::uint64_t number)
{
    // The reverse of the packing used for comparisons: (5 << 32) + 1000 is day 5, 1000
    // milliseconds.
    return {static_cast<DayNumber>(number >> 32), static_cast<Milliseconds>(number & 0xFFFFFFFF)};
}

// The first moment that a copy is asked for, if any.
static Result find_copied(std::optional<Kt2DateTime>& copied)
{
    const ProgramSession session(1);
    if (!session.result().ok())
        return session.result();
    // The largest number stands for "none found", and `copied` is left untouched then. Among
    // several companies the earliest moment wins, so that files read again from there on cover
    // them all.
    std::uint64_t first = UINT64_MAX;
    WaitingCard waiting;
    Result found;
    while ((found = next_leaving_card(SYST::code, waiting)).ok())
        if (const FieldChanges request = request_in(waiting); request.moments.contains(FieldChanges::of_all))
            first = std::min(first, request.moments.at(FieldChanges::of_all));
    if (first != UINT64_MAX)
        copied = as_moment(first);
    return found == database::code::nothing_found ? Result(0) : found;
}

// A copy may be older than the exchange.
std::string what_comes_back(const std::string& archive)
{
    const database::ExchangedCards exchanged = database::exchanged_by_archive(archive);
    const std::string wait = "\n\n" + MGetString(text_id::BKLN);
    std::string names = exchanged.new_cards ? "\n" + MGetString(text_id::BKLC) : "";
    // The waiting advice is added when nothing at all is listed, or when one of the three archives
    // named below is among those that are. New cards alone give a list without it.
    bool are_numbered = false;
    for (const ExchangedArchive& one : exchanged_archives)
        if (one.switched_on & exchanged.archives && one.code != id("DBLO")) {
            names += "\n" + std::string(database::find_archive(one.code)->name);
            are_numbered |= one.code == id("DBDF") || one.code == id("DBOR") || one.code == id("DBAQ");
        }
    return names.empty() ? MGetString(text_id::BKLF) + wait
                         : MGetString(text_id::BKLO, {names}) + (are_numbered ? wait : "");
}

// ---- A copy that somebody has made with other programs

static constexpr Code sent_key = id("ftps");  // the archive has it as the mark of its first company

// 0 means that no moment was noted; callers take it for an archive or computer that has sent
// nothing yet.
static std::uint64_t last_sent(const std::string& noted)
{
    const FieldChanges known(noted);
    const auto sent = known.moments.find(FieldChanges::of_all);
    return sent == known.moments.end() ? 0 : sent->second;
}

static Result ask_since(std::uint64_t sent)
{
    const std::string request = database::request_since(sent);
    // Each company gets the same request, whether it exchanges or not; ask_for_lost_cards decides
    // later which of them go out. This runs inside the transaction of ask_if_copied.
    for (std::int32_t company = 1; company <= number_of_companies(); ++company)
        if (const Result waits = let_card_leave(SYST::code, company, request); !waits.ok())
            return waits;
    return 0;
}

static Result read_own_again_since(std::uint64_t sent)
{
    for (const std::string& folder : incoming_folders())
        if (const Result again = read_again_since(folder, as_moment(sent)); !again.ok())
            return again;
    import_soon();
    return 0;
}

// Compares the moment in the archive with that on the computer, and then gives both a new one.
// With TakenUp::again, an archive at 100 and a computer at 120 mean a copy, equal moments mean
// none, and an archive at 130 was merely interrupted before the computer noted it. For another
// archive, any noted moment counts as a copy. A request that already waits prevents a second one.
Result ask_if_copied(TakenUp taken_up)
{
    std::optional<Kt2DateTime> asked;
    if (const Result found = find_copied(asked); !found.ok())
        return found;
    const std::uint64_t here = last_sent(get_ctring_from_prefs(sent_key));
    FieldChanges now;
    std::uint64_t sent = 0;
    bool is_copy = false;
    {
        const ProgramSession session(1);
        if (!session.result().ok())
            return session.result();
        std::string noted;
        Transaction transaction;
        Result result = mark_of_card(SYST::code, 1, &noted);
        sent = last_sent(noted);
        // One that is newer than the computer knows was interrupted here.
        is_copy = sent != 0 && !asked && (taken_up != TakenUp::again || here == 0 || sent < here);
        // The new moment has to be later than both old ones even if the clock was set back: with
        // now at 90, the archive at 100 and the computer at 120, it becomes 121.
        now.moments[FieldChanges::of_all] = std::max({as_number(moment_now()), sent + 1, here + 1});
        // The requests and the new moment are committed together. With the moment alone, the
        // archive would no longer look like a copy, and its cards would never be asked for.
        if (result.ok() && is_copy)
            result = ask_since(sent);
        if (result.ok())
            result = note_marked_card(SYST::code, 1, now.text());
        if (result.ok())
            result = transaction.commit();
        if (!result.ok())
            return result;
    }
    // The preferences follow only after the commit. Stopped in between, the archive is ahead of
    // the computer, which the test above doesn't take for a copy; the other order would make it
    // look like one.
    if (const Result kept = keep_text_in_prefs(sent_key, now.text()); !kept.ok() || !is_copy)
        return kept;
    const Result again = read_own_again_since(sent);
    // Equal moments with another archive mean that nothing has left since: it lies elsewhere, but
    // has missed nothing. The person needn't be told then, nor after choosing it knowingly.
    const bool was_moved = sent == here;
    return again.ok() ? Result(taken_up != TakenUp::by_choice && !was_moved) : again;
}

void tell_that_it_goes_on()
{
    const std::string about = MGetString(text_id::BKXG) + "\n\n" + what_comes_back(zrt_udp.company_file);
    if (unattended())
        tell_at_desk(about);
    else
        say_outcome(about);
}

Result take_over_exchange(const std::string& former)
{
    namespace fs = std::filesystem;
    std::optional<Kt2DateTime> copied;
    std::string incoming;
    std::string outgoing;
    Result result = find_copied(copied);
    if (result.ok())
        result = incoming_folder(incoming);
    if (result.ok())
        result = outgoing_folder(outgoing);
    // The folders are named after the former archive without its extension: "shop.dat" has
    // "shop_In" and "shop_Out". The incoming one is looked for beside that archive and in the
    // program folder, the outgoing one only beside it.
    const std::string name = fs::path(former).stem();
    for (const fs::path& beside : {fs::path(former).parent_path(), fs::path(program_folder())}) {
        const FileSpec theirs = (beside / (name + "_In/")).string();
        if (result.ok())
            result = join_fetched_files(theirs);
        // Files are read again only if this archive has a request of its own waiting, since
        // otherwise no moment is known from which to begin.
        if (result.ok() && copied)
            result = read_again_since(theirs, *copied);
        if (result.ok())
            result = move_waiting_files(theirs, incoming);
    }
    if (result.ok())
        result = move_waiting_files((fs::path(former).parent_path() / (name + "_Out/")).string(), outgoing);
    if (!result.ok())
        return result;
    ignore(database::note_taken_back(former, moment_now()), "it is damaged, or gone");
    import_soon();
    return 0;
}

// ---- The side that has them

// Files may have waited for the server before the copy was made, and clocks differ.
static std::uint64_t with_time_under_way(std::uint64_t copied)
{
    // The moment is put back by seven days, but not below zero, where the unsigned number would
    // wrap round to a huge one and no card would count as changed. Day 10 becomes day 3, day 5
    // becomes 0.
    constexpr std::uint64_t week = std::uint64_t {7} << 32;
    return copied - std::min(copied, week);
}

// Those made here leave by themselves until the counter has reached them.
static bool has_left(const ExchangedArchive& archive, std::int32_t number, ConstBytes head)
{
    return is_exchanged(archive.code) && number <= company_status()[archive.last_exported]
        && is_final(archive.code, head) && !stays_here(archive.code, head);
}

// Sets the moment from which changes count and queues the archives. An answered moment is taken as
// it is, and only that of the copy gets the extra week. Since the list is worked off from its end,
// archives that leave when changed go before the exchanged ones. A request without the moment of a
// copy changes nothing.
void LostCards::look_for(const FieldChanges& asked)
{
    const auto copied = asked.moments.find(FieldChanges::of_all);
    if (copied == asked.moments.end())
        return;
    const auto answered = asked.moments.find(FieldChanges::answered);
    awaited.reset();
    since = answered == asked.moments.end() ? with_time_under_way(copied->second) : answered->second;
    FieldChanges known;
    known.moments.insert(*copied);
    had = std::string(card_change::had) + known.text();
    for (const ExchangedArchive& one : exchanged_archives)
        if (const archinfo* const archive = archive_to_exchange(one.code);
            archive && one.code != DBLO::code && !is_for_other_program(one.code))
            archives.push_back(archive);
    for (const auto& archive : zrt_udp.registry)
        if (leaves_when_changed(archive->code) && !leaves_with_another_company(archive->code))
            archives.push_back(archive.get());
}

// Remembers for each shared archive the earliest moment from which it was queued. Queued since day
// 50, it is passed over for a company that asks since day 60, but looked through again for one
// that asks since day 40, which is then remembered instead.
bool LostCards::leaves_with_another_company(Code archive)
{
    ArchiveStatus status;
    if (!read_archive_status(archive, status).ok() || !status.shared)
        return false;
    const auto [sent, is_first] = shared.emplace(archive, since);
    return !is_first && std::exchange(sent->second, std::min(sent->second, since)) <= since;
}

// Where each side types its own customers and articles, only those are asked for that came from there.
static bool is_known_there(Code archive, std::int32_t card)
{
    return company_status()[SYST::exports_new_cards] || mark_of_card(archive, card) > 0;
}

// The awaited names are read at the first card that needs them and serve the following ones until
// the next look_for. After a failure they are dropped, so that a half-filled list isn't taken for
// a complete one.
Result LostCards::let_go_home(const archinfo& archive, Card& card)
{
    if (!awaited)
        if (const Result read = names_of_awaited(awaited.emplace()); !read.ok()) {
            awaited.reset();
            return read;
        }
    return send_card_home(archive, card, (*awaited)[{archive.code, card.number()}]);
}

// Cards of archives that leave when changed are only queued, after a line with the code known
// there if it differs from the present one. Others are sent at once: home if they came from there,
// or exported anew if they were made here and had already left.
Result LostCards::let_leave(const archinfo& archive, std::int32_t number, ConstBytes record)
{
    if (leaves_when_changed(archive.code)) {
        if (!is_known_there(archive.code, number))
            return 0;
        const ConstBytes code = code_of(*database::find_archive(archive.code), record);
        const std::string there = code_known_there(archive.code, number, code);
        const Result told = there == text_of(code)
            ? Result(0)
            : let_card_leave(archive.code, number, std::string(card_change::has_code) + there);
        return told.ok() ? let_card_leave(archive.code, number, had) : told;
    }
    std::string mark;
    const Result came = mark_of_card(archive.code, number, &mark);
    const bool leaves = came > 0 ? is_kept_where_made(mark)
                                 : came.ok() && has_left(*exchanged(archive.code), number, record);
    // Passes on a failed look for the mark, and turns everything else into 0, a card that is
    // skipped.
    if (!leaves)
        return std::min(came.code, 0);
    Card card(archive);
    const Result read = DBXReadFiles(card, number);
    return !read.ok() ? read : came > 0 ? let_go_home(archive, card) : export_current_arch(archive, card);
}

// The first key tells each card from all others.
Result LostCards::let_some_leave()
{
    // The time is checked after each card, so even a very short turn gets past one. The next turn
    // opens a new walk at the key in `behind`, where the same card may come first and is skipped.
    const auto end = std::chrono::steady_clock::now() + turn;
    Transaction transaction;
    Result result = ZRTUpdate_Local_Systatus(zrt_udp.status);
    for (bool has_time = true; result.ok() && has_time && has_more();) {
        const archinfo& archive = *archives.back();
        std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
        database::Walk walk(archive.code, 1, key_bytes(behind));
        std::int32_t card = 0;
        while (result.ok() && has_time && (card = walk.next(record)) != 0) {
            const std::string key = key_of(archive, 1, record);
            if (key == behind)
                continue;
            const bool has_prices = archive.code == DBLI::code;  // whose changes aren't those of the card
            if (has_prices || moment_in(record, database::card_header::modified) >= since)
                result = let_leave(archive, card, record);
            behind = key;
            has_time = std::chrono::steady_clock::now() < end;
        }
        if (result.ok())
            result = walk.result();
        // When time runs out, `card` still has the number of the last one; 0 means that the walk
        // itself has ended. The key has to be cleared along with the archive, for it means nothing
        // in the next one.
        if (card == 0) {
            archives.pop_back();
            behind.clear();
        }
    }
    return result.ok() ? transaction.commit() : result;
}

}
