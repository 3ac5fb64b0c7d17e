#include "norvo/exchange/cards/card_text.h"

#include "common/arrivals.h"
#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "common/upkeep.h"
#include "common/year-books.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "kt4/files/replace.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/cards/held_card.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/contradictions.h"
#include "norvo/exchange/cards/copied_lines.h"
#include "norvo/exchange/cards/delivered_orders.h"
#include "norvo/exchange/cards/followed_lots.h"
#include "norvo/exchange/cards/integrations.h"
#include "norvo/exchange/cards/invoiced_notes.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/locked_cells.h"
#include "norvo/exchange/cards/moved_goods.h"
#include "norvo/exchange/cards/returned_document.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/cards/sheet_cells.h"
#include "norvo/exchange/cards/sorted_sheet.h"
#include "norvo/exchange/cards/till_receipts.h"
#include "norvo/exchange/cards/typed_card.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/exchange/cards/typed_movement.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/program_options.h"
#include "norvo/session/registry.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/table_values.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPM.h"
#include "records/DBRA.h"
#include "records/DBRB.h"
#include "records/DBRC.h"
#include "records/DBRD.h"
#include "records/DBRE.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/DBRP.h"
#include "records/DBRS.h"
#include "records/DBRT.h"
#include "records/DBRY.h"
#include "records/DBSK.h"
#include "records/DBSN.h"
#include "rules/document_numbers.h"
#include "rules/evasion.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <unistd.h>

namespace norvo {

// ---- What is another number here, or falls into another year

template <class Row>
static void find_article(std::span<std::byte> bytes, const auto& code, const auto& number)
{
    constexpr std::int32_t description = -1;
    RecordRef<Row> row(bytes);
    const std::string article = row[code];
    const bool is_description = article.empty() || rules::is_description(article);
    row.set(number, is_description ? description : find_record(DBMG::by_code(article)).id);
}

static void find_article(Code archive, std::span<std::byte> row)
{
    switch (archive) {
    case DBMV::code:
        return find_article<DBRM::Stored>(row, DBRM::article, DBRM::article_id);
    case DBDF::code:
        return find_article<DBRI::Stored>(row, DBRI::article, DBRI::article_id);
    case DBOR::code:
        return find_article<DBRO::Stored>(row, DBRO::article, DBRO::article_id);
    case DBAQ::code:
        return find_article<DBRA::Stored>(row, DBRA::article, DBRA::article_id);
    case DBOF::code:
        return find_article<DBRY::Stored>(row, DBRY::article, DBRY::article_id);
    default:
        return;
    }
}

// Each installation turns its year when it likes.
static std::int32_t find_year(DayNumber date, bool& is_earlier)
{
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, false);
    is_earlier = date < start;
    if (end != 0 && date > end)
        return refusal::after_year_end;
    return is_earlier && !company_status()[SYST::previous_year_open] ? refusal::year_is_closed : 0;
}

template <class Of>
static std::int32_t put_in_year(
    RecordRef<Of> head, const TypedField<Of, holds::Date>& date, const Bit<Of>& previous_year)
{
    bool is_earlier = false;
    const std::int32_t refused = find_year(head[date], is_earlier);
    if (refused == 0)
        head.set(previous_year, is_earlier);
    return refused;
}

static std::int32_t put_in_year(Code archive, std::span<std::byte> head)
{
    switch (archive) {
    case DBMV::code:
        return put_in_year(RecordRef<DBMV::Stored>(head), DBMV::date, DBMV::previous_year);
    case DBDF::code:
        return put_in_year(RecordRef<DBDF::Stored>(head), DBDF::date, DBDF::previous_year);
    case DBPN::code: {
        RecordRef<DBPN::Stored> entry(head);
        const std::int32_t refused = put_in_year(entry, DBPN::date, DBPN::previous_year);
        entry.set(DBPN::year, entry[DBPN::previous_year] ? DBPN::in_previous_year : 0);
        return refused;
    }
    case DBSN::code: {  // its goods wait for their year; those of a closed one stay where they are
        bool is_earlier = false;
        const bool waits = is_on(program_option::receipts_move_goods)
            && find_year(RecordView<DBSN::Stored>(head)[DBSN::date], is_earlier) == refusal::after_year_end;
        return waits ? refusal::after_year_end : 0;
    }
    default:
        return 0;
    }
}

// Stock cards that were printed for good say what there was on each day.
static bool is_final_movement(Code archive, ConstBytes head)
{
    return archive == DBMV::code
        && RecordView<DBMV::Stored>(head)[DBMV::date] <= company_status()[SYST::movements_final_to];
}

// Where entries are exchanged alone: whoever writes the lost document again posts it again.
static bool lacks_its_document(RecordView<DBPN::Stored> entry)
{
    if (is_exchanged(DBDF::code) || !company_status()[SYST::posts_to_accounts])
        return false;
    for (const auto& type : scan(TBTD::by_code()))
        if (!type.blank(TBTD::TDCC) && type[TBTD::TDCC] == entry[DBPN::reason])
            return true;
    return false;
}

// ---- A line with a lot: what its card says, and behind that its row in the movement

static constexpr Field behind_lot(Field of_row)
{
    of_row.offset = static_cast<std::uint16_t>(of_row.offset + DBLO::Stored::length);
    return of_row;
}

static constexpr Field fields_of_lot[] = {DBLO::article, DBLO::lot, behind_lot(DBRT::quantity),
    behind_lot(DBRT::movement_row), DBLO::produced, DBLO::expires};

static IEMType columns_of_lots()
{
    IEMType type;
    for (const Field& field : fields_of_lot)
        type.columns.push_back({{static_cast<std::int32_t>(field.id)}, 0});
    return type;
}

// ---- What has no meaning elsewhere, and so isn't read from a text

// Assets and their movements come by their own cards, whoever made them: no entry brings them.
static bool has_moved_asset(Code archive, ConstBytes row)
{
    return archive == DBRC::code && RecordView<DBRC::Stored>(row)[DBRC::entry] != 0;
}

static void forget_local(Code archive, std::span<std::byte> came, ConstBytes blank)
{
    if (archive == DBRC::code)
        RecordRef<DBRC::Stored>(came).set(DBRC::entry, 0);
    for (const Field& field : database::find_archive(archive)->local)
        field.copy(blank, came);
}

static void keep_local(Code archive, ConstBytes own, std::span<std::byte> came)
{
    if (archive == DBRC::code)
        RecordRef<DBRC::Stored>(came).set(DBRC::entry, RecordView<DBRC::Stored>(own)[DBRC::entry]);
    for (const Field& field : database::find_archive(archive)->local)
        if (stored::is_blank(field, came))
            field.copy(own, came);
}

// Into its card. Entries are, too, by a way of their own.
static bool can_be_typed(Code archive)
{
    return archive == DBMV::code || trade_fields_of(archive) != nullptr;
}

// ---- What a file says nothing of, because it has no column for it

namespace {
struct LeftOut {
    std::vector<Field> of_head;
    std::vector<std::vector<Field>> of_rows;
};
}

static std::vector<Field> fields_without(Code archive, const std::vector<Code>& told)
{
    const auto fields = database::find_archive(archive)->fields;
    std::vector<Field> left_out;
    std::ranges::copy_if(fields, std::back_inserter(left_out),
        [&](const Field& field) { return std::ranges::count(told, field.id) == 0; });
    return left_out;
}

// Nobody can type these, and without them a card would be one of another kind.
static constexpr struct {
    Code archive;
    Field field;
} needed[] = {{DBDF::code, DBDF::kind}, {DBDF::code, DBDF::flags}, {DBMV::code, DBMV::kind},
    {DBMV::code, DBMV::flags}, {DBPN::code, DBPN::flags}, {DBOR::code, DBOR::flags},
    {DBAQ::code, DBAQ::flags}, {DBOF::code, DBOF::flags}, {DBFD::code, DBFD::register_kind},
    // Who has made a row: that comes with him
    {DBRP::code, DBRP::entry}, {DBRD::code, DBRD::entry}, {DBRT::code, DBRT::movement}};

// 0: it has them all.
static Code missing_column(Code archive, std::span<const Field> left_out)
{
    for (const auto& one : needed)
        if (one.archive == archive && std::ranges::count(left_out, one.field.id, &Field::id) > 0)
            return one.field.id;
    return 0;
}

static bool has_column(std::size_t offset, std::span<const Field> left_out)
{
    return std::ranges::count(left_out, offset, &Field::offset) == 0;
}

// Of the article of a row, or of its accounts where it has none.
static std::vector<Field> told_codes(Code archive, std::span<const Field> left_out)
{
    const auto references = database::find_archive(archive)->references;
    const bool has_article = std::ranges::count(references, DBMG::code, &database::Reference::archive) > 0;
    const Code named = has_article ? DBMG::code : DBSK::code;
    std::vector<Field> told;
    for (const database::Reference& one : references)
        for (const Field& field : database::find_archive(archive)->fields)
            if (one.archive == named && field.offset == one.offset && has_column(one.offset, left_out))
                told.push_back(field);
    return told;
}

// A code that the file leaves out is no other.
static bool is_same_row(Code archive, ConstBytes own, ConstBytes came, std::span<const Field> left_out)
{
    return std::ranges::all_of(told_codes(archive, left_out),
        [&](const Field& field) { return holds_the_same(field, field.in(own), field.in(came)); });
}

static void take_rows(const archinfo& archive, Card& card, const std::vector<std::vector<std::byte>>& rows)
{
    Card taken(archive);
    for (const auto& row : rows)
        std::ranges::copy(row, taken.add_row().begin());
    card.take_rows_of(taken);
}

// Each row gets the place of the next one here that has its article; none has that of a new row.
static void find_places(Code of_rows, Card& own, Card& came, const LeftOut& left_out)
{
    int last = 0;
    for (int row = 1; row <= came.rows(); ++row) {
        const auto& without = left_out.of_rows[static_cast<std::size_t>(row) - 1];
        int place = last + 1;
        while (place <= own.rows()
            && (is_made_by_another(of_rows, own.row(place))
                || !is_same_row(of_rows, own.row(place), came.row(row), without)))
            ++place;
        last = place <= own.rows() ? place : last;
        RecordRef<database::RowHeader>(came.row(row)).set(database::row_header::place, place);
    }
}

// Nothing tells which of the rows here the file has, when it has neither all of them nor their places, nor
// what stands in them. The field for which it lacks a column then, or 0.
static Code column_of_places(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out)
{
    const Code of_rows = archive.definition->rows;
    const auto is_ours = [&](const auto& row) { return !is_made_by_another(of_rows, row); };
    if (left_out.of_rows.empty() || std::ranges::count_if(own.all_rows(), is_ours) == came.rows())
        return 0;
    const std::vector<Field>& without = left_out.of_rows[0];
    const auto place = std::ranges::find(without, database::row_header::place.offset, &Field::offset);
    return place == without.end() || !told_codes(of_rows, without).empty() ? 0 : place->id;
}

// A file from which somebody has taken rows, or into which he has copied some, may come a second time. By
// then each has the place here that it has there.
static void find_places_again(Code of_rows, Card& own, Card& came, const LeftOut& left_out)
{
    bool is_the_same = own.rows() == came.rows();
    for (int row = 1; is_the_same && row <= came.rows(); ++row)
        is_the_same = is_same_row(
            of_rows, own.row(row), came.row(row), left_out.of_rows[static_cast<std::size_t>(row) - 1]);
    for (int row = 1; is_the_same && row <= came.rows(); ++row)
        RecordRef<database::RowHeader>(came.row(row)).set(database::row_header::place, row);
}

// Rows are known by the places that they had when they left. What others have written stays between them.
// Answers whose zeros have stayed.
static std::vector<Field> keep_what_is_here(
    const archinfo& archive, Card& own, Card& came, const LeftOut& left_out)
{
    const auto keep = [](const std::vector<Field>& fields, ConstBytes from, std::span<std::byte> to) {
        for (const Field& field : fields)
            field.copy(from, to);
    };
    keep_local(archive.code, own.bytes(), came.bytes());
    keep(left_out.of_head, own.bytes(), came.bytes());
    std::vector<Field> shortened
        = keep_zeros(database::find_archive(archive.code)->fields, own.bytes(), came.bytes());
    const Code rows_of = archive.definition->rows;
    const bool has_places
        = left_out.of_rows.empty() || has_column(database::row_header::place.offset, left_out.of_rows[0]);
    if (!has_places)
        find_places(rows_of, own, came, left_out);
    else
        find_places_again(rows_of, own, came, left_out);
    std::set<int> kept;
    for (int row = 1; row <= came.rows(); ++row) {
        const int place = place_of(came.row(row));
        if (place < 1 || place > own.rows() || !kept.insert(place).second)
            continue;
        const auto& without = left_out.of_rows[static_cast<std::size_t>(row) - 1];
        const bool is_same = is_same_row(rows_of, own.row(place), came.row(row), without);
        keep_local(rows_of, own.row(place), came.row(row));
        if (is_same)
            std::ranges::copy(
                keep_zeros(database::find_archive(rows_of)->fields, own.row(place), came.row(row)),
                std::back_inserter(shortened));
        for (const Field& field : without)  // nobody has typed them; another article has no quantity yet
            if (is_same || (can_be_typed(archive.code) && field.type != item_type::fixed))
                field.copy(own.row(place), came.row(row));
        if (!without.empty())
            find_article(archive.code, came.row(row));
    }
    std::vector<std::vector<std::byte>> rows(came.all_rows().begin(), came.all_rows().end());
    for (int place = 1; place <= own.rows(); ++place)
        if (is_made_by_another(rows_of, own.row(place))
            || (has_moved_asset(rows_of, own.row(place)) && !kept.contains(place))) {
            const auto next
                = std::ranges::find_if(rows, [&](const auto& row) { return place_of(row) > place; });
            rows.insert(next, own.all_rows()[static_cast<std::size_t>(place) - 1]);
        }
    if (std::ssize(rows) > came.rows())
        take_rows(archive, came, rows);
    return shortened;
}

// What integrates a purchase, until somebody changes it by hand.
static bool follows_purchase(Card& entry)
{
    return RecordView<DBPN::Stored>(entry.bytes())[DBPN::mirrored_entry] != 0;
}

// True when the whole card was made by others: heads of movements of lots don't tell.
static bool drop_rows_of_others(const archinfo& archive, Card& card, LeftOut& left_out)
{
    std::vector<std::vector<std::byte>> rows;
    std::vector<std::vector<Field>> without;
    for (std::size_t i = 0; i < card.all_rows().size(); ++i)
        if (!is_made_by_another(archive.definition->rows, card.all_rows()[i])) {
            rows.push_back(card.all_rows()[i]);
            without.push_back(std::move(left_out.of_rows[i]));
        }
    left_out.of_rows = std::move(without);
    const bool has_dropped = std::ssize(rows) < card.rows();
    if (has_dropped)
        take_rows(archive, card, rows);
    return archive.code == DBML::code && has_dropped && rows.empty();
}

// Fees are numbered anew in another archive. What was remitted of them stays.
static void forget_strange_fees(Card& remittance)
{
    for (int number = 1; number <= remittance.rows(); ++number) {
        RecordRef<DBRE::Stored> row(remittance.row(number));
        if (find_record(DBPM::by_number(row[DBRE::fee]))[DBPM::payee] != row[DBRE::payee])
            row.set(DBRE::fee, 0);
    }
}

static bool is_movement(Code archive)
{
    return archive == DBMV::code || archive == DBMC::code || archive == DBML::code;
}

// Movements say little but their day: what they have moved, and why, tells them apart.
static std::vector<std::string> moved_by(const archinfo& archive, Card& movement)
{
    std::vector<std::string> moved;
    const std::string reason
        = archive.code == DBMV::code ? RecordView<DBMV::Stored>(movement.bytes())[DBMV::causal] : "";
    for (int number = 1; number <= movement.rows(); ++number) {
        const ConstBytes row = movement.row(number);
        if (is_made_by_another(archive.definition->rows, row))
            continue;
        moved.push_back(archive.code == DBMV::code
                ? reason + ' ' + RecordView<DBRM::Stored>(row)[DBRM::article]
                : archive.code == DBMC::code ? RecordView<DBRB::Stored>(row)[DBRB::centre]
                                             : std::to_string(RecordView<DBRT::Stored>(row)[DBRT::lot]));
    }
    return moved;
}

static bool holds_the_same(Code archive, ConstBytes one, ConstBytes other)
{
    const std::size_t header = database::is_detail(*database::find_archive(archive))
        ? database::row_header::place.offset + database::row_header::place.length
        : database::card_header::rows.offset + database::card_header::rows.length;
    return std::ranges::all_of(database::find_archive(archive)->fields, [&](const Field& field) {
        return field.offset < header || holds_the_same(field, field.in(one), field.in(other));
    });
}

static bool holds_the_same(const archinfo& archive, Card& own, Card& came)
{
    if (own.rows() != came.rows() || !holds_the_same(archive.code, own.bytes(), came.bytes()))
        return false;
    for (int row = 1; row <= own.rows(); ++row)
        if (!holds_the_same(archive.definition->rows, own.row(row), came.row(row)))
            return false;
    return true;
}

static bool has_moved_the_same(const archinfo& archive, Card& own, Card& came)
{
    const std::vector<std::string> here = moved_by(archive, own);
    const std::vector<std::string> there = moved_by(archive, came);
    const auto common
        = std::ranges::count_if(there, [&](const auto& one) { return std::ranges::count(here, one) > 0; });
    return 2 * common >= std::max(std::ssize(here), std::ssize(there));
}

// What lists find the card by, where a file without marks tells it.
static std::vector<database::Segment> told_keys(const database::Archive& archive, const LeftOut& left_out)
{
    std::set<std::uint16_t> seen;
    std::vector<database::Segment> told;
    for (const database::Key& key : archive.keys.subspan(1))
        if (!key.segments.empty() && seen.insert(key.segments[0].offset).second
            && has_column(key.segments[0].offset, archive.local)
            && has_column(key.segments[0].offset, left_out.of_head))
            told.push_back(key.segments[0]);
    return told;
}

// A file whose marks somebody has taken out may come from another archive, where another card has this
// number: most of what lists find the card by has to agree.
static bool is_same_card(const archinfo& info, Card& own, Card& came, const LeftOut& left_out)
{
    const database::Archive& archive = *database::find_archive(info.code);
    const ConstBytes one = own.bytes();
    const ConstBytes other = came.bytes();
    int same = 0;
    int different = 0;
    for (const database::Segment& of : told_keys(archive, left_out)) {
        const ConstBytes here = one.subspan(of.offset, of.length);
        const ConstBytes there = other.subspan(of.offset, of.length);
        const auto is_blank = [](ConstBytes value) {
            return std::ranges::all_of(
                value, [](std::byte b) { return b == std::byte {} || b == std::byte {' '}; });
        };
        if (!(is_blank(here) && is_blank(there)))
            ++(std::ranges::equal(here, there) ? same : different);
    }
    return is_movement(info.code) ? same >= different && has_moved_the_same(info, own, came)
                                  : same > different;
}

// ---- For all files

std::vector<std::string> names_for(const CardTextWish& wish)
{
    std::vector<std::string> names = names_in_file(wish.file);
    if (wish.from_exchange && std::ranges::count(names, codes_are_theirs) == 0)
        names.insert(names.begin(), std::string(codes_are_theirs));
    return names;
}

bool is_in_use(Code archive, std::int32_t card)
{
    RecordLock lock;
    return hold_card(archive, card, lock) == refusal::card_in_use;
}

// ---- One card

// That of its first card that has one here: one company of an archive exchanges its cards.
static int company_in_file(const FileSpec& path)
{
    const IEMType lines;
    RecordText file;
    Result read = file.open(path);
    while (read.ok() && (read = file.next(lines)).ok())
        if (const HeadMark mark = HeadMark::in(file.record());
            mark.company >= 0 && mark.company < number_of_companies())
            return mark.company;
    return -1;
}

namespace {

struct ReadCard : TypedText {
    explicit ReadCard(const archinfo& archive)
        : archive(archive)
        , card(archive)
    {
    }

    // Why its lots or shares can't be written, or 0. `which` gets the code.
    std::int32_t missing_beside(std::string* which = nullptr) const
    {
        std::int32_t missing = 0;
        for (auto row = lots.begin(); missing == 0 && row != lots.end(); ++row)
            missing = missing_code(
                DBLO::code, Record<DBLO::Stored>().set(DBLO::article, row->second.article).bytes(), which);
        if (company_status()[SYST::uses_cost_centres])
            for (auto share = shares.begin(); missing == 0 && share != shares.end(); ++share)
                missing = missing_code(DBRB::code, share->bytes(), which);
        return missing;
    }

    // Its lots and shares are those of the stored card. Where a text has none these stay.
    bool has_what_is_beside()
    {
        return (lots.empty() || has_stored_lots())
            && (shares.empty() || (before && has_shares(*before, entry_in(card), shares)));
    }

    // The same lines have come before: those here have followed the amounts since, and nobody has typed
    // these.
    void forget_known_shares()
    {
        std::int32_t number = 0;
        if (!shares.empty() && card_of_mark(archive.code, mark_of_shares(), number) > 0)
            shares.clear();
    }
    Result note_shares() const
    {
        const std::string mark = shares.empty() || sum_of_lines.empty() ? "" : mark_of_shares();
        return mark.empty() ? Result(0) : note_marked_card(archive.code, number_of_mark(mark), mark);
    }

    void take_typed(const TypedEntry& typed)
    {
        if (typed.refusal.code != 0)
            refuse(typed.refusal.code, typed.refusal.field);
        of_card.insert(of_card.end(), typed.warnings.begin(), typed.warnings.end());
    }

    // In its transaction. What it goes with here has been made by now.
    Result write_with_it()
    {
        const ConstBytes head = card.bytes();
        Result result = wait_for_cards(archive.code, card.number(), missing);
        if (result.ok() && (follows_lots || !lots.empty()) && !has_stored_lots())
            result = write_lots();
        if (result.ok() && archive.code == DBPN::code && company_status()[SYST::uses_cost_centres])
            result = write_shares();
        if (result.ok() && moves_goods)
            result = move_goods();
        if (result.ok() && !own && archive.code == DBDF::code)
            result = join_document();
        if (result.ok() && !deliveries.empty())
            result = deliver_again();
        if (result.ok() && returns && archive.code == DBDF::code)
            result = make_again_what_it_had(card.number(), warnings);
        if (result.ok())
            result = count_on_behind(number_given(archive.code, head));
        if (result.ok() && takes_quote_number)
            result = number_quote(card.number(), RecordView<DBOF::Stored>(head)[DBOF::number]);
        if (result.ok())
            result = note_shares();
        if (result.ok() && as_read) {
            Card stored(archive);
            result = DBXReadFiles(stored, card.number());
            if (result.ok())
                result = SheetCells(archive, card.number(), sum_of_lines).note(*as_read, stored);
        }
        if (result.ok() && was_deleted != 0)
            return move_mark(archive.code, was_deleted, card.number());
        if (result.ok() && !typed_mark.empty())
            return note_marked_card(archive.code, -card.number(), typed_mark);
        const std::int32_t known_as = is_made_here ? -card.number() : card.number();
        return result.ok() && !mark.empty() ? note_marked_card(archive.code, known_as, mark) : result;
    }

    const archinfo& archive;
    Card card;
    std::string text;
    std::span<const IEMColumn> columns;  // of its head's line,
    std::string sum;                     // by which they are known,
    std::string sum_of_lines;            // as they were written
    std::size_t end_of_head = 0;         // and where that ends in the text
    std::optional<std::string> by_text;  // a mark of what it says, for lines of a person
    std::optional<Card> as_read;         // before its changes were typed
    std::string typed_mark;              // of a new card that a person has typed, or copied from another one
    bool is_copy = false;                // never the card that its mark and number tell
    std::string mark;                    // to be noted
    bool has_new_mark = false;           // its text had none
    bool is_made_here = false;           // and leaves for the other installation
    bool returns = false;                // from there, after it was lost here
    std::int32_t number = 0;             // that it had where the text was written
    int line = 0;                        // of its head
    std::int32_t was_deleted = 0;        // here, under this number
    bool is_draft_of_issued = false;     // whose lines were copied
    bool takes_quote_number = false;     // the next of its type
    std::optional<Card> own;             // the one that has its number here, which it replaces
    std::vector<Code> told;              // by the line that was read last: the fields for which it has cells
    LeftOut left_out;
    bool is_made_by_another = false;
    std::optional<JournalEntry>
        before;                   // whose shares it has: as it is here, or that which it was copied from
    std::int32_t integrates = 0;  // the purchase, where the text was written
    std::vector<TypedEntry::Said> of_card;  // warnings where an entry was typed into its card
    std::vector<MissingCard> missing;
    std::map<int, RowWithLots> lots;
    bool follows_lots = false;     // those of its stored rows are to be these
    std::int32_t copied_from = 0;  // here
    std::vector<Record<DBRB::Stored>> shares;
    std::vector<std::pair<std::int32_t, std::string>> told_of_cells;  // warnings, each with its words
    bool has_no_end = false;                                          // its last line
    std::int32_t left_behind = 0;  // the movement that a document had here before it was deleted
    Deliveries deliveries;         // of an order that was deleted here
    bool moves_goods = false;
    ComingReceipt receipt;               // that does
    std::vector<std::int32_t> warnings;  // as it was written

private:
    std::string mark_of_shares() const
    {
        MarkSum sum;
        sum.add(static_cast<std::uint64_t>(card.number()));
        sum.add(std::as_bytes(std::span(sum_of_lines)));
        for (const Record<DBRB::Stored>& share : shares)
            sum.add(share.bytes());
        return mark_of_sum(sum, Kept::nowhere);
    }

    Result deliver_again()
    {
        const Result open = keep_deliveries(archive.code, card.number(), deliveries);
        if (open > 0)
            warnings.push_back(warning::order_open_again);
        return open;
    }

    Result join_document()
    {
        if (left_behind != 0) {
            const Result taken = take_movement_back(card.number(), left_behind, mark);
            if (!taken.ok())
                return taken;
            RecordRef<DBDF::Stored>(card.bytes()).set(DBDF::moved_elsewhere, taken == 0);
        }
        const Result marked = mark.empty() ? Result(0) : mark_moved_goods(DocumentHead(card.bytes()), mark);
        return marked.ok() ? join_notes_and_invoices(card.number(), text, warnings) : marked;
    }

    // A receipt that has no number at its till has no mark before it is stored.
    Result move_goods()
    {
        if (receipt.mark.empty()) {
            const std::int32_t number = card.number();
            Result marked = give_marks(archive.code, {&number, 1});
            if (marked.ok())
                marked = mark_of(archive.code, number, receipt.mark);
            if (!marked.ok())
                return marked;
        }
        return let_goods_leave(card.number(), receipt);
    }

    auto movement_of_goods() const
    {
        return archive.code == DBMV::code ? find_record(DBMV::by_number(card.number()))
                                          : find_record(DBMV::by_document(card.number()));
    }

    bool has_stored_lots() const
    {
        std::map<int, Lots> stored;
        const auto movement = movement_of_goods();
        if (movement.missing() && lots.empty())
            return true;
        if (!movement || !lotti2dds(movement[DBMV::number], stored).ok())
            return false;
        const auto is_same = [](const LotEntry& one, const LotEntry& other) {
            return one.number == other.number && one.quantity == other.quantity
                && one.produced == other.produced && one.expires == other.expires;
        };
        return std::ranges::equal(lots, stored, [&](const auto& came, const auto& here) {
            Lots known = came.second.lots;
            for (LotEntry& lot : known)
                lot.number = find_record(DBLO::by_article(came.second.article, lot.code))[DBLO::number];
            return came.first == here.first && std::ranges::is_permutation(known, here.second, is_same);
        });
    }

    Result write_lots() const
    {
        const auto movement = movement_of_goods();
        if (!movement)
            return movement.result;
        std::vector<RowWithLots> rows;
        for (const auto& [number, row] : lots)
            rows.push_back(row);
        return manage_mv2lotti(movement, rows);
    }

    // An entry that was only handed over has none yet.
    Result write_shares() const
    {
        JournalEntry entry;
        if (const Result read = read_entry(card.number(), entry); !read.ok())
            return read;
        if (const std::int32_t missing = missing_beside())
            return missing;
        if (before)
            return follow_changed_entry(*before, entry, shares);
        if (shares.empty())
            return dfpn2movcentricr(entry);
        CentreMovement movement;
        fill_mc_head_from_pn(movement.head, entry);
        for (const Record<DBRB::Stored>& share : shares) {
            movement.rows.push_back(share);
            movement.rows.back().set(DBRB::entry, entry.number());
        }
        return add_card(movement);
    }
};

// ---- A file

class WholeCards final : public CardText {
public:
    WholeCards(const archinfo& archive, const CardTextWish& wish)
        : archive(archive)
        , wish(wish)
        , types(archive.code, names_for(wish), wish.from_exchange ? Columns::for_others : Columns::all)
        , blank(archive)
        , share_type(columns_of_shares())
        , cards(archive, wish.known_as.empty() ? wish.file : wish.known_as, wish.pass)
    {
        company = wish.from_exchange ? company_in_file(wish.file) : -1;
        cards.rights = wish.rights;
        blank.add_row();
        cards.heading = types.heading_of_log();
        std::error_code unknown;
        const auto written = std::filesystem::last_write_time(wish.file, unknown);
        written_at = static_cast<std::uint64_t>(written.time_since_epoch().count());
        opened = open_in_order();
        if (!wish.from_exchange) {
            file.is_whole = [this](std::string_view line) { return has_all_columns(line); };
            share_type.use_spreadsheets();
            lot_type.use_spreadsheets();
        }
        if (opened.ok())
            look_ahead();
    }

    Result take_next() override
    {
        if (!opened.ok())
            return opened;
        if (!told_apart.empty()) {
            ReadCard next = std::move(told_apart.front());
            told_apart.pop_front();
            return take(next);
        }
        if (next_line < 0 && !held.empty()) {  // another line of theirs couldn't be read
            tell_apart(held.begin()->first);
            return 0;
        }
        if (next_line < 0)
            return next_line;
        if (!wish.from_exchange && types.has_row_beside_head(file.record()))
            return refusal::only_for_spreadsheets;
        if (next_line == 0 && types.take_names(file.record(), file.whole_record())) {
            cards.heading = types.heading_of_log();
            file.finish();
            look_ahead();
            return 0;
        }
        if (!is_head()) {
            cards.refuse(refusal::invalid_value, file.whole_record());
            file.finish();
            look_ahead();
            return 0;
        }
        ReadCard came(archive);
        came.line = line_in_file(file.number());
        note_order(came);
        const HeadMark mark = HeadMark::in(file.record());
        const IEMType* const type = types.with(mark.columns);
        if (wish.from_exchange && mark.company >= number_of_companies())
            return pass_over(came, refusal::card_of_other_company);
        waits_for_new_version |= !type && wish.from_exchange;
        const bool is_elsewhere = wish.from_exchange && mark.company >= 0 && mark.company != company;
        if (!type || is_elsewhere)
            return pass_over(came, refusal::made_by_other_version);
        came.mark = mark.card;
        came.sum = mark.columns;
        came.sum_of_lines = mark.lines;
        came.returns = came.is_made_here = mark.returns;
        came.has_new_mark = came.mark.empty() && wish.from_exchange;
        if (came.has_new_mark)
            came.mark = mark_of_line();
        if (const Result read = read_card(came, *type); !read.ok())
            return read;
        return !wish.from_exchange && wish.does == CardTextWish::Does::store ? take_or_hold(came)
                                                                             : take(came);
    }

    bool go_on(const std::function<bool()>& serve) override { return cards.go_on(serve); }
    Result end() override { return cards.end(); }
    std::int64_t position() const override { return file.position(); }
    std::int64_t length() const override { return file.length(); }
    Outcome outcome() const override
    {
        Outcome outcome {
            cards.imported, known + cards.unchanged - locked, cards.errors, cards.warnings, made_by_others};
        outcome.marked = cards.marked;
        if (next_line < 0 && file.is_cut())
            outcome.damaged_line = line_in_file(file.number()) + 1;
        if (has_new_cards)  // the next one has begun
            outcome.last_line = line_in_file(next_line < 0 ? file.number() : file.number() - 1);
        if (cards.errors > 0)
            outcome.error_logs.push_back(cards.error_log());
        if (cards.warnings > 0)
            outcome.warning_logs.push_back(cards.warning_log());
        return outcome;
    }

private:
    // A person may have sorted his file: then a copy is read that has the rows below their heads. It goes at
    // once, and stays open.
    Result open_in_order()
    {
        if (wish.from_exchange || !is_numbered(key_field(archive)))
            return file.open(wish.file);
        const Result ordered = put_in_order(
            archive, types, wish.file, [this](std::string_view line) { return has_all_columns(line); },
            sheet);
        if (!ordered.ok() || sheet.text.empty())
            return ordered.ok() ? file.open(wish.file) : ordered;
        std::error_code unknown;
        std::string copy = std::filesystem::temp_directory_path(unknown) / "norvo-XXXXXX";
        const int made = unknown ? -1 : ::mkstemp(copy.data());
        if (made < 0)
            return code_from_errno(unknown ? unknown.value() : errno);
        ::close(made);
        Result opened = replace_file(copy, std::as_bytes(std::span(sheet.text)));
        if (opened.ok())
            opened = file.open(copy);
        std::filesystem::remove(copy, unknown);
        return opened;
    }

    int line_in_file(int number) const
    {
        return number >= 1 && number <= std::ssize(sheet.lines)
            ? sheet.lines[static_cast<std::size_t>(number) - 1]
            : number;
    }

    void note_order(ReadCard& came) const
    {
        const auto said = sheet.said.find(came.line);
        if (said == sheet.said.end())
            return;
        for (const SheetInOrder::Said& one : said->second) {
            const std::string rows = one.rows.empty() ? "" : "Righe del file: " + numbers_in_words(one.rows);
            if (one.refuses)
                came.refuse(one.code, 0, rows);
            else
                came.told_of_cells.emplace_back(one.code, rows);
        }
    }

    static std::string numbers_in_words(const std::vector<int>& numbers)
    {
        std::string words;
        for (const int number : numbers)
            words += (words.empty() ? "" : ", ") + std::to_string(number);
        return words;
    }

    void look_ahead() { next_line = IEMGetVariant(types.own(), file); }
    bool is_head() const { return next_line % 2 == 1 && next_line < std::ssize(types.own().variants); }

    bool has_all_columns(std::string_view line) const
    {
        const auto& variants = types.own().variants;
        const int variant = std::atoi(std::string(line.substr(0, line.find('\t'))).c_str());
        return variant >= 1 && variant <= std::ssize(variants)
            && std::ranges::count(line, '\t') >= std::ssize(variants[static_cast<std::size_t>(variant) - 1]);
    }

    // ---- A card stands in the file more than once: its lines were copied, below them or above

    // That the line at hand has for its card.
    std::int32_t number_in(RecordText& line, std::int32_t variant, const IEMType* type) const
    {
        IEMField cell;
        if (!type || variant > std::ssize(type->variants))
            return 0;
        for (const IEMColumn& column : type->variants[static_cast<std::size_t>(variant) - 1]) {
            if (!line.next_field(cell))
                return 0;
            if (!column.path.empty() && static_cast<Code>(column.path.back()) == key_field(archive).id)
                return std::atoi(std::string(cell.text).c_str());
        }
        return 0;
    }

    bool read_head(RecordText& line, std::int32_t variant, const IEMType& type, Card& into) const
    {
        line.again();
        return IEMGetVariant(types.own(), line) == variant
            && IEMCopyTypeVariant(type, line, into.image(), variant) >= 0;
    }

    void note_integration(
        RecordText& line, std::int32_t variant, const IEMType& type, const std::string& mark)
    {
        Card entry(archive);
        if (read_head(line, variant, type, entry))
            integrations.note_in_sheet(database::EntryHead(entry.bytes()), mark);
    }

    // Of lines that tell neither number nor mark: the card here whose head in this file says most of the
    // same.
    Result original_in_file(ReadCard& came)
    {
        if (!known_heads)
            read_known_heads();
        const auto same = [&](const KnownHead& head) {
            return same_fields(archive.code, head.record, came.card.bytes());
        };
        std::string card;
        std::int32_t number = 0;
        std::ptrdiff_t most = 0;
        for (const KnownHead& head : *known_heads)
            if (const std::ptrdiff_t alike = same(head); alike > most) {
                most = alike;
                card = head.mark;
                number = head.number;
            }
        return card.empty() ? Result(number) : card_with_mark(archive.code, card);
    }

    void read_known_heads()
    {
        known_heads.emplace();
        RecordText all;
        const Result open = all.open(wish.file);
        all.is_whole = file.is_whole;
        for (std::int32_t variant = 0; open.ok() && (variant = IEMGetVariant(types.own(), all)) >= 0;
             all.finish()) {
            if (variant % 2 == 0 || variant >= std::ssize(types.own().variants))
                continue;
            const HeadMark mark = HeadMark::in(all.record());
            const IEMType* const type = types.with(mark.columns);
            Card head(archive);
            if (type && read_head(all, variant, *type, head)
                && (!mark.card.empty() || database::card_number(head.bytes()) != 0))
                known_heads->push_back({database::card_number(head.bytes()), mark.card,
                    {head.bytes().begin(), head.bytes().end()}});
        }
    }

    void count_heads()
    {
        heads.emplace();
        std::map<std::int32_t, int> without_mark;
        RecordText all;
        const Result open = all.open(wish.file);
        all.is_whole = file.is_whole;
        for (std::int32_t variant = 0; open.ok() && (variant = IEMGetVariant(types.own(), all)) >= 0;
             all.finish()) {
            if (variant % 2 == 0 || variant >= std::ssize(types.own().variants))
                continue;
            const HeadMark mark = HeadMark::in(all.record());
            const IEMType* const type = types.with(mark.columns);
            const std::int32_t number = is_numbered(key_field(archive)) ? number_in(all, variant, type) : 0;
            if (archive.code == DBPN::code && type && integrations.may_integrate(all.record()))
                note_integration(all, variant, *type, mark.card);
            if (mark.card.empty())
                ++without_mark[number];
            else
                ++(*heads)[mark.card];
            if (number != 0 && !mark.card.empty())
                marks.try_emplace(number, mark.card);
        }
        for (const auto& [number, count] : without_mark)
            (*heads)[whose(number, {})] += count;
    }

    // Somebody may have taken the marks out of some lines. Empty: nothing tells whose they are.
    std::string whose(std::int32_t number, const std::string& mark) const
    {
        if (!mark.empty() || number == 0)
            return mark;
        const auto other = marks.find(number);
        return other == marks.end() ? std::to_string(number) : other->second;
    }

    // Of a card that has a number of its own once it is stored. Whoever empties that makes a new card.
    bool has_emptied_number(const ReadCard& came) const
    {
        const Field number = key_field(archive);
        return is_numbered(number) && came.number == 0 && has_column(number.offset, came.left_out.of_head);
    }

    // Copies are told from their original once all of them are read.
    Result take_or_hold(ReadCard& came)
    {
        if (!heads)
            count_heads();
        const std::string card = whose(came.number, came.mark);
        if (card.empty())
            return take(came);
        const int left = --(*heads)[card];
        came.is_copy = has_emptied_number(came);
        if (left <= 0 && !held.contains(card))
            return take(came);
        held[card].push_back(std::move(came));
        if (left <= 0)
            tell_apart(card);
        return 0;
    }

    // Who says the same is no other card. Where nobody can tell which one is the original, none of them
    // changes the card.
    void tell_apart(const std::string& card)
    {
        auto all = held.extract(card);
        std::vector<ReadCard*> may_be_original;
        for (ReadCard& came : all.mapped())
            if (!came.is_copy && std::ranges::none_of(may_be_original, [&](const ReadCard* other) {
                    return other->text == came.text;
                }))
                may_be_original.push_back(&came);
        ReadCard* const original = original_among(may_be_original);
        const std::string unclear = original ? "" : lines_and_column(may_be_original);
        const std::string text = original ? original->text : "";
        const bool is_here = original && is_stored(*original);
        if (original && !is_here)
            told_apart.push_back(std::move(*original));
        for (ReadCard& came : all.mapped()) {
            if (&came == original)
                continue;
            if (original && !came.is_copy && came.text == text) {
                ++known;
                continue;
            }
            came.is_copy |= original || is_known_copy(came);
            if (!came.is_copy)
                came.refuse(
                    is_numbered(key_field(archive)) ? refusal::original_unclear : refusal::code_stands_twice,
                    0, unclear);
            told_apart.push_back(std::move(came));
        }
        if (is_here)  // they were copied before it was changed
            told_apart.push_back(std::move(*original));
    }

    bool is_stored(const ReadCard& came) const
    {
        Card own(archive);
        const Result here = stored_card(came);
        return here > 0 && DBXReadFiles(own, here).ok();
    }

    // The only one that has the card's number or code, or that is as it is here or was when it left.
    ReadCard* original_among(std::vector<ReadCard*> lines)
    {
        if (lines.size() < 2)
            return lines.empty() ? nullptr : lines.front();
        const Result here = stored_card(*lines.front());
        Card own(archive);
        if (here <= 0 || !DBXReadFiles(own, here).ok())
            return lines.front();
        const auto has_its_key = [&](ReadCard* came) {
            const Field key = key_field(archive);
            return is_numbered(key) ? came->number == here : key.is_same(own.bytes(), came->card.bytes());
        };
        if (std::ranges::any_of(lines, has_its_key))
            std::erase_if(lines, std::not_fn(has_its_key));
        if (lines.size() == 1)
            return lines.front();
        std::vector<ReadCard*> found;
        bool are_as_here = true;
        for (ReadCard* came : lines) {
            const bool is_as_here = is_as_stored(*came, own);
            if (!is_as_here && !is_untouched(*came))
                continue;
            found.push_back(came);
            are_as_here &= is_as_here;
        }
        return found.size() == 1 || (!found.empty() && are_as_here) ? found.front() : nullptr;
    }

    static bool is_untouched(const ReadCard& came)
    {
        return !came.sum_of_lines.empty() && came.sum_of_lines == sum_of_lines(came.text);
    }

    Result stored_card(const ReadCard& came) const
    {
        return came.mark.empty() ? Result(came.number) : card_with_mark(archive.code, came.mark);
    }

    bool is_as_stored(const ReadCard& came, Card& own)
    {
        if (came.refused)
            return false;
        Card as_taken = came.card;
        LeftOut left_out = came.left_out;
        if (drop_rows_of_others(archive, as_taken, left_out))
            return true;
        keep_issue(archive.code, own, as_taken.bytes());
        keep_what_is_here(archive, own, as_taken, left_out);
        if (archive.code == DBPN::code) {
            find_lines(own, as_taken);
            return holds_the_same(archive, own, as_taken)
                || (type_changed_entry(own, as_taken).refusal.code == 0
                    && holds_the_same(archive, own, as_taken));
        }
        SheetCells(archive, own.number(), came.sum_of_lines).follow(own, as_taken);
        if (holds_the_same(archive, own, as_taken))
            return true;
        if (archive.code == DBMV::code)
            ignore(
                type_movement(SheetMovement::changed, own, as_taken).refused, "then it says something else");
        else if (can_be_typed(archive.code))
            ignore(type_card(SheetCard::changed, archive, own, as_taken).refused, "the same");
        return holds_the_same(archive, own, as_taken);
    }

    // The same lines have come before, and were told from their original then.
    bool is_known_copy(ReadCard& came)
    {
        const std::string& mark = mark_of_typed(came);
        return !mark.empty() && card_with_mark(archive.code, mark) > 0;
    }

    // Where a person finds them, and which cell he empties in the copies.
    std::string lines_and_column(const std::vector<ReadCard*>& lines) const
    {
        std::vector<int> places;
        for (const ReadCard* one : lines)
            places.push_back(one->line);
        const Field key = key_field(archive);
        return formatted("Righe del file: %s. Colonna da %s nelle copie: %s", numbers_in_words(places),
            is_numbered(key) ? "svuotare" : "cambiare", name_of_column(archive.code, 1, key.id));
    }

    bool took_zeros(const Field& column, int line)
    {
        if (!zeros)
            read_zeros();
        return zeros->took_a_person(column.id, line);
    }

    // Read when a card first differs from its lines in zeros alone.
    void read_zeros()
    {
        zeros.emplace();
        RecordText all;
        if (!all.open(wish.file).ok())
            return;
        all.is_whole = file.is_whole;
        const IEMType* const type = types.with({});
        if (!type)
            return;
        for (std::int32_t variant = 0; (variant = IEMGetVariant(*type, all)) >= 0; all.finish()) {
            if (variant > 0 && variant <= std::ssize(type->variants))
                note_zeros(type->variants[static_cast<std::size_t>(variant) - 1], all, *zeros);
        }
    }

    // A line that a person wrote is known by its place, as long as nobody changes the file.
    std::string mark_of_line() const
    {
        MarkSum sum;
        sum.add(written_at);
        sum.add(static_cast<std::uint64_t>(file.position()));
        sum.add(std::as_bytes(std::span(file.record())));
        return mark_of_sum(sum, Kept::nowhere);
    }

    // Its log gets it, too: a file that is read again after a restore gives a second one, and whoever
    // corrects both has the card once.
    void add_mark(ReadCard& came, const std::string& card) const
    {
        const auto columns = std::ssize(came.columns);
        const auto there = std::ranges::count(came.text.substr(0, came.end_of_head), '\t');
        std::string mark(static_cast<std::size_t>(std::max(columns - there, std::ptrdiff_t {0}) + 1), '\t');
        mark += HeadMark {card, zrt_udp.company, types.sum_of(came.sum)}.text();
        came.text.insert(came.end_of_head, mark);
    }

    // New lines in a person's file have none, or that of the card which they were copied from. They are known
    // by what they say, when the file comes again; the same lines twice are two cards.
    const std::string& mark_of_typed(ReadCard& came)
    {
        if (!came.by_text)
            came.by_text = new_mark_of_typed(came);
        return *came.by_text;
    }

    std::string new_mark_of_typed(const ReadCard& came)
    {
        if (archive.code == DBSN::code || !is_numbered(key_field(archive)))
            return {};
        const std::string name(FAGetFileName(wish.known_as.empty() ? wish.file : wish.known_as));
        MarkSum sum;
        sum.add(std::as_bytes(std::span(name)));
        sum.add(std::as_bytes(std::span(came.text)));
        sum.add(static_cast<std::uint64_t>(++texts[hash_of(came)]));
        return mark_of_sum(sum, Kept::where_made);
    }

    // Into its head's line, where that has the column.
    static void put_cell(ReadCard& came, Code field, std::string_view value)
    {
        std::size_t cell = 0;
        for (const IEMColumn& column : came.columns) {
            cell = came.text.find('\t', cell == 0 ? 0 : cell + 1);
            if (cell >= came.end_of_head)
                return;
            if (column.path.empty() || static_cast<Code>(column.path.back()) != field)
                continue;
            const std::size_t end = std::min(came.text.find('\t', cell + 1), came.end_of_head);
            came.text.replace(cell + 1, end - cell - 1, value);
            came.end_of_head += value.size() - (end - cell - 1);
            return;
        }
    }

    // Whoever corrected their log would change the card that they were copied from.
    static void forget_original(ReadCard& came)
    {
        if (const std::size_t mark = came.mark.empty() ? came.text.npos : came.text.find('\t' + came.mark);
            mark < came.end_of_head) {
            const std::size_t end = std::min(came.text.find('\t', mark + 1), came.end_of_head);
            came.text.erase(mark + 1, end - mark - 1);
            came.end_of_head -= end - mark - 1;
        }
        put_cell(came, key_field(came.archive).id, {});
        if (came.is_draft_of_issued || lacks_its_number(came.archive.code, came.card.bytes()))
            put_cell(came, issued_number(came.archive.code).id, {});
        came.mark.clear();
    }

    // As the file has them, with this mark.
    Result write_lines(Card& stored, const ReadCard& like, const std::string& mark, std::string& lines) const
    {
        const Result written = std_md_export(archive, stored, *types.with(like.sum), lines,
            {.lots = !like.lots.empty(), .shares = !like.shares.empty(), .mark = mark});
        lines = to_utf8(lines.substr(0, lines.rfind('\r')));
        return written;
    }

    // Of lines that have become a new card its log tells what that says: whoever corrects it changes this
    // one.
    Result write_anew(ReadCard& came) const
    {
        Card stored(archive);
        const Result read = DBXReadFiles(stored, came.card.number());
        const HeadMark mark {came.typed_mark, zrt_udp.company, types.sum_of(came.sum)};
        std::string lines;
        const Result written = read.ok() ? write_lines(stored, came, mark.text(), lines) : read;
        if (written.ok())
            came.text = lines;
        return written;
    }

    // A card has more decimals than its lines show: while these say the same its figures stay.
    void keep_figures(Card& own, ReadCard& came) const
    {
        std::string lines;
        if (!write_lines(own, came, {}, lines).ok() || sum_of_lines(lines) != sum_of_lines(came.text)
            || own.rows() != came.card.rows())
            return;
        const auto keep = [](Code of, ConstBytes from, std::span<std::byte> to) {
            for (const Field& field : database::find_archive(of)->fields)
                if (field.type != item_type::text)
                    field.copy(from, to);
        };
        keep(archive.code, own.bytes(), came.card.bytes());
        for (int row = 1; row <= own.rows(); ++row)
            keep(archive.definition->rows, own.row(row), came.card.row(row));
    }

    void keep_text(ReadCard& came) const
    {
        came.text += (came.text.empty() ? "" : "\r") + file.whole_record();
    }

    // All its lines, which nobody understands yet.
    Result pass_over(ReadCard& came, std::int32_t reason)
    {
        do {
            keep_text(came);
            file.finish();
            look_ahead();
        } while (next_line >= 0 && !is_head());
        wait_or_refuse(came, reason);
        return 0;
    }

    void wait_or_refuse(const ReadCard& came, std::int32_t reason)
    {
        if (!wish.from_exchange || reason == refusal::card_of_other_company)
            cards.refuse(reason, came.text);
        else
            wait(came);
    }

    void wait(const ReadCard& came)
    {
        if (waiting.empty())
            waiting = types.heading() + (types.heading().empty() ? "" : "\r");
        waiting += came.text + '\r';
    }

    // A person may write "sì" where the card has a tick.
    bool takes_entry(const IEMColumn& column, std::string_view text, const Kt2Image& image) const
    {
        const std::int32_t entry = wish.from_exchange || column.path.size() != 1
            ? 0
            : cards.named_entry(static_cast<Code>(column.path[0]), text);
        Kt2DataItem item;
        if (entry == 0 || SearchKt2DataItemEx(image, column.path, &item) < 0 || !is_place_in_list(item))
            return false;
        stored::put_number(image.data.subspan(item.offset, item.length), entry);
        return true;
    }

    // An empty cell says nothing; somebody may have typed a zero.
    static bool leaves_amount(const IEMColumn& column, std::string_view text, const Kt2Image& image)
    {
        Kt2DataItem item;
        return trim(text).empty() && SearchKt2DataItemEx(image, column.path, &item) >= 0
            && item.type == item_type::raw;
    }

    // A line of the card, of whatever kind; then the next one is looked at.
    Result read(ReadCard& came, Code of, const IEMType& type, const Kt2Image& image, std::int32_t variant)
    {
        keep_text(came);
        came.has_no_end |= file.has_no_end();
        came.told.clear();
        const Result read = IEMCopyTypeVariant(
            type, file, image, variant, [&](std::int32_t, const IEMColumn* column, const IEMField* text) {
                if (!column || column->path.empty())
                    return column != nullptr;
                came.told.push_back(static_cast<Code>(column->path.back()));
                if (!wish.from_exchange)
                    came.look_at(of, *column, text->text, image);
                if (!wish.from_exchange && leaves_amount(*column, text->text, image))
                    return true;
                return takes_entry(*column, text->text, image);
            });
        if (read > 0)
            came.refuse(refusal::invalid_value);
        if (!file.refused_characters().empty())
            came.refuse(refusal::unknown_characters);
        return std::min(read.code, 0);
    }

    Result read_named(
        ReadCard& came, const IEMType& type, const Kt2Image& image, std::int32_t variant, int row)
    {
        const Code of = row == 0 ? archive.code : archive.definition->rows;
        Result result = read(came, of, type, image, variant);
        if (!wish.from_exchange) {
            if (row == 0) {
                came.number = database::card_number(image.data);
                came.is_made_by_another = is_made_by_another(of, image.data);
                if (of == DBPN::code && std::ranges::count(came.told, DBPN::type.id) == 0) {
                    RecordRef<DBPN::Stored>(image.data).set(DBPN::type, (variant + 1) / 2);
                    came.told.push_back(DBPN::type.id);
                }
                came.left_out.of_head = fields_without(of, came.told);
            } else {
                came.left_out.of_rows.push_back(fields_without(of, came.told));
            }
            if (of == DBPN::code)
                came.integrates = RecordView<DBPN::Stored>(image.data)[DBPN::mirrored_entry];
            forget_local(of, image.data, row == 0 ? blank.bytes() : blank.row(1));
            give_back_zeros(of, image.data);
        }
        if (result.ok())
            result = find_named_cards(of, file.record(), row, image.data, came.missing);
        if (result.ok())
            result = read_codes(came, of, image.data);
        look_ahead();
        return result;
    }

    Result read_codes(ReadCard& came, Code of, std::span<std::byte> record) const
    {
        Result read = types.has_codes_of_others() ? read_named_codes(of, record) : Result(0);
        if (read.ok() && of == DBRS::code && types.has_codes_of_others())
            read = read_code_of_till(record);
        if (refuses(read))
            came.refused = read;
        return refuses(read) ? Result(0) : read;
    }

    // Barcodes and other codes are the same everywhere.
    static Result read_code_of_till(std::span<std::byte> record)
    {
        const std::int32_t kind = company_status()[SYST::till_code];
        if (kind == SYST::till_knows_barcode || kind == SYST::till_knows_other_code)
            return 0;
        RecordRef<DBRS::Stored> row(record);
        Record<DBRM::Stored> goods;
        const Result read
            = read_named_codes(DBRM::code, goods.set(DBRM::article, row[DBRS::article]).bytes());
        if (read.ok())
            row.set(DBRS::article, goods[DBRM::article]);
        return read;
    }

    // Other articles may have lots of the same code.
    static void give_back_zeros_of_lot(RecordRef<DBLO::Stored> lot)
    {
        give_back_zeros(DBLO::code, lot.bytes());
        const std::string article = lot[DBLO::article];
        const std::string whole = code_with_zeros(lot[DBLO::lot], DBLO::lot.length,
            [&](const std::string& code) { return has_record(DBLO::by_article(article, code)); });
        if (!whole.empty())
            lot.set(DBLO::lot, whole);
    }

    Result read_lot(ReadCard& came)
    {
        static const std::vector<Kt2DataItem> layout = layout_of(fields_of_lot);
        std::array<std::byte, DBLO::Stored::length + DBRT::Stored::length> record {};
        const std::span<std::byte> bytes(record);
        const RecordRef<DBLO::Stored> lot(bytes.first(DBLO::Stored::length));
        const RecordView<DBRT::Stored> of_row(bytes.subspan(DBLO::Stored::length));
        ZeroKt2Image({layout, record});
        Result result = read(came, DBLO::code, lot_type, {layout, record}, -1);
        if (std::ranges::count(came.cut, DBLO::lot.id) > 0)
            came.refuse(refusal::code_too_long, DBLO::lot.id);
        if (!wish.from_exchange)
            give_back_zeros_of_lot(lot);
        if (result.ok())
            result = read_codes(came, DBLO::code, lot.bytes());
        if (!result.ok())
            return result;
        const int row = of_row[DBRT::movement_row];
        if (archive.code == DBML::code) {
            const auto known = find_record(DBLO::by_article(lot[DBLO::article], lot[DBLO::lot]));
            if (!known && came.refused == 0)
                came.refuse(known.missing() ? code_missing_in(DBLO::code) : known.result.code);
            else if (known && row >= 1 && row <= came.card.rows())
                RecordRef<DBRT::Stored>(came.card.row(row)).set(DBRT::lot, known.id);
        } else {
            RowWithLots& with_lots
                = came.lots.try_emplace(row, RowWithLots {row, lot[DBLO::article], {}}).first->second;
            with_lots.lots.push_back(
                {0, lot[DBLO::lot], of_row[DBRT::quantity], lot[DBLO::produced], lot[DBLO::expires]});
        }
        look_ahead();
        return result;
    }

    Result read_card(ReadCard& came, const IEMType& type)
    {
        const std::int32_t head = next_line;
        Result result = read_named(came, type, came.card.image(), head, 0);
        if (head <= std::ssize(type.variants))
            came.columns = type.variants[static_cast<std::size_t>(head) - 1];
        came.end_of_head = came.text.size();
        while (result.ok() && next_line == head + 1) {
            const auto row = came.card.add_row();
            result = read_named(came, type, {archive.row_layout, row}, head + 1, came.card.rows());
            find_article(archive.code, row);
        }
        if (result.ok() && wish.from_exchange)
            result = find_order_rows(archive.definition->rows, came.card, came.missing);
        while (result.ok() && next_line == share_line) {
            const archinfo& movements = *getnamedarchinfo(DBMC::code);
            Record<DBRB::Stored>& share = came.shares.emplace_back();
            result = read(came, DBRB::code, share_type, {movements.row_layout, share.bytes()}, -1);
            if (!wish.from_exchange)
                give_back_zeros(DBRB::code, share.bytes());
            if (result.ok())
                result = read_codes(came, DBRB::code, share.bytes());
            look_ahead();
        }
        while (result.ok() && next_line == lot_line)
            result = read_lot(came);
        if (came.has_new_mark) {
            if (const std::string mark = mark_of_receipt(archive.code, came.card, Kept::nowhere);
                !mark.empty())
                came.mark = mark;
            add_mark(came, came.mark);
        }
        if (came.card.rows() == 0 && next_line >= 0 && !is_head())  // its rows can't be read
            came.refuse(refusal::invalid_value);
        if (next_line < 0 && file.is_cut()) {  // its last rows may be missing
            came.refuse(refusal::invalid_value);
            came.text.append(1, '\r').append(file.record());
        }
        return result;
    }

    Result take(ReadCard& came)
    {
        const bool removes = wish.does == CardTextWish::Does::remove;
        std::string which;
        const Result found = wish.from_exchange ? find_arrived(came, removes) : find_own(came, removes);
        if (found <= 0)
            return found;
        if (wish.from_exchange && !removes && !came.refused && counter_is_in_use(came)) {
            waits_for_person = true;
            wait(came);
            return 0;
        }
        if (archive.code == DBPM::code && came.card.number() == 0)
            forget_strange_fees(came.card);
        if (!wish.from_exchange && !came.refused && !removes) {
            look_for_columns(came);
            give_back_zeros_of_party(
                archive.code, came.card.bytes(), came.own ? came.own->bytes() : ConstBytes());
            if (const Result taken = take_lots(came); !taken.ok())
                return taken;
        }
        if (came.refused) {
            cards.refuse(came.refused, came.text, came.refused_field, came.about_refusal);
        } else if (removes) {
            cards.remove(came.card.bytes(), came.text);
        } else if (came.own && holds_the_same(archive, *came.own, came.card) && came.has_what_is_beside()) {
            seen[came.card.number()] = hash_of(came);
            if (archive.code == DBPN::code && !holds_the_same(archive, *came.own, *came.as_read))
                pass_over_kept_cells(came);
            else
                pass_over_known(came, came.card.number());
        } else if (is_final_movement(archive.code, came.card.bytes())
            || (came.own && is_final_movement(archive.code, came.own->bytes()))) {
            cards.refuse(refusal::movements_final, came.text);
        } else if (const std::int32_t refused = put_in_year(archive.code, came.card.bytes())) {
            waits_for_year |= wish.from_exchange && refused == refusal::after_year_end;
            if (refused == refusal::after_year_end)
                wait_or_refuse(came, refused);
            else
                cards.refuse(refused, came.text);
        } else if (!wish.from_exchange && !came.own && is_typed_here(archive.code, came.card.bytes())) {
            cards.refuse(refusal::document_typed_here, came.text);
        } else if (const std::int32_t missing = came.missing_beside(&which)) {
            cards.refuse(missing, came.text, 0, "Manca: " + which);
        } else {
            if (const Result left = leave_goods_that_are_here(came); !left.ok())
                return left;
            if (!wish.from_exchange) {
                if (!came.own && !came.mark.empty())
                    came.deliveries = deliveries_of(archive.code, came.card);
                cards.line = came.line;
                warn_of(came);
            }
            if (archive.code == DBSN::code && is_on(program_option::receipts_move_goods))
                look_at_goods(came);
            if (came.takes_quote_number) {
                RecordRef<DBOF::Stored> head(came.card.bytes());
                head.set(DBOF::number, next_quote_number(head[DBOF::type]));
            }
            if (archive.code == DBPN::code && came.returns
                && lacks_its_document(RecordView<DBPN::Stored>(came.card.bytes())))
                cards.warn(warning::returned_without_document);
            cards.take(came.card, came.text, [&] {
                Result written = came.write_with_it();
                if (written.ok() && archive.code == DBPN::code && !wish.from_exchange)
                    written = integrate(came);
                for (const std::int32_t warning : came.warnings)
                    cards.warn(warning);
                return written.ok() && !came.typed_mark.empty() ? write_anew(came) : written;
            });
            if (!wish.from_exchange && cards.reason == 0 && came.card.number() != 0)
                seen[came.card.number()] = hash_of(came);
            if (wish.pass == Writing::check && cards.reason == 0 && archive.code == DBSN::code
                && !came.mark.empty())
                checked.insert(came.text);
            has_new_cards |= cards.reason == 0 && came.mark.empty() && came.typed_mark.empty() && !came.own
                && is_numbered(key_field(archive));
        }
        return 0;
    }

    // Of a person's file. Where goods have none by now he hears of it.
    Result take_lots(ReadCard& came)
    {
        if (archive.code != DBMV::code && archive.code != DBDF::code)
            return 0;
        const ComesFrom from = came.own ? ComesFrom::its_stored_card
            : came.copied_from != 0     ? ComesFrom::copied_lines
                                        : ComesFrom::nowhere;
        Card original(archive);
        if (const Result read = came.copied_from == 0 ? Result(0) : DBXReadFiles(original, came.copied_from);
            !read.ok())
            return read;
        FollowedLots followed
            = follow_lots(archive.code, from, came.own ? *came.own : original, came.card, came.lots);
        if (!came.refused && !followed.expired.empty())
            came.refuse(refusal::lot_expired, 0, "Lotto: " + followed.expired);
        came.lots = std::move(followed.rows);
        came.follows_lots = followed.are_in_use && came.own;
        for (const std::string& row : followed.uncovered)
            came.told_of_cells.emplace_back(refusal::row_without_lots, row);
        if (followed.are_copied)
            came.told_of_cells.emplace_back(warning::lots_as_copied, "");
        return 0;
    }

    Result integrate(ReadCard& came)
    {
        JournalEntry saved;
        const Result read = read_entry(came.card.number(), saved);
        return read.ok()
            ? integrations.follow(came.own ? entry_in(*came.own) : JournalEntry(), saved, came.warnings)
            : read;
    }

    // What a person has written there follows from the rest of the entry, or has stayed behind.
    void pass_over_kept_cells(ReadCard& came)
    {
        warn_of_card(came);
        locked += !came.of_card.empty();
        cards.take(came.text, [&](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return SheetCells(archive, came.card.number(), came.sum_of_lines).note(*came.as_read, *came.own);
        });
    }

    void warn_of_card(const ReadCard& came)
    {
        for (const TypedEntry::Said& said : came.of_card)
            cards.warn(said.code, said.field);
    }

    // The desk would ask about them.
    void warn_of_payee_and_asset(ReadCard& came)
    {
        const bool comes_from_another_archive = !came.own && !came.mark.empty() && came.was_deleted == 0;
        if (comes_from_another_archive)
            return;
        const JournalEntry before = came.own ? entry_in(*came.own) : JournalEntry();
        const JournalEntry entry = entry_in(came.card);
        if (names_new_payee(before, entry) && !entry.head[DBPN::is_takings] && !has_paid_its_fees(entry))
            cards.warn(warning::fee_missing);
        if (entry.head[DBPN::names_asset] && !before.head[DBPN::names_asset])
            cards.warn(warning::asset_missing);
    }

    std::string name_of(const Field& field) const
    {
        const auto of_head = database::find_archive(archive.code)->fields;
        const bool is_of_row = std::ranges::count(of_head, field.id, &Field::id) == 0;
        return name_of_column(archive.code, is_of_row ? 2 : 1, field.id);
    }

    static void refuse_without(ReadCard& came, const std::string& column)
    {
        came.refuse(refusal::column_missing, 0, "Manca la colonna: " + column);
    }

    // A stored card has what the file leaves out of its head.
    void look_for_columns(ReadCard& came) const
    {
        const auto look = [&](Code of, int variant, std::span<const Field> left_out) {
            if (const Code column = missing_column(of, left_out))
                refuse_without(came, name_of_column(archive.code, variant, column));
        };
        if (!came.own)
            look(archive.code, 1, came.left_out.of_head);
        for (const auto& without : came.left_out.of_rows)
            look(archive.definition->rows, 2, without);
    }

    // Its movement may have come by itself, or have stayed when the document was deleted.
    Result leave_goods_that_are_here(ReadCard& came) const
    {
        if (archive.code != DBDF::code || came.own)
            return 0;
        RecordRef<DBDF::Stored> head(came.card.bytes());
        Result moved = came.mark.empty() ? Result(0) : movement_without(came.mark);
        if (moved == 0 && !wish.from_exchange)
            moved = movement_left_behind(head);
        if (moved > 0) {
            came.left_behind = wish.from_exchange || head[DBDF::moved_elsewhere] ? 0 : moved.code;
            head.set(DBDF::moved_elsewhere);
            came.lots.clear();
        }
        return moved;
    }

    void look_at_goods(ReadCard& came)
    {
        came.receipt = coming_receipt(came, came.own ? came.card.number() : 0);
        const TillGoods goods = goods_to_move(came.card, came.receipt);
        came.moves_goods = !came.own || goods.leave || !goods.have_moved;
        warn_of_goods(came, goods);
        if (!wish.from_exchange && goods.have_moved && !goods.leave)
            cards.warn(warning::receipt_has_moved_goods);
    }

    // `here`: the number of the stored one.
    ComingReceipt coming_receipt(const ReadCard& came, std::int32_t here) const
    {
        return {.mark = here != 0 ? mark_of_stored_receipt(here) : came.mark,
            .is_new = here == 0,
            .by_hand = !wish.from_exchange};
    }

    // With its receipts the other installation sends what they have moved.
    bool may_move_later(const ReadCard& came) const
    {
        const bool is_made_here = came.own ? has_arrived(archive.code, came.own->number()) == 0
                                           : came.is_made_here && !came.returns;
        return !is_made_here && is_kept_where_made(came.receipt.mark) && is_exchanged(DBMV::code)
            && is_exchanged(DBSN::code);
    }

    void warn_of_goods(const ReadCard& came, const TillGoods& goods)
    {
        if (!goods.unknown.empty())
            cards.warn(warning::receipt_articles_unknown, "Codici: " + goods.unknown);
        if (goods.are_of_final_day)
            cards.warn(
                may_move_later(came) ? warning::receipt_may_move_later : warning::receipt_moves_nothing);
    }

    // Of a receipt that is here some goods may have stayed in the stock: their articles were unknown when it
    // came, or receipts moved none.
    void pass_over_known(ReadCard& came, std::int32_t here)
    {
        TillGoods goods;
        if (archive.code == DBSN::code && is_on(program_option::receipts_move_goods)
            && put_in_year(archive.code, came.card.bytes()) == 0) {
            came.receipt = coming_receipt(came, here);
            goods = goods_to_move(came.card, came.receipt);
        }
        const bool has_news = !goods.unknown.empty() || goods.are_of_final_day || !came.told_of_cells.empty();
        if (!goods.leave && (!has_news || wish.from_exchange)) {
            ++known;
            return;
        }
        warn_of_goods(came, goods);
        warn_of_cells(came);
        locked += !came.told_of_cells.empty();
        cards.take(came.text, [&](ImportOutcome& done) {
            done = goods.leave ? ImportOutcome::changed : ImportOutcome::unchanged;
            return goods.leave && wish.pass == Writing::commit ? let_goods_leave(here, came.receipt)
                                                               : Result(0);
        });
    }

    // Somebody is numbering a document of its series.
    bool counter_is_in_use(ReadCard& came) const
    {
        const std::int32_t counter = counter_behind(number_given(archive.code, came.card.bytes()));
        return counter != 0 && is_in_use(TBTD::code, counter);
    }

    void warn_of_cells(const ReadCard& came)
    {
        for (const auto& [warning, words] : came.told_of_cells)
            cards.warn(warning, words);
    }

    void warn_of(ReadCard& came)
    {
        came.warn(cards);
        warn_of_cells(came);
        if (came.has_no_end)
            cards.warn(warning::last_line_without_end);
        for (const std::int32_t warning : contradictions_in(archive.code, came.card))
            cards.warn(warning);
        warn_of_card(came);
        if (archive.code == DBPN::code)
            warn_of_payee_and_asset(came);
        if (came.is_draft_of_issued && !came.own)
            cards.warn(warning::copy_is_draft);
        if (leaves_gap(number_given(archive.code, came.card.bytes())))
            cards.warn(warning::number_leaves_gap);
    }

    // The next document would follow a number that somebody has mistyped.
    static bool leaves_gap(const IssuedNumber& document)
    {
        const std::int32_t counter = counter_behind(document);
        return counter != 0
            && document.issued.number
            > rules::last_number(record_by_id<TBTD::Stored>(counter), document.previous_year) + 1;
    }

    // Above 0: the card is to be taken, over the stored one whose number it has by then.
    Result find_arrived(ReadCard& came, bool removes)
    {
        if (came.mark.empty())
            return 1;
        const Result here = came.has_new_mark ? card_or_receipt(came)
            : archive.code == DBMV::code      ? find_movement(came)
                                              : card_with_mark(archive.code, came.mark);
        if (here <= 0)
            return here.ok() ? Result(1) : here;
        const Result is_to_take = removes ? Result(1) : takes_place_of(here, came);
        if (is_to_take == 0 && came.has_new_mark)
            pass_over_known(came, here);
        else
            known += is_to_take == 0;
        if (is_to_take <= 0)
            return is_to_take;
        if (is_in_use(archive.code, here)) {
            waits_for_person = true;
            wait(came);
            return 0;
        }
        database::set_card_number(came.card.bytes(), here);
        return 1;
    }

    static Result find_movement(ReadCard& came)
    {
        const Result here = find_moved_goods(RecordView<DBMV::Stored>(came.card.bytes()), came.mark);
        return here == 0 ? movement_with_goods_of(came.card, came.mark) : here;
    }

    // A person may have taken in the same receipt by hand.
    Result card_or_receipt(ReadCard& came) const
    {
        const Result here = card_with_mark(archive.code, came.mark);
        return here == 0 ? receipt_like(archive.code, came.card) : here;
    }

    // The file of a till that a person takes in: it may come once more by itself, or after a restore.
    Result take_as_new(ReadCard& came)
    {
        if (checked.contains(came.text)) {
            ++known;
            return 0;
        }
        const Result here = came.mark.empty() ? receipt_like(archive.code, came.card) : Result(0);
        if (!here.ok())
            return here;
        const bool has_mark = !came.mark.empty()
            || (here > 0
                && !find_record(DBSN::by_internal_number(here.code)).missing());  // who says the same
        if (has_mark)
            return 1;
        came.mark = mark_of_receipt(archive.code, came.card, Kept::where_made);
        came.is_made_here = true;
        came.was_deleted = here;
        return 1;
    }

    void keep_locked_cells(ReadCard& came, Card& own) const
    {
        const LockedCells locked = keep_locked(archive, own, came.card);
        if (locked.refused != 0)
            came.refuse(locked.refused);
        for (const std::string& words : locked.words)
            came.told_of_cells.emplace_back(warning::field_is_locked, words);
        if (!locked.words.empty())  // the sheet may come again, and isn't followed then either
            came.as_read = came.card;
    }

    // Else it is refused for that.
    bool has_its_year(Card card) const { return put_in_year(archive.code, card.bytes()) == 0; }

    void follow_original(ReadCard& came, Card& original)
    {
        keep_zeros(database::find_archive(archive.code)->fields, original.bytes(), came.card.bytes());
        came.copied_from = original.number();
        if (archive.code == DBPN::code) {
            came.before = entry_in(original);
            find_lines(original, came.card);
            if (has_its_year(came.card))
                came.take_typed(type_copied_entry(original, came.card));
            return;
        }
        const bool was_issued = is_final(archive.code, came.card.bytes());
        came.takes_quote_number
            = archive.code == DBOF::code && !has_number_of_its_own(original.bytes(), came.card.bytes());
        type(SheetCard::copied, original, came);
        came.is_draft_of_issued = was_issued && !is_final(archive.code, came.card.bytes());
    }

    bool names_missing_code(Card& card) const
    {
        const auto& rows = card.all_rows();
        return missing_code(archive.code, card.bytes()) != 0
            || std::ranges::any_of(
                rows, [&](const auto& row) { return missing_code(archive.definition->rows, row) != 0; });
    }

    // A code that is missing is named when the card is written.
    void type(SheetCard as, Card& former, ReadCard& came) const
    {
        const bool lacks_day = as == SheetCard::typed
            && stored::is_blank(trade_fields_of(archive.code)->head.date, came.card.bytes());
        if (came.refused != 0 || !can_be_typed(archive.code) || (!lacks_day && !has_its_year(came.card)))
            return;
        std::optional<YearAtWork> year;  // orders and quotes outlive theirs
        if (const ConstBytes head = (as == SheetCard::changed ? former : came.card).bytes();
            archive.code == DBDF::code && !lacks_day)
            year.emplace(RecordView<DBDF::Stored>(head)[DBDF::date]);
        else if (archive.code == DBMV::code)
            year.emplace(RecordView<DBMV::Stored>(head)[DBMV::date]);
        if (archive.code == DBMV::code)
            return type_into_movement(
                as == SheetCard::copied ? SheetMovement::copied : SheetMovement::changed, former, came);
        const TypedCard typed = type_card(as, archive, former, came.card);
        if (typed.refused != 0 && !names_missing_code(came.card))
            came.refuse(typed.refused, typed.field);
        for (const std::string& question : typed.asked)
            came.told_of_cells.emplace_back(warning::left_as_in_sheet, question);
        if (typed.is_of_today)
            came.told_of_cells.emplace_back(warning::copy_is_of_today, "");
    }
    static void type_into_movement(SheetMovement as, Card& former, ReadCard& came)
    {
        const TypedMovement typed = type_movement(as, former, came.card);
        if (typed.refused != 0)
            came.refuse(typed.refused, typed.field);
        if (typed.warning != 0)
            came.told_of_cells.emplace_back(typed.warning, "");
    }

    // Neither a card that was here or elsewhere, nor one copied from that.
    bool was_typed(ReadCard& came) const
    {
        const TradeFields* const fields = trade_fields_of(archive.code);
        return fields && came.mark.empty() && came.copied_from == 0
            && !is_final(archive.code, came.card.bytes())
            && (has_emptied_number(came) || stored::is_blank(fields->head.address.name, came.card.bytes()));
    }

    // The card from whose lines these were copied, if it is here: by its mark, its number, or the one that it
    // was issued with.
    Result follow_original_of(ReadCard& came, std::int32_t copy)
    {
        Result number = !came.mark.empty() ? card_with_mark(archive.code, came.mark)
            : came.number != 0             ? Result(came.number)
                                           : Result(other_with_number(archive.code, came.card.bytes(), copy));
        bool is_copy = came.is_copy || seen.contains(number);
        if (number.ok() && !is_copy && came.mark.empty() && has_emptied_number(came)) {
            number = original_in_file(came);
            is_copy = true;
        }
        if (number <= 0 || number == copy || !is_copy)
            return std::min(number.code, 0);
        Card original(archive);
        const Result read = DBXReadFiles(original, number);
        if (read.ok())
            follow_original(came, original);
        return read == database::code::key_not_found ? Result(0) : read;
    }

    // The same for a file that a person has exported and may have changed.
    Result find_own(ReadCard& came, bool removes)
    {
        came.is_made_by_another |= drop_rows_of_others(archive, came.card, came.left_out);
        if (came.is_made_by_another) {
            ++made_by_others;
            return 0;
        }
        // Once its own lines are changed so they may say what a copy has said before.
        const Result own_mark = came.mark.empty() ? Result(0) : card_with_mark(archive.code, came.mark);
        if (!own_mark.ok())
            return own_mark;
        const std::string typed_mark = mark_of_typed(came);
        const bool is_copy = came.is_copy || own_mark == 0 || seen.contains(own_mark);
        Result marked = typed_mark.empty() || !is_copy ? Result(0) : card_with_mark(archive.code, typed_mark);
        const bool is_new_copy = came.is_copy && marked == 0;
        Card own(archive);
        if (marked > 0 && !removes && DBXReadFiles(own, marked).ok()) {  // it has its own life by now
            seen[marked] = hash_of(came);
            ++known;
            return 0;
        }
        if (marked > 0) {
            if (const Result followed
                = came.refused || removes ? Result(0) : follow_original_of(came, marked);
                !followed.ok())
                return followed;
            forget_original(came);
            came.mark = typed_mark;
            add_mark(came, came.mark);
        } else if (marked == 0) {
            marked = own_mark;
        }
        if (!marked.ok())
            return marked;
        const bool tells_number = came.mark.empty() && is_numbered(key_field(archive));
        const std::int32_t number = marked > 0 ? marked.code
            : !tells_number                    ? 0
            : archive.code == DBSN::code       ? find_receipt(RecordView<DBSN::Stored>(came.card.bytes()))
                                               : came.number;
        const Result read = number != 0 ? DBXReadFiles(own, number) : Result(database::code::key_not_found);
        if (!read.ok() && read != database::code::key_not_found) {
            came.refused = read;
            return 1;
        }
        const auto before = seen.find(number);
        if (before != seen.end() && before->second == hash_of(came)) {
            ++known;
            return 0;
        }
        if (before != seen.end() || is_new_copy) {
            const Field key = key_field(archive);
            if (read.ok() && !is_numbered(key) && key.is_same(own.bytes(), came.card.bytes()))
                came.refuse(refusal::code_stands_twice, key.id);
            if (read.ok() && !came.refused)
                follow_original(came, own);
            else if (!came.refused && is_final(archive.code, came.card.bytes())) {
                make_draft(archive.code, came.card);
                came.is_draft_of_issued = !is_final(archive.code, came.card.bytes());
            }
            if (!typed_mark.empty() && has_column(key_field(archive).offset, came.left_out.of_head))
                put_cell(came, key_field(archive).id, {});  // its log still tells what it was copied from
            else if (!typed_mark.empty())
                forget_original(came);
            came.mark.clear();
            came.typed_mark = typed_mark;
            return take_as_new(came);  // somebody has made a new card of its lines
        }
        if (!read.ok() && came.integrates != 0
            && is_done_with(database::EntryHead(came.card.bytes()), came.integrates)) {
            ++known;
            return 0;
        }
        if (!read.ok()) {
            if (came.mark.empty())
                came.typed_mark = typed_mark;
            came.was_deleted = marked > 0 ? number : 0;
            if (const Result followed = came.refused || removes ? Result(0) : follow_original_of(came, 0);
                !followed.ok())
                return followed;
            if (!came.refused && !removes && was_typed(came)) {
                Card blank_card(archive);
                type(SheetCard::typed, blank_card, came);
            }
            if (archive.code != DBOF::code && lacks_its_number(archive.code, came.card.bytes())) {
                make_draft(archive.code, came.card);
                came.is_draft_of_issued = !is_final(archive.code, came.card.bytes());
            }
            return take_as_new(came);
        }
        const bool is_another = marked == 0 && !is_same_card(archive, own, came.card, came.left_out);
        if (!is_another && is_made_by_another(archive.code, own.bytes())) {
            ++made_by_others;
            return 0;
        }
        if (is_another && !came.refused) {
            if (told_keys(*database::find_archive(archive.code), came.left_out).empty())
                refuse_without(came, MGetString(text_id::XQMK));
            else
                came.refuse(refusal::another_card_has_number);
        }
        if (const Code places = column_of_places(archive, own, came.card, came.left_out);
            places != 0 && !removes && !came.refused)
            refuse_without(came, name_of_column(archive.code, 2, places));
        came.mark.clear();  // it has its own
        database::set_card_number(came.card.bytes(), number);
        if (!removes && !came.refused) {
            keep_issue(archive.code, own, came.card.bytes());
            for (const Field& kept : keep_what_is_here(archive, own, came.card, came.left_out))
                if (took_zeros(kept, came.line))
                    came.told_of_cells.emplace_back(warning::zeros_stay, "Campo: " + name_of(kept));
            if (archive.code == DBPN::code)
                find_lines(own, came.card);
            came.as_read = came.card;
            SheetCells(archive, number, came.sum_of_lines).follow(own, came.card);
            if (can_be_typed(archive.code))
                keep_figures(own, came);
            if (!holds_the_same(archive, own, came.card))
                keep_locked_cells(came, own);
            if (archive.code == DBPN::code)
                follow_entry(came, own);
            else if (!holds_the_same(archive, own, came.card))
                type(SheetCard::changed, own, came);
        }
        came.takes_quote_number = false;
        came.own.emplace(std::move(own));
        return 1;
    }

    void follow_entry(ReadCard& came, Card& own)
    {
        came.forget_known_shares();
        if (!came.before)
            came.before = entry_in(own);
        Card* const before_its_purchase = integrations.as_it_was(own.number());
        if (holds_the_same(archive, own, came.card))
            return;
        if (follows_purchase(own)
            && (is_untouched(came)
                || (before_its_purchase && holds_the_same(archive, *before_its_purchase, came.card))))
            came.card = own;
        else if (has_its_year(came.card))
            came.take_typed(type_changed_entry(own, came.card, before_its_purchase));
    }

    // The lines of a till have no marks. Where it has numbered two of a day alike they keep their order.
    std::int32_t find_receipt(RecordView<DBSN::Stored> came) const
    {
        std::int32_t found = 0;
        if (came[DBSN::number] == 0)
            return found;
        for (const auto& receipt : scan(DBSN::by_date(came[DBSN::date], came[DBSN::number])))
            if (receipt[DBSN::till] == came[DBSN::till]) {
                found = receipt[DBSN::internal_number];
                if (!seen.contains(found))
                    break;
            }
        return found;
    }

    static std::size_t hash_of(const ReadCard& came) { return std::hash<std::string>()(came.text); }

    // Both sides may have had the same draft: who makes it final makes it so for both.
    Result takes_place_of(std::int32_t stored, ReadCard& came) const
    {
        const Result arrived = has_arrived(archive.code, stored);
        if (!arrived.ok() || arrived > 0)
            return arrived.ok() ? Result(0) : arrived;
        Card own(archive);
        const Result read = DBXReadFiles(own, stored);
        if (read == database::code::key_not_found)
            return 0;  // it was deleted here
        return read.ok()
            ? Result(!is_final(archive.code, own.bytes()) && is_final(archive.code, came.card.bytes()))
            : read;
    }

    const archinfo& archive;
    const CardTextWish wish;
    TypesInFile types;
    std::optional<ZerosInFile> zeros;
    std::optional<std::map<std::string, int>> heads;  // how many lines of each card are still to come
    std::map<std::int32_t, std::string> marks;        // of the cards with these numbers there
    struct KnownHead {
        std::int32_t number;
        std::string mark;
        std::vector<std::byte> record;
    };
    std::optional<std::vector<KnownHead>> known_heads;
    std::map<std::string, std::vector<ReadCard>> held;  // until the last line of their card
    std::deque<ReadCard> told_apart;                    // originals and copies, to be taken
    Card blank;                                         // with a blank row
    IEMType share_type;
    IEMType lot_type = columns_of_lots();
    Integrations integrations;
    CardImport cards;
    std::uint64_t written_at = 0;
    SheetInOrder sheet;
    RecordText file;
    Result opened;
    std::int32_t next_line = 0;  // what the line at hand is; below 0: there is none
    int known = 0;
    int made_by_others = 0;
    int locked = 0;                            // as they are, though the file has them otherwise
    bool has_new_cards = false;                // that nothing tells when they come again
    std::map<std::int32_t, std::size_t> seen;  // of a person's file: the cards taken, and their texts
    std::map<std::size_t, int> texts;          // how often each has come
    std::set<std::string> checked;             // receipts that a check hasn't stored, and so doesn't find
};

}

std::unique_ptr<CardText> import_from_file(const archinfo& archive, const CardTextWish& wish)
{
    return std::make_unique<WholeCards>(archive, wish);
}

}
