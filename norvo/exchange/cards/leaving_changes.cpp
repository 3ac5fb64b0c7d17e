/*
 * Gathers the changes of cards that wait to leave a company, archive by archive, and writes them
 * as lines into one file. For each archive an object reads the waiting notes, boils them down to
 * what each card needs now, and keeps the places of those notes. The lines then go out in an order
 * in which new cards come before those that name them, followed by the prices and at last the
 * deletions. Only when the file is committed are the notes forgotten, in one transaction, so a
 * failure before that leaves them waiting for the next run.
 */
#include "norvo/exchange/cards/leaving_changes.h"

#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/change_lines.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/list_prices.h"
#include "norvo/exchange/cards/rows_of_both.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/company_turns.h"
#include "records/DBLI.h"
#include "records/DBMG.h"

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <set>

namespace norvo {

namespace {

// What leaves about one card. A card can have two of these, one with its code there and one with
// its change. `action` only views a word of card_change, so it stays good after the note it came
// from is gone.
struct Change {
    std::string_view action;
    std::int32_t card = 0;
    std::vector<std::byte> record;
    // Behind its columns: which of them were changed, all changes that a new or deleted card had, or its code
    // there.
    std::string more = {};
    CardRows rows = {};
};

static bool is_of_code(const Change& change)
{
    return change.action == card_change::has_code;
}

using NewCards = std::set<std::pair<Code, std::string>>;  // by their codes

// gather() has to come first, since everything else works on what it found. write_ready() takes
// changes out of `kept` as it writes them, while `gone` and `places` stay as they are until the
// end.
class ChangesOfArchive {
public:
    ChangesOfArchive(const archinfo& archive, int company)
        : archive(archive)
        , stored(*database::find_archive(archive.code))
        , company(company)
    {
    }

    // Of many changes of a card the last one counts. Who finds a new card under a code that was deleted
    // changes the old one.
    Result gather()
    {
        // A map by card number, so that `kept` and `gone` start in a fixed order whatever the
        // order of the notes.
        std::map<std::int32_t, Noted> cards;
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(archive.code, waiting)).ok())
            if (is_card_change(waiting.text)) {
                // Only notes that tell of a card are remembered here, so forget() leaves the
                // others of this archive waiting.
                places.push_back(waiting.place);
                cards[waiting.card].add(waiting.text);
            }
        if (found != database::code::nothing_found)
            return found;
        std::set<std::string> freed;
        for (auto& [card, noted] : cards) {
            if (noted.deleted.empty())
                continue;
            // The note may hold fewer bytes than a record. Filled up with zeros, it can be read at
            // the offset of each key, here and in mark_of_change().
            noted.deleted.resize(stored.length);
            const ConstBytes code = code_of(stored, noted.deleted);
            // Card 5 with code A1 was deleted and card 9 now has A1: the code goes into `freed`,
            // no deletion leaves, and read_card() sends card 9 as a change of A1. Without this the
            // others would delete a card that is in use here.
            if (ZRTKeyExists(archive.code, shared_key(stored, noted.deleted), code))
                freed.insert(text_of(code));
            else if (std::string known; mark_of_card(archive.code, card, &known).ok())
                gone.push_back(
                    {card_change::deleted, card, std::move(noted.deleted), FieldChanges(known).text()});
        }
        // What stands below a code begins with it, and goes first.
        std::ranges::stable_sort(gone, std::greater(),
            [this](const Change& change) { return text_of(code_of(stored, change.record)); });
        for (const auto& [card, noted] : cards)
            if (const Result read = read_card(card, noted, freed); !read.ok())
                return read;
        // The code of a lost card may be that of another one there.
        std::ranges::stable_partition(kept, is_of_code);
        return read_rows();
    }

    // To be called for all archives before the first write_ready(), because a card can name a new
    // one of an archive that has its turn later. Changed cards aren't awaited.
    void add_new_to(NewCards& awaited) const
    {
        for (const Change& change : kept)
            if (change.action == card_change::added || change.action == card_change::had)
                awaited.emplace(archive.code, text_of(code_of(stored, change.record)));
    }

    // Those that name none of the awaited ones, which they aren't themselves any more. False: there are none.
    bool write_ready(NewCards& awaited, std::string& text)
    {
        std::vector<Change> ready;
        std::vector<Change> later;
        for (Change& change : kept) {
            // A card that names its own code, as its own group for instance, would otherwise wait
            // for itself.
            const std::pair own(archive.code, text_of(code_of(stored, change.record)));
            const auto is_awaited = [&](ConstBytes record, const database::Reference& one) {
                const std::pair named(one.archive, text_of(code_named(one, record)));
                return named != own && awaited.contains(named);
            };
            const auto names_awaited = [&](const database::Archive& of, ConstBytes record) {
                return std::ranges::any_of(
                    of.references, [&](const database::Reference& one) { return is_awaited(record, one); });
            };
            // A card waits for what it names itself and for what its rows name. For a price list
            // the code at LILR is looked up as that of another price list.
            const bool waits = names_awaited(stored, change.record)
                || (archive.code == DBLI::code && is_awaited(change.record, {DBLI::code, DBLI::LILR.offset}))
                || std::ranges::any_of(change.rows,
                    [&](ConstBytes row) { return names_awaited(*database::find_archive(stored.rows), row); });
            // Erased at once, so that a later change in the same pass can already name this card.
            // A line that only tells the code there doesn't count: the added card of that code may
            // still be waiting.
            if (!waits && !is_of_code(change))
                awaited.erase(own);
            (waits ? later : ready).push_back(std::move(change));
        }
        kept = std::move(later);
        write(ready, text);
        return !ready.empty();
    }

    void write(const std::vector<Change>& changes, std::string& text) const
    {
        // Without changes not even the column names are written. Otherwise each batch begins with
        // them again, since lines of other archives may stand between two batches.
        if (changes.empty())
            return;
        const IEMType type = columns_of_cards(archive.code);
        text += names_of_columns(archive.code, type, variant_of(archive.code));
        if (leaves_with_rows(archive.code))
            text += names_of_columns(archive.code, type, variant_of_rows);
        for (const Change& change : changes) {
            // The same mark ends the card's line and those of all its rows, which come before it.
            const std::string mark
                = '\t' + HeadMark {mark_of_change(change), company, sum_of_columns(type)}.text() + '\r';
            const auto add = [&](std::string_view action, const Kt2Image& image, int variant) {
                text += formatted("%s\t%s\t%d\r", std::string(action), code_text(archive.code), company);
                ignore(IEMExpTypeVariant(type, image, variant, text), "the type has these columns");
                // The last character goes so that `more` and the mark follow in the same line; the
                // mark brings its own '\r'.
                text.pop_back();
            };
            for (std::vector<std::byte> row : change.rows) {
                add(card_change::row, {archive.row_layout, row}, variant_of_rows);
                text += mark;
            }
            std::vector<std::byte> record = change.record;
            add(change.action, LockCard(archive, record), variant_of(archive.code));
            text += (change.more.empty() ? "" : '\t' + change.more) + mark;
        }
    }

    Result forget() const
    {
        for (const std::int32_t place : places)
            if (const Result forgotten = forget_leaving_card(archive.code, place); !forgotten.ok())
                return forgotten;
        return 0;
    }

    bool has_any() const { return !places.empty(); }
    const archinfo& archive;
    std::vector<Change> kept;
    std::vector<Change> gone;

private:
    // What waits of a card.
    struct Noted {
        std::string_view action;  // empty: it is gone, or nothing was changed
        FieldChanges changes;
        std::string code_there;
        std::vector<std::byte> deleted;

        // Notes come in one after the other and change the state. Added, then changed, stays
        // added; had, then changed, stays had; added, then deleted, leaves nothing. Added, then a
        // code there, then changed, becomes a change with that code.
        void add(std::string_view text)
        {
            // The action is cut off at the length of `deleted`, so all actions must be that long.
            // `now` views the note, which the next one overwrites: `action` is therefore set from
            // the constants and not from `now`.
            const std::string_view now = text.substr(0, card_change::deleted.size());
            text.remove_prefix(now.size());
            const bool is_new = action == card_change::added;
            if (now == card_change::has_code) {
                code_there = text;
                if (is_new)  // here alone: it is theirs
                    action = {};
            } else if (now == card_change::had) {
                if (!is_new) {
                    action = card_change::had;
                    changes.add(FieldChanges(text));
                }
            } else if (now == card_change::deleted) {
                const auto record = std::as_bytes(std::span(text));
                if (!is_new)  // else nobody else has ever known it
                    deleted.assign(record.begin(), record.end());
                action = {};
            } else if (!is_new) {
                if (now == card_change::added || action != card_change::had)
                    action = now == card_change::added ? card_change::added : card_change::changed;
                changes.add(FieldChanges(text));
            }
        }
    };

    Result read_card(std::int32_t card, const Noted& noted, const std::set<std::string>& freed)
    {
        if (noted.action.empty() && noted.code_there.empty())
            return 0;
        std::vector<std::byte> record(stored.length);
        const Result read = ZRTGetRecordFromRecID(archive.code, card, record);
        // The card has been deleted since, which is no failure: its deletion is handled in
        // gather().
        if (!read.ok())
            return read == database::code::key_not_found ? Result(0) : read;
        if (!noted.code_there.empty())
            kept.push_back({card_change::has_code, card, record, noted.code_there});
        // This goes before the noted action: even a card noted as added leaves as changed when it
        // has taken over a deleted card's code.
        const bool was_another = freed.contains(text_of(code_of(stored, record)));
        if (was_another)
            kept.push_back({card_change::changed, card, std::move(record)});
        else if (noted.action == card_change::added || noted.action == card_change::had)
            return keep_with_all_changes(card, noted, std::move(record));
        else if (!noted.action.empty())
            kept.push_back({card_change::changed, card, std::move(record), noted.changes.text()});
        return 0;
    }

    Result read_rows()
    {
        // Runs last in gather(), when `kept` is complete, so that write_ready() can also look at
        // what the rows name.
        for (Change& change : kept) {
            if (!has_rows_of_both(archive.code, change.record))
                continue;
            Card card(archive);
            if (const Result read = DBXReadFiles(card, change.card); !read.ok())
                return read;
            change.rows.assign(card.all_rows().begin(), card.all_rows().end());
        }
        return 0;
    }

    // The other side looks which of them it lacks, and knows them when it deletes the card.
    Result keep_with_all_changes(std::int32_t card, const Noted& noted, std::vector<std::byte> record)
    {
        std::string known;
        const Result read = mark_of_card(archive.code, card, &known);
        FieldChanges all = noted.changes;
        all.add(FieldChanges(known));
        if (archive.code == DBMG::code && noted.action == card_change::added
            && find_listed_article(RecordView<DBMG::Stored>(record)) == card)
            all.listed = moment_in(record, database::card_header::created);
        kept.push_back({noted.action, card, std::move(record), all.text()});
        // Only a negative code counts as a failure and ends gather(); a positive one becomes 0 and
        // the card leaves with the changes that were noted.
        return std::min(read.code, 0);
    }

    // The header has the moment of the last change. Two new cards may have one number, and one second, when a
    // copy was taken back between them: they differ by name, and two changes of one card by what it holds.
    std::string mark_of_change(const Change& change) const
    {
        constexpr std::size_t header = 22;
        MarkSum sum;
        sum.add(archive.code);
        // With the action in the sum, the two lines that one card can have, its code there and its
        // change, get different marks.
        sum.add(std::as_bytes(std::span(change.action)));
        sum.add(ConstBytes(change.record).first(header));
        for (const database::Key& key : stored.keys | std::views::take(2))
            for (const database::Segment& part : key.segments)
                sum.add(ConstBytes(change.record).subspan(part.offset, part.length));
        sum.add(std::as_bytes(std::span(change.more)));
        if (change.action == card_change::changed)
            sum.add(change.record);
        return sum.digits(16);
    }

    const database::Archive& stored;
    const int company;
    std::vector<std::int32_t> places;
};

}

// What others name comes before them: tables, accounts, banks, agents, price lists, customers, articles.
static int rank_of(Code archive)
{
    static constexpr Code in_order[]
        = {id("DBBA"), id("DBSK"), id("DBBZ"), id("DBAG"), id("DBLI"), id("DBCF"), id("DBPE"), id("DBMG")};
    if (code_text(archive).starts_with("TB"))
        return 0;
    // DBBA gives 1 and DBMG 8. An archive that isn't listed is found at the end and gives 9, so it
    // comes last.
    const auto place = std::ranges::find(in_order, archive);
    return 1 + static_cast<int>(place - std::begin(in_order));
}

// Whom a card names comes before it, also when he is younger, or of a later archive.
static void write_in_turns(std::vector<ChangesOfArchive>& all, std::string& text)
{
    NewCards awaited;
    for (const ChangesOfArchive& changes : all)
        changes.add_new_to(awaited);
    // If A names the new card B and stands before it, the first pass writes B and the second A.
    // Each pass that goes on has written at least one change, so this ends. `|=` calls every
    // archive in each pass, where `||` would skip those after the first success.
    for (bool goes_on = true; goes_on;) {
        goes_on = false;
        for (ChangesOfArchive& changes : all)
            goes_on |= changes.write_ready(awaited, text);
    }
    for (const ChangesOfArchive& changes : all)
        changes.write(changes.kept, text);  // they name each other
}

// Empty text succeeds without touching a file. The folder and the name are joined as they are, so
// the folder has to end with its separator.
Result send_lines(std::string_view name, std::string_view text)
{
    if (text.empty())
        return 0;
    std::string folder;
    if (const Result found = outgoing_folder(folder); !found.ok())
        return found;
    OutFile file(folder + std::string(name));
    if (const Result opened = file.go_on(); !opened.ok())
        return opened;
    file.write(text);
    return file.commit();
}

static Result export_changes_of(int company)
{
    // Companies count from 0 here and in the lines, but from 1 for the session.
    const ProgramSession session(company + 1);
    if (!session.result().ok())
        return session.result();
    std::vector<const archinfo*> archives;
    for (const auto& archive : zrt_udp.registry)
        if (leaves_when_changed(archive->code))
            archives.push_back(archive.get());
    std::ranges::stable_sort(archives, {}, [](const archinfo* one) { return rank_of(one->code); });
    std::vector<ChangesOfArchive> all;
    LeavingPrices prices;
    if (const Result gathered = prices.gather(); !gathered.ok())
        return gathered;
    for (const archinfo* const archive : archives) {
        ChangesOfArchive changes(*archive, company);
        if (const Result gathered = changes.gather(); !gathered.ok())
            return gathered;
        // Each price list whose card leaves, new or changed, takes all its prices along. That is
        // why `prices` is gathered before the archives and written after them.
        if (archive->code == DBLI::code)
            for (const Change& list : changes.kept) {
                const std::int32_t number = RecordView<DBLI::Stored>(list.record)[DBLI::LINR];
                if (const Result added = prices.add_all_of(number); !added.ok())
                    return added;
            }
        // Asks for notes and not for lines: a card that was added and deleted again gives no line,
        // but its notes have to be forgotten too.
        if (changes.has_any())
            all.push_back(std::move(changes));
    }
    if (all.empty() && !prices.has_any())
        return 0;
    std::string text;
    write_in_turns(all, text);
    if (const Result written = prices.write(company, text); !written.ok())
        return written;
    // Backwards through the ranks, so that articles are deleted before the customers, price lists
    // and tables that they may name.
    for (auto changes = all.rbegin(); changes != all.rend(); ++changes)
        changes->write(changes->gone, text);
    if (!text.empty())
        text.append(codes_are_theirs).append(1, '\r');
    if (const Result sent = send_lines(file_of_changes, text); !sent.ok())
        return sent;
    // Begins after the file is committed. Cards and prices are forgotten together, and an early
    // return leaves without the commit.
    Transaction transaction;
    for (const ChangesOfArchive& changes : all)
        if (const Result forgotten = changes.forget(); !forgotten.ok())
            return forgotten;
    const Result forgotten = prices.forget();
    return forgotten.ok() ? transaction.commit() : forgotten;
}

// A company that fails doesn't keep the next ones from their turn. The answer is the first
// failure: if company 0 fails and 1 succeeds, it is that of 0.
Result export_changed_cards()
{
    Result first;
    for (int company = 0; company < number_of_companies(); ++company)
        if (const Result exported = export_changes_of(company); first.ok())
            first = exported;
    return first;
}

}
