/*
 * Writes cards as text for the other installation and keeps account of what has left. Cards come
 * from two sources: those above the counter in the company's status, and those that
 * let_card_leave() has put on the waiting list. An export first marks the new cards of all
 * archives that are switched on; then one Export for each archive gathers both sources, sends the
 * file, and only afterwards stores the new counter and list. The work is done on the company at
 * work, so the loops over companies switch to each with CompanyAtWork before they touch its cards.
 */
#include "norvo/exchange/cards/saved_cards.h"

#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/company_at_work.h"
#include "norvo/exchange/cards/delivered_orders.h"
#include "norvo/exchange/cards/leaving_changes.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/exchange/cards/moved_goods.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBPN.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

const ExchangedArchive* exchanged(Code archive)
{
    const auto found = std::ranges::find(exchanged_archives, archive, &ExchangedArchive::code);
    return found == std::end(exchanged_archives) ? nullptr : &*found;
}

// Goes by the status of the company at work; an archive that isn't in the table is refused before
// its bit is asked for.
bool is_exchanged(Code archive)
{
    const ExchangedArchive* const known = exchanged(archive);
    return known
        && (static_cast<std::uint32_t>(company_status()[SYST::exported_archives]) & known->switched_on) != 0;
}

// ---- One card

static EntryWriter entry_writer = nullptr;

void install_entry_writer(EntryWriter writer)
{
    entry_writer = writer;
}

// Both the option and an installed writer are needed. With the option alone entries leave in the
// usual format, and add_card_to() may call the writer without asking again.
bool is_for_other_program(Code archive)
{
    return archive == DBPN::code && entry_writer && is_on(entries_for_other_program);
}

// A delivery note that was invoiced before it left has given up its movement, which the counter may have
// passed by: the note takes the goods along, unless somebody has made others of them.
static Result add_stored_document_to(std::string& text, const archinfo& archive, Card document,
    const IEMType& type, CardLines lines, const std::string& mark)
{
    RecordRef<DBDF::Stored> head(document.bytes());
    const Result movement = mark_moved_goods(head, mark);
    if (!movement.ok())
        return movement;
    if (head[DBDF::moved_elsewhere] && movement > 0) {
        // Three ways lead on from here. If the movement's rows are no longer those of the note and
        // movements are exchanged, the movement is handed over itself and the note keeps its flag.
        // Otherwise the flag is cleared: the note names the movement where the rows still agree,
        // and 0 where they don't.
        const bool is_changed = !has_rows_of(movement, document.number());
        if (is_changed && is_exchanged(DBMV::code)) {
            if (const Result waits = let_card_leave(DBMV::code, movement); !waits.ok())
                return waits;
        } else {
            head.set(DBDF::moved_elsewhere, false);
            lines.movement = is_changed ? 0 : movement.code;
        }
    }
    return std_md_export(archive, document, type, text, lines);
}

// Without a mark it has that of a stored card, or a new one. `home`: what it awaits, where it goes home.
static Result add_card_to(std::string& text, const archinfo& archive, Card& card, const IEMType& type,
    DocumentsOwing& owing, const std::string& mark_of_it = {}, const NamesByRow* home = nullptr,
    ConstBytes document = {})
{
    // Entries for the other program and cards of archives without rows take their own ways out
    // before a mark is looked up, so neither gets a HeadMark or CardLines.
    if (is_for_other_program(archive.code))
        return entry_writer(card, document, text);
    if (!archive.definition->rows)
        return IEMExpType(type, card.image(), text);
    HeadMark mark {mark_of_it, zrt_udp.company, sum_of_columns(type), home != nullptr};
    if (mark_of_it.empty())
        if (const Result marked = mark_of(archive.code, card.number(), mark.card); !marked.ok())
            return marked;
    CardLines lines {.lots = true, .shares = true, .mark = mark.text(), .names_cards = true};
    if (home)
        lines.awaited = *home;
    // An Export passes the same `owing` for all its orders, while a card that is handed over
    // singly begins with an empty one. This has to succeed before any line of the order is
    // written.
    if (archive.code == DBOR::code && is_exchanged(DBDF::code))
        if (const Result left = leave_to_its_invoices(card, owing); !left.ok())
            return left;
    // Only a document that lies in the archive and brings no mark of its own can take its movement
    // along; one just built, with number 0, is written as it is.
    return archive.code == DBDF::code && card.number() != 0 && mark_of_it.empty()
        ? add_stored_document_to(text, archive, card, type, lines, mark.card)
        : std_md_export(archive, card, type, text, lines);
}

// The comments that say how this text is to be read. Entries have the columns of each of their types.
static std::string names_for(const archinfo& archive, const IEMType& type, std::string_view text)
{
    if (!archive.definition->rows || is_for_other_program(archive.code))
        return {};
    std::string names;
    // Heads have the odd types and their rows the even ones that follow: a line that begins with 3
    // and a tab brings the names for 3 and 4. It has to stand at the start of the text or behind a
    // line end, so a line of type 13 isn't taken for one of type 3.
    for (int head = 1; head <= std::ssize(type.variants); head += 2)
        if (const std::string line = std::to_string(head) + '\t';
            text.starts_with(line) || text.find('\r' + line) != text.npos)
            names += names_of_columns(archive.code, type, head)
                + names_of_columns(archive.code, type, head + 1);
    return names.append(codes_are_theirs).append(1, '\r');
}

// The text is written now and waits as it is, with the names of its columns in front, so later
// changes of the card don't reach it. If writing fails, nothing is put on the list. `waits_as` is
// the number it waits under, which needn't be the card's own.
static Result let_lines_leave(const archinfo& archive, Card& card, std::int32_t waits_as,
    const std::string& mark, const NamesByRow* home = nullptr, ConstBytes document = {})
{
    std::string text;
    const IEMType type = columns_of_cards(archive.code);
    DocumentsOwing owing;
    const Result written = add_card_to(text, archive, card, type, owing, mark, home, document);
    return written.ok() ? let_card_leave(archive.code, waits_as, names_for(archive, type, text) + text)
                        : written;
}

Result export_current_arch(const archinfo& archive, Card& card, ConstBytes document)
{
    return let_lines_leave(archive, card, card.number(), {}, nullptr, document);
}

Result send_card_home(const archinfo& archive, Card& card, const NamesByRow& awaited)
{
    // The address is passed even if `awaited` is empty: that it isn't null is what tells
    // add_card_to() that the card goes home.
    return let_lines_leave(archive, card, card.number(), {}, &awaited);
}

Result let_built_card_leave(
    const archinfo& archive, Card& card, std::int32_t built_of, const std::string& mark)
{
    // The given mark keeps add_card_to() from looking one up, and from treating a document as a
    // stored one.
    return let_lines_leave(archive, card, -built_of, mark);
}

static bool comes_from_year_before(Code archive, ConstBytes head)
{
    return archive == DBPN::code
        ? RecordView<DBPN::Stored>(head)[DBPN::opens_year]
        : archive == DBMV::code && RecordView<DBMV::Stored>(head)[DBMV::carries_over];
}

// Another program makes no entries of its own, but it turns its year too.
bool stays_here(Code archive, ConstBytes head)
{
    return comes_from_year_before(archive, head)
        || (!is_for_other_program(archive) && is_made_by_another(archive, head));
}

// ---- All that haven't left

bool leaves_later(Code archive, std::int32_t card)
{
    // is_exchanged() has to come first, as exchanged() gives null for archives outside the table.
    // Cards that came from there also lie above the counter, but they don't leave again.
    return is_exchanged(archive) && card > company_status()[exchanged(archive)->last_exported]
        && has_arrived(archive, card) == 0;
}

std::string lines_that_have_left(const archinfo& archive, std::int32_t number)
{
    // An empty text also stands for a card that can't be read or written, so a caller can't tell a
    // failure from a card that hasn't left.
    if (!is_exchanged(archive.code) || is_for_other_program(archive.code)
        || leaves_later(archive.code, number))
        return {};
    Card card(archive);
    if (!DBXReadFiles(card, number).ok() || !is_final(archive.code, card.bytes())
        || stays_here(archive.code, card.bytes()))
        return {};
    std::string text;
    const IEMType type = columns_of_cards(archive.code);
    const Result written = archive.definition->rows
        ? std_md_export(archive, card, type, text, {.lots = true, .shares = true})
        : IEMExpType(type, card.image(), text);
    return written.ok() ? text : std::string();
}

namespace {

// Above the counter, which then stands at `last`.
struct NewCards {
    std::vector<std::int32_t> numbers;
    std::int32_t last = 0;
};

}

static Result find_new_cards(const archinfo& archive, const ExchangedArchive& exchange, NewCards& cards)
{
    // Read afresh, so that the walk doesn't begin at a counter from an earlier moment.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    cards.last = company_status()[exchange.last_exported];
    const std::int32_t first = cards.last + 1;
    std::vector<std::byte> head(static_cast<std::size_t>(archive.record_length));
    // Begins just above the counter and goes up by number. Number 0 ends the loop both at the end
    // of the archive and after an error; walk.result() tells which.
    database::Walk walk(archive.code, 1, std::as_bytes(std::span(&first, 1)));
    while (const std::int32_t number = walk.next(head)) {
        const Result came = has_arrived(archive.code, number);
        if (!came.ok())
            return came;
        // The counter also passes cards that came from there or stay here, so they aren't looked
        // at again. From 120, with 121 and 123 made here and 122 arrived, `numbers` gets 121 and
        // 123 and `last` becomes 123. Drafts are among the numbers too; Export sorts them out.
        cards.last = number;
        if (came == 0 && !stays_here(archive.code, head))
            cards.numbers.push_back(number);
    }
    return walk.result();
}

// Of all archives before any of them leaves: they name each other by their marks.
static Result mark_new_cards(std::uint32_t switched_on, std::map<Code, NewCards>& all)
{
    for (const ExchangedArchive& one : exchanged_archives) {
        const archinfo* const archive
            = one.switched_on & switched_on ? archive_to_exchange(one.code) : nullptr;
        if (!archive)
            continue;
        NewCards& cards = all[one.code];
        Result result = find_new_cards(*archive, one, cards);
        if (result.ok() && one.code != DBLO::code)  // lots are named by their codes
            result = give_marks(one.code, cards.numbers);
        if (result.ok() && one.code == DBDF::code)
            result = mark_moved_goods(cards.numbers);
        // One failure ends it for all archives, since cards of the others may name those that have
        // no mark yet.
        if (!result.ok())
            return result;
    }
    return 0;
}

namespace {

// One run for one archive. Texts that were handed over earlier already have the names of their
// columns and are kept apart from `text`, which gets its names when it is sent. `left` and
// `waiting_now` only collect what note() is to store once the file is out.
class Export {
public:
    explicit Export(const archinfo& archive)
        : archive(archive)
        , type(columns_of_cards(archive.code))
    {
    }

    // Without new cards only what was handed over leaves.
    Result run(const ExchangedArchive* with_new_cards, const NewCards& cards = {})
    {
        Result result = take_waiting(with_new_cards != nullptr);
        last = cards.last;
        // A new card that is still a draft, or can't be written now, moves to the waiting list,
        // because the counter passes it all the same.
        for (const std::int32_t number : cards.numbers)
            if (!take(number))
                waiting_now.push_back(number);
        const ExchangedArchive* const known = exchanged(archive.code);
        // The file first: what breaks off in between sends the same cards once more, with the same marks.
        if (result.ok() && !(text.empty() && handed_over.empty()))
            result = send_lines(
                known ? known->file : "exp.txt", handed_over + names_for(archive, type, text) + text);
        return result.ok() ? note(with_new_cards) : result;
    }

private:
    // Drafts of an archive that is switched off by now don't wait any more.
    Result take_waiting(bool is_switched_on)
    {
        std::set<std::int32_t> seen;
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(archive.code, waiting)).ok()) {
            // These belong to export_changed_cards() and stay on the list.
            if (is_card_change(waiting.text))
                continue;
            // What has a text leaves as it is, even if the archive is switched off. Without a text
            // only the number was noted, and the card is read now. If draft 88 was noted twice and
            // isn't final yet, its first place stays and the second is forgotten, so one is left
            // to wait.
            if (!waiting.text.empty())
                handed_over += waiting.text;
            else if (is_switched_on && seen.insert(waiting.card).second && !has_left(waiting.card))
                continue;
            left.push_back(waiting.place);
        }
        // Finding nothing more is the regular end of the list, not a failure.
        return found == database::code::nothing_found ? Result(0) : found;
    }

    // One that was deleted meanwhile doesn't wait any more either.
    bool has_left(std::int32_t number) { return !exists(archive.code, number) || take(number); }

    // False: it is a draft, or can't be read now. Then it waits, and the others go.
    bool take(std::int32_t number)
    {
        Card card(archive);
        // If this card fails halfway, the text is cut back to this length; the lines of the cards
        // before it stay whole.
        const std::size_t before = text.size();
        Result added = DBXReadFiles(card, number);
        if (added.ok() && !is_final(archive.code, card.bytes()))
            return false;
        if (added.ok())
            added = add_card_to(text, archive, card, type, owing);
        if (added.ok())
            return true;
        text.resize(before);
        Kt2Err(added, id("IEXP"), code_text(archive.code) + ' ' + std::to_string(number), 0);
        return false;
    }

    Result note(const ExchangedArchive* with_new_cards) const
    {
        // Nothing can be in `waiting_now` here either, since it is filled from new cards alone.
        if (left.empty() && !with_new_cards)
            return 0;
        // List and counter are stored together, and each failure returns before the commit. A
        // counter without its list would lose the drafts that it has passed.
        Transaction transaction;
        Result result;
        for (const std::int32_t place : left)
            if (result = forget_leaving_card(archive.code, place); !result.ok())
                return result;
        for (const std::int32_t card : waiting_now)
            if (result = let_card_leave(archive.code, card); !result.ok())
                return result;
        if (with_new_cards && company_status()[with_new_cards->last_exported] != last) {
            company_status().set(with_new_cards->last_exported, last);
            if (result = ZRTWrite_Systatus(zrt_udp.status); !result.ok())
                return result;
        }
        return transaction.commit();
    }

    const archinfo& archive;
    const IEMType type;
    DocumentsOwing owing;
    std::string text;
    std::string handed_over;                // with the names of its columns
    std::vector<std::int32_t> left;         // places of those that waited
    std::vector<std::int32_t> waiting_now;  // from now on
    std::int32_t last = 0;
};

}

Result export_batch(Code archive)
{
    const archinfo* const known = archive_to_exchange(archive);
    const CompanyAtWork company(zrt_udp.company);
    std::map<Code, NewCards> cards;
    Result result = company.result();
    const ExchangedArchive* const exchange = exchanged(archive);
    // All archives that are switched on get their marks, though only one is exported, because its
    // cards may name theirs. The bit of the archive asked for is added, so its new cards are found
    // even if it isn't switched on.
    if (result.ok())
        result = mark_new_cards(static_cast<std::uint32_t>(company_status()[SYST::exported_archives])
                | (exchange ? exchange->switched_on : 0),
            cards);
    return result.ok() && known ? Export(*known).run(exchange, cards[archive]) : result;
}

// Changes of cards don't count, as an Export would leave them where they are. An error while
// reading ends the loop like an empty list.
static bool waits_to_leave(Code archive)
{
    WaitingCard waiting;
    while (next_leaving_card(archive, waiting).ok())
        if (!is_card_change(waiting.text))
            return true;
    return false;
}

// Of the company at work. Whoever lets a card leave needn't have its archive switched on.
static void export_company(std::uint32_t switched_on)
{
    const auto tell = [](Code archive, Result result) {
        if (!result.ok())
            Kt2Err(result, id("IEXP"), code_text(archive), 0);
    };
    const auto is_switched_on
        = [switched_on](const ExchangedArchive* one) { return one && (switched_on & one->switched_on); };
    std::map<Code, NewCards> cards;
    // Without all marks nothing of this company leaves. After this point a failure is told for its
    // archive and the next one goes on.
    if (const Result marked = mark_new_cards(switched_on, cards); !marked.ok())
        return tell(0, marked);
    for (const ExchangedArchive& one : exchanged_archives)
        if (const archinfo* const archive = archive_to_exchange(one.code); archive && is_switched_on(&one))
            tell(one.code, Export(*archive).run(&one, cards[one.code]));
    // Now those that are switched off or not in the table, if something waits there. Without new
    // cards their handed-over texts leave and their waiting drafts are dropped.
    for (const auto& archive : zrt_udp.registry)
        if (!is_switched_on(exchanged(archive->code)) && waits_to_leave(archive->code))
            tell(archive->code, Export(*archive).run(nullptr));
}

// One that nobody has opened and that exchanges nothing costs hardly a look.
static bool has_something_to_send(int company, std::uint32_t& switched_on)
{
    // Companies count from 0, but sessions and status records from 1: company 2 has status 3. If
    // the session doesn't open, `switched_on` keeps the caller's 0.
    const ProgramSession session(company + 1);
    if (!session.result().ok())
        return false;
    const auto status = record_by_id<SYST::Stored>(company + 1);
    switched_on = static_cast<std::uint32_t>(status[SYST::exported_archives]);
    return switched_on != 0 || std::ranges::any_of(zrt_udp.registry, [](const auto& archive) {
        return waits_to_leave(archive->code);
    });
}

void mark_saved_cards()
{
    if (!company_is_open() || !holds_the_archive())
        return;
    const Unattended nobody;
    for (int company = 0; company < number_of_companies(); ++company) {
        std::uint32_t switched_on = 0;
        // A company that only has cards on the waiting list is passed over: marks are given here
        // to those above the counter, which are looked for in archives that are switched on.
        if (!has_something_to_send(company, switched_on) || switched_on == 0)
            continue;
        const CompanyAtWork at_work(company);
        std::map<Code, NewCards> cards;
        if (at_work.result().ok())
            ignore(mark_new_cards(switched_on, cards), "they get their marks when they leave");
    }
}

void export_saved_cards()
{
    if (!company_is_open() || !holds_the_archive())
        return;
    const Unattended nobody;
    if (const Result asked = ask_for_lost_cards(); !asked.ok())
        return Kt2Err(asked, id("IEXP"), {}, 0);
    // First the customers and articles, then what names them: it stays here while they can't leave.
    if (const Result changes = export_changed_cards(); !changes.ok())
        return Kt2Err(changes, id("IEXP"), {}, 0);
    for (int company = 0; company < number_of_companies(); ++company) {
        std::uint32_t switched_on = 0;
        // Here a company with everything switched off still counts if something waits to leave.
        if (!has_something_to_send(company, switched_on))
            continue;
        const CompanyAtWork at_work(company);
        if (at_work.result().ok())
            export_company(switched_on);
    }
}

// ---- Switching it on

static Result last_number(Code archive, std::int32_t& last)
{
    ArchiveStatus status;
    const Result read = read_archive_status(archive, status);
    last = status.last_id;
    return read;
}

// Whoever makes one of these final lets it leave.
static Result let_drafts_leave(const ExchangedArchive& exchange)
{
    if (exchange.code != DBDF::code && exchange.code != DBOR::code && exchange.code != DBAQ::code)
        return 0;
    std::vector<std::byte> head(database::find_archive(exchange.code)->length);
    database::Walk walk(exchange.code, 1);
    while (const std::int32_t number = walk.next(head)) {
        if (is_final(exchange.code, head))
            continue;
        if (const Result noted = let_card_leave(exchange.code, number); !noted.ok())
            return noted;
    }
    return walk.result();
}

Result begin_exports(RecordRef<SYST::Stored> status, std::uint32_t before)
{
    const std::uint32_t now = static_cast<std::uint32_t>(status[SYST::exported_archives]);
    for (const ExchangedArchive& archive : exchanged_archives) {
        // Only bits that are new: from 0x01 to 0x05 this leaves 0x04, so the archive that was on
        // before keeps its counter.
        if (!(now & ~before & archive.switched_on))
            continue;
        std::int32_t last = 0;
        if (const Result read = last_number(archive.code, last); !read.ok())
            return read;
        if (const Result noted = let_drafts_leave(archive); !noted.ok())
            return noted;
        // The last number in use becomes the counter, also when an archive is switched on again:
        // what was made final in between doesn't leave. Only the given record is changed here;
        // storing it is up to the caller.
        status.set(archive.last_exported, last);
    }
    return 0;
}

bool another_company_exports()
{
    for (int company = 0; company < number_of_companies(); ++company) {
        if (company == zrt_udp.company)
            continue;
        // A status that can't be read counts as exporting, and so does a single bit, whichever
        // archive it is for.
        const auto status = record_by_id<SYST::Stored>(company + 1);
        if (!status || status[SYST::exported_archives] != 0)
            return true;
    }
    return false;
}

}
