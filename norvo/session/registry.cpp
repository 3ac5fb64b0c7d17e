#include "norvo/session/registry.h"

#include "kt4/base/memory.h"
#include "norvo/session/columns.h"

#include <algorithm>

namespace norvo {

// A stored layout: the number of fields and the record's length, room for eight bytes, then the fields.
static constexpr std::size_t layout_head = 12;

static Code layout_name(Code archive)
{
    return id("ZR\0\0") | (archive & 0xFFFF);
}

static Result load_layout(Code archive, std::vector<std::byte>& layout)
{
    std::span<const std::byte> stored;
    const Result found
        = find_resource(veltosrb, id("zrtc"), static_cast<std::int32_t>(layout_name(archive)), stored);
    if (!found.ok())
        return found;
    if (stored.size() < layout_head)
        return bad_argument;
    const std::size_t fields = load_little<std::uint16_t>(stored.data());
    if (stored.size() < layout_head + fields * sizeof(Kt2DataItem))
        return bad_argument;
    layout.assign(stored.begin(), stored.end());
    return load_little<std::uint16_t>(stored.data() + 2);
}

std::span<const Kt2DataItem> layout_items(std::span<const std::byte> layout)
{
    if (layout.size() < layout_head)
        return {};
    return {reinterpret_cast<const Kt2DataItem*>(layout.data() + layout_head),
        load_little<std::uint16_t>(layout.data())};
}

Kt2Image card_image(const archinfo& archive, std::span<std::byte> record)
{
    return {layout_items(archive.layout), record};
}

static void refresh(archinfo& archive)
{
    const auto status = std::ranges::find(zrt_udp.status_table, archive.code, &StatusEntry::archive);
    archive.status = status == zrt_udp.status_table.end() ? nullptr : &*status;
    archive.record_count = archive.status ? archive.status->records : 0;
    archive.field_options.clear();
    std::ranges::copy_if(zrt_udp.field_options, std::back_inserter(archive.field_options),
        [&](const FieldOption& option) { return option.archive == archive.code; });
}

void refresh_registry()
{
    for (const auto& archive : zrt_udp.registry)
        refresh(*archive);
}

Result open_registry()
{
    zrt_udp.registry.clear();
    for (const ArchiveDef& definition : archive_definitions()) {
        auto archive = std::make_unique<archinfo>();
        archive->definition = &definition;
        archive->code = definition.code;
        const Result length = load_layout(definition.code, archive->layout);
        if (!length.ok())
            return length;
        archive->record_length = length;
        if (definition.rows && definition.flags & archive_flag::rows) {
            const Result row_length = load_layout(definition.rows, archive->row_layout);
            if (!row_length.ok())
                return row_length;
            archive->row_length = row_length;
        }
        archive->columns = list_columns(*archive);
        refresh(*archive);
        zrt_udp.registry.push_back(std::move(archive));
    }
    return 0;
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
    const auto status = std::ranges::find(zrt_udp.status_table, code, &StatusEntry::archive);
    return status == zrt_udp.status_table.end() ? -1 : status->records;
}

}
