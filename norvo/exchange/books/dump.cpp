#include "norvo/exchange/books/dump.h"

#include "common/books.h"
#include "common/errors.h"
#include "database/records.h"
#include "kt4/files/replace.h"
#include "kt4/windows/window.h"
#include "norvo/exchange/books/tables.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_member.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "records/TBPU.h"

using namespace norvo;
using books::Export;

static std::string folder_name(DatedBy name)
{
    std::string archive = FAGetFileName(zrt_udp.company_file);
    constexpr std::string_view ending = ".NORV";
    if (archive.ends_with(ending))
        archive.resize(archive.size() - ending.size());
    const Kt2DateTime now = moment_now();
    archive += date_text(now.day, 0);
    return name == DatedBy::day ? archive : archive + time_text(now.time, date_form::seconds);
}

// Where it can't be made the files lie beside the archive. An index of earlier files would call these
// complete.
static std::string folder_for_files(const std::string& beside, const std::string& name)
{
    std::string folder = beside + name;
    if (!make_private_folder(folder).ok())
        folder = beside;
    ignore(code_from_errno(file_system().remove(folder + "/tables.map")), "there is none as a rule");
    return folder;
}

static std::string outcome(
    const Job& job, const Export& run, const std::string& folder, const std::string& changed)
{
    if (const Result result = run.result(); !result.ok()) {
        const std::string what = run.failed_file().empty()
            ? MGetString(text_id::BKfa, {folder})
            : MGetString(text_id::BKfi, {run.failed_file(), folder});
        return what + "\n\n" + failure_in_words(result);
    }
    std::string text = job.stopped()
        ? MGetString(text_id::BKst, {folder})
        : MGetString(text_id::BKok,
            {std::to_string(run.tables_written()), std::to_string(run.records_written()), folder});
    if (const std::string missing = run.left_out(); !missing.empty())
        text += "\n\n" + MGetString(text_id::BKlo, {missing});
    if (!changed.empty())
        text += "\n\n" + MGetString(text_id::BKch, {changed});
    return text;
}

// The files hold what he couldn't look at otherwise.
static std::int32_t why_refused()
{
    const bool may_open_all = std::ranges::all_of(zrt_udp.registry,
        [](const auto& archive) { return get_permission(archive->code, right::open) != 0; });
    return !may_enter_all_companies() ? refusal::company_not_permitted
        : may_open_all                ? 0
                                      : refusal::not_permitted;
}

// They are the administrator's, whatever rights others have.
static bool may_read_users()
{
    auto users = scan(TBPU::by_code());
    return users.begin() != users.end() || users.result() != database::code::not_permitted;
}

Result dump_data_in_json(Export::Lots lots, DatedBy name)
{
    if (const std::int32_t refused = why_refused()) {
        say_outcome(form_error_text(refused));
        return refused;
    }
    const std::string beside = FAResolveFileSpec(zrt_udp.company_file);
    const std::string wanted = folder_name(name);
    Job job(id("DJS1"), MGetString(text_id::BKme, {wanted}), 0);
    if (!job || (number_of_companies() > 1 && MBExecSons(company_member, MBMessage::close) != 0))
        return database::code::cancelled;
    const std::string folder = folder_for_files(beside, wanted);
    const bool has_users = may_read_users();
    std::string told;
    Result result;
    {
        Export run(job, folder, lots);
        for (const auto dump : books::tables)
            if (has_users || dump != books::dump_TBPU)
                dump(run);
        const std::string changed = run.changed_meanwhile();
        run.dump_tables_map();
        told = outcome(job, run, folder, changed);
        if (!has_users && run.result().ok())
            told += "\n\n" + MGetString(text_id::BKad);
        result = run.result();
    }
    job.finish(told);
    return result;
}
