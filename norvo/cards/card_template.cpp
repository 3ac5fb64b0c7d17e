// A template is a part for the card's values and one for each of its rows. A part: the number of its items
// and the length of its record, 16 bits each; 8 unused bytes; the items; the record.
#include "norvo/cards/card_template.h"

#include "kt4/base/memory.h"
#include "norvo/session/preferences.h"

#include <algorithm>
#include <cstring>

namespace norvo {

static constexpr std::size_t part_head = 12;

namespace {

// Owns its bytes, so it doesn't depend on the preference it was read from. The items' offsets
// count from the start of record.
struct Part {
    std::vector<Kt2DataItem> items;
    std::vector<std::byte> record;
};

}

static void append_part(std::vector<std::byte>& stored, const Kt2Image& image)
{
    // Zeroed first, so that the unused bytes are stored as 0. Both counts are cut to 16 bits:
    // neither the items nor the record's bytes may exceed 65535.
    std::array<std::byte, part_head> head {};
    store_little<std::uint16_t>(&head[0], static_cast<std::uint16_t>(image.items.size()));
    store_little<std::uint16_t>(&head[2], static_cast<std::uint16_t>(image.data.size()));
    for (const std::span<const std::byte> bytes :
        {std::span<const std::byte>(head), std::as_bytes(image.items), std::as_bytes(image.data)})
        stored.insert(stored.end(), bytes.begin(), bytes.end());
}

// What is damaged, and all behind it, is left out.
static std::vector<Part> read_parts(std::span<const std::byte> stored)
{
    std::vector<Part> parts;
    while (stored.size() >= part_head) {
        const std::size_t count = load_little<std::uint16_t>(&stored[0]);
        const std::size_t length = load_little<std::uint16_t>(&stored[2]);
        const std::size_t record_at = part_head + count * sizeof(Kt2DataItem);
        // Checked before anything is copied. Without items there is nothing to take, so a count of
        // 0 ends the reading as well.
        if (count == 0 || record_at + length > stored.size())
            break;
        Part part {
            std::vector<Kt2DataItem>(count), {stored.data() + record_at, stored.data() + record_at + length}};
        // Copied bytewise, as the stored items may lie at any alignment.
        std::memcpy(part.items.data(), &stored[part_head], count * sizeof(Kt2DataItem));
        // Keeps plain single fields that lie wholly inside the record: offset 10 with length 4
        // reaches 14 and is dropped from a record of 12. The record itself stays whole, so the
        // other offsets remain right.
        std::erase_if(part.items, [=](const Kt2DataItem& item) {
            return item.type & item_type::group || item.repeat > 1
                || std::size_t {item.offset} + item.length > length;
        });
        parts.push_back(std::move(part));
        stored = stored.subspan(record_at + length);
    }
    return parts;
}

static std::vector<Part> arch_load_template(const OpenCard& card)
{
    return read_parts(read_preference(card.archive.code, card.logic->type()));
}

Result arch_get_template(const OpenCard& card)
{
    std::vector<std::byte> stored;
    // The card's values must go first: DBXTemplate2Form() tells them from the rows by position
    // alone.
    append_part(stored, card.logic->values);
    if (const Rows* rows = card.forms().rows())
        for (const Row& row : *rows)
            append_part(stored, row.values);
    return write_preference(card.archive.code, card.logic->type(), stored);
}

bool has_template(const OpenCard& card)
{
    // Stored bytes whose first part is damaged count as no template.
    return !arch_load_template(card).empty();
}

// What the template leaves blank keeps its start value. A number is never the template's, nor is the moment
// where the card proposes one.
static void fill(FormValues& values, Part part, Code numbered_key)
{
    const FormValues prepared({part.items, part.record});
    // A copy is thinned out, because prepared is still asked about the items while they are being
    // erased.
    std::vector<Kt2DataItem> taken = part.items;
    std::erase_if(taken, [&](const Kt2DataItem& item) {
        // A date the card has already proposed stays; a date field that is still blank takes the
        // template's.
        const bool is_moment = item.type == item_type::date || item.type == item_type::time;
        return item.id == numbered_key || prepared.blank(item.id)
            || (is_moment && !field_bytes(values.values, item.id).empty() && !values.blank(item.id));
    });
    CopyKt2Image({taken, part.record}, values.values);
    values.show(0);
}

void DBXTemplate2Form(OpenCard& card)
{
    // Read before start_new(), by the type the card has at this point.
    const std::vector<Part> parts = arch_load_template(card);
    const Field key = key_field(card.archive);
    card.start_new(0, [&] {
        for (const Part& part : parts) {
            // The first part is known by its address. The others become rows, or are passed over
            // when the card's forms have none. A key of 0 means that no number has to be kept out.
            if (&part == parts.data())
                fill(*card.logic, part, is_numbered(key) ? key.id : 0);
            else if (Rows* rows = card.forms().rows()) {
                Row& row = rows->add();
                fill(row, part, 0);
                // Runs once the row is filled, so the rules see the copied values. The card's own
                // rules follow after the last row.
                rows->rules.run(row, RowRules::Moment::copied);
            }
        }
        ignore(card.logic->table.run(*card.logic, Rules::Moment::copied), "clearing links refuses nothing");
        card.logic->filled_from_template();
    });
}

}
