/*
 * Builds the session's registry, one archinfo for each archive definition that the database knows,
 * and answers lookups in it. open_registry makes the entries in the order of the definitions, and
 * refresh ties each to its status line and to the user's field options. Lookups hand out plain
 * pointers owned by the registry, which end when it is cleared. The status pointers lead into the
 * session's status table, so refresh_registry has to follow when that table's entries move.
 */
#include "norvo/session/registry.h"

#include "database/archive.h"
#include "norvo/session/columns.h"

#include <algorithm>

namespace norvo {

Kt2Image LockCard(const archinfo& archive, std::span<std::byte> record)
{
    return {archive.layout, record};
}

const StatusEntry* status_of(Code archive)
{
    const auto status = std::ranges::find(zrt_udp.status_table, archive, &StatusEntry::archive);
    return status == zrt_udp.status_table.end() ? nullptr : &*status;
}

static void refresh(archinfo& archive)
{
    archive.status = status_of(archive.code);
    // Without this a second refresh would add the new options to those of the user before.
    archive.field_options.clear();
    std::ranges::copy_if(
        zrt_udp.field_options, std::back_inserter(archive.field_options), [&](const FieldOption& option) {
            // The mask is 2 | 4 = 6, so options 2, 4 and 6 are kept, while a bare 1 is left out.
            return option.archive == archive.code && option.option & field_right::not_editable;
        });
}

void refresh_registry()
{
    for (const auto& archive : zrt_udp.registry)
        refresh(*archive);
}

std::vector<Kt2DataItem> layout_of(std::span<const Field> fields)
{
    std::vector<Kt2DataItem> layout;
    for (const Field& field : fields)
        layout.push_back({field.id, field.type, field.length, field.offset});
    return layout;
}

std::unique_ptr<archinfo> make_archinfo(const ArchiveDef& definition, const ATTable& descriptions)
{
    const database::Archive* stored = database::find_archive(definition.code);
    const database::Archive* rows = database::find_archive(definition.rows);
    if (!stored)
        return nullptr;
    auto archive = std::make_unique<archinfo>();
    // Keeps just the address, so the definition must outlive the archinfo.
    archive->definition = &definition;
    archive->code = definition.code;
    archive->record_length = stored->length;
    // Unknown rows merely give length 0, whereas an unknown archive yields no archinfo at all.
    archive->row_length = rows ? rows->length : 0;
    archive->layout = layout_of(definition.fields);
    archive->row_layout = layout_of(definition.row_fields);
    // Gets the archive as filled so far, so code and layouts are set before it.
    archive->columns = stored_columns(*archive, descriptions);
    return archive;
}

Result open_registry()
{
    zrt_udp.registry.clear();
    ATTable descriptions;
    ignore(CdDescPrepare(descriptions), "the columns are shown all the same");
    Result opened;
    for (const ArchiveDef& definition : archive_definitions()) {
        auto archive = make_archinfo(definition, descriptions);
        if (!archive) {
            // Archives made before this one stay registered, so the caller has to heed the error.
            // Leaving by break still unloads the descriptions.
            opened = not_found;
            break;
        }
        refresh(*archive);
        zrt_udp.registry.push_back(std::move(archive));
    }
    ATUnload(descriptions);
    return opened;
}

void close_registry()
{
    zrt_udp.registry.clear();
}

archinfo* getnamedarchinfo(Code code)
{
    for (const auto& archive : zrt_udp.registry)
        if (archive->code == code)
            return archive.get();
    return nullptr;
}

archinfo* archive_of_member(int member)
{
    // Member 0 matches nothing, even where a definition has 0 as its list or card member.
    for (const auto& archive : zrt_udp.registry)
        if (member != 0
            && (archive->definition->list_member == member || archive->definition->card_member == member))
            return archive.get();
    return nullptr;
}

void invalidate_all_indexes()
{
    for (const auto& archive : zrt_udp.registry)
        ++archive->rereads;
}

std::int32_t numinfile_from_status(Code code)
{
    const StatusEntry* status = status_of(code);
    // -1 keeps an archive without a status line apart from an empty one, which gives 0.
    return status ? status->records : -1;
}

}
