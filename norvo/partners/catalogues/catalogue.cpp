/*
 * Finds the function that opens a supplier's file by its first letters, draws the file's lines
 * through an ArticleImport, and tells what came of them. A run inside a job, a run for a person
 * and an arriving file share the same ending: the import is ended first, then a failure to read
 * goes before one to store. For a person a trial may go ahead, whose counts become the question he
 * is asked. An arriving file is read in turns instead, by an object that lives as long as the
 * function handed out. The opened lines write into the ArticleImport, so that has to outlive them.
 */
#include "norvo/partners/catalogues/catalogue.h"

#include "common/catalogues.h"
#include "common/partners.h"
#include "kt4/base/memory.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/partners/catalogues/catalogue_lines.h"
#include "norvo/prints/job.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/program_options.h"
#include "norvo/session/text_lines.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

static constexpr ProgramOption has_graphics_supplier {configuration::more_variants, 0x2000};

using Import = OpenCatalogue (*)(const FileSpec& file, ArticleImport& into);

// Stock and agreement are missing here, so import_of answers none for them; take_catalogue gives
// stock its own function. Graphics is here, though is_an_QuarVelFile never answers it:
// kind_to_import falls back on it.
static constexpr struct {
    Code kind;
    Import import;
} formats[] = {
    {catalogue::of_service, import_quarvgate},
    {catalogue::price_list, import_cortanni},
    {catalogue::second_price_list, import_velmandi},
    {catalogue::compaq_parts, import_parti_ricambio_compaq},
    {catalogue::apple_parts, import_parti_ricambio_apple},
    {catalogue::graphics, import_vespra_grafica},
};

static Import import_of(Code kind)
{
    const auto format = std::ranges::find(formats, kind, &std::remove_cvref_t<decltype(formats[0])>::kind);
    return format == std::end(formats) ? nullptr : format->import;
}

// A first line that begins with CRTN answers catalogue::price_list. One shorter than a Code, or
// with other letters, answers 0, as does a file without lines.
Code is_an_QuarVelFile(const FileSpec& file)
{
    constexpr Code known[] = {catalogue::stock, catalogue::second_price_list, catalogue::price_list,
        catalogue::agreement, catalogue::apple_parts, catalogue::compaq_parts, catalogue::of_service};
    TextLines lines(file);
    const std::string* first = lines.next();
    if (!first || first->size() < sizeof(Code))
        return 0;
    const auto kind = load_big<Code>(first->data());
    return std::ranges::count(known, kind) != 0 ? kind : 0;
}

// ---- A run

static bool goes_on(CatalogueLines& lines)
{
    SetElabCode(std::to_string(lines.done()) + '/' + std::to_string(lines.total()));
    return shows_progress(lines.done());
}

// What ended it early.
static Result end(const OpenCatalogue& file, ArticleImport& into)
{
    // The import is ended even where the file couldn't be opened or read through, so that the
    // cards it still holds are stored.
    const Result stored = into.end();
    const Result read = file.lines ? file.lines->result() : file.failure;
    return read.ok() ? stored : read;
}

static std::string what_failed(const ArticleImport& into)
{
    return into.explained().empty() ? MGetString(text_id::CTNI) : into.explained();
}

// What is wrong with the whole file has been told by then.
static Result run(Import import, const FileSpec& file, ArticleImport& into)
{
    const std::string name = FAGetFileName(file);
    // What stands before the name, its last separator included: the name has to be the tail of the
    // path for this to hold.
    into.read_from(name, file.substr(0, file.size() - name.size()));
    const OpenCatalogue opened = import(file, into);
    if (CatalogueLines* const lines = opened.lines.get()) {
        begin_progress(lines->total());
        // The user's stop is asked for before a line is taken, and go_on after it, so a line once
        // taken is always finished.
        while (ElabListen2User() == 0 && lines->take_next() && into.go_on([&] { return goes_on(*lines); }))
            ;
        shows_progress(lines->total());  // short files end before the bar moves
    }
    if (const Result result = end(opened, into); !result.ok())
        return tell_failure(result, what_failed(into));
    // By now end() has run for a stopped import too. The note gives the last line reached, and the
    // other answer lets take_catalogue tell a stop from a whole run.
    if (ElabListen2User() == 0)
        return 0;
    into.note(MGetString(text_id::CTST, {std::to_string(into.last_line())}));
    return stopped_by_caller;
}

static Result run_and_print(Import import, const FileSpec& file, CatalogueRun how)
{
    // A kind that import_of doesn't know ends here with 0, and no report is printed.
    if (!import)
        return 0;
    ArticleImport into(how == CatalogueRun::trial ? Writing::check : Writing::commit);
    const Result result = run(import, file, into);
    if (how != CatalogueRun::unprinted)
        into.outcome().stampa_report();
    return result;
}

Result import_quarvel(const FileSpec& file, CatalogueRun how, Code kind)
{
    return run_and_print(import_of(kind), file, how);
}

Result import_disp_quarvgate(const FileSpec& file, CatalogueRun how)
{
    return run_and_print(import_disp_quarvgate, file, how);
}

// Call it after the import's end, when left_behind is known. The last count joins three outcomes:
// 3 refused, 2 unchanged and 1 not deleted give 6.
static std::string in_words(Code text, const ArticleImport& into)
{
    const ImportReport& report = into.outcome();
    const auto count = [&](ImportOutcome outcome) { return std::to_string(report.count(outcome)); };
    const int left = report.count(ImportOutcome::refused) + report.count(ImportOutcome::unchanged)
        + report.count(ImportOutcome::not_deleted);
    return MGetString(text,
               {count(ImportOutcome::imported), count(ImportOutcome::changed), count(ImportOutcome::deleted),
                   std::to_string(left)})
        + into.left_behind();
}

// ---- One that has come by itself

namespace {

class ArrivingCatalogue {
public:
    ArrivingCatalogue(const FileSpec& file, Import import, ToldOfArrival told)
        : file(file)
        , told(told)
        , name(std::filesystem::path(file).stem().string())  // without the mark of one that is being read
        , into(Writing::commit)
        , opened(import(file, into))
    {
        into.read_from(name, std::filesystem::path(file).parent_path().string() + "/Old");
    }

    // Others write between two turns.
    Result take_some()
    {
        // Begins anew with each turn. When go_on calls `store`, the turn ends behind the current
        // line and answers the percentage; answering true lets the import go on. Only a loop that
        // ends otherwise ends the import and tells of it.
        bool has_stored = false;
        const auto store = [&] { return has_stored = true; };
        while (opened.lines && opened.lines->take_next() && into.go_on(store))
            if (has_stored)
                return percentage_read(opened.lines->done(), opened.lines->total());
        const Result result = end(opened, into);
        tell(result);
        return result;
    }

private:
    // A failure is told whatever `told` says. With what_is_missing, 40 changed articles and none
    // refused or unchanged stay unmentioned, unless kits or lists were left behind.
    void tell(Result result) const
    {
        // The offer below captures a copy of the report, not this reference, as it may be read
        // when the catalogue is long gone.
        const ImportReport& report = into.outcome();
        if (!result.ok())
            tell_at_desk(MGetString(text_id::CTAR,
                {std::filesystem::path(file).replace_filename(name).string(),
                    what_failed(into) + ' ' + failure_in_words(result)}));
        else if (told == ToldOfArrival::always
                ? into.seen() > 0
                : report.count(ImportOutcome::refused) + report.count(ImportOutcome::unchanged) > 0
                    || !into.left_behind().empty())
            offer_at_desk(MGetString(text_id::CTAR, {name, in_words(text_id::CTOK, into)}),
                MGetString(text_id::CTRD), [report] { report.stampa_report(); });
    }

    // Members are made in this order and destroyed in reverse: `opened` needs `file` and `into`
    // when it is made, and its lines refer to `into` until they go.
    const FileSpec file;
    const ToldOfArrival told;
    const std::string name;
    ArticleImport into;
    const OpenCatalogue opened;
};

}

std::function<Result()> read_arriving_catalogue(const FileSpec& file, Code kind, ToldOfArrival told)
{
    // A std::function must be copyable, which the catalogue with its opened lines is not; the
    // copies share one, and with it how far it has been read.
    return [catalogue = std::make_shared<ArrivingCatalogue>(file, import_of(kind), told)] {
        return catalogue->take_some();
    };
}

// ---- For a person

// After the window with its progress has gone.
static Result run_as_job(
    Import import, const FileSpec& file, ArticleImport& into, const std::string& what_it_will_do)
{
    // Stays so when the job doesn't come about, and then nothing of the file is read.
    Result result = database::code::cancelled;
    if (Job job(id("QVLK"), what_it_will_do, 0); job)
        result = run(import, file, into);
    // Two reasons for a run without articles: the file had no line at all, or none of its lines
    // was about one.
    if (result.ok() && into.seen() == 0)
        say_outcome(MGetString(into.last_line() == 0 ? text_id::CTNE : text_id::CTNK));
    return result;
}

static Code kind_to_import(const FileSpec& file, CatalogueOf content)
{
    const Code kind = is_an_QuarVelFile(file);
    if (content == CatalogueOf::availability)
        return kind == catalogue::stock ? kind : 0;
    // Graphics is tried only where the first letters say nothing. An agreement is recognised but
    // has no import, so it answers 0 even with the option on.
    return import_of(kind) ? kind : kind == 0 && is_on(has_graphics_supplier) ? catalogue::graphics : 0;
}

static void tell_no_catalogue(const FileSpec& file, CatalogueOf content)
{
    // Reads one line only to learn whether the file can be read. If not, that is told; else that
    // it isn't what was asked for.
    TextLines lines(file);
    lines.next();
    if (tell_failure(lines.result(), MGetString(text_id::CTNI)).ok())
        say_outcome(MGetString(content == CatalogueOf::articles ? text_id::CTNA : text_id::CTND));
}

static bool has_taken(const ImportReport& report)
{
    using enum ImportOutcome;
    return report.count(imported) + report.count(changed) + report.count(deleted) > 0;
}

Code take_catalogue(const FileSpec& file, CatalogueOf content, bool tries_first)
{
    const Code kind = kind_to_import(file, content);
    if (kind == 0)
        return tell_no_catalogue(file, content), 0;
    const Import import = kind == catalogue::stock ? Import(import_disp_quarvgate) : import_of(kind);
    std::string what_it_will_do = MGetString(text_id::CTWR);
    // The trial has an ArticleImport of its own, so nothing it remembers or counts reaches the
    // real one. Its report is printed even after a failure.
    if (tries_first) {
        ArticleImport trial(Writing::check);
        const Result tried = run_as_job(import, file, trial, MGetString(text_id::CTDO));
        trial.outcome().stampa_report();
        if (!tried.ok() || trial.seen() == 0 || !wait_for_reader())
            return 0;
        if (!has_taken(trial.outcome()))
            return say_outcome(MGetString(text_id::CTNO)), 0;
        what_it_will_do = in_words(text_id::CTQU, trial);
    }
    ArticleImport into(Writing::commit);
    const Result taken = run_as_job(import, file, into, what_it_will_do);
    // After a trial the person has had a report, so a whole run needs only a sentence. A stopped
    // one is printed again, since it differs from the trial; other failures have been told by run.
    if (!tries_first || taken == stopped_by_caller)
        into.outcome().stampa_report();
    else if (taken.ok())
        say_outcome(in_words(text_id::CTOK, into));
    // A whole run that imported, changed and deleted nothing answers 0 as well.
    return taken.ok() && has_taken(into.outcome()) ? kind : 0;
}

}
