#include "norvo/cards/card.h"

#include "database/archive.h"
#include "database/marks.h"
#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "norvo/session/field_text.h"

#include <algorithm>
#include <limits>
#include <map>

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
    details.clear();
}

void Card::make_new()
{
    record_id = 0;
    store_little<std::int32_t>(master.data(), 0);
    set_mark(master, database::Mark::has_notes, false);
    set_mark(master, database::Mark::greyed, false);
}

std::span<std::byte> Card::row(int number)
{
    return details[static_cast<std::size_t>(number) - 1];
}

std::span<std::byte> Card::add_row()
{
    auto& added = details.emplace_back(static_cast<std::size_t>(archive.row_length));
    ZeroKt2Image({archive.row_layout, added});
    return added;
}

Result DBXReadFiles(Card& card, std::int32_t record)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, card.archive.code, request::read_card, record);
    header.variant = -1;
    ZRTRequest* request = ZRTInitNewReq(header);
    const Result status = request ? ZRTProcessReq(request) : Result(database::code::request_too_large);
    if (status.ok()) {
        const ZRTHeader& reply = ZRTGetHeader(request);
        const auto read = ZRTGetMasterPtr(request);
        card.record_id = record;
        card.variant = reply.variant;
        card.master.assign(read.begin(), read.end());
        card.master.resize(static_cast<std::size_t>(card.archive.record_length));
        card.details.clear();
        const auto length = static_cast<std::size_t>(reply.row_length);
        for (auto rows = ZRTGetDetailPtr(request); length && rows.size() >= length;
             rows = rows.subspan(length))
            card.details.emplace_back(rows.begin(), rows.begin() + reply.row_length);
    }
    if (request)
        ZRTDestroyReq(request);
    return status;
}

Result Card::send(std::int32_t operation, std::int32_t record)
{
    if (rows() > std::numeric_limits<std::int16_t>::max())
        return database::code::request_too_large;
    ZRTHeader header;
    ZRTFillSimpleHeader(header, archive.code, operation, record);
    header.variant = variant;
    header.masters = 1;
    header.master_length = static_cast<std::int32_t>(master.size());
    header.rows = static_cast<std::int16_t>(rows());
    header.row_length = archive.row_length;
    ZRTRequest* request = ZRTInitNewReq(header);
    if (request)
        request = ZRTAppendData2Req(request, master);
    for (const auto& row : details)
        if (request)
            request = ZRTAppendData2Req(request, row);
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

Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass)
{
    if (pass == Writing::check)
        return card.send(request::check_only | (is_new ? request::check_new : request::check_existing),
            is_new ? 0 : record);
    return card.send(is_new ? request::write_new : request::write_existing, is_new ? 0 : record);
}

Result DBXWriteFiles(Card& card, bool is_new, Writing pass)
{
    constexpr std::int32_t never_stored = -8765;
    if (!is_new && card.is_new())
        return never_stored;
    return RawDBXWriteFiles(card, is_new, card.id(), pass);
}

std::int32_t Card::number() const
{
    return load_little<std::int32_t>(master.data());
}

bool Card::has_notes() const
{
    return is_marked(master, database::Mark::has_notes);
}

void Card::mark_notes(bool present)
{
    set_mark(master, database::Mark::has_notes, present);
}

Kt2Image Card::image()
{
    return LockCard(archive, master);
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

void CardLogic::arch_lock(std::int32_t reason)
{
    lock_reason = reason;
    if (form && FMLocked(*form) != only_viewed)
        FMLock(*form, reason);
}

void CardLogic::press(Code object, std::uint32_t buttons)
{
    if (record)
        WMSendMsg(window, record, object, WMMessage::hilite, 0, buttons);
}

// ---- What is particular to each archive

static std::map<Code, ArchiveMaker> archive_makers;

void install_archives(std::span<const ArchiveMaker> makers)
{
    for (const ArchiveMaker& maker : makers)
        archive_makers.insert_or_assign(maker.code, maker);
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
    const auto found = archive_makers.find(archive);
    return found == archive_makers.end() ? nullptr : &found->second;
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
