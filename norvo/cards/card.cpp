#include "norvo/cards/card.h"

#include "database/archive.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "norvo/cards/tables.h"
#include "norvo/session/field_text.h"
#include "norvo/session/marks.h"

#include <algorithm>

namespace norvo {

// ---- The card as bytes

Card::Card(const archinfo& archive)
    : archive(archive)
{
    clear();
}

void Card::clear()
{
    record_id = 0;
    variant = 0;
    master.assign(static_cast<std::size_t>(archive.record_length), std::byte {});
    ZeroKt2Image(image());
    rows.clear();
    row_count = 0;
}

void Card::make_new()
{
    record_id = 0;
    store_little<std::int32_t>(master.data(), 0);
    set_mark(master, Mark::has_notes, false);
    set_mark(master, Mark::greyed, false);
}

Result Card::read(std::int32_t record)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive.code, request::read_card, record);
    header.variant = -1;
    ZRTRequest* request = ZRTInitNewReq(header);
    const Result status = request ? ZRTProcessReq(request) : Result(database::code::request_too_large);
    if (status.ok()) {
        const ZRTHeader& reply = ZRTGetHeader(request);
        const auto read = ZRTGetMasterPtr(request);
        const auto details = ZRTGetDetailPtr(request);
        record_id = record;
        variant = reply.variant;
        master.assign(read.begin(), read.end());
        master.resize(static_cast<std::size_t>(archive.record_length));
        rows.assign(details.begin(), details.end());
        row_count = reply.rows;
    }
    if (request)
        ZRTDestroyReq(request);
    return status;
}

Result Card::send(std::int32_t operation)
{
    const bool with_rows = archive.definition->flags & archive_flag::rows;
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive.code, operation, record_id);
    header.variant = variant;
    header.masters = 1;
    header.master_length = static_cast<std::int32_t>(master.size());
    if (with_rows) {
        header.rows = static_cast<std::int16_t>(row_count);
        header.row_length = archive.row_length;
    }
    ZRTRequest* request = ZRTInitNewReq(header);
    if (request)
        request = ZRTAppendData2Req(request, master);
    if (request && with_rows)
        request = ZRTAppendData2Req(request, rows);
    if (!request)
        return database::code::request_too_large;
    const Result status = ZRTProcessReq(request);
    if (status.ok() && operation == request::write_new) {
        record_id = ZRTGetHeader(request).number;
        store_little<std::int32_t>(master.data(), record_id);
    }
    ZRTDestroyReq(request);
    return status;
}

Result Card::check()
{
    return send(is_new() ? request::check_new : request::check_existing);
}

Result Card::write()
{
    return send(is_new() ? request::write_new : request::write_existing);
}

std::int32_t Card::number() const
{
    return load_little<std::int32_t>(master.data());
}

bool Card::has_notes() const
{
    return is_marked(master, Mark::has_notes);
}

void Card::mark_notes(bool present)
{
    set_mark(master, Mark::has_notes, present);
}

Kt2Image Card::image()
{
    return card_image(archive, master);
}

// ---- The form's values

Field key_field(const archinfo& archive)
{
    const database::Archive* known = database::find_archive(archive.code);
    if (!known || known->keys.empty() || known->keys[0].segments.empty())
        return {};
    const database::Segment& first = known->keys[0].segments[0];
    for (const Field& field : archive.definition->fields)
        if (field.offset == first.offset)
            return field;
    return {};
}

void CardLogic::rules(Rules& table)
{
    const Field key = key_field(*archive);
    if (!has(key.id) || is_numbered(key))
        return;
    table.required(key.id, -2019);
    table.unique(
        key.id, archive->is_table() ? database::code::table_key_present : database::code::key_present);
}

void CardLogic::allow(const std::vector<FieldId>& fields, bool editable)
{
    for (const FieldId field : fields) {
        if (!has(field))
            continue;
        if (editable)
            refused.erase(field);
        else
            refused.insert(field);
        const bool only_read
            = std::ranges::count(archive->field_options, field.code, &FieldOption::field) > 0;
        if (form)
            ignore(FMSetOpt(*form, field, forms::field_flag::not_editable, !editable || only_read),
                "the field is there: has() found it");
    }
}

void check_for_opt_of_misnamed_field(CardLogic& card, Code name, FieldId field)
{
    if (std::ranges::count(card.archive->field_options, name, &FieldOption::field) > 0)
        card.allow({field}, false);
}

void CardLogic::press(Code object, std::uint32_t buttons)
{
    if (record)
        WMSendMsg(window, record, object, WMMessage::hilite, 0, buttons);
}

// ---- What is particular to each archive

static std::span<const ArchiveMaker> archive_makers;

void install_archives(std::span<const ArchiveMaker> makers)
{
    archive_makers = makers;
}

namespace {

struct RuledLogic : CardLogic {
    void (*more)(CardLogic&, Rules&) = nullptr;

    void rules(Rules& table) override
    {
        CardLogic::rules(table);
        more(*this, table);
    }
};

}

static const ArchiveMaker* find_maker(Code archive)
{
    for (const auto makers : {archive_makers, table_makers()})
        for (const ArchiveMaker& maker : makers)
            if (maker.code == archive)
                return &maker;
    return nullptr;
}

std::unique_ptr<CardLogic> get_extra_proc(Code archive)
{
    const ArchiveMaker* maker = find_maker(archive);
    if (!maker)
        return std::make_unique<CardLogic>();
    if (maker->make)
        return maker->make();
    auto logic = std::make_unique<RuledLogic>();
    logic->more = maker->rules;
    return logic;
}

}
