// What the user who is logged in may do: his record lists actions, each with a word of rights.
#include "common/errors.h"
#include "database/client.h"
#include "kt4/base/memory.h"
#include "norvo/session/session.h"
#include "rules/user_operations.h"

namespace norvo {

// The first entry for the action decides, and an action that isn't listed gives -1. Rights of 6
// asked with right::modify give 4; asked with right::create they give 0, a refusal.
std::int32_t get_permission(Code action, int mask)
{
    for (const auto& operation : rules::listed_operations(RecordView<TBPU::Stored>(zrt_udp.user)))
        if (operation.code == action)
            return static_cast<std::int16_t>(operation.rights) & mask;
    return -1;
}

std::int32_t permitted_from_id(Code action, int mask)
{
    const std::int32_t answer = get_permission(action, mask);
    // -1 passes without an alert, because an unlisted action isn't limited.
    if (answer == 0)
        formalert(refusal::not_permitted);
    return answer;
}

std::int32_t permitted_on_member(int member, int mask)
{
    // An archive's list and card both lead to the right under its code; another member is looked
    // up by its own number.
    for (const ArchiveDef& archive : archive_definitions()) {
        if (member == archive.list_member || member == archive.card_member)
            return permitted_from_id(archive.code, mask);
    }
    return permitted_from_id(static_cast<Code>(member), mask);
}

std::vector<FieldOption> read_field_options(std::int32_t user)
{
    std::vector<FieldOption> options;
    Buffer stored;
    if (ZRTRead_Notes2(id("TBPU"), key_bytes(std::to_string(user)), stored) < 0)
        return options;
    const auto bytes = dds_bytes(stored);
    // The division drops a remnant too short for a whole entry, so the copy below never reads past
    // the stored bytes.
    options.resize(bytes.size() / sizeof(FieldOption));
    const auto into = std::as_writable_bytes(std::span(options));
    std::copy_n(bytes.begin(), into.size(), into.begin());
    return options;
}

}
