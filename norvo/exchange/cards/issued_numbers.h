// The numbers that documents and orders of a file were issued with, here or elsewhere.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/trade/numbering.h"

#include <span>
#include <vector>

namespace norvo {

// None for drafts, whose numbers are only proposed, and for years that nobody counts on in.
IssuedNumber number_given(Code archive, std::span<const std::byte> head);
// That of an entry is its protocol. None where an archive's cards have only the internal one.
Field issued_number(Code archive);
// The head says that it was issued, and no number.
bool lacks_its_number(Code archive, std::span<const std::byte> head);

// Somebody has typed it here again, as after a restore: the same party has it under another mark.
bool is_typed_here(Code archive, std::span<const std::byte> head);
// Those with the head's type, number, day and party, drafts too, which may have no number yet: what a sheet
// tells of a card when only its main columns were kept.
std::vector<std::int32_t> cards_told_by(
    Code archive, std::span<const std::byte> head, std::span<const Field> left_out);
// The card but `own` that was issued with it, or 0.
std::int32_t other_with_number(Code archive, std::span<const std::byte> head, std::int32_t own);

// The head in a file may be older than the confirmation of its card, or still have the number of the card
// that it was copied from. Then the number and all that the issue has noted stay as `own` has them.
void keep_issue(Code archive, Card& own, std::span<std::byte> came);

}
