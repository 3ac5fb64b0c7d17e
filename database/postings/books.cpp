/*
 * Carries out what a posting asks of other archives, by way of on(), which derives from the
 * current call one for the archive and warehouse wanted. Single records are then read and written
 * directly in call.file, whereas cards go through the functions that add, change or remove whole
 * cards. The settings are loaded once, when the books open, and work_in() switches them between
 * fiscal years. Other companies are visited with books of their own, opened on a call with their
 * session.
 */
#include "database/postings/books.h"

#include "database/calls.h"
#include "database/card_header.h"
#include "database/company_settings.h"
#include "database/references.h"
#include "kt4/base/memory.h"
#include "records/SYST.h"
#include "records/TBXF.h"

namespace database {

Books::Books(Call& call)
    : call(call)
{
    // An empty code asks for the company's own record, by its number; any other is looked up by
    // key. A bare call would name the constructor's parameter, which the lambda doesn't capture.
    settings = company_settings([this](Code archive, std::string_view code, RecordBytes record) {
        return code.empty() ? read(archive, this->call.session.company, 0, record)
                            : find(archive, 1, code, 0, record) != 0;
    });
}

// Spares reading the settings again. The member used isn't copied but built anew from this
// object's own settings, which must therefore stay declared before it.
Books::Books(const Books& first)
    : call(first.call)
    , settings(first.settings)
{
}

void Books::refuse(std::int32_t code)
{
    Kt2ExcLeave(code, 0);
}

void Books::work_in(Year year)
{
    settings.works_on_previous_year = year == Year::previous;
    settings.shown_currency = settings.year().currency;
}

Call Books::on(Code archive, std::int32_t warehouse) const
{
    Call other = call.on(call.engine.owned(call.session, *find_archive(archive), warehouse));
    // This is what posts_for_another_card() answers in the posting of a card written through this
    // call.
    other.by_posting = true;
    return other;
}

bool Books::is_named_in(std::int32_t number, std::initializer_list<Code> archives) const
{
    return database::is_named_in(call.engine, {call.owned, number}, archives);
}

void Books::of_company(const Call& call, std::int32_t company, const std::function<void(Books&)>& visit)
{
    Session session;
    session.company = company;
    session.user = call.session.user;
    Call there {
        call.engine, call.file, session, call.ask, call.data, call.answer, call.reply, call.owned, {}, true};
    // These books close when visit returns, so it must not keep the reference.
    Books books(there);
    visit(books);
}

void Books::each_other_company(const std::function<void(Books&)>& visit)
{
    for (const std::int32_t company : companies_that_see(call.engine, call.owned))
        if (company != call.session.company)
            of_company(call, company, visit);
}

bool Books::posts_for_another_card() const
{
    return call.by_posting;
}

bool Books::read(Code archive, std::int32_t id, std::int32_t warehouse, stored::Place record)
{
    const auto found = call.file.record(on(archive, warehouse).owned, id);
    if (found)
        std::ranges::copy(*found, record.begin());
    return found.has_value();
}

// Answers the number of the first match, or 0 for none, and then leaves the record as it was.
std::int32_t Books::find(
    Code archive, int key, std::string_view value, std::int32_t warehouse, stored::Place record)
{
    const Page* found = call.file.find(on(archive, warehouse).owned, key, value);
    if (!found)
        return 0;
    std::ranges::copy(found->record(0), record.begin());
    return found->id(0);
}

std::vector<std::int32_t> Books::ids(Code archive, int key, std::string_view value)
{
    std::vector<std::int32_t> found;
    call.file.each(
        on(archive).owned, key, value, [&](const Entry& entry, std::int32_t) { found.push_back(entry.id); });
    return found;
}

void Books::each(Code archive, int key, std::string_view first, std::string_view last, stored::Place record,
    const std::function<bool(std::int32_t)>& visit)
{
    OpenScan scan = scan_of(on(archive).owned, key, first, last);
    while (const auto place = step(call.file, scan)) {
        // Copied out before the visit, which may write. The same buffer serves each match, so a
        // visitor must copy what it wants to keep.
        std::ranges::copy(scan.ahead.record(*place), record.begin());
        if (!visit(scan.ahead.id(*place)))
            return;
    }
}

void Books::each_id_backwards(
    Code archive, int key, std::string_view value, const std::function<bool(std::int32_t)>& visit)
{
    constexpr int at_a_time = 16;
    constexpr std::size_t longer_than_any_key = 256;
    const OwnedArchive owned = on(archive).owned;
    const auto search = encode(key_of(*owned.archive, key), value);
    if (!search)
        return;
    // The search starts behind the last possible match: the value's key followed by more FF bytes
    // than a key can have. From there it goes back 16 entries at a time. With 40 matches, the
    // third batch ends it at the first entry that no longer begins with the value.
    Entry next {search->from + std::string(longer_than_any_key, '\xFF'), 0};
    for (;;) {
        const std::vector<Entry> entries = call.file.entries_before(owned, key, next, at_a_time);
        for (const Entry& entry : entries)
            if (!entry.key.starts_with(search->from) || !visit(entry.id))
                return;
        if (entries.size() < at_a_time)
            return;
        next = entries.back();
    }
}

std::int32_t Books::add(Code archive, stored::ConstPlace record)
{
    Call adding = on(archive);
    return add_record(adding, take_number(adding), {record.begin(), record.end()}, request::add_record);
}

void Books::write(Code archive, std::int32_t id, std::int32_t warehouse, stored::ConstPlace record)
{
    Call writing = on(archive, warehouse);
    const auto old = call.file.record(writing.owned, id);
    if (!old)
        refuse(code::write_refused);
    // An unchanged record costs no write. The checksum is stored only after this test, on the
    // final bytes, since a later change would make it wrong.
    if (std::ranges::equal(*old, record))
        return;
    std::vector<std::byte> now(record.begin(), record.end());
    if (archive == SYST::code)
        store_checksum(now);
    call.file.rewrite(writing.owned, id, *old, now);
    release_references(writing, *old, now);
}

void Books::remove(Code archive, std::int32_t id)
{
    Call removing = on(archive);
    drop_records(removing, {&id, 1}, request::delete_record);
}

Filed<SYST::Stored> Books::status()
{
    return read<SYST::Stored>(call.session.company).value_or(Filed<SYST::Stored>());
}

void Books::note_last_date(const TypedField<SYST::Stored, holds::Date>& last, DayNumber date)
{
    auto record = status();
    // A blank status has number 0 and can't be written. An equal date is no reason to write
    // either.
    if (record.id == 0 || record[last] >= date)
        return;
    record.set(last, date);
    write(record);
}

Filed<TBXF::Stored> Books::fixed_codes()
{
    return read<TBXF::Stored>(call.session.company).value_or(Filed<TBXF::Stored>());
}

std::optional<CardImage> Books::read_card(Code archive, std::int32_t number)
{
    Call reading = on(archive);
    return stored_card(reading, number);
}

CardImage Books::write_card(Code archive, CardImage card)
{
    Call writing = on(archive);
    // A card numbered 0 is added, any other changed. It is handed back because the caller replaces
    // its own with it.
    const std::int32_t number = card_number(card.head);
    if (number == 0)
        add_card(writing, card);
    else
        change_card(writing, number, card);
    return card;
}

void Books::store_card(Code archive, CardImage card)
{
    Call storing = on(archive);
    // Qualified, because the member of the same name hides the function of the namespace.
    database::store_card(storing, card_number(card.head), card);
}

void Books::delete_card(Code archive, std::int32_t number)
{
    Call deleting = on(archive);
    remove_card(deleting, number);
}

}
