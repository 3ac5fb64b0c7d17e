#include "norvo/cards/codes.h"

#include "database/archive.h"
#include "database/marks.h"
#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"

namespace norvo {

static constexpr std::int32_t unknown = -2015;
static constexpr std::int32_t deleted = -2013;

std::vector<Code> GetExtraDBDataList(Code field, Code first)
{
    std::vector<Code> archives {first};
    const std::string others = dictionary_text(id("LOOK"), field);
    for (std::size_t at = 0; at + 4 <= others.size(); at += 4)
        archives.push_back(load_big<Code>(&others[at]));
    return archives;
}

// Archives sort their cards by description with the second key.
static std::string description(Code archive, std::span<const std::byte> record)
{
    const database::Archive* known = database::find_archive(archive);
    if (!known || !database::has_key(*known, 2))
        return {};
    const database::Segment& part = database::key_of(*known, 2).segments[0];
    return field_text(record.subspan(part.offset, part.length));
}

Result dbdecode(const std::vector<Code>& archives, ConstBytes code, std::string& name)
{
    const std::string_view text = stored_text(code);
    name.clear();
    if (text.empty())
        return 0;
    if (text[0] == '#') {
        name = MGetString(id("DIVE"));
        return 0;
    }
    for (const Code archive : archives) {
        const auto record = record_with_key(archive, code);
        if (record.empty())
            continue;
        name = description(archive, record);
        return is_marked(record, database::Mark::greyed) ? deleted : 0;
    }
    return unknown;
}

}
