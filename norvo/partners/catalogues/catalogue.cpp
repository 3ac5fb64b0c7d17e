#include "norvo/partners/catalogues/catalogue.h"

#include "common/catalogues.h"
#include "common/partners.h"
#include "kt4/base/memory.h"
#include "norvo/partners/catalogues/formats.h"
#include "norvo/prints/job.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/program_options.h"
#include "norvo/session/text_lines.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

static constexpr ProgramOption has_graphics_supplier {configuration::more_variants, 0x2000};

using Import = Result (*)(const FileSpec& file, ArticleImport& into);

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

static std::int32_t size_of(const FileSpec& file)
{
    std::error_code gone;
    const auto size = std::filesystem::file_size(as_on_disk(file), gone);
    return gone ? 0 : static_cast<std::int32_t>(std::min<std::uintmax_t>(size, INT32_MAX));
}

// What is wrong with the whole file has been told by then.
static Result run(Import import, const FileSpec& file, ArticleImport& into)
{
    ResetElabWindow(size_of(file));
    into.read_from(file);
    const Result read = import(file, into);
    const Result stored = into.end();
    const Result result = read.ok() ? stored : read;
    if (!result.ok())
        return tell_failure(result, into.explained().empty() ? MGetString(text_id::CTNI) : into.explained());
    AdjustElabWindow(static_cast<std::int32_t>(size_of(file)));  // short files end before the bar moves
    return ElabListen2User() == 0 ? Result(0) : Result(stopped_by_caller);
}

static Result run_and_print(Import import, const FileSpec& file, CatalogueRun how)
{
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

// ---- For a person

static std::string in_words(Code text, const ImportReport& report)
{
    const auto count = [&](ImportOutcome outcome) { return std::to_string(report.count(outcome)); };
    const int left = report.count(ImportOutcome::refused) + report.count(ImportOutcome::unchanged)
        + report.count(ImportOutcome::not_deleted);
    return MGetString(text,
        {count(ImportOutcome::imported), count(ImportOutcome::changed), count(ImportOutcome::deleted),
            std::to_string(left)});
}

// After the window with its progress has gone.
static Result run_as_job(
    Import import, const FileSpec& file, ArticleImport& into, const std::string& what_it_will_do)
{
    Result result = database::code::cancelled;
    if (Job job(id("QVLK"), what_it_will_do, 0); job)
        result = run(import, file, into);
    if (result.ok() && into.seen() == 0)
        say_outcome(MGetString(text_id::CTNE));
    return result;
}

static Code kind_to_import(const FileSpec& file, CatalogueOf content)
{
    const Code kind = is_an_QuarVelFile(file);
    if (content == CatalogueOf::availability)
        return kind == catalogue::stock ? kind : 0;
    return import_of(kind) ? kind : is_on(has_graphics_supplier) ? catalogue::graphics : 0;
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
        return say_outcome(MGetString(content == CatalogueOf::articles ? text_id::CTNA : text_id::CTND)), 0;
    const Import import = kind == catalogue::stock ? Import(import_disp_quarvgate) : import_of(kind);
    std::string what_it_will_do = MGetString(text_id::CTWR);
    if (tries_first) {
        ArticleImport trial(Writing::check);
        const Result tried = run_as_job(import, file, trial, MGetString(text_id::CTDO));
        trial.outcome().stampa_report();
        if (!tried.ok() || trial.seen() == 0 || !wait_for_reader())
            return 0;
        what_it_will_do = in_words(text_id::CTQU, trial.outcome());
    }
    ArticleImport into(Writing::commit);
    const Result taken = run_as_job(import, file, into, what_it_will_do);
    if (!tries_first || taken == stopped_by_caller)
        into.outcome().stampa_report();
    else if (taken.ok())
        say_outcome(in_words(text_id::CTOK, into.outcome()));
    return taken.ok() && has_taken(into.outcome()) ? kind : 0;
}

}
