// The codes of the electronic invoice, and what it reads out of a document's free texts.
#pragma once

#include "kt4/base/date.h"
#include "records/TBAI.h"
#include "rules/document_kind.h"

#include <optional>
#include <string>
#include <string_view>

std::string get_code_regime_fiscale(
    int regime);  // the seller's tax regime: "RF01", the ordinary one, for any other
std::string get_tipo_documento(rules::DocumentKind kind);  // "TD01"; credit and debit notes have their own
// Why a code bears no VAT: the code itself where it is named like an official nature. "N/D" when it can't be
// told.
std::string get_natura_iva(RecordView<TBAI::Stored> vat_code);
std::string get_modalita_pagamento(int payment_kind);  // how it is paid: "MP05", a transfer, for any other

inline constexpr std::int32_t last_transmission = 359999;  // that a name has room for
// "IT00743110157_00001.xml"
std::string xml_pa_get_file_name(
    std::string_view country, std::string_view vat_number, std::int32_t transmission);

namespace norvo {

struct TenderCodes {
    std::string cup = {};
    std::string cig = {};
    bool operator==(const TenderCodes&) const = default;
};
// "CIG:Z1A2B3C4D5 CUP:J123", or as letters have them: "CIG Z1A2B3C4D5", or that code alone.
TenderCodes tender_codes_in(std::string_view traceability);

struct NamedNote {
    std::string number;
    DayNumber date = 0;

    bool operator==(const NamedNote&) const = default;
};
std::optional<NamedNote> delivery_note_in(std::string_view description);  // "DdT nr. 125 del 03/02/17"
std::optional<NamedNote> invoice_in(std::string_view reference);          // "Fattura 125 del 03/02/2017"

// What follows a mark like "*RA*", in capitals or small letters; empty without it.
std::string text_after_mark(std::string_view text, std::string_view mark);

}
