// A sales document becomes the file of its electronic invoice, in the company's outgoing folder.
#pragma once

#include "norvo/exchange/fatturapa.h"

namespace norvo {

struct SentInvoice {
    std::int32_t transmission = 0;
    std::string path;
    InvoiceData invoice;
    std::vector<fatturapa::Doubt> doubts;
};

// Takes the company's next number of transmission and, where the document is stored, notes it there. After a
// failure there is no file and no number has been used.
Result write_electronic_invoice(const Document& document, SentInvoice& sent);

// The same for a person, who is asked about what is no confirmed invoice and hears how it went. Answers the
// number, or 0.
std::int32_t genera_xml_fattura_pa(const Document& document);

}
