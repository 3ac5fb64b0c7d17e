/*
 * Takes cards from outside into an archive, many to a transaction, and keeps count and logs of
 * what became of them. For each card take() opens a batch if none is open, save() fills and stores
 * the card through its form, and settle() counts the outcome, writes the logs and clears what
 * belonged to that card alone. Between cards go_on() decides when store() commits the batch, and a
 * failed commit turns its cards into refused ones. end() stores the last batch and closes the
 * logs; the destructor calls it as well. A failure that would meet all cards is kept in `failure`
 * and ends the import.
 */
#include "norvo/cards/card_import.h"

#include "common/errors.h"
#include "common/ledger.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/network/codes.h"
#include "kt4/files/special_folders.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/held_card.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/columns.h"
#include "norvo/session/connection.h"
#include "norvo/session/unattended.h"
#include "records/DBCF.h"
#include "records/DBMG.h"

#include <algorithm>

namespace norvo {

std::string get_timestamped_fname(std::string_view name, std::string_view extension)
{
    // Only the last extension goes: "listino.2.txt" keeps "listino.2". Without a dot rfind() gives
    // npos, and the whole name stays.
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
    // The second try keeps the name and changes the folder, and `spec` then tells where the log
    // really is. If both fail, the empty result makes log() give up at once for later cards
    // instead of trying again for each.
    if (create(log)
        || (FAFindSpecialFolder(special_folder::documents, documents).ok()
            && FASetFileSpec(log.spec, documents, FAGetFileName(beside)).ok() && create(log)))
        return log;
    return {};
}

static void close_log(ErrorFile& log)
{
    // Flushed before closing, because only then can a failed write still be noticed. A log that
    // isn't whole is deleted and its `spec` emptied, so that error_log() doesn't point to it.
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
    // An archive without card types gets no form, so the take() that works with a Fill can't be
    // used for it.
    if (!archive.definition->types.empty()) {
        card.emplace(archive);
        wanted.emplace(archive);
    }
}

CardImport::~CardImport()
{
    // After an earlier end() there is no batch open and `alike` is empty, so nothing is stored or
    // told twice.
    ignore(end(), "who wanted to know has asked");
}

// ---- Batches

void CardImport::begin_batch()
{
    // Each card calls this, but only the first of a batch opens the transaction and starts its
    // clock.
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
    const int new_ones = std::exchange(created_in_batch, 0);
    if (stored.ok())
        return;
    if (failure.ok())
        failure = stored;
    // settle() had counted these cards as taken when they were typed. If a batch of 200 with 30
    // new ones fails, `imported` falls by 200, `created` by 30, and refuse() below raises `errors`
    // by 200 and logs every text.
    imported -= static_cast<int>(texts.size());
    created -= new_ones;
    for (const std::string& text : texts)
        refuse(stored, text);
}

bool CardImport::go_on(const std::function<bool()>& serve)
{
    constexpr std::size_t most_cards = 200;
    constexpr std::chrono::milliseconds longest {20};
    // `in_batch` grows only with cards that were taken, so a long run of unchanged ones is ended
    // by the time limit. `serve` is called after store() alone, when no transaction is open that
    // other writing could fall into.
    if (batch && failure.ok() && in_batch.size() < most_cards
        && std::chrono::steady_clock::now() - batch_began < longest)
        return true;
    store();
    return failure.ok() && (!serve || serve());
}

Result CardImport::end()
{
    // First of all, since a failed commit still writes to the error log and lowers `imported`,
    // which decides whether the table has changed. The summary of shared warnings needs the
    // message log open, too.
    store();
    tell_of_others_alike();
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
    // Every line break becomes a space, "\r\n" two of them. Otherwise the rest of the text would
    // begin a line without "// " and be read as a card.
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
    // The file is created with its first entry, so an import with nothing to tell leaves none. The
    // heading goes in at the same moment, ahead of all cards.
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
    // The card comes last and without "// ": it is the line that a later import of the log reads.
    ignore(
        put_err_in_file(file, in_logs ? in_logs(text) : text), "the counts tell that something went wrong");
}

// Each firm has a code of seven letters today, which no card has room for, and many names have a ½: the first
// ones stand for all, so that what else is told can be found.
static constexpr int most_alike = 5;

static bool is_shared_by_most(std::int32_t warning)
{
    return warning == warning::code_of_no_office || warning == warning::signs_were_respelt
        || warning == warning::item_undated;
}

void CardImport::tell_of_others_alike()
{
    // With 12 cards that share a warning, 5 were logged with it and this tells of the other 7.
    // Taking the map out makes a second call silent.
    for (const auto& [warning, cards] : std::exchange(alike, {})) {
        if (cards <= most_alike || !message_file.file.stream)
            continue;
        ignore(put_generic_err(message_file, warning, archive.code),
            "the counts tell that something went wrong");
        add_comment(message_file, "Lo stesso vale per altre schede: " + std::to_string(cards - most_alike));
    }
}

CardImport::CommonRefusal CardImport::common_refusal() const
{
    for (const auto& [what, cards] : refusals) {
        // More than half is asked for, so one reason at most can pass: of 7 refused cards 4 are
        // enough, of 6 cards 3 are not.
        if (2 * cards <= errors)
            continue;
        const auto& [reason, field] = what;
        const std::string own = get_cm_error_message(reason), title = field ? title_of(field) : "";
        return {reason, cards,
            (own.empty() ? failure_in_words(reason) : own) + (title.empty() ? "" : " (Campo: " + title + ')'),
            title};
    }
    return {};
}

// Every card ends here, whichever way it came. `done` counts only when `result` is fine; otherwise
// the card is an error, its warnings are dropped, and what was said meanwhile goes to the error
// log with the reason.
ImportOutcome CardImport::settle(ImportOutcome done, Result result, std::string_view text)
{
    if (result.ok() && (!warned.empty() || !asked.empty())) {
        ++warnings;
        // The test also counts: only a shared warning raises `alike`, and from the sixth on it is
        // taken out. A card left with nothing to tell isn't logged, though it still counts in
        // `warnings`.
        std::erase_if(warned, [this](const Said& one) {
            return is_shared_by_most(one.code) && ++alike[one.code] > most_alike;
        });
        if (!warned.empty() || !asked.empty())
            log(message_file, warned, text);
    }
    if (!result.ok()) {
        ++errors;
        refused.code = result;
        if (result == refusal::card_in_use)
            asked.push_back(MGetString(text_id::TXHE));
        if (result == refusal::neither_customer_nor_supplier
            || (result == refusal::code_too_long && refused.field == DBCF::CFCD.id))
            asked.push_back(MGetString(text_id::TXCA));
        if ((result == refusal::code_missing && archive.code == DBMG::code)
            || result == refusal::article_not_ours)
            asked.push_back(MGetString(text_id::TXCB));
        log(error_file, {&refused, 1}, text);
        ++refusals[{refused.code, refused.field}];
        // The first such failure is kept; it makes go_on() answer false.
        if (concerns_all(result) && failure.ok())
            failure = result;
    } else if (done == ImportOutcome::unchanged) {
        ++unchanged;
    } else {
        ++imported;
        created += done == ImportOutcome::imported;
        created_in_batch += done == ImportOutcome::imported;
        // Kept until the commit, as store() needs the texts to refuse these cards if it fails.
        in_batch.emplace_back(text);
    }
    reason = result.ok() ? 0 : result.code;
    // Callers set the field and the words before they get here, so leftovers would be told of the
    // next card.
    refused = {};
    warned.clear();
    asked.clear();
    return result.ok()                   ? done
        : done == ImportOutcome::deleted ? ImportOutcome::not_deleted
                                         : ImportOutcome::refused;
}

void CardImport::warn(std::int32_t warning, Code field)
{
    warn(Warnings {{warning, field}});
}

void CardImport::warn(const Warnings& put_off)
{
    // The same warning for the same field is told once per card, however often a rule raises it.
    for (const Said& one : put_off)
        if (std::ranges::count(warned, one) == 0)
            warned.push_back(one);
}

void CardImport::warn(std::int32_t warning, const std::string& about)
{
    warned.push_back({warning, 0, about});
}

ImportOutcome CardImport::refuse(
    std::int32_t reason, std::string_view text, Code field, const std::string& about)
{
    // `reason` mustn't be 0: settle() goes by the result and would count the card as taken.
    refused.field = field;
    refused.about = about;
    return settle(ImportOutcome::refused, reason, text);
}

// ---- A card in its form

Result CardImport::restore(std::int32_t record)
{
    if (!comes_back)
        return 0;
    // Taking the mark off changes the record even where no field differs, so take() has to answer
    // `changed`.
    stays_the_same = false;
    const Result done = ZRTKillDeleting(archive.code, record);
    restored += done.ok();
    return done;
}

Result CardImport::save(std::int32_t record, const Fill& fill)
{
    // Declared outside the conditions below, so that it lasts until the card has been saved. The
    // card is held first and shown afterwards, so what is typed over is what was read under the
    // lock.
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
    // A card that already says the same is neither checked nor saved; at most its mark as deleted
    // is taken off.
    if (stays_the_same) {
        tell_of_kept_values();
        return restore(record);
    }
    // Stands in for the person who would be asked: it notes each warning with its field and lets
    // the card go on.
    const auto passes = [this](std::int32_t warning) {
        warned.push_back({warning, card->logic->wrong_field});
        return true;
    };
    Result done = answer;
    // An answer of 0 goes straight on, and a warning is noted first. Anything else is the reason
    // for a refusal and is returned without a check.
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
    // Opened inside the batch and never committed, so each checked card is undone when this method
    // returns, before the next one is typed.
    std::optional<Transaction> undone;  // numbers that a check has taken
    if (pass == Writing::check)
        undone.emplace();
    const Unattended nobody;
    only_read.clear();
    const Result saved = save(record, fill);
    // Read before leave() gives the card up. A check leaves 0, because nothing was stored under
    // that number.
    taken = saved.ok() && pass == Writing::commit ? card->id() : 0;
    card->leave();
    card->completes = {};
    // Has to come before settle(), which writes `asked` into the log and empties it.
    asked.insert(asked.end(), nobody.said.begin(), nobody.said.end());
    // A type chosen for a new card holds for that one alone.
    new_type = 1;
    // The exchange resets the flag for the next card. What is chosen here supposes success;
    // settle() answers `refused` instead when `saved` failed.
    return settle(std::exchange(stays_the_same, false) ? ImportOutcome::unchanged
            : record == 0                              ? ImportOutcome::imported
                                                       : ImportOutcome::changed,
        saved, text);
}

}
