#include "norvo/exchange/cards/card_lines.h"

#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/session/registry.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/DBSN.h"

#include <algorithm>

namespace norvo {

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

// ---- Columns

static void leave_out_local(std::vector<IEMColumn>& columns, Code archive)
{
    const auto local = database::find_archive(archive)->local;
    std::erase_if(columns, [&](const IEMColumn& column) {
        return std::ranges::count(local, static_cast<Code>(column.path.back()), &Field::id) > 0;
    });
}

IEMType columns_of_cards(Code archive, Columns columns)
{
    constexpr Code last_letters = 0xFFFF;
    const Code stored = (id("IM  ") & ~last_letters) | (archive & last_letters);
    IEMType type;
    if (const Result loaded = IEMLoadType(type, veltosrb, static_cast<std::int32_t>(stored)); !loaded.ok())
        Kt2Err(loaded, id("IEMO"), {}, 0);
    if (columns == Columns::all)
        return type;
    leave_out_local(type.columns, archive);
    const Code rows = database::find_archive(archive)->rows;
    for (std::size_t i = 0; i < type.variants.size(); ++i)
        leave_out_local(type.variants[i], i % 2 == 0 ? archive : rows);
    return type;
}

IEMType columns_of_shares()
{
    IEMType type = columns_of_cards(DBMC::code);
    type.columns = type.variants.at(1);
    return type;
}

// ---- Lines

// Entries are of several types; all other cards are written as the first.
static int type_of(const archinfo& archive, Card& card)
{
    return archive.code == DBPN::code ? std::max(1, RecordView<DBPN::Stored>(card.bytes())[DBPN::type]) : 1;
}

static bool was_written_by_entry(const archinfo& archive, ConstBytes row)
{
    return archive.code == DBPA::code && RecordView<DBRP::Stored>(row)[DBRP::entry] != 0;
}

// Those of a document lie with the movement that it has made.
static Result add_lots(Code archive, std::int32_t card, std::string& text)
{
    if (card == 0 || (archive != DBMV::code && archive != DBDF::code))
        return 0;
    const auto movement
        = archive == DBMV::code ? find_record(DBMV::by_number(card)) : find_record(DBMV::by_document(card));
    if (!movement)
        return movement.failed() ? movement.result : Result(0);
    auto rows = scan(DBRT::by_movement(movement[DBMV::number]));
    for (const auto& row : rows) {
        const auto lot = record_by_id<DBLO::Stored>(row[DBRT::lot]);
        if (lot.failed())
            return lot.result;
        if (lot)
            text += std::to_string(lot_line) + '\t' + from_utf8(lot[DBLO::article]) + '\t'
                + from_utf8(lot[DBLO::lot]) + '\t' + row[DBRT::quantity].text() + '\t'
                + std::to_string(row[DBRT::movement_row]) + '\r';
    }
    return rows.result();
}

static Result add_shares(std::int32_t entry, std::string& text)
{
    if (entry == 0)
        return 0;
    static const IEMType type = columns_of_shares();
    const archinfo& movements = *getnamedarchinfo(DBMC::code);
    auto shares = scan(DBRB::by_entry(entry));
    for (auto& share : shares) {
        text += std::to_string(share_line) + '\t';
        if (const Result added = IEMExpType(type, {movements.row_layout, share.bytes()}, text); !added.ok())
            return added;
    }
    return shares.result();
}

static void end_line(std::string& text, const std::string& mark)
{
    if (!mark.empty())
        text += '\t' + mark;
    text += '\r';
}

Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines)
{
    const int row_variant = 2 * type_of(archive, card);
    const auto add_head = [&] {
        const Result added = IEMExpTypeVariant(type, card.image(), row_variant - 1, text);
        if (added.ok())
            text.pop_back();  // its end comes later
        return added;
    };
    bool has_head = false;
    if (!lines.master_on_every_row) {
        if (const Result added = add_head(); !added.ok())
            return added;
        end_line(text, lines.mark);
        has_head = true;
    }
    for (int number = 1; number <= card.rows(); ++number) {
        if (!lines.all_rows && was_written_by_entry(archive, card.row(number)))
            continue;
        if (lines.master_on_every_row) {
            if (const Result added = add_head(); !added.ok())
                return added;
            text += '\t';
            has_head = true;
        }
        if (const Result added
            = IEMExpTypeVariant(type, {archive.row_layout, card.row(number)}, row_variant, text);
            !added.ok())
            return added;
    }
    if (!has_head) {  // a card without rows is one too
        if (const Result added = add_head(); !added.ok())
            return added;
        end_line(text, {});
    }
    if (lines.lots)
        if (const Result added = add_lots(archive.code, card.number(), text); !added.ok())
            return added;
    return lines.shares && archive.code == DBPN::code ? add_shares(card.number(), text) : Result(0);
}

}
