// All that an electronic invoice says, gathered from a document and the cards that it names. Amounts are
// euro.
#pragma once

#include "norvo/exchange/invoice_codes.h"
#include "norvo/sales/document.h"
#include "records/DBCF.h"
#include "records/TBUT.h"

namespace norvo {

struct InvoiceData {
    struct Vat {
        Record<TBAI::Stored> card;  // only its code, where the table no longer has it
        bool is_known = false;
        rules::Dec rate;
    };
    struct Line {
        int number = 0;  // among all rows
        Record<DBRI::Stored> row;
        std::string alternative_code;
        std::string barcode;
        rules::Dec price;
        rules::Dec discount;   // off each, also the document's; below 0 a surcharge
        rules::Dec net_price;  // like the discount with as many decimals as it takes to give the total
        rules::Dec total;
        Vat vat;
    };
    struct Summary {
        Vat vat;
        rules::Dec expenses;
        rules::Dec taxable;
        rules::Dec tax;
    };
    struct Payment {
        int kind = 0;
        bool in_instalments = false;
        std::string iban;
        std::vector<rules::Instalment> due;
    };

    Record<TBUT::Stored> company;
    Record<DBCF::Stored> customer;
    Record<DBDF::Stored> head;
    std::string office_code;
    std::string exchanged;  // from which total, and at which rate; empty for a document in euro
    std::vector<NamedNote> notes;
    std::vector<NamedNote> invoices;  // of what was paid before, or that a credit note corrects
    std::vector<Line> lines;
    std::vector<Summary> summary;
    std::string vat_falls_due;  // "I" at once, "D" later, "S" on the customer
    rules::Dec stamp_duty;
    rules::Dec total;
    std::optional<Payment> payment;
};

// Refuses, in words of its own, what no invoice can do without.
Result gather_invoice(const Document& document, InvoiceData& invoice);
// The amounts alone, still in the document's currency, so that all files of one invoice agree: VAT summary,
// total, and the payment with the due dates that its terms give. Refuses a ninth VAT code.
Result gather_amounts(const Document& document, InvoiceData& invoice);

bool has_vat_number(RecordView<DBCF::Stored> customer);  // which private persons don't give

}
