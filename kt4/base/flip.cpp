/*
 * Reverses the bytes of numbers in records and in their descriptions, and converts texts between
 * the Mac and Windows character sets. Records of a fixed layout go by a list of field widths, the
 * values of a card by the type of their item. A description must be in the machine's order while
 * its data is flipped, as types and places are read from it: coming from storage it goes first,
 * going to storage last.
 */
#include "kt4/base/flip.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

std::uint16_t FlipWord(std::uint16_t value)
{
    return swap_bytes(value);
}

std::uint32_t FlipDWord(std::uint32_t value)
{
    return swap_bytes(value);
}

std::uint16_t FlipWordInd(void* p)
{
    FlipBufferInd(p, sizeof(std::uint16_t));
    return load_little<std::uint16_t>(p);
}

void FlipDWordInd(void* p)
{
    FlipBufferInd(p, sizeof(std::uint32_t));
}

void FlipBufferInd(void* p, int n)
{
    auto* bytes = static_cast<std::byte*>(p);
    std::reverse(bytes, bytes + n);
}

// Byte 0 holds the sign and decimals and stays in place; the magnitude alone is reversed.
void FlipFixed(void* f, int n)
{
    FlipBufferInd(static_cast<std::byte*>(f) + 1, n - 1);
}

// A negative width skips that many bytes: {2, 2, -8} reverses two words, passes over 8 bytes and
// answers 12.
int FlipRecord(void* p, std::initializer_list<int> widths)
{
    int length = 0;
    for (const int width : widths) {
        if (width > 1)
            FlipBufferInd(static_cast<std::byte*>(p) + length, width);
        length += std::abs(width);
    }
    return length;
}

int FlipNRecords(int n, void* p, std::initializer_list<int> widths)
{
    int length = 0;
    // The length found for a record leads to the next one. With n of 0 or less the answer is 0.
    for (auto* record = static_cast<std::byte*>(p); n > 0; --n, record += length)
        length = FlipRecord(record, widths);
    return length;
}

void FlipNKt2DataItem(std::span<Kt2DataItem> items)
{
    FlipNRecords(static_cast<int>(items.size()), items.data(), {4, 2, 2, 2, 2});
}

void FlipNKt2DisplayItem(std::span<Kt2DisplayItem> words)
{
    FlipNRecords(static_cast<int>(words.size()), words.data(), {4});
}

static int width_of(std::initializer_list<int> widths)
{
    return std::accumulate(
        widths.begin(), widths.end(), 0, [](int sum, int width) { return sum + std::abs(width); });
}

// A head and its items. How many there are is read from the head while it is in the machine's order.
template <std::integral Count>
static Result flip_description(std::span<std::byte> stored, ByteOrder order, std::size_t count_place,
    std::initializer_list<int> head, std::initializer_list<int> item)
{
    const std::size_t head_width = width_of(head);
    if (stored.size() < head_width)
        return bad_argument;
    std::size_t count = load_little<Count>(stored.data() + count_place);
    FlipRecord(stored.data(), head);
    // Coming from storage, the count read above was still reversed and is read again now that the
    // head is flipped.
    if (order == ByteOrder::from_stored)
        count = load_little<Count>(stored.data() + count_place);
    // Dividing the room can't overflow as multiplying the count could: an image of 36 bytes has 24
    // after its head, so at most 2 items of 12. A larger count flips the head back, which leaves
    // the bytes as they were.
    if (count > (stored.size() - head_width) / width_of(item)) {
        FlipRecord(stored.data(), head);
        return bad_argument;
    }
    FlipNRecords(static_cast<int>(count), stored.data() + head_width, item);
    return 0;
}

Result FlipKt2Image(std::span<std::byte> image, ByteOrder order)
{
    return flip_description<std::uint16_t>(image, order, 0, {2, 2, -8}, {4, 2, 2, 2, 2});
}

Result FlipKt2XCard(std::span<std::byte> card, ByteOrder order)
{
    // The count is the second field of a head of 64 bytes; items lie 18 bytes apart, without
    // padding.
    return flip_description<std::uint32_t>(
        card, order, 4, {4, 4, 4, -12, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4}, {4, 2, 4, 4, 4});
}

static void flip_number(std::span<std::byte> value, std::uint16_t type)
{
    const int n = static_cast<int>(value.size());
    if ((type & item_type::code_mask) == item_type::fixed)
        FlipFixed(value.data(), n);
    else
        FlipBufferInd(value.data(), n);
}

static void flip_text(std::span<std::byte> value, FlipMode mode)
{
    FlipAsciiString({reinterpret_cast<char*>(value.data()), value.size()}, mode);
}

void FlipCard(const Kt2Image& image, FlipMode mode)
{
    const bool texts_alone = mode == FlipMode::texts_to_windows || mode == FlipMode::texts_from_windows;
    VisitKt2Image(image, [=](const Kt2Visit& visit) {
        // Bit 0 of the type is set for numbers and clear for texts.
        if (!(visit.item.type & 1))
            flip_text(visit.value, mode);
        else if (!texts_alone)
            flip_number(visit.value, visit.item.type);
        return 0;
    });
}

void FlipXCardData(const Kt2XCard& card, FlipMode mode)
{
    visit_extended_card(card, [=](const Kt2XItem& item, std::span<std::byte> value) {
        if (item.type & 1)
            flip_number(value, item.type);
        else
            flip_text(value, mode);
    });
}

void FlipKt2DataItemsData(std::span<const Kt2DataItem> items, std::span<std::byte> data, FlipMode mode)
{
    FlipCard({items, data}, mode);
}

void FlipAsciiString(std::span<char> text, FlipMode mode)
{
    // With FlipMode::numbers a text passes through unchanged.
    if (mode == FlipMode::numbers_and_texts_to_windows || mode == FlipMode::texts_to_windows)
        MacAsciiStringToWin(text);
    else if (mode != FlipMode::numbers)
        WinAsciiStringToMac(text);
}
