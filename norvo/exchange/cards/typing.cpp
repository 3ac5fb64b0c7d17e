/*
 * Compares a card from a sheet with the stored one and with what the forms make of it. Helpers
 * tell which row a line was copied from, which fields a person can reach and whether two values
 * look alike. drop_cells_not_taken then sets cells that the forms didn't accept back to their
 * former values and names their columns, and take_as_saved moves the finished open card into the
 * one that came. YearAtWork switches the session's year meanwhile, which is global state.
 */
#include "norvo/exchange/cards/typing.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/trade/table_values.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <algorithm>

namespace norvo {

// A field that was blank before as well hasn't been emptied.
bool was_emptied(const Field& field, ConstBytes before, ConstBytes since)
{
    return !is_same(field, before, since) && stored::is_blank(field, since);
}

int place_of(ConstBytes row)
{
    return RecordView<database::RowHeader>(row)[database::row_header::place];
}

// Counts only fields behind the header that `known` fills; what `record` has beyond them doesn't
// matter. More than half must agree: of 10 filled fields 6 equal ones give 6, but 5 give 0. A
// known record without any gives 0, too.
std::ptrdiff_t same_fields(Code archive, ConstBytes known, ConstBytes record)
{
    const database::Archive& of = *database::find_archive(archive);
    const std::size_t header
        = database::is_detail(of) ? database::row_header::place.offset : database::card_header::rows.offset;
    const std::vector<std::byte> nothing(known.size());  // an amount of zero has bytes, too
    const auto says_something
        = [&](const Field& field) { return field.offset > header && !is_same(field, known, nothing); };
    const auto same = std::ranges::count_if(of.fields,
        [&](const Field& field) { return says_something(field) && is_same(field, known, record); });
    return 2 * same > std::ranges::count_if(of.fields, says_something) ? same : 0;
}

// Only a higher count replaces the likest so far, so the first of equals wins: counts of 6, 8 and
// 8 give row 2.
int likest_row(Code of_rows, Card& own, ConstBytes row)
{
    int likest = 0;
    std::ptrdiff_t most = 0;
    for (int number = 1; number <= own.rows(); ++number)
        if (const std::ptrdiff_t same = same_fields(of_rows, own.row(number), row); same > most) {
            likest = number;
            most = same;
        }
    return likest;
}

bool can_be_reached(const forms::FormField& field)
{
    return (field.flags & (forms::field_flag::not_editable | forms::field_flag::hidden)) == 0;
}

const TradeFields* trade_fields_of(Code archive)
{
    return archive == DBDF::code ? &document_fields
        : archive == DBOR::code  ? &customer_order_fields
        : archive == DBAQ::code  ? &purchase_order_fields
        : archive == DBOF::code  ? &quote_fields
                                 : nullptr;
}

// Any archive without trade fields gets those of DBMV and DBRM, so the answer means something only
// where can_be_typed is true.
TermsOf terms_of(Code archive)
{
    const TradeFields* const fields = trade_fields_of(archive);
    return fields ? TermsOf {fields->head.party, fields->row.article} : TermsOf {DBMV::party, DBRM::article};
}

bool can_be_typed(Code archive)
{
    return archive == DBMV::code || trade_fields_of(archive) != nullptr;
}

// The form's order leads, not the archive's. `items` and `fields` of the form run in parallel: the
// id comes from one and the flags from the other at the same index.
std::vector<Field> fields_of_form(const forms::Form& form, Code archive)
{
    std::vector<Field> fields;
    for (std::size_t i = 0; i < form.fields.size(); ++i)
        for (const Field& field : database::find_archive(archive)->fields)
            if (field.id == form.items[i].id && can_be_reached(form.fields[i]))
                fields.push_back(field);
    return fields;
}

// Any day before the start of the business year counts as the previous year, however far back;
// `end` isn't looked at. `before` keeps what the session had, and the destructor returns to it, so
// nested ones must end in reverse order.
YearAtWork::YearAtWork(DayNumber day)
    : before(zrt_udp.previous_year)
{
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, false);
    work_on(day < start);
}

// The settings are worked out again only when the year really changes, and after the flag is set.
void YearAtWork::work_on(bool previous_year)
{
    if (zrt_udp.previous_year == previous_year)
        return;
    zrt_udp.previous_year = previous_year;
    set_calculation_settings();
}

static bool is_in_both_currencies(const Field& field)
{
    return field.type == item_type::raw && field.length == 16;
}

bool looks_the_same(const Field& field, ConstBytes one, ConstBytes other)
{
    const auto is_alike = [](const rules::Dec& whole, const rules::Dec& shown) {
        return whole.at(std::max(shown.decimals(), 2)).compare(shown) == 0;
    };
    if (field.type == item_type::fixed)
        return is_alike(rules::Dec(field.in(one)), rules::Dec(field.in(other)));
    if (is_in_both_currencies(field))
        return is_alike(rules::LireEuro(field.in(one)).euro, rules::LireEuro(field.in(other)).euro);
    return is_same(field, one, other);
}

// Three states are compared: `former` as stored, `came` as wanted and `made` as worked out. A cell
// goes back to its former value if it was changed and the forms have something else.
std::vector<KeptCell> drop_cells_not_taken(const archinfo& archive, Card& former, Card& came, Card& made)
{
    std::vector<KeptCell> kept;
    const auto [party, article] = terms_of(archive.code);
    const auto look = [&](Code of, int variant, ConstBytes was, std::span<std::byte> wanted, ConstBytes is) {
        // Worked out before the loop, which may itself put the former party or article back into
        // `wanted`. When that one is new, a blank cell is no loss, since the new one's terms fill
        // it.
        const bool brings_its_own = !is_same(variant == 1 ? party : article, was, wanted);
        const std::size_t header
            = variant == 1 ? database::card_header::rows.offset : database::row_header::place.offset;
        for (const Field& field : database::find_archive(of)->fields) {
            if (field.offset <= header || looks_the_same(field, was, wanted)
                || looks_the_same(field, is, wanted) || (brings_its_own && stored::is_blank(field, wanted)))
                continue;
            field.copy(was, wanted);
            // The value goes back in any case, but only columns with a title are reported, and
            // each name once, however many rows it concerns.
            const std::string name = name_of_column(archive.code, variant, field.id);
            const bool is_typed = !name.empty() && name.find(without_title) == name.npos;
            if (is_typed && std::ranges::count(kept, name, &KeptCell::name) == 0)
                kept.push_back({field.id, name});
        }
    };
    look(archive.code, 1, former.bytes(), came.bytes(), made.bytes());
    // Rows are compared only if both cards have equally many. A row finds its former self by the
    // place it had, and its result by its present number: row 2 with place 5 is held against
    // former row 5 and made row 2. Added rows have place 0 and are skipped.
    for (int row = 1; came.rows() == made.rows() && row <= came.rows(); ++row)
        if (const int place = place_of(came.row(row)); place >= 1 && place <= former.rows())
            look(archive.definition->rows, 2, former.row(place), came.row(row), made.row(row));
    return kept;
}

// The open card is rebuilt first: its values, then its rows in the given order, then to_card. Only
// after that is it copied, from behind the header, which leaves number and marks of `came`
// untouched.
void take_as_saved(OpenCard& open, const std::vector<Row*>& rows, Card& came)
{
    open.settle();
    Card& card = *open.logic->card;
    CopyKt2Image(open.logic->values, card.image());
    card.remove_rows();
    for (const Row* const row : rows)
        std::ranges::copy(open.forms().rows()->stored(*row), card.add_row().begin());
    open.logic->to_card();
    std::ranges::copy(card.bytes().subspan(header_length), came.bytes().begin() + header_length);
    came.take_rows_of(card);
}

}
