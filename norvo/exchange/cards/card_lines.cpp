/*
 * Writes a card as lines of text, with tabs between the fields and a carriage return at the end of
 * each line. std_md_export leads: it writes the head and the rows, has the names of other cards
 * put behind their fields, and then adds the lines of lots and shares, which are read from other
 * archives. A failure is returned at once, and the text then keeps what was added before it.
 * is_made_by_another decides which rows of an open item are left out.
 */
#include "norvo/exchange/cards/card_lines.h"

#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/registry.h"
#include "norvo/trade/lots.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/DBSN.h"

#include <algorithm>

namespace norvo {

// Built once, on the first call, from the stored definitions of the archive and of its rows. The
// archinfo keeps a pointer to the definition, so that one has to be static as well and stand
// before it.
static const archinfo& receipts()
{
    static const database::Archive& stored = *database::find_archive(DBSN::code);
    static const database::Archive& rows = *database::find_archive(stored.rows);
    static const ArchiveDef definition {.code = stored.code,
        .name = stored.name,
        .rows = stored.rows,
        .fields = stored.fields,
        .row_fields = rows.fields};
    static const archinfo archive {.definition = &definition,
        .code = stored.code,
        .record_length = stored.length,
        .row_length = rows.length,
        .layout = layout_of(stored.fields),
        .row_layout = layout_of(rows.fields)};
    return archive;
}

const archinfo* archive_to_exchange(Code archive)
{
    return archive == DBSN::code ? &receipts() : getnamedarchinfo(archive);
}

template <class Of> static bool names_one(ConstBytes record, const TypedField<Of, std::int32_t>& maker)
{
    return RecordView<Of>(record)[maker] != 0;
}

// DBMV and DBPN have a flag for it. The other archives hold the number of what made the record,
// and 0 there means that nothing did. An archive that isn't listed gives false, so its records
// count as written for themselves.
bool is_made_by_another(Code archive, ConstBytes record)
{
    switch (archive) {
    case DBMV::code:
        return RecordView<DBMV::Stored>(record)[DBMV::automatic];
    case DBPN::code:
        return RecordView<DBPN::Stored>(record)[DBPN::automatic];
    case DBPA::code:
        return names_one(record, DBPA::entry);
    case DBRP::code:
        return names_one(record, DBRP::entry);
    case DBFD::code:
        return names_one(record, DBFD::entry);
    case DBRD::code:
        return names_one(record, DBRD::entry);
    case DBMC::code:
        return names_one(record, DBMC::entry);
    case DBRT::code:
        return names_one(record, DBRT::movement);
    default:
        return false;
    }
}

// ---- Lines

// Entries are of several types; all other cards are written as the first.
static int type_of(const archinfo& archive, Card& card)
{
    // A stored type below 1 counts as 1, so that no variant falls below 1: type 3 gives 5 for the
    // head and 6 for the rows, and type 0 gives 1 and 2, as type 1 does.
    return archive.code == DBPN::code ? std::max(1, RecordView<DBPN::Stored>(card.bytes())[DBPN::type]) : 1;
}

static std::string day_text(DayNumber day)
{
    return date_text(day, date_form::full_year);
}

// A lot that isn't found gives no line and no failure; only a read that failed is passed on.
static Result add_lot(ConstBytes of_movement, int number, std::string& text)
{
    const RecordView<DBRT::Stored> row(of_movement);
    const auto lot = record_by_id<DBLO::Stored>(row[DBRT::lot]);
    if (lot)
        text += std::to_string(lot_line) + '\t' + from_utf8(lot[DBLO::article]) + '\t'
            + from_utf8(lot[DBLO::lot]) + '\t' + row[DBRT::quantity].text() + '\t' + std::to_string(number)
            + '\t' + day_text(lot[DBLO::produced]) + '\t' + day_text(lot[DBLO::expires]) + '\r';
    return lot.failed() ? lot.result : Result(0);
}

// Those of a document lie with the movement that it has made.
static Result add_lots(Code archive, std::int32_t card, std::string& text)
{
    if (card == 0 || (archive != DBMV::code && archive != DBDF::code))
        return 0;
    const auto movement
        = archive == DBMV::code ? find_record(DBMV::by_number(card)) : find_record(DBMV::by_document(card));
    // A card that has made no movement has no lots to tell of, which is a good result.
    if (!movement)
        return movement.failed() ? movement.result : Result(0);
    auto rows = scan(DBRT::by_movement(movement[DBMV::number]));
    // Rows that stay on hand get no line. The number written is the stored movement_row, so that
    // each lot points to its row of the movement.
    for (const auto& row : rows)
        if (!stays_on_hand(row))
            if (const Result added = add_lot(row.bytes(), row[DBRT::movement_row], text); !added.ok())
                return added;
    return rows.result();
}

static Result add_shares(std::int32_t entry, bool for_spreadsheets, std::string& text)
{
    if (entry == 0)
        return 0;
    // The columns are worked out once and copied for each call, because use_spreadsheets changes
    // the type on which it is called.
    static const IEMType columns = columns_of_shares();
    IEMType type = columns;
    if (for_spreadsheets)
        type.use_spreadsheets();
    const archinfo& movements = *getnamedarchinfo(DBMC::code);
    auto shares = scan(DBRB::by_entry(entry));
    for (auto& share : shares) {
        text += std::to_string(share_line) + '\t';
        if (const Result added = IEMExpType(type, {movements.row_layout, share.bytes()}, text); !added.ok())
            return added;
    }
    return shares.result();
}

// A movement of lots names them by numbers, which mean nothing in another archive.
static Result name_lots(Card& movement, std::string& text)
{
    // The row's place in the card, counted from 1, goes into the line here, where add_lots takes
    // the stored movement_row.
    for (int row = 1; row <= movement.rows(); ++row)
        if (const Result added = add_lot(movement.row(row), row, text); !added.ok())
            return added;
    return 0;
}

Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines)
{
    const int row_variant = 2 * type_of(archive, card);
    // Without the line's end.
    const auto add = [&](int variant, Code of, const Kt2Image& image, int row) {
        // The exporter ends its line itself, but names still have to go behind the fields. So the
        // last character is taken off, and the caller writes the end when everything is added.
        // Awaited names come first, then those that the record's own fields give.
        Result added = IEMExpTypeVariant(type, image, variant, text);
        if (!added.ok())
            return added;
        text.pop_back();
        if (const auto names = lines.awaited.find(row); names != lines.awaited.end())
            text += names->second;
        return lines.names_cards ? add_named_cards(of, image.data, text) : added;
    };
    const auto add_head = [&] { return add(row_variant - 1, archive.code, card.image(), 0); };
    bool has_head = false;
    if (!lines.master_on_every_row) {
        if (const Result added = add_head(); !added.ok())
            return added;
        // The mark is written in this form only; where the head stands on every row, it is left
        // out.
        text += (lines.mark.empty() ? "" : '\t' + lines.mark) + '\r';
        has_head = true;
    }
    for (int number = 1; number <= card.rows(); ++number) {
        const bool comes_with_entry
            = archive.code == DBPA::code && is_made_by_another(DBRP::code, card.row(number));
        if (comes_with_entry && !lines.all_rows)
            continue;
        // Head and row share one line here, so the head is written anew for each row, along with
        // its names.
        if (lines.master_on_every_row) {
            if (const Result added = add_head(); !added.ok())
                return added;
            text += '\t';
            has_head = true;
        }
        if (const Result added
            = add(row_variant, archive.definition->rows, {archive.row_layout, card.row(number)}, number);
            !added.ok())
            return added;
        text += '\r';
    }
    // With the head on every row, nothing has been written yet for a card whose rows were all left
    // out above, either.
    if (!has_head) {  // a card without rows is one too
        if (const Result added = add_head(); !added.ok())
            return added;
        text += '\r';
    }
    // Such a card ends here, so the settings for lots and shares aren't looked at for it.
    if (archive.code == DBML::code && !lines.master_on_every_row)
        return name_lots(card, text);
    // Lots are found through a stored number: a card whose number is 0 gets no such lines unless a
    // movement is given.
    if (lines.lots)
        if (const Result added = lines.movement != 0 ? add_lots(DBMV::code, lines.movement, text)
                                                     : add_lots(archive.code, card.number(), text);
            !added.ok())
            return added;
    return lines.shares && archive.code == DBPN::code ? add_shares(card.number(), type.for_spreadsheets, text)
                                                      : Result(0);
}

}
