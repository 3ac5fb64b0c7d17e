// The text of an electronic invoice for a public office, in the tax agency's format FatturaPA. It reads no
// archive.
#pragma once

#include "norvo/exchange/invoice_data.h"
#include "norvo/exchange/invoice_writer.h"

namespace norvo::fatturapa {

enum class Version { v1_2, v1_1 };

struct Built {
    std::string xml;
    std::vector<Doubt> doubts;  // with any of them the invoice is likely to be refused
};

// The customer's order as the file names it: the format has no room for a longer one.
std::string order_in_file(DocumentHead head);

Result build(const InvoiceData& invoice, std::int32_t transmission, Version version, Built& built);

// Its two halves.
void write_header(Writer& xml, const InvoiceData& invoice, std::int32_t transmission, Version version);
void write_body(Writer& xml, const InvoiceData& invoice, Version version);

}
