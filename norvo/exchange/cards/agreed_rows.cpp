/*
 * Compares and joins the rows of a framework agreement as two installations have them. Rows are
 * taken by article: all rows with one article come from the same side, never some from each. The
 * stored rows are read anew in each call, and the change times of both sides decide whose hold.
 * Nothing is stored here; the joined rows go back to the caller.
 */
#include "norvo/exchange/cards/agreed_rows.h"

#include "database/records.h"
#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/session/registry.h"
#include "records/DBAC.h"
#include "records/DBMG.h"
#include "records/DBRQ.h"

#include <algorithm>
#include <iterator>

namespace norvo {

using rules::Dec;

static Result read_rows(ConstBytes agreement, AgreedRows& rows)
{
    Card stored(*getnamedarchinfo(DBAC::code));
    const Result read = DBXReadFiles(stored, database::card_number(agreement));
    // Copies the rows, as the card ends with this function. They are filled in even after a failed
    // reading, so callers look at the result first.
    rows.assign(stored.all_rows().begin(), stored.all_rows().end());
    return read;
}

// Alike on both sides, whose figures may have other decimals.
static std::string terms_of(ConstBytes article, const AgreedRows& rows)
{
    constexpr int decimals = 6;
    std::string all;
    for (const auto& one : rows) {
        const RecordView<DBRQ::Stored> row(one);
        if (!std::ranges::equal(DBRQ::article.in(row.bytes()), article))
            continue;
        // With six decimals on both sides 5,5 and 5,50 give the same text.
        for (const Dec& figure :
            {row[DBRQ::quantity], row[DBRQ::purchase_price].euro, row[DBRQ::sale_price].euro})
            all += figure.at(decimals).text() + ' ';
        all += row[DBRQ::purchase_discount] + ' ' + row[DBRQ::sale_discount] + ' ';
    }
    return all;
}

bool has_agreed_rows(ConstBytes agreement, const AgreedRows& rows)
{
    AgreedRows own;
    // Equal numbers of rows are needed too: only articles of the stored rows are compared, and one
    // that is new in `rows` would go unnoticed.
    return read_rows(agreement, own).ok() && own.size() == rows.size()
        && std::ranges::all_of(own, [&](ConstBytes row) {
               const ConstBytes article = DBRQ::article.in(row);
               return terms_of(article, own) == terms_of(article, rows);
           });
}

Result join_agreed_rows(
    ConstBytes agreement, AgreedRows& rows, const FieldChanges& there, const FieldChanges& here)
{
    AgreedRows own;
    if (const Result read = read_rows(agreement, own); !read.ok())
        return read;
    const auto holds_there = [&](ConstBytes row) {
        const ConstBytes code = DBRQ::article.in(row);
        const auto article = find_record(DBMG::by_code(stored::text(code)));
        // The other side may know the article by another code, and its changes are noted under
        // that one.
        const std::string code_there = code_known_there(DBMG::code, article.id, code);
        const auto changed_there
            = there.after(FieldChanges::of_rows_with(std::as_bytes(std::span(code_there))));
        const auto changed_here = here.after(FieldChanges::of_rows_with(code));
        // The later change wins; with none on either side the stored rows stay. At equal times the
        // greater text wins, so that both installations, each seeing the other's rows as `rows`,
        // choose the same.
        return changed_there != changed_here
            ? changed_there > changed_here
            : changed_there != 0 && terms_of(code, own) < terms_of(code, rows);
    };
    AgreedRows joined;
    // Also drops an article that was later removed there, as `rows` has nothing to put in its
    // place.
    std::ranges::remove_copy_if(own, std::back_inserter(joined), holds_there);
    // Rows from there keep their place where they can: B at place 1 goes between A and C, and one
    // at place 5 goes to the end of a shorter list.
    for (std::size_t place = 0; place < rows.size(); ++place)
        if (holds_there(rows[place]))
            joined.insert(
                joined.begin() + static_cast<std::ptrdiff_t>(std::min(place, joined.size())), rows[place]);
    // Only now, as `holds_there` compares with the rows as they came.
    rows = std::move(joined);
    return 0;
}

}
