#include "kt4/base/flip.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <cstdlib>

std::uint16_t FlipWord(std::uint16_t value)
{
    return swap_bytes(value);
}

std::uint32_t FlipDWord(std::uint32_t value)
{
    return swap_bytes(value);
}

void FlipBufferInd(void* p, int n)
{
    auto* bytes = static_cast<std::byte*>(p);
    std::reverse(bytes, bytes + n);
}

void FlipFixed(void* f, int n)
{
    FlipBufferInd(static_cast<std::byte*>(f) + 1, n - 1);
}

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

static void flip_value(const Kt2Visit& visit, FlipMode mode)
{
    const int n = static_cast<int>(visit.value.size());
    const bool number = visit.item.type & 1;
    if (!number)
        FlipAsciiString({reinterpret_cast<char*>(visit.value.data()), visit.value.size()}, mode);
    else if (mode == FlipMode::texts_to_windows || mode == FlipMode::texts_from_windows)
        return;
    else if ((visit.item.type & item_type::code_mask) == item_type::fixed)
        FlipFixed(visit.value.data(), n);
    else
        FlipBufferInd(visit.value.data(), n);
}

void FlipCard(const Kt2Image& image, FlipMode mode)
{
    VisitKt2Image(image, [mode](const Kt2Visit& visit) {
        flip_value(visit, mode);
        return 0;
    });
}

void FlipKt2DataItemsData(std::span<const Kt2DataItem> items, std::span<std::byte> data, FlipMode mode)
{
    FlipCard({items, data}, mode);
}

void FlipAsciiString(std::span<char> text, FlipMode mode)
{
    if (mode == FlipMode::numbers_and_texts_to_windows || mode == FlipMode::texts_to_windows)
        MacAsciiStringToWin(text);
    else if (mode != FlipMode::numbers)
        WinAsciiStringToMac(text);
}
