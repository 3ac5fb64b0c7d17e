/*
 * Goes through the notes for one company at a time, reads the card that each taken note points to,
 * and writes that card's number, code and company into the note. take_note decides on each note
 * and returns true only when its card was read. The OwnerList passed along gathers a line for each
 * note taken, and others for errors, in a text file that stays open as long as the list lives.
 */
#include "norvo/upkeep/upgrades/notes.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/base/format.h"
#include "kt4/base/memory.h"
#include "norvo/session/company_records.h"
#include "norvo/session/error_file.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "records/DBLI.h"
#include "records/DBNO.h"

#include <filesystem>

namespace norvo {

static constexpr std::size_t code_place = 26;

// Cards that had notes in those versions.
static bool had_notes(Code archive)
{
    static constexpr std::string_view all
        = "DBCF DBMG DBAC DBBA DBPE DBBZ TBCT DBIN DBMI TBGS TBCR DBSK TBUT TBNC DBAG TBAI TBRG TBCC TBCM "
          "TBCP TBMF TBQA TBQC TBTC TBPG TBMM TBXE TBOL TBRV TBCO TBCB TBMA TBDE TBTP TBTD TBZO TBVE TBSC "
          "TBVA DBPR DBLO DBPN DBPA DBCE DBPM DBFD DBIL DBPP DBMC DBMV DBCS DBDF DBEF DBOR DBAQ DBSN DBML "
          "DBDR DBCA DBDI TBPU TBDP TBLQ DBLI";
    // The spaces between the names keep a four-letter code from matching across two of them.
    return all.find(code_text(archive)) != all.npos;
}

// 0 for cards that have no code.
static std::size_t code_length(const database::Archive& archive)
{
    using enum database::SegmentKind;
    if (archive.keys.empty() || archive.keys[0].segments.empty())
        return 0;
    const database::Segment& first = archive.keys[0].segments[0];
    const bool is_text = first.kind == code || first.kind == folded;
    // A first segment of another kind or at another place counts as no code, even if a later
    // segment or key holds text.
    return is_text && first.offset == code_place ? first.length : 0;
}

static void name_owner(
    RecordRef<DBNO::Stored> note, const database::Archive& archive, std::span<const std::byte> owner)
{
    // Cards with a code get number 0, but these three keep their number beside it. DBLI takes its
    // number from LINR instead of the card's own.
    constexpr Code numbered_too[] = {id("DBCF"), id("DBMG"), id("DBAC")};
    const std::size_t length = code_length(archive);
    std::int32_t number = database::card_number(owner);
    if (archive.code == DBLI::code)
        number = RecordView<DBLI::Stored>(owner)[DBLI::LINR];
    else if (length != 0 && std::ranges::count(numbered_too, archive.code) == 0)
        number = 0;
    note.set(DBNO::owner_number, number).set(DBNO::code_length, length);
    // The number as text stays where there is no code: card 12 gives "12". Where there is one, the
    // field is filled with spaces first, so that no digits are left behind a short code.
    note.set(DBNO::owner_code, std::to_string(number));
    if (length != 0) {
        const std::span<std::byte> code = DBNO::owner_code.in(note.bytes());
        std::ranges::fill(code, std::byte {' '});
        std::ranges::copy(owner.subspan(code_place, length), code.begin());
    }
}

static std::string as_stored(const Field& field, RecordView<DBNO::Stored> note)
{
    const auto bytes = field.in(note.bytes());
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

OwnerList::OwnerList()
{
    const std::filesystem::path archive(zrt_udp.company_file);
    file = open_error_file(archive.parent_path() / (archive.stem().string() + "_DBNO.txt"));
    keep_private(file.spec);
}

OwnerList::~OwnerList()
{
    close_error_file(file);
}

void OwnerList::add(std::string_view line)
{
    ignore(put_err_in_file(file, line), "it only helps who looks for an error");
}

// Those that belong to no company are the first one's; where its cards are everybody's, so are their notes.
static bool take_note(RecordWalk& walk, OwnerList& list, RecordRef<DBNO::Stored> note)
{
    const auto code = static_cast<Code>(note[DBNO::archive]);
    const database::Archive* const archive = had_notes(code) ? database::find_archive(code) : nullptr;
    // A note with company 0 counts as company 1: the walk of company 1 takes it, that of company 2
    // passes it over.
    if (!archive || std::max(1, note[DBNO::company]) != walk.company())
        return false;
    std::vector<std::byte> owner(archive->length);
    const Result read = [&] {
        // It needs a name to last through the read, and the lambda ends it before anything below
        // is done.
        const database::NamesDamage in_the_list;
        return ZRTGetArchFromREFRecID(code, note[DBNO::owner], 0, owner);
    }();
    if (read.ok()) {
        name_owner(note, *archive, owner);
        note.set(DBNO::company, walk.is_separate(code) ? walk.company() : 0);
    } else {
        list.add(formatted("!!!!err GetRecord = %d recid = %d", read.code, note[DBNO::owner]));
    }
    // Written after a failed read too. The note then shows the owner code and number it had
    // before; after a good one, those that name_owner has just set.
    list.add(formatted("db = %R - codice = %.16s - noni = %d recid = %d - data = %.216s", code,
        as_stored(DBNO::owner_code, note), note[DBNO::owner_number], note[DBNO::owner],
        as_stored(DBNO::note, note)));
    return read.ok();
}

void update_notes_noscan(RecordWalk& walk, OwnerList& list)
{
    walk.say("azienda " + std::to_string(walk.company()), get_num_in_file(DBNO::code));
    walk.change_all(
        DBNO::code,
        [&](std::span<std::byte> note) { return take_note(walk, list, RecordRef<DBNO::Stored>(note)); },
        [&](Result written) { list.add(formatted("!!!!err PutRecord = %d", written.code)); });
}

}
