// The courier who collects the goods gets a line for each document: whom they go to, how many parcels, what
// he cashes. He reads one of three layouts, as the program's options say.
#pragma once

#include "norvo/exchange/out_file.h"
#include "norvo/sales/document.h"

#include <span>

namespace norvo {

// Tells how it went.
Result write_courier_file(std::span<const Record<DBDF::Stored>> documents);

enum class Quotes { none, around };
enum class FieldEnd { of_field, of_line };

}

std::string VETTORI_open_DF_file();  // its path: "VETTORE_31032026_140509.CSV" beside the archive
// Before the first document, whose `sequence` is 1, stand the names of the columns.
void VETTORI_write_DF_file(norvo::OutFile& file, norvo::DocumentHead document, int sequence);
// As wide as the courier wants it, 0 for as long as it is. Nothing in it can divide the line.
void VETTORI_write_DF_field(norvo::OutFile& file, std::string_view text, std::size_t length,
    norvo::FieldEnd end, norvo::Quotes quotes);
