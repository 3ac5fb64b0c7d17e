// Turns stored numbers between least and most significant byte first, where they lie.
#pragma once

#include "kt4/base/extended_card.h"

#include <initializer_list>

std::uint16_t FlipWord(std::uint16_t value);
std::uint32_t FlipDWord(std::uint32_t value);
std::uint16_t FlipWordInd(void* p);  // where it lies; answers the new value
void FlipDWordInd(void* p);
void FlipBufferInd(void* p, int n);
// The magnitude alone; sign and decimals stay in front.
void FlipFixed(void* f, int n);

// Walks records by a list of widths: 1 skips a byte, -n skips n, any other n turns n bytes as one number.
// Answers the length of one record.
int FlipRecord(void* p, std::initializer_list<int> widths);
int FlipNRecords(int n, void* p, std::initializer_list<int> widths);

// Lists of fields and of display words.
void FlipNKt2DataItem(std::span<Kt2DataItem> items);
void FlipNKt2DisplayItem(std::span<Kt2DisplayItem> words);

// The stored description of a record, in place: its head and all its fields. One that is cut off is a
// bad_argument and stays as it was.
enum class ByteOrder { to_stored, from_stored };
Result FlipKt2Image(std::span<std::byte> image, ByteOrder order);
Result FlipKt2XCard(std::span<std::byte> card, ByteOrder order);

// What happens to a record's numbers and texts on their way between the program and an exchanged file.
enum class FlipMode {
    numbers = 8,
    numbers_and_texts_to_windows = 2,
    numbers_and_texts_from_windows = 4,
    texts_to_windows = 32,
    texts_from_windows = 64
};

void FlipCard(const Kt2Image& image, FlipMode mode);
void FlipXCardData(const Kt2XCard& card, FlipMode mode);  // turns the numbers in every mode
void FlipKt2DataItemsData(std::span<const Kt2DataItem> items, std::span<std::byte> data, FlipMode mode);
void FlipAsciiString(std::span<char> text, FlipMode mode);
