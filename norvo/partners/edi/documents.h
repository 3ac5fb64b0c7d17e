// What the EDI files of sales documents have in common.
#pragma once

#include "norvo/partners/edi/message.h"
#include "norvo/partners/edi/parties.h"
#include "norvo/sales/document.h"
#include "records/DBMG.h"

namespace norvo::edi {

// Writes the file of a document, by its internal number; `make` gives its text. The person is asked about a
// draft, whose number may still change.
Result send_document(const MessageKind& kind, std::int32_t number, SentFile& sent,
    const std::function<Result(const Document& document, std::string& text)>& make);

// The same by a class that is made of the document and of what was sent.
template <class Writer> Result send_document(const MessageKind& kind, std::int32_t number, SentFile& sent)
{
    return send_document(kind, number, sent, [&](const Document& document, std::string& text) {
        Writer writer(document, sent);
        const Result made = writer.make();
        text = writer.text();
        return made;
    });
}

// What the messages of a document go by: its customer, where the goods go, and what is agreed with him.
class DocumentMessage {
public:
    const std::string& text() const { return message.text(); }

protected:
    DocumentMessage(const Document& document, SentFile& sent);

    const Document& document;
    const DocumentHead head;
    SentFile& sent;
    const EdiSettings settings;
    const Partner customer;
    const Partner destination;
    const bool is_online;
    Message message;
};

// "Riga 3, articolo TAZ"
std::string row_in_words(const Document& document, std::size_t place);

enum class RowKind { other, article, levy };  // of the authors' society, on what comes before it

struct DocumentRow {
    RowKind kind = RowKind::other;
    Record<DBMG::Stored> article;
};
// Descriptions are `other`, and so are articles that aren't on file: those are named in what was left out.
// Refuses an article without barcode.
Result read_row(const Document& document, std::size_t place, SentFile& sent, DocumentRow& row);

}
