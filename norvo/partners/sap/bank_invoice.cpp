/*
 * Writes one sales document for a bank as a text file with a head record and one record for each
 * order item. crea_file_kpzsap leads: it reads the document, refuses what can't be sent, gathers
 * the rows into items, moves another document's file out of the way and commits its own. The
 * SentFile goes through all of this and collects the path, the missing settings, the answer about
 * a draft, remarks on rows and the closing message. is_for_bank stands apart and tells which
 * documents are meant for this file.
 */
#include "norvo/partners/sap/bank_invoice.h"

#include "common/errors-sales.h"
#include "common/partners-sap.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/exchange/invoice_codes.h"
#include "norvo/partners/sap/contracts.h"
#include "norvo/prints/job.h"
#include "norvo/sales/document.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/session/tabbed_line.h"
#include "norvo/session/text_lines.h"
#include "rules/evasion.h"
#include "rules/exchange_rates.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo::sap {

using fixed::Column;
using fixed::digits;
using fixed::letters;
using fixed::Line;
using fixed::well_formed;
using rules::Dec;

// ---- The records; figures have their comma

namespace head {
constexpr std::size_t length = 519;
constexpr Column record = letters(0, 1);
constexpr Column is_invoice = letters(1, 1);
constexpr Column origin = letters(2, 1);
constexpr Column kind = letters(3, 1);
constexpr Column date = digits(4, 8);
constexpr Column number = letters(20, 16);
constexpr Column bank = letters(36, 3);
constexpr Column currency = letters(50, 3);
// Ends at 109, where the sign's column begins; the figure itself is written without one. The items
// do the same at 103.
constexpr Column total = digits(80, 29);
constexpr Column sign = letters(109, 1);
constexpr Column mark = letters(110, 1);
constexpr Column description = letters(145, 20);
constexpr Column reason = letters(230, 1);
constexpr Column state = letters(365, 1);
constexpr Column description_again = letters(469, 20);
static_assert(well_formed({record, is_invoice, origin, kind, date, number, bank, currency, total, sign, mark,
                              description, reason, state, description_again},
    length));
}

namespace item {
constexpr std::size_t length = 241;
constexpr Column record = letters(0, 1);
constexpr Column document = letters(1, 16);
constexpr Column number = letters(17, 6);
constexpr Column order = letters(23, 10);
constexpr Column position = letters(33, 5);
constexpr Column note = letters(38, 10);
constexpr Column kind = letters(57, 1);
constexpr Column state = letters(58, 1);
constexpr Column note_date = digits(59, 8);
constexpr Column amount = digits(74, 29);
constexpr Column sign = letters(103, 1);
constexpr Column quantity = letters(104, 17);
static_assert(well_formed(
    {record, document, number, order, position, note, kind, state, note_date, amount, sign, quantity},
    length));
}

// ---- What the bank reads

namespace {

// An item of one of its orders; rows of the same one are added up.
struct InvoicedItem {
    std::string order, position;
    std::optional<NamedNote> note;
    Dec amount;
    Dec quantity;  // in pieces

    // The key by which added_up sorts and joins. The pair holds copies, so it doesn't depend on
    // the item staying where it is.
    auto named() const { return std::pair(order, position); }
};

}

// A delivery note is named in a description row and holds for the rows below it until the next
// such row. Rows before the first one have no note.
static std::vector<InvoicedItem> items_of(const Document& document, SentFile& sent)
{
    std::vector<InvoicedItem> items;
    std::optional<NamedNote> note;
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        const auto& row = document.rows[i];
        const std::string description = row[DBRI::description];
        if (rules::is_description(row[DBRI::article]) && description.starts_with("DdT nr. "))
            note = delivery_note_in(description);  // one without a date isn't the one before
        // Rows without a quantity, plain descriptions among them, make no item; negative
        // quantities do.
        const Dec quantity = row[DBRI::quantity].typed();
        if (quantity.sign() == 0)
            continue;
        if (row.blank(DBRI::reference))
            sent.left_out.push_back(
                MGetString(text_id::KPIR, {std::to_string(i + 1), std::string(row[DBRI::article])}));
        // The order is in characters 4 to 13, the position in 20 to 24, so the field is needed at
        // its full width: substr(20, 5) throws on fewer than 20 characters. It is cut before the
        // conversion, as UTF-8 may take more bytes for a letter and shift the places.
        const std::string reference = tabbed::whole(row, DBRI::reference);
        items.push_back({to_utf8(reference.substr(4, 10)), to_utf8(reference.substr(20, 5)), note,
            rules::amount_of(quantity, row[DBRI::net_price]).euro, rules::pieces_of(row)});
    }
    return items;
}

// Sorting brings rows of one item together, and each takes over the sum of those before it. The
// last one stays, with its own note: 10 pieces under note 5 and then 4 under note 7 give 14 under
// note 7. Only a stable sort keeps "last" as it was in the document.
static std::vector<InvoicedItem> added_up(std::vector<InvoicedItem> rows)
{
    std::ranges::stable_sort(rows, {}, &InvoicedItem::named);
    std::vector<InvoicedItem> items;
    for (InvoicedItem& row : rows) {
        if (!items.empty() && items.back().named() == row.named()) {
            row.amount = row.amount + items.back().amount;
            row.quantity = row.quantity + items.back().quantity;
            items.pop_back();
        }
        items.push_back(std::move(row));
    }
    return items;
}

// Amounts have no sign of their own: it stands behind them.
static std::string_view sign_of(const Dec& amount, bool is_credit_note)
{
    // A credit note turns the meaning round: -5 on an invoice gets the minus, -5 on a credit note
    // none, and 5 on a credit note gets it.
    return (amount.sign() < 0) != is_credit_note ? "-" : "";
}

static Line head_record(DocumentHead document, FirmSettings& agreed)
{
    const bool is_credit_note = kind_of(document) == rules::DocumentKind::credit_note;
    const Dec total = document[DBDF::total].euro;
    const std::string description = agreed.needed("testata");
    return Line(head::length, fixed::Letters::as_stored)
        .put(head::record, "1")
        .put(head::is_invoice, is_credit_note ? "" : "X")
        .put(head::origin, "K")
        .put(head::kind, is_credit_note ? "B" : "A")
        .put_day(head::date, document[DBDF::date])
        .put(head::number, reference_of(document))
        .put(head::bank, agreed.needed("codice"))
        .put(head::currency, "EUR")
        .put(head::total, total.absolute().text())
        .put(head::sign, sign_of(total, is_credit_note))
        .put(head::mark, "X")
        .put(head::description, description)
        .put(head::reason, "B")
        .put(head::state, "5")
        .put(head::description_again, description);
}

static Line item_record(DocumentHead document, std::size_t number, const InvoicedItem& invoiced)
{
    const bool is_credit_note = kind_of(document) == rules::DocumentKind::credit_note;
    Line line(item::length, fixed::Letters::as_stored);
    line.put(item::record, "2")
        .put(item::document, reference_of(document))
        .put(item::number, std::to_string(number))
        .put(item::order, invoiced.order)
        .put(item::position, invoiced.position)
        .put(item::kind, "I")
        .put(item::state, "5")
        .put(item::amount, invoiced.amount.absolute().text())
        .put(item::sign, sign_of(invoiced.amount, is_credit_note))
        .put(item::quantity, invoiced.quantity.widened(rules::settings().quantity_decimals).text());
    // Without a note both columns are left as the line was made.
    if (invoiced.note)
        line.put(item::note, invoiced.note->number).put_day(item::note_date, invoiced.note->date);
    return line;
}

// Numbers begin again in every series and year: a file of this name may be another document's that hasn't
// been sent yet. The person hears where that one is.
static Result put_away_other(const Line& head, SentFile& sent)
{
    TextLines unsent(sent.path);
    const std::string* const other = unsent.next();
    // 20 + 16 = 36 characters, from the record's kind through the date to the number. If they
    // agree, the file there is an earlier one of the same document and may be replaced.
    constexpr std::size_t names_document = head::number.place + head::number.width;
    if (!other || other->starts_with(head.text().substr(0, names_document)))
        return 0;
    sent.said = MGetString(text_id::KPOL) + '\n';
    return xx_put_file_in_old(sent.path);
}

bool is_for_bank(stored::ConstPlace head)
{
    const DocumentHead document(head);
    // The customers' list is read only when there are contracts and the document is of a kind that
    // is posted.
    return has_contracts() && is_posted_to_the_ledger(kind_of(document))
        && std::ranges::count(FirmSettings("kpz").list("clienti"), std::string(document[DBDF::party])) > 0;
}

}

Result crea_file_kpzsap(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    Document document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    // The head always says EUR, so a document in another currency has to stop here.
    if (rules::is_foreign(document.head[DBDF::currency]))
        return refusal::file_needs_euro;
    FirmSettings agreed("kpz");
    sent.path = FAResolveFileSpec(zrt_udp.company_file)
        + safe_file_name(agreed.needed("fatture") + std::to_string(document.head[DBDF::number]) + ".txt");
    OutFile file(sent.path);
    const fixed::Line head = sap::head_record(document.head, agreed);
    fa_out(file, head.text(), RecordEnd::crlf);
    // Asked only now, since the file's name and the head have both called needed() by this point.
    // Nothing has been committed yet.
    sent.at = agreed.missing();
    if (!sent.at.empty())
        return refusal::firm_setting_missing;
    // The answer stays in sent, so a further call with the same one doesn't ask again.
    if (!document.head[DBDF::confirmed] && !sent.draft_is_agreed)
        sent.draft_is_agreed = work_is_agreed(MGetString(text_id::EDDR), "&Scrivi");
    if (!document.head[DBDF::confirmed] && !sent.draft_is_agreed)
        return database::code::cancelled;
    std::size_t count = 0;
    for (const sap::InvoicedItem& item : sap::added_up(sap::items_of(document, sent)))
        fa_out(file, sap::item_record(document.head, ++count, item).text(), RecordEnd::crlf);
    // Checked before the other file is moved, so that one stays in its place when this one can't
    // be created.
    if (!file.check_place().ok())
        return refusal::file_not_created;
    // Has to come before commit: it reads the first line of what still lies under this path.
    if (const Result put_away = sap::put_away_other(head, sent); !put_away.ok())
        return put_away;
    // Added on, because put_away_other may already have left its own sentence there.
    sent.said += MGetString(text_id::KPIK, {FAGetFileName(sent.path), reference_of(document.head)});
    return file.commit();
}
