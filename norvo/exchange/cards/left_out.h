// What a person's file says nothing of, because it has no column for it: the stored card keeps that.
#pragma once

#include "norvo/cards/card_record.h"

#include <span>
#include <vector>

namespace norvo {

struct LeftOut {
    std::vector<Field> of_head;
    std::vector<std::vector<Field>> of_rows;
    std::vector<bool> rows_of_others = {};  // for each that was read: drop_rows_of_others() has dropped it
};

std::vector<Field> fields_without(Code archive, const std::vector<Code>& told);
bool has_column(std::size_t offset, std::span<const Field> left_out);
// Nobody can type them, and a card that comes as it is in the file would be one of another kind without them.
std::vector<Code> missing_columns(Code archive, std::span<const Field> left_out);
// Nothing tells which of the rows here the file has, when it has neither all of them nor their places, nor
// what stands in them. The field for which it lacks a column then, or 0.
Code column_of_places(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out);

// Where a spreadsheet writes the codes of two articles alike: who has typed the other one in a row has its
// description, too.
bool names_another_article(Code head, ConstBytes own, ConstBytes came);
// The stored card's texts, where a spreadsheet writes them as they came. True: some.
bool keep_texts(std::span<const Field> fields, ConstBytes own, std::span<std::byte> came);
int count_rewritten(const archinfo& archive, Card& own, Card& came);  // such texts, in all of the card
// Of a card that had left from here: what its cells name is known by them.
void keep_codes(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out);
// Rows are known by the places that they had when they left. What others have written stays between them.
void keep_what_is_here(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out);
// True when the whole card was made by others: heads of movements of lots don't tell.
bool drop_rows_of_others(const archinfo& archive, Card& card, LeftOut& left_out);

}
