#include "norvo/exchange/cards/changed_cards.h"

#include "common/errors.h"
#include "common/transfers.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/company_at_work.h"
#include "norvo/exchange/out_file.h"
#include "norvo/session/registry.h"
#include "records/DBMG.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <set>

namespace norvo {

static constexpr std::string_view file_name = "100_auto_export.txt";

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
    std::string action;
    std::int32_t card = 0;
    std::vector<std::byte> record;
};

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
        std::map<std::int32_t, std::string> actions;
        std::map<std::int32_t, std::vector<std::byte>> deleted;
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(archive.code, waiting)).ok()) {
            if (!is_card_change(waiting.text))
                continue;
            places.push_back(waiting.place);
            std::string& action = actions[waiting.card];
            const bool is_new = action == card_change::added;
            const std::string now = waiting.text.substr(0, card_change::deleted.size());
            if (now == card_change::deleted) {
                const auto record = std::as_bytes(std::span(waiting.text)).subspan(now.size());
                if (!is_new)  // else nobody else has ever known it
                    deleted[waiting.card].assign(record.begin(), record.end());
                action.clear();
            } else if (!is_new) {
                action = now;
            }
        }
        if (found != database::code::nothing_found)
            return found;
        std::set<std::string> freed;
        for (auto& [card, record] : deleted) {
            record.resize(stored.length);
            const ConstBytes code = code_of(stored, record);
            if (ZRTKeyExists(archive.code, 1, code))
                freed.insert(text_of(code));
            else
                gone.push_back({std::string(card_change::deleted), card, std::move(record)});
        }
        for (const auto& [card, action] : actions)
            if (!action.empty())
                if (const Result read = read_card(card, action, freed); !read.ok())
                    return read;
        return 0;
    }

    void write(const std::vector<Change>& changes, std::string& text) const
    {
        if (changes.empty())
            return;
        const IEMType type = columns_of_cards(archive.code);
        text += names_of_columns(archive.code, type, variant_of(archive.code));
        for (const Change& change : changes) {
            std::vector<std::byte> record = change.record;
            text += formatted("%s\t%s\t%d\r", change.action, code_text(archive.code), company);
            ignore(IEMExpTypeVariant(type, LockCard(archive, record), variant_of(archive.code), text),
                "the type has these columns");
            text.pop_back();
            text += '\t' + HeadMark {mark_of_change(change), company, sum_of_columns(type)}.text() + '\r';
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
    Result read_card(std::int32_t card, const std::string& action, const std::set<std::string>& freed)
    {
        std::vector<std::byte> record(stored.length);
        const Result read = ZRTGetRecordFromRecID(archive.code, card, record);
        if (!read.ok())
            return read == database::code::key_not_found ? Result(0) : read;
        const bool was_another = freed.contains(text_of(code_of(stored, record)));
        kept.push_back({was_another ? std::string(card_change::changed) : action, card, std::move(record)});
        return 0;
    }

    // The header has the moment of the last change.
    std::string mark_of_change(const Change& change) const
    {
        constexpr std::size_t header = 22;
        MarkSum sum;
        sum.add(archive.code);
        sum.add(std::as_bytes(std::span(change.action)));
        sum.add(ConstBytes(change.record).first(header));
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
    for (const ChangesOfArchive& changes : all)
        changes.write(changes.kept, text);
    for (auto changes = all.rbegin(); changes != all.rend(); ++changes)
        changes->write(changes->gone, text);
    if (!text.empty()) {
        std::string folder;
        if (const Result found = outgoing_folder(folder); !found.ok())
            return found;
        OutFile file(folder + std::string(file_name));
        if (const Result opened = file.go_on(); !opened.ok())
            return opened;
        file.write(text);
        if (const Result written = file.commit(); !written.ok())
            return written;
    }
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
        Header header {std::string(line.substr(0, 4)), code_in(line.substr(archive_at))};
        const char* const end = line.data() + line.size();
        const auto read = std::from_chars(line.data() + company_at, end, header.company);
        return read.ec == std::errc() && header.company >= 0 ? std::optional(header) : std::nullopt;
    }
};

class ChangedCards final : public CardText {
public:
    explicit ChangedCards(const CardTextWish& wish)
        : wish(wish)
    {
        opened = file.open(wish.file);
    }

    Result take_next() override
    {
        if (!opened.ok())
            return opened;
        if (!next) {
            if (const Result read = file.next(lines); !read.ok())
                return read;
            first_line = file.whole_record();
            next = Header::in(file.record());
            file.finish();
            if (!next)
                return file_error::end_of_file;
        }
        if (const Result turned = turn_to(*next); !turned.ok() || is_elsewhere())
            return turned;
        const Header header = *std::exchange(next, std::nullopt);
        return cards ? take(header) : IEMSkipRecord(lines, file);
    }

    bool go_on(const std::function<bool()>& serve) override { return !cards || cards->go_on(serve); }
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
        const int wanted = !known || is_shared ? -1 : header.company;
        if (cards && header.archive == archive && wanted == company)
            return 0;
        if (const Result ended = end_archive(); !ended.ok())
            return ended;
        archive = header.archive;
        company = wanted;
        if (!known || is_elsewhere())
            return 0;
        const FileSpec logs = wish.known_as.empty() ? wish.file : wish.known_as;
        const std::string part = parts++ == 0 ? "" : std::to_string(parts);
        types.emplace(archive, wish.file);
        cards.emplace(
            *known, logs.substr(0, logs.rfind('.')) + '_' + code_text(archive) + part + ".txt", wish.pass);
        cards->rights = wish.from_exchange ? -1 : get_permission(archive, right::any);
        cards->heading = types->heading();
        return 0;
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
            all.error_log = cards->error_log();
        if (cards->warnings > 0)
            all.warning_log = cards->warning_log();
        cards.reset();
        archive = 0;
        return ended;
    }

    Result take(const Header& header)
    {
        const archinfo& of = *getnamedarchinfo(archive);
        if (const Result read = file.next(lines); !read.ok())
            return read;
        const std::string text = first_line + '\r' + file.whole_record();
        const HeadMark mark = HeadMark::in(file.record());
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
                waiting += (waiting.empty() ? types->heading() + '\r' : "") + text + '\r';
            else
                cards->refuse(refusal::made_by_other_version, text);
            return 0;
        }
        std::vector<std::byte> record(static_cast<std::size_t>(of.record_length));
        const Kt2Image image = LockCard(of, record);
        ZeroKt2Image(image);
        std::vector<Field> given;
        const int variant = variant_of(archive);
        if (variant > 0 && IEMGetVariant(*type, file) != variant) {
            file.finish();
            cards->refuse(refusal::invalid_value, text);
            return 0;
        }
        const Result read = IEMCopyTypeVariant(
            *type, file, image, variant, [&](std::int32_t, const IEMColumn* column, const IEMField*) {
                if (column && column->path.empty())
                    return 1;
                if (column)
                    note_field(of, *column, given);
                return 0;
            });
        if (read < 0)
            return read;
        const int refused_before = cards->errors;
        if (read > 0)
            cards->refuse(refusal::invalid_value, text);
        else
            take(header, record, given, text);
        // One that was refused has the same mark when it comes corrected.
        const bool has_come = cards->errors == refused_before;
        return mark.card.empty() || !has_come || wish.pass == Writing::check ? Result(0) : note(mark.card);
    }

    static void note_field(const archinfo& of, const IEMColumn& column, std::vector<Field>& given)
    {
        const auto stored = of.definition->fields;
        const auto field = std::ranges::find(stored, static_cast<Code>(column.path.back()), &Field::id);
        if (field != stored.end())
            given.push_back(*field);
    }

    void take(const Header& header, ConstBytes record, std::span<const Field> given, const std::string& text)
    {
        const ConstBytes code = code_of(*database::find_archive(archive), record);
        const bool is_there = ZRTKeyExists(archive, 1, code);
        if (header.action == card_change::deleted || wish.does == CardTextWish::Does::remove)
            cards->remove(record, text);
        else if (header.action == card_change::added && is_there && holds_the_same(code, record, given))
            ++all.known;  // a copy of the archive had it on its way too
        else if (header.action == card_change::added && is_there)
            cards->refuse(refusal::code_taken, text);
        else if (header.action == card_change::added || header.action == card_change::changed)
            cards->take(record, given, text);
    }

    bool holds_the_same(ConstBytes code, ConstBytes record, std::span<const Field> given) const
    {
        std::vector<std::byte> stored(record.size());
        return ZRTGetArchDataFromKey(archive, 1, code, stored, nullptr).ok()
            && std::ranges::all_of(given, [&](const Field& field) {
                   return std::ranges::equal(field.in(record), field.in(ConstBytes(stored)));
               });
    }

    // In the same transaction as the card. It isn't known by its number, but by its code: any number serves.
    Result note(const std::string& mark)
    {
        std::uint32_t number = 0;
        std::from_chars(mark.data(), mark.data() + 8, number, 16);
        return note_marked_card(archive, -1 - static_cast<std::int32_t>(number >> 1), mark);
    }

    const CardTextWish wish;
    const IEMType lines;
    RecordText file;
    Result opened;
    std::optional<Header> next;  // its card follows
    std::string first_line;
    Code archive = 0;
    int parts = 0;
    std::optional<TypesInFile> types;
    std::optional<CardImport> cards;
    Outcome all;
};

}

std::unique_ptr<CardText> import_automatico(const CardTextWish& wish)
{
    return std::make_unique<ChangedCards>(wish);
}

bool has_changed_cards(const FileSpec& path)
{
    const IEMType lines;
    RecordText file;
    return file.open(path).ok() && file.next(lines).ok() && Header::in(file.record()).has_value();
}

}
