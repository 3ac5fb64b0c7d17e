// Names and addresses that a customer wants in his EDI files in place of those of his card. They stand in the
// card's notes: #NABRAGSOCB#Name#NABINDIRB#Address.
#pragma once

#include <array>
#include <string>
#include <string_view>

namespace norvo {

struct SpecialFields {
    enum Slot { buyer_name, buyer_address, delivery_name, delivery_address, invoicee_name, invoicee_address };

    std::array<std::string, 6> texts;  // UTF-8, of at most 128 characters

    const std::string& operator[](Slot slot) const { return texts[slot]; }
};

}

void init_special_fields(norvo::SpecialFields& fields);  // all empty
// A tag that nobody knows is ignored. A second text of one tag writes over the beginning of the first.
void put_special_field(norvo::SpecialFields& fields, std::string_view tag, std::string_view text);
void get_special_fields_from_notes(
    std::string_view customer, norvo::SpecialFields& fields);  // those of his card
