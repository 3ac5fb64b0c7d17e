#include "norvo/exchange/cards/changed_cards.h"

#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/company_at_work.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "records/DBCF.h"
#include "records/DBMG.h"

#include <algorithm>
#include <charconv>
#include <ctime>
#include <limits>
#include <map>
#include <ranges>
#include <set>

namespace norvo {

// Articles have rows, and so a number before their first column; the rows themselves stay here.
static int variant_of(Code archive)
{
    return archive == DBMG::code ? 1 : -1;
}

// The first field of the first key, by which both sides know the card.
static ConstBytes code_of(const database::Archive& archive, ConstBytes record)
{
    const database::Segment& code = database::key_of(archive, 1).segments.front();
    return record.subspan(code.offset, code.length);
}

static std::string text_of(ConstBytes bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// ---- Out

namespace {

struct Change {
    std::string_view action;
    std::int32_t card = 0;
    std::vector<std::byte> record;
    // Behind its columns: which of them were changed, all changes that a deleted card had, or its code there.
    std::string more = {};
};

using NewCards = std::set<std::pair<Code, std::string>>;  // by their codes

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
        std::map<std::int32_t, Noted> cards;
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(archive.code, waiting)).ok())
            if (is_card_change(waiting.text)) {
                places.push_back(waiting.place);
                cards[waiting.card].add(waiting.text);
            }
        if (found != database::code::nothing_found)
            return found;
        std::set<std::string> freed;
        for (auto& [card, noted] : cards) {
            if (noted.deleted.empty())
                continue;
            noted.deleted.resize(stored.length);
            const ConstBytes code = code_of(stored, noted.deleted);
            if (ZRTKeyExists(archive.code, 1, code))
                freed.insert(text_of(code));
            else if (std::string known; mark_of_card(archive.code, card, &known).ok())
                gone.push_back(
                    {card_change::deleted, card, std::move(noted.deleted), FieldChanges(known).text()});
        }
        for (const auto& [card, noted] : cards)
            if (const Result read = read_card(card, noted, freed); !read.ok())
                return read;
        return 0;
    }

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
            const std::pair own(archive.code, text_of(code_of(stored, change.record)));
            const bool waits = std::ranges::any_of(stored.references, [&](const database::Reference& one) {
                const std::size_t length
                    = database::key_of(*database::find_archive(one.archive), 1).segments[0].length;
                const std::pair named(
                    one.archive, text_of(ConstBytes(change.record).subspan(one.offset, length)));
                return named != own && awaited.contains(named);
            });
            if (!waits)
                awaited.erase(own);
            (waits ? later : ready).push_back(std::move(change));
        }
        kept = std::move(later);
        write(ready, text);
        return !ready.empty();
    }

    void write(const std::vector<Change>& changes, std::string& text) const
    {
        if (changes.empty())
            return;
        const IEMType type = columns_of_cards(archive.code);
        text += names_of_columns(archive.code, type, variant_of(archive.code));
        for (const Change& change : changes) {
            std::vector<std::byte> record = change.record;
            text += formatted("%s\t%s\t%d\r", std::string(change.action), code_text(archive.code), company);
            ignore(IEMExpTypeVariant(type, LockCard(archive, record), variant_of(archive.code), text),
                "the type has these columns");
            text.pop_back();
            text += (change.more.empty() ? "" : '\t' + change.more) + '\t'
                + HeadMark {mark_of_change(change), company, sum_of_columns(type)}.text() + '\r';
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

        void add(std::string_view text)
        {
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
        if (!read.ok())
            return read == database::code::key_not_found ? Result(0) : read;
        if (!noted.code_there.empty())
            kept.push_back({card_change::has_code, card, record, noted.code_there});
        const bool was_another = freed.contains(text_of(code_of(stored, record)));
        if (was_another)
            kept.push_back({card_change::changed, card, std::move(record)});
        else if (noted.action == card_change::added)
            kept.push_back({card_change::added, card, std::move(record)});
        else if (noted.action == card_change::had)
            return keep_as_known(card, noted, std::move(record));
        else if (!noted.action.empty())
            kept.push_back({card_change::changed, card, std::move(record), noted.changes.text()});
        return 0;
    }

    // With all changes that it ever had: the other side looks which of them it lacks.
    Result keep_as_known(std::int32_t card, const Noted& noted, std::vector<std::byte> record)
    {
        std::string known;
        const Result read = mark_of_card(archive.code, card, &known);
        FieldChanges all = noted.changes;
        all.add(FieldChanges(known));
        kept.push_back({card_change::had, card, std::move(record), all.text()});
        return std::min(read.code, 0);
    }

    // The header has the moment of the last change. Two new cards may have one number, and one second, when a
    // copy was taken back between them: they differ by name.
    std::string mark_of_change(const Change& change) const
    {
        constexpr std::size_t header = 22;
        MarkSum sum;
        sum.add(archive.code);
        sum.add(std::as_bytes(std::span(change.action)));
        sum.add(ConstBytes(change.record).first(header));
        for (const database::Key& key : stored.keys | std::views::take(2))
            for (const database::Segment& part : key.segments)
                sum.add(ConstBytes(change.record).subspan(part.offset, part.length));
        sum.add(std::as_bytes(std::span(change.more)));
        return sum.digits(16);
    }

    const database::Archive& stored;
    const int company;
    std::vector<std::int32_t> places;
};

}

// What others name comes before them: tables, accounts, banks, agents, customers, articles.
static int rank_of(Code archive)
{
    static constexpr Code in_order[]
        = {id("DBBA"), id("DBSK"), id("DBBZ"), id("DBAG"), id("DBCF"), id("DBPE"), id("DBMG")};
    if (code_text(archive).starts_with("TB"))
        return 0;
    const auto place = std::ranges::find(in_order, archive);
    return 1 + static_cast<int>(place - std::begin(in_order));
}

// Whom a card names comes before it, also when he is younger, or of a later archive.
static void write_in_turns(std::vector<ChangesOfArchive>& all, std::string& text)
{
    NewCards awaited;
    for (const ChangesOfArchive& changes : all)
        changes.add_new_to(awaited);
    for (bool goes_on = true; goes_on;) {
        goes_on = false;
        for (ChangesOfArchive& changes : all)
            goes_on |= changes.write_ready(awaited, text);
    }
    for (const ChangesOfArchive& changes : all)
        changes.write(changes.kept, text);  // they name each other
}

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
    const ProgramSession session(company + 1);
    if (!session.result().ok())
        return session.result();
    std::vector<const archinfo*> archives;
    for (const auto& archive : zrt_udp.registry)
        if (leaves_when_changed(archive->code))
            archives.push_back(archive.get());
    std::ranges::stable_sort(archives, {}, [](const archinfo* one) { return rank_of(one->code); });
    std::vector<ChangesOfArchive> all;
    for (const archinfo* const archive : archives) {
        ChangesOfArchive changes(*archive, company);
        if (const Result gathered = changes.gather(); !gathered.ok())
            return gathered;
        if (changes.has_any())
            all.push_back(std::move(changes));
    }
    if (all.empty())
        return 0;
    std::string text;
    write_in_turns(all, text);
    for (auto changes = all.rbegin(); changes != all.rend(); ++changes)
        changes->write(changes->gone, text);
    if (const Result sent = send_lines(file_of_changes, text); !sent.ok())
        return sent;
    Transaction transaction;
    for (const ChangesOfArchive& changes : all)
        if (const Result forgotten = changes.forget(); !forgotten.ok())
            return forgotten;
    return transaction.commit();
}

Result export_changed_cards()
{
    Result first;
    for (int company = 0; company < number_of_companies(); ++company)
        if (const Result exported = export_changes_of(company); first.ok())
            first = exported;
    return first;
}

// ---- In

namespace {

struct Header {
    std::string action;
    Code archive = 0;
    int company = 0;

    static std::optional<Header> in(std::string_view line)
    {
        constexpr std::size_t archive_at = 5;
        constexpr std::size_t company_at = 10;
        if (!line.starts_with('#') || line.size() <= company_at || line[archive_at - 1] != '\t'
            || line[company_at - 1] != '\t')
            return {};
        Header header {std::string(line.substr(0, 4)), String2ID(line.substr(archive_at), 0)};
        const char* const end = line.data() + line.size();
        const auto read = std::from_chars(line.data() + company_at, end, header.company);
        return read.ec == std::errc() && header.company >= 0 ? std::optional(header) : std::nullopt;
    }
};

// Behind the columns of a line, where readers don't look: the mark, and one field before it.
struct Ending {
    HeadMark mark;
    std::string_view more;

    static Ending of(std::string_view line)
    {
        line = line.substr(0, line.find_last_not_of('\t') + 1);
        Ending ending {HeadMark::in(line), {}};
        if (!ending.mark.card.empty()) {
            line = line.substr(0, line.rfind('\t'));
            ending.more = line.substr(line.rfind('\t') + 1);
        }
        return ending;
    }
};

class ChangedCards final : public CardText {
public:
    explicit ChangedCards(const CardTextWish& wish)
        : wish(wish)
        , names(names_for(wish))
    {
        opened = file.open(wish.file);
    }

    Result take_next() override
    {
        if (!opened.ok())
            return opened;
        if (lost.has_more())
            return lost.let_some_leave();
        if (!next) {
            if (const Result read = file.next(lines); !read.ok()) {
                if (file.is_cut())
                    all.damaged_line = file.number() + 1;
                return read;
            }
            first_line = file.whole_record();
            next = Header::in(file.record());
            file.finish();
            if (!next) {
                all.damaged_line = file.number();
                return file_error::end_of_file;
            }
        }
        if (const Result turned = turn_to(*next); !turned.ok() || is_elsewhere())
            return turned;
        const Header header = *std::exchange(next, std::nullopt);
        if (header.action == card_change::asks && wish.from_exchange && company == zrt_udp.company)
            return send_again();
        return cards ? take(header) : IEMSkipRecord(lines, file);
    }

    bool go_on(const std::function<bool()>& serve) override
    {
        return cards ? cards->go_on(serve) : !lost.has_more() || serve();
    }
    Result end() override { return end_archive(); }
    std::int64_t position() const override { return file.position(); }
    std::int64_t length() const override { return file.length(); }
    Outcome outcome() const override { return all; }

private:
    // Only archives that we would send too.
    static const archinfo* archive_to_take(Code code)
    {
        return leaves_when_changed(code) ? getnamedarchinfo(code) : nullptr;
    }

    bool is_elsewhere() const
    {
        return wish.from_exchange && company >= 0 && company < number_of_companies()
            && company != zrt_udp.company;
    }

    // Each archive has an importer, and logs, of its own.
    Result turn_to(const Header& header)
    {
        const archinfo* const known = archive_to_take(header.archive);
        const bool is_shared = known && database::find_archive(known->code)->home == database::Home::shared;
        const bool is_request = header.action == card_change::asks;
        const int wanted = is_request || (known && !is_shared) ? header.company : -1;
        if (cards && header.archive == archive && wanted == company)
            return 0;
        if (const Result ended = end_archive(); !ended.ok())
            return ended;
        archive = header.archive;
        company = wanted;
        zeros.reset();
        if (!known || is_elsewhere())
            return 0;
        const FileSpec logs = wish.known_as.empty() ? wish.file : wish.known_as;
        const std::string part = parts++ == 0 ? "" : std::to_string(parts);
        types.emplace(archive, names);
        cards.emplace(
            *known, logs.substr(0, logs.rfind('.')) + '_' + code_text(archive) + part + ".txt", wish.pass);
        cards->rights = wish.from_exchange ? -1 : get_permission(archive, right::any);
        cards->may_lack_zeros = !wish.from_exchange;
        cards->took_zeros = [this](const Field& column) { return took_zeros(column); };
        cards->heading = types->heading_of_log();
        return 0;
    }

    // Read when a card first differs from its line in zeros alone.
    bool took_zeros(const Field& column)
    {
        if (!zeros)
            read_zeros();
        return zeros->took_a_person(column.id, file.number());
    }

    void read_zeros()
    {
        zeros.emplace();
        const IEMType* const type = types->with({});
        RecordText text;
        if (!type || !text.open(wish.file).ok())
            return;
        const bool has_variant = variant_of(archive) > 0;
        Code of = 0;
        for (; text.next(lines).ok(); text.finish()) {
            if (const auto header = Header::in(text.record())) {
                of = header->archive;
                continue;
            }
            IEMField cell;
            if (of != archive || (has_variant && !text.next_field(cell)))
                continue;
            note_zeros(has_variant ? type->variants[0] : type->columns, text, *zeros);
        }
    }

    Result end_archive()
    {
        if (!cards)
            return 0;
        const Result ended = cards->end();
        all.imported += cards->imported;
        all.known += cards->unchanged;
        all.errors += cards->errors;
        all.warnings += cards->warnings;
        if (cards->errors > 0)
            all.error_logs.push_back(cards->error_log());
        if (cards->warnings > 0)
            all.warning_logs.push_back(cards->warning_log());
        cards.reset();
        archive = 0;
        return ended;
    }

    Result send_again()
    {
        const Result read = file.next(lines);
        FieldChanges asked(file.record());
        file.finish();
        if (!read.ok())
            return read;
        lost.look_for(asked);
        if (wish.others_wait) {  // they may be among those that are asked for
            const Kt2DateTime now = Kt2LocalOSToDateTime(std::time(nullptr));  // as cards are stamped
            asked.moments[FieldChanges::answered] = as_number(now);
            wait(first_line + '\r' + asked.text());
            ++all.known;
        }
        return 0;
    }

    void wait(const std::string& text)
    {
        if (waiting.empty())
            for (const std::string& line : names)
                waiting += line + '\r';
        waiting += text + '\r';
    }

    Result take(const Header& header)
    {
        if (const Result read = file.next(lines); !read.ok()) {
            all.damaged_line = file.number() + 1;
            return read;
        }
        const std::string text = first_line + '\r' + file.whole_record();
        const Ending ending = Ending::of(file.record());
        const HeadMark mark = ending.mark;
        const std::string more(ending.more);
        std::int32_t taken = 0;
        const Result known = mark.card.empty() ? Result(0) : card_of_mark(archive, mark.card, taken);
        if (known != 0) {
            file.finish();
            all.known += known.ok();
            return std::min(known.code, 0);
        }
        if (company >= 0 && company != zrt_udp.company) {
            file.finish();
            cards->refuse(refusal::card_of_other_company, text);
            return 0;
        }
        const IEMType* const type = types->with(mark.columns);
        if (!type) {
            file.finish();
            waits_for_new_version = true;
            if (wish.from_exchange)
                wait(text);
            else
                cards->refuse(refusal::made_by_other_version, text);
            return 0;
        }
        Came came {{}, header.action, {}, {}, mark.card, text};
        const Result read = read_record(*type, came);
        if (!read.ok())
            return read;
        if (read > 0)
            came.refuse(refusal::invalid_value);
        if (came.refused == 0 && !wish.from_exchange && header.action != card_change::has_code) {
            give_back_zeros(archive, came.record);
            find_card_with_zeros(came);
        }
        if (came.refused == 0)
            return take(came, more);
        cards->refuse(came.refused, text, came.refused_field, came.about_refusal);
        return 0;
    }

    struct Came : TypedText {
        std::string action;
        std::vector<std::byte> record;
        std::vector<Field> given;
        std::string mark;
        std::string text;
        bool code_is_taken = false;  // by a card that has another one there
    };

    // A spreadsheet may have saved the file.
    void find_card_with_zeros(Came& came) const
    {
        const archinfo& of = *getnamedarchinfo(archive);
        const Field key = key_field(of);
        const KnownCard known = card_with_code_there(archive, code_in(came.record)) > 0
            ? KnownCard()
            : find_with_zeros(of, came.record, std::numeric_limits<std::int32_t>::max());
        if (!known.code.empty() && known.is_sure)
            stored::put_text(key.in(std::span(came.record)), known.code);
        else if (!known.code.empty())
            came.refuse(refusal::perhaps_lost_zeros, key.id, "Scheda: " + known.code + ' ' + known.name);
    }

    // Above 0: it can't be read.
    Result read_record(const IEMType& type, Came& came)
    {
        const archinfo& of = *getnamedarchinfo(archive);
        came.record.resize(static_cast<std::size_t>(of.record_length));
        const Kt2Image image = LockCard(of, came.record);
        ZeroKt2Image(image);
        const int variant = variant_of(archive);
        if (variant > 0 && IEMGetVariant(type, file) != variant) {
            file.finish();
            return 1;
        }
        const Result read = IEMCopyTypeVariant(
            type, file, image, variant, [&](std::int32_t, const IEMColumn* column, const IEMField* cell) {
                if (!column || column->path.empty())
                    return column != nullptr;
                note_field(of, *column, came.given);
                if (!wish.from_exchange)
                    came.look_at(archive, *column, cell->text, image);
                return false;
            });
        if (!wish.from_exchange && !file.refused_characters().empty())
            came.refuse(refusal::unknown_characters);
        return read;
    }

    static void note_field(const archinfo& of, const IEMColumn& column, std::vector<Field>& given)
    {
        const auto stored = of.definition->fields;
        const auto field = std::ranges::find(stored, static_cast<Code>(column.path.back()), &Field::id);
        if (field != stored.end())
            given.push_back(*field);
    }

    ConstBytes code_in(ConstBytes record) const { return code_of(*database::find_archive(archive), record); }

    // 0: no card has it.
    std::int32_t card_with(ConstBytes code, std::vector<std::byte>& record) const
    {
        std::int32_t card = 0;
        record.resize(static_cast<std::size_t>(getnamedarchinfo(archive)->record_length));
        return ZRTGetArchDataFromKey(archive, 1, code, record, &card).ok() ? card : 0;
    }

    Result take(Came& came, const std::string& more)
    {
        const std::string code_there = text_of(code_in(came.record));
        if (came.action == card_change::has_code)
            return learn_code(came, more);
        if (types->has_codes_of_others()) {
            const Result own = read_own_code(archive, came.record);
            came.code_is_taken = own == refusal::code_taken;
            const Result read = own.ok() || came.code_is_taken ? read_named_codes(archive, came.record) : own;
            if (refuses(read)) {
                cards->refuse(read, came.text);
                return is_new_here(came) ? note_refused(came, code_there) : Result(0);
            }
            if (!read.ok())
                return read;
        }
        const int refused_before = cards->errors;
        bool waits = false;
        const Result stored = store(came, more, code_there, waits);
        if (!stored.ok() || waits || wish.pass == Writing::check || came.mark.empty())
            return stored;
        // One that was refused has the same mark when it comes corrected.
        return cards->errors == refused_before ? note(came.mark, came.mark) : stored;
    }

    Result store(Came& came, const std::string& more, const std::string& code_there, bool& waits)
    {
        std::vector<std::byte> own;
        const std::int32_t card = card_with(code_in(came.record), own);
        const bool removes = came.action == card_change::deleted;
        if (came.code_is_taken && removes)
            return wish.pass == Writing::check
                ? Result(0)
                : forget_refused_card(archive, std::as_bytes(std::span(code_there)));
        // Typed codes mean the same, once the names do too.
        if (came.code_is_taken && card != 0 && !proposes_codes(archive)
            && std::ranges::equal(name_in(own), name_in(came.record))) {
            came.code_is_taken = false;
            if (wish.pass == Writing::commit)
                if (const Result forgotten = forget_refused_card(archive, code_in(own)); !forgotten.ok())
                    return forgotten;
        }
        if (came.code_is_taken)
            return card == 0 ? add(came, code_there) : add_beside(came, own, code_there);
        if (card != 0 && wish.from_exchange && is_in_use(archive, card)) {
            wait(came.text);
            waits = waits_for_person = true;
            return 0;
        }
        if (removes)
            return remove(came, card, more);
        if (came.action == card_change::had)
            return take_lost(came, card, own, code_there, FieldChanges(more));
        if (came.action == card_change::added && card != 0 && !has_come(card))
            return add_beside(came, own, code_there);
        if (came.action == card_change::added && card != 0 && is_another(own, came))
            return add_beside_forgotten(came, card, own, code_there);
        if (came.action != card_change::added && came.action != card_change::changed)
            return 0;
        const bool tells_fields = came.action == card_change::changed;
        return card == 0 ? add(came, code_there)
                         : change(came, card, own, FieldChanges(tells_fields ? more : std::string()));
    }

    // This side has taken back an older copy, which may lack the card, or its later changes. Since then
    // somebody may have typed a new one with its code.
    Result take_lost(
        Came& came, std::int32_t card, ConstBytes own, const std::string& code_there, FieldChanges changes)
    {
        const std::uint64_t copied = std::exchange(changes.moments[FieldChanges::of_all], 0);
        changes.moments.erase(FieldChanges::of_all);
        if (card == 0) {
            Result added = add(came, code_there);
            if (!added.ok() || cards->taken == 0 || wish.pass == Writing::check)
                return added;
            changes.came = true;
            added = note_marked_card(archive, cards->taken, changes.text());
            return added.ok() && proposes_codes(archive) ? tell_code(cards->taken, code_there, came.record)
                                                         : added;
        }
        if (is_another(own, came) && !has_come(card)
            && moment_in(own, database::card_header::created) >= copied)
            return add_beside(came, own, code_there);
        if (!changes.moments.empty())
            return change(came, card, own, changes);
        ++all.known;
        return 0;
    }

    // It was made there: only its changes come now.
    bool has_come(std::int32_t card) const
    {
        std::string noted;
        return mark_of_card(archive, card, &noted) > 0 && FieldChanges(noted).came;
    }

    ImportOutcome type_in(const Came& came, ConstBytes record)
    {
        came.warn(*cards);
        return cards->take(record, came.given, came.text);
    }

    Result add(const Came& came, const std::string& code_there)
    {
        const ImportOutcome done = type_in(came, came.record);
        if (done == ImportOutcome::refused)
            return note_refused(came, code_there);
        if (done != ImportOutcome::imported || wish.pass == Writing::check)
            return 0;
        if (came.mark.empty() || !types->has_codes_of_others())
            return 0;
        FieldChanges none;
        none.came = true;
        if (const Result noted = note_marked_card(archive, cards->taken, none.text()); !noted.ok())
            return noted;
        // Refused before, it may have got another code by the person who corrected it.
        std::string refused;
        const Result was_refused = mark_of_card(archive, number_of_mark(came.mark), &refused);
        if (!was_refused.ok())
            return was_refused;
        const std::string there = refused.starts_with(code_refused) ? refused.substr(1) : code_there;
        const ConstBytes known_as = std::as_bytes(std::span(there));
        Result noted = forget_refused_card(archive, known_as);
        if (noted.ok() && !std::ranges::equal(known_as, code_in(came.record)))
            noted = note_code_there(archive, cards->taken, known_as);
        // Taken by a person, it seems to be made here: who sent it needs its code alone.
        if (noted.ok() && !wish.from_exchange && company_status()[SYST::exports_new_cards])
            noted = let_card_leave(archive, cards->taken, std::string(card_change::has_code) + there);
        return noted;
    }

    // What comes for it from there mustn't find another one that has its code here.
    Result note_refused(const Came& came, const std::string& code_there) const
    {
        if (came.mark.empty() || wish.pass == Writing::check || !types->has_codes_of_others())
            return 0;
        const bool has_namesakes
            = archive == DBCF::code || archive == DBMG::code;  // both sides know the tables
        const Result noted = has_namesakes
            ? note_refused_card(archive, std::as_bytes(std::span(code_there)), name_in(came.record))
            : Result(0);
        return noted.ok() ? note(came.mark, code_refused + code_there) : noted;
    }

    bool is_new_here(const Came& came) const
    {
        if (came.action == card_change::deleted)
            return false;
        std::vector<std::byte> own;
        const std::int32_t card = card_with(code_in(came.record), own);
        return card == 0 || came.code_is_taken
            || (came.action == card_change::added && !has_come(card) && is_another(own, came));
    }

    ConstBytes name_in(ConstBytes record) const
    {
        const database::Segment& name
            = database::key_of(*database::find_archive(archive), 2).segments.front();
        return record.subspan(name.offset, name.length);
    }

    // Than that which has its code here.
    bool is_another(ConstBytes own, const Came& came) const
    {
        return proposes_codes(archive)
            && (came.code_is_taken || !std::ranges::equal(name_in(own), name_in(came.record)));
    }

    // Two new cards have one code. Where the program has proposed it they aren't the same thing, unless they
    // have the same name; what somebody has typed means the same on both sides.
    Result add_beside(Came& came, ConstBytes own, const std::string& code_there)
    {
        if (holds_the_same(own, came)) {
            ++all.known;  // a copy of the archive had it on its way too
            return 0;
        }
        if (const auto joined = joined_with(own, came)) {
            cards->take(*joined, came.given, came.text);
            return 0;
        }
        if (!is_another(own, came) || (!wish.from_exchange && !came.code_is_taken)) {
            cards->refuse(refusal::code_taken, came.text);
            return wish.from_exchange ? note_refused(came, code_there) : Result(0);
        }
        const ConstBytes code = code_in(came.record);
        std::vector<std::byte> blank(came.record.size());
        ZeroKt2Image(LockCard(*getnamedarchinfo(archive), blank));
        const std::string known = who_is_here_already(came.record);
        std::ranges::copy(code_in(blank), came.record.begin() + (code.data() - came.record.data()));
        const Result added = add(came, code_there);
        std::vector<std::byte> record(came.record.size());
        if (!added.ok() || cards->taken == 0 || !ZRTGetRecordFromRecID(archive, cards->taken, record).ok())
            return added;
        renamed += (renamed.empty() ? "" : "\n") + to_utf8(trim(text_of(name_in(record)))) + ": "
            + text_of(code_in(record)) + known;
        if (const Result noted = note_code_there(archive, cards->taken, std::as_bytes(std::span(code_there)));
            !noted.ok())
            return noted;
        return tell_code(cards->taken, code_there, came.record);
    }

    // Both sides may have typed the same customer: a person sees which of the two is to stay.
    std::string who_is_here_already(ConstBytes record) const
    {
        if (archive != DBCF::code)
            return {};
        const KnownCard known
            = find_same_party(RecordView<DBCF::Stored>(record), std::numeric_limits<std::int32_t>::max());
        return known.code.empty() ? std::string() : ' ' + MGetString(text_id::XQCS, {known.code});
    }

    // Of a card that has `code_there` on the other side, which may have changed its name meanwhile.
    Result tell_code(std::int32_t card, const std::string& code_there, ConstBytes record) const
    {
        return let_card_leave(
            archive, card, std::string(card_change::has_code) + code_there + sum_of_name(record));
    }

    std::string sum_of_name(ConstBytes record) const
    {
        MarkSum sum;
        sum.add(name_in(record));
        return sum.digits(8);
    }

    // The other side has taken back an older copy of its archive, and given a code once more. Whom it has
    // forgotten goes back there.
    Result add_beside_forgotten(Came& came, std::int32_t card, ConstBytes own, const std::string& code_there)
    {
        const Result added = add_beside(came, own, code_there);
        return added.ok() && wish.from_exchange && wish.pass == Writing::commit
            ? let_card_leave(archive, card, card_change::added)
            : added;
    }

    // Both sides have typed one card, and left blank other fields of it. Where they differ in more than that
    // it isn't known which of them is right.
    std::optional<std::vector<std::byte>> joined_with(ConstBytes own, const Came& came) const
    {
        if (!wish.from_exchange || came.code_is_taken)
            return {};
        std::vector<std::byte> joined(own.begin(), own.end());
        for (const Field& field : came.given) {
            if (stored::is_blank(field, came.record) || is_same(field, came.record, own))
                continue;
            if (!stored::is_blank(field, own))
                return {};
            field.copy(came.record, joined);
        }
        return joined;
    }

    // The card that it has there is known here by another code, which was given there first. Since then this
    // side may have taken back an older copy, which lacks the card, and given its code to another one.
    Result learn_code(Came& came, const std::string& more)
    {
        const std::string code_there = text_of(code_in(came.record));
        std::string own_code = more.substr(0, code_there.size());
        own_code.resize(code_there.size(), ' ');
        std::vector<std::byte> own;
        std::int32_t card = card_with(std::as_bytes(std::span(own_code)), own);
        if (card == 0)
            return 0;
        if (proposes_codes(archive)
            && !is_meant(came, card, own, more.substr(std::min(more.size(), code_there.size())))) {
            if (const std::int32_t namesake = card_with_name_of(came.record); namesake != 0)
                card = namesake;
            else if (own_code != code_there)
                return take_back(came, card, own, code_there);
        }
        return wish.pass == Writing::check
            ? Result(0)
            : note_code_there(archive, card, std::as_bytes(std::span(code_there)));
    }

    // By a code that was given here to a card of that name.
    bool is_meant(const Came& came, std::int32_t card, ConstBytes own, const std::string& name) const
    {
        if (std::ranges::equal(name_in(own), name_in(came.record)) || name == sum_of_name(own))
            return true;
        std::string noted;
        const bool is_noted = mark_of_card(archive, card, &noted) > 0;
        const FieldChanges known(noted);
        const database::Segment& field
            = database::key_of(*database::find_archive(archive), 2).segments.front();
        const bool was_renamed = is_noted && known.moments.contains(static_cast<std::uint16_t>(field.offset));
        return !known.came && (name.empty() || was_renamed);
    }

    std::int32_t card_with_name_of(ConstBytes record) const
    {
        std::int32_t card = 0;
        std::vector<std::byte> found(record.size());
        return ZRTGetArchDataFromKey(archive, 2, name_in(record), found, &card).ok()
                && std::ranges::equal(name_in(found), name_in(record))
            ? card
            : 0;
    }

    // The other side still knows it, and both cards by the codes that they had here before.
    Result take_back(Came& came, std::int32_t holder, ConstBytes own, const std::string& code_there)
    {
        came.action = card_change::added;
        const Result taken = take(came, {});
        if (!taken.ok() || wish.pass == Writing::check)
            return taken;
        std::vector<std::byte> record;
        const std::int32_t card = card_with(std::as_bytes(std::span(code_there)), record);
        Result told = card != 0 && std::ranges::equal(name_in(record), name_in(came.record))
            ? tell_code(card, code_there, record)
            : Result(0);
        if (told.ok() && has_come(holder))
            told = tell_code(holder, code_known_there(archive, holder, code_in(own)), own);
        return told;
    }

    // Of each field the later change holds, here and there.
    Result change(const Came& came, std::int32_t card, ConstBytes own, const FieldChanges& changes)
    {
        if (changes.moments.empty()) {
            type_in(came, came.record);
            return 0;
        }
        std::string noted;
        if (const Result read = mark_of_card(archive, card, &noted); !read.ok())
            return read;
        FieldChanges known(noted);
        std::vector<std::byte> merged(own.begin(), own.end());
        for (const Field& field : came.given) {
            const ConstBytes value = field.in(ConstBytes(came.record));
            const std::uint64_t there = moment_of(changes, field);
            const std::uint64_t here = moment_of(known, field);
            const bool is_equal_but_larger
                = there == here && there != 0 && std::ranges::lexicographical_compare(field.in(own), value);
            if (there > here || is_equal_but_larger)
                field.copy(came.record, merged);
        }
        const int refused_before = cards->errors;
        type_in(came, merged);
        if (cards->errors != refused_before || wish.pass == Writing::check)
            return 0;
        known.add(changes);
        return note_marked_card(archive, card, known.text());
    }

    static std::uint64_t moment_of(const FieldChanges& changes, const Field& field)
    {
        const auto changed = changes.moments.find(field.offset);
        return changed == changes.moments.end() ? 0 : changed->second;
    }

    // A card that is needed here, or was changed here meanwhile, isn't lost: there it comes back.
    Result remove(const Came& came, std::int32_t card, const std::string& known_there)
    {
        if (card != 0 && wish.from_exchange && (is_needed(card) || was_changed(card, known_there)))
            return let_card_leave(archive, card, card_change::added);
        cards->remove(came.record, came.text);
        return 0;
    }

    // Since the other side has last heard of it.
    bool was_changed(std::int32_t card, const std::string& known_there) const
    {
        std::string noted;
        const FieldChanges there(known_there);
        return mark_of_card(archive, card, &noted) > 0
            && std::ranges::any_of(FieldChanges(noted).moments, [&](const auto& one) {
                   const auto known = there.moments.find(one.first);
                   return known == there.moments.end() || known->second < one.second;
               });
    }

    bool is_needed(std::int32_t card) const
    {
        return !pgmcode_is_ok(get_extra_proc(archive)->may_delete(card)).ok()
            || ZRTAskDelete(archive, card) != 0;
    }

    static bool holds_the_same(ConstBytes own, const Came& came)
    {
        return std::ranges::all_of(
            came.given, [&](const Field& field) { return is_same(field, came.record, own); });
    }

    static bool is_same(const Field& field, ConstBytes one, ConstBytes other)
    {
        return norvo::holds_the_same(field, field.in(one), field.in(other));
    }

    static constexpr char code_refused = '?';  // its code there follows

    // A change isn't known by its card, which has many, but by its mark. In the same transaction as the card.
    Result note(const std::string& mark, const std::string& what) const
    {
        return note_marked_card(archive, number_of_mark(mark), what);
    }

    const CardTextWish wish;
    const std::vector<std::string> names;
    const IEMType lines;
    RecordText file;
    Result opened;
    std::optional<Header> next;  // its card follows
    std::string first_line;
    Code archive = 0;
    int parts = 0;
    std::optional<TypesInFile> types;
    std::optional<ZerosInFile> zeros;  // of that archive
    std::optional<CardImport> cards;
    LostCards lost;
    Outcome all;
};

}

std::unique_ptr<CardText> import_automatico(const CardTextWish& wish)
{
    return std::make_unique<ChangedCards>(wish);
}

bool begins_change(std::string_view line)
{
    return Header::in(line).has_value();
}

}
