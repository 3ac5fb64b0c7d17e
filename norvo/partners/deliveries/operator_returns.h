// What the operator of the firm's warehouse answers: goods that he has shipped become delivery notes, goods
// that have arrived become loads.
#pragma once

#include "norvo/partners/deliveries/delivery_note.h"

namespace norvo::logistics {

enum class Moved { shipped, received };

DeliveryFile read_notes(std::string_view file, Moved moved);
std::unique_ptr<DeliveryCustoms> customs_of(Moved moved);

}

void zqx_open_quarvel();  // for a person: asks for the file, whose name says what it holds
// They answer why the file couldn't be read, and show the journal.
Result zqx_import_consegne(const std::string& file);
Result zqx_import_carichi(const std::string& file);
