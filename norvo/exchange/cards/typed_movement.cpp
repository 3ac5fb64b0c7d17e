/*
 * Types a sheet's stock movement into an open card, cell by cell, so that the card's logic and row
 * rules answer as they would at the desk, with nobody there to ask. type_movement chooses what is
 * opened: a new card, the stored one or a copy of it. MovementTyping then goes through the parts
 * of the form, types what differs from `former`, and stops at the first refusal. Only a card that
 * passes is written back into `came`.
 */
#include "norvo/exchange/cards/typed_movement.h"

#include "common/errors.h"
#include "common/movements.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/movement_card.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/article_prices.h"
#include "rules/stock.h"

#include <algorithm>
#include <set>

namespace norvo {

namespace {

// Good for one call of type(), since `typed` and `answer` are gathered and not reset. Differences
// are counted from `former`, which is a blank card when there is nothing stored to compare with.
class MovementTyping {
public:
    MovementTyping(OpenCard& open, Card& former, Card& came)
        : open(open)
        , former(former)
        , came(came)
        , rows(*open.forms().rows())
    {
    }

    TypedMovement type()
    {
        for (const CardForms::Part& part : open.forms().parts()) {
            if (!part.rows)
                type_head(fields_of_form(part.definition, DBMV::code));
            else if (part.rows == &rows && !has_typed_rows)
                type_rows(fields_of_form(part.definition, DBRM::code));
            if (answer.refused != 0)
                return answer;
        }
        // A locked card isn't checked. A warning doesn't stop the card: it is returned after
        // `came` has been written.
        const std::int32_t told = open.logic->lock_reason == 0 ? open.logic->check() : 0;
        if (told != 0 && !warns(told))
            return {told, open.logic->wrong_field};
        take_as_saved(open, typed, came);
        return {.warning = told};
    }

private:
    // `into` is the card's logic or a row. The value is put in before typed() is called, so that
    // the rules see it. A warning lets the cell pass and isn't kept; a refusal is kept with its
    // field and ends the typing.
    template <class Into> bool type(Into& into, const Field& field, ConstBytes record)
    {
        const ConstBytes value = field.in(record);
        std::ranges::copy(value, into.value(field.id).begin());
        const std::int32_t told = into.typed(field.id);
        if (told != 0 && !warns(told))
            answer = {told, field.id};
        return answer.refused == 0;
    }

    void type_head(const std::vector<Field>& fields)
    {
        for (const Field& field : fields)
            if (!is_same(field, former.bytes(), came.bytes()) && !type(*open.logic, field, came.bytes()))
                return;
    }

    void type_rows(const std::vector<Field>& columns)
    {
        has_typed_rows = true;
        // Gathered before rows are removed or inserted, because numbers shift then. The pointers
        // are used until the card is saved, so rows must not move in memory.
        std::vector<Row*> stored;
        for (int number = 1; number <= former.rows(); ++number)
            stored.push_back(&rows[number]);
        std::vector<Row*> taken;
        // Places count from 1. With three stored rows and the places 1, 3, 3, 0, the first two
        // lines take rows 1 and 3, the second 3 and the 0 become new rows, and row 2 is removed.
        // The removal comes before any insertion, so insert(number) counts only rows that the
        // sheet still has.
        for (int number = 1; number <= came.rows(); ++number) {
            const int place = place_of(came.row(number));
            Row* const row
                = place > 0 && place <= former.rows() ? stored[static_cast<std::size_t>(place) - 1] : nullptr;
            taken.push_back(std::ranges::count(taken, row) == 0 ? row : nullptr);  // else it was copied
        }
        for (Row* const row : stored)
            if (std::ranges::count(taken, row) == 0)
                rows.remove(*row);
        for (int number = 1; number <= came.rows() && answer.refused == 0; ++number) {
            Row* const row = taken[static_cast<std::size_t>(number) - 1];
            type_row(row ? *row : rows.insert(number), row == nullptr, came.row(number), columns);
        }
    }

    // A new one was copied from that which says most of the same, or from another one's place.
    void type_row(Row& row, bool is_new, ConstBytes line, const std::vector<Field>& columns)
    {
        int place = place_of(line);
        if (place < 1 || place > former.rows())
            place = likest_row(DBRM::code, former, line);
        // The new row starts with all of its model's values, and the rules see it as shown and
        // then as copied before a cell is typed.
        if (is_new && place != 0) {
            row.assign(former.row(place));
            rows.rules.run(row, RowRules::Moment::shown);
            rows.rules.run(row, RowRules::Moment::copied);
        }
        // Stays a fresh record if no row resembles the line, so whatever the line says counts as
        // changed.
        Record<DBRM::Stored> before;
        if (place != 0)
            std::ranges::copy(former.row(place), before.bytes().begin());
        // The article goes first because it brings values of its own, and the sheet's changed
        // cells must be typed over those.
        const bool has_other_article = !is_same(DBRM::article, before.bytes(), line);
        const std::int32_t known = row[DBRM::article_id];
        if (has_other_article && !take_article(row, RecordView<DBRM::Stored>(line)[DBRM::article]))
            return;
        // Only when the article itself is another one. A different code of the same article leaves
        // the id alone, and emptied cells are then typed as empty.
        if (row[DBRM::article_id] != known)
            leave_emptied_to_article(before.bytes(), line);
        for (const Field& column : columns) {
            // Another article needs its quantity typed even if the number is the same: 5 of one
            // turned into 5 of another shows no difference in that cell. The article column is
            // left out, as take_article has dealt with it.
            const bool lacks_value = has_other_article && column.id == DBRM::quantity.id;
            const bool is_changed = column.id != DBRM::article.id && !is_same(column, before.bytes(), line);
            if ((is_changed || lacks_value) && !type(row, column, line))
                return;
        }
        // Comes after the typed cells, so that their rules can't overwrite these values.
        take_details(row, before.bytes(), line);
        if (row.filled())
            typed.push_back(&row);
    }

    // It has brought its own.
    static void leave_emptied_to_article(std::span<std::byte> before, ConstBytes line)
    {
        // Only `before` is changed: the cell then equals the line, isn't typed, and the row keeps
        // what the article gave it.
        for (const Field& field : database::find_archive(DBRM::code)->fields)
            if (was_emptied(field, before, line))
                field.copy(line, before);
    }

    // The sheet shows all rows: none is added to another one, and no kit's parts take its place.
    bool take_article(Row& row, const std::string& code)
    {
        if (code.empty())
            return answer = {refusal::no_such_article, DBRM::article.id}, false;
        MovementRows::Article article;
        const Result found = find_sold_article(code, article);
        // The kind is read only if the article was found.
        const std::int32_t refused = !found.ok() ? found.code
            : article[DBMG::kind] == DBMG::kit   ? refusal::kit_without_stock
                                                 : 0;
        if (refused != 0)
            return answer = {refused, DBRM::article.id}, false;
        // The same article by another code changes only the code and leaves prices and the rest of
        // the row. The cast below holds because the cards here are opened for DBMV alone.
        if (article.id == row[DBRM::article_id])  // by another of its codes
            row.set(DBRM::article, article[DBMG::MGCD]);
        else
            static_cast<MovementCard&>(*open.logic).lines().scrivo_rigamv(row, article);
        return true;
    }

    // They have a window of their own, without rules.
    static void take_details(Row& row, ConstBytes before, ConstBytes line)
    {
        // Another rate makes the old VAT code wrong, so it is cleared. The value with VAT is
        // calculated here first and the loop below follows: if the sheet also changed that value
        // to 120, then 120 stays.
        if (!is_same(DBRM::vat_rate, before, line)) {
            row.set(DBRM::vat_rate, RecordView<DBRM::Stored>(line)[DBRM::vat_rate]);
            row.set(DBRM::value_with_vat, calc_p_con_iva_noarr(row[DBRM::unit_value], row[DBRM::vat_rate]));
            row.clear(DBRM::vat_code);
        }
        for (const Field& detail : std::initializer_list<Field> {DBRM::value_with_vat, DBRM::agent,
                 DBRM::fixed_commission, DBRM::variable_commission, DBRM::reference, DBRM::agreement})
            if (!is_same(detail, before, line))
                detail.copy(line, row.values.data);
    }

    OpenCard& open;
    Card& former;
    Card& came;
    Rows& rows;
    bool has_typed_rows = false;  // several parts of the card may show them
    std::vector<Row*> typed;
    TypedMovement answer;
};

}

static TypedMovement type_new_movement(Card& blank, Card& came)
{
    // The form depends on the kind, and the kind on this cell, so without it no card can be
    // opened.
    const std::string causal = RecordView<DBMV::Stored>(came.bytes())[DBMV::causal];
    if (causal.empty())
        return {refusal::value_needed, DBMV::causal.id};
    const int kind = tipo_mov_mag(MVReadCau(causal));
    if (kind == 0)
        return {refusal::reason_of_other_kind, DBMV::causal.id};
    OpenCard open(*getnamedarchinfo(DBMV::code));
    open.start_new(kind);
    return MovementTyping(open, blank, came).type();
}

TypedMovement type_movement(SheetMovement as, Card& former, Card& came)
{
    // Held until the function returns, so that opening, typing and checking all run under it.
    const Unattended nobody;
    if (as == SheetMovement::typed)
        return type_new_movement(former, came);
    const std::int32_t kind = RecordView<DBMV::Stored>(came.bytes())[DBMV::kind];
    OpenCard open(*getnamedarchinfo(DBMV::code));
    // A sheet that gives no kind stays with the stored form. Otherwise the kinds are compared
    // before the stored card is shown, since a card opened for one kind can't take the cells of
    // another.
    if (kind != 0 && kind != RecordView<DBMV::Stored>(former.bytes())[DBMV::kind]) {
        Card blank(*getnamedarchinfo(DBMV::code));  // another form: all that the sheet says is typed there
        open.start_new(kind);
        return MovementTyping(open, blank, came).type();
    }
    if (const Result shown = open.show(former.number()); !shown.ok())
        return {shown};
    // The copy begins before any typing, so cells go into the new card, while `former` still tells
    // which of them differ.
    if (as == SheetMovement::copied)
        open.start_copy();
    const TypedMovement typed = MovementTyping(open, former, came).type();
    // After the typing, because that writes `came` anew.
    if (as == SheetMovement::copied)
        RecordRef<DBMV::Stored>(came.bytes()).set(DBMV::marks, 0u);
    return typed;
}

}
