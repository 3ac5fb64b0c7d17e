#include "norvo/exchange/cards/arriving_cards.h"

#include "common/arrivals.h"
#include "common/transfers.h"
#include "database/records.h"
#include "kt4/base/error.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/cards/company_at_work.h"
#include "norvo/exchange/cards/leaving_changes.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/session/clock.h"
#include "norvo/session/registry.h"
#include "norvo/session/unattended.h"
#include "records/DBLO.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <map>
#include <set>

namespace norvo {

namespace {

constexpr Code changes = id("IMAU");  // in the journal, as an archive
// "again-270226140000200_carscarico.txt" has been read at that moment, and is read once more.
constexpr std::string_view again = "again-";

struct File {
    FileSpec folder;
    std::string name;  // the known one
    Code archive = 0;  // whose cards it has; 0: somebody else reads it
    FileImporter importer = nullptr;
    std::string before_name;  // of one that is read again

    FileSpec path() const { return folder + before_name + name; }
    // Nobody adds to it from then on. An interruption leaves it so.
    FileSpec while_read() const { return path() + std::string(reading_ending); }
    FileSpec waiting() const { return path() + std::string(waiting_ending); }
    // "300_docfiscali-270226140000.txt", when it is read again: the logs of one archive begin alike.
    FileSpec name_of_logs() const
    {
        const std::string moment = before_name.empty() ? "" : '-' + before_name.substr(again.size());
        return folder + std::string(name).insert(name.rfind('.'), moment);
    }
};

struct Incoming {
    std::map<std::string, FileImporter, std::less<>> importers;
    File file;
    std::unique_ptr<CardText> text;  // of that file; null between two
    FileReading reading;             // instead, of one that somebody else reads
    int own_company = 0;             // for cards that don't name theirs
    // Cards of that company may wait for those that have just come, or came before the archive was closed.
    std::optional<AwaitedCards> awaited {std::in_place};
    int company = -1;               // that which exchanges
    std::set<FileSpec> left_alone;  // until the archive is opened again
    std::set<FileSpec> waiting;     // in this run; they are read again in the next one
    std::set<std::string> told;     // why, once for all runs
};

}

static Incoming& incoming()
{
    static Incoming files;
    return files;
}

void install_file_importer(std::string_view name, FileImporter importer)
{
    incoming().importers.insert_or_assign(std::string(name), importer);
}

// ---- Which file

static bool holds_changes(std::string_view name)
{
    return name == file_of_changes || name == file_of_requests;
}

static std::optional<File> known_file(const FileSpec& folder, const std::string& name)
{
    if (holds_changes(name))
        return File {folder, name, changes};
    for (const ExchangedArchive& one : exchanged_archives)
        if (one.file == name && one.code != DBLO::code && archive_to_exchange(one.code))
            return File {folder, name, one.code};
    if (const auto importer = incoming().importers.find(name); importer != incoming().importers.end())
        return File {folder, name, 0, importer->second};
    // Lists of numbers for an archive: nothing is done by them.
    if (name.size() >= 8 && name.starts_with("$fix")
        && getnamedarchinfo(String2ID(name.substr(4, sizeof(Code)), 0)))
        return File {
            folder, name, 0, [](const FileSpec&) -> FileReading { return [] { return Result(0); }; }};
    return {};
}

static constexpr std::size_t moment_digits = 12;

// Year, month, day, hour, minute and second of what such a name begins with.
static std::string moment_in(std::string_view name)
{
    if (name.size() <= moment_digits || !std::ranges::all_of(name.substr(0, moment_digits), is_digit))
        return {};
    return std::string(name.substr(4, 2))
        .append(name.substr(2, 2))
        .append(name.substr(0, 2))
        .append(name.substr(6, 6));
}

// In the order of their names, so that customers come before their documents; what is read again comes before
// what is new. Each may be there as it came, as it was left by an interruption, or as the rest that waits.
static std::optional<File> next_file(const FileSpec& folder)
{
    namespace fs = std::filesystem;
    std::map<std::pair<std::string, std::string>, File> found;
    std::error_code failed;
    const auto options = fs::directory_options::skip_permission_denied;
    for (auto entry = fs::recursive_directory_iterator(folder, options, failed);
         !failed && entry != end(entry); entry.increment(failed)) {
        const fs::path path = entry->path();
        if (entry->is_directory(failed)) {
            if (path.filename() == "Old")
                entry.disable_recursion_pending();
            continue;
        }
        const bool is_rest = path.extension() == reading_ending || path.extension() == waiting_ending;
        const std::string name = (is_rest ? path.stem() : path.filename()).string();
        if (incoming().left_alone.contains(path.string()) || incoming().waiting.contains(path.string()))
            continue;
        const std::string moment = name.starts_with(again) ? moment_in(name.substr(again.size())) : "";
        const std::size_t before_name = moment.empty() ? 0 : again.size() + moment_digits;
        if (auto file = known_file(path.parent_path().string() + '/', name.substr(before_name))) {
            file->before_name = name.substr(0, before_name);
            found.emplace(std::pair(file->name, moment.empty() ? "new" : moment), std::move(*file));
        }
    }
    return found.empty() ? std::nullopt : std::optional(found.begin()->second);
}

static bool exists(const FileSpec& file)
{
    std::error_code unknown;
    return std::filesystem::exists(file, unknown);
}

static std::string name_when_read(const Kt2DateTime& moment, const std::string& name)
{
    return formatted("%#D%#+T%s", moment.day, moment.time, name);
}

static Result put_away(const File& file)
{
    constexpr Milliseconds second = 1000;
    FileSpec old;
    if (const Result made = FACreateOrFindDirectory(file.folder + "Old", true, &old); !made.ok())
        return made;
    Kt2DateTime now = moment_now();
    const auto target = [&] { return old + name_when_read(now, file.name); };
    while (exists(target()))
        now.time += second;
    return FARename(file.while_read(), target());
}

static bool comes_from_branches(std::string_view name)
{
    return holds_changes(name) || std::ranges::count(exchanged_archives, name, &ExchangedArchive::file) > 0;
}

// Cards that are there already are known by their marks, and lines without one by their file: so each file
// stays as it is, with its time.
Result read_again_since(const FileSpec& folder, const Kt2DateTime& copied)
{
    const std::string since = moment_in(name_when_read(copied, "-"));
    Result read;
    for (const std::string& name : names_in_folder(folder + "Old", &read)) {
        const std::string moment = moment_in(name);
        if (moment.empty() || moment < since || !comes_from_branches(name.substr(moment_digits)))
            continue;
        if (const Result back = FARename(folder + "Old/" + name, folder + std::string(again) + name);
            !back.ok())
            return back;
    }
    return read == file_error::not_found ? Result(0) : read;
}

// What waits came before the new file, which may have deleted it.
static Result take_aside(const File& file)
{
    // A new one takes the place of one that couldn't be read.
    if (incoming().left_alone.erase(file.while_read()) > 0)
        if (const Result away = put_away(file); !away.ok())
            return away;
    if (exists(file.while_read()))
        return 0;
    const bool has_waited = exists(file.waiting()) && !incoming().waiting.contains(file.waiting());
    return FARename(has_waited ? file.waiting() : file.path(), file.while_read());
}

// ---- One file

// Whose cards files of a person or a partner have, which don't tell.
static int company_that_exchanges()
{
    for (int company = 0; company < number_of_companies(); ++company) {
        const auto status = record_by_id<SYST::Stored>(company + 1);
        if (status && status[SYST::exported_archives] != 0)
            return company;
    }
    return zrt_udp.company;
}

static int company_of(const CardText& text)
{
    return text.company >= 0 && text.company < number_of_companies() ? text.company : incoming().own_company;
}

static void begin(const File& file)
{
    const CompanyAtWork here(zrt_udp.company);  // who sits there may not see these archives
    const CardTextWish wish {.file = file.while_read(),
        .known_as = file.name_of_logs(),
        .from_exchange = true,
        .others_wait = !incoming().waiting.empty()};
    incoming().file = file;
    incoming().own_company = company_that_exchanges();
    incoming().text = file.archive == changes ? import_automatico(wish)
                                              : import_from_file(*archive_to_exchange(file.archive), wish);
    note_transfer(id("XXIM"), file.archive, 0, 0, "start");
}

// Where nothing was taken the file stays as it is. What waits is read again in each run, and most of these
// find the same.
static Result keep_waiting(const File& file, const CardText& text)
{
    const CardText::Outcome done = text.outcome();
    incoming().waiting.insert(file.waiting());
    if (done.imported + done.known + done.errors == 0 && !exists(file.waiting()))
        return FARename(file.while_read(), file.waiting());
    OutFile waiting(file.waiting());
    if (const Result opened = waiting.go_on(); !opened.ok())
        return opened;
    waiting.write(text.waiting);
    const Result written = waiting.commit();
    return written.ok() ? put_away(file) : written;
}

static void tell_once(const std::string& text)
{
    if (incoming().told.insert(text).second)
        tell_at_desk(text);
}

// A file that is read once more refuses the same cards, and says so then. Those with a warning were taken,
// and are known by then: their log stays.
static void forget_refusals(CardText::Outcome& outcome)
{
    for (const FileSpec& log : outcome.error_logs)
        ignore(FADelete(log), "it says nothing wrong");
    outcome.errors = 0;
}

// A log without a path could be written nowhere.
static void tell_logged(Code text, int cards, std::vector<FileSpec> logs)
{
    std::erase(logs, "");
    std::string names;
    for (const FileSpec& log : logs)
        add_to_list(names, log, "\n");
    tell_at_desk(MGetString(text, {std::to_string(cards)}) + "\n\n"
            + (logs.empty() ? MGetString(text_id::XQCN) : MGetString(text_id::XQCF, {names})),
        logs);
}

void tell_refused(int cards, const std::vector<FileSpec>& logs)
{
    tell_logged(text_id::XQCR, cards, logs);
}

void note_import(Code archive, int imported, int errors, int warnings)
{
    ignore(ZRTAdd2Journal(archive == changes ? changes : id("IMFF"), static_cast<std::int32_t>(archive),
               imported, errors, warnings, "result"),
        "the cards count, not their number");
}

static void tell_outcome(const File& file, const CardText& text, bool is_done)
{
    CardText::Outcome outcome = text.outcome();
    if (!is_done)
        forget_refusals(outcome);
    const bool has_changes = file.archive == changes;
    const std::string name = FAGetFileName(file.path());
    note_import(file.archive, outcome.imported, outcome.errors, outcome.warnings);
    // What they name may still be under way from the other side, which sends them along once more.
    const bool comes_again = !file.before_name.empty();
    if (outcome.errors > 0)
        tell_logged(comes_again ? text_id::XQCB : text_id::XQCR, outcome.errors, outcome.error_logs);
    if (outcome.warnings > 0 && (!has_changes || text.lacks_price_list))
        tell_logged(text_id::XQCW, outcome.warnings, outcome.warning_logs);
    if (outcome.damaged_line > 0)
        tell_at_desk(MGetString(text_id::XQCD, {std::to_string(outcome.damaged_line), name}));
    if (!text.renamed.empty())
        tell_at_desk(MGetString(text_id::XQCC, {text.renamed}));
    if (text.waits_for_new_version)
        tell_once(MGetString(text_id::XQCV, {name}));
    if (text.waits_for_year)
        tell_once(MGetString(text_id::XQCY, {name}));
}

// False: it has to be tried another time. What has come by now is passed over then.
static bool end_file(Result read)
{
    const File file = incoming().file;
    const std::unique_ptr<CardText> text = std::move(incoming().text);
    Result ended = text->end();
    if (ended.ok() && read != file_error::end_of_file)
        ended = read;
    if (ended.ok())
        ended = text->waiting.empty() ? put_away(file) : keep_waiting(file, *text);
    tell_outcome(file, *text, ended.ok());
    if (text->waits_for_person)
        import_later();
    note_transfer(id("XXIM"), file.archive, 0, ended, "end");
    incoming().awaited.emplace();
    incoming().company = company_of(*text);
    return ended.ok();
}

int percentage_read(std::int64_t done, std::int64_t total)
{
    return total > 0 ? static_cast<int>(std::clamp<std::int64_t>(done * 100 / total, 1, 99)) : 1;
}

// Some of its cards; others write between two turns.
static int go_on()
{
    CardText& text = *incoming().text;
    const int company = company_of(text);
    const CompanyAtWork at_work(company);
    if (!at_work.result().ok())
        return false;
    bool has_time = true;
    constexpr std::chrono::milliseconds longest {20};
    const auto began = std::chrono::steady_clock::now();
    const auto look_at_clock = [&] {
        has_time = std::chrono::steady_clock::now() - began < longest;
        return true;
    };
    Result read;
    while (has_time && read.ok() && company_of(text) == company) {
        read = text.take_next();
        if (read.ok() && !text.go_on(look_at_clock))
            read = database::code::cancelled;
    }
    return read.ok() ? percentage_read(text.position(), text.length()) : end_file(read);
}

static int read_some(const File& file)
{
    Incoming& now = incoming();
    if (!now.reading)
        now.own_company = zrt_udp.company;
    Result imported;
    {
        const CompanyAtWork at_work(now.own_company);
        if (!at_work.result().ok())
            return false;
        if (!now.reading) {
            note_transfer(id("XXIM"), id("IMAU"), 0, 0, "start");
            now.file = file;
            now.reading = file.importer(file.while_read());
        }
        imported = now.reading();
        if (imported > 0)
            return imported.code;
        now.reading = nullptr;
    }
    if (imported.ok())
        imported = put_away(file);
    else
        incoming().left_alone.insert(file.while_read());
    note_transfer(id("XXIM"), id("IMAU"), 0, imported, "end");
    return true;
}

static bool join_some()
{
    const int company = incoming().company;
    const CompanyAtWork at_work(company < 0 ? company_that_exchanges() : company);
    if (!at_work.result().ok() || !incoming().awaited->join_some())
        incoming().awaited.reset();
    return true;
}

// What waits in this folder has its turn again in the next run.
static bool end_run(const FileSpec& folder)
{
    std::erase_if(incoming().waiting, [&](const FileSpec& file) { return file.starts_with(folder); });
    return false;
}

int do_auto_import(const FileSpec& folder)
{
    const Unattended nobody;
    if (incoming().awaited)
        return join_some();
    if (incoming().reading)
        return read_some(File(incoming().file));
    if (!incoming().text) {
        const std::optional<File> file = next_file(folder);
        if (!file || !take_aside(*file).ok())
            return end_run(folder);
        if (file->archive == 0)
            return read_some(*file);
        begin(*file);
    }
    return go_on();
}

void stop_auto_import()
{
    incoming() = {.importers = std::move(incoming().importers)};
}

}
