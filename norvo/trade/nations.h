// Nations as the program's lists number them.
#pragma once

#include "norvo/cards/card.h"
#include "records/DBCF.h"

namespace norvo {

inline constexpr int italy = 112;
inline constexpr int british_iso_code = 7;
inline constexpr int italian_iso_code = 9;
inline constexpr int san_marino_iso_code = 16;
inline constexpr int outside_union = 30;

// The place in the list of the European Union's country codes that belongs to a place in the list of nations.
int iso_place(std::int64_t nation);
// The place in the list of nations of one that other programs write as "CH" or "Stati Uniti"; 0 where it is
// none, or might be several.
std::int32_t nation_called(std::string_view text);
// The same as a place in that list, of nations or of codes; 0 in any other.
std::int32_t country_called(Code list, std::string_view text);

// Only Italian VAT numbers have a check digit that the field knows; `country` is a place in the list of
// codes.
void check_vat_number_of(CardLogic& card, FieldId number, std::int64_t country);
// The same for who types without a window: such a field of the card holds another country's number.
bool is_foreign_vat_number(const CardLogic& card, Code field);
// Who types "SM12345" where the card has Italy, as a new one proposes it, says the country so: its nation, or
// 0.
std::int32_t nation_typed_in(const CardLogic& card, FieldId number, std::int64_t country);
// Off a number that was typed as it stands on paper, with the letters of its country.
void take_country_off(CardLogic& card, FieldId number, std::int64_t country);
// "811907980" of "DE811907980" where the letters are "DE"; any other number stays whole, and so does a Swiss
// one: its CHE is part of it.
std::string_view number_without(std::string_view letters, std::string_view vat_number);
// The letters that other programs write before the number in this field, by the country that its record has;
// empty where it names none.
std::string country_letters(Code field, ConstBytes record);
// A number as it stands on paper: abroad with those letters before it.
std::string whole_vat_number(const std::string& vat_number, const std::string& letters);
// The name of a customer's or supplier's country, for his letters; empty for Italy.
std::string country_abroad(RecordView<DBCF::Stored> party);
// Its two letters, for files that must have some: "EL", "NO"; Italy's where his card names none.
std::string country_code(RecordView<DBCF::Stored> party);

}
