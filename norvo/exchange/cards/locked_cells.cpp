/*
 * Undoes in `came` what the locks of the stored card don't allow, and says in words what was kept.
 * keep_locked() opens the stored card in its form, so that the same locks answer as for a person.
 * KeptCells then goes through the head and the rows, copying locked values back from `own`. Rows
 * are paired by their places, which must be right before this is called.
 */
#include "norvo/exchange/cards/locked_cells.h"

#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/session/unattended.h"
#include "records/DBFD.h"
#include "records/DBOF.h"
#include "records/DBPA.h"
#include "records/DBPM.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

namespace {
class KeptCells {
public:
    KeptCells(const TradeFields* trade, OpenCard& open, Card& own, Card& came)
        : trade(trade)
        , open(open)
        , own(own)
        , came(came)
    {
    }

    std::vector<std::string> keep()
    {
        keep_head();
        keep_rows();
        std::vector<std::string> words;
        // One sentence for each reason, with all the cells that it has kept.
        for (const auto& [reason, cells] : kept)
            words.push_back(open.logic->heading().name + ": " + cells + ". " + refusal_in_words(reason));
        return words;
    }

private:
    void note(std::int32_t reason, const std::string& cell)
    {
        std::string& cells = kept[reason];
        add_to_list(cells, cell);
    }

    // Another customer's name and numbers go with him; those of the same one may be corrected.
    void keep_identity()
    {
        const OfHead& head = trade->head;
        // Fields of length 0 are passed over, as there is nothing to copy.
        for (const Field& field : std::initializer_list<Field> {head.address.name, head.address.more_name,
                 head.address.address, head.address.town, head.address.postcode, head.address.province,
                 head.vat_number, head.office_code})
            if (field.length > 0)
                field.copy(own.bytes(), came.bytes());
    }

    // What the books have of an invoice is worked out there, and no form takes it.
    void keep_figures(std::int32_t reason)
    {
        // The fields that the forms take are left to their own locks in keep_head(). Everything
        // else behind the header goes back to its stored value.
        std::set<Code> typed;
        for (const CardForms::Part& part : open.forms().parts())
            for (const Field& field : fields_of_form(part.definition, open.archive.code))
                typed.insert(field.id);
        for (const Field& field : database::find_archive(open.archive.code)->fields) {
            if (field.offset < header_length || typed.contains(field.id)
                || is_same(field, own.bytes(), came.bytes()))
                continue;
            // Told only if the field has a column and something stood in it; otherwise it is put
            // back silently.
            if (const std::string name = name_of_column(open.archive.code, 1, field.id);
                !name.empty() && !stored::is_blank(field, came.bytes()))
                note(reason, name);
            field.copy(own.bytes(), came.bytes());
        }
    }

    void keep_head()
    {
        // Has to come before the loop. That puts a locked customer back, and afterwards nobody
        // could see that another one had been named.
        if (trade && open.lock_of(trade->head.party.id) != 0
            && !is_same(trade->head.party, own.bytes(), came.bytes()))
            keep_identity();
        for (const Field& field : database::find_archive(open.archive.code)->fields) {
            const std::int32_t reason = field.offset < header_length ? 0 : open.lock_of(field.id);
            if (reason == 0 || is_same(field, own.bytes(), came.bytes()))
                continue;
            note(reason, name_of_column(open.archive.code, 1, field.id));
            field.copy(own.bytes(), came.bytes());
        }
        // A locked payment stands for the whole invoice here: the figures that no form takes are
        // then kept for the same reason.
        if (const std::int32_t reason = trade ? open.lock_of(trade->head.payment.id) : 0)
            keep_figures(reason);
    }

    static std::string row_in_words(int number) { return "riga " + std::to_string(number); }

    void keep_cell(int place, std::span<std::byte> row, const Field& field, std::int32_t reason)
    {
        // The header up to the place itself isn't compared, since `came` has its own there.
        if (reason == 0 || field.offset <= database::row_header::place.offset
            || is_same(field, own.row(place), row))
            return;
        if (const std::string name = name_of_column(open.archive.code, 2, field.id); !name.empty())
            note(reason, row_in_words(place) + ' ' + name);
        field.copy(own.row(place), row);
    }

    // What was invoiced at a price keeps all figures that make it.
    void keep_row(int place, std::span<std::byte> row)
    {
        const forms::RowSource& rows = *open.forms().rows();
        // The lock of the price is extended to fields that have none themselves, except those in
        // is_typed_in_row(). A description can thus still be changed in a row whose price is
        // locked, unless it has a lock of its own.
        const std::int32_t priced = trade ? rows.lock_of(place, trade->row.price.id) : 0;
        for (const Field& field : database::find_archive(open.archive.definition->rows)->fields) {
            const std::int32_t reason = rows.lock_of(place, field.id);
            keep_cell(place, row, field, reason != 0 || is_typed_in_row(field) ? reason : priced);
        }
    }

    // Also in the window of its details.
    bool is_typed_in_row(const Field& field) const
    {
        // Without trade fields there is no price whose lock could spread, so only a field's own
        // lock counts.
        if (!trade)
            return true;
        const OfRow& roles = trade->row;
        for (const Field& typed :
            std::initializer_list<Field> {roles.description, roles.account, roles.reference, roles.agent,
                roles.agreement, roles.fixed_commission, roles.variable_commission, roles.printed_on})
            if (typed.length > 0 && typed.offset == field.offset)
                return true;
        return false;
    }

    std::int32_t refusal_to_remove(int place)
    {
        forms::RowSource& rows = *open.forms().rows();
        // Really takes the row out of the open form, but not out of `own` or `came`. A mere
        // warning counts as consent.
        const std::int32_t answer = rows.take_out(place);
        return warns(answer) ? 0 : answer;
    }

    // Or why no other goods can join the card.
    std::int32_t refusal_of(std::span<std::byte> row)
    {
        if (!trade)
            return 0;
        // Tries the article in a new row of the open form. Only the two refusals below concern the
        // card as a whole; any other answer lets the row pass here.
        Row& typed = open.forms().rows()->add();
        typed.set(trade->row.article, TradeRow(trade->row, row)[&OfRow::article]);
        const std::int32_t answer = typed.filled() ? typed.typed(trade->row.article) : 0;
        return answer == refusal::amounts_confirmed || answer == refusal::goods_moved_before ? answer : 0;
    }

    void keep_rows()
    {
        std::vector<std::vector<std::byte>> rows;
        std::set<int> places;
        for (int number = 1; number <= came.rows(); ++number) {
            const std::span<std::byte> row = came.row(number);
            const int place = place_of(row);
            // A place outside the stored rows, or one that an earlier row has taken, makes a new
            // row.
            if (place >= 1 && place <= own.rows() && places.insert(place).second) {
                keep_row(place, row);
            } else if (const std::int32_t reason = refusal_of(row)) {
                // Here the number is that of the row in the file, as it has no place in the stored
                // card. The row is then left out.
                note(reason, row_in_words(number));
                continue;
            }
            rows.emplace_back(row.begin(), row.end());
        }
        // Stored rows that nobody brought were deleted. They are tried from the last one up, so
        // that taking one out doesn't shift those still to be asked. One that must stay goes back
        // before the first row with a higher place.
        for (int place = own.rows(); place >= 1; --place)
            if (const std::int32_t reason = places.contains(place) ? 0 : refusal_to_remove(place)) {
                note(reason, row_in_words(place));
                const auto next
                    = std::ranges::find_if(rows, [&](const auto& row) { return place_of(row) > place; });
                rows.insert(next, own.all_rows()[static_cast<std::size_t>(place) - 1]);
            }
        came.take_rows(rows);
    }

    const TradeFields* const trade;  // of documents and orders
    OpenCard& open;
    Card& own;
    Card& came;
    std::map<std::int32_t, std::string> kept;  // by why it stays
};
}

LockedCells keep_locked(const archinfo& archive, Card& own, Card& came)
{
    const TradeFields* const trade = trade_fields_of(archive.code);
    // Documents and orders have locks to ask for only once they are final, and DBOF never; the
    // three archives below are always opened.
    const bool has_locks = trade
        ? archive.code != DBOF::code && is_final(archive.code, own.bytes())
        : archive.code == DBPA::code || archive.code == DBPM::code || archive.code == DBFD::code;
    if (!has_locks)
        return {};
    // Stands before the card is opened and lasts until it is closed, as nobody is there to answer
    // questions.
    const Unattended nobody;
    OpenCard open(archive);
    if (const Result shown = open.show(own.number()); !shown.ok())
        return {shown};
    const std::int32_t reason = open.logic->lock_reason;
    // A lock on the whole card refuses all of it, and `came` stays untouched. Only that of another
    // year lets the single cells be looked at.
    if (reason != 0 && reason != refusal::of_other_year)  // which a person can turn to
        return {reason};
    return {0, KeptCells(trade, open, own, came).keep()};
}

}
