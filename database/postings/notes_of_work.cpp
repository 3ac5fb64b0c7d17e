#include "database/postings/notes_of_work.h"

#include "rules/document_kind.h"

namespace database {

void post_notes_of_work(Books& books, const SalesDocument* before, SalesDocument* after)
{
    const auto is_invoice = [](const SalesDocument* one) {
        return one && rules::kind_of(one->head) == rules::DocumentKind::invoice;
    };
    if (!is_invoice(before) || (is_invoice(after) && after->head[DBDF::party] == before->head[DBDF::party]))
        return;
    std::vector<std::int32_t> notes;
    const auto party = DBDF::by_party(before->head[DBDF::party]);
    books.each(party, party, [&](const Filed<DBDF::Stored>& head) {
        if (head[DBDF::work_invoice] == before->head[DBDF::internal_number])
            notes.push_back(head.id);
        return true;
    });
    for (const std::int32_t number : notes)
        if (auto note = books.read_card<SalesDocument>(number)) {
            note->head.set(DBDF::work_invoice, 0).set(DBDF::to_invoice, true);
            books.write_card(*note);
        }
}

}
