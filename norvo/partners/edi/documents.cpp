/*
 * Carries what the messages of a document share. send_document reads the document, asks about a
 * draft, lets make build the whole text and hands it to put only if nothing has failed.
 * DocumentMessage gathers settings and partners from the head once, and read_row sorts a row into
 * article, levy or other for the writers.
 */
#include "norvo/partners/edi/documents.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/files/path.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/session.h"

namespace norvo::edi {

static std::string said_of(const std::string& path, DocumentHead document)
{
    const rules::DocumentKind kind = kind_of(document);
    return MGetString(kind == rules::DocumentKind::delivery_note ? text_id::EDDG
            : kind == rules::DocumentKind::credit_note           ? text_id::EDCG
                                                                 : text_id::EDIG,
        {FAGetFileName(path), std::to_string(document[DBDF::number])});
}

Result send_document(const MessageKind& kind, std::int32_t number, SentFile& sent,
    const std::function<Result(const Document& document, std::string& text)>& make)
{
    // Stands before the first read and is asked after make, so that it spans the reading in both.
    // Its result can still stop a finished text.
    const database::AnswerWatch answers;
    Document document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    // The consent is kept in sent, so further drafts sent with the same SentFile aren't asked
    // about again.
    if (!document.head[DBDF::confirmed] && !sent.draft_is_agreed) {
        sent.draft_is_agreed = work_is_agreed(MGetString(text_id::EDDR), "&Scrivi");
        if (!sent.draft_is_agreed)
            return database::code::cancelled;
    }
    std::string text;
    Result result = make(document, text);
    if (result.ok())
        result = answers.result();
    if (result.ok())
        result = put(kind, sent, [&](std::int32_t, std::string& all) {
            all = text;
            return Result();
        });
    if (result.ok())
        sent.said = said_of(sent.path, document.head);
    return result;
}

// Members are set in the order of their declaration: head must stay before those that read it. The
// document and sent are held by reference and must outlive the message.
DocumentMessage::DocumentMessage(const Document& document, SentFile& sent)
    : document(document)
    , head(document.head)
    , sent(sent)
    , settings(ediel_settings(head[DBDF::party]))
    , customer(head[DBDF::party])
    , destination(head[DBDF::destination])
    , is_online(codice_cliente_is_amazon(head[DBDF::party]))
{
}

std::string row_in_words(const Document& document, std::size_t place)
{
    return MGetString(
        text_id::EDRA, {std::to_string(place + 1), std::string(document.rows[place][DBRI::article])});
}

Result read_row(const Document& document, std::size_t place, SentFile& sent, DocumentRow& row)
{
    constexpr std::string_view levies = "SVSIAE";
    row = {};
    const auto article = article_to_send(document.rows[place][DBRI::article], place, sent);
    // A missing article is no failure: the row keeps the kind other, and the caller goes on.
    if (!article)
        return article.missing() ? Result() : article.result;
    row = {article[DBMG::category] == levies ? RowKind::levy : RowKind::article, article};
    // Levies need no barcode, since they get no line of their own.
    if (row.kind == RowKind::levy || !article.blank(DBMG::barcode))
        return 0;
    sent.at = row_in_words(document, place);
    return refusal::barcode_missing;
}

}
