#include "norvo/cards/open_card.h"

#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/cards/codes.h"

namespace norvo {

Result RecordLock::take(Code in, std::int32_t id, std::int32_t* holder)
{
    release();
    const Result taken = ZRTLockEx(in, id, holder);
    if (taken.ok()) {
        archive = in;
        record = id;
    }
    return taken;
}

void RecordLock::release()
{
    if (record)
        ZRTUnlock(archive, record);
    record = 0;
}

OpenCard::OpenCard(const archinfo& archive)
    : archive(archive)
    , logic(get_extra_proc(archive.code))
    , card(archive)
{
    logic->archive = &archive;
    logic->card = &card;
}

void OpenCard::attach(
    const forms::Form& definition, Kt2Image values, FMDesc* form, Window* window, WMRecord* record)
{
    logic->values = values;
    logic->form = form;
    logic->window = window;
    logic->record = record;
    logic->table = {};
    logic->rules(logic->table);
    looked_up.clear();
    for (std::size_t i = 0; i < std::min(definition.fields.size(), definition.items.size()); ++i)
        if (definition.fields[i].lookup)
            looked_up[definition.items[i].id]
                = GetExtraDBDataList(definition.items[i].id, definition.fields[i].lookup);
}

// Phase 0 of a form runs the same rules; without a form they run here.
void OpenCard::shown()
{
    const Field key = key_field(archive);
    logic->allow({key}, now == CardState::adding && !is_numbered(key));
    if (logic->form)
        FMPrepareDisplay(*logic->form);
    else
        ignore(logic->table.run(*logic, Rules::Moment::shown), "a card that is only shown refuses nothing");
}

void OpenCard::to_form(bool copy)
{
    ZeroKt2Image(logic->values);
    CopyKt2Image(card.image(), logic->values);
    logic->to_form(copy);
}

// A new card starts from nothing; over an existing one only the form's fields are laid.
void OpenCard::to_card()
{
    if (card.is_new())
        card.clear();
    CopyKt2Image(logic->values, card.image());
    logic->to_card();
}

Result OpenCard::show(std::int32_t record)
{
    const Result read = DBXReadFiles(card, record);
    if (!read.ok())
        return read;
    leave();
    now = CardState::viewing;
    to_form(false);
    shown();
    return read;
}

void OpenCard::start_new()
{
    leave();
    card.clear();
    now = CardState::adding;
    ZeroKt2Image(logic->values);
    ignore(logic->table.run(*logic, Rules::Moment::starting), "start values refuse nothing");
    logic->new_card(false);
    shown();
}

void OpenCard::start_copy()
{
    to_card();
    leave();
    card.make_new();
    now = CardState::adding;
    logic->copied = true;
    to_form(true);
    logic->new_card(true);
    shown();
}

Result OpenCard::edit(std::int32_t* holder)
{
    if (now != CardState::viewing)
        return bad_argument;
    Result result = lock.take(archive.code, card.id(), holder);
    if (!result.ok())
        return result;
    result = DBXReadFiles(card, card.id());
    if (!result.ok()) {
        lock.release();
        return result;
    }
    now = CardState::editing;
    to_form(false);
    shown();
    logic->locked();
    return result;
}

void OpenCard::leave()
{
    lock.release();
    new_notes.reset();
    logic->changed = false;
    logic->copied = false;
    logic->lock_reason = 0;
    now = CardState::empty;
}

std::int32_t OpenCard::check_code(Code field) const
{
    const auto known = looked_up.find(field);
    std::string name;
    return known == looked_up.end() ? 0 : dbdecode(known->second, logic->value(field), name).code;
}

std::int32_t OpenCard::field_changed(Code field)
{
    const std::int32_t answer = logic->table.run(*logic, Rules::Moment::changed, field);
    if (answer && !warns(answer))
        return answer;
    const std::int32_t unknown = check_code(field);
    return unknown ? unknown : answer;
}

std::int32_t OpenCard::check()
{
    logic->wrong_field = 0;
    if (const std::int32_t refusal = logic->table.run(*logic, Rules::Moment::saving))
        return refusal;
    if (const std::int32_t refusal = logic->check())
        return refusal;
    if (const std::int32_t refusal = arch_check_zrtcard())
        return refusal;
    return logic->checked();
}

// The database knows whether others have the key, and whether the card can be written.
std::int32_t OpenCard::arch_check_zrtcard()
{
    to_card();
    const Result answer = DBXWriteFiles(card, card.is_new(), Writing::check);
    if (answer == database::code::key_present || answer == database::code::table_key_present)
        logic->wrong_field = key_field(archive).id;
    return answer.ok() ? 0 : answer.code;
}

// The notes go by the card's number, so the card comes first; together they are one change.
Result OpenCard::write()
{
    if (!new_notes && !logic->keeps_notes())
        return DBXWriteFiles(card, card.is_new(), Writing::commit);
    const std::string stored = logic->keeps_notes() ? logic->own_notes() : from_utf8(*new_notes);
    card.mark_notes(!stored.empty());
    const bool was_new = card.is_new();
    Transaction transaction;
    Result result = DBXWriteFiles(card, was_new, Writing::commit);
    if (result.ok())
        result = write_notes(stored);
    if (result.ok())
        result = transaction.commit();
    if (!result.ok() && was_new)
        card.make_new();
    return result;
}

Result OpenCard::save()
{
    const bool was_new = card.is_new();
    logic->before_save();
    to_card();
    const Result written = write();
    if (!written.ok())
        return written;
    logic->after_save(was_new);
    leave();
    return card.id();
}

// ---- Notes

std::string OpenCard::notes_key() const
{
    const ArchiveDef& definition = *archive.definition;
    if (definition.notes_key_length == 0)
        return std::to_string(card.number());
    const auto key = logic->values.data.subspan(definition.notes_key_offset, definition.notes_key_length);
    return {reinterpret_cast<const char*>(key.data()), key.size()};
}

bool OpenCard::has_notes() const
{
    return new_notes ? !new_notes->empty() : card.has_notes();
}

std::string OpenCard::notes() const
{
    if (new_notes)
        return *new_notes;
    Buffer text;
    if (card.is_new() || !ZRTRead_Notes2(archive.code, key_bytes(notes_key()), text).ok())
        return {};
    return to_utf8(dds_text(text));
}

void OpenCard::set_notes(std::string text)
{
    new_notes = std::move(text);
}

Result OpenCard::write_notes(std::string_view stored)
{
    Buffer text;
    if (const Result kept = DDSStuff(text, stored.data(), static_cast<std::int32_t>(stored.size()));
        !kept.ok())
        return kept;
    return ZRTWrite_Notes(archive.code, card.id(), key_bytes(notes_key()), card.number(), 0, text);
}

}
