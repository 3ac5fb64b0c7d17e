// Cards as the lists of other programs name them: by what they are called, by that program's codes, or by
// codes that a spreadsheet has taken the zeros off.
#pragma once

#include "norvo/cards/lost_digits.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/DBMG.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// ---- Cards that a line names

bool names_other_cards(Code archive, const Field& field);
// What stands in such a field becomes the code of the card that is meant. `letter` is the one that the codes
// of the customers or suppliers begin with who suit; 0: both. Answers why it means none, or 0: also for a
// code that isn't there, which the card's own check tells. Where several are called so the text becomes their
// codes.
std::int32_t find_named_card(Code archive, const Field& field, char letter, std::string& text);
// What has become of that text is the code of no card here.
bool names_missing_card(Code archive, const Field& field, std::string_view text);
// Other programs count customers and suppliers from 1 each: where nothing says whose a number is, the name
// beside it has to fit.
std::int32_t find_numbered_party(std::string_view name, std::string& number);
bool has_words_of(std::string_view text, std::string_view name);  // all that tell somebody
bool is_legal_form(std::string_view word);                        // "S.r.l."
// Names or streets: "P.za Garibaldi 7" and "PIAZZA GARIBALDI, 7".
bool are_alike(std::string_view one, std::string_view other);
bool is_called(const std::string& code, std::string_view name);  // a customer or supplier, perhaps in part

// The code of a new category, or of a new group of customers, begins with that of its own group: this one,
// where it isn't there yet.
std::string missing_group(Code archive, std::span<const std::byte> line);

// ---- Cards that a line is about

// Of a customer or supplier without a code, but perhaps its letter: rules/known_party.h says who is meant.
// Without a letter he is a supplier where no customer is surely meant.
// `last` is the newest record that was there before the file: who came with an earlier line is meant only
// where that is sure. A card that is marked as deleted is meant where no other is.
KnownCard find_same_party(RecordView<DBCF::Stored> line, std::int32_t last);

// Suppliers' price lists lack our code: the only article with the line's barcode, else the one with its
// alternative code whose barcode nobody has typed. It is called here as we do.
KnownCard find_article_without_code(RecordView<DBMG::Stored> line, std::int32_t last);

// The article that the next catalogue of its supplier finds by the code of this one, which an earlier one has
// brought. 0: there is none, or another one is like it.
std::int32_t find_listed_article(RecordView<DBMG::Stored> article);

}
