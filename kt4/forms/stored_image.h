// Stored bytes behind one set of calls for both ways, so that a layout is written down only once.
#pragma once

#include "kt4/base/geometry.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <concepts>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace forms {

// Stored bytes that are being read or written. What lies outside them, or can't be so, marks them as damaged
// when reading; writing a value that has no room leaves with outside_range.
class Image {
public:
    explicit Image(std::span<const std::byte> stored)
        : in(stored)
        , reading(true)
    {
    }
    explicit Image(std::size_t size)
        : out(size)
    {
    }

    bool reads() const { return reading; }
    bool damaged() const { return broken; }
    void require(bool holds)
    {
        if (!holds && !reading)
            Kt2ExcLeave(outside_range, 0);
        broken |= !holds;
    }
    std::size_t size() const { return reading ? in.size() : out.size(); }
    void grow(std::size_t size) { out.resize(size); }
    std::vector<std::byte> take() { return std::move(out); }

    template <std::integral Stored, std::integral Value> void value(std::size_t at, Value& value)
    {
        if (reading) {
            const Stored stored = load<Stored>(at);
            require(std::in_range<Value>(stored));
            value = static_cast<Value>(stored);
        } else {
            require(std::in_range<Stored>(value));
            store(at, static_cast<Stored>(value));
        }
    }

    // A word that follows from others: written for whoever reads the file, not read here.
    template <std::integral Stored> void derived(std::size_t at, std::int64_t value)
    {
        if (!reading)
            this->value<Stored>(at, value);
    }

    template <class Choice> void choice(std::size_t at, Choice& value, Choice last)
    {
        int number = static_cast<int>(value);
        this->value<std::int16_t>(at, number);
        require(number >= 0 && number <= static_cast<int>(last));
        if (!broken)
            value = static_cast<Choice>(number);
    }

    void flag(std::size_t at, std::uint16_t bit, bool& value)
    {
        std::uint16_t word = load<std::uint16_t>(at);
        if (reading)
            value = word & bit;
        else
            store<std::uint16_t>(at, value ? word | bit : word & ~bit);
    }

    void rect(std::size_t at, Rect& rect)
    {
        value<std::int16_t>(at, rect.top);
        value<std::int16_t>(at + 2, rect.left);
        value<std::int16_t>(at + 4, rect.bottom);
        value<std::int16_t>(at + 6, rect.right);
    }

    // An offset that the layout leaves free: `planned` when writing, else what is stored.
    template <std::integral Stored> std::size_t offset(std::size_t at, std::size_t planned)
    {
        value<Stored>(at, planned);
        return planned;
    }

    // Room at the end of an area, whose word at `at` says where it lies from the area's start.
    template <std::integral Stored> std::size_t room(std::size_t at, std::size_t area, std::size_t length)
    {
        const std::size_t place = area + offset<Stored>(at, size() - area);
        if (!reading)
            out.resize(place + length);
        require(place <= size() && length <= size() - place);
        return broken ? 0 : place;
    }

    void characters(std::size_t at, std::size_t length, std::string& text)
    {
        require(at <= size() && length <= size() - at);
        if (broken)
            return;
        if (reading)
            text = to_utf8({reinterpret_cast<const char*>(in.data()) + at, length});
        else
            std::ranges::transform(encoded(text), out.begin() + static_cast<std::ptrdiff_t>(at),
                [](char c) { return static_cast<std::byte>(c); });
    }

    // As they are. The caller has made sure of their room.
    void bytes(std::size_t at, std::span<std::byte> bytes)
    {
        if (reading)
            std::ranges::copy(in.subspan(at, bytes.size()), bytes.begin());
        else
            std::ranges::copy(bytes, out.begin() + static_cast<std::ptrdiff_t>(at));
    }

    // A length byte and its characters, in an area.
    void title(std::size_t at, std::size_t area, std::string& text)
    {
        std::size_t length = reading ? 0 : encoded(text).size();
        const std::size_t place = room<std::uint16_t>(at, area, 1 + length);
        value<std::uint8_t>(place, length);
        characters(place + 1, length, text);
    }

    // A text closed by a zero, in a fixed room.
    void closed_text(std::size_t at, std::size_t room, std::string& text)
    {
        std::size_t length = reading ? 0 : encoded(text).size();
        while (reading && length < room && load<char>(at + length))
            ++length;
        require(length < room);
        characters(at, length, text);
    }

    static std::string encoded(std::string_view text)
    {
        std::string refused;
        std::string characters = from_utf8(text, &refused);
        if (!refused.empty())
            Kt2ExcLeave(bad_argument, 0);
        return characters;
    }

private:
    template <std::integral Stored> Stored load(std::size_t at)
    {
        if (at > size() || sizeof(Stored) > size() - at) {
            require(false);
            return 0;
        }
        return load_little<Stored>((reading ? in.data() : out.data()) + at);
    }
    template <std::integral Stored> void store(std::size_t at, Stored value)
    {
        require(at + sizeof value <= out.size());
        store_little<Stored>(out.data() + at, value);
    }

    std::span<const std::byte> in;
    std::vector<std::byte> out;
    bool reading = false;
    bool broken = false;
};

template <class Record>
Result read_record(std::span<const std::byte> stored, Record& out, void (*lay_out)(Image&, Record&))
{
    Image image(stored);
    Record record;
    lay_out(image, record);
    if (image.damaged())
        return bad_argument;
    out = std::move(record);
    return 0;
}

template <class Record>
std::vector<std::byte> write_record(Record record, std::size_t head, void (*lay_out)(Image&, Record&))
{
    Image image(head);
    lay_out(image, record);
    return image.take();
}

}
