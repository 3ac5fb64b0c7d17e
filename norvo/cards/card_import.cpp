#include "norvo/cards/card_import.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/keys.h"
#include "database/marks.h"
#include "database/network/codes.h"
#include "kt4/base/check.h"
#include "kt4/base/memory.h"
#include "kt4/files/special_folders.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/held_card.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/named_codes.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/cards/shown_fields.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/columns.h"
#include "norvo/session/connection.h"
#include "norvo/session/field_text.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"

#include <algorithm>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

std::string get_timestamped_fname(std::string_view name, std::string_view extension)
{
    const std::string_view stem = name.substr(0, name.rfind('.'));
    return formatted("%#+T%s%s", time_now(), std::string(stem), std::string(extension));
}

static FileSpec log_beside(const FileSpec& from, std::string_view extension)
{
    FileSpec log;
    if (!from.empty())
        ignore(FASetFileSpec(log, from, get_timestamped_fname(FAGetFileName(from), extension)),
            "a log without a path is none");
    return log;
}

// Where nobody may write beside the file that the cards come from, the person's documents have room for it.
// One without a path could be written nowhere.
static ErrorFile open_log(const FileSpec& beside)
{
    const auto create = [](ErrorFile& log) {
        return FACreateEx(log.file, log.spec, 0, 0, file_mode::replace_old | file_mode::open_new).ok();
    };
    ErrorFile log {{}, beside};
    FileSpec documents;
    if (create(log)
        || (FAFindSpecialFolder(special_folder::documents, documents).ok()
            && FASetFileSpec(log.spec, documents, FAGetFileName(beside)).ok() && create(log)))
        return log;
    return {};
}

static void close_log(ErrorFile& log)
{
    const bool is_whole = !log.file.stream || FAFlush(log.file).ok();
    close_error_file(log);
    if (!is_whole)
        ignore(FADelete(std::exchange(log.spec, {})), "whoever corrected it would miss the others");
}

CardImport::CardImport(const archinfo& archive, FileSpec from, Writing pass)
    : archive(archive)
    , pass(pass)
    , error_file {{}, log_beside(from, ".err")}
    , message_file {{}, log_beside(from, ".msg")}
    , local(database::find_archive(archive.code)->length)
{
    for (const Field& field : database::find_archive(archive.code)->local)
        local[field.offset] = true;
    if (!archive.definition->types.empty()) {
        card.emplace(archive);
        wanted.emplace(archive);
    }
}

CardImport::~CardImport()
{
    ignore(end(), "who wanted to know has asked");
}

// ---- Batches

void CardImport::begin_batch()
{
    if (batch)
        return;
    batch.emplace();
    batch_began = std::chrono::steady_clock::now();
}

void CardImport::store()
{
    if (!batch)
        return;
    const Result stored = pass == Writing::check ? Result(0) : batch->commit();
    batch.reset();  // a check takes everything back
    const auto texts = std::exchange(in_batch, {});
    if (stored.ok())
        return;
    if (failure.ok())
        failure = stored;
    imported -= static_cast<int>(texts.size());
    for (const std::string& text : texts)
        refuse(stored, text);
}

bool CardImport::go_on(const std::function<bool()>& serve)
{
    constexpr std::size_t most_cards = 200;
    constexpr std::chrono::milliseconds longest {20};
    if (batch && failure.ok() && in_batch.size() < most_cards
        && std::chrono::steady_clock::now() - batch_began < longest)
        return true;
    store();
    return failure.ok() && (!serve || serve());
}

Result CardImport::end()
{
    store();
    if (imported > 0)
        table_changed(archive.code);
    close_log(error_file);
    close_log(message_file);
    return failure;
}

// ---- What happened to a card

// The reason is not the card's: the next one would meet it too.
static bool concerns_all(std::int32_t code)
{
    constexpr std::int32_t reasons[]
        = {file_error::disk_full, file_error::input_output, file_error::write_protected, out_of_memory,
            database::code::no_company, database::code::archive_damaged, database::code::archive_busy,
            database::code::server_disk_full, database::code::server_disk_fails};
    return is_loss_of_connection(code) || std::ranges::count(reasons, code) > 0;
}

static std::string title_of(Code field)
{
    ATTable descriptions;
    IndexColumn column;
    if (CdDescPrepare(descriptions).ok())
        ignore(CdDescSearch(descriptions, field, column), "one without a title isn't named");
    ATUnload(descriptions);
    return column.title;
}

// Everything but the card itself stands behind "// ", so that readers skip it.
static void add_comment(ErrorFile& file, std::string text)
{
    for (std::size_t at = 0; (at = text.find_first_of("\r\n", at)) != text.npos;)
        text.replace(at, 1, " ");
    ignore(put_err_in_file(file, "// " + text), "the counts tell that something went wrong");
}

// In which archive somebody has to look for a code that isn't there.
static std::string archive_without_code(std::int32_t error)
{
    for (const auto& archive : zrt_udp.registry)
        if (code_missing_in(archive->code) == error)
            return std::string(archive->definition->name);
    return {};
}

void CardImport::log(ErrorFile& file, std::span<const Said> said, std::string_view text)
{
    if (file.spec.empty())
        return;
    if (!file.file.stream) {
        file = open_log(file.spec);
        if (!file.file.stream)
            return;
        if (!heading.empty())
            ignore(put_err_in_file(file, heading), "the counts tell that something went wrong");
    }
    for (const Said& one : said) {
        ignore(put_generic_err(file, one.code, archive.code), "the counts tell that something went wrong");
        if (const std::string words = failure_in_words(one.code);
            !words.empty() && get_cm_error_message(one.code).empty())
            add_comment(file, words);
        if (const std::string lacking = archive_without_code(one.code); !lacking.empty())
            add_comment(file, "Manca nell'archivio: " + lacking);
        if (const std::string title = one.field ? title_of(one.field) : ""; !title.empty())
            add_comment(file, "Campo: " + title);
        if (!one.about.empty())
            add_comment(file, one.about);
    }
    for (const std::string& question : asked)
        add_comment(file, std::string(without_question(question)));
    ignore(put_err_in_file(file, text), "the counts tell that something went wrong");
}

ImportOutcome CardImport::settle(ImportOutcome done, Result result, std::string_view text)
{
    if (result.ok() && (!warned.empty() || !asked.empty())) {
        ++warnings;
        log(message_file, warned, text);
    }
    if (!result.ok()) {
        ++errors;
        refused.code = result;
        if (result == refusal::card_in_use)
            asked.push_back(MGetString(text_id::TXHE));
        if (result == refusal::neither_customer_nor_supplier)
            asked.push_back(MGetString(text_id::TXCA));
        log(error_file, {&refused, 1}, text);
        if (concerns_all(result) && failure.ok())
            failure = result;
    } else if (done == ImportOutcome::unchanged) {
        ++unchanged;
    } else {
        ++imported;
        in_batch.emplace_back(text);
    }
    reason = result.ok() ? 0 : result.code;
    refused = {};
    warned.clear();
    asked.clear();
    return result.ok()                   ? done
        : done == ImportOutcome::deleted ? ImportOutcome::not_deleted
                                         : ImportOutcome::refused;
}

void CardImport::warn(std::int32_t warning, Code field)
{
    if (const Said one {warning, field}; std::ranges::count(warned, one) == 0)
        warned.push_back(one);
}

void CardImport::warn(std::int32_t warning, const std::string& about)
{
    warned.push_back({warning, 0, about});
}

ImportOutcome CardImport::refuse(
    std::int32_t reason, std::string_view text, Code field, const std::string& about)
{
    refused.field = field;
    refused.about = about;
    return settle(ImportOutcome::refused, reason, text);
}

static bool is_pair(const Field& field)
{
    return field.type == item_type::raw && field.length == 16;
}

// An amount of zero has bytes too.
static bool holds_nothing(const Field& field, ConstBytes value)
{
    return is_pair(field) ? LireEuro(value).euro.sign() == 0 : stored::is_blank(value, field.type);
}

bool holds_the_same(const Field& field, ConstBytes one, ConstBytes other)
{
    if (std::ranges::equal(one, other))
        return true;
    if (field.type == item_type::fixed)
        return Dec(one).compare(Dec(other)) == 0;
    if (is_pair(field))
        return LireEuro(one).euro.compare(LireEuro(other).euro) == 0;
    if (field.type == item_type::text || field.type == item_type::characters)
        return stored_text(one) == stored_text(other)
            || (stored::is_blank(one, field.type) && stored::is_blank(other, field.type));
    return false;
}

// ---- A card in its form

Result CardImport::restore(std::int32_t record)
{
    if (!comes_back)
        return 0;
    stays_the_same = false;
    const Result done = ZRTKillDeleting(archive.code, record);
    restored += done.ok();
    return done;
}

Result CardImport::save(std::int32_t record, const Fill& fill)
{
    RecordLock lock;
    if (record == 0)
        card->start_new(new_type);
    else if (const Result held = hold_card(archive.code, record, lock); !held.ok())
        return held;
    else if (const Result shown = card->show(record); !shown.ok())
        return shown;
    else if (const Result edited = card->edit(); !edited.ok())
        return edited;
    const std::int32_t answer = fill(*card);
    if (stays_the_same) {
        tell_of_kept_values();
        return restore(record);
    }
    const auto passes = [this](std::int32_t warning) {
        warned.push_back({warning, card->logic->wrong_field});
        return true;
    };
    Result done = answer;
    if (answer == 0 || (warns(answer) && passes(answer)))
        done = pass == Writing::check ? Result(card->check(passes)) : card->check_and_save(passes);
    refused.field = card->logic->wrong_field;
    if (!done.ok())
        return done;
    tell_of_kept_values();
    return restore(record);
}

ImportOutcome CardImport::take(std::int32_t record, std::string_view text, const Fill& fill)
{
    begin_batch();
    std::optional<Transaction> undone;  // numbers that a check has taken
    if (pass == Writing::check)
        undone.emplace();
    const Unattended nobody;
    only_read.clear();
    const Result saved = save(record, fill);
    taken = saved.ok() && pass == Writing::commit ? card->id() : 0;
    card->leave();
    card->completes = {};
    asked.insert(asked.end(), nobody.said.begin(), nobody.said.end());
    new_type = 1;
    return settle(std::exchange(stays_the_same, false) ? ImportOutcome::unchanged
            : record == 0                              ? ImportOutcome::imported
                                                       : ImportOutcome::changed,
        saved, text);
}

// ---- Records that come as they are stored

namespace {

struct Found {
    std::int32_t id = 0;  // 0: there is none
    std::vector<std::byte> record;
    Result failure;
};

}

// Where several records may have the same first key, what is no figure tells them apart.
static std::int32_t find_among_equals(
    const database::Archive& known, ConstBytes key, ConstBytes record, std::span<std::byte> found)
{
    const auto is_other = [&](const Field& field) {
        return std::ranges::count(known.local, field.id, &Field::id) == 0
            && !holds_the_same(field, field.in(record), field.in(ConstBytes(found)));
    };
    database::Walk walk(known.code, 1, key, key);
    while (const std::int32_t id = walk.next(found))
        if (std::ranges::none_of(known.fields, is_other))
            return id;
    return walk.result().ok() ? 0 : walk.result().code;
}

static std::string first_key(Code archive, ConstBytes record)
{
    return database::native_key(database::key_of(*database::find_archive(archive), 1), record);
}

static Found find_by_first_key(const archinfo& archive, ConstBytes record)
{
    const database::Archive& known = *database::find_archive(archive.code);
    Found found {.record = std::vector<std::byte>(known.length)};
    const std::string fields = first_key(archive.code, record);
    const ConstBytes key = std::as_bytes(std::span(fields));
    // A number may look like blanks: 32 does.
    const std::size_t blanks = key_field(archive).type == item_type::integer ? 1 : 2;
    Result read;
    if (fields.find_first_not_of(std::string_view("\0 ", blanks)) != fields.npos)
        read = database::key_of(known, 1).repeats
            ? Result(found.id = find_among_equals(known, key, record, found.record))
            : ZRTGetArchDataFromKey(archive.code, 1, key, found.record, &found.id);
    if (found.id <= 0) {
        found.id = 0;
        std::ranges::fill(found.record, std::byte {});
        ZeroKt2Image({archive.layout, found.record});
    }
    if (!read.ok() && read != database::code::key_not_found)
        found.failure = read;
    return found;
}

Result CardImport::leave_new_cards()
{
    ArchiveStatus status;
    const Result read = read_archive_status(archive.code, status);
    if (read.ok())
        last_before = status.last_id;
    return read;
}

bool CardImport::is_of_another(std::int32_t stored, ConstBytes record) const
{
    return last_before && stored > *last_before && !own_codes.contains(first_key(archive.code, record));
}

bool CardImport::stood_before(const std::string& code, std::string_view text, Code field)
{
    const auto before = lines.find(code);
    if (line == 0 || before == lines.end() || before->second.text == std::hash<std::string_view>()(text))
        return false;
    asked.push_back(formatted("Righe del file con questo codice: %d e %d", before->second.number, line));
    refuse(refusal::code_stands_twice, text, field);
    return true;
}

void CardImport::note_line(const std::string& code, std::string_view text)
{
    if (line > 0 && !code.empty())
        lines.try_emplace(code, Line {line, std::hash<std::string_view>()(text)});
}

bool names_card(Code archive, std::uint16_t offset)
{
    const database::Archive* const known = database::find_archive(archive);
    const auto is_there = [offset](const auto& one) { return one.offset == offset; };
    return known
        && (std::ranges::any_of(known->references, is_there)
            || (!known->keys.empty() && std::ranges::any_of(known->keys[0].segments, is_there)));
}

bool is_too_long(std::string_view text, std::size_t length)
{
    return text.find_last_not_of(' ') + 1 > length;
}

std::int32_t missing_code(Code archive, ConstBytes record, std::string* which)
{
    const auto missing = NamedCodes(NamedCodes::Numbers::pass).missing(archive, record);
    if (missing && which)
        *which = std::string(database::find_archive(missing->archive)->name) + ' ' + missing->code;
    return missing ? code_missing_in(missing->archive) : 0;
}

// Codes are found as a person would have typed them.
void CardImport::as_typed(const Field& field, std::span<std::byte> record) const
{
    if (!wanted)  // nobody types such cards: their codes stand as they are stored
        return;
    const Shown shown = shown_in(wanted->forms().part_with(field.id), field.id);
    if (!shown.field || field.type != item_type::text || !(shown.field->flags & forms::field_flag::capitals))
        return;
    const std::string text = to_capitals(typed_text(shown, field.in(ConstBytes(record))));
    ignore(from_edit(text, shown.type, shown.display, field.in(record)), "it was read from there");
}

// Balances and stock belong to what was posted: only a company that has nothing yet takes them from a file.
bool CardImport::takes_figures()
{
    if (!nothing_posted)
        nothing_posted = numinfile_from_status(id("DBPN")) <= 0 && numinfile_from_status(id("DBMV")) <= 0;
    return *nothing_posted && has_all_figures;
}

// The log says which one is missing: it is what somebody has to type first.
std::int32_t CardImport::find_codes(Code of, ConstBytes record)
{
    std::string which;
    const std::int32_t answer = missing_code(of, record, &which);
    if (!which.empty())
        asked.push_back("Manca: " + which);
    return answer;
}

// Fields that no form of the card has are stored as they came: nothing else looks at their codes.
std::int32_t CardImport::check_unshown(std::span<const Field> fields, ConstBytes record)
{
    std::vector<std::byte> alone(record.size());
    for (const Field& field : fields) {
        if (std::ranges::count(archive.field_options, field.id, &FieldOption::field) > 0)
            return refusal::not_permitted;
        field.copy(record, alone);
    }
    return find_codes(archive.code, alone);
}

ImportOutcome CardImport::take(
    ConstBytes came, std::span<const Field> given, std::string_view text, std::span<const Field> empty)
{
    std::vector<std::byte> record(came.begin(), came.end());
    const Field key = key_field(archive);
    for (const Field& field : given)
        as_typed(field, record);
    Found stored = find_by_first_key(archive, record);
    if (!stored.failure.ok())
        return refuse(stored.failure, text);
    const bool is_new = stored.id == 0;
    if (!is_new && may_lack_zeros)
        keep_zeros(given, stored.record, record);
    if (is_of_another(stored.id, record))
        return refuse(refusal::code_given_meanwhile, text, key.id);
    Code at = 0;
    const Result joined = join ? join(record, given, is_new ? ConstBytes() : stored.record, at) : Result(0);
    if (!joined.ok())
        return refuse(joined, text, at, at != 0 && !is_new ? value_in_words(at, stored.record) : "");
    if (joined > 0)
        return settle(ImportOutcome::unchanged, 0, text);
    rewritten += static_cast<int>(std::ranges::count_if(given, [&](const Field& field) {
        return is_rewritten(field, came, stored.record) && field.is_same(record, stored.record);
    }));
    if ((rights & (is_new ? right::create : right::modify)) == 0 || (is_new && archive.has_fixed_cards()))
        return refuse(refusal::not_permitted, text);
    const database::Archive& known = *database::find_archive(archive.code);
    comes_back = restores_cards && !is_new && is_deleted(known, stored.record);
    if (comes_back && (rights & right::remove) == 0)
        return refuse(refusal::not_permitted, text);
    std::vector<Field> wanted_fields;
    std::vector<Field> differing;
    bool lacks_figures = false;
    for (const Field& field : given) {
        const bool is_local = local[field.offset];
        if (is_new ? field.offset == 0 || (is_local && !takes_figures()) : is_local) {
            const ConstBytes figure = field.in(ConstBytes(record));
            const bool is_left_out = is_new ? !holds_nothing(field, figure)
                                            : std::ranges::count(empty, field.id, &Field::id) == 0
                    && !holds_the_same(field, figure, field.in(ConstBytes(stored.record)));
            if (is_local && is_left_out && !std::exchange(lacks_figures, true))
                warn(warning::figures_need_movements, field.id);
            continue;
        }
        if (is_new && field.id != key.id && std::ranges::count(empty, field.id, &Field::id) > 0)
            continue;
        const bool is_locked = field.id != key.id
            && std::ranges::count(archive.field_options, field.id, &FieldOption::field) > 0;
        if (is_locked) {  // for this user; the rest of the line is his to change
            if (!holds_the_same(field, field.in(ConstBytes(record)), field.in(ConstBytes(stored.record))))
                warn(warning::field_is_locked, field.id);
            continue;
        }
        wanted_fields.push_back(field);
        if (is_new
            || !holds_the_same(field, field.in(ConstBytes(record)), field.in(ConstBytes(stored.record))))
            differing.push_back(field);
    }
    const std::string code
        = database::key_of(*database::find_archive(archive.code), 1).repeats || stored::is_blank(key, record)
        ? std::string()
        : first_key(archive.code, record);
    if (!is_new && differing.empty() && !comes_back) {
        note_line(code, text);
        return settle(ImportOutcome::unchanged, 0, text);
    }
    if (stood_before(code, text, key.id))
        return ImportOutcome::refused;
    if (is_new && lines.contains(code))  // a check has stored nothing
        return settle(ImportOutcome::unchanged, 0, text);

    for (const Field& field : differing)
        field.copy(record, stored.record);
    {  // a form may hold a field otherwise than its record, and each type of card has forms of its own
        const Unattended nobody;
        wanted->show_as_given(stored.record);
    }
    new_type = wanted->logic->type();
    // The program gives its own code to a new card only where the text has none.
    std::vector<GivenValue> typed;
    std::vector<Field> unshown;
    for (const Field& field : differing) {
        const bool is_key = is_new && field.id == key.id;
        if (is_key && stored::is_blank(field, record))
            continue;
        const ConstBytes shown = wanted->logic->value(field);
        const ConstBytes value = is_key && !shown.empty() ? field.in(ConstBytes(record)) : shown;
        if (value.empty())
            unshown.push_back(field);
        else
            typed.push_back({field, {value.begin(), value.end()}});
    }
    bool has_its_code = true;  // else the program has completed it
    const ImportOutcome done = take(stored.id, text, [&](OpenCard& into) {
        if (const std::int32_t refusal = check_unshown(unshown, record))
            return refusal;
        into.completes = [&](Card& whole) {
            for (const Field& field : unshown)
                field.copy(record, whole.bytes());
        };
        // What the text has as it is stored stays so, whatever follows from the rest.
        std::vector<GivenValue> all;
        for (const Field& field : wanted_fields) {
            const auto differs
                = std::ranges::find(typed, field.id, [](const GivenValue& one) { return one.field.id; });
            const ConstBytes value
                = differs == typed.end() ? ConstBytes(into.logic->value(field)) : differs->value;
            if (!value.empty())
                all.push_back({field, {value.begin(), value.end()}});
        }
        has_typed = false;
        const std::int32_t answer = type(into, is_new ? typed : all);
        for (const GivenValue& one : typed) {
            if (holds_nothing(one.field, one.value))
                continue;
            if (is_only_read(into, one.field.id))
                only_read.push_back(one);
            else if (!is_new && answer == 0 && !into.logic->allowed(one.field)
                && !holds_the_same(one.field, into.logic->value(one.field), one.value))
                warned.push_back({warning::field_is_locked, one.field.id});
        }
        stays_the_same = answer == 0 && !is_new && !has_typed && unshown.empty();
        const ConstBytes shown = into.logic->value(key);
        has_its_code = shown.empty() || holds_the_same(key, shown, key.in(ConstBytes(record)));
        return answer;
    });
    const bool is_completed
        = !has_its_code && taken != 0 && ZRTGetRecordFromRecID(archive.code, taken, record).ok();
    const std::string own_code = first_key(archive.code, record);
    if (done != ImportOutcome::refused && (is_completed || (has_its_code && !code.empty())))
        note_line(own_code, text);
    if (last_before && done == ImportOutcome::imported)
        own_codes.insert(own_code);
    return done;
}

// What somebody else has entered there stays: 0, or the first field that would change. What follows from
// others may.
static Code changed_locked_field(
    const archinfo& archive, const OpenCard& shown, ConstBytes stored, ConstBytes came)
{
    for (const FieldOption& locked : archive.field_options) {
        const auto fields = archive.definition->fields;
        const auto field = std::ranges::find(fields, locked.field, &Field::id);
        if (field != fields.end() && !is_only_read(shown, field->id)
            && !holds_the_same(*field, field->in(came), field->in(stored)))
            return field->id;
    }
    return 0;
}

ImportOutcome CardImport::take(
    Card& whole, const std::string& text, const std::function<Result()>& write_with_it)
{
    begin_batch();
    const Found stored = find_by_first_key(archive, whole.bytes());
    RecordLock lock;
    Result result = stored.failure;
    if (result.ok() && stored.id != 0)
        result = hold_card(archive.code, stored.id, lock);
    if (result.ok() && stored.id != 0 && wanted)
        refused.field = changed_locked_field(archive, *wanted, stored.record, whole.bytes());
    if (refused.field)
        result = refusal::not_permitted;
    const Field key = key_field(archive);
    const std::string code = line > 0 && !is_numbered(key) ? first_key(archive.code, whole.bytes()) : "";
    if (result.ok() && stood_before(code, text, key.id))
        return ImportOutcome::refused;
    if (result.ok())
        result = find_codes(archive.code, whole.bytes());
    for (int row = 1; result.ok() && row <= whole.rows(); ++row)
        result = find_codes(archive.definition->rows, whole.row(row));
    std::optional<Transaction> savepoint;
    if (result.ok() && write_with_it && pass == Writing::commit)
        savepoint.emplace();
    if (result.ok())
        result = RawDBXWriteFiles(whole, stored.id == 0, stored.id, pass);
    if (result.ok() && savepoint)
        result = write_with_it();
    if (result.ok() && savepoint)
        result = savepoint->commit();
    savepoint.reset();
    if (result.ok())
        note_line(code, text);
    return settle(stored.id == 0 ? ImportOutcome::imported : ImportOutcome::changed, result, text);
}

ImportOutcome CardImport::take(std::string_view text, const std::function<Result(ImportOutcome& done)>& write)
{
    begin_batch();
    Transaction savepoint;
    ImportOutcome done = ImportOutcome::imported;
    Result result = write(done);
    if (result.ok())
        result = savepoint.commit();
    return settle(done, result, text);
}

ImportOutcome CardImport::remove(ConstBytes record, std::string_view text)
{
    begin_batch();
    std::vector<std::byte> typed(record.begin(), record.end());
    const Field key = key_field(archive);
    as_typed(key, typed);
    const Found stored = find_by_first_key(archive, typed);
    const Unattended nobody;
    const bool may = (rights & right::remove) != 0 && !archive.has_fixed_cards();
    Result result = !may                  ? Result(refusal::not_permitted)
        : !stored.failure.ok()            ? stored.failure
        : is_of_another(stored.id, typed) ? Result(refusal::code_given_meanwhile)
        : stored.id == 0                  ? Result(database::code::nothing_found)
                                          : Result(get_extra_proc(archive.code)->may_delete(stored.id));
    if (warns(result))
        warned.push_back({result.code, 0});  // a person would be asked
    if (pgmcode_is_ok(result).ok())
        result = ZRTAskDelete(archive.code, stored.id);
    if (result == database::code::nothing_found)
        asked.push_back("Manca: " + std::string(database::find_archive(archive.code)->name)
            + (is_numbered(key) ? "" : ' ' + stored::text(key.in(ConstBytes(typed)))));
    const bool is_only_marked = result == others_need_it;
    if (result.ok() && pass == Writing::commit)
        result = dbx_do_deletefiles(archive, stored.id);
    marked += result.ok() && is_only_marked;
    return settle(ImportOutcome::deleted, result, text);
}

}
