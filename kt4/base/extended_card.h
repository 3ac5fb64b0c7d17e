// Extended cards: records like those of record.h, for fields of any length and with cards inside the card.
#pragma once

#include "kt4/base/convert.h"

#include <vector>

struct Kt2XItem {
    Code id = 0;
    std::uint16_t type = 0;  // a card inside the card has item_type::group
    std::int32_t length = 0;
    std::int32_t offset = 0;  // of a member: from the start of its card's repetition
    std::int32_t repeat = 1;
    std::vector<Kt2XItem> members = {};
};

struct Kt2XCard {
    std::vector<Kt2XItem> items;
    std::int32_t length = 0;  // of the record
    std::span<std::byte> data = {};
};

// Reads the stored description of a card. A damaged one is a bad_argument and leaves the card as it was.
Result read_extended_card(std::span<const std::byte> stored, Kt2XCard& card);
// A plain record seen as an extended card.
Kt2XCard extended(const Kt2Image& image);

// Along a path of ids or places, each repeated field followed by its repetition. Answers the place in the
// last list, not_found, or a bad_argument for a repetition that is missing or isn't there.
std::int32_t SearchKt2XCardItem(
    const Kt2XCard& card, std::span<const std::int32_t> path, Kt2XItem* item = nullptr);

DataPointer Kt2XCardItemToDataPointer(
    const Kt2XItem& item, std::span<std::byte> record, Kt2DisplayItem shown = 0);
DataPointer Kt2XCardElemToDataPointer(
    const Kt2XCard& card, std::span<const std::int32_t> path, Kt2DisplayItem shown = 0);

void ZeroKt2XCard(const Kt2XCard& card);
// Each field of the source goes to the field of the same id, converted where their types differ.
void CopyKt2XCard(const Kt2XCard& source, const Kt2XCard& destination);

// Calls for every value of every item, those of the cards inside included.
void visit_extended_card(const Kt2XCard& card,
    const std::function<void(const Kt2XItem& item, std::span<std::byte> value)>& visitor);
