#include "norvo/cards/deletion.h"

#include "norvo/cards/card.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/list_view.h"
#include "norvo/session/alerts.h"

namespace norvo {

Result dbx_do_deletefiles(const archinfo& archive, std::int32_t record)
{
    const auto logic = get_extra_proc(archive.code);
    logic->archive = &archive;
    logic->before_delete(record);
    const Result deleted = ZRTDeleteArc(archive.code, record);
    if (deleted.ok()) {
        logic->after_delete();
        table_changed(archive.code);
    }
    return deleted;
}

bool others_need(const archinfo& archive, std::int32_t record)
{
    return ZRTAskDelete(archive.code, record) == others_need_it;
}

static bool agreed_for(
    const archinfo& archive, std::int32_t record, const std::string& question, std::string_view verb)
{
    std::vector<std::byte> stored(static_cast<std::size_t>(archive.record_length));
    const bool read = ZRTGetArchFromRecID(archive.code, record, stored).ok();
    const std::string name = read ? ": " + record_name(archive, stored) : std::string();
    return agreed(std::string(archive.definition->name) + name + "\n\n" + question, verb);
}

Result DBXDeleteFiles(const archinfo& archive, std::int32_t record)
{
    const Result allowed = get_extra_proc(archive.code)->may_delete(record);
    Result answer = pgmcode_is_ok(allowed).ok() ? ZRTAskDelete(archive.code, record) : allowed;
    if (answer.ok()) {
        const bool is_only_marked = answer == others_need_it;
        std::string question = MGetString(is_only_marked ? id("OKFD") : id("OKDE"));
        if (warns(allowed))
            question = failure_in_words(allowed) + " " + question;
        if (!agreed_for(archive, record, question, is_only_marked ? "Se&gna" : "&Elimina"))
            return -1;
        answer = dbx_do_deletefiles(archive, record);
    }
    return tell_failure(answer, MGetString(id("NODE")));
}

Result DBXUnDeleteFiles(const archinfo& archive, std::int32_t record)
{
    if (!agreed_for(archive, record, MGetString(id("UNDE")), "&Ripristina"))
        return -1;
    return tell_failure(ZRTKillDeleting(archive.code, record), MGetString(id("NOUN")));
}

}
